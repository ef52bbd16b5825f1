/*
 * Draws the data of the chart: volume bars, difference bars, price lines and the indicator.
 * DrawDataPass is called by DrawChart once the axes are done, and adds layers from the bottom up,
 * volumes first and the indicator title last. A chart by minutes or seconds places its data on the
 * time axis, while a tick-by-tick chart gives each trade a slot, so most parts exist in two forms.
 * Lines go through Pen, and DrawStrokes serves the symbol, its odd lots and the related symbols
 * alike. The methods rely on the callers' tests that plan_ has the scale they use.
 */
#include "tick/intraday/TickChartWnd.h"

#include "kyStock/ValidValues.h"
#include "resources/colors/Schemes.h"
#include "tick/pane/TickModeData.h"

namespace
{
constexpr int kByDirection = 2; // of the colors of line and bars
// Splits the chart kinds in GetMinuteJoint: 4 joins closes, a higher number draws full strokes, a
// lower one steps.
constexpr int kClosesOnly = 4;

color::Slot GetDirectionColor(double change)
{
    return change > 0 ? color::ChartRise : change < 0 ? color::ChartFall : color::PlainLine;
}

// Goes on from where it stands, and never to the left.
struct Pen {
    CSketchLayer& layer;
    int width = 1;
    std::optional<CPoint> at;

    // A first call without a start only sets the position. A point further left is dropped and the
    // position kept: from (10, 5), a move to (9, 7) does nothing, while (10, 7) draws a vertical
    // line. Several values on one pixel column therefore join up.
    void LineTo(CPoint to, COLORREF color)
    {
        if (at && to.x < at->x) return;
        if (at && *at != to) layer.AddLine(*at, to, color, width);
        at = to;
    }
};

COLORREF Mix(COLORREF a, COLORREF b)
{
    return RGB((GetRValue(a) + GetRValue(b)) / 2, (GetGValue(a) + GetGValue(b)) / 2, (GetBValue(a) + GetBValue(b)) / 2);
}

// Odd, and with a gap between two minutes.
int GetBarWidth(int minutes, int plotWidth)
{
    // Fewer than two minutes would divide by zero. For 270 minutes on 1077 pixels, 1076 / 538 is 2
    // and the bar 3 wide, at a distance of 4 from minute to minute. On 500 pixels the quotient is
    // 0, raised to 1, and the bar is 1 wide. Being odd, the width centres on its minute.
    return minutes < 2 ? 1 : 2 * std::max((plotWidth - 1) / (2 * minutes - 2), 1) - 1;
}
} // namespace

void CTickChartWnd::DrawDataPass()
{
    const TickChartOptions options = GetOptions();
    // Added even without volumes, and before the other layers of the data, so the volume bars lie
    // under the lines when both share a plot.
    CSketchLayer& bars = sketch_.AddLayer();
    if (plan_->volumes) {
        const CChartStopwatch watch(GetKey(), "DrawMinVol");
        if (IsTickByTickChart()) DrawTickVol(bars);
        else DrawMinVol(bars);
    }
    if (plan_->prices && !IsTickByTickChart()) {
        // At most one kind of difference is drawn: the spread for futures, the odd-lot difference
        // for the rest, with spread contracts among the rest.
        const bool isFuture = GetKey().GetSymbolType() == kTypeFuture && GetKey().GetSubType() != kSubSpread;
        if (isFuture && options.showPriceDiff) DrawPriceDiff(sketch_.AddLayer(), day_->GetSpreads());
        if (!isFuture && options.oddPriceDif) DrawPriceDiff(sketch_.AddLayer(), day_->GetOddDifferences());
    }
    if (plan_->prices) DrawPriceLines();
    if (!indicator_) return;

    const CChartStopwatch watch(GetKey(), "DrawIndicator(" + GetIndicatorName(indicator_->GetIndicator().id) + ")");
    if (plan_->indicator && indicator_->GetIndicator().IsBars()) DrawIndicatorBars(sketch_.AddLayer());
    else if (plan_->indicator) DrawIndicator();
    // Comes even where the plan has no scale for the indicator, so its name shows before there is
    // anything to draw.
    DrawIndicatorTitle(sketch_.AddLayer());
}

// --- Prices

// The symbol's own line lies on top, and is named first.
void CTickChartWnd::DrawPriceLines()
{
    const TickChartOptions options = GetOptions();
    if (options.showAvgLine && !IsTickByTickChart()) {
        const CChartStopwatch watch(GetKey(), "DrawMinuteAVG");
        DoDrawMinuteAVGData(sketch_.AddLayer());
    }
    for (int index = 0; index < std::ssize(related_); ++index) {
        const CChartStopwatch watch(GetKey(), "DrawBenchMark");
        // The count is read before the layer is added and so is the index of that layer: with 12
        // layers there, the line gets 12. Taken after AddLayer it would point one too far.
        namedLines_.emplace_back(sketch_.GetLayerCount(), related_[index]->GetSource().GetKey().GetName());
        DrawBenchMark(sketch_.AddLayer(), index);
    }
    if (options.oddPrice && !IsTickByTickChart()) {
        const CChartStopwatch watch(GetKey(), "DoDrawOddPriceData");
        DoDrawOddPriceData(sketch_.AddLayer());
    }

    const CChartStopwatch watch(GetKey(), "DrawMinPrice");
    namedLines_.emplace(namedLines_.begin(), sketch_.GetLayerCount(), GetKey().GetName());
    CSketchLayer& layer = sketch_.AddLayer();
    if (IsTickByTickChart()) DrawTickPrice(layer);
    else if (IsSecsMode()) DrawStrokes(layer, GetPriceBars(), 1, {Joint::Full});
    else DoDrawMinutePriceData(layer);
}

// The minutes stand in while the worker makes the buckets.
std::span<const Bucket> CTickChartWnd::GetPriceBars() const
{
    return IsSecsMode() && !day_->IsWorking() ? day_->GetBuckets().GetBuckets() : day_->GetMinutes();
}

CTickChartWnd::Joint CTickChartWnd::GetMinuteJoint() const
{
    const int chart = GetOptions().chart;
    return chart == kClosesOnly ? Joint::Close : chart > kClosesOnly ? Joint::Full : Joint::Step;
}

void CTickChartWnd::DoDrawOddPriceData(CSketchLayer& layer) const
{
    // The last value switches off the tail. With no reference of its own, the line starts at that
    // of the price scale.
    DrawStrokes(layer, day_->GetOddMinutes(), 1, {GetMinuteJoint(), color::OddLotPrice, false});
}

void CTickChartWnd::DoDrawMinutePriceData(CSketchLayer& layer) const
{
    DrawStrokes(layer, day_->GetMinutes(), 1, {GetMinuteJoint()});
}

// From the reference price on. A step goes to the bar's high or low where that passes those of the bar before it; a
// full stroke shows open, high, low and close.
void CTickChartWnd::DrawStrokes(CSketchLayer& layer, std::span<const Bucket> bars, double factor, Stroke stroke) const
{
    const auto isFilled = [](const Bucket& bar) { return !bar.IsEmpty(); };
    const auto first = std::ranges::find_if(bars, isFilled);
    if (first == bars.end()) return;
    const CPriceScale& scale = *plan_->prices;
    const CTimeAxis& axis = GetAxis();
    const CRect plot = ApplyPlotMargin(plan_->layout.price);
    // The factor is applied only here, on the way to a pixel. Bars and reference are compared in
    // the prices of their own symbol, which is why a related symbol must bring its own reference.
    const auto toY = [&](double price) { return scale.PriceToY(price * factor); };
    const bool isOneColor = stroke.color || GetOptions().lineColor != kByDirection;
    const auto colorOf = [&](color::Slot slot) {
        return GetColor(isOneColor ? stroke.color.value_or(color::PlainLine) : slot);
    };
    const COLORREF up = colorOf(color::ChartRise), down = colorOf(color::ChartFall), even = colorOf(color::PlainLine);

    const int reference = stroke.reference.value_or(scale.GetReference());
    Pen pen{layer, GetOptions().lineWidth, CPoint{plan_->layout.price.left, toY(reference)}};
    pen.LineTo({axis.OffsetToX(plot, first->offset), toY(reference)}, even);
    Bucket before{.high = reference, .low = reference, .close = reference};
    COLORREF color = even;
    for (const Bucket& bar : std::span(first, bars.end())) {
        const int x = isFilled(bar) ? axis.OffsetToX(plot, bar.offset) : -1;
        // An empty bar has x -1 and is dropped here, as is one left of the pen. Neither becomes
        // the bar before, so the next color is measured against the last bar drawn.
        if (x < pen.at->x) continue;
        color = bar.close > before.close ? up : bar.close < before.close ? down : even;
        const bool isHigher = bar.high > before.high, isLower = bar.low < before.low;
        const bool isEnd = &bar == &*first || &bar == &bars.back();
        if (stroke.joint == Joint::Close) {
            pen.LineTo({x, toY(bar.close)}, color);
        } else if (stroke.joint == Joint::Step && !isEnd && !(isHigher && isLower)) {
            // After a bar of 105 to 100, one of 107 to 101 leads to 107, one of 104 to 98 leads to
            // 98, and one of 104 to 101 to its close. A bar of 107 to 98 passes both ends and gets
            // the full stroke below, as do the first and last bars of the span.
            pen.LineTo({x, toY(isHigher ? bar.high : isLower ? bar.low : bar.close)}, color);
        } else {
            pen.LineTo({x, toY(bar.open)}, color);
            if (bar.high != bar.low) layer.AddLine({x, toY(bar.high)}, {x, toY(bar.low)}, color, pen.width);
            // The pen is moved without drawing, since the stroke from high to low already covers
            // the way from open to close.
            pen.at = CPoint{x, toY(bar.close)};
        }
        before = bar;
    }
    if (stroke.hasTail && stroke.joint != Joint::Close)
        pen.LineTo({std::min(pen.at->x + (pen.width + 1) / 2 + 2, plot.right - 1), pen.at->y}, color);
}

void CTickChartWnd::DrawTickPrice(CSketchLayer& layer) const
{
    const bool isByDirection = GetOptions().lineColor == kByDirection;
    const SlotAxis& slots = plan_->slots;
    Pen pen{layer, GetOptions().lineWidth};
    int before = 0;
    for (int trade = slots.firstSlot; trade < slots.count; ++trade) {
        if (!day_->IsDrawn(trade)) continue;
        const int price = GetSource().GetTradeField(trade, field::Price);
        const CPoint at{slots.SlotToX(plan_->layout.price, trade), plan_->prices->PriceToY(price)};
        if (!pen.at) layer.AddLine(at, at, GetColor(color::PlainLine), pen.width); // a first trade is seen too
        // For the first trade the pen has no start and draws nothing here, so the 0 in before
        // never gives a color. Later trades are compared with the last one drawn.
        pen.LineTo(at, GetColor(GetDirectionColor(isByDirection ? price - before : 0)));
        before = price;
    }
}

void CTickChartWnd::DrawBenchMark(CSketchLayer& layer, int index) const
{
    const CTickDay& related = *related_[index];
    const std::optional<double> factor = GetRelatedFactor(related);
    if (!factor) return;
    const color::Slot color = GetBenchmarkColor(index);
    if (!IsTickByTickChart()) {
        // Related symbols never get full strokes throughout, which would clutter the plot; a full
        // chart shows them as steps.
        const Joint joint = GetMinuteJoint() == Joint::Close ? Joint::Close : Joint::Step;
        return DrawStrokes(
            layer, related.GetMinutes(), *factor, {joint, color, true, related.GetSource().GetRefPrice()});
    }
    Pen pen{layer, GetOptions().lineWidth - 1};
    for (int slot = plan_->slots.firstSlot; slot < plan_->slots.count; ++slot) {
        // The slots are the symbol's own trades. Each takes the last related trade before its
        // time, so one related trade may fill many slots, and slots before the first one stay
        // empty. With a factor of 0.5 a related price of 200 is drawn at 100.
        const int trade = day_->IsDrawn(slot) ? related.FindLastTickBefore(day_->GetOffset(slot)) : -1;
        if (trade < 0) continue;
        const int y = plan_->prices->PriceToY(related.GetSource().GetTradeField(trade, field::Price) * *factor);
        pen.LineTo({plan_->slots.SlotToX(plan_->layout.price, slot), y}, GetColor(color));
    }
}

void CTickChartWnd::DoDrawMinuteAVGData(CSketchLayer& layer) const
{
    const std::vector<TimedValue>& averages = day_->GetAverages();
    if (averages.empty()) return;
    const CPriceScale& scale = *plan_->prices;
    const CTimeAxis& axis = GetAxis();
    const CRect plot = ApplyPlotMargin(plan_->layout.price);
    const COLORREF color = GetColor(color::AveragePrice);
    const int referenceY = scale.PriceToY(scale.GetReference());

    Pen pen{layer, GetOptions().lineWidth - 1, CPoint{plan_->layout.price.left, referenceY}};
    // Level from the left edge to the first minute; the first average then has the same x and is
    // joined by a vertical line.
    pen.LineTo({axis.OffsetToX(plot, averages.front().offset), referenceY}, color);
    for (const auto& [offset, average] : averages)
        pen.LineTo({axis.OffsetToX(plot, offset), scale.PriceToY(average)}, color);
}

// Around the top of the volume plot, or else around the reference price.
void CTickChartWnd::DrawPriceDiff(CSketchLayer& layer, std::span<const TimedValue> differences) const
{
    const ChartLayout& layout = plan_->layout;
    const bool isAtVolume = GetOptions().volume == TickChartOptions::VolumeBelow && !layout.volume.IsEmpty();
    const int zero = isAtVolume ? layout.volume.top : plan_->prices->PriceToY(plan_->prices->GetReference());
    // The longest bar takes half the height of the volume plot, or half of the smaller room above
    // or below the reference line, so bars of either sign fit.
    const int half =
        (isAtVolume ? layout.volume.Height() : std::min(layout.price.bottom - zero, zero - layout.price.top)) / 2;
    const int gap = isAtVolume ? 1 : 0;

    double most = 0;
    for (const TimedValue& difference : differences)
        most = std::max(most, std::abs(difference.value));
    const CRect plot = ApplyPlotMargin(layout.body);
    for (const auto& [offset, value] : differences) {
        if (value == 0 || !std::isfinite(value)) continue;
        const int x = GetAxis().OffsetToX(plot, offset);
        // With a half of 40 and a largest difference of 8, a value of 2 reaches 10 pixels: at a
        // zero of 300 and a gap of 1 the bar fills 290 to 299. The minimum of gap + 1 leaves at
        // least one pixel. As zero values are skipped above, most is never 0 here.
        const int reach = std::max(static_cast<int>(half * std::abs(value) / most), gap + 1);
        const CRect bar =
            value > 0 ? CRect{x, zero - reach, x + 1, zero - gap} : CRect{x, zero + gap, x + 1, zero + reach};
        layer.AddFill(bar, GetColor(GetDirectionColor(value)));
    }
}

// --- Volumes

void CTickChartWnd::DrawMinVol(CSketchLayer& layer) const
{
    const CRect plot = ApplyPlotMargin(plan_->layout.volume);
    const bool isByDirection = GetOptions().subLineColor == kByDirection;
    double before = GetSource().GetRefPrice();
    for (const Bucket& minute : day_->GetMinutes()) {
        const Spot bar{GetAxis().OffsetToX(plot, minute.offset), double(minute.volume)};
        DrawVolumeBar(layer, bar, isByDirection ? GetDirectionColor(minute.close - before) : color::ChartAccent);
        before = minute.close;
    }
}

void CTickChartWnd::DrawTickVol(CSketchLayer& layer) const
{
    const CTickSource& source = GetSource();
    const bool isByDirection = GetOptions().subLineColor == kByDirection;
    for (int trade = plan_->slots.firstSlot; trade < plan_->slots.count; ++trade) {
        if (!day_->IsDrawn(trade)) continue;
        // The trade right before counts, drawn or not, unlike in DrawTickPrice. The first trade of
        // the day is measured against the reference price.
        const double before = trade > 0 ? source.GetTradeField(trade - 1, field::Price) : source.GetRefPrice();
        const color::Slot direction = GetDirectionColor(source.GetTradeField(trade, field::Price) - before);
        const Spot bar{plan_->slots.SlotToX(plan_->layout.volume, trade),
                       double(source.GetTradeField(trade, field::Volume))};
        DrawVolumeBar(layer, bar, isByDirection ? direction : color::ChartAccent);
    }
}

void CTickChartWnd::DrawVolumeBar(CSketchLayer& layer, Spot bar, color::Slot color) const
{
    // Ends one pixel above the bottom of the plot, where the border runs.
    layer.AddFill({bar.x, plan_->volumes->VolumeToY(bar.value), bar.x + 1, plan_->layout.volume.bottom - 1},
                  GetColor(color));
}

// --- The indicator

// Trade by trade, each slot shows the value of its time.
std::vector<CTickChartWnd::Spot> CTickChartWnd::ListIndicatorLine(int line) const
{
    const CRect plot = ApplyPlotMargin(plan_->layout.indicator);
    const std::span<const IndicatorRecord> records = GetIndicatorRecords();
    std::vector<Spot> spots;
    const auto add = [&](int x, const IndicatorRecord& record) {
        if (record.lines[line] != kNoReal && std::isfinite(record.lines[line]))
            spots.push_back({x, record.lines[line]});
    };
    if (!IsTickByTickChart()) {
        for (const IndicatorRecord& record : records)
            add(GetAxis().TimeToX(plot, record.time), record);
        return spots;
    }
    const IndicatorRecord* last = nullptr;
    for (int slot = plan_->slots.firstSlot; slot < plan_->slots.count; ++slot) {
        const IndicatorRecord* const record =
            indicator_->FindRecord(records, GetSource().GetTradeField(slot, field::Time));
        // Several slots may share a record. A line repeats its value at each of them and stays
        // level, while bars appear only at the first: five trades in one record give five spots or
        // one. A slot without a record resets last, so the same record counts as new after it.
        const bool isNew = std::exchange(last, record) != record;
        if (record && (isNew || !indicator_->GetIndicator().IsBars())) add(plan_->slots.SlotToX(plot, slot), *record);
    }
    return spots;
}

void CTickChartWnd::DrawIndicator()
{
    const std::span<const int> lines = indicator_->GetLines();
    for (const int line : lines) {
        const COLORREF color = GetColor(color::ChartRise + (lines.size() == 1 ? 0 : line));
        Pen pen{sketch_.AddLayer(), GetOptions().lineWidth - 1};
        for (const auto& [x, value] : ListIndicatorLine(line)) {
            const int y = plan_->indicator->rows.ToY(value);
            // By time, the line starts level from the left edge at its first value. By trades, it
            // starts at its first slot.
            if (!pen.at && !IsTickByTickChart()) pen.at = CPoint{plan_->layout.indicator.left, y};
            pen.LineTo({x, y}, color);
        }
    }
}

void CTickChartWnd::DrawIndicatorBars(CSketchLayer& layer) const
{
    // One pixel is taken off at the top and bottom, and the scale is rebuilt on what is left with
    // the same low and high, so the bars don't touch the frame.
    const CRect plot = ApplyPlotMargin(plan_->layout.indicator).Inflate(0, -1);
    const PlotScale rows{plan_->indicator->rows.low, plan_->indicator->rows.high, plot.top, plot.bottom};
    const int width = GetBarWidth(GetAxis().GetLength() / 60, plot.Width()), zero = rows.ToY(0);
    for (const auto& [x, value] : ListIndicatorLine(indicator_->GetLines().front())) {
        if (value == 0) continue;
        const int y = rows.ToY(value);
        const CRect bar =
            Intersect({x - width / 2, value > 0 ? y - 1 : zero, x + width / 2 + 1, value > 0 ? zero : y + 1},
                      plot.Inflate(width, 0));
        const COLORREF color = GetColor(GetDirectionColor(value));
        layer.AddFill(bar, color);
        // Leaves a one-pixel outline in the full color; a bar less than three pixels wide has no
        // inside and stays solid.
        layer.AddFill(bar.Inflate(-1, -1), Mix(color, GetColor(color::Ground)));
    }
}

void CTickChartWnd::DrawIndicatorTitle(CSketchLayer& layer) const
{
    const CString name = GetIndicatorName(indicator_->GetIndicator().id);
    const CFontRef& font = GetChartFont(FontKind::Text);
    const CRect plot = plan_->layout.indicator.Inflate(-2, -2);
    const CRect rect{plot.left, plot.top, plot.left + font.GetTextExtent(name).cx, plot.top + font.GetHeight()};
    // The name is drawn whole or not at all: any part outside the plot makes the intersection
    // differ from the rect.
    if (Intersect(rect, plot) == rect)
        layer.AddLabel({name, rect, font.GetFont(), GetColor(color::Title), {}, GetColor(color::ChartGround)});
}
