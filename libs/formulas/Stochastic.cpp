/*
 * Places the close within the price range of a moving window and, for the KD family, smooths that
 * place twice. CalcStochastic does the shared work, and its callers differ in weights and in the
 * slots their `write` fills. It resumes from K and D in slots 0 and 1 of an earlier result, so
 * each `write` must keep those two there. RSV and Williams %R carry no average and depend on the
 * window alone.
 */
#include "formulas/Stochastic.h"

#include "formulas/Window.h"

namespace
{
// In percent. Where all prices are the same there is no place.
double GetPlace(const MovingRange& range, const CKBar& bar, double nowhere)
{
    const double width = range.GetHighest() - range.GetLowest();
    // A close of 105 between 90 and 110 gives 15 / 20 * 100 = 75.
    return width == 0 ? nowhere : (Close(bar) - range.GetLowest()) / width * 100;
}

struct Weights {
    int k;
    int d;
};

// Lets `write` write K, D and RSV of each bar. K and D start at 50 on the last bar before the first full window.
template <class Write>
bool CalcStochastic(KBars bars, TAResults results, int days, Weights weights, int from, int to, Write write)
{
    if (!LimitRange(bars, from, to)) return false;
    if (days < 1 || weights.k < 1 || weights.d < 1) return false;

    const double newInK = 1.0 / weights.k;
    const double newInD = 1.0 / weights.d;
    const CTAResult last = GetLastResult(results, 0, from);
    // Up to the first full window there is nothing to resume, so both averages start at 50 again.
    const bool begins = from < days || last.GetValue(0) == kNoReal;
    double k = begins ? 50 : last.GetValue(0);
    double d = begins ? 50 : last.GetValue(1);
    MovingRange range(bars, days, from);
    for (int i = from; i < to; ++i) {
        // Comes before the date test, so that the window moves on at undated bars too. K and D
        // stay as they are there.
        range.Take(i);
        if (!IsDated(bars[i])) continue;
        if (i < days - 1) {
            // With 9 days, the bar at position 7 shows 50 and those before it show nothing.
            const double start = i == days - 2 ? 50 : kNoReal;
            write(results[i], start, start, kNoReal);
            continue;
        }
        const double rsv = GetPlace(range, bars[i], 50);
        k = k * (1 - newInK) + rsv * newInK;
        // D takes in the new K, so K must be computed first. With both weights 3, an RSV of 75
        // after the start at 50 gives K = 58.33 and D = 52.78.
        d = d * (1 - newInD) + k * newInD;
        write(results[i], k, d, rsv);
    }
    return true;
}
} // namespace

bool CalcKDRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    const auto write = [](CTAResult result, double k, double d, double rsv) { result.SetValues(k, d, rsv); };
    return CalcStochastic(bars, results, params[0], {params[1], params[2]}, from, to, write);
}

bool CalcFastKDRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    const auto write = [](CTAResult result, double k, double d, double) { result.SetValues(k, d, kNoReal); };
    // A weight of 1 leaves nothing of the past in K, which makes it equal to the RSV.
    return CalcStochastic(bars, results, params[0], {1, params[1]}, from, to, write);
}

bool CalcKDJRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    const int kind = params[3];
    const auto write = [kind](CTAResult result, double k, double d, double rsv) {
        double j = kNoReal;
        // K = 60 and D = 50 give 80 here and 30 for the second kind. Any other kind leaves J
        // blank.
        if (k != kNoReal && kind == 1) j = 3 * k - 2 * d;
        if (k != kNoReal && kind == 2) j = 3 * d - 2 * k;
        result.SetValues(k, d, j, rsv);
    };
    return CalcStochastic(bars, results, params[0], {params[1], params[2]}, from, to, write);
}

bool CalcRSV(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int days = params[0];
    if (days < 1) return false;

    MovingRange range(bars, days, from);
    for (int i = from; i < to; ++i) {
        range.Take(i);
        if (!IsDated(bars[i])) continue;
        results[i].SetValues(i >= days - 1 ? GetPlace(range, bars[i], kNoReal) : kNoReal, kNoReal, kNoReal);
    }
    return true;
}

bool CalcWilliamsRRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    for (int line = 0; line < 3; ++line) {
        // A line with a parameter below 1 still runs, with a window of one bar, so that its slot
        // is filled with blanks.
        const int days = std::max(1, params[line]);
        MovingFold<Highest> highs(days);
        MovingFold<Lowest> lows(days);
        // Starts early to fill the window; the bars before `from` are taken but not written.
        for (int i = std::max(0, from - days + 1); i < to; ++i) {
            const double highest = highs.Take(High(bars[i]));
            const double lowest = lows.Take(Low(bars[i]));
            if (i < from || bars[i].GetDate() == 0) continue;
            double place = kNoReal;
            if (params[line] > 0 && i >= days - 1)
                place = highest == lowest ? -50 : (highest - Close(bars[i])) * -100 / (highest - lowest);
            results[i].SetValue(place, line);
        }
    }
    return true;
}
