/*
 * Keeps a cross-hair on a bar and the inspector bar filled with that bar's values. Mouse and keys
 * both end in MoveTo, which stores the place as an anchor and a sub-chart name. Locate turns these
 * back into a bar whenever one is needed, so no bar index is kept that new data could make stale.
 * ShowInspectInfo is also called on painting and on refresh, and hides the bar when there is
 * nothing to show.
 */
#include "chart/tools/InspectorTool.h"

#include "bars/InspectBar.h"
#include "frame/MainFrame.h"
#include "model/Page.h"
#include "panes/PaneFrame.h"
#include "panes/ToolMgr.h"
#include "resources/colors/Schemes.h"
#include "ui/DC.h"

bool CInspectorTool::CanHoverInspect(const CToolPaneBase& chart)
{
    const CPaneWnd* const pane = chart.GetParentWnd();
    const PageData* const page = pane && pane->GetPaneFrame() ? pane->GetPaneFrame()->GetPageData() : nullptr;
    return page && page->showCrossLine && chart.CanInspect();
}

int CInspectorTool::GetSubChart(const CWnd& window) const
{
    const auto& chart = dynamic_cast<const CToolPaneBase&>(window);
    // A name that is empty, unknown, or of a sub-chart without info gives no sub-chart, and then
    // Locate finds no bar.
    const int own = subChart_.empty() ? kNoSubChart : chart.FindSubChart(subChart_);
    return own != kNoSubChart && chart.GetSubChartInfo(own) ? own : kNoSubChart;
}

std::optional<SubChartPoint> CInspectorTool::Locate(const CToolPaneBase& chart) const
{
    const int subChart = anchor_ ? chart.GetToolSubChart() : kNoSubChart;
    const auto bar = subChart == kNoSubChart ? std::nullopt : chart.FindAnchorBar(subChart, *anchor_);
    return bar ? std::optional(SubChartPoint{subChart, *bar}) : std::nullopt;
}

bool CInspectorTool::MoveTo(CToolPaneBase& chart, const std::optional<SubChartPoint>& to)
{
    // Without a point the hair stays where it was, as when a drag passes over a place that has
    // none.
    if (!to) return false;
    GetToolMgr().ActivatePane(chart);
    // Both fields have to be set before ShowInspectInfo, which finds the bar anew from them.
    anchor_ = StoreAnchor(chart, to->point);
    subChart_ = chart.GetSubChartName(to->subChart);
    chart.UpdateAtLatest(*to);
    ShowInspectInfo(chart);
    return true;
}

void CInspectorTool::NotifyValue(CWnd& window, const ChartToolRef& at)
{
    CToolPaneBase& chart = AsChart(window);
    // Just the anchor is taken over; the sub-chart stays the one this tool had.
    anchor_ = at;
    ShowFeedback(chart);
    ShowInspectInfo(chart);
}

ToolAnswer CInspectorTool::OnChartMouse(CToolPaneBase& chart, Mouse what, Keys keys, CPoint at)
{
    if (chart.IsToolDragging()) {
        // Nearest lets a drag go on outside the sub-charts. The release moves the hair once more
        // before it ends the drag.
        MoveTo(chart, PositionAnchor(chart, at, chart.HitSubChart(at, CToolPaneBase::Hit::Nearest)));
        return what == Mouse::Release ? ToolAnswer::EndsDrag : ToolAnswer::Taken;
    }
    if (what == Mouse::Press && MoveTo(chart, PositionAnchor(chart, at))) return ToolAnswer::BeginsDrag;
    // Hovering moves the hair without a button, with Shift or where the page shows its cross line.
    // The move is still reported as not taken.
    if (what == Mouse::Move && (keys.shift || CanHoverInspect(chart))) MoveTo(chart, PositionAnchor(chart, at));
    return ToolAnswer::NotTaken;
}

ToolAnswer CInspectorTool::OnChartKey(CToolPaneBase& chart, const Key& key)
{
    const auto from = Locate(chart);
    return from && MoveTo(chart, MoveByKey(chart, *from, key)) ? ToolAnswer::Taken : ToolAnswer::NotTaken;
}

void CInspectorTool::OnLeave()
{
    // With the anchor gone Locate finds nothing, so a later refresh hides the bar again instead of
    // filling it.
    anchor_.reset();
    subChart_.clear();
    HideInspectInfo();
}

CBaseTool::Feedback CInspectorTool::GetFeedback(const CToolPaneBase& chart) const
{
    return {.cursor = Locate(chart), .hairColor = color::InspectorHair};
}

// A chart paints when its data change, and so may the values of the bar.
void CInspectorTool::DrawTracking(CWnd& chart, CDC& dc)
{
    CBaseTool::DrawTracking(chart, dc);
    if (!dc.IsPrinting()) ShowInspectInfo(AsChart(chart));
}

// Values of a bar that is gone, or of another symbol, must not stay on the screen.
void CInspectorTool::ShowInspectInfo(CToolPaneBase& chart) const
{
    CMainFrame* const frame = GetOwnerFrame(chart);
    const auto at = Locate(chart);
    // Tested in this order because the chart's extent may be asked for only once a bar is located.
    // No permission and no rows end alike, in a hidden bar.
    const bool mayShow = frame && at && chart.AllowsPlacement() && chart.IsWindowVisible();
    std::vector<InspectRow> rows = mayShow ? chart.GetToolExtent(at->subChart, at->point) : std::vector<InspectRow>();
    if (rows.empty()) return HideInspectInfo();
    // A bar without a place on the screen still has values, which are shown with the point (0, 0).
    const CPoint point = chart.ChartPointToPoint(at->subChart, at->point).value_or(CPoint{});
    frame->GetInspectBar().ShowRows(chart, at->subChart, chart.GetChartRect(), point, std::move(rows));
}

void CInspectorTool::HideInspectInfo() const
{
    // The cast gives null for no frame or another kind of frame, and then there is nothing to
    // hide.
    if (auto* const frame = dynamic_cast<CMainFrame*>(GetToolMgr().GetMainFrame())) frame->HideInspectBar();
}
