/*
 * Shows the rows its parent hands to SetRows, of which top_ is the first visible one. Measuring,
 * drawing and hit testing take a cell's text from the same CAlertCells, so they agree on where it
 * ends. With marks_ set, name columns give up a strip at their right for the marks of the symbol
 * alert manager. Clicks and menus on symbols go to the pane, double clicks to the parent as a wish
 * to filter. SetColumns must come before work with fields, since it fills the list that GetField
 * reads.
 */
#include "alerts/list/AlertGrid.h"

#include "alerts/pane/DUDPaneWnd.h"
#include "alerts/pane/NowCell.h"
#include "alerts/pane/NowColumns.h"
#include "draw/ColorSet.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "symbols/StockMgr.h"
#include "ui/DC.h"
#include "ui/ToolTip.h"

using Item = ZelkSymbolAlertCenterDataItem;

namespace
{
constexpr int kMostMeasured = 200; // rows
constexpr COLORREF kOrdinarySource = RGB(36, 130, 243);

bool IsSymbolField(int field) { return field == field::ID || IsNowNameField(field); }
} // namespace

CAlertGrid::CAlertGrid(DUDPaneWnd& pane) : CListGridWnd(pane.GetColorSet()), pane_(pane) {}
CAlertGrid::~CAlertGrid() = default;

void CAlertGrid::OnDestroy()
{
    // The manager knows this window by its handle, so it is told while the handle still exists.
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr()) marks->Forget(GetSafeHwnd());
}

int CAlertGrid::GetTextHeight() const { return pane_.GetFontRef(FontKind::Text).GetHeight(); }

const CFontRef& CAlertGrid::GetCellFont(int field) const
{
    // The ID column uses the font for digits, whatever kind of field it is.
    return pane_.GetFontRef(IsNowTextField(field) && field != field::ID ? FontKind::Text : FontKind::Digits);
}

// --- Columns

void CAlertGrid::SetColumns(std::vector<int> fields)
{
    ClearColumns();
    fields_ = std::move(fields);
    SetFont(pane_.GetFontRef(FontKind::Text).GetFont());
    // kMinWidth is only a start; FitColumns below sets the real widths and needs both the columns
    // and fields_ in place.
    for (const int field : fields_)
        AddColumn({.title = GetFieldTitle(field),
                   .width = kMinWidth,
                   .isText = IsNowTextField(field),
                   .isNumber = !IsNowTextField(field)});
    FitColumns();
}

int CAlertGrid::FindColumn(int field) const
{
    const auto found = std::ranges::find(fields_, field);
    return found == fields_.end() ? -1 : static_cast<int>(found - fields_.begin());
}

int CAlertGrid::MeasureCell(const Item& item, int field)
{
    // Room for the marks, as wide as a row is high. GetNameWidth takes the same amount away again
    // when the cell is drawn.
    const int marks = marks_ && IsNowNameField(field) ? GetRowHeight() : 0;
    return MeasureNowCell(GetCellFont(field), cells_.GetCell(item, field).text, field == field::Change) + marks;
}

void CAlertGrid::FitColumn(int column)
{
    const int field = GetField(column);
    // Starting from the title keeps the header readable even when the rows are narrow or absent.
    int width = MeasureHeaderCell(pane_.GetFontRef(FontKind::Text).GetTextExtent(GetColumn(column).title).cx);
    // Measures the first rows of the whole list, not the visible ones. A wider text further down
    // can be cut off; OnToolHitTest then shows it in full.
    for (const SymbolAlert& item : rows_ | std::views::take(kMostMeasured))
        width = std::max(width, MeasureCell(*item, field));
    if (width != GetColumn(column).width) SetColumnWidth(column, width);
}

void CAlertGrid::FitColumns()
{
    const std::vector<int>& own = pane_.GetTSModeData().columnWidth;
    for (int column = 0; column < GetColumnCount(); ++column) {
        // A stored width of 0, or none at all, means fitted. With {0, 80} and three columns, the
        // second is 80 wide and the others are fitted.
        const int wanted = column < std::ssize(own) ? own[static_cast<std::size_t>(column)] : 0;
        if (wanted == 0) FitColumn(column);
        else if (wanted != GetColumn(column).width) SetColumnWidth(column, wanted);
    }
}

// --- Rows

void CAlertGrid::SetRows(std::vector<SymbolAlert> rows)
{
    rows_ = std::move(rows);
    // Brings top_ back into range at once, as the new list may be shorter than the old one.
    SetTopRow(top_);
    FitColumns();
    Invalidate();
}

void CAlertGrid::SetTopRow(int row)
{
    // With 50 rows and room for 20, the last top row is 30. With 10 rows it would be -10, which
    // the clamp below turns into 0.
    const int last = static_cast<int>(std::ssize(rows_)) - std::max(GetVisibleRowCount(), 1);
    top_ = std::clamp(row, 0, std::max(last, 0));
    // The hovered place counts visible rows, so after a scroll it would point at another alert.
    SetHovered({});
    Invalidate();
}

SymbolAlert CAlertGrid::GetAlert(int row) const
{
    const int place = top_ + row;
    // Rows before or past the list give null. The mouse handlers rely on this and test the alert
    // rather than the row.
    return row >= 0 && place < std::ssize(rows_) ? rows_[static_cast<std::size_t>(place)] : nullptr;
}

// --- Drawing

void CAlertGrid::DrawBackground(CDC& dc, const CRect& clip)
{
    CListGridWnd::DrawBackground(dc, clip);
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr()) marks->Forget(GetSafeHwnd(), dc);
    // Stripes follow the place on screen, not the alert, so they stand still while the list
    // scrolls. Empty places below the last alert get none.
    for (int row = 1; row < GetVisibleRowCount(); row += 2)
        if (GetAlert(row)) dc.FillSolidRect(Intersect(clip, GetRowRect(row)), GetColors().GetColor(color::EvenRow));
}

NowLook CAlertGrid::GetLook(const Item& item, int field, const AlertCell& cell)
{
    const CColorSet& colors = GetColors();
    if (IsSymbolField(field)) {
        const CSymbolTableMgr* const symbols = GetStockMgr()->GetSymbolTableMgr();
        return {.ink = colors.GetSymbolTextColor(item.Symbol, *symbols)};
    }
    switch (field) {
    case field::Price:
    case field::BestBid:
    case field::BestAsk:
        // A missing or at-market price has no place above or below the reference, so it keeps the
        // plain text colour.
        if (!cell.HasValue() || cell.value == Item::kAtMarket) break;
        // All four are compared as integers in the symbol's decimals, free of rounding noise.
        return GetPriceLook(colors,
                            cells_.GetPrice(item, cell.value),
                            cells_.GetPrice(item, item.PreClose),
                            cells_.GetPrice(item, item.Uplimit),
                            cells_.GetPrice(item, item.Downlimit));
    case field::Change:
    case field::ChangeRatio:
    case alertfield::Ratio:
    // A missing value counts as 0 and so gets the colour of no movement.
    case alertfield::RatioChange: return {.ink = GetMoveColor(colors, cell.HasValue() ? cell.value : 0)};
    case alertfield::Name:
    case alertfield::Side:
        return {.ink = GetMoveColor(colors, item.Side == AlertSide::Long ? 1 : item.Side == AlertSide::Short ? -1 : 0)};
    case alertfield::Source:
        if (item.RecordKind == Item::Kind::Ordinary) return {.ink = kOrdinarySource};
        break;
    default: break;
    }
    return {.ink = colors.GetColor(color::Text)};
}

int CAlertGrid::GetNameWidth(int field, int width) const
{
    // With rows 20 high, a name cell of 100 leaves 80 for its text; a cell narrower than the marks
    // leaves 0, not a negative width.
    return marks_ && IsNowNameField(field) ? std::max(width - GetRowHeight(), 0) : width;
}

void CAlertGrid::DrawCell(CDC& dc, int row, int column, const CRect& cell)
{
    const SymbolAlert item = GetAlert(row);
    if (!item) return;
    const int field = GetField(column);
    const AlertCell content = cells_.GetCell(*item, field);
    const CRect room{cell.left, cell.top, cell.left + GetNameWidth(field, cell.Width()), cell.bottom};
    IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr();
    // The room is narrower than the cell only for a name while marks_ is set, which is why marks_
    // can be read here without a test.
    if (room.right < cell.right && marks)
        marks->Draw(*this, dc, {item->Symbol, {room.right, cell.top, cell.right, cell.bottom}, *marks_});

    // The arrow needs the customer's setting and a value; without them the direction stays Even.
    const bool hasMark = field == field::Change && pane_.GetTSModeData().showUpDownSymbol && content.HasValue();
    const bool isHovered = IsHovered(row, column);
    DrawNowCell(dc,
                GetCellFont(field),
                room,
                {.text = content.text,
                 .look = GetLook(*item, field, content),
                 .mark = hasMark ? GetDirection(content.value) : Direction::Even,
                 .isText = IsNowTextField(field),
                 .isUnderlined = isHovered && IsSymbolField(field)});
}

// --- The mouse

CAlertGrid::Place CAlertGrid::FindText(CPoint at)
{
    const Place place = HitTestCell(at);
    const SymbolAlert item = GetAlert(place.row);
    if (!item || place.column < 0) return {};
    const int field = GetField(place.column);
    const CRect cell = GetCellRect(place.row, place.column);
    // A cell counts as hit only over its text and margins, and for names not over the marks. Blank
    // space to the right of a short text gives an empty place.
    const int width = GetCellFont(field).GetTextExtent(cells_.GetCell(*item, field).text).cx + 2 * kNowCellMargin;
    return at.x < cell.left + std::min(width, GetNameWidth(field, cell.Width())) ? place : Place{};
}

void CAlertGrid::OnMouseMove(Keys keys, CPoint at)
{
    SetHovered(FindText(at));
    CListGridWnd::OnMouseMove(keys, at);
}

bool CAlertGrid::OnSetCursor(CPoint at)
{
    const Place place = FindText(at);
    const int field = place.column < 0 ? 0 : GetField(place.column);
    const IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr();
    // The hand appears where a click or double click does something: on symbols, on alert names
    // and on marks.
    const bool leads =
        IsSymbolField(field) || field == alertfield::Name || (marks && marks->HitTest(GetSafeHwnd(), at));
    if (!leads) return CListGridWnd::OnSetCursor(at);
    SetCursor(Cursor::Hand);
    return true;
}

void CAlertGrid::OnLButtonDown(Keys keys, CPoint at)
{
    const Place place = FindText(at);
    // Taken before the calls below, which may scroll or replace the rows.
    const SymbolAlert item = GetAlert(place.row);
    IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr();
    // A mark goes first; a click it takes neither selects the symbol nor reaches the base class.
    if (marks && marks->OnClick(*this, at)) return;
    // Activating the frame, moving the focus and selecting a symbol can run other code that
    // destroys this window, so self is tested again after each of them.
    const WndPtr<CAlertGrid> self(this);
    pane_.ActivateFrame();
    if (self) pane_.SetFocus(); // what he types next is no filter
    if (self && item && IsSymbolField(GetField(place.column))) pane_.SelectSymbol(item->Symbol, nullptr);
    if (self) CListGridWnd::OnLButtonDown(keys, at);
}

std::function<void()> CAlertGrid::MakeDoubleClick(CPoint at)
{
    const Place place = FindText(at);
    const SymbolAlert item = GetAlert(place.row);
    const int field = item ? GetField(place.column) : 0;
    if (field == alertfield::Name)
        return [this, item] { NotifyParent(AGN_FILTER(AlertView::Filter::AlertName, item->SensorName)); };
    if (IsSymbolField(field))
        return [this, item] { NotifyParent(AGN_FILTER(AlertView::Filter::Symbol, item->Symbol)); };
    return {};
}

void CAlertGrid::OnContextMenu(CPoint onScreen)
{
    const Place place = FindText(ScreenToClient(onScreen));
    const SymbolAlert item = GetAlert(place.row);
    // Away from a symbol's text the pane's own menu opens; on it, the symbol's menu opens at the
    // lower left corner of the cell.
    if (!item || !IsSymbolField(GetField(place.column))) return pane_.ShowPaneMenu(onScreen);
    const CRect cell = GetCellRect(place.row, place.column);
    pane_.ShowSymbolMenu(item->Symbol, ClientToScreen({cell.left, cell.bottom}));
}

// What a cell has no room for.
std::optional<ToolTip> CAlertGrid::OnToolHitTest(CPoint at)
{
    // Tests the whole cell, not just its text as FindText does, so the tip also appears over the
    // marks.
    const Place place = HitTestCell(at);
    const SymbolAlert item = GetAlert(place.row);
    if (!item || place.column < 0) return CListGridWnd::OnToolHitTest(at);
    const int field = GetField(place.column);
    const CRect cell = GetCellRect(place.row, place.column);
    const CString text = cells_.GetCell(*item, field).text;
    const int width = GetCellFont(field).GetTextExtent(text).cx + 2 * kNowCellMargin;
    // A text that fits needs no tip. Margins are counted as in FindText.
    if (width <= GetNameWidth(field, cell.Width())) return std::nullopt;
    return ToolTip{.rect = cell, .text = text};
}
