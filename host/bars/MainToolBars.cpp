/*
 * Creates the eight bars, fills them with commands and decides which are up. Three states settle
 * the view: the login, the full-screen mode and the plain mode. A change of one of them runs
 * SaveState, sets the new value and then calls Arrange, so the customer's arrangement is stored
 * before it is taken apart. Create has to come first. Rebuild fills the fixed bars, and Show then
 * loads the two custom ones and lays the stored arrangement over the defaults. A chosen symbol
 * list travels from the choosers on the bars to the page.
 */
#include "bars/MainToolBars.h"

#include "RvProxy/Notify.h"
#include "bars/BarCommands.h"
#include "bars/CustomizeToolBarSheet.h"
#include "bars/KYToolBar.h"
#include "bars/MainStatusBar.h"
#include "frame/ActivePane.h"
#include "frame/MainFrame.h"
#include "kyUtil/DialogGuard.h"
#include "menus/MainMenus.h"
#include "pages/ChildViewWnd.h"
#include "panes/PaneKinds.h"
#include "panes/PaneMessages.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/menus/Bars.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Services.h"
#include "ui/MessageBox.h"

namespace
{
using Bar = CMainToolBars::Bar;

constexpr const char* kBarState = "BarState";

// A row without a toggle gets no show-or-hide command from the constructor's loop: the easy menu
// has commands of its own, and the full-screen bar follows SetFullScreen.
struct BarRow {
    Bar bar;
    ToolBarId id; // of its title too; a custom bar has no buttons under it
    CommandId toggle{0};
    bool isShownAtFirst = false;
};

// Each value of Bar needs a row here, because the constructor fills bars_ from these rows and
// GetBar would dereference a null pointer for one left out. Create adds the bars to the frame in
// this order.
constexpr BarRow kBars[] = {
    {.bar = Bar::FullScreen, .id = toolbar::FullScreen},
    {.bar = Bar::EasyMenu, .id = toolbar::EasyMenu},
    {.bar = Bar::Standard, .id = toolbar::Standard, .toggle = cmd::ShowStandardBar, .isShownAtFirst = true},
    {.bar = Bar::Edit, .id = toolbar::Edit, .toggle = cmd::ShowEditBar, .isShownAtFirst = true},
    {.bar = Bar::Analysis, .id = toolbar::Analysis, .toggle = cmd::ShowAnalysisBar, .isShownAtFirst = true},
    {.bar = Bar::CommonPages, .id = toolbar::CommonPages, .toggle = cmd::ShowCommonPagesBar},
    {.bar = Bar::Custom1, .id = {text::CustomBar1.value}, .toggle = cmd::ShowCustomBar1, .isShownAtFirst = true},
    {.bar = Bar::Custom2, .id = {text::CustomBar2.value}, .toggle = cmd::ShowCustomBar2, .isShownAtFirst = true},
};

constexpr Bar kCustomBars[kCustomBarCount] = {Bar::Custom1, Bar::Custom2};

bool IsCustom(Bar bar) { return std::ranges::count(kCustomBars, bar) > 0; }

// Cuts the access key off a title. The added "(&" makes sure that Find meets one: "Edit(&E)" and
// "Edit" both give position 4 and so "Edit".
CString GetTitle(const BarRow& row)
{
    const CString title = LoadString(row.id.value);
    return Left(title, Find(title + "(&", "(&"));
}
} // namespace

CMainToolBars::CMainToolBars(CMainFrame& frame) : frame_(frame)
{
    for (const BarRow& row : kBars) {
        const Bar bar = row.bar;
        // The slot is the value of the enumerator, not the place in kBars: Standard has the third
        // row but slot 0.
        bars_[static_cast<std::size_t>(bar)] =
            bar == Bar::FullScreen ? std::make_unique<CFullScreenToolBar>(frame) : std::make_unique<CKYToolBar>(frame);
        if (!row.toggle.value) continue;
        // A custom bar without commands keeps its entry grey, and the tick needs commands as well
        // as a visible bar.
        On(row.toggle, [this, bar] {
            ToggleBar(bar);
        }).When([this, bar] {
              return AreCustomers() && !(IsCustom(bar) && !GetBar(bar).HasCommands());
          }).Checked([this, bar] { return IsBarShown(bar) && GetBar(bar).HasCommands(); });
    }
    using Me = CMainToolBars;
    On(cmd::ToggleStandardBar, [this] { ToggleBar(Bar::Standard); }).When(&Me::AreCustomers);
    On(cmd::ShowMenuBar, [this] { UseEasyMenu(false); }).When(&Me::AreCustomers).Checked([this] {
        return !IsBarShown(Bar::EasyMenu);
    });
    On(cmd::ShowEasyMenu, [this] { UseEasyMenu(true); }).When(&Me::AreCustomers).Checked([this] {
        return IsBarShown(Bar::EasyMenu);
    });
    // Works in both directions, asking for whichever of the two menus is not up.
    On(cmd::ShowEasyBar, [this] { UseEasyMenu(!IsBarShown(Bar::EasyMenu)); }).When(&Me::AreCustomers).Checked([this] {
        return IsBarShown(Bar::EasyMenu);
    });
    On(cmd::CustomizeBars, &Me::Customize).When(&Me::AreCustomers);
    On(cmd::ApplySymbolList, &Me::ApplySymbolList);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_KYSNEWS, &Me::OnKysNotify);
    // The active pane is asked first; without one these are grey.
    for (const CommandId ofPane : {cmd::PaneContent, cmd::DataFrequency, cmd::Arrangement})
        OnUpdate(ofPane).When([] { return false; });
    OnUpdate(CommandRange{cmd::SymbolCategory.value, cmd::ApplySymbolList.value}).When([] { return false; });
}

// Defined here, where CKYToolBar is complete; the header only declares it, and the pointers in
// bars_ need its destructor.
CMainToolBars::~CMainToolBars() = default;

// Gives up with false at the first bar that cannot be created. Each one is hidden as soon as it is
// added; Arrange brings up the right ones later.
bool CMainToolBars::Create()
{
    const CFrameWnd::LayoutPause pause(frame_);
    for (const BarRow& row : kBars) {
        CKYToolBar& bar = GetBar(row.bar);
        if (!bar.Create(frame_, row.id.value, GetTitle(row))) return false;
        frame_.AddBar(bar, CControlBar::Side::Top);
        ShowBar(row.bar, false);
    }
    // These two stand in for the menu bar.
    GetBar(Bar::FullScreen).EnableDocking({});
    GetBar(Bar::EasyMenu).EnableDocking({});
    return true;
}

// --- What stands on them

void CMainToolBars::Rebuild()
{
    std::vector<CString> topMenus;
    for (const CMenu::Item& menu : frame_.GetMenus().GetTopMenus())
        topMenus.push_back(menu.caption);
    // Menus also change with the market's groups, and the customer may be typing in a box just then.
    if (std::exchange(topMenus_, topMenus) == topMenus && areShown_) return;

    const CFrameWnd::LayoutPause pause(frame_);
    // While the bars are up, a refill keeps what was found usable before. While they are down the
    // findings go, so that the rights of one customer do not carry over to the next.
    if (!areShown_) usable_.clear();
    for (const BarRow& row : kBars) {
        if (!IsCustom(row.bar)) GetBar(row.bar).SetCommands(row.id);
    }
}

// Remembers a yes but not a no: a command without a handler now is asked about again next time,
// while one found usable stays so until Rebuild clears the set.
bool CMainToolBars::IsUsable(CommandId command)
{
    if (!usable_.contains(command.value) && CanBeUsed(command)) usable_.insert(command.value);
    return usable_.contains(command.value);
}

// A button with a popup menu counts if that menu has entries. Boxes and groups are judged by the
// command that carries out their choice, so SymbolBox is usable once ChangeSymbol is. These cases
// go back through IsUsable, which remembers the underlying command too.
bool CMainToolBars::CanBeUsed(CommandId command)
{
    const ButtonMenu* const button = FindButtonMenu(command);
    if (button && button->kind == BarItem::Kind::Popup) return !GetButtonMenu(*button, frame_).IsEmpty();
    switch (command.value) {
    case 0: return false;
    case cmd::SymbolEntryGroup.value:
    case cmd::SymbolBox.value: return IsUsable(cmd::ChangeSymbol);
    case cmd::SymbolListGroup.value:
    case cmd::SymbolCategory.value:
    case cmd::SymbolList.value: return IsUsable(cmd::ApplySymbolList);
    case cmd::PaneContentGroup.value:
    case cmd::PaneContent.value:
        return std::ranges::any_of(GetOfferedPaneKinds(),
                                   [this](int kind) { return IsUsable(GetPaneKindCommand(kind)); });
    default: return frame_.GetCommandFace(command).isHandled;
    }
}

// The toggle of a fixed bar counts as unhandled when none of the bar's commands is usable. Custom
// bars are passed over here; the condition set in the constructor greys theirs.
CommandFace CMainToolBars::GetCommandFace(CommandId id)
{
    for (const BarRow& row : kBars) {
        if (row.toggle.value != id.value || IsCustom(row.bar)) continue;
        const auto isUsable = [this](int command) { return IsUsable({command}); };
        // The rows without a toggle hold 0 and so match an id of 0, which is answered here before
        // their commands are looked up.
        if (!id.value || std::ranges::none_of(GetBarCommands(row.id), isUsable)) return {};
    }
    return CCmdTarget::GetCommandFace(id);
}

// --- Which are shown

void CMainToolBars::Show(bool show)
{
    if (show == areShown_) return;
    // Has to come before the flag changes, since SaveState goes by the old state: on the way down
    // it stores the bars as they stand, on the way up it stores nothing.
    SaveState();
    areShown_ = show;
    for (int index = 0; show && index < kCustomBarCount; ++index)
        LoadCustomBar(index);
    Arrange();
}

void CMainToolBars::SetFullScreen(FullScreen mode)
{
    if (mode == fullScreen_) return;
    // Stores the arrangement when the mode leaves No. Between WithBar and Alone, or on the way
    // back, nothing is written.
    SaveState();
    fullScreen_ = mode;
    Arrange();
}

void CMainToolBars::SetPlain(bool plain)
{
    if (plain == isPlain_) return;
    SaveState();
    isPlain_ = plain;
    Arrange();
}

// Starts from nothing: hides the bars, then shows what the three states allow. Without a login, in
// a full screen or in plain mode it stops after the menu bar, the status bar and the full-screen
// bar.
void CMainToolBars::Arrange()
{
    const CFrameWnd::LayoutPause pause(frame_);
    for (const BarRow& row : kBars)
        ShowBar(row.bar, false);
    for (CControlBar* const bar : frame_.GetBars()) // those of guests come and go with them
        if (dynamic_cast<CToolBar*>(bar) && bar != &frame_.GetMenus().GetBar()) frame_.ShowControlBar(*bar, false);
    ShowBar(Bar::FullScreen, areShown_ && fullScreen_ == FullScreen::WithBar);
    frame_.ShowControlBar(frame_.GetMenus().GetBar(), fullScreen_ == FullScreen::No);
    frame_.ShowControlBar(frame_.GetStatusBar(), fullScreen_ == FullScreen::No);
    if (!AreCustomers()) return;

    // The defaults come first and the stored arrangement is laid over them; the other way round
    // they would undo his choice.
    for (const BarRow& row : kBars)
        ShowBar(row.bar, row.isShownAtFirst);
    frame_.SetBarState(frame_.GetRegConfig().GetText(kBarState));
    // Whatever was stored, he has one of the two menus.
    frame_.ShowControlBar(frame_.GetMenus().GetBar(), !IsBarShown(Bar::EasyMenu));
    // SetBarState may have changed bars without going through ShowBar, which would have updated
    // their commands.
    for (const auto& bar : bars_)
        bar->UpdateCommands();
}

// Outside the customer's own view the bars are hidden by Arrange, and storing that would lose his
// arrangement.
void CMainToolBars::SaveState() const
{
    if (AreCustomers()) CSettingsKey(frame_.GetRegConfig()).Set(kBarState, frame_.GetBarState());
}

void CMainToolBars::ShowBar(Bar bar, bool show)
{
    frame_.ShowControlBar(GetBar(bar), show);
    GetBar(bar).UpdateCommands();
}

bool CMainToolBars::IsBarShown(Bar bar) const { return GetBar(bar).IsShown(); }

void CMainToolBars::ToggleBar(Bar bar)
{
    ShowBar(bar, !IsBarShown(bar));
    SaveState();
}

// Switches both menus together, so that one of them is up and the other is not.
void CMainToolBars::UseEasyMenu(bool use)
{
    const CFrameWnd::LayoutPause pause(frame_);
    frame_.ShowControlBar(frame_.GetMenus().GetBar(), !use);
    ShowBar(Bar::EasyMenu, use);
    SaveState();
}

// --- Symbol lists

void CMainToolBars::ShareListChoice(const CListSelector& source)
{
    for (const auto& bar : bars_)
        bar->GetGroupChooser().SelectAs(source);
}

// All boxes that are shown have the same choice.
void CMainToolBars::ApplySymbolList()
{
    // The first visible bar with a selection decides, and the loop ends there. If the page does
    // not take the list, the choosers on all bars give up the choice. Without such a bar nothing
    // happens.
    for (const auto& bar : bars_) {
        const std::optional<CListID> list = bar->GetGroupChooser().GetPicker().GetSelection();
        if (!list || !bar->IsShown()) continue;
        if (!frame_.GetSymbolInput().SetListOnPage(*list))
            for (const auto& each : bars_)
                each->GetGroupChooser().GiveUp();
        return;
    }
}

void CMainToolBars::ReloadLists()
{
    for (const auto& bar : bars_)
        bar->GetGroupChooser().Reload();
}

int CMainToolBars::OnRvNotify(const RvNotify& notify)
{
    if (notify.code == RvCode::GroupTypeChange || notify.code == RvCode::GroupChange) ReloadLists();
    return 0;
}

// --- The customer's own two

void CMainToolBars::LoadCustomBar(int index)
{
    // Fills the bar without showing it; that is left to Arrange after a login and to Customize
    // after a change.
    const CustomBar custom = CustomBar::Load(frame_.GetRegConfig(), index);
    CKYToolBar& bar = GetBar(kCustomBars[index]);
    bar.SetTexts(custom.texts);
    bar.SetCommands(custom.commands);
    // A window without buttons would be left floating.
    if (!bar.HasCommands() && bar.GetSide() == CControlBar::Side::Floating) frame_.DockBar(bar, CControlBar::Side::Top);
}

// Offers the usable commands and, in any case, the entry 0. The sheet works on copies of the two
// stored bars, so leaving it without Ok changes nothing.
void CMainToolBars::Customize()
{
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    std::vector<int> offered;
    for (const CommandId command : GetCustomizableCommandIds()) {
        if (!command.value || IsUsable(command)) offered.push_back(command.value);
    }
    const CSettingsKey settings = frame_.GetRegConfig();
    CCustomizeToolBarSheet sheet(&frame_, offered, {CustomBar::Load(settings, 0), CustomBar::Load(settings, 1)});
    if (sheet.DoModal() != DialogResult::Ok) return;

    for (int index = 0; index < kCustomBarCount; ++index) {
        // Compared with what is stored, so an untouched bar is neither written nor brought up.
        if (sheet.GetBar(index) == CustomBar::Load(settings, index)) continue;
        // A failure ends the method here: a bar that comes after this one is not tried.
        if (!sheet.GetBar(index).Save(settings, index)) {
            ShowMessage(&frame_, Format(text::NotSaved, CString(text::CustomizeBars)), MB_OK | MB_ICONEXCLAMATION);
            return;
        }
        if (!AreCustomers()) continue; // he was logged out meanwhile
        LoadCustomBar(index);
        // A changed bar comes up even if it was hidden before, and SaveState below records that.
        ShowBar(kCustomBars[index], true);
    }
    SaveState();
}
