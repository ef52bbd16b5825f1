/*
 * Finds the orders whose filled volume has grown from one list to the next and sees that each
 * starts one action at most. A window calls Take with each new list, then Begin for what is due,
 * and Exclude before its action sends orders. What it has seen is its own; what has been acted on
 * is shared by all windows through Begun.
 */
#include "trade/quick/FillActions.h"

#include "kyTrade/ServerName.h"
#include "trade/ladder/LadderOrders.h"

struct CFillActions::Begun {
    std::set<OrderKey> orders;
    OrderArray sent; // they get new names once the brokerage has replaced them

    static std::shared_ptr<Begun> Get()
    {
        // A weak pointer, so the shared record goes with the last window and the next one starts
        // afresh.
        static std::weak_ptr<Begun> all;
        std::shared_ptr<Begun> begun = all.lock();
        if (!begun) all = begun = std::make_shared<Begun>();
        return begun;
    }
};

namespace
{
template <class Order>
CFillActions::OrderKey MakeKey(const CString& account, const Order& order)
{
    return {order.TDate.GetDate(), account, GetServerName(order)};
}

CFillActions::OrderKey GetKey(const COrder& order) { return MakeKey(order.DealAcc, order); }
} // namespace

CFillActions::CFillActions() : begun_(Begun::Get()) {}

void CFillActions::Reset()
{
    known_.clear();
    hasList_ = false;
}

void CFillActions::Watch(const std::vector<COrder>& sent)
{
    for (const COrder& order : sent)
        if (!GetServerName(order).empty()) known_[GetKey(order)] = order.MatchVol;
}

std::vector<CFillActions::Due> CFillActions::Take(const CString& account, const SharedOrders& orders)
{
    const bool isFirst = !std::exchange(hasList_, true);
    std::vector<Due> due;
    for (const auto& each : orders) {
        const LMP_QUERYORDER_RECORD& order = *each;
        if (!HasLadderPrice(order.TT)) continue;
        const OrderKey key = MakeKey(account, order);
        // In the first list fills are history, later an unknown order counts from 0. Seen first
        // with 3 filled, an order is not due; at 5 it is, and at 6 done_ holds it back.
        const auto known = known_.try_emplace(key, isFirst ? order.MatchVol : 0).first;
        const bool isFilled = std::exchange(known->second, order.MatchVol) < order.MatchVol;
        const Rule& rule = GetRule(order.BS);
        if (isFilled && rule.action != FillAction::None && done_.insert(key).second)
            due.push_back({rule, order.BS, GetLadderPrice(order.StockID, order.PT, order.Price), key});
    }
    return due;
}

bool CFillActions::Begin(const Due& due)
{
    // Keys of sent orders are made anew at each call, because their names can change after
    // Exclude.
    const auto isIt = [&due](const auto& sent) { return GetKey(*sent) == due.order; };
    return std::ranges::none_of(begun_->sent, isIt) && begun_->orders.insert(due.order).second;
}

void CFillActions::Exclude(const OrderArray& orders)
{
    for (const auto& order : orders)
        begun_->orders.insert(GetKey(*order));
    std::ranges::copy(orders, std::back_inserter(begun_->sent));
}
