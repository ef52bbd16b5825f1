// Hands the trades that the market data library tells to all views that show them.
#pragma once

#include "RvProxy/AlertTrades.h"
#include "core/Thread.h"

#include <set>

class IAlertTSListener
{
public:
    // On the feed's threads. It may neither wait for the windows' thread nor take itself off the list.
    virtual void OnAlertTSEvent(const AlertTrade& trade) = 0;

protected:
    ~IAlertTSListener() = default;
};

// Listens itself only as long as somebody listens to it.
class CAlertTSEventHub
{
public:
    static CAlertTSEventHub& Instance();

    void AddListener(IAlertTSListener& listener);
    void RemoveListener(IAlertTSListener& listener); // it is never called again once this has returned

private:
    static void OnAlertTSEventCallback(const AlertTrade& trade) { Instance().Dispatch(trade); }
    void Dispatch(const AlertTrade& trade);

    CCriticalSection lock_;
    std::set<IAlertTSListener*> listeners_;
};
