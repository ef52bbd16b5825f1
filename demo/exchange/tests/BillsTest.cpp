/*
 * Checks one day's series of bill deals: that changes refer to deals told before them, and that
 * reading from a later entry gives the same series without its beginning.
 */
#include "exchange/Bills.h"

#include "RvProxy/RvTypes.h"
#include "SharedMarket.h"
#include "clock/Calendar.h"

#include <gtest/gtest.h>

namespace house
{
TEST(Bills, EveryChangeIsOneOfAnEarlierDeal)
{
    constexpr int kEvening = 18 * 3'600'000;
    const auto model = GetMarket().GetModel();
    const auto tape = model->GetTape(model->GetListing().Find("SIRQ.TW"), ToTradingDay(Market::TradingDateOf(kExchTW)));
    const Ticks deals = ListBillDeals(*tape, 0, kEvening);
    std::map<int, int> corrected;
    std::set<int> made, cancelled;
    for (int entry = 0; entry < deals.GetCount(); ++entry) {
        const int number = deals.GetInt(entry, field::DealNumber);
        switch (deals.GetInt(entry, field::DealState)) {
        // A new deal needs a number not used before. The continue goes past the check below, which
        // is meant for changes.
        case 0: EXPECT_TRUE(made.insert(number).second); continue;
        case 1: ++corrected[number]; break;
        default: cancelled.insert(number);
        }
        EXPECT_TRUE(made.contains(number)) << entry;
    }
    EXPECT_GT(made.size(), 200U);
    EXPECT_FALSE(cancelled.empty());
    // Some deal must have been corrected exactly twice, so that a repeated correction is covered
    // too.
    EXPECT_TRUE(std::ranges::any_of(corrected, [](const auto& each) { return each.second == 2; }));

    // The feed asks for what has come since.
    for (int from = 1; from < 60; ++from)
        EXPECT_EQ(ListBillDeals(*tape, from, kEvening).GetInt(0, field::DealNumber),
                  deals.GetInt(from, field::DealNumber))
            << from;
}
} // namespace house
