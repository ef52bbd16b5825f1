/*
 * Makes a security's closes day by day from keyed draws. Step takes the last close as the
 * reference, lets a dividend lower it, adds up the day's change and puts the result on the ladder
 * and within the limits. As a close builds on the one before, a later day is reached by stepping
 * through those between.
 */
#include "exchange/Walk.h"

#include "clock/Calendar.h"
#include "exchange/Random.h"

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
constexpr int kYear = 245; // trading days

std::uint64_t SectorKey(std::uint64_t seed, const Security& security)
{
    // The 1 keeps sector 0 from sharing the draws of the whole market, which use the bare seed.
    return seed + static_cast<std::uint64_t>(security.sector) + 1;
}
} // namespace

Limits TenPercentFrom(int reference, const Ladder& ladder)
{
    // Both limits are rounded inwards, so that neither lies beyond ten percent: from 105 they are
    // 115 and 95 before the ladder. Eleven times a reference may not fit an int, hence the 64
    // bits.
    const std::int64_t up = reference * 11LL / 10;
    const std::int64_t down = (reference * 9LL + 9) / 10;
    return {ladder.RoundDown(static_cast<int>(up)), ladder.RoundUp(static_cast<int>(down))};
}

Limits LimitsOf(const Security& security, int reference)
{
    const bool hasLimits = security.exchange == kExchTW && security.type == kTypeStock;
    return hasLimits ? TenPercentFrom(reference, Ladder::Of(security.ladder)) : Limits{};
}

PriceWalk::PriceWalk(std::uint64_t seed, const Security& security) : PriceWalk(seed, security, {FirstDay() - 1})
{
    at_.price = at_.lastYear = reference_ = ladder_->Round(security.firstPrice);
}

// nextEvent_ starts at 0, so the first step that is not halted looks up the next payday and year.
// Until a step is made reference_ is the close itself, and Change() gives 0.
PriceWalk::PriceWalk(std::uint64_t seed, const Security& security, const Place& from)
    : seed_(seed), security_(&security), ladder_(&Ladder::Of(security.ladder)), at_(from), reference_(from.price),
      growth_(GetUsualYield(security) / kYear)
{
}

void PriceWalk::BeginYearOrPay()
{
    const int year = TradingDayDate(at_.day) / 10000, payday = GetNextPayday(*security_, at_.day);
    // Comes before the dividend, which is reckoned from lastYear. at_.price is still the close of
    // the day before.
    if (TradingDayDate(at_.day - 1) / 10000 != year) at_.lastYear = at_.price;
    if (payday == at_.day) {
        paid_ = MakeDividend(*security_, payday, static_cast<double>(at_.lastYear) / at_.price);
        reference_ = ladder_->Round(at_.price * (1 - paid_.GetYield()));
    }
    const int nextYear = ToTradingDay(year * 10000 + 1231) + 1;
    // On a payday the search is put off to the next day, where it can find the payday after this
    // one.
    nextEvent_ = payday == at_.day ? at_.day + 1 : std::min(payday, nextYear);
}

void PriceWalk::Step()
{
    ++at_.day;
    reference_ = at_.price;
    // The reference is already the last close, so a halted day shows no change.
    if (security_->IsHalted(at_.day)) return;
    if (at_.day >= nextEvent_) BeginYearOrPay();
    const std::uint64_t own = Mix(security_->key, Draw::Change, at_.day);
    double change = growth_ + security_->volatility * Bell(own);
    double home = security_->firstPrice;
    if (security_->beta != 0) {
        change += kMarketMoves * security_->beta * Bell(Mix(seed_, Draw::Change, at_.day)) +
                  kSectorMoves * Bell(Mix(SectorKey(seed_, *security_), Draw::Change, at_.day));
        // The lowest eight bits pick the day, and the ninth, which has no part in that, the
        // direction.
        if (own % 256 == 0) change += own & 256 ? kGreatNews : -kGreatNews;
        home *= 1 + kGrowth * (at_.day - FirstDay());
    }
    // A stock at 100 whose home is 200 is pulled up by 0.004 * 100 / 200 = 0.002.
    change += kPull * (home - reference_) / std::max<double>(home, reference_);

    const int next = ladder_->Round(reference_ * (1 + std::clamp(change, -kMostInADay, kMostInADay)));
    const bool isFar = std::abs(next - reference_) > reference_ / 12; // limits are looked at only when they may matter
    const Limits limits = isFar ? LimitsOf(*security_, reference_) : Limits{};
    at_.price = limits.up ? std::clamp(next, limits.down, limits.up) : next;
}

void PriceWalk::StepTo(int day)
{
    while (at_.day < day)
        Step();
}

int VolumeOf(const Security& security, int day, double change)
{
    if (security.IsHalted(day)) return 0;
    const double mood = 1 + 0.28 * Bell(Mix(security.key, Draw::Volume, day));
    // A change of 5% either way makes the volume 1.6 times as large. The leading 1 gives even the
    // quietest day a trade unless it is halted.
    return 1 + static_cast<int>(security.dayVolume * mood * mood * (1 + 12 * std::abs(change)));
}
} // namespace house
