// Sorts the rows of a table by a field. Only rows near the view have living quotes, so those of all others are fetched
// first.
#pragma once

#include "quote/QuoteRows.h"

class CStockList;
class RvNotify;

struct RowSort {
    int field = kNoSortField;
    SortState state = SortState::None;

    // After a click on a field's title: down, up, and as the list is.
    RowSort GetNext(int clicked) const;
};

// With the quotes that are at hand. False: not one row had a value.
bool SortRows(CQuoteRows& rows, CStockList& list, RowSort order);

class CSortJob
{
public:
    CSortJob() = default;
    ~CSortJob() { Abort(); }
    CSortJob(const CSortJob&) = delete;
    CSortJob& operator=(const CSortJob&) = delete;

    // In place of the one before. False: there is nothing to wait for.
    bool Start(CStockList& list, RowSort order);
    void Abort();
    bool IsRunning() const { return job_ != 0; }
    RowSort GetSort() const { return order_; }

    bool OnDataNotify(const RvNotify& notify); // true: it has come further, or is no longer running
    int GetTotal() const { return total_; }
    int GetDone() const { return done_; }

private:
    int job_ = 0;
    RowSort order_;
    int total_ = 0;
    int done_ = 0;
};
