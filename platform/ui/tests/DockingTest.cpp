/*
 * Drives a frame with two docked panes through simulated mouse and keyboard input, then checks how
 * much room is left in the middle, which window has the focus and which windows float or stay on
 * top. The fixture is itself the frame, so the test bodies call window methods directly and input
 * reaches the panes by way of the docking manager. GetMiddle is the main measure: it shrinks when
 * a pane docks and grows when one floats, closes or hides. Input is mostly followed by Settle, so
 * that what it set off is done before the state is read. Googletest builds a new fixture for each
 * test, so no layout carries over.
 */
#include "ui/Docking.h"
#include "core/Resource.h"
#include "testing/Desktop.h"
#include "testing/Hurry.h"
#include "testing/Looks.h"
#include "testing/Steps.h"
#include "ui/Bitmap.h"
#include "ui/Frame.h"
#include "ui/SystemColors.h"
#include "ui/Topmost.h"

namespace
{
using Pane = CXTPDockingPane;

class Docking : public CFrameWnd, public testing::Test
{
protected:
    // The window has to exist before the manager is installed in it, and the manager before it can
    // create panes. Both panes get content here, so the tests can rely on GetChild.
    Docking()
    {
        On(WM_DOCKINGPANE_ACTION, &Docking::OnAction);
        Create({.rect = {0, 0, 600, 400}, .style = WS_POPUP | WS_VISIBLE});
        docking.InstallDockingPanes(*this);
        left = &docking.CreatePane(1, {150, 100}, DockSide::Left);
        bottom = &docking.CreatePane(2, {150, 100}, DockSide::Bottom);
        left->SetWindowText("盘後资料");
        bottom->SetWindowText("下单列");
        for (Pane* const pane : {left, bottom})
            Fill(*pane);
        SetForegroundWindow();
        input::Settle();
    }
    // The body runs before the members are destroyed, so the manager still exists while the window
    // goes down.
    ~Docking() override { DestroyWindow(); }

    // Does nothing, so a test that puts a child of its own in the middle has to place it by hand
    // from GetMiddle.
    void OnLayout(const CRect&) override {}
    // Records only the keys that reach the frame itself; those that go to a pane's content or
    // another child do not show up here.
    void OnKeyDown(Key key) override { keys.push_back(key.code); }
    // Gives the same answer for every pane and action: true refuses what the user asked for, false
    // lets it happen.
    bool OnAction(Pane&, PaneAction) { return refuses; }
    // GiveToWindow takes over the unique_ptr and hands back a reference, so the edit outlives this
    // method. It starts as a child of the frame and Attach then makes it the pane's content. Its
    // text lets a test see that the content survives a move.
    void Fill(Pane& pane)
    {
        CEdit& content = GiveToWindow(std::make_unique<CEdit>());
        content.Create(*this, {.kind = ControlKind::Edit, .text = "kept"});
        pane.Attach(content);
    }

    static void Press(Pane& pane, CommandId button) { input::Click(pane, pane.GetButtonRect(button).CenterPoint()); }
    // Presses on the title and makes a small move first, in the pane's coordinates, to get the
    // drag going. The target is given in the frame's coordinates, since the pane itself may move
    // meanwhile. A capture left behind would swallow the input that follows, hence the check at
    // the end.
    void Drag(Pane& pane, CPoint to)
    {
        input::Press(pane, {30, 10});
        input::Move(pane, {40, 15});
        input::Move(*this, to);
        input::Release(*this, to);
        input::Settle();
        EXPECT_FALSE(docking.HasCapture());
    }

    CXTPDockingPaneManager docking;
    // Both panes are made by the manager; these pointers do not own them.
    Pane* left;
    Pane* bottom;
    bool refuses = false;
    std::vector<int> keys;
};

TEST_F(Docking, PanesTakeRoomFromTheMiddleAndGiveItBack)
{
    // The border beside a pane is 4 wide: 150 + 4 = 154 on the left, and 400 - 100 - 4 = 296 at
    // the bottom.
    EXPECT_EQ(GetMiddle(), (CRect{154, 0, 600, 296}));
    left->SetTrackSizes({100, 40}, {200, 999});
    // 152 lies on the border, between 150 and 154. The drag to 400 asks for far more than the
    // largest width of 200, so the pane stops there and the middle begins at 200 + 4 = 204.
    input::Press(*this, {152, 100});
    input::Move(*this, {400, 100});
    input::Release(*this, {400, 100});
    EXPECT_EQ(GetMiddle().left, 204);

    Press(*left, Pane::kCloseButton);
    EXPECT_EQ(GetMiddle().left, 0);
    EXPECT_FALSE(left->IsWindowVisible());
    docking.ShowPane(*left);
    // The width reached by dragging outlasts closing and showing again; it does not fall back to
    // 150.
    EXPECT_EQ(GetMiddle().left, 204);
    EXPECT_EQ(left->GetChild()->GetClientRect().Size(), (CSize{200, 296 - Pane::kCaptionHeight}));
}

TEST_F(Docking, APaneIsDraggedOutToAnEdgeAndAmongAnothersTabs)
{
    Drag(*left, {300, 120});
    ASSERT_TRUE(left->IsFloating());
    EXPECT_EQ(GetMiddle().left, 0);
    EXPECT_EQ(left->GetChild()->GetWindowText(), "kept");
    input::SavePicture(*left->GetTopLevel(), "docking-floating");

    // 595 is within 5 of the right edge, so the pane docks there with its old width: 600 - 150 - 4
    // = 446.
    Drag(*left, {595, 150});
    EXPECT_EQ(left->GetDirection(), DockSide::Right);
    EXPECT_EQ(GetMiddle(), (CRect{0, 0, 446, 296}));

    // The point lies inside the bottom pane, which begins at 300. The two then share one place as
    // tabs, and the one dropped last is in front.
    Drag(*left, {300, 350});
    EXPECT_EQ(GetMiddle(), (CRect{0, 0, 600, 296}));
    EXPECT_FALSE(bottom->IsWindowVisible());
    input::Click(*left, left->GetTabRect(*bottom).CenterPoint());
    EXPECT_TRUE(bottom->IsWindowVisible());
    EXPECT_FALSE(left->IsWindowVisible());
    input::SavePicture(*this, "docking-tabs");
}

TEST_F(Docking, APaneThatStaysInSightFloatsAboveAllWindowsUntilItsPinIsOut)
{
    left->SetOptions(Pane::NoHide | Pane::StaysInSight);
    // A docked pane with NoHide has no pin. Once it floats, StaysInSight gives it one, which then
    // decides whether it is topmost.
    EXPECT_TRUE(left->GetButtonRect(Pane::kPinButton).IsEmpty());
    docking.FloatPane(*left, {100, 100, 300, 300});
    EXPECT_TRUE(IsAnyTopmost());
    EXPECT_EQ(input::CountSystemWindows(*this), 0);
    Press(*left, Pane::kPinButton);
    EXPECT_FALSE(IsAnyTopmost());
    EXPECT_TRUE(left->IsWindowVisible());
    docking.ClosePane(*left);
    docking.ShowPane(*left);
    EXPECT_FALSE(IsAnyTopmost()) << "he has taken it out";
}

// Else Delete, meant for the order that is marked in the pane, cancels one in the page.
TEST_F(Docking, WhoPressesThePinOfAPaneGoesOnWhereHeWas)
{
    left->SetOptions(Pane::StaysInSight);
    docking.FloatPane(*left, {200, 150, 400, 350});
    CWnd* const floating = left->GetTopLevel();
    // The pin is pressed in both rounds without being reset, first coming from the floating window
    // itself and then from the frame. The window that was in front before the click has to be in
    // front after it.
    for (CWnd* const before : {floating, static_cast<CWnd*>(this)}) {
        before->SetForegroundWindow();
        input::Settle();
        const input::Hurry customer;
        floating->SetForegroundWindow(); // as the desktop does for a click
        input::Settle();
        EXPECT_EQ(input::FindTopAfter([this] { Press(*left, Pane::kPinButton); }), before);
    }
}

TEST_F(Docking, APaneFirstFloatsWhereNoOtherOneStands)
{
    docking.DockPane(*left, DockSide::Bottom); // below the other one
    input::Settle();
    // Taken in screen coordinates and before the double click, while both panes are still docked.
    // The intersection below equals the window's rectangle only if the window lies wholly inside
    // this room.
    const CRect room = GetMiddle().Offset(ClientToScreen({}));
    input::DoubleClick(*left, {30, 10});
    ASSERT_TRUE(left->IsFloating());
    EXPECT_EQ(Intersect(left->GetTopLevel()->GetWindowRect(), room), left->GetTopLevel()->GetWindowRect());
}

TEST_F(Docking, ADoubleClickOnAButtonOfATitleIsNoneOnTheTitle)
{
    left->SetOptions(Pane::NoHide | Pane::StaysInSight);
    docking.FloatPane(*left, {100, 100, 300, 300});
    const CPoint pin = left->GetButtonRect(Pane::kPinButton).CenterPoint();
    input::Click(*left, pin);
    input::DoubleClick(*left, pin);
    EXPECT_TRUE(left->IsFloating());
}

TEST_F(Docking, TheSignOfAButtonIsSeenBelowTheMouse)
{
    constexpr CommandId kOwn{7};
    // The picture is 4 by 4 in one colour, hence 16 equal pixels. The centre of the button
    // therefore shows the sign and a point 3 in from the corner shows the background, and under
    // the mouse the two must still differ.
    bottom->AddCaptionButton(kOwn, CBitmap({4, 4}, std::vector(16, GetSysColor(COLOR_CAPTIONTEXT))), "关於");
    const CRect button = bottom->GetButtonRect(kOwn);
    input::Move(*bottom, button.CenterPoint());
    input::Settle();
    EXPECT_NE(input::PixelOf(*bottom, button.CenterPoint()),
              input::PixelOf(*bottom, {button.left + 3, button.top + 3}));
}

TEST_F(Docking, AHiddenPaneSlidesOutAndIsPinnedWhereItWas)
{
    Press(*left, Pane::kPinButton);
    // A hidden pane leaves a strip 22 wide at the edge. Clicking the strip slides the pane out
    // over the middle, which is why the middle stays at 22 until the pane is pinned again.
    EXPECT_EQ(GetMiddle().left, 22);
    EXPECT_FALSE(left->IsWindowVisible());
    input::Click(*this, {10, 20});
    EXPECT_TRUE(left->IsWindowVisible());
    EXPECT_EQ(GetMiddle().left, 22);
    input::SavePicture(*this, "docking-hidden");
    Press(*left, Pane::kPinButton);
    EXPECT_EQ(GetMiddle(), (CRect{154, 0, 600, 296}));
}

TEST_F(Docking, TheKeyboardGoesRoundAllPanesWhereverTheyAre)
{
    CEdit own;
    own.Create(*this, {.kind = ControlKind::Edit, .rect = {300, 0, 400, 20}});
    // Control with F6 goes one stop forward, with shift one stop back, and the result is whoever
    // has the focus afterwards.
    const auto next = [](bool backwards = false) {
        input::PressKey(VK_F1 + 5, {.control = true, .shift = backwards});
        input::Settle();
        return GetFocus();
    };
    docking.HidePane(*left);
    docking.FloatPane(*bottom, {100, 100, 300, 200});
    input::Settle();
    SetForegroundWindow();
    input::Settle();
    own.SetFocus();
    // The round is own, left, bottom and own again. The hidden pane slides out when its turn comes
    // and slides back when the focus moves on, while the floating one stays visible.
    EXPECT_EQ(next(), left->GetChild());
    EXPECT_EQ(next(), bottom->GetChild());
    EXPECT_EQ(next(), &own);
    EXPECT_FALSE(left->IsWindowVisible());
    EXPECT_EQ(next(true), bottom->GetChild());
    input::PressKey(VK_ESCAPE);
    EXPECT_TRUE(own.HasFocus());
    EXPECT_TRUE(bottom->IsWindowVisible());

    docking.ClosePane(*bottom);
    EXPECT_EQ(next(true), left->GetChild());
    input::PressKey(VK_ESCAPE);
    EXPECT_FALSE(left->IsWindowVisible());
    EXPECT_TRUE(own.HasFocus());
    own.DestroyWindow();
}

// He may still mean what is marked in the pane, or an order that he has begun there.
TEST_F(Docking, WhomEscapeLeadsElsewhereThanHeCameFromActsThereOnlyOnceHeTurnsToIt)
{
    bottom->GetChild()->SetFocus();
    for (const int key : {VK_ESCAPE, VK_RETURN, VK_DELETE, VK_DOWN, VK_DELETE})
        input::PressKey(key);
    // Escape leads to the frame, but the focus was set straight into the pane, so Return and the
    // first Delete are dropped. Down counts as turning to the frame, and the second Delete gets
    // through.
    EXPECT_EQ(std::exchange(keys, {}), (std::vector{VK_DOWN, VK_DELETE}));
    input::PressKey(VK_F1 + 5, {.control = true});
    // Now the key led from the frame into the pane, so Escape goes back to where he was and Delete
    // works at once.
    keys.clear();
    for (const int key : {VK_ESCAPE, VK_DELETE})
        input::PressKey(key);
    EXPECT_EQ(keys, std::vector{VK_DELETE});
}

TEST_F(Docking, APaneKeepsTheKeyboardWhereverItGoesUntilItIsOutOfSight)
{
    CEdit field;
    field.Create(*left->GetChild(), {.kind = ControlKind::Edit, .rect = {50, 0, 90, 20}});
    field.SetFocus();
    const auto press = [this] { Press(*left, Pane::kFloatButton); };
    const auto drag = [this](CPoint to) { return [this, to] { Drag(*left, to); }; };
    // The order matters, as each move starts from where the one before left the pane: the float
    // button tears off a docked pane and docks a floating one.
    const std::pair<const char*, std::function<void()>> moves[] = {
        {"torn off", press},
        {"docked", press},
        {"dragged out", drag({300, 150})},
        {"dragged to an edge", drag({595, 150})},
        {"made a tab", [this] { docking.AttachPane(*left, *bottom); }},
        {"torn off again", press}};
    for (const auto& [name, move] : moves) {
        move();
        input::Settle();
        EXPECT_TRUE(field.HasFocus()) << name;
        EXPECT_EQ(GetActiveWindow(), left->GetTopLevel()) << name;
    }
    SetForegroundWindow();
    input::Settle();
    EXPECT_TRUE(HasFocus());

    // What he types then is not for the field where he was before.
    CEdit own;
    own.Create(*this, {.kind = ControlKind::Edit, .rect = {300, 0, 400, 20}});
    for (const auto& putAway : {&CXTPDockingPaneManager::ClosePane, &CXTPDockingPaneManager::HidePane}) {
        for (const bool floats : {true, false}) {
            floats ? docking.FloatPane(*left, {100, 100, 300, 200}) : docking.DockPane(*left, DockSide::Left);
            // Clicking own first and field second makes own the last place before the pane. The
            // focus must still go to the frame when the pane is put away, not to own.
            for (CWnd* const each : {&own, &field}) {
                each->GetTopLevel()->SetForegroundWindow();
                input::Settle();
                input::Click(*each, {5, 5});
            }
            EXPECT_TRUE(field.HasFocus());
            (docking.*putAway)(*left);
            input::Settle();
            EXPECT_TRUE(HasFocus()) << floats;
        }
    }
    own.DestroyWindow();
    field.DestroyWindow();
}

// Else Delete, meant for the order that he has marked in a pane that floats, takes a stock out of the list.
TEST_F(Docking, WhoMovesPanesHasNotTurnedToWhatLiesAtThePlaceOfHisClickThen)
{
    // Keeps its own record, apart from the frame's, so only keys that reach the list itself count.
    class List : public CWnd
    {
        void OnKeyDown(Key key) override { keys.push_back(key.code); }

    public:
        std::vector<int> keys;
    };
    List list;
    list.Create({.parent = this, .style = WS_CHILD | WS_VISIBLE});
    // Starts at 420, below the frame's 400, so it covers neither the list nor the left pane.
    docking.FloatPane(*bottom, {100, 420, 300, 600});
    const auto press = [this](CommandId button) { return [this, button] { Press(*left, button); }; };
    // Grips the border at 152, which holds only while the pane is 150 wide. This is the one move
    // that changes the width, and it comes last.
    const auto dragBorder = [this] {
        input::Press(*this, {152, 100});
        input::Move(*this, {100, 100});
        input::Release(*this, {100, 100});
    };
    const std::pair<const char*, std::function<void()>> moves[] = {{"closed", press(Pane::kCloseButton)},
                                                                   {"hidden", press(Pane::kPinButton)},
                                                                   {"torn off", press(Pane::kFloatButton)},
                                                                   {"made smaller", dragBorder}};
    for (const auto& [name, move] : moves) {
        SCOPED_TRACE(name);
        docking.DockPane(*left, DockSide::Left);
        list.MoveWindow(GetMiddle());
        SetForegroundWindow();
        list.SetFocus();
        bottom->GetTopLevel()->SetForegroundWindow();
        input::Settle();
        input::Click(*bottom->GetChild(), {5, 5});
        {
            const input::Hurry customer;
            SetForegroundWindow(); // as the desktop does for a click
            input::Settle();
            move();
        }
        list.MoveWindow(GetMiddle());
        SetForegroundWindow(); // he works on there
        input::Settle();
        ASSERT_TRUE(list.HasFocus());
        for (const int key : {VK_DELETE, VK_DOWN, VK_DELETE})
            input::PressKey(key);
        // The first Delete is dropped although the list has the focus, until Down shows that he
        // has turned to it. The exchange empties the record for the next round.
        EXPECT_EQ(std::exchange(list.keys, {}), (std::vector{VK_DOWN, VK_DELETE}));
    }
    list.DestroyWindow();
}

TEST_F(Docking, TheKeyboardSizesAPaneAndItsMenuDoesWhatItsButtonsDo)
{
    static const TextResource texts[] = {{64112, "close"},
                                         {64115, "hide"},
                                         {64117, "float"},
                                         {64118, "dock"},
                                         {64150, "left"},
                                         {64151, "right"},
                                         {64152, "top"},
                                         {64153, "bottom"}};
    static const Resources resources{.texts = texts};
    const LinkResources link(resources);
    left->GetChild()->SetFocus();
    input::PressKey(VK_PRIOR, {.alt = true});
    // Alt with Page Up widens the pane by 24, from 150 to 174, and 174 + 4 = 178.
    EXPECT_EQ(GetMiddle().left, 178);

    // Places count from 0 and the first Down marks the first entry, so place 1 takes two presses.
    // The walk is handed over along with the key that opens the menu, so that it runs while the
    // menu is open.
    const auto choose = [](int place) {
        const auto walk = [place] {
            for (int step = 0; step <= place; ++step)
                input::PressKey(VK_DOWN);
            input::PressKey(VK_RETURN);
        };
        input::During({walk}, [] { input::PressKey(VK_F1 + 6, {.control = true}); });
        input::Settle();
    };
    choose(1);
    // The second entry docks the pane on the right at its new width: 600 - 174 - 4 = 422.
    EXPECT_EQ(GetMiddle(), (CRect{0, 0, 422, 296}));
    choose(4);
    EXPECT_TRUE(left->IsFloating());
    EXPECT_TRUE(left->GetChild()->HasFocus());
    choose(5);
    EXPECT_TRUE(left->IsClosed());
    EXPECT_EQ(GetActiveWindow(), this);
}

TEST_F(Docking, TheHostMayRefuseWhateverTheUserDoes)
{
    refuses = true;
    for (const CommandId button : {Pane::kCloseButton, Pane::kPinButton, Pane::kFloatButton})
        Press(*left, button);
    Drag(*left, {595, 150});
    EXPECT_EQ(GetMiddle(), (CRect{154, 0, 600, 296}));

    docking.FloatPane(*left, {9000, 9000, 9200, 9200});
    // The bound is loose on purpose of the check: it only tells a window brought back from 9000
    // from one left there.
    EXPECT_LT(left->GetWindowRect().left, 5000) << "out of the user's reach";
    docking.DestroyWindow();
    // With the manager's window gone no pane takes room any more, and a new layout gives the
    // middle the whole client area.
    RecalcLayout();
    EXPECT_EQ(GetMiddle(), GetClientRect());
}
} // namespace
