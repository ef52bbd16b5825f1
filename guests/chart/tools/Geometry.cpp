/*
 * Does the pixel arithmetic under the figures: clipping, hit tests, boxes and arcs. Clip is the
 * core, which treats a line as a point plus t times a direction and narrows the range of t; lines,
 * rays and the sides of polylines differ just in the range they start with. Results go back to
 * whole pixels through ToPixel.
 */
#include "chart/tools/Geometry.h"

#include <cmath>
#include <limits>
#include <numbers>

namespace
{
constexpr int kTolerance = 2;
constexpr double kEndless = std::numeric_limits<double>::infinity();

// Of through + t * direction, for t between the two bounds.
Polyline Clip(RealPoint through, RealPoint direction, const CRect& room, double first, double last)
{
    // Narrows first and last to the part of t inside one pair of edges, and tells whether any is
    // left. A line parallel to the edges sets no bounds on t: it is either between them or not. A
    // negative step swaps entry and exit, hence the min and max.
    const auto narrow = [&](double at, double step, double least, double most) {
        if (step == 0) return at >= least && at <= most;
        const double a = (least - at) / step;
        const double b = (most - at) / step;
        first = std::max(first, std::min(a, b));
        last = std::min(last, std::max(a, b));
        return first <= last;
    };
    // A direction that is not zero makes at least one axis bound t on both sides, so endless ends
    // are finite by the time they are turned into points.
    if (room.IsEmpty() || (direction.x == 0 && direction.y == 0)) return {};
    if (!narrow(through.x, direction.x, room.left, room.right)) return {};
    if (!narrow(through.y, direction.y, room.top, room.bottom)) return {};
    const auto at = [&](double t) { return ToPixel({through.x + t * direction.x, through.y + t * direction.y}); };
    return {at(first), at(last)};
}
} // namespace

CPoint ToPixel(RealPoint point)
{
    // Clamped before rounding, so the value fits an int. Two such points differ by 1e9 at most,
    // which still fits.
    constexpr double kFarthest = 5e8;
    const auto round = [&](double value) { return int(std::lround(std::clamp(value, -kFarthest, kFarthest))); };
    return {round(point.x), round(point.y)};
}

CRect Span(CPoint a, CPoint b)
{
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}

CPoint Confine(CPoint at, const CRect& room)
{
    // Right and bottom are outside the room, hence the 1. Taking the max last yields the left or
    // top edge when the room is empty.
    return {std::max(std::min(at.x, room.right - 1), room.left), std::max(std::min(at.y, room.bottom - 1), room.top)};
}

Polyline ClipLineToRect(RealPoint through, RealPoint direction, const CRect& room, Reach reach)
{
    return Clip(through, direction, room, reach == Reach::Forward ? 0 : -kEndless, kEndless);
}

std::vector<Polyline> ClipPolyline(const Polyline& line, const CRect& room)
{
    std::vector<Polyline> pieces;
    for (std::size_t index = 1; index < line.size(); ++index) {
        const Polyline piece = Clip(ToReal(line[index - 1]), ToReal(line[index] - line[index - 1]), room, 0, 1);
        if (piece.empty()) continue;
        // Sides that meet inside the room are joined into one piece. A line that leaves and comes
        // back elsewhere starts a new one.
        if (!pieces.empty() && pieces.back().back() == piece.front()) pieces.back().push_back(piece.back());
        else pieces.push_back(piece);
    }
    return pieces;
}

// The band is two pixels along the axis that the line crosses, so a slanting line is a little easier to hit.
bool HitTestLine(CPoint from, CPoint to, CPoint at)
{
    // The test below is for an endless line; this box cuts it to the segment, and alone decides
    // when both ends are equal.
    const CRect around = Span(from, to).Inflate(kTolerance, kTolerance);
    if (at.x < around.left || at.x > around.right || at.y < around.top || at.y > around.bottom) return false;
    const auto [dx, dy] = ToReal(to - from);
    const auto [u, v] = ToReal(at - from);
    // Multiplied out to avoid a division. For a way of (100, 0) it means |v| <= 2, for (100, 100)
    // it means |u - v| <= 4.
    return std::abs(u * dy - v * dx) * std::max(std::abs(dx), std::abs(dy)) <= kTolerance * (dx * dx + dy * dy);
}

bool HitTestPolyline(const Polyline& line, CPoint at)
{
    return std::ranges::adjacent_find(line, [at](CPoint a, CPoint b) { return HitTestLine(a, b, at); }) != line.end();
}

bool HitTestPolygon(const Polyline& corners, CPoint at)
{
    bool isInside = false;
    for (std::size_t index = 0; index < corners.size(); ++index) {
        const RealPoint a = ToReal(corners[index]);
        const RealPoint b = ToReal(corners[(index + 1) % corners.size()]);
        // Counts the sides crossed to the right of the point; an odd count is inside. The uneven
        // comparison counts a shared corner once and skips level sides, which would divide by
        // zero.
        if ((a.y > at.y) != (b.y > at.y) && at.x < a.x + (at.y - a.y) * (b.x - a.x) / (b.y - a.y)) isInside = !isInside;
    }
    return isInside;
}

Polyline MakeBox(CPoint a, CPoint b) { return {a, {b.x, a.y}, b, {a.x, b.y}, a}; }

// So many corners that no side is a quarter of a pixel away from the curve.
Polyline MakeArc(RealPoint center, RealPoint radii, double from, double to)
{
    constexpr double kTurn = 2 * std::numbers::pi;
    const double wanted = std::abs(to - from) * kTurn * std::sqrt(std::max(radii.x, radii.y) / 2);
    // A full turn of radius 50 wants 31.4 sides and gets 32. A multiple of four puts corners at
    // the four extremes, so a full ellipse touches its box.
    const int sides = int(std::clamp(wanted, 8.0, 512.0)) / 4 * 4 + 4;
    Polyline arc;
    for (int corner = 0; corner <= sides; ++corner) {
        const double angle = (from + (to - from) * corner / sides) * kTurn;
        arc.push_back(ToPixel({center.x + radii.x * std::cos(angle), center.y - radii.y * std::sin(angle)}));
    }
    return arc;
}
