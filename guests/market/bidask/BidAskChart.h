// The chart of one statistic of a market's bids and asks over the day. The opening, far larger than what follows, has a
// band of its own above the rest.
#pragma once

#include "chart/TimeAxis.h"
#include "chart/ToolPaneBase.h"
#include "chart/ValueScale.h"
#include "market/bidask/BidAskCurves.h"
#include "panes/PaneTabCtrl.h"
#include "resources/colors/Schemes.h"
#include "ui/Timer.h"

class CBidAskPaneWnd;

// Holds a reference to its pane, which must outlive the chart, and works from the pane's rows,
// fonts and settings rather than copies of them. Row numbers double as bar numbers, so each curve
// needs one value per row.
class CBidAskChart : public CToolPaneBase
{
public:
    static constexpr ControlId<CPaneTabCtrl> kTabs{9120};
    // Also the indices of plots_; kSubCharts is their count and must stay last.
    enum SubChart : int { kMain, kOpening, kSubCharts };

    explicit CBidAskChart(CBidAskPaneWnd& pane);
    ~CBidAskChart() override;

    const BidAskCurves& GetCurves() const { return curves_; }
    void FollowSettings(); // tabs and their turns, fonts, colors
    void ShowStatistic();
    void OnRowsChanged();

    // --- The inspector.
    void OnInspectMode(bool on);
    PaneMask GetPaneMask() const override { return PaneMask::TickChart; }
    bool CanInspect() const override { return !curves_.values[0].empty(); }
    int GetSubChartCount() const override { return kSubCharts; }
    CString GetSubChartName(int subChart) const override { return subChart == kMain ? "1" : "FIRST"; }
    std::optional<SubChartInfo> GetSubChartInfo(int subChart) const override;
    std::optional<ChartPoint> AnchorOfBar(int subChart, int row) const override;
    // Counted by the first curve, which must be filled even when it is not drawn.
    int GetBarCount() const override { return static_cast<int>(curves_.values[0].size()); }
    int BarToX(int row) const override;
    // Indexes plots_ directly, so subChart must be kMain or kOpening.
    ValueScale GetScale(int subChart) const override { return plots_[subChart].scale; }
    CRect GetDateAxisRect() const override { return timeRow_; }
    CString FormatValue(int subChart, double value) const override;
    CString FormatChartPoint(int subChart, const ChartPoint& point) const override;
    std::vector<InspectRow> GetToolExtent(int subChart, const ChartPoint& point) const override;

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }
    void OnPaint() override;
    // Left empty because OnPaint fills the whole client area, which avoids a flash of background
    // before it.
    void OnEraseBkgnd(CDC&) override {}
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;

private:
    struct Plot {
        CRect area;
        ValueScale scale;
    };

    void OnTabChosen(int tab);
    void OnRotate(bool rotates);
    void ShowNext();
    void UpdateTabs();
    void Recompute();
    void Layout();

    // --- Painting and texts (BidAskChartDrawing.cpp).
    COLORREF GetColor(color::Slot slot) const;
    CString WriteValue(double value, int decimals) const;
    int GetDecimals() const; // of what the inspector tells
    CString GetUnit() const;
    void DrawTimeAxis(CDC& dc) const;
    void DrawValueGrid(CDC& dc) const;
    void DrawOpeningBand(CDC& dc) const;
    void DrawCurve(CDC& dc, std::size_t line) const;

    CBidAskPaneWnd& pane_;
    CPaneTabCtrl tabs_;
    // A tab's position is its index here, so the tabs have to be rebuilt whenever this changes.
    std::vector<unsigned> offered_; // that the tabs stand for
    BidAskCurves curves_;
    CTimeAxis axis_;
    // An empty area means that the plot is not shown, for want of room or of an opening.
    std::array<Plot, kSubCharts> plots_;
    CRect timeRow_;
    // Each run moves on to the next statistic; FollowSettings starts and stops it.
    CTimer turn_{this, &CBidAskChart::ShowNext};
};
