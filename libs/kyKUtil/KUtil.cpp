/*
 * Reduces two dates to the number of their period and compares the numbers.
 */
#include "kyKUtil/KUtil.h"

#include "core/Time.h"
#include "kyUtil/Frequency.h"

namespace
{
// Days of one period have the same number.
int GetPeriod(int frequency, int date)
{
    const int month = date / 100;
    const int year = date / 10000;
    switch (frequency) {
    case kWeek:
    case kAdjustedWeek: return AddDays(date, -((CTime::FromDate(date).GetDayOfWeek() + 5) % 7)); // its Monday
    case kMonth:
    case kAdjustedMonth: return month;
    // Dates are YYYYMMDD. October to December 2026 give 2026 * 4 + 3 = 8107, September gives 8106.
    case kQuarter: return year * 4 + (month % 100 - 1) / 3;
    case kHalfYear: return year * 2 + (month % 100 - 1) / 6;
    case kYear: return year;
    // Other frequencies compare the dates themselves.
    default: return date;
    }
}
} // namespace

bool Freq::IsSamePeriod(int frequency, int date, int other)
{
    return GetPeriod(frequency, date) == GetPeriod(frequency, other);
}
