// The second press of a double click on "send" sends nothing. Presses may have waited for the program, so what counts
// is when he made them.
#pragma once

#include "core/Thread.h"
#include "ui/Seen.h"

#include <utility>

class CDoublePress
{
public:
    // To be asked once for each press, while that is being handled.
    bool IsSecond() { return IsWithinDoubleClick(std::exchange(pressed_, GetTickCount() - GetInputDelay())); }
    void Forget() { pressed_ = 0; } // he has changed what the next press sends

private:
    std::int64_t pressed_ = 0;
};
