/*
 * Runs a window of three buttons, a trade bar and three views, of which kind_ names the one in
 * front. The bar and the views are made at the first login to trade, and until then their pointers
 * are null. Buttons and views are found by kind - Buy, so 29 gives place 0 and 31 gives place 2.
 * Changes in the buckets come in as messages and go on to the list that shows the bucket with that
 * key.
 */
#include "trade/buckets/WarrBucketWnd.h"

#include "kyTrade/Allocation.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/LayoutBuilder.h"
#include "kyTrade/TradeColor.h"
#include "resources/dialogs/OrderLists.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderLists.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"

namespace
{
using Change = BucketSyncInfo::Change;

const RuntimeClass<CWarrBucketFloatDlg> record;

// CollectTabs and AddTab get the same name, so a bucket made once is found again the next time.
constexpr const char* kFloating = "X";
constexpr int kLine = 24, kGap = 2;

struct Button {
    TextId name;
    ColorIndexVaz color;
    int width;
};
// In the order of Kind, because a place here is also kind - Buy.
constexpr Button kButtons[] = {{text::WarrantsToBuy, ColorIndexVaz::Buy, 60},
                               {text::WarrantsToSell, ColorIndexVaz::Sell, 62},
                               {text::WarrantGains, ColorIndexVaz::BuySellNull, 82}};
} // namespace

CWarrBucketWnd::CWarrBucketWnd()
{
    using Me = CWarrBucketWnd;
    On(WM_DEALCHANGED, &Me::OnDealChanged);
    On(WM_BUCKETSYNC, &Me::OnSyncData);
    On(WM_ORDERWISH, &Me::OnOrderWish);
    On(WM_TRADEBARCHANGED, &Me::Layout);
    // OnButton adds the place in this range to Buy: the button 6712 has place 1 and leads to Sell.
    On(CommandRange{kFirstButton, kFirstButton + 2}, &Me::OnButton);
}

// Here and not in the base, whose destructor would no longer reach this class's OnDestroy.
CWarrBucketWnd::~CWarrBucketWnd() { DestroyWindow(); }

bool CWarrBucketWnd::Create(CWnd& parent)
{
    return CWnd::Create({.parent = &parent, .rect = parent.GetClientRect(), .style = WS_CHILD | WS_VISIBLE});
}

bool CWarrBucketWnd::OnCreate()
{
    for (int place = 0; place < std::ssize(buttons_); ++place) {
        buttons_[place].Create(*this, kFirstButton + place);
        buttons_[place].SetWindowText(kButtons[place].name);
    }
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    CBucketOrderMgr::Get().AddListener(GetSafeHwnd());
    // The login may have come before this window, and then no message tells of it.
    OnDealChanged();
    return true;
}

void CWarrBucketWnd::OnDestroy()
{
    CBucketOrderMgr::RemoveListener(GetSafeHwnd());
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
    for (auto& view : views_)
        view.reset();
    bar_.reset();
}

// --- Its views

// They stay when he logs out, empty.
void CWarrBucketWnd::OnDealChanged()
{
    const bool isFirstLogin = !bar_ && !DescribeTradeLogin().empty();
    if (isFirstLogin) CreateViews();
    for (int place = 0; bar_ && place < std::ssize(buttons_); ++place) {
        const COLORREF text = GetColor(kButtons[place].color);
        buttons_[place].SetColors({GetSysColor(COLOR_WINDOW), text, text},
                                  {GetSysColor(COLOR_BTNFACE), text, GetSysColor(COLOR_BTNSHADOW)});
    }
    // SetKind also presets the side in the form, which would undo his own choice at a later
    // change.
    isFirstLogin ? SetKind(kind_) : ShowKind(kind_); // the side that he has chosen since stays
}

void CWarrBucketWnd::CreateViews()
{
    bar_ = std::make_unique<CTradeBar>();
    bar_->OfferBucket(true);
    bar_->KeepHeight();
    bar_->SetSupportTrade(support::Securities);
    bar_->TradeBarCreate(*this);
    const CXmlNode sets = CLayoutBuilder::GetTradeViewSetXML(DealMgr()->GetActServiceTSID());
    for (const Kind kind : {Buy, Sell, Gain}) {
        const std::optional<CTradeBarConfig> set = CTradeBarConfig::Find(sets, kind);
        // Without a set of views for it the place stays null, so whoever uses a view asks first.
        if (set && !set->group.views.empty()) views_[kind - Buy] = CreateTradeView(*this, set->group.views[0]);
    }
    ShowBuckets();
}

void CWarrBucketWnd::ShowBuckets()
{
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    for (const Kind kind : {Buy, Sell}) {
        if (!GetList(kind)) continue;
        const std::vector<CBucketTab*> tabs = buckets.CollectTabs(kFloating, kind);
        // The first bucket of the kind is the one shown; where there is none yet, it is made with
        // the button's name.
        const CBucketTab* const tab =
            tabs.empty() ? buckets.AddTab(kFloating, kind, kButtons[kind - Buy].name) : tabs[0];
        GetList(kind)->ShowBucket(tab->Key, true);
    }
}

void CWarrBucketWnd::OnSyncData(const BucketSyncInfo& info)
{
    // After a reload the buckets are looked up afresh, and a lacking one is made again.
    if (info.Kind == Change::Reloaded) return ShowBuckets();
    for (const Kind kind : {Buy, Sell})
        if (GetList(kind) && info.Tab && GetList(kind)->GetBucketKey() == info.Tab->Key)
            GetList(kind)->OnBucketChange(info);
}

void CWarrBucketWnd::SetKind(Kind kind)
{
    ShowKind(kind);
    if (CMiniTradeBase* const form = bar_ ? bar_->GetActiveTradeDlg() : nullptr; form && kind != Gain)
        form->SetPresetSide(kind == Buy ? Lm_BS::Buy : Lm_BS::Sell);
}

void CWarrBucketWnd::ShowKind(Kind kind)
{
    kind_ = kind;
    for (const Kind each : {Buy, Sell, Gain}) {
        buttons_[each - Buy].SetCheck(each == kind);
        if (CViewBase* const view = views_[each - Buy].get()) {
            view->ShowWindow(each == kind);
            // The view in front is brought up to date, and the hidden ones drop what they have
            // asked for.
            each == kind ? view->OnInitialUpdate() : view->ResetQuest();
        }
    }
    if (bar_) bar_->ShowWindow(kind != Gain);
    Layout();
}

// --- Orders

bool CWarrBucketWnd::TakeOrder(const COrder& order)
{
    // An order without a side goes to the list of those to buy.
    const Kind kind = order.BS == Lm_BS::Sell ? Sell : Buy;
    if (kind != kind_) SetKind(kind);
    return GetActiveView() && GetActiveView()->SetOrder(ShareOut(order));
}

// What closes a holding comes from the list of gains.
bool CWarrBucketWnd::OnOrderWish(OrderWish wish, COrder order)
{
    if (wish == OrderWish::ToBucket) return TakeOrder(order);
    if (wish != OrderWish::FillIn || !bar_) return PassOrderOn(*this, wish, std::move(order));
    SetKind(order.BS == Lm_BS::Sell ? Sell : Buy);
    return FillIn(*bar_, order);
}

// --- The window

void CWarrBucketWnd::Layout()
{
    const CRect client = GetClientRect();
    int left = 0, top = kLine;
    for (int place = 0; place < std::ssize(buttons_); ++place) {
        // With the widths 60, 62 and 82 and a gap of 2 they begin at 0, 62 and 126.
        buttons_[place].MoveWindow({left, 0, left + kButtons[place].width, kLine});
        left += kButtons[place].width + kGap;
    }
    if (bar_ && kind_ != Gain) {
        top += bar_->GetHeight(client.right);
        bar_->MoveWindow({0, kLine, client.right, top});
    }
    // In a window lower than the bar the height is 0, not negative.
    if (GetActiveView()) GetActiveView()->MoveWindow({0, top, client.right, std::max(client.bottom, top)});
    Invalidate();
}

void CWarrBucketWnd::OnSetFocus()
{
    if (GetActiveView()) GetActiveView()->SetFocus();
}

void CWarrBucketWnd::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_BTNFACE));
    dc.SetTextColor(GetSysColor(COLOR_BTNTEXT));
    if (!bar_) dc.DrawText(CString(text::CheckNotLoggedIn), GetClientRect(), DT_CENTER | DT_VCENTER);
}

// --- Its own window

CWarrBucketFloatDlg::CWarrBucketFloatDlg() : CPinnedDlg(dialog::WarrantBuckets::Id)
{
    On(WM_ORDERWISH, &CWarrBucketFloatDlg::HandOn);
}

CWarrBucketFloatDlg::~CWarrBucketFloatDlg() { DestroyWindow(); }
