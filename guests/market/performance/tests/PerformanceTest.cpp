/*
 * Checks the returns at three levels. The plain tests feed handmade bars to CReturns, a feed of
 * their own to CComparison, or XML to the settings. The tests of the Performance fixture open a
 * whole page and drive its pane by commands, messages and keys, as a user would. They have to wait
 * after each change, because history and quotes arrive later; Await and Do see to that. Several of
 * them also save pictures, which they do not compare with anything.
 */
#include "resources/commands/Performance.h"
#include "RvProxy/Market.h"
#include "RvProxy/testing/MarketHost.h"
#include "alerts/inspector/AlertInspectorPart.h"
#include "core/Missing.h"
#include "core/Time.h"
#include "frame/SymbolInput.h"
#include "market/performance/EffectPaneWnd.h"
#include "market/testing/MarketPage.h"
#include "panes/ToolKinds.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tools.h"
#include "resources/texts/Performance.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

namespace
{
// Date and close are enough, as CReturns reads nothing else of a bar.
std::vector<CKBar> MakeBars(std::initializer_list<std::pair<int, int>> closes)
{
    std::vector<CKBar> bars;
    for (const auto& [date, close] : closes) {
        CKBar& bar = bars.emplace_back();
        bar.SetDate(date);
        bar.SetClose(close);
    }
    return bars;
}

std::vector<double> Round(std::vector<double> values)
{
    // Two digits make the results comparable with whole numbers. kNoReal is left as it is, since
    // it has to stay exactly equal to itself.
    for (double& value : values)
        if (value != kNoReal) value = std::round(value * 100) / 100;
    return values;
}
} // namespace

TEST(DateRange, EndsInTheMonthThatIsMeant)
{
    using namespace daterange;
    // A day that the earlier month does not have becomes that month's last one: a month before
    // March 31 is February 28, or 29 in 2024. An end that is no date, as the 32nd of January,
    // gives 0.
    const struct {
        int period;
        int end;
        int start;
    } cases[] = {
        {OneMonth, 20260331, 20260228},
        {OneMonth, 20240331, 20240229},
        {OneMonth, 20260531, 20260430},
        {ThreeMonths, 20260531, 20260228},
        {SixMonths, 20260131, 20250731},
        {ThisYear, 20260815, 20260101},
        {OneYear, 20240229, 20230228},
        {FiveYears, 20261224, 20211224},
        {TwoMonths, 20260115, 20251115},
        {OneMonth, 20260132, 0},
    };
    for (const auto& [period, end, start] : cases)
        EXPECT_EQ(GetPeriodStart(period, end), start) << period << " " << end;
    EXPECT_EQ(FormatDateRange({20260228, 20260331}), "2026/02/28 - 2026/03/31");
}

// The range begins on a Saturday, so Friday is the base. The second symbol has another holiday, the third one begins
// within the range, and the fourth has nothing in it.
TEST(Returns, AreMeasuredFromTheBeginningOfTheRange)
{
    const auto first = MakeBars({{20261203, 90}, {20261204, 100}, {20261207, 110}, {20261208, 120}, {20261209, 90}});
    const auto second = MakeBars({{20261204, 50}, {20261207, 60}, {20261209, 45}, {20261210, 40}});
    const auto third = MakeBars({{20261208, 200}, {20261209, 0}, {20261210, 300}});
    const auto fourth = MakeBars({{20251208, 200}});
    const std::array<KBars, 5> symbols = {first, second, third, fourth, KBars()};
    const CReturns returns(symbols, kDay, {20261205, 20261209});
    // The Friday before the range is the first place, where a return is 0 by definition. December
    // 10 is missing, although two symbols have a bar there, because the range ends on the 9th.
    EXPECT_EQ(returns.GetDates(), (std::vector{20261204, 20261207, 20261208, 20261209}));
    EXPECT_EQ(Round(returns.GetLines()[0].values), (std::vector<double>{0, 10, 20, -10}));
    // On the 8th the second symbol did not trade, so its 20 is repeated; 45 against 50 then gives
    // -10.
    EXPECT_EQ(Round(returns.GetLines()[1].values), (std::vector<double>{0, 20, 20, -10}));
    // Before its first bar there is no value. Its close of 0 on the 9th is no price, so the 200 of
    // the day before still counts and the return stays 0.
    EXPECT_EQ(returns.GetLines()[2].values, (std::vector<double>{kNoReal, kNoReal, 0, 0}));
    EXPECT_TRUE(returns.GetLines()[3].values.empty());
    EXPECT_TRUE(returns.GetLines()[4].values.empty());
    // The same place asked in two ways: no bar exactly there, but the bar with index 1, of the
    // 7th, is the last one before it.
    EXPECT_FALSE(returns.HasBar(1, 2));
    EXPECT_EQ(returns.FindBar(1, 2), 1);
    EXPECT_FALSE(returns.FindBar(2, 1));

    const ValueScale scale = returns.MakeScale(0, 100);
    EXPECT_EQ(scale.low, -14); // 30 in all, a tenth of it and one more
    EXPECT_EQ(scale.high, 24);
    EXPECT_EQ(CReturns(symbols, kDay, {20261209, 20261205}).GetCount(), 0) << "it ends before it begins";
}

TEST(Returns, WeeksAndMonthsOfDifferentLastDaysMeet)
{
    const auto first = MakeBars({{20261127, 100}, {20261204, 110}, {20261211, 120}});
    const auto second = MakeBars({{20261127, 10}, {20261203, 20}, {20261210, 30}});
    const std::array<KBars, 2> symbols = {first, second};
    const CReturns weeks(symbols, kWeek, {20261201, 20261211});
    // The range starts on a Tuesday, and the bar of the week before is the base. One symbol ends
    // its weeks on Friday and the other on Thursday; they share a place, which bears the later
    // date.
    EXPECT_EQ(weeks.GetDates(), (std::vector{20261127, 20261204, 20261211}));
    EXPECT_EQ(Round(weeks.GetLines()[1].values), (std::vector<double>{0, 100, 200}));

    const auto third = MakeBars({{20261030, 50}, {20261130, 100}, {20261224, 110}});
    const std::array<KBars, 1> symbol = {third};
    // Although the range begins in the middle of December, the month is measured on the close of
    // November: 110 against 100 is 10. October is too early to be the base and stays out.
    const CReturns months(symbol, kMonth, {20261215, 20261224});
    EXPECT_EQ(months.GetDates(), (std::vector{20261130, 20261224}));
    EXPECT_EQ(Round(months.GetLines()[0].values), (std::vector<double>{0, 10}));
}

// What trades meanwhile in another market belongs to the range. The machine's date does not count.
TEST(Comparison, GoesOnWhileItsFirstSymbolHasAHoliday)
{
    auto feed = std::make_shared<TestFeed>();
    // The exchange of the first symbol stands at February 13, that of the compared one already at
    // the 16th. The range has to end with the later one.
    feed->exchanges = {{kExchTW, "上市", 20260213}, {kExchTF, "期貨", 20260216}};
    feed->symbols = {MakeStock("2330.TW", "晨曜電"), MakeStock("TXF.TF", "臺指期")};
    feed->symbols[1].exchange = kExchTF;
    MarketHost host(feed);
    for (const char* id : {"2330.TW", "TXF.TF"})
        feed->SetQuote(id, {{field::Price, 10'000}});
    CEffectModeData settings;
    settings.SetSymbol("2330.TW", CModeData::Symbol::TakeAsIs);
    settings.others[0] = "TXF.TF";
    CComparison comparison;
    comparison.Load(settings);
    // There is no pane here to pass the news on, so the test does it. Without this the comparison
    // would not hear of the quotes and its range could not move.
    host.onNotify = [&](const RvNotify& notify) { comparison.OnRvDataNotify(notify); };
    EXPECT_TRUE(host.WaitFor([&] { return comparison.GetRange().end == 20260216; }));
}

namespace
{
// Opens the comparison page anew for each test and waits for its data, so a test may start with
// complete returns.
class Performance : public testing::Test
{
protected:
    Performance()
    {
        // EXPECT and not ASSERT, because the fatal kind returns from the function, which a
        // constructor does not allow.
        EXPECT_TRUE(page_.GetFrame().OpenLink("page://[Kyro.RCFILE]\\COMPARE"));
        Await();
    }
    // Looked up at each call, so no test holds a pane that has been replaced in the meantime.
    CEffectPaneWnd& Pane() const { return page_.Find<CEffectPaneWnd>(); }
    const CReturns& Returns() const { return Pane().GetComparison().GetReturns(); }
    void Await()
    {
        // History and market have to be at rest first. Then the waiting input is worked off, and
        // last the window is painted, so that what tests read from the chart belongs to the new
        // data.
        EXPECT_TRUE(::Await([&] { return !Pane().GetComparison().IsHistoryComing() && CMarket::Get().IsIdle(); }));
        input::Settle();
        page_.GetFrame().UpdateWindow();
    }
    void Do(CommandId command)
    {
        EXPECT_TRUE(Pane().ExecuteCommand(command)) << command.value;
        Await();
    }

    CMarketPage page_;
};
} // namespace

TEST_F(Performance, ShowsSevenSymbolsInEachRangeAndPeriod)
{
    page_.SavePicture("performance_page");
    // Six others and the pane's own symbol fill all the lines that a comparison has.
    page_.Change<CEffectModeData>(Pane(), [](CEffectModeData& settings) {
        settings.others = {"TSE.TW", "2317.TW", "2454.TW", "2412.TW", "00005.HK", "2303.TW"};
    });
    Await();
    ASSERT_GT(Returns().GetCount(), 200);
    for (int place = 0; place < CComparison::kSymbols; ++place)
        EXPECT_FALSE(Returns().GetLines()[place].values.empty()) << place;
    page_.SavePictures(Pane(), {900, 560}, "performance");
    input::PictureSheet sheet;
    // The commands add up, as nothing is set back between them: the pictures after
    // HideComparedPrices still have that setting, and the period stays monthly from there on.
    for (const CommandId command : {cmd::RangeOneMonth,
                                    cmd::RangeFiveYears,
                                    cmd::Weekly,
                                    cmd::Monthly,
                                    cmd::HideComparedPrices,
                                    cmd::ShowReturnsTitle,
                                    cmd::RangeThisYear}) {
        Do(command);
        sheet.Add(Pane());
    }
    sheet.Save("performance_ranges");
}

TEST_F(Performance, TellsWhatTheInspectorPointsAt)
{
    EXPECT_TRUE(page_.GetFrame().ExecuteCommand({cmd::DrawingTools.first + kInspectorTool}));
    auto& chart = dynamic_cast<CEffectCompareWnd&>(*Pane().GetToolWindow());
    // A point in the middle of the plot at place 100, so that the date found can be checked
    // against the same place of the axis.
    const CPoint at{chart.PlaceToX(100), chart.GetPlot().CenterPoint().y};
    input::Click(chart, at);
    const auto inspected = chart.QueryToolPoint();
    ASSERT_TRUE(inspected);
    EXPECT_EQ(inspected->date, Returns().GetDates()[100]);
    const ChartPoint point = chart.PointToChartPoint(0, at).value();
    const std::vector<InspectRow> rows = chart.GetToolExtent(0, point);
    ASSERT_EQ(rows.size(), 17u) << "the date and four of each symbol";
    // Row 0 is the date and rows 1 to 4 belong to the first symbol, so this is the last of its
    // four. The 17 rows are 1 + 4 * 4, for the pane's own symbol and three others.
    EXPECT_EQ(rows[4].value, Format("%.2f%%", Returns().GetLines()[0].values[100]));
    EXPECT_TRUE(chart.FormatChartPoint(0, point).ends_with(rows[4].value)) << chart.FormatChartPoint(0, point);
    page_.SavePicture("performance_inspected");
    // Back to the pointer, so that the inspector does not stay switched on.
    EXPECT_TRUE(page_.GetFrame().ExecuteCommand({cmd::DrawingTools.first + kPointerTool}));
}

// The newest return is that of the price at this moment.
TEST_F(Performance, FollowsTheMarketAndThePagesSymbol)
{
    // A reference to the first place of the comparison and not to a certain symbol: after
    // NextSymbol it stands for the new one.
    const CTAObj& own = Pane().GetComparison().GetSymbol(0);
    const int trades = own.GetKey().GetTickCurrentIndex(tick::Trades);
    CMarketPage::PassSeconds(600);
    // More than 50 further trades show that the price has really been moving before the last
    // return is compared with it.
    ASSERT_TRUE(::Await([&] { return own.GetKey().GetTickCurrentIndex(tick::Trades) > trades + 50; }));
    Await();
    const CReturns::Line& line = Returns().GetLines()[0];
    // As a double, so that the division below is not one of whole numbers. The base is the close
    // of firstBar, the same one that the line was measured on.
    const double base = own.GetBars()[line.firstBar].GetClose();
    EXPECT_DOUBLE_EQ(line.values.back(), (own.GetKey().GetField(field::Price) - base) / base * 100);

    Do(cmd::NextSymbol);
    EXPECT_NE(own.GetKey().GetID(), "2330.TW");
    EXPECT_TRUE(own.GetKey().IsMyID(Pane().GetSymbolId()));
}

// The title has the price at this moment, and what it means for the range, even if that ended long ago.
TEST_F(Performance, TitleTellsThePriceOfToday)
{
    page_.Change<CEffectModeData>(Pane(), [](CEffectModeData& settings) {
        // Fixed dates, so that the end of the range and the present price are two different
        // things; only then can the test tell them apart.
        settings.rangeMode = CEffectModeData::BetweenDates;
        settings.startDate = 20260301;
        settings.endDate = 20260630;
    });
    Await();
    const auto& chart = dynamic_cast<const CEffectCompareWnd&>(*Pane().GetToolWindow());
    const CTAObj& own = Pane().GetComparison().GetSymbol(0);
    const int price = own.GetKey().GetField(field::Price);
    const double base = own.GetBars()[Returns().GetLines()[0].firstBar].GetClose();
    const auto& words = chart.GetEntries().at(0).words;
    ASSERT_EQ(words.size(), 3u);
    EXPECT_EQ(words[1].first, own.GetKey().GetPriceString(price));
    // The format writes a minus by itself but no plus, so a rise needs a format with the sign in
    // it.
    EXPECT_EQ(words[2].first, Format(price > base ? "(+%.2f%%)" : "(%.2f%%)", (price - base) / base * 100));
    page_.SavePicture("performance_past");
}

TEST_F(Performance, ALookAtAComparedSymbolDoesNotTakeItAway)
{
    const std::vector<CString> others = Pane().GetSettings().others;
    const auto place = std::ranges::find(others, "2317.TW") - others.begin() + 1;
    ASSERT_FALSE(Returns().GetLines()[place].values.empty());
    // The pane is sent to a symbol that it also compares. The line goes empty, but the settings
    // keep the entry, and so the line is back once the pane returns to its former symbol.
    SendMessage(Pane().GetSafeHwnd(), WM_SETSYMBOL("2317.TW"));
    Await();
    EXPECT_TRUE(Returns().GetLines()[place].values.empty()) << "it is not compared with itself";
    EXPECT_EQ(Pane().GetSettings().others, others);
    SendMessage(Pane().GetSafeHwnd(), WM_SETSYMBOL("2330.TW"));
    Await();
    EXPECT_FALSE(Returns().GetLines()[place].values.empty());

    CString told;
    // The box opens only from a posted message. Settle therefore has to run inside During, while
    // the answer to the box is waiting.
    input::During({[&] { told = input::AnswerBox(DialogResult::Ok); }}, [&] {
        page_.Change<CEffectModeData>(Pane(), [](CEffectModeData& settings) { settings.others[5] = "2317.TW"; });
        input::Settle();
    });
    EXPECT_EQ(told, CString(text::ComparedTwice));
    // The second 2317.TW was taken out before the settings were applied, which leaves the last
    // place as it was.
    EXPECT_EQ(Pane().GetSettings().others, others);

    const CListID before = *Pane().GetSettings().GetListID();
    // A list of this type is refused, and the pane must not have stored its ID on the way.
    EXPECT_FALSE(SendMessage(Pane().GetSafeHwnd(), WM_SETSYMBOLLIST(CListID(3, "1"))));
    EXPECT_EQ(*Pane().GetSettings().GetListID(), before);
}

// The row about its symbol answers as the charts do: the mark of an alert lists them.
TEST_F(Performance, TitleLeadsToTheAlertsOfItsSymbol)
{
    // The symbol is taken from the history of alerts, as only one with an alert has a mark in its
    // title.
    ASSERT_TRUE(::Await([] { return !GetIZelkSymbolAlertData()->GetHistory().empty(); }));
    const CString symbol = GetIZelkSymbolAlertData()->GetHistory().front()->Symbol;
    SendMessage(Pane().GetSafeHwnd(), WM_SETSYMBOL(symbol));
    Await();
    CPoint mark{0, 12};
    // Where the mark stands depends on the width of the name, so the row is searched from the
    // left, pixel by pixel, until the manager finds one. The click goes three pixels further, well
    // inside the mark.
    while (mark.x < Pane().GetClientRect().right && !GetIZelkSymbolAlertMgr()->HitTest(Pane().GetSafeHwnd(), mark))
        ++mark.x;
    input::Click(Pane(), mark + CPoint{3, 0});
    const IAlertInspector* const inspector = FindAlertInspector(Pane());
    EXPECT_EQ(inspector->GetSymbol(), symbol);
    page_.SavePicture("performance_alerts");
    Do(cmd::NextSymbol);
    // The step to another symbol has closed the inspector, which then has no symbol any more.
    EXPECT_EQ(inspector->GetSymbol(), "");
}

TEST_F(Performance, ComparesEachSymbolOnceAndSixAtMost)
{
    // Runs a command with a symbol in the input box and returns what a dialog said, or nothing if
    // none opened. Escape closes the dialog, without which the command would not return.
    const auto type = [&](CommandId command, const CString& symbol) {
        Pane().SetFocus(); // or the box would take it for more letters of the last one
        page_.GetFrame().GetSymbolInput().StartSymbolInputText(symbol);
        CString told;
        const auto read = [&] {
            // With the frame itself active no dialog is open, and a key pressed now would go to
            // the page.
            if (CWnd* const dialog = GetActiveWindow(); dialog != &page_.GetFrame()) {
                for (CWnd* const part : CMarketPage::ListWindows(*dialog))
                    told += part->GetWindowText();
                input::PressKey(VK_ESCAPE);
            }
        };
        input::During({read}, [&] { Pane().ExecuteCommand(command); });
        return told;
    };
    // A reference to the settings in use, so the lines below see each change without asking again.
    const std::vector<CString>& others = Pane().GetSettings().others;
    EXPECT_EQ(type(cmd::InsertSymbol, "2412.TW"), "");
    // The first three places are taken on this page, so the new symbol goes into the fourth.
    EXPECT_EQ(others[3], "2412.TW");
    EXPECT_GE(Find(type(cmd::InsertSymbol, "2412.TW"), CString(text::ComparedAlready)), 0);
    EXPECT_GE(Find(type(cmd::InsertSymbol, "2330.TW"), CString(text::ComparesWithItself)), 0);
    EXPECT_EQ(type(cmd::RemoveCompared, "2317.TW"), "");
    // The place is emptied and not closed up, so a second attempt finds nothing to remove.
    EXPECT_EQ(others[1], "");
    EXPECT_GE(Find(type(cmd::RemoveCompared, "2317.TW"), CString(text::NotCompared)), 0);
}

TEST_F(Performance, DeleteTakesAwayTheSymbolThatHeHasTypedAndElsewhereALetter)
{
    ASSERT_EQ(Pane().GetSettings().others[1], "2317.TW");
    // The letters go to the input box and take the focus there, yet Delete has to reach the pane
    // and remove the symbol just typed. Afterwards the focus is in the pane.
    input::Type("2317.TW");
    ASSERT_FALSE(Pane().HasFocus());
    input::PressKey(VK_DELETE);
    input::Settle();
    EXPECT_EQ(Pane().GetSettings().others[1], "");
    EXPECT_TRUE(Pane().HasFocus());

    // On a page without such a pane the same key edits the text: from the beginning of 2317 it
    // takes the 2 away.
    ASSERT_TRUE(page_.GetFrame().OpenLink("page://[Kyro.RCFILE]\\HOME"));
    input::Settle();
    input::Type("2317");
    input::PressKey(VK_HOME);
    input::PressKey(VK_DELETE);
    EXPECT_EQ(page_.GetFrame().GetSymbolInput().GetSymbolText(), "317");
}

TEST(EffectSettings, ComeBackFromAPageThatMayBeDamaged)
{
    CEffectModeData saved;
    saved.init = true;
    saved.SetSymbol("2330.TW", CModeData::Symbol::TakeAsIs);
    // The gaps are intended: an empty place has to come back as such, or the symbols would move to
    // other lines.
    saved.others = {"", "2317.TW", "", "", "", "TSE.TW"};
    saved.rangeMode = CEffectModeData::BetweenDates;
    saved.startDate = 20250301;
    saved.endDate = 20250930;
    saved.freqType = 4;
    saved.hidePrice = true;
    CAttrSet element(MakeXml("Mode"), CAttrSet::Use::Write);
    saved.Save(element, kPageVersion);
    CEffectModeData loaded;
    ASSERT_TRUE(loaded.Load(element, kPageVersion));
    EXPECT_EQ(loaded.GetSymbolID(), "2330.TW");
    EXPECT_EQ(loaded.others, saved.others);
    // The day passed in does not matter while the range lies between two dates.
    EXPECT_EQ(loaded.GetRange(20261224), (DateRange{20250301, 20250930}));
    EXPECT_EQ(loaded.freqType, 4);
    EXPECT_TRUE(loaded.hidePrice);

    CAttrSet damaged(ParseXml("<Mode FreqType='9' RangeMode='-1' RangeType='77' CycleTime='0' LineWidth='900' "
                              "OthersID='a,b,c,d,e,f,g,h' StartDate='20269999'/>"),
                     CAttrSet::Use::Read);
    // Loaded into the object that already holds good values, so leftovers would show: freqType has
    // to fall from 4 to 0.
    ASSERT_TRUE(loaded.Load(damaged, kPageVersion));
    // Eight entries were given, and only as many as there are places remain.
    EXPECT_EQ(loaded.others.size(), 6u);
    EXPECT_EQ(loaded.freqType, 0);
    // The mode and the type of the range are both out of bounds. What comes out is one month back
    // from the day passed in.
    EXPECT_EQ(loaded.GetRange(20261224), (DateRange{20261124, 20261224}));
    EXPECT_TRUE(IsValidDate(loaded.startDate));
    EXPECT_EQ(loaded.lineWidth, 1);
    // A cycle of 0 seconds would leave the timer that rotates the symbols without a pause, and 3
    // takes its place.
    EXPECT_EQ(loaded.cycleTime, 3);
}
