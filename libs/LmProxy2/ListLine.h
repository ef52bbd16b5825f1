// Windows that want the same list at the same time ask for it once: a report reaches all of them in one message, and
// each shows the day's orders. No answer is older than the wish for it.
#pragma once

#include "LmProxy2/Request.h"

#include <chrono>

// When the next question for a list may leave. A slow server gets no more of them than it can answer: each that is
// still open doubles the time until the next.
class CListPace
{
public:
    using Clock = std::chrono::steady_clock;

    void OnLeave(Clock::time_point now);
    void OnAnswer(Clock::time_point now, Clock::duration making); // how long its records took to make
    Clock::time_point GetNext() const { return next_; }
    bool IsAtRest(Clock::time_point now) const { return open_ == 0 && next_ <= now; }

private:
    Clock::duration GetPatience() const;

    int open_ = 0;
    Clock::time_point next_;
};

class CListLine
{
public:
    // The request runs already. It gets the answer of the next question that leaves.
    static void Enter(ITSRequest& request, const ITSRequest::Caller& caller);

private:
    struct Line;
    static CString Describe(const ITSRequest& request, const ITSRequest::Caller& caller);
    static void Serve(const CString& question);
};
