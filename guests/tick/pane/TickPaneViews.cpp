// Which views the page offers for its symbol, which of them it shows, and where.
#include "tick/pane/TickPaneWnd.h"

#include "RvProxy/Attributes.h"
#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "kyStock/SymbolKinds.h"
#include "menus/MenuConfig.h"
#include "program/FrameMgr.h"
#include "tick/pane/GroupStripWnd.h"
#include "tick/pane/TickLayout.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickTitleWnd.h"
#include "tick/pane/TickViewTabCtrl.h"

#include <algorithm>

namespace
{
bool Contains(const auto& all, const auto& one) { return std::ranges::find(all, one) != all.end(); }

bool NamesRelated(const CStockKey& key, int number)
{
    CString list;
    // The field must be readable and also hold something; an empty list of related symbols offers
    // nothing.
    return key.GetExtAttrField(number, "V1", list) && !list.empty();
}
} // namespace

std::string_view CTickPaneWnd::GetChildViewClass(int kind) const { return GetViewClassName(kind); }

void CTickPaneWnd::CreateChildViews()
{
    // Indexed directly by kind, so the slots before tickview::Chart stay null, as do kinds whose
    // class cannot be created.
    views_.resize(tickview::kLast + 1);
    for (int kind = tickview::Chart; kind <= tickview::kLast; ++kind) {
        views_[kind] = CreateObject<CTickChildWnd>(GetChildViewClass(kind));
        if (views_[kind]) views_[kind]->SetOwner(this, kind);
    }
}

CTickChildWnd* CTickPaneWnd::GetView(int kind) const
{
    // Makes kinds from settings or menus usable without a check beforehand: one out of range gives
    // null, like one without a view.
    return kind >= 0 && kind < std::ssize(views_) ? views_[kind].get() : nullptr;
}

// --- What is offered

std::vector<int> CTickPaneWnd::GetConfiguredKinds() const
{
    const CMainFrame* const main = GetParent() ? GetOwnerFrame(*GetParent()) : nullptr;
    CString modes;
    if (main && key_)
        modes = main->GetFrameManager().GetMenuConfig().GetTickModes(key_->GetSymbolType(), key_->GetSubType());
    std::vector<int> kinds;
    // The configured order is kept and becomes the order of the tabs: "3,1,5" gives 3, 1, 5.
    // Without a configuration for the symbol the default text is used.
    for (const CString& kind : Split(modes.empty() ? CMenuConfig::GetDefaultTickModes() : modes, ","))
        kinds.push_back(ToInt(kind));
    return kinds;
}

bool CTickPaneWnd::IsKindConfigured(int kind) const { return Contains(GetConfiguredKinds(), kind); }

bool CTickPaneWnd::IsFixedKind(int kind) const
{
    // Goes by the current layout, including a temporary single view, while RebuildTabs goes by the
    // stored one.
    return Contains(GetFixedKinds(GetSettings().GetCurrentLayout()), kind);
}

bool CTickPaneWnd::CanOffer(int kind) const
{
    const CTickChildWnd* const view = GetView(kind);
    // The key is tested before it is dereferenced here and below. The view itself is asked last,
    // once the symbol is known to suit it.
    if (!view || !key_ || (NeedsRealTime(kind) && LacksRealTime(*key_))) return false;
    if (kind == tickview::RelatedWarrants && !NamesRelated(*key_, attribute::Warrants)) return false;
    if (kind == tickview::RelatedFutures && !NamesRelated(*key_, attribute::Futures)) return false;
    return view->IsViewAvailable();
}

// By the stored layout: the tabs stay the same while the chosen view fills the pane for a while.
void CTickPaneWnd::RebuildTabs()
{
    const CTickModeData& settings = GetSettings();
    const std::vector<int>& own = settings.GetActiveRotationList();
    const std::vector<int> fixed = GetFixedKinds(settings.layout);
    offered_.clear();
    for (const int kind : own.empty() ? GetConfiguredKinds() : own) {
        // Kinds the layout shows anyway, repeated ones and unavailable ones drop out. A list of 3,
        // 3, 5 with 5 fixed leaves one tab, for 3.
        if (!Contains(fixed, kind) && !Contains(offered_, kind) && CanOffer(kind)) offered_.push_back(kind);
    }
    for (const int kind : {GetDefaultKind(settings.layout), int{tickview::QuickWatch}}) {
        // A fallback for when nothing is left. The test inside the loop lets QuickWatch in only if
        // the layout's default kind was refused.
        if (offered_.empty() && CanOffer(kind)) offered_.push_back(kind);
    }
}

int CTickPaneWnd::ResolveKind(int kind) const
{
    // With 2 and 4 offered, 4 stays 4 and 7 becomes 2; with nothing offered the result is None.
    return Contains(offered_, kind) ? kind : offered_.empty() ? tickview::None : offered_.front();
}

// His choice stays in the settings, and comes back with a symbol that has it.
int CTickPaneWnd::GetChosenKind() const { return ResolveKind(GetSettings().subchart); }

void CTickPaneWnd::UpdateTabCtrl()
{
    // Comes first, because GetChosenKind resolves the stored choice against offered_.
    RebuildTabs();
    const CTickModeData& settings = GetSettings();
    tabs_->Refresh(settings, GetColors(), offered_, GetChosenKind());
    // In a single layout the highlight is dropped while another kind stands in for the stored
    // choice.
    tabs_->SetHighlight(settings.GetCurrentLayout() != ticklayout::Single || GetChosenKind() == settings.subchart);
}

// --- What is shown

std::vector<int> CTickPaneWnd::GetKindsToShow() const
{
    if (!key_) return {};
    std::vector<int> kinds = GetFixedKinds(GetSettings().GetCurrentLayout());
    // The chosen kind comes last. Layout pairs these kinds with places by index, and ChooseView
    // finds the chosen view at the end of shown_.
    kinds.push_back(GetChosenKind());
    return kinds;
}

void CTickPaneWnd::ShowChildViews()
{
    if (!IsActive()) return;
    UpdateTabCtrl();
    std::vector<CTickChildWnd*> wanted;
    for (const int kind : GetKindsToShow()) {
        CTickChildWnd* const view = GetView(kind);
        // A view's window is created when first needed. One that fails is left out, so shown_
        // holds usable views only.
        if (view && view->EnsureChildViewCreated(*this)) wanted.push_back(view);
    }

    // shown_ is exchanged before a view is hidden or shown, so that code called from here already
    // finds the new set.
    const std::vector<CTickChildWnd*> former = std::exchange(shown_, wanted);
    for (CTickChildWnd* const view : former) {
        if (Contains(wanted, view)) continue;
        if (CTickChildWnd* const chart = view->GetToolView()) {
            chart->CancelToolAction();
            // Otherwise activeChild_ would keep naming a chart that is no longer on display.
            if (chart == activeChild_.get()) activeChild_ = nullptr;
        }
        // The pane takes the focus before the view is hidden, so that keys still arrive here.
        if (view->HasFocus()) SetFocus();
        view->ShowWindow(false);
        view->OnShowView(false);
    }
    // Between hiding and showing, so that new views appear in their final places.
    Layout();
    for (CTickChildWnd* const view : wanted) {
        if (Contains(former, view)) continue;
        view->ShowWindow(true);
        view->OnShowView(true);
    }
}

void CTickPaneWnd::Layout()
{
    const CTickModeData& settings = GetSettings();
    // Sizes depend on a view's fonts, so a shown view is measured; the title stands in while there
    // is none.
    const CTickChildWnd& measure = shown_.empty() ? *title_ : *shown_.front();
    const bool isNamed = Contains(GetKindsToShow(), int{tickview::HongKong}); // that view says whose it is
    // A single offered kind leaves nothing to choose and gets no tabs.
    const bool hasTabs = settings.showTab && offered_.size() > 1 && !GetColors().IsMainFrameStyle2();
    const TickNeeds needs{
        .title = settings.showTitle && !isNamed ? title_->GetTitleHeight() : 0,
        .groups = groups_->GetStripHeight(),
        .tabs = hasTabs ? CTickViewTabCtrl::kHeight : 0,
        .areTabsAtTop = settings.tabAlignType == CTickModeData::TabsAtTop,
        .quoteWidth = measure.CalcSideWidthByDigits(),
        .quoteHeight = measure.CalcPreferredHeight(),
        .listWidth = measure.CalcSideWidthByText(),
        .listHeight = measure.CalcHeaderHeight(),
        .lineHeight = measure.GetFontHeight(FontKind::Text),
    };
    // Without a key there is nothing to divide the pane between, so the single layout is used.
    const TickPlaces places =
        ArrangeTickPane(GetClientRect().Size(), key_ ? settings.GetCurrentLayout() : ticklayout::Single, needs);

    const auto place = [](CWnd& window, const CRect& rect) {
        window.MoveWindow(rect);
        // An empty rectangle hides the window, so a height of 0 in the needs is enough to remove a
        // strip.
        window.ShowWindow(!rect.IsEmpty());
    };
    place(*title_, places.title);
    place(*groups_, places.groups);
    place(*tabs_, places.tabs);
    const std::vector<int> kinds = GetKindsToShow();
    // Kinds and places are matched by index, and the smaller count bounds the loop because the two
    // lists can differ in length.
    for (int index = 0; index < std::min(std::ssize(kinds), std::ssize(places.views)); ++index) {
        if (CTickChildWnd* const view = GetView(kinds[index])) view->MoveWindow(places.views[index]);
    }
    // Set when a symbol is there but nothing can be offered for lack of real-time data. The last
    // place is that of the chosen view, which stays empty then.
    vacant_ = key_ && offered_.empty() && LacksRealTime(*key_) ? places.views.back() : CRect();
    Invalidate();
}

// --- The customer's choice

bool CTickPaneWnd::ChooseView(int kind)
{
    if (!IsReady() || !HasTabs() || !Contains(offered_, kind)) return false;
    // The new kind is stored at once. If it was the stored one already, that is a success without
    // rebuilding or marking the page.
    if (std::exchange(GetSettings().subchart, kind) == kind) return true;
    ShowChildViews();
    if (!shown_.empty()) shown_.back()->Invalidate(); // it may have stood there with a notice
    MarkPageModified(PageChange::View);
    return true;
}

void CTickPaneWnd::StepView(int step)
{
    const auto count = std::ssize(offered_);
    if (count < 2) return;
    // Always finds an entry, as GetChosenKind returns one of offered_ whenever that is not empty.
    const auto current = std::ranges::find(offered_, GetChosenKind()) - offered_.begin();
    // Adding count keeps the sum from going negative: with three kinds, a step of -1 from 0 gives
    // (0 - 1 + 3) % 3 = 2, the last one.
    ChooseView(offered_[(current + step + count) % count]);
}

// Each tab's data is read as its kind of view, so positions of tabs need not match kinds.
void CTickPaneWnd::OnTabChosen(int tab) { ChooseView(static_cast<int>(tabs_->GetTabData(tab))); }

void CTickPaneWnd::OnTabRotation(bool rotates)
{
    GetSettings().rotate = rotates;
    UpdateTimers();
    MarkPageModified(PageChange::View);
}

void CTickPaneWnd::BroadcastInspectIndex(int trade)
{
    for (CTickChildWnd* const view : shown_) {
        // Views of the kind Chart are skipped; the other shown views receive the trade's index.
        if (view->GetViewKind() != tickview::Chart) view->OnInspectIndex(trade);
    }
}
