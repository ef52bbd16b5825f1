// The day of 25 symbols as small charts with their volumes and a benchmark: a repaint of all, and what they take while
// the house market trades.
#include "RvProxy/RvProxy.h"
#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "market/grid/MultiChartPaneWnd.h"
#include "market/testing/MarketPage.h"

namespace
{
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr auto kRun = 10s;
constexpr auto kArrival = 3s; // of the data

CMultiChartBase& ShowGrid(CMarketPage& page)
{
    constexpr std::size_t kCharts = 25;
    std::vector<CString> symbols;
    for (const BaseAttr& stock : RvGetExchSymbols(kExchTW)) {
        if (stock.type == kTypeStock && symbols.size() < kCharts) symbols.push_back(stock.id);
    }
    page.GetFrame().OpenLink("page://[Kyro.RCFILE]\\MULTICHART");
    auto& pane = page.Find<CMultiChartPaneWnd>();
    page.Change<CMultiChartModeData>(pane, [&](CMultiChartModeData& settings) {
        settings.listID = CListID(kListSymbols, Join(symbols, ","));
        settings.col = settings.row = CMultiChartModeData::kMostInRow;
        settings.volChart = settings.mark = true;
        settings.markID = "TSE.TW";
    });
    RunFor(kArrival);
    return pane.GetGrid();
}

double Repaint()
{
    constexpr int kTimes = 50;
    CMarketPage page;
    CMultiChartBase& grid = ShowGrid(page);
    const auto start = Clock::now();
    for (int time = 0; time < kTimes; ++time) {
        grid.Invalidate();
        grid.UpdateWindow();
    }
    return Seconds(Clock::now() - start) / kTimes;
}

// Without the house market itself, which trades on threads of its own.
double Follow()
{
    CMarketPage page;
    ShowGrid(page);
    house::SetClock(CMarketPage::kMorning);
    RunFor(kArrival);
    const double before = GetWorked(CLOCK_THREAD_CPUTIME_ID);
    RunFor(kRun);
    return (GetWorked(CLOCK_THREAD_CPUTIME_ID) - before) / Seconds(kRun);
}

const Comparison repaint{"A repaint of 25 small charts", 1, MeasureOnce<Repaint>, LetPass<10>, Comparison::Clock::Own};
const Comparison share{"A second of 25 small charts", 0.1, MeasureOnce<Follow>, LetPass<1000>, Comparison::Clock::Own};
} // namespace
