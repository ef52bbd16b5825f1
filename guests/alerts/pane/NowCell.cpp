/*
 * Picks the colours of a price, and measures and draws a single cell. A look from GetPriceLook can
 * go into a NowCell, which DrawNowCell paints from back to front: ground, text, triangle,
 * underline. MeasureNowCell reckons with the same margins and mark size, so a cell of that width
 * has room for its text and mark.
 */
#include "alerts/pane/NowCell.h"

#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "ui/DC.h"

namespace
{
// Whole pixels, rounded down: a font 16 high gives a mark of 10.
int GetMarkSize(const CFontRef& font) { return font.GetHeight() * 2 / 3; }
} // namespace

COLORREF GetMoveColor(const CColorSet& colors, double value)
{
    return colors.GetColor(value > 0 ? color::Rise : value < 0 ? color::Fall : color::Text);
}

NowLook GetPriceLook(const CColorSet& colors, int price, int reference, int limitUp, int limitDown)
{
    // A missing limit is 0, so without the test for a positive price a missing price would look
    // like one at its limit.
    if (price > 0 && price == limitUp)
        return {.ink = colors.GetColor(color::LimitUpText), .ground = colors.GetColor(color::LimitUpGround)};
    if (price > 0 && price == limitDown)
        return {.ink = colors.GetColor(color::LimitDownText), .ground = colors.GetColor(color::LimitDownGround)};
    // Without a price or a reference the difference counts as 0, which gives the plain text
    // colour. 8125 against 8000 gives 125, a rise.
    return {.ink = GetMoveColor(colors, price > 0 && reference > 0 ? static_cast<double>(price) - reference : 0)};
}

int MeasureNowCell(const CFontRef& font, const CString& text, bool hasMark)
{
    return font.GetTextExtent(text).cx + 2 * kNowCellMargin + font.GetDigitWidth() +
           (hasMark ? GetMarkSize(font) + kNowCellMargin : 0);
}

void DrawNowCell(CDC& dc, const CFontRef& font, const CRect& cell, const NowCell& content)
{
    if (content.look.ground) dc.FillSolidRect(cell.Inflate(-1, -1), *content.look.ground);
    const CRect room = cell.Inflate(-kNowCellMargin, 0);
    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, content.look.ink);

    // The mark says what a sign would say, where it has room.
    const int size = GetMarkSize(font);
    const CString amount = content.text.substr(content.text.starts_with('-') ? 1 : 0);
    // With 60 pixels of room and a mark of 10, an amount of 40 needs 53 and gets its triangle; one
    // of 50 needs 63, so the mark is left out and the minus sign comes back.
    const int left = room.right - font.GetTextExtent(amount).cx - size - kNowCellMargin;
    const bool isMarked = content.mark != Direction::Even && left >= room.left;
    const CString& text = isMarked ? amount : content.text;
    // Some digits of a number would read as another one.
    const int width = font.GetTextExtent(text).cx;
    const CString shown = width > room.Width() && !content.isText ? CString("...") : text;
    const unsigned side = content.isText ? DT_LEFT : DT_RIGHT;
    const CRect drawn = dc.DrawText(shown, room, side | DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);

    if (isMarked) DrawTriangle(dc, {left, room.top, left + size, room.bottom}, content.mark, content.look.ink);
    // Follows the text as drawn, one pixel high, and stops at the margin if the text runs past it.
    if (content.isUnderlined)
        dc.FillSolidRect({drawn.left, drawn.bottom - 1, std::min(drawn.right, room.right), drawn.bottom},
                         content.look.ink);
}
