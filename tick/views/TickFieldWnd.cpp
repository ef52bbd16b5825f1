/*
 * Draws labelled fields and the order book of the current symbol, and keeps a cell with rectangle,
 * field and text for each value drawn. GetFieldValueText is the common source of texts and numbers
 * for drawing and measuring, so withheld data stays out of both. Painting rebuilds the cells, and
 * the mouse handlers look them up to find the field under the pointer. The order book is measured
 * first, then laid out in four columns with bars where there is room, and drawn row by row.
 */
#include "tick/views/TickFieldWnd.h"

#include "draw/ColorSet.h"
#include "draw/Marks.h"
#include "kyGraphic/DrawFunc.h"
#include "kyStock/StockKey.h"
#include "tick/pane/TickPaneWnd.h"
#include "tick/views/Cells.h"
#include "tick/views/DetailFields.h"
#include "ui/DC.h"

#include <algorithm>

namespace
{
bool IsBookSum(int field) { return field == field::TotalBidVolume || field == field::TotalAskVolume; }

// Delayed data of Hong Kong must show neither the last trade's size nor more of the book than its best prices.
bool IsWithheld(const CStockKey& key, int field)
{
    // Relies on the numbering of the fields: the book runs from the best bid price to the last ask
    // volume. The best bid price is left out by the strict comparison, the best ask price by name.
    const bool isOfBook = field > field::BidPrice && field < field::AskVolume + kBookLevels && field != field::AskPrice;
    return (isOfBook || field == field::Volume || IsBookSum(field)) &&
           IsHKStockType(key.GetSymbolType(), key.GetSubType()) && LacksRealTime(key);
}
} // namespace

CString CTickFieldWnd::GetFieldLabel(int field) const
{
    const CStockKey* const key = GetCurrentStockAttr();
    return key ? GetDetailLabel(*key, field) : CString();
}

// Returns kNoInt with the text kNoText when there is no symbol or the field is withheld. A sum is
// put in brackets, so 1234 becomes (1234), and a missing sum becomes empty.
int CTickFieldWnd::GetFieldValueText(int field, CString& text) const
{
    CStockKey* const key = GetCurrentStockAttr();
    text = kNoText;
    const int value = key && !IsWithheld(*key, field) ? GetDetailText(*key, field, text) : kNoInt;
    if (IsBookSum(field)) text = value == kNoInt ? CString() : "(" + text + ")";
    return value;
}

// Needs a current symbol, which OnPaintDraw has checked before anything is drawn.
COLORREF CTickFieldWnd::GetFieldColor(int field, int value) const
{
    return GetDetailColor(GetColorSet(), *GetCurrentStockAttr(), field, value);
}

// Searches the cells of the last painting, so the answer fits what is on the screen. Before the
// first painting there is none.
std::optional<int> CTickFieldWnd::HitTest(CPoint at) const
{
    const auto cell = std::ranges::find_if(cells_, [at](const Cell& each) { return each.rect.Contains(at); });
    return cell != cells_.end() ? std::optional(cell->field) : std::nullopt;
}

void CTickFieldWnd::OnShowView(bool shown)
{
    // Cells of the former showing must not answer the mouse any longer.
    cells_.clear();
    if (shown) OnSymbolChanged();
}

void CTickFieldWnd::OnSettingsChanged()
{
    // The width of the volumes otherwise only grows, so that columns do not jump as volumes
    // change. New settings may bring another font, so measuring starts anew.
    widestVolume_ = 0;
    Invalidate();
}

// --- Cells

void CTickFieldWnd::OnPaintDraw(CDC& dc)
{
    cells_.clear();
    if (CStockKey* const key = GetCurrentStockAttr()) DrawAll(dc, GetClientRect().Inflate(-3, -1), *key);
}

void CTickFieldWnd::DrawFieldValue(CDC& dc, const CRect& cell, int field)
{
    QuoteValue shown;
    shown.value = GetFieldValueText(field, shown.text);
    shown.color = GetFieldColor(field, shown.value);
    // Names of banks and the mark for a market order are words and need the text font, while other
    // values are drawn as numbers.
    const bool isWords = field == field::Bank || shown.value == kAtMarket;
    if (isWords) DrawCellText(dc, GetModeFont(FontKind::Text), shown.text, cell, shown.color, DT_RIGHT);
    else DrawValueCell(dc, GetColorSet(), GetModeFont(FontKind::Digits), *GetCurrentStockAttr(), field, cell, shown);
    // The text is moved away here, so this must stay after the drawing.
    cells_.push_back({field, cell, std::move(shown.text)});
}

void CTickFieldWnd::DrawFieldLabel(CDC& dc, const CRect& cell, int field, unsigned align) const
{
    DrawCellText(dc, GetModeFont(FontKind::Text), GetFieldLabel(field), cell, GetColor(tickcolor::QuoteLabel), align);
}

// --- The order book

CTickFieldWnd::BookWidths CTickFieldWnd::MeasureBook()
{
    const int bracket = GetTextWidth(FontKind::Digits, ")");
    BookWidths widths{.price = GetTextWidth(FontKind::Text, GetFieldLabel(field::BidPrice))};
    CString text;
    // Widens a column to hold the text of a field and returns the field's value, so the greatest
    // volume is found in the same pass.
    const auto widen = [&](int& width, int field, int more) {
        const int value = GetFieldValueText(field, text);
        width = std::max(width, GetTextWidth(value == kAtMarket ? FontKind::Text : FontKind::Digits, text) + more);
        return value;
    };
    for (const IntField sum : {field::TotalBidVolume, field::TotalAskVolume})
        widen(widestVolume_, sum, 0);
    for (int level = 0; level < kBookLevels; ++level) {
        for (const IntField best : {field::BidPrice, field::AskPrice})
            widen(widths.price, Level(best, level), 0);
        // A volume is given room for two brackets, because DrawLevelVolume takes one off on each
        // side. With digits of 7 and brackets of 4 pixels, 1234 needs 28 + 8 = 36, just as (1234)
        // does.
        for (const IntField best : {field::BidVolume, field::AskVolume})
            widths.mostVolume = std::max(widths.mostVolume, widen(widestVolume_, Level(best, level), 2 * bracket));
    }
    widths.volume = widestVolume_;
    return widths;
}

// Its digits stand under those of the sum, which has brackets.
void CTickFieldWnd::DrawLevelVolume(CDC& dc, const CRect& cell, int field)
{
    DrawFieldValue(dc, cell.Inflate(-GetTextWidth(FontKind::Digits, ")"), 0), field);
}

void CTickFieldWnd::DrawLevelBar(CDC& dc, const CRect& cell, Side side, int level, int mostVolume) const
{
    const bool isBid = side == Side::Bid;
    CString text;
    const int volume = GetFieldValueText(Level(isBid ? field::BidVolume : field::AskVolume, level), text);
    // No bar for an empty level, nor for one that is withheld or missing.
    if (volume <= 0 || cell.IsEmpty()) return;
    // A fifth of the height is left free above and below, so a row of 20 pixels has a bar of 12.
    // The length is measured against the greatest volume of both sides, which makes bids and asks
    // comparable. Both grow from the price outwards.
    CBar::DrawBar(dc,
                  cell.Inflate(0, -cell.Height() / 5),
                  mostVolume,
                  volume,
                  GetColor(isBid ? tickcolor::BidBar : tickcolor::AskBar),
                  isBid ? CBar::From::Right : CBar::From::Left);
}

// While matching is put off, an arrow tells where the price would go.
void CTickFieldWnd::DrawBookTitle(CDC& dc, const CRect& cell, int field) const
{
    DrawFieldLabel(dc, cell, field, DT_RIGHT);
    const CStockKey& key = *GetCurrentStockAttr();
    const int delay = key.GetField(field::MatchDelayed);
    // The state is the code of a character, so it is compared with '1' and '2' and not with the
    // numbers.
    if ((delay != '1' && delay != '2') || key.GetSymbolType() == kTypeEmergingStock) return;
    const int width = GetTextWidth(FontKind::Digits, "s");
    // The arrow for the bid stands before its label, the one for the ask behind the column. With a
    // right edge at 100, a label of 24 and an arrow of 6, the first begins at 70.
    const int left =
        field == field::AskPrice ? cell.right : cell.right - GetTextWidth(FontKind::Text, GetFieldLabel(field)) - width;
    DrawArrow(dc,
              {left, cell.top, left + width, cell.bottom},
              delay == '2' ? Direction::Up : Direction::Down,
              GetSideColor(GetColorSet(), delay));
}

void CTickFieldWnd::DrawBook(CDC& dc, const CRect& area, const CRect& clip, int levels, const BookRule& rule)
{
    constexpr int kCompactGap = 5;
    const BookWidths measured = MeasureBook();
    std::array widths = {measured.volume, measured.price, measured.price, measured.volume};
    // What is left for bars and gaps. For an area of 300, volumes of 40, prices of 50 and a bar
    // space of 2, this is 300 - 2 * 92 = 116.
    const int spare = area.Width() - 2 * (measured.volume + measured.price + rule.barSpace);
    // With one price width per bar, a least bar of 20 and a gap of 5, this gives the smaller of 50
    // and (116 - 15) / 2 = 50. The three gaps then share 116 - 100 and get 5 each.
    int bar = std::min(std::max(rule.barPrices * measured.price, rule.leastBar), (spare - 3 * rule.gap) / 2);
    // Bars narrower than the least width are left out altogether, as they are when no level has a
    // volume. The columns are then spaced by FitColumns.
    if (bar < rule.leastBar || measured.mostVolume < 1) bar = 0;
    const int gap = bar > 0 ? (spare - 2 * bar) / 3 : FitColumns(area.Width(), widths, kCompactGap);
    const int beside = bar > 0 ? gap + bar + rule.barSpace : gap; // from a volume to its price

    const std::array steps = {beside, gap, beside, 0};
    std::array<CRect, 4> cells;
    for (int column = 0, left = area.left; column < std::ssize(cells); ++column) {
        cells[column] = {left, area.top, std::min(left + widths[column], area.right), area.top + GetRowHeight()};
        left += widths[column] + steps[column];
    }
    auto& [bidVolume, bidPrice, askPrice, askVolume] = cells;

    // Level -1 is the row of titles and sums, the book itself starts at 0. Rows above the clip are
    // not drawn but still move the cells down, and the loop ends once a row would pass the clip's
    // bottom by more than a pixel.
    for (int level = -1; level < levels && bidVolume.bottom <= clip.bottom + 1; ++level) {
        if (bidVolume.top >= clip.top && level < 0) {
            DrawFieldValue(dc, bidVolume, field::TotalBidVolume);
            DrawBookTitle(dc, bidPrice, field::BidPrice);
            DrawBookTitle(dc, askPrice, field::AskPrice);
            DrawFieldValue(dc, askVolume, field::TotalAskVolume);
        } else if (bidVolume.top >= clip.top) {
            DrawLevelVolume(dc, bidVolume, Level(field::BidVolume, level));
            DrawFieldValue(dc, bidPrice, Level(field::BidPrice, level));
            DrawFieldValue(dc, askPrice, Level(field::AskPrice, level));
            DrawLevelVolume(dc, askVolume, Level(field::AskVolume, level));
            const auto drawBar = [&](Side side, const CRect& from, const CRect& to) {
                const CRect between{from.right, from.top, to.left, from.bottom};
                if (bar > 0) DrawLevelBar(dc, between.Inflate(-rule.barSpace, 0), side, level, measured.mostVolume);
            };
            drawBar(Side::Bid, bidVolume, bidPrice);
            drawBar(Side::Ask, askPrice, askVolume);
        }
        for (CRect& cell : cells)
            cell = cell.Offset({0, cell.Height()});
    }
}

// --- Orders

bool CTickFieldWnd::QuickOrderAt(CPoint at, QuickOrder use)
{
    // The cursor and the double click both come through here and differ only in use, so they judge
    // the same cell in the same way.
    const std::optional<int> field = HitTest(at);
    return field && GetCurrentStockAttr() && QuickOrderFromQuote(*this, *GetCurrentStockAttr(), *field, use);
}

void CTickFieldWnd::OnLButtonDblClk(Keys keys, CPoint at)
{
    // Where no quick order comes about, the double click keeps its usual meaning in the base
    // class.
    if (!QuickOrderAt(at, QuickOrder::Fill)) return CTickChildWnd::OnLButtonDblClk(keys, at);
    if (CTickPaneWnd* const pane = GetEnclosingTickPane()) pane->LinkSymbol({.symbol = GetCurrentStockAttr()->GetID()});
}

bool CTickFieldWnd::OnSetCursor(CPoint at)
{
    return QuickOrderAt(at, QuickOrder::Test) || CTickChildWnd::OnSetCursor(at);
}
