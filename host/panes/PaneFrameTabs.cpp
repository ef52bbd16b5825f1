// The tabs of a frame: their panes, kinds, order and rotation.
#include "panes/PaneFrame.h"

#include "RvProxy/Fields.h"
#include "base/AppSettings.h"
#include "core/Log.h"
#include "kySymbol/ListID.h"
#include "model/Page.h"
#include "pages/PageTabBar.h"
#include "panes/PaneClass.h"
#include "panes/PaneKinds.h"
#include "panes/SymbolCause.h"
#include "panes/ToolMgr.h"
#include "panes/Turning.h"
#include "printing/ViewPrinting.h"
#include "resources/menus/Panes.h"
#include "symbols/StockMgr.h"
#include "ui/Topmost.h"

#include <ranges>

namespace
{
CString GetShownSymbolName(const CPaneDescriptor* tab)
{
    CString symbol;
    const CModeData* const settings = tab && tab->mode != pane::Option ? tab->GetCurrentModeData() : nullptr;
    if (!settings || !settings->GetSymbol(symbol)) return {};
    CString name;
    if (CStockMgr* const stocks = GetStockMgr()) stocks->LookUpSymbolGetString(field::Name, symbol, {}, name);
    return name.empty() ? symbol : name;
}
} // namespace

// An empty frame gives -1, which GetPane turns into null, so callers may pass the result on
// unchecked.
int CPaneFrame::GetCurrentMode() const { return panes_.empty() ? -1 : place_->active; }

// Null for any index outside the tabs. The other methods lean on this as their range check.
CPaneWnd* CPaneFrame::GetPane(int index) const { return index >= 0 && index < GetTabCount() ? panes_[index] : nullptr; }

CPaneDescriptor* CPaneFrame::GetDescriptorAt(int index) const
{
    const CPaneWnd* const pane = GetPane(index);
    return pane ? pane->GetPaneDescriptor() : nullptr;
}

// The tab's settings for the kind are made first, as the window is created on top of them. Null
// means failure, which is logged; what was added to the tab stays there.
CPaneWnd* CPaneFrame::MakePane(CPaneDescriptor& tab, int kind)
{
    tab.NeedModeData(kind);
    // The frame's parent may name a class of its own for this kind. An empty answer leaves the
    // choice to the table behind MakePaneWnd.
    const CString own = SendMessage(GetParent()->GetSafeHwnd(), WM_PANECLASS(kind));
    std::unique_ptr<CPaneWnd> pane = own.empty() ? MakePaneWnd(kind) : CreateObject<CPaneWnd>(own);
    // The pane passes from the unique_ptr to its window here. Callers keep a plain pointer and end
    // the pane with DestroyWindow.
    if (pane && pane->Create(*this, tab, kind)) return &GiveToWindow(std::move(pane));
    LogLine(Format("A pane of kind %d could not be made", kind));
    return nullptr;
}

// All of them or none.
std::optional<CPaneFrame::Panes> CPaneFrame::MakePanes(const Tabs& tabs)
{
    Panes panes;
    for (const Owned<CPaneDescriptor>& tab : tabs) {
        CPaneWnd* const pane = MakePane(*tab, tab->mode);
        if (!pane) {
            // The vector holds mere pointers, so the windows made before the failure must be
            // destroyed one by one.
            std::ranges::for_each(panes, &CWnd::DestroyWindow);
            return std::nullopt;
        }
        panes.push_back(pane);
    }
    return panes;
}

// Does nothing for the current tab or an index out of range. It leaves the page unmarked, so
// rotation does not count as a change made by the customer.
void CPaneFrame::SwitchToIndex(int index)
{
    if (index == GetCurrentMode() || !GetPane(index)) return;
    CPaneWnd* const former = GetCurrentPaneWnd();
    // The former pane is fetched before this line and the new one is shown after it, since the
    // index decides which pane is current.
    place_->active = index;
    ShowCurrentPane(former);
}

// A click on the current tab still activates the frame, but only a real change of tab marks the
// page as modified.
void CPaneFrame::OnTabSelected(int index)
{
    ActivateFrame();
    if (index == GetCurrentMode()) return;
    SetPageModified(PageChange::Content);
    SwitchToIndex(index);
}

void CPaneFrame::OnTabMenuOpening(TabMenu& menu)
{
    ActivateFrame();
    const PageModel* const model = GetPageModel();
    // Without a page model, or while the page rotates, no tab can be chosen here.
    menu.mayChooseTab = model && !model->rotate;
    if (model && !model->system && GetAppSettings().editsPages) menu.commands = CMenu(menu::PlaceTabs);
}

// The new pane subscribes before the former one lets go, so what both show is not fetched again.
void CPaneFrame::ShowCurrentPane(CPaneWnd* former)
{
    // Activating panes runs their own code, which may end the former pane or even this frame. Both
    // are therefore watched and tested before they are used again.
    const WndPtr<CPaneWnd> left(former);
    const WndPtr<CPaneFrame> self(this);
    // Rotating tabs must not take the keyboard from the symbol box.
    const bool takesFocus = IsActiveFrame() && (!IsRotating() || HoldsFocus(*this));
    RecalcLayout();
    CPaneWnd& pane = *GetCurrentPaneWnd();
    if (takesFocus) pane.SetFocus();
    // A pane is initialised when it is first shown, not when it is made. Tabs added in the
    // background thus do no work until chosen.
    if (pane.IsReady()) pane.Activate(true);
    else pane.OnInitialUpdate();
    // Callers that have already destroyed the former pane pass null and skip this.
    if (left) left->Activate(false);
    if (!self) return;
    RefreshTitles();
    // Asked for anew, because the activation above may have led to another current pane.
    if (CToolMgr* const tools = GetCurrentPaneWnd()->GetToolMgr()) tools->TrackActivePane();
}

// Choosing the kind that the tab already has succeeds without making a new pane. A locked page, a
// kind that is not offered or an empty frame gives false.
bool CPaneFrame::SelectMode(int kind, Settings settings)
{
    const PageModel* const model = GetPageModel();
    if (!model || model->lock || !IsPaneKindOffered(kind) || !GetCurrentPaneWnd()) return false;
    return kind == GetCurrentPaneDescriptor()->mode || ChangeMode(kind, settings);
}

// The former pane goes first: it must not see its settings change under it.
bool CPaneFrame::SetUpMode(const CModeData& settings, Settings rule)
{
    CPaneDescriptor* const tab = GetCurrentPaneDescriptor();
    const int kind = settings.GetMode();
    if (!tab || !IsPaneKindOffered(kind)) return false;
    // For a tab that already shows this kind the way leads over an empty pane: bars, none, bars. A
    // tab of another kind needs no detour, since its pane uses other settings.
    if (tab->mode == kind && !ChangeMode(pane::None, Settings::Keep)) return false;

    // Filled before ChangeMode makes the pane, so the new window starts with these settings.
    CModeData& own = *tab->NeedModeData(kind);
    own.CopyFrom(settings);
    own.ApplyDefaultFonts();
    own.init = true;
    return ChangeMode(kind, rule);
}

// Needs a current tab, which both callers check. If the new pane cannot be made, the former one
// and its kind stay as they are.
bool CPaneFrame::ChangeMode(int kind, Settings settings)
{
    CPaneDescriptor& tab = *GetCurrentPaneDescriptor();
    CModeData* const chosen = tab.NeedModeData(kind);
    // Must come before tab.mode changes: until then GetCurrentModeData still gives the settings of
    // the former kind, from which the symbol is taken.
    if (chosen && settings == Settings::Follow) InheritSymbol(tab.GetCurrentModeData(), *chosen);
    CPaneWnd* const pane = MakePane(tab, kind);
    if (!pane) return false;

    // The new pane takes the slot before the old window is destroyed, so panes_ at no time points
    // to a dead one.
    std::exchange(panes_[GetCurrentMode()], pane)->DestroyWindow();
    tab.mode = kind;
    place_->showModeBar = kind != pane::None;
    if (CToolMgr* const tools = pane->GetToolMgr()) tools->SetActiveTool(kPointerTool);
    SetPageModified(PageChange::Content);
    ShowCurrentPane(nullptr);
    return true;
}

// The symbol comes from the former settings if there are any. Otherwise the page's symbol is used
// if the page shares one, and failing that the one the tabs of this place have in common.
void CPaneFrame::InheritSymbol(const CModeData* former, CModeData& settings) const
{
    CString symbol;
    if (former) former->GetSymbol(symbol);
    else if (const PageModel* const model = GetPageModel(); model && model->syncSymbol) symbol = model->symbol;
    if (!former && symbol.empty() && IsMultiSync()) symbol = place_->multiSyncSymbol;

    const CListID* const list = former ? former->GetListID() : nullptr;
    // A list is carried over only between two kinds that both have one, and only if the new kind
    // takes lists of that type.
    if (list && settings.GetListID() && settings.AcceptsListType(list->GetType())) settings.SetListID(*list);
    if (!symbol.empty()) settings.SetSymbol(symbol, CModeData::Symbol::Check);
}

// The last tab cannot be removed, so a frame that has a pane keeps one.
void CPaneFrame::RemoveCurrentMode()
{
    if (GetTabCount() < 2) return;
    const int index = GetCurrentMode();
    CPaneWnd* const pane = panes_[index];
    const Owned<CPaneDescriptor> tab = std::move(place_->tabs[index]); // lives as long as its pane
    panes_.erase(panes_.begin() + index);
    place_->tabs.erase(place_->tabs.begin() + index);
    // The left neighbour becomes current: removing tab 2 shows tab 1. Removing tab 0 shows the one
    // that moves up into its place.
    place_->active = std::max(index - 1, 0);
    // Destroyed after both lists and the index agree again, since the pane's handlers may ask the
    // frame about its tabs.
    pane->DestroyWindow();
    ShowCurrentPane(nullptr);
}

void CPaneFrame::MakeUniqueTabName(CPaneDescriptor& tab) const
{
    const auto isTaken = [&](const CString& name) {
        return std::ranges::any_of(place_->tabs, [&](const Owned<CPaneDescriptor>& other) {
            return other.get() != &tab && other->paneName == name;
        });
    };
    const CString wanted = tab.paneName;
    // The number is put behind the wanted name, not behind the last attempt: if "A" and "A(1)" are
    // taken, the result is "A(2)". Empty names may repeat, as such tabs show the title of their
    // pane.
    for (int number = 1; !wanted.empty() && isTaken(tab.paneName); ++number)
        tab.paneName = Format("%s(%d)", wanted, number);
}

// Either all tabs go in or none: the limit is checked and the panes are made before anything in
// the frame changes.
bool CPaneFrame::InsertModes(int after, Tabs tabs)
{
    if (tabs.empty() || GetTabCount() + std::ssize(tabs) > kMaxPlaceTabs) return false;
    const auto panes = MakePanes(tabs);
    if (!panes) return false;

    CPaneWnd* const former = GetCurrentPaneWnd();
    // With three tabs, after 1 gives place 2, after 9 gives 3 (the end) and after -1 gives 0 (the
    // front).
    const int first = std::clamp(after + 1, 0, GetTabCount());
    panes_.insert(panes_.begin() + first, panes->begin(), panes->end());
    for (int at = first; Owned<CPaneDescriptor> & tab : tabs) {
        // Done one tab at a time, so that a tab also sees those inserted just before it: two new
        // tabs named "A" become "A" and "A(1)".
        MakeUniqueTabName(*tab);
        place_->tabs.insert(place_->tabs.begin() + at++, std::move(tab));
    }
    place_->active = first;
    ShowCurrentPane(former);
    return true;
}

bool CPaneFrame::ReplaceModes(int current, Tabs tabs)
{
    if (tabs.empty() || std::ssize(tabs) > kMaxPlaceTabs) return false;
    auto panes = MakePanes(tabs);
    if (!panes) return false;

    // The former tabs live as long as their panes.
    place_->tabs.swap(tabs);
    panes_.swap(*panes);
    // Comes after the swap, so the limit is the number of new tabs. That is at least one, which
    // keeps the range valid.
    place_->active = std::clamp(current, 0, GetTabCount() - 1);
    std::ranges::for_each(*panes, &CWnd::DestroyWindow);
    ShowCurrentPane(nullptr);
    return true;
}

// A wrong index or a pane that cannot be made leaves the tab untouched.
bool CPaneFrame::ReplaceMode(int index, Owned<CPaneDescriptor> tab)
{
    CPaneWnd* const pane = GetPane(index) ? MakePane(*tab, tab->mode) : nullptr;
    if (!pane) return false;

    // The parameter now holds the former descriptor and keeps it alive until the method returns,
    // past the end of its pane.
    std::swap(place_->tabs[index], tab);
    MakeUniqueTabName(*place_->tabs[index]);
    std::exchange(panes_[index], pane)->DestroyWindow();
    if (index == GetCurrentMode()) ShowCurrentPane(nullptr);
    else RefreshTitles();
    return true;
}

// The current tab stays the current one.
void CPaneFrame::ReorderTabs(const std::vector<int>& formerIndexes)
{
    // Anything but each index exactly once would lose or double a tab, so it is ignored.
    if (!std::ranges::is_permutation(formerIndexes, std::views::iota(0, GetTabCount()))) return;
    // Kept aside because the loop overwrites the active index. With the order 2, 0, 1 and tab 0
    // current, one pane has been placed when tab 0 comes up, so it becomes tab 1.
    const int current = GetCurrentMode();
    Tabs tabs;
    Panes panes;
    for (const int former : formerIndexes) {
        if (former == current) place_->active = static_cast<int>(panes.size());
        tabs.push_back(std::move(place_->tabs[former]));
        panes.push_back(panes_[former]);
    }
    place_->tabs = std::move(tabs);
    panes_ = std::move(panes);
    RefreshTitles();
}

// A name given to the tab wins over the title that the pane makes up.
CString CPaneFrame::GetTabTitle(int index, CPaneWnd::Title title) const
{
    const CPaneWnd* const pane = GetPane(index);
    if (!pane) return {};
    const CString& name = pane->GetPaneDescriptor()->paneName;
    return name.empty() ? pane->GetTitle(title) : name;
}

// Tabs that all show one symbol name it once.
void CPaneFrame::RefreshTitles()
{
    std::vector<CString> titles;
    for (int index = 0; index < GetTabCount(); ++index) {
        // While the tabs share a symbol, those in the background ask for the other form of title,
        // and the symbol's name is set once as the common prefix below.
        const bool isShort = IsMultiSync() && index != GetCurrentMode();
        titles.push_back(GetTabTitle(index, isShort ? CPaneWnd::Title::Other : CPaneWnd::Title::Current));
    }
    tabBar_->SetTabs(titles);
    tabBar_->SetCommonPrefix(IsMultiSync() ? GetShownSymbolName(GetCurrentPaneDescriptor()) : CString());
    tabBar_->SelectTab(GetCurrentMode());
}

bool CPaneFrame::IsRotating() const { return place_->rotate; }

// Also stops the timer if the place does not rotate. The time is held between a second and an
// hour: 0 becomes 1000 ms, 5000 becomes 3,600,000 ms.
void CPaneFrame::UpdateRotateTimer(bool runs)
{
    constexpr int kSecond = 1000;
    constexpr int kLongest = 3600;
    if (runs && IsRotating()) rotation_.Start(std::clamp(place_->rotateTime, 1, kLongest) * kSecond);
    else rotation_.Stop();
}

void CPaneFrame::OnRotationTimer()
{
    // Lives until the end of the method, so symbol changes that the rotation sets off count as
    // automatic.
    const CSymbolChange change(SymbolCause::Automatic);
    if (MayChangeByItself(*this)) RotateMode();
}

void CPaneFrame::RotateMode()
{
    // Wraps around: after tab 2 of three comes tab 0. A single tab leads back to itself, which
    // SwitchToIndex ignores.
    if (!panes_.empty()) SwitchToIndex((GetCurrentMode() + 1) % GetTabCount());
}
