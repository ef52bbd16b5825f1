/*
 * Checks that recent symbols survive saving and loading with the newest first, without doubles and
 * with a limit.
 */
#include "core/testing/TestFolder.h"
#include "symbols/RecentSymbols.h"

namespace
{
TEST(RecentSymbols, KeepTheNewestInOrderAfterARestart)
{
    const CTestFolder folder;
    CRecentSymbols symbols;
    symbols.AddSymbol("old");
    // Fifty fit, so "old" drops out. 0007.TW replaces 0007.tw and moves to the front. "without
    // exchange" pushes out 0001.tw but is gone after loading, which leaves 49.
    for (int code = 1; code <= 50; ++code)
        symbols.AddSymbol(Format("%04d.tw", code));
    symbols.AddSymbol("0007.TW");
    symbols.AddSymbol("without exchange");
    symbols.Save();

    CRecentSymbols next;
    next.Load();
    ASSERT_EQ(next.GetSymbols().size(), 49);
    EXPECT_EQ(next.GetSymbols()[0], "0007.TW");
    EXPECT_EQ(next.GetSymbols()[1], "0050.tw");
    EXPECT_EQ(next.GetSymbols()[48], "0002.tw");
    next.Clear();
    // An empty list has to be saved as well, or the old symbols would return.
    next.Save();
    symbols.Load();
    EXPECT_TRUE(symbols.GetSymbols().empty());
}
} // namespace
