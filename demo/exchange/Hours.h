// The trading day of a kind of security, cut into the slots that prices and volumes are reckoned for: an opening
// auction, minutes, a closing auction.
#pragma once

#include "clock/Clock.h"

#include <array>
#include <span>
#include <vector>

namespace house
{
// What the exchanges and the brokerage keep to, in milliseconds since midnight.
namespace daytime
{
constexpr int At(int hour, int minute) { return (hour * 60 + minute) * 60'000; }

inline constexpr int NightEnds = At(5, 0);
inline constexpr int StocksBegin = At(8, 30); // the first orders meet half an hour later
inline constexpr int OddLotsBegin = At(9, 10);
inline constexpr int StocksClose = At(13, 30);
inline constexpr int FuturesClose = At(13, 45);
inline constexpr int StocksEnd = At(14, 30);    // with the last match after the close
inline constexpr int FuturesBegin = At(14, 50); // their next day
inline constexpr int EmergingClose = At(15, 0);
} // namespace daytime

enum class HoursKind { Taiwan, HongKong, China, Futures, FuturesWithNight, Forex, Emerging };

// Times are milliseconds from the midnight at which the trading day's date begins; those of the evening before it are
// negative. Over a weekend the evening counts as if it were the day before.
struct Slot {
    int start;
    int length; // 0: all trades of an auction happen at once
    int End() const { return start + length; }
};

struct Hours {
    HoursKind kind;
    std::array<int, 4> sessions; // HHMMhhmm, -1: none
    std::vector<Slot> slots;     // the first and the last are auctions
    int dayBegins;               // when yesterday's prices make room

    static const Hours& Of(HoursKind kind);
    static std::span<const Hours> GetAll();
    int CountSlots() const { return static_cast<int>(slots.size()); }

    // The date of the trading day that is on at this time, or was on last.
    int TradingDate(Time now) const;
    // Where in that day this time is.
    int Place(int tradingDate, Time now) const;
};

// From 1 to 86400, which is midnight.
inline int SecondOfDay(int place)
{
    const int second = (place + 86'400'000) / 1000 % 86'400;
    return second ? second : 86'400;
}
} // namespace house
