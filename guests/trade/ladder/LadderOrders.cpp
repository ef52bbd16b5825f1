/*
 * Files one account's orders in a symbol by side and price, so that a row of the ladder gets its
 * volumes by one lookup. Set filters the list and builds the sums anew; AddFills adds to the same
 * sums and so must follow it, once for each Set. GetTotals and CollectOpen go through the orders
 * themselves, and CollectOpen also asks the trade center for sent ones that the list does not have
 * yet.
 */
#include "trade/ladder/LadderOrders.h"

#include "RvProxy/Fields.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/ServerName.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"

namespace
{
int GetPrice(const LMP_QUERYORDER_RECORD& order) { return GetLadderPrice(order.StockID, order.PT, order.Price); }
} // namespace

bool HasLadderPrice(Lm_TT type) { return !IsOddLot(type) && type != Lm_TT::FixedPrice && !HasTwoLegs(type); }

int GetLadderPrice(const CString& symbol, Lm_PT type, double price)
{
    if (IsAtMarket(type) || price == 0) return kAtMarket; // a server may give no price for one at the limit
    // With a decimal base of 100, a price of 12.35 becomes 1235.
    return COrderUtil::Double2Long(price * CStockMgr2::GetDecimalBase(symbol));
}

void CLadderOrders::Set(const COrder& blank, SharedOrders orders, Shown shown)
{
    std::erase_if(orders,
                  [](const auto& order) { return !HasLadderPrice(order->TT) || GetServerName(*order).empty(); });
    blank_ = blank;
    orders_ = std::move(orders);
    shown_ = shown;
    sums_.clear();
    for (const auto& order : orders_)
        Add(*order);
}

void CLadderOrders::AddFills()
{
    for (const auto& order : orders_)
        for (const LMP_QUERYMATCH_RECORD& fill : ListFills(*order))
            sums_[{fill.BS, GetLadderPrice(fill.StockID, Lm_PT::Limit, fill.Price)}].reported += fill.Vol;
}

void CLadderOrders::Add(const LMP_QUERYORDER_RECORD& order)
{
    // What is filled stays in: of 10 with 3 cancelled and 2 filled, volume is 7 and matched 2.
    const int volume = order.Vol - order.CancelVol;
    const bool isShown =
        shown_ == Shown::FilledToo ? volume > 0 && (order.IsWorking || order.MatchVol > 0) : order.IsWorking;
    if (!isShown || order.IsFailed) return;
    Sum& sum = sums_[{order.BS, GetPrice(order)}];
    sum.volume += volume;
    sum.matched += order.MatchVol;
    // One order that can be cancelled is enough to make the whole price open.
    sum.isOpen |= CanCancel(order);
}

CLadderOrders::Sum CLadderOrders::GetSum(Lm_BS side, int price) const
{
    const auto found = sums_.find({side, price});
    return found != sums_.end() ? found->second : Sum();
}

CLadderOrders::Sum CLadderOrders::GetTotal(Lm_BS side) const
{
    Sum total;
    for (const auto& [key, sum] : sums_) {
        if (key.first != side) continue;
        total.volume += sum.volume;
        total.matched += sum.matched;
        total.reported += sum.reported;
        total.isOpen |= sum.isOpen;
    }
    return total;
}

std::set<int> CLadderOrders::ListOpenPrices() const
{
    std::set<int> prices;
    for (const auto& [place, sum] : sums_)
        if (sum.isOpen && place.second != kAtMarket) prices.insert(place.second);
    return prices;
}

CLadderOrders::Totals CLadderOrders::GetTotals(Lm_BS side) const
{
    Totals totals;
    for (const auto& order : orders_) {
        if (order->BS != side) continue;
        totals.ordered += order->Vol;
        totals.filled += order->MatchVol;
        if (order->IsFailed) {
            // The unfilled rest of a failed order counts as failed alone, so it must not reach the
            // two sums below: 5 ordered and 2 filled give 3 failed.
            totals.failed += order->Vol - order->MatchVol;
            continue;
        }
        totals.cancelled += order->CancelVol;
        totals.unfilled += order->GetOpenVol();
    }
    return totals;
}

OrderArray CLadderOrders::CollectOpen(std::optional<Lm_BS> side, const std::vector<int>& prices) const
{
    const auto isMeant = [&](Lm_BS itsSide, int price) {
        return side.value_or(itsSide) == itsSide && (prices.empty() || std::ranges::count(prices, price) > 0);
    };
    OrderArray open;
    std::set<CString> listed;
    for (const auto& order : orders_) {
        // Noted before the test, so that ListSent also hears of orders that are finished or not
        // meant.
        listed.insert(GetServerName(*order));
        if (CanCancel(*order) && isMeant(order->BS, GetPrice(*order)))
            open.emplace_back(std::make_shared<COrder>(blank_))->ImportQueryResData(*order);
    }
    for (const auto& order : DealMgr()->GetTradeCenter().ListSent(blank_.DealAcc, listed)) {
        // The trade center was asked by account only; other symbols have to be dropped here.
        if (order->ProdID != blank_.ProdID || !HasLadderPrice(order->TT)) continue;
        if (isMeant(order->BS, GetLadderPrice(order->ProdID, order->PT, order->Price))) open.push_back(order);
    }
    return open;
}

OrderArray CLadderOrders::CopyCancellable(std::optional<Lm_BS> side, const std::vector<int>& prices) const
{
    OrderArray orders = CollectOpen(side, prices);
    std::erase_if(orders, [](const auto& order) {
        // Without a server name there is nothing yet to cancel by, and one that is being cancelled
        // must not be cancelled twice.
        return GetServerName(*order).empty() || DealMgr()->GetTradeCenter().IsCancelling(*order);
    });
    return orders;
}
