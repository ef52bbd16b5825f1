/*
 * Tests the order views in two settings. A lone view gets symbols and ticks made up in the test,
 * so exact figures can be compared; a whole page opens symbols by name, is worked through clicks
 * and the wheel, and has its pictures saved. Ticks and series do not arrive at once, so the tests
 * wait with Await before they compare what depends on them.
 */
#include "kyStock/StockKey.h"
#include "testing/Steps.h"
#include "tick/orders/TickBAChartWnd.h"
#include "tick/orders/TickBATableWnd.h"
#include "tick/orders/TickDerivedOrdersWnd.h"
#include "tick/orders/TickMatchStatisticsWnd.h"
#include "tick/orders/TickOpenBAWnd.h"
#include "tick/testing/LoneView.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
// Clicks the middle of the button as a user would, so the view's own handling of the click is
// tested too. The button must exist, as the pointer is not checked.
void Press(CWnd& view, int id)
{
    const CWnd& button = *view.GetDlgItem(id);
    input::Click(button, button.GetClientRect().CenterPoint());
}

// --- The detail of orders

TEST(OrderDetail, ListsAStocksOrdersByPrice)
{
    CLoneView<CTickBATableWnd> table({MakeStock("2330.TW", "台積電")});
    table.Show("2330.TW");
    Ticks orders;
    // The orders are given unsorted, with side '0' for bids and '1' for asks. The last one has no
    // price and must not turn up in either list.
    const std::tuple<int, int, int> kOrders[] = {
        {100, 5, '0'}, {101, 3, '0'}, {102, 7, '1'}, {99, 2, '1'}, {kNoInt, 9, '0'}};
    for (const auto& [price, volume, side] : kOrders)
        orders.Add({{field::Price, price}, {field::Volume, volume}, {field::QueueSide, side}});
    table.market.feed.GetReceiver().OnTickList("2330.TW", tick::OrdersByPrice, orders);
    using Rows = std::vector<CTickBATableWnd::PriceVolume>;
    // The best price comes first on both sides: the highest bid, 101, and the lowest ask, 99.
    EXPECT_TRUE(Await([&] { return table.GetStockDetail().bids == Rows{{101, 3}, {100, 5}}; }));
    EXPECT_EQ(table.GetStockDetail().asks, (Rows{{99, 2}, {102, 7}}));
}

TEST(OrderDetail, ShowsEveryKindOfSymbol)
{
    // One page serves all the symbols in turn, so changing from one kind to the next is exercised
    // as well.
    CTickPage page;
    page.Open("2330.TW");
    for (const auto& [symbol, picture] : {std::pair{"2330.TW", "orders-stock"},
                                          {"TSE.TW", "orders-market"},
                                          {"FITX*1.TF", "orders-future"},
                                          {"00005.HK", "orders-hong-kong"},
                                          {"7501.TW", "orders-emerging"}}) {
        page.Open(symbol);
        page.Choose<CTickBATableWnd>(tickview::BidAskTable);
        page.SavePicture(picture);
    }
}

TEST(OrderDetail, CountsAMarketWithOrWithoutOrdersAtLimits)
{
    FeedSymbol market = MakeStock("TSE.TW", "加權指數");
    // MakeStock yields a stock; the type must be changed before the view is built, as the
    // statistics belong to a market.
    market.type = kTypeMarketIndex;
    CLoneView<CTickBATableWnd> table({market});
    table.Show("TSE.TW");
    const CStockKey& key = *table.GetCurrentStockAttr();
    // Feeds a single tick of a kind and waits until the symbol holds it. As it waits for an index
    // of exactly 1, it is used once for each kind.
    const auto tell = [&](int kind, int bids, int atLimit) {
        Ticks orders;
        orders.Add({{field::Time, 32460},
                    {field::BidOrderVolume, bids},
                    {field::BidOrders, 10},
                    {field::LimitBidVolume, atLimit},
                    {field::LimitBids, 4},
                    {field::TradedVolume, 700}});
        table.market.feed.GetReceiver().OnTicks("TSE.TW", kind, 0, orders);
        EXPECT_TRUE(Await([&] { return key.GetTickCurrentIndex(kind) == 1; }));
    };
    const auto getBids = [&](MarketClass of, LimitOrders limits) {
        return ReadMarketStatistics(key, of, Moment::Now, limits)
            .GetText(OrderStatistics::Bids, OrderStatistics::Volume);
    };
    // While only this series is there, the whole market is read from it, but a single class has
    // nothing to show.
    tell(tick::Orders, 9000, 0);
    EXPECT_EQ(getBids(MarketClass::Whole, LimitOrders::Counted), "9000"); // until the whole market is told apart
    EXPECT_EQ(getBids(MarketClass::Stocks, LimitOrders::Counted), kNoText);
    // Once this series has arrived it takes precedence over the 9000 above. Leaving out the orders
    // at limits takes off 1200 of the 5000, which gives 3800.
    tell(tick::OrdersAll, 5000, 1200);
    EXPECT_EQ(getBids(MarketClass::Whole, LimitOrders::Counted), "5000");
    EXPECT_EQ(getBids(MarketClass::Whole, LimitOrders::LeftOut), "3800");
    tell(tick::OrdersCalls, 30, 0);
    // The calls alone give no figure for the warrants; with the puts it is 30 + 12 = 42.
    EXPECT_EQ(getBids(MarketClass::Warrants, LimitOrders::Counted), kNoText);
    tell(tick::OrdersPuts, 12, 0);
    EXPECT_EQ(getBids(MarketClass::Warrants, LimitOrders::Counted), "42");
}

TEST(OrderDetail, ShowsTheClassesOfAMarket)
{
    CTickPage page;
    page.Open("TSE.TW");
    auto& table = page.Choose<CTickBATableWnd>(tickview::BidAskTable);
    Press(table, CTickBATableWnd::kWithoutLimits.value);
    // The buttons of the classes have consecutive ids, and the fourth stands for the warrants, as
    // the setting checked below confirms.
    Press(table, CTickBATableWnd::kFirstClass + 3);
    EXPECT_TRUE(page.GetPane().GetModeData()->noUpDown);
    EXPECT_EQ(page.GetPane().GetModeData()->baMarket, static_cast<int>(MarketClass::Warrants));
    // The saved picture needs the series of the classes, so it waits until one of them has a
    // volume.
    EXPECT_TRUE(Await([&] { return ReadMarketStatistics(page.GetKey(), MarketClass::ListedBoard).volume != kNoInt; }));
    page.SavePicture("orders-warrants");
    // Where the rows have no room, those of the puts are reached by scrolling.
    const CSize size = table.GetClientRect().Size();
    // Ten rows are too few for the table, which gives the scroll bar a range to move in.
    table.MoveWindow({0, 0, size.cx, 10 * table.GetRowHeight()});
    input::Wheel(table, table.GetClientRect().CenterPoint(), -2);
    const auto& bar = dynamic_cast<const CFlatScrollbar&>(*table.GetDlgItem(CTickBATableWnd::kScrollBar.value));
    EXPECT_GT(bar.GetScrollPos(), 0);
    page.SavePicture("orders-warrants-end");
    page.Choose<CTickMatchStatisticsWnd>(tickview::MatchStatistics);
    page.SavePicture("match-statistics");
}

TEST(DerivedOrders, AreThoseOfAFuture)
{
    CTickPage page;
    page.Open("FITX*1.TF");
    page.Choose<CTickDerivedOrdersWnd>(tickview::DerivedOrders);
    // The view gives no text to a price of zero, so a picture without this check could be of blank
    // cells.
    EXPECT_GT(page.GetKey().GetField(field::DerivedBidPrice), 0);
    page.SavePicture("derived-orders");
}

// --- Bids against asks

TEST(BidsAgainstAsks, OfAStockAreWhatWasTradedAtTheAskAndAtTheBid)
{
    CTickPage page;
    page.Open("2330.TW");
    auto& chart = page.Choose<CTickBAChartWnd>(tickview::BidAskChart);
    // The last entry must agree with the day's totals of the symbol: bids with the outer volume,
    // asks with the inner. The three conditions are awaited together, since the entries may be
    // there before they match.
    EXPECT_TRUE(Await([&] {
        return !chart.GetEntries().empty() &&
               chart.GetEntries().back().bids == page.GetKey().GetField(field::OuterVolume) &&
               chart.GetEntries().back().asks == page.GetKey().GetField(field::InnerVolume);
    }));
    EXPECT_TRUE(std::ranges::is_sorted(chart.GetEntries(), {}, &BidAskEntry::time));

    const CRect plot = chart.GetSubChartInfo(CBidAskLinesWnd::kLines)->plot;
    // The chart is expected to be inspecting after this double click and the click on the same
    // point.
    input::DoubleClick(chart, plot.CenterPoint());
    input::Click(chart, plot.CenterPoint());
    EXPECT_TRUE(chart.IsInspecting());
    page.SavePicture("bid-ask-stock");
    const auto point = chart.PointToChartPoint(CBidAskLinesWnd::kLines, plot.CenterPoint());
    EXPECT_EQ(chart.GetToolExtent(CBidAskLinesWnd::kLines, *point).size(), 5U);
}

TEST(BidsAgainstAsks, OfAMarketCountWarrantsOrNot)
{
    CTickPage page;
    page.Open("TSE.TW");
    auto& chart = page.Choose<CTickBAChartWnd>(tickview::BidAskChart);
    // Returns the bids of the last entry under the scope whose button is pressed. Waiting for the
    // data after the press matters, because the entries of the former scope may still be there.
    const auto getBids = [&](int scope) {
        Press(chart, scope);
        page.AwaitData();
        EXPECT_TRUE(Await([&] { return std::ssize(chart.GetEntries()) > 80; }));
        return chart.GetEntries().back().bids;
    };
    const double shares = getBids(CScopeButtons::kNoWarrants.value);
    page.SavePicture("bid-ask-market");
    // Counting the warrants too must give more bids than leaving them out.
    EXPECT_GT(getBids(CScopeButtons::kWholeMarket.value), shares);

    page.Show("FITX*1.TF");
    page.Choose<CTickBAChartWnd>(tickview::BidAskChart);
    page.SavePicture("bid-ask-future");
}

TEST(OpeningOrders, OfTheLastDaysEndWithToday)
{
    CTickPage page;
    // The unit differs by symbol: the market is told in ten thousands of lots, the future in
    // contracts.
    const std::tuple<const char*, const char*, const char*> cases[] = {{"2330.TW", "opening-stock", "张"},
                                                                       {"TSE.TW", "opening-market", "万张"},
                                                                       {"TSE23.TW", "opening-sector", "张"},
                                                                       {"FITX*1.TF", "opening-future", "口"}};
    for (const auto& [symbol, picture, unit] : cases) {
        page.Open(symbol);
        auto& chart = page.Choose<CTickOpenBAWnd>(tickview::OpeningBidAsk);
        // A hundred archived days and today. The count would be 100 if today had replaced an
        // archived day, so this also shows that it was added.
        EXPECT_TRUE(Await([&] { return std::ssize(chart.GetEntries()) == 101; })) << chart.GetEntries().size();
        EXPECT_EQ(chart.GetEntries().back().date, page.GetKey().GetTradingDate());
        const std::vector<InspectRow> rows = chart.GetToolExtent(CBidAskLinesWnd::kLines, {.bar = 0});
        // An assertion that ends the test, since the third row is read next.
        ASSERT_EQ(rows.size(), 5U);
        // Rebuilding the text from its own number shows that it is a whole number followed by the
        // unit and nothing else.
        EXPECT_EQ(rows[2].value, Format("%d", ToInt(rows[2].value)) + unit) << symbol;
        // Takes each bar to its anchor, on to a pixel and back, and must end at the same bar. This
        // fails if two days share a place or the rounding in EntryToX and its reverse disagree.
        for (int bar = 0; bar < chart.GetBarCount(); ++bar) { // the place of each leads back to it
            const ChartPoint point = *chart.AnchorOfBar(CBidAskLinesWnd::kDifferences, bar);
            EXPECT_EQ(chart
                          .PointToChartPoint(CBidAskLinesWnd::kDifferences,
                                             *chart.ChartPointToPoint(CBidAskLinesWnd::kDifferences, point))
                          ->bar,
                      bar);
            // The date and time alone must find the bar again, without its index.
            EXPECT_EQ(chart.FindAnchorBar(CBidAskLinesWnd::kDifferences, {.date = point.date, .time = point.time})->bar,
                      bar);
        }
        page.SavePicture(picture);
    }
}
} // namespace
