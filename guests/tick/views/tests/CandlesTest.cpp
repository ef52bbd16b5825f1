/*
 * Drives the candle view through a change of symbol, period and clock, and checks that its
 * analysis follows and its plot stays at the newest bar.
 */
#include "resources/commands/Panes.h"
#include "tick/pane/ViewKinds.h"
#include "tick/testing/TickPage.h"
#include "tick/views/TickKWnd.h"

#include <gtest/gtest.h>

TEST(Candles, FollowTheSymbolItsTradesAndTheChosenPeriod)
{
    CTickPage page;
    page.Open("2330.TW");
    CTickKWnd& view = page.Choose<CTickKWnd>(tickview::Candles);
    const CTAObj& analysis = view.GetAnalysis();
    ASSERT_TRUE(Await([&] { return analysis.GetBarCount() > 1000; }));
    page.SavePicture("candles");

    CModeFontSet tools; // of the inspected price, which lies over the last one
    view.InitToolFont(tools);
    EXPECT_EQ(tools.GetFont(FontKind::Digits).GetTextExtent("565.00"),
              view.GetModeFont(FontKind::Digits, -1).GetTextExtent("565.00"));

    page.Show("2317.TW");
    ASSERT_TRUE(view.ExecuteCommand(cmd::Minutes5));
    EXPECT_EQ(page.GetPane().GetModeData()->freqType, kMinute5);
    house::SetClock({20261224, CTickPage::kMorning.millisecond + 7 * 60'000}, 0);
    // Seven minutes are more than one bar of five, so a new bar must have begun; waiting for its
    // time proves that the later trades arrived.
    ASSERT_TRUE(Await([&] { return analysis.GetBarCount() > 1000 && analysis.GetBars().back().GetTime() == 104000; }));
    EXPECT_EQ(analysis.GetKey().GetID(), "2317.TW");
    EXPECT_TRUE(view.GetPlot().ShowsNewest());
}
