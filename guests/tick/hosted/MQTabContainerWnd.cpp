/*
 * Keeps a set of child views and shows one of them, or two when split, with a strip of tabs to
 * choose by. Refresh is the centre: it works out which kinds the current symbol offers, fills the
 * tabs, and hands the wanted views to ShowViews, which updates shown_ and calls LayoutViews.
 * Changes of tab, symbol, settings and colours all lead there. The classes must be set before the
 * window is created, because OnCreate reads them once. The chosen kind is kept in the pane's
 * settings, not here.
 */
#include "tick/hosted/MQTabContainerWnd.h"

#include "draw/ColorSet.h"
#include "kyStock/SymbolKinds.h"
#include "tick/pane/TickModeData.h"

#include <algorithm>

namespace
{
const RuntimeClass<CMQTabContainerWnd> record;

constexpr ControlId<CTickViewTabCtrl> kTabs{9115};

bool Contains(const auto& all, const auto& one) { return std::ranges::find(all, one) != all.end(); }
} // namespace

CMQTabContainerWnd::CMQTabContainerWnd()
{
    On(kTabs, KTN_SELCHANGE, &CMQTabContainerWnd::OnTabChange);
    On(WM_VSCROLL, &CMQTabContainerWnd::OnVScroll);
}

// The window goes while views_ and tabs_ still exist; after this body the members are destroyed.
CMQTabContainerWnd::~CMQTabContainerWnd() { DestroyWindow(); }

bool CMQTabContainerWnd::OnCreate()
{
    // The order of the classes becomes the order of the tabs. Only the objects are made here; the
    // window of a view is asked for in ShowViews, when it is first wanted.
    for (const auto& [kind, className] : classes_) {
        std::unique_ptr<CTickChildWnd> view = CreateObject<CTickChildWnd>(className);
        if (!view) continue;
        view->SetOwner(this, kind);
        views_.push_back(std::move(view));
    }
    if (!CTickGroupWnd::OnCreate() || !tabs_.Create(*this, kTabs.value)) return false;
    // Hidden until LayoutViews finds that there is something to choose and room for the strip.
    tabs_.ShowWindow(false);
    return true;
}

// --- Which views there are

bool CMQTabContainerWnd::IsSplit() const
{
    const CTickModeData* const settings = GetPaneModeData();
    return settings && settings->GetCurrentLayout() == ticklayout::Stacked;
}

CTickChildWnd* CMQTabContainerWnd::GetView(int kind) const
{
    const auto view = std::ranges::find(views_, kind, &CTickChildWnd::GetViewKind);
    return view != views_.end() ? view->get() : nullptr;
}

bool CMQTabContainerWnd::IsOffered(const CTickChildWnd& view) const
{
    const CStockKey* const key = GetCurrentStockAttr();
    // Without a symbol only the view's own answer counts. With one, a kind that needs real time is
    // withheld if the symbol lacks it.
    return view.IsViewAvailable() && !(key && NeedsRealTime(view.GetViewKind()) && LacksRealTime(*key));
}

std::vector<int> CMQTabContainerWnd::GetOfferedKinds() const
{
    std::vector<int> kinds;
    for (const auto& view : views_) {
        // When split, the first view is on show anyway, so it gets no tab and cannot be chosen a
        // second time.
        const bool isFixed = IsSplit() && view == views_.front();
        if (!isFixed && IsOffered(*view)) kinds.push_back(view->GetViewKind());
    }
    return kinds;
}

// His choice stays in the settings, and comes back with a symbol that has it.
int CMQTabContainerWnd::GetChosenKind() const
{
    // With kind 3 wanted and 1 and 2 offered, the answer is 1, but the settings still say 3. If
    // nothing is offered it is None.
    const std::vector<int> offered = GetOfferedKinds();
    if (Contains(offered, GetWantedKind())) return GetWantedKind();
    return offered.empty() ? int{tickview::None} : offered.front();
}

int CMQTabContainerWnd::GetWantedKind() const { return GetPaneModeData() ? GetPaneModeData()->subchart : 0; }

void CMQTabContainerWnd::KeepWantedKind(int kind)
{
    // The exchange stores the new kind and yields the old one, so the owner is marked as modified
    // only by a real change.
    if (GetPaneModeData() && std::exchange(GetPaneModeData()->subchart, kind) != kind) SetOwnerModified();
}

bool CMQTabContainerWnd::WantsTabs() const { return GetPaneModeData() && GetPaneModeData()->showTab; }

std::vector<CTickChildWnd*> CMQTabContainerWnd::GetWantedViews() const
{
    std::vector<CTickChildWnd*> wanted;
    // The fixed view must come first: LayoutViews puts the front of this list above and the back
    // below.
    if (IsSplit() && !views_.empty()) wanted.push_back(views_.front().get());
    if (CTickChildWnd* const chosen = GetView(GetChosenKind())) wanted.push_back(chosen);
    return wanted;
}

// --- What is shown

void CMQTabContainerWnd::ShowViews(std::vector<CTickChildWnd*> wanted)
{
    // Views whose window cannot be made are dropped first, so shown_ holds only views that can be
    // moved and painted.
    std::erase_if(wanted, [this](CTickChildWnd* view) { return !view->EnsureChildViewCreated(*this); });
    // The former list tells who leaves and who arrives. A view in both lists gets neither call and
    // stays as it is.
    const std::vector<CTickChildWnd*> former = std::exchange(shown_, wanted);
    for (CTickChildWnd* const view : former) {
        if (Contains(wanted, view)) continue;
        view->CancelToolAction();
        view->ShowWindow(false);
        view->OnShowView(false);
    }
    // This needs the new shown_, and comes before the newcomers are made visible so that they
    // appear in their final place.
    LayoutViews();
    for (CTickChildWnd* const view : wanted) {
        if (Contains(former, view)) continue;
        view->ShowWindow(true);
        view->OnShowView(true);
    }
}

void CMQTabContainerWnd::Refresh()
{
    if (const CTickModeData* const settings = GetPaneModeData()) {
        tabs_.Refresh(*settings, GetColorSet(), GetOfferedKinds(), GetChosenKind());
        tabs_.SetShowRotationBtn(false);
    }
    ShowViews(GetWantedViews());
    Invalidate();
}

// Without room for a view there is none to be seen, until the window is larger again.
void CMQTabContainerWnd::LayoutViews()
{
    constexpr int kGap = 10;
    const CTickModeData* const settings = GetPaneModeData();
    // Until OnCreate has made the tab strip there is nothing to arrange.
    if (!settings || !tabs_.GetSafeHwnd()) return;
    CRect rest = GetClientRect().Inflate(-1, -1);
    // A single tab offers no choice. The strip also has to leave at least some height for the
    // views.
    const bool hasTabs = WantsTabs() && tabs_.GetTabCount() > 1 && rest.Height() > CPaneTabCtrl::kHeight;
    if (hasTabs) {
        CRect strip = rest;
        if (settings->tabAlignType == CTickModeData::TabsAtTop)
            strip.bottom = rest.top = strip.top + CPaneTabCtrl::kHeight;
        else strip.top = rest.bottom = strip.bottom - CPaneTabCtrl::kHeight;
        tabs_.MoveWindow(strip);
    }
    tabs_.ShowWindow(hasTabs);

    if (shown_.size() > 1) {
        // The lower view gets the height it prefers, up to all but the gap. In a rest from 1 to
        // 299, a preferred 100 gives it 199 to 299 and the upper one 1 to 189. From 288 upwards
        // the upper one is left with no height.
        const int height = std::min(shown_.back()->CalcPreferredHeight(), std::max(rest.Height() - kGap, 0));
        shown_.back()->MoveWindow({rest.left, rest.bottom - height, rest.right, rest.bottom});
        rest.bottom = std::max(rest.bottom - height - kGap, rest.top);
    }
    if (!shown_.empty()) shown_.front()->MoveWindow(rest);
}

bool CMQTabContainerWnd::SelectTab(int kind)
{
    // A kind that is not offered changes neither settings nor views.
    if (!GetPaneModeData() || !Contains(GetOfferedKinds(), kind)) return false;
    KeepWantedKind(kind);
    Refresh();
    return true;
}

// The data of a tab is the kind of its view, not its position.
void CMQTabContainerWnd::OnTabChange(int tab) { SelectTab(static_cast<int>(tabs_.GetTabData(tab))); }

// --- What the pane tells it

void CMQTabContainerWnd::OnShowView(bool shown)
{
    if (shown) Refresh();
    else ShowViews({});
}

// Another symbol may have other views.
void CMQTabContainerWnd::OnSymbolChanged()
{
    // A copy, because Refresh replaces shown_. Views that have just arrived were told by
    // OnShowView, so only those that stayed need the news of the symbol.
    const std::vector<CTickChildWnd*> former = shown_;
    Refresh();
    for (CTickChildWnd* const view : shown_)
        if (Contains(former, view)) view->OnSymbolChanged();
}

void CMQTabContainerWnd::OnVScroll(ScrollCode code, int position)
{
    for (const CTickChildWnd* const view : shown_)
        SendMessage(view->GetSafeHwnd(), WM_VSCROLL(code, position));
}

void CMQTabContainerWnd::OnSettingsChanged()
{
    CTickGroupWnd::OnSettingsChanged();
    Refresh();
}

void CMQTabContainerWnd::OnColorSetChanged()
{
    // Hidden views that have a window are told too; those without one are passed over.
    for (const auto& view : views_)
        if (view->GetSafeHwnd()) view->OnColorSetChanged();
    Refresh();
}
