/*
 * Draws the fields of a symbol as cells and remembers for each value where it stands and what it
 * said. OnPaintDraw empties that record and calls the DrawAll of the derived view, whose calls of
 * DrawFieldValue fill it again. The mouse functions look only into this record, so an order takes
 * the price that was painted, not the newest one. For the order book, MeasureBook finds the column
 * widths, DrawBook divides the area by them, and both read their texts through GetFieldValueText,
 * which also hides withheld data.
 */
#include "tick/views/TickFieldWnd.h"

#include "draw/ColorSet.h"
#include "draw/Marks.h"
#include "kyGraphic/DrawFunc.h"
#include "kyStock/StockKey.h"
#include "kyStock/SymbolKinds.h"
#include "panes/QuickOrder.h"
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
    // Compares field numbers, so it covers everything from the second bid price to the last ask
    // volume. The best bid price is outside the range and the best ask price is excepted, which
    // leaves these two visible.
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

int CTickFieldWnd::GetFieldValueText(int field, CString& text) const
{
    CStockKey* const key = GetCurrentStockAttr();
    text = kNoText;
    const int value = key && !IsWithheld(*key, field) ? GetDetailText(*key, field, text) : kNoInt;
    // A sum of 1234 reads "(1234)". Without a value it is left blank, so that no brackets stand
    // around a placeholder.
    if (IsBookSum(field)) text = value == kNoInt ? CString() : "(" + text + ")";
    return value;
}

COLORREF CTickFieldWnd::GetFieldColor(int field, int value) const
{
    // Needs a current symbol. OnPaintDraw ensures this by drawing nothing without one.
    return GetDetailColor(GetColorSet(), *GetCurrentStockAttr(), field, value);
}

const CTickFieldWnd::Cell* CTickFieldWnd::HitTest(CPoint at) const
{
    const CStockKey* const key = GetCurrentStockAttr();
    // Between a change of symbol and the next paint the cells still belong to the old symbol, and
    // a hit would pair its price with the new one. The returned pointer holds only until the cells
    // are cleared or added to.
    if (!key || key->GetID() != paintedSymbol_) return nullptr;
    const auto cell = std::ranges::find_if(cells_, [at](const Cell& each) { return each.rect.Contains(at); });
    return cell != cells_.end() ? &*cell : nullptr;
}

void CTickFieldWnd::OnShowView(bool shown)
{
    cells_.clear();
    // A hidden view has missed changes of symbol, so it is treated as if one had just happened,
    // and overrides can prepare themselves again.
    if (shown) OnSymbolChanged();
}

void CTickFieldWnd::OnSettingsChanged()
{
    // The width was measured in the old font, and as it otherwise only grows, a smaller font would
    // never narrow the column.
    widestVolume_ = 0;
    Invalidate();
}

// --- Cells

void CTickFieldWnd::OnPaintDraw(CDC& dc)
{
    // Comes before the check for a symbol, so that an empty view has no cells left to hit.
    cells_.clear();
    CStockKey* const key = GetCurrentStockAttr();
    if (!key) return;
    paintedSymbol_ = key->GetID();
    DrawAll(dc, GetFieldArea(), *key);
}

void CTickFieldWnd::DrawFieldValue(CDC& dc, const CRect& cell, int field)
{
    QuoteValue shown;
    shown.value = GetFieldValueText(field, shown.text);
    shown.color = GetFieldColor(field, shown.value);
    DrawShownValue(dc, cell, field, shown);
    // Comes last because it moves the text away, which the drawing above still needs.
    cells_.push_back({field, cell, std::move(shown.text), shown.value});
}

void CTickFieldWnd::DrawShownValue(CDC& dc, const CRect& cell, int field, const QuoteValue& shown) const
{
    // Names and the word for a market order need the text font; the rest is drawn as digits.
    // MeasureBook makes the same distinction for the latter.
    const bool isWords = field == field::Bank || shown.value == kAtMarket;
    if (isWords) DrawCellText(dc, GetModeFont(FontKind::Text), shown.text, cell, shown.color, DT_RIGHT);
    else DrawValueCell(dc, GetColorSet(), GetModeFont(FontKind::Digits), *GetCurrentStockAttr(), field, cell, shown);
}

void CTickFieldWnd::DrawFieldLabel(CDC& dc, const CRect& cell, int field, unsigned align) const
{
    DrawCellText(dc, GetModeFont(FontKind::Text), GetFieldLabel(field), cell, GetColor(color::QuoteLabel), align);
}

// --- The order book

CTickFieldWnd::BookWidths CTickFieldWnd::MeasureBook(int levels, const BookFields& book)
{
    const int bracket = GetTextWidth(FontKind::Digits, ")");
    // The widest volume is kept from paint to paint for the same symbol, so the columns may widen
    // but do not jump back when a volume shrinks.
    if (const CString& symbol = GetCurrentStockAttr()->GetID(); symbol != measuredSymbol_) {
        measuredSymbol_ = symbol;
        widestVolume_ = 0;
    }
    // Starts with the label, which stands above the prices in the same column.
    BookWidths widths{.price = GetTextWidth(FontKind::Text, GetFieldLabel(book.bidPrice))};
    CString text;
    const auto widen = [&](int& width, int field, int more) {
        const int value = GetFieldValueText(field, text);
        // Widens the given width and hands back the value, so that one reading of a field serves
        // both the width and the longest bar.
        width = std::max(width, GetTextWidth(value == kAtMarket ? FontKind::Text : FontKind::Digits, text) + more);
        return value;
    };
    for (const IntField sum : {book.bidSum, book.askSum})
        widen(widestVolume_, sum, 0);
    for (int level = 0; level < levels; ++level) {
        for (const IntField best : {book.bidPrice, book.askPrice})
            widen(widths.price, Level(best, level), 0);
        // Level volumes are drawn inset by a bracket on both sides, so they need that much more,
        // while the sums already contain theirs. With digits of 8 pixels and brackets of 5,
        // "(1234)" takes 42 and "999" takes 24 + 10 = 34.
        for (const IntField best : {book.bidVolume, book.askVolume})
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

void CTickFieldWnd::DrawLevelBar(CDC& dc, const CRect& cell, Side side, int volumeField, int mostVolume) const
{
    const bool isBid = side == Side::Bid;
    CString text;
    const int volume = GetFieldValueText(volumeField, text);
    if (volume <= 0 || cell.IsEmpty()) return;
    // A fifth of the height stays free above and below: a row of 20 gets a bar of 12. Both sides
    // grow away from their price, the bids to the left and the asks to the right.
    CBar::DrawBar(dc,
                  cell.Inflate(0, -cell.Height() / 5),
                  mostVolume,
                  volume,
                  GetColor(isBid ? color::BidBar : color::AskBar),
                  isBid ? CBar::From::Right : CBar::From::Left);
}

// While matching is put off, an arrow tells where the price would go.
void CTickFieldWnd::DrawBookTitle(CDC& dc, const CRect& cell, int field, const BookFields& book) const
{
    DrawFieldLabel(dc, cell, field, DT_RIGHT);
    const CStockKey& key = *GetCurrentStockAttr();
    const int delay = key.GetField(book.delay);
    // The field holds a character, so it is compared with '1' and '2' and not with numbers.
    if ((delay != '1' && delay != '2') || key.GetSymbolType() == kTypeEmergingStock) return;
    const int width = GetTextWidth(FontKind::Digits, "s");
    // The arrow stands outside the label: right of the cell for the asks, left of the text for the
    // bids. With a cell ending at 100, a label of 30 and an arrow of 8, the bids' arrow takes 62
    // to 70.
    const int left =
        field == book.askPrice ? cell.right : cell.right - GetTextWidth(FontKind::Text, GetFieldLabel(field)) - width;
    DrawArrow(dc,
              {left, cell.top, left + width, cell.bottom},
              delay == '2' ? Direction::Up : Direction::Down,
              GetSideColor(GetColorSet(), delay));
}

void CTickFieldWnd::DrawBook(CDC& dc, const CRect& area, const CRect& clip, int levels, const BookRule& rule,
                             const BookFields& book)
{
    constexpr int kCompactGap = 5;
    const BookWidths measured = MeasureBook(levels, book);
    // Where not all have room, the volumes share what the prices leave, without their sums.
    const int room = std::max((area.Width() - 2 * measured.price - 3 * kCompactGap) / 2, 0);
    // With a width of 200, prices of 50 and volumes of 60, the room is (200 - 100 - 15) / 2 = 42,
    // so the volumes are cut to 42.
    const bool isNarrow = room < measured.volume;
    const int volume = std::min(measured.volume, room);
    std::array widths = {volume, measured.price, measured.price, volume};
    const int spare = area.Width() - 2 * (measured.volume + measured.price + rule.barSpace);
    // With a width of 500, the same columns, gap 5, barSpace 15, barPrices 3 and leastBar 50,
    // spare is 250 and bar the lesser of 150 and 117. The gap is then (250 - 234) / 3 = 5 and
    // beside 137. At a width of 300 only 17 would remain, less than leastBar, and there are no
    // bars.
    int bar = std::min(std::max(rule.barPrices * measured.price, rule.leastBar), (spare - 3 * rule.gap) / 2);
    if (bar < rule.leastBar || measured.mostVolume < 1) bar = 0;
    const int gap = bar > 0 ? (spare - 2 * bar) / 3 : FitColumns(area.Width(), widths, kCompactGap);
    const int beside = bar > 0 ? gap + bar + rule.barSpace : gap; // from a volume to its price

    const std::array steps = {beside, gap, beside, 0};
    std::array<CRect, 4> cells;
    for (int column = 0, left = area.left; column < std::ssize(cells); ++column) {
        cells[column] = {left, area.top, std::min(left + widths[column], area.right), area.top + GetRowHeight()};
        left += widths[column] + steps[column];
    }
    // These names refer to the elements of cells, so moving the cells at the end of the loop moves
    // them too.
    auto& [bidVolume, bidPrice, askPrice, askVolume] = cells;
    const auto drawVolume = [&](const CRect& cell, int field) {
        if (isNarrow) DrawFieldValue(dc, cell, field);
        else DrawLevelVolume(dc, cell, field);
    };

    // Level -1 is the row with titles and sums. Rows above the clip are not drawn but still move
    // the cells down, which is what makes scrolling work.
    for (int level = -1; level < levels && bidVolume.bottom <= clip.bottom + 1; ++level) {
        if (bidVolume.top >= clip.top && level < 0) {
            if (!isNarrow) DrawFieldValue(dc, bidVolume, book.bidSum);
            DrawBookTitle(dc, bidPrice, book.bidPrice, book);
            DrawBookTitle(dc, askPrice, book.askPrice, book);
            if (!isNarrow) DrawFieldValue(dc, askVolume, book.askSum);
        } else if (bidVolume.top >= clip.top) {
            drawVolume(bidVolume, Level(book.bidVolume, level));
            DrawFieldValue(dc, bidPrice, Level(book.bidPrice, level));
            DrawFieldValue(dc, askPrice, Level(book.askPrice, level));
            drawVolume(askVolume, Level(book.askVolume, level));
            const auto drawBar = [&](Side side, int field, const CRect& from, const CRect& to) {
                const CRect between{from.right, from.top, to.left, from.bottom};
                if (bar > 0) DrawLevelBar(dc, between.Inflate(-rule.barSpace, 0), side, field, measured.mostVolume);
            };
            drawBar(Side::Bid, Level(book.bidVolume, level), bidVolume, bidPrice);
            drawBar(Side::Ask, Level(book.askVolume, level), askPrice, askVolume);
        }
        for (CRect& cell : cells)
            cell = cell.Offset({0, cell.Height()});
    }
}

// --- Orders

// At the price that he sees: the market may be further than the last paint.
std::optional<CTickFieldWnd::OrderPlace> CTickFieldWnd::FindOrderPlace(CPoint at) const
{
    const Cell* const cell = HitTest(at);
    const int field = cell ? GetOrderField(cell->field) : 0;
    // A miss gives field 0, which must not be an order field, since the cell is read below.
    if (!IsOrderField(field)) return std::nullopt;
    return OrderPlace{field, GetOrderPrice(*GetCurrentStockAttr(), cell->text, cell->value)};
}

// The price that stood there at the first press: by the second one the rows may have moved.
std::function<void()> CTickFieldWnd::MakeDoubleClick(CPoint at)
{
    const std::optional<OrderPlace> place = FindOrderPlace(at);
    const CStockKey* const key = GetCurrentStockAttr();
    if (!place || !key) return {};
    // Price and symbol are captured as copies, because the key may be another one by the second
    // press. If the symbol has changed by then, nothing happens.
    return [this, meant = *place, symbol = CString(key->GetID())] {
        const CStockKey* const now = GetCurrentStockAttr();
        if (now && now->GetID() == symbol)
            QuickOrderFromQuoteKey(*this, *now, meant.price, QuickOrder::Fill, meant.field);
    };
}

bool CTickFieldWnd::OnSetCursor(CPoint at)
{
    const std::optional<OrderPlace> place = FindOrderPlace(at);
    const CStockKey* const key = GetCurrentStockAttr();
    // Asks with Test whether an order could be made here, using the same place as the double
    // click. Where not, the base chooses the cursor.
    return (place && key && QuickOrderFromQuoteKey(*this, *key, place->price, QuickOrder::Test, place->field)) ||
           CTickChildWnd::OnSetCursor(at);
}
