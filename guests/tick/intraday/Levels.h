// The four prices of support and resistance that the data service reckons for a symbol, the highest first.
#pragma once

#include "core/Missing.h"
#include "core/Text.h"

#include <array>

class CStockKey;

struct SRLevel {
    int price = kNoInt;
    CString priceText;
    CString note; // a line for each level at this price
};
inline constexpr int kLevelCount = 4;
using Levels = std::array<SRLevel, kLevelCount>;

// What is at hand. The rest is asked for, and comes with DBDataChange and InfoDataChange.
Levels LoadSRLabels(const CStockKey& key);
