// A plain chart of daily bars with their volumes below, which answers the least that the tools ask. It fills a test
// pane and follows its symbol.
#pragma once

#include "chart/ToolPaneBase.h"
#include "chart/ValueScale.h"

// Answers the questions of CToolPaneBase from one View, which decides the bars in sight, their
// width, the period and the family of tools. CreateIn ties a chart to its pane; after that SetView
// is the way to change what it shows. The overrides number bars from the left edge of the view,
// while the static GetBar numbers them from the first bar and needs no chart.
class CTestPaneWnd;

class CTestChart : public CToolPaneBase
{
public:
    static constexpr int kBarCount = 300;
    static constexpr int kDaily = 8;

    static CTestChart& CreateIn(CTestPaneWnd& pane);

    struct View {
        int firstBar = 200;
        int barWidth = 10;
        int frequency = kDaily;
        PaneMask mask = PaneMask::TechnicalChart;
    };
    void SetView(const View& view);
    static ChartPoint GetBar(int index); // at its close
    // Lets a test prove that an action drew on the chart without a repaint.
    int GetPaintCount() const { return paints_; }

    PaneMask GetPaneMask() const override { return view_.mask; }
    int GetSubChartCount() const override { return 2; }
    CString GetSubChartName(int subChart) const override { return subChart == 0 ? "2" : "Volume"; }
    std::optional<SubChartInfo> GetSubChartInfo(int subChart) const override;
    std::optional<ChartPoint> PointToChartPoint(int subChart, CPoint at) const override;
    std::optional<CPoint> ChartPointToPoint(int subChart, const ChartPoint& point) const override;
    std::optional<ChartPoint> FindAnchorBar(int subChart, const ChartToolRef& anchor) const override;
    std::optional<ChartPoint> AnchorOfBar(int subChart, int bar) const override;
    // Prices are whole hundredths: 10000 is shown as 100.00.
    CString FormatValue(int, double value) const override { return Format("%.2f", value / 100); }
    CString FormatChartPoint(int, const ChartPoint& point) const override { return Format("%d", point.date); }
    std::vector<InspectRow> GetToolExtent(int, const ChartPoint& point) const override;
    CRect GetDateAxisRect() const override;
    int GetBarPixelWidth() const override { return view_.barWidth; }
    bool AllowsTimeSection() const override { return true; }
    bool CanInspect() const override { return true; }

protected:
    void OnPaint() override;
    // OnPaint fills the whole client area itself, so erasing first would only add flicker.
    void OnEraseBkgnd(CDC&) override {}

private:
    ValueScale GetScale(int subChart) const;
    void DrawBars(CDC& dc, int subChart) const;

    View view_;
    int paints_ = 0;
};
