/*
 * Checks how broker queues and lists are read from what the feed sends. One test parses number
 * rows made by hand, whole and cut short, after it has loaded a book from the page. The other two
 * poll LoadBrokerLists until the names have come, and compare the lists with the quote or with the
 * offers they sent.
 */
#include "RvProxy/DataSets.h"
#include "RvProxy/testing/TestFeed.h"
#include "kyStock/StockKey.h"
#include "tick/brokers/BidAskDepthData.h"
#include "tick/brokers/BrokerTradeEntry.h"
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

    // After the first 0 come the counts of two bid and one ask levels, then the best bid and ask.
    // Next are volume and count for each level, 10 and 1, 20 and 2, 30 and 3. Then come the queue
    // lengths 1, 0 and 2 and their entries, 71 for the first bid and 72 and 73 for the ask.
    const std::vector<int> byLadder = {0, 2, 1, bid, ask, 10, 1, 20, 2, 30, 3, 1, 0, 2, 71, 72, 73};
    ASSERT_TRUE(depth.Parse(key, tick::Brokers + 1, byLadder));
    EXPECT_EQ(depth.GetLevels(kBid), (Levels{{bid, 10, 1, {71}}, {key.FindLowerPrice(bid), 20, 2, {}}}));
    EXPECT_EQ(depth.GetLevels(kAsk), (Levels{{ask, 30, 3, {72, 73}}}));

    // One row is empty, the other announces far more entries than the single 71 that follows.
    for (const std::vector<int>& cut : {std::vector<int>(), std::vector{1, 0, bid, 10, 2'000'000'000, 71}}) {
        EXPECT_FALSE(depth.Parse(key, tick::Brokers, cut));
        // The parse before had left 71 at this place, so kNoInt shows that a failed one keeps
        // nothing old.
        EXPECT_EQ(depth.GetQueueEntry(0, kBid, 0), kNoInt);
    }
}

TEST(BrokerLists, ThoseOfAnEmergingStockMakeItsBook)
{
    CTickPage page;
    page.Open("7501.TW");
    CStockKey& key = page.GetKey();
    key.UpdateTick(tick::Brokers);
    BrokerLists lists;
    ASSERT_TRUE(Await([&] {
        lists = LoadBrokerLists(key);
        // Until the names are there, a broker's name is the same as its id.
        return !lists.buyers.empty() && lists.buyers.front().name != lists.buyers.front().id;
    }));
    EXPECT_EQ(lists.buyers.front().price, key.GetField(field::BidPrice));
    EXPECT_EQ(lists.sellers.at(1).price, key.GetField(Level(field::AskPrice, 1)));
    EXPECT_EQ(lists.sellers.at(1).volume, key.GetField(Level(field::AskVolume, 1)));
}

TEST(BrokerLists, ThoseOfABondHaveShortNamesAndAnEnd)
{
    const auto feed = std::make_shared<TestFeed>();
    feed->symbols = {MakeStock("A001.TW", "公債")};
    feed->symbols[0].type = kTypeBond;
    feed->infoSets[infoset::BondParticipants] = {.rows = {{{"10", "晟岳A票券金融"}, 0}}};
    feed->SetQuote("A001.TW", {{field::ReferencePrice, 10'000}});
    CTickPage page(CTickPage::kMorning, feed);
    page.Open("A001.TW");

    Ticks offers;
    // Row 1 is the only seller, which leaves two buyers more than a list takes. Row 0 has a
    // participant's name, whose last two characters are dropped in the short form; 77 has none and
    // keeps its id.
    for (int row = 0; row < BrokerLists::kMost + 3; ++row) {
        offers.Add({{field::Broker, row == 0 ? "10" : "77"},
                    {field::Price, 10'005 - 5 * row},
                    {field::QueueVolume, 50},
                    {field::QueueSide, row == 1 ? '1' : '0'}});
    }
    feed->GetReceiver().OnTickList("A001.TW", tick::Brokers, offers);
    BrokerLists lists;
    ASSERT_TRUE(Await([&] {
        lists = LoadBrokerLists(page.GetKey());
        return !lists.buyers.empty() && lists.buyers.front().shortName == "晟岳A票券";
    }));
    EXPECT_EQ(std::ssize(lists.buyers), BrokerLists::kMost);
    EXPECT_EQ(lists.sellers.at(0).shortName, "77");
    page.SavePicture("tick_bond");
}
} // namespace
