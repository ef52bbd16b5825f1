// The chart on trades that the tests write.
#include "tick/testing/LoneChart.h"

#include "RvProxy/Statistics.h"
#include "chart/AlertPrices.h"
#include "kyTrade/TradeCenter.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Quotes.h"
#include "testing/Steps.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"
#include "ui/Printing.h"

#include <gtest/gtest.h>

namespace
{
constexpr const char* kStock = CLoneChart::kStock;
constexpr int kOpening = CLoneChart::kOpening;

// Copies what stands on the window at this moment and asks for no repaint, so comparing two
// results tells whether the screen itself changed.
CString TakePicture(CWnd& window) { return CBitmap(CClientDC(window), window.GetClientRect()).ToFile("BMP"); }

CString FindRow(const std::vector<InspectRow>& rows, const CString& label)
{
    const auto row = std::ranges::find(rows, label, &InspectRow::label);
    return row == rows.end() ? "none" : row->value;
}

// Goes from the last layer to the first and wants the whole text to match. Where a text stands in
// two layers, the later one is returned.
std::optional<CSketchLayer::Label> FindLabel(const CTickChartWnd& chart, const CString& text)
{
    for (int layer = chart.GetSketch().GetLayerCount() - 1; layer >= 0; --layer) {
        for (const CSketchLayer::Label& label : chart.GetSketch().GetLayer(layer).GetLabels()) {
            if (label.text == text) return label;
        }
    }
    return std::nullopt;
}

void ShowAll(CTickModeData& settings)
{
    settings.showAvgLine = settings.showMaxMinPrice = settings.showMaxMinuteVol = true;
    settings.lineColor = settings.subLineColor = 2;
}
} // namespace

// Lets a chart grow while trades come in, then shows the same symbol again and compares the two
// pictures. A difference means that the step by step painting left something behind or missed
// something.
TEST(IntradayChart, WhatGrewTradeByTradeIsWhatIsPaintedAtOnce)
{
    struct Case {
        int chart, yScale, volume, lineWidth;
    };
    for (const Case each : {Case{1, 1, 2, 2}, {3, 3, 2, 1}, {4, 5, 3, 3}, {5, 3, 2, 5}, {6, 4, 3, 2}}) {
        CLoneChart chart({420, 260});
        chart.Change([&](CTickModeData& settings) {
            ShowAll(settings);
            std::tie(settings.chart, settings.yScale, settings.volume, settings.lineWidth) =
                std::tuple(each.chart, each.yScale, each.volume, each.lineWidth);
        });
        chart.Show(kStock);
        for (int trade = 0; trade < 120; ++trade) {
            // The swing widens by 3 with each trade and stays below 357 at trade 119, so the
            // highest and the lowest price keep moving while the chart grows.
            const int price = 10000 + static_cast<int>(trade * 3 * std::sin(trade * 0.4));
            // Trades come in threes, 4 seconds apart, and the groups start 390 seconds apart:
            // trade 4 falls 390 + 4 = 394 seconds after the opening. Volumes run from 1 to 50;
            // trade 2 gets 1 + 74 % 50 = 25.
            chart.market.feed.AddTrade(kStock, kOpening + trade / 3 * 390 + trade % 3 * 4, price, 1 + trade * 37 % 50);
            // The chart is awaited after the first trade and after each of the last 16. Those
            // between may reach it in lumps, so both large and small additions are painted.
            if (trade == 0 || trade >= 104) chart.AwaitTrades(trade + 1);
        }
        const CString grown = TakePicture(chart);
        // With a line in the colour of the ground, two equal pictures would prove nothing about
        // the line.
        EXPECT_NE(chart.GetColor(color::PlainLine), chart.GetColor(color::ChartGround));
        input::SavePicture(chart, Format("intraday-grown-%d", each.chart));
        // Showing the symbol again starts its day afresh, now with the 120 trades already there.
        chart.Show(kStock);
        chart.AwaitTrades(120);
        EXPECT_TRUE(TakePicture(chart) == grown) << each.chart;
    }
}

TEST(IntradayChart, ANewTradeRepaintsOnlyTheEndOfTheLine)
{
    CLoneChart chart;
    chart.AddBusyDay(kStock, 500, kOpening + 7200);
    chart.Show(kStock);
    chart.AwaitTrades(500);
    const CPoint early = chart.GetPlan()->layout.price.TopLeft() + CPoint{40, 40};
    // This pixel is put on the screen alone, far from the end of the line. The chart knows nothing
    // of it, so repainting that spot would wipe it out.
    CClientDC(chart).FillSolidRect({early.x, early.y, early.x + 1, early.y + 1}, RGB(1, 2, 3));
    const CString before = TakePicture(chart);

    chart.market.feed.AddTrade(kStock, kOpening + 7300, 10500, 1);
    // The new trade has to become visible first; otherwise the pixel below would be intact merely
    // because nothing had been painted yet.
    EXPECT_TRUE(chart.market.WaitFor([&] { return TakePicture(chart) != before; }));
    EXPECT_EQ(CClientDC(chart).GetPixel(early), RGB(1, 2, 3));
}

TEST(IntradayChart, TheReadOutNamesTheTradeThatIsDrawnThere)
{
    for (const int kind : {1, 3, 5}) {
        CLoneChart chart;
        chart.Change([kind](CTickModeData& settings) { settings.chart = kind; });
        // Each trade falls on the last second of a minute, where a rounding error would move it
        // into the next one. The volumes, second % 97, are 59, 10, 21 and 86, so reading the wrong
        // trade shows in the volume as well.
        const std::pair<int, int> trades[] = {{59, 10300}, {3599, 9600}, {7199, 10750}, {12599, 9350}};
        for (const auto& [second, price] : trades)
            chart.market.feed.AddTrade(kStock, kOpening + second, price, second % 97);
        chart.Show(kStock);
        chart.AwaitTrades(4);

        for (int trade = 0; trade < 4; ++trade) {
            const CPoint at = *chart.ChartPointToPoint(0, *chart.AnchorOfBar(0, trade));
            EXPECT_EQ(input::PixelOf(chart, at), chart.GetColor(color::PlainLine)) << kind << ' ' << trade;
            // One pixel beside the trade still has to find it, and line up with the trade's own
            // pixel again when the point is converted back at the end of the loop.
            const ChartPoint point = *chart.PointToChartPoint(0, at + CPoint{1, 0});
            const std::vector<InspectRow> rows = chart.GetToolExtent(0, point);
            EXPECT_EQ(FindRow(rows, text::InspectTradeTime), FormatTime(kOpening + trades[trade].first));
            // Prices are stored in hundredths: 10300 has to be read out as 103.00.
            EXPECT_EQ(ToDouble(FindRow(rows, text::FillColumn)), trades[trade].second / 100.0);
            EXPECT_EQ(ToInt(FindRow(rows, text::TickVolumeColumn)), trades[trade].first % 97);
            // This price comes from the height of a pixel, so it meets the trade's price only
            // within the few units that one pixel covers.
            EXPECT_NEAR(point.price, trades[trade].second, 8);
            EXPECT_EQ(chart.ChartPointToPoint(0, point), at);
        }
    }
}

TEST(IntradayChart, AVolumeThatTheMarketDoesNotTellIsNotReadOutAsNothing)
{
    CLoneChart chart;
    chart.Show(kStock);
    Ticks trades;
    // Neither a volume nor a total is given. Both rows have to say that they are unknown, since a
    // 0 would claim a trade of nothing.
    trades.Add({{field::Time, kOpening + 60}, {field::Price, 10100}});
    chart.market.feed.GetReceiver().OnTickList(kStock, tick::Trades, trades);
    chart.AwaitTrades(1);
    const std::vector<InspectRow> rows = chart.GetToolExtent(0, *chart.AnchorOfBar(0, 0));
    EXPECT_EQ(FindRow(rows, text::TickVolumeColumn), CString(kNoText));
    EXPECT_EQ(FindRow(rows, text::VolumeColumn), CString(kNoText));
}

// Switches between two symbols while buckets are still being made. Results that were begun for the
// symbol left behind must not end up among those of the symbol shown last.
TEST(IntradayChart, ASymbolThatWasLeftWhileItsBucketsWereMadeLeavesNoTrace)
{
    CLoneChart chart;
    chart.AddBusyDay(kStock, 20'000);
    chart.AddBusyDay(CLoneChart::kOther, 4000, kOpening + 3600);
    CStockKey keys[2];
    // Two keys of the test's own fetch both series beforehand. The chart then finds 20,000 or
    // 4,000 trades as soon as it shows a symbol, which is why its worker is expected to be busy
    // right after each change.
    for (const auto& [key, symbol] : {std::pair(&keys[0], kStock), {&keys[1], CLoneChart::kOther}}) {
        key->Setup(symbol);
        key->UpdateTick(tick::Trades);
    }
    ASSERT_TRUE(chart.market.WaitFor([&] {
        return keys[0].GetTickCurrentIndex(tick::Trades) == 20'000 && keys[1].GetTickCurrentIndex(tick::Trades) == 4000;
    }));
    // Change 9 is the last and an odd one, so the chart ends on kOther.
    for (int change = 0; change < 10; ++change) {
        chart.Show(change % 2 == 0 ? kStock : CLoneChart::kOther);
        EXPECT_TRUE(chart.GetDay()->IsWorking());
    }
    chart.market.feed.AddTrade(CLoneChart::kOther, kOpening + 3600, 10400, 9);
    // An idle worker alone could mean that the added trade has not been noticed. A last minute
    // that closes at 10400 shows that it was read.
    ASSERT_TRUE(chart.market.WaitFor(
        [&] { return !chart.GetDay()->IsWorking() && chart.GetDay()->GetMinutes().back().close == 10400; }));

    const CBuckets& made = chart.GetDay()->GetBuckets();
    // The same buckets are made once more in a single pass, on the same axis and with the same
    // merging, as the measure for what the worker made.
    CBuckets plain(made.GetAxis(), made.GetMergeSecs(), {});
    // 4001 is the 4000 trades of the busy day and the one added after the last change.
    plain.UpdateBuckets(chart.GetDay()->GetSource(), 0, 4001);
    EXPECT_TRUE(std::ranges::equal(made.GetBuckets(), plain.GetBuckets()));
}

TEST(IntradayChart, MarkedTradesAndThoseOutsideItsHoursAreLeftOut)
{
    CLoneChart chart;
    chart.Change(ShowAll);
    // The first and the last trade lie outside the hours and would be the extremes at 109.00 and
    // 91.00. Within the hours the highest is 108.00, at entry 2, and the lowest 100.50.
    for (const auto& [time, price] : {std::pair{8 * 3600, 10900},
                                      {kOpening + 1, 10100},
                                      {kOpening + 2, 10800},
                                      {kOpening + 3, 10060},
                                      {kOpening + 4, 10050},
                                      {15 * 3600, 9100}})
        chart.market.feed.AddTrade(kStock, time, price, 10);
    chart.Show(kStock);
    chart.AwaitTrades(6);
    EXPECT_TRUE(FindLabel(chart, "←108.00"));

    Ticks marks;
    // The marked trade is named by its place in the whole series, counted from 0 and including the
    // one before the opening, so 2 is the trade at 10800. Once it is gone, 101.00 is the highest.
    marks.Add({{field::Time, kOpening + 5}, {field::Mark, '*'}, {field::MarkedTrade, 2}});
    chart.market.feed.GetReceiver().OnTicks(kStock, tick::Marks, 0, marks);
    EXPECT_TRUE(chart.market.WaitFor([&] { return FindLabel(chart, "←101.00").has_value(); }));
    EXPECT_TRUE(FindLabel(chart, "←100.50"));
}

TEST(IntradayChart, BearsEmptyDaysFlatDaysAndTinyPanes)
{
    CLoneChart chart;
    for (int trade = 0; trade < 5; ++trade) {
        // One symbol trades at a single price without volume, the other has its trades in the same
        // second. With the empty kStock these are the days on which a range of prices, volumes or
        // times has no width to divide by.
        chart.market.feed.AddTrade(CLoneChart::kOther, kOpening + trade * 600, 10000, 0);
        chart.market.feed.AddTrade(CLoneChart::kTimeless, kOpening, 10000 + trade, 5);
    }
    for (const auto& [symbol, trades] : {std::pair{kStock, 0}, {CLoneChart::kOther, 5}, {CLoneChart::kTimeless, 5}}) {
        chart.Show(symbol);
        chart.AwaitTrades(trades);
        // Chart types repeat after 6 variants and price scales after 5, so 30 variants meet each
        // pair of them once. Variant 17 takes chart 6, yScale 3, volume 2 and volumeScale 2, since
        // 17 / 3 is 5 and odd.
        for (int variant = 0; variant < 30; ++variant) {
            chart.Change([variant](CTickModeData& settings) {
                ShowAll(settings);
                settings.chart = 1 + variant % 6;
                settings.yScale = 1 + variant % 5;
                settings.volume = 1 + variant / 10;
                settings.volumeScale = 1 + variant / 3 % 2;
                settings.showInd = settings.showCDP = variant % 4 == 0;
                settings.ind = 78;
            });
            // The sizes go down to 3 by 3 pixels, where panes have hardly any room. The largest
            // comes last, because the label looked for below needs space.
            for (const CSize size : {CSize{3, 3}, {130, 44}, {110, 60}, {300, 200}}) {
                chart.MoveWindow({0, 0, size.cx, size.cy});
                chart.UpdateWindow();
                // A small window may have no chart at this point, and then there is nothing to
                // ask. The answer itself does not matter; asking must merely not fail.
                if (const auto point = chart.PointToChartPoint(variant % 3, {70, 20}))
                    chart.GetToolExtent(variant % 3, *point);
            }
            ASSERT_TRUE(chart.GetPlan() && chart.GetPlan()->prices) << symbol << ' ' << variant;
            EXPECT_TRUE(FindLabel(chart, "100.00")) << symbol << ' ' << variant;
        }
    }
}

TEST(IntradayChart, ShowsHisOrdersFillsAndAlertsWhileHeWantsThem)
{
    // The source of the alerts is shared by the whole program, so it is swapped for the test and
    // put back at its end. 104.35 lies in the range shown, 150.00 outside it.
    const auto before = std::exchange(listAlertPrices, [](const CString&) { return std::vector{104.35, 150.0}; });
    using enum DealMark::Kind;
    CLoneChart chart;
    // The three fills share a minute and a price, and the first two are not in order of time. Both
    // sides thus have to find room at the same spot.
    chart.deals = {{Fill, true, kOpening + 3659, 101.15},
                   {Fill, true, kOpening + 3600, 101.15},
                   {Fill, false, kOpening + 3601, 101.15}};
    chart.AddBusyDay(kStock, 900);
    chart.Change([](CTickModeData& settings) { settings.showMOPrice = settings.showAlertPrice = true; });
    chart.Show(kStock);
    chart.AwaitTrades(900);

    const CPriceScale scale = *chart.GetPlan()->prices;
    // Heights grow downwards: a purchase is marked below its price and a sale above it, so that
    // the two marks do not cover each other.
    EXPECT_GT(FindLabel(chart, text::BoughtMark).value().rect.top, scale.PriceToY(10115));
    EXPECT_LT(FindLabel(chart, text::SoldMark).value().rect.bottom, scale.PriceToY(10115));
    EXPECT_EQ(input::PixelOf(chart, {300, scale.PriceToY(10435)}), RGB(0xFF, 0, 0x80));
    // An alert outside the range is left out and does not stretch the scale.
    EXPECT_FALSE(FindLabel(chart, "150.00"));

    // An order at the limit carries no price of its own, only 0 and the kind of price, yet it has
    // to get its label. The chart is told by a message, as the list alone gives it no sign.
    chart.deals.push_back({Order, false, kOpening + 9000, 0, DealMark::Price::LimitUp});
    PostMessage(chart.GetSafeHwnd(), WM_DEALSCHANGED());
    EXPECT_TRUE(chart.market.WaitFor([&] { return FindLabel(chart, "委卖").has_value(); }));
    input::SavePicture(chart, "intraday-deals");

    // Drawn to paper, the chart keeps its frame but leaves out the alert line that the screen
    // showed at the same height.
    CPrinterDC sheet(chart.GetClientRect().Size());
    chart.DrawTo(sheet);
    EXPECT_EQ(sheet.GetPixel(chart.GetPlan()->layout.price.TopLeft()), chart.GetColor(color::ChartFrame));
    EXPECT_NE(sheet.GetPixel({300, scale.PriceToY(10435)}), RGB(0xFF, 0, 0x80)); // they are his own business
    input::SavePicture(sheet.GetPicture(chart.GetClientRect().Size()), "intraday-printed");

    chart.Change([](CTickModeData& settings) { settings.showMOPrice = false; });
    EXPECT_FALSE(FindLabel(chart, text::BoughtMark));
    listAlertPrices = before;
}

TEST(IntradayChart, SaysWhenTradingIsHaltedAndForgetsYesterday)
{
    CLoneChart chart;
    chart.AddBusyDay(kStock, 50);
    chart.Show(kStock);
    chart.AwaitTrades(50);
    chart.market.feed.SetQuote(kStock, {{field::State, '2'}});
    EXPECT_TRUE(chart.market.WaitFor([&] { return FindLabel(chart, "暂停交易").has_value(); }));
    // With the new day the trades are gone, and the minutes already made of them have to go too.
    chart.market.feed.BeginDay(kExchTW, 20261225);
    EXPECT_TRUE(chart.market.WaitFor([&] { return chart.GetDay()->GetMinutes().empty(); }));
}

TEST(IntradayChart, ScalesFollowTheirRules)
{
    CLoneChart chart;
    chart.Show(kStock);
    chart.AwaitTrades(0);
    const auto rangeOf = [&](int yScale, PriceRange shown) {
        const PriceRange range = CalcPriceRange(chart.GetDay()->GetSource(), {.yScale = yScale}, shown).value();
        return std::pair(range.low, range.high);
    };
    EXPECT_EQ(rangeOf(TickChartOptions::BySymbol, {9900, 10100}), std::pair(9000, 11000));
    // Automatic adds half a percent on both sides: 10000 * 0.995 = 9950 and 10400 * 1.005 = 10452.
    // In the next case that would give 8964 and 11044, and the range is held at 9000 and 11000
    // instead.
    EXPECT_EQ(rangeOf(TickChartOptions::Automatic, {10000, 10400}), std::pair(9950, 10452));
    EXPECT_EQ(rangeOf(TickChartOptions::Automatic, {9010, 10990}), std::pair(9000, 11000));
    // Fixed does not follow the prices shown: they span 9000 to 11000, yet the range stays
    // narrower.
    EXPECT_EQ(rangeOf(TickChartOptions::Fixed, {9000, 11000}), std::pair(9500, 10500));
    // Nothing traded below 10000, but Symmetric leaves about as much room there as above, 349
    // against 351.
    EXPECT_EQ(rangeOf(TickChartOptions::Symmetric, {10000, 10250}), std::pair(9651, 10351));

    const CRect plot{0, 0, 100, 200};
    EXPECT_EQ(CalcVolumeScale(plot, 1234, {.rowHeight = 12}).labels, (std::vector<double>{0, 500, 1000}));
    const IndicatorScale sizes = CalcIndicatorScale({0, 0, 100, 50}, 12.3, 87.9, {.id = 3, .rowHeight = 12});
    EXPECT_EQ(std::pair(sizes.rows.low, sizes.rows.high), std::pair(0.0, 160.0));
    // 16200 seconds on 1920 pixels are 8.4 a pixel and give steps of 5; 12.7 a pixel give 10, and
    // 20.25 give 20. At 32.4 a pixel kNoMergedSecs is expected.
    for (const auto& [width, seconds] : {std::pair{1920, 5}, {1280, 10}, {800, 20}, {500, kNoMergedSecs}})
        EXPECT_EQ(GetMergeSecs(16200, width), seconds);
}

TEST(IntradayChart, IndicatorsReckonAsTheCatalogueSays)
{
    CLoneChart chart;
    chart.Show(kStock);
    chart.AwaitTrades(0);
    const CTickSource& source = chart.GetDay()->GetSource();
    source.GetKey().UpdateTick(tick::MinuteStatistics);
    Ticks entries;
    // These are running totals, not amounts per entry. The entries at 70 and 80 seconds share the
    // second minute, and the later one counts, so the minutes end at 0 and 0, 30 and 10, 90 and
    // 30.
    for (const auto& [second, outer, inner] : {std::tuple{10, 0, 0}, {70, 10, 10}, {80, 30, 10}, {130, 90, 30}}) {
        entries.Add({{field::Time, kOpening + second},
                     {field::OuterVolume, outer},
                     {field::InnerVolume, inner},
                     {field::OuterTrades, 10},
                     {field::InnerTrades, 5},
                     {field::LargeOrders, outer},
                     {Level(field::LargeOrders, 1), inner}});
    }
    chart.market.feed.GetReceiver().OnTicks(kStock, tick::MinuteStatistics, 0, entries);
    ASSERT_TRUE(chart.market.WaitFor([&] { return source.GetTickCurrentIndex(tick::MinuteStatistics) == 4; }));

    // From those totals: 2 is the outer share, 30 / (30 + 10) = 75 percent, and has no value while
    // both are 0. 3 is the outer volume per trade, 30 / 10 = 3. 4 sets that against the inner 10 /
    // 5 = 2, so 3 / (3 + 2) = 60 percent. 74 is the difference, 90 - 30 = 60, and 76 what a minute
    // adds to it, 60 - 20 = 40.
    const std::pair<int, std::vector<double>> cases[] = {{1, {0, 30, 90}},
                                                         {2, {kNoReal, 75, 75}},
                                                         {3, {0, 3, 9}},
                                                         {4, {kNoReal, 60, 60}},
                                                         {74, {0, 20, 60}},
                                                         {76, {0, 20, 40}}};
    for (const auto& [id, expected] : cases) {
        CRealTimeIndicator indicator(*FindIndicator(id), source);
        indicator.Calculate();
        // The second call finds nothing new. It must neither count the entries again nor add
        // minutes.
        indicator.Calculate();
        std::vector<double> minutes;
        for (const IndicatorRecord& record : indicator.GetMinuteRecords())
            minutes.push_back(record.lines[indicator.GetLines().front()]);
        EXPECT_EQ(minutes, expected) << id;
    }

    constexpr int kAfterTheClose = 3, kTrading = '0', kClosed = '1';
    for (const int state : {kTrading, kClosed}) {
        chart.market.feed.SetQuote(kStock, {{field::Authorisation, kAfterTheClose}, {field::State, state}});
        ASSERT_TRUE(chart.market.WaitFor([&] { return source.GetField(field::State) == state; }));
        // Under this authorisation 74 and 77 stay empty while the state is kTrading and are filled
        // once it is kClosed. 1 and 78 have records in both states.
        for (const auto& [id, isWithheld] : {std::pair{1, false}, {74, true}, {77, true}, {78, false}}) {
            CRealTimeIndicator indicator(*FindIndicator(id), source);
            indicator.Calculate();
            EXPECT_EQ(indicator.GetMinuteRecords().empty(), isWithheld && state == kTrading) << id;
        }
    }
}

TEST(IntradayChart, MakesRoomForNetBuyingOutsideItsHours)
{
    CLoneChart chart;
    chart.AddBusyDay(CLoneChart::kOptions, 200);
    chart.Change([](CTickModeData& settings) {
        settings.showInd = true;
        settings.ind = 64;
    });
    chart.Show(CLoneChart::kOptions);
    chart.AwaitTrades(200);
    Ticks entries;
    // The series starts at 8:45 and ends at 13:45, a quarter of an hour beyond the chart's own
    // hours on either side.
    const int early = kOpening - 15 * 60, late = 13 * 3600 + 45 * 60;
    for (const int time : {early + 20, early + 300, kOpening + 3600, late - 70, late - 10})
        entries.Add({{field::Time, time}, {field::NetBuying, time}});
    chart.market.feed.GetReceiver().OnTicks(CLoneChart::kOptions, tick::NetBuying, 0, entries);
    ASSERT_TRUE(chart.market.WaitFor([&] { return chart.GetPlan()->indicator.has_value(); }));
    EXPECT_TRUE(FindLabel(chart, "8:45") && FindLabel(chart, "13:45"));
    // The entry at 8:45:20 has the value 31520, which is 315.2 on the scale. A lowest row at or
    // below it shows that the entry before the opening was counted.
    EXPECT_LE(chart.GetPlan()->indicator->rows.low, (early + 20) / 100.0);

    // Without the indicator the wider hours have no purpose, and the axis has to end at 13:30
    // again.
    chart.Change([](CTickModeData& settings) { settings.showInd = false; });
    EXPECT_TRUE(!FindLabel(chart, "8:45") && FindLabel(chart, "13:30"));
}
