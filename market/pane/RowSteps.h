// How keys move the cursor in the lists of these panes.
#pragma once

#include "ui/ScrollBar.h"

#include <algorithm>

// By a line or by a page, as far as there are rows; -1 without any.
inline int GetSteppedRow(int row, ScrollCode code, int page, int count)
{
    const bool isUp = code == SB_LINEUP || code == SB_PAGEUP;
    const int rows = code == SB_LINEUP || code == SB_LINEDOWN ? 1 : std::max(page, 1);
    return std::min(std::max(row + (isUp ? -rows : rows), 0), count - 1);
}
