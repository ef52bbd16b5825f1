// Formulas over the volume. Parameters are numbers of bars.
#pragma once

#include "formulas/Formula.h"

// The volume, weighed by where the close lies: all of it at the high, none in the middle, all of it less at the low.
double GetWeighedVolume(const CKBar& bar);
RangeFormula CalcVAOscRange;
inline constexpr WholeFormula* CalcVAOsc = CalcWhole<CalcVAOscRange>;

// The volume for each unit of the close.
RangeFormula CalcTAPIRange;
inline constexpr WholeFormula* CalcTAPI = CalcWhole<CalcTAPIRange>;

// Volume of rising days in percent of that of falling ones (26); a day without a change counts half on both sides.
// Slots: the ratio; volumes risen, fallen and unchanged; volume and direction of the window's oldest bar.
RangeFormula CalcVRRange;
inline constexpr WholeFormula* CalcVR = CalcWhole<CalcVRRange>;

// Ease of movement, with its average (14). Slots: the value, its average, no value, the value, the sum of the days.
RangeFormula CalcEMVRange;
inline constexpr WholeFormula* CalcEMV = CalcWhole<CalcEMVRange>;

// Money flow index (6): the share of the money that went into rising prices. Slots: the index, typical price, money
// risen and fallen over the days, money risen and fallen on this one.
RangeFormula CalcMFIRange;
inline constexpr WholeFormula* CalcMFI = CalcWhole<CalcMFIRange>;
