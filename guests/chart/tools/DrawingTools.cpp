/*
 * Supplies the geometry of the single drawing tools: each MakeFigure turns placed anchors into
 * lines, guides, labels or a band within the room. Some tools also decide where an anchor lands,
 * through ItemAnchorToScreen, and which new drawing repeats an old one, through IsDuplicate.
 * MakeTrackingFigure gives another picture during the drag where the final one would be missing or
 * unhelpful. The methods keep no state, and an empty figure tells the engine that there is nothing
 * to keep.
 */
#include "chart/tools/DrawingTools.h"

#include "chart/BarTime.h"
#include "panes/PaneWnd.h"
#include "panes/ToolMgr.h"
#include "resources/colors/Schemes.h"
#include "ui/DC.h"

namespace
{
Polyline MakeUpright(int x, const CRect& room) { return {{x, room.top}, {x, room.bottom}}; }
Polyline MakeLevel(int y, const CRect& room) { return {{room.left, y}, {room.right, y}}; }

// Only the horizontal extent of the anchors counts; the band always has the full height of the
// room.
Figure MakeBand(const Placement& placed)
{
    const CRect stretch = Span(placed.at[0], placed.at[1]);
    return {.room = placed.room, .band = {stretch.left, placed.room.top, stretch.right, placed.room.bottom}};
}

std::optional<int> PriceToY(const CToolPaneBase& chart, int subChart, double price)
{
    // Only the price is filled in, so only the y of the result has a meaning.
    const auto at = chart.ChartPointToPoint(subChart, {.price = price});
    return at ? std::optional(at->y) : std::nullopt;
}
} // namespace

Figure CFibFanTool::MakeFigure(const Placement& placed) const
{
    Figure figure = CTwoPointTool::MakeFigure(placed);
    figure.guideColor = COLORREF{std::uint32_t(GetKindLineColor(placed.chart, GetKind()))};
    return figure;
}

// --- Upright lines

// It stands on its bar or nowhere.
std::optional<CPoint> CVertTool::ItemAnchorToScreen(const CToolPaneBase& chart, int subChart,
                                                    const ChartToolRef& anchor) const
{
    const auto bar = chart.FindAnchorBar(subChart, anchor);
    const auto at = bar ? chart.ChartPointToPoint(subChart, *bar) : std::nullopt;
    if (!at) return {};
    return CPoint{at->x, Confine(*at, chart.GetSubChartInfo(subChart)->chart).y};
}

bool CVertTool::IsDuplicate(const Placement& placed, const ToolDataItem& other) const
{
    const ChartToolRef& own = placed.item.anchors[0];
    // The price is left out, since upright lines on one bar look the same at any height.
    return other.anchors[0].date == own.date && other.anchors[0].time == own.time;
}

Figure CVertTool::MakeFigure(const Placement& placed) const
{
    const int x = placed.at[0].x;
    // The right edge is exclusive, as is usual for a CRect.
    if (x < placed.room.left || x >= placed.room.right) return {};
    Figure figure{placed.room, {MakeUpright(x, placed.room)}};
    const CRect axis = placed.chart.GetDateAxisRect();
    const auto bar = placed.chart.FindAnchorBar(placed.subChart, placed.item.anchors[0]);
    // Without a date axis the line is still drawn, just unlabelled.
    if (axis.IsEmpty() || !bar) return figure;
    const CString date = " " + FormatBarTime(placed.item.frequency, *bar) + " ";
    // Centred on the line but not beyond the left end of the axis: a text 60 wide at x 20 would
    // start at -10, and starts at 0 if the axis does.
    const int left = std::max(x - GetTextExtent(placed.GetLabelFont(), date).cx / 2, axis.left);
    figure.labels.push_back({.text = date, .topLeft = {left, axis.top + 1}, .coversAxis = true});
    return figure;
}

std::vector<CFibSectionTool::Zone> CFibSectionTool::ComputeZones(const Placement& placed)
{
    const auto first = placed.chart.FindAnchorBar(placed.subChart, placed.item.anchors[0]);
    std::vector<Zone> zones;
    // Each step adds the former number, and exchange hands that out while storing the present one.
    // Starting with 1 and 1 gives 1, 2, 3, 5, 8, without a second 1. No anchor bar, no zones.
    for (int number = 1, former = 1; first; number += std::exchange(former, number)) {
        // The anchor's own bar is number 1, hence the subtraction: number 5 is four bars further
        // on.
        const auto bar = placed.chart.AnchorOfBar(placed.subChart, first->bar + number - 1);
        const auto at = bar ? placed.chart.ChartPointToPoint(placed.subChart, *bar) : std::nullopt;
        // Bars run to the right, so nothing after the first one beyond the edge can be in sight.
        // The limit ends the series long before an int overflows.
        if (!at || at->x >= placed.room.right || number > 1'000'000) break;
        if (at->x >= placed.room.left) zones.push_back({number, at->x});
    }
    return zones;
}

Figure CFibSectionTool::MakeFigure(const Placement& placed) const
{
    Figure figure{placed.room};
    const CFont font = placed.GetLabelFont();
    for (const auto [number, x] : ComputeZones(placed)) {
        (number == 1 ? figure.guides : figure.lines).push_back(MakeUpright(x, placed.room));
        const CString text = Format("%d", number);
        // Only even numbers are labelled, such as 2, 8 and 34, which leaves space between the
        // texts.
        if (number % 2 == 0) figure.labels.push_back({text, {x - GetTextExtent(font, text).cx / 2, placed.room.top}});
    }
    return figure;
}

// --- Levels

// A price holds on days that the chart has not loaded.
std::optional<CPoint> CHorzTool::ItemAnchorToScreen(const CToolPaneBase& chart, int subChart,
                                                    const ChartToolRef& anchor) const
{
    if (const auto at = CDrawingTool::ItemAnchorToScreen(chart, subChart, anchor)) return at;
    // The last resort uses the price alone. An anchor without a date gets no place.
    return anchor.date > 0 ? chart.ChartPointToPoint(subChart, {.price = anchor.price}) : std::nullopt;
}

bool CHorzTool::IsDuplicate(const Placement& placed, const ToolDataItem& other) const
{
    const auto there = Place(placed.chart, other, placed.subChart);
    // Compares pixel rows, not prices: two close prices that share a row at the present scale
    // count as one level.
    return there && there->at[0].y == placed.at[0].y;
}

Figure CHorzTool::MakeFigure(const Placement& placed) const
{
    const int y = placed.at[0].y;
    if (y < placed.room.top || y >= placed.room.bottom) return {};
    Figure figure{placed.room, {MakeLevel(y, placed.room)}};
    const int height = GetTextMetrics(placed.GetLabelFont()).height, half = height / 2;
    // The label is centred on the line and left out if half its height would pass the edge. With a
    // height of 13, the line must be more than 6 pixels from the top and from the bottom.
    if (y - half > placed.room.top && y + half < placed.room.bottom) {
        const CString price = placed.chart.FormatValue(placed.subChart, placed.item.anchors[0].price);
        figure.labels.push_back({.text = " " + price + " ",
                                 .topLeft = {placed.room.right + 1, placed.chart.GetValueTop(y, height)},
                                 .coversAxis = true});
    }
    return figure;
}

// A label stands on its line, if it has room below the next one.
Figure CFibRetracementTool::MakeFigure(const Placement& placed) const
{
    // Whole thousandths keep the labels exact: 1618 splits into 1 and 618 and is written as 1.618.
    constexpr int kThousandths[] = {0, 236, 382, 500, 618, 1000, 1618, 2618, 4236};
    struct Level {
        int y;
        int ratio;
        double price;
    };
    const double start = placed.item.anchors[0].price;
    const double way = placed.item.anchors[1].price - start;
    // With equal prices all levels would fall on one line.
    if (way == 0) return {};

    std::vector<Level> levels;
    for (const int ratio : kThousandths) {
        // The way has a sign, so levels run from the first anchor towards the second and past it.
        // From 100 to 80, ratio 618 is at 87.64 and 1618 at 67.64.
        const double price = start + way * ratio / 1000;
        const auto y = PriceToY(placed.chart, placed.subChart, price);
        const bool isInSight = y && *y >= placed.room.top && *y < placed.room.bottom;
        // Levels move one way as the ratio grows, so comparing with the last one finds every
        // shared row. The smaller ratio keeps it.
        if (isInSight && (levels.empty() || levels.back().y != *y)) levels.push_back({*y, ratio, price});
    }
    // The labels below need the lines from top to bottom, but a rising way yields them from bottom
    // to top.
    std::ranges::sort(levels, {}, &Level::y);

    Figure figure{placed.room};
    const int height = GetTextMetrics(placed.GetLabelFont()).height;
    for (int above = placed.room.top; const auto& [y, ratio, price] : levels) {
        (ratio == 500 ? figure.guides : figure.lines).push_back(MakeLevel(y, placed.room));
        const CString value = placed.chart.FormatValue(placed.subChart, price);
        const CString share = ratio == 0 ? "0" : Format("%d.%03d", ratio / 1000, ratio % 1000);
        // The exchange stands first so that it runs for each line, labelled or not. With a height
        // of 12 and the last line at 100, one at 110 gets no label; the next, at 130, is measured
        // against 110 and gets one.
        if (y - height > std::exchange(above, y) && !value.empty())
            figure.labels.push_back({Format("%s ( %s)", value, share), {placed.room.left + 1, y - height}});
    }
    return figure;
}

Figure CFibRetracementTool::MakeTrackingFigure(const Placement& placed) const
{
    Figure figure = MakeFigure(placed);
    // MakeFigure returns a figure without a room when both prices are equal. It is set again so
    // that the dragged line has one.
    figure.room = placed.room;
    figure.lines.push_back({placed.at[0], placed.at[1]});
    return figure;
}

// --- Parallels

Figure CParallelTool::MakeFigure(const Placement& placed) const
{
    return MakeParallels(placed.at[0], placed.at[1], placed.at[2], placed.room);
}

// The base line, and its first parallel once the third anchor has left it.
Figure CParallelTool::MakeTrackingFigure(const Placement& placed) const
{
    const auto [a, b, c] = placed.at;
    // The third anchor follows the second until that is fixed, and a parallel through it would
    // only repeat the base line.
    if (b == c) return MakeSegment(a, b, placed.room);
    Figure figure = MakeTrend(a, b, placed.room);
    figure.lines.push_back(ClipLineToRect(ToReal(c), ToReal(b - a), placed.room));
    return figure;
}

// --- Stretches of bars

Figure CTimeSectionTool::MakeFigure(const Placement& placed) const { return MakeBand(placed); }

void CTimeSectionTool::Complete(CToolPaneBase& chart, ToolDataItem item)
{
    // The digits of a date hold year, month and day in this order, so last digits 1231 are written
    // as 12-31.
    const auto write = [](int date) { return Format("%04d-%02d-%02d", date / 10000, date / 100 % 100, date % 100); };
    // A drag to the left puts the later day first. The results refer into item, which lives until
    // the end of the method.
    const auto [first, last] = std::minmax(item.anchors[0].date, item.anchors[1].date);
    const CString symbol = chart.GetParentWnd() ? chart.GetParentWnd()->GetSymbolId() : CString();
    if (GetPeriodReport() && !symbol.empty()) GetPeriodReport()(chart, {symbol, write(first), write(last)});
}

Figure CLRATool::MakeFigure(const Placement& placed) const
{
    const auto& [chart, item, subChart, room, at] = placed;
    // Where only closes are shown, high and low are set to the close, so that the channel does not
    // rest on prices that cannot be seen.
    const bool hasRanges = !chart.ShowsClosesOnly();
    std::vector<BarPlace> bars;
    for (ChartPoint bar : chart.GetBarsBetween(subChart, item.anchors[0], item.anchors[1])) {
        // The place is taken at the close, whatever price the bar came with.
        bar.price = bar.close;
        const auto close = chart.ChartPointToPoint(subChart, bar);
        const auto high = PriceToY(chart, subChart, hasRanges ? bar.high : bar.close);
        const auto low = PriceToY(chart, subChart, hasRanges ? bar.low : bar.close);
        if (close && high && low) bars.push_back({close->x, close->y, *high, *low});
    }
    return MakeChannel(bars, room);
}

// During the drag only the chosen stretch is marked; the channel is fitted once the drawing is
// placed.
Figure CLRATool::MakeTrackingFigure(const Placement& placed) const { return MakeBand(placed); }

// --- Arrows

Figure CArrowTool::MakeFigure(const Placement& placed) const
{
    const auto direction = GetKind() == kUpArrowTool ? ArrowDirection::Up : ArrowDirection::Down;
    const Polyline arrow = BuildArrow(placed.at[0], placed.chart.GetBarPixelWidth(), direction);
    // One polyline serves as outline and as area, so the arrow is filled exactly to its edge.
    return {.room = placed.room, .lines = {arrow}, .area = arrow};
}

void CArrowTool::DrawFigure(CDC& dc, const Placement& placed) const
{
    const COLORREF color = GetColor(placed.chart, GetKind() == kUpArrowTool ? color::UpArrow : color::DownArrow);
    // Draws directly, because the base method would take pen and fill from the item.
    MakeFigure(placed).Draw(dc, {PS_SOLID, 1, color}, color, dc.GetCurrentFont());
}
