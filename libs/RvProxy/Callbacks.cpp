#include "RvProxy/Callbacks.h"

void CCallbacks::SetTimerEvent(RvTimerEvent event)
{
    const std::scoped_lock guard(lock_);
    timer_ = event;
}

void CCallbacks::SetMsgEvent(RvMsgEvent event)
{
    const std::scoped_lock guard(lock_);
    msg_ = event;
}

void CCallbacks::SetAlertListEvent(RvAlertListEvent event)
{
    const std::scoped_lock guard(lock_);
    alertList_ = event;
}

void CCallbacks::OnClock(int date, int time)
{
    const std::scoped_lock guard(lock_);
    if (timer_) timer_(date, time);
}

void CCallbacks::OnMessage(MsgEvent kind, std::string_view bytes)
{
    const std::scoped_lock guard(lock_);
    if (msg_) msg_(kind, bytes);
}

void CCallbacks::OnAlerts(const CString& list, int first, const std::vector<AlertListItem>& items)
{
    const std::scoped_lock guard(lock_);
    if (alertList_) alertList_(list, first, items);
}
