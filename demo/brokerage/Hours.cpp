/*
 * Finds the trading day to which a moment belongs, and from it when orders expire and when they
 * are passed on. GetTradingDate is the base: the questions about sessions start from the day it
 * gives, which is the next trading day once the venue's day has ended.
 */
#include "brokerage/Hours.h"

#include "clock/Calendar.h"
#include "core/Time.h"
#include "exchange/Hours.h"

namespace brokerage
{
namespace
{
using namespace house::daytime;

bool IsNightSession(Time now)
{
    // The early hours belong to the night that began the evening before: early Saturday counts
    // after a Friday of trading, early Monday does not after a closed Sunday.
    if (now.millisecond < NightEnds) return house::IsTradingDay(AddDays(now.date, -1));
    return now.millisecond >= FuturesBegin && house::IsTradingDay(now.date);
}
} // namespace

Time GetDayEnd(Venue venue, int date)
{
    return {date, venue == Venue::Taiwan ? EmergingClose : venue == Venue::Futures ? FuturesClose : At(16, 10)};
}

Time GetEnd(const Order& order)
{
    if (order.venue != Venue::Taiwan || order.session == Session::Emerging)
        return GetDayEnd(order.venue, order.lastDate);
    return {order.lastDate, order.IsAfterHours() ? StocksEnd : StocksClose};
}

int GetTradingDate(Venue venue, Time now)
{
    const bool isOn = house::IsTradingDay(now.date) && now < GetDayEnd(venue, now.date);
    return isOn ? now.date : AddTradingDays(now.date, 1);
}

bool IsBetweenSessions(Venue venue, Time now)
{
    if (venue == Venue::Futures && IsNightSession(now)) return false;
    return now < Time{GetTradingDate(venue, now), StocksBegin};
}

Time GetNextChange(Venue venue, Time now)
{
    const int date = GetTradingDate(venue, now);
    const Time morning{date, StocksBegin};
    if (now >= morning) return GetDayEnd(venue, date);
    if (venue != Venue::Futures) return morning;
    const int before = AddTradingDays(date, -1);
    // The night ends on the next calendar day, not the next trading day: before a Monday it runs
    // from Friday to Saturday.
    const Time night[] = {{before, FuturesBegin}, {AddDays(before, 1), NightEnds}};
    return now < night[0] ? night[0] : now < night[1] ? night[1] : morning;
}

bool IsAfterHours(Time now) { return now >= Time{GetTradingDate(Venue::Taiwan, now), StocksClose}; }

int AddTradingDays(int date, int days) { return house::TradingDayDate(house::ToTradingDay(date) + days); }
} // namespace brokerage
