/*
 * Keeps one symbol's day as series that a chart can draw, placed by their offset on a given time
 * axis. Update first decides whether what was read still holds, then takes in the buckets and the
 * finished minutes, and completes the minutes from trades that no finished minute covers yet. A
 * day of the related role stops there; the others go on to odd lots, differences and averages. The
 * Find methods translate between pixels, trades and minutes, and rely on the state of the last
 * Update.
 */
#include "tick/intraday/TickDay.h"

#include "RvProxy/Statistics.h"
#include "kyStock/ValidValues.h"

namespace
{
constexpr int kMinute = 60;
constexpr std::string_view kWithoutAverage = "TPFI.TW";
} // namespace

CTickDay::CTickDay(std::shared_ptr<CTickSource> source, Role role, HWND told)
    : source_(std::move(source)), role_(role), filler_(told)
{
}

// Not the same trades as before with some more, or read in another way.
bool CTickDay::MustReadAnew(const CTimeAxis& axis, int mergeSecs)
{
    // Each test below stores its new value, so they run one by one. Inside a single || chain the
    // skipped ones would keep old values and cause a needless second reading at the next Update.
    const CTickSource& source = *source_;
    const int trades = source.GetTickCurrentIndex(tick::Trades), marks = source.GetTickCurrentIndex(tick::Marks);
    const bool wasStale = std::exchange(isStale_, false);
    const bool isOther = std::exchange(edition_, source.GetEdition()) != source.GetEdition();
    const bool hasShrunk = std::exchange(trades_, trades) > trades;
    // The excluded ticks are loaded just when the number of marks has changed, and count just when
    // the list differs.
    const bool hasNewMarks =
        std::exchange(marks_, marks) != marks && source.LoadExcludedTicks() != GetBuckets().GetExcluded();
    const bool isReadOtherwise = axis != GetBuckets().GetAxis() || mergeSecs != GetBuckets().GetMergeSecs();
    return wasStale || isOther || hasShrunk || hasNewMarks || isReadOtherwise;
}

void CTickDay::Update(const CTimeAxis& axis, int mergeSecs)
{
    const CTickSource& source = *source_;
    const auto count = [&source](int kind) { return source.GetTickCurrentIndex(kind); };
    if (MustReadAnew(axis, mergeSecs)) {
        // Stored offsets belong to the old axis, so the series must be emptied together with the
        // buckets.
        filler_.Restart({axis, mergeSecs, source.LoadExcludedTicks()});
        for (auto* series : {&finished_, &oddMinutes_})
            series->Clear();
        for (auto* series : {&averages_, &spreads_, &oddDifferences_})
            series->Clear();
    }
    filler_.Update(source);
    finished_.Update(count(tick::Minutes),
                     [this](int entry) { return ReadMinute(tick::Minutes, entry, finished_.Get().empty()); });
    AddRunningMinutes();
    if (role_ == Role::Related) return;

    oddMinutes_.Update(count(tick::OddMinutes),
                       [this](int entry) { return ReadMinute(tick::OddMinutes, entry, oddMinutes_.Get().empty()); });
    averages_.Update(count(tick::MinuteStatistics), [&](int entry) {
        const int average = source.GetTickField(tick::MinuteStatistics, entry, field::AveragePrice);
        return ReadValue(tick::MinuteStatistics, entry, source.IsPrice(average) ? average : kNoReal);
    });
    spreads_.Update(count(tick::MinuteStatistics), [&](int entry) {
        const double basis = source.GetDoubleTickField(tick::MinuteStatistics, entry, field::BasisInMoney);
        // The sign is turned, but kNoReal must pass unchanged: negated, ReadValue would no longer
        // know it as missing.
        return ReadValue(tick::MinuteStatistics, entry, basis == kNoReal ? kNoReal : 0 - basis);
    });
    oddDifferences_.Update(count(tick::OddPriceDifference), [&](int entry) {
        const int kind = tick::OddPriceDifference;
        return ReadValue(kind, entry, source.GetDoubleTickField(kind, entry, field::Basis));
    });
    CalcAvgPrice();
}

std::optional<Bucket> CTickDay::ReadMinute(int kind, int entry, bool isFirst) const
{
    const auto read = [&](int field) { return source_->GetTickField(kind, entry, field); };
    const auto readPrice = [&](int field, int instead) {
        return source_->IsPrice(read(field)) ? read(field) : instead;
    };
    const CTimeAxis& axis = GetBuckets().GetAxis();
    const int time = read(field::Time), close = read(field::MinuteClose);
    if (!IsValidSeconds(time) || !source_->IsPrice(close)) return std::nullopt;
    // For the symbol's own day just the first minute must lie on the axis, and later ones pass
    // with whatever offset TimeToOffset gives. A related symbol is checked at each entry.
    if ((isFirst || role_ == Role::Related) && !axis.Contains(time)) return std::nullopt;

    // Missing prices are filled from the close: with a close of 100 and nothing else, all four are
    // 100.
    const int open = readPrice(field::MinuteOpen, close);
    const int volume = read(field::MinuteVolume);
    return Bucket{.offset = axis.TimeToOffset(time),
                  .open = open,
                  .high = readPrice(field::MinuteHigh, std::max(open, close)),
                  .low = readPrice(field::MinuteLow, std::min(open, close)),
                  .close = close,
                  .volume = std::max(volume == kNoInt ? read(field::Volume) : volume, 0),
                  .totalVolume = std::max(read(field::MinuteTotalVolume), 0),
                  .endTick = std::max(read(field::MinuteTrades), 0)};
}

std::optional<TimedValue> CTickDay::ReadValue(int kind, int entry, double value) const
{
    const CTimeAxis& axis = GetBuckets().GetAxis();
    const int time = source_->GetTickField(kind, entry, field::Time);
    if (value == kNoReal || !IsValidSeconds(time) || !axis.Contains(time)) return std::nullopt;
    return TimedValue{axis.TimeToOffset(time), value};
}

void CTickDay::AddRunningMinutes()
{
    // Starting again from the finished minutes discards the provisional ones of the last Update.
    minutes_ = finished_.Get();
    const Bucket told = minutes_.empty() ? Bucket{} : minutes_.back();
    const std::span<const Bucket> buckets = GetBuckets().GetBuckets();
    const auto first = std::min<std::size_t>(told.offset / GetBuckets().GetMergeSecs(), buckets.size());
    for (Bucket bucket : buckets.subspan(first)) {
        // Trades at the very end of a minute may belong to it.
        if (bucket.endTick <= told.endTick) continue;
        // This bucket straddles the last finished minute. If that ends before trade 100 and the
        // bucket begins at 98, it is gathered again from 100, so that two trades are not counted
        // twice.
        if (bucket.firstTick < told.endTick) bucket = GetBuckets().Gather(*source_, told.endTick, bucket.endTick);
        // A minute is placed at its end: offset 125 gives 180, and so does 120, unless the axis
        // ends earlier.
        const int end = std::min((bucket.offset / kMinute + 1) * kMinute, GetBuckets().GetAxis().GetLength());
        if (!minutes_.empty() && minutes_.back().offset == end) {
            minutes_.back().Add(bucket);
        } else {
            minutes_.push_back(bucket);
            minutes_.back().offset = end;
        }
    }
}

void CTickDay::CalcAvgPrice()
{
    ownAverages_.clear();
    if (!averages_.Get().empty() || source_->GetKey().GetID() == kWithoutAverage) return;
    double amount = 0, volume = 0;
    for (const Bucket& minute : minutes_) {
        // Weighs each close by the growth of the total volume. Totals of 10 and 30 with closes of
        // 100 and 104 give 3080 / 30, cut to 102. A total that falls back adds nothing.
        const double more = std::max(minute.totalVolume - volume, 0.0);
        amount += more * minute.close;
        volume += more;
        if (volume > 0) ownAverages_.push_back({minute.offset, std::trunc(amount / volume)});
    }
}

const std::vector<TimedValue>& CTickDay::GetAverages() const
{
    return averages_.Get().empty() ? ownAverages_ : averages_.Get();
}

int CTickDay::GetOffset(int trade) const
{
    return GetBuckets().GetAxis().TimeToOffset(source_->GetTradeField(trade, field::Time));
}

int CTickDay::FindLatestTick() const
{
    int trade = source_->GetTradeCount() - 1;
    while (trade >= 0 && !IsDrawn(trade))
        --trade;
    return trade;
}

int CTickDay::FindLastTickBefore(int offset) const { return GetBuckets().FindLastTick(*source_, offset); }

int CTickDay::FindNearestTickAtX(const CRect& plot, int x) const
{
    const CTimeAxis& axis = GetBuckets().GetAxis();
    const auto getX = [&](int trade) { return axis.OffsetToX(plot, GetOffset(trade)); };
    const int offset = axis.XToOffset(plot, x);
    const int left = FindLastTickBefore(offset), right = GetBuckets().FindNextTick(*source_, offset);
    // A missing side is negative, so the larger number is the side that exists, or negative if
    // neither does.
    if (left < 0 || right < 0) return std::max(left, right);
    // At equal distance the right side wins. Going back through its pixel yields the last trade
    // there, not the first.
    return x - getX(left) < getX(right) - x ? left : FindLastTickBefore(axis.XToOffset(plot, getX(right)));
}

const Bucket* CTickDay::FindMinuteOfTick(int trade) const
{
    if (!IsDrawn(trade)) return nullptr;
    const int offset = GetOffset(trade);
    auto minute = std::ranges::lower_bound(minutes_, offset, {}, &Bucket::offset);
    // A trade exactly on the boundary is settled by its number: if the minute has endTick 50,
    // trade 49 belongs to it and trade 50 to the next.
    if (minute != minutes_.end() && minute->offset == offset && minute->endTick <= trade) ++minute;
    // After a gap the next minute may be far off; more than 60 seconds away, it is not the trade's
    // own.
    return minute != minutes_.end() && minute->offset - offset <= kMinute ? &*minute : nullptr;
}

int CTickDay::FindLastTickOfMinuteAtX(const CRect& plot, int x) const
{
    if (minutes_.empty()) return -1;
    const auto distance = [&](const Bucket& minute) {
        return std::abs(GetBuckets().GetAxis().OffsetToX(plot, minute.offset) - x);
    };
    const Bucket& minute = *std::ranges::min_element(minutes_, {}, distance);
    // endTick is one past the minute's last trade. If that trade is not drawn, an earlier one is
    // sought.
    return IsDrawn(minute.endTick - 1) ? minute.endTick - 1 : FindLastTickBefore(minute.offset - 1);
}
