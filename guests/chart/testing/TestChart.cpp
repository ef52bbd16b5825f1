/*
 * Makes up prices and volumes from formulas, paints them in two panes and converts between pixels,
 * bars and dates for the tools. A mouse position goes through PointToChartPoint and AnchorOfBar to
 * GetBar; a stored anchor reaches the same place through FindAnchorBar, and ChartPointToPoint
 * leads back to pixels. Conversions and painting share view_ and the fixed scales of GetScale, so
 * a bar is found where it is drawn. Nothing is random, which lets tests expect exact prices, dates
 * and pixels.
 */
#include "chart/testing/TestChart.h"

#include "draw/ColorSet.h"
#include "panes/OwnerColors.h"
#include "testing/TestPane.h"
#include "ui/DC.h"

#include <cmath>

namespace
{
constexpr int kAxisWidth = 60;
constexpr int kAxisHeight = 20;
constexpr int kFirstDate = 20260101;
constexpr int kDaysOfMonth = 28;

// The remainder is taken before the sum, so volumes lie between 2000 and 8999 and fit the scale up
// to 10000; index 1 gives 2919.
int GetVolume(int index) { return 2000 + index * 7919 % 7000; }
} // namespace

CTestChart& CTestChart::CreateIn(CTestPaneWnd& pane)
{
    auto made = std::make_unique<CTestChart>();
    made->Create({.parent = &pane, .rect = pane.GetClientRect(), .style = WS_CHILD | WS_VISIBLE, .doubleClicks = true});
    CTestChart& chart = GiveToWindow(std::move(made));
    pane.chart = &chart;
    // The lambda refers to the chart and the pane themselves, not to locals of this function, so
    // it must not run once either is gone. The call after it passes on the symbol that the pane
    // has already.
    pane.onSymbol = [&] { chart.SetToolDataSymbol(pane.GetSymbolId()); };
    pane.onSymbol();
    return chart;
}

void CTestChart::SetView(const View& view)
{
    view_ = view;
    Invalidate();
}

// The open is the close of the bar before. Months have 28 days here: bar 220 is 7 months and 24
// days after the first, 20260825, and bar 299 is 20261120, still in the same year.
ChartPoint CTestChart::GetBar(int index)
{
    const auto price = [](int at) { return 10000 + int(600 * std::sin(at / 11.0) + 150 * std::sin(at * 1.7)); };
    const int open = price(index - 1);
    const int close = price(index);
    return {.bar = index,
            .price = double(close),
            .date = kFirstDate + index / kDaysOfMonth * 100 + index % kDaysOfMonth,
            .open = open,
            .high = std::max(open, close) + 60,
            .low = std::min(open, close) - 45,
            .close = close};
}

std::optional<SubChartInfo> CTestChart::GetSubChartInfo(int subChart) const
{
    // Of 400 pixels above the date axis, prices get 0 to 320 and volumes 320 to 400.
    CRect rect{0, 0, GetClientRect().right - kAxisWidth, GetClientRect().bottom - kAxisHeight};
    if (subChart != 0 && subChart != 1) return {};
    (subChart == 0 ? rect.bottom : rect.top) = rect.bottom * 4 / 5;
    return SubChartInfo{rect, rect, view_.frequency};
}

CRect CTestChart::GetDateAxisRect() const
{
    const CRect all = GetClientRect();
    return {0, all.bottom - kAxisHeight, all.right - kAxisWidth, all.bottom};
}

ValueScale CTestChart::GetScale(int subChart) const
{
    // Needs 0 or 1, for which GetSubChartInfo has an answer.
    const CRect plot = GetSubChartInfo(subChart)->plot;
    return subChart == 0 ? ValueScale{8500, 11500, plot.top, plot.bottom} : ValueScale{0, 10000, plot.top, plot.bottom};
}

std::optional<ChartPoint> CTestChart::AnchorOfBar(int subChart, int bar) const
{
    // Callers count bars from the left edge of the view, GetBar from the first of all: with
    // firstBar 200, bar 20 is index 220. Bars left of the view have negative numbers and are still
    // found.
    const int index = view_.firstBar + bar;
    if (index < 0 || index >= kBarCount) return {};
    ChartPoint point = GetBar(index);
    point.bar = bar;
    if (subChart == 1) point.price = GetVolume(index);
    return point;
}

std::optional<ChartPoint> CTestChart::PointToChartPoint(int subChart, CPoint at) const
{
    // The clamp, 0 to 99 when firstBar is 200, is why the point can be used below without a test.
    // It relies on a firstBar from 0 to 299.
    auto point = AnchorOfBar(subChart, std::clamp(at.x / view_.barWidth, 0, kBarCount - 1 - view_.firstBar));
    point->price = GetScale(subChart).ToValue(at.y);
    return point;
}

std::optional<CPoint> CTestChart::ChartPointToPoint(int subChart, const ChartPoint& point) const
{
    return CPoint{point.bar * view_.barWidth + view_.barWidth / 2, GetScale(subChart).ToY(point.price)};
}

std::optional<ChartPoint> CTestChart::FindAnchorBar(int subChart, const ChartToolRef& anchor) const
{
    if (anchor.date < kFirstDate) return {};
    // 20260825 is 724 above the first date: 7 months of 28 bars and 24 more make index 220.
    const int days = anchor.date - kFirstDate;
    auto point = AnchorOfBar(subChart, days / 100 * kDaysOfMonth + days % 100 - view_.firstBar);
    if (point) point->price = anchor.price;
    return point;
}

std::vector<InspectRow> CTestChart::GetToolExtent(int, const ChartPoint& point) const
{
    const CColorSet& colors = GetOwnerColorSet(*this);
    const bool rose = point.close > point.open;
    const COLORREF plain = colors.GetColor(color::Text);
    return {{"时间", Format("%d", point.date), plain},
            {"开", FormatValue(0, point.open), plain},
            {"高", FormatValue(0, point.high), plain},
            {"低", FormatValue(0, point.low), plain},
            {"收",
             FormatValue(0, point.close),
             colors.GetColor(rose ? color::Rise : color::Fall),
             rose ? InspectRow::Mark::Up : InspectRow::Mark::Down}};
}

void CTestChart::DrawBars(CDC& dc, int subChart) const
{
    const CColorSet& colors = GetOwnerColorSet(*this);
    const CRect plot = GetSubChartInfo(subChart)->plot;
    const ValueScale scale = GetScale(subChart);
    dc.FrameRect(plot, {colors.GetColor(color::GridLine)});
    for (int bar = 0; (bar + 1) * view_.barWidth <= plot.right && AnchorOfBar(subChart, bar); ++bar) {
        const ChartPoint point = *AnchorOfBar(subChart, bar);
        const CPoint at = *ChartPointToPoint(subChart, point);
        const CBrush ink{colors.GetColor(point.close > point.open ? color::Rise : color::Fall)};
        const auto [top, bottom] = std::minmax({at.y, subChart == 0 ? scale.ToY(point.open) : plot.bottom});
        dc.FillRect({at.x - view_.barWidth / 4, top, at.x + view_.barWidth / 4 + 1, bottom}, ink);
        if (subChart == 0) dc.FillRect({at.x, scale.ToY(point.high), at.x + 1, scale.ToY(point.low)}, ink);
    }
}

void CTestChart::OnPaint()
{
    ++paints_;
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), GetOwnerColorSet(*this).GetColor(color::Ground));
    // DrawToolDataFor comes before the bars, which therefore cover what it paints; the last two
    // calls paint over both panes.
    for (const int subChart : {0, 1}) {
        DrawToolDataFor(dc, subChart);
        DrawBars(dc, subChart);
        UpdateToolData(dc, subChart);
    }
    DrawToolData(dc);
    DrawActiveTool(dc);
}
