/*
 * A key follows a morning that FileFeed plays from a file step by step. After each step the test
 * waits until price and number of trades match, then checks the trading date.
 */
#include "RvProxy/testing/FileFeed.h"
#include "RvProxy/testing/MarketHost.h"
#include "kyStock/StockKey.h"
#include "kyUtil/Frequency.h"

namespace
{
TEST(StockKey, FollowsAMorningFromAFile)
{
    const auto feed = std::make_shared<FileFeed>();
    ASSERT_TRUE(feed->Load("Feeds\\Morning.xml"));
    MarketHost host(feed);
    CStockKey key;
    ASSERT_TRUE(key.Setup("2330.TW"));
    key.UpdateQuote();
    key.UpdateTick(tick::Trades);
    EXPECT_TRUE(host.WaitFor([&key] { return key.GetNewHistData(kDay, {}, 3).size() == 2; }));

    // The last step begins a new trading day: price and trades of the day before must be gone.
    constexpr struct {
        int price;
        int trades;
        int date;
    } kAfterSteps[] = {{57500, 1, 20261224}, {57600, 2, 20261224}, {kNoInt, 0, 20261225}};
    for (const auto& step : kAfterSteps) {
        ASSERT_TRUE(feed->PlayStep());
        EXPECT_TRUE(host.WaitFor([&] {
            return key.GetField(field::Price) == step.price && key.GetTickCurrentIndex(tick::Trades) == step.trades;
        })) << step.price;
        EXPECT_EQ(key.GetTradingDate(), step.date);
    }
    EXPECT_FALSE(feed->PlayStep());
}
} // namespace
