/*
 * Paints a bar as a vertical gradient between two theme colours and lays thin horizontal lines
 * over it, each mixed a little nearer to the pale colour than the one above.
 */
#include "trade/views/GroupViewBarTheme.h"

#include "kyTrade/TradeColor.h"
#include "ui/DC.h"

#include <cmath>

namespace
{
COLORREF Blend(COLORREF from, COLORREF to, double share)
{
    const auto mix = [share](int one, int other) { return static_cast<int>(std::lround(one + (other - one) * share)); };
    return RGB(
        mix(GetRValue(from), GetRValue(to)), mix(GetGValue(from), GetGValue(to)), mix(GetBValue(from), GetBValue(to)));
}
} // namespace

// From top to bottom, crossed by lines that grow paler.
void CGroupViewBarTheme::FillCommandBarEntry(CDC& dc, const CRect& bar)
{
    constexpr COLORREF kDark = RGB(74, 111, 165), kPale = RGB(122, 149, 187);
    constexpr int kStep = 3;
    dc.GradientFill(
        bar, GetColor(ColorIndexVaz::BuySellNullBase), GetColor(ColorIndexVaz::WinBuySellNull), Gradient::Vertical);
    // In a bar 30 high the lines lie at 1, 4 and so on to 28, so the share runs from 1/30 to
    // 28/30. An empty bar never enters the loop, which keeps a zero height out of the division.
    for (int y = bar.top + 1; y < bar.bottom; y += kStep)
        dc.FillSolidRect({bar.left, y, bar.right, y + 1},
                         Blend(kDark, kPale, static_cast<double>(y - bar.top) / bar.Height()));
}
