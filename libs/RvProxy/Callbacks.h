// Functions that are called on the feed's threads as soon as something happens. What they are given is lent for the
// call. None runs after its removal has returned, unless it removed itself.
#pragma once

#include "RvProxy/RvTypes.h"
#include "core/Thread.h"

// About once a second: the market's date and hhmmss.
using RvTimerEvent = void (*)(int date, int time);

// What the server pushes. False refuses it.
enum class MsgEvent : int { Xml = 0, Text = 1, Item = 2 };
using RvMsgEvent = bool (*)(MsgEvent kind, std::string_view data);

// New entries of an alert list that was asked for.
using RvAlertListEvent = void (*)(const CString& list, int first, const std::vector<AlertListItem>& items);

class CCallbacks
{
public:
    void SetTimerEvent(RvTimerEvent event);
    void SetMsgEvent(RvMsgEvent event);
    void SetAlertListEvent(RvAlertListEvent event);

    void OnClock(int date, int time);
    void OnMessage(MsgEvent kind, std::string_view bytes);
    void OnAlerts(const CString& list, int first, const std::vector<AlertListItem>& items);

private:
    CCriticalSection lock_; // held during a call, so that a removal waits for it
    RvTimerEvent timer_ = nullptr;
    RvMsgEvent msg_ = nullptr;
    RvAlertListEvent alertList_ = nullptr;
};
