// The order of a quote table's rows. It is made when it is asked for and then stays, however prices move.
#include "quote/QuotePaneWnd.h"

#include "base/SysParam.h"
#include "kyUtil/DialogGuard.h"

RowSort CQuotePaneWnd::GetSort() const { return {GetSettings().GetSortColumn(), GetSettings().GetAscending()}; }

// --- By the customer

void CQuotePaneWnd::OnHeaderClick(int column)
{
    const int field = grids_.front()->GetColumnField(column);
    if (field > 0 && CSingleDBChecker().Check(this)) SortByField(field);
}

// Until the quotes are there nothing changes, so there is nothing to take back when he gives up.
void CQuotePaneWnd::SortByField(int field)
{
    const RowSort order = (sortJob_.IsRunning() ? sortJob_.GetSort() : GetSort()).GetNext(field);
    const bool hasAllQuotes = engine_.GetItemCount() == rows_.GetSymbolCount();
    sortJob_.Abort();
    isSortAsked_ = true;
    if (hasAllQuotes || !sortJob_.Start(*list_, order)) FinishSort(order);
}

void CQuotePaneWnd::OnSortProgress()
{
    if (!sortJob_.IsRunning()) FinishSort(sortJob_.GetSort());
}

void CQuotePaneWnd::FinishSort(RowSort order)
{
    ApplySort(order);
    if (std::exchange(isSortAsked_, false)) {
        if (!GetSysParam().keepsFirstRow) paging_.ScrollToCursor();
        SetPageModified(PageChange::Content);
    }
    ShowRows();
}

// The cursor stays on its symbol.
void CQuotePaneWnd::ApplySort(RowSort order)
{
    const int cursor = paging_.GetCursor();
    const int position = cursor >= 0 ? rows_[cursor].position : -1;
    const bool hasValues = order.state == SortState::None || SortRows(rows_, *list_, order);
    if (order.state == SortState::None) rows_.RestoreNaturalOrder();
    paging_.SetCursor(rows_.FindRowOfPosition(position));

    GetSettings().SetSort(order.field, order.state);
    isSortDue_ = !hasValues;
    SaveSortOrder();
}

// --- After the rows were made anew

void CQuotePaneWnd::RestoreSortOrder()
{
    sortJob_.Abort();
    const CQuoteModeData& settings = GetSettings();
    if (settings.GetAscending() == SortState::None || !HasSymbols()) return;
    if (!rows_.ApplyOrder(settings.GetSortIdxInList())) Resort();
}

// At once with what is at hand, and again with all quotes.
void CQuotePaneWnd::Resort()
{
    isSortAsked_ = false;
    ApplySort(GetSort());
    sortJob_.Start(*list_, GetSort());
}

// --- What the page keeps

void CQuotePaneWnd::SaveSortOrder()
{
    if (GetSort().state == SortState::None || isSortDue_) return ForgetSortOrder();
    GetSettings().SetSortIdxInList(rows_.GetPositions());
    GetSettings().SetSortIdx(rows_.GetListIndexes());
}

void CQuotePaneWnd::ForgetSortOrder()
{
    GetSettings().SetSortIdxInList({});
    GetSettings().SetSortIdx({});
}

// For rows that are about to be made anew.
void CQuotePaneWnd::ClearSort()
{
    GetSettings().SetSort(kNoSortField, SortState::None);
    ForgetSortOrder();
    isSortDue_ = false;
}
