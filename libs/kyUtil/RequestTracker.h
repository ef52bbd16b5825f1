// Waits for a request while the user may still cancel it.
#pragma once

#include "core/Thread.h"

enum class WaitResult {
    Done = 0,
    Cancelled = 1,
    TimedOut = -2,
    Busy = -1, // another wait is running
};

class CRequestTracker
{
public:
    // The request sets `done` when its result can be read, from any thread. Messages go on meanwhile.
    WaitResult Wait(const CEvent& done, int seconds);

    void Abort() const { aborted_.SetEvent(); } // the running wait, if there is one
    bool IsPending() const { return isPending_; }

private:
    CEvent aborted_;
    bool isPending_ = false;
};
