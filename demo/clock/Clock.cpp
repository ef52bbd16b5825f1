#include "clock/Clock.h"

#include "clock/Calendar.h"

#include "core/Time.h"

#include <chrono>
#include <cstdint>
#include <mutex>

namespace house
{
namespace
{
constexpr std::int64_t kDay = 86'400'000;
constexpr int kEpoch = 19700101;
constexpr std::int64_t kZone = 8 * 3'600'000;

// The clock counts milliseconds since 1970 in its own zone.
std::int64_t ToCount(Time time) { return CountDays(kEpoch, time.date) * kDay + time.millisecond; }

Time FromCount(std::int64_t count)
{
    return {AddDays(kEpoch, static_cast<int>(count / kDay)), static_cast<int>(count % kDay)};
}

std::int64_t MachineCount()
{
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() + kZone;
}

// Where the clock was set, and what it has shown since.
struct Setting {
    bool followsMachine = true;
    std::int64_t from = 0;
    double speed = 1;
    std::chrono::steady_clock::time_point since;

    Time Shown() const
    {
        if (followsMachine) return ReplayedTime(FromCount(MachineCount()));
        const std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - since;
        return FromCount(from + static_cast<std::int64_t>(passed.count() * speed));
    }
};

std::mutex lock;
Setting setting;

void Restart(Time time, double speed)
{
    setting = {
        .followsMachine = false, .from = ToCount(time), .speed = speed, .since = std::chrono::steady_clock::now()};
}
} // namespace

Time ReplayedTime(Time machine)
{
    const bool tradesToday = IsTradingDay(machine.date);
    const int second = machine.Second();
    if (tradesToday && second >= kLiveFrom && second < kLiveUntil) return machine;

    const int today = ToTradingDay(machine.date);
    const bool tradedToday = tradesToday && second >= kLiveUntil;
    constexpr std::int64_t kLength = (kReplayUntil - kReplayFrom) * 1000;
    return {TradingDayDate(tradesToday && !tradedToday ? today - 1 : today),
            static_cast<int>(kReplayFrom * 1000 + ToCount(machine) % kLength)};
}

Time Now()
{
    const std::lock_guard guard(lock);
    return setting.Shown();
}

void SetClock(Time time, double speed)
{
    const std::lock_guard guard(lock);
    Restart(time, speed);
}

void SetClockSpeed(double speed)
{
    const std::lock_guard guard(lock);
    Restart(setting.Shown(), speed);
}

void ResetClock()
{
    const std::lock_guard guard(lock);
    setting = {};
}
} // namespace house
