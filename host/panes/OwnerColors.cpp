#include "panes/OwnerColors.h"

#include "frame/MainFrame.h"

const CColorSet& GetOwnerColorSet(const CWnd& window)
{
    if (CWnd* const parent = window.GetParent()) {
        if (CMainFrame* const frame = GetOwnerFrame(*parent)) return frame->GetColorSet();
    }
    static const CColorSet firstScheme;
    return firstScheme;
}
