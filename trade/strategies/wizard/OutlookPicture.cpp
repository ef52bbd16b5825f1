/*
 * Draws a bitmap of 96 by 75 pixels for an outlook: a white ground, a coloured line and a grey
 * frame on top. The line comes from a table of percent points, while the unclear outlook is left
 * to CStrategyPicture.
 */
#include "trade/strategies/wizard/OutlookPicture.h"

#include "trade/strategies/cards/StrategyPicture.h"
#include "ui/DC.h"

namespace
{
struct Way {
    COLORREF color;
    std::array<CPoint, 7> points; // in percent of the picture; the last one repeats
};

// The outlook's number is the index, so these rows must keep the order of the enum. A y of 0 is
// the top: the first line, from 90 to 8, rises.
constexpr Way kWays[] = {
    {RGB(210, 75, 69), {{{0, 90}, {30, 60}, {42, 72}, {70, 35}, {80, 46}, {100, 8}, {100, 8}}}},
    {RGB(47, 154, 104), {{{0, 10}, {30, 40}, {42, 28}, {70, 65}, {80, 54}, {100, 92}, {100, 92}}}},
    {RGB(120, 130, 140), {{{0, 50}, {14, 30}, {34, 70}, {52, 30}, {70, 70}, {88, 30}, {100, 50}}}},
    {RGB(210, 75, 69), {{{0, 70}, {12, 58}, {26, 82}, {40, 58}, {54, 82}, {66, 62}, {100, 6}}}},
};
} // namespace

CBitmap MakeOutlookPicture(Outlook outlook)
{
    constexpr CSize kSize{96, 75};
    constexpr int kMargin = 8, kLine = 2, kPercent = 100;
    const CRect all{0, 0, kSize.cx, kSize.cy}, plot = all.Inflate(-kMargin, -kMargin);
    CMemDC dc(kSize);
    dc.FillSolidRect(all, RGB(255, 255, 255));
    if (outlook == Outlook::Unclear) {
        CStrategyPicture::DrawWays(dc, all);
    } else {
        const auto& [color, points] = kWays[static_cast<int>(outlook)];
        std::vector<CPoint> line;
        // The plot is 80 by 59 after the margins, so {30, 60} lands at 8 + 24 = 32 and 8 + 35 =
        // 43, fractions dropped.
        for (const CPoint& point : points)
            line.push_back(
                {plot.left + point.x * plot.Width() / kPercent, plot.top + point.y * plot.Height() / kPercent});
        CDCPenSelector pen(dc, CPen{PS_SOLID, kLine, color});
        dc.Polyline(line);
    }
    dc.FrameRect(all, CBrush{RGB(169, 180, 190)});
    return {dc, all};
}
