// Data sets that the bars carry as extra values, shown as they are or set against each other.
#pragma once

#include "formulas/Formula.h"

// The first extra value.
WholeFormula CalcAvgTradeVolume;
inline constexpr WholeFormula* CalcRealSellRatio = CalcAvgTradeVolume;
inline constexpr WholeFormula* CalcOpenInterest = CalcAvgTradeVolume;
WholeFormula CalcTrustOpenInterest;
WholeFormula CalcSpread; // with the other sign

// The first extra value, where it is not 0.
RangeFormula CalcExtraSeriesRange;
inline constexpr WholeFormula* CalcExtraSeries = CalcWhole<CalcExtraSeriesRange>;

// The first two extra values and their difference.
WholeFormula CalcInOutVolume; // the second less the first
inline constexpr WholeFormula* CalcAvgInOutVolume = CalcInOutVolume;
WholeFormula CalcBuySellCount; // the first less the second
WholeFormula CalcBidAsk;       // the same, from the second bar on
inline constexpr WholeFormula* CalcAvgBidAsk = CalcBidAsk;

// The second in percent of both.
WholeFormula CalcInOutRatio;

// The first or the second, and its change since the bar before.
WholeFormula CalcOpenBid;
WholeFormula CalcOpenAsk;

// How the first relates to the second, against how the third relates to the fourth, over the last days (10).
WholeFormula CalcBTEADTHTHRUST;

// The first in percent of both, smoothed over some days (10). It starts anew behind a bar without a date.
WholeFormula CalcBullBearRatio;

// The second less the first, with two averages. Parameters: days of both, 0 for none.
// Slots: both averages, the difference, the sums behind the averages.
RangeFormula CalcExtraDiffMA;
