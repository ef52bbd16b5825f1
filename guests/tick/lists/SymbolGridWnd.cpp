/*
 * Holds a list of symbols and shows it through a child quote grid, which asks back for its rows,
 * fonts and values. The order is a list of indexes into the symbols, and the cursor is such an
 * index too, so sorting moves rows without losing the selected symbol. New columns or symbols both
 * pass through Load, which fills the field engine, sorts, and lays out. Notifications reach the
 * engine first and lead to sorting or fitting only where needed. The window must have been created
 * before columns, symbols or fonts are set, since the grid is made in OnCreate.
 */
#include "tick/lists/SymbolGridWnd.h"

#include "base/SysParam.h"
#include "draw/ColorSet.h"
#include "draw/FieldColors.h"
#include "draw/Scrolling.h"
#include "panes/OwnerColors.h"
#include "tick/pane/TickPaneWnd.h"
#include "ui/Around.h"

#include <algorithm>
#include <numeric>

CSymbolGridWnd::CSymbolGridWnd()
{
    using Me = CSymbolGridWnd;
    On(kGrid, LGN_HEADERCLICK, &Me::SortByHeaderClick);
    On(kGrid, LGN_CELLCLICK, &Me::OnCellClick);
    On(kGrid, LGN_COLUMNRESIZED, &Me::OnColumnResized);
    On(kScrollBar, WM_VSCROLL, &Me::OnVScroll);
    On(WM_VSCROLL, &Me::OnVScroll);
}

// The window goes while the members are still alive, so messages sent during its destruction find
// the grid and the scroll bar in place.
CSymbolGridWnd::~CSymbolGridWnd() { DestroyWindow(); }

bool CSymbolGridWnd::Create(CWnd& parent, int id, const CRect& rect)
{
    return CWnd::Create({.parent = &parent, .id = id, .rect = rect, .style = WS_CHILD | WS_VISIBLE});
}

bool CSymbolGridWnd::OnCreate()
{
    const CColorSet& colors = GetOwnerColorSet(*this);
    // The owner interface is a private base, so the conversion has to be made inside the class.
    IQuoteGridOwner& owner = *this;
    grid_ = std::make_unique<CQuoteGridWnd>(owner, colors);
    return grid_->Create(*this, {}, kGrid.value) && scrollBar_.Create(*this, kScrollBar.value, colors.GetKind());
}

// --- What it shows

void CSymbolGridWnd::SetupColumns(std::vector<Column> columns)
{
    columns_ = std::move(columns);
    // Widths are kept by column index and would land on the wrong columns of a new set.
    ownWidths_.clear();
    std::vector<CString> fields;
    for (const Column& column : columns_)
        fields.push_back(std::to_string(column.field));
    grid_->SetColumns(CKYTitle({}, {}, 0, Join(fields, ",")), {});
    grid_->SetFixedColumnCount(grid_->GetColumnCount());
    for (int column = 0; column < std::ssize(columns_); ++column) {
        if (!columns_[column].title.empty()) grid_->SetColumnTitle(column, columns_[column].title);
    }
    Load();
}

void CSymbolGridWnd::SetSymbolIds(std::vector<CString> symbols)
{
    // The selected symbol is looked up before symbols_ is replaced, as selected_ still indexes the
    // old list. With the cursor on B, a new list C, B, D gives 1; if B is gone, the cursor falls
    // to index 0.
    const auto kept = std::ranges::find(symbols, GetSelectedSymbol());
    selected_ = kept == symbols.end() ? 0 : static_cast<int>(kept - symbols.begin());
    symbols_ = std::move(symbols);
    Load();
}

void CSymbolGridWnd::Load()
{
    std::vector<int> fields;
    for (const Column& column : columns_)
        fields.push_back(column.field);
    // Item numbers in the engine are positions in symbols_, the same numbers that order_ holds.
    engine_.LoadFieldItems(symbols_, fields);
    // Applying the state again rebuilds order_ for the new symbols, and drops a sort column that
    // is beyond the present columns.
    SetSortState(sortColumn_, sortState_);
    Layout();
}

void CSymbolGridWnd::SetFonts(const CModeData& settings)
{
    fonts_.SetFontSize(settings.fontSize);
    if (settings.useDefaultFaces) fonts_.SetFontFaces({}, {});
    else fonts_.SetFontFaces(settings.textFont, settings.digitFont);
    ownWidths_.clear();
    Layout();
}

void CSymbolGridWnd::OnDataNotify(const RvNotify& notify)
{
    if (!engine_.OnDataNotify(notify)) return;
    // Moving prices alone do not reorder rows. If 3 rows had no value at the last sort and now 2
    // have none, a first value has come and its row must leave the end.
    if (valueless_ > 0 && CountValueless() < valueless_) {
        // Sorting may scroll to the cursor, so the row at the top is put back afterwards.
        const int top = GetTopRow();
        Resort();
        SetTopRow(top);
    }
    if (engine_.GetChangeSet().HasChanges()) {
        engine_.GetChangeSet().SetChanged(false);
        // Columns are measured anew only when a text has outgrown its column; shorter texts do not
        // make them shrink with each tick.
        if (!HasRoomForTexts()) FitColumns();
    }
    grid_->RedrawChangedCells();
}

void CSymbolGridWnd::OnColorSetChanged()
{
    scrollBar_.ColorSetChange(GetOwnerColorSet(*this).GetKind());
    grid_->Invalidate();
}

void CSymbolGridWnd::Layout()
{
    // A size message can come before the grid exists.
    if (!grid_) return;
    CRect rect = GetClientRect();
    // The grid takes the full area first, so that its count of visible rows fits the new height;
    // only then can it be decided whether a scroll bar takes room from it.
    grid_->MoveWindow(rect);
    const bool scrolls =
        GetGridRowCount() > grid_->GetVisibleRowCount() && !GetOwnerColorSet(*this).IsMainFrameStyle2();
    if (scrolls) rect.right -= kScrollColumn;
    grid_->MoveWindow(rect);
    scrollBar_.MoveWindow({rect.right, 0, rect.right + kScrollColumn, rect.bottom});
    scrollBar_.ShowWindow(scrolls);
    FitColumns();
    // The same top row is set again to bring it within the new page and to refresh the cursor and
    // the scroll bar.
    SetTopRow(GetTopRow());
}

bool CSymbolGridWnd::HasRoomForTexts()
{
    for (int column = 0; column < std::ssize(columns_); ++column) {
        if (!ownWidths_.contains(column) && grid_->GetColumn(column).width < MeasureColumn(column)) return false;
    }
    return true;
}

// The cursor's mark stands in the first one that is shown.
int CSymbolGridWnd::MeasureColumn(int column)
{
    const int field = columns_[column].field;
    // A column can become the first one shown if all before it may yield. With ranks 11, 0, 1 the
    // first two columns reserve room for the mark; the third does not, as the second never goes.
    const bool mayBeFirst = std::all_of(
        columns_.begin(), columns_.begin() + column, [](const Column& before) { return before.dispensable > 0; });
    const int title = fonts_.GetFont(FontKind::Text).GetTextExtent(grid_->GetColumn(column).title).cx;
    return std::max(grid_->GetHeaderCaptionWidth(0) + title,
                    grid_->MeasureCell(field, engine_.GetChangeSet().Lookup(field))) +
           (mayBeFirst ? grid_->GetCursorMarkWidth(0) : 0);
}

// Room that is left goes to all columns alike, until the customer has sized one himself.
void CSymbolGridWnd::FitColumns()
{
    ColumnFit fit{.room = grid_->GetClientRect().Width(), .sharesRoom = ownWidths_.empty()};
    for (int column = 0; column < std::ssize(columns_); ++column) {
        fit.widths.push_back(ownWidths_.contains(column) ? ownWidths_[column] : MeasureColumn(column));
        if (columns_[column].dispensable > 0) fit.yielding.push_back(column);
    }
    std::ranges::sort(fit.yielding, std::greater(), [this](int column) { return columns_[column].dispensable; });
    // Index of the first column that never yields, or the number of columns if all may.
    fit.leading = static_cast<int>(std::ranges::find(columns_, 0, &Column::dispensable) - columns_.begin());
    grid_->FitColumns(std::move(fit));
}

void CSymbolGridWnd::OnColumnResized(int column, int width)
{
    ownWidths_[column] = width;
    FitColumns();
}

// --- Its order

void CSymbolGridWnd::SetSortState(int column, SortState state)
{
    // An invalid column or no state resets both members together. Resort relies on this when it
    // indexes columns_ by sortColumn_.
    const bool sorts = column >= 0 && column < std::ssize(columns_) && state != SortState::None;
    sortColumn_ = sorts ? column : -1;
    sortState_ = sorts ? state : SortState::None;
    grid_->SetSortField(sorts ? columns_[column].field : kNoSortField, sortState_);
    Resort();
}

void CSymbolGridWnd::SortByHeaderClick(int column)
{
    // Clicks on one header go from descending to ascending to unsorted; another header starts at
    // descending. The parent is told here, not when the state is set from code.
    if (column != sortColumn_) SetSortState(column, SortState::Descending);
    else SetSortState(column, sortState_ == SortState::Descending ? SortState::Ascending : SortState::None);
    NotifyParent(SGN_SORTED());
}

// What has no value stands last, either way.
void CSymbolGridWnd::Resort()
{
    order_.resize(symbols_.size());
    // Each sort starts from the order of symbols_, so unsorted means that order, and the stable
    // sort keeps it among equal values.
    std::iota(order_.begin(), order_.end(), 0);
    if (sortState_ != SortState::None) {
        const int field = columns_[sortColumn_].field;
        const auto sortBy = [this](const auto& getKey, const auto& missing) {
            if (sortState_ == SortState::Ascending) std::ranges::stable_sort(order_, std::less(), getKey);
            else std::ranges::stable_sort(order_, std::greater(), getKey);
            // Done after sorting, and stable so as not to disturb it: 2, none, 7 becomes 7, 2,
            // none descending and 2, 7, none ascending.
            std::ranges::stable_partition(order_, [&](int item) { return getKey(item) != missing; });
        };
        if (IsTextField(field)) sortBy([&](int item) { return engine_.GetFieldString(item, field); }, kNoText);
        else sortBy([&](int item) { return engine_.GetFieldNumber(item, field); }, kNoReal);
    }
    valueless_ = CountValueless();
    // The cursor must be settled before the scrolling below, which works out its row from
    // selected_.
    if (followsTop_ && !order_.empty()) selected_ = order_.front();
    if (GetSysParam().keepsFirstRow) SetTopRow(GetTopRow());
    else KeepSelectionVisible();
}

int CSymbolGridWnd::CountValueless()
{
    // Zero also keeps OnDataNotify from sorting a list that has no order.
    if (sortState_ == SortState::None) return 0;
    const int field = columns_[sortColumn_].field;
    return static_cast<int>(std::ranges::count_if(order_, [&](int item) {
        return IsTextField(field) ? engine_.GetFieldString(item, field) == kNoText
                                  : engine_.GetFieldNumber(item, field) == kNoReal;
    }));
}

std::vector<CString> CSymbolGridWnd::GetSortedSymbols() const
{
    std::vector<CString> sorted;
    for (const int item : order_)
        sorted.push_back(symbols_[item]);
    return sorted;
}

// --- Its cursor

CString CSymbolGridWnd::GetSelectedSymbol() const
{
    return selected_ < std::ssize(symbols_) ? symbols_[selected_] : CString();
}

int CSymbolGridWnd::GetSelRow() const
{
    return static_cast<int>(std::ranges::find(order_, selected_) - order_.begin());
}

void CSymbolGridWnd::SelectRow(int row)
{
    if (row < 0 || row >= GetGridRowCount()) return;
    // Choosing a valid row ends following the top, even if the cursor was already there; the
    // parent hears only of a real change.
    followsTop_ = false;
    const int before = std::exchange(selected_, order_[row]);
    KeepSelectionVisible();
    if (selected_ != before) NotifyParent(SGN_SELECTED());
}

void CSymbolGridWnd::KeepSelectionVisible()
{
    const int row = GetSelRow();
    // Scrolls no further than needed. With 5 visible rows and the cursor on row 9, the top may be
    // 5 to 9. Counting at least one visible row keeps the lower bound from passing the upper.
    SetTopRow(std::clamp(GetTopRow(), row - std::max(grid_->GetVisibleRowCount(), 1) + 1, row));
}

void CSymbolGridWnd::SetTopRow(int row)
{
    const int count = GetGridRowCount(), page = grid_->GetVisibleRowCount();
    const int top = std::clamp(row, 0, std::max(count - page, 0)), cursor = GetSelRow() - top, before = GetTopRow();
    grid_->SetFirstRow(top);
    grid_->SetCursorRow(cursor >= 0 && cursor < std::min(page, count) ? cursor : -1);
    grid_->Invalidate();
    scrollBar_.SetScrollInfo({.most = std::max(count - 1, 0), .page = page, .position = top});
    if (top != before) NotifyParent(SGN_SCROLLED());
}

void CSymbolGridWnd::OnVScroll(ScrollCode code, int position)
{
    SetTopRow(GetScrolledPosition(scrollBar_.GetScrollInfo(), code, position));
}

bool CSymbolGridWnd::OnMouseWheel(Keys, int steps, CPoint)
{
    OnVScroll(steps > 0 ? SB_PAGEUP : SB_PAGEDOWN, 0);
    return true;
}

// It has the keyboard after a click; the other keys are still its pane's.
void CSymbolGridWnd::OnKeyDown(Key key)
{
    if (ShiftColumnsByKey(*grid_, key)) return;
    const std::optional<ScrollCode> code = key.held.control ? std::nullopt : GetScrollCode(key);
    // Line keys move the cursor, and SelectRow ignores a step past either end. The other scroll
    // keys move the view and leave the cursor on its symbol.
    if (code == SB_LINEUP || code == SB_LINEDOWN) return SelectRow(GetSelRow() + (code == SB_LINEUP ? -1 : 1));
    if (code) return OnVScroll(*code, 0);
    CPaneWnd* const pane = FindAround<CPaneWnd>(this);
    if (!pane || !HasFocus()) return;
    // The pane gets the focus before the key is sent on, so the keys that follow go to it
    // directly.
    pane->SetFocus();
    SendMessage(pane->GetSafeHwnd(), WM_KEYDOWN(key));
}

// --- A symbol's name

void CSymbolGridWnd::LinkRowSymbol(int, const CString& symbol)
{
    if (CPaneWnd* const pane = FindAround<CPaneWnd>(this)) pane->LinkSymbol({.symbol = symbol});
}

void CSymbolGridWnd::OpenSymbol(const CString& symbol)
{
    if (CPaneWnd* const pane = FindAround<CPaneWnd>(this)) pane->LinkSymbol({.symbol = symbol, .opens = true});
}

void CSymbolGridWnd::ShowRowMenu(int row, const CString& symbol, CPoint onScreen)
{
    // The row is selected first, so the cursor stands on the symbol the menu is for.
    SelectRow(row);
    if (auto* const pane = FindAround<CTickPaneWnd>(this)) pane->ShowSymbolMenu(symbol, onScreen);
}
