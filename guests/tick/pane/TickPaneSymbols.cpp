// Which symbol the page shows, and the list through which it steps.
#include "tick/pane/TickPaneWnd.h"

#include "core/Thread.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "kyUtil/DialogGuard.h"
#include "panes/PaneMessages.h"
#include "panes/QuickOrder.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tick.h"
#include "symbols/ListSteps.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "symbols/SymbolTexts.h"
#include "tick/pane/GroupStripWnd.h"
#include "tick/pane/TickModeData.h"

namespace
{
// Null when the market does not know the symbol. Links may name it by its code alone.
std::unique_ptr<CTAStockKey> Subscribe(const CString& symbol)
{
    auto key = std::make_unique<CTAStockKey>();
    // Tried as given first. The lookup runs only when that fails, so a complete symbol costs no
    // search.
    if (!key->Setup(symbol) && !key->Setup(LookUpTypedSymbol(symbol).value_or(CString()))) return nullptr;
    // Quote, trades and minutes are requested here once for all views, which share this key.
    key->UpdateQuote();
    key->UpdateTick(tick::Trades);
    key->UpdateTick(tick::Minutes);
    return key;
}
} // namespace

void CTickPaneWnd::HandleSymbols()
{
    using Me = CTickPaneWnd;
    On(WM_SETSYMBOL, &Me::OnSetSymbol);
    On(WM_SETSYMBOLLIST, &Me::OnSetSymbolList);
    // CanStepSymbol also guards the list: GetNeighbour dereferences list_ without a test, so a new
    // caller of StepSymbol has to make sure of it first.
    On(cmd::PreviousSymbol, [this] { StepSymbol(-1); }).When(&Me::CanStepSymbol);
    On(cmd::NextSymbol, [this] { StepSymbol(1); }).When(&Me::CanStepSymbol);
    On(cmd::SwitchSymbol, &Me::SearchSymbol).When([this] { return IsReady() && !GetSettings().lockSymbol; });
}

CStockKey* CTickPaneWnd::GetStockKey() const { return key_.get(); }

CString CTickPaneWnd::GetSymbolId() const
{
    // The key's own ID goes first, as the settings may hold the symbol by its code alone. Without
    // a key the wanted symbol is returned, and without settings an empty text.
    return key_ ? key_->GetID() : GetModeData() ? GetSettings().symbolID : CString();
}

bool CTickPaneWnd::IsSymbolArriving() const
{
    constexpr int kArrival = 200; // milliseconds
    // Bound at 1000, the symbol is arriving at 1150 but no longer at 1200.
    return GetTickCount() - boundAt_ < kArrival;
}

CString CTickPaneWnd::GetNotice() const
{
    // An inactive pane has bound no symbol yet, so a lacking key is no reason for a notice there.
    return key_ || !IsActive() ? CString() : DescribeMissingSymbol(GetSettings().symbolID);
}

// The former key lives until every view has turned to the new one.
void CTickPaneWnd::BindSymbol()
{
    CTickModeData& settings = GetSettings();
    // Only a missing symbol is filled in from the list, and not from one of type kListSymbols,
    // where an empty symbol is a valid choice.
    if (settings.symbolID.empty() && list_ && settings.watchListID.GetType() != kListSymbols)
        settings.symbolID = list_->GetSymbolID(0);
    if (activeChild_) activeChild_->CancelToolAction();

    const auto former = std::exchange(key_, Subscribe(settings.symbolID));
    boundAt_ = GetTickCount();
    // Has to follow the exchange, since it reads the new key's ID.
    ApplyBenchmarkSettings();
    for (CTickChildWnd* const window : GetShownWindows())
        window->OnSymbolChanged();
    // After the views have turned, because the new symbol may offer other kinds; this rebuilds the
    // tabs and exchanges the views accordingly.
    ShowChildViews();
    RefreshFrameTitles();
}

bool CTickPaneWnd::SetSymbol(const CString& symbol, Lock lock)
{
    CTickModeData* const settings = GetModeData();
    if (!settings || (settings->lockSymbol && lock == Lock::Respect)) return false;
    // Case is ignored. The symbol already being there counts as success, without binding again or
    // marking the page.
    if (CompareNoCase(settings->symbolID, symbol) == 0) return true;
    settings->symbolID = symbol;
    const bool isSeen = IsReady() && IsActive();
    // A pane out of sight just notes the symbol; nothing is subscribed for it here.
    if (isSeen) BindSymbol();
    MarkPageModified(PageChange::View);
    // Sent after binding, so that the receiver gets the ID of the new key and not the text passed
    // in.
    if (isSeen && settings->syncTradeBar) SendMessage(GetTopLevel()->GetSafeHwnd(), WM_OFFERSYMBOL(GetSymbolId()));
    return true;
}

// A list that is nothing but its symbols belongs to a page that decides what each of its panes shows, also nothing.
bool CTickPaneWnd::OnSetSymbol(const CString& symbol)
{
    if (!GetModeData()) return false;
    // Such a list overrides the lock and lets an empty symbol through. For other lists the lock
    // holds and an empty symbol is refused.
    if (GetSettings().watchListID.GetType() == kListSymbols) return SetSymbol(symbol, Lock::Ignore);
    return !symbol.empty() && SetSymbol(symbol);
}

void CTickPaneWnd::TakeChosenSymbol(const CString& symbol)
{
    if (!IsReady() || GetSettings().lockSymbol) return;
    ActivateFrame();
    if (CMainFrame* const main = GetOwnerFrame(*this)) main->GetSymbolInput().ShowSymbol(symbol);
    // The symbol goes to the page and is not set here directly, so the page decides which panes
    // follow.
    SendMessage(GetPageView()->GetSafeHwnd(), WM_SETSYMBOL(symbol));
}

void CTickPaneWnd::SearchSymbol()
{
    CSingleDBChecker guard;
    if (!guard.Check(this)) return;
    const WndPtr<CTickPaneWnd> self(this);
    const std::optional<CString> symbol = AskForSymbol(this, {});
    if (symbol && self) TakeChosenSymbol(*symbol);
}

// --- Its list

void CTickPaneWnd::LoadList()
{
    CListID wanted = GetSettings().watchListID;
    list_ = GetStockMgr()->CreateList(wanted);
    if (!list_) return;
    // Written back after the call, so that an ID adjusted by CreateList reaches the settings. If
    // no list results, the settings keep the ID that was asked for.
    GetSettings().watchListID = wanted;
    list_->SetActive(IsActive());
}

void CTickPaneWnd::FollowList()
{
    if (list_ && list_->IsUpToDate()) return;
    const CListID former = GetSettings().watchListID;
    LoadList();
    // Reloading alone does not modify the page; only a different ID does.
    if (GetSettings().watchListID != former) MarkPageModified(PageChange::View);
}

bool CTickPaneWnd::OnSetSymbolList(const CListID& list)
{
    if (!IsReady() || list == GetSettings().watchListID) return false;
    // The wish is stored before loading and stays even if loading fails, in which case false is
    // returned.
    GetSettings().watchListID = list;
    LoadList();
    MarkPageModified(PageChange::View);
    return list_ != nullptr;
}

bool CTickPaneWnd::CanStepSymbol() const
{
    return IsReady() && !GetSettings().lockSymbol && list_ && list_->GetCount() > 0;
}

CString CTickPaneWnd::GetNeighbour(int step) const { return GetListNeighbour(*list_, GetSymbolId(), step); }

void CTickPaneWnd::StepSymbol(int step)
{
    // A neighbour equal to the present symbol means there is nowhere to step, and the page is not
    // bothered.
    if (const CString next = GetNeighbour(step); next != GetSymbolId()) TakeChosenSymbol(next);
}
