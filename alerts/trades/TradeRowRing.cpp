/*
 * Keeps rows sorted by moment around a circle of places. The coming row goes to next_, and reading
 * from there once round gives the oldest first. Add writes a single row and shifts others only for
 * a late one, while SetCapacity and Remove take the rows out with GetRows and lay them anew with
 * Fill. With more than three places, the one at next_ stays empty as the gap.
 */
#include "alerts/trades/TradeRowRing.h"

void CTradeRowRing::Clear()
{
    places_.assign(places_.size(), std::nullopt);
    next_ = 0;
    newest_ = -1;
}

std::vector<CTradeRow> CTradeRowRing::GetRows() const
{
    std::vector<CTradeRow> rows;
    for (int i = 0; i < GetCapacity(); ++i)
        if (const CTradeRow* const row = GetRow((next_ + i) % GetCapacity())) rows.push_back(*row);
    return rows;
}

void CTradeRowRing::SetCapacity(int places)
{
    if (places == GetCapacity()) return;
    std::vector<CTradeRow> rows = GetRows();
    places_.resize(static_cast<std::size_t>(std::max(places, 0)));
    Fill(std::move(rows));
}

// From the top, with the newest of them.
void CTradeRowRing::Fill(std::vector<CTradeRow> rows)
{
    Clear();
    const auto most = std::ssize(places_) - (LeavesGap() ? 1 : 0);
    // Skips the oldest rows that would not fit, so that the first one kept lands on place 0: of 5
    // rows for 4 places with a gap, most is 3 and first is 2.
    const auto first = std::max(std::ssize(rows) - most, std::ptrdiff_t{0});
    for (auto row = rows.begin() + first; row != rows.end(); ++row)
        Add(std::move(*row));
}

int CTradeRowRing::Add(CTradeRow row)
{
    if (places_.empty()) return 0;
    // This is the row that the new one would push out, the oldest in a full ring: just beyond the
    // gap, or at next_ itself where there is none. A row still older than that is refused.
    const CTradeRow* const leaving = GetRow((next_ + (LeavesGap() ? 1 : 0)) % GetCapacity());
    if (leaving && row.moment < leaving->moment) return 0;
    newest_ = next_;
    next_ = (next_ + 1) % GetCapacity();
    places_[static_cast<std::size_t>(newest_)] = std::move(row);
    if (LeavesGap()) places_[static_cast<std::size_t>(next_)].reset();

    int changed = 1;
    // A late row is swapped back until the one before it is no later; equal moments stay as they
    // came. Four places with moments 1 2 4 that get a 3 become "- 2 4 3", then "- 2 3 4", and
    // changed is 2. Without a gap, reaching next_ ends the walk at the oldest place.
    for (int place = newest_; place != next_; ++changed) {
        const int before = (place + GetCapacity() - 1) % GetCapacity();
        std::optional<CTradeRow>& late = places_[static_cast<std::size_t>(place)];
        std::optional<CTradeRow>& other = places_[static_cast<std::size_t>(before)];
        if (!other || other->moment <= late->moment) break;
        std::swap(late, other);
        place = before;
    }
    return changed;
}

bool CTradeRowRing::Remove(std::string_view symbol, int total)
{
    const auto isGone = [symbol, total](const CTradeRow& row) {
        return row.trade.totalVolume > total && row.trade.symbol == symbol;
    };
    // Without a match the rows stay where they are, as Fill would lay them out from the top again.
    if (std::ranges::none_of(places_, [&isGone](const auto& row) { return row && isGone(*row); })) return false;
    std::vector<CTradeRow> rows = GetRows();
    std::erase_if(rows, isGone);
    Fill(std::move(rows));
    return true;
}

// Each trade of a day has another total.
bool CTradeRowRing::Has(const AlertTrade& trade) const
{
    return std::ranges::any_of(places_, [&trade](const std::optional<CTradeRow>& row) {
        return row && row->trade.totalVolume == trade.totalVolume && row->trade.time == trade.time &&
               row->trade.symbol == trade.symbol;
    });
}

// A place out of range looks like an empty one. The pointer leads into places_, so it must not be
// kept across a change of the ring.
const CTradeRow* CTradeRowRing::GetRow(int place) const
{
    if (place < 0 || place >= GetCapacity()) return nullptr;
    const std::optional<CTradeRow>& row = places_[static_cast<std::size_t>(place)];
    return row ? &*row : nullptr;
}
