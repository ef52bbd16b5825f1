/*
 * Maps values to rows and picks the values that get a label, for prices, volumes and indicators.
 * All of them rest on PlotScale, a linear mapping that runs upwards from the last row; prices join
 * two of these at the reference, and volumes may feed it logarithms. Price and volume labels are
 * chosen with the finished scale, because a label is dropped when its row is too close to a
 * neighbour's.
 */
#include "tick/intraday/AxisValues.h"

#include "kyStock/StockAttr.h"
#include "kyStock/Texts.h"
#include "tick/intraday/Indicators.h"

namespace
{
constexpr int kMostInHalf = 3;
constexpr int kMostRateLabels = 8;

// The multiple of the unit that gives a label to each row, but no more than so many.
int CalcLabelStep(int span, int unit, int rows, int most)
{
    // Whole units are shared out among the rows, rounded up. With span 100, unit 5 and 10 rows, 20
    // units give 2 a row, so the step is 10.
    const auto divideUp = [](int a, int b) { return (a + b - 1) / b; };
    int step = std::max(divideUp(span / unit, rows), 1) * unit;
    while (span / step > most) {
        const int excess = span / step / most;
        // Each pass adds at least one unit or triples the step, so the loop ends. In the example
        // with most = 3, 100 / 10 = 10 labels are 3 times too many, and the step becomes 30.
        step = excess >= 3 ? step * excess : std::max(step + unit, span / (most + 1) / unit * unit);
    }
    return step;
}

// From the middle outwards.
void AddHalfLabels(std::vector<int>& labels, const CStockAttr& symbol, const CPriceScale& scale, int middle, int end,
                   int rowHeight)
{
    const int span = std::abs(end - middle), endY = scale.PriceToY(end);
    if (span == 0) return;
    const bool isUp = end > middle, isIndex = IsSymbolTypeGroup1(symbol);
    int lastY = scale.PriceToY(middle);
    const auto isApart = [rowHeight](int a, int b) { return std::abs(a - b) > rowHeight + 1; };

    // A stock takes the spread at the higher end of this half, so one unit serves the whole half.
    const int unit = isIndex ? GetFourDigitStep(middle) : symbol.FindSpread(std::max(middle, end));
    const int step = CalcLabelStep(span, unit, CountLabelRows(std::abs(endY - lastY) + 1, rowHeight), kMostInHalf);
    for (int reach = step; reach < span; reach += step) {
        // The row is computed from the price that the symbol hands back, since that is the one the
        // label shows.
        const int price = isUp ? symbol.CheckUpperPrice(middle + reach) : symbol.CheckLowerPrice(middle - reach);
        const int y = scale.PriceToY(price);
        // A step too near the end gives way to it. The end itself is therefore left out only if no
        // step was added and it lies too close to the middle.
        if (!isApart(y, lastY) || !isApart(y, endY)) continue;
        labels.push_back(price);
        lastY = y;
    }
    if (isApart(endY, lastY)) labels.push_back(end);
}

// Exchange rates count from the bottom, in tens of their last digit.
std::vector<int> CalcRateLabels(const CStockAttr& symbol, const CPriceScale& scale, PriceRange range, int rowHeight)
{
    const int unit = 10 * ToPrice(std::pow(10, std::clamp(symbol.GetDecimalPt() - 4, 0, 5)));
    const int rows = CountLabelRows(scale.PriceToY(range.low) - scale.PriceToY(range.high) + 1, rowHeight);
    const int step = CalcLabelStep(range.high - range.low, unit, rows, kMostRateLabels);
    std::vector<int> labels;
    // Starts at the first multiple of ten in the range: 1203 gives 1210. The 64-bit counter keeps
    // the last addition from overflowing near the largest int.
    for (std::int64_t price = (range.low + 9) / 10 * 10; price <= range.high; price += step) {
        const int label = static_cast<int>(price);
        if (labels.empty() || scale.PriceToY(labels.back()) - scale.PriceToY(label) > rowHeight + 1)
            labels.push_back(label);
    }
    return labels;
}

double GetVolumeStep(int maxVolume)
{
    double reach = std::floor(maxVolume * 1.2), power = 1;
    // Tiny volumes are raised a little, and 0 counts as 6, so that even an empty chart gets a step
    // above 0.
    if (reach < 5) reach = reach == 0 ? 6 : reach + 1;
    for (; reach >= 100; power *= 10)
        reach = std::floor(reach / 10);
    constexpr double kSteps[] = {1, 2, 3, 5, 10, 15, 20, 25};
    // Below 100 a quarter is at most 24, so a larger step is always found. For 1234 the reach goes
    // 1480, 148, 14; a quarter is 3, the next step 5, and the power 100 makes it 500.
    return *std::ranges::upper_bound(kSteps, std::floor(reach / 4)) * power;
}

double GetIndicatorStep(double span)
{
    constexpr std::pair<double, double> kBelow[] = {{20, 1},
                                                    {50, 5},
                                                    {100, 10},
                                                    {1000, 40},
                                                    {2e4, 100},
                                                    {4e4, 200},
                                                    {8e4, 400},
                                                    {1e5, 800},
                                                    {4e5, 1000},
                                                    {1e6, 2000},
                                                    {2e6, 1e5}};
    // The limits are exclusive and apply to the span enlarged by a nineteenth: a span of 95 counts
    // as 100 and thus gets 40, not 10.
    const auto step = std::ranges::upper_bound(kBelow, span * 20 / 19, {}, &std::pair<double, double>::first);
    return step == std::end(kBelow) ? 2e5 : step->second;
}

std::pair<double, double> RoundIndicatorRange(double lowest, double highest, int count, const Indicator& indicator)
{
    const double span = highest - lowest, unit = GetIndicatorStep(span) * count;
    // Adds a whole unit beyond the rounded reach, so the extreme value keeps clear of the edge.
    const auto cover = [unit](double reach) { return (std::ceil(std::trunc(reach) / unit) + 1) * unit; };
    if (lowest < 0) {
        // With negative values the top is fixed first and the bottom follows from it. For -30 to
        // 50 and count 4 the unit is 40, the top 80, the covered reach 160 and the bottom -80.
        const double high = (std::trunc(highest / unit) + 1) * unit;
        return {high - cover(high - lowest), high};
    }
    const double low = std::floor(lowest / unit) * unit;
    double reach = cover(highest - low);
    const bool isRound = std::fmod(std::trunc(reach / count), unit) == 0;
    if (indicator.unit != Indicator::Unit::Issues && !isRound && reach < span * 20 / 19 * 5 / 3)
        reach = (std::trunc(reach / count / unit) + 1) * unit * count;
    return {low, low + reach};
}

IndicatorScale CalcTradeSizeScale(const CRect& plot, double lowest, double highest, int count)
{
    // A flat line has no span, so the step supplies the margin.
    const double margin = std::max((highest - lowest) / 3, GetIndicatorStep(highest - lowest));
    const double high = std::ceil(highest + margin), low = std::max(std::floor(lowest - margin), 0.0);
    const auto roundDown = [](double value, double unit) { return value - std::fmod(value, unit); };
    const double least = std::floor((high - low) / count);
    const bool isFine = least < 3;
    IndicatorScale scale{{.low = roundDown(low, isFine ? 2 : 10),
                          .high = isFine ? roundDown(high, 2) + 2 : roundDown(high, 5) + 5,
                          .top = plot.top,
                          .bottom = plot.bottom}};
    // From 10 to 40 with count 4 the margin is 10, which gives 0 to 50; least is 12, so the labels
    // are 0, 15, 30 and 45, and the top is 55.
    for (int label = 0; label < count; ++label)
        scale.labels.push_back(scale.rows.low + label * (isFine ? 2 : roundDown(least, 5) + 5));
    return scale;
}
} // namespace

int PlotScale::ToY(double value) const
{
    const int last = bottom - 1;
    // Without a span or a second row the division below would be by zero or meaningless.
    if (!(high > low) || last <= top) return top;
    return last - static_cast<int>((last - top) * (std::clamp(value, low, high) - low) / (high - low));
}

double PlotScale::ToValue(int y) const
{
    const int last = bottom - 1;
    return last <= top ? low : low + (last - std::clamp(y, top, last)) * (high - low) / (last - top);
}

// --- Prices

CPriceScale::CPriceScale(const CRect& plot, PriceRange range, int reference, Shape shape)
    : range_(range), reference_(reference)
{
    constexpr double kMostRatio = 5;
    const int margin = plot.Height() > 4 * shape.margin ? shape.margin : 0;
    const int top = plot.top + margin, bottom = plot.bottom - margin;
    // The range and the reference are already set by the initializers, which IsSingleScale needs.
    // A single scale uses this half alone.
    upper_ = {double(range.low), double(range.high), top, bottom};
    if (IsSingleScale()) return;

    double above = double(range.high) - reference;
    const double below = double(reference) - range.low;
    // Limits only the share of rows, not the prices: the upper half still reaches up to
    // range.high.
    if (shape.keepsLowerHalf) above = std::min(above, kMostRatio * below);
    // The split row belongs to both halves, so the reference has the same row in each. With 90,
    // 100 and 130 on rows 0 to 100 it is row 75.
    const int split = top + static_cast<int>((bottom - top - 1) * above / (above + below));
    upper_ = {double(reference), double(range.high), top, split + 1};
    lower_ = {double(range.low), double(reference), split, bottom};
}

int CountLabelRows(int height, int rowHeight) { return std::max((height - rowHeight / 2 - 1) / (rowHeight + 1), 1); }

std::vector<int> CalcPriceLabels(const CStockAttr& symbol, const CPriceScale& scale, PriceRange range, int rowHeight)
{
    if (range.high <= range.low) return {range.high};
    if (symbol.GetSymbolType() == kTypeForex) return CalcRateLabels(symbol, scale, range, rowHeight);

    const int unit = IsSymbolTypeGroup1(symbol) ? GetFourDigitStep(scale.GetReference()) : 1;
    // An index reference is rounded to its label step: with a unit of 10, 17346 becomes 17350. If
    // it lies outside the range it moves to an end, and the half of that end adds nothing.
    const int middle = std::clamp((scale.GetReference() + unit / 2) / unit * unit, range.low, range.high);
    std::vector<int> labels = {middle};
    for (const int end : {range.high, range.low})
        AddHalfLabels(labels, symbol, scale, middle, end, rowHeight);
    return labels;
}

CString FormatPriceLabel(const CStockAttr& symbol, int price, int reference)
{
    if (!IsSymbolTypeGroup1(symbol)) return symbol.GetPriceString(price);
    // Digits that the label step leaves at zero are not shown: a step of 100 drops two decimals.
    // Rounding guards against an inexact logarithm.
    const int dropped = static_cast<int>(std::lround(std::log10(GetFourDigitStep(reference))));
    return FormatDecimal(price, symbol.GetDecimalPt(), std::max(symbol.GetDecimalPt() - dropped, 0));
}

CString FormatPriceText(const CStockAttr& symbol, int price)
{
    const CString usual = symbol.GetPriceString(price), exact = symbol.GetPriceString(price, PriceForm::AllDecimals);
    // Compares the numbers, not the texts, so trailing zeros alone do not force the long form.
    return ToDouble(usual) == ToDouble(exact) ? usual : exact;
}

// --- Volumes

int VolumeScale::VolumeToY(double volume) const
{
    // Volumes below 1 count as 1, whose logarithm is 0, so an empty bar ends on the bottom row.
    return rows.ToY(isLinear ? volume : std::log10(std::max(volume, 1.0)));
}

double VolumeScale::YToVolume(int y) const
{
    const double value = rows.ToValue(y);
    // The bottom row reads as 0 rather than as 1, the power of zero.
    return isLinear ? value : value == 0 ? 0 : std::pow(10, value);
}

VolumeScale CalcVolumeScale(const CRect& plot, int maxVolume, VolumeAxis axis)
{
    VolumeScale scale{.rows = {0, double(std::max(maxVolume, 1)), plot.top, plot.bottom}, .isLinear = axis.isLinear};
    // Labels must come in rising order, since each is compared only with the one before, below it.
    const auto addApart = [&](double volume) {
        if (scale.labels.empty() || scale.VolumeToY(scale.labels.back()) - scale.VolumeToY(volume) > axis.rowHeight)
            scale.labels.push_back(volume);
    };
    if (axis.isLinear) {
        // An overlaid axis gets just its bottom and its largest volume.
        double step = axis.isOverlaid ? scale.rows.high : GetVolumeStep(maxVolume);
        const int crowding = static_cast<int>(maxVolume / step) / CountLabelRows(plot.Height(), axis.rowHeight);
        if (crowding > 2) step *= crowding;
        while (std::floor(maxVolume / step) > kMostInHalf)
            step *= 2;
        for (double volume = 0; volume <= maxVolume; volume += step)
            addApart(volume);
        return scale;
    }

    const double exponent = std::log10(std::max(maxVolume, 10));
    const double room = plot.Height() - 1.0;
    double decades = axis.isOverlaid ? std::floor(exponent) + 1 : std::ceil(exponent);
    // Leaves about a text row free at the top: 4 decades on 100 rows with text 20 high become 5.
    // The condition also keeps the divisor positive.
    if (!axis.isOverlaid && room > 2 * axis.rowHeight) decades = std::round(decades * room / (room - axis.rowHeight));
    // Must precede the labels, whose rows depend on it. Five decades then have a stride of 2 and
    // labels at 1, 100 and 10000.
    scale.rows.high = decades;
    const double stride = axis.isOverlaid ? decades : std::floor((decades + 2) / 3);
    for (double decade = 0; decade <= decades; decade += stride)
        addApart(std::pow(10, decade));
    return scale;
}

// --- Indicators

IndicatorScale CalcIndicatorScale(const CRect& plot, double lowest, double highest, IndicatorAxis axis)
{
    // The result is used unchecked, so the id must be one that FindIndicator knows.
    const Indicator& indicator = *FindIndicator(axis.id);
    const int rows = plot.Height() / std::max(axis.rowHeight, 1), count = std::clamp(rows, 2, 5);
    if (IsFixedRangeIndicatorId(axis.id)) {
        IndicatorScale scale{{0, 100, plot.top, plot.bottom}};
        if (rows >= 5) scale.labels = {0, 25, 50, 75, 100};
        else if (rows >= 3) scale.labels = {0, 50, 100};
        else if (rows == 2) scale.labels = {50};
        return scale;
    }
    if (indicator.formula == Indicator::Formula::TradeSize) return CalcTradeSizeScale(plot, lowest, highest, count);

    const bool isPrice = indicator.value == Indicator::Value::InnerValue;
    const int rounded = std::min(count, 4);
    auto [low, high] = RoundIndicatorRange(lowest, highest, rounded, indicator);
    if (isPrice) {
        high = std::max(high, low + axis.priceStep * (rounded + 1.0));
    } else if (highest - lowest < count) {
        // Rounded labels would coincide in so small a span, so each gets at least 1: from 2.2 to
        // 4.1 with count 4 the axis runs from 2 to 6, with labels 2, 3, 4 and 5.
        low = std::floor(lowest);
        high = std::max(low + count, std::ceil(highest));
    }

    IndicatorScale scale{{low, high, plot.top, plot.bottom}};
    // The top of the axis gets no label.
    for (int label = 0; label < count; ++label)
        scale.labels.push_back(std::round(low + (high - low) * label / count));
    return scale;
}
