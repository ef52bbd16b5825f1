#pragma once

#include "ui/Message.h"

#include <vector>

class CDialog;

// Those that wait for the user, above whichever window; the innermost last.
std::vector<CDialog*> GetOpenDialogs();
// The windows that wait for its end: it was opened while they handled what they were told. Some may be gone.
std::vector<HWND> GetWaitingWindows(const CDialog& dialog);
