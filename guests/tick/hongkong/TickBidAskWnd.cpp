/*
 * Paints the two sides of the book next to each other: a title, the best price and up to five
 * levels with volume and number of orders. Prices and volumes come from the quote fields of the
 * symbol, the numbers of orders from the depth that the base class loads. Both sides scroll
 * together, as they start from the same first row.
 */
#include "tick/hongkong/TickBidAskWnd.h"

#include "draw/ColorSet.h"
#include "draw/QuoteCell.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Hongkong.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

#include <algorithm>

namespace
{
const RuntimeClass<CTickBidAskWnd> record;

constexpr int kLevels = 5;

struct Side {
    TextId title;
    color::Slot titleGround;
    IntField price;
    color::Slot priceGround;
    IntField volume;
};
// Indexed by CBidAskDepthData::Side, so the bid must stay before the ask.
constexpr Side kSides[] = {
    {text::BidPriceTitle, color::BidSideTitle, field::BidPrice, color::BidSidePrice, field::BidVolume},
    {text::AskPriceTitle, color::AskSideTitle, field::AskPrice, color::AskSidePrice, field::AskVolume},
};
} // namespace

int CTickBidAskWnd::CountRows() const { return GetCurrentStockAttr() ? kLevels : 0; }

int CTickBidAskWnd::CountVisibleRows() const
{
    // Two rows go to the title and the best price: a height of 130 with rows of 20 holds 6 and
    // leaves 4 levels. The clamp turns the negative result of a very low window into 0.
    return std::clamp(GetRowsRect().Height() / GetRowHeight() - 2, 0, kLevels);
}

CString CTickBidAskWnd::GetVolumeText(int level, CBidAskDepthData::Side side) const
{
    return ResolveQuoteFieldText(GetColorSet(), *GetCurrentStockAttr(), Level(kSides[side].volume, level)).text;
}

CString CTickBidAskWnd::GetOrderText(int level, CBidAskDepthData::Side side) const
{
    return Format("(%d)", GetDepth().GetExtraValue(level, side));
}

void CTickBidAskWnd::OnPaintDraw(CDC& dc)
{
    constexpr int kGap = 3;
    const CRect area = GetRowsRect().Inflate(-1, -2);
    const int middle = area.left + area.Width() / 2;
    DrawSide(dc, {area.left, area.top, middle - kGap, area.bottom}, CBidAskDepthData::Bid);
    DrawSide(dc, {middle + kGap, area.top, area.right, area.bottom}, CBidAskDepthData::Ask);
}

void CTickBidAskWnd::DrawSide(CDC& dc, const CRect& area, CBidAskDepthData::Side side) const
{
    const Side& look = kSides[side];
    CRect row{area.left, area.top, area.right, area.top + GetRowHeight()};
    // The row is moved before a line is drawn, not after, so it always stands on the line drawn
    // last.
    const auto next = [&row] { row = row.Offset({0, row.Height()}); };
    DrawTitle(dc, FontKind::Text, look.title, row, look.titleGround);
    const CStockKey* const key = GetCurrentStockAttr();
    // Without a symbol the title remains and nothing below it is resolved.
    if (!key) return;
    next();
    DrawTitle(dc, FontKind::Digits, ResolveQuoteFieldText(GetColorSet(), *key, look.price).text, row, look.priceGround);

    // A fixed width, not that of the actual count, keeps the volumes of the levels aligned.
    const int orders = GetTextWidth(FontKind::Digits, "(999)");
    // Scrolled to level 2 with room for 4, the end would be 6; the limit keeps it at 5.
    const int end = std::min(GetFirstRow() + CountVisibleRows(), kLevels);
    for (int level = GetFirstRow(); level < end; ++level) {
        next();
        // In a side narrower than the counts the volume gets an empty cell, not a negative width.
        const CRect volume{row.left, row.top, std::max(row.right - orders, row.left), row.bottom};
        DrawValueCell(dc,
                      GetColorSet(),
                      GetModeFont(FontKind::Digits),
                      *key,
                      Level(look.volume, level),
                      volume,
                      {GetVolumeText(level, side), 0, GetColor(color::Text)},
                      Marks::None);
        DrawCellText(
            dc, GetModeFont(FontKind::Digits), GetOrderText(level, side), row, GetColor(color::Text), DT_RIGHT);
    }
}
