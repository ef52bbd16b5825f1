/*
 * Runs the small quote window of the mini mode, its menu and its settings. ShowMini creates the
 * window at first need and loads its place and fading; HideMini saves them and hides the popup as
 * well. A symbol chosen in the page opens the popup beside this window. Changes of mode go through
 * CMiniMode, which this window asks for whenever it needs it, and which also keeps the hot keys
 * that the menu ticks and sets.
 */
#include "settings/mini/MiniZelkApp.h"

#include "base/UserFolders.h"
#include "panes/PaneMessages.h"
#include "program/FrameMgr.h"
#include "resources/dialogs/Settings.h"
#include "resources/pictures/QuickTrade.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Settings.h"
#include "ui/Menu.h"
#include "ui/Screen.h"

namespace
{
const RuntimeClass<CMiniZelkApp> record;

// Of its own menu.
constexpr CommandId kMenu{25540}, kNormal{25541}, kHidden{25542};
// The sizes must fit what the menu appends: five commands for kFadingLevels and twelve for each
// set of keys, F1 to F12.
constexpr CommandRange kFading{25543, 25547}, kMiniKeys{25550, 25561}, kHideKeys{25562, 25573};

constexpr int kFadingLevels[] = {0, 2, 5, 7, 9};
constexpr const char* kPlace[] = {"Left", "Top", "Right", "Bottom"};
// In the order of kPlace, so that one index gives both a side's setting and its member.
constexpr int CRect::*kSides[] = {&CRect::left, &CRect::top, &CRect::right, &CRect::bottom};

CMiniMode& GetMode() { return *GetFrameMgr()->FindPart<CMiniMode>(); }

CString GetKeyText(int key) { return Format(text::ControlFunctionKey, key - VK_F1 + 1); }

void AddKeys(CMenu& menu, TextId caption, CommandRange commands)
{
    CMenu& keys = menu.AppendPopup(caption);
    for (int place = 0; place <= commands.last - commands.first; ++place)
        keys.Append(GetKeyText(VK_F1 + place), {commands.first + place});
}
} // namespace

CMiniZelkApp::CMiniZelkApp() : CMiniWindow(dialog::MiniQuotes::Id, "MINIMODE", "")
{
    using Me = CMiniZelkApp;
    On(WM_SETSYMBOL, &Me::OnSetSymbol);
    // The caption button opens the same menu as a right click, at the lower right corner of the
    // caption.
    On(kMenu, [this] { OnContextMenu(ClientToScreen({GetCaptionRect().right, GetCaptionRect().bottom})); });
    On(kNormal, [] { GetMode().SetMiniModeState(MiniState::Normal); });
    On(kHidden, [] { GetMode().Hide(); });
    On(kFading, &Me::ChooseFading).Checked(&Me::HasFading);
    On(kMiniKeys, &Me::ChooseMiniKey).Checked(&Me::HasMiniKey);
    On(kHideKeys, &Me::ChooseHideKey).Checked(&Me::HasHideKey);
}

CMiniZelkApp::~CMiniZelkApp() { CloseMini(); }

bool CMiniZelkApp::OnInitDialog()
{
    CMiniWindow::OnInitDialog();
    AddCaptionButton(kMenu, CBitmap(bitmap::QuickSettings), text::MiniMenu);
    lineDown_.Create(*this);
    return true;
}

void CMiniZelkApp::OnSize(CSize size)
{
    CMiniWindow::OnSize(size);
    // Sizes that come before OnInitDialog find no notice to place.
    if (lineDown_.GetSafeHwnd()) lineDown_.Place(GetContentRect());
}

void CMiniZelkApp::ShowStandstill(const CString& reason)
{
    if (!lineDown_.GetSafeHwnd()) return;
    lineDown_.Place(GetContentRect());
    lineDown_.SetReason(reason);
}

bool CMiniZelkApp::ShowMini(CWnd& owner)
{
    SetOwner(&owner);
    if (!GetSafeHwnd()) {
        if (!CreateModeless()) return false;
        // Read once per created window; when it is shown again it stands where it was hidden.
        LoadSettings();
    }
    ShowWindow(true);
    SetForegroundWindow();
    return true;
}

void CMiniZelkApp::HideMini()
{
    // A window that is already hidden has saved its settings, and one not created has no place to
    // save.
    if (!GetSafeHwnd() || !IsWindowVisible()) return;
    SaveSettings();
    popup_.ShowWindow(false);
    ShowWindow(false);
}

void CMiniZelkApp::CloseMini()
{
    popup_.DestroyWindow();
    DestroyWindow();
}

void CMiniZelkApp::OnCancel() { GetMode().SetMiniModeState(MiniState::Normal); }

// At first it stands in the corner where notices come up.
void CMiniZelkApp::LoadSettings()
{
    const CSettingsKey settings = GetUserSettings("MiniMode");
    const CRect room = GetMonitors().front().workArea;
    const CSize size = GetWindowRect().Size();
    CRect place{room.right - size.cx, room.bottom - size.cy, room.right, room.bottom};
    // A side without a saved value keeps its default, so with nothing saved the window fills the
    // lower right corner of the first monitor's work area.
    for (int side = 0; side < 4; ++side)
        place.*kSides[side] = settings.GetInt(kPlace[side], place.*kSides[side]);
    const CRect monitor = MonitorFromRect(place).workArea;
    // A saved place is dropped when it has no width or no longer meets a monitor, as after a
    // screen was taken away.
    if (place.Width() > 0 && !Intersect(place, monitor).IsEmpty()) MoveWindow(place);
    MoveOntoScreen(*this);
    // The setting is a place in kFadingLevels, not a level: the default 2 means level 5, shown as
    // 50% in the menu.
    ChooseFading(settings.GetInt("Fading", 2));
}

void CMiniZelkApp::SaveSettings() const
{
    CSettingsKey settings = GetUserSettings("MiniMode");
    const CRect place = GetWindowRect();
    for (int side = 0; side < 4; ++side)
        settings.Set(kPlace[side], place.*kSides[side]);
    settings.Set("Fading", fading_);
}

bool CMiniZelkApp::OnSetSymbol(const CString& symbol)
{
    const CPaneWnd* const quotes = GetPage().GetPlace()->GetCurrentPaneWnd();
    // The list goes along so that the popup can later open the symbol's page with it; without a
    // current pane it is empty.
    popup_.Show(*this, symbol, quotes ? quotes->GetListText() : CString());
    return true;
}

// --- Its menu

void CMiniZelkApp::OnContextMenu(CPoint onScreen)
{
    CMenu menu;
    menu.Append(text::NormalMode, kNormal);
    menu.Append(text::HiddenMode, kHidden);
    menu.AppendSeparator();
    CMenu& fading = menu.AppendPopup(text::MiniFading);
    // Each command's distance from the first of its range is the place that ChooseFading receives.
    for (int place = 0; place < std::ssize(kFadingLevels); ++place)
        fading.Append(Format("%d%%", kFadingLevels[place] * 10), {kFading.first + place});
    AddKeys(menu, text::MiniKey, kMiniKeys);
    AddKeys(menu, text::HiddenKey, kHideKeys);
    menu.TrackPopupMenu(onScreen, *this);
}

void CMiniZelkApp::ChooseFading(int place)
{
    // Also called with a saved number, which may lie outside: 7 becomes 4, the last place.
    fading_ = std::clamp(place, 0, static_cast<int>(std::ssize(kFadingLevels)) - 1);
    popup_.SetFadeLevel(kFadingLevels[fading_]);
}

// One key can't do both.
void CMiniZelkApp::ChooseKey(MiniHotKey which, int place)
{
    const MiniHotKey other = which == MiniHotKey::Mini ? MiniHotKey::Hidden : MiniHotKey::Mini;
    // A key that the other action holds is ignored, and both keep what they had.
    if (GetMode().GetMiniHotKey(other) != VK_F1 + place) GetMode().SetMiniHotKey(which, VK_F1 + place);
}

bool CMiniZelkApp::HasKey(MiniHotKey which, int place) const { return GetMode().GetMiniHotKey(which) == VK_F1 + place; }
