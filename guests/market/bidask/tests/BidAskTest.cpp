/*
 * Checks the statistics of bids and asks from the rows up to the pane. The first test feeds ticks
 * through a host of its own, the second calculates curves from rows made by hand, and the others
 * drive the pane on a whole market page. There the rows arrive with a delay, so each test waits
 * for them before it looks.
 */
#include "market/bidask/BidAskPaneWnd.h"

#include "RvProxy/testing/MarketHost.h"
#include "kyStock/StockKey.h"
#include "market/testing/MarketPage.h"
#include "resources/commands/Market.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Tools.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

namespace
{
using Data = CBidAskModeData;

constexpr int At(int hour, int minute, int second) { return hour * 3600 + minute * 60 + second; }

TEST(BidAskRows, CloseOnTheFullPeriod)
{
    FeedSymbol market = MakeStock("TSE.TW", "加權指數");
    market.type = kTypeMarketIndex;
    MarketHost host({market});
    CTAStockKey key;
    ASSERT_TRUE(key.Setup("TSE.TW"));
    key.UpdateQuote();
    for (const int kind : {tick::OrdersAll, tick::OrdersStocks, tick::OrdersFunds})
        key.UpdateTick(kind);
    host.feed.SetQuote("TSE.TW", {{field::Price, 1'700'000}});
    const auto tell = [&](int kind, int volume) {
        Ticks entries;
        // Six entries with five different times: the repeated 9:05:05 must replace its row, not
        // add one. 9:00:00 and 9:05:00 fall on full periods, both of one and of five minutes.
        for (const int time : {At(9, 0, 0), At(9, 0, 5), At(9, 0, 10), At(9, 5, 0), At(9, 5, 5), At(9, 5, 5)})
            entries.Add({{field::Time, time},
                         {field::BidOrderVolume, volume},
                         {field::LimitBidVolume, 10},
                         {field::BidOrders, 5},
                         {field::TradedVolume, volume}});
        host.feed.GetReceiver().OnTickList("TSE.TW", kind, entries);
    };
    tell(tick::OrdersAll, 2'000'000'000);
    tell(tick::OrdersStocks, 1'500'000'000);
    tell(tick::OrdersFunds, 1'000'000'000);
    // The funds are told last, so once their six entries are there, the other two series are there
    // as well.
    ASSERT_TRUE(host.WaitFor([&] { return key.GetTickCurrentIndex(tick::OrdersFunds) == 6; }));

    struct Case {
        int dataType;
        bool withLimits;
        int frequency;
        std::vector<int> times;
        std::int64_t bids;
    };
    // One minute and five give the same rows here, as no entry falls on a full minute between
    // 9:00:00 and 9:05:00. Without limit orders 10 is taken off the bids. 100'100 adds stocks and
    // funds, 1'500'000'000 + 1'000'000'000.
    const Case kCases[] = {
        {0, true, Data::kFiveMinutes, {At(9, 0, 0), At(9, 5, 0), At(9, 5, 5)}, 2'000'000'000},
        {0, true, Data::kEachEntry, {At(9, 0, 0), At(9, 0, 5), At(9, 0, 10), At(9, 5, 0), At(9, 5, 5)}, 2'000'000'000},
        {0, false, Data::kMinute, {At(9, 0, 0), At(9, 5, 0), At(9, 5, 5)}, 1'999'999'990},
        {100'100, true, Data::kMinute, {At(9, 0, 0), At(9, 5, 0), At(9, 5, 5)}, 2'500'000'000}, // beyond 32 bits
    };
    for (const Case& each : kCases) {
        CBidAskRows rows;
        rows.Begin({CBidAskRows::GetCategories(each.dataType), each.withLimits, each.frequency});
        EXPECT_TRUE(rows.Follow(key));
        // Nothing was told in between, so the second call has to report no change.
        EXPECT_FALSE(rows.Follow(key));
        std::vector<int> times;
        for (const BidAskRow& row : rows.GetRows())
            times.push_back(row.time);
        EXPECT_EQ(times, each.times) << each.frequency;
        EXPECT_EQ(rows.GetRows().back().lots[0], each.bids) << each.dataType;
        // The asks were not fed, which must stay different from 0.
        EXPECT_EQ(rows.GetRows().back().lots[1], kNoCount);
    }
}

TEST(BidAskCurves, HaveWholeScalesAndABandForTheOpening)
{
    const auto makeRow = [](int time, std::int64_t lots) {
        return BidAskRow{time, {lots, lots / 2, lots / 4}, {10, 0, 10}};
    };
    // Cumulated: the periods after the first bring 24'000 and 6'000 lots, shown as 2.4 and 0.6 in
    // ten thousands.
    const std::vector<BidAskRow> rows = {
        makeRow(At(9, 0, 0), 900'000), makeRow(At(9, 5, 0), 924'000), makeRow(At(9, 10, 0), 930'000)};
    const BidAskCurves lots = CalcBidAskCurves(rows, kPeriodLots, false);
    EXPECT_EQ(lots.scale, (BidAskRange{0, 3}));
    ASSERT_TRUE(lots.opening);
    // The 900'000 lots of the opening are 90 ten thousands and would flatten the rest, so they
    // have their own range beside the scale of 0 to 3.
    EXPECT_EQ(lots.opening->high, 90);
    EXPECT_DOUBLE_EQ(lots.values[0][1], 2.4);
    const BidAskCurves day = CalcBidAskCurves(rows, kDayLots, false);
    EXPECT_FALSE(day.opening);
    EXPECT_EQ(day.scale.high, 120);
    // The bid orders stay at 10 in each row, so the period has lots but no orders, and its average
    // is 0 instead of a division by 0.
    EXPECT_EQ(CalcBidAskCurves(rows, kPeriodAverages, false).values[0][1], 0); // no order came
    EXPECT_EQ(CalcBidAskCurves(rows, kDayGap, false).isShown, (std::array{false, false, true}));
    EXPECT_EQ(CalcBidAskCurves({}, kDayLots, false).scale, (BidAskRange{0, 3}));

    // Averages of the day, which hardly change, fill their chart.
    const std::vector<BidAskRow> averages = {{At(9, 0, 0), {845, 860, 855}, {100, 100, 100}},
                                             {At(9, 5, 0), {900, 1'030, 950}, {100, 100, 100}}};
    // The averages run from 8.45 (845 / 100) to 10.3 (1'030 / 100), and the scale does not start
    // at 0.
    EXPECT_EQ(CalcBidAskCurves(averages, kDayAverages, false).scale, (BidAskRange{7, 13}));
}

TEST(BidAskPane, ShowsTheMarketAsChartAndTable)
{
    CMarketPage page;
    CBidAskPaneWnd& pane = page.Find<CBidAskPaneWnd>();
    ASSERT_TRUE(Await([&] { return pane.GetRows().GetRows().size() > 15; }));
    page.SavePictures(pane, {560, 400}, "bid-ask");
    page.SavePictures(pane, {240, 220}, "bid-ask-small");
    page.SavePictures(pane, {1300, 800}, "bid-ask-large");
    const CBidAskChart& chart = pane.GetSplit().GetChart();
    // Large letters in a low pane leave the chart less than three lines of text, so it gives way
    // to the table; more height or smaller letters bring it back.
    for (const auto& [fontSize, height, hasChart] : {std::tuple{32, 210, false}, {32, 500, true}, {14, 210, true}}) {
        page.Change<Data>(pane, [&](Data& settings) { settings.fontSize = fontSize; });
        pane.MoveWindow({0, 0, 600, height});
        input::SavePicture(pane, Format("bid-ask-%d-%d", fontSize, height));
        EXPECT_EQ(chart.IsWindowVisible(), hasChart) << fontSize << " in " << height;
    }

    const CBidAskQuoteTable& table = pane.GetSplit().GetTable();
    const int last = static_cast<int>(pane.GetRows().GetRows().size()) - 1;
    EXPECT_EQ(table.GetCellText(last, CBidAskQuoteTable::kTime), "10:30:00");
    EXPECT_EQ(table.GetCellText(last + 1, CBidAskQuoteTable::kTime), "累计值");
    const CString relation = table.GetCellText(last, CBidAskQuoteTable::kLotsRelation);
    // Three marks of two bytes each and two signs between them: 3 * 2 + 2.
    EXPECT_EQ(MbLength(relation), 8) << relation;

    // Space shows the next statistic, Backspace the one before.
    pane.SetFocus();
    const int type = pane.GetBidAskModeData().type;
    input::PressKey(VK_SPACE);
    EXPECT_EQ(pane.GetBidAskModeData().type, type + 1);
    input::PressKey(VK_BACK);
    EXPECT_EQ(pane.GetBidAskModeData().type, type);

    // Each minute has a row now, and the newest stays in sight.
    pane.ExecuteCommand(cmd::EachMinute);
    // 9:00 to 10:30 with both ends counted: 90 + 1.
    EXPECT_EQ(pane.GetRows().GetRows().size(), 91u);
    const int first = table.GetFirstRow();
    page.PassSeconds(120);
    EXPECT_TRUE(Await([&] { return pane.GetRows().GetRows().size() == 93; }));
    // The table stood at its end, so it follows the two new rows.
    EXPECT_GT(table.GetFirstRow(), first);

    page.Change<Data>(pane, [](Data& settings) { settings.showChart = settings.showTable = false; });
    EXPECT_TRUE(table.IsWindowVisible()) << "the pane would be empty";
}

TEST(BidAskPane, ShowsOtherMarketsAndNoStock)
{
    CMarketPage page;
    CBidAskPaneWnd& pane = page.Find<CBidAskPaneWnd>();
    ASSERT_TRUE(Await([] { return !GetMarketName("EMG.TW").empty(); })); // the list of markets is there
    for (const auto& [market, title] : {std::pair{"OTC.TW", "上柜"}, {"EMG.TW", "兴柜"}, {"TSE.TW", "上市"}}) {
        EXPECT_TRUE(SendMessage(pane.GetSafeHwnd(), WM_SETSYMBOL(CString(market))));
        EXPECT_TRUE(pane.GetTitle(CPaneWnd::Title::Current).starts_with(title));
        EXPECT_TRUE(Await([&] { return pane.GetRows().GetRows().size() > 15; })) << market;
        const auto& tabs =
            dynamic_cast<const CPaneTabCtrl&>(*pane.GetSplit().GetChart().GetDlgItem(CBidAskChart::kTabs.value));
        // EMG.TW counts lots singly, the other markets in ten thousands.
        EXPECT_EQ(tabs.GetTabText(1), CString(market) == "EMG.TW" ? "张数(张)" : "张数(万张)");
        page.SavePicture("bid-ask-" + CString(market));
    }
    // A stock is not a market: the message is refused and the pane keeps the last market of the
    // loop.
    EXPECT_FALSE(SendMessage(pane.GetSafeHwnd(), WM_SETSYMBOL(CString("2330.TW"))));
    EXPECT_EQ(pane.GetSymbolId(), "TSE.TW");
}

TEST(BidAskPane, InspectsItsRows)
{
    CMarketPage page;
    CBidAskPaneWnd& pane = page.Find<CBidAskPaneWnd>();
    ASSERT_TRUE(Await([&] { return pane.GetRows().GetRows().size() > 15; }));
    // The command goes to the frame, so the pane has to be the active one first.
    pane.ActivateFrame();
    input::Settle();
    page.GetFrame().ExecuteCommand(cmd::Inspector);
    input::Settle();
    CBidAskChart& chart = pane.GetSplit().GetChart();
    ASSERT_TRUE(chart.IsInspecting());
    const auto at = chart.QueryToolPoint();
    ASSERT_TRUE(at);
    EXPECT_EQ(at->time, pane.GetRows().GetRows().back().time);
    EXPECT_EQ(chart.GetToolExtent(0, {.bar = 3})[3].label, "委买张");
    for (int bar = 0; bar < chart.GetBarCount(); ++bar) { // the place of each leads back to it
        const ChartPoint point = *chart.AnchorOfBar(CBidAskChart::kMain, bar);
        EXPECT_EQ(
            chart.PointToChartPoint(CBidAskChart::kMain, *chart.ChartPointToPoint(CBidAskChart::kMain, point))->bar,
            bar);
        EXPECT_EQ(chart.FindAnchorBar(CBidAskChart::kMain, {.date = point.date, .time = point.time})->bar, bar);
    }
    page.SavePicture("bid-ask-inspector");

    // With other periods the rows are others, so it goes on to the newest.
    input::PressKey(VK_LEFT);
    input::Settle();
    // Off the newest row now; otherwise the last check would hold even if the inspector had not
    // moved.
    ASSERT_LT(chart.QueryToolPoint()->time, pane.GetRows().GetRows().back().time);
    pane.ExecuteCommand(cmd::EachMinute);
    input::Settle();
    ASSERT_TRUE(chart.QueryToolPoint());
    EXPECT_EQ(chart.QueryToolPoint()->time, pane.GetRows().GetRows().back().time);
}
} // namespace
