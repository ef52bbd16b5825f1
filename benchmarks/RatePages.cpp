// The pages of bills and currencies, from the customer's click until their data are drawn. What they hold of the HTML
// server comes later, and its engine runs already.
#include "tick/bills/RatePages.h"
#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "market/currencies/FXTableWnd.h"
#include "tick/bills/DealListPage.h"
#include "tick/bills/TickTSModuleWnd.h"
#include "tick/intraday/TickChartWnd.h"
#include "web/testing/WebProgram.h"

namespace
{
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

// Asks each kind of page in its own way: a rate between the first and the last currency, a row in
// the list of deals, or prices in the chart's plan. The last two casts are to references, so a
// page of any other kind ends in std::bad_cast.
bool HasData(CChildViewWnd& page)
{
    if (auto* const rates = dynamic_cast<CFXTableViewWnd*>(&page)) {
        const CFXRateModel& model = rates->GetTable().GetModel();
        return model.GetSize() > 1 && model.GetRate(0, model.GetSize() - 1);
    }
    if (const auto* const deals = dynamic_cast<CTickTSBaseModuleWnd*>(&page))
        return deals->GetPane().GetList().GetRowCount() > 0;
    const CTickPaneWnd& pane = dynamic_cast<CTickChartBaseModuleWnd&>(page).GetPane();
    const auto& plan = dynamic_cast<CTickChartWnd&>(*pane.GetView(tickview::Chart)).GetPlan();
    return plan && plan->prices;
}

double OpenSlowest()
{
    CWebProgram program;
    Clock::duration slowest{};
    // Every page is opened in a first round that doesn't count. The second round measures pages
    // that the program has opened before.
    for (const bool isWarm : {false, true}) {
        for (const char* const link : {"module://18", "module://19", "module://20", "module://21", "module://6?1800"}) {
            // Leaves the page before and lets the program settle, so that each link is a real
            // change of page.
            program.GetFrame().OpenLink("module://3");
            RunFor(300ms);
            const auto start = Clock::now();
            auto& page = program.Open<CChildViewWnd>(link);
            while (!HasData(page))
                RunFor(1ms);
            // Data alone are not yet on the screen, so the drawing is done before the clock is
            // read.
            page.UpdateWindow();
            if (isWarm) slowest = std::max(slowest, Clock::now() - start);
        }
    }
    return Seconds(slowest);
}

const Comparison opening{
    "Pages of bills and currencies", 1, MeasureOnce<OpenSlowest>, LetPass<150>, Comparison::Clock::Own};
} // namespace
