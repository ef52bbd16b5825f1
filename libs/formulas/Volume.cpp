/*
 * Sets the volume of bars against their prices, with one row of results for each bar. VAOsc and
 * TAPI need nothing but the bar itself. VR, EMV and MFI begin their totals days - 1 bars ahead of
 * the start, without writing rows there, so that the first row wanted has its whole window. A bar
 * that cannot be compared with the one before adds 0 but still takes up its place in the window.
 */
#include "formulas/Volume.h"

#include "formulas/Window.h"

namespace
{
// As the numbers stand in the results.
enum Direction { NoDirection = 0, Risen = 10, Fallen = 100, Unchanged = 1000 };

// Two neighbouring dated bars are needed; the first bar of the series has no direction.
Direction GetDirection(KBars bars, int i)
{
    if (i < 1 || !IsDated(bars[i]) || !IsDated(bars[i - 1])) return NoDirection;
    const double change = Close(bars[i]) - Close(bars[i - 1]);
    return change > 0 ? Risen : change < 0 ? Fallen : Unchanged;
}

// How far the middle of the bar moved for each piece of volume.
double GetEase(KBars bars, int i)
{
    if (i < 1 || !IsDated(bars[i]) || !IsDated(bars[i - 1])) return kNoReal;
    const CKBar& bar = bars[i];
    const CKBar& before = bars[i - 1];
    if (bar.GetVolume() == 0) return 0;
    // From 10 and 8 to 14 and 10 the middle rises by 3; times the height 4, by a volume of 2, that
    // makes 6.
    const double moved = (High(bar) + Low(bar) - High(before) - Low(before)) / 2;
    return moved * (High(bar) - Low(bar)) / bar.GetVolume();
}
} // namespace

double GetWeighedVolume(const CKBar& bar)
{
    const double height = High(bar) - Low(bar);
    // The fraction runs from 1 with the close at the high to -1 at the low. Between 8 and 12 a
    // close of 11 gives 0.5, so half the volume counts. A bar without height has no such place and
    // counts 0.
    return height == 0 ? 0 : bar.GetVolume() * (2.0 * Close(bar) - Low(bar) - High(bar)) / height;
}

bool CalcVAOscRange(KBars bars, TAResults results, TAParams, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    for (int i = from; i < to; ++i) {
        if (!IsDated(bars[i])) continue;
        results[i].SetValues(GetWeighedVolume(bars[i]), kNoReal, kNoReal);
    }
    return true;
}

bool CalcTAPIRange(KBars bars, TAResults results, TAParams, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    for (int i = from; i < to; ++i) {
        if (!IsDated(bars[i])) continue;
        const double close = Close(bars[i]);
        // SetValues also empties the slots behind those it writes.
        results[i].SetValues(close == 0 ? kNoReal : bars[i].GetVolume() / close, kNoReal, kNoReal);
    }
    return true;
}

bool CalcVRRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int days = params[0];
    if (days < 1) return false;

    MovingFold<Total> rises(days);
    MovingFold<Total> falls(days);
    MovingFold<Total> rests(days);
    for (int i = std::max(0, from - days + 1); i < to; ++i) {
        const Direction direction = GetDirection(bars, i);
        const double volume = bars[i].GetVolume();
        const double risen = rises.Take(direction == Risen ? volume : 0);
        const double fallen = falls.Take(direction == Fallen ? volume : 0);
        const double unchanged = rests.Take(direction == Unchanged ? volume : 0);
        if (i < from) continue;
        // Bar 0 has no direction, so the first window full of comparisons ends at position days.
        // Earlier rows are emptied in all six slots.
        if (i < days) {
            results[i].SetValues(kNoReal, kNoReal, kNoReal, kNoReal, kNoReal, kNoReal);
            continue;
        }
        const int oldest = i - days + 1;
        const Direction oldestDirection = GetDirection(bars, oldest);
        // The oldest bar lies inside the window. Without a direction for it the row stays as it
        // was.
        if (oldestDirection == NoDirection) continue;
        const double half = unchanged / 2;
        // The test covers both parts of the divisor. With 3 fallen, 4 unchanged and none risen it
        // is (0 + 2) * 100 / (3 + 2) = 40.
        const double ratio = fallen + unchanged == 0 ? 1000 : (risen + half) * 100 / (fallen + half);
        results[i].SetValues(ratio, risen, fallen, unchanged, bars[oldest].GetVolume(), oldestDirection);
    }
    return true;
}

bool CalcEMVRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int days = params[0];
    if (days < 1) return false;

    MovingFold<Total> window(days);
    for (int i = std::max(0, from - days + 1); i < to; ++i) {
        const double ease = GetEase(bars, i);
        // A bar without ease counts 0, and the average still divides by all days.
        const double sum = window.Take(ease == kNoReal ? 0 : ease);
        if (i < from || ease == kNoReal) continue;
        results[i].SetValues(ease, i >= days ? sum / days : kNoReal, kNoReal, ease, sum);
    }
    return true;
}

bool CalcMFIRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const int days = params[0];
    if (days < 1) return false;

    MovingFold<Total> rises(days);
    MovingFold<Total> falls(days);
    for (int i = std::max(0, from - days + 1); i < to; ++i) {
        const double price = GetBarPrice(bars[i], PriceTypical);
        const bool isCompared = i > 0 && IsDated(bars[i]) && IsDated(bars[i - 1]);
        const double money = isCompared ? bars[i].GetVolume() * price : 0;
        const bool isRisen = isCompared && price > GetBarPrice(bars[i - 1], PriceTypical);
        const double risen = rises.Take(isRisen ? money : 0);
        // A price that stays the same counts as fallen: only a higher one is a rise.
        const double fallen = falls.Take(isRisen ? 0 : money);
        if (i < from || !IsDated(bars[i])) continue;
        // Without any money in the window neither side leads, hence 50. Risen 40 and fallen 60
        // give 40.
        double index = risen + fallen == 0 ? 50 : risen / (risen + fallen) * 100;
        // Only the index waits for a full window; the money slots are filled from the start.
        if (i < days) index = kNoReal;
        results[i].SetValues(index, price, risen, fallen, isRisen ? money : 0, isRisen ? 0 : money);
    }
    return true;
}
