#pragma once

class CWnd;

// The first control of a dialog, or of a page in one, that takes the keyboard gets it. What stands there is replaced as
// he types. False: there is none.
bool FocusFirstControl(const CWnd& dialog);
