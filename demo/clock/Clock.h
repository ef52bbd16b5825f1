// The one clock of the house market and brokerage: prices, login, trading and server time follow it.
#pragma once

#include "core/ClockTime.h"

#include <compare>

namespace house
{
// A time in Taipei and Hong Kong, which keep the same hours.
struct Time {
    int date = 0;        // yyyymmdd
    int millisecond = 0; // since midnight

    int Second() const { return millisecond / 1000; }
    int Clock() const { return ToClock(Second()); } // hhmmss
    friend auto operator<=>(const Time&, const Time&) = default;
};

// The hours in which the clock shows the machine's time. In all others it replays the last trading day, again and
// again from shortly before the opening to the close, so that the market lives whenever somebody looks. A replay that
// begins again goes back in time: whoever sees the time fall or the date change has a new day before him.
constexpr int kLiveFrom = (8 * 60 + 30) * 60;
constexpr int kLiveUntil = (13 * 60 + 45) * 60;
constexpr int kReplayFrom = (8 * 60 + 55) * 60;
constexpr int kReplayUntil = (13 * 60 + 30) * 60;

// What the clock shows when the machine's clock stands at this time.
Time ReplayedTime(Time machine);

// From any thread.
Time Now();

// The clock leaves the machine's time and runs on from this one; a speed of 50 shows a trading day in six minutes,
// a speed of 0 stands still. It runs past midnight, also into days without trading.
void SetClock(Time time, double speed = 1);
void SetClockSpeed(double speed);

// Back to the machine's time.
void ResetClock();
} // namespace house
