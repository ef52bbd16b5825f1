// Functions that are called on the feed's threads as soon as something happens. What they are given is lent for the
// call. None runs after its removal has returned, unless it removed itself.
#pragma once

#include "RvProxy/RvTypes.h"
#include "core/Thread.h"

// What the server pushes. False refuses it.
enum class MsgEvent : int { Xml = 0, Text = 1, Item = 2 };
using RvMsgEvent = bool (*)(MsgEvent kind, std::string_view data);

// New entries of an alert list that was asked for.
using RvAlertListEvent = void (*)(const CString& list, int first, const std::vector<AlertListItem>& items);

class CCallbacks
{
public:
    void SetMsgEvent(RvMsgEvent event);
    void SetAlertListEvent(RvAlertListEvent event);

    void OnMessage(MsgEvent kind, std::string_view bytes);
    void OnAlerts(const CString& list, int first, const std::vector<AlertListItem>& items);

private:
    CCriticalSection lock_; // held during a call, so that a removal waits for it
    RvMsgEvent msg_ = nullptr;
    RvAlertListEvent alertList_ = nullptr;
};
