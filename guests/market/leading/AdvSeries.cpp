/*
 * Turns the tick series of a stock key into the points and records that get drawn, and keeps a
 * shared history of records for each choice. Loading walks whole series of the index, while the
 * two record readers pick a single entry per line. Append adds records in rising time and starts
 * over when the order breaks, and Seed puts the index's own newest record in front of them. The
 * histories live in one static array, so callers with the same choice work on the same one.
 */
#include "market/leading/AdvSeries.h"

#include "kyStock/StockKey.h"
#include "kyUtil/Frequency.h"
#include "model/MarketModeData.h"

namespace
{
constexpr double kHundredMillion = 1e8;

// With a second field the result is the share of the first in the sum of both, in percent: 30 and
// 90 give 100 * 30 / 120 = 25. A missing field or a sum of 0 gives kNoReal.
double ReadValue(const CStockKey& key, int series, int entry, const AdvValue& value)
{
    const int first = key.GetTickField(series, entry, value.field);
    if (first == kNoInt) return kNoReal;
    if (value.other == 0) return first * value.unit;
    const int second = key.GetTickField(series, entry, value.other);
    // The cast comes before the addition, so two large fields cannot overflow an int.
    const double sum = static_cast<double>(first) + second;
    return second == kNoInt || sum <= 0 ? kNoReal : 100.0 * first / sum;
}

AdvLine ReadLine(const CStockKey& key, int series, const AdvValue& value, int first = 0)
{
    AdvLine line;
    const int count = key.GetTickCurrentIndex(series);
    // A negative count would turn into a huge size_t, hence the floor of 0.
    line.reserve(static_cast<std::size_t>(std::max(count, 0)));
    for (int entry = first; entry < count; ++entry)
        line.push_back({key.GetTickField(series, entry, field::Time), ReadValue(key, series, entry, value)});
    return line;
}

AdvRecord ReadRecord(const CStockKey& key, const std::array<int, 2>& series, const std::array<int, 2>& entries,
                     const AdvChoice& choice)
{
    AdvRecord record{.time = key.GetTickField(series[0], entries[0], field::Time)};
    for (std::size_t line = 0; line < series.size(); ++line) {
        if (choice.values[line].field)
            record.values[line] = ReadValue(key, series[line], entries[line], choice.values[line]);
    }
    return record;
}
} // namespace

AdvSeries LoadAdvSeries(const CStockKey& key, const AdvChoice& choice)
{
    AdvSeries series;
    series.lines[0] = ReadLine(key, choice.indexSeries[0], choice.values[0]);
    if (choice.lines == 2) series.lines[1] = ReadLine(key, choice.indexSeries[1], choice.values[1]);
    // The first entry holds the opening, which would dwarf all others.
    if (choice.HasVolumes()) series.volumes = ReadLine(key, choice.indexSeries[1], choice.values[1], 1);
    if (choice.IsMinuteChart()) {
        // A unit below 1 counts as 1, and then a volume of 250,000,000 becomes 2.5.
        const double unit = std::max(key.GetField(field::VolumeUnit), 1) / kHundredMillion;
        for (const KYMinTick& minute : key.GetMinTickData(kMinute1))
            series.volumes.push_back({minute.time, minute.volume * unit});
    }
    return series;
}

AdvRecord ReadNewestOfIndex(const CStockKey& index, const AdvChoice& choice, int until)
{
    std::array<int, 2> entries{};
    for (std::size_t line = 0; line < entries.size(); ++line) {
        const int series = choice.indexSeries[line];
        entries[line] = index.GetTickCurrentIndex(series) - 1;
        // Walks back over entries later than the limit and stops at entry 0 at the latest. An
        // empty series starts at -1 and skips the loop.
        while (entries[line] > 0 && index.GetTickField(series, entries[line], field::Time) > until)
            --entries[line];
    }
    return entries[0] < 0 ? AdvRecord() : ReadRecord(index, choice.indexSeries, entries, choice);
}

AdvRecord ReadIndicator(const CStockKey& indicator, const AdvChoice& choice)
{
    return indicator.GetTickCurrentIndex(choice.indicatorSeries[0]) < 1
               ? AdvRecord()
               : ReadRecord(indicator, choice.indicatorSeries, {0, 0}, choice);
}

CAdvHistory& CAdvHistory::Of(int choice)
{
    // The index is not checked, so a choice has to lie between 0 and kLastAdvID.
    static std::array<CAdvHistory, CAdvModeData::kLastAdvID + 1> all;
    return all[static_cast<std::size_t>(choice)];
}

void CAdvHistory::BeginDay(int date)
{
    if (date > 0 && std::exchange(date_, date) != date) Reset(); // no quote, no date
}

// After a pause it begins anew.
void CAdvHistory::Append(const AdvRecord& record, int date, int window)
{
    constexpr int kLongestPause = 30; // seconds
    if (record.time <= 0) return;
    // The day comes first: a record of another day may follow the last one by a few seconds of the
    // clock, and the pause check would keep both.
    BeginDay(date);
    const bool isPaused =
        !records_.empty() && (record.time > records_.back().time + kLongestPause || record.time < records_.back().time);
    if (isPaused) Reset();
    if (!records_.empty() && records_.back().time == record.time) records_.pop_back();
    // A full window loses its oldest quarter at once, so that not every record costs an erase:
    // with a window of 80, the 81st removes 20 and leaves 61.
    if (std::ssize(records_) >= window) DropOldest(static_cast<std::size_t>(window) / 4);
    records_.push_back(record);
}

// The index tells several times in a minute, so its entry is one from before the second record.
void CAdvHistory::Seed(const CStockKey& index, const AdvChoice& choice)
{
    constexpr int kAnyTime = 86'400;
    const AdvRecord newest = ReadNewestOfIndex(index, choice, kAnyTime);
    if (newest.time <= 0) return Reset();
    const int minute = newest.time - newest.time % 60;
    // The count serves as the length of the part to drop because the times rise from front to
    // back.
    DropOldest(static_cast<std::size_t>(
        std::ranges::count_if(records_, [minute](const AdvRecord& record) { return record.time < minute; })));
    // A front later than the index's record came from the indicator and stays behind it. Otherwise
    // the front is overwritten, so repeated calls do not pile up entries of the index.
    if (records_.empty() || records_.front().time > newest.time) records_.insert(records_.begin(), newest);
    else records_.front() = records_.size() == 1 ? newest : ReadNewestOfIndex(index, choice, records_[1].time);
}
