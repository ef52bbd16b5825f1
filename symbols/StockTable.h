// Which entries of a list a symbol concerns: its own, which may be several, and whichever others its owner adds.
#pragma once

#include "RvProxy/Symbol.h"

class CStockTable
{
public:
    void Add(const CString& id, int index); // once for each pair
    void RemoveAll() { indexes_.clear(); }

    bool IsEmpty() const { return indexes_.empty(); }
    int Lookup(std::string_view id) const;                     // the first that was added, or -1
    std::span<const int> LookupAll(std::string_view id) const; // until the table changes

private:
    SymbolMap<std::vector<int>> indexes_;
};
