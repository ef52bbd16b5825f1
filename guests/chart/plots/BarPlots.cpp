/*
 * Turns each item of a series into a rectangle that stands on the row of 0 or hangs from it. The
 * scale spans the values of the series together with the range given to Layout, so 0 has a row
 * inside the plot only if one of them reaches it. Draw clips what GetBarRect returns.
 */
#include "chart/plots/BarPlots.h"

#include "chart/ValueScale.h"
#include "core/Missing.h"
#include "ui/DC.h"

#include <cmath>

namespace plot
{
void CColumnPlot::Layout(const CRect& rect, Range least)
{
    rect_ = rect;
    least_ = least;
}

CRect CColumnPlot::GetBarRect(const CChartSeries& series, int index) const
{
    constexpr int kShortest = 5;
    const double lowest = series.GetMin() == kNoReal ? least_.low : std::min(series.GetMin(), least_.low);
    const ValueScale scale{lowest, std::max(series.GetMax(), least_.high), rect_.top, rect_.bottom};
    // Neighbours compute their common edge from the same slot number, so rounding leaves no gap:
    // 700 pixels and 7 slots put slot 1 at 100 to 200.
    const auto toX = [&](int slot) {
        return rect_.left + int(std::lround(double(rect_.Width()) * slot / series.GetCount()));
    };
    const double own = series.GetItem(index).value;
    // A missing value still gets a rectangle of the shortest height, which Draw skips.
    const double value = own == kNoReal ? 0 : own;
    const int base = scale.ToY(0);
    if (value >= 0) return {toX(index), std::min(scale.ToY(value), base - kShortest), toX(index + 1), base};
    return {toX(index), base, toX(index + 1), std::max(scale.ToY(value), base + kShortest)};
}

// The longest column may reach the edge of the plot, and is not left out for that.
void CColumnPlot::Draw(CDC& dc, const CChartSeries& series) const
{
    for (int index = 0; index < series.GetCount(); ++index) {
        const CRect column = Intersect(GetBarRect(series, index), rect_);
        if (series.GetItem(index).value != kNoReal && !column.IsEmpty())
            dc.FillRect(column, {series.GetItem(index).color});
    }
}
} // namespace plot
