#include "KYPVHssion/SessionArray.h"
#include "core/Text.h"

namespace
{
// "price:low-high=volume" of each row, the lowest price first.
std::vector<std::string> Describe(const CSessionArray& rows)
{
    std::vector<std::string> texts;
    for (const CSession& row : rows.fnGetSessions(SessionOrder::Price))
        texts.push_back(Format("%d:%d-%d=%g", row.price, row.low, row.high, row.volume));
    return texts;
}

using Rows = std::vector<std::string>;

TEST(SessionArray, AddsUpWhatWasTradedAtAPrice)
{
    CSessionArray rows;
    for (const auto& [price, volume] : {std::pair{102, 5.0}, {100, 1.0}, {102, 2.0}, {101, 3.0}})
        EXPECT_TRUE(rows.fnReplaceTick(price, volume));
    EXPECT_FALSE(rows.fnReplaceTick(103, 0));
    EXPECT_EQ(Describe(rows), (Rows{"100:100-100=1", "101:101-101=3", "102:102-102=7"}));
    EXPECT_EQ(rows.fnGetSessions(SessionOrder::Volume).front().price, 102);
}

TEST(SessionArray, JoinsRangesThatMeet)
{
    CSessionArray rows;
    rows.fnAddRange({10, 10, 12, 4});
    rows.fnAddRange({20, 18, 22, 9});
    rows.fnAddRange({14, 12, 19, 5});
    EXPECT_EQ(Describe(rows), (Rows{"20:10-22=18"}));
    EXPECT_FALSE(rows.fnAddRange({5, 6, 4, 1}));
}

TEST(SessionArray, ShrinksWithoutLosingVolumeOrPrices)
{
    CSessionArray rows;
    for (int price = 0; price < 1000; ++price)
        rows.fnReplaceTick(price, price + 1);
    EXPECT_EQ(rows.fnShrink(320), 320);
    double sum = 0;
    int next = 0;
    for (const CSession& row : rows.fnGetSessions(SessionOrder::Price)) {
        EXPECT_EQ(row.low, next);
        EXPECT_EQ(row.price, row.high); // traded most there
        next = row.high + 1;
        sum += row.volume;
    }
    EXPECT_EQ(next, 1000);
    EXPECT_EQ(sum, 500500);
}
} // namespace
