/*
 * Tells whether the pointer is over a visible window, and moves it.
 */
#include "ui/Pointer.h"

#include "ui/Wnd.h"

#include <QCursor>

bool IsMouseOver(const CWnd& window)
{
    return window.IsWindowVisible() && window.GetWindowRect().Contains(GetCursorPos());
}

void SetCursorPos(CPoint onScreen) { QCursor::setPos(onScreen.x, onScreen.y); }
