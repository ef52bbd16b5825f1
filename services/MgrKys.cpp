#include "services/MgrKys.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/LmProxy.h"
#include "NelmProxy/NelmProxy.h"
#include "base/AppSettings.h"
#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "core/Machine.h"
#include "edition/Edition.h"
#include "kyUtil/ServerTime.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Notices.h"
#include "resources/texts/Login.h"
#include "resources/texts/Notices.h"
#include "resources/texts/Program.h"
#include "resources/texts/Services.h"
#include "services/Front.h"
#include "services/LoginCache.h"
#include "services/LoginErrors.h"
#include "ui/MessageBox.h"

namespace
{
// What the frame manager opens when anybody in the program asks for it.
constexpr std::pair<ProgramEvent, CommandId> kCommands[] = {
    {ProgramEvent::StartLogin, cmd::Login},
    {ProgramEvent::OpenAlertSettings, cmd::ManageAlerts},
    {ProgramEvent::OpenAlertHistory, cmd::AlertHistory},
    {ProgramEvent::OpenNotices, cmd::MessageBoard},
    {ProgramEvent::OpenConnectionState, cmd::ConnectionStatus},
    {ProgramEvent::OpenUserDetails, cmd::UserDetails},
    {ProgramEvent::ChangePassword, cmd::ChangeLoginPassword},
    {ProgramEvent::ChangePasswordElsewhere, cmd::ChangeLoginPassword},
    {ProgramEvent::OpenReportSettings, cmd::ReportSettings},
    {ProgramEvent::ContinueUpgrade, {cmd::ContinueUpdate.first}},
};

// Two digits.
void TakeReportOptions(const CString& options)
{
    if (options.size() != 2) return;
    CLoginInfo& known = GetLoginInfo();
    known.reportOptions = ToInt(Left(options, 1));
    known.hasReportSound = ToInt(Mid(options, 1)) != 0;
    known.Save(GetUserSettings("Settings"));
}

CString GetClient() { return Format("%s,%s,%s", kEdition.version, CString(text::LanguageName), kEdition.id); }

} // namespace

CMgrKys::CMgrKys(std::shared_ptr<IDirectory> directory, GuestAccount guest)
    : CServiceMgr("MgrKys"), directory_(std::move(directory)), guest_(std::move(guest))
{
    On(WM_KYSNOTIFY, &CMgrKys::OnNotify);
    On(WM_LOGINEVENT, &CMgrKys::OnLoginEvent);
    On(WM_LOGINSTATUS, &CMgrKys::OnLoginStatus);
    On(WM_SETTINGSUPDATED, &CMgrKys::LoginSucceeded);
}

CMgrKys::~CMgrKys() = default;

InitResult CMgrKys::InitPre()
{
    config_.Load();
    KYSInit(directory_, GetClient());
    return InitResult::Ready;
}

bool CMgrKys::InitPos(IFront& front)
{
    if (!CServiceMgr::InitPos(front)) return false;
    KYSSetNotify(GetSafeHwnd());
    KYSDefaultLogin(SerializeLoginData());
    TellInstalled();
    configUpdate_.Create({.parent = this, .style = WS_CHILD});
    const std::vector<LoginServerRecord>& servers = config_.GetServers();
    const int last = GetUserSettings("Setting").GetInt("LastHostIdx", -1);
    if (last >= 0 && last < std::ssize(servers) && !servers[last].isBackup) active_ = last;
    else if (servers.empty()) active_ = -1;
    return true;
}

void CMgrKys::TermPre()
{
    configUpdate_.End();
    KYSLogout();
}

void CMgrKys::TermPos() { KYSFini(); }

std::pair<CString, CString> CMgrKys::GetKnownAccount() const
{
    const CLoginInfo& known = GetLoginInfo();
    CString account = known.userName;
    CString password = known.autoLogin != AutoLogin::Off ? known.password : CString();
    if (account.empty()) account = guest_.account;
    if (password.empty() && account == guest_.account) password = guest_.password;
    return {std::move(account), std::move(password)};
}

void CMgrKys::Logout()
{
    KYSLogout();
    endDue_.Stop(); // the next login is another one, and perhaps another customer's
    hasNewRights_ = isRenewing_ = false;
    GetLoginInfo().logoutTime.clear();
    SetState(ConnectState::LoggedOut);
}

bool CMgrKys::HandleConn(const CString& account, const CString& password, const CWnd& window)
{
    const LoginServerRecord server = GetActiveServer();
    if (server.host.empty()) {
        MainLog.Error("There is no server to log in");
        return false;
    }
    std::vector<CString> machine;
    for (const NetworkAdapter& adapter : GetNetworkAdapters())
        machine.push_back(adapter.address);
    MainLog.Info("Login at %s/%s", server.host, server.path);
    const CSettingsKey settings = GetUserSettings("Settings");
    CSettingsKey(settings).Set("LastServer", server.host);
    CSettingsKey(settings).Set("LastPath", server.path);
    return KYSLogin(window.GetSafeHwnd(),
                    {.account = account,
                     .password = password,
                     .host = server.host,
                     .path = server.path,
                     .machine = Join(machine, ";")});
}

bool CMgrKys::ApplyLoginResult()
{
    TakeLoginValues();
    SetServerTime(ReadServerTime(GetLoginInfo().serverTime)); // now: tables may be read before he is let in
    const bool mayGoOn = TakeDataSet();
    GetLoginInfo().Save(GetUserSettings("Settings"));
    return mayGoOn;
}

void CMgrKys::LoginSucceeded()
{
    if (!KYSIsLogin()) return; // it ended while the tables were read
    SaveRights();
    reasonOfEnd_.clear();
    SetState(ConnectState::LoggedIn);
    isRenewing_ = false;
    if (KYSGetAppInitState() != AppInitState::None) return;
    KYSAppInitState(AppInitState::Done);
    KYSCall(ProgramEvent::InitStateChanged);
}

// False: it is another one than this run has begun with.
bool CMgrKys::TakeDataSet()
{
    CString& dataSet = GetLoginInfo().dataSet;
    if (!KYSGetUserExtraValue("DataSet", dataSet) || dataSet.empty()) dataSet = text::DefaultDataSet;
    if (dataSet_.empty()) dataSet_ = dataSet;
    return dataSet == dataSet_;
}

ConnectState CMgrKys::GetState() const { return KYSGetConnState(); }

void CMgrKys::SetState(ConnectState state)
{
    const ConnectState old = GetState();
    // The first login of a run has a data line, and alerts, before he is let in. They are as good as their login.
    if ((old == ConnectState::LoggingIn || old == ConnectState::LoggedIn) && state != ConnectState::LoggedIn)
        for (CServiceMgr* const follower : followers_)
            follower->Disconnect();
    if (state == old) return;
    KYSSetConnState(state);
    const bool isNotRenewed = old == ConnectState::LoggingIn && state == ConnectState::LoggedOut;
    if (old == ConnectState::LoggedIn || isNotRenewed) windows_.Send(WM_KYSNEWS(LoginStatus::LoggedOut));
    if (state == ConnectState::LoggedIn) windows_.Send(WM_KYSNEWS(LoginStatus::Accepted));
    GetFront().SetConnectionState(state);
    if (state == ConnectState::LoggedIn)
        for (CServiceMgr* const follower : followers_)
            follower->Connect();
}

CTime CMgrKys::GetServerTime() const
{
    if (serverTime_ == CTime()) return CTime::GetCurrentTime();
    return CTime(serverTime_.GetTime() + (GetTickCount() - serverTimeAt_) / 1'000);
}

// Requests are stamped by it, also after somebody has set this computer's clock.
void CMgrKys::SetServerTime(CTime time)
{
    serverTime_ = time;
    serverTimeAt_ = GetTickCount();
    LmSetServerTime(time);
    NelmSetServerTime(time);
}

void CMgrKys::CheckEndOfLogin()
{
    CString end;
    if (GetState() < ConnectState::LoggedIn || !KYSGetLoginInfo(LoginValue::LogoutTime, end) || end.empty()) return;
    // As texts: a mere date must not end each login at once.
    if (FormatServerTime(GetServerTime()) > Replace(Trim(end), "-", ""))
        EndLogin(GetLoginErrorText(LoginStatus::EndedBySystem));
}

void CMgrKys::SetTypedAddress(const CString& address)
{
    typedAddress_ = address;
    active_ = -1;
}

LoginServerRecord CMgrKys::GetActiveServer() const
{
    const std::vector<LoginServerRecord>& servers = config_.GetServers();
    if (active_ < 0) return {.host = typedAddress_, .path = "kyssvr"};
    return active_ < std::ssize(servers) ? servers[active_] : LoginServerRecord();
}

HttpHeaders CMgrKys::BuildWebHeaders() const
{
    HttpHeaders headers;
    headers.Set("KYW-VER", GetClient());
    headers.Set("KYW-IP", GetLocalAddress());
    headers.Set("KYW-USER", GetLoginInfo().userName);
    headers.Set("RV-COOKIE", GetLoginInfo().realTimeKey);
    return headers;
}

// These commands open dialogs, which must not happen inside a notice.
void CMgrKys::OnNotify(KYSNotify notify)
{
    const auto* const command = std::get_if<KYSCommand>(&notify);
    for (const auto& [event, id] : kCommands)
        if (command && command->event == event) PostMessage(GetFront().GetSafeHwnd(), WM_COMMAND(id));
    if (command && command->event == ProgramEvent::NewPassword) { // no window is told it
        ApplyNewPassword(command->text);
        return;
    }
    if (command && command->event == ProgramEvent::ReportOptions) TakeReportOptions(command->text);
    windows_.Send(WM_KYSNEWS(notify));
}

// An event may still be on its way when the customer logs out. A version that is too old keeps him from logging in.
void CMgrKys::OnLoginEvent(LoginEvent event)
{
    if (!KYSIsLogin() && event != LoginEvent::NewVersion) return;
    MainLog.Info("The login service tells the event %d", static_cast<int>(event));
    switch (event) {
    case LoginEvent::LoggedInElsewhere: return EndLogin(GetLoginErrorText(LoginStatus::LoggedInTwice));
    case LoginEvent::Offline: return EndLogin(GetLoginErrorText(LoginStatus::Told));
    case LoginEvent::RightsChanged:
        DoReLogin();
        hasNewRights_ = KYSIsLogin();
        return;
    case LoginEvent::KeyRefused: return DoReLogin();
    case LoginEvent::NewConfiguration:
        return configUpdate_.Fetch(KYSGetUpdateInfo(event), GetActiveServer(), BuildWebHeaders());
    case LoginEvent::NewVersion: return OnVersionUpdate();
    case LoginEvent::NewMessages: return OnSysMsgUpdate();
    }
}

void CMgrKys::DoReLogin()
{
    const CLoginInfo& known = GetLoginInfo();
    KYSLogout();
    hasNewRights_ = false;
    isRenewing_ = true;
    SetState(ConnectState::LoggingIn);
    if (!HandleConn(known.userName, known.password, *this)) EndLogin(text::BadLoginSettings);
}

void CMgrKys::OnLoginStatus(LoginStatus status)
{
    if (status == LoginStatus::UpdateNeeded) { // its dialog says why
        Logout();
        PostMessage(GetFront().GetSafeHwnd(), WM_VERSIONERROR(GetLoginErrorText(status)));
        return;
    }
    if (status != LoginStatus::Accepted) return EndLogin(GetLoginErrorText(status));
    if (!KYSIsLogin()) return; // given up while the answer was on its way
    if (!ApplyLoginResult()) {
        Logout();
        ShowMessage(GetFront().GetMainWindow(), text::RestartForRights, MB_ICONEXCLAMATION | MB_TOPMOST);
        return;
    }
    const bool isFirst = IsTradeLogin() && KYSGetAppInitState() == AppInitState::None;
    if (isFirst) isRenewing_ = false; // what waits for the tables waits for a renewal too
    if (isFirst && GetFront().AwaitTables()) return;
    LoginSucceeded();
    if (std::exchange(hasNewRights_, false)) GetFront().Tell(PlainNotice{text::SystemNotice, text::RightsRenewed});
}

void CMgrKys::EndLogin(const CString& reason)
{
    Logout();
    MainLog.Warn("The login has ended: %s", reason);
    GetFront().AddCommLog(Connection::Quotes, reason);
    GetFront().Tell(LogoutNotice{reason});
    reasonOfEnd_ = reason;
}

void CMgrKys::EndLoginLater(const CString& reason, int milliseconds)
{
    if (endDue_.IsRunning()) return;
    MainLog.Info("The login ends in %d ms", milliseconds);
    dueReason_ = reason;
    endDue_.StartOnce(milliseconds);
}

// Also while the first login of a run still reads its tables: the order holds only once.
void CMgrKys::OnEndDue()
{
    if (KYSIsLogin()) EndLogin(dueReason_);
}

void CMgrKys::VersionCheck()
{
    awaitsVersion_ = true;
    KYSVersionCheck();
}

void CMgrKys::OnVersionUpdate()
{
    PostMessage(GetFront().GetSafeHwnd(), WM_VERSIONNEWS(std::exchange(awaitsVersion_, false)));
}

bool CMgrKys::ApplyNewPassword(const CString& password)
{
    if (password.empty() || !KYSChangePwd(password)) return false;
    const CString old = std::exchange(GetLoginInfo().password, password);
    GetLoginInfo().Save(GetUserSettings("Settings"));
    SendMessage(GetFront().GetSafeHwnd(), WM_NEWPASSWORD(old));
    return true;
}

// What the brokerage tells its customers, a line for each message.
void CMgrKys::OnSysMsgUpdate()
{
    const std::vector<UpdateItem> items = KYSGetUpdateInfo(LoginEvent::NewMessages);
    std::vector<CString> lines;
    CString address;
    unsigned newest = 0;
    for (const UpdateItem& item : items) {
        for (const UpdateEntry& message : item.entries) {
            const std::vector<CString> version = Split(message.version, "-"); // "20261226093000-100"
            if (version.size() != 2 || message.name.empty()) continue;
            const CString& time = version[0];
            const CString day = Mid(time, 4, 2) + "/" + Mid(time, 6, 2);
            lines.push_back(day + " " + Mid(time, 8, 2) + ":" + Mid(time, 10, 2) + "  " + message.name);
            newest = std::max(newest, static_cast<unsigned>(ToInt64(version[1])));
            if (address.empty()) address = message.address;
        }
    }
    if (!lines.empty()) GetFront().Tell(SystemNotice{Join(lines, "\n"), address, newest});
}
