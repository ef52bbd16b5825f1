/*
 * Draws a series as horizontal bars or as columns, each with a label. DrawPlot is the usual way
 * in: it calls Layout, which stores the rectangle and, through FitLabels, the font and the label
 * width, and then Draw, which relies on them. Layout must therefore run again whenever the series,
 * the font or the rectangle changes. DrawPlot also stops empty series, by whose count the columns
 * would divide.
 */
#include "chart/plots/BarPlots.h"

#include "chart/ValueScale.h"
#include "core/Missing.h"
#include "ui/DC.h"

#include <cmath>

namespace plot
{
namespace
{
constexpr int kShortestBar = 5;
}

void CChartPlot::FitLabels(const CFont& font, int length, const CChartSeries& series)
{
    // The room for one item: 200 pixels for 10 items give 20. The font is then limited to that or
    // to twice the height of a "9", whichever is less.
    categorySize_ = length / std::max(series.GetCount(), 1);
    font_ = GetFittingFont(font, std::min(2 * GetTextExtent(font, "9").cy, categorySize_));
    labelWidth_ = 0;
    for (int index = 0; index < series.GetCount(); ++index)
        labelWidth_ = std::max(labelWidth_, GetTextExtent(font_, series.GetItem(index).label).cx);
}

void DrawPlot(CChartPlot& plot, CDC& dc, const CRect& rect, const CChartSeries& series, Labels labels)
{
    if (series.IsEmpty() || rect.IsEmpty()) return;
    plot.Layout(dc.GetCurrentFont(), rect, series);
    plot.Draw(dc, series, labels);
}

void CHorzBarPlot::Layout(const CFont& font, const CRect& rect, const CChartSeries& series)
{
    rect_ = rect;
    FitLabels(font, rect.Height(), series);
}

void CHorzBarPlot::Draw(CDC& dc, const CChartSeries& series, Labels labels) const
{
    // With labels this wide no room is left for bars, so nothing is drawn.
    if (labelWidth_ >= rect_.Width()) return;
    const CDCFontSelector font(dc, font_);
    const CBkMode transparent(dc, TRANSPARENT);
    const ValueScale slots{0, double(series.GetCount()), rect_.top, rect_.bottom};
    const int gap = labelWidth_ > 0 ? dc.GetTextExtent("9").cx / 2 : 0;
    // Room for the widest label is set aside first: 200 pixels less 40 for the label and 4 for the
    // gap leave 156. With a maximum of 78 that is 2 per unit, so 30 becomes 60 pixels, and 1
    // becomes 2, raised to kShortestBar.
    const double perUnit = (rect_.Width() - labelWidth_ - gap) / series.GetMax();
    for (int index = 0; index < series.GetCount(); ++index) {
        const CChartSeries::Item& item = series.GetItem(index);
        const int length = item.value > 0 ? std::max(int(item.value * perUnit), kShortestBar) : 0;
        // The scale grows upwards, so the first item lies at the bottom. The added 1 keeps a pixel
        // free between neighbours.
        const CRect bar{rect_.left, slots.ToY(index + 1) + 1, rect_.left + length, slots.ToY(index)};
        dc.FillRect(bar, {item.fill});
        if (categorySize_ >= 3 && bar.Width() > 2 && bar.Height() > 2) dc.Draw3dRect(bar, item.fill, item.edge);
        if (labels == Labels::Hidden) continue;
        const CColorText ink(dc, item.text);
        dc.DrawText(
            item.label, {bar.right + gap, bar.top, rect_.right, bar.bottom}, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
    }
}

void CColumnPlot::SetScale(Range least, double base)
{
    least_ = least;
    base_ = base;
}

void CColumnPlot::Layout(const CFont& font, const CRect& rect, const CChartSeries& series)
{
    rect_ = rect;
    FitLabels(font, rect.Width(), series);
}

CRect CColumnPlot::GetBarRect(const CChartSeries& series, int index) const
{
    // The scale covers at least the range from SetScale and widens for values beyond it. Without
    // any real value, only the low end of that range counts.
    const double lowest = series.GetMin() == kNoReal ? least_.low : std::min(series.GetMin(), least_.low);
    const ValueScale scale{lowest, std::max(series.GetMax(), least_.high), rect_.top, rect_.bottom};
    // Neighbours share a rounded edge, so columns meet without gaps: 100 pixels for three items
    // give edges at 0, 33, 67 and 100.
    const auto toX = [&](int slot) {
        return rect_.left + int(std::lround(double(rect_.Width()) * slot / series.GetCount()));
    };
    const double own = series.GetItem(index).value;
    const double value = own == kNoReal ? base_ : own;
    const int base = scale.ToY(base_);
    // Columns grow up or down from the base and are at least kShortestBar long. With the base at
    // 100 and the value at 98, the top becomes 95.
    if (value >= base_) return {toX(index), std::min(scale.ToY(value), base - kShortestBar), toX(index + 1), base};
    return {toX(index), base, toX(index + 1), std::max(scale.ToY(value), base + kShortestBar)};
}

// The longest column may reach the edge of the plot, and is not left out for that.
void CColumnPlot::Draw(CDC& dc, const CChartSeries& series, Labels labels) const
{
    const CDCFontSelector font(dc, font_);
    const CBkMode transparent(dc, TRANSPARENT);
    for (int index = 0; index < series.GetCount(); ++index) {
        const CChartSeries::Item& item = series.GetItem(index);
        // The least length can push a column past the plot, so it is cut off there.
        const CRect column = Intersect(GetBarRect(series, index), rect_);
        if (item.value == kNoReal || column.IsEmpty()) continue;
        dc.FillRect(column, {item.fill});
        if (labels == Labels::Hidden) continue;
        const CColorText ink(dc, item.text);
        // As wide as the widest label, not as the column, so text is not cut in narrow columns.
        const CRect above{column.left, rect_.top + 1, column.left + labelWidth_, column.top - 2};
        dc.DrawText(item.label, above, DT_CENTER | DT_BOTTOM | DT_SINGLELINE | DT_NOPREFIX);
    }
}
} // namespace plot
