/*
 * Turns a quote field that is pointed at or clicked into an order. OnQuoteField first has
 * MakeOrder check that the symbol can be traded now, then looks the field up in kPrices for side
 * and lot type, lets the trade setting confirm, reverse or drop that side, and hands the order to
 * the target. MakeOrder changes nothing outside, so menus can also use it to ask whether trade
 * items make sense.
 */
#include "trade/frame/QuoteTradeLink.h"

#include "RvProxy/Fields.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "resources/pictures/Cursors.h"

namespace
{
constexpr IntField Last(IntField best) { return Level(best, 4); }

// A click on a bid means to buy, one on an ask to sell. One on what was paid leaves the side that he has chosen or
// usually has, or else means to buy.
constexpr struct {
    int first, last;
    Lm_BS side;
    bool isOddLot = false;
    bool isPaid = false;
} kPrices[] = {
    {field::ReferencePrice, field::Low, Lm_BS::Buy, false, true},
    {field::BidPrice, Last(field::BidPrice), Lm_BS::Buy},
    {field::AskPrice, Last(field::AskPrice), Lm_BS::Sell},
    {field::Price, field::Price, Lm_BS::Buy, false, true},
    {field::BestBid, field::BestBid, Lm_BS::Buy},
    {field::BestAsk, field::BestAsk, Lm_BS::Sell},
    {field::OddBid, field::OddBid, Lm_BS::Buy, true},
    {field::OddAsk, field::OddAsk, Lm_BS::Sell, true},
    {field::OddPrice, field::OddPrice, Lm_BS::Buy, true, true},
    {field::OddBidPrice, Last(field::OddBidPrice), Lm_BS::Buy, true},
    {field::OddAskPrice, Last(field::OddAskPrice), Lm_BS::Sell, true},
};

// Example for a bid, whose row says Buy: rule 0 keeps Buy, rule 1 gives the opposite, and a
// different value gives None, so the side stays open.
Lm_BS GetTradeSetBS(Lm_DEAL deal, Lm_BS side)
{
    constexpr int kAsClicked = 0, kOpposite = 1;
    const int rule = DealMgr()->GetTradeSetting().GetTPSettingType(deal).RTBSType;
    return rule == kAsClicked ? side : rule == kOpposite ? GetOpposite(side) : Lm_BS::None;
}
} // namespace

std::optional<COrder> CQuoteTradeLink::MakeOrder(const CString& symbol)
{
    COrder order;
    if (!DealMgr() || !DealMgr()->IsLoggedIn() || !order.SetSymbol(symbol)) return std::nullopt;
    // An order with one leg has an empty second symbol, which must not fail the check; a second
    // leg that is there must be as valid as the first.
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
    // A test stops here: the cursor shows that a click would trade, and the target gets nothing.
    if (offer.use == QuickOrder::Test) {
        SetCursor(cursor::TradeByClick);
        return true;
    }
    const auto* const clicked = std::ranges::find_if(
        kPrices, [&offer](const auto& each) { return offer.field >= each.first && offer.field <= each.last; });
    if (clicked != std::end(kPrices)) {
        order->BS = GetTradeSetBS(order->DealType, clicked->side);
        order->FromPaid = clicked->isPaid;
        // For other kinds of deal the row still decides the side, but the order type stays as it
        // was.
        if (clicked->isOddLot && order->DealType == Lm_DEAL::Stock) order->TT = Lm_TT::OddLot;
    }
    order->Price = offer.price;
    order->FromQuote = true;
    order->Offset = Lm_OFFSET::None; // the form's usual one
    return target.TakeOrder(std::move(*order));
}
