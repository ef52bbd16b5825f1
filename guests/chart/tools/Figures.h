// The figures that follow from the places of their anchors alone.
#pragma once

#include "chart/tools/Figure.h"

#include <span>

// Through both points and across the room; level when they are one.
Figure MakeTrend(CPoint a, CPoint b, const CRect& room);
Figure MakeSegment(CPoint a, CPoint b, const CRect& room);
Figure MakeRectangle(CPoint a, CPoint b, const CRect& room);
Figure MakeEllipse(CPoint a, CPoint b, const CRect& room);
// The line through a and b, and all its parallels at multiples of c's distance. None when c is within two pixels.
Figure MakeParallels(CPoint a, CPoint b, CPoint c, const CRect& room);
Figure MakeGannFan(CPoint origin, CPoint corner, const CRect& room);
// Half circles around the right point, on the side of the left one.
Figure MakeFibArcs(CPoint a, CPoint b, const CRect& room);
Figure MakeFibFan(CPoint a, CPoint b, const CRect& room);
Figure MakeSpeedLines(CPoint a, CPoint b, const CRect& room);

struct BarPlace {
    int x = 0;
    int close = 0; // rows
    int high = 0;
    int low = 0;
};
// The line that fits the closes, and its parallels through the farthest high and low.
Figure MakeChannel(std::span<const BarPlace> bars, const CRect& room);

enum class ArrowDirection { Up, Down };
Polyline BuildArrow(CPoint at, int size, ArrowDirection direction); // closed
