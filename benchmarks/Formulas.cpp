/*
 * Times technical indicators over 100,000 made-up bars, each against a running average of the
 * closes written out by hand. All bodies read the same bars, which GetBars makes once and keeps.
 * Calculate and FindMiddles work through the whole series in every iteration, while
 * RecalculateLastBar fills its results first and then repeats the newest bar alone. That one is
 * compared with itself on a shorter series, to show that its cost does not grow with the history.
 * The objects at the end register everything while the program starts.
 */
#include "benchmarks/Comparison.h"
#include "formulas/Average.h"
#include "formulas/Band.h"
#include "formulas/Directional.h"
#include "formulas/Momentum.h"
#include "formulas/Stochastic.h"
#include "formulas/Strength.h"
#include "formulas/Window.h"

#include <random>

namespace
{
constexpr int kBars = 100'000;

// Bars whose price walks at random.
const std::vector<CKBar>& GetBars()
{
    static const std::vector<CKBar> bars = [] {
        std::vector<CKBar> made(kBars);
        // The fixed seed gives the same walk in every run, so that ratios from different runs can
        // be compared.
        std::mt19937 random(7);
        const auto pick = [&](int most) { return static_cast<int>(random() % static_cast<unsigned>(most + 1)); };
        int close = 100'000;
        for (CKBar& bar : made) {
            const int open = close;
            // A step lies between -200 and 200, and the floor of 1,000 keeps prices positive: even
            // the low, up to 100 beneath, stays at 900 or more.
            close = std::max(1'000, close + pick(400) - 200);
            bar.SetDate(20260101);
            bar.SetOpen(open);
            bar.SetHigh(std::max(open, close) + pick(100));
            bar.SetLow(std::min(open, close) - pick(100));
            bar.SetClose(close);
            bar.SetVolume(pick(10'000));
        }
        return made;
    }();
    return bars;
}

// Into new results, as for a chart that opens.
template <WholeFormula formula, int... params>
void Calculate(benchmark::State& state)
{
    // The array's type and size are deduced from the parameters, so at least one must be given.
    const std::array list = {params...};
    for (auto _ : state) {
        CTAResults results(kBars);
        formula(GetBars(), results, list);
    }
}

// What lines of Ichimoku are made of.
template <int days>
void FindMiddles(benchmark::State& state)
{
    const std::vector<CKBar>& bars = GetBars();
    for (auto _ : state) {
        CTAResults results(kBars);
        // The range carries its state from bar to bar, so each pass needs a new one and feeds it
        // every index in rising order.
        MovingRange range(bars, days, 0);
        for (int i = 0; i < kBars; ++i) {
            range.Take(i);
            results[i].SetValue(range.GetMiddle(), 0);
        }
    }
}

// What a trade changes on a live chart: the newest bar, for a line out of each family.
template <int count>
void RecalculateLastBar(benchmark::State& state)
{
    struct Line {
        RangeFormula* formula;
        std::vector<int> params;
        CTAResults results{count};
    };
    std::vector<Line> lines = {{CalcMA, {20, 1, PriceClose}},
                               {CalcBBand, {20, 200, 200, 3}},
                               {CalcKDRange, {9, 3, 3}},
                               {CalcTRIXRange, {9, 15}},
                               {CalcPsyRange, {12, 24}}};
    const KBars bars = KBars(GetBars()).first(count);
    // One full pass outside the clock. The timed calls replace only the last result, and a formula
    // such as the exponential average builds on the ones before it.
    for (Line& line : lines)
        line.formula(bars, line.results, line.params, count, 0, count);
    for (auto _ : state)
        for (Line& line : lines)
            line.formula(bars, line.results, line.params, count, count - 1, count);
}

// The plain way to a simple average.
void AverageCloses(benchmark::State& state)
{
    // One addition and one subtraction serve each bar, however long the average: at bar 20 the sum
    // takes in bar 20 and drops bar 0, leaving bars 1 to 20.
    constexpr int kDays = 20;
    const std::vector<CKBar>& bars = GetBars();
    for (auto _ : state) {
        std::vector<double> averages(kBars);
        double sum = 0;
        for (int i = 0; i < kBars; ++i) {
            sum += bars[i].GetClose();
            if (i >= kDays) sum -= bars[i - kDays].GetClose();
            averages[i] = sum / kDays;
        }
        // Without these two the compiler could drop the loop, as nobody reads the averages.
        benchmark::DoNotOptimize(averages.data());
        benchmark::ClobberMemory();
    }
}

struct Limit {
    const char* name;
    double limit;
    void (*formula)(benchmark::State&);
};
// Only the first row names its type: the list's element type is deduced from it, and the bare
// braces that follow could not supply one.
const std::vector<Comparison> comparisons = [] {
    std::vector<Comparison> made;
    for (const Limit& limit : {
             Limit{"Simple average", 4, Calculate<CalcWhole<CalcMA>, 20, 0, PriceClose>},
             {"Exponential average", 4, Calculate<CalcWhole<CalcMA>, 20, 1, PriceClose>},
             {"Weighted average", 4, Calculate<CalcWhole<CalcMA>, 20, 2, PriceClose>},
             {"Average channel", 6, Calculate<CalcWhole<CalcMAChannel>, 10, 3, 3, 1>},
             {"Bollinger bands", 13, Calculate<CalcWhole<CalcBBand>, 20, 200, 200, 3>},
             {"MACD", 10, Calculate<CalcWhole<CalcMACDRange>, 12, 26, 9>},
             {"RSI", 10, Calculate<CalcRSI, 6, 12>},
             {"Directional movement", 20, Calculate<CalcDMI, 14>},
             {"Highest and lowest prices", 6, FindMiddles<20>},
             {"Williams %R", 17, Calculate<CalcWilliamsR, 14, 28, 42>},
             {"KD", 10, Calculate<CalcWhole<CalcKDRange>, 9, 3, 3>},
             {"KDJ", 10, Calculate<CalcWhole<CalcKDJRange>, 9, 3, 3, 1>},
         })
        made.emplace_back(limit.name, limit.limit, limit.formula, AverageCloses);
    return made;
}();

const Comparison newestBar{
    "Newest of 100,000 bars, against 1,000", 2, RecalculateLastBar<kBars>, RecalculateLastBar<1'000>};
} // namespace
