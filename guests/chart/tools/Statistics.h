// Of samples. None where there are too few values.
#pragma once

#include <optional>
#include <span>

std::optional<double> Mean(std::span<const double> values);
std::optional<double> Covariance(std::span<const double> a, std::span<const double> b);
std::optional<double> StdDev(std::span<const double> values);

struct FittedLine {
    double slope = 0;
    double intercept = 0;
};
std::optional<FittedLine> FitLine(std::span<const double> x, std::span<const double> y); // by least squares
