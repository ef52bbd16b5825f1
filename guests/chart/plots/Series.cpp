/*
 * Finds the range of a set of values and derives round limits and ticks from it. Missing and
 * non-finite values are left out; if nothing remains, both ends are kNoReal, which callers have to
 * test for.
 */
#include "chart/plots/Series.h"

#include "core/Missing.h"

#include <cmath>

namespace plot
{
Range FindRange(std::span<const double> values)
{
    std::optional<Range> range;
    for (const double value : values) {
        if (value == kNoReal || !std::isfinite(value)) continue;
        range = range ? Range{std::min(range->low, value), std::max(range->high, value)} : Range{value, value};
    }
    return range.value_or(Range{kNoReal, kNoReal});
}

Range CChartSeries::GetRange() const
{
    std::vector<double> values;
    for (const Item& item : items_)
        values.push_back(item.value);
    // A series without items gives a default range, unlike one whose values are all missing.
    return values.empty() ? Range{} : FindRange(values);
}

double RoundToStep(double value, double step, Round direction)
{
    constexpr double kSlack = 1e-9; // what decimal fractions lose
    if (step == 0) return value;
    // 0.3 / 0.1 comes out just below 3, and without the slack would round down to 2.
    const double steps = value / std::abs(step);
    const double whole = direction == Round::Down ? std::floor(steps + kSlack) : std::ceil(steps - kSlack);
    // Turns a negative zero into 0, which would otherwise be written as "-0".
    return whole == 0 ? 0 : whole * std::abs(step);
}

Range Widen(Range range)
{
    // Adds a twentieth of the whole part at each end; between -1 and 1 that is nothing.
    return {range.low - std::abs(std::trunc(range.low)) / 20, range.high + std::abs(std::trunc(range.high)) / 20};
}

double ChooseTickStep(double low, double high)
{
    constexpr std::pair<int, int> kSteps[] = {{10000, 2000}, {5000, 1000}, {1000, 500}, {500, 100}, {100, 10}, {21, 5}};
    for (const auto& [span, step] : kSteps) {
        // The largest span comes first, so the first match decides: 1200 gives 500, 300 gives 10.
        if (high - low >= span) return step;
    }
    return 1;
}

std::vector<double> MakeNiceTicks(std::span<const double> values, double step, int count)
{
    Range range = FindRange(values);
    if (range.low == kNoReal || count <= 0) return {};
    range = {RoundToStep(range.low, step, Round::Down), RoundToStep(range.high, step, Round::Up)};
    if (range.low >= range.high) {
        range = Widen(range);
        count = 3;
    }

    std::vector<double> ticks(std::max(count, 2));
    const int last = static_cast<int>(ticks.size()) - 1;
    const auto spread = [&](int from, int to) {
        // Rounding down can make neighbouring ticks equal: 0 to 10 in five ticks gives 0, 0, 5, 5,
        // 10.
        for (int index = from + 1; index < to; ++index)
            ticks[index] =
                RoundToStep(std::lerp(ticks[from], ticks[to], double(index - from) / (to - from)), step, Round::Down);
    };
    ticks.front() = range.low;
    ticks.back() = range.high;
    spread(0, last);
    if (range.low >= 0 || range.high <= 0 || last < 2) return ticks;

    const auto positive = std::ranges::find_if(ticks, [](double tick) { return tick >= 0; });
    // From -20 to 30 the ticks are first -20, -10, 5, 15, 30. The 5 becomes 0 and both sides are
    // spread again. The limit keeps the upper end from being replaced.
    const int zero = std::min(static_cast<int>(positive - ticks.begin()), last - 1);
    ticks[zero] = 0;
    spread(0, zero);
    spread(zero, last);
    return ticks;
}
} // namespace plot
