// Makes a window on which tools work (a CToolPaneBase) show an analysis: it answers the tools from its plot, and draws
// charts and drawings in their order. The window says what is loaded and where the plot lies.
#pragma once

#include "chart/ToolPaneBase.h"
#include "draw/ColorSet.h"
#include "panes/OwnerColors.h"
#include "ta/analysis/TAPlot.h"
#include "ui/DC.h"

template <class Base>
class CTAChartOf : public Base
{
public:
    const CTAObj& GetAnalysis() const { return analysis_; }
    const CTAPlot& GetPlot() const { return plot_; }
    // Where the inspector stands, or else the last one in view.
    int GetShownBar() const { return std::min(inspected_.value_or(plot_.GetEnd() - 1), analysis_.GetBarCount() - 1); }

    int GetSubChartCount() const override { return kSubChartCount + 1; }
    CString GetSubChartName(int subChart) const override { return plot_.GetSubChartName(subChart); }
    CString TrimSubChartName(const CString& name) const override { return name.substr(0, name.rfind(',')); }
    int GetDefaultSubChart() const override
    {
        return plot_.GetAreas().empty() ? 0 : CTAPlot::ToSubChart(plot_.GetAreas().front().chart);
    }
    std::optional<SubChartInfo> GetSubChartInfo(int subChart) const override { return plot_.GetSubChartInfo(subChart); }
    CRect GetDateAxisRect() const override { return plot_.GetDateAxis(); }
    CRect GetNewestPriceRect() const override { return plot_.GetNewestPriceRect(); }
    int GetBarPixelWidth() const override { return plot_.GetOptions().barWidth; }
    bool ShowsClosesOnly() const override { return plot_.GetOptions().type == ChartType::Line; }
    bool CanInspect() const override { return true; }

    std::optional<ChartPoint> PointToChartPoint(int subChart, CPoint at) const override
    {
        return plot_.GetToolBarAt(subChart, at);
    }
    std::optional<CPoint> ChartPointToPoint(int subChart, const ChartPoint& point) const override
    {
        return plot_.ToolValueToPos(subChart, point);
    }
    std::optional<ChartPoint> AnchorOfBar(int subChart, int bar) const override
    {
        return plot_.GetToolPoint(subChart, plot_.GetFirst() + bar);
    }
    std::optional<ChartPoint> FindAnchorBar(int subChart, const ChartToolRef& anchor) const override
    {
        // Trades may share a second: then only the index tells them apart.
        std::optional<ChartPoint> point = plot_.GetToolPoint(subChart, anchor.bar);
        if (!point || point->date != anchor.date || point->time != anchor.time)
            point = plot_.FindToolBar(subChart, anchor.date, anchor.time);
        // The bar was told with another opening price when the anchor was set: there have been dividends since.
        const bool isAdjusted = subChart == 0 && anchor.opening > 0;
        if (point) point->price = isAdjusted ? anchor.price * (point->open / double(anchor.opening)) : anchor.price;
        return point;
    }
    void AdjustAnchor(const ChartPoint& point, ChartToolRef& anchor) const override
    {
        const bool isAdjusted = CFrequencyUtility::IsAdjustDWM(analysis_.GetFrequency()) && point.open > 1;
        anchor.bar = isAdjusted ? -1 : plot_.GetFirst() + point.bar;
        anchor.opening = isAdjusted ? point.open : 0;
    }

    CString FormatValue(int subChart, double value) const override { return plot_.FormatToolValue(subChart, value); }
    CString FormatChartPoint(int, const ChartPoint& point) const override
    {
        return plot_.GetInspectText(plot_.GetFirst() + point.bar);
    }
    std::vector<InspectRow> GetToolExtent(int, const ChartPoint& point) const override
    {
        return plot_.GetToolExtent(plot_.GetFirst() + point.bar, GetOwnerColorSet(*this));
    }

    void ShowToolValue(const std::optional<SubChartPoint>& at) override
    {
        Base::ShowToolValue(at);
        const auto bar = at && this->IsInspecting() ? std::optional(plot_.GetFirst() + at->point.bar) : std::nullopt;
        if (std::exchange(inspected_, bar) != bar) OnShownBarChanged();
    }

    void InspectLastBar()
    {
        const auto point = plot_.GetToolPoint(this->GetToolSubChart(), plot_.GetEnd() - 1);
        if (!point || !this->IsInspecting()) return;
        this->NotifyToolValue(
            {.date = point->date, .time = point->time, .price = point->price, .bar = plot_.GetEnd() - 1});
        this->SetAtLatest(plot_.ShowsNewest());
    }

protected:
    virtual void OnShownBarChanged()
    {
        for (const CTAPlot::Area& area : plot_.GetAreas())
            this->InvalidateRect(area.title);
    }

    // After the plot has other bars, values or places. The inspector stays on its bar, or goes on with the newest.
    virtual void OnPlotChanged()
    {
        this->Invalidate();
        if (!this->IsInspecting()) return inspected_.reset();
        const bool isInView = inspected_ && *inspected_ >= plot_.GetFirst() && *inspected_ < plot_.GetEnd();
        if (this->IsAtLatest() || !isInView) InspectLastBar();
        else if (const auto at = this->QueryToolPoint()) this->NotifyToolValue(*at);
        this->RefreshInspector();
    }

    void TakeNotification(const RvNotify& notify)
    {
        const CTAObj::Change change = analysis_.OnRvDataNotify(notify);
        if (change == CTAObj::Change::None) return;
        // Most trades move nothing but their own bar. Drawings and the inspector may hang on that.
        const bool isAlone = plot_.Refresh(change) == CTAObj::Change::NewestBar && this->GetDrawings().empty();
        if (!isAlone || this->IsInspecting()) return OnPlotChanged();
        this->InvalidateRect(plot_.GetNewestBarRect());
        OnShownBarChanged();
    }

    virtual void DrawUnderBars(CDC&, const CTAPlot::Area&) {}

    // All but the active tool, which comes last of a paint.
    void DrawCharts(CDC& dc)
    {
        const CColorSet& colors = GetOwnerColorSet(*this);
        plot_.DrawGround(dc, colors);
        for (const CTAPlot::Area& area : plot_.GetAreas()) {
            if (!dc.RectVisible(area.frame)) continue;
            this->DrawToolDataFor(dc, CTAPlot::ToSubChart(area.chart));
            DrawUnderBars(dc, area);
            plot_.DrawChart(dc, colors, area);
            plot_.DrawTitle(dc, colors, area, GetShownBar());
        }
        plot_.DrawAxes(dc, colors);
        for (const CTAPlot::Area& area : plot_.GetAreas())
            this->UpdateToolData(dc, CTAPlot::ToSubChart(area.chart));
        this->DrawToolData(dc);
    }

    CTAObj analysis_;
    CTAPlot plot_{analysis_};

private:
    std::optional<int> inspected_;
};
