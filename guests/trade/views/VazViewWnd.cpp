/*
 * Shows the tabs of one group at a time below an optional trade bar. ShowGroup builds a group's
 * tabs once and later just brings them back; group_ tells which entry of groups_ is current, and
 * nearly everything else finds the active view through it. Orders that a view has sent or wishes
 * to place go to a fitting view here, or else to the surrounding CFrameTrading. The front view is
 * started and stopped with OnInitialUpdate and ResetQuest, as isActive_ and the change of groups
 * demand.
 */
#include "trade/views/VazViewWnd.h"

#include "frame/MainFrame.h"
#include "kyTrade/Allocation.h"
#include "kyTrade/DealMgr.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "trade/book/TradeWindows.h"
#include "trade/frame/FrameTrading.h"
#include "trade/views/ViewTrade.h"
#include "ui/DC.h"
#include "ui/Dialog.h"
#include "ui/SystemColors.h"
#include "ui/TabKey.h"

CVazViewWnd::CVazViewWnd()
{
    On(WM_TRADEBARCHANGED, &CVazViewWnd::Layout);
    On(WM_ORDERWISH, &CVazViewWnd::OnOrderWish);
    On(WM_LEADSTABON, &CVazViewWnd::LeadsTabOn);
}

// The windows of the tabs go down with this one while groups_ still holds their objects, so that
// their OnDestroy can store what was changed.
CVazViewWnd::~CVazViewWnd() { DestroyWindow(); }

bool CVazViewWnd::Create(CWnd& parent)
{
    return CWnd::Create({.parent = &parent, .rect = parent.GetClientRect(), .style = WS_CHILD | WS_VISIBLE});
}

void CVazViewWnd::ShowGroup(const CTradeGroupDoc& group, Lm_DEAL barDeal)
{
    // The old view must be stopped before group_ is replaced, since GetActiveView looks it up by
    // that id.
    TellActiveView(false);
    group_ = group;
    deal_ = barDeal;
    ShowBar(barDeal);
    // The id alone decides. A changed layout with the same ids needs ClearViews first, or the old
    // tabs would come back.
    if (!groups_.contains(group.id)) {
        groups_[group.id] = std::make_unique<CViewTabs>();
        groups_[group.id]->Create(*this, group);
    }
    for (const auto& [id, tabs] : groups_)
        tabs->ShowWindow(id == group.id);
    Layout();
    // Tabs that were just created have already started their first view. If this window is
    // inactive, this call stops it again.
    TellActiveView(isActive_);
}

// The form that he chose stays, as long as it is of the same market. That for contracts comes back with them.
void CVazViewWnd::ShowBar(Lm_DEAL deal)
{
    // Noted before the bar can change, so a later return to contracts can ask for this form again.
    if (bar_ && DealKindToMarketGroup(bar_->GetTrade()) == AccountKind::Futures) contracts_ = bar_->GetTrade();
    hasBar_ = deal != Lm_DEAL::None;
    if (hasBar_ && !bar_) {
        bar_ = std::make_unique<CTradeBar>();
        bar_->OfferBucket(CTradeWindows::Has(TradeWindow::Basket));
        bar_->KeepHeight();
        bar_->TradeBarCreate(*this);
    }
    if (!bar_) return;
    const bool isOther = DealKindToViewMarket(bar_->GetTrade()) != DealKindToViewMarket(deal);
    // For Futures the remembered form is tried first, and the plain deal follows if the bar
    // refuses it. A form of the same market is left alone, and a bar that is to be hidden is not
    // changed.
    if (hasBar_ && isOther && !(deal == Lm_DEAL::Futures && bar_->ChangeTrade(contracts_))) bar_->ChangeTrade(deal);
    bar_->ShowWindow(hasBar_);
}

void CVazViewWnd::ClearViews()
{
    // With the tabs gone and the id back at 0, GetTabControl gives null and OnPaint writes its
    // message instead. The bar is hidden, not destroyed, so it keeps its form.
    groups_.clear();
    group_ = {};
    ShowBar(Lm_DEAL::None);
    Invalidate();
}

void CVazViewWnd::SetActive(bool active)
{
    isActive_ = active;
    TellActiveView(active);
}

CViewBase* CVazViewWnd::GetActiveView() const { return GetTabControl() ? GetTabControl()->GetActiveView() : nullptr; }

void CVazViewWnd::TellActiveView(bool isInFront)
{
    if (CViewBase* const view = GetActiveView()) isInFront ? view->OnInitialUpdate() : view->ResetQuest();
}

bool CVazViewWnd::ShowOrder(const COrder& order) { return hasBar_ && FillIn(*bar_, order); }

// --- What its views ask

CTradeBar* CVazViewWnd::GetTradeBar() const { return hasBar_ ? bar_.get() : nullptr; }

CViewTabs* CVazViewWnd::GetTabControl() const
{
    return groups_.contains(group_.id) ? groups_.at(group_.id).get() : nullptr;
}

// A list of stock orders has those of emerging stocks too.
unsigned CVazViewWnd::GetMarkets() const
{
    if (deal_ == Lm_DEAL::Futures) return support::Contracts;
    const bool listsStocks = deal_ == Lm_DEAL::Stock && HasKind(ViewKind::Query);
    return DealKindToMarketMask(deal_) | (listsStocks ? support::Emerging : 0);
}

bool CVazViewWnd::SelectKind(ViewKind kind)
{
    // HasKind comes first because it vouches for the tabs: a group id other than 0 was set by
    // ShowGroup, which also made them. With position {501, 2}, group 501 opens view 2, while group
    // 502 answers false.
    return HasKind(kind) && GetTabControl()->SelectView(group_.GetPosition(kind).y);
}

void CVazViewWnd::ShowSent(const OrderArray& orders)
{
    if (GetActiveView() && GetActiveView()->OffersOrders()) return;
    // The array must not be empty, and its first order stands for the market of the rest. If the
    // list here is of another market or refuses them, the frame gets them.
    const bool isOfMarket = GetMarkets() & DealKindToMarketMask(orders.front()->DealType);
    if (isOfMarket && ForwardOrderToView(ViewKind::Query, orders)) return;
    if (CFrameTrading* const trading = CFrameTrading::Of(*this)) trading->ShowSent(orders);
}

bool CVazViewWnd::ForwardOrderToView(ViewKind kind, const OrderArray& orders)
{
    // The order of the conditions matters: SelectKind changes the active view, and the orders must
    // go to the one that it brought up.
    return SelectKind(kind) && GetActiveView() && GetActiveView()->SetOrder(orders);
}

// An order that the list of its market refuses does not go into another one.
bool CVazViewWnd::OnOrderWish(OrderWish wish, COrder order)
{
    CFrameTrading* const trading = CFrameTrading::Of(*this);
    if (wish == OrderWish::ToBucket && HasKind(ViewKind::OrderBucket)) {
        // An order of a market that this bucket does not serve is handed to the frame, which looks
        // for another view. One that fits stays here, and its result is final once the tab could
        // be selected; without such a tab the wish goes on to the frame below.
        if (!(GetMarkets() & DealKindToMarketMask(order.DealType)))
            return trading && trading->HandToView(ViewKind::OrderBucket, ShareOut(order));
        if (SelectKind(ViewKind::OrderBucket)) return ForwardOrderToView(ViewKind::OrderBucket, ShareOut(order));
    }
    return trading && trading->OnTradeMessage(wish, std::move(order));
}

// --- The window

void CVazViewWnd::Layout()
{
    const CRect client = GetClientRect();
    // The bar is asked for its height at the present width. If it needs 60 and the window is 20
    // high, the tabs get top and bottom 60, so their height is 0 and not negative.
    const int top = GetTradeBar() ? bar_->GetHeight(client.right) : 0;
    if (GetTradeBar()) bar_->MoveWindow({0, 0, client.right, top});
    if (CViewTabs* const tabs = GetTabControl()) tabs->MoveWindow({0, top, client.right, std::max(client.bottom, top)});
}

void CVazViewWnd::OnSetFocus()
{
    if (hasBar_) FocusTradeBar(*bar_);
    else if (CViewTabs* const tabs = GetTabControl()) tabs->SetFocus();
}

void CVazViewWnd::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_BTNFACE));
    if (GetTabControl()) return;
    // The text is empty exactly while nobody is logged in to trade, so it chooses between the two
    // reasons for an empty window.
    const bool isLoggedIn = !DescribeTradeLogin().empty();
    const CString reason = isLoggedIn ? Format(text::NotOffered, CString(text::QueryNow)) : text::CheckNotLoggedIn;
    dc.SetTextColor(GetSysColor(COLOR_BTNTEXT));
    dc.DrawText(reason, GetClientRect(), DT_CENTER | DT_VCENTER);
}

// Tab goes round bar and view. With Control: Tab and the page keys go from view to view, the arrows up and down between
// the bar and the view.
bool CVazViewWnd::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    CViewTabs* const tabs = GetTabControl();
    // Tab without Control is left to the dialog handling of Windows, which moves the focus among
    // the child controls.
    if (pressed && std::get<Key>(*pressed).code == VK_TAB && !std::get<Key>(*pressed).held.control)
        return IsDialogMessage(*this, msg);
    if (!pressed || !tabs || !std::get<Key>(*pressed).held.control) return false;
    switch (const Key& key = std::get<Key>(*pressed); key.code) {
    case VK_TAB: tabs->SelectNext(key.held.shift ? -1 : 1); break;
    case VK_PRIOR: tabs->SelectNext(-1); break;
    case VK_NEXT: tabs->SelectNext(1); break;
    // Nothing is selected here; the shared end below moves the focus into the tabs. Up returns
    // early, as its focus belongs to the bar, or to the tabs if there is none.
    case VK_DOWN: break;
    case VK_UP: OnSetFocus(); return true;
    default: return false;
    }
    tabs->SetFocus();
    return true;
}
