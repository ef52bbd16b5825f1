#include "alerts/trades/AlertTSEventHub.h"

CAlertTSEventHub& CAlertTSEventHub::Instance()
{
    static CAlertTSEventHub hub;
    return hub;
}

// The library calls under a lock of its own, so it is spoken to only while this one is free.
void CAlertTSEventHub::AddListener(IAlertTSListener& listener)
{
    bool isFirst = false;
    {
        const std::scoped_lock guard(lock_);
        isFirst = listeners_.empty();
        listeners_.insert(&listener);
    }
    if (isFirst) RvAddAlertTSEvent(OnAlertTSEventCallback);
}

void CAlertTSEventHub::RemoveListener(IAlertTSListener& listener)
{
    bool wasLast = false;
    {
        const std::scoped_lock guard(lock_);
        wasLast = listeners_.erase(&listener) > 0 && listeners_.empty();
    }
    if (wasLast) RvRemoveAlertTSEvent(OnAlertTSEventCallback);
}

void CAlertTSEventHub::Dispatch(const AlertTrade& trade)
{
    const std::scoped_lock guard(lock_);
    for (IAlertTSListener* const listener : listeners_)
        listener->OnAlertTSEvent(trade);
}
