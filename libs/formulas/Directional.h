// Directional movement.
#pragma once

#include "formulas/Formula.h"

// Parameter: days (14). Slots: +DI, -DI, ADX, ADX once more for the next bar; smoothed rise, fall and true range.
WholeFormula CalcDMI;
RangeFormula CalcDMIRange;

// +DI less -DI. Slots: the difference, +DI, -DI; behind them as above.
WholeFormula CalcDMIOsc;
RangeFormula CalcDMIOscRange;
