/*
 * Checks that prices and pixel rows convert into each other without loss, and that scale steps
 * come out at the expected values.
 */
#include "chart/ValueScale.h"

#include <gtest/gtest.h>

TEST(ValueScale, EveryRowComesBackFromItsValue)
{
    const ValueScale scale{.low = 98.5, .high = 103.25, .top = 10, .bottom = 310};
    EXPECT_EQ(scale.ToY(103.25), 10);
    EXPECT_EQ(scale.ToY(98.5), 310);
    // Runs past both ends of the scale, so rows above 10 and below 310 must survive too.
    for (int y = -50; y < 400; ++y)
        ASSERT_EQ(scale.ToY(scale.ToValue(y)), y);
    EXPECT_LT(scale.ToY(1e300), -1000);
    // Low equals high here, and the value lands halfway: (0 + 100) / 2 = 50.
    EXPECT_EQ((ValueScale{5, 5, 0, 100}.ToY(5)), 50);
}

TEST(ValueScale, StepsAreRoundAndLeaveRoomForTheirLabels)
{
    const struct {
        ValueScale scale;
        double unit;
        std::vector<double> values;
    } cases[] = {
        {{3, 17, 0, 100}, 0, {5, 10, 15}},
        {{-12, 27, 0, 100}, 0, {-10, 0, 10, 20}},
        {{0, 2, 0, 300}, 1, {0, 1, 2}},
        {{0, 100, 0, 100}, 25, {0, 50, 100}},
        {{0, 10, 0, 100}, 3, {0, 3, 6, 9}},
        {{7, 7, 0, 100}, 0, {}},
    };
    for (const auto& [scale, unit, values] : cases)
        EXPECT_EQ(scale.GetRoundValues(20, unit), values) << scale.low << " to " << scale.high;
}
