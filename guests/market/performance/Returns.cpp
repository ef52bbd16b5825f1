/*
 * Puts the closes of several symbols on one axis of periods and turns them into percentages of
 * each symbol's first close. The constructor works in two passes: FindBars picks the bars of each
 * symbol and their days are gathered, then KeepLastOfEach makes the axis, and FillLine walks along
 * it once for each symbol. The second pass cannot start earlier, since any symbol may add a
 * period. Bars have to be sorted by date, because they are found by binary search. The queries
 * afterwards only read what was stored.
 */
#include "market/performance/Returns.h"

#include "core/Missing.h"
#include "core/Time.h"
#include "kyUtil/Frequency.h"

#include <functional>

namespace
{
// The same for all days of a period, and it grows with them.
int GetPeriodKey(int frequency, int date)
{
    // In months 20261204 and 20261224 both give 202612.
    if (CFrequencyUtility::IsMAdjustM(frequency)) return date / 100;
    if (!CFrequencyUtility::IsWAdjustW(frequency)) return date;
    return AddDays(date, 1 - CTime::FromDate(date).GetDayOfWeek());
}

// A close before the range is what its first day is measured on.
int GetBaseDate(int frequency, int start)
{
    // For a range from 20261215 this is 20261201, so a monthly bar of 20261130 becomes the base.
    if (CFrequencyUtility::IsMAdjustM(frequency)) return start / 100 * 100 + 1;
    if (!CFrequencyUtility::IsWAdjustW(frequency)) return start;
    return AddDays(start, -CTime::FromDate(start).GetDayOfWeek());
}

bool IsPrice(int price) { return price != kNoInt && price > 0; }

// From the first one of a range to behind its last, with the one before it, on whose close the returns are measured.
// Nothing for a symbol that was given up before the range.
std::pair<int, int> FindBars(KBars bars, int frequency, const DateRange& range)
{
    const int base = GetBaseDate(frequency, range.start), lastPeriod = GetPeriodKey(frequency, range.end);
    // With bars of December 3, 4, 7, 8 and 9 and a daily range from 5 to 9, the first bar after
    // the base date has index 2. One step back gives 1, the Friday, and the pair is {1, 5}.
    const auto after = std::ranges::upper_bound(bars, base, {}, &CKBar::GetDate);
    const auto end = std::ranges::upper_bound(
        bars, lastPeriod, {}, [&](const CKBar& bar) { return GetPeriodKey(frequency, bar.GetDate()); });
    const bool hasBase = after != bars.begin();
    // The last bar lies before the base date and none follows. hasBase must be tested first, as
    // after[-1] needs a bar in front.
    const bool isOver = hasBase && after == bars.end() && after[-1].GetDate() < base;
    const auto first = isOver ? end : after - hasBase;
    return {static_cast<int>(first - bars.begin()), static_cast<int>(end - bars.begin())};
}
} // namespace

struct CReturns::PeriodDay {
    int period = 0;
    int date = 0;
    // Compares the period and then the date, in the order of the members; the sorting below
    // depends on it.
    auto operator<=>(const PeriodDay&) const = default;

    // The oldest first.
    static void KeepLastOfEach(std::vector<PeriodDay>& days)
    {
        // In descending order the latest day of a period stands first, and that is the one unique
        // keeps: of 20261203 and 20261204 in one week, 20261204 stays.
        std::ranges::sort(days, std::greater());
        const auto same = std::ranges::unique(days, {}, &PeriodDay::period);
        days.erase(same.begin(), same.end());
        std::ranges::reverse(days);
    }
};

double CReturns::Line::Measure(int price) const
{
    // A basis of 100 and a price of 120 give 20.
    return basis == kNoReal || !IsPrice(price) ? kNoReal : (price - basis) / basis * 100;
}

CReturns::CReturns(std::span<const KBars> symbols, int frequency, const DateRange& range)
    : lines_(symbols.size()), bars_(symbols.size()), isTraded_(symbols.size())
{
    // Dates that make no range leave an empty axis, but still one line for each symbol.
    if (!IsValidDate(range.start) || !IsValidDate(range.end) || range.start > range.end) return;
    std::vector<PeriodDay> days;
    for (std::size_t i = 0; i < symbols.size(); ++i) {
        const auto [first, end] = FindBars(symbols[i], frequency, range);
        lines_[i].firstBar = first < end ? first : -1;
        lines_[i].end = end;
        for (int bar = first; bar < end; ++bar)
            days.push_back({GetPeriodKey(frequency, symbols[i][bar].GetDate()), symbols[i][bar].GetDate()});
    }
    PeriodDay::KeepLastOfEach(days);
    for (const PeriodDay& day : days)
        dates_.push_back(day.date);
    for (std::size_t i = 0; i < symbols.size(); ++i) {
        if (lines_[i].firstBar >= 0) FillLine(i, symbols[i], frequency, days);
    }
}

void CReturns::FillLine(std::size_t place, KBars bars, int frequency, std::span<const PeriodDay> days)
{
    Line& line = lines_[place];
    int next = line.firstBar;
    int close = kNoInt;
    // Closes of 50, 60 and 45 on December 4, 7 and 9, with an axis that also has the 8th, give 0,
    // 20, 20 and -10: a day without a bar repeats the last close.
    for (const PeriodDay& day : days) {
        const bool isTraded = next < line.end && GetPeriodKey(frequency, bars[next].GetDate()) == day.period;
        // A bar without a valid price counts as traded, but the close before it stays in force.
        if (isTraded && IsPrice(bars[next].GetClose())) close = bars[next].GetClose();
        next += isTraded;
        if (line.basis == kNoReal && IsPrice(close)) line.basis = close;
        bars_[place].push_back(next == line.firstBar ? -1 : next - 1);
        isTraded_[place].push_back(isTraded);
        line.values.push_back(line.Measure(close));
        // Behind its last bar a line ends, and may be shorter than the axis. FindBar and GetReturn
        // take its last entry for later places.
        if (next == line.end) break;
    }
}

std::optional<int> CReturns::FindBar(int line, int place) const
{
    const std::vector<int>& own = bars_[line];
    if (own.empty() || place < 0) return {};
    const int bar = own[std::min(place, static_cast<int>(own.size()) - 1)];
    return bar < 0 ? std::nullopt : std::optional(bar);
}

bool CReturns::HasBar(int line, int place) const
{
    // No clamping here, unlike FindBar: a place behind the end of the line has no bar of its own.
    return place >= 0 && place < std::ssize(isTraded_[line]) && isTraded_[line][place];
}

double CReturns::GetReturn(int line, int place) const
{
    const std::vector<double>& values = lines_[line].values;
    return FindBar(line, place) ? values[std::min(place, static_cast<int>(values.size()) - 1)] : kNoReal;
}

ValueScale CReturns::MakeScale(int top, int bottom) const
{
    // Starting at 0 keeps the zero line inside the scale.
    double low = 0;
    double high = 0;
    for (const Line& line : lines_) {
        for (const double value : line.values) {
            if (value == kNoReal) continue;
            low = std::min(low, value);
            high = std::max(high, value);
        }
    }
    const double range = high - low;
    // Small ranges get relatively more room: 0 to 5 gives 2.5, and with the extra 1 a scale from
    // -4 to 9. That extra also keeps lines that are all 0 from a scale without height.
    const double room = range * (range < 10 ? 0.5 : range < 40 ? 0.1 : 0.03);
    return {std::floor(low - room - 1), std::ceil(high + room + 1), top, bottom};
}
