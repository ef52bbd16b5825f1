// The charts of the Hong Kong page and their inspector.
#include "resources/commands/Pages.h"
#include "resources/commands/Tools.h"
#include "testing/Steps.h"
#include "tick/hongkong/tests/HKPageFixture.h"
#include "tick/views/TickKWnd.h"

namespace
{
using namespace hkmodule;

// Another page is opened in between, so the tabs must survive leaving the page and going back.
TEST_F(HKPage, WhoeverComesBackFindsHisTabs)
{
    Open("00005.HK");
    ShowTab(PriceTabs, 0);
    ShowTab(ChartTabs, 3);
    page_.GetFrame().OpenLink("page://[Kyro.RCFILE]\\HOME");
    ASSERT_TRUE(page_.GetFrame().ExecuteCommand(cmd::GoBack));
    page_.AwaitData();
    EXPECT_EQ(GetTabs(PriceTabs).GetTab(), 0);
    EXPECT_EQ(GetTabs(ChartTabs).GetTab(), 3);
}

TEST_F(HKPage, TheInspectorWorksOnTheChartInFrontUntilAnotherModuleIsClicked)
{
    Open("00005.HK");
    ShowTab(ChartTabs, 3);
    auto& candles = dynamic_cast<CTickKWnd&>(*GetTabs(ChartTabs).GetView(tickview::Candles));
    // The bars arrive after the tab is shown; the inspector is started once bar 20 has a place on
    // the chart.
    ASSERT_TRUE(Await([&] { return candles.AnchorOfBar(0, 20).has_value(); }));
    ASSERT_TRUE(page_.GetFrame().ExecuteCommand(cmd::Inspector));
    EXPECT_TRUE(candles.IsInspecting());
    page_.SavePicture("hongkong_inspector");
    // A click into the trades makes another module the active one, which has to end the
    // inspection.
    input::Click(*GetView().GetPage().GetView(Trades), {10, 40});
    EXPECT_FALSE(candles.IsInspecting());

    ShowTab(ChartTabs, 2);
    // Changing the tab, without a click, must also make the new chart the active view.
    EXPECT_EQ(GetView().GetPage().GetActiveChild(), GetTabs(ChartTabs).GetView(tickview::Chart));
}
} // namespace
