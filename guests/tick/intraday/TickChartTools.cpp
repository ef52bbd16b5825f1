/*
 * Links the inspector and the mouse to the trades on the chart. PointToChartPoint turns a pixel
 * into a trade with a value, ChartPointToPoint goes back, and both rest on plan_ for the scales
 * and the first shown slot. In a ChartPoint, bar counts from that slot while time is the trade's
 * index in the day. On a time axis the plots below the prices work by minutes, which
 * FindShownMinute decides for the other methods. A flag for being at the latest trade makes the
 * inspector follow new ones until it is moved away.
 */
#include "tick/intraday/TickChartWnd.h"

#include "draw/Formats.h"
#include "kyUtil/Frequency.h"
#include "panes/ToolMgr.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"
#include "ui/ToolTip.h"

namespace
{
constexpr int kChangeLabels = 2;
constexpr double kRowSlack = 1e-6; // the value of a row must lead back to it

const CRect& GetPlot(const ChartLayout& layout, int subChart)
{
    // Any other number yields the indicator's plot, so callers check the range first, as
    // GetSubChartInfo does.
    return subChart == CTickChartWnd::kPrices    ? layout.price
           : subChart == CTickChartWnd::kVolumes ? layout.volume
                                                 : layout.indicator;
}
} // namespace

// --- Geometry

CString CTickChartWnd::GetSubChartName(int subChart) const
{
    return subChart >= 0 && subChart < kSubCharts ? std::to_string(subChart + 1) : CString();
}

std::optional<SubChartInfo> CTickChartWnd::GetSubChartInfo(int subChart) const
{
    if (!plan_ || subChart < 0 || subChart >= kSubCharts) return std::nullopt;
    const CRect& plot = GetPlot(plan_->layout, subChart);
    // An empty plot counts as absent. Most of the conversions below rely on this answer, which
    // also proves that plan_ exists.
    return plot.IsEmpty() ? std::nullopt : std::optional(SubChartInfo{plot, plot, kTick});
}

// At the trade's own price, volume or indicator value.
std::optional<ChartPoint> CTickChartWnd::MakePoint(int subChart, int trade) const
{
    if (!GetSubChartInfo(subChart) || HidesTrades() || !day_->IsDrawn(trade)) return std::nullopt;
    const int price = GetSource().GetTradeField(trade, field::Price),
              time = GetSource().GetTradeField(trade, field::Time);
    double value = price;
    if (subChart == kVolumes) {
        const Bucket* const minute = FindShownMinute(subChart, trade);
        // A negative volume is taken as zero.
        value = minute ? minute->volume : std::max(GetSource().GetTradeField(trade, field::Volume), 0);
    } else if (subChart == kIndicator) {
        const IndicatorRecord* const record = FindIndicatorRecord(subChart, trade);
        // The first line stands for the indicator. Without a record the value is kNoReal, which
        // FormatValue writes as an empty text.
        value = record ? record->lines[indicator_->GetLines().front()] : kNoReal;
    }
    // With 200 as the first shown slot, trade 215 has bar 15 and time 215. The bar changes when
    // the chart scrolls, the time does not. The four prices are the trade's own, even when the
    // value is a volume or an indicator's.
    return ChartPoint{.bar = trade - plan_->slots.firstSlot,
                      .price = value,
                      .date = GetKey().GetTradingDate(),
                      .barField = time,
                      .time = trade,
                      .open = price,
                      .high = price,
                      .low = price,
                      .close = price};
}

// Below the prices of a time axis a trade stands for its minute. Null elsewhere.
const Bucket* CTickChartWnd::FindShownMinute(int subChart, int trade) const
{
    return subChart != kPrices && !IsTickByTickChart() ? day_->FindMinuteOfTick(trade) : nullptr;
}

const IndicatorRecord* CTickChartWnd::FindIndicatorRecord(int subChart, int trade) const
{
    if (!indicator_) return nullptr;
    const Bucket* const minute = FindShownMinute(subChart, trade);
    // A minute's record is looked up by the time of the minute and not by that of the trade within
    // it.
    const int time = minute ? GetAxis().OffsetToTime(minute->offset) : GetSource().GetTradeField(trade, field::Time);
    return indicator_->FindRecord(GetIndicatorRecords(), time);
}

std::optional<ChartPoint> CTickChartWnd::AnchorOfBar(int subChart, int bar) const
{
    return plan_ ? MakePoint(subChart, plan_->slots.firstSlot + bar) : std::nullopt;
}

std::optional<ChartPoint> CTickChartWnd::PointToChartPoint(int subChart, CPoint at) const
{
    if (!GetSubChartInfo(subChart)) return std::nullopt;
    const CRect plot = ApplyPlotMargin(plan_->layout.body);
    int trade = IsTickByTickChart() ? plan_->slots.XToNearestSlot(plot, at.x) : day_->FindNearestTickAtX(plot, at.x);
    // Below the prices the whole minute is meant, and its last trade represents it.
    if (subChart != kPrices && !IsTickByTickChart()) trade = day_->FindLastTickOfMinuteAtX(plot, at.x);
    // Falls back to the nearest earlier trade that is drawn. Passing kPrices makes the step go
    // trade by trade; with the real subchart it would leave the minute just chosen.
    if (trade >= 0 && !day_->IsDrawn(trade)) trade = StepTrade(kPrices, trade, -1);

    std::optional<ChartPoint> point = MakePoint(subChart, trade);
    if (!point) return std::nullopt;
    // The trade fixes the moment, but the value comes from the pointer's row, so the inspector can
    // stand off the curve. Without a scale the trade's own value stays.
    if (subChart == kPrices && plan_->prices) point->price = plan_->prices->YToPrice(at.y);
    if (subChart == kVolumes && plan_->volumes) point->price = plan_->volumes->YToVolume(at.y);
    if (subChart == kIndicator && plan_->indicator) point->price = plan_->indicator->rows.ToValue(at.y);
    return point;
}

std::optional<CPoint> CTickChartWnd::ChartPointToPoint(int subChart, const ChartPoint& point) const
{
    // The -1 is not used as a trade: without a plan the next line returns first.
    const int trade = plan_ ? plan_->slots.firstSlot + point.bar : -1;
    if (!GetSubChartInfo(subChart) || !day_->IsDrawn(trade)) return std::nullopt;
    const CRect plot = ApplyPlotMargin(GetPlot(plan_->layout, subChart));
    // The last row of the plot is the place for a point whose subchart has no scale.
    CPoint at{TradeToX(std::max(trade, plan_->slots.firstSlot)), plot.bottom - 1};
    // Without the slack, a value read from a row could come out a hair too low and land one row
    // further down.
    if (subChart == kPrices && plan_->prices) at.y = plan_->prices->PriceToY(point.price + kRowSlack);
    if (subChart == kVolumes && plan_->volumes) at.y = plan_->volumes->VolumeToY(point.price + kRowSlack);
    if (subChart == kIndicator && plan_->indicator) at.y = plan_->indicator->rows.ToY(point.price + kRowSlack);
    // The bar of a minute stands at the minute's offset, not at that of the trade.
    if (const Bucket* const minute = FindShownMinute(subChart, trade)) at.x = GetAxis().OffsetToX(plot, minute->offset);
    return at;
}

// One that has scrolled out is held at the left edge.
std::optional<ChartPoint> CTickChartWnd::FindAnchorBar(int subChart, const ChartToolRef& anchor) const
{
    if (!plan_ || anchor.date != GetKey().GetTradingDate()) return std::nullopt;
    // With 200 as the first shown slot and 500 trades, an anchor at 150 moves to 200 and one at
    // 700 to 499.
    const int trade = std::min(std::max(anchor.time, plan_->slots.firstSlot), GetSource().GetTradeCount() - 1);
    std::optional<ChartPoint> point = MakePoint(subChart, day_->IsDrawn(trade) ? trade : StepTrade(kPrices, trade, 1));
    // MakePoint filled in the trade's own price; the anchor keeps the one it was set at.
    if (point) point->price = anchor.price;
    return point;
}

// The next one that is drawn; below the prices of a time axis, the next minute's. The same one at an end.
int CTickChartWnd::StepTrade(int subChart, int trade, int direction) const
{
    const Bucket* const minute = FindShownMinute(subChart, trade);
    const int count = GetSource().GetTradeCount();
    // Stops at the first shown slot and at the newest trade, so a step does not scroll the chart.
    for (int next = trade + direction; next >= plan_->slots.firstSlot && next < count; next += direction) {
        if (day_->IsDrawn(next) && (!minute || day_->FindMinuteOfTick(next) != minute)) return next;
    }
    return trade;
}

// Prices go up and down by their steps.
std::optional<SubChartPoint> CTickChartWnd::NudgeChartPoint(const SubChartPoint& from, int bars, int steps)
{
    const std::optional<CPoint> at = ChartPointToPoint(from.subChart, from.point);
    if (!at) return std::nullopt;
    int trade = plan_->slots.firstSlot + from.point.bar;
    for (int left = std::abs(bars); left > 0; --left)
        trade = StepTrade(from.subChart, trade, bars > 0 ? 1 : -1);
    // A move sideways takes the value of the trade it reaches, and any steps given with it are
    // ignored.
    if (bars != 0) {
        const std::optional<ChartPoint> point = MakePoint(from.subChart, trade);
        return point ? std::optional(SubChartPoint{from.subChart, *point}) : std::nullopt;
    }

    // Rows grow downwards, so positive steps lower the price.
    int y = at->y + steps;
    if (from.subChart == kPrices && plan_->prices) {
        int price = ToPrice(std::round(from.point.price));
        for (int left = std::abs(steps); left > 0; --left)
            price = steps > 0 ? GetKey().FindLowerPrice(price) : GetKey().FindUpperPrice(price);
        SubChartPoint to = from;
        to.point.price = price;
        // A price beyond the axis is not returned. The edge of the plot becomes the target, and
        // the base class gets the distance to it in rows.
        if (!plan_->prices->GetRange().Contains(price))
            y = steps > 0 ? plan_->layout.price.bottom : plan_->layout.price.top;
        else if (plan_->prices->PriceToY(price) != at->y) return to;
    }
    std::optional<SubChartPoint> to = CTickChildWnd::NudgeChartPoint(from, 0, y - at->y);
    // The base class works from pixels and may come back with a neighbouring trade. The point is
    // made anew for the trade it started from, keeping just the new value.
    if (const std::optional<ChartPoint> same = to ? MakePoint(to->subChart, trade) : std::nullopt) {
        const double value = to->point.price;
        to->point = *same;
        to->point.price = value;
    }
    return to;
}

// --- The inspector's place

bool CTickChartWnd::IsToolUsable(int kind) const
{
    return (kind == 0 || IsSubchartShown()) && !IsEODOrClosed() && CTickChildWnd::IsToolUsable(kind);
}

bool CTickChartWnd::IsToolTarget() const
{
    // The window has to exist before its rectangle can be asked for.
    return GetSafeHwnd() && GetClientRect().Contains(ScreenToClient(GetCursorPos()));
}

void CTickChartWnd::OnInspectMode(bool on)
{
    SetAtLatest(on);
    if (!on) return;
    // The inspector is placed through the plan, so a stale chart is brought up to date before the
    // tool is bound and moved.
    if (isStale_) Refresh();
    CancelToolAction();
    BindTool();
    MoveToolToLatest();
}

// Its pane takes the tool from it before another symbol, other settings or another view; he has not switched it off.
void CTickChartWnd::ResumeInspector()
{
    const CTickPaneWnd* const pane = GetEnclosingTickPane();
    const CToolMgr* const tools = GetToolMgr();
    if (!pane || !tools || tools->GetActiveToolKind() != kInspectorTool) return;
    // Only the pane's active chart takes the tool back, and one that is already inspecting is not
    // started twice.
    if (pane->GetActiveChild() == this && IsToolUsable() && !IsInspecting()) OnInspectMode(true);
}

void CTickChartWnd::MoveToolToLatest()
{
    const int subChart = std::max(GetToolSubChart(), 0);
    // Here bar carries the trade's index in the day, the same as time, and not the count from the
    // first shown slot.
    if (const auto latest = day_ ? MakePoint(subChart, day_->FindLatestTick()) : std::nullopt)
        NotifyToolValue({.date = latest->date, .time = latest->time, .price = latest->price, .bar = latest->time});
    // Set after the notification, so that the chart ends up following whatever that did to the
    // flag.
    SetAtLatest(true);
}

void CTickChartWnd::FollowWithTool()
{
    // An inspector moved back to an earlier trade stays there; only its display is refreshed.
    if (IsAtLatest()) MoveToolToLatest();
    RefreshInspector();
}

void CTickChartWnd::UpdateAtLatest(const SubChartPoint& at)
{
    SetAtLatest(day_ && at.point.time == day_->FindLatestTick());
}

// The pane's other views follow.
void CTickChartWnd::ShowToolValue(const std::optional<SubChartPoint>& at)
{
    // A point that has no place on the chart hides both value windows.
    const std::optional<CPoint> place = at ? ChartPointToPoint(at->subChart, at->point) : std::nullopt;
    if (!place) {
        timeValueWnd_.Hide();
        return priceValueWnd_.Hide();
    }
    const CFont& font = GetChartFont().GetFont();
    const CString value = FormatValue(at->subChart, at->point.price);
    const CSize size = GetTextExtent(font, value);
    // Ends at the right edge of the labels and is centred on the row; a text too wide for that
    // starts at the window's left edge.
    priceValueWnd_.ShowText(
        *this, font, value, {std::max(plan_->layout.labelRight - size.cx, 0), place->y - size.cy / 2});

    const IndicatorRecord* const record =
        at->subChart == kIndicator ? FindIndicatorRecord(kIndicator, at->point.time) : nullptr;
    const Bucket* const minute = FindShownMinute(at->subChart, at->point.time);
    // The time shown is that of the value: the record's if there is one, else the minute's, else
    // the trade's own.
    const int shownTime = record ? record->time : minute ? GetAxis().OffsetToTime(minute->offset) : at->point.barField;
    const CString time = " " + FormatTime(shownTime) + " "; // the blanks keep it apart from the hours of the axis
    const int width = GetTextExtent(font, time).cx;
    timeValueWnd_.ShowText(
        *this, font, time, {std::min(place->x - width / 2, GetClientRect().right - width), plan_->layout.timeRow.top});
    if (CTickPaneWnd* const pane = GetEnclosingTickPane())
        pane->BroadcastInspectIndex(ToolIndexToTickIndex(at->point.time));
}

CString CTickChartWnd::FormatValue(int subChart, double value) const
{
    if (!day_ || value == kNoReal) return {};
    if (subChart == kVolumes) return FormatFieldValue(GetKey(), field::Volume, std::round(value), Decimals::Adaptive);
    if (subChart == kIndicator)
        return indicator_ ? FormatIndicatorValue(indicator_->GetIndicator(), GetKey(), value, Precision::Cursor)
                          : CString();
    // A value read from a row may lie between two prices, hence the rounding.
    const int price = ToPrice(std::round(value));
    return GetOptions().yLabel == kChangeLabels ? GetPriceLabel(price) : WritePrice(price, PriceUse::Cursor);
}

// --- The mouse

void CTickChartWnd::OnLButtonDown(Keys keys, CPoint at)
{
    // The chart is made active before the base class sees the click, since OnMouseMove passes
    // moves on only to the active one.
    if (CTickPaneWnd* const pane = GetEnclosingTickPane()) pane->SetActiveChild(*this);
    CTickChildWnd::OnLButtonDown(keys, at);
}

void CTickChartWnd::OnMouseMove(Keys keys, CPoint at)
{
    const CTickPaneWnd* const pane = GetEnclosingTickPane();
    if (!pane || pane->GetActiveChild() == this) CTickChildWnd::OnMouseMove(keys, at);
    // Runs for inactive charts as well, so the notes on levels appear without a click.
    OnHoverLabels(at);
}

void CTickChartWnd::OnLButtonDblClk(Keys, CPoint at)
{
    if (plan_ && !IsEODOrClosed() && plan_->layout.body.Contains(at)) SwitchInspector();
}

// Says what a level of support or resistance is.
void CTickChartWnd::OnHoverLabels(CPoint at)
{
    constexpr int kShownFor = 2000;
    const auto mark = std::ranges::find_if(levelMarks_, [at](const CRect& rect) { return rect.Contains(at); });
    const int index = !plan_ || mark == levelMarks_.end() ? -1 : static_cast<int>(mark - levelMarks_.begin());
    // The new index is stored even when nothing is shown. The balloon thus opens once on entering
    // a mark, and again after the mouse has left it and come back.
    if (std::exchange(hoverLabelIndex_, index) == index || index < 0) return;
    balloon_.Create(*this,
                    {mark->left + 2, mark->CenterPoint().y},
                    {.title = levels_[index].priceText, .text = levels_[index].note, .timeout = kShownFor});
}

// The names of the lines under the mouse.
std::optional<ToolTip> CTickChartWnd::OnToolHitTest(CPoint at)
{
    if (!plan_ || IsEODOrClosed()) return std::nullopt;
    // A single point would hardly ever hit a line one pixel thin, so a pixel on either side counts
    // too.
    const CRect square = CRect{at.x, at.y, at.x, at.y}.Inflate(1, 1);
    CString names;
    for (const auto& [layer, name] : namedLines_) {
        // Lines that cross under the mouse are listed together, one name to a row.
        if (!name.empty() && sketch_.GetLayer(layer).Touches(square)) names += (names.empty() ? "" : "\n") + name;
    }
    return names.empty() ? std::nullopt : std::optional(ToolTip{square.Inflate(1, 1), names});
}
