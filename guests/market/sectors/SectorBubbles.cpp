/*
 * Turns stocks into circles on a chart. CBubbleScale first measures the extremes of the points and
 * fixes where the axes cross; PlaceBubbles then maps the points through that scale and sizes each
 * circle by its share. Both need the same points and the same hasGaps, as values far beyond the
 * measured extremes would land outside the chart.
 */
#include "market/sectors/SectorBubbles.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace
{
constexpr COLORREF kColors[] = {
    RGB(188, 117, 27),  RGB(47, 113, 152),  RGB(35, 154, 253),  RGB(255, 1, 255),   RGB(67, 4, 178),
    RGB(40, 133, 88),   RGB(253, 203, 80),  RGB(199, 206, 55),  RGB(255, 0, 0),     RGB(182, 135, 242),
    RGB(121, 131, 0),   RGB(90, 16, 238),   RGB(165, 229, 205), RGB(251, 135, 135), RGB(109, 156, 198),
    RGB(246, 207, 109), RGB(26, 166, 250),  RGB(61, 198, 143),  RGB(0, 242, 255),   RGB(90, 16, 238),
    RGB(80, 124, 167),  RGB(250, 250, 135), RGB(202, 199, 253), RGB(254, 106, 254), RGB(255, 78, 78),
    RGB(0, 160, 171),   RGB(163, 39, 165),  RGB(239, 174, 0),   RGB(177, 177, 206), RGB(121, 131, 0)};

// How much of the chart all bubbles together would cover, by its shape.
double GetCover(double shape)
{
    // Ordered from wide to narrow, and the first entry that fits wins: a chart 0.9 times as wide
    // as high passes 0.8, so its bubbles together take 1/12 of its area.
    constexpr std::pair<double, double> kCovers[] = {
        {2, 24}, {1.5, 20}, {1, 16}, {0.8, 12}, {0.7, 24}, {0.6, 30}, {0.5, 36}};
    for (const auto& [from, part] : kCovers)
        if (shape >= from) return 1 / part;
    return 1.0 / 48;
}
} // namespace

bool Bubble::Contains(CPoint at) const
{
    const CPoint away = at - center;
    return away.x * away.x + away.y * away.y <= radius * radius;
}

CBubbleScale::CBubbleScale(const CRect& chart, const std::vector<BubblePoint>& points, bool hasGaps, int labelWidth)
    : chart_(chart), lowX_(hasGaps ? -1 : 0)
{
    constexpr double kRoom = 1.5;
    for (const BubblePoint& point : points) {
        lowX_ = std::min(lowX_, hasGaps ? point.x : 0);
        highX_ = std::max(highX_, point.x);
        lowChange_ = std::min(lowChange_, point.change);
        highChange_ = std::max(highChange_, point.change);
    }
    lowX_ *= kRoom;
    highX_ *= kRoom;
    lowChange_ -= 1;
    highChange_ += 1;
    // With gaps the vertical axis divides the width in proportion: lowX_ -1.5 and highX_ 4.5 put
    // it at a quarter. The clamp below leaves labelWidth free on both sides; in a chart too narrow
    // for that, the left side wins.
    const int left = hasGaps ? static_cast<int>(-lowX_ / (highX_ - lowX_) * chart.Width()) : labelWidth;
    origin_ = {chart.left + std::max(std::min(left, chart.Width() - labelWidth), labelWidth),
               chart.top + static_cast<int>(highChange_ / (highChange_ - lowChange_) * chart.Height())};
}

CPoint CBubbleScale::ToPixel(double x, double change) const
{
    // Each side has its own scale, because the clamped origin need not divide the width in the
    // proportion of lowX_ to highX_.
    const double part = x >= 0 ? x / highX_ * (chart_.right - origin_.x) : -(x / lowX_) * (origin_.x - chart_.left);
    return {origin_.x + static_cast<int>(std::lround(part)),
            origin_.y - static_cast<int>(std::lround(change / (highChange_ - lowChange_) * chart_.Height()))};
}

std::vector<Bubble> PlaceBubbles(const CBubbleScale& scale, std::vector<BubblePoint>& points, bool hasGaps,
                                 bool isMarket)
{
    constexpr int kSmallest = 2;
    // Sorts the caller's own vector; Bubble::point is an index into this new order and goes stale
    // if the points are sorted again.
    std::ranges::stable_sort(points, std::greater(), &BubblePoint::share);
    const CRect& chart = scale.GetChart();
    const double width = chart.Width(), height = chart.Height();
    const double cover = GetCover(width / std::max(height, 1.0)) * width * height;
    std::vector<Bubble> bubbles;
    for (std::size_t point = 0; point < points.size(); ++point) {
        const BubblePoint& stock = points[point];
        const CPoint center = scale.ToPixel(stock.x, stock.change);
        if (stock.share <= 0 || (!hasGaps && stock.x == 0) || center == scale.GetOrigin()) continue;
        // The area follows the share: in a chart of 800 by 400 the cover is 320000 / 24 = 13333,
        // so 10 percent gives 1333 and a radius of 21.
        int radius =
            std::max(static_cast<int>(std::lround(std::sqrt(cover * stock.share / 100 / std::numbers::pi))), kSmallest);
        if (!isMarket) {
            const int room = std::min(
                {center.x - chart.left, chart.right - center.x, center.y - chart.top, chart.bottom - center.y});
            radius = std::max(std::min(2 * radius, room), kSmallest);
        }
        // Colors go by bubbles placed, so skipped stocks use none up, and they repeat after the
        // end of the table.
        bubbles.push_back({point, center, radius, kColors[bubbles.size() % std::size(kColors)]});
    }
    return bubbles;
}
