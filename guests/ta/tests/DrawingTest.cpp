// The drawing tools on the K chart, with the house market's bars.
#include "bars/KYToolBar.h"
#include "bars/MainToolBars.h"
#include "chart/ToolYValueWnd.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyRcFile/RcFile.h"
#include "model/PaneDescriptor.h"
#include "pages/Doc.h"
#include "panes/ToolMgr.h"
#include "program/FrameMgr.h"
#include "resources/commands/Kchart.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tools.h"
#include "resources/dialogs/Panes.h"
#include "resources/texts/Drawings.h"
#include "ta/testing/KChartPage.h"
#include "testing/FindWindow.h"
#include "testing/Looks.h"
#include "testing/Steps.h"
#include "ui/Dialog.h"

#include <gtest/gtest.h>

namespace
{
// Each test opens its own page. Points are given in bars and hundredths of a chart, turned into
// pixels for the view of that moment and then clicked or dragged as a user would, so what is read
// back has gone through the chart's own input handling.
class KChartDrawings : public testing::Test
{
protected:
    explicit KChartDrawings(house::Time time = CKChartPage::kMorning) : page_(time) { page_.Open("2330.TW"); }

    CTAChartWnd& Chart() const { return page_.GetChart(); }
    const CTAPlot& Plot() const { return page_.GetPlot(); }
    // A copy, so that an item taken from it can still be compared after the chart has changed or
    // dropped its own.
    std::vector<ToolDataItem> Drawings() const { return {Chart().GetDrawings().begin(), Chart().GetDrawings().end()}; }

    // So many bars before the last one in view, and so many hundredths down its chart.
    CPoint At(int back, int down, int chart = kMainChart) const
    {
        // GetEnd() lies one past the last bar in view, so back 0 is that last bar. At(10, 50) is
        // slot GetEnd() - 11, halfway down the body. The answer holds for the present scroll and
        // zoom, so a point kept from before a scroll lies on another bar.
        const CRect body = Plot().FindArea(chart)->body;
        return {Plot().SlotToX(Plot().GetEnd() - 1 - back), body.top + body.Height() * down / 100};
    }
    CPoint Locate(const ChartToolRef& anchor) const
    {
        // The way back from a stored anchor to the pixel where it now lies: first to a bar and a
        // price, then to a point. value() fails the test if the anchor has no bar.
        return Chart().ChartPointToPoint(0, Chart().FindAnchorBar(0, anchor).value()).value();
    }
    void Choose(int kind)
    {
        // The commands of the tools run in the order of their kinds, which is why the first one
        // plus the kind is enough. A tool that is active already is left alone.
        if (page_.GetFrame().GetToolMgr().GetActiveToolKind() == kind) return;
        EXPECT_TRUE(page_.GetFrame().ExecuteCommand({cmd::DrawingTools.first + kind}));
    }
    // Leaves the button down, so that a test can let something happen in the middle of a drag. The
    // caller has to release it.
    void Hold(CPoint from, CPoint to)
    {
        input::Move(Chart(), from);
        input::Press(Chart(), from);
        input::Move(Chart(), to);
    }
    void Drag(CPoint from, CPoint to)
    {
        Hold(from, to);
        input::Release(Chart(), to);
    }
    // One whole drawing with whatever further input its kind asks for. It ends with the pointer,
    // so that the next click or drag does not start another drawing.
    void Draw(int kind, CPoint from, CPoint to)
    {
        Choose(kind);
        Hold(from, to);
        // Letting go of the button opens the dialog for the text and does not return before that
        // is closed, so the typing has to be handed over beforehand.
        if (kind == kCommentTool) input::During({WriteComment}, [&] { input::Release(Chart(), to); });
        else input::Release(Chart(), to);
        // The parallel takes a second gesture for its other line, given here as a drag without
        // length 50 pixels below the end of the first.
        if (kind == kParallelTool) Drag(to + CPoint{0, 50}, to + CPoint{0, 50});
        Choose(kPointerTool);
    }
    // Deletes what the chart shows, answers Yes and returns the question that was asked. What is
    // passed as meanwhile runs while the question stands open, before the answer.
    CString Clear(const std::function<void()>& meanwhile = [] {})
    {
        CString question;
        const auto agree = [&] {
            meanwhile();
            question = input::AnswerBox(DialogResult::Yes);
        };
        input::During({agree}, [this] { page_.Do(cmd::DeleteDrawings); });
        return question;
    }
    static void WriteComment()
    {
        auto& dialog = dynamic_cast<CDialog&>(*GetActiveWindow());
        input::Type("突破颈线");
        dialog.GetDlgItem(dialog::Comment::Ok)->Click();
    }
    void Show(const CString& symbol)
    {
        page_.GetPane().ChooseSymbol(symbol);
        // The bars of the new symbol come later than the choice, and positions taken before they
        // are there would belong to no settled view.
        page_.AwaitData();
    }
    CString Look() const { return input::TakeLook(Chart()); }
    bool IsAsPainted() const { return input::IsAsPainted(Chart()); }

    CKChartPage page_;
};

TEST_F(KChartDrawings, AllKindsComeBackAfterZoomPeriodSymbolAndRestart)
{
    const CString bare = Look();
    // All points are reckoned here, in one view, before anything is drawn. Tools that need a
    // single point have the same from and to. The third argument of At names a sub chart, so
    // drawings outside the main chart are covered too.
    const struct {
        int kind;
        CPoint from;
        CPoint to;
    } all[] = {
        {kTrendTool, At(120, 30), At(90, 10)},
        {kVertTool, At(110, 50, 0), At(110, 50, 0)},
        {kHorzTool, At(5, 20), At(5, 20)},
        {kParallelTool, At(100, 30, 1), At(20, 20, 1)},
        {kFibRetracementTool, At(100, 95), At(95, 70)},
        {kGannTool, At(15, 25), At(8, 10)},
        {kFibArcTool, At(60, 10), At(50, 25)},
        {kFibFanTool, At(20, 70), At(10, 85)},
        {kFibSectionTool, At(30, 50), At(30, 50)},
        {kRateBlockTool, At(70, 80), At(65, 95)},
        {kRegressionTool, At(80, 50), At(45, 50)},
        {kLineTool, At(60, 20, 2), At(40, 80, 2)},
        {kUpArrowTool, At(85, 60), At(85, 60)},
        {kDownArrowTool, At(75, 30), At(75, 30)},
        {kRectTool, At(105, 35), At(92, 55)},
        {kCircleTool, At(44, 40), At(33, 60)},
        {kCommentTool, At(78, 5), At(62, 18)},
    };
    for (const auto& [kind, from, to] : all)
        Draw(kind, from, to);
    ASSERT_EQ(Drawings().size(), std::size(all));
    input::Click(Chart(), At(0, 99));
    const CString drawn = Look();
    input::SavePicture(page_.GetFrame(), "kchart_drawings");

    for (int step = 0; step < 4; ++step)
        page_.Do(cmd::WiderBars);
    Chart().ScrollBars(-30);
    const ToolDataItem& circle = *std::ranges::find(Chart().GetDrawings(), kCircleTool, &ToolDataItem::kind);
    // The circle began at At(44, 40) while the newest bar was the last in view, so it belongs to
    // bar count - 1 - 44; of 200 bars that is number 155. Zoom and scroll may move its pixel but
    // not its bar.
    EXPECT_EQ(Locate(circle.anchors[0]).x, Plot().SlotToX(page_.GetAnalysis().GetBarCount() - 1 - 44));
    EXPECT_TRUE(Look() != drawn);
    input::SavePicture(page_.GetFrame(), "kchart_drawings_zoomed");
    page_.Do(cmd::UsualBars);
    // The usual width also brings back the newest bars, otherwise the scroll by 30 would still
    // tell in the picture.
    EXPECT_TRUE(Look() == drawn);

    page_.Do(cmd::Minutes1);
    // The drawings of the daily chart are still in the list but are not shown on minutes, so this
    // asks for each one whether it is visible and not whether the list is empty.
    EXPECT_TRUE(std::ranges::none_of(Drawings(), [&](auto& item) { return Chart().ShowsDrawing(0, item); }));
    page_.Do(cmd::Daily);
    Show("2317.TW");
    EXPECT_TRUE(Drawings().empty());
    Show("2330.TW");
    EXPECT_TRUE(Look() == drawn);

    ASSERT_TRUE(page_.GetProgram().GetFrames().SaveAllModified());
    page_.GetProgram().Restart();
    // After the restart the window gets its size again, because the comparison with the earlier
    // picture goes pixel by pixel.
    page_.GetFrame().SetWindowPlacement({.normal = {0, 0, 1400, 900}});
    page_.Open("2330.TW");
    EXPECT_EQ(Drawings().size(), std::size(all));
    EXPECT_TRUE(Look() == drawn);

    Choose(kInspectorTool);
    Drag(At(100, 40), At(30, 50));
    EXPECT_TRUE(IsAsPainted());
    input::SavePicture(page_.GetFrame(), "kchart_drawings_inspected");
    Choose(kPointerTool);
    Clear();
    // Neither the drawings nor the inspector that was dragged across them may leave a trace
    // against the picture taken at the start.
    EXPECT_TRUE(Look() == bare);
}

// Another price in its place would be taken for it.
TEST_F(KChartDrawings, NeitherALineNorTheInspectorHidesTheNewestPrice)
{
    const CRect newest = Plot().GetNewestPriceRect();
    // Pictures one row of the scale, counted from the newest price: -1 is the row above it, 0 its
    // own, 1 the row below. In bare the same rows have the indices 0, 1 and 2.
    const auto look = [&](int rows) {
        input::Settle();
        return CBitmap(CClientDC(Chart()), newest.Offset({0, rows * newest.Height()})).ToFile("BMP");
    };
    const std::array bare{look(-1), look(0), look(1)};
    // From half a label above the price to half a label below it; for a height of 16 that is -8,
    // -1, 1 and 8. Even one pixel decides to which side the other label has to give way.
    for (const int aside : {-newest.Height() / 2, -1, 1, newest.Height() / 2}) {
        SCOPED_TRACE(aside);
        const CPoint at{At(10, 0).x, newest.CenterPoint().y + aside};
        Draw(kHorzTool, at, at);
        EXPECT_TRUE(look(0) == bare[1]);
        EXPECT_TRUE(look(aside < 0 ? -1 : 1) != bare[aside < 0 ? 0 : 2]) << "the line's own price is told beside it";
        Clear();

        Choose(kInspectorTool);
        Drag(at, at);
        const CWnd& value = *FindWindow<CToolYValueWnd>(Chart());
        EXPECT_TRUE(value.IsWindowVisible());
        // The newest price is given in the chart's coordinates and the window in those of the
        // screen, so the former is moved by the chart's origin before they are compared.
        EXPECT_TRUE(Intersect(value.GetWindowRect(), newest.Offset(Chart().ClientToScreen({}))).IsEmpty());
        Choose(kPointerTool);
    }
}

// A page with other tools would push them aside, and he would take another one than he did before.
TEST_F(KChartDrawings, AllToolsHaveTheirPlacesOnTheBarFromTheStart)
{
    CKYToolBar& bar = page_.GetFrame().GetToolBars().GetBar(CMainToolBars::Bar::Analysis);
    for (int command = cmd::DrawingTools.first; command <= cmd::DrawingTools.last; ++command) {
        const BarItem* const tool = bar.Find({command});
        // A tool that the bar does not have passes; what fails is one that is there but hidden.
        // The trend line below has to be found, so that a bar without any tools does not pass.
        EXPECT_FALSE(tool && tool->isHidden) << command;
    }
    EXPECT_TRUE(bar.Find(cmd::TrendLine));
}

TEST_F(KChartDrawings, ADrawingIsStoredOrDeletedWithItsPageAtOnce)
{
    // Reads the page's file from disk. The test does not save anything itself, so what is found
    // there was written by the drawing or the deletion alone.
    const auto isStored = [this](const ToolDataItem& drawing) {
        CString left; // by a crash
        EXPECT_TRUE(kyRcLoadFile(page_.GetFrame().GetActiveChildDocument()->GetSystemFileName(), left));
        return Find(left, EncodeToolDataItem(drawing)) >= 0;
    };
    Draw(kLineTool, At(30, 20), At(10, 60));
    ASSERT_EQ(Drawings().size(), 1U);
    const ToolDataItem drawing = Drawings()[0];
    EXPECT_TRUE(isStored(drawing));
    Clear();
    EXPECT_FALSE(isStored(drawing));
}

TEST_F(KChartDrawings, WhoClearsAChartKeepsWhatOtherPeriodsShow)
{
    Draw(kLineTool, At(30, 20), At(10, 60));
    page_.Do(cmd::Minutes1);
    Draw(kLineTool, At(30, 20), At(10, 60));
    Draw(kVertTool, At(20, 50), At(20, 50));
    ASSERT_EQ(Drawings().size(), 3U);
    // Three drawings exist, but the question counts the two made on minutes. The daily one is not
    // in view and outlives the Yes.
    EXPECT_EQ(Clear(), Format(text::ConfirmDeleteDrawings, "翎岗电(2330)", 2));
    ASSERT_EQ(Drawings().size(), 1U);
    EXPECT_EQ(Drawings()[0].frequency, kDay);
    EXPECT_FALSE(page_.GetFrame().GetCommandFace(cmd::DeleteDrawings).IsEnabled()) << "nothing to be seen";
}

TEST_F(KChartDrawings, NoDrawingGoesByASlipOrInPlaceOfAnother)
{
    Draw(kLineTool, At(30, 20), At(10, 60));
    // Return takes the answer that the box offers by itself, and that one has to keep the drawing.
    input::During({[] { input::PressKey(VK_RETURN); }}, [this] { page_.Do(cmd::DeleteDrawings); });
    EXPECT_EQ(Drawings().size(), 1U);
    Show("2317.TW");
    Draw(kLineTool, At(40, 20), At(10, 60));
    // The question is asked about 2317.TW, and the page turns to 2330.TW before the Yes. The
    // drawing made there at the start must not be taken for the one in question.
    Clear([this] { Show("2330.TW"); });
    EXPECT_EQ(Drawings().size(), 1U);
}

TEST_F(KChartDrawings, APageThatTwoWorkspacesShowKeepsWhatIsDrawnInEither)
{
    CWorkspaces& workspaces = page_.GetFrame().GetWorkspaces();
    workspaces.SwitchWorkspace(1);
    page_.Open("2317.TW");
    Draw(kLineTool, At(30, 20), At(10, 60));
    workspaces.SwitchWorkspace(0);
    Draw(kLineTool, At(40, 30), At(20, 70));
    workspaces.SwitchWorkspace(1);
    // The second line on 2317.TW is drawn after the other workspace has been at work. If switching
    // had brought back an older state of the page, the first line would be gone and the count
    // would be 1.
    Draw(kLineTool, At(50, 40), At(30, 80));
    EXPECT_EQ(Drawings().size(), 2U);
    ASSERT_TRUE(page_.GetProgram().GetFrames().SaveAllModified());
    page_.GetProgram().Restart();
    for (const auto& [symbol, count] : {std::pair("2330.TW", 1U), std::pair("2317.TW", 2U)}) {
        page_.Open(symbol);
        EXPECT_EQ(Drawings().size(), count) << symbol;
    }
}

TEST_F(KChartDrawings, ADragEndsWithItsSymbolOrPeriodAndOutlivesATrade)
{
    const std::function<void()> interruptions[] = {
        [&] { Show("2317.TW"); }, [&] { page_.Do(cmd::Minutes1); }, [] { input::PressKey(VK_ESCAPE); }};
    // Chosen once for the whole test: the last part draws with it again, so no interruption may
    // put the tool away, not even Escape.
    Choose(kGannTool);
    for (const auto& interrupt : interruptions) {
        Hold(At(40, 70), At(20, 30));
        interrupt();
        EXPECT_FALSE(Chart().HasCapture());
        // The button comes up after the drag has been broken off. This late release must not leave
        // a drawing in the page's data.
        input::Release(Chart(), At(20, 30));
        EXPECT_EQ(page_.GetPane().GetPaneDescriptor()->toolData.GetText(), "");
        EXPECT_TRUE(IsAsPainted());
    }

    const int count = page_.GetAnalysis().GetBarCount();
    Hold(At(40, 70), At(20, 30));
    house::SetClock({20261224, CKChartPage::kMorning.millisecond + 5 * 60'000}, 0);
    ASSERT_TRUE(Await([&] { return page_.GetAnalysis().GetBarCount() > count; }));
    page_.AwaitData();
    EXPECT_TRUE(IsAsPainted());
    input::Release(Chart(), At(20, 30));
    // The drag began 40 bars before the last one, at index count - 1 - 40. The trade has added
    // bars since, but the anchor keeps the bar that was pressed: with 100 bars before, number 59.
    EXPECT_EQ(Drawings().at(0).anchors[0].time, page_.GetAnalysis().GetBars()[count - 41].GetTime());
}

TEST_F(KChartDrawings, OnALogarithmicScaleADrawingIsMovedInItsShapeAndDeleted)
{
    page_.Change([](CKChartModeData& settings) {
        settings.SetCoord(ChartCoord::Logarithmic);
        settings.SetFreq(kMonth);
    });
    Draw(kRectTool, At(30, 70), At(10, 10));
    // A whole number of bars sideways, since anchors lie on bars; with bars 6 wide it is {-12,
    // 60}. Both corners must move by the same pixels, although on this scale equal pixels are not
    // equal differences in price.
    const CPoint way{-2 * Plot().GetOptions().barWidth, 60};
    Drag(At(25, 30), At(25, 30) + way);
    EXPECT_EQ(Locate(Drawings().at(0).anchors[0]), At(30, 70) + way);
    EXPECT_EQ(Locate(Drawings().at(0).anchors[1]), At(10, 10) + way);
    input::PressKey(VK_DELETE);
    EXPECT_TRUE(Drawings().empty());
}

TEST_F(KChartDrawings, AnAnchorBeforeTheHistoryHasNoBar)
{
    for (const int frequency : {kDay, kWeek, kMinute5}) {
        page_.Change([=](CKChartModeData& settings) { settings.SetFreq(frequency); });
        const CKBar& first = page_.GetAnalysis().GetBars().front();
        // The bar number 7 does not fit the date and time of the first bar on purpose: the date
        // and time must be enough to find it.
        EXPECT_TRUE(Chart().FindAnchorBar(0, {.date = first.GetDate(), .time = first.GetTime(), .bar = 7}));
        // Dates are written as yyyymmdd, so 10000 less is the same day a year earlier: 20260105
        // becomes 20250105.
        EXPECT_FALSE(Chart().FindAnchorBar(0, {.date = first.GetDate() - 10000})) << frequency;
    }
}

TEST_F(KChartDrawings, ADrawingStaysOnItsIndicatorWhenThatGetsOtherParameters)
{
    const auto show = [this](int first, int second) {
        page_.Change([&](CKChartModeData& settings) {
            for (CKChartSubSetting& other : settings.GetPeriod().subs)
                other.isShown = false;
            for (const auto& [slot, days] : {std::pair(0, first), std::pair(1, second)}) {
                settings.GetPeriod().subs[slot].isShown = true;
                settings.ApplyIndicatorSetting(slot, indicator::KD);
                settings.GetPeriod().subs[slot].indicator.params[0] = days;
            }
        });
    };
    const auto showsIt = [this](int slot) { return Chart().ShowsDrawing(CTAPlot::ToSubChart(slot), Drawings().at(0)); };
    show(9, 5);
    Draw(kHorzTool, At(20, 30, 0), At(20, 30, 0));
    // Each step starts from the one before, so their order matters. The line is drawn on the 9 of
    // the first slot. It follows 9 to 10, then 10 into the second slot and back to 9 there. With 9
    // in both slots it shows in both. When the second becomes 14 it stays with the 9 that is left.
    const struct {
        int first, second;
        bool showsFirst, showsSecond;
    } steps[] = {
        {10, 5, true, false}, // it goes along
        {5, 10, false, true}, // they have changed places
        {5, 9, false, true},
        {9, 9, true, true},
        {9, 14, true, false},
    };
    for (const auto& [first, second, showsFirst, showsSecond] : steps) {
        show(first, second);
        EXPECT_EQ(std::pair(showsIt(0), showsIt(1)), std::pair(showsFirst, showsSecond)) << first << ' ' << second;
    }
}

class KChartDrawingsBeforeADividend : public KChartDrawings
{
protected:
    static constexpr int kTime = CKChartPage::kMorning.millisecond;
    KChartDrawingsBeforeADividend() : KChartDrawings({20260821, kTime}) {}
};

// All adjusted prices before the dividend are lower after it.
TEST_F(KChartDrawingsBeforeADividend, ADrawingStaysOnTheAdjustedPricesOfItsBars)
{
    const auto findBar = [this] { return page_.GetAnalysis().FindBarByDate(20260630, 0); };
    const auto getLow = [&] { return page_.GetAnalysis().GetBars()[findBar()].GetLow(); };
    const auto getAnchor = [&] { return Chart().FindAnchorBar(0, Drawings().at(0).anchors[0]).value(); };
    page_.Change([](CKChartModeData& settings) { settings.SetFreq(kAdjustedDay); });
    // The bar of a chart point counts from the first one in view, hence the subtraction. The price
    // is in the bars' own whole units.
    const CPoint low =
        Chart().ChartPointToPoint(0, {.bar = findBar() - Plot().GetFirst(), .price = double(getLow())}).value();
    Draw(kLineTool, low, At(0, 50));
    const int before = getLow();
    // A pixel stands for a range of prices, so half a percent is allowed: 500 for a price of
    // 100000.
    EXPECT_NEAR(getAnchor().price, before, before / 200.0);

    house::SetClock({20260825, kTime}, 0);
    page_.GetProgram().Restart();
    page_.GetFrame().SetWindowPlacement({.normal = {0, 0, 1400, 900}});
    page_.Open("2330.TW");
    // The low must have fallen by more than the tolerance, or the next check would also pass for
    // an anchor that had kept its old price.
    ASSERT_LT(getLow(), before * 0.99);
    EXPECT_NEAR(getAnchor().price, getLow(), getLow() / 200.0);

    // Moved along its bars it stays at today's price.
    const double price = getAnchor().price;
    const CPoint at = Locate(Drawings()[0].anchors[0]);
    Drag(at, at + CPoint{5 * Plot().GetOptions().barWidth, 0});
    EXPECT_NEAR(getAnchor().price, price, price / 200.0);
}

TEST_F(KChartDrawings, TheInspectorStepsThroughTradesOfOneSecond)
{
    page_.Change([](CKChartModeData& settings) { settings.SetFreq(kTick); });
    const KBars trades = page_.GetAnalysis().GetBars();
    // Looks for two neighbouring trades with the same time. Steps that went by time instead of by
    // bar would get stuck there or jump over one of them.
    const auto twin = std::ranges::adjacent_find(trades, {}, &CKBar::GetTime);
    ASSERT_NE(twin, trades.end());
    const int bar = static_cast<int>(twin - trades.begin());
    Chart().ScrollBars(bar - Plot().GetFirst());
    Choose(kInspectorTool);
    input::Click(Chart(), {Plot().SlotToX(bar), At(0, 50).y});
    for (const int step : {1, 2}) {
        input::PressKey(VK_RIGHT);
        EXPECT_EQ(Chart().GetShownBar(), bar + step);
    }
}

TEST_F(KChartDrawings, AStretchIsMarkedOnDailyBarsAlone)
{
    for (const int frequency : {kDay, kAdjustedDay, kWeek, kMinute5}) {
        page_.Change([=](CKChartModeData& settings) { settings.SetFreq(frequency); });
        EXPECT_EQ(Chart().IsToolUsable(kTimeSectionTool), frequency == kDay || frequency == kAdjustedDay) << frequency;
    }
}
} // namespace
