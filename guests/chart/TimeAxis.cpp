/*
 * Lays the trading sessions of a day end to end, without the breaks, and converts between clock
 * times, offsets in seconds and pixels. The constructor cuts sessions at midnight and adds the
 * tail, and all conversions rely on that list. The free functions alter plain sessions before an
 * axis is made of them. SlotAxis instead counts slots of equal width.
 */
#include "chart/TimeAxis.h"

#include "kyStock/StockAttr.h"

namespace
{
constexpr int kMinute = 60;
constexpr int kHour = 60 * kMinute;
constexpr int kDay = 24 * kHour;

int GetSpan(const SessionHours& session) { return session.end - session.start; }
bool Holds(const SessionHours& session, int time) { return session.start <= time && time <= session.end; }

CString WriteClock(int time) { return Format("%d:%02d", time / kHour, time % kHour / kMinute); }
CString WriteHour(int time) { return time % kHour == 0 ? Format("%d", time / kHour) : WriteClock(time); }
} // namespace

CTimeAxis::CTimeAxis(std::span<const SessionHours> sessions, int tailMinutes)
{
    const auto add = [this](int start, int end) {
        if (start >= 0 && start < end && end <= kDay) sessions_.push_back({start, end});
    };
    for (const auto& [start, end] : sessions) {
        // 15:00 to 5:00 becomes 15:00 to 24:00 and 0:00 to 5:00.
        add(start, end < start ? kDay : end);
        if (end < start) add(0, end);
    }
    if (sessions_.empty()) return;

    // A day of 24 hours has no room for a tail: its times would be those of its beginning.
    SessionHours& last = sessions_.back();
    // If the last session lies after midnight, the tail may reach to the first one's start,
    // otherwise to midnight.
    const int limit = last.start < sessions_.front().start ? sessions_.front().start : kDay;
    tail_ = std::max(std::min(tailMinutes * kMinute, limit - last.end), 0);
    last.end += tail_;
    for (const SessionHours& session : sessions_)
        length_ += GetSpan(session);
}

bool CTimeAxis::Contains(int time) const
{
    return std::ranges::any_of(sessions_, [time](const SessionHours& session) { return Holds(session, time); });
}

int CTimeAxis::TimeToOffset(int time) const
{
    if (sessions_.empty()) return 0;
    const int first = sessions_.front().start;
    // Before the first session a time counts only on an axis that runs past midnight, and only up
    // to its last end. Others stand at the beginning.
    if (time < first && (sessions_.back().start >= first || time > sessions_.back().end)) return 0;

    const int moment = time < first ? time + kDay : time;
    int offset = 0;
    for (const SessionHours& session : sessions_) {
        const int start = session.start < first ? session.start + kDay : session.start;
        // With sessions from 9:00 to 12:00 and 13:00 to 13:30, 12:30 stands at 10800, the end of
        // the first, and 13:10 at 11400.
        offset += std::clamp(moment - start, 0, GetSpan(session));
    }
    return offset;
}

int CTimeAxis::OffsetToTime(int offset) const
{
    for (const SessionHours& session : sessions_) {
        // Where two sessions meet, the offset gives the end of the earlier one: 10800 is 12:00,
        // not 13:00.
        if (offset <= GetSpan(session)) return session.start + std::max(offset, 0);
        offset -= GetSpan(session);
    }
    return sessions_.empty() ? 0 : sessions_.back().end;
}

int CTimeAxis::OffsetToX(const CRect& plot, int offset) const
{
    if (length_ == 0 || plot.Width() <= 1) return plot.left;
    return plot.left + static_cast<int>(std::int64_t{plot.Width() - 1} * std::clamp(offset, 0, length_) / length_);
}

int CTimeAxis::XToOffset(const CRect& plot, int x) const
{
    if (x < plot.left) return 0;
    // This also catches a plot one pixel wide, which would make the divisor below 0.
    if (x >= plot.right - 1) return length_;
    // The last offset that OffsetToX puts on this pixel: with 1000 seconds on a width of 101 the
    // first pixel gives 9, since 10 already falls on the next.
    return static_cast<int>((std::int64_t{x + 1 - plot.left} * length_ - 1) / (plot.Width() - 1));
}

std::vector<TimeLabel> CTimeAxis::GetLabels() const
{
    std::vector<TimeLabel> labels;
    int offset = 0;
    const SessionHours* before = nullptr;
    for (const SessionHours& session : sessions_) {
        const bool isLast = &session == &sessions_.back();
        const int end = session.end - (isLast ? tail_ : 0);
        // A break gets one label for both sides, such as 12:00/13:00. A cut at midnight is no
        // break, as 24:00 counts as 0:00.
        if (before && before->end % kDay != session.start)
            labels.push_back({offset, WriteClock(before->end) + '/' + WriteClock(session.start), true});
        else labels.push_back({offset, WriteHour(session.start)});

        // From 8:45 the first is 9:00, from 9:00 it is 10:00, because the start has its label
        // already.
        for (int hour = (session.start / kHour + 1) * kHour; hour < end; hour += kHour)
            labels.push_back({offset + hour - session.start, WriteHour(hour)});
        if (isLast) labels.push_back({offset + end - session.start, WriteHour(end)});
        offset += GetSpan(session);
        before = &session;
    }
    return labels;
}

void AdjustTradeSessions(std::vector<SessionHours>& sessions, std::span<const SessionHours> others)
{
    for (SessionHours& session : sessions) {
        SessionHours widened = session;
        for (const SessionHours& other : others) {
            if (other.start < session.end && session.start < other.end)
                widened = {std::min(widened.start, other.start), std::max(widened.end, other.end)};
        }
        // Sessions are changed in place, so the earlier one takes the break: with 8:30 to 13:45
        // among the others, 9:00 to 12:00 grows to 8:30 to 13:00, and 13:00 to 13:30 to 13:00 to
        // 13:45.
        for (const SessionHours& neighbour : sessions) {
            if (&neighbour == &session) continue;
            if (neighbour.end <= session.start) widened.start = std::max(widened.start, neighbour.end);
            if (neighbour.start >= session.end) widened.end = std::min(widened.end, neighbour.start);
        }
        session = widened;
    }
}

// By whole minutes, since each change of an axis costs new buckets.
void StretchTradeSessions(std::vector<SessionHours>& sessions, int firstTrade, int lastTrade)
{
    // The axis is asked because it knows sessions that run past midnight. A first trade at 8:59:40
    // moves the next start to 8:59, a last one at 13:30:20 the end before it to 13:31.
    if (!CTimeAxis(sessions).Contains(firstTrade)) {
        const auto next = std::ranges::find_if(sessions, [=](auto& session) { return session.start > firstTrade; });
        if (next != sessions.end()) next->start = firstTrade / kMinute * kMinute;
    }
    if (!CTimeAxis(sessions).Contains(lastTrade)) {
        const auto over =
            std::find_if(sessions.rbegin(), sessions.rend(), [=](auto& each) { return each.end < lastTrade; });
        if (over != sessions.rend()) over->end = (lastTrade + kMinute - 1) / kMinute * kMinute;
    }
}

void AddOddTradeSessions(std::vector<SessionHours>& sessions, const CStockAttr& symbol, int tailMinutes)
{
    constexpr int kMostSessions = 4;
    const auto toSeconds = [](int clock) { return clock / 100 * kHour + clock % 100 * kMinute; };
    for (int index = 0; index < kMostSessions && !sessions.empty(); ++index) {
        const int hours = symbol.GetOddTradeTime(index);
        // 14001430 is 14:00 to 14:30, or 50400 to 52200 seconds.
        const SessionHours odd{toSeconds(hours / 10'000), toSeconds(hours % 10'000)};
        // Each session added becomes the bound for the next, so the list stays in order and the
        // tail meets none of them.
        if (hours > 0 && odd.start > sessions.back().end + tailMinutes * kMinute) sessions.push_back(odd);
    }
}

SlotAxis SlotAxis::ScrollToNewest(int windowWidth, int plotWidth, int count)
{
    constexpr int kMargins = 3;
    const int slotWidth = windowWidth <= 100 ? 1 : windowWidth <= 200 ? 2 : 4;
    // A plot of 203 pixels with slots of 4 has room for 50; of 240 slots the first shown is 190.
    const int room = std::max(plotWidth - kMargins, 0) / slotWidth;
    return {.firstSlot = std::max(count - room, 0), .count = count, .slotWidth = slotWidth};
}

int SlotAxis::XToNearestSlot(const CRect& plot, int x) const
{
    if (firstSlot >= count) return -1;
    // Slots stand at 1, 5, 9 and so on from the left with a width of 4, and half a width rounds to
    // the nearest: 2 gives the first, 3 the second.
    return std::clamp(firstSlot + (x - plot.left - 1 + slotWidth / 2) / slotWidth, firstSlot, count - 1);
}
