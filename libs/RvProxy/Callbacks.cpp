/*
 * Keeps one function for each of two events and calls it under the lock that the setters take too.
 * Setting another replaces it, and null means that nobody is called.
 */
#include "RvProxy/Callbacks.h"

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
