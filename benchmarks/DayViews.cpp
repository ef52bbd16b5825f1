// The views of a symbol's day on one of 100,000 trades: how long each takes to open, and what a new trade costs late in
// the day against early.
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "tick/oddlots/TickOddQuoteWnd.h"
#include "tick/oddlots/TickTSOddWnd.h"
#include "tick/orders/TickBAChartWnd.h"
#include "tick/orders/TickBATableWnd.h"
#include "tick/prices/PVHAnalysisWnd.h"
#include "tick/prices/TickPVHChartWnd.h"
#include "tick/prices/TickPVHTableWnd.h"
#include "tick/prices/TickRSInfoWnd.h"
#include "tick/testing/LoneView.h"
#include "tick/trades/DUDBaseWnd.h"

namespace
{
using Clock = std::chrono::steady_clock;

// Prices here are whole numbers, and the reference price of 10,000 set below lies midway between
// the limits of 9,000 and 11,000.
constexpr const char* kStock = "2330.TW";
constexpr int kLongDay = 100'000;
constexpr int kEarly = 100;

// The constructor does the slow filling, so that Open and TakeTrade time the view alone. Members
// of the base need this-> or View::, since the base depends on the template's parameter.
template <class View>
class CBusyView : public CLoneView<View>
{
public:
    explicit CBusyView(int trades) : CLoneView<View>({MakeStock(kStock, "台積電")}, {700, 500})
    {
        this->market.feed.SetQuote(
            kStock, {{field::ReferencePrice, 10'000}, {field::LimitUp, 11'000}, {field::LimitDown, 9'000}});
        this->Show(kStock);
        for (const int kind : {tick::Trades, tick::OddTrades})
            Trade(kind, trades);
        this->market.Settle();
    }

    double Open()
    {
        const auto began = Clock::now();
        View::OnShowView(true);
        View::UpdateWindow();
        return Seconds(began);
    }

    // The middle one of some trades, from when the market has it.
    double TakeTrade()
    {
        constexpr int kNewTrades = 40;
        // Notices are dropped from here on, so that they cannot set the view to work before the
        // clock runs; OnResumeUpdate is called by hand inside the timed part instead.
        this->market.onNotify = [](const RvNotify&) {};
        std::vector<double> times;
        for (int trade = 0; trade < kNewTrades; ++trade) {
            Trade(tick::Trades, 1);
            this->market.Settle();
            const auto began = Clock::now();
            View::OnResumeUpdate();
            View::UpdateWindow();
            times.push_back(Seconds(began));
        }
        std::ranges::sort(times);
        // Of 40 sorted times this is the 21st, so a few disturbed ones hardly shift it.
        return times[kNewTrades / 2];
    }

private:
    static double Seconds(Clock::time_point began)
    {
        return std::chrono::duration<double>(Clock::now() - began).count();
    }

    // Continues the day where the last call for this kind ended. Ten trades share a second and
    // seven a price: prices climb by 5 from 9,500 to 10,495, inside the limits, and start again
    // after 1,400 trades. So 100 trades touch 15 prices, and 100,000 touch all 200.
    void Trade(int kind, int count)
    {
        int& told = told_[kind];
        this->GetCurrentStockAttr()->UpdateTick(kind);
        Ticks trades;
        for (int index = told; index < told + count; ++index)
            trades.Add({{field::Time, 9 * 3600 + index / 10},
                        {field::Price, 9'500 + index / 7 % 200 * 5},
                        {field::Volume, 1 + index % 9},
                        {field::Side, '1' + index % 2}});
        // The index of the first new trade goes along with the batch, so told may grow only
        // afterwards.
        this->market.feed.GetReceiver().OnTicks(kStock, kind, told, trades);
        told += count;
        // Waits until the market counts all that was told, which keeps the delivery out of every
        // timing.
        this->market.WaitFor([&] { return this->GetCurrentStockAttr()->GetTickCurrentIndex(kind) == told; });
    }

    // How many trades of each kind were told; a kind not seen yet starts at 0.
    std::map<int, int> told_;
};

template <class View>
double OpenView()
{
    // Building, filling and destroying the view stay outside the clock: only the seconds that Open
    // counted come back.
    return CBusyView<View>(kLongDay).Open();
}
template <class View, int trades>
double TakeTrade()
{
    return CBusyView<View>(trades).TakeTrade();
}

// Opening has to fit into 50 ms with 100,000 trades of each kind. tradeLimit is how many times the
// cost of an early trade a late one may reach.
template <class View>
struct ViewComparisons {
    // By then more prices have been traded, and are shown.
    explicit ViewComparisons(const CString& name, double tradeLimit = 3)
        : opening("Opening " + name, 1, MeasureOnce<OpenView<View>>, LetPass<50>, Comparison::Clock::Own),
          trade("A late trade in " + name + ", against an early one", tradeLimit,
                MeasureOnce<TakeTrade<View, kLongDay>>, MeasureOnce<TakeTrade<View, kEarly>>, Comparison::Clock::Own)
    {
    }
    const Comparison opening;
    const Comparison trade;
};

const ViewComparisons<CTickPVHTableWnd> table("volume by price", 5);
const ViewComparisons<CTickPVHChartWnd> chart("its chart");
const ViewComparisons<CPVHAnalysisWnd> analysis("its analysis");
const ViewComparisons<CTickRSInfoWnd> levels("support and resistance");
const ViewComparisons<CTickBATableWnd> orders("the detail of orders", 5);
const ViewComparisons<CTickBAChartWnd> balance("bids against asks");
const ViewComparisons<DUDBaseWnd> trades("trades with special ones");
const ViewComparisons<CTickTSOddWnd> odd("trades in odd lots");
const ViewComparisons<CTickOddQuoteWnd> quote("the quote of odd lots");
} // namespace
