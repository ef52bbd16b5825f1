// The days on which futures and options end: on Wednesdays, and after a holiday on the next trading day.
#pragma once

#include <vector>

namespace house
{
class Expiries
{
public:
    static const Expiries& OfMonths(); // each third Wednesday
    static const Expiries& OfWeeks();  // all others
    static const Expiries& Of(int week) { return week > 0 ? OfWeeks() : OfMonths(); }

    // Contracts have places among those that still live on a trading day: 1 is the nearest.
    int Find(int place, int day) const;
    int PlaceOf(int expiry, int day) const;
    int GetWeek(int expiry) const; // of its month
    // The day on which it came to have that place.
    int GetDayAt(int place, int expiry) const;

private:
    explicit Expiries(bool endMonths);
    int IndexOf(int day) const; // of the first that has not passed by then

    struct Expiry {
        int day;
        int week;
    };
    std::vector<Expiry> all_;
};
} // namespace house
