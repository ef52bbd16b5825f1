/*
 * Serves the deals of a day, summed by minute, as if they were ticks, so that a chart can read
 * them like those of a stock. Reload fills day_ through the filter, and the other methods only
 * read from it. Trades and minutes are the same entries here. Fields give ints, with amounts cut
 * off at the largest one, while GetTradeAmount gives them whole.
 */
#include "tick/bills/DealSource.h"

#include "RvProxy/Ticks.h"

#include <limits>

namespace
{
// The lines of a chart end at what an int holds. Texts read the whole number.
int Limit(double amount) { return static_cast<int>(std::min<double>(amount, std::numeric_limits<int>::max())); }

// The day's sums use 0 for no deal, which must not pass for a rate.
int OrMissing(int value) { return value > 0 ? value : kNoInt; }

// Halfway between the lowest and the highest minute average: 1200 and 1305 give 1252. The sum is
// made in 64 bits, as two large ints could overflow.
int GetMiddle(const DealDay& day)
{
    if (day.minutes.empty()) return kNoInt;
    const auto [low, high] = std::ranges::minmax(day.minutes, {}, &DealMinute::rate);
    return static_cast<int>((std::int64_t{low.rate} + high.rate) / 2);
}
} // namespace

CDealSource::CDealSource(std::shared_ptr<CStockKey> key, const CDealFilter& filter)
    : CTickSource(std::move(key)), filter_(filter)
{
    Reload();
}

void CDealSource::Reload()
{
    day_ = SumDeals(GetKey(), filter_);
    // Goes up with each reload, even if the sums come out the same.
    ++edition_;
}

int CDealSource::GetField(int field) const
{
    switch (field) {
    case field::ReferencePrice: return GetMiddle(day_);
    case field::Open: return OrMissing(day_.open);
    case field::High: return OrMissing(day_.high);
    case field::Low: return OrMissing(day_.low);
    default: return CTickSource::GetField(field);
    }
}

int CDealSource::GetTickCurrentIndex(int kind) const
{
    // Other kinds have no entries, so GetTickField answers kNoInt for them.
    return kind == tick::Trades || kind == tick::Minutes ? static_cast<int>(day_.minutes.size()) : 0;
}

int CDealSource::GetTickField(int kind, int entry, int field) const
{
    if (entry < 0 || entry >= GetTickCurrentIndex(kind)) return kNoInt;
    const DealMinute& minute = day_.minutes[entry];
    switch (field) {
    case field::Time: return minute.time;
    case field::Price:
    case field::MinuteOpen:
    case field::MinuteHigh:
    case field::MinuteLow:
    case field::MinuteClose: return minute.rate;
    case field::Volume:
    case field::MinuteVolume: return Limit(minute.amount);
    case field::TotalVolume:
    case field::MinuteTotalVolume: return Limit(minute.total);
    // Each minute counts as one trade, so entry 4 is the fifth.
    case field::MinuteTrades: return entry + 1;
    default: return kNoInt;
    }
}

double CDealSource::GetTradeAmount(int trade, int field) const
{
    if (trade < 0 || trade >= std::ssize(day_.minutes)) return kNoInt;
    // Any field other than Volume gives the day's total up to that minute.
    return field == field::Volume ? day_.minutes[trade].amount : day_.minutes[trade].total;
}

std::shared_ptr<const CTickSource> CDealSource::Copy() const
{
    // The copy sums the deals itself in its constructor, with its own key, and does not take over
    // day_.
    return std::make_shared<const CDealSource>(CopyKey(), filter_);
}
