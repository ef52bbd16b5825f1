// A finished day of a symbol, read as if it were the running one. Its quote is made of its own trades and of the close
// before it; limits and order book of that day are not kept.
#pragma once

#include "tick/intraday/TickSource.h"

class CHistDaySource : public CTickSource
{
public:
    CHistDaySource(std::shared_ptr<CStockKey> key, int date); // asks for what is missing; DayTicks follows
    CHistDaySource(const CHistDaySource& source, std::shared_ptr<CStockKey> key); // the same day, read with that key

    int GetDate() const { return date_; }
    int GetField(int field) const override;
    int GetTickCurrentIndex(int kind) const override { return FindSeries(kind).GetCount(); }
    int GetTickField(int kind, int entry, int field) const override { return FindSeries(kind).GetInt(entry, field); }
    double GetDoubleTickField(int kind, int entry, int field) const override;
    std::shared_ptr<const CTickSource> Copy() const override;

private:
    using Series = std::shared_ptr<const Ticks>;

    const Ticks& FindSeries(int kind) const;
    void ReckonQuote();

    int date_;
    Series trades_, minutes_, statistics_;
    std::map<int, int> quote_; // by field
};

// The days that can be shown, the newest first. An empty list is one that has not come yet: then any day may be there.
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
