/*
 * Makes longer bars out of shorter ones in a single pass. Each minute or day is either joined to
 * the last bar made or begins a new one, so the input must be in order of time. Minutes belong
 * together when GetBarEnd gives them the same end, days when their trade dates fall into the same
 * period.
 */
#include "kyStock/Bars.h"

#include "core/ClockTime.h"
#include "kyKUtil/KUtil.h"
#include "kyStock/TradeSessions.h"
#include "kyUtil/Frequency.h"

namespace
{
constexpr int kMidnight = 24 * 3600;

// The open and whatever else is not named here stay those of the first bar.
template <class Bar>
void Join(Bar& bar, const Bar& next)
{
    bar.high = std::max(bar.high, next.high);
    bar.low = std::min(bar.low, next.low);
    bar.close = next.close;
    bar.volume += next.volume;
}
} // namespace

int GetMinutes(int frequency)
{
    static constexpr std::pair<int, int> kMinutes[] = {{kMinute1, 1},
                                                       {kMinute2, 2},
                                                       {kMinute3, 3},
                                                       {kMinute5, 5},
                                                       {kMinute10, 10},
                                                       {kMinute15, 15},
                                                       {kMinute20, 20},
                                                       {kMinute30, 30},
                                                       {kMinute60, 60},
                                                       {kMinute90, 90},
                                                       {kMinute120, 120},
                                                       {kMinute180, 180}};
    const auto known = std::ranges::find(kMinutes, frequency, &std::pair<int, int>::first);
    return known == std::end(kMinutes) ? 0 : known->second;
}

std::vector<KYHistData> MergeMinutes(std::span<const KYHistData> minutes, const FeedSymbol& symbol, int frequency)
{
    // A frequency that is not in the table gives 0 minutes and is treated as one minute, 60
    // seconds.
    const int length = std::max(GetMinutes(frequency), 1) * 60;
    std::vector<KYHistData> bars;
    for (KYHistData bar : minutes) {
        // A minute carries the time of its end. One second less lies within it: 09:05:00 is looked
        // up as 32699, which still belongs to a bar that ends at 32700.
        const int end = GetBarEnd(symbol.tradeTimes, ToSecondOfDay(bar.time) - 1, length);
        // An end of 90000 seconds lies past midnight and becomes 3600, 01:00 of the next date. An
        // end of exactly 86400 stays with its date.
        if (end > kMidnight) bar.date = AddDays(bar.date, 1);
        bar.time = ToClock(end > kMidnight ? end - kMidnight : end);
        // The date counts too, because bars of different days end at the same times.
        if (!bars.empty() && bars.back().date == bar.date && bars.back().time == bar.time) Join(bars.back(), bar);
        else bars.push_back(bar);
    }
    return bars;
}

std::vector<KYMinTick> MergeMinutes(std::span<const KYMinTick> minutes, const FeedSymbol& symbol, int frequency)
{
    const int length = std::max(GetMinutes(frequency), 1) * 60;
    std::vector<KYMinTick> bars;
    for (const KYMinTick& minute : minutes) {
        const int dayEnd = GetBarEnd(symbol.tradeTimes, minute.time - 1, length);
        const int end = dayEnd > kMidnight ? dayEnd - kMidnight : dayEnd;
        if (!bars.empty() && bars.back().time == end) Join(bars.back(), minute);
        else bars.push_back(minute);
        // Replaces the minute's own time by the bar's end, which the comparison for the next
        // minute relies on.
        bars.back().time = end;
    }
    return bars;
}

std::vector<KYHistData> MergeDays(std::span<const KYHistData> days, int frequency)
{
    std::vector<KYHistData> bars;
    for (const KYHistData& day : days) {
        // The joined bar takes the dates of its latest day, so a week is dated by the last day it
        // has so far, and the next day is compared with that one.
        if (!bars.empty() && Freq::IsSamePeriod(frequency, bars.back().tradeDate, day.tradeDate)) {
            Join(bars.back(), day);
            bars.back().tradeDate = day.tradeDate;
            bars.back().date = day.date;
        } else {
            bars.push_back(day);
        }
    }
    return bars;
}
