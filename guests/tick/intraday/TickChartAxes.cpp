/*
 * Rebuilds the chart as a stack of sketch layers from plan_, and draws the frame around the data:
 * ground, status banner, time and value axes, grid and borders. DrawChart is the entry. It empties
 * the sketch and then gives each drawing method a layer of its own, so the order of its calls is
 * the order in which the parts cover each other. Layout, scales and label values are read from
 * plan_ and not worked out here, and an axis whose scale is absent from the plan is left out.
 */
#include "tick/intraday/TickChartWnd.h"

#include "draw/ColorSet.h"
#include "draw/StateTexts.h"
#include "draw/SymbolStates.h"
#include "kyGraphic/DrawFunc.h"
#include "kyStock/ValidValues.h"
#include "kyUtil/ExchAuth.h"
#include "resources/colors/Schemes.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Tick.h"
#include "tick/pane/TickModeData.h"

namespace
{
// In pixels, and shared: it spaces the session labels, is the least spacing of the tick labels,
// and keeps price grid lines off the top of the plot. A change moves all three.
constexpr int kLabelGap = 3;

CRect PlaceAt(CPoint topLeft, CSize size) { return CRect{0, 0, size.cx, size.cy}.Offset(topLeft); }

// The first match wins: a halt hides a delay notice, and a delay hides the end-of-day notice. Both
// notices need trading time; outside it the session label or the plain state text comes instead.
// The last return has no condition, so a status is always given, though its text may be empty;
// DrawStatusBanner tests for that.
std::optional<StateLabel> GetStatusText(const CTickSource& source, const CColorSet& colors)
{
    const int state = source.GetField(field::State), right = source.GetField(field::Authorisation);
    if (auto halt = GetHaltStatusText(state, source.GetField(field::MatchDelayed), colors)) return halt;
    if (CExchAuthUtil::IsDelay(right) && CExchAuthUtil::IsInTradingTime(state)) {
        const int minutes = CExchAuthUtil::GetDelayMinutes(source.GetKey().GetExchID());
        return {{Format(text::QuotesDelayedBy, minutes), colors.GetColor(color::DelayBanner)}};
    }
    if (CExchAuthUtil::IsEOD(right) && CExchAuthUtil::IsInTradingTime(state))
        return {{text::NoDataOfToday, colors.GetColor(color::EndOfDayBanner)}};
    if (auto session = GetHKSessionLabelAndColor(state, colors)) return session;
    return {{GetStateText(state), colors.GetColor(color::TrialBanner)}};
}
} // namespace

void CTickChartWnd::DrawChart()
{
    sketch_.Clear();
    namedLines_.clear();
    levelMarks_ = {};
    // The old sketch, line names and level marks are dropped before this test, so a chart without
    // a plan becomes blank and does not keep its last picture.
    if (!plan_) return;

    DrawGround(sketch_.AddLayer());
    DrawStatusBanner(sketch_.AddLayer());
    DrawTimeAxis(sketch_.AddLayer());
    DrawPriceAxis(sketch_.AddLayer());
    DrawVolumeAxis(sketch_.AddLayer());
    DrawIndicatorScale(sketch_.AddLayer());
    DrawChartBorders(sketch_.AddLayer());
    DrawSRLines(sketch_.AddLayer());
    if (HidesTrades()) return;

    DrawDataPass();
    DrawDealMarks(sketch_.AddLayer(CSketch::Shown::OnScreen));
    DrawAlertPrices(sketch_.AddLayer(CSketch::Shown::OnScreen));
    // The rects of the price marks go on to DrawMaxMinVol, so the two calls can't be swapped.
    const std::array<CRect, 2> priceMarks = DrawMaxMin(sketch_.AddLayer());
    DrawMaxMinVol(sketch_.AddLayer(), priceMarks);
}

// No pixel is filled twice: that would be a third of a paint.
void CTickChartWnd::DrawGround(CSketchLayer& layer) const
{
    const CRect all = GetClientRect(), body = plan_->layout.body;
    // The top and bottom strips take the full width and thus the corners; the side strips span
    // only the height of the body. With a client area of 800 x 600 and a body from (50, 20) to
    // (750, 560), the left strip is 50 wide and runs from 20 to 560.
    for (const CRect& margin : {CRect{all.left, all.top, all.right, body.top},
                                CRect{all.left, body.top, body.left, body.bottom},
                                CRect{body.right, body.top, all.right, body.bottom},
                                CRect{all.left, body.bottom, all.right, all.bottom}})
        layer.AddFill(margin, GetColor(color::Ground));
    layer.AddFill(body, GetColor(color::ChartGround));
}

void CTickChartWnd::DrawStatusBanner(CSketchLayer& layer) const
{
    const std::optional<StateLabel> status = GetStatusText(GetSource(), GetColorSet());
    if (!status || status->text.empty()) return;
    const CRect& body = plan_->layout.body;
    LOGFONT large = GetModeFont(FontKind::Text, 1).GetFont().GetLogFont();
    // A negative height asks for a character height, without the leading. The text gets the width
    // of the body shared among its characters, up to three times the mode font: 600 pixels for 6
    // characters give 100, which a font of height -12 cuts to 36. The inner max keeps the upper
    // bound above the lower one, as std::clamp needs, and empty text has left before the division.
    large.height = -std::clamp(
        body.Width() / static_cast<int>(MbLength(status->text)), 1, 3 * std::max(std::abs(large.height), 1));
    const CFont font(large);
    const CSize size = GetTextExtent(font, status->text);
    const CRect rect = PlaceAt(body.CenterPoint() - CPoint{size.cx / 2, size.cy / 2}, size);
    layer.AddLabel({status->text, Intersect(rect, body), font, status->color});
}

// --- Time

void CTickChartWnd::DrawTimeAxis(CSketchLayer& layer) const
{
    if (IsTickByTickChart()) DrawTickTimeAxis(layer);
    else DrawSessionTimeAxis(layer);
}

// Where not all labels have room, the last one goes first, then those where sessions meet.
void CTickChartWnd::DrawSessionTimeAxis(CSketchLayer& layer) const
{
    const CRect plot = ApplyPlotMargin(plan_->layout.body), row = plan_->layout.timeRow;
    std::vector<TimeLabel> labels = GetTimeLabels();
    if (labels.empty()) return;
    // Labels are placed in order of rank, since a later one yields to those already drawn. With A
    // B C D E and a join at C, the rotation gives E A B C D and the partition E C A B D; the
    // others stay in time order.
    std::rotate(labels.begin(), labels.end() - 1, labels.end());
    std::stable_partition(labels.begin() + 1, labels.end(), std::mem_fn(&TimeLabel::isJoin));

    for (const TimeLabel& label : labels) {
        const int x = GetAxis().OffsetToX(plot, label.offset);
        DrawTimeGrid(layer, x);
        const CSize size = GetChartFont().GetTextExtent(label.text);
        // The label at offset 0 starts at its line, others are centred on theirs, and none may
        // pass the right end of the row.
        const int left = std::min(label.offset == 0 ? x : x - size.cx / 2, row.right - size.cx);
        const CRect rect = PlaceAt({left, row.top}, size);
        const auto isNear = [&rect](const CSketchLayer::Label& drawn) {
            return !Intersect(drawn.rect.Inflate(kLabelGap + 1, 0), rect).IsEmpty();
        };
        // Only the label yields; its grid line is already drawn. The test looks at the labels of
        // this layer, so the layer must hold nothing but time labels. A label ending at 100 keeps
        // out one that starts at 103, but not one at 104.
        if (std::ranges::none_of(layer.GetLabels(), isNear)) DrawTimeLabel(layer, label.text, x, rect);
    }
}

void CTickChartWnd::DrawTickTimeAxis(CSketchLayer& layer) const
{
    const CRect row = plan_->layout.timeRow;
    const int gap = std::max(GetChartFont().GetDigitWidth(), kLabelGap);
    int minute = -1, taken = -1;
    for (int trade = plan_->slots.firstSlot; trade < plan_->slots.count; ++trade) {
        const int time = GetSource().GetTradeField(trade, field::Time);
        // One label for each run of trades in the same minute: 09:00:05, 09:00:40 and 09:01:02
        // give the minutes 540, 540 and 541, so the first and third go on. An invalid time is
        // skipped before the exchange and leaves the minute as it was.
        if (!IsValidSeconds(time) || std::exchange(minute, time / 60) == time / 60) continue;
        const CString text = FormatTime(time, false);
        const CSize size = GetChartFont().GetTextExtent(text);
        const int x = TradeToX(trade);
        const CRect rect = PlaceAt({x - size.cx / 2, row.top}, size);
        if (rect.right >= row.right) break;
        // The gap counts on both sides: with a gap of 6, a label ending at 50 sets taken to 56,
        // and the next must start beyond 62. A minute that finds no room is not tried again at its
        // later trades.
        if (rect.left - gap <= taken) continue;
        taken = rect.right + gap;
        if (trade != plan_->slots.firstSlot) DrawTimeGrid(layer, x);
        DrawTimeLabel(layer, text, x, rect);
    }
}

void CTickChartWnd::DrawTimeGrid(CSketchLayer& layer, int x) const
{
    const CRect& body = plan_->layout.body;
    layer.AddPattern(
        {x, body.top + 1}, {x, body.bottom}, CDrawFunc::kDotted, GetColor(color::ChartGrid), GetColor(color::Ground));
}

// x comes apart from rect because a label pushed in from the edge is no longer centred on its
// time, while the small mark under the body must still stand at x.
void CTickChartWnd::DrawTimeLabel(CSketchLayer& layer, const CString& text, int x, const CRect& rect) const
{
    const COLORREF color = GetColor(color::ChartLabel);
    layer.AddFill(PlaceAt({x, plan_->layout.body.bottom}, {1, rect.Height() / 2}), color);
    layer.AddLabel({text, rect, GetChartFont().GetFont(), color});
}

// --- Values

void CTickChartWnd::DrawGridLine(CSketchLayer& layer, int y) const
{
    const CRect& body = plan_->layout.body;
    layer.AddPattern(
        {body.left + 1, y}, {body.right, y}, CDrawFunc::kDotted, GetColor(color::ChartGrid), GetColor(color::Ground));
}

CSketchLayer::Label CTickChartWnd::MakeAxisLabel(const CString& text, int y, color::Slot color) const
{
    const CSize size = GetChartFont().GetTextExtent(text);
    const CRect rect = PlaceAt({plan_->layout.labelRight - size.cx, y - size.cy / 2}, size);
    return {text, rect, GetChartFont().GetFont(), GetColor(color)};
}

void CTickChartWnd::DrawPriceAxis(CSketchLayer& layer) const
{
    if (!plan_->prices) return;
    const CPriceScale& scale = *plan_->prices;
    const CRect& plot = plan_->layout.price;
    const int reference = scale.GetReference(), referenceY = scale.PriceToY(reference);
    const bool showsReference = scale.GetRange().Contains(reference);
    const int nearest = IsSymbolTypeGroup1(GetKey()) ? 0 : 2; // that a grid line comes to the reference line

    for (const int price : plan_->priceLabels) {
        const int y = scale.PriceToY(price);
        const color::Slot ink = price > reference ? color::Rise : price < reference ? color::Fall : color::Even;
        CSketchLayer::Label label = MakeAxisLabel(GetPriceLabel(price), y, ink);
        const bool isLimitUp = price == GetSource().GetField(field::LimitUp);
        // A limit field of 0 must not turn the label of price 0 into a limit label. Where both
        // limits equal the price, the upper one wins.
        if (price != 0 && (isLimitUp || price == GetSource().GetField(field::LimitDown))) {
            label.color = GetColor(isLimitUp ? color::LimitUpText : color::LimitDownText);
            label.ground = GetColor(isLimitUp ? color::LimitUpGround : color::LimitDownGround);
        }
        layer.AddLabel(std::move(label));
        // With the reference line at 100, a grid line at 102 is dropped and one at 103 drawn; for
        // the first group of symbols only one at exactly 100 is dropped. A reference outside the
        // range has no line, so nothing gives way to it.
        if (y - plot.top > kLabelGap && (!showsReference || std::abs(y - referenceY) > nearest)) DrawGridLine(layer, y);
    }
    if (!showsReference) return;
    layer.AddPattern({plot.left + 1, referenceY},
                     {plot.right, referenceY},
                     CDrawFunc::kDashed,
                     GetColor(color::ReferenceLine),
                     GetColor(color::Ground));
}

// Overlaid volume has its labels inside the plot, at the right.
void CTickChartWnd::DrawVolumeAxis(CSketchLayer& layer) const
{
    if (!plan_->volumes) return;
    const CRect& plot = plan_->layout.volume;
    const bool isOverlaid = GetOptions().volume != TickChartOptions::VolumeBelow;
    for (const double volume : plan_->volumes->labels) {
        const int y = plan_->volumes->VolumeToY(volume);
        if (!isOverlaid && y < plot.top + GetDigitRowHeight()) break;
        CSketchLayer::Label label = MakeAxisLabel(WriteVolume(field::Volume, volume), y, color::Text);
        // Different volumes can read the same once written; the second would repeat the label, so
        // it is left out with its grid line.
        if (!layer.GetLabels().empty() && label.text == layer.GetLabels().back().text) continue;
        // The label ends 2 pixels inside the plot and is lifted if it would reach the bottom line:
        // with the plot ending at 300 and the label at 306, it moves up by 7.
        if (isOverlaid)
            label.rect = label.rect.Offset(
                {plot.right - 2 - label.rect.right, std::min(plot.bottom - 1 - label.rect.bottom, 0)});
        layer.AddLabel(std::move(label));
        if (!isOverlaid && y < plot.bottom - 1) DrawGridLine(layer, y);
    }
}

void CTickChartWnd::DrawIndicatorScale(CSketchLayer& layer) const
{
    if (!plan_->indicator) return;
    const PlotScale& rows = plan_->indicator->rows;
    int below = std::numeric_limits<int>::max();
    for (const double value : plan_->indicator->labels) {
        const int y = rows.ToY(value);
        // Works upward, so the labels must come from low to high. Each needs a full text height
        // above the last one taken: after 200 and with a height of 12, a label at 190 is skipped
        // and one at 188 taken. One too close to the top loses its text but still counts here and
        // keeps its grid line.
        if (value > rows.high || y + GetChartFont().GetHeight() > below) continue;
        below = y;
        if (y - rows.top > GetChartFont().GetHeight()) {
            const CString text = FormatIndicatorValue(indicator_->GetIndicator(), GetKey(), value, Precision::Axis);
            layer.AddLabel(MakeAxisLabel(text, y, color::Text));
        }
        if (y > rows.top && y < rows.bottom - 1) DrawGridLine(layer, y);
    }
}

void CTickChartWnd::DrawChartBorders(CSketchLayer& layer) const
{
    const COLORREF color = GetColor(color::ChartFrame);
    layer.AddFrame(plan_->layout.price, color);
    if (GetOptions().volume == TickChartOptions::VolumeBelow) layer.AddFrame(plan_->layout.volume, color);
    layer.AddFrame(plan_->layout.indicator, color);
}
