/*
 * Puts a symbol grid on a page and works it by mouse and by size: a click on a head sorts, a
 * narrower window drops columns, and a double click hands the symbol to the pane. The expected
 * order is worked out from separately subscribed keys.
 */
#include "testing/Steps.h"
#include "tick/lists/SymbolGridWnd.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
using Symbols = std::vector<CString>;

TEST(SymbolGrid, ItSortsByItsHeadsDropsColumnsWithoutRoomAndGivesItsSymbolToThePage)
{
    CTickPage page;
    CTickPaneWnd& pane = page.Open("2330.TW");
    CSymbolGridWnd list;
    ASSERT_TRUE(list.Create(pane, 1, {0, 100, 500, 300}));
    list.SetFonts(*pane.GetModeData());
    list.SetupColumns({{2}, {field::Price}, {field::Time, {}, 2}, {field::TotalVolume, {}, 1}});
    const Symbols symbols = {"1101.TW", "2330.TW", "0050.TW"};
    list.SetSymbolIds(symbols);
    list.ShowWindow(true);
    list.BringWindowToTop();
    CQuoteGridWnd& grid = list.GetGrid();

    std::map<CString, CStockKey> keys;
    for (const CString& symbol : symbols) {
        keys[symbol].Setup(symbol);
        keys[symbol].UpdateQuote();
    }
    // Prices are whole numbers with decimals of their own for each symbol, so they are scaled
    // before they are compared: 10050 with two decimals is 100.5.
    const auto getPrice = [&](const CString& symbol) {
        keys[symbol].UpdateQuote();
        return keys[symbol].GetField(field::Price) / std::pow(10, keys[symbol].GetDecimalPt());
    };
    ASSERT_TRUE(
        Await([&] { return std::ranges::all_of(symbols, [&](const CString& id) { return getPrice(id) > 0; }); }));
    list.SetSymbolIds(symbols);
    Symbols byPrice = symbols;
    std::ranges::sort(byPrice, std::greater(), getPrice);
    // If the given order were already that by price, the click below would prove nothing.
    ASSERT_NE(byPrice, symbols);

    // Half the height above the first row is the middle of the head.
    input::Click(grid, {grid.GetCellRect(0, 1).CenterPoint().x, grid.GetCellRect(0, 1).top / 2});
    EXPECT_EQ(list.GetSortedSymbols(), byPrice);
    EXPECT_EQ(list.GetSelectedSymbol(), symbols.front());
    input::SavePicture(list, "tick_symbol_grid");

    // Narrows the list until the column ranked 2 goes; the one ranked 1 must still be there.
    for (int right = 500; right > 0 && grid.GetColumn(2).isShown; right -= 10)
        list.MoveWindow({0, 100, right, 300});
    EXPECT_TRUE(grid.GetColumn(3).isShown);

    const CRect last = grid.GetCellRect(2, 0);
    input::DoubleClick(grid, {last.left + grid.GetCursorMarkWidth(0) + 10, last.CenterPoint().y});
    EXPECT_TRUE(Await([&] { return pane.GetSymbolId() == byPrice.back(); }));

    // The cursor's mark stands in the first column that is left.
    list.SetupColumns({{field::ID, {}, 2}, {field::Name}, {field::Price, {}, 1}});
    list.MoveWindow({0, 100, 120, 300});
    EXPECT_FALSE(grid.GetColumn(0).isShown);
    EXPECT_GT(grid.GetCursorMarkWidth(1), 0);
    input::SavePicture(list, "tick_symbol_grid_narrow");
}
} // namespace
