#include "frame/ColorNews.h"

#include "panes/PaneMessages.h"
#include "ui/Wnd.h"

static void Repaint(const CWnd& parent)
{
    for (CWnd* const child : parent.GetChildren()) {
        child->Invalidate();
        Repaint(*child);
    }
}

void TellColorsChanged(const CWnd& top)
{
    SendMessageToDescendants(top.GetSafeHwnd(), WM_COLORSCHANGED());
    Repaint(top);
}
