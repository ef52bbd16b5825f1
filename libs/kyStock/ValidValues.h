// Whether a value of the market can be used.
#pragma once

#include "RvProxy/RvTypes.h"

constexpr bool IsValidSeconds(int secondOfDay) { return secondOfDay >= 1 && secondOfDay <= 24 * 60 * 60; }

inline constexpr int kSubSpread = 1; // sub-type of futures: between two of them

// A spread may be zero or less.
constexpr bool IsValidPrice(int price, int type, int subType)
{
    return type == kTypeFuture && subType == kSubSpread ? price != kNoInt : IsValidPositive(price);
}
