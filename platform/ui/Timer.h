// A member that calls a handler of its owner again and again:
//
//     CTimer clock_{this, &CFrameMgr::OnClock};
//     clock_.Start(200);
#pragma once

#include "ui/CmdTarget.h"

class CTimer
{
public:
    template <class Owner, class Handler>
    CTimer(Owner* owner, Handler handler) : CTimer(*owner, Callback::Of(handler))
    {
    }
    ~CTimer();
    CTimer(const CTimer&) = delete;
    CTimer& operator=(const CTimer&) = delete;

    // In milliseconds; started again, it has the new period. It stops by itself when its owner's window ends.
    void Start(int period);
    void StartOnce(int delay);
    void Stop();
    bool IsRunning() const;

private:
    using Callback = command::Callback<bool>;
    class Clock;

    CTimer(CCmdTarget& owner, Callback handler) : owner_(owner), handler_(handler) {}
    void Begin(int milliseconds, bool once);

    CCmdTarget& owner_;
    Callback handler_;
    Clock* clock_ = nullptr; // made at the first start: many owners are older than the toolkit
};
