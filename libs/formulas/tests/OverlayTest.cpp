#include "formulas/Overlay.h"

#include "formulas/tests/Formulas.h"

namespace
{
// The chart has room for new bars at its right end, and more of it than the leading spans need.
TEST(Ichimoku, DrawsItsLeadingSpansAheadAndItsLaggingLineBehind)
{
    constexpr int kData = 100;
    constexpr int kPositions = 132;
    std::vector<TestBar> days;
    for (int i = 0; i < kPositions; ++i)
        days.push_back(i < kData ? TestBar{.high = i + 1, .low = i - 1, .close = i} : TestBar{});
    CTAResults results(days.size());
    ASSERT_TRUE(CalcIKH(MakeBars(days), results, std::array{9, 26, 52}, kPositions, 0, kPositions, kData));

    struct Line {
        int slot;
        int first;
        int last;
        double valueAtLast;
    };
    // Each line is the middle of its window.
    for (const Line& line :
         {Line{0, 8, 99, 95}, {1, 25, 99, 86.5}, {2, 0, 73, 99}, {3, 51, 125, 90.75}, {4, 77, 125, 73.5}}) {
        for (int i = 0; i < kPositions; ++i)
            EXPECT_EQ(results[i].GetValue(line.slot) != kNoReal, i >= line.first && i <= line.last)
                << "slot " << line.slot << ", position " << i;
        EXPECT_EQ(results[line.last].GetValue(line.slot), line.valueAtLast) << "slot " << line.slot;
    }
}
} // namespace
