// What reckoned values of a symbol were reckoned from last. While all of it is the same, they need not be reckoned
// again: an implied volatility takes longer than all plain cells of its row.
#pragma once

#include "core/Text.h"

#include <map>

struct CCalcInputs {
    bool isValid = false;
    std::map<int, double> values; // by field

    void Reset() { *this = {}; }
};

class CCalcInputCache
{
public:
    using Key = std::pair<CString, int>; // a symbol, and its row: it may stand in several

    void Clear() { inputs_.clear(); }
    void Set(const Key& key, CCalcInputs inputs) { inputs_.insert_or_assign(key, std::move(inputs)); }
    bool Has(const Key& key) const { return inputs_.contains(key); }
    // Each remembered value is among these, just as it was; others do not count.
    bool IsUnchanged(const Key& key, const CCalcInputs& now) const;

private:
    std::map<Key, CCalcInputs> inputs_;
};
