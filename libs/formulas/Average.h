// Moving averages.
#pragma once

#include "formulas/Formula.h"

// Parameters: days, kind (0 simple, 1 exponential, 2 weighted), price basis.
RangeFormula CalcMA;

// The same parameters, without a look at the kind. Slots: the average, and for the simple one the sum behind it.
RangeFormula CalcSMARange;
RangeFormula CalcEMARange;
RangeFormula CalcWMARange;

// Simple averages of the volume. Parameters: days of each of the five lines, 0 for none.
// Slots: five averages, the five sums behind them.
RangeFormula CalcVolumeMA;
