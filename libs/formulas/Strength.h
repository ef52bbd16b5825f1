// Buyers against sellers, read from the prices. Parameters are numbers of bars.
#pragma once

#include "formulas/Formula.h"

// RSI: the share of the gains in all changes of the close. Parameters: days of two lines (6, 12).
// Slots: both lines, no value, average gains of both, average losses of both.
WholeFormula CalcRSI;
RangeFormula CalcRSIRange;

// The share of rising closes. Parameters: days of two lines (12, 24).
RangeFormula CalcPsyRange;
inline constexpr WholeFormula* CalcPsy = CalcWhole<CalcPsyRange>;

// How far prices rose above the open (AR) or the close before (BR) in percent of how far they fell below. Parameter:
// days (26). -1 while the close is 0, 1000 while nothing fell.
RangeFormula CalcARRange;
inline constexpr WholeFormula* CalcAR = CalcWhole<CalcARRange>;
RangeFormula CalcBRRange;
inline constexpr WholeFormula* CalcBR = CalcWhole<CalcBRRange>;

// Where open and close lie between high and low: 100 for a rise through the whole bar.
RangeFormula CalcADOscRange;
inline constexpr WholeFormula* CalcADOsc = CalcWhole<CalcADOscRange>;

// How far the high lies above the close before, in percent of the true range. Parameter: the number of the first bar
// that has a value.
RangeFormula CalcHLOscRange;
inline constexpr WholeFormula* CalcHLOsc = CalcWhole<CalcHLOscRange>;
