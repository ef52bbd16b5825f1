#include "trade/ladder/LadderOrders.h"

#include "RvProxy/Fields.h"
#include "core/Thread.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"

#include <limits>
#include <set>

namespace
{
bool CanCancel(const COrder& order) { return order.IsWorking && (order.ActionFlag & orderaction::Cancel) != 0; }
} // namespace

bool HasLadderPrice(Lm_TT type) { return !IsOddLot(type) && type != Lm_TT::FixedPrice && !HasTwoLegs(type); }

int GetLadderPrice(const COrder& order)
{
    if (IsAtMarket(order.PT) || order.Price == 0) return kAtMarket; // a server may give no price for one at the limit
    return COrderUtil::Double2Long(order.Price * CStockMgr2::GetDecimalBase(order.ProdID));
}

void CLadderOrders::Set(const SharedOrders& orders, Shown shown)
{
    orders_.clear();
    sums_.clear();
    shown_ = shown;
    std::set<CString> open;
    for (const auto& order : orders) {
        if (!HasLadderPrice(order->TT) || GetServerName(*order).empty()) continue;
        if (CanCancel(*order)) open.insert(GetServerName(*order));
        orders_.push_back(order);
        Add(*order);
    }
    std::erase_if(cancelling_, [&open](const auto& each) { return !open.contains(each.first); });
}

void CLadderOrders::AddFills(const SharedOrders& fills)
{
    for (const auto& fill : fills)
        if (HasLadderPrice(fill->TT)) sums_[{fill->BS, GetLadderPrice(*fill)}].reported += fill->FillVol;
}

void CLadderOrders::Add(const COrder& order)
{
    const int volume = order.Vol - order.CancelVol;
    const bool isShown =
        shown_ == Shown::FilledToo ? volume > 0 && (order.IsWorking || order.MatchVol > 0) : order.IsWorking;
    if (!isShown || order.IsFailed) return;
    Sum& sum = sums_[{order.BS, GetLadderPrice(order)}];
    sum.volume += volume;
    sum.matched += order.MatchVol;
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

CLadderOrders::Totals CLadderOrders::GetTotals(Lm_BS side) const
{
    Totals totals;
    for (const auto& order : orders_) {
        if (order->BS != side) continue;
        totals.ordered += order->Vol;
        totals.filled += order->MatchVol;
        if (order->IsFailed) {
            totals.failed += order->Vol - order->MatchVol;
            continue;
        }
        totals.cancelled += order->CancelVol;
        totals.unfilled += order->GetOpenVol();
    }
    return totals;
}

OrderArray CLadderOrders::TakeCancellable(std::optional<Lm_BS> side, const std::vector<int>& prices)
{
    OrderArray taken;
    for (const auto& order : orders_) {
        if (!CanCancel(*order) || (side && order->BS != *side)) continue;
        if (!prices.empty() && std::ranges::count(prices, GetLadderPrice(*order)) == 0) continue;
        std::int64_t& offered = cancelling_[GetServerName(*order)];
        if (GetTickCount() < offered) continue;
        offered = std::numeric_limits<std::int64_t>::max();
        taken.push_back(std::make_shared<COrder>(*order));
    }
    return taken;
}

void CLadderOrders::GiveBack(const OrderArray& orders, int after)
{
    for (const auto& order : orders)
        if (const auto known = cancelling_.find(GetServerName(*order)); known != cancelling_.end())
            known->second = GetTickCount() + after;
}
