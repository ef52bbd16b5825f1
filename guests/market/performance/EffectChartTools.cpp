// What the inspector asks of the chart of returns.
#include "core/Time.h"
#include "draw/ColorSet.h"
#include "market/performance/EffectCompareWnd.h"
#include "market/performance/EffectPaneWnd.h"
#include "panes/OwnerColors.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Kchart.h"
#include "resources/texts/Performance.h"
#include "resources/texts/Symbols.h"
#include "symbols/SymbolResolution.h"

namespace
{
// Dates here are plain numbers of the form yyyymmdd, so the year, month and day come out by
// division and remainder.
int GetWeekOfYear(int date)
{
    // For 20240315 the division drops month and day and leaves 20240000; adding 101 gives
    // 20240101, the first of January.
    const int first = date / 10000 * 10000 + 101;
    // Adding the weekday of January 1 makes the number step on at a fixed weekday instead of every
    // seven days after January 1, so the first week of a year may be a short one.
    return (CountDays(first, date) + CTime::FromDate(first).GetDayOfWeek() - 1) / 7 + 1;
}

// The frequency decides how exact the text is: 20240315 becomes "2024/03" for months, the same
// with the number of the week for weeks, and "2024/03/15" for anything else.
CString WriteDate(int date, int frequency)
{
    const CString month = Format("%d/%02d", date / 10000, date / 100 % 100);
    if (CFrequencyUtility::IsMAdjustM(frequency)) return month;
    if (CFrequencyUtility::IsWAdjustW(frequency)) return month + " " + Format(text::WeekOfYear, GetWeekOfYear(date));
    return month + Format("/%02d", date % 100);
}
} // namespace

std::optional<SubChartInfo> CEffectCompareWnd::GetSubChartInfo(int subChart) const
{
    // The other methods ask here before they convert anything. An answer means that there is at
    // least one day and a scale to measure with.
    const CComparison& comparison = GetComparison();
    if (subChart != 0 || comparison.GetReturns().GetCount() == 0 || scale_.IsEmpty()) return {};
    return {{.chart = plot_, .plot = plot_, .frequency = comparison.GetFrequency()}};
}

std::optional<ChartPoint> CEffectCompareWnd::AnchorOfBar(int subChart, int place) const
{
    // The price is that of the first line, in the order of places, that has a value on this day.
    // If none has one, the point keeps its default price but is still returned. A place outside
    // the days gives nothing.
    const CReturns& returns = GetComparison().GetReturns();
    if (place < 0 || place >= returns.GetCount() || !GetSubChartInfo(subChart)) return {};
    ChartPoint point{.bar = place, .date = returns.GetDates()[place]};
    for (int line = 0; line < CComparison::kSymbols; ++line) {
        if (!returns.HasBar(line, place)) continue;
        point.price = returns.GetLines()[line].values[place];
        break;
    }
    return point;
}

std::optional<ChartPoint> CEffectCompareWnd::PointToChartPoint(int subChart, CPoint at) const
{
    // This also guarantees a count of at least one, without which the upper bound of the clamp
    // below would be -1.
    if (!GetSubChartInfo(subChart)) return {};
    const int count = GetComparison().GetReturns().GetCount();
    // Each day owns an equal column. With the plot's left at 4, a width of 400 and 20 days, x =
    // 104 gives 100 * 20 / 400 = 5. A point beside the plot falls on the first or last day, and
    // the least width of 1 avoids a division by zero.
    const int place = std::clamp((at.x - plot_.left) * count / std::max(plot_.Width(), 1), 0, count - 1);
    std::optional<ChartPoint> point = AnchorOfBar(subChart, place);
    // The price of the line gives way to the value at the pointer's height, so only the day snaps.
    if (point) point->price = scale_.ToValue(std::clamp(at.y, plot_.top + 1, plot_.bottom - 1));
    return point;
}

std::optional<CPoint> CEffectCompareWnd::ChartPointToPoint(int subChart, const ChartPoint& point) const
{
    // The x is the middle of the day's column, so a pixel turned into a point and back moves to
    // that middle.
    if (!GetSubChartInfo(subChart)) return {};
    return CPoint{PlaceToX(point.bar), scale_.ToY(point.price)};
}

std::optional<ChartPoint> CEffectCompareWnd::FindAnchorBar(int subChart, const ChartToolRef& anchor) const
{
    // The search needs the dates in rising order. A day that is not on the axis goes to the next
    // one: with 20240105 and 20240108, an anchor of 20240106 finds place 1. An anchor later than
    // the last day gets a place equal to the count, which AnchorOfBar refuses.
    const std::vector<int>& dates = GetComparison().GetReturns().GetDates();
    const auto found = std::ranges::lower_bound(dates, anchor.date);
    std::optional<ChartPoint> point = AnchorOfBar(subChart, static_cast<int>(found - dates.begin()));
    // The tool keeps the price it was anchored at, not that of a line.
    if (point) point->price = anchor.price;
    return point;
}

void CEffectCompareWnd::InitToolFont(CModeFontSet& fonts) const
{
    const CEffectModeData& settings = pane_.GetSettings();
    // The same step of -1 that GetFont passes to the pane, so the tool's texts match the title and
    // the scales.
    fonts.SetFontSize(GetFontSizeStep(settings.fontSize, -1));
    fonts.SetFontFaces(settings.textFont, settings.digitFont);
}

void CEffectCompareWnd::InspectNewest()
{
    // Without days this is -1, which AnchorOfBar refuses, so nothing is reported.
    const int newest = GetComparison().GetReturns().GetCount() - 1;
    const std::optional<ChartPoint> point = AnchorOfBar(0, newest);
    if (!point || !IsInspecting()) return;
    NotifyToolValue({.date = point->date, .price = point->price, .bar = newest});
    // While this holds, OnReturnsChanged calls here again on each change, and the inspector moves
    // along with new days.
    SetAtLatest(true);
}

// --- Texts

CString CEffectCompareWnd::FormatChartPoint(int, const ChartPoint& point) const
{
    // The summary speaks of the pane's own symbol alone, at place 0, whatever line the point was
    // taken from.
    const CTAObj& own = GetComparison().GetSymbol(0);
    // A place on the shared axis is not an index into a symbol's own bars, so FindBar translates
    // it. Where it finds none, the four prices are written as 0.
    const std::optional<int> bar = GetComparison().GetReturns().FindBar(0, point.bar);
    // Takes the getter as a pointer to a member, so one lambda serves open, high, low and close.
    const auto price = [&](int (CKBar::*get)() const) {
        return bar ? own.GetUnits().ToPrice((own.GetBars()[*bar].*get)()) : 0.0;
    };
    const double value = GetComparison().GetReturns().GetReturn(0, point.bar);
    return Format(text::ReturnSummary,
                  own.GetKey().GetName(),
                  WriteDate(point.date, GetComparison().GetFrequency()),
                  price(&CKBar::GetOpen),
                  price(&CKBar::GetHigh),
                  price(&CKBar::GetLow),
                  price(&CKBar::GetClose),
                  value == kNoReal ? 0.0 : value);
}

// The date, and of each symbol its name, close, change and return.
std::vector<InspectRow> CEffectCompareWnd::GetToolExtent(int, const ChartPoint& point) const
{
    const CComparison& comparison = GetComparison();
    const CReturns& returns = comparison.GetReturns();
    const CColorSet& colors = GetOwnerColorSet(*this);
    std::vector<InspectRow> rows = {
        {text::BarClock, WriteDate(point.date, comparison.GetFrequency()), colors.GetColor(color::Text)}};
    for (int place = 0; place < CComparison::kSymbols; ++place) {
        // A free place gives no rows, but the later symbols keep their colors, since those go by
        // place.
        if (comparison.GetSymbolID(place).empty()) continue;
        const CTAObj& symbol = comparison.GetSymbol(place);
        const COLORREF ink = colors.GetColor(GetLineColor(place));
        const std::optional<int> bar = returns.FindBar(place, point.bar);
        const CString missing = text::NotAvailable;
        CString close = missing, change = missing, total = missing;
        if (bar) {
            // The change asks for more than the close does: a bar before this one, and a value of
            // this symbol at the very place. Otherwise it stays marked as not available while the
            // close is still shown.
            const KBars bars = symbol.GetBars();
            close = symbol.GetKey().GetPriceString(bars[*bar].GetClose());
            if (*bar > 0 && returns.HasBar(place, point.bar))
                change = symbol.GetKey().GetPriceChangeRatioString(
                    bars[*bar].GetClose(), bars[*bar - 1].GetClose(), SignForm::Both);
            const double value = returns.GetReturn(place, point.bar);
            if (value != kNoReal) total = Format("%.2f%%", value);
        }
        rows.insert(rows.end(),
                    {{text::InspectName, ConvertSymbolID(comparison.GetSymbolID(place)), ink},
                     {text::BarClose, close, ink},
                     {text::DayReturn, change, ink},
                     {text::RangeReturn, total, ink}});
    }
    return rows;
}
