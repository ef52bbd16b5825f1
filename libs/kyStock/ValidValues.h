// Whether a value of the market can be used, and where a symbol's special states are told.
#pragma once

#include "RvProxy/RvTypes.h"

constexpr bool IsValidSeconds(int secondOfDay) { return secondOfDay >= 1 && secondOfDay <= 24 * 60 * 60; }
constexpr bool IsValidDouble(double value) { return value >= 0; } // what is missing is negative

inline constexpr int kSubSpread = 1; // sub-type of futures: between two of them

// A spread may be zero or less.
constexpr bool IsValidPrice(int price, int type, int subType)
{
    return type == kTypeFuture && subType == kSubSpread ? price != kNoInt : IsValidPositive(price);
}

// While a stock is traded under special rules, some of its values stand in other fields.
constexpr int MapNoticeCharToField(int field)
{
    constexpr std::pair<int, int> kFields[] = {
        {field::Time, 467},
        {field::Price, 468},
        {field::Volume, 469},
        {field::TotalVolume, 470},
        {field::Side, 473},
        {field::Change, 479},
        {field::ChangeRatio, 480},
    };
    for (const auto& [usual, special] : kFields)
        if (usual == field) return special;
    return field;
}
