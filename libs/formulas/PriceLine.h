// Charts of the close that change their colour only when it breaks out.
#pragma once

#include "formulas/Formula.h"

// Tower line: a box from close to close. Parameter: how many towers a close has to leave behind (3).
// Slots: the close before, the close, colour (1 rising, 2 falling, 3 not decided yet).
RangeFormula CalcTowerLineRange;
inline constexpr WholeFormula* CalcTowerLine = CalcWhole<CalcTowerLineRange>;

// New price line: a line only where the close leaves the newest line behind, and in the other direction only past the
// far ends of the last lines. Parameter: how many lines (3).
// Slots: top, bottom, colour (1 rising, 2 falling, 3 no line here); start and end of the newest line, 1 or -1 for a
// line here or none, position of the newest line.
WholeFormula CalcNewPriceLine;
RangeFormula CalcNewPriceLineRange;
