// Lines that add up, or multiply, from bar to bar. They have one slot.
#pragma once

#include "formulas/Formula.h"

// These start at a bar that the caller chooses; nothing is written before it.
using AccumulatedFormula = bool(KBars bars, TAResults results, TAParams params, int first);

// Williams accumulation: how far the close lies from the low of a rise or the high of a fall.
AccumulatedFormula CalcWAD;
RangeFormula CalcWADRange;

// The close with each fall (NVI) or rise (PVI) of the volume, from 1 on.
AccumulatedFormula CalcNVI;
RangeFormula CalcNVIRange;
AccumulatedFormula CalcPVI;

// The volume, weighed by the change of the close.
AccumulatedFormula CalcPVT;

// The volume, weighed by where the close lies in the bar (VA) or by the bar's body (VVA).
AccumulatedFormula CalcVA;
AccumulatedFormula CalcVVA;
RangeFormula CalcVVARange;

// The change of the close times the volume; the first bar counts with its whole close.
AccumulatedFormula CalcCV;
RangeFormula CalcCVRange;

// Range forms that know the first bar too.
using AccumulatedRange = bool(KBars bars, TAResults results, TAParams params, int first, int positionCount, int from,
                              int to);
AccumulatedRange CalcVARange;
AccumulatedRange CalcPVIRange;
AccumulatedRange CalcPVTRange;

// The first extra value less the second.
RangeFormula CalcCVIRange;
inline constexpr WholeFormula* CalcCVI = CalcWhole<CalcCVIRange>;

// These are 0 at the last position that is a multiple of the period, and stay so while new bars come. Parameter: the
// period (300 and 420). The bars end at lastPosition.

// On-balance volume: all of it up or down with the close. Slots: the line, how far it was moved.
bool CalcOBV(KBars bars, TAResults results, TAParams params, int lastPosition);
RangeFormula CalcOBVRange;

// Williams accumulation once more. Slots: the line, the same before it was moved.
bool CalcADI(KBars bars, TAResults results, TAParams params, int lastPosition);
RangeFormula CalcADIRange;
