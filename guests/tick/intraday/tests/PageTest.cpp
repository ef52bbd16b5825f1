// The chart in the page of a symbol, on the house market.
#include "tick/testing/TickPage.h"

#include "bars/InspectBar.h"
#include "frame/MainFrame.h"
#include "resources/commands/Tick.h"
#include "resources/commands/Tools.h"
#include "resources/dialogs/Intraday.h"
#include "resources/texts/Intraday.h"
#include "testing/Steps.h"
#include "tick/intraday/TickChartWnd.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"
#include "ui/Lists.h"

#include <gtest/gtest.h>

namespace
{
// Holds a page on the house market and the steps that the tests share. News arrives while messages
// are handled, so the helpers wait for a state to be reached instead of reading it once.
class IntradayPage : public testing::Test
{
protected:
    CTickChartWnd& GetChart() { return dynamic_cast<CTickChartWnd&>(*page.GetPane().GetView(tickview::Chart)); }
    CTickModeData& GetSettings() { return *page.GetPane().GetModeData(); }

    // News that it has not taken in yet may start its worker anew.
    void AwaitChart()
    {
        EXPECT_TRUE(Await([this] {
            GetChart().Refresh();
            const CTickDay* const day = GetChart().GetDay();
            // An idle worker may also mean that nothing has arrived yet, so there must be minutes
            // as well, both in the source and in the day. With the indicator switched on, its plan
            // has to be there too.
            return day && !day->IsWorking() && day->GetSource().GetTickCurrentIndex(tick::Minutes) > 0 &&
                   !day->GetMinutes().empty() && (!GetSettings().showInd || GetChart().GetPlan()->indicator);
        }));
    }

    // An edit names only what it changes. The levels come from data of their own and may arrive
    // after the chart is ready, hence the second round of telling and waiting before the picture
    // is taken.
    void Picture(const CString& symbol, const CString& name, const std::function<void(CTickModeData&)>& edit)
    {
        page.Show(symbol);
        page.Change(edit);
        AwaitChart();
        EXPECT_TRUE(Await([this] { return !GetSettings().showCDP || LoadSRLabels(page.GetKey())[0].price != kNoInt; }));
        GetChart().OnChartOptionsChanged(); // the levels are at hand before it is told of them
        AwaitChart();
        page.SavePicture(name);
    }

    // The chart is refreshed before the wait, as the plan of the indicator shown before could
    // otherwise be taken for the new one. False means that no plan came in time.
    bool ShowIndicator(int id)
    {
        GetSettings().ind = id;
        GetChart().OnChartOptionsChanged();
        GetChart().Refresh();
        return Await([this] { return GetChart().GetPlan()->indicator.has_value(); });
    }

    // Empty while the inspector shows no such row.
    CString ReadInspector(const CString& label)
    {
        const CInspectBar& bar = page.GetFrame().GetInspectBar();
        const auto row = std::ranges::find(bar.GetRows(), label, &InspectRow::label);
        // A hidden bar may still hold its last rows, so being visible is part of the answer.
        return bar.IsWindowVisible() && row != bar.GetRows().end() ? row->value : CString();
    }

    template <class Control>
    static Control& FindControl(ControlId<Control> id)
    {
        // The control is looked up in the window that is active at the moment, so this works only
        // while the dialog is in front. A control of another type ends in an exception rather than
        // a wrong reference.
        return dynamic_cast<Control&>(*GetActiveWindow()->GetDlgItem(id.value));
    }

    // The clock stands at 13:10:30, within the trading hours and in the middle of a minute, so the
    // charts have a running minute besides the finished ones.
    CTickPage page{{.date = 20261224, .millisecond = (13 * 60 + 10) * 60'000 + 30'000}};
};

// Picks a call whose strike lies less than 1.5 percent below the close of the day before: with a
// close of 20000, between 19700 and 20000. The listing has to hold one, since the result is used
// without a check.
CString FindOption(house::Market& market)
{
    const auto model = market.GetModel();
    const int index = model->GetListing().Find("TXO00.TF"),
              spot = model->GetClose(index, model->GetListing().Day() - 1);
    const auto isNear = [spot](const house::Security& each) {
        return each.type == kTypeOption && each.isCall && each.strike < spot && each.strike > spot * 0.985;
    };
    return std::ranges::find_if(model->GetListing().All(), isNear)->id;
}
} // namespace

TEST_F(IntradayPage, AgreesWithTheMarketForEachKindOfSymbol)
{
    // Takes a picture of each kind of chart, then adds up the minutes of four symbols and compares
    // them with the quote.
    page.Open("2330.TW");
    Picture("2330.TW", "intraday-stock", [](CTickModeData& settings) {
        settings.showAvgLine = settings.showMaxMinPrice = settings.showMaxMinuteVol = settings.showCDP = true;
        settings.showInd = true;
        settings.yScale = TickChartOptions::Automatic;
    });
    Picture("2330.TW", "intraday-trades", [](CTickModeData& settings) { settings.chart = 3; });
    Picture("2330.TW", "intraday-seconds", [](CTickModeData& settings) {
        settings.chart = 5;
        settings.ind = 78;
        settings.oddPrice = settings.oddPriceDif = true;
        settings.showCDP = false;
    });
    Picture("TSE.TW", "intraday-index", [](CTickModeData& settings) {
        settings.chart = 1;
        settings.yScale = TickChartOptions::BySymbol;
    });
    Picture("FITXN*1.TF", "intraday-night", [](CTickModeData& settings) { settings.showPriceDiff = true; });
    Picture("00005.HK", "intraday-lunch", [](CTickModeData& settings) {
        settings.showInd = false;
        settings.volume = TickChartOptions::VolumeOverlaid;
        settings.lineColor = settings.subLineColor = settings.yLabel = 2;
    });

    // The finished minutes come from the market and the running one from trades. Joined into one
    // bucket they must give the day's high, low, last price and volume; a trade counted in both,
    // or in neither, would show in the volume.
    for (const char* const symbol : {"2330.TW", "TSE.TW", "FITXN*1.TF", "00005.HK"}) {
        page.Show(symbol);
        AwaitChart();
        // The first minute is the start of the sum, so it is dropped from the loop. AwaitChart has
        // made sure that there is one.
        Bucket day = GetChart().GetDay()->GetMinutes().front();
        for (const Bucket& minute : GetChart().GetDay()->GetMinutes() | std::views::drop(1))
            day.Add(minute);
        const CStockKey& key = page.GetKey();
        EXPECT_EQ(std::tuple(day.high, day.low, day.close, day.volume),
                  std::tuple(key.GetField(field::High),
                             key.GetField(field::Low),
                             key.GetField(field::Price),
                             key.GetField(field::TotalVolume)))
            << symbol;
    }
}

TEST_F(IntradayPage, TheHouseGivesEveryIndicatorThatIsOffered)
{
    page.Open("2330.TW");
    page.Change([](CTickModeData& settings) { settings.showInd = true; });
    // One symbol for each kind that has a list of its own: stocks, indices, futures and options,
    // the last one found by its strike because the listing moves with the market.
    for (const CString& symbol : std::vector<CString>{"2330.TW",
                                                      "7501.TW",
                                                      "EMG.TW",
                                                      "TSE.TW",
                                                      "TSE28.TW",
                                                      "HSI.HK",
                                                      "FITX*1.TF",
                                                      "TXO00.TF",
                                                      FindOption(page.GetMarket())}) {
        page.Show(symbol);
        const std::vector<int> offered =
            GetAvailableIndicators(page.GetKey().GetSymbolType(), page.GetKey().GetSubType());
        // Not every list holds indicator 1. What is shown in its place must then be one that this
        // symbol offers.
        EXPECT_TRUE(std::ranges::count(offered, GetShownIndicator(page.GetKey(), 1))) << symbol;
        for (const int id : offered) {
            // Stops at the first indicator without a plan, since the pictures and names after it
            // would say little.
            ASSERT_TRUE(ShowIndicator(id)) << symbol << ' ' << id;
            EXPECT_FALSE(GetIndicatorName(id).empty());
            if (id == 17 || id == 44) page.SavePicture(Format("intraday-indicator-%d", id));
        }
    }

    // A page may name those that the dialog does not offer.
    const std::pair<const char*, std::vector<int>> others[] = {
        {"TSE.TW", {21, 22, 46, 65, 66, 69, 70, 71}}, {"TSE28.TW", {67, 68, 72}}, {"2330.TW", {74, 75, 76, 77}}};
    for (const auto& [symbol, ids] : others) {
        page.Show(symbol);
        for (const int id : ids)
            EXPECT_TRUE(ShowIndicator(id)) << symbol << ' ' << id;
    }
}

TEST_F(IntradayPage, OddLotsShowHowFarTheyTradeFromWholeOnes)
{
    page.Open("2330.TW");
    page.Change([](CTickModeData& settings) {
        settings.oddPrice = settings.oddPriceDif = true;
        settings.yScale = TickChartOptions::Automatic;
    });
    AwaitChart();
    CTickChartWnd& chart = GetChart();
    const CTickDay& day = *chart.GetDay();
    // The odd lots are series of their own, and AwaitChart does not wait for them.
    ASSERT_TRUE(Await([&] { return !day.GetOddDifferences().empty() && !day.GetOddMinutes().empty(); }));
    page.SavePicture("intraday-odd-lots");

    std::set<bool> seen;
    for (const auto& [offset, difference] : day.GetOddDifferences()) {
        // Both lookups must succeed, as a difference needs a close on either side. FindAtMinute
        // takes the last minute that ends at this offset or up to 60 seconds before it.
        const Bucket &odd = *FindAtMinute(day.GetOddMinutes(), offset), &lots = *FindAtMinute(day.GetMinutes(), offset);
        // Differences are in money and closes in hundredths: 0.50 stands for closes that are 50
        // apart.
        ASSERT_NEAR(difference * 100, odd.close - lots.close, 0.01) << offset;
        // A difference of 0 has no bar to look at. Of the others, the first above and the first
        // below 0 are checked on the screen, since insert succeeds once for either sign.
        if (difference == 0 || !seen.insert(difference > 0).second) continue;
        // endTick is one past the minute's last trade, so that trade is endTick - 1. The bar is
        // expected in its column, measured from the top of the volume pane: three pixels above for
        // a positive difference, three below for a negative one.
        const CPoint zero{chart.ChartPointToPoint(1, *chart.AnchorOfBar(1, lots.endTick - 1))->x,
                          chart.GetPlan()->layout.volume.top};
        EXPECT_EQ(CClientDC(chart).GetPixel(zero + CPoint{0, difference > 0 ? -3 : 3}),
                  chart.GetColor(difference > 0 ? color::ChartRise : color::ChartFall));
    }
    // Without both signs, one direction and its colour would have gone unchecked.
    EXPECT_EQ(seen.size(), 2u);
}

TEST_F(IntradayPage, AStarSaysWhatItsLevelIs)
{
    page.Open("2330.TW");
    Picture("2330.TW", "intraday-levels", [](CTickModeData& settings) { settings.showCDP = true; });
    CTickChartWnd& chart = GetChart();
    const SRLevel level = LoadSRLabels(page.GetKey())[1];
    // The star has no position that can be asked for, so it is worked out: just inside the column
    // of levels, at the height of the level's price.
    const CPoint star{chart.GetPlan()->layout.levelColumn.left + 1, chart.GetPlan()->prices->PriceToY(level.price)};
    const auto readBalloon = [&] {
        // Where the balloon opens depends on the room around it, so four points around the star
        // are tried, and windows of another type are passed over.
        for (const CPoint aside : {CPoint{20, 20}, {-20, 20}, {20, -20}, {-20, -20}}) {
            if (auto* const balloon = dynamic_cast<CBalloonHelp*>(WindowFromPoint(chart.ClientToScreen(star + aside))))
                return balloon->GetWindowText();
        }
        return CString();
    };
    // The mouse first rests beside the column, which shows that the balloon belongs to the star
    // and not to the whole chart.
    input::Move(chart, star - CPoint{40, 0});
    EXPECT_EQ(readBalloon(), "");
    input::Move(chart, star);
    // An empty note would equal the empty text that stands for no balloon, and the next line would
    // then prove nothing.
    EXPECT_NE(level.note, "");
    EXPECT_EQ(readBalloon(), level.note);
    input::SavePicture(page.GetFrame(), "intraday-levels");
}

TEST_F(IntradayPage, WhatHeComparesWithIsKeptWithTheSymbolAndNamedUnderTheMouse)
{
    using Item = dialog::RelatedSymbols;
    page.Open("2330.TW");
    // These steps run while the command's dialog is open. Ok without a choice brings up a message
    // and leaves the dialog standing; after the first symbol is ticked, the same button closes it.
    input::During({[] { FindControl(Item::Ok).Click(); },
                   [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::ChooseABenchmark)); },
                   [] {
                       FindControl(Item::Symbols).SetCheck(0, true);
                       input::SavePicture(*GetActiveWindow(), "intraday-compare");
                       FindControl(Item::Ok).Click();
                   }},
                  [this] { page.GetFrame().ExecuteCommand(cmd::ChooseBenchmarks); });
    // Another symbol must start without a comparison, and coming back must bring the choice again.
    page.Show("2317.TW");
    EXPECT_EQ(GetSettings().GetRelatedChoice().GetShownCount(), 0);
    page.Show("2330.TW");
    AwaitChart();

    CTickChartWnd& chart = GetChart();
    const int x = chart.GetPlan()->layout.price.CenterPoint().x;
    // Looks down the middle column of the price pane for the benchmark's colour and gives the
    // first height that has it, or -1. It is polled because the benchmark's own data may come
    // later than the stock's.
    const auto findLine = [&] {
        for (int y = 0; y < chart.GetPlan()->layout.price.bottom; ++y) {
            if (CClientDC(chart).GetPixel({x, y}) == chart.GetColor(color::FirstBenchmark)) return y;
        }
        return -1;
    };
    ASSERT_TRUE(Await([&] { return findLine() > 0; }));
    // The height is looked up again at the last moment, as a new trade may have moved the line
    // since the wait ended.
    EXPECT_NE(input::Rest(chart, {x, findLine()}).find("加权指数"), CString::npos);
}

TEST_F(IntradayPage, EachTypeOfSymbolKeepsItsIndicator)
{
    using Item = dialog::TickIndicator;
    page.Open("2330.TW");
    input::During({[] {
                      FindControl(Item::Draw).Click();
                      // The entries are counted from 0, so this is the fourth one, which gives a
                      // stock indicator 4.
                      FindControl(Item::Indicators).SetCurSel(3);
                      input::SavePicture(*GetActiveWindow(), "intraday-indicators");
                      FindControl(Item::Ok).Click();
                  }},
                  [this] { page.GetFrame().ExecuteCommand(cmd::ChooseTickIndicator); });
    AwaitChart();
    EXPECT_TRUE(GetSettings().showInd);
    // The index cannot show 4 and falls back to 9, and the other stock shows 4. The stored choice
    // must stay 4 all the while, or a look at the index would change what the stocks show.
    for (const auto& [symbol, shown] : {std::pair("TSE.TW", 9), std::pair("2317.TW", 4)}) {
        page.Show(symbol);
        AwaitChart();
        EXPECT_EQ(GetShownIndicator(page.GetKey(), GetSettings().ind), shown) << symbol;
        EXPECT_EQ(GetSettings().ind, 4) << "a look at " << symbol << " changes nothing";
    }
}

TEST_F(IntradayPage, TheInspectorFollowsTheMarketUntilHeMovesItAndLeavesNoTrace)
{
    page.Open("2330.TW");
    page.Change([](CTickModeData& settings) { settings.showAvgLine = settings.showInd = true; });
    AwaitChart();
    CTickChartWnd& chart = GetChart();
    const auto getTime = [this] { return ReadInspector(text::InspectTradeTime); };
    const auto getLatest = [this] { return FormatTime(page.GetKey().GetField(field::Time)); };
    const CPoint middle = chart.GetPlan()->layout.price.CenterPoint();

    // The first double click opens the inspector without choosing a trade, so it stays with the
    // latest one.
    input::DoubleClick(chart, middle);
    EXPECT_TRUE(Await([&] { return getTime() == getLatest(); })) << getTime();
    house::SetClock({.date = 20261224, .millisecond = (13 * 60 + 15) * 60'000}, 0);
    // The times are compared as text, which works because they are written with the hour first.
    // Both conditions are needed: the old time could still match itself before the clock's change
    // has arrived.
    EXPECT_TRUE(Await([&] { return getLatest() > "13:14" && getTime() == getLatest(); })) << getTime();

    input::Click(chart, middle + CPoint{20, 20});
    input::Settle();
    const CString chosen = getTime();
    // From 9:00 to 13:30 the middle of the pane is 11:15. The click lies 20 pixels to the right of
    // it, which a narrow frame turns into more minutes than a wide one, hence the room up to
    // 11:45.
    EXPECT_TRUE(chosen > "11:10" && chosen < "11:45") << chosen;
    // On this chart the point's time is the number of a trade, so one step to the left is exactly
    // one less, however far apart the two trades are.
    const int trade = chart.QueryToolPoint().value().time;
    input::PressKey(VK_LEFT);
    input::Settle();
    EXPECT_EQ(chart.QueryToolPoint().value().time, trade - 1);
    input::SavePicture(page.GetFrame(), "intraday-inspector");

    input::DoubleClick(chart, middle);
    EXPECT_TRUE(Await([&] { return getTime().empty(); }));
    chart.Refresh();
    chart.UpdateWindow();
    const auto takePicture = [&chart] { return CBitmap(CClientDC(chart), chart.GetClientRect()).ToFile("BMP"); };
    // The first picture is taken with the inspector just closed, the second after the whole chart
    // is drawn anew. A line that the inspector had left on the screen would make them differ.
    const CString left = takePicture();
    chart.Invalidate();
    chart.UpdateWindow();
    EXPECT_TRUE(takePicture() == left);
}

TEST_F(IntradayPage, OfTheToolsItTakesTheInspectorWhichStaysOnThroughOtherSymbolsAndSettings)
{
    page.Open("2330.TW");
    AwaitChart();
    // The commands of the tools follow one another, and a tool's number is its distance from
    // NoTool. Of this row the chart must accept the inspector alone.
    for (int id = cmd::TrendLine.value; id <= cmd::Note.value; ++id)
        EXPECT_EQ(GetChart().IsToolUsable(id - cmd::NoTool.value), id == cmd::Inspector.value) << id;

    page.GetFrame().ExecuteCommand(cmd::Inspector);
    // Name and time are read from the page's key at each try, so the same check serves after a
    // change of symbol. The name shows that the rows belong to the new symbol and not to the one
    // before.
    const auto showsLatest = [this] {
        return ReadInspector(text::InspectName) == page.GetKey().GetName() &&
               ReadInspector(text::InspectTradeTime) == FormatTime(page.GetKey().GetField(field::Time));
    };
    EXPECT_TRUE(Await(showsLatest));
    page.Show("2317.TW");
    EXPECT_TRUE(Await(showsLatest));
    page.Change([](CTickModeData& settings) { settings.chart = 3; });
    EXPECT_TRUE(Await(showsLatest));
    input::PressKey(VK_ESCAPE);
    EXPECT_TRUE(Await([this] { return ReadInspector(text::InspectName).empty(); }));
}

TEST_F(IntradayPage, OnTheIndicatorTheInspectorNamesTheBarThatIsDrawnThere)
{
    page.Open("2330.TW");
    page.Change([](CTickModeData& settings) { settings.showInd = true; });
    ASSERT_TRUE(ShowIndicator(78));
    AwaitChart();
    CTickChartWnd& chart = GetChart();
    page.GetFrame().ExecuteCommand(cmd::Inspector);

    // 90 * 60 - 1 is 10:29:59, the last second of the minute that ends at 10:30:00. A trade at
    // 10:30:00 would already belong to the next bar.
    const int trade = chart.GetDay()->FindLastTickBefore(90 * 60 - 1);
    // The column comes from the volume pane and the height from the indicator's, which works
    // because the panes share one time axis.
    const CPoint bar{chart.ChartPointToPoint(1, *chart.AnchorOfBar(1, trade))->x,
                     chart.GetPlan()->layout.indicator.CenterPoint().y};
    input::Click(chart, bar);
    input::Settle();
    EXPECT_EQ(ReadInspector(text::InspectIndicatorTime), "10:30:00");
    // On the indicator a step goes to the next bar and so over a whole minute, not to the next
    // trade.
    input::PressKey(VK_RIGHT);
    input::Settle();
    EXPECT_EQ(ReadInspector(text::InspectIndicatorTime), "10:31:00");
    input::SavePicture(page.GetFrame(), "intraday-inspected-bar");

    // How many panes lie above depends on the settings, so the key is pressed until the prices are
    // reached. The limit of 30 turns a pane that is never left into a failed check instead of an
    // endless loop.
    for (int step = 0; step < 30 && chart.GetToolSubChart() != CTickChartWnd::kPrices; ++step)
        input::PressKey(VK_UP, {.control = true});
    EXPECT_EQ(chart.GetToolSubChart(), CTickChartWnd::kPrices);
    // Changing panes must not move the inspector in time: the prices show the same minute that the
    // indicator did.
    EXPECT_EQ(ReadInspector(text::InspectMinuteTime), "10:31:00");
}
