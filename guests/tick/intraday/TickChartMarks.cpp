/*
 * Draws on top of a chart whose scales are already settled: lines at given prices, marks for
 * orders and fills, and labels at the price extremes and the largest volume. Positions come from
 * plan_, which has to exist before these methods run; a plan without a price scale leaves the
 * price lines, deal marks and extremes out. Deals are grouped by minute, price and side, and a
 * group is placed as one stack with an arrow. DrawMaxMin has to run before DrawMaxMinVol, which
 * takes its rectangles as an argument.
 */
#include "tick/intraday/TickChartWnd.h"

#include "resources/texts/Intraday.h"
#include "resources/texts/Tick.h"
#include "tick/intraday/MarkPlaces.h"
#include "tick/pane/TickModeData.h"

namespace
{
constexpr COLORREF kAlertColor = RGB(0xFF, 0, 0x80);
// Deal times count seconds: 34265 falls in minute 571, and 34265 % 60 gives the 5 seconds past its
// start.
constexpr int kMinute = 60;

CString GetDealMarkLabel(const DealMark& deal)
{
    if (deal.kind == DealMark::Kind::Order) return deal.isBuy ? text::BidOrdersLabel : text::AskOrdersLabel;
    return deal.isBuy ? text::BoughtMark : text::SoldMark;
}

color::Slot GetDealMarkColor(const DealMark& deal)
{
    if (deal.kind == DealMark::Kind::Order) return deal.isBuy ? color::BuyOrder : color::SellOrder;
    return deal.isBuy ? color::Bought : color::Sold;
}

// An order at the market that has no price of its own stands at the last one.
int GetDealPrice(const CTickSource& source, const DealMark& deal)
{
    switch (deal.priceKind) {
    case DealMark::Price::LimitUp: return source.GetField(field::LimitUp);
    case DealMark::Price::LimitDown: return source.GetField(field::LimitDown);
    case DealMark::Price::Reference: return source.GetField(field::ReferencePrice);
    default: break;
    }
    // Deals carry a decimal price while the chart works in whole units, so 12.35 with a unit of
    // 100 becomes 1235. Rounding comes first because the product may land a hair below the whole
    // number.
    const int own = ToPrice(std::round(deal.price * source.GetPriceUnit()));
    return deal.priceKind == DealMark::Price::Market && own == 0 ? source.GetField(field::Price) : own;
}

CString GetDealMarkPriceText(const CTickSource& source, const DealMark& deal)
{
    const bool isAtMarket = deal.priceKind == DealMark::Price::Market;
    return source.GetKey().GetPriceString(isAtMarket ? source.GetField(field::Price) : GetDealPrice(source, deal));
}
} // namespace

// --- Lines at a price

// Its row; none when the price lies off the axis.
std::optional<int> CTickChartWnd::DrawValueLine(CSketchLayer& layer, int price, COLORREF color,
                                                const CString& name) const
{
    constexpr int kMargin = 5;
    if (!plan_->prices || price == kNoInt || !plan_->prices->GetRange().Contains(price)) return std::nullopt;
    const CRect& plot = plan_->layout.price;
    const int y = plan_->prices->PriceToY(price);
    layer.AddFill({plot.left + 1, y, plot.right - 1, y + 1}, color);

    const CFontRef &digits = GetChartFont(), &letters = GetChartFont(FontKind::Text);
    const CString text = FormatPriceLabel(GetKey(), price, plan_->prices->GetReference());
    const int height = std::max(digits.GetHeight(), letters.GetHeight());
    // The label goes above the line if it fits there with a row to spare, else beneath. With the
    // plot's top at 100 and a height of 12, a line at 130 gets its label at 117, while one at 110
    // would need 97 and gets 111.
    const int top = plot.top < y - height - 1 ? y - height - 1 : y + 1;
    const CRect value{plot.right - kMargin - digits.GetTextExtent(text).cx, top, plot.right - kMargin, top + height};
    // Built from right to left: the value ends at the margin and the name ends where the value
    // begins.
    const CRect title{value.left - letters.GetTextExtent(name).cx, top, value.left, value.bottom};
    // Name and value appear together or not at all. The line itself is already drawn, so its row
    // is returned even when the label finds no room.
    if (LiesIn(Unite(title, value), plot)) {
        if (!name.empty()) layer.AddLabel({name, title, letters.GetFont(), color});
        layer.AddLabel({text, value, digits.GetFont(), color});
    }
    return y;
}

void CTickChartWnd::DrawSRLines(CSketchLayer& layer)
{
    if (!GetOptions().showCDP) return;
    const CSize star = GetChartFont().GetTextExtent("*");
    for (int index = 0; index < kLevelCount; ++index) {
        const std::optional<int> y = DrawValueLine(layer, levels_[index].price, GetColor(color::LevelLine), {});
        if (!y) continue;
        levelMarks_[index] = CRect{0, 0, star.cx, star.cy}.Offset({plan_->layout.levelColumn.left, *y - star.cy / 3});
        layer.AddLabel({"*", levelMarks_[index], GetChartFont().GetFont(), GetColor(color::LevelMark)});
    }
}

void CTickChartWnd::DrawAlertPrices(CSketchLayer& layer) const
{
    // Alerts are decimal prices and need the same scaling as those of deals. One that lies off the
    // axis is dropped by DrawValueLine.
    for (const double price : alertPrices_)
        DrawValueLine(layer, ToPrice(std::round(price * GetSource().GetPriceUnit())), kAlertColor, text::AlertLineMark);
}

// --- Orders and fills

// Those of one minute at one price share a mark for each side.
void CTickChartWnd::DrawDealMarks(CSketchLayer& layer) const
{
    // CalcDealMarkPoint reads the price scale without testing for it, so this check has to stay
    // ahead of it.
    if (!plan_->prices) return;
    // The key is minute and price, the array holds buys at 0 and sells at 1. Prices are resolved
    // before grouping, so a market order without its own price joins a limit order that stands at
    // the last price.
    std::map<std::pair<int, int>, std::array<std::vector<DealMark>, 2>> groups;
    for (const DealMark& deal : deals_)
        groups[{deal.time / kMinute, GetDealPrice(GetSource(), deal)}][deal.isBuy ? 0 : 1].push_back(deal);
    for (const auto& [place, sides] : groups) {
        for (const std::vector<DealMark>& side : sides) {
            if (!side.empty()) DrawDealMarkGroup(layer, side, !sides[0].empty() && !sides[1].empty());
        }
    }
}

std::optional<CPoint> CTickChartWnd::CalcDealMarkPoint(const DealMark& deal) const
{
    // Cut down to the start of the minute, so that any deal of a group gives the same point and
    // the first one can speak for the rest.
    const int price = GetDealPrice(GetSource(), deal), time = deal.time - deal.time % kMinute;
    if (!plan_->prices->GetRange().Contains(price) || !GetAxis().Contains(time)) return std::nullopt;
    const int y = plan_->prices->PriceToY(price);
    if (!IsTickByTickChart()) return CPoint{GetAxis().TimeToX(ApplyPlotMargin(plan_->layout.price), time), y};

    // The first trade of its minute that is still shown.
    const int offset = GetAxis().TimeToOffset(time);
    // The search ends one second before the minute, which makes the next trade the first one in or
    // after it. If that one has scrolled out, the first shown slot is taken instead.
    const int trade = std::max(day_->FindLastTickBefore(offset - 1) + 1, plan_->slots.firstSlot);
    // No trade has come since the minute began, so there is no slot to stand on yet.
    if (trade >= plan_->slots.count) return std::nullopt;
    // Tells a minute that is partly visible from one that is gone. For a minute at offset 600, a
    // first shown trade at 630 still belongs to it and takes the mark; one at 660 or later means
    // that the whole minute lies to the left.
    const bool hasScrolledOut = trade == plan_->slots.firstSlot && day_->GetOffset(trade) >= offset + kMinute;
    return hasScrolledOut ? std::nullopt : std::optional(CPoint{TradeToX(trade), y});
}

void CTickChartWnd::DrawDealMarkGroup(CSketchLayer& layer, std::span<const DealMark> deals, bool hasBothSides) const
{
    const std::optional<CPoint> at = CalcDealMarkPoint(deals.front());
    if (!at) return;
    const CFontRef &digits = GetChartFont(), &letters = GetChartFont(FontKind::Text);
    std::vector<CSize> sizes;
    for (const DealMark& deal : deals) {
        // Sizes keep the order of the deals, because the boxes that come back are matched to deals
        // by index.
        sizes.push_back({letters.GetTextExtent(GetDealMarkLabel(deal)).cx +
                             digits.GetTextExtent(GetDealMarkPriceText(GetSource(), deal)).cx,
                         std::max(digits.GetHeight(), letters.GetHeight())});
    }
    const DealPlaces places = PlaceDealMarks(plan_->layout.price,
                                             {.at = *at,
                                              .isBuy = deals.front().isBuy,
                                              .hasBothSides = hasBothSides,
                                              .arrowWidth = letters.GetChineseWidth(),
                                              .boxes = sizes});
    // Without a box for at least one deal the arrow is left out too.
    if (places.boxes.empty()) return;

    layer.AddArrow(places.arrow, GetColor(GetDealMarkColor(deals.front())), !places.isAbove);
    const COLORREF shade = GetColor(color::ChartGround);
    for (std::size_t index = 0; index < places.boxes.size(); ++index) {
        const COLORREF color = GetColor(GetDealMarkColor(deals[index]));
        CRect price = places.boxes[index];
        // With fewer boxes than deals the last box says that there are more: five deals in three
        // boxes show two deals and then the dots. When the counts agree, the last box holds its
        // deal as usual.
        if (index + 1 == places.boxes.size() && index + 1 < deals.size())
            return layer.AddLabel({"...", price, digits.GetFont(), color, {}, shade});
        const CString label = GetDealMarkLabel(deals[index]);
        const CRect side{price.left, price.top, price.left + letters.GetTextExtent(label).cx, price.bottom};
        // The box is split where the label ends, because words and digits use different fonts.
        price.left = side.right;
        layer.AddLabel({label, side, letters.GetFont(), color, {}, shade});
        layer.AddLabel({GetDealMarkPriceText(GetSource(), deals[index]), price, digits.GetFont(), color, {}, shade});
    }
}

// --- The extremes

// Where each was first reached. The answer is where the two marks stand.
std::array<CRect, 2> CTickChartWnd::DrawMaxMin(CSketchLayer& layer) const
{
    if (!GetOptions().showMaxMinPrice || !plan_->prices) return {};
    const CChartStopwatch watch(GetKey(), "DrawMaxMin");
    const CRect& plot = plan_->layout.price;
    std::optional<Spot> highest, lowest;
    const auto track = [&](int x, int high, int low) {
        // The strict comparison keeps the earliest of equal extremes; with >= the mark would move
        // on to the latest.
        if (!highest || high > highest->value) highest = Spot{x, double(high)};
        if (!lowest || low < lowest->value) lowest = Spot{x, double(low)};
    };
    if (IsTickByTickChart()) {
        for (int trade = plan_->slots.firstSlot; trade < plan_->slots.count; ++trade) {
            const int price = GetSource().GetTradeField(trade, field::Price);
            if (day_->IsDrawn(trade)) track(plan_->slots.SlotToX(plot, trade), price, price);
        }
    } else {
        const CRect timed = ApplyPlotMargin(plot);
        for (const Bucket& bar : GetPriceBars()) {
            if (!bar.IsEmpty()) track(GetAxis().OffsetToX(timed, bar.offset), bar.high, bar.low);
        }
    }
    // Both are set by the same call of track, so this test covers the lowest as well.
    if (!highest) return {};

    const auto draw = [&](Spot spot, color::Slot color) {
        const CString price = GetKey().GetPriceString(ToPrice(spot.value));
        CString label = CString(text::MarkToLeft) + price;
        const CSize size = GetChartFont().GetTextExtent(label);
        // The label of the highest price ends at its row and that of the lowest begins there,
        // which keeps both clear of the curve.
        const int y = plan_->prices->PriceToY(spot.value) - (color == color::HighestPrice ? size.cy : 0);
        CRect rect = CRect{0, 0, size.cx, size.cy}.Offset({spot.x, y});
        // Past the right edge the label moves to the other side of its point, and the marker
        // changes ends so that it still points there.
        if (rect.right > plot.right) {
            rect = rect.Offset({-size.cx, 0});
            label = price + CString(text::MarkToRight);
        }
        // An empty rectangle stands for a label that was not drawn.
        if (!LiesIn(rect, plot)) return CRect{};
        layer.AddLabel({label, rect, GetChartFont().GetFont(), GetColor(color)});
        return rect;
    };
    return {draw(*highest, color::HighestPrice), draw(*lowest, color::LowestPrice)};
}

// Of equal ones, the last.
void CTickChartWnd::DrawMaxMinVol(CSketchLayer& layer, const std::array<CRect, 2>& priceMarks) const
{
    if (!GetOptions().showMaxMinuteVol || !plan_->volumes || IsTickByTickChart()) return;
    const CChartStopwatch watch(GetKey(), "DrawMaxMinVol");
    const ChartLayout& layout = plan_->layout;
    // ranges::max returns the first of equal elements, so walking backwards yields the last in
    // time. It needs at least one element; the volume scale tested above exists only when
    // CalcMaxVolume has found a volume over zero.
    const Bucket largest = std::ranges::max(day_->GetMinutes() | std::views::reverse, {}, &Bucket::volume);
    const CPoint top{GetAxis().OffsetToX(ApplyPlotMargin(layout.volume), largest.offset),
                     plan_->volumes->VolumeToY(largest.volume)};
    const CString volume = WriteVolume(field::Volume, largest.volume), label = CString(text::MarkToLeft) + volume;
    // Volumes that are not in a plot of their own share the one of the prices, so their label may
    // use that whole area.
    const CRect& plot = GetOptions().volume == TickChartOptions::VolumeBelow ? layout.volume : layout.price;
    if (const auto rect = PlaceMaxVolLabel(plot, top, GetChartFont().GetTextExtent(label), priceMarks)) {
        // A label to the right of the bar's top has its marker in front, one to the left has it
        // behind.
        layer.AddLabel({rect->left > top.x ? label : volume + CString(text::MarkToRight),
                        *rect,
                        GetChartFont().GetFont(),
                        GetColor(color::LargestVolume)});
    }
}
