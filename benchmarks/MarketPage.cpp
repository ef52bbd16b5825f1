// The page that tells how the market stands, while the house market trades, and a repaint of each of its panes.
#include "market/testing/MarketPage.h"

#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "market/bars/BarPaneWnd.h"
#include "market/bidask/BidAskPaneWnd.h"
#include "market/leading/AdvPaneWnd.h"
#include "market/sectors/SectorPaneWnd.h"

namespace
{
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr auto kRun = 10s;
constexpr auto kArrival = 2s; // of the data

// Without the house market itself, which trades on threads of its own.
double ShowMarket()
{
    const CMarketPage page;
    house::SetClock(CMarketPage::kMorning);
    RunFor(kArrival);
    const double before = GetWorked(CLOCK_THREAD_CPUTIME_ID);
    RunFor(kRun);
    return (GetWorked(CLOCK_THREAD_CPUTIME_ID) - before) / Seconds(kRun);
}

const Comparison share{
    "A second of the page of the whole market", 0.1, MeasureOnce<ShowMarket>, LetPass<1000>, Comparison::Clock::Own};

template <class Pane>
double Repaint()
{
    constexpr int kTimes = 50;
    const CMarketPage page;
    RunFor(kArrival);
    auto& pane = page.Find<Pane>();
    const auto start = Clock::now();
    for (int time = 0; time < kTimes; ++time) {
        for (CWnd* const part : CMarketPage::ListWindows(pane))
            part->Invalidate();
        pane.UpdateWindow();
    }
    return Seconds(Clock::now() - start) / kTimes;
}

template <class Pane>
Comparison CompareRepaint(const CString& pane)
{
    return {"A repaint of " + pane, 1, MeasureOnce<Repaint<Pane>>, LetPass<5>, Comparison::Clock::Own};
}

const Comparison repaints[] = {
    CompareRepaint<CBarPaneWnd>("the market's ratio bars"),
    CompareRepaint<CAdvPaneWnd>("leading indicators"),
    CompareRepaint<CBidAskPaneWnd>("the market's bids and asks"),
    CompareRepaint<CSectorPaneWnd>("the sectors"),
};
} // namespace
