// A series as bars. A plot is laid out for a rectangle and then drawn; the series must be the same for both.
#pragma once

#include "chart/plots/Series.h"
#include "ui/Font.h"

class CDC;

namespace plot
{
enum class Labels { Hidden, Shown };

class CChartPlot
{
public:
    virtual ~CChartPlot() = default;
    virtual void Layout(const CFont& font, const CRect& rect, const CChartSeries& series) = 0;
    virtual void Draw(CDC& dc, const CChartSeries& series, Labels labels) const = 0;

protected:
    void FitLabels(const CFont& font, int length, const CChartSeries& series); // that the categories share

    CRect rect_;
    int categorySize_ = 0;
    CFont font_;
    int labelWidth_ = 0;
};

// From the bottom up, each with its label after it.
class CHorzBarPlot : public CChartPlot
{
public:
    void Layout(const CFont& font, const CRect& rect, const CChartSeries& series) override;
    void Draw(CDC& dc, const CChartSeries& series, Labels labels) const override;
};

// They stand on the base value, or hang from it.
class CColumnPlot : public CChartPlot
{
public:
    void SetScale(Range least, double base = 0); // what the scale holds beside the values
    void Layout(const CFont& font, const CRect& rect, const CChartSeries& series) override;
    void Draw(CDC& dc, const CChartSeries& series, Labels labels) const override;
    CRect GetBarRect(const CChartSeries& series, int index) const;

private:
    Range least_;
    double base_ = 0;
};

// Both steps, in the context's font.
void DrawPlot(CChartPlot& plot, CDC& dc, const CRect& rect, const CChartSeries& series, Labels labels);
} // namespace plot
