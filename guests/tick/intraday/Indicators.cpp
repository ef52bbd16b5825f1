#include "tick/intraday/Indicators.h"

#include "RvProxy/Statistics.h"
#include "draw/Formats.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Symbols.h"
#include "symbols/SymbolChoices.h"

namespace
{
using namespace field;
using namespace text;
using F = Indicator::Formula;
using V = Indicator::Value;
using U = Indicator::Unit;

constexpr int kLastId = 78;
constexpr const char* kStoredChoice = "Ind"; // with a type of symbols
constexpr int kStatistics = tick::MinuteStatistics;
constexpr std::array<int, 3> kOrderVolumes = {BidOrderVolume, AskOrderVolume, TradedVolume};
constexpr std::array<int, 3> kOrderCounts = {BidOrders, AskOrders, TradeCount};
constexpr std::array<int, 3> kOrderSizes = {field::AverageBid, field::AverageAsk, field::AverageTrade};

// clang-format off
constexpr Indicator kIndicators[] = {
    {1, kStatistics, 0, {OuterVolume, InnerVolume}, F::Line, 2, V::Volume, U::Volume, {OuterLotsLine, InnerLotsLine}},
    {3, kStatistics, 0, {OuterVolume, InnerVolume}, F::SideSize, 2, V::Hundredths, U::Lots, {OuterSizeLine, InnerSizeLine}},
    {5, tick::FiveLevels, 0, {FiveBidVolume, FiveAskVolume}, F::Line, 2, V::Scaled, U::Volume, {FiveBidLotsLine, FiveAskLotsLine}},
    {7, kStatistics, 0, {RisingVolume, FallingVolume}, F::Line, 2, V::Volume, U::Volume, {RisingLotsLine, FallingLotsLine}},
    {9, tick::TradedIssues, tick::TradedIssuesNoWarrants, {OuterIssues, InnerIssues}, F::Line, 2, V::Whole, U::Issues, {OuterIssuesLine, InnerIssuesLine}},
    {11, tick::TradedAmounts, tick::AmountsNoWarrants, {OuterVolume, InnerVolume}, F::Line, 2, V::Amount, U::None, {OuterAmountLine, InnerAmountLine}},
    {13, tick::Orders, tick::OrdersAll, kOrderVolumes, F::Line, 3, V::Scaled, U::Volume, {BidLotsLine, AskLotsLine, TradedLotsLine}},
    {15, tick::Orders, tick::OrdersAll, kOrderVolumes, F::DifferenceIfB, 1, V::Scaled, U::Volume, {BidLotsLine, AskLotsLine, BidSurplusLine}},
    {16, tick::Orders, 0, kOrderCounts, F::DifferenceIfB, 1, V::Scaled, U::Orders, {BidOrdersLine, AskOrdersLine, BidSurplusLine}},
    {17, tick::Orders, tick::OrdersAll, kOrderSizes, F::OrderSize, 2, V::Hundredths, U::Lots, {BidSizeLine, AskSizeLine, TradedSizeLine}},
    {19, tick::FiveLevels, 0, {FiveBidAmount, FiveAskAmount}, F::Line, 2, V::Amount, U::None, {FiveBidAmountLine, FiveAskAmountLine}},
    {21, tick::FiveLevels, 0, {FiveBidVolume, BidOrderVolume}, F::Eagerness, 1, V::Ratio, U::Percent, {TextId{}, TextId{}, BidEagernessLine}, 21},
    {22, tick::FiveLevels, 0, {FiveAskVolume, AskOrderVolume}, F::Eagerness, 1, V::Ratio, U::Percent, {TextId{}, TextId{}, AskEagernessLine}, 22},
    {23, tick::FiveLevelsValid, 0, {FiveBidVolume, FiveAskVolume}, F::Line, 2, V::Scaled, U::Volume, {ValidBidLotsLine, ValidAskLotsLine}},
    {25, tick::FiveLevelsValid, 0, {FiveBidAmount, FiveAskAmount}, F::Line, 2, V::Amount, U::None, {ValidBidAmountLine, ValidAskAmountLine}},
    {27, tick::FiveLevelsHeavy, 0, {FiveBidVolume, FiveAskVolume}, F::Line, 2, V::Scaled, U::Volume, {HeavyBidLotsLine, HeavyAskLotsLine}},
    {29, tick::FiveLevelsHeavy, 0, {FiveBidAmount, FiveAskAmount}, F::Line, 2, V::Amount, U::None, {HeavyBidAmountLine, HeavyAskAmountLine}},
    {31, tick::Issues, tick::IssuesNoWarrants, {RisingIssues, FallingIssues}, F::Line, 2, V::Whole, U::Issues, {RisingIssuesLine, FallingIssuesLine}},
    {33, tick::Issues, tick::IssuesNoWarrants, {LimitUpIssues, LimitDownIssues}, F::Line, 2, V::Whole, U::Issues, {LimitUpIssuesLine, LimitDownIssuesLine}},
    {34, tick::IssueVolumes, tick::IssueVolumesNoWarrants, {RisingVolume, FallingVolume}, F::Line, 2, V::Amount, U::None, {RisingAmountLine, FallingAmountLine}},
    {36, tick::FundFlow, 0, {MinuteTotalVolume, field::MarketTotalVolume}, F::FundFlow, 1, V::Ratio, U::Percent, {SectorVolumeLine, MarketVolumeLine}, 36},
    {37, kStatistics, 0, {}, F::Basis, 1, V::Price, U::None},
    {38, tick::Orders, 0, kOrderVolumes, F::Line, 2, V::Scaled, U::Volume, {BidContractsLine, AskContractsLine}},
    {40, tick::Orders, 0, kOrderVolumes, F::DifferenceIfA, 1, V::Scaled, U::Volume, {BidContractsLine, AskContractsLine, BidSurplusLine}},
    {41, tick::Orders, 0, kOrderCounts, F::Line, 2, V::Scaled, U::Orders, {BidOrdersLine, AskOrdersLine}},
    {42, tick::Orders, 0, kOrderSizes, F::OrderSize, 2, V::Hundredths, U::Contracts, {BidContractSizeLine, AskContractSizeLine}},
    {44, tick::Minutes, 0, {}, F::InnerValue, 1, V::InnerValue, U::None},
    {45, tick::Orders, tick::OrdersAll, kOrderCounts, F::Line, 3, V::Scaled, U::Orders, {BidOrdersLine, AskOrdersLine, TradesLine}},
    {46, tick::Orders, 0, kOrderCounts, F::RatioOfBoth, 1, V::Ratio, U::Percent, {TextId{}, TextId{}, BidRatioLine}, 45},
    {47, kStatistics, 0, {OuterVolume, InnerVolume}, F::SideSize, 2, V::Hundredths, U::Contracts, {OuterContractSizeLine, InnerContractSizeLine}},
    {49, tick::FiveLevels, 0, {FiveBidVolume, FiveAskVolume}, F::Line, 2, V::Scaled, U::Volume, {FiveBidContractsLine, FiveAskContractsLine}},
    {51, tick::OptionValues, 0, {0, 0, field::Delta}, F::Line, 1, V::Option, U::None},
    {52, tick::OptionValues, 0, {0, 0, field::Gamma}, F::Line, 1, V::Option, U::None},
    {53, tick::OptionValues, 0, {0, 0, field::Theta}, F::Line, 1, V::Option, U::None},
    {54, tick::OptionValues, 0, {0, 0, field::Vega}, F::Line, 1, V::Option, U::None},
    {55, tick::UnderlyingValues, 0, {0, 0, statistic::HistoricalVolatility}, F::Line, 1, V::OptionPercent, U::Percent},
    {56, tick::OptionValues, 0, {0, 0, statistic::ImpliedVolatility}, F::Line, 1, V::OptionPercent, U::Percent},
    {57, tick::OptionValues, 0, {0, 0, field::TheoryPrice}, F::Line, 1, V::Price, U::None},
    {58, tick::OptionValues, 0, {0, 0, field::Rho}, F::Line, 1, V::Option, U::None},
    {59, tick::UnderlyingValues, 0, {0, 0, statistic::PutCallRatio}, F::Line, 1, V::Option, U::None},
    {60, tick::OptionValues, 0, {0, 0, field::ExerciseChance}, F::Line, 1, V::OptionPercent, U::Percent},
    {61, tick::OptionValues, 0, {0, 0, field::ImpliedExerciseChance}, F::Line, 1, V::OptionPercent, U::Percent},
    {62, tick::OptionValues, 0, {0, 0, field::TimeValue}, F::Line, 1, V::InnerValue, U::None},
    {63, kStatistics, 0, {}, F::Spread, 1, V::Price, U::None},
    {64, tick::NetBuying, 0, {0, 0, field::NetBuying}, F::NetBuying, 1, V::Hundredths, U::None},
    {65, tick::OrdersAll, 0, {BidOrderVolume, TradedVolume}, F::Difference, 1, V::Scaled, U::Volume},
    {66, tick::OrdersAll, 0, {AskOrderVolume, TradedVolume}, F::Difference, 1, V::Scaled, U::Volume},
    {67, kStatistics, 0, {AskOrderVolume, BidOrderVolume}, F::LargeTraders, 1, V::Scaled, U::Volume},
    {68, kStatistics, 0, {BidOrderVolume, AskOrderVolume}, F::LargeTraders, 1, V::Scaled, U::Volume},
    {69, tick::FiveLevels, 0, {FiveBidVolume, FiveAskVolume}, F::Difference, 1, V::Scaled, U::Volume, {FiveBidLotsLine, FiveAskLotsLine}},
    {70, tick::FiveLevelsValid, 0, {FiveBidVolume, FiveAskVolume}, F::Difference, 1, V::Scaled, U::Volume, {ValidBidLotsLine, ValidAskLotsLine}},
    {71, tick::FiveLevelsHeavy, 0, {FiveBidVolume, FiveAskVolume}, F::Difference, 1, V::Scaled, U::Volume, {HeavyBidLotsLine, HeavyAskLotsLine}},
    {72, kStatistics, 0, {BidOrderVolume, AskOrderVolume}, F::LargeTraders, 1, V::Scaled, U::Volume},
    {73, kStatistics, 0, {field::FilledBids, field::FilledAsks}, F::Difference, 1, V::Scaled, U::Volume, {FilledBidsLine, FilledAsksLine}},
    {74, kStatistics, 0, {field::LargeOrders}, F::OrderFlow, 1, V::Whole, U::Lots},
    {75, kStatistics, 0, {field::SmallOrders}, F::OrderFlow, 1, V::Whole, U::Lots},
    {76, kStatistics, 0, {field::LargeOrders}, F::OrderFlowChange, 1, V::Whole, U::Lots},
    {77, kStatistics, 0, {field::SmallOrders}, F::OrderFlowChange, 1, V::Whole, U::Lots},
    {78, kStatistics, 0, {}, F::TradeSize, 1, V::Whole, U::Lots},
};
// clang-format on

// These read what their companions read.
struct RatioIndicator {
    int id;
    int companion;
    F formula;
    TextId name;
};
constexpr RatioIndicator kRatios[] = {
    {2, 1, F::Ratio, SideRatioLine},
    {4, 3, F::SideSizeRatio, SideSizeRatioLine},
    {6, 5, F::Ratio, BidRatioLine},
    {8, 7, F::Ratio, RisingRatioLine},
    {10, 9, F::Ratio, SideIssuesRatioLine},
    {12, 11, F::Ratio, SideAmountRatioLine},
    {14, 13, F::Ratio, BidRatioLine},
    {18, 17, F::OrderSizeRatio, OrderSizeRatioLine},
    {20, 19, F::Ratio, FiveAmountRatioLine},
    {24, 23, F::Ratio, BidRatioLine},
    {26, 25, F::Ratio, BidRatioLine},
    {28, 27, F::Ratio, BidRatioLine},
    {30, 29, F::Ratio, BidRatioLine},
    {32, 31, F::Ratio, RisingIssuesRatioLine},
    {35, 34, F::Ratio, RisingAmountRatioLine},
    {39, 38, F::RatioOfBoth, BidRatioLine},
    {43, 42, F::OrderSizeRatio, OrderSizeRatioLine},
    {48, 47, F::SideSizeRatio, SideContractRatioLine},
    {50, 49, F::Ratio, BidRatioLine},
};

constexpr auto kById = [] {
    std::array<Indicator, kLastId + 1> all;
    for (const Indicator& indicator : kIndicators)
        all[indicator.id] = indicator;
    for (const auto& [id, companion, formula, name] : kRatios) {
        const Indicator& lines = all[companion];
        all[id] = {id, lines.series, lines.marketSeries, lines.fields, formula, 1, V::Ratio, U::Percent};
        all[id].names[2] = name;
        all[id].companion = companion;
    }
    return all;
}();

bool IsOfContracts(int symbolType) { return symbolType == kTypeFuture || symbolType == kTypeOption; }

bool CountsInTenThousands(int symbolType)
{
    return symbolType == kTypeMarketIndex || symbolType == kTypeSectorIndex || symbolType == kTypeSubIndex;
}

CString WriteReal(double value, int decimals) { return Format(Format("%%.%df", decimals), value); }
} // namespace

bool Indicator::IsBars() const
{
    return formula == F::OrderFlow || formula == F::OrderFlowChange || formula == F::TradeSize;
}

int Indicator::GetSeries(int symbolType) const
{
    return symbolType == kTypeMarketIndex && marketSeries != 0 ? marketSeries : series;
}

const Indicator* FindIndicator(int id) { return id >= 1 && id <= kLastId ? &kById[id] : nullptr; }

CString GetIndicatorName(int id)
{
    constexpr int kFirstLate = 69;
    constexpr TextId kLateNames[] = {TickIndicator69,
                                     TickIndicator70,
                                     TickIndicator71,
                                     TickIndicator72,
                                     TickIndicator73,
                                     TickIndicator74,
                                     TickIndicator75,
                                     TickIndicator76,
                                     TickIndicator77,
                                     TickIndicator78};
    if (!FindIndicator(id)) return {};
    return id < kFirstLate ? TextId{TickIndicator1.value + id - 1} : kLateNames[id - kFirstLate];
}

bool IsFixedRangeIndicatorId(int id) { return FindIndicator(id) && FindIndicator(id)->companion != 0; }

std::vector<int> GetAvailableIndicators(int symbolType, int subType)
{
    switch (symbolType) {
    case kTypeStock: return {1, 2, 3, 4, 5, 6, 7, 8, 78};
    case kTypeMarketIndex:
        return {9,  10, 11, 12, 13, 14, 15, 45, 17, 18, 5,  6,  19, 20, 23,
                24, 25, 26, 27, 28, 29, 30, 31, 32, 33, 34, 35, 7,  8};
    case kTypeSectorIndex:
        return {9, 10, 11, 12, 5, 6, 19, 20, 23, 24, 25, 26, 27, 28, 29, 30, 31, 32, 33, 34, 35, 36, 7, 8};
    case kTypeIndex:
        if (subType != 1 && subType != 2) return {};
        [[fallthrough]];
    case kTypeSubIndex: return {9, 10, 11, 12, 31, 32, 33, 34, 35, 7, 8};
    case kTypeFuture:
        if (subType >= 301 && subType <= 304) return {1, 2, 47, 48, 7, 8, 37, 63};
        return {1, 2, 47, 48, 49, 50, 7, 8, 37, 63, 38, 39, 40, 41, 42, 43, 64, 73};
    case kTypeOption:
        return {1,  2,  47, 48, 49, 50, 7,  8,  38, 39, 40, 41, 42, 43, 44,
                62, 55, 60, 57, 51, 52, 53, 54, 58, 56, 61, 59, 64, 73};
    case kTypeOptionSpot: return {64};
    case kTypeEmergingIndex: return {13, 14, 15, 45, 17, 18, 31, 32, 34, 35, 7, 8};
    case kTypeEmergingStock: return {7, 8, 78};
    case kTypeForeignFuture: return {37, 63, 7, 8};
    default: return {};
    }
}

int GetShownIndicator(const CStockAttr& symbol, int chosen)
{
    const std::vector<int> offered = GetAvailableIndicators(symbol.GetSymbolType(), symbol.GetSubType());
    for (const int id : {chosen, fnSymbolTypeGetInt(symbol.GetSymbolType(), kStoredChoice)}) {
        if (std::ranges::count(offered, id) > 0) return id;
    }
    return offered.empty() ? 0 : offered.front();
}

bool StoreIndicator(int symbolType, int chosen) { return fnSymbolTypeSetInt(symbolType, kStoredChoice, chosen); }

std::array<CString, 3> GetIndicatorLineNames(const Indicator& indicator, int symbolType)
{
    if (indicator.id == 1 && IsOfContracts(symbolType)) return {OuterContractsLine, InnerContractsLine};
    std::array<CString, 3> names;
    for (std::size_t line = 0; line < names.size(); ++line) {
        if (indicator.names[line].value != 0) names[line] = indicator.names[line];
    }
    if (indicator.lines == 1 && names[2].empty()) names[2] = GetIndicatorName(indicator.id);
    return names;
}

CString FormatIndicatorValue(const Indicator& indicator, const CStockKey& key, double value, Precision precision)
{
    const int type = key.GetSymbolType(), more = precision == Precision::Cursor ? 1 : 0;
    const bool isExact = precision == Precision::Exact;
    switch (indicator.value) {
    case V::Ratio: return WriteReal(value, !isExact ? more : indicator.formula == F::FundFlow ? 4 : 2);
    case V::Scaled: return CountsInTenThousands(type) ? WriteReal(value / 10'000, 2 + more) : WriteReal(value, more);
    case V::Volume:
        return type == kTypeEmergingStock ? WriteReal(value, 0) : FormatFieldValue(key, field::Volume, value);
    case V::Amount: return type == kTypeEmergingIndex ? WriteReal(value, more) : WriteReal(value / 10'000, 2 + more);
    case V::Whole: return WriteReal(value, isExact && indicator.formula == F::TradeSize ? 3 : more);
    case V::Hundredths: return WriteReal(value, 2 + more);
    case V::Option: return WriteReal(value / 10'000, 4);
    case V::OptionPercent: return WriteReal(value / 100, 2);
    default: return WriteReal(value / std::pow(10, key.GetDecimalPt()), key.GetDecimalPt());
    }
}

CString GetIndicatorUnitText(const Indicator& indicator, const CStockKey& key)
{
    const int type = key.GetSymbolType();
    if (indicator.value == V::Volume) return GetVolumeUnitText(key);
    if (indicator.value == V::Amount) return type == kTypeEmergingIndex ? TenThousand : HundredMillion;
    switch (indicator.unit) {
    case U::Volume: return IsOfContracts(type) ? ContractUnit : CountsInTenThousands(type) ? TenThousandLots : LotUnit;
    case U::Orders: return CountsInTenThousands(type) ? TenThousandOrders : OrdersUnit;
    case U::Lots: return LotUnit;
    case U::Contracts: return ContractUnit;
    case U::Issues: return IssuesUnit;
    case U::Percent: return "%";
    default: return {};
    }
}
