// The shipped page for what happens now, on the house market in the middle of a trading day.
#include "alerts/pane/DUDPaneWnd.h"

#include "RvProxy/Market.h"
#include "ZelkSymbolAlertData/SymbolAlertData.h"
#include "alerts/inspector/AlertInspectorPart.h"
#include "alerts/list/AlertListWnd.h"
#include "alerts/pane/NowCell.h"
#include "alerts/pane/NowColumns.h"
#include "alerts/trades/DUDMarqueeWnd.h"
#include "alerts/trades/DUDMatchGrid.h"
#include "clock/Clock.h"
#include "core/File.h"
#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "exchange/HouseFeed.h"
#include "exchange/Market.h"
#include "frame/MainFrame.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "pages/Doc.h"
#include "panes/ModePropertySheet.h"
#include "panes/PaneKinds.h"
#include "resources/commands/Alerts.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/dialogs/Panes.h"
#include "resources/texts/Panes.h"
#include "testing/FindWindow.h"
#include "testing/SettingsSheet.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "ui/DC.h"
#include "ui/Lists.h"

#include <gtest/gtest.h>

namespace
{
// 10:30 in the morning, as milliseconds of the day: 630 minutes of 60'000 each.
constexpr house::Time kMorning{.date = 20261224, .millisecond = (10 * 60 + 30) * 60'000};

// Starts the whole program on a market of its own, at a fixed time, and opens the page that the
// tests look at. The program is made from market_, which is declared before it and therefore
// outlives it.
class NowPage : public testing::Test
{
protected:
    NowPage()
    {
        house::SetClock(kMorning, 0);
        program_.emplace(house::MakeFeed(market_));
        Frame().SetWindowPlacement({.normal = {0, 0, 1400, 900}});
        program_->LogIn("2330.TW");
        EXPECT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\MONITOR"));
        Frame().SetForegroundWindow();
        EXPECT_TRUE(Await(house::HasToldAll));
    }
    ~NowPage() override
    {
        // The program ends first, so that it never runs on the clock that the next line puts back.
        program_.reset();
        house::ResetClock();
    }

    CMainFrame& Frame() const { return program_->GetFrame(); }
    template <class Window>
    Window& Find() const
    {
        // The first window of that class in the frame. If the page has none, at() throws and the
        // test fails here instead of reading past the end.
        return *FindWindows<Window>(Frame()).at(0);
    }
    // A view is a direct child of its pane. The cast to a reference throws if the parent is
    // anything else.
    DUDPaneWnd& PaneOf(const CWnd& view) const { return dynamic_cast<DUDPaneWnd&>(*view.GetParent()); }
    void PassMinutes(int minutes)
    {
        // Counts from kMorning and not from the present time: calling it twice with 3 leaves the
        // clock at 10:33. A test that moves on several times has to pass growing numbers.
        house::SetClock({.date = kMorning.date, .millisecond = kMorning.millisecond + minutes * 60'000}, 0);
    }

    house::Market market_;
    std::optional<CTestProgram> program_;
};
} // namespace

// Draws a fall and a rise of the same size at each width where the cell is too narrow for
// everything, and compares the pixels.
TEST(NowCell, AFallDiffersFromARiseWithoutAnyColor)
{
    const CFontRef font;
    const auto draw = [&](const char* text, Direction mark, int width) {
        CMemDC dc({width, 20});
        // Both are drawn in the same white, so a difference can come only from the sign or the
        // mark.
        DrawNowCell(dc, font, {0, 0, width, 20}, {.text = text, .look = {.ink = RGB(255, 255, 255)}, .mark = mark});
        std::vector<std::uint32_t> pixels;
        // Runs through the picture row by row: at a width of 40, place 45 is the point 5, 1.
        for (int place = 0; place < width * 20; ++place)
            pixels.push_back(dc.GetPixel({place % width, place / width}).value);
        return pixels;
    };
    // The narrowest width holds the bare number with its margins. The loop stops short of the
    // width that the whole cell asks for, so it covers just the cases where something must give
    // way.
    const int least = font.GetTextExtent("1.50").cx + 2 * kNowCellMargin;
    for (int width = least; width < MeasureNowCell(font, "-1.50", true); ++width)
        EXPECT_NE(draw("-1.50", Direction::Down, width), draw("1.50", Direction::Up, width)) << width;
}

TEST_F(NowPage, ShowsAlertsAndTradesAsTheyCome)
{
    const CAlertListWnd& alerts = Find<CAlertListWnd>();
    const DUDMatchGrid& trades = Find<DUDMatchGrid>();
    EXPECT_TRUE(Await([&] { return !alerts.GetGrid().GetRows().empty() && trades.GetRing().GetNewest() >= 0; }));
    EXPECT_TRUE(Await([&] { return trades.GetSymbols().size() > 20; }));
    EXPECT_TRUE(std::ranges::is_sorted(trades.GetRing().GetRows(), {}, &CTradeRow::moment));
    const auto alertsBefore = alerts.GetGrid().GetRows().size();
    // A copy, because the ring goes on changing while the clock moves, and the comparison below
    // needs the old trade.
    const CTradeRow newest = *trades.GetRing().GetRow(trades.GetRing().GetNewest());
    PassMinutes(3);
    EXPECT_TRUE(Await(house::HasToldAll));
    EXPECT_TRUE(Await([&] { return alerts.GetGrid().GetRows().size() > alertsBefore; }));
    EXPECT_TRUE(Await([&] { return !(trades.GetRing().GetRow(trades.GetRing().GetNewest())->trade == newest.trade); }));
    const CMarqueeWnd::Items& passing = Find<DUDMarqueeWnd>().GetItems();
    // Asserted, since the next line takes the front item.
    ASSERT_TRUE(Await([&passing] { return !passing.empty(); }));
    EXPECT_FALSE(dynamic_cast<const CTradeMarqueeItem&>(*passing.front()).GetSymbol().empty()) << "there are trades";
    input::SavePicture(Frame(), "now-page");

    const SymbolAlert top = alerts.GetGrid().GetRows().front();
    EXPECT_FALSE(top->SensorName.empty());
    // Here a time is written as digits, 103000 for 10:30:00, unlike the time of a trade, which
    // counts seconds. The alert at the top cannot be older than the clock of the fixture.
    EXPECT_GE(top->TriggerTime, 103000);
}

TEST_F(NowPage, TradesStandInTheirOrderHoweverLateTheyCome)
{
    const CTradeRowRing& ring = Find<DUDMatchGrid>().GetRing();
    ASSERT_TRUE(Await([&] { return Find<DUDMatchGrid>().GetSymbols().size() > 20; }));
    EXPECT_TRUE(Await(house::HasToldAll));
    // Returns a copy, and needs a ring that is not empty; the wait for more than 20 symbols above
    // sees to that.
    const auto getNewest = [&ring] { return *ring.GetRow(ring.GetNewest()); };
    const auto isSorted = [&ring] { return std::ranges::is_sorted(ring.GetRows(), {}, &CTradeRow::moment); };

    const std::vector<CString> symbols = Find<DUDMatchGrid>().GetSymbols();
    const int now = getNewest().trade.time;
    const auto buy = [&](std::size_t symbol, int time) {
        AlertTrade trade = *RvGetLastTrade(symbols[symbol]);
        trade.time = time;
        // The total is raised in the local copy too, so the row awaited below is made from the
        // same numbers as the quote that was sent.
        CMarket::Get().OnQuote(trade.symbol, {{field::Time, time}, {field::TotalVolume, ++trade.totalVolume}});
        EXPECT_TRUE(Await([&] { return ring.Has(CTradeRowMaker().Make(trade)); })) << time - now;
    };
    buy(0, now + 9);
    const int place = ring.GetNewest();
    // Against the first trade at 9 seconds, three come too late with 7, 8 and 4, and two share its
    // time. Symbols 5 and 4 are swapped on purpose, so that the order of arrival differs from the
    // order of the list.
    for (const auto& [symbol, later] : {std::pair(1, 7), {2, 8}, {3, 4}, {5, 9}, {4, 9}})
        buy(static_cast<std::size_t>(symbol), now + later);
    EXPECT_TRUE(isSorted());
    // Among equal times the one that came last is the newest, and that was symbol 4.
    EXPECT_EQ(getNewest().trade.symbol, symbols[4]);
    // The ring wraps around, so the distance is taken modulo its capacity: from place 98 to place
    // 3 of 100 it is 5. All five trades moved the newest place on, also those that were sorted in
    // before it.
    EXPECT_EQ((ring.GetNewest() - place + ring.GetCapacity()) % ring.GetCapacity(), 5);

    house::SetClock(house::Now(), 60);
    const CTime later(getNewest().moment.GetTime() + 120);
    // The wait also ends at the first disorder, so that the check below sees it before later
    // trades could hide it.
    EXPECT_TRUE(Await([&] { return !isSorted() || getNewest().moment > later; }));
    EXPECT_TRUE(isSorted());
}

// Futures have traded at night, so their totals do not begin at 0.
TEST_F(NowPage, TradesOfADayThatIsToldAnewFollowNoneOfItsEnd)
{
    DUDPaneWnd& pane = PaneOf(Find<DUDMatchGrid>());
    DUDModeData settings = pane.GetTSModeData();
    // Lists two groups in place of the page's own, before the clock is moved.
    settings.listID = CListID(kListGroup, "G01010,G11010010");
    pane.ApplyModeSetting(settings);
    // First 13:30, then back to 9:30 of the same day. The second round succeeds only if no trade
    // of 13:30 still stands as the newest.
    for (const int hour : {13, 9}) {
        house::SetClock({.date = kMorning.date, .millisecond = (hour * 60 + 30) * 60'000}, 0);
        EXPECT_TRUE(Await([this, hour] {
            const CTradeRowRing& ring = Find<DUDMatchGrid>().GetRing();
            // Null while the ring is empty, which it may be for a moment after each change.
            const CTradeRow* const newest = ring.GetRow(ring.GetNewest());
            // The time counts seconds: 13:30 is 48600, and divided by 3600 that gives 13.
            return newest && newest->trade.time / 3600 == hour;
        })) << hour;
    }
}

// Another window has shown the stocks all the time, so their quotes do not come anew.
TEST_F(NowPage, AListThatWasHiddenHasTheTradesOfThatTimeAndNoneOfTheDayBefore)
{
    const DUDMatchGrid& trades = Find<DUDMatchGrid>();
    const auto getSymbols = [&trades] { return trades.GetSymbols(); };
    ASSERT_TRUE(Await([&] { return getSymbols().size() > 20; }));
    AlertTrade last = *RvGetLastTrade(getSymbols().front());
    const CString untraded = getSymbols().back();
    const std::vector<SymbolPtr> shown = {CMarket::Get().Find(last.symbol), CMarket::Get().Find(untraded)};
    // Keeps both stocks wanted while the pane is hidden, in the place of that other window.
    // Release at the end is its counterpart.
    CMarket::Get().Want(shown);
    PaneOf(trades).OnViewShown(false);
    // A trade one minute later that arrives while the list is hidden. The local copy is kept equal
    // to the quote, so that the ring can be asked for it.
    last.time += 60;
    CMarket::Get().OnQuote(last.symbol, {{field::Time, last.time}, {field::TotalVolume, ++last.totalVolume}});
    // With a total of 0 the stock has not traded, so it must be missing once the list is back.
    CMarket::Get().OnQuote(untraded, {{field::TotalVolume, 0}});
    PaneOf(trades).OnViewShown(true);
    // Checked without waiting: showing the list must itself fetch what was missed.
    EXPECT_TRUE(trades.GetRing().Has(CTradeRowMaker().Make(last)));
    EXPECT_EQ(std::ranges::count(getSymbols(), untraded), 0);

    constexpr int kNextDay = 20261225;
    PaneOf(trades).OnViewShown(false);
    CMarket::Get().OnTradingDay(CMarket::Get().GetFacts(last.symbol)->exchange, kNextDay);
    // On the new day the total is one higher than the last of the old day, so a growing total
    // cannot serve as proof that the day is the same.
    CMarket::Get().OnQuote(last.symbol, {{field::Time, last.time}, {field::TotalVolume, ++last.totalVolume}});
    PaneOf(trades).OnViewShown(true);
    // Only this symbol was given a quote of the new day, so rows of other symbols do not count
    // here.
    EXPECT_TRUE(std::ranges::none_of(trades.GetRing().GetRows(), [&last](const CTradeRow& row) {
        return row.trade.symbol == last.symbol && row.tradingDate != kNextDay;
    })) << "also where more is traded than on the day before";
    CMarket::Get().Release(shown);
}

TEST_F(NowPage, ATickerThatIsShownLaterBeginsWithTheTrades)
{
    DUDPaneWnd& pane = PaneOf(Find<DUDMarqueeWnd>());
    ASSERT_TRUE(Await([this] { return !Find<DUDMarqueeWnd>().GetSymbols().empty(); }));
    const std::vector<SymbolPtr> shown = {CMarket::Get().Find(Find<DUDMarqueeWnd>().GetSymbols().front())};
    CMarket::Get().Want(shown);
    pane.OnViewShown(false);
    // Hands over a copy, because GetTSModeData refers to the pane's own settings. The ticker is
    // then asked for its items anew, while the pane is still hidden.
    pane.ApplyModeSetting(DUDModeData(pane.GetTSModeData()));
    const CMarqueeWnd::Items& passing = Find<DUDMarqueeWnd>().GetItems();
    const auto getFirst = [&passing] { return dynamic_cast<const CTradeMarqueeItem&>(*passing.front()).GetSymbol(); };
    // An item without a symbol is the notice that nothing has traded. Waiting for it makes sure
    // that the ticker really started without trades.
    ASSERT_TRUE(Await([&] { return !passing.empty() && getFirst().empty(); })) << "it says that there are none";
    pane.OnViewShown(true);
    // Just after it is shown the ticker may be empty or begin with a trade, but the notice must be
    // gone.
    EXPECT_TRUE(passing.empty() || !getFirst().empty());
    CMarket::Get().Release(shown);
}

// Makes the table low and then high again with smaller letters, and checks that the columns are
// wide enough for each trade in the ring.
TEST_F(NowPage, TradesThatALargerTableShowsAgainHaveRoomForTheirValues)
{
    const CTradeRowRing& ring = Find<DUDMatchGrid>().GetRing();
    DUDPaneWnd& pane = PaneOf(Find<DUDMatchGrid>());
    ASSERT_TRUE(Await([&ring] { return ring.GetRows().size() > 20; }));
    EXPECT_TRUE(Await(house::HasToldAll));
    // A low window leaves the ring fewer places, so that growing later brings trades into the
    // table again.
    Frame().SetWindowPlacement({.normal = {0, 0, 1400, 300}});
    input::Settle();
    const int places = ring.GetCapacity();
    pane.ExecuteCommand(cmd::SmallerFont);
    Frame().SetWindowPlacement({.normal = {0, 0, 1400, 900}});
    input::Settle();
    // Makes sure that the ring has really grown; otherwise the widths below would prove nothing.
    EXPECT_GT(ring.GetCapacity(), places);
    const CTradeListColumnWnd& table = *FindWindows<CTradeListColumnWnd>(pane).front();
    for (const CTradeRow& row : ring.GetRows())
        for (int column = 0; column < table.GetColumnCount(); ++column)
            EXPECT_LE(table.MeasureCell(row, column), table.GetColumn(column).width) << row.trade.symbol;
}

TEST_F(NowPage, AStockThatIsBackInTheMarketIsBackAmongTheTrades)
{
    const auto getSymbols = [this] { return Find<DUDMatchGrid>().GetSymbols(); };
    ASSERT_TRUE(Await([&] { return !getSymbols().empty(); }));
    // Holds the facts of the stock itself, so that they can be given back to the market after the
    // stock was removed from it.
    const std::shared_ptr<const FeedSymbol> stock = CMarket::Get().GetFacts(getSymbols().front());
    // Asks for the symbols on each call, since the list changes between the two waits.
    const auto isThere = [&] { return std::ranges::count(getSymbols(), stock->id) > 0; };
    CMarket::Get().OnSymbolRemoved(stock->id);
    EXPECT_TRUE(Await([&] { return !isThere(); }));
    CMarket::Get().OnSymbol(*stock);
    EXPECT_TRUE(Await(isThere));
}

// Walks through one customer's work with the list: sorting, the inspector of a symbol, and the
// filter. The steps build on each other, so their order matters.
TEST_F(NowPage, SortsFiltersAndExplainsItsAlerts)
{
    CAlertListWnd& alerts = Find<CAlertListWnd>();
    const CAlertGrid& grid = alerts.GetGrid();
    ASSERT_TRUE(Await([&] { return grid.GetRows().size() > 10; }));
    const int price = grid.FindColumn(field::Price);
    const auto clickHeader = [&] {
        const CRect title = grid.GetHeaderCellRect(price);
        input::Click(grid, {(title.left + title.right) / 2, (title.top + title.bottom) / 2});
        input::Settle();
    };
    // The inspector's marks exist only in the order by symbol, so this order is set before the
    // clicks on the header and on a mark.
    alerts.GetDlgItem(CAlertTitleWnd::kId.value)->ExecuteCommand(cmd::SortAlertsBySymbol);
    input::Settle();
    const auto isSorted = [&](auto order) {
        return std::ranges::is_sorted(grid.GetRows(), order, [](const SymbolAlert& item) { return item->Price; });
    };
    // The first click on a title sorts downwards and the second one upwards.
    clickHeader();
    EXPECT_TRUE(isSorted(std::ranges::greater()));
    clickHeader();
    EXPECT_TRUE(isSorted(std::ranges::less()));
    input::SavePicture(alerts, "alerts-by-symbol");

    // A click on the mark beside a name lists the symbol's alerts.
    const CString symbol = grid.GetRows().front()->Symbol;
    const CRect name = grid.GetCellRect(0, grid.FindColumn(field::Name));
    // The mark stands at the right end of the name. Half a row's height from the edge meets it: in
    // a cell that ends at 200 and is 20 high, x is 190.
    const CPoint mark{name.right - name.Height() / 2, (name.top + name.bottom) / 2};
    input::Click(grid, mark);
    auto* const inspector = dynamic_cast<CAlertInspectBar*>(FindAlertInspector(alerts));
    ASSERT_TRUE(inspector);
    EXPECT_EQ(inspector->GetSymbol(), symbol);
    // The inspector lists as many alerts as the store knows for the symbol, however many of them
    // the grid shows.
    EXPECT_EQ(std::ssize(inspector->GetRows()), GetIZelkSymbolAlertData()->GetCount(symbol));
    input::SavePicture(*inspector, "alert-inspector");
    input::Click(Find<DUDMatchGrid>(), {50, 50});
    input::Settle();
    EXPECT_FALSE(inspector->IsWindowVisible()) << "he works with another pane";

    // Gives the order and then asks whether there is a mark at the same point as before.
    const auto order = [&](CommandId by) {
        alerts.GetDlgItem(CAlertTitleWnd::kId.value)->ExecuteCommand(by);
        input::Settle();
        return GetIZelkSymbolAlertMgr()->HitTest(grid.GetSafeHwnd(), mark) != nullptr;
    };
    EXPECT_FALSE(order(cmd::SortAlertsByTime)) << "there are no marks, so nobody can click on one";
    EXPECT_TRUE(order(cmd::SortAlertsBySymbol));

    const CRect code = grid.GetCellRect(0, grid.FindColumn(field::ID));
    // A double click on the code in the first row sets the filter to its symbol. Used twice: once
    // now, and again after the box was emptied.
    const auto countAfterChoice = [&] {
        input::DoubleClick(grid, {code.left + 8, (code.top + code.bottom) / 2});
        input::Settle();
        return grid.GetRows().size();
    };
    EXPECT_EQ(countAfterChoice(), 1u) << "he wants to see this symbol alone";
    EXPECT_EQ(PaneOf(alerts).GetTSModeData().filterText, symbol);
    CWnd& title = *alerts.GetDlgItem(CAlertTitleWnd::kId.value);
    // Makes the list only 260 wide but leaves the title its height, to see that the filter does
    // not give way for lack of room.
    alerts.Move({0, 0, 260, alerts.GetClientRect().bottom}, title.GetClientRect().bottom);
    CWnd& filter = *title.GetDlgItem(CAlertFilterBar::kId.value);
    EXPECT_TRUE(filter.IsWindowVisible()) << "he must be able to end it";
    input::SavePicture(alerts, "alerts-filtered-narrow");
    input::Click(filter, {filter.GetClientRect().right - 60, 8});
    // Empties the box by keys. The filter stays in view as long as the customer is still in it.
    input::PressKey('A', {.control = true});
    input::PressKey(VK_DELETE);
    EXPECT_TRUE(filter.IsWindowVisible()) << "he types another one";
    // A click into the grid ends the typing, and with an empty box the filter goes too.
    input::Click(grid, {8, grid.GetClientRect().bottom - 8});
    EXPECT_FALSE(filter.IsWindowVisible()) << "what he types now is no filter";
    // Filters once more, so that hiding the title below has something to undo.
    EXPECT_EQ(countAfterChoice(), 1u);
    PaneOf(alerts).ExecuteCommand(cmd::ShowPaneTitle);
    EXPECT_GT(grid.GetRows().size(), 1u) << "without its box nothing says that alerts are left out";
}

// By keys alone.
TEST_F(NowPage, LargeLettersLeaveNoNumberOutOfReach)
{
    constexpr int kLargest = 32;
    PassMinutes(20);
    ASSERT_TRUE(Await([this] { return Find<CAlertListWnd>().GetGrid().GetRows().size() > 20; }));
    EXPECT_TRUE(Await(house::HasToldAll));
    // Both kinds of table go through the same steps with the largest letters, first the alerts and
    // then the trades.
    for (DUDPaneWnd* const pane : {&PaneOf(Find<CAlertListWnd>()), &PaneOf(Find<DUDMatchGrid>())}) {
        DUDModeData settings = pane->GetTSModeData();
        settings.fontSize = kLargest;
        pane->ApplyModeSetting(settings);
        EXPECT_TRUE(Await(house::HasToldAll));
        pane->ActivateFrame();
        pane->SetFocus();
        const CListGridWnd& grid = *FindWindows<CListGridWnd>(*pane).front();
        std::set<int> whole;
        // One press of Ctrl and Right for each column is enough to reach the last one. At each
        // stop the columns are noted that are not cut.
        for (int page = 0; page < grid.GetColumnCount(); ++page) {
            // A title narrower than its column means that the column is cut or out of view, so it
            // does not count as seen.
            for (int column = 0; column < grid.GetColumnCount(); ++column)
                if (grid.GetHeaderCellRect(column).Width() == grid.GetColumn(column).width) whole.insert(column);
            EXPECT_FALSE(grid.GetHeaderCellRect(0).IsEmpty()) << "whose row it is";
            if (page == 1) input::SavePicture(*pane, "now-large");
            input::PressKey(VK_RIGHT, {.control = true});
        }
        for (int column = 0; column < grid.GetColumnCount(); ++column)
            EXPECT_TRUE(whole.contains(column) || !grid.GetColumn(column).isNumber) << column;
    }
    const CAlertGrid& alerts = Find<CAlertListWnd>().GetGrid();
    PaneOf(Find<CAlertListWnd>()).ActivateFrame();
    // Each key with whether it moves the rows on. The order matters: Page Down leaves the top, so
    // that Up has a row to go back to, and Home follows End to return to 0.
    for (const auto& [key, isDown] : {std::pair(VK_NEXT, true), {VK_UP, false}, {VK_END, true}, {VK_HOME, false}}) {
        const int top = alerts.GetTopRow();
        input::PressKey(key);
        EXPECT_EQ(alerts.GetTopRow() > top, isDown) << key;
    }
    EXPECT_EQ(alerts.GetTopRow(), 0);
}

TEST_F(NowPage, PageKeepsThatAColumnFitsItsContentAgain)
{
    CAlertListWnd& alerts = Find<CAlertListWnd>();
    // Refers to the pane's own settings, so the value set below is what the command finds, and its
    // effect shows in the same place.
    std::vector<int>& widths = PaneOf(alerts).GetTSModeData().columnWidth;
    CkyDoc& page = *Frame().GetActiveChildDocument();
    ASSERT_EQ(page.GetModifiedLevel(), ModifiedLevel::None);
    // Stands for a width that the customer has set. The command must turn it into 0, and the page
    // must count as changed so that this is kept.
    widths.front() = 200;
    alerts.ExecuteCommand(cmd::FitColumns);
    EXPECT_EQ(widths.front(), 0);
    EXPECT_NE(page.GetModifiedLevel(), ModifiedLevel::None);
}

TEST_F(NowPage, ListOfAlertsCatchesUpAfterAMenuAndAfterItWasHidden)
{
    CAlertListWnd& alerts = Find<CAlertListWnd>();
    const auto count = [&alerts] { return alerts.GetGrid().GetRows().size(); };
    const auto come = [this](int minutes) {
        // Remembers how many alerts there are and waits for more, so that an unchanged list means
        // that it held still and not that nothing came.
        const auto known = GetIZelkSymbolAlertData()->GetHistory().size();
        PassMinutes(minutes);
        return Await([known] { return GetIZelkSymbolAlertData()->GetHistory().size() > known; }) &&
               Await(house::HasToldAll);
    };
    ASSERT_TRUE(Await([&] { return count() > 0; }));
    auto before = count();
    // What an open menu does, without opening one.
    alerts.SetFrozen(true);
    EXPECT_TRUE(come(3));
    EXPECT_EQ(count(), before) << "nothing moves under an open menu";
    alerts.SetFrozen(false);
    // No waiting here: the end of the freeze must itself bring the missed alerts.
    EXPECT_GT(count(), before);

    before = count();
    alerts.SetActive(false);
    EXPECT_TRUE(come(6));
    // New settings for a hidden list must not fill it; that is left to the moment when it is
    // shown.
    alerts.Setup();
    EXPECT_EQ(count(), before);
    alerts.SetActive(true);
    // As after the freeze, being shown is enough to catch up at once.
    EXPECT_GT(count(), before);

    before = count();
    EXPECT_TRUE(come(9));
    EXPECT_TRUE(Await([&] { return count() > before; })) << "and goes on by itself";
}

TEST_F(NowPage, VolumeOfAnIndexHasTheColorOfItsLastMove)
{
    const CColorSet& colors = PaneOf(Find<DUDMatchGrid>()).GetColorSet();
    const auto getColor = [&colors](int before, int price) {
        // The side is the same in all three cases, so only the price before can decide the color.
        const AlertTrade trade{.symbol = "TSE.TW", .price = price, .priceBefore = before, .side = '0'};
        return CTradeRowMaker().Make(trade).GetLook(colors, field::Volume).ink;
    };
    EXPECT_EQ(getColor(2300000, 2300100), colors.GetColor(color::Rise));
    EXPECT_EQ(getColor(2300100, 2300000), colors.GetColor(color::Fall));
    // Without a price before there is no direction, and the plain color of text remains.
    EXPECT_EQ(getColor(kNoInt, 2300000), colors.GetColor(color::Text));
}

// Changes the list, the kind of view and the columns while trades arrive, and then leaves the
// page. Much of it is checked only by coming through to the end.
TEST_F(NowPage, ListChangesAndPaneClosesWhileTradesComeIn)
{
    DUDPaneWnd& pane = PaneOf(Find<DUDMatchGrid>());
    for (int round = 0; round < 12; ++round) {
        PassMinutes(round + 1);
        DUDModeData settings = pane.GetTSModeData();
        // Columns go from 1 to 5 and begin again. The ticker has rounds 0, 3, 6 and 9, so the last
        // round, 11, leaves a table, which the search for the grid below needs.
        settings.column = round % 5 + 1;
        settings.type = round % 3 == 0 ? DUDModeData::kTicker : DUDModeData::kTable;
        // The list changes in each round, so trades of the former one may still be on their way
        // when the next is set.
        settings.listID = round % 2 == 0 ? CListID(kListGroup, "G00010,G10010028") : CListID(kListUser, "ZELKSYSLIST1");
        pane.ApplyModeSetting(settings);
        input::Settle();
    }
    PassMinutes(15);
    EXPECT_TRUE(Await([this] { return Find<DUDMatchGrid>().GetRing().GetNewest() > 10; }));
    input::Settle();
    input::SavePicture(pane, "now-trades");
    EXPECT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\HOME"));
    // The page is left by now, and trades still come in for a while.
    PassMinutes(20);
    input::Settle();
}

TEST(NowColumns, FixedOnesComeFirst)
{
    DUDModeData settings;
    settings.uiType = DUDModeData::kTrades;
    using namespace field;
    // Two fixed columns, then the nine that the settings list by default.
    EXPECT_EQ(
        GetColumnFields(settings),
        (std::vector<int>{ID, Name, Time, Price, Change, ChangeRatio, Volume, TotalVolume, BestBid, BestAsk, 112}));
    settings.showSymbolIDField = false;
    settings.nameField = 1;
    // With one fixed column before them: 10 is the remark and is left out, x reads as 0 and gives
    // the ID, -1 belongs to alerts and has no place among trades, and 3 is the price.
    settings.checkField = {"10", "x", "-1", "3"};
    EXPECT_EQ(GetColumnFieldID(settings, 0), ShortName);
    EXPECT_EQ(GetColumnFields(settings), (std::vector<int>{ShortName, ID, Price}));
    // One fixed column and four listed ones take the positions 0 to 4, so 9 lies beyond them.
    EXPECT_EQ(GetColumnFieldIndex(settings, 9), kNoInt);
}

// Without a store of strategies there are no signals of them.
TEST_F(NowPage, ItsSettingsOfferTheSourcesThatAreThereAndKeepTheOthers)
{
    constexpr const char* kStore = "StrategyStoreURL.xml";
    // A store with nothing in it, so that the settings have only the ordinary alerts to offer.
    ASSERT_TRUE(ReplaceFile(kStore, "<Result/>"));
    const DUDModeData& settings = PaneOf(Find<CAlertListWnd>()).GetTSModeData();
    const std::unique_ptr<CModePropertySheet> sheet = MakeSettingsSheet(pane::Deals);
    const auto look = [&] {
        constexpr int kColumnsPage = 1;
        OpenSettingsPage(*sheet, kColumnsPage);
        // The last list of check boxes on the page is the one with the sources.
        const CCheckListBox& sources = *FindWindows<CCheckListBox>(*sheet).back();
        EXPECT_EQ(sources.GetCount(), 1);
        EXPECT_EQ(sources.GetText(0), CString(text::OrdinaryAlerts));
        input::SavePicture(*sheet, "now-settings");
    };
    const auto accept = [&] { sheet->GetDlgItem(dialog::PaneSettings::Ok)->Click(); };
    std::unique_ptr<CModeData> changed;
    // Edit returns only when the sheet is closed, so the two steps run while it is open: first the
    // look, then Ok.
    input::During({look, accept}, [&] { changed = sheet->Edit(Frame(), settings); });
    // Deleted before the assertion, so that a failure does not leave the file to the tests that
    // follow.
    EXPECT_TRUE(DeleteFile(kStore));
    ASSERT_TRUE(changed);
    // One source was offered, yet both come back: what the sheet cannot show keeps its setting.
    EXPECT_EQ(static_cast<const DUDModeData&>(*changed).triggerSource, (std::vector{0, 1}));
}

TEST(NowSettings, SurviveAPage)
{
    const auto load = [](const char* element) {
        DUDModeData settings;
        CAttrSet attributes(ParseXml(element), CAttrSet::Use::Read);
        EXPECT_TRUE(settings.Load(attributes, kPageVersion));
        return settings;
    };
    // Without any attributes the defaults must hold, with both sources chosen.
    const DUDModeData bare = load("<Mode/>");
    EXPECT_EQ(bare.GetSpeed(), 4);
    EXPECT_EQ(bare.checkField.size(), 9u);
    EXPECT_EQ(bare.alertCheckField.size(), 18u);
    EXPECT_EQ(bare.triggerSource, (std::vector{0, 1}));
    // Odd input on purpose: the negative entry and the empty one after the last comma are dropped
    // from the fields, and a width below 0 becomes 0.
    const DUDModeData stored = load("<Mode SelectField='5,-2,7,' TriggerSource='1' MarqueeData='9' ColumnWidth='-5'/>");
    EXPECT_EQ(stored.selectField, (std::vector<CString>{"5", "7"}));
    EXPECT_EQ(stored.triggerSource, std::vector{1});
    // One width was stored, but the list is filled up to the full number of columns, so that each
    // column finds its entry.
    EXPECT_EQ(std::ssize(stored.columnWidth), DUDModeData::kMostColumns);
    EXPECT_EQ(stored.columnWidth.front(), 0);

    CXmlNode saved = MakeXml("Mode");
    CAttrSet attributes(saved, CAttrSet::Use::Write);
    stored.Save(attributes, kPageVersion);
    // The source that was read is written back in the same form.
    EXPECT_EQ(saved.GetAttribute("TriggerSource"), "1");
}
