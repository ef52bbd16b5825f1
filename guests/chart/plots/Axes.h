// The axes of the performance chart. Each is laid out for the plot, from which it may take room, and keeps only the
// labels that can be read.
#pragma once

#include "chart/plots/Series.h"
#include "core/Geometry.h"

class CDC;
class CFont;

namespace plot
{
class CChartAxis
{
public:
    virtual ~CChartAxis() = default;

    void SetArea(const CRect& area) { rect_ = area; } // around plot and axes
    virtual void SetRect(const CRect& plot);          // below it
    const CRect& GetRect() const { return rect_; }
    Range GetRange() const { return range_; }
    virtual int MapValue(double value) const;

    std::vector<CRect> GetLabelRects() const;
    std::vector<CString> GetLabelTexts() const;
    virtual void DrawLabels(CDC& dc, COLORREF color) const = 0;
    virtual void DrawGrid(CDC&, const CRect& /*plot*/, COLORREF) const {}

protected:
    struct Label {
        CString text;
        CRect rect;
        double value = 0;
    };
    void DrawTexts(CDC& dc, COLORREF color, unsigned align) const;

    CRect rect_;
    Range range_;
    std::vector<Label> labels_;
};

class CTimeAxis : public CChartAxis
{
public:
    void LayoutValues(const CFont& font, std::span<const double> values);
    void DrawLabels(CDC& dc, COLORREF color) const override;
    void DrawGrid(CDC& dc, const CRect& plot, COLORREF color) const override;
};

// Labels that are too close take two rows, are then cut to one character, and at last left out.
class CCategoryAxis : public CChartAxis
{
public:
    void LayoutLabels(const CFont& font, std::span<const CString> texts, CRect& plot);
    void DrawLabels(CDC& dc, COLORREF color) const override;

private:
    enum class Rows { One, Two };
    bool PlaceLabels(const CFont& font, std::span<const CString> texts, Rows rows); // false: they overlap
};

class CValueAxis : public CChartAxis
{
public:
    void SetRect(const CRect& plot) override; // to its left
    void LayoutValues(const CFont& font, std::span<const double> values, CRect& plot);
    int MapValue(double value) const override;
    void DrawLabels(CDC& dc, COLORREF color) const override;
    void DrawGrid(CDC& dc, const CRect& plot, COLORREF color) const override;

private:
    void FixLabels();

    std::vector<double> ticks_;
    int lineHeight_ = 0;
};
} // namespace plot
