// A pane and the tools that work on its chart.
#include "panes/PaneWnd.h"

#include "panes/ToolMgr.h"
#include "panes/ToolWnd.h"

// The chosen tool goes along to the next chart, as long as it can work there.
void CPaneWnd::ShowToolWindow(bool show)
{
    CToolMgr* const tools = GetToolMgr();
    CToolWnd* const chart = GetToolWindow();
    if (!tools) return;
    if (!show) return chart ? chart->ActivateToolPane(false) : void();

    if (!chart || !chart->IsToolUsable(tools->GetActiveToolKind())) CancelToolMode();
    if (chart) chart->ActivateToolPane(true);
    if (tools->GetActiveToolKind() == kInspectorTool) SendMessage(GetSafeHwnd(), WM_TOOLKIND(kInspectorTool, true));
}

bool CPaneWnd::CancelToolMode()
{
    CToolMgr* const tools = GetToolMgr();
    const int kind = tools ? tools->GetActiveToolKind() : kPointerTool;
    if (kind == kPointerTool) return false;
    tools->SetActiveTool(kPointerTool);
    SendMessage(GetSafeHwnd(), WM_TOOLKIND(kind, false));
    return true;
}

// Letters choose the price to which a tool snaps.
bool CPaneWnd::WantsKeyMessage(const Msg& msg) const
{
    const CToolWnd* const chart = GetToolWindow();
    const CToolMgr* const tools = chart ? chart->GetToolMgr() : nullptr;
    if (!tools || (tools->GetActiveToolKind() == kPointerTool && !chart->IsToolDragging())) return false;
    return msg.Get(WM_KEYDOWN) || msg.Get(WM_KEYUP) || msg.Get(WM_CHAR);
}
