/*
 * Converts between UTC seconds, day numbers and calendar parts. The zone's offset is added before
 * parts are taken and subtracted when a time is built from them; between the two, local time is
 * reckoned as if it were UTC. A change of zone therefore alters the parts of existing times, but
 * not their seconds.
 */
#include "core/Time.h"

#include <atomic>
#include <chrono>
#include <ctime>

namespace
{
using namespace std::chrono;

constexpr std::int64_t kSecondsOfDay = 24 * 60 * 60;

std::atomic<int> zoneMinutes = 8 * 60;

// 20261226 gives 2026, 12 and 26. Nothing is checked here; IsValidDate asks whether such a day
// exists.
year_month_day ToCalendar(int date)
{
    return year{date / 10000} / month{static_cast<unsigned>(date / 100 % 100)} / day{static_cast<unsigned>(date % 100)};
}

int ToNumber(sys_days days)
{
    const year_month_day date = days;
    return int{date.year()} * 10000 + static_cast<int>(unsigned{date.month()} * 100 + unsigned{date.day()});
}

std::int64_t ToLocal(CTime time) { return time.GetTime() + zoneMinutes * 60; }
// Rounds down also before 1970: one second before local midnight of 19700101 is 19691231, and
// GetSecondOfDay gives 86399.
sys_days ToLocalDay(CTime time) { return floor<days>(sys_seconds(seconds(ToLocal(time)))); }
} // namespace

void SetTimeZone(int minutes) { zoneMinutes = minutes; }
int GetTimeZone() { return zoneMinutes; }

CTime::CTime(int year, int month, int day, int hour, int minute, int second)
{
    // Counting on from January 1 carries any excess: month 13 of 2026 is January 2027, and day 0
    // is the last day of the month before.
    const auto first = std::chrono::year{year} / 1 / 1 + months(month - 1);
    const sys_days date = sys_days(first) + days(day - 1);
    seconds_ = date.time_since_epoch().count() * kSecondsOfDay + hour * 3600 + minute * 60 + second - zoneMinutes * 60;
}

CTime CTime::GetCurrentTime() { return CTime(std::time(nullptr)); }

CTime CTime::FromDate(int date, int secondOfDay)
{
    return IsValidDate(date) ? CTime(date / 10000, date / 100 % 100, date % 100, 0, 0, secondOfDay) : CTime();
}

int CTime::GetDate() const { return ToNumber(ToLocalDay(*this)); }

int CTime::GetSecondOfDay() const
{
    return static_cast<int>(ToLocal(*this) - ToLocalDay(*this).time_since_epoch().count() * kSecondsOfDay);
}

int CTime::GetYear() const { return GetDate() / 10000; }
int CTime::GetMonth() const { return GetDate() / 100 % 100; }
int CTime::GetDay() const { return GetDate() % 100; }
int CTime::GetHour() const { return GetSecondOfDay() / 3600; }
int CTime::GetMinute() const { return GetSecondOfDay() / 60 % 60; }
int CTime::GetSecond() const { return GetSecondOfDay() % 60; }
// c_encoding counts from 0 for Sunday; 20261226, a Saturday, gives 6 + 1 = 7.
int CTime::GetDayOfWeek() const { return static_cast<int>(weekday(ToLocalDay(*this)).c_encoding()) + 1; }

CString CTime::Format(const CString& pattern) const
{
    const std::time_t local = ToLocal(*this);
    std::tm parts{};
    // The seconds are shifted already, so gmtime_r keeps the machine's own zone out.
    gmtime_r(&local, &parts);
    char text[256];
    // strftime returns 0 when the result does not fit, and the text is empty then.
    return {text, std::strftime(text, sizeof(text), pattern.c_str(), &parts)};
}

bool IsValidDate(int date) { return date > 0 && ToCalendar(date).ok(); }
int AddDays(int date, int count) { return ToNumber(sys_days(ToCalendar(date)) + days(count)); }
int CountDays(int from, int to)
{
    return static_cast<int>((sys_days(ToCalendar(to)) - sys_days(ToCalendar(from))).count());
}
