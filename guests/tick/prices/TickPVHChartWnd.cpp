/*
 * Draws the volume traded at each price as horizontal bars, with prices on the left and volumes
 * below. DrawSessions first measures the labels, since their widths decide how much room the plot
 * has, and puts the rectangle and both scales into a Plot. The axes and bars all take their
 * positions from that Plot, which keeps bars and grid lines in step. The number of volume ticks is
 * also a test of room: with 0, neither volume axis nor bars are drawn.
 */
#include "tick/prices/TickPVHChartWnd.h"

#include "draw/ColorSet.h"
#include "kyGraphic/DrawFunc.h"
#include "kyStock/StockKey.h"
#include "tick/intraday/TickChartWnd.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

#include <algorithm>
#include <cmath>

namespace
{
const RuntimeClass<CTickPVHChartWnd> record;

constexpr int kSmaller = -1;
constexpr int kLabelGap = 3;
} // namespace

int CalcVolumeMaximum(double largest)
{
    constexpr double kRoom = 1.2;
    // Never returns 0, as VolumeToX divides by the result.
    if (largest <= 0) return 12;
    // A fifth more than the largest volume, then rounded up to an even step. 90 wants 108 and
    // gives 120; 250 wants 300 and gives 320.
    const double wanted = kRoom * largest;
    const double power = std::pow(10, std::floor(std::log10(wanted)));
    const auto roundUp = [wanted](double step) { return std::ceil(wanted / step) * step; };
    if (wanted < 200) return static_cast<int>((std::floor(wanted / 20) + 1) * 20);
    if (wanted <= 400) return static_cast<int>(roundUp(40));
    if (wanted <= 600) return static_cast<int>(roundUp(80));
    // The step is the power of ten, doubled from 5 times that power on: 1200 goes up to 2000, and
    // 7200 to 8000.
    const double end = roundUp(wanted / power >= 5 ? 2 * power : power);
    // Kept below the largest int, about 2.147e9, before the conversion.
    return static_cast<int>(std::min(end, 2e9));
}

int CalcVolumeTicks(int maximum, int width, int digitWidth, int labelWidth)
{
    constexpr int kWide = 501;
    // The result is the number of parts, not of labels. Count tells how many labels with their
    // spaces fit: width 300, digits of 6 and labels of 38 give 300 / 50 = 6, which ends as 4.
    const int space = 2 * digitWidth, label = std::max(labelWidth, space), count = width / (space + label);
    if (count < 2) return width >= 3 * label / 2 + 2 * space ? 2 : width >= space + label / 2 ? 1 : 0;
    if (count >= 9 && width >= kWide) {
        // Takes the first number that divides the maximum evenly, so that the labels are whole:
        // 320 gets 8 parts, 140 gets 5.
        for (const int parts : {8, 6, 5})
            if (maximum % parts == 0) return parts;
        return 4;
    }
    // Three parts would give broken labels for a maximum such as 2000. With labels of 38 and
    // spaces of 12, a width of 170 leaves 151, enough for 4 parts; 160 leaves 141 and gets 2.
    if (count == 3 && maximum % 3 != 0) return width - label / 2 >= 3 * (label + space) ? 4 : 2;
    return std::min(count, 4);
}

int CTickPVHChartWnd::Plot::VolumeToX(double volume) const
{
    // The maximum falls on the last pixel inside: from 10 with a width of 100 it is 109. Larger
    // volumes stop there as well.
    return rect.left + static_cast<int>((rect.Width() - 1) * std::min(volume / mostVolume, 1.0));
}

// A single price has a step of room on each side.
ValueScale CTickPVHChartWnd::CalcPriceRange(const CStockKey& key) const
{
    if (GetSessions().empty()) return {};
    // Relies on the sessions being in ascending order of price.
    int low = GetSessions().front().low, high = GetSessions().back().high;
    if (low == high) {
        // At least one unit is added even if no further price is found, or the range would have no
        // height.
        high = std::max(key.FindUpperPrice(high), high + 1);
        low = std::min(key.FindLowerPrice(low), low - 1);
    }
    return {.low = double(low), .high = double(high)};
}

void CTickPVHChartWnd::DrawSessions(CDC& dc, CStockKey& key)
{
    const CFontRef& digits = GetModeFont(FontKind::Digits, kSmaller);
    const int height = digits.GetHeight() + 1;
    // The maximum of an empty range is undefined, so that case is taken out first.
    const double largest = GetSessions().empty() ? 0 : std::ranges::max(GetSessions(), {}, &CSession::volume).volume;
    Plot plot{.prices = CalcPriceRange(key), .mostVolume = CalcVolumeMaximum(largest)};
    const int volumeWidth = digits.GetTextExtent(GetVolumeText(plot.mostVolume)).cx;
    int priceWidth = digits.GetTextExtent(key.GetPriceString(key.GetField(field::ReferencePrice))).cx;
    for (const double price : {plot.prices.low, plot.prices.high})
        priceWidth = std::max(priceWidth, digits.GetTextExtent(key.GetPriceString(static_cast<int>(price))).cx);

    const CRect room = GetRowsRect();
    // The left side holds the price labels. On the right, half a volume label is enough, because
    // the last one is centred on the end of the axis.
    plot.rect = {room.left + priceWidth + 2 * kLabelGap,
                 room.top + height / 2 + kLabelGap,
                 room.right - volumeWidth / 2 - kLabelGap,
                 room.bottom - kLabelGap - 3 * height / 2};
    plot.prices.top = plot.rect.top + kLabelGap;
    plot.prices.bottom = plot.rect.bottom - 1 - kLabelGap;
    if (plot.rect.Width() < 3 * height || plot.rect.Height() < 2 * height) return;

    // The order matters: the ground would cover all that came before it, and the bars must lie
    // above the grid lines.
    dc.FillSolidRect(plot.rect, GetColor(color::ChartGround));
    if (!plot.prices.IsEmpty()) DrawPriceAxis(dc, plot, key);
    const int ticks = CalcVolumeTicks(plot.mostVolume, plot.rect.Width(), digits.GetDigitWidth(), volumeWidth);
    if (ticks > 0) DrawVolumeAxis(dc, plot, ticks);
    CDrawFunc::DrawChartBorder(dc, plot.rect, GetColor(color::ChartFrame));
    if (ticks > 0 && !plot.prices.IsEmpty()) DrawBars(dc, plot);
}

void CTickPVHChartWnd::DrawPriceAxis(CDC& dc, const Plot& plot, const CStockKey& key) const
{
    const int height = GetFontHeight(FontKind::Digits, kSmaller) + 2;
    const int top = static_cast<int>(plot.prices.high), bottom = static_cast<int>(plot.prices.low);
    for (const int price : {top, bottom})
        DrawPriceLabel(dc, plot, key, price);
    // Without a valid price step only the two end labels are drawn.
    const int step = key.FindSpread(top);
    if (step < 1) return;
    for (const double value : plot.prices.GetRoundValues(2 * height, step)) {
        const int y = plot.prices.ToY(value);
        // Leaves out values whose labels would run into those at the ends. With a height of 14 and
        // ends at 10 and 200, only 24 to 186 is used.
        if (y - plot.prices.top < height || plot.prices.bottom - y < height) continue;
        DrawPriceLabel(dc, plot, key, static_cast<int>(value));
        CDrawFunc::DrawArtLine(dc,
                               {plot.rect.left + 1, y},
                               {plot.rect.right, y},
                               CDrawFunc::kDotted,
                               GetColor(color::ChartGrid),
                               GetColor(color::ChartGround));
    }
}

void CTickPVHChartWnd::DrawPriceLabel(CDC& dc, const Plot& plot, const CStockKey& key, int price) const
{
    const int height = GetFontHeight(FontKind::Digits, kSmaller) + 1, y = plot.prices.ToY(price) - height / 2;
    DrawValueCell(dc,
                  GetColorSet(),
                  GetModeFont(FontKind::Digits, kSmaller),
                  key,
                  field::Price,
                  {GetRowsRect().left, y, plot.rect.left - kLabelGap, y + height},
                  {key.GetPriceString(price), price, GetTradeColor(GetColorSet(), key, price)},
                  Marks::None);
}

void CTickPVHChartWnd::DrawVolumeAxis(CDC& dc, const Plot& plot, int ticks) const
{
    const CFontRef& digits = GetModeFont(FontKind::Digits, kSmaller);
    const int top = plot.rect.bottom + digits.GetHeight() / 4;
    // One label more than there are parts, as 0 has its own: 2000 in 4 parts gives 0, 500, 1000,
    // 1500 and 2000.
    for (int tick = 0; tick <= ticks; ++tick) {
        const double volume = double(plot.mostVolume) * tick / ticks;
        const int x = plot.VolumeToX(volume);
        const CString label = GetVolumeText(volume);
        const int half = digits.GetTextExtent(label).cx / 2 + 1;
        DrawCellText(dc,
                     digits,
                     label,
                     {x - half, top, x + half + 1, top + digits.GetHeight() + 1},
                     GetColor(color::PriceBarLabel),
                     DT_CENTER);
        // The two end ticks lie at the frame and need no grid line.
        if (tick > 0 && tick < ticks)
            CDrawFunc::DrawArtLine(dc,
                                   {x, plot.rect.top + 1},
                                   {x, plot.rect.bottom - 1},
                                   CDrawFunc::kDotted,
                                   GetColor(color::ChartGrid),
                                   GetColor(color::ChartGround));
    }
}

// The price of the last trade lies above its neighbours.
void CTickPVHChartWnd::DrawBars(CDC& dc, const Plot& plot)
{
    const int last = GetLastPrice();
    const auto drawBar = [&](const CSession& row, color::Slot color) {
        const int y = std::clamp(plot.prices.ToY(row.price), plot.prices.top, plot.prices.bottom);
        // Starts inside the frame and is at least one pixel long, so that a tiny volume still
        // shows.
        const CRect bar{plot.rect.left + 1, y, std::max(plot.VolumeToX(row.volume), plot.rect.left + 2), y + 1};
        dc.FillSolidRect(bar, GetColor(color));
        return bar;
    };
    for (const CSession& row : GetSessions())
        AddRowTip(drawBar(row, color::PriceBarFill).Inflate(0, 1), row);
    // A second pass, because prices close together can share a pixel line and a later bar would
    // cover this one.
    for (const CSession& row : GetSessions())
        if (Covers(row, last)) drawBar(row, color::CurrentPriceBar);
}
