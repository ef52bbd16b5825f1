/*
 * Checks how trading hours become positions on a time axis and how those hours are adjusted, and
 * at the end the hit test of a line segment. Times are seconds since midnight, and an offset
 * counts only the seconds inside sessions. Sessions stand in trading order, so one after midnight
 * can follow one of the evening.
 */
#include "chart/TimeAxis.h"

#include "chart/Sketch.h"

#include <gtest/gtest.h>

namespace
{
constexpr int At(int hour, int minute = 0) { return hour * 3600 + minute * 60; }
using Sessions = std::vector<SessionHours>;
const Sessions kLunch = {{At(9), At(12)}, {At(13), At(16)}};
const Sessions kNight = {{At(15), At(24)}, {0, At(5)}, {At(8, 45), At(13, 45)}};

CString Join(const CTimeAxis& axis)
{
    CString all;
    for (const TimeLabel& label : axis.GetLabels())
        all += label.text + ' ';
    return all;
}
} // namespace

TEST(TimeAxis, BreaksTakeNoRoom)
{
    const CTimeAxis axis(kLunch);
    // Six hours of trading lie on 300 steps, 72 seconds each: 10:30 is 5400 seconds in, at 75.
    // Times before the opening and after the close stay at the ends.
    const CRect plot{0, 0, 301, 10};
    for (const auto& [time, x] :
         {std::pair{At(8), 0}, {At(10, 30), 75}, {At(12, 30), 150}, {At(13), 150}, {At(17), 300}})
        EXPECT_EQ(axis.TimeToX(plot, time), x) << time;
    for (int x = 0; x < 300; ++x) {
        // XToOffset gives the last second that still belongs to a pixel; one more is the next
        // pixel.
        EXPECT_EQ(axis.OffsetToX(plot, axis.XToOffset(plot, x)), x);
        EXPECT_EQ(axis.OffsetToX(plot, axis.XToOffset(plot, x) + 1), x + 1);
    }
}

TEST(TimeAxis, ANightGoesOnAfterMidnight)
{
    // The gap between 13:45 and 15:00 is divided: 14:50 counts as the start, while 13:50 goes five
    // minutes past the 19 hours of the axis.
    const CTimeAxis axis(kNight, 7);
    for (const auto& [time, offset] :
         {std::pair{At(14, 50), 0}, {At(24), At(9)}, {At(1), At(10)}, {At(7), At(14)}, {At(13, 50), At(19, 5)}})
        EXPECT_EQ(axis.TimeToOffset(time), offset) << time;
    EXPECT_EQ(CTimeAxis(Sessions{{At(21), At(3)}}).GetSessions(), (Sessions{{At(21), At(24)}, {0, At(3)}}));
    EXPECT_EQ(CTimeAxis(Sessions{{At(8), At(24)}, {0, At(8)}}, 10).GetLength(), At(24));
    // A session without length has nothing to divide by and answers the left edge.
    EXPECT_EQ(CTimeAxis(Sessions{{At(9), At(9)}}, 10).TimeToX({5, 0, 100, 9}, At(9)), 5);
}

TEST(TimeAxis, LabelsNameHoursAndTheEdgesOfSessions)
{
    EXPECT_EQ(Join(CTimeAxis(Sessions{{At(9), At(13, 30)}}, 10)), "9 10 11 12 13 13:30 ");
    // Where a break takes no room, its two ends share one label.
    EXPECT_EQ(Join(CTimeAxis(Sessions{{At(8, 45), At(13, 45)}, {At(15), At(18)}}, 7)),
              "8:45 9 10 11 12 13 13:45/15:00 16 17 18 ");
    EXPECT_EQ(Join(CTimeAxis(kNight)), "15 16 17 18 19 20 21 22 23 0 1 2 3 4 5:00/8:45 9 10 11 12 13 13:45 ");
}

TEST(TimeAxis, ARelatedSymbolWidensOnlyWhatItOverlaps)
{
    Sessions stock = {{At(9), At(13, 30)}}, lunch = kLunch;
    AdjustTradeSessions(stock, kNight);
    EXPECT_EQ(stock, (Sessions{{At(8, 45), At(13, 45)}}));
    AdjustTradeSessions(lunch, kNight);
    // The first session would reach 13:45 but stops where the second begins. The hours from 0 to 5
    // overlap neither and are not added.
    EXPECT_EQ(lunch, (Sessions{{At(8, 45), At(13)}, {At(13), At(24)}}));
}

TEST(TimeAxis, TradesOutsideTheHoursStretchThemButNoBreak)
{
    Sessions lunch = kLunch, night = kNight;
    StretchTradeSessions(lunch, At(8, 50), At(16, 8));
    EXPECT_EQ(lunch, (Sessions{{At(8, 50), At(12)}, {At(13), At(16, 8)}}));
    // The first time moves the start of the first session and the second the end of the last,
    // although 14:59 is later on the clock than 13:46.
    StretchTradeSessions(night, At(14, 59), At(13, 46));
    EXPECT_EQ(night, (Sessions{{At(14, 59), At(24)}, {0, At(5)}, {At(8, 45), At(13, 46)}}));
}

TEST(Sketch, ASegmentIsHitOnlyWhereItIs)
{
    const CRect square{9, 9, 11, 11};
    EXPECT_TRUE(SegmentHitsRect({0, 10}, {20, 10}, square));
    EXPECT_TRUE(SegmentHitsRect({0, 0}, {20, 20}, square));
    EXPECT_FALSE(SegmentHitsRect({0, 0}, {5, 5}, square));
    EXPECT_FALSE(SegmentHitsRect({0, 10}, {5, 10}, square));
    // At x 9 to 11 this line is already at 18 to 20, so it misses the square although its bounding
    // box covers it.
    EXPECT_FALSE(SegmentHitsRect({0, 8}, {20, 30}, square));
}
