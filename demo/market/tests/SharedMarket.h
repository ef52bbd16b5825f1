// One house market for all tests of the program: making one takes a moment.
#pragma once

#include "market/Market.h"

inline house::Market& GetMarket()
{
    static house::Market market;
    return market;
}
