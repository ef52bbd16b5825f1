#include "benchmarks/Comparison.h"
#include "panes/QuickOrder.h"
#include "testing/Steps.h"
#include "trade/frame/FrameTrading.h"
#include "trade/testing/TestTrader.h"

namespace
{
// Each time another symbol and another side, until the bar is drawn.
void FillBarFromQuote(benchmark::State& state)
{
    CTestTrader trader;
    const CStockKey* const keys[] = {&trader.GetKey("2330.TW"), &trader.GetKey("2317.TW")};
    bool isSecond = false;
    for (auto _ : state) {
        isSecond = !isSecond;
        const int price = isSecond ? field::BestAsk : field::BestBid;
        if (!QuickOrderFromQuote(trader.GetFrame(), *keys[isSecond], price, QuickOrder::Fill))
            state.SkipWithError("no order");
        input::Settle();
    }
}

void RedrawBar(benchmark::State& state)
{
    CTestTrader trader;
    CWnd& form = *CFrameTrading::Of(trader.GetFrame())->GetVisibleTradeBar()->GetActiveTradeDlg();
    for (auto _ : state) {
        form.Invalidate();
        input::Settle();
    }
}

// The baseline takes about 0.075 ms, where the bar must be filled within 30.
const Comparison filling{"Orders: from a double click to the filled bar", 400, FillBarFromQuote, RedrawBar};
} // namespace
