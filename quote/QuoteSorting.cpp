/*
 * Orders a table's rows by one key for each entry of its list, and runs the background job that
 * fetches the quotes for it. SortRows works with the quotes at hand; CSortJob asks for the rest
 * and follows its notifications until the job number returns to 0, after which the rows can be
 * sorted again.
 */
#include "quote/QuoteSorting.h"

#include "RvProxy/RvProxy.h"
#include "draw/FieldColors.h"
#include "kyStock/StockKey.h"
#include "quote/QuoteFields.h"
#include "symbols/StockList.h"

#include <set>

namespace
{
template <class Key, class GetKey>
bool SortByKeys(CQuoteRows& rows, const CStockList& list, RowSort order, const Key& missing, GetKey getKey)
{
    std::vector<Key> keys(list.GetCount(), missing);
    for (int index = 0; index < list.GetCount(); ++index) {
        if (const CStockKey* const key = list.GetStockKey(index)) keys[index] = getKey(*key, order.field);
    }
    rows.Sort(keys, order.state);
    // False when every key is missing, and also for an empty list, where 0 < 0 fails.
    return std::ranges::count(keys, missing) < std::ssize(keys);
}

// The list's own, and those that the field needs beside them.
CString JoinNeededIDs(CStockList& list, int field)
{
    CString ids = list.BuildIDText();
    if (!NeedsUnderlying(field) && !NeedsMarkets(field)) return ids;
    // Linked ids are derived from the stock keys, so the quotes at hand are loaded first. The set
    // keeps an underlying shared by many warrants from being added repeatedly.
    list.LoadQuotes();
    std::set<CString> linked;
    for (int index = 0; index < list.GetCount(); ++index) {
        if (const CStockKey* const key = list.GetStockKey(index))
            std::ranges::copy(GetLinkedIDs(*key, field), std::inserter(linked, linked.end()));
    }
    for (const CString& id : linked)
        ids += "," + id;
    return ids;
}
} // namespace

RowSort RowSort::GetNext(int clicked) const
{
    if (clicked != field || state == SortState::None) return {clicked, SortState::Descending};
    return state == SortState::Descending ? RowSort{clicked, SortState::Ascending} : RowSort{};
}

bool SortRows(CQuoteRows& rows, CStockList& list, RowSort order)
{
    list.LoadQuotes();
    if (IsTextField(order.field)) return SortByKeys(rows, list, order, CString(kNoText), GetSortText);
    return SortByKeys(rows, list, order, kNoReal, GetSortNumber);
}

bool CSortJob::Start(CStockList& list, RowSort order)
{
    Abort();
    if (order.state == SortState::None || !IsDataField(order.field)) return false;
    job_ = RvBackProcAllItems(JoinNeededIDs(list, order.field));
    order_ = order;
    total_ = list.GetCount();
    done_ = 0;
    return IsRunning();
}

void CSortJob::Abort()
{
    // The number is cleared before the call, so a notification arriving during it no longer
    // matches.
    if (IsRunning()) RvBackProcAbort(std::exchange(job_, 0));
}

bool CSortJob::OnDataNotify(const RvNotify& notify)
{
    if (notify.code != RvCode::BackProcStatus || !IsRunning() || notify.GetJob() != job_) return false;
    total_ = notify.GetTotal();
    done_ = notify.GetDone();
    if (notify.IsFinished()) job_ = 0;
    return true;
}
