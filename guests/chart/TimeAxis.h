// Where the times of a trading day lie between the left and the right edge of a plot. Sessions stand side by side, and
// breaks take no room. An offset counts the trading seconds since the day began, so it grows across midnight too.
#pragma once

#include "core/Geometry.h"
#include "core/Text.h"
#include "kyStock/TradeSessions.h"

#include <span>

class CStockAttr;

struct TimeLabel {
    int offset = 0;
    CString text;        // "9", "13:30", "12:00/13:00"
    bool isJoin = false; // of two sessions
    friend bool operator==(const TimeLabel&, const TimeLabel&) = default;
};

class CTimeAxis
{
public:
    CTimeAxis() = default;
    // In the order of trading. Those of no length are left out; the tail makes room for what trades after the close.
    explicit CTimeAxis(std::span<const SessionHours> sessions, int tailMinutes = 0);

    const std::vector<SessionHours>& GetSessions() const { return sessions_; } // none passes midnight
    int GetLength() const { return length_; }
    bool IsEmpty() const { return length_ == 0; }
    bool Contains(int time) const;

    // A time in a break sticks to the next session; what lies outside the day, to its nearer end.
    int TimeToOffset(int time) const;
    int OffsetToTime(int offset) const;
    int OffsetToX(const CRect& plot, int offset) const;
    int XToOffset(const CRect& plot, int x) const; // the last one that is drawn in this column, or left of it
    int TimeToX(const CRect& plot, int time) const { return OffsetToX(plot, TimeToOffset(time)); }

    // Full hours and the edges of the sessions, from left to right.
    std::vector<TimeLabel> GetLabels() const;

    friend bool operator==(const CTimeAxis&, const CTimeAxis&) = default;

private:
    std::vector<SessionHours> sessions_;
    int tail_ = 0; // seconds, at the end of the last session
    int length_ = 0;
};

// Widens each session to those of another symbol that overlap it, but never into its neighbours.
void AdjustTradeSessions(std::vector<SessionHours>& sessions, std::span<const SessionHours> others);
// Stretches the sessions next to them to the day's first and last trade. Breaks stay breaks.
void StretchTradeSessions(std::vector<SessionHours>& sessions, int firstTrade, int lastTrade);
// Appends the sessions for odd lots that begin after the last one and its tail.
void AddOddTradeSessions(std::vector<SessionHours>& sessions, const CStockAttr& symbol, int tailMinutes);

// The axis of a chart with a slot for each trade, which shows the newest ones.
struct SlotAxis {
    int firstSlot = 0; // the trade at the left edge
    int count = 0;     // of all trades
    int slotWidth = 1;

    static SlotAxis ScrollToNewest(int windowWidth, int plotWidth, int count);
    int SlotToX(const CRect& plot, int trade) const { return plot.left + 1 + (trade - firstSlot) * slotWidth; }
    int XToNearestSlot(const CRect& plot, int x) const; // -1 while none is shown

    friend bool operator==(const SlotAxis&, const SlotAxis&) = default;
};
