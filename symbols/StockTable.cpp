#include "symbols/StockTable.h"

void CStockTable::Add(const CString& id, int index)
{
    std::vector<int>& indexes = indexes_[id];
    if (std::ranges::find(indexes, index) == indexes.end()) indexes.push_back(index);
}

int CStockTable::Lookup(std::string_view id) const
{
    const std::span<const int> indexes = LookupAll(id);
    return indexes.empty() ? -1 : indexes.front();
}

std::span<const int> CStockTable::LookupAll(std::string_view id) const
{
    const auto found = indexes_.find(id);
    if (found == indexes_.end()) return {};
    return found->second;
}
