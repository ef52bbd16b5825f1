// The K chart in a running program: 1600 x 800, some 250 bars in view, four averages, the volume and two indicators.
// Its tools work on a whole screen.
#include "RvProxy/testing/TestFeed.h"
#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "core/ClockTime.h"
#include "core/Time.h"
#include "frame/MainFrame.h"
#include "pages/Doc.h"
#include "panes/ToolKinds.h"
#include "resources/commands/Tools.h"
#include "ta/testing/KChartPage.h"
#include "testing/Steps.h"

#include <random>

namespace
{
constexpr CRect kUsual{0, 0, 1600, 800};
constexpr CRect kScreen{0, 0, 1920, 1080};
constexpr int kTenYears = 2'500;
// From 9:00 to 13:30.
constexpr int kMinutesOfDay = 270;

// From the newest back, so that the same bars are in view however many there are.
std::vector<KYHistData> MakeBars(int count, int ofADay, unsigned seed)
{
    // The walk starts at the newest bar, so a larger count only adds older bars to the same ones.
    // A count of 0 gives an empty list, as for a chart of days that needs no minutes.
    std::minstd_rand chance(seed);
    std::vector<KYHistData> bars;
    for (int i = count - 1, open = 50'000; i >= 0; --i) {
        // Going back in time, a bar's open becomes the close of the bar before it. If the newest
        // closes at 50,000 and the draw is 150, it opened at 49,950, and the next older bar closes
        // there.
        const int close = std::exchange(open, std::max(open + static_cast<int>(chance() % 401) - 200, 1000));
        // The division cuts towards zero, so with 270 bars a day the newest 270 get day 0 and the
        // next one day -1. The minutes below turn over at the same bar: they run back from 13:30
        // to 9:01, then start at 13:30 again.
        const int date = AddDays(20261223, (i + 1 - count) / ofADay);
        const int minute = 9 * 60 + ofADay - (count - 1 - i) % ofADay;
        bars.push_back({.tradeDate = date,
                        .date = date,
                        .time = ofADay == 1 ? 0 : ToClock(minute * 60),
                        .volume = static_cast<double>(chance() % 9000),
                        .close = close,
                        .open = open,
                        .high = std::max(open, close) + 80,
                        .low = std::min(open, close) - 80});
    }
    std::ranges::reverse(bars);
    return bars;
}

// A chart page on a feed of its own with two symbols. With minutes it shows one-minute bars,
// without them ten years of days. When the constructor returns, the data has come and the pane has
// its usual size.
class Chart
{
public:
    explicit Chart(int minutes = 0) : page(CKChartPage::kMorning, MakeFeed(minutes))
    {
        page.Open(GetID(1));
        page.GetPane().ChooseSymbol(GetID(0));
        page.Change([=](CKChartModeData& settings) {
            settings.ZoomOut();
            settings.SetFreq(minutes > 0 ? kMinute1 : kDay);
        });
        page.AwaitData();
        Fill(kUsual);
    }
    void Fill(const CRect& room)
    {
        // The frame is made larger than the pane is to be. The pane moves last, after the messages
        // of the frame's own change have been dealt with.
        page.GetFrame().SetWindowPlacement({.normal = room.Inflate(100, 100).Offset({100, 100})});
        input::Settle();
        page.GetPane().MoveWindow(room);
    }

    // Must stay declared before page: MakeFeed fills it while page is being initialized.
    const std::shared_ptr<TestFeed> feed = std::make_shared<TestFeed>();
    CKChartPage page;

private:
    std::shared_ptr<IFeed> MakeFeed(int minutes) const
    {
        for (const int symbol : {0, 1}) {
            feed->symbols.push_back(MakeStock(GetID(symbol), "股票"));
            // Different seeds give the two symbols different days; their minutes are alike.
            feed->days[GetID(symbol)] = MakeBars(kTenYears, 1, symbol + 1);
            feed->minutes[GetID(symbol)] = MakeBars(minutes, kMinutesOfDay, 1);
            // The same as the newest close that MakeBars starts from.
            feed->SetQuote(GetID(symbol), {{field::ReferencePrice, 50'000}});
        }
        return feed;
    }
};

// What the windows' thread works for it, however busy the machine is.
template <class Work>
void Measure(benchmark::State& state, Work work)
{
    for (auto _ : state) {
        const double start = GetWorked(CLOCK_THREAD_CPUTIME_ID);
        work();
        state.SetIterationTime(GetWorked(CLOCK_THREAD_CPUTIME_ID) - start);
    }
}

void Repaint(benchmark::State& state)
{
    Chart chart;
    Measure(state, [&window = chart.page.GetChart()] {
        // Without this UpdateWindow would find nothing to paint from the second pass on.
        window.Invalidate();
        window.UpdateWindow();
    });
}
const Comparison repaint{"Repainting a K chart", 1, Repaint, LetPass<3>, Comparison::Clock::Own};

// Each move goes to another bar, so the titles change too.
template <int kind>
void MoveTool(benchmark::State& state)
{
    constexpr int kDrawings = 100;
    Chart chart;
    chart.Fill(kScreen);
    CTAChartWnd& window = chart.page.GetChart();
    const KBars bars = chart.page.GetAnalysis().GetBars();
    std::vector<ToolDataItem> drawings;
    for (int index = 0; index < kDrawings; ++index) {
        const auto at = [&](int back, int rise) {
            // Each drawing starts one bar further back than the last. The oldest anchor lies 129
            // bars before the newest bar, well within the 2,500 there are.
            const CKBar& bar = bars[bars.size() - 1 - index - back];
            return ChartToolRef{.date = bar.GetDate(), .price = 1.0 * bar.GetClose() + rise};
        };
        drawings.push_back({.kind = kTrendTool + index % kLineTool,
                            .subChart = window.GetSubChartName(0),
                            .frequency = kDay,
                            .anchors = {at(30, 0), at(0, 300), at(0, 900)}});
    }
    window.SetDrawings(std::move(drawings));
    chart.page.Do({cmd::DrawingTools.first + kind});
    input::Press(window, {400, 300});
    input::Settle();
    int step = 0;
    Measure(state, [&] {
        ++step;
        // The remainders keep the mouse between 600 and 1199 across and 100 and 249 down: step 54
        // goes to 1194, step 55 back to 605.
        input::Move(window, {600 + step * 11 % 600, 100 + step * 3 % 150});
    });
    // Has to be asked before the button is released. Had the tool not been dragging, the moves
    // would have cost little and passed for a good result.
    if (!window.IsToolDragging()) state.SkipWithError("the tool did not take the mouse");
    input::Release(window, {600, 200});
}
const Comparison inspecting{
    "The cross-hair on a K chart with 100 drawings", 1, MoveTool<kInspectorTool>, LetPass<1>, Comparison::Clock::Own};
const Comparison drawing{
    "A Gann fan on a K chart with 100 drawings", 1, MoveTool<kGannTool>, LetPass<1>, Comparison::Clock::Own};

// Its windows, indicators and first paint. The bars have come before.
void OpenPage(benchmark::State& state)
{
    Chart chart;
    CMainFrame& frame = chart.page.GetFrame();
    for (auto _ : state) {
        // Leaves the page outside the clock, so that each pass really opens it again. This untimed
        // step is why Measure is not used here.
        frame.OpenLink(kModuleStartLink);
        input::Settle();
        const double start = GetWorked(CLOCK_THREAD_CPUTIME_ID);
        frame.GetSymbolInput().OpenSymbolPage(GetID(0), SymbolPage::Analysis);
        frame.UpdateWindow();
        state.SetIterationTime(GetWorked(CLOCK_THREAD_CPUTIME_ID) - start);
    }
}
const Comparison opening{"Opening the page of a K chart", 1, OpenPage, LetPass<14>, Comparison::Clock::Own};

void ShowOtherSymbol(benchmark::State& state)
{
    Chart chart;
    int symbol = 0;
    Measure(state, [&] {
        // The chart starts on symbol 0, so the first pass shows 1 and each later one changes too.
        chart.page.GetPane().ChooseSymbol(GetID(symbol = 1 - symbol));
        chart.page.GetPane().UpdateWindow();
    });
}
const Comparison symbol{
    "Another symbol with ten years of days", 1, ShowOtherSymbol, LetPass<50>, Comparison::Clock::Own};

// One of the quicker of some trades, with the paint that follows it: what disturbs only makes them slower.
template <int bars>
double MeasureTrade()
{
    constexpr int kTrades = 60;
    Chart chart(bars);
    const CTAObj& analysis = chart.page.GetAnalysis();
    std::vector<double> times;
    for (int trade = 0; trade < kTrades; ++trade) {
        chart.feed->AddTrade(GetID(0), 9 * 3600 + trade, analysis.GetBars()[bars - 1].GetClose() + trade % 7, 1);
        // The reference holds only until the next emplace_back, which may move the vector's
        // contents; each trade takes a new one.
        double& time = times.emplace_back();
        // The index counts the trades taken in, so it equals trade until this one arrives. Several
        // messages may come before that: the work after each is added up, while waiting for them
        // costs no thread time.
        while (analysis.GetKey().GetTickCurrentIndex(tick::Trades) == trade) {
            input::AwaitMessage();
            const double start = GetWorked(CLOCK_THREAD_CPUTIME_ID);
            input::Settle();
            chart.page.GetChart().UpdateWindow();
            time += GetWorked(CLOCK_THREAD_CPUTIME_ID) - start;
        }
    }
    std::ranges::sort(times);
    return times[kTrades / 10];
}

const Comparison trade{"A trade on 100,000 bars, against 1,000",
                       1.5,
                       MeasureOnce<MeasureTrade<100'000>>,
                       MeasureOnce<MeasureTrade<1'000>>,
                       Comparison::Clock::Own};
} // namespace
