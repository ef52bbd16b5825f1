// How a plot is drawn. Whatever lies outside the context's clip is passed over, so new titles cost only themselves.
#include "ta/analysis/TAPlot.h"

#include "draw/ColorSet.h"
#include "resources/texts/Kchart.h"
#include "resources/texts/Quotes.h"
#include "services/Standstill.h"
#include "ta/analysis/TADataBuffer.h"
#include "ta/analysis/TAFigures.h"
#include "ui/DC.h"

namespace
{
constexpr int kMarkWidth = 6; // between a chart and the numbers of its scale
constexpr unsigned kOneLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;

// For as long as it lives, texts are in the plot's font and have no ground.
struct PlotText {
    PlotText(CDC& dc, const CFontRef& with) : font(dc, with.GetFont()), mode(dc, TRANSPARENT) {}
    CDCFontSelector font;
    CBkMode mode;
};

// The mark is a triangle with its tip to the left, drawn column by column. kMarkWidth of 6 gives
// steps 0 to 3 and so columns 1, 3, 5 and 7 pixels high around tip.y. The two pixels left over
// keep it off the numbers, which begin kMarkWidth behind the frame.
void DrawAxisMark(CDC& dc, CPoint tip, COLORREF color)
{
    for (int step = 0; step < kMarkWidth - 2; ++step)
        dc.FillSolidRect({tip.x + step, tip.y - step, tip.x + step + 1, tip.y + step + 1}, color);
}
} // namespace

void CTAPlot::DrawGround(CDC& dc, const CColorSet& colors) const
{
    const COLORREF grid = colors.GetColor(color::ChartGrid);
    for (const Area& area : areas_) {
        // With equal colors nothing is filled and the frame keeps what already lies there, so the
        // ground itself must have been painted before.
        if (colors.GetColor(color::ChartGround) != colors.GetColor(color::Ground))
            dc.FillSolidRect(area.frame, colors.GetColor(color::ChartGround));
        dc.FrameRect(area.frame, CBrush{colors.GetColor(color::ChartFrame)});
        if (!options_.grid || !dc.RectVisible(area.body)) continue;
        // These are the levels DrawLevels takes its numbers from, so each grid line lies on the
        // row of a number's value.
        for (const AxisLabel& level : GetScaleLevels(area))
            dc.FillSolidRect({area.body.left, level.y, area.body.right, level.y + 1}, grid);
        for (const DateLabel& date : dates_)
            dc.FillSolidRect({date.x, area.body.top, date.x + 1, area.body.bottom}, grid);
    }
    // Marking the selection helps only where there is a choice, hence more than one area. FindArea
    // gives null when the selected chart is not among those shown. The mark comes after the loop,
    // since the grounds and frames would otherwise cover it.
    const Area* const selected = options_.selected && areas_.size() > 1 ? FindArea(*options_.selected) : nullptr;
    if (selected)
        dc.FillSolidRect({selected->frame.left, selected->frame.top, selected->frame.left + 2, selected->frame.bottom},
                         colors.GetColor(color::SelectedLine));
}

void CTAPlot::DrawChart(CDC& dc, const CColorSet& colors, const Area& area) const
{
    if (area.chart == kNewsRow || first_ >= GetEnd() || !dc.RectVisible(area.body)) return;
    // Figures may reach beyond the body; the clip keeps them off the title, the neighbours and the
    // scale.
    const CDCClipSelector clip(dc, area.body);
    const PlotText text(dc, font_);
    // Without a scale no value has a place, so the chart tells why it is blank instead.
    if (area.scale.IsEmpty()) {
        const CTADataBuffer* const data = analysis_.GetSubChartData(area.chart);
        if (!data) return;
        // GetEnd is one past the last bar in view. If today's first bar is 100, an end of 101
        // shows it and an end of 100 does not.
        const bool showsToday = GetEnd() > analysis_.GetPeriodBars().GetFirstOfToday();
        // The order matters: data of today only, with no bar of today in view, gets that notice
        // even while it is still loading.
        const CString notice = data->IsOfToday() && !showsToday ? CString(text::IndicatorOnlyToday)
                               : data->IsComing()               ? GetWaitingText(text::Loading)
                                                                : CString(text::IndicatorHasNoData);
        dc.SetTextColor(colors.GetColor(color::ChartLabel));
        dc.DrawText(notice, area.body, kOneLine | DT_CENTER);
        return;
    }

    const CTAFigures figures(dc, colors, *this, area);
    const std::vector<const CTAIndicator*> indicators = GetIndicators(area);
    const bool isMain = area.chart == kMainChart;
    // Three passes over the indicators keep the layers apart: whatever belongs behind the bars is
    // down before any line, and whatever belongs on top comes after all lines. One pass would let
    // a later indicator's background cover an earlier one's lines.
    for (const CTAIndicator* const indicator : indicators)
        figures.DrawBehindBars(*indicator);
    if (isMain) figures.DrawBars();
    for (const CTAIndicator* const indicator : indicators) {
        figures.DrawLines(*indicator);
        if (isMain && options_.startMarks) figures.DrawStartMark(*indicator);
    }
    for (const CTAIndicator* const indicator : indicators)
        figures.DrawOverBars(*indicator);
    if (isMain && options_.highLow) figures.DrawHighLow();
}

// Most figures are told after the close. Until then the newest bar shows those of the one before, with their date.
int CTAPlot::FindLastTold(const CTAIndicator& indicator, int bar) const
{
    // Only the newest bar can fall back, and by one bar at most. Slot 0 decides for the whole
    // indicator. When the bar before has no figure either, the given bar is returned, and
    // DrawTitle then writes no date.
    if (indicator.GetEntry().data == TADataType::None || bar != analysis_.GetBarCount() - 1) return bar;
    const auto isTold = [&](int at) { return indicator.GetValue(0, at) != kNoReal; };
    return !isTold(bar) && isTold(bar - 1) ? bar - 1 : bar;
}

// What has no room is left out as a whole, but never the date of earlier figures.
void CTAPlot::DrawTitle(CDC& dc, const CColorSet& colors, const Area& area, int bar) const
{
    if (area.title.IsEmpty() || !dc.RectVisible(area.title)) return;
    const PlotText text(dc, font_);
    const bool isMain = area.chart == kMainChart;
    int x = area.title.left + font_.GetDigitWidth() + (isMain ? options_.titleIndent : 0);
    int right = area.title.right;
    // The width includes a gap of one and a half digits: with digits 6 pixels wide, 9 pixels.
    const auto measure = [&](const CString& words) {
        return font_.GetTextExtent(words).cx + 3 * font_.GetDigitWidth() / 2;
    };
    // x moves on only when the words are written. Words that are too long leave their place free,
    // and shorter ones after them may still take it.
    const auto write = [&](const CString& words, color::Slot color) {
        const int end = x + measure(words);
        dc.SetTextColor(colors.GetColor(color));
        if (end <= right) dc.TextOut({std::exchange(x, end), area.title.top}, words);
    };

    if (area.isLogarithmic) write(text::ChartLogarithmic, color::ChartLabel);
    for (const CTAIndicator* const indicator : GetIndicators(area)) {
        const CString name = indicator->GetEntry().name;
        // A sub-chart's indicator is named separately only if its first line does not already
        // begin with that name.
        const bool isOwnLine = indicator->GetLines().empty() || indicator->GetLines().front().name.starts_with(name);
        if (!isMain && !isOwnLine) write(name, color::Text);
        const int told = FindLastTold(*indicator, bar);
        const CString date = told == bar ? CString() : "(" + analysis_.FormatDate(analysis_.GetBars()[told]) + ")";
        // Room for the date is held back while the lines are written, and given back before the
        // date itself. With a right edge of 500 and a date 60 wide, the lines must end by 440.
        if (!date.empty()) right -= measure(date);
        for (const CTAIndicator::Line& line : indicator->GetLines()) {
            const CString label = !isMain && line.name == name ? analysis_.GetSubChartTitle(area.chart) : line.name;
            const bool hasValue = options_.titleValues && line.style != LineStyle::Legs;
            write(hasValue ? label + " " + indicator->FormatValue(indicator->GetLineValue(line, told)) : label,
                  line.color);
        }
        right = area.title.right;
        if (!date.empty() && options_.titleValues) write(date, color::ChartLabel);
    }
}

void CTAPlot::DrawAxes(CDC& dc, const CColorSet& colors) const
{
    const PlotText text(dc, font_);
    for (const Area& area : areas_)
        DrawScale(dc, colors, area);
    if (!dc.RectVisible(dateAxis_)) return;
    dc.SetTextColor(colors.GetColor(color::ChartLabel));
    for (const DateLabel& date : dates_)
        dc.TextOut(date.rect.TopLeft(), date.text);
}

// The place of a number beside this row: all of it stays beside its own chart.
CRect CTAPlot::GetScaleRect(const Area& area, int y) const
{
    const int height = font_.GetHeight();
    // For a text 12 high beside a frame from 100 to 200, row 102 gives a top of 100 instead of 96,
    // and row 198 gives 188 instead of 192. The upper edge is applied last, so it wins if the
    // frame is lower than the text.
    const int top = std::max(std::min(y - height / 2, area.frame.bottom - height), area.frame.top);
    return {area.frame.right + kMarkWidth, top, rect_.right, top + height};
}

void CTAPlot::DrawScale(CDC& dc, const CColorSet& colors, const Area& area) const
{
    const CRect band{area.frame.right, area.frame.top, rect_.right, area.frame.bottom};
    if (band.Height() < font_.GetHeight() || !dc.RectVisible(band)) return;
    const bool isMain = area.chart == kMainChart;
    dc.SetTextColor(colors.GetColor(isMain ? options_.scaleColor : color::ChartLabel));
    if (area.chart == kNewsRow)
        dc.TextOut(GetScaleRect(area, band.CenterPoint().y).TopLeft(), CString(text::ChartNewsRow));
    if (area.scale.IsEmpty()) return;
    // The place of the newest price is found before the levels are drawn, so that they can leave
    // it free; the price itself is drawn last.
    const CRect newest = isMain ? GetNewestPriceRect() : CRect();
    DrawLevels(dc, area, newest);
    if (isMain) DrawOverlayMarks(dc, colors, area);
    if (!newest.IsEmpty()) DrawNewestPrice(dc, colors, newest);
}

// A number gives way to the newest price, and at the edges to its neighbour.
void CTAPlot::DrawLevels(CDC& dc, const Area& area, const CRect& newest) const
{
    const std::vector<AxisLabel> levels = GetScaleLevels(area);
    for (const AxisLabel& level : levels) {
        const CRect place = GetScaleRect(area, level.y);
        // The comparison is by address, so level must stay a reference into levels. Taking two
        // pixels off at the top and bottom lets numbers that barely touch both stay.
        const auto meets = [&](const AxisLabel& other) {
            return &other != &level && !Intersect(place.Inflate(0, -2), GetScaleRect(area, other.y)).IsEmpty();
        };
        // Only a number that GetScaleRect moved at an edge yields to a neighbour; otherwise two
        // that meet could both vanish. With a text 12 high and an upper edge of 100, a level at
        // 102 is moved and gives way to one at 108, which stays.
        const bool isPushedAside = place.top != level.y - font_.GetHeight() / 2;
        if (!Intersect(place, newest).IsEmpty() || (isPushedAside && std::ranges::any_of(levels, meets))) continue;
        dc.TextOut(place.TopLeft(), level.text);
    }
}

void CTAPlot::DrawOverlayMarks(CDC& dc, const CColorSet& colors, const Area& area) const
{
    if (!options_.overlayAxisMarks) return;
    for (const CTAIndicator& overlay : analysis_.GetOverlays()) {
        // This rests on the order of the ids: those below Alligator count as averages.
        const bool isAverage = overlay.GetSetting().id < indicator::Alligator;
        if (isAverage && !options_.averageAxisMarks) continue;
        for (const CTAIndicator::Line& line : overlay.GetLines()) {
            // The value is that of the last bar in view, so the marks change as the view is
            // scrolled.
            const double value = overlay.GetValue(line.slot, GetEnd() - 1);
            if (value == kNoReal || line.style == LineStyle::Legs) continue;
            DrawAxisMark(dc, {area.frame.right, area.ToY(value)}, colors.GetColor(line.color));
        }
    }
}

// The last of some line breaks may be weeks old.
int CTAPlot::GetNewestClose() const { return analysis_.GetPeriodBars().GetBars().back().GetClose(); }

CRect CTAPlot::GetNewestPriceRect() const
{
    const Area* const main = FindArea(kMainChart);
    // An empty rectangle means that there is no tag: DrawScale then skips it, and no number has to
    // give way.
    if (!main || main->scale.IsEmpty() || first_ >= GetEnd() || !ShowsNewest()) return {};
    return GetScaleRect(*main, main->ToY(analysis_.GetUnits().ToPrice(GetNewestClose())));
}

// Among minutes too, its color is that of the day.
void CTAPlot::DrawNewestPrice(CDC& dc, const CColorSet& colors, const CRect& place) const
{
    const KBars traded = analysis_.GetPeriodBars().GetBars();
    const int close = GetNewestClose();
    const int reference = analysis_.GetKey().GetField(field::ReferencePrice);
    // Without times, or without a reference price, the close before counts. If there is none
    // either, the close is compared with itself and gets the color of no change.
    const int before = analysis_.HasTimes() && reference > 0
                           ? reference
                           : GetPriceBefore(analysis_, traded, static_cast<int>(traded.size()) - 1).value_or(close);
    const CString words = FormatToolValue(0, close);
    const CRect tag{place.left - 1, place.top, place.left + font_.GetTextExtent(words).cx + 2, place.bottom};
    dc.FillSolidRect(tag, colors.GetColor(GetChangeColor(close, before)));
    dc.SetTextColor(colors.GetColor(color::ChartGround));
    dc.TextOut(place.TopLeft(), words);
}
