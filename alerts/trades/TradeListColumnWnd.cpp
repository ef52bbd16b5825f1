/*
 * Draws one stretch of the shared ring as a grid and turns clicks on a symbol's text into calls on
 * the pane. Row r shows the ring's place firstPlace_ + r, and column c shows fields_[c]. The mouse
 * handlers share FindSymbolText, whose empty result stands for everywhere that is not a symbol's
 * text, and SetHovered keeps the cell that DrawCell underlines.
 */
#include "alerts/trades/TradeListColumnWnd.h"

#include "alerts/pane/DUDPaneWnd.h"
#include "alerts/pane/NowColumns.h"
#include "draw/ColorSet.h"
#include "ui/DC.h"

namespace
{
bool IsSymbolField(int field) { return field == field::ID || IsNowNameField(field); }
} // namespace

CTradeListColumnWnd::CTradeListColumnWnd(DUDPaneWnd& pane, const CTradeRowRing& ring)
    : CListGridWnd(pane.GetColorSet()), pane_(pane), ring_(ring)
{
    SetColumnResizable(false);
}

CTradeListColumnWnd::~CTradeListColumnWnd() = default;

int CTradeListColumnWnd::GetTextHeight() const { return pane_.GetFontRef(FontKind::Text).GetHeight(); }

const CFontRef& CTradeListColumnWnd::GetCellFont(int field) const
{
    // The ID takes the digits' font even where it counts as a text field. Measuring and drawing
    // both ask here, so that they reckon with the same font.
    return pane_.GetFontRef(IsNowTextField(field) && field != field::ID ? FontKind::Text : FontKind::Digits);
}

void CTradeListColumnWnd::SetColumns(const std::vector<int>& fields)
{
    ClearColumns();
    // This must keep the order of the columns added below, as GetField finds a column's field by
    // its index alone.
    fields_ = fields;
    const CFontRef& font = pane_.GetFontRef(FontKind::Text);
    SetFont(font.GetFont());
    for (const int field : fields) {
        const CString title = GetFieldTitle(field);
        AddColumn({.title = title,
                   .width = MeasureHeaderCell(font.GetTextExtent(title).cx),
                   .isText = IsNowTextField(field)});
    }
}

int CTradeListColumnWnd::MeasureCell(const CTradeRow& row, int column) const
{
    const int field = GetField(column);
    return MeasureNowCell(GetCellFont(field), row.GetFieldText(field), field == field::Change);
}

// The newest trade stands on a ground of its own.
void CTradeListColumnWnd::DrawBackground(CDC& dc, const CRect& clip)
{
    CListGridWnd::DrawBackground(dc, clip);
    for (int row = 0; row < GetVisibleRowCount(); ++row) {
        // Compared by place in the ring, so only a table whose rows cover that place marks the
        // newest trade.
        const bool isNewest = firstPlace_ + row == ring_.GetNewest();
        if (!isNewest && row % 2 == 0) continue;
        const int ground = isNewest ? color::NewValueGround : color::EvenRow;
        dc.FillSolidRect(Intersect(clip, GetRowRect(row)), GetColors().GetColor(ground));
    }
}

void CTradeListColumnWnd::DrawCell(CDC& dc, int row, int column, const CRect& cell)
{
    const CTradeRow* const trade = GetRow(row);
    // An empty place, such as the gap behind the newest trade, shows nothing but its ground.
    if (!trade) return;
    const int field = GetField(column);
    const bool hasMark = field == field::Change && pane_.GetTSModeData().showUpDownSymbol;
    const bool isHovered = hovered_.row == row && hovered_.column == column;
    DrawNowCell(dc,
                GetCellFont(field),
                cell,
                {.text = trade->GetFieldText(field),
                 .look = trade->GetLook(GetColors(), field),
                 .mark = hasMark ? trade->GetDirection() : Direction::Even,
                 .isText = IsNowTextField(field),
                 .isUnderlined = isHovered});
}

// --- The mouse

CListGridWnd::Place CTradeListColumnWnd::FindSymbolText(CPoint at) const
{
    const Place place = HitTestCell(at);
    const CTradeRow* const trade = GetRow(place.row);
    if (!trade || place.column < 0 || !IsSymbolField(GetField(place.column))) return {};
    const int width = MeasureCell(*trade, place.column);
    // The cell counts only as far as its content was measured: with a left edge of 100 and a width
    // of 40, x = 139 hits and x = 140 misses.
    return at.x < GetCellRect(place.row, place.column).left + width ? place : Place{};
}

void CTradeListColumnWnd::SetHovered(Place place)
{
    if (place.row == hovered_.row && place.column == hovered_.column) return;
    const Place former = std::exchange(hovered_, place);
    // Both cells are redrawn, the former to lose its underline and the new one to get it.
    InvalidateCell(former.row, former.column);
    InvalidateCell(hovered_.row, hovered_.column);
}

void CTradeListColumnWnd::OnMouseMove(Keys, CPoint at) { SetHovered(FindSymbolText(at)); }

bool CTradeListColumnWnd::OnSetCursor(CPoint at)
{
    SetCursor(FindSymbolText(at).row >= 0 ? Cursor::Hand : Cursor::Arrow);
    return true;
}

void CTradeListColumnWnd::OnLButtonDown(Keys, CPoint at)
{
    const CTradeRow* const trade = GetRow(FindSymbolText(at).row);
    // Copied before ActivateFrame, during which the ring may change or this window may go. For the
    // same reason pane_, a member, is used afterwards only while self still holds.
    const CString symbol = trade ? trade->trade.symbol : CString();
    const WndPtr<CTradeListColumnWnd> self(this);
    pane_.ActivateFrame();
    if (self && !symbol.empty()) pane_.SelectSymbol(symbol, pane_.GetTSModeData().GetListID());
}

void CTradeListColumnWnd::OnLButtonDblClk(Keys, CPoint at)
{
    if (const CTradeRow* const trade = GetRow(FindSymbolText(at).row))
        pane_.LinkSymbol({.symbol = CString(trade->trade.symbol), .opens = true});
}

void CTradeListColumnWnd::OnContextMenu(CPoint onScreen)
{
    const Place place = FindSymbolText(ScreenToClient(onScreen));
    const CTradeRow* const trade = GetRow(place.row);
    // Away from a symbol's text the pane's own menu opens at the mouse; on it, the symbol's menu
    // opens at the lower left corner of the cell.
    if (!trade) return pane_.ShowPaneMenu(onScreen);
    const CRect cell = GetCellRect(place.row, place.column);
    pane_.ShowSymbolMenu(CString(trade->trade.symbol), ClientToScreen({cell.left, cell.bottom}));
}
