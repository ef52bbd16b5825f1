// The sectors compared by columns, in the order of the table.
#pragma once

#include "chart/ValueScale.h"
#include "draw/SteadyDoubleClick.h"

class CSectorPaneWnd;

class CSectorBarChartWnd : public CSteadyDoubleClick<CWnd>
{
public:
    explicit CSectorBarChartWnd(CSectorPaneWnd& pane);
    ~CSectorBarChartWnd() override;

    void FollowSettings();
    void Recompute(); // draws again only the columns that changed, unless the scale did
    const ValueScale& GetScale() const { return scale_; }
    CRect GetBarArea(int row) const; // all of its room; empty outside the chart

protected:
    void OnSize(CSize) override;
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys, CPoint at) override;
    void OnMouseLeave() override { SetHovered(-1); }
    bool OnSetCursor(CPoint at) override;
    void OnLButtonDown(Keys, CPoint at) override;
    std::function<void()> MakeDoubleClick(CPoint at) override;
    void OnContextMenu(CPoint onScreen) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    std::vector<double> ReadValues() const;
    ValueScale CalcScale() const;
    void Layout();
    int CountLines() const;
    CString WriteValue(double value) const;
    CRect GetBar(int row) const;
    int FindBar(CPoint at) const;   // by its column, or its label below the chart
    int FindLabel(CPoint at) const; // -1: none
    void SetHovered(int row);
    void DrawCaption(CDC& dc) const;
    void DrawValueAxis(CDC& dc) const;
    void DrawLabels(CDC& dc) const;

    struct Label {
        CString text;
        CRect rect;
    };

    CSectorPaneWnd& pane_;
    std::vector<double> values_;
    ValueScale scale_;
    CRect plot_;
    std::vector<Label> labels_; // empty texts where there is no room
    int hovered_ = -1;
};
