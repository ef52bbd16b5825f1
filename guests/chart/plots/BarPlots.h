// A series as columns, which stand on 0 or hang from it. They are laid out for a rectangle and then drawn; the series
// must be the same for both.
#pragma once

#include "chart/plots/Series.h"
#include "core/Geometry.h"

class CDC;

namespace plot
{
class CColumnPlot
{
public:
    void Layout(const CRect& rect, Range least); // what the scale holds beside the values
    void Draw(CDC& dc, const CChartSeries& series) const;
    CRect GetBarRect(const CChartSeries& series, int index) const;

private:
    CRect rect_;
    Range least_;
};
} // namespace plot
