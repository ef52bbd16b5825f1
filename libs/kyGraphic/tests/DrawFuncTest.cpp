/*
 * Draws figures into a small memory bitmap and compares its top row, written as text, with the
 * expected one.
 */
#include "kyGraphic/DrawFunc.h"

#include "ui/DC.h"

namespace
{
constexpr COLORREF kInk = RGB(255, 255, 255);

// Twelve pixels of row 0, with '#' for ink and '.' for anything else.
CString GetTopLine(void (*draw)(CDC&))
{
    CMemDC dc({12, 4});
    draw(dc);
    CString line;
    for (int x = 0; x < 12; ++x)
        line += dc.GetPixel({x, 0}) == kInk ? '#' : '.';
    return line;
}

TEST(DrawFunc, ThinThingsStayVisibleAndPatternsJoin)
{
    const std::pair<void (*)(CDC&), const char*> kCases[] = {
        {[](CDC& dc) {
             // The end point 9 stays clear although its bit is set.
             CDrawFunc::DrawArtLine(dc, {0, 0}, {9, 0}, CDrawFunc::kDashed, kInk);
         },
         "##..##..#..."},
        {[](CDC& dc) {
             // Pixel 0 is now the end and left out, yet the dashes fall on the same coordinates as
             // before.
             CDrawFunc::DrawArtLine(dc, {1'000'000, 0}, {0, 0}, CDrawFunc::kDashed, kInk);
         },
         ".#..##..##.."},
        {[](CDC& dc) {
             CDrawFunc::DrawChartBorder(dc, {2, 0, 5, 0}, kInk);
         },
         "..###......."},
        {[](CDC& dc) {
             // A quarter of 12 pixels is 3, measured from the right edge.
             CBar::DrawBar(dc, {0, 0, 12, 4}, 100, 25, kInk, CBar::From::Right);
         },
         ".........###"},
        {[](CDC& dc) {
             CBar::DrawBar(dc, {0, 0, 10, 4}, 100, 900, kInk, CBar::From::Left);
         },
         "##########.."},
        {[](CDC& dc) {
             CBar::DrawBar(dc, {0, 0, 12, 4}, 1e6, 1, kInk, CBar::From::Left);
         },
         "#..........."},
        {[](CDC& dc) {
             // Without a positive maximum nothing is drawn.
             CBar::DrawBar(dc, {0, 0, 12, 4}, 0, 1, kInk, CBar::From::Left);
         },
         "............"},
    };
    for (const auto& [draw, line] : kCases)
        EXPECT_EQ(GetTopLine(draw), line);
}
} // namespace
