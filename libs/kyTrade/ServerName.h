// What the server calls an order, or the order of a fill. One that came by another way may have a number and no id.
#pragma once

#include "core/Text.h"

template <class Order>
const CString& GetServerName(const Order& order) // empty: the server does not know it
{
    return order.OID.empty() ? order.OrderNo : order.OID;
}
