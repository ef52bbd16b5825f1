/*
 * Computes simple, exponential and weighted moving averages of a price, and simple ones of the
 * volume. CalcMA picks one of the three by a parameter; each checks its range and days, then has
 * WithTwelfths run its loop with the reader for the wanted price. Prices are summed in twelfths
 * and divided by 12 at the end. The simple and weighted forms build their sums from the bars
 * before the range, while the exponential one goes on from the last average in the results.
 */
#include "formulas/Average.h"

#include "formulas/Window.h"

namespace
{
// Runs a loop over bars with the function that reads their price. It is chosen once, not for each bar.
template <class Loop>
void WithTwelfths(int basis, Loop loop)
{
    // Each reader is a lambda of its own type, so the generic loop is compiled separately for each
    // basis.
    switch (basis) {
    case PriceClose: return loop([](const CKBar& bar) { return GetBarTwelfths(bar, PriceClose); });
    case PriceHigh: return loop([](const CKBar& bar) { return GetBarTwelfths(bar, PriceHigh); });
    case PriceLow: return loop([](const CKBar& bar) { return GetBarTwelfths(bar, PriceLow); });
    case PriceTypical: return loop([](const CKBar& bar) { return GetBarTwelfths(bar, PriceTypical); });
    case PriceWeighted: return loop([](const CKBar& bar) { return GetBarTwelfths(bar, PriceWeighted); });
    case PriceAverage: return loop([](const CKBar& bar) { return GetBarTwelfths(bar, PriceAverage); });
    case PriceVolume: return loop([](const CKBar& bar) { return GetBarTwelfths(bar, PriceVolume); });
    // An unknown basis is no error: each price counts as 0.
    default: return loop([](const CKBar&) { return 0.0; });
    }
}
} // namespace

bool CalcMA(KBars bars, TAResults results, TAParams params, int positionCount, int from, int to)
{
    constexpr std::array<RangeFormula*, 3> kKinds = {CalcSMARange, CalcEMARange, CalcWMARange};
    // A negative kind becomes a huge number in this cast, so the one comparison below refuses it
    // too. The order of the table is the meaning of the parameter.
    const auto kind = static_cast<std::size_t>(params[1]);
    return kind < kKinds.size() && kKinds[kind](bars, results, params, positionCount, from, to);
}

bool CalcSMARange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int days = params[0];
    if (days < 1) return false;

    WithTwelfths(params[2], [=](auto twelfths) {
        MovingSum window(days, from, [=](int i) { return twelfths(bars[i]); });
        DatedRun run(bars, days, from);
        for (int i = from; i < to; ++i) {
            // Taken before the date is looked at, so the window moves on with each bar, even one
            // for which nothing is written.
            const double sum = window.Take(i) / 12;
            if (const int dated = run.Take(i); dated > 0)
                results[i].SetValues(dated >= days ? sum / days : kNoReal, sum, kNoReal);
        }
    });
    return true;
}

// Starts with the plain average of the first days.
bool CalcEMARange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int days = params[0];
    if (days < 1) return false;

    WithTwelfths(params[2], [=](auto twelfths) {
        // For 9 days the weight is 0.2, so an average of 100 and a price of 110 give 102.
        const double weight = 2.0 / (days + 1);
        double average = GetLastValue(results, 0, from);
        // Once there is an average, the count of earlier bars no longer matters; only whether the
        // bar itself has a part does.
        DatedRun run(bars, average == kNoReal ? days : 0, from);
        for (int i = from; i < to; ++i) {
            const int dated = run.Take(i);
            if (dated == 0) continue;
            // The else branch sums the last days up to this bar. It runs for one bar at most,
            // since from then on there is an average to move.
            if (average != kNoReal) average += (twelfths(bars[i]) / 12 - average) * weight;
            else if (dated >= days)
                average = MovingSum(days, i + 1, [=](int k) { return twelfths(bars[k]); }).Get() / 12 / days;
            results[i].SetValues(average, kNoReal, kNoReal);
        }
    });
    return true;
}

// The newest price counts `days` times, the oldest once.
bool CalcWMARange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int days = params[0];
    if (days < 1) return false;

    WithTwelfths(params[2], [=](auto twelfths) {
        // For 3 days 3 + 2 + 1 = 6. The 1.0 makes it a floating-point product, which cannot
        // overflow an int.
        const double weights = days * (days + 1.0) / 2;
        double sum = 0;
        // Builds the weighted sum as of the bar before the range: bar from - 1 gets the weight
        // `days`, bar from - days gets 1.
        for (int i = std::max(0, from - days); i < from; ++i)
            sum += (days + i + 1 - from) * twelfths(bars[i]);

        MovingSum window(days, from, [=](int i) { return twelfths(bars[i]); });
        DatedRun run(bars, days, from);
        for (int i = from; i < to; ++i) {
            // Prices 1, 2, 3 over 3 days have the sum 14 and the window 6; a next price of 4 gives
            // 14 + 12 - 6 = 20, which is 2 * 1 + 3 * 2 + 4 * 3. The window must still be the old
            // one here, so Take comes after.
            sum += days * twelfths(bars[i]) - window.Get(); // every older price loses one of its weights
            window.Take(i);
            if (const int dated = run.Take(i); dated > 0)
                results[i].SetValues(dated >= days ? sum / 12 / weights : kNoReal, kNoReal, kNoReal);
        }
    });
    return true;
}

bool CalcVolumeMA(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    constexpr int kLines = 5;

    for (int line = 0; line < kLines; ++line) {
        // Negative days count as none.
        const int days = std::max(0, params[line]);
        MovingSum window(days, from, [=](int i) { return bars[i].GetVolume(); });
        DatedRun run(bars, days, from);
        for (int i = from; i < to; ++i) {
            const double sum = window.Take(i);
            const int dated = run.Take(i);
            if (dated == 0) continue;
            // Zero days are tested first, as they would otherwise be the divisor.
            results[i].SetValue(days == 0 ? 0 : dated >= days ? sum / days : kNoReal, line);
            results[i].SetValue(sum, kLines + line);
        }
    }
    return true;
}
