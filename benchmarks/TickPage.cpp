// The page of a single symbol in a running program, with all views of its usual layout.
#include "tick/testing/TickPage.h"

#include "RvProxy/Market.h"
#include "RvProxy/RvProxy.h"
#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "tick/intraday/TickChartWnd.h"
#include "tick/lists/SymbolGridWnd.h"
#include "tick/views/TickTSWnd.h"

#include <thread>

namespace
{
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

// How long MeasureTrading counts the work, which it then divides by this time.
constexpr auto kRun = 3s;
constexpr int kLongDay = 100'000; // trades

// Symbols that nobody has asked for yet, near the end of their day: until quote, trades and chart are drawn.
double ShowOtherSymbol()
{
    CTickPage page({CTickPage::kMorning.date, (13 * 60 + 20) * 60'000});
    CTickPaneWnd& pane = page.Open("1101.TW");
    // The quote may arrive before the trades do. They are complete once the last trade carries the
    // same total volume as the quote, and the chart is ready once its day is no longer working and
    // has minutes. Without any trade, last is -1 and the remaining conditions are not evaluated.
    const auto hasData = [&] {
        const CStockKey& key = page.GetKey();
        const int last = key.GetTickCurrentIndex(tick::Trades) - 1;
        const CTickDay* const day = static_cast<CTickChartWnd*>(pane.GetView(tickview::Chart))->GetDay();
        return last >= 0 && day && !day->IsWorking() && !day->GetMinutes().empty() &&
               key.GetTickField(tick::Trades, last, field::TotalVolume) == key.GetField(field::TotalVolume);
    };
    const char* const symbols[] = {"2330.TW", "0050.TW", "FITX*1.TF", "2301.TW", "TSE23.TW"};
    Clock::duration slowest{};
    for (const char* const symbol : symbols) {
        // Lets work that the previous symbol has left behind run before the clock starts.
        RunFor(100ms);
        const auto start = Clock::now();
        pane.SetSymbol(symbol);
        while (!hasData())
            RunFor(1ms);
        // Paints at once what is still waiting to be painted, so that the drawing falls within the
        // measured time.
        for (CTickChildWnd* const view : pane.GetShownViews())
            view->UpdateWindow();
        // The slowest of the five symbols counts, so a quick one cannot hide a slow one.
        slowest = std::max(slowest, Clock::now() - start);
    }
    return Seconds(slowest);
}

const Comparison change{
    "Another symbol on its page", 1, MeasureOnce<ShowOtherSymbol>, LetPass<50>, Comparison::Clock::Own};

// What derives from a symbol, or is compared with it: until it is drawn, and drawn again by its prices.
double OpenProducts()
{
    constexpr std::size_t kProducts = 1000;
    CTickPage page;
    CTickPaneWnd& pane = page.Open("2330.TW");
    std::vector<CString> products;
    for (const BaseAttr& product : RvGetExchSymbols(kExchTW))
        products.push_back(product.id);
    // Cuts the list to the number that the comparison names. An exchange with fewer symbols would
    // have it filled up with empty ids.
    products.resize(kProducts);
    CSymbolGridWnd list;
    list.Create(pane, 1, {0, 100, 500, 500});
    list.SetFonts(*pane.GetModeData());
    list.SetupColumns({{field::Name}, {field::Price}, {field::Change}, {field::ChangeRatio}, {field::TotalVolume}});
    list.ShowWindow(true);
    // The empty list is set up and shown before the clock starts, so only filling, sorting and
    // drawing are timed.
    RunFor(100ms);
    const auto start = Clock::now();
    list.SetSymbolIds(products);
    list.UpdateWindow();
    // Columns count from 0 here, so 1 is the price.
    list.SetSortState(1, SortState::Descending);
    list.UpdateWindow();
    return Seconds(Clock::now() - start);
}

const Comparison products{
    "A list of 1,000 products", 1, MeasureOnce<OpenProducts>, LetPass<100>, Comparison::Clock::Own};

// The trades from one to another, and the quote after them.
void Trade(int from, int to)
{
    // In seconds of the day, with ten trades in each: trade 0 comes at 9:00:00 and trade 100,000
    // at 11:46:40.
    const auto getTime = [](int index) { return 9 * 3600 + index / 10; };
    // The price climbs by 5 after each 700 trades, starts again after 40 such steps, and moves by
    // 0, 5 or 10 from trade to trade. Trade 1,400 gives 9,900 + 10 + 10 = 9,920; the range is
    // 9,900 to 10,105.
    const auto getPrice = [](int index) { return 9'900 + index / 700 % 40 * 5 + index % 3 * 5; };
    Ticks trades;
    for (int index = from; index < to; ++index) {
        trades.Add({{field::Time, getTime(index)},
                    {field::Price, getPrice(index)},
                    {field::BestBid, getPrice(index) - 5},
                    {field::BestAsk, getPrice(index)},
                    {field::Volume, 1},
                    {field::TotalVolume, index + 1},
                    {field::Side, '1' + index % 2}});
    }
    CMarket::Get().OnTicks(GetID(0), tick::Trades, from, trades);
    // The quote repeats the last trade, number to - 1. As each trade has a volume of 1, its total
    // volume is exactly to, and so quote and trades agree.
    CMarket::Get().OnQuote(GetID(0),
                           {{field::Time, getTime(to - 1)},
                            {field::Price, getPrice(to - 1)},
                            {field::BidPrice, getPrice(to - 1) - 5},
                            {field::AskPrice, getPrice(to - 1)},
                            {field::Volume, 1},
                            {field::TotalVolume, to}});
}

class BusyPage : public CTickPage
{
public:
    // The page is opened and given 200 ms before the trades come, so they reach a page that is
    // already there. AwaitData then holds the caller back until they have been taken in.
    explicit BusyPage(int trades) : CTickPage(kMorning, std::make_shared<BusyFeed>(1))
    {
        GetProgram().LogIn(GetID(0));
        GetFrame().GetSymbolInput().OpenSymbolPage(GetID(0), SymbolPage::Trend);
        RunFor(200ms);
        Trade(0, trades);
        AwaitData();
    }
};

template <int trades>
void ScrollTrades(benchmark::State& state)
{
    BusyPage page(trades);
    CTickTSWnd& list = page.Choose<CTickTSWnd>(tickview::Trades);
    // A list that lacks trades would scroll faster than it should, so the run ends with an error
    // instead.
    if (list.GetTickCount() != trades) return state.SkipWithError("trades are missing");
    for (auto _ : state) {
        // One iteration makes all four moves and draws after each. It ends one page above the
        // bottom, and the next starts with a jump to the top.
        for (const ScrollCode code : {SB_TOP, SB_PAGEDOWN, SB_BOTTOM, SB_PAGEUP}) {
            SendMessage(list.GetSafeHwnd(), WM_VSCROLL(code, 0));
            list.UpdateWindow();
        }
    }
}

const Comparison scrolling{"Scrolling 100,000 trades, against 100", 1.3, ScrollTrades<kLongDay>, ScrollTrades<100>};

// What is worked in a second of 1,000 trades, each told by itself.
double MeasureTrading(clockid_t who)
{
    // The thread needs no explicit stop: when the function returns, the destructor of the jthread
    // asks it to stop and joins it. Until then the trades keep coming, also during the 300 ms
    // before the count begins.
    const std::jthread feed([](const std::stop_token& stop) {
        const auto start = Clock::now();
        for (int count = 0; !stop.stop_requested(); ++count) {
            // Numbering goes on where the BusyPage left off, so the page must have been filled
            // with kLongDay trades before.
            Trade(kLongDay + count, kLongDay + count + 1);
            // Waits for a fixed point in time, not for 1 ms after the last trade. If one trade
            // takes 5 ms, the next ones follow without a pause until the feed has caught up.
            std::this_thread::sleep_until(start + count * 1ms);
        }
    });
    RunFor(300ms);
    const double before = GetWorked(who);
    RunFor(kRun);
    // Seconds of processor time for each second that passes: 0.45 s worked in the 3 s of the run
    // gives 0.15.
    return (GetWorked(who) - before) / Seconds(kRun);
}

// With the work of the feed and of the market's own threads.
double ShowTrading()
{
    const BusyPage page(kLongDay);
    return MeasureTrading(CLOCK_PROCESS_CPUTIME_ID);
}

const Comparison share{
    "A second of the page of a busy symbol", 0.15, MeasureOnce<ShowTrading>, LetPass<1000>, Comparison::Clock::Own};

double HideTrading()
{
    const BusyPage page(kLongDay);
    page.GetPane().Activate(false);
    // Counts the calling thread alone, the one that runs the windows. The feed has a thread of its
    // own here and stays out, unlike in ShowTrading.
    return MeasureTrading(CLOCK_THREAD_CPUTIME_ID);
}

const Comparison rest{"A second of the hidden page of a busy symbol",
                      0.005,
                      MeasureOnce<HideTrading>,
                      LetPass<1000>,
                      Comparison::Clock::Own};
} // namespace
