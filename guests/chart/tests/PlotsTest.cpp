/*
 * Checks the ticks, columns, labels and markers of small charts, first by their numbers and then
 * by pixels of a picture in memory. A chart is used in a fixed order: mode and data, then Layout,
 * then the hit rects or Draw. The last test draws lines and columns side by side and saves the
 * picture to be looked at.
 */
#include "chart/Markers.h"
#include "chart/plots/PerformanceChart.h"
#include "core/Missing.h"
#include "draw/ColorSet.h"
#include "edition/Language.h"
#include "testing/Steps.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"

#include <gtest/gtest.h>

namespace
{
using namespace plot;
using Values = std::vector<double>;

constexpr COLORREF kRed = RGB(255, 60, 60), kGreen = RGB(60, 220, 60), kWhite = RGB(255, 255, 255);
constexpr CPerformanceChart::Colors kColors{RGB(20, 20, 30), kWhite, RGB(90, 90, 90), RGB(160, 160, 160), kWhite};

// A missing value is passed over. A lone 12 lies between two multiples only, so 10 is repeated to
// make five ticks; a lone 10 is a multiple itself and is widened by a twentieth, 0.5, to each
// side. With -12 and 27 the ends go outward to -15 and 30 and a tick is put on 0.
TEST(Plots, TicksAreRoundAndHoldZero)
{
    const std::pair<Values, Values> cases[] = {
        {{3, kNoReal, 17}, {0, 5, 10, 15, 20}},
        {{12}, {10, 10, 10, 10, 15}},
        {{10}, {9.5, 10, 10.5}},
        {{-12, 27}, {-15, -10, 0, 15, 30}},
        {{kNoReal}, {}},
    };
    for (const auto& [values, ticks] : cases)
        EXPECT_EQ(MakeNiceTicks(values, 5, 5), ticks) << values.front();
    // Down means towards minus infinity, not towards zero.
    EXPECT_EQ(RoundToStep(-7.5, 5, Round::Down), -10);
    EXPECT_EQ(RoundToStep(-7.5, 5, Round::Up), -5);
    // In binary 0.3 / 0.1 is slightly less than 3, so a bare floor would give 0.2.
    EXPECT_DOUBLE_EQ(RoundToStep(0.3, 0.1, Round::Down), 0.3);
}

TEST(Plots, ColumnsStandOnZeroWithEqualRoomOnBothSides)
{
    CPerformanceChart chart;
    chart.SetMode(CPerformanceChart::Mode::Bars);
    chart.SetViewData({{kNoReal}});
    EXPECT_EQ(chart.GetViewValueRange(), Range{});
    chart.SetViewData({{30, kRed, "晶圆"}, {-10, kGreen, "水泥"}, {0, kWhite, "航运"}});
    // The larger size, 30, sets both ends, which keeps zero in the middle.
    EXPECT_EQ(chart.GetViewValueRange(), (Range{-40, 40}));

    // The rects below come from this layout.
    chart.Layout({}, {0, 0, 400, 300});
    const std::vector<CRect> columns = chart.GetViewHitRects();
    ASSERT_EQ(columns.size(), 3u);
    EXPECT_NEAR(columns[0].bottom, chart.GetPlotRect().CenterPoint().y, 1);
    EXPECT_EQ(columns[1].top, columns[0].bottom);
    EXPECT_NEAR(columns[0].Height(), 3 * columns[1].Height(), 3);
    // A value of zero still gets a column of 5 pixels, so it can be seen and hit.
    EXPECT_EQ(columns[2].Height(), 5);
    EXPECT_NEAR(chart.GetAxisLabelRects()[1].CenterPoint().x, columns[1].CenterPoint().x, 2);
}

TEST(Plots, CrowdedNamesTakeTwoRowsThenOneCharacterThenNone)
{
    const std::vector<CString> names(8, "半导体业");
    // LayoutLabels may raise the bottom of the plot to make room for a second row; " low" tells
    // that it did. Eight names share the width: about 112 pixels each at 900, 52 at 420, 22 at 180
    // and 6 at 50.
    const auto layOut = [&names](int width) {
        CCategoryAxis axis;
        CRect plot{0, 0, width, 180};
        axis.SetArea({0, 0, width, 200});
        axis.SetRect(plot);
        axis.LayoutLabels({}, names, plot);
        const std::vector<CString> texts = axis.GetLabelTexts();
        return (texts.empty() ? "none" : texts.front()) + (plot.bottom < 180 ? " low" : "");
    };
    EXPECT_EQ(layOut(900), "半导体业");
    EXPECT_EQ(layOut(420), "半导体业 low");
    EXPECT_EQ(layOut(180), "半 low");
    EXPECT_EQ(layOut(50), "none low");
}

TEST(Plots, AMarkerStaysInside)
{
    LoadLanguageLibrary(0);
    CMemDC dc({100, 100});
    const CRect area{10, 10, 90, 90};
    CImageMarker pin;
    EXPECT_FALSE(pin.Draw(dc, area, {5, 50}, 0));
    ASSERT_TRUE(pin.Draw(dc, area, {50, 13}, 0));
    // The pin is 11 by 18 pixels and is pushed down to the top of the area, 10, instead of being
    // cut.
    EXPECT_EQ(pin.GetRect(), (CRect{45, 10, 56, 28}));
    EXPECT_NE(dc.GetPixel({50, 21}), COLORREF{});
}

TEST(Plots, AllKindsInOnePicture)
{
    LoadLanguageLibrary(0);
    CMemDC dc({800, 300});
    std::vector<ChartLineRecord> records = {{14, kRed, "晶圆", {}, true}, {-9, kGreen, "水泥"}};
    // Day 7 is missing in the second line only. The highlighted first line has all 21 values, as
    // many as there are hit rects below.
    for (int day = 0; day <= 20; ++day) {
        records[0].points.emplace_back(day, day * 0.7 + day % 3);
        records[1].points.emplace_back(day, day == 7 ? kNoReal : day % 4 - day * 0.45);
    }
    CPerformanceChart chart;
    chart.SetTitle(CPerformanceChart::Title::Value, "报酬率");
    chart.SetTitle(CPerformanceChart::Title::Horizontal, "日");
    chart.SetViewData(records);
    chart.Layout({}, {0, 0, 450, 300});
    chart.Draw(dc, kColors);
    EXPECT_EQ(chart.GetViewHitRects().size(), 21u);
    EXPECT_EQ(dc.GetPixel(chart.GetViewHitRects()[5].CenterPoint()), kWhite);
    chart.SetMode(CPerformanceChart::Mode::Bars);
    // The columns go to the right half of the same bitmap, which needs a new layout after the
    // change of mode.
    chart.Layout({}, {450, 0, 800, 300});
    chart.Draw(dc, kColors);
    EXPECT_EQ(dc.GetPixel(chart.GetViewHitRects()[1].CenterPoint()), kGreen);
    CImageMarker().Draw(dc, {0, 0, 450, 300}, {150, 60}, 0);
    input::SavePicture(CBitmap(dc, {0, 0, 800, 300}), "chart-plots");
}
} // namespace
