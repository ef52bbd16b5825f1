// The second press of a double click on a button that sends or cancels does nothing. Presses may have waited for the
// program, so what counts is when he made them.
#pragma once

#include "core/Thread.h"
#include "ui/Seen.h"

#include <utility>

class CDoublePress
{
public:
    // To be asked once for each press, while that is being handled. Each of several buttons is pressed by itself.
    bool IsSecond(int button = 0)
    {
        if (std::exchange(button_, button) == button && IsWithinDoubleClick(pressed_)) return true;
        pressed_ = GetTickCount() - GetInputDelay();
        return false;
    }
    void Forget() { pressed_ = 0; } // he has changed what the next press sends

private:
    std::int64_t pressed_ = 0; // the first one
    int button_ = 0;
};
