// What tools and inspectors ask of a plot.
#include "ta/analysis/TAPlot.h"

#include "core/Time.h"
#include "draw/ColorSet.h"
#include "resources/texts/Kchart.h"

namespace
{
// The reverse of ToSubChart: 0 becomes -1 for the main chart, 1 becomes sub-chart 0.
int ToChart(int subChart) { return subChart - 1; }

// That a bar of this period stands for.
int GetMostDays(int frequency)
{
    if (CFrequencyUtility::IsWAdjustW(frequency)) return 7;
    if (CFrequencyUtility::IsMAdjustM(frequency)) return 31;
    return frequency == kQuarter ? 92 : frequency == kHalfYear ? 184 : frequency == kYear ? 366 : 1;
}

InspectRow::Mark GetMark(double value, double before)
{
    if (value == kNoReal || before == kNoReal) return InspectRow::Mark::None;
    return value > before ? InspectRow::Mark::Up : value < before ? InspectRow::Mark::Down : InspectRow::Mark::Level;
}
} // namespace

CString CTAPlot::GetIndicatorName(const IndicatorSetting& setting)
{
    // Drawings are found again by this text, so a change to its form or order would part them from
    // their charts. Id 3 with 5, 10 and 20 gives "3,5,10,20".
    return Format("%d,%d,%d,%d", setting.id, setting.params[0], setting.params[1], setting.params[2]);
}

CString CTAPlot::GetSubChartName(int subChart) const
{
    const CTAIndicator* const indicator = analysis_.GetSubChart(ToChart(subChart));
    if (!indicator) return subChart == 0 ? "2" : "";
    // The number at the end keeps the same indicator in two sub-charts apart, as in "3,5,10,20,1".
    return Format("%s,%d", GetIndicatorName(indicator->GetSetting()), subChart);
}

// A chart that still loads shows nothing on which a tool could work.
std::optional<SubChartInfo> CTAPlot::GetSubChartInfo(int subChart) const
{
    const Area* const area = FindArea(ToChart(subChart));
    // GetToolPoint and ToolValueToPos ask this first, and therefore use FindArea's result without
    // a check of their own.
    if (!area || area->scale.IsEmpty() || analysis_.IsLoading()) return {};
    return {{.chart = area->frame, .plot = area->body, .frequency = analysis_.GetFrequency()}};
}

std::optional<ChartPoint> CTAPlot::GetToolPoint(int subChart, int bar) const
{
    if (bar < 0 || bar >= analysis_.GetBarCount() || !GetSubChartInfo(subChart)) return {};
    const CKBar& own = analysis_.GetBars()[bar];
    double value = own.GetClose();
    if (const CTAIndicator* const indicator = analysis_.GetSubChart(ToChart(subChart))) {
        // The first line stands for the whole indicator, so it must have at least one. Where that
        // line has no value, the point lies at the low of the scale.
        value = indicator->GetLineValue(indicator->GetLines().front(), bar);
        if (value == kNoReal) value = FindArea(ToChart(subChart))->scale.low;
    }
    // The bar is counted from the first one in view: with first_ at 200, bar 205 becomes 5.
    // ToolValueToPos adds first_ again, so a point holds only until the view moves.
    return {{.bar = bar - first_,
             .price = value,
             .date = own.GetDate(),
             .barField = own.GetTime(),
             .time = own.GetTime(),
             .open = own.GetOpen(),
             .high = own.GetHigh(),
             .low = own.GetLow(),
             .close = own.GetClose()}};
}

std::optional<ChartPoint> CTAPlot::GetToolBarAt(int subChart, CPoint at) const
{
    std::optional<ChartPoint> point = GetToolPoint(subChart, XToSlot(at.x));
    // The price becomes that of the pointer's height, not the bar's close. The main scale has
    // prices as read, the tools whole numbers: if one unit is 0.01, 12.34 becomes 1234.
    // ToolValueToPos turns this back.
    if (point)
        point->price =
            FindArea(ToChart(subChart))->ToValue(at.y) / (subChart == 0 ? analysis_.GetUnits().ToPrice(1) : 1);
    return point;
}

std::optional<CPoint> CTAPlot::ToolValueToPos(int subChart, const ChartPoint& point) const
{
    if (!GetSubChartInfo(subChart)) return {};
    const double value = subChart == 0 ? analysis_.GetUnits().ToPrice(point.price) : point.price;
    return CPoint{SlotToX(first_ + point.bar), FindArea(ToChart(subChart))->ToY(value)};
}

// No history is endless, and that of minutes lasts some weeks: what was drawn before it has no bar any more.
std::optional<ChartPoint> CTAPlot::FindToolBar(int subChart, int date, int time) const
{
    const int bar = analysis_.FindBarByDate(date, time);
    const std::optional<ChartPoint> point = GetToolPoint(subChart, bar);
    // Bar 0 counts only for dates its period can cover. If the first weekly bar is of the 15th,
    // the 9th still belongs to it, while the 8th and earlier give none.
    const bool isBeforeAll = point && bar == 0 && date <= AddDays(point->date, -GetMostDays(analysis_.GetFrequency()));
    return isBeforeAll ? std::nullopt : point;
}

CString CTAPlot::FormatToolValue(int subChart, double value) const
{
    const CTAIndicator* const indicator = analysis_.GetSubChart(ToChart(subChart));
    return indicator ? indicator->FormatValue(value) : analysis_.FormatPrice(analysis_.GetUnits().ToPrice(value));
}

CString CTAPlot::GetInspectText(int bar) const
{
    if (bar < 0 || bar >= analysis_.GetBarCount()) return {};
    const CKBar& own = analysis_.GetBars()[bar];
    const auto write = [this](int price) { return FormatToolValue(0, price); };
    // The values must stand in the order in which BarSummary expects them.
    return Format(text::BarSummary,
                  analysis_.GetKey().GetName(),
                  analysis_.FormatDate(own),
                  write(own.GetOpen()),
                  write(own.GetHigh()),
                  write(own.GetLow()),
                  write(own.GetClose()));
}

std::vector<InspectRow> CTAPlot::GetToolExtent(int bar, const CColorSet& colors) const
{
    if (bar < 0 || bar >= analysis_.GetBarCount()) return {};
    const CKBar& own = analysis_.GetBars()[bar];
    const COLORREF plain = colors.GetColor(color::Text);
    const int date = own.GetDate();
    // Dates are whole numbers with the year first: 20300405 reads 2030/04/05.
    std::vector<InspectRow> rows = {
        {text::BarDate, Format("%d/%02d/%02d", date / 10000, date / 100 % 100, date % 100), plain}};
    // Times hold hours, minutes and seconds, and the seconds are dropped: 93500 reads 09:35.
    if (analysis_.HasTimes())
        rows.push_back({text::BarClock, Format("%02d:%02d", own.GetTime() / 10000, own.GetTime() / 100 % 100), plain});
    rows.push_back({text::BarSymbol, analysis_.GetKey().GetName(), plain});

    const std::optional<int> before = GetPriceBefore(analysis_, analysis_.GetBars(), bar);
    // Without a price before, each price is compared with itself and gets the color of no change;
    // the row of the change is then left out.
    const auto colorOf = [&](int price) { return colors.GetColor(GetChangeColor(price, before.value_or(price))); };
    for (const auto& [name, price] : {std::pair(text::BarOpen, own.GetOpen()),
                                      std::pair(text::BarHigh, own.GetHigh()),
                                      std::pair(text::BarLow, own.GetLow()),
                                      std::pair(text::BarClose, own.GetClose())})
        rows.push_back({name, FormatToolValue(0, price), colorOf(price)});
    if (before) {
        const CString ratio = analysis_.GetKey().GetPriceChangeRatioString(own.GetClose(), *before, SignForm::Both);
        rows.push_back({text::BarChange, ratio, colorOf(own.GetClose())});
    }

    // The rows follow the charts from top to bottom. As in the titles, lines of style Legs have no
    // value to tell.
    for (const Area& area : areas_) {
        for (const CTAIndicator* const indicator : GetIndicators(area)) {
            for (const CTAIndicator::Line& line : indicator->GetLines()) {
                if (line.style == LineStyle::Legs) continue;
                const double value = indicator->GetLineValue(line, bar);
                rows.push_back({line.name,
                                indicator->FormatValue(value),
                                colors.GetColor(line.color),
                                GetMark(value, indicator->GetLineValue(line, bar - 1))});
            }
        }
    }
    return rows;
}
