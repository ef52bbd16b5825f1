/*
 * Tries CArea, an area cut into cells with bars between them, by a long random walk of splits,
 * merges and bar moves and by small fixed cases. After each step of the walk ExpectWhole checks
 * the area and a scaled copy of it. The small cases start from kGrid or from stored cells and pin
 * exact edges and cell numbers.
 */
#include "draw/Area.h"
#include "testing/Steps.h"

#include <random>

namespace
{
// Cells and their borders cover the area once.
void ExpectWhole(const CArea& area)
{
    // Cells have a border one pixel wide, so each is inflated by 1 first. With no tile outside, no
    // two overlapping and the sum of their pixels equal to the whole, there is no room for a hole.
    const CRect whole{0, 0, area.GetSize().cx, area.GetSize().cy};
    int covered = 0;
    for (int cell = 0; cell < area.GetCount(); ++cell) {
        const CRect tile = area.GetRect(cell).Inflate(1, 1);
        ASSERT_FALSE(area.GetRect(cell).IsEmpty());
        ASSERT_EQ(Intersect(tile, whole), tile);
        for (int other = 0; other < cell; ++other)
            ASSERT_TRUE(Intersect(tile, area.GetRect(other).Inflate(1, 1)).IsEmpty());
        covered += tile.Width() * tile.Height();
    }
    ASSERT_EQ(covered, whole.Width() * whole.Height());
}

const CArea kGrid({200, 200}, {{1, 1, 99, 99}, {101, 1, 199, 99}, {1, 101, 99, 199}, {101, 101, 199, 199}});

TEST(SplitArea, NeverGetsHolesOrOverlapsOrLosesACell)
{
    std::mt19937 random(1);
    const auto below = [&random](int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); };
    CArea area({1000, 700}, {{1, 1, 999, 699}});
    int merges = 0;
    int moves = 0;
    for (int step = 0; step < 3000; ++step) {
        const int cell = below(area.GetCount());
        const CRect rect = area.GetRect(cell);
        const Division division = below(2) ? Division::Columns : Division::Rows;
        const int parts = 2 + below(2);
        const CPoint grip = below(2) ? CPoint{rect.right, rect.top} : CPoint{rect.left, rect.bottom};
        const auto bar = area.FindBar(grip, below(2) ? CArea::Reach::Whole : CArea::Reach::ShortestPiece);
        // A step whose split or merge is not possible falls through to the bar, if the grip met
        // one.
        if (step % 3 == 0 && area.GetCount() < 20 && area.CanSplit(cell, division, parts)) {
            area.Split(cell, division, parts);
        } else if (step % 3 == 1 && area.CanMerge(cell)) {
            const int heir = area.Merge(cell);
            ASSERT_FALSE(Intersect(area.GetRect(heir), rect).IsEmpty());
            ++merges;
        } else if (bar) {
            // The goals run from -200 to 1199, so some lie outside the area, and still no cell may
            // become empty.
            area.MoveBar(*bar, below(1400) - 200);
            ++moves;
        }
        ASSERT_NO_FATAL_FAILURE(ExpectWhole(area)) << step;
        ASSERT_NO_FATAL_FAILURE(ExpectWhole(area.Scale({below(2000), below(1200)}))) << step;
    }
    EXPECT_GT(std::min(merges, moves), 100);
}

TEST(SplitArea, MovesAWholeBarOrOnePieceOfIt)
{
    // The bar at 100 goes to 130 and the cells end a pixel before it, at 129. As a piece it moves
    // for the upper cells alone, so cell 2 keeps its 99.
    for (const auto& [reach, lowerRight] :
         {std::pair(CArea::Reach::Whole, 129), std::pair(CArea::Reach::ShortestPiece, 99)}) {
        CArea area = kGrid;
        area.MoveBar(area.FindBar({100, 50}, reach).value(), 130);
        EXPECT_EQ(area.GetRect(0).right, 129);
        EXPECT_EQ(area.GetRect(2).right, lowerRight);
    }
    for (const CPoint noBar : {CPoint{50, 50}, CPoint{199, 50}, CPoint{50, 199}, CPoint{0, 50}})
        EXPECT_FALSE(kGrid.FindBar(noBar));
}

TEST(SplitArea, GivesTheRoomOfACellToTheLeftThenUpwardsThenToTheRight)
{
    // Cell 0 has no neighbour to its left or above, so cell 1 takes its room and then bears the
    // number 0 itself.
    for (const auto& [cell, heir] : {std::pair(3, 2), std::pair(2, 0), std::pair(0, 0)}) {
        CArea area = kGrid;
        const CRect joined = Unite(kGrid.GetRect(cell), kGrid.GetRect(cell == 0 ? 1 : heir));
        EXPECT_EQ(area.Merge(cell), heir);
        EXPECT_EQ(area.GetRect(heir), joined);
    }
}

TEST(SplitArea, TakesStoredCellsWithBarsOfAnotherWidth)
{
    // Cells that touch and cells 4 pixels apart must both come out with borders of one pixel.
    ExpectWhole(CArea({200, 100}, {{0, 0, 100, 100}, {100, 0, 200, 100}}));
    ExpectWhole(CArea({200, 100}, {{2, 2, 98, 98}, {102, 2, 198, 48}, {102, 52, 198, 98}}));
}
} // namespace
