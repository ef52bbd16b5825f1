/*
 * Drives the K chart's pane with mouse, keys and commands, and then reads its settings, analysis,
 * plot and pixels. Most tests use the ready market of CKChartPage; the others hand it a TestFeed,
 * whose days and quotes go into the analysis, from there into the plot and at last onto the
 * screen. Since data comes later than the command that asks for it, a test waits with AwaitData or
 * Await before it looks. A feed gets its symbols and first quotes before the page is opened.
 */
#include "RvProxy/testing/TestFeed.h"
#include "base/SysParam.h"
#include "core/Time.h"
#include "frame/MainFrame.h"
#include "panes/ToolKinds.h"
#include "resources/colors/Schemes.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Kchart.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tools.h"
#include "symbols/SymbolEditToolBar.h"
#include "ta/analysis/TADataBuffer.h"
#include "ta/testing/KChartPage.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

namespace
{
// Dates are compared in all pairs. The levels of a scale run upwards, so y falls from one to the
// next and neighbours are enough. One pixel of overlap is allowed: with a font 14 high, levels at
// 200 and 187 pass, at 200 and 188 they do not.
void ExpectNoLabelsOverlap(const CTAPlot& plot)
{
    const auto& dates = plot.GetDateLabels();
    EXPECT_FALSE(dates.empty());
    for (std::size_t i = 0; i < dates.size(); ++i) {
        for (std::size_t k = 0; k < i; ++k)
            EXPECT_TRUE(Intersect(dates[i].rect, dates[k].rect).IsEmpty()) << dates[i].text << " " << dates[k].text;
    }
    for (const CTAPlot::Area& area : plot.GetAreas()) {
        const auto levels = plot.GetScaleLevels(area);
        for (std::size_t i = 1; i < levels.size(); ++i)
            EXPECT_GE(levels[i - 1].y - levels[i].y, plot.GetFont().GetHeight() - 1) << levels[i].text;
    }
}

CPoint GetMiddle(const CKChartPage& page, int chart) { return page.GetPlot().FindArea(chart)->body.CenterPoint(); }

// 1.TW, whose days swing between 90 and 110.
std::shared_ptr<TestFeed> MakeFeed()
{
    // Prices are in hundredths. The last of the 200 days, i = 199, is 20261223 with a close of
    // 10'000 + 1000 * sin(0) = 10'000, which is 100.00. No day has a trade of 20261224, so a bar
    // for that day has to come from a quote.
    const auto feed = std::make_shared<TestFeed>();
    feed->symbols = {MakeStock("1.TW", "One")};
    for (int i = 0; i < 200; ++i) {
        const int date = AddDays(20261223, i - 199);
        const int close = 10'000 + static_cast<int>(1000 * std::sin((i - 199) / 4.0));
        feed->days["1.TW"].push_back({.tradeDate = date,
                                      .date = date,
                                      .volume = 500,
                                      .close = close,
                                      .open = close - 50,
                                      .high = close + 100,
                                      .low = close - 100});
    }
    return feed;
}

std::vector<COLORREF> ReadPixels(CWnd& window)
{
    // Paints first what is still waiting to be painted, so that two readings compare finished
    // pictures and not the moment at which they were taken.
    window.UpdateWindow();
    const CClientDC dc(window);
    std::vector<COLORREF> pixels;
    for (int y = 0; y < window.GetClientRect().bottom; ++y) {
        for (int x = 0; x < window.GetClientRect().right; ++x)
            pixels.push_back(dc.GetPixel({x, y}));
    }
    return pixels;
}
} // namespace

TEST(KChartPane, EveryPeriodEndsWithTheLastTrade)
{
    CKChartPage page;
    page.Open("2330.TW");
    input::SavePicture(page.GetFrame(), "kchart");
    const CStockKey& key = page.GetAnalysis().GetKey();
    for (const int frequency : CFrequencyUtility::GetAll().subspan(1)) {
        SCOPED_TRACE(frequency);
        page.Do(CFrequencyUtility::SwitchKChartPopupID(frequency));
        ASSERT_EQ(page.GetAnalysis().GetFrequency(), frequency);
        const CKBar& last = page.GetAnalysis().GetBars().back();
        EXPECT_EQ(last.GetDate(), 20261224);
        // Whatever span a bar covers, the last one must have taken in the newest trade, so its
        // close is the price of the quote.
        EXPECT_EQ(last.GetClose(), key.GetField(field::Price));
        ExpectNoLabelsOverlap(page.GetPlot());

        const CTAPlot& plot = page.GetPlot();
        // Bars hold hundredths while the scale is given whole prices, hence the division by 100.0.
        const CPoint close{plot.SlotToX(plot.GetEnd() - 1), plot.FindArea(kMainChart)->ToY(last.GetClose() / 100.0)};
        EXPECT_TRUE(plot.FindArea(kMainChart)->body.Contains(close));
        if (frequency == kMinute5 || frequency == kMonth)
            input::SavePicture(page.GetChart(), Format("kchart_period_%d", frequency));
    }
}

TEST(KChartPane, ShowsEachTypeAndAllOverlays)
{
    CKChartPage page;
    page.Open("2330.TW");
    page.GetFrame().SetWindowPlacement({.normal = {0, 0, 760, 520}});
    input::PictureSheet sheet;
    for (const CommandId type : {cmd::ShowCloseLine, cmd::ShowSticks, cmd::HideMainChart, cmd::ShowLineBreaks}) {
        page.Do(type);
        sheet.Add(page.GetPane());
    }
    // The loop has left the chart on line breaks, its last type. There each line stands for a
    // move, so open and close must differ. The refused command below depends on the same type.
    for (const CKBar& line : page.GetAnalysis().GetBars())
        EXPECT_NE(line.GetOpen(), line.GetClose());
    EXPECT_FALSE(page.GetFrame().ExecuteCommand(cmd::AddSubChart));

    page.Do(cmd::ShowCandles);
    page.Change([](CKChartModeData& settings) {
        settings.GetPeriod().main.isOn = {};
        settings.GetPeriod().main.priceVolumes[1] = 3;
        settings.MaximizeChart();
    });
    // The commands of the overlays follow one another without a gap. Each is switched on and,
    // after the picture, off again by the same command; if one stayed on, the next count would be
    // 2.
    for (int command = cmd::ShowAlligator.value; command <= cmd::ShowGates.value; ++command) {
        page.Do({command});
        EXPECT_EQ(page.GetAnalysis().GetOverlays().size(), 1u);
        sheet.Add(page.GetPane());
        page.Do({command});
    }
    page.Do(cmd::Monthly);
    page.Change([](CKChartModeData& settings) {
        settings.SetCoord(ChartCoord::Logarithmic);
        settings.MaximizeChart();
    });
    ExpectNoLabelsOverlap(page.GetPlot());
    sheet.Add(page.GetPane());
    sheet.Save("kchart_types");
}

TEST(KChartPane, WheelAndKeysZoomAndScrollAndTheViewStaysOnItsBars)
{
    CKChartPage page;
    page.Open("2330.TW");
    page.Do(cmd::Minutes1);
    // The reference stays good for the whole test and shows the present view, so values that are
    // to be compared later are copied out of it.
    const CTAPlot& plot = page.GetPlot();
    const int places = plot.GetPlaces();
    input::Wheel(page.GetChart(), GetMiddle(page, kMainChart), -1);
    EXPECT_GT(plot.GetPlaces(), places);
    EXPECT_TRUE(plot.ShowsNewest());

    const int first = plot.GetFirst();
    input::PressKey(VK_LEFT);
    input::PressKey(VK_PRIOR);
    // The two keys together go back by exactly one view: from first bar 300 with 80 places to 220.
    EXPECT_EQ(plot.GetFirst(), first - plot.GetPlaces());
    const int end = plot.GetEnd();
    input::Wheel(page.GetChart(), GetMiddle(page, kMainChart), 3);
    // The view no longer ends with the newest bar here. Zooming in must keep its right edge and
    // give up bars on the left.
    EXPECT_EQ(plot.GetEnd(), end);

    const int count = page.GetAnalysis().GetBarCount();
    house::SetClock({20261224, CKChartPage::kMorning.millisecond + 5 * 60'000}, 0);
    ASSERT_TRUE(Await([&] { return page.GetAnalysis().GetBarCount() > count; }));
    // New trades add bars at the end, but whoever has scrolled back keeps looking at the same
    // ones.
    EXPECT_EQ(plot.GetEnd(), end);

    input::PressKey(VK_HOME);
    EXPECT_EQ(plot.GetPlaces(), places);
    EXPECT_TRUE(plot.ShowsNewest());
}

TEST(KChartPane, CommandsMeanTheChartThatWasClicked)
{
    CKChartPage page;
    page.Open("2330.TW");
    const CommandId rsi = CIndicatorCatalog::GetCommand(indicator::RSI);
    // No chart has been clicked yet, so an indicator has no place to go and the command is
    // refused.
    EXPECT_FALSE(page.GetFrame().ExecuteCommand(rsi));

    page.Change([](CKChartModeData& settings) { settings.GetPeriod().subs[2].indicator.params[0] = 21; });
    input::Click(page.GetChart(), GetMiddle(page, 2));
    page.Do(rsi);
    // The 21 belongs to the indicator that stood here before. RSI must come with its own 6 and not
    // take over the 21, and KD must find the 21 again on its return.
    EXPECT_EQ(page.GetAnalysis().GetSubChart(2)->GetLines().front().name, "RSI6");
    page.Do(CIndicatorCatalog::GetCommand(indicator::KD));
    EXPECT_EQ(page.GetAnalysis().GetSubChart(2)->GetLines().front().name, "K(21,3)");

    input::PressKey(VK_RETURN, {.control = true});
    ASSERT_EQ(page.GetPlot().GetAreas().size(), 1u);
    EXPECT_EQ(page.GetPlot().GetAreas().front().chart, 2);

    // At first chart 2 stands alone and is removed, which brings back the main chart with 0 and 1.
    // After that it is the first chart left that goes each time: the main chart, then 0.
    for (const std::vector<int>& left : {std::vector{kMainChart, 0, 1}, {0, 1}, {1}}) {
        page.Do(cmd::RemoveChart);
        EXPECT_EQ(page.GetPlot().GetOptions().charts, left);
    }
    // With a single chart left the command answers with a box that says that at least one must
    // remain. The answer is prepared beforehand because the command does not return while the box
    // is open.
    input::During({[] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), "不可删除，至少需有一主图或副图存在！"); }},
                  [&] { page.Do(cmd::RemoveChart); });
}

TEST(KChartPane, TheBoxOverItsNameNeitherLosesWhatIsTypedNorNamesAnotherSymbol)
{
    CKChartPage page;
    CKChartPaneWnd& pane = page.Open("2330.TW");
    CTABaseWnd& chart = page.GetChart();
    CKYSymbolEditToolBar* found = nullptr;
    for (CWnd* const child : chart.GetChildren())
        if (auto* const each = dynamic_cast<CKYSymbolEditToolBar*>(child)) found = each;
    ASSERT_TRUE(found);
    CKYSymbolEditToolBar& bar = *found;
    const CPoint name = chart.GetMarginRect().CenterPoint();
    // Sends the symbol to the pane as a message, so it arrives without any input in the box.
    const auto choose = [&pane](const CString& symbol) { SendMessage(pane.GetSafeHwnd(), WM_SETSYMBOL(symbol)); };

    input::Click(chart, name);
    input::Type("11");
    // The message for the resting mouse comes although the box is open and has text in it. Neither
    // it nor the change of symbol may replace the 11.
    SendMessage(chart.GetSafeHwnd(), WM_SYMBOLBARDUE()); // the mouse has rested on the name before
    choose("2317.TW");
    EXPECT_EQ(bar.GetEditText(), "11");

    input::PressKey(VK_ESCAPE);
    input::Click(chart, name);
    ASSERT_TRUE(bar.IsWindowVisible());
    // This time nothing has been typed. The box closes when the symbol changes, or it would stand
    // over the new name with the old one in it.
    choose("2330.TW");
    EXPECT_FALSE(bar.IsWindowVisible());

    input::Move(chart, chart.GetClientRect().CenterPoint());
    // The message may arrive after the mouse has left the name, and then it must not open the box.
    SendMessage(chart.GetSafeHwnd(), WM_SYMBOLBARDUE());
    EXPECT_FALSE(bar.IsWindowVisible());
}

TEST(KChartPane, FollowsTypedSymbolsCodesAndItsListUnlessLocked)
{
    CKChartPage page;
    CKChartPaneWnd& pane = page.Open("2330.TW|5,2330.TW,2317.TW");
    page.Do(cmd::NextSymbol);
    EXPECT_EQ(page.GetAnalysis().GetKey().GetID(), "2317.TW");
    // The list has two symbols, so the second step comes round to the first again.
    page.Do(cmd::NextSymbol);
    EXPECT_EQ(page.GetAnalysis().GetKey().GetID(), "2330.TW");

    input::Click(page.GetChart(), page.GetChart().GetMarginRect().CenterPoint());
    input::Type("2317");
    input::PressKey(VK_RETURN);
    page.AwaitData();
    EXPECT_EQ(page.GetAnalysis().GetKey().GetID(), "2317.TW");
    // The code typed next depends on this: it is sent to whichever window has the focus, and that
    // has to be the chart again.
    EXPECT_TRUE(page.GetChart().HasFocus());

    input::Type("*09");
    input::PressKey(VK_RETURN);
    EXPECT_FALSE(page.GetPlot().GetOptions().grid);

    // The function keys below are tried with this setting on: F9 enlarges the chart and Ctrl+F3
    // brings back the grid that *09 has switched off.
    GetSysParam().hasSlashKeys = true;
    pane.SetFocus();
    input::PressKey(VK_NEXT);
    EXPECT_EQ(pane.GetSymbolId(), "2330.TW");
    input::PressKey(VK_F1 + 8);
    EXPECT_TRUE(page.GetSettings().IsChartMaximized());
    input::PressKey(VK_F1 + 2, {.control = true});
    EXPECT_TRUE(page.GetPlot().GetOptions().grid);

    // A locked page turns down both ways to another symbol, the message to the pane and the step
    // through its list.
    page.Change([](CKChartModeData& settings) { settings.lockSymbol = true; });
    EXPECT_FALSE(SendMessage(pane.GetSafeHwnd(), WM_SETSYMBOL(CString("2317.TW"))));
    EXPECT_FALSE(page.GetFrame().ExecuteCommand(cmd::NextSymbol));
    EXPECT_EQ(page.GetAnalysis().GetKey().GetID(), "2330.TW");
}

TEST(KChartPane, MarksTellOfDividendsAndNews)
{
    CKChartPage page;
    page.Open("2330.TW");
    page.Change([](CKChartModeData& settings) {
        settings.GetPeriod().subs[kNewsRow].isShown = true;
        settings.fixedInspector = true;
        settings.ZoomOut();
    });
    // Feels over the area like a mouse, at each bar in view and every step pixels downwards, and
    // joins the texts of all tips. With a step of 8 it starts at top + 2 and goes on at top + 10.
    // Points without a tip add nothing.
    const auto collectTips = [&](const CRect& room, int step) {
        CString tips;
        for (int bar = page.GetPlot().GetFirst(); bar < page.GetPlot().GetEnd(); ++bar) {
            for (int y = room.top + 2; y < room.bottom; y += step)
                tips += page.GetChart().FindTip({page.GetPlot().SlotToX(bar), y}).value_or(ToolTip{}).text;
        }
        return tips;
    };
    page.AwaitData();
    input::SavePicture(page.GetFrame(), "kchart_marks");
    EXPECT_NE(collectTips(page.GetPlot().FindArea(kMainChart)->body, 8).find("息日:2026/0"), CString::npos);

    const int before = page.GetAnalysis().GetBars().front().GetClose();
    page.Do(cmd::DailyAdjusted);
    // Adjusted prices take later dividends off the earlier bars, so the oldest bar in the history
    // must be lower than before.
    EXPECT_LT(page.GetAnalysis().GetBars().front().GetClose(), before);

    page.GetPane().ChooseSymbol("TSE.TW");
    page.AwaitData();
    EXPECT_EQ(page.GetAnalysis().GetFrequency(), kDay); // an index has no adjusted prices
    page.Do(cmd::Daily);
    EXPECT_NE(collectTips(page.GetPlot().FindArea(kNewsRow)->body, 8).find("2026/12/"), CString::npos);
}

TEST(KChartPane, ADrawingStaysOnItsBarsThroughZoomAndScroll)
{
    CKChartPage page;
    page.Open("2330.TW");
    const CTAPlot& plot = page.GetPlot();
    const int bar = plot.GetEnd() - 30;
    // 12 below the low of its first bar, to keep the line clear of the candle there. The division
    // turns hundredths into whole prices.
    const double price = page.GetAnalysis().GetBars()[bar].GetLow() / 100.0 - 12;
    // Reckoned anew at each call from bar and price, so after zoom and scroll it tells where the
    // line has to be now.
    const auto placeOf = [&](int place) { return CPoint{plot.SlotToX(place), plot.FindArea(kMainChart)->ToY(price)}; };
    // A grid line near the drawing could be taken for it when single pixels are read.
    page.Change([](CKChartModeData& settings) { settings.showGrid = false; });
    page.Do(cmd::Segment);
    input::Press(page.GetChart(), placeOf(bar));
    input::Move(page.GetChart(), placeOf(bar + 5));
    input::Move(page.GetChart(), placeOf(bar + 10));
    input::Release(page.GetChart(), placeOf(bar + 10));
    page.GetPane().CancelToolMode();
    ASSERT_EQ(page.GetChart().GetDrawings().size(), 1u);
    EXPECT_EQ(page.GetChart().GetDrawings()[0].anchors[0].date, page.GetAnalysis().GetBars()[bar].GetDate());

    // The colours of the tools stand in the order of their kinds, beginning with the trend line.
    const COLORREF color = GetOwnerColorSet(page.GetChart()).GetColor(color::FirstTool + (kLineTool - kTrendTool));
    const auto isDrawnAt = [&](int place) {
        page.AwaitData();
        // Two pixels up and down are allowed for rounding between price and pixel.
        return std::ranges::any_of(std::array{-2, -1, 0, 1, 2}, [&](int off) {
            return input::PixelOf(page.GetChart(), placeOf(place) + CPoint{0, off}) == color;
        });
    };
    for (const int steps : {0, 3, -5}) {
        input::Wheel(page.GetChart(), GetMiddle(page, kMainChart), steps);
        page.GetChart().ScrollBars(-4);
        // The line runs from bar to bar + 10. One place inside each end must have its colour and
        // two places outside must not. The zooms and the scrolls by 4 add up over the rounds, so
        // it is looked for in a different view each time.
        EXPECT_TRUE(isDrawnAt(bar + 1) && isDrawnAt(bar + 9)) << steps;
        EXPECT_FALSE(isDrawnAt(bar - 2) || isDrawnAt(bar + 12)) << steps;
    }
    page.GetPane().ChooseSymbol("2317.TW");
    EXPECT_TRUE(page.GetChart().GetDrawings().empty());
}

TEST(KChartPane, TheInspectorReadsTheBarUnderItAndFollowsTheNewest)
{
    CKChartPage page;
    page.Open("2330.TW");
    page.Do(cmd::Minutes1);
    input::DoubleClick(page.GetChart(), GetMiddle(page, kMainChart));
    page.AwaitData();
    ASSERT_TRUE(page.GetChart().IsInspecting());
    input::Click(page.GetChart(), {page.GetPlot().SlotToX(page.GetPlot().GetFirst()), GetMiddle(page, kMainChart).y});
    const int first = page.GetPlot().GetFirst();
    EXPECT_EQ(page.GetChart().GetShownBar(), first);
    input::PressKey(VK_LEFT);
    // The inspector stood on the first bar in view, so a step to the left has to take the view
    // along by one bar.
    EXPECT_EQ(page.GetChart().GetShownBar(), first - 1);
    EXPECT_EQ(page.GetPlot().GetFirst(), first - 1);
    input::SavePicture(page.GetFrame(), "kchart_inspector");

    page.Do(cmd::Minutes2);
    const int count = page.GetAnalysis().GetBarCount();
    house::SetClock({20261224, CKChartPage::kMorning.millisecond + 5 * 60'000}, 0);
    ASSERT_TRUE(Await([&] { return page.GetAnalysis().GetBarCount() > count; }));
    // It was on an old bar before the period changed. Now it must be on the newest and also move
    // on to the bars that the trades add.
    EXPECT_EQ(page.GetChart().GetShownBar(), page.GetAnalysis().GetBarCount() - 1);
}

TEST(KChartPane, ATradePaintsWhatAWholeRepaintWould)
{
    const auto feed = MakeFeed();
    CKChartPage page(CKChartPage::kMorning, feed);
    feed->SetQuote("1.TW", {{field::ReferencePrice, 10'000}});
    page.Open("1.TW");
    page.GetFrame().SetWindowPlacement({.normal = {0, 0, 480, 440}});
    page.Change([](CKChartModeData& settings) { settings.lineWidth = 2; });
    int volume = 0;
    int high = 0;
    // The prices rise, fall below the open and then jump to 11'500, above all highs of the
    // history, so that the scale has to change too. The high is carried along: at 9'950 it is
    // still 10'100.
    for (const int price : {10'000, 10'100, 9'950, 11'500, 11'400, 11'300}) {
        high = std::max(high, price);
        volume += 20;
        feed->SetQuote(
            "1.TW", {{field::Price, price}, {field::Open, 10'000}, {field::High, high}, {field::TotalVolume, volume}});
        // The volume grows by 20 with each quote, so the last bar shows by it that this very quote
        // has come in.
        ASSERT_TRUE(Await([&] { return page.GetAnalysis().GetBars().back().GetVolume() == volume; }));
        const std::vector<COLORREF> live = ReadPixels(page.GetChart());
        // The picture left by the trade's own painting is compared with one for which the whole
        // chart was declared stale. Anything that the trade forgot to repaint shows as a
        // difference.
        page.GetChart().Invalidate();
        EXPECT_TRUE(live == ReadPixels(page.GetChart())) << price;
    }
}

// Whatever is drawn meanwhile would lie where he sees no chart.
TEST(KChartPane, SaysThatItWaitsForAHistoryAndTakesNoDrawingUntilItKnowsThatThereIsNone)
{
    struct SlowFeed : TestFeed {
        // Stays set once it has been set, so later requests are answered at once.
        const CEvent answers{CEvent::Reset::ByHand};
        std::vector<KYHistData> GetDays(const CString& id, int since) override
        {
            constexpr int kLong = 60'000;
            // Holds back the history of 2.TW alone. The limit lets the wait end even if the test
            // stops before it sets the event.
            if (id == "2.TW") answers.Wait(kLong);
            return TestFeed::GetDays(id, since);
        }
    };
    const auto feed = std::make_shared<SlowFeed>();
    feed->symbols = {MakeStock("1.TW", "One"), MakeStock("2.TW", "Two")};
    feed->days = MakeFeed()->days;
    CKChartPage page(CKChartPage::kMorning, feed);
    feed->SetQuote("1.TW", {{field::ReferencePrice, 10'000}});
    feed->SetQuote("2.TW", {{field::Price, 10'000}, {field::Open, 10'000}, {field::TotalVolume, 1}});
    page.Open("1.TW");
    page.GetPane().ChooseSymbol("2.TW");
    // The single bar comes from the quote of the day. The chart thus has something to show while
    // its history is still outstanding.
    ASSERT_TRUE(Await([&] { return page.GetAnalysis().GetBarCount() == 1; }));
    page.GetFrame().ExecuteCommand({cmd::DrawingTools.first + kTrendTool});
    const auto countAfterDrawing = [&] {
        const CPoint from = GetMiddle(page, kMainChart), to = from + CPoint{0, -40};
        input::Press(page.GetChart(), from);
        input::Move(page.GetChart(), to);
        input::Release(page.GetChart(), to);
        return page.GetChart().GetDrawings().size();
    };
    EXPECT_EQ(countAfterDrawing(), 0U);
    const std::vector<COLORREF> waiting = ReadPixels(page.GetChart());
    feed->answers.SetEvent();
    // The days of the feed hold 1.TW alone, so the answer is an empty history. The change in the
    // picture tells that it has arrived; drawing before that would still count 0.
    EXPECT_TRUE(Await([&] { return ReadPixels(page.GetChart()) != waiting; }));
    EXPECT_EQ(countAfterDrawing(), 1U);
}

TEST(KChartPane, ASubChartSaysThatItWaitsForItsFiguresUntilItKnowsThatThereAreNone)
{
    struct SlowFeed : TestFeed {
        const CEvent answers{CEvent::Reset::ByHand};
        std::vector<TAData> GetIndicator(const CString&, int, int, const CString&) override
        {
            constexpr int kLong = 60'000;
            answers.Wait(kLong);
            // An empty answer is an answer too: it has to end the waiting as figures would.
            return {};
        }
    };
    constexpr int kForeignNet = 4;
    const auto feed = std::make_shared<SlowFeed>();
    feed->symbols = {MakeStock("1.TW", "One")};
    feed->days = MakeFeed()->days;
    CKChartPage page(CKChartPage::kMorning, feed);
    feed->SetQuote("1.TW", {{field::ReferencePrice, 10'000}});
    page.Open("1.TW");
    // The click makes sub chart 1 the one that the indicator command is meant for.
    input::Click(page.GetChart(), GetMiddle(page, 1));
    page.GetFrame().ExecuteCommand(CIndicatorCatalog::GetCommand(kForeignNet));
    EXPECT_TRUE(page.GetAnalysis().GetSubChartData(1)->IsComing());
    const std::vector<COLORREF> waiting = ReadPixels(page.GetChart());
    feed->answers.SetEvent();
    EXPECT_TRUE(Await([&] { return !page.GetAnalysis().GetSubChartData(1)->IsComing(); }));
    EXPECT_TRUE(waiting != ReadPixels(page.GetChart()));
}

TEST(KChartPane, ASubChartDoesNotWaitForWhatTheMarketNeverCounts)
{
    constexpr int kInOut = 14;
    CKChartPage page;
    page.Open("TPFI.TW");
    page.Do(cmd::Minutes1);
    input::Click(page.GetChart(), GetMiddle(page, 1));
    page.GetFrame().ExecuteCommand(CIndicatorCatalog::GetCommand(kInOut));
    page.AwaitData();
    input::SavePicture(page.GetChart(), "kchart-never-counted");
    EXPECT_TRUE(page.GetAnalysis().GetSubChartData(1)->IsOfToday());
    // Without figures the chart could wait for good. It has to be settled for today and yet not
    // expect anything.
    EXPECT_FALSE(page.GetAnalysis().GetSubChartData(1)->IsComing());
}

TEST(KChartPane, RefreshFetchesACorrectedHistory)
{
    const auto feed = MakeFeed();
    CKChartPage page(CKChartPage::kMorning, feed);
    feed->SetQuote("1.TW", {{field::ReferencePrice, 10'000}});
    page.Open("1.TW");
    // The close was 10'000 when the page was opened. Just the feed is changed here, so the new
    // value can reach the chart only if the command asks for the history again.
    feed->days["1.TW"].back().close = 10'020;
    page.Do(cmd::Refresh);
    EXPECT_TRUE(Await([&] { return page.GetAnalysis().GetBars().back().GetClose() == 10'020; }));
}

TEST(KChartPane, AnExchangeOfFinishedDaysShowsNoMinutes)
{
    const auto feed = MakeFeed();
    CKChartPage page(CKChartPage::kMorning, feed);
    feed->SetQuote("1.TW", {{field::ReferencePrice, 10'000}, {field::Authorisation, 2}});
    page.Open("1.TW");
    page.Do(cmd::Minutes5);
    EXPECT_TRUE(page.GetPane().IsEODIntraday());
    EXPECT_FALSE(page.GetPane().GetDlgItem(cmd::ChartPeriodMenu.value)->IsWindowVisible());
    page.Do(cmd::Daily);
    // The daily chart has the 200 days of the feed and no bar for today, as the quote brings a
    // reference price but no trade.
    EXPECT_EQ(page.GetAnalysis().GetBarCount(), 200);
}

TEST(KChartPane, RotatesThroughItsList)
{
    CKChartPage page;
    CKChartPaneWnd& pane = page.Open("2330.TW|5,2330.TW,2317.TW");
    page.Change([](CKChartModeData& settings) {
        settings.symbolRotate = true;
        settings.symbolCycleTime = 1;
    });
    // The page starts with 2330.TW, so the second name proves that the rotation begins again after
    // the end of the list.
    for (const char* const next : {"2317.TW", "2330.TW"})
        EXPECT_TRUE(Await([&] { return pane.GetSymbolId() == next; }));
}

TEST(KChartPane, TheInspectorsColumnIsDraggedWithinLimits)
{
    CKChartPage page;
    CKChartPaneWnd& pane = page.Open("2330.TW");
    page.Change([](CKChartModeData& settings) { settings.fixedInspector = true; });
    const int widest = pane.GetClientRect().Width() / 3;
    // Within the limits the width follows the mouse: 200 gives 200. Beyond them it stops, at a
    // third of the pane or at 15: in a pane 900 wide a drag to 600 gives 300, and one to 3 gives
    // 15.
    for (const auto& [to, width] : {std::pair(200, 200), {2 * widest, widest}, {3, 15}}) {
        // The bar between the column and the chart is two pixels wide, so it is grasped one pixel
        // past the column, and the chart begins at width + 2.
        input::Press(pane, {page.GetSettings().inspectorWidth + 1, 100});
        input::Move(pane, {to, 100});
        input::Release(pane, {to, 100});
        EXPECT_EQ(page.GetSettings().inspectorWidth, width);
        EXPECT_EQ(pane.ScreenToClient(page.GetChart().GetWindowRect().TopLeft()).x, width + 2);
    }
}

TEST(KChartPane, ShowsEachMarketAndIsPrinted)
{
    CKChartPage page;
    page.Open("2330.TW");
    page.GetFrame().SetWindowPlacement({.normal = {0, 0, 930, 600}});
    input::PictureSheet sheet;
    for (const auto& [symbol, frequency] :
         {std::pair("TSE.TW", kDay), {"FITXN*1.TF", kMinute30}, {"00005.HK", kMinute5}, {"2330.TW", kYear}}) {
        page.Change([&](CKChartModeData& settings) {
            settings.SetSymbol(symbol, CModeData::Symbol::TakeAsIs);
            settings.SetFreq(frequency);
        });
        // A market without bars would leave an empty chart, on which the check of the labels would
        // say little.
        ASSERT_GT(page.GetAnalysis().GetBarCount(), 1) << symbol;
        ExpectNoLabelsOverlap(page.GetPlot());
        sheet.Add(page.GetPane());
    }
    page.Do(cmd::Daily);
    page.Do(cmd::WhiteScheme);
    sheet.Add(page.GetPane());
    EXPECT_TRUE(page.GetFrame().ExecuteCommand(cmd::PrintPreview));
    // The preview has to be finished before the frame is added to the sheet.
    input::Settle();
    sheet.Add(page.GetFrame());
    sheet.Save("kchart_markets");
}
