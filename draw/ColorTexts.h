// Colors as lists and files write them: "FF8000" is red, green and blue.
#pragma once

#include "core/Color.h"
#include "core/Text.h"

CString ColorToHexText(COLORREF color);
COLORREF HexTextToColor(const CString& text); // all bits set when it is too short; what is no digit counts as 0
