// The views that the page of a symbol can show. The program has one when its class has a record; its name stands in
// ViewKinds.cpp, and nothing else names it.
#pragma once

#include "core/Text.h"

#include <vector>

namespace tickview
{
// Pages, the configuration and typed codes store these numbers.
enum Kind : int {
    None = 0,
    Chart = 1,
    Quote = 2,
    Trades = 3,
    PriceVolumeTable = 4,
    PriceVolumeChart = 5,
    Levels = 6,
    BidAskTable = 7,
    Candles = 8,
    News = 9,
    BidAskChart = 12,
    OpeningBidAsk = 13,
    Derived = 18,
    Compared = 19,
    VolumeTable = 21,
    Benchmark = 26,
    QuickWatch = 27,
    DerivedOrders = 28,
    BestFive = 30,
    OddLotQuote = 31,
    PriceVolumeAnalysis = 37,
    HongKong = 38,
    Integrated = 39,
    IntegratedTwo = 40,
    MatchStatistics = 42,
    BlockTrades = 43,
    CombinedBlockTrades = 44,
    RelatedWarrants = 45,
    RelatedFutures = 46,
    PreMarket = 47,
    TrialMatches = 49,
    HistoricalChart = 51,
    OddLotChart = 52,
    OddLotTrades = 53,
};
inline constexpr int kLast = 53;
} // namespace tickview

// Empty for a number that is no kind.
std::string_view GetViewClassName(int kind);
CString GetViewName(int kind);
bool HasView(int kind);

// Those that the program has, related ones side by side.
std::vector<int> GetViewKindOrder();

// It would show the trades or orders of Hong Kong that a customer without real-time data must not see.
bool NeedsRealTime(int kind);
