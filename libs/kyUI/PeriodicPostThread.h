// Posts one message to a window again and again, from a thread of its own. Never two of them wait: a window that was
// busy finds no backlog.
#pragma once

#include "core/Thread.h"
#include "ui/Message.h"

// What the message carries. The next one is posted once it is gone.
struct PeriodicTick {
    std::shared_ptr<const void> pending;
};

class CPeriodicPostThread
{
public:
    // The first comes at once; an interval of 0 is 100 ms. False, and nothing changes: no window, or no message.
    bool Start(HWND window, Message<void(PeriodicTick)> message, int interval);
    void Stop() { worker_ = {}; }
    void Suspend() { running_.ResetEvent(); }
    void Resume() { running_.SetEvent(); }

private:
    CEvent running_{CEvent::Reset::ByHand};
    CWorkerThread worker_;
};
