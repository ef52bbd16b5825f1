/*
 * Finds the row from which a formula goes on, and lays out the stored rows anew when they need
 * more slots.
 */
#include "formulas/Formula.h"

CTAResult GetLastResult(TAResults results, int slot, int before)
{
    int i = before - 1;
    while (i >= 0 && results[i].GetValue(slot) == kNoReal)
        --i;
    return i < 0 ? CTAResult() : results[i];
}

void CTAResults::Widen(std::size_t slots)
{
    const std::size_t bars = GetCount();
    std::vector<double> wider;
    wider.reserve(values_.capacity() / slots_ * slots);
    wider.resize(bars * slots, kNoReal);
    for (std::size_t bar = 0; bar < bars; ++bar)
        std::ranges::copy(GetRow(bar, slots_), wider.begin() + static_cast<std::ptrdiff_t>(bar * slots));
    values_ = std::move(wider);
    // Changes last, because the capacity and the copy above reckon with the old width.
    slots_ = slots;
}
