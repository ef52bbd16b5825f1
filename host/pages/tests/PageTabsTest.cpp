/*
 * Drives the strip of page tabs with simulated clicks, keys and commands, then checks what the
 * model, the windows and the test panes report. Apart from the test on system pages, each test
 * puts its pages up with Show and works on the document that is then active. TakeTold hands out
 * what a pane has been told since the last call, so an expected list also proves that nothing else
 * was told. GetFrame and GetPane look into the page on screen, so a pane that is about to be
 * hidden must be held by reference before the tab is clicked.
 */
#include "PageViewFixture.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "draw/ColorSet.h"
#include "frame/Workspaces.h"
#include "pages/FreqCodeMap.h"
#include "pages/PageFiles.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/Pages.h"
#include "resources/texts/Pages.h"
#include "testing/Hurry.h"

namespace
{
using Told = std::vector<CString>;

class PageTabs : public PageView
{
protected:
    // The current one stands in brackets. The strip must say the same.
    CString GetNames() const
    {
        // Checks while it collects: selection, count and texts are compared with the model, so a
        // test that merely reads the names also fails once strip and model drift apart.
        const CPageTabBar& bar = GetView().GetTabBar();
        EXPECT_EQ(bar.GetCurSel(), GetModel().current);
        EXPECT_EQ(bar.GetTabCount(), std::ssize(GetModel().pages));
        CString names;
        for (int index = 0; index < bar.GetTabCount(); ++index) {
            EXPECT_EQ(bar.GetTabText(index), GetModel().GetPage(index)->name);
            // Either form puts one character on both sides of a name. Two plain neighbours thus
            // stand two blanks apart and a bracketed one stands one blank from its neighbour, as
            // in "页0  港股 [港股(1)] 页1".
            names += Format(index == bar.GetCurSel() ? "[%s]" : " %s ", bar.GetTabText(index));
        }
        return Trim(names);
    }
    void ClickTab(int index) const
    {
        const CPageTabBar& bar = GetView().GetTabBar();
        input::Click(bar, bar.GetTabRect(index).CenterPoint());
    }
    // Returns the path for a later ImportPages. A failed write is recorded but does not stop the
    // test, so the path comes back either way.
    static CString Save(const CString& name, const PageModel& pages)
    {
        const CString path = GetUserPageFolder() + "\\" + name + ".kyp";
        EXPECT_TRUE(SavePageFile(path, pages, PagePlace::User));
        return path;
    }
};

TEST_F(PageTabs, StartAPageWhenItIsFirstShownAndLetTheHiddenOneRest)
{
    Show(MakePages({"A B,C", "X"}));
    // Held by reference, because GetPane(0) means the pane of X as soon as the second page is in
    // front.
    CTestPaneWnd& first = GetPane(0);
    EXPECT_EQ(first.TakeTold(), Told{"start"});
    // This is tab C, which lies behind B. A tab that is not in front is not started with its page.
    EXPECT_FALSE(GetFrame(1).GetPane(1)->IsReady());

    ClickTab(1);
    EXPECT_EQ(first.TakeTold(), Told{"inactive"});
    EXPECT_FALSE(first.IsWindowVisible());
    EXPECT_EQ(GetPane(0).TakeTold(), Told{"start"});
    EXPECT_TRUE(GetPane(0).HasFocus());

    // It has missed a change of the window's size.
    GetMain().SetWindowPlacement({.normal = {0, 0, 700, 500}});
    input::Settle();
    ClickTab(0);
    EXPECT_EQ(first.TakeTold(), Told{"active"});
    // The tabs of MakePage end one unit before the page does, so the right-hand place must end one
    // pixel before the edge of the view, now at the size the window got while the page was hidden.
    EXPECT_EQ(GetFrame(1).GetWindowRect().right, GetView().GetWindowRect().right - 1);

    input::PictureSheet sheet;
    for (int scheme = 0; scheme < kSchemeCount; ++scheme) {
        GetMain().GetColorSet().LoadScheme(scheme);
        SendMessageToDescendants(GetMain().GetSafeHwnd(), WM_COLORSCHANGED());
        input::Settle();
        EXPECT_EQ(input::PixelOf(GetView(), {12, 300}), GetSchemeColor(color::Ground, scheme));
        sheet.Add(GetMain());
    }
    sheet.Save("page-schemes");
}

TEST_F(PageTabs, LeadAtOnceToThoseOfAPlace)
{
    Show(MakePages({"A", "B,C"}));
    const input::Hurry customer;
    ClickTab(1);
    // Fetched after the click, so this is already the bar of the second page, whose single place
    // holds B and C. The next click must reach C although nothing was settled in between.
    const CPageTabBar& tabs = GetFrame(0).GetTabBar();
    input::Click(tabs, tabs.GetTabRect(1).CenterPoint());
    EXPECT_EQ(tabs.GetCurSel(), 1);
}

TEST_F(PageTabs, RestBehindAnotherWorkspaceAndLeaveTheWholeScreenToThePage)
{
    Show(MakePages({"A", "B"}));
    CTestPaneWnd& pane = GetPane(0);
    // Throws away what was told while the page opened, so that the list below holds the two
    // switches alone.
    pane.TakeTold();
    // Goes to the other workspace and back. The pane must hear that it is hidden before it is
    // inactive, and shown before it is active.
    for (const int slot : {1, 0})
        ASSERT_TRUE(GetMain().GetWorkspaces().ActivateChildFrame(slot));
    EXPECT_EQ(pane.TakeTold(), (Told{"hidden", "inactive", "shown", "active"}));

    // The command works as a switch: the first run takes the strip away, the second brings it
    // back.
    for (const bool hasTabs : {false, true}) {
        ASSERT_TRUE(Run(cmd::FullScreenAlone));
        EXPECT_EQ(GetView().GetTabBar().IsWindowVisible(), hasTabs);
    }
}

TEST_F(PageTabs, ComeAndGoWithTheirPages)
{
    Show("A");
    EXPECT_FALSE(GetView().GetTabBar().IsWindowVisible());
    // MakePages leaves showTab off for a single page, yet the second page must bring out the
    // strip.
    ASSERT_TRUE(Run(cmd::InsertEmptyPage));
    EXPECT_EQ(Describe(), "-");
    EXPECT_TRUE(GetView().GetTabBar().IsWindowVisible());
    EXPECT_GE(GetFrame(0).GetWindowRect().left, GetView().GetTabBar().GetWindowRect().right);

    // The step keeps the bare pointer and runs later, so pass string literals, which live long
    // enough.
    const auto enter = [](const char* name) {
        return [name] {
            input::Type(name);
            input::PressKey(VK_RETURN);
        };
    };
    // 页0 is the name of the first page, so it is refused with a message. The dialog stays open
    // after that and takes the second name.
    Run(cmd::RenamePage, {enter("页0"), Expect(text::SameName, DialogResult::Ok), enter("期货")});
    EXPECT_EQ(GetNames(), "页0 [期货]");
    // Down has to move 页0 behind 期货. The current page stays the same page although its index goes
    // from 1 to 0.
    Run(cmd::OrderPages, {[] {
            GetDialog().GetDlgItem(dialog::Reorder::Down)->Click();
            GetDialog().GetDlgItem(dialog::Reorder::Ok)->Click();
        }});
    EXPECT_EQ(GetNames(), "[期货] 页0");
    EXPECT_EQ(Describe(), "-");

    // Cancel must leave both pages, or the second run would have no 期货 to delete. With one page
    // left the strip goes away again.
    Run(cmd::DeletePage, {Expect(text::ConfirmDeletePage, DialogResult::Cancel)});
    Run(cmd::DeletePage, {Expect(text::ConfirmDeletePage, DialogResult::Ok)});
    EXPECT_EQ(GetNames(), "[页0]");
    EXPECT_TRUE(GetPane(0).IsWindowVisible());
    EXPECT_FALSE(GetView().GetTabBar().IsWindowVisible());
}

TEST_F(PageTabs, StayUsableAndKeepAPageThatCannotBeShown)
{
    PageModel pages = MakePages({"A B", "C"});
    // Makes tab B fail, which keeps the whole first page from being shown.
    GetTestSettings(*pages.GetPage(0)->GetPagePaneInfo(1)).failsToOpen = true;
    Show(pages);
    input::SavePicture(GetMain(), "page-not-shown");
    for (const CommandId command : {cmd::SplitTwoRows, cmd::DeletePlace, cmd::CopyPlace, cmd::EnlargePane})
        EXPECT_FALSE(IsEnabled(command)) << command.value;
    EXPECT_FALSE(SendMessage(GetView().GetSafeHwnd(), WM_SETSYMBOL("S")));
    ClickTab(1);
    EXPECT_TRUE(GetPane(0).IsWindowVisible());
    // Describe reads the model and needs no windows, so it can show that the failed page lost
    // nothing when it was left.
    EXPECT_EQ(Describe(*GetModel().GetPage(0)), "A B");
}

TEST_F(PageTabs, OfferOnlyWhatWorksInTheirMenu)
{
    Show(MakePages({"A", "B"}));
    TabMenu menu;
    SendMessage(GetView().GetSafeHwnd(), WM_TABMENUOPENING(menu));
    // Without this, a menu that stayed empty would pass the loop below.
    ASSERT_TRUE(menu.commands.Find(cmd::InsertPage));
    for (const CMenu::Item& item : menu.commands.GetItems())
        EXPECT_TRUE(item.IsSeparator() || GetView().GetCommandFace(item.command).isHandled) << item.caption;
}

TEST_F(PageTabs, TakeThePagesOfAFileUnderNamesOfTheirOwn)
{
    PageModel nameless = MakePages({"X Y"});
    // With no name in the file, the page has to be called after the file itself.
    nameless.GetPage(0)->name.clear();
    const CString path = Save("港股", nameless);
    Show(MakePages({"A", "B"}));
    Run(cmd::InsertPage, {[] {
            input::PressKey(VK_END);
            input::PressKey(VK_RETURN);
        }});
    const CString linkFile = GetUserPageFolder() + "\\港股.kyl";
    ASSERT_TRUE(SaveLinkFile(linkFile, kNewPageLink + path));
    GetView().ImportPages(linkFile);
    // Pages go in behind the current one and the new one becomes current. 港股 lands behind 页0, then
    // the link brings the same page once more behind that, with (1) because the name is taken.
    EXPECT_EQ(GetNames(), "页0  港股 [港股(1)] 页1");
    EXPECT_EQ(Describe(), "X Y");

    // The text breaks off inside its first tag, so it cannot be read and the four pages must stay
    // as they are.
    ASSERT_TRUE(ReplaceFile(path, "<Page Version='115'"));
    input::During({Expect(Format(text::OpenFailed, path, CString(text::BadFile)), DialogResult::Ok)},
                  [&] { GetView().ImportPages(path); });
    EXPECT_EQ(GetModel().pages.size(), 4);
}

TEST_F(PageTabs, TakeOnlyAsManyPagesAsFit)
{
    const CString path = Save("五页", MakePages({"V", "W", "X", "Y", "Z"}));
    Show(MakePages(std::vector<CString>(13, "A")));
    // 13 and 5 make 18, two more than the 16 allowed. No adds nothing, so Yes starts from 13 again
    // and takes the first three.
    for (const auto& [answer, count] : {std::pair(DialogResult::No, 13), std::pair(DialogResult::Yes, 16)}) {
        input::During({Expect(Format(text::TooManyPagesAdded, 16), answer)}, [&] { GetView().ImportPages(path); });
        EXPECT_EQ(GetModel().pages.size(), count);
    }
    // The pages went in behind page 0, so V, W and X have the indexes 1 to 3.
    EXPECT_EQ(Describe(*GetModel().GetPage(3)), "X");
    EXPECT_FALSE(IsEnabled(cmd::InsertEmptyPage));
}

TEST_F(PageTabs, RotateWithoutTakingTheKeyboardUntilTheCustomerEndsIt)
{
    PageModel pages = MakePages({"A", "B"});
    // Starts on the second page, so that the first turn is seen as a change to 0.
    pages.current = 1;
    pages.rotate = true;
    pages.rotateTimer = 1;
    Show(pages);
    EXPECT_FALSE(IsEnabled(cmd::DeletePage));
    GetMain().GetStatusBar().SetFocus();
    // Cleared before the turn, so that a turn which marked the document as changed would show.
    GetDoc().SetModifiedLevel(ModifiedLevel::None);
    ASSERT_TRUE(Await([this] { return GetModel().current == 0; }));
    EXPECT_EQ(GetDoc().GetModifiedLevel(), ModifiedLevel::None);
    EXPECT_TRUE(GetMain().GetStatusBar().HasFocus());

    // Cleared again, so that the Major below can come from the dialog alone.
    GetDoc().SetModifiedLevel(ModifiedLevel::None);
    Run(cmd::RotatePages, {[] {
            GetDialog().GetDlgItem(dialog::Rotation::Off)->Click();
            GetDialog().GetDlgItem(dialog::Rotation::Ok)->Click();
        }});
    EXPECT_TRUE(IsEnabled(cmd::DeletePage));
    EXPECT_EQ(GetDoc().GetModifiedLevel(), ModifiedLevel::Major);
}

TEST_F(PageTabs, AllGetTheSystemFonts)
{
    Show(MakePages({"A", "B"}));
    GetPane(0).TakeTold();
    // Set in the model behind the back of the windows, on the hidden page too.
    for (const Owned<PageData>& page : GetModel().pages)
        GetTestSettings(*page->GetPagePaneInfo(0)).fontSize = 22;
    // The second run finds the fonts already at 0, so the pane must hear of a new font once and
    // not twice.
    for (int time = 0; time < 2; ++time)
        ASSERT_TRUE(GetView().ExecuteCommand(cmd::ApplyDefaultFonts));
    EXPECT_EQ(GetPane(0).TakeTold(), Told{"font"});
    for (const Owned<PageData>& page : GetModel().pages)
        EXPECT_EQ(GetTestSettings(*page->GetPagePaneInfo(0)).fontSize, 0);
}

TEST_F(PageTabs, OfASystemPageGoBackToWhatWasShipped)
{
    constexpr const char* kLink = "page://[Kyro.RCFILE]\\HOME";
    PageModel changed = MakePages({"A B"});
    changed.GetTabs().front()->toolData = CToolData("[A]1");
    ASSERT_TRUE(SaveSystemPageCopy("HOME", changed));
    // The same page is opened in two workspaces, both from the changed copy, so the restoring has
    // to reach both.
    const CkyDoc* const there = CPageDocTemplate(GetMain()).OpenInChildQuietly(kLink, 1);
    ASSERT_TRUE(there && CPageDocTemplate(GetMain()).OpenInChild(kLink, 0));
    ASSERT_EQ(Describe(), "A B");
    EXPECT_FALSE(IsEnabled(cmd::SplitTwoRows));
    Click(1); // a change that leaving the page would save
    Run(cmd::RestorePage, {Expect(text::ConfirmRestorePage, DialogResult::No)});
    EXPECT_EQ(Describe(), "A B");
    Run(cmd::RestorePage, {Expect(text::ConfirmRestorePage, DialogResult::Yes)});
    EXPECT_EQ(GetView().GetCurrentPage()->GetPagePaneInfo(0)->mode, pane::Quote);
    // Loads the page afresh, which shows that the stored copy is gone too and not just the page on
    // screen.
    EXPECT_EQ(LoadSystemPage("HOME")->GetPage(0)->GetPagePaneInfo(0)->mode, pane::Quote);
    EXPECT_EQ(there->GetPageModel()->GetTabs().front()->toolData.GetText(), "") << "the other workspace shows the line";
}

TEST_F(PageTabs, UnderstandTypedCodes)
{
    Show("A");
    // The new empty place becomes the active one, so *32 turns an empty tab into a test pane.
    ASSERT_TRUE(Run(cmd::SplitTwoRows));
    EXPECT_FALSE(GetView().HandleCodeInput("*35"));
    EXPECT_FALSE(GetView().HandleCodeInput("*34"));
    EXPECT_TRUE(GetView().HandleCodeInput("*32"));
    EXPECT_EQ(GetView().GetActivePaneWnd()->GetPaneModeKind(), kTestPane);

    // An empty value means that the code is not found. *2 must not pass for *02, and with
    // hasSlashKeys on it is /28 that gives the 2 which *02 gives without it.
    const struct {
        CodeFamily family;
        bool hasSlashKeys;
        const char* code;
        std::optional<int> value;
    } cases[] = {
        {CodeFamily::Chart, false, "*02", 2},
        {CodeFamily::Chart, false, "*2", {}},
        {CodeFamily::Chart, false, "*90", 28},
        {CodeFamily::Chart, false, "/08", {}},
        {CodeFamily::Chart, true, "/02", {}},
        {CodeFamily::Chart, true, "/28", 2},
        {CodeFamily::Tick, true, "/70", 30},
        {CodeFamily::Tick, false, "*999", 999},
        {CodeFamily::PaneKinds, true, "*36", 15},
    };
    for (const auto& [family, hasSlashKeys, code, value] : cases) {
        // Must be set before the map of this row is built. TearDown puts the setting back.
        GetSysParam().hasSlashKeys = hasSlashKeys;
        EXPECT_EQ(CFreqCodeMap(family).Lookup(code), value) << code;
    }
    EXPECT_EQ(CFreqCodeMap(CodeFamily::Aliases).Translate("89"), "891");
}
} // namespace
