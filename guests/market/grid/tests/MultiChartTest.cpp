/*
 * Checks the grid from its arithmetic up to the live pane: paging, scale and settings are compared
 * with fixed numbers, then single cells are laid out, and whole pages are opened and driven by
 * messages and simulated input. Quotes arrive by themselves, so the page tests wait with Await
 * before they look at a chart. Within one test the steps build on each other, since the settings
 * and the scroll position carry over.
 */
#include "market/grid/MultiChartPaneWnd.h"

#include "alerts/inspector/AlertInspectorPart.h"
#include "draw/QuoteFields.h"
#include "market/testing/MarketPage.h"
#include "panes/ModePropertySheet.h"
#include "panes/PaneKinds.h"
#include "resources/commands/Symbols.h"
#include "symbols/StockMgr.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

namespace
{
TEST(GridPages, ScrollAndTurn)
{
    struct Case {
        GridPages pages;
        int pageDown;
        int turn;
    };
    // Paging down stops where the last page is full: 20 symbols in 9 cells stop at 20 - 9 = 11, 19
    // at 10, and 7 in a row of 5 at 2. Four symbols in 9 cells would give a negative start, so it
    // stays 0. A turn has its own result: with 19 symbols from 9 it goes back to 0 where paging
    // down goes to 10.
    const Case kCases[] = {
        {{.count = 20, .columns = 3, .rows = 3, .start = 9}, 11, 11},
        {{.count = 20, .columns = 3, .rows = 3, .start = 11}, 11, 11},
        {{.count = 19, .columns = 3, .rows = 3, .start = 9}, 10, 0},
        {{.count = 7, .columns = 5, .rows = 1, .start = 0}, 2, 2},
        {{.count = 7, .columns = 5, .rows = 1, .start = 2}, 2, 0},
        {{.count = 4, .columns = 3, .rows = 3, .start = 0}, 0, 0},
    };
    for (const Case& each : kCases) {
        EXPECT_EQ(each.pages.GetStartAfter(SB_PAGEDOWN, 0), each.pageDown) << each.pages.count;
        EXPECT_EQ(each.pages.GetStartAfterTurn(), each.turn) << each.pages.count;
    }
    const GridPages pages{.count = 20, .columns = 3, .rows = 3, .start = 0};
    // Symbol 8 is the last of the first nine cells, so the page stays; symbol 9 begins the next
    // page.
    EXPECT_EQ(pages.GetStartFor(8), 0);
    EXPECT_EQ(pages.GetStartFor(9), 9);
    EXPECT_EQ(pages.GetStartFor(19), 11); // the last page is full
}

TEST(MultiChartScale, HoldsWholePercents)
{
    // The scale is at least 100 and grows in hundreds. A fraction does not count, so 100.9 stays
    // at 100, while 234 needs 300.
    for (const auto& [change, scale] : {std::pair{0.0, 100}, {0.4, 100}, {100.0, 100}, {100.9, 100}, {234.0, 300}})
        EXPECT_EQ(GetWholePercentScale(change), scale) << change;
}

TEST(MultiChartSettings, AreRepairedAndReadFromLinks)
{
    CMultiChartModeData settings;
    // The list stands before the semicolon and the grid after it; what precedes the "|" is
    // skipped. Five columns by two rows make 10.
    settings.SetFromParamString("x|1,MINE;MC,5,2");
    EXPECT_EQ(settings.listID, CListID(kListUser, "MINE"));
    EXPECT_EQ(settings.GetCellCount(), 10);
    // Only the columns are given, so the two rows from the link before remain: 4 * 2 = 8.
    settings.SetFromParamString(";MC,4");
    EXPECT_EQ(settings.GetCellCount(), 8);
    // The prefix must be in capitals; otherwise the grid part is ignored and 8 stays.
    settings.SetFromParamString(";mc,1,1");
    EXPECT_EQ(settings.GetCellCount(), 8);
    // Both numbers are out of range and become 3, which gives 9.
    settings.SetFromParamString(";MC,0,9");
    EXPECT_EQ(settings.GetCellCount(), 9);
    // Values set directly are not repaired until ApplyDefaultFonts runs: 0 and 7 both become 3,
    // and 181 seconds falls back to the shortest time.
    settings.col = 0;
    settings.row = 7;
    settings.cycleTime = 181;
    settings.ApplyDefaultFonts();
    EXPECT_EQ(settings.GetCellCount(), 9);
    EXPECT_EQ(settings.cycleTime, 3);
}

TEST(MultiChartPane, ShowsTheDayOfAList)
{
    CMarketPage page;
    ASSERT_TRUE(page.GetFrame().OpenLink("page://[Kyro.RCFILE]\\MULTICHART"));
    CMultiChartPaneWnd& pane = page.Find<CMultiChartPaneWnd>();
    CMultiChartBase& grid = pane.GetGrid();
    const auto isFull = [&] {
        for (int cell = 0; cell < grid.GetVisibleCount(); ++cell) {
            if (grid.GetCell(cell).GetCourse().points.empty()) return false;
        }
        // The loop finds no empty chart when there are no charts at all, so the count has to be
        // checked as well.
        return grid.GetVisibleCount() == 9;
    };
    ASSERT_TRUE(Await(isFull));
    page.SavePictures(pane, {1100, 760}, "multi-chart");
    page.SavePictures(pane, {420, 300}, "multi-chart-small");
    EXPECT_GE(grid.GetHalfScale(), 100);

    // Its pages follow the wheel, and a symbol that another pane shows.
    const CString first = grid.GetCellSymbol(0), second = grid.GetCellSymbol(1);
    // A line is one symbol, not a row of three: the second symbol moves into the first chart.
    grid.ScrollBy(SB_LINEDOWN);
    EXPECT_EQ(grid.GetCellSymbol(0), second);
    ASSERT_TRUE(Await(isFull));
    // The message is sent, not posted, so the grid has already moved when the next line looks.
    SendMessage(pane.GetSafeHwnd(), WM_SETSYMBOL(first));
    EXPECT_EQ(grid.GetCellSymbol(0), first);

    // A benchmark stands in every chart, and one row scrolls to the right.
    page.Change<CMultiChartModeData>(pane, [](CMultiChartModeData& settings) {
        settings.mark = settings.volChart = true;
        settings.markID = "TSE.TW";
        settings.row = 1;
        settings.col = 4;
    });
    // The benchmark and the chart's own course arrive separately, so both are awaited before the
    // picture is taken.
    EXPECT_TRUE(Await([&] { return grid.GetBenchmarkKey() && !grid.GetCell(0).GetCourse().points.empty(); }));
    EXPECT_TRUE(grid.GetPages().IsLevel());
    page.SavePictures(pane, {1100, 300}, "multi-chart-row");

    // Prices that come later may need more room than the headers had.
    page.Change<CMultiChartModeData>(pane, [](CMultiChartModeData& settings) { settings.row = settings.col = 5; });
    for (int turn = 0; turn < 3; ++turn) {
        grid.ScrollBy(SB_PAGEDOWN);
        const auto hasPrice = [&](int cell) { return grid.GetCellKey(cell) && grid.GetCellKey(cell)->IsQuoteValid(); };
        // The range is made after the scroll, so it covers the cells of the page now shown.
        const auto cells = std::views::iota(0, grid.GetVisibleCount());
        ASSERT_TRUE(Await([&] { return std::ranges::all_of(cells, hasPrice); }));
        // The mode shared by the grid must be at least what each cell needs by itself once its
        // price is there.
        for (const int cell : cells)
            EXPECT_LE(grid.ComputeHeaderMode(cell), grid.GetHeaderMode()) << grid.GetCellSymbol(cell);
    }
    page.SavePicture("multi-chart-25");
    // Back to the first symbol, so that the last check can tell whether the refused list moved
    // anything.
    SendMessage(pane.GetSafeHwnd(), WM_SETSYMBOL(first));

    // A locked list stays.
    page.Change<CMultiChartModeData>(pane, [](CMultiChartModeData& settings) { settings.lockSymbol = true; });
    EXPECT_FALSE(SendMessage(pane.GetSafeHwnd(), WM_SETSYMBOLLIST(CListID(kListSymbols, "2330.TW"))));
    EXPECT_EQ(grid.GetCellSymbol(0), first);
}

// As he types it beside the tool bar; what is no symbol would leave the charts without it, and without a word.
TEST(MultiChartSettings, UnderstandTheNameOfTheBenchmark)
{
    CMarketPage page;
    const std::unique_ptr<CModeData> settings = MakeModeData(pane::MultiChart);
    dynamic_cast<CMultiChartModeData&>(*settings).mark = true;
    const std::unique_ptr<CModePropertySheet> sheet = MakeSettingsSheet(pane::MultiChart);
    const auto type = [&sheet](const CString& symbol) {
        std::vector<CWnd*> parts = CMarketPage::ListWindows(*sheet);
        std::erase_if(parts, [](CWnd* part) { return !dynamic_cast<CEdit*>(part); });
        input::SavePicture(*sheet, "multi-chart-settings");
        // ASSERT_GT returns from this lambda alone, which is why the lambda gives back nothing.
        ASSERT_GT(parts.size(), 2u);
        parts[2]->SetFocus(); // after the columns and the rows
        dynamic_cast<CEdit*>(parts[2])->SelectAll();
        input::Type(symbol);
        input::PressKey(VK_RETURN);
    };
    std::unique_ptr<CModeData> edited;
    CString refusal;
    // Edit blocks until the sheet closes, so the steps run while it is open. The unknown "9Z9Z"
    // brings up a box whose text is kept, the sheet stays open, and the second entry ends it.
    input::During({[&] { type("9Z9Z"); }, [&] { refusal = input::AnswerBox(DialogResult::Ok); }, [&] { type("2317"); }},
                  [&] { edited = sheet->Edit(page.GetFrame(), *settings); });
    EXPECT_GE(Find(refusal, "9Z9Z"), 0) << refusal;
    ASSERT_TRUE(edited);
    // The typed code is completed with its market before it is stored.
    EXPECT_EQ(dynamic_cast<CMultiChartModeData&>(*edited).markID, "2317.TW");
}

TEST(MultiChartSettings, OfANewPaneNameTheListThatItWillTake)
{
    CMarketPage page;
    const std::unique_ptr<CModePropertySheet> sheet = MakeSettingsSheet(pane::MultiChart);
    std::vector<CString> shown;
    const auto read = [&] {
        for (CWnd* const part : CMarketPage::ListWindows(*sheet))
            if (dynamic_cast<CComboBox*>(part)) shown.push_back(part->GetWindowText());
        // Escape ends the modal sheet; without it Edit would not return.
        input::PressKey(VK_ESCAPE);
    };
    input::During({read}, [&] { sheet->Edit(page.GetFrame(), *MakeModeData(pane::MultiChart)); });
    KYSymbolListInfo usual;
    const CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    ASSERT_TRUE(lists.GetKYSymbolListInfo(lists.GetDefaultListIdx(), usual, kListUser));
    // Exactly one box shows the name of the default user list; twice would be as wrong as not at
    // all.
    EXPECT_EQ(std::ranges::count(shown, usual.name), 1);
}

// A future that has traded since the evening before stands in the chart of a stock from the morning on.
TEST(MultiChartCell, BenchmarkOfTheEveningBeforeStaysOut)
{
    const CMarketPage page;
    CTAStockKey stock;
    ASSERT_TRUE(stock.Setup("2330.TW"));
    CModeFontSet fonts;
    CMultiChartCell cell;
    cell.SetSymbol(stock, 0);
    cell.Layout({0, 0, 300, 200}, fonts, false, false);
    constexpr int kHour = 3600;
    // The times run 21:00, 23:00, 9:00, 10:00, and the value drops from 80 to 0 overnight. If the
    // evening were joined to the morning, a line would fall from 80 to 0 across the chart.
    const DayCourse benchmark{{{21 * kHour, 80}, {23 * kHour, 80}, {9 * kHour, 0}, {10 * kHour, 0}}};
    const CRect plot = cell.GetPlot();
    const ValueScale scale = cell.GetScale(100);
    EXPECT_TRUE(cell.HitTestLine(benchmark, 100, {plot.left + 20, scale.ToY(0)}));
    // Halfway between 80 and 0 near the right edge is where such a joining line would pass, so
    // nothing may be hit there.
    EXPECT_FALSE(cell.HitTestLine(benchmark, 100, {plot.right - 2, scale.ToY(40)}));
}

// An auction tells its price in place of the last trade's.
TEST(MultiChartCell, TheHeaderHasRoomForThePriceOfATrialMatch)
{
    // The clock is set to 8:50 in the morning, written as milliseconds since midnight.
    const CMarketPage page({.date = 20261224, .millisecond = (8 * 60 + 50) * 60'000});
    CTAStockKey stock;
    ASSERT_TRUE(stock.Setup("2330.TW"));
    stock.UpdateQuote();
    const auto write = [&](int field) { return CalcFieldValue(stock, field).text; };
    // Without a price the texts would be too short to prove anything, so the test waits for one.
    ASSERT_TRUE(Await([&] { return write(field::Price) != kNoText; }));
    const CModeFontSet fonts;
    CMultiChartCell cell;
    // The width grows by one pixel until the header fits in one row, which finds the narrowest
    // such cell. There the space right of the alert mark is at its tightest and must still hold
    // price, change and ratio.
    int width = 0;
    do
        cell.Layout({0, 0, ++width, 200}, fonts, false, false);
    while (cell.ComputeHeaderMode(stock, fonts, "") != CMultiChartCell::OneRow);
    const CString texts = write(field::Price) + write(field::Change) + write(field::ChangeRatio);
    EXPECT_GE(cell.GetPlot().right - cell.GetAlertMarkRect(fonts, "").right,
              fonts.GetFont(FontKind::Digits).GetTextExtent(texts).cx);
}

// The small list of alerts belongs to what was shown, and a second click on a name opens the symbol's own page.
TEST(MultiChartPane, NamesAndMarksLeadOn)
{
    CMarketPage page;
    ASSERT_TRUE(page.GetFrame().OpenLink("page://[Kyro.RCFILE]\\MULTICHART"));
    CMultiChartPaneWnd& pane = page.Find<CMultiChartPaneWnd>();
    CMultiChartBase& grid = pane.GetGrid();
    ASSERT_TRUE(Await([&] { return grid.GetCellKey(1) && grid.GetCellKey(1)->IsQuoteValid(); }));
    IAlertInspector* const inspector = FindAlertInspector(pane);
    ASSERT_TRUE(inspector);
    const CString symbol = grid.GetCellSymbol(1);
    inspector->Show(symbol, AlertSide::None, {100, 100}, grid);
    EXPECT_EQ(inspector->GetSymbol(), symbol);
    // A new list closes the inspector, which then names no symbol.
    SendMessage(pane.GetSafeHwnd(), WM_SETSYMBOLLIST(CListID(kListSymbols, "2330.TW,2317.TW")));
    EXPECT_EQ(inspector->GetSymbol(), "");
    EXPECT_TRUE(pane.CanTakeSymbol("2317.TW"));
    EXPECT_FALSE(pane.CanTakeSymbol("2454.TW"));

    // The new list brings new keys, so the second cell is awaited again before it is clicked.
    ASSERT_TRUE(Await([&] { return grid.GetCellKey(1) != nullptr; }));
    EXPECT_TRUE(page.GetFrame().GetCommandFace(cmd::AddMenuSymbolToList).IsEnabled()) << "an item of the names' menu";
    input::DoubleClick(grid, grid.GetNameRect(1).CenterPoint());
    // The menu's symbol may have the list's text joined behind it, so only the seven characters of
    // "2317.TW" are compared.
    EXPECT_EQ(page.GetFrame().GetMenuSymbol().substr(0, 7), "2317.TW");
}
} // namespace
