/*
 * Checks the geometry of figures, handles, comment texts and the inspector bar by calling their
 * functions directly, without a window or a chart. Each test builds its input from pixel positions
 * and compares hits, lines or places with numbers worked out by hand. The tests share only the
 * room that figures are cut to.
 */
#include "chart/tools/Figures.h"

#include "bars/InspectLayout.h"
#include "chart/tools/CommentTool.h"
#include "chart/tools/Handles.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

namespace
{
constexpr CRect kRoom{0, 0, 400, 300};

TEST(Figures, AreHitWhereTheyAreSeen)
{
    // The line rises a tenth of a pixel per pixel, so it is at 120 where x is 300: two pixels off
    // is a hit, three is not. At x 410 the point is exactly on the line but outside the room.
    const Figure trend = MakeTrend({100, 100}, {110, 101}, kRoom);
    // The third anchor is 30 pixels beside the first line, and the lines repeat at that distance:
    // 10 is three steps to the left of 100, 370 nine to the right.
    const Figure parallels = MakeParallels({100, 100}, {100, 200}, {130, 7}, kRoom);
    // The anchors are 100 pixels apart, so arcs cross x 200 at 150 for a half and at 138 for
    // 0.618. The side away from the second anchor has none.
    const Figure arcs = MakeFibArcs({200, 200}, {140, 120}, kRoom);
    const Figure speed = MakeSpeedLines({200, 100}, {100, 200}, kRoom);
    const Figure gann = MakeGannFan({200, 200}, {160, 160}, kRoom);
    const Figure ellipse = MakeEllipse({100, 100}, {200, 160}, kRoom);
    const struct {
        const Figure& figure;
        CPoint at;
        bool isHit;
    } cases[] = {
        {trend, {300, 122}, true},
        {trend, {300, 123}, false},
        {trend, {410, 131}, false},
        {parallels, {10, 50}, true},
        {parallels, {372, 299}, true},
        {parallels, {25, 50}, false},
        {arcs, {200, 150}, true},
        {arcs, {200, 138}, true},
        {arcs, {200, 250}, false},
        {speed, {250, 100}, true},
        {speed, {50, 250}, false},
        {gann, {40, 180}, true},
        {gann, {240, 240}, false},
        {ellipse, {150, 130}, true},
        {ellipse, {102, 102}, false},
    };
    for (const auto& [figure, at, isHit] : cases)
        EXPECT_EQ(figure.Contains(at), isHit) << at.x << " " << at.y;
}

TEST(Figures, AChannelFitsTheClosesAndTouchesTheFarthestBars)
{
    const BarPlace bars[] = {{100, 150, 145, 155}, {120, 130, 110, 135}, {140, 140, 135, 160}, {160, 120, 115, 125}};
    const Figure channel = MakeChannel(bars, kRoom);
    // The closes have the slope -0.4, hence 187 at the left and 27 at the right. The second bar's
    // top is 29 above that line and the third bar's bottom 29 below, which places the parallels at
    // 158 and 216.
    EXPECT_EQ(channel.lines,
              (std::vector<Polyline>{{{0, 187}, {400, 27}}, {{0, 158}, {395, 0}}, {{0, 216}, {400, 56}}}));
    // At x 162 the three lines run at 93, 122 and 151, so this hit comes from the last bar's own
    // x, 160, with two pixels of tolerance.
    EXPECT_TRUE(channel.Contains({162, 280}));
    EXPECT_FALSE(channel.Contains({163, 280}));
    EXPECT_TRUE(MakeChannel(std::span(bars).first(1), kRoom).IsEmpty());
}

TEST(Figures, HandlesOfABoxDrawnBackwardsBelongToTheRightAnchors)
{
    const auto hit = [](CPoint at) {
        // The first anchor is the lower right corner. A -1 means that neither anchor owns that
        // coordinate, as the time in the middle of the lower edge.
        const auto handle = HitTestHandles(HandleClass::Box, {200, 200}, {100, 100}, at);
        return handle ? Format("%d %d", handle->timeOf, handle->priceOf) : "none";
    };
    EXPECT_EQ(hit({96, 96}), "1 1");
    EXPECT_EQ(hit({104, 100}), "none");
    EXPECT_EQ(hit({200, 100}), "0 1");
    EXPECT_EQ(hit({150, 200}), "-1 0");
    EXPECT_EQ(hit({150, 150}), "-1 -1");
}

TEST(Figures, CommentsBreakBetweenCharactersAndShowWholeLinesAlone)
{
    using Lines = std::vector<CString>;
    const CFont font = GetCommentFont({});
    const CSize one = GetTextExtent(font, "量");
    // One pixel less than five lines leaves room for four, so the text after the empty line is
    // dropped.
    EXPECT_EQ(LayOutComment("量能放大了\n\n突破", font, {2 * one.cx + 3, 5 * one.cy - 1}),
              (Lines{"量能", "放大", "了", ""}));
    EXPECT_EQ(LayOutComment("量能", font, {one.cx - 1, 100}), Lines{});
}

TEST(InspectBar, OffersEachShapeOnceAndKeepsOutOfTheWay)
{
    std::vector<int> shapes;
    for (const InspectLayout& layout : FindInspectLayouts(std::vector<InspectRow>(12, {"开", "1"}), {}, {2000, 1000}))
        shapes.push_back(layout.rowsPerColumn);
    // Five columns would need three rows, as four columns do, so that shape is not offered again.
    EXPECT_EQ(shapes, (std::vector{12, 6, 4, 3, 2, 1}));

    const CRect screen{0, 0, 1000, 800};
    const CRect area{0, 50, 940, 780};
    EXPECT_EQ(PlaceInspectBar({100, 200}, {{300, 50, 1000, 800}, area, screen, screen, 310}), (CPoint{200, 50}));
    EXPECT_EQ(PlaceInspectBar({100, 200}, {{0, 50, 1000, 800}, area, screen, screen, 500}), (CPoint{0, 50}));
    EXPECT_EQ(PlaceInspectBar({100, 200}, {{0, 50, 1000, 800}, area, screen, screen, 104}), (CPoint{840, 50}));
}
} // namespace
