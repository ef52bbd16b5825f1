/*
 * Keeps the tabs, their lists and an optional order bar in step with the buckets that
 * CBucketOrderMgr holds for one instance and market. SetKind is the hub: it settles the market,
 * looks up set_ and rebuilds bar, tabs and layout from it. Adding, deleting and renaming make a
 * round trip: the command asks the manager, and its announcement reaches OnSyncData, which alters
 * the tabs. tabs_ and pages_ run in parallel, tab i belonging to pages_[i], so whatever changes
 * one must change the other. pages_ owns the lists, and ShowPage creates one when its tab first
 * comes to the front.
 */
#include "trade/buckets/BucketWnd.h"

#include "frame/MainFrame.h"
#include "kyTrade/Allocation.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/LayoutBuilder.h"
#include "kyTrade/TradeKeys.h"
#include "resources/commands/OrderLists.h"
#include "resources/menus/OrderLists.h"
#include "resources/pictures/OrderLists.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderLists.h"
#include "trade/buckets/BucketDlgs.h"
#include "trade/frame/FrameTrading.h"
#include "ui/Around.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"
#include "ui/Screen.h"
#include "ui/SystemColors.h"

namespace
{
using Change = BucketSyncInfo::Change;

constexpr int kButtonWidth = 60, kLine = 24, kBarButtonWidth = 24;

struct KindInfo {
    CVazBucketWnd::Kind kind;
    TextId name;
    unsigned markets;
};
// The order matters twice. Describe takes kind - Stocks as the index, so Contracts (22 - 21) has
// to stand at 1, and the kind buttons use the same index for their ids and places.
constexpr KindInfo kKinds[] = {{CVazBucketWnd::Stocks, text::BucketStocks, support::Securities},
                               {CVazBucketWnd::Contracts, text::BucketContracts, support::Contracts},
                               {CVazBucketWnd::Emerging, text::BucketEmerging, support::Emerging},
                               {CVazBucketWnd::Overseas, text::BucketOverseas, support::Overseas}};

const KindInfo& Describe(CVazBucketWnd::Kind kind) { return kKinds[kind - CVazBucketWnd::Stocks]; }

// Takes the first kind that shares a market bit with the deal; a deal that matches no kind counts
// as Stocks.
CVazBucketWnd::Kind GetKindOf(Lm_DEAL deal)
{
    const unsigned market = DealKindToMarketMask(deal);
    const auto found = std::ranges::find_if(kKinds, [market](const KindInfo& each) { return each.markets & market; });
    return found != std::end(kKinds) ? found->kind : CVazBucketWnd::Stocks;
}
} // namespace

CVazBucketWnd::CVazBucketWnd()
{
    using Me = CVazBucketWnd;
    On(WM_DEALCHANGED, &Me::OnDealChanged);
    On(WM_BUCKETSYNC, &Me::OnSyncData);
    On(WM_ORDERWISH, &Me::OnOrderWish);
    On(WM_TRADEBARCHANGED, &Me::Layout);
    On(kTabs, TCN_SELCHANGE, &Me::ShowPage);
    On(kTabs, TCN_TABMOVED, &Me::OnTabMoved);
    // The 3 covers the four kinds of kKinds. The handler gets the place within the range, which is
    // an index into that table.
    On(CommandRange{kFirstKindButton, kFirstKindButton + 3}, &Me::OnKindButton);
    On(CommandId{kBarButton}, &Me::ToggleBar);
    const auto hasTabs = [this] { return !pages_.empty(); };
    // A new bucket is shown at once, and ShowPage reads the view from set_, so the command needs a
    // market he can trade in.
    On(cmd::NewBucket, &Me::NewBucket).When([this] { return set_.has_value(); });
    On(cmd::DeleteBucket, &Me::DeleteBucket).When(hasTabs);
    On(cmd::RenameBucket, &Me::RenameBucket).When(hasTabs);
    On(cmd::ReorderBuckets, &Me::ReorderBuckets).When([this] { return pages_.size() > 1; });
}

// The window has to go while this object is still whole: once the base destructor runs, a virtual
// call no longer reaches OnDestroy here, and the listeners would stay registered.
CVazBucketWnd::~CVazBucketWnd() { DestroyWindow(); }

bool CVazBucketWnd::Create(CWnd& parent, CString inst, Bar bar)
{
    // Both members are set before the window exists, because OnCreate runs within CWnd::Create and
    // its SetKind already reads them through HasBar and GetBuckets.
    inst_ = std::move(inst);
    barPlace_ = bar;
    return CWnd::Create({.parent = &parent, .rect = parent.GetClientRect(), .style = WS_CHILD | WS_VISIBLE});
}

bool CVazBucketWnd::OnCreate()
{
    for (int place = 0; place < std::ssize(kinds_); ++place) {
        kinds_[place].Create(*this, kFirstKindButton + place);
        kinds_[place].SetWindowText(kKinds[place].name);
    }
    barButton_.Create(*this, kBarButton);
    barButton_.SetBitmap(CBitmap(bitmap::BucketBar));
    tabs_.SetMenu(menu::OrderBuckets, *this);
    tabs_.AllowReorder(true);
    if (!tabs_.Create(*this, kTabs.value)) return false;
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    CBucketOrderMgr::Get().AddListener(GetSafeHwnd());
    // Comes last, since it fills the tabs and shows the buttons that were created above.
    SetKind(kind_);
    return true;
}

void CVazBucketWnd::OnDestroy()
{
    CBucketOrderMgr::RemoveListener(GetSafeHwnd());
    // The deal manager may already be gone when the program closes, hence the test.
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
    ClearTabs();
}

// --- Its market

unsigned CVazBucketWnd::GetMarkets() const
{
    // Without a login to trade the result is 0, which leads SetKind to an empty set_ and OnPaint
    // to its message. Otherwise it is what the account may trade, narrowed by what OfferMarkets
    // allowed.
    return DescribeTradeLogin().empty() ? 0 : DealMgr()->GetAccountSupportTrade() & markets_;
}

void CVazBucketWnd::OfferMarkets(unsigned markets)
{
    // The new mask is stored in any case; the rest is skipped if it equals the old one, so
    // repeated calls do not rebuild anything.
    if (std::exchange(markets_, markets) == markets) return;
    OnDealChanged();
    Layout();
}

// A market that he has lost gives way to the first that he has.
void CVazBucketWnd::SetKind(Kind kind)
{
    const unsigned offered = GetMarkets();
    const auto first = std::ranges::find_if(kKinds, [offered](const KindInfo& each) { return offered & each.markets; });
    // If he asks for Stocks but has only Contracts, first points to Contracts and that becomes the
    // kind. If he has no market at all, the wish stands, but set_ stays empty.
    kind_ = offered & Describe(kind).markets || first == std::end(kKinds) ? kind : first->kind;
    set_.reset();
    // The old tabs go before the new set is looked up, as their lists belong to the former market.
    // The steps below depend on set_ and kind_, and Layout comes last because it needs to know
    // whether there is a bar.
    ClearTabs();
    if (offered & Describe(kind_).markets)
        set_ = CTradeBarConfig::Find(CLayoutBuilder::GetTradeViewSetXML(DealMgr()->GetActServiceTSID()), kind_);
    ShowKindButtons();
    ShowBar();
    BuildTabs();
    Layout();
}

void CVazBucketWnd::OnKindButton(int place)
{
    if (kKinds[place].kind != kind_) SetKind(kKinds[place].kind);
}

// A window within a trade view has no bar of its own, and neither has a market whose set names no
// deal.
bool CVazBucketWnd::HasBar() const { return barPlace_ == Bar::Own && set_ && set_->deal != Lm_DEAL::None; }

void CVazBucketWnd::ShowBar()
{
    const bool hasBar = HasBar();
    // The bar is created once, when a market first needs it. Later it is only hidden or turned to
    // another market, so bar_ may exist while HasBar is false.
    if (hasBar && !bar_) {
        bar_ = std::make_unique<CTradeBar>();
        bar_->OfferBucket(true);
        bar_->KeepHeight();
        bar_->TradeBarCreate(*this);
    }
    if (!bar_) return;
    if (hasBar) {
        bar_->SetSupportTrade(Describe(kind_).markets);
        bar_->ChangeTrade(set_->deal);
    }
    bar_->ShowWindow(hasBar && showsBar_);
}

// What he has there, and at first three empty ones.
void CVazBucketWnd::BuildTabs()
{
    constexpr int kFirstTabs = 3;
    // Past this line views[0] exists, which gives the first buckets their names and ShowPage its
    // view.
    if (!set_ || set_->group.views.empty()) return;
    if (GetBuckets().empty()) {
        const CString name = set_->group.views[0].GetAttribute(tradekey::Description);
        // A description X gives the names X1, X2 and X3.
        for (int number = 1; number <= kFirstTabs; ++number)
            CBucketOrderMgr::Get().AddTab(inst_, GetType(), name + std::to_string(number));
    }
    const std::vector<CBucketTab*> buckets = GetBuckets();
    // The listener may already have made pages for the buckets just added, through OnSyncData.
    // Adding them here again would double each tab.
    if (pages_.empty())
        for (const CBucketTab* const bucket : buckets)
            AddPage(*bucket);
    const auto active = std::ranges::find(buckets, true, &CBucketTab::ActiveTab);
    // Opens the bucket that was last marked active, or else the first one.
    ShowPage(active != buckets.end() ? static_cast<int>(active - buckets.begin()) : 0);
}

void CVazBucketWnd::ClearTabs()
{
    // The tabs go first, since the control was given plain pointers to lists that pages_ owns and
    // destroys on the next line.
    while (tabs_.GetItemCount() > 0)
        tabs_.DeleteItem(0);
    pages_.clear();
}

void CVazBucketWnd::AddPage(const CBucketTab& tab)
{
    // Both additions go to the end, which keeps the page and its tab at the same place. The list
    // stays null until ShowPage.
    pages_.push_back({tab.Key});
    tabs_.InsertView(-1, tab.Name);
}

void CVazBucketWnd::ShowPage(int place)
{
    // Callers may pass a place that does not exist, such as 0 with no pages at all; nothing
    // happens then.
    if (place < 0 || place >= std::ssize(pages_)) return;
    Page& page = pages_[place];
    if (!page.list) {
        // The list is created as a child of the tab control. It need not be a CViewTradeM, and
        // only such a one can be told which bucket it shows.
        page.list = CreateTradeView(tabs_, set_->group.views[0]);
        if (auto* const list = dynamic_cast<CViewTradeM*>(page.list.get()))
            list->ShowBucket(page.key, barPlace_ == Bar::Own);
        tabs_.SetView(place, page.list.get());
    }
    tabs_.SetCurSel(place);
    CBucketOrderMgr::Get().SetActiveTab(page.key);
    // Runs whenever the page is shown, not just after its creation.
    if (page.list) page.list->OnInitialUpdate();
}

void CVazBucketWnd::OnDealChanged()
{
    // A full rebuild happens only if the shown market has been lost. Otherwise the open lists stay
    // and just the choice of buttons changes.
    if (set_ && !(GetMarkets() & Describe(kind_).markets)) SetKind(kind_);
    else ShowKindButtons();
}

// --- Orders

CViewTradeM* CVazBucketWnd::GetActiveList() const
{
    const int place = tabs_.GetCurSel();
    // Null also for a tab whose list has not been created yet.
    return place >= 0 && place < std::ssize(pages_) ? dynamic_cast<CViewTradeM*>(pages_[place].list.get()) : nullptr;
}

bool CVazBucketWnd::TakeOrders(const OrderArray& orders)
{
    if (orders.empty()) return false;
    // The first order decides the market for all of them. SetKind also runs if the market is right
    // but set_ is empty, as he may have logged in since. It opens a tab on the way, so there can
    // be a list to ask afterwards.
    if (const Kind kind = GetKindOf(orders[0]->DealType); kind != kind_ || !set_) SetKind(kind);
    return GetActiveList() && GetActiveList()->SetOrder(orders);
}

bool CVazBucketWnd::OnOrderWish(OrderWish wish, COrder order)
{
    // Only the wish for the bucket is met here, with the order first split by ShareOut; the others
    // go on to the trading frame.
    return wish == OrderWish::ToBucket ? TakeOrders(ShareOut(order)) : PassOrderOn(*this, wish, std::move(order));
}

bool PassOrderOn(CWnd& window, OrderWish wish, COrder order)
{
    // Reported as done though nothing happens. The other wishes fail if no trading frame is found
    // around the window.
    if (wish == OrderWish::TakeSymbol) return true;
    CFrameTrading* const trading = CFrameTrading::Of(window);
    return trading && (wish == OrderWish::Send ? trading->SendOrder(order, *window.GetTopLevel())
                                               : trading->OnTradeMessage(wish, std::move(order)));
}

CTradeBar* CVazBucketWnd::GetTradeBar() const
{
    if (barPlace_ == Bar::Own) return HasBar() ? bar_.get() : nullptr;
    // The search starts at the parent because this window is a CVazViewInterface itself.
    const auto* const face = FindAround<CVazViewInterface>(GetParent());
    return face ? face->GetTradeBar() : nullptr;
}

bool CVazBucketWnd::OffersOrders() const { return GetActiveList() && GetActiveList()->OffersOrders(); }

void CVazBucketWnd::ShowSent(const OrderArray& orders)
{
    if (auto* const face = FindAround<CVazViewInterface>(GetParent())) face->ShowSent(orders);
}

// --- What happens to the buckets

void CVazBucketWnd::OnSyncData(const BucketSyncInfo& info)
{
    // Comes before the filter, since a reload concerns every instance and type, and what the pages
    // refer to may have been replaced.
    if (info.Kind == Change::Reloaded) return SetKind(kind_);
    if (info.Inst != inst_ || info.Type != GetType() || !set_) return;
    // Handled before info.Tab is read, because a reordering concerns the whole row of tabs and not
    // one of them.
    if (info.Kind == Change::TabsReordered) return Arrange();
    if (info.Kind == Change::TabAdded) return AddPage(*info.Tab);
    const auto page = std::ranges::find(pages_, info.Tab->Key, &Page::key);
    if (page == pages_.end()) return;
    const int place = static_cast<int>(page - pages_.begin());
    if (info.Kind == Change::TabRemoved) {
        tabs_.DeleteItem(place);
        pages_.erase(page);
        // The selection after the removal may be -1 or past the end. With two pages left it is
        // brought into 0 to 1; with none left it becomes 0, which ShowPage ignores.
        return ShowPage(std::clamp(tabs_.GetCurSel(), 0, std::max(static_cast<int>(pages_.size()) - 1, 0)));
    }
    // A new name changes the caption and still goes on to the list below. A page never opened has
    // no list to tell.
    if (info.Kind == Change::TabChanged) tabs_.SetItemCaption(place, info.Tab->Name);
    if (auto* const list = dynamic_cast<CViewTradeM*>(page->list.get())) list->OnBucketChange(info);
}

// The tabs stand as the buckets do.
void CVazBucketWnd::Arrange()
{
    const std::vector<CBucketTab*> buckets = GetBuckets();
    for (int place = 0; place < std::ssize(buckets); ++place) {
        const auto from = std::ranges::find(pages_, buckets[place]->Key, &Page::key) - pages_.begin();
        // Places before this one are already right, so a bucket is only ever fetched from further
        // back. With pages A B C and buckets C A B, C moves from 2 to 0 and the rest is then in
        // order.
        if (from <= place || from == std::ssize(pages_)) continue;
        tabs_.MoveItem(static_cast<int>(from), place);
        std::rotate(pages_.begin() + place, pages_.begin() + from, pages_.begin() + from + 1);
    }
}

// The control has moved its tab already; pages_ and the manager follow. The index to counts after
// the removal: moving A from 0 to 2 in A B C leaves B C, then gives B C A.
void CVazBucketWnd::OnTabMoved(int from, int to)
{
    std::vector<CBucketTab*> buckets = GetBuckets();
    Page moved = std::move(pages_[from]);
    pages_.erase(pages_.begin() + from);
    pages_.insert(pages_.begin() + to, std::move(moved));
    CBucketTab* const bucket = buckets[from];
    buckets.erase(buckets.begin() + from);
    buckets.insert(buckets.begin() + to, bucket);
    // Last, so that pages_ already has the new order and Arrange finds nothing to move when the
    // change is announced.
    CBucketOrderMgr::Get().ReorderTabs(inst_, GetType(), buckets);
}

CBucketTab* CVazBucketWnd::GetActiveBucket() const
{
    const int place = tabs_.GetCurSel();
    return place >= 0 && place < std::ssize(pages_) ? CBucketOrderMgr::Get().FindTab(pages_[place].key) : nullptr;
}

void CVazBucketWnd::NewBucket()
{
    CWnd* const owner = GetTopLevel();
    // The dialog runs a message loop in which this window may be closed. self tells whether it
    // still exists, and refuse captures the owner rather than this.
    const WndPtr<CVazBucketWnd> self(this);
    const auto refuse = [owner](const CString& reason) { ShowMessage(owner, reason, MB_ICONEXCLAMATION); };
    if (std::ssize(pages_) >= CBucketOrderMgr::kMostTabs)
        return refuse(Format(text::BucketTooMany, CBucketOrderMgr::kMostTabs));
    CBucketNameDlg dialog(owner, text::BucketNewTitle, text::BucketNewPrompt);
    if (dialog.DoModal() != DialogResult::Ok || !self) return;
    if (CBucketOrderMgr::Get().NameExists(dialog.GetName(), GetType(), inst_)) return refuse(text::BucketNameTaken);
    // The page comes from the announcement, which AddPage puts at the end; the last tab is
    // therefore the new one.
    if (CBucketOrderMgr::Get().AddTab(inst_, GetType(), dialog.GetName())) ShowPage(tabs_.GetItemCount() - 1);
}

void CVazBucketWnd::DeleteBucket()
{
    const WndPtr<CVazBucketWnd> self(this);
    const CBucketTab* const bucket = GetActiveBucket();
    if (!bucket) return;
    if (pages_.size() == 1)
        return static_cast<void>(ShowMessage(GetTopLevel(), text::BucketIsLast, MB_ICONEXCLAMATION));
    // The key is copied because the bucket may vanish or be replaced while the question is open.
    // It is looked up again afterwards, and the old pointer is not used any more.
    const CString key = bucket->Key;
    const CString question = bucket->Name + "\n" + CString(text::BucketDelete);
    if (ShowMessage(GetTopLevel(), question, MB_OKCANCEL | MB_ICONQUESTION) != DialogResult::Ok || !self) return;
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    const CBucketTab* const deleted = buckets.FindTab(key);
    // A bucket with orders on their way is kept. Otherwise the tab disappears through OnSyncData
    // once the manager has removed the bucket.
    if (deleted && buckets.IsSending(key, deleted->Orders))
        ShowMessage(GetTopLevel(), text::ListOnItsWay, MB_ICONEXCLAMATION);
    else buckets.RemoveTab(key);
}

void CVazBucketWnd::RenameBucket()
{
    const WndPtr<CVazBucketWnd> self(this);
    const CBucketTab* const bucket = GetActiveBucket();
    if (!bucket) return;
    const CString key = bucket->Key;
    CBucketNameDlg dialog(GetTopLevel(), text::BucketRenameTitle, text::BucketRenamePrompt, bucket->Name);
    if (dialog.DoModal() != DialogResult::Ok || !self) return;
    if (CBucketOrderMgr::Get().NameExists(dialog.GetName(), GetType(), inst_))
        ShowMessage(GetTopLevel(), text::BucketNameTaken, MB_ICONEXCLAMATION);
    else CBucketOrderMgr::Get().RenameTab(key, dialog.GetName());
}

void CVazBucketWnd::ReorderBuckets()
{
    const WndPtr<CVazBucketWnd> self(this);
    const std::vector<CBucketTab*> buckets = GetBuckets();
    std::vector<CString> names;
    for (const CBucketTab* const bucket : buckets)
        names.push_back(bucket->Name);
    CBucketReorderDlg dialog(GetTopLevel(), names);
    // The entries refer to buckets by their former index. If the buckets or the market changed
    // while the dialog was open, those indexes no longer fit and the new order is dropped.
    if (dialog.DoModal() != DialogResult::Ok || !self || GetBuckets() != buckets) return;
    std::vector<CBucketTab*> ordered;
    for (const CReorderDlg::Entry& entry : dialog.GetEntries())
        ordered.push_back(buckets[entry.formerIndex]);
    CBucketOrderMgr::Get().ReorderTabs(inst_, GetType(), ordered);
}

void CVazBucketWnd::OnContextMenu(CPoint onScreen) { CMenu(menu::OrderBuckets).TrackPopupMenu(onScreen, *this); }

// --- The window

bool CVazBucketWnd::HasKindButtons() const
{
    const auto isOffered = [offered = GetMarkets()](const KindInfo& each) { return (each.markets & offered) != 0; };
    // A floating window shows its buttons even for a single market; within a trade view they
    // appear only if there are at least two to choose from.
    return barPlace_ == Bar::Own || std::ranges::count_if(kKinds, isOffered) > 1;
}

void CVazBucketWnd::ShowKindButtons()
{
    for (int place = 0; place < std::ssize(kKinds); ++place) {
        kinds_[place].ShowWindow(HasKindButtons() && GetMarkets() & kKinds[place].markets);
        kinds_[place].SetCheck(kKinds[place].kind == kind_);
    }
}

void CVazBucketWnd::ToggleBar()
{
    if (!HasBar()) return;
    showsBar_ = !showsBar_;
    bar_->ShowWindow(showsBar_);
    // Its lower edge stays where it is.
    CWnd& window = *GetTopLevel();
    CRect rect = window.GetWindowRect();
    const int height = bar_->GetHeight(GetClientRect().right);
    // With the top at 300 and a bar 80 high, showing it moves the top to 220 and hiding it back to
    // 300. At the upper edge of the work area the window cannot grow further, and the lists give
    // up the room instead.
    rect.top = std::max(rect.top + (showsBar_ ? -height : height), MonitorFromRect(rect).workArea.top);
    window.MoveWindow(rect);
    // Needed even after MoveWindow: if the top could not move, the size is the same and no OnSize
    // follows.
    Layout();
}

void CVazBucketWnd::Layout()
{
    const CRect client = GetClientRect();
    int top = 0, left = 0;
    if (HasBar() && showsBar_) {
        top = bar_->GetHeight(client.right);
        bar_->MoveWindow({0, 0, client.right, top});
    }
    for (int place = 0; place < std::ssize(kinds_); ++place) {
        // Markets he lacks leave no gap: with the second and fourth kinds alone, the buttons stand
        // at 0 and 60.
        if (!(GetMarkets() & kKinds[place].markets)) continue;
        kinds_[place].MoveWindow({left, top, left + kButtonWidth, top + kLine});
        left += kButtonWidth;
    }
    // Hidden where it would cover a kind button. With two of those, left is 120, so a width of 140
    // is too small (116) and 144 is just enough.
    barButton_.ShowWindow(HasBar() && client.right - kBarButtonWidth >= left);
    barButton_.SetToolTip(showsBar_ ? text::BucketHideBar : text::BucketShowBar);
    barButton_.MoveWindow({client.right - kBarButtonWidth, top, client.right, top + kLine});
    if (HasKindButtons()) top += kLine;
    tabs_.ShowWindow(set_.has_value());
    // The bottom never lies above the top, so a very low window gives the tabs no height rather
    // than a negative one.
    tabs_.MoveWindow({0, top, client.right, std::max(client.bottom, top)});
    Invalidate();
}

// In an empty list there is nothing to do yet.
void CVazBucketWnd::OnSetFocus()
{
    CViewTradeM* const list = GetActiveList();
    const bool isEmpty = !list || !list->OffersOrders();
    // Without a visible bar even an empty list takes the focus.
    if (isEmpty && HasBar() && showsBar_) bar_->SetFocus();
    else if (list) list->SetFocus();
}

void CVazBucketWnd::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_BTNFACE));
    // Without a set Layout has hidden the tabs, which leaves the area free for the reason below.
    if (set_) return;
    dc.SetTextColor(GetSysColor(COLOR_BTNTEXT));
    const CString reason = DescribeTradeLogin().empty() ? text::CheckNotLoggedIn : text::CheckNotOffered;
    dc.DrawText(reason, GetClientRect(), DT_CENTER | DT_VCENTER);
}
