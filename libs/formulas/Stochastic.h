// Where the close stands between the lowest and the highest price of a window.
#pragma once

#include "formulas/Formula.h"

// KD. Parameters: days, weights of the past in K and in D. Slots: K, D, RSV.
RangeFormula CalcKDRange;

// Fast KD, whose K is the RSV. Parameters: days, weight of the past in D (9, 3). Slots: K, D.
RangeFormula CalcFastKDRange;

// KDJ. Parameters: those of KD (9, 3, 3), then 1 for J = 3K - 2D or 2 for J = 3D - 2K. Slots: K, D, J, RSV.
RangeFormula CalcKDJRange;

// RSV, the place of the close in percent. Parameter: days (9).
RangeFormula CalcRSV;

// Williams %R, from 0 at the highest price to -100 at the lowest. Parameters: days of the three lines (14, 28, 42).
RangeFormula CalcWilliamsRRange;
inline constexpr WholeFormula* CalcWilliamsR = CalcWhole<CalcWilliamsRRange>;
