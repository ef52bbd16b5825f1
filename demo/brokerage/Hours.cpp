#include "brokerage/Hours.h"

#include "clock/Calendar.h"
#include "core/Time.h"

namespace brokerage
{
namespace
{
constexpr int At(int hour, int minute) { return (hour * 60 + minute) * 60'000; }

constexpr int kOrdersGoOut = At(8, 30);
constexpr int kTaiwanCloses = At(13, 30);
constexpr int kNightBegins = At(14, 50);
constexpr int kNightEnds = At(5, 0);

bool IsNightSession(Time now)
{
    if (now.millisecond < kNightEnds) return house::IsTradingDay(AddDays(now.date, -1));
    return now.millisecond >= kNightBegins && house::IsTradingDay(now.date);
}
} // namespace

Time GetDayEnd(Venue venue, int date)
{
    return {date, venue == Venue::Taiwan ? At(14, 30) : venue == Venue::Futures ? At(13, 45) : At(16, 10)};
}

int GetTradingDate(Venue venue, Time now)
{
    const bool isOn = house::IsTradingDay(now.date) && now < GetDayEnd(venue, now.date);
    return isOn ? now.date : AddTradingDays(now.date, 1);
}

bool IsBetweenSessions(Venue venue, Time now)
{
    if (venue == Venue::Futures && IsNightSession(now)) return false;
    return now < Time{GetTradingDate(venue, now), kOrdersGoOut};
}

Time GetNextChange(Venue venue, Time now)
{
    const int date = GetTradingDate(venue, now);
    const Time morning{date, kOrdersGoOut};
    if (now >= morning) return GetDayEnd(venue, date);
    if (venue != Venue::Futures) return morning;
    const int before = AddTradingDays(date, -1);
    const Time night[] = {{before, kNightBegins}, {AddDays(before, 1), kNightEnds}};
    return now < night[0] ? night[0] : now < night[1] ? night[1] : morning;
}

bool IsAfterHours(Time now) { return now >= Time{GetTradingDate(Venue::Taiwan, now), kTaiwanCloses}; }

int AddTradingDays(int date, int days) { return house::TradingDayDate(house::ToTradingDay(date) + days); }
} // namespace brokerage
