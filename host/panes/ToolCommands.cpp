/*
 * Offers the drawing tools as commands for the current tool pane. GetCommandFace first checks that
 * the tools exist, and only then are the conditions set in the constructor asked, so these use the
 * pane and its manager without testing them. Selecting works on the manager, the chart and the
 * pane together.
 */
#include "panes/ToolCommands.h"

#include "bars/BarCommands.h"
#include "model/PaneDescriptor.h"
#include "panes/PaneWnd.h"
#include "panes/ToolMgr.h"
#include "panes/ToolWnd.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Tools.h"

CToolCommands::CToolCommands()
{
    using Me = CToolCommands;
    On(cmd::DrawingTools, &Me::SelectTool).When(&Me::CanUseTool).Checked(&Me::IsActiveTool);
    On(kToolGroups, &Me::SelectToolOfGroup).When(&Me::CanUseGroup).Checked(&Me::IsActiveGroup);
    On(cmd::DeleteDrawings, &Me::DeleteDrawings).When(&Me::HasDrawings);
}

CommandFace CToolCommands::GetCommandFace(CommandId id)
{
    return HasToolFor(id) ? CCmdTarget::GetCommandFace(id) : CommandFace{};
}

CToolMgr* CToolCommands::GetToolMgr() const { return GetToolPane() ? GetToolPane()->GetToolMgr() : nullptr; }

// Whether the program has what the command needs. True for all commands that need no tool.
bool CToolCommands::HasToolFor(CommandId id) const
{
    const bool isOfTool = id.value >= cmd::DrawingTools.first && id.value <= cmd::DrawingTools.last;
    const bool isOfGroup = id.value >= kToolGroups.first && id.value <= kToolGroups.last;
    // Needs the period report as well, whatever tools there are.
    if (id.value == cmd::TimeSection.value && !GetPeriodReport()) return false;
    const bool needsTool =
        isOfTool || isOfGroup || id.value == cmd::DeleteDrawings.value || id.value == cmd::AlwaysShowCross.value;
    // The pointer tool stands for the whole set: without it no tool command is offered.
    return !needsTool || (GetToolMgr() && GetToolMgr()->GetTool(kPointerTool));
}

bool CToolCommands::CanUseTool(int kind) const
{
    const CToolWnd* const chart = GetToolPane()->GetToolWindow();
    return chart && chart->IsToolUsable(kind);
}

bool CToolCommands::IsActiveTool(int kind) const { return GetToolMgr()->GetActiveToolKind() == kind; }

// The active one is switched off.
void CToolCommands::SelectTool(int kind)
{
    CPaneWnd& pane = *GetToolPane();
    CToolMgr& tools = *GetToolMgr();
    CToolWnd& chart = *pane.GetToolWindow();
    tools.TrackActivePane();
    // Has to be asked before CancelToolMode, which ends the active tool; afterwards a second click
    // could not be told from a first.
    const bool wasActive = IsActiveTool(kind);
    pane.CancelToolMode();
    // For the pointer, cancelling the others is all there is to do.
    if (wasActive || kind == kPointerTool) return;

    tools.SetActiveTool(kind);
    chart.ActivateToolPane(true);
    chart.OnToolSelected();
    pane.SetFocus();
    if (kind == kInspectorTool) SendMessage(pane.GetSafeHwnd(), WM_TOOLKIND(kind, true));
}

int CToolCommands::GetToolOfGroup(int group) const
{
    // The group shows the icon of one of its tools; the distance of that command from the first is
    // the kind, so first + 3 gives 3.
    return GetToolSplitIcon(*GetToolMgr(), {kToolGroups.first + group}).value - cmd::DrawingTools.first;
}

bool CToolCommands::HasDrawings() const
{
    CToolWnd* const chart = GetToolPane()->GetToolWindow();
    // The chart decides, as it also carries out the deletion.
    return chart && chart->GetCommandFace(cmd::DeleteDrawings).IsEnabled();
}

void CToolCommands::DeleteDrawings() { GetToolPane()->GetToolWindow()->ExecuteCommand(cmd::DeleteDrawings); }
