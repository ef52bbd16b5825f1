// A pane and the tools that work on its chart.
#include "panes/PaneWnd.h"

#include "panes/Tool.h"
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

// Keys work on a tool's place, and while he draws letters choose the price to which it snaps. Otherwise he types a
// symbol, and goes on to the next place.
bool CPaneWnd::WantsKeyMessage(const Msg& msg) const
{
    const CToolWnd* const chart = GetToolWindow();
    const CToolMgr* const tools = chart ? chart->GetToolMgr() : nullptr;
    const CTool* const tool = tools ? tools->GetActiveTool() : nullptr;
    if (!tool || (tool->GetKind() == kPointerTool && !chart->IsToolDragging())) return false;
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    const auto* const typed = msg.Get(WM_CHAR);
    if (!pressed && !typed) return msg.Get(WM_KEYUP) != nullptr;
    if (chart->IsToolDragging()) return true;
    if (typed) return std::get<CString>(*typed) == " " || tool->WantsText(std::get<CString>(*typed));
    const int code = std::get<Key>(*pressed).code;
    return code != VK_TAB && code != VK_SLASH;
}
