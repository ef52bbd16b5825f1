#include "settings/companion/CompanionLink.h"

#include "KYLog/KYLog.h"
#include "core/IniFile.h"
#include "frame/FramePart.h"
#include "frame/MainFrame.h"
#include "panes/QuickOrder.h"
#include "program/Edition.h"
#include "program/FrameMgr.h"
#include "resources/commands/Symbols.h"
#include "services/MgrAlert.h"
#include "ui/CommandBars.h"
#include "ui/Menu.h"

namespace
{
const ProgramPart<CZelkUSNamedPipeMgr> record;

inline constexpr Message<void(CString command)> WM_COMPANIONCOMMAND{0x788};

CString GetCompanion() { return Trim(CIniFile("ky.ini").GetString("Companion", "Name")); }

// What it says arrives under this name.
CString GetOwnName() { return CString(kEdition.id) + "-link"; }

// The symbol menu's two ways into the companion.
class CCompanionMenu : public CFramePart
{
public:
    explicit CCompanionMenu(CMainFrame& frame) : frame_(frame)
    {
        if (!CZelkUSNamedPipeMgr::IsConfigured()) return;
        On(WM_ADDORDERITEMS, &CCompanionMenu::AppendItems);
        On(cmd::ShowInCompanionTrend, [this] { GetLink().ExecTick(GetSymbol()); });
        On(cmd::ShowInCompanionChart, [this] { GetLink().Execk(GetSymbol()); });
    }

private:
    CZelkUSNamedPipeMgr& GetLink() const { return *frame_.GetFrameManager().FindPart<CZelkUSNamedPipeMgr>(); }
    CString GetSymbol() const { return frame_.GetMenuSymbol().substr(0, frame_.GetMenuSymbol().find('|')); }
    void AppendItems(const CString&, CMenu& menu)
    {
        menu.AppendSeparator();
        for (const CommandId command : {cmd::ShowInCompanionTrend, cmd::ShowInCompanionChart})
            menu.Append(GetCommandName(command), command);
    }

    CMainFrame& frame_;
};
const FramePart<CCompanionMenu> recordOfMenu;
} // namespace

std::optional<CompanionOffer> ReadCompanionOffer(const CString& command)
{
    constexpr std::string_view kBeginning = "quote2trade?";
    if (!command.starts_with(kBeginning)) return std::nullopt;
    const std::vector<CString> values = Split(command.substr(kBeginning.size()), ",");
    if (values.size() != 3 || values[0].empty() || (values[1] != "B" && values[1] != "S")) return std::nullopt;
    const double price = ToDouble(values[2]);
    if (!(price >= 0)) return std::nullopt;
    return CompanionOffer{.symbol = values[0], .isBuy = values[1] == "B", .price = price};
}

CZelkUSNamedPipeMgr::CZelkUSNamedPipeMgr(CFrameMgr& manager) : manager_(manager)
{
    On(WM_COMPANIONCOMMAND, &CZelkUSNamedPipeMgr::OnCommand);
}

bool CZelkUSNamedPipeMgr::IsConfigured() { return !GetCompanion().empty(); }

bool CZelkUSNamedPipeMgr::Tell(const CString& command, const CString& value)
{
    const CString companion = GetCompanion();
    return !companion.empty() && TellInstance(companion, command + "?" + value);
}

void CZelkUSNamedPipeMgr::OnProgramStart()
{
    if (!IsConfigured() || !listener_.Acquire(GetOwnName())) return;
    listener_.Listen(
        [manager = manager_.GetSafeHwnd()](const CString& text) { PostMessage(manager, WM_COMPANIONCOMMAND(text)); });
}

void CZelkUSNamedPipeMgr::OnProgramEnd()
{
    listener_.StopListening();
    closezelkus();
}

void CZelkUSNamedPipeMgr::OnConnectionState(ConnectState state)
{
    if (state == ConnectState::LoggedOut) closezelkus();
}

void CZelkUSNamedPipeMgr::OnCommand(CString command)
{
    const std::optional<CompanionOffer> offer = ReadCompanionOffer(command);
    if (!offer || !QuoteToTrade(*offer)) MainLog.Warn("The companion's command was not carried out: %s", command);
}

// It goes into an order form, for the customer to look at and send.
bool CZelkUSNamedPipeMgr::QuoteToTrade(const CompanionOffer& offer)
{
    const CMainFrame* const frame = manager_.GetMainFrame(0);
    if (!frame) return false;
    AlertOrder order{.symbol = offer.symbol, .side = offer.isBuy ? OrderSide::Buy : OrderSide::Sell};
    if (offer.price > 0) order.price = offer.price;
    PostMessage(frame->GetSafeHwnd(), WM_ALERTORDER(std::move(order)));
    return true;
}
