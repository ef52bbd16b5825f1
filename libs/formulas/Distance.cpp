/*
 * Measures how far a close, a volume or an average lies from a moving average. MAOsc and the two
 * bias formulas keep rolling sums of the close and derive the averages from them. DPO and MAM go
 * through CompareWithAverage, which lets CalcSMARange fill the rows first and then rewrites them
 * from left to right; PVC also rewrites rows that CalcSMARange has filled.
 */
#include "formulas/Distance.h"

#include "formulas/Average.h"
#include "formulas/Window.h"

namespace
{
auto MakeCloseSum(KBars bars, int days, int from)
{
    return MovingSum(std::max(0, days), from, [=](int i) { return Close(bars[i]); });
}

// The close of the bar at i against the average that belongs to the sum of its last days.
double GetBias(KBars bars, int i, int days, double sum)
{
    if (days < 1 || i < days - 1 || sum == 0) return kNoReal;
    // The same as (close - average) / average * 100, reckoned from the sum. Close 110 with a 5-day
    // sum of 500 gives 10 * 5 * 100 / 500 = 10.
    return (Close(bars[i]) - sum / days) * days * 100 / sum;
}

// Writes the average of the close to slot 2, and to slot 0 how far a value lies from the average `distance` bars
// before.
template <class GetValue>
bool CompareWithAverage(KBars bars, TAResults results, int days, int distance, int from, int to, GetValue getValue)
{
    if (!LimitRange(bars, from, to)) return false;
    if (distance < 0 || !CalcSMARange(bars, results, std::array{days, 0, int{PriceClose}}, 0, from, to)) return false;

    for (int i = from; i < to; ++i) {
        const double average = results[i].GetValue(0);
        if (average == kNoReal) continue;
        // Has to come before the next two steps: slot 0 is about to be overwritten, a distance of
        // 0 reads this very slot, and so does the getter of CalcMAMRange. Rows before `from` need
        // their slot 2 from an earlier call.
        results[i].SetValue(average, 2);
        const double earlier = i >= distance ? results[i - distance].GetValue(2) : kNoReal;
        results[i].SetValue(earlier == kNoReal ? kNoReal : getValue(i) - earlier, 0);
    }
    return true;
}
} // namespace

bool CalcMAOsc(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int first = params[0];
    const int second = params[1];
    if (first < 1 || second < 1) return false;

    auto firstCloses = MakeCloseSum(bars, first, from);
    auto secondCloses = MakeCloseSum(bars, second, from);
    DatedRun run(bars, std::max(first, second), from);
    for (int i = from; i < to; ++i) {
        const double firstSum = firstCloses.Take(i);
        const double secondSum = secondCloses.Take(i);
        const int dated = run.Take(i);
        if (dated == 0) continue;
        // Both averages wait for the longer period, so 5 and 10 days need a run of 10. Until then
        // the row holds just the sums.
        const bool isFull = dated >= std::max(first, second);
        results[i].SetValues(isFull ? firstSum / first - secondSum / second : kNoReal, firstSum, secondSum);
    }
    return true;
}

bool CalcBiasRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    // Each parameter fills the slot of its own number, and a period below 1 leaves that one line
    // without values.
    for (int line = 0; line < 3; ++line) {
        auto closes = MakeCloseSum(bars, params[line], from);
        for (int i = from; i < to; ++i) {
            const double sum = closes.Take(i);
            if (IsDated(bars[i])) results[i].SetValue(GetBias(bars, i, params[line], sum), line);
        }
    }
    return true;
}

bool CalcBias36Range(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    auto firstCloses = MakeCloseSum(bars, params[0], from);
    auto secondCloses = MakeCloseSum(bars, params[1], from);
    for (int i = from; i < to; ++i) {
        // Both sums take the bar before its date is tested, so that the windows move on over
        // undated bars as well.
        const double first = GetBias(bars, i, params[0], firstCloses.Take(i));
        const double second = GetBias(bars, i, params[1], secondCloses.Take(i));
        if (bars[i].GetDate() == 0) continue;
        results[i].SetValues(first == kNoReal || second == kNoReal ? kNoReal : first - second, kNoReal, kNoReal);
    }
    return true;
}

bool CalcDPORange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int days = params[0];
    const auto getClose = [=](int i) { return Close(bars[i]); };
    // With 10 days the close is set against the average of 6 bars before.
    return CompareWithAverage(bars, results, days, days / 2 + 1, from, to, getClose);
}

bool CalcMAMRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const auto getAverage = [=](int i) { return results[i].GetValue(2); };
    return CompareWithAverage(bars, results, params[0], params[1], from, to, getAverage);
}

bool CalcPVCRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    if (!CalcSMARange(bars, results, std::array{params[0], 0, int{PriceVolume}}, 0, from, to)) return false;

    // A running sum of fractions keeps a rest where nothing was traded.
    MovingFold<Total> volumes(params[0]);
    // Starts early enough to fill the window before the first row is written: for 10 days and
    // `from` 100 at bar 91.
    for (int i = std::max(0, from - params[0] + 1); i < to; ++i) {
        const double average = volumes.Take(bars[i].GetVolume()) / params[0];
        if (i < from || results[i].GetValue(0) == kNoReal) continue;
        // Replaces the average that CalcSMARange left in slot 0. A volume of 150 against an
        // average of 120 gives 25.
        results[i].SetValue(average == 0 ? 0 : (bars[i].GetVolume() - average) / average * 100, 0);
    }
    return true;
}
