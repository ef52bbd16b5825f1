// The one engine of all tools that make drawings: a press sets the first anchor, the next one follows the mouse, and a
// release or a press sets that. Space and Enter do the same where the keys have led. A tool adds its geometry.
#pragma once

#include "chart/tools/BaseTool.h"
#include "ui/Font.h"

// A drawing with its anchors where a chart has them now.
struct Placement {
    const CToolPaneBase& chart;
    ToolDataItem item;
    int subChart;
    CRect room;
    std::array<CPoint, 3> at;

    CFont GetLabelFont() const;
};

// Puts one drawing in the place of another; without the first it is added, without the second removed. It is kept for
// its own symbol, whichever the chart shows by now.
struct DrawingChange {
    CString symbol;
    std::optional<ToolDataItem> from;
    std::optional<ToolDataItem> to;
};
void StoreDrawing(CToolPaneBase& chart, const DrawingChange& change);
CString GetDrawingsSymbol(const CToolPaneBase& chart);

class CDrawingTool : public CBaseTool
{
public:
    using CBaseTool::CBaseTool;

    int GetSubChart(const CWnd&) const override { return work_ ? work_->subChart : kNoSubChart; }
    void DrawItem(CWnd& chart, CDC& dc, const ToolDataItem* item, int subChart) override;
    bool HitTestItem(CWnd& chart, CPoint at, const ToolDataItem& item, int subChart) final;

    // None when an anchor has no place on this chart, or is damaged.
    std::optional<Placement> Place(const CToolPaneBase& chart, const ToolDataItem& item, int subChart) const;
    virtual Figure MakeFigure(const Placement& placed) const = 0;
    virtual Figure MakeTrackingFigure(const Placement& placed) const
    {
        return MakeFigure(placed);
    } // while it is dragged

protected:
    virtual bool WorksIn(int /*subChart*/) const { return true; }
    virtual bool CrossesSubCharts() const { return false; }
    virtual std::optional<CPoint> ItemAnchorToScreen(const CToolPaneBase&, int subChart, const ChartToolRef&) const;
    virtual bool IsDuplicate(const Placement&, const ToolDataItem& /*other*/) const { return false; }
    virtual void DrawFigure(CDC& dc, const Placement& placed) const;
    virtual void Complete(CToolPaneBase& chart, ToolDataItem item); // the mouse is free again

    ToolAnswer OnChartMouse(CToolPaneBase& chart, Mouse what, Keys keys, CPoint at) override;
    ToolAnswer OnChartKey(CToolPaneBase& chart, const Key& key) override;
    void Abandon() override { work_.reset(); }
    Feedback GetFeedback(const CToolPaneBase& chart) const override;

private:
    struct Work {
        ToolDataItem item;
        CString symbol;
        int subChart = 0;
        int moving = 0; // the anchor that follows the mouse, and with it those after it
    };

    bool HasLostItsChart(const CToolPaneBase& chart) const;
    ToolAnswer Begin(const CToolPaneBase& chart, CPoint at);
    void Follow(const CToolPaneBase& chart, CPoint at);
    ToolAnswer SetAnchor(CToolPaneBase& chart, CPoint at);
    bool IsWorthKeeping(const Placement& placed) const;

    std::optional<Work> work_;
};
