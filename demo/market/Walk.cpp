/*
 * Carries the close of a security from day to day with draws that are mixed from seed, key and
 * day. The same start therefore gives the same prices, and a walk may go on from a stored day and
 * price. Step advances the walk by one day, rounds to the ladder and applies limits where there
 * are some; StepTo repeats it and cannot go back. VolumeOf derives a day's lots from a separate
 * draw and the size of the price change.
 */
#include "market/Walk.h"

#include "market/Random.h"

#include "RvProxy/RvTypes.h"

#include <cmath>

namespace house
{
namespace
{
constexpr double kMarketMoves = 0.0075; // deviation of a day's change, shared by all
constexpr double kSectorMoves = 0.004;
constexpr double kGreatNews = 0.1; // on one day of 256
constexpr double kGrowth = 0.0003; // a day, of the price that a stock strays around
constexpr double kPull = 0.004;    // back to it, so that no price falls to nothing or into the skies
constexpr double kMostInADay = 0.2;

std::uint64_t SectorKey(std::uint64_t seed, const Security& security)
{
    // The 1 keeps the key of sector 0 apart from the bare seed, which already drives the market's
    // draw.
    return seed + static_cast<std::uint64_t>(security.sector) + 1;
}
} // namespace

Limits TenPercentFrom(int reference, const Ladder& ladder)
{
    // Both limits round inwards, here and again on the ladder: from 105, up is 115 and down is 95,
    // as 94.5 would be too low by half.
    const std::int64_t up = reference * 11LL / 10;
    const std::int64_t down = (reference * 9LL + 9) / 10;
    return {ladder.RoundDown(static_cast<int>(up)), ladder.RoundUp(static_cast<int>(down))};
}

Limits LimitsOf(const Security& security, int reference)
{
    const bool hasLimits = security.exchange == kExchTW && security.type == kTypeStock;
    return hasLimits ? TenPercentFrom(reference, Ladder::Of(security.ladder)) : Limits{};
}

PriceWalk::PriceWalk(std::uint64_t seed, const Security& security)
    : PriceWalk(seed, security, FirstDay() - 1, Ladder::Of(security.ladder).Round(security.firstPrice))
{
}

PriceWalk::PriceWalk(std::uint64_t seed, const Security& security, int day, int price)
    : seed_(seed), security_(&security), ladder_(&Ladder::Of(security.ladder)), day_(day), price_(price)
{
}

void PriceWalk::Step()
{
    ++day_;
    if (security_->IsHalted(day_)) return;
    const std::uint64_t own = Mix(security_->key, Draw::Change, day_);
    double change = security_->volatility * Bell(own);
    double home = security_->firstPrice;
    if (security_->beta != 0) {
        change += kMarketMoves * security_->beta * Bell(Mix(seed_, Draw::Change, day_)) +
                  kSectorMoves * Bell(Mix(SectorKey(seed_, *security_), Draw::Change, day_));
        // Bit 8 gives the direction: a draw of 256 is good news, one of 512 is bad.
        if (own % 256 == 0) change += own & 256 ? kGreatNews : -kGreatNews;
        home *= 1 + kGrowth * (day_ - FirstDay());
    }
    // Dividing by the larger of the two keeps the pull within kPull: with home at 100, a price of
    // 50 gets +0.002 and one of 200 gets -0.002.
    change += kPull * (home - price_) / std::max<double>(home, price_);

    const int next = ladder_->Round(price_ * (1 + std::clamp(change, -kMostInADay, kMostInADay)));
    const bool isFar = std::abs(next - price_) > price_ / 12; // limits are looked at only when they may matter
    const Limits limits = isFar ? LimitsOf(*security_, price_) : Limits{};
    price_ = limits.up ? std::clamp(next, limits.down, limits.up) : next;
}

void PriceWalk::StepTo(int day)
{
    while (day_ < day)
        Step();
}

int VolumeOf(const Security& security, int day, double change)
{
    if (security.IsHalted(day)) return 0;
    const double mood = 1 + 0.28 * Bell(Mix(security.key, Draw::Volume, day));
    // Squaring the mood keeps it from going negative, and the 1 gives a day without a halt at
    // least one lot. A change of 5% either way multiplies the volume by 1.6.
    return 1 + static_cast<int>(security.dayVolume * mood * mood * (1 + 12 * std::abs(change)));
}
} // namespace house
