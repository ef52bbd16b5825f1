#include "draw/Marks.h"

#include "ui/DC.h"

#include <cmath>

namespace
{
void DrawEven(CDC& dc, const CRect& place, COLORREF color)
{
    const int middle = place.CenterPoint().y, inset = place.Width() / 5;
    dc.FillSolidRect({place.left + inset, middle, place.right - inset, middle + 1 + place.Height() / 12}, color);
}
} // namespace

// Row by row, so that both sides are alike at every size.
void DrawTriangle(CDC& dc, const CRect& place, Direction direction, COLORREF color)
{
    if (place.IsEmpty()) return;
    if (direction == Direction::Even) return DrawEven(dc, place, color);
    const int half = std::min((place.Width() - 1) / 2, place.Height() - 1);
    const CPoint middle = place.CenterPoint();
    const int top = middle.y - half / 2;
    for (int row = 0; row <= half; ++row) {
        const int reach = direction == Direction::Up ? row : half - row;
        dc.FillSolidRect({middle.x - reach, top + row, middle.x + reach + 1, top + row + 1}, color);
    }
}

void DrawArrow(CDC& dc, const CRect& place, Direction direction, COLORREF color)
{
    if (place.IsEmpty()) return;
    if (direction == Direction::Even) return DrawEven(dc, place, color);
    const int half = std::max(1, std::min((place.Width() - 1) / 2, place.Height() / 3));
    const CPoint middle = place.CenterPoint();
    const int length = 2 * half + 1, top = middle.y - half;
    for (int row = 0; row < length; ++row) {
        const int fromTip = direction == Direction::Up ? row : length - 1 - row;
        const int reach = fromTip <= half ? fromTip : 0;
        dc.FillSolidRect({middle.x - reach, top + row, middle.x + reach + 1, top + row + 1}, color);
    }
}

void DrawCandle(CDC& dc, const CRect& place, const Candle& candle, int top, int bottom, COLORREF color)
{
    if (place.IsEmpty()) return;
    const auto toY = [&](int price) {
        const double share = top > bottom ? (double(top) - price) / (double(top) - bottom) : 0.5;
        return place.top + static_cast<int>(std::lround(std::clamp(share, 0.0, 1.0) * (place.Height() - 1)));
    };
    const int middle = place.CenterPoint().x;
    const auto [lower, upper] = std::minmax(candle.open, candle.close);
    dc.FillSolidRect({middle, toY(candle.high), middle + 1, toY(candle.low) + 1}, color);
    dc.FillSolidRect({place.left, toY(upper), place.right, toY(lower) + 1}, color);
}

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
