// For a window that shows panes of its own in place of the program's usual ones.
#pragma once

#include "core/Text.h"
#include "ui/Message.h"

// To the host of a place: the class of the pane for a tab of this kind. An empty answer: the usual one.
inline constexpr Message<CString(int kind)> WM_PANECLASS{0x614};
