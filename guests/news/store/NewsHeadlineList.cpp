/*
 * Picks the headlines that pass a filter. Build sorts the filter's ids once, because Matches looks
 * them up by binary search, and takes over passing headlines in the order they come; the list is
 * sorted only if its source is.
 */
#include "news/store/NewsHeadlineList.h"

#include "RvProxy/RvProxy.h"
#include "symbols/StockList.h"

namespace
{
bool Has(const CNewsFilterInfo::Ids& sorted, const CString& id)
{
    return std::binary_search(sorted->begin(), sorted->end(), id);
}

bool HasAny(const CNewsFilterInfo::Ids& sorted, const std::vector<CString>& ids)
{
    return std::ranges::any_of(ids, [&](const CString& id) { return Has(sorted, id); });
}
} // namespace

bool CNewsFilterInfo::Matches(const NewsHeadlineRec& headline) const
{
    // The kinds are joined by "and", the ids within one kind by "or".
    return headline.date >= firstDate && (!providers || Has(providers, headline.provider)) &&
           (!categories || HasAny(categories, headline.ids)) && (!symbols || HasAny(symbols, headline.ids));
}

std::vector<CString> GetNewsIds(const CString& symbol)
{
    std::vector<CString> ids = RvGetSymbolRelationID(symbol, Relation::News);
    // The symbol's own id is added, so the result is never empty.
    ids.push_back(symbol);
    return ids;
}

std::vector<CString> GetNewsIds(const CStockList& symbols)
{
    std::vector<CString> all;
    for (int index = 0; index < symbols.GetCount(); ++index)
        std::ranges::move(GetNewsIds(symbols.GetSymbolID(index)), std::back_inserter(all));
    return all;
}

void CNewsHeadlineList::Build(std::span<const HeadlinePtr> headlines, CNewsFilterInfo filter, int limit)
{
    // The filter is a copy, so the caller's own order of ids stays.
    for (CNewsFilterInfo::Ids* const ids : {&filter.providers, &filter.categories, &filter.symbols})
        if (*ids) std::ranges::sort(**ids);
    rows_.clear();
    for (const HeadlinePtr& headline : headlines) {
        // Given the newest first, a limit of 10 keeps the ten newest that pass.
        if (limit != kAll && GetCount() >= limit) return;
        if (filter.Matches(*headline)) rows_.push_back(headline);
    }
}
