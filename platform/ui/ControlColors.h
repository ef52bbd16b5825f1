// Controls that stand among a window's own drawing wear its colours instead of the system's.
#pragma once

#include "core/Color.h"

class CControl;

struct ControlColors {
    COLORREF ground;
    COLORREF text;
    COLORREF border; // also a scroll bar's thumb, and the chosen item of a list
};

// For boxes and scroll bars, which are flat then.
void SetControlColors(CControl& control, const ControlColors& colors);
