// What the drawing tools ask of an O/X chart: bars are its columns, and prices the levels of its boxes.
#include "ta/ox/OXChartWnd.h"

#include "draw/ColorSet.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Kchart.h"

namespace
{
// The time of the point is the column's seq and not a clock time. Together with the date it is the
// key that FindColumn takes, so a tool can find its column after a reload. The index is counted
// from the first visible column.
ChartPoint MakePoint(const COXColumn& column, int index, double price)
{
    return {.bar = index,
            .price = price,
            .date = column.date,
            .time = column.seq,
            .open = column.open,
            .high = column.high,
            .low = column.low,
            .close = column.last};
}
} // namespace

// The other functions for points ask this first. An answer means that at least one column is
// visible, which their clamps and indexes depend on.
std::optional<SubChartInfo> COXChartWnd::GetSubChartInfo(int subChart) const
{
    if (subChart != 0 || grid_.IsTooSmall() || data_.GetVisibleCount() == 0 || analysis_.IsLoading()) return {};
    return {{.chart = grid_.chart, .plot = grid_.chart, .frequency = analysis_.GetFrequency()}};
}

std::optional<ChartPoint> COXChartWnd::PointToChartPoint(int subChart, CPoint at) const
{
    if (!GetSubChartInfo(subChart)) return {};
    // A place beside the columns is taken for the nearest one. With an empty view the upper limit
    // would be -1, below the lower one.
    const int column = std::clamp(grid_.XToColumn(at.x), 0, data_.GetVisibleCount() - 1);
    return MakePoint(data_.GetVisibleColumns()[column], column, grid_.YToLevel(at.y));
}

std::optional<CPoint> COXChartWnd::ChartPointToPoint(int subChart, const ChartPoint& point) const
{
    if (!GetSubChartInfo(subChart)) return {};
    return CPoint{grid_.ColumnToX(point.bar) + grid_.cell / 2, grid_.LevelToY(point.price)};
}

// The anchor is found by date and seq, not by its stored index. A column that is scrolled out on
// the left gets a negative bar, one on the right a bar beyond the visible count. The price remains
// the anchor's own.
std::optional<ChartPoint> COXChartWnd::FindAnchorBar(int subChart, const ChartToolRef& anchor) const
{
    const std::optional<int> column = data_.FindColumn(anchor.date, anchor.time);
    if (!column || !GetSubChartInfo(subChart)) return {};
    return MakePoint(data_.GetColumns()[*column], *column - data_.GetFirstVisible(), anchor.price);
}

std::optional<ChartPoint> COXChartWnd::AnchorOfBar(int subChart, int bar) const
{
    // The bar may lie outside the view, but the column must exist.
    const int index = data_.GetFirstVisible() + bar;
    if (index < 0 || index >= data_.GetCount() || !GetSubChartInfo(subChart)) return {};
    const COXColumn& column = data_.GetColumns()[index];
    return MakePoint(column, bar, column.last);
}

void COXChartWnd::AdjustAnchor(const ChartPoint& point, ChartToolRef& anchor) const
{
    // Points count from the first visible column, anchors from the first of all, so that scrolling
    // does not shift them.
    anchor.bar = data_.GetFirstVisible() + point.bar;
}

// By columns to the end of the next one, or by boxes. At an edge the chart moves under the tool.
std::optional<SubChartPoint> COXChartWnd::NudgeChartPoint(const SubChartPoint& from, int columns, int steps)
{
    if (!GetSubChartInfo(from.subChart)) return {};
    const int index = std::clamp(data_.GetFirstVisible() + from.point.bar + columns, 0, data_.GetCount() - 1);
    const int overLeft = index - data_.GetFirstVisible();
    // With 50 columns in view from index 10, index 60 gives an overLeft of 50 and an overRight of
    // 1, so the chart scrolls by one column. Both are taken before scrolling; since at least one
    // column is visible, no more than one of the two calls is made.
    const int overRight = overLeft - data_.GetVisibleCount() + 1;
    if (overLeft < 0) ScrollBars(overLeft);
    if (overRight > 0) ScrollBars(overRight);

    const COXColumn& column = data_.GetColumns()[index];
    // A sideways move drops the old price and takes the end of the column it reaches. Otherwise a
    // positive step lowers the price by one box.
    const double wanted = columns ? column.GetEnd() : from.point.price - steps * grid_.boxSize;
    // Keeps the level within the range of the grid and above zero, whatever number of steps is
    // asked for.
    const int level = std::clamp(static_cast<int>(wanted), std::max(grid_.bottom, 1), grid_.top);
    if (!grid_.Shows(level)) {
        grid_.ShowLevel(level);
        OnViewChanged();
    }
    // The first visible column is read again here, because the scrolling above may have changed
    // it.
    return SubChartPoint{from.subChart, MakePoint(column, index - data_.GetFirstVisible(), level)};
}

void COXChartWnd::InspectLastColumn()
{
    if (!IsInspecting() || data_.GetVisibleCount() == 0) return;
    const COXColumn& column = data_.GetVisibleColumns().back();
    // The bar is an index among all columns here, as AdjustAnchor makes it, and not a place in the
    // view.
    NotifyToolValue({.date = column.date,
                     .time = column.seq,
                     .price = static_cast<double>(column.GetEnd()),
                     .bar = data_.GetFirstVisible() + data_.GetVisibleCount() - 1});
    // The last column in view is the latest only if none is hidden behind it.
    SetAtLatest(data_.GetNewerCount() == 0);
}

// --- Texts

CString COXChartWnd::FormatValue(int, double value) const { return analysis_.FormatPrice(value * COXChartData::kUnit); }

CString COXChartWnd::FormatChartPoint(int, const ChartPoint& point) const
{
    const auto write = [this](int price) { return FormatValue(0, price); };
    // The date is one number, year first: 20240315 is split into 2024, 3 and 15.
    return Format(text::BarSummary,
                  analysis_.GetKey().GetName(),
                  Format("%02d/%02d/%02d", point.date / 10000, point.date / 100 % 100, point.date % 100),
                  write(point.open),
                  write(point.high),
                  write(point.low),
                  write(point.close));
}

std::vector<InspectRow> COXChartWnd::GetToolExtent(int, const ChartPoint& point) const
{
    const COLORREF ink = GetColors().GetColor(color::Text);
    const std::optional<int> column = data_.FindColumn(point.date, point.time);
    if (!column) return {};
    // The clock time has to come from the column, since the point carries the seq in its time.
    // 93005 is written as 09:30:05.
    const int time = data_.GetColumns()[*column].time;
    std::vector<InspectRow> rows = {
        {text::BarDate, Format("%d/%02d/%02d", point.date / 10000, point.date / 100 % 100, point.date % 100), ink}};
    if (analysis_.HasTimes())
        rows.push_back({text::BarClock, Format("%02d:%02d:%02d", time / 10000, time / 100 % 100, time % 100), ink});
    rows.push_back({text::InspectName, analysis_.GetKey().GetName(), ink});
    for (const auto& [name, price] : {std::pair(text::BarOpen, point.open),
                                      std::pair(text::BarHigh, point.high),
                                      std::pair(text::BarLow, point.low),
                                      std::pair(text::BarClose, point.close)})
        rows.push_back({name, FormatValue(0, price), ink});
    rows.push_back({text::InspectCursor, Format("%.4f", point.price * COXChartData::kUnit), ink});
    return rows;
}
