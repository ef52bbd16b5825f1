// The chart in the page of a symbol, on the house market.
#include "tick/testing/TickPage.h"

#include "bars/InspectBar.h"
#include "frame/MainFrame.h"
#include "resources/commands/Tick.h"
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
// The page starts with a fixed clock, so the expected times can be written into the tests.
// Settings are read from the pane at each call, because showing another symbol can bring other
// values.
class IntradayPage : public testing::Test
{
protected:
    CTickChartWnd& GetChart() { return dynamic_cast<CTickChartWnd&>(*page.GetPane().GetView(tickview::Chart)); }
    CTickModeData& GetSettings() { return *page.GetPane().GetModeData(); }

    // Waits until the day is there, has finished its work and holds minutes, and until the plan
    // has an indicator if one is switched on. The null test of the day must come first, as the
    // other conditions read through it. The refresh then lays the chart out with all of that.
    void AwaitChart()
    {
        EXPECT_TRUE(Await([this] {
            const CTickDay* const day = GetChart().GetDay();
            return day && !day->IsWorking() && day->GetSource().GetTickCurrentIndex(tick::Minutes) > 0 &&
                   !day->GetMinutes().empty() && (!GetSettings().showInd || GetChart().GetPlan()->indicator);
        }));
        GetChart().Refresh();
    }

    // The symbol is shown before the edit, so that the edit lands on the settings in force for
    // this symbol. An edit sets only the fields it names.
    void Picture(const CString& symbol, const CString& name, const std::function<void(CTickModeData&)>& edit)
    {
        page.Show(symbol);
        page.Change(edit);
        AwaitChart();
        // The CDP prices arrive apart from the minutes, so they have a wait of their own, which
        // ends at once when showCDP is off. The second refresh brings them into the picture.
        EXPECT_TRUE(Await([this] { return !GetSettings().showCDP || LoadSRLabels(page.GetKey())[0].price != kNoInt; }));
        GetChart().Refresh();
        page.SavePicture(name);
    }

    // Searches the window that is active at the moment of the call, so it belongs inside a step
    // that runs while the dialog is open.
    template <class Control>
    static Control& FindControl(ControlId<Control> id)
    {
        return dynamic_cast<Control&>(*GetActiveWindow()->GetDlgItem(id.value));
    }

    // The time is in milliseconds since midnight: 790 minutes and 30 seconds make 47,430,000,
    // which is 13:10:30.
    CTickPage page{{.date = 20261224, .millisecond = (13 * 60 + 10) * 60'000 + 30'000}};
};

CString FindOption(house::Market& market)
{
    const auto model = market.GetModel();
    const int index = model->GetListing().Find("TXO00.TF"),
              spot = model->GetClose(index, model->GetListing().Day() - 1);
    // Takes a call whose strike lies less than 1.5 percent below the former day's close of
    // TXO00.TF. With a close of 20000 the strike must be above 19700 and below 20000.
    const auto isNear = [spot](const house::Security& each) {
        return each.type == kTypeOption && each.isCall && each.strike < spot && each.strike > spot * 0.985;
    };
    return std::ranges::find_if(model->GetListing().All(), isNear)->id;
}
} // namespace

TEST_F(IntradayPage, AgreesWithTheMarketForEachKindOfSymbol)
{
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

    for (const char* const symbol : {"2330.TW", "TSE.TW", "FITXN*1.TF", "00005.HK"}) {
        page.Show(symbol);
        AwaitChart();
        // Begins with a copy of the first minute, so that high and low start from traded prices
        // and the chart's own minutes stay as they are. The loop leaves out that minute, or its
        // volume would count twice.
        Bucket day = GetChart().GetDay()->GetMinutes().front();
        for (const Bucket& minute : GetChart().GetDay()->GetMinutes() | std::views::drop(1))
            day.Add(minute);
        const CStockKey& key = page.GetKey();
        // The sum of the minutes must agree with the day's numbers in the key, which reach the
        // page on another way than the chart's minutes do.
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
    for (const CString& symbol :
         std::vector<CString>{"2330.TW", "TSE.TW", "TSE28.TW", "FITX*1.TF", "TXO00.TF", FindOption(page.GetMarket())}) {
        page.Show(symbol);
        const std::vector<int> offered =
            GetAvailableIndicators(page.GetKey().GetSymbolType(), page.GetKey().GetSubType());
        // Checked before the loop overwrites the setting: the indicator that came with the symbol
        // must itself be among those offered for its type.
        EXPECT_TRUE(std::ranges::count(offered, GetSettings().ind)) << symbol;
        for (const int id : offered) {
            // The setting is written directly and not through page.Change, so the chart has to be
            // told of it before the refresh.
            GetSettings().ind = id;
            GetChart().OnChartOptionsChanged();
            GetChart().Refresh();
            // An assertion, not an expectation: the test ends at the first indicator that stays
            // away, and does not wait in vain for each of the others.
            ASSERT_TRUE(Await([this] { return GetChart().GetPlan()->indicator.has_value(); })) << symbol << ' ' << id;
            EXPECT_FALSE(GetIndicatorName(id).empty());
            if (id == 44 || id == 51) page.SavePicture(Format("intraday-option-%d", id));
        }
    }
}

TEST_F(IntradayPage, WhatHeComparesWithIsKeptWithTheSymbolAndNamedUnderTheMouse)
{
    using Item = dialog::RelatedSymbols;
    page.Open("2330.TW");
    // The first Ok comes with nothing checked and must bring up the message box. The dialog stays
    // open behind it, so the third step can check the first entry and press Ok again.
    input::During({[] { FindControl(Item::Ok).Click(); },
                   [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::ChooseABenchmark)); },
                   [] {
                       FindControl(Item::Symbols).SetCheck(0, true);
                       input::SavePicture(*GetActiveWindow(), "intraday-compare");
                       FindControl(Item::Ok).Click();
                   }},
                  [this] { page.GetFrame().ExecuteCommand(cmd::ChooseBenchmarks); });
    page.Show("2317.TW");
    // Another stock has no benchmark, although it is of the same type: the choice belongs to the
    // symbol and not to the type.
    EXPECT_EQ(GetSettings().GetRelatedChoice().GetShownCount(), 0);
    page.Show("2330.TW");
    AwaitChart();

    CTickChartWnd& chart = GetChart();
    const int x = chart.GetPlan()->layout.price.CenterPoint().x;
    // Goes down the middle column of the price area and returns the first y with the colour of the
    // first benchmark, or -1 while the line is not drawn.
    const auto findLine = [&] {
        for (int y = 0; y < chart.GetPlan()->layout.price.bottom; ++y) {
            if (CClientDC(chart).GetPixel({x, y}) == chart.GetColor(chartcolor::FirstBenchmark)) return y;
        }
        return -1;
    };
    ASSERT_TRUE(Await([&] { return findLine() > 0; }));
    EXPECT_NE(input::Rest(chart, {x, findLine()}).find("加權指數"), CString::npos);
}

TEST_F(IntradayPage, EachTypeOfSymbolKeepsItsIndicator)
{
    using Item = dialog::TickIndicator;
    page.Open("2330.TW");
    input::During({[] {
                      FindControl(Item::Draw).Click();
                      // This is a position in the list, not the number of an indicator. The entry
                      // chosen for one stock appears below as indicator 4 of another stock, while
                      // the index keeps its 9.
                      FindControl(Item::Indicators).SetCurSel(3);
                      input::SavePicture(*GetActiveWindow(), "intraday-indicators");
                      FindControl(Item::Ok).Click();
                  }},
                  [this] { page.GetFrame().ExecuteCommand(cmd::ChooseTickIndicator); });
    AwaitChart();
    EXPECT_TRUE(GetSettings().showInd);
    page.Show("TSE.TW");
    EXPECT_EQ(GetSettings().ind, 9);
    page.Show("2317.TW");
    EXPECT_EQ(GetSettings().ind, 4);
}

TEST_F(IntradayPage, TheInspectorFollowsTheMarketUntilHeMovesItAndLeavesNoTrace)
{
    page.Open("2330.TW");
    page.Change([](CTickModeData& settings) { settings.showAvgLine = settings.showInd = true; });
    AwaitChart();
    CTickChartWnd& chart = GetChart();
    const CInspectBar& bar = page.GetFrame().GetInspectBar();
    // An empty text stands for a closed bar, so one comparison covers both its visibility and its
    // time.
    const auto getTime = [&bar] { return bar.IsWindowVisible() ? bar.GetRows()[1].value : CString(); };
    const auto getLatest = [this] { return FormatTime(page.GetKey().GetField(field::Time)); };
    const CPoint middle = chart.GetPlan()->layout.price.CenterPoint();

    input::DoubleClick(chart, middle);
    EXPECT_TRUE(Await([&] { return getTime() == getLatest(); })) << getTime();
    // Moves the clock from 13:10:30 to 13:15. The wait below also asks for a time after 13:14,
    // since the old time in both places would satisfy the equality alone.
    house::SetClock({.date = 20261224, .millisecond = (13 * 60 + 15) * 60'000}, 0);
    EXPECT_TRUE(Await([&] { return getLatest() > "13:14" && getTime() == getLatest(); })) << getTime();

    // A single click takes the inspector off the newest time. The middle of a session from 9:00 to
    // 13:30 is 11:15, and 20 pixels to the right is somewhat later, hence the range from 11:10 to
    // 11:45.
    input::Click(chart, middle + CPoint{20, 20});
    input::Settle();
    const CString chosen = getTime();
    EXPECT_TRUE(chosen > "11:10" && chosen < "11:45") << chosen;
    const int trade = chart.QueryToolPoint().value().time;
    input::PressKey(VK_LEFT);
    input::Settle();
    // One press of the left key goes back by exactly one step of the chart's time.
    EXPECT_EQ(chart.QueryToolPoint().value().time, trade - 1);
    input::SavePicture(page.GetFrame(), "intraday-inspector");

    // The second double click closes the inspector again, which shows as an empty time.
    input::DoubleClick(chart, middle);
    EXPECT_TRUE(Await([&] { return getTime().empty(); }));
    chart.Refresh();
    chart.UpdateWindow();
    const auto takePicture = [&chart] { return CBitmap(CClientDC(chart), chart.GetClientRect()).ToFile("BMP"); };
    // The first picture is what remains after the inspector was taken away, the second comes from
    // a full repaint. If they differ in any byte, something of the inspector was left on the
    // chart.
    const CString left = takePicture();
    chart.Invalidate();
    chart.UpdateWindow();
    // Compared as a truth value, so a failure does not print two whole bitmaps.
    EXPECT_TRUE(takePicture() == left);
}
