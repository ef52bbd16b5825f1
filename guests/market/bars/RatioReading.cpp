// What a ratio bar compares, out of its market's series.
#include "market/bars/RatioBars.h"

#include "kyStock/StockKey.h"
#include "market/bars/RatioKinds.h"

#include <numeric>

namespace
{
using Way = RatioMeasure::Way;

constexpr int kMinutesBefore = 15;

class CSeriesReader
{
public:
    CSeriesReader(const CStockKey& key, int series) : key_(key), series_(series) {}

    int GetLast() const { return key_.GetTickCurrentIndex(series_) - 1; }
    int GetTime(int entry) const { return std::max(key_.GetTickField(series_, entry, field::Time), 0); }
    std::int64_t Read(int entry, int field) const { return std::max(key_.GetTickField(series_, entry, field), 0); }

    // The newest entry that is at least so many minutes older than that one.
    int FindEarlierPoint(int from, int minutes) const
    {
        // Seconds are cut off before the minutes are compared: 10:30:10 is minute 630 and 10:15:50
        // is minute 615, so they count as 15 minutes apart. Entry 0 is not tested but returned
        // when nothing fits, and ReadRatioBar takes it for no such point.
        for (int entry = from; entry > 0; --entry) {
            const int time = GetTime(entry);
            if (time > 0 && GetTime(from) / 60 - time / 60 >= minutes) return entry;
        }
        return 0;
    }

    int FindFirstDataPoint(std::initializer_list<int> fields, int last) const
    {
        // Looks at the raw field, where a real 0 counts as data and kNoInt does not.
        const auto has = [this](int entry, int field) { return key_.GetTickField(series_, entry, field) != kNoInt; };
        for (int entry = 0; entry <= last; ++entry) {
            if (GetTime(entry) > 0 && std::ranges::any_of(fields, [&](int field) { return has(entry, field); }))
                return entry;
        }
        return last + 1;
    }

    std::int64_t GetPointValue(int entry, int field) const
    {
        while (entry > 0 && GetTime(entry) == 0)
            --entry;
        return Read(std::max(entry, 0), field);
    }

    std::int64_t GetValueChange(int now, int before, int field) const
    {
        // A fall counts as 0. With now at entry 0 nothing lies before it, so the value counts
        // whole; otherwise 500 now and 380 before give 120.
        return std::max<std::int64_t>(Read(now, field) - (now > 0 ? Read(before, field) : 0), 0);
    }

private:
    const CStockKey& key_;
    const int series_;
};

struct IssueFields {
    int limitDown;
    int falling;
    int unchanged;
    int rising;
    int limitUp;
};
constexpr IssueFields kCounts{
    field::LimitDownIssues, field::FallingIssues, field::UnchangedIssues, field::RisingIssues, field::LimitUpIssues};
constexpr IssueFields kAmounts{
    field::LimitDownVolume, field::FallingVolume, field::UnchangedVolume, field::RisingVolume, field::LimitUpVolume};

// Those at the limit are told once more among the falling and the rising ones.
template <class Read>
RatioParts DivideIssues(const IssueFields& fields, const Read& read)
{
    // With 300 falling, 20 of them at the limit, the first two parts are 20 and 280. The floor of
    // 0 keeps a part from turning negative when the limit field is the larger one.
    const std::int64_t down = read(fields.limitDown), up = read(fields.limitUp);
    return {{down,
             std::max<std::int64_t>(read(fields.falling) - down, 0),
             read(fields.unchanged),
             std::max<std::int64_t>(read(fields.rising) - up, 0),
             up}};
}

// Of an index: the volumes of the entries with which it fell and rose.
RatioParts SumMoves(const CStockKey& key, int from, int last)
{
    RatioParts sum;
    int before = key.GetTickField(tick::Trades, std::max(from, 1) - 1, field::Price);
    for (int entry = std::max(from, 1); entry <= last; ++entry) {
        const int price = key.GetTickField(tick::Trades, entry, field::Price);
        const int volume = key.GetTickField(tick::Trades, entry, field::Volume);
        if (price == kNoInt) continue;
        // The comparison is the index: 0 gathers falls, 1 gathers rises. After a price of 100,
        // entries of 101 with 5, 101 with 7 and 99 with 3 give {3, 5}; the 7 came without a move
        // and are left out.
        if (volume > 0 && before != kNoInt && price != before) sum.values[price > before] += volume;
        before = price;
    }
    return sum;
}

// The average of what was ordered since, or that of the day where nothing was.
std::int64_t CalcAverageSince(const CSeriesReader& series, int now, int before, int lots, int orders,
                              std::int64_t ofDay)
{
    // In hundredths of a lot per order: 900 more lots from 400 more orders make 225. Without new
    // orders this would divide by 0, so the value for the day steps in, which must have the same
    // scale.
    const std::int64_t count = series.Read(now, orders) - series.Read(before, orders);
    return count > 0 ? (series.Read(now, lots) - series.Read(before, lots)) * 100 / count : ofDay;
}
} // namespace

// The start value sets the type of the sum; a plain 0 would add up in int and overflow with large
// volumes.
std::int64_t RatioParts::GetSum() const { return std::accumulate(values.begin(), values.end(), std::int64_t{0}); }

RatioReading ReadRatioBar(const CStockKey* key, int kind)
{
    const RatioMeasure& measure = GetRatioMeasure(kind);
    // The parts of an empty reading sum to 0, which CalcRatioShares turns into shares of 0.
    if (!key || key->GetTickCurrentIndex(measure.series) < 1) return {};
    const CSeriesReader series(*key, measure.series);
    const int now = series.FindEarlierPoint(series.GetLast(), 0);
    const int before = series.FindEarlierPoint(now, kMinutesBefore);
    // Soon after the start no entry is old enough, and the first one with data in these fields
    // serves instead.
    const auto since = [&](std::initializer_list<int> fields) {
        return before > 0 ? before : series.FindFirstDataPoint(fields, now);
    };
    const int left = measure.leftField, right = measure.rightField;

    RatioReading reading;
    key->GetTickFieldString(measure.series, now, field::Time, reading.time);
    switch (measure.way) {
    case Way::State: {
        const int then = since({left, right});
        reading.now = {{series.GetPointValue(now, left), series.GetPointValue(now, right)}};
        reading.before = {{series.GetPointValue(then, left), series.GetPointValue(then, right)}};
        break;
    }
    case Way::Flow: {
        reading.now = {{series.GetPointValue(now, left), series.GetPointValue(now, right)}};
        // Other series take before as it is, so with no old enough point their change counts from
        // entry 0.
        const int then = measure.series == tick::TradedAmounts ? since({left, right}) : before;
        reading.before = {{series.GetValueChange(now, then, left), series.GetValueChange(now, then, right)}};
        break;
    }
    case Way::Averages:
        reading.now = {{series.Read(now, left), series.Read(now, right)}};
        // Needs now to be filled first, as its two values stand in where no orders came since.
        reading.before = {
            {CalcAverageSince(series, now, before, field::AskOrderVolume, field::AskOrders, reading.now.values[0]),
             CalcAverageSince(series, now, before, field::BidOrderVolume, field::BidOrders, reading.now.values[1])}};
        break;
    case Way::IssueState: {
        const int then = since({field::LimitUpIssues,
                                field::RisingIssues,
                                field::UnchangedIssues,
                                field::FallingIssues,
                                field::LimitDownIssues});
        reading.now = DivideIssues(kCounts, [&](int field) { return series.GetPointValue(now, field); });
        reading.before = DivideIssues(kCounts, [&](int field) { return series.GetPointValue(then, field); });
        break;
    }
    case Way::IssueFlow:
        reading.now = DivideIssues(kAmounts, [&](int field) { return series.GetPointValue(now, field); });
        reading.before = DivideIssues(kAmounts, [&](int field) { return series.GetValueChange(now, before, field); });
        break;
    case Way::Ticks:
        reading.now = SumMoves(*key, 1, now);
        // The entry at before is itself counted, measured against the price ahead of it. With
        // before at 0 this equals the sum from entry 1 on.
        reading.before = SumMoves(*key, before, now);
        break;
    }
    return reading;
}

std::array<int, 5> CalcRatioShares(const RatioParts& parts, int count)
{
    constexpr int kWhole = 10'000;
    const std::int64_t sum = parts.GetSum();
    if (sum == 0) return {};
    const auto& [first, second, third, fourth, fifth] = parts.values;
    if (count == 2) {
        const int share = static_cast<int>(static_cast<double>(first) * kWhole / static_cast<double>(sum));
        return {share, kWhole - share};
    }
    std::array<int, 5> fine{}, shares{};
    // The second and fourth shares include the limit part next to them, so shares 1 to 3 make up
    // the whole, while 0 and 4 repeat a piece of their neighbour.
    const std::array<std::int64_t, 5> shown{first, first + second, third, fourth + fifth, fifth};
    for (std::size_t part = 0; part < shown.size(); ++part) {
        // One digit more than is returned, to round by: 1 of 6 gives 16666, then (16666 + 5) / 10
        // = 1667.
        fine[part] = static_cast<int>(static_cast<double>(shown[part]) * 10 * kWhole / static_cast<double>(sum));
        shares[part] = (fine[part] + 5) / 10;
    }
    // What rounding has left over goes to the part that was nearest to a half.
    const auto distance = [&](int part) { return std::abs(5 - fine[part] % 10); };
    int nearest = 1;
    for (const int part : {2, 3}) {
        if (distance(part) < distance(nearest)) nearest = part;
    }
    // A distance of 5 means a last digit of 0. When even the nearest has that, all three do, and
    // there is nothing to hand out.
    if (distance(nearest) < 5) shares[nearest] += kWhole - shares[1] - shares[2] - shares[3];
    return shares;
}
