/*
 * Sums a product's orders by side and price for the ladder, and collects those that are to be
 * cancelled. Set must come first: it picks the record of sent orders for the account and product,
 * filters the list and builds the sums that the getters read. AddFills then adds reported fills to
 * these sums. Cancelling draws on both the server's list and the sent orders.
 */
#include "trade/ladder/LadderOrders.h"

#include "RvProxy/Fields.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"

namespace
{
// Both are needed: an order still working may lack the cancel flag.
bool CanCancel(const LMP_QUERYORDER_RECORD& order)
{
    return order.IsWorking && (order.ActionFlag & orderaction::Cancel) != 0;
}

int GetPrice(const LMP_QUERYORDER_RECORD& order) { return GetLadderPrice(order.StockID, order.PT, order.Price); }
} // namespace

bool HasLadderPrice(Lm_TT type) { return !IsOddLot(type) && type != Lm_TT::FixedPrice && !HasTwoLegs(type); }

// Prices become whole numbers, so they can be compared and used as keys: 12.34 with a decimal base
// of 100 is 1234. Market orders share the one key kAtMarket.
int GetLadderPrice(const CString& symbol, Lm_PT type, double price)
{
    if (IsAtMarket(type) || price == 0) return kAtMarket; // a server may give no price for one at the limit
    return COrderUtil::Double2Long(price * CStockMgr2::GetDecimalBase(symbol));
}

void CLadderOrders::Set(const COrder& blank, SharedOrders orders, Shown shown)
{
    sent_ = CSentOrders::Get(blank.DealAcc, blank.ProdID);
    // Follows the full list, before orders without a ladder price or a server name are dropped
    // from it.
    sent_->Follow(orders);
    std::erase_if(orders,
                  [](const auto& order) { return !HasLadderPrice(order->TT) || GetServerName(*order).empty(); });
    blank_ = blank;
    orders_ = std::move(orders);
    shown_ = shown;
    sums_.clear();
    for (const auto& order : orders_) {
        Add(*order);
        if (!CanCancel(*order)) sent_->GiveBack(GetServerName(*order));
    }
}

// Call it once after Set, which clears the sums; a second call would count the fills twice. A fill
// is booked at its own price, which may differ from that of its order.
void CLadderOrders::AddFills()
{
    for (const auto& order : orders_)
        for (const LMP_QUERYMATCH_RECORD& fill : ListFills(*order))
            sums_[{fill.BS, GetLadderPrice(fill.StockID, Lm_PT::Limit, fill.Price)}].reported += fill.Vol;
}

void CLadderOrders::Add(const LMP_QUERYORDER_RECORD& order)
{
    // Of 10 ordered and 3 cancelled, 7 count, matched ones included. With FilledToo an order that
    // was wholly cancelled has 0 left and disappears.
    const int volume = order.Vol - order.CancelVol;
    const bool isShown =
        shown_ == Shown::FilledToo ? volume > 0 && (order.IsWorking || order.MatchVol > 0) : order.IsWorking;
    if (!isShown || order.IsFailed) return;
    Sum& sum = sums_[{order.BS, GetPrice(order)}];
    sum.volume += volume;
    sum.matched += order.MatchVol;
    // One cancellable order is enough to mark the price as open.
    sum.isOpen |= CanCancel(order);
}

CLadderOrders::Sum CLadderOrders::GetSum(Lm_BS side, int price) const
{
    // Looked up with find, so asking for an empty price gives zeros and adds no entry.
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

CLadderOrders::Totals CLadderOrders::GetTotals(Lm_BS side) const
{
    Totals totals;
    for (const auto& order : orders_) {
        if (order->BS != side) continue;
        totals.ordered += order->Vol;
        totals.filled += order->MatchVol;
        if (order->IsFailed) {
            // A failed order of 10 with 4 matched counts 4 as filled and 6 as failed. It skips the
            // lines below, or its rest would be counted again.
            totals.failed += order->Vol - order->MatchVol;
            continue;
        }
        totals.cancelled += order->CancelVol;
        totals.unfilled += order->GetOpenVol();
    }
    return totals;
}

// No side means both, and an empty price list means all prices. Orders already being cancelled are
// left out, so they are not cancelled twice.
OrderArray CLadderOrders::CopyCancellable(std::optional<Lm_BS> side, const std::vector<int>& prices) const
{
    OrderArray copies;
    for (const auto& order : orders_) {
        if (!CanCancel(*order) || (side && order->BS != *side)) continue;
        if (!prices.empty() && std::ranges::count(prices, GetPrice(*order)) == 0) continue;
        if (!sent_->IsCancelling(GetServerName(*order)))
            copies.emplace_back(std::make_shared<COrder>(blank_))->ImportQueryResData(*order);
    }
    return copies;
}

OrderArray CLadderOrders::TakeUnwanted(std::optional<Lm_BS> side, const std::vector<int>& prices)
{
    // Has to come before TakeUnwanted, which collects what is marked here.
    sent_->Unwant(side, prices);
    OrderArray taken = sent_->TakeUnwanted();
    for (const auto& order : CopyCancellable(side, prices)) {
        const auto isIt = [&order](const auto& one) { return GetServerName(*one) == GetServerName(*order); };
        // An order may be known from both sources; the server name keeps it from being taken
        // twice.
        if (std::ranges::none_of(taken, isIt)) taken.push_back(order);
    }
    return taken;
}
