// The K chart: candles, sticks or a line with their overlays, and the sub-charts below.
#pragma once

#include "resources/colors/Schemes.h"
#include "ta/charts/MarkLayers.h"
#include "ta/charts/TABaseWnd.h"
#include "ta/charts/TAChartOf.h"

class CTAChartWnd : public CTAChartOf<CTABaseWnd>
{
public:
    CTAChartWnd();
    ~CTAChartWnd() override;

    void Reload() override;
    void OnHidden() override { analysis_.Clear(); }
    void OnDataNotify(const RvNotify& notify) override;
    void OnIndicatorsChange() override;
    void RecalcLayout() override;
    void OnZoomCommand(Zoom zoom) override;
    void OnHScroll(ScrollCode code, int position) override;
    bool OnKey(Key key) override;
    void RefreshToolValue() override { InspectLastBar(); }
    bool ScrollBars(int bars) override;

    std::optional<int> HitChart(CPoint at) const override;
    std::optional<ToolTip> FindTip(CPoint at) const; // of a mark
    std::vector<InspectRow> GetInspectRows() const override { return plot_.GetToolExtent(GetShownBar(), GetColors()); }
    std::vector<std::vector<CString>> GetExportTable() const override;

    bool AllowsTimeSection() const override { return CFrequencyUtility::IsDAdjustD(analysis_.GetFrequency()); }
    std::optional<SubChartPoint> NudgeChartPoint(const SubChartPoint& from, int bars, int steps) override;

protected:
    // What the chart of line breaks has otherwise.
    virtual int GetLineBreaks() const { return 0; }
    virtual KChartPeriod GetIndicators() const;
    virtual TAPlotOptions GetOptions() const;
    virtual int GetTitleBar() const { return GetShownBar(); } // among the bars of the period
    virtual color::Slot GetNameColor() const { return color::SymbolName; }
    // What stands beside the plot, which gets the room that is left.
    virtual void LayoutBeside(CRect& /*room*/) {}
    virtual void DrawBeside(CDC&) {}

    void OnPlotChanged() override;
    void OnShownBarChanged() override;

    void OnPaint() override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    int GetBarsOfWheel() const override { return std::max(plot_.GetPlaces() / 10, 1); }
    void SelectChart(int chart);
    void SelectNextChart();

    CDRMarkLayer rights_;
    CNewsMarkLayer news_;
};
