/*
 * Keeps the tools in a map by kind and looks the active one up anew for each call, so input for a
 * kind that has no tool falls through. BindPane, ActivatePane and DeactivatePane set and clear the
 * one chart in chart_, and drop the tool's anchors each time they do, so that no drawing mixes
 * points of two charts. Mouse messages pass through DispatchMouse, which lends the tool the held
 * snap key for the length of one message. The tool table and the report function belong to the
 * whole program, not to a manager.
 */
#include "panes/ToolMgr.h"

#include "frame/ActivePane.h"
#include "frame/MainFrame.h"
#include "panes/PaneWnd.h"
#include "panes/ToolWnd.h"
#include "ui/Around.h"
#include "ui/HeldKeys.h"

namespace
{
// Only a view: the array behind it must outlive each use of it. As both variables are initialized
// at compile time, even a constructor of a static object elsewhere may set them.
constinit std::span<const ToolEntry> toolTable;
constinit PeriodReport periodReport = nullptr;

// Of several that are held, the first counts.
constexpr int kSnapKeys[] = {
    'A', VK_NUMPAD0 + 1, 'L', VK_PRIOR, 'Z', VK_F1 + 10, VK_NEXT, 'S', VK_F1 + 3, 'K', VK_ADD, 'X', VK_F1 + 8};

bool PlacesAnchor(const Msg& msg)
{
    return msg.Get(WM_LBUTTONDOWN) || msg.Get(WM_LBUTTONUP) || msg.Get(WM_RBUTTONDOWN);
}
} // namespace

void SetToolTable(std::span<const ToolEntry> table) { toolTable = table; }

std::span<const ToolEntry> GetToolTable() { return toolTable; }

void SetPeriodReport(PeriodReport show) { periodReport = show; }

PeriodReport GetPeriodReport() { return periodReport; }

CToolMgr::CToolMgr() = default;

CToolMgr::~CToolMgr() = default;

bool CToolMgr::CreateTools(CWnd& mainFrame, std::span<const ToolEntry> table)
{
    mainFrame_ = &mainFrame;
    for (const ToolEntry& entry : table) {
        std::unique_ptr<CTool> tool = entry.make();
        // Set before the tool goes into the map and before Reset runs, so that a tool can reach
        // its manager from there on.
        tool->manager_ = this;
        tools_[entry.kind] = std::move(tool);
    }
    // Runs only after all tools are in the map. It stops at the first Reset that fails, and the
    // tools stay in the map even then.
    return std::ranges::all_of(tools_, [](const auto& entry) { return entry.second->Reset(); });
}

CTool* CToolMgr::GetTool(int kind) const
{
    const auto found = tools_.find(kind);
    return found == tools_.end() ? nullptr : found->second.get();
}

// A class of tools may stand in the table under a second kind.
int CToolMgr::GetActiveToolKind() const { return GetActiveTool() ? GetActiveTool()->GetKind() : kPointerTool; }

void CToolMgr::SetActiveTool(int kind)
{
    // Choosing the active kind again changes nothing, not even the list of recent ones.
    if (kind == activeKind_) return;
    // The former tool is switched off while activeKind_ still names it, and the new one is
    // switched on after the change, so each finds itself active during its call.
    if (CTool* const former = GetActiveTool()) former->Activate(false);
    activeKind_ = kind;
    // Taking the kind out first keeps each kind in the list once: with 5, 2 in it, choosing 2
    // gives 2, 5.
    std::erase(recent_, kind);
    recent_.insert(recent_.begin(), kind);
    if (CTool* const tool = GetActiveTool()) tool->Activate(true);
}

void CToolMgr::BindPane(CWnd& chart)
{
    CTool* const tool = GetActiveTool();
    if (!tool || !chart.GetSafeHwnd()) return;
    tool->BindPane(chart, true);
    // A chart that is bound already keeps its place and its anchors. Without this, the second
    // press of a drawing would lose the first point.
    if (chart_) return;
    tool->ResetAnchors();
    chart_ = &chart;
}

void CToolMgr::ActivatePane(CWnd& chart)
{
    CTool* const tool = GetActiveTool();
    if (!tool || !chart.GetSafeHwnd() || GetPane() == &chart) return;
    // The former chart must be let go while chart_ still points to it. The anchors that it leaves
    // behind mean nothing on the new one.
    if (chart_) DeactivatePane(*chart_);
    tool->ResetAnchors();
    chart_ = &chart;
    tool->BindPane(chart, true);
}

void CToolMgr::DeactivatePane(CWnd& chart)
{
    CTool* const tool = GetActiveTool();
    if (!tool || !chart.GetSafeHwnd()) return;
    tool->BindPane(chart, false);
    chart_ = nullptr;
    tool->ResetAnchors();
}

void CToolMgr::ReleasePane(CWnd& chart)
{
    DeactivatePane(chart);
    CTool* const tool = GetActiveTool();
    // DeactivatePane does not touch the capture, so a chart that still holds the mouse is
    // recognized here.
    if (tool && chart.HasCapture()) tool->EndDrag();
}

void CToolMgr::TrackActivePane()
{
    auto* const frame = dynamic_cast<CMainFrame*>(GetMainFrame());
    CPaneWnd* const pane = frame ? GetActivePaneWnd(*frame) : nullptr;
    const HWND window = pane ? pane->GetSafeHwnd() : HWND{};
    if (std::exchange(activePane_, window) == window) return;
    // The chart leads back to ReleasePane here, so the tool lets go of it before another pane
    // shows its tool window.
    if (auto* const chart = dynamic_cast<CToolWnd*>(GetPane())) chart->CancelToolAction();
    if (frame) frame->CloseInspectors(window);
    if (pane) pane->ShowToolWindow(true);
    else SetActiveTool(kPointerTool);
}

bool CToolMgr::IsDrawingOn(CWnd& chart) const
{
    const CPaneWnd* const pane = FindAround<CPaneWnd>(&chart);
    // A chart that lies in no pane counts as being in the active one.
    return GetActiveTool() && GetPane() == &chart && (!pane || pane->IsActivePane());
}

int CToolMgr::GetToolSubChart(const CWnd& chart) const
{
    return GetActiveTool() ? GetActiveTool()->GetSubChart(chart) : -1;
}

int CToolMgr::FindHeldSnapKey() const
{
    // With L and Z held, the result is L, which stands earlier in the table. 0 means that none is
    // held.
    const auto* const held = std::ranges::find_if(kSnapKeys, IsKeyHeld);
    return held == std::end(kSnapKeys) ? 0 : *held;
}

// A tool may open a dialog, under which the chart ends.
ToolAnswer CToolMgr::DispatchMouse(CWnd& chart, const Msg& msg)
{
    CTool* const tool = GetActiveTool();
    if (!tool) return ToolAnswer::NotTaken;
    const WndPtr<CWnd> living(&chart);
    // Moves of the mouse get 0, and the key is cleared after the call, so a key that was held once
    // has no effect on later messages.
    tool->heldKey_ = PlacesAnchor(msg) ? FindHeldSnapKey() : 0;
    const ToolAnswer answer = tool->OnMouse(chart, msg);
    tool->heldKey_ = 0;
    // The chart is touched again only if it still exists. During a drag, while it has the capture,
    // the cursor stays as the tool left it.
    if (living && !chart.HasCapture()) tool->SetToolCursor(chart);
    return answer;
}

ToolAnswer CToolMgr::DispatchKey(CWnd& chart, const Msg& msg)
{
    return GetActiveTool() ? GetActiveTool()->OnKey(chart, msg) : ToolAnswer::NotTaken;
}

bool CToolMgr::SetToolCursor(CWnd& chart) { return GetActiveTool() && GetActiveTool()->SetToolCursor(chart); }

void CToolMgr::CancelAction(CWnd& chart)
{
    if (CTool* const tool = GetActiveTool()) tool->CancelAction(chart);
}

void CToolMgr::StopTool(CWnd& chart)
{
    if (CTool* const tool = GetActiveTool()) tool->Stop(chart);
}

void CToolMgr::DrawActiveTool(CWnd& chart, CDC& dc)
{
    if (CTool* const tool = GetActiveTool()) tool->DrawTracking(chart, dc);
}

void CToolMgr::DrawItem(int kind, CWnd& chart, CDC& dc, const ToolDataItem* item, int subChart)
{
    // The tool is found by the kind of the drawing, not by the active one, so drawings stay
    // visible whichever tool is chosen.
    if (CTool* const tool = GetTool(kind)) tool->DrawItem(chart, dc, item, subChart);
}
