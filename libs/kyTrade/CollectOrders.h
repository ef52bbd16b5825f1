// Orders that belong together, such as the legs of a synthetic future, are collected where the customer sends them.
#pragma once

#include "kyTrade/Order.h"
#include "ui/Message.h"

// To the main window, which shows the list of their market. True: all of them are in it; false: none.
inline constexpr Message<bool(const OrderArray& orders)> WM_COLLECTORDERS{0x561};
