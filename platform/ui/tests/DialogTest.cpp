/*
 * Opens modal dialogs and messages and checks which values, keys and clicks they take and, above
 * all, where the keyboard is once they have ended. input::Run shows a form and works through a
 * list of steps while it is open; input::During does the same for some other call. A step may
 * itself open a message, and the steps after it then run inside that nested loop, so their order
 * decides which dialog is answered first. GetOpenDialogs lists the oldest in front and the newest
 * at the back. Small windows that count keys or ask on a click stand for the places in which he
 * works.
 */
#include "ui/Dialog.h"
#include "core/Thread.h"
#include "testing/Boxes.h"
#include "testing/Desktop.h"
#include "testing/Hurry.h"
#include "testing/Looks.h"
#include "testing/Steps.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"
#include "ui/Lists.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"
#include "ui/OrdersByKeys.h"
#include "ui/Screen.h"
#include "ui/Seen.h"
#include "ui/Topmost.h"
#include "ui/inside/Presses.h"

#include <thread>

namespace
{
// The numbers start at 10 to stay clear of 1 and 2, which the template gives to OK and Cancel.
enum Item { kName = 10, kCount, kLeft, kRight, kChoice, kApply };

// A form with one control of each kind that data goes through.
class Form : public CDialog
{
public:
    explicit Form(CWnd* owner = nullptr) : CDialog(DialogId{0}, owner)
    {
        On(CommandId{kApply}, &Form::Apply);
        On(ControlId<CComboBox>{kChoice}, CBN_SELCHANGE, &Form::OnChoice);
    }

    CString name = "晨曜電";
    int count = 5;
    // The position in the group of radio buttons: 0 is the left one and 1 the right one. The walk
    // with the Tab key depends on this start value, because it stops at the chosen button.
    int side = 1;
    int choice = 0;
    // Counts the presses of Apply, so that a test can tell one press from several.
    int applied = 0;
    int chosen = 0;

    CEdit nameEdit{this, ControlId<CEdit>{kName}};

protected:
    // The tables are static because the returned pointer is used after this function has ended. A
    // control with the group mark begins a new group: the one on the drop-down list ends the group
    // of the two radio buttons, so the arrow keys go round between these two.
    const DialogTemplate* FindTemplate() const override
    {
        static constexpr std::string_view kItems[] = {"one", "two"};
        static constexpr ControlTemplate kControls[] = {
            {.kind = ControlKind::Label, .rect = {10, 12, 90, 30}, .text = "Name"},
            {.kind = ControlKind::Edit, .id = kName, .rect = {100, 10, 280, 32}, .style = {.group = true}},
            {.kind = ControlKind::Edit, .id = kCount, .rect = {100, 40, 280, 62}, .style = {.digits = true}},
            {.kind = ControlKind::RadioButton,
             .id = kLeft,
             .rect = {10, 70, 90, 90},
             .text = "Left",
             .style = {.group = true}},
            {.kind = ControlKind::RadioButton, .id = kRight, .rect = {100, 70, 180, 90}, .text = "Right"},
            {.kind = ControlKind::DropDownList,
             .id = kChoice,
             .rect = {100, 100, 280, 122},
             .style = {.group = true},
             .items = kItems},
            {.kind = ControlKind::Button, .id = kApply, .rect = {10, 140, 90, 164}, .text = "&Apply"},
            {.kind = ControlKind::Button,
             .id = 1,
             .rect = {100, 140, 180, 164},
             .text = "OK",
             .style = {.defaultButton = true}},
            {.kind = ControlKind::Button, .id = 2, .rect = {190, 140, 280, 164}, .text = "Cancel"},
        };
        static constexpr DialogTemplate kTemplate{.title = "Form", .size = {290, 174}, .controls = kControls};
        return &kTemplate;
    }

    // One function serves both directions, filling the controls and reading them back. The name is
    // cut at six bytes and the count has to be from 1 to 20; a value that is refused keeps the
    // dialog open. The left radio button stands for its whole group.
    void DoDataExchange(CDataExchange& dx) override
    {
        dx(ControlId<CEdit>{kName}, name, 6);
        dx(ControlId<CEdit>{kCount}, count, {1, 20});
        dx(ControlId<CButton>{kLeft}, side);
        dx(ControlId<CComboBox>{kChoice}, choice);
    }

private:
    void Apply() { ++applied; }
    void OnChoice() { ++chosen; }
};

// A window in which he works.
class Page : public CWnd
{
public:
    explicit Page(const CRect& rect = {0, 0, 300, 200}) { Create({.rect = rect, .style = WS_VISIBLE}); }
    ~Page() override { DestroyWindow(); }
};

// Differs from a plain page only by the interface, by which the dialogs can tell it apart. An
// Enter or arrow key may act on orders here, so the keyboard is not to land in it by itself.
class Ladder : public Page, public IOrdersByKeys
{
};

// Gives 0 when nothing has the focus, which no control of the form uses as its number.
int GetFocusId() { return GetFocus() ? GetFocus()->GetDlgCtrlID() : 0; }

TEST(Dialog, CarriesValuesInAndOut)
{
    Form form;
    const auto result = input::Run(form,
                                   {
                                       [&] {
                                           input::SavePicture(form, "dialog");
                                           // The first field has the focus from the start, and its
                                           // old text is replaced by what is typed, not added to.
                                           input::Type("2330 and more");
                                       },
                                       [] { input::PressKey(VK_RETURN); },
                                   });
    EXPECT_EQ(result, DialogResult::Ok);
    EXPECT_EQ(form.name, "2330 a"); // six bytes are all that fit
    EXPECT_EQ(form.count, 5);
    EXPECT_EQ(form.side, 1);
    EXPECT_EQ(form.choice, 0);
    EXPECT_FALSE(form.GetSafeHwnd());
}

TEST(Dialog, CancelledLeavesTheValues)
{
    Form form;
    const auto result = input::Run(form, {[] { input::Type("other"); }, [] { input::PressKey(VK_ESCAPE); }});
    EXPECT_EQ(result, DialogResult::Cancel);
    EXPECT_EQ(form.name, "晨曜電");
}

TEST(Dialog, TabWalksTheControlsAndArrowsTheGroup)
{
    Form form;
    std::vector<int> walk;
    input::Run(form,
               {[&] {
                    // Seven stops and a Tab from the last one, which leads round to the first.
                    // Shift+Tab then goes back to Cancel, which is why 2 stands twice in the
                    // expected walk. Of the radio buttons only the chosen one is a stop.
                    for (int i = 0; i < 7; ++i) {
                        walk.push_back(GetFocusId());
                        input::PressKey(VK_TAB);
                    }
                    input::PressKey(VK_TAB, {.shift = true});
                    walk.push_back(GetFocusId());
                },
                [&] {
                    // The cast picks the GetDlgItem of CWnd, which takes a plain number, instead
                    // of the one of the dialog with a typed ControlId.
                    static_cast<CWnd&>(form).GetDlgItem(kRight)->SetFocus();
                    // The right button is the last of its group, so the arrow goes round to the
                    // left one and chooses it as well. Enter then carries 0 into side.
                    input::PressKey(VK_RIGHT);
                    walk.push_back(GetFocusId());
                    input::PressKey(VK_RETURN);
                }});
    EXPECT_EQ(walk, (std::vector<int>{kName, kCount, kRight, kChoice, kApply, 1, 2, 2, kLeft}));
    EXPECT_EQ(form.side, 0);
}

TEST(Dialog, AClickOnTheNameOfAFieldLeadsThere)
{
    Form form;
    input::Run(form, {[&] {
                   CWnd& count = *static_cast<CWnd&>(form).GetDlgItem(kCount);
                   // Takes the focus away from the name field first, otherwise the digits would
                   // get there without the click having done anything.
                   count.SetFocus();
                   input::Click(*form.GetChildren().front(), {5, 5});
                   input::Type("2330");
                   EXPECT_EQ(form.nameEdit.GetWindowText(), "2330");
                   EXPECT_EQ(count.GetWindowText(), "5");
                   input::PressKey(VK_ESCAPE);
               }});
}

// Draws a control into a bitmap in memory and returns the bytes of its picture file. Two results
// are equal exactly when the control looked the same, which lets the tests compare looks without
// knowing how the mark of the focus is drawn.
CString LookOf(CWnd& dialog, int id)
{
    CWnd& control = *dialog.GetDlgItem(id);
    CMemDC dc(control.GetClientRect().Size());
    control.DrawTo(dc);
    return CBitmap(dc, control.GetClientRect()).ToFile("BMP");
}

TEST(Dialog, TheTabKeyShowsWhereItLeads)
{
    Form form;
    input::Run(form, {[&] {
                   // Both pictures are taken while the focus is still in the name field. Two
                   // presses of Tab lead to the right radio button and the third to the list, so
                   // the first has to look as before again.
                   const CString side = LookOf(form, kRight), choice = LookOf(form, kChoice);
                   for (int i = 0; i < 2; ++i)
                       input::PressKey(VK_TAB);
                   EXPECT_FALSE(LookOf(form, kRight) == side);
                   input::PressKey(VK_TAB);
                   EXPECT_TRUE(LookOf(form, kRight) == side);
                   EXPECT_FALSE(LookOf(form, kChoice) == choice);
                   input::PressKey(VK_ESCAPE);
               }});
}

TEST(Dialog, TheButtonThatEnterPressesIsMarked)
{
    Form form;
    input::Run(form, {[&] {
                   // Taken before Apply gets the focus. Afterwards both have changed: one has got
                   // the mark and OK, the default of the template, has lost it.
                   const CString apply = LookOf(form, kApply), ok = LookOf(form, 1);
                   static_cast<CWnd&>(form).GetDlgItem(kApply)->SetFocus(); // as a click does
                   EXPECT_FALSE(LookOf(form, kApply) == apply);
                   EXPECT_FALSE(LookOf(form, 1) == ok);
                   input::PressKey(VK_ESCAPE);
               }});
    CWnd pane;
    ASSERT_TRUE(pane.Create({.rect = {0, 0, 200, 100}, .style = WS_POPUP | WS_VISIBLE}));
    CButton query;
    ASSERT_TRUE(
        query.Create(pane, {.kind = ControlKind::Button, .id = kApply, .rect = {10, 10, 90, 34}, .text = "Query"}));
    pane.SetForegroundWindow();
    const CString usual = LookOf(pane, kApply);
    // This pane is no dialog. The same button with the focus has to look as it did without, since
    // a mark would promise something that Enter does not do there.
    query.SetFocus(); // where Enter presses nothing
    EXPECT_TRUE(LookOf(pane, kApply) == usual);
    pane.DestroyWindow();
}

TEST(Dialog, TheTabKeyLeadsIntoThePageOfATab)
{
    Form dialog;
    CTabCtrl tabs;
    CEdit inside;
    input::Run(dialog, {[&] {
                   tabs.Create(dialog, {.kind = ControlKind::TabControl, .rect = {0, 0, 90, 60}});
                   // The page is a child of the tab control and not of the dialog, so a walk over
                   // the dialog's direct children alone would pass it by.
                   inside.Create(tabs, {.kind = ControlKind::Edit});
                   tabs.InsertItem("page", &inside);
                   tabs.SetFocus();
                   input::PressKey(VK_TAB);
                   EXPECT_TRUE(inside.HasFocus());
                   dialog.EndDialog(DialogResult::Cancel);
               }});
}

TEST(Dialog, TheMenuOfAFieldSpeaksTheLanguageOfTheProgram)
{
    static const TextResource texts[] = {{64155, "复原"}, {64161, "全选"}};
    // Static like the texts it points to, as the link refers to it and lives until the program
    // ends.
    static const Resources resources{.texts = texts};
    static const LinkResources link(resources);
    Form form;
    std::vector<CString> menu;
    input::Run(form,
               {[&] {
                    // The menu runs its own loop inside this click, so the next step reads its
                    // entries while it is open. Ending the form is left to the last step.
                    input::Click(form.nameEdit, {20, 10}, input::Button::Right);
                },
                [&] { menu = input::ReadMenu(); },
                [&] { form.EndDialog(DialogResult::Cancel); }});
    ASSERT_FALSE(menu.empty());
    EXPECT_EQ(menu.front(), "复原");
    EXPECT_EQ(menu.back(), "全选");
}

TEST(Dialog, OffersNoPressThatItWouldRefuse)
{
    class Careful : public Form
    {
    public:
        Careful()
        {
            // The condition is asked at rest and not at the moment of the press, so the button is
            // already grey when a press would be refused.
            OnUpdate(CommandId{kApply}).When([this] { return mayApply; });
        }
        bool mayApply = true;
    };
    Careful form;
    CWinApp app;
    const auto expectOffered = [&](bool isOffered) {
        form.mayApply = isOffered;
        // The test calls this by hand to have the conditions asked now, without waiting for the
        // program to come to rest.
        app.OnIdle();
        EXPECT_EQ(form.GetDlgItem(ControlId<CButton>{kApply})->IsWindowEnabled(), isOffered);
    };
    input::Run(form,
               {[&] {
                    form.GetDlgItem(ControlId<CButton>{kApply})->SetFocus();
                    expectOffered(false);
                    // A disabled button cannot keep the focus. It moves on to OK, the next stop
                    // after Apply, so that Enter and Tab still work.
                    EXPECT_TRUE(form.GetDlgItem(ControlId<CButton>{1})->HasFocus()) << "the keyboard goes on";
                    expectOffered(true);
                },
                [] { input::PressKey(VK_ESCAPE); }});
}

TEST(Dialog, AKeyPressesTheButtonWithTheFocusOnce)
{
    Form form;
    const auto result = input::Run(form,
                                   {[&] {
                                        static_cast<CWnd&>(form).GetDlgItem(kApply)->SetFocus();
                                        for (const int key : {VK_RETURN, VK_SPACE})
                                            for (const bool isDown : {true, true, true, false})
                                                input::HoldKey(key, isDown);
                                        input::Click(*static_cast<CWnd&>(form).GetDlgItem(kApply), {5, 5});
                                    },
                                    [&] {
                                        input::Click(*static_cast<CWnd&>(form).GetDlgItem(2), {5, 5});
                                    }});
    EXPECT_EQ(form.applied, 3);
    EXPECT_EQ(result, DialogResult::Cancel);
}

TEST(Dialog, AnEscapeKeyThatIsHeldDownLeavesOnce)
{
    class Asking : public Form
    {
    public:
        int asked = 0;

    protected:
        // Counts without closing, so the repeat of a held key still finds the dialog open and
        // could ask a second time.
        void OnCancel() override { ++asked; }
    };
    Asking form;
    input::Run(form, {[&] {
                   for (const bool isDown : {true, true, false})
                       input::HoldKey(VK_ESCAPE, isDown);
                   form.EndDialog(DialogResult::Ok);
               }});
    EXPECT_EQ(form.asked, 1);
}

TEST(Dialog, RefusedValueIsToldAndCanBeMended)
{
    Form form;
    CString told;
    // The upper end of the range, which is still accepted. It is the empty field that is refused
    // when Enter is pressed.
    form.count = 20;
    const auto result = input::Run(form,
                                   {[&] {
                                        form.GetDlgItem(ControlId<CEdit>{kCount})->SetWindowText("");
                                        input::PressKey(VK_RETURN);
                                    },
                                    [&] { told = input::AnswerBox(DialogResult::Ok); },
                                    [&] {
                                        // After the message the focus is in the field that was
                                        // refused, so he can type the right value at once.
                                        EXPECT_EQ(GetFocusId(), kCount);
                                        form.GetDlgItem(ControlId<CEdit>{kCount})->SetWindowText("7");
                                        input::PressKey(VK_RETURN);
                                    }});
    EXPECT_EQ(result, DialogResult::Ok);
    EXPECT_EQ(form.count, 7);
}

TEST(Dialog, StaysOnTheScreenOverAWindowAtItsEdge)
{
    const CRect screen = GetMonitors().front().workArea;
    CWnd owner;
    // The owner is 60 by 40 in the corner of the screen. The form of 290 by 174 would stick out on
    // two sides if it were simply centred on it.
    owner.Create({.rect = {screen.right - 60, screen.bottom - 40, screen.right, screen.bottom}, .style = WS_POPUP});
    Form form(&owner);
    CRect place;
    input::Run(form, {[&] {
                   place = form.GetWindowRect();
                   input::PressKey(VK_ESCAPE);
               }});
    EXPECT_EQ(Intersect(place, screen), place);
    // An empty rectangle would pass the comparison above as well, so this rules it out.
    EXPECT_FALSE(place.IsEmpty());
    owner.DestroyWindow();
}

TEST(Dialog, ThatComesByItselfComesUpWhereHeWorks)
{
    // The two windows do not overlap. The message belongs to the first, but he works in the
    // second, and the middle of the message has to lie over that.
    Page owner, work({300, 300, 600, 500});
    work.SetForegroundWindow();
    input::Settle();
    const auto look = [&work] {
        EXPECT_TRUE(work.GetWindowRect().Contains(GetOpenDialogs().back()->GetWindowRect().CenterPoint()));
        input::PressKey(VK_RETURN);
    };
    input::During({look}, [&owner] { ShowMessage(&owner, "The order was refused"); });
}

TEST(Dialog, TakesNoMoreThanTheScreenWhenHeCanSizeIt)
{
    class Wide : public CDialog
    {
    public:
        Wide() : CDialog(DialogId{0}) {}
        const DialogTemplate* FindTemplate() const override
        {
            // Wider than a screen here. Because it is resizable, it is cut to the width of the
            // work area.
            static constexpr DialogTemplate kTemplate{.size = {9000, 200}, .style = {.resizable = true}};
            return &kTemplate;
        }
    };
    Wide dialog;
    CRect place;
    input::Run(dialog, {[&] {
                   place = dialog.GetWindowRect();
                   input::PressKey(VK_ESCAPE);
               }});
    EXPECT_EQ(place.Width(), GetMonitors().front().workArea.Width());
}

TEST(Dialog, AnAmpersandInAMessageIsNoKeyOfItsButtons)
{
    // If the ampersand made D a key that leads on to the first button, Alt+D would answer Yes. As
    // it is, the key does nothing, and Enter presses the second button, which is the default.
    DialogResult answer{};
    input::During({[] { input::PressKey('D', {.alt = true}); }, [] { input::PressKey(VK_RETURN); }},
                  [&] { answer = ShowMessage(nullptr, "Delete R&D?", MB_YESNO | MB_DEFBUTTON2); });
    EXPECT_EQ(answer, DialogResult::No);
}

// The owner is destroyed while the message waits. The call still has to return, and it returns
// Cancel although the message has only Yes and No, so a caller does not take it for an answer.
TEST(Dialog, ItsOwnerRestsAndMayEndMeanwhile)
{
    auto owner = std::make_unique<CWnd>();
    owner->Create({.rect = {0, 0, 300, 200}, .style = WS_VISIBLE});
    bool wasEnabled = true;
    DialogResult result{};
    input::During({[&] {
                      wasEnabled = owner->IsWindowEnabled();
                      owner->DestroyWindow();
                  }},
                  [&] { result = ShowMessage(owner.get(), "Sure?", MB_YESNO); });
    EXPECT_FALSE(wasEnabled);
    EXPECT_EQ(result, DialogResult::Cancel);
}

TEST(Dialog, ChoosesNothingForAnOwnerThatHasGone)
{
    Page owner;
    Form form(&owner);
    // Runs inside the second message. The form is already answered with Ok, but Run cannot return
    // before that message has gone, and meanwhile the owner disappears. The answer that was given
    // must then count no more.
    const auto end = [&] {
        form.EndDialog(DialogResult::Ok);
        owner.DestroyWindow();
    };
    EXPECT_EQ(input::Run(form, {[&] { ShowMessage(&form, "Another question"); }, end}), DialogResult::Cancel);
}

TEST(Dialog, AnsweredBeneathAnotherItLeavesTheScreenToThat)
{
    Page first, second;
    Form form(&first);
    const auto answer = [&] {
        CWnd* const box = GetActiveWindow();
        form.SetForegroundWindow();
        form.EndDialog(DialogResult::Ok);
        // The form is hidden at once, although its loop cannot return as long as the box above it
        // is open.
        EXPECT_FALSE(form.IsWindowVisible());
        EXPECT_EQ(GetActiveWindow(), box);
        first.SetForegroundWindow();
        input::Settle();
        EXPECT_EQ(GetActiveWindow(), box) << "nothing would tell why the first one takes no press";
        box->SetForegroundWindow();
        input::AnswerBox(DialogResult::Ok);
    };
    EXPECT_EQ(input::Run(form, {[&] { ShowMessage(&second, "Beside it"); }, answer}), DialogResult::Ok);
}

// A part of a window, in which he works by keys and asks by a click.
class Part : public CWnd
{
public:
    // Fills its window, so a click near the corner of the window hits this part.
    explicit Part(CWnd& window) : asksAbout(&window)
    {
        Create({.parent = &window, .rect = {0, 0, 300, 200}, .style = WS_CHILD | WS_VISIBLE});
    }
    ~Part() override { DestroyWindow(); }
    // The window named as the owner of the message. It is the part's own window unless a test sets
    // another one, as for a message about a window in which he is not working.
    CWnd* asksAbout;
    unsigned kind = MB_OK;
    // Tests compare this before and after a key press to learn which part has received it.
    int keys = 0;
    int delay = 0; // of what follows the answer

protected:
    void OnKeyDown(Key) override { ++keys; }
    void OnLButtonDown(Keys, CPoint) override
    {
        // Returns only after the answer and after any loop nested above it has ended, so the delay
        // is taken at the moment when the work behind the answer would start.
        ShowMessage(asksAbout, "Sure?", kind);
        delay = GetInputDelay();
    }
};

// Ends the oldest open dialog without regard to which one is active. Used twice in a row it ends
// the next one, since the first has left the list by then.
void AnswerLowest()
{
    GetOpenDialogs().front()->EndDialog(DialogResult::Ok);
    input::Settle();
}

// A login shows the pages of all main windows before it has ended.
// He may have two main windows, and a dialog in each.
TEST(Dialog, AnsweredBeneathThatOfAnotherWindowItLeavesTheKeyboardThere)
{
    Page first, second({0, 300, 300, 500});
    Part inFirst(first), inSecond(second);
    const auto askIn = [](const CWnd& part) { return [&part] { input::Click(part, CPoint{5, 5}); }; };
    // The click in the first window opens a message, and the first step opens another from the
    // second window above it. The two answers then end the lower one before the upper. He was
    // asked last in the second window and has to be left there.
    input::During({askIn(inSecond), AnswerLowest, AnswerLowest}, askIn(inFirst));
    input::Settle();
    EXPECT_EQ(GetActiveWindow(), &second);
}

// What is still to be done behind the answer waits for the other window's dialog, and he must not do it twice.
TEST(Dialog, AnsweredBeneathThatOfAnotherWindowItGivesItsOwnBackUnlessMoreFollows)
{
    Page first, second({0, 300, 300, 500});
    Part inFirst(first), inSecond(second);
    const auto tellIn = [](CWnd& owner) { return [&owner] { ShowMessage(&owner, "The order was refused"); }; };
    using enum DialogResult;
    // The last column says whether the window may be used again while the other dialog is still
    // open. It may where nothing follows the answer: a notice was read, or he said no. After a
    // Yes, or a choice between two ways, the code behind the answer has yet to run, so its window
    // stays blocked.
    const struct {
        CString what;
        unsigned kind;
        DialogResult answer;
        bool goesOn;
    } cases[] = {
        {"a notice was read", MB_OK, Ok, true},
        {"he will not", MB_YESNO, No, true},
        {"he has cancelled", MB_YESNOCANCEL, Cancel, true},
        {"he will", MB_YESNO, Yes, false},
        {"he has chosen one of two ways", MB_YESNOCANCEL, No, false},
    };
    for (const auto& [what, kind, answer, goesOn] : cases) {
        const auto answerFirst = [&] {
            // Fetched before the lower one is answered, while the upper one is surely at the back
            // of the list.
            const CWnd& other = *GetOpenDialogs().back();
            GetOpenDialogs().front()->SetForegroundWindow();
            input::Settle();
            input::AnswerBox(answer);
            input::Settle();
            EXPECT_EQ(first.IsWindowEnabled(), goesOn) << what;
            EXPECT_EQ(GetActiveWindow(), goesOn ? &first : &other) << what;
        };
        inFirst.kind = kind;
        first.SetForegroundWindow(); // as a click there does
        input::Settle();
        input::During({tellIn(second), answerFirst, AnswerLowest}, [&inFirst] { input::Click(inFirst, CPoint{5, 5}); });
        EXPECT_TRUE(first.IsWindowEnabled() && second.IsWindowEnabled()) << what;
    }

    // Answers the oldest dialog and then checks which of the two windows is free. A window stays
    // blocked as long as one of its own messages is open, however many of them have been answered.
    const auto answerLowest = [&](bool isFirstFree, bool isSecondFree) {
        return [&first, &second, isFirstFree, isSecondFree] {
            AnswerLowest();
            EXPECT_EQ(first.IsWindowEnabled(), isFirstFree);
            EXPECT_EQ(second.IsWindowEnabled(), isSecondFree);
        };
    };
    // A further one of the same window, which has come before the answer or after it, keeps that.
    input::During({tellIn(first), tellIn(second), answerLowest(false, false), answerLowest(true, false), AnswerLowest},
                  tellIn(first));
    // The first window's message is answered beneath that of the second, and the first is free.
    // Then it gets a new message, and the second window's is now the oldest: answering it frees
    // the second window while the first is blocked again.
    input::During({tellIn(second), answerLowest(true, false), tellIn(first), answerLowest(false, true), AnswerLowest},
                  tellIn(first));
    EXPECT_TRUE(first.IsWindowEnabled() && second.IsWindowEnabled());
}

// Else the desktop chooses where he types: the other window's question, which may lie hidden.
TEST(Dialog, AnsweredBeneathThatOfAnotherWindowItHandsOnTheKeyboardBeforeItGoes)
{
    // Notes at the moment of hiding whether another window is active already. The settling before
    // that lets the desktop act on its own, so a handover that came too late would show.
    class Watched : public Form
    {
    public:
        using Form::Form;
        bool hasHandedOn = false;

    protected:
        void OnShowWindow(bool show) override
        {
            input::Settle(); // the desktop takes its time
            // Showing passes through here too and is left out, as the form may well be active
            // then.
            if (!show) hasHandedOn = GetActiveWindow() != this;
        }
    };
    Page first, second;
    for (const DialogResult answer : {DialogResult::Ok, DialogResult::Cancel}) {
        Watched form(&first);
        const auto end = [&form, answer] {
            form.SetForegroundWindow();
            input::Settle();
            form.EndDialog(answer);
        };
        // The message of the second window keeps the nested loop open while the form beneath it
        // ends. The last step ends that message, so Run can return.
        input::Run(form, {[&second] { ShowMessage(&second, "Beside it"); }, end, AnswerLowest});
        EXPECT_TRUE(form.hasHandedOn) << static_cast<int>(answer);
    }
}

TEST(Dialog, WhatFollowsAnAnswerOnlyAfterAnotherDialogIsAsOldAsTheAnswer)
{
    // Far more milliseconds than the test itself takes, so a delay of this size can only stem from
    // the age given to the answer.
    constexpr int kLate = 10'000;
    Page first, second;
    Part asking(first);
    const auto answer = [](int age) {
        return [age] {
            // Makes what follows in this scope count as the handling of a press that was made so
            // many milliseconds ago.
            const Presses::Handling press(Presses::Origin{GetTickCount() - age});
            AnswerLowest();
        };
    };
    // The lower message gets an answer that is ten seconds old, the upper one a fresh answer. Only
    // after the second can the code behind the first go on, and its delay has to be measured from
    // its own answer.
    input::During({[&second] { ShowMessage(&second, "Beside it"); }, answer(kLate), answer(0)}, [&asking] {
        input::Click(asking, CPoint{5, 5});
    });
    EXPECT_GE(asking.delay, kLate) << "it would order at the prices of now";
}

TEST(Dialog, ThatHasComeByItselfLeavesTheKeyboardWhereHeWorked)
{
    Page first, second;
    Part other(first), work(second);
    // He works in the second window while his clicks ask about the first, so the owner of the
    // message and the place to which the keyboard must return are different windows.
    work.asksAbout = &first;
    const auto tellOf = [](CWnd& owner) { return [&owner] { ShowMessage(&owner, "The order was refused"); }; };
    const auto enter = [] { input::PressKey(VK_RETURN); };
    class Order : public Form
    {
    public:
        using Form::Form;

    protected:
        // Opens the notice before the order itself closes. His answer to one dialog thereby brings
        // up the next, and he has to get back to his work after both.
        void OnOK() override
        {
            ShowMessage(GetParent(), "The order was refused");
            Form::OnOK();
        }
    };
    const auto ask = [&work] { input::Click(work, CPoint{5, 5}); };
    const auto minimize = [&] { second.SetWindowPlacement({ShowState::Minimized, second.GetWindowRect()}); };
    const auto goOn = [&second] { second.SetForegroundWindow(); };
    const auto comeBack = [&] {
        // The window is blocked by its message, so the click cannot reach the part. It still tells
        // that he has turned to this window and no longer works in the other.
        input::Click(other, CPoint{5, 5}); // which is blocked
        GetOpenDialogs().back()->SetForegroundWindow();
    };
    const auto workBeside = [&] {
        first.SetForegroundWindow();
        input::Settle();
        input::PressKey(VK_LEFT);
    };
    const auto pick = [] { GetOpenDialogs().back()->SetForegroundWindow(); };
    // Ending a message under his hands must not move him, so the active window is checked after
    // each of the two answers.
    const auto endBeside = [&second] {
        AnswerLowest();
        EXPECT_EQ(GetActiveWindow(), &second);
    };
    // The body opens the first message, the steps run while it is open, and the last column is the
    // part that has to get the next key. The row in which the second window is destroyed has to
    // stay the last, because each round begins by using that window.
    const struct {
        CString what;
        std::vector<std::function<void()>> steps;
        std::function<void()> body;
        const Part& next;
    } cases[] = {
        {"one message", {enter}, tellOf(first), work},
        {"a second one above it", {tellOf(second), enter, enter}, tellOf(first), work},
        {"a second one of the same window", {tellOf(first), enter, enter}, tellOf(first), work},
        {"the lower one is answered first", {tellOf(first), AnswerLowest, enter}, tellOf(second), work},
        {"his answer opens a second one", {enter, enter}, [&] { Order(&first).DoModal(); }, work},
        {"he has asked for it", {enter}, ask, work},
        {"he has asked for it, and it ends by itself", {goOn, AnswerLowest}, ask, work},
        {"so does one beneath another", {tellOf(first), goOn, endBeside, endBeside}, ask, work},
        {"he has put his window away", {minimize, enter}, tellOf(first), other},
        {"he has come back to its window", {goOn, comeBack, enter}, tellOf(first), other},
        {"he has come back to it", {workBeside, pick, enter}, tellOf(second), work},
        {"his window has gone", {[&] { second.DestroyWindow(); }, enter}, tellOf(first), other},
    };
    for (const auto& [what, steps, body, next] : cases) {
        // Sets the same start for each row: the part in the first window would have the focus
        // there, the second window is back to its normal size, and he works in it. Without this a
        // row would inherit the state of the one before.
        other.SetFocus();
        second.SetWindowPlacement({ShowState::Normal, second.GetWindowRect()});
        second.SetForegroundWindow();
        work.SetFocus();
        input::Settle();
        input::During(steps, body);
        input::Settle();
        const int before = next.keys;
        input::PressKey(VK_LEFT);
        // Exactly one more, so the key has neither gone to another part nor arrived twice.
        EXPECT_EQ(next.keys, before + 1) << what;
    }
}

// Else Delete, with which he takes back a figure there, cancels the order about which he was asked.
TEST(Dialog, ThatEndsByItselfLeavesTheKeyboardWhereHeHasWorkedSince)
{
    Page first, second;
    Part asking(first), work(second);
    // He leaves the message open and goes on in the second window. When it then ends without his
    // doing, the focus has to stay where his last key went, not return to the window where he was
    // asked.
    const auto workOn = [&work] {
        work.GetTopLevel()->SetForegroundWindow();
        work.SetFocus();
        input::Settle();
        input::PressKey(VK_LEFT);
    };
    first.SetForegroundWindow();
    input::Settle();
    input::During({workOn, AnswerLowest}, [&asking] { input::Click(asking, CPoint{5, 5}); });
    input::Settle();
    EXPECT_TRUE(work.HasFocus());
}

// Of two main windows that fill the screen the other one would come up, and take his next order.
TEST(Dialog, LeavesHimInItsWindowWhenHeHasComeBackToThat)
{
    Page first, second, third;
    Ladder ladder;
    Part asking(first), inSecond(second), inThird(third), inLadder(ladder);
    CWnd tornOff;
    // A window of its own that belongs to the second one, so working in it is not the same as
    // working in the second window.
    tornOff.Create({.parent = &second, .rect = {0, 0, 300, 200}, .style = WS_POPUP | WS_VISIBLE});
    Part inPane(tornOff);
    const auto goTo = [](CWnd& window) {
        input::SwitchTo(window);
        input::Settle();
    };
    // Returns a step for the list. The click opens a message from that part, so the following
    // steps run with one more dialog open.
    const auto clickIn = [&goTo](Part& part) {
        return [&] {
            goTo(*part.GetTopLevel());
            input::Click(part, {5, 5}); // asks something there
        };
    };
    const auto workIn = [&goTo](Part& part) {
        return [&] {
            goTo(*part.GetTopLevel());
            part.SetFocus();
            input::PressKey(VK_LEFT);
        };
    };
    const auto leave = [] { input::PressKey(VK_ESCAPE); };
    // He switches to the window and not to its dialog. The window is blocked, so the step waits
    // until a dialog has become active in its stead.
    const auto comeBack = [&] {
        input::SwitchTo(first);
        EXPECT_TRUE(Await([] { return dynamic_cast<CDialog*>(GetActiveWindow()); }));
    };
    // He goes to the newest dialog directly. The window to which it belongs has to come up with
    // it, or he would answer a question about something that another window hides.
    const auto pick = [&] {
        EXPECT_EQ(input::FindTopAfter([&] { goTo(*GetOpenDialogs().back()); }), &first) << "he sees it beneath that";
    };
    const auto askMore = [] { ShowMessage(GetOpenDialogs().front(), "Sure?", MB_YESNO); };
    // Each row starts with a question opened by a click in the first window and ends there too,
    // whatever he has visited meanwhile. Rows that open a second dialog and leave it open need one
    // more answer at their end, or During would not return.
    const struct {
        CString what;
        std::vector<std::function<void()>> steps;
    } cases[] = {
        {"he was in another window", {workIn(inSecond), comeBack, leave}},
        {"and opened a dialog there", {clickIn(inSecond), leave, comeBack, leave}},
        {"which is still open", {clickIn(inSecond), comeBack, leave, AnswerLowest}},
        {"and in a third one", {workIn(inSecond), clickIn(inThird), leave, comeBack, leave}},
        {"in a torn-off pane", {clickIn(inPane), leave, comeBack, leave}},
        {"in a ladder", {clickIn(inLadder), leave, comeBack, leave}},
        {"he is asked something more", {askMore, workIn(inSecond), comeBack, leave, AnswerLowest}},
        {"he has come by a notice", {workIn(inSecond), [&first] { BringForward(first); }, leave}},
        {"he has come to the dialog itself", {workIn(inSecond), pick, leave}},
        {"from a torn-off pane", {workIn(inPane), pick, leave}},
        {"from a ladder", {workIn(inLadder), pick, leave}},
        {"to what that asks", {askMore, workIn(inSecond), pick, leave, AnswerLowest}},
    };
    for (const auto& [what, steps] : cases) {
        goTo(first);
        input::During(steps, [&asking] { input::Click(asking, {5, 5}); });
        input::Settle();
        EXPECT_EQ(GetActiveWindow(), &first) << what;
    }
    tornOff.DestroyWindow();
}

// He meant its window, and would never hear that his order did not go out.
TEST(Dialog, ARefusalThatHeHasNotReadStaysInSightWhenHePutsItsWindowAway)
{
    Page owner;
    // The same steps with opposite results. A refusal that is unread becomes topmost when its
    // window is minimized and withstands an attempt to close it; one that was seen does neither.
    for (const bool isRead : {false, true}) {
        const auto minimise = [&] {
            if (isRead) Presses::Get().SeeAll();
            owner.SetWindowPlacement({ShowState::Minimized, owner.GetWindowPlacement().normal});
            input::Settle();
            EXPECT_NE(IsAnyTopmost(), isRead); // or else the desktop hides it too
        };
        const auto close = [&] {
            if (isRead) Presses::Get().SeeAll();
            input::Close(*GetOpenDialogs().back());
        };
        const auto answer = [&] {
            EXPECT_EQ(GetOpenDialogs().empty(), isRead);
            // Ends the one that withstood the closing, so that the unread case returns too.
            if (!GetOpenDialogs().empty()) GetOpenDialogs().back()->EndDialog(DialogResult::Ok);
        };
        const input::Hurry customer;
        input::During({minimise, close, answer}, [&owner] { ShowMessage(&owner, "The order was refused"); });
        // Undoes the minimizing, so the second round starts with the window in sight again.
        owner.SetWindowPlacement({ShowState::Normal, owner.GetWindowPlacement().normal});
    }
}

// The desktop tells a moment later that the answered one has gone.
TEST(Dialog, AnsweredBeneathAnotherItLeadsOnOnlyOnce)
{
    Page first, second;
    Part other(first), work(second);
    for (const bool isOfSameWindow : {true, false}) {
        second.SetForegroundWindow();
        work.SetFocus();
        input::Settle();
        const auto answer = [&] {
            // A copy, not the live list: the lower dialog leaves that list when it ends, and the
            // upper one is still needed under its old index.
            const std::vector<CDialog*> open = GetOpenDialogs();
            open[0]->SetForegroundWindow();
            input::Settle();
            const input::Hurry desktop;
            open[0]->EndDialog(DialogResult::Ok);
            const std::int64_t answered = GetTickCount();
            // Waits more than 200 milliseconds for late news of the dialog that has gone. Only
            // then is it certain that such news has not taken the keyboard from the one that is
            // left.
            EXPECT_TRUE(Await([answered] { return GetTickCount() - answered > 200; }));
            EXPECT_EQ(GetActiveWindow(), open[1]);
            open[1]->EndDialog(DialogResult::Ok);
        };
        // Opens the second message inside the loop of the first, once for the same window and once
        // for the other, as the way back may differ.
        const auto tellAgain = [&] {
            input::During({answer}, [&] { ShowMessage(isOfSameWindow ? &first : &second, "The order was refused"); });
        };
        input::During({tellAgain}, [&first] { ShowMessage(&first, "The order was refused"); });
        input::Settle();
        EXPECT_TRUE(work.HasFocus());
    }
}

TEST(Dialog, AQuestionOfADialogLeadsBackToThatAlsoWhenHeHasBeenElsewhere)
{
    class Settings : public Form
    {
    public:
        using Form::Form;

    protected:
        // Does not call the base, so Enter asks a question and leaves the settings open. That is
        // what makes it possible to check where the question leads back to.
        void OnOK() override { ShowMessage(this, "Sure?", MB_YESNO); }
    };
    Page owner, page;
    Settings settings(&owner);
    // Goes to an unrelated page and returns to the question before answering it. The page was the
    // last other window he was in, yet the answer has to lead to the settings.
    const auto visit = [&page] {
        CWnd& question = *GetActiveWindow();
        page.SetForegroundWindow();
        input::Settle();
        question.SetForegroundWindow();
        input::Settle();
        input::PressKey(VK_RETURN);
    };
    const auto look = [&settings] {
        EXPECT_EQ(GetActiveWindow(), &settings);
        settings.EndDialog(DialogResult::Ok);
    };
    input::Run(settings, {[] { input::PressKey(VK_RETURN); }, visit, look});
}

TEST(Dialog, LeavesTheKeyboardToItsOwnerAlsoWhenThatIsActiveAlready)
{
    Page owner;
    Form form(&owner);
    // The form is hidden and the owner brought to the front before the form ends. No change of the
    // active window is left to happen then, and still the owner has to have the focus.
    input::Run(form, {[&] {
                   form.ShowWindow(false);
                   owner.SetForegroundWindow();
                   input::Settle();
                   form.EndDialog(DialogResult::Ok);
               }});
    input::Settle();
    EXPECT_TRUE(owner.HasFocus());
}

// The desktop hears of each time, and might keep to the one between.
TEST(Dialog, OneThatHasToBePlacedFirstIsShownOnce)
{
    class Placed : public Form
    {
    public:
        ~Placed() override { DestroyWindow(); }
        std::vector<bool> shown;

    protected:
        // Notes each call, so showing, hiding and showing again would leave three entries where
        // one is expected.
        void OnShowWindow(bool show) override { shown.push_back(show); }
    };
    Placed form;
    // Created without being shown. Placing it must not count as showing, so the list is still
    // empty after the move.
    ASSERT_TRUE(form.CreateModeless(false));
    form.MoveWindow({40, 30, 330, 204});
    EXPECT_TRUE(form.shown.empty());
    form.ShowWindow(true);
    EXPECT_EQ(form.shown, std::vector{true});
}

TEST(Dialog, ASecondClickOnWhatHasClosedItDoesNothing)
{
    Form form;
    form.CreateModeless();
    // The first click closes the form under the pointer, and the second one of the pair finds the
    // button gone.
    input::DoubleClick(*form.GetDlgItem(ControlId<CButton>{1}), {5, 5});
    EXPECT_FALSE(form.IsWindowVisible());
}

TEST(Dialog, IsNotHiddenByAPinnedWindow)
{
    Page owner;
    for (const unsigned isThere : {WS_VISIBLE, 0U}) { // or it comes up beside the question
        CWnd pinned;
        pinned.Create({.rect = {0, 0, 300, 200}, .style = isThere, .topmost = true});
        ShowBesideWork(pinned);
        Form form(&owner);
        input::Run(form, {[&] {
                       // Shown and hidden again, the pinned window can no longer account for a
                       // topmost window. What remains is the form, which had to be raised because
                       // of it.
                       pinned.ShowWindow(true);
                       pinned.ShowWindow(false);
                       EXPECT_TRUE(IsAnyTopmost()); // the dialog is left
                       form.EndDialog(DialogResult::Ok);
                   }});
        pinned.DestroyWindow();
    }
}

TEST(Dialog, StaysBehindWhatHeHasTurnedTo)
{
    Page owner, page;
    for (const unsigned isThere : {WS_VISIBLE, 0U}) { // beside a pinned window, or one comes up
        CWnd pinned;
        pinned.Create({.rect = {0, 0, 300, 200}, .style = isThere, .topmost = true});
        ShowBesideWork(pinned);
        Form form(&owner);
        input::Run(form,
                   {[&] { page.SetForegroundWindow(); },
                    [&] {
                        pinned.ShowWindow(true);
                        pinned.ShowWindow(false);
                        EXPECT_FALSE(IsAnyTopmost()) << "a click on the page would answer it";
                        form.EndDialog(DialogResult::Ok);
                    }});
        pinned.DestroyWindow();
    }
}

// As after a mode that hides them all.
TEST(Dialog, ThatComesBackWithItsOwnerLeavesTheKeyboardWhereHeIsLed)
{
    Page owner, page;
    Form form(&owner);
    const auto comeBack = [&] {
        // Hides the three and then shows them in the same order, so the form is the last to
        // appear. Without restraint it would have the keyboard, although he is led to the page.
        for (const bool isShown : {false, true})
            for (CWnd* const each : std::initializer_list<CWnd*>{&page, &owner, &form})
                each->ShowWindow(isShown);
        page.SetForegroundWindow();
        input::Settle();
        EXPECT_EQ(GetActiveWindow(), &page);
        form.EndDialog(DialogResult::Ok);
    };
    input::Run(form, {comeBack});
}

// His next Enter would send the order that he has left there.
TEST(Dialog, LeftOpenInALadderItIsOnCancelOnceNothingElseIsInSight)
{
    Ladder ladder;
    Form question(&ladder);
    // The page lives only in this step. When it is destroyed, the question is what is left in
    // front, without his having chosen it.
    const auto workElsewhere = [] {
        Page other;
        other.SetForegroundWindow();
        input::Settle();
    };
    const auto check = [&question] {
        // The number of a button is the value of its result, so the focus can be compared with
        // Cancel directly.
        EXPECT_EQ(GetFocusId(), static_cast<int>(DialogResult::Cancel));
        question.EndDialog(DialogResult::Ok);
    };
    input::Run(question, {workElsewhere, check});
}

TEST(Dialog, ThatHeIsLedToLeadsBackIntoNoLadder)
{
    Ladder first;
    Page form;
    form.SetForegroundWindow();
    input::Settle();
    Form question(&form);
    const auto trade = [&] {
        first.SetForegroundWindow();
        input::Settle();
        Ladder second;
        second.SetForegroundWindow();
        input::Settle();
        const input::Hurry atOnce;
        second.DestroyWindow();
        // Passes over the ladder on the way to the question. This must not be taken for a visit of
        // his, or the question would lead back into the ladder when it ends.
        for (CWnd* const each : std::initializer_list<CWnd*>{&first, &question}) { // as the desktop does on the way
            each->SetForegroundWindow();
            input::Settle();
        }
    };
    const auto cancel = [&question] {
        EXPECT_EQ(GetActiveWindow(), &question);
        input::PressKey(VK_ESCAPE);
    };
    input::Run(question, {trade, cancel});
    input::Settle();
    EXPECT_EQ(GetActiveWindow(), &form);
}

// As the desktop does on the way, unless he has turned to it there.
TEST(Dialog, BehindAClosedWindowLeadsIntoALadderOnlyWhereHeHasPressedThere)
{
    for (const bool isPressed : {false, true}) {
        Page form;
        Ladder ladder;
        for (CWnd* const each : std::initializer_list<CWnd*>{&form, &ladder}) {
            each->SetForegroundWindow();
            input::Settle();
        }
        {
            // In a scope of its own, so both the window and the hurry are over before the ladder
            // is clicked or the message appears.
            Ladder closed;
            closed.SetForegroundWindow();
            input::Settle();
            const input::Hurry atOnce;
            closed.DestroyWindow();
            ladder.SetForegroundWindow();
            input::Settle();
        }
        if (isPressed) input::Click(ladder, {5, 5});
        // The ladder has become active both times, but only a press there shows that he meant it.
        // With it the message leads back to the ladder, without it to the form in which he was
        // before.
        input::During({[] { input::PressKey(VK_RETURN); }}, [&form] { ShowMessage(&form, "It goes on"); });
        input::Settle();
        EXPECT_EQ(GetActiveWindow(), isPressed ? &ladder : &form);
    }
}

TEST(Dialog, PutAwayRightBehindAClosedWindowLeadsIntoNoLadder)
{
    Page page, form;
    Ladder ladder, closed;
    // The order in which they are brought to the front is the order of his visits. After the
    // closed one and the form, the ladder comes next, then the page.
    for (CWnd* const each : std::initializer_list<CWnd*>{&page, &ladder, &form, &closed}) {
        each->SetForegroundWindow();
        input::Settle();
    }
    const input::Hurry atOnce;
    closed.DestroyWindow();
    input::Settle();
    EXPECT_EQ(GetActiveWindow(), &form);
    form.ShowWindow(false);
    ladder.SetForegroundWindow();
    // The ladder is passed over in favour of the page, which he visited earlier. This may happen a
    // moment after the call, so it is awaited.
    EXPECT_TRUE(Await([&page] { return GetActiveWindow() == &page; }));
}

TEST(Dialog, StaysInFrontOfWhatFloatsBesideItsOwner)
{
    CWnd owner, floating;
    owner.Create({.rect = {0, 0, 300, 200}, .style = WS_VISIBLE});
    // Has the same owner as the form but is no part of it. It stays enabled, so a click could
    // bring it to the front, and the form has to take the place back.
    floating.Create({.parent = &owner, .rect = {50, 50, 150, 150}, .style = WS_POPUP | WS_VISIBLE});
    Form form(&owner);
    input::Run(form,
               {[&] { floating.SetForegroundWindow(); }, // as a click on it does
                [&] {
                    EXPECT_EQ(GetActiveWindow(), &form);
                    form.EndDialog(DialogResult::Ok);
                }});
    owner.DestroyWindow();
}

TEST(Dialog, IsInFrontAgainWhenAWindowBesideItHasEnded)
{
    Page owner;
    Form modal(&owner), beside(&owner);
    // Shows that the second form was active at all. Without it, the check that the first is in
    // front again would pass even if it had never lost its place.
    bool wasBeside = false;
    const auto result = input::Run(modal,
                                   {[&] { beside.CreateModeless(); },
                                    [&] {
                                        wasBeside = GetActiveWindow() == &beside;
                                        beside.DestroyWindow();
                                    },
                                    [&] { EXPECT_EQ(GetActiveWindow(), &modal); },
                                    [&owner] { ShowMessage(&owner, "Again?"); },
                                    [] { input::AnswerBox(DialogResult::Ok); },
                                    [&] {
                                        EXPECT_EQ(GetActiveWindow(), &modal);
                                        modal.EndDialog(DialogResult::Ok);
                                    }});
    EXPECT_TRUE(wasBeside);
    EXPECT_EQ(result, DialogResult::Ok);
}

TEST(Dialog, IsNotAnsweredByAFurtherClickWhereOneHasOpenedIt)
{
    class Opener : public CWnd
    {
    public:
        Opener() { Create({.rect = {0, 0, 400, 300}, .style = WS_VISIBLE}); }
        ~Opener() override { DestroyWindow(); }
        std::vector<DialogResult> answers;

    protected:
        // Opens the question as the button is let go, so a further click right afterwards falls on
        // whatever has come up under the pointer.
        void OnLButtonUp(Keys, CPoint) override { answers.push_back(ShowMessage(this, "Sure?", MB_YESNO)); }
    };
    // Eight pixels apart in both directions. A second tap with a finger rarely hits the same spot,
    // and it has to be ignored as well.
    constexpr CPoint kAt{5, 5}, kNearby{13, 13};
    const auto getYes = [] { return GetActiveWindow()->GetDlgItem(static_cast<int>(DialogResult::Yes)); };
    const auto leave = [] { input::PressKey(VK_ESCAPE); };
    Opener opener;
    CPoint under;
    // The first run finds out which point of the window lies beneath the Yes button. The later
    // runs click there, so that their second press would hit Yes if it were let through.
    const auto look = [&] {
        under = opener.ScreenToClient(getYes()->ClientToScreen(kAt));
        leave();
    };
    std::optional<input::Hurry> customer;
    const auto open = [&](const std::function<void()>& press) {
        // Set right before the press that opens the question, so the haste covers that press and
        // the one that follows.
        customer.emplace(); // until now he had time
        press();
    };
    const auto clickAgain = [&] { input::Click(*getYes(), kAt); };
    const auto clickLate = [&] {
        // The program has been slow in between, and the second click is still one that he made
        // before he could have read the question.
        customer->AwaitSlowProgram();
        clickAgain();
    };
    input::During({look}, [&] { open([&] { input::Click(opener, kAt); }); });
    for (const auto& step : {std::function<void()>(clickAgain), std::function<void()>(clickLate)})
        input::During({step, leave}, [&] { open([&] { input::Click(opener, under); }); });
    input::During({[&] { input::TapFinger(*getYes(), kNearby); }, leave},
                  [&] { open([&] { input::TapFinger(opener, under); }); });
    // One No from the first run, two from the clicks and one from the finger: Escape gives No each
    // time, and a single Yes would show that a further press got through.
    EXPECT_EQ(opener.answers, std::vector(4, DialogResult::No));
}

TEST(Dialog, IsNotAnsweredByFurtherTapsOnTheKeyThatHasOpenedIt)
{
    class Asking : public Form
    {
    public:
        std::vector<DialogResult> answers;

    protected:
        void OnOK() override { answers.push_back(ShowMessage(this, "Sure?", MB_YESNO)); }
        void OnContextMenu(CPoint onScreen) override
        {
            CMenu menu;
            menu.Append("Ask", {kMenuChoices.first});
            if (menu.ChooseFromPopupMenu(onScreen, *this)) OnOK();
        }
    };
    Asking form;
    std::optional<input::Hurry> customer;
    const auto tap = [](int key) {
        // Begins with a release, because the choice from the menu leaves Enter held down. Where
        // the key is not down, this first event has nothing to end.
        for (const bool isDown : {false, true, false})
            input::HoldKey(key, isDown);
    };
    // Enter in the name field opens the question by way of OnOK. The two taps that follow in the
    // next step must not answer it.
    const auto begin = [&] {
        input::Click(form.nameEdit, {5, 5}); // he knows where he is
        customer.emplace();
        tap(VK_RETURN);
    };
    const auto hurry = [&] {
        tap(VK_RETURN);
        tap(VK_RETURN);
    };
    const auto choose = [&] {
        input::PressKey(VK_DOWN);
        // Only the press; its release arrives with the first tap of the next step, when the
        // question has already come up.
        input::HoldKey(VK_RETURN, true);
    };
    const auto leave = [&] { // he thinks better of it, while its last parts are still coming
        customer.emplace();
        TellOfChange(*GetActiveWindow());
        tap(VK_ESCAPE);
    };
    input::Run(form,
               {begin,
                hurry,
                leave,
                [&] {
                    // The second round opens the same question from a menu, where the key that
                    // chose the entry is the one that must not answer.
                    input::Click(form, {5, 5}, input::Button::Right);
                },
                choose,
                hurry,
                leave,
                [&] { form.EndDialog(DialogResult::Ok); }});
    // One answer from each round, both by Escape. A tap of Enter that got through would have stood
    // here as Yes.
    EXPECT_EQ(form.answers, std::vector(2, DialogResult::No));
}

// A chart may open a dialog while prices keep coming in: they must not wait for the user.
TEST(Dialog, MessagesGoOnBehindIt)
{
    static constexpr Message<void(int)> kNumber{0x501};
    class Counter : public CWnd
    {
    public:
        Counter()
        {
            On(kNumber, &Counter::OnNumber);
            Create({});
        }
        ~Counter() override { DestroyWindow(); }
        void OnNumber(int number)
        {
            // Noted before the question is asked. Otherwise 1 would be entered only after the
            // answer, behind the two that arrive meanwhile.
            seen.push_back(number);
            if (number == 1) answer = ShowMessage(this, "Go on?", MB_YESNO | MB_ICONQUESTION);
        }
        std::vector<int> seen;
        DialogResult answer{};
    };
    Counter counter;
    // Posted, not sent, so the three wait in the queue. Handling the first opens the dialog, and 2
    // and 3 can be handled only by the loop of that dialog.
    for (int i = 1; i <= 3; ++i)
        PostMessage(counter.GetSafeHwnd(), kNumber(i));
    std::vector<int> seenBehind;
    input::During({[&] {
                      // Copied before the answer is given, which proves that the numbers came in
                      // while the dialog was open and not after it.
                      seenBehind = counter.seen;
                      input::AnswerBox(DialogResult::Yes);
                  }},
                  [] { input::Settle(); });
    EXPECT_EQ(seenBehind, (std::vector{1, 2, 3}));
    EXPECT_EQ(counter.answer, DialogResult::Yes);
}

TEST(MessageBox, CanBeAskedForByAnotherThread)
{
    DialogResult answer{};
    std::thread worker([&] { answer = ShowMessage(nullptr, "From afar", MB_RETRYCANCEL); });
    // This thread has to attend to the box while the worker waits for its result. Joining first
    // would leave both waiting for each other, and the answer is read only after the join, when
    // the worker can no longer write it.
    EXPECT_EQ(input::AwaitBox(DialogResult::Retry), "From afar");
    worker.join();
    EXPECT_EQ(answer, DialogResult::Retry);
}
} // namespace
