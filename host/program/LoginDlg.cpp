#include "program/LoginDlg.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "core/Thread.h"
#include "preferences/NetSettingDlg.h"
#include "program/Customer.h"
#include "program/FrameMgr.h"
#include "program/RefreshAllWorker.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Login.h"
#include "services/LoginErrors.h"
#include "services/MgrKys.h"
#include "ui/MessageBox.h"
#include "ui/Seen.h"

namespace
{
// Four numbers, separated by dots. What follows the last one, such as a port, is the server's business.
bool IsAddress(const CString& address)
{
    const std::vector<CString> parts = Split(address.substr(0, address.find_first_not_of("0123456789.")), ".");
    const auto isByte = [](const CString& part) { return !part.empty() && part.size() <= 3 && ToInt(part) <= 255; };
    return parts.size() == 4 && std::ranges::all_of(parts, isByte);
}
} // namespace

CLoginDlg::CLoginDlg(CMgrKys& service, CWnd* owner, CString account, CString password)
    : CXTResizeDialog(Item::Id, owner), service_(service), account_(std::move(account)), password_(std::move(password)),
      autoLogin_(GetLoginInfo().autoLogin != AutoLogin::Off)
{
    using Me = CLoginDlg;
    On(Item::Account, EN_CHANGE, &Me::OnChangeAccount);
    On(Item::Network, &Me::OnNetworkSettings);
    On(Item::Server, CBN_SELCHANGE, &Me::OnSelChangeServer);
    On(WM_LOGINSTATUS, &Me::OnLoginStatus);
    On(WM_SETTINGSUPDATED, &Me::OnSettingsUpdated);
}

void CLoginDlg::DoDataExchange(CDataExchange& dx)
{
    dx(Item::Account, account_);
    dx(Item::Password, password_);
    dx(Item::AutoLogin, autoLogin_);
}

bool CLoginDlg::OnInitDialog()
{
    SetResize(kBottomLeft, {Item::Network.value});
    SetResize(kBottomRight, {Item::Ok.value, Item::Cancel.value});
    SetResize(kWide,
              {Item::Account.value, Item::Password.value, Item::Server.value, Item::Address.value, Item::Report.value});
    SetResize(kWhole, {Item::Disclaimer.value});
    GetDlgItem(Item::Disclaimer)->SetWindowText(text::Disclaimer);
    cancel_.SetWindowText(text::Leave);
    FillServerList();
    FindBackups();
    SetLoginUiState(false);

    if (GetLoginInfo().autoLogin == AutoLogin::Fixed) {
        autoLoginBox_.EnableWindow(false);
        passwordEdit_.EnableWindow(password_.empty());
    }
    CEdit& first = account_.empty() ? accountEdit_ : passwordEdit_;
    first.SetFocus();
    first.SelectAll();
    MainLog.Info("The login dialog is open");
    // Who has logged out himself may want to be somebody else, or to do without.
    const bool isFirst = KYSGetAppInitState() == AppInitState::None;
    if (const CString reason = service_.TakeReasonOfEnd(); !reason.empty()) report_.AppendLine(reason);
    else if (isFirst && autoLogin_ && !password_.empty()) PostMessage(GetSafeHwnd(), WM_COMMAND({Item::Ok.value}));
    return false;
}

void CLoginDlg::OnOK()
{
    if (isBusy_) GiveUp();
    else if (FromControls() && ValidateServer()) Begin();
}

// The button is grey meanwhile, but a window can always be closed by its frame.
void CLoginDlg::OnCancel()
{
    if (isBusy_) GiveUp();
    CXTResizeDialog::OnCancel();
}

void CLoginDlg::Begin()
{
    account_ = Trim(account_);
    password_ = Trim(password_);
    if (account_.empty() || password_.empty()) {
        Refuse(text::EnterAccount, account_.empty() ? accountEdit_ : passwordEdit_);
        return;
    }
    SetLoginUiState(true);
    report_.AppendLine(Format(text::ServerAddress, service_.GetActiveServer().host));
    if (service_.HandleConn(account_, password_, *this)) return report_.AppendLine(text::CheckingAccount);
    SetLoginUiState(false);
    ShowMessage(this, text::BadLoginSettings, MB_ICONEXCLAMATION | MB_TOPMOST);
}

void CLoginDlg::GiveUp()
{
    service_.Logout();
    if (tables_) tables_->DestroyWindow();
    FindBackups();
    SetLoginUiState(false);
}

// What arrives after the customer has given up is of no interest.
void CLoginDlg::OnLoginStatus(LoginStatus status)
{
    if (!isBusy_) return;
    if (status == LoginStatus::Accepted) FinishLogin();
    else OnRefused(status);
}

void CLoginDlg::FinishLogin()
{
    TakeCustomer(account_, password_, this);
    if (!service_.ApplyLoginResult()) {
        GiveUp();
        return report_.AppendLine(text::RestartForRights);
    }
    report_.AppendLine(text::LoginChecked);
    tables_ = CRefreshAllWorker::Begin(this, *this);
    if (!tables_) LetIn();
}

void CLoginDlg::OnSettingsUpdated()
{
    if (KYSIsLogin()) return LetIn();
    ShowWindow(true);
    SetLoginUiState(false);
    report_.AppendLine(service_.TakeReasonOfEnd());
}

void CLoginDlg::LetIn()
{
    EndDialog(DialogResult::Ok);
    service_.LoginSucceeded();
    KYSVersionCheck();
}

void CLoginDlg::OnRefused(LoginStatus status)
{
    const CString reason = GetLoginErrorText(status);
    service_.Logout();
    SetLoginUiState(false);
    report_.AppendLine(reason);
    if (status == LoginStatus::UpdateNeeded) {
        PostMessage(GetFrameMgr()->GetSafeHwnd(), WM_VERSIONERROR(reason));
        return EndDialog(DialogResult::Cancel);
    }
    if (IsServerError(status) && service_.GetActiveIndex() >= 0) return OfferBackup();
    passwordEdit_.SetFocus();
    passwordEdit_.SelectAll();
}

// The same button begins and gives up, but not in one double click.
void CLoginDlg::SetLoginUiState(bool busy)
{
    isBusy_ = busy;
    TellOfChange(*this);
    ok_.SetWindowText(busy ? text::GiveUp : text::Login);
    cancel_.EnableWindow(!busy);
    network_.EnableWindow(!busy);
    service_.SetState(busy ? ConnectState::LoggingIn : ConnectState::LoggedOut);
}

void CLoginDlg::FillServerList()
{
    const std::vector<LoginServerRecord>& servers = service_.GetConfig().GetServers();
    for (int index = 0; index < std::ssize(servers); ++index) {
        const LoginServerRecord& server = servers[index];
        if (!server.isBackup) servers_.AddString(server.name.empty() ? server.host : server.name, index);
    }
    const bool hasList = servers_.GetCount() > 0;
    servers_.ShowWindow(hasList);
    servers_.EnableWindow(hasList && service_.GetConfig().MayChoose());
    servers_.SetCurSel(std::max(servers_.FindItemData(service_.GetActiveIndex()), 0));
    address_.ShowWindow(!hasList);
    address_.SetWindowText(service_.GetTypedAddress());
}

void CLoginDlg::FindBackups()
{
    const std::vector<LoginServerRecord>& servers = service_.GetConfig().GetServers();
    backups_.clear();
    for (int index = 0; index < std::ssize(servers); ++index)
        if (servers[index].isBackup) backups_.push_back(index);
}

// Whoever has chosen automatic logins has not done so for the next customer, whose password they would store.
void CLoginDlg::OnChangeAccount()
{
    const CLoginInfo& known = GetLoginInfo();
    const auto isHis = [&known](const CString& account) { return CompareNoCase(Trim(account), known.userName) == 0; };
    const CString before = std::exchange(account_, accountEdit_.GetWindowText());
    if (known.autoLogin == AutoLogin::On && isHis(before) && !isHis(account_)) autoLoginBox_.SetCheck(false);
}

// False: the customer was told what is missing.
bool CLoginDlg::ValidateServer()
{
    if (servers_.GetCount() == 0) {
        const CString address = Trim(address_.GetWindowText());
        if (!IsAddress(address)) return Refuse(text::BadServerAddress, address_);
        service_.SetTypedAddress(address);
        return true;
    }
    const int index = static_cast<int>(servers_.GetItemData(servers_.GetCurSel()));
    service_.SetActiveIndex(index);
    if (!service_.GetConfig().GetServers()[index].isBackup) GetUserSettings("Setting").Set("LastHostIdx", index);
    return true;
}

bool CLoginDlg::Refuse(const CString& reason, CEdit& where)
{
    ShowMessage(this, reason, MB_ICONEXCLAMATION | MB_TOPMOST);
    where.SetFocus();
    where.SelectAll();
    return false;
}

void CLoginDlg::OnSelChangeServer()
{
    service_.SetActiveIndex(static_cast<int>(servers_.GetItemData(servers_.GetCurSel())));
}

// A backup server joins the list once it is used, so that the customer sees where he logs in.
void CLoginDlg::OfferBackup()
{
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2 | MB_TOPMOST;
    if (backups_.empty() || ShowMessage(this, text::ConfirmBackup, kQuestion) != DialogResult::Yes) return;
    const int index = backups_.back();
    backups_.pop_back();
    const LoginServerRecord& server = service_.GetConfig().GetServers()[index];
    int place = servers_.FindItemData(index);
    if (place < 0) {
        const CString name(text::BackupServer);
        place = servers_.AddString(Format("%s(%s-%s)", name, server.host, server.path), index);
    }
    servers_.SetCurSel(place);
    PostMessage(GetSafeHwnd(), WM_COMMAND({Item::Ok.value}));
}

void CLoginDlg::OnNetworkSettings()
{
    CNetSettingDlg dialog(this, GetLoginInfo().proxy);
    if (dialog.DoModal() != DialogResult::Ok) return;
    GetLoginInfo().proxy = dialog.GetSettings();
    GetLoginInfo().proxy.Save(GetUserSettings("Settings"));
}

void CLoginDlg::OnDestroy()
{
    CLoginInfo& known = GetLoginInfo();
    if (known.autoLogin != AutoLogin::Fixed)
        known.autoLogin = autoLoginBox_.GetCheck() ? AutoLogin::On : AutoLogin::Off;
    known.Save(GetUserSettings("Settings"));
    CXTResizeDialog::OnDestroy();
}
