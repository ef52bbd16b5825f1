/*
 * Compares the filled volumes of successive order lists, kept by server name, and returns the
 * actions due where one has grown.
 */
#include "trade/quick/FillActions.h"

#include "trade/ladder/LadderOrders.h"

void CFillActions::Watch(const OrderArray& sent)
{
    for (const auto& order : sent)
        if (!GetServerName(*order).empty()) known_[GetServerName(*order)] = order->MatchVol;
}

void CFillActions::Exclude(const OrderArray& sent)
{
    for (const auto& order : sent)
        done_.insert(GetServerName(*order));
}

std::vector<CFillActions::Due> CFillActions::Take(const std::vector<COrder>& orders)
{
    std::vector<Due> due;
    for (const COrder& order : orders) {
        const auto [known, isNew] = known_.try_emplace(GetServerName(order), order.MatchVol);
        // A first sighting only records the volume. After that, 0 known and 2 now is a fill, and
        // the new volume is stored.
        const bool isFilled = !isNew && std::exchange(known->second, order.MatchVol) < order.MatchVol;
        const Rule& rule = GetRule(order.BS);
        if (isFilled && rule.action != FillAction::None && done_.insert(GetServerName(order)).second)
            due.push_back({rule, order.BS, GetLadderPrice(order)});
    }
    return due;
}
