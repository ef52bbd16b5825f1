// The chart of a pane that compares returns: a title with each symbol, and below it their lines on one scale of
// percent.
#pragma once

#include "chart/ToolPaneBase.h"
#include "draw/SymbolStates.h"
#include "market/performance/Comparison.h"
#include "resources/colors/Schemes.h"

class CColorSet;
class CEffectPaneWnd;
class CFontRef;
enum class FontKind;

class CEffectCompareWnd : public CToolPaneBase
{
public:
    explicit CEffectCompareWnd(CEffectPaneWnd& pane) : pane_(pane) {}

    // One symbol of the title: its name, its price at this moment and what that means for the range.
    struct Entry {
        int place = 0;
        CRect rect; // with a badge before the name, and room for a mark at the end
        CRect badge;
        std::optional<StateBadge> state; // what the badge tells
        std::vector<std::pair<CString, FontKind>> words;
    };

    void OnReturnsChanged();  // or anything else that it shows
    bool HasOldBadge() const; // a halt comes and goes without a trade
    void InspectNewest();
    const std::vector<Entry>& GetEntries() const { return entries_; }
    const CRect& GetPlot() const { return plot_; }
    int PlaceToX(int place) const;

    // --- For the inspector: EffectChartTools.cpp. Bars are places on the axis, and prices returns in percent.
    PaneMask GetPaneMask() const override { return PaneMask::TickChart; }
    int GetSubChartCount() const override { return 1; }
    std::optional<SubChartInfo> GetSubChartInfo(int subChart) const override;
    std::optional<ChartPoint> PointToChartPoint(int subChart, CPoint at) const override;
    std::optional<CPoint> ChartPointToPoint(int subChart, const ChartPoint& point) const override;
    std::optional<ChartPoint> FindAnchorBar(int subChart, const ChartToolRef& anchor) const override;
    std::optional<ChartPoint> AnchorOfBar(int subChart, int place) const override;
    CString FormatValue(int, double value) const override { return Format("%.1f%%", value); }
    CString FormatChartPoint(int subChart, const ChartPoint& point) const override;
    std::vector<InspectRow> GetToolExtent(int subChart, const ChartPoint& point) const override;
    CRect GetDateAxisRect() const override { return dateAxis_; }
    bool CanInspect() const override { return true; }
    void InitToolFont(CModeFontSet& fonts) const override;

protected:
    void OnSize(CSize) override { OnReturnsChanged(); }
    void OnEraseBkgnd(CDC&) override {}
    void OnPaint() override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    const CComparison& GetComparison() const;
    const CFontRef& GetFont(FontKind kind) const;
    static color::Slot GetLineColor(int place);

    void Layout();
    void LayoutTitle(int width);
    void DrawTitle(CDC& dc, const CColorSet& colors);
    void DrawDates(CDC& dc, const CColorSet& colors) const;
    void DrawScale(CDC& dc, const CColorSet& colors) const;
    void DrawLine(CDC& dc, const CColorSet& colors, int place) const;

    CEffectPaneWnd& pane_;
    std::vector<Entry> entries_;
    CRect plot_;
    CRect dateAxis_;
    ValueScale scale_;
};
