// The page of a Hong Kong stock in the running program, on the house market.
#include "base/LoginValues.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Tick.h"
#include "testing/Steps.h"
#include "tick/hongkong/HKModuleViewWnd.h"
#include "tick/hongkong/HKModules.h"
#include "tick/hongkong/TabContainerWnd.h"
#include "tick/hongkong/TickBidAskWnd.h"
#include "tick/hongkong/TickHKBrokerWnd.h"
#include "tick/hongkong/TickHKWnd.h"
#include "tick/hongkong/TickQuoteHKModule_1Wnd.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
using namespace hkmodule;

// One CTickPage lives for the length of a test. The helpers look up the module view anew from the
// active document at each call, so they follow the frame when it changes its page.
class HKPage : public testing::Test
{
protected:
    // Logs in only if the frame is not logged in yet, and does so before the link is opened. The
    // query may hold more than a symbol, as in 00005.HK|2,G02040,G12M20050.
    CHKModuleViewWnd& Open(const CString& query)
    {
        if (!page_.GetFrame().IsLoggedIn()) page_.GetProgram().LogIn("00005.HK");
        EXPECT_TRUE(page_.GetFrame().OpenLink("module://16?" + query));
        page_.GetFrame().SetForegroundWindow();
        page_.AwaitData();
        return GetView();
    }
    CHKModuleViewWnd& GetView()
    {
        return dynamic_cast<CHKModuleViewWnd&>(*page_.GetFrame().GetActiveChildDocument()->GetContentWindow());
    }
    // The number and the class must belong together: a cast to a reference throws std::bad_cast
    // for a module of another class, which fails the test at once.
    template <class Module>
    Module& Get(int module)
    {
        return dynamic_cast<Module&>(*GetView().GetPage().GetView(module));
    }
    CTabContainerWnd& GetTabs(int module) { return Get<CTabContainerWnd>(module); }
    void ShowTab(int module, int tab)
    {
        GetTabs(module).SetTab(tab);
        page_.AwaitData();
    }

    CTickPage page_;
};

TEST_F(HKPage, AllModulesShowTheSameStockAfterQuickChanges)
{
    CHKModuleViewWnd& view = Open("00005.HK");
    ShowTab(ChartTabs, 2);
    // The symbols follow each other without a wait, so answers for a former one may still be under
    // way when the next is set. Only the last, 00007.HK, may remain in the modules.
    for (const char* const symbol : {"00001.HK", "00012.HK", "00003.HK", "00007.HK"})
        page_.GetFrame().GetSymbolInput().SetSymbolOnPage(symbol);
    page_.AwaitData();

    const CStockKey& key = *view.GetPage().GetStockKey();
    ASSERT_EQ(key.GetID(), "00007.HK");
    const CString price = key.GetPriceString(key.GetField(field::Price));
    // The current index is one past the newest trade, hence the 1 that is taken off.
    const int last = key.GetTickCurrentIndex(tick::Trades) - 1;
    EXPECT_EQ(Get<CTickQuoteHKModule_1Wnd>(Quote).GetRowValue(0).text, price);
    const auto& trades = Get<CTickTSHKModuleWnd>(Trades);
    EXPECT_EQ(trades.GetCell(trades.GetTickCount() - 1, field::Price).text,
              key.GetPriceString(key.GetTickField(tick::Trades, last, field::Price)));
    EXPECT_TRUE(Await([&] { return !Get<CTickHKBrokerWnd>(Brokers).GetCells().empty(); }));
    // Compares addresses: the module has to use the very key of the page, not another one with the
    // same symbol.
    EXPECT_EQ(Get<CTickBidAskWnd>(BestFive).GetCurrentStockAttr(), &key);
    const auto& chart = dynamic_cast<CTickChartHKModuleWnd&>(*GetTabs(ChartTabs).GetView(tickview::Chart));
    // The day is tested for null first, since the lambda also runs before the chart has one.
    EXPECT_TRUE(Await([&] { return chart.GetDay() && chart.GetDay()->GetSource().GetKey().GetID() == "00007.HK"; }));
    EXPECT_EQ(page_.GetFrame().GetActiveChildDocument()->GetLink().GetQuery(), "00007.HK");
}

TEST_F(HKPage, ItFillsItsModulesAtBothSizes)
{
    Open("00005.HK|2,G02040,G12M20050");
    for (const auto& [width, height] : {std::pair(1280, 720), std::pair(1920, 1080)}) {
        page_.GetFrame().SetWindowPlacement({.normal = {0, 0, width, height}});
        for (int tab = 0; tab < 4; ++tab) {
            // The price tabs go 0, 1, 0, 1 while the chart tabs go 0 to 3, which gives four
            // pictures for each width, from hongkong_1280_0 to hongkong_1920_3.
            ShowTab(PriceTabs, tab % 2);
            ShowTab(ChartTabs, tab);
            page_.SavePicture(Format("hongkong_%d_%d", width, tab));
        }
    }
}
} // namespace
