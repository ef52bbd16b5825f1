// The second press of a double click on "send" comes while the first is on its way, or just after it. It may have
// waited for the program.
#pragma once

#include "core/Thread.h"
#include "ui/Seen.h"

class CDoublePress
{
public:
    void Begin() { since_ = GetTickCount(); } // with the first press, and again with its answer
    void Forget() { since_ = 0; }             // he has changed what the next press sends
    bool IsSecond() const { return !HasBeenSeen(since_); }

private:
    std::int64_t since_ = 0;
};
