// The chart of odd lots in the page of a symbol, on the house market.
#include "bars/InspectBar.h"
#include "draw/Formats.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Tick.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Quotes.h"
#include "testing/Steps.h"
#include "tick/oddlots/OddTickChart.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
// Each test gets a fresh page with a clock of its own, so settings changed in one do not reach the
// next.
class OddChart : public testing::Test
{
protected:
    // Waits until the day has finished its work and holds all three series: minutes, comparison
    // line and differences. The tests use GetDay() untested on the strength of this. The chart is
    // refreshed in every round so that it can take up what has arrived.
    COddTickChart& Open(const CString& symbol = "2330.TW")
    {
        page.Open(symbol);
        auto& chart = page.Choose<COddTickChart>(tickview::OddLotChart);
        EXPECT_TRUE(Await([&] {
            chart.Refresh();
            const CTickDay* const day = chart.GetDay();
            return day && !day->IsWorking() && !day->GetMinutes().empty() && !day->GetOddMinutes().empty() &&
                   !day->GetOddDifferences().empty();
        }));
        return chart;
    }

    // As in the menu of its button.
    void Choose(COddTickChart& chart, CommandId option)
    {
        SendMessage(chart.GetSafeHwnd(), WM_COMMAND(option));
        page.AwaitData();
        chart.Refresh();
    }

    // A reference to the pane's own settings, so each call reads what the chart has just changed.
    CTickModeData& GetSettings() { return *page.GetPane().GetModeData(); }

    // The clock stands at 13:10:30, while the market is still trading.
    CTickPage page{{.date = 20261224, .millisecond = (13 * 60 + 10) * 60'000 + 30'000}};
};

TEST_F(OddChart, ShowsOddLotsOverTheLineOfWholeOnes)
{
    COddTickChart& chart = Open();
    const CStockKey& key = chart.GetDay()->GetSource().GetKey();
    // In this chart GetMinutes() holds the odd lots, and GetOddMinutes() the whole lots they are
    // compared with, the reverse of what the name suggests. The two expectations below pin this to
    // the tick kinds.
    const std::vector<Bucket>&odd = chart.GetDay()->GetMinutes(), &whole = chart.GetDay()->GetOddMinutes();
    EXPECT_EQ(odd.front().close, key.GetTickField(tick::OddMinutes, 0, field::MinuteClose));
    EXPECT_EQ(whole.front().close, key.GetTickField(tick::Minutes, 0, field::MinuteClose));
    // The scale has to hold both lines, highs and lows included, and not just that of the odd
    // lots.
    const PriceRange range = chart.GetPlan()->prices->GetRange();
    for (const std::vector<Bucket>* const line : {&odd, &whole}) {
        for (const Bucket& minute : *line)
            EXPECT_TRUE(range.Contains(minute.high) && range.Contains(minute.low));
    }
    page.SavePicture("odd-lot-chart");

    page.GetFrame().ExecuteCommand(cmd::WhiteScheme);
    // Now the chart stands alone in the pane, in the white scheme and with the extremes switched
    // on.
    page.Change([](CTickModeData& settings) {
        settings.layout = ticklayout::Single;
        settings.subchart = tickview::OddLotChart;
    });
    Choose(chart, cmd::ShowOddExtremes);
    page.SavePicture("odd-lot-chart-white");
}

TEST_F(OddChart, DropsAndScalesWhatHeChoosesAtItsButton)
{
    COddTickChart& chart = Open();
    const CWnd& button = *chart.GetDlgItem(cmd::OddChartOptions.value);
    // The keys have to arrive while the click is still holding the menu open, so both are handed
    // over together. Down and Return take an entry of the menu, and showTickChartForOdd is
    // expected to be off afterwards.
    input::During({[] {
                      input::PressKey(VK_DOWN);
                      input::PressKey(VK_RETURN);
                  }},
                  [&button] { input::Click(button, button.GetClientRect().CenterPoint()); });
    Choose(chart, cmd::ShowOddDifference);
    EXPECT_FALSE(GetSettings().showTickChartForOdd);
    EXPECT_FALSE(GetSettings().showOddPriceDifForOdd);
    // Switching the difference off empties its series in the day as well, and does not merely hide
    // it.
    EXPECT_TRUE(chart.GetDay()->GetOddDifferences().empty());

    // Taken after the lines were dropped, so that the range depends on nothing but the scale from
    // here on.
    const PriceRange ofPrices = chart.GetPlan()->prices->GetRange();
    const PriceRange limits{page.GetKey().GetField(field::LimitDown), page.GetKey().GetField(field::LimitUp)};
    // Either command flips the scale and does not set it: even ScaleOddToPrices leads to the
    // limits while the scale follows the prices. Each pass ends where it began, so the second
    // command starts from the same state as the first.
    for (const CommandId scale : {cmd::ScaleOddToLimits, cmd::ScaleOddToPrices}) {
        Choose(chart, scale);
        EXPECT_EQ(chart.GetPlan()->prices->GetRange(), limits);
        Choose(chart, scale); // again: back to the other one
        EXPECT_EQ(chart.GetPlan()->prices->GetRange(), ofPrices);
    }
}

TEST_F(OddChart, TellsOfTheOddLotAndOfTheWholeOneInItsMinute)
{
    COddTickChart& chart = Open();
    // 90 minutes and 20 seconds are 5420 seconds, which lies inside a minute and not on its edge,
    // so the trade's own time and the whole lots' minute can be told apart.
    const int trade = chart.GetDay()->FindLastTickBefore(90 * 60 + 20);
    const auto point = chart.AnchorOfBar(CTickChartWnd::kPrices, trade);
    // Has to stop the test here, as the point is dereferenced in the next line.
    ASSERT_TRUE(point);
    const std::vector<InspectRow> rows = chart.GetToolExtent(CTickChartWnd::kPrices, *point);
    // A missing label reads as an empty string, so the comparison fails without touching the end
    // iterator.
    const auto read = [&rows](const CString& label) {
        const auto row = std::ranges::find(rows, label, &InspectRow::label);
        return row == rows.end() ? CString() : row->value;
    };
    const CStockKey& key = chart.GetDay()->GetSource().GetKey();
    const auto ofOdd = [&](int field) { return key.GetTickField(tick::OddTrades, trade, field); };
    EXPECT_EQ(read(text::InspectTradeTime), FormatTime(ofOdd(field::Time)));
    EXPECT_EQ(read(text::InspectOddPrice), key.GetPriceString(ofOdd(field::Price)));
    EXPECT_EQ(read(text::InspectOddVolume), GroupDigits(std::to_string(ofOdd(field::Volume))) + "股");
    // The whole lots are known by the minute, so the first five characters, hour and minute, are
    // compared.
    EXPECT_EQ(read(text::TimeColumn).substr(0, 5), FormatTime(ofOdd(field::Time), false));
}

TEST_F(OddChart, HasNoRoomForAllInASmallPaneAndNothingToShowOfAnIndex)
{
    COddTickChart& chart = Open();
    // Ample room gives all five fields. With 100 the odd-lot price alone is left, which makes it
    // the most important one.
    EXPECT_EQ(chart.FitHeaderFields(10'000).size(), 5U);
    EXPECT_EQ(chart.FitHeaderFields(100), std::vector<int>{field::OddPrice});
    page.GetFrame().SetWindowPlacement({.normal = {0, 0, 640, 480}});
    page.SavePicture("odd-lot-chart-small");

    // The same chart object stays in place for the index, but its day is null from here on and
    // must not be dereferenced.
    page.Show("TSE.TW");
    EXPECT_FALSE(chart.GetDay());
    EXPECT_TRUE(chart.GetHeaderRect().IsEmpty());
    page.SavePicture("odd-lot-chart-none");
}

TEST_F(OddChart, HasAnInspectorThatWalksFromTradeToTrade)
{
    COddTickChart& chart = Open();
    const CPoint middle = chart.GetPlan()->layout.price.CenterPoint();
    input::DoubleClick(chart, middle);
    const CInspectBar& bar = page.GetFrame().GetInspectBar();
    // A hidden bar reads as empty too, which is how the last wait notices that Escape has closed
    // it.
    const auto read = [&bar](const CString& label) {
        const auto row = std::ranges::find(bar.GetRows(), label, &InspectRow::label);
        return bar.IsWindowVisible() && row != bar.GetRows().end() ? row->value : CString();
    };
    EXPECT_TRUE(Await([&] { return !read(text::InspectOddPrice).empty(); }));
    // The centre is taken from the current plan and not from middle, so the click still lands in
    // the price area if the bar has changed the layout.
    input::Click(chart, chart.GetPlan()->layout.price.CenterPoint());
    input::Settle();
    const CString before = read(text::InspectTradeTime);
    input::PressKey(VK_RIGHT);
    input::Settle();
    // Compares texts. This works for times of one day as long as their parts have fixed widths:
    // 10:30:05 sorts before 10:30:20.
    EXPECT_GT(read(text::InspectTradeTime), before);
    input::SavePicture(page.GetFrame(), "odd-lot-chart-inspected");
    input::PressKey(VK_ESCAPE);
    EXPECT_TRUE(Await([&] { return read(text::InspectOddPrice).empty(); }));
}

// What is traded after the close belongs to no minute of the day.
TEST_F(OddChart, EndsWithTheDay)
{
    // Opens shortly before the close and later moves the clock to 14:40, so that the closing and
    // the after-hours trade arrive while the chart is open.
    house::SetClock({.date = 20261224, .millisecond = (13 * 60 + 27) * 60'000}, 0);
    COddTickChart& chart = Open();
    page.SavePicture("odd-lot-chart-closing");
    house::SetClock({.date = 20261224, .millisecond = (14 * 60 + 40) * 60'000}, 0);
    const CStockKey& key = chart.GetDay()->GetSource().GetKey();
    const auto getLast = [&key] {
        // The current index is one past the newest trade, hence the - 1.
        return key.GetTickField(tick::OddTrades, key.GetTickCurrentIndex(tick::OddTrades) - 1, field::Time);
    };
    // 14:30 as seconds of the day, 52200, is the time of the after-hours trade.
    EXPECT_TRUE(Await([&] { return getLast() == 14 * 3600 + 30 * 60; }));
    page.AwaitData(); // its minutes are told apart from the trades
    chart.Refresh();
    // 270 minutes are 16200 seconds after the start. A minute beyond that would mean that the
    // after-hours trade had been given a place in the chart.
    EXPECT_LE(chart.GetDay()->GetMinutes().back().offset, 270 * 60);

    const int last = key.GetTickCurrentIndex(tick::OddTrades) - 1;
    // Points at the after-hours trade itself, beside which the whole lots' row still has to show a
    // minute from before the close.
    const std::vector<InspectRow> rows = chart.GetToolExtent(CTickChartWnd::kPrices, {.time = last});
    const auto whole = std::ranges::find(rows, CString(text::TimeColumn), &InspectRow::label);
    ASSERT_NE(whole, rows.end());
    EXPECT_EQ(whole->value.substr(0, 3), "13:") << "whole lots are no longer traded";
    page.SavePicture("odd-lot-chart-closed");
}

// Needs no page. The registered name differs from that of the C++ class, so renaming COddTickChart
// must leave this string as it is.
TEST(OddChartClass, IsFoundByNameForOtherWindows) { EXPECT_TRUE(runtime::HasClass("CMQTickOddChartWnd")); }
} // namespace
