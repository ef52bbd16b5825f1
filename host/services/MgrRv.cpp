/*
 * Keeps the market data line open while a login lasts. Connect and Disconnect switch it, Open and
 * Close do the work for one server, and what happens on the line comes back as posted messages to
 * OnPosted, which tells observers, acts and then tells windows. A line that fails or stays bad is
 * moved to another server group or another data mode, always by Close, a change and Open. The flag
 * isOn_ keeps late messages from acting after a logout.
 */
#include "services/MgrRv.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "RvProxy/RvProxy.h"
#include "base/LoginInfo.h"
#include "frame/ConnectionIcon.h"
#include "frame/FrameMgr.h"
#include "resources/Texts.h"
#include "services/LoginService.h"

namespace
{
constexpr int kSecond = 1'000;

CString GetValue(LoginValue value)
{
    CString text;
    KYSGetLoginInfo(value, text);
    return Trim(text);
}

RvDataMode GetHttpMode()
{
    return GetLoginInfo().proxy.httpMethod == HttpMethod::Stream ? RvDataMode::HttpStream : RvDataMode::HttpPull;
}

// What the customer has set up.
RvDataMode GetOwnMode()
{
    switch (GetLoginInfo().dataMode) {
    case DataMode::Push: return RvDataMode::Push;
    case DataMode::Http: return GetHttpMode();
    case DataMode::AutomaticHttp: return RvDataMode::AutomaticHttp;
    }
    return RvDataMode::Push;
}

// Empty for the house market.
CString GetServer(RvDataMode mode)
{
    const RvServerInfo servers = KYSGetRvSInfo();
    // Only pull has a server of its own; without one it shares the push server. That one carries
    // its port: "north" and 1 give "north:1".
    if (mode == RvDataMode::HttpPull && !servers.pull.empty()) return servers.pull;
    return servers.push.empty() ? CString() : Format("%s:%d", servers.push, servers.pushPort);
}

std::set<int> GetOwnExchanges()
{
    // The pushed exchanges win over the general list. "1,3" gives {1, 3}; repeated numbers merge,
    // and parts that give no positive number are dropped.
    CString list = GetValue(LoginValue::PushedExchanges);
    if (list.empty()) list = GetValue(LoginValue::Exchanges);
    std::set<int> exchanges;
    for (const CString& part : Split(list, ","))
        if (const int exchange = ToInt(part); exchange > 0) exchanges.insert(exchange);
    return exchanges;
}
} // namespace

CMgrRv::CMgrRv(const CLoginService& login) : CServiceMgr("MgrRv"), login_(login) { On(WM_RVPOSTED, &CMgrRv::OnPosted); }

// --- Its life

bool CMgrRv::InitPos(CWnd& frameManager) { return CServiceMgr::InitPos(frameManager) && RvSInit(GetSafeHwnd()); }

void CMgrRv::TermPre()
{
    // The line is closed first, while the library can still take exchanges back.
    Disconnect();
    RvSFini();
}

void CMgrRv::TermPos() { RvFini(); }

void CMgrRv::Connect()
{
    // A second call while the line is on changes nothing, so the counters below start afresh just
    // once for each login.
    if (std::exchange(isOn_, true)) return;
    awaitsQuotesSince_ = GetTickCount();
    hasConnected_ = false;
    groupsTried_ = 0;
    mode_ = GetOwnMode();
    // The rights that came with the login are handed over before the line opens.
    RvSetAuth(GetValue(LoginValue::RealTimeKey),
              GetValue(LoginValue::Exchanges),
              GetValue(LoginValue::News),
              GetValue(LoginValue::Applications));
    Open();
}

// Nothing is shown: whoever ends the login shows that.
void CMgrRv::Disconnect()
{
    if (!std::exchange(isOn_, false)) return;
    loginDelay_.Stop();
    Close();
    // Set without telling the frames. The next Open then finds a different state, so its
    // DataConnecting is shown.
    state_ = ConnectState::DataLost;
}

void CMgrRv::Open()
{
    const CString server = GetServer(mode_);
    MainLog.Info("Market data from %s, mode %d", server.empty() ? "the house" : server, static_cast<int>(mode_));
    if (!RvRTConnect({.server = server, .dataMode = static_cast<int>(mode_)})) {
        MainLog.Error("There is no market data");
        return;
    }
    // Each new line gets a fresh health record, so errors of the server before do not count
    // against it.
    health_.Begin(GetTickCount());
    clock_.Start(kSecond);
    ShowState(ConnectState::DataConnecting);
}

void CMgrRv::Close()
{
    clock_.Stop();
    // Exchanges are taken back before the line goes. The empty set also makes OnConnected add them
    // anew on the next line.
    SetExchanges({});
    RvRTDisconnect();
}

void CMgrRv::SetExchanges(std::set<int> exchanges)
{
    // Only the difference reaches the library: from {1, 3} to {3, 5} it removes 1, adds 5 and
    // leaves 3 running.
    for (const int old : exchanges_)
        if (!exchanges.contains(old)) RvRemoveExchange(old);
    for (const int exchange : exchanges)
        if (!exchanges_.contains(exchange)) RvAddExchange(exchange);
    exchanges_ = std::move(exchanges);
}

void CMgrRv::ShowState(ConnectState state)
{
    // The new state is kept even if there is no frame to show it, and a repeated one adds no line
    // to the log.
    if (std::exchange(state_, state) == state) return;
    CFrameMgr* const frames = GetFrameMgr();
    if (!frames) return;
    frames->SetConnectionState(state);
    frames->AddCommLog(Connection::Quotes, GetConnectionStateText(state));
}

// --- What the library tells

void CMgrRv::OnPosted(RvCode, int id)
{
    // The message carries only an id, by which the notice itself is fetched.
    const RvNotify notify = RvGetNotify(id);
    if (notify.code == RvCode::Invalid) return; // thrown away since it was posted
    for (IRvObserver* const observer : observers_)
        observer->OnNotify(notify);
    // Observers have heard of this order, but windows do not get it.
    if (notify.code == RvCode::Relogin) return OnLoginOrder(notify);
    if (notify.code == RvCode::SystemStatus) OnStatus(notify);
    if (notify.code == RvCode::DiffSession) OnLoggedInElsewhere();
    windows_.Send(WM_RVNOTIFY(notify));
    // Logged for the first quote after Connect only, as the exchange sets the start to 0, which
    // means that nothing is awaited.
    if (notify.code == RvCode::SymbolTick && awaitsQuotesSince_ != 0)
        MainLog.Info("First quotes\t\tTimeCost: %d", GetTickCount() - std::exchange(awaitsQuotesSince_, 0));
}

// A status may still be on its way when the customer logs out.
void CMgrRv::OnStatus(const RvNotify& notify)
{
    if (!isOn_) return;
    switch (notify.GetStatus()) {
    case RvStatus::PushConnected:
    case RvStatus::PullConnected:
    case RvStatus::StreamConnected: return OnConnected();
    case RvStatus::PushLost:
    case RvStatus::PullLost:
    // A lost line is only counted here; the move to another server comes from CheckHealth, once
    // the losses are too many or last too long.
    case RvStatus::StreamLost: health_.OnError(GetTickCount()); return ShowState(ConnectState::DataConnecting);
    case RvStatus::PushFailed:
    case RvStatus::StreamFailed: return OnFailed();
    case RvStatus::UseOtherServer: return OnServerOrder(CString(notify.GetServerGroup()));
    case RvStatus::NoResponse:
        if (CFrameMgr* const frames = GetFrameMgr()) frames->AddCommLog(Connection::Quotes, text::QuoteServerSilent);
        return;
    }
}

void CMgrRv::OnConnected()
{
    hasConnected_ = true;
    // The next trouble may go through the server groups from the start again.
    groupsTried_ = 0;
    health_.OnConnected();
    SetExchanges(GetOwnExchanges());
    ShowState(ConnectState::DataConnected);
}

// Where nothing was ever pushed, a firewall may be in the way, which lets web requests through.
void CMgrRv::OnFailed()
{
    health_.OnFailed(GetTickCount());
    ShowState(ConnectState::DataConnecting);
    // Only Push is left here, and for a mode that is not Push, so a second failure does not lead
    // back.
    if (hasConnected_ || mode_ != RvDataMode::Push) return;
    Close();
    mode_ = GetHttpMode();
    Open();
}

void CMgrRv::OnLoggedInElsewhere()
{
    // Posted rather than called, so Disconnect does not run in the middle of this notice.
    if (isOn_) PostMessage(login_.GetSafeHwnd(), WM_LOGINEVENT(LoginEvent::LoggedInElsewhere));
}

// All customers get this order at once, and come back spread over a minute.
void CMgrRv::OnLoginOrder(const RvNotify& notify)
{
    constexpr int kMinute = 60'000;
    const CString order = CString(notify.GetText(0)) + "-" + CString(notify.GetText(9));
    // An order that is older than the present login has been met already. The times are compared
    // as text, which needs both in the same form. A running delay is not started again.
    if (!isOn_ || loginDelay_.IsRunning() || GetValue(LoginValue::ServerTime) > order) return;
    // The machine's running time picks the moment: 125,000 ms leaves a delay of 5,000 ms, logged
    // as 5 s.
    const int delay = static_cast<int>(GetTickCount() % kMinute);
    MainLog.Info("The data server wants a new login, which follows in %d s", delay / kSecond);
    loginDelay_.StartOnce(delay);
}

void CMgrRv::LoginAgain() { PostMessage(login_.GetSafeHwnd(), WM_LOGINEVENT(LoginEvent::KeyRefused)); }

// --- Another server

void CMgrRv::CheckHealth()
{
    if (mode_ != RvDataMode::AutomaticHttp && health_.IsBad(GetTickCount())) UseNextServer();
}

// After the last server group the data comes another way.
void CMgrRv::UseNextServer()
{
    // With "1;2" the first call moves to the next group, as 0 + 1 < 2, and counts it. The second
    // finds 1 + 1 = 2, starts the count again and changes the mode instead: pull becomes push, any
    // other mode becomes pull.
    const auto groups = std::ssize(Split(GetValue(LoginValue::ServerGroups), ";"));
    if (groupsTried_ + 1 < groups) return UseServerGroup({});
    groupsTried_ = 0;
    Close();
    mode_ = mode_ == RvDataMode::HttpPull ? RvDataMode::Push : RvDataMode::HttpPull;
    Open();
}

void CMgrRv::OnServerOrder(const CString& group)
{
    if (group.empty() || group == "0") UseNextServer();
    else UseServerGroup(group);
}

// Without a name it is the next one.
void CMgrRv::UseServerGroup(const CString& group)
{
    // An unknown group leaves the present line as it is.
    if (!KYSServerGroupNext(group)) {
        MainLog.Warn("There is no server group %s", group);
        return;
    }
    ++groupsTried_;
    Close();
    // Until something has connected, a new group is tried in the customer's own mode first; after
    // that the mode that worked is kept.
    if (!hasConnected_) mode_ = GetOwnMode();
    Open();
}
