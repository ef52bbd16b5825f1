// Lines and curves in pixels. Points may lie very far outside the chart: all is reckoned in real numbers and cut to a
// room before it is drawn.
#pragma once

#include "core/Geometry.h"

#include <optional>
#include <vector>

using Polyline = std::vector<CPoint>;

struct RealPoint {
    double x = 0;
    double y = 0;
};
inline RealPoint ToReal(CPoint point) { return {double(point.x), double(point.y)}; }
CPoint ToPixel(RealPoint point);

CRect Span(CPoint a, CPoint b); // the rectangle with these corners
CPoint Confine(CPoint at, const CRect& room);

// What lies in the room of the line through a point, or of the ray from it. Empty: nothing.
enum class Reach { BothWays, Forward };
Polyline ClipLineToRect(RealPoint through, RealPoint direction, const CRect& room, Reach reach = Reach::BothWays);
// The pieces that lie in the room.
std::vector<Polyline> ClipPolyline(const Polyline& line, const CRect& room);

// Within two pixels.
bool HitTestLine(CPoint from, CPoint to, CPoint at);
bool HitTestPolyline(const Polyline& line, CPoint at);
bool HitTestPolygon(const Polyline& corners, CPoint at);

Polyline MakeBox(CPoint a, CPoint b); // closed
// Angles in turns, against the clock from the right.
Polyline MakeArc(RealPoint center, RealPoint radii, double from, double to);
