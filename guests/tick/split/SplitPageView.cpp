/*
 * Builds, runs and stores a page of several panes that share one symbol list. Creation reads the
 * parameters from the page's text, loads the list and makes the places only if the page has none
 * to show; InitialUpdate then gives the panes their symbols. Menu commands and keys end in the
 * same few methods, which change parameters_, write them back to the page and then either adjust
 * the panes in place or call Rebuild. Rebuild replaces all places, so it is used where the count
 * or the settings change. The active pane decides which row a choice of content concerns.
 */
#include "tick/split/SplitPageView.h"

#include "base/AppSettings.h"
#include "draw/Fonts.h"
#include "frame/MainFrame.h"
#include "kyUtil/DialogGuard.h"
#include "menus/UsableMenu.h"
#include "model/Page.h"
#include "pages/PageSplitWnd.h"
#include "panes/PaneFrame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Split.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tick.h"
#include "resources/menus/Split.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Split.h"
#include "symbols/StockMgr.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"
#include "tick/pane/TickTitleWnd.h"
#include "tick/split/SplitPageSetSheet.h"
#include "ui/Menu.h"

namespace
{
const RuntimeClass<CSplitPageView> record;

constexpr int kOrderGroup = 0; // of the special page: the form, and what tells about its symbol

// A content's command is its distance from Chart, counted from the start of the command range.
// CCommands::GetContent does the reverse, so the two must change together.
constexpr CommandId GetContentCommand(int content) { return {cmd::ChooseTickView.first + content - tickview::Chart}; }

bool IsContent(int content)
{
    return std::ranges::find(SplitParameters::kContents, content) != SplitParameters::kContents.end();
}

// The place gets exactly one tab, which BuildPage and MakePlaces rely on when they take the front
// one.
Owned<PagePane> MakePlace(int kind, const CRect& rect)
{
    Owned<PagePane> place;
    CPaneDescriptor& tab = *place->tabs.emplace_back();
    tab.mode = kind;
    tab.rect = rect;
    return place;
}

// The order form is a guest of another floor, so its settings are given as a page stores them.
void SetUpOrderPlace(CPaneDescriptor& tab)
{
    CModeData* const settings = tab.NeedModeData(pane::QuickReport);
    if (!settings) return;
    CAttrSet stored(ParseXml(R"(<Mode SyncTradeBar="1" Layout="8" MiniTradeDealType="0"/>)"), CAttrSet::Use::Read);
    settings->Load(stored, kPageVersion);
    settings->init = true;
}
} // namespace

// Holds a reference to the view that owns it. The view puts it first among its sub targets, so
// these commands are offered here before the base class's targets.
class CSplitPageView::CCommands : public CCmdTarget
{
public:
    explicit CCommands(CSplitPageView& view) : view_(view)
    {
        const auto hasSymbols = [this] { return view_.HasSymbols(); };
        // This condition governs the command only. The page keys call TurnPage directly, which is
        // why TurnPage tests for symbols itself.
        On(cmd::PreviousSymbol, [this] { view_.TurnPage(-1); }).When(hasSymbols);
        On(cmd::NextSymbol, [this] { view_.TurnPage(1); }).When(hasSymbols);
        On(cmd::PaneSettings, [this] { view_.EditSettings(); });
        On(cmd::LargerFont, [this] { view_.ChangeFonts(cmd::LargerFont); });
        On(cmd::SmallerFont, [this] { view_.ChangeFonts(cmd::SmallerFont); });
        On(cmd::DefaultFont, [this] { view_.ChangeFonts(cmd::DefaultFont); });
        for (const CommandId command : {cmd::SetDefaultFonts, cmd::ApplyDefaultFonts})
            On(command, [this] { view_.TakeFonts(); });
        // One entry serves a whole range of commands, and each handler receives the offset within
        // that range. HasContent disables the offsets that are not in kContents, such as those
        // between 5 and 21.
        On(cmd::ChooseTickView, &CCommands::ChooseContent).When(&CCommands::HasContent).Checked(&CCommands::IsShown);
        On(cmd::ChooseSymbolCount, &CCommands::ChooseCount).Checked(&CCommands::IsCount);
        // Its places are made of its parameters, so none can be taken out or tied to another one.
        for (const CommandId command : {cmd::LinkPanes, cmd::CopyPlace, cmd::CopyPage})
            On(command, [] {}).When([] { return false; });
    }

private:
    // Here and in the methods below, place is an offset in a command range and not a pane of the
    // page.
    static int GetContent(int place) { return tickview::Chart + place; }
    void ChooseContent(int place) { view_.SetRowContent(GetContent(place)); }
    bool HasContent(int place) const { return IsContent(GetContent(place)); }
    bool IsShown(int place) const { return view_.GetRowContent() == GetContent(place); }
    // The offset indexes kCounts, so offset 2 chooses four symbols. The command range must not be
    // longer than that array.
    void ChooseCount(int place) { view_.SetSymbolCount(SplitParameters::kCounts[place]); }
    bool IsCount(int place) const { return view_.parameters_.symbolCount == SplitParameters::kCounts[place]; }

    CSplitPageView& view_;
};

// The view is still being built here; CCommands merely keeps the reference, and its lambdas read
// the view when a command arrives.
CSplitPageView::CSplitPageView() : commands_(std::make_unique<CCommands>(*this))
{
    On(WM_SETSYMBOL, &CSplitPageView::OnSetSymbol);
    On(WM_SETSYMBOLLIST, &CSplitPageView::OnSetSymbolList);
    On(WM_RVNOTIFY, &CSplitPageView::OnDataNotify);
}

// The window is destroyed while this class is still whole, so that its own OnDestroy runs. From
// the base destructor a virtual call would no longer reach it.
CSplitPageView::~CSplitPageView() { DestroyWindow(); }

std::vector<CCmdTarget*> CSplitPageView::GetSubTargets()
{
    std::vector<CCmdTarget*> targets = CPageViewWnd::GetSubTargets();
    targets.insert(targets.begin(), commands_.get());
    return targets;
}

// --- Its life

bool CSplitPageView::OnCreate()
{
    // Damaged parameters make creation fail, and this happens before the window is registered for
    // notices.
    if (!GetStockMgr() || !CPageViewWnd::OnCreate() || !ReadParameters()) return false;
    GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
    ReloadWatchList();
    const PageData& page = *GetCurrentPage(); // one that was never shown has its parameters at most
    // A page with stored parameters and more than one pane keeps its panes as they were left.
    // Otherwise they are made from the parameters, which is why the list has to be loaded before
    // this line.
    return (!page.splitData.empty() && page.panes.size() > 1) || BuildPage();
}

void CSplitPageView::OnDestroy()
{
    // The manager is tested again because it may be gone by the time the window is destroyed.
    if (GetStockMgr()) GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    CPageViewWnd::OnDestroy();
}

void CSplitPageView::InitialUpdate()
{
    CPageViewWnd::InitialUpdate();
    FeedPanes();
    // The information place keeps its symbol with the page, and it is passed on so that the order
    // form starts with the same one.
    const CTickPaneWnd* const told = GetSymbolPane(SplitParameters::kInformationPlace);
    if (IsSpecialPage() && told) TellOrderPlaces(told->GetSymbolId()); // as he left it
}

bool CSplitPageView::ReadParameters()
{
    const CString& stored = GetCurrentPage()->splitData;
    // Empty text means a page that was never set up and gives the defaults; text that cannot be
    // read gives none and fails.
    const std::optional<SplitParameters> read = stored.empty() ? SplitParameters() : SplitParameters::Load(stored);
    if (!read) return false;
    parameters_ = *read;
    // A stored size equal to the one that 0 stands for becomes 0 again, so the page does not hold
    // on to it as a choice of its own.
    if (parameters_.fontSize == GetFontSizeInUse(0)) parameters_.fontSize = 0;
    return true;
}

// The whole parameter text is written each time. The change tells how the page is marked: View for
// moving in the list, Content for fonts, views and the grid.
void CSplitPageView::WriteParameters(PageChange change)
{
    GetCurrentPage()->splitData = parameters_.Save();
    SetPageModified(change);
}

// --- Its places

bool CSplitPageView::BuildPage()
{
    CSize size;
    std::optional<std::vector<Owned<PagePane>>> places = MakePlaces(size);
    // The page is touched only after all places exist, so a layout that cannot be loaded leaves it
    // as it was.
    if (!places) return false;
    // Two workspaces that make the same page know each other's tabs.
    for (int number = 0; const Owned<PagePane>& place : *places)
        place->tabs.front()->number = ++number;
    PageData& page = *GetCurrentPage();
    page.size = size;
    page.panes = std::move(*places);
    page.activePane = 0;
    // Stored directly and not through WriteParameters, because merely opening a page must not mark
    // it as modified.
    page.splitData = parameters_.Save();
    return true;
}

// Makes new places from the parameters and list_ without changing the page, and returns none if
// the layout cannot be loaded. The caller installs them. The size is set only after the layout has
// loaded.
std::optional<std::vector<Owned<PagePane>>> CSplitPageView::MakePlaces(CSize& size) const
{
    CPageArea area;
    if (!LoadLayoutFromPackage(parameters_.GetLayoutName(), area)) return {};
    CListID list;
    list.FromString(parameters_.watchListID);
    size = area.GetSize();
    std::vector<Owned<PagePane>> places;
    for (int place = 0; place < area.GetCount(); ++place) {
        const bool hasOrders = IsSpecialPage() && place == SplitParameters::kOrderPlace;
        places.push_back(MakePlace(hasOrders ? pane::QuickReport : pane::Tick, area.GetRect(place)));
        CPaneDescriptor& tab = *places.back()->tabs.front();
        // On the special page places 3 and 4 have no position, so these two get the common group.
        if (IsSpecialPage() && !parameters_.GetPosition(place)) tab.syncID = kOrderGroup;
        if (hasOrders) SetUpOrderPlace(tab);
        // Null for the order form, whose settings are complete by now; the rest of the loop
        // concerns tick panes.
        auto* const settings = hasOrders ? nullptr : dynamic_cast<CTickModeData*>(tab.NeedModeData(pane::Tick));
        if (!settings) continue;
        const bool hasInformation = IsSpecialPage() && place == SplitParameters::kInformationPlace;
        settings->init = true;
        settings->layout = ticklayout::Single;
        // With three symbols, places 0 to 2 take subChart1 and places 3 to 5 take subChart2. The
        // special page ignores both fields.
        settings->subchart = hasInformation                   ? int{tickview::Integrated}
                             : IsSpecialPage()                ? int{tickview::Chart}
                             : parameters_.IsSecondRow(place) ? parameters_.subChart2
                                                              : parameters_.subChart1;
        settings->selectRotatePaneID.assign(SplitParameters::kContents.begin(), SplitParameters::kContents.end());
        // With a single view to rotate through, the information place stays with it.
        if (hasInformation) settings->selectRotatePaneID = {tickview::Integrated};
        settings->showTab = false;
        // The second row repeats the symbols above it, so the title is shown once for each.
        settings->showTitle = !parameters_.IsSecondRow(place);
        settings->watchListID = list;
        settings->fontSize = parameters_.fontSize;
        settings->textFont = parameters_.textFontFace;
        settings->digitFont = parameters_.digitFontFace;
        settings->CModeData::ApplyDefaultFonts(); // its list and symbol are the page's affair
        // The information place starts with the list's first symbol, wherever the page stands in
        // the list.
        settings->symbolID = hasInformation && list_ ? list_->GetSymbolID(0) : GetSymbolOf(place);
    }
    return places;
}

void CSplitPageView::Rebuild()
{
    // MakePlaces reads list_ and the list's ID, so both must match the changed parameters first.
    ReloadWatchList();
    CSize size;
    std::optional<std::vector<Owned<PagePane>>> places = MakePlaces(size);
    // Leaving here keeps the old places and the page's stored text, as nothing has been written
    // yet.
    if (!places) return;
    WriteParameters(PageChange::Content);
    if (!ReplacePlaces(size, std::move(*places))) return;
    FeedPanes();
    if (list_) TellOrderPlaces(list_->GetSymbolID(0));
}

// A frame that holds another kind of pane, such as the order form, also gives null, so callers
// must test the result.
CTickPaneWnd* CSplitPageView::GetSymbolPane(int place) const
{
    const CPaneFrame* const frame = GetPaneFrame(place);
    return frame ? dynamic_cast<CTickPaneWnd*>(frame->GetCurrentPaneWnd()) : nullptr;
}

// --- What they show

bool CSplitPageView::IsSecondRowActive() const { return parameters_.IsSecondRow(GetCurrentPage()->activePane); }

// A symbol that lacks the content shows another one; the next symbol may have it.
void CSplitPageView::SetRowContent(int content)
{
    const bool isSecond = IsSecondRowActive();
    // GetRowContent returns a reference to subChart1 or subChart2, depending on the active pane's
    // row, so this assignment changes the parameters.
    GetRowContent() = content;
    for (int place = 0; place < GetPaneCount(); ++place) {
        CTickPaneWnd* const pane = GetSymbolPane(place);
        if (!pane || !parameters_.GetPosition(place) || parameters_.IsSecondRow(place) != isSecond) continue;
        // If the pane refuses the view, the choice is still noted in its settings.
        if (!pane->ChooseView(content)) pane->GetModeData()->subchart = content;
        pane->RefreshFrameTitles();
    }
    WriteParameters(PageChange::Content);
}

void CSplitPageView::StepContent(int step)
{
    if (IsSpecialPage()) return;
    // A content outside kContents has no neighbour, and the row then stays as it is.
    if (const std::optional<int> next = SplitParameters::GetNextContent(GetRowContent(), step)) SetRowContent(*next);
}

void CSplitPageView::SetSymbolCount(int count)
{
    // The new count is stored and compared with the old one in one step, so choosing the present
    // count rebuilds nothing.
    if (std::exchange(parameters_.symbolCount, count) == count) return;
    // The old index need not begin a page of the new length: index 3 begins a page of three
    // symbols but not one of four.
    parameters_.baseSymbolIndex = 0;
    Rebuild();
}

void CSplitPageView::ChangeFonts(CommandId command)
{
    for (CPaneFrame* const frame : GetPaneFrames())
        if (CPaneWnd* const pane = frame->GetCurrentPaneWnd()) pane->ExecuteCommand(command);
    // Each pane has changed its own size by now; the active one's result becomes the page's, for
    // places made later.
    if (const CPaneWnd* const pane = GetActivePaneWnd()) parameters_.fontSize = pane->GetCurrentModeData()->fontSize;
    WriteParameters(PageChange::Content);
}

void CSplitPageView::TakeFonts()
{
    // The panes take the fonts first, and the page then copies size and both faces from the active
    // one. In the other order it would store the old values.
    ApplySystemFonts();
    if (const CPaneWnd* const pane = GetActivePaneWnd()) {
        const CModeData& settings = *pane->GetCurrentModeData();
        parameters_.fontSize = settings.fontSize;
        parameters_.textFontFace = settings.textFont;
        parameters_.digitFontFace = settings.digitFont;
    }
    WriteParameters(PageChange::Content);
}

void CSplitPageView::EditSettings()
{
    CSingleDBChecker onlyDialog;
    if (!onlyDialog.Check(this)) return;
    const WndPtr<CSplitPageView> self(this);
    CSplitPageSetSheet sheet(this, parameters_);
    // The dialog runs its own message loop, in which the view can be closed, so self is tested
    // before any member is used.
    if (sheet.DoModal() != DialogResult::Ok || !self || !GetSafeHwnd()) return; // another page may be shown
    if (sheet.GetParameters() == parameters_) return;
    parameters_ = sheet.GetParameters();
    // The special page's map has nine places. If six was chosen in the sheet, the count goes back
    // to nine here, before the places are made.
    parameters_.MakeSpecialCount();
    Rebuild();
}

// --- Keys and the mouse

bool CSplitPageView::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (pressed && OnKey(std::get<Key>(*pressed))) return true;

    const auto* const released = msg.Get(WM_RBUTTONUP);
    CWnd* const target = released ? FromHandle(msg.window) : nullptr;
    // The walk goes from the clicked window up through its parents and stops at this view. Leaving
    // the loop without a menu passes the message on to the base class.
    for (CWnd* window = target; window && window != this; window = window->GetParent()) {
        if (dynamic_cast<CTickTitleWnd*>(window)) break; // it has the symbol's own menu
        auto* const frame = dynamic_cast<CPaneFrame*>(window);
        if (!frame) continue;
        if (!dynamic_cast<CTickPaneWnd*>(frame->GetCurrentPaneWnd())) break; // so has the order form
        // The point is relative to the window that was clicked, not to the frame found above it.
        ShowPageMenu(*frame, target->ClientToScreen(std::get<CPoint>(*released)));
        return true;
    }
    return CPageViewWnd::PreTranslateMessage(msg);
}

bool CSplitPageView::OnKey(const Key& key)
{
    // A focused control keeps its keys, so typing a space or erasing a character does not change
    // the row's content.
    if (dynamic_cast<CControl*>(GetFocus()) || key.held.control || key.held.alt) return false;
    CPaneWnd* const pane = GetActivePaneWnd();
    switch (key.code) {
    case VK_BACK: StepContent(-1); return true;
    case VK_SPACE: StepContent(1); return true;
    case VK_PRIOR: TurnPage(-1); return true;
    case VK_NEXT: TurnPage(1); return true;
    // Up and down go to the active pane, not to this page's commands, which would turn the whole
    // page. The comma makes the key count as used whatever the command returns; without a pane it
    // passes on.
    case VK_UP: return pane && (pane->ExecuteCommand(cmd::PreviousSymbol), true);
    case VK_DOWN: return pane && (pane->ExecuteCommand(cmd::NextSymbol), true);
    default: return false;
    }
}

void CSplitPageView::ShowPageMenu(CPaneFrame& frame, CPoint onScreen)
{
    // The frame is activated first because the contents offered here apply to the active pane's
    // row.
    frame.ActivateFrame();
    CMenu menu(IsSpecialPage() ? menu::SpecialSplitPage : menu::SplitPage);
    if (!IsSpecialPage()) {
        CMenu::Item contents{.caption = text::SplitContents, .popup = CMenu()};
        for (const int content : SplitParameters::kContents)
            contents.popup->Append(GetViewName(content), GetContentCommand(content));
        menu.GetItems().insert(menu.GetItems().begin(), std::move(contents));
    }
    if (GetAppSettings().editsSystemPages) menu.Append(text::SystemPageSettings, cmd::SystemPageSettings);
    CMainFrame* const main = GetOwnerFrame(*GetParent());
    CWnd& owner = main ? static_cast<CWnd&>(*main) : *this;
    // Comes after all items have been added, so that the added ones are checked against the owner
    // as well.
    RemoveUseless(menu, owner);
    menu.TrackPopupMenu(onScreen, owner);
}
