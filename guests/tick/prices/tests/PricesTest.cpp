/*
 * Tests the views of prices through their windows. The PriceVolumes fixture opens them on a page
 * with a running market and compares their sums with the quote; the later tests use a lone view
 * and a feed they write themselves, so that exact rows can be expected. Data arrives some time
 * after it is sent, so checks that depend on it wait with Await. Prices are in hundredths: 10'000
 * is 100.00.
 */
#include "RvProxy/DataSets.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "testing/Steps.h"
#include "tick/prices/PVHAnalysisWnd.h"
#include "tick/prices/TickPVHChartWnd.h"
#include "tick/prices/TickPVHTableWnd.h"
#include "tick/prices/TickRSInfoWnd.h"
#include "tick/testing/LoneView.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

#include <numeric>

namespace
{
constexpr const char* kStock = "2330.TW";

// The view on a feed with one stock, which has a reference price of 100.00 between limits of
// 110.00 and 90.00. Members of the base need this-> or View::, as the base depends on the template
// parameter.
template <class View>
class CPrices : public CLoneView<View>
{
public:
    CPrices() : CLoneView<View>({MakeStock(kStock, "台積電")})
    {
        this->market.feed.SetQuote(
            kStock, {{field::ReferencePrice, 10'000}, {field::LimitUp, 11'000}, {field::LimitDown, 9'000}});
    }

    // Sends one trade and returns once the view has been told to take it in and paint. told_ is
    // both the index of the trade and its second after nine o'clock, so a test that uses this
    // should send no trades another way.
    void Trade(int price, int volume, int side = '0')
    {
        Ticks trade;
        trade.Add(
            {{field::Time, 9 * 3600 + told_}, {field::Price, price}, {field::Volume, volume}, {field::Side, side}});
        // told_ grows here, so the wait below is for a count that includes this trade.
        this->market.feed.GetReceiver().OnTicks(kStock, tick::Trades, told_++, trade);
        EXPECT_TRUE(Await([this] { return this->GetCurrentStockAttr()->GetTickCurrentIndex(tick::Trades) == told_; }));
        View::OnResumeUpdate();
        View::UpdateWindow();
    }

private:
    int told_ = 0;
};

// Starts from 0.0, not 0: an int would cut the sum at each step, and 2.75 would become 2.
double SumUp(const std::vector<CSession>& rows)
{
    return std::accumulate(
        rows.begin(), rows.end(), 0.0, [](double sum, const CSession& row) { return sum + row.volume; });
}

template <class Button>
void Press(CWnd& view, ControlId<Button> id)
{
    // The button must exist, as the pointer is not tested.
    const CWnd& button = *view.GetDlgItem(id.value);
    input::Click(button, button.GetClientRect().CenterPoint());
}

// --- On the house market

class PriceVolumes : public testing::Test
{
protected:
    // The quote and the trades of a moment come one after the other.
    void ExpectDayVolume(const CTickPVHWnd& view)
    {
        EXPECT_TRUE(Await([&] { return SumUp(view.GetSessions()) == page_.GetKey().GetField(field::TotalVolume); }))
            << SumUp(view.GetSessions()) << " of " << page_.GetKey().GetField(field::TotalVolume);
    }

    CTickPage page_;
};

TEST_F(PriceVolumes, AddUpToTheDayAlsoAfterAReloadAndANewConnection)
{
    page_.Open(kStock);
    auto& table = page_.Choose<CTickPVHTableWnd>(tickview::PriceVolumeTable);
    ExpectDayVolume(table);
    // Volumes left over from before the reload would double the sum.
    table.OnDataReload();
    ExpectDayVolume(table);
    page_.GetMarket().BreakLine(200);
    // The clock of the market goes on by a minute, and a quote from after 10:30 shows that data
    // flows again.
    house::SetClock({CTickPage::kMorning.date, CTickPage::kMorning.millisecond + 60'000}, 0);
    EXPECT_TRUE(Await([&] { return page_.GetKey().GetField(field::Time) > 10 * 3600 + 30 * 60; }));
    ExpectDayVolume(table);
    page_.SavePicture("price-volume-table");

    auto& chart = page_.Choose<CTickPVHChartWnd>(tickview::PriceVolumeChart);
    ExpectDayVolume(chart);
    page_.SavePicture("price-volume-chart");
    Press(chart, CTickPVHWnd::kTenDays);
    // The history arrives after the click, so the sum is awaited; more than twice the day proves
    // that other days are in it.
    EXPECT_TRUE(Await([&] { return SumUp(chart.GetSessions()) > 2.0 * page_.GetKey().GetField(field::TotalVolume); }));
    page_.SavePicture("price-volume-ten-days");

    auto& volumes = page_.Choose<CTickPVHTableWnd1>(tickview::VolumeTable);
    EXPECT_TRUE(std::ranges::is_sorted(volumes.GetSessions(), std::ranges::greater(), &CSession::volume));
    page_.SavePicture("volume-table");
}

TEST_F(PriceVolumes, AreAnalysedByWhoTraded)
{
    page_.Open(kStock);
    auto& analysis = page_.Choose<CPVHAnalysisWnd>(tickview::PriceVolumeAnalysis);
    EXPECT_FALSE(analysis.GetRows().empty());
    page_.SavePicture("price-volume-analysis");
    page_.Choose<CTickRSInfoWnd>(tickview::Levels);
    page_.SavePicture("support-and-resistance");
}

TEST_F(PriceVolumes, AreSafeInAWindowThatChangesItsSizeWhileTheyAreOutOfSight)
{
    page_.Open(kStock);
    auto& table = page_.Choose<CTickPVHTableWnd>(tickview::PriceVolumeTable);
    ExpectDayVolume(table);
    CMainFrame& frame = page_.GetFrame();
    // Another workspace comes to the front, and the table is resized while it has no key.
    ASSERT_TRUE(frame.GetWorkspaces().ActivateChildFrame(1));
    frame.SetWindowPlacement({.normal = {0, 0, 900, 600}});
    input::Settle();
    // No rows are handed out without a key, so measuring the columns has no prices to format.
    EXPECT_TRUE(table.GetSessions().empty());
    ASSERT_TRUE(frame.GetWorkspaces().ActivateChildFrame(0));
    // Shown again, the table must read its trades anew.
    ExpectDayVolume(table);
}

// --- By trades that the test writes

TEST(PriceVolumeZoom, JoinsPricesAndKeepsTheirVolume)
{
    CPrices<CTickPVHTableWnd> table;
    table.Show(kStock);
    // 50 prices from 95.00 to 99.90 with volumes 1 to 50, 1275 in all.
    for (int row = 0; row < 50; ++row)
        table.Trade(9'500 + 10 * row, row + 1);
    const double all = SumUp(table.GetSessions());
    ASSERT_EQ(table.GetRowCount(), 50);
    // The second 10 is a step that changes nothing, as the zoom ends there.
    for (const int rows : {40, 20, 10, 10}) {
        Press(table, CTickPVHWnd::kConverge);
        EXPECT_EQ(table.GetRowCount(), rows);
        EXPECT_EQ(SumUp(table.GetSessions()), all);
    }
    Press(table, CTickPVHWnd::kDiverge);
    EXPECT_EQ(table.GetRowCount(), 20);
    // Back to zoom 0, with a row for each price.
    Press(table, CTickPVHWnd::kRestore);
    EXPECT_EQ(table.GetRowCount(), 50);
}

// Also where the step of the price is larger than all that was traded.
TEST(PriceVolumeChart, StandsWithoutTradesAndWithOnePriceAllDay)
{
    CPrices<CTickPVHChartWnd> chart;
    chart.Show(kStock);
    EXPECT_EQ(chart.GetRowCount(), 0);
    // First one price twice, then two prices that lie 0.01 apart.
    for (const int price : {10'000, 10'000, 9'999}) {
        chart.Trade(price, 5);
        EXPECT_EQ(SumUp(chart.GetSessions()), 5.0 * chart.GetCurrentStockAttr()->GetTickCurrentIndex(tick::Trades));
    }
}

TEST(PriceVolumeChart, EndsItsScaleAtARoundVolume)
{
    // Each end lies above its largest volume, and 0 still gives a scale that is not empty.
    for (const auto& [largest, end] :
         {std::pair{0, 12}, {150, 200}, {300, 360}, {450, 560}, {1000, 2000}, {70'000, 100'000}})
        EXPECT_EQ(CalcVolumeMaximum(largest), end) << largest;
}

TEST(PriceVolumeAnalysis, CountsWhoTradedAndWhoWaits)
{
    CPrices<CPVHAnalysisWnd> analysis;
    analysis.Show(kStock);
    // 100 are traded in all, so each share in percent equals the volume: 30 + 10 at 100.50 and 60
    // at 100.00.
    analysis.Trade(10'050, 30, '2');
    analysis.Trade(10'050, 10, '1');
    analysis.Trade(10'000, 60, '1');
    // The first bid is at the market and has no price; the second waits at 100.00, where trades
    // were made as well, so both go into one row.
    analysis.market.feed.SetQuote(kStock,
                                  {{field::Price, 10'000},
                                   {field::BidPrice, kAtMarket},
                                   {field::BidVolume, 7},
                                   {Level(field::BidPrice, 1), 10'000},
                                   {Level(field::BidVolume, 1), 8},
                                   {field::AskPrice, 10'100},
                                   {field::AskVolume, 9}});
    const auto getTexts = [&] {
        CString texts;
        for (const PriceRow& row : analysis.GetRows()) {
            for (const auto column : {CPVHAnalysisWnd::Price, CPVHAnalysisWnd::Ordered, CPVHAnalysisWnd::Traded})
                texts += analysis.GetCellText(column, row) + " ";
            texts += analysis.GetCellText(CPVHAnalysisWnd::Share, row) + "\n";
        }
        return texts;
    };
    EXPECT_TRUE(Await([&] {
        return getTexts() == "市价 7 0 0.0%\n101.00 9 0 0.0%\n100.50 0 40 40.0%\n100.00 8 60 60.0%\n";
    })) << getTexts();
    // Row 2 is 100.50, where 30 of the 40 came with side '2'.
    EXPECT_EQ(analysis.GetRows()[2].traded.atAsk, 30);

    analysis.OnDataReload();
    // A day volume kept over the reload would give 60 / 200 = 30.0%.
    EXPECT_EQ(analysis.GetCellText(CPVHAnalysisWnd::Share, analysis.GetRows().back()), "60.0%");
}

TEST(PriceVolumeAnalysis, OrdersAtTheSideOfThePrice)
{
    CPrices<CPVHAnalysisWnd> analysis;
    analysis.Show(kStock);
    analysis.market.feed.SetQuote(kStock, {{field::Price, 9'900}});
    ASSERT_TRUE(Await([&] { return analysis.GetCurrentStockAttr()->GetField(field::Price) == 9'900; }));
    const auto getField = [&](const PriceRow& row) { return GetOrderField(*analysis.GetCurrentStockAttr(), row); };
    const auto waits = [](int price, bool isBid) { return PriceRow{.price = price, .level = 0, .isBid = isBid}; };
    // Rows made without a level have -1, so nobody waits there and the price decides.
    EXPECT_EQ(getField({.price = 10'100}), field::BidPrice);
    // Below the reference of 10'000 and not the last price.
    EXPECT_EQ(getField({.price = 9'800}), field::AskPrice);
    EXPECT_EQ(getField({.price = 9'900}), field::BidPrice) << "the last price";
    EXPECT_EQ(getField({.price = 11'000}), field::LimitUp);
    EXPECT_EQ(getField(waits(9'800, true)), field::BidPrice);
    // A limit too, but somebody waits there, and the side of the book wins.
    EXPECT_EQ(getField(waits(11'000, false)), field::AskPrice);
}

// Its book has numbers of its own, and shares beyond the lots.
TEST(PriceVolumeAnalysis, CountsWhoWaitsOnTheEmergingBoard)
{
    FeedSymbol stock = MakeStock("7501.TW", "興櫃");
    stock.type = kTypeEmergingStock;
    CLoneView<CPVHAnalysisWnd> analysis({stock});
    // 3 lots and 500 shares, with 1'000 to the lot, make 3.5.
    analysis.market.feed.SetQuote(stock.id,
                                  {{field::OddLotUnit, 1'000},
                                   {Level(field::EmergingBidPrice, 1), 9'900},
                                   {Level(field::EmergingBidVolume, 1), 3},
                                   {Level(field::BidRest, 1), 500}});
    analysis.Show(stock.id);
    // No trades were sent, so the one bid makes the one row.
    ASSERT_TRUE(Await([&] { return analysis.GetRows().size() == 1; }));
    EXPECT_EQ(analysis.GetCellText(CPVHAnalysisWnd::Price, analysis.GetRows()[0]), "99.00");
    EXPECT_EQ(analysis.GetCellText(CPVHAnalysisWnd::Ordered, analysis.GetRows()[0]), "3.500");
}

// The shares beyond the lots count too, also where nothing else was traded.
TEST(PriceVolumeTable, AddsUpWhatIsTradedOnTheEmergingBoard)
{
    FeedSymbol stock = MakeStock("7501.TW", "興櫃");
    stock.type = kTypeEmergingStock;
    CLoneView<CTickPVHTableWnd> table({stock});
    table.market.feed.SetQuote(stock.id, {{field::OddLotUnit, 1'000}});
    table.Show(stock.id);
    Ticks trades;
    const auto trade = [&](int lots, int shares) {
        trades.Add({{field::Time, 9 * 3600}, {field::Price, 9'900}, {field::Volume, lots}, {field::OddShares, shares}});
    };
    // 2.5 and 0.25 at one price; a double holds both exactly, so the sum can be compared with ==.
    trade(2, 500);
    trade(0, 250);
    table.market.feed.GetReceiver().OnTicks(stock.id, tick::Trades, 0, trades);
    EXPECT_TRUE(Await([&] {
        // Called at each try, as the trades may come after the one before.
        table.OnResumeUpdate();
        return SumUp(table.GetSessions()) == 2.75;
    })) << SumUp(table.GetSessions());
}

TEST(SupportAndResistance, HasTheCurrentPriceAmongItsLevels)
{
    CPrices<CTickRSInfoWnd> levels;
    // "x" is no price, so its row must be left out.
    levels.market.feed.dataSets[{kStock, dataset::Levels}] = {
        .rows = {{{"SR0018", "105"}}, {{"SR0021", "95"}}, {{"SR0020", "x"}}}};
    levels.market.feed.infoSets[infoset::LevelNames] = {.rows = {{{"SR0018", "压力"}}, {{"SR0021", "支撑"}}}};
    levels.Show(kStock);
    const auto getNames = [&] {
        CString names;
        for (const auto& level : levels.GetLevels())
            names += level.name + " ";
        return names;
    };
    // No last price yet, so the close at 100.00 stands between 105 and 95.
    EXPECT_TRUE(Await([&] { return getNames() == "压力 昨收 支撑 "; })) << getNames();
    // The last price replaces the close and lies below 95.
    levels.market.feed.SetQuote(kStock, {{field::Price, 9'400}});
    EXPECT_TRUE(Await([&] { return getNames() == "压力 支撑 现价 "; })) << getNames();
    // Now at the very price of a level, where the current row must come first.
    levels.market.feed.SetQuote(kStock, {{field::Price, 9'500}});
    EXPECT_TRUE(Await([&] { return getNames() == "压力 现价 支撑 "; })) << "its mark would not be seen";
}
} // namespace
