// The days of a symbol that can be shown, the newest first. An empty list is one that has not come yet: then any day
// may be there.
#pragma once

#include "kyStock/StockKey.h"

class CHistDays
{
public:
    void Load(const CStockKey& key); // DBDataChange follows

    int GetOldest() const { return oldest_; } // the first of its month
    int GetDefault() const;                   // the last one before the trading day
    bool Has(int date) const;

private:
    int today_ = 0;
    int oldest_ = 0;
    std::vector<int> days_;
};

// "202201,202212": the month of the date and the eleven before it.
CString BuildMonthRangeKey(int date);
