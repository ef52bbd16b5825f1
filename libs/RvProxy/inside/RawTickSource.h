// Makes the packets of RawTicks.h out of what the feed tells.
#pragma once

#include "RvProxy/Feed.h"
#include "RvProxy/RawTicks.h"

class CRawTickSource
{
public:
    static CRawTickSource& Get();

    void AddEvent(RvPacketEvent event);
    void RemoveEvent(RvPacketEvent event);
    void Want(const CString& id, int change);

    // --- Told by the market, from the feed's threads.
    void OnConnection();
    void OnClock(int time);
    void OnTrades(const FeedSymbol& symbol, const Ticks& entries, int from);

private:
    CCriticalSection lock_; // held during a call, so that a removal waits for it
    std::vector<RvPacketEvent> events_;
    std::map<CString, int> wanted_;
    std::optional<int> liveSince_; // second of the day; none: the line was down, and its clock was not heard yet
};
