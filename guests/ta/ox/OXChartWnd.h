// The O/X chart of a K chart pane. Drawings hang on the column and the level at which they were made.
#pragma once

#include "ta/analysis/TAObj.h"
#include "ta/charts/TABaseWnd.h"
#include "ta/ox/OXChartData.h"
#include "ta/ox/OXGrid.h"

// Joins the columns of data_ with the boxes of grid_. One box is grid_.cell pixels both ways, so
// zoom, scrolling and layout must keep the two in step before anything is drawn or a point is
// turned into a column.
class COXChartWnd : public CTABaseWnd
{
public:
    // Both getters hand out the living members. Their contents change with a Reload or with new
    // trades, so a caller that compares before and after must take a copy.
    const COXChartData& GetData() const { return data_; }
    const COXGrid& GetGrid() const { return grid_; }

    // --- For the pane
    void Reload() override;
    // Clears just the analysis. Columns, grid and zoom stay as they were.
    void OnHidden() override { analysis_.Clear(); }
    void OnDataNotify(const RvNotify& notify) override;
    void RecalcLayout() override;
    void OnZoomCommand(Zoom zoom) override;
    void OnHScroll(ScrollCode code, int position) override;
    void OnVScroll(ScrollCode code, int position) override;
    bool ScrollBars(int columns) override;
    bool OnKey(Key key) override;
    void RefreshToolValue() override { InspectLastColumn(); }
    bool HasVScrollBar() const override { return true; }

    // --- For the tools: OXChartTools.cpp
    PaneMask GetPaneMask() const override { return PaneMask::OXChart; }
    int GetSubChartCount() const override { return 1; }
    // Drawings made here carry this name as their subChart, while the calls that take an index use
    // 0 for this single chart.
    CString GetSubChartName(int) const override { return "3"; }
    std::optional<SubChartInfo> GetSubChartInfo(int subChart) const override;
    std::optional<ChartPoint> PointToChartPoint(int subChart, CPoint at) const override;
    std::optional<CPoint> ChartPointToPoint(int subChart, const ChartPoint& point) const override;
    std::optional<ChartPoint> FindAnchorBar(int subChart, const ChartToolRef& anchor) const override;
    std::optional<ChartPoint> AnchorOfBar(int subChart, int bar) const override;
    void AdjustAnchor(const ChartPoint& point, ChartToolRef& anchor) const override;
    std::optional<SubChartPoint> NudgeChartPoint(const SubChartPoint& from, int columns, int steps) override;
    CString FormatValue(int subChart, double value) const override;
    CString FormatChartPoint(int subChart, const ChartPoint& point) const override;
    std::vector<InspectRow> GetToolExtent(int subChart, const ChartPoint& point) const override;
    // A column is one cell wide, so the width of a bar follows from the grid and is not kept
    // apart.
    int GetBarPixelWidth() const override { return grid_.cell; }
    bool CanInspect() const override { return true; }

protected:
    void OnPaint() override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;

private:
    // The wheel moves by the same step as a page.
    int GetBarsOfWheel() const override { return kPage; }
    void Load();
    void TakeColumns(); // those in view have become others
    void OnViewChanged();
    void InspectLastColumn();

    CString FormatLevel(int level) const;
    void DrawScale(CDC& dc) const;
    void DrawColumns(CDC& dc) const;
    void DrawMark(CDC& dc, const CRect& box, bool rising) const;
    void DrawFirstPriceDash(CDC& dc) const;

    static constexpr int kPage = 4; // columns or rows
    static constexpr int kUsualZoom = 3;

    CTAObj analysis_;
    COXChartData data_;
    COXGrid grid_;
    int zoom_ = kUsualZoom;
    CRect scale_;
};
