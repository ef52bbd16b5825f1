/*
 * Checks the life of plain windows: the order in which a tree of them ends, when they hear of a
 * size, how they show and hide, how they go between normal, maximized, minimized and full screen,
 * and who is active afterwards. Order and sizes are read from a log that the windows share; the
 * other tests ask the window itself, after input::Settle where the desktop has a part in the
 * answer.
 */
#include "ui/Wnd.h"
#include "testing/Desktop.h"
#include "testing/Steps.h"
#include "ui/Screen.h"
#include "ui/Topmost.h"

namespace
{
// Writes down what it is told.
class Witness : public CWnd
{
public:
    // Keeps a reference to the log, which must therefore be declared before the windows that write
    // to it.
    Witness(CString name, std::vector<CString>& log) : name_(std::move(name)), log_(log) {}

    std::function<void()> onDestroy;

protected:
    void OnSize(CSize size) override { log_.push_back(Format("%s %dx%d", name_, size.cx, size.cy)); }
    void OnDestroy() override
    {
        log_.push_back(name_ + " ends");
        if (onDestroy) onDestroy();
    }
    void PostNcDestroy() override { log_.push_back(name_ + " is gone"); }

private:
    CString name_;
    std::vector<CString>& log_;
};

TEST(Wnd, EndsParentsFirstAndIsGoneChildrenFirst)
{
    std::vector<CString> log;
    Witness frame("frame", log), pane("pane", log), view("view", log);
    frame.Create({.rect = {0, 0, 300, 200}});
    pane.Create({.parent = &frame, .rect = {0, 0, 300, 100}, .style = WS_CHILD});
    view.Create({.parent = &pane, .rect = {0, 0, 10, 10}, .style = WS_CHILD});
    // Creating the windows may have reported sizes; only the end is of interest here.
    log.clear();

    frame.DestroyWindow();
    // In this chain all three hear OnDestroy before the first PostNcDestroy, so in OnDestroy a
    // window still has its parent and its child.
    EXPECT_EQ(log,
              (std::vector<CString>{
                  "frame ends", "pane ends", "view ends", "view is gone", "pane is gone", "frame is gone"}));
    EXPECT_FALSE(view.GetSafeHwnd());
}

TEST(Wnd, MayEndAnotherWindowWhileItEnds)
{
    std::vector<CString> log;
    Witness frame("frame", log), first("first", log), second("second", log);
    frame.Create({});
    first.Create({.parent = &frame, .style = WS_CHILD});
    second.Create({.parent = &frame, .style = WS_CHILD});
    // second is a sibling that the end of the frame has yet to reach. It has to end within first's
    // OnDestroy and not once more when its own turn comes: the log has it once.
    first.onDestroy = [&] { second.DestroyWindow(); };
    log.clear();

    frame.DestroyWindow();
    EXPECT_EQ(log,
              (std::vector<CString>{
                  "frame ends", "first ends", "second ends", "second is gone", "first is gone", "frame is gone"}));
}

TEST(Wnd, IsToldItsSizeAtOnceAndOnlyWhenItChanged)
{
    std::vector<CString> log;
    Witness frame("frame", log), pane("pane", log);
    frame.Create({.rect = {0, 0, 300, 200}});
    pane.Create({.parent = &frame, .style = WS_CHILD});
    log.clear();

    pane.MoveWindow({0, 0, 30, 20});
    EXPECT_EQ(log, std::vector<CString>{"pane 30x20"});
    // Moves by 5, 5 but stays 30 by 20, so OnSize keeps silent, and it does so for the two calls
    // that show windows.
    pane.MoveWindow({5, 5, 35, 25});
    pane.ShowWindow(true);
    frame.ShowWindow(true);
    input::Settle();
    EXPECT_EQ(log, std::vector<CString>{"pane 30x20"});
    EXPECT_TRUE(pane.IsWindowVisible());
    frame.DestroyWindow();
}

TEST(Wnd, HiddenChildStaysHiddenWhenItsParentShows)
{
    CWnd frame, child;
    frame.Create({});
    child.Create({.parent = &frame, .style = WS_CHILD});
    frame.ShowWindow(true);
    EXPECT_FALSE(child.IsWindowVisible());
    frame.DestroyWindow();
}

TEST(Wnd, ComesBackToItsPlaceFromTheWholeScreen)
{
    const CRect normal{60, 70, 360, 270};
    const Monitor monitor = MonitorFromRect(normal);
    CWnd frame;
    ASSERT_TRUE(frame.Create({.rect = normal, .style = WS_CAPTION}));
    // The maximized state is taken up by the later ShowWindow, and normal is kept as the place to
    // return to.
    frame.SetWindowPlacement({ShowState::Maximized, normal}); // before it shows
    frame.ShowWindow(true);
    input::Settle();
    EXPECT_GT(frame.GetClientRect().Width(), normal.Width());

    const WINDOWPLACEMENT before = frame.GetWindowPlacement();
    EXPECT_EQ(before, (WINDOWPLACEMENT{ShowState::Maximized, normal}));
    // Full screen takes the normal rectangle along, so that the window can go back to the
    // maximized state and from there to 60, 70, 360, 270.
    frame.SetWindowPlacement({ShowState::FullScreen, before.normal});
    input::Settle();
    EXPECT_EQ(frame.GetWindowRect(), monitor.rect);
    frame.SetWindowPlacement(before);
    input::Settle();
    EXPECT_EQ(frame.GetWindowPlacement(), before);
    frame.SetWindowPlacement({ShowState::Normal, before.normal});
    input::Settle();
    EXPECT_EQ(frame.GetWindowRect(), normal);
    frame.DestroyWindow();
}

// What he types beside it would act there, out of his sight.
TEST(Wnd, FillsTheScreenWithoutTakingTheKeyboardFromAnother)
{
    CWnd frame, beside;
    frame.Create({.rect = {0, 0, 300, 200}, .style = WS_VISIBLE});
    beside.Create({.parent = &frame, .rect = {50, 50, 100, 100}, .style = WS_POPUP | WS_VISIBLE});
    beside.SetForegroundWindow();
    input::Settle();
    // The popup has the keyboard while its owner fills the monitor; if the owner became active,
    // the next keys would go to it.
    input::TurnToFullScreen([&frame] {
        frame.SetWindowPlacement({ShowState::FullScreen, frame.GetWindowPlacement().normal});
        input::Settle();
    });
    EXPECT_EQ(GetActiveWindow(), &beside);
    frame.DestroyWindow();
}

// A window manager puts a dialog away together with its owner.
TEST(Wnd, ComesForwardWithItsOwnerAsThatWas)
{
    CWnd owner, dialog;
    owner.Create({.rect = {0, 0, 300, 200}, .style = WS_VISIBLE});
    dialog.Create({.parent = &owner, .rect = {50, 50, 100, 100}, .style = WS_POPUP | WS_VISIBLE});
    // Two steps, because the minimized state must not make the owner forget that it was maximized;
    // coming back as Normal would be wrong.
    owner.SetWindowPlacement({ShowState::Maximized, owner.GetWindowPlacement().normal});
    owner.SetWindowPlacement({ShowState::Minimized, owner.GetWindowPlacement().normal});
    BringForward(dialog);
    input::Settle();
    EXPECT_EQ(owner.GetWindowPlacement().state, ShowState::Maximized);
    EXPECT_EQ(GetActiveWindow(), &dialog);

    // Hidden by the program and not put away with its owner, so coming forward must not show it.
    dialog.ShowWindow(false);
    BringForward(dialog);
    EXPECT_FALSE(dialog.IsWindowVisible());
    owner.DestroyWindow();
}

TEST(Wnd, ObjectWithoutWindowIsHarmless)
{
    // Without Create there is no handle: the calls pass without effect and the getters give empty
    // results. Nor can a child be created in such a parent, which Create tells by false.
    CWnd window;
    window.MoveWindow({0, 0, 10, 10});
    window.ShowWindow(true);
    window.SetWindowText("title");
    window.DestroyWindow();
    EXPECT_EQ(window.GetClientRect(), CRect());
    EXPECT_EQ(window.GetWindowText(), "");

    CWnd child;
    EXPECT_FALSE(child.Create({.parent = &window, .style = WS_CHILD | WS_VISIBLE}));
    EXPECT_FALSE(child.GetSafeHwnd());
}
} // namespace
