/*
 * Ties a chart to the tool manager of its main window, which is looked up for each call and may be
 * null; then the calls to it are left out.
 */
#include "panes/ToolWnd.h"

#include "frame/MainFrame.h"
#include "panes/ToolMgr.h"

CToolMgr* CToolWnd::GetToolMgr() const
{
    CMainFrame* const main = GetParent() ? GetOwnerFrame(*GetParent()) : nullptr;
    return main ? &main->GetToolMgr() : nullptr;
}

void CToolWnd::SetToolDragging(bool dragging)
{
    // The flag changes first, because releasing the capture sends a message to the window at once,
    // whose handler should see the new state.
    isToolDragging_ = dragging;
    if (dragging && !HasCapture()) SetCapture();
    if (!dragging && HasCapture()) ReleaseCapture();
}

bool CToolWnd::IsDrawingOn()
{
    const CToolMgr* const tools = GetToolMgr();
    return tools && tools->IsDrawingOn(*this);
}

void CToolWnd::BindTool()
{
    if (CToolMgr* const tools = GetToolMgr()) tools->BindPane(*this);
}

// The tool may be busy on another chart, which is none of this one's business.
void CToolWnd::CancelToolAction()
{
    CToolMgr* const tools = GetToolMgr();
    // This comes before the capture is released, since ReleasePane ends a drag only while the
    // chart holds the mouse.
    if (tools && tools->GetPane() == this) tools->ReleasePane(*this);
    if (isToolDragging_) SetToolDragging(false);
}

void CToolWnd::ActivateToolPane(bool active)
{
    if (!active) return CancelToolAction();
    if (CToolMgr* const tools = GetToolMgr()) tools->ActivatePane(*this);
}
