// Shows an analysis in a rectangle: the main chart and the sub-charts one above the other, their scales at the right,
// the dates below. It knows which bars are in view and where each value lies; it has no window.
//
// Its owner calls Layout when size or settings change, and Refresh whenever the analysis has.
#pragma once

#include "bars/InspectRow.h"
#include "chart/ValueScale.h"
#include "draw/Fonts.h"
#include "model/ChartPoint.h"
#include "resources/colors/Schemes.h"
#include "ta/analysis/TAObj.h"
#include "ta/settings/KChartModeData.h"

#include <functional>

class CColorSet;
class CDC;

struct TAPlotOptions {
    static TAPlotOptions From(const CKChartModeData& settings, int frequency);

    std::vector<int> charts = {kMainChart, 0}; // from top to bottom
    ChartType type = ChartType::Candles;
    bool isLogarithmic = false;
    int barWidth = 8;
    int blanks = 2; // places behind the newest bar
    int lineWidth = 1;
    int mainHeight = 3;  // as many sub-charts'
    int titleIndent = 0; // of the main chart, for a button
    std::optional<int> selected;
    bool grid = true;
    bool highLow = false;
    bool titleValues = true;
    bool startMarks = false;
    bool overlayAxisMarks = false;
    bool averageAxisMarks = false;
    color::Slot closeColor = color::CloseLine;  // of the line through the closes
    color::Slot scaleColor = color::ChartLabel; // of the main chart's
    // How many times its low the high of the main scale must be at least, for the bars in view. Mostly it is none.
    std::function<double(int first, int end)> leastRatio;
};

class CTAPlot
{
public:
    // One chart. Its values are as the customer reads them.
    struct Area {
        int chart = kMainChart;
        CRect frame;
        CRect title; // inside the frame's upper edge
        CRect body;  // the rest
        ValueScale scale;
        bool isLogarithmic = false; // the scale is one of logarithms

        int ToY(double value) const;
        double ToValue(int y) const;
        CString FormatRow(int y) const; // its value, only as exactly as the eye can tell it
    };
    struct DateLabel {
        int x = 0; // of its bar
        CRect rect;
        CString text;
    };
    struct AxisLabel {
        int y = 0;
        CString text;
    };

    explicit CTAPlot(CTAObj& analysis) : analysis_(analysis) {}

    void Layout(const CRect& rect, const CModeFontSet& fonts, TAPlotOptions options);
    // The view stays on its bars, or at the newest ones when it was there.
    // Answers with what it means for the picture, in which a new scale moves all bars.
    CTAObj::Change Refresh(CTAObj::Change change = CTAObj::Change::Reloaded);
    void ShowNewest();
    bool ScrollBy(int bars); // to older ones when negative. False: it stays

    // --- The view. Places are bars, and blank ones behind them.
    int GetFirst() const { return first_; }
    int GetEnd() const { return std::min(first_ + places_, analysis_.GetBarCount()); } // of the bars in view
    int GetPlaces() const { return places_; }
    int GetTotal() const { return analysis_.GetBarCount() + options_.blanks; }
    bool ShowsNewest() const { return GetEnd() == analysis_.GetBarCount(); }
    const TAPlotOptions& GetOptions() const { return options_; }

    // --- Places.
    const CTAObj& GetAnalysis() const { return analysis_; }
    const std::vector<Area>& GetAreas() const { return areas_; }
    const Area* FindArea(int chart) const;
    const Area* FindAreaAt(CPoint at) const; // its scale belongs to it
    const CRect& GetDateAxis() const { return dateAxis_; }
    const std::vector<DateLabel>& GetDateLabels() const { return dates_; }
    std::vector<AxisLabel> GetScaleLevels(const Area& area) const;
    int SlotToX(int bar) const { return left_ + (bar - first_) * options_.barWidth + options_.barWidth / 2; }
    int XToSlot(int x) const;         // the nearest bar in view
    CRect GetNewestBarRect() const;   // with the lines that lead to it, and the scales
    CRect GetNewestPriceRect() const; // on the scale; empty while its bar is out of view

    // --- For the tools, which count the main chart as 0 and its prices in whole numbers.
    static int ToSubChart(int chart) { return chart + 1; }
    static CString GetIndicatorName(const IndicatorSetting& setting); // drawings are stored under it
    CString GetSubChartName(int subChart) const;
    std::optional<SubChartInfo> GetSubChartInfo(int subChart) const;
    std::optional<ChartPoint> GetToolPoint(int subChart, int bar) const; // counted among all bars
    std::optional<ChartPoint> GetToolBarAt(int subChart, CPoint at) const;
    std::optional<CPoint> ToolValueToPos(int subChart, const ChartPoint& point) const;
    std::optional<ChartPoint> FindToolBar(int subChart, int date, int time) const;
    CString FormatToolValue(int subChart, double value) const;
    CString GetInspectText(int bar) const;
    std::vector<InspectRow> GetToolExtent(int bar, const CColorSet& colors) const;

    // --- Drawing, in this order. The titles tell the values of the bar that is given.
    void DrawGround(CDC& dc, const CColorSet& colors) const;
    void DrawChart(CDC& dc, const CColorSet& colors, const Area& area) const;
    void DrawTitle(CDC& dc, const CColorSet& colors, const Area& area, int bar) const;
    void DrawAxes(CDC& dc, const CColorSet& colors) const;

    const CFontRef& GetFont() const { return font_; }

private:
    struct Anchor {
        int bar = 0;
        int date = 0;
        int time = 0;
        int blanks = 0; // in view behind it
    };

    std::vector<const CTAIndicator*> GetIndicators(const Area& area) const;
    bool HangsOnNewestBar() const;
    void PlaceView();
    struct Extremes;
    Extremes FindExtremes(const Area& area) const; // of all that it shows
    void CalcScale(Area& area) const;
    void CalcDateLabels();
    int FindLastTold(const CTAIndicator& indicator, int bar) const;

    int GetNewestClose() const;
    CRect GetScaleRect(const Area& area, int y) const;
    void DrawScale(CDC& dc, const CColorSet& colors, const Area& area) const;
    void DrawLevels(CDC& dc, const Area& area, const CRect& newest) const;
    void DrawOverlayMarks(CDC& dc, const CColorSet& colors, const Area& area) const;
    void DrawNewestPrice(CDC& dc, const CColorSet& colors, const CRect& place) const;

    CTAObj& analysis_;
    TAPlotOptions options_;
    CFontRef font_;
    CRect rect_;
    CRect dateAxis_;
    std::vector<Area> areas_;
    std::vector<DateLabel> dates_;

    int places_ = 1;
    int first_ = 0;
    int left_ = 0;
    int labelledCount_ = 0;
    std::optional<Anchor> anchor_; // the last bar in view; none: the newest
};

// Against the close before it; on a day without dividend or rights that is the same as against the reference price.
std::optional<int> GetPriceBefore(const CTAObj& analysis, KBars bars, int bar);
// Of a rise, a fall or neither.
color::Slot GetChangeColor(int price, int before);
