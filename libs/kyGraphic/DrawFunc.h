// Small figures of charts and tables. Each stays inside its rectangle and leaves the context as it found it.
#pragma once

#include "core/Color.h"
#include "core/Geometry.h"
#include "core/Text.h"

#include <optional>

class CDC;

class CDrawFunc
{
public:
    // The eight bits of a pattern repeat along a line.
    static constexpr int kDotted = 0xAA;
    static constexpr int kDashed = 0xCC;

    // Level or upright, without its last pixel. Clear bits take the ground; without one they stay as they are.
    static void DrawArtLine(CDC& dc, CPoint from, CPoint to, int pattern, COLORREF color,
                            std::optional<COLORREF> ground = {});
    // A rectangle without width or height is still a line.
    static void DrawChartBorder(CDC& dc, const CRect& rect, COLORREF color, int width = 1);

    static void DrawTriangle(CDC& dc, const CRect& box, COLORREF color, bool up);
    static void DrawArrow(CDC& dc, const CRect& box, COLORREF color, bool up);
    static void DrawEven(CDC& dc, const CRect& box, COLORREF color);

    // In the selected font.
    static void DrawTextICON(CDC& dc, const CRect& square, const CString& text, COLORREF color, COLORREF ground);
    // A shaded box where DrawText would put the text; the caller draws the text.
    static void DrawAdumbrate(CDC& dc, const CString& text, const CRect& box, COLORREF color, unsigned format);
};

class CBar
{
public:
    enum class From { Left = 2, Right = 3 }; // asks grow from the left edge, bids from the right one
    static void DrawBar(CDC& dc, const CRect& rect, double most, double value, COLORREF color, From from);
};

namespace kygraphic
{
class CKBar
{
public:
    struct Prices {
        int open = 0;
        int high = 0;
        int low = 0;
        int close = 0;
        int limitUp = 0; // at the strip's top
        int limitDown = 0;
    };
    static void DrawKBar(CDC& dc, const CRect& strip, const Prices& prices, COLORREF color, COLORREF frame);
};
} // namespace kygraphic
