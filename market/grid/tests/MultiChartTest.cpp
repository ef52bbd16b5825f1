/*
 * Checks the grid's paging, scale and settings as plain values, then drives a real pane. In the
 * pane test each step starts from the state the previous one left, so their order matters.
 */
#include "market/grid/MultiChartPaneWnd.h"

#include "market/testing/MarketPage.h"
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
    // Page down ends at the count less one page, but not below 0: 20 - 9 = 11, 19 - 9 = 10, 7 - 5
    // = 2, and 4 symbols on a page of 9 stay at 0.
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
    // Index 8 is the last on the first page and 9 opens the second. Index 19 would belong to a
    // page from 18, which is moved back to 11.
    EXPECT_EQ(pages.GetStartFor(8), 0);
    EXPECT_EQ(pages.GetStartFor(9), 9);
    EXPECT_EQ(pages.GetStartFor(19), 11); // the last page is full
}

TEST(MultiChartScale, HoldsWholePercents)
{
    // The values fit a change cut to whole percents and then raised to a full hundred, at least
    // 100: 100.9 stays at 100, 234 becomes 300.
    for (const auto& [change, scale] : {std::pair{0.0, 100}, {0.4, 100}, {100.0, 100}, {100.9, 100}, {234.0, 300}})
        EXPECT_EQ(GetWholePercentScale(change), scale) << change;
}

TEST(MultiChartSettings, AreRepairedAndReadFromLinks)
{
    CMultiChartModeData settings;
    settings.SetFromParamString("x|1,MINE;MC,5,2");
    EXPECT_EQ(settings.listID, CListID(kListUser, "MINE"));
    EXPECT_EQ(settings.GetCellCount(), 10);
    // Four columns with the two rows from before make 8.
    settings.SetFromParamString(";MC,4");
    EXPECT_EQ(settings.GetCellCount(), 8);
    // The letters must be capitals, so this changes nothing.
    settings.SetFromParamString(";mc,1,1");
    EXPECT_EQ(settings.GetCellCount(), 8);
    // Both 0 and 9 are out of range and become 3, which makes 9 cells.
    settings.SetFromParamString(";MC,0,9");
    EXPECT_EQ(settings.GetCellCount(), 9);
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
        // The number is checked too, because a grid without cells would pass the loop.
        return grid.GetVisibleCount() == 9;
    };
    ASSERT_TRUE(Await(isFull));
    page.SavePictures(pane, {1100, 760}, "multi-chart");
    page.SavePictures(pane, {420, 300}, "multi-chart-small");
    EXPECT_GE(grid.GetHalfScale(), 100);

    // Its pages follow the wheel, and a symbol that another pane shows.
    const CString first = grid.GetCellSymbol(0), second = grid.GetCellSymbol(1);
    // One line moves this grid by a single symbol, so the second one comes to the front.
    grid.ScrollBy(SB_LINEDOWN);
    EXPECT_EQ(grid.GetCellSymbol(0), second);
    ASSERT_TRUE(Await(isFull));
    // A symbol sent from outside turns the grid back to the page that holds it.
    SendMessage(pane.GetSafeHwnd(), WM_SETSYMBOL(first));
    EXPECT_EQ(grid.GetCellSymbol(0), first);

    // A benchmark stands in every chart, and one row scrolls to the right.
    page.Change<CMultiChartModeData>(pane, [](CMultiChartModeData& settings) {
        settings.mark = settings.volChart = true;
        settings.markID = "TSE.TW";
        settings.row = 1;
        settings.col = 4;
    });
    // Awaited, since the benchmark and the courses of the new cells need not be there right after
    // the change.
    EXPECT_TRUE(Await([&] { return grid.GetBenchmarkKey() && !grid.GetCell(0).GetCourse().points.empty(); }));
    EXPECT_TRUE(grid.GetPages().IsLevel());
    page.SavePictures(pane, {1100, 300}, "multi-chart-row");

    // A locked list stays.
    page.Change<CMultiChartModeData>(pane, [](CMultiChartModeData& settings) { settings.lockSymbol = true; });
    // The list is refused, and the first cell proves that the old one still stands.
    EXPECT_FALSE(SendMessage(pane.GetSafeHwnd(), WM_SETSYMBOLLIST(CListID(kListSymbols, "2330.TW"))));
    EXPECT_EQ(grid.GetCellSymbol(0), first);
}
} // namespace
