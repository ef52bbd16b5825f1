/*
 * Tests CToolMgr with tools that only write down what they are told. Activate, EndDrag and OnMouse
 * each add a line to the shared list told, and a test compares that list with the calls it
 * expects. CreateTools runs first in each test; told is cleared after it, because the setup may
 * write lines too. CChart passes its key and mouse messages on to the manager, so real window
 * messages can drive it.
 */
#include "panes/ToolMgr.h"
#include "panes/tests/Places.h"

namespace
{
using ToolMgr = PlaceTest;

Texts told;

// With Works false its Reset fails, which lets a test provoke a failed CreateTools.
template <int Kind, bool Works = true>
class CTellingTool : public CTool
{
public:
    static std::unique_ptr<CTool> Make() { return std::make_unique<CTellingTool>(); }

    int GetKind() const override { return Kind; }
    bool Reset() override { return Works; }
    void Activate(bool active) override { told.push_back(Format("%d %s", Kind, active ? "on" : "off")); }
    void EndDrag() override { told.emplace_back("end drag"); }
    ToolAnswer OnMouse(CWnd&, const Msg&) override
    {
        told.push_back(Format("key %d", GetHeldKey()));
        return ToolAnswer::Taken;
    }
};

constexpr ToolEntry kTools[] = {{0, CTellingTool<0>::Make}, {1, CTellingTool<1>::Make}};

// Hands all its input to the tools.
class CChart : public CWnd
{
public:
    explicit CChart(CToolMgr& tools) : tools_(tools) {}
    ~CChart() override { DestroyWindow(); }

    bool WindowProc(const Msg& msg) override
    {
        if (msg.Get(WM_KEYDOWN) || msg.Get(WM_KEYUP)) tools_.DispatchKey(*this, msg);
        if (msg.Get(WM_LBUTTONDOWN) || msg.Get(WM_MOUSEMOVE)) tools_.DispatchMouse(*this, msg);
        return CWnd::WindowProc(msg);
    }

private:
    CToolMgr& tools_;
};

TEST_F(ToolMgr, HasOneActiveToolAndBearsKindsWithoutAny)
{
    CTestPage page;
    CToolMgr tools;
    ASSERT_TRUE(tools.CreateTools(page, kTools));
    told.clear();
    // Tool 0 is active at the start, so 1 gives "0 off" and "1 on". The second 1 changes nothing.
    // No tool has the kind 22, so "1 off" follows and the pointer is left.
    for (const int kind : {1, 1, 22})
        tools.SetActiveTool(kind);
    EXPECT_EQ(told, (Texts{"0 off", "1 on", "1 off"}));
    EXPECT_EQ(tools.GetActiveToolKind(), kPointerTool);
    EXPECT_EQ(tools.GetToolSubChart(page), -1);

    constexpr ToolEntry kBroken[] = {{2, CTellingTool<2, false>::Make}};
    EXPECT_FALSE(CToolMgr().CreateTools(page, kBroken));
}

TEST_F(ToolMgr, GivesAHeldKeyToClicksAloneAndForgetsItWithTheChart)
{
    CTestPage page;
    CToolMgr tools;
    tools.CreateTools(page, kTools);
    CChart chart(tools);
    ASSERT_TRUE(chart.Create({.parent = &page, .style = WS_CHILD}));
    const HWND window = chart.GetSafeHwnd();
    told.clear();

    // The chart never has the focus, and hears of none of these keys.
    page.SetForegroundWindow();
    input::Settle();
    input::HoldKey(VK_NEXT, true);
    input::HoldKey(VK_PRIOR, true);
    // A move gets no key, even with two held. A click gets the key pressed last, VK_PRIOR (33);
    // once that is up it gets VK_NEXT (34), which is still down, and then 0.
    SendMessage(window, WM_MOUSEMOVE(Keys{}, CPoint{}));
    SendMessage(window, WM_LBUTTONDOWN(Keys{}, CPoint{}));
    input::HoldKey(VK_PRIOR, false);
    SendMessage(window, WM_LBUTTONDOWN(Keys{}, CPoint{}));
    input::HoldKey(VK_NEXT, false);
    SendMessage(window, WM_LBUTTONDOWN(Keys{}, CPoint{}));
    EXPECT_EQ(told, (Texts{"key 0", "key 33", "key 34", "key 0"}));
}

TEST_F(ToolMgr, DrawsOnTheBoundChartWhileItsPaneIsTheActiveOne)
{
    CTestPage page;
    CPaneWnd& first = PaneOf(page.AddPlace(MakeTabs({"A"})), 0);
    CPaneWnd& second = PaneOf(page.AddPlace(MakeTabs({"B"})), 0);
    CToolMgr tools;
    tools.CreateTools(page, kTools);
    tools.BindPane(first);
    tools.BindPane(second);
    EXPECT_TRUE(tools.IsDrawingOn(first));
    // Binding second did not take the place of first, so with second active neither of them is
    // drawn on.
    second.ActivateFrame();
    EXPECT_FALSE(tools.IsDrawingOn(first));
    EXPECT_FALSE(tools.IsDrawingOn(second));

    told.clear();
    // Two releases give one line: only the bound pane, which holds the capture, has a drag to end.
    // After that second can be bound.
    first.SetCapture();
    tools.ReleasePane(first);
    tools.ReleasePane(second);
    EXPECT_EQ(told, Texts{"end drag"});
    tools.BindPane(second);
    EXPECT_TRUE(tools.IsDrawingOn(second));
}
} // namespace
