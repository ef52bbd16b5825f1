#include "tick/pane/TickModeData.h"

#include "base/SysParam.h"
#include "kySymbol/SymbolTable.h"
#include "kyUtil/AttrSet.h"
#include "model/Rotation.h"
#include "symbols/StockMgr.h"

#include <algorithm>

namespace
{
const RuntimeClass<CTickModeData> record;

using Data = CTickModeData;

constexpr int kFirstWithIndicator = 110; // version of pages

enum class Stored {
    Required,
    Always,
    UnlessUsual,
};
enum class Part { Settings, View };

template <class T>
struct Attribute {
    // What he chooses in the views themselves is no setting of the pane.
    template <class Owner>
    constexpr Attribute(const char* as, T Owner::*value, Stored when,
                        Part of = std::is_same_v<Owner, TickViewOptions> ? Part::View : Part::Settings)
        : name(as), member(value), stored(when), part(of)
    {
    }
    const char* name;
    T Data::*member;
    Stored stored;
    Part part;
};

using enum Stored;

constexpr Attribute<int> kNumbers[] = {
    {"Layout", &Data::layout, Required},
    {"Subchart", &Data::subchart, Required, Part::View},
    {"TabAlignType", &Data::tabAlignType, Always},
    {"Chart", &Data::chart, Required},
    {"YScale", &Data::yScale, Required},
    {"Percent", &Data::percent, Required},
    {"YScaleL", &Data::yScaleL, Required},
    {"YScaleU", &Data::yScaleU, Required},
    {"YLabel", &Data::yLabel, Required},
    {"LineColor", &Data::lineColor, Required},
    {"Volume", &Data::volume, Required},
    {"VolumeScale", &Data::volumeScale, Required},
    {"Ind", &Data::ind, Required},
    {"PVHFreq", &Data::pvhFreq, Always},
    {"BestBuySellQdtType", &Data::bestBuySellQdtType, UnlessUsual},
    {"PVHZoom", &Data::pvhZoom, UnlessUsual},
    {"FreqType", &Data::freqType, UnlessUsual},
    {"CycleTime", &Data::cycleTime, Always},
    {"LineWidth", &Data::lineWidth, Always},
    {"SymbolCycleTime", &Data::symbolCycleTime, Always},
    {"TickDerivedGridSortedCol", &Data::derivedSortedCol, UnlessUsual},
    {"TickDerivedGridSortedState", &Data::derivedSortedState, UnlessUsual},
    {"TickCompareGridSortedCol", &Data::compareSortedCol, UnlessUsual},
    {"TickCompareGridSortedState", &Data::compareSortedState, UnlessUsual},
    {"BAVertical", &Data::baVertical, Always},
    {"BAShow", &Data::baShow, Always},
    {"RankType", &Data::rankType, UnlessUsual},
    {"BAMarket", &Data::baMarket, UnlessUsual},
    {"PreMarketSim", &Data::preMarketSim, UnlessUsual},
    {"TSEMarket", &Data::tseMarket, UnlessUsual},
    {"SubMarket", &Data::subMarket, UnlessUsual},
    {"OpenBAMarket", &Data::openBAMarket, Always},
    {"SubLineColor", &Data::subLineColor, Always},
    {"StockSimBtnState", &Data::stockSimBtnState, Always},
    {"HTType", &Data::htType, UnlessUsual},
    {"ChartCoordTypeForOdd", &Data::chartCoordTypeForOdd, Always},
};

constexpr Attribute<bool> kSwitches[] = {
    {"ShowTitle", &Data::showTitle, Required},
    {"ShowGroupInfo", &Data::showGroupInfo, Always},
    {"LockSymbol", &Data::lockSymbol, Required},
    {"ShowTab", &Data::showTab, Required},
    {"ShowBenchmark", &Data::showBenchmark, Required},
    {"ShowInd", &Data::showInd, Always},
    {"OddTSSimulate", &Data::oddTSSimulate, Always},
    {"Rotate", &Data::rotate, UnlessUsual},
    {"SymbolRotate", &Data::symbolRotate, UnlessUsual},
    {"ShowSymbolID", &Data::showSymbolID, Always},
    {"UserSubMode", &Data::userSubMode, UnlessUsual},
    {"ShowMOPrice", &Data::showMOPrice, Always},
    {"ShowAlertPrice", &Data::showAlertPrice, UnlessUsual},
    {"ShowMaxMinPrice", &Data::showMaxMinPrice, UnlessUsual},
    {"ShowCDP", &Data::showCDP, UnlessUsual},
    {"ShowAvgLine", &Data::showAvgLine, UnlessUsual},
    {"ShowPriceDiff", &Data::showPriceDiff, UnlessUsual},
    {"ShowMaxMinuteVol", &Data::showMaxMinuteVol, UnlessUsual},
    {"LatestAtTop", &Data::latestAtTop, UnlessUsual},
    {"NoUpDown", &Data::noUpDown, UnlessUsual},
    {"OddPriceDif", &Data::oddPriceDif, Always},
    {"OddPrice", &Data::oddPrice, Always},
    {"ShowTickChartForOdd", &Data::showTickChartForOdd, Always},
    {"ShowHighLowPriceForOdd", &Data::showHighLowPriceForOdd, Always},
    {"ShowOddPriceDifForOdd", &Data::showOddPriceDifForOdd, Always},
};

constexpr Attribute<std::vector<int>> kViewLists[] = {
    {"RotatePaneID", &Data::rotatePaneID, UnlessUsual},
    {"SelectRotatePaneID", &Data::selectRotatePaneID, UnlessUsual},
};

constexpr Attribute<CString> kTexts[] = {{"HtmlSetting", &Data::htmlSetting, UnlessUsual}};

void ForEachAttribute(const auto& visit)
{
    std::ranges::for_each(kNumbers, visit);
    std::ranges::for_each(kSwitches, visit);
    std::ranges::for_each(kViewLists, visit);
    std::ranges::for_each(kTexts, visit);
}

std::optional<int> FindSymbolType(const CString& symbol)
{
    int type = 0;
    CStockMgr* const stocks = GetStockMgr();
    if (symbol.empty() || !stocks || !stocks->LookUpSymbolGetInt(field::Type, symbol, {}, type)) return {};
    return type;
}

// Text pages, lists and the like have no day of trades.
bool HasTradingDay(int type)
{
    constexpr int kOthers[] = {5, 8, 21, 22, 25};
    return std::ranges::count(kOthers, type) == 0;
}
} // namespace

void CTickModeData::CopyFrom(const CModeData& source)
{
    const int kept = layoutOverride;
    *this = static_cast<const CTickModeData&>(source);
    layoutOverride = kept;
}

bool CTickModeData::Save(CAttrSet& element, int) const
{
    SaveChoices(element);
    if (init) {
        element.SetView("SymbolID", symbolID);
        element.SetView("WatchListID", watchListID);
    }
    const CTickModeData usual;
    ForEachAttribute([&](const auto& each) {
        if (each.stored == UnlessUsual && this->*each.member == usual.*each.member) return;
        if (each.part == Part::View) element.SetView(each.name, this->*each.member);
        else element.SetAttr(each.name, this->*each.member);
    });
    return true;
}

bool CTickModeData::Load(CAttrSet& element, int version)
{
    LoadChoices(element);
    element.GetOptionalAttr("SymbolID", symbolID, {});
    element.GetOptionalAttr("WatchListID", watchListID, {});
    hasLoadedSymbol_ = !symbolID.empty();

    CTickModeData usual;
    const bool isOld = version > kDefaultsVersion && version < kFirstWithIndicator;
    if (isOld) usual.bestBuySellQdtType = 4;
    ForEachAttribute([&](const auto& each) {
        if (each.stored == Required) element.GetAttr(each.name, this->*each.member);
        else element.GetOptionalAttr(each.name, this->*each.member, usual.*each.member);
    });
    if (isOld) showInd = false;
    Repair();
    return element.IsComplete();
}

// Pages are files, and may hold anything.
void CTickModeData::Repair()
{
    const CTickModeData usual;
    const auto keepWithin = [&](int Data::*member, int least, int most) {
        if (this->*member < least || this->*member > most) this->*member = usual.*member;
    };
    keepWithin(&Data::layout, ticklayout::Single, ticklayout::Row);
    keepWithin(&Data::tabAlignType, TabsAtTop, TabsAtBottom);
    keepWithin(&Data::yScale, BySymbol, Symmetric);
    keepWithin(&Data::percent, 1, 100);
    keepWithin(&Data::lineWidth, 1, kWidestLine);
    keepWithin(&Data::pvhFreq, 1, 2);
    keepWithin(&Data::pvhZoom, 0, 6);
    keepWithin(&Data::rankType, 1, 2);
    keepWithin(&Data::bestBuySellQdtType, 3, 4);
    keepWithin(&Data::cycleTime, 1, rotation::kLongest);
    keepWithin(&Data::symbolCycleTime, 1, rotation::kLongest);
    keepWithin(&Data::derivedSortedState, 0, 2);
    keepWithin(&Data::compareSortedState, 0, 2);
    if (!CFrequencyUtility::IsValid(freqType)) freqType = usual.freqType;
}

void CTickModeData::ApplyDefaultFonts()
{
    CModeData::ApplyDefaultFonts();
    CStockMgr* const stocks = GetStockMgr();
    if (!stocks || watchListID.GetType() == kListSymbols) return;
    stocks->GetSymbolListMgr()->AddSymbolList(watchListID, CKYSymbolListMgr::Add::Register);
    stocks->ResolveListID(watchListID);
    CListID list = watchListID;
    if (symbolID.empty()) symbolID = stocks->GetFirstSymbolOfList(&list);
}

void CTickModeData::ResetFonts()
{
    CModeData::ResetFonts();
    watchListID = {};
    symbolID.clear();
}

void CTickModeData::ApplyUserFlags()
{
    CModeData::ApplyUserFlags();
    if (!useUserList) watchListID = {};
    if (userSubMode) return;
    rotatePaneID.clear();
    selectRotatePaneID.clear();
}

void CTickModeData::SetParamHead(const CString& text)
{
    const int bar = Find(text, "|");
    CString symbol = Left(text, std::max(bar, 0));
    const CString rest = Mid(text, bar + 1);
    if (Find(rest, ",") <= 0) {
        if (symbol.empty()) symbol = rest;
    } else if (CListID list; list.FromString(rest)) {
        watchListID = list;
        if (symbol.empty() && GetStockMgr()) symbol = GetStockMgr()->GetFirstSymbolOfList(&list);
    }
    // One that the market does not know is taken too: the pane says so, and never shows another one in its place.
    if (!symbol.empty() && !lockSymbol) SetSymbol(symbol, FindSymbolType(symbol) ? Symbol::Check : Symbol::TakeAsIs);
}

bool CTickModeData::GetSymbol(CString& symbol) const
{
    symbol = symbolID;
    return true;
}

bool CTickModeData::SetSymbol(const CString& symbol, Symbol how)
{
    if (how == Symbol::Check) {
        const std::optional<int> type = FindSymbolType(symbol);
        if (!type || !HasTradingDay(*type)) return false;
    }
    symbolID = symbol;
    return true;
}

bool CTickModeData::AcceptsSymbol(const CString& symbol) const
{
    const std::optional<int> type = FindSymbolType(symbol);
    return type && HasTradingDay(*type) && (!lockSymbol || CompareNoCase(symbol, symbolID) == 0);
}

void CTickModeData::CheckSymbol()
{
    if (!hasLoadedSymbol_) symbolID.clear();
}

const std::vector<int>& CTickModeData::GetActiveRotationList() const
{
    return selectRotatePaneID.empty() ? rotatePaneID : selectRotatePaneID;
}

struct CTickModeData::Fonts {
    int size = 0;
    CString textFace;
    CString digitFace;
    CModeFontSet set;
};

const CFontRef& CTickModeData::GetFont(FontKind kind, int steps) const
{
    const CSysParam& usual = GetSysParam();
    const int size = fontSize != 0 ? fontSize : usual.fontSize;
    const CString& textFace = useDefaultFaces || textFont.empty() ? usual.textFont : textFont;
    const CString& digitFace = useDefaultFaces || digitFont.empty() ? usual.digitFont : digitFont;
    if (!fonts_ || fonts_->size != size || fonts_->textFace != textFace || fonts_->digitFace != digitFace) {
        const auto made = std::make_shared<Fonts>(Fonts{size, textFace, digitFace, {}});
        made->set.SetFontSize(size);
        made->set.SetFontFaces(textFace, digitFace);
        fonts_ = made;
    }
    return fonts_->set.GetFont(kind, steps);
}

CTickModeData::GridSort CTickModeData::GetGridSortState(int kind) const
{
    if (kind == tickview::Derived) return {derivedSortedCol, derivedSortedState};
    return kind == tickview::Compared ? GridSort{compareSortedCol, compareSortedState} : GridSort();
}

void CTickModeData::SetGridSortState(int kind, GridSort sort)
{
    if (kind == tickview::Derived) std::tie(derivedSortedCol, derivedSortedState) = std::pair(sort.column, sort.state);
    if (kind == tickview::Compared) std::tie(compareSortedCol, compareSortedState) = std::pair(sort.column, sort.state);
}

std::vector<int> GetFixedKinds(int layout)
{
    if (layout == ticklayout::Single) return {};
    if (layout == ticklayout::Stacked || layout == ticklayout::SideBySide) return {tickview::Chart};
    return {tickview::Chart, tickview::Quote};
}

int GetDefaultKind(int layout) { return tickview::Chart + static_cast<int>(GetFixedKinds(layout).size()); }
