/*
 * Turns the minute closes of one symbol into changes in percent and draws them in a small chart
 * with hours, volume bars and a header. SetSymbol gives the axis and the course, Layout the
 * places, and the drawing and hit tests only read both, so these two have to come first. The
 * vertical scale is not kept here: callers pass it in, which lets one scale serve many charts. An
 * empty rectangle, axis or scale means that there is no room or no data, and what depends on it is
 * left out.
 */
#include "market/grid/MultiChartCell.h"

#include "draw/ColorSet.h"
#include "draw/QuoteCell.h"
#include "draw/SymbolStates.h"
#include "kyGraphic/DrawFunc.h"
#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"
#include "resources/colors/Schemes.h"
#include "ui/DC.h"

#include <cmath>

namespace
{
constexpr int kSmaller = -1, kLarger = 1;
constexpr int kGap = 8;
constexpr int kHour = 3600;
constexpr double kWhole = 10'000; // hundredths of a percent
constexpr double kPercent = 100;
constexpr int kFields[] = {field::Price, field::Change, field::ChangeRatio};
constexpr unsigned kOneLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;

// A future's day may have begun the evening before, at hours that lie behind those of another symbol's axis.
std::span<const DayCourse::Point> SkipEvening(const DayCourse& course, const CTimeAxis& axis)
{
    const std::span<const DayCourse::Point> points = course.points;
    // When the last session starts earlier in the day than the first, the axis itself crosses
    // midnight and has a place for the evening. front() and back() need a session, so GetLine
    // turns away an empty axis before it calls this.
    if (points.empty() || axis.GetSessions().back().start < axis.GetSessions().front().start) return points;
    std::size_t first = points.size() - 1;
    // Walks back from the newest point until the time would jump up, which is where midnight was
    // crossed. Times of 75600, 82800, 32400 and 36000 stop at index 2, and only the last two are
    // kept.
    while (first > 0 && points[first - 1].time <= points[first].time)
        --first;
    return points.subspan(first);
}
} // namespace

// --- A day

DayCourse ReadDayCourse(const CStockKey& key)
{
    const auto isPrice = [&](int price) { return IsValidPrice(price, key.GetSymbolType(), key.GetSubType()); };
    const int count = key.GetTickCurrentIndex(tick::Minutes);
    int reference = key.GetField(field::ReferencePrice);
    // Without a valid reference price the first valid close stands in for it, so the course then
    // starts at a change of 0.
    for (int entry = 0; entry < count && !isPrice(reference); ++entry)
        reference = key.GetTickField(tick::Minutes, entry, field::MinuteClose);
    DayCourse course;
    // The reference is the divisor below, so zero is refused here whatever isPrice says of it.
    if (!isPrice(reference) || reference == 0) return course;
    for (int entry = 0; entry < count; ++entry) {
        const int price = key.GetTickField(tick::Minutes, entry, field::MinuteClose);
        // A minute without a valid close leaves no point, and its volume is dropped with it; the
        // line runs straight on to the next point.
        if (!isPrice(price)) continue;
        // With a reference of 200, a close of 203 gives 3 * 10000 / 200 = 150, which is 1.5
        // percent. The cast to double comes before the subtraction, so neither the difference nor
        // the product can overflow an int.
        course.points.push_back({.time = key.GetTickField(tick::Minutes, entry, field::Time),
                                 .change = (double(price) - reference) * kWhole / reference,
                                 .volume = std::max(key.GetTickField(tick::Minutes, entry, field::MinuteVolume), 0)});
    }
    return course;
}

double DayCourse::GetLargestChange() const
{
    double largest = 0;
    for (const Point& point : points)
        largest = std::max(largest, std::abs(point.change));
    return largest;
}

int DayCourse::GetVolumeScale() const
{
    int most = 0;
    for (const Point& point : points)
        most = std::max(most, point.volume);
    // Leaves some air above the highest bar: 50 gives 60. Below 5 the factor would be lost in the
    // cast, as 4 * 1.2 becomes 4 again, so one is added instead. A day without volume gets 6, so
    // the scale never has a height of zero.
    return most == 0 ? 6 : most < 5 ? most + 1 : static_cast<int>(most * 1.2);
}

double GetWholePercentScale(double largestChange)
{
    // The fraction goes first, so that 100.4 stays at 100 and does not open a whole further
    // percent; 101 does go up to 200. What this cuts off is less than a hundredth of a percent,
    // and GetLine clamps it. Even a change of 0 gives 100.
    return std::max(std::ceil(std::trunc(largestChange) / kPercent), 1.0) * kPercent;
}

// --- Places

void CMultiChartCell::SetSymbol(const CStockKey& key, int tailMinutes)
{
    // The axis is built only here. Read alone renews the course and keeps the axis, which is
    // enough as long as the symbol and its sessions stay the same.
    axis_ = CTimeAxis(BuildTradeSessions(key), tailMinutes);
    Read(key);
}

void CMultiChartCell::Layout(const CRect& outer, const CModeFontSet& fonts, bool hasBadge, bool hasVolume)
{
    outer_ = outer;
    hasBadge_ = hasBadge;
    // All places are emptied first, because the ways out below fill only some of them and one from
    // an earlier size would still be drawn and hit.
    badge_ = header_ = secondHeader_ = hours_ = plot_ = volume_ = {};
    const CFontRef& digits = fonts.GetFont(FontKind::Digits, kSmaller);
    const int hourWidth = digits.GetTextExtent("00:00").cx, hourHeight = digits.GetHeight();
    const int headerHeight = fonts.GetFont(FontKind::Text, kLarger).GetHeight() + 1;
    CRect room = outer.Inflate(-1, -1);
    // The label of an hour is centred under its column, so half a label has to fit to the left of
    // the plot. hours_ takes this strip back below.
    room.left += hourWidth / 2;
    if (room.IsEmpty()) return;
    // Too low for header and hours: the plot takes everything. With a header of 18 and digits of
    // 12 the limit is 42, where the full layout still leaves a plot 4 pixels high.
    if (room.Height() < headerHeight + 2 * hourHeight) {
        plot_ = room.Inflate(-1, -1);
    } else {
        header_ = {room.left, room.top, room.right, room.top + headerHeight};
        if (hasBadge) {
            // The badge gets a square as wide as the header is high, and the name begins after it.
            badge_ = CRect{room.left, room.top, room.left + headerHeight, header_.bottom}.Inflate(-1, -1);
            header_.left += headerHeight;
        }
        hours_ = {room.left - hourWidth / 2, room.bottom - hourHeight, room.right, room.bottom};
        // One and a half label heights stay free below: one for the text, the half above it for
        // the ticks that DrawHours draws down to hours_.
        plot_ = {room.left, header_.bottom + 2, room.right, room.bottom - hourHeight * 3 / 2};
        const int top = plot_.top + 1;
        secondHeader_ = {plot_.left, top, plot_.right, std::min(top + headerHeight, plot_.bottom)};
    }
    if (hasVolume) volume_ = {plot_.left, plot_.bottom - plot_.Height() / 2, plot_.right, plot_.bottom};
}

CRect CMultiChartCell::GetNameRect(const CModeFontSet& fonts, const CString& name) const
{
    if (header_.IsEmpty()) return {};
    const int left = header_.left + 2;
    // A name that is too long ends at the header's edge, and the drawing shortens it to this
    // rectangle.
    return {left,
            header_.top,
            std::min(left + fonts.GetFont(FontKind::Text).GetTextExtent(name).cx, header_.right),
            header_.bottom};
}

CRect CMultiChartCell::GetAlertMarkRect(const CModeFontSet& fonts, const CString& name) const
{
    const int side = fonts.GetFont(FontKind::Text).GetHeight() - 1, left = GetNameRect(fonts, name).right + kGap;
    // The mark is shown whole or not at all. Callers that get an empty rectangle measure from the
    // end of the name instead.
    if (header_.IsEmpty() || left + side >= plot_.right) return {};
    const int top = header_.top + (header_.Height() - side) / 2;
    return {left, top, left + side, top + side};
}

std::vector<CMultiChartCell::HeaderField> CMultiChartCell::MeasureHeader(const CStockKey& key,
                                                                         const CModeFontSet& fonts)
{
    std::vector<HeaderField> fields;
    const CFontRef& font = fonts.GetFont(FontKind::Digits);
    // The widths are those of the present values, so they change with the quotes. The order is
    // that of kFields; ComputeHeaderMode picks price, change and ratio by index.
    for (const int field : kFields)
        fields.push_back({field, MeasureQuoteCell(font, field, CalcFieldValue(key, field).text, true)});
    return fields;
}

CMultiChartCell::HeaderMode CMultiChartCell::ComputeHeaderMode(const CStockKey& key, const CModeFontSet& fonts,
                                                               const CString& name) const
{
    const std::vector<HeaderField> fields = MeasureHeader(key, fonts);
    const CRect mark = GetAlertMarkRect(fonts, name);
    // Has to start where DrawHeader starts, or the mode chosen here would not fit what is drawn.
    // Without a header the room is negative, which ends in AllBelow.
    const int room = header_.right - (mark.IsEmpty() ? GetNameRect(fonts, name).right : mark.right) - kGap;
    const int price = fields.front().width;
    // With widths of 40, 30 and 35, a room of 105 holds one row, 100 sends the changes below, and
    // 39 sends the price too.
    if (price + fields[1].width + fields[2].width <= room) return OneRow;
    return price <= room ? ChangesBelow : AllBelow;
}

ValueScale CMultiChartCell::GetScale(double halfScale) const
{
    // The bottom is the last row inside the plot, as the rectangle's own bottom lies one beyond
    // it.
    return {.low = -halfScale, .high = halfScale, .top = plot_.top, .bottom = plot_.bottom - 1};
}

// From the reference price at the opening on. What shares a column becomes an upright stroke.
std::vector<CPoint> CMultiChartCell::GetLine(const DayCourse& course, double halfScale) const
{
    const ValueScale scale = GetScale(halfScale);
    if (course.points.empty() || axis_.IsEmpty() || scale.IsEmpty()) return {};
    std::vector<CPoint> line{{plot_.left, scale.ToY(0)}};
    for (const DayCourse::Point& point : SkipEvening(course, axis_)) {
        const int x = axis_.TimeToX(plot_, point.time);
        // Points that would lead back to the left are dropped, so x never falls along the line;
        // HitTestLine relies on that. A change beyond the scale runs along the edge of the plot.
        if (x >= line.back().x) line.push_back({x, std::clamp(scale.ToY(point.change), plot_.top, plot_.bottom - 1)});
    }
    return line;
}

bool CMultiChartCell::HitTestLine(const DayCourse& course, double halfScale, CPoint at) const
{
    if (!plot_.Contains(at)) return false;
    const std::vector<CPoint> line = GetLine(course, halfScale);
    for (std::size_t end = 1; end < line.size(); ++end) {
        const CPoint a = line[end - 1], b = line[end];
        if (at.x + 1 < a.x || at.x - 1 > b.x) continue;
        const auto yAt = [&](int x) {
            return a.y + (b.y - a.y) * (std::clamp(x, a.x, b.x) - a.x) / std::max(b.x - a.x, 1);
        };
        // Takes the heights that the piece has one pixel to either side, so steep pieces can be
        // hit as easily as flat ones. From (10, 50) to (14, 10) a point at x = 12 gets 20 to 40,
        // and with the pixel of tolerance y = 41 still hits while 42 does not.
        const std::pair<int, int> span =
            a.x == b.x ? std::minmax({a.y, b.y}) : std::minmax({yAt(at.x - 1), yAt(at.x + 1)});
        if (at.y + 1 >= span.first && at.y - 1 <= span.second) return true;
    }
    return false;
}

// --- Drawing

void CMultiChartCell::DrawGround(CDC& dc, const Look& look) const
{
    const CColorSet& colors = look.colors;
    if (plot_.IsEmpty()) return;
    // Fills the whole plot, so this has to come before the bars and the lines. The frame is drawn
    // last, over the ends of the grid.
    dc.FillSolidRect(plot_, colors.GetColor(color::ChartGround));
    DrawHours(dc, look);
    if (const ValueScale scale = GetScale(look.halfScale); !scale.IsEmpty())
        CDrawFunc::DrawArtLine(dc,
                               {plot_.left + 1, scale.ToY(0)},
                               {plot_.right, scale.ToY(0)},
                               CDrawFunc::kDotted,
                               colors.GetColor(color::ChartGrid),
                               colors.GetColor(color::ChartGround));
    CDrawFunc::DrawChartBorder(dc, plot_, colors.GetColor(color::ChartFrame));
}

void CMultiChartCell::DrawHours(CDC& dc, const Look& look) const
{
    const CFontRef& font = look.fonts.GetFont(FontKind::Digits, kSmaller);
    if (plot_.Width() < 2 * font.GetDigitWidth() || plot_.Height() < font.GetHeight()) return;
    const CDCFontSelector selected(dc, font.GetFont());
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText ink(dc, look.colors.GetColor(color::ChartLabel));
    int taken = hours_.left;
    const SessionHours* before = nullptr;
    for (const SessionHours& session : axis_.GetSessions()) {
        // Midnight belongs to the session before it.
        const bool isJoined = before && before->end % (24 * kHour) == session.start;
        // Rounds up to the first full hour: a session from 8:45 to 13:45 gets 9 to 13. If the
        // session before ended at 24:00 and this one starts at 0:00, it begins with 1, as that
        // column has its label already.
        const int first = (session.start + kHour - 1) / kHour + isJoined;
        for (int hour = first; hour <= session.end / kHour; ++hour) {
            const int x = axis_.TimeToX(plot_, hour * kHour);
            if (x > plot_.left + 1 && x < plot_.right - 1)
                CDrawFunc::DrawArtLine(dc,
                                       {x, plot_.top + 1},
                                       {x, plot_.bottom},
                                       CDrawFunc::kDotted,
                                       look.colors.GetColor(color::ChartGrid),
                                       look.colors.GetColor(color::ChartGround));
            const CString text = Format("%d:00", hour);
            const int half = font.GetTextExtent(text).cx / 2;
            // Only the label and its tick are left out when it would touch the one before or stick
            // out; the grid line above stays.
            if (hours_.IsEmpty() || x - half < taken || x + half >= hours_.right) continue;
            // For a label 30 wide at x = 100 and digits 6 wide this gives 121, so the next one of
            // that width needs x = 136 or more.
            taken = x + half + std::max(font.GetDigitWidth(), 3);
            dc.FillSolidRect({x, plot_.bottom, x + 1, hours_.top}, look.colors.GetColor(color::ChartLabel));
            dc.DrawText(text, {x - half, hours_.top, x + half + 2, hours_.bottom}, kOneLine);
        }
        before = &session;
    }
}

void CMultiChartCell::DrawVolume(CDC& dc, const Look& look) const
{
    const ValueScale scale{
        .low = 0, .high = double(course_.GetVolumeScale()), .top = volume_.top, .bottom = volume_.bottom - 1};
    if (scale.IsEmpty() || axis_.IsEmpty()) return;
    for (const DayCourse::Point& point : course_.points) {
        // volume_ has the left and right edges of the plot, so a bar stands in the same column as
        // its minute on the line.
        const int x = axis_.TimeToX(volume_, point.time);
        if (point.volume > 0)
            dc.FillSolidRect({x, scale.ToY(point.volume), x + 1, volume_.bottom - 1},
                             look.colors.GetColor(color::ChartAccent));
    }
}

void CMultiChartCell::DrawCourse(CDC& dc, const Look& look, const DayCourse& course, color::Slot color, int width) const
{
    const std::vector<CPoint> line = GetLine(course, look.halfScale);
    if (line.empty()) return;
    // GetLine keeps only the middle of the stroke inside the plot; a wider pen would paint over
    // the edge without the clip.
    const CDCClipSelector inside(dc, plot_);
    const CDCPenSelector pen(dc, CPen{PS_SOLID, width, look.colors.GetColor(color)});
    dc.Polyline(line);
}

void CMultiChartCell::DrawHeader(CDC& dc, const Look& look, const CStockKey& key, const CString& name,
                                 HeaderMode mode) const
{
    if (header_.IsEmpty()) return;
    if (const std::optional<StateBadge> badge = FindStateBadge(key); badge && !badge_.IsEmpty())
        DrawStateBadge(dc, look.colors, look.fonts.GetFont(FontKind::Text, kSmaller), *badge, badge_);
    const CFontRef& font = look.fonts.GetFont(FontKind::Digits);
    const CRect mark = GetAlertMarkRect(look.fonts, name);
    CRect place = header_;
    place.left = (mark.IsEmpty() ? GetNameRect(look.fonts, name).right : mark.right) + kGap;
    const std::vector<HeaderField> fields = MeasureHeader(key, look.fonts);
    for (const auto& [field, width] : fields) {
        const bool isFirst = field == field::Price;
        // The place moves down once, at the first field that belongs below, and the later ones
        // follow it there. This works because kFields has the price first and the change before
        // the ratio.
        if ((isFirst && mode == AllBelow) || (field == field::Change && mode == ChangesBelow)) {
            place = secondHeader_;
            place.left += 2;
        }
        // A value is never cut: the first that does not fit ends the row, and those after it are
        // left out too.
        if (place.left + width > place.right) return;
        const QuoteValue value = ResolveQuoteFieldText(look.colors, key, field);
        const CRect cell{place.left, place.top, place.left + width, place.bottom};
        DrawQuoteCell(
            dc, look.colors, font, key, {.field = field, .rect = cell, .shown = value, .hasRightMarks = false});
        place.left = cell.right;
    }
}
