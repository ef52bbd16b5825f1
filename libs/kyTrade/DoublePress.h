// The second press of a double click on "send" comes while the first is on its way, or just after it. It may have
// waited for the program.
#pragma once

#include "core/Thread.h"
#include "ui/Seen.h"

class CDoublePress
{
public:
    void Begin() { end_ = GetTickCount() + longest; } // with the first press, and again with its answer
    void Forget() { end_ = 0; }                       // he has changed what the next press sends
    bool IsSecond() const { return GetTickCount() - GetInputDelay() < end_; }

    static inline int longest = 600; // milliseconds; tests may be slower than any hand

private:
    std::int64_t end_ = 0;
};
