// Stocks as bubbles: how much of the market's turnover each has, against how its price has changed.
#pragma once

#include "core/Color.h"
#include "core/Geometry.h"
#include "core/Text.h"

#include <vector>

struct BubblePoint {
    CString symbol;
    CString name;
    double share = 0; // of the market's turnover, in percent: the bubble's size
    double x = 0;     // that, or how much it is above the usual one
    double change = 0;
};

struct Bubble {
    std::size_t point = 0;
    CPoint center;
    int radius = 0;
    COLORREF color;
    bool Contains(CPoint at) const;
};

// Where values lie in a chart. The axes cross at the origin.
class CBubbleScale
{
public:
    CBubbleScale() = default;
    CBubbleScale(const CRect& chart, const std::vector<BubblePoint>& points, bool hasGaps, int labelWidth);

    const CRect& GetChart() const { return chart_; }
    CPoint GetOrigin() const { return origin_; }
    CPoint ToPixel(double x, double change) const;
    double GetMostX() const { return highX_; }
    double GetLeastX() const { return lowX_; }
    double GetMostChange() const { return highChange_; }
    double GetLeastChange() const { return lowChange_; }

private:
    CRect chart_;
    CPoint origin_;
    double lowX_ = 0;
    double highX_ = 1;
    double lowChange_ = -1;
    double highChange_ = 1;
};

// The largest first, so that none hides a smaller one. Those of a few symbols are twice as large, and stay in the
// chart.
std::vector<Bubble> PlaceBubbles(const CBubbleScale& scale, std::vector<BubblePoint>& points, bool hasGaps,
                                 bool isMarket);
