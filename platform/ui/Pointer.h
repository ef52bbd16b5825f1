#pragma once

#include "core/Geometry.h"

class CWnd;

bool IsMouseOver(const CWnd& window); // or over what lies there

// Moves the mouse pointer, which the window there hears of later. Some desktops do not allow it.
void SetCursorPos(CPoint onScreen);
