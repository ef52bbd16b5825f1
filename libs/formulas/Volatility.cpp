/*
 * Measures how widely prices move, as one row of results for each bar between two positions. ATR,
 * VHF and CCI read their windows anew from the bars ahead of the start. CalcMIRange instead
 * carries on averages and ratios that stand in earlier rows, so those rows must be filled before
 * it starts in the middle. The windows move on at undated bars too, which keeps their places in
 * step with the positions.
 */
#include "formulas/Volatility.h"

#include "formulas/Window.h"

#include <cmath>

bool CalcATRRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int days = params[0];
    if (days < 1) return false;

    // A true range needs the close before, so a bar behind an undated one has none; the first bar
    // of the series does without.
    const auto hasRange = [=](int i) { return IsDated(bars[i]) && (i == 0 || IsDated(bars[i - 1])); };
    MovingSum ranges(days, from, [=](int i) { return hasRange(i) ? CalcTrueRange(bars, i) : 0; });
    DatedRun run(bars, days, from);
    for (int i = from; i < to; ++i) {
        const double sum = ranges.Take(i);
        const int dated = run.Take(i);
        // A full window takes one dated bar more than it has days, for the first close to compare
        // with. Only at the start of the series are as many bars as days enough. With 2 days and
        // bar 3 undated, the average is back at bar 6, from the ranges of bars 5 and 6.
        const bool isFull = dated > days || (dated == days && i == days - 1);
        if (!hasRange(i)) continue;
        results[i].SetValues(isFull ? sum / days : kNoReal, kNoReal, kNoReal, CalcTrueRange(bars, i), sum);
    }
    return true;
}

bool CalcMIRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int days = params[0];
    const int summed = params[1];
    if (days < 1 || summed < 1) return false;

    const auto getRatio = [=](int i) { return IsDated(bars[i]) ? results[i].GetValue(3) : 0; };
    MovingSum ratios(summed, from, getRatio);
    const double weight = 2.0 / (days + 1);
    const CTAResult last = GetLastResult(results, 1, from);
    double height = last.GetValue(1);
    double smoothed = last.GetValue(2);
    for (int i = from; i < to; ++i) {
        if (IsDated(bars[i])) {
            const double newest = High(bars[i]) - Low(bars[i]);
            // The first height starts both averages, so the first ratio is 1 unless the height is
            // 0.
            if (height == kNoReal) height = smoothed = newest;
            height += (newest - height) * weight;
            smoothed += (height - smoothed) * weight;
            results[i].SetValues(kNoReal, height, smoothed, smoothed == 0 ? 0 : height / smoothed);
        }
        // Take reads the ratio of this bar from its row, so it must come after SetValues. For 9
        // and 25 days the index begins at bar 33, with the ratios of bars 9 to 33.
        const double index = ratios.Take(i);
        // Ratios from the time in which the averages settled have left the sum.
        if (IsDated(bars[i]) && i >= days + summed - 1) results[i].SetValue(index, 0);
    }
    return true;
}

bool CalcVHFRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int days = params[0];
    if (days < 1) return false;

    const auto getStep = [=](int i) { return i == 0 ? 0 : std::abs(Close(bars[i]) - Close(bars[i - 1])); };
    const int first = std::max(0, from - days + 1);
    MovingSum steps(days, first, getStep);
    MovingFold<Highest> highs(days);
    MovingFold<Lowest> lows(days);
    for (int i = first; i < to; ++i) {
        const double way = steps.Take(i);
        const double width = highs.Take(Close(bars[i])) - lows.Take(Close(bars[i]));
        if (i < from) continue;
        results[i].SetValue(getStep(i), 1);
        if (!IsDated(bars[i])) continue;
        double filter = kNoReal;
        // The first bar has no change, so as many changes as days are there from this position on.
        // A close that never moved would divide 0 by 0 and counts as 1.
        if (i >= days) filter = way == 0 ? 1 : width / way;
        results[i].SetValue(filter, 0);
    }
    return true;
}

// Counts in whole numbers, so a price that stands still has no deviation at all: prices in twelfths, their distance
// from the average as many times as there are days.
bool CalcCCIRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const auto getPrice = [=](int i) { return bars[i].GetDate() == 0 ? 0 : GetBarTwelfths(bars[i], PriceTypical); };
    for (int line = 0; line < 3; ++line) {
        // A line without a usable period still gets a window of one bar, but its slot is written
        // without a value.
        const int days = std::max(1, params[line]);
        const int first = std::max(0, from - days + 1);
        MovingSum prices(days, first, getPrice);
        MovingFold<Total> deviations(days);
        for (int i = first; i < to; ++i) {
            const double distance = days * getPrice(i) - prices.Take(i);
            // Until the window of prices is full its sum is too small for a distance, so these
            // bars add 0.
            const double deviation = deviations.Take(i < days - 1 ? 0 : std::abs(distance));
            if (i < from || bars[i].GetDate() == 0) continue;
            double index = kNoReal;
            // The first full average stands at days - 1, and as many bars again pass until all
            // deviations in the window rest on full ones: bar 26 for 14 days. The factor days is
            // in distance and deviation alike and cancels out.
            if (params[line] > 0 && i >= 2 * days - 2)
                index = deviation == 0 ? 0 : distance / (deviation / days * 0.015);
            results[i].SetValue(index, line);
        }
    }
    return true;
}
