/*
 * Paints lines, frames, arrows, price bars and candles as filled pixel rectangles. Rectangles
 * leave out their right and bottom edge, which is why a figure reaching to a pixel ends at that
 * pixel plus one. Sizes are worked out in whole pixels first, then the figure is filled row by row
 * or in one piece, mostly through Fill, which puts the background color back.
 */
#include "kyGraphic/DrawFunc.h"

#include "ui/DC.h"

#include <cmath>

namespace
{
// FillSolidRect would leave its color behind the next text.
void Fill(CDC& dc, const CRect& rect, COLORREF color)
{
    const CColorBk kept(dc, color);
    dc.FillSolidRect(rect, color);
}
} // namespace

// The pattern hangs on the coordinates, so a line that is drawn in pieces looks like one.
void CDrawFunc::DrawArtLine(CDC& dc, CPoint from, CPoint to, int pattern, COLORREF color,
                            std::optional<COLORREF> ground)
{
    const bool isLevel = from.y == to.y;
    // A line that isn't level is taken as upright at from.x, so a slanting one loses its slant.
    const auto [start, end] = isLevel ? std::pair(from.x, to.x) : std::pair(from.y, to.y);
    const CRect clip = dc.GetClipBox();
    // A backward line paints its start and leaves out its end: from 9 to 0 it covers 1 to 9.
    // Cutting it to the clip box first keeps the loop short for lines that run far outside.
    const int first = std::max(start <= end ? start : end + 1, isLevel ? clip.left : clip.top);
    const int last = std::min(start <= end ? end : start + 1, isLevel ? clip.right : clip.bottom);
    // The highest bit belongs to coordinates divisible by 8. 0xCC is 11001100, so 0, 1, 4 and 5
    // are set and 2, 3, 6 and 7 are clear.
    const auto isSet = [pattern](int at) { return (pattern >> (7 - (at & 7)) & 1) != 0; };
    const CColorBk kept(dc, color);
    for (int at = first, next = first; at < last; at = next) {
        // Neighbors with equal bits become one fill. The first comparison is of a pixel with
        // itself, so the loop moves on by at least one.
        while (next < last && isSet(next) == isSet(at))
            ++next;
        const CRect run = isLevel ? CRect{at, from.y, next, from.y + 1} : CRect{from.x, at, from.x + 1, next};
        if (isSet(at) || ground) dc.FillSolidRect(run, isSet(at) ? color : *ground);
    }
}

void CDrawFunc::DrawChartBorder(CDC& dc, const CRect& rect, COLORREF color, int width)
{
    // {2, 0, 5, 0} becomes {2, 0, 5, 1}, a line three pixels long.
    CRect edge{rect.left, rect.top, std::max(rect.right, rect.left + 1), std::max(rect.bottom, rect.top + 1)};
    for (int line = 0; line < width && !edge.IsEmpty(); ++line, edge = edge.Inflate(-1, -1))
        dc.FrameRect(edge, CBrush{color});
}

// Row by row, so that both sides are alike at every size.
void CDrawFunc::DrawTriangle(CDC& dc, const CRect& box, COLORREF color, bool up)
{
    if (box.IsEmpty()) return;
    // The figure has half + 1 rows and is 2 * half + 1 wide at its base, so the smaller side of
    // the box decides.
    const int half = std::min((box.Width() - 1) / 2, box.Height() - 1);
    const CPoint middle = box.CenterPoint();
    // In a box 9 wide and 4 high from 0, half is 3. Centering alone would start at row 1 and end
    // at row 4, outside; the limit starts it at 0.
    const int top = std::min(middle.y - half / 2, box.bottom - half - 1);
    for (int row = 0; row <= half; ++row) {
        const int reach = up ? row : half - row;
        Fill(dc, {middle.x - reach, top + row, middle.x + reach + 1, top + row + 1}, color);
    }
}

void CDrawFunc::DrawArrow(CDC& dc, const CRect& box, COLORREF color, bool up)
{
    if (box.IsEmpty()) return;
    // A box of 9 by 12 gives half 4: a head of five rows, 1 to 9 wide, then a shaft of four rows.
    const int half = std::max(1, std::min((box.Width() - 1) / 2, box.Height() / 3));
    const CPoint middle = box.CenterPoint();
    const int length = 2 * half + 1, top = middle.y - half;
    for (int row = 0; row < length; ++row) {
        // Counting from the tip lets one loop draw both directions.
        const int fromTip = up ? row : length - 1 - row;
        const int reach = fromTip <= half ? fromTip : 0;
        Fill(dc, {middle.x - reach, top + row, middle.x + reach + 1, top + row + 1}, color);
    }
}

void CDrawFunc::DrawEven(CDC& dc, const CRect& box, COLORREF color)
{
    if (box.IsEmpty()) return;
    // In a box of 20 by 24 the bar is 12 wide and 3 high.
    const int middle = box.CenterPoint().y, inset = box.Width() / 5;
    Fill(dc, {box.left + inset, middle, box.right - inset, middle + 1 + box.Height() / 12}, color);
}

void CDrawFunc::DrawTextICON(CDC& dc, const CRect& square, const CString& text, COLORREF color, COLORREF ground)
{
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, color);
    Fill(dc, square, ground);
    dc.FrameRect(square, CBrush{color});
    dc.DrawText(text, square, DT_SINGLELINE | DT_CENTER | DT_VCENTER | DT_NOPREFIX);
}

void CDrawFunc::DrawAdumbrate(CDC& dc, const CString& text, const CRect& box, COLORREF color, unsigned format)
{
    const CSize size = dc.GetTextExtent(text);
    // With 30 pixels to spare, centered text starts at 15, right-aligned text at 30 and other text
    // at 0.
    const auto share = [format](int spare, unsigned middle, unsigned end) {
        return format & middle ? spare / 2 : format & end ? spare : 0;
    };
    const CPoint inset{share(box.Width() - size.cx, DT_CENTER, DT_RIGHT),
                       share(box.Height() - size.cy, DT_VCENTER, DT_BOTTOM)};
    // Text larger than its box gives a negative spare, so the shade is cut to the box.
    Fill(dc, Intersect(box, CRect{0, 0, size.cx, size.cy}.Offset(box.TopLeft() + inset)), color);
}

// However little it is, it is seen.
void CBar::DrawBar(CDC& dc, const CRect& rect, double most, double value, COLORREF color, From from)
{
    if (most <= 0 || value <= 0 || rect.IsEmpty()) return;
    // 1 of 1,000,000 rounds to no pixels and gets one; 900 of 100 stops at the full width.
    const int length = std::max(1, static_cast<int>(std::lround(std::min(value / most, 1.0) * rect.Width())));
    const int left = from == From::Left ? rect.left : rect.right - length;
    Fill(dc, {left, rect.top, left + length, rect.bottom}, color);
}

void kygraphic::CKBar::DrawKBar(CDC& dc, const CRect& strip, const Prices& prices, COLORREF color, COLORREF frame)
{
    if (strip.IsEmpty()) return;
    // With limits 110 and 90 and 21 rows, 105 lies a quarter down, at row 5. Equal limits put the
    // price in the middle, and prices beyond the limits stay on the edge rows.
    const auto toY = [&](int price) {
        const double span = double(prices.limitUp) - prices.limitDown;
        const double share = span > 0 ? (double(prices.limitUp) - price) / span : 0.5;
        return strip.top + static_cast<int>(std::lround(std::clamp(share, 0.0, 1.0) * (strip.Height() - 1)));
    };
    const int middle = strip.CenterPoint().x;
    const auto [lower, upper] = std::minmax(prices.open, prices.close);
    // The higher price has the smaller y. The added row keeps a body visible when open and close
    // are equal.
    const CRect body{strip.left, toY(upper), strip.right, toY(lower) + 1};
    // The wick runs from high to low in one piece, so the body has to be painted after it.
    Fill(dc, {middle, toY(prices.high), middle + 1, toY(prices.low) + 1}, frame);
    Fill(dc, body, color);
    if (frame != color) dc.FrameRect(body, CBrush{frame});
}
