/*
 * Logs the customer in and out through the KYS library and passes each change on to followers,
 * windows and frames. HandleConn sends the request, and its outcome comes later as a login status,
 * which moves the state to LoggedIn or ends the login with a reason. The state is kept by the
 * library, and SetState compares with it before it tells anybody. Events during a login either end
 * it, renew it without a dialog or show messages.
 */
#include "services/LoginService.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "core/Machine.h"
#include "frame/FrameMgr.h"
#include "frame/LoginDlg.h"
#include "frame/MainFrame.h"
#include "kyUtil/ServerTime.h"
#include "program/Edition.h"
#include "resources/Commands.h"
#include "resources/Texts.h"
#include "services/LoginErrors.h"
#include "ui/MessageBox.h"

CLoginService::CLoginService(std::shared_ptr<IDirectory> directory, GuestAccount guest)
    : CServiceMgr("MgrKys"), directory_(std::move(directory)), guest_(std::move(guest))
{
    On(WM_KYSNOTIFY, &CLoginService::OnNotify);
    On(WM_LOGINEVENT, &CLoginService::OnLoginEvent);
    On(WM_LOGINSTATUS, &CLoginService::OnLoginStatus);
}

CLoginService::~CLoginService() = default;

InitResult CLoginService::InitPre()
{
    config_.Load();
    // The library must be running before it is given the servers, and they are known only once the
    // configuration has been loaded.
    KYSInit(directory_, Format("%s,%s,%s", kEdition.version, CString(text::LanguageName), kEdition.id));
    for (const LoginServerRecord& server : config_.GetServers())
        KYSAddIP(server);
    return InitResult::Ready;
}

bool CLoginService::InitPos(CWnd& frameManager)
{
    if (!CServiceMgr::InitPos(frameManager)) return false;
    frameManager_ = &frameManager;
    KYSSetNotify(GetSafeHwnd());
    const std::vector<LoginServerRecord>& servers = config_.GetServers();
    // The remembered index counts only if the list still has it and it is no backup: with three
    // servers, 3 is passed over and active_ stays as it was. An empty list gives -1, which stands
    // for a typed address.
    const int last = GetUserSettings("Setting").GetInt("LastHostIdx", -1);
    if (last >= 0 && last < std::ssize(servers) && !servers[last].isBackup) active_ = last;
    else if (servers.empty()) active_ = -1;
    return true;
}

void CLoginService::TermPre() { KYSLogout(); }
void CLoginService::TermPos() { KYSFini(); }

// Refuses unless the state is LoggedOut, so a call while a login is under way returns false and
// opens no second dialog.
bool CLoginService::Login()
{
    CFrameMgr* const frames = GetFrameMgr();
    if (!frames || GetState() != ConnectState::LoggedOut) return false;
    const CLoginInfo& known = GetLoginInfo();
    CString account = known.userName;
    // A saved password is filled in only with automatic login on. The guest's password goes only
    // with the guest's account, so it never stands beside a customer's own name.
    CString password = known.autoLogin != AutoLogin::Off ? known.password : CString();
    if (account.empty()) account = guest_.account;
    if (password.empty() && account == guest_.account) password = guest_.password;
    CLoginDlg dialog(*this, frames->GetActiveFrame(), std::move(account), std::move(password));
    return frames->DoModalDialog(dialog) == DialogResult::Ok;
}

bool CLoginService::Logout(Ask ask)
{
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2 | MB_TOPMOST;
    // There is no question when nobody is logged in or the caller wants none. "No" is the default
    // button, so a hasty Enter keeps the login.
    if (ask == Ask::Always && KYSIsLogin() &&
        ShowMessage(GetFrameMgr()->GetActiveFrame(), text::ConfirmLogout, kQuestion) != DialogResult::Yes)
        return false;
    KYSLogout();
    SetState(ConnectState::LoggedOut);
    return true;
}

// False without a host; otherwise the result is that of KYSLogin. Whether the customer is let in
// is learned later, from the login status.
bool CLoginService::HandleConn(const CString& account, const CString& password, const CWnd& window)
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

ConnectState CLoginService::GetState() const { return KYSGetConnState(); }

// The order matters: followers disconnect while the library still has the old state, and connect
// only after windows and frames have heard of the new one. An unchanged state returns at once, so
// a second LoggedIn does not connect the followers twice.
void CLoginService::SetState(ConnectState state)
{
    const ConnectState old = GetState();
    if (state == old) return;
    if (old == ConnectState::LoggedIn)
        for (CServiceMgr* const follower : followers_)
            follower->Disconnect();
    KYSSetConnState(state);
    CString time;
    // The server's lead in seconds: 10:00:05 there against 10:00:00 here gives 5. If the login
    // brought no time, the earlier lead stays.
    if (state == ConnectState::LoggedIn && KYSGetLoginInfo(LoginValue::ServerTime, time) && !time.empty())
        serverAhead_ = ReadServerTime(time).GetTime() - CTime::GetCurrentTime().GetTime();
    if (old == ConnectState::LoggedIn) windows_.Send(WM_KYSNEWS(LoginStatus::LoggedOut));
    if (state == ConnectState::LoggedIn) windows_.Send(WM_KYSNEWS(LoginStatus::Accepted));
    if (CFrameMgr* const frames = GetFrameMgr()) frames->SetConnectionState(state);
    if (state == ConnectState::LoggedIn)
        for (CServiceMgr* const follower : followers_)
            follower->Connect();
}

void CLoginService::CheckEndOfLogin()
{
    CString end;
    // The comparison relies on the enum's order, with LoggedIn and the data states above the
    // states before a login. Without a logout time the login has no end of its own.
    if (GetState() < ConnectState::LoggedIn || !KYSGetLoginInfo(LoginValue::LogoutTime, end) || end.empty()) return;
    if (GetServerTime() > ReadServerTime(end)) EndLogin(GetLoginErrorText(LoginStatus::EndedBySystem));
}

void CLoginService::SetTypedAddress(const CString& address)
{
    typedAddress_ = address;
    active_ = -1;
}

LoginServerRecord CLoginService::GetActiveServer() const
{
    const std::vector<LoginServerRecord>& servers = config_.GetServers();
    // A negative index means the typed address, with a fixed path. An index beyond the list gives
    // an empty record, whose empty host makes HandleConn refuse.
    if (active_ < 0) return {.host = typedAddress_, .path = "kyssvr"};
    return active_ < std::ssize(servers) ? servers[active_] : LoginServerRecord();
}

// The login opens a dialog, which must not happen inside a notice.
void CLoginService::OnNotify(KYSNotify notify)
{
    const auto* const command = std::get_if<KYSCommand>(&notify);
    if (command && command->event == ProgramEvent::StartLogin)
        PostMessage(frameManager_->GetSafeHwnd(), WM_COMMAND(cmd::Login));
    windows_.Send(WM_KYSNEWS(notify));
}

// Events that are not listed change nothing here.
void CLoginService::OnLoginEvent(LoginEvent event)
{
    switch (event) {
    case LoginEvent::LoggedInElsewhere: return EndLogin(GetLoginErrorText(LoginStatus::LoggedInTwice));
    case LoginEvent::Offline: return EndLogin(GetLoginErrorText(LoginStatus::Told));
    case LoginEvent::RightsChanged:
    case LoginEvent::KeyRefused: return LoginAgain();
    case LoginEvent::NewMessages: return ShowMessages();
    default: return;
    }
}

// Without the customer, who has proved who he is.
void CLoginService::LoginAgain()
{
    const CLoginInfo& known = GetLoginInfo();
    Logout(Ask::Never);
    // The state goes through LoggedOut to LoggingIn, so followers have let go before they connect
    // again. As this service is itself the window of the request, no dialog is needed, and a
    // request that fails at once ends the login with a reason.
    SetState(ConnectState::LoggingIn);
    if (!HandleConn(known.userName, known.password, *this)) EndLogin(text::BadLoginSettings);
}

void CLoginService::OnLoginStatus(LoginStatus status)
{
    if (status == LoginStatus::Accepted) SetState(ConnectState::LoggedIn);
    else EndLogin(GetLoginErrorText(status));
}

// Logs out before the notice shows, so a follower that was connected has stopped by then.
void CLoginService::EndLogin(const CString& reason)
{
    Logout(Ask::Never);
    MainLog.Warn("The login has ended: %s", reason);
    GetFrameMgr()->ShowLoginNotice(reason);
}

// What the brokerage tells its customers, a line for each message.
void CLoginService::ShowMessages()
{
    std::vector<CString> lines;
    CString address;
    unsigned newest = 0;
    for (const UpdateItem& item : KYSGetUpdateInfo(LoginEvent::NewMessages)) {
        for (const UpdateEntry& message : item.entries) {
            // The part before the dash is cut by position: month at 4, day at 6, hour at 8, minute
            // at 10, so the 093000 in the example reads 09:30. The part after it, 100, is the
            // message's number. A version without exactly one dash, or a message without a name,
            // is left out.
            const std::vector<CString> version = Split(message.version, "-"); // "20261226093000-100"
            if (version.size() != 2 || message.name.empty()) continue;
            const CString& time = version[0];
            const CString day = Mid(time, 4, 2) + "/" + Mid(time, 6, 2);
            lines.push_back(day + " " + Mid(time, 8, 2) + ":" + Mid(time, 10, 2) + "  " + message.name);
            newest = std::max(newest, static_cast<unsigned>(ToInt64(version[1])));
            // One notice covers all lines, so it gets the first address found and the highest
            // number.
            if (address.empty()) address = message.address;
        }
    }
    if (!lines.empty()) GetFrameMgr()->GetNotices().ShowSystemNotice(Join(lines, "\n"), address, newest);
}
