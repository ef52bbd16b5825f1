/*
 * Fills the list of symbols beside a chart's own, either from the service or from what is stored
 * with the symbol, and writes it back. Symbols and flags are stored as two arrays that belong
 * together by position. ApplyShownFlagsTo carries the flags over to a list that was filled in
 * another way.
 */
#include "tick/intraday/RelatedSymbolChoice.h"

#include "RvProxy/RvProxy.h"
#include "symbols/SymbolChoices.h"

namespace
{
// Indexed by the kind, so the order must be that of Kind.
constexpr const char* kStoredAs[] = {"Benchmark", "Benchmark2"};
}

int CRelatedSymbolChoice::GetShownCount() const
{
    return static_cast<int>(std::ranges::count_if(items_, &Item::shown));
}

bool CRelatedSymbolChoice::ApplyShownFlagsTo(CRelatedSymbolChoice& other) const
{
    if (other.kind_ != kind_) return false;
    for (Item& item : other.items_) {
        // Symbols that are missing here keep the flag they have in the other list.
        if (const auto own = std::ranges::find(items_, item.symbol, &Item::symbol); own != items_.end()) item = *own;
    }
    return true;
}

void CRelatedSymbolChoice::RefreshFromService(const CString& symbol)
{
    items_.clear();
    if (kind_ == kBenchmarks) {
        for (const SymbolBenchmark& benchmark : RvGetSymbolBenchmark(symbol))
            items_.push_back({benchmark.id, benchmark.isShown});
    } else {
        for (const SymbolInfo& related : RvGetSymbolRelation(symbol, Relation::Reference))
            items_.push_back({related.id, true});
    }
}

void CRelatedSymbolChoice::LoadFromStockData(const CString& symbol)
{
    const std::vector<int> flags = fnStockDataGetIntArray(symbol, kStoredAs[kind_]);
    items_.clear();
    // The size before the push is the index of the new item. Three symbols with the flags 1 and 0
    // leave the third hidden.
    for (const CString& stored : fnStockDataGetStringArray(symbol, kStoredAs[kind_]))
        items_.push_back({stored, items_.size() < flags.size() && flags[items_.size()] == 1});
}

bool CRelatedSymbolChoice::SaveToStockData(const CString& symbol) const
{
    std::vector<CString> symbols;
    std::vector<int> flags;
    for (const Item& item : items_) {
        symbols.push_back(item.symbol);
        flags.push_back(item.shown);
    }
    return fnStockDataSetStringArray(symbol, kStoredAs[kind_], symbols) &&
           fnStockDataSetIntArray(symbol, kStoredAs[kind_], flags);
}
