// The columns of a quote table: which they are, how wide, and which of them are in view.
#include "quote/QuotePaneWnd.h"

#include "KYSProxy/KYSProxy.h"
#include "kyUtil/DialogGuard.h"
#include "panes/Turning.h"
#include "quote/QuoteColumns.h"
#include "quote/QuoteTitleSetDlg.h"
#include "quote/QuoteTitleWnd.h"
#include "resources/commands/Panes.h"
#include "resources/menus/Panes.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Services.h"
#include "symbols/StockMgr.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"

namespace
{
using Page = CListGridWnd::Page;

// One for each field, far from all commands of the resources.
constexpr CommandRange kInsertField{70'000, 70'000 + kQuoteFieldCount};
constexpr int kNameFields[] = {
    field::Name, field::ShortName, field::FullName, field::EnglishName, field::EnglishFullName};

CKYTitleMgr& GetTitles() { return *GetStockMgr()->GetTitleMgr(); }

// The columns that the table shows.
CKYTitle FindTitle(const CQuoteModeData& settings)
{
    // The settings may name a set that does not exist, and then the default set stands in. The
    // title is a copy, so the message column added to it does not reach the title manager's own
    // set.
    const std::shared_ptr<const CKYTitle> found = GetTitles().GetTitle(settings.titleListID);
    CKYTitle title = found ? *found : GetTitles().GetDefault();
    return settings.signals.showMessageField ? WithMessageColumn(std::move(title)) : title;
}

void AppendFields(CMenu& menu, const CString& caption, std::span<const int> fields)
{
    // Captions and field names are data, and an ampersand in them would otherwise mark a shortcut
    // key in the menu.
    CMenu& popup = menu.AppendPopup(EscapeMenuText(caption));
    // The field number is carried in the command itself: field 12 becomes command 70012, within
    // the range that HandleColumns connects to InsertField.
    for (const int field : fields)
        popup.Append(EscapeMenuText(GetTitles().GetFieldName(field)), {kInsertField.first + field});
}

void AppendInsertMenu(CMenu& menu)
{
    CMenu& insert = menu.AppendPopup(text::InsertColumn);
    insert.Append(text::SymbolCode, {kInsertField.first + field::ID});
    AppendFields(insert, text::SymbolName, kNameFields);

    std::vector<CString> names;
    std::vector<int> groups;
    GetTitles().GetFieldGroupNames(names, groups);
    for (std::size_t index = 0; index < groups.size(); ++index) {
        std::vector<int> fields;
        // A group whose fields can't be had gets no submenu.
        if (GetTitles().GetFieldGroupContent(groups[index], fields)) AppendFields(insert, names[index], fields);
    }
}
} // namespace

void CQuotePaneWnd::HandleColumns()
{
    using Me = CQuotePaneWnd;
    On(kAnyGrid, LGN_RESIZETRACK, &Me::OnResizeTrack);
    On(kAnyGrid, LGN_COLUMNRESIZED, &Me::OnColumnResized);
    On(kAnyGrid, LGN_BORDERDBLCLK, &Me::AutoSizeColumn);
    On(kAnyGrid, LGN_COLUMNDRAGGED, &Me::OnColumnDragged);
    On(CQuoteTitleWnd::kId, QTN_EDITCOLUMNS, &Me::EditColumns);
    On(cmd::ChooseColumns, &Me::ChooseColumns);
    On(cmd::FitColumns, &Me::FitAllColumns);
    On(cmd::ShiftColumnsLeft, [this] { ShiftColumns(Page::Left); }).When([this] {
        return CanShiftColumns(Page::Left);
    });
    On(cmd::ShiftColumnsRight, [this] { ShiftColumns(Page::Right); }).When([this] {
        return CanShiftColumns(Page::Right);
    });
    On(cmd::DeleteColumn, &Me::OnDeleteColumn).When([this] {
        // The first column always stays, so the table can't lose its last one. The message column
        // belongs to the table and not to the set, so it can't be deleted from there.
        return menuColumn_ > 0 && GetTitleFieldValue(title_, menuColumn_, 0) != field::Message;
    });
    On(kInsertField, &Me::InsertField).When(&Me::CanInsertField);
}

// --- The title set

void CQuotePaneWnd::LoadTitle()
{
    CQuoteModeData& settings = GetSettings();
    title_ = FindTitle(settings);
    // Written back because FindTitle may have fallen back to the default set.
    settings.titleListID = title_.GetID();
    titleKind_ = 0;
    // A table can't stay sorted by a field that it no longer shows.
    if (!IsFieldShown(title_, settings.sortColumn)) ClearSort();

    // There must be one width for each column. Widths that don't fit the set are all replaced by
    // 0, which leads into the next condition.
    if (settings.GetColumnWidthCount() != title_.GetCount()) settings.ResetColumnWidths(title_.GetCount());
    // A first width of 0 marks the whole set as unmeasured. The table then finds the widths
    // itself, may widen them as quotes arrive, and keeps them out of the page.
    if (title_.GetCount() > 0 && settings.GetColumnWidths().front() == 0) {
        settings.autoWidthPending = true;
        widensColumns_ = true;
    }
}

// The customer has changed it, here or anywhere else.
void CQuotePaneWnd::ReloadColumns()
{
    CQuoteModeData& settings = GetSettings();
    const CKYTitle now = FindTitle(settings);
    // The sets are compared as a whole, not by ID, because changed columns can come under the same
    // ID.
    if (now == title_) return;
    // The old widths are needed here, before the reset turns them to 0. The reset must still come
    // ahead of the loop, as SetColumnWidth ignores columns beyond the present count.
    const std::vector<int> widths = CarryWidths(title_, settings.GetColumnWidths(), now);
    settings.ResetColumnWidths(now.GetCount());
    for (int column = 0; column < now.GetCount(); ++column)
        settings.SetColumnWidth(column, widths[column]);
    OnSettingsChanged();
}

void CQuotePaneWnd::ResetGridColumns()
{
    for (CQuoteGridWnd* const grid : grids_) {
        grid->SetColumns(title_, GetSettings().GetColumnWidths());
        grid->SetLastColumnStays(GetSettings().signals.showMessageField);
        grid->SetTitleKind(titleKind_);
        grid->ShowHeader(GetSettings().showHeader);
    }
}

void CQuotePaneWnd::CycleColumns()
{
    if (!IsShown() || !MayChangeByItself(*this)) return;
    // With three kinds the titles go 0, 1, 2 and back to 0. The lower limit of 1 avoids a division
    // by zero when the set has no kinds.
    titleKind_ = (titleKind_ + 1) % std::max(GetTitleKindCount(title_), 1);
    for (CQuoteGridWnd* const grid : grids_) {
        grid->SetTitleKind(titleKind_);
        grid->OnTurned();
    }
}

// --- Widths

// For its title and the rows in view, at each turn of its fields, and for the longest text that came since.
int CQuotePaneWnd::MeasureColumn(int column)
{
    // All grids get the same columns in ResetGridColumns, so the first one can measure for the
    // rest.
    const CQuoteGridWnd& grid = *grids_.front();
    const int first = paging_.GetFirstRow();
    const int end = std::min(first + paging_.GetVisibleRowTotal(), rows_.GetCount());
    int width = 0;
    // Every kind is measured, not just the one on show, so that CycleColumns can turn the fields
    // without new widths.
    for (int kind = 0; kind < GetTitleKindCount(title_); ++kind) {
        const int field = GetTitleFieldValue(title_, column, kind);
        width = std::max(
            {width, grid.GetHeaderCaptionWidth(field), grid.MeasureCell(field, engine_.GetChangeSet().Lookup(field))});
        for (int row = first; row < end; ++row)
            width = std::max(width, grid.MeasureCell(field, engine_.GetFieldString(rows_[row].listIndex, field)));
    }
    // The mark is added once to the widest text: a caption of 40, a longest cell of 62 and a mark
    // of 8 give 70.
    return width + grid.GetCursorMarkWidth(column);
}

// Columns of the customer's own width are measured only when they have none yet.
void CQuotePaneWnd::FitColumns(Fit fit)
{
    // New widths would reset the columns while the customer is dragging a border, so the work is
    // left to the timer.
    if (isResizing_) return WidenColumnsSoon();
    if (fit == Fit::Widen && !IsShown()) return; // it has no texts then
    CQuoteModeData& settings = GetSettings();
    if (fit == Fit::Anew) settings.gridAlign = GridAlign::Left;
    const std::vector<int> before = settings.GetColumnWidths();
    for (int column = 0; column < std::ssize(before); ++column) {
        // Fitting anew starts from 0 and may narrow a column; otherwise a column only grows. If
        // the text needs 60 and the width is 80, Anew gives 60 and the others keep 80.
        const int least = fit == Fit::Anew ? 0 : before[column];
        if (widensColumns_ || least == 0) settings.SetColumnWidth(column, std::max(least, MeasureColumn(column)));
    }
    // Cleared ahead of the early return, so that texts which widened nothing don't count as new
    // again.
    engine_.GetChangeSet().SetChanged(false);
    // Quotes often change without needing more room, and then the grids are not laid out again.
    if (fit == Fit::Widen && settings.GetColumnWidths() == before) return;
    ResetGridColumns();
    RelayoutGrids();
}

void CQuotePaneWnd::FitAllColumns()
{
    // Must be set before the call: without it FitColumns measures only columns of width 0 and
    // would leave those that the customer has sized.
    widensColumns_ = true;
    FitColumns(Fit::Anew);
    SetPageModified(PageChange::Content);
}

// A price that is cut off can't be read, so this is soon; but the first quotes of a list come one by one.
void CQuotePaneWnd::WidenColumnsSoon()
{
    constexpr int kDelay = 50;
    // A running timer is not started again, or a steady flow of quotes could put the widening off
    // for ever.
    if (widensColumns_ && !widening_.IsRunning()) widening_.StartOnce(kDelay);
}

void CQuotePaneWnd::OnColumnResized(int column, int width)
{
    GetSettings().SetColumnWidth(column, width);
    // A width set by hand makes all widths the customer's own: they are stored from now on, and
    // arriving quotes no longer widen them.
    GetSettings().autoWidthPending = false;
    widensColumns_ = false;
    ResetGridColumns();
    RelayoutGrids();
    SetPageModified(PageChange::Content);
}

// --- Shifting

void CQuotePaneWnd::ApplyColumnScroll()
{
    const CQuoteModeData& settings = GetSettings();
    // Without overflow the grids start at 0, but settings.firstCol keeps its value, so the shift
    // comes back when the window is narrow again.
    const bool isShifted =
        ColumnsOverflow(grids_.front()->GetClientRect().Width()) && settings.firstCol < title_.GetCount();
    for (CQuoteGridWnd* const grid : grids_) {
        grid->SetFixedColumnCount(GetFixedColumnCount(title_));
        grid->SetFirstScrollColumn(isShifted ? settings.firstCol : 0);
        if (!isShifted || settings.gridAlign != GridAlign::Right) continue;
        // The first number may be in sight by itself, which is no step of his.
        if (grid->GetFirstScrollColumn() == grid->GetFixedColumnCount()) grid->ScrollColumns(Page::Left);
        // Repeats the step to the right after which ShiftColumns recorded GridAlign::Right.
        grid->ScrollColumns(Page::Right);
    }
}

bool CQuotePaneWnd::CanShiftColumns(Page page) const
{
    const CQuoteGridWnd& grid = *grids_.front();
    const int last = grid.GetLastScrollColumn();
    if (grid.GetFixedColumnCount() >= last) return false;
    if (page == Page::Left) return grid.IsShifted();
    // The last column counts as cut off when its header shows less than its width, say 50 of 80.
    // The second test ends the shifting once that column is itself the first scrolled one, since
    // it may be wider than the window.
    return grid.GetHeaderCellRect(last).Width() < grid.GetColumn(last).width && grid.GetFirstScrollColumn() < last;
}

// From now on the page keeps the widths, so that it comes back with the same columns in view.
void CQuotePaneWnd::ShiftColumns(Page page)
{
    for (CQuoteGridWnd* const grid : grids_)
        grid->ScrollColumns(page);
    CQuoteModeData& settings = GetSettings();
    // Read back after scrolling, because the grid decides how far a page goes.
    settings.firstCol = grids_.front()->GetFirstScrollColumn();
    settings.gridAlign = page == Page::Left ? GridAlign::Left : GridAlign::Right;
    if (page == Page::Right) settings.autoWidthPending = false;
    UpdateColumnScrollButtons();
    SetPageModified(PageChange::View);
}

// --- Changes by the customer

// The columns of a warrant analysis are chosen as a set, by the menu of the table.
void CQuotePaneWnd::ShowHeaderMenu(int column, CPoint onScreen)
{
    if (GetSettings().showType == ShowType::WarrantAnalysis) return;
    // Set before the menu opens, since the conditions for inserting and deleting, and the commands
    // themselves, work on this column.
    menuColumn_ = column;
    CMenu menu(menu::QuoteHeader);
    AppendInsertMenu(menu);
    menu.TrackPopupMenu(onScreen, *this);
}

// Id and name are not offered beside themselves.
bool CQuotePaneWnd::CanInsertField(int field) const
{
    // The count includes the message column, if the table shows one.
    if (menuColumn_ < 0 || title_.GetCount() >= CListGridWnd::kMaxColumns) return false;
    // Past the fixed columns a field may be inserted again beside itself.
    return menuColumn_ >= GetFixedColumnCount(title_) || field != GetTitleFieldValue(title_, menuColumn_, 0);
}

void CQuotePaneWnd::InsertField(int field) { ChangeTitle(InsertColumn(title_, menuColumn_, field)); }

void CQuotePaneWnd::OnDeleteColumn()
{
    const WndPtr<CQuotePaneWnd> self(this);
    // Worked out before the question is shown. Messages are handled while the box is open, so
    // title_ and menuColumn_ may have changed by the time of the answer.
    const CKYTitle changed = DeleteColumn(title_, menuColumn_);
    const DialogResult answer = ShowMessage(this, text::ConfirmDeleteColumn, MB_YESNO | MB_ICONQUESTION);
    // The pane may have been closed during the question; self tells before any member is used.
    if (answer == DialogResult::Yes && self && IsReady()) ChangeTitle(changed);
}

void CQuotePaneWnd::OnColumnDragged(int column, int to) { ChangeTitle(MoveColumn(title_, column, to)); }

void CQuotePaneWnd::ChooseColumns()
{
    CSingleDBChecker onlyDialog;
    if (!onlyDialog.Check(this)) return;
    const WndPtr<CQuotePaneWnd> self(this);
    CQuoteTitleSetDlg dialog(this, GetSettings());
    // The pane can disappear while the dialog runs, so self is tested before the members are
    // touched.
    if (dialog.DoModal() != DialogResult::Ok || !self || !IsReady()) return;
    if (dialog.GetModeData().titleListID != title_.GetID()) ApplyModeSetting(dialog.GetModeData());
}

void CQuotePaneWnd::EditColumns()
{
    CSingleDBChecker onlyDialog;
    // The ID is passed as a copy, so it stays the same during the edit whatever happens to title_.
    if (onlyDialog.Check(this)) GetTitles().DoTitleEditUI(this, CString(title_.GetID()));
}

// Every table with this set follows.
void CQuotePaneWnd::ChangeTitle(const CKYTitle& title)
{
    // The message column is taken off both sets, so it is never saved with the shared one. A
    // change that concerned only this column leaves them equal and ends here.
    const CKYTitle before = WithoutMessageColumn(title_), changed = WithoutMessageColumn(title);
    if (changed == before) return;
    // The new set goes in before saving, because SaveTitleList takes no set and writes what the
    // manager holds. If that fails, the former set is put back and the table keeps its columns.
    GetTitles().ReplaceTitle(changed);
    if (!GetTitles().SaveTitleList()) {
        GetTitles().ReplaceTitle(before);
        ShowMessage(this, Format(text::NotSaved, CString(text::TitleListsFile)), MB_ICONSTOP);
        return;
    }
    // This table reloads directly; the event is sent only after a successful save.
    ReloadColumns();
    KYSCall(ProgramEvent::TitlesChanged);
}
