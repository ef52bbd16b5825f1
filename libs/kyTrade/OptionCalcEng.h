// What a strategy of options and futures on one underlying earns or loses, over the levels that it may reach.
#pragma once

#include "kyStock/OptionValues.h"

#include <span>
#include <vector>

namespace OptionCalcEng
{
// In money, and at the end of the holding period.
struct StatData {
    double premium = 0; // less than 0: he pays it
    double expectedReturn = 0;
    double profitProbability = 0; // 0 to 1

    // Within the range of levels, and beyond it where the result has a limit.
    double profitTarget = 0; // the most that it earns
    double targetLevel = 0;
    double maximumRisk = 0; // the most that it loses
    double riskLevel = 0;
    bool losesOnlyBeyond = false;   // no risk within the range, but one without limit beyond it
    bool earnsOnlyBeyond = false;   // the same of gains
    std::vector<double> breakEvens; // rising, wherever they lie
};

// A run for each leg, and last one for the whole. Point i of a run is at the level `lowest + i`.
struct Series {
    int lowest = 0;
    int highest = 0;
    std::vector<std::vector<double>> payOff;
    // Of today. A leg's are those of one contract, negative when sold; the whole counts in the smallest contract.
    std::vector<std::vector<OptionGreeks>> greeks;
};

class COptionCalcEng
{
public:
    struct Item {
        bool isOption = true; // or a future
        bool isBought = true;
        double price = 0;
        int volume = 1;
        bool isCall = true;
        double strike = 0;
        int days = 0; // that it has left
        double moneyPerPoint = 1;
    };

    // Volatilities are fractions of a year: 0.25 is 25%.
    struct Outlook {
        double spot = 0;
        double optionVolatility = 0; // by which options are valued before their end
        double spotVolatility = 0;   // by which the underlying moves
        double ranges = 2;           // the levels reach so many standard deviations to each side
        int holdingDays = 0;         // 0: until the first leg ends
    };

    void Set_RisklessR(double rate) { rate_ = rate; }

    // None without legs, without the underlying's price or without a volatility.
    std::optional<StatData> CalcStrategyStat(std::span<const Item> items, const Outlook& outlook,
                                             Series* series = nullptr) const;

private:
    double rate_ = OptionTerms().rate;
};
} // namespace OptionCalcEng
