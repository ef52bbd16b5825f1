#include "market/MarketPrices.h"
#include "SharedMarket.h"

#include <gtest/gtest.h>

namespace
{
using namespace house;

TEST(MarketPrices, OrdersWaitUntilTheMarketTrades)
{
    MarketPrices brokerage(GetMarket());
    const struct {
        int hour, minute;
        bool isOpen, isOffered;
    } cases[] = {{8, 29, false, false},
                 {8, 45, true, false},
                 {9, 30, true, true},
                 {13, 27, true, false},
                 {13, 31, false, false}};
    for (const auto& [hour, minute, isOpen, isOffered] : cases) {
        SCOPED_TRACE(hour * 100 + minute);
        SetClock({20261228, (hour * 60 + minute) * 60'000}, 0);
        StockPrices prices;
        ASSERT_TRUE(brokerage.GetPrices("2330", prices));
        EXPECT_EQ(brokerage.IsOpen(), isOpen);
        EXPECT_EQ(prices.bid > 0 && prices.ask > prices.bid, isOffered);
        EXPECT_TRUE(prices.lowest < prices.reference && prices.reference < prices.highest);
    }
    StockPrices none;
    EXPECT_FALSE(brokerage.GetPrices("9999", none));
    EXPECT_FALSE(brokerage.GetPrices("TSE", none));
}
} // namespace
