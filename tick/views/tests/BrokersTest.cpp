/*
 * Loads broker depth from an opened tick page, then parses hand-made numbers into the same object.
 * The page's bid and ask are read first, because the expected levels are built on them.
 */
#include "kyStock/StockKey.h"
#include "tick/brokers/BidAskDepthData.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
using Levels = std::vector<CBidAskDepthLevel>;
constexpr auto kBid = CBidAskDepthData::Bid, kAsk = CBidAskDepthData::Ask;

TEST(BidAskDepth, BothFormsAreReadAndNothingBeyondTheirEnd)
{
    CTickPage page;
    page.Open("00005.HK");
    CStockKey& key = page.GetKey();
    const int bid = key.GetField(field::BidPrice), ask = key.GetField(field::AskPrice);
    CBidAskDepthData depth;
    key.UpdateTick(tick::Brokers);
    ASSERT_TRUE(Await([&] { return depth.Load(key, tick::Brokers); }));
    EXPECT_EQ(depth.GetLevels(kBid).front().price, bid);
    EXPECT_EQ(depth.GetLevels(kAsk).front().price, ask);
    EXPECT_GT(depth.GetQueueCount(0, kAsk), 0);

    // After the leading 0 come two bid levels and one ask level, the best prices, volume and count
    // pairs (10 1, 20 2, 30 3), queue lengths 1, 0, 2 and the entries 71 to 73.
    const std::vector<int> byLadder = {0, 2, 1, bid, ask, 10, 1, 20, 2, 30, 3, 1, 0, 2, 71, 72, 73};
    ASSERT_TRUE(depth.Parse(key, tick::Brokers + 1, byLadder));
    EXPECT_EQ(depth.GetLevels(kBid), (Levels{{bid, 10, 1, {71}}, {key.FindLowerPrice(bid), 20, 2, {}}}));
    EXPECT_EQ(depth.GetLevels(kAsk), (Levels{{ask, 30, 3, {72, 73}}}));

    // The second list claims two billion entries and holds one. A refused parse must also drop the
    // 71 read before.
    for (const std::vector<int>& cut : {std::vector<int>(), std::vector{1, 0, bid, 10, 2'000'000'000, 71}}) {
        EXPECT_FALSE(depth.Parse(key, tick::Brokers, cut));
        EXPECT_EQ(depth.GetQueueEntry(0, kBid, 0), kNoInt);
    }
}
} // namespace
