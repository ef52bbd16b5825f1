/*
 * Turns a click on a quote field into an order for the form that enters it. The symbol must be
 * tradable with the customer's accounts; then the field gives the side and the odd lot, and the
 * offer gives the price. If the form already holds the same product on the same side, its other
 * terms are carried over, so a second click changes just the price.
 */
#include "trade/frame/QuoteTradeLink.h"

#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "resources/pictures/Cursors.h"

namespace
{
// Both ends of a range belong to it.
bool IsAmong(int field, std::initializer_list<std::pair<int, int>> ranges)
{
    return std::ranges::any_of(ranges, [field](auto range) { return field >= range.first && field <= range.second; });
}

// Bids and last prices buy, asks sell.
Lm_BS GetSideOfField(int field)
{
    // Field 28 is an ask and sells, 228 buys. Fields in neither list have no side, and the caller
    // then looks to the current order.
    if (IsAmong(field, {{6, 9}, {17, 21}, {48, 49}, {226, 226}, {228, 228}, {827, 831}})) return Lm_BS::Buy;
    return IsAmong(field, {{27, 31}, {50, 50}, {227, 227}, {837, 841}}) ? Lm_BS::Sell : Lm_BS::None;
}

bool IsOddLotField(int field) { return IsAmong(field, {{226, 228}, {827, 831}, {837, 841}}); }

// The customer's setting may turn the clicked side round: with kOpposite a clicked ask buys. Under
// other rules the side stays open.
Lm_BS GetTradeSetBS(Lm_DEAL deal, Lm_BS side)
{
    constexpr int kAsClicked = 0, kOpposite = 1;
    const int rule = DealMgr()->GetTradeSetting().GetTPSettingType(deal).RTBSType;
    return rule == kAsClicked ? side : rule == kOpposite ? GetOpposite(side) : Lm_BS::None;
}

// A contract's order at market cannot wait, and one with a limit does so again.
void KeepTerms(const COrder& entered, COrder& order)
{
    order.Vol = entered.Vol;
    order.ETT = entered.ETT;
    order.OT = entered.OT;
    order.Offset = entered.Offset;
    order.Cond = entered.Cond;
    order.EmergeBroker = entered.EmergeBroker;
    order.AllocText = entered.AllocText;
    // The price kind is carried over just for an order with an end date. Otherwise the new order
    // keeps its own, which is why the condition below is worked out anew from the order and not
    // copied.
    if (entered.UseGTD)
        std::tie(order.PT, order.UseGTD, order.GTDEndDate) = std::tuple(entered.PT, true, entered.GTDEndDate);
    if (IsAtMarket(entered.PT) && GetAccountKind(order.TT) == AccountKind::Futures)
        order.Cond = DealMgr()->ConditionForPriceKind(order);
}

// The trade type counts too, so an odd lot and a normal order for one stock are different
// products.
bool IsSameProduct(const COrder& first, const COrder& second)
{
    const auto [one, two] = COrderUtil::GetLegs(first);
    const auto [three, four] = COrderUtil::GetLegs(second);
    return first.TT == second.TT && one.symbol == three.symbol && two.symbol == four.symbol;
}
} // namespace

std::optional<COrder> CQuoteTradeLink::MakeOrder(const CString& symbol)
{
    COrder order;
    // SetSymbol has to succeed before the legs and the deal type can be read.
    if (!DealMgr() || !DealMgr()->IsLoggedIn() || !order.SetSymbol(symbol)) return std::nullopt;
    const auto [first, second] = COrderUtil::GetLegs(order);
    const bool isTraded =
        COrderUtil::IsValidSymbol(first.symbol) && (second.symbol.empty() || COrderUtil::IsValidSymbol(second.symbol));
    const bool isOffered = DealKindToMarketMask(order.DealType) & DealMgr()->GetAccountSupportTrade();
    return isTraded && isOffered ? std::optional(order) : std::nullopt;
}

bool CQuoteTradeLink::OnQuoteField(IQuoteTradeTarget& target, const QuoteOffer& offer)
{
    std::optional<COrder> order = IsOrderField(offer.field) ? MakeOrder(offer.symbol) : std::nullopt;
    if (!order) return false;
    // A test changes the cursor and leaves the form alone, but has passed the same checks as a
    // real click.
    if (offer.use == QuickOrder::Test) {
        SetCursor(cursor::TradeByClick);
        return true;
    }
    const std::optional<COrder> current = target.GetCurrentOrder();
    const Lm_BS clicked = GetSideOfField(offer.field);
    // Set before the comparison with the current order, which looks at the trade type.
    if (IsOddLotField(offer.field) && order->DealType == Lm_DEAL::Stock) order->TT = Lm_TT::OddLot;
    order->BS = clicked != Lm_BS::None ? GetTradeSetBS(order->DealType, clicked) : current ? current->BS : Lm_BS::None;
    order->Price = offer.price;
    order->FromQuote = true;
    order->Offset = Lm_OFFSET::None; // the form's usual one
    // Another price for the order that he is entering leaves the rest as he set it.
    if (current && IsSameProduct(*current, *order) && current->BS == order->BS) KeepTerms(*current, *order);
    return target.TakeOrder(std::move(*order));
}
