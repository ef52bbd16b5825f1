// How the customer works the page.
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tick.h"
#include "resources/dialogs/Intraday.h"
#include "testing/Steps.h"
#include "testing/TestPage.h"
#include "tick/pane/TickLayout.h"
#include "tick/pane/TickTitleWnd.h"
#include "tick/pane/TickViewTabCtrl.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
using Kinds = std::vector<int>;

// Each test starts with a new page of one stock. The pane is declared after the page because
// opening it needs the page. The reference holds only while that pane lives, so tests that leave
// it ask the page for the present one.
class TickPane : public testing::Test
{
protected:
    void SetList(const CString& symbols)
    {
        page_.Change([&](CTickModeData& settings) { settings.watchListID = {kListSymbols, symbols}; });
    }
    // Offers one place for three views beside the chart. Their order here is the order in which
    // the keys, the tabs and the timer go through them.
    void OfferThreeViews()
    {
        page_.Change([](CTickModeData& settings) {
            settings.layout = ticklayout::SideBySide;
            settings.selectRotatePaneID = {tickview::Trades, tickview::Quote, tickview::BestFive};
        });
    }
    // The view that changes is the last of those shown, after the chart.
    int GetChosen() const { return pane_.GetShownViews().back()->GetViewKind(); }

    CTickPage page_;
    CTickPaneWnd& pane_ = page_.Open("2330.TW");
};

// Three ways to choose among the same views, each going on from where the former stopped.
TEST_F(TickPane, ViewsAreChosenByKeyTabAndTime)
{
    OfferThreeViews();
    Kinds chosen;
    // From the trades, Space goes to the quote, to the best five and round to the trades again.
    // Backspace then goes back over the same edge to the best five.
    for (const int key : {VK_SPACE, VK_SPACE, VK_SPACE, VK_BACK}) {
        input::PressKey(key);
        chosen.push_back(GetChosen());
    }
    EXPECT_EQ(chosen, (Kinds{tickview::Quote, tickview::BestFive, tickview::Trades, tickview::BestFive}));
    page_.SavePicture("tick_best_five");

    const CKYTabCtrl& tabs = pane_.GetTabCtrl();
    // Moves to the right along the middle of the tabs until the tab with index 1, the quote, is
    // hit. The bound ends the search if there is none.
    CPoint at{0, tabs.GetClientRect().CenterPoint().y};
    while (at.x < tabs.GetClientRect().right && tabs.HitTestTab(at) != 1)
        ++at.x;
    input::Click(tabs, at);
    EXPECT_EQ(GetChosen(), tickview::Quote);
    EXPECT_FALSE(pane_.GetView(tickview::BestFive)->IsWindowVisible());

    page_.Change([](CTickModeData& settings) {
        settings.rotate = true;
        settings.cycleTime = 1;
    });
    // The quote was chosen last, so the turn goes to the best five without any input.
    EXPECT_TRUE(Await([this] { return GetChosen() == tickview::BestFive; }));
}

// A click can give the focus to a window inside the pane, yet the key has to reach the pane from
// each of them.
TEST_F(TickPane, ItsKeysWorkAfterAClickOnAnyOfItsWindows)
{
    OfferThreeViews();
    const CWnd& list = *pane_.GetView(tickview::Trades);
    std::vector<const CWnd*> windows = {pane_.GetView(tickview::Chart), &list, &pane_.GetTitleWnd()};
    // The list has windows of its own, which are clicked too.
    std::ranges::copy(list.GetChildren(), std::back_inserter(windows));
    for (const CWnd* const window : windows) {
        // Goes back to the trades each time, so that a key that is lost is not hidden by the
        // choice of the round before.
        pane_.ChooseView(tickview::Trades);
        input::Click(*window, window->GetClientRect().CenterPoint());
        input::PressKey(VK_SPACE);
        EXPECT_EQ(GetChosen(), tickview::Quote) << window->GetDlgCtrlID();
    }
}

// An index has no best five, so another view stands in meanwhile. That must not replace the
// choice, which returns with the stock.
TEST_F(TickPane, AChosenViewComesBackWithASymbolThatHasIt)
{
    page_.Choose<CTickChildWnd>(tickview::BestFive);
    page_.Show("TSE.TW");
    EXPECT_NE(GetChosen(), tickview::BestFive);
    page_.Show("2330.TW");
    EXPECT_EQ(GetChosen(), tickview::BestFive);
}

TEST_F(TickPane, ItStepsThroughItsListUnlessItIsLocked)
{
    // A symbol that comes twice counts once, so the list is 1101, 2330, 0050. From 2330 the steps
    // lead to 0050, round to 1101, to 2330 and back to 1101.
    SetList("1101.TW,2330.TW,1101.TW,0050.TW");
    std::vector<CString> shown;
    for (const CommandId step : {cmd::NextSymbol, cmd::NextSymbol, cmd::NextSymbol, cmd::PreviousSymbol}) {
        page_.GetFrame().ExecuteCommand(step);
        shown.push_back(pane_.GetSymbolId());
    }
    EXPECT_EQ(shown, (std::vector<CString>{"0050.TW", "1101.TW", "2330.TW", "1101.TW"}));

    page_.Change([](CTickModeData& settings) {
        settings.symbolRotate = true;
        settings.symbolCycleTime = 1;
    });
    // The last step left 1101, so the next one in turn is 2330.
    EXPECT_TRUE(Await([this] { return pane_.GetSymbolId() == "2330.TW"; }));

    // The lock must hold in two places: the command is greyed, and a direct call is refused too.
    page_.Change([](CTickModeData& settings) { settings.lockSymbol = true; });
    EXPECT_FALSE(page_.GetFrame().GetCommandFace(cmd::NextSymbol).IsEnabled());
    EXPECT_FALSE(pane_.SetSymbol("0050.TW"));
}

// As the title gets narrower its parts drop out, the code before the price. There may be a price
// without the code, but no code without the price.
TEST_F(TickPane, NoFigureStandsInThePlaceOfThePriceInItsTitle)
{
    page_.Change([](CTickModeData& settings) { settings.showSymbolID = true; });
    CTickTitleWnd& title = pane_.GetTitleWnd();
    bool hasNameAlone = false;
    for (int width = 500; width > 50; width -= 5) {
        title.MoveWindow({0, 0, width, title.GetClientRect().bottom});
        const std::vector<CTickTitleWnd::Cell> cells = title.GetCells();
        const bool hasPrice = std::ranges::count(cells, int{field::Price}, &CTickTitleWnd::Cell::field) > 0;
        const bool hasCode = Find(title.GetSymbolText(), "2330") >= 0;
        // A title with any cell at all must have the price among them, so no other figure can take
        // its place.
        EXPECT_EQ(hasPrice, !cells.empty()) << width;
        EXPECT_TRUE(hasPrice || !hasCode) << width;
        hasNameAlone |= hasPrice && !hasCode;
    }
    // Without a width at which only the code has gone, the loop would not have tried the order of
    // dropping.
    EXPECT_TRUE(hasNameAlone);
}

// The mouse over the symbol brings up the box, the click gives it the focus, and Enter both sets
// the symbol and closes it.
TEST_F(TickPane, ASymbolIsTypedIntoItsTitle)
{
    CTickTitleWnd& title = pane_.GetTitleWnd();
    input::Move(title, title.GetSymbolRect().CenterPoint());
    ASSERT_TRUE(Await([&] { return title.IsSymbolBarShown(); }));
    input::Click(title.GetSymbolBar(), {10, 10});
    // Selects the old text, so that typing replaces it and does not add to it.
    input::PressKey('A', {.control = true});
    input::Type("1101");
    EXPECT_EQ(title.GetSymbolBar().GetEditText(), "1101");
    page_.SavePicture("tick_symbol_bar");
    input::PressKey(VK_RETURN);
    ASSERT_TRUE(Await([this] { return pane_.GetSymbolId() == "1101.TW"; }));
    EXPECT_FALSE(title.IsSymbolBarShown());
}

TEST_F(TickPane, TheMarkOfAnAlertGoesAlongWithTheEndOfItsTitle)
{
    auto alert = std::make_shared<ZelkSymbolAlertCenterDataItem>();
    alert->SensorName = "突破";
    alert->Symbol = pane_.GetSymbolId();
    ASSERT_TRUE(GetIZelkSymbolAlertData()->Add(alert));
    CWnd& title = pane_.GetTitleWnd();
    const int width = title.GetClientRect().right, height = title.GetClientRect().bottom;
    // The point lies half a height from the end and half a height down. In a title 800 wide and 20
    // high that is {790, 10}. Messages that wait are handled first, so the mark has had the chance
    // to move.
    const auto hasMark = [&](int end) {
        input::Settle();
        return GetIZelkSymbolAlertMgr()->HitTest(title.GetSafeHwnd(), {end - height / 2, height / 2}) != nullptr;
    };
    EXPECT_TRUE(hasMark(width));
    title.MoveWindow({0, 0, width + 100, height});
    EXPECT_TRUE(hasMark(width + 100));
    // Being found at the new end is not enough, as the old mark could have stayed behind.
    EXPECT_FALSE(hasMark(width));
}

// A future has another page than a stock, so the step opens a new pane. Going on from there comes
// round to the stock, which shows that the list went along.
TEST_F(TickPane, ASymbolOfAnotherKindLeadsToItsOwnPageWithTheList)
{
    SetList("2330.TW,FITX*1.TF");
    // The old pane may be destroyed by the step, so it is held by a pointer that notices this, and
    // the reference of the fixture is not used any more.
    const WndPtr<CTickPaneWnd> forStocks(&pane_);
    page_.GetFrame().ExecuteCommand(cmd::NextSymbol);
    ASSERT_TRUE(Await([&] { return page_.FindPane() && page_.FindPane() != forStocks.get(); }));
    EXPECT_EQ(page_.GetPane().GetSymbolId(), "FITX*1.TF");

    page_.GetFrame().ExecuteCommand(cmd::NextSymbol);
    EXPECT_TRUE(Await([&] { return page_.FindPane() && page_.GetPane().GetSymbolId() == "2330.TW"; }));
}

TEST_F(TickPane, InEachLayoutItsWindowsLieApart)
{
    OfferThreeViews();
    // Runs through the numbers from Single to Row, so a layout numbered between them is tested as
    // well.
    for (int layout = ticklayout::Single; layout <= ticklayout::Row; ++layout) {
        page_.Change([layout](CTickModeData& settings) { settings.layout = layout; });
        std::vector<CRect> places;
        for (const CWnd* const child : pane_.GetChildren()) {
            if (!child->IsWindowVisible()) continue;
            const CRect place = child->GetWindowRect();
            EXPECT_FALSE(place.IsEmpty()) << layout;
            // A place that is unchanged when cut with the pane lies wholly inside it.
            EXPECT_EQ(Intersect(place, pane_.GetWindowRect()), place) << layout;
            // Only the places before it are compared, which is enough to meet each pair once.
            for (const CRect& other : places)
                EXPECT_TRUE(Intersect(place, other).IsEmpty()) << layout;
            places.push_back(place);
        }
        page_.SavePicture(Format("tick_layout_%d", layout));
    }

    // Goes on from Row, the last layout of the loop. The first press leaves one view over the full
    // width, and the second brings the others back.
    input::PressKey(VK_UP, {.control = true});
    ASSERT_EQ(pane_.GetShownViews().size(), 1);
    EXPECT_EQ(pane_.GetShownViews().front()->GetClientRect().Width(), pane_.GetClientRect().Width());
    input::PressKey(VK_UP, {.control = true});
    EXPECT_TRUE(pane_.GetView(tickview::Quote)->IsWindowVisible());
}

// The dialog keeps its own loop running inside the command, so the page can be left before the
// choice returns. What comes after the dialog must then not touch the pane.
TEST_F(TickPane, AChoiceForAPageThatHasGoneMeanwhileChangesNothing)
{
    // Found in the first step and used in the second, so it has to live outside both.
    CDialog* choice = nullptr;
    const auto openAnotherPage = [&] {
        choice = dynamic_cast<CDialog*>(GetActiveWindow());
        // Changes something in the dialog, so that Ok has a choice to apply.
        choice->GetDlgItem(dialog::RelatedSymbols::Draw)->SetCheck(false);
        page_.GetFrame().OpenLink("page://[Kyro.RCFILE]\\HOME"); // as a notice does
    };
    // The steps run while the message is still being handled; the second one ends the dialog and
    // lets it return.
    input::During({openAnotherPage, [&] { choice->GetDlgItem(dialog::RelatedSymbols::Ok)->Click(); }},
                  [this] { SendMessage(pane_.GetSafeHwnd(), WM_COMMAND(cmd::ChooseBenchmarks)); });
    EXPECT_EQ(page_.FindPane(), nullptr);
}

TEST_F(TickPane, WhileInactiveItHoldsNoKeyAndCatchesUpAfterwards)
{
    // Read before the pane is put to rest, since it has no key afterwards.
    const int before = page_.GetKey().GetField(field::TotalVolume);
    pane_.Activate(false);
    EXPECT_EQ(pane_.GetStockKey(), nullptr);
    // Ten minutes of trades pass unseen, and the volume must have grown once the pane is active
    // again.
    house::SetClock({CTickPage::kMorning.date, CTickPage::kMorning.millisecond + 600'000}, 0);
    pane_.Activate(true);
    EXPECT_TRUE(Await([&] { return page_.GetKey().GetField(field::TotalVolume) > before; }));
}

// Needs no window: sizes go in and the places of the views come out.
TEST(TickLayout, EachPartGetsWhatItNeedsBeforeTheRestIsShared)
{
    const TickNeeds needs{.title = 20,
                          .tabs = 18,
                          .quoteWidth = 300,
                          .quoteHeight = 200,
                          .listWidth = 360,
                          .listHeight = 60,
                          .lineHeight = 15};
    // The tabs take 18 from the foot, so 600 leaves 582. In a column of height 270 the foot is at
    // 252; the list keeps its 60 from 192, and the quote above gives way from 200 to 181. In a row
    // of 700 an even share would be 350, but the list needs 360, so the quote gets 340.
    const std::tuple<int, CSize, std::vector<CRect>> cases[] = {
        {ticklayout::Single, {1000, 600}, {{0, 20, 1000, 582}}},
        {ticklayout::Stacked, {1000, 600}, {{0, 20, 1000, 310}, {0, 320, 1000, 582}}},
        {ticklayout::SideBySide, {1000, 600}, {{0, 20, 500, 600}, {500, 0, 1000, 582}}},
        {ticklayout::Column, {1000, 600}, {{0, 20, 500, 600}, {500, 0, 1000, 200}, {500, 211, 1000, 582}}},
        {ticklayout::Column, {1000, 300}, {{0, 20, 500, 300}, {500, 0, 1000, 200}, {500, 211, 1000, 282}}},
        {ticklayout::Column, {1000, 270}, {{0, 20, 500, 270}, {500, 0, 1000, 181}, {500, 192, 1000, 252}}},
        {ticklayout::Row, {700, 600}, {{0, 20, 700, 310}, {0, 310, 340, 600}, {340, 310, 700, 582}}},
    };
    for (const auto& [layout, size, views] : cases)
        EXPECT_EQ(ArrangeTickPane(size, layout, needs).views, views) << layout;
}

// Saves settings with some values out of range and loads them into a new object, which must keep
// the good ones and mend the others.
TEST(TickModeData, ItComesBackFromAPageWithWhatIsImpossibleRepaired)
{
    CTickModeData saved;
    saved.init = true;
    saved.symbolID = "2330.TW";
    saved.layout = ticklayout::Row;
    // Holds only while the page is open: after loading, the layout is Row again.
    saved.layoutOverride = ticklayout::Single;
    saved.rotatePaneID = {5, 3, 30};
    saved.selectRotatePaneID = {5, 30};
    saved.showAvgLine = saved.latestAtTop = true;
    saved.percent = 7;
    saved.lineWidth = 99;
    saved.cycleTime = -1;
    CAttrSet written(MakeXml("Mode"), CAttrSet::Use::Write);
    ASSERT_TRUE(saved.Save(written, kPageVersion));

    CTickModeData loaded;
    // Reads from the very node that was written, so no file is needed.
    CAttrSet read(written.GetNode(), CAttrSet::Use::Read);
    ASSERT_TRUE(loaded.Load(read, kPageVersion));
    // The width of 99 is expected to come back as 2. It is set here so that one comparison covers
    // all the chart options.
    saved.lineWidth = 2;
    // The cast limits the comparison to the options of the chart, so the other settings are
    // checked one by one below.
    EXPECT_TRUE(static_cast<const TickChartOptions&>(loaded) == saved);
    EXPECT_EQ(loaded.symbolID, "2330.TW");
    EXPECT_EQ(loaded.GetCurrentLayout(), ticklayout::Row);
    EXPECT_EQ(loaded.rotatePaneID, saved.rotatePaneID);
    EXPECT_EQ(loaded.GetActiveRotationList(), (Kinds{5, 30}));
    EXPECT_TRUE(loaded.latestAtTop);
    // A time of -1 is impossible and turns into 5.
    EXPECT_EQ(loaded.cycleTime, 5);
}
} // namespace
