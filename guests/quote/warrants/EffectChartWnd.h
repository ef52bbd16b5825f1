// The chart below a table of warrants: what each would gain, as curves over the price of the underlying or as a bar at
// the price that is assumed now.
#pragma once

#include "chart/plots/PerformanceChart.h"
#include "core/Missing.h"
#include "draw/SteadyDoubleClick.h"
#include "panes/PaneTabCtrl.h"
#include "ui/ToolTip.h"

class CColorSet;

struct ProfitCurve {
    CString symbol;
    COLORREF color;
    std::vector<std::pair<double, double>> points; // price of the underlying, gain in percent; kNoReal: none
    int current = 0;                               // the point at the assumed price

    double GetCurrentGain() const { return points.empty() ? kNoReal : points[current].second; }
    friend bool operator==(const ProfitCurve&, const ProfitCurve&) = default;
};

// To the parent: what the mouse did on a bar.
inline constexpr Message<void(const CString& symbol)> WM_OPENWARRANT{0x64A6};
inline constexpr Message<void(const CString& symbol, CPoint onScreen)> WM_WARRANTMENU{0x64A7};
inline constexpr Message<void(const CString& symbol)> WM_CHOOSEWARRANT{0x64A8};
inline constexpr Message<void(int tab)> ECN_TABCHOSEN{0x64A9}; // by the customer

class CEffectChartWnd : public CSteadyDoubleClick<CWnd>
{
public:
    static constexpr ControlId<CEffectChartWnd> kId{8072};
    static constexpr ControlId<CPaneTabCtrl> kTabs{8426};
    enum Tab : int { Curves, Bars };

    explicit CEffectChartWnd(const CColorSet& colors);
    ~CEffectChartWnd() override;
    bool Create(CWnd& parent);

    void SelectTab(int tab);
    void SetFonts(const CFont& font);
    void ApplyColours();

    void SetCurves(std::vector<ProfitCurve> curves);
    void SetUnit(const CString& unit); // of the underlying's price
    void SelectSymbol(const CString& symbol);

    const std::vector<ProfitCurve>& GetCurves() const { return curves_; }
    CRect GetBarRect(int curve) const; // on the second tab

protected:
    bool OnCreate() override;
    void OnSize(CSize size) override;
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys, CPoint at) override { Hover(FindBar(at)); }
    void OnMouseLeave() override { Hover(-1); }
    void OnLButtonDown(Keys, CPoint at) override;
    std::function<void()> MakeDoubleClick(CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override { return tips_.Find(at); }

private:
    void OnTabChange(int tab);
    bool ShowsBars() const { return tabs_.GetCurSel() == Bars; }
    void Rebuild();
    void AddBarTips();
    void AddPointTips();
    int FindBar(CPoint at) const; // -1: none
    void Hover(int bar);

    const CColorSet& colors_;
    CPaneTabCtrl tabs_;
    plot::CPerformanceChart chart_;
    std::vector<ProfitCurve> curves_;
    CString selected_;
    CToolTipCtrl tips_;
    int hovered_ = -1;
};
