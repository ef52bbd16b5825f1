/*
 * Sample statistics in which each result builds on simpler ones: the line fit needs covariance and
 * deviation, and the deviation is the root of a series' covariance with itself. Too few values
 * come back as an empty optional.
 */
#include "chart/tools/Statistics.h"

#include <cmath>
#include <numeric>

std::optional<double> Mean(std::span<const double> values)
{
    if (values.empty()) return {};
    return std::accumulate(values.begin(), values.end(), 0.0) / double(values.size());
}

std::optional<double> Covariance(std::span<const double> a, std::span<const double> b)
{
    if (a.size() != b.size() || a.size() < 2) return {};
    const double meanA = *Mean(a);
    const double meanB = *Mean(b);
    double sum = 0;
    for (std::size_t index = 0; index < a.size(); ++index)
        sum += (a[index] - meanA) * (b[index] - meanB);
    // Divides by n - 1: for 1, 2, 3 against itself the sum is 2 and the result 1.
    return sum / double(a.size() - 1);
}

std::optional<double> StdDev(std::span<const double> values)
{
    const auto variance = Covariance(values, values);
    return variance ? std::optional(std::sqrt(*variance)) : std::nullopt;
}

std::optional<FittedLine> FitLine(std::span<const double> x, std::span<const double> y)
{
    const auto covariance = Covariance(x, y);
    const double spread = StdDev(x).value_or(0);
    // Equal x values have no spread, and the slope would divide by zero.
    if (!covariance || spread == 0) return {};
    const double slope = *covariance / (spread * spread);
    return FittedLine{slope, *Mean(y) - *Mean(x) * slope};
}
