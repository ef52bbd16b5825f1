// The comparison of a strategy with four legs, two of which end later, over 40 strikes. The baseline values every leg
// once at each level that the index may reach.
#include "benchmarks/Comparison.h"
#include "trade/strategies/rules/StrategyFigures.h"

namespace
{
// The strikes used run from 18,000 to 22,100 and the levels from 17,700 to 22,299, so the reach
// must grow with kStrikes if the levels are still to pass the highest strike.
constexpr int kStrikes = 40, kReach = 4600;
constexpr IndexNow kIndex{.price = 20'000, .optionVolatility = 0.2, .volatility = 0.2, .date = 20261228};

strategyfigures::Item MakeLeg(bool isBought, bool isCall, double strike, int days)
{
    return {.isBought = isBought, .price = 300, .isCall = isCall, .strike = strike, .days = days, .moneyPerPoint = 50};
}

// Each strike has a bought leg of 60 days against a sold one of 30 days, the calls 200 points
// above the puts. Place 39, the last, gives puts at 21,900 and calls at 22,100.
std::array<strategyfigures::Item, 4> MakeStrategy(int place)
{
    constexpr int kNear = 30, kLater = 60;
    const double strike = 18'000 + 100 * place;
    return {MakeLeg(true, true, strike + 200, kLater),
            MakeLeg(false, true, strike + 200, kNear),
            MakeLeg(true, false, strike, kLater),
            MakeLeg(false, false, strike, kNear)};
}

const Comparison strategies(
    "The comparison of a strategy at 40 strikes", 2,
    [](benchmark::State& state) {
        for (auto _ : state)
            for (int place = 0; place < kStrikes; ++place)
                benchmark::DoNotOptimize(strategyfigures::Calculate(MakeStrategy(place), kIndex, 2));
    },
    [](benchmark::State& state) {
        // One iteration values 40 strikes x 4 legs x 4,600 levels, which is 736,000 prices. A leg
        // of 30 days enters as 30 / 365, about 0.082 years. DoNotOptimize keeps the compiler from
        // dropping prices that nobody reads.
        for (auto _ : state)
            for (int place = 0; place < kStrikes; ++place)
                for (const strategyfigures::Item& leg : MakeStrategy(place))
                    for (int level = 0; level < kReach; ++level)
                        benchmark::DoNotOptimize(GetTheoryPrice({.isCall = leg.isCall,
                                                                 .spot = 17'700.0 + level,
                                                                 .strike = leg.strike,
                                                                 .years = leg.days / 365.0},
                                                                kIndex.volatility));
    });
} // namespace
