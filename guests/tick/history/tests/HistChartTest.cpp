/*
 * Drives the chart of past days through a real page: clicks and keys choose a day, and the tests
 * wait for its data to arrive. ExpectDay compares what the chart holds with the daily bars of the
 * same symbol, so the figures come from two separate requests. The dates assume that the last day
 * before the trading day is 20261223.
 */
#include "kyUtil/Frequency.h"
#include "testing/Steps.h"
#include "tick/history/HistTickChartWnd.h"
#include "tick/pane/ViewKinds.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
TEST(HistDays, TheMonthsOfAYearEndWithTheGivenOne)
{
    EXPECT_EQ(BuildMonthRangeKey(20230517), "202206,202305");
    // December is the one month whose range stays within a single year.
    EXPECT_EQ(BuildMonthRangeKey(20261231), "202601,202612");
}

class HistChart : public testing::Test
{
protected:
    // The chart's day closed as the bar of that day says.
    void ExpectDay(int date)
    {
        // Several tests call this, some twice; the date tells in a failure message which call it
        // was.
        SCOPED_TRACE(date);
        CStockKey key;
        key.Setup("2330.TW");
        std::vector<KYHistData> bars;
        ASSERT_TRUE(Await([&] {
            // Two bars are asked for because the reference price of a day is the close of the bar
            // before it: front is the earlier day, back the day itself.
            bars = key.GetNewHistData(kDay, {.date = date}, 2);
            return bars.size() == 2 && chart->GetHistDate() == date && chart->GetDay() &&
                   chart->GetDay()->GetSource().GetTradeCount() > 0 &&
                   chart->GetDay()->GetSource().GetField(field::ReferencePrice) != kNoInt;
        }));
        const CTickSource& day = chart->GetDay()->GetSource();
        EXPECT_EQ(bars.back().date, date);
        EXPECT_EQ(day.GetField(field::ReferencePrice), bars.front().close);
        EXPECT_EQ(day.GetField(field::Open), bars.back().open);
        EXPECT_EQ(day.GetField(field::High), bars.back().high);
        EXPECT_EQ(day.GetField(field::Low), bars.back().low);
        EXPECT_EQ(day.GetField(field::Price), bars.back().close);
        EXPECT_EQ(day.GetField(field::TotalVolume), static_cast<int>(bars.back().volume));
    }

    // The order matters: members are initialized as declared, and the chart can be chosen only
    // once the pane is open.
    CTickPage page;
    CTickPaneWnd& pane = page.Open("2330.TW");
    CHistTickChartWnd* chart = &page.Choose<CHistTickChartWnd>(tickview::HistoricalChart);
};

TEST_F(HistChart, ItBeginsWithTheLastDayAndShowsWhichOneIsChosen)
{
    ExpectDay(20261223);
    page.SavePicture("tick_history");

    input::Click(chart->GetDateButton(), {8, 8});
    auto* const popup = dynamic_cast<CHistDatePopup*>(GetActiveWindow());
    ASSERT_TRUE(popup);
    EXPECT_EQ(popup->GetMonth(), 202612);
    input::SavePicture(*popup, "tick_history_month");
    // A click on a day after the last one must leave the popup open.
    input::Click(*popup, popup->GetDayRect(25).CenterPoint()); // has not come yet
    EXPECT_EQ(GetActiveWindow(), popup);
    input::Click(*popup, popup->GetArrowRect(-1).CenterPoint());
    EXPECT_EQ(popup->GetMonth(), 202611);
    input::Click(*popup, popup->GetDayRect(17).CenterPoint());
    ExpectDay(20261117);

    // A new symbol drops the chosen 20261117 and returns to the default day.
    page.Show("2317.TW");
    EXPECT_TRUE(Await([&] { return chart->GetHistDate() == 20261223; }));
}

TEST_F(HistChart, TheKeysChooseADayOfTheMonthThatIsSeen)
{
    ExpectDay(20261223);
    input::Click(chart->GetDateButton(), {8, 8});
    // Page Up goes back a month and keeps the day, so 20261223 leads to 20261123.
    input::PressKey(VK_PRIOR);
    input::PressKey(VK_RETURN);
    ExpectDay(20261123);
}

TEST_F(HistChart, ADayWithoutTradingHasNoChart)
{
    ExpectDay(20261223);
    input::Click(chart->GetDateButton(), {8, 8});
    auto* const popup = dynamic_cast<CHistDatePopup*>(GetActiveWindow());
    ASSERT_TRUE(popup);
    input::Click(*popup, popup->GetDayRect(20).CenterPoint()); // a Sunday
    EXPECT_EQ(chart->GetHistDate(), 20261220);
    EXPECT_TRUE(Await([&] { return chart->GetDay() && chart->GetDay()->GetSource().GetTradeCount() == 0; }));
    page.SavePicture("tick_history_none");
}

TEST_F(HistChart, TheLunchOfAPastDayTakesNoRoom)
{
    page.Show("00005.HK");
    ASSERT_TRUE(Await([&] {
        return chart->GetDay() && chart->GetDay()->GetSource().GetKey().GetID() == "00005.HK" &&
               chart->GetDay()->GetSource().GetTradeCount() > 0;
    }));
    chart->Refresh();
    // In seconds since midnight: 45000.
    constexpr int kHalfPastTwelve = 12 * 3600 + 1800;
    EXPECT_FALSE(chart->GetDay()->GetBuckets().GetAxis().Contains(kHalfPastTwelve));
}
} // namespace
