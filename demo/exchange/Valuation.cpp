/*
 * Values derivatives from the price of what they are derived from: futures in proportion, the
 * others by the option formula. Follow lays the underlying's prices onto the slots of the
 * derivative's own day, and Replace turns such a list into values in place, so its entries must
 * match those slots in order.
 */
#include "exchange/Valuation.h"

#include "exchange/Random.h"

#include <cmath>
#include <numbers>

namespace house
{
namespace
{
constexpr double kYear = 250; // trading days

double NormalShare(double x) { return 0.5 * std::erfc(-x / std::numbers::sqrt2); }

// Black and Scholes without interest.
double OptionValue(double price, double strike, double years, double volatility, bool isCall)
{
    // With no time left only the gain from exercise counts, and the division by the deviation
    // below is kept from a zero.
    if (years <= 0) return std::max(isCall ? price - strike : strike - price, 0.0);
    const double deviation = volatility * std::sqrt(years);
    const double d = std::log(price / strike) / deviation + deviation / 2;
    // At price and strike 100, a quarter of a year and volatility 0.2, the deviation is 0.1, d is
    // 0.05 and the call is worth about 3.99. The put follows from the call by parity.
    const double call = price * NormalShare(d) - strike * NormalShare(d - deviation);
    return std::max(isCall ? call : call - price + strike, 0.0);
}
} // namespace

// Keeps references to the security and its ladder, which must outlive it. ladder_ has to stay
// declared before unit_, which reads it. Ten days before expiry years_ is 10.5 / 250 = 0.042; on
// the last day it is 0 and carry_ is 1, so a future ends at its underlying's price.
Valuation::Valuation(const Security& security, const Security& underlying, int day)
    : security_(security), ladder_(Ladder::Of(security.ladder)),
      unit_(security.ratio * std::pow(10, ladder_.Decimals() - Ladder::Of(underlying.ladder).Decimals())),
      years_(security.expiry > day ? (security.expiry - day + 0.5) / kYear : 0),
      volatility_(underlying.origin == Origin::Basket ? kIndexVolatility : 0.12 + underlying.volatility * 14),
      carry_(security.expiry == day ? 1 : 1 + security.stray * Bell(Mix(underlying.key, Draw::Carry, day)))
{
}

double Valuation::At(double price) const { return At(price, years_); }

double Valuation::At(double price, double years) const
{
    if (security_.origin == Origin::Future) return price * carry_ * unit_;
    return OptionValue(price, security_.strike, years, volatility_, security_.isCall) * unit_;
}

// Between a few prices of the underlying the value runs almost straight.
void Valuation::Replace(std::vector<double>& prices, const Hours& own, const Tape& underlying) const
{
    // Time runs out within this day: with one hour left of four before the underlying's close, 1 /
    // (250 * 4) = 0.001 of a year remains. From the close on, the last underlying price counts,
    // without time value.
    if (security_.origin == Origin::Option && years_ == 0) {
        const int close = underlying.hours->slots.back().End();
        for (std::size_t i = 0; i < prices.size(); ++i) {
            const int left = close - own.slots[i].End();
            const double price = left > 0 ? prices[i] : underlying.prices.back();
            prices[i] = At(price, std::max(left, 0) / (kYear * (close - own.dayBegins)));
        }
        return;
    }
    constexpr int kPoints = 16;
    const auto [low, high] = std::ranges::minmax(prices);
    const double step = std::max((high - low) / (kPoints - 1), 1e-6);
    // The highest price can fall on point 15 and still reads the value to its right, hence one
    // more than kPoints.
    std::array<double, kPoints + 1> values;
    for (int i = 0; i <= kPoints; ++i)
        values[i] = At(low + i * step);
    for (double& price : prices) {
        const double point = (price - low) / step;
        const int left = static_cast<int>(point);
        price = values[left] + (values[left + 1] - values[left]) * (point - left);
    }
}

Limits Valuation::LimitsFrom(int reference, int underlyingReference) const
{
    if (security_.origin == Origin::Future) return TenPercentFrom(reference, ladder_);
    const double reach = underlyingReference * 0.1 * unit_; // as far as the underlying may go
    return {ladder_.Round(reference + reach), ladder_.Round(std::max(reference - reach, 1.0))};
}

void Follow(const Tape& underlying, const Hours& own, const std::vector<float>& wave, std::vector<double>& prices)
{
    prices.assign(underlying.prices.begin(), underlying.prices.end());
    if (underlying.hours == &own) return;

    prices.resize(own.slots.size());
    const auto& slots = underlying.hours->slots;
    const int opens = slots.front().start;
    const int from = own.dayBegins;
    std::size_t at = 0;
    for (std::size_t i = 0; i < prices.size(); ++i) {
        const int moment = own.slots[i].End();
        if (moment < opens) {
            // Rises from 0.2 at the day's beginning to 1 at the opening, 0.6 half way, while the
            // wandering fades out, so that the curve meets the opening price without a jump.
            const double known = 0.2 + 0.8 * (moment - from) / (opens - from);
            prices[i] = underlying.reference + (underlying.prices[0] - underlying.reference) * known +
                        underlying.reference * 0.002 * wave[i] * (1 - known);
            continue;
        }
        // Moves on to the latest underlying slot that has ended, and stays at the first while none
        // has. It does not go back, so both lists of slots must run in order of time.
        while (at + 1 < slots.size() && slots[at + 1].End() <= moment)
            ++at;
        prices[i] = underlying.prices[at] * (1 + 0.0002 * wave[i]);
    }
}
} // namespace house
