/*
 * Keeps rows sorted by moment, the oldest first, and maps the last of them onto a circle of
 * places. A new trade takes the next place, so the others need not move on the screen. More rows
 * are kept than shown, so that a larger capacity can bring older ones back.
 */
#include "alerts/trades/TradeRowRing.h"

int CTradeRowRing::GetShownCount() const
{
    // One place stays empty to part the newest row from the oldest: 60 places show 59 rows at
    // most.
    const int gap = capacity_ > 3 ? 1 : 0;
    return std::min(static_cast<int>(std::ssize(rows_)), capacity_ - gap);
}

std::vector<CTradeRow> CTradeRowRing::GetRows() const { return {rows_.end() - GetShownCount(), rows_.end()}; }

void CTradeRowRing::SetCapacity(int places)
{
    if (places == capacity_) return;
    capacity_ = std::max(places, 0);
    // The rows are dealt out anew, with the oldest shown one at place 0.
    newest_ = GetShownCount() - 1;
}

int CTradeRowRing::Add(CTradeRow row)
{
    constexpr int kMost = 400;
    if (capacity_ == 0) return 0;
    // Rows of the same moment stay in the order they came. A late trade with two newer ones behind
    // it gives changed = 3.
    const auto place = std::ranges::upper_bound(rows_, row.moment, {}, &CTradeRow::moment);
    const int changed = static_cast<int>(rows_.end() - place) + 1;
    rows_.insert(place, std::move(row));
    if (std::ssize(rows_) > std::max(kMost, capacity_)) rows_.pop_front();
    // Too old to be seen: it is kept, but the newest place does not move.
    if (changed > GetShownCount()) return 0;
    newest_ = (newest_ + 1) % capacity_;
    return changed;
}

bool CTradeRowRing::RemoveOutdated(const CTradeRow& news)
{
    const auto isGone = [&news](const CTradeRow& row) {
        return (row.trade.totalVolume > news.trade.totalVolume || row.tradingDate != news.tradingDate) &&
               row.trade.symbol == news.trade.symbol;
    };
    // Asked before the rows are erased, since only the loss of a shown one calls for new places.
    const bool isSeen = std::any_of(rows_.end() - GetShownCount(), rows_.end(), isGone);
    std::erase_if(rows_, isGone);
    if (isSeen) newest_ = GetShownCount() - 1;
    return isSeen;
}

// Each trade of a day has another total.
bool CTradeRowRing::Has(const CTradeRow& row) const
{
    return std::ranges::any_of(rows_, [&row](const CTradeRow& each) {
        return each.trade.totalVolume == row.trade.totalVolume && each.trade.time == row.trade.time &&
               each.tradingDate == row.tradingDate && each.trade.symbol == row.trade.symbol;
    });
}

const CTradeRow* CTradeRowRing::GetRow(int place) const
{
    if (place < 0 || place >= capacity_) return nullptr;
    // Steps back from the newest. With 10 places and the newest at 2, place 9 has age 3, and place
    // 3 has age 9, which is the gap.
    const int age = (newest_ - place + capacity_) % capacity_;
    return age < GetShownCount() ? &rows_[rows_.size() - 1 - static_cast<std::size_t>(age)] : nullptr;
}
