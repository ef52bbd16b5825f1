// Securities with a price of their own: how it goes from one day's close to the next.
#pragma once

#include "exchange/Dividends.h"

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
    struct Place {
        int day = 0;
        int price = 0;    // its close
        int lastYear = 0; // the last close of the year before
    };

    // Stands on the day before all histories.
    PriceWalk(std::uint64_t seed, const Security& security);
    // Goes on from a place that was reached before.
    PriceWalk(std::uint64_t seed, const Security& security, const Place& from);

    const Place& Where() const { return at_; }
    int Day() const { return at_.day; }
    int Price() const { return at_.price; }
    int Reference() const { return reference_; } // the close before, without what is paid that day
    double Change() const { return static_cast<double>(at_.price) / reference_ - 1; }
    const Dividend& Paid() const { return paid_; } // the last that was met
    void Step();
    void StepTo(int day);

private:
    void BeginYearOrPay();

    std::uint64_t seed_;
    const Security* security_;
    const Ladder* ladder_;
    Place at_;
    int reference_;
    double growth_; // a day
    int nextEvent_ = 0;
    Dividend paid_;
};

// The lots traded on a day on which the price changed by that share.
int VolumeOf(const Security& security, int day, double change);
} // namespace house
