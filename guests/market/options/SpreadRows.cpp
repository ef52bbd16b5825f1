/*
 * Pairs option rows into spreads of two legs and reckons what each costs, wins and loses. Rows are
 * paired by place, so they must come in rising order of strike for the first leg to be the lower
 * one. The direction alone decides which leg is bought: the lower strike if bullish, the higher if
 * bearish, for calls and puts alike. Money that comes in is positive, money that goes out
 * negative.
 */
#include "market/options/SpreadRows.h"

#include <cmath>

using Strategy = COptionModeData::Strategy;

const SpreadLeg& SpreadRow::GetBought(Strategy strategy) const { return IsBullish(strategy) ? first : second; }
const SpreadLeg& SpreadRow::GetSold(Strategy strategy) const { return IsBullish(strategy) ? second : first; }

std::vector<SpreadRow> MakeSpreadRows(const std::vector<OptionRow>& rows, int gap, Strategy strategy)
{
    const bool isCall = IsOfCalls(strategy);
    std::vector<SpreadRow> spreads;
    // Written as a sum, because rows.size() - gap would wrap around to a huge number where the gap
    // exceeds the rows.
    for (std::size_t place = 0; place + gap < rows.size(); ++place) {
        const OptionRow &lower = rows[place], &higher = rows[place + gap];
        if (lower.GetSymbol(isCall).empty() || higher.GetSymbol(isCall).empty()) continue;
        spreads.push_back({{lower.GetSymbol(isCall), lower.strike}, {higher.GetSymbol(isCall), higher.strike}});
    }
    return spreads;
}

SpreadValues ReckonSpread(Strategy strategy, const SpreadRow& row, const SpreadPrices& first,
                          const SpreadPrices& second)
{
    SpreadValues values;
    values.fill(kNoReal);
    const double width = ToDouble(row.second.strike) - ToDouble(row.first.strike);
    const bool isBullish = IsBullish(strategy), isOfCalls = IsOfCalls(strategy);
    const SpreadPrices &bought = isBullish ? first : second, &sold = isBullish ? second : first;

    // Closing needs only these two prices, so it is set before the return below: a spread that
    // cannot be opened may still be closed.
    if (bought.bid != kNoReal && sold.ask != kNoReal) values[spread::ClosingPrice] = bought.bid - sold.ask;
    if (sold.bid == kNoReal || bought.ask == kNoReal) return values;

    // What opening it brings in. Where it costs, that is all that can be lost.
    const double income = sold.bid - bought.ask;
    // True for bull calls and bear puts. With strikes 100 and 110 and calls at 6/6.5 and 2/2.5,
    // bull calls bring in 2 - 6.5 = -4.5; they lose at most that and win at most 10 - 4.5 = 5.5.
    const bool isPaid = isBullish == isOfCalls;
    values[spread::Price] = income;
    values[spread::MostLoss] = isPaid ? income : income - width;
    values[spread::MostProfit] = isPaid ? width + income : income;
    const double way = isPaid ? -income : income;
    // Calls break even above the lower strike, puts below the higher one, by the amount paid or
    // received.
    values[spread::BreakEven] = isOfCalls ? ToDouble(row.first.strike) + way : ToDouble(row.second.strike) - way;
    // With nothing to lose there is no ratio, and it stays missing.
    if (values[spread::MostLoss] != 0)
        values[spread::Reward] = values[spread::MostProfit] / std::abs(values[spread::MostLoss]);
    return values;
}
