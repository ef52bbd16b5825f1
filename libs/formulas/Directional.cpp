/*
 * Computes directional movement as a recursion over four smoothed numbers: rise, fall, true range
 * and ADX. CalcAll seeds them from the first close, CalcRange picks them up from the last row that
 * holds them, and both pass them to CalcLines. Write stores the four behind the visible lines of
 * each computed bar, which is what lets a later range call go on from there.
 */
#include "formulas/Directional.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace
{
// Oscillator passes over a bar when it or the one before has no date; Lines reckons with such bars
// too.
enum class Kind { Lines, Oscillator };

// What a bar hands on to the next one. The smoothed moves are single precision, which shows in the lines' last digits.
struct Movement {
    float up;
    float down;
    float range;
    double adx;
};

// CalcRange reads slots 3 to 6 back in this order, so the two have to change together.
void Write(CTAResult result, std::array<double, 3> lines, const Movement& movement)
{
    const auto [up, down, range, adx] = movement;
    result.SetValues(lines[0], lines[1], lines[2], adx, up, down, range);
}

// Needs `from` to be at least 1, because each step reads the bar before.
void CalcLines(KBars bars, TAResults results, int days, Kind kind, Movement movement, int from, int to)
{
    const auto divisor = static_cast<float>(days);
    const double part = 1.0 / days;
    for (int i = from; i < to; ++i) {
        const CKBar& bar = bars[i];
        const CKBar& before = bars[i - 1];
        if (kind == Kind::Oscillator && (!IsDated(bar) || !IsDated(before))) continue;

        // Only the larger move counts, and neither when they are equal. It is looked up, not branched to, because
        // prices would lead a branch astray at every other bar.
        const double rise = AboveZero(High(bar) - High(before));
        const double fall = AboveZero(Low(before) - Low(bar));
        // The comparison is the index: a rise of 5 against a fall of 3 gives up 5 and down 0.
        const auto up = static_cast<float>(std::array{0.0, rise}[rise > fall]);
        const auto down = static_cast<float>(std::array{0.0, fall}[fall > rise]);
        movement.up += (up - movement.up) / divisor;
        movement.down += (down - movement.down) / divisor;
        movement.range += (static_cast<float>(CalcTrueRange(bars, i)) - movement.range) / divisor;
        // In a long standstill all of them fade away.
        if (movement.range < std::numeric_limits<float>::min()) movement.up = movement.down = movement.range = 0;

        const double percent = movement.range == 0 ? 0 : 100.0 / movement.range;
        const double plus = movement.up * percent;
        const double minus = movement.down * percent;
        const double difference = std::abs(plus - minus);
        // +DI 30 and -DI 10 give 20 * 100 / 40 = 50.
        const auto index = static_cast<float>(plus + minus == 0 ? 0 : difference * 100 / (plus + minus));
        movement.adx += (index - movement.adx) * part;

        // The first days - 1 rows show no lines but still carry the movement for the range form.
        if (i < days - 1) Write(results[i], {kNoReal, kNoReal, kNoReal}, movement);
        else if (kind == Kind::Lines) Write(results[i], {plus, minus, movement.adx}, movement);
        else Write(results[i], {plus - minus, plus, minus}, movement);
    }
}

bool CalcAll(KBars bars, TAResults results, int days, Kind kind)
{
    if (bars.empty() || days < 1 || (kind == Kind::Oscillator && !IsDated(bars[0]))) return false;

    // The ratio of 1 to 5 makes +DI and -DI start at 20, like the ADX: a close of 100000 gives 10,
    // 10 and 50.
    const float start = static_cast<float>(Close(bars[0])) * 0.0001f;
    const Movement movement{start, start, start * 5, 20};
    Write(results[0], {kNoReal, kNoReal, kNoReal}, movement);
    CalcLines(bars, results, days, kind, movement, 1, static_cast<int>(bars.size()));
    return true;
}

bool CalcRange(KBars bars, TAResults results, int days, Kind kind, int from, int to)
{
    if (!LimitRange(bars, from, to)) return false;
    const CTAResult last = GetLastResult(results, 3, from);
    if (days < 1 || static_cast<int>(bars.size()) < days || last.GetValue(3) == kNoReal) return false;

    // These slots were filled from floats, so the way back loses nothing and the range form
    // continues with the same numbers.
    const auto get = [&](int slot) { return static_cast<float>(last.GetValue(slot)); };
    CalcLines(bars, results, days, kind, {get(4), get(5), get(6), last.GetValue(3)}, from, to);
    return true;
}
} // namespace

bool CalcDMI(KBars bars, TAResults results, TAParams params) { return CalcAll(bars, results, params[0], Kind::Lines); }

bool CalcDMIRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    return CalcRange(bars, results, params[0], Kind::Lines, from, to);
}

bool CalcDMIOsc(KBars bars, TAResults results, TAParams params)
{
    return CalcAll(bars, results, params[0], Kind::Oscillator);
}

bool CalcDMIOscRange(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    return CalcRange(bars, results, params[0], Kind::Oscillator, from, to);
}
