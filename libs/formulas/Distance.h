// How far the close or the volume lies from its averages. Parameters are days unless said otherwise.
#pragma once

#include "formulas/Formula.h"

// The average of a first period less that of a second (5, 10). Slots: the difference, the sums behind both averages.
RangeFormula CalcMAOsc;

// The close against its averages over three periods (5, 10, 20), in percent of the average.
RangeFormula CalcBiasRange;
inline constexpr WholeFormula* CalcBias = CalcWhole<CalcBiasRange>;

// The first period's bias less the second's (3, 6).
RangeFormula CalcBias36Range;
inline constexpr WholeFormula* CalcBias36 = CalcWhole<CalcBias36Range>;

// The close against the average (10) as it was half a period before.
// Slots: the difference, the sum behind the average, the average.
RangeFormula CalcDPORange;
inline constexpr WholeFormula* CalcDPO = CalcWhole<CalcDPORange>;

// The average (10) against the one so many bars before (10). Slots as above.
RangeFormula CalcMAMRange;
inline constexpr WholeFormula* CalcMAM = CalcWhole<CalcMAMRange>;

// The volume against its average (10), in percent of the average. Slots: the difference, the sum behind the average.
RangeFormula CalcPVCRange;
inline constexpr WholeFormula* CalcPVC = CalcWhole<CalcPVCRange>;
