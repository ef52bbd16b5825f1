/*
 * Turns the extra values that bars carry into result rows: as they stand, as a difference, as a
 * ratio or smoothed. The plain ones share CalcEach, which hands a bar's first two extras to a
 * lambda and writes the three values that come back. Where a value depends on earlier bars, it
 * comes from rows already written or from windows fed bar by bar, so the loops have to run from
 * left to right.
 */
#include "formulas/DataSeries.h"

#include "formulas/Window.h"

namespace
{
constexpr std::array<double, 3> kNothing = {kNoReal, kNoReal, kNoReal};

// Writes the three values that `get` makes of a bar's position and its first two extra values. A bar without a date
// has none.
template <class Get>
bool CalcEach(KBars bars, TAResults results, Get get)
{
    for (int i = 0; i < std::ssize(bars); ++i) {
        const CKBar& bar = bars[i];
        const auto [first, second, third] = bar.GetDate() == 0 ? kNothing : get(i, bar.GetExtra(0), bar.GetExtra(1));
        results[i].SetValues(first, second, third);
    }
    return !bars.empty();
}

// Reads slot 0 of the row before, so that row has to be written first, as CalcEach does. The first
// bar has change 0; behind a row without a value there is none. 100 and then 103 give 103 with
// change 3.
std::array<double, 3> WithChange(TAResults results, int i, double value)
{
    if (i == 0) return {value, 0, kNoReal};
    const double before = results[i - 1].GetValue(0);
    return {value, before == kNoReal ? kNoReal : value - before, kNoReal};
}
} // namespace

bool CalcAvgTradeVolume(KBars bars, TAResults results, TAParams)
{
    return CalcEach(bars, results, [](int, double first, double) { return std::array{first, kNoReal, kNoReal}; });
}

bool CalcTrustOpenInterest(KBars bars, TAResults results, TAParams)
{
    for (int i = 0; i < std::ssize(bars); ++i)
        if (IsDated(bars[i])) results[i].SetValue(bars[i].GetExtra(0), 0);
    return !bars.empty();
}

bool CalcSpread(KBars bars, TAResults results, TAParams)
{
    return CalcEach(bars, results, [=](int i, double first, double) {
        // CalcEach has dealt with date 0 already; this catches the other mark of a missing date.
        return bars[i].GetDate() == kNoInt ? kNothing : std::array{-first, kNoReal, kNoReal};
    });
}

bool CalcExtraSeriesRange(KBars bars, TAResults results, TAParams, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    for (int i = from; i < to; ++i) {
        if (!IsDated(bars[i])) continue;
        const double value = bars[i].GetExtra(0);
        // GetExtra answers 0 for a value that was not delivered, so 0 becomes a gap and not a
        // point on the line.
        results[i].SetValues(value == 0 ? kNoReal : value, kNoReal, kNoReal);
    }
    return true;
}

bool CalcInOutVolume(KBars bars, TAResults results, TAParams)
{
    return CalcEach(bars, results, [](int, double first, double second) {
        return std::array{first, second, second - first};
    });
}

bool CalcBuySellCount(KBars bars, TAResults results, TAParams)
{
    return CalcEach(bars, results, [](int, double first, double second) {
        return std::array{first, second, first - second};
    });
}

bool CalcBidAsk(KBars bars, TAResults results, TAParams params)
{
    // Bars and results move on by the same one bar, which keeps each bar with its own row. Row 0
    // is not touched, and a single bar is a success with nothing written.
    return !bars.empty() && (bars.size() == 1 || CalcBuySellCount(bars.subspan(1), results.GetBehind(1), params));
}

bool CalcInOutRatio(KBars bars, TAResults results, TAParams)
{
    for (int i = 0; i < std::ssize(bars); ++i) {
        const double both = bars[i].GetExtra(0) + bars[i].GetExtra(1);
        // Passes over the row before it would divide by a sum of 0. Extras 30 and 70 give 70.
        if (both == 0 || bars[i].GetDate() == 0) continue;
        results[i].SetValues(bars[i].GetExtra(1) / both * 100, kNoReal, kNoReal);
    }
    return !bars.empty();
}

bool CalcOpenBid(KBars bars, TAResults results, TAParams)
{
    return CalcEach(bars, results, [=](int i, double first, double) { return WithChange(results, i, first); });
}

bool CalcOpenAsk(KBars bars, TAResults results, TAParams)
{
    return CalcEach(bars, results, [=](int i, double, double second) { return WithChange(results, i, second); });
}

bool CalcBTEADTHTHRUST(KBars bars, TAResults results, TAParams params)
{
    const int days = params[0];
    if (bars.empty() || days < 1) return false;

    std::vector<MovingFold<Total>> windows(4, MovingFold<Total>(days));
    for (int i = 0; i < std::ssize(bars); ++i) {
        std::array<double, 4> sums;
        // Taken before the date is tested, so a bar without a date still moves all four windows
        // on.
        for (int extra = 0; extra < 4; ++extra)
            sums[extra] = windows[extra].Take(bars[i].GetExtra(extra));
        if (bars[i].GetDate() == 0) continue;

        double ratio = kNoReal;
        if (i >= days - 1) {
            const bool isDefined = sums[1] != 0 && sums[2] != 0 && sums[3] != 0;
            // Sums of 600, 300, 400 and 400 give 2 / 1 = 2. When a divisor is 0, the first full
            // window shows 0 and later ones 1.
            ratio = isDefined ? sums[0] / sums[1] / (sums[2] / sums[3]) : i == days - 1 ? 0 : 1;
        }
        results[i].SetValues(ratio, kNoReal, kNoReal);
    }
    return true;
}

bool CalcBullBearRatio(KBars bars, TAResults results, TAParams params)
{
    const int days = params[0];
    if (bars.empty() || days < 1) return false;

    int firstDated = -1;
    int lastUndated = 0;
    int seed = 0;
    double average = 0;
    for (int i = 0; i < std::ssize(bars); ++i) {
        results[i].SetValues(kNoReal, kNoReal, kNoReal);
        if (bars[i].GetDate() == 0) {
            lastUndated = i;
            continue;
        }
        if (firstDated < 0) firstDated = seed = i;

        // Behind a gap the line waits for as many bars as it smooths.
        if (lastUndated != seed - 1 && i < days + lastUndated) {
            // The seed moves along while the line waits, so the first bar behind the wait starts
            // the average. With 10 days and bar 20 undated, bars 21 to 29 are passed over and bar
            // 30 sets the average to its own ratio.
            seed = i + 1;
            continue;
        }
        const double both = bars[i].GetExtra(0) + bars[i].GetExtra(1);
        const double ratio = both == 0 ? 50 : bars[i].GetExtra(0) / both * 100;
        average = i == seed ? ratio : average + (ratio - average) * 2 / (days + 1);
        if (i >= firstDated + days) results[i].SetValue(average, 0);
    }
    return true;
}

bool CalcExtraDiffMA(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const auto getDifference = [=](int i) { return IsDated(bars[i]) ? bars[i].GetExtra(1) - bars[i].GetExtra(0) : 0; };
    const std::array days = {std::max(0, params[0]), std::max(0, params[1])};
    std::array windows = {MovingSum(days[0], from, getDifference), MovingSum(days[1], from, getDifference)};
    for (int i = from; i < to; ++i) {
        std::array<double, 2> averages = {kNoReal, kNoReal};
        for (int line = 0; line < 2; ++line) {
            const double sum = windows[line].Take(i);
            const int oldest = i - days[line] + 1;
            // With 5 days the first average stands at bar 4, whose oldest bar is 0. A period of 0
            // leaves its line empty.
            if (days[line] > 0 && oldest >= 0 && IsDated(bars[oldest])) averages[line] = sum / days[line];
        }
        if (!IsDated(bars[i])) continue;
        results[i].SetValues(averages[0], averages[1], getDifference(i), windows[0].Get(), windows[1].Get());
    }
    return true;
}
