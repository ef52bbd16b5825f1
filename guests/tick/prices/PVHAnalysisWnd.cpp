/*
 * Lists the prices of the current symbol with their trades and orders, and lets a price be clicked
 * to start an order. A change of symbol clears the collected trades and lists the rows anew, while
 * ordinary news only adds to them in ShowNews. Painting picks the columns that fit, draws the
 * visible rows and notes where each price was drawn. The mouse works on those notes, not on the
 * rows, so it means what was last painted.
 */
#include "tick/prices/PVHAnalysisWnd.h"

#include "RvProxy/Attributes.h"
#include "RvProxy/Notify.h"
#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Dayviews.h"
#include "resources/texts/Tick.h"
#include "tick/pane/TickPaneWnd.h"
#include "tick/views/Cells.h"
#include "tick/views/DetailFields.h"
#include "ui/DC.h"

#include <algorithm>
#include <numeric>

namespace
{
const RuntimeClass<CPVHAnalysisWnd> record;

// The bar takes what room is left, but within these limits in pixels; kSpace is asked for on top
// of each column's width.
constexpr int kLeastBar = 40;
constexpr int kMostBar = 100;
constexpr int kSpace = 2;

// The columns that are given up last come first.
constexpr std::array kPriorities = {CPVHAnalysisWnd::Price,
                                    CPVHAnalysisWnd::Ordered,
                                    CPVHAnalysisWnd::Traded,
                                    CPVHAnalysisWnd::Share,
                                    CPVHAnalysisWnd::Bar,
                                    CPVHAnalysisWnd::Average,
                                    CPVHAnalysisWnd::Trades};

CString GetTitle(int column)
{
    switch (column) {
    case CPVHAnalysisWnd::Price: return text::PriceLabel;
    case CPVHAnalysisWnd::Ordered: return text::OrderedColumn;
    case CPVHAnalysisWnd::Traded: return text::TradedColumn;
    case CPVHAnalysisWnd::Share: return text::ShareColumn;
    case CPVHAnalysisWnd::Trades: return text::TradeCountColumn;
    case CPVHAnalysisWnd::Average: return text::AverageTradeColumn;
    default: return {};
    }
}

CString GetLevelText(const PriceRow& row)
{
    // A negative level stands for a price without a place in the book. Otherwise the level is
    // added to the id of the first text, so level 2 of a bid is Bid1 + 2; the texts of a side must
    // therefore have consecutive ids.
    return row.level < 0 ? CString() : CString(TextId{(row.isBid ? text::Bid1 : text::Ask1).value + row.level});
}
} // namespace

bool CPVHAnalysisWnd::IsViewAvailable() const
{
    constexpr int kTypes[] = {kTypeStock,
                              kTypeFuture,
                              kTypeOption,
                              kTypeEmergingStock,
                              kTypeForeignFuture,
                              kTypeOtherStock,
                              kTypeForex,
                              kTypeGeneralFuture,
                              20,
                              kTypeBond};
    const CStockKey* const key = GetCurrentStockAttr();
    return key && std::ranges::count(kTypes, key->GetSymbolType()) > 0;
}

// --- What it is told

void CPVHAnalysisWnd::OnSymbolChanged()
{
    // The trades must be dropped before ListRows, which adds to whatever prices_ holds. The flag
    // is reset here too, or ShowNews would start over each time.
    prices_.Clear();
    isStale_ = false;
    if (CStockKey* const key = GetCurrentStockAttr()) key->UpdateTick(tick::Trades);
    ListRows();
    UpdateCenteredRows();
}

void CPVHAnalysisWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    if (!concernsSymbol) return;
    if (notify.code == RvCode::Sunrise) return OnSymbolChanged();
    // Only marked here. The new start waits for ShowNews, so several changes before it cost one.
    if (notify.code == RvCode::SymbolTickListChange) isStale_ = true;
    InvalidateSoon();
}

void CPVHAnalysisWnd::ShowNews()
{
    if (isStale_) return OnSymbolChanged();
    ListRows();
    UpdateCenteredRows();
}

void CPVHAnalysisWnd::ListRows()
{
    // Emptied before the test of the key, so that a window without a symbol keeps no rows of the
    // last one.
    rows_.clear();
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return;
    prices_.AddTrades(*key);
    rows_ = prices_.ListRows(*key);
}

// One row goes to the titles, and a row that fits only in part isn't counted: 205 pixels at 20 a
// row give 10 - 1 = 9. A very low window gives 0, not -1.
int CPVHAnalysisWnd::CountVisibleRows() const { return std::max(GetRowsRect().Height() / GetRowHeight() - 1, 0); }

int CPVHAnalysisWnd::GetCentralRow() const
{
    // Falls back to row 0 when the last price isn't among the rows.
    const int last = GetCurrentStockAttr() ? GetCurrentStockAttr()->GetField(field::Price) : kNoInt;
    const auto row = std::ranges::find(rows_, last, &PriceRow::price);
    return row == rows_.end() ? 0 : static_cast<int>(row - rows_.begin());
}

std::span<const PriceRow> CPVHAnalysisWnd::GetVisibleRows() const
{
    const std::span<const PriceRow> rows = rows_;
    // The first row may lie past the end once the list has become shorter, and subspan must not
    // reach beyond it. Of 30 rows with the first at 25 and space for 10, the last 5 are given.
    const std::size_t first = std::min<std::size_t>(GetFirstRow(), rows.size());
    return rows.subspan(first, std::min<std::size_t>(CountVisibleRows(), rows.size() - first));
}

// --- Cells

CString CPVHAnalysisWnd::GetCellText(Column column, const PriceRow& row) const
{
    // Needs a current symbol; OnPaintDraw returns before it asks for a cell when there is none.
    const CStockKey& key = *GetCurrentStockAttr();
    const TradedPrice& traded = row.traded;
    switch (column) {
    case Price: return row.price == kAtMarket ? CString(text::AtMarketPrice) : key.GetPriceString(row.price);
    case Ordered: return row.level < 0 ? "0" : FormatFieldValue(key, field::BidVolume, row.ordered);
    case Traded: return FormatFieldValue(key, field::Volume, traded.volume);
    case Trades: return std::to_string(traded.trades);
    case Average: {
        // 7 traded in 3 trades is shown as 2, but keeps its fraction of 2.33 for an emerging
        // stock. A price without trades gives 0 instead of a division by zero.
        const double average = traded.trades > 0 ? traded.volume / traded.trades : 0;
        const bool hasParts = key.GetSymbolType() == kTypeEmergingStock;
        return FormatFieldValue(key, field::Volume, hasParts ? average : std::round(average));
    }
    case Share: {
        const double day = prices_.GetDayVolume();
        return Format("%.1f%%", day > 0 ? 100 * traded.volume / day : 0.0);
    }
    // Bar comes here: it has no text, and CalcColumns sets its width by itself.
    default: return {};
    }
}

// Of Hong Kong only books of exactly five levels are shown.
bool CPVHAnalysisWnd::ShowsOrders() const
{
    const CStockKey& key = *GetCurrentStockAttr();
    // A missing attribute doesn't hide the orders: an empty LacksBook differs from 1, and missing
    // BookLevels count as kBookLevels.
    return key.GetSymbolType() != kTypeOtherStock ||
           (GetExtAttrInt(key, attribute::LacksBook) != 1 &&
            GetExtAttrInt(key, attribute::BookLevels).value_or(kBookLevels) == kBookLevels);
}

CPVHAnalysisWnd::Widths CPVHAnalysisWnd::CalcColumns() const
{
    Widths wanted{}, widths{};
    for (int column = 0; column < kColumns; ++column) {
        // Only the visible rows are measured, so the widths can change as the rows are scrolled.
        wanted[column] = GetTextWidth(FontKind::Text, GetTitle(column));
        for (const PriceRow& row : GetVisibleRows()) {
            int width = GetTextWidth(FontKind::Digits, GetCellText(Column(column), row));
            // The level stands behind the price with a gap of half its own width, as DrawPrice
            // places it: a label of 20 pixels needs 30.
            if (column == Price && ShowsOrders()) width += 3 * GetTextWidth(FontKind::Text, GetLevelText(row)) / 2;
            wanted[column] = std::max(wanted[column], width);
        }
    }
    int room = GetRowsRect().Width();
    for (const Column column : kPriorities) {
        // Passed over without ending the loop, so its room goes to the columns after it.
        if (column == Ordered && !ShowsOrders()) continue;
        // With 300 pixels left the bar takes 100, with 90 it takes 88. With 30 it still asks for
        // 40, fails the next test and is left out.
        if (column == Bar) wanted[column] = std::max(std::min(room - kSpace, kMostBar), kLeastBar);
        // Stops at the first column that doesn't fit, so that a narrower but less important one
        // never takes its place.
        if (room < wanted[column] + kSpace) break;
        widths[column] = wanted[column];
        room -= wanted[column] + kSpace;
    }
    return widths;
}

COLORREF CPVHAnalysisWnd::GetPriceInk(const PriceRow& row) const
{
    const CStockKey& key = *GetCurrentStockAttr();
    return row.price == key.GetField(field::Price) ? GetColor(color::CurrentPrice)
                                                   : GetTradeColor(GetColorSet(), key, row.price);
}

// --- Painting

void CPVHAnalysisWnd::OnPaintDraw(CDC& dc)
{
    // Cleared before the early return, so that no price of an earlier paint can be hit while a
    // notice is shown.
    hotSpots_.clear();
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key || DrawDataNotice(dc, *key)) return;

    const CRect rect = GetRowsRect();
    const Widths widths = CalcColumns();
    const auto count = static_cast<int>(std::ranges::count_if(widths, [](int width) { return width > 0; }));
    // What the columns leave over is shared out evenly, half on each side of a column. Columns of
    // 240 pixels in all, 5 of them in a width of 300, get 12 each.
    const int space = count > 0 ? (rect.Width() - std::accumulate(widths.begin(), widths.end(), 0)) / count : 0;
    const std::span<const PriceRow> rows = GetVisibleRows();
    // The longest bar belongs to the largest volume in view, not to that of the whole list.
    double most = 0;
    for (const PriceRow& row : rows)
        most = std::max(most, row.traded.volume);

    const int height = GetRowHeight();
    int left = rect.left;
    for (int column = 0; column < kColumns; ++column) {
        if (widths[column] == 0) continue;
        CRect cell{left + space / 2, rect.top, left + space / 2 + widths[column], rect.top + height};
        DrawCellText(dc, GetModeFont(FontKind::Text), GetTitle(column), cell, GetColor(color::Title), DT_CENTER);
        for (const PriceRow& row : rows) {
            // Moved down before drawing, because the cell starts on the title.
            cell = cell.Offset({0, height});
            if (column == Price) DrawPrice(dc, cell, row);
            else if (column == Bar) DrawBar(dc, cell, row, most > 0 ? widths[column] / most : 0);
            else
                DrawCellText(dc,
                             GetModeFont(FontKind::Digits),
                             GetCellText(Column(column), row),
                             cell,
                             GetColor(color::Even),
                             DT_RIGHT);
        }
        left += widths[column] + space;
    }
}

void CPVHAnalysisWnd::DrawPrice(CDC& dc, const CRect& cell, const PriceRow& row)
{
    const CStockKey& key = *GetCurrentStockAttr();
    const CString text = GetCellText(Price, row);
    const bool isAtMarket = row.price == kAtMarket;
    const int width = GetTextWidth(isAtMarket ? FontKind::Text : FontKind::Digits, text);
    // Only the text of the price can be hit, not the level beside it or the rest of the cell.
    const CRect place{cell.left, cell.top, std::min(cell.left + width, cell.right), cell.bottom};
    if (isAtMarket) DrawCellText(dc, GetModeFont(FontKind::Text), text, place, GetColor(color::Text));
    else
        DrawValueCell(dc,
                      GetColorSet(),
                      GetModeFont(FontKind::Digits),
                      key,
                      field::Price,
                      place,
                      {text, row.price, GetPriceInk(row)},
                      Marks::None);
    // The row is copied, so a hot spot keeps its meaning when rows_ is listed anew before the next
    // paint.
    hotSpots_.emplace_back(place, row);
    if (!ShowsOrders() || row.level < 0) return;
    const CString level = GetLevelText(row);
    const int gap = GetTextWidth(FontKind::Text, level) / 2;
    DrawCellText(dc,
                 GetModeFont(FontKind::Text),
                 level,
                 {place.right + gap, cell.top, cell.right, cell.bottom},
                 GetColor(row.isBid ? color::Rise : color::Fall));
}

// Whatever is seen in the share is seen here too.
void CPVHAnalysisWnd::DrawBar(CDC& dc, const CRect& cell, const PriceRow& row, double scale) const
{
    // Each part gets one pixel more when the share doesn't read 0.0%. At a scale of 0.2, a volume
    // of 3 comes to 0 pixels and is drawn with 1.
    const int least = GetCellText(Share, row) == "0.0%" ? 0 : 1;
    const CRect bar = cell.Inflate(0, -cell.Height() / 5);
    int left = bar.left;
    for (const auto& [volume, ink] : {std::pair{row.traded.atBid, color::Fall},
                                      std::pair{row.traded.atNeither, color::UnsidedBar},
                                      std::pair{row.traded.atAsk, color::Rise}}) {
        if (volume <= 0) continue;
        // The added pixels could carry the longest bar past its cell, hence the limit.
        const int right = std::min(left + static_cast<int>(volume * scale) + least, bar.right);
        if (right > left) dc.FillSolidRect({left, bar.top, right, bar.bottom}, GetColor(ink));
        left = right;
    }
}

// --- Orders

const PriceRow* CPVHAnalysisWnd::HitTestPrice(CPoint at) const
{
    // The pointer leads into hotSpots_ and holds until the next paint; whoever needs the row
    // longer must copy it.
    const auto spot = std::ranges::find_if(hotSpots_, [at](const auto& each) { return each.first.Contains(at); });
    return spot == hotSpots_.end() ? nullptr : &spot->second;
}

// A price at the market is left to the order.
bool CPVHAnalysisWnd::QuickOrderAt(const PriceRow& row, QuickOrder use)
{
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return false;
    // Prices are whole numbers scaled by the decimals: 10050 with 2 decimals becomes 100.5.
    const std::optional<double> price =
        row.price == kAtMarket ? std::nullopt : std::optional(row.price / std::pow(10.0, key->GetDecimalPt()));
    return QuickOrderFromQuoteKey(*this, *key, price, use, GetOrderField(*key, row));
}

std::function<void()> CPVHAnalysisWnd::MakeDoubleClick(CPoint at)
{
    const PriceRow* const row = HitTestPrice(at);
    const CStockKey* const key = GetCurrentStockAttr();
    if (!row || !key) return {};
    // Row and symbol are copied because the function is called later, when a paint may have
    // replaced the hot spots. If another symbol is shown by then, nothing is ordered.
    return [this, meant = *row, symbol = CString(key->GetID())] {
        const CStockKey* const now = GetCurrentStockAttr();
        if (now && now->GetID() == symbol) QuickOrderAt(meant, QuickOrder::Fill);
    };
}

bool CPVHAnalysisWnd::OnSetCursor(CPoint at)
{
    const PriceRow* const row = HitTestPrice(at);
    // Takes the same way as the double click, but with Test in place of Fill. The base class sets
    // the cursor when no price is hit or the test fails.
    return (row && QuickOrderAt(*row, QuickOrder::Test)) || CCenteredRowsWnd::OnSetCursor(at);
}
