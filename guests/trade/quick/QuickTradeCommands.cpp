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
#include "ui/Seen.h"

namespace
{
class CQuickTradeCommands : public CFramePart
{
public:
    explicit CQuickTradeCommands(CMainFrame& frame) : frame_(frame)
    {
        const auto isTrading = [] { return DealMgr() && DealMgr()->IsLoggedIn(); };
        const auto open = [&frame](TradeWindow kind) {
            return [&frame, kind] { CTradeWindows::Get().Open(kind, frame); };
        };
        if (CTradeWindows::Has(TradeWindow::QuickTrade4))
            On(cmd::OpenQuickTrade, open(TradeWindow::QuickTrade4)).When(isTrading);
        On(cmd::OpenTouchTrade, open(TradeWindow::QuickTrade5)).When(isTrading);
        On(cmd::CheckTouchAccount, [] { CTouchRights::Ask(); }).When(isTrading);
        On(cmd::ShowTouchOrders, &CQuickTradeCommands::ShowNextArmed)
            .When([] { return CTaskMgr::GetTaskCount() > 0; })
            .Text([] { return Format(text::TouchCount, CTaskMgr::GetTaskCount()); });
    }

private:
    void ShowNextArmed();

    CMainFrame& frame_;
    LadderProduct shown_;
    std::int64_t shownAt_ = 0;
};

// Each press leads on to the next product, but the second half of a double click to the same one.
void CQuickTradeCommands::ShowNextArmed()
{
    std::map<LadderProduct, COrder> armed;
    for (const TouchTask& task : CTaskMgr::Get().ListTasks({}, {}))
        armed.try_emplace({task.order.DealAcc, task.order.ProdID}, task.order);
    auto next = HasBeenSeen(shownAt_) ? armed.upper_bound(shown_) : armed.lower_bound(shown_);
    if (next == armed.end()) next = armed.begin();
    if (next == armed.end()) return;
    shown_ = next->first;
    CQuickTradeDlg5::LeadTo(next->second, frame_);
    shownAt_ = GetTickCount();
}
const FramePart<CQuickTradeCommands> record;
} // namespace
