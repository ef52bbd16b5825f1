/*
 * Puts a bar into a small popup frame that carries the title and can be closed. The bar is a child
 * that fills the frame, so showing, moving and sizing the bar all act on the frame. Closing tells
 * the bar, then hides the frame, which can be shown again later.
 */
#include "bars/FloatDialogBar.h"

#include "frame/MainFrame.h"
#include "panes/ToolKinds.h"
#include "panes/ToolMgr.h"
#include "ui/FrameDrag.h"

bool CKyDockFrame::OnCreate()
{
    SetMinimumSize(*this, {160, 40});
    return true;
}

void CKyDockFrame::OnSize(CSize) { bar_.MoveWindow(GetClientRect()); }

void CKyDockFrame::OnClose()
{
    bar_.OnBarClose();
    ShowWindow(false);
    CMainFrame* const owner = GetOwnerFrame(*this);
    // The time section tool does not outlast its bar: the pointer takes its place.
    if (owner && owner->GetToolMgr().GetActiveToolKind() == kTimeSectionTool)
        owner->GetToolMgr().SetActiveTool(kPointerTool);
}

bool CFloatDialogBar::Create(CWnd& owner, const CString& title, int id, const CRect& onScreen)
{
    if (!frame_.Create(
            {.parent = &owner, .title = title, .rect = MoveOntoScreen(onScreen), .style = WS_POPUP | WS_CAPTION}))
        return false;
    if (CWnd::Create({.parent = &frame_, .id = id, .rect = frame_.GetClientRect(), .style = WS_CHILD | WS_VISIBLE}))
        return true;
    // Leaves no empty frame behind when the bar itself can't be made.
    frame_.DestroyWindow();
    return false;
}

void CFloatDialogBar::MoveBar(CPoint onScreen)
{
    frame_.MoveWindow(MoveOntoScreen(frame_.GetClientRect().Offset(onScreen)));
}

void CFloatDialogBar::SetFloatingSize(CSize size)
{
    frame_.MoveWindow(CRect{0, 0, size.cx, size.cy}.Offset(frame_.ClientToScreen({})));
}
