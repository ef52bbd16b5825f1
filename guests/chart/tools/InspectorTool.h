// A cross-hair that stands on a bar, whose values the main window's inspector bar shows. It stays on that bar whatever
// the chart does.
#pragma once

#include "chart/tools/BaseTool.h"

class CInspectorTool : public CBaseTool
{
public:
    using CBaseTool::CBaseTool;

    int GetPaneMask() const override { return 0x3007; }
    int GetSubChart(const CWnd& chart) const override;
    void DrawTracking(CWnd& chart, CDC& dc) override;
    std::optional<ChartToolRef> QueryPoint(const CWnd&) const override { return anchor_; }
    void NotifyValue(CWnd& chart, const ChartToolRef& at) override;
    void OnPaneRefresh(CWnd& chart) override { ShowInspectInfo(AsChart(chart)); }

protected:
    ToolAnswer OnChartMouse(CToolPaneBase& chart, Mouse what, Keys keys, CPoint at) override;
    ToolAnswer OnChartKey(CToolPaneBase& chart, const Key& key) override;
    void OnLeave() override;
    Feedback GetFeedback(const CToolPaneBase& chart) const override;

private:
    static bool CanHoverInspect(const CToolPaneBase& chart);
    std::optional<SubChartPoint> Locate(const CToolPaneBase& chart) const;
    bool MoveTo(CToolPaneBase& chart, const std::optional<SubChartPoint>& to);
    void ShowInspectInfo(CToolPaneBase& chart) const;
    void HideInspectInfo() const;

    std::optional<ChartToolRef> anchor_;
    CString subChart_; // by name, for sub-charts come and go
};
