// How much of its market's turnover a stock or a sector usually has: the average of the last ten trading days.
#pragma once

#include "exchange/Model.h"

#include <map>

namespace house
{
class AverageShares
{
public:
    double Of(const Model& model, int place, int day); // 0 of a security without a market

private:
    struct MarketDays {
        int day = 0;
        std::vector<double> turnovers;
    };
    std::map<char, MarketDays> markets_; // by board
};
} // namespace house
