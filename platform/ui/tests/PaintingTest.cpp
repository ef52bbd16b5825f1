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

protected:
    void OnEraseBkgnd(CDC&) override {}
    void OnPaint() override
    {
        CPaintDC dc(*this);
        painted.push_back(dc.GetClipBox());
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

    std::vector<COLORREF> GetPixels() const
    {
        std::vector<COLORREF> pixels;
        for (int y = 0; y < 100; y += 1)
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
    EXPECT_EQ(frame_.painted, (std::vector<CRect>{{10, 10, 40, 40}}));
    input::Settle();
    EXPECT_EQ(frame_.painted.size(), 1u);
}
} // namespace
