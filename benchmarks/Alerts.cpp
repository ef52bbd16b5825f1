// A customer's alerts beside a busy market, against what they may take.
#include "RvProxy/testing/MarketHost.h"
#include "alerts/price/KyAlertMgr.h"
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "testing/TestProgram.h"
#include "ui/Popup.h"

namespace
{
constexpr int kSymbols = 1'000;
constexpr int kChanges = 20'000;

double GetSecondsSince(std::chrono::steady_clock::time_point began)
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
}

std::vector<FeedSymbol> MakeSymbols()
{
    std::vector<FeedSymbol> symbols;
    for (int number = 0; number < kSymbols; ++number)
        symbols.push_back(MakeStock(std::to_string(1000 + number) + ".TW", "股票"));
    return symbols;
}

void SetPrice(TestFeed& feed, const CString& symbol, int price)
{
    Fields quote;
    // Prices count in hundredths, so 10000 is 100.00. The high never lies below 10100, while a
    // price of 10200 raises it to 10200.
    for (const FieldValue& value : {FieldValue{field::Price, price}, FieldValue{field::High, std::max(price, 10100)}})
        quote.Set(value);
    feed.SetQuote(symbol, quote);
}

// A second of changes, none of which meets an alert.
void WatchChanges(benchmark::State& state)
{
    MarketHost market(MakeSymbols());
    AlertMap alerts;
    CAlertWatch watch;
    for (const FeedSymbol& symbol : market.feed.symbols)
        alerts[symbol.id] = {{.value = "150"}};
    // The alerts wait for 150 and the prices stay at 100, so no look ends in a notice. Settle lets
    // the first quotes through before the clock starts.
    watch.Arm(alerts);
    for (const FeedSymbol& symbol : market.feed.symbols)
        SetPrice(market.feed, symbol.id, 10000);
    market.Settle();
    for (auto _ : state) {
        const auto began = std::chrono::steady_clock::now();
        // Goes round the 1,000 symbols, so each is looked at 20 times per run.
        for (int change = 0; change < kChanges; ++change)
            benchmark::DoNotOptimize(watch.Look(market.feed.symbols[static_cast<std::size_t>(change % kSymbols)].id));
        state.SetIterationTime(GetSecondsSince(began));
    }
}

// The middle one of some alerts, from the trade to the notice on the screen.
double ShowAlert()
{
    constexpr int kAlerts = 4; // more would only be counted in one notice
    const auto feed = std::make_shared<TestFeed>();
    feed->symbols = MakeSymbols();
    CTestProgram program(feed);
    program.LogIn("1000.TW");
    std::vector<double> times;
    for (int number = 0; number < kAlerts; ++number) {
        const CString& symbol = feed->symbols[static_cast<std::size_t>(number)].id;
        // The price must lie below the alert's 101 before the alert is added; the step to 102.00
        // then meets it.
        SetPrice(*feed, symbol, 10000);
        GetKyAlertMgr()->AddAlert(symbol, {.value = "101"});
        // Notices of earlier rounds may still be on the screen, so the wait is for one more than
        // now.
        const auto shown = CPopup::GetShown().size();
        const auto began = std::chrono::steady_clock::now();
        SetPrice(*feed, symbol, 10200);
        // A notice that does not come counts as a full second, far beyond the 100 ms allowed.
        if (!Await([shown] { return CPopup::GetShown().size() > shown; })) return 1;
        times.push_back(GetSecondsSince(began));
    }
    std::ranges::sort(times);
    // Of four sorted times this is the third, the slower of the two in the middle.
    return times[kAlerts / 2];
}

// 5 % of a second.
const Comparison watching{
    "1,000 alerts beside 20,000 changes a second", 1, WatchChanges, LetPass<50>, Comparison::Clock::Own};
const Comparison showing{"From a trade to its alert", 1, MeasureOnce<ShowAlert>, LetPass<100>, Comparison::Clock::Own};
} // namespace
