/*
 * Checks how prices become O/X columns and how the chart window shows them. The first tests feed
 * made-up bars straight to the data: one compares with columns worked out by hand, the other
 * compares columns grown by live updates with those of a fresh load. The later ones open a whole
 * chart page, drive it by commands, mouse and keys, and look at the grid, the drawings and the
 * data behind it. Where a price must come from the feed or the clock, the test waits for it before
 * it looks, since the chart follows later.
 */
#include "RvProxy/testing/TestFeed.h"
#include "core/Time.h"
#include "frame/MainFrame.h"
#include "panes/ToolKinds.h"
#include "resources/commands/Kchart.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Tools.h"
#include "ta/ox/OXChartWnd.h"
#include "ta/testing/KChartPage.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

#include <random>

namespace
{
// The open is set to the close, and the date is counted in days from a fixed one. Bars given the
// same day share a date.
CKBar MakeBar(int day, int high, int low, int close)
{
    CKBar bar;
    bar.SetDate(AddDays(20260105, day));
    bar.SetOpen(close);
    bar.SetHigh(high);
    bar.SetLow(low);
    bar.SetClose(close);
    return bar;
}

// "X 100-120" for each column.
std::vector<CString> Describe(const COXChartData& data)
{
    // The bottom comes first whichever way the column runs, so a fall from 90 to 70 reads "O
    // 70-90".
    std::vector<CString> texts;
    for (const COXColumn& column : data.GetColumns())
        texts.push_back(Format("%s %d-%d", column.rising ? "X" : "O", column.bottom, column.top));
    return texts;
}

// A box is 10 and a turn takes 3 of them, so a move of 30 between levels is what the cases below
// play on.
constexpr COXChartData::Rules kTens{.boxSize = 10, .reversal = 3, .decimals = 4};
} // namespace

// Levels are multiples of ten: a high counts as the one at or below it, a low as the one at or
// above it. Highs of 109 and 125 with lows of 91 and 89 thus give 120 and 90, far enough apart for
// "X 90-120".
TEST(OXChartData, ColumnsAreAsReckonedByHand)
{
    using Prices = std::vector<std::array<int, 3>>; // high, low and close
    // After "X 70-100" a low of 79 counts as 80, two boxes down, and nothing happens. A low of 69
    // counts as 70, three down, and opens "O 70-90", one box below the old top. Among trades a
    // price of zero is passed over and neither moves nor turns a column.
    const struct {
        bool isTick;
        Prices prices;
        std::vector<CString> columns;
    } cases[] = {
        // A first column needs the range of a reversal, and rises when it closes in the middle or above.
        {false, {{109, 91, 100}, {119, 95, 100}}, {}},
        {false, {{130, 100, 115}}, {"X 100-130"}},
        {false, {{130, 100, 114}}, {"O 100-130"}},
        {false, {{109, 91, 100}, {125, 89, 120}}, {"X 90-120"}},
        // It turns by three boxes below its top. One box less changes nothing.
        {false, {{100, 70, 100}, {95, 79, 80}}, {"X 70-100"}},
        {false, {{100, 70, 100}, {95, 69, 80}}, {"X 70-100", "O 70-90"}},
        {false, {{100, 70, 100}, {95, 69, 80}, {99, 65, 90}, {102, 75, 100}}, {"X 70-100", "O 70-90", "X 80-100"}},
        // A bar that goes on does not turn as well.
        {false, {{100, 70, 100}, {110, 20, 30}}, {"X 70-110"}},
        // Trades open the first column with their first box.
        {true, {{95, 95, 95}, {99, 99, 99}}, {}},
        {true, {{95, 95, 95}, {101, 101, 101}}, {"X 100-100"}},
        {true, {{95, 95, 95}, {89, 89, 89}}, {"O 90-100"}},
        {true, {{95, 95, 95}, {0, 0, 0}, {89, 89, 89}, {120, 120, 120}}, {"O 90-100", "X 100-120"}},
    };
    // The count of bars so far serves as the day, so within a case the bars have dates of their
    // own in rising order.
    for (const auto& [isTick, prices, columns] : cases) {
        std::vector<CKBar> bars;
        for (const auto& [high, low, close] : prices)
            bars.push_back(MakeBar(static_cast<int>(bars.size()), high, low, close));
        COXChartData data;
        COXChartData::Rules rules = kTens;
        rules.isTick = isTick;
        data.Load(bars, rules);
        EXPECT_EQ(Describe(data), columns) << bars.size() << " bars, the last with a high of " << prices.back()[0];
        // The first record is there just while no column is, which lets the chart say what it is
        // still waiting for.
        EXPECT_EQ(data.GetFirstRecordInfo().has_value(), columns.empty());
    }
}

// Whatever the newest bar has been in the meantime.
TEST(OXChartData, LivingColumnsEqualThoseLoadedAnew)
{
    // The seed is fixed, so a failure comes back with the same prices.
    std::mt19937 random(40);
    const auto pick = [&](int least, int most) { return std::uniform_int_distribution(least, most)(random); };
    for (const bool isTick : {false, true}) {
        COXChartData::Rules rules = kTens;
        rules.isTick = isTick;
        COXChartData living;
        // Fewer than the columns that will come, so that the count in view is bounded by the
        // capacity at the end.
        living.SetCapacity(5);
        // Starts without bars, so that the living columns come from ApplyLive alone.
        living.Load({}, rules);
        std::vector<CKBar> bars;
        int price = 1000;
        for (int i = 0; i < 600; ++i) {
            // Kept at 20 or more, since a trade at zero would be passed over.
            price = std::max(price + pick(-25, 25), 20);
            // Three bars in a row share a date: 0, 1 and 2 fall on the first day, 3 on the second.
            // Columns can then begin on the same date and need their seq to be told apart.
            bars.push_back(MakeBar(i / 3, price, price, price)); // several to a day
            // A bar is applied as it opens and after three changes. Its fourth change goes in
            // together with the next bar, so ApplyLive also meets an older bar that has changed
            // along with a new one. A tick has one price and is applied once.
            for (int trade = 0; trade < (isTick ? 1 : 4); ++trade) {
                living.ApplyLive(bars);
                COXChartData anew;
                anew.Load(bars, rules);
                // Stops at the first difference, as later ones would only follow from it. The
                // index tells which bar brought it.
                ASSERT_EQ(living.GetColumns(), anew.GetColumns()) << i;
                if (isTick) continue;
                price = std::max(price + pick(-25, 25), 20);
                bars.back().SetHigh(std::max(bars.back().GetHigh(), price));
                bars.back().SetLow(std::min(bars.back().GetLow(), price));
                bars.back().SetClose(price);
            }
        }
        // Nobody has scrolled, so the view must have stayed with the newest column while columns
        // were added.
        EXPECT_EQ(living.GetNewerCount(), 0);
        EXPECT_EQ(living.GetVisibleCount(), 5);
        // Date and seq together must lead back to the very same column, or drawings would land on
        // another one.
        for (int i = 0; i < living.GetCount(); ++i)
            EXPECT_EQ(living.FindColumn(living.GetColumns()[i].date, living.GetColumns()[i].seq), i);
    }
}

namespace
{
// A page with the O/X chart of one stock, opened anew for each test.
class OXChart : public testing::Test
{
protected:
    OXChart()
    {
        page_.Open("2330.TW");
        page_.Do(cmd::ShowOXChart);
    }
    // The cast to a reference throws if the pane shows another kind of chart, so a failed switch
    // ends the test instead of going on with a null pointer.
    COXChartWnd& Chart() const { return dynamic_cast<COXChartWnd&>(*page_.GetPane().GetChartWnd()); }
    const COXGrid& Grid() const { return Chart().GetGrid(); }
    // The middle of a box, counted from the top left of the grid in view. With cells of 8, column
    // 20 lies at 20 * 8 + 4 = 164 from the left edge, well clear of the borders where a point
    // could fall to the neighbour.
    CPoint At(int column, int row) const
    {
        const int half = Grid().cell / 2;
        return {Grid().ColumnToX(column) + half, Grid().chart.top + row * Grid().cell + half};
    }
    // Draws by a drag, as a user would. The pointer tool is chosen again at the end, so that later
    // clicks do not start another drawing.
    void Draw(int kind, CPoint from, CPoint to)
    {
        EXPECT_TRUE(page_.GetFrame().ExecuteCommand({cmd::DrawingTools.first + kind}));
        input::Move(Chart(), from);
        input::Press(Chart(), from);
        input::Move(Chart(), to);
        input::Release(Chart(), to);
        EXPECT_TRUE(page_.GetFrame().ExecuteCommand({cmd::DrawingTools.first + kPointerTool}));
    }

    CKChartPage page_;
};
} // namespace

TEST_F(OXChart, ShowsItsColumnsInEachPeriodSizeAndZoom)
{
    ASSERT_GT(Chart().GetData().GetCount(), 10);
    // On opening, the rows must have been scrolled to where the last column ends.
    EXPECT_TRUE(Grid().Shows(Chart().GetData().GetColumns().back().GetEnd()));
    input::SavePicture(page_.GetFrame(), "ox");
    input::PictureSheet sheet;
    page_.GetFrame().SetWindowPlacement({.normal = {0, 0, 760, 520}});
    // Narrower comes three times, since the zoom goes by steps, and usual must lead back from both
    // sides.
    for (const CommandId command :
         {cmd::WiderBars, cmd::UsualBars, cmd::NarrowerBars, cmd::NarrowerBars, cmd::NarrowerBars, cmd::UsualBars}) {
        page_.Do(command);
        sheet.Add(page_.GetPane());
    }
    for (const int frequency : {kMinute5, kMonth}) {
        page_.Do(CFrequencyUtility::SwitchKChartPopupID(frequency));
        sheet.Add(page_.GetPane());
    }
    sheet.Save("ox_zoom");
}

TEST_F(OXChart, DrawingsStayOnTheirColumnsAndLevels)
{
    Draw(kTrendTool, At(20, 10), At(40, 20));
    ASSERT_EQ(Chart().GetDrawings().size(), 1u);
    const ToolDataItem drawing = Chart().GetDrawings()[0];
    EXPECT_EQ(drawing.subChart, "3");
    // Goes from the stored anchor to its column and from there to pixels, and so shows where the
    // drawing is now and not where the mouse was.
    const auto locate = [&] {
        return Chart().ChartPointToPoint(0, Chart().FindAnchorBar(0, drawing.anchors[0]).value()).value();
    };
    const CPoint before = locate();
    const int level = Grid().GetLevel(0);
    // Three columns back in time, so what was drawn moves three cells to the right.
    ASSERT_TRUE(Chart().ScrollBars(-3));
    // The rows may have moved as well. If the highest level in view has risen by two boxes, the
    // drawing stands two cells lower.
    const int rows = (Grid().GetLevel(0) - level) / Grid().boxSize;
    EXPECT_EQ(locate(), before + CPoint(3 * Grid().cell, rows * Grid().cell));
    input::SavePicture(page_.GetFrame(), "ox_drawing");

    EXPECT_TRUE(page_.GetFrame().ExecuteCommand({cmd::DrawingTools.first + kInspectorTool}));
    // The click takes column 30 in view and the key moves on to the next, hence the 31 below.
    input::Click(Chart(), At(30, 12));
    input::PressKey(VK_RIGHT);
    const auto inspected = Chart().QueryToolPoint();
    ASSERT_TRUE(inspected);
    // The point's time is given as the seq of the column.
    const int column = Chart().GetData().FindColumn(inspected->date, inspected->time).value();
    EXPECT_EQ(column, Chart().GetData().GetFirstVisible() + 31);
    // The inspector moves along the ends of the columns, so the price is that of the column and
    // not the row that was clicked.
    EXPECT_EQ(inspected->price, Chart().GetData().GetColumns()[column].GetEnd());
    input::SavePicture(page_.GetFrame(), "ox_inspected");
}

// From one minute to the next, as the market trades.
TEST_F(OXChart, FollowsTheMarketAsIfItWereLoadedAnew)
{
    page_.Do(cmd::Minutes1);
    page_.Change([](CKChartModeData& settings) {
        settings.SetOXParam(1, 5);
        settings.SetOXParam(2, 1);
    });
    const int count = Chart().GetData().GetCount();
    const CStockKey& key = page_.GetPane().GetStockKey();
    for (int minute = 1; minute <= 20; ++minute) {
        // Read before the clock moves, so that the wait below can see new trades arrive.
        const int trades = key.GetTickCurrentIndex(tick::Trades);
        house::SetClock({20261224, CKChartPage::kMorning.millisecond + minute * 60'000}, 0);
        ASSERT_TRUE(Await([&] { return key.GetTickCurrentIndex(tick::Trades) > trades; }));
        page_.AwaitData();
    }
    // Without a new column the comparison below would prove nothing about growth.
    EXPECT_GT(Chart().GetData().GetCount(), count);
    // A copy, as Reload replaces what the getter refers to.
    const std::vector<COXColumn> living = Chart().GetData().GetColumns();
    // Leaves the newest columns, so that the reload has a scrolled view to keep.
    ASSERT_TRUE(Chart().ScrollBars(-100));
    const int first = Chart().GetData().GetFirstVisible();
    Chart().Reload();
    EXPECT_EQ(Chart().GetData().GetColumns(), living);
    EXPECT_EQ(Chart().GetData().GetFirstVisible(), first);
}

// A spread, whose price may be below zero; a symbol without a turn yet; one without history; and none.
TEST(OXChartOf, SaysWhyItIsEmpty)
{
    const auto feed = std::make_shared<TestFeed>();
    FeedSymbol spread = MakeStock("S.TF", "Spread");
    spread.exchange = kExchTF;
    spread.type = kTypeFuture;
    spread.subType = 1;
    feed->symbols = {spread, MakeStock("1.TW", "Quiet"), MakeStock("2.TW", "New")};
    for (const char* const symbol : {"S.TF", "1.TW"}) {
        // One day each for two of the symbols. The third has a quote but no days, and NONE.TW is
        // not in the feed at all.
        feed->days[symbol] = {
            {.tradeDate = 20261223, .date = 20261223, .close = 10050, .open = 10050, .high = 10060, .low = 10040}};
    }
    CKChartPage page(CKChartPage::kMorning, feed);
    for (const char* const symbol : {"S.TF", "1.TW", "2.TW"})
        feed->SetQuote(symbol, {{field::ReferencePrice, 10'000}});
    page.Open("1.TW");
    page.GetFrame().SetWindowPlacement({.normal = {0, 0, 760, 420}});
    page.Do(cmd::ShowOXChart);
    // Used through all changes of symbol below, so the test relies on the pane keeping this chart
    // window.
    const auto& chart = dynamic_cast<const COXChartWnd&>(*page.GetPane().GetChartWnd());
    EXPECT_TRUE(chart.GetData().GetFirstRecordInfo());
    input::PictureSheet sheet;
    sheet.Add(page.GetPane());
    for (const char* const symbol : {"S.TF", "2.TW", "NONE.TW"}) {
        page.GetPane().ChooseSymbol(symbol);
        page.AwaitData();
        EXPECT_EQ(chart.GetData().GetCount(), 0);
        sheet.Add(page.GetPane());
    }
    sheet.Save("ox_empty");
}

// As when the exchange takes back a wrong trade on the first day of a stock.
TEST(OXChartOf, AFirstColumnGoesWithThePriceThatOpenedIt)
{
    const auto feed = std::make_shared<TestFeed>();
    feed->symbols = {MakeStock("1.TW", "New")};
    CKChartPage page(CKChartPage::kMorning, feed);
    // The high lies far enough above the other prices to open a column by itself.
    feed->SetQuote("1.TW",
                   {{field::ReferencePrice, 10'000},
                    {field::Price, 10'000},
                    {field::Open, 10'000},
                    {field::High, 10'600},
                    {field::Low, 10'000}});
    page.Open("1.TW");
    page.Do(cmd::ShowOXChart);
    const auto& chart = dynamic_cast<const COXChartWnd&>(*page.GetPane().GetChartWnd());
    ASSERT_TRUE(Await([&] { return chart.GetData().GetCount() == 1; }));
    // Taking back the high leaves a range too small for a first column, so the one shown must go,
    // and the chart must again say what it waits for.
    feed->SetQuote("1.TW", {{field::High, 10'010}});
    EXPECT_TRUE(Await([&] { return chart.GetData().GetCount() == 0; }));
    EXPECT_TRUE(chart.GetData().GetFirstRecordInfo());
}
