/*
 * Paints the current symbol's quote downwards: the upper figures, the bar, a row for the scope
 * buttons, the lower figures, then the order book or broker lists, each as layout_ has it.
 * FitLayout makes layout_ from GetLayout and cuts it to the room, so it has to run after a change
 * of symbol, settings or size and before PlaceModeButtons and painting. The widths in widest_ only
 * grow until the symbol or the settings change.
 */
#include "tick/views/TickQuoteWnd.h"

#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Tick.h"
#include "tick/brokers/BrokerTradeEntry.h"
#include "tick/pane/TickModeData.h"
#include "tick/views/Cells.h"
#include "tick/views/DetailFields.h"
#include "ui/DC.h"

#include <numeric>

namespace
{
const RuntimeClass<CTickQuoteWnd> record;

constexpr int kLabelGap = 5;
} // namespace

CTickQuoteWnd::CTickQuoteWnd()
{
    On(CScopeButtons::kWholeMarket, [this] { SetMarketScope(MarketScope::Whole); });
    On(CScopeButtons::kNoWarrants, [this] { SetMarketScope(MarketScope::NoWarrants); });
}

bool CTickQuoteWnd::OnCreate()
{
    if (!CTickFieldWnd::OnCreate() || !scopes_.Create(*this)) return false;
    OnColorSetChanged();
    return true;
}

void CTickQuoteWnd::OnSymbolChanged()
{
    CStockKey* const key = GetCurrentStockAttr();
    // Comes first, since the lines below go by the new layout. They use the key unchecked where it
    // has mode buttons or brokers, so a default QuoteLayout, which stands for no symbol, must have
    // neither.
    FitLayout();
    volumes_.ResetMinuteInOut();
    widest_ = {};
    // Asks the uncut layout and not layout_: a bar that has no room now can return when the window
    // grows, and OnSize requests no ticks.
    if (key && GetLayout(*key).hasBar && GetTickSeriesKind(*key) != 0) key->UpdateTick(GetTickSeriesKind(*key));
    if (layout_.hasModeButtons) UpdateWarrantSeries(*key);
    if (layout_.hasBrokers) key->UpdateTick(tick::Brokers);
    PlaceModeButtons();
    Invalidate();
}

void CTickQuoteWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    if (concernsSymbol && (notify.code == RvCode::Sunrise || notify.code == RvCode::SymbolTickListChange))
        volumes_.ResetMinuteInOut();
    const CStockKey* const key = GetCurrentStockAttr();
    const bool concernsSpot = key && notify.code == RvCode::SymbolTick && notify.GetSymbol() == key->GetSpotID();
    // InfoDataChange counts whatever its symbol, but only while brokers are shown.
    if (concernsSymbol || concernsSpot || (layout_.hasBrokers && notify.code == RvCode::InfoDataChange))
        InvalidateSoon(); // an option's value follows its spot
}

void CTickQuoteWnd::OnSettingsChanged()
{
    CTickFieldWnd::OnSettingsChanged();
    // Widths measured in the former fonts no longer hold.
    widest_ = {};
    FitLayout();
    PlaceModeButtons();
}

void CTickQuoteWnd::OnSize(CSize)
{
    FitLayout();
    PlaceModeButtons();
}

// Where the best prices would have no room below them, the last rows of the upper figures go, but never the price, and
// then the bar. Their heading never stands alone.
void CTickQuoteWnd::FitLayout()
{
    const CStockKey* const key = GetCurrentStockAttr();
    // Starts from the full layout each time, so that what a small window has cut returns in a
    // larger one.
    layout_ = key ? GetLayout(*key) : QuoteLayout();
    const CRect area = GetFieldArea();
    layout_.hasBar = layout_.hasBar && area.Width() >= MeasureInOutRow(*this);
    constexpr int kAroundBar = 2, kPriceAndBest = 3;
    // Counted in whole rows: a height of 202 with rows of 20 gives (202 - 2) / 20 = 10.
    const int room = (area.Height() - kAroundBar) / GetRowHeight();
    if (room < kPriceAndBest) layout_.levels = 0;
    if (layout_.levels == 0) return;
    // Only one row is asked for the levels, as DrawBook leaves out those beyond the clip. If
    // CountRows gives 12 with 5 levels, 12 - 5 + 1 = 8 rows must fit.
    const auto lacksRoom = [&] { return layout_.CountRows() - layout_.levels + 1 > room; };
    while (layout_.upper.size() > 1 && lacksRoom())
        layout_.upper.pop_back();
    if (lacksRoom()) layout_.hasBar = false;
}

void CTickQuoteWnd::OnColorSetChanged()
{
    scopes_.ColorSetChange(GetColorSet().GetKind());
    Invalidate();
}

// --- What a market's figures count

MarketScope CTickQuoteWnd::GetMarketScope() const
{
    const CTickModeData* const settings = GetPaneModeData();
    // Missing settings and any other stored number count as the whole market.
    return settings && MarketScope{settings->tseMarket} == MarketScope::NoWarrants ? MarketScope::NoWarrants
                                                                                   : MarketScope::Whole;
}

void CTickQuoteWnd::SetMarketScope(MarketScope scope)
{
    if (scope == GetMarketScope()) return;
    GetPaneModeData()->tseMarket = static_cast<int>(scope);
    SetOwnerModified();
    // Also hands the new scope to the buttons.
    PlaceModeButtons();
    Invalidate();
}

int CTickQuoteWnd::GetFieldValueText(int field, CString& text) const
{
    CStockKey* const key = GetCurrentStockAttr();
    // MeasureField asks here too, so the columns are measured with the figures of the chosen
    // scope.
    if (key && layout_.hasModeButtons) return GetDetailText(*key, field, text, GetMarketScope());
    return CTickFieldWnd::GetFieldValueText(field, text);
}

void CTickQuoteWnd::PlaceModeButtons()
{
    // Has to agree with where DrawAll leaves its free row. The 3 is the inset of 1 of the field
    // area and the 2 pixels that DrawBar adds to its row: 4 upper rows and a bar, each 20 high,
    // give 3 + 5 * 20 = 103.
    const int top = 3 + (static_cast<int>(layout_.upper.size()) + layout_.hasBar) * GetRowHeight();
    scopes_.Place(*this, top, GetMarketScope(), layout_.hasModeButtons);
}

// --- Painting

void CTickQuoteWnd::DrawAll(CDC& dc, const CRect& whole, CStockKey& key)
{
    // DrawTable and DrawBar move the top of this copy down, so the order of the calls is the order
    // on the screen.
    CRect area = whole;
    DrawTable(dc, area, layout_.upper);
    if (layout_.hasBar) DrawBar(dc, area, key);
    if (layout_.hasModeButtons) area.top += GetRowHeight();
    DrawTable(dc, area, layout_.lower);
    if (layout_.levels > 0) DrawBook(dc, area, area, layout_.levels, kTightBook);
    if (layout_.hasBrokers) DrawBrokerLists(dc, area, key);
}

void CTickQuoteWnd::OnPaintDraw(CDC& dc)
{
    // Before the base paints, because DrawTable takes its columns from widest_.
    if (GetCurrentStockAttr()) MeasureColumns();
    CTickFieldWnd::OnPaintDraw(dc);
}

int CTickQuoteWnd::MeasureField(int field) const
{
    // Field 0 is an empty place in a row.
    if (field == 0) return 0;
    CString text;
    GetFieldValueText(field, text);
    const int value = MeasureQuoteCell(GetModeFont(FontKind::Digits), field, text, true) - 2 * kCellTextMargin;
    return GetTextWidth(FontKind::Text, GetFieldLabel(field)) + kLabelGap + value;
}

void CTickQuoteWnd::MeasureColumns()
{
    for (const FieldRow& row : layout_.upper)
        widest_.leading = std::max(widest_.leading, MeasureField(row.left));
    // Both tables share the left column, so it is at least as wide as the upper figures need,
    // while leading leaves the lower ones out.
    widest_.left = std::max(widest_.left, widest_.leading);
    for (const FieldRow& row : layout_.lower)
        widest_.left = std::max(widest_.left, MeasureField(row.left));
    for (const std::vector<FieldRow>* const rows : {&layout_.upper, &layout_.lower})
        for (const FieldRow& row : *rows)
            widest_.right = std::max(widest_.right, MeasureField(row.right));
}

// Each column has a half, or more where the other one can spare it. Where the price and its like have no room then,
// they have all of it, and the fields at their right are left out.
void CTickQuoteWnd::DrawTable(CDC& dc, CRect& area, const std::vector<FieldRow>& rows)
{
    const int height = GetRowHeight();
    const int gutter = GetTextWidth(FontKind::Text, "國"), room = area.Width() - gutter;
    const bool haveRoom = widest_.left + widest_.right <= room;
    // With a room of 190, a left need of 110 and a right one of 60, the half of 95 is raised to
    // 110, and 80 remain for the right. The clamp needs its lower bound below the upper one, which
    // haveRoom ensures. Without room for both, each gets 95.
    const int width = haveRoom ? std::clamp(room / 2, widest_.left, room - widest_.right) : room / 2;
    const bool isNarrow = widest_.leading > width;
    const auto drawField = [&](int field, int left, int right) {
        if (field == 0) return;
        // A value follows its own label, not a common edge, and a label too long is cut at the
        // column's end.
        const int end = std::min(left + GetTextWidth(FontKind::Text, GetFieldLabel(field)), right);
        DrawFieldLabel(dc, {left, area.top, end, area.top + height}, field, DT_LEFT);
        DrawFieldValue(dc, {end + kLabelGap, area.top, right, area.top + height}, field);
    };
    for (const auto& [left, right] : rows) {
        if (height <= area.Height()) {
            drawField(left, area.left, isNarrow ? area.right : area.left + width);
            if (!isNarrow) drawField(right, area.left + width + gutter, area.right);
        }
        // Moves on even for a row left out, so that no later part slips into its place.
        area.top += height;
    }
}

void CTickQuoteWnd::DrawBar(CDC& dc, CRect& area, const CStockKey& key)
{
    const CRect row{area.left, area.top + 1, area.right, area.top + 1 + GetRowHeight()};
    if (row.bottom <= area.bottom) DrawInOutRow(dc, *this, row, volumes_.GetInOutValues(key));
    // One pixel above the row and one below, the two that FitLayout sets aside as kAroundBar.
    area.top = row.bottom + 1;
}

// For each side: name, price and volume, under a row with their sum.
void CTickQuoteWnd::DrawBrokerLists(CDC& dc, const CRect& area, const CStockKey& key) const
{
    const CFontRef& words = GetModeFont(FontKind::Text);
    const CFontRef& digits = GetModeFont(FontKind::Digits);
    const COLORREF ink = GetColor(color::QuoteLabel);
    // Three columns for each side: an area 300 wide gives columns of 50, and the sellers start at
    // 150.
    const int width = area.Width() / 6;
    const auto drawSide = [&](int firstColumn, TextId title, const std::vector<CBrokerTradeEntry>& entries) {
        const auto cell = [&](int row, int column) {
            const CRect rect = CRect{2, 0, width, GetRowHeight()}.Offset(
                area.TopLeft() + CPoint{(firstColumn + column) * width, row * GetRowHeight()});
            // A row that would pass the bottom gets an empty rectangle.
            return rect.bottom <= area.bottom ? rect : CRect();
        };
        double sum = 0;
        // Row 0 is kept for the heading, which is drawn last because its sum is known only after
        // the loop. Entries without room still count in the sum.
        for (int row = 1; const CBrokerTradeEntry& entry : entries) {
            const QuoteValue price{
                entry.GetPriceText(key), entry.price, GetTradeColor(GetColorSet(), key, entry.price)};
            DrawCellText(dc, words, entry.shortName, cell(row, 0), ink, DT_RIGHT);
            DrawValueCell(dc, GetColorSet(), digits, key, field::BidPrice, cell(row, 1), price);
            // The row advances only in this last cell, so the three cells of an entry share one.
            DrawCellText(dc, digits, entry.GetVolumeText(key), cell(row++, 2), ink, DT_RIGHT);
            sum += entry.volume;
        }
        DrawCellText(dc, words, CString(text::BrokerLabel), cell(0, 0), ink, DT_RIGHT);
        DrawCellText(dc, words, CString(title), cell(0, 1), ink, DT_RIGHT);
        DrawCellText(dc, digits, Format("%.0f", sum), cell(0, 2), ink, DT_RIGHT);
    };
    const BrokerLists lists = LoadBrokerLists(key);
    drawSide(0, text::BidLabel, lists.buyers);
    drawSide(3, text::AskLabel, lists.sellers);
}
