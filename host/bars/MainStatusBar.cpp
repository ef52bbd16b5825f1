/*
 * Fills the status bar of a main window with page tabs, a warning, lights for login and quotes,
 * and a clock. Create inserts the panes and then sets their first states, after which ShowState,
 * ShowWarnings and OnTick change them. The tabs mirror captions_, which is keyed by page slot: a
 * tab has no identity but its position there, so changes go to captions_ and ShowTabs writes the
 * texts anew. OnTick also counts down to the next notice about the market data, a count that
 * SetWindowText may shorten.
 */
#include "bars/MainStatusBar.h"

#include "KYSProxy/KYSTypes.h"
#include "RvProxy/RvProxy.h"
#include "base/LoginValues.h"
#include "kyUtil/ServerTime.h"
#include "menus/UsableMenu.h"
#include "resources/commands/Frame.h"
#include "resources/menus/Frame.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Frame.h"
#include "services/KywMgr.h"

namespace
{
constexpr ControlId<CTabCtrl> kTabs{statuspane::Tabs};
constexpr int kLongestCaption = 16; // as eight Chinese characters

// Where the data come from is told again and again, sooner when something else took its place.
constexpr int kNoticePeriod = 300; // seconds
// 300 / 5 = 60 seconds.
constexpr int kNoticeSoon = kNoticePeriod / 5;
constexpr int kNoticeTime = 10'000;

constexpr int kLightOn = 0;
constexpr int kLightOff = 2;
CBitmap GetLight(int light) { return CBitmap(IconId{icon::ConnectionLights.value + light}); }

CString GetServerText()
{
    CString name = GetLoginValue(LoginValue::ServerGroupName);
    if (name.empty()) name = GetLoginValue(LoginValue::ServerGroup);
    const CString connected = CString(text::ConnectionOn) + (RvRTGetPullState() ? "(HTTP)" : "");
    return name.empty() ? connected : Format("[%s%s] %s", CString(text::ServerLabel), name, connected);
}
} // namespace

CMainStatusBar::CMainStatusBar(CFrameMgr& manager) : manager_(manager), secondsToNotice_(kNoticePeriod)
{
    On(kTabs, TCN_SELCHANGE, &CMainStatusBar::OnTabChosen);
}

bool CMainStatusBar::Create(CWnd& frame, int tabCount)
{
    constexpr int kPictures = 4;
    if (!CStatusBar::Create(frame) || !CreateTabs(tabCount)) return false;
    for (int picture = 0; picture < kPictures; ++picture)
        connecting_.emplace_back(IconId{icon::LoggingIn.value + picture});
    InsertPane({.isStretched = true, .hasBorder = false});
    if (!warning_.Create({.parent = this, .style = WS_CHILD})) return false;
    InsertPane({.id = statuspane::Warning, .width = 0, .hasBorder = false, .window = &warning_});
    InsertPane({.id = statuspane::Login, .text = text::LoginLabel});
    InsertPane({.id = statuspane::Quotes, .text = text::QuoteLabel});
    InsertPane({.id = statuspane::Clock});
    // The first states come after the last InsertPane, because the methods that show them use what
    // FindPane returns without a check.
    ShowState(ConnectState::LoggedOut);
    ShowWarnings(manager_.GetNotices().HasSmallWarnings());
    SetClock();
    // Comes last, so that a notification finds all panes in place.
    manager_.RegisterNotifyWnd(*this);
    return true;
}

void CMainStatusBar::OnDestroy()
{
    manager_.UnregisterNotifyWnd(*this);
    CStatusBar::OnDestroy();
}

// --- The tabs

bool CMainStatusBar::CreateTabs(int count)
{
    if (!tabs_.Create(*this, {.kind = ControlKind::TabControl, .id = kTabs.value, .style = {.noTabStop = true}}))
        return false;
    tabs_.HangDown();
    InsertPane({.id = kTabs.value, .toolTip = text::SwitchWindow, .hasBorder = false, .window = &tabs_});
    for (int slot = 0; slot < count; ++slot)
        AddPageTab(slot, {});
    SetMinHeight(tabs_.GetBestSize().cy + 1);
    return true;
}

void CMainStatusBar::AddPageTab(int slot, const CString& caption)
{
    // Only a new slot gets a tab; for a known one this merely changes the caption. Thus there are
    // as many tabs as captions.
    if (captions_.try_emplace(slot).second) tabs_.InsertItem({});
    SetPageTabCaption(slot, caption);
}

void CMainStatusBar::RemovePageTab(int slot)
{
    if (captions_.erase(slot) == 0) return;
    // Whichever slot has gone, the last tab is taken away, since ShowTabs hands the remaining
    // captions out again. If slots 0, 1 and 3 lose 1, the two tabs left show 0 and 3.
    tabs_.DeleteItem(tabs_.GetItemCount() - 1);
    ShowTabs();
}

void CMainStatusBar::SelectPageTab(int slot)
{
    // Slots may have gaps, so the tab is the position in captions_: with slots 0, 2 and 3 in it,
    // slot 3 is tab 2. OnTabChosen goes the opposite way.
    if (HasPageTab(slot)) tabs_.SetCurSel(static_cast<int>(std::distance(captions_.begin(), captions_.find(slot))));
}

void CMainStatusBar::SetPageTabCaption(int slot, const CString& caption)
{
    if (!HasPageTab(slot)) return;
    const CString numbered = Format("%s %d", Trim(CString(text::QuotePage)), slot + 1);
    // Without a caption the page is named by its number, counted from 1, so slot 0 shows 1. A
    // given caption is cut to kLongestCaption.
    captions_[slot] = caption.empty() ? numbered : MbCut(caption, kLongestCaption);
    ShowTabs();
}

void CMainStatusBar::ShowTabs()
{
    int tab = 0;
    for (const auto& [slot, caption] : captions_)
        tabs_.SetItemText(tab++, EscapeMenuText(caption));
    Refresh();
}

void CMainStatusBar::OnTabChosen(int tab)
{
    if (tab < 0 || tab >= std::ssize(captions_)) return;
    const int slot = std::next(captions_.begin(), tab)->first;
    SendMessage(GetOwner()->GetSafeHwnd(), WM_COMMAND({cmd::SwitchWorkspace.first + slot}));
}

// --- States and time

void CMainStatusBar::ShowState(ConnectState state)
{
    // Relies on the order of the states: whatever comes from LoggedIn on counts as logged in.
    const bool isLoggedIn = state >= ConnectState::LoggedIn;
    ShowLight(statuspane::Login, isLoggedIn, isLoggedIn ? text::LoginOn : text::LoginOff);
    if (state != ConnectState::DataConnecting) {
        // Any state but DataConnecting ends the animation before the light is set; a later tick
        // would paint over it.
        animation_.Stop();
        const bool isConnected = state == ConnectState::DataConnected;
        return ShowLight(statuspane::Quotes, isConnected, isConnected ? GetServerText() : CString(text::ConnectionOff));
    }
    constexpr int kPeriod = 200;
    FindPane(statuspane::Quotes)->toolTip = CString(text::ConnectionComing);
    // The state may be reported repeatedly while connecting. A running animation goes on
    // undisturbed, and a new one shows its first picture at once instead of after 200 ms.
    if (animation_.IsRunning()) return;
    animation_.Start(kPeriod);
    ShowNextPicture();
}

void CMainStatusBar::ShowWarnings(bool areRaised)
{
    constexpr int kWidth = 24;
    warning_.Activate(areRaised);
    // The pane stays in the bar and is only made 0 wide, so that FindPane still finds it for the
    // next warning.
    FindPane(statuspane::Warning)->width = areRaised ? kWidth : 0;
    Refresh();
}

void CMainStatusBar::ShowLight(int id, bool isOn, const CString& toolTip)
{
    StatusPane& pane = *FindPane(id);
    pane.picture = GetLight(isOn ? kLightOn : kLightOff);
    pane.isDisabled = !isOn;
    pane.toolTip = toolTip;
    Refresh();
}

void CMainStatusBar::ShowNextPicture()
{
    StatusPane& pane = *FindPane(statuspane::Quotes);
    // picture_ just counts on, and the remainder picks the picture: of four, count 5 shows number
    // 1. Create must have loaded them before, or this would divide by zero.
    pane.picture = connecting_[picture_++ % connecting_.size()];
    pane.isDisabled = false;
    Refresh();
}

// Orders are timed by the server's clock, which this computer's may differ from. That of the market data is the most
// exact one, but stands still when they do.
void CMainStatusBar::SetClock()
{
    const CMgrKys& login = GetServices()->GetMgrKys();
    CTime now = login.GetState() >= ConnectState::LoggedIn ? login.GetServerTime() : CTime::GetCurrentTime();
    // A date of 0 means that no market time has come yet, and the clock chosen above stays. The
    // time is padded to six digits, so 93015 is read as 093015.
    if (manager_.GetConnectionState() == ConnectState::DataConnected && RvGetServerDate() != 0)
        now = ReadServerTime(Format("%08d%06d", RvGetServerDate(), RvGetServerTime()));
    SetPaneText(statuspane::Clock, now.Format("%H:%M:%S"));
    const CString serverTime = Format(
        text::ServerTime, now.GetYear(), now.GetMonth(), now.GetDay(), now.GetHour(), now.GetMinute(), now.GetSecond());
    // Before login the time may be this computer's own, so it is not called the server's.
    FindPane(statuspane::Clock)->toolTip = login.GetState() >= ConnectState::LoggedIn ? serverTime : CString();
}

void CMainStatusBar::OnTick()
{
    SetClock();
    // Counts calls, so the period holds only with one tick a second.
    if (--secondsToNotice_ > 0) return;
    secondsToNotice_ = kNoticePeriod;
    ShowTimedText(text::MarketDataNotice, kNoticeTime);
}

void CMainStatusBar::SetWindowText(const CString& text)
{
    const bool hadNotice = IsTimedTextShown();
    CStatusBar::SetWindowText(text);
    // Only when the new text has really ousted the notice does it return after 60 seconds; while
    // it still shows, the count is left alone.
    if (hadNotice && !IsTimedTextShown()) secondsToNotice_ = kNoticeSoon;
}

// Each light of a line, also those of guests, leads to the states and logs of the connections.
void CMainStatusBar::OnContextMenu(CPoint onScreen)
{
    const StatusPane* const pane = FindPane(ScreenToClient(onScreen));
    if (pane && (pane->id == statuspane::Clock || pane->id == statuspane::Login || pane->id == statuspane::Tabs))
        return;
    // Panes without a picture, and the ground between panes, keep the menu of the base class. For
    // the others an empty menu, with nothing usable in it, is not opened.
    if (!pane || pane->picture.IsEmpty()) return CStatusBar::OnContextMenu(onScreen);
    const CMenu menu = GetUsableMenu(menu::Connections, *GetFrame());
    if (!menu.IsEmpty()) menu.TrackPopupMenu(onScreen, *GetFrame());
}
