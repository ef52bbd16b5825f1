// For hidden windows that serve the whole program: each is made when it is first asked for, and lives as long as the
// frame manager, whose child it is.
#pragma once

#include "program/FrameMgr.h"

template <class Window>
Window& GetProgramWnd(WndPtr<Window>& window)
{
    if (!window) {
        window = &GiveToWindow(std::make_unique<Window>());
        window->Create({.parent = GetFrameMgr(), .style = WS_CHILD});
    }
    return *window;
}
