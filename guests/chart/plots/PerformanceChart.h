// The returns of several symbols, as lines over time or as a column for each. It holds no window: its owner gives it
// data, lays it out for a rectangle whenever either changes, and paints it.
#pragma once

#include "chart/plots/Axes.h"
#include "chart/plots/BarPlots.h"
#include "ui/Font.h"

namespace plot
{
class CPerformanceChart
{
public:
    enum class Mode { Lines, Bars };
    enum class Title { Horizontal, Value };
    struct Colors {
        COLORREF ground;
        COLORREF text;
        COLORREF grid;
        COLORREF border;
        COLORREF marker; // on the points of a highlighted line
    };

    void SetMode(Mode mode) { mode_ = mode; }
    void SetTitle(Title which, CString text) { titles_[static_cast<int>(which)] = std::move(text); }
    void SetViewData(std::vector<ChartLineRecord> records) { records_ = std::move(records); }
    void Clear() { records_.clear(); }

    void Layout(const CFont& font, const CRect& rect);
    void Draw(CDC& dc, const Colors& colors) const;

    Range GetViewValueRange() const;
    const CRect& GetPlotRect() const { return plot_; }
    // A column for each record, or the markers of the highlighted lines.
    std::vector<CRect> GetViewHitRects() const;
    std::vector<CRect> GetAxisLabelRects() const { return GetHorizontalAxis().GetLabelRects(); }
    const CRect& GetAxisRect() const { return GetHorizontalAxis().GetRect(); }

private:
    const CChartAxis& GetHorizontalAxis() const;
    std::vector<double> GetPointValues(double std::pair<double, double>::*coordinate) const;
    std::vector<CPoint> GetLine(const ChartLineRecord& record) const;
    void LayoutColumns();
    void DrawTitles(CDC& dc, COLORREF color) const;
    void DrawView(CDC& dc, COLORREF marker) const;

    Mode mode_ = Mode::Lines;
    std::array<CString, 2> titles_;
    std::vector<ChartLineRecord> records_;

    CFont font_;
    CRect plot_;
    CRect titleColumn_;
    CTimeAxis timeAxis_;
    CCategoryAxis categoryAxis_;
    CValueAxis valueAxis_;
    CChartSeries series_;
    CColumnPlot columns_;
};
} // namespace plot
