#include "kyStock/TradeSessions.h"

#include "kyStock/StockKey.h"

namespace
{
constexpr int kMostSessions = 4;
constexpr int kDay = 24 * 60 * 60;
constexpr int kFirstDayField = 124, kSecondDayField = 125;
constexpr int kListedFirstDayField = 182, kListedSecondDayField = 183; // known before any quote

int ToSeconds(int hoursAndMinutes) { return hoursAndMinutes / 100 * 3600 + hoursAndMinutes % 100 * 60; }

// Of all starts and ends in their order, the first one after midnight.
std::optional<std::size_t> FindMidnight(const std::vector<SessionHours>& sessions)
{
    for (std::size_t place = 0; place < sessions.size(); ++place) {
        if (sessions[place].end < sessions[place].start) return 2 * place + 1;
        if (place + 1 < sessions.size() && sessions[place].end > sessions[place + 1].start) return 2 * place + 2;
    }
    return std::nullopt;
}

int GetBarEndInSession(const std::array<int, 4>& tradeTimes, int session, int second, int length)
{
    const auto getStart = [&](int place) { return ToSeconds(tradeTimes[place] / 10'000); };
    const auto getEnd = [&](int place) { return ToSeconds(tradeTimes[place] % 10'000); };
    const auto goesOn = [&](int place) {
        return place >= 0 && place + 1 < kMostSessions && getEnd(place) == kDay && tradeTimes[place + 1] >= 0 &&
               getStart(place + 1) == 0;
    };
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

std::vector<SessionTimes> ConvertSessionTimes(const CStockKey& key, const std::vector<SessionHours>& sessions)
{
    const bool passesMidnight = FindMidnight(sessions).has_value();
    const bool isQuoted =
        IsValidPositive(key.GetField(kFirstDayField)) && IsValidPositive(key.GetField(kSecondDayField));
    const int first = key.GetField(isQuoted ? kFirstDayField : kListedFirstDayField);
    const int second = key.GetField(isQuoted ? kSecondDayField : kListedSecondDayField);
    if (!IsValidPositive(first) || !IsValidPositive(second)) {
        const int today = CTime::GetCurrentTime().GetDate();
        return ConvertSessionTimes(today, AddDays(today, passesMidnight), sessions);
    }
    // A quote that knows only its trading day must not end before it begins.
    const int secondDate = CTime(second).GetDate();
    return ConvertSessionTimes(
        first == second ? AddDays(secondDate, -1) : CTime(first).GetDate(), secondDate, sessions);
}

std::vector<SessionTimes> ConvertSessionTimes(int firstDate, int secondDate, const std::vector<SessionHours>& sessions)
{
    const std::size_t midnight = FindMidnight(sessions).value_or(0);
    const auto at = [&](std::size_t edge, int seconds) {
        return CTime::FromDate(edge < midnight ? firstDate : secondDate, seconds - seconds % 60);
    };
    std::vector<SessionTimes> times;
    for (const SessionHours& hours : sessions) {
        const std::size_t edge = 2 * times.size();
        times.push_back({at(edge, hours.start % kDay), at(edge + 1, std::min(hours.end, kDay - 1))});
    }
    return times;
}

std::vector<SessionHours> ConvertSessionTimes(const std::vector<SessionTimes>& sessions)
{
    const auto toMinute = [](CTime time) { return time.GetSecondOfDay() / 60 * 60; };
    std::vector<SessionHours> hours;
    for (const SessionTimes& session : sessions)
        hours.push_back({toMinute(session.start), toMinute(session.end)});
    return hours;
}

std::vector<SessionTimes> FitSessionsToRange(std::vector<SessionTimes> sessions, SessionTimes trades)
{
    if (trades.start <= CTime() || trades.end <= CTime()) return sessions;
    const auto first =
        std::ranges::find_if(sessions, [&](const SessionTimes& each) { return each.end >= trades.start; });
    if (first != sessions.end()) first->start = std::min(first->start, trades.start);
    const auto last = std::find_if(
        sessions.rbegin(), sessions.rend(), [&](const SessionTimes& each) { return each.start <= trades.end; });
    if (last != sessions.rend()) last->end = std::max(last->end, trades.end);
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
        if (second >= begin && second <= end) return GetBarEndInSession(tradeTimes, session, second - lag, length);
        if (second > end && minuteEnd - end < length) nearest = end;
        if (nearest == 0 && second < begin && begin - minuteEnd < length) nearest = std::min(begin + length, end);
    }
    return nearest > 0 ? nearest : (second + length - 1) / length * length;
}
