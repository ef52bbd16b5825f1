/*
 * Tells whether reckoned values still hold, by comparing each remembered input with its present
 * value.
 */
#include "quote/CalcInputCache.h"

#include <algorithm>

bool CCalcInputCache::IsUnchanged(const Key& key, const CCalcInputs& now) const
{
    const auto known = inputs_.find(key);
    if (known == inputs_.end() || !known->second.isValid) return false;
    // Exact comparison: NaN never equals itself and so counts as changed.
    return std::ranges::all_of(known->second.values, [&now](const auto& value) {
        const auto found = now.values.find(value.first);
        return found != now.values.end() && found->second == value.second;
    });
}
