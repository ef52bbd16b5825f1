// The hours in which a symbol trades, for the time axis of a day and for bars.
#pragma once

#include "core/Time.h"

#include <array>

class CStockKey;

// Seconds since midnight.
struct SessionHours {
    int start = 0;
    int end = 0;
    friend bool operator==(const SessionHours&, const SessionHours&) = default;
};

std::vector<SessionHours> BuildTradeSessions(const CStockKey& key);

// When the bar ends that holds this second of the day; its length is in seconds too. Bars are counted from the
// beginning of each session and run on through midnight, where one is given as two: an end after 24:00 lies on the next
// day. What follows a session by less than a bar belongs to its last one, as a closing auction does, and what precedes
// one to its first, as an opening auction does. What is told for the seconds that have just passed has a lag.
int GetBarEnd(const std::array<int, 4>& tradeTimes, int second, int length, int lag = 0);
