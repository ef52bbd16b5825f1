#include "frame/ColorNews.h"

#include "panes/OwnerColors.h"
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
    GetOwnerColorSet(top); // windows of no main window share a set, which follows now
    SendMessageToDescendants(top.GetSafeHwnd(), WM_COLORSCHANGED());
    RepaintAll(top);
}
