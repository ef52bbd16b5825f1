/*
 * Measures how strongly prices rise against how they fall, by smoothed averages, by sums over a
 * window or from a single bar. RSI keeps its averages of gains and losses in the results, so
 * CalcRSIRange can go on where an earlier run ended; both entries share CalcRSILines. AR and BR
 * differ only in the two functions they hand to CalcPressure. The window sums are rebuilt from the
 * bars, and the two oscillators at the end need at most the bar before.
 */
#include "formulas/Strength.h"

#include "formulas/Window.h"

namespace
{
struct RSILine {
    int days;
    double gain;
    double loss;
    // Follows from `days` whenever a line is built from its first three members; the callers make
    // sure that `days` is at least 1.
    double part = 1.0 / days;

    void Take(double change)
    {
        // With 5 days, a gain of 2, a loss of 1 and a change of +7, the gain becomes 2 + 5 / 5 = 3
        // and the loss 1 - 1 / 5 = 0.8, which makes an RSI of about 79.
        gain += (AboveZero(change) - gain) * part;
        loss += (AboveZero(-change) - loss) * part;
    }
    double Get(int i) const
    {
        if (i < days) return kNoReal;
        // Also avoids a division by zero when the averages have no movement in them.
        return gain + loss == 0 ? 0 : gain / (gain + loss) * 100;
    }
};

// A bar without a date makes the averages start again from nothing.
void CalcRSILines(KBars bars, TAResults results, RSILine first, RSILine second, int from, int to)
{
    for (int i = from; i < to; ++i) {
        if (!IsDated(bars[i])) {
            first.gain = first.loss = second.gain = second.loss = 0;
            continue;
        }
        if (i > 0) {
            const double change = Close(bars[i]) - Close(bars[i - 1]);
            first.Take(change);
            second.Take(change);
        }
        // The order of the last four matters: CalcRSIRange reads the gains from slots 3 and 4 and
        // the losses from 5 and 6.
        results[i].SetValues(first.Get(i), second.Get(i), kNoReal, first.gain, second.gain, first.loss, second.loss);
    }
}

// What rose in percent of what fell over the last days. Both tell the part of the bar at a position.
template <class Risen, class Fallen>
bool CalcPressure(KBars bars, TAResults results, int days, int from, int to, Risen risen, Fallen fallen)
{
    if (!LimitRange(bars, from, to)) return false;
    MovingSum rises(std::max(0, days), from, risen);
    MovingSum falls(std::max(0, days), from, fallen);
    for (int i = from; i < to; ++i) {
        const double up = rises.Take(i);
        const double down = falls.Take(i);
        if (bars[i].GetDate() == 0) continue;
        // Sums of 6 and 4 give 150. The later lines override this one: a close of 0 gives -1, and
        // a window that is not full yet leaves a blank whatever the prices are.
        double percent = down == 0 ? 1000 : up * 100 / down;
        if (Close(bars[i]) == 0) percent = -1;
        if (i < days - 1) percent = kNoReal;
        results[i].SetValues(percent, 0, 0);
    }
    return true;
}
} // namespace

bool CalcRSI(KBars bars, TAResults results, TAParams params)
{
    const int longest = std::max(params[0], params[1]);
    const int count = static_cast<int>(bars.size());
    if (bars.empty() || params[0] < 1 || params[1] < 1) return false;
    // Fewer bars than the longer line needs are no failure, but nothing is written. The test also
    // keeps `start` from reading past the last bar.
    if (count < longest) return true;

    // Gains and losses start alike, in proportion to the close at which a line has seen its days.
    const auto start = [=](int days) {
        // A close of 100 gives 0.25 for both. Equal averages alone would stand for an RSI of 50,
        // and the changes from the first bar on move it from there.
        const double average = Close(bars[days - 1]) * 0.0025;
        return RSILine{days, average, average};
    };
    CalcRSILines(bars, results, start(params[0]), start(params[1]), 0, count);
    return true;
}

// Before the longer line has seen its days, each new close changes how it starts.
bool CalcRSIRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    if (params[0] < 1 || params[1] < 1 || from < std::max(params[0], params[1])) return false;

    RSILine first{params[0], 0, 0};
    RSILine second{params[1], 0, 0};
    // After an undated bar the zeros from above stay, the same restart that CalcRSILines makes
    // inside a range.
    if (IsDated(bars[from - 1])) {
        const CTAResult last = results[from - 1];
        first = {params[0], last.GetValue(3), last.GetValue(5)};
        second = {params[1], last.GetValue(4), last.GetValue(6)};
    }
    CalcRSILines(bars, results, first, second, from, to);
    return true;
}

bool CalcPsyRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const auto rises = [=](int i) {
        const double close = Close(bars[i]);
        const double before = i > 0 ? Close(bars[i - 1]) : 0;
        // A close of 0 counts as missing, so the step up from it is no rise.
        return close != 0 && before != 0 && close > before ? 1.0 : 0.0;
    };
    for (int line = 0; line < 2; ++line) {
        const int days = std::max(0, params[line]);
        MovingSum count(days, from, rises);
        for (int i = from; i < to; ++i) {
            const double risen = count.Take(i);
            if (bars[i].GetDate() == 0) continue;
            // The first bar has no change, so a full window of changes needs one bar more than
            // `days`. With 12 days the first value is at position 12, and 7 rises give 58.3.
            results[i].SetValue(days == 0 || i < days ? kNoReal : risen * 100 / days, line);
        }
    }
    return true;
}

bool CalcARRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const auto above = [=](int i) { return High(bars[i]) - Open(bars[i]); };
    const auto below = [=](int i) { return Open(bars[i]) - Low(bars[i]); };
    return CalcPressure(bars, results, params[0], from, to, above, below);
}

bool CalcBRRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    // The first bar has no close before it and adds nothing to either sum.
    const auto above = [=](int i) { return i == 0 ? 0 : High(bars[i]) - Close(bars[i - 1]); };
    const auto below = [=](int i) { return i == 0 ? 0 : Close(bars[i - 1]) - Low(bars[i]); };
    return CalcPressure(bars, results, params[0], from, to, above, below);
}

bool CalcADOscRange(KBars bars, TAResults results, TAParams, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    for (int i = from; i < to; ++i) {
        const CKBar& bar = bars[i];
        if (!IsDated(bar) || Close(bar) == 0) continue;
        const double height = High(bar) - Low(bar);
        const double body = Close(bar) - Open(bar);
        // Open 102, high 110, low 100 and close 108 give (10 + 6) / 20 * 100 = 80. A bar that
        // opens at its low and closes at its high gives 100, the reverse 0, and one without height
        // the middle.
        results[i].SetValues(height == 0 ? 50 : (height + body) / (2 * height) * 100, 0, 0);
    }
    return true;
}

bool CalcHLOscRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    for (int i = from; i < to; ++i) {
        double percent = kNoReal;
        if (i >= params[0] - 1) {
            // The test for the first bar must come before its predecessor is read; it matters when
            // the parameter is 1 or less.
            if (i == 0 || !IsDated(bars[i]) || !IsDated(bars[i - 1])) continue;
            const double above = High(bars[i]) - Close(bars[i - 1]);
            const double range = CalcTrueRange(bars, i);
            // A high 6 above the close before, in a true range of 10, gives 60.
            percent = range == 0 ? 0 : above / range * 100;
        }
        results[i].SetValues(percent, kNoReal, kNoReal);
    }
    return true;
}
