// From what he thinks of the market to a strategy: what the wizards know.
#pragma once

#include "core/Ids.h"
#include "trade/strategies/rules/RuleBase.h"

enum class MarketView { RisesFar, Rises, Sideways, Falls, FallsFar, Unclear };

struct StrategyAdvice {
    TextId name;              // "无法找到策略" when the pack has no legs
    const char* picture = ""; // the rule that has it
    CStrategyPack pack;
};

// In the contracts of this month, around this strike.
StrategyAdvice RecommendStrategy(const COptSymbolList& month, double strike, MarketView view, VolatilityView volatility,
                                 ExpiryClass expiry);
StrategyAdvice RecommendStrategy(StrategyMonth month, MarketView view,
                                 VolatilityView volatility); // as the market is now

// --- A view in more detail, and the numbers that belong to it
enum class Outlook { Bullish, Bearish, Sideways, Breakout, Unclear };

enum class OutlookNumber { Target, Days, Range, Support, Resistance };

struct OutlookDetail {
    TextId name;
    std::array<std::optional<OutlookNumber>, 2> numbers{};
};
std::span<const OutlookDetail> GetOutlookDetails(Outlook outlook);

struct OutlookNumbers {
    int level = 0; // target, support or resistance
    int days = 0;
    int low = 0;
    int high = 0;

    bool IsValid(const OutlookDetail& detail) const;
};

// The price and the days that the contracts have left are missing where the market has not told them.
MarketView ClassifyView(Outlook outlook, int detail, const OutlookNumbers& numbers, double price, int daysLeft);
