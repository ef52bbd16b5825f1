// An indicator as the customer has set it.
#pragma once

#include "core/Text.h"

#include <array>

// Those of the catalog that the program names; pages store the numbers.
namespace indicator
{
inline constexpr int RSI = 1001;
inline constexpr int KD = 1002;
inline constexpr int FastKD = 1003;
inline constexpr int MACD = 1004;
inline constexpr int MAOsc = 1009;
inline constexpr int CCI = 1016;
inline constexpr int KDJ = 1030;
inline constexpr int NewPriceLine = 1031;
inline constexpr int Volume = 2001;
inline constexpr int VA = 2004;

// Over the bars.
inline constexpr int FirstAverage = 3001;
inline constexpr int Alligator = 3009;
inline constexpr int Channel = 3010;
inline constexpr int Bands = 3011;
inline constexpr int SAR = 3012;
inline constexpr int CDP = 3013;
inline constexpr int Ichimoku = 3014;
inline constexpr int PriceVolumes = 3015;
inline constexpr int Zigzag = 3016;
inline constexpr int Gates = 3017;
} // namespace indicator

struct IndicatorSetting {
    int id = indicator::RSI;
    std::array<int, 4> params = {6, 12, 2, 3};
    CString text;                                           // a symbol, or the key of a figure
    int kind = 0;                                           // of an option's figure
    std::array<bool, 4> lines = {true, true, false, false}; // count only for lines that have a switch

    friend bool operator==(const IndicatorSetting&, const IndicatorSetting&) = default;
};
