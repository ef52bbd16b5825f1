/*
 * Keeps the values of one prepared order consistent while they are changed one by one, and judges
 * the order before and after it is sent. The setters of COrderEditor write through a reference
 * into the caller's order and then repair what depends on the new value: volume unit, credit,
 * condition and price. The free functions read the same fields; StateWord and StatusDesc tell how
 * far the sending has come. FromQuote and a Price of 0 together mark an order that still waits for
 * the market: OfferPrice puts it into that state and TakeOffer ends it, at once or when a later
 * update calls it again.
 */
#include "trade/buckets/OrderEditor.h"

#include "RvProxy/Fields.h"
#include "kyReport/StockTradeRec.h"
#include "kyStock/StockKey.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "resources/texts/Bookmarks.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/OrderLists.h"
#include "resources/texts/QuickTrade.h"
#include "trade/accounts/Position.h"
#include "ui/Seen.h"

#include <limits>

using namespace preparedorder;

namespace
{
bool IsContract(const COrder& order) { return GetAccountKind(order.TT) == AccountKind::Futures; }

int GetToday(const COrder& order) { return DealMgr()->GetOrderDay(order.TT, order.TSID); }

int GetLastDay(const CString& symbol)
{
    CString text;
    return CStaticKey(symbol).GetFieldString(field::LastTradingDate, text);
}
} // namespace

// --- What it is

bool preparedorder::HasKnownProducts(const COrder& order)
{
    const auto [first, second] = COrderUtil::GetLegs(order);
    return COrderUtil::IsValidSymbol(first.symbol) &&
           (!HasTwoLegs(order.TT) || COrderUtil::IsValidSymbol(second.symbol));
}

bool preparedorder::SellsOnly(const COrder& order) { return order.OT == Lm_OT::SellFirst; }
bool preparedorder::HasCondition(const COrder& order) { return order.TT == Lm_TT::Regular || IsContract(order); }
bool preparedorder::HasCredit(const COrder& order) { return IsInLots(order.TT); }

int preparedorder::GetUnit(const COrder& order) { return CStockTradeRec::GetVolumeUnit(order); }

// A spread may stand at 0, and then stays there.
bool preparedorder::TakeOffer(COrder& order)
{
    // An order on its way is left alone, so its price cannot change before the answer has come.
    const bool lacksPrice = order.FromQuote && order.Price == 0 && HasLimit(order);
    const std::optional<double> price = lacksPrice && !IsOnItsWay(order) ? GetFitPrice(order) : std::nullopt;
    if (!price) return false;
    order.Price = *price;
    // With one leg FromQuote stays true, so a price of 0 would still wait for a better one. With
    // two legs it is cleared, because 0 is then a real spread; the function still returns false
    // for it.
    order.FromQuote = !HasTwoLegs(order.TT);
    return order.Price != 0;
}

// --- After it was sent

bool preparedorder::IsOnItsWay(const COrder& order)
{
    return order.StateWord & orderstate::Sent && order.StatusDesc.empty();
}

bool preparedorder::MayStand(const COrder& order) { return order.StateWord & orderstate::NotBack; }

bool preparedorder::IsAccepted(const COrder& order)
{
    // With both NotBack and Unknown set the order may stand at the server without a confirmation:
    // MayStand is true, this is false.
    return MayStand(order) && !(order.StateWord & orderstate::Unknown);
}

bool preparedorder::WasForEarlierDay(const COrder& order)
{
    // An order with UseGTD outlives its day and is left out, as is one whose trading date was
    // never set.
    return IsAccepted(order) && !order.UseGTD && order.TDate != CTime() && order.TDate.GetDate() < GetToday(order);
}

CString preparedorder::DescribeOutcome(const COrder& order)
{
    if (order.StatusDesc.empty()) return {};
    if (IsAccepted(order)) return Format(text::ListAtServer, order.OrderNo);
    const CString reason = Replace(order.ErrMsg, "\n", " ");
    return reason.empty() ? order.StatusDesc : order.StatusDesc + "：" + reason;
}

// --- What he is asked

CString preparedorder::AskToSendAgain(const OrderArray& orders)
{
    OrderArray sent = orders;
    // MayStand decides here, not IsAccepted, so that orders with an unknown outcome are asked
    // about too.
    std::erase_if(sent, [](const auto& order) { return !MayStand(*order); });
    if (sent.empty()) return {};
    return sent.size() == 1 ? Format(text::ListSendOneAgain, sent[0]->FormatSymbolString())
                            : Format(text::ListSendAgain, sent.size());
}

CString preparedorder::AskToDelete(const OrderArray& orders)
{
    const CString name = orders.size() == 1 ? orders[0]->FormatSymbolString() + "\n" : CString();
    return name + CString(text::ConfirmDelete);
}

// --- Before it is sent

std::optional<preparedorder::Fault> preparedorder::FindFault(COrder& order)
{
    const auto [first, second] = COrderUtil::GetLegs(order);
    // Two option legs on the same side have their prices added, and a sum of 0 is no price. With
    // opposite sides the price is a difference, which may well be 0.
    const bool isSum = order.TT == Lm_TT::OptionCombination && first.side == second.side;
    const bool mayBeZero = HasTwoLegs(order.TT) && !isSum && !order.FromQuote; // and does not wait for its quote
    const bool needsPrice = HasLimit(order) && !mayBeZero;
    DealMgr()->GetOrderTDate(order);
    // Only the first fault is reported, so the order of the tests is the order in which he is
    // asked for things. IsValid comes last, for what has no text of its own here.
    if (order.StateWord & orderstate::Suspended) return Fault{"CHECK_STOP", text::TradingSuspended};
    if (first.side == Lm_BS::None) return Fault{"CHECK_BS", text::ListChooseSide};
    if (needsPrice && order.Price == 0) return Fault{"CHECK_PRICE", text::ListEnterPrice};
    if (!HasBeenSeen(order.OfferedAt)) return Fault{"CHECK_PRICE", text::FormPriceIsNew};
    if (order.Vol == 0) return Fault{"CHECK_VOL", text::EnterVolume};
    const OrderCheck check = order.IsValid();
    if (check == OrderCheck::Valid) return std::nullopt;
    const bool isVolume = check == OrderCheck::Fraction || check == OrderCheck::TooLarge;
    const char* const kind = check == OrderCheck::LotsApart ? "CHECK_ZERO" : isVolume ? "CHECK_VOL" : "CHECK_ORDER";
    return Fault{kind, COrderUtil::OrderCheckErrorString(check, order)};
}

// --- Its end

// Orders of these markets end with their day, so the field is free for the last day of the product.
void preparedorder::NameProduct(COrder& order)
{
    // Stands before the return below, because orders that are neither contracts nor warrants need
    // it as well.
    if (!MaySettleInOwnCurrency(order)) order.SettleCurrency = kAnyCurrency;
    if (!IsContract(order) && (order.DealType != Lm_DEAL::Stock || !IsWarrant(order.ProdID))) return;
    const auto name = [](CString& symbol, CString& words) {
        const CStaticKey contract(COrderUtil::GetOrderedSymbol(symbol));
        // A symbol that is not known keeps both its id and its name.
        if (!contract.IsKnown()) return;
        symbol = contract.GetID();
        words = contract.GetName();
    };
    name(order.ProdID, order.ProdName);
    name(order.ProdID2, order.ProdName2);
    // The legs are read again, since the ids may just have been replaced. A pair ends with its
    // earlier leg: of one in March and one in April, March's day is stored.
    const auto [first, second] = COrderUtil::GetLegs(order);
    order.GTDEndDate = GetLastDay(first.symbol);
    if (!second.symbol.empty()) order.GTDEndDate = std::min(order.GTDEndDate, GetLastDay(second.symbol));
}

bool preparedorder::HasEnded(const COrder& order)
{
    // Overseas the field holds the end date that he chose, not the product's last day. On the last
    // day itself the order has not ended yet.
    return order.DealType != Lm_DEAL::Overseas && IsValidDate(order.GTDEndDate) && order.GTDEndDate < GetToday(order);
}

bool preparedorder::MaySettleInOwnCurrency(const COrder& order)
{
    return !order.ProdID.ends_with(".SH") && !order.ProdID.ends_with(".JP");
}

// --- Changes

// 20 shares must not become 20 lots: as in an order form, he enters the number anew.
void COrderEditor::ForgetVolumeOf(int unit)
{
    if (GetUnit(order_) != unit) order_.Vol = 0;
}

void COrderEditor::SetSession(Lm_TT type)
{
    if (type == order_.TT) return;
    // The unit has to be read before the type changes, or ForgetVolumeOf would compare the new
    // unit with itself.
    const int unit = GetUnit(order_);
    order_.TT = type;
    ForgetVolumeOf(unit);
    if (!HasCredit(order_) || (SellsOnly(order_) && type != Lm_TT::Regular)) order_.OT = Lm_OT::Cash;
    if (!HasCondition(order_)) order_.Cond = Lm_COND::ROD;
    if (!TakesPriceType(type, order_.PT) || type == Lm_TT::FixedPrice) order_.PT = Lm_PT::Limit;
    // Comes last, because TakeOffer judges the order by the type and price type set above.
    OfferPrice();
}

void COrderEditor::SetInShares(bool isOddLot)
{
    const int unit = GetUnit(order_);
    order_.ETT = isOddLot;
    ForgetVolumeOf(unit);
}

void COrderEditor::SetCredit(Lm_OT credit)
{
    const bool soldOnly = SellsOnly(order_);
    order_.OT = credit;
    if (soldOnly && !SellsOnly(order_)) order_.BS = Lm_BS::None; // he has never chosen to sell
    if (!SellsOnly(order_)) return;
    order_.BS = Lm_BS::Sell;
    if (order_.TT != Lm_TT::Regular) SetSession(Lm_TT::Regular);
    // SetSession can put the credit back to cash, so it is written once more.
    order_.OT = credit;
}

void COrderEditor::SetSide(Lm_BS side)
{
    order_.BS = side;
    if (side == Lm_BS::Buy && SellsOnly(order_)) order_.OT = Lm_OT::Cash;
}

void COrderEditor::SetVolume(double shown)
{
    // The limit is applied while the number is still a double, as converting one beyond the range
    // of int is undefined. With a unit of 1000, an entry of 3000000 would be 3000000000 and is
    // stored as 2147483647.
    order_.Vol = static_cast<int>(std::min<double>(shown * GetUnit(order_), std::numeric_limits<int>::max()));
}

void COrderEditor::SetPrice(double price)
{
    // Read before the type changes: only a change to a limit settles the condition anew, so a new
    // price for a limit order keeps the condition he chose.
    const bool wasLimit = HasOwnPrice(order_.PT);
    if (!wasLimit) order_.PT = Lm_PT::Limit;
    order_.Price = price;
    order_.FromQuote = false; // the market's does not replace it
    if (!wasLimit) SettleCondition();
}

void COrderEditor::SetPriceType(Lm_PT type)
{
    order_.PT = type;
    order_.UseGTD = type == Lm_PT::LongLasting;
    OfferPrice();
    SettleCondition();
}

// One that he has entered waits in the order for its next limit.
void COrderEditor::OfferPrice()
{
    // A price taken from a quote is dropped and fetched again. If there is no quote yet, Price 0
    // and FromQuote remain, and a later TakeOffer fills it in.
    if (!order_.FromQuote && order_.Price != 0) return;
    order_.Price = 0;
    order_.FromQuote = true;
    TakeOffer(order_);
}

void COrderEditor::SettleCondition()
{
    if (!IsContract(order_)) return;
    order_.Cond = DealMgr()->ConditionForPriceKind(order_);
    const std::vector<Lm_COND> conditions = GetConditions(order_.TT, order_.PT);
    // The proposed condition counts only if the type and price type allow it; otherwise the first
    // allowed one is taken, so the list must not be empty.
    if (std::ranges::count(conditions, order_.Cond) == 0) order_.Cond = conditions.front();
}

// No market order lasts.
void COrderEditor::SetLongLasting(bool lasts)
{
    if (IsAtMarket(order_.PT)) return;
    order_.PT = lasts ? Lm_PT::LongLasting : Lm_PT::Limit;
    order_.UseGTD = lasts;
}

void COrderEditor::SetEndDate(int date)
{
    order_.GTDEndDate = date;
    SetLongLasting(true);
}

void COrderEditor::FillIn()
{
    // Side, volume, condition and price are filled in only where they are missing; the offset of a
    // contract is always set anew.
    const CTPSettingType& defaults = DealMgr()->GetTradeSetting().GetTPSettingType(order_.DealType);
    // Overseas the default counts lots: 2 pieces with a lot size of 500 are passed to SetVolume as
    // 1000.
    const int lot = order_.DealType == Lm_DEAL::Overseas ? COrderUtil::GetLotSize(order_.ProdID) : 1;
    if (order_.BS == Lm_BS::None) order_.BS = defaults.DefBuySell;
    if (order_.Vol == 0) SetVolume(std::max(defaults.DefPieces, 0) * lot);
    if (IsContract(order_)) {
        const std::optional<Lm_OFFSET> usual = DealMgr()->GetTradeSetting().m_SafeSetting.GetDefaultOffset();
        order_.Offset = order_.TT == Lm_TT::Futures && usual ? *usual : Lm_OFFSET::Automatic;
    }
    if (order_.Cond == Lm_COND::None) order_.Cond = HasCondition(order_) ? defaults.DefCond : Lm_COND::ROD;
    // Comes after the side is filled in, so that GetFitPrice sees the completed order. Without a
    // price it stays 0.
    if (order_.Price == 0 && HasLimit(order_)) order_.Price = GetFitPrice(order_).value_or(0);
}
