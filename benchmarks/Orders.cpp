/*
 * Times an order on its way out and a report on its way back: noting orders as sent, getting one
 * to an HTTP server in this process, and passing a pushed report to a window. Wire and CHearer
 * record the moment at which something arrives, and the timed benchmarks subtract their start from
 * it, so what happens after the arrival is not counted.
 */
#include "LmProxy2/Messages.h"
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "core/Http.h"
#include "core/HttpServer.h"
#include "kyTrade/TradeCenter.h"
#include "testing/Steps.h"
#include "trade/testing/TestTrader.h"

#include <atomic>
#include <chrono>
#include <thread>

namespace
{
using Clock = std::chrono::steady_clock;

double SecondsBetween(Clock::time_point start, Clock::time_point end)
{
    return std::chrono::duration<double>(end - start).count();
}

// None of them is answered yet, so none may be forgotten.
template <int count>
void SendTogether(benchmark::State& state)
{
    CTestTrader trader;
    const COrder order = trader.MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    for (auto _ : state) {
        // A new center for each iteration, or the orders of earlier ones would pile up and slow
        // the later ones.
        CTradeCenter center;
        for (int sent = 0; sent < count; ++sent)
            center.AddSent(order);
    }
}

const Comparison sending{"Orders: 10,000 noted as sent, beside 1,000", 20, SendTogether<10'000>, SendTogether<1'000>};

// Notes when a request has arrived.
struct Wire {
    // Atomic, because the server may write it on another thread than the one that reads it. It is
    // declared before the server so that it outlives the handler that writes to it.
    std::atomic<Clock::time_point> arrival;
    CHttpServer server{[this](const WebRequest&) {
        arrival = Clock::now();
        return WebReply{.body = "<Result><Data><Row OID='1'/></Data></Result>"};
    }};
};

void SendThroughGate(benchmark::State& state)
{
    Wire wire;
    CTestTrader trader;
    const COrder order = trader.MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    // Points the plugin at the local server. This has to precede the first Send, which would
    // otherwise go to whatever servers were set before.
    DealMgr()->GetTSObject()->GetPlugin().SetServers(wire.server.GetAddress(), wire.server.GetAddress(), {}, {});
    for (auto _ : state) {
        // Send gets a fresh copy, made before the clock starts, so whatever it does to the order
        // does not carry over to the next iteration.
        COrder copy = order;
        const auto start = Clock::now();
        if (CTestTrader::Send(copy).accepted != 1) state.SkipWithError("no answer");
        // The handler notes the arrival before it replies, so the time is set once an answer has
        // come back. The way back is left out.
        state.SetIterationTime(SecondsBetween(start, wire.arrival));
    }
}

void SendBareRequest(benchmark::State& state)
{
    Wire wire;
    for (auto _ : state) {
        const auto start = Clock::now();
        CHttpClient().Send({.address = wire.server.GetAddress(), .body = "p0=1", .post = true});
        state.SetIterationTime(SecondsBetween(start, wire.arrival));
    }
}

// The aim is 5 ms, or 55 bare requests. Opening the customer's key takes three, and a busy machine needs a little more.
const Comparison ordering{
    "Orders: checked, signed and on the wire", 60, SendThroughGate, SendBareRequest, Comparison::Clock::Own};

// A message source with no connection behind it. It only keeps the receiver that Connect hands
// over, so PushReports can pass it rows directly; the pointer is null until then.
struct Reports : IMessageSource {
    void Connect(const MsgConnection&, IMessageReceiver& to) override { receiver = &to; }
    void Disconnect(const CString&) override {}
    void Subscribe(const CString&, const CString&) override {}
    void Unsubscribe(const CString&, const CString&) override {}
    IMessageReceiver* receiver = nullptr;
};

class CHearer : public CWnd
{
public:
    CHearer()
    {
        On(WM_LMNEWS, &CHearer::OnNews);
        Create({});
    }
    ~CHearer() override { DestroyWindow(); }

    // From when another thread tells it until this window has heard.
    template <class Tell>
    double Measure(Tell tell)
    {
        // Must come before the thread starts: an earlier time left here would end the loop at
        // once, with a negative result.
        heard_.reset();
        const auto start = Clock::now();
        const std::jthread teller(tell);
        while (!heard_)
            input::Settle();
        return SecondsBetween(start, *heard_);
    }

private:
    void OnNews(const LmTradeNotify&) { heard_ = Clock::now(); }
    std::optional<Clock::time_point> heard_;
};

// The middle one of some reports.
double PushReports()
{
    constexpr int kReports = 100;
    CTestTrader trader("");
    const auto reports = std::make_shared<Reports>();
    LmSetMessageSource(reports);
    trader.LogIn("demo");
    const AccInfo account = trader.GetAccount(AccountKind::Securities);
    const CString key = account.messageKey.empty() ? account.tradeID : account.messageKey;
    CHearer hearer;
    // The window has to be registered before the first report, since Measure waits without a limit
    // until it has heard.
    StockMgr()->AddNotifyWnd(hearer.GetSafeHwnd());
    std::vector<double> times;
    for (int number = 1; number <= kReports; ++number) {
        const CString row = Format("5\00688\0052\006%d\0074\0060\0075\0062330", number);
        // The lambda may refer to locals, because Measure joins its thread before it returns.
        times.push_back(hearer.Measure([&] { reports->receiver->OnRows(account.messageID, key, number, {row}); }));
    }
    std::ranges::sort(times);
    // The 51st of 100 sorted times, so a few slow reports do not sway the result.
    return times[kReports / 2];
}

const Comparison reporting{
    "Orders: a pushed report reaches the windows", 1, MeasureOnce<PushReports>, LetPass<20>, Comparison::Clock::Own};
} // namespace
