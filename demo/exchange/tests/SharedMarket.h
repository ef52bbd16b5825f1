// One house market for all tests of the program: making one takes a moment.
#pragma once

#include "clock/Clock.h"
#include "exchange/Market.h"

#include <gtest/gtest.h>

inline house::Market& GetMarket()
{
    static house::Market market;
    return market;
}

// A day that stands still at noon: what the market tells depends on its date.
struct Noon : testing::Test {
    Noon() { house::SetClock({20261225, 12 * 3'600'000}, 0); }
    ~Noon() override { house::ResetClock(); }
};
