// The option chain: 200 strikes with their greeks, all in view, under 5,000 changes a second; and another month.
#include "RvProxy/DataSets.h"
#include "RvProxy/Market.h"
#include "RvProxy/testing/TestFeed.h"
#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "market/options/OptionPaneWnd.h"
#include "testing/TestPage.h"
#include "testing/TestProgram.h"

#include <random>
#include <thread>

namespace
{
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr int kStrikes = 200;
constexpr int kMonths = 3;
constexpr int kChanges = 5'000; // a second
constexpr const char* kProduct = "TXO00.TF";

// The strike is an index, not a price: index 5 stands for 10,500, so its call in month 1 is
// TXO10500C1.TF. The feed and the thread that changes quotes both build their symbols here, which
// keeps them in step.
CString GetOption(int month, int strike, bool isCall)
{
    return Format("TXO%05d%s%d.TF", 10'000 + 100 * strike, CString(isCall ? "C" : "P"), month);
}

// One product with 3 months of 200 strikes, a call and a put for each, which makes 1,200 options.
// The product must come last, because the loops are still adding its relations.
std::shared_ptr<TestFeed> MakeFeed()
{
    auto feed = std::make_shared<TestFeed>();
    FeedSymbol product{.id = kProduct, .name = "指数", .exchange = kExchTF, .type = kTypeOptionSpot, .decimals = 2};
    // Prices are whole numbers that include the decimals of their symbol: with two decimals this
    // is 20,000.00, the strike with index 100 and so the middle of the chain. An option has one
    // decimal, so its 1,000 means 100.0.
    feed->SetQuote(
        kProduct, {{field::Price, 20'000'00}, {field::ReferencePrice, 20'000'00}, {field::HistoricalVolatility, 20.0}});
    for (int month = 1; month <= kMonths; ++month) {
        for (int strike = 0; strike < kStrikes; ++strike) {
            for (const bool isCall : {true, false}) {
                const int price = 10'000 + 100 * strike;
                FeedSymbol option{.id = GetOption(month, strike, isCall),
                                  .name = "选择权",
                                  .exchange = kExchTF,
                                  .type = kTypeOption,
                                  .decimals = 1,
                                  .underlying = kProduct};
                // Each month needs a date of its own: these are 20270107, 20270114 and 20270121.
                option.facts = {{field::LastTradingDate, 20270100 + month * 7},
                                {field::StrikePrice, price * 100},
                                {field::WarrantKind, isCall ? 'C' : 'P'}};
                option.attributes = {
                    {3, Format(R"(V1="2027" V2="%02d" V3="%d" V4="%s")", month, price, CString(isCall ? "C" : "P"))}};
                // Has to read the id before the option is moved into the feed below, which may
                // leave it empty.
                product.relations.push_back({Relation::Series, option.id});
                feed->SetQuote(option.id, {{field::Price, 1'000}, {field::BestBid, 999}, {field::BestAsk, 1'001}});
                feed->symbols.push_back(std::move(option));
            }
        }
    }
    feed->symbols.push_back(std::move(product));
    feed->infoSets[infoset::OptionProducts].rows = {{{"期貨", "指数", "月选", "指数", kProduct}, 0}};
    return feed;
}

// A logged-in program with a page that shows one option pane. Members are destroyed in reverse
// order, so the page goes before the program it runs in. The pane is reached through a plain
// pointer that is not deleted here, so it must not be used after the Chain is gone.
class Chain
{
public:
    Chain() : program_(MakeFeed())
    {
        program_.LogIn(kProduct);
        auto tab = std::make_unique<CPaneDescriptor>();
        tab->mode = pane::Option;
        auto& settings = static_cast<COptionModeData&>(*tab->NeedModeData(pane::Option));
        settings.symbolID = kProduct;
        settings.cycleMode = false;
        settings.fontSize = 14;
        settings.titleID = {49, 50, 48, 137, 138, 139, 140, 142};
        pane_ = static_cast<COptionPaneWnd*>(page_.AddPlace(std::move(tab)).GetCurrentPaneWnd());
        RunFor(300ms);
    }
    COptionPaneWnd& GetPane() const { return *pane_; }

private:
    CTestProgram program_;
    // 5,200 for 200 strikes comes to 26 a row, less whatever the headings take. ShowChanges checks
    // that this is enough, so a larger font or more strikes may need a higher page.
    CTestPage page_{{2000, 5200}};
    COptionPaneWnd* pane_ = nullptr;
};

// Runs on a thread of its own until it is asked to stop. The generator keeps its default seed, so
// every run draws the same numbers. Prices lie between 900 and 1,099, and the volume grows by one
// with each change, so no two quotes are alike even where the price repeats.
void OfferChanges(const std::stop_token& stop)
{
    constexpr int kBatch = 10;
    std::minstd_rand chance;
    const auto start = Clock::now();
    for (int change = 0; !stop.stop_requested(); ++change) {
        const int price = 900 + static_cast<int>(chance() % 200);
        CMarket::Get().OnQuote(GetOption(1, static_cast<int>(chance() % kStrikes), chance() % 2 == 0),
                               {{field::Price, price},
                                {field::BestBid, price - 1},
                                {field::BestAsk, price + 1},
                                {field::TotalVolume, 10'000 + change}});
        // Sleeps once in 10 changes, until a moment counted from the start: change 50 is due after
        // 10 ms. A late batch is therefore caught up with and does not lower the rate.
        if (change % kBatch == 0) std::this_thread::sleep_until(start + change * 1'000'000us / kChanges);
    }
}

void ShowChanges(benchmark::State& state)
{
    const Chain chain;
    // Rows out of view might cost less to update, so the result would not stand for a whole chain.
    if (chain.GetPane().GetRowView().GetPage() < kStrikes) return state.SkipWithError("strikes are out of view");
    // Declared after the chain, so it is stopped and joined before the chain is destroyed, and no
    // quote comes in later.
    const std::jthread feed(OfferChanges);
    MeasureWork(state);
}

const Comparison share{"A second of a busy option chain", 0.2, ShowChanges, LetRunPass, Comparison::Clock::Own};

// From the key that chooses it until it is drawn.
void ShowOtherMonth(benchmark::State& state)
{
    const Chain chain;
    COptionPaneWnd& pane = chain.GetPane();
    int month = 0;
    for (auto _ : state) {
        // Goes 1, 2, 0, 1 and so on, so an iteration never selects the month that the one before
        // it chose.
        month = (month + 1) % kMonths;
        const auto start = Clock::now();
        pane.SelectGroup(month);
        pane.UpdateWindow();
        state.SetIterationTime(Seconds(Clock::now() - start));
    }
}

// Reports 50 ms without waiting for them, which turns the comparison into a fixed limit: with a
// factor of 1, another month may take 50 ms.
void LetATwentiethPass(benchmark::State& state)
{
    for (auto _ : state)
        state.SetIterationTime(Seconds(50ms));
}

const Comparison month{
    "Another month of an option chain", 1, ShowOtherMonth, LetATwentiethPass, Comparison::Clock::Own};
} // namespace
