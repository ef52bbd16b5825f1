/*
 * Searches backwards for the nearest result that has a value in a slot, and supplies a formula
 * that refuses every range.
 */
#include "formulas/Formula.h"

bool CalcRangeUnsupported(KBars, TAResults, TAParams, int, int, int) { return false; }

const CTAResult& GetLastResult(TAResults results, int slot, int before)
{
    // Static, so the returned reference outlives the call.
    static const CTAResult none;
    int i = before - 1;
    while (i >= 0 && results[i].GetValue(slot) == kNoReal)
        --i;
    return i < 0 ? none : results[i];
}
