/*
 * Logs customers in to the trading services and out again, and keeps menus, lists, reports and
 * status in step. A login runs from DoTradeConnect's dialog or ConnectSilently through HandleConn
 * to HandleConnResult, and a first one ends in FinishLogin and StartTrading. If that login also
 * opens the program, FinishLogin waits until OnConnectionState reports LoggedIn. What he must be
 * told gathers in dueChecks_, keyed by service index and user id, until RunDueChecks finds the
 * main window free. DoLogout goes the other way: it stops the trading and takes what it needs from
 * the store of user ids before clearing it.
 */
#include "trade/login/MgrLm2.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "alerts/touch/AppServices.h"
#include "bars/NoticeBar.h"
#include "base/AppSettings.h"
#include "base/UserFolders.h"
#include "frame/MainFrame.h"
#include "kyTrade/StockMgr2.h"
#include "kyUtil/ServerTime.h"
#include "menus/MainMenus.h"
#include "program/Customer.h"
#include "program/NoticeDialogs.h"
#include "program/TradingWnd.h"
#include "resources/commands/Connection.h"
#include "resources/texts/Deal.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/Login.h"
#include "resources/texts/TradeLogin.h"
#include "services/KywMgr.h"
#include "services/ServiceUIDStore.h"
#include "services/TradeSvcConfig.h"
#include "trade/login/Certificates.h"
#include "trade/login/LoginChecks.h"
#include "trade/login/LoginDialogs.h"
#include "trade/login/NoticeDialogs.h"
#include "trade/notices/ActReportWnd.h"
#include "trade/notices/TradeStatus.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"

namespace
{
const RuntimeClass<CMgrLm2> record;

constexpr int kLoginPatience = 120; // seconds
constexpr int kChecksPeriod = 100;
// Compared as a number, after ToInt, and only when the result code is not 0. The two codes below
// are compared as text.
constexpr int kNoCertificate = -9100;
constexpr const char* kWrongPassword = "E000";
constexpr const char* kNoAccounts = "E012";

// IdentityKind values are single bits, as the login dialog makes them by shifting 1, so its third
// entry is 4. The login request counts differently, hence the table. A kind without a case goes
// out as 0.
int MapLmpLoginType(IdentityKind kind)
{
    switch (kind) {
    case IdentityKind::BranchAccount: return 1;
    case IdentityKind::Account: return 2;
    case IdentityKind::Test: return 9;
    default: return 0;
    }
}

// They wait for an answer that is not coming, or would log him in to trade alone.
void CloseLoginDialogs()
{
    // Dialogs of other classes stay open. EndDialog is called directly, so whoever opened the
    // dialog gets Cancel, just as if he had given up.
    for (CDialog* const dialog : GetOpenDialogs())
        if (dynamic_cast<CLoginTrade2Dlg*>(dialog) || dynamic_cast<CPasswordInputDlg*>(dialog) ||
            dynamic_cast<CUserIdSettingsDlg*>(dialog))
            dialog->EndDialog(DialogResult::Cancel);
}

// The identity must come trimmed and in capitals, as the configured start is brought to that form
// here. With the setting " ab" and the switch at 1, "AB123" is an exception and "XAB1" is not.
bool IsNoCAException(const CTradeSvcConfig& config, const CString& identity)
{
    constexpr int kExceptions = 9000021;
    const CString start = MakeUpper(Trim(config.FormatViewSetting(kExceptions, 2)));
    // The test for an empty start matters: every string starts with an empty one, so the switch
    // alone would make everybody an exception.
    return config.GetViewSettingValue(kExceptions, 1) == 1 && !start.empty() && identity.starts_with(start);
}

// The suffix is added for every kind, the prefix just for the two account kinds. With prefix "P"
// and suffix "-1", the identity "123" becomes "P123-1" as an Account and "123-1" as a Test.
LMP_LOGIN_INFO MakeLoginInfo(const CTradeSvcConfig& config, const TradeCredentials& credentials)
{
    const CLoginInfo& known = GetLoginInfo();
    const bool hasPrefix = credentials.kind == IdentityKind::BranchAccount || credentials.kind == IdentityKind::Account;
    const CString identity = MakeUpper(Trim(credentials.identity));
    const bool isException = IsNoCAException(config, identity);
    return {.type = MapLmpLoginType(credentials.kind),
            .prefix = known.identityPrefix,
            .account = (hasPrefix ? known.identityPrefix : "") + credentials.identity + known.identitySuffix,
            .password = credentials.password,
            .certificateFlag = isException ? 0 : 2,
            .certificateText = isException ? identity : VerifyCAInfo(identity)};
}

// The server's messages come first and the reason last, such as "Locked(E5)". If there is neither
// a description nor a code, a general text stands in, because the callers take an empty failure
// for success.
CString DescribeRefusal(const ITSResultLogin& login)
{
    std::vector<CString> lines = login.messages;
    const bool hasReason = !login.description.empty() || !login.errorCode.empty();
    lines.push_back(hasReason ? Format("%s(%s)", login.description, login.errorCode) : CString(text::LoginFailed));
    return Join(lines, "\n");
}

// Blanks alone count as no rights. HandleConnResult asks for this only if the login to trade is to
// open the program as well.
bool HasExchangeRights(const ITSResultLogin& login)
{
    return !Trim(login.data.SelectSingleNode("Quote/Data/Exch").GetText()).empty();
}

// As orders and certificates have their times, in whichever zone he sits.
CTime GetServerWallClock(const ITSResultLogin& login)
{
    // Without a server time the result stays an empty CTime, instead of an empty time being
    // formatted and read back.
    return login.serverTime != CTime() ? ReadWallClock(FormatServerTime(login.serverTime)) : CTime();
}

// An account that comes with a message can't be used, and the message says why.
std::vector<CString> TakeAccounts(ServiceUser& user, const ITSResultLogin& login, const CString& password)
{
    // The whole record is replaced, so the accounts and the name of an earlier login are gone
    // before the loop fills them again. Without that, a login with a new password would list each
    // account twice.
    user = {.id = login.userID,
            .isLoggedIn = true,
            .password = password,
            .authKey = login.authKey,
            .loginTime = GetServerWallClock(login),
            .certificates = login.certificates,
            .servers = login.servers};
    std::vector<CString> messages = login.messages;
    for (AccInfo account : login.accounts) {
        // The account carries its own copy of the password, which is why a changed password calls
        // for a new login and not just a new entry in the user's record.
        account.password = password;
        if (account.userID.empty()) account.userID = login.userID;
        // The first account with a name to give decides, even if that account is then left out
        // because of its message.
        if (user.name.empty()) user.name = account.fourthText;
        // Of three accounts, one of them with a message, two end up in the user's list and the
        // third adds its text to what is returned.
        if (account.message.empty()) user.accounts.push_back(std::move(account));
        else messages.push_back(account.message);
    }
    return messages;
}

// Their accounts may do nothing until then.
void MarkChangePasswordUsers(CAccountMgr& users, const std::vector<AccInfo>& accounts)
{
    // Two passes, since several accounts can share a user id. In a single pass, a user whose first
    // account has the mark and whose second has not would lose it again.
    for (const AccInfo& account : accounts)
        users.GetItem(account.userID).mustChangePassword = false;
    for (const AccInfo& account : accounts)
        if (account.mustChangePassword) users.GetItem(account.userID).mustChangePassword = true;
}

// What read returns is not looked at. The value begins empty, so a name for which nothing is
// filled in gives an empty string.
CString GetValue(bool (*read)(const CString&, CString&), const char* name)
{
    CString value;
    read(name, value);
    return Trim(value);
}

// Some items need a right of his accounts, which come later than the login to the program and may go sooner.
void RebuildMenus(const CFrameMgr& frames)
{
    // The frames are counted from 0, and the first null ends the loop.
    for (int place = 0; const CMainFrame* const frame = frames.GetMainFrame(place); ++place)
        frame->GetMenus().RebuildMenus();
}
} // namespace

// Null as long as there is no frame manager, or if the trading window is of another class, so
// callers have to check.
CMgrLm2* GetMgrLm2()
{
    return GetFrameMgr() ? dynamic_cast<CMgrLm2*>(FromHandle(GetFrameMgr()->GetTradingWnd())) : nullptr;
}

// The frame manager and the services must exist already, as both are dereferenced here. The status
// gets a reference to an object that is still being built.
CMgrLm2::CMgrLm2()
    : frames_(*GetFrameMgr()), trading_(GetServices()->GetMgrLm()), reports_(std::make_unique<CActReportWnd>()),
      status_(std::make_unique<CTradeStatus>(*this))
{
    using Me = CMgrLm2;
    On(cmd::Login, &Me::LogInToProgram).When([this] {
        return frames_.GetConnectionState() == ConnectState::LoggedOut;
    });
    On(cmd::ConnectService, &Me::DoTradeConnect).When(&Me::MayConnect);
    On(cmd::DisconnectService, &Me::DoTradeDisconnect).When(&Me::IsLoggedIn);
    On(WM_CONNECTIONSTATE, &Me::OnConnectionState);
    On(WM_NEWMAINFRAME, &Me::UpdateStatus);
    On(WM_TRADELINE, &Me::OnTradeLine);
    On(WM_REPORTSETTINGS, &Me::UpdateStatus);
    On(WM_FILLREPORT, &Me::OnReportRecord);
    On(WM_WEBSESSION, &Me::OnWebSession);
    On(WM_LMNEWS, &Me::OnTradeNotify);
    On(WM_ORDERRESULTS, &Me::OnOrderResults);
    On(WM_TRADINGLOSSES, &Me::ListLosses);
    HandleUsers();
}

CMgrLm2::~CMgrLm2() = default;

// One data object for each service, made in the order of the indexes. The window is registered for
// notices after that, because OnTradeNotify goes straight to the data object of the service. The
// first part that can't be created makes the whole creation fail.
bool CMgrLm2::OnCreate()
{
    const CreateStruct hidden{.parent = this, .style = WS_CHILD};
    for (int index = 0; index < trading_.GetServiceCount(); ++index)
        if (!tradeData_.emplace_back(std::make_unique<CTradeSvcKyw2>())->Create(hidden)) return false;
    trading_.RegisterNotifyWnd(GetSafeHwnd());
    return logins_.Create(*this) && requests_.Create(*this) && reports_->Create(hidden) && status_->Create(hidden);
}

void CMgrLm2::OnDestroy()
{
    // Services that are already disconnected are passed over inside DoLogout.
    for (int index = 0; index < trading_.GetServiceCount(); ++index)
        DoLogout(index);
}

std::vector<CCmdTarget*> CMgrLm2::GetSubTargets() { return {&webFunctions_, reports_.get()}; }

void CMgrLm2::UpdateStatus() { status_->Update(); }

void CMgrLm2::OnReportRecord(const COrder& fill) { status_->ShowReportNotice(fill); }

// --- Logging in

void CMgrLm2::LogInToProgram()
{
    // Without a trade login, he logs in to the program first and the same name and password are
    // then tried for trading. With one, the order is reversed: the login to service 0 opens the
    // program.
    if (!IsTradeLogin()) {
        if (frames_.Login()) ConnectSilently();
        return;
    }
    CTradeInitDlg setup(frames_.GetActiveFrame(), trading_);
    // InitAll returns true if there is nothing to show, and the dialog is then skipped. Otherwise
    // Yes means that at least one service is usable. With none, there is no way in and the program
    // ends.
    if (setup.InitAll() || frames_.DoModalDialog(setup) == DialogResult::Yes) DoTradeConnect(0);
    else PostMessage(frames_.GetSafeHwnd(), WM_COMMAND(cmd::Exit));
}

bool CMgrLm2::IsLoggedIn(int index) const { return trading_.TradeConnState(index) == TradeState::Ready; }

bool CMgrLm2::MayConnect(int index) const
{
    const ConnectState state = frames_.GetConnectionState();
    // Normally trading waits for the login to the program. Service 0 under a trade login is the
    // exception, as its login is what brings the program out of LoggedOut.
    const bool isTime =
        state >= ConnectState::LoggedIn || (IsTradeLogin() && index == 0 && state == ConnectState::LoggedOut);
    return isTime && index < trading_.GetServiceCount() && !IsLoggedIn(index) && !IsLoggingIn();
}

void CMgrLm2::DoTradeConnect(int index)
{
    CWnd* const frame = frames_.GetActiveFrame();

    // The service is prepared before the dialog opens, so that he does not type a password for a
    // service that has no settings.
    if (!trading_.InitTSObject(index)) {
        const CString heading = Format("%s(%s)\n", trading_.GetServiceName(index), trading_.GetServiceTSID(index));
        ShowMessage(frame, heading + CString(text::NoBrokerSettings), MB_ICONEXCLAMATION | MB_TOPMOST);
        return;
    }
    CLoginTrade2Dlg dialog(frame, *this, index, LoginPurpose::First);

    frames_.DoModalDialog(dialog);
}

// With what he has just logged in to the program. The quotes go on whatever comes of it, and many want nothing else.
void CMgrLm2::ConnectSilently()
{
    if (!GetSafeHwnd() || !MayConnect(0)) return;
    const CLoginInfo& known = GetLoginInfo();
    HandleConn(0, {known.userName, known.password}, LoginPurpose::First, [this](const CString& failure) {
        // HandleConn has set needsNotice_ before it calls this. It is false for a missing
        // certificate, a version that is too old and a user without trading accounts, so these
        // failures bring no notice here.
        if (failure.empty() || !needsNotice_) return;
        frames_.GetNotices().Show(
            PlainNotice{text::TradeLoginFailed, failure + "\n" + CString(text::TradeLoginAdvice)});
    });
}

void CMgrLm2::OnWebSession()
{
    for (int place = 0; const CMainFrame* const frame = frames_.GetMainFrame(place); ++place)
        for (const CWnd* const owned : frame->GetChildren())
            SendMessage(owned->GetSafeHwnd(), WM_WEBSESSION());
}

// An empty failure passed to outcome means success. The answer comes after this method has
// returned, except when the service can't be prepared: then outcome is called before the return.
void CMgrLm2::HandleConn(int index, const TradeCredentials& credentials, LoginPurpose purpose, Outcome outcome)
{
    // Everything but this is captured by value, since the lambda is called again when the answer
    // arrives and the parameters are long gone by then.
    const auto end = [=, this](const CString& failure) {
        if (!failure.empty()) {
            TradeLog.Warn("The login to trade has failed: %s", failure);
            frames_.AddCommLog(Connection::Reports, failure);
            // A failed login of a further user, or a failed renewal, must not mark a service as
            // disconnected that is still trading. The same holds for lastError_ below.
            if (purpose == LoginPurpose::First) trading_.SetTradeConnState(index, TradeState::Disconnected);
        }
        if (purpose == LoginPurpose::First) lastError_ = failure;
        UpdateStatus();
        outcome(failure);
    };
    // One login at a time: the new one replaces whatever is still waiting for an answer.
    CancelLogin();
    needsNotice_ = true;
    if (!trading_.InitTSObject(index)) return end(trading_.GetLastErrorText());
    const LMP_LOGIN_INFO info = MakeLoginInfo(*trading_.GetTradeSvcConfig(trading_.GetServiceTSID(index)), credentials);
    logins_.Ask(
        LmpRequest_Login(*trading_.GetTSObject(index), info), kLoginPatience, [=, this](const ResultPtr& result) {
            const std::optional<ITSResultLogin> login = LmpResult_Login(result);
            // No login could be read from the answer. A null result means that none came in time,
            // while one that is there can describe its own failure.
            if (!login) return end(result ? DescribeFailure(result) : CString(text::TradeLoginTimedOut));
            const bool lacksCertificate = login->code != 0 && ToInt(login->errorCode) == kNoCertificate;
            const bool isTooOld = login->code == ITSResultLogin::kMustUpdate;
            needsNotice_ = !lacksCertificate && !isTooOld && login->errorCode != kNoAccounts;
            const CString failure = HandleConnResult(index, *login, credentials.password, purpose);
            if (failure.empty()) CompareWithLogin(login->userID, credentials.password);
            // The outcome is reported before the two steps below, since LeadToUpdate may close the
            // dialog that waits for it.
            end(failure);
            if (isTooOld) LeadToUpdate(failure);
            if (lacksCertificate) VerifyNoCAConfirm(trading_.GetServiceTSID(index), credentials.identity);
        });
    UpdateStatus();
}

void CMgrLm2::LeadToUpdate(const CString& reason)
{
    // Once he is logged in to the program, the version check takes over and the dialogs stay.
    // Before that, they are closed and the main window is told the reason by a posted message,
    // handled after this answer is done with.
    if (KYSIsLogin()) return GetServices()->GetMgrKys().VersionCheck();
    CloseLoginDialogs();
    PostMessage(frames_.GetSafeHwnd(), WM_VERSIONERROR(reason));
}

void CMgrLm2::CancelLogin()
{
    if (!IsLoggingIn()) return;
    logins_.CancelAll();
    UpdateStatus();
}

// Nothing changes unless all is well.
CString CMgrLm2::HandleConnResult(int index, const ITSResultLogin& login, const CString& password, LoginPurpose purpose)
{
    CServiceUIDStore& store = *trading_.GetUIDStore(index);
    // Settled before ClearAll, which would leave no owner to compare with. Case does not count:
    // with the owner "A1", "a1" passes as OtherAccount and is turned away as FurtherUser.
    const bool isOwner = CompareNoCase(login.userID, store.GetOwnerUID()) == 0;
    const bool opensProgram = purpose == LoginPurpose::First && frames_.GetConnectionState() == ConnectState::LoggedOut;
    if (login.code != 0) return DescribeRefusal(login);
    // A test account may come without any accounts; for everybody else that is a refusal.
    if (login.userID.empty() || (login.accounts.empty() && !login.isTestAccount)) return text::NoTradeAccount;
    // These logins build on one that is in force, and he may have logged out while the answer was
    // under way.
    if (purpose != LoginPurpose::First && !IsLoggedIn(index)) return text::TradeLoginCancelled;
    if (purpose == LoginPurpose::OtherAccount && !isOwner) return text::NotTheSameIdentity;
    if (purpose == LoginPurpose::FurtherUser && isOwner) return text::UserIsLoggedIn;
    if (opensProgram && !HasExchangeRights(login)) return text::NoRights;

    // A first login starts with an empty store. The other purposes add to the users who are in it
    // or replace one of them.
    if (purpose == LoginPurpose::First) store.ClearAll();
    DueChecks& due = dueChecks_[{index, login.userID}];
    due.messages = TakeAccounts(store.AddUID(login.userID), login, password);
    TradeLog.Info("Logged in to trade with %d accounts", login.accounts.size());
    // A further user does not trade yet, so the program-wide values and the trading data below
    // stay those of the owner.
    if (purpose == LoginPurpose::FurtherUser) return {};

    GetLoginInfo().isTestAccount = login.isTestAccount;
    KYSSetExtra(login.loginExtra);
    KYSSetTradeExtra(login.tradeExtra);
    due.hasBirthday = GetValue(KYSGetExtraValue, "Birthday") == "Y";
    for (const LmTradingDate& day : login.dates)
        CTradeSvcKyw2::SetTDate(trading_.GetServiceTSID(index), day);
    if (purpose == LoginPurpose::OtherAccount) {
        // StartTrading hands the service the accounts with the new password. DoLogout would not do
        // in place of StopTrading, as it would clear the store that has just been filled.
        StopTrading(index);
        StartTrading(index);
        return {};
    }
    // DoLogout noted this id if somebody else was the owner when it left. The erase makes sure he
    // is told once that he trades as himself again.
    if (tradedAsOthers_.erase({index, login.userID}) > 0)
        due.messages.push_back(Format(text::TradesHimself, store.FindUID(login.userID)->Describe()));
    store.SetLoginUID(login.userID);
    store.SetMultiUID(ToInt(GetValue(KYSGetTradeExtraValue, "MultiUID")));
    // The store is filled and the login id set before DoReLogin, because OnConnectionState
    // recognizes the pending login by an owner who is not logged in yet.
    if (opensProgram) {
        TakeCustomer(login.userID, password);
        GetServices()->GetMgrKys().DoReLogin(); // OnConnectionState goes on
    } else {
        FinishLogin(index);
    }
    return {};
}

// His folders are known only once he is logged in to the program.
void CMgrLm2::FinishLogin(int index)
{
    CServiceUIDStore& store = *trading_.GetUIDStore(index);
    store.Load(GetUserDataFolder());
    // The first service to trade becomes the active one and brings the account settings with it. A
    // second service leaves both alone. The settings are loaded before StartTrading, which writes
    // its password marks into the same account manager.
    if (!IsTrading()) {
        DealMgr()->SetActService(trading_.GetServiceTSID(index));
        trading_.GetAccountMgr().Load(GetUserDataFolder(), store.GetLoginUID());
    }
    StartTrading(index);
    // The key is the owner, whom RunDueChecks looks up. He need not be the one who logged in, as
    // the comparison in DoLogout shows.
    dueChecks_[{index, GetOwner(index)->id}].hasStartMessage = true;
    if (const CMainFrame* const frame = frames_.GetActiveFrame()) PostMessage(frame->GetSafeHwnd(), WM_SHOWNOTICE());
}

// There must be an owner in the store, as he is dereferenced without a check.
void CMgrLm2::StartTrading(int index)
{
    ITSObject& service = *trading_.GetTSObject(index);
    const ServiceUser& user = *GetOwner(index);
    LmpUseServers(service, user.servers);
    // On a renewed login the service still holds the accounts with the old password, so they are
    // dropped before the new ones are added.
    service.ResetAccounts();
    for (const AccInfo& account : user.accounts)
        service.AddAccount(account);
    for (const CAInfo& certificate : user.certificates)
        service.AddCAInfo(certificate);
    const CString id = trading_.GetServiceTSID(index);
    CheckCAReminders(user.certificates, user.id, GetServiceAddress(ServiceAddress::CertificateReminder, id));
    MarkChangePasswordUsers(trading_.GetAccountMgr(), user.accounts);
    CMultiAccountDlg::ApplyDefaults(user.id);

    // Ready is set once accounts, certificates and password marks are in place, since IsLoggedIn
    // tells everybody else from here on that the service can be used.
    trading_.SetTradeConnState(index, TradeState::Ready);
    GetTradeData(index).StartProcTradeData(service.shared_from_this());
    DealMgr()->UpdateAccount(trading_.GetServiceTSID(index));
    PostMessage(StockMgr()->GetSafeHwnd(), WM_REFRESHQUERY(HWND(), AccountKind::Any));
    RebuildMenus(frames_);
    checks_.Start(kChecksPeriod);
}

// As long as the main window is busy, it returns without stopping checks_, so what is due is not
// lost but waits for a later run.
void CMgrLm2::RunDueChecks()
{
    CMainFrame* const frame = frames_.GetActiveFrame();
    if (isChecking_ || !frame || !frame->IsWindowEnabled() || frames_.HasModalDialog()) return;
    // Stopped before the dialogs open, not after: an order refused meanwhile starts it again, and
    // that start must survive.
    checks_.Stop();
    // The dialogs below keep messages running, which could lead back into this method. The flag
    // keeps a second round from opening on top of the first.
    isChecking_ = true;
    if (std::exchange(isExchangeInfoDue_, false))
        if (CExchQuoteInfoDlg remarks(frame); remarks.HasRows()) frames_.DoModalDialog(remarks);
    if (refusedSession_) AskForNewPassword();
    for (int index = 0; index < trading_.GetServiceCount(); ++index) {
        // Looked up anew for each service, because he may have logged out while an earlier dialog
        // was open.
        const ServiceUser* const user = IsLoggedIn(index) ? GetOwner(index) : nullptr;
        if (!user) continue;
        // The entry is taken out of the map, so it is shown once, and a logout during the dialogs,
        // which erases the entries of its service, can't pull it away.
        const auto due = dueChecks_.extract({index, user->id});
        if (!due) continue;
        if (CMainFrame* const active = frames_.GetActiveFrame(); active && due.mapped().hasStartMessage)
            ShowStartMessage(*active, DealMgr()->GetHtmlTextMessage("StartMessage", trading_.GetServiceTSID(index)));
        CLoginChecks(*this, index, *user).Run(due.mapped().messages, due.mapped().hasBirthday);
    }
    isChecking_ = false;
}

// False if nobody owns the service. The mark itself comes from MarkChangePasswordUsers.
bool CMgrLm2::MustChangePassword(int index) const
{
    const ServiceUser* const user = GetOwner(index);
    return user && trading_.GetAccountMgr().GetItem(user->id).mustChangePassword;
}

// He has changed it elsewhere, and each request carries the old one.
void CMgrLm2::AskForNewPassword()
{
    const int index = GetActiveIndex();
    // A new login has another session, so a refusal that belongs to the old one no longer counts.
    const auto isSameLogin = [this, index] {
        return IsLoggedIn(index) && trading_.GetTSObject(index)->GetSession() == refusedSession_;
    };
    const auto wantsToEnterIt = [this, index] {
        constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION;
        const TextId question = MustChangePassword(index) ? text::PasswordIsDue : text::PasswordIsRefused;
        return ShowMessage(frames_.GetActiveFrame(), question, kQuestion) == DialogResult::Yes;
    };
    // Asked again after the question, since he may have logged out or in anew while it was open.
    if (isSameLogin() && wantsToEnterIt() && isSameLogin())
        LoginUID(index, GetOwner(index)->id, frames_.GetActiveFrame());
    refusedSession_.reset(); // what was refused while he was asked is answered too
}

// --- Logging out

void CMgrLm2::DoTradeDisconnect(int index)
{
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2 | MB_TOPMOST;
    // Here the login to trade and the login to the program are one, so both end together;
    // OnConnectionState logs out the services when LoggedOut is reported.
    if (IsTradeLogin() && index == 0) {
        frames_.EndLogin();
        return;
    }
    const CString question = trading_.GetServiceName(index) + "\n" + CString(text::ConfirmLogout);
    // Noted before the question, which can stay open for long, to be compared afterwards.
    const CString trader = DealMgr()->DescribeTrader();
    if (!ConfirmLeaving(frames_.GetActiveFrame(), question, kQuestion)) return;
    if (DealMgr()->DescribeTrader() != trader) return; // he has gone meanwhile, and another one has come
    DoLogout(index);
    RebuildMenus(frames_);
}

// With two unanswered orders and nothing waiting, just the first sentence is returned; with
// neither, the text is empty.
CString CMgrLm2::ListLosses()
{
    const ITaskMgr* const touched = CAlertAppServices::Get().GetTaskManager();
    const int waiting = touched ? touched->CountWaiting() : 0, unanswered = DealMgr()->GetUnanswered();
    return (unanswered > 0 ? Format(text::LeavesUnanswered, unanswered) : CString()) +
           (waiting > 0 ? Format(text::LeavesTouched, waiting) : CString());
}

// A service without a store, or one that is already disconnected, is left as it is, so a second
// call does nothing.
void CMgrLm2::DoLogout(int index)
{
    CServiceUIDStore* const store = trading_.GetUIDStore(index);
    if (!store || trading_.TradeConnState(index) == TradeState::Disconnected) return;
    DismissOwner(index);
    // The users who are logged in are known from the store alone, so their logouts are sent before
    // it is cleared.
    for (const ServiceUser& user : store->GetUsers())
        if (user.isLoggedIn) SendLogoutRequest(index, user.id);
    if (store->GetOwnerUID() != store->GetLoginUID()) tradedAsOthers_.emplace(index, store->GetLoginUID());
    store->ClearAll();
    std::erase_if(dueChecks_, [index](const auto& due) { return due.first.first == index; });
    relogin_.Stop();
    // If nothing trades any more, a service that is still logged in becomes the active one. The
    // accounts are saved and emptied below only if none was found.
    for (int other = 0; other < trading_.GetServiceCount(); ++other)
        if (!IsTrading() && IsLoggedIn(other)) DealMgr()->SetActService(trading_.GetServiceTSID(other));
    if (IsTrading()) return;
    // Saved before the assignment below empties the manager, or his settings would be lost.
    trading_.GetAccountMgr().Save();
    trading_.GetAccountMgr() = {};
}

// Nothing of his stays on the screen. A user who only begins anew, as with a new password, keeps his reports.
void CMgrLm2::DismissOwner(int index)
{
    CloseUserNotices(); // while what has asked him is still there
    StopTrading(index);
    reports_->Forget(trading_.GetServiceTSID(index));
}

// Nothing of this user is asked or signed from here on.
void CMgrLm2::StopTrading(int index)
{
    requests_.CancelAll();
    GetTradeData(index).StopProcTradeData();
    // The certificates are reached through the owner, so the store must still hold him; DoLogout
    // therefore clears it afterwards.
    if (const ServiceUser* const user = GetOwner(index)) ResetCA(user->certificates);
    trading_.SetTradeConnState(index, TradeState::Disconnected);
    // The check for null matters as OnDestroy leads here too.
    if (DealMgr()) DealMgr()->UpdateAccount(trading_.GetServiceTSID(index));
}

void CMgrLm2::SendLogoutRequest(int index, const CString& userID)
{
    LmpRequest_Logout(*trading_.GetTSObject(index), {.prefix = GetLoginInfo().identityPrefix, .userID = userID})
        ->Call();
}

// --- What happens meanwhile

// A login that the program renews by itself leaves the trading alone.
void CMgrLm2::OnConnectionState(ConnectState state)
{
    if (state == ConnectState::LoggedOut) {
        // The login is cancelled before its dialogs close, so that no answer comes for a dialog
        // that is gone.
        CancelLogin();
        CloseLoginDialogs();
        for (int index = 0; index < trading_.GetServiceCount(); ++index)
            DoLogout(index);
        lastError_.clear();
        isOnePassword_ = false;
        isExchangeInfoDue_ = false;
    } else if (state == ConnectState::LoggedIn) {
        // An owner who is not logged in is one whom HandleConnResult left waiting while the
        // program logged in. When the program merely renews its login, the service is still Ready
        // and nothing happens.
        if (GetOwner(0) && !IsLoggedIn(0)) FinishLogin(0);
        // A trade login reaches this point through DoReLogin even the first time, so it is let in
        // whatever IsRenewing says. The remarks themselves wait for DataConnected.
        isExchangeInfoDue_ = !GetServices()->GetMgrKys().IsRenewing() || IsTradeLogin();
    } else if (state == ConnectState::DataConnected && isExchangeInfoDue_) {
        checks_.Start(kChecksPeriod);
    }
    UpdateStatus();
}

// What the lists could not learn while the server was silent they ask for now.
void CMgrLm2::OnTradeLine()
{
    UpdateStatus();
    if (IsTrading() && GetTradeData(GetActiveIndex()).IsAnswering())
        PostMessage(StockMgr()->GetSafeHwnd(), WM_REFRESHQUERY(HWND(), AccountKind::Any));
}

// Whoever had no answer has to ask again, even if the server is back before anybody looks.
void CMgrLm2::NoteSilence(const ResultPtr& result)
{
    // If the data already counts as unanswered, there is nothing new to note.
    if (!IsTrading() || !GetTradeData(GetActiveIndex()).IsAnswering()) return;
    CTradeSvcKyw2& data = GetTradeData(GetActiveIndex());
    // Refused and not even sent: this result is noted as the answer for all kinds of accounts. A
    // null result, or one that did go out, makes the lists ask again instead.
    const bool hasNoWay =
        result && result->code == ITSResult::Refused && result->delivery == ITSResult::Delivery::NotSent;
    if (!hasNoWay) return data.AskForListsAgain();
    data.NoteAnswer(AccountKind::Any, result);
    data.WakeTradeData();
}

void CMgrLm2::OnTradeNotify(const LmTradeNotify& notify)
{
    using enum LmTradeNotify::Kind;
    const int index = trading_.FindServiceIndex(notify.service);
    // A notice for a service that is not in the list is dropped.
    if (index < 0) return;
    CTradeSvcKyw2& data = GetTradeData(index);
    if (notify.hasFill || notify.kind == Lists) data.MarkHoldingPending(notify.accountKind, notify.account);
    // While the data counts as unanswered, a notice of whatever kind is a reason to try the server
    // again. A fill that arrives then both marks the holdings and wakes the data.
    if (notify.kind == Connection || !data.IsAnswering()) data.WakeTradeData();
}

// An order that went wrong may be the first sign that the server is gone.
void CMgrLm2::OnOrderResults(const OrderResults& results)
{
    for (const COrder& order : results.orders) {
        const int index = trading_.FindServiceIndex(order.TSID);
        if (index < 0 || order.ErrMsg.empty()) continue;
        GetTradeData(index).WakeTradeData();
        // This refusal is recognized by its text, and counts only while the user is still marked
        // as having to change his password.
        const bool isDue = order.ErrMsg == CString(text::CheckPasswordDue) && MustChangePassword(index);
        if (order.ErrCode != kWrongPassword && !isDue) continue;
        // The session is kept, not the order, so ten refused orders of one login lead to one
        // question. AskForNewPassword compares it with the session in force by then.
        refusedSession_ = trading_.GetTSObject(index)->GetSession();
        checks_.Start(kChecksPeriod);
    }
    // The reports get the whole set, with the orders that went well and those the loop passed
    // over.
    reports_->TellResults(results);
}
