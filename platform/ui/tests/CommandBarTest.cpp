/*
 * Works menus, tool bars and their entries by keyboard and mouse, as a user would. One set of
 * resources describes the commands, and Frame binds handlers to some of them; these leave a trace
 * in done or grid, which the tests compare. Whatever waits for the user, such as an open menu or a
 * message box, is started as the body of During, whose steps then press the keys inside it. Tests
 * that need a Frame make a new one, so no trace passes from one to the next.
 */
#include "core/Resource.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "ui/CommandBars.h"
#include "ui/MessageBox.h"
#include "ui/OpenMenu.h"

namespace
{
constexpr CommandId kSave{40'001}, kPrint{40'002}, kGrid{40'003}, kBack{40'004}, kFiles{40'005}, kOpen{40'006},
    kRecent{40'007};
constexpr ControlId<CRowLimitComboBox> kSymbol{40'010};

// The part before the line break is what the tip explains: resting on the first button gives
// "Keeps the page".
constexpr TextResource kTexts[] = {
    {40'001, "Keeps the page\nSave"},
    {40'002, "Print"},
    {40'003, "Lines between the cells\nGrid"},
};
constexpr MenuItemTemplate kFileItems[] = {{"&Save", 40'001}, {"&Print", 40'002}};
// Recent is a popup without entries of its own; OnInitPopup fills it as it opens.
constexpr MenuItemTemplate kViewItems[] = {{"&Grid", 40'003}, {"&Recent", 40'007, true}};
constexpr MenuItemTemplate kMenus[] = {{"&File", 40'005, true, kFileItems}, {"&View", 0, true, kViewItems}};
constexpr MenuTemplate kMenuBar[] = {{40'000, kMenus}};
constexpr int kButtons[] = {40'001, 40'002, 0, 40'003};
constexpr ToolBarTemplate kToolBars[] = {{40'000, {16, 16}, kButtons}};
constexpr Accelerator kKeys[] = {{'S', true, false, false, 40'001}};
constexpr AcceleratorTable kAccelerators[] = {{40'000, kKeys}};
const Resources kResources{.texts = kTexts, .menus = kMenuBar, .toolBars = kToolBars, .accelerators = kAccelerators};
// Built before the tests start, and after kResources, which stands above it in the same file.
const LinkResources kLink(kResources);

class Frame : public CFrameWnd
{
public:
    // The handlers are bound before the window exists. Settle at the end lets the layout finish,
    // because the tests ask for the places of buttons right away.
    Frame()
    {
        On(kSave, [this] { done += "save "; });
        On(kGrid, [this] { grid = !grid; }).Checked([this] { return grid; });
        On(kBack, [this] { done += "back "; });
        On(kOpen, [this] { done += "open "; });
        On(kSymbol, NC_EXECUTE, &Frame::OnSymbol);
        On(WM_INITCOMMANDSPOPUP, &Frame::OnInitPopup);

        Create({.rect = {100, 100, 700, 400}});
        LoadAccelerators({40'000});
        menu.Create(*this, 1);
        menu.SetMenu(CMenu(MenuId{40'000}));
        AddBar(menu, CControlBar::Side::Top);
        bar.Create(*this, 2);
        bar.LoadToolBar({40'000});
        AddBar(bar, CControlBar::Side::Top);
        ShowWindow(true);
        input::Settle();
    }
    // Destroyed here and not left to the base class, since the bars and other members still exist
    // while this body runs.
    ~Frame() override { DestroyWindow(); }

    void OnInitPopup(CMenu& popup, CommandId opener)
    {
        // Called for each popup that opens; only File and Recent get the additional entry.
        if (opener.value == kFiles.value || opener.value == kRecent.value) popup.Append("&Open", kOpen);
    }
    bool OnSymbol()
    {
        done += "symbol " + symbol.GetWindowText() + " ";
        return true;
    }
    void Click(CommandId command) { input::Click(bar, bar.GetItemRect(command).CenterPoint()); }

    CMenuBar menu;
    CToolBar bar;
    CRowLimitComboBox symbol;
    CString done;
    bool grid = false;

protected:
    void OnLayout(const CRect&) override {}
};

TEST(ToolBar, ButtonsRunTheirCommandsAndExplainThem)
{
    Frame frame;
    frame.Click(kSave);
    frame.Click(kPrint); // nobody carries it out
    frame.Click(kGrid);
    EXPECT_EQ(frame.done, "save ");
    EXPECT_TRUE(frame.grid);
    EXPECT_EQ(input::Rest(frame.bar, frame.bar.GetItemRect(kSave).CenterPoint()), "Keeps the page");

    const CPoint corner = frame.bar.GetItemRect(kGrid).TopLeft();
    const COLORREF before = input::PixelOf(frame.bar, corner);
    // No program loop runs in this test, so the message that brings the buttons up to date is sent
    // by hand.
    SendMessageToDescendants(frame.GetSafeHwnd(), WM_IDLEUPDATECMDUI());
    input::Settle();
    EXPECT_NE(input::PixelOf(frame.bar, corner), before); // a check mark
}

TEST(ToolBar, ShowsCommandsAsTheyAreWhenTheProgramIsAtRest)
{
    // The first rest changes grid only after the base class has done its work, and moves the mouse
    // so that a second rest follows. In that one the base class finds the new state, and then the
    // program quits. The changed pixel thus shows that every rest updates the buttons, not just
    // the first.
    class App : public CWinApp
    {
        void OnIdle() override
        {
            CWinApp::OnIdle();
            if (++rests == 2) PostQuitMessage(0);
            frame.grid = true;
            input::Move(frame, {5, 200}); // something happens again
        }

    public:
        Frame frame;
        int rests = 0;
    };
    App app;
    const CPoint corner = app.frame.bar.GetItemRect(kGrid).TopLeft();
    const COLORREF before = input::PixelOf(app.frame.bar, corner);
    app.Run(0, nullptr);
    EXPECT_NE(input::PixelOf(app.frame.bar, corner), before);
}

TEST(ToolBar, OpensWhatItHasNoRoomFor)
{
    Frame frame;
    frame.bar.EnableDocking({});
    // The frame ends where the Print button ends, so Grid has no room left and its rectangle is
    // empty.
    frame.MoveWindow({100, 100, 100 + frame.bar.GetItemRect(kPrint).right, 400});
    EXPECT_TRUE(frame.bar.GetItemRect(kGrid).IsEmpty());
    // A point close to the right end of the bar, where a click opens the commands that did not
    // fit.
    const CPoint end{frame.bar.GetClientRect().right - 6, 10};
    input::During({[] { input::PressKey(VK_DOWN); }, [] { input::PressKey('G'); }, [] { input::PressKey(VK_RETURN); }},
                  [&] { input::Click(frame.bar, end); });
    EXPECT_TRUE(frame.grid);
}

TEST(ToolBar, EntriesExecuteWithEnterAndComeBackWithEscape)
{
    Frame frame;
    // The control has the id to which Frame has bound OnSymbol, so Enter reaches that handler.
    frame.symbol.Create(frame.bar, {.kind = ControlKind::ComboBox, .id = kSymbol.value, .rect = {0, 0, 80, 20}});
    frame.bar.Add({.caption = "Code", .window = &frame.symbol});
    frame.bar.Refresh();
    frame.symbol.SetFocus();
    input::Type("2330");
    input::PressKey(VK_RETURN);
    EXPECT_EQ(frame.done, "symbol 2330 ");
    // Escape has to bring back the text last executed, give up the focus and execute nothing, so
    // done stays as it was.
    input::Type("x");
    input::PressKey(VK_ESCAPE);
    EXPECT_EQ(frame.symbol.GetWindowText(), "2330");
    EXPECT_FALSE(frame.symbol.HasFocus());
    EXPECT_EQ(frame.done, "symbol 2330 ");
}

TEST(Menu, LosesWhatIsEmptiedAndKeepsWhatIsFilledAsItOpens)
{
    constexpr CommandId kGone{101}, kFilledLater{102};
    CMenu menu;
    // This popup loses its only entry and has to vanish with it. The second one is empty from the
    // start but has a command of its own, by which a program could fill it, so it stays until that
    // command is removed.
    menu.AppendPopup("emptied").Append("gone", kGone);
    menu.AppendPopup("filled later");
    menu.GetItems().back().command = kFilledLater;
    menu.Remove(kGone);
    ASSERT_EQ(menu.GetItems().size(), 1U);
    EXPECT_EQ(menu.GetItems()[0].caption, "filled later");
    menu.Remove(kFilledLater);
    EXPECT_TRUE(menu.IsEmpty());
}

TEST(MenuBar, OpensByItsKeysAndLeadsFromMenuToMenu)
{
    // Gives back a step that keeps its own copy of the key, since it runs long after this call has
    // returned.
    const auto press = [](int key) { return [key] { input::PressKey(key); }; };
    const std::vector<std::function<void()>> alone;
    struct {
        int key;
        Keys held;
        std::vector<std::function<void()>> then;
        const char* done;
        bool grid;
    } const cases[] = {
        {'F', {.alt = true}, {press(VK_DOWN), press(VK_RETURN)}, "save ", false},
        {VK_F10, {}, {press('O')}, "open ", false}, // filled as it opened
        {'F', {.alt = true}, {press(VK_RIGHT), press('G')}, "", true},
        {'V', {.alt = true}, {press(VK_LEFT), press('S')}, "save ", false},
        {'V', {.alt = true}, {press('R'), press('O')}, "open ", false},
        {'V', {.alt = true}, {press(VK_ESCAPE)}, "", false},
        {'S', {.control = true}, {}, "save ", false},
    };
    // Each case presses one key and plays the rest while the menu is open. Alt+F, Right and G go
    // from File to View and switch the grid; Alt+V, R and O go through Recent to the entry added
    // as it opens. Ctrl+S has no steps, because the accelerator opens no menu.
    for (const auto& [key, held, then, done, grid] : cases) {
        Frame frame;
        input::During(then, [&] { input::PressKey(key, held); });
        EXPECT_EQ(frame.done, done) << key;
        EXPECT_EQ(frame.grid, grid) << key;
    }
}

TEST(MenuBar, AClickOnATitleWhoseMenuHasJustComeLeavesThatOpen)
{
    Frame frame;
    const CRect files = frame.menu.GetItemRect(kFiles);
    // Five pixels beyond the right edge of File lies the title of View.
    const CPoint first = files.CenterPoint(), second{files.right + 5, first.y};
    for (const bool comesByHovering : {true, false}) {
        const CPoint title = comesByHovering ? second : first;
        // An optional, so that the hurry can end in the middle of the steps: the first click comes
        // too soon and must leave the menu open, the second comes after the reset and has to close
        // it.
        std::optional<input::Hurry> customer(std::in_place);
        std::vector<std::function<void()>> steps{[&] { input::Release(frame.menu, first); }};
        if (comesByHovering) steps.emplace_back([&] { input::Move(frame.menu, second); });
        steps.emplace_back([&] { input::Click(frame.menu, title); });
        steps.emplace_back([&] {
            ASSERT_TRUE(IsMenuOpen()) << comesByHovering;
            customer.reset();
            input::Click(frame.menu, title);
        });
        // The press alone opens the menu and waits in it, so even the release of the same button
        // has to be a step.
        input::During(steps, [&] { input::Press(frame.menu, first); });
        EXPECT_FALSE(IsMenuOpen()) << comesByHovering;
    }
}

TEST(Frame, RemembersWhereItsBarsWere)
{
    Frame frame;
    const CString before = frame.GetBarState();
    const CPoint grip{4, 10};
    input::Press(frame.bar, grip);
    input::Move(frame.bar, {grip.x + 200, grip.y + 150});
    // Points count from the bar itself, so grip is still the same spot of it after the bar has
    // moved.
    input::Release(frame.bar, grip);
    EXPECT_EQ(frame.bar.GetSide(), CControlBar::Side::Floating);
    const auto answer = [&] {
        EXPECT_FALSE(frame.bar.IsWindowEnabled()) << "it would act beneath the question";
        input::AnswerBox(DialogResult::Ok);
    };
    // A floating bar is a window of its own, and must be disabled while the box is open and
    // enabled again after it.
    input::During({answer}, [&] { ShowMessage(&frame, "?"); });
    EXPECT_TRUE(frame.bar.IsWindowEnabled());
    frame.ShowControlBar(frame.menu, false);
    // Holds two changes at once, the floating bar and the hidden menu, so that restoring either
    // text has to move one and show or hide the other.
    const CString floating = frame.GetBarState();

    frame.SetBarState(before);
    EXPECT_EQ(frame.bar.GetSide(), CControlBar::Side::Top);
    EXPECT_EQ(frame.bar.GetTopLevel(), &frame);
    EXPECT_TRUE(frame.menu.IsWindowVisible());
    EXPECT_EQ(frame.GetBarState(), before);

    // Several broken entries in one text, an empty one among them. Reading them may neither fail
    // nor apply a part, so the state has to equal the one before.
    frame.SetBarState("2 99 1 0 0;damaged;;7 0 1 0 0"); // changes nothing
    EXPECT_EQ(frame.GetBarState(), before);
    frame.SetBarState(floating);
    EXPECT_EQ(frame.bar.GetSide(), CControlBar::Side::Floating);
    EXPECT_FALSE(frame.menu.IsWindowVisible());
}
} // namespace
