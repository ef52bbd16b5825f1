// The commands of a main window that open quick-trade windows.
#include "frame/FramePart.h"
#include "kyTrade/DealMgr.h"
#include "resources/commands/QuickTrade.h"
#include "resources/commands/Trading.h"
#include "resources/texts/QuickTrade.h"
#include "trade/book/TradeWindows.h"
#include "trade/quick/QuickTradeDlg.h"
#include "trade/touch/TaskMgr.h"
#include "trade/touch/TouchRights.h"

namespace
{
class CQuickTradeCommands : public CFramePart
{
public:
    explicit CQuickTradeCommands(CMainFrame& frame)
    {
        // DealMgr() can be null, so it is tested before the login is. The commands below that
        // carry this condition need both.
        const auto isTrading = [] { return DealMgr() && DealMgr()->IsLoggedIn(); };
        // Makes one handler for each kind of window. The handler keeps a reference to the frame,
        // which must therefore outlive these commands.
        const auto open = [&frame](TradeWindow kind) {
            return [&frame, kind] { CTradeWindows::Get().Open(kind, frame); };
        };
        const auto lead = [&frame] { CQuickTradeDlg5::LeadToArmed(frame); };
        // A program without this window gets no handler for its command at all, rather than a
        // disabled one.
        if (CTradeWindows::Has(TradeWindow::QuickTrade4))
            On(cmd::OpenQuickTrade, open(TradeWindow::QuickTrade4)).When(isTrading);
        On(cmd::OpenTouchTrade, open(TradeWindow::QuickTrade5)).When(isTrading);
        On(cmd::CheckTouchAccount, [] { CTouchRights::Ask(); }).When(isTrading);
        // Works only while touch orders are waiting, whoever is logged in, and its text carries
        // their current number.
        On(cmd::ShowTouchOrders, lead).When([] { return CTaskMgr::GetTaskCount() > 0; }).Text([] {
            return Format(text::TouchCount, CTaskMgr::GetTaskCount());
        });
    }
};
const FramePart<CQuickTradeCommands> record;
} // namespace
