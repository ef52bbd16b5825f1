/*
 * Lists the Wednesdays of many years as trading days, third ones apart from the others, and
 * answers questions about a contract's place by binary search in that sorted list.
 */
#include "exchange/Expiries.h"

#include "clock/Calendar.h"

#include "core/Time.h"

#include <algorithm>

namespace house
{
const Expiries& Expiries::OfMonths()
{
    static const Expiries months(true);
    return months;
}

const Expiries& Expiries::OfWeeks()
{
    static const Expiries weeks(false);
    return weeks;
}

Expiries::Expiries(bool endMonths)
{
    constexpr int kFirst = 20150107, kLast = 20600101, kMonthly = 3; // weeks
    for (int date = kFirst; date < kLast; date = AddDays(date, 7)) {
        // Days 15 to 21 give 3, so the third Wednesday is found from the date alone.
        const int week = (date % 100 + 6) / 7;
        if ((week == kMonthly) == endMonths) all_.push_back({ToTradingDay(date) + (IsTradingDay(date) ? 0 : 1), week});
    }
}

int Expiries::IndexOf(int day) const
{
    return static_cast<int>(std::ranges::lower_bound(all_, day, {}, &Expiry::day) - all_.begin());
}

int Expiries::Find(int place, int day) const { return all_[IndexOf(day) + place - 1].day; }
int Expiries::PlaceOf(int expiry, int day) const { return IndexOf(expiry) - IndexOf(day) + 1; }
int Expiries::GetWeek(int expiry) const { return all_[IndexOf(expiry)].week; }
// A contract moves up to a place on the day after the expiry that many entries before it has
// passed.
int Expiries::GetDayAt(int place, int expiry) const { return all_[IndexOf(expiry) - place].day + 1; }
} // namespace house
