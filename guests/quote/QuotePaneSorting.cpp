// The order of a quote table's rows. It is made when it is asked for and then stays, however prices move.
#include "quote/QuotePaneWnd.h"

#include "base/SysParam.h"
#include "kyCommon/ProgressDlg.h"
#include "kyUtil/DialogGuard.h"
#include "panes/ListSort.h"
#include "quote/QuoteColumns.h"

using Reason = CSortJob::Reason;

namespace
{
std::set<CString, std::less<>> GetUnderlyings(const CStockList& list)
{
    std::set<CString, std::less<>> underlyings;
    for (int index = 0; index < list.GetCount(); ++index)
        if (const CStockKey* const key = list.GetStockKey(index)) underlyings.insert(key->GetSpotID());
    return underlyings;
}
} // namespace

void CQuotePaneWnd::HandleSorting()
{
    On(kAnyGrid, LGN_HEADERCLICK, &CQuotePaneWnd::OnHeaderClick);
    On(WM_SORTCOLUMN, &CQuotePaneWnd::ApplySortState);
    On(WM_PROGRESSEND, &CQuotePaneWnd::OnBackProcNotify);
}

RowSort CQuotePaneWnd::GetSort() const { return {GetSettings().sortColumn, GetSettings().sortState}; }

// --- By the customer

void CQuotePaneWnd::OnHeaderClick(int column)
{
    const int field = grids_.front()->GetColumnField(column);
    if (field > 0 && CSingleDBChecker().Check(this)) SortByField(field);
}

// Until the quotes are there nothing changes, so there is nothing to take back when he gives up. Where all rows are in
// view he waits for none: one that is still on its way takes its place when it comes.
void CQuotePaneWnd::SortByField(int field)
{
    const RowSort order = (sortJob_.IsRunning() ? sortJob_.GetSort() : GetSort()).GetNext(field);
    const bool areAllInView = engine_.GetItemCount() == rows_.GetSymbolCount();
    sortJob_.Abort();
    if (areAllInView || !sortJob_.Start(*list_, order, Reason::Customer)) FinishSort(order, Reason::Customer);
    if (areAllInView) sortJob_.Start(*list_, order, Reason::NewRows);
}

void CQuotePaneWnd::OnBackProcNotify(ProgressEnd end)
{
    if (end == ProgressEnd::Cancelled) sortJob_.Abort();
}

void CQuotePaneWnd::FinishSort(RowSort order, Reason reason)
{
    ApplySort(order);
    if (reason == Reason::Customer) {
        if (!GetSysParam().keepsFirstRow) paging_.ScrollToCursor();
        SetPageModified(PageChange::Content);
    }
    ShowRows();
    if (reason == Reason::Customer) AnnounceSort();
}

// Only the page knows whether other tables show the same search.
void CQuotePaneWnd::AnnounceSort()
{
    const CQuoteModeData& settings = GetSettings();
    if (settings.GetListID()->GetType() != kListSymbols) return;
    const ListSort sort{.sender = this,
                        .list = settings.GetListID()->GetID(),
                        .field = settings.sortColumn,
                        .direction = static_cast<int>(settings.sortState),
                        .positions = settings.sortIdxInList,
                        .firstRow = paging_.GetFirstRow(),
                        .symbol = GetSymbolId()};
    SendMessage(GetPageView()->GetSafeHwnd(), WM_SORTCOLUMN(sort));
}

void CQuotePaneWnd::ApplySortState(const ListSort& sort)
{
    CQuoteModeData& settings = GetSettings();
    if (settings.GetListID()->GetType() != kListSymbols || settings.GetListID()->GetID() != sort.list) return;
    sortJob_.Abort();
    ClearSort();
    settings.sortColumn = sort.field;
    settings.sortState = static_cast<SortState>(sort.direction);
    settings.sortIdxInList = sort.positions;
    settings.sortedSymbols.clear();
    settings.screenStart = sort.firstRow;
    settings.SetSymbol(sort.symbol, CModeData::Symbol::TakeAsIs);
    if (!IsReady()) return;
    RebuildRows();
    ShowRows();
}

// The cursor stays on its symbol.
void CQuotePaneWnd::ApplySort(RowSort order)
{
    const int cursor = paging_.GetCursor();
    const int position = cursor >= 0 ? rows_[cursor].position : -1;
    const int valued = SortRows(rows_, *list_, order, &signals_, &engine_.GetTrial());
    paging_.SetCursor(rows_.FindRowOfPosition(position));

    GetSettings().sortColumn = order.field;
    GetSettings().sortState = order.state;
    const bool isSorted = order.state != SortState::None;
    isSortDue_ = isSorted && valued == 0;
    if (!isSorted || !NeedsVolatility(order.field) || valued == list_->GetCount()) awaitsDaysOf_.reset();
    else if (!awaitsDaysOf_) awaitsDaysOf_ = GetUnderlyings(*list_);
    SaveSortOrder();
}

// --- After the rows were made anew

void CQuotePaneWnd::RestoreSortOrder()
{
    const RowSort clicked =
        sortJob_.IsRunning() && sortJob_.GetReason() == Reason::Customer ? sortJob_.GetSort() : RowSort();
    sortJob_.Abort();
    awaitsDaysOf_.reset();
    if (!HasSymbols()) return;
    const CString& sorted = GetSettings().sortedSymbols;
    const auto isSame = [&] { return sorted.empty() || sorted == Join(rows_.GetSymbols(), ","); };
    if (GetSort().state != SortState::None && !(rows_.ApplyOrder(GetSettings().sortIdxInList) && isSame())) Resort();
    // A click that still waits for its quotes holds for the new rows too.
    if (IsFieldShown(title_, clicked.field) && !sortJob_.Start(*list_, clicked, Reason::Customer)) ApplySort(clicked);
}

// At once with what is at hand, and again with all quotes.
void CQuotePaneWnd::Resort()
{
    ApplySort(GetSort());
    sortJob_.Start(*list_, GetSort(), Reason::NewRows);
}

// Volatility is reckoned from day bars, which are asked for by sorting and come one symbol after the other.
void CQuotePaneWnd::FollowDays(std::string_view symbol)
{
    constexpr int kQuiet = 500;
    if (awaitsDaysOf_ && (list_->ContainsID(symbol) || awaitsDaysOf_->contains(symbol))) daySort_.StartOnce(kQuiet);
}

void CQuotePaneWnd::SortWithDays()
{
    if (awaitsDaysOf_) FinishSort(GetSort(), Reason::NewRows);
}

// --- What the page keeps

void CQuotePaneWnd::SaveSortOrder()
{
    if (GetSort().state == SortState::None || isSortDue_) return ForgetSortOrder();
    GetSettings().sortIdxInList = rows_.GetPositions();
    GetSettings().sortIdx = rows_.GetListIndexes();
    GetSettings().sortedSymbols = Join(rows_.GetSymbols(), ",");
}

void CQuotePaneWnd::ForgetSortOrder()
{
    GetSettings().sortIdxInList = {};
    GetSettings().sortIdx = {};
    GetSettings().sortedSymbols = {};
}

// For rows that are about to be made anew.
void CQuotePaneWnd::ClearSort()
{
    GetSettings().sortColumn = kNoSortField;
    GetSettings().sortState = SortState::None;
    ForgetSortOrder();
    isSortDue_ = false;
    awaitsDaysOf_.reset();
}
