// The tools in the running program, driven by mouse and keys on a plain chart.
#include "resources/commands/Tools.h"
#include "bars/InspectBar.h"
#include "chart/ColorPicker.h"
#include "chart/testing/TestChart.h"
#include "chart/tools/BaseTool.h"
#include "chart/tools/Handles.h"
#include "draw/ColorSet.h"
#include "frame/ActivePane.h"
#include "kyUI/ColorPopup.h"
#include "panes/PaneFrame.h"
#include "panes/ToolMgr.h"
#include "resources/colors/Schemes.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/Drawings.h"
#include "resources/dialogs/Panes.h"
#include "testing/FrameFixture.h"
#include "testing/Looks.h"
#include "ui/Bitmap.h"
#include "ui/CommandBars.h"
#include "ui/DC.h"

namespace
{
using Steps = std::vector<std::function<void()>>;
using Texts = std::vector<CString>;

// In the middle of bars.
constexpr CPoint kStart{205, 250};
// In the default view a bar is 10 pixels wide and bar 200 is the leftmost, so kStart is on bar 220
// and this on bar 230.
constexpr CPoint kEnd{305, 170};

// Gives each test a running frame, logged in, with a fresh chart in the active pane. The helpers
// act as the user does, by commands, mouse and keys, and compare the outcome by the stored
// drawings or by the look of the chart.
class Tools : public FrameFixture
{
protected:
    Tools()
    {
        LogIn();
        AddChart();
    }

    // To be called again after a restart or the opening of another page, when the active pane is a
    // new one without a chart.
    void AddChart()
    {
        chart_ = &CTestChart::CreateIn(Pane());
        input::Settle();
    }
    // The cast to a reference throws when the active pane is not a test pane, which ends the test
    // instead of letting it go on with a wrong one.
    CTestPaneWnd& Pane() const { return dynamic_cast<CTestPaneWnd&>(*GetActivePaneWnd(Frame())); }
    CTestChart& Chart() const { return *chart_; }
    // A copy, so that a test can keep it and compare it with what is there later.
    std::vector<ToolDataItem> Drawings() const { return {Chart().GetDrawings().begin(), Chart().GetDrawings().end()}; }
    int GetActiveTool() const { return Frame().GetToolMgr().GetActiveToolKind(); }
    // Tools are numbered as their commands are, from the first drawing command. The tool that is
    // active already is left alone, for a second command may put it away, as cmd::Inspector does.
    // The focus goes to the chart so that keys that follow reach it.
    void Choose(int kind)
    {
        if (kind != GetActiveTool()) Run({cmd::DrawingTools.first + kind});
        Chart().SetFocus();
    }
    void ShowSymbol(const CString& symbol) { SendMessage(Pane().GetSafeHwnd(), WM_SETSYMBOL(symbol)); }

    // Leaves the button down; the caller has to release it or end the drag. The stop halfway is
    // off the straight path, at {286, 227} between kStart and kEnd, so the figure is drawn at a
    // place that it must vanish from again.
    void Hold(CPoint from, CPoint to)
    {
        input::Move(Chart(), from);
        input::Press(Chart(), from);
        input::Move(Chart(), {(from.x + to.x) / 2 + 31, (from.y + to.y) / 2 + 17});
        input::Move(Chart(), to);
    }
    void Drag(CPoint from, CPoint to)
    {
        Hold(from, to);
        input::Release(Chart(), to);
        input::Settle();
    }
    // A lone anchor lands where the drag ends.
    void Draw(int kind, CPoint from = kStart, CPoint to = kEnd)
    {
        Choose(kind);
        Hold(from, to);
        // Releasing the mouse opens the dialog of the comment, and the release does not return
        // before that is closed. Therefore the text is written by a step that runs during the
        // release.
        if (kind != kCommentTool) input::Release(Chart(), to);
        else input::During({[] { Write("突破颈线，量能放大"); }}, [&] { input::Release(Chart(), to); });
        input::Settle();
        // This tool waits for a third anchor after the drag. It is set 110 pixels below the end,
        // far enough from the first line to be accepted.
        if (kind == kParallelTool) Drag(to + CPoint{0, 110}, to + CPoint{0, 110});
    }
    // Runs while the dialog is the active window.
    static void Write(const CString& text)
    {
        input::Type(text);
        input::SavePicture(*GetActiveWindow(), "chart-comment-dialog");
        InDialog(dialog::Comment::Ok).Click();
    }

    CString Look() const { return input::TakeLook(Chart()); }
    bool IsAsPainted() const { return input::IsAsPainted(Chart()); }
    // Only for anchors on existing bars, since neither result is tested. The place may be outside
    // the view.
    CPoint Locate(const ChartToolRef& anchor) const
    {
        return *Chart().ChartPointToPoint(0, *Chart().FindAnchorBar(0, anchor));
    }
    // The date is the first row that GetToolExtent returns.
    CString GetInspectedDate() const
    {
        const CInspectBar& bar = Frame().GetInspectBar();
        return bar.IsWindowVisible() ? bar.GetRows().front().value : "hidden";
    }
    static CString DateOf(int bar) { return Format("%d", CTestChart::GetBar(bar).date); }

    WndPtr<CTestChart> chart_;
};

// Each with a point of its figure that is no handle.
constexpr std::pair<int, CPoint> kBodies[] = {
    {kTrendTool, {405, 90}},
    {kVertTool, {305, 60}},
    {kHorzTool, {505, 170}},
    {kParallelTool, {405, 200}},
    {kFibRetracementTool, {505, 210}},
    {kGannTool, {405, 170}},
    {kFibArcTool, {255, 210}},
    {kFibFanTool, {405, 170}},
    {kFibSectionTool, {345, 60}},
    {kRateBlockTool, {405, 90}},
    {kRegressionTool, {205, 30}},
    {kLineTool, {255, 210}},
    {kUpArrowTool, {305, 157}},
    {kDownArrowTool, {305, 183}},
    {kRectTool, {225, 190}},
    {kCircleTool, {235, 200}},
    {kCommentTool, {225, 190}},
};

// Each tool goes through the same life: a drag that is broken off, one that is finished, a move by
// the pointer and the eraser. After the first and the last step the chart must look as it did when
// bare, pixel by pixel.
TEST_F(Tools, EveryToolIsDrawnMovedAndErasedWithoutLeavingAPixel)
{
    const CString bare = Look();
    for (const auto& [kind, body] : kBodies) {
        SCOPED_TRACE(kind);
        Choose(kind);
        const int paints = Chart().GetPaintCount();
        Hold(kStart, kEnd);
        EXPECT_TRUE(Look() != bare);
        // Escape comes while the button is down, so the release after it must not store anything.
        // The equal count of paints shows that the figure appeared and vanished without a repaint
        // of the chart.
        input::PressKey(VK_ESCAPE);
        input::Release(Chart(), kEnd);
        EXPECT_TRUE(Look() == bare);
        EXPECT_EQ(Chart().GetPaintCount(), paints);

        Draw(kind);
        ASSERT_EQ(Drawings().size(), 1u);
        // A lone anchor has index 0. With two or three anchors the drag ends at index 1, since the
        // third of the parallel tool is set by a click of its own.
        const int last = std::min(GetToolTraits(kind).anchors, 2) - 1;
        EXPECT_EQ(Locate(Drawings()[0].anchors[last]), kEnd);
        EXPECT_TRUE(Look() != bare);

        Choose(kPointerTool);
        // A drawing that goes through all panes has no price to change, so it moves sideways only.
        // 40 pixels are four whole bars, which lets the anchor land in the middle of a bar again.
        const CPoint way{40, Drawings()[0].allSubCharts ? 0 : 25};
        Hold(body, body + way);
        EXPECT_TRUE(IsAsPainted());
        input::Release(Chart(), body + way);
        EXPECT_EQ(Locate(Drawings()[0].anchors[last]), kEnd + way);

        Choose(kEraserTool);
        // The point of the body has moved along with the figure.
        input::Click(Chart(), body + way);
        EXPECT_TRUE(Drawings().empty());
        EXPECT_TRUE(Look() == bare);
        EXPECT_FALSE(Chart().HasCapture());
    }
}

TEST_F(Tools, EachHasItsRowAndItsName)
{
    // These four store no drawing, so they need neither traits nor an entry in kBodies. Any other
    // tool in the table must be there exactly once; a new one without an entry fails here.
    constexpr int kLeaveNothing[] = {kPointerTool, kInspectorTool, kEraserTool, kTimeSectionTool};
    for (const ToolEntry& tool : GetToolTable()) {
        SCOPED_TRACE(tool.kind);
        EXPECT_FALSE(GetCommandName({cmd::DrawingTools.first + tool.kind}).empty());
        if (std::ranges::count(kLeaveNothing, tool.kind) != 0) continue;
        EXPECT_EQ(GetToolTraits(tool.kind).kind, tool.kind);
        EXPECT_EQ(std::ranges::count(kBodies, tool.kind, &std::pair<int, CPoint>::first), 1) << "is never drawn";
    }
}

TEST_F(Tools, AllInOnePicture)
{
    const struct {
        int kind;
        CPoint from;
        CPoint to;
    } all[] = {
        {kTrendTool, {25, 60}, {205, 20}},
        {kVertTool, {45, 100}, {45, 100}},
        {kHorzTool, {45, 40}, {45, 40}},
        {kParallelTool, {25, 400}, {405, 395}},
        {kFibRetracementTool, {105, 330}, {125, 230}},
        {kGannTool, {605, 120}, {665, 60}},
        {kFibArcTool, {405, 60}, {485, 130}},
        {kFibFanTool, {605, 280}, {665, 340}},
        {kFibSectionTool, {505, 100}, {505, 100}},
        {kRateBlockTool, {305, 300}, {345, 370}},
        {kRegressionTool, {205, 200}, {345, 200}},
        {kLineTool, {105, 90}, {185, 150}},
        {kUpArrowTool, {215, 110}, {215, 110}},
        {kDownArrowTool, {255, 100}, {255, 100}},
        {kRectTool, {75, 170}, {165, 220}},
        {kCircleTool, {375, 170}, {485, 230}},
        {kCommentTool, {285, 60}, {395, 120}},
    };
    for (const auto& [kind, from, to] : all)
        Draw(kind, from, to);
    // None is dropped as a duplicate or as too small.
    EXPECT_EQ(Drawings().size(), std::size(all));
    Choose(kPointerTool);
    // Inside the rectangle from {75, 170} to {165, 220}, so the picture also has a drawing that
    // the pointer has clicked.
    input::Click(Chart(), {95, 180});
    input::Settle();
    input::SavePicture(Frame(), "chart-tools");
}

TEST_F(Tools, DrawingsKeepToTheirBarsSymbolAndPeriodThroughARestart)
{
    const CString bare = Look();
    Draw(kLineTool);
    const CString drawn = Look();
    const COLORREF ink = CBaseTool::GetColor(Chart(), color::FirstTool + (kLineTool - kTrendTool));

    // The line goes from bar 220 to bar 230. With bar 225 at the left and 20 pixels a bar, its
    // ends are at x -90 and 110, so x 10 is halfway and y is the middle of 250 and 170, which is
    // 210.
    Chart().SetView({.firstBar = 225, .barWidth = 20}); // its first end is out of sight
    input::Settle();
    EXPECT_EQ(input::PixelOf(Chart(), {10, 210}), ink);
    // Members that are not named get their defaults, so bars and width are as at first and only
    // the period differs. The drawing was made at period 8 and must not show at 9.
    Chart().SetView({.frequency = 9});
    EXPECT_TRUE(Look() == bare);
    Chart().SetView({});
    ShowSymbol("B");
    EXPECT_TRUE(Look() == bare);
    ShowSymbol("A");
    EXPECT_TRUE(Look() == drawn);

    // The drawings are kept with the page, so it is saved before the program ends. The pane after
    // the restart needs a chart again.
    Run(cmd::SavePage);
    Restart();
    AddChart();
    EXPECT_TRUE(Look() == drawn);
    // The command asks before it deletes, and returns only when a step has answered the box.
    input::During({[] { input::AnswerBox(DialogResult::Yes); }}, [this] { Run(cmd::DeleteDrawings); });
    EXPECT_TRUE(Look() == bare);
}

// By hand, for a test is one program.
TEST_F(Tools, APageHasWhatTwoProgramsDrawOnIt)
{
    // A page belongs either to a file of the user or to the system pages, and each is read and
    // written by its own functions. An empty system name means the former.
    const auto load = [this] {
        const CString& system = Doc().GetSystemFileName();
        return system.empty() ? LoadPageFile(Doc().GetLinkPath()) : LoadSystemPage(system);
    };
    // Plays the second program: it reads the page from its file, takes out the drawings of one
    // kind, adds one of another and writes it back, while the open document knows nothing of it.
    const auto drawThere = [&](int former, int kind) {
        const auto pages = load();
        CToolData& drawings = pages->GetCurrentPage()->GetPagePaneInfo(0)->toolData;
        // Drawings are kept by symbol, so it must be set before they are read or replaced.
        drawings.SetSymbol("A");
        std::vector<ToolDataItem> items = drawings.GetItems();
        std::erase_if(items, [=](const ToolDataItem& item) { return item.kind == former; });
        items.push_back({.kind = kind});
        drawings.SetItems(std::move(items));
        const CString& system = Doc().GetSystemFileName();
        EXPECT_TRUE(system.empty() ? SavePageFile(Doc().GetLinkPath(), *pages, PagePlace::User)
                                   : SaveSystemPageCopy(system, *pages));
    };
    const auto getKinds = [](std::span<const ToolDataItem> drawings) {
        std::set<int> kinds;
        for (const ToolDataItem& drawing : drawings)
            kinds.insert(drawing.kind);
        return kinds;
    };
    const auto getStored = [&] {
        // A copy, because the loaded page is gone at the end of this statement.
        CToolData drawings = load()->GetCurrentPage()->GetPagePaneInfo(0)->toolData;
        drawings.SetSymbol("A");
        return getKinds(drawings.GetItems());
    };
    // The system page starts as a copy of page A, before anything is drawn on it, so both rounds
    // begin alike.
    ASSERT_TRUE(SaveSystemPageCopy("HOME", *LoadPageFile(GetPath("A"))));
    for (const CString& link : {GetLink("A"), CString("page://[Kyro.RCFILE]\\HOME")}) {
        SCOPED_TRACE(link);
        ASSERT_TRUE(Frame().OpenLink(link));
        AddChart();
        Draw(kLineTool);
        drawThere(kLineTool, kHorzTool);
        Draw(kRectTool);
        // The new rectangle is added to what the file has by then: the line that the other program
        // erased does not come back, and its horizontal line is not lost.
        EXPECT_EQ(getStored(), (std::set{kHorzTool, kRectTool}));
        EXPECT_EQ(getKinds(Drawings()), getStored());

        drawThere(kRectTool, kVertTool);
        // A change that has nothing to do with drawings. Saving it must write the new name without
        // putting the old drawings of this program over those in the file.
        Doc().GetCurrentPage()->name = "arranged";
        Doc().SetModifiedLevel(ModifiedLevel::Major);
        EXPECT_TRUE(Doc().SaveSilently()) << "as each minute";
        EXPECT_EQ(getStored(), (std::set{kHorzTool, kVertTool}));
        EXPECT_EQ(load()->GetCurrentPage()->name, "arranged");
    }
}

TEST_F(Tools, AnotherSymbolInTheMiddleOfADragGetsNothingAndTheFormerLosesNothing)
{
    const CString bare = Look();
    Draw(kRectTool);
    const CString stored = Pane().GetPaneDescriptor()->toolData.GetText();
    // The first two are in the middle of a new drawing, the pointer in the middle of moving the
    // rectangle, whose body is at {225, 190}.
    for (const int kind : {kTrendTool, kParallelTool, kPointerTool}) {
        Choose(kind);
        Hold({225, 190}, {405, 300});
        ShowSymbol("B");
        // The change of symbol ends the drag at once. The moves, the release and the Delete key
        // that follow are aimed at a drag that no longer exists and must change neither symbol.
        EXPECT_FALSE(Chart().HasCapture());
        input::Move(Chart(), {415, 310});
        input::Release(Chart(), {415, 310});
        input::PressKey(VK_DELETE);
        EXPECT_TRUE(Look() == bare) << kind;
        EXPECT_EQ(Pane().GetPaneDescriptor()->toolData.GetText(), stored);
        ShowSymbol("A");
    }
}

TEST_F(Tools, AChartThatMovesOrPaintsInPartsUnderADragKeepsNoTrace)
{
    Choose(kGannTool);
    Hold(kStart, kEnd);
    // A strip that cuts through the figure, so the paint renews one part of it and leaves the rest
    // as it was drawn before.
    Chart().InvalidateRect({250, 0, 400, 200});
    EXPECT_TRUE(IsAsPainted());
    // The chart moves by five bars while the button is down. The first anchor has to stay on bar
    // 220, now at x 155; its old pixel, 205, belongs to bar 225.
    Chart().SetView({.firstBar = 205});
    input::Move(Chart(), {425, 120});
    EXPECT_TRUE(IsAsPainted());
    input::Release(Chart(), {425, 120});
    EXPECT_EQ(Drawings().at(0).anchors[0].date, CTestChart::GetBar(220).date);
}

TEST_F(Tools, WhatWouldBeInvisibleOrTwiceIsNotStored)
{
    Draw(kVertTool);
    Draw(kHorzTool);
    // The same bar as the first vertical line at another height, and below the same price as the
    // first horizontal line on another bar: both would lie exactly on what is there.
    Draw(kVertTool, kStart, {305, 60});
    Draw(kHorzTool, kStart, {505, 170});
    // From here on the figures have no extent: a line without length, levels without a height
    // between them, a rectangle without width and a regression over a single bar.
    Draw(kTrendTool, kStart, kStart);
    Draw(kFibRetracementTool, kStart, {405, kStart.y});
    Draw(kRectTool, kStart, {kStart.x, 100});
    Draw(kRegressionTool, kStart, {kStart.x, 100});
    Choose(kParallelTool);
    Drag(kStart, kEnd);
    // Two pixels from the first line is too near for a parallel. The tool gives up and lets go of
    // the mouse instead of waiting for a better place.
    Drag(kEnd + CPoint{0, 2}, kEnd + CPoint{0, 2});
    EXPECT_EQ(Drawings().size(), 2u);
    EXPECT_FALSE(Chart().HasCapture());
}

TEST_F(Tools, AClickBesideTheChartIsNoPlaceForTheThirdAnchor)
{
    const CString bare = Look();
    Choose(kParallelTool);
    Drag(kStart, kEnd);
    // Above the client area. The click ends the tool, and the line that was drawn so far has to
    // vanish with it.
    input::Click(Chart(), {kStart.x, -40});
    EXPECT_TRUE(Drawings().empty());
    EXPECT_FALSE(Chart().HasCapture());
    EXPECT_TRUE(Look() == bare);
}

TEST_F(Tools, KeysDrawAndSnapToThePricesOfBars)
{
    Choose(kLineTool);
    input::Move(Chart(), kEnd); // another test may have left the mouse at the start, and then nothing tells of it
    input::Move(Chart(), kStart);
    // Space sets the first anchor at the mouse, on bar 220. The three presses of the right key,
    // plain, with shift and with control, add up to 24 bars and end on bar 244.
    for (const int key : {VK_SPACE, VK_NEXT, VK_RIGHT})
        input::PressKey(key);
    input::PressKey(VK_RIGHT, {.shift = true});
    input::PressKey(VK_RIGHT, {.control = true});
    input::Type("q");
    input::PressKey(VK_RETURN);

    ASSERT_EQ(Drawings().size(), 1u);
    const auto anchors = Drawings()[0].anchors;
    // Both prices are those of the bars, the low of the one and the high of the other, and not
    // those under the mouse.
    EXPECT_EQ(anchors[0].price, CTestChart::GetBar(220).low);
    EXPECT_EQ(anchors[1].date, CTestChart::GetBar(244).date);
    EXPECT_EQ(anchors[1].price, CTestChart::GetBar(244).high);
    input::PressKey(VK_ESCAPE);
    EXPECT_EQ(GetActiveTool(), kPointerTool);
}

// Both tools listen to keys, yet digits must go to the box for symbols and set no anchor.
TEST_F(Tools, LeaveATypedSymbolToItsBox)
{
    for (const int tool : {kInspectorTool, kLineTool}) {
        Choose(tool);
        input::Move(Chart(), kStart);
        input::Type("2330");
        EXPECT_EQ(Frame().GetSymbolInput().GetSymbolText(), "2330") << tool;
        input::PressKey(VK_ESCAPE);
    }
    EXPECT_TRUE(Drawings().empty());
}

TEST_F(Tools, AKeyThatIsHeldDuringAClickSnapsIt)
{
    Choose(kHorzTool);
    input::Move(Chart(), kEnd);
    input::HoldKey(VK_NEXT, true);
    input::Click(Chart(), kStart);
    // The key must be let go here, or the tests that follow would run with it held.
    input::HoldKey(VK_NEXT, false);
    // The click alone would give the price at y 250. With the key down it becomes the low of the
    // bar that was clicked.
    EXPECT_EQ(Drawings().at(0).anchors[0].price, CTestChart::GetBar(220).low);
}

TEST_F(Tools, TheInspectorBarTakesTheShapeThatItIsGivenAndClosesWithItsTool)
{
    Choose(kInspectorTool);
    input::Click(Chart(), kStart);
    CInspectBar& bar = Frame().GetInspectBar();
    const CRect upright = bar.GetWindowRect();
    // The middle of a second column, as wide as the upright bar.
    const CPoint secondColumn{upright.Width() * 3 / 2, 0};
    const auto showsSecondColumn = [&] {
        input::Settle();
        const CClientDC dc(bar);
        const CString column = CBitmap(dc, CRect{-20, 24, 20, 40}.Offset(secondColumn)).ToFile("BMP");
        // Compares the pixels there with a patch eight widths to the right. The five rows of this
        // chart cannot fill nine columns, so that patch is empty, and a difference means that text
        // stands in the second column.
        return column != CBitmap(dc, CRect{-20, 24, 20, 40}.Offset({upright.Width() * 8, 0})).ToFile("BMP");
    };
    bar.MoveWindow({upright.left, upright.top, upright.left + upright.Width() * 9, upright.bottom});
    EXPECT_TRUE(showsSecondColumn());

    input::Close(bar);
    // Closing the bar also puts the tool away, so a move of the mouse must not bring it back.
    input::Move(Chart(), kEnd);
    EXPECT_EQ(GetInspectedDate(), "hidden");
    EXPECT_EQ(GetActiveTool(), kPointerTool);
}

TEST_F(Tools, AnInspectorBarThatIsMadeLowerShowsAllValuesInColumnsAndKeepsThem)
{
    CInspectBar& bar = Frame().GetInspectBar();
    std::vector<InspectRow> rows(12, {.label = "量", .value = "1"});
    const auto show = [&] { bar.ShowRows(Chart(), 1, Chart().GetClientRect(), {}, rows); };
    show();
    const CRect upright = bar.GetWindowRect();
    // Takes the lower edge two pixels from the bottom and pulls it up to two thirds of the height,
    // too low for twelve rows in one column.
    const CPoint edge{upright.Width() / 2, upright.Height() - 2}, higher{edge.x, edge.y * 2 / 3};
    input::Press(bar, edge);
    input::Move(bar, higher);
    input::Release(bar, higher);
    EXPECT_GT(bar.GetClientRect().Width(), upright.Width());
    // A longer value needs wider columns. The bar must grow sideways and not fall back to its
    // upright shape.
    rows.front().value = "1,234,567";
    show();
    EXPECT_LT(bar.GetClientRect().Height(), upright.Height());
}

TEST_F(Tools, ThePointerTakesTheTopmostByItsHandlesAndDeletesByDeleteAlone)
{
    // The second rectangle lies inside the first, so the point that is dragged belongs to both and
    // the one on top must be taken.
    Draw(kRectTool, {105, 100}, {405, 300});
    Draw(kRectTool);
    const ToolDataItem below = Drawings()[0];
    Choose(kPointerTool);
    Drag({305, 210}, {365, 120}); // the middle of its right edge
    EXPECT_EQ(Locate(Drawings()[1].anchors[0]), kStart);
    // A handle on a side edge moves the time alone, hence the price stays although the mouse went
    // up to 120.
    EXPECT_EQ(Locate(Drawings()[1].anchors[1]), (CPoint{365, kEnd.y}));

    // The character "." has the code 0x2E, the same number as VK_DELETE. It must not be taken for
    // that key.
    input::Type(".");
    EXPECT_EQ(Drawings().size(), 2u);
    Chart().SetFocus();
    input::PressKey(VK_DELETE);
    // The first press deletes the drawing that was taken. Nothing is selected then, so the second
    // must leave the rectangle below.
    input::PressKey(VK_DELETE);
    EXPECT_EQ(Drawings(), std::vector{below});
}

TEST_F(Tools, TheMenuOfADrawingChangesItsColorsAndItsPen)
{
    Draw(kCircleTool);
    Choose(kPointerTool);
    // Opens the menu with the right button and picks an item by its place: item 0 takes one press
    // of the down key, item 1 two. This step goes before the others, which deal with the dialog
    // that the item opens.
    const auto choose = [&](int item, Steps steps) {
        steps.insert(steps.begin(), [item] {
            for (int down = 0; down <= item; ++down)
                input::PressKey(VK_DOWN);
            input::PressKey(VK_RETURN);
        });
        input::During(steps, [&] { input::Click(Chart(), {235, 200}, input::Button::Right); });
        input::Settle();
    };
    CWnd* colors = nullptr;
    choose(0,
           {[&] {
                // Remembered here, for while the color popup is open the active window is the
                // popup and not the dialog, whose button the last step needs.
                colors = GetActiveWindow();
                input::SavePicture(*colors, "chart-color-dialog");
                InDialog(dialog::DrawingColors::Fill).Click();
            },
            [] {
                auto& popup = dynamic_cast<CMyXTColorPopup&>(*GetActiveWindow());
                input::Click(popup, popup.GetCellRect(30).CenterPoint());
            },
            [&] { dynamic_cast<CDialog&>(*colors).GetDlgItem(dialog::DrawingColors::Ok)->Click(); }});
    // Inside the ellipse and between the bars at 235 and 245, so the pixel shows the fill alone.
    EXPECT_EQ(input::PixelOf(Chart(), {240, 195}), LoadSelectSymbolColors()[30]);

    choose(1, {[] {
               // The list counts from 0, so entry 2 is a width of 3.
               InDialog(dialog::LineStyle::Width).SetCurSel(2);
               InDialog(dialog::LineStyle::Style).SetCurSel(PS_DASH);
               input::SavePicture(*GetActiveWindow(), "chart-line-dialog");
               InDialog(dialog::LineStyle::Ok).Click();
           }});
    EXPECT_EQ(Drawings()[0].penWidth, 3);
    EXPECT_EQ(Drawings()[0].penStyle, PS_DASH);
}

TEST_F(Tools, ADrawingHasTheColorsOfEachSchemeUntilHeChoosesOthers)
{
    const auto draw = [this](int scheme) {
        Run({cmd::ColorSchemes.first + scheme});
        return Look();
    };
    constexpr CPoint kInside{230, 190}; // between two bars
    Draw(kRectTool);
    const std::vector<ToolDataItem> drawn = Drawings();
    std::vector<ToolDataItem> former = drawn; // as pages of earlier versions have it
    former[0].lineColor = GetSchemeColor(color::RectangleLine, 0).value;
    former[0].fillColor = GetSchemeColor(color::RectangleFill, 0).value;
    // The stored colors equal those of scheme 0 and therefore do not count as a choice: under
    // scheme 2 the drawing must look as one without colors does.
    for (const int scheme : {2, 0}) {
        const CString look = draw(scheme);
        Chart().SetDrawings(former);
        input::Settle();
        EXPECT_TRUE(Look() == look) << scheme;
        EXPECT_EQ(input::PixelOf(Chart(), kInside), GetSchemeColor(color::RectangleFill, scheme));
        Chart().SetDrawings(drawn);
    }
    std::vector<ToolDataItem> own = drawn;
    // Equal to no color of the scheme, so it is kept when the scheme changes.
    own[0].fillColor = RGB(1, 2, 3).value;
    Chart().SetDrawings(own);
    draw(2);
    EXPECT_EQ(input::PixelOf(Chart(), kInside), RGB(1, 2, 3));
}

// Between anchors of one height it is all that is seen.
TEST_F(Tools, TheBaseLineOfAFanKeepsTheColorOfTheScheme)
{
    // Both anchors are at y 250.
    Draw(kFibFanTool, kStart, {kEnd.x, kStart.y});
    const CString drawn = Look();
    std::vector<ToolDataItem> recolored = Drawings();
    recolored.at(0).lineColor = RGB(1, 2, 3).value;
    Chart().SetDrawings(recolored);
    input::Settle();
    EXPECT_TRUE(Look() == drawn);
}

TEST_F(Tools, ACommentIsShownWhileItIsWrittenAndStoredOnlyWhenConfirmed)
{
    const CString bare = Look();
    Choose(kCommentTool);
    Hold(kStart, kEnd);
    CString refusal;
    // The button is posted and not clicked because an empty text brings up a message box: a click
    // would wait for it, and the next step, which answers it, could not run.
    input::During({[] { PostMessage(GetActiveWindow()->GetSafeHwnd(), WM_COMMAND({dialog::Comment::Ok.value})); },
                   [&] { refusal = input::AnswerBox(DialogResult::Ok); },
                   [] { InDialog(dialog::Comment::Cancel).Click(); }},
                  [&] { input::Release(Chart(), kEnd); });
    EXPECT_EQ(refusal, "注解内容不能为空，请重新输入");
    EXPECT_TRUE(Drawings().empty());
    EXPECT_TRUE(Look() == bare);

    Draw(kCommentTool);
    Choose(kPointerTool);
    const ToolDataItem first = Drawings().at(0);
    // Cancel goes first: the check at the start of the second round proves that it undid what the
    // dialog had already shown on the chart.
    for (const auto button : {dialog::Comment::Cancel, dialog::Comment::Ok}) {
        EXPECT_EQ(Drawings()[0], first);
        CString before;
        input::During({[&] {
                           before = Look();
                           // Centering twice cancels itself, so bold is the only difference that
                           // is left for the stored style below.
                           for (const CommandId command : {cmd::BoldText, cmd::AlignCenter, cmd::AlignCenter})
                               GetActiveWindow()->ExecuteCommand(command);
                       },
                       [&] {
                           EXPECT_TRUE(Look() != before);
                           InDialog(button).Click();
                       }},
                      [&] {
                          input::DoubleClick(Chart(), {225, 190});
                      });
    }
    ToolDataItem bold = first;
    bold.textStyle = 1;
    // The same drawing with a new style, not a second one beside it.
    EXPECT_EQ(Drawings(), std::vector{bold});
}

TEST_F(Tools, TheInspectorFollowsMouseKeysAndChartAndGoesWithoutATrace)
{
    const CString bare = Look();
    Choose(kInspectorTool);
    const int paints = Chart().GetPaintCount();
    input::Move(Chart(), kStart);
    EXPECT_EQ(GetInspectedDate(), DateOf(220));
    input::PressKey(VK_RIGHT);
    EXPECT_EQ(GetInspectedDate(), DateOf(221));
    EXPECT_FALSE(Chart().IsAtLatest());
    input::Move(Chart(), {25, 100});
    input::Settle();
    // Following the mouse and the keys draws on the chart directly and must cause no repaint.
    EXPECT_EQ(Chart().GetPaintCount(), paints);
    // The mouse has come to where the bar was likely to be, near the left edge, so the bar must
    // have made way.
    EXPECT_FALSE(IsNearInspectBar(Frame().GetInspectBar().GetWindowRect(), Chart().ClientToScreen({25, 100}).x));
    EXPECT_TRUE(IsAsPainted());
    input::SavePicture(Frame(), "chart-inspector");
    input::SavePicture(Frame().GetInspectBar(), "chart-inspector-bar");

    // A date from elsewhere moves the inspector as well, without the mouse.
    Chart().NotifyToolValue({.date = CTestChart::GetBar(230).date, .price = 10000});
    EXPECT_EQ(GetInspectedDate(), DateOf(230));
    Run(cmd::AlwaysShowCross);
    // Now that the cross stays, a mere move must not change the date. Only the drag does, and it
    // ends at x 455, on bar 245.
    input::Move(Chart(), {405, 200});
    EXPECT_EQ(GetInspectedDate(), DateOf(230));
    Drag({405, 200}, {455, 210});
    EXPECT_EQ(GetInspectedDate(), DateOf(245));

    Run(cmd::Inspector);
    EXPECT_EQ(GetInspectedDate(), "hidden");
    EXPECT_TRUE(Look() == bare);

    Choose(kInspectorTool);
    input::Click(Chart(), kStart);
    SwitchTo(1); // a page without a chart
    EXPECT_EQ(GetInspectedDate(), "hidden");
    EXPECT_EQ(GetActiveTool(), kPointerTool);
}

TEST_F(Tools, EachFamilyOfChartsTakesItsOwnTools)
{
    // The letters stand for the pointer, the inspector and the trend line, in this order. A tick
    // chart can be inspected but not drawn on.
    const std::pair<PaneMask, const char*> cases[] = {
        {PaneMask::TechnicalChart, "yyy"},
        {PaneMask::OXChart, "yyy"},
        {PaneMask::TickChart, "yy-"},
        {PaneMask::ChartGrid, "y--"},
        {PaneMask::TickView, "---"},
    };
    for (const auto& [mask, expected] : cases) {
        Chart().SetView({.mask = mask});
        CString usable;
        for (const CommandId command : {cmd::NoTool, cmd::Inspector, cmd::TrendLine})
            usable += Frame().GetCommandFace(command).IsEnabled() ? 'y' : '-';
        EXPECT_EQ(usable, expected);
    }
}

TEST_F(Tools, AGroupButtonStandsForItsLastTool)
{
    Choose(kHorzTool);
    Choose(kRectTool);
    // The rectangle is not one of the line tools, so their button is up but still remembers the
    // horizontal line.
    EXPECT_FALSE(Frame().GetCommandFace(cmd::LineTools).checked);
    Run(cmd::LineTools);
    EXPECT_EQ(GetActiveTool(), kHorzTool);
    EXPECT_TRUE(Frame().GetCommandFace(cmd::LineTools).checked);
}

TEST_F(Tools, AMarkedStretchOpensItsReportWhereThereIsOne)
{
    // Static, so that the lambda can use it without a capture.
    static CString asked;
    EXPECT_FALSE(Frame().GetCommandFace(cmd::TimeSection).isHandled);
    SetPeriodReport([](CWnd&, const ReportPeriod& period) {
        asked = Join({period.symbol, period.start, period.end}, " ");
    });
    const CString bare = Look();
    // Marked from right to left. The report must still get the earlier date first: bar 220, then
    // bar 230.
    Draw(kTimeSectionTool, kEnd, kStart);
    // The report is set for the whole program and would otherwise stay for later tests.
    SetPeriodReport(nullptr);
    EXPECT_EQ(asked, "A 2026-08-25 2026-09-07");
    EXPECT_TRUE(Look() == bare);
}

TEST_F(Tools, DamagedAndFarDrawingsHarmNeitherTheChartNorTheOthers)
{
    Draw(kLineTool);
    const CString good = EncodeToolDataItem(Drawings()[0]);
    Texts stored = {"", "rubbish", "99:2:8:0:1#2#3", "1:Gone:8:0:20260825#0#1#0;20260907#0#2#0"};
    // Each kind gets prices too large to be pixels, numbers that are none, and dates before, after
    // and at the very edge of the bars, together with odd pens.
    for (int kind = kPointerTool; kind <= kTimeSectionTool; ++kind) {
        for (const char* const anchors : {"20260825#0#1e300#0;20260907#0#-1e300#0;20260101#0#1e18#0",
                                          "20260101#0#-9e9#0;20261120#0#10000#0;20260101#0#10000#0",
                                          "20260825#0#nan#0;20260907#0#inf#0",
                                          "-1#0#10000#0;2147483647#-5#10000#0"})
            stored.push_back(Format("%d:2:8:0:%s:-1:777#2000000000#5#-7", kind, anchors));
    }
    // Last, and so on top of the others, where the pointer finds it first.
    stored.push_back(good);
    Pane().GetPaneDescriptor()->toolData = CToolData("[A]" + Join(stored, "|"));
    Chart().SetToolDataSymbol("A");
    input::Settle();

    Choose(kPointerTool);
    Drag({255, 210}, {295, 210});
    // Entries that cannot be read count as well, so none of the stored ones has been dropped.
    EXPECT_EQ(Drawings().size(), stored.size());
    // {255, 210} is the middle of the good line; 40 pixels to the right are four bars.
    EXPECT_EQ(Locate(Drawings().back().anchors[0]), (kStart + CPoint{40, 0}));
    Drag({505, 100}, {605, 300});
}
} // namespace
