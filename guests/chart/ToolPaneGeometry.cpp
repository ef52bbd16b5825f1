// What a chart need not answer by itself.
#include "chart/ToolPaneBase.h"

#include "chart/BarTime.h"
#include "chart/ToolYValueWnd.h"
#include "draw/Fonts.h"

// Derives places, points and labels from the few answers a chart gives: its bar count, the x of
// each bar, the scale and AnchorOfBar. PointToChartPoint and ChartPointToPoint translate between
// pixels and bars with prices, and nudging, dragging and the value labels are built on them. These
// calls are virtual, so a chart that overrides one of them changes what the others give. The
// defaults here find nothing, so without its own AnchorOfBar a chart gets no points, and without
// GetSubChartInfo no sub-chart counts as shown.
std::optional<SubChartInfo> CToolPaneBase::GetSubChartInfo(int) const { return {}; }
std::optional<ChartPoint> CToolPaneBase::AnchorOfBar(int, int) const { return {}; }
std::optional<CPoint> CToolPaneBase::ExtrapolateAnchor(int, const ChartToolRef&) const { return {}; }

std::optional<ChartPoint> CToolPaneBase::PointToChartPoint(int subChart, CPoint at) const
{
    const auto bars = std::views::iota(0, GetBarCount());
    // Of two bars equally near, the left one wins: with bars at 10 and 20, x = 15 gives the first.
    // Without bars the search ends at the end, and there is no point.
    const auto nearest = std::ranges::min_element(bars, {}, [&](int bar) { return std::abs(BarToX(bar) - at.x); });
    std::optional<ChartPoint> point = nearest != bars.end() ? AnchorOfBar(subChart, *nearest) : std::nullopt;
    // Date, time and bar are those of the bar; only the price comes from the height of the point.
    if (point) point->price = GetScale(subChart).ToValue(at.y);
    return point;
}

std::optional<CPoint> CToolPaneBase::ChartPointToPoint(int subChart, const ChartPoint& point) const
{
    // Asks only whether the bar exists. The height comes from the point's own price, which may lie
    // far outside the sub-chart.
    if (!AnchorOfBar(subChart, point.bar)) return {};
    return CPoint{BarToX(point.bar), GetScale(subChart).ToY(point.price)};
}

std::optional<ChartPoint> CToolPaneBase::FindAnchorBar(int subChart, const ChartToolRef& anchor) const
{
    // Looks through the bars counted from the first visible one, so a chart with bars scrolled out
    // to the left must override this to find them. Date and time must both match exactly.
    for (int bar = 0; bar < GetBarCount(); ++bar) {
        std::optional<ChartPoint> point = AnchorOfBar(subChart, bar);
        if (!point || point->date != anchor.date || point->time != anchor.time) continue;
        point->price = anchor.price;
        return point;
    }
    return {};
}

CRect CToolPaneBase::GetChartRect() const
{
    CRect all;
    for (int subChart = 0; subChart < GetSubChartCount(); ++subChart) {
        if (const auto info = GetSubChartInfo(subChart)) all = Unite(all, info->chart);
    }
    return all;
}

int CToolPaneBase::FindSubChart(const CString& name) const
{
    int similar = kNoSubChart;
    for (int subChart = 0; subChart < GetSubChartCount(); ++subChart) {
        const CString own = GetSubChartName(subChart);
        if (CompareNoCase(own, name) == 0) return subChart;
        // A whole name found later still beats this one, so the first trimmed match is only
        // remembered.
        if (similar == kNoSubChart && CompareNoCase(TrimSubChartName(own), name) == 0) similar = subChart;
    }
    return similar;
}

int CToolPaneBase::HitSubChart(CPoint at, Hit hit) const
{
    int nearest = kNoSubChart;
    int least = 0;
    for (int subChart = 0; subChart < GetSubChartCount(); ++subChart) {
        const auto info = GetSubChartInfo(subChart);
        if (!info) continue;
        if (info->chart.Contains(at)) return subChart;
        // Measures the height alone. For a sub-chart from 100 to 200, y = 90 is 10 away and y =
        // 200 is 1 away, as the bottom row is no longer inside. It is 0 when the point is merely
        // left or right of it.
        const int distance = std::max({info->chart.top - at.y, at.y - info->chart.bottom + 1, 0});
        // An equal distance does not replace the earlier sub-chart.
        if (hit == Hit::Nearest && (nearest == kNoSubChart || distance < least)) {
            nearest = subChart;
            least = distance;
        }
    }
    return nearest;
}

std::optional<SubChartPoint> CToolPaneBase::NudgeChartPoint(const SubChartPoint& from, int bars, int steps)
{
    const auto at = ChartPointToPoint(from.subChart, from.point);
    const auto info = GetSubChartInfo(from.subChart);
    if (!at || !info) return {};
    // Up and down count only when no bars are asked for; otherwise the steps are ignored.
    if (bars == 0) {
        const CPoint to{at->x, at->y + steps};
        const int subChart = HitSubChart(to, Hit::Nearest);
        const CRect room = GetSubChartInfo(subChart).value_or(*info).chart;
        // A step can lead into a neighbouring sub-chart. Between or beyond them the point is held
        // in the nearest one: with room from 100 to 200, y = 205 becomes 199.
        const auto point = PointToChartPoint(subChart, {to.x, std::max(std::min(to.y, room.bottom - 1), room.top)});
        return point ? std::optional(SubChartPoint{subChart, *point}) : std::nullopt;
    }
    // Shortens the way until a bar exists and lies within the chart's width. Asked for 5 with only
    // 2 left, it tries 5, 4 and 3 in vain and takes 2. If not even one bar is left, nothing is
    // returned.
    for (; bars != 0; bars += bars > 0 ? -1 : 1) {
        const auto point = AnchorOfBar(from.subChart, from.point.bar + bars);
        const auto place = point ? ChartPointToPoint(from.subChart, *point) : std::nullopt;
        if (place && place->x >= info->chart.left && place->x < info->chart.right) return {{from.subChart, *point}};
    }
    return {};
}

void CToolPaneBase::MoveAnchors(int subChart, std::span<ChartToolRef> anchors, CPoint from, CPoint to) const
{
    const auto start = PointToChartPoint(subChart, from);
    const auto end = PointToChartPoint(subChart, to);
    if (!start || !end) return;
    int bars = end->bar - start->bar;
    for (const ChartToolRef& anchor : anchors) {
        const auto own = FindAnchorBar(subChart, anchor);
        // Shortens the shift towards 0 until this anchor has a bar to land on. The shift is
        // shared, so the drawing keeps its shape: dragged by 5 with an anchor 3 bars from the end,
        // all anchors move by 3. An anchor whose own bar is not found brings it to 0, and the
        // drawing then moves in price only.
        while (bars != 0 && !(own && AnchorOfBar(subChart, own->bar + bars)))
            bars += bars > 0 ? -1 : 1;
    }
    // On a logarithmic scale the same way is worth more, the higher an anchor lies.
    const auto getRise = [&](const ChartToolRef& anchor) {
        // Measures the rise over the same number of pixels, but at the anchor's own height. Where
        // that way is worth a tenth, an anchor at 100 gains 10 and one at 200 gains 20. If it
        // can't be measured there, the rise under the mouse is used.
        const int y = ChartPointToPoint(subChart, {.price = anchor.price}).value_or(from).y;
        const auto before = PointToChartPoint(subChart, {from.x, y});
        const auto after = PointToChartPoint(subChart, {from.x, y + to.y - from.y});
        return before && after ? after->price - before->price : end->price - start->price;
    };
    for (ChartToolRef& anchor : anchors) {
        if (bars != 0) {
            // Both results are used unchecked: the shift is still other than 0 only if the loop
            // above found the bar and its target for every anchor.
            const ChartPoint moved = *AnchorOfBar(subChart, FindAnchorBar(subChart, anchor)->bar + bars);
            anchor.date = moved.date;
            anchor.time = moved.time;
            AdjustAnchor(moved, anchor);
        }
        anchor.price += getRise(anchor);
    }
}

std::vector<ChartPoint> CToolPaneBase::GetBarsBetween(int subChart, const ChartToolRef& a, const ChartToolRef& b) const
{
    const auto first = FindAnchorBar(subChart, a);
    const auto last = FindAnchorBar(subChart, b);
    if (!first || !last) return {};
    std::vector<ChartPoint> bars;
    // The anchors may come in either order, and both of their bars are included.
    for (int bar = std::min(first->bar, last->bar); bar <= std::max(first->bar, last->bar); ++bar) {
        if (const auto point = AnchorOfBar(subChart, bar)) bars.push_back(*point);
    }
    return bars;
}

int CToolPaneBase::GetValueTop(int y, int height) const
{
    const CRect newest = GetNewestPriceRect();
    const int top = y - height / 2;
    // An empty rectangle, as the base returns, overlaps nothing, so the value stays centred on its
    // row.
    if (Intersect({newest.left, top, newest.right, top + height}, newest).IsEmpty()) return top;
    // With the newest price from 50 to 62 and a height of 12, a value at 50 goes above it, to 38,
    // and one at 58 goes below, to 62.
    return y < newest.CenterPoint().y ? newest.top - height : newest.bottom;
}

void CToolPaneBase::InitToolFont(CModeFontSet& fonts) const { fonts.SetFontSize(kFontSizes.front()); }

void CToolPaneBase::ShowToolValue(const std::optional<SubChartPoint>& at)
{
    const auto place = at ? ChartPointToPoint(at->subChart, at->point) : std::nullopt;
    const auto info = at ? GetSubChartInfo(at->subChart) : std::nullopt;
    // Both labels go together when the point has no place or lies left or right of the chart.
    if (!place || !info || place->x < info->chart.left || place->x > info->chart.right) {
        valueLabel_->Hide();
        return dateLabel_->Hide();
    }
    CModeFontSet fonts;
    InitToolFont(fonts);
    const CFont font = fonts.GetFont(FontKind::Digits).GetFont();

    // A point above or below the sub-chart loses only its value; the date is still written.
    const bool isInside = place->y >= info->chart.top && place->y <= info->chart.bottom;
    // The blanks cover what the scale has there.
    const CString value = isInside ? " " + FormatValue(at->subChart, at->point.price) + " " : CString();
    const CSize size = GetTextExtent(font, value);
    // Just right of the chart, but moved left if the text would pass the window's edge: with the
    // chart ending at 500, the window at 540 and a width of 50, it starts at 490.
    const int left = std::min(info->chart.right + 1, GetClientRect().right - size.cx);
    valueLabel_->ShowText(*this, font, value, {left, std::max(GetValueTop(place->y, size.cy), 0)});

    const CRect axis = GetDateAxisRect();
    const CString date = axis.IsEmpty() ? CString() : " " + FormatBarTime(info->frequency, at->point) + " ";
    const int width = GetTextExtent(font, date).cx;
    // Centred under the point and then held on the axis. For an axis from 0 to 500 and a width of
    // 60, x = 490 gives 440, not 460. The left edge is applied last, so it wins when the text is
    // wider than the axis.
    const int x = std::max(std::min(place->x - width / 2, axis.right - width), axis.left);
    dateLabel_->ShowText(*this, font, date, {x, axis.top + 1});
}

void CToolPaneBase::UpdateAtLatest(const SubChartPoint& at)
{
    // Both parts are needed: a place beyond the data has no next bar either, but is not the latest
    // one.
    SetAtLatest(AnchorOfBar(at.subChart, at.point.bar) && !AnchorOfBar(at.subChart, at.point.bar + 1));
}
