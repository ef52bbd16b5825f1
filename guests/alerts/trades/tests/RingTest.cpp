/*
 * Checks where trades stand in a ring of places, how many of them an addition changes, and what is
 * removed or recognised. Add fills a ring with trades whose number is both their time and their
 * moment, and Show writes the places as one text, so that each expectation reads like the table
 * itself.
 */
#include "alerts/trades/TradeRowRing.h"

#include <gtest/gtest.h>

namespace
{
void Add(CTradeRowRing& ring, int first, int last)
{
    for (int number = first; number <= last; ++number)
        ring.Add({.trade = {.time = number}, .moment = CTime(number)});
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
    // Without a capacity there is no place to write to, so nothing changes.
    EXPECT_EQ(ring.Add({}), 0);
    ring.SetCapacity(4);
    Add(ring, 1, 3);
    EXPECT_EQ(Show(ring), "1 2 3 -");
    Add(ring, 4, 5);
    // The fifth trade begins again at the top, and the gap behind it takes the place of trade 2.
    EXPECT_EQ(Show(ring), "5 - 3 4");
    EXPECT_EQ(ring.GetNewest(), 0);
    ring.SetCapacity(3);
    EXPECT_EQ(Show(ring), "3 4 5") << "so few rows have no gap";
    ring.SetCapacity(6);
    EXPECT_EQ(Show(ring), "1 2 3 4 5 -") << "what the smaller table had no room for";
    EXPECT_EQ(ring.GetNewest(), 4);
}

TEST(TradeRowRing, OnlyATradeThatComesLateMovesOthers)
{
    const struct {
        int places;
        int last; // of the trades 2, 4, 6 and so on that are there already
        int added;
        const char* shown;
        int changed;
    } cases[] = {
        {6, 6, 8, "2 4 6 8 - -", 1},
        {6, 6, 6, "2 4 6 6 - -", 1},
        {6, 6, 5, "2 4 5 6 - -", 2},
        {6, 6, 1, "1 2 4 6 - -", 4},
        {6, 14, 13, "13 14 - 8 10 12", 2},
        {6, 14, 9, "12 14 - 8 9 10", 4},
        {6, 14, 5, "14 - 6 8 10 12", 0},
        {3, 8, 5, "6 8 5", 3},
        {3, 8, 3, "8 4 6", 0},
        {1, 2, 3, "3", 1},
        {1, 2, 1, "2", 0},
    };
    for (const auto& each : cases) {
        CTradeRowRing ring;
        ring.SetCapacity(each.places);
        for (int number = 2; number <= each.last; number += 2)
            Add(ring, number, number);
        EXPECT_EQ(ring.Add({.trade = {.time = each.added}, .moment = CTime(each.added)}), each.changed) << each.shown;
        EXPECT_EQ(Show(ring), each.shown);
    }
}

TEST(TradeRowRing, ForgetsASymbolAndKnowsEachTradeOfTheOthers)
{
    CTradeRowRing ring;
    ring.SetCapacity(5);
    // The times become 0, 1, 2 and 3, as GetNewest is read before the row goes in. All moments are
    // equal, so the rows keep the order in which they came.
    for (const char* const symbol : {"A", "B", "A", "C"})
        ring.Add({.trade = {.symbol = symbol, .time = ring.GetNewest() + 1, .totalVolume = 5}});
    // An equal volume removes nothing; only a trade that counts more than the news, 5 against 4,
    // is outdated.
    EXPECT_FALSE(ring.RemoveOutdated({.trade = {.symbol = "A", .totalVolume = 5}}));
    EXPECT_TRUE(ring.RemoveOutdated({.trade = {.symbol = "A", .totalVolume = 4}}));
    EXPECT_EQ(Show(ring), "1 3 - - -");
    EXPECT_EQ(ring.GetNewest(), 1);
    // The bid differs and the trade is still known, while another total volume makes it another
    // trade.
    EXPECT_TRUE(ring.Has({.trade = {.symbol = "C", .time = 3, .bid = 100, .totalVolume = 5}}));
    EXPECT_FALSE(ring.Has({.trade = {.symbol = "C", .time = 3, .totalVolume = 6}}));
}
