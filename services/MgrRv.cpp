#include "services/MgrRv.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "RvProxy/Market.h"
#include "base/LoginInfo.h"
#include "base/LoginValues.h"
#include "kyUtil/ServerTime.h"
#include "resources/texts/Login.h"
#include "resources/texts/Notices.h"
#include "services/Front.h"
#include "services/LineOptions.h"
#include "services/MgrKys.h"
#include "services/ServerGroupChange.h"

#include <chrono>

namespace
{
constexpr int kSecond = 1'000;

RvDataMode GetHttpMode()
{
    return GetLoginInfo().proxy.httpMethod == HttpMethod::Stream ? RvDataMode::HttpStream : RvDataMode::HttpPull;
}

// While the machine sleeps, no line can mend itself.
std::int64_t GetAwakeTime()
{
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
}

// What the customer has set up.
RvDataMode GetOwnMode()
{
    switch (GetLoginInfo().proxy.GetDataMode()) {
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
    if (mode == RvDataMode::HttpPull && !servers.pull.empty()) return servers.pull;
    return servers.push.empty() ? CString() : Format("%s:%d", servers.push, servers.pushPort);
}

std::set<int> GetOwnExchanges()
{
    CString list = GetLoginValue(LoginValue::PushedExchanges);
    if (list.empty()) list = GetLoginValue(LoginValue::Exchanges);
    std::set<int> exchanges;
    for (const CString& part : Split(list, ","))
        if (const int exchange = ToInt(part); exchange > 0) exchanges.insert(exchange);
    return exchanges;
}
} // namespace

CMgrRv::CMgrRv(CMgrKys& login, CMgrAlert& alerts) : CServiceMgr("MgrRv"), login_(login), orders_(login, *this, alerts)
{
    On(WM_RVPOSTED, &CMgrRv::OnPosted);
}

// --- Its life

bool CMgrRv::InitPos(IFront& front) { return CServiceMgr::InitPos(front) && RvSInit(GetSafeHwnd()); }

void CMgrRv::TermPre()
{
    Disconnect();
    RvSFini();
}

void CMgrRv::TermPos() { RvFini(); }

// The first customer of a run is let in when the line stands: he sees how it is.
void CMgrRv::Connect()
{
    if (std::exchange(isOn_, true)) return ShowState(std::exchange(state_, ConnectState::LoggedIn));
    awaitsQuotesSince_ = GetTickCount();
    hasConnected_ = false;
    groupsTried_ = 0;
    mayChooseGroup_ = true;
    SetMode(GetOwnMode());
    RvSetAuth(GetLoginValue(LoginValue::RealTimeKey),
              GetLoginValue(LoginValue::Exchanges),
              GetLoginValue(LoginValue::News),
              GetLoginValue(LoginValue::Applications));
    orders_.Begin();
    Open();
}

// Nothing is shown: whoever ends the login shows that.
void CMgrRv::Disconnect()
{
    if (!std::exchange(isOn_, false)) return;
    orders_.End();
    Close();
    GetLoginInfo().foundMode.reset();
    state_ = ConnectState::LoggedIn;
}

// The connections for reports go the same way: what stops the quotes stops them too.
void CMgrRv::SetMode(RvDataMode mode)
{
    mode_ = mode;
    const DataMode way = mode == RvDataMode::Push ? DataMode::Push : DataMode::Http;
    GetLoginInfo().foundMode = mode == GetOwnMode() ? std::nullopt : std::optional(way);
}

// A line that cannot even be begun is looked after like one that failed.
void CMgrRv::Open()
{
    const CString server = GetServer(mode_);
    MainLog.Info("Market data from %s, mode %d", server.empty() ? "the house" : server, static_cast<int>(mode_));
    const bool hasBegun =
        RvRTConnect({.server = server, .dataMode = static_cast<int>(mode_), .options = GetLineOptions()});
    health_.Begin(GetAwakeTime());
    clock_.Start(kSecond);
    if (hasBegun) return ShowState(ConnectState::DataConnecting);
    MainLog.Error("There is no market data");
    health_.OnFailed(GetAwakeTime());
    if (state_ != ConnectState::DataLost) Log(text::QuoteServerFailed);
    ShowState(ConnectState::DataLost);
}

// Nobody would say that the warnings of this line are over.
void CMgrRv::Close()
{
    clock_.Stop();
    for (const int kind : std::exchange(warnings_, {}))
        GetFront().Tell(DataWarning{.kind = static_cast<DataWarning::Kind>(kind), .isRaised = false});
    SetExchanges({});
    RvRTDisconnect();
}

void CMgrRv::SetExchanges(std::set<int> exchanges)
{
    for (const int old : exchanges_)
        if (!exchanges.contains(old)) RvRemoveExchange(old);
    for (const int exchange : exchanges)
        if (!exchanges_.contains(exchange)) RvAddExchange(exchange);
    exchanges_ = std::move(exchanges);
}

void CMgrRv::ShowState(ConnectState state)
{
    if (std::exchange(state_, state) == state) return;
    if (login_.GetState() != ConnectState::LoggedIn) return GetFront().ShowConnectionState();
    GetFront().SetConnectionState(state);
    Log(GetConnectionStateText(state));
}

void CMgrRv::Log(const CString& text) const { GetFront().AddCommLog(Connection::Quotes, text); }

// --- What the library tells

void CMgrRv::OnPosted(RvCode, int id)
{
    const RvNotify notify = RvGetNotify(id);
    if (notify.code == RvCode::Invalid) return; // thrown away since it was posted
    for (IRvObserver* const observer : observers_)
        observer->OnNotify(notify);
    if (notify.code == RvCode::Relogin)
        return orders_.OrderNewLogin(Format("%s-%s", notify.GetText(0), notify.GetText(9)));
    if (notify.code == RvCode::SystemStatus) SystemStatus(notify);
    if (notify.code == RvCode::DiffSession) OnLoggedInElsewhere();
    if (notify.code == RvCode::WarningMsg) OnWarning(notify);
    windows_.Send(WM_RVNOTIFY(notify));
    if (notify.code == RvCode::SymbolTick && awaitsQuotesSince_ != 0)
        MainLog.Info("First quotes\t\tTimeCost: %d", GetTickCount() - std::exchange(awaitsQuotesSince_, 0));
}

// A status may still be on its way when the customer logs out.
void CMgrRv::SystemStatus(const RvNotify& notify)
{
    if (!isOn_) return;
    mayChooseGroup_ = notify.GetStatus() != RvStatus::PushFailed && notify.GetStatus() != RvStatus::UseOtherServer;
    switch (notify.GetStatus()) {
    case RvStatus::PushConnected:
    case RvStatus::PullConnected:
    case RvStatus::StreamConnected: return OnConnected();
    case RvStatus::PushLost:
    case RvStatus::PullLost:
    case RvStatus::StreamLost: health_.OnError(GetAwakeTime()); return ShowState(ConnectState::DataConnecting);
    case RvStatus::PushFailed:
    case RvStatus::StreamFailed: return OnFailed();
    case RvStatus::UseOtherServer: return OnServerOrder(CString(notify.GetServerGroup()));
    case RvStatus::NoResponse: return OnSilence();
    }
    MainLog.Info("The data server tells the status %d", static_cast<int>(notify.GetStatus()));
}

void CMgrRv::OnConnected()
{
    hasConnected_ = true;
    groupsTried_ = 0;
    health_.OnConnected();
    SetExchanges(GetOwnExchanges());
    RvEmptyClosedExchanges();
    ShowState(ConnectState::DataConnected);
}

// Where nothing was ever pushed, a firewall may be in the way, which lets web requests through.
void CMgrRv::OnFailed()
{
    health_.OnFailed(GetAwakeTime());
    ShowState(ConnectState::DataConnecting);
    if (hasConnected_ || mode_ != RvDataMode::Push) return;
    Close();
    SetMode(GetHttpMode());
    Open();
}

void CMgrRv::OnLoggedInElsewhere()
{
    if (isOn_) PostMessage(login_.GetSafeHwnd(), WM_LOGINEVENT(LoginEvent::LoggedInElsewhere));
}

// The line stands, but its prices do too: it counts as broken until anything is heard again.
void CMgrRv::OnSilence()
{
    Log(text::QuoteServerSilent);
    if (state_ != ConnectState::DataConnected) return;
    health_.OnError(GetAwakeTime());
    ShowState(ConnectState::DataConnecting);
}

void CMgrRv::OnWarning(const RvNotify& notify)
{
    if (!isOn_) return;
    const int kind = notify.GetWarningKind();
    MainLog.Warn("Warning %d about the data, amount %d, raised %d", kind, notify.GetWarningAmount(), notify.IsRaised());
    const DataWarning warning{static_cast<DataWarning::Kind>(kind), notify.GetWarningAmount(), notify.IsRaised()};
    const TextId heading = GetWarningText(warning);
    Log(heading);
    if (heading.value == text::OtherWarning.value) return;
    if (notify.IsRaised()) warnings_.insert(kind);
    else warnings_.erase(kind);
    GetFront().Tell(warning);
    if (notify.IsRaised()) return;
    // All about the quotes share one notice: with the end of one it tells of another that goes on.
    for (const int other : warnings_)
        if (other != static_cast<int>(DataWarning::Kind::Machine))
            GetFront().Tell(DataWarning{.kind = static_cast<DataWarning::Kind>(other)});
}

// --- Another server

void CMgrRv::OnSecond()
{
    FollowServerTime();
    CheckHealth(GetAwakeTime());
}

// Only a time that moves is the time: the last one of a silent line is not.
void CMgrRv::FollowServerTime()
{
    if (state_ != ConnectState::DataConnected || RvGetServerDate() == 0) return;
    const CTime told = ReadServerTime(Format("%08d%06d", RvGetServerDate(), RvGetServerTime()));
    const CTime before = std::exchange(toldTime_, told);
    if (before != CTime() && told != before) login_.SetServerTime(told);
}

void CMgrRv::CheckHealth(std::int64_t now)
{
    if (isOn_ && mode_ != RvDataMode::AutomaticHttp && health_.IsBad(now)) HandleChangeServerGroupOrChangeDataMode();
}

// After the last server group the data comes another way.
void CMgrRv::HandleChangeServerGroupOrChangeDataMode()
{
    if (groupsTried_ + 1 < GetServerGroupChangeSvc().ServerGroupCount()) return UseServerGroup({});
    groupsTried_ = 0;
    Close();
    SetMode(mode_ == RvDataMode::HttpPull ? RvDataMode::Push : RvDataMode::HttpPull);
    Open();
}

void CMgrRv::OnServerOrder(const CString& group)
{
    if (group.empty() || group == "0") HandleChangeServerGroupOrChangeDataMode();
    else UseServerGroup(group);
}

// Without a name it is the next one.
void CMgrRv::UseServerGroup(const CString& group)
{
    if (!KYSServerGroupNext(group)) {
        MainLog.Warn("There is no server group %s", group);
        return;
    }
    ++groupsTried_;
    Reopen();
}

bool CMgrRv::ChangeServerGroup(const CString& group)
{
    if (!isOn_ || !(group.empty() ? KYSServerGroupDefault() : KYSServerGroupNext(group))) return false;
    Reopen();
    return true;
}

// In the group that the login has now.
void CMgrRv::Reopen()
{
    const CString name = GetLoginValue(LoginValue::ServerGroupName);
    Log(Format(text::GroupChanging, name.empty() ? GetLoginValue(LoginValue::ServerGroup) : name));
    Close();
    if (!hasConnected_) SetMode(GetOwnMode());
    Open();
}
