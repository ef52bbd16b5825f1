/*
 * Checks how the ring lays out its rows when it is written round, resized and cleared of a symbol.
 * Show turns the places into a string of trade times, so that a whole layout is compared at once.
 */
#include "alerts/trades/TradeRowRing.h"

#include <gtest/gtest.h>

namespace
{
void Add(CTradeRowRing& ring, int first, int last)
{
    for (int number = first; number <= last; ++number)
        ring.Add({.trade = {.time = number}});
}

// "5 - 2 3": each place, and "-" for an empty one.
CString Show(const CTradeRowRing& ring)
{
    CString shown;
    for (int place = 0; place < ring.GetCapacity(); ++place) {
        const CTradeRow* const row = ring.GetRow(place);
        shown += (place > 0 ? " " : "") + (row ? std::to_string(row->trade.time) : CString("-"));
    }
    return shown;
}
} // namespace

TEST(TradeRowRing, WritesRoundAndRoundWithAGapBehindTheNewest)
{
    CTradeRowRing ring;
    EXPECT_EQ(ring.Add({}), -1);
    ring.SetCapacity(4);
    Add(ring, 1, 3);
    EXPECT_EQ(Show(ring), "1 2 3 -");
    // The 4 takes the gap and empties place 0; the 5 then goes to place 0 and empties place 1,
    // where the 2 stood.
    Add(ring, 4, 5);
    EXPECT_EQ(Show(ring), "5 - 3 4");
    EXPECT_EQ(ring.GetNewest(), 0);
    // Three places leave no gap, so the three trades that are left all fit and are laid out from
    // the top.
    ring.SetCapacity(3);
    EXPECT_EQ(Show(ring), "3 4 5") << "so few rows have no gap";
    ring.SetCapacity(6);
    EXPECT_EQ(Show(ring), "3 4 5 - - -");
    EXPECT_EQ(ring.GetNewest(), 2);
}

TEST(TradeRowRing, ForgetsASymbolAndKnowsEachTradeOfTheOthers)
{
    CTradeRowRing ring;
    ring.SetCapacity(5);
    // GetNewest is -1 at first and then 0, 1 and 2, which gives the trades the times 0 to 3: A 0,
    // B 1, A 2, C 3.
    for (const char* const symbol : {"A", "B", "A", "C"})
        ring.Add({.trade = {.symbol = symbol, .time = ring.GetNewest() + 1, .totalVolume = 5}});
    ring.Remove("A");
    EXPECT_EQ(Show(ring), "1 3 - - -");
    EXPECT_EQ(ring.GetNewest(), 1);
    // The bid plays no part, as Has compares only the symbol, the time and the total volume.
    EXPECT_TRUE(ring.Has({.symbol = "C", .time = 3, .bid = 100, .totalVolume = 5}));
    EXPECT_FALSE(ring.Has({.symbol = "C", .time = 3, .totalVolume = 6}));
}
