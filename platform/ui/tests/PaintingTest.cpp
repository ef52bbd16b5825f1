/*
 * Checks when a window paints, for which area, and what its pixels show after invalidating,
 * scrolling, hiding, drawing on another context and drawing by inversion. The window under test
 * notes the clip box of its paints, so a test can compare that list as well as single pixels. The
 * fixture lets it paint once and clears the list; from then on input::Settle or UpdateWindow
 * brings about what is outstanding. The last test needs no window and compares two pictures in
 * memory.
 */
#include "testing/Steps.h"
#include "ui/DC.h"
#include "ui/Wnd.h"

namespace
{
constexpr COLORREF kWhite = RGB(255, 255, 255);
constexpr COLORREF kGreen = RGB(0, 160, 60);

// Green with a white diagonal; it writes down where it was asked to paint.
class Pane : public CWnd
{
public:
    ~Pane() override { DestroyWindow(); }

    std::vector<CRect> painted;
    std::function<void()> onPaint;

protected:
    // Nothing is erased, so pixels that a paint does not reach keep what was there before, and the
    // tests can see how far it went.
    void OnEraseBkgnd(CDC&) override {}
    void OnPaint() override
    {
        CPaintDC dc(*this);
        painted.push_back(dc.GetClipBox());
        // Taken out before it is called, so it runs in one paint only. A hook that invalidates
        // would otherwise cause one paint after another.
        if (onPaint) std::exchange(onPaint, nullptr)();
        dc.FillSolidRect(GetClientRect(), kGreen);
        const CDCPenSelector pen(dc, {PS_SOLID, 1, kWhite});
        dc.MoveTo({0, 0});
        dc.LineTo({100, 100});
    }
};

class Painting : public testing::Test
{
protected:
    Painting()
    {
        frame_.Create({.rect = {0, 0, 100, 100}, .style = WS_VISIBLE});
        input::Settle();
        frame_.painted.clear();
    }

    // Draws two lines by XOR, so the same call a second time takes them away: x ^ c ^ c is x. The
    // second line runs down x = 50, the column that GetPixels reads.
    void Invert(COLORREF color)
    {
        CClientDC dc(frame_);
        const CDCPenSelector pen(dc, {PS_SOLID, 1, color});
        const CROP2 invert(dc, R2_XORPEN);
        dc.MoveTo({0, 10});
        dc.LineTo({90, 60});
        dc.MoveTo({50, 0});
        dc.LineTo({50, 100});
    }

    // Along a line that crosses all of them.
    std::vector<COLORREF> GetPixels() const
    {
        std::vector<COLORREF> pixels;
        for (int y = 0; y < 100; ++y)
            pixels.push_back(input::PixelOf(frame_, {50, y}));
        return pixels;
    }

    Pane frame_;
};

TEST_F(Painting, LineDrawnByInversionStaysAndVanishesWhenDrawnAgain)
{
    const std::vector<COLORREF> before = GetPixels();
    Invert(kWhite);
    input::Settle();
    // White XOR green: 255 ^ 0 = 255, 255 ^ 160 = 95, 255 ^ 60 = 195.
    EXPECT_EQ(input::PixelOf(frame_, {50, 3}), RGB(255, 95, 195));

    // A repaint elsewhere leaves it alone.
    frame_.InvalidateRect({0, 50, 20, 60});
    input::Settle();
    EXPECT_EQ(frame_.painted, (std::vector<CRect>{{0, 50, 20, 60}}));
    EXPECT_EQ(input::PixelOf(frame_, {50, 3}), RGB(255, 95, 195));

    Invert(kWhite);
    input::Settle();
    EXPECT_EQ(GetPixels(), before);
    EXPECT_EQ(frame_.painted.size(), 1u);
}

TEST_F(Painting, PaintsOnceForAllThatIsInvalidAndNeverWithoutNeed)
{
    input::Settle();
    EXPECT_TRUE(frame_.painted.empty());

    frame_.InvalidateRect({10, 10, 20, 20});
    frame_.InvalidateRect({30, 30, 40, 40});
    EXPECT_TRUE(frame_.painted.empty());
    frame_.UpdateWindow();
    // One paint for both areas; its clip box is the smallest rectangle around the two, from 10 to
    // 40 each way.
    EXPECT_EQ(frame_.painted, (std::vector<CRect>{{10, 10, 40, 40}}));
    input::Settle();
    EXPECT_EQ(frame_.painted.size(), 1u);
}

TEST_F(Painting, PaintsNothingBetweenTheInvalidAreas)
{
    {
        // White laid over the window outside of any paint, so that green shows afterwards where
        // OnPaint has reached. The clip box would span y from 0 to 95, but the gap from 10 to 89
        // has to stay white.
        CClientDC dc(frame_);
        dc.FillSolidRect({0, 0, 100, 100}, kWhite);
    }
    frame_.InvalidateRect({50, 0, 60, 10});
    frame_.InvalidateRect({50, 90, 60, 95});
    input::Settle();
    EXPECT_EQ(input::PixelOf(frame_, {50, 9}), kGreen);
    EXPECT_EQ(input::PixelOf(frame_, {50, 10}), kWhite);
    EXPECT_EQ(input::PixelOf(frame_, {50, 89}), kWhite);
    EXPECT_EQ(input::PixelOf(frame_, {50, 94}), kGreen);
}

TEST_F(Painting, ScrollsItsPixelsAndPaintsTheUncoveredStrip)
{
    // The diagonal's point (40, 40) moves up to (40, 10), and the lowest 30 of 100 lines are
    // uncovered, so only y from 70 on may be painted.
    frame_.ScrollWindow({0, -30}, frame_.GetClientRect());
    EXPECT_EQ(input::PixelOf(frame_, {40, 10}), kWhite); // of the diagonal
    input::Settle();
    EXPECT_EQ(frame_.painted, (std::vector<CRect>{{0, 70, 100, 100}}));
    EXPECT_EQ(input::PixelOf(frame_, {40, 10}), kWhite);
    EXPECT_EQ(input::PixelOf(frame_, {40, 40}), kGreen);
}

TEST_F(Painting, DrawsItselfWithItsChildrenOnAnotherContext)
{
    Pane child, grandchild;
    child.Create({.parent = &frame_, .rect = {20, 0, 60, 40}, .style = WS_CHILD | WS_VISIBLE});
    // In the frame's coordinates it begins at (50, 10) and would reach x = 110, but its parent
    // ends at 60. At (70, 30) its own diagonal would show white if it were not cut off there.
    grandchild.Create({.parent = &child, .rect = {30, 10, 90, 40}, .style = WS_CHILD | WS_VISIBLE});
    CMemDC dc({300, 300});
    dc.SetMapMode(MM_ANISOTROPIC);
    dc.SetViewportExt({2, 2});
    dc.SetViewportOrg({10, 0});
    frame_.DrawTo(dc);

    dc.SetMapMode(MM_TEXT);
    dc.SetViewportOrg({});
    // Undoes the mapping above, two pixels a unit and 10 to the right: (55, 15) is read at pixel
    // (120, 30). The frame thus fills x from 10 to 209, and 9 and 210 must stay untouched.
    const auto at = [&dc](int x, int y) { return dc.GetPixel({10 + 2 * x, 2 * y}); };
    EXPECT_EQ(at(10, 10), kWhite); // the frame's diagonal
    EXPECT_EQ(at(25, 25), kGreen); // is covered by the child,
    EXPECT_EQ(at(25, 5), kWhite);  // which has its own,
    EXPECT_EQ(at(55, 15), kWhite); // and by the grandchild,
    EXPECT_EQ(at(70, 30), kGreen); // which ends where the child does
    EXPECT_EQ(at(70, 70), kWhite);
    EXPECT_EQ(dc.GetPixel({9, 0}), COLORREF{});
    EXPECT_EQ(dc.GetPixel({210, 0}), COLORREF{});
}

TEST_F(Painting, HiddenWindowIsDrawnOnWithoutEffectAndPaintsAllWhenShown)
{
    frame_.ShowWindow(false);
    frame_.Invalidate();
    {
        CClientDC dc(frame_);
        EXPECT_TRUE(dc.GetClipBox().IsEmpty());
        dc.FillSolidRect({0, 0, 100, 100}, kWhite);
    }
    input::Settle();
    EXPECT_TRUE(frame_.painted.empty());
    frame_.ShowWindow(true);
    input::Settle();
    EXPECT_EQ(frame_.painted, (std::vector<CRect>{{0, 0, 100, 100}}));
}

TEST_F(Painting, PaintsWhatBecomesInvalidMeanwhileNextTime)
{
    frame_.onPaint = [this] { frame_.InvalidateRect({5, 5, 10, 10}); };
    frame_.InvalidateRect({0, 0, 20, 20});
    input::Settle();
    input::Settle();
    EXPECT_EQ(frame_.painted, (std::vector<CRect>{{0, 0, 20, 20}, {5, 5, 10, 10}}));
}

TEST_F(Painting, WindowMayEndWhileItPaints)
{
    Pane child;
    child.Create({.parent = &frame_, .rect = {20, 0, 60, 40}, .style = WS_CHILD | WS_VISIBLE});
    // The frame takes its child with it in the middle of the child's own OnPaint, which goes on
    // drawing after the hook returns. The paint is counted because its clip box is noted before
    // the hook runs.
    child.onPaint = [this] { frame_.DestroyWindow(); };
    input::Settle();
    EXPECT_EQ(child.painted.size(), 1u);
    EXPECT_FALSE(frame_.GetSafeHwnd());
}

// Each figure in each pen, once more under a clip.
TEST(Inversion, TakesEveryFigureAwayWhenItIsDrawnAgain)
{
    constexpr CRect kAll{0, 0, 60, 60};
    const std::vector<CPoint> star{{30, 2}, {45, 55}, {3, 20}, {57, 22}, {12, 56}};
    void (*const figures[])(CDC&, const std::vector<CPoint>&) = {
        [](CDC& dc, const std::vector<CPoint>& points) { dc.Polyline(points); },
        [](CDC& dc, const std::vector<CPoint>& points) { dc.Polygon(points); },
        [](CDC& dc, const std::vector<CPoint>&) {
            dc.Ellipse({5, 5, 50, 40});
        },
    };
    const CPen pens[] = {{PS_SOLID, 1, kGreen},
                         {PS_DOT, 1, kWhite},
                         {PS_SOLID, 4, kWhite},
                         {PS_GEOMETRIC | PS_DASH | PS_ENDCAP_SQUARE, 3, kGreen}};

    CMemDC before(kAll.Size()), dc(kAll.Size());
    before.GradientFill(kAll, RGB(200, 0, 90), RGB(0, 130, 255), Gradient::Horizontal);
    dc.BitBlt(kAll, before, {});
    const auto isChanged = [&] {
        for (int y = 0; y < kAll.bottom; ++y) {
            for (int x = 0; x < kAll.right; ++x) {
                if (dc.GetPixel({x, y}) != before.GetPixel({x, y})) return true;
            }
        }
        return false;
    };
    for (const int mode : {R2_NOT, R2_XORPEN}) {
        for (const CPen& pen : pens) {
            for (const auto figure : figures) {
                for (const CRect& clip : {kAll, CRect{10, 3, 33, 47}}) {
                    const CDCPenSelector selected(dc, pen);
                    const CROP2 invert(dc, mode);
                    const CDCClipSelector clipped(dc, clip);
                    figure(dc, star);
                    // Checked first, as a figure that draws nothing would also leave nothing
                    // behind.
                    EXPECT_TRUE(isChanged());
                    figure(dc, star);
                    // Stops at the first remainder, since the following cases draw on the same
                    // picture and would fail because of it.
                    ASSERT_FALSE(isChanged()) << mode << ' ' << pen.style << ' ' << pen.width;
                }
            }
        }
    }
}
} // namespace
