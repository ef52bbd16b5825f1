// The limits of CTradeSafeSetting that bar whole kinds of orders, and prices far from the market's.
#pragma once

#include "kyTrade/TradeSetting.h"

namespace safety
{
// --- Bits of m_dwStockFlags
inline constexpr unsigned BarredKinds = 0x40;  // with the sub-flags below
inline constexpr unsigned NotFarAbove = 0x80;  // a buyer's price, by m_dStockLimit1 percent
inline constexpr unsigned NotFarBelow = 0x100; // a seller's, by m_dStockLimit2

// --- Of m_dwStockSubFlags
inline constexpr unsigned Emerging = 0x10;
inline constexpr unsigned OddLots = 0x20;
inline constexpr unsigned FixedPrice = 0x40;

// --- Of m_dwTFXFlags
inline constexpr unsigned WritesNoOptions = 0x10;

// --- Of m_dwHKFlags, and the values of m_nHKChoice
inline constexpr unsigned LimitsHongKong = 0x1;
inline constexpr int kNotAtMarket = 0;
inline constexpr int kSellsOnly = 1;

inline constexpr double kLeastPercent = 0.1;
inline constexpr double kMostPercent = 99.9;

// In words for him; empty: none. The market's price is 0 where it is unknown.
CString FindKindBreach(const CTradeSafeSetting& limits, const COrder& order);
bool NeedsMarketPrice(const CTradeSafeSetting& limits, const COrder& order); // to find out how far its own is
CString FindDistanceBreach(const CTradeSafeSetting& limits, Lm_BS side, double price, double market);
} // namespace safety
