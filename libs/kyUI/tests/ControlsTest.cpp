/*
 * Drives the shared controls as a user would, with simulated keys and mouse, and compares what
 * they show, store or report with fixed expectations. Most tests open a Form, a small modeless
 * dialog whose handlers write into one public counter; the others run or open a dialog directly.
 * Input is followed by a settling step wherever posted messages have to arrive before a check. The
 * language texts are loaded once for the whole program, before the first test.
 */
#include "edition/Language.h"
#include "kyUI/Buttons.h"
#include "kyUI/CaptionDlg.h"
#include "kyUI/CheckListSelectDlg.h"
#include "kyUI/GridButtonCtrl.h"
#include "kyUI/PeriodicPostThread.h"
#include "kyUI/SmallEdits.h"
#include "kyUI/SpinBox.h"
#include "resources/dialogs/Choices.h"
#include "testing/Looks.h"
#include "testing/Steps.h"
#include "ui/Clipboard.h"

namespace
{
// A failed assertion here is fatal, so Google Test runs no test at all instead of letting each
// fail for want of its texts.
struct Language : testing::Environment {
    void SetUp() override { ASSERT_NE(LoadLanguageLibrary(0), ""); }
};
// Google Test takes ownership of the object. The variable exists only so that registration happens
// during static initialisation, before the tests run.
[[maybe_unused]] const auto* const language = testing::AddGlobalTestEnvironment(new Language);

constexpr ControlId<CEdit> kAccount{10}, kFactor{11}, kPassword{12};
constexpr ControlId<CGridButtonCtrl> kGrid{13};
constexpr CommandId kButton{20};
constexpr Message<void(PeriodicTick)> kTick{1044};

// clicks has two meanings: the button and the tick add to it, while the grid overwrites it with
// the index of the cell. A test should therefore use one source at a time, or set it back first.
class Form : public CDialog
{
public:
    Form() : CDialog({0})
    {
        On(kButton, [this] { ++clicks; });
        On(kGrid, GBN_CLICKED, &Form::OnGrid);
        On(kTick, &Form::OnTick);
        CreateModeless();
        SetForegroundWindow();
        input::Settle();
    }
    ~Form() override { DestroyWindow(); }

    CBruxMaskEdit account{this, kAccount};
    CKYSpinBox box{this, kFactor};
    CBalloonEdit password{this, kPassword};
    int factor = 200;
    int clicks = 0;

private:
    const DialogTemplate* FindTemplate() const override
    {
        // The order of the controls is the order of the Tab key. The spin box comes first and has
        // the focus at the start, so tests type into it directly and reach the account with one
        // Tab.
        static const ControlTemplate controls[] = {{ControlKind::Number, kFactor.value, {10, 10, 110, 32}},
                                                   {ControlKind::Edit, kAccount.value, {10, 40, 110, 62}},
                                                   {ControlKind::Edit, kPassword.value, {10, 70, 110, 92}}};
        static const DialogTemplate form{.size = {320, 140}, .controls = controls};
        return &form;
    }
    // The value is a whole number with two implied decimals: 200 appears as "2.00", and the limits
    // 100 and 500 stand for 1.00 and 5.00.
    void DoDataExchange(CDataExchange& dx) override { DDX_SpinBox(dx, box, factor, {100, 500}, 2); }
    void OnGrid(int index) { clicks = index; }
    void OnTick(PeriodicTick) { ++clicks; }
};

TEST(MaskEdit, MasksTheCharactersBeforeTheHyphen)
{
    // Four characters are masked, counted back from the hyphen: "1234567-8" loses 4567. With no
    // hyphen, or with nothing before it, they are counted back from the end. A part of four or
    // fewer characters stays readable, as in "123-45". The last case has five Chinese characters
    // and keeps one, so characters count and not bytes.
    const std::pair<const char*, const char*> kCases[] = {{"1234567-8", "123****-8"},
                                                          {"12345678", "1234****"},
                                                          {"-1234567", "-123****"},
                                                          {"123-45", "123-45"},
                                                          {"1234", "1234"},
                                                          {"台北分公司-8", "台****-8"}};
    for (const auto& [text, masked] : kCases)
        EXPECT_EQ(CBruxMaskEdit::FormatText(text, 4), masked);
}

TEST(MaskEdit, AlwaysAnswersWithTheRealTextAndLetsNobodyCopyIt)
{
    Form form;
    form.account.AddMaskRange(0, 4, CBruxMaskEdit::Mode::BeforeHyphen);
    form.account.SetWindowText("1234567-8");
    // The qualified call reads what the edit control displays; the class's own GetWindowText, used
    // at the end, gives the real text.
    EXPECT_EQ(form.account.CEdit::GetWindowText(), "123****-8");

    // The known text on the clipboard shows whether copying did anything. Had Ctrl+C or Ctrl+X
    // changed it, the paste would not insert "77". Backspace takes off the 8, which gives
    // "1234567-77", unmasked as long as the field has the focus.
    SetClipboard({.text = "77"});
    input::PressKey(VK_TAB);
    input::PressKey('C', {.control = true});
    input::PressKey('X', {.control = true});
    input::PressKey(VK_END);
    input::PressKey(VK_BACK);
    input::PressKey('V', {.control = true});
    EXPECT_EQ(form.account.CEdit::GetWindowText(), "1234567-77");
    input::PressKey(VK_TAB);
    EXPECT_EQ(form.account.CEdit::GetWindowText(), "123****-77");
    EXPECT_EQ(form.account.GetWindowText(), "1234567-77");
}

TEST(SpinBox, ScalesItsValueAndRefusesWhatIsOutOfRange)
{
    Form form;
    EXPECT_EQ(form.box.GetWindowText(), "2.00");
    input::Type("1.14");
    // One step is the last decimal, so 1.14 becomes 1.15. In binary floating point 1.15 * 100 lies
    // just below 115, and cutting it off instead of rounding would give 114.
    input::PressKey(VK_UP);
    EXPECT_TRUE(form.FromControls());
    EXPECT_EQ(form.factor, 115);

    form.box.SelectAll();
    input::PressKey(VK_DELETE);
    // The message box holds up FromControls until it is answered, so the answer has to be arranged
    // beforehand. The refused empty field leaves factor at 115.
    input::During({[] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), "请输入 1.00 到 5.00 之间的数值。"); }},
                  [&] { EXPECT_FALSE(form.FromControls()); });
    EXPECT_EQ(form.factor, 115);
}

TEST(BalloonEdit, WarnsOfCapsLock)
{
    Form form;
    form.password.SetWarning("Caps Lock", "大写锁定已开启,密码可能输入错误。");
    form.password.SetFocus();
    // A capital letter that arrives without Shift is the sign of Caps Lock. The balloon is a child
    // window of the edit, and the small letter typed later removes it.
    SendMessage(form.password.GetSafeHwnd(), WM_CHAR("A"));
    ASSERT_EQ(form.password.GetChildren().size(), 1u);
    input::SavePicture(*form.password.GetChildren()[0], "balloon");
    input::Type("a");
    EXPECT_TRUE(form.password.GetChildren().empty());
}

TEST(TwoStateButton, IsClickedOnlyByAReleaseOnItAndNeverFlipsByItself)
{
    Form form;
    CKYTwoStateTextBtn button;
    button.Create(form, kButton.value, {150, 10, 200, 30});
    input::Click(button, {5, 5});
    input::Press(button, {5, 5});
    // The button is 50 wide, so x = 80 lies outside and the press is dropped. With the click on
    // the disabled button ignored too, only the first one counts. GetCheck stays false because
    // changing the state is left to the owner.
    input::Release(button, {80, 5});
    button.EnableWindow(false);
    input::Click(button, {5, 5});
    EXPECT_EQ(form.clicks, 1);
    EXPECT_FALSE(button.GetCheck());
    button.DestroyWindow();
}

TEST(IconButton, IsGreyWhenItIsDisabledAndNotBeneathADialog)
{
    Form form;
    CKYIconButton button;
    button.Create(form, kButton.value, {150, 10, 200, 30});
    button.SetWindowText("ABC");
    const CString usual = input::TakeLook(button);
    // A modal dialog disables its owner in the same way. The button must be repainted before the
    // second look, or the comparison would only see the old picture.
    form.EnableWindow(false);
    button.Invalidate();
    EXPECT_EQ(input::TakeLook(button), usual);
    form.EnableWindow(true);
    button.EnableWindow(false);
    EXPECT_NE(input::TakeLook(button), usual);
    button.DestroyWindow();
}

TEST(GridButtons, AClickNamesTheCellThatIsSeenAfterScrolling)
{
    Form form;
    CGridButtonCtrl grid;
    grid.Create(form, kGrid.value, {130, 10, 310, 110});
    grid.Init(3, 2);
    for (int index = 0; index < 40; ++index)
        grid.SetGridInfo(index, Format("台指%d", index), index == 7);
    input::Wheel(grid, {5, 5}, -2);
    // With three columns on a width of 180, x = 70 falls into column 1. The wheel has moved two
    // rows out of sight, so the cell is 2 * 3 + 1 = 7.
    input::Click(grid, {70, 5});
    EXPECT_EQ(form.clicks, 7);
    input::SavePicture(form, "shared-controls");
    grid.DestroyWindow();
}

TEST(PeriodicPostThread, LeavesNoBacklogAndEndsWhileSuspended)
{
    Form form;
    CPeriodicPostThread thread;
    // Without a window to post to, the thread must refuse to start.
    EXPECT_FALSE(thread.Start({}, kTick, 1));
    ASSERT_TRUE(thread.Start(form.GetSafeHwnd(), kTick, 1));
    while (form.clicks < 3)
        input::AwaitMessage(), input::Settle();
    form.clicks = 0;
    // No message is handled during this wait, although many periods pass. A tick posted for each
    // would pile up, so at most one may be left when the queue is emptied below.
    CEvent().Wait(100); // a window that is busy
    thread.Suspend();
    // Stopping has to wake the suspended thread; otherwise the test would hang here.
    thread.Stop();
    input::Settle();
    EXPECT_LE(form.clicks, 1);
}

TEST(CheckListSelectDlg, NeedsOneTickAndLeavesDisabledItemsOut)
{
    using enum CCheckListSelectDlg::State;
    using Results = std::vector<std::pair<CString, bool>>;
    CCheckListSelectDlg dialog(nullptr);
    int complaints = 0;
    dialog.SetItems({{"A", Checked}, {"B", Unchecked}, {"C", Disabled}});
    dialog.SetEmptyChoiceHandler([&] { ++complaints; });
    // Before the dialog has run, unticked items are listed with false, while the disabled one is
    // missing altogether.
    EXPECT_EQ(dialog.GetResults(), (Results{{"A", true}, {"B", false}}));
    const auto tickAndConfirm = [&](int row, bool checked) {
        dialog.GetDlgItem(dialog::CheckListSelect::Items)->SetCheck(row, checked);
        input::PressKey(VK_RETURN);
    };
    // The first step unticks A, so nothing is chosen: the handler is called and the dialog stays
    // open. Only then can the second step tick B and close it with Ok.
    EXPECT_EQ(input::Run(dialog, {[&] { tickAndConfirm(0, false); }, [&] { tickAndConfirm(1, true); }}),
              DialogResult::Ok);
    EXPECT_EQ(complaints, 1);
    EXPECT_EQ(dialog.GetResults(), (Results{{"B", true}}));
}

TEST(CaptionDlg, IsMovedAndClosedByItsOwnCaption)
{
    COwnerDrawCaptionDlg dialog(dialog::CheckListSelect::Id);
    ASSERT_TRUE(dialog.CreateModeless());
    dialog.SetForegroundWindow();
    input::Settle();
    EXPECT_TRUE(dialog.IsCaptionActive());
    const CRect before = dialog.GetWindowRect();
    input::Press(dialog, {60, 14});
    input::Move(dialog, {100, 44});
    // Positions are relative to the dialog, which has followed the pointer by (40, 30). The
    // pointer at (100, 44) is therefore over (60, 14) again.
    input::Release(dialog, {60, 14});
    EXPECT_EQ(dialog.GetWindowRect(), before.Offset({40, 30}));
    input::SavePicture(dialog, "caption-dialog");
    // The closing button lies just to the right of the caption area.
    input::Click(dialog, {dialog.GetCaptionRect().right + 12, 14});
    input::Settle();
    EXPECT_FALSE(dialog.GetSafeHwnd());
}

TEST(CaptionDlg, TabGoesThroughItsButtonsFromLeftToRight)
{
    struct Titled : COwnerDrawCaptionDlg {
        Titled() : COwnerDrawCaptionDlg(dialog::CheckListSelect::Id) {}
        bool OnInitDialog() override
        {
            // The base class sets up its caption first; the two stops are then added in the order
            // in which Tab should reach them.
            COwnerDrawCaptionDlg::OnInitDialog();
            first = &AddCaptionStop({31}, {}, {});
            second = &AddCaptionStop({32}, {}, {});
            return true;
        }
        CWnd* first = nullptr;
        CWnd* second = nullptr;
    } dialog;
    ASSERT_TRUE(dialog.CreateModeless());
    dialog.SetForegroundWindow();
    input::Settle();
    dialog.first->SetFocus();
    input::PressKey(VK_TAB);
    EXPECT_TRUE(dialog.second->HasFocus());
    EXPECT_LT(dialog.first->GetWindowRect().left, dialog.second->GetWindowRect().left);
    dialog.DestroyWindow();
}
} // namespace
