/*
 * Waits for completion, cancellation or the time limit, and refuses a nested wait.
 */
#include "kyUtil/RequestTracker.h"

#include "ui/Wait.h"

WaitResult CRequestTracker::Wait(const CEvent& done, int seconds)
{
    if (isPending_) return WaitResult::Busy;
    isPending_ = true;
    // An earlier Abort would otherwise cancel this wait.
    aborted_.ResetEvent();
    const int index = WaitWithMessages({done, aborted_}, seconds * 1000);
    isPending_ = false;
    if (index == 0) return WaitResult::Done;
    return index == 1 ? WaitResult::Cancelled : WaitResult::TimedOut;
}
