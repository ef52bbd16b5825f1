// How the leading indicators are drawn.
#include "market/leading/AdvPaneWnd.h"

#include "draw/ColorSet.h"
#include "kyGraphic/DrawFunc.h"
#include "kyStock/StockKey.h"
#include "resources/colors/Schemes.h"
#include "resources/texts/Market.h"
#include "ui/DC.h"

namespace
{
constexpr int kGap = 4;
// Steps of font size against the usual one: titles are larger, axis labels smaller.
constexpr int kSmaller = -1, kLarger = 1;
constexpr double kTenThousandth = 0.0001;
constexpr const char* kNoTime = " -- ";
} // namespace

// Draws the title, then the chart of the index and that of the indicator, leaving out a chart
// without area. Grids and labels come before the clipping, because the labels stand outside the
// chart; the clip then holds the lines and bars inside. The first clip ends with its block,
// otherwise the second chart would be cut away.
void CAdvPaneWnd::DrawBody(CDC& dc)
{
    if (GetAdvModeData().showTitle) DrawTitle(dc);
    if (ShowsIndex() && !index_.area.IsEmpty()) {
        DrawChart(dc, index_, Side::Left);
        if (GetChoice().IsMinuteChart()) DrawTimeAxis(dc);
        const CDCClipSelector inside(dc, index_.area);
        GetChoice().IsMinuteChart() ? DrawMinuteSeries(dc) : DrawIndexSeries(dc);
    }
    if (indicator_.area.IsEmpty()) return;
    DrawChart(dc, indicator_, Side::Right);
    const CDCClipSelector inside(dc, indicator_.area);
    DrawIndicatorSeries(dc);
}

// --- Texts

CString CAdvPaneWnd::FormatValue(double value, Side side) const
{
    const int id = GetAdvModeData().advID;
    const bool isFine = side == Side::Right;
    if (IsAdvAmount(id)) return Format("%.2f", value * kTenThousandth);
    if (GetChoice().IsPercent()) return Format(isFine ? "%.2f%%" : "%.0f%%", value);
    if (GetChoice().IsMinuteChart() && isFine) {
        // The right axis of a minute chart tells the distance from the reference without a sign:
        // with 3000, both 3030 and 2970 read "1.00%". Without a reference it is 0, which also
        // avoids dividing by zero.
        const double reference = index_.scale.reference.value_or(0);
        return Format("%.2f%%", reference > 0 ? std::abs(value - reference) / reference * 100 : 0);
    }
    return Format(isFine && id == kAdvIndex ? "%.1f" : "%.0f", value);
}

CString CAdvPaneWnd::FormatVolume(double value) const
{
    constexpr double kWhole = 10;
    // Small volumes keep two decimals: 9.5 reads "9.50", 12.3 reads "12".
    return Format(value < kWhole ? "%.2f" : "%.0f", value);
}

AdvRecord CAdvPaneWnd::GetNewestRecord() const
{
    // Minute charts keep no records here; their newest value is the end of the leading line, the
    // second of the series. Nothing received yet gives an empty record, which the title shows as
    // missing.
    if (!GetChoice().IsMinuteChart()) return GetRecords().empty() ? AdvRecord() : GetRecords().back();
    const std::vector<AdvPoint>& leading = series_.lines[1];
    return leading.empty() ? AdvRecord() : AdvRecord{leading.back().time, {leading.back().value}};
}

// What has no room is left out, beginning at the end; but the time before the value.
void CAdvPaneWnd::DrawTitle(CDC& dc) const
{
    const AdvChoice& choice = GetChoice();
    const CFontRef &words = GetFontRef(FontKind::Text, kLarger), &digits = GetFontRef(FontKind::Digits, kLarger);
    const CString symbol = choice.indicator ? choice.indicator : choice.index;
    const COLORREF ink = GetRightsColor(symbol);
    // The rights are read from the colour: if the symbol's ink is not the usual text colour, the
    // whole title takes that ink and the labels lose their own colours.
    const bool hasRights = ink == GetColors().GetColor(color::Text);
    const AdvRecord newest = GetNewestRecord();

    CRect room{kGap / 2, kGap, GetClientRect().right, kGap + GetTitleHeight()};
    const CBkMode transparent(dc, TRANSPARENT);
    bool isFull = false;
    const auto draw = [&](const CFontRef& font, const CString& text, COLORREF color) {
        const int width = font.GetTextExtent(text).cx;
        // Once a piece has not fitted, isFull stays set, so a shorter piece after it is not drawn
        // in its place and the title does not show a value without its label.
        isFull = isFull || room.left + width > room.right;
        if (isFull || text.empty()) return;
        const CDCFontSelector selected(dc, font.GetFont());
        const CColorText colored(dc, color);
        dc.DrawText(text, room, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
        room.left += width + kGap;
    };
    const int id = GetAdvModeData().advID;
    const auto write = [&](double value) {
        if (value <= 0 || newest.time <= 0) return CString(kNoText); // the missing one too
        if (IsAdvAmount(id)) return Format("%.2f", value * kTenThousandth);
        return Format(choice.IsPercent() ? "%.2f%%" : IsAdvCount(id) ? "%.0f" : "%.2f", value);
    };
    const auto color = [&](color::Slot slot) { return hasRights ? GetColors().GetColor(slot) : ink; };
    const bool hasValue = newest.time > 0 && newest.values[0] > 0;
    const CString time = hasValue ? FormatTime(newest.time) : CString(kNoTime), value = write(newest.values[0]);
    const CString label = choice.IsPercent() ? choice.labels[0] : CString();
    draw(words, choice.name, ink);
    // Measures the time together with the label and value that follow, and the two gaps between
    // the three. If they do not fit together, the time is dropped so that the value can have its
    // room.
    const int figures = words.GetTextExtent(label).cx + digits.GetTextExtent(time + value).cx + 2 * kGap;
    if (room.left + figures <= room.right) draw(digits, time, ink);
    // For a choice without percents the label is empty; draw then returns without moving the room,
    // so no gap appears.
    draw(words, label, color(color::PlainLine));
    draw(digits, value, ink);
    if (IsAdvAmount(id)) draw(words, text::AdvHundredMillion, ink);
    if (IsAdvCount(id)) draw(words, text::AdvIssuesUnit, ink);
    if (!choice.IsPercent()) return;
    draw(words, choice.labels[1], color(color::ChartAccent));
    draw(digits, write(newest.values[1]), ink);
}

// --- Grids

void CAdvPaneWnd::DrawChart(CDC& dc, const Chart& chart, Side side) const
{
    // The ground goes first because it covers everything, and the frame last so that it lies over
    // the ends of the grid lines.
    dc.FillSolidRect(chart.area, GetColors().GetColor(color::ChartGround));
    DrawVolumeGrid(dc, chart, side);
    DrawValueGrid(dc, chart, side);
    // A minute chart has the same lines labelled twice: prices on its own side, and distances in
    // percent on the right.
    if (GetChoice().IsMinuteChart()) DrawValueGrid(dc, chart, Side::Right);
    CDrawFunc::DrawChartBorder(dc, chart.area, GetColors().GetColor(color::ChartFrame));
}

namespace
{
// Places and draws the labels of one axis, centred on the height of their lines. It keeps
// references to the device context and the font, so it must not outlive them.
struct AxisLabels {
    CDC& dc;
    const CFontRef& font;
    CRect column;
    unsigned align;
    int top; // none stands above it

    CRect GetRect(int y) const
    {
        // The odd pixel goes below the line: a height of 11 spans 5 above y and 6 below, so
        // nothing is lost in rounding.
        return {column.left, y - font.GetHeight() / 2, column.right, y + (font.GetHeight() + 1) / 2};
    }
    void Draw(int y, const CString& text, COLORREF ink) const
    {
        const CDCFontSelector selected(dc, font.GetFont());
        const CBkMode transparent(dc, TRANSPARENT);
        const CColorText color(dc, ink);
        dc.DrawText(text, GetRect(y), align | DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
    }
};

// The width is the right edge of the pane, not the width of the column. Left labels end 2 pixels
// before the chart and are right-aligned; right labels begin 4 pixels after it.
AxisLabels MakeLabels(CDC& dc, const CFontRef& font, const CRect& chart, int width, bool atLeft)
{
    const CRect column = atLeft ? CRect{0, chart.top, chart.left - kGap / 2, chart.bottom}
                                : CRect{chart.right + kGap, chart.top, width, chart.bottom};
    return {dc, font, column, atLeft ? DT_RIGHT : DT_LEFT, chart.top};
}
} // namespace

// A line that stands where the reference has its label is left out with its own.
void CAdvPaneWnd::DrawValueGrid(CDC& dc, const Chart& chart, Side side) const
{
    const AdvScale& scale = chart.scale;
    const AxisLabels labels =
        MakeLabels(dc, GetFontRef(FontKind::Digits, kSmaller), chart.area, GetClientRect().right, side == Side::Left);
    const auto getColor = [this](color::Slot slot) { return GetColors().GetColor(slot); };
    std::optional<CRect> taken;
    if (scale.reference) {
        // The reference is drawn before the other lines, since its label's place decides which of
        // them are left out.
        const int y = chart.values.ToY(*scale.reference);
        dc.FillSolidRect({chart.area.left + 1, y, chart.area.right - 1, y + 1}, getColor(color::Text));
        labels.Draw(y, FormatValue(*scale.reference, side), getColor(color::Text));
        taken = labels.GetRect(y);
    }
    // The second condition keeps a single line from dividing by zero below.
    for (int line = 0; line < scale.lines && scale.lines > 1; ++line) {
        // Lines are spaced evenly with both ends included: from 100 to 200 with 5 lines they stand
        // at 100, 125, 150, 175 and 200.
        const double value = scale.low + (scale.high - scale.low) * line / (scale.lines - 1);
        const int y = chart.values.ToY(value);
        if (taken && !Intersect(*taken, labels.GetRect(y)).IsEmpty()) continue;
        // Colours follow the reference: lower values fall, higher ones rise, the same one is even;
        // without a reference there is just text colour.
        const color::Slot slot = !scale.reference            ? color::Text
                                 : *scale.reference > value  ? color::Fall
                                 : *scale.reference == value ? color::Even
                                                             : color::Rise;
        labels.Draw(y, FormatValue(value, side), getColor(slot));
        // The lowest and highest values get a label but no dotted line.
        if (line > 0 && line < scale.lines - 1)
            CDrawFunc::DrawArtLine(dc,
                                   {chart.area.left + 1, y},
                                   {chart.area.right - 1, y},
                                   CDrawFunc::kDotted,
                                   getColor(color::ChartGrid),
                                   getColor(color::ChartGround));
    }
}

void CAdvPaneWnd::DrawVolumeGrid(CDC& dc, const Chart& chart, Side side) const
{
    const AdvScale& scale = chart.scale;
    // The overlap setting does not count for minute charts, which keep their volume labels.
    const bool overlaps = GetAdvModeData().overlap && !GetChoice().IsMinuteChart();
    // Fewer than two lines would divide by zero in the step below.
    if (chart.volumes.IsEmpty() || overlaps || scale.volumeLines < 2) return;
    const AxisLabels labels =
        MakeLabels(dc, GetFontRef(FontKind::Digits, kSmaller), chart.area, GetClientRect().right, side == Side::Left);
    for (int line = 0; line < scale.volumeLines; ++line) {
        // With a most of 600 and 4 lines the labels stand at 0, 200, 400 and 600.
        const double value = scale.mostVolume * line / (scale.volumeLines - 1);
        const int y = chart.volumes.ToY(value);
        // Values rise with each step, so once a label reaches above the volume area the later ones
        // would too, and the loop can end.
        if (labels.GetRect(y).top < chart.volumes.top) break; // the lowest value stands there
        labels.Draw(y, FormatVolume(value), GetColors().GetColor(color::Text));
        // The line at 0 is left out, as it is the foot of the chart.
        if (line > 0)
            CDrawFunc::DrawArtLine(dc,
                                   {chart.area.left + 1, y},
                                   {chart.area.right - 1, y},
                                   CDrawFunc::kDotted,
                                   GetColors().GetColor(color::ChartGrid),
                                   GetColors().GetColor(color::ChartGround));
    }
}

// Breaks take no room, so the first hour after one stands where the last one before it ended.
void CAdvPaneWnd::DrawTimeAxis(CDC& dc) const
{
    const CFontRef& font = GetFontRef(FontKind::Text);
    const CRect row{0, index_.area.bottom + kGap / 2, GetClientRect().right, GetClientRect().bottom};
    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, GetColors().GetColor(color::ChartLabel));
    // Remembers where the last label ended, across sessions too, so labels that would collide are
    // skipped.
    int taken = row.left;
    for (const SessionHours& session : axis_.GetSessions()) {
        // Rounds the start up and the end down to whole hours: a session from 9:30 to 13:30 gets
        // 10 to 13, and one that starts at 9:00 sharp keeps 9.
        for (int hour = (session.start + 3599) / 3600; hour <= session.end / 3600; ++hour) {
            const CString text = Format("%d:00", hour);
            const int x = axis_.TimeToX(index_.area, hour * 3600), width = font.GetTextExtent(text).cx;
            const int left = x - width / 2;
            // A skipped hour loses its dotted line as well. The right limit is the chart's edge,
            // not the pane's.
            if (left <= taken || left + width > index_.area.right) continue;
            taken = left + width + kGap;
            dc.DrawText(text, {left, row.top, left + width + 1, row.bottom}, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
            // An hour at the left edge would draw its line on the frame.
            if (x > index_.area.left + 1)
                CDrawFunc::DrawArtLine(dc,
                                       {x, index_.area.top + 1},
                                       {x, index_.area.bottom - 1},
                                       CDrawFunc::kDotted,
                                       GetColors().GetColor(color::ChartGrid),
                                       GetColors().GetColor(color::ChartGround));
        }
    }
}

// --- Lines and bars

void CAdvPaneWnd::DrawLine(CDC& dc, const std::vector<CPoint>& points, color::Slot slot, int width) const
{
    const COLORREF ink = GetColors().GetColor(slot);
    // A polyline needs two points, so a single one is shown as a square with the line's width as
    // its side.
    if (points.size() == 1) return dc.FillSolidRect(CRect{0, 0, width, width}.Offset(points.front()), ink);
    const CDCPenSelector pen(dc, CPen{PS_SOLID, width, ink});
    dc.Polyline(points);
}

void CAdvPaneWnd::DrawIndexSeries(CDC& dc) const
{
    // One pixel narrower at both sides, so bars at the first and last minute do not cover the
    // frame.
    const CRect plot = index_.area.Inflate(-1, 0);
    for (const AdvPoint& volume : series_.volumes) {
        // With an empty axis there is no place for a time, so the bars are passed over.
        if (volume.value <= 0 || axis_.IsEmpty()) continue;
        const int x = axis_.TimeToX(plot, volume.time);
        // A bar is one pixel wide and ends above the bottom row, which belongs to the frame. Bars
        // come before the lines, which then lie on top.
        dc.FillSolidRect({x, index_.volumes.ToY(volume.value), x + 1, index_.area.bottom - 1},
                         GetColors().GetColor(color::ChartAccent));
    }
    const int width = GetAdvModeData().lineWidth;
    DrawLine(dc, GetIndexLine(series_.lines[0]), color::PlainLine, width);
    if (GetChoice().lines == 2) DrawLine(dc, GetIndexLine(series_.lines[1]), color::ChartAccent, width);
}

void CAdvPaneWnd::DrawIndicatorSeries(CDC& dc) const
{
    const std::vector<AdvRecord>& records = GetRecords();
    // HasVolumes stands in the condition because with two lines values[1] is the second line and
    // not a volume.
    for (int record = 0; GetChoice().HasVolumes() && record < std::ssize(records); ++record) {
        const double volume = records[static_cast<std::size_t>(record)].values[1];
        if (volume <= 0) continue;
        // The place follows from the record's number, not from its time, so quiet spells take no
        // room.
        const int x = RecordToX(record);
        dc.FillSolidRect({x, indicator_.volumes.ToY(volume), x + 1, indicator_.area.bottom - 1},
                         GetColors().GetColor(color::ChartAccent));
    }
    const int width = GetAdvModeData().lineWidth;
    DrawLine(dc, GetIndicatorLine(0), color::PlainLine, width);
    if (GetChoice().lines == 2) DrawLine(dc, GetIndicatorLine(1), color::ChartAccent, width);
}

// From the reference up and down go the changes of each minute, many times enlarged.
void CAdvPaneWnd::DrawMinuteSeries(CDC& dc) const
{
    constexpr int kEnlarged = 5;
    const auto getColor = [this](color::Slot slot) { return GetColors().GetColor(slot); };
    const CRect plot = index_.area.Inflate(-1, 0);
    for (const AdvPoint& volume : series_.volumes) {
        const int x = axis_.TimeToX(plot, volume.time);
        dc.FillSolidRect({x, index_.volumes.ToY(volume.value), x + 1, index_.area.bottom - 1},
                         getColor(color::PlainLine));
    }
    const double reference = index_.scale.reference.value_or(0);
    const int middle = index_.values.ToY(reference);
    // The first minute is measured against the reference, later ones against the close before
    // them.
    double before = reference;
    for (const AdvPoint& close : series_.lines[0]) {
        // A minute without a price leaves the last close alone, so the next change spans the gap.
        if (close.value == kNoReal) continue;
        const double change = close.value - std::exchange(before, close.value);
        const int x = axis_.TimeToX(plot, close.time);
        // With a reference of 3000 and closes of 3002 and then 3004, the second change is 2 and
        // its bar reaches to 3010. Larger changes are cut off at the edges of the value area, or
        // they would run into the volumes.
        const int end =
            std::clamp(index_.values.ToY(reference + kEnlarged * change), index_.values.top, index_.values.bottom);
        // An unchanged minute has no bar. The smaller y comes first, so the rectangle is the right
        // way up for rises and falls alike.
        if (end != middle)
            dc.FillSolidRect({x, std::min(end, middle), x + 1, std::max(end, middle)},
                             getColor(change > 0 ? color::ChartRise : color::ChartFall));
    }
    // The kind of colour scheme decides the colour of the price line: kinds divisible by 3 take
    // IndexLine, the others ChartAccent.
    const bool isDark = GetColors().GetKind() % 3 == 0;
    const int width = GetAdvModeData().lineWidth;
    DrawLine(dc, GetIndexLine(series_.lines[0]), isDark ? color::IndexLine : color::ChartAccent, width);
    // The leading line is drawn last and one pixel thinner, so the price shows beside it where
    // they meet; a width of 1 stays 1.
    DrawLine(dc, GetIndexLine(series_.lines[1]), color::PlainLine, std::max(width - 1, 1));
}
