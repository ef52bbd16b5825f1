// The limits of CTradeSafeSetting that bar whole kinds of orders, and prices far from the market's.
#pragma once

#include "kyTrade/TradeSetting.h"

namespace safety
{
inline constexpr double kLeastPercent = 0.1;
inline constexpr double kMostPercent = 99.9;

// In words for him; empty: none. The market's price is 0 where it is unknown.
CString FindKindBreach(const CTradeSafeSetting& limits, const COrder& order);
bool NeedsMarketPrice(const CTradeSafeSetting& limits, const COrder& order); // to find out how far its own is
CString FindDistanceBreach(const CTradeSafeSetting& limits, Lm_BS side, double price, double market);

CString AddAdvice(const CString& breach); // and where he changes his limits; empty: none
} // namespace safety
