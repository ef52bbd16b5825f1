// A move of the mouse over a chart with 100 drawings that fills a screen of 1920 by 1080, until all is shown. The
// baseline is what the toolkit takes to fill such a screen with one colour.
#include "RvProxy/testing/TestFeed.h"
#include "benchmarks/Comparison.h"
#include "chart/testing/TestChart.h"
#include "frame/ActivePane.h"
#include "frame/MainFrame.h"
#include "model/Page.h"
#include "pages/PageFiles.h"
#include "panes/ToolKinds.h"
#include "resources/commands/Tools.h"
#include "testing/Steps.h"
#include "testing/TestPane.h"
#include "testing/TestProgram.h"

#include <QImage>

namespace
{
constexpr CSize kScreen{1920, 1080};
constexpr int kDrawings = 100;

std::shared_ptr<TestFeed> MakeFeed()
{
    const auto feed = std::make_shared<TestFeed>();
    feed->symbols = {MakeStock("2330.TW", "晶圆")};
    return feed;
}

std::vector<ToolDataItem> MakeDrawings()
{
    std::vector<ToolDataItem> drawings;
    for (int index = 0; index < kDrawings; ++index) {
        // Each drawing starts one bar later and 15 higher than the one before: number 5 begins at
        // bar 115 and 9075. The last one reaches bar 239, so the test chart must have at least
        // that many.
        const auto at = [index](int bars, int rise) {
            return ChartToolRef{.date = CTestChart::GetBar(110 + index + bars).date,
                                .price = 9000.0 + index * 15 + rise};
        };
        // The remainder is taken before the sum, so the kinds run from kTrendTool through
        // kLineTool kinds in turn and then start again.
        drawings.push_back({.kind = kTrendTool + index % kLineTool,
                            .subChart = "2",
                            .frequency = CTestChart::kDaily,
                            .anchors = {at(0, 0), at(30, 300), at(30, 900)}});
    }
    return drawings;
}

CTestChart& OpenChart(CMainFrame& frame)
{
    constexpr const char* kPath = "User\\Page\\Chart.kyp";
    PageModel pages;
    PageData& page = *pages.pages.emplace_back();
    page.size = {100, 100};
    page.panes.emplace_back()->tabs.emplace_back(MakeTestTab("2330.TW"))->rect = {1, 1, 99, 99};
    SavePageFile(kPath, pages, PagePlace::User);
    frame.SetWindowPlacement({ShowState::Normal, {0, 0, kScreen.cx, kScreen.cy}});
    frame.OpenLink(CString("page://") + kPath);
    // The page must be open before its active pane is asked for. The cast below throws if that
    // pane is not a test pane.
    input::Settle();

    CTestChart& chart = CTestChart::CreateIn(dynamic_cast<CTestPaneWnd&>(*GetActivePaneWnd(frame)));
    // The view begins ten bars before the first drawing.
    chart.SetView({.firstBar = 100});
    chart.SetDrawings(MakeDrawings());
    return chart;
}

// The tool is a template argument because Comparison takes a plain function of the state.
template <int kind>
void MoveMouse(benchmark::State& state)
{
    CTestProgram program(MakeFeed());
    program.LogIn("2330.TW");
    const CTestChart& chart = OpenChart(program.GetFrame());
    // Commands are found by adding the kind to the first one, so their numbers must follow the
    // order of the kinds.
    program.GetFrame().ExecuteCommand({cmd::DrawingTools.first + kind});
    // The button stays down during the whole loop, so that each move drags the tool.
    input::Press(chart, {400, 500});
    input::Settle();
    int step = 0;
    for (auto _ : state) {
        ++step;
        // The position changes with every step, or there might be nothing new to draw. x runs from
        // 600 to 1399 and y from 200 to 399: step 1 gives 611, 203, and step 73 is back at 603.
        input::Move(chart, {600 + step * 11 % 800, 200 + step * 3 % 200});
    }
    // Has to be asked before the release, which ends the drag. Without it, moves that drag nothing
    // would pass as fast ones.
    if (!chart.IsToolDragging()) state.SkipWithError("the tool did not take the mouse");
    input::Release(chart, {600, 200});
}

void FillPlainScreen(benchmark::State& state)
{
    QImage picture(kScreen.cx, kScreen.cy, QImage::Format_RGB32);
    for (auto _ : state) {
        picture.fill(Qt::darkBlue);
        // Keeps the compiler from dropping a fill whose result nobody reads.
        benchmark::DoNotOptimize(picture.constBits());
    }
}

// The baseline takes about 0.11 ms where a move must stay within 1.
const Comparison inspecting{"Chart tools: moving the cross-hair", 9, MoveMouse<kInspectorTool>, FillPlainScreen};
// Nine times 0.11 ms is 0.99 ms, hence the factor.
const Comparison drawing{"Chart tools: dragging a Gann fan", 9, MoveMouse<kGannTool>, FillPlainScreen};
} // namespace
