/*
 * Checks the order that GetMoment gives to trades of a stock and of a future whose day begins at
 * 15:00, with trading dates set through the host's feed.
 */
#include "RvProxy/testing/MarketHost.h"
#include "alerts/trades/TradeInbox.h"

#include <gtest/gtest.h>

// The evening's trades of a future are later than the stocks' day, and those after midnight later still.
TEST(TradeInbox, TradesOfAllMarketsStandInTheirOrderAtNightToo)
{
    FeedSymbol future = MakeStock("TXF.TF", "台指期");
    future.exchange = kExchTF;
    // The first session begins at 15:00, and the 500 of the second is the smaller number; by that
    // GetMoment knows that midnight lies within the trading day.
    future.tradeTimes = {15002400, 500, 8451345, -1};
    MarketHost host({MakeStock("2330.TW", "晨曜"), future});
    host.feed.BeginDay(kExchTF, 20261225);
    host.Settle();
    constexpr int kHour = 3600;
    const AlertTrade trades[] = {{.symbol = "2330.TW", .time = 9 * kHour},
                                 {.symbol = "2330.TW", .time = 13 * kHour},
                                 {.symbol = "TXF.TF", .time = 15 * kHour},
                                 {.symbol = "TXF.TF", .time = 23 * kHour},
                                 {.symbol = "TXF.TF", .time = kHour / 2},
                                 {.symbol = "TXF.TF", .time = 9 * kHour}};
    // With less_equal as the order, equal neighbours fail too, so each moment must be later than
    // the one before it.
    EXPECT_TRUE(std::ranges::is_sorted(trades, std::ranges::less_equal(), GetMoment));

    host.feed.BeginDay(kExchTW, 20261225);
    host.feed.BeginDay(kExchTF, 20261228);
    host.feed.GetReceiver().OnClock(20261225, 160000);
    EXPECT_LT(GetMoment(trades[2]), GetMoment({.symbol = "2330.TW", .time = 16 * kHour})) << "Monday begins on Friday";
}
