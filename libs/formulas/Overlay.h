// Lines over the bars of the main chart.
#pragma once

#include "formulas/Formula.h"

// Alligator: three smoothed averages of the middle of high and low, drawn ahead of their bars. Slots: jaw, teeth, lips.
RangeFormula CalcAlligatorRange;
inline constexpr WholeFormula* CalcAlligator = CalcWhole<CalcAlligatorRange>;

// Parabolic stop and reverse. Parameters: acceleration at the start and its step in hundredths, its limit in tenths
// (2, 2, 2). Slots: the level; where the next one starts, acceleration in thousandths, extreme price, trend (1 or -1).
RangeFormula CalcSARRange;
inline constexpr WholeFormula* CalcSAR = CalcWhole<CalcSARRange>;

// Levels for a day out of the day before. Slots: AH, NH, CDP, NL, AL, from high to low.
RangeFormula CalcCDP;

// Three gates, out of the bar before. Slots: the upper, the middle and the lower one.
RangeFormula CalcGates;

// Zigzag. Parameters: how far the price must come back for a turn; 0 in percent, 1 as a difference of prices; the price
// (0 open, 1 high, 2 low, 3 close). The slots tell the last leg as it is known at this bar: the price at its end, the
// positions of its end and of its start, its direction (1, -1, 0 before the first). The result at its start tells the
// leg before.
RangeFormula CalcZigZag;

// Ichimoku. Parameters: periods of the conversion line, of the base line and of the second leading span (9, 26, 52).
// The data ends at dataCount; the leading spans go on over the blank positions behind it. New data changes the lagging
// line before it, so the whole series is computed each time.
// Slots: conversion line, base line, lagging line, leading spans 1 and 2.
bool CalcIKH(KBars bars, TAResults results, TAParams params, int positionCount, int from, int to, int dataCount);
