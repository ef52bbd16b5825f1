/*
 * Rests, moves and clicks the mouse over a window with two fixed tools, a strip whose text depends
 * on the position, a silent child and a button, and reads the tip that shows. The window answers
 * for the strip itself and leaves other points to its tool list.
 */
#include "testing/Steps.h"
#include "ui/Controls.h"

namespace
{
class Chart : public CWnd
{
public:
    Chart()
    {
        Create({.rect = {0, 0, 300, 200}, .style = WS_VISIBLE});
        tips.AddTool({0, 0, 100, 100}, "Open 12");
        // Overlaps the first tool from 50 on, where the later one has to answer.
        tips.AddTool({50, 0, 100, 100}, "Close <b>13</b>");
        inside.Create({.parent = this, .rect = {0, 150, 100, 200}, .style = WS_CHILD | WS_VISIBLE});
        close.Create(*this,
                     {.kind = ControlKind::Button,
                      .id = 5,
                      .rect = {200, 0, 240, 30},
                      .text = "Close",
                      .style = {.icon = true}});
    }
    ~Chart() override { DestroyWindow(); }
    std::optional<ToolTip> OnToolHitTest(CPoint at) override
    {
        // The rectangle stays the same along the whole strip while the text follows x and row, so
        // a tip must be asked for anew even if the mouse has not left its rectangle.
        if (at.y >= 150) return ToolTip{{0, 150, 300, 200}, Format("%s %d", row, at.x)};
        return tips.Find(at);
    }
    CToolTipCtrl tips;
    CString row = "Day";
    CWnd inside;
    CButton close;
};

TEST(ToolTip, SaysWhatTheWindowUnderTheMouseExplains)
{
    Chart chart;
    struct {
        CPoint at;
        const char* text;
    } const cases[] = {
        {{10, 10}, "Open 12"},
        {{60, 10}, "Close <b>13</b>"}, // as it is written
        {{150, 10}, ""},
        {{70, 160}, "Day 70"}, // a child that explains nothing leaves it to its parent
        {{210, 10}, "Close"},
    };
    // In the child's own coordinates 70, 160 would be 70, 10 and meet the second tool, so the
    // parent must be asked in its own.
    for (const auto& [at, text] : cases)
        EXPECT_EQ(input::Rest(chart, at), text);
    EXPECT_EQ(chart.close.GetWindowText(), "Close");
}

TEST(ToolTip, FollowsTheMouseAndGoesWithAClick)
{
    Chart chart;
    EXPECT_EQ(input::Rest(chart, {10, 160}), "Day 10");
    input::Move(chart, {20, 160});
    EXPECT_EQ(input::GetToolTip(), "Day 20");
    input::Click(chart, {20, 160});
    EXPECT_EQ(input::GetToolTip(), "");
    input::Move(chart, {30, 160});
    EXPECT_EQ(input::GetToolTip(), ""); // until the mouse rests again
}

TEST(ToolTip, SaysWhatHasComeUnderTheRestingMouse)
{
    Chart chart;
    EXPECT_EQ(input::Rest(chart, {10, 160}), "Day 10");
    chart.row = "Week";
    while (input::GetToolTip() == "Day 10")
        input::Settle();
    EXPECT_EQ(input::GetToolTip(), "Week 10");
}
} // namespace
