// Indices: what a day of all their members comes to.
#pragma once

#include "exchange/DayMaker.h"

namespace house
{
struct BasketDay {
    // The worth of all members, in the index's own units, and the mixture of their curves.
    double before = 0;
    double reference = 0; // without what they pay that day
    double after = 0;
    Weights weights{};

    // What they have traded, in units of 10,000, along each volume curve, and how they ended. With the funds of a whole
    // market, and without its warrants.
    std::array<double, Curves::kVolumes> amounts{};
    double volume = 0; // in lots
    int rising = 0;    // those at the limit included
    int falling = 0;
    int atLimitUp = 0;
    int atLimitDown = 0;
    double risingAmount = 0;
    double fallingAmount = 0;

    double GetAmount() const { return std::reduce(amounts.begin(), amounts.end()); }
};

// Issues whose price lies above, or below, all closes of so many trading days before.
inline constexpr int kExtremeDays = 60;
struct Extremes {
    int highs = 0;
    int lows = 0;
};
} // namespace house
