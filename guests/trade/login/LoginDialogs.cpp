#include "trade/login/LoginDialogs.h"

#include "base/AppSettings.h"
#include "base/UserFolders.h"
#include "core/Cipher.h"
#include "program/FrameMgr.h"
#include "program/TradingWnd.h"
#include "resources/commands/Connection.h"
#include "resources/dialogs/Program.h"
#include "resources/texts/Login.h"
#include "resources/texts/Services.h"
#include "resources/texts/TradeLogin.h"
#include "services/KywMgr.h"
#include "services/ServiceUIDStore.h"
#include "ui/MessageBox.h"

#include <bit>

namespace
{
constexpr std::pair<AccountKind, ControlId<CComboBox>> kMarketBoxes[] = {
    {AccountKind::Securities, dialog::DefaultAccounts::Stocks},
    {AccountKind::Futures, dialog::DefaultAccounts::Futures},
    {AccountKind::HongKong, dialog::DefaultAccounts::SubBrokerage},
};

CSettingsKey GetDefaults(const CString& userID)
{
    return GetUserSettings("DefaultAccounts").GetKey(Left(ToHex(Sha256(MakeUpper(userID))), 32));
}

CString GetSettingName(AccountKind market) { return Format("Market%d", static_cast<int>(market)); }
} // namespace

// --- The login

CLoginTrade2Dlg::CLoginTrade2Dlg(CWnd* owner, CMgrLm2& manager, int index, LoginPurpose purpose)
    : CDialog(Item::Id, owner), manager_(manager), index_(index), purpose_(purpose)
{
    const CLoginInfo& known = GetLoginInfo();
    if (purpose == LoginPurpose::First) {
        kind_ = std::min(std::countr_zero(static_cast<unsigned>(known.identityKind)), 3);
        remembers_ = !known.GetLoginID().empty();
        identity_ = remembers_ || IsTradeLogin() ? known.GetLoginID() : known.userName;
    }
    using Me = CLoginTrade2Dlg;
    On(CommandRange{Item::Customer.value, Item::Agent.value}, &Me::OnKindChosen);
    On(Item::Network, [] { GetFrameMgr()->ExecuteCommand(cmd::NetworkSettings); });
    On(Item::Test, [] { GetFrameMgr()->ExecuteCommand(cmd::TestEnvironment); });
    On(WM_WEBSESSION, &Me::OnWebSession);
}

void CLoginTrade2Dlg::DoDataExchange(CDataExchange& dx)
{
    dx(Item::Customer, kind_);
    dx(Item::Identity, identity_);
    dx(Item::Password, password_);
    dx(Item::Remember, remembers_);
    if (!dx.IsSaving()) return;
    identity_ = Trim(identity_);
    password_ = Trim(password_);
}

bool CLoginTrade2Dlg::OnInitDialog()
{
    SetWindowText(GetWindowText() + " - " + GetServices()->GetMgrLm().GetServiceName(index_));
    identityBox_.AddMaskRange(0, 4, CBruxMaskEdit::Mode::BeforeHyphen);
    GetDlgItem(Item::Test)->ShowWindow(GetFrameMgr()->GetCommandFace(cmd::TestEnvironment).IsEnabled());
    GetDlgItem(Item::Remember)->ShowWindow(purpose_ == LoginPurpose::First);
    GetDlgItem(identity_.empty() ? Item::Identity : Item::Password)->SetFocus();
    if (purpose_ != LoginPurpose::First) return false;
    const CString ended = GetServices()->GetMgrKys().TakeReasonOfEnd();
    for (const CString& reason : {ended, manager_.GetLastErrorText()})
        if (!reason.empty()) report_.AppendLine(reason);
    PostMessage(GetSafeHwnd(), WM_WEBSESSION());
    return false;
}

void CLoginTrade2Dlg::OnKindChosen()
{
    FromControls();
    if (const CString& known = GetLoginInfo().identities[GetKind()]; purpose_ == LoginPurpose::First && !known.empty())
        GetDlgItem(Item::Identity)->SetWindowText(known);
}

// They serve for one attempt.
void CLoginTrade2Dlg::OnWebSession()
{
    CLoginInfo& known = GetLoginInfo();
    if (isBusy_ || purpose_ != LoginPurpose::First || !IsTradeLogin() || known.webToken.empty()) return;
    if (!std::exchange(known.isWebLogin, false)) return;
    GetDlgItem(Item::Identity)->SetWindowText(identity_ = known.webUserID);
    Begin({known.webUserID, known.webToken});
}

void CLoginTrade2Dlg::OnOK()
{
    if (isBusy_ || !FromControls()) return;
    if (!identity_.empty() && !password_.empty()) return Begin({identity_, password_, GetKind()});
    report_.AppendLine(text::EnterAccount);
    GetDlgItem(identity_.empty() ? Item::Identity : Item::Password)->SetFocus();
}

void CLoginTrade2Dlg::Begin(const TradeCredentials& credentials)
{
    SetBusy(true);
    report_.AppendLine(text::CheckingAccount);
    manager_.HandleConn(index_, credentials, purpose_, [this](const CString& failure) { OnOutcome(failure); });
}

void CLoginTrade2Dlg::OnOutcome(const CString& failure)
{
    SetBusy(false);
    if (!failure.empty()) {
        report_.AppendLine(failure);
        GetDlgItem(Item::Password)->SetFocus();
        return GetDlgItem(Item::Password)->SelectAll();
    }
    if (CLoginInfo& known = GetLoginInfo(); purpose_ == LoginPurpose::First) {
        known.identityKind = GetKind();
        known.identities[GetKind()] = remembers_ ? identity_ : CString();
        known.Save(GetUserSettings("Settings"));
    }
    EndDialog(DialogResult::Ok);
}

// The first time it only gives the attempt up.
void CLoginTrade2Dlg::OnCancel()
{
    if (!isBusy_) return CDialog::OnCancel();
    manager_.CancelLogin();
    OnOutcome(text::TradeLoginCancelled);
}

void CLoginTrade2Dlg::OnDestroy()
{
    if (isBusy_) manager_.CancelLogin();
    CDialog::OnDestroy();
}

void CLoginTrade2Dlg::SetBusy(bool isBusy)
{
    isBusy_ = isBusy;
    GetDlgItem(Item::Ok)->EnableWindow(!isBusy);
    GetDlgItem(Item::Network)->EnableWindow(!isBusy);
}

// --- Passwords

CPasswordInputDlg::CPasswordInputDlg(CWnd* owner, CMgrLm2& manager, int index, CString userID, LoginPurpose purpose)
    : CDialog(Item::Id, owner), manager_(manager), index_(index), userID_(std::move(userID)), purpose_(purpose)
{
}

bool CPasswordInputDlg::OnInitDialog()
{
    GetDlgItem(Item::Prompt)->SetWindowText(Format(text::PasswordPrompt, userID_));
    password_.SetFocus();
    return false;
}

void CPasswordInputDlg::OnOK()
{
    const CString password = Trim(password_.GetWindowText());
    if (password.empty()) {
        ShowMessage(this, text::PasswordEmpty, MB_ICONEXCLAMATION);
        return password_.SetFocus();
    }
    if (manager_.IsLoggingIn()) return;
    ok_.EnableWindow(false);
    manager_.HandleConn(index_, {userID_, password}, purpose_, [this](const CString& failure) {
        if (failure.empty()) return EndDialog(DialogResult::Ok);
        ok_.EnableWindow(true);
        password_.SetWindowText({});
        password_.SetFocus();
        ShowMessage(this, failure, MB_ICONEXCLAMATION);
    });
}

void CPasswordInputDlg::OnDestroy()
{
    manager_.CancelLogin();
    CDialog::OnDestroy();
}

CChangeTradePwdDlg::CChangeTradePwdDlg(CWnd* owner, CMgrLm2& manager, int index, const ServiceUser& user)
    : CTraderDialog(owner, {user.id, user.name}, user.password), manager_(manager), index_(index), userID_(user.id)
{
}

bool CChangeTradePwdDlg::ChangePwd(const CString& password, CString& trouble)
{
    EnableWindow(false);
    const bool isChanged = manager_.ChangePwd(index_, userID_, password, trouble);
    EnableWindow(true);
    return isChanged;
}

// --- User ids

CUserIdSettingsDlg::CUserIdSettingsDlg(CWnd* owner, CMgrLm2& manager, int index)
    : CXTResizeDialog(Item::Id, owner), manager_(manager), index_(index)
{
    using Me = CUserIdSettingsDlg;
    On(Item::Users, LVN_ITEMCHANGED, &Me::OnChosen);
    On(Item::Add, &Me::Add);
    On(Item::Login, &Me::LogIn);
    On(Item::Logout, &Me::LogOut);
    On(Item::MakePrimary, &Me::MakePrimary);
    On(Item::Remove, &Me::Remove);
}

bool CUserIdSettingsDlg::OnInitDialog()
{
    SetResize(kWhole, {Item::Users.value});
    SetResize(kTopRight,
              {Item::Login.value, Item::Logout.value, Item::MakePrimary.value, Item::Add.value, Item::Remove.value});
    SetResize(kBottomRight, {Item::Ok.value});
    users_.InsertColumn(0, text::UserIdColumn, 90);
    users_.InsertColumn(1, text::UserNameColumn, 90);
    users_.InsertColumn(2, text::UserStateColumn, 60);
    Fill();
    return true;
}

CServiceUIDStore* CUserIdSettingsDlg::GetStore() const
{
    return manager_.IsLoggedIn(index_) ? GetServices()->GetMgrLm().GetUIDStore(index_) : nullptr;
}

const ServiceUser* CUserIdSettingsDlg::GetChosen() const
{
    return GetStore() && users_.GetCurSel() >= 0 ? GetStore()->FindUID(users_.GetItemText(users_.GetCurSel(), 0))
                                                 : nullptr;
}

void CUserIdSettingsDlg::Fill()
{
    const CServiceUIDStore* const store = GetStore();
    if (!GetSafeHwnd()) return;
    if (!store) return EndDialog(DialogResult::Cancel);
    const int chosen = users_.GetCurSel();
    users_.DeleteAllItems();
    for (const ServiceUser& user : store->GetUsers()) {
        const int row = users_.InsertItem(users_.GetItemCount(), user.id);
        const TextId state = user.isLoggedIn ? text::LoggedIn : text::LoggedOut;
        users_.SetItemText(row, 1, user.name);
        users_.SetItemText(row, 2, user.id == store->GetOwnerUID() ? text::WorkingUser : state);
    }
    users_.SetCurSel(std::min(std::max(chosen, 0), users_.GetItemCount() - 1));
    OnChosen(users_.GetCurSel());
}

// The login's own user stays as long as the login.
void CUserIdSettingsDlg::OnChosen(int)
{
    const ServiceUser* const user = GetChosen();
    const bool isFurther = user && user->id != GetStore()->GetLoginUID();
    GetDlgItem(Item::Login)->EnableWindow(user && !user->isLoggedIn);
    GetDlgItem(Item::Logout)->EnableWindow(isFurther && user->isLoggedIn);
    GetDlgItem(Item::MakePrimary)->EnableWindow(user && user->id != GetStore()->GetOwnerUID());
    GetDlgItem(Item::Remove)->EnableWindow(isFurther);
}

void CUserIdSettingsDlg::Add()
{
    CLoginTrade2Dlg dialog(this, manager_, index_, LoginPurpose::FurtherUser);
    if (GetFrameMgr()->DoModalDialog(dialog) != DialogResult::Ok) return;
    Save();
    users_.SetCurSel(users_.GetItemCount() - 1);
}

void CUserIdSettingsDlg::LogIn()
{
    if (const ServiceUser* const user = GetChosen()) manager_.LoginUID(index_, CString(user->id), this);
    Fill();
}

void CUserIdSettingsDlg::LogOut()
{
    if (const ServiceUser* const user = GetChosen()) manager_.HandleDisconnUID(index_, CString(user->id), this);
    Fill();
}

void CUserIdSettingsDlg::MakePrimary()
{
    if (const ServiceUser* const user = GetChosen()) manager_.SwitchServiceUser(index_, CString(user->id), this);
    Fill();
}

void CUserIdSettingsDlg::Remove()
{
    if (!GetChosen()) return;
    const CString id = GetChosen()->id;
    if (manager_.HandleDisconnUID(index_, id, this)) GetStore()->RemoveUID(id);
    Save();
}

void CUserIdSettingsDlg::Save()
{
    Fill();
    if (GetStore() && !GetStore()->Save())
        ShowMessage(this, Format(text::NotSaved, CString(text::UsersFile)), MB_ICONEXCLAMATION);
}

// --- Default accounts

CMultiAccountDlg::CMultiAccountDlg(CWnd* owner, CString userID)
    : CTraderDialog(dialog::DefaultAccounts::Id, owner), userID_(std::move(userID))
{
}

void CMultiAccountDlg::ApplyDefaults(const CString& userID)
{
    for (const auto& [market, box] : kMarketBoxes)
        DealMgr()->SetUsualAccount(market, GetDefaults(userID).GetText(GetSettingName(market)));
}

bool CMultiAccountDlg::OnInitDialog()
{
    for (const auto& [market, id] : kMarketBoxes) {
        CComboBox& box = *GetDlgItem(id);
        const CString usual = GetDefaults(userID_).GetText(GetSettingName(market));
        for (const AccInfo& account : accounts_[market] = DealMgr()->GetAccounts(market)) {
            const int place = box.AddString(account.displayName);
            if (place == 0 || account.tradeID == usual) box.SetCurSel(place);
        }
        box.EnableWindow(box.GetCount() > 0);
    }
    return true;
}

void CMultiAccountDlg::OnOK()
{
    for (const auto& [market, id] : kMarketBoxes) {
        const int place = GetDlgItem(id)->GetCurSel();
        if (place < 0) continue;
        const CString& chosen = accounts_[market][place].tradeID;
        GetDefaults(userID_).Set(GetSettingName(market), chosen);
        DealMgr()->SetLastAccount(market, chosen);
    }
    CDialog::OnOK();
}

// --- The services at the start

CTradeInitDlg::CTradeInitDlg(CWnd* owner, CMgrLm& trading) : CDialog(dialog::TradingSetup::Id, owner), trading_(trading)
{
    On(dialog::TradingSetup::Retry, &CTradeInitDlg::Retry);
}

bool CTradeInitDlg::InitAll()
{
    usable_ = 0;
    failures_.clear();
    for (int index = 0; index < trading_.GetServiceCount(); ++index) {
        if (trading_.InitTSObject(index)) ++usable_;
        else failures_.push_back(trading_.GetServiceName(index) + " " + trading_.GetLastErrorText());
    }
    if (trading_.GetServiceCount() == 0) failures_.push_back(text::NoTradingSettings);
    return failures_.empty();
}

// The failures take the room of the progress bar, which has nothing to wait for.
bool CTradeInitDlg::OnInitDialog()
{
    using Item = dialog::TradingSetup;
    const auto getPlace = [this](const CWnd* control) {
        const CPoint corner = ClientToScreen({0, 0});
        return control->GetWindowRect().Offset({-corner.x, -corner.y});
    };
    CRect label = getPlace(GetDlgItem(Item::Service));
    label.bottom = getPlace(GetDlgItem(Item::Busy)).bottom;
    GetDlgItem(Item::Busy)->ShowWindow(false);
    GetDlgItem(Item::Service)->MoveWindow(label);
    GetDlgItem(Item::Service)->SetWindowText(Join(failures_, "\n"));
    GetDlgItem(Item::Retry)->ShowWindow(true);
    GetDlgItem(Item::CloseProgram)->ShowWindow(true);
    if (usable_ > 0) GetDlgItem(Item::CloseProgram)->SetWindowText(text::Login);
    GetDlgItem(Item::CloseProgram)->SetFocus();
    return false;
}

void CTradeInitDlg::Retry()
{
    if (InitAll()) EndDialog(DialogResult::Yes);
    else OnInitDialog();
}
