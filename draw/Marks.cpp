/*
 * Draws small marks and bars into a given rectangle; triangles, arrows and candles are handed on
 * to the drawing library, and the ratio bar is filled here.
 */
#include "draw/Marks.h"

#include "kyGraphic/DrawFunc.h"
#include "ui/DC.h"

#include <cmath>

void DrawTriangle(CDC& dc, const CRect& place, Direction direction, COLORREF color)
{
    if (direction == Direction::Even) CDrawFunc::DrawEven(dc, place, color);
    else CDrawFunc::DrawTriangle(dc, place, color, direction == Direction::Up);
}

void DrawArrow(CDC& dc, const CRect& place, Direction direction, COLORREF color)
{
    if (direction == Direction::Even) CDrawFunc::DrawEven(dc, place, color);
    else CDrawFunc::DrawArrow(dc, place, color, direction == Direction::Up);
}

void DrawCandle(CDC& dc, const CRect& place, const Candle& candle, int top, int bottom, COLORREF color)
{
    kygraphic::CKBar::DrawKBar(
        dc, place, {candle.open, candle.high, candle.low, candle.close, top, bottom}, color, color);
}

// The ground stays visible as a border one pixel wide. The split is rounded to whole pixels: a
// share of 0.25 of 50 gives 13 left and 37 right. Shares above 1 count as 1, and a part without
// width is skipped.
void DrawRatioBar(CDC& dc, const CRect& cell, const RatioBar& bar)
{
    const CRect frame{cell.left + 2, cell.top + 3, cell.right - 2, cell.bottom - 4};
    if (frame.IsEmpty()) return;
    dc.FillSolidRect(frame, bar.ground);
    const CRect inner = frame.Inflate(-1, -1);
    if (bar.leftShare < 0 || inner.IsEmpty()) return;
    const int split = inner.left + static_cast<int>(std::lround(inner.Width() * std::min(bar.leftShare, 1.0)));
    if (split > inner.left) dc.FillSolidRect({inner.left, inner.top, split, inner.bottom}, bar.left);
    if (split < inner.right) dc.FillSolidRect({split, inner.top, inner.right, inner.bottom}, bar.right);
}
