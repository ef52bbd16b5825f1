#include "panes/OwnerColors.h"

#include "frame/MainFrame.h"
#include "program/FrameMgr.h"

const CColorSet& GetOwnerColorSet(const CWnd& window)
{
    if (CWnd* const parent = window.GetParent()) {
        if (CMainFrame* const frame = GetOwnerFrame(*parent)) return frame->GetColorSet();
    }
    // A window of no main window wears what the customer has chosen for the first one, and may outlive that.
    static CColorSet ofFirst;
    if (CMainFrame* const first = GetFrameMgr() ? GetFrameMgr()->GetMainFrame(0) : nullptr)
        ofFirst = first->GetColorSet();
    return ofFirst;
}
