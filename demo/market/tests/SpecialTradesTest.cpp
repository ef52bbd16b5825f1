/*
 * Checks that lists of trades asked for from some entry onwards agree with the whole list. It
 * takes both kinds of list for one Hong Kong stock in the evening and compares the length and the
 * first entry of each rest.
 */
#include "RvProxy/AllTrades.h"
#include "RvProxy/RvTypes.h"
#include "SharedMarket.h"
#include "clock/Calendar.h"
#include "market/Market.h"
#include "market/TradeLists.h"

#include <gtest/gtest.h>

namespace house
{
// The feed asks for what has come since.
TEST(SpecialTrades, AreTheSameInPiecesAndAsAWhole)
{
    Market& market = GetMarket();
    const auto model = market.GetModel();
    const int place = model->GetListing().Find("00005.HK");
    const int day = ToTradingDay(Market::TradingDateOf(kExchHK));
    const Quote quote{.security = &model->GetListing()[place], .tape = model->GetTape(place, day)};
    constexpr int kEvening = 18 * 3'600'000;
    for (const auto& [list, more] : {std::pair{&ListMarks, field::MarkedTrade}, {&ListAllTrades, field::UsualTrade}}) {
        const Ticks whole = list(quote, 0, kEvening);
        // With more than 50 entries the loop below gets past its single steps.
        ASSERT_GT(whole.GetCount(), 50);
        // Tries each start up to 40, then strides of 17, such as 57 and 74, to save time.
        for (int from = 1; from < whole.GetCount(); from += from < 40 ? 1 : 17) {
            const Ticks rest = list(quote, from, kEvening);
            ASSERT_EQ(rest.GetCount(), whole.GetCount() - from) << from;
            for (const int field : {int{field::Mark}, int{more}, int{field::Volume}})
                EXPECT_EQ(rest.GetInt(0, field), whole.GetInt(from, field)) << from;
        }
    }
}
} // namespace house
