// A press counts only for what he could have seen when he made it.
#include "ui/Seen.h"
#include "core/Thread.h"
#include "testing/Desktop.h"
#include "testing/Hurry.h"
#include "testing/Looks.h"
#include "testing/Steps.h"
#include "ui/CommandBars.h"
#include "ui/DialogKeys.h"
#include "ui/Edits.h"
#include "ui/Lists.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"
#include "ui/OpenMenu.h"
#include "ui/OrdersByKeys.h"
#include "ui/Pointer.h"
#include "ui/Popup.h"
#include "ui/ReportControl.h"
#include "ui/Topmost.h"
#include "ui/Wait.h"
#include "ui/inside/Presses.h"

namespace
{
// Ground and Sheet both answer kAsk, and Sheet answers kEnd as well. The two numbers have to
// differ, since Sheet registers a handler for each in the same window.
constexpr Message<void()> kAsk{0x502};
constexpr Message<void()> kEnd{0x503};

// Lies below all else, and writes down what reaches it.
class Ground : public CWnd
{
public:
    // Registers Ask through a pointer to a virtual member, so that kAsk reaches the override of a
    // derived class such as Asker. Each new Ground takes the foreground and the keyboard. Where a
    // test makes several, the one declared last is therefore in front at the start, and the tests
    // build their stacks of windows on that order.
    Ground()
    {
        On(kAsk, &Ground::Ask);
        Create({.rect = {0, 0, 600, 400}, .style = WS_VISIBLE, .doubleClicks = true});
        SetForegroundWindow();
        SetFocus();
    }
    ~Ground() override { DestroyWindow(); }
    // Hands over the list and leaves an empty one, so that each check sees just what has come
    // since the last call. Tests also call it for that effect alone, to drop what their own
    // preparations have caused.
    std::vector<CString> TakeTold() { return std::exchange(told_, {}); }

    // An entry is added only after a question has returned. While one is open for the first time
    // the list is empty, and the tests read that as "not answered yet".
    std::vector<DialogResult> answers;

protected:
    void OnLButtonDown(Keys, CPoint) override { told_.push_back("press"); }
    void OnLButtonDblClk(Keys, CPoint) override { told_.push_back("double"); }
    void OnLButtonUp(Keys, CPoint) override { told_.push_back("release"); }
    // Asks from within the press: this handler does not return before the question is answered.
    // The middle button instead posts WM_CLOSE, so its own handler is over when OnClose asks.
    // Tests choose between the two buttons to get a question inside his press or one that comes
    // out of the queue behind it.
    void OnRButtonDown(Keys, CPoint) override { Ask(); }
    void OnMButtonDown(Keys, CPoint) override { PostMessage(GetSafeHwnd(), WM_CLOSE()); }
    void OnClose() override { Ask(); }
    // The checks name keys by these codes: 13 is Enter, 16 Shift, 17 Control, 27 Escape, 32 Space,
    // 40 Down and 46 Delete. Figures and capital letters have their own character codes, so '2' is
    // told as "key 50" and 'A' as "key 65". Releases are not written down.
    void OnKeyDown(Key key) override { told_.push_back(Format("key %d", key.code)); }
    // Enter answers this with Yes, the first button and so the default one. Many checks lean on
    // that: a Yes in the list shows that no earlier Tab or Space has moved on to "No".
    virtual void Ask() { answers.push_back(ShowMessage(this, "Sure?", MB_YESNO)); }

private:
    std::vector<CString> told_;
};

// Asks with one of each kind that a question may hold.
class Asker : public Ground
{
public:
    // Public, since the tests find the controls of the open question by these numbers. They must
    // stay clear of 1, the number of the default button, with which the dialog ends as Ok.
    static constexpr int kLetters = 7, kOrders = 8, kNotes = 9, kTick = 10, kField = 11, kPage = 12;

private:
    class Page : public CWnd, public ITakesDialogKeys // as one of the web, that has nothing to send
    {
    public:
        ~Page() override { DestroyWindow(); }
        // Enter alone is left to the dialog and can press its default button. Any other key
        // belongs to the page, as a figure does to an edit field, and a test expects that an Enter
        // soon after such a figure is meant for the question.
        bool TakesDialogKey(const Key& key) const override { return key.code != VK_RETURN; }

    private:
        void OnLButtonDown(Keys, CPoint) override { SetFocus(); }
    };
    class Question : public CDialog
    {
    public:
        explicit Question(CWnd& owner) : CDialog(DialogId{0}, &owner) {}

    private:
        bool OnInitDialog() override
        {
            // The page is a class of its own and not an entry of the template, so it is made here,
            // once the dialog has a window that can be its parent.
            return page_.Create(
                {.parent = this, .id = kPage, .rect = {116, 8, 208, 100}, .style = WS_CHILD | WS_VISIBLE});
        }
        const DialogTemplate* FindTemplate() const override
        {
            using enum ControlKind;
            // Static, because the template refers to this array and a pointer to the template
            // leaves the function. The list of letters stands first: the test that picks by
            // letters types without setting the focus and needs the keyboard to be there. The
            // button has number 1, so Enter ends the question with Ok and not with Yes as in
            // Ground.
            static constexpr ControlTemplate kControls[] = {
                {.kind = ListBox, .id = kLetters, .rect = {8, 8, 108, 38}},
                {.kind = ListView, .id = kOrders, .rect = {8, 40, 108, 120}, .style = {.noTabStop = true}},
                {.kind = Edit, .id = kNotes, .rect = {8, 122, 108, 136}, .style = {.readOnly = true}},
                {.kind = CheckBox, .id = kTick, .rect = {8, 138, 108, 152}},
                {.kind = Edit, .id = kField, .rect = {8, 154, 108, 168}},
                {.kind = Button, .id = 1, .rect = {8, 170, 58, 184}, .style = {.defaultButton = true}}};
            static constexpr DialogTemplate kTemplate{.title = "Orders", .size = {216, 192}, .controls = kControls};
            return &kTemplate;
        }
        Page page_;
    };
    // The dialog is a temporary that lives until DoModal has returned, and its result is written
    // down just after. A dialog that a test ends itself adds its Cancel here too.
    void Ask() override { answers.push_back(Question(*this).DoModal()); }
};

using Told = std::vector<CString>;
const Told kClicked{"press", "release"};

// A part of a window to which a click turns, and which writes down its keys.
class Rows : public CWnd
{
public:
    Told TakeTold() { return std::exchange(told_, {}); }

private:
    // Takes the keyboard and writes nothing down. A click here thus shows as his turning to the
    // rows, while the list holds keys alone.
    void OnLButtonDown(Keys, CPoint) override { SetFocus(); }
    void OnKeyDown(Key key) override { told_.push_back(Format("key %d", key.code)); }

    Told told_;
};

// The release belongs to it: several key downs without one stand for a key that is held, and the
// tests expect those to be treated differently from separate taps.
void Tap(int key)
{
    for (const bool isDown : {true, false})
        input::HoldKey(key, isDown);
}

// While he types in it.
void LoseDialog(const Asker& frame)
{
    // The loss is told while the dialog is still open and the field has the keyboard, and only
    // then is the dialog ended. The figure before it makes this a dialog in which he was at work.
    const auto lose = [] {
        GetActiveWindow()->GetDlgItem(Asker::kField)->SetFocus();
        Tap('5');
        TellOfLoss();
        GetOpenDialogs().back()->EndDialog(DialogResult::Cancel);
    };
    // SendMessage does not return until the handler has, and the handler sits in DoModal. The step
    // given to During must therefore end the dialog itself, or this call would never come back.
    input::During({lose}, [&frame] { SendMessage(frame.GetSafeHwnd(), kAsk()); });
}

// Spins without handling messages, so the clock moves on while the program does nothing else.
// Tests use it to get different times for two events that would otherwise fall into the same tick.
void BeBusy(int milliseconds = 5)
{
    for (const std::int64_t end = GetTickCount() + milliseconds; GetTickCount() < end;) {
    }
}

// Works because a button of a message has the value of its DialogResult as its control number. It
// looks in the active window and callers use the result at once, so it has to be called while the
// question is open and in front.
CWnd* GetButton(DialogResult result) { return GetActiveWindow()->GetDlgItem(static_cast<int>(result)); }

TEST(Seen, ASecondClickHitsNothingThatTheFirstOneHasUncovered)
{
    // Declared before ground and so destroyed after it: the box object still exists when ground's
    // destructor destroys the window in which the box lies.
    CComboBox box;
    Ground ground;
    // Where he pressed last, on the screen. Each way of uncovering writes it before it presses, as
    // the button or the entry is gone afterwards and can no longer be asked for its place.
    CPoint at;
    const auto choose = [&at](CPoint entry) {
        at = entry;
        input::ClickInMenu(entry);
    };
    const auto closeMessage = [&] {
        const auto press = [&] {
            CWnd& button = *GetButton(DialogResult::Ok);
            at = button.ClientToScreen({5, 5});
            input::Click(button, {5, 5});
        };
        input::During({press}, [&] { ShowMessage(&ground, "Refused"); });
    };
    const auto closeMenu = [&] {
        CMenu menu;
        menu.Append("Look", {kMenuChoices.first});
        const CPoint corner = ground.ClientToScreen({50, 50});
        input::During({[&] {
                          choose({corner.x + 20, corner.y + 12});
                      }},
                      [&] { EXPECT_TRUE(menu.ChooseFromPopupMenu(corner, ground)); });
    };
    box.Create(ground, {.kind = ControlKind::DropDownList, .rect = {50, 200, 200, 224}});
    for (const char* const each : {"one", "two", "three"})
        box.AddString(each);
    // The first click opens the list. The second one, at y = 50, lies below the box, which is 24
    // high, and so hits an entry that hangs over the ground.
    const auto closeList = [&] {
        input::Click(box, {100, 10});
        input::Settle();
        choose(box.ClientToScreen({100, 50}));
    };
    // Just the first entry names its type; the ones in braces are converted to it. Each of the
    // three leaves bare ground at the point where it was pressed.
    for (const std::function<void()>& uncover : {std::function<void()>(closeMessage), {closeMenu}, {closeList}}) {
        uncover();
        input::Settle();
        ground.TakeTold();
        const CPoint below = ground.ScreenToClient(at);
        {
            // The braces end the hurry before the standstill begins, so that each of the two
            // reasons for dropping a press is tried alone. The click after both, without either,
            // has to arrive, which shows that the place itself is not blocked.
            const input::Hurry customer;
            input::Click(ground, below);
            input::DoubleClick(ground, below);
        }
        {
            const input::Standstill program(5'000); // he pressed it before the first one was obeyed
            input::Click(ground, below);
        }
        EXPECT_EQ(ground.TakeTold(), Told());
        input::Click(ground, below);
        EXPECT_EQ(ground.TakeTold(), kClicked);
    }
}

TEST(Seen, AMenuThatHeOpensWhereAMessageLayTakesHisClickAtOnce)
{
    Ground ground;
    CPoint corner;
    std::optional<input::Hurry> customer;
    // His hurry begins while the message is still open, and the corner is read before the click
    // closes it. The menu opens at that corner, so its first entry comes to lie where the message
    // was.
    const auto close = [&] {
        customer.emplace();
        corner = GetActiveWindow()->GetWindowRect().TopLeft();
        input::Click(*GetButton(DialogResult::Ok), {5, 5});
    };
    const auto choose = [&corner] { input::ClickInMenu({corner.x + 20, corner.y + 12}); };
    // Runs after the choice. Had that click been dropped, the menu would still be open and the
    // test would wait for ever; Escape ends it, and the check of ChooseFromPopupMenu then reports
    // the failure.
    const auto giveUp = [&customer] {
        customer.reset();
        if (IsMenuOpen()) Tap(VK_ESCAPE);
    };
    input::During({close}, [&] { ShowMessage(&ground, "Refused"); });
    CMenu menu;
    menu.Append("Look", {kMenuChoices.first});
    input::During({choose, giveUp}, [&] { EXPECT_TRUE(menu.ChooseFromPopupMenu(corner, ground)); });
}

TEST(Seen, EnterBehindALetterThatChoseFromAMenuIsForTheWindow)
{
    Ground ground;
    for (const bool isByLetter : {true, false}) {
        CMenu menu;
        menu.Append("&Look", {kMenuChoices.first});
        // By letter, the menu is closed without Enter. In the other round Enter is pressed and
        // held, so that its release falls behind the end of the menu, as it does with a real key.
        const auto choose = [isByLetter] {
            if (isByLetter) return input::Type("l");
            Tap(VK_DOWN);
            input::HoldKey(VK_RETURN, true);
        };
        input::Settle();
        Tap(VK_TAB);
        input::During({choose}, [&] {
            EXPECT_TRUE(menu.ChooseFromPopupMenu(ground.ClientToScreen({50, 50}), ground));
        });
        ground.SetForegroundWindow();
        input::Settle();
        // Ends the Enter that chose from the menu. Without this release the tap below would be a
        // repeat of a held key, and the test would no longer try a second press.
        if (!isByLetter) input::HoldKey(VK_RETURN, false);
        ground.TakeTold();
        {
            const input::Hurry customer;
            Tap(VK_RETURN);
        }
        // Behind a letter, Enter is a new key and reaches the ground as "key 13". Behind an Enter
        // that chose the entry, the next one may be its double and is told to nobody.
        EXPECT_EQ(ground.TakeTold(), isByLetter ? Told{"key 13"} : Told());
    }
}

// A window manager brings the pressed window forward, before that hears of the press.
TEST(Seen, TheButtonOfAWindowHidesWhatWasInSightAndADoubleClickMeansOnePress)
{
    CWnd tool;
    tool.Create({.rect = {100, 100, 200, 200}, .style = WS_VISIBLE});
    Ground ground; // above it
    CWindowToggle button;
    const auto click = [&ground] {
        ground.SetForegroundWindow();
        input::Settle();
        input::Click(ground, {10, 10});
    };
    // True only if the tool is both visible and in front. A tool that is shown but lies behind the
    // ground counts as false here.
    const auto press = [&] {
        button.Press(&tool, [&tool](bool show) {
            tool.ShowWindow(show);
            if (show) BringForward(tool);
        });
        input::Settle();
        return tool.IsWindowVisible() && GetActiveWindow() == &tool;
    };
    click();
    EXPECT_TRUE(press());
    // The tool is in front when the first round starts. Its hurried press follows the one before
    // like the second half of a double click, and changes nothing: true. The one without hurry
    // hides it, though the click on the ground has just covered it: false. The second round runs
    // the other way: it stays hidden, false, and then shows, true.
    for (const bool isShown : {true, false}) {
        {
            const input::Hurry customer;
            click();
            EXPECT_EQ(press(), isShown) << "the second press of a double click";
            click();
        }
        EXPECT_EQ(press(), !isShown);
    }
    tool.DestroyWindow();
}

// It has come in the midst of his taps, and the second one finds it open for as long as he needs to read it.
TEST(Seen, WhoTapsOnAnswersNoQuestionBeforeHeHasPaused)
{
    // Static, since a lambda that captures nothing can still reach it. The delay is negative,
    // which puts a press that many minutes ahead of now, so hours pass without waiting.
    static int minute;
    Ground ground;
    const input::Hurry customer; // who needs an hour for everything
    Presses::measureDelay = [](std::uint64_t) { return -60'000 * minute; };
    const auto tapAt = [](int when) { minute = when, Tap(VK_RETURN); };
    // The question is there from about minute 0. The tap at 50 falls within his hour. The one at
    // 90 comes after that hour but only 40 minutes behind the tap before, so he has not paused and
    // it does not count either. The tap at 155 lies 65 minutes behind the last one and answers.
    const auto tapOn = [&] { tapAt(50), tapAt(90); };
    const auto pause = [&] {
        EXPECT_EQ(GetOpenDialogs().size(), 1U);
        tapAt(155);
    };
    input::During({tapOn, pause},
                  [&ground] { EXPECT_EQ(ShowMessage(&ground, "Again?", MB_YESNO), DialogResult::Yes); });
    // Both are shared by all tests of the program. A clock that stayed shifted, or presses
    // remembered as hours ahead, would change the outcome of the tests that run afterwards.
    Presses::measureDelay = &Presses::MeasureDelay;
    Presses::Get() = {};
}

TEST(Seen, BehindAMessageNoKeyActsBeforeHeCanHaveSeenThatButTheFirstLetterArrives)
{
    Ground ground;
    // Each of these keys closes the message, and the same key then comes again as its double. That
    // one and Delete act on nothing in the hurry, while the letter arrives. After the hurry the
    // key is told as usual.
    for (const int key : {VK_SPACE, VK_RETURN, VK_ESCAPE}) {
        input::During({[key] { Tap(key); }}, [&] { ShowMessage(&ground, "Refused"); });
        ground.TakeTold();
        {
            const input::Hurry customer;
            Tap(key);
            Tap(VK_DELETE);
            Tap('A');
            EXPECT_EQ(ground.TakeTold(), Told{"key 65"});
        }
        Tap(key);
        EXPECT_EQ(ground.TakeTold(), Told{Format("key %d", key)});
    }
}

// Also one that his own press has opened, when he types on as if it was not there.
TEST(Seen, AQuestionThatHeDoesNotExpectIsAnsweredOnlyOnceHeCanHaveReadIt)
{
    Ground ground;
    // Settle handles the posted message, and the question opens inside it. It comes without any
    // press of his, whereas the second way starts with a middle click.
    const auto comeByItself = [&ground] {
        PostMessage(ground.GetSafeHwnd(), kAsk());
        input::Settle();
    };
    const auto comeWithinAPress = [&ground] {
        input::Click(ground, {5, 5}, input::Button::Middle);
        input::Settle();
    };
    std::optional<input::Hurry> customer;
    // The '2' comes first: he types on as if nothing was there. This sets the case apart from the
    // test in which he answers a question of his own at once, for there the first press is the one
    // on its button. Each of the three presses behind the figure would have answered Yes.
    const auto press = [] {
        Tap('2');
        Tap(VK_RETURN);
        Tap(VK_SPACE);
        input::Click(*GetButton(DialogResult::Yes), {5, 5});
    };
    // Checks that the four presses were dropped and then ends the hurry, so that the Enter in the
    // next step is that of someone who has had time to read.
    const auto look = [&] {
        EXPECT_TRUE(ground.answers.empty());
        customer.reset();
    };
    for (const std::function<void()>& come : {std::function<void()>(comeByItself), {comeWithinAPress}}) {
        customer.emplace();
        input::During({press, look, [] { Tap(VK_RETURN); }}, come);
        EXPECT_EQ(std::exchange(ground.answers, {}), std::vector{DialogResult::Yes});
    }
}

// As one that has to await its price first.
TEST(Seen, AQuestionThatComesLateIsHisOwnUnlessHeHasTurnedToOtherWork)
{
    class Slow : public Ground
    {
        // What he does between his press and the question is done by prepare, and the question
        // comes only after it. It is asked from here or posted, and then it no longer lies inside
        // the handling of his press; the outcome has to be the same both ways.
        void OnClose() override
        {
            prepare();
            BeBusy(100); // on a slow machine: that makes his press no later
            input::During(steps, [this] { isPosted ? PostMessage(GetSafeHwnd(), kAsk()) : Ask(); });
        }

    public:
        bool isPosted = false;
        std::function<void()> prepare;
        std::vector<std::function<void()>> steps;
    };
    Ground other;
    Slow slow;
    // Puts it to the right of slow, which ends at x = 600. A click at {50, 50} in it thus hits a
    // window that nothing covers.
    other.MoveWindow({600, 0, 800, 400});
    // Makes a preparation that waits for an event while messages are handled. The step inside
    // clicks in the given window, if there is one, and then sets the event; without that call the
    // wait would not end.
    const auto wait = [](CWnd* worksIn) {
        return [worksIn] {
            const CEvent priced;
            const auto goOn = [&] {
                BeBusy();
                if (worksIn) input::Click(*worksIn, {50, 50});
                priced.SetEvent();
            };
            input::During({goOn}, [&priced] { WaitWithMessages({priced}); });
        };
    };
    const auto read = [&slow] {
        const auto agree = [] { BeBusy(), input::Click(*GetButton(DialogResult::Ok), {5, 5}); };
        input::During({agree}, [&slow] { ShowMessage(&slow, "Refused"); });
    };
    const auto choose = [&slow] {
        CMenu menu;
        menu.Append("&Buy", {kMenuChoices.first});
        const auto pick = [] { BeBusy(), input::Type("b"); };
        input::During({pick}, [&] { menu.ChooseFromPopupMenu(slow.ClientToScreen({300, 200}), slow); });
    };
    // Waiting, closing a message and choosing from a menu all lead on to the question, so it stays
    // his own and the first Yes counts at once. A click elsewhere is other work, even in the very
    // window from which the question comes, and the same Yes is then too early.
    const struct {
        const char* what;
        std::function<void()> prepare;
        bool isHisOwn;
    } cases[] = {{"he waits", wait(nullptr), true},
                 {"he goes on in another window", wait(&other), false},
                 {"he goes on where he was", wait(&slow), false},
                 {"he reads a message first", read, true},
                 {"he chooses it from a menu", choose, true}};
    for (const bool isPosted : {false, true}) {
        slow.isPosted = isPosted;
        for (const auto& each : cases) {
            slow.SetForegroundWindow();
            input::Settle();
            std::optional<input::Hurry> customer(std::in_place);
            const auto agree = [] { input::Click(*GetButton(DialogResult::Yes), {5, 5}); };
            // Runs right behind the hurried Yes. Where that was dropped, the question is still
            // open, and a second Yes without hurry ends it, so that the next case starts with no
            // question on the screen.
            const auto look = [&] {
                EXPECT_EQ(!slow.answers.empty(), each.isHisOwn) << each.what << (isPosted ? ", posted" : "");
                customer.reset();
                if (slow.answers.empty()) agree();
            };
            slow.prepare = each.prepare;
            slow.steps = {agree, look};
            input::Click(slow, {5, 5}, input::Button::Middle);
            input::Settle();
            slow.answers.clear();
        }
    }
}

TEST(Seen, TheOtherHandIsNoQuickerThanHisEyes)
{
    Ground ground;
    std::optional<input::Hurry> customer(std::in_place);
    // Either key would answer Yes. He has called the question up with the mouse, and a hand that
    // already rests on the keyboard must not answer it before he can have read it.
    const auto press = [] { Tap(VK_RETURN), Tap(VK_SPACE); };
    const auto look = [&] {
        EXPECT_TRUE(ground.answers.empty());
        customer.reset();
    };
    input::During({press, look, [] { Tap(VK_RETURN); }}, [&ground] {
        input::Click(ground, {5, 5}, input::Button::Middle);
        input::Settle();
    });
    EXPECT_EQ(ground.answers, std::vector{DialogResult::Yes});
}

TEST(Seen, WhoCallsUpAQuestionByAKeyAnswersItInHalfTheTime)
{
    class Asking : public Ground
    {
        void OnKeyDown(Key) override { Ask(); }
    };
    Asking ground;
    const auto byKey = [] { Tap(VK_RETURN); };
    const auto byClick = [&ground] { input::Click(ground, {400, 300}, input::Button::Right); };
    // The times are parts of the span that he needs. Called up by a key, the question ignores
    // Enter at 0.4 and takes it at 0.6. Called up by a click, it still ignores it at 0.6 and takes
    // it at 1.1.
    for (const auto& [open, early, late] : {std::tuple(std::function<void()>(byKey), 0.4, 0.6), {byClick, 0.6, 1.1}}) {
        ground.SetForegroundWindow();
        input::Click(ground, {5, 5}); // he works there
        input::Settle();
        SCOPED_TRACE(early);
        input::Hurry customer;
        // Checks before it presses, at both times. In the second step this shows that the early
        // Enter has not answered; in the first, that nothing has done so before.
        const auto answerAt = [&](double part) {
            EXPECT_TRUE(ground.answers.empty());
            customer.Wait(part);
            Tap(VK_RETURN);
        };
        input::During({[&, part = early] { answerAt(part); }, [&, part = late] { answerAt(part); }}, open);
        EXPECT_EQ(std::exchange(ground.answers, {}), std::vector{DialogResult::Yes});
    }
}

// As the next order, when he takes the last one for sent: Tab would lead to "No", and Enter would choose that.
TEST(Seen, WhatHeTypesOverAQuestionAnswersItOnlyOnceHeHasPaused)
{
    Ground ground;
    const auto type = [&ground] {
        input::Hurry customer;
        double when = 0;
        // The times add up to 0.6, 1.2 and so on until 4.2. Each key thus comes 0.6 behind the
        // last, and the late ones are dropped although the question has been open for long. The
        // Enter after the loop follows at 5.3, a pause of 1.1, and answers. The letters are made
        // int because the list needs one type.
        for (const int key : {int{'2'}, VK_TAB, VK_RETURN, VK_RETURN, int{'5'}, VK_RETURN, VK_RETURN}) {
            customer.Wait(when += 0.6);
            Tap(key);
        }
        EXPECT_TRUE(ground.answers.empty());
        customer.Wait(when + 1.1);
        Tap(VK_RETURN);
    };
    input::During({type}, [&ground] {
        input::Click(ground, {5, 5}, input::Button::Right);
        input::Settle();
    });
    // Yes also proves that the Tab was dropped. Had it moved on to "No", the last Enter would have
    // chosen that.
    EXPECT_EQ(ground.answers, std::vector{DialogResult::Yes});
}

TEST(Seen, AWindowThatHeHasOpenedOrClosedTakesNoClickForWhatLayThere)
{
    class Opener : public Ground
    {
        void OnRButtonDown(Keys, CPoint) override { tool.ShowWindow(true); }
        void OnKeyDown(Key) override { tool.ShowWindow(false); }

    public:
        Ground tool;
    };
    Opener ground;
    ground.tool.ShowWindow(false);
    const auto open = [&ground] { input::Click(ground, {5, 5}, input::Button::Right); };
    const auto close = [] { Tap('A'); };
    // The order matters: the second change hides the tool that the first has shown. In the first
    // round the clicks therefore go to the tool, which has just come, and in the second to the
    // ground, which it has just left.
    for (const std::function<void()>& change : {std::function<void()>(open), {close}}) {
        ground.SetForegroundWindow();
        ground.SetFocus();
        input::Settle();
        std::optional<input::Hurry> customer(std::in_place);
        change();
        input::Settle();
        Ground& there = ground.tool.IsWindowVisible() ? ground.tool : ground;
        there.TakeTold();
        // Both presses of the double click have to vanish, with their releases too. A release that
        // arrived alone would show up as an entry in the list.
        input::DoubleClick(there, {100, 100});
        EXPECT_EQ(there.TakeTold(), Told());
        customer.reset();
        input::Click(there, {100, 100});
        EXPECT_EQ(there.TakeTold(), kClicked);
    }
}

TEST(Seen, WhoPressesOnceMoreAsNothingHasHappenedMeansWhatHeSees)
{
    const Told doubleClicked{"press", "release", "double", "release"};
    Ground ground, tool;
    // Times are parts of the span that he needs since the tool has gone. With 0.6 and 1.2 the
    // first press is dropped and the second is a plain click. With 0.9 and 1.1 the second is too
    // close to the dropped one and goes with it. A further press at 1.3, close behind the one at
    // 1.2 that counted, arrives as "double"; so does 1.2 behind 1.1.
    for (const auto& [presses, told] : {std::pair(std::vector{0.6, 1.2}, kClicked),
                                        {{0.9, 1.1}, {}}, // two halves of one double click
                                        {{0.6, 1.2, 1.3}, doubleClicked},
                                        {{1.1, 1.2}, doubleClicked}}) {
        SCOPED_TRACE(presses.front());
        tool.ShowWindow(true);
        input::Settle();
        input::Hurry customer;
        tool.ShowWindow(false);
        input::Settle();
        ground.TakeTold();
        customer.AwaitSlowProgram();
        for (const double wait : presses) {
            customer.Wait(wait);
            input::Click(ground, {100, 100});
        }
        EXPECT_EQ(ground.TakeTold(), told);
    }
}

// A held arrow would order in the ladder behind the list that it has left.
TEST(Seen, AKeyThatIsHeldMeansOnlyTheWindowInWhichHeHasPressedIt)
{
    // The first key that arrives sends the foreground to the next window. The repeats of the held
    // key are then delivered there.
    class Leaving : public Ground
    {
        void OnKeyDown(Key) override { next.SetForegroundWindow(); }

    public:
        Ground next;
    };
    Leaving list;
    list.SetForegroundWindow();
    input::Settle();
    // Three downs and one release are one press that is held. The first down leaves the list, and
    // the other two must not be told to the next window. The press made anew below arrives there
    // once.
    for (const bool isDown : {true, true, true, false})
        input::HoldKey(VK_ESCAPE, isDown);
    input::Settle();
    EXPECT_EQ(GetActiveWindow(), &list.next);
    EXPECT_EQ(list.next.TakeTold(), Told());
    input::HoldKey(VK_ESCAPE, true);
    input::HoldKey(VK_ESCAPE, false);
    EXPECT_EQ(list.next.TakeTold(), Told{"key 27"});
}

TEST(Seen, KeysOfTheDesktopAndOfAnInputMethodMeanNothingButText)
{
    CEdit edit;
    Ground ground;
    edit.Create(ground, {.kind = ControlKind::Edit, .rect = {0, 0, 100, 20}});
    input::Settle();
    // Each of these is pressed once in the ground and once in the edit field. The ground may be
    // told of other keys, such as Control itself, so just the counts of Space (32) and Left (37)
    // are checked. Of the four presses in the field, one space is left as text.
    for (const std::function<void()>& press : {std::function<void()>([] { input::PressDesktopKey(VK_LEFT); }),
                                               {[] { input::PressDesktopKey(VK_SPACE); }},
                                               {[] { input::PressKey(VK_SPACE, {.control = true}); }},
                                               {[] { input::PressKey(VK_SPACE, {.shift = true}); }}}) {
        for (CWnd* const window : {static_cast<CWnd*>(&ground), static_cast<CWnd*>(&edit)}) {
            window->SetFocus();
            press();
        }
        const Told told = ground.TakeTold();
        EXPECT_EQ(std::ranges::count(told, "key 32") + std::ranges::count(told, "key 37"), 0);
    }
    EXPECT_EQ(edit.GetWindowText(), " ");
}

// Beside its button too: there he may aim at the price that the message has covered.
TEST(Seen, WhereAMessageHasLainNothingIsClickedBeforeItIsSeen)
{
    Ground ground;
    CPoint covered;
    std::optional<input::Hurry> customer;
    const auto close = [&] {
        customer.emplace();
        // A point just inside the upper left corner of the message and not on its button, taken
        // while the message still has a place. It tests the whole area that was covered, not
        // merely the spot he pressed.
        covered = ground.ScreenToClient(GetActiveWindow()->GetWindowRect().TopLeft() + CPoint(20, 10));
        input::Click(*GetButton(DialogResult::Ok), {5, 5});
    };
    input::During({close}, [&] { ShowMessage(&ground, "Refused"); });
    input::Settle();
    ground.TakeTold();
    input::Click(ground, covered);
    EXPECT_EQ(ground.TakeTold(), Told());
    input::Click(ground, {1, 1});
    EXPECT_EQ(ground.TakeTold(), kClicked) << "which was in sight all the time";
    customer.reset();
    input::Click(ground, covered);
    EXPECT_EQ(ground.TakeTold(), kClicked);
}

// The window manager brings one forward, or he works where a pinned one has to make way.
TEST(Seen, WhereAWindowComesToLieOverAnotherOneNothingIsClickedBeforeItIsSeen)
{
    // The ladder covers the frame from {300, 100} to {600, 300}, and the tool lies over parts of
    // both. The page begins at y = 350, below the ladder, so work there leaves a pinned ladder in
    // its place; the volume lies beneath the ladder, which has to make way for it.
    CWnd page, owner, tool;
    CEdit volume;
    Ground frame, ladder;
    frame.MoveWindow({0, 0, 600, 400});
    ladder.MoveWindow({300, 100, 900, 300});
    page.Create({.parent = &frame, .rect = {0, 350, 600, 400}, .style = WS_CHILD | WS_VISIBLE});
    owner.Create({}); // which nobody sees
    tool.Create({.parent = &owner, .rect = {350, 150, 700, 350}, .style = WS_POPUP});
    volume.Create(frame, {.kind = ControlKind::Edit, .rect = {400, 200, 460, 220}});
    const auto turnTo = [](CWnd& window) { window.ShowWindow(true), window.SetForegroundWindow(); };
    const auto fillIn = [&] { BringForward(volume, &volume), volume.SetFocus(); };
    // The first point, {500, 250}, lies in the frame, the ladder and the tool alike. {500, 320} is
    // below the ladder, which ends at 300, but still under the tool, which ends at 350. {10, 10}
    // belongs to the frame alone and {800, 110} to the ladder alone, so no other window has ever
    // covered them.
    const CPoint covered{500, 250}, besideLadder{500, 320}, onFrame{10, 10}, onLadder{800, 110};
    const struct {
        const char* what;
        bool isPinned;
        std::function<void()> before, now;
        Ground& there;
        CPoint covered, beside;
    } cases[] = {
        {"one from behind", false, [&] { turnTo(frame); }, [&] { turnTo(ladder); }, ladder, covered, onLadder},
        {"the one behind it", false, [&] { turnTo(ladder); }, [&] { turnTo(frame); }, frame, covered, onFrame},
        {"a pinned one makes way", true, [&] { turnTo(frame); }, fillIn, frame, covered, onFrame},
        {"a pinned one comes back", true, fillIn, [&] { page.SetFocus(); }, ladder, covered, onLadder},
        {"a pinned one below a tool", true, [&] { turnTo(tool); }, [&] { turnTo(frame); }, ladder, covered, onLadder},
        {"the one below that tool", true, [&] { turnTo(tool); }, [&] { turnTo(frame); }, frame, besideLadder, onFrame}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        Presses::Get() = {}; // he has pressed nothing for long
        // An earlier case may have left the tool open, where it would cover the points that are
        // clicked. It is hidden before each case, and the cases that need it show it themselves.
        tool.ShowWindow(false);
        SetTopmost(ladder, each.isPinned);
        each.before();
        input::Settle();
        std::optional<input::Hurry> customer(std::in_place);
        each.now();
        input::Settle();
        each.there.TakeTold();
        const auto click = [&each](CPoint onScreen) {
            input::Click(each.there, each.there.ScreenToClient(onScreen));
            return each.there.TakeTold();
        };
        // The hidden point takes nothing in the hurry, and the one beside it takes its click in
        // the same hurry. The window as a whole is therefore not blocked, only what he could not
        // see of it.
        EXPECT_EQ(click(each.covered), Told());
        EXPECT_EQ(click(each.beside), kClicked) << "which was in sight all the time";
        customer.reset();
        EXPECT_EQ(click(each.covered), kClicked);
    }
    owner.DestroyWindow();
}

// He has clicked on its title, which looked out beside the other window.
TEST(Seen, InAWindowThatComesForwardAKeyWaitsUntilAllIsSeenThatItMeans)
{
    class Ladder : public Ground
    {
        // Counts Enter on its way to a child that has the keyboard, and returns false so that the
        // key goes on as usual. Filtering takes place before this: an Enter that is held back is
        // not counted.
        bool PreTranslateMessage(const Msg& msg) override
        {
            const auto* const pressed = msg.Get(WM_KEYDOWN);
            if (pressed && std::get<Key>(*pressed).code == VK_RETURN) ++orders;
            return false;
        }

    public:
        int orders = 0;
    };
    CWnd rows, strip, form;
    CEdit volume;
    Ladder ladder;
    Ground over;
    // From x = 200 and y = 100 on, this covers most of the rows. It leaves free the strip, which
    // ends at x = 190 and y = 90, and the volume, which lies between x = 10 and 90. The form
    // around the volume reaches to x = 300, so a part of it is covered although the field is not.
    over.MoveWindow({200, 100, 600, 400});
    rows.Create({.parent = &ladder, .rect = {300, 50, 600, 400}, .style = WS_CHILD | WS_VISIBLE});
    strip.Create({.parent = &ladder, .rect = {0, 50, 190, 90}, .style = WS_CHILD | WS_VISIBLE});
    form.Create({.parent = &ladder, .rect = {0, 100, 300, 400}, .style = WS_CHILD | WS_VISIBLE});
    volume.Create(form, {.kind = ControlKind::Edit, .rect = {10, 10, 90, 30}});
    const struct {
        const char* what;
        CWnd& focus;
        int atOnce, behindFigure;
    } cases[] = {{"its rows lay beneath the other one", rows, 0, 0},
                 {"it was in sight all the time", strip, 1, 1},
                 {"the price beside the volume was not", volume, 0, 1}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        ladder.SetForegroundWindow();
        each.focus.SetFocus();
        input::Settle();
        over.SetForegroundWindow();
        input::Settle();
        std::optional<input::Hurry> customer(std::in_place);
        input::SwitchTo(ladder);
        input::Settle();
        // At y = 10, above the other window, which begins at y = 100. This is a place that he
        // could see and click before the ladder came forward.
        input::Click(ladder, {300, 10});
        const auto order = [&ladder] {
            Tap(VK_RETURN);
            return std::exchange(ladder.orders, 0);
        };
        EXPECT_EQ(order(), each.atOnce);
        // A figure typed into the volume shows that he works there, and the Enter behind it counts
        // even in the hurry: 0 becomes 1. In the rows the same figure changes nothing, as they
        // were hidden themselves.
        Tap('5');
        EXPECT_EQ(order(), each.behindFigure);
        customer.reset();
        EXPECT_EQ(order(), 1);
    }
}

TEST(Seen, BetweenTwoWindowsThatLayOverItOneInFrontIsClickedAtOnce)
{
    Ground ladder, left, right;
    left.MoveWindow({0, 0, 100, 400});
    right.MoveWindow({500, 0, 600, 400});
    input::Settle();
    const input::Hurry customer;
    ladder.SetForegroundWindow();
    input::Settle();
    input::Uncover(ladder, ladder.GetClientRect());
    // Covered until now were x = 0 to 100 and 500 to 600. Both clicks there are dropped, but the
    // one at x = 300 must arrive. That would fail if the two areas were merged into one rectangle
    // around them.
    for (const int covered : {50, 550})
        input::Click(ladder, {covered, 200});
    EXPECT_EQ(ladder.TakeTold(), Told());
    input::Click(ladder, {300, 200});
    EXPECT_EQ(ladder.TakeTold(), kClicked);
}

TEST(Seen, AWindowToWhichHisClickHasLedTakesEnterOnceHeHasSeenItOrTypedThere)
{
    class Field : public Ground, public ITakesDialogKeys
    {
        bool TakesDialogKey(const Key&) const override { return true; }
    };
    class Opener : public Ground
    {
        void OnRButtonDown(Keys, CPoint) override
        {
            tool->ShowWindow(true);
            BringForward(*tool);
        }

    public:
        Ground* tool = nullptr;
    };
    Opener ground;
    Ground view;
    Field field;
    // Either list begins with the figure '2', which arrives at once. The Enter behind it follows
    // just in the field that takes dialog keys itself, where he may type a code; elsewhere it is
    // still held back.
    const Told kCode{"key 50", "key 13"}, kUnseen{"key 50"};
    for (const auto& [tool, isOpen, told] : {std::tuple<Ground&, bool, Told>(view, false, kUnseen),
                                             {view, true, kUnseen},
                                             {field, false, kCode},
                                             {field, true, kCode}}) {
        ground.tool = &tool;
        // An open tool lies behind the ground, which takes the foreground next, and a closed one
        // is shown by the click. The result is expected to be the same, as in both cases he has
        // not seen it in front.
        tool.ShowWindow(isOpen);
        ground.SetForegroundWindow();
        input::Settle();
        std::optional<input::Hurry> customer(std::in_place);
        customer->AwaitSlowProgram();
        input::Click(ground, {5, 5}, input::Button::Right);
        input::Settle();
        // Of these four Down alone arrives, as it merely moves a mark. Enter, Space and Escape
        // could order or close something and have to wait.
        for (const int key : {VK_DOWN, VK_RETURN, VK_SPACE, VK_ESCAPE})
            Tap(key);
        EXPECT_EQ(tool.TakeTold(), Told{"key 40"});
        Tap('2');
        Tap(VK_RETURN);
        EXPECT_EQ(tool.TakeTold(), told);
        customer.reset();
        input::Click(ground, {5, 5}, input::Button::Right);
        input::Settle();
        Tap(VK_SPACE);
        EXPECT_EQ(tool.TakeTold(), Told{"key 32"});
    }
}

// Else Delete, with which he takes back a figure, cancels the order that is marked there.
TEST(Seen, BehindAClickBesideHisNumberNoKeyActsElsewhereBeforeHeTurnsThere)
{
    // Differs from a plain Ground in its second base alone. In a window that takes orders by keys
    // an arrow does not count as turning there, as Left shows below, whereas Down does so in the
    // list.
    class Page : public Ground, public IOrdersByKeys
    {
    };
    class Frame : public Ground
    {
        // Sends the foreground to another window, so that a click beside the number leads away
        // from it without his having aimed at that window.
        void OnLButtonDown(Keys, CPoint) override { page->SetForegroundWindow(); }

    public:
        CWnd* page = nullptr;
    };
    class Orders : public Ground
    {
        // Counts each key down and returns true, so that the key goes no further. The counter is
        // touched just for WM_KEYDOWN, because the right side of && is skipped for other messages.
        bool PreTranslateMessage(const Msg& msg) override { return msg.Get(WM_KEYDOWN) && ++keys > 0; }

    public:
        int keys = 0;
    };
    CWnd sheet, form, volumes;
    Rows rows;
    CEdit volume, price, code;
    CComboBox lists;
    CToolBar bar;
    Page ladder;
    Ground list;
    Orders orders;
    Frame frame;
    price.Create(orders, {.kind = ControlKind::Edit, .rect = {10, 10, 90, 30}});
    SetCursorPos({300, 200}); // on no caption
    // Builds sheet, form and volume anew, each inside the one before, since the last turn may have
    // hidden or destroyed the sheet or the form.
    const auto openForm = [&] {
        sheet.DestroyWindow();
        sheet.Create({.parent = &frame, .rect = {0, 0, 200, 50}, .style = WS_CHILD | WS_VISIBLE});
        form.Create({.parent = &sheet, .rect = {0, 0, 200, 50}, .style = WS_CHILD | WS_VISIBLE});
        volume.Create(form, {.kind = ControlKind::Edit, .rect = {10, 10, 90, 30}});
    };
    // Types a figure, clicks outside the form, which ends at {200, 50}, and lands in the given
    // page. Of the keys that follow just Shift is told there, and the held Delete is not heard
    // either. ASSERT leaves this lambda alone, not the test around it.
    const auto clickBeside = [&](Ground& page) {
        frame.page = &page;
        frame.SetForegroundWindow();
        volume.SetFocus();
        input::Settle();
        Tap('5');
        input::Click(frame, {300, 200});
        input::Settle();
        BeBusy();
        ASSERT_TRUE(page.HasFocus());
        for (const int key : {VK_DELETE, VK_BACK, VK_SHIFT, VK_SPACE, VK_RETURN, VK_DELETE})
            Tap(key);
        for (const bool isDown : {true, true, false})
            input::HoldKey(VK_DELETE, isDown);
        EXPECT_EQ(page.TakeTold(), Told{"key 16"});
    };
    // What the list is told by the turn itself and by the Delete after it. An arrow, a letter or a
    // click turns him there, and "key 46" follows. Hiding or destroying the whole sheet is no act
    // of his, so Delete stays unheard. Hiding just the form inside the sheet does release the
    // keys.
    const std::pair<std::function<void()>, Told> turns[] = {
        {[] { Tap(VK_DOWN); }, {"key 40", "key 46"}},
        {[] { Tap('Q'); }, {"key 81", "key 46"}},
        {[&] {
             input::Click(list, {50, 50});
             Tap(VK_CONTROL); // as for his input method
         },
         {"press", "release", "key 17", "key 46"}},
        {[&] { sheet.ShowWindow(false); }, {}},
        {[&] { form.ShowWindow(false); }, {"key 46"}}, // for another one in its place
        {[&] { sheet.DestroyWindow(); }, {}}};
    for (const auto& [turn, told] : turns) {
        openForm();
        clickBeside(list);
        turn();
        Tap(VK_DELETE);
        EXPECT_EQ(list.TakeTold(), told);
    }
    openForm();
    list.MoveWindow({50, 50, 650, 450});
    // The list begins at x = 50, so the first point lies one to the left of it, on its frame. With
    // the mouse there the switch is taken for a click on the caption, and '7' and Delete may still
    // be meant for the number. With the mouse elsewhere it came from the keyboard, and both keys
    // arrive. Control with '7' is told in either case.
    for (const CPoint mouse : {CPoint{49, 100}, {}}) { // on the caption, of which only the desktop knows, or elsewhere
        SetCursorPos(mouse);
        frame.SetForegroundWindow();
        volume.SetFocus();
        input::Settle();
        Tap('5');
        input::SwitchTo(list);
        input::Settle();
        Tap('7');
        Tap(VK_DELETE);
        EXPECT_EQ(list.TakeTold(), mouse == CPoint() ? Told({"key 55", "key 46"}) : Told());
        input::PressKey('7', {.control = true});
        EXPECT_EQ(list.TakeTold(), (Told{"key 17", "key 55"})) << "which is a command";
    }
    SetCursorPos({300, 200});
    lists.Create(list, {.kind = ControlKind::DropDownList, .rect = {50, 200, 200, 224}});
    for (const char* const each : {"one", "two"})
        lists.AddString(each);
    clickBeside(list);
    input::Click(lists, {100, 10});
    input::Settle();
    // At y = 35 the click lies below the box, which is 24 high, and so hits an entry of its open
    // list. Choosing there counts as turning to the list, although focus is set by the program
    // afterwards: the Enter arrives.
    input::ClickInMenu(lists.ClientToScreen({100, 35}));
    list.SetFocus(); // which shows what he has chosen
    Tap(VK_RETURN);
    EXPECT_EQ(list.TakeTold(), Told{"key 13"});
    clickBeside(list);
    // The focus that the program sets on the price would not do by itself. This call says that he
    // has turned there, and the Enter behind it is counted.
    TellOfTurn(price); // as a click on a price does
    BringForward(price, &orders);
    price.SetFocus();
    input::Settle();
    Tap(VK_RETURN);
    EXPECT_EQ(orders.keys, 1);
    clickBeside(ladder);
    Tap(VK_LEFT);
    EXPECT_EQ(ladder.TakeTold(), Told());

    bar.Create(frame, 1);
    bar.MoveWindow({0, 60, 200, 100});
    bar.ShowWindow(true);
    code.Create(bar, {.kind = ControlKind::Edit, .rect = {10, 10, 90, 30}});
    // The frame now names itself, so the click beside the field does not lead to another window.
    // In contrast to a form, a field in a tool bar does not keep Delete away from the page behind
    // it.
    frame.page = &frame;
    frame.SetForegroundWindow();
    code.SetFocus();
    input::Settle();
    Tap('5');
    input::Click(frame, {300, 200});
    frame.SetFocus();
    frame.TakeTold();
    Tap(VK_DELETE);
    EXPECT_EQ(frame.TakeTold(), Told{"key 46"}) << "what he types in a tool bar is for the page";

    rows.Create({.parent = &ladder, .rect = {0, 50, 300, 300}, .style = WS_CHILD | WS_VISIBLE});
    volumes.Create({.parent = &ladder, .rect = {0, 20, 300, 50}, .style = WS_CHILD | WS_VISIBLE});
    // The rows have the keyboard because the program gave it to them. A click at y = 5 in the
    // ladder hits the ladder itself, above the volumes, which begin at y = 20, and the rows stay
    // silent. A click in the volumes is work inside the window, and then Left is heard.
    for (CWnd* const clicked : {static_cast<CWnd*>(&ladder), &volumes}) {
        ladder.SetFocus();
        clickBeside(ladder);
        rows.SetFocus();
        input::Click(*clicked, {10, 5});
        Tap(VK_LEFT);
        EXPECT_EQ(rows.TakeTold().empty(), clicked != &volumes) << "he has only moved the window by its caption";
        ladder.TakeTold();
    }
}

// Else Delete, meant for his number or his order, takes a stock out of the list that has the keyboard then.
TEST(Seen, WhoLosesWhatHeWorksInIsNotHeardElsewhereBeforeHeTurnsThere)
{
    Rows rows;
    Asker frame;
    rows.Create({.parent = &frame, .rect = {0, 50, 600, 400}, .style = WS_CHILD | WS_VISIBLE});
    // A login in between, with figures and an Enter in a dialog of its own. All that is typed
    // there belongs to the dialog, so the rows must be as deaf or as open afterwards as they were
    // before. What they are told meanwhile is dropped.
    const auto logIn = [&frame, &rows] {
        const auto enterPassword = [] {
            GetActiveWindow()->GetDlgItem(Asker::kField)->SetFocus();
            for (const int key : {int{'5'}, VK_BACK, int{'7'}, VK_RETURN})
                Tap(key);
        };
        input::PressKey('S', {.alt = true}); // opens a menu
        input::During({enterPassword}, [&frame] { SendMessage(frame.GetSafeHwnd(), kAsk()); });
        rows.TakeTold();
    };
    // Three ways in which he himself turns to the rows: a click, an arrow and a figure. After any
    // one of them Delete has to be heard again.
    const std::function<void()> turns[] = {[&rows] {
                                               input::Click(rows, {50, 50});
                                           },
                                           [] { Tap(VK_DOWN); },
                                           [] { Tap('2'); }};
    // The loss is told before the form goes, while the field in it still exists and has the
    // keyboard. The way by the button leaves this call out: there his own click has ended the
    // form, nothing was taken from him, and Delete is expected to arrive.
    const auto hide = [](CWnd& form) { TellOfLoss(), form.ShowWindow(false); };
    const auto destroy = [](CWnd& form) { TellOfLoss(), form.DestroyWindow(); };
    const auto pressButton = [](CWnd& form) { input::Click(form, {5, 5}), form.DestroyWindow(); };
    const auto hideBehindClick = [&rows, hide](CWnd& form) { input::Click(rows, {5, 5}), hide(form); };
    const auto endDialog = [&frame, &rows](CWnd&) { input::Click(rows, {5, 5}), LoseDialog(frame); };
    enum class Work { Volume, Orders };
    const struct {
        const char* what;
        Work work;
        bool isWindow; // or it lies over the rows, which have its place then
        std::function<void(CWnd& form)> end;
        Told told;
    } cases[] = {{"with a part of the window", Work::Volume, false, hide, {}},
                 {"that for good", Work::Volume, false, destroy, {}},
                 {"with its own window", Work::Volume, true, hide, {}},
                 {"this for good", Work::Volume, true, destroy, {}},
                 {"he has closed it himself", Work::Volume, true, [](CWnd& form) { input::Close(form); }, {"key 46"}},
                 {"he has closed it by its button", Work::Volume, true, pressButton, {"key 46"}},
                 {"a list", Work::Orders, false, hide, {}},
                 {"a list in its own window", Work::Orders, true, destroy, {}},
                 {"a dialog over the rows", Work::Volume, false, endDialog, {}},
                 {"he has turned to the rows, which stay", Work::Volume, false, hideBehindClick, {"key 46"}}};
    // Each way of ending is tried with each way of turning, on fresh windows. Delete is pressed
    // three times: after the end, after the login, and after he has turned to the rows. The first
    // two must agree, and the third is always heard.
    for (const auto& [what, work, isWindow, end, told] : cases) {
        for (const auto& turn : turns) {
            SCOPED_TRACE(Format("%s, %d", what, static_cast<int>(&turn - turns)));
            CWnd form;
            CEdit volume;
            Rows orders;
            form.Create({.parent = &frame,
                         .rect = {100, 100, 300, 200},
                         .style = (isWindow ? WS_POPUP : WS_CHILD) | WS_VISIBLE});
            volume.Create(form, {.kind = ControlKind::Edit, .rect = {10, 10, 90, 30}});
            orders.Create({.parent = &form, .rect = {10, 40, 190, 90}, .style = WS_CHILD | WS_VISIBLE});
            // For a child this is the frame around it and for a window of its own the form itself.
            // Either way the click that follows lands in the window in front.
            form.GetTopLevel()->SetForegroundWindow();
            input::Settle();
            input::Click(work == Work::Volume ? static_cast<CWnd&>(volume) : orders, {5, 5});
            end(form);
            // The program gives the keyboard to the rows here, not he. That is why it does not
            // count as turning there.
            frame.SetForegroundWindow();
            rows.SetFocus();
            input::Settle();
            Tap(VK_DELETE);
            EXPECT_EQ(rows.TakeTold(), told);
            logIn();
            Tap(VK_DELETE);
            EXPECT_EQ(rows.TakeTold(), told);
            turn();
            rows.TakeTold();
            Tap(VK_DELETE);
            EXPECT_EQ(rows.TakeTold(), Told{"key 46"});
            form.DestroyWindow();
        }
    }
}

// Else Enter, meant for the price in the dialog, sends the order that he has begun in the form before.
TEST(Seen, WhoLosesADialogIsNotHeardInTheFormWhereHeTypedBefore)
{
    Rows form;
    CEdit volume;
    Asker frame;
    form.Create({.parent = &frame, .rect = {0, 0, 200, 50}, .style = WS_CHILD | WS_VISIBLE});
    volume.Create(form, {.kind = ControlKind::Edit, .rect = {10, 10, 90, 30}});
    frame.SetForegroundWindow();
    input::Settle();
    input::Click(volume, {5, 5});
    Tap('5');
    input::Click(frame, {300, 200}); // which opens the dialog
    // He has worked in the volume, then in a dialog that was taken from him. The figure he typed
    // in the form before the dialog must not make the form a place where his next Enter is
    // expected.
    LoseDialog(frame);
    form.SetFocus();
    input::Settle();
    Tap(VK_RETURN);
    EXPECT_EQ(form.TakeTold(), Told{});
    // The arrow shows that he has turned to the form. It is told itself, and so is the Enter
    // behind it, which makes two entries.
    Tap(VK_DOWN);
    Tap(VK_RETURN);
    EXPECT_EQ(form.TakeTold().size(), 2U) << "he has turned there";
}

// Else he has to click into it first: its figures might be for the form.
TEST(Seen, AWindowThatHeHasOpenedTakesHisFiguresAlsoWhereAQuestionCameFirst)
{
    class Frame : public Ground
    {
        // The message runs inside the press and is closed by his Enter, and only then is the
        // window shown. His click and the window that it opens are thus separated by a question
        // and a key.
        void OnLButtonDown(Keys, CPoint) override
        {
            ShowMessage(this, "Do you accept the risk?", MB_OK);
            opened->ShowWindow(true);
            BringForward(*opened);
        }

    public:
        CWnd* opened = nullptr;
    };
    CWnd form;
    CEdit volume;
    Frame frame;
    Ground ladder;
    ladder.ShowWindow(false);
    frame.opened = &ladder;
    form.Create({.parent = &frame, .rect = {0, 0, 200, 50}, .style = WS_CHILD | WS_VISIBLE});
    volume.Create(form, {.kind = ControlKind::Edit, .rect = {10, 10, 90, 30}});
    frame.SetForegroundWindow();
    input::Settle();
    input::Click(volume, {5, 5});
    Tap('5');
    // The click returns only when the message has been closed, so the step with Enter has to run
    // during it. Afterwards the ladder must have the keyboard, or the figure would tell nothing
    // about it.
    input::During({[] { Tap(VK_RETURN); }}, [&frame] { input::Click(frame, {300, 200}); });
    input::Settle();
    ASSERT_TRUE(ladder.HasFocus());
    Tap('2');
    EXPECT_EQ(ladder.TakeTold(), Told{"key 50"});
}

// Else Delete, meant for the order that he has marked in a pane that floats, takes a stock out of the frame's list.
TEST(Seen, BehindAClickOnABarOfAnotherWindowNoKeyActsThereBeforeHeTurnsThere)
{
    class Window : public Ground
    {
        bool PreTranslateMessage(const Msg& msg) override { return msg.Get(WM_KEYDOWN) && ++keys > 0; }

    public:
        explicit Window(const CRect& rect)
        {
            // In the window's own measure the bar takes y = 50 to 100, the part 100 to 250 and the
            // form 250 to 300. The rows begin 50 below the top of the part. A click at {20, 20} in
            // the window or in the part thus hits a free strip above their children, which stands
            // for a caption.
            MoveWindow(rect);
            bar.Create({.parent = this, .rect = {0, 50, 200, 100}, .style = WS_CHILD | WS_VISIBLE});
            part.Create({.parent = this, .rect = {0, 100, 200, 250}, .style = WS_CHILD | WS_VISIBLE});
            rows.Create({.parent = &part, .rect = {0, 50, 200, 150}, .style = WS_CHILD | WS_VISIBLE});
            form.Create({.parent = this, .rect = {0, 250, 200, 300}, .style = WS_CHILD | WS_VISIBLE});
            price.Create(form, {.kind = ControlKind::Edit, .rect = {0, 0, 200, 50}});
        }
        // The children are members and are gone before the destructor of Ground runs. The window
        // is destroyed here, while they still exist.
        ~Window() override { DestroyWindow(); }
        CWnd bar, part, form;
        Rows rows;
        CEdit price;
        int keys = 0;
    };
    Window frame({50, 50, 300, 400}), pane({350, 50, 600, 400});
    input::Settle();
    const auto click = [](const CWnd& window) { return [&window] { input::Click(window, {20, 20}); }; };
    // Switches as the desktop does and presses at once, in the same hurry. The hurry ends with
    // this call, so the keys tapped afterwards are held back for where he has clicked, not for
    // lack of time.
    const auto comeTo = [](Window& window, const std::function<void()>& press) {
        const input::Hurry customer;
        input::SwitchTo(window);
        input::Settle();
        press();
    };
    const auto none = [] {};
    const auto lookAndClick = [&frame, click] { input::SeeAtOnce(), BeBusy(), click(frame.bar)(); };
    // The frame begins at {50, 50}, so y = 49 lies just above it, and x = 100 is within its width.
    // The other point, {0, 0}, is on neither window.
    constexpr CPoint kCaption{100, 49}, kElsewhere{};
    const struct {
        const char* what;
        const CWnd& focus;
        CPoint mouse;
        std::function<void()> press;
        int acts;
    } cases[] = {{"its menu or a bar", frame.rows, kElsewhere, click(frame.bar), 0},
                 {"a bar, and Enter would send the order there", frame.price, kElsewhere, click(frame.bar), 0},
                 {"the caption that the desktop gives it", frame.rows, kCaption, none, 0},
                 {"that caption, for a price that he has typed", frame.price, kCaption, none, 1},
                 {"its own caption", frame.rows, kElsewhere, click(frame), 1},
                 {"the caption of the part around it", frame.rows, kElsewhere, click(frame.part), 1},
                 {"its rows", frame.rows, kElsewhere, click(frame.rows), 1},
                 {"no click, but keys of the desktop", frame.rows, kElsewhere, none, 1},
                 {"a bar, once such keys have led him there", frame.rows, kElsewhere, lookAndClick, 1}};
    // He works in the frame first and then in the rows of the pane, and comes back to the frame by
    // the way under test. Shift turns him nowhere, and the count is set to 0 behind it because it
    // was counted too. Enter must then act as the case says, and Down and Enter after it both
    // count, which makes 2.
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        SetCursorPos(kElsewhere);
        comeTo(frame, click(each.focus));
        comeTo(pane, click(pane.bar));
        click(pane.rows)();
        SetCursorPos(each.mouse);
        comeTo(frame, each.press);
        Tap(VK_SHIFT);
        frame.keys = 0;
        Tap(VK_RETURN);
        EXPECT_EQ(std::exchange(frame.keys, 0), each.acts);
        Tap(VK_DOWN);
        Tap(VK_RETURN);
        EXPECT_EQ(frame.keys, 2) << "he has turned there";
    }
}

TEST(Seen, WhoClosesAWindowHasNotYetSeenTheNextOneForWhichHisKeysAre)
{
    Ground next;
    // A window that is merely hidden and one that is destroyed have to leave the same gap. His
    // click on it is just over when the next window gets the keyboard, so an Enter in the hurry
    // may still be for the one that has gone.
    for (const bool isForGood : {false, true}) {
        SCOPED_TRACE(isForGood);
        Ground closed;
        input::Settle();
        std::optional<input::Hurry> customer(std::in_place);
        input::Click(closed, {5, 5});
        isForGood ? closed.DestroyWindow() : closed.ShowWindow(false);
        next.SetForegroundWindow();
        input::Settle();
        Tap(VK_RETURN);
        EXPECT_EQ(next.TakeTold(), Told());
        customer.reset();
        Tap(VK_RETURN);
        EXPECT_EQ(next.TakeTold(), Told{"key 13"});
    }
}

TEST(Seen, APageThatHeTurnsToInADialogTakesHisNextClickExceptWhereHeHasJustPressed)
{
    static constexpr ControlId<CButton> kTurn{20}, kTick{21}, kFinish{1};
    class Pages : public CDialog
    {
    public:
        explicit Pages(CWnd& owner) : CDialog(DialogId{0}, &owner)
        {
            // Shows the second page. The button that turned to it is hidden by the test and not
            // here, so for a moment both lie in the same place.
            On(kTurn, [this] {
                for (const ControlId<CButton> part : {kTick, kFinish})
                    GetDlgItem(part)->ShowWindow(true);
            });
        }

    private:
        bool OnInitDialog() override
        {
            for (const ControlId<CButton> part : {kTick, kFinish})
                GetDlgItem(part)->ShowWindow(false);
            return true;
        }
        const DialogTemplate* FindTemplate() const override
        {
            using enum ControlKind;
            // The last button and the one that turns the page have the same rectangle, so a second
            // click on "turn" would hit "finish" and end the dialog. The tick lies apart from
            // both.
            static constexpr ControlTemplate kControls[] = {
                {.kind = Button, .id = kFinish.value, .rect = {8, 8, 58, 22}},
                {.kind = CheckBox, .id = kTick.value, .rect = {8, 40, 108, 54}},
                {.kind = Button, .id = kTurn.value, .rect = {8, 8, 58, 22}}};
            static constexpr DialogTemplate kTemplate{.title = "Pages", .size = {116, 62}, .controls = kControls};
            return &kTemplate;
        }
    };
    Ground ground;
    Pages pages(ground);
    const auto turn = [&pages] {
        const input::Hurry customer;
        input::Click(*pages.GetDlgItem(kTurn), {5, 5});
        pages.GetDlgItem(kTurn)->ShowWindow(false);
        // The click at the place where he has just pressed must be dropped. The one on the tick
        // counts in the same hurry, as nothing of his was there before.
        input::Click(*pages.GetDlgItem(kFinish), {5, 5});
        input::Click(*pages.GetDlgItem(kTick), {5, 5});
        EXPECT_TRUE(pages.GetDlgItem(kTick)->GetCheck());
    };
    const auto end = [&pages] {
        // The dialog is still open, which proves that the hurried click on the last button has not
        // ended it. Pressed without hurry, the same button does so and gives Ok.
        ASSERT_TRUE(pages.GetSafeHwnd());
        input::Click(*pages.GetDlgItem(kFinish), {5, 5});
    };
    EXPECT_EQ(input::Run(pages, {turn, end}), DialogResult::Ok);
}

TEST(Seen, AFieldOrATabThatHasJustComeTakesAClickAtOnceExceptWhereHeHasJustPressed)
{
    CEdit code, price;
    CComboBox account;
    CTabCtrl tabs;
    Ground ground;
    const auto add = [&ground](CControl& part, ControlKind kind, int top) {
        part.Create(ground, {.kind = kind, .rect = {10, top, 100, top + 24}});
    };
    add(code, ControlKind::Edit, 10);
    add(price, ControlKind::Edit, 50);
    add(account, ControlKind::ComboBox, 90);
    add(tabs, ControlKind::TabControl, 130);
    for (const char* const each : {"Buy", "Sell"})
        tabs.InsertItem(each);
    const input::Hurry customer;
    const auto come = [](CWnd& part) {
        part.ShowWindow(false);
        part.ShowWindow(true);
    };
    // The keyboard is in the code field first. Were the click on the new field dropped, "35" would
    // go into the code, so the two checks cover both ends of the mistake.
    for (CControl* const field : {static_cast<CControl*>(&price), static_cast<CControl*>(&account)}) {
        code.SetFocus();
        come(*field);
        input::Click(*field, {5, 5});
        input::Type("35");
        EXPECT_EQ(field->GetWindowText(), "35");
        EXPECT_EQ(code.GetWindowText(), "");
    }
    for (const bool isAgain : {false, true}) {
        tabs.SetCurSel(1);
        tabs.ShowWindow(false);
        // The tabs begin at {10, 130}, so {15, 135} is the very point that is clicked in them at
        // {5, 5}. With a press there just before they came, the click is dropped and tab 1 stays
        // chosen; without it, tab 0 is chosen.
        if (isAgain) input::Click(ground, {15, 135});
        tabs.ShowWindow(true);
        input::Click(tabs, {5, 5});
        EXPECT_EQ(tabs.GetCurSel(), isAgain ? 1 : 0);
        // Moves his last press away from the tabs, so that the next round starts without one at
        // their place.
        input::Click(ground, {300, 300});
    }
}

TEST(Seen, OneQuestionOfHisOwnAfterTheOtherIsAnsweredAtOnce)
{
    Ground ground;
    const input::Hurry customer;
    // The release lies 20 above the button, so this press does not answer. It has shown where he
    // aims, though, and the full click behind it must still count at once.
    const auto agree = [] {
        const CWnd& button = *GetButton(DialogResult::Yes);
        input::Press(button, {5, 5});
        input::Release(button, {5, -20}); // and yet he wants it
        input::Click(button, {5, 5});
    };
    // Ends a question that stayed open, since the click that called it up would not return
    // otherwise. The count of answers then shows the failure.
    const auto giveUp = [] {
        if (!GetOpenDialogs().empty()) GetActiveWindow()->DestroyWindow();
    };
    for (int question = 0; question < 2; ++question)
        input::During({agree, giveUp}, [&ground] { input::Click(ground, {5, 5}, input::Button::Middle); });
    EXPECT_EQ(ground.answers, (std::vector{DialogResult::Yes, DialogResult::Yes}));
}

TEST(Seen, WhereANoticeMakesWayForAQuestionOfHisOwnThatIsAnsweredAtOnce)
{
    Ground ground;
    CPopup& notice = CPopup::Show(std::make_unique<CPopup>(CSize{300, 200}), ground, {.animation = 0});
    const CRect place = notice.GetWindowRect();
    // The ground is laid so that the notice covers its lower right corner: it reaches 20 further
    // to the left and above, and ends where the notice ends. The question thus opens where the
    // notice was.
    ground.MoveWindow({place.left - 20, place.top - 20, place.right, place.bottom});
    input::Settle();
    const input::Hurry customer;
    const auto agree = [&] {
        const CWnd& button = *GetButton(DialogResult::Yes);
        // Two conditions without which the test would prove nothing: the button lies where the
        // notice was, and the notice has moved away from there. The click then has to count
        // although that place has just been uncovered, because the question is his own.
        ASSERT_TRUE(place.Contains(button.ClientToScreen({5, 5})));
        ASSERT_NE(notice.GetWindowRect(), place);
        input::Click(button, {5, 5});
    };
    const auto giveUp = [] {
        if (!GetOpenDialogs().empty()) GetActiveWindow()->DestroyWindow();
    };
    input::During({agree, giveUp}, [&ground] { input::Click(ground, {5, 5}, input::Button::Middle); });
    EXPECT_EQ(ground.answers, std::vector{DialogResult::Yes});
}

TEST(Seen, WhoAimsAtANoticeOverHisQuestionDoesNotAnswerThatWhenTheNoticeGoes)
{
    Ground ground;
    std::optional<input::Hurry> customer;
    const auto agree = [] { input::Click(*GetButton(DialogResult::Yes), {5, 5}); };
    const auto aimAtNotice = [&] {
        // The corner given to a notice is its lower right one. From {20, 15} of the button it
        // reaches to the left and up, and so covers the point {5, 5} that is clicked afterwards.
        const CPoint corner = GetButton(DialogResult::Yes)->ClientToScreen({20, 15});
        CPopup& notice =
            CPopup::Show(std::make_unique<CPopup>(CSize{100, 60}), ground, {.animation = 0, .corner = corner});
        input::Settle();
        customer.emplace();
        notice.Close();
        // Closing takes a while, so messages are handled until no notice is shown. The reference
        // must not be used once this loop is done.
        while (!CPopup::GetShown().empty())
            input::Settle();
        agree();
    };
    const auto look = [&] {
        EXPECT_TRUE(ground.answers.empty());
        customer.reset();
    };
    input::During({aimAtNotice, look, agree}, [&ground] { input::Click(ground, {5, 5}, input::Button::Middle); });
    EXPECT_EQ(ground.answers, std::vector{DialogResult::Yes});
}

// As a price that it covers, of which he types the volume and Enter next.
TEST(Seen, WhoClicksOnAQuestionThatHasJustComeHasNotReadItYet)
{
    Ground ground;
    const auto clickAndType = [] {
        // Far longer than the test runs, so within it he cannot have read the question. The next
        // step takes this back by SeeAtOnce.
        Presses::reading = 3'600'000;
        // On the question itself and beside its buttons, as if he aimed at what it covers. Such a
        // click must not be taken as a sign that he has seen the question, or the Enter behind it
        // would answer.
        input::Click(*GetActiveWindow(), {5, 5});
        Tap(VK_RETURN);
    };
    const auto read = [&ground] {
        EXPECT_TRUE(ground.answers.empty());
        input::SeeAtOnce();
    };
    input::During({clickAndType, read, [] { Tap(VK_RETURN); }}, [&ground] {
        PostMessage(ground.GetSafeHwnd(), kAsk());
        input::Settle();
    });
    EXPECT_EQ(ground.answers, std::vector{DialogResult::Yes});
}

// He works on at what the question covers: aims at a price, types the volume, or goes a price up, and sends that.
TEST(Seen, WhatHePressesInAQuestionBeforeHisEnterDoesNotAnswerItUnlessItIsAField)
{
    static int minute;
    const input::Hurry customer; // who needs an hour for everything
    Presses::measureDelay = [](std::uint64_t) { return -60'000 * minute; };
    enum class Comes { ByItself, ByHisPress };
    // In a list, a tick or a text that is read only, a figure means nothing, so he is still at
    // work on what lies beneath and the Enter behind it is dropped. In the field and in the page
    // the figure belongs to the question, and Enter answers. A question that his own press has
    // called up makes no exception for the list.
    const struct {
        Comes comes;
        int control;
        int key;
        bool isMeant;
    } cases[] = {{Comes::ByItself, Asker::kOrders, '3', false},
                 {Comes::ByItself, Asker::kOrders, VK_NUMPAD0 + 3, false},
                 {Comes::ByItself, Asker::kOrders, VK_BACK, false},
                 {Comes::ByItself, Asker::kOrders, VK_UP, false},
                 {Comes::ByItself, Asker::kLetters, '3', false},
                 {Comes::ByItself, Asker::kNotes, '3', false},
                 {Comes::ByItself, Asker::kTick, '3', false},
                 {Comes::ByItself, Asker::kField, '3', true},
                 {Comes::ByItself, Asker::kPage, '3', true},
                 {Comes::ByHisPress, Asker::kOrders, '3', false}};
    for (const auto& each : cases) {
        Presses::Get() = {};
        // He clicks at minute 70, when the question has been open for longer than his hour. The
        // key follows at 71 and Enter at 75, just 4 minutes behind it. Where that is dropped, the
        // Enter at 140 lies 65 minutes behind the last press and answers.
        minute = 70;
        Asker ground;
        const auto pressAt = [](int when, int key) { minute = when, Tap(key); };
        const auto workOn = [&] {
            const CWnd& control = *GetActiveWindow()->GetDlgItem(each.control);
            input::Click(control, control.GetClientRect().CenterPoint());
            pressAt(71, each.key);
            pressAt(75, VK_RETURN);
        };
        const auto pause = [&] {
            EXPECT_EQ(!ground.answers.empty(), each.isMeant) << each.control << " " << each.key;
            if (ground.answers.empty()) pressAt(140, VK_RETURN);
        };
        input::During({workOn, pause}, [&] {
            if (each.comes == Comes::ByItself) PostMessage(ground.GetSafeHwnd(), kAsk());
            else input::Click(ground, {5, 5}, input::Button::Middle);
            input::Settle();
        });
        EXPECT_EQ(ground.answers, std::vector{DialogResult::Ok});
    }
    Presses::measureDelay = &Presses::MeasureDelay;
    Presses::Get() = {};
}

// The desktop tells of no press on a window's ×, and a command may leave the end of its window for later.
TEST(Seen, TheQuestionWhetherToCloseAWindowIsAnsweredAtOnce)
{
    // The question comes from OnClose both ways, once by the window's frame and once by a message
    // that the middle click has posted.
    Ground ground;
    const auto closeByFrame = [&ground] { input::Close(ground); };
    const auto closeByCommand = [&ground] { input::Click(ground, {5, 5}, input::Button::Middle); };
    const auto answer = [] {
        const input::Hurry customer;
        Tap(VK_RETURN);
    };
    const auto look = [&ground] {
        EXPECT_EQ(ground.answers, std::vector{DialogResult::Yes});
        if (ground.answers.empty()) Tap(VK_RETURN);
    };
    for (const std::function<void()>& close : {std::function<void()>(closeByFrame), {closeByCommand}}) {
        // The figure comes before the question here, so he is not typing on over it: his last act
        // was to close the window. The Enter in the hurry has to count, unlike in the test where a
        // figure follows the question.
        input::During({answer, look}, [&close] {
            const input::Hurry customer;
            Tap('2');
            close();
            input::Settle();
        });
        ground.answers.clear();
    }
}

TEST(Seen, TheFirstLettersBehindTheClickThatOpensADialogAreForItsFieldToo)
{
    Asker owner;
    CString typed;
    // Two letters are sent to the owner, as if typed before the dialog had the keyboard, and two
    // to the dialog. "2317" shows that the early ones are neither lost nor put behind the later
    // ones. The text is read before the dialog ends, as its field is gone afterwards.
    const auto type = [&] {
        CWnd& field = *GetActiveWindow()->GetDlgItem(Asker::kField);
        field.SetFocus();
        input::TypeAhead(owner, "23");
        input::Type("17");
        typed = field.GetWindowText();
        GetOpenDialogs().back()->EndDialog(DialogResult::Cancel);
    };
    input::During({type}, [&owner] { input::Click(owner, {5, 5}, input::Button::Right); });
    EXPECT_EQ(typed, "2317");
}

// As one for a login: its first letter may still be a figure of his number, but none that he types once he has looked.
TEST(Seen, ADialogThatComesByItselfEndsHisNumberUnlessHePausesBeforeHeTypesThere)
{
    for (const double pause : {0.2, 1.2}) {
        CEntryEdit number;
        Asker frame;
        number.Create(frame, {.kind = ControlKind::Figures, .rect = {0, 0, 100, 24}});
        input::Settle();
        number.SetFocus();
        input::Hurry customer;
        input::Type("1");
        ASSERT_EQ(number.GetWindowText(), "1");
        // Two figures follow close on each other in the dialog, after 0.2 or after 1.2 of the time
        // that he needs. The field receives both in either case. What differs is the number behind
        // it: after the short pause the first figure may have been part of it, so it is emptied;
        // after the long one it keeps its "1".
        const auto typeOn = [&] {
            GetActiveWindow()->GetDlgItem(Asker::kField)->SetFocus();
            for (const double later : {0.0, 0.1}) {
                customer.Wait(pause + later);
                input::Type("2");
            }
            EXPECT_EQ(GetActiveWindow()->GetDlgItem(Asker::kField)->GetWindowText(), "22");
            GetOpenDialogs().back()->EndDialog(DialogResult::Cancel);
        };
        input::During({typeOn}, [&frame] { SendMessage(frame.GetSafeHwnd(), kAsk()); });
        EXPECT_EQ(number.GetWindowText(), pause < 1 ? "" : "1");
    }
}

TEST(Seen, WhatHePicksByLettersInAListIsConfirmedAtOnce)
{
    Asker owner;
    // The letter picks an entry in the list that has the keyboard first, and so he has shown that
    // he sees this dialog. The Enter right behind it counts at once. The last step is there to end
    // the dialog if it did not.
    const auto pick = [] {
        const input::Hurry customer;
        Tap('S');
        Tap(VK_RETURN);
    };
    const auto look = [&owner] { EXPECT_EQ(owner.answers, std::vector{DialogResult::Ok}); };
    input::During({pick, look, [] { Tap(VK_RETURN); }}, [&owner] {
        input::Click(owner, {5, 5}, input::Button::Right);
    });
}

TEST(Seen, ANoticeIsPressedOnlyOnceItIsSeenAndItsPlaceOnlyOnceItsEndIs)
{
    constexpr int kLink = 7;
    class Owner : public Ground
    {
    public:
        Owner() { On(WM_POPUPNOTIFY, &Owner::OnPopup); }
        // Also told when a notice ends, then with 0 as the item. That is why the list at the end
        // holds the link and a 0.
        void OnPopup(CPopup&, int item) { told.push_back(item); }
        std::vector<int> told;
    };
    Owner owner;
    auto made = std::make_unique<CPopup>(CSize{200, 60});
    made->Add({.rect = {0, 0, 200, 60}, .text = "Filled", .id = kLink});
    // With its lower right corner at {400, 300} and a size of 200 by 60, the notice covers x = 200
    // to 400 and y = 240 to 300 of the owner. The point at {150, 30} in it is {350, 270} there;
    // {350, 10} was never covered.
    const CPoint corner = owner.ClientToScreen({400, 300}), within{50, 30};
    CPopup& notice = CPopup::Show(std::move(made), owner, {.animation = 0, .corner = corner});
    input::Settle();
    const CPoint below = owner.ScreenToClient(notice.ClientToScreen({150, 30}));
    std::optional<input::Hurry> customer(std::in_place);
    input::Click(notice, within);
    EXPECT_TRUE(owner.told.empty());
    customer.reset();
    input::Click(notice, within);
    EXPECT_EQ(owner.told, std::vector{kLink});

    customer.emplace();
    notice.Close();
    while (!CPopup::GetShown().empty())
        input::Settle();
    input::Click(owner, below);
    EXPECT_EQ(owner.TakeTold(), Told());
    input::Click(owner, {below.x, 10});
    EXPECT_EQ(owner.TakeTold(), kClicked) << "where it did not lie";
    customer.reset();
    input::Click(owner, below);
    EXPECT_EQ(owner.TakeTold(), kClicked);
    EXPECT_EQ(owner.told, (std::vector{kLink, 0}));
}

TEST(Seen, ANoticeThatMakesWayLeavesAPlaceThatIsPressedOnlyOnceThatIsSeen)
{
    Ground owner, ladder;
    CPopup::KeepClearOf(ladder);
    ladder.ShowWindow(false);
    owner.SetForegroundWindow();
    CPopup& notice = CPopup::Show(std::make_unique<CPopup>(CSize{100, 60}), owner, {.animation = 0});
    input::Settle();
    const CRect place = notice.GetWindowRect();
    // The ladder's lower right corner is laid on that of the notice. It is shown only later, and
    // the notice then has to make way for it, so what he aims at changes by itself.
    ladder.MoveWindow({place.right - 300, place.bottom - 200, place.right, place.bottom});
    std::optional<input::Hurry> customer(std::in_place);
    ladder.ShowWindow(true);
    ladder.SetForegroundWindow();
    input::Settle();
    ASSERT_NE(notice.GetWindowRect(), place);
    const CPoint below = ladder.ScreenToClient(place.CenterPoint());
    input::Click(ladder, below);
    EXPECT_EQ(ladder.TakeTold(), Told());
    customer.reset();
    input::Click(ladder, below);
    EXPECT_EQ(ladder.TakeTold(), kClicked);
    owner.DestroyWindow();
}

// The mouse rests, and another price lies beneath it.
TEST(Seen, AWindowThatAKeyOfTheDesktopHasMovedIsPressedOnlyOnceThatIsSeen)
{
    Ground ladder;
    ladder.SetForegroundWindow();
    input::Settle();
    std::optional<input::Hurry> customer(std::in_place);
    input::Click(ladder, {200, 200});
    EXPECT_EQ(ladder.TakeTold(), kClicked);
    input::Shift(ladder, {0, 52});
    input::Settle();
    // The window has moved down by 52, so the mouse that rests at y = 200 now points to y = 148 in
    // it. The same point of the screen thus means another price.
    input::Click(ladder, {200, 148});
    EXPECT_EQ(ladder.TakeTold(), Told());
    customer.reset();
    input::Click(ladder, {200, 148});
    EXPECT_EQ(ladder.TakeTold(), kClicked);
}

// The display wants the window beneath drawn only after a while, and the program is busy until later still.
TEST(Seen, WhatHasComeToLightIsPressedOnlyOnceItIsDrawn)
{
    static std::int64_t pressed;
    Ground ground;
    CPoint at;
    const auto endNotice = [&] {
        const CPoint corner = ground.ClientToScreen({400, 300});
        CPopup& notice =
            CPopup::Show(std::make_unique<CPopup>(CSize{200, 60}), ground, {.animation = 0, .corner = corner});
        input::Settle();
        at = notice.GetWindowRect().CenterPoint();
        notice.Close();
        while (!CPopup::GetShown().empty())
            input::Settle();
    };
    const auto endMessage = [&] {
        const auto press = [&] {
            CWnd& button = *GetButton(DialogResult::Ok);
            at = button.ClientToScreen({5, 5});
            input::Click(button, {5, 5});
        };
        input::During({press}, [&] { ShowMessage(&ground, "Refused"); });
    };
    for (const std::function<void()>& uncover : {std::function<void()>(endNotice), {endMessage}}) {
        uncover();
        const CPoint below = ground.ScreenToClient(at);
        // The order of these steps is the test: the place is uncovered, he presses, the program is
        // busy, and only then is the ground drawn. The clock below dates the press to that moment,
        // before the drawing, so it is dropped although it is handled after it. The next click is
        // made after the drawing and counts.
        BeBusy();
        pressed = GetTickCount();
        BeBusy(200); // longer than the machine may take to hand on his press
        input::Settle();
        input::Uncover(ground, ground.GetClientRect());
        ground.TakeTold();
        Presses::measureDelay = [](std::uint64_t) { return static_cast<int>(GetTickCount() - pressed); };
        input::Click(ground, below);
        Presses::measureDelay = &Presses::MeasureDelay;
        EXPECT_EQ(ground.TakeTold(), Told());
        BeBusy();
        input::Click(ground, below);
        EXPECT_EQ(ground.TakeTold(), kClicked);
    }
}

TEST(Seen, WhereAMessageHasLainBeforeANoticeTakesNoPressBesideItAway)
{
    static std::int64_t pressed;
    Ground ground;
    CRect place;
    const auto close = [&place] {
        place = GetActiveWindow()->GetWindowRect();
        input::Click(*GetButton(DialogResult::Ok), {5, 5});
    };
    input::During({close}, [&] { ShowMessage(&ground, "Refused"); });
    input::Settle();
    ground.TakeTold();
    // He presses after the message has gone and before the notice comes, and the two busy spans
    // keep these three times apart. The notice is 20 by 20 and lies in the lower right corner of
    // that place, while he presses at its upper left one. The notice must not make the whole place
    // new again.
    BeBusy();
    pressed = GetTickCount();
    BeBusy();
    const CPoint corner{place.right, place.bottom};
    CPopup::Show(std::make_unique<CPopup>(CSize{20, 20}), ground, {.animation = 0, .corner = corner});
    input::Settle();
    Presses::measureDelay = [](std::uint64_t) { return static_cast<int>(GetTickCount() - pressed); };
    input::Click(ground, ground.ScreenToClient({place.left + 5, place.top + 5}));
    Presses::measureDelay = &Presses::MeasureDelay;
    EXPECT_EQ(ground.TakeTold(), kClicked);
}

TEST(Seen, ADoublePressTakesOneRowOutOfAListThatMarksTheNextOneButMovesARowTwice)
{
    static constexpr ControlId<CListBox> kRows{20};
    static constexpr ControlId<CTreeCtrl> kPages{21};
    static constexpr ControlId<CButton> kDelete{22}, kDeletePage{23}, kDown{24};
    class Editor : public CDialog
    {
    public:
        explicit Editor(CWnd& owner) : CDialog(DialogId{0}, &owner)
        {
            // Deletes the marked row and marks the one that takes its place, so a second press
            // would delete another row. Moving down marks the row that was moved, and a second
            // press goes on with the same one. That difference decides whether a double press
            // counts once or twice.
            On(kDelete, [this] {
                names_.erase(names_.begin() + rows_.GetCurSel());
                Fill(rows_.GetCurSel());
            });
            On(kDown, [this] {
                const int row = rows_.GetCurSel();
                std::swap(names_[row], names_[row + 1]);
                Fill(row + 1);
            });
            On(kDeletePage, [this] {
                pages_.DeleteItem(pages_.GetSelectedItem());
                pages_.SelectItem(pages_.GetChildItems(folder_).front());
            });
        }
        CString GetRows() const { return Join(names_, ""); }
        std::ptrdiff_t CountPages() const { return std::ssize(pages_.GetChildItems(folder_)); }

    private:
        void Fill(int marked)
        {
            rows_.ResetContent();
            for (const CString& name : names_)
                rows_.AddString(name);
            rows_.SetCurSel(marked);
        }
        bool OnInitDialog() override
        {
            Fill(0);
            folder_ = pages_.InsertItem("Folder");
            for (const char* const name : {"1", "2", "3", "4"})
                pages_.InsertItem(name, 0, folder_);
            pages_.SelectItem(pages_.GetChildItems(folder_).front());
            return true;
        }
        const DialogTemplate* FindTemplate() const override
        {
            using enum ControlKind;
            static constexpr ControlTemplate kControls[] = {
                {.kind = ListBox, .id = kRows.value, .rect = {8, 8, 58, 58}},
                {.kind = TreeView, .id = kPages.value, .rect = {60, 8, 110, 58}},
                {.kind = Button, .id = kDelete.value, .rect = {8, 60, 38, 74}},
                {.kind = Button, .id = kDeletePage.value, .rect = {40, 60, 70, 74}},
                {.kind = Button, .id = kDown.value, .rect = {72, 60, 102, 74}}};
            static constexpr DialogTemplate kTemplate{.title = "Rows", .size = {116, 82}, .controls = kControls};
            return &kTemplate;
        }
        std::vector<CString> names_ = Split("a,b,c,d,e,f", ",");
        HTREEITEM folder_;
        CListBox rows_{this, kRows};
        CTreeCtrl pages_{this, kPages};
    };
    Ground ground;
    for (const bool byKey : {false, true}) {
        Editor editor(ground);
        // Presses twice in quick succession, by a double click or by Space on the button that has
        // the keyboard. Both ways have to give the same rows.
        const auto press = [&](ControlId<CButton> id) {
            CButton& button = *editor.GetDlgItem(id);
            if (!byKey) return input::DoubleClick(button, {5, 5});
            button.SetFocus();
            for (int i = 0; i < 2; ++i)
                Tap(VK_SPACE);
        };
        const auto hurry = [&] {
            const input::Hurry customer;
            // From "abcdef" just the "a" goes, and "b" is marked. Moving it down twice gives
            // "cbdef" and then "cdbef", with "b" still marked. Of the four pages one is deleted,
            // though the next is selected at once, which leaves 3.
            press(kDelete);
            EXPECT_EQ(editor.GetRows(), "bcdef") << byKey;
            press(kDown);
            EXPECT_EQ(editor.GetRows(), "cdbef") << byKey;
            press(kDeletePage);
            EXPECT_EQ(editor.CountPages(), 3) << byKey;
        };
        const auto takeTime = [&] {
            // Without hurry each click counts. The first deletes "b" and leaves "cdef" with "e"
            // marked; the second deletes that, and "cdf" is left.
            for (int i = 0; i < 2; ++i)
                input::Click(*editor.GetDlgItem(kDelete), {5, 5});
            EXPECT_EQ(editor.GetRows(), "cdf") << byKey;
            editor.EndDialog(DialogResult::Ok);
        };
        input::Run(editor, {hurry, takeTime});
    }
}

TEST(Seen, PressesThatAreTooEarlyKeepNoLaterOneAway)
{
    static std::int64_t pressed;
    Ground ground;
    CPoint at;
    const auto click = [&] {
        CWnd& button = *GetButton(DialogResult::Ok);
        at = button.ClientToScreen({5, 5});
        input::Click(button, {5, 5});
    };
    const auto enter = [] { Tap(VK_RETURN); };
    for (const bool isMouse : {true, false}) {
        input::During({isMouse ? std::function<void()>(click) : enter}, [&] { ShowMessage(&ground, "Refused"); });
        input::Settle();
        ground.TakeTold();
        // Keeps three times apart: the end of the message, the moment stored as his press, and the
        // presses in the hurry after it.
        BeBusy();
        pressed = GetTickCount();
        BeBusy();
        {
            const input::Hurry customer;
            isMouse ? input::DoubleClick(ground, ground.ScreenToClient(at)) : enter();
        }
        EXPECT_EQ(ground.TakeTold(), Told());
        Presses::measureDelay = [](std::uint64_t) { return static_cast<int>(GetTickCount() - pressed); };
        // This press is dated before the ones that were dropped and after the message had gone. It
        // has to count: a press that came to nothing must not start the waiting anew.
        isMouse ? input::Click(ground, ground.ScreenToClient(at)) : enter();
        Presses::measureDelay = &Presses::MeasureDelay;
        EXPECT_EQ(ground.TakeTold(), isMouse ? kClicked : Told{"key 13"});
    }
}

TEST(Seen, WhatOneHandHasEndedTheOtherOneDoesNotPress)
{
    Ground ground;
    CPoint at;
    std::optional<input::Hurry> customer;
    // Closes a message with one hand and starts the hurry right after. The place of the button is
    // noted in either case, so that the other hand can be tried there.
    const auto end = [&](bool isMouse) {
        const auto answer = [&at, &customer, isMouse] {
            CWnd& button = *GetButton(DialogResult::Ok);
            at = button.ClientToScreen({5, 5});
            isMouse ? input::Click(button, {5, 5}) : Tap(VK_RETURN);
            customer.emplace();
        };
        input::During({answer}, [&ground] { ShowMessage(&ground, "Refused"); });
        input::Settle();
        ground.TakeTold();
    };
    end(false);
    const CPoint below = ground.ScreenToClient(at);
    input::Click(ground, below);
    EXPECT_EQ(ground.TakeTold(), Told());
    input::Click(ground, {5, 5});
    EXPECT_EQ(ground.TakeTold(), kClicked) << "where it did not lie";
    customer.reset();
    input::Click(ground, below);
    EXPECT_EQ(ground.TakeTold(), kClicked);

    end(true);
    // Space might be for the button of the message that his click has closed, and is dropped. The
    // letter cannot mean a button and arrives.
    Tap(VK_SPACE);
    Tap('A');
    EXPECT_EQ(ground.TakeTold(), Told{"key 65"});
    customer.reset();
    Tap(VK_SPACE);
    EXPECT_EQ(ground.TakeTold(), Told{"key 32"});
}

// All that can come, go or move by itself, against all that he may press just then.
class Surprises : public testing::Test
{
protected:
    class Sheet : public CWnd
    {
    public:
        // Writes all that it does into a list that belongs to the fixture, so presses on several
        // sheets, buttons and orders show up in one place. Given a window around it, it becomes a
        // child of that. It takes the foreground and the keyboard when made, like Ground.
        Sheet(Told& done, const CRect& place, CWnd* around = nullptr) : done_(done)
        {
            On(kEnd, &Sheet::EndQuestions);
            On(kAsk, &Sheet::Ask);
            On(WM_POPUPNOTIFY, &Sheet::OnPopup);
            On(kOrders, RN_CLICK, &Sheet::OnOrder);
            On(kOrders, RN_DBLCLK, &Sheet::OnOrder);
            On(kCancel, [this] { done_.push_back("cancel"); });
            On(kBuy, [this] { done_.push_back("buy"); });
            const unsigned kind = around ? WS_CHILD : 0;
            Create({.parent = around, .rect = place, .style = WS_VISIBLE | kind, .doubleClicks = true});
            SetForegroundWindow();
            SetFocus();
        }
        ~Sheet() override { DestroyWindow(); }

    private:
        void OnLButtonDown(Keys, CPoint) override { done_.push_back("press"); }
        void OnLButtonDblClk(Keys, CPoint) override { done_.push_back("press"); }
        void OnKeyDown(Key key) override { done_.push_back(Format("key %d", key.code)); }
        void OnPopup(CPopup&, int item)
        {
            // An item of 0 tells that the notice has ended. That is no press of his and must not
            // be counted as one.
            if (item != 0) done_.push_back("notice");
        }
        void OnOrder(const ReportCell&) { done_.push_back("order"); }
        void Ask() { ShowMessage(this, "Sure?", MB_YESNO); }
        void EndQuestions() { EndAllQuestions(); }
        Told& done_;
    };
    static constexpr ControlId<CXTPReportControl> kOrders{7};
    static constexpr ControlId<CButton> kCancel{20}, kBuy{21};

    static void EndAllQuestions()
    {
        for (CDialog* const dialog : GetOpenDialogs())
            dialog->EndDialog(DialogResult::Cancel);
    }
    void ShowNotice()
    {
        auto made = std::make_unique<CPopup>(CSize{200, 60});
        made->Add({.rect = {0, 0, 200, 60}, .text = "Filled", .id = 7});
        // The lower right corner lies at {250, 130}, so the notice covers x = 50 to 250 and y = 70
        // to 130 of the sheet. The point {150, 100}, which the cases press, is within it.
        notice = &CPopup::Show(std::move(made), *work, {.animation = 0, .corner = work->ClientToScreen({250, 130})});
    }
    static void EndNotices()
    {
        for (CPopup* const each : CPopup::GetShown())
            each->Close();
        while (!CPopup::GetShown().empty())
            input::Settle();
    }
    void AddPart()
    {
        part.emplace(done, CRect{0, 0, 300, 200}, &*work);
        // The new part has taken the keyboard in its constructor. It is given back, so that a case
        // can hand it to the part as its surprise.
        work->SetFocus();
    }
    void AddButtons()
    {
        cancel.emplace().Create(*work, {ControlKind::Button, kCancel.value, {0, 0, 60, 30}, "Cancel all"});
        buy.emplace().Create(*work, {ControlKind::Button, kBuy.value, {60, 0, 120, 30}, "Buy"});
    }
    void ListOrders()
    {
        orders.emplace();
        orders->GetColumns().Add(0, "Order", 120);
        orders->nameRow = [this](int row) { return orders->GetCellText(row, 0); };
        orders->Create(*work, kOrders.value, work->GetClientRect());
        // Each order is put in front, so they stand as C, B, A, and row 1 is B, which gets the
        // focus. After D comes in front, row 1 shows C; after row 1 is removed, it shows A. In
        // both cases the place that he aims at means another order.
        for (const char* const order : {"A", "B", "C"})
            AddOrder(order);
        orders->SetFocusedRow(1);
        orders->SetFocus();
    }
    void AddOrder(const char* name)
    {
        orders->GetRecords().InsertAt(0, std::make_shared<CXTPReportRecord>()).AddItem<CXTPReportRecordItemText>(name);
        orders->Populate();
    }
    void RemoveOrder()
    {
        orders->GetRecords().RemoveAt(1);
        orders->Populate();
    }

    enum class When { Before, AtOnce, Later }; // he has pressed it; Before: the program was busy meanwhile

    // Which presses do something, each by its letter: a click, a double click, Enter, Space and an A.
    CString FindCounting(const std::function<void()>& prepare, const std::function<void()>& happen,
                         const std::function<std::pair<CWnd*, CPoint>()>& aim, When when)
    {
        // Each kind of press gets its own run with fresh windows, since one press may end a
        // question or leave a trace that would change the next. The letters that did something are
        // gathered in the order of "cdesa".
        CString counting;
        for (const char press : CString("cdesa")) {
            work.emplace(done, CRect{100, 100, 500, 400});
            if (prepare) prepare();
            input::Settle();
            Presses::Get() = {}; // he has pressed nothing for long
            done.clear();
            std::optional<input::Hurry> customer;
            std::optional<input::Standstill> program;
            if (when == When::AtOnce) customer.emplace();
            if (when == When::Before) program.emplace(5'000);
            Told told;
            // Asks for the target only now, as the window or button that it names may not exist
            // before the surprise has happened.
            const auto act = [&] {
                const auto [window, at] = aim();
                if (press == 'c' || press == 'd') input::Click(*window, at);
                if (press == 'd') input::DoubleClick(*window, at);
                if (press == 'e') Tap(VK_RETURN);
                if (press == 's') Tap(VK_SPACE);
                if (press == 'a') Tap('A');
            };
            const auto look = [&] {
                // An answer leaves no entry by itself, so it is recognised by fewer open questions
                // than when he pressed. The list is copied before the cleaning up below, which
                // then cannot add to it.
                if (GetOpenDialogs().size() < questions) done.push_back("answer");
                told = done;
                customer.reset();
                program.reset();
                EndAllQuestions();
            };
            questions = 0;
            // The number of questions is taken as the step begins, when the surprise has come and
            // he has not pressed yet.
            input::During({[&] { questions = GetOpenDialogs().size(), act(); }, look}, happen);
            if (!told.empty()) counting += press;
            EndNotices();
            other.reset();
            // The part lies in the work sheet and goes before it. The buttons and the list of
            // orders are released last, after the window in which they were made.
            part.reset();
            work.reset();
            cancel.reset();
            buy.reset();
            orders.reset();
        }
        return counting;
    }

    // Declared first, because every sheet keeps a reference to it. It is therefore the last to be
    // destroyed.
    Told done;
    Sheet below{done, {0, 0, 800, 600}};
    std::optional<Sheet> work;
    std::optional<Sheet> other;
    std::optional<Sheet> part;
    std::optional<CButton> cancel, buy;
    std::optional<CXTPReportControl> orders;
    CPopup* notice = nullptr;
    std::size_t questions = 0;
};

TEST_F(Surprises, TakeNoPressThatWasMeantForWhatWasThereBefore)
{
    using Aim = std::pair<CWnd*, CPoint>;
    constexpr CPoint kAt{150, 100};
    const auto ask = [&] { ShowMessage(&*work, "Sure?", MB_YESNO); };
    const auto onWork = [&] { return Aim(&*work, kAt); };
    const auto openOther = [&] { other.emplace(done, CRect{150, 120, 450, 380}); };
    // The letters name the presses that must do something. Those under atOnce hold both for a busy
    // program and for a hurried customer. When a notice comes, for example, "esa" means that
    // clicks on it are dropped, while keys still go to the sheet, which keeps the keyboard. Letter
    // A is missing where a question stays open, as it answers nothing.
    const struct {
        const char* what;
        std::function<void()> prepare;
        std::function<void()> happen;
        std::function<Aim()> aim;
        const char* atOnce;
        const char* later;
    } cases[] = {
        {"a message comes",
         {},
         [&] { ShowMessage(&*work, "Refused"); },
         [] {
             return Aim(GetButton(DialogResult::Ok), {5, 5});
         },
         "",
         "cdes"},
        {"a question comes",
         {},
         ask,
         [] {
             return Aim(GetButton(DialogResult::Yes), {5, 5});
         },
         "",
         "cdes"},
        {"a question goes",
         {},
         [&] {
             // Posted before the question opens, because ask does not return until it is closed.
             // The message is then handled while the question is shown, and ends it.
             PostMessage(work->GetSafeHwnd(), kEnd());
             ask();
         },
         onWork,
         "a",
         "cdesa"},
        {"a notice comes",
         {},
         [&] { ShowNotice(); },
         [&] {
             return Aim(notice, {50, 30});
         },
         "esa",
         "cdesa"},
        {"a notice goes", [&] { ShowNotice(); }, EndNotices, onWork, "esa", "cdesa"},
        {"a menu goes",
         {},
         [&] {
             CMenu menu;
             menu.Append("Look", {kMenuChoices.first});
             PostMessage(work->GetSafeHwnd(), kAsk());
             menu.ChooseFromPopupMenu(below.ClientToScreen({600, 450}), below);
         },
         [&] {
             // The menu was opened at {600, 450}, so this is the spot of its first entry, 20 to
             // the right and 12 down. It lies outside the work sheet, which ends at {500, 400}.
             return Aim(&below, {620, 462});
         },
         "",
         "cdes"},
        {"an order goes",
         [&] { ListOrders(); },
         [&] { RemoveOrder(); },
         [&] { return Aim(&*orders, orders->GetRowRect(1).CenterPoint()); },
         "",
         "cd"},
        {"an order moves",
         [&] { ListOrders(); },
         [&] { AddOrder("D"); },
         [&] { return Aim(&*orders, orders->GetRowRect(1).CenterPoint()); },
         "es",
         "cdes"},
        {"a window comes",
         {},
         openOther,
         [&] {
             return Aim(&*other, {50, 50});
         },
         "a",
         "cdesa"},
        {"a minimised window comes back",
         [&] {
             openOther();
             other->SetWindowPlacement({ShowState::Minimized, other->GetWindowPlacement().normal});
             work->SetForegroundWindow();
         },
         [&] {
             other->SetWindowPlacement({ShowState::Normal, other->GetWindowPlacement().normal});
             other->SetForegroundWindow();
         },
         [&] {
             return Aim(&*other, {50, 50});
         },
         "a",
         "cdesa"},
        {"a window goes", openOther, [&] { other.reset(), work->SetForegroundWindow(); }, onWork, "a", "cdesa"},
        {"a window becomes smaller",
         openOther,
         [&] {
             // Its right edge moves from x = 450 to 200. The point that is pressed in the work
             // sheet lies near x = 250 on the screen, so it was covered before and is bare now.
             other->MoveWindow({150, 120, 200, 380});
             work->SetForegroundWindow();
         },
         onWork,
         "a",
         "cdesa"},
        {"a part means something else and gets the keyboard",
         [&] { AddPart(); },
         [&] {
             TellOfChange(*part);
             part->SetFocus();
         },
         [&] { return Aim(&*part, kAt); },
         "a",
         "cdesa"},
        {"a part means something else after his last key",
         [&] { AddPart(); },
         [&] {
             part->SetFocus();
             // This key is in time for the part and is taken out of the list. The change comes
             // after it, so his having typed there says nothing about what the part means now.
             Tap('B');
             done.clear();
             TellOfChange(*part);
         },
         [&] { return Aim(&*part, kAt); },
         "a",
         "cdesa"},
        {"a button takes the place of another one",
         [&] { AddButtons(); },
         [&] {
             // The point at x = 5 in "Buy" is x = 25 in the sheet, which belonged to "Cancel all"
             // until now. In the next case x = 70 in the grown button belonged to "Buy".
             cancel->MoveWindow({0, 0, 20, 30});
             buy->MoveWindow({20, 0, 120, 30});
         },
         [&] {
             return Aim(&*buy, {5, 5});
         },
         "esa",
         "cdesa"},
        {"a button grows over another one",
         [&] { AddButtons(); },
         [&] {
             cancel->MoveWindow({0, 0, 90, 30});
             buy->MoveWindow({90, 0, 120, 30});
         },
         [&] {
             return Aim(&*cancel, {70, 5});
         },
         "esa",
         "cdesa"},
        {"a button grows over other room",
         [&] { AddButtons(); },
         [&] {
             // Grows downwards over empty room. At {5, 5} the same button lies as before, so here
             // all presses count at once.
             cancel->MoveWindow({0, 0, 60, 50});
         },
         [&] {
             return Aim(&*cancel, {5, 5});
         },
         "cdesa",
         "cdesa"},
    };
    for (const auto& each : cases) {
        const auto find = [&each, this](When when) { return FindCounting(each.prepare, each.happen, each.aim, when); };
        EXPECT_EQ(find(When::Before), each.atOnce) << each.what;
        EXPECT_EQ(find(When::AtOnce), each.atOnce) << each.what;
        EXPECT_EQ(find(When::Later), each.later) << each.what;
    }
}

TEST(Seen, WhatTheDisplayHasHeldBackIsForNothingThatTheMouseHasReachedMeanwhile)
{
    constexpr static ControlId<CButton> kCancel{20}, kBuy{21};
    class Form : public Ground
    {
    public:
        Form()
        {
            On(kCancel, [this] { done.push_back("cancel"); });
            On(kBuy, [this] { done.push_back("buy"); });
        }
        Told done;
    };
    CButton cancel, buy;
    Form form;
    cancel.Create(form, {ControlKind::Button, kCancel.value, {0, 0, 60, 30}, "Cancel"});
    buy.Create(form, {ControlKind::Button, kBuy.value, {60, 0, 120, 30}, "Buy"});
    const CPoint at{5, 5};
    {
        const input::Standstill display(50);
        // The press was on "Cancel" and no movement was reported before the release, so the button
        // under the mouse by then has just been reached while the display stood still. The release
        // belongs to "Cancel", and the click that follows on "Buy" is dropped as well.
        input::Press(cancel, at);
        input::Release(buy, at);
        EXPECT_EQ(std::exchange(form.done, {}), Told{"cancel"});
        input::Click(buy, at); // whatever he has pressed then
        EXPECT_EQ(form.done, Told());
    }
    input::Click(buy, at);
    EXPECT_EQ(std::exchange(form.done, {}), Told{"buy"});
    const input::Standstill program(50);
    input::Press(cancel, at);
    // Here the movement is told between press and release. He has drawn the mouse off the button
    // on purpose, so neither button acts.
    input::Move(buy, at); // he takes it back
    input::Release(buy, at);
    EXPECT_EQ(form.done, Told());
}

TEST(Seen, APressHasWaitedAsLongAsTheDisplaysClockSays)
{
    constexpr std::int64_t kRound = std::int64_t{1} << 32; // after which its stamps begin anew
    // Stamps start again at 2^32 while now goes on. A stamp of 5'000 with now at 2^32 + 9'000
    // gives 4'000. One at 2^32 - 1'000, with now 1'000 past a later new start, gives 2'000. A
    // stamp that lies 3 ahead, one that would mean 4'995'000 and a stamp of 0 give no delay at
    // all.
    const struct {
        std::uint64_t stamp;
        std::int64_t now;
        int delay;
    } cases[] = {{5'000, 5'000, 0},
                 {5'000, 9'000, 4'000},
                 {5'000, kRound + 9'000, 4'000},
                 {kRound - 1'000, 2 * kRound + 1'000, 2'000},
                 {5'003, 5'000, 0},     // a clock that is read now and then
                 {5'000, 5'000'000, 0}, // another one
                 {0, 4'000, 0}};        // none
    for (const auto& each : cases)
        EXPECT_EQ(Presses::ReckonDelay(each.stamp, each.now), each.delay) << each.stamp << " " << each.now;
}
} // namespace
