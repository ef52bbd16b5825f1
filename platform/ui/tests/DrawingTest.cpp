#include "testing/Steps.h"
#include "ui/DC.h"
#include "ui/Wnd.h"

namespace
{
constexpr COLORREF kWhite = RGB(255, 255, 255);
constexpr COLORREF kInk = RGB(200, 30, 10);

// The drawn pixels of a small context, row by row.
CString GetShape(const CMemDC& dc)
{
    CString shape;
    for (int y = 0; y < dc.GetClipBox().bottom; ++y) {
        for (int x = 0; x < dc.GetClipBox().right; ++x)
            shape += dc.GetPixel({x, y}) == COLORREF{} ? '.' : '#';
        shape += '\n';
    }
    return shape;
}

struct Figure {
    const char* name;
    void (*draw)(CDC& dc);
    const char* shape;
    friend void PrintTo(const Figure& figure, std::ostream* out) { *out << figure.name; }
};

class PixelRules : public testing::TestWithParam<Figure>
{
};

const Figure kFigures[] = {
    {"a line leaves out its last pixel",
     [](CDC& dc) {
         dc.MoveTo({1, 0});
         dc.LineTo({4, 0});
         dc.LineTo({4, 2});
     },
     ".####...\n....#...\n........\n"},
    {"a line back to the left too",
     [](CDC& dc) {
         dc.MoveTo({4, 1});
         dc.LineTo({1, 1});
     },
     "........\n..###...\n........\n"},
    {"a line across",
     [](CDC& dc) {
         dc.Polyline({{0, 0}, {6, 2}});
     },
     "##......\n..###...\n.....#..\n"},
    {"an open figure leaves out its last pixel",
     [](CDC& dc) {
         dc.Polyline({{0, 0}, {3, 0}, {3, 2}});
     },
     "####....\n...#....\n........\n"},
    {"a rectangle ends before right and bottom",
     [](CDC& dc) {
         const CDCBrushSelector hollow(dc, kNullBrush);
         dc.Rectangle({1, 0, 5, 3});
     },
     ".####...\n.#..#...\n.####...\n"},
    {"so does a filled one",
     [](CDC& dc) {
         dc.FillSolidRect({1, 1, 4, 2}, kInk);
     },
     "........\n.###....\n........\n"},
    {"a pen without width draws one pixel",
     [](CDC& dc) {
         const CDCPenSelector pen(dc, {PS_SOLID, 0, kInk});
         dc.Polyline({{2, 0}, {2, 2}});
     },
     "..#.....\n..#.....\n........\n"},
    {"a wide line lies around its middle",
     [](CDC& dc) {
         const CDCPenSelector pen(dc, {PS_GEOMETRIC | PS_ENDCAP_FLAT, 3, kInk});
         dc.Polyline({{1, 1}, {6, 1}});
     },
     ".#####..\n.#####..\n.#####..\n"},
    {"a frame lies inside",
     [](CDC& dc) {
         dc.FrameRect({0, 0, 4, 3}, {kInk});
     },
     "####....\n#..#....\n####....\n"},
    {"dots are three pixels long",
     [](CDC& dc) {
         const CDCPenSelector pen(dc, {PS_DOT, 1, kInk});
         dc.Polyline({{0, 1}, {8, 1}});
     },
     "........\n###...##\n........\n"},
    {"a clip holds everything back",
     [](CDC& dc) {
         const CDCClipSelector clip(dc, {2, 1, 4, 3});
         dc.FillSolidRect({0, 0, 8, 3}, kInk);
     },
     "........\n..##....\n..##....\n"},
    {"an ellipse fits into its rectangle",
     [](CDC& dc) {
         const CDCBrushSelector hollow(dc, kNullBrush);
         dc.Ellipse({0, 0, 8, 3});
     },
     ".######.\n#......#\n.######.\n"},
};

TEST_P(PixelRules, Hold)
{
    CMemDC dc({8, 3});
    const CDCPenSelector pen(dc, {PS_SOLID, 1, kInk});
    GetParam().draw(dc);
    EXPECT_EQ(GetShape(dc), GetParam().shape) << GetParam().name;
}

INSTANTIATE_TEST_SUITE_P(Drawing, PixelRules, testing::ValuesIn(kFigures));

struct Mapping {
    int mode;
    CSize windowExt;
    CSize viewportExt;
    CPoint pixel; // where the point (15, 40) comes to lie
};

TEST(Mapping, PlacesPointsAndClipsByOriginAndExtent)
{
    const Mapping cases[] = {
        {MM_TEXT, {100, 100}, {200, 50}, {20, 60}},
        {MM_ANISOTROPIC, {100, 100}, {200, 50}, {30, 40}},
        {MM_ISOTROPIC, {100, 100}, {200, 50}, {15, 40}},
        {MM_ISOTROPIC, {10, 10}, {10, -20}, {20, -20}}, // upwards, as charts reckon
    };
    for (const auto& [mode, windowExt, viewportExt, pixel] : cases) {
        CMemDC dc({100, 100});
        dc.SetMapMode(mode);
        dc.SetWindowExt(windowExt);
        dc.SetViewportExt(viewportExt);
        dc.SetWindowOrg({5, 0});
        dc.SetViewportOrg({10, 20});
        EXPECT_EQ(dc.LPtoDP({15, 40}), pixel);
        dc.IntersectClipRect({5, 0, 25, 8});
        EXPECT_EQ(dc.GetClipBox(), (CRect{5, 0, 25, 8}));
    }
}
} // namespace
