/*
 * Times the opening of the mini order window from the call that opens it until input::Settle
 * returns, with the trader set up before the clock starts.
 */
#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "frame/MainFrame.h"
#include "testing/Steps.h"
#include "trade/book/TradeWindows.h"
#include "trade/testing/TestTrader.h"

namespace
{
// For the first time since the start, until it is drawn.
double MeasureOpening()
{
    CTestTrader trader;
    trader.GetKey("2330.TW");
    const auto began = std::chrono::steady_clock::now();
    const CDialog* const window = CTradeWindows::Get().Open(TradeWindow::MiniOrder, trader.GetProgram().GetFrame());
    // A window that failed to open would otherwise be timed as a very quick opening.
    if (!window) throw std::logic_error("the window did not open");
    input::Settle();
    return Seconds(std::chrono::steady_clock::now() - began);
}

const Comparison opening{
    "The mini trade window opens", 1, MeasureOnce<MeasureOpening>, LetPass<150>, Comparison::Clock::Own};
} // namespace
