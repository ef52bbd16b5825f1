/*
 * Turns the trading day and time of a contract into the calendar moment, using the days last told
 * or, failing these, the weekends.
 */
#include "LmProxy2/ContractTime.h"

#include "LmProxy2/Inside.h"

#include <atomic>

namespace
{
struct Days {
    int now = 0;
    int before = 0;
};
// Both days are swapped as one value, so a reader never pairs a new day with an old one before it.
std::atomic<Days> told;

// Where the brokerage has not told it, only weekends are known to be off.
int FindDayBefore(int tradingDay)
{
    constexpr int kSunday = 1, kSaturday = 7;
    const auto rests = [](int day) {
        const int weekday = CTime::FromDate(day).GetDayOfWeek();
        return weekday == kSaturday || weekday == kSunday;
    };
    const Days days = told;
    if (tradingDay == days.now && days.before > 0) return days.before;
    int before = AddDays(tradingDay, -1);
    while (rests(before))
        before = AddDays(before, -1);
    return before;
}
} // namespace

void SetContractDays(int tradingDay, int dayBefore) { told = Days{tradingDay, dayBefore}; }

CTime ReadContractTime(int tradingDay, int time)
{
    constexpr int kEvening = 14'50'00, kMorning = 8'00'00;
    if (tradingDay <= 0 || (time >= kMorning && time < kEvening)) return ReadMoment(tradingDay, time);
    // For a Monday with nothing told, 150000 falls on Friday and 020000 on Saturday, the day after
    // that evening.
    const int evening = FindDayBefore(tradingDay);
    return ReadMoment(time >= kEvening ? evening : AddDays(evening, 1), time);
}
