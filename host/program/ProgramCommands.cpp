#include "program/ProgramCommands.h"

#include "RvProxy/RvProxy.h"
#include "base/WebSettings.h"
#include "frame/MainFrame.h"
#include "kyUtil/DialogGuard.h"
#include "menus/MainMenus.h"
#include "program/AboutDlg.h"
#include "program/Browser.h"
#include "program/EmbeddedNews.h"
#include "program/FrameMgr.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Symbols.h"
#include "symbols/StockMgr.h"

namespace
{
struct Alias {
    CommandId ofWindow;
    CommandId ofProgram;
};
constexpr Alias kAliases[] = {
    {cmd::LogoutFromMenu, cmd::Logout},
    {cmd::ChangePassword, cmd::ChangeLoginPassword},
    {cmd::AlertSettings, cmd::ManageAlerts},
    {cmd::ShowAlertHistory, cmd::AlertHistory},
    {cmd::Notices, cmd::MessageBoard},
    {cmd::ShowConnectionStatus, cmd::ConnectionStatus},
    {cmd::ShowUserDetails, cmd::UserDetails},
};

constexpr std::pair<CommandId, WebSetting> kWebPages[] = {
    {cmd::OpenServicePage, WebSetting::ServicePage},
    {cmd::OpenSupportPage, WebSetting::SupportPage},
};

CommandId Translate(CommandId id)
{
    for (const Alias& each : kAliases)
        if (each.ofWindow.value == id.value) return each.ofProgram;
    return id;
}
} // namespace

CProgramCommands::CProgramCommands(CMainFrame& frame) : frame_(frame), news_(std::make_unique<CEmbeddedNews>())
{
    using Me = CProgramCommands;
    On(cmd::EditSymbolLists, &Me::EditSymbolLists);
    On(cmd::EditTitleLists, &Me::EditTitleLists);
    On(cmd::LogSymbol, [] { RvSymbolInfoToLog(); });
    On(WM_INITCOMMANDSPOPUP, &Me::OnInitPopup);
    On(cmd::About, &Me::ShowAbout);
    On(cmd::OpenNewsPage, [this] { news_->Open(frame_); });
    for (const auto& [command, setting] : kWebPages) {
        if (!GetWebSetting(setting).empty()) On(command, [page = setting] { OpenUrlInBrowser(GetWebSetting(page)); });
    }
    On(cmd::NewMainWindow, [this] { frame_.GetFrameManager().CreateMainFrame(); });
}

std::vector<CCmdTarget*> CProgramCommands::GetSubTargets() { return {&frame_.GetFrameManager()}; }
CProgramCommands::~CProgramCommands() = default;

CommandFace CProgramCommands::GetCommandFace(CommandId id)
{
    if (id.value == cmd::OpenNewsPage.value && !CEmbeddedNews::IsOffered()) return {};
    return CCmdTarget::GetCommandFace(Translate(id));
}

bool CProgramCommands::DoCommand(CommandId id) { return CCmdTarget::DoCommand(Translate(id)); }

void CProgramCommands::OnInitPopup(CMenu& menu, CommandId opener)
{
    SendMessage(frame_.GetFrameManager().GetTradingWnd(), WM_INITCOMMANDSPOPUP(menu, opener));
}

void CProgramCommands::EditSymbolLists()
{
    CSingleDBChecker guard;
    if (guard.Check(&frame_)) GetStockMgr()->GetSymbolListMgr()->DoSymbolListUI(&frame_);
}

void CProgramCommands::EditTitleLists()
{
    CSingleDBChecker guard;
    if (guard.Check(&frame_)) GetStockMgr()->GetTitleMgr()->DoTitleListUI(&frame_);
}

// Whoever works on the configuration holds the Control key, and sees it without a new login.
void CProgramCommands::ShowAbout()
{
    if (GetHeldKeys().control) return frame_.GetMenus().Reload();
    CAboutDlg dialog(&frame_);
    frame_.GetFrameManager().DoModalDialog(dialog);
}
