// A ratio bar: two thirds of its height are the present or the whole day, the rest is what that is compared with.
#include "market/bars/RatioBars.h"

#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "market/bars/RatioKinds.h"
#include "ui/DC.h"

namespace
{
// Indexed by part, in the order of RatioParts: left, then right.
constexpr color::Slot kColorsOfTwo[] = {color::LimitDownGround, color::Rise};
// Also in the order of the parts, from the lower limit to the upper one.
constexpr color::Slot kColorsOfFive[] = {
    color::LimitDownBar, color::LimitDownGround, color::UnchangedBar, color::Rise, color::LimitUpBar};

// Where each part ends, in shares of the width. The outer ones lie within their neighbours.
std::array<int, 5> SumShares(const std::array<int, 5>& shares, int count)
{
    // Shares of 4000 and 6000 end at 4000 and 10000.
    if (count == 2) return {shares[0], shares[0] + shares[1]};
    // Shares of 150, 5000, 1000, 4000 and 250 end at 150, 5000, 6000, 9750 and 10000. The lower
    // limit takes the start of the falling part, the upper limit the end of the rising one.
    const int all = shares[1] + shares[2] + shares[3];
    return {shares[0], shares[1], shares[1] + shares[2], all - shares[4], all};
}
} // namespace

void DrawRatioBar(CDC& dc, const CColorSet& colors, const CFontRef& font, const CRect& bar, int kind,
                  const RatioReading& reading)
{
    constexpr int kWhole = 10'000, kGap = 2;
    const int letter = font.GetTextExtent("國").cx, count = GetRatioPartCount(kind);
    // A bar no wider than a letter is left out altogether, marks included.
    if (bar.Width() <= letter) return;
    const CRect inner = bar.Inflate(-1, -1);
    // The whole bar is filled with the frame colour first. What the parts leave uncovered then
    // shows as the border and as the lines between them.
    dc.FillSolidRect(bar, colors.GetColor(color::BarFrame));
    if (reading.now.GetSum() == 0) dc.FillSolidRect(inner, colors.GetColor(color::BarGround));

    const auto drawParts = [&](const RatioParts& parts, int top, int bottom) {
        const auto ends = SumShares(CalcRatioShares(parts, count), count);
        int left = inner.left;
        for (int part = 0; part < count; ++part) {
            const int right = inner.left + ends[part] * inner.Width() / kWhole;
            // A part without a value or narrower than a pixel is skipped and left stays put, so
            // the next part closes up to the one before.
            if (parts.values[part] == 0 || right <= left) continue;
            const color::Slot slot = count == 2 ? kColorsOfTwo[part] : kColorsOfFive[part];
            dc.FillSolidRect({left, top, right, bottom}, colors.GetColor(slot));
            // Leaves one pixel of what lies beneath as a line between two parts, but does not go
            // beyond the inner edge.
            left = std::min(right + 1, inner.right);
        }
    };
    // For a bar from 0 to 18 a third is 6. A state puts the present at 1 to 11 and the earlier one
    // at 12 to 17; otherwise the last quarter of an hour is at 1 to 6 and the whole day at 7 to
    // 17. One row of pixels stays free between them.
    const int third = bar.Height() / 3;
    if (GetRatioMeasure(kind).IsState()) {
        drawParts(reading.now, inner.top, inner.bottom - third);
        drawParts(reading.before, inner.bottom - third + 1, inner.bottom);
    } else {
        drawParts(reading.before, inner.top, inner.top + third - 1);
        drawParts(reading.now, inner.top + third, inner.bottom);
    }

    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, colors.GetColor(color::Even));
    const RatioMeasure& measure = GetRatioMeasure(kind);
    // The marks stand outside the bar, in the room that CBarPaneWnd::Layout keeps free, so whoever
    // places a bar must leave a letter and a gap at both ends.
    const auto drawSide = [&](TextId side, int left) {
        dc.DrawText(
            CString(side), {left, bar.top, left + letter + kGap, bar.bottom + kGap}, DT_SINGLELINE | DT_NOPREFIX);
    };
    drawSide(measure.left, bar.left - letter - kGap);
    drawSide(measure.right, bar.right + kGap);
}
