#include "tick/intraday/ChartLayout.h"

std::optional<ChartLayout> CalcChartLayout(const CRect& client, const ChartMeasures& measures)
{
    constexpr int kIndent = 10;
    constexpr int kGap = 3;
    constexpr int kSmallShare = 22; // percent of the height
    constexpr int kLargeShare = 33;

    const int row = measures.clock.cy;
    const CRect room{
        client.left + 1 + kIndent, client.top + 1, client.right - 1 - measures.levelWidth, client.bottom - 1};
    ChartLayout layout{.labelRight = room.left + std::max(measures.labelWidth, 2)};
    const CRect body{
        layout.labelRight + kGap, room.top + row / 2 + kGap, room.right - kGap, room.bottom - row - row / 2 - kGap};
    if (body.Width() < 2 * row || body.Height() < row) return std::nullopt;

    layout.body = layout.price = body;
    const auto cutOff = [&](int share) {
        const int bottom = layout.price.bottom;
        layout.price.bottom -= body.Height() * share / 100;
        return CRect{body.left, layout.price.bottom, body.right, bottom};
    };
    if (measures.hasIndicator) layout.indicator = cutOff(kSmallShare);
    if (measures.volume == ChartMeasures::Volume::Separate)
        layout.volume = cutOff(measures.hasIndicator ? kSmallShare : kLargeShare);

    const CRect& price = layout.price;
    if (measures.volume == ChartMeasures::Volume::Overlaid)
        layout.volume = {price.left, price.bottom - price.Height() / 3, price.right, price.bottom};
    layout.timeRow = {body.left - measures.clock.cx / 2, room.bottom - row, body.right, room.bottom};
    if (measures.levelWidth > 0)
        layout.levelColumn = {client.right - measures.levelWidth, price.top, client.right, price.bottom};
    return layout;
}
