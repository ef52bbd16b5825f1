/*
 * Builds figures in pixels from anchor points or bar places, without a chart or a device context.
 * Most builders first turn away anchors that span nothing, then hand a point and a direction to
 * ClipLineToRect, which cuts the line to the room. The Fibonacci and speed figures first order
 * their anchors by x, so it does not matter which was placed first. Rows grow downwards
 * throughout, so a smaller y is higher.
 */
#include "chart/tools/Figures.h"

#include "chart/tools/Statistics.h"

#include <cmath>

namespace
{
constexpr double kGoldenRatios[] = {0.382, 0.5, 0.618};
constexpr double kThirds[] = {0, 0.333, 0.666};

// From the left point, through these shares of the way back from the right point's height to its own.
std::vector<Polyline> MakeRays(CPoint left, CPoint right, std::span<const double> ratios, const CRect& room)
{
    // For a left point (0, 100) and a right one (100, 0), the ratio 0.382 gives the direction
    // (100, -61.8), which meets the right point's column at row 38.2. On level points the rays
    // would coincide, so one is enough.
    const RealPoint way = ToReal(right - left);
    std::vector<Polyline> rays;
    for (const double ratio : way.y == 0 ? ratios.first(1) : ratios)
        rays.push_back(ClipLineToRect(ToReal(left), {way.x, way.y * (1 - ratio)}, room, Reach::Forward));
    return rays;
}

void OrderByX(CPoint& a, CPoint& b)
{
    if (a.x > b.x) std::swap(a, b);
}
} // namespace

Figure MakeTrend(CPoint a, CPoint b, const CRect& room)
{
    // Equal points have no direction between them, and a zero direction would be clipped to
    // nothing.
    return {room, {ClipLineToRect(ToReal(a), a == b ? RealPoint{1, 0} : ToReal(b - a), room)}};
}

Figure MakeSegment(CPoint a, CPoint b, const CRect& room) { return a == b ? Figure{} : Figure{room, {{a, b}}}; }

Figure MakeRectangle(CPoint a, CPoint b, const CRect& room)
{
    if (Span(a, b).IsEmpty()) return {};
    return {.room = room, .lines = {MakeBox(a, b)}, .area = MakeBox(a, b)};
}

Figure MakeEllipse(CPoint a, CPoint b, const CRect& room)
{
    const CRect box = Span(a, b);
    // A flat box has no curve to show: it becomes a line, or nothing when the points are equal.
    if (box.IsEmpty()) return MakeSegment(a, b, room);
    const RealPoint radii{box.Width() / 2.0, box.Height() / 2.0};
    const Polyline outline = MakeArc({box.left + radii.x, box.top + radii.y}, radii, 0, 1);
    return {.room = room, .lines = {outline}, .area = outline};
}

Figure MakeParallels(CPoint a, CPoint b, CPoint c, const CRect& room)
{
    constexpr double kNarrowest = 2.5;
    if (a == b) return {};
    // Distances are measured along the axis that the lines cross.
    const RealPoint way = ToReal(b - a);
    // Dividing by the longer side keeps the divisor from being zero, as the points differ.
    const bool isFlat = std::abs(way.y) < std::abs(way.x);
    const auto distance = [&](CPoint point) {
        const RealPoint to = ToReal(point - a);
        return isFlat ? to.y - to.x * way.y / way.x : to.x - to.y * way.x / way.y;
    };
    // With a = (0, 0), b = (100, 50) and c = (40, 50), the distance is 50 - 40 * 0.5 = 30, so the
    // parallels lie 30 rows apart. The lower limit also keeps the division by step sound and the
    // number of lines bounded.
    const double step = std::abs(distance(c));
    if (step < kNarrowest) return {};

    // The distance is linear in the point, so its extremes over the room are found at the corners.
    // With least = -70 and step = 30 the first member is -2, at -60.
    const auto [least, most] = std::minmax({distance(room.TopLeft()),
                                            distance({room.right, room.top}),
                                            distance({room.left, room.bottom}),
                                            distance({room.right, room.bottom})});
    Figure figure{room};
    for (double member = std::ceil(least / step); member * step <= most; ++member) {
        const RealPoint through{a.x + (isFlat ? 0 : member * step), a.y + (isFlat ? member * step : 0)};
        figure.lines.push_back(ClipLineToRect(through, way, room));
    }
    return figure;
}

Figure MakeGannFan(CPoint origin, CPoint corner, const CRect& room)
{
    if (origin == corner) return {};
    Figure figure{.room = room, .guides = {MakeBox(origin, corner)}};
    const RealPoint way = ToReal(corner - origin);
    const auto addRay = [&](RealPoint direction) {
        Polyline ray = ClipLineToRect(ToReal(origin), direction, room, Reach::Forward);
        // When the corner is level with or straight above the origin, dividing the zero side
        // changes nothing and several rays coincide. One of them is kept.
        if (std::ranges::count(figure.lines, ray) == 0) figure.lines.push_back(std::move(ray));
    };
    addRay(way);
    // A way of (80, 40) gives (10, 40) and (80, 5) for the divisor 8: one steeper and one flatter
    // than the diagonal.
    for (const int divisor : {8, 4, 3, 2}) {
        addRay({way.x / divisor, way.y});
        addRay({way.x, way.y / divisor});
    }
    return figure;
}

Figure MakeFibArcs(CPoint a, CPoint b, const CRect& room)
{
    if (a.x == b.x) return {};
    OrderByX(a, b);
    Figure figure{.room = room, .guides = {{a, b}}};
    // In turns against the clock: 0 begins the upper half, 0.5 the lower and 0.25 the left one. A
    // left point higher on the screen has the smaller y and so gets the upper half.
    const double start = a.y == b.y ? 0.25 : a.y < b.y ? 0 : 0.5;
    const double length = std::hypot(b.x - a.x, b.y - a.y);
    for (const double ratio : kGoldenRatios)
        figure.lines.push_back(MakeArc(ToReal(b), {ratio * length, ratio * length}, start, start + 0.5));
    return figure;
}

Figure MakeFibFan(CPoint a, CPoint b, const CRect& room)
{
    if (a.x == b.x) return {};
    OrderByX(a, b);
    Figure figure{.room = room, .guides = {{a, b}}};
    if (a.y != b.y) figure.lines = MakeRays(a, b, kGoldenRatios, room);
    return figure;
}

Figure MakeSpeedLines(CPoint a, CPoint b, const CRect& room)
{
    if (a.x == b.x) return {};
    OrderByX(a, b);
    return {.room = room, .lines = MakeRays(a, b, kThirds, room)};
}

Figure MakeChannel(std::span<const BarPlace> bars, const CRect& room)
{
    std::vector<double> x;
    std::vector<double> closes;
    for (const BarPlace& bar : bars) {
        x.push_back(bar.x);
        closes.push_back(bar.close);
    }
    const auto fit = FitLine(x, closes);
    if (!fit) return {};

    double upper = fit->intercept;
    double lower = fit->intercept;
    for (const BarPlace& bar : bars) {
        // Each bar's own intercept, if a line of the fitted slope went through its high. The least
        // one is highest on the screen; starting from the fit keeps the bounds on either side of
        // it.
        upper = std::min(upper, bar.high - fit->slope * bar.x);
        lower = std::max(lower, bar.low - fit->slope * bar.x);
    }
    Figure figure{room};
    for (const double intercept : {fit->intercept, upper, lower})
        figure.lines.push_back(ClipLineToRect({0, intercept}, {1, fit->slope}, room));
    for (const int end : {bars.front().x, bars.back().x})
        figure.guides.push_back({{end, room.top}, {end, room.bottom}});
    return figure;
}

Polyline BuildArrow(CPoint at, int size, ArrowDirection direction)
{
    const int barb = size > 0 ? size : 2;
    const int shaft = barb / 2;
    const int step = direction == ArrowDirection::Up ? -barb : barb;
    // Size 4 and Up give a tip 8 rows above the point, a head that ends 4 above it and a shaft
    // that ends 4 below.
    Polyline corners = {
        {0, 2 * step}, {-barb, step}, {-shaft, step}, {-shaft, -step}, {shaft, -step}, {shaft, step}, {barb, step}};
    corners.push_back(corners.front());
    for (CPoint& corner : corners)
        corner = corner + at;
    return corners;
}
