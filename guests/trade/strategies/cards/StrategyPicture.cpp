/*
 * Draws the small picture of a strategy. The constructor prices the legs of a rule on a made-up
 * market, has strategyfigures calculate the result over index levels, and keeps a thinned list of
 * the values. Draw then chooses by showsWays_ between that curve and a fan of arrows for a wizard.
 * Nothing is calculated again while painting.
 */
#include "trade/strategies/cards/StrategyPicture.h"

#include "trade/strategies/rules/RuleBase.h"
#include "trade/strategies/rules/StrategyFigures.h"
#include "ui/DC.h"

#include <cmath>
#include <numbers>

using namespace OptionCalcEng;

namespace
{
// The picture shows a shape and no live figures: strikes, prices and curve all start from this one
// index and volatility.
constexpr double kIndex = 20'000, kVolatility = 0.2;
constexpr COLORREF kGain = RGB(210, 75, 69), kLoss = RGB(47, 154, 104), kAxis = RGB(150, 160, 170);
constexpr COLORREF kGainGround = RGB(251, 228, 226), kLossGround = RGB(222, 241, 231);

double GetStrike(StrikeAt at)
{
    switch (at) {
    case StrikeAt::LowWing: return 19'300;
    case StrikeAt::Low: return 19'700;
    case StrikeAt::Money: return kIndex;
    case StrikeAt::High: return 20'300;
    case StrikeAt::HighWing: return 20'700;
    }
    return 0;
}

// A leg at its fair price.
strategyfigures::Item MakeItem(const RuleLeg& leg)
{
    // A leg marked isLater runs 60 days and the others 30, which the option price takes as 60 /
    // 365 or 30 / 365 of a year.
    constexpr int kDays = 30;
    strategyfigures::Item item{.isOption = leg.kind != LegKind::Future,
                               .isBought = leg.side == Lm_BS::Buy,
                               .price = kIndex,
                               .volume = leg.count,
                               .isCall = leg.kind == LegKind::Call,
                               .strike = GetStrike(leg.at),
                               .days = leg.isLater ? 2 * kDays : kDays};
    if (item.isOption)
        item.price = GetTheoryPrice(
            {.isCall = item.isCall, .spot = kIndex, .strike = item.strike, .years = item.days / 365.0}, kVolatility);
    return item;
}
} // namespace

CStrategyPicture::CStrategyPicture(const CRuleBase& rule) : showsWays_(rule.IsWizard())
{
    constexpr double kRanges = 1;
    constexpr int kStep = 20;
    // Without a rule, or if the calculation fails, payOff_ stays empty, and DrawPayOff then draws
    // nothing inside the frame.
    if (!rule.GetRule()) return;
    std::vector<strategyfigures::Item> items;
    for (const RuleLeg& leg : rule.GetRule()->GetLegs())
        items.push_back(MakeItem(leg));
    Series series;
    if (!strategyfigures::Calculate(items, {kIndex, kVolatility, kVolatility}, kRanges, 0, &series)) return;
    for (std::size_t point = 0; point < series.payOff.back().size(); point += kStep)
        payOff_.push_back(series.payOff.back()[point]);
}

void CStrategyPicture::Draw(CDC& dc, const CRect& rect) const
{
    dc.FillSolidRect(rect, RGB(255, 255, 255));
    if (showsWays_) DrawWays(dc, rect);
    else DrawPayOff(dc, rect);
    dc.FrameRect(rect, CBrush{RGB(169, 180, 190)});
}

void CStrategyPicture::DrawWays(CDC& dc, const CRect& rect)
{
    constexpr int kMostMargin = 24, kWays = 5, kHead = 7;
    const int margin = std::min(kMostMargin, rect.Width() / 8);
    const CRect plot = rect.Inflate(-margin, -margin);
    const CPoint start{plot.left, plot.CenterPoint().y};
    for (int way = 0; way < kWays; ++way) {
        // With a plot 100 high the five ends lie 0, 25, 50, 75 and 100 below its top; the third is
        // level with the start and gets the colour of the axis.
        const CPoint end{plot.right, plot.top + plot.Height() * way / (kWays - 1)};
        CDCPenSelector pen(dc, CPen{PS_SOLID, 2, end.y < start.y ? kGain : end.y > start.y ? kLoss : kAxis});
        dc.MoveTo(start);
        dc.LineTo(end);
        const double angle = std::atan2(end.y - start.y, end.x - start.x);
        for (const double side : {0.85, 1.15}) {
            // 0.85 and 1.15 of pi turn the arrow's direction by 153 and 207 degrees, so two
            // strokes of 7 pixels run back from the tip, 27 degrees to each side of the shaft.
            const double back = angle + side * std::numbers::pi;
            dc.MoveTo(end);
            dc.LineTo({end.x + static_cast<int>(std::lround(kHead * std::cos(back))),
                       end.y + static_cast<int>(std::lround(kHead * std::sin(back)))});
        }
    }
}

void CStrategyPicture::DrawPayOff(CDC& dc, const CRect& rect) const
{
    constexpr int kMostMargin = 10, kLine = 2;
    const int margin = std::min(kMostMargin, rect.Width() / 16);
    const CRect plot = rect.Inflate(-margin, -margin);
    if (payOff_.size() < 2 || plot.IsEmpty()) return;

    const auto [least, most] = std::ranges::minmax(payOff_);
    // Zero is kept within the range, so the axis is in sight even if all values are gains. Values
    // from -100 to 300 on a height of 200 give a scale of 0.5 and put the axis 50 above the
    // bottom. The least span of 1.0 avoids a division by zero when all values are 0.
    const double low = std::min(least, 0.0), scale = plot.Height() / std::max(std::max(most, 0.0) - low, 1.0);
    const auto toY = [&](double value) { return plot.bottom - static_cast<int>(std::lround((value - low) * scale)); };
    const int zero = toY(0), places = static_cast<int>(payOff_.size()) - 1;
    std::vector<CPoint> line;
    for (int x = plot.left; x <= plot.right; ++x) {
        const double value = payOff_[(x - plot.left) * places / std::max(plot.Width(), 1)];
        line.push_back({x, toY(value)});
        const auto [top, bottom] = std::minmax(line.back().y, zero);
        dc.FillSolidRect({x, top, x + 1, bottom}, value > 0 ? kGainGround : kLossGround);
    }
    CDCPenSelector pen(dc, CPen{PS_SOLID, 1, kAxis});
    dc.MoveTo({rect.left, zero});
    dc.LineTo({rect.right, zero});
    for (std::size_t point = 1; point < line.size(); ++point) {
        // y grows downwards, so a point with a smaller y than the axis is a gain.
        dc.SelectObject(CPen{PS_SOLID, kLine, line[point].y < zero ? kGain : kLoss});
        dc.MoveTo(line[point - 1]);
        dc.LineTo(line[point]);
    }
}
