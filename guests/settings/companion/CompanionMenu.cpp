// The ways from a main window into the companion: two items of the symbol menu, the day that is withheld here, and
// links that it has a page for.
#include "frame/FramePart.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "kyUtil/ExchAuth.h"
#include "panes/QuickOrder.h"
#include "program/FrameMgr.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Program.h"
#include "services/MgrDeal.h"
#include "settings/companion/CompanionLink.h"
#include "ui/CommandBars.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"

namespace
{
// What this program shows of it today, the companion must not better for every customer.
bool ShowsMoreOf(const CStockKey& key)
{
    return CExchAuthUtil::IsEOD(key.GetField(field::Authorisation)) && QueryTradeConfigValue() &&
           !CZelkUSNamedPipeMgr::CheckEOD(key.GetExchID());
}

class CCompanionMenu : public CFramePart
{
public:
    explicit CCompanionMenu(CMainFrame& frame) : frame_(frame)
    {
        if (!CZelkUSNamedPipeMgr::IsConfigured()) return;
        On(WM_ADDORDERITEMS, &CCompanionMenu::AppendItems);
        On(WM_OPENELSEWHERE, &CCompanionMenu::OpenPage);
        On(WM_FINDDAYELSEWHERE, &CCompanionMenu::FindDayOf);
        On(cmd::ShowInCompanionTrend, [this] { ShowTrend(GetSymbol()); });
        On(cmd::ShowInCompanionChart, [this] { TellFailure(GetLink().Execk(GetSymbol())); });
    }

private:
    CZelkUSNamedPipeMgr& GetLink() const { return *frame_.GetFrameManager().FindPart<CZelkUSNamedPipeMgr>(); }
    CString GetSymbol() const { return frame_.GetMenuSymbol().substr(0, frame_.GetMenuSymbol().find('|')); }
    bool OpenPage(const CString& page) { return !CZelkUSNamedPipeMgr::CheckEOD(kExchUS) && GetLink().OpenPage(page); }
    std::function<void()> FindDayOf(const CString& symbol)
    {
        CStockKey key;
        if (!key.Setup(symbol) || key.GetExchID() != kExchUS || !ShowsMoreOf(key)) return {};
        return [this, symbol] { ShowTrend(symbol); };
    }
    void ShowTrend(const CString& symbol) { TellFailure(GetLink().ExecTick(symbol)); }
    void TellFailure(bool isShown)
    {
        if (!isShown) ShowMessage(&frame_, Format(text::ProgramFailed, "Ustrane"), MB_ICONEXCLAMATION);
    }
    void AppendItems(const CString& symbol, CMenu& menu)
    {
        CStockKey key;
        if (!key.Setup(symbol) || !ShowsMoreOf(key)) return;
        menu.AppendSeparator();
        for (const CommandId command : {cmd::ShowInCompanionTrend, cmd::ShowInCompanionChart})
            menu.Append(GetCommandName(command), command);
    }

    CMainFrame& frame_;
};
const FramePart<CCompanionMenu> record;
} // namespace
