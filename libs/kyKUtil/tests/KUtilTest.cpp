#include "kyKUtil/KUtil.h"
#include "kyUtil/Frequency.h"

namespace
{
TEST(KUtil, TodaysValueCountsOnce)
{
    struct Case {
        int frequency;
        MergeDates dates;
        MergeAction action;
    };
    constexpr Case kCases[] = {
        {kDay, {20261225, 20261224, 20261225, 20261225}, MergeAction::ReplaceRecord},
        {kDay, {20261225, 20261225, 20261225, 20261225}, MergeAction::ReplaceValues},
        {kMinute5, {20261225, 20261224, 20261225, 20261225}, MergeAction::ReplaceRecord},
        {kWeek, {20261224, 20261224, 20261225, 20261225}, MergeAction::AddValues},
        {kWeek, {20261225, 20261225, 20261225, 20261225}, MergeAction::Leave},
        {kWeek, {20261225, 20261225, 20261228, 20261228}, MergeAction::ReplaceRecord},
        {kMonth, {20261130, 20261130, 20261201, 20261201}, MergeAction::ReplaceRecord},
        {kDay, {20261225, 20261224, 0, 20261225}, MergeAction::Leave},
        {kDay, {20261225, 20261224, 20261223, 20261225}, MergeAction::Leave},
    };
    for (const Case& day : kCases)
        EXPECT_EQ(KUtil::GetMergeAction(day.frequency, day.dates), day.action)
            << day.frequency << " " << day.dates.header;
}

TEST(Freq, KnowsWhichDaysAPeriodHolds)
{
    EXPECT_TRUE(Freq::IsSamePeriod(kWeek, 20261228, 20270103)); // Monday to Sunday, across the year
    EXPECT_FALSE(Freq::IsSamePeriod(kWeek, 20270103, 20270104));
    EXPECT_TRUE(Freq::IsSamePeriod(kQuarter, 20261001, 20261231));
    EXPECT_FALSE(Freq::IsSamePeriod(kQuarter, 20260930, 20261001));
    EXPECT_FALSE(Freq::IsSamePeriod(kHalfYear, 20260630, 20260701));
}
} // namespace
