/*
 * Checks how a moment splits into date and time in the zone of the process, and how days written
 * as yyyymmdd are counted.
 */
#include "core/Time.h"

namespace
{
// The end sets eight hours east of UTC, not the zone from before.
struct Zone {
    explicit Zone(int minutes) { SetTimeZone(minutes); }
    ~Zone() { SetTimeZone(8 * 60); }
};

TEST(Time, PartsAreThoseOfTheProcessZone)
{
    const CTime evening(1'798'218'000); // 2026-12-25 17:00 UTC
    EXPECT_EQ(evening.GetDate(), 20261226);
    EXPECT_EQ(evening.GetSecondOfDay(), 3600);
    // A Saturday, so the week is counted from Sunday as 1.
    EXPECT_EQ(evening.GetDayOfWeek(), 7);
    EXPECT_EQ(evening.Format("%Y%m%d-%H%M%S"), "20261226-010000");
    EXPECT_EQ(CTime(2026, 12, 26, 1), evening);

    const Zone newYork(-5 * 60);
    EXPECT_EQ(evening.GetDate(), 20261225);
    EXPECT_EQ(evening.GetHour(), 12);
    EXPECT_EQ(CTime::FromDate(20261225, 12 * 3600), evening);
}

TEST(Time, DaysCountAcrossMonthsAndLeapYears)
{
    EXPECT_EQ(AddDays(20240228, 2), 20240301);
    EXPECT_EQ(AddDays(20270101, -1), 20261231);
    EXPECT_EQ(CountDays(20231231, 20241231), 366);
    // Month 14 runs over into February of the next year, whereas FromDate below refuses such
    // dates.
    EXPECT_EQ(CTime(2026, 14, 1).GetDate(), 20270201);
}

TEST(Time, AWrongDateIsNoTime)
{
    for (const int date : {0, -1, 20260229, 20261301, 20260100})
        EXPECT_EQ(CTime::FromDate(date), CTime()) << date;
}
} // namespace
