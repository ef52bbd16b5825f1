/*
 * Docks a summary above a chart, with the analysis to their right, and carries a change of legs,
 * range or price through them. Recalculate takes the range from the summary, lets the analysis
 * work with it and fills the summary from the resulting model, so its two steps cannot be swapped.
 * The panes are docked by the first OnSize that has room, since their sizes derive from the
 * window.
 */
#include "trade/strategies/analysis/StrategyPanes.h"

namespace
{
enum Pane { Summary = 1, Analysis, Chart };
constexpr unsigned kFixed =
    CXTPDockingPane::NoClose | CXTPDockingPane::NoHide | CXTPDockingPane::NoFloat | CXTPDockingPane::NoCaption;
} // namespace

CStrategyPanes::CStrategyPanes()
{
    On(WM_RANGESCHANGED, &CStrategyPanes::Recalculate);
    On(WM_DOCKINGLAYOUT, &CStrategyPanes::Relayout);
}

CStrategyPanes::~CStrategyPanes() { DestroyWindow(); }

bool CStrategyPanes::OnCreate()
{
    return summary_.CreateModeless() && analysis_.CreateModeless() &&
           chart_.Create({.parent = this, .style = WS_CHILD | WS_VISIBLE}) && docking_.InstallDockingPanes(*this);
}

// The key figures are all in sight where there is room. Both sides keep their shares of the width.
void CStrategyPanes::OnSize(CSize size)
{
    if (size.cx <= 0 || size.cy <= 0 || !docking_.GetSafeHwnd()) return;
    // Of 500 pixels the summary gets at most 300; the chart below takes the rest.
    const int height = std::min(summary_.GetHeight(), size.cy * 3 / 5);
    if (!summaryPane_) {
        const auto create = [this](Pane id, CSize first, DockSide side, CXTPDockingPane* neighbour, CWnd& content) {
            CXTPDockingPane& pane = docking_.CreatePane(id, first, side, neighbour);
            pane.SetOptions(kFixed);
            pane.Attach(content);
            return &pane;
        };
        const int half = size.cx / 2;
        CXTPDockingPane* const analysis = create(Analysis, {half, size.cy}, DockSide::Right, nullptr, analysis_);
        CXTPDockingPane* const chart = create(Chart, {half, size.cy - height}, DockSide::Left, analysis, chart_);
        summaryPane_ = create(Summary, {half, height}, DockSide::Top, chart, summary_);
        width_ = size.cx;
        docking_.HideClient(true);
    }
    const int chartWidth = chart_.GetClientRect().Width();
    // A chart 400 wide in a window of 1000 becomes 480 when that grows to 1200. Right after the
    // first layout both widths are equal, so nothing is scaled.
    if (const int former = std::exchange(width_, size.cx); former != size.cx && chartWidth > 0)
        docking_.SetPaneSize(*docking_.FindPane(Chart), {chartWidth * size.cx / former, size.cy - height});
    constexpr int kAnyWidth = 32'000;
    // Least and greatest height are the same, which pins the height while the width stays free.
    if (std::exchange(summaryHeight_, height) != height) summaryPane_->SetTrackSizes({1, height}, {kAnyWidth, height});
    docking_.RecalcLayout(GetClientRect());
}

void CStrategyPanes::SetLegs(const OrderArray& orders)
{
    analysis_.SetLegs(orders);
    Recalculate();
}

// Living prices come by the dozen.
void CStrategyPanes::OnPriceChanged()
{
    constexpr int kCalm = 500;
    // A running timer is left alone; restarting it would delay the figures as long as prices keep
    // coming.
    if (IsWindowVisible() && !recalculation_.IsRunning()) recalculation_.StartOnce(kCalm);
}

void CStrategyPanes::Recalculate()
{
    analysis_.Recalculate(summary_.GetRanges());
    summary_.FillSummary(analysis_.GetModel());
}
