#pragma once

#include "kyTrade/Order.h"

inline SharedOrders ShareOrders(const std::vector<LMP_QUERYORDER_RECORD>& orders)
{
    SharedOrders shared;
    for (const LMP_QUERYORDER_RECORD& order : orders)
        shared.push_back(std::make_shared<const LMP_QUERYORDER_RECORD>(order));
    return shared;
}
