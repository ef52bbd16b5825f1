// Securities with a price of their own: how it goes from one day's close to the next.
#pragma once

#include "market/Listing.h"

namespace house
{
struct Limits {
    int up = 0; // 0: none
    int down = 0;
};
Limits TenPercentFrom(int reference, const Ladder& ladder);
Limits LimitsOf(const Security& security, int reference);

class PriceWalk
{
public:
    // Stands on the day before all histories.
    PriceWalk(std::uint64_t seed, const Security& security);
    // Goes on from a day that was reached before.
    PriceWalk(std::uint64_t seed, const Security& security, int day, int price);

    int Day() const { return day_; }
    int Price() const { return price_; } // the day's close
    void Step();
    void StepTo(int day);

private:
    std::uint64_t seed_;
    const Security* security_;
    const Ladder* ladder_;
    int day_;
    int price_;
};

// The lots traded on a day on which the price changed by that share.
int VolumeOf(const Security& security, int day, double change);
} // namespace house
