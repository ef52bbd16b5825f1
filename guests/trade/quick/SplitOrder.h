// Large orders for stocks as several small ones.
#pragma once

#include "kyTrade/Order.h"

// In pieces of so many lots at most. His limits hold for the whole: an order that breaks one, other than on
// prices, stays in one piece, for the gate to refuse.
OrderArray SplitOrder(const COrder& order, int mostLots);
