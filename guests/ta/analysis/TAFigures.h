// Draws bars and the lines of indicators into one chart of a plot. It lives for one paint.
#pragma once

#include "resources/colors/Schemes.h"
#include "ta/analysis/TAPlot.h"

#include <functional>

class CTAFigures
{
public:
    static constexpr int kStartMarkHeight = 8;

    CTAFigures(CDC& dc, const CColorSet& colors, const CTAPlot& plot, const CTAPlot::Area& area);

    void DrawBars() const;
    void DrawBehindBars(const CTAIndicator& overlay) const;
    void DrawOverBars(const CTAIndicator& overlay) const;
    void DrawLines(const CTAIndicator& indicator) const;
    void DrawStartMark(const CTAIndicator& overlay) const;
    void DrawHighLow() const;

    // It has a gap where a value is missing, and a value between two gaps is a dot.
    void DrawCurve(color::Slot color, int width, int end, const std::function<double(int bar)>& getValue) const;
    // Beside a point of the chart, to which a stroke leads.
    struct Label {
        CString text;
        color::Slot color = color::Text;
        CPoint tip;
        CPoint end;
        CRect place;
    };
    enum class Side { Above = -1, Below = 1 };
    Label PlaceLabel(int bar, double value, CString text, Side side, color::Slot color) const;
    void DrawLabel(const Label& label) const;
    std::array<Label, 2> GetHighLowLabels() const; // of the bars in view

private:
    using Line = CTAIndicator::Line;
    enum class Layer { Bars, Labels };

    int PriceToY(double whole) const { return area_.ToY(whole * unit_); }
    void FillColumn(int bar, int y1, int y2, int width, color::Slot color) const;
    void DrawLine(const CTAIndicator& indicator, const Line& line) const;
    void DrawLegs(const CTAIndicator& zigzag, color::Slot color) const;
    void DrawCloud(const CTAIndicator& ichimoku) const;
    void DrawPriceVolumes(const IndicatorSetting& setting, Layer layer) const;

    CDC& dc_;
    const CColorSet& colors_;
    const CTAPlot& plot_;
    const CTAPlot::Area& area_;
    const KBars bars_;
    const double unit_;
    const int first_;
    const int end_;
    const int from_; // the first bar that this paint shows
    const int body_; // the width of a candle: odd, so that the wick is in its middle
};
