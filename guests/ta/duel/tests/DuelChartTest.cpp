/*
 * Opens a K chart page as a duel chart and checks the scales, the matching of days, the titles and
 * inspector rows, the choice of the compared symbol and the updates by new trades. Open comes
 * first in each test, for it sets chart_, which Plot and the checks read. The first test feeds
 * five days of its own, whose scales can be worked out by hand; the others open the page without
 * such a feed.
 */
#include "RvProxy/testing/TestFeed.h"
#include "frame/MainFrame.h"
#include "panes/ToolKinds.h"
#include "resources/commands/Kchart.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Tools.h"
#include "ta/duel/DuelChartWnd.h"
#include "ta/testing/KChartPage.h"
#include "testing/SettingsSheet.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

namespace
{
// From a Monday on. It was not traded on the day that is missing.
void AddDaysOf(TestFeed& feed, const CString& symbol, std::vector<int> closes, int missing = -1)
{
    constexpr int kFirstMonday = 20261207;
    for (int day = 0; day < std::ssize(closes); ++day) {
        if (day == missing) continue;
        // The date is counted up as a number, which holds only within a month; five closes run
        // from Monday to Friday.
        const int date = kFirstMonday + day;
        // With one price for the whole day, the highs and lows that GetRatio reads equal the
        // closes.
        const int close = closes[day];
        feed.days[symbol].push_back({.tradeDate = date,
                                     .date = date,
                                     .volume = 100,
                                     .close = close,
                                     .open = close,
                                     .high = close,
                                     .low = close});
    }
}

class DuelChart : public testing::Test
{
protected:
    void Open(CKChartPage& page, const CString& symbol, const CString& other)
    {
        page.Open(symbol);
        page.Change([&](CKChartModeData& settings) {
            settings.SetCompareSymbolAll(other);
            settings.SetChartType(ChartType::Duel);
        });
        // The chart window is fetched only after the type has changed, and the cast throws if it
        // is of another class.
        chart_ = &dynamic_cast<CDuelChartWnd&>(*page.GetPane().GetChartWnd());
        // Without this wait the closes of the compared symbol might not have come in when the test
        // reads them.
        AwaitTrades(chart_->GetCompared().GetKey());
        page.GetFrame().UpdateWindow();
    }
    const CTAPlot& Plot() const { return chart_->GetPlot(); }

    // Belongs to the page, so it is not to be used after the page is gone.
    CDuelChartWnd* chart_ = nullptr;
};
} // namespace

// One doubles, the other one rises by a tenth: both scales span a factor of two, and share their middle.
TEST_F(DuelChart, EqualMovesInPercentAreEquallyHigh)
{
    const auto feed = std::make_shared<TestFeed>();
    feed->symbols = {MakeStock("1.TW", "One"), MakeStock("2.TW", "Two")};
    AddDaysOf(*feed, "1.TW", {1000, 1500, 2000, 1800, 1600});
    // Prices are in hundredths: 51000 is 510. Day 2 is left out, so the closes are 500, 510, none,
    // 550 and 530, and 52000 never arrives.
    AddDaysOf(*feed, "2.TW", {50000, 51000, 52000, 55000, 53000}, 2);
    CKChartPage page(CKChartPage::kMorning, feed);
    for (const char* const symbol : {"1.TW", "2.TW"})
        feed->SetQuote(symbol, {{field::ReferencePrice, 1000}});
    Open(page, "1.TW", "2.TW");

    const CTAPlot::Area& own = *Plot().FindArea(kMainChart);
    const CTAPlot::Area other = chart_->GetLine().GetArea(Plot());
    EXPECT_NEAR(own.scale.high / own.scale.low, 2, 1e-9);
    EXPECT_NEAR(other.scale.high / other.scale.low, 2, 1e-9);
    EXPECT_NEAR(std::sqrt(other.scale.high * other.scale.low), std::sqrt(500.0 * 550), 1e-6);
    // The own closes from 10 to 20 fill their scale from edge to edge.
    EXPECT_EQ(own.ToY(10), own.scale.bottom);
    EXPECT_EQ(own.ToY(20), own.scale.top);

    EXPECT_EQ(chart_->GetLine().GetClose(1), 510);
    EXPECT_EQ(chart_->GetLine().GetClose(2), kNoReal) << "it was not traded";
    EXPECT_EQ(chart_->GetLine().GetClose(3), 550);
    input::SavePicture(page.GetPane(), "duel_two_symbols");
}

TEST_F(DuelChart, ShowsBothWithTheirScalesTitlesAndTools)
{
    CKChartPage page;
    Open(page, "2330.TW", "2317.TW");
    input::SavePicture(page.GetFrame(), "duel");
    EXPECT_FALSE(chart_->GetCompareTitleRect().IsEmpty());

    input::PictureSheet sheet;
    page.GetFrame().SetWindowPlacement({.normal = {0, 0, 760, 520}});
    page.Do(cmd::ShowHighLowPrices);
    sheet.Add(page.GetPane());
    page.Do(cmd::Weekly);
    sheet.Add(page.GetPane());
    page.Do(cmd::Minutes5);
    sheet.Add(page.GetPane());
    page.Do(cmd::Monthly);
    page.Change([](CKChartModeData& settings) { settings.SetCoord(ChartCoord::Logarithmic); });
    sheet.Add(page.GetPane());
    page.Change([](CKChartModeData& settings) { settings.SetCompareSymbolAll("2330.TW"); });
    EXPECT_TRUE(chart_->GetCompareTitleRect().IsEmpty()) << "it is the same symbol";
    sheet.Add(page.GetPane());
    sheet.Save("duel_periods");

    page.Change([](CKChartModeData& settings) {
        settings.SetFreq(kDay);
        settings.SetCompareSymbolAll("2317.TW");
    });
    EXPECT_TRUE(page.GetFrame().ExecuteCommand({cmd::DrawingTools.first + kInspectorTool}));
    const CRect body = Plot().FindArea(kMainChart)->body;
    input::Click(*chart_, {body.right - 100, body.CenterPoint().y});
    const auto at = chart_->PointToChartPoint(0, {body.right - 100, body.CenterPoint().y});
    const std::vector<InspectRow> rows = chart_->GetToolExtent(0, at.value());
    const auto names = [&](const CString& name) { return std::ranges::count(rows, name, &InspectRow::value); };
    // Each name once: the other's rows have to follow the own ones and lose only their date.
    EXPECT_EQ(names(chart_->GetAnalysis().GetKey().GetName()), 1);
    EXPECT_EQ(names(chart_->GetCompared().GetKey().GetName()), 1);
    input::SavePicture(page.GetFrame(), "duel_inspected");
}

// Whatever he has looked at before, and although the settings name the benchmark of the moment.
TEST_F(DuelChart, ComparesEachSymbolWithItsOwnBenchmarkUntilHeChoosesOne)
{
    CKChartPage page;
    Open(page, "TSE.TW", {});
    const auto getCompared = [&] { return chart_->GetCompared().GetKey().GetID(); };
    const CString ofIndex = getCompared();
    ASSERT_FALSE(ofIndex.empty());
    // Enter accepts the settings as they stand. That must not turn the benchmark shown into a
    // choice, or the next symbol would keep it.
    input::During(
        {[] { OpenSettingsPage(dynamic_cast<CDialog&>(*GetActiveWindow()), 1); }, [] { input::PressKey(VK_RETURN); }},
        [&] { page.Do(cmd::PaneSettings); });

    page.GetPane().ChooseSymbol("2330.TW");
    EXPECT_EQ(getCompared(), "TSE.TW");
    // From here on there is a choice, and it has to outlast a change of the pane's symbol.
    page.Change([](CKChartModeData& settings) { settings.SetCompareSymbolAll("2317.TW"); });
    page.GetPane().ChooseSymbol("2454.TW");
    EXPECT_EQ(getCompared(), "2317.TW");
}

// A trade of either one moves the chart, as if it had been loaded then.
TEST_F(DuelChart, FollowsBothSymbols)
{
    CKChartPage page;
    Open(page, "2330.TW", "2317.TW");
    const CStockKey& other = chart_->GetCompared().GetKey();
    for (int minute = 1; minute <= 10; ++minute) {
        // Counted before the clock moves on by a minute, so that the wait ends only with a later
        // trade.
        const int trades = other.GetTickCurrentIndex(tick::Trades);
        house::SetClock({20261224, CKChartPage::kMorning.millisecond + minute * 60'000}, 0);
        ASSERT_TRUE(Await([&] { return other.GetTickCurrentIndex(tick::Trades) > trades; }));
        AwaitTrades(other);
        page.AwaitData();
        const int newest = chart_->GetAnalysis().GetBarCount() - 1;
        ASSERT_EQ(chart_->GetLine().GetClose(newest), other.GetField(field::Price) / 100.0);
        // The own scale has to keep up with the wider mover after each minute; the slack is for
        // rounding.
        ASSERT_GE(Plot().FindArea(kMainChart)->scale.high / Plot().FindArea(kMainChart)->scale.low,
                  chart_->GetLine().GetRatio(Plot().GetFirst(), Plot().GetEnd()) - 1e-9);
    }
}
