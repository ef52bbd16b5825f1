/*
 * Stores and reads the overlays and sub-charts of one period, and supplies the defaults that both
 * directions are measured against. Save and Load run the same exchange functions with a Writer or
 * a Reader, so an attribute's name and its member are paired in one place. The Writer leaves out
 * what equals the defaults and the Reader leaves them standing, so both need the same defaults.
 * After reading, Load puts values in range and converts those of older pages.
 */
#include "ta/settings/KChartRecords.h"

#include "kyUtil/Frequency.h"
#include "ta/indicators/IndicatorCatalog.h"

namespace
{
// Versions of pages. Named sets have the one in between, but the form of today.
constexpr int kPlainWidthsUntil = 107;
constexpr int kSetVersion = 109;

// Both directions walk the same list of attributes, each with the value and its default.
class Writer
{
public:
    explicit Writer(CAttrSet& element) : element_(element) {}

    template <class T>
    void operator()(const char* name, const T& value, const T& usual) const
    {
        // An absent attribute means the default, unless the element asks for everything.
        if (value == usual && !element_.WritesAll()) return;
        if constexpr (std::is_enum_v<T>) element_.SetAttr(name, static_cast<int>(value));
        else element_.SetAttr(name, value);
    }
    template <class T>
    void List(const char* name, std::span<const T> values, std::span<const T> usual) const
    {
        // One differing entry is enough to store the whole list. Switches go out as numbers too,
        // since the vector holds int.
        if (std::ranges::equal(values, usual) && !element_.WritesAll()) return;
        element_.SetAttr(name, std::vector<int>(values.begin(), values.end()));
    }

private:
    CAttrSet& element_;
};

// Over a copy of the defaults: what is missing or unreadable stays.
class Reader
{
public:
    explicit Reader(const CAttrSet& element) : element_(element) {}

    template <class T>
    void operator()(const char* name, T& value, const T& usual) const
    {
        if constexpr (std::is_enum_v<T>) {
            int number = 0;
            element_.GetOptionalAttr(name, number, static_cast<int>(usual));
            // The cast accepts any number. CKChartMainSetting::Load checks type and coord
            // afterwards for this reason.
            value = static_cast<T>(number);
        } else {
            element_.GetOptionalAttr(name, value, usual);
        }
    }
    template <class T>
    void List(const char* name, std::span<T> values, std::span<const T>) const
    {
        std::vector<int> stored;
        element_.GetOptionalAttr(name, stored, {});
        // A stored list may be shorter or longer than the member. With 9, 5 stored over the
        // defaults 5, 10, 20 the result is 9, 5, 20, and surplus entries are ignored.
        std::copy_n(stored.begin(), std::min(stored.size(), values.size()), values.begin());
    }

private:
    const CAttrSet& element_;
};

template <class Exchange, class Array, class Usual>
void ExchangeList(const Exchange& exchange, const char* name, Array& values, const Usual& usual, std::size_t count = 0)
{
    // Zero stands for the whole array. A smaller count is used for the switches, whose array also
    // holds the overlays that are stored under names of their own.
    if (count == 0) count = values.size();
    exchange.List(name, std::span(values.data(), count), std::span(usual.data(), count));
}

// The gates are not stored: they always start switched off.
template <class Exchange, class Main>
void ExchangeMain(const Exchange& exchange, Main& main, const CKChartMainSetting& usual)
{
    const auto overlay = [&](const char* name, int id) {
        // The switches of averages and other overlays share one array, indexed by the distance of
        // the id from the first average.
        exchange(name, main.isOn[id - indicator::FirstAverage], usual.IsOn(id));
    };
    // The names below are the format of stored pages. If one is changed, even in its spelling, the
    // Reader no longer finds the old value and the default takes its place.
    exchange("Type", main.type, usual.type);
    ExchangeList(exchange, "OX", main.ox, usual.ox);
    exchange("TLB", main.lineBreaks, usual.lineBreaks);
    ExchangeList(exchange, "bMA", main.isOn, usual.isOn, kAverageCount);
    ExchangeList(exchange, "MA", main.averageDays, usual.averageDays);
    overlay("Alligator", indicator::Alligator);
    overlay("bMAChnnel", indicator::Channel);
    ExchangeList(exchange, "MAChannel", main.channel, usual.channel);
    overlay("bBBand", indicator::Bands);
    ExchangeList(exchange, "BBand", main.bands, usual.bands);
    overlay("bSAR", indicator::SAR);
    ExchangeList(exchange, "SAR", main.sar, usual.sar);
    overlay("CDP", indicator::CDP);
    overlay("bIKH", indicator::Ichimoku);
    ExchangeList(exchange, "IKH", main.ichimoku, usual.ichimoku);
    overlay("bPVHAccum", indicator::PriceVolumes);
    // These parameters share an array in memory but have single attributes in the page, so their
    // places must match the order used here.
    exchange("PVHAccum", main.priceVolumes[0], usual.priceVolumes[0]);
    exchange("PVDisplayType", main.priceVolumes[1], usual.priceVolumes[1]);
    overlay("bZigZag", indicator::Zigzag);
    exchange("ZGParam", main.zigzag[0], usual.zigzag[0]);
    exchange("ZGParamType", main.zigzag[1], usual.zigzag[1]);
    exchange("ZGCalcBasis", main.zigzag[2], usual.zigzag[2]);
    exchange("YRatio", main.yRatio, usual.yRatio);
    exchange("Coord", main.coord, usual.coord);
    exchange("CompareSymbol", main.compareSymbol, usual.compareSymbol);
    ExchangeList(exchange, "MACalcType", main.averageKinds, usual.averageKinds);
    ExchangeList(exchange, "MABasisType", main.averageBases, usual.averageBases);
}

template <class Exchange, class Sub>
void ExchangeSub(const Exchange& exchange, Sub& sub, const CKChartSubSetting& usual)
{
    exchange("SubChart", sub.isShown, usual.isShown);
    ExchangeList(exchange, "nParam", sub.indicator.params, usual.indicator.params);
    exchange("Param", sub.indicator.text, usual.indicator.text);
    exchange("YRatio", sub.yRatio, usual.yRatio);
    exchange("LabelShowType", sub.indicator.kind, usual.indicator.kind);
    ExchangeList(exchange, "ShowLine", sub.indicator.lines, usual.indicator.lines);
}

// Those of an overlay that is no average.
template <class Main>
auto GetParams(Main& main, int id) -> std::span<std::remove_reference_t<decltype(main.sar[0])>>
{
    // The result refers to the member itself, writable only if main is. Overlays without
    // parameters, and averages too, get an empty span, so callers can copy without asking first.
    switch (id) {
    case indicator::Channel: return main.channel;
    case indicator::Bands: return main.bands;
    case indicator::SAR: return main.sar;
    case indicator::Ichimoku: return main.ichimoku;
    case indicator::PriceVolumes: return main.priceVolumes;
    case indicator::Zigzag: return main.zigzag;
    default: return {};
    }
}

// Brings a sub-chart's indicator from the page's version to the present form. The steps build on
// each other and must stay in order: a page of 107 passes through all of them, one of 113 only
// through the switches and the market step, and one of 114 only through the last.
void Upgrade(IndicatorSetting& setting, int version)
{
    auto& [id, params, text, kind, lines] = setting;
    if (version <= kPlainWidthsUntil && id == indicator::CCI) params = {params[0], 28, 42, 3};
    // Sets are already in the present form although their number is low, so the steps below would
    // overwrite what the customer chose. The number must stay equal to the one that LoadStyle
    // passes.
    if (version == kSetVersion) return;
    if (version < 113) {
        if (id == indicator::KD) params = {params[0], 3, 3, params[3]};
        if (id == indicator::FastKD) params[1] = 3;
        // The second value moves to the end: 9, 5, 0, 0 becomes 9, 3, 3, 5. The new array is
        // complete before it is assigned, so params[1] is still the old value when it is read.
        if (id == indicator::KDJ) params = {params[0], 3, 3, params[1]};
        if (id == indicator::Volume) params = {params[0], params[1], 20, 60};
    }
    if (version <= 113) {
        if (id == indicator::KD || id == indicator::KDJ) lines[3] = false;
        if (id == indicator::Volume) lines = {true, true, false, false};
    }
    if (version < 115 && CIndicatorCatalog::GetForSubChart(id).choice == IndicatorChoice::Market) params[0] = 1;
}
} // namespace

IndicatorSetting CKChartMainSetting::GetOverlay(int id) const
{
    IndicatorSetting overlay{.id = id, .params = {}};
    // The id must not lie below FirstAverage, since a negative place would pass as an average and
    // reach outside the arrays.
    const int place = id - indicator::FirstAverage;
    // An average has its days, kind and basis in the first three parameters; SetOverlay takes them
    // back in the same order. Parameters that an overlay does not have are 0.
    if (place < kAverageCount) overlay.params = {averageDays[place], averageKinds[place], averageBases[place]};
    else std::ranges::copy(GetParams(*this, id), overlay.params.begin());
    return overlay;
}

void CKChartMainSetting::SetOverlay(const IndicatorSetting& overlay)
{
    const int place = overlay.id - indicator::FirstAverage;
    if (place < kAverageCount) {
        averageDays[place] = overlay.params[0];
        averageKinds[place] = overlay.params[1];
        averageBases[place] = overlay.params[2];
    }
    // For an average this span is empty and nothing more is copied. Whether the overlay is
    // switched on is not touched.
    const std::span<int> params = GetParams(*this, overlay.id);
    std::copy_n(overlay.params.begin(), params.size(), params.begin());
}

void CKChartMainSetting::Save(CAttrSet& element, const CKChartMainSetting& defaults) const
{
    ExchangeMain(Writer(element), *this, defaults);
}

void CKChartMainSetting::Load(const CAttrSet& element, int version, const CKChartMainSetting& defaults)
{
    *this = defaults;
    ExchangeMain(Reader(element), *this, defaults);
    // Read here and not in ExchangeMain, so Save does not write it.
    element.GetOptionalAttr("Y", y, defaults.y);
    if (type < ChartType::Line || type > ChartType::LineBreak) type = defaults.type;
    if (coord != ChartCoord::Logarithmic) coord = ChartCoord::Linear;
    // Older pages stored the two widths in units a hundred times as large, so 2 becomes 200. The
    // defaults are already in the present unit, so the attribute must really be there, or they
    // would be multiplied as well.
    if (version <= kPlainWidthsUntil && element.GetNode().FindAttribute("BBand")) {
        for (int& width : std::span(bands).subspan(1, 2))
            width = std::clamp(width, 0, 1000) * 100;
    }
}

void CKChartSubSetting::Save(CAttrSet& element, const CKChartSubSetting& defaults) const
{
    const IndicatorGroup* const group = CIndicatorCatalog::FindGroup(indicator.id);
    // The pair holds the base of the indicator's group, or 0 without a group, and the id. Load
    // uses only the id.
    if (indicator.id != defaults.indicator.id || element.WritesAll())
        element.SetAttr("ID", std::vector{group ? group->base : 0, indicator.id});
    ExchangeSub(Writer(element), *this, defaults);
}

void CKChartSubSetting::Load(const CAttrSet& element, int version, const CKChartSubSetting& defaults)
{
    constexpr int kFormerVA = 2018;
    *this = defaults;
    std::array<int, 2> groupAndID = {0, defaults.indicator.id};
    // Starts with the default id in second place, so a missing or too short list leaves that one.
    ExchangeList(Reader(element), "ID", groupAndID, groupAndID);
    indicator.id = groupAndID[1] == kFormerVA ? indicator::VA : groupAndID[1];
    // Parameters missing in the page come from the default slot, even if the id is another one.
    // This fits Save, which leaves them out only when they equal those.
    ExchangeSub(Reader(element), *this, defaults);
    element.GetOptionalAttr("Y", y, defaults.y);
    // Needs the final id and the stored parameters, so it follows both.
    Upgrade(indicator, version);

    // Of the two places where these switches are stored, the text is the older one.
    const IndicatorChoice choice = CIndicatorCatalog::GetForSubChart(indicator.id).choice;
    // Has to come after ShowLine was read, because the text decides: 1 switches the line on, any
    // other number off.
    if (choice == IndicatorChoice::PercentB) indicator.lines[2] = ToInt(indicator.text) == 1;
    if (choice == IndicatorChoice::Warrants) indicator.lines[0] = ToInt(indicator.text) == 1;
}

bool KChartPeriod::HasSubChart() const
{
    return std::ranges::any_of(std::span(subs).first(kSubChartCount), &CKChartSubSetting::isShown);
}

// Sets only the days of the averages, not their kinds or bases. For a frequency that is in no row
// it answers false and leaves the days as they were.
bool SetDefaultMADays(int frequency, CKChartMainSetting& main)
{
    static const std::pair<std::vector<int>, std::array<int, kAverageCount>> kDays[] = {
        {{kTick}, {5, 10, 20, 30, 60, 240, 300, 360}},
        {{kMinute1, kMinute2}, {8, 17, 34, 68, 135, 270, 90, 120}},
        {{kMinute3}, {5, 10, 20, 30, 40, 60, 90, 100}},
        {{kMinute5, kMinute10}, {13, 27, 54, 81, 108, 135, 108, 162}},
        {{kMinute15}, {9, 18, 36, 54, 72, 108, 90, 180}},
        {{kMinute20}, {9, 18, 32, 45, 63, 98, 67, 135}},
        {{kMinute30}, {9, 18, 27, 36, 54, 90, 45, 90}},
        {{kMinute60}, {4, 9, 13, 18, 27, 45, 22, 45}},
        {{kMinute90}, {2, 3, 6, 9, 10, 12, 15, 30}},
        {{kMinute120}, {2, 6, 15, 27, 25, 30, 45, 50}},
        {{kMinute180}, {3, 9, 15, 18, 20, 30, 33, 90}},
        {{kDay, kAdjustedDay}, {5, 10, 20, 60, 120, 240, 300, 360}},
        {{kWeek, kAdjustedWeek}, {4, 13, 26, 52, 104, 260, 104, 156}},
        {{kMonth, kAdjustedMonth}, {3, 6, 12, 24, 60, 120, 36, 60}},
        {{kQuarter, kHalfYear, kYear}, {3, 6, 12, 24, 60, 120, 36, 48}},
    };
    for (const auto& [frequencies, days] : kDays) {
        if (std::ranges::count(frequencies, frequency) == 0) continue;
        main.averageDays = days;
        return true;
    }
    return false;
}

// Pages leave out what equals these values, so a change here also changes the look of pages that
// are already stored.
KChartPeriod GetDefaultPeriod(int frequency)
{
    constexpr int kShown[] = {indicator::Volume, indicator::MACD, indicator::KD};
    KChartPeriod period;
    SetDefaultMADays(frequency, period.main);
    for (std::size_t slot = 0; slot < period.subs.size(); ++slot) {
        // The first three slots show Volume, MACD and KD. The others, the news row included, are
        // hidden and hold an RSI, so that each slot has a usable indicator when it is switched on.
        const bool isShown = slot < std::size(kShown);
        period.subs[slot] = {isShown, GetIndicatorDefault(isShown ? kShown[slot] : indicator::RSI, frequency)};
    }
    return period;
}
