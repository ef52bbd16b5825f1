#include "frame/MainStatusBar.h"

#include "KYSProxy/KYSProxy.h"
#include "frame/UsableMenu.h"
#include "resources/Menus.h"
#include "resources/Pictures.h"
#include "resources/Texts.h"

namespace
{
constexpr int kLogin = 5075;
constexpr int kQuotes = 5065;
constexpr int kClock = 5066;

// Where the data come from is told again and again, sooner when something else took its place.
constexpr int kNoticePeriod = 300; // seconds
constexpr int kNoticeSoon = kNoticePeriod / 5;
constexpr int kNoticeTime = 10'000;

constexpr int kLightOn = 0;
constexpr int kLightOff = 2;
CBitmap GetLight(int light) { return CBitmap(IconId{icon::ConnectionLights.value + light}); }

CString GetServerText()
{
    CString name;
    if (!KYSGetLoginInfo(LoginValue::ServerGroupName, name) || name.empty())
        KYSGetLoginInfo(LoginValue::ServerGroup, name);
    const CString connected(text::ConnectionOn);
    return name.empty() ? connected : Format("[%s%s] %s", CString(text::ServerLabel), name, connected);
}
} // namespace

CMainStatusBar::CMainStatusBar() : secondsToNotice_(kNoticePeriod) {}

bool CMainStatusBar::Create(CWnd& frame)
{
    constexpr int kPictures = 4;
    if (!CStatusBar::Create(frame)) return false;
    for (int picture = 0; picture < kPictures; ++picture)
        connecting_.emplace_back(IconId{icon::LoggingIn.value + picture});
    InsertPane({.isStretched = true, .hasBorder = false});
    InsertPane({.id = kLogin, .text = text::LoginLabel});
    InsertPane({.id = kQuotes, .text = text::QuoteLabel});
    InsertPane({.id = kClock});
    ShowState(ConnectState::LoggedOut);
    OnTick();
    return true;
}

void CMainStatusBar::ShowState(ConnectState state)
{
    const bool isLoggedIn = state >= ConnectState::LoggedIn;
    ShowLight(kLogin, isLoggedIn, isLoggedIn ? text::LoginOn : text::LoginOff);
    if (state != ConnectState::DataConnecting) {
        animation_.Stop();
        const bool isConnected = state == ConnectState::DataConnected;
        return ShowLight(kQuotes, isConnected, isConnected ? GetServerText() : CString(text::ConnectionOff));
    }
    constexpr int kPeriod = 200;
    FindPane(kQuotes)->toolTip = CString(text::ConnectionComing);
    if (animation_.IsRunning()) return;
    animation_.Start(kPeriod);
    ShowNextPicture();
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
    StatusPane& pane = *FindPane(kQuotes);
    pane.picture = connecting_[picture_++ % connecting_.size()];
    pane.isDisabled = false;
    Refresh();
}

void CMainStatusBar::OnTick()
{
    SetPaneText(kClock, CTime::GetCurrentTime().Format("%H:%M:%S"));
    if (--secondsToNotice_ > 0) return;
    secondsToNotice_ = kNoticePeriod;
    ShowTimedText(text::MarketDataNotice, kNoticeTime);
}

void CMainStatusBar::SetWindowText(const CString& text)
{
    const bool hadNotice = IsTimedTextShown();
    CStatusBar::SetWindowText(text);
    if (hadNotice && !IsTimedTextShown()) secondsToNotice_ = kNoticeSoon;
}

void CMainStatusBar::OnContextMenu(CPoint onScreen)
{
    const StatusPane* const pane = FindPane(ScreenToClient(onScreen));
    if (!pane || pane->id != kQuotes) return CStatusBar::OnContextMenu(onScreen);
    const CMenu menu = GetUsableMenu(menu::Connections, *GetFrame());
    if (!menu.IsEmpty()) menu.TrackPopupMenu(onScreen, *GetFrame());
}
