// What a quote table is told by the market, the program and its page.
#include "quote/QuotePaneWnd.h"

#include "KYLog/KYLog.h"
#include "base/AppSettings.h"
#include "core/Thread.h"
#include "quote/ListChoices.h"
#include "quote/QuoteCompanion.h"
#include "ui/Pointer.h"

void CQuotePaneWnd::HandleNews()
{
    using Me = CQuotePaneWnd;
    On(WM_RVNOTIFY, &Me::OnRvDataNotify);
    On(WM_KYSNEWS, &Me::OnKYSDataNotify);
    On(WM_RELOAD, &Me::OnReload);
    On(WM_SETSYMBOL, &Me::OnSetSymbol);
}

int CQuotePaneWnd::OnRvDataNotify(const RvNotify& notify)
{
    constexpr int kSlow = 10; // milliseconds
    if (!IsReady()) return 0;
    if (!GetAppSettings().logsPerformance) return TakeMarketNews(notify);

    const std::int64_t start = GetTickCount();
    const int answer = TakeMarketNews(notify);
    if (const auto elapsed = static_cast<int>(GetTickCount() - start); elapsed > kSlow) {
        MainLog.Info("[%s]QuotePaneWnd OnRvDataNotify over elapse([%d]millisecs, message=[%d])!",
                     GetSymbolId(),
                     elapsed,
                     static_cast<int>(notify.code));
    }
    return answer;
}

// Every price comes through here. A hidden table catches up when it is shown again.
int CQuotePaneWnd::TakeMarketNews(const RvNotify& notify)
{
    if (sortJob_.OnDataNotify(notify)) FinishSort(sortJob_.GetSort(), sortJob_.GetReason());
    if (notify.code == RvCode::HistDataChange) FollowDays(notify.GetSymbol());
    if (!IsShown()) return 0;
    if (companion_) companion_->OnDataNotify(notify);

    constexpr int kListDelay = 20; // such news come many at once
    if (MayChangeLists(notify.code) && !listCheck_.IsRunning()) listCheck_.StartOnce(kListDelay);
    else if (HasNewMembers(notify)) return FollowList(), 1;
    if (!engine_.OnDataNotify(notify)) return 0;
    ShowChangedCells();
    return 1;
}

void CQuotePaneWnd::ShowChangedCells()
{
    for (CQuoteGridWnd* const grid : grids_)
        grid->RedrawChangedCells();
    if (engine_.GetChangeSet().HasChanges()) WidenColumnsSoon();
}

void CQuotePaneWnd::SetTrial(const WarrantTrial& trial)
{
    engine_.SetTrial(trial);
    ShowChangedCells();
}

// Of a special list, which takes them at once: its indexes mean other symbols until the rows follow.
bool CQuotePaneWnd::HasNewMembers(const RvNotify& notify)
{
    std::vector<int> changed;
    return list_->GetListID().GetType() == kListSpecial && list_->OnDataNotify(notify, &changed) && changed.empty();
}

void CQuotePaneWnd::OnKYSDataNotify(const KYSNotify& notify)
{
    if (!IsReady()) return;
    if (const auto* const command = std::get_if<KYSCommand>(&notify)) return OnProgramEvent(command->event);

    if (std::holds_alternative<HoldingsChange>(notify)) return FollowHoldings();

    // Another customer has other lists and titles; a trading service brings what accounts hold.
    const auto* const status = std::get_if<LoginStatus>(&notify);
    if (status && *status != LoginStatus::Accepted) return;
    if (status) ReloadColumns();
    OnListsChanged();
}

void CQuotePaneWnd::OnProgramEvent(ProgramEvent event)
{
    switch (event) {
    case ProgramEvent::SymbolListsChanged:
    case ProgramEvent::SymbolListCountChanged: return OnListsChanged();
    case ProgramEvent::TitlesChanged: return ReloadColumns();
    case ProgramEvent::SystemParametersChanged: CreateFonts(); return Relayout();
    case ProgramEvent::QuotesChanged:
    case ProgramEvent::DerivedCellsChanged: return ShowRows();
    default: return;
    }
}

// No fill moves the rows under his hand.
void CQuotePaneWnd::FollowHoldings()
{
    constexpr int kOften = 100;
    if (HasSymbols() && IsMouseOver(*this)) holdingsCheck_.StartOnce(kOften);
    else FollowList();
}

// A list that the customer has rearranged is shown as he made it.
void CQuotePaneWnd::OnListsChanged()
{
    if (companion_) companion_->OnListsChanged();
    const int kind = list_->GetListID().GetType();
    if (kind == kListHoldings) return FollowList();
    if ((kind == kListDefault || kind == kListUser) && !list_->IsUpToDate()) {
        OpenStockList();
        if (!RowsMatchList()) {
            if (HasSymbols()) ClearSort();
            RebuildRows();
            SetPageModified(PageChange::View);
        }
    }
    FollowRows();
}

// The market sends whole quotes to whoever subscribes anew.
void CQuotePaneWnd::OnReload()
{
    if (!IsReady()) return;
    engine_.Clear();
    signals_.Reload();
    ShowRows();
}

// It only moves the cursor, and tells nobody: the others know.
bool CQuotePaneWnd::OnSetSymbol(const CString& symbol)
{
    const CQuoteModeData& settings = GetSettings();
    const int row = rows_.FindRowOfSymbol(symbol);
    if (row < 0 || settings.IsSymbolLocked() || settings.GetListID()->GetType() == kListSymbols) return false;
    paging_.SetCursor(row);
    if (paging_.GetGridOfRow(row) < 0) paging_.ScrollToCursor();
    ShowView();
    if (StoreCursor()) SetPageModified(PageChange::View);
    return true;
}
