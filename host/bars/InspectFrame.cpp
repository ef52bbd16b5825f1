/*
 * Carries a press of the left button through to its release as one drag, which moves or sizes the
 * window.
 */
#include "bars/InspectFrame.h"

bool CInspectFrame::CreateInspectFrame(CWnd& frame, int id, const CString& title)
{
    return Create({.parent = &frame, .id = id, .title = title, .style = WS_POPUP, .passive = true});
}

bool CInspectFrame::OnSetCursor(CPoint at)
{
    CFrameDrag::SetBorderCursor(*this, at);
    return true;
}

void CInspectFrame::OnLButtonDown(Keys, CPoint at)
{
    constexpr CSize kLeast{80, 60};
    SetCapture();
    drag_.Begin(*this, at, kLeast);
}

void CInspectFrame::OnLButtonUp(Keys, CPoint)
{
    if (!HasCapture()) return;
    ReleaseCapture();
    // The window is back on the screen before OnDragged sees it.
    MoveOntoScreen(*this);
    OnDragged();
}
