/*
 * Works out the lowest and the highest price on the axis of an intraday chart. CalcPriceRange asks
 * GetPriceScaleMode for the mode and then takes the limits of the day, a fixed band around the
 * reference price, or a range fitted to the shown prices. That last way keeps a strict order:
 * choose a band, part equal bounds, pad, raise the low, round, and cut to the limits.
 */
#include "tick/intraday/PriceRange.h"

#include "tick/intraday/TickSource.h"
#include "tick/pane/TickModeData.h"

namespace
{
constexpr double kSlack = 0.0001; // what decimal fractions lose
constexpr double kPadding = 0.005;
constexpr double kBandSteps[] = {2, 5, 7, 10, 15, 25, 50, 100, 200, 300, 500};
constexpr double kSymmetricSteps[] = {0.5, 2,   3,    4,    5,    7,    10,   15,   25,   50,   100,  200,
                                      300, 500, 1000, 1150, 1300, 1500, 1650, 1800, 2000, 2300, 2500, 3000};

std::optional<PriceRange> GetLimits(const CTickSource& source)
{
    const PriceRange limits{source.GetField(field::LimitDown), source.GetField(field::LimitUp)};
    const bool areValid = source.IsPrice(limits.low) && source.IsPrice(limits.high) && limits.low < limits.high;
    return areValid ? std::optional(limits) : std::nullopt;
}

int GetReach(PriceRange range, int reference) { return std::max(range.high - reference, reference - range.low); }

// The first step whose band holds more than this.
std::optional<double> FindBand(std::span<const double> steps, int reference, int reach)
{
    // The steps ascend, so the first hit is the narrowest. With a reference of 10000 and a reach
    // of 250, 2 percent ends at 10200 and fails, while 5 percent ends at 10500 and is taken. A
    // reference of 0 finds none, since each of its bands ends at 0.
    const auto holds = [=](double percent) { return reference + reach < ToPrice(reference * (1 + percent / 100)); };
    const auto step = std::ranges::find_if(steps, holds);
    return step == steps.end() ? std::nullopt : std::optional(*step);
}

PriceRange CalcPercentBandRange(const CStockAttr& symbol, int reference, PriceRange range)
{
    // One more spread keeps the outermost price off the edge. The steps of this table are whole,
    // so the cast below loses nothing; a step of 0.5 would become an empty band.
    const auto percent = FindBand(kBandSteps, reference, GetReach(range, reference) + symbol.FindSpread(range.high));
    return percent ? CalcPercentRange(reference, static_cast<int>(*percent)) : range;
}

PriceRange CalcSymmetricRange(const CStockAttr& symbol, int reference, PriceRange range)
{
    const int step = symbol.FindSpread(reference);
    const auto percent = FindBand(kSymmetricSteps, reference, GetReach(range, reference) + step);
    if (!percent) return range;
    // Rounded up to whole price steps, and at least one. Reference 1000, step 5 and prices from
    // 980 to 1030 give a reach of 35 and so 4 percent, a half of 40 and a range from 960 to 1040.
    const int half = std::max((ToPrice(reference * *percent / 100) + step - 1) / step, 1) * step;
    const int high = symbol.CheckUpperPrice(ToPrice(double(reference) + half));
    // Mirrored from the high after its check, so that the reference price stays exactly in the
    // middle.
    return {2 * reference - high, high};
}

PriceRange RoundType17Range(const CStockAttr& symbol, PriceRange range)
{
    if (symbol.GetSymbolType() != kTypeForex) return range;
    const int ten = 10 * symbol.FindSpread(range.high);
    // Each bound goes to the next multiple beyond it, even from a multiple; 101 to 104 with a ten
    // of 10 becomes 100 to 110. That is less than two tens, so half a ten on either side makes it
    // 95 to 115.
    range = {std::max((range.low - 1) / ten * ten, 0), (range.high / ten + 1) * ten};
    if (range.high - range.low < 2 * ten) range = {std::max(range.low - ten / 2, 0), range.high + ten / 2};
    return range;
}

PriceRange WidenEqualBounds(const CStockAttr& symbol, PriceRange range)
{
    if (range.high == range.low) {
        range.high += symbol.FindSpread(range.high);
        range.low -= symbol.FindSpread(range.high);
    }
    return RoundType17Range(symbol, range);
}

PriceRange PadPriceRange(const CStockAttr& symbol, PriceRange range)
{
    // The absolute value moves a negative bound outwards too: before the check, a low of -2000
    // becomes -2010, where the plain product would lift it to -1990.
    return {symbol.CheckLowerPrice(ToPrice(range.low - std::abs(range.low) * kPadding)),
            symbol.CheckUpperPrice(ToPrice(range.high + std::abs(range.high) * kPadding))};
}

PriceRange RoundRangeToStep(const CStockAttr& symbol, PriceRange range)
{
    if (!IsSymbolTypeGroup1(symbol)) return range;
    const int step = GetFourDigitStep(range.low);
    return {range.low / step * step, (range.high + step - 1) / step * step};
}

PriceRange RaiseToLeastPrice(const CTickSource& source, PriceRange range)
{
    if (!source.IsPrice(0)) range.low = std::max(range.low, source.GetKey().FindSpread(0));
    return range;
}

// The valid prices that lie just inside the band.
PriceRange CalcFixedRange(const CTickSource& source, int reference, int percent)
{
    const CStockAttr& symbol = source.GetKey();
    const PriceRange band = CalcPercentRange(reference, percent);
    const PriceRange range{symbol.CheckUpperPrice(band.low), symbol.CheckLowerPrice(band.high)};
    return RoundType17Range(symbol, RaiseToLeastPrice(source, range));
}

PriceRange CalcDataPriceRange(const CTickSource& source, ScaleMode mode, int reference, PriceRange shown)
{
    const CStockAttr& symbol = source.GetKey();
    PriceRange range = shown;
    if (mode == ScaleMode::PercentBand) range = CalcPercentBandRange(symbol, reference, range);
    if (mode == ScaleMode::Symmetric) range = CalcSymmetricRange(symbol, reference, range);
    if (mode == ScaleMode::Data || range.low == range.high) range = WidenEqualBounds(symbol, range);

    // Rounding follows the padding, which would otherwise undo it, and the limits come last, since
    // both may carry a bound past them. With the reference price outside the limits there is no
    // cut, as it could take that price off the axis.
    range = RoundRangeToStep(symbol, RaiseToLeastPrice(source, PadPriceRange(symbol, range)));
    if (const auto limits = GetLimits(source); limits && limits->Contains(reference))
        range = {std::max(range.low, limits->low), std::min(range.high, limits->high)};
    return range;
}
} // namespace

ScaleMode GetPriceScaleMode(const CTickSource& source, const TickChartOptions& options)
{
    const bool hasLimits = GetLimits(source).has_value();
    switch (options.yScale) {
    case TickChartOptions::Limits: return hasLimits ? ScaleMode::Limits : ScaleMode::Symmetric;
    case TickChartOptions::Automatic: return ScaleMode::Data;
    case TickChartOptions::Fixed: // a spread around nothing has no percentages
        return options.percent > 0 && source.GetRefPrice() > 0 ? ScaleMode::Percent : ScaleMode::Data;
    case TickChartOptions::Symmetric: return ScaleMode::Symmetric;
    }
    switch (source.GetKey().GetSymbolType()) {
    case kTypeStock: return hasLimits ? ScaleMode::Limits : ScaleMode::Data;
    case kTypeMarketIndex:
    case kTypeSectorIndex:
    case kTypeSubIndex: return ScaleMode::PercentBand;
    case kTypeEmergingStock:
    case kTypeIndex:
    case kTypeOtherStock:
    case kTypeBondIndex:
    case kTypeBond: return ScaleMode::Symmetric;
    default: return ScaleMode::Data;
    }
}

std::optional<PriceRange> CalcPriceRange(const CTickSource& source, const TickChartOptions& options, PriceRange shown)
{
    const int reference = source.GetRefPrice();
    if (reference == kNoInt) return std::nullopt;
    switch (const ScaleMode mode = GetPriceScaleMode(source, options)) {
    case ScaleMode::Limits: return GetLimits(source);
    case ScaleMode::Percent: return CalcFixedRange(source, reference, options.percent);
    default: return CalcDataPriceRange(source, mode, reference, {ToPrice(shown.low), ToPrice(shown.high)});
    }
}

PriceRange CalcPercentRange(int reference, int percent)
{
    // Without the slack, 15 percent above 100 comes out just below 115 and would be cut to 114.
    return {ToPrice((1 - percent / 100.0) * reference + kSlack), ToPrice((1 + percent / 100.0) * reference + kSlack)};
}

bool IsSymbolTypeGroup1(const CStockAttr& symbol)
{
    const int type = symbol.GetSymbolType();
    return type == kTypeMarketIndex || type == kTypeSectorIndex || type == kTypeSubIndex || type == kTypeIndex;
}

int GetFourDigitStep(int price)
{
    int step = 1;
    while (price / step >= 10'000)
        step *= 10;
    return step;
}

int ToPrice(double value)
{
    constexpr double kMost = 1e9;
    // NaN has no defined conversion to int, hence the 0.
    return std::isnan(value) ? 0 : static_cast<int>(std::clamp(value, -kMost, kMost));
}
