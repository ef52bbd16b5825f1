/*
 * Works out the geometry of the chart: the layout, the trades shown, and the scales and labels for
 * prices, volumes and the indicator. CalcChartScales lays out once, derives the scales from that,
 * measures their labels and lays out again with the width found. The helpers on the way take the
 * unfinished plan or its slots as an argument, while TradeToX reads the finished plan_. The
 * remaining methods write prices as text and bring related symbols onto this one's price scale.
 */
#include "tick/intraday/TickChartWnd.h"

#include "tick/pane/TickModeData.h"

namespace
{
constexpr int kLeadIn = 10; // pixels before the day's first moment
constexpr int kChangeLabels = 2;
constexpr int kLinear = 1;

bool HasVolume(int symbolType)
{
    // A type that is not listed gets no volume plot, whatever the options ask for.
    constexpr int kTypes[] = {kTypeStock,
                              kTypeMarketIndex,
                              kTypeSectorIndex,
                              kTypeSubIndex,
                              kTypeFuture,
                              kTypeOption,
                              kTypeEmergingIndex,
                              kTypeEmergingStock,
                              kTypeForeignFuture,
                              kTypeIndex,
                              kTypeOtherStock,
                              kTypeForex,
                              kTypeGeneralFuture,
                              20,
                              kTypeBondIndex,
                              kTypeBond,
                              kTypeBill,
                              kTypeShortBill};
    return std::ranges::count(kTypes, symbolType) > 0;
}

// On the exchanges with daily limits only those count that the day can reach.
void WidenToLevels(PriceRange& range, const CTickSource& source, const Levels& levels)
{
    const int exchange = source.GetKey().GetExchID();
    const PriceRange limits{source.GetField(field::LimitDown), source.GetField(field::LimitUp)};
    // A lower limit of zero or less counts as no limit at all, and then any valid level may widen
    // the range.
    const bool isLimited = (exchange == kExchTW || exchange == kExchSH || exchange == kExchSZ) && limits.low > 0;
    for (const SRLevel& level : levels) {
        // With limits of 900 and 1100, a level at 1080 widens the axis and one at 1150 does not,
        // which would only flatten the curve for a price out of reach.
        if (source.IsPrice(level.price) && (!isLimited || limits.Contains(level.price))) range.Widen(level.price);
    }
}
} // namespace

// The labels decide the width of the plots, and this how many trades are shown and so the labels. They are reckoned for
// the widest plot, whose trades include those of the real one.
std::optional<CTickChartWnd::Plan> CTickChartWnd::CalcChartScales() const
{
    const CRect room = GetChartRoom();
    ChartMeasures measures = GetMeasures();
    Plan plan;
    const auto layOut = [&] {
        const std::optional<ChartLayout> layout = CalcChartLayout(room, measures);
        // On failure the plan gets an empty layout, so the lines after this still have something
        // to read; the caller gives up on the returned flag.
        plan.layout = layout.value_or(ChartLayout{});
        // How many trades fit depends on the plot's width, so the slots must be found again after
        // each layout.
        if (IsTickByTickChart())
            plan.slots = SlotAxis::ScrollToNewest(room.Width(), plan.layout.price.Width(), GetSource().GetTradeCount());
        return layout.has_value();
    };
    if (!layOut()) return std::nullopt;

    // Prices and volumes are both taken from the slots just found, so this cannot move ahead of
    // the first layout.
    CalcPriceValue(plan);
    // If the largest volume is zero, no scale is made, and plan.volumes stays empty for the
    // drawing code to test.
    if (const int most = CalcMaxVolume(plan.slots); most > 0 && !plan.layout.volume.IsEmpty()) {
        plan.volumes = CalcVolumeScale(plan.layout.volume,
                                       most,
                                       {.isLinear = GetOptions().volumeScale == kLinear,
                                        .isOverlaid = measures.volume == ChartMeasures::Volume::Overlaid,
                                        .rowHeight = GetDigitRowHeight()});
    }
    if (indicator_) CalcIndLabel(plan);
    measures.labelWidth = CalcLabelWidth(plan);
    // The second pass sets the real width and scrolls again, but the scales are not rebuilt. They
    // keep the rows of the first pass, so the label width may change only horizontal positions.
    // This pass can fail where the first did not, when the labels leave too little room.
    return layOut() ? std::optional(std::move(plan)) : std::nullopt;
}

ChartMeasures CTickChartWnd::GetMeasures() const
{
    using Volume = ChartMeasures::Volume;
    const TickChartOptions options = GetOptions();
    ChartMeasures measures{.hasIndicator = indicator_.has_value(), .clock = GetChartFont().GetTextExtent("00:00")};
    if (options.volume != TickChartOptions::NoVolume && HasVolume(GetKey().GetSymbolType()))
        measures.volume = options.volume == TickChartOptions::VolumeBelow ? Volume::Separate : Volume::Overlaid;
    // One star and half of another as a gap: a star 6 pixels wide gives a column of 9.
    if (options.showCDP) measures.levelWidth = GetChartFont().GetTextExtent("*").cx * 3 / 2;
    return measures;
}

void CTickChartWnd::CalcPriceValue(Plan& plan) const
{
    const CChartStopwatch watch(GetKey(), "CalcPriceValue", CChartStopwatch::kReckoning);
    const TickChartOptions options = GetOptions();
    const int reference = GetSource().GetRefPrice();
    // Without a reference price there is no price scale, and the code that uses plan.prices has to
    // cope with that.
    if (reference == kNoInt) return;
    const PriceRange range = *CalcPriceRange(GetSource(), options, GetShownPriceRange(plan.slots));
    const bool isFixed = GetPriceScaleMode(GetSource(), options) == ScaleMode::Percent;
    // In percent mode the axis is set by the option and not by the trades, so prices may lie
    // outside it.
    const PriceRange drawn = isFixed ? CalcPercentRange(reference, options.percent) : range;
    // A range without height cannot be spread over rows.
    if (drawn.high <= drawn.low) return;

    plan.prices = CPriceScale(plan.layout.price,
                              drawn,
                              reference,
                              {.margin = options.showMaxMinPrice ? GetChartFont().GetHeight() : 0,
                               .keepsLowerHalf = GetKey().GetSymbolType() == kTypeOption});
    plan.priceLabels = CalcPriceLabels(GetKey(), *plan.prices, range, GetDigitRowHeight());
    // The labels were chosen for the range of the prices, which a percent axis may not cover. If
    // it runs from 950 to 1050, a label at 1080 goes.
    std::erase_if(plan.priceLabels, [drawn](int price) { return !drawn.Contains(price); });
}

PriceRange CTickChartWnd::GetShownPriceRange(const SlotAxis& slots) const
{
    const int reference = GetSource().GetRefPrice();
    // Starting at the reference keeps it inside the range, even before the first trade.
    PriceRange range{reference, reference};
    const auto widen = [&](const CTickDay& day, double factor) {
        const auto take = [&](int price) { range.Widen(ToPrice(price * factor)); };
        if (!IsTickByTickChart()) {
            for (const Bucket& minute : day.GetMinutes()) {
                take(minute.high);
                take(minute.low);
            }
            return;
        }
        for (int slot = slots.firstSlot; slot < slots.count; ++slot) {
            if (!day_->IsDrawn(slot)) continue;
            // The slots count this symbol's own trades. For another symbol the index means
            // nothing, so its last trade up to the same moment is looked up, and a negative answer
            // means that it had not traded by then.
            const int trade = &day == day_.get() ? slot : day.FindLastTickBefore(day_->GetOffset(slot));
            if (trade >= 0) take(day.GetSource().GetTradeField(trade, field::Price));
        }
    };
    widen(*day_, 1);
    for (const auto& related : related_) {
        if (const std::optional<double> factor = GetRelatedFactor(*related)) widen(*related, *factor);
    }
    WidenToLevels(range, GetSource(), levels_);
    return range;
}

int CTickChartWnd::CalcMaxVolume(const SlotAxis& slots) const
{
    const bool isBelow = GetOptions().volume == TickChartOptions::VolumeBelow;
    const CChartStopwatch watch(
        GetKey(), isBelow ? "CalcVolSepLabel" : "CalcVolOverLabel", CChartStopwatch::kReckoning);
    // Trade by trade, the largest bucket counts as well as the single trades, so the scale has
    // room for either.
    int most = IsTickByTickChart() ? day_->GetBuckets().GetLargestVolume() : 0;
    for (int trade = slots.firstSlot; trade < slots.count; ++trade) {
        if (day_->IsDrawn(trade)) most = std::max(most, GetSource().GetTradeField(trade, field::Volume));
    }
    if (IsTickByTickChart()) return most;
    for (const Bucket& minute : day_->GetMinutes())
        most = std::max(most, minute.volume);
    return most;
}

std::span<const IndicatorRecord> CTickChartWnd::GetIndicatorRecords() const
{
    // Reads indicator_ without testing it; callers must have done so.
    return IsTickByTickChart() ? indicator_->GetTickRecords() : indicator_->GetMinuteRecords();
}

void CTickChartWnd::CalcIndLabel(Plan& plan) const
{
    const CChartStopwatch watch(GetKey(), "CalcIndLabel", CChartStopwatch::kReckoning);
    std::span<const IndicatorRecord> records = GetIndicatorRecords();
    if (IsTickByTickChart()) {
        const int time = GetSource().GetTradeField(plan.slots.firstSlot, field::Time);
        // Records from before the first shown trade are cut off, so that values scrolled out of
        // sight do not stretch the scale. The pointer difference is the index to start from: a
        // record found at index 40 drops the 40 before it. When none is found, the full span is
        // used.
        if (const IndicatorRecord* const first = indicator_->FindRecord(records, time))
            records = records.subspan(first - records.data());
    }
    const auto range = indicator_->GetRange(records);
    if (!range || plan.layout.indicator.IsEmpty()) return;
    plan.indicator = CalcIndicatorScale(plan.layout.indicator,
                                        range->first,
                                        range->second,
                                        {.id = indicator_->GetIndicator().id,
                                         .rowHeight = GetDigitRowHeight(),
                                         .priceStep = GetKey().FindSpread(ToPrice(range->first))});
}

int CTickChartWnd::CalcLabelWidth(const Plan& plan) const
{
    int width = 0;
    // Texts are measured as they will be written, so a change of label format has to go through
    // the same functions here.
    const auto measure = [&](const CString& text) { width = std::max(width, GetChartFont().GetTextExtent(text).cx); };
    // Without price labels a sample text keeps the column from shrinking to nothing.
    if (!plan.prices) measure("000.00");
    for (const int price : plan.priceLabels)
        measure(GetPriceLabel(price));
    // Volumes laid over the prices add nothing to the width.
    if (plan.volumes && GetOptions().volume == TickChartOptions::VolumeBelow) {
        for (const double volume : plan.volumes->labels)
            measure(WriteVolume(field::Volume, volume));
    }
    if (plan.indicator) {
        const auto write = [this](double value) {
            return FormatIndicatorValue(indicator_->GetIndicator(), GetKey(), value, Precision::Axis);
        };
        // The ends of the scale are measured besides its labels, since a value at an end may be
        // longer than those between.
        measure(write(plan.indicator->rows.low));
        measure(write(plan.indicator->rows.high));
        for (const double value : plan.indicator->labels)
            measure(write(value));
    }
    return width;
}

CString CTickChartWnd::GetPriceLabel(int price) const
{
    const int reference = GetSource().GetRefPrice();
    return GetOptions().yLabel == kChangeLabels ? GetKey().GetPriceChangeRatioString(price, reference)
                                                : WritePrice(price, PriceUse::Axis);
}

CString CTickChartWnd::WritePrice(int price, PriceUse use) const
{
    switch (use) {
    case PriceUse::Axis: return FormatPriceLabel(GetKey(), price, GetSource().GetRefPrice());
    case PriceUse::Cursor: return FormatPriceText(GetKey(), price);
    default: return GetKey().GetPriceString(price);
    }
}

CString CTickChartWnd::WriteChange(int price, int reference) const
{
    return GetKey().GetPriceChangeString(price, reference);
}

// Benchmarks show their change, related symbols their own price.
std::optional<double> CTickChartWnd::GetRelatedFactor(const CTickDay& related) const
{
    const CTickSource& other = related.GetSource();
    // Trades are matched by their offset in the day, so another date would pair moments that do
    // not belong together.
    if (other.GetField(field::TradingDate) != GetSource().GetField(field::TradingDate)) return std::nullopt;
    // The reference is the divisor below.
    if (other.GetRefPrice() <= 0) return std::nullopt;
    // Only the units are evened out: 1010 with a unit of 10 is 101.0, and times 100 / 10 it
    // becomes 10100 on an axis with a unit of 100.
    if (GetPaneModeData()->relatedChoiceIndex == CRelatedSymbolChoice::kRelations)
        return GetSource().GetPriceUnit() / other.GetPriceUnit();
    // Both references fall on the same row, so equal changes in percent do too. With 5000 here and
    // 20000 there the factor is 0.25, and 20200, up one percent, is drawn at 5050. The cast
    // prevents a whole-number division.
    return double(GetSource().GetRefPrice()) / other.GetRefPrice();
}

CRect CTickChartWnd::ApplyPlotMargin(const CRect& plot) const
{
    // Turning a time into x and x back into a time must both use this margin, or they drift apart
    // by the lead-in. Slots of single trades start at the plot's edge.
    return {plot.left + (IsTickByTickChart() ? 0 : kLeadIn), plot.top, plot.right, plot.bottom};
}

int CTickChartWnd::TradeToX(int trade) const
{
    const CRect plot = ApplyPlotMargin(plan_->layout.body);
    return IsTickByTickChart() ? plan_->slots.SlotToX(plot, trade) : GetAxis().OffsetToX(plot, day_->GetOffset(trade));
}
