#pragma once

class CWnd;

// Keeps a top-level window above those of all programs, or ends that.
void SetTopmost(CWnd& window, bool topmost);
bool IsAnyTopmost(); // of this program's, and shown

void SetOpacity(CWnd& window, int opacity); // of 255: what is behind it shines through
