// Whose the keyboard is after a click in a main window.
#pragma once

#include "ui/Message.h"

class CWnd;

inline constexpr Message<void()> WM_LETGO{0x6DF}; // the main window tells itself that he has ended a click

// To a window of a page that he has clicked, or to which he has turned. The order bar that is worked by keys keeps it.
void OfferKeyboard(CWnd& ofPage);
