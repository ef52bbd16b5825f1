// What an option or a warrant is worth, after Black and Scholes.
#pragma once

#include <optional>
#include <span>

struct OptionTerms {
    bool isCall = true;
    double spot = 0; // price of the underlying
    double strike = 0;
    double years = 0;    // until it ends
    double ratio = 1;    // underlyings for each warrant
    double rate = 0.015; // of interest

    bool IsComplete() const { return spot > 0 && strike > 0 && years > 0 && ratio > 0; }
    double GetIntrinsicValue() const;
};

// Calendar days until a contract ends, as lists show them: today counts. 0: it has ended.
int CountDaysLeft(int today, int last);
// The time that this leaves, from the days that are still whole. The last day counts half: until it closes, time and
// volatility are worth something.
double GetYearsLeft(int days);

// Of a year, from the logarithms of each day's change; none: too few of them.
std::optional<double> GetHistoricalVolatility(std::span<const double> changes);

struct OptionGreeks {
    double delta = 0;
    double gamma = 0;
    double theta = 0; // of a day
    double vega = 0;  // of a percent of volatility
    double rho = 0;   // of a percent of interest
};

// Volatilities are fractions: 0.25 is 25%. The terms must be complete.
double GetTheoryPrice(const OptionTerms& terms, double volatility);
OptionGreeks GetGreeks(const OptionTerms& terms, double volatility);
// None when no volatility leads to that price: it is below what exercising brings, or above the underlying.
std::optional<double> FindImpliedVolatility(const OptionTerms& terms, double price);
