/*
 * Values options by the Black-Scholes formulas. Distances holds the terms that price and greeks
 * have in common, so both agree on them. FindImpliedVolatility goes the other way and tries
 * volatilities in GetTheoryPrice until the price fits. All results are for one warrant, as the
 * ratio is multiplied in.
 */
#include "kyStock/OptionValues.h"

#include "core/Time.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace
{
constexpr double kDaysOfYear = 365;
constexpr double kPercent = 0.01;

// The share of a standard normal distribution below x: 0.5 at 0.
double GetProbability(double x) { return std::erfc(-x / std::numbers::sqrt2) / 2; }
double GetDensity(double x) { return std::exp(-x * x / 2) / std::sqrt(2 * std::numbers::pi); }

// Divides by the strike and the spread and takes a logarithm, so spot, strike, years and
// volatility must be above 0.
struct Distances {
    Distances(const OptionTerms& terms, double volatility)
        : spread(volatility * std::sqrt(terms.years)),
          first((std::log(terms.spot / terms.strike) + (terms.rate + volatility * volatility / 2) * terms.years) /
                spread),
          second(first - spread), strike(terms.strike * std::exp(-terms.rate * terms.years))
    {
    }
    // The order of these members matters: first is computed from spread, and second from both.
    double spread;
    double first;
    double second;
    double strike; // as it is worth today
};
} // namespace

// A call with spot 105, strike 100 and ratio 0.1 gives 0.5; a put with the same terms gives 0.
double OptionTerms::GetIntrinsicValue() const { return std::max(isCall ? spot - strike : strike - spot, 0.0) * ratio; }

int CountDaysLeft(int today, int last) { return last >= today ? CountDays(today, last) + 1 : 0; }

double GetYearsLeft(int days)
{
    constexpr double kLastDay = 0.5;
    // Ten days give 10/365, none give 0.5/365. The result never reaches 0, by which the formulas
    // would divide.
    return std::max<double>(days, kLastDay) / kDaysOfYear;
}

std::optional<double> GetHistoricalVolatility(std::span<const double> changes)
{
    constexpr int kTradingDaysOfYear = 250;
    if (changes.size() < 2) return {};
    double sum = 0, squares = 0;
    for (const double change : changes) {
        sum += change;
        squares += change * change;
    }
    const auto count = static_cast<double>(changes.size());
    // The sample variance, made yearly before the root. Changes of 0.01 and -0.01 have squares of
    // 0.0002 and a sum of 0: 0.0002 / 1 * 250 = 0.05, a volatility of about 0.224.
    return std::sqrt((squares - sum * sum / count) / (count - 1) * kTradingDaysOfYear);
}

double GetTheoryPrice(const OptionTerms& terms, double volatility)
{
    const Distances at(terms, volatility);
    // One formula serves both kinds: with -1 it turns into strike minus spot, each with the
    // probability of the opposite side.
    const double sign = terms.isCall ? 1 : -1;
    return sign * terms.ratio *
           (terms.spot * GetProbability(sign * at.first) - at.strike * GetProbability(sign * at.second));
}

OptionGreeks GetGreeks(const OptionTerms& terms, double volatility)
{
    const Distances at(terms, volatility);
    const double sign = terms.isCall ? 1 : -1;
    const double density = GetDensity(at.first);
    const double exercised = at.strike * GetProbability(sign * at.second);
    // What time takes away in a year; theta divides it, together with the interest, by 365.
    const double decay = terms.spot * density * volatility / (2 * std::sqrt(terms.years));
    return {
        .delta = terms.ratio * sign * GetProbability(sign * at.first),
        .gamma = terms.ratio * density / (terms.spot * at.spread),
        .theta = terms.ratio * (-decay - sign * terms.rate * exercised) / kDaysOfYear,
        .vega = terms.ratio * terms.spot * density * std::sqrt(terms.years) * kPercent,
        .rho = terms.ratio * sign * terms.years * exercised * kPercent,
    };
}

// The price rises with the volatility, so halving finds it.
std::optional<double> FindImpliedVolatility(const OptionTerms& terms, double price)
{
    // Each step halves a range about 10 wide, so 40 of them leave less than 0.00000000001.
    constexpr int kSteps = 40;
    double low = 0.0001;
    double high = 10;
    // Halving needs the price strictly between those of both ends; otherwise it would just run to
    // one of them.
    if (price <= GetTheoryPrice(terms, low) || price >= GetTheoryPrice(terms, high)) return std::nullopt;
    for (int step = 0; step < kSteps; ++step) {
        const double middle = (low + high) / 2;
        (GetTheoryPrice(terms, middle) < price ? low : high) = middle;
    }
    return (low + high) / 2;
}
