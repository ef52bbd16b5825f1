/*
 * Measures an order list window at three tasks: importing a file of 500 orders, against only
 * parsing its XML; ticking all rows; and handling a trade notice. The last two compare 5,000
 * orders with 500, which shows how the cost grows with the list. Show creates and fills the window
 * before the timed loop, and each benchmark destroys it afterwards.
 */
#include "RvProxy/Notify.h"
#include "benchmarks/Comparison.h"
#include "core/File.h"
#include "testing/Steps.h"
#include "trade/buckets/OrderListFile.h"
#include "trade/buckets/ViewTradeM.h"
#include "trade/testing/TestTrader.h"

namespace
{
constexpr int kOrders = 500;
constexpr const char* kFile = "User\\orders.xml";
constexpr const char* kStock = "2330.TW";

// All of one symbol, as somebody has them who splits what he buys.
OrderArray MakeOrders(CTestTrader& trader, int count)
{
    // MakeOrder runs just once, however large the count; all entries are made from that one
    // pointer.
    return OrderArray(count, std::make_shared<COrder>(trader.MakeOrder(kStock, Lm_BS::Buy, 1000)));
}

CString WriteFile(CTestTrader& trader)
{
    const CString contents = WriteOrderFile(MakeOrders(trader, kOrders));
    ReplaceFile(kFile, contents);
    return contents;
}

void Show(CViewTradeM& list, CTestTrader& trader, int orders)
{
    list.Create(trader.GetFrame(), MakeXml("View"));
    list.OnInitialUpdate();
    list.MoveWindow({0, 0, 1200, 600});
    list.ShowWindow(true);
    CBucketOrderMgr::Get().AddOrder(list.GetBucketKey(), MakeOrders(trader, orders));
}

// Until the list is drawn with them.
void ImportOrders(benchmark::State& state)
{
    CTestTrader trader;
    WriteFile(trader);
    CViewBruxTradeM list;
    Show(list, trader, 0);
    for (auto _ : state) {
        CBucketOrderMgr::Get().RemoveOrder(list.GetBucketKey(), list.GetOrders()); // or it would ask whether to
        // The size is checked as well, so an import that drops some orders cannot pass for a fast
        // one.
        if (!list.ImportOrderList(kFile) || list.GetOrders().size() != kOrders) state.SkipWithError("not all orders");
        input::Settle();
    }
    list.DestroyWindow();
}

void ParseFile(benchmark::State& state)
{
    CTestTrader trader;
    const CString contents = WriteFile(trader);
    for (auto _ : state)
        benchmark::DoNotOptimize(ReadXml(contents));
}

template <int count>
void TickOrders(benchmark::State& state)
{
    CTestTrader trader;
    CViewBruxTradeM list;
    Show(list, trader, count);
    // Clears the ticks and then sets them, so that from one iteration to the next each command
    // finds rows to change.
    for (auto _ : state)
        for (const int button : {CViewTradeM::TickNone, CViewTradeM::TickAll})
            list.ExecuteCommand(CommandId{button});
    list.DestroyWindow();
}

template <int count>
void TellTrade(benchmark::State& state)
{
    CTestTrader trader;
    CViewBruxTradeM list;
    Show(list, trader, count);
    const RvNotify notify = RvNotify(RvCode::SymbolTick).SetText(0, 20, kStock);
    // Sent, not posted, so the handler has finished when the call returns. A result of zero is
    // taken to mean that no row matched.
    for (auto _ : state)
        if (!SendMessage(list.GetSafeHwnd(), WM_RVNOTIFY(notify))) state.SkipWithError("no row has this symbol");
    list.DestroyWindow();
}

const Comparison importing{"Order lists: a file of 500 orders, read and shown", 60, ImportOrders, ParseFile};
// Ten times the orders may take 15 times as long here, and 20 times below. That leaves room above
// linear growth but none for quadratic growth, which would come to 100.
const Comparison ticking{"Order lists: ticking 5,000 orders, beside 500", 15, TickOrders<5000>, TickOrders<500>};
const Comparison trading{
    "Order lists: a trade in the symbol of 5,000 orders, beside 500", 20, TellTrade<5000>, TellTrade<500>};
} // namespace
