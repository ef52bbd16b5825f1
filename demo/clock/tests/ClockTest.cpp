#include "clock/Clock.h"
#include "clock/Calendar.h"

#include <gtest/gtest.h>

namespace
{
using house::Time;

constexpr Time At(int date, int hour, int minute) { return {date, (hour * 60 + minute) * 60'000}; }

TEST(Calendar, RestsOnWeekendsAndHolidays)
{
    EXPECT_EQ(house::Weekday(20261226), 6);
    EXPECT_TRUE(house::IsTradingDay(20261225));
    for (const int closed : {20261226, 20261227, 20260101, 20260217, 20260228, 20260619, 20261010})
        EXPECT_FALSE(house::IsTradingDay(closed)) << closed;

    const int friday = house::ToTradingDay(20261225);
    EXPECT_EQ(house::ToTradingDay(20261227), friday);
    EXPECT_EQ(house::TradingDayDate(friday + 1), 20261228);
}

TEST(Clock, ShowsTheLastTradingDayOutsideTradingHours)
{
    EXPECT_EQ(house::ReplayedTime(At(20261228, 10, 5)), At(20261228, 10, 5));
    const struct {
        Time machine;
        int shown;
    } cases[] = {
        {At(20261226, 9, 35), 20261225},  // Saturday
        {At(20261228, 8, 0), 20261225},   // Monday before the market
        {At(20261228, 13, 45), 20261228}, // Monday after it
        {At(20261229, 0, 10), 20261228},
    };
    for (const auto& [machine, shown] : cases) {
        const Time time = house::ReplayedTime(machine);
        EXPECT_EQ(time.date, shown) << machine.date << ' ' << machine.Clock();
        EXPECT_GE(time.Second(), house::kReplayFrom);
        EXPECT_LT(time.Second(), house::kReplayUntil);
        const Time later = house::ReplayedTime({machine.date, machine.millisecond + 1000});
        EXPECT_TRUE(later.millisecond == time.millisecond + 1000 || later.Second() == house::kReplayFrom);
    }
}

TEST(Clock, CanBeSetStoppedAndHurried)
{
    house::SetClock(At(20261224, 23, 59), 0);
    EXPECT_EQ(house::Now(), At(20261224, 23, 59));
    house::SetClockSpeed(60'000'000);
    while (house::Now().date < 20261226) {
    }
    house::SetClockSpeed(0);
    const Time stopped = house::Now();
    EXPECT_EQ(house::Now(), stopped);
    house::ResetClock();
    EXPECT_TRUE(house::IsTradingDay(house::Now().date));
}
} // namespace
