// Which window lies in front while he works in it (ui/Topmost.h).
#pragma once

class CWnd;
class QRect;
class QRegion;
class QWidget;

void StandInFront(const CWnd& window);                 // above the pinned ones, until he turns to another one
void RaiseOpener(const CWnd& question);                // beneath it: he comes back, and will go on there
void FollowWork();                                     // he has turned to another window, or to another program
void FollowFocus(const CWnd& before, const CWnd& now); // or to another part of a window
// It lies above the others of its kind from now on, with all that belongs to it. Where they have covered it, or it
// them, he has not seen yet what lies there now.
void FollowRaise(const QWidget& topLevel);
// The desktop lays a pinned window over the others when it comes up, or when he presses it, where only the press tells
// of that. But a question that is pinned too stays above them until it is answered.
void UncoverQuestions(const QWidget& raised);
// The desktop lays nothing over a passive window. So that leaves out the place of each window above its owner, as if it
// stood right over that one.
void UncoverWork();

// What the program's other windows leave of a place on that one. Passive ones do not count: they make way.
QRegion FindUncovered(const QRect& place, const QWidget& topLevel);
bool IsUncovered(const QWidget& window); // in its middle

// Whether the window lies over a question, an order form or a ladder of the other one (CPopup::KeepClearOf).
bool CoversWork(const QWidget& window, const QWidget& other);
