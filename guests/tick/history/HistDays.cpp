/*
 * Loads the days with history for twelve months and answers which to show first and whether a date
 * is among them. Load must come first, as it sets today_.
 */
#include "tick/history/HistDays.h"

#include "RvProxy/DataSets.h"
#include "core/Time.h"

#include <algorithm>

CString BuildMonthRangeKey(int date)
{
    // Eleven months back, carried over the year: 20260315 gives month -8, April 2025, and so
    // "202504,202603".
    const CTime oldest(date / 10000, date / 100 % 100 - 11, 1);
    return Format("%d,%d", oldest.GetDate() / 100, date / 100);
}

void CHistDays::Load(const CStockKey& key)
{
    const int tradingDate = key.GetTradingDate();
    today_ = IsValidDate(tradingDate) ? tradingDate : CTime::GetCurrentTime().GetDate();
    const CString months = BuildMonthRangeKey(today_);
    oldest_ = ToInt(months) * 100 + 1;
    days_.clear();
    const CStockKey::Table table = key.GetDBData(dataset::HistoryDays, months);
    for (const DataRow& row : table->rows) {
        for (const CString& day : Split(row.texts.empty() ? CString() : row.texts.front(), ","))
            if (IsValidDate(ToInt(day))) days_.push_back(ToInt(day));
    }
}

int CHistDays::GetDefault() const
{
    // The first earlier day in the table's own order; without one, the calendar day before today.
    const auto day = std::ranges::find_if(days_, [this](int each) { return each < today_; });
    return day == days_.end() ? AddDays(today_, -1) : *day;
}

// With no list loaded, any date is accepted.
bool CHistDays::Has(int date) const { return days_.empty() || std::ranges::count(days_, date) > 0; }
