// What futures, funds, options and warrants are worth at a price of what they are derived from.
#pragma once

#include "exchange/Listing.h"
#include "exchange/Tape.h"
#include "exchange/Walk.h"

namespace house
{
inline constexpr double kIndexVolatility = 0.16; // of a year, and of the options on it

class Valuation
{
public:
    Valuation(const Security& security, const Security& underlying, int day);

    double At(double price) const; // at the day's end, in the derivative's own decimals
    int Rounded(double price) const { return ladder_.Round(At(price)); }
    // At the underlying's price of each slot: a little less exactly, but much faster. On its last day a contract loses
    // what time is worth until the underlying has its close, which settles it.
    void Replace(std::vector<double>& prices, const Hours& own, const Tape& underlying) const;

    Limits LimitsFrom(int reference, int underlyingReference) const;

private:
    double At(double price, double years) const;

    const Security& security_;
    const Ladder& ladder_;
    double unit_; // of the underlying's price in that of the derivative
    double years_;
    double volatility_;
    double carry_;
};

// The underlying's price at the end of each slot of a derivative's day. Before the underlying opens its derivatives
// feel their way to the opening price, wandering along a curve.
void Follow(const Tape& underlying, const Hours& own, const std::vector<float>& wave, std::vector<double>& prices);
} // namespace house
