/*
 * Runs one view at a time, for alerts, a trade table or a ticker, over a symbol list where the
 * settings need one. Rebuild is the centre: it ends the old view, opens the list, makes and sets
 * up the new view and then subscribes to trades. Changed settings and changed lists both lead
 * there through FollowSettings. Notices go to the list first and reach the view unless the list
 * has to be built anew. A hidden pane holds no subscription and merely notes in dirtyWhileHidden_
 * that its list has changed; FollowVisibility rebuilds it once it is seen.
 */
#include "alerts/pane/DUDPaneWnd.h"

#include "RvProxy/AlertTrades.h"
#include "alerts/list/AlertListWnd.h"
#include "alerts/trades/DUDMarqueeWnd.h"
#include "alerts/trades/DUDMatchGrid.h"
#include "draw/ColorSet.h"
#include "resources/menus/Realtime.h"
#include "resources/texts/Alerts.h"
#include "symbols/StockMgr.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<DUDPaneWnd> record;

constexpr int kTitleMargin = 4;

// The ticker takes whatever is left, so any pair of stored numbers gives a view: uiType 0 with
// type 7 is a ticker.
std::unique_ptr<ITSPaneView> MakeView(const DUDModeData& settings)
{
    if (settings.ShowsAlerts()) return std::make_unique<CAlertListWnd>();
    if (settings.ShowsTable()) return std::make_unique<DUDMatchGrid>();
    return std::make_unique<DUDMarqueeWnd>();
}
} // namespace

DUDPaneWnd::DUDPaneWnd() : CNowPaneWnd(menu::NowPane)
{
    using Me = DUDPaneWnd;
    On(WM_RVNOTIFY, &Me::OnRvDataNotify);
    On(WM_KYSNEWS, &Me::OnKysNews);
    On(WM_SETSYMBOLLIST, &Me::OnSetSymbolList);
    On(WM_COLORSCHANGED, &Me::OnColorSetChanged);
    On(WM_RELOAD, &Me::FollowSettings);
    HandleCommands();
}

DUDPaneWnd::~DUDPaneWnd() = default;

// The unchecked cast rests on OnCreate, which refuses to create the pane with settings of another
// type.
DUDModeData& DUDPaneWnd::GetTSModeData() const { return static_cast<DUDModeData&>(*GetCurrentModeData()); }

bool DUDPaneWnd::OnCreate()
{
    return GetStockMgr() && dynamic_cast<DUDModeData*>(GetCurrentModeData()) && CNowPaneWnd::OnCreate();
}

void DUDPaneWnd::OnDestroy()
{
    DeleteView();
    CNowPaneWnd::OnDestroy();
}

void DUDPaneWnd::OnInitialUpdate()
{
    CNowPaneWnd::OnInitialUpdate();
    Rebuild();
}

// --- View and list

// The view ends first: it hears of trades on other threads, and reads the list.
void DUDPaneWnd::DeleteView()
{
    if (view_) view_->Destroy();
    view_.reset();
    // Emptying subscribed_ along with the removal lets UpdateSubscription subscribe again later,
    // even to the very same symbols.
    if (!subscribed_.empty()) RvRemoveAlertTS(std::exchange(subscribed_, {}));
}

void DUDPaneWnd::Rebuild()
{
    DeleteView();
    FollowFonts();
    OpenList();
    view_ = MakeView(GetTSModeData());
    // Without a window the view is dropped and nothing is subscribed; Layout and FollowVisibility
    // then find null and do nothing.
    if (!view_->Create(*this)) return view_.reset();
    view_->Setup();
    UpdateSubscription();
    view_->SetActive(IsShown());
    Layout();
}

void DUDPaneWnd::OpenList()
{
    DUDModeData& settings = GetTSModeData();
    list_ = nullptr;
    if (!settings.NeedsList()) return;
    CListID found = settings.listID;
    list_ = GetStockMgr()->CreateList(found);
    // The ID is kept as CreateList leaves it. This does not mark the page as modified.
    settings.SetListID(found);
}

void DUDPaneWnd::UpdateSubscription()
{
    // Alerts need no trades, even when filterProd has opened a list for them.
    const bool isWanted = IsShown() && list_ && !GetTSModeData().ShowsAlerts();
    const CString wanted = isWanted ? list_->BuildIDText() : CString();
    if (wanted == subscribed_) return;
    // The new symbols are added before the old ones go, so a change of list leaves no gap without
    // a subscription.
    if (!wanted.empty()) RvAddAlertTS(wanted);
    if (!subscribed_.empty()) RvRemoveAlertTS(subscribed_);
    subscribed_ = wanted;
}

void DUDPaneWnd::FollowSettings()
{
    // Nothing is lost by returning early: OnInitialUpdate builds the view from the settings as
    // they are by then.
    if (!IsReady()) return;
    Rebuild();
    RefreshFrameTitles();
}

void DUDPaneWnd::ApplyModeSetting(const CModeData& changed)
{
    const auto* const settings = dynamic_cast<const DUDModeData*>(&changed);
    if (!settings) return;
    // Compared before CopyFrom, after which both IDs would be equal.
    const bool hasOtherList = settings->listID != GetTSModeData().listID;
    GetTSModeData().CopyFrom(*settings);
    SetPageModified(PageChange::Content);
    FollowSettings();
    if (hasOtherList) LinkSymbolList();
}

// --- While it is seen

void DUDPaneWnd::Activate(bool active)
{
    CNowPaneWnd::Activate(active);
    FollowVisibility();
}

void DUDPaneWnd::OnViewShown(bool shown)
{
    isCovered_ = !shown;
    FollowVisibility();
}

void DUDPaneWnd::FollowVisibility()
{
    if (!IsReady() || !view_) return;
    // The flag is cleared only when the pane is shown, as && stops before the exchange otherwise.
    // Rebuild subscribes and activates by itself, hence the return.
    if (IsShown() && std::exchange(dirtyWhileHidden_, false)) return Rebuild();
    UpdateSubscription();
    view_->SetActive(IsShown());
}

// --- News

int DUDPaneWnd::OnRvDataNotify(const RvNotify& notify)
{
    if (!IsReady() || !view_) return 0;
    const bool isBack = list_ && notify.ConcernsSymbols() && !list_->IsUpToDate(); // the list itself takes them over
    // Single ticks skip the list and go to the view. Other notices are offered to the list, and if
    // it stays up to date they still go on to the view.
    const bool isOfList = list_ && notify.code != RvCode::SymbolTick && list_->OnDataNotify(notify);
    if (isBack || (isOfList && !list_->IsUpToDate())) FollowList();
    else view_->OnDataNotify(notify);
    return 1;
}

void DUDPaneWnd::OnKysNews(const KYSNotify& notify)
{
    if (IsReady() && IsOfSymbolLists(notify) && list_ && !list_->IsUpToDate()) FollowList();
}

void DUDPaneWnd::FollowList()
{
    if (IsShown()) FollowSettings();
    else dirtyWhileHidden_ = true;
}

bool DUDPaneWnd::OnSetSymbolList(const CListID& list)
{
    DUDModeData& settings = GetTSModeData();
    // False means refused. The same list again counts as accepted, but costs no rebuild.
    if (settings.lockSymbol || !settings.AcceptsListType(list.GetType())) return false;
    if (settings.listID == list) return true;
    settings.SetListID(list);
    SetPageModified(PageChange::View);
    // Alerts without a filter show nothing of the list, so the new ID is just kept until a list is
    // needed.
    if (settings.NeedsList()) FollowList();
    RefreshFrameTitles();
    return true;
}

// --- How it looks

int DUDPaneWnd::GetHeaderHeight() const
{
    return GetTSModeData().showTitle ? GetFontRef(FontKind::Text, 1).GetHeight() + kTitleMargin : 0;
}

void DUDPaneWnd::Layout()
{
    if (!view_) return;
    const CRect client = GetClientRect();
    // In a pane lower than its header the view starts at the bottom edge: with 12 pixels and a
    // header of 20 it starts at 12, with no negative height.
    view_->Move(client, std::min(GetHeaderHeight(), client.bottom));
    Invalidate();
}

void DUDPaneWnd::DrawBody(CDC& dc)
{
    if (!view_ || !GetTSModeData().showTitle) return;
    const CDCFontSelector font(dc, GetFontRef(FontKind::Text, 1).GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText color(dc, GetColors().GetColor(color::Text));
    // The height is the one Layout uses, so the title ends where the view begins.
    view_->DrawHeader(dc, {1, 0, GetClientRect().right, GetHeaderHeight()});
}

void DUDPaneWnd::OnFontChanged()
{
    // Without a view there is nothing to adapt yet; Rebuild calls FollowFonts before it makes one.
    if (!view_) return;
    FollowFonts();
    view_->OnFontChanged();
    Layout();
}

void DUDPaneWnd::OnColorSetChanged()
{
    Invalidate();
    if (view_) view_->OnColorChanged();
}

void DUDPaneWnd::ShowTitleOnDoubleClick()
{
    if (!GetTSModeData().showTitle) ToggleTitle();
}

CString DUDPaneWnd::GetTitle(Title) const
{
    const DUDModeData& settings = GetTSModeData();
    if (settings.ShowsAlerts()) return GetKindName() + "-" + CString(text::AlertsNow);
    const CString list = list_ ? list_->GetName() : CString();
    return (list.empty() ? CString() : list + " ") + GetKindName() + "-" + CString(text::TradesNow);
}

CString DUDPaneWnd::GetListTitle() const
{
    return (list_ ? list_->GetName() + "  " : CString()) + CString(text::TradesNow);
}
