/*
 * Opens a future in the whole program, checks that the list shows first, clicks over to the chart
 * and compares the two. Both read the same trials, so their counts and volumes must agree.
 */
#include "testing/Steps.h"
#include "tick/pane/ViewKinds.h"
#include "tick/testing/TickPage.h"
#include "tick/trials/TickPreMarketSimWnd.h"

#include <gtest/gtest.h>

namespace
{
TEST(PreMarket, TheTrialsOfAFutureStandInAListAndInAChart)
{
    CTickPage page;
    page.Open("FITX*1.TF");
    auto& view = page.Choose<CTickPreMarketSimWnd>(tickview::PreMarket);
    ASSERT_TRUE(Await([&] { return view.GetList().GetTickCount() > 100; }));
    EXPECT_TRUE(view.GetList().IsWindowVisible());
    EXPECT_FALSE(view.GetChart().IsWindowVisible());
    page.SavePicture("tick_trials_list");

    auto& chartButton = *dynamic_cast<CKYTwoStateBtn*>(view.GetDlgItem(CTickPreMarketSimWnd::kSecondButton.value));
    input::Click(chartButton, {8, 8});
    // The chart is stored as 2, though it is face 1.
    EXPECT_EQ(page.GetPane().GetModeData()->preMarketSim, 2);
    EXPECT_FALSE(view.GetList().IsWindowVisible());
    // Each attempt refreshes the chart. The minutes must not be empty, because front() is called
    // on them below.
    ASSERT_TRUE(Await([&] {
        view.GetChart().Refresh();
        return view.GetChart().GetPlan() && !view.GetChart().GetDay()->GetMinutes().empty();
    }));
    const CTickDay& day = *view.GetChart().GetDay();
    EXPECT_EQ(day.GetSource().GetTradeCount(), view.GetList().GetTickCount());
    page.SavePicture("tick_trials_chart");

    // Of each minute the largest trial counts.
    const Bucket& minute = day.GetMinutes().front();
    int largest = 0;
    // The first minute begins with trial 0 and endTick lies one past its last, so the loop covers
    // just that minute.
    for (int trial = 0; trial < minute.endTick; ++trial)
        largest = std::max(largest, view.GetList().GetTickValue(trial, field::Volume));
    EXPECT_EQ(minute.volume, largest);
}
} // namespace
