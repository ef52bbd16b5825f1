// The page of a Hong Kong stock with its ten modules, while the house market trades.
#include "tick/testing/TickPage.h"

#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "frame/MainFrame.h"

namespace
{
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr const char* kLink = "module://16?00005.HK";
constexpr auto kRun = 10s;
constexpr auto kArrival = 2s; // of the data

// From the click until everything is drawn that is at hand.
double OpenPage()
{
    CTickPage page;
    page.GetProgram().LogIn("00005.HK");
    RunFor(kArrival);
    const auto start = Clock::now();
    page.GetFrame().OpenLink(kLink);
    page.GetFrame().UpdateWindow();
    return Seconds(Clock::now() - start);
}

const Comparison opening{
    "Opening the page of a Hong Kong stock", 1, MeasureOnce<OpenPage>, LetPass<150>, Comparison::Clock::Own};

// Without the house market itself, which trades on threads of its own.
double ShowTrading()
{
    CTickPage page;
    page.GetProgram().LogIn("00005.HK");
    page.GetFrame().OpenLink(kLink);
    house::SetClock(CTickPage::kMorning);
    RunFor(kArrival);
    const double before = GetWorked(CLOCK_THREAD_CPUTIME_ID);
    RunFor(kRun);
    return (GetWorked(CLOCK_THREAD_CPUTIME_ID) - before) / Seconds(kRun);
}

const Comparison share{
    "A second of the page of a Hong Kong stock", 0.1, MeasureOnce<ShowTrading>, LetPass<1000>, Comparison::Clock::Own};
} // namespace
