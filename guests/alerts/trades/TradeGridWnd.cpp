/*
 * Draws a trade in each row of a grid and makes the symbol's text act like a link. A derived class
 * supplies the rows through GetRow, and the fields set with SetFields say what each column shows.
 * The mouse handlers all ask FindSymbolText first: on a symbol they select, link or open a menu
 * for it, and elsewhere they fall back on the grid or the pane.
 */
#include "alerts/trades/TradeGridWnd.h"

#include "alerts/pane/NowColumns.h"
#include "alerts/pane/NowPaneWnd.h"
#include "model/ModeData.h"

namespace
{
bool IsSymbolField(int field) { return field == field::ID || IsNowNameField(field); }
} // namespace

CTradeGridWnd::CTradeGridWnd(CNowPaneWnd& pane) : CListGridWnd(pane.GetColorSet()), pane_(pane) {}
CTradeGridWnd::~CTradeGridWnd() = default;

int CTradeGridWnd::GetTextHeight() const { return pane_.GetFontRef(FontKind::Text).GetHeight(); }

const CFontRef& CTradeGridWnd::GetCellFont(int field) const
{
    // The ID is set in the digits' font even where it counts as a text field.
    return pane_.GetFontRef(IsNowTextField(field) && field != field::ID ? FontKind::Text : FontKind::Digits);
}

CString CTradeGridWnd::GetText(const CTradeRow& row, int column) const { return row.GetFieldText(GetField(column)); }

NowCell CTradeGridWnd::GetCell(const CTradeRow& row, int column) const
{
    const int field = GetField(column);
    return {.text = GetText(row, column),
            .look = row.GetLook(GetColors(), field),
            .mark = field == field::Change ? row.GetDirection() : Direction::Even,
            .isText = IsNowTextField(field)};
}

int CTradeGridWnd::MeasureCell(const CTradeRow& row, int column) const
{
    const int field = GetField(column);
    // Font and text are the same as in DrawCell, so that a width measured here fits what is drawn.
    return MeasureNowCell(GetCellFont(field), GetText(row, column), field == field::Change);
}

void CTradeGridWnd::DrawCell(CDC& dc, int row, int column, const CRect& cell)
{
    const CTradeRow* const trade = GetRow(row);
    if (!trade) return;
    NowCell content = GetCell(*trade, column);
    content.isUnderlined = IsHovered(row, column);
    DrawNowCell(dc, GetCellFont(GetField(column)), cell, content);
}

// --- The mouse. What is no symbol is the grid's.

CListGridWnd::Place CTradeGridWnd::FindSymbolText(CPoint at) const
{
    const Place place = HitTestCell(at);
    const CTradeRow* const trade = GetRow(place.row);
    if (!trade || place.column < 0 || !IsSymbolField(GetField(place.column))) return {};
    const int width = MeasureCell(*trade, place.column);
    // Only the text itself is hit, not the rest of its cell. With the cell's left edge at 40 and a
    // width of 55, x = 94 is a hit and x = 95 is not.
    return at.x < GetCellRect(place.row, place.column).left + width ? place : Place{};
}

void CTradeGridWnd::OnMouseMove(Keys keys, CPoint at)
{
    SetHovered(FindSymbolText(at));
    CListGridWnd::OnMouseMove(keys, at);
}

bool CTradeGridWnd::OnSetCursor(CPoint at)
{
    if (FindSymbolText(at).row < 0) return CListGridWnd::OnSetCursor(at);
    SetCursor(Cursor::Hand);
    return true;
}

void CTradeGridWnd::OnLButtonDown(Keys keys, CPoint at)
{
    const CTradeRow* const trade = GetRow(FindSymbolText(at).row);
    // Copied before the frame is activated, because the row behind the pointer may not outlast
    // that call. The window itself may not either, so self is checked before any member is used
    // again.
    const CString symbol = trade ? trade->trade.symbol : CString();
    const WndPtr<CTradeGridWnd> self(this);
    pane_.ActivateFrame();
    if (!self) return;
    if (!symbol.empty()) pane_.SelectSymbol(symbol, pane_.GetCurrentModeData()->GetListID());
    else if (HitTestColumnBorder(at) >= 0) CListGridWnd::OnLButtonDown(keys, at); // titles do nothing
}

std::function<void()> CTradeGridWnd::MakeDoubleClick(CPoint at)
{
    const CTradeRow* const trade = GetRow(FindSymbolText(at).row);
    if (!trade) return {};
    // The function runs later, when the row may be gone, so it carries its own copy of the symbol.
    return [this, symbol = CString(trade->trade.symbol)] { pane_.LinkSymbol({.symbol = symbol, .opens = true}); };
}

void CTradeGridWnd::OnContextMenu(CPoint onScreen)
{
    const Place place = FindSymbolText(ScreenToClient(onScreen));
    const CTradeRow* const trade = GetRow(place.row);
    if (!trade) return pane_.ShowPaneMenu(onScreen);
    // The symbol's menu opens at the lower left corner of its cell, not at the mouse.
    const CRect cell = GetCellRect(place.row, place.column);
    pane_.ShowSymbolMenu(CString(trade->trade.symbol), ClientToScreen({cell.left, cell.bottom}));
}
