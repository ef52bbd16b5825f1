/*
 * Sums open positions into volumes, an average price and a profit, leaving out those with two
 * legs.
 */
#include "trade/quick/PositionSum.h"

CPositionSum CPositionSum::Add(const std::vector<COrder>& positions)
{
    CPositionSum sum;
    double cost = 0;
    for (const COrder& position : positions) {
        if (HasTwoLegs(position.TT)) continue;
        (position.BS == Lm_BS::Buy ? sum.buys : sum.sells) += position.Vol;
        cost += position.MatchAvgPrice * position.Vol;
    }
    // Weighted over both sides: 2 bought at 100 and 1 sold at 103 give 303 / 3 = 101. Without
    // positions it stays 0, and nothing is divided by 0.
    if (!sum.IsEmpty()) sum.average = cost / (sum.buys + sum.sells);
    return sum;
}

double CPositionSum::GetProfit(const std::vector<COrder>& positions, double price, double perPoint)
{
    double bought = 0, sold = 0;
    for (const COrder& position : positions) {
        if (HasTwoLegs(position.TT)) continue;
        const double gain = (price - position.MatchAvgPrice) * perPoint * position.Vol;
        if (position.BS == Lm_BS::Buy) bought += gain;
        else sold -= gain;
    }
    return (std::abs(bought) < 1 ? 0 : bought) + (std::abs(sold) < 1 ? 0 : sold);
}
