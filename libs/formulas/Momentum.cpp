/*
 * Compares closes, weighted prices or volumes with earlier ones, partly smoothed. MTM, ACC, MO and
 * VRC look back a fixed distance in the bars and need no earlier rows. MACD, RC and TRIX are
 * recursive: they keep their running averages in slots behind the visible lines, and a range call
 * reads them back from there, so these slots are filled even while the lines are still empty.
 */
#include "formulas/Momentum.h"

#include "formulas/Window.h"

bool CalcMACDRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int shortDays = params[0];
    const int longDays = params[1];
    const int signalDays = params[2];
    if (shortDays < 1 || longDays < 1 || signalDays < 1) return false;

    const double inShort = 2.0 / (shortDays + 1);
    const double inLong = 2.0 / (longDays + 1);
    const double inSignal = 2.0 / (signalDays + 1);
    // Slot 3 is set at each dated bar, also during the warm-up, so this finds the latest averages
    // across undated bars. With no such row they stay empty, and the first dated price seeds them.
    const CTAResult last = GetLastResult(results, 3, from);
    double shortAverage = last.GetValue(3);
    double longAverage = last.GetValue(4);
    double signal = last.GetValue(5);
    for (int i = from; i < to; ++i) {
        if (!IsDated(bars[i])) continue;

        const double price = GetBarPrice(bars[i], PriceWeighted);
        if (shortAverage == kNoReal) {
            shortAverage = longAverage = price;
            signal = 0;
        }
        shortAverage += (price - shortAverage) * inShort;
        longAverage += (price - longAverage) * inLong;
        const double difference = shortAverage - longAverage;
        signal += (difference - signal) * inSignal;
        // With 12 and 26 days the lines begin at bar 26; before that the row carries just the
        // averages.
        if (i >= std::max(shortDays, longDays))
            results[i].SetValues(difference, signal, difference - signal, shortAverage, longAverage, signal);
        else results[i].SetValues(kNoReal, kNoReal, kNoReal, shortAverage, longAverage, signal);
    }
    return true;
}

bool CalcMTMRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int distance = params[0];
    if (distance < 1) return false;

    // Answers 0 where there is no change to reckon, which keeps the sum usable; the row itself
    // gets no value there.
    const auto change = [=](int i) {
        if (i < distance || bars[i].GetDate() == 0) return 0.0;
        return Close(bars[i]) - Close(bars[i - distance]);
    };
    MovingSum changes(distance, from, change);
    for (int i = from; i < to; ++i) {
        const double sum = changes.Take(i);
        if (bars[i].GetDate() == 0) continue;
        // The first change stands at bar `distance`, and the average needs that many of them: for
        // 10, bars 10 to 19, so it begins at bar 19.
        const double average = i >= 2 * distance - 1 ? sum / distance : kNoReal;
        results[i].SetValues(i >= distance ? change(i) : kNoReal, average, kNoReal);
    }
    return true;
}

bool CalcACCRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int distance = params[0];
    if (distance < 1) return false;

    for (int i = from; i < to; ++i) {
        if (bars[i].GetDate() == 0) continue;
        double change = kNoReal;
        // The latest change less the one before it. Closes 100, 104 and 110 give 110 - 208 + 100 =
        // 2, which is 6 - 4.
        if (i >= 2 * distance) change = Close(bars[i]) - 2 * Close(bars[i - distance]) + Close(bars[i - 2 * distance]);
        results[i].SetValues(change, kNoReal, kNoReal);
    }
    return true;
}

bool CalcMORange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int distance = params[0];
    if (distance < 0) return false;

    for (int i = from; i < to; ++i) {
        double percent = kNoReal;
        if (i >= distance && IsDated(bars[i]) && IsDated(bars[i - distance])) {
            const double older = Close(bars[i - distance]);
            percent = older == 0 ? 1 : Close(bars[i]) / older * 100;
        }
        // Written for undated bars too, which clears their rows.
        results[i].SetValues(percent, kNoReal, kNoReal);
    }
    return true;
}

bool CalcRCRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int distance = params[0];
    const int days = params[1];
    if (distance < 0 || days < 1) return false;

    // Slot 2 holds the running average from its first rate on, while slot 1 shows it only after
    // `days` more bars. Cleared rows are skipped in the search, so the average carries over gaps
    // as it does within the loop.
    double average = GetLastValue(results, 2, from);
    for (int i = from; i < to; ++i) {
        if (i < distance || !IsDated(bars[i]) || !IsDated(bars[i - distance])) {
            results[i].SetValues(kNoReal, kNoReal, kNoReal);
            continue;
        }
        const double older = Close(bars[i - distance]);
        // A fraction, not a percentage: 100 to 105 gives 0.05.
        const double rate = older == 0 ? 0 : (Close(bars[i]) - older) / older;
        average = average == kNoReal ? rate : average + (rate - average) * 2 / (days + 1);
        results[i].SetValues(rate, i >= distance + days ? average : kNoReal, average);
    }
    return true;
}

bool CalcVRCRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int distance = params[0];
    if (distance < 0) return false;

    for (int i = from; i < to; ++i) {
        double percent = kNoReal;
        if (i >= distance) {
            if (!IsDated(bars[i]) || !IsDated(bars[i - distance])) continue;
            const double older = bars[i - distance].GetVolume();
            // Volumes of 80 and then 120 give 50; an older volume of 0 gives 0 in place of a
            // division.
            percent = older == 0 ? 0 : (bars[i].GetVolume() - older) / older * 100;
        }
        results[i].SetValues(percent, kNoReal, kNoReal);
    }
    return true;
}

// Every bar counts, whatever its date.
bool CalcTRIXRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    if (params[0] < 1 || params[1] < 1) return false;

    constexpr int kFirstAverage = 3;
    for (int line = 0; line < 2; ++line) {
        const int days = params[line];
        const double weight = 2.0 / (days + 1);
        std::array<double, 3> averages;
        for (int depth = 0; depth < 3; ++depth)
            averages[depth] = from > 0 ? results[from - 1].GetValue(kFirstAverage + 3 * line + depth) : Close(bars[0]);
        for (int i = from; i < to; ++i) {
            // Kept before the averages move on, since the line is the change of the third one.
            const double before = averages[2];
            double price = Close(bars[i]);
            // Each average smooths the result of the one before it, so `price` ends as the third.
            // If that goes from 200 to 202, the line shows 1.
            for (double& average : averages)
                price = average += (price - average) * weight;

            results[i].SetValue(i < days || before == 0 ? kNoReal : (price - before) / before * 100, line);
            results[i].SetValue(kNoReal, 2);
            for (int depth = 0; depth < 3; ++depth)
                results[i].SetValue(averages[depth], kFirstAverage + 3 * line + depth);
        }
    }
    return true;
}
