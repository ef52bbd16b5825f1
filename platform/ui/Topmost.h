// How top-level windows lie over each other.
#pragma once

class CWnd;

// Keeps a top-level window above those of all programs, or ends that.
void SetTopmost(CWnd& window, bool topmost);
void KeepInSight(CWnd& window, bool keep); // the same, and it stays there while its owner is minimised
bool IsAnyTopmost();                       // of this program's, and shown

// He has asked for it: it comes to the front with the keyboard, also out of the task bar. A hidden one stays hidden.
void BringForward(CWnd& window);
// From now on it comes up beside his work: the keyboard stays where it is.
void ShowBesideWork(CWnd& window);
// Whether it was in his sight when he made his last press on a window.
bool IsSeen(const CWnd& window);

void SetOpacity(CWnd& window, int opacity); // of 255: what is behind it shines through
