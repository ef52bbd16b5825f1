#include "Tour.h"

#include "frame/MainFrame.h"
#include "menus/MainMenus.h"
#include "resources/commands/OrderEntry.h"
#include "resources/commands/OrderLists.h"
#include "resources/commands/QuickTrade.h"
#include "resources/commands/Trading.h"
#include "testing/Steps.h"
#include "trade/book/TradeWindows.h"
#include "trade/quick/QuickTradeDlg.h"
#include "ui/Menu.h"

#include <gtest/gtest.h>

namespace
{
void CollectViews(const CMenu& menu, std::vector<CMenu::Item>& views)
{
    for (const CMenu::Item& item : menu.GetItems()) {
        if (item.popup) CollectViews(*item.popup, views);
        else if (item.command.value >= cmd::TradeMenuEntries.first && item.command.value <= cmd::TradeMenuEntries.last)
            views.push_back(item);
    }
}

void LookAtLadder(CTour& tour, CommandId command, TradeWindow kind)
{
    const auto accept = [] {
        if (!dynamic_cast<CQuickTradeDlg*>(GetActiveWindow())) input::PressKey(VK_RETURN); // the risk
    };
    input::During({accept}, [&] { EXPECT_TRUE(tour.GetFrame().ExecuteCommand(command)); });
    auto* const ladder = dynamic_cast<CQuickTradeDlg*>(CTradeWindows::Get().Find(kind));
    ASSERT_TRUE(ladder);
    EXPECT_TRUE(ladder->GetWindow().SetSymbol("2330.TW"));
    tour.LookAt(*ladder, GetCommandName(command));
}

TEST(Tour, EachViewOfTheTradeScreenShowsTheCustomersBooks)
{
    CTour::Take([](CTour& tour) {
        tour.SendOrders();
        std::vector<CMenu::Item> views;
        CollectViews(tour.GetFrame().GetMenus().GetMenu(), views);
        EXPECT_GT(std::ssize(views), 10);
        for (const CMenu::Item& view : views) {
            EXPECT_TRUE(tour.GetFrame().ExecuteCommand(view.command)) << view.caption;
            tour.Look(Format("trade %d %s", view.command.value - cmd::TradeMenuEntries.first, view.caption));
        }
    });
}

TEST(Tour, EachTradingWindowShowsWhatItIsFor)
{
    CTour::Take([](CTour& tour) {
        tour.SendOrders();
        CMainFrame& frame = tour.GetFrame();
        constexpr CommandId kWindows[] = {cmd::ShowAccounting,
                                          cmd::StockPositions,
                                          cmd::QuotaQuery,
                                          cmd::ShowOrderBasket,
                                          cmd::ShowWarrantBasket,
                                          cmd::MiniTrade,
                                          cmd::TradeSettings,
                                          cmd::SafetyLimits};
        for (const CommandId command : kWindows) {
            const auto look = [&] {
                CWnd* const window = GetActiveWindow();
                if (!window || window == &frame) return void(ADD_FAILURE() << GetCommandName(command));
                tour.LookAt(*window, GetCommandName(command));
                input::Close(*window);
            };
            frame.SetForegroundWindow();
            input::During({look}, [&] { EXPECT_TRUE(frame.ExecuteCommand(command)) << GetCommandName(command); });
        }
        LookAtLadder(tour, cmd::OpenQuickTrade, TradeWindow::QuickTrade4);
        LookAtLadder(tour, cmd::OpenTouchTrade, TradeWindow::QuickTrade5);
    });
}
} // namespace
