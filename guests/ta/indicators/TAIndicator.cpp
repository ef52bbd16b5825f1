/*
 * Turns a catalog entry and the customer's setting into named, colored lines and calculates their
 * values for the bars. The constructor settles scale, decimals, parameters and lines once;
 * Calculate then fills results_ in the whole units of the bars, and GetValue applies the scale
 * only on reading. When SetAccumulationStart returns true, the caller has to run Calculate again.
 */
#include "ta/indicators/TAIndicator.h"

#include "draw/Formats.h"
#include "formulas/Average.h"
#include "resources/colors/Schemes.h"

namespace
{
constexpr int kSubChartColors = 3;
constexpr int kRoomForADay = 1500; // bars, so that no trade has to move all results

// Results come from whole-number prices, so each price in a unit brings its power of ten. With 2
// decimals and a volume of 1000, a price is scaled by 0.01, a squared one by 0.0001 and price
// times volume by 10.
double GetScale(IndicatorUnit unit, const BarUnits& units)
{
    switch (unit) {
    case IndicatorUnit::Price: return units.ToPrice(1);
    case IndicatorUnit::Volume: return units.volume;
    case IndicatorUnit::PriceTimesVolume: return units.ToPrice(units.volume);
    case IndicatorUnit::VolumePerPrice: return units.volume / units.ToPrice(1);
    case IndicatorUnit::SquarePrice: return units.ToPrice(1) * units.ToPrice(1);
    default: return 1;
    }
}
} // namespace

CString FormatRounded(double value, int decimals)
{
    // 1.005 is stored slightly below the half and would give 1.00 with two decimals; raised by
    // this factor it gives 1.01. A factor also works away from zero for negative values.
    constexpr double kHair = 1e-12;
    return Format(Format("%%.%df", decimals), value * (1 + kHair));
}

CString FormatIndicatorValue(double value, int decimals)
{
    constexpr double kLong = 100'000;
    if (value == kNoReal) return kNoText;
    if (std::abs(value) >= kLong) return (value < 0 ? "-" : "") + FormatValueWithUnit(std::abs(value));
    // Without this, -0.004 with two decimals would read "-0.00": 0.4 is below 0.5, so a plain zero
    // is written.
    const bool readsAsZero = std::abs(value) * std::pow(10.0, decimals) < 0.5;
    return FormatRounded(readsAsZero ? 0.0 : value, decimals);
}

CTAIndicator::CTAIndicator(const IndicatorSetting& setting, BarUnits units)
    : entry_(CIndicatorCatalog::Find(setting.id)), setting_(setting), scale_(GetScale(entry_->unit, units)),
      decimals_(entry_->decimals)
{
    if (entry_->unit == IndicatorUnit::Price) decimals_ = std::max(decimals_, units.decimals);
    if (entry_->unit == IndicatorUnit::Volume || entry_->unit == IndicatorUnit::PriceTimesVolume) decimals_ = 0;

    std::ranges::copy(setting.params, params_.begin());
    const bool turnsByDifference = setting.id == indicator::Zigzag && setting.params[1] == 1;
    // Here the parameter is a price difference, so it becomes whole units: 5 with 2 decimals is
    // 500. The cap keeps the cast within an int. setting_ keeps the customer's number for the
    // names.
    if (turnsByDifference) params_[0] = static_cast<int>(std::min(std::round(params_[0] / units.ToPrice(1)), 2e9));

    if (setting.id == indicator::Channel || setting.id == indicator::Bands) {
        AddBands(entry_->lines.front());
        return;
    }
    // The slot is the place in the entry, so a line that is switched off leaves a gap and the
    // others still find their results.
    for (int slot = 0; slot < std::ssize(entry_->lines); ++slot)
        AddLine(entry_->lines[slot], slot);
}

void CTAIndicator::AddLine(const IndicatorLine& line, int slot)
{
    if (line.shownBy >= 0 && !setting_.lines[line.shownBy]) return;
    if (line.days >= 0 && setting_.params[line.days] == 0) return;

    CString name = line.name ? CString(line.name) : CString(line.text.value ? line.text : entry_->name);
    for (int place = 0; place < std::ssize(setting_.params); ++place)
        name = Replace(name, Format("{%d}", place), Format("%d", setting_.params[place]));
    if (entry_->range == CalcMA) name = std::array{"MA", "EMA", "WMA"}[setting_.params[1]];
    if (line.days >= 0) name += Format("%d", setting_.params[line.days]);
    const color::Slot byPlace = (slot < kSubChartColors ? color::FirstIndicatorLine : color::FirstAverage) + slot;
    lines_.push_back({std::move(name), slot, line.style, line.color ? line.color : byPlace});
}

// From the uppermost to the lowest. The two at one distance have one color.
void CTAIndicator::AddBands(const IndicatorLine& middle)
{
    const int bands = setting_.params[3];
    for (int slot = 0; slot <= 2 * bands; ++slot) {
        const int distance = bands - slot;
        const CString name = distance == 0 ? Format("%s%d", middle.name, setting_.params[0])
                                           : Format(distance > 0 ? "UB%d" : "LB%d", std::abs(distance));
        lines_.push_back({name, slot, LineStyle::Line, middle.color + std::abs(distance)});
    }
}

bool CTAIndicator::SetAccumulationStart(int bar)
{
    // exchange stores the new bar and returns the old one, so setting the same bar twice asks for
    // no calculation.
    return entry_->accumulates && std::exchange(params_[kAccumulationStart], bar) != bar;
}

void CTAIndicator::Calculate(KBars places, int dataCount, int from)
{
    if (!entry_->range || dataCount == 0) return results_.Clear();
    const int count = std::min(static_cast<int>(places.size()), dataCount + entry_->ahead);
    const KBars bars = places.first(count);
    // Nothing beyond the results at hand can be kept; with none, this is 0 and everything is
    // calculated.
    from = std::min({from, GetCount(), count});
    params_[kDataCount] = dataCount;
    if (from == 0) results_.Reserve(count + kRoomForADay);
    results_.Resize(count);

    results_.Forget(from);
    // A range function may decline to go on from the middle by returning false. Then all results
    // are forgotten and every bar is calculated, by the whole function if the entry has one.
    if (from > 0 && entry_->range(bars, results_, params_, count, from, count)) return;
    if (from > 0) results_.Forget(0);
    if (entry_->whole) entry_->whole(bars, results_, params_);
    else entry_->range(bars, results_, params_, count, 0, count);
}

double CTAIndicator::GetLineValue(const Line& line, int bar) const
{
    if (line.style != LineStyle::Boxes) return GetValue(line.slot, bar);
    return GetValue(setting_.id == indicator::NewPriceLine ? 4 : 1, bar);
}

CString CTAIndicator::FormatValue(double value) const
{
    if (entry_->unit != IndicatorUnit::Price || value == kNoReal) return FormatIndicatorValue(value, decimals_);
    return FormatRounded(value, decimals_);
}
