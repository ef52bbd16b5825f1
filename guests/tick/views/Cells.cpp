/*
 * Draws the cells of the tables and shares out the room among their columns. Colors come from the
 * sign of a number: a price is compared with the reference price and a side is mapped to plus or
 * minus one, and both end in GetSignColor. Text goes through DrawCellText, while quote values go
 * on to DrawQuoteCell with their marks. The width functions change the caller's span in place.
 */
#include "tick/views/Cells.h"

#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"
#include "ui/DC.h"

#include <algorithm>
#include <numeric>

COLORREF GetSignColor(const CColorSet& colors, double sign)
{
    return colors.GetColor(sign > 0 ? color::Rise : sign < 0 ? color::Fall : color::Even);
}

COLORREF GetTradeColor(const CColorSet& colors, const CStockKey& key, int price)
{
    const auto isPrice = [&key](int value) { return IsValidPrice(value, key.GetSymbolType(), key.GetSubType()); };
    // An order at market has no price to compare, so it is answered before the validity check and
    // gets the plain text color.
    if (price == kAtMarket) return colors.GetColor(color::Text);
    const int reference = key.GetField(field::ReferencePrice);
    // If either price is invalid the sign is 0, which gives the color of an unchanged price.
    return GetSignColor(colors, isPrice(price) && isPrice(reference) ? double(price) - reference : 0);
}

COLORREF GetSideColor(const CColorSet& colors, int side)
{
    return GetSignColor(colors, side == '2' ? 1 : side == '1' ? -1 : 0);
}

// Some digits of a number would read as another one.
void DrawCellText(CDC& dc, const CFontRef& font, std::string_view text, const CRect& rect, COLORREF ink, unsigned align)
{
    if (rect.IsEmpty()) return;
    const bool isNumber = text.find_first_not_of("0123456789.,%+-()") == std::string_view::npos;
    // Only text made of digits and number signs is replaced as a whole; other text is cut by
    // DT_END_ELLIPSIS below.
    if (isNumber && font.GetTextExtent(text).cx > rect.Width()) text = "...";
    const CBkMode transparent(dc, TRANSPARENT);
    const CDCFontSelector selected(dc, font.GetFont());
    const CColorText color(dc, ink);
    dc.DrawText(text, rect, align | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
}

void DrawValueCell(CDC& dc, const CColorSet& colors, const CFontRef& font, const CStockKey& key, int field,
                   const CRect& rect, const QuoteValue& shown, Marks marks)
{
    if (rect.IsEmpty()) return;
    DrawQuoteCell(dc,
                  colors,
                  font,
                  key,
                  {.field = field,
                   .rect = rect.Inflate(kCellTextMargin, 0),
                   .shown = shown,
                   .hasMarks = marks == Marks::OfQuote,
                   .hasRightMarks = false});
}

// Takes out the widest columns first, as long as they exceed an equal share of what is left. With
// total 100 and widths 60, 20, 10, the 60 stays, and the remaining 40 gives the other two 20 each.
void DistributeWidths(int total, std::span<int> widths)
{
    std::vector<int> widest(widths.begin(), widths.end());
    std::ranges::sort(widest, std::greater());
    int sharing = static_cast<int>(widths.size());
    for (const int width : widest) {
        if (width <= total / sharing) break;
        total -= width;
        // When no column is left to share, the widths stay as they are; this also keeps the next
        // division from dividing by zero.
        if (--sharing == 0) return;
    }
    for (int& width : widths)
        width = std::max(width, total / sharing);
}

int FitColumns(int room, std::span<int> widths, int gap)
{
    const int count = static_cast<int>(widths.size());
    const int forTexts = room - (count - 1) * gap;
    if (count < 2 || forTexts <= std::accumulate(widths.begin(), widths.end(), 0)) return gap;
    const int widest = std::ranges::max(widths);
    if (forTexts < count * widest) {
        DistributeWidths(forTexts, widths);
        return gap;
    }
    std::ranges::fill(widths, widest);
    // The room left beside equal columns goes into the gaps: room 110 with widths 20 and 30 and a
    // gap of 10 gives two columns of 30 and a gap of 50.
    return (room - count * widest) / (count - 1);
}
