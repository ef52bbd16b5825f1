// Vertical spreads of two calls or two puts, and what each costs, wins and loses.
#pragma once

#include "market/options/OptionChain.h"
#include "market/options/OptionModeData.h"

#include <array>

class CStockKey;

struct SpreadLeg {
    CString symbol;
    CString strike;
};

namespace spread
{
enum Column : int {
    MostLoss,
    MostProfit,
    Reward, // profit by loss
    BreakEven,
    ClosingPrice,
    Price,
    BoughtAsk,
    BoughtVolume,
    BoughtStrike,
    SoldStrike,
    SoldBid,
    SoldVolume,
    kColumnCount,
};
}

struct SpreadPrices {
    double bid = kNoReal;
    double ask = kNoReal;
};

// The lower strike is the first leg.
struct SpreadRow {
    SpreadLeg first;
    SpreadLeg second;

    const SpreadLeg& GetBought(COptionModeData::Strategy strategy) const;
    const SpreadLeg& GetSold(COptionModeData::Strategy strategy) const;
};

constexpr bool IsOfCalls(COptionModeData::Strategy strategy)
{
    return strategy == COptionModeData::BullCalls || strategy == COptionModeData::BearCalls;
}
constexpr bool IsBullish(COptionModeData::Strategy strategy)
{
    return strategy == COptionModeData::BullCalls || strategy == COptionModeData::BullPuts;
}

// Each strike with the one that lies so many strikes above it; only where both series exist.
std::vector<SpreadRow> MakeSpreadRows(const std::vector<OptionRow>& rows, int gap, COptionModeData::Strategy strategy);

// The columns up to Price; what needs a missing price is missing.
using SpreadValues = std::array<double, spread::Price + 1>;
SpreadValues ReckonSpread(COptionModeData::Strategy strategy, const SpreadRow& row, const SpreadPrices& first,
                          const SpreadPrices& second);
