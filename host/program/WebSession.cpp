#include "program/WebSession.h"

#include "KYLog/KYLog.h"
#include "base/CommandLine.h"
#include "base/LoginInfo.h"
#include "core/UrlText.h"
#include "frame/MainFrame.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeMessages.h"
#include "program/FrameMgr.h"
#include "program/TradingWnd.h"
#include "resources/commands/Connection.h"
#include "resources/texts/Login.h"
#include "services/KywMgr.h"
#include "ui/MessageBox.h"

namespace
{
// What is missing is empty.
struct SessionValues {
    CString user;
    CString session;
    CString token;
};

SessionValues ReadValues(const CString& argument)
{
    SessionValues values;
    for (const CString& pair : Split(UrlDecode(argument), "&")) {
        if (pair.starts_with("a=")) values.user = Mid(pair, 2);
        if (pair.starts_with("b=")) values.session = Mid(pair, 2);
        if (pair.starts_with("c=")) values.token = Mid(pair, 2);
    }
    return values;
}

bool IsLoggedOut(const CFrameMgr& frames) { return frames.GetConnectionState() == ConnectState::LoggedOut; }

void Store(CFrameMgr&, const SessionValues& values)
{
    CLoginInfo& login = GetLoginInfo();
    login.isWebLogin = true;
    login.webLoginID = "1238";
    if (!values.user.empty()) login.webUserID = login.fullUserID = values.user;
    if (!values.session.empty()) login.webSession = values.session;
    if (!values.token.empty()) login.webToken = values.token;
}

void Launch(CFrameMgr& frames, const SessionValues& values)
{
    if (!IsLoggedOut(frames)) return;
    Store(frames, values);
    MainLog.Info("A launch token was received");
    PostMessage(frames.GetSafeHwnd(), WM_COMMAND(cmd::Login));
}

// For a login that is waiting for the customer.
void OfferToLogin(CFrameMgr& frames, const SessionValues& values)
{
    if (!IsLoggedOut(frames) || !frames.HasModalDialog()) return;
    Store(frames, values);
    SendMessage(frames.GetTradingWnd(), WM_WEBSESSION());
}

void Reload(CFrameMgr& frames, const SessionValues& values)
{
    Store(frames, values);
    if (!IsLoggedOut(frames)) GetLoginInfo().isWebLogin = false; // the next login may be another customer's
    PostMessage(StockMgr()->GetSafeHwnd(), WM_REFRESHQUERY(HWND(), AccountKind::Any));
}

void Logout(CFrameMgr& frames, const SessionValues& values)
{
    if (!values.user.empty() && values.user != GetLoginInfo().webUserID) return;
    if (!IsLoggedOut(frames) && ConfirmLosses(frames.GetActiveFrame(), text::ConfirmLogout))
        GetServices()->GetMgrKys().Logout();
}

void LoginAgain(CFrameMgr& frames, const SessionValues& values)
{
    if (IsLoggedOut(frames)) return Launch(frames, values);
    const CLoginInfo& known = GetLoginInfo();
    if (values.user.empty() || values.user != known.webUserID || values.token.empty()) return;
    if (values.token != known.webToken || (!values.session.empty() && values.session != known.webSession))
        Reload(frames, values);
}

struct Command {
    std::string_view name;
    void (*carryOut)(CFrameMgr&, const SessionValues&);
};
constexpr Command kCommands[] = {
    {"loginTovy", OfferToLogin},
    {"logoutTovy", Logout},
    {"reloadTovy", Reload},
    {"reloadTovy2", Reload},
    {"reloginTovy", LoginAgain},
};

// The customer learns who acts in his place before it happens.
void Announce(CFrameMgr& frames, std::string_view command)
{
    ShowMessage(frames.GetActiveFrame(), CString(command), MB_ICONEXCLAMATION);
}
} // namespace

bool HandleWebSessionCommand(CFrameMgr& frames, const CString& text)
{
    std::vector<CString> pieces = Split(text, ",");
    std::erase(pieces, CString());
    pieces.resize(2);
    const Command* const command = std::ranges::find(kCommands, pieces[0], &Command::name);
    if (command == std::end(kCommands)) return false;
    Announce(frames, command->name);
    command->carryOut(frames, ReadValues(pieces[1]));
    return true;
}

bool HandleZTLCmd(CFrameMgr& frames, const std::vector<CString>& arguments)
{
    for (const auto& [name, value] : ReadCommandLine(arguments)) {
        if (name != "launchTovy" || value.empty()) continue;
        MainLog.Info("--ZTL Cmd: login-- %s", name);
        Announce(frames, name);
        Launch(frames, ReadValues(value));
        return true;
    }
    return false;
}
