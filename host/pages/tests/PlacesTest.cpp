/*
 * Checks what can be done to the places of a page: dragging the bars between them, undoing that,
 * splitting, deleting, enlarging and pasting copied tabs. Tests compare the rectangles from
 * GetRects and the short text from Describe before and after a step. Commands work on the active
 * place, so Click or ActivatePaneFrameOf comes first where another place is meant. Several tests
 * show the page again from its own model or saved text, which proves that the result is stored and
 * not just on screen.
 */
#include "PageViewFixture.h"
#include "pages/PageFiles.h"
#include "pages/PaneClipboard.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/Pages.h"
#include "resources/texts/Pages.h"
#include "ui/Clipboard.h"

namespace
{
class Places : public PageView
{
protected:
    // In the order of the places, so two equal lists also mean the same number and order.
    std::vector<CRect> GetRects() const
    {
        std::vector<CRect> rects;
        for (const CPaneFrame* const frame : GetView().GetPaneFrames())
            rects.push_back(frame->GetWindowRect());
        return rects;
    }
    // Grips the bar to the right of a place by that place's rim.
    void DragBar(
        int place, int by, const std::function<void()>& beforeRelease = [] {}) const
    {
        const CWnd& view = GetView();
        const CRect rect = GetFrame(place).GetWindowRect();
        // One pixel inside the right edge of the frame. The rectangle is in screen coordinates,
        // the mouse input in those of the view.
        const CPoint from = view.ScreenToClient({rect.right - 1, rect.CenterPoint().y});
        input::Press(view, from);
        // The 5 downwards goes along the bar and must have no effect, which makes DragBar(0, 0) a
        // drag that moves nothing.
        input::Move(view, from + CPoint{by, 5});
        // Runs with the button still down, to look at the drag or to break it off.
        beforeRelease();
        input::Release(view, from + CPoint{by, 5});
        input::Settle();
    }
    int GetWidth(int place) const { return GetFrame(place).GetClientRect().Width(); }

    void PasteSpecial(ControlId<CButton> choice, Steps then = {}) const
    {
        // The choice in the dialog comes before any message box the paste may raise, so it goes in
        // front of the caller's steps.
        then.insert(then.begin(), [choice] {
            GetDialog().GetDlgItem(choice)->Click();
            input::SavePicture(GetDialog(), "paste-special");
            input::PressKey(VK_RETURN);
        });
        Run(cmd::PasteSpecial, std::move(then));
    }
    static CString MakeTabs(int count) { return Join(std::vector<CString>(count, "T"), ","); }
};

TEST_F(Places, FollowADraggedBarAndAreSavedAsTheyStand)
{
    // The setting decides whether the places move during the drag or at its end. The result must
    // be the same both ways.
    for (const bool followAtOnce : {false, true}) {
        GetAppSettings().placesFollowBars = followAtOnce;
        Show("A B C");
        EXPECT_EQ(GetDoc().GetModifiedLevel(), ModifiedLevel::None);
        const std::vector<CRect> before = GetRects();
        DragBar(0, 40, [&] {
            // The third place does not touch the dragged bar, but its pane must know of the drag
            // as well.
            EXPECT_TRUE(GetPane(2).IsSplitterTracking());
            EXPECT_EQ(GetRects() != before, followAtOnce);
            if (!followAtOnce) input::SavePicture(GetMain(), "page-drag");
        });
        const std::vector<CRect> after = GetRects();
        EXPECT_EQ(after[0].right, before[0].right + 40);
        EXPECT_EQ(after[1].left, before[1].left + 40);
        EXPECT_EQ(after[2], before[2]);
        EXPECT_FALSE(GetPane(2).IsSplitterTracking());
        EXPECT_EQ(GetDoc().GetModifiedLevel(), ModifiedLevel::Major);

        // Goes through the written text and back, so the new positions must survive in the file
        // format.
        Show(*ReadPages(WritePageFile(GetModel(), PagePlace::User).value(), PagePlace::User));
        EXPECT_EQ(GetRects(), after);
    }
}

TEST_F(Places, StayWhenADragIsGivenUpOrThePageIsLocked)
{
    GetAppSettings().placesFollowBars = true;
    Show("A B");
    const std::vector<CRect> before = GetRects();
    // The button is released after Escape all the same, and that release must not move the bar.
    // Neither this nor the drag by 0 may leave anything to undo.
    DragBar(0, 40, [] { input::PressKey(VK_ESCAPE); });
    DragBar(0, 0);
    EXPECT_FALSE(IsEnabled(cmd::UndoMove));

    ASSERT_TRUE(Run(cmd::LockPage));
    DragBar(0, 40);
    EXPECT_EQ(GetRects(), before);
    for (const CommandId command : {cmd::SplitTwoRows, cmd::DeletePlace, cmd::LinkPanes, cmd::InsertEmptyPage})
        EXPECT_FALSE(IsEnabled(command)) << command.value;
}

TEST_F(Places, ComeBackFromTheLastTenDrags)
{
    Show("A B");
    const int width = GetWidth(0);
    for (int drag = 0; drag < 11; ++drag)
        DragBar(0, 10);
    int undone = 0;
    // The bound of 20 ends the loop should the command keep succeeding. Of eleven drags by 10 the
    // last ten come back, so the first one stays in the width.
    while (undone < 20 && Run(cmd::UndoMove))
        ++undone;
    EXPECT_EQ(undone, 10);
    EXPECT_EQ(GetWidth(0), width + 10);

    DragBar(0, 10);
    ASSERT_TRUE(Run(cmd::SplitTwoRows));
    EXPECT_FALSE(IsEnabled(cmd::UndoMove)); // that drag knew other places
}

TEST_F(Places, AreSplitAndDeletedAndKeepTheOrderOfReading)
{
    Show("A1 B1");
    const std::vector<CRect> before = GetRects();
    ASSERT_TRUE(Run(cmd::SplitTwoRows));
    // The new place lies below A but is listed after B, as places are read row by row.
    EXPECT_EQ(Describe(), "A1 B1 -");
    EXPECT_EQ(GetActivePlace(), 2);
    EXPECT_TRUE(GetView().GetActivePaneWnd()->IsReady());
    Click(0);
    ASSERT_TRUE(Run(cmd::SplitThreeColumns));
    EXPECT_EQ(Describe(), "A1 - - B1 -");
    input::SavePicture(GetMain(), "page-split");

    // From "A1 - - B1 -" the indexes move up after each deletion: 1 and 1 take the two beside A,
    // then 2 takes the one below.
    for (const int place : {1, 1, 2}) { // empty ones go without a question
        GetView().ActivatePaneFrameOf(GetFrame(place));
        ASSERT_TRUE(Run(cmd::DeletePlace));
    }
    EXPECT_EQ(GetRects(), before);

    Click(1);
    Run(cmd::DeletePlace, {Expect(text::ConfirmDeletePlace, DialogResult::No)});
    EXPECT_EQ(Describe(), "A1 B1");
    Run(cmd::DeletePlace, {Expect(text::ConfirmDeletePlace, DialogResult::Yes)});
    // A gives up its group, as B was the other member. It also takes over the room of B and the
    // keyboard.
    EXPECT_EQ(Describe(), "A");
    EXPECT_EQ(GetRects(), std::vector{Unite(before[0], before[1])});
    EXPECT_TRUE(GetPane(0).HasFocus());
    EXPECT_FALSE(IsEnabled(cmd::DeletePlace));
}

TEST_F(Places, AreNotDeletedUnaskedWhenOnlyTheTabInFrontIsEmpty)
{
    PageModel pages = MakePages({"A,B C"});
    // The place looks empty from the front but still holds B, so the question must come.
    pages.GetPage(0)->GetPagePaneInfo(0)->mode = pane::None;
    Show(pages);
    Run(cmd::DeletePlace, {Expect(text::ConfirmDeletePlace, DialogResult::No)});
    EXPECT_EQ(Describe(), "-,B C");
}

TEST_F(Places, AreNotSplitBeyondTheTabsThatASetMayHave)
{
    // The two pages hold 32 and 30 tabs, 62 in all, and the hidden page counts too. Three rows
    // would add two and reach 64, which is refused; two rows make 63 and go through.
    Show(MakePages({MakeTabs(16) + " " + MakeTabs(16), MakeTabs(16) + " " + MakeTabs(14)}));
    Run(cmd::SplitThreeRows, {Expect(Format(text::CannotAdd, 64), DialogResult::Ok)});
    EXPECT_TRUE(Run(cmd::SplitTwoRows));
    EXPECT_EQ(GetView().GetPaneCount(), 3);
}

TEST_F(Places, TakeTurnsByTheTabKeyUnlessOneFillsThePage)
{
    Show("A B C");
    const std::vector<CRect> before = GetRects();
    // Backwards from the first place leads round to the last, and the two steps forward then pass
    // place 0 and end at 1.
    input::PressKey(VK_TAB, {.shift = true});
    EXPECT_TRUE(GetPane(2).HasFocus());
    input::PressKey(VK_TAB);
    input::PressKey(VK_TAB);
    EXPECT_EQ(GetActivePlace(), 1);

    ASSERT_TRUE(Run(cmd::EnlargePane));
    // Must change nothing, or the enlarged place would not be number 1 below.
    input::PressKey(VK_TAB);
    Show(PageModel(GetModel())); // as after saving and opening
    EXPECT_EQ(GetFrame(1).GetWindowRect(), Unite(before[0], before[2]));
    EXPECT_FALSE(GetFrame(0).IsWindowVisible());
    EXPECT_FALSE(IsEnabled(cmd::SplitTwoRows));

    // The second run ends the enlargement. The old rectangles come back even after the reopening,
    // so the model kept them meanwhile.
    ASSERT_TRUE(Run(cmd::EnlargePane));
    EXPECT_EQ(GetRects(), before);
    EXPECT_TRUE(GetFrame(0).IsWindowVisible());
}

TEST_F(Places, TakeTheTabsOfACopiedOneInFourWays)
{
    using Item = dialog::PasteSpecial;
    // A,B is copied with B in front, and X is in front where it is pasted. "All" takes both tabs
    // and "one" takes B; they go in behind X or in place of it. Pasted tabs join group 2 of their
    // new place.
    const struct {
        ControlId<CButton> choice;
        const char* result;
    } cases[] = {
        {Item::InsertAll, "A,B X2,A2,B2,Y2"},
        {Item::AddOne, "A,B X2,B2,Y2"},
        {Item::ReplaceAll, "A,B A2,B2"},
        {Item::ReplaceOne, "A,B B2,Y2"},
    };
    for (const auto& [choice, result] : cases) {
        Show("A,B X2,Y2");
        const std::vector<CRect> before = GetRects();
        GetFrame(0).SwitchToIndex(1);
        ASSERT_TRUE(Run(cmd::CopyPlace));
        Click(1);
        PasteSpecial(choice);
        EXPECT_EQ(Describe(), result);
        EXPECT_TRUE(GetPane(1).IsReady());
        Show(PageModel(GetModel())); // the pasted tabs know their new place
        EXPECT_EQ(GetRects(), before);
    }
}

TEST_F(Places, TakeOnlyAsManyTabsAsFit)
{
    // 14 tabs leave room for two of the five, up to the limit of 16. After Yes, A and B stand
    // behind the first T and the other 13 follow.
    Show("A,B,C,D,E " + MakeTabs(14));
    ASSERT_TRUE(Run(cmd::CopyPlace));
    Click(1);
    const CString question = Format(text::TooManyTabsAdded, 16);
    PasteSpecial(dialog::PasteSpecial::InsertAll, {Expect(question, DialogResult::No)});
    EXPECT_EQ(GetFrame(1).GetTabCount(), 14);
    PasteSpecial(dialog::PasteSpecial::InsertAll, {Expect(question, DialogResult::Yes)});
    EXPECT_EQ(Describe(), "A,B,C,D,E T,A,B," + MakeTabs(13));
    Run(cmd::PastePlace, {Expect(Format(text::TooManyTabs, 16), DialogResult::Ok)});
}

TEST_F(Places, ShowThePastedSymbolInAllTabsThatFollowEachOther)
{
    Show("A X,Y");
    // With this on, the tabs of the place share one symbol, so X and Y turn to A along with the
    // pasted tab.
    GetFrame(1).GetPlace().multiSync = true;
    ASSERT_TRUE(Run(cmd::CopyPlace));
    Click(1);
    ASSERT_TRUE(Run(cmd::PastePlace));
    EXPECT_EQ(Describe(), "A A,A,A");
}

TEST_F(Places, KeepTheirTabsWhenAPasteFailsHalfWay)
{
    Show("A,B X,Y");
    GetFrame(1).GetPlace().multiSync = true;
    // A can be opened and B cannot, so the paste breaks down after it has begun.
    GetTestSettings(*GetFrame(0).GetDescriptorAt(1)).failsToOpen = true;
    ASSERT_TRUE(Run(cmd::CopyPlace));
    Click(1);
    // Kept to prove that the same window is still there afterwards, not a new one with equal
    // content.
    const CPaneWnd* const pane = &GetPane(1);
    for (const auto choice : {dialog::PasteSpecial::InsertAll, dialog::PasteSpecial::ReplaceAll})
        PasteSpecial(choice, {Expect(text::PasteFailed, DialogResult::Ok)});

    const CString whole = GetClipboardData(kPaneClipboardFormat);
    // The format is right but the end of the text is cut off. After it has failed once, the
    // command is no longer offered.
    SetClipboard({.own = {{kPaneClipboardFormat, whole.substr(0, whole.size() - 20)}}});
    Run(cmd::PastePlace, {Expect(text::PasteFailed, DialogResult::Ok)});
    EXPECT_FALSE(IsEnabled(cmd::PastePlace));

    EXPECT_EQ(Describe(), "A,B X,Y");
    EXPECT_EQ(&GetPane(1), pane);
    EXPECT_TRUE(pane->IsWindowVisible());
    // A paste that failed must not count as a change of the page.
    EXPECT_NE(GetDoc().GetModifiedLevel(), ModifiedLevel::Major);
}
} // namespace
