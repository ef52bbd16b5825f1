/*
 * Checks the special and odd-lot trades that are told to the program against the tapes they come
 * from. Each test puts a Quote together from a security and its tape, with the tape of the odd
 * lots where it is needed, and hands it to the listing functions with a time of day. The fixture
 * holds the clock at noon, which fixes the trading date, but the time that is handed in may be
 * later.
 */
#include "RvProxy/RvTypes.h"
#include "SharedMarket.h"
#include "clock/Calendar.h"
#include "exchange/Market.h"
#include "exchange/TradeLists.h"

#include <gtest/gtest.h>

namespace house
{
using SpecialTrades = Noon;
using OddTrades = Noon;

// The feed asks for what has come since.
TEST_F(SpecialTrades, AreTheSameInPiecesAndAsAWhole)
{
    Market& market = GetMarket();
    const auto model = market.GetModel();
    const int place = model->GetListing().Find("00005.HK");
    const int day = ToTradingDay(Market::TradingDateOf(kExchHK));
    const Quote quote{.security = &model->GetListing()[place], .tape = model->GetTape(place, day)};
    constexpr int kEvening = 18 * 3'600'000;
    // Each list goes with the field that is compared besides the mark and the volume.
    for (const auto& [list, more] : {std::pair{&ListMarks, field::MarkedTrade}, {&ListAllTrades, field::UsualTrade}}) {
        const Ticks whole = list(quote, 0, kEvening);
        ASSERT_GT(whole.GetCount(), 50);
        // Tries each start up to 40 and then every 17th, thus 57, 74 and so on, which keeps long
        // lists quick.
        for (int from = 1; from < whole.GetCount(); from += from < 40 ? 1 : 17) {
            const Ticks rest = list(quote, from, kEvening);
            // The rest begins with the trade numbered from, so its row 0 is compared with that row
            // of the whole.
            ASSERT_EQ(rest.GetCount(), whole.GetCount() - from) << from;
            for (const int field : {int{field::Mark}, int{more}, int{field::Volume}})
                EXPECT_EQ(rest.GetInt(0, field), whole.GetInt(from, field)) << from;
        }
    }
}

TEST_F(OddTrades, AreComparedWithTheLastWholeLotsBeforeThem)
{
    constexpr int kNoon = 12 * 3'600'000;
    const auto model = GetMarket().GetModel();
    const int day = ToTradingDay(Market::TradingDateOf(kExchTW));
    for (const char* const id : {"2330.TW", "3105.TW"}) {
        const int place = model->GetListing().Find(id);
        const Quote quote{.security = &model->GetListing()[place],
                          .tape = model->GetTape(place, day),
                          .oddLots = model->GetOddLots(place, day)};
        const Ticks told = ListTicks(quote, tick::OddTrades, 0, kNoon);
        ASSERT_GT(told.GetCount(), 50) << id;
        // Both lists begin at the first trade and end at noon, so the index here is also the row
        // in told.
        ForEachTrade(*quote.oddLots, 0, kNoon, [&](const Trade& odd, int index) {
            // Until gives the last trade in whole lots up to the moment of the odd one. Prices are
            // in hundredths: a gap of 150 must be told as 1.50.
            const double gap = odd.price - quote.tape->Until(odd.place).last.price;
            EXPECT_NEAR(told.GetReal(index, field::Basis), gap / 100, 0.001) << id << ' ' << index;
        });
    }
}

TEST_F(OddTrades, AreOrderedAroundTheLikelyPriceOfTheClosingAuction)
{
    const auto model = GetMarket().GetModel();
    const int day = ToTradingDay(Market::TradingDateOf(kExchTW));
    const int place = model->GetListing().Find("2330.TW");
    const Quote quote{.security = &model->GetListing()[place],
                      .tape = model->GetTape(place, day),
                      .oddLots = model->GetOddLots(place, day)};
    // All three minutes lie between 13:25 and the match at 13:30, when there is only a likely
    // price.
    for (const int minute : {25, 27, 29}) {
        const Fields told = AllFields(quote, (13 * 60 + minute) * 60'000);
        EXPECT_LT(told.GetInt(field::OddBid), told.GetInt(field::OddTrialPrice)) << minute;
        EXPECT_GT(told.GetInt(field::OddAsk), told.GetInt(field::OddTrialPrice)) << minute;
    }
}
} // namespace house
