// The end of the program that the system asks for: the user's session ends, or somebody stops the process politely.
#pragma once

#include "core/Thread.h"

// While it lives, `ask` is called on a thread of its own each time, and the process goes on until it ends itself.
class CTerminationWatch
{
public:
    template <class Ask>
    explicit CTerminationWatch(Ask ask)
    {
        Begin();
        thread_ = CWorkerThread([this, ask](const CEvent&) {
            while (WaitForSignal())
                ask();
        });
    }
    ~CTerminationWatch();
    CTerminationWatch(const CTerminationWatch&) = delete;
    CTerminationWatch& operator=(const CTerminationWatch&) = delete;

private:
    void Begin();
    bool WaitForSignal() const; // false: the watch ends

    CWorkerThread thread_;
};

// Does what a signal does, for an end that the system asks for otherwise. False: there is no watch.
bool AskForTermination();
