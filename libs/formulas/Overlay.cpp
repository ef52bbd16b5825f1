/*
 * Computes lines drawn over price bars: smoothed averages, a stop that trails the trend, levels
 * and gates from the bar before, zigzag legs and Ichimoku lines. The functions walk upwards from
 * `from` to the bar before `to`. Alligator, stop and zigzag carry a state from bar to bar and pick
 * it up from the results before `from`, so those must be in place and slots that are not drawn
 * must be kept. Levels and gates need no state, just the bar before.
 */
#include "formulas/Overlay.h"

#include "formulas/Window.h"

namespace
{
double GetMedian(const CKBar& bar) { return (High(bar) + Low(bar)) / 2; }

// An average in which each bar weighs one part of the period, drawn `shift` bars later.
struct SmoothedLine {
    int period;
    int shift;

    // None until a period's bars have a date.
    double GetSeed(KBars bars) const
    {
        // Counts dated bars, not positions, so gaps in the data put off the first value.
        if (std::ranges::count_if(bars, IsDated) < period) return kNoReal;
        double average = kNoReal;
        // The first dated bar sets the average and all later ones are blended in, so the seed
        // depends on the whole history up to this bar, not just on one period.
        for (const CKBar& bar : bars)
            if (IsDated(bar)) average = average == kNoReal ? GetMedian(bar) : GetNext(average, bar);
        return average;
    }
    // With a period of 5, an average of 100 and a middle of 110 give 100 + 10 / 5 = 102.
    double GetNext(double average, const CKBar& bar) const { return average + (GetMedian(bar) - average) / period; }
};
constexpr std::array<SmoothedLine, 3> kAlligator = {{{13, 8}, {8, 5}, {5, 3}}};
} // namespace

bool CalcAlligatorRange(KBars bars, TAResults results, TAParams, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    for (int slot = 0; slot < 3; ++slot) {
        const SmoothedLine& line = kAlligator[slot];
        double average = GetLastValue(results, slot, from);
        for (int i = from; i < to; ++i) {
            // The value at i belongs to an earlier bar. The first line (13, 8) can start at i = 20
            // at the earliest, where the source is bar 12, the thirteenth.
            const int source = i - line.shift;
            double value = kNoReal;
            // The lower bound is tested first and keeps a negative source from being used as an
            // index. An undated source leaves a blank but does not touch the average, which goes
            // on at the next dated one.
            if (source >= line.period - 1 && IsDated(bars[source]))
                value = average =
                    average == kNoReal ? line.GetSeed(bars.first(source + 1)) : line.GetNext(average, bars[source]);
            results[i].SetValue(value, slot);
        }
    }
    return true;
}

bool CalcSARRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    // The first two bars that follow each other decide how the trend starts.
    const int count = static_cast<int>(bars.size());
    int start = 0;
    while (start + 1 < count && !(IsDated(bars[start]) && IsDated(bars[start + 1])))
        ++start;
    if (start + 1 == count) return true;
    // The result at `start` depends on the high of the bar behind it. When that bar is the first
    // of the range, the start has to be computed again too, which a range from here cannot do.
    if (from == start + 1) return false;

    // All three are brought to thousandths: the parameters 2, 2, 2 become 20, 20 and 200, which
    // stand for 0.02, 0.02 and 0.2.
    const double slowest = params[0] * 10;
    const double step = params[1] * 10;
    const double fastest = params[2] * 100;
    const CTAResult last = GetLastResult(results, 0, from);
    double base = last.GetValue(1);
    double acceleration = last.GetValue(2);
    double extreme = last.GetValue(3);
    double trend = last.GetValue(4);
    for (int i = std::max(from, start); i < to; ++i) {
        if (!IsDated(bars[i])) continue;

        const double high = High(bars[i]);
        const double low = Low(bars[i]);
        double level = base;
        if (i == start) {
            // Equal highs count as a fall. A rise starts its level at the low and its extreme at
            // the high, a fall the other way round.
            trend = High(bars[i + 1]) > High(bars[i]) ? 1 : -1;
            level = base = trend > 0 ? low : high;
            extreme = trend > 0 ? high : low;
            acceleration = slowest;
        } else {
            const double ahead = trend > 0 ? high : low;
            const double behind = trend > 0 ? low : high;
            // Uses the extreme and the acceleration as they were before this bar. Base 100,
            // extreme 110 and acceleration 20 give 100 + 10 * 0.02 = 100.2.
            level = base + (extreme - base) * acceleration * 0.001;
            if ((ahead - extreme) * trend > 0) {
                extreme = ahead;
                acceleration = acceleration >= fastest ? fastest : acceleration + step;
            }
            base = level;
            // Touching the level is enough to turn. The next level then starts from the old
            // extreme, while the result of this bar still shows the level that was hit; that is
            // why level and base have separate slots.
            if ((behind - level) * trend <= 0) {
                base = extreme;
                extreme = behind;
                acceleration = slowest;
                trend = -trend;
            }
        }
        results[i].SetValues(level, base, acceleration, extreme, trend);
    }
    return true;
}

bool CalcCDP(KBars bars, TAResults results, TAParams, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    for (int i = from; i < to; ++i) {
        if (!IsDated(bars[i])) continue;
        if (i == 0) {
            results[i].SetValues(kNoReal, kNoReal, kNoReal, kNoReal, kNoReal);
            continue;
        }
        const CKBar& before = bars[i - 1];
        if (!IsDated(before)) continue;
        const double high = High(before);
        const double low = Low(before);
        // The close counts twice. High 110, low 100 and close 108 give a middle of 106.5 and the
        // levels 116.5, 113, 106.5, 103 and 96.5.
        const double middle = (high + low + 2.0 * Close(before)) / 4;
        results[i].SetValues(middle + (high - low), 2 * middle - low, middle, 2 * middle - high, middle - (high - low));
    }
    return true;
}

bool CalcGates(KBars bars, TAResults results, TAParams, int, int from, int to)
{
    constexpr double kReach = 1.382;
    if (!LimitRange(bars, from, to)) return false;
    for (int i = std::max(from, 1); i < to; ++i) {
        const CKBar& before = bars[i - 1];
        if (!IsDated(bars[i]) || !IsDated(before)) continue;
        // High 110 and low 100 give a reach of 13.82, so the gates are 113.82, 105 and 96.18.
        const double reach = kReach * (High(before) - Low(before));
        results[i].SetValues(Low(before) + reach, GetMedian(before), High(before) - reach);
    }
    return true;
}

bool CalcZigZag(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    constexpr std::array kPrices = {Open, High, Low, Close};
    // A negative parameter turns into a huge unsigned number, so the one comparison with the size
    // rejects it as well.
    const auto basis = static_cast<std::size_t>(params[2]);
    if (!LimitRange(bars, from, to) || params[0] < 1 || basis >= kPrices.size()) return false;

    const CTAResult last = GetLastResult(results, 0, from);
    double extreme = last.GetValue(0);
    double end = last.GetValue(1);
    double start = last.GetValue(2);
    double direction = last.GetValue(3);
    for (int i = from; i < to; ++i) {
        if (!IsDated(bars[i])) continue;
        const double price = kPrices[basis](bars[i]);
        const double moved = price - extreme;
        const double needed = params[1] == 0 ? std::abs(extreme) * params[0] / 100 : params.GetAmount(0);
        if (extreme == kNoReal) {
            // The first price opens no leg yet: direction 0 keeps the next branch from ever
            // applying, so a move of the needed size in either direction starts the first leg.
            std::tie(extreme, end, start, direction) = std::tuple(price, i, -1, 0);
        } else if (moved * direction > 0) {
            std::tie(extreme, end) = std::tuple(price, i);
        } else if (moved != 0 && std::abs(moved) >= needed) {
            // At 5 percent, a rise that ended at 100 turns at 95 but not at 96. The tuple holds
            // copies, so `start` gets the old end although `end` is assigned before it. The test
            // against 0 matters when the needed move is 0, as it is in percent of an extreme of 0.
            std::tie(extreme, end, start, direction) = std::tuple(price, i, double{end}, moved > 0 ? 1 : -1);
        }
        results[i].SetValues(extreme, end, start, direction);
    }
    return true;
}

bool CalcIKH(KBars bars, TAResults results, TAParams params, int positionCount, int from, int to, int dataCount)
{
    if (!LimitRange(bars, from, to)) return false;
    const int conversionDays = params[0];
    const int baseDays = params[1];
    const int spanDays = params[2];
    if (conversionDays < 1 || baseDays < 1 || spanDays < 1) return false;

    const int shift = baseDays;
    MovingRange conversion(bars, conversionDays, from);
    MovingRange base(bars, baseDays, from);
    MovingRange span(bars, spanDays, from - shift);
    for (int i = from; i < to; ++i) {
        const int source = i - shift; // the bar that the leading spans belong to
        // The windows take every position, also those skipped below, so that they stay in step
        // with i.
        conversion.Take(i);
        base.Take(i);
        if (source >= 0) span.Take(source);

        const bool hasLagging = i < dataCount - shift;
        if ((i < dataCount && !IsDated(bars[i])) || (hasLagging && !IsDated(bars[i + shift]))) continue;

        std::array<double, 5> lines;
        lines.fill(kNoReal);
        if (i >= conversionDays - 1 && i < dataCount) lines[0] = conversion.GetMiddle();
        if (i >= baseDays - 1 && i < dataCount) lines[1] = base.GetMiddle();
        if (hasLagging) lines[2] = bars[i + shift].GetClose();
        // Reads the first two lines written `shift` positions earlier, which is why the loop must
        // run upwards. With 9, 26, 52 this span starts at position 25 + 26 = 51, and the second
        // one at 51 + 26 = 77.
        if (source >= std::max(conversionDays, baseDays) - 1 && i < positionCount) {
            const CTAResult earlier = results[source];
            if (earlier.GetValue(0) != kNoReal && earlier.GetValue(1) != kNoReal)
                lines[3] = (earlier.GetValue(0) + earlier.GetValue(1)) / 2;
        }
        if (source >= spanDays - 1 && source < dataCount && i < positionCount) lines[4] = span.GetMiddle();
        std::ranges::copy(lines, results[i].Resize(5).begin());
    }
    return true;
}
