/*
 * Checks that a marquee's feed goes round its symbols from the newest back, and shows each with
 * its latest trade.
 */
#include "alerts/trades/DUDMarqueeWnd.h"

#include <gtest/gtest.h>

TEST(MarqueeFeed, LetsEachSymbolPassHoweverOftenOneTrades)
{
    DUDMarqueeFeed feed;
    const auto trade = [&feed](const char* symbol, int time) {
        // The volume is never 0 here, since that stands for a new day below.
        feed.Add({.trade = {.symbol = symbol, .time = time, .totalVolume = time + 1}});
    };
    EXPECT_FALSE(feed.Next());
    for (const char* const symbol : {"A", "B", "C"})
        trade(symbol, 0);
    CString shown;
    for (int time = 1; time <= 7; ++time) {
        trade("C", time);
        const std::optional<CTradeRow> next = feed.Next();
        ASSERT_TRUE(next);
        shown += Format("%s%d ", next->trade.symbol, next->trade.time);
    }
    // C2, C3, C5 and C6 are replaced before C's turn comes.
    EXPECT_EQ(shown, "C1 B0 A0 C4 B0 A0 C7 ");
    feed.Add({.trade = {.symbol = "B", .totalVolume = 0}});
    EXPECT_EQ(feed.GetRows().size(), 2u) << "its new day has begun without a trade";
}
