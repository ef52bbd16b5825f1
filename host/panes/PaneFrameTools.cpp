// The commands that choose a tool for the chart of a place.
#include "panes/PaneFrameCommands.h"

#include "bars/BarCommands.h"
#include "model/Page.h"
#include "panes/ToolMgr.h"
#include "panes/ToolWnd.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Tools.h"

namespace
{
using Me = CPaneFrameCommands;
}

// Most of these handlers use the current pane and its CToolMgr without a check, so both must exist
// when a command is queried or run. HasToolFor tells whether the manager is there.
void CPaneFrameCommands::HandleTools()
{
    On(cmd::DrawingTools, &Me::SelectTool).When(&Me::CanUseTool).Checked(&Me::IsActiveTool);
    On(kToolGroups, &Me::SelectToolOfGroup).When(&Me::CanUseGroup).Checked(&Me::IsActiveGroup);
    On(cmd::DeleteDrawings, &Me::DeleteDrawings).When(&Me::HasDrawings);
    On(cmd::AlwaysShowCross, &Me::ToggleCrossLine).Checked([this] {
        return frame_.GetPageData() && frame_.GetPageData()->showCrossLine;
    });
}

CToolMgr* CPaneFrameCommands::GetToolMgr() const
{
    CPaneWnd* const pane = frame_.GetCurrentPaneWnd();
    return pane ? pane->GetToolMgr() : nullptr;
}

// Whether the program has what the command needs. True for all commands that need no tool.
bool CPaneFrameCommands::HasToolFor(CommandId id) const
{
    // Both ends of a range belong to it.
    const bool isOfTool = id.value >= cmd::DrawingTools.first && id.value <= cmd::DrawingTools.last;
    const bool isOfGroup = id.value >= kToolGroups.first && id.value <= kToolGroups.last;
    // This command depends on the period report alone; when there is one, it passes the test below
    // as needing no tool.
    if (id.value == cmd::TimeSection.value && !GetPeriodReport()) return false;
    const bool needsTool =
        isOfTool || isOfGroup || id.value == cmd::DeleteDrawings.value || id.value == cmd::AlwaysShowCross.value;
    return !needsTool || (GetToolMgr() && GetToolMgr()->GetTool(kPointerTool));
}

// A pane without a tool window can use no tool, which disables the command before SelectTool
// relies on that window.
bool CPaneFrameCommands::CanUseTool(int kind) const
{
    const CToolWnd* const chart = frame_.GetCurrentPaneWnd()->GetToolWindow();
    return chart && chart->IsToolUsable(kind);
}

bool CPaneFrameCommands::IsActiveTool(int kind) const { return GetToolMgr()->GetActiveToolKind() == kind; }

// The active one is switched off.
void CPaneFrameCommands::SelectTool(int kind)
{
    CPaneWnd& pane = *frame_.GetCurrentPaneWnd();
    CToolMgr& tools = *GetToolMgr();
    CToolWnd& chart = *pane.GetToolWindow();
    tools.TrackActivePane();
    // Read before CancelToolMode, which may change the answer. Choosing the active tool again, or
    // the pointer, ends with the cancelling.
    const bool wasActive = IsActiveTool(kind);
    pane.CancelToolMode();
    if (wasActive || kind == kPointerTool) return;

    tools.SetActiveTool(kind);
    chart.ActivateToolPane(true);
    chart.OnToolSelected();
    frame_.SetFocus();
    if (kind == kInspectorTool) SendMessage(pane.GetSafeHwnd(), WM_TOOLKIND(kind, true));
}

int CPaneFrameCommands::GetToolOfGroup(int group) const
{
    // Groups count from the start of their command range, tools from the start of theirs: group 2
    // asks for the command kToolGroups.first + 2, and the answer is turned into the kind that
    // SelectTool takes.
    return GetToolSplitIcon(*GetToolMgr(), {kToolGroups.first + group}).value - cmd::DrawingTools.first;
}

bool CPaneFrameCommands::HasDrawings() const
{
    // A pane without a tool window reports no drawings, even if its tab has some stored.
    return frame_.GetCurrentPaneWnd()->GetToolWindow() &&
           !frame_.GetCurrentPaneDescriptor()->toolData.GetItems().empty();
}

void CPaneFrameCommands::DeleteDrawings()
{
    CToolData& drawings = frame_.GetCurrentPaneDescriptor()->toolData;
    drawings.SetItems({});
    frame_.SetPageModified(PageChange::Content);
    // Sent after the tab's data has been emptied, so a window that reads it on this message finds
    // nothing left.
    SendMessageToDescendants(frame_.GetCurrentPaneWnd()->GetSafeHwnd(), WM_TOOLDATACHANGED(drawings.GetSymbol(), {}));
}

// Flips the flag that the check mark in HandleTools reads; without a page there is nothing to
// flip.
void CPaneFrameCommands::ToggleCrossLine()
{
    PageData* const page = frame_.GetPageData();
    if (!page) return;
    page->showCrossLine = !page->showCrossLine;
    frame_.SetPageModified(PageChange::Content);
}
