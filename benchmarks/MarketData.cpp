// A busy market: 200,000 changes a second while 50 windows show a list of stocks each.
#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "kyStock/StockkeyPool.h"
#include "ui/Wnd.h"

#include <thread>

namespace
{
constexpr int kSymbols = 2'000;
constexpr int kWindows = 50;
constexpr int kRows = 200;        // of a window
constexpr int kChanges = 200'000; // a second
constexpr auto kRun = std::chrono::milliseconds(400);
// 80,000 changes in 400 ms.
constexpr int kChangesOfRun = static_cast<int>(kChanges * kRun.count() / 1000);

// A window with 200 symbols, which start 37 further on for each window and wrap at the end: window
// 49 runs from 1813 to 1999 and on to 12. On average a symbol is in five windows.
class Pane : public CWnd
{
public:
    explicit Pane(int number)
    {
        On(WM_RVNOTIFY, &Pane::OnNotify);
        Create({});
        std::vector<CString> ids;
        for (int row = 0; row < kRows; ++row)
            ids.push_back(GetID((number * 37 + row) % kSymbols));
        pool_.AddQuoteListWithData(Join(ids, ","));
    }
    // Destroyed here, while the pool that the handler uses still exists.
    ~Pane() override { DestroyWindow(); }

private:
    int OnNotify(const RvNotify& notify)
    {
        // Every window is sent every notice, so most are turned away here. Only past this check
        // may the key below be looked up and dereferenced.
        if (!pool_.DoRvSDataNotify(notify)) return 0;
        const CStockKey& key = *pool_.GetPoolStockKey(notify.GetSymbol());
        benchmark::DoNotOptimize(key.GetField(field::Price) + key.GetField(field::TotalVolume));
        return 1;
    }

    CStockkeyPoolMgr pool_;
};

// Fetches what is new and sends it to all windows.
class Program : public CWnd
{
public:
    Program()
    {
        On(WM_RVPOSTED, &Program::OnPosted);
        Create({});
        RvSetFeed(std::make_shared<BusyFeed>(kSymbols));
        RvSInit(GetSafeHwnd());
        RvAddExchange(kExchTW);
        RvRTConnect({});
        // The last symbol stands for the whole list. The run that follows deals with messages that
        // have gathered meanwhile.
        while (!CMarket::Get().Find(GetID(kSymbols - 1)))
            std::this_thread::yield();
        RunFor(std::chrono::milliseconds(100));
    }
    ~Program() override
    {
        // The window goes last, since RvSInit was given its handle.
        RvSFini();
        RvFini();
        DestroyWindow();
    }

    // Keeps the handle alone; the caller owns the pane and must keep it alive while changes are
    // being sent.
    void Open(Pane& pane) { panes_.push_back(pane.GetSafeHwnd()); }

private:
    void OnPosted(RvCode, int id)
    {
        const RvNotify notify = RvGetNotify(id);
        // SendMessage returns only when the pane is done, so the panes' work falls on this thread
        // and into its measured time.
        for (const HWND pane : panes_)
            SendMessage(pane, WM_RVNOTIFY(notify));
    }

    std::vector<HWND> panes_;
};

// Each change brings a trade and the best prices after it.
template <class Take>
void ForEachChange(int first, int count, Take take)
{
    for (int change = first; change < first + count; ++change) {
        // 7919 shares no factor with 2,000, so any 2,000 changes in a row reach each symbol once:
        // change 1 goes to 1919, change 2 to 1838.
        const int symbol = static_cast<int>(change * 7919LL % kSymbols);
        take(symbol, 10'000 + change % 100, change);
    }
}

void OfferChanges()
{
    // Made before the clock starts, so that building names does not slow the feed.
    const std::vector<CString> ids = [] {
        std::vector<CString> all;
        for (int i = 0; i < kSymbols; ++i)
            all.push_back(GetID(i));
        return all;
    }();
    constexpr int kBatches = 200;
    const auto start = std::chrono::steady_clock::now();
    for (int batch = 0; batch < kBatches; ++batch) {
        ForEachChange(
            batch * kChangesOfRun / kBatches, kChangesOfRun / kBatches, [&](int symbol, int price, int total) {
                CMarket::Get().OnQuote(ids[symbol],
                                       {{field::Price, price},
                                        {field::BidPrice, price - 1},
                                        {field::AskPrice, price + 1},
                                        {field::Volume, 1 + total % 9},
                                        {field::TotalVolume, total + 2}});
            });
        // Each batch of 400 changes has 2 ms. Deadlines count from the start, so a slow batch is
        // caught up rather than delaying the rest.
        std::this_thread::sleep_until(start + kRun * (batch + 1) / kBatches);
    }
}

void ShowChanges(benchmark::State& state)
{
    Program program;
    std::vector<std::unique_ptr<Pane>> panes;
    for (int i = 0; i < kWindows; ++i)
        program.Open(*panes.emplace_back(std::make_unique<Pane>(i)));
    // Lets the work left over from opening the windows pass before anything is measured.
    RunFor(std::chrono::milliseconds(300));
    for (auto _ : state) {
        // Counts this thread's processor time only: neither the feed's thread nor idle waiting is
        // included. The feed is joined at the end of each pass, after the time has been set.
        const double before = GetWorked(CLOCK_THREAD_CPUTIME_ID);
        std::jthread feed(OfferChanges);
        RunFor(kRun);
        state.SetIterationTime(GetWorked(CLOCK_THREAD_CPUTIME_ID) - before);
    }
}

void WriteChanges(benchmark::State& state)
{
    struct Quote {
        int price, bid, ask, volume, total;
    };
    // Every window gets a full table indexed by symbol, so a change costs 50 plain writes and no
    // search.
    std::vector<std::vector<Quote>> windows(kWindows, std::vector<Quote>(kSymbols));
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        ForEachChange(0, kChangesOfRun, [&](int symbol, int price, int total) {
            for (std::vector<Quote>& quotes : windows)
                quotes[symbol] = {price, price - 1, price + 1, 1 + total % 9, total + 2};
        });
        // Makes the compiler carry out the writes, which nothing reads.
        benchmark::ClobberMemory();
        state.SetIterationTime(Seconds(std::chrono::steady_clock::now() - start));
    }
}

void LetTimePass(benchmark::State& state)
{
    for (auto _ : state)
        state.SetIterationTime(Seconds(kRun));
}

// The same body is judged twice: here it may use 100 ms of the 400 ms run, below 25 times what the
// bare writes take.
const Comparison share{"Windows' thread in a busy market", 0.25, ShowChanges, LetTimePass, Comparison::Clock::Own};
const Comparison changes{"Quote changes in 50 windows", 25, ShowChanges, WriteChanges, Comparison::Clock::Own};

void OpenList(benchmark::State& state)
{
    Program program;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        // Its constructor asks for the list with its data, and that is what is timed. It is
        // destroyed at the end of the pass, after the time has been taken.
        const Pane pane(0);
        state.SetIterationTime(Seconds(std::chrono::steady_clock::now() - start));
    }
}

void LetFiveMillisecondsPass(benchmark::State& state)
{
    for (auto _ : state)
        state.SetIterationTime(0.005);
}

const Comparison opening{"First quotes of 200 symbols", 1, OpenList, LetFiveMillisecondsPass, Comparison::Clock::Own};
} // namespace
