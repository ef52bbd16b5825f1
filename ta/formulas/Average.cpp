/*
 * Calculates moving averages for the bars from `from` up to, but not including, `to`, taking up
 * the state left by the bars and results before them, so a series can be extended at its end.
 * CalcMA passes its arguments on to the simple, exponential or weighted kind, all of which read
 * their prices through WithTwelfths and divide by 12 when they need the real price. CalcVolumeMA
 * does the same for volumes, five lines in one pass over the parameters. Bars without a date get
 * no result.
 */
#include "formulas/Average.h"

#include "formulas/Window.h"

namespace
{
// Runs a loop over bars with the function that reads their price. It is chosen once, not for each bar.
template <class Loop>
void WithTwelfths(int basis, Loop loop)
{
    switch (basis) {
    case PriceClose: return loop([](const CKBar& bar) { return GetBarTwelfths(bar, PriceClose); });
    case PriceHigh: return loop([](const CKBar& bar) { return GetBarTwelfths(bar, PriceHigh); });
    case PriceLow: return loop([](const CKBar& bar) { return GetBarTwelfths(bar, PriceLow); });
    case PriceTypical: return loop([](const CKBar& bar) { return GetBarTwelfths(bar, PriceTypical); });
    case PriceWeighted: return loop([](const CKBar& bar) { return GetBarTwelfths(bar, PriceWeighted); });
    case PriceAverage: return loop([](const CKBar& bar) { return GetBarTwelfths(bar, PriceAverage); });
    case PriceVolume: return loop([](const CKBar& bar) { return GetBarTwelfths(bar, PriceVolume); });
    // An unknown basis is no failure: each bar reads as 0.
    default: return loop([](const CKBar&) { return 0.0; });
    }
}
} // namespace

bool CalcMA(KBars bars, TAResults results, TAParams params, int positionCount, int from, int to)
{
    constexpr std::array<RangeFormula*, 3> kKinds = {CalcSMARange, CalcEMARange, CalcWMARange};
    // A negative kind turns into a huge unsigned number, so the one comparison with the size
    // refuses it as well as 3 and above.
    const auto kind = static_cast<std::size_t>(params[1]);
    return kind < kKinds.size() && kKinds[kind](bars, results, params, positionCount, from, to);
}

bool CalcSMARange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    const int days = params[0];
    if (bars.empty() || days < 1) return false;

    WithTwelfths(params[2], [=](auto twelfths) {
        MovingSum window(days, from, [=](int i) { return twelfths(bars[i]); });
        for (int i = from; i < to; ++i) {
            const double sum = window.Take(i) / 12;
            // The test stands behind Take because a bar without a date must still pass through the
            // window. The result is also left alone when such a bar drops out: with 5 days, bar 7
            // is skipped if bar 2 has no date.
            if (!IsDated(bars[i]) || (i >= days && !IsDated(bars[i - days]))) continue;
            results[i].SetValues(i >= days - 1 ? sum / days : kNoReal, sum, kNoReal);
        }
    });
    return true;
}

// Starts with the plain average of the first days.
bool CalcEMARange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    const int days = params[0];
    if (bars.empty() || days < 1) return false;

    WithTwelfths(params[2], [=](auto twelfths) {
        const double weight = 2.0 / (days + 1);
        // Slot 0 of the earlier results is the only state carried over, so they must be in place
        // before a later range is calculated.
        double average = GetLastValue(results, 0, from);
        for (int i = from; i < to; ++i) {
            if (!IsDated(bars[i])) continue;
            // With 3 days the weight is 0.5: an average of 10 and a price of 14 give 12.
            if (average != kNoReal) average += (twelfths(bars[i]) / 12 - average) * weight;
            else if (i >= days - 1)
                average = MovingSum(days, days, [=](int k) { return twelfths(bars[k]); }).Get() / 12 / days;
            results[i].SetValues(average, kNoReal, kNoReal);
        }
    });
    return true;
}

// The newest price counts `days` times, the oldest once.
bool CalcWMARange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    const int days = params[0];
    if (bars.empty() || days < 1) return false;

    WithTwelfths(params[2], [=](auto twelfths) {
        // For 3 days this is 3 + 2 + 1 = 6. The 1.0 makes the product a double, so long periods
        // can't overflow an int.
        const double weights = days * (days + 1.0) / 2;
        double sum = 0;
        // Rebuilds the weighted sum as it stood at bar from - 1. With 3 days and from = 10, bars
        // 7, 8 and 9 count 1, 2 and 3 times.
        for (int i = std::max(0, from - days); i < from; ++i)
            sum += (days + i + 1 - from) * twelfths(bars[i]);

        MovingSum window(days, from, [=](int i) { return twelfths(bars[i]); });
        for (int i = from; i < to; ++i) {
            // The window must be read before Take, while it still lacks the new price. Prices 1,
            // 2, 3 have the sum 14; a new 4 makes it 14 + 12 - 6 = 20, which is 2 + 2 * 3 + 3 * 4.
            sum += days * twelfths(bars[i]) - window.Get(); // every older price loses one of its weights
            window.Take(i);
            if (!IsDated(bars[i])) continue;
            results[i].SetValues(i >= days - 1 ? sum / 12 / weights : kNoReal, kNoReal, kNoReal);
        }
    });
    return true;
}

bool CalcVolumeMA(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    constexpr int kLines = 5;
    if (bars.empty()) return false;

    for (int line = 0; line < kLines; ++line) {
        // A negative period is treated as 0, and such a line just repeats the values it starts
        // with.
        const int days = std::max(0, params[line]);
        MovingSum window(days, from, [=](int i) { return bars[i].GetVolume(); });
        double average = from > 0 ? GetLastValue(results, line, from) : 0;
        double sum = from > 0 ? GetLastValue(results, kLines + line, from) : 0;
        for (int i = from; i < to; ++i) {
            const double moved = window.Take(i);
            if (!IsDated(bars[i])) continue;
            // While a bar without a date leaves the window, the line stays where it is.
            if (days > 0 && (i < days || IsDated(bars[i - days]))) {
                average = i >= days - 1 ? moved / days : kNoReal;
                sum = moved;
            }
            // The averages take slots 0 to 4 and their sums 5 to 9, which fits into the 12 that
            // SetValue can fill.
            results[i].SetValue(average, line);
            results[i].SetValue(sum, kLines + line);
        }
    }
    return true;
}
