/*
 * Prepares the figures of a strategy for COptionCalcEng. IndexNow::Read takes one snapshot of the
 * index, MakeItem turns a contract or an order into an Item, and Calculate hands the items and the
 * snapshot to the engine. An item that lacks a price, a money value or a valid date becomes
 * nullopt, and for a pack that means no result.
 */
#include "trade/strategies/rules/StrategyFigures.h"

#include "core/Time.h"
#include "kyTrade/Order.h"
#include "kyTrade/StockMgr2.h"
#include "trade/strategies/rules/RuleBase.h"

using namespace OptionCalcEng;

namespace
{
} // namespace

IndexNow IndexNow::Read()
{
    const CStockKey* const index = StockMgr()->GetPoolStockKey(kIndexOptions);
    // Without the key the snapshot keeps its defaults.
    if (!index) return {};
    CString text;
    // A negative volatility is raised to 0 here, so it cannot reach the engine.
    const double ofOptions = std::max(GetOptionVolatility(*index), 0.0);
    // A field of 18.5 becomes 0.185. If it is not above zero, the volatility of the options is
    // used instead.
    const double own = index->GetDoubleFieldString(field::IndexVolatility, text) / 100;
    return {.price = indexoptions::GetIndexPrice(),
            .optionVolatility = ofOptions,
            .volatility = own > 0 ? own : ofOptions,
            .date = CMarket::Get().GetTradingDate(kExchTF)};
}

namespace strategyfigures
{
std::optional<Item> MakeItem(const CSymbolInfoFutOpt& contract, Lm_BS side, int volume, double price, int date,
                             double moneyPerPoint)
{
    // GetLivePrice gives 0 on a dead line, so such legs are turned away here.
    if (price <= 0 || moneyPerPoint <= 0 || !IsValidDate(date)) return std::nullopt;
    return Item{.isOption = contract.isOption,
                .isBought = side == Lm_BS::Buy,
                .price = price,
                .volume = volume,
                .isCall = contract.isCall,
                .strike = contract.strike,
                .days = std::max(CountDays(date, contract.lastTradingDate), 0),
                .moneyPerPoint = moneyPerPoint};
}

std::optional<Item> MakeItem(const COrder& order, const IndexNow& index)
{
    const CFutOptSymbolArray& contracts =
        order.DealType == Lm_DEAL::Futures ? StockMgr()->arrFutures : StockMgr()->arrOption;
    const ContractPtr contract = contracts.GetFutOptSymbolInfo(order.ProdID);
    if (!contract) return std::nullopt;
    // An order with its own price is valued at that, not at the market.
    const double price = HasOwnPrice(order.PT) ? order.Price : indexoptions::GetLivePrice(order.ProdID);
    return MakeItem(*contract, order.BS, order.Vol, price, index.date, CStockMgr2::GetMoneyPerPoint(order.ProdID));
}

std::optional<StatData> Calculate(std::span<const Item> items, const IndexNow& index, double ranges, int holdingDays,
                                  Series* series)
{
    return COptionCalcEng().CalcStrategyStat(items,
                                             {.spot = index.price,
                                              .optionVolatility = index.optionVolatility,
                                              .spotVolatility = index.volatility,
                                              .ranges = ranges,
                                              .holdingDays = holdingDays},
                                             series);
}

std::optional<StatData> Calculate(const CStrategyPack& pack, const IndexNow& index, double ranges)
{
    std::vector<Item> items;
    for (const auto& [contract, side] : pack.legs) {
        const std::optional<Item> item = MakeItem(*contract,
                                                  side,
                                                  1,
                                                  indexoptions::GetLivePrice(contract->symbol),
                                                  index.date,
                                                  CStockMgr2::GetMoneyPerPoint(contract->symbol));
        // One leg that cannot be valued drops the whole pack, as figures for the rest would
        // describe another strategy.
        if (!item) return std::nullopt;
        items.push_back(*item);
    }
    // Turns away packs of futures alone, and also empty ones, for which none_of is true.
    if (std::ranges::none_of(items, &Item::isOption)) return std::nullopt;
    return Calculate(items, index, ranges);
}
} // namespace strategyfigures
