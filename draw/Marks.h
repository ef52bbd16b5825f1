// Small figures beside numbers, and bars in their place.
#pragma once

#include "core/Color.h"
#include "core/Geometry.h"
#include "core/Text.h"

class CDC;

enum class Direction { Down = -1, Even = 0, Up = 1 };
constexpr Direction GetDirection(double difference)
{
    return difference > 0 ? Direction::Up : difference < 0 ? Direction::Down : Direction::Even;
}

// As large as the place allows, in its middle; Even is a short line.
void DrawTriangle(CDC& dc, const CRect& place, Direction direction, COLORREF color);
void DrawArrow(CDC& dc, const CRect& place, Direction direction, COLORREF color);

// A day as one candle, between the prices at the place's top and bottom.
struct Candle {
    int open = 0;
    int high = 0;
    int low = 0;
    int close = 0;
};
void DrawCandle(CDC& dc, const CRect& place, const Candle& candle, int top, int bottom, COLORREF color);

// Two parts of a whole side by side; the left one takes the share, from 0 to 1. Without one there is the ground alone.
struct RatioBar {
    double leftShare = -1;
    COLORREF left;
    COLORREF right;
    COLORREF ground;
};
void DrawRatioBar(CDC& dc, const CRect& cell, const RatioBar& bar);
