// Makes the packets of RawTicks.h out of what the feed tells.
#pragma once

#include "RvProxy/Feed.h"
#include "RvProxy/RawTicks.h"
#include "RvProxy/inside/FeedEvents.h"
#include "core/Time.h"

class CRawTickSource
{
public:
    static CRawTickSource& Get();

    CFeedEvents<RvPacketEvent> events;
    CFollowedSymbols wanted;

    // --- Told by the market, from the feed's threads.
    void OnConnection();
    void OnClock(int date, int time);
    void OnTrades(const FeedSymbol& symbol, const Ticks& entries, int from);

private:
    bool IsHistory(int second) const;

    CCriticalSection lock_;
    CTime now_;                      // by the market's clock
    std::optional<CTime> liveSince_; // none: the line was down, and its clock was not heard yet
};
