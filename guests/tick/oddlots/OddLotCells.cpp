/*
 * Holds the rules for prices of odd lots and the drawing that their views have in common.
 * GetOddPriceLimit and GetOddPriceColor read the odd lots' own limits and reference from the key,
 * and DrawOddPrice uses the former to choose between plain text and a coloured ground. The
 * functions keep no state; DrawSectionTitle alone changes an argument, the area that it shortens.
 */
#include "tick/oddlots/OddLotCells.h"

#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Tick.h"
#include "tick/pane/ViewKinds.h"
#include "tick/views/Cells.h"
#include "tick/views/TickChildWnd.h"
#include "ui/DC.h"

namespace
{
} // namespace

bool IsOddPriceField(int field)
{
    constexpr int kLevels = 5;
    // Each side's prices have consecutive numbers from the best one, so a side covers best to best
    // + 4. The ranges below rest on the numbering too: a field added between their ends would
    // count as a price.
    const auto isOf = [field](IntField best) { return field >= best && field < best + kLevels; };
    return isOf(field::OddBidPrice) || isOf(field::OddAskPrice) ||
           (field >= field::OddBid && field <= field::OddPrice) || field == field::OddTrialPrice ||
           (field >= field::OddReferencePrice && field <= field::OddLow);
}

PriceLimit GetOddPriceLimit(const CStockKey& key, int price)
{
    // This also keeps a limit of 0 from matching, since only a positive price is compared.
    if (price <= 0) return PriceLimit::None;
    if (price == key.GetField(field::OddLimitUp)) return PriceLimit::Up;
    return price == key.GetField(field::OddLimitDown) ? PriceLimit::Down : PriceLimit::None;
}

COLORREF GetOddPriceColor(const CColorSet& colors, const CStockKey& key, int price)
{
    if (price == kAtMarket) return colors.GetColor(color::Text);
    const int reference = key.GetField(field::OddReferencePrice);
    // Only the sign matters: 101 against 100 counts as a rise, and a price or reference that isn't
    // positive gives 0, the colour of no change.
    return GetSignColor(colors, price > 0 && reference > 0 ? double(price) - reference : 0);
}

void DrawOddPrice(CDC& dc, const CColorSet& colors, const CFontRef& font, const CStockKey& key, const CRect& rect,
                  const QuoteValue& shown)
{
    const PriceLimit limit = GetOddPriceLimit(key, shown.value);
    if (limit == PriceLimit::None) return DrawCellText(dc, font, shown.text, rect, shown.color, DT_RIGHT);
    const bool isUp = limit == PriceLimit::Up;
    const CSize size = font.GetTextExtent(shown.text);
    // The ground is as high as the text and centred: with 20 for the cell and 14 for the text it
    // starts 3 below the top. Text wider than the cell doesn't push it beyond the left edge.
    const int top = rect.top + (rect.Height() - size.cy) / 2;
    dc.FillSolidRect(CRect{std::max(rect.right - size.cx, rect.left), top, rect.right, top + size.cy},
                     colors.GetColor(isUp ? color::LimitUpGround : color::LimitDownGround));
    DrawCellText(
        dc, font, shown.text, rect, colors.GetColor(isUp ? color::LimitUpText : color::LimitDownText), DT_RIGHT);
}

void DrawSectionTitle(CDC& dc, const CTickChildWnd& view, CRect& area, const CString& title)
{
    constexpr int kPadding = 5;
    const int height = view.GetRowHeight();
    const CRect box{area.left,
                    area.top + 1,
                    std::min(area.left + view.GetTextWidth(FontKind::Text, title) + 2 * kPadding, area.right),
                    area.top + height};
    // The area loses the row even when the title doesn't fit and isn't drawn, so its top can end
    // up below its bottom.
    area.top += height;
    if (area.top > area.bottom) return;
    const COLORREF frame = view.GetColor(color::SectionFrame);
    dc.Draw3dRect(box, frame, frame);
    DrawCellText(dc, view.GetModeFont(FontKind::Text), title, box, view.GetColor(color::Text), DT_CENTER);
}

CString GetOddLotNotice(const CStockKey& key, int kind)
{
    return key.HasOddLotTradeTime() ? CString() : Format(text::ViewNotSupported, GetViewName(kind));
}
