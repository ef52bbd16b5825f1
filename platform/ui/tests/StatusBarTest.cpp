/*
 * Builds a frame whose status bar holds a button, a stretched message pane, a login pane and a
 * clock, and checks how the panes share the width and which text the message pane shows. The frame
 * creates its windows in its constructor and ends them in its destructor, so each test starts with
 * a fresh bar. The tests then change a text and look at the rectangles or the window text again.
 */
#include "ui/StatusBar.h"
#include "core/Resource.h"
#include "testing/Steps.h"
#include "ui/CommandBars.h"

namespace
{
constexpr int kTabs = 5061;
constexpr int kClock = 5066;
constexpr int kLogin = 5075;

constexpr TextResource kTexts[] = {{57'345, "Ready"}};
const Resources kResources{.texts = kTexts};
const LinkResources kLink(kResources);

class Frame : public CFrameWnd
{
public:
    Frame()
    {
        Create({.rect = {0, 0, 600, 300}});
        bar.Create(*this);
        tabs.Create(bar, {.kind = ControlKind::Button, .id = kTabs, .rect = {0, 0, 120, 22}, .text = "Pages"});
        bar.InsertPane({.id = kTabs, .hasBorder = false, .window = &tabs});
        bar.InsertPane({.isStretched = true});
        bar.InsertPane({.id = kClock, .width = 70});
        // The second argument names the pane before which this one goes, so the order is button,
        // message, login, clock.
        bar.InsertPane({.id = kLogin, .text = "Login:", .toolTip = "Not logged in", .isDisabled = true}, kClock);
        AddBar(bar, CControlBar::Side::Bottom);
        ShowWindow(true);
        On(tabId, [this] { ++clicks; });
        input::Settle();
    }
    ~Frame() override { DestroyWindow(); }

    static constexpr ControlId<CButton> tabId{kTabs};
    CStatusBar bar;
    CButton tabs;
    int clicks = 0;

protected:
    void OnLayout(const CRect&) override {}
};

TEST(StatusBar, GivesItsPanesTheRoomThatTheyNeed)
{
    Frame frame;
    const CRect message = frame.bar.FindPane(0)->rect;
    EXPECT_EQ(message.left, frame.tabs.GetBestSize().cx);
    EXPECT_EQ(frame.bar.FindPane(kLogin)->rect.left, message.right);
    // The clock keeps its 70 at the right end of the 600 wide frame: 600 - 70 = 530. The point 525
    // lies just left of it, in the login pane, which explains itself though it is disabled.
    EXPECT_EQ(frame.bar.FindPane(kClock)->rect.left, 530);
    EXPECT_EQ(input::Rest(frame.bar, {525, 10}), "Not logged in");

    frame.bar.SetPaneText(kLogin, "Login: somebody");
    EXPECT_LT(frame.bar.FindPane(0)->rect.right, message.right);
    EXPECT_EQ(frame.bar.FindPane(kClock)->rect.left, 530);
    input::Click(frame.tabs, {10, 10});
    EXPECT_EQ(frame.clicks, 1); // through the bar, to the frame
}

// An explanation ends a notice that stands there for a while; that nothing needs one does not.
TEST(StatusBar, SaysOneThingAtATime)
{
    Frame frame;
    EXPECT_EQ(frame.bar.GetWindowText(), "Ready");
    // 60'000 is far too long to run out within the test, so only a message can end this notice.
    frame.bar.ShowTimedText("No advice", 60'000);
    frame.SetMessageText("");
    EXPECT_EQ(frame.bar.GetWindowText(), "No advice");
    frame.SetMessageText("Prints the page");
    EXPECT_EQ(frame.bar.GetWindowText(), "Prints the page");
    EXPECT_FALSE(frame.bar.IsTimedTextShown());
    frame.SetMessageText("");
    EXPECT_EQ(frame.bar.GetWindowText(), "Ready");

    frame.bar.ShowTimedText("No advice", 1);
    while (frame.bar.IsTimedTextShown())
        input::Settle();
    EXPECT_EQ(frame.bar.GetWindowText(), "Ready");
}
} // namespace
