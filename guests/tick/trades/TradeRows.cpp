/*
 * Merges trades and special records into one sorted vector of pairs of trade and record. Update
 * reads only what lies beyond trades_ and records_, so repeated calls are cheap, and Insert finds
 * the place of each new row.
 */
#include "tick/trades/TradeRows.h"

#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"

#include <algorithm>
#include <limits>

namespace
{
// As the largest number it sorts a trade behind its own records: {5, 0}, {5, 2}, then {5,
// kNoRecord}.
constexpr int kNoRecord = std::numeric_limits<int>::max();
constexpr int kLast = std::numeric_limits<int>::max(); // of a record that belongs to no trade
} // namespace

void CTradeRows::Clear()
{
    rows_.clear();
    marks_.clear();
    trades_ = records_ = 0;
}

// New ones stand near the end, so this costs the same whatever the day has brought.
void CTradeRows::Insert(Row row)
{
    if (rows_.empty() || rows_.back() < row) rows_.push_back(row);
    else rows_.insert(std::ranges::upper_bound(rows_, row), row);
}

void CTradeRows::Update(const CStockKey& key)
{
    const int trades = key.GetTickCurrentIndex(tick::Trades), records = key.GetTickCurrentIndex(tick::Marks);
    // Fewer entries than were taken in mean that the key has begun anew, so everything is read
    // again from 0.
    if (trades < trades_ || records < records_) Clear();
    for (; trades_ < trades; ++trades_) {
        // A trade without a valid time gets no row but is still counted, so row numbers and trade
        // numbers can differ.
        if (IsValidSeconds(key.GetTickField(tick::Trades, trades_, field::Time))) Insert({trades_, kNoRecord});
    }
    for (; records_ < records; ++records_) {
        const int mark = key.GetTickField(tick::Marks, records_, field::Mark);
        const int trade = key.GetTickField(tick::Marks, records_, field::MarkedTrade);
        // These two only mark a trade, which may come later; a later mark for the same trade
        // replaces the earlier one.
        if (mark == '*' || mark == 'U') marks_[trade] = static_cast<char>(mark);
        else if (IsValidSeconds(key.GetTickField(tick::Marks, records_, field::Time)))
            Insert({trade < 0 ? kLast : trade, records_});
    }
}

CTradeRows::Entry CTradeRows::GetEntry(int row) const
{
    const auto& [trade, record] = rows_[row];
    return record == kNoRecord ? Entry{tick::Trades, trade} : Entry{tick::Marks, record};
}

int CTradeRows::FindTrade(int trade) const
{
    // Looks for the trade's own row, behind its records. If the search lands on another row, the
    // trade has none.
    const auto row = std::ranges::lower_bound(rows_, Row{trade, kNoRecord});
    return row != rows_.end() && *row == Row{trade, kNoRecord} ? static_cast<int>(row - rows_.begin()) : -1;
}

char CTradeRows::GetMark(int trade) const
{
    const auto mark = marks_.find(trade);
    return mark == marks_.end() ? '\0' : mark->second;
}
