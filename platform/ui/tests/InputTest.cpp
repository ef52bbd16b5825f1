#include "testing/Steps.h"
#include "ui/Controls.h"
#include "ui/Timer.h"
#include "ui/Wnd.h"

namespace
{
// Writes down its input.
class Pad : public CWnd
{
public:
    Pad(CString name, std::vector<CString>& log) : name_(std::move(name)), log_(log) {}
    ~Pad() override { DestroyWindow(); }

    std::function<void()> onClick, onKey;
    bool swallowsKeys = false;

protected:
    void OnLButtonDown(Keys, CPoint at) override { Note(Format("down %d,%d", at.x, at.y)); }
    void OnLButtonDblClk(Keys, CPoint at) override { Note(Format("again %d,%d", at.x, at.y)); }
    void OnLButtonUp(Keys, CPoint at) override
    {
        Note(Format("up %d,%d", at.x, at.y));
        if (onClick) onClick();
    }
    void OnMouseMove(Keys, CPoint at) override { Note(Format("move %d,%d", at.x, at.y)); }
    void OnMouseLeave() override { Note("left"); }
    bool OnMouseWheel(Keys, int steps, CPoint) override
    {
        Note(Format("wheel %d", steps));
        return false;
    }
    void OnSetFocus() override { Note("focus"); }
    void OnKillFocus() override { Note("no focus"); }
    void OnKeyDown(Key key) override
    {
        Note(Format("key %d", key.code));
        if (onKey) onKey();
    }
    void OnChar(const CString& text) override { Note("text " + text); }
    void OnContextMenu(CPoint onScreen) override
    {
        const CPoint at = ScreenToClient(onScreen);
        Note(Format("menu %d,%d", at.x, at.y));
    }
    bool PreTranslateMessage(const Msg& msg) override { return swallowsKeys && msg.Get(WM_KEYDOWN); }

private:
    void Note(const CString& what) { log_.push_back(name_ + " " + what); }

    CString name_;
    std::vector<CString>& log_;
};

// Two panes side by side in a frame, and a cell in the left one.
class Input : public testing::Test
{
protected:
    Input()
    {
        LeadMouseAway();
        frame.Create({.rect = {0, 0, 200, 100}});
        left.Create({.parent = &frame, .rect = {0, 0, 100, 100}, .style = WS_CHILD | WS_VISIBLE, .doubleClicks = true});
        right.Create({.parent = &frame, .rect = {100, 0, 200, 100}, .style = WS_CHILD | WS_VISIBLE});
        cell.Create({.parent = &left, .rect = {50, 50, 100, 100}, .style = WS_CHILD | WS_VISIBLE});
        frame.ShowWindow(true);
        input::Settle();
        log.clear();
    }
    // The toolkit tells of no move to where another test has left the mouse.
    void LeadMouseAway()
    {
        Pad corner("corner", log);
        corner.Create({.rect = {0, 0, 5, 5}});
        corner.ShowWindow(true);
        input::Settle();
        input::Move(corner, {1, 1});
    }
    std::vector<CString> TakeLog() { return std::exchange(log, {}); }

    using Log = std::vector<CString>;
    Log log;
    Pad frame{"frame", log}, left{"left", log}, right{"right", log}, cell{"cell", log};
};

TEST_F(Input, MouseGoesToTheInnermostWindowUnderIt)
{
    input::Click(frame, {60, 70});
    EXPECT_EQ(TakeLog(), (Log{"cell move 10,20", "cell down 10,20", "cell up 10,20"}));
    input::Press(frame, {10, 20});
    input::Move(frame, {120, 20});
    EXPECT_EQ(TakeLog(), (Log{"cell left", "left move 10,20", "left down 10,20", "left left", "right move 20,20"}));
    input::Release(frame, {120, 20});
}

TEST_F(Input, ADoubleClickHasBothItsHalvesInOneWindow)
{
    input::DoubleClick(frame, {10, 20});
    EXPECT_EQ(TakeLog(),
              (Log{"left move 10,20", "left down 10,20", "left up 10,20", "left again 10,20", "left up 10,20"}));
    cell.onClick = [this] { cell.ShowWindow(false); };
    input::DoubleClick(frame, {60, 70});
    EXPECT_EQ(TakeLog(),
              (Log{"left left",
                   "cell move 10,20",
                   "cell down 10,20",
                   "cell up 10,20",
                   "cell left",
                   "left down 60,70",
                   "left up 60,70"}));
}

TEST_F(Input, CaptureHoldsTheMouseUntilItIsReleased)
{
    cell.SetCapture();
    input::Move(frame, {150, 10});
    cell.ReleaseCapture();
    input::Move(frame, {151, 10});
    EXPECT_EQ(TakeLog(), (Log{"cell move 100,-40", "right move 51,10"}));

    cell.SetCapture();
    cell.DestroyWindow();
    input::Move(frame, {60, 60});
    EXPECT_EQ(TakeLog(), (Log{"right left", "left move 60,60"}));
}

TEST_F(Input, ThePressThatActivatesAWindowCountsThereToo)
{
    CEdit first, second;
    Pad other("other", log);
    other.Create({.rect = {300, 0, 400, 100}});
    first.Create(other, {.kind = ControlKind::Edit, .rect = {0, 0, 50, 20}});
    second.Create(other, {.kind = ControlKind::Edit, .rect = {0, 20, 50, 40}});
    other.ShowWindow(true);
    first.SetFocus();
    frame.SetForegroundWindow();
    input::Settle();
    input::Press(second, {5, 5});
    other.SetCapture();
    other.SetForegroundWindow();
    input::Settle();
    EXPECT_TRUE(second.HasFocus());
    EXPECT_TRUE(other.HasCapture());
    frame.SetForegroundWindow();
    input::Settle();
    EXPECT_FALSE(other.HasCapture());
}

// Else Enter in a question would mean another button than the one that is marked.
TEST_F(Input, AWindowInWhichHeDoesNotWorkGetsTheKeyboardOnlyOnceHeComesThere)
{
    Pad other("other", log);
    CButton cancel;
    other.Create({.rect = {300, 0, 400, 100}, .style = WS_VISIBLE});
    cancel.Create(other, {.kind = ControlKind::Button, .rect = {0, 0, 50, 20}, .text = "Cancel"});
    other.SetForegroundWindow();
    cancel.SetFocus();
    input::Settle();
    cell.SetFocus();
    EXPECT_TRUE(cancel.HasFocus());
    frame.SetForegroundWindow();
    input::Settle();
    EXPECT_TRUE(cell.HasFocus());
    cancel.DestroyWindow();
}

// It is filled before he sees it, and the desktop's word that it is active may come meanwhile.
TEST_F(Input, AWindowThatIsHiddenWhileItBecomesActiveKeepsTheKeyboardWhereItBelongs)
{
    Pad other("other", log), list("list", log);
    CButton cancel;
    other.Create({.rect = {300, 0, 400, 100}, .style = WS_VISIBLE});
    list.Create({.parent = &other, .rect = {0, 20, 100, 100}, .style = WS_CHILD | WS_VISIBLE});
    cancel.Create(other, {.kind = ControlKind::Button, .rect = {0, 0, 50, 20}, .text = "Cancel"});
    other.SetForegroundWindow();
    other.ShowWindow(false);
    list.SetFocus();
    input::Settle();
    other.ShowWindow(true);
    other.SetForegroundWindow();
    input::Settle();
    EXPECT_TRUE(list.HasFocus());
    cancel.DestroyWindow();
}

// Else the toolkit gives it to the first list that it finds, and what he types chooses there.
TEST_F(Input, AButtonThatGoesWhileHeIsInAnotherWindowLeavesTheKeyboardToItsOwn)
{
    Pad other("other", log);
    CButton login;
    CComboBox list;
    login.Create(frame, {.kind = ControlKind::Button, .rect = {0, 0, 50, 20}, .text = "Login"});
    list.Create(frame, {.kind = ControlKind::ComboBox, .rect = {0, 20, 50, 40}});
    other.Create({.rect = {300, 0, 400, 100}, .style = WS_VISIBLE});
    frame.SetForegroundWindow();
    login.SetFocus();
    other.SetForegroundWindow();
    input::Settle();
    login.ShowWindow(false);
    frame.SetForegroundWindow();
    input::Settle();
    EXPECT_TRUE(frame.HasFocus());
    list.DestroyWindow();
    login.DestroyWindow();
}

// It could send an order that he does not see.
TEST_F(Input, WhatHeHasPutAwayGetsNoKeys)
{
    CEdit number;
    CButton beside;
    number.Create(cell, {.kind = ControlKind::Edit, .rect = {0, 0, 40, 20}, .text = "1"});
    beside.Create(frame, {.kind = ControlKind::Button, .rect = {100, 0, 150, 20}, .text = "Beside"});
    for (CWnd* const focus : {static_cast<CWnd*>(&number), static_cast<CWnd*>(&cell)}) {
        focus->SetFocus();
        cell.ShowWindow(false);
        input::Settle();
        EXPECT_TRUE(left.HasFocus());
        TakeLog();
        input::Type("2");
        EXPECT_EQ(TakeLog(), (Log{"left key 50", "left text 2"}));
        EXPECT_EQ(number.GetWindowText(), "1");
        cell.ShowWindow(true);
    }
    beside.DestroyWindow();
    number.DestroyWindow();
}

TEST_F(Input, DisabledWindowsLeaveTheMouseToWhatLiesBehind)
{
    cell.EnableWindow(false);
    input::Click(frame, {60, 70});
    EXPECT_EQ(TakeLog(), (Log{"left move 60,70", "left down 60,70", "left up 60,70"}));
    frame.EnableWindow(false);
    input::Click(frame, {60, 70});
    EXPECT_EQ(TakeLog(), Log{"left left"});
}

TEST_F(Input, UnhandledWheelAndMenuClimbToTheParents)
{
    input::Wheel(frame, {60, 70}, 2);
    EXPECT_EQ(TakeLog(), (Log{"cell wheel 2", "left wheel 2", "frame wheel 2"}));
    input::Click(frame, {60, 70}, input::Button::Right);
    EXPECT_EQ(TakeLog(), (Log{"cell move 10,20", "cell menu 10,20"}));
}

TEST_F(Input, KeysGoToTheFocusAndParentsMayTakeThem)
{
    right.SetFocus();
    cell.SetFocus();
    EXPECT_EQ(TakeLog(), (Log{"frame no focus", "right focus", "right no focus", "cell focus"}));

    input::Type("a");
    input::PressKey(VK_PRIOR);
    input::PressKey('1', {.control = true}); // a command, which is no text
    EXPECT_EQ(TakeLog(), (Log{"cell key 65", "cell text a", "cell key 33", "cell key 17", "cell key 49"}));

    left.swallowsKeys = true;
    input::PressKey(VK_PRIOR);
    input::Type("+"); // neither is it a text then
    EXPECT_EQ(TakeLog(), Log{});
    cell.DestroyWindow();
    input::PressKey(VK_PRIOR);
    EXPECT_EQ(TakeLog(), Log{"frame key 33"});
}

// The close button of a pane ends the window around it.
TEST_F(Input, WindowMayEndFromInsideItsChildsHandler)
{
    cell.onClick = [this] { frame.DestroyWindow(); };
    input::Click(frame, {60, 70});
    EXPECT_FALSE(frame.GetSafeHwnd());
    EXPECT_FALSE(cell.GetSafeHwnd());
    input::Settle();
}

// A key asks a question, and until it is answered the page is closed.
TEST_F(Input, WindowMayEndWhileItsKeyLetsTheProgramRun)
{
    cell.SetFocus();
    cell.onKey = [this] {
        cell.DestroyWindow();
        input::Settle();
    };
    TakeLog();
    input::Type("a");
    EXPECT_EQ(TakeLog(), Log{"cell key 65"});
}

TEST_F(Input, GivenWindowEndsItsObjectAfterItsHandler)
{
    auto& given = GiveToWindow(std::make_unique<Pad>("given", log));
    given.Create({.parent = &frame, .rect = {0, 0, 50, 50}, .style = WS_CHILD | WS_VISIBLE});
    const WndPtr<Pad> kept(&given);
    // Whatever a handler holds is still there after the window's end.
    given.onClick = [&given, word = CString("a text too long to lie inside the object itself"), this] {
        given.DestroyWindow();
        log.push_back(word);
    };
    input::Click(frame, {10, 10});
    EXPECT_EQ(log.back(), "a text too long to lie inside the object itself");
    EXPECT_FALSE(kept);
}

TEST(Timer, CallsItsOwnerUntilTheWindowEnds)
{
    class Ticking : public CWnd
    {
    public:
        ~Ticking() override { DestroyWindow(); }
        void Tick()
        {
            if (++count == 3) DestroyWindow();
        }
        int count = 0;
        CTimer timer{this, &Ticking::Tick};
    };
    Ticking window;
    window.Create({});
    window.timer.Start(1);
    while (window.timer.IsRunning())
        input::Settle();
    EXPECT_EQ(window.count, 3);
}
} // namespace
