// The curves of a strategy over the levels of the index. It tells their values under the mouse, which the arrow keys
// move on by single pixels.
#pragma once

#include "trade/strategies/analysis/StrategyModel.h"
#include "ui/Wnd.h"

class CPayOffChart : public CWnd
{
public:
    explicit CPayOffChart(const CStrategyModel& model) : model_(model) {}
    ~CPayOffChart() override;

    // One run, or all of them.
    void Show(Metric metric, std::optional<int> run);
    std::optional<int> GetPointAt(CPoint at) const;               // of the curves; none outside the plot
    std::optional<CPoint> GetReadPlace() const { return mouse_; } // none: it tells nothing

    bool IsTabStop() const override { return true; }

protected:
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnSize(CSize) override { Invalidate(); }
    void OnMouseMove(Keys, CPoint at) override;
    void OnMouseLeave() override;
    void OnLButtonDown(Keys, CPoint) override { SetFocus(); }
    void OnKeyDown(Key key) override;

private:
    CRect GetPlotRect() const;
    int ToX(const CRect& plot, int point) const;
    int ToY(const CRect& plot, double value) const;
    std::vector<int> GetRuns() const;
    void DrawScale(CDC& dc, const CRect& plot) const;
    void DrawLevels(CDC& dc, const CRect& plot) const;
    void DrawRun(CDC& dc, const CRect& plot, int run) const;
    void DrawReadOut(CDC& dc, const CRect& plot, int point) const;

    const CStrategyModel& model_;
    Metric metric_ = Metric::PayOff;
    std::optional<int> run_;
    double reach_ = 1;
    std::optional<CPoint> mouse_;
};
