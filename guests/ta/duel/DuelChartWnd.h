// The duel chart of a K chart pane: the closes of its symbol and of another one that the customer chooses, each with a
// title and a scale of its own. Tools, scrolling and zooming are those of the K chart, and work on the pane's symbol.
#pragma once

#include "kyUI/Buttons.h"
#include "resources/colors/Schemes.h"
#include "ta/charts/TAChartWnd.h"
#include "ta/duel/DuelLine.h"

class CDuelChartWnd : public CTAChartWnd
{
public:
    CDuelChartWnd();

    const CTAObj& GetCompared() const { return compared_; } // of no symbol, when it is the pane's own
    const CDuelLine& GetLine() const { return line_; }

    void Reload() override;
    void OnHidden() override;
    void OnDataNotify(const RvNotify& notify) override;
    CRect GetCompareTitleRect() const override { return comparedTitle_.GetNameRect(); }
    std::vector<std::vector<CString>> GetExportTable() const override { return {}; }

    int GetSubChartCount() const override { return 1; }
    CString GetSubChartName(int) const override { return "4"; }
    std::vector<InspectRow> GetToolExtent(int subChart, const ChartPoint& point) const override;

protected:
    bool OnCreate() override;
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnMouseLeave() override { SetComparedHovered(false); }
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    KChartPeriod GetIndicators() const override;
    TAPlotOptions GetOptions() const override;
    color::Slot GetNameColor() const override;
    void OnShownBarChanged() override;
    void OnColorsChanged();

    void LayoutBeside(CRect& room) override;
    void DrawUnderBars(CDC& dc, const CTAPlot::Area& area) override;
    void DrawBeside(CDC& dc) override;
    void DrawLeftScale(CDC& dc) const;
    void DrawHighLow(CDC& dc, const CTAPlot::Area& area, const CTAPlot::Area& own) const;
    void SetComparedHovered(bool isHovered);
    bool HasCompared() const { return compared_.GetKey().IsKnown(); }
    CPoint GetPlace(const CTAPlot::Area& area, int bar, double price) const;

    CTAObj compared_;
    CTAPlot comparedPlot_{compared_}; // for texts about its bars
    CDuelLine line_{analysis_, compared_};
    CTitleLine comparedTitle_;
    CRect leftScale_;
    CDRMarkLayer comparedRights_;
    CKYIconButton switch_;
};
