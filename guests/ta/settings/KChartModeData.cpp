/*
 * Holds the settings of one chart pane and moves them to and from pages, named sets and link
 * texts. Each period has its own record in a map; what all periods share is written into every
 * record, so that a reader can take it from a single one. Load reads the pane's own values and
 * then lets LoadPeriods rebuild each record from the defaults, from charts stored without a period
 * and from the period's own elements, in this order. Queries about charts and indicators work on
 * the current period and mend a selection or type that does not fit without storing the result.
 */
#include "ta/settings/KChartModeData.h"

#include "model/Rotation.h"
#include "symbols/MarketTables.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "ta/indicators/IndicatorCatalog.h"

namespace
{
const RuntimeClass<CKChartModeData> record;

// By the number that pages store; the narrowest was the last to be added.
constexpr std::array kBarWidths = {3, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22, 24, 27, 30, 33, 36, 39, 42, 46, 50, 54, 1};
// This is a place in the table of widths, not a width: place 3 means bars of 8.
constexpr int kUsualZoom = 3;
constexpr int kWidestZoom = 20;
// The width 1 stands at the end of the table, so the steps from narrow to wide run 21, 0, 1 and on
// to 20, which are the widths 1, 3, 4 and on to 54. ZoomIn and ZoomOut therefore jump between 21
// and 0, and a new width at the end of the table would need both limits checked again.
constexpr int kNarrowestZoom = 21;

// LoadStyle passes this for every named set. It lies above 108, so charts without a period are not
// taken over whole, but not above 111, which is why LoadPeriods also needs the origin to leave the
// quarter's number alone in sets.
constexpr int kStyleVersion = 109;
constexpr int kOnePeriodUntil = 108;  // pages had one set of charts for all periods
constexpr int kNoQuartersUntil = 111; // and the quarter's number meant twenty minutes

// Built at the first call and shared from then on. Each object starts with a copy, and no method
// adds or removes a key, so a frequency taken from one map is always found in the other.
const std::map<int, KChartPeriod>& GetDefaultPeriods()
{
    static const std::map<int, KChartPeriod> periods = [] {
        std::map<int, KChartPeriod> all;
        for (const int frequency : CFrequencyUtility::GetAll())
            all[frequency] = GetDefaultPeriod(frequency);
        return all;
    }();
    return periods;
}

// The lookups with at() depend on this fallback. They would throw if IsValid accepted a number
// that GetAll does not list, because the maps are filled from GetAll.
int OrDay(int frequency) { return CFrequencyUtility::IsValid(frequency) ? frequency : kDay; }

template <class T>
T GetOptional(const CAttrSet& element, const char* name, const T& missing)
{
    T value{};
    element.GetOptionalAttr(name, value, missing);
    return value;
}
} // namespace

CKChartModeData::CKChartModeData() : zoom_(kUsualZoom), periods_(GetDefaultPeriods()) {}

// --- Periods

void CKChartModeData::SetFreq(int frequency) { frequency_ = OrDay(frequency); }
KChartPeriod& CKChartModeData::GetPeriod(int frequency) { return periods_.at(OrDay(frequency)); }
const KChartPeriod& CKChartModeData::GetPeriod(int frequency) const { return periods_.at(OrDay(frequency)); }

// The stored type stays NoMainChart, so the main chart vanishes again once a sub-chart is shown.
// The news row does not count as a sub-chart, so news alone still comes with candles. This also
// keeps GetCharts from ever being empty, which GetSelectedChart needs for its front().
ChartType CKChartModeData::GetChartType() const
{
    const KChartPeriod& period = GetPeriod();
    return period.main.type == ChartType::NoMainChart && !period.HasSubChart() ? ChartType::Candles : period.main.type;
}

void CKChartModeData::SetChartType(ChartType type)
{
    for (auto& [frequency, period] : periods_)
        period.main.type = type;
}

void CKChartModeData::SetCoord(ChartCoord coord)
{
    for (auto& [frequency, period] : periods_)
        period.main.coord = coord;
}

// GetOXParam reads the record of the ticks whatever period is current, so the value has to reach
// that record too. The same goes for SetTLB and GetTLBCount. The index is not checked here.
void CKChartModeData::SetOXParam(int index, int value)
{
    for (auto& [frequency, period] : periods_)
        period.main.ox[index] = value;
}

void CKChartModeData::SetTLB(int count)
{
    for (auto& [frequency, period] : periods_)
        period.main.lineBreaks = count;
}

CString CKChartModeData::GetCompareSymbol() const
{
    const CString& own = GetPeriod().main.compareSymbol;
    // The current period's own choice comes first, then that of the ticks, then the benchmark, and
    // at last the first symbol of the list. Without a stock manager the answer may be empty.
    const CString& chosen = own.empty() ? GetPeriod(kTick).main.compareSymbol : own;
    if (!chosen.empty()) return chosen;
    const CString benchmark = GetBenchmarkName(symbol_);
    if (!benchmark.empty() || !GetStockMgr()) return benchmark;
    // The call takes the list by pointer and this method is const, so it gets a copy.
    CListID list = list_;
    return GetStockMgr()->GetFirstSymbolOfList(&list);
}

void CKChartModeData::SetCompareSymbolAll(const CString& symbol)
{
    for (auto& [frequency, period] : periods_)
        period.main.compareSymbol = symbol;
}

// --- Charts

std::vector<int> CKChartModeData::GetCharts() const
{
    // The numbers are slots, not positions on the screen: candles with the slots 0 and 2 shown
    // give -1, 0, 2.
    std::vector<int> charts;
    if (GetChartType() != ChartType::NoMainChart) charts.push_back(kMainChart);
    for (int slot = 0; slot <= kNewsRow; ++slot) {
        if (GetPeriod().subs[slot].isShown) charts.push_back(slot);
    }
    return charts;
}

int CKChartModeData::GetSelectedChart() const
{
    const std::vector<int> charts = GetCharts();
    // The slot chosen in one period may be hidden in another. The topmost chart then stands in,
    // but selected_ keeps its value, so going back to the first period brings the old selection
    // back.
    return std::ranges::count(charts, selected_) > 0 ? selected_ : charts.front();
}

// The order of the search matters. A shown slot has the values in use; next come those put aside
// by ApplyIndicatorSetting. Hidden slots are asked only after that, because they start out with a
// default RSI, which would otherwise win over an RSI that the customer had adjusted and then
// replaced.
IndicatorSetting CKChartModeData::GetIndicatorSetting(int frequency, int id) const
{
    const auto subs = std::span(GetPeriod(frequency).subs).first(kSubChartCount);
    const auto find = [&](bool isShown) {
        return std::ranges::find_if(subs,
                                    [&](const auto& sub) { return sub.isShown == isShown && sub.indicator.id == id; });
    };
    if (const auto shown = find(true); shown != subs.end()) return MendIndicatorSetting(shown->indicator, frequency);
    if (const auto replaced = replaced_.find({frequency, id}); replaced != replaced_.end())
        return MendIndicatorSetting(replaced->second, frequency);
    const auto hidden = find(false);
    return hidden == subs.end() ? GetIndicatorDefault(id, frequency)
                                : MendIndicatorSetting(hidden->indicator, frequency);
}

void CKChartModeData::ApplyIndicatorSetting(int slot, int id)
{
    IndicatorSetting& setting = GetPeriod().subs[slot].indicator;
    // Choosing the indicator that is already there keeps its parameters.
    if (setting.id == id) return;
    // The old setting is put aside before the slot is overwritten. If MACD with changed parameters
    // gives way to KD and is then chosen again, its parameters come back from here, unless another
    // slot shows MACD by then. Save does not write this map, so it is gone after loading a page.
    replaced_[{frequency_, setting.id}] = setting;
    setting = GetIndicatorSetting(frequency_, id);
}

std::optional<int> CKChartModeData::InsertSubChart()
{
    const int selected = GetSelectedChart();
    const auto subs = std::span(GetPeriod().subs).first(kSubChartCount);
    // Leaving here before anything moves also guarantees that at least one slot is hidden, and the
    // rotation below relies on that.
    if (std::ranges::all_of(subs, &CKChartSubSetting::isShown)) return {};
    const auto above = subs.first(std::min(selected + 1, kSubChartCount));
    // Counted before the partition, since above is a view of the same slots and would show other
    // ones afterwards. The result is the place behind the selected chart once the shown ones have
    // closed up: 0 for the main chart, and behind all shown sub-charts for the news row.
    const int slot = static_cast<int>(std::ranges::count_if(above, &CKChartSubSetting::isShown));
    std::ranges::stable_partition(subs, &CKChartSubSetting::isShown);
    // Takes the last slot, hidden after the partition, to the new place. With four slots A, b, C,
    // d, where A and C are shown and A is selected, slot is 1: the partition gives A, C, b, d and
    // the rotation A, d, C, b. The next line overwrites d, so its hidden setting is lost.
    std::rotate(subs.begin() + slot, subs.end() - 1, subs.end());
    subs[slot] = {.indicator = GetIndicatorSetting(frequency_, indicator::RSI)};
    return slot;
}

bool CKChartModeData::ZoomIn()
{
    if (zoom_ == kWidestZoom) return false;
    zoom_ = zoom_ == kNarrowestZoom ? 0 : zoom_ + 1;
    return true;
}

bool CKChartModeData::ZoomOut()
{
    if (zoom_ == kNarrowestZoom) return false;
    zoom_ = zoom_ == 0 ? kNarrowestZoom : zoom_ - 1;
    return true;
}

void CKChartModeData::ResetZoom() { zoom_ = kUsualZoom; }
// zoom_ is used without a check. Load keeps this valid by putting a stored number outside 0 to 21
// back to 3.
int CKChartModeData::GetBarWidth() const { return kBarWidths[zoom_]; }

// --- Symbol and list

bool CKChartModeData::GetSymbol(CString& symbol) const
{
    // Without a symbol the caller's string stays as it was, and only the answer tells.
    if (!symbol_.empty()) symbol = symbol_;
    return !symbol_.empty();
}

bool CKChartModeData::SetSymbol(const CString& symbol, Symbol how)
{
    // Only Symbol::Check can fail. Any other way takes the symbol unseen, even an empty one.
    if (how == Symbol::Check && !AcceptsSymbol(symbol)) return false;
    symbol_ = symbol;
    return true;
}

bool CKChartModeData::AcceptsSymbol(const CString& symbol) const { return IsKnownSymbol(symbol); }

void CKChartModeData::CheckSymbol()
{
    // If the page named no symbol, whatever has been filled in since is dropped, for example the
    // first of the list from ApplyDefaultFonts.
    if (pageSymbol_.empty()) symbol_.clear();
}

// Name and members go with the page, for whoever gets it without having the list.
void CKChartModeData::NameWatchList()
{
    CKYSymbolList list;
    CStockMgr* const stocks = GetStockMgr();
    if (stocks && list_.GetType() == kListUser &&
        stocks->GetSymbolListMgr()->GetSymbolList(list_.GetID(), list, kListUser))
        list_.SetNameAndList(list.name, Join(list.lines, ","));
}

void CKChartModeData::ApplyDefaultFonts()
{
    // Beyond the fonts of the base class, this settles list and symbol. The list is registered and
    // its ID resolved before its first symbol is asked for. A symbol that is already there stays,
    // and a list of type kListSymbols does not supply one.
    CModeData::ApplyDefaultFonts();
    CStockMgr* const stocks = GetStockMgr();
    if (!stocks) return;
    stocks->GetSymbolListMgr()->AddSymbolList(list_, CKYSymbolListMgr::Add::Register);
    stocks->ResolveListID(list_);
    if (symbol_.empty() && list_.GetType() != kListSymbols) symbol_ = stocks->GetFirstSymbolOfList(&list_);
}

void CKChartModeData::ResetFonts()
{
    CModeData::ResetFonts();
    list_ = {};
    symbol_.clear();
}

void CKChartModeData::ApplyUserFlags()
{
    CModeData::ApplyUserFlags();
    if (!useUserList) list_ = {};
    // With the symbols emptied in all periods, GetCompareSymbol goes on to the benchmark or the
    // list.
    if (!userDualSymbol) SetCompareSymbolAll({});
    inspectorWidth = kInspectorWidth;
}

// --- Links

void CKChartModeData::SetParamHead(const CString& text)
{
    const int bar = Find(text, "|");
    CString symbol = Left(text, bar);
    const CString rest = Mid(text, bar + 1);
    // A comma behind the first character marks a list; otherwise the rest is a symbol, used only
    // if none stands before the bar. A list without a symbol supplies its first one.
    if (Find(rest, ",") > 0) {
        list_.FromString(rest);
        if (symbol.empty() && GetStockMgr()) symbol = GetStockMgr()->GetFirstSymbolOfList(&list_);
    } else if (symbol.empty()) {
        symbol = rest;
    }
    // The lock protects only a symbol that exists, and not the list, which has been replaced by
    // now. An unknown symbol is refused without notice, and the old one stays.
    const bool keepsOwn = lockSymbol && !symbol_.empty();
    if (!keepsOwn && !symbol.empty()) SetSymbol(symbol, Symbol::Check);
}

void CKChartModeData::SetParamTail(const CString& text)
{
    constexpr int kUsualIndicator = 27;
    // M and S tokens change the record of the day, whatever period is current, while N shows the
    // news row in the current period.
    KChartPeriod& days = GetPeriod(kDay);
    const std::vector<CString> tokens = Split(text, ",");
    // One S token is enough to hide all slots first, the news row included, so that the text alone
    // decides what is shown. This must precede the loop, or it would undo the tokens. Without an S
    // token the sub-charts stay.
    if (std::ranges::any_of(tokens, [](const CString& token) { return token.starts_with('S'); })) {
        for (CKChartSubSetting& sub : days.subs)
            sub.isShown = false;
    }
    for (const CString& token : tokens) {
        const std::vector<CString> fields = Split(token, "_");
        const auto number = [&](std::size_t place, int missing) {
            return place < fields.size() ? ToInt(fields[place]) : missing;
        };
        if (token.starts_with('M')) {
            // Missing fields count as 1 and numbers outside the known types become candles, so "M"
            // alone gives type 1 with linear coordinates, and "M_1_2" the same type with
            // logarithmic ones.
            const auto type = static_cast<ChartType>(number(1, 1));
            days.main.type = type >= ChartType::Line && type <= ChartType::LineBreak ? type : ChartType::Candles;
            days.main.coord = number(2, 1) == 2 ? ChartCoord::Logarithmic : ChartCoord::Linear;
        } else if (const int slot = ToInt(Mid(token, 1, 1)); token.starts_with('S') && slot <= kNewsRow) {
            days.subs[slot] = {true,
                               {.id = number(1, kUsualIndicator),
                                .params = {number(2, 0), number(3, 0), number(4, 0), number(5, 0)},
                                .text = fields.size() > 6 ? fields[6] : CString()}};
        } else if (token.starts_with('N')) {
            GetPeriod().subs[kNewsRow].isShown = true;
        }
    }
}

// --- Storing

bool CKChartModeData::Save(CAttrSet& element, int) const
{
    const CKChartModeData usual;
    element.SetAttr("ShowTitle", showTitle);
    SaveChoices(element);
    if (init) {
        element.SetView("SymbolID", symbol_);
        element.SetView("WatchListID", list_);
        element.SetView("StatusIdx", zoom_);
    }
    element.SetAttr("LockSymbol", lockSymbol);
    element.SetAttr("ShowGrid", showGrid);
    element.SetAttr("LineWidth", lineWidth);
    element.SetAttr("SymbolRotate", symbolRotate);
    element.SetAttr("SymbolCycleTime", symbolCycleTime);
    element.SetAttr("ShowSymbolID", showSymbolID);
    element.SetAttr("ShowHighLowPrice", showHighLowPrice);
    element.SetAttr("FixedShowInspectWnd", fixedInspector);
    element.SetView("InspWndWidth", inspectorWidth);
    element.SetAttr("ShowPan", std::vector<int>(showPan.begin(), showPan.end()));
    element.SetAttr("ShowDR", showDR);
    element.SetAttr("ShowTickSignal", showTickSignal); // kept for other programs
    // Left out while it has its default, which Load fills in again from an object built the same
    // way.
    if (nullSize_ != usual.nullSize_) element.SetAttr("NullSize", nullSize_);
    if (tickNullSize_ != usual.tickNullSize_) element.SetAttr("TickNullSize", tickNullSize_);
    if (userDualSymbol) element.SetAttr("UserDualSymbol", true);
    SaveStyle(element);
    return true;
}

bool CKChartModeData::Load(CAttrSet& element, int version)
{
    const CKChartModeData usual;
    LoadChoices(element);
    // The second copy lets CheckSymbol tell later whether the page itself named a symbol.
    pageSymbol_ = symbol_ = GetOptional<CString>(element, "SymbolID", {});
    element.GetOptionalAttr("WatchListID", list_, {});
    zoom_ = GetOptional(element, "StatusIdx", kUsualZoom);
    if (zoom_ < 0 || zoom_ >= std::ssize(kBarWidths)) ResetZoom();

    element.GetAttr("ShowTitle", showTitle);
    element.GetAttr("LockSymbol", lockSymbol);
    int frequency = kDay;
    element.GetAttr("Freq", frequency);
    // Must come before SetFreq, while the number still has its old meaning. LoadPeriods makes the
    // matching change for the charts.
    if (version <= kNoQuartersUntil && frequency == kQuarter) frequency = kMinute20;
    SetFreq(frequency == kTick ? kMinute1 : frequency);

    showGrid = GetOptional(element, "ShowGrid", usual.showGrid);
    lineWidth = std::clamp(GetOptional(element, "LineWidth", usual.lineWidth), 1, kWidestLine);
    symbolRotate = GetOptional(element, "SymbolRotate", false);
    symbolCycleTime = std::clamp(
        GetOptional(element, "SymbolCycleTime", usual.symbolCycleTime), rotation::kShortest, rotation::kLongest);
    showSymbolID = GetOptional(element, "ShowSymbolID", usual.showSymbolID);
    showHighLowPrice = GetOptional(element, "ShowHighLowPrice", false);
    fixedInspector = GetOptional(element, "FixedShowInspectWnd", false);
    inspectorWidth = GetOptional(element, "InspWndWidth", kInspectorWidth);
    userDualSymbol = GetOptional(element, "UserDualSymbol", false);
    nullSize_ = std::clamp(GetOptional(element, "NullSize", usual.nullSize_), 0, kMostBlanks);
    tickNullSize_ = std::clamp(GetOptional(element, "TickNullSize", usual.tickNullSize_), 0, kMostBlanks);
    showDR = GetOptional(element, "ShowDR", false);
    showTickSignal = GetOptional(element, "ShowTickSignal", false);
    const auto pages = GetOptional<std::vector<int>>(element, "ShowPan", {});
    // Entries that the page lacks count as allowed: a stored 0, 1 gives false, true, true, true.
    for (std::size_t page = 0; page < showPan.size(); ++page)
        showPan[page] = page >= pages.size() || pages[page] != 0;

    LoadPeriods(element, version);
    return element.IsComplete();
}

void CKChartModeData::SaveStyle(CAttrSet& element) const
{
    element.SetAttr("Freq", frequency_);
    for (const int frequency : CFrequencyUtility::GetAll()) {
        const KChartPeriod& period = GetPeriod(frequency);
        const KChartPeriod& usual = GetDefaultPeriods().at(frequency);
        if (period.main != usual.main || element.WritesAll()) {
            // The number in the name is the period's less one, so a period numbered 5 goes to
            // Main4. Its sub-charts are elements named Sub4, told apart by Index. LoadPeriods must
            // subtract in the same way.
            CAttrSet child = element.GetChild(Format("Main%d", frequency - 1));
            period.main.Save(child, usual.main);
        }
        for (int slot = 0; slot <= kNewsRow; ++slot) {
            if (period.subs[slot] == usual.subs[slot] && !element.WritesAll()) continue;
            CAttrSet child = element.FindChild(Format("Sub%d", frequency - 1), "Index", slot);
            period.subs[slot].Save(child, usual.subs[slot]);
        }
    }
}

bool CKChartModeData::LoadStyle(CAttrSet& element)
{
    int frequency = frequency_;
    element.GetAttr("Freq", frequency);
    SetFreq(frequency);
    // This replaces every record, the compared symbols too. A pane that is to keep its own loads
    // the set into another object and calls TakeStyle.
    LoadPeriods(element, kStyleVersion, Origin::Set);
    return element.IsComplete();
}

// What he compares with belongs to the pane.
void CKChartModeData::TakeStyle(const CKChartModeData& style)
{
    frequency_ = style.frequency_;
    for (auto& [frequency, period] : periods_) {
        // Taken out first, because the assignment below overwrites the whole record.
        const CString compared = std::move(period.main.compareSymbol);
        period = style.GetPeriod(frequency);
        period.main.compareSymbol = compared;
    }
    // The selected slot may be hidden in the new charts, and the one standing in for it should not
    // fill the pane.
    RestoreCharts();
}

bool CKChartModeData::HasIndicatorsOf(const CKChartModeData& other) const
{
    return std::ranges::all_of(periods_, [&other](const auto& own) {
        // This binding is a copy, so the period can be levelled below without touching the
        // settings. What does not count is set equal and the rest compared as a whole; a new
        // member of the records therefore counts unless it is levelled here. The indicators of
        // hidden slots count as well.
        auto [frequency, period] = own;
        const KChartPeriod& compared = other.GetPeriod(frequency);
        period.main.type = compared.main.type;
        period.main.coord = compared.main.coord;
        period.main.compareSymbol = compared.main.compareSymbol;
        period.main.isOn = compared.main.isOn;
        for (int slot = 0; slot <= kNewsRow; ++slot)
            period.subs[slot].isShown = compared.subs[slot].isShown;
        return period == compared;
    });
}

void CKChartModeData::LoadPeriods(const CAttrSet& element, int version, Origin origin)
{
    const bool lacksQuarters = origin == Origin::Page && version <= kNoQuartersUntil;
    KChartPeriod common = GetDefaultPeriods().at(kDay);
    const auto load = [&](const CString& number, const KChartPeriod& usual, KChartPeriod& period) {
        if (const CAttrSet child = element.GetChild("Main" + number)) period.main.Load(child, version, usual.main);
        for (int slot = 0; slot <= kNewsRow; ++slot) {
            if (const CAttrSet child = element.FindChild("Sub" + number, "Index", slot))
                period.subs[slot].Load(child, version, usual.subs[slot]);
        }
    };
    // Without a number in the name, this reads the charts that once served all periods. They start
    // from the day's defaults.
    load({}, GetDefaultPeriods().at(kDay), common);
    const bool hasCommon = element.GetChild("Main") || element.GetChild("Sub");

    for (auto& [frequency, period] : periods_) {
        const KChartPeriod& usual = GetDefaultPeriods().at(frequency);
        // Up to version 108 the common charts are taken with all their parameters. Later pages
        // pass on only which slots are shown and with which indicator, and each period uses its
        // own defaults. A common KD with changed parameters thus keeps them in a page of 108 and
        // loses them in one of 110.
        period = hasCommon && version <= kOnePeriodUntil ? common : usual;
        for (int slot = 0; hasCommon && version > kOnePeriodUntil && slot <= kNewsRow; ++slot)
            period.subs[slot] = {common.subs[slot].isShown,
                                 GetIndicatorDefault(common.subs[slot].indicator.id, frequency)};
        // In such pages the elements with the quarter's number belong to twenty minutes, which
        // reads them below. The quarter keeps what it was given above.
        if (lacksQuarters && frequency == kQuarter) continue;
        load(Format("%d", (lacksQuarters && frequency == kMinute20 ? kQuarter : frequency) - 1), usual, period);
    }
}
