#include "trade/ladder/LadderOrders.h"

#include "RvProxy/Fields.h"
#include "core/Thread.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"

#include <limits>

namespace
{
bool CanCancel(const LMP_QUERYORDER_RECORD& order)
{
    return order.IsWorking && (order.ActionFlag & orderaction::Cancel) != 0;
}

int GetPrice(const LMP_QUERYORDER_RECORD& order) { return GetLadderPrice(order.StockID, order.PT, order.Price); }
} // namespace

bool HasLadderPrice(Lm_TT type) { return !IsOddLot(type) && type != Lm_TT::FixedPrice && !HasTwoLegs(type); }

int GetLadderPrice(const CString& symbol, Lm_PT type, double price)
{
    if (IsAtMarket(type) || price == 0) return kAtMarket; // a server may give no price for one at the limit
    return COrderUtil::Double2Long(price * CStockMgr2::GetDecimalBase(symbol));
}

void CLadderOrders::Clear()
{
    std::vector<Sent> sent = std::move(sent_);
    std::erase_if(sent, [](const Sent& one) { return !one.isUnwanted; });
    *this = {};
    sent_ = std::move(sent);
}

void CLadderOrders::Set(const COrder& blank, SharedOrders orders, Shown shown)
{
    std::erase_if(sent_, [&orders](const Sent& sent) {
        const CString& name = GetServerName(*sent.order);
        const auto isIt = [&name](const auto& order) { return GetServerName(*order) == name; };
        return !sent.isUnwanted && sent.IsAnswered() && std::ranges::any_of(orders, isIt);
    });
    std::erase_if(orders,
                  [](const auto& order) { return !HasLadderPrice(order->TT) || GetServerName(*order).empty(); });
    blank_ = blank;
    orders_ = std::move(orders);
    shown_ = shown;
    sums_.clear();
    std::map<CString, std::int64_t> cancelling;
    for (const auto& order : orders_) {
        Add(*order);
        const auto known = cancelling_.find(GetServerName(*order));
        if (known != cancelling_.end() && CanCancel(*order)) cancelling.insert(*known);
    }
    cancelling_ = std::move(cancelling);
}

void CLadderOrders::AddFills()
{
    for (const auto& order : orders_)
        for (const LMP_QUERYMATCH_RECORD& fill : ListFills(*order))
            sums_[{fill.BS, GetLadderPrice(fill.StockID, Lm_PT::Limit, fill.Price)}].reported += fill.Vol;
}

void CLadderOrders::Add(const LMP_QUERYORDER_RECORD& order)
{
    const int volume = order.Vol - order.CancelVol;
    const bool isShown =
        shown_ == Shown::FilledToo ? volume > 0 && (order.IsWorking || order.MatchVol > 0) : order.IsWorking;
    if (!isShown || order.IsFailed) return;
    Sum& sum = sums_[{order.BS, GetPrice(order)}];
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
        if (!prices.empty() && std::ranges::count(prices, GetPrice(*order)) == 0) continue;
        if (Mark(GetServerName(*order)))
            taken.emplace_back(std::make_shared<COrder>(blank_))->ImportQueryResData(*order);
    }
    return taken;
}

bool CLadderOrders::Mark(const CString& name)
{
    std::int64_t& offered = cancelling_[name];
    if (GetTickCount() < offered) return false;
    offered = std::numeric_limits<std::int64_t>::max();
    return true;
}

// What is filled at once or not at all leaves nothing to cancel.
void CLadderOrders::AddSent(const OrderArray& orders)
{
    for (const auto& order : orders)
        if (order->Cond != Lm_COND::IOC && order->Cond != Lm_COND::FOK) sent_.push_back({order, GetServerName(*order)});
}

OrderArray CLadderOrders::TakeUnwanted(std::optional<Lm_BS> side, const std::vector<int>& prices)
{
    for (Sent& sent : sent_) {
        const COrder& order = *sent.order;
        if (order.DealAcc != blank_.DealAcc || (side && order.BS != *side)) continue;
        const int price = GetLadderPrice(order.ProdID, order.PT, order.Price);
        sent.isUnwanted |= prices.empty() || std::ranges::count(prices, price) > 0;
    }
    OrderArray taken = TakeCancellable(side, prices);
    std::ranges::move(TakeAnswered(), std::back_inserter(taken));
    return taken;
}

OrderArray CLadderOrders::TakeAnswered(const OrderArray& sent)
{
    OrderArray taken;
    for (const Sent& one : sent_)
        if (one.isUnwanted && one.IsAnswered() && Mark(GetServerName(*one.order)))
            taken.push_back(std::make_shared<COrder>(*one.order));
    std::erase_if(sent_, [&sent](const Sent& one) {
        return one.IsAnswered() ? one.isUnwanted : std::ranges::count(sent, one.order) > 0;
    });
    return taken;
}

void CLadderOrders::GiveBack(const OrderArray& orders, int after)
{
    for (const auto& order : orders)
        if (const auto known = cancelling_.find(GetServerName(*order)); known != cancelling_.end())
            known->second = GetTickCount() + after;
}
