// Where the charts of the leading indicators lie.
#include "market/leading/AdvPaneWnd.h"

#include "kyStock/StockKey.h"

namespace
{
constexpr int kGap = 4;
constexpr int kSmaller = -1, kLarger = 1;
} // namespace

int CAdvPaneWnd::GetTitleHeight() const
{
    // The strip takes 108 percent of the larger font's height plus 2 pixels: a font 20 high gives
    // 21 + 2 = 23. A hidden title takes none, and the charts move up.
    return GetAdvModeData().showTitle ? GetFontRef(FontKind::Text, kLarger).GetHeight() * 108 / 100 + 2 : 0;
}

// Turns the height into two scales and must run before labels are measured or charts placed, since
// both read the scales.
void CAdvPaneWnd::LayoutScales(int height)
{
    const CAdvModeData& settings = GetAdvModeData();
    const int textHeight = GetFontRef(FontKind::Text).GetHeight(), volumeHeight = height / 3;
    // A minute chart gives its lowest third to the volumes whatever the overlap setting says;
    // other charts do so only without overlap. PlaceChart makes the same choice, and the two must
    // agree: of 300 pixels the values get 200 here and 200 there.
    const bool isDivided = GetChoice().IsMinuteChart() || (GetChoice().HasVolumes() && !settings.overlap);
    const int valueHeight = isDivided ? height - volumeHeight : height;
    const CStockKey* const key = GetIndexKey();
    const int before = key ? key->GetField(field::ReferencePrice) : kNoInt;
    index_.scale = CalcIndexScale(settings.advID, series_, before, valueHeight, volumeHeight, textHeight);
    // The indicator's scale keeps its old content here, as Layout gives that chart an empty area.
    if (GetChoice().IsMinuteChart()) return;
    const AdvRecord newest = key ? ReadNewestOfIndex(*key, GetChoice(), 86'400) : AdvRecord();
    indicator_.scale =
        CalcIndicatorScale(settings.advID, GetRecords(), newest, before, valueHeight, volumeHeight, textHeight);
}

// Copies the ends of the scale into pixel ranges, so a changed scale takes effect only after the
// chart is placed again.
void CAdvPaneWnd::PlaceChart(Chart& chart, const CRect& area) const
{
    constexpr int kLeastWidth = 20, kLeastHeight = 10;
    // Only the area becomes empty when there is too little room; the pixel ranges below are still
    // set from what was passed in.
    chart.area = area.Width() < kLeastWidth || area.Height() < kLeastHeight ? CRect() : area;
    const AdvScale& scale = chart.scale;
    const bool hasVolumes = GetChoice().HasVolumes() || GetChoice().IsMinuteChart();
    const bool overlaps = GetAdvModeData().overlap && !GetChoice().IsMinuteChart();
    const int border = area.bottom - (hasVolumes ? area.Height() / 3 : 0);
    // With overlap the values reach down to the bottom, and the volumes share the lowest third
    // with them. Otherwise the values end a pixel above the border and the volumes begin a pixel
    // below it.
    chart.values = {.low = scale.low,
                    .high = scale.high,
                    .top = area.top + 1,
                    .bottom = (hasVolumes && !overlaps ? border : area.bottom) - 1};
    chart.volumes = {};
    if (hasVolumes) chart.volumes = {.low = 0, .high = scale.mostVolume, .top = border + 1, .bottom = area.bottom - 1};
}

int CAdvPaneWnd::MeasureLabels(const Chart& chart, Side side) const
{
    const CFontRef& digits = GetFontRef(FontKind::Digits, kSmaller);
    int width = 0;
    // The two ends stand for all labels between them, so the scale has to be final by now.
    for (const double value : {chart.scale.low, chart.scale.high})
        width = std::max(width, digits.GetTextExtent(FormatValue(value, side)).cx);
    if ((GetChoice().HasVolumes() || GetChoice().IsMinuteChart()) && !GetAdvModeData().overlap)
        width = std::max(width, digits.GetTextExtent(FormatVolume(chart.scale.mostVolume)).cx);
    return width + 2 * kGap;
}

// Side by side the indicator keeps at least a hundred pixels; a wide index chart is worth more than a wide indicator.
void CAdvPaneWnd::Layout()
{
    constexpr int kIndexWidth = 200, kIndicatorWidth = 100;
    const CRect client = GetClientRect();
    const CFontRef& title = GetFontRef(FontKind::Text, kLarger);
    const int top = title.GetHeight() / 2 + GetTitleHeight() + kGap;
    const int timeRow = GetFontRef(FontKind::Text).GetHeight() + (GetChoice().IsMinuteChart() ? kGap : 0);
    const int bottom = client.bottom - timeRow;
    // Everything below depends on the scales: the labels' widths give the margins, and PlaceChart
    // copies the ends.
    LayoutScales(bottom - top);
    Invalidate();

    // The right margin belongs to whichever chart stands at the right edge, the index only if it
    // is a minute chart.
    const int right = client.right - MeasureLabels(GetChoice().IsMinuteChart() ? index_ : indicator_, Side::Right);
    const int margin = MeasureLabels(index_, Side::Left), room = right - margin;
    if (GetChoice().IsMinuteChart()) {
        PlaceChart(indicator_, {});
        return PlaceChart(index_, {margin, top, right, bottom});
    }
    if (!ShowsIndex()) {
        PlaceChart(index_, {});
        return PlaceChart(indicator_, {kGap, top, right, bottom});
    }
    // With margin 40 and right 440 the room is 400, over 304: the index gets 40 to 240 and the
    // indicator the rest, from 244. With right 240 the room is 200, over 124: the indicator keeps
    // 100 pixels from 140 on. Below that, the width up to right is halved.
    const int left = room > kIndexWidth + kIndicatorWidth + kGap ? margin + kIndexWidth + kGap
                     : room > kIndicatorWidth + 5 * kGap + kGap  ? right - kIndicatorWidth
                                                                 : right - (right - kGap) / 2;
    PlaceChart(index_, {margin, top, left - kGap, bottom});
    PlaceChart(indicator_, {left, top, right, bottom});
}

// Newest at the right end, once there are more than the chart has pixels.
int CAdvPaneWnd::RecordToX(int record) const
{
    const CRect plot = indicator_.area.Inflate(-1, 0);
    const int count = static_cast<int>(GetRecords().size()), window = std::max(GetChoice().window, count);
    // With 250 records, a window of 120 and 100 pixels, first is 150 and the last record lands 99
    // * 98 / 100 = 97 pixels from the left. Older records get an x left of the plot. Until the
    // window is full, the line covers only part of the width.
    const int first = std::max(count - plot.Width(), 0);
    return plot.left + (record - first) * (plot.Width() - 2) / std::max(window - first, 1);
}

// Missing values are left out rather than breaking the line, so its neighbours are joined across
// the gap.
std::vector<CPoint> CAdvPaneWnd::GetIndexLine(const AdvLine& line) const
{
    std::vector<CPoint> points;
    const CRect plot = index_.area.Inflate(-1, 0);
    for (const AdvPoint& point : line) {
        if (point.value == kNoReal || axis_.IsEmpty()) continue;
        const CPoint at{axis_.TimeToX(plot, point.time), index_.values.ToY(point.value)};
        // Several entries often fall on the same pixel; only immediate repeats are dropped, so the
        // order in time stays.
        if (points.empty() || points.back() != at) points.push_back(at);
    }
    return points;
}

// The line is an index into each record's values and must be within them. The height always comes
// from the value range, not from that of the volumes.
std::vector<CPoint> CAdvPaneWnd::GetIndicatorLine(std::size_t line) const
{
    std::vector<CPoint> points;
    const std::vector<AdvRecord>& records = GetRecords();
    for (int record = 0; record < std::ssize(records); ++record) {
        const double value = records[static_cast<std::size_t>(record)].values[line];
        if (value != kNoReal) points.push_back({RecordToX(record), indicator_.values.ToY(value)});
    }
    return points;
}
