/*
 * Paints one chart area of a plot: bars, indicator lines, clouds, price volumes, marks and labels.
 * The constructor fixes the range of bars, the first one worth painting and the candle width, and
 * the drawing methods then read these without changing them. A bar number becomes an x through the
 * plot, a value becomes a y through the area, and the result ends in a filled rectangle, a
 * polyline or a text. Nothing is sorted by depth, so whatever is called later lies on top. Device
 * context, colours, plot and area are held by reference and must outlive the object.
 */
#include "ta/analysis/TAFigures.h"

#include "draw/ColorSet.h"
#include "resources/colors/Schemes.h"
#include "ui/DC.h"

#include <numeric>

namespace
{
// A quarter of the slot, at least one pixel, and one pixel more stay free between candles; the
// last bit then makes the width odd. A slot of 9 gives 9 - 2 - 1 = 6, hence 7; slots of 1 and 2
// give 0, hence 1.
int GetBodyWidth(int barWidth) { return std::max(barWidth - std::max(barWidth / 4, 1) - 1, 0) | 1; }

// When the clip leaves just the strip of the newest bar to paint, the older bars can be skipped.
// If anything left of that strip is visible, painting starts with the first bar in view.
int FindFirstPainted(const CDC& dc, const CTAPlot& plot, const CRect& body)
{
    constexpr int kReach = 4; // of a thick line
    const int edge = plot.GetNewestBarRect().left;
    if (dc.RectVisible({body.left, body.top, edge, body.bottom})) return plot.GetFirst();
    // One bar earlier than the strip needs, so that a curve's segment running into the strip has
    // its starting point. Without it the line would break at the edge.
    return std::max(plot.XToSlot(edge - kReach) - 1, plot.GetFirst());
}
} // namespace

CTAFigures::CTAFigures(CDC& dc, const CColorSet& colors, const CTAPlot& plot, const CTAPlot::Area& area)
    : dc_(dc), colors_(colors), plot_(plot), area_(area), bars_(plot.GetAnalysis().GetBars()),
      unit_(plot.GetAnalysis().GetUnits().ToPrice(1)), first_(plot.GetFirst()), end_(plot.GetEnd()),
      from_(FindFirstPainted(dc, plot, area.body)), body_(GetBodyWidth(plot.GetOptions().barWidth))
{
}

// Both rows belong to it.
void CTAFigures::FillColumn(int bar, int y1, int y2, int width, color::Slot color) const
{
    // An odd width puts the slot's x in the middle: width 5 fills x - 2 to x + 2. The right edge
    // is exclusive, and the bottom gets its + 1 so that y1 == y2 still fills one row.
    const int left = plot_.SlotToX(bar) - width / 2;
    dc_.FillSolidRect({left, std::min(y1, y2), left + width, std::max(y1, y2) + 1}, colors_.GetColor(color));
}

// Collects points as long as values follow each other and draws them as one polyline at each gap.
// The loop runs one step past the last bar, where a made-up missing value flushes the final run.
void CTAFigures::DrawCurve(color::Slot color, int width, int end, const std::function<double(int bar)>& getValue) const
{
    const CDCPenSelector pen(dc_, CPen{PS_SOLID, width, colors_.GetColor(color)});
    std::vector<CPoint> points;
    points.reserve(std::max(end - from_, 0));
    for (int i = from_; i <= end; ++i) {
        const double value = i < end ? getValue(i) : kNoReal;
        if (value != kNoReal) {
            points.push_back({plot_.SlotToX(i), area_.ToY(value)});
            continue;
        }
        // A polyline needs two points, so a lone value becomes a dot of three by three pixels. The
        // run ended just before i, which is why the dot belongs to bar i - 1.
        if (points.size() == 1) FillColumn(i - 1, points[0].y - 1, points[0].y + 1, 3, color);
        if (points.size() > 1) dc_.Polyline(points);
        points.clear();
    }
}

void CTAFigures::DrawBars() const
{
    const ChartType type = plot_.GetOptions().type;
    const auto getClose = [this](int i) { return bars_[i].GetClose() * unit_; };
    const int thicker = plot_.GetOptions().lineWidth + 1; // than the averages around it
    if (type == ChartType::Line) return DrawCurve(plot_.GetOptions().closeColor, thicker, end_, getClose);

    for (int i = from_; i < end_; ++i) {
        const CKBar& bar = bars_[i];
        const int open = PriceToY(bar.GetOpen());
        const int close = PriceToY(bar.GetClose());
        color::Slot color = GetChangeColor(bar.GetClose(), bar.GetOpen());
        // Moves the colour to the same place in the stick colours, which therefore must keep the
        // order of rise, fall and even.
        if (type == ChartType::Sticks) color = color + (color::FirstStick - color::KChartRise);
        // The stroke from high to low comes first, because the candle body is painted over it.
        FillColumn(i, PriceToY(bar.GetHigh()), PriceToY(bar.GetLow()), 1, color);
        if (type == ChartType::Sticks) {
            const int x = plot_.SlotToX(i);
            // The open points left and stops before the stroke, the close starts on it and points
            // right. With a body of 5 they cover x - 2 to x - 1 and x to x + 2.
            dc_.FillSolidRect({x - body_ / 2, open, x, open + 1}, colors_.GetColor(color));
            dc_.FillSolidRect({x, close, x + body_ / 2 + 1, close + 1}, colors_.GetColor(color));
        } else if (body_ > 1) {
            FillColumn(i, open, close, body_, color);
        }
    }
}

// Lines lie over columns.
void CTAFigures::DrawLines(const CTAIndicator& indicator) const
{
    for (const bool curves : {false, true}) {
        for (const Line& line : indicator.GetLines()) {
            // Two passes over the same lines: first every other style, legs included, then the
            // curves.
            if ((line.style == LineStyle::Line) == curves) DrawLine(indicator, line);
        }
    }
}

void CTAFigures::DrawLine(const CTAIndicator& indicator, const Line& line) const
{
    const auto getValue = [&](int i) { return indicator.GetValue(line.slot, i); };
    // Curves run on through the empty places after the last bar, since an indicator may have
    // values ahead of it. The column styles below stop at the last bar.
    if (line.style == LineStyle::Line)
        return DrawCurve(line.color, plot_.GetOptions().lineWidth, first_ + plot_.GetPlaces(), getValue);
    if (line.style == LineStyle::Legs) return DrawLegs(indicator, line.color);

    const int zero = area_.ToY(0);
    for (int i = from_; i < end_; ++i) {
        const double value = getValue(i);
        if (value == kNoReal) continue;
        const int y = area_.ToY(value);
        switch (line.style) {
        case LineStyle::Columns:
            FillColumn(i,
                       zero,
                       y,
                       body_,
                       value > 0   ? color::KChartRise
                       : value < 0 ? color::KChartFall
                                   : color::KChartEven);
            break;
        case LineStyle::Volumes:
            // Coloured by the close against the close before. The very first bar has none before
            // it and is compared with its own open.
            FillColumn(i,
                       zero,
                       y,
                       body_,
                       GetChangeColor(bars_[i].GetClose(), i > 0 ? bars_[i - 1].GetClose() : bars_[i].GetOpen()));
            break;
        // Three rows high when the body is wider than a pixel, otherwise a single pixel, so that
        // dots stay apart in narrow slots.
        case LineStyle::Dots: FillColumn(i, y - (body_ > 1), y + (body_ > 1), std::min(body_, 3), line.color); break;
        case LineStyle::Levels: FillColumn(i, y, y, plot_.GetOptions().barWidth, line.color); break;
        default:
            // Slot 1 holds the other end of the box and slot 2 its kind. Kinds 1 to 3 choose the
            // three colours from KChartRise on, and the clamp keeps other numbers within them.
            const int kind = std::clamp(static_cast<int>(indicator.GetSlot(2, i)), 1, 3);
            FillColumn(i, y, area_.ToY(indicator.GetValue(1, i)), body_, color::KChartRise + (kind - 1));
        }
    }
}

// From the newest turn back to the first one that is out of sight.
void CTAFigures::DrawLegs(const CTAIndicator& zigzag, color::Slot color) const
{
    enum Slot { Price, End, Start };
    std::vector<CPoint> points;
    // The slots of a bar describe a leg: the bar where it ends, the price there and the bar where
    // it starts. Reading the slots at that start gives the leg before, so the walk hops from turn
    // to turn.
    for (int bar = zigzag.GetCount() - 1; bar >= 0 && zigzag.GetSlot(End, bar) != kNoReal;) {
        const int turn = static_cast<int>(zigzag.GetSlot(End, bar));
        // Of the turns right of the view just the nearest one is kept. With bars 100 to 199 in
        // view and turns at 260, 220, 180, 90 and 50, the polyline gets 220, 180 and 90, and its
        // outer legs leave the view at the right slope.
        if (turn >= end_) points.clear();
        points.push_back({plot_.SlotToX(turn), area_.ToY(zigzag.GetValue(Price, bar))});
        bar = turn < first_ ? -1 : static_cast<int>(zigzag.GetSlot(Start, bar));
    }
    const CDCPenSelector pen(dc_, CPen{PS_SOLID, plot_.GetOptions().lineWidth, colors_.GetColor(color)});
    if (points.size() > 1) dc_.Polyline(points);
}

void CTAFigures::DrawBehindBars(const CTAIndicator& overlay) const
{
    // Price volumes are drawn in two steps, their columns here and their texts in DrawOverBars, so
    // that no bar covers the figures.
    if (overlay.GetSetting().id == indicator::Ichimoku) DrawCloud(overlay);
    if (overlay.GetSetting().id == indicator::PriceVolumes) DrawPriceVolumes(overlay.GetSetting(), Layer::Bars);
}

void CTAFigures::DrawOverBars(const CTAIndicator& overlay) const
{
    if (overlay.GetSetting().id == indicator::PriceVolumes) DrawPriceVolumes(overlay.GetSetting(), Layer::Labels);
}

// Hatched, in the gaps between the bars.
void CTAFigures::DrawCloud(const CTAIndicator& ichimoku) const
{
    constexpr int kLeastApart = 3;
    const int width = plot_.GetOptions().barWidth;
    // Goes past the last bar, as the cloud may reach ahead. In slots narrower than three pixels
    // every third one is hatched, otherwise the strokes would merge into a solid area.
    for (int i = first_; i < first_ + plot_.GetPlaces(); i += width < kLeastApart ? kLeastApart : 1) {
        const double first = ichimoku.GetValue(3, i);
        const double second = ichimoku.GetValue(4, i);
        if (first == kNoReal || second == kNoReal) continue;
        const int x = plot_.SlotToX(i) - width / 2;
        const CRect hatch{x, area_.ToY(std::max(first, second)), x + 1, area_.ToY(std::min(first, second))};
        dc_.FillSolidRect(hatch, colors_.GetColor(first > second ? color::CloudUnder : color::CloudOver));
    }
}

// The volumes of the bars in view, by the range in which each one closed.
void CTAFigures::DrawPriceVolumes(const IndicatorSetting& setting, Layer layer) const
{
    enum Shown { Volume = 1, Percent = 2 };
    // At least one bar must be in view: the extremes and the last bar are read without a test.
    const KBars shown = bars_.subspan(first_, end_ - first_);
    const double low = std::ranges::min_element(shown, {}, &CKBar::GetLow)->GetLow();
    // At least one price unit, so that bars of a single price don't lead to a division by zero.
    const double height = std::max(std::ranges::max_element(shown, {}, &CKBar::GetHigh)->GetHigh() - low, 1.0);
    const int count = setting.params[0];
    const auto rangeOf = [&](const CKBar& bar) {
        // With a low of 100, a height of 50 and 10 ranges, a close of 125 falls into range 5. A
        // close of 150 would give 10 and is put into the last range, 9.
        return std::min(static_cast<int>((bar.GetClose() - low) / height * count), count - 1);
    };
    std::vector<double> volumes(count);
    for (const CKBar& bar : shown)
        volumes[rangeOf(bar)] += bar.GetVolume() * plot_.GetAnalysis().GetUnits().volume;
    const double most = std::ranges::max(volumes);
    const double total = std::reduce(volumes.begin(), volumes.end());

    // Without volume there is nothing to draw, and neither the widths nor the percentages can be
    // divided.
    for (int range = 0; range < count && most > 0; ++range) {
        const bool isActive = range == rangeOf(shown.back());
        const CRect bar{area_.body.left,
                        PriceToY(low + height * (range + 1) / count) + 1,
                        area_.body.left + static_cast<int>(volumes[range] / most * area_.body.Width() / 3),
                        PriceToY(low + height * range / count)};
        if (layer == Layer::Bars) {
            dc_.FillSolidRect(bar, colors_.GetColor(isActive ? color::ActivePriceBar : color::PriceBar));
            continue;
        }
        // The second parameter is a set of bits: 1 shows the volume, 2 the percentage, 3 both.
        CString label = setting.params[1] & Volume ? FormatIndicatorValue(volumes[range], 0) + " " : CString();
        if (setting.params[1] & Percent) label += Format("%.1f%%", volumes[range] / total * 100);
        const int spare = bar.Height() - plot_.GetFont().GetHeight();
        dc_.SetTextColor(colors_.GetColor(isActive ? color::ActivePriceBarText : color::PriceBarText));
        if (spare >= 0) dc_.TextOut({bar.right + 2, bar.top + spare / 2}, label);
    }
}

// Below the bar that the next one will push out of the average.
void CTAFigures::DrawStartMark(const CTAIndicator& overlay) const
{
    const IndicatorSetting& setting = overlay.GetSetting();
    const bool isAverage =
        setting.id < indicator::Alligator || setting.id == indicator::Channel || setting.id == indicator::Bands;
    // With 500 bars and an average of 20 this is bar 480, the oldest of the bars 480 to 499.
    const int bar = static_cast<int>(bars_.size()) - setting.params[0];
    if (!isAverage || bar < first_ || bar >= end_) return;
    const int x = plot_.SlotToX(bar);
    const int half = std::max(plot_.GetOptions().barWidth / 2, 2);
    const int foot = area_.body.bottom - 1;
    // The middle one of three lines, or the single line of a plain average.
    const Line& middle = overlay.GetLines()[overlay.GetLines().size() / 2];
    const CDCPenSelector pen(dc_, CPen{PS_SOLID, 1, colors_.GetColor(middle.color)});
    dc_.Polyline({{x - half, foot}, {x, foot - kStartMarkHeight}, {x + half, foot}, {x - half, foot}});
}

void CTAFigures::DrawHighLow() const
{
    for (const Label& label : GetHighLowLabels())
        DrawLabel(label);
}

std::array<CTAFigures::Label, 2> CTAFigures::GetHighLowLabels() const
{
    const bool showsCloses = plot_.GetOptions().type == ChartType::Line;
    // A line chart shows no highs and lows, so the labels go to the extreme closes there. Among
    // equal prices the oldest bar gets the label.
    const auto high = showsCloses ? &CKBar::GetClose : &CKBar::GetHigh;
    const auto low = showsCloses ? &CKBar::GetClose : &CKBar::GetLow;
    const KBars shown = bars_.subspan(first_, end_ - first_);
    const auto place = [&](KBars::iterator bar, int price, Side side, color::Slot color) {
        return PlaceLabel(first_ + static_cast<int>(bar - shown.begin()),
                          price * unit_,
                          plot_.FormatToolValue(0, price),
                          side,
                          color);
    };
    const auto highest = std::ranges::max_element(shown, {}, high);
    const auto lowest = std::ranges::min_element(shown, {}, low);
    return {place(highest, std::invoke(high, *highest), Side::Above, color::KChartRise),
            place(lowest, std::invoke(low, *lowest), Side::Below, color::KChartFall)};
}

// Aside, for a mark may stand on the bar.
CTAFigures::Label CTAFigures::PlaceLabel(int bar, double value, CString text, Side side, color::Slot color) const
{
    constexpr int kAside = 9;
    const CSize size{plot_.GetFont().GetTextExtent(text).cx, plot_.GetFont().GetHeight()};
    const CPoint tip{plot_.SlotToX(bar), area_.ToY(value)};
    // The text stands right of the bar unless it would cross the chart's edge.
    const bool isLeft = tip.x + kAside + size.cx > area_.body.right;
    const CPoint end = tip + CPoint{isLeft ? -kAside : kAside, static_cast<int>(side) * (size.cy / 2 + 2)};
    // The top edge is applied last, so in a chart lower than the text the upper part remains in
    // view.
    const int top = std::max(std::min(end.y - size.cy / 2, area_.body.bottom - size.cy), area_.body.top);
    const CRect place = CRect{0, 0, size.cx, size.cy}.Offset({isLeft ? end.x - size.cx : end.x + 1, top});
    return {std::move(text), color, tip + CPoint{0, static_cast<int>(side)}, end, place};
}

void CTAFigures::DrawLabel(const Label& label) const
{
    // Has to come before the text, which it would otherwise erase.
    dc_.FillSolidRect(label.place.Inflate(0, -2), colors_.GetColor(color::ChartGround)); // no average runs through it
    dc_.SetTextColor(colors_.GetColor(label.color));
    dc_.TextOut(label.place.TopLeft(), label.text);
    const CDCPenSelector pen(dc_, CPen{PS_SOLID, 1, colors_.GetColor(color::ChartLabel)});
    dc_.Polyline({label.tip, label.end});
}
