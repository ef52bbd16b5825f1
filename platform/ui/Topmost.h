// How top-level windows lie over each other. The one that he works in lies above those that are pinned, for as long as
// he does; a main window does not, for it would cover them all.
#pragma once

#include <cstdint>
#include <functional>

class CWnd;

// Keeps a top-level window above those of all programs, or ends that.
void SetTopmost(CWnd& window, bool topmost);
void KeepInSight(CWnd& window, bool keep); // the same, and it stays there while its owner is minimised
bool IsAnyTopmost();                       // of this program's, and shown

// He has asked for it: it comes to the front with the keyboard, also out of the task bar. A hidden one stays hidden.
// Given a field and the form around it in a main window, no pinned window of this program lies over the field while he
// works there, until he turns to that window or leaves the form for another part of the main window. Led there out of
// another window, he finds them behind until he turns to them.
void BringForward(CWnd& window, const CWnd* form = nullptr);
// By a window that belongs to the field's own one: the desktop keeps that above it, pinned or not.
bool IsCoveredByOwned(const CWnd& field);
// From now on it comes up beside his work: the keyboard stays where it is.
void ShowBesideWork(CWnd& window);
bool HoldsFocus(const CWnd& window); // the keyboard is in it or in a part of it

// The button of a window: a press hides what was in his sight, and else brings it forward. The second press of a double
// click means what the first one did, though it has covered the window anew.
class CWindowToggle
{
public:
    void Press(const CWnd* window, const std::function<void(bool show)>& show); // null: it is not made yet

private:
    bool shows_ = false;
    std::int64_t pressed_ = 0;
};

void SetOpacity(CWnd& window, int opacity); // of 255: what is behind it shines through
