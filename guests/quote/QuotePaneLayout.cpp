// Where the parts of a quote table stand, and which rows its grids show.
#include "quote/QuotePaneWnd.h"

#include "base/SysParam.h"
#include "draw/ColorSet.h"
#include "quote/QuoteCompanion.h"
#include "quote/QuoteScrollWnd.h"
#include "quote/QuoteTitleWnd.h"
#include "ui/DC.h"

#include <numeric>

// Places the title, companion, grids and scroll column of a quote table and hands the rows to the
// grids. RelayoutGrids gives the windows their size and tells paging_ how many rows fit; ShowRows
// then reads paging_ to set each grid's first row, sort mark and cursor, and requests the data
// around the view. That is why Relayout runs them in this order. Changes of size, font or style
// come in through Relayout, while movements of the cursor or view come through ShowView, which
// does the full work only if the first row has changed.
void CQuotePaneWnd::HandleLayout() { On(WM_COLORSCHANGED, &CQuotePaneWnd::OnStyleChanged); }

CGridArrangement CQuotePaneWnd::GetArrangement() const { return {GetSettings().GetRow(), GetSettings().GetColumn()}; }

void CQuotePaneWnd::CreateGridWindows()
{
    const int count = GetArrangement().GetGridCount();
    // Grids leave from the back, so those that remain keep their index and with it their control
    // id, kFirstGridId plus index, by which WindowProc recognises them. Going from four grids to
    // two destroys number 3, then number 2.
    for (; GetGridCount() > count; grids_.pop_back())
        grids_.back()->DestroyWindow();
    while (GetGridCount() < count) {
        auto grid = std::make_unique<CQuoteGridWnd>(static_cast<IQuoteGridOwner&>(*this), GetColors());
        // Without this return a failed creation would repeat for ever, as the count would not
        // grow.
        if (!grid->Create(*this, {}, kFirstGridId + GetGridCount())) return;
        // The list holds plain pointers; ownership has gone to the window, so a grid must leave
        // the list when its window is destroyed.
        grids_.push_back(&GiveToWindow(std::move(grid)));
    }
}

void CQuotePaneWnd::CreateFonts()
{
    const CQuoteModeData& settings = GetSettings();
    fonts_.SetFontSize(settings.fontSize);
    if (settings.useDefaultFaces) fonts_.SetFontFaces({}, {});
    else fonts_.SetFontFaces(settings.textFont, settings.digitFont);
    titleWnd_->ApplyComboFonts(fonts_.GetFont(FontKind::Text).GetFont());
    if (companion_) companion_->SetFonts(fonts_.GetFont(FontKind::Text).GetFont());
}

void CQuotePaneWnd::OnFontChanged()
{
    if (!IsReady()) return;
    CreateFonts();
    // A hidden table puts the fitting off and notes it here; a shown one fits at once and drops an
    // older note. Relayout follows, because the new widths decide whether the columns overflow.
    isFitDue_ = !IsShown();
    if (IsShown()) FitColumns(Fit::Anew);
    Relayout();
}

void CQuotePaneWnd::OnColorSetChanged()
{
    titleWnd_->ApplyComboColours();
    scrollWnd_->ApplyColours();
    if (companion_) companion_->ApplyColours();
    InvalidateGrids();
    Invalidate();
}

// The colors also tell whether the page is alone on the screen, where the table has other parts.
void CQuotePaneWnd::OnStyleChanged()
{
    OnColorSetChanged();
    if (IsReady()) Relayout();
}

// --- Places

void CQuotePaneWnd::OnSize(CSize)
{
    if (IsReady()) Relayout();
}

void CQuotePaneWnd::Relayout()
{
    RelayoutGrids();
    ShowRows();
}

void CQuotePaneWnd::RelayoutGrids()
{
    const CQuoteModeData& settings = GetSettings();
    CRect area = GetClientRect();
    const bool hasTitle = !companion_ && settings.showTitle && settings.GetListID()->GetType() != kListSymbols;
    // The title may not reach below the window: a title of 24 in a window 10 high gets 10. Without
    // a title the top stays 0.
    if (hasTitle) area.top = std::min(titleWnd_->GetTitleAreaHeight(), area.bottom);
    titleWnd_->MoveWindow({0, 0, area.right, area.top});
    titleWnd_->ShowWindow(hasTitle);
    if (companion_) area = companion_->Layout(area);

    // Whether the scroll column is needed shows only once the grids have their size; it is tried as it was first.
    const CRect beside{std::max(area.right - CQuoteScrollWnd::kWidth, 0), area.top, area.right, area.bottom};
    const CRect narrow{0, area.top, beside.left, area.bottom};
    LayoutGrids(scrollWnd_->IsWindowVisible() ? narrow : area);
    // Columns are measured against the full area, without the scroll column, so that the column's
    // own width cannot be what makes it necessary.
    const bool overflows = paging_.RowsOverflow() || ColumnsOverflow(GetArrangement().GetGridRect(0, area).Width());
    const bool scrolls = overflows && !GetColors().IsMainFrameStyle2();
    // The second pass settles the size, since the first may have used the wrong width. It also
    // renews the row count in paging_, which ShowRows relies on.
    LayoutGrids(scrolls ? narrow : area);
    scrollWnd_->MoveWindow(beside);
    scrollWnd_->ShowWindow(scrolls);

    ApplyColumnScroll();
    UpdateColumnScrollButtons();
    Invalidate();
}

void CQuotePaneWnd::LayoutGrids(const CRect& area)
{
    const CGridArrangement arrangement = GetArrangement();
    for (int index = 0; index < GetGridCount(); ++index)
        grids_[index]->MoveWindow(arrangement.GetGridRect(index, area));
    // The first grid's row count stands for all of them, so paging_ reckons with equally many rows
    // in each.
    paging_.SetScreen(arrangement, grids_.front()->GetVisibleRowCount());
}

bool CQuotePaneWnd::ColumnsOverflow(int gridWidth) const
{
    const std::vector<int>& widths = GetSettings().GetColumnWidths();
    // Widths of 80, 60 and 60 make 200: they overflow a grid of 180, but just fit one of 200.
    return std::accumulate(widths.begin(), widths.end(), 0) > gridWidth;
}

// Without lines of their own, grids would run into each other.
void CQuotePaneWnd::DrawBody(CDC& dc)
{
    if (GetSysParam().gridLines != GridLines::None) return;
    const COLORREF line = GetColors().GetColor(color::InactiveBorder);
    const CPoint origin = ScreenToClient(grids_.front()->GetWindowRect().TopLeft());
    for (const CQuoteGridWnd* const grid : grids_) {
        const CPoint at = ScreenToClient(grid->GetWindowRect().TopLeft());
        // Grown by one pixel on each side, so that a strip is left between the rectangle's edge
        // and the grid. For a grid at x 200 the left line runs from 199 to 200. Grids in the first
        // column get no left line, and those in the first row no top line.
        const CRect rect = grid->GetClientRect().Offset(at).Inflate(1, 1);
        if (at.x > origin.x) dc.FillSolidRect({rect.left, rect.top, at.x, rect.bottom}, line);
        if (at.y > origin.y) dc.FillSolidRect({rect.left, rect.top, rect.right, at.y}, line);
    }
}

// --- The view

QuoteGridRow CQuotePaneWnd::GetGridRow(int row) const
{
    const QuoteRow& shown = rows_[row];
    // A row without a symbol has no place in the list and is passed with item -1 and its caption.
    return {.item = shown.IsSymbol() ? shown.listIndex : -1, .caption = shown.caption};
}

std::optional<COLORREF> CQuotePaneWnd::GetNameColor(const CString& symbol) const
{
    return companion_ ? companion_->GetNameColor(symbol) : std::nullopt;
}

// After the cursor or the view moved.
void CQuotePaneWnd::ShowView()
{
    // The first grid still has the row last given to it, so the comparison tells whether paging_
    // has moved since. If not, setting the cursor is enough and the page stays unmarked.
    if (grids_.front()->GetFirstRow() == paging_.GetFirstRow()) return ShowCursor();
    ShowRows();
    SetPageModified(PageChange::View);
}

// After anything else.
void CQuotePaneWnd::ShowRows()
{
    const bool hasView = rows_.GetCount() > 0 && paging_.GetVisibleRowTotal() > 0;
    // Kept only when there are rows and room for them; an empty or not yet sized table would
    // otherwise overwrite the remembered start.
    if (hasView) GetSettings().screenStart = paging_.GetFirstRow();
    RequestVisibleRows();
    const RowSort order = GetSort();
    for (int index = 0; index < GetGridCount(); ++index) {
        grids_[index]->SetFirstRow(paging_.GetFirstRow(index));
        grids_[index]->SetSortField(order.field, order.state);
    }
    ShowCursor();
    InvalidateGrids();
    UpdateColumnScrollButtons();
    FitColumns(Fit::Widen);
    if (companion_) companion_->OnRowsShown();
}

std::vector<CString> CQuotePaneWnd::GetSymbolsInView() const
{
    std::vector<CString> symbols;
    // The last screen may be partly empty: with 50 rows, 30 visible and the first at 40, the loop
    // covers 40 to 49.
    const int end = std::min(paging_.GetFirstRow() + paging_.GetVisibleRowTotal(), rows_.GetCount());
    for (int row = paging_.GetFirstRow(); row < end; ++row) {
        if (rows_.IsSymbolRow(row)) symbols.push_back(rows_[row].symbol);
    }
    return symbols;
}

void CQuotePaneWnd::ShowCursor()
{
    const int cursor = paging_.GetCursor();
    const int active = paging_.GetGridOfRow(cursor);
    for (int index = 0; index < GetGridCount(); ++index)
        grids_[index]->SetCursorRow(index == active ? cursor - paging_.GetFirstRow(index) : -1);
}

void CQuotePaneWnd::RequestVisibleRows()
{
    // A hidden table gives up its requests instead of loading data.
    if (!IsShown()) return engine_.Clear();
    const auto [first, count] = paging_.GetRowsAroundView();
    std::vector<int> indexes;
    for (int row = first; row < first + count; ++row) {
        // The engine is asked by position in the list, not by row, since the rows also hold
        // section captions and follow the sort order.
        if (rows_.IsSymbolRow(row)) indexes.push_back(rows_[row].listIndex);
    }
    engine_.LoadListItems(*list_, title_, indexes);
}

void CQuotePaneWnd::UpdateColumnScrollButtons()
{
    const CQuoteModeData& settings = GetSettings();
    const CQuoteGridWnd& grid = *grids_.front();
    CQuoteScrollWnd::State state{.canShiftLeft = CanShiftColumns(CListGridWnd::Page::Left),
                                 .canShiftRight = CanShiftColumns(CListGridWnd::Page::Right),
                                 .isCycling = settings.cycleMode};
    // The taller of header and row, so that the buttons keep a usable height where the header has
    // none.
    if (state.canShiftLeft || state.canShiftRight)
        state.shiftHeight = std::max(grid.GetHeaderHeight(), grid.GetRowHeight());
    if (paging_.RowsOverflow())
        state.rows = {
            .most = rows_.GetCount() - 1, .page = paging_.GetVisibleRowTotal(), .position = paging_.GetFirstRow()};
    // Filled in only where section titles are shown and there are sections; otherwise the state
    // keeps its default.
    if (settings.showSubTitle && rows_.GetSectionCount() > 0) state.sortsSections = settings.partialSort;
    scrollWnd_->Show(state);
}

void CQuotePaneWnd::InvalidateGrids()
{
    for (CQuoteGridWnd* const grid : grids_)
        grid->Invalidate();
}
