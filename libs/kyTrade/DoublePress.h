// The second press of a double click on a button that sends or cancels does nothing, nor does what follows it without a
// pause: he presses on as long as he sees nothing happen. Presses may have waited for the program, so what counts is
// when he made them.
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
        const bool isSecond = std::exchange(button_, button) == button && IsWithinDoubleClick(pressed_);
        pressed_ = GetTickCount() - GetInputDelay();
        return isSecond;
    }
    void Forget() { pressed_ = 0; } // he has changed what the next press sends
    std::int64_t GetTime() const { return pressed_; }

private:
    std::int64_t pressed_ = 0;
    int button_ = 0;
};
