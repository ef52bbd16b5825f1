/*
 * Checks the prices and trades that orders are filled with, by setting the clock and asking
 * MarketPrices about the shared market. One test goes through moments of a day to see when the
 * market is open and when there are offers on both sides. The other takes a day's trades straight
 * from the tape and expects the search on the next day to find the same ones.
 */
#include "market/MarketPrices.h"
#include "SharedMarket.h"

#include "clock/Calendar.h"

#include <algorithm>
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
        // Before trading and in the last minutes the market can be open without a usable pair of
        // prices: 13:27 is open but not offered.
        EXPECT_EQ(prices.bid > 0 && prices.ask > prices.bid, isOffered);
        EXPECT_TRUE(prices.lowest < prices.reference && prices.reference < prices.highest);
    }
    StockPrices none;
    EXPECT_FALSE(brokerage.GetPrices("9999", none));
    EXPECT_FALSE(brokerage.GetPrices("TSE", none));
}

// An order must neither miss the day's lowest price nor get it before it was placed or before it was traded.
TEST(MarketPrices, FindsTheFirstTradeAtAPriceAlsoOnTheNextDay)
{
    constexpr Time kMorning{20261228, (8 * 60 + 45) * 60'000}, kNextDay{20261229, 10 * 60 * 60'000};
    SetClock(kMorning, 0);
    const auto model = GetMarket().GetModel();
    const auto tape = model->GetTape(model->GetListing().Find("2330.TW"), ToTradingDay(kMorning.date));
    std::vector<Trade> trades;
    for (int slot = 0; slot < tape->hours->CountSlots(); ++slot)
        tape->ListTrades(slot, trades);
    // Of equal prices, min and max return the first, and the slots were listed in order, so these
    // are the earliest trades at the extremes. The search has to return the same ones.
    const Trade low = std::ranges::min(trades, {}, &Trade::price);
    const Trade high = std::ranges::max(trades, {}, &Trade::price);

    SetClock(kNextDay, 0);
    MarketPrices brokerage(GetMarket());
    const auto find = [&](int lowest, int highest, Time after, Time until) {
        const auto trade = brokerage.FindTrade("2330", lowest, highest, after, until);
        // A pair of zeros stands for no trade found.
        return trade ? std::pair(trade->price, trade->time.millisecond) : std::pair(0, 0);
    };
    const auto at = [&](int place) { return Time{kMorning.date, place}; };
    EXPECT_EQ(find(0, low.price, kMorning, kNextDay), std::pair(low.price, low.place));
    EXPECT_EQ(find(high.price, tape->limitUp, kMorning, kNextDay), std::pair(high.price, high.place));
    EXPECT_EQ(find(0, low.price - 1, kMorning, kNextDay), std::pair(0, 0));
    // The search ends one millisecond before the lowest trade, so nothing may be found.
    EXPECT_EQ(find(0, low.price, kMorning, at(low.place - 1)), std::pair(0, 0));
    // The start is exclusive: a trade at that very millisecond does not count, though a later one
    // at the same price may.
    EXPECT_NE(find(0, low.price, at(low.place), kNextDay).second, low.place);
    EXPECT_EQ(find(0, tape->limitUp, at((13 * 60 + 27) * 60'000), kNextDay),
              std::pair(trades.back().price, trades.back().place)); // the closing auction
}
} // namespace
