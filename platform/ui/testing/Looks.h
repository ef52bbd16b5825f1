// What a window looks like, for tests that compare it.
#pragma once

#include "core/Text.h"

class CWnd;

namespace input
{
// All that it holds once it is at rest, without painting it anew. Two looks are the same when these texts are.
CString TakeLook(CWnd& window);
// False: what was painted piece by piece differs from the whole.
bool IsAsPainted(CWnd& window);
// What it holds and the system knows as windows of their own. Whoever moves those between windows loses their picture.
int CountSystemWindows(CWnd& window);
// What the menu in front offers. It is closed then.
std::vector<CString> ReadMenu();
// The month that the calendar in front names.
CString ReadMonth();
int ReadMarkedDay(); // of that month; 0: none
} // namespace input
