/*
 * Drives the product lists in a whole page opened on 2330.TW, with real keys and clicks, and
 * checks their content, cursor, menu and sort order. Rows and quotes arrive some time after a view
 * is chosen, so the tests wait for them before they read or click. Symbols are taken from
 * GetSortedSymbols, which gives them in the order of the rows, so an index there is also a row of
 * the grid.
 */
#include "frame/MainFrame.h"
#include "resources/dialogs/Alerts.h"
#include "testing/Steps.h"
#include "tick/lists/TickProductsWnd.h"
#include "tick/pane/ViewKinds.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
// What one kind of list has to show: fields holds the field of each column from left to right, and
// member is a symbol that must occur exactly once, or null where none is expected by name.
struct ListCase {
    int kind;
    const char* picture;
    std::vector<int> fields;
    const char* member;
};

// As the customer reads it: the head of each column, and what stands below.
TEST(ProductLists, EachShowsWhatBelongsToTheSymbolUnderItsOwnTitles)
{
    CTickPage page;
    CTickPaneWnd& pane = page.Open("2330.TW");
    page.GetFrame().MoveWindow({0, 0, 1600, 900});
    const ListCase cases[] = {
        {tickview::Derived, "tick_derived", {2, 48, 78, 79, 51, 52, 47}, "0050.TW"},
        {tickview::Compared, "tick_compared", {2, 48, 78, 79, 51, 52, 47}, "2303.TW"},
        {tickview::RelatedFutures, "tick_futures", {1, 2, 48, 49, 50, 78, 79, 52, 101, 102, 37, 38}, "FITX*1.TF"},
        {tickview::RelatedWarrants,
         "tick_warrants",
         {1, 2, 207, 49, 50, 48, 78, 79, 51, 52, 209, 210, 213, 254, 212},
         nullptr},
    };
    for (const ListCase& each : cases) {
        SCOPED_TRACE(each.picture);
        auto& view = page.Choose<CTickProductsWnd>(each.kind);
        CProductGridWnd& list = view.GetGrid();
        ASSERT_TRUE(Await([&] { return !list.GetSortedSymbols().empty(); }));
        const std::vector<CString> products = list.GetSortedSymbols();
        for (const CString& product : products) {
            EXPECT_NE(product, "2330.TW");
            // The subtype is asked of warrants alone; for the other kinds the first half is true
            // and settles it.
            EXPECT_TRUE(each.kind != tickview::RelatedWarrants || CStaticKey(product).GetSubType() == 2) << product;
        }
        EXPECT_TRUE(!each.member || std::ranges::count(products, each.member) == 1);
        for (int column = 0; column < std::ssize(each.fields); ++column)
            EXPECT_EQ(list.GetGrid().GetColumnField(column), each.fields[static_cast<std::size_t>(column)]);
        // A key of its own waits for the first product's quote, so that the picture isn't taken
        // before that quote has come.
        CStockKey first;
        first.Setup(products.front());
        first.UpdateQuote();
        EXPECT_TRUE(Await([&] { return first.IsQuoteValid(); }));
        input::Settle();
        page.SavePicture(each.picture);
    }
    EXPECT_EQ(pane.GetSymbolId(), "2330.TW");
}

TEST(ProductLists, KeysMoveTheCursorAndEnterOpensWhatStandsThere)
{
    CTickPage page;
    CTickPaneWnd& pane = page.Open("2330.TW");
    CProductGridWnd& list = page.Choose<CTickProductsWnd>(tickview::Compared).GetGrid();
    ASSERT_TRUE(Await([&] { return list.GetSortedSymbols().size() > 3; }));
    const std::vector<CString> products = list.GetSortedSymbols();

    input::PressKey(VK_DOWN);
    input::PressKey(VK_DOWN);
    input::PressKey(VK_UP);
    // From row 0 the cursor went to 1, to 2 and back to 1. The page keeps its symbol meanwhile, as
    // only Enter opens one.
    EXPECT_EQ(list.GetSelectedSymbol(), products[1]);
    EXPECT_EQ(pane.GetSymbolId(), "2330.TW");
    input::PressKey(VK_RETURN);
    EXPECT_TRUE(Await([&] { return pane.GetSymbolId() == products[1]; }));
    EXPECT_TRUE(Await([&] {
        const std::vector<CString> others = list.GetSortedSymbols();
        // The list now belongs to the opened symbol, which must not be among its own products. An
        // empty list would pass the count as well, hence the first condition.
        return !others.empty() && std::ranges::count(others, products[1]) == 0;
    }));
}

// The last item of the menu.
TEST(ProductLists, AnAlertFromTheMenuOfANameIsSetForThatSymbol)
{
    CTickPage page;
    page.Open("2330.TW");
    CProductGridWnd& list = page.Choose<CTickProductsWnd>(tickview::Compared).GetGrid();
    ASSERT_TRUE(Await([&] { return list.GetSortedSymbols().size() > 3; }));
    // Row 1 rather than the first, so that the symbol under the mouse differs from the one the
    // cursor starts on.
    const CRect name = list.GetGrid().GetCellRect(1, 0);
    CString symbol;
    // In a menu that has just opened, Up goes round to the last item.
    const auto choose = [] {
        input::PressKey(VK_UP);
        input::PressKey(VK_RETURN);
    };
    // If no dialog with the box is found, symbol stays empty and the comparison at the end fails.
    // Escape is pressed either way.
    const auto look = [&symbol] {
        auto* const opened = dynamic_cast<CDialog*>(GetActiveWindow());
        const CEdit* const box = opened ? opened->GetDlgItem(dialog::AlertSetup::Symbol) : nullptr;
        if (box) symbol = box->GetWindowText();
        input::PressKey(VK_ESCAPE);
    };
    // Both steps are handed over before the click, because the menu and then the dialog stand open
    // while it is still being handled.
    input::During({choose, look}, [&] {
        input::Click(list.GetGrid(), {name.left + 30, name.CenterPoint().y}, input::Button::Right);
    });
    EXPECT_EQ(symbol, list.GetSortedSymbols()[1]);
}

// By the change of the day: the first click puts the largest on top.
TEST(ProductLists, TheirOrderStaysOnAnotherSymbolAndAfterAnotherView)
{
    CTickPage page;
    CTickPaneWnd& pane = page.Open("2330.TW");
    page.GetFrame().MoveWindow({0, 0, 1600, 900});
    // False while any quote is missing, so that Await goes on. Equal neighbours are in order: 300,
    // 120, 120, -50 passes, 120, 300 doesn't. The size is checked because an empty list would
    // count as sorted.
    const auto isSorted = [](CProductGridWnd& list) {
        std::vector<int> changes;
        for (const CString& product : list.GetSortedSymbols()) {
            CStockKey key;
            key.Setup(product);
            key.UpdateQuote();
            if (!key.IsQuoteValid()) return false;
            changes.push_back(key.GetField(field::ChangeRatio));
        }
        return changes.size() > 3 && std::ranges::is_sorted(changes, std::greater());
    };
    for (const int kind : {tickview::Derived, tickview::Compared}) {
        SCOPED_TRACE(kind);
        // The round before ended on 2303.TW, so each one starts again from the same symbol.
        page.Show("2330.TW");
        CProductGridWnd& list = page.Choose<CTickProductsWnd>(kind).GetGrid();
        ASSERT_TRUE(Await([&] { return list.GetSortedSymbols().size() > 3; }));
        // Columns count from 0, so this is the fourth, the same 3 that the mode data must hold at
        // the end.
        input::Click(list.GetGrid(), list.GetGrid().GetHeaderCellRect(3).CenterPoint());
        EXPECT_TRUE(Await([&] { return isSorted(list); }));

        page.Show("2303.TW");
        EXPECT_TRUE(Await([&] { return isSorted(list); }));
        // The order survives a new symbol, but scrolling and cursor go back to the top.
        EXPECT_EQ(std::pair(list.GetTopRow(), list.GetSelRow()), std::pair(0, 0));
        page.Choose<CTickChildWnd>(tickview::Trades);
        // Asked for again after the other view, so that nothing depends on the former reference.
        CProductGridWnd& again = page.Choose<CTickProductsWnd>(kind).GetGrid();
        EXPECT_TRUE(Await([&] { return isSorted(again); }));
        EXPECT_EQ(again.GetSortState(), SortState::Descending);
    }
    page.SavePicture("tick_compared_sorted");
    EXPECT_EQ(pane.GetModeData()->compareSortedCol, 3);
}
} // namespace
