/*
 * Checks days on both sides of week, quarter and half-year borders.
 */
#include "kyKUtil/KUtil.h"
#include "kyUtil/Frequency.h"

namespace
{
TEST(Freq, KnowsWhichDaysAPeriodHolds)
{
    EXPECT_TRUE(Freq::IsSamePeriod(kWeek, 20261228, 20270103)); // Monday to Sunday, across the year
    // A Sunday and the Monday after it belong to different weeks.
    EXPECT_FALSE(Freq::IsSamePeriod(kWeek, 20270103, 20270104));
    EXPECT_TRUE(Freq::IsSamePeriod(kQuarter, 20261001, 20261231));
    EXPECT_FALSE(Freq::IsSamePeriod(kQuarter, 20260930, 20261001));
    EXPECT_FALSE(Freq::IsSamePeriod(kHalfYear, 20260630, 20260701));
}
} // namespace
