// Whose the keyboard is after a click. What takes it by a click, as a field or a list, does so when it gets that.
#pragma once

#include "ui/Message.h"

class CWnd;

// Told to the window that has the keyboard of the clicked top-level one and to those around it, the innermost first:
// before the click reaches its window, what he has begun to type elsewhere can end.
inline constexpr Message<void(CWnd& clicked)> WM_CLICKED{0x6DE};
CWnd* GetFocusIn(CWnd& topLevel); // also while he works in another one, for his return

// Of these a click is not told: what they open, or carry out beside the page, leaves him in the field where he types.
class ILeavesKeyboard
{
public:
    virtual bool LeavesKeyboard(const CWnd& clicked) const = 0; // the window itself, or one within it

protected:
    ~ILeavesKeyboard() = default;
};

// A click beside an open menu or list does no more than to close it, but his next keys are for what he has clicked.
// Told to the windows that lie there, the outermost first: who takes the keyboard by a click takes it now.
inline constexpr Message<void()> WM_CLICKEDASIDE{0x6DD};
