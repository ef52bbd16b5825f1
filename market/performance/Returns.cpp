/*
 * Measures the returns of several symbols, in percent, at places they all share, one place for
 * each period in which some symbol has a bar. The constructor first finds the span of bars of each
 * symbol and gathers their dates, then walks the merged dates once per symbol to fill its values.
 * FindBar and HasBar lead from a place back to a symbol's own bars, and MakeScale fits an axis
 * around the values. Bars must come sorted by date, because their span is found by binary search.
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
    // 20260315 becomes 202603. For weeks, the date goes back to the day numbered 1: a day numbered
    // 4 goes back 3 days.
    if (CFrequencyUtility::IsMAdjustM(frequency)) return date / 100;
    if (!CFrequencyUtility::IsWAdjustW(frequency)) return date;
    return AddDays(date, 1 - CTime::FromDate(date).GetDayOfWeek());
}

// A close before the range is what its first day is measured on.
int GetBaseDate(int frequency, int start)
{
    if (CFrequencyUtility::IsMAdjustM(frequency)) return start / 100 * 100 + 1;
    if (!CFrequencyUtility::IsWAdjustW(frequency)) return start;
    // One day further back than GetPeriodKey goes, so this is the last day before the week.
    return AddDays(start, -CTime::FromDate(start).GetDayOfWeek());
}

bool IsPrice(int price) { return price != kNoInt && price > 0; }
} // namespace

double CReturns::Line::Measure(int price) const
{
    // A basis of 50 and a price of 55 give 10. The basis is only ever set from a valid price, so
    // it is not zero here.
    return basis == kNoReal || !IsPrice(price) ? kNoReal : (price - basis) / basis * 100;
}

CReturns::CReturns(std::span<const KBars> symbols, int frequency, const DateRange& range)
    : lines_(symbols.size()), bars_(symbols.size()), isTraded_(symbols.size())
{
    // An unusable range leaves a line for each symbol, but without dates, values or bars.
    if (!IsValidDate(range.start) || !IsValidDate(range.end) || range.start > range.end) return;
    const int base = GetBaseDate(frequency, range.start);
    const int lastKey = GetPeriodKey(frequency, range.end);
    std::vector<std::pair<int, int>> days; // after the key of their period
    for (std::size_t i = 0; i < symbols.size(); ++i) {
        const KBars bars = symbols[i];
        const auto after = std::ranges::upper_bound(bars, base, {}, &CKBar::GetDate);
        const auto end = std::ranges::upper_bound(
            bars, lastKey, {}, [&](const CKBar& bar) { return GetPeriodKey(frequency, bar.GetDate()); });
        Line& line = lines_[i];
        line.end = static_cast<int>(end - bars.begin());
        const bool hasBase = after != bars.begin();
        // Steps back to the last bar at or before the base date, if there is one: with after at
        // index 5 the line starts at bar 4.
        const int first = static_cast<int>(after - bars.begin()) - hasBase;
        // A symbol whose last bar is older than the base date gets no line, or its old close would
        // be carried through the range.
        const bool isOver = hasBase && after == bars.end() && after[-1].GetDate() < base;
        if (first >= line.end || isOver) continue;
        line.firstBar = first;
        for (int bar = first; bar < line.end; ++bar)
            days.emplace_back(GetPeriodKey(frequency, bars[bar].GetDate()), bars[bar].GetDate());
    }
    // The last one of each period stands for it.
    std::ranges::sort(days, std::greater());
    // Sorted downwards, the latest date of a period comes first and is the one unique keeps: of
    // 20260327 and 20260331 in one month, 20260331 stays. Reversing then restores rising order.
    const auto same = std::ranges::unique(days, {}, &std::pair<int, int>::first);
    days.erase(same.begin(), same.end());
    std::ranges::reverse(days);

    for (const auto& [key, day] : days)
        dates_.push_back(day);
    for (std::size_t i = 0; i < symbols.size(); ++i) {
        Line& line = lines_[i];
        std::vector<int>& own = bars_[i];
        std::vector<char>& traded = isTraded_[i];
        if (line.firstBar < 0) continue;
        int next = line.firstBar;
        int close = kNoInt;
        for (const auto& [key, day] : days) {
            // At most one bar is taken for a place, so a symbol's bars must already be one to a
            // period.
            const bool isTraded = next < line.end && GetPeriodKey(frequency, symbols[i][next].GetDate()) == key;
            // In a period without a bar or a valid price the last close stays, and the line runs
            // level.
            if (isTraded && IsPrice(symbols[i][next].GetClose())) close = symbols[i][next].GetClose();
            next += isTraded;
            if (line.basis == kNoReal && IsPrice(close)) line.basis = close;
            // -1 marks places before the symbol's first bar; later ones hold the last bar reached,
            // even if it belongs to an earlier period.
            own.push_back(next == line.firstBar ? -1 : next - 1);
            traded.push_back(isTraded);
            line.values.push_back(line.Measure(close));
            // A line ends with its last bar and can be shorter than dates_. FindBar answers later
            // places with that last bar, HasBar with false.
            if (next == line.end) break;
        }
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
    return place >= 0 && place < std::ssize(isTraded_[line]) && isTraded_[line][place];
}

ValueScale CReturns::MakeScale(int top, int bottom) const
{
    // Starting from 0 keeps the zero line inside the scale.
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
    // Values from -2 to 6 have a range of 8 and so a room of 4, and the scale runs from -7 to 11.
    // The extra 1 on each side keeps it from being empty when all values are 0.
    const double room = range * (range < 10 ? 0.5 : range < 40 ? 0.1 : 0.03);
    return {std::floor(low - room - 1), std::ceil(high + room + 1), top, bottom};
}
