// A day of signals through a pane's filter, against what the customer may wait.
#include "RvProxy/testing/MarketHost.h"
#include "alerts/signals/SignalFilter.h"
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"

namespace
{
// Each symbol gets 100 of the 50,000 signals.
constexpr int kSymbols = 500;
constexpr int kSignals = 50'000;

void FilterSignals(benchmark::State& state)
{
    std::vector<FeedSymbol> symbols;
    for (int number = 0; number < kSymbols; ++number)
        symbols.push_back(MakeStock(std::to_string(1000 + number) + ".TW", "股票"));
    const MarketHost market(symbols);
    Signals signals;
    for (int i = 0; i < kSignals; ++i) {
        CSignalItem signal{.trade = {.symbol = symbols[static_cast<std::size_t>(i % kSymbols)].id,
                                     .time = 32'400 + i / 4,
                                     .price = 5'000 + i % 100,
                                     .volume = i % 300,
                                     .referencePrice = 5'000},
                           .list = "AL000134.TW",
                           .serial = i};
        signals.push_back(std::make_shared<const CSignalItem>(std::move(signal)));
    }
    SignalChoice choice;
    // Both limits lie inside the ranges made above, 5,010 within 5,000 to 5,099 and 100 within 0
    // to 299.
    choice.limits[kTaiwan] = {.byPrice = true, .price = 5'010, .rise = {true, 0, 1}};
    choice.conditions = {{.market = kExchTW, .kind = kVolumeCondition, .isEnabled = true, .values = {100}}};
    const CSignalFilter filter(choice);
    for (auto _ : state) {
        const auto began = std::chrono::steady_clock::now();
        // The result is handed on so that the call can't be dropped as unused. It is a temporary,
        // so its destruction falls within the time too.
        benchmark::DoNotOptimize(filter.FilterSignals(signals));
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count());
    }
}

const Comparison filtering{
    "50,000 signals through a pane's filter", 1, FilterSignals, LetPass<100>, Comparison::Clock::Own};
} // namespace
