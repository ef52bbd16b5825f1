/*
 * Turns trade times packed as hhmmhhmm, such as 9301200 for 09:30 to 12:00, into seconds, lists
 * them as sessions, and finds the end of a bar. GetBarEnd picks the session, or the nearest edge
 * of one, and GetBarEndInSession counts whole bars from its beginning.
 */
#include "kyStock/TradeSessions.h"

#include "kyStock/StockKey.h"

namespace
{
constexpr int kMostSessions = 4;
constexpr int kDay = 24 * 60 * 60;

int ToSeconds(int hoursAndMinutes) { return hoursAndMinutes / 100 * 3600 + hoursAndMinutes % 100 * 60; }

int GetBarEndInSession(const std::array<int, 4>& tradeTimes, int session, int second, int length)
{
    const auto getStart = [&](int place) { return ToSeconds(tradeTimes[place] / 10'000); };
    const auto getEnd = [&](int place) { return ToSeconds(tradeTimes[place] % 10'000); };
    const auto goesOn = [&](int place) {
        return place >= 0 && place + 1 < kMostSessions && getEnd(place) == kDay && tradeTimes[place + 1] >= 0 &&
               getStart(place + 1) == 0;
    };
    // The second part of a night given as 15002400 and 500 starts at -9 hours: in bars of two
    // hours, 00:30 lies in the one from 23:00 to 01:00.
    const int start = goesOn(session - 1) ? getStart(session - 1) - kDay : getStart(session);
    const int end = goesOn(session) ? kDay + getEnd(session + 1) : getEnd(session);
    return std::min(start + (std::max(second - start, 0) / length + 1) * length, end);
}
} // namespace

std::vector<SessionHours> BuildTradeSessions(const CStockKey& key)
{
    std::vector<SessionHours> sessions;
    for (int session = 0; session < kMostSessions && key.GetTradeTime(session) > 0; ++session) {
        const int hours = key.GetTradeTime(session);
        sessions.push_back({ToSeconds(hours / 10'000), ToSeconds(hours % 10'000)});
    }
    return sessions;
}

int GetBarEnd(const std::array<int, 4>& tradeTimes, int second, int length, int lag)
{
    const int minuteEnd = (second + 59) / 60 * 60;
    int nearest = 0;
    for (int session = 0; session < kMostSessions; ++session) {
        const int hours = tradeTimes[session];
        if (hours < 0) continue;
        const int begin = ToSeconds(hours / 10'000);
        const int end = ToSeconds(hours % 10'000);
        // With a lag of a second, 10:30 stays in the bar that ends at 10:30 instead of opening the
        // next.
        if (second >= begin && second <= end) return GetBarEndInSession(tradeTimes, session, second - lag, length);
        if (second > end && minuteEnd - end < length) nearest = end;
        // A session that has just ended wins over one about to begin.
        if (nearest == 0 && second < begin && begin - minuteEnd < length) nearest = std::min(begin + length, end);
    }
    return nearest > 0 ? nearest : (second + length - 1) / length * length;
}
