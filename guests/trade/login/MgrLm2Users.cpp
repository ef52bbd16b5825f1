// Further user ids, passwords, and the menus that lead to them.
#include "KYSProxy/KYSProxy.h"
#include "base/AppSettings.h"
#include "base/UserFolders.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "kyUtil/DialogGuard.h"
#include "kyUtil/RequestTracker.h"
#include "program/TradingWnd.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Frame.h"
#include "resources/commands/TradeLogin.h"
#include "resources/commands/Trading.h"
#include "resources/texts/Login.h"
#include "resources/texts/TradeLogin.h"
#include "services/KywMgr.h"
#include "services/ServiceUIDStore.h"
#include "services/TradeSvcConfig.h"
#include "trade/login/Certificates.h"
#include "trade/login/LoginDialogs.h"
#include "trade/login/MgrLm2.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"

namespace
{
bool OffersAcquisitions()
{
    constexpr int kAcquisitions = 9000008, kInMenus = 7;
    const CTradeSvcConfig* const config =
        DealMgr() ? GetServices()->GetMgrLm().GetTradeSvcConfig(DealMgr()->GetActServiceTSID()) : nullptr;
    return config && config->GetViewSettingValue(kAcquisitions, kInMenus) == 1;
}
} // namespace

// Several of these commands lead to a modal dialog through GetOwner or FindLoginUser. Their
// conditions keep those calls from running for a service that has no login, since the handlers
// look at the active index again themselves.
void CMgrLm2::HandleUsers()
{
    using Me = CMgrLm2;
    On(cmd::TradingServices, [] {}); // a sub-menu, filled when it opens
    On(cmd::TradingUsers, &Me::EditUsers).When(&Me::ManagesUsers);
    On(cmd::UserIdSettings, &Me::EditUsers).When(&Me::ManagesUsers);
    On(cmd::SwitchTradingUser, &Me::SwitchToUser).When(&Me::ManagesUsers).Checked(&Me::IsOwner);
    On(cmd::LoginOtherAccount, &Me::LoginOtherAccount).When(&Me::IsTrading);
    for (const CommandId command : {cmd::DefaultAccounts, cmd::MaintainAccounts})
        On(command, &Me::ChooseDefaultAccounts).When(&Me::IsTrading);
    On(cmd::ChangeTradePassword, &Me::ChangeTradePassword).When(&Me::IsTrading);
    // The user is looked up anew at the moment of the command and may be null by then;
    // ChangePassword returns at once in that case.
    On(cmd::ChangeLoginPassword, [this] { ChangePassword(FindLoginUser()); }).When([] {
        return GetLoginInfo().autoLogin != AutoLogin::Fixed;
    });
    On(WM_INITCOMMANDSPOPUP, &Me::OnInitPopup);
    On(WM_NEWPASSWORD, &Me::OnNewPassword);
}

// One password for both logins is changed at the trading service, which must not be left with the old one.
CommandFace CMgrLm2::GetCommandFace(CommandId id)
{
    const bool isForLoginService = id.value == cmd::ChangeLoginPassword.value && !FindLoginUser();
    return isForLoginService ? CommandFace() : CWnd::GetCommandFace(id);
}

// The face is asked first, so that a command which GetCommandFace leaves to the login service is
// not run here after all.
bool CMgrLm2::DoCommand(CommandId id) { return GetCommandFace(id).isHandled && CWnd::DoCommand(id); }

// Without a deal manager this is -1, so callers test IsLoggedIn or IsTrading before they
// dereference the store of that index.
int CMgrLm2::GetActiveIndex() const
{
    return DealMgr() ? trading_.FindServiceIndex(DealMgr()->GetActServiceTSID()) : -1;
}

// The pointer leads into the store's own list. Other methods compare it by address to tell whether
// an entry is the user who trades, and it must not be kept across a dialog or a wait.
const ServiceUser* CMgrLm2::GetOwner(int index) const
{
    const CServiceUIDStore* const store = trading_.GetUIDStore(index);
    return store ? store->FindUID(store->GetOwnerUID()) : nullptr;
}

// --- User ids

bool CMgrLm2::ManagesUsers() const
{
    // The order counts: only an active service with a login is known to have a store that can be
    // dereferenced.
    return IsTrading() && trading_.GetUIDStore(GetActiveIndex())->GetUIDStoreManageFlag();
}

bool CMgrLm2::IsOwner(int place) const
{
    const CServiceUIDStore* const store = FindServiceUIDStore();
    // A menu entry can outlive its user, so a place past the end is simply not the owner: with two
    // users, place 2 gives false.
    return store && place < std::ssize(store->GetUsers()) && &store->GetUsers()[place] == GetOwner(GetActiveIndex());
}

void CMgrLm2::EditUsers()
{
    // The guard is declared before the dialog and so outlives it; the check holds for as long as
    // the users are being edited.
    CSingleDBChecker guard;
    if (!guard.Check(frames_.GetActiveFrame())) return;
    CUserIdSettingsDlg dialog(frames_.GetActiveFrame(), *this, GetActiveIndex());
    frames_.DoModalDialog(dialog);
}

void CMgrLm2::SwitchToUser(int place)
{
    const std::vector<ServiceUser>& users = FindServiceUIDStore()->GetUsers();
    // The id is copied because SwitchServiceUser takes a reference and opens dialogs, during which
    // the list it came from may change.
    if (place < std::ssize(users))
        SwitchServiceUser(GetActiveIndex(), CString(users[place].id), frames_.GetActiveFrame());
}

bool CMgrLm2::LoginUID(int index, const CString& userID, CWnd* owner)
{
    // Ids are compared without regard to case. The id that trades already logs in as OtherAccount,
    // and a different one only joins the list as FurtherUser.
    const bool isOwner = CompareNoCase(userID, trading_.GetUIDStore(index)->GetOwnerUID()) == 0;
    CPasswordInputDlg dialog(
        owner, *this, index, userID, isOwner ? LoginPurpose::OtherAccount : LoginPurpose::FurtherUser);
    return frames_.DoModalDialog(dialog) == DialogResult::Ok;
}

// Without the one who trades, the login's own user does again.
bool CMgrLm2::HandleDisconnUID(int index, const CString& userID, CWnd* owner)
{
    CServiceUIDStore& store = *trading_.GetUIDStore(index);
    // The switch can fail or be declined, so nothing is assumed afterwards: the user is looked up
    // again, and stays if he still trades. The login's own user is never removed here.
    if (CompareNoCase(userID, store.GetOwnerUID()) == 0) SwitchServiceUser(index, store.GetLoginUID(), owner);
    const ServiceUser* const user = store.FindUID(userID);
    if (!user || user == GetOwner(index) || user->id == store.GetLoginUID()) return false;
    if (user->isLoggedIn) SendLogoutRequest(index, userID);
    // The key is read through the pointer into the store, so this must come before ClearUID takes
    // the entry away.
    dueChecks_.erase({index, user->id});
    store.ClearUID(userID);
    return true;
}

void CMgrLm2::SwitchServiceUser(int index, const CString& userID, CWnd* owner)
{
    CServiceUIDStore& store = *trading_.GetUIDStore(index);
    const auto canSwitch = [&] { // his login may end while he is asked
        const ServiceUser* const user = IsLoggedIn(index) ? store.FindUID(userID) : nullptr;
        return user && user->isLoggedIn && user != GetOwner(index);
    };
    // The result of the login is not needed, because canSwitch reads the store afresh. A cancelled
    // dialog leaves the user logged out, and the switch ends there.
    if (const ServiceUser* const user = store.FindUID(userID); user && !user->isLoggedIn)
        LoginUID(index, userID, owner);
    // The first test spares him the question about losses when no switch is possible or he trades
    // already. The second is needed because the question itself takes time.
    if (!canSwitch() || !ConfirmLosses(owner, text::ConfirmOtherUser) || !canSwitch()) return;
    // The old owner is dismissed while he is still the primary one, and trading starts only once
    // the new id is set. Another order would have these steps work on the wrong user.
    DismissOwner(index);
    store.SetPrimaryUID(store.FindUID(userID)->id);
    StartTrading(index);
}

void CMgrLm2::LoginOtherAccount()
{
    CLoginTrade2Dlg dialog(frames_.GetActiveFrame(), *this, GetActiveIndex(), LoginPurpose::OtherAccount);
    frames_.DoModalDialog(dialog);
}

void CMgrLm2::ChooseDefaultAccounts()
{
    const ServiceUser* const user = GetOwner(GetActiveIndex());
    CMultiAccountDlg dialog(frames_.GetActiveFrame(), user ? user->id : CString());
    frames_.DoModalDialog(dialog);
}

// --- Passwords

// The user of the program's login, where one password serves both.
const ServiceUser* CMgrLm2::FindLoginUser() const
{
    const CLoginInfo& known = GetLoginInfo();
    // All three must hold: the login's name is in the active store, that user is logged in, and
    // both passwords are equal. If they differ, the result is null and the two passwords are
    // changed separately.
    const ServiceUser* const user =
        IsTrading() ? trading_.GetUIDStore(GetActiveIndex())->FindUID(known.userName) : nullptr;
    return user && user->isLoggedIn && user->password == known.password ? user : nullptr;
}

void CMgrLm2::ChangePassword(const ServiceUser* user)
{
    if (!user) return;
    CChangeTradePwdDlg dialog(frames_.GetActiveFrame(), *this, GetActiveIndex(), *user);
    frames_.DoModalDialog(dialog);
}

// True means that the trading service has taken the new password. The text in trouble can be
// filled even then, when the program's login has kept its old one, so callers should read both.
bool CMgrLm2::ChangePwd(int index, const CString& userID, const CString& password, CString& trouble)
{
    constexpr int kPatience = 120;
    const ServiceUser* const user = IsLoggedIn(index) ? trading_.GetUIDStore(index)->FindUID(userID) : nullptr;
    if (!user || !user->isLoggedIn) {
        trouble = text::NotLoggedInYet;
        return false;
    }
    // Both values are taken before the wait. The entry may be gone afterwards, and TakeNewPassword
    // changes the password by which FindLoginUser recognises him.
    const CString old = user->password;
    const bool isLoginPassword = user == FindLoginUser();
    const RequestPtr request = LmpRequest_ChangePwd(*trading_.GetTSObject(index),
                                                    {.userID = userID, .oldPassword = old, .newPassword = password});
    request->Call();
    CRequestTracker().Wait(request->GetDone(), kPatience);

    const ResultPtr result = request->GetResult();
    const std::optional<LmVerdict> verdict = LmpResult_ChangePwd(result);
    // An unknown delivery is told apart from a refusal, since the server may have changed the
    // password although no answer came. The stored password is left alone whenever there is no
    // verdict with code 0.
    if (!result || result->delivery == ITSResult::Delivery::Unknown) trouble = text::PasswordOutcomeUnknown;
    else if (!verdict) trouble = DescribeFailure(result);
    else if (verdict->code != 0) trouble = Format("%s(%s)", verdict->description, verdict->errorCode);
    if (!verdict || verdict->code != 0) return false;

    TakeNewPassword(userID, old, password);
    const bool isStillHis = CompareNoCase(GetLoginInfo().userName, userID) == 0; // another may have come meanwhile
    // The login service follows only after the trading service has agreed. If it refuses, the two
    // passwords differ from now on, so isOnePassword_ is cleared while the result stays true.
    if (isLoginPassword && isStillHis && GetSafeHwnd() && !GetServices()->GetMgrKys().ApplyNewPassword(password)) {
        isOnePassword_ = false;
        const CString why = KYSLastError();
        trouble = Format(text::LoginPasswordStays, why.empty() ? CString(text::PasswordNotChanged) : why);
    }
    return true;
}

// Each request carries it, and the lines of the reports do when they are mended.
void CMgrLm2::TakeNewPassword(const CString& userID, const CString& old, const CString& password)
{
    for (int index = 0; index < trading_.GetServiceCount(); ++index) {
        CServiceUIDStore& store = *trading_.GetUIDStore(index);
        const ServiceUser* const known = store.FindUID(userID);
        // Only entries that still hold the old password are touched. A repeated call with the same
        // change therefore finds nothing to do and does not restart trading twice.
        if (!known || !known->isLoggedIn || known->password != old) continue;
        ServiceUser& user = store.AddUID(userID);
        user.password = password;
        for (AccInfo& account : user.accounts) {
            account.password = password;
            // An account may be listed under this user and yet belong to another id; it gets the
            // password, but its own demand for a change remains.
            if (CompareNoCase(account.userID, userID) == 0) account.mustChangePassword = false;
        }
        // The restart comes after the entry and its accounts are updated, so that it reads the new
        // password. Users who are not trading need none.
        if (&user != GetOwner(index) || !IsLoggedIn(index)) continue;
        StopTrading(index);
        StartTrading(index);
    }
}

void CMgrLm2::OnNewPassword(const CString& old)
{
    // The message brings the old password alone; the login data must hold the new one before it
    // arrives.
    TakeNewPassword(GetLoginInfo().userName, old, GetLoginInfo().password);
}

// Of a password that he has changed on the brokerage's page nobody tells, and the next renewal of his login needs it.
void CMgrLm2::CompareWithLogin(const CString& userID, const CString& password)
{
    CLoginInfo& known = GetLoginInfo();
    if (CompareNoCase(userID, known.userName) != 0) return;
    // Once equal, the two count as one password for good. After a login with A for both, a later
    // trading login with B makes B the saved login password too. If they were never equal, B
    // leaves it untouched.
    isOnePassword_ |= password == known.password;
    if (!isOnePassword_ || password == known.password) return;
    known.password = password;
    known.Save(GetUserSettings("Settings"));
}

// He changes it on the brokerage's page, so the one that this login knows is good for nothing afterwards.
void CMgrLm2::CheckFirstLoginPassword(int index)
{
    constexpr int kReloginDelay = 1'500;
    ShowMessage(frames_.GetActiveFrame(), text::FirstPassword, MB_ICONEXCLAMATION);
    // The login may have ended while the message stood open.
    if (!IsLoggedIn(index)) return;
    webFunctions_.QueryGenAPI("eChangPwdTrust", {}, [this](bool isOpened) {
        // If the page cannot be opened, the program's own dialog takes its place, by a posted
        // command that runs after this answer has been dealt with.
        if (!isOpened) PostMessage(GetSafeHwnd(), WM_COMMAND(cmd::ChangeTradePassword));
        else if (DealMgr()->GetTradeDefaultSetting().logsInAfterNewPassword) relogin_.StartOnce(kReloginDelay);
    });
}

void CMgrLm2::LogInAgain()
{
    const int index = GetActiveIndex();
    if (!IsLoggedIn(index)) return;
    const CString user = GetOwner(index)->id;
    if (user != trading_.GetUIDStore(index)->GetLoginUID()) { // the others need no new login
        LoginUID(index, user, frames_.GetActiveFrame());
        return;
    }
    // Where the program's login is the trading login, service 0 cannot be left alone, so the whole
    // login ends. Other services log out by themselves.
    if (IsTradeLogin() && index == 0) GetServices()->GetMgrKys().Logout();
    else DoLogout(index);
    lastError_ = text::ChangePasswordFirst; // the login's window begins with it
    // Posted rather than called, so this timer call is over and lastError_ is set before the
    // connection begins.
    PostMessage(GetSafeHwnd(), WM_COMMAND({cmd::ConnectService.first + index}));
}

// --- Menus

void CMgrLm2::OnInitPopup(CMenu& menu, CommandId opener)
{
    // The users' menu is known by its UserIdSettings item and not by its opener, so it is found
    // wherever it hangs. Where users cannot be managed, sub-menus that hold it are taken out of
    // the opened menu.
    const auto isUserSettings = [](const CMenu::Item& item) { return item.command.value == cmd::UserIdSettings.value; };
    const auto holdsUsers = [&](const CMenu& items) { return std::ranges::any_of(items.GetItems(), isUserSettings); };
    if (opener.value == cmd::TradingServices.value) BuildTradeMenu(menu);
    else if (holdsUsers(menu)) BuildTradeUserMenu(menu);
    if (opener.value == cmd::SystemMenu.value && !OffersAcquisitions()) menu.Remove(cmd::PublicAcquisition);
    if (ManagesUsers()) return;
    std::erase_if(menu.GetItems(), [&](const CMenu::Item& item) { return item.popup && holdsUsers(*item.popup); });
}

void CMgrLm2::BuildTradeMenu(CMenu& menu)
{
    menu = {};
    for (int index = 0; index < trading_.GetServiceCount(); ++index) {
        const bool isAlone = trading_.GetServiceCount() == 1;
        // A single service puts its entries straight into the menu; several get a sub-menu each.
        // The command carries the index: service 2 has ConnectService.first + 2.
        CMenu& items = isAlone ? menu : menu.AppendPopup(EscapeMenuText(trading_.GetServiceName(index)));
        items.Append(text::TradingLogin, {cmd::ConnectService.first + index});
        items.Append(text::TradingLogout, {cmd::DisconnectService.first + index});
    }
    menu.AppendSeparator();
    menu.Append(text::OtherAccountItem, cmd::LoginOtherAccount);
    menu.Append(text::TradePasswordItem, cmd::ChangeTradePassword);
    menu.Append(text::DefaultAccountsItem, cmd::DefaultAccounts);
    menu.AppendSeparator();
    webFunctions_.FillMenu(menu.AppendPopup(text::WebFunctionsItem));
}

void CMgrLm2::BuildTradeUserMenu(CMenu& menu) const
{
    // Entries from the last opening go first, then the separator left at the end; otherwise the
    // menu would grow each time. The UserIdSettings item that brought us here keeps it from being
    // empty at back().
    std::erase_if(menu.GetItems(), [](const CMenu::Item& item) {
        return item.command.value >= cmd::SwitchTradingUser.first && item.command.value <= cmd::SwitchTradingUser.last;
    });
    if (menu.GetItems().back().IsSeparator()) menu.GetItems().pop_back();
    if (!ManagesUsers()) return;
    menu.AppendSeparator();
    // Commands follow the order of the store's list, which SwitchToUser and IsOwner index by
    // place: the third user gets first + 2 and is place 2.
    for (int command = cmd::SwitchTradingUser.first; const ServiceUser& user : FindServiceUIDStore()->GetUsers()) {
        const CString state = user.isLoggedIn ? text::LoggedIn : text::LoggedOut;
        menu.Append(EscapeMenuText(Format("%s (%s)", user.Describe(), state)), {command++});
    }
}
