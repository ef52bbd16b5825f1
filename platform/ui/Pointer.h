#pragma once

#include "core/Geometry.h"

// Moves the mouse pointer, which the window there hears of later. Some desktops do not allow it.
void SetCursorPos(CPoint onScreen);
