// What strategies earn, lose and depend on, at the prices of the market.
#pragma once

#include "kyTrade/OptionCalcEng.h"
#include "trade/strategies/rules/StrategyRules.h"

class COrder;

// What hangs on the index alone. Without its price or volatility nothing can be reckoned.
struct IndexNow {
    static IndexNow Read();

    double price = 0;
    double optionVolatility = 0; // by which options are valued; both are fractions of a year
    double volatility = 0;       // by which it moves itself
    int date = 0;
};

namespace strategyfigures
{
using Item = OptionCalcEng::COptionCalcEng::Item;

// None while the price or the size of the contract is missing.
std::optional<Item> MakeItem(const CSymbolInfoFutOpt& contract, Lm_BS side, int volume, double price, int date,
                             double moneyPerPoint);
// At its own price; an order at the market at what the market pays now.
std::optional<Item> MakeItem(const COrder& order, const IndexNow& index);

// Holding days: 0 until the first leg ends. Ranges: how far the index may move, in deviations.
std::optional<OptionCalcEng::StatData> Calculate(std::span<const Item> items, const IndexNow& index, double ranges,
                                                 int holdingDays = 0, OptionCalcEng::Series* series = nullptr);
// One of each, at the last prices. None while one has no price, or where none is an option.
std::optional<OptionCalcEng::StatData> Calculate(const CStrategyPack& pack, const IndexNow& index, double ranges);
} // namespace strategyfigures
