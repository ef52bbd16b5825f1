/*
 * Computes lines in which each bar's value builds on the one before. Most formulas are a step
 * function that turns the total so far into the next; StartAt runs it from a chosen bar, while
 * GoOn and GoOnAfter take up the total from results already written. OBV and ADI instead add up
 * plain steps and shift the line so that it is 0 at a certain bar. Their range forms go on only
 * while that bar stays where it was, and otherwise return false.
 */
#include "formulas/Accumulation.h"

#include "formulas/Volume.h"

#include <algorithm>

namespace
{
// What the total becomes with the bar at i. It is no value before the first bar, and the answer is no value for a bar
// that has no part.
using Step = double (*)(KBars bars, int i, double total);

void Accumulate(KBars bars, TAResults results, Step step, double total, int from, int to)
{
    for (int i = from; i < to; ++i) {
        const double next = step(bars, i, total);
        // A bar without a part is not written, and the total passes over it unchanged to the next
        // one.
        if (next == kNoReal) continue;
        total = next;
        results[i].SetValues(total, kNoReal, kNoReal);
    }
}

bool StartAt(KBars bars, TAResults results, Step step, int first)
{
    // A negative first bar counts as 0. One behind the end writes nothing, and the answer is still
    // true as long as there are bars.
    Accumulate(bars, results, step, kNoReal, std::max(0, first), static_cast<int>(bars.size()));
    return !bars.empty();
}

bool GoOn(KBars bars, TAResults results, Step step, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const double total = GetLastValue(results, 0, from);
    // Without an earlier total this form cannot tell where the line should begin, so it refuses
    // and writes nothing.
    if (total == kNoReal) return false;
    Accumulate(bars, results, step, total, from, to);
    return true;
}

bool GoOnAfter(KBars bars, TAResults results, Step step, int first, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    // Knowing the first bar, this form can also begin the line. With first 5 and from 3 it starts
    // anew at bar 5; with from 8 it goes on from the total before bar 8. If there is none, the
    // line starts at the next bar that has a part.
    const double total = from > first ? GetLastValue(results, 0, from) : kNoReal;
    Accumulate(bars, results, step, total, std::max(from, first), to);
    return true;
}

// The way of the close from the true low when it rose, from the true high when it fell.
double GetPressure(KBars bars, int i)
{
    const double close = Close(bars[i]);
    const double before = Close(bars[i - 1]);
    // After a close of 100, a close of 104 with a low of 99 gives 104 - 99 = 5. With a low of 102
    // the old close is the lower one, and the result is 4.
    if (close > before) return close - std::min(before, Low(bars[i]));
    if (close < before) return close - std::max(before, High(bars[i]));
    return 0;
}

// The change of the close since the bar before, as a part of it.
double GetRate(KBars bars, int i)
{
    const double before = Close(bars[i - 1]);
    // A close of 0 before would divide by zero, so it counts as no change.
    return before == 0 ? 0 : (Close(bars[i]) - before) / before;
}

// The first dated bar gets 0. A bar behind one without a date repeats the total, as there is no
// close to compare with. The bar before is read only once there is a total, so never for bar 0.
double StepWAD(KBars bars, int i, double total)
{
    if (!IsDated(bars[i])) return kNoReal;
    if (total == kNoReal) return 0;
    return IsDated(bars[i - 1]) ? total + GetPressure(bars, i) : total;
}

// Looks at its own bar alone, so a gap before it does not matter.
double StepVA(KBars bars, int i, double total)
{
    if (!IsDated(bars[i])) return kNoReal;
    return (total == kNoReal ? 0 : total) + GetWeighedVolume(bars[i]);
}

double StepVVA(KBars bars, int i, double total)
{
    const CKBar& bar = bars[i];
    if (!IsDated(bar)) return kNoReal;
    const double height = High(bar) - Low(bar);
    const double body = Close(bar) - Open(bar);
    // Open 10, close 11, low 10 and high 12 give 1 / 2 of the volume; a falling bar counts
    // negative. A bar without height adds nothing, which also avoids a division by zero.
    return (total == kNoReal ? 0 : total) + (height == 0 ? 0 : body / height * bar.GetVolume());
}

double StepCVI(KBars bars, int i, double total)
{
    if (!IsDated(bars[i])) return kNoReal;
    return (total == kNoReal ? 0 : total) + bars[i].GetExtra(0) - bars[i].GetExtra(1);
}

// The other formulas compare with the bar before, so the bar behind one without a date has no part either.
bool IsCompared(KBars bars, int i, double total)
{
    // The test of the total comes first: at the start of a line there may be no bar before, and
    // bars[i - 1] must not be read.
    return IsDated(bars[i]) && (total == kNoReal || IsDated(bars[i - 1]));
}

// Multiplies instead of adding: when the volume falls and the close goes from 100 to 102, a total
// of 1 becomes 1.02. With equal or larger volume the total is repeated.
double StepNVI(KBars bars, int i, double total)
{
    if (!IsCompared(bars, i, total)) return kNoReal;
    if (total == kNoReal) return 1;
    return bars[i].GetVolume() < bars[i - 1].GetVolume() ? total * (1 + GetRate(bars, i)) : total;
}

// The counterpart of StepNVI for a larger volume. Equal volume moves neither line.
double StepPVI(KBars bars, int i, double total)
{
    if (!IsCompared(bars, i, total)) return kNoReal;
    if (total == kNoReal) return 1;
    return bars[i].GetVolume() > bars[i - 1].GetVolume() ? total * (1 + GetRate(bars, i)) : total;
}

double StepPVT(KBars bars, int i, double total)
{
    if (!IsCompared(bars, i, total)) return kNoReal;
    // A close that goes from 50 to 51 with a volume of 2000 adds 0.02 * 2000 = 40.
    return total == kNoReal ? 0 : total + GetRate(bars, i) * bars[i].GetVolume();
}

double StepCV(KBars bars, int i, double total)
{
    if (!IsCompared(bars, i, total)) return kNoReal;
    const double close = Close(bars[i]);
    // A first close of 50 with a volume of 1000 gives 50000. A next close of 51 with a volume of
    // 2000 adds 1 * 2000, which makes 52000.
    if (total == kNoReal) return close * bars[i].GetVolume();
    return total + (close - Close(bars[i - 1])) * bars[i].GetVolume();
}

double GetBalance(KBars bars, int i)
{
    const double close = Close(bars[i]);
    const double before = Close(bars[i - 1]);
    return close > before ? bars[i].GetVolume() : close < before ? -bars[i].GetVolume() : 0;
}

// The last bar whose position is a multiple of the period, else the first bar.
int FindZero(int count, int period, int lastPosition) { return std::max(0, count - 1 - lastPosition % period); }

// Writes a line that is 0 at one bar, out of the steps from bar to bar.
template <class Write>
bool CalcAround(KBars bars, int period, int lastPosition, double (*step)(KBars bars, int i), Write write)
{
    // The period is a divisor in FindZero, so it must be at least 1.
    if (bars.empty() || period < 1 || lastPosition < 0) return false;

    // With 10 bars, period 300 and last position 307, the zero is at bar 9 - 7 = 2. One bar later,
    // 11 bars and position 308 give 10 - 8 = 2 again.
    const int count = static_cast<int>(bars.size());
    double moved = 0;
    // In the order of the line itself: with fractions another order would miss the 0 by a trace.
    for (int i = 1, zero = FindZero(count, period, lastPosition); i <= zero; ++i)
        moved -= step(bars, i);
    double total = 0;
    // For steps 5, -2 and 4 with the zero at bar 2, moved is -3 and the totals 5, 3, 7 become 2,
    // 0, 4. Bar 0 has no bar before it, so the callers write it themselves.
    for (int i = 1; i < count; ++i) {
        total += step(bars, i);
        write(i, total, moved);
    }
    return true;
}

// The line before `from` may have its zero at an older bar, then all of it has to move.
bool GoesOnAround(KBars bars, TAResults results, int period, int positionCount, int from)
{
    if (from < 1 || period < 1) return false;
    // The position count is one more than the last position. If the zero falls on a new bar, or
    // the old line is not 0 there, the older values no longer fit. The exact comparison works
    // because CalcAround yields an exact 0 at that bar.
    const int zero = FindZero(static_cast<int>(bars.size()), period, positionCount - 1);
    return zero < from && results[zero].GetValue(0) == 0;
}
} // namespace

bool CalcWAD(KBars bars, TAResults results, TAParams, int first) { return StartAt(bars, results, StepWAD, first); }
bool CalcNVI(KBars bars, TAResults results, TAParams, int first) { return StartAt(bars, results, StepNVI, first); }
bool CalcPVI(KBars bars, TAResults results, TAParams, int first) { return StartAt(bars, results, StepPVI, first); }
bool CalcPVT(KBars bars, TAResults results, TAParams, int first) { return StartAt(bars, results, StepPVT, first); }
bool CalcVA(KBars bars, TAResults results, TAParams, int first) { return StartAt(bars, results, StepVA, first); }
bool CalcVVA(KBars bars, TAResults results, TAParams, int first) { return StartAt(bars, results, StepVVA, first); }
bool CalcCV(KBars bars, TAResults results, TAParams, int first) { return StartAt(bars, results, StepCV, first); }

// This form and those of NVI, VVA and CV are not told the first bar, so they can only continue a
// line that has a value already.
bool CalcWADRange(KBars bars, TAResults results, TAParams, int, int from, int to)
{
    return GoOn(bars, results, StepWAD, from, to);
}

bool CalcNVIRange(KBars bars, TAResults results, TAParams, int, int from, int to)
{
    return GoOn(bars, results, StepNVI, from, to);
}

bool CalcVVARange(KBars bars, TAResults results, TAParams, int, int from, int to)
{
    return GoOn(bars, results, StepVVA, from, to);
}

bool CalcCVRange(KBars bars, TAResults results, TAParams, int, int from, int to)
{
    return GoOn(bars, results, StepCV, from, to);
}

// PVI, PVT and VA are given the first bar and so can begin their line within a range.
bool CalcPVIRange(KBars bars, TAResults results, TAParams, int first, int, int from, int to)
{
    return GoOnAfter(bars, results, StepPVI, first, from, to);
}

bool CalcPVTRange(KBars bars, TAResults results, TAParams, int first, int, int from, int to)
{
    return GoOnAfter(bars, results, StepPVT, first, from, to);
}

bool CalcVARange(KBars bars, TAResults results, TAParams, int first, int, int from, int to)
{
    return GoOnAfter(bars, results, StepVA, first, from, to);
}

bool CalcCVIRange(KBars bars, TAResults results, TAParams, int, int from, int to)
{
    // The line begins at bar 0, so a range from 0 starts it anew; that lets CalcCVI be made out of
    // this form.
    return GoOnAfter(bars, results, StepCVI, 0, from, to);
}

bool CalcOBV(KBars bars, TAResults results, TAParams params, int lastPosition)
{
    if (!bars.empty()) results[0].SetValues(0, kNoReal, kNoReal);
    return CalcAround(bars, params[0], lastPosition, GetBalance, [=](int i, double total, double moved) {
        results[i].SetValues(total + moved, moved, 0);
    });
}

bool CalcOBVRange(KBars bars, TAResults results, TAParams params, int positionCount, int from, int to)
{
    // GoesOnAround also makes sure that `from` is at least 1, so results[i - 1] exists in the
    // loop.
    if (!LimitRange(bars, from, to) || !GoesOnAround(bars, results, params[0], positionCount, from)) return false;

    for (int i = from; i < to; ++i)
        results[i].SetValues(results[i - 1].GetValue(0) + GetBalance(bars, i), kNoReal, kNoReal);
    return true;
}

bool CalcADI(KBars bars, TAResults results, TAParams params, int lastPosition)
{
    if (!bars.empty()) results[0].SetValues(0, 0, kNoReal);
    return CalcAround(bars, params[0], lastPosition, GetPressure, [=](int i, double total, double moved) {
        results[i].SetValues(total + moved, total, 0);
    });
}

bool CalcADIRange(KBars bars, TAResults results, TAParams params, int positionCount, int from, int to)
{
    if (!LimitRange(bars, from, to) || !GoesOnAround(bars, results, params[0], positionCount, from)) return false;
    for (int i = from; i < to; ++i) {
        const double step = GetPressure(bars, i);
        // Both lines go on by the same step and so keep their distance, which is how far the first
        // was moved.
        results[i].SetValues(results[i - 1].GetValue(0) + step, results[i - 1].GetValue(1) + step, 0);
    }
    return true;
}
