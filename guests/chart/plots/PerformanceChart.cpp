/*
 * Lays out and paints a chart whose records are drawn as lines or as columns, depending on the
 * mode. Layout works from the outside in: titles, value axis, horizontal axis, then the columns,
 * each taking its room from the plot rectangle they share. Draw and the hit rectangles use what
 * Layout stored, so a new mode, title or set of records needs another Layout before either is
 * asked for.
 */
#include "chart/plots/PerformanceChart.h"

#include "core/Missing.h"
#include "draw/TextBlocks.h"
#include "kyGraphic/DrawFunc.h"
#include "ui/DC.h"

#include <cmath>

namespace plot
{
namespace
{
using Point = std::pair<double, double>;

constexpr int kMargin = 5;
constexpr int kGap = 4;
constexpr int kRightMargin = 16;
constexpr int kMarker = 3;
constexpr const char* kWideCharacter = "國";
} // namespace

const CChartAxis& CPerformanceChart::GetHorizontalAxis() const
{
    return mode_ == Mode::Bars ? static_cast<const CChartAxis&>(categoryAxis_) : timeAxis_;
}

// The member pointer selects x or y. Missing values are passed on, as FindRange skips them.
std::vector<double> CPerformanceChart::GetPointValues(double Point::*coordinate) const
{
    std::vector<double> values;
    for (const ChartLineRecord& record : records_) {
        for (const Point& point : record.points)
            values.push_back(point.*coordinate);
    }
    return values;
}

// Columns have as much room above 0 as below.
Range CPerformanceChart::GetViewValueRange() const
{
    std::vector<double> values = mode_ == Mode::Lines ? GetPointValues(&Point::second) : std::vector<double>();
    for (const ChartLineRecord& record : mode_ == Mode::Bars ? std::span(records_) : std::span<const ChartLineRecord>())
        values.push_back(record.value);
    Range range = FindRange(values);
    if (range.low == kNoReal) return {};
    if (mode_ == Mode::Bars) {
        // For values from -12 to 37, 37 * 1.1 = 40.7 is rounded up to 50, which gives -50 to 50
        // and puts 0 in the middle.
        const double reach = RoundToStep(std::max(-range.low, range.high) * 1.1, 10, Round::Up);
        return {-reach, reach};
    }
    // Equal values would leave no height to draw in: 40 alone becomes 38 to 42, and then 35 to 45.
    if (range.high <= range.low) range = Widen(range);
    return {RoundToStep(range.low, 5, Round::Down), RoundToStep(range.high, 5, Round::Up)};
}

void CPerformanceChart::Layout(const CFont& font, const CRect& rect)
{
    font_ = font;
    const int line = GetTextExtent(font, "9").cy;
    const bool hasTitle = !titles_[static_cast<int>(Title::Value)].empty();
    const CString& after = titles_[static_cast<int>(Title::Horizontal)];
    const CSize wide = GetTextExtent(font, kWideCharacter);
    titleColumn_ = {rect.left + kGap, rect.top, rect.left + kGap + (hasTitle ? wide.cy + kGap : 0), rect.bottom};
    // Must agree with DrawTitles. With a title 40 wide and a character 14 wide, the plot ends 70
    // before the right edge; the title starts 14 + 8 after the plot and so ends 8 before the edge.
    const int right = rect.right - kRightMargin - (after.empty() ? 0 : wide.cx + GetTextExtent(font, after).cx);
    const CRect area{titleColumn_.right + (hasTitle ? kGap : 0), rect.top, right, rect.bottom};
    // The label of the highest value is centred on the top row of the plot, so half a line stays
    // free above it.
    plot_ = {
        area.left + kGap, rect.top + std::max(kMargin, line / 2), area.right, rect.bottom - kMargin - line * 3 / 2};

    const Range range = GetViewValueRange();
    valueAxis_ = {};
    valueAxis_.SetArea(area);
    // Moves the left edge of the plot to make room for the labels, and so has to run before the
    // horizontal axes take over its width.
    valueAxis_.LayoutValues(font, std::array{range.low, range.high}, plot_);
    // In a narrow rectangle the labels may use up all the width; the plot then takes that of the
    // title and the labels.
    if (plot_.Width() <= 0) plot_.left = titleColumn_.left;

    // LayoutValues leaves the axis as it is when there is no range, so labels of earlier data
    // would otherwise remain.
    timeAxis_ = {};
    for (CChartAxis* const axis : std::initializer_list<CChartAxis*>{&timeAxis_, &categoryAxis_}) {
        axis->SetArea(area);
        axis->SetRect(plot_);
    }
    if (mode_ == Mode::Bars) LayoutColumns();
    else timeAxis_.LayoutValues(font, GetPointValues(&Point::first));
    // The category axis may have raised the bottom of the plot for a second row, so the value axis
    // follows and places its labels again.
    valueAxis_.SetRect(plot_);
}

void CPerformanceChart::LayoutColumns()
{
    std::vector<CString> names;
    series_.Clear();
    // Missing values serve as the gaps. Three records make seven items with the columns at 1, 3
    // and 5, which fits the range of the category axis.
    series_.AddItem({kNoReal});
    for (const ChartLineRecord& record : records_) {
        names.push_back(record.name);
        series_.AddItem({record.value, record.color});
        series_.AddItem({kNoReal});
    }
    categoryAxis_.LayoutLabels(font_, names, plot_);
    // Has to follow LayoutLabels, which may change the plot.
    columns_.Layout(plot_, GetViewValueRange());
}

std::vector<CPoint> CPerformanceChart::GetLine(const ChartLineRecord& record) const
{
    std::vector<CPoint> line;
    for (const auto& [x, y] : record.points) {
        // The sum is not finite if either part is not, so one test covers both. A point left out
        // makes no break: the line joins its neighbours.
        const bool isKnown = x != kNoReal && y != kNoReal && std::isfinite(x + y);
        if (isKnown) line.push_back({timeAxis_.MapValue(x), valueAxis_.MapValue(y)});
    }
    return line;
}

std::vector<CRect> CPerformanceChart::GetViewHitRects() const
{
    std::vector<CRect> rects;
    // Columns have the odd indices. Records without a value get a rectangle too, so the position
    // in the result is that of the record.
    for (int index = 1; mode_ == Mode::Bars && index < series_.GetCount(); index += 2)
        rects.push_back(columns_.GetBarRect(series_, index));
    for (const ChartLineRecord& record : records_) {
        if (mode_ != Mode::Lines || !record.highlighted) continue;
        for (const CPoint at : GetLine(record))
            rects.push_back(CRect{}.Inflate(kMarker, kMarker).Offset(at));
    }
    return rects;
}

void CPerformanceChart::Draw(CDC& dc, const Colors& colors) const
{
    if (plot_.IsEmpty()) return;
    const CDCFontSelector font(dc, font_);
    // The ground comes first and the data last, so that lines and columns lie over the grid and
    // the border.
    dc.FillRect(plot_, {colors.ground});
    for (const CChartAxis* const axis : {static_cast<const CChartAxis*>(&valueAxis_), &GetHorizontalAxis()}) {
        axis->DrawLabels(dc, colors.text);
        axis->DrawGrid(dc, plot_, colors.grid);
    }
    DrawTitles(dc, colors.text);
    CDrawFunc::DrawChartBorder(dc, plot_, colors.border);
    DrawView(dc, colors.marker);
}

// That of the values runs from top to bottom, spread over the axis.
void CPerformanceChart::DrawTitles(CDC& dc, COLORREF color) const
{
    constexpr unsigned kCentered = DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX;
    const CColorText ink(dc, color);
    const CBkMode transparent(dc, TRANSPARENT);
    const CSize wide = dc.GetTextExtent(kWideCharacter);
    const std::vector<CString> characters = SplitIntoCharacters(titles_[static_cast<int>(Title::Value)]);
    const int count = static_cast<int>(characters.size());
    // A single character would divide by zero below, and a title higher than the plot would
    // overlap itself; neither is drawn. Four characters of height 20 in a plot of 200 start at 0,
    // 60, 120 and 180.
    for (int index = 0; count >= 2 && count * wide.cy <= plot_.Height() && index < count; ++index) {
        const int top = plot_.top + (plot_.Height() - wide.cy) * index / (count - 1);
        dc.DrawText(characters[index], {titleColumn_.left, top, titleColumn_.right, top + wide.cy}, kCentered);
    }
    const CString& title = titles_[static_cast<int>(Title::Horizontal)];
    const int left = plot_.right + wide.cx + kRightMargin / 2;
    dc.DrawText(title, {left, GetAxisRect().top, left + dc.GetTextExtent(title).cx, GetAxisRect().bottom}, kCentered);
}

void CPerformanceChart::DrawView(CDC& dc, COLORREF marker) const
{
    if (mode_ == Mode::Bars) return columns_.Draw(dc, series_);
    for (const ChartLineRecord& record : records_) {
        const CDCPenSelector pen(dc, CPen{PS_SOLID, record.highlighted ? 2 : 1, record.color});
        dc.Polyline(GetLine(record));
    }
    // Drawn after all the lines, so that no line crosses a marker.
    for (const CRect& rect : GetViewHitRects())
        dc.FillRect(rect, {marker});
}
} // namespace plot
