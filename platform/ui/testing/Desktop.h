// What the customer's desktop tells the program.
#pragma once

#include <functional>

class CWnd;
struct CPoint;
struct CRect;

namespace input
{
void LogOutOfDesktop(); // or shut the machine down from its menu
// The window that lies above the others afterwards, of those that the step brings forward.
CWnd* FindTopAfter(const std::function<void()>& step);
// Whether the top-level window fills that place, as the display was told, or leaves out what lies beneath.
bool Fills(const CWnd& window, CPoint onScreen);
// The display has taken away what lay there, and wants the window drawn.
void Uncover(CWnd& window, const CRect& part);
void Shift(CWnd& window, CPoint way); // as a key of the desktop moves it
void SwitchTo(CWnd& topLevel);        // by Alt+Tab, or for a click there
// Some desktops give the keyboard to a window that fills the screen. This one does so during the step.
void TurnToFullScreen(const std::function<void()>& step);
} // namespace input
