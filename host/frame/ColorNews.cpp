#include "frame/ColorNews.h"

#include "panes/PaneMessages.h"
#include "ui/Wnd.h"

void RepaintAll(CWnd& window)
{
    window.Invalidate();
    for (CWnd* const child : window.GetChildren())
        RepaintAll(*child);
}

void TellColorsChanged(CWnd& top)
{
    SendMessageToDescendants(top.GetSafeHwnd(), WM_COLORSCHANGED());
    RepaintAll(top);
}
