// The chain on the house market, as a customer sees and uses it.
#include "RvProxy/Market.h"
#include "clock/Clock.h"
#include "draw/ColorSet.h"
#include "exchange/HouseFeed.h"
#include "exchange/Market.h"
#include "frame/MainFrame.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/CollectOrders.h"
#include "kyTrade/TradeMessages.h"
#include "market/options/OptionOrders.h"
#include "market/options/OptionPaneWnd.h"
#include "panes/QuickOrder.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Options.h"
#include "resources/commands/Panes.h"
#include "testing/FindWindow.h"
#include "testing/Steps.h"
#include "testing/TestPage.h"
#include "testing/TestProgram.h"

#include <gtest/gtest.h>

namespace
{
// 24 December 2026 at half past ten: 10 * 60 + 30 makes 630 minutes, or 37'800'000 milliseconds.
// The groups and the active month that the tests expect hang on this date.
constexpr house::Time kMorning{.date = 20261224, .millisecond = (10 * 60 + 30) * 60'000};

// Takes the orders that begin on it.
class COrderPage : public CTestPage
{
public:
    // Tests that shrink the page bring it back to this same size by hand, so the two must agree.
    COrderPage() : CTestPage({1100, 600})
    {
        On(WM_QUICKORDER, &COrderPage::OnOffer);
        On(WM_ORDERWISH, &COrderPage::OnWish);
        On(WM_COLLECTORDERS, &COrderPage::OnCollect);
    }

    std::vector<QuoteOffer> offers;
    std::vector<COrder> orders;
    OrderArray collected;

private:
    // Other uses are answered as well but not kept, so the size of offers counts the fills alone.
    bool OnOffer(const QuoteOffer& offer)
    {
        if (offer.use == QuickOrder::Fill) offers.push_back(offer);
        return true;
    }
    bool OnWish(OrderWish, COrder order)
    {
        orders.push_back(std::move(order));
        return true;
    }
    // Replaces what came before, while offers and orders grow for as long as the page lives.
    bool OnCollect(const OrderArray& together)
    {
        collected = together;
        return true;
    }
};

// Each test has a market, a program that is logged in and a fixed clock of its own. Open() puts
// one option pane on a fresh page and waits for its quotes; after that the tests press, turn and
// drag as a customer does and look at what the pane shows and what the page was handed.
class OptionPane : public testing::Test
{
protected:
    OptionPane()
    {
        // Before the program begins, so that it starts on the fixed morning and not on the day of
        // the run.
        house::SetClock(kMorning, 0);
        program_.emplace(house::MakeFeed(market_));
        program_->LogIn("TXO00.TF");
    }
    ~OptionPane() override
    {
        // Left to themselves the members would go only after this body, with the clock already
        // reset. So the page goes first, then the program that it lives in, and the clock last.
        page_.reset();
        program_.reset();
        house::ResetClock();
    }

    // The attributes are added to those of the element, so a test must not name SymbolID or
    // CycleMode once more. A second call ends the page of the first: references to the earlier
    // pane and its grids are void from then on, and what a test still needs from them it must copy
    // before.
    COptionPaneWnd& Open(const CString& attributes = {})
    {
        // Also empties offers, orders and collected, which lets a test that opens several panes
        // count from zero each time.
        page_.emplace();
        auto tab = std::make_unique<CPaneDescriptor>();
        tab->mode = pane::Option;
        CAttrSet element(ParseXml("<Mode SymbolID='TXO00.TF' CycleMode='0' " + attributes + "/>"), CAttrSet::Use::Read);
        EXPECT_TRUE(tab->NeedModeData(pane::Option)->Load(element, kPageVersion));
        tab->GetCurrentModeData()->ApplyDefaultFonts();
        pane_ = dynamic_cast<COptionPaneWnd*>(page_->AddPlace(std::move(tab)).GetCurrentPaneWnd());
        // Nothing has been awaited since the pane was placed, so what a test does here comes
        // before the wait for prices.
        if (onPlaced_) onPlaced_();
        // EXPECT and not ASSERT, since a fatal assertion can leave only a function that returns
        // nothing.
        EXPECT_TRUE(Await([this] { return HasPrices(); }) && Await(house::HasToldAll));
        return *pane_;
    }
    bool HasPrices() const
    {
        // By month the pane must also have found the row at the money, which is negative until
        // then. By strike there is no such row to wait for.
        const bool knowsMoney = pane_->GetOptionModeData().IsByStrike() || pane_->GetAtTheMoneyRow() >= 0;
        return knowsMoney && pane_->GetTable().HasAllQuotes();
    }
    // The first line from the middle on whose cell has a price.
    int FindPrice(const COptionGridWnd& grid, int column) const
    {
        int line = (pane_->GetRowView().GetEnd() - pane_->GetRowView().GetTop()) / 2;
        while (grid.GetCellText(line, column) == kNoText)
            ++line;
        return line;
    }
    void AwaitRedraw() const // at the latest with the next second
    {
        // Two waits, because the second alone would succeed at once if the change had not yet made
        // a redraw due.
        EXPECT_TRUE(Await([this] { return pane_->IsRedrawDue(); }) && Await([this] { return !pane_->IsRedrawDue(); }));
    }
    static CPoint MiddleOf(const CRect& rect) { return rect.CenterPoint(); }
    void ClickHeader(const COptionGridWnd& grid, int column)
    {
        input::Click(grid, MiddleOf(grid.GetHeaderCellRect(column)));
        input::Settle();
    }

    // Stands before the program, whose feed is made from it, and so outlives it.
    house::Market market_;
    std::optional<CTestProgram> program_;
    std::optional<COrderPage> page_;
    COptionPaneWnd* pane_ = nullptr;
    // Stays set for each later Open() of the same test.
    std::function<void()> onPlaced_; // before he sees the pane
};
} // namespace

TEST_F(OptionPane, OpensAtTheMoneyAmongMonthsAndWeeks)
{
    const COptionPaneWnd& pane = Open();
    const CRowView& view = pane.GetRowView();
    // Half a page below the top: with the top at 10 and 20 lines to a page it is row 20.
    const int middle = view.GetTop() + view.GetPage() / 2;
    CStockKey index;
    index.SetupCopy("TXO00.TF");
    const double price = CalcFieldValue(index, field::Price).number;
    EXPECT_NEAR(ToDouble(pane.GetRows()[middle].strike), price, 100);

    std::vector<CString> months;
    for (const OptionGroup& group : pane.GetChain().GetMonths())
        months.push_back(group.name);
    // The weeks stand among the months, yet the pane opens on the first full month and not on the
    // first group of the list.
    EXPECT_EQ(Join(months, " "), "2026/1230W5 2027/0106W1 2027/01 2027/02 2027/03");
    // A 1 stands before a month here; the test that opens the chain by strike writes a 2 before
    // the strike.
    EXPECT_EQ(pane.GetOptionModeData().activeItem, "1,2027/01");
}

// Bars that other pages hide come back just behind the page.
TEST_F(OptionPane, OpensAtTheMoneyForTheHeightInWhichItIsSeen)
{
    // Kept as a number, since the next Open() replaces this pane.
    const int usual = Open().GetRowView().GetPage();
    // The page shrinks from 600 to 250 between placing and pricing, so the pane must centre itself
    // by the height it has when the prices come.
    onPlaced_ = [this] { page_->MoveWindow({0, 0, 1100, 250}); };
    const COptionPaneWnd& pane = Open();
    const CRowView& view = pane.GetRowView();
    ASSERT_LT(view.GetPage(), usual);
    EXPECT_EQ(view.GetTop() + view.GetPage() / 2, pane.GetAtTheMoneyRow());
}

// The order is for the series that the customer sees under the mouse, however the chain stands.
TEST_F(OptionPane, OrdersTheSeriesOfTheCellInEachForm)
{
    struct Case {
        const char* settings;
        bool isCall;
        // Empty where the chain keeps its own order and no heading is clicked.
        std::optional<int> sortedColumn;
    };
    const Case cases[] = {{"", true, {}},
                          {"", false, 2},
                          {"", true, 5},
                          {"ShowType='2'", true, 0},
                          {"ShowType='3' PriceSortType='2'", false, {}},
                          {"Type='2'", true, {}}};
    for (const auto& [settings, isCall, sortedColumn] : cases) {
        COptionPaneWnd& pane = Open(settings);
        const COptionGridWnd& grid = pane.GetGrid(isCall);
        if (sortedColumn) {
            ClickHeader(grid, *sortedColumn);
            // Sorting can bring other series into view, so their quotes are awaited before a line
            // is chosen.
            EXPECT_TRUE(Await([this] { return HasPrices(); }) && Await(house::HasToldAll));
        }
        constexpr int kBid = 0;
        const int line = FindPrice(grid, kBid);
        // Taken from the row behind the line, so that a grid which mixes up lines and rows after
        // sorting or scrolling is found out.
        const OptionRow& row = pane.GetRows()[pane.GetRowView().GetTop() + line];
        // Read before the double click, as the offer must carry the price that was on the screen.
        const CString shown = grid.GetCellText(line, kBid);
        input::DoubleClick(grid, MiddleOf(grid.GetCellRect(line, kBid)));
        input::Settle();
        // Fatal, because the next lines read the first offer. Exactly one also shows that the two
        // presses of a double click do not make two offers.
        ASSERT_EQ(page_->offers.size(), 1u) << settings;
        EXPECT_EQ(page_->offers[0].symbol, row.GetSymbol(isCall)) << settings;
        EXPECT_EQ(page_->offers[0].field, field::BestBid);
        EXPECT_EQ(page_->offers[0].price, ToDouble(shown)) << settings;
    }
}

TEST_F(OptionPane, SortsByAColumnInThreeSteps)
{
    COptionPaneWnd& pane = Open();
    constexpr int kVolume = 5;
    const auto getValues = [&] {
        // Reads just the lines in view. The commas go first, so that "1,234" counts as 1234.
        std::vector<double> values;
        for (int line = 0; line < pane.GetRowView().GetPage(); ++line)
            values.push_back(ToDouble(Replace(pane.GetGrid(false).GetCellText(line, kVolume), ",", "")));
        return values;
    };
    const CString first = pane.GetRows()[0].strike;
    ClickHeader(pane.GetGrid(false), kVolume);
    // Equal values pass as sorted in either direction, so the first must also be above zero. The
    // next step asks for a first value below the greatest for the same reason.
    EXPECT_TRUE(Await([&] { return std::ranges::is_sorted(getValues(), std::greater()) && getValues()[0] > 0; }));
    const double greatest = getValues()[0];
    ClickHeader(pane.GetGrid(false), kVolume);
    EXPECT_TRUE(Await([&] { return std::ranges::is_sorted(getValues()) && getValues()[0] < greatest; }));
    ClickHeader(pane.GetGrid(false), kVolume);
    // The third click gives the chain its own order back. The strikes show this without new
    // quotes, so nothing is awaited.
    EXPECT_EQ(pane.GetRows()[0].strike, first);
}

TEST_F(OptionPane, SpreadsAndSyntheticPricesBeginOrdersWithAllTheirLegs)
{
    const COptionPaneWnd& spreads = Open("ShowType='4' PriceGapInfo='2'");
    const CSpreadQuoteGridWnd& grid = spreads.GetSpreadGrid();
    constexpr int kLine = 2;
    ASSERT_TRUE(Await([&] { return grid.GetCellText(kLine, spread::Price) != kNoText; }));
    // The cell shows what the spread brings in, and the order carries it with the sign turned: 45
    // on the screen is a Price of -45.
    const double income = ToDouble(grid.GetCellText(kLine, spread::Price));
    input::DoubleClick(grid, MiddleOf(grid.GetCellRect(kLine, spread::Price)));
    input::Settle();
    // The second double click is on the price of one leg. It must add nothing, so the counts below
    // are taken after both.
    input::DoubleClick(grid, MiddleOf(grid.GetCellRect(kLine, spread::BoughtAsk)));
    input::Settle();
    EXPECT_TRUE(page_->offers.empty()) << "a leg alone is no spread";
    ASSERT_EQ(page_->orders.size(), 1u);
    const COrder& order = page_->orders[0];
    EXPECT_EQ(order.TT, Lm_TT::OptionCombination);
    EXPECT_EQ(order.BS1, Lm_BS::Sell);
    EXPECT_EQ(order.BS2, Lm_BS::Buy) << "a bull buys the lower strike";
    EXPECT_EQ(order.Price, -income);
    // The second leg is the call of the line itself and the first is the one two rows on, as
    // PriceGapInfo='2' sets the distance. With the top at row 10 the order buys the call of row 12
    // and sells that of row 14.
    const int row = spreads.GetRowView().GetTop() + kLine;
    EXPECT_EQ(order.ProdID2, spreads.GetRows()[row].call);
    EXPECT_EQ(order.ProdID, spreads.GetRows()[row + 2].call);

    // Replaces the page, so spreads, grid and order must not be used below.
    COptionPaneWnd& pane = Open("ShowArbitrage='1'");
    const COptionGridWnd& puts = pane.GetGrid(false);
    // Counted from the end, so that columns before it may change: of 12 columns this is number 9.
    const int column = puts.GetColumnCount() - 3; // the spread of the synthetic long
    ASSERT_TRUE(Await([&] { return puts.GetCellText(kLine, column) != kNoText; }));
    const OptionRow& pair = pane.GetRows()[pane.GetRowView().GetTop() + kLine];
    ASSERT_TRUE(Await([&] { return GetSyntheticRatio("TXFN01.TF", pair.put) > 0; })); // what the contracts are worth
    input::DoubleClick(puts, MiddleOf(puts.GetCellRect(kLine, column)));
    input::Settle();
    ASSERT_EQ(page_->collected.size(), 3u);
    // Makes one text of symbol, side and volume, so "TXFN01.TFS1" reads as TXFN01.TF, sell, 1.
    const auto describe = [](const COrder& leg) {
        return leg.ProdID + static_cast<char>(leg.BS) + std::to_string(leg.Vol);
    };
    // Four calls bought and four puts sold stand against one future sold. The order of the legs is
    // checked too: call, put, future.
    EXPECT_EQ(describe(*page_->collected[0]), pair.call + "B4");
    EXPECT_EQ(describe(*page_->collected[1]), pair.put + "S4");
    EXPECT_EQ(describe(*page_->collected[2]), "TXFN01.TFS1");
    for (const auto& leg : page_->collected)
        EXPECT_EQ(leg->Cond, Lm_COND::IOC);
}

// Rows turn by themselves, and lines break.
TEST_F(OptionPane, ADoubleClickOnAReckonedPriceOrdersWhatItsFirstPressHit)
{
    const COptionPaneWnd& pane = Open("ShowType='4' PriceGapInfo='2'");
    const CSpreadQuoteGridWnd& grid = pane.GetSpreadGrid();
    const int top = pane.GetRowView().GetTop();
    const CPoint at = MiddleOf(grid.GetCellRect(2, spread::Price));
    // Copied before the view turns, as the same line belongs to another series afterwards.
    const CString bought = pane.GetRows()[top + 2].call;
    // Sends the two presses of a double click apart, so that something can happen between them,
    // and returns how many orders the page has had so far.
    const auto click = [&](const std::function<void()>& meanwhile) {
        EXPECT_TRUE(Await([&] { return grid.GetCellText(2, spread::Price) != kNoText; }));
        input::Click(grid, at);
        meanwhile();
        // Sent straight to the grid at the old point, whatever is shown there by now.
        SendMessage(grid.GetSafeHwnd(), WM_LBUTTONDBLCLK(Keys{}, at));
        return page_->orders.size();
    };
    EXPECT_EQ(click([&] {
                  input::Wheel(grid, at, 1);
                  ASSERT_NE(pane.GetRowView().GetTop(), top);
              }),
              1U);
    EXPECT_EQ(page_->orders.at(0).ProdID2, bought);
    // Orders are not cleared between the two clicks, so a count that is still 1 means that the
    // second one ordered nothing: its series has lost its quote.
    EXPECT_EQ(click([&] {
                  market_.BreakLine(600'000);
                  ASSERT_TRUE(Await([&] { return !HasCurrentQuote(bought); }));
              }),
              1U);
}

TEST_F(OptionPane, SyntheticPricesOfAStrikeAreHeldAgainstTheFutureOfEachMonth)
{
    const COptionPaneWnd& usual = Open();
    // Copied, as the loop opens other panes and ends this one.
    const CString strike = usual.GetRows()[usual.GetAtTheMoneyRow()].strike;
    for (const bool isOnItsSide : {false, true}) {
        SCOPED_TRACE(isOnItsSide);
        const COptionPaneWnd& pane =
            Open(Format("ShowArbitrage='1' Type='2' FieldType='%d' ActiveItem='2,%s'", isOnItsSide ? 2 : 1, strike));
        const COptionGridWnd& puts = pane.GetGrid(false);
        // Taken from the fields of the table and not from the columns of the grid, because on its
        // side the fields are lines.
        const int field = static_cast<int>(pane.GetTable().GetFields(false).size()) - 3;
        int place = 0;
        while (place < pane.GetRows().GetCount() && pane.GetRows()[place].label != "2027/02")
            ++place;
        ASSERT_LT(place, pane.GetRows().GetCount());
        const int line = isOnItsSide ? field : place, column = isOnItsSide ? place : field;
        ASSERT_TRUE(Await([&] { return puts.GetCellText(line, column) != kNoText; }));
        ASSERT_TRUE(Await([&] { return GetSyntheticRatio("TXFN02.TF", pane.GetRows()[place].put) > 0; }));
        input::DoubleClick(puts, MiddleOf(puts.GetCellRect(line, column)));
        input::Settle();
        ASSERT_EQ(page_->collected.size(), 3u);
        EXPECT_EQ(page_->collected[1]->ProdID, pane.GetRows()[place].put);
        // The future has to be that of the row's month, 2027/02, and not the nearest one,
        // TXFN01.TF, that the pane by month uses.
        EXPECT_EQ(page_->collected[2]->ProdID, "TXFN02.TF");
    }
}

TEST_F(OptionPane, KeepsToOptionProducts)
{
    COptionPaneWnd& pane = Open();
    COptionModeData changed(pane.GetOptionModeData());
    // SetSymbol refuses a share and leaves the symbol as it was. Writing the member below goes
    // round that check, so the pane has to hold to its product itself.
    EXPECT_FALSE(changed.SetSymbol("2330.TW", CModeData::Symbol::TakeAsIs));
    EXPECT_EQ(changed.symbolID, "TXO00.TF");
    changed.symbolID = "2330.TW"; // as a page may have it
    pane.ApplyModeSetting(changed);
    EXPECT_EQ(pane.GetSymbolId(), "TXO00.TF");
    EXPECT_GT(pane.GetRows().GetCount(), 0);
}

TEST_F(OptionPane, StaysWhereItsCustomerScrolledWhenItIsLoadedAnew)
{
    const COptionPaneWnd& pane = Open();
    const int centred = pane.GetRowView().GetTop();
    input::Wheel(pane.GetGrid(true), {20, 60}, 1);
    input::Settle();
    const int top = pane.GetRowView().GetTop();
    // Makes sure that the wheel really moved the view; otherwise a pane that centres itself anew
    // would pass as well.
    ASSERT_LT(top, centred);
    SendMessage(pane.GetSafeHwnd(), WM_RELOAD());
    ASSERT_TRUE(Await([this] { return HasPrices(); }) && Await(house::HasToldAll));
    EXPECT_EQ(pane.GetRowView().GetTop(), top);
}

TEST_F(OptionPane, StaysWhereItsCustomerLooksWhenItsHeightChanges)
{
    const COptionPaneWnd& pane = Open();
    const CRowView& view = pane.GetRowView();
    const int usual = view.GetPage();
    // First as the pane has centred itself, then after a turn of the wheel. Here the prices are
    // known before the height changes, so the top stays, unlike when the page shrinks before they
    // come.
    for (const bool hasScrolled : {false, true}) {
        if (hasScrolled) input::Wheel(pane.GetGrid(true), {20, 60}, 1);
        // A copy, since view is a reference and follows the pane.
        const int top = view.GetTop();
        page_->MoveWindow({0, 0, 1100, 250});
        ASSERT_LT(view.GetPage(), usual);
        AwaitRedraw();
        EXPECT_EQ(view.GetTop(), top);
        page_->MoveWindow({0, 0, 1100, 600});
        EXPECT_EQ(view.GetTop(), top);
    }
}

TEST_F(OptionPane, StaysAtThePageAtWhichItsCustomerStopsIt)
{
    COptionPaneWnd& pane = Open();
    COptionModeData turning = pane.GetOptionModeData();
    turning.cycleMode = true;
    // Adds a top row to the active item, "1,2027/01,1", so the pane begins at row 1 and not at the
    // money.
    turning.scrollPosInfo = turning.activeItem + ",1";
    pane.ApplyModeSetting(turning);
    pane.ExecuteCommand(cmd::RotateSymbols);
    // The command has switched the turning off. Had it gone on, the row below would say nothing
    // about stopping.
    ASSERT_FALSE(pane.GetOptionModeData().cycleMode);
    AwaitRedraw();
    EXPECT_EQ(pane.GetRowView().GetTop(), 1);
}

TEST_F(OptionPane, ShowsAnotherMonthWhenItsOwnHasExpired)
{
    const COptionPaneWnd& pane = Open("ActiveItem='1,2026/1230W5'");
    EXPECT_EQ(pane.GetOptionModeData().activeItem, "1,2026/1230W5");
    // A week on at the same time of day, which is past the 30 December group while 2027/01 still
    // trades.
    house::SetClock({.date = 20261231, .millisecond = kMorning.millisecond}, 0);
    EXPECT_TRUE(Await([&] { return pane.GetOptionModeData().activeItem == "1,2027/01" && HasPrices(); }));
    EXPECT_EQ(pane.GetChain().FindGroup(false, "2026/1230W5"), -1);
    EXPECT_EQ(pane.GetRows()[0].label, "2027/01");
}

TEST_F(OptionPane, ComesBackAsItWasShiftedAndDivided)
{
    const COptionPaneWnd& pane =
        Open("ShowQuote='1' TitleID='49,50,48,78,51,52,101,102,137,138,139,140' CallGridColWidth='90'");
    // One value for shift, column place and divider, so that a single comparison covers them
    // together.
    const auto getPlaces = [&] {
        const COptionGridWnd& calls = pane.GetGrid(true);
        return std::tuple(
            calls.GetFirstScrollColumn(), calls.GetHeaderCellRect(2), pane.GetQuoteWnd(true)->GetWindowRect());
    };
    const auto before = getPlaces();
    // Two above the quotes, where the divider is gripped. Both rectangles are on the screen, and
    // taking off the pane's top gives a place within the pane: 500 and 100 make 398.
    const int border = pane.GetQuoteWnd(true)->GetWindowRect().top - pane.GetWindowRect().top - 2;
    input::Press(pane, {300, border});
    input::Move(pane, {300, border + 60});
    input::Release(pane, {300, border + 60});
    const CWnd* const toTheRight = pane.GetDlgItem(COptionPaneWnd::kFirstScrollButton);
    input::Click(*toTheRight, toTheRight->GetClientRect().CenterPoint());
    input::Settle();
    const auto shifted = getPlaces();
    // Proves that the click moved the columns; without it the last comparison could pass with
    // nothing shifted.
    EXPECT_NE(std::get<1>(shifted), std::get<1>(before));
    EXPECT_NEAR(std::get<2>(shifted).top, std::get<2>(before).top + 60, 4);

    // Applies a copy of the pane's own settings, so shift and divider return only if the settings
    // hold them.
    pane_->ApplyModeSetting(COptionModeData(pane.GetOptionModeData()));
    EXPECT_EQ(getPlaces(), shifted);
}

TEST_F(OptionPane, PageKeepsTheSeriesWhoseQuotesItsCustomerChose)
{
    const COptionPaneWnd& pane = Open("ShowQuote='1'");
    ASSERT_TRUE(pane.GetContractWnd());
    // Forgets changes from opening the page, so that what is found below comes from the click.
    page_->change.reset();
    const COptionGridWnd& calls = pane.GetGrid(true);
    const int line = FindPrice(calls, 0);
    const CString series = pane.GetRows()[pane.GetRowView().GetTop() + line].call;
    // The series must not be chosen already, or the click would prove nothing.
    ASSERT_NE(pane.GetOptionModeData().callProdID, series);
    input::Click(calls, MiddleOf(calls.GetCellRect(line, 0)));
    EXPECT_EQ(pane.GetOptionModeData().callProdID, series);
    EXPECT_EQ(page_->change, PageChange::View);
}

// On the page that the menu leads to, in the colours and sizes that customers have.
TEST_F(OptionPane, LooksRightInItsForms)
{
    // From here pane_ points into the main frame's page, and the page of the fixture is not
    // needed.
    page_.reset();
    CMainFrame& frame = program_->GetFrame();
    frame.SetWindowPlacement({.normal = {0, 0, 1400, 900}});
    ASSERT_TRUE(frame.OpenLink("page://[Kyro.RCFILE]\\OPTION"));
    frame.SetForegroundWindow();
    pane_ = FindWindow<COptionPaneWnd>(frame);
    ASSERT_TRUE(pane_);
    ASSERT_TRUE(Await([this] { return HasPrices(); }));
    ASSERT_TRUE(pane_->GetContractWnd());
    EXPECT_TRUE(Await([this] { return pane_->GetContractWnd()->GetValueText(true, 0) != kNoText; }));
    const auto save = [&](const CString& name) {
        // What is in view is drawn a moment after its quotes have come.
        const COptionModeData::View view = pane_->GetOptionModeData().GetView();
        const COptionGridWnd& grid = view == COptionModeData::Spreads ? pane_->GetSpreadGrid() : pane_->GetGrid(true);
        const auto isFilled = [&] {
            const CRowView& rows = pane_->GetRowView();
            // The last line in view must have its first value and no redraw may be due, or the
            // picture could show half a pane.
            return HasPrices() && grid.GetCellText(rows.GetEnd() - rows.GetTop() - 1, 0) != kNoText &&
                   !pane_->IsRedrawDue();
        };
        EXPECT_TRUE(Await(isFilled)) << name;
        input::Settle();
        input::SavePicture(frame, "options-" + name);
    };
    save("t-form");
    COptionModeData settings = pane_->GetOptionModeData();
    settings.titleID = {49, 50, 48, 137, 138, 139, 140, 142, 143};
    pane_->ApplyModeSetting(settings);
    save("greeks");
    settings = pane_->GetOptionModeData();
    settings.titleID = {49, 50, 48};
    settings.showQuote = false;
    settings.showArbitrage = true;
    pane_->ApplyModeSetting(settings);
    save("synthetic");
    pane_->ExecuteCommand(cmd::OptionSpreadQuotes);
    save("spreads");
    pane_->ExecuteCommand(cmd::OptionCallsAlone);
    pane_->ExecuteCommand(cmd::OptionsByStrike);
    save("by-strike");
    // Read again, since the commands above changed the pane's own settings; applying the older
    // copy would undo them.
    settings = pane_->GetOptionModeData();
    settings.fieldType = COptionModeData::Months;
    settings.showType = COptionModeData::TForm;
    settings.showArbitrage = false;
    settings.showQuote = true;
    pane_->ApplyModeSetting(settings);
    save("on-its-side");

    constexpr CPoint kHeading{1, 1};
    // The colour of the heading's corner before the scheme changes. It must differ after Settle()
    // alone, without waiting for a quote to redraw the pane.
    const COLORREF onBlack = input::PixelOf(pane_->GetGrid(true), kHeading);
    frame.ExecuteCommand(cmd::WhiteScheme);
    input::Settle();
    EXPECT_NE(input::PixelOf(pane_->GetGrid(true), kHeading), onBlack) << "no price moved meanwhile";
    settings.fieldType = COptionModeData::Fields;
    settings.type = COptionModeData::ByMonth;
    settings.titleID = COptionModeData::GetDefaultTitleIDs();
    pane_->ApplyModeSetting(settings);
    save("white");
    frame.SetWindowPlacement({.normal = {0, 0, 800, 600}});
    save("small");
    // Hands the state straight to the market, for the calls alone, and the table as a whole must
    // then report the simulation.
    for (int row = 0; row < pane_->GetRows().GetCount(); ++row)
        CMarket::Get().OnQuote(pane_->GetRows()[row].call, {{field::State, '4'}});
    EXPECT_TRUE(Await([this] { return pane_->GetTable().IsPreMarketSimulation(); }));
    save("trial");
}
