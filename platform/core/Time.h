// Points in time, and days as numbers (20261226). One zone holds for the whole process, whatever the machine's own:
// trading dates, news and orders are all told in it.
#pragma once

#include "core/Text.h"

#include <compare>

// Hours and minutes east of Greenwich, in minutes. UTC+8 unless it is set.
void SetTimeZone(int minutes);
int GetTimeZone();

// Whole seconds since 1970 in UTC; its parts are those of the zone. 0 is "no time".
class CTime
{
public:
    constexpr CTime() = default;
    constexpr explicit CTime(std::int64_t seconds) : seconds_(seconds) {}
    // A month or an hour outside its range counts on into the next or previous one.
    CTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

    static CTime GetCurrentTime();
    static CTime FromDate(int date, int secondOfDay = 0); // no time when there is no such day

    constexpr std::int64_t GetTime() const { return seconds_; }
    int GetDate() const; // 20261226
    int GetSecondOfDay() const;
    int GetYear() const;
    int GetMonth() const;
    int GetDay() const;
    int GetHour() const;
    int GetMinute() const;
    int GetSecond() const;
    int GetDayOfWeek() const; // 1 is Sunday

    // %Y %m %d %H %M %S and the other codes of strftime.
    CString Format(const CString& pattern) const;

    friend constexpr auto operator<=>(CTime, CTime) = default;

private:
    std::int64_t seconds_ = 0;
};

bool IsValidDate(int date);
int AddDays(int date, int days);
int CountDays(int from, int to); // below 0 when "to" is the earlier day
