// How far prices swing. Parameters are numbers of bars.
#pragma once

#include "formulas/Formula.h"

// Average true range (14). Slots: the average, no value twice, the bar's true range, the sum behind the average.
RangeFormula CalcATRRange;
inline constexpr WholeFormula* CalcATR = CalcWhole<CalcATRRange>;

// Mass index: how much wider the bars become. Parameters: days of the two averages, days of the sum (9, 25).
// Slots: the index, the average of the height, the average of that, their ratio.
RangeFormula CalcMIRange;
inline constexpr WholeFormula* CalcMI = CalcWhole<CalcMIRange>;

// Vertical horizontal filter (42): the way from the lowest to the highest close as a part of the way that the close
// went. Slots: the filter, the change since the close before.
RangeFormula CalcVHFRange;
inline constexpr WholeFormula* CalcVHF = CalcWhole<CalcVHFRange>;

// Commodity channel index over three periods (14, 28, 42).
RangeFormula CalcCCIRange;
inline constexpr WholeFormula* CalcCCI = CalcWhole<CalcCCIRange>;
