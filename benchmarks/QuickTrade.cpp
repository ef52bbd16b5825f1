// Price ladders in a busy market, and how soon their orders leave.
#include "RvProxy/Fields.h"
#include "RvProxy/RawTicks.h"
#include "RvProxy/testing/TestFeed.h"
#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "testing/Steps.h"
#include "trade/quick/QuickTradeWnd5.h"
#include "trade/testing/TestTrader.h"
#include "trade/touch/TaskAlgm.h"

#include <cstring>

namespace
{
// The number of ladders, of feed symbols and of steps in one round of changes; WatchBusyMarket
// divides a running number by it, so the three have to stay equal.
constexpr int kBars = CQTModeData::kBars;

// A ladder in a window of its own.
class Bar : public CWnd
{
public:
    // The frame is created first because it is the ladder's parent, and the settings go in before
    // the symbol. Settle then works off what these steps have set going, so no caller measures it.
    explicit Bar(const CString& symbol)
    {
        constexpr CRect kPlace{0, 0, 640, 690};
        CQTModeData5 settings;
        // One click has to be enough for an order, since MeasureClick sends a single click and
        // counts on one order for it.
        settings.dblClk = false;
        CWnd::Create({.rect = kPlace, .style = WS_POPUP | WS_VISIBLE});
        window.Create(*this, 1);
        window.MoveWindow(kPlace);
        window.Init(settings);
        window.SetSymbol(symbol);
        input::Settle();
    }
    // The body runs before the members are destroyed, so the ladder is still a whole object while
    // its parent window goes.
    ~Bar() override { DestroyWindow(); }
    CQuickTradeWnd5 window;
};

// One of the quicker of some clicks, as many as his money is enough for.
double MeasureClick()
{
    constexpr int kClicks = 8;
    CTestTrader trader;
    trader.GetKey("2330.TW");
    Bar bar("2330.TW");
    const CString ladders = bar.window.GetSettings().GetFileName();
    // Switched off under the file name of this ladder's own settings and before the first click,
    // because nothing in the loop would answer a question.
    DealMgr()->GetTradeSetting().SetConfirmation(false, DealMgr()->GetTrader(), ladders);
    CLadderGrid& grid = bar.window.GetLadder().GetGrid();
    const int row = bar.window.GetLadder().GetRows().GetCentre() + 4;
    // The point is worked out once, and all eight clicks go there.
    const CPoint at = grid.GetCell(row, kLadder5.Find(LadderCell::Depth, Lm_BS::Buy)).rect.CenterPoint();
    std::vector<double> times;
    for (int click = 0; click < kClicks; ++click) {
        const auto began = std::chrono::steady_clock::now();
        input::Click(grid, at);
        while (DealMgr()->GetUnanswered() > 0)
            input::Settle();
        times.push_back(Seconds(std::chrono::steady_clock::now() - began));
        // What is still left to do after the answer is worked off here, outside the measured time.
        input::Settle();
    }
    // A click without an order would leave nothing unanswered and pass for a very quick one, so
    // the orders are counted before any time is used.
    if (trader.QueryOrders(AccountKind::Securities).size() != kClicks)
        throw std::logic_error("not every click has ordered");
    std::ranges::sort(times);
    // Index 2 of eight sorted times, the third quickest: neither one lucky click nor a few
    // disturbed ones decide.
    return times[kClicks / 4];
}
const Comparison click{"From a click in a ladder to the accepted order",
                       1,
                       MeasureOnce<MeasureClick>,
                       LetPass<50>,
                       Comparison::Clock::Own};

CString MakeTrade(int total)
{
    constexpr int kLength = 29;
    // Ten o'clock as seconds of the day, 36,000, while the packet's head below has it as the
    // digits 100000. The price 100'00 means 100.00, between the 1 of the order to be touched and
    // the 9,000 of the others.
    const int values[] = {10 * 3600, 100'00, 1, total, kNoInt, kNoInt};
    // Six values of four bytes fill 24 of the 29 bytes of the part; the last five stay zero from
    // this fill.
    CString packet(rawtick::kParts + kLength, '\0');
    // Copying bytes works at any offset, also where an int would not be aligned.
    const auto put = [&packet](int place, int value) { std::memcpy(packet.data() + place, &value, sizeof value); };
    put(rawtick::kType, rawtick::kTickUpdate);
    packet[rawtick::kExchange] = static_cast<char>(kExchTW);
    std::ranges::copy(std::string_view("2330"), packet.begin() + rawtick::kCode);
    put(rawtick::kTime, 10'00'00);
    put(rawtick::kKindB, 1);
    put(rawtick::kLengthB, kLength);
    for (int field = 0; field < std::ssize(values); ++field)
        put(rawtick::kParts + field * 4, values[field]);
    return packet;
}

// Two hundred orders wait, and each trade touches one of them.
void TouchOne(benchmark::State& state)
{
    constexpr int kWaiting = 200;
    CTestTrader trader;
    // Declared before the worker, whose callback refers to it, and therefore destroyed after it.
    const CEvent fired;
    CTaskAlgm1 worker([&fired](const CMITTask&) { fired.SetEvent(); });
    std::vector<CTaskAlgm1::TaskPtr> tasks;
    const COrder order = trader.MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    const auto make = [&order](double price) {
        COrder waiting = order;
        waiting.UserPrice = price;
        return std::make_shared<CMITTask>("a", waiting, CMITTask::Terms{.symbol = "2330.TW"});
    };
    // No trade here gets to 9,000, so these orders stay in the worker through all turns.
    for (int task = 0; task < kWaiting; ++task)
        tasks.push_back(make(9'000));
    worker.AddTasks(tasks);
    int total = 0;
    for (auto _ : state) {
        // The order of the turn before has fired, so each turn needs a new one. It is added before
        // the clock starts.
        worker.AddTasks({make(1)});
        const auto began = std::chrono::steady_clock::now();
        worker.PushPacket(MakeTrade(++total));
        // The limit of five seconds ends the run with a message where a lost trade would otherwise
        // block it for good.
        if (!fired.Wait(5'000)) return state.SkipWithError("nothing was touched");
        state.SetIterationTime(Seconds(std::chrono::steady_clock::now() - began));
    }
}
const Comparison touch{
    "From a trade to the order that it touches, among 200", 1, TouchOne, LetPass<2>, Comparison::Clock::Own};

// What the windows' thread works in a second in which twelve ladders move all the time.
void WatchBusyMarket(benchmark::State& state)
{
    constexpr int kChanges = 1'000, kPause = 10;
    const auto feed = std::make_shared<TestFeed>();
    for (int symbol = 0; symbol < kBars; ++symbol) {
        feed->symbols.push_back({.id = GetID(symbol), .name = "股票", .exchange = kExchTW, .type = kTypeStock});
        feed->SetQuote(GetID(symbol),
                       {{field::ReferencePrice, 10'000},
                        {field::Price, 10'000},
                        {field::LimitUp, 11'000},
                        {field::LimitDown, 9'000}});
    }
    CTestProgram program(feed);
    program.LogIn(GetID(0));
    std::vector<std::unique_ptr<Bar>> bars;
    for (int symbol = 0; symbol < kBars; ++symbol)
        bars.push_back(std::make_unique<Bar>(GetID(symbol)));
    int number = 0;
    for (auto _ : state) {
        // The processor time of this thread alone, so the waiting inside RunFor costs nothing.
        const double began = GetWorked(CLOCK_THREAD_CPUTIME_ID);
        for (int passed = 0; passed < 1'000; passed += kPause) {
            // 1,000 * 10 / 1,000 makes ten changes in each of the hundred pauses of a second.
            for (int change = 0; change < kChanges * kPause / 1'000; ++change) {
                // The step grows once a round: with twelve ladders, numbers 12 to 23 are step 1
                // for symbols 0 to 11.
                const int step = ++number / kBars;
                // Prices run from 10,000 to 10,190 and stay below the upper limit of 11,000. The
                // volumes repeat after 99 and 98 steps, so the two sides drift apart.
                feed->SetQuote(GetID(number % kBars),
                               {{field::Price, 10'000 + step % 20 * 10},
                                {field::TotalVolume, step},
                                {field::BidVolume, 1 + step % 99},
                                {field::AskVolume, 1 + step % 98}});
            }
            RunFor(std::chrono::milliseconds(kPause));
        }
        state.SetIterationTime(GetWorked(CLOCK_THREAD_CPUTIME_ID) - began);
    }
}
const Comparison busy{
    "Twelve ladders for a second with 1,000 changes", 1, WatchBusyMarket, LetPass<300>, Comparison::Clock::Own};
} // namespace
