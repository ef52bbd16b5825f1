// How fast prices and volumes change. Parameters are numbers of bars.
#pragma once

#include "formulas/Formula.h"

// MACD. Parameters: days of the short, the long and the signal average.
// Slots: DIF, signal, difference of both; the three averages behind them.
RangeFormula CalcMACDRange;

// Change of the close over a distance (10). Slots: the change, its average over as many days.
RangeFormula CalcMTMRange;
inline constexpr WholeFormula* CalcMTM = CalcWhole<CalcMTMRange>;

// Change over a distance (10), less the change before it.
RangeFormula CalcACCRange;
inline constexpr WholeFormula* CalcACC = CalcWhole<CalcACCRange>;

// The close in percent of the one at a distance (10).
RangeFormula CalcMORange;
inline constexpr WholeFormula* CalcMO = CalcWhole<CalcMORange>;

// Change of the close over a distance, as a part of the older one. Parameters: distance, days of its average (12, 12).
// Slots: the rate, its exponential average, the same from its first bar on.
RangeFormula CalcRCRange;
inline constexpr WholeFormula* CalcRC = CalcWhole<CalcRCRange>;

// Change of the volume over a distance (12), in percent of the older one.
RangeFormula CalcVRCRange;
inline constexpr WholeFormula* CalcVRC = CalcWhole<CalcVRCRange>;

// Change from bar to bar of a close that was averaged three times, in percent. Parameters: days of two lines (9, 15).
// Slots: both lines, no value, the three averages behind each.
RangeFormula CalcTRIXRange;
inline constexpr WholeFormula* CalcTRIX = CalcWhole<CalcTRIXRange>;
