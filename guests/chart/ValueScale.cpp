/*
 * Maps values linearly to rows of pixels and back, and picks round steps for lines on that scale.
 * High values lie at small row numbers, and an empty scale is caught before it could lead to a
 * division by zero. GetRoundValues takes its step from GetStep, which builds on GetRoundStep.
 */
#include "chart/ValueScale.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr double kFarthestRow = 1e8;
constexpr double kSlack = 1e-9; // of a step: what decimal fractions lose
} // namespace

double GetRoundStep(double atLeast)
{
    if (!(atLeast > 0) || !std::isfinite(atLeast)) return 0;
    const double power = std::pow(10, std::floor(std::log10(atLeast)));
    for (const double factor : {1, 2, 5}) {
        if (factor * power >= atLeast * (1 - kSlack)) return factor * power;
    }
    return 10 * power;
}

int ValueScale::ToY(double value) const
{
    if (IsEmpty() || std::isnan(value)) return (top + bottom) / 2;
    const double y = top + (high - value) / (high - low) * (bottom - top);
    return static_cast<int>(std::lround(std::clamp(y, -kFarthestRow, kFarthestRow)));
}

double ValueScale::ToValue(int y) const
{
    return IsEmpty() ? low : high - (high - low) * (static_cast<double>(y) - top) / (bottom - top);
}

double ValueScale::GetStep(int minPixels, double unit) const
{
    if (IsEmpty()) return 0;
    const double least = (high - low) * std::max(minPixels, 1) / (bottom - top);
    const double step = GetRoundStep(std::max(least, unit));
    if (unit <= 0) return step;
    // Tries the round step and the next two. For unit 2 and least 4.5, 5 is no multiple but 10 is.
    // For unit 3 and least 4, none of 5, 10 and 20 fits, so the result is 3 * 2 = 6.
    for (const double larger : {step, GetRoundStep(step * 1.5), GetRoundStep(step * 3)}) {
        if (std::abs(std::remainder(larger, unit)) < unit * kSlack) return larger;
    }
    return unit * GetRoundStep(std::max(least / unit, 1.0));
}

std::vector<double> ValueScale::GetRoundValues(int minPixels, double unit) const
{
    const double step = GetStep(minPixels, unit);
    if (step <= 0) return {};
    std::vector<double> values;
    const double first = std::ceil(low / step - kSlack);
    // Multiplying anew for each line keeps rounding errors from adding up.
    for (int index = 0; index <= bottom - top && first + index <= high / step + kSlack; ++index)
        values.push_back((first + index) * step);
    return values;
}
