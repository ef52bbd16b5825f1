/*
 * Copies each order into a shared read-only object of its own, in the same sequence.
 */
#pragma once

#include "kyTrade/Order.h"

inline SharedOrders ShareOrders(const std::vector<COrder>& orders)
{
    SharedOrders shared;
    for (const COrder& order : orders)
        shared.push_back(std::make_shared<const COrder>(order));
    return shared;
}
