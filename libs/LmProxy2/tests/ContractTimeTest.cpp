#include "LmProxy2/ContractTime.h"

#include <gtest/gtest.h>

namespace
{
// The first of January is a Friday. The evening before it belongs to Monday's trading day.
TEST(ContractTime, ANightBeforeAHolidayKeepsItsOwnDate)
{
    constexpr int kMonday = 20270104;
    SetContractDays(kMonday, 20261231);
    const std::tuple<int, int, int> cases[] = {{kMonday, 200000, 20261231},
                                               {kMonday, 13000, 20270101},
                                               {kMonday, 90000, kMonday},
                                               {20270111, 200000, 20270108},
                                               {20270111, 13000, 20270109}};
    for (const auto& [tradingDay, time, date] : cases)
        EXPECT_EQ(ReadContractTime(tradingDay, time).GetDate(), date) << tradingDay << " " << time;
    SetContractDays(0, 0);
}
} // namespace
