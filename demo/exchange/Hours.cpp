/*
 * Holds the timetable of each kind of market and turns a moment into a trading date and a place
 * within that day. The table is built once at start-up from sessions cut into minutes, and is only
 * read afterwards. Callers ask for the trading date first and then for the place in it, which may
 * be negative for the evening before.
 */
#include "exchange/Hours.h"

#include "clock/Calendar.h"

#include "core/Time.h"

#include <algorithm>

namespace house
{
namespace
{
constexpr int kMinute = 60'000;
constexpr int kHour = 60 * kMinute;
constexpr int kDay = 24 * kHour;

using namespace daytime;

// With the night session, for all of the exchange alike.
constexpr int kFuturesDayBegins = FuturesBegin - kDay;

struct Session {
    int from;
    int until;
};

Hours Make(HoursKind kind, std::array<int, 4> shown, int dayBegins, std::vector<Session> sessions, int close)
{
    // The opening auction is a slot of length 0 at the start of the first session, and the closing
    // one is added after the minutes. Taiwan's 9:00 to 13:25 gives 265 minutes and so 267 slots.
    Hours hours{kind, shown, {{sessions.front().from, 0}}, dayBegins};
    for (const auto& [from, until] : sessions) {
        for (int start = from; start < until; start += kMinute)
            hours.slots.push_back({start, kMinute});
    }
    hours.slots.push_back({close, 0});
    return hours;
}

const std::array kHours = {
    Make(HoursKind::Taiwan, {9001330, -1, -1, -1}, StocksBegin, {{At(9, 0), At(13, 25)}}, StocksClose),
    Make(HoursKind::HongKong, {9301200, 13001600, -1, -1}, StocksBegin,
         {{At(9, 30), At(12, 0)}, {At(13, 0), At(16, 0)}}, At(16, 8)),
    Make(HoursKind::China, {9301130, 13001500, -1, -1}, StocksBegin, {{At(9, 30), At(11, 30)}, {At(13, 0), At(15, 0)}},
         At(15, 0)),
    Make(HoursKind::Futures, {8451345, -1, -1, -1}, kFuturesDayBegins, {{At(8, 45), FuturesClose}}, FuturesClose),
    Make(HoursKind::FuturesWithNight, {15002400, 500, 8451345, -1}, kFuturesDayBegins,
         {{At(15, 0) - kDay, 0}, {0, NightEnds}, {At(8, 45), FuturesClose}}, FuturesClose),
    Make(HoursKind::Forex, {9001600, -1, -1, -1}, StocksBegin, {{At(9, 0), At(16, 0)}}, At(16, 0)),
    Make(HoursKind::Emerging, {9001500, -1, -1, -1}, StocksBegin, {{At(9, 0), EmergingClose}}, EmergingClose),
};
} // namespace

// The result of the search is used unchecked, so each HoursKind needs an entry in kHours.
const Hours& Hours::Of(HoursKind kind) { return *std::ranges::find(kHours, kind, &Hours::kind); }
std::span<const Hours> Hours::GetAll() { return kHours; }

int Hours::TradingDate(Time now) const
{
    const int today = ToTradingDay(now.date);
    // On a day without trading ToTradingDay gives the one before. On a Saturday stocks therefore
    // stay with Friday, while futures, whose day begins the evening before, are already at Monday.
    if (!IsTradingDay(now.date)) return TradingDayDate(dayBegins < 0 ? today + 1 : today);
    // A negative beginning plus a day is the time on the evening before: from 14:50 on Friday,
    // futures belong to Monday.
    if (dayBegins < 0) return TradingDayDate(now.millisecond >= dayBegins + kDay ? today + 1 : today);
    return TradingDayDate(now.millisecond >= dayBegins ? today : today - 1);
}

int Hours::Place(int tradingDate, Time now) const
{
    if (now.date == tradingDate) return now.millisecond;
    if (now.date > tradingDate) return kDay;
    const int before = TradingDayDate(ToTradingDay(tradingDate) - 1);
    if (now.date <= before) return now.date == before ? now.millisecond - kDay : -kDay;
    // For Monday's trading day, Friday 15:00 is minus nine hours and Saturday 3:00 is three hours.
    // From Saturday 5:00 until Monday begins, the place stays at 5:00, the end of the night
    // session.
    const bool isNightAfter = now.date == AddDays(before, 1);
    return isNightAfter ? std::min(now.millisecond, NightEnds) : NightEnds;
}
} // namespace house
