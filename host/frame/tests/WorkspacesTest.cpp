/*
 * Checks that the pages in a main window's workspaces survive what happens to them: switching,
 * renaming, logout, another customer's login, restart, crash and full disk. A typical test logs
 * in, opens pages with Open() and SwitchTo(), changes the document in front through Doc(), and
 * then restarts or stores. It compares the tabs, the symbol, the recent pages or the files on disk
 * with what the customer left. Questions block their caller, so their answers are handed to
 * input::During() before the action that raises them. Settings from GetSysParam() are saved before
 * a restart that is to read them.
 */
#include "KYSProxy/KYSProxy.h"
#include "base/LoginInfo.h"
#include "core/WaitingFiles.h"
#include "core/testing/FullDisk.h"
#include "frame/AutoPlay.h"
#include "frame/LinkOpener.h"
#include "frame/ReopenPagesDlg.h"
#include "frame/ScreenModes.h"
#include "frame/StartPages.h"
#include "kyTrade/OrderForm.h"
#include "kyUtil/SaveUserFile.h"
#include "menus/RecentPageList.h"
#include "pages/ChildFrame.h"
#include "pages/DocumentMessages.h"
#include "pages/LinkQuery.h"
#include "pages/PageTabBar.h"
#include "pages/PageViewWnd.h"
#include "program/Customer.h"
#include "program/PageLauncher.h"
#include "program/StoreNotice.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/Login.h"
#include "resources/dialogs/Pages.h"
#include "resources/dialogs/Program.h"
#include "resources/dialogs/Settings.h"
#include "testing/FrameFixture.h"
#include "testing/Hurry.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"

namespace
{
// In the texts of GetTabs() the brackets mark the workspace in front, and SwitchTo() counts from
// 0: "A [B] A A" means that workspace 1 is in front and shows B.
class Workspaces : public FrameFixture
{
protected:
    // Gives the titles in the order of the list, the page opened last first. Opening C and then D
    // gives "D C".
    CString GetRecent() const
    {
        std::vector<CString> titles;
        for (const CString& path : Frame().GetRecentPages().GetPaths())
            titles.push_back(GetFileTitle(path));
        return Join(titles, " ");
    }
    // With something in it that was never saved.
    void MakeUnsavedPage() { Run(cmd::CopyPage); }
    void Close() { Run(cmd::CloseWindow); }
    static std::function<void()> Answer(DialogResult button, CString part)
    {
        // Everything is captured by value, since the step runs after Answer() has returned. The
        // text of the box must contain part, so an unexpected question fails the test even though
        // it gets its answer.
        return [=] { EXPECT_NE(Find(input::AnswerBox(button), part), -1) << part; };
    }
};

TEST_F(Workspaces, GetTheirStartPageWhenTheCustomerFirstLooksAtThem)
{
    // Before the login the tabs bear only numbered names, and the pages come with LogIn().
    EXPECT_EQ(GetTabs(), "[报价 1] 报价 2 报价 3 报价 4");
    LogIn();
    EXPECT_EQ(GetTabs(), "[A] B A A");
    EXPECT_TRUE(Frame().GetWorkspaces().GetDocument(1)->IsStartModule());

    CWnd& tabs = *Frame().GetStatusBar().FindPane(statuspane::Tabs)->window;
    // Four tabs share the width, so the second one reaches from 2/8 to 4/8 and its middle is at
    // 3/8.
    input::Click(tabs, {tabs.GetClientRect().Width() * 3 / 8, 8});
    EXPECT_EQ(GetTabs(), "A [B] A A");
    EXPECT_EQ(GetSymbol(), "B");
    EXPECT_NE(Find(Frame().GetWindowText(), "[2]"), -1);
    EXPECT_TRUE(Doc().GetContentWindow()->GetChildren().size() > 0 &&
                CChildFrame::Of(*GetFocus()) == Frame().MDIGetActive());

    Open("C");
    // Alt+1 and then Ctrl+2 end on the second workspace, which still shows C. The tab control
    // counts from 0, so its selection is 1.
    input::PressKey('1', {.alt = true});
    input::PressKey('2', {.control = true});
    EXPECT_EQ(GetTabs(), "A [C] A A");
    EXPECT_EQ(dynamic_cast<CTabCtrl&>(tabs).GetCurSel(), 1);
    Run(cmd::GoHome);
    EXPECT_EQ(GetSymbol(), "B");
}

// What is for another kind of verification is not his, and whoever needs a new password has other pages.
TEST_F(Workspaces, TheOneForReportsShowsThePageOfTheLoginsVerification)
{
    // AccFlag ties a page to a kind of verification. The page of the second map has 0 and is
    // expected when a new password is due.
    const auto node = [](const char* page, int flag) {
        return Format("<Node Name='%s' Url='%s' AccFlag='%d'/>", page, GetLink(page), flag);
    };
    Configure({},
              Format("<SalesMenu><DefaultVersion><Map ID='1500' Name='R' Col='1'>%s%s</Map>"
                     "<Map ID='1505' Name='P' Col='1'>%s</Map></DefaultVersion></SalesMenu>",
                     node("C", 1),
                     node("D", 4),
                     node("B", 0)));
    // Mode, value of ChangePwd and expected page. Mode 1 finds D with flag 4, mode 2 finds C with
    // flag 1, and mode 3 finds nothing. With ChangePwd "0", mode 1 gets B from the other map.
    const std::tuple<int, const char*, CString> logins[] = {{1, "", "D"}, {2, "", "C"}, {3, "", ""}, {1, "0", "B"}};
    for (const auto& [mode, change, page] : logins) {
        SCOPED_TRACE(page);
        program.GetLoginData().verification = {.branch = "9A01", .mode = mode};
        program.GetLoginData().values[{LoginValue::Trade, "ChangePwd"}] = change;
        LogIn();
        // Without a page there is no tab for reports, so the switch must fail and the former
        // workspace stays in front.
        ASSERT_EQ(Frame().GetWorkspaces().SwitchWorkspace(kReportSlot), !page.empty());
        EXPECT_TRUE(page.empty() || GetSymbol() == page);
        // A new page can be made just when the reports are not in front.
        EXPECT_EQ(Frame().GetCommandFace(cmd::NewPage).IsEnabled(), page.empty());
        LogOut();
    }
}

TEST_F(Workspaces, KeepTheReportsWhenHeCallsAPageByItsNumber)
{
    Configure(Format("<MenuItem Text='C' Url='%s' Code='7'/>", GetLink("C")));
    LogIn();
    CWorkspaces& workspaces = Frame().GetWorkspaces();
    // The slot needs its tab before SwitchWorkspace() can bring it to the front.
    workspaces.ShowSlotTab(kReportSlot, "Reports", GetLink("B"));
    ASSERT_TRUE(workspaces.SwitchWorkspace(kReportSlot));
    // "7" is the Code of the configured entry, so the input opens C instead of being taken for a
    // symbol. C must go to workspace 0, as the reports would otherwise be covered.
    EXPECT_TRUE(Frame().GetSymbolInput().ProcessSymbolInput("7"));
    EXPECT_EQ(std::pair(Frame().GetActiveChildIndex(), Doc().GetTitle()), std::pair(0, CString("C")));
    EXPECT_EQ(workspaces.GetDocument(kReportSlot)->GetTitle(), "B");
}

// A special workspace is emptied when he logs out.
TEST_F(Workspaces, LoseNothingThatTheCustomerDoesInASpecialOne)
{
    LogIn();
    CWorkspaces& workspaces = Frame().GetWorkspaces();
    workspaces.ShowSlotTab(kFirstWebSlot, "Funds", GetLink("C"));
    ASSERT_TRUE(workspaces.SwitchWorkspace(kFirstWebSlot));
    // The copy is made from a special workspace but lands in workspace 0, where a logout does not
    // empty it.
    MakeUnsavedPage();
    EXPECT_EQ(Frame().GetActiveChildIndex(), 0);
    EXPECT_TRUE(Doc().IsNewPage() && GetSymbol() == "C");

    ASSERT_TRUE(workspaces.SwitchWorkspace(kFirstWebSlot));
    Open("D");
    Doc().GetCurrentPage()->name = "arranged";
    Doc().SetModifiedLevel(ModifiedLevel::Major);
    // Cancel answers the one question that comes. D's change must be in its file all the same,
    // since its workspace is emptied.
    input::During({Answer(DialogResult::Cancel, "是否储存")}, [this] { LogOut(); });
    CString file;
    EXPECT_TRUE(ReadFile(GetPath("D"), file) && Find(file, "arranged") >= 0) << file;
}

// Its link still names the first ones.
TEST_F(Workspaces, ShowTheSymbolAndTheListAtTheNextStartThatHeChoseLast)
{
    LogIn();
    // The link opens the page with symbol 2317.TW and list L. The messages that follow replace
    // both, and the next start must show the later choice although the link was opened with the
    // earlier one.
    ASSERT_TRUE(Frame().OpenLink(GetLink("C") + "?2317.TW|1,L;PageTab,0"));
    ASSERT_EQ(GetSymbol(), "2317.TW");
    SendMessage(Frame().GetSafeHwnd(), WM_SETSYMBOLLIST(CListID(kListUser, "M")));
    SendMessage(Frame().GetSafeHwnd(), WM_SETSYMBOL("2330.TW"));
    Doc().SetTitleAndHistory("Members");
    Restart();
    EXPECT_EQ(Doc().GetTitle() + " " + GetSymbol(), "Members 2330.TW");
    EXPECT_EQ(Doc().GetContentWindow()->GetSymbolListText(), "1,M");
}

// Only what a kept link has named follows him; the rest is the page's own, or for its panes to read.
TEST_F(Workspaces, KeepALinkWithTheSymbolAndTheListThatHeSeesByThen)
{
    // Each pair holds the query as opened and as kept, after list M and symbol 2330.TW were
    // chosen. "?2317.TW" becomes "?2330.TW" without a list, because it named none, and "?1,L"
    // becomes "?1,M" without a symbol. A PG part takes both, but goes if a symbol stands in front
    // as well.
    const std::pair<CString, CString> links[] = {
        {"", ""},
        {"?2317.TW", "?2330.TW"},
        {"?2317.TW|1,L", "?2330.TW|1,M"},
        {"?1,L", "?1,M"},
        {"?WORD;MC,4,5", "?WORD;MC,4,5"},
        {"?PageTab,0", "?;PageTab,0"},
        {"?;PageTab,0;PaneTab,0;PG,2317.TW", "?;PageTab,0;PaneTab,0;PG,2330.TW|1,M"},
        {"?2317.TW;PG,2317.TW", "?2330.TW"},
    };
    LogIn();
    for (const auto& [opened, kept] : links) {
        ASSERT_TRUE(Frame().OpenLink(GetLink("C") + opened)) << opened;
        SendMessage(Frame().GetSafeHwnd(), WM_SETSYMBOLLIST(CListID(kListUser, "M")));
        SendMessage(Frame().GetSafeHwnd(), WM_SETSYMBOL("2330.TW"));
        EXPECT_EQ(GetPresentLink(Doc()), GetLink("C") + kept) << opened;
    }
}

TEST_F(Workspaces, ShowTheSamePagesAndColorsAtTheNextStart)
{
    LogIn();
    SwitchTo(3);
    Open("D");
    SwitchTo(2);
    // Workspace 2 is in front at the end, so the restart must bring C to the front and D to the
    // last tab. C was opened after D and therefore leads the recent pages.
    Open("C");
    Run(cmd::WhiteScheme);
    Run(cmd::ShowStatusBar);
    Restart();
    EXPECT_EQ(GetTabs(), "A B [C] D");
    EXPECT_EQ(GetSymbol(), "C");
    EXPECT_EQ(Frame().GetColorSet().GetKind(), 2);
    EXPECT_FALSE(Frame().GetStatusBar().IsShown());
    EXPECT_EQ(GetRecent(), "C D");

    // One that he did not look at is not forgotten, and one whose file is gone gives way to the start page.
    Restart();
    DeleteFile(GetPath("C"));
    Restart();
    // With its file gone, C gives way to the start page A in the same workspace, while D stays.
    EXPECT_EQ(GetTabs(), "A B [A] D");
}

TEST_F(Workspaces, NameTheTabOfANewPageAsItsFile)
{
    LogIn();
    Doc().OnNewDocument();
    Doc().UpdateView();
    const CString untitled = Doc().GetTitle();
    ASSERT_EQ(Doc().GetCurrentPage()->name, untitled);
    // The path leads below a file as if that were a folder, so saving must fail. The page may take
    // a file's name only after that file has been written.
    EXPECT_FALSE(Doc().OnSaveDocument("User\\Page\\C.kyp\\below a file.kyp"));
    EXPECT_EQ(Doc().GetCurrentPage()->name, untitled);
    ASSERT_TRUE(Doc().OnSaveDocument(GetPath("alpha")));
    EXPECT_EQ(Doc().GetCurrentPage()->name, "alpha");
}

TEST_F(Workspaces, RememberBothPagesOfOneNameInDifferentFolders)
{
    LogIn();
    // The copy of D gets the title C in another folder. The list must tell the two apart, which it
    // does by adding the folder to the title.
    ASSERT_TRUE(CopyFile(GetPath("D"), GetPath("more\\C")));
    Open("C");
    Open("more\\C");
    EXPECT_EQ(GetRecent(), "C (more) C");
    // Commands for recent pages follow one another from first, so first + 1 means the second
    // entry, here the plain C. Opening it moves it to the front of the list.
    Run({cmd::OpenRecentPage.first + 1});
    EXPECT_EQ(GetSymbol(), "C");
    EXPECT_EQ(GetRecent(), "C C (more)");
}

TEST_F(Workspaces, ShowAPageUnderTheNameThatHeGivesItMeanwhile)
{
    LogIn();
    Open("C");
    SwitchTo(1);
    Open("C");
    Open("D");
    // The keys walk to the page in the dialog's tree before Rename is clicked. The second step
    // closes the dialog with Escape, without which During() would wait for the dialog to end.
    const auto rename = [this](const std::vector<int>& wayToPage, const char* name) {
        const auto enter = [&wayToPage, name] {
            for (const int key : wayToPage)
                input::PressKey(key);
            InDialog(dialog::OpenPage::Rename).Click();
            input::Type(name);
            input::PressKey(VK_RETURN);
        };
        input::During({enter, [] { input::PressKey(VK_ESCAPE); }}, [this] { Run(cmd::OpenPage); });
        ASSERT_TRUE(FileExists(GetPath(name)));
    };
    // A setting names the page too and must follow the new name, like the tabs and the way back.
    GetSysParam().trendPage = GetPath("C");
    rename({VK_HOME, VK_RIGHT, VK_RIGHT}, "E");
    EXPECT_EQ(GetTabs(), "E [D] A A");
    Run(cmd::GoBack);
    EXPECT_EQ(GetTabs(), "E [E] A A");
    Doc().SetModifiedLevel(ModifiedLevel::Major);
    // Saving after the rename must write to E. If the document still held its former path, C would
    // come into being again beside it.
    EXPECT_TRUE(Doc().DoFileSave());
    EXPECT_FALSE(FileExists(GetPath("C"))) << "there would be two";
    Restart();
    EXPECT_EQ(GetTabs(), "E [E] A A");
    EXPECT_EQ(GetSysParam().trendPage, GetPath("E"));
    // Also one that he has not looked at since the start.
    rename({VK_END}, "C");
    EXPECT_EQ(GetTabs(), "C [C] A A");
    SwitchTo(0);
    EXPECT_EQ(Doc().GetLink().GetUrl(), GetLink("C"));
}

// One that has no name of its own bears the file's, which stands at the left edge.
TEST_F(Workspaces, HaveTheNewNameOfAPageOnItsTabToo)
{
    // Returns the page names of the document and checks on the way that each tab bears the same
    // one. A tab beyond the pages would make names.at() throw.
    const auto getTabs = [this] {
        std::vector<CString> names;
        for (const Owned<PageData>& page : Doc().GetPageModel()->pages)
            names.push_back(page->name);
        const CPageTabBar& bar = dynamic_cast<CPageViewWnd&>(*Doc().GetContentWindow()).GetTabBar();
        for (int index = 0; index < bar.GetTabCount(); ++index)
            EXPECT_EQ(bar.GetTabText(index), names.at(index));
        return Join(names, " ");
    };
    // Moves the file first and then tells the frame, so whoever handles the message finds the file
    // under its new name.
    const auto rename = [this](const char* from, const char* to) {
        ASSERT_TRUE(MoveFile(GetPath(from), GetPath(to)));
        SendMessage(Frame().GetSafeHwnd(), WM_PAGERENAMED(GetPath(from), GetPath(to)));
    };
    LogIn();
    Open("C");
    Run(cmd::InsertEmptyPage);
    // The second page has a name of its own, which no rename may touch. The leading space is the
    // separator that getTabs() puts between the two.
    const CString other = " " + Doc().GetCurrentPage()->name;
    ASSERT_TRUE(Doc().DoFileSave());
    EXPECT_EQ(getTabs(), "C" + other);
    rename("C", "E");
    EXPECT_EQ(getTabs(), "E" + other);
    Open("D");
    // The page is behind D when it gets its new name, and going back must show F without a fresh
    // look at the file.
    rename("E", "F");
    Run(cmd::GoBack);
    EXPECT_EQ(getTabs(), "F" + other) << "as he has left it";
    Open("D");
    // Here nobody is told of the move. The name is put right when the page is read from its file
    // under the new path.
    ASSERT_TRUE(MoveFile(GetPath("F"), GetPath("G")));
    Open("G");
    EXPECT_EQ(getTabs(), "G" + other) << "from the file";
    ASSERT_TRUE(Doc().OnSaveDocument(GetPath("H")));
    EXPECT_EQ(getTabs(), "H" + other);
    Run(cmd::CopyPage);
    EXPECT_EQ(getTabs(), Doc().GetTitle() + other);
    ASSERT_TRUE(Doc().OnSaveDocument(GetPath("I")));
    EXPECT_EQ(getTabs(), "I" + other);
}

TEST_F(Workspaces, BeginAsTheSystemParametersSay)
{
    LogIn();
    Open("C");
    SwitchTo(1);
    Open("D");
    CSysParam& chosen = GetSysParam();
    // With restoresPages off, startPages decides for each workspace: the last page gives C, the
    // usual one B, and the own ones what startLinks names.
    chosen.restoresPages = false;
    chosen.startPages = {StartPage::Last, StartPage::Usual, StartPage::Own, StartPage::Own};
    chosen.startLinks[2] = WriteOwnStartPage({"a@b", GetLink("D")});
    chosen.startLinks[3] = WriteOwnStartPage({"Damaged", GetLink("E")});
    // E holds no readable page. Both the settings and this file must be there before the restart.
    ASSERT_TRUE(chosen.Save() && ReplaceFile(GetPath("E"), "<"));
    Restart();
    // The tabs already bear the names given to the own pages, though these have not been read.
    // Looking at them replaces "a@b" by D, and "Damaged" by the start page A.
    EXPECT_EQ(GetTabs(), "[C] B a@b Damaged");
    SwitchTo(2);
    SwitchTo(3);
    EXPECT_EQ(GetTabs(), "C B D [A]");
}

TEST_F(Workspaces, AskWhichPagesToOpenAgainIfTheCustomerWantsThat)
{
    LogIn();
    Open("C");
    SwitchTo(1);
    Open("D");
    GetSysParam().showsStartScreen = true;
    ASSERT_TRUE(GetSysParam().Save());
    // This restart does not log in, so that the frame can be disabled before the login.
    program.Restart();
    // The question waits for the end of the login's dialog.
    Frame().EnableWindow(false);
    program.LogIn();
    EXPECT_TRUE(Doc().IsStartModule());

    // The dialog comes by itself, whenever the login lets it.
    struct Customer : CCmdTarget {
        void Answer()
        {
            // The clock keeps ticking until the dialog is the active window. It is then stopped
            // before the clicks, so that a later tick does not answer again.
            if (!dynamic_cast<CReopenPagesDlg*>(GetActiveWindow())) return;
            clock.Stop();
            input::SavePicture(*GetActiveWindow(), "reopen-pages");
            // Entry 0 is the page C of the first workspace. Unchecked, it gives way to A, while D
            // comes back and stands in front.
            InDialog(dialog::ReopenPages::Pages).SetCheck(0, false);
            InDialog(dialog::ReopenPages::Ok).Click();
        }
        CTimer clock{this, &Customer::Answer};
    } customer;
    customer.clock.Start(1);
    Restart();
    EXPECT_TRUE(Await([this] { return !Doc().IsStartModule(); }));
    EXPECT_EQ(GetTabs(), "A [D] A A") << "where he was, though he has never answered before";
}

TEST_F(Workspaces, KeepTheirPagesOverALogoutButNotForAnotherCustomer)
{
    GetSysParam().savesByAccount = true;
    ASSERT_TRUE(GetSysParam().Save());
    // Sets both forms of the user's name, so that each login counts as that customer's.
    const auto logIn = [this](const char* customer) {
        program.GetLoginData().values[{LoginValue::FullUserID, ""}] = customer;
        program.GetLoginData().values[{LoginValue::UserID, ""}] = customer;
        LogIn();
    };
    logIn("first");
    Open("C");
    // Kept to compare the address: the same customer must find the very same window, not one that
    // was built anew from the file.
    const CChildViewWnd* const shown = Doc().GetContentWindow();
    LogOut();
    logIn("first");
    EXPECT_EQ(Doc().GetContentWindow(), shown);

    LogOut();
    CString file, fileAfterwards;
    const CString path = Doc().GetLinkPath();
    ASSERT_TRUE(ReadFile(path, file));
    // A change made while nobody is logged in. The file is read before and after the second
    // customer's login, and must be the same.
    Doc().GetCurrentPage()->name = "clicked after the logout";
    Doc().SetModifiedLevel(ModifiedLevel::Major);
    logIn("second");
    ReadFile(path, fileAfterwards);
    EXPECT_EQ(fileAfterwards, file) << "nothing is saved in another customer's name";
    EXPECT_EQ(GetTabs(), "[A] B A A");
    EXPECT_EQ(GetRecent(), "");
    // The way back is his alone too: the second customer has neither recent pages nor a page to
    // return to.
    EXPECT_FALSE(Frame().GetCommandFace(cmd::GoBack).IsEnabled());
    LogOut();
    logIn("first");
    EXPECT_EQ(GetTabs(), "[C] B A A");
}

TEST_F(Workspaces, AreRememberedAsTheCustomerLeftThemAfterHisLogout)
{
    LogIn();
    Open("C");
    MakeUnsavedPage();
    // Cancel lets the logout go on and leaves the copy open, so it can still be saved as New. The
    // next start must show that file.
    input::During({Answer(DialogResult::Cancel, "是否储存")}, [this] { LogOut(); });
    ASSERT_TRUE(Doc().IsNewPage() && Doc().OnSaveDocument(GetPath("New")));
    Restart();
    EXPECT_EQ(GetTabs(), "[New] B A A");

    Open("D");
    LogOut();
    // D was opened last, so the second entry is C. It is opened while nobody is logged in and must
    // still be remembered.
    Run({cmd::OpenRecentPage.first + 1});
    Restart();
    EXPECT_EQ(GetTabs(), "[C] B A A");
    EXPECT_EQ(GetRecent(), "C D");
}

TEST_F(Workspaces, AreRememberedSoAlsoWhenSomebodyLogsInBeforeTheProgramEnds)
{
    GetSysParam().savesByAccount = true;
    ASSERT_TRUE(GetSysParam().Save());
    const auto logIn = [this](const char* customer) {
        program.GetLoginData().values[{LoginValue::FullUserID, ""}] = customer;
        // The customer is taken over before the login, as his folders must be chosen before his
        // pages are looked for.
        TakeCustomer(customer, {});
        LogIn();
    };
    logIn("first");
    Open("C");
    Open("D");
    LogOut();
    // The list is "D C", so the second entry opens C and turns it into "C D". The same customer
    // then logs in again and must find it so.
    Run({cmd::OpenRecentPage.first + 1});
    logIn("first");
    EXPECT_EQ(GetRecent(), "C D");
    Frame().GetSymbolInput().ShowSymbol("2330.TW");
    LogOut();
    // Now the second entry is D. Another customer comes next, so this must have been stored for
    // the first one before his pages make way.
    Run({cmd::OpenRecentPage.first + 1});
    logIn("second");
    EXPECT_EQ(Frame().GetSymbolInput().GetSymbolText(), "A") << "that of his own page";
    LogOut();
    logIn("first");
    EXPECT_EQ(GetTabs(), "[D] B A A");
    EXPECT_EQ(GetRecent(), "D C");
}

// The page stays in front, as nobody keeps his own.
TEST_F(Workspaces, ThatTheNextCustomerFindsAreNamedInTheSymbolBox)
{
    TakeCustomer("first", {});
    LogIn();
    Open("C");
    LogOut();
    TakeCustomer("second", {});
    LogIn();
    EXPECT_EQ(GetSymbol(), "C");
    EXPECT_EQ(Frame().GetSymbolInput().GetSymbolText(), "C");
}

TEST_F(Workspaces, OfEachMainWindowThatWasOpenAtTheEndAreThereAgain)
{
    const auto getTitle = [this](int window) {
        return program.GetFrames().GetMainFrame(window)->GetActiveChildDocument()->GetTitle();
    };
    LogIn();
    Open("C");
    ASSERT_TRUE(program.GetFrames().CreateMainFrame());
    ASSERT_TRUE(program.GetFrames().GetMainFrame(1)->OpenLink(GetLink("D")));
    Restart();
    ASSERT_EQ(program.GetFrames().GetMainFrameCount(), 2);
    EXPECT_EQ(getTitle(0), "C");
    EXPECT_EQ(getTitle(1), "D");

    // With the first window closed, the remaining one moves up: GetMainFrame(0) then shows D.
    Frame().DestroyWindow();
    Restart();
    ASSERT_EQ(program.GetFrames().GetMainFrameCount(), 1);
    EXPECT_EQ(getTitle(0), "D");

    // A page may get another name while its window is closed.
    ASSERT_TRUE(MoveFile(GetPath("C"), GetPath("E")));
    SendMessage(Frame().GetSafeHwnd(), WM_PAGERENAMED(GetPath("C"), GetPath("E")));
    // The reopened window takes up the page that it showed when it was closed. That was C, and it
    // must now be found under the name E.
    ASSERT_TRUE(program.GetFrames().CreateMainFrame());
    EXPECT_EQ(getTitle(1), "E");
}

// --- Recent pages

TEST_F(Workspaces, ListTheLastEightPagesOnceEach)
{
    LogIn();
    // After R&D the list holds eight and "1" has dropped out. The second "5" only moves that entry
    // to the front: "5 R&D 8 7 6 4 3 2".
    for (const char* name : {"1", "2", "3", "4", "5", "6", "7", "8", "R&D", "5"}) {
        WritePage(name);
        Open(name);
    }
    EXPECT_EQ(GetRecent(), "5 R&D 8 7 6 4 3 2");

    CMenu menu;
    menu.Append("Before", cmd::NewPage);
    menu.Append("Place", cmd::RecentPage1);
    menu.Append("After", cmd::CloseWindow);
    SendMessage(Frame().GetSafeHwnd(), WM_INITCOMMANDSPOPUP(menu, {0}));
    // The placeholder gives way to the eight pages, which makes ten items with the one before and
    // the one after it.
    ASSERT_EQ(menu.GetItems().size(), 10u);
    // Item 0 is "Before", so item 2 is the second page. Its ampersand is doubled, as a single one
    // would mark the access key.
    EXPECT_EQ(menu.GetItems()[2].caption, "&2 R&&D");
    Run(menu.GetItems()[2].command);
    EXPECT_EQ(GetSymbol(), "R&D");

    DeleteFile(GetPath("5"));
    // The command stands for a place and not for a page. Opening R&D has moved "5" to the second
    // place, so the same command now asks for the deleted file, and the failure takes it off the
    // list.
    input::During({Answer(DialogResult::Ok, "开启档案失败")}, [&] { Run(menu.GetItems()[2].command); });
    EXPECT_EQ(GetRecent(), "R&D 8 7 6 4 3 2");
    EXPECT_EQ(GetSymbol(), "R&D");
}

TEST_F(Workspaces, KeepAHundredFilesOfRecentPages)
{
    LogIn();
    // Two files more than the limit, so opening one more page must delete the surplus.
    for (int number = 0; number < CRecentPageList::kMostFiles + 2; ++number)
        ReplaceFile(Format("%s\\Old%d.kyp", GetUserRecentPath(), number), "-");
    Open("C"); // the first by its name, and written in the same second
    EXPECT_EQ(std::ssize(ListFiles(GetUserRecentPath() + "\\*.*")), CRecentPageList::kMostFiles);
    // The new entry must survive the clearing although neither its name nor its time sets it apart
    // as the latest.
    EXPECT_TRUE(FileExists(Frame().GetRecentPages().GetPaths().front()));
}

// --- The end

TEST_F(Workspaces, LeaveTheKeyboardWithAQuestionWhenTheCustomerClicksBesideIt)
{
    LogIn();
    const auto clickBeside = [this] {
        Frame().SetForegroundWindow();
        input::Settle();
        // Waits until the dialog is the active window again after the frame was brought to the
        // front. The No then keeps the program open.
        EXPECT_TRUE(Await([] { return dynamic_cast<CDialog*>(GetActiveWindow()) != nullptr; }));
        input::AnswerBox(DialogResult::No);
    };
    input::During({clickBeside}, [this] { Close(); });
}

TEST_F(Workspaces, AreAskedAboutBeforeTheProgramEndsWhicheverWindowHasThem)
{
    LogIn();
    SwitchTo(1);
    MakeUnsavedPage();
    SwitchTo(0);
    input::During({Answer(DialogResult::No, "确定离开?")}, [this] { Close(); });
    // The first question is about leaving, the second about the unsaved page of workspace 1.
    // Cancel must stop the end, leave that workspace in front and take back the closing of all
    // windows.
    input::During({Answer(DialogResult::Yes, "确定离开?"), Answer(DialogResult::Cancel, "是否储存")},
                  [this] { Close(); });
    EXPECT_EQ(Frame().GetActiveChildIndex(), 1);
    EXPECT_FALSE(program.GetFrames().IsClosingAll());

    ASSERT_TRUE(program.GetFrames().CreateMainFrame());
    CMainFrame& second = *program.GetFrames().GetMainFrame(1);
    const auto choose = [](ControlId<CButton> choice) {
        return [choice] {
            InDialog(choice).Click();
            InDialog(dialog::CloseChoice::Ok).Click();
        };
    };
    // With two windows, closing asks whether one or all should go. For all of them the unsaved
    // page of the other window is asked about, and Cancel keeps both windows.
    input::During({choose(dialog::CloseChoice::AllPrograms), Answer(DialogResult::Cancel, "是否储存")},
                  [&] { input::Close(second); });
    EXPECT_EQ(program.GetFrames().GetMainFrameCount(), 2);
    // Closing this window alone raises no question about the page, which belongs to the first
    // window.
    input::During({choose(dialog::CloseChoice::ThisProgram)}, [&] { input::Close(second); });
    EXPECT_EQ(program.GetFrames().GetMainFrameCount(), 1);
}

TEST_F(Workspaces, AskAfterALogoutInOneMainWindowAtATime)
{
    LogIn();
    ASSERT_TRUE(program.GetFrames().CreateMainFrame());
    CMainFrame& second = *program.GetFrames().GetMainFrame(1);
    MakeUnsavedPage();
    second.ExecuteCommand(cmd::CopyPage);
    // The second window is minimized, so its question has to restore it first.
    second.SetWindowPlacement({ShowState::Minimized, second.GetWindowPlacement().normal});
    std::vector<CWnd*> asked;
    const auto answer = [&asked] {
        // Two dialogs at once would let the customer answer the wrong one. The parent of each is
        // noted to check the order.
        EXPECT_EQ(GetOpenDialogs().size(), 1U);
        asked.push_back(GetActiveWindow()->GetParent());
        input::AnswerBox(DialogResult::No);
    };
    input::During({answer}, [this] { LogOut(); });
    // The second question comes by itself after the first one is answered, so it gets a wait and
    // an answer of its own.
    input::During({answer}, [&asked] { EXPECT_TRUE(Await([&asked] { return asked.size() == 2; })); });
    EXPECT_EQ(asked, (std::vector<CWnd*>{&Frame(), &second}));
    EXPECT_NE(second.GetWindowPlacement().state, ShowState::Minimized) << "he must see the page that is meant";
}

TEST_F(Workspaces, KeepWhatWasNeverSavedWhenTheSystemEndsTheProgram)
{
    LogIn();
    MakeUnsavedPage();
    Open("C");
    SwitchTo(1);
    MakeUnsavedPage();
    const CString title = Doc().GetTitle();
    SwitchTo(2);
    Open("D");
    // Small changes are not to be stored in ordinary use, but the end of the session must write
    // this one to D nevertheless.
    GetSysParam().savesPages = false;
    Doc().GetCurrentPage()->name = "small change";
    Doc().SetModifiedLevel(ModifiedLevel::Minor);
    SwitchTo(1);
    // The message must keep everything without a question, as no answer is prepared for one.
    SendMessage(program.GetFrames().GetSafeHwnd(), WM_ENDSESSION());
    const CString kept = Frame().GetRegConfig().GetText("LastUrl1");
    EXPECT_TRUE(Find(kept, title + ".") >= 0) << kept << ": the display may go before the window closes";
    Restart();
    EXPECT_EQ(Frame().GetActiveChildIndex(), 1);
    EXPECT_EQ(GetSymbol(), "B");
    EXPECT_TRUE(Doc().GetLinkPath().starts_with(GetUserPageFolder())) << Doc().GetLinkPath();
    // One file is the page that Open("C") covered in workspace 0, the other one is the copy in
    // workspace 1.
    EXPECT_EQ(ListFiles(GetUserPageFolder() + "\\未命名*").size(), 2u) << "also the one that he had left";
    CString file;
    EXPECT_TRUE(ReadFile(GetPath("D"), file) && Find(file, "small change") >= 0) << file;
}

TEST_F(Workspaces, BeginWithThePageBehindNewOnesThatHaveNothingOnThem)
{
    LogIn();
    Open("C");
    CPageArea layout;
    layout.SetSingle(1000, 1000);
    // Two new pages without content lie in front of C. They are not worth keeping, so the start
    // must reach past them.
    for (int page = 0; page < 2; ++page)
        Frame().GetWorkspaces().GetTemplate().NewFromLayout(layout);
    ASSERT_TRUE(Doc().IsNewPage());
    SendMessage(program.GetFrames().GetSafeHwnd(), WM_ENDSESSION());
    Restart();
    EXPECT_EQ(Doc().GetLinkPath(), GetPath("C"));
}

TEST_F(Workspaces, HaveWhatWasNeverSavedAfterACrash)
{
    const CString unsaved = GetUserDataFolder() + "\\Unsaved\\";
    const auto makeNewPage = [this] {
        MakeUnsavedPage();
        // With the name equal to the title, the page counts as named after its file. After the
        // recovery each one must therefore bear the title of the file it was kept in.
        Doc().GetCurrentPage()->name = Doc().GetTitle(); // as that of an empty one
    };
    LogIn();
    makeNewPage();
    Open("C");
    Doc().GetCurrentPage()->name = "arranged";
    Doc().SetModifiedLevel(ModifiedLevel::Major);
    SwitchTo(1);
    makeNewPage();
    StoreWaiting(); // as each minute
    CString file;
    EXPECT_TRUE(ReadFile(GetPath("C"), file) && Find(file, "arranged") >= 0) << file;

    CString first, second;
    // 0-1 is the copy that lies behind C in workspace 0, and 1-0 is the one in front in workspace
    // 1.
    EXPECT_TRUE(ReadFile(unsaved + "0-0\\0-1.kyp", first) && ReadFile(unsaved + "0-0\\1-0.kyp", second));
    program.Restart();
    EXPECT_TRUE(ListFiles(unsaved + "*").empty()) << "an orderly end leaves none";

    // But a crash does, also those of a window that is not opened again. Another program still has its own.
    const CString others = unsaved + "0-1\\0-0.kyp";
    CFile lock;
    // Puts back what the orderly end has removed, as a crash would have left it. The folder 3-0
    // belongs to a window that does not open here.
    EXPECT_TRUE(ReplaceFile(unsaved + "0-0\\0-1.kyp", first) && ReplaceFile(unsaved + "0-0\\1-0.kyp", second));
    EXPECT_TRUE(ReplaceFile(unsaved + "3-0\\1-0.kyp", first) && ReplaceFile(others, first));
    // The open Lock marks the folder 0-1 as in use by another program, so its pages must be left
    // alone.
    EXPECT_TRUE(lock.Open(unsaved + "0-1\\Lock", CFile::Mode::Create));
    LogIn();
    const std::vector<FileInfo> pages = ListFiles(GetUserPageFolder() + "\\未命名*");
    // Two come from 0-0 and one from 3-0. The one in the locked folder is not among them.
    EXPECT_EQ(pages.size(), 3u);
    for (const FileInfo& page : pages)
        EXPECT_EQ(LoadPageFile(GetUserPageFolder() + "\\" + page.name)->GetCurrentPage()->name,
                  GetFileTitle(page.name));
    SwitchTo(1);
    EXPECT_EQ(GetSymbol(), "B");
    EXPECT_TRUE(Doc().GetLinkPath().starts_with(GetUserPageFolder())) << Doc().GetLinkPath();
    StoreWaiting();
    EXPECT_TRUE(ListFiles(unsaved + "0-0\\*.kyp").empty());
    EXPECT_TRUE(FileExists(others));
}

// Of two that show one page, the first to be stored would make the other's outdated.
TEST_F(Workspaces, HaveAfterACrashWhatHeHasChosenOnAPageThatNoOtherOneShows)
{
    // A small change followed by what happens each minute. Whether it reaches the file depends on
    // savesPages and on whether another workspace shows the same page.
    const auto choose = [this](const char* name) {
        Doc().GetCurrentPage()->name = name;
        Doc().SetModifiedLevel(ModifiedLevel::Minor);
        StoreWaiting(); // as each minute
    };
    const auto isStored = [](const char* name) { return LoadPageFile(GetPath("C"))->GetCurrentPage()->name == name; };
    LogIn();
    Open("C");
    GetSysParam().savesPages = false;
    choose("not wanted");
    EXPECT_FALSE(isStored("not wanted"));
    GetSysParam().savesPages = true;
    choose("alone");
    EXPECT_TRUE(isStored("alone"));

    SwitchTo(1);
    Open("C");
    // Both workspaces now show C, and "first" and "second" are two different states of it. Leaving
    // workspace 1 by opening D writes "second".
    SwitchTo(0);
    choose("first");
    SwitchTo(1);
    choose("second");
    Open("D");
    EXPECT_TRUE(isStored("second")) << "he has left it first";
}

TEST_F(Workspaces, AreStoredOnceHeRestsAndNotOnlyWithTheNextMinute)
{
    constexpr int kMinute = 60'000;
    LogIn();
    const std::int64_t begin = GetTickCount();
    MakeUnsavedPage();
    Doc().SetModifiedLevel(ModifiedLevel::Major);
    SwitchTo(1);
    Open("C");
    Doc().GetCurrentPage()->name = "arranged";
    Doc().SetModifiedLevel(ModifiedLevel::Major);
    // StoreWaiting() is not called here. The change must reach the file by itself, in less than
    // 30,000 of the 60,000 milliseconds.
    EXPECT_TRUE(Await([this] {
        CString file;
        return ReadFile(GetPath("C"), file) && Find(file, "arranged") >= 0;
    }));
    EXPECT_LT(GetTickCount() - begin, kMinute / 2);
    EXPECT_TRUE(FileExists(GetUserDataFolder() + "\\Unsaved\\0-0\\0-0.kyp"));
}

// Or a crash brings back, as one more page of his, what he has saved under another name or does not want.
TEST_F(Workspaces, LeaveNothingForACrashOnceHeHasDecidedOnAPage)
{
    // Each entry is a way to settle the fate of an unsaved page: save it, save it after coming
    // back to it, or answer No at the logout. After each of them its draft must go at once.
    const std::pair<const char*, std::function<void()>> decisions[] = {
        {"saved", [this] { EXPECT_TRUE(Doc().OnSaveDocument(GetPath("his own"))); }},
        {"saved after he has left it",
         [this] {
             Open("C");
             StoreWaiting();
             Run(cmd::GoBack);
             EXPECT_TRUE(Doc().OnSaveDocument(GetPath("his own")));
         }},
        {"not wanted", [this] { input::During({Answer(DialogResult::No, "是否储存")}, [this] { LogOut(); }); }},
    };
    const CString drafts = GetUserDataFolder() + "\\Unsaved\\0-0\\*.kyp";
    for (const auto& [name, decide] : decisions) {
        SCOPED_TRACE(name);
        LogIn();
        MakeUnsavedPage();
        StoreWaiting(); // as each minute
        EXPECT_EQ(ListFiles(drafts).size(), 1u);
        decide();
        input::Settle();
        EXPECT_TRUE(ListFiles(drafts).empty());
        // Storing once more must not write the draft again from a page that is settled.
        StoreWaiting();
        EXPECT_TRUE(ListFiles(drafts).empty());
    }
    // After the No the page is still open, and a new change makes it worth a draft again.
    Doc().SetModifiedLevel(ModifiedLevel::Minor);
    StoreWaiting();
    EXPECT_EQ(ListFiles(drafts).size(), 1u) << "he has gone on with it";
}

// The number behind the slot is 0 for what opens in front.
TEST_F(Workspaces, AreNotCoveredAfterACrashByAPageThatHeHasLeft)
{
    const CString unsaved = GetUserDataFolder() + "\\Unsaved\\0-0\\";
    // Checks the count as well as the name: when a page moves to another place, its former draft
    // must not stay beside the new one.
    const auto isOnlyOne = [&](const char* name) {
        input::Settle();
        return ListFiles(unsaved + "*.kyp").size() == 1 && FileExists(unsaved + name);
    };
    LogIn();
    MakeUnsavedPage();
    StoreWaiting(); // as each minute
    EXPECT_TRUE(isOnlyOne("0-0.kyp"));
    Open("C");
    // C now lies in front, so the copy's draft is renamed from 0-0 to 0-1. Going back reverses
    // that.
    EXPECT_TRUE(isOnlyOne("0-1.kyp"));
    Run(cmd::GoBack);
    EXPECT_TRUE(isOnlyOne("0-0.kyp"));
}

// It stays open for whoever comes next, unless he has folders of his own.
TEST_F(Workspaces, KeepWhatWasNeverSavedThroughTheLoginOfAnotherCustomer)
{
    LogIn();
    MakeUnsavedPage();
    StoreWaiting();
    // savesByAccount is not set, so the page goes over to the next customer and its draft must not
    // be dropped.
    SendMessage(Frame().GetSafeHwnd(), WM_ANOTHERCUSTOMER());
    EXPECT_TRUE(FileExists(GetUserDataFolder() + "\\Unsaved\\0-0\\0-0.kyp"));
}

TEST_F(Workspaces, AreAfterACrashWhereHeLeftThem)
{
    LogIn();
    SwitchTo(2);
    Open("C");
    Frame().GetWorkspaces().ShowSlotTab(kReportSlot, "Reports", GetLink("B"));
    ASSERT_TRUE(Frame().GetWorkspaces().SwitchWorkspace(kReportSlot));
    // The places must be in the settings without StoreWaiting(), as a crash may come before the
    // next minute.
    input::Settle();
    const CSettingsKey& window = Frame().GetRegConfig();
    EXPECT_TRUE(window.GetText("LastUrl2").ends_with("C.kyp")) << window.GetText("LastUrl2");
    // LastWS keeps the last ordinary workspace, 2, while LastInFront names the special one. A
    // start can so fall back to workspace 2 until the tab for the reports is there.
    EXPECT_EQ(std::pair(window.GetInt("LastWS"), window.GetInt("LastInFront")), std::pair(2, kReportSlot));
    EXPECT_EQ(window.GetInt("Count"), Frame().GetRecentPages().GetPaths().size());
    StoreWaiting(); // as each minute
    EXPECT_EQ(GetUserSettings("Settings").GetText("LastWindows"), "0");
}

TEST_F(Workspaces, ShowTheSpecialOneThatHeLeftOnceItsTabIsThereUnlessHeHasGoneElsewhere)
{
    // Gives the tab to the special workspace and returns what is in front afterwards. Index 1
    // means that the offer changed nothing.
    const auto offer = [this] {
        Frame().GetWorkspaces().ShowSlotTab(kFirstWebSlot, "Funds", GetLink("C"));
        return Frame().GetActiveChildIndex();
    };
    LogIn();
    SwitchTo(1);
    EXPECT_EQ(offer(), 1);
    ASSERT_TRUE(Frame().GetWorkspaces().SwitchWorkspace(kFirstWebSlot));
    LogOut();
    LogIn();
    EXPECT_EQ(Frame().GetActiveChildIndex(), 1);
    Frame().GetStatusBar().SetFocus();
    // He left the special workspace in front at the logout, so its tab brings it back. The focus
    // must stay in the status bar.
    EXPECT_EQ(offer(), kFirstWebSlot);
    EXPECT_TRUE(Frame().GetStatusBar().HasFocus()) << "he works beside the page";
    Restart();
    EXPECT_EQ(Frame().GetActiveChildIndex(), 1);
    EXPECT_EQ(offer(), kFirstWebSlot);
    EXPECT_EQ(GetSymbol(), "C");
    LogOut();
    LogIn();
    // Opening a page counts as going elsewhere, so the late tab may no longer take the front.
    Open("D");
    EXPECT_EQ(offer(), 1);
}

TEST_F(Workspaces, StandInTheSameMainWindowsInTheMorningAndAfterADayOnASmallerScreen)
{
    CSettingsKey settings = GetUserSettings("Settings");
    const auto getOpen = [this] {
        std::vector<int> open;
        // The loop ends at the first place without a window, where GetMainFrame() gives null.
        for (int place = 0; const CMainFrame* const frame = program.GetFrames().GetMainFrame(place); ++place)
            open.push_back(frame->GetMonitorIndex());
        return open;
    };
    settings.Set("LastMonitorOpened", 4);
    // Four windows are wanted, but two can open: 0 and 3, the first of the list. The list and the
    // count must stay as they were for the day when there is room again.
    settings.Set("LastWindows", "0 3 1 2");
    EXPECT_TRUE(program.GetFrames().CreateMainFrames()); // as a start, which would have opened the first one too
    EXPECT_EQ(getOpen(), (std::vector{0, 3})) << "here is room for two";
    program.Restart();
    EXPECT_EQ(getOpen(), (std::vector{0, 3}));
    EXPECT_EQ(settings.GetText("LastWindows"), "0 3 1 2");
    EXPECT_EQ(settings.GetInt("LastMonitorOpened"), 4);

    // Closing the first one leaves 3, and the window opened next takes the free place 0 and stands
    // behind it.
    program.GetFrame().DestroyWindow();
    ASSERT_TRUE(program.GetFrames().CreateMainFrame());
    program.Restart();
    EXPECT_EQ(getOpen(), (std::vector{3, 0})) << "what he opens later is the lowest one that is free";

    // Now 3 is closed. Window 0 remains, and 1, which had waited without room, takes the second
    // place.
    program.GetFrame().DestroyWindow();
    program.Restart();
    EXPECT_EQ(getOpen(), (std::vector{0, 1})) << "one that he has closed leaves room for one that waits";
}

TEST_F(Workspaces, KeepEveryPageWhenTheSystemEndsTheProgramOnAFullDisk)
{
    LogIn();
    for (const char* const name : {"C", "D"}) {
        Open(name);
        Doc().SetModifiedLevel(ModifiedLevel::Major);
        SwitchTo(1);
    }
    {
        // Writing fails as long as this object lives. What KeepAllPages() cannot write has to wait
        // until the block ends.
        const CFullDisk full;
        Frame().GetWorkspaces().KeepAllPages(); // nobody could answer a question
    }
    const CString pages = GetUserPageFolder() + "\\未命名", others = "of another program on his folder";
    // Cuts the fixed beginning off a fresh title to get the number that the program has reached.
    const int latest = ToInt(MakeUntitledTitle().substr(CString("未命名").size()));
    // Occupies ten names around that number, from latest - 5 to latest + 4, among them those the
    // waiting pages may have been given.
    for (int number = latest - 5; number < latest + 5; ++number)
        ASSERT_TRUE(ReplaceFile(Format("%s%d.kyp", pages, number), others));
    EXPECT_TRUE(WriteWaitingFiles());
    const std::vector<FileInfo> kept = ListFiles(pages + "*");
    // Ten files of the other program and the two kept pages. The sizes show that none of the ten
    // was overwritten.
    EXPECT_EQ(kept.size(), 12u);
    EXPECT_EQ(std::ranges::count(kept, std::ssize(others), &FileInfo::size), 10);
}

// He is asked about it by that title.
TEST_F(Workspaces, BearATitleThatNoPageOfYesterdayHas)
{
    LogIn();
    const CString folder = GetUserPageFolder() + "\\";
    const int latest = ToInt(MakeUntitledTitle().substr(CString("未命名").size()));
    // The next four numbers are taken by files, so the new page must skip them. A title that
    // exists already would have him decide on the wrong page.
    for (int number = latest + 1; number < latest + 5; ++number)
        ASSERT_TRUE(ReplaceFile(Format("%s未命名%d.kyp", folder, number), "stored"));
    MakeUnsavedPage();
    EXPECT_FALSE(FileExists(folder + Doc().GetTitle() + ".kyp")) << Doc().GetTitle();
}

TEST_F(Workspaces, StayWhenTheEndWouldCostWhatAFullDiskRefuses)
{
    const auto mayEnd = [this] { return program.GetFrames().SaveAllModified(); };
    {
        const CFullDisk full;
        EXPECT_FALSE(SaveUserFile(GetUserDataFolder() + "\\Orders.xml", CString(100, ' ')));
        // No declines to lose the file that could not be written, so the program must not end.
        input::During({Answer(DialogResult::No, "遗失")}, [&] { EXPECT_FALSE(mayEnd()); });
    }
    // No answer is prepared here: with room on the disk, the end is allowed without a question.
    EXPECT_TRUE(mayEnd());
}

TEST_F(Workspaces, KeepWhatACustomerIsStillAskedAboutWhenAnotherOneLogsIn)
{
    LogIn();
    MakeUnsavedPage();
    GetLoginInfo().userName = "first";
    GetSysParam().savesByAccount = true;
    const CDialog login(dialog::Login::Id);
    // The other customer comes while a message box is open, when the first one cannot be asked
    // about his page. It must then be kept as a file in his folder.
    input::During({[&login] { TakeCustomer("second", {}, &login); }}, [this] { ShowMessage(&Frame(), "question"); });
    EXPECT_EQ(ListFiles(GetUserPageFolder() + "\\未命名*").size(), 1u);
}

TEST_F(Workspaces, KeepWhatACustomerHasNotDecidedOnWhenAnotherOneLogsIn)
{
    GetSysParam().savesByAccount = true;
    GetLoginInfo().userName = "first";
    LogIn();
    MakeUnsavedPage();
    // Cancel leaves the page undecided. When the next customer is taken over, it must become a
    // file instead of getting lost.
    input::During({Answer(DialogResult::Cancel, "是否储存")}, [this] { LogOut(); });
    TakeCustomer("second", {});
    EXPECT_EQ(ListFiles(GetUserPageFolder() + "\\未命名*").size(), 1u);
}

TEST_F(Workspaces, KeepThePagesOfTheNextCustomerThoughTheFormerOneWasStillAskedAboutHis)
{
    LogIn();
    SwitchTo(1);
    Open("D");
    SwitchTo(0);
    // After this start workspace 1 knows D by its link only, as he has not looked at it yet.
    Restart();
    ASSERT_EQ(GetTabs(), "[A] D A A");
    GetLoginInfo().userName = "first";
    const CDialog login(dialog::Login::Id);
    // The change of customer arrives while the dialog about reopening pages is still open. What
    // that dialog does afterwards must not touch the next customer's pages.
    input::During({[&login] { TakeCustomer("second", {}, &login); }}, [this] { Run(cmd::ReopenPages); });
    EXPECT_EQ(GetTabs(), "[A] D A A");
    SwitchTo(1);
    EXPECT_EQ(GetSymbol(), "D");
}

// The menu's choices are places in lists that a new page would move on.
TEST_F(Workspaces, ShowAPageThatSomebodyOutsideWantsOnlyOnceNoMenuIsOpen)
{
    LogIn();
    // The request is made and taken while the menu is open. The page must not appear then, so the
    // next step still finds A and closes the menu.
    const auto ask = [this] {
        program.GetFrames().RequestPage({"web", "k", "2330.TW"});
        Frame().GetPageLauncher().TakeRequest();
    };
    const auto leave = [this] {
        EXPECT_EQ(GetSymbol(), "A");
        input::PressKey(VK_ESCAPE);
    };
    CMenu menu;
    menu.Append("Page", cmd::NewPage);
    input::During({ask, leave}, [&] { menu.TrackPopupMenu({0, 0}, Frame()); });
    // TakeRequest() is not called again: the request has waited and is carried out once the menu
    // has gone.
    EXPECT_TRUE(Await([this] { return GetSymbol() == "2330.TW"; }));
}

TEST_F(Workspaces, EndWithTheirWindowWhileNewsAreOnTheirWay)
{
    LogIn();
    ASSERT_TRUE(program.GetFrames().CreateMainFrame());
    CMainFrame& second = *program.GetFrames().GetMainFrame(1);
    // Pages in turn, a posted link, an event and a broken feed are all under way when the window
    // is destroyed. None of them may reach it afterwards.
    second.GetAutoPlay().StartAutoPlay({{{GetLink("C"), "C", 1}}});
    second.GetLinks().PostLink(GetLink("D"));
    KYSCall(ProgramEvent::ColorsChanged);
    feed->Break();
    second.DestroyWindow();
    // Waiting for the lost connection shows that the news were still handled, by the window that
    // remains.
    ASSERT_TRUE(Await([this] { return program.GetFrames().GetConnectionState() != ConnectState::DataConnected; }));
    EXPECT_EQ(program.GetFrames().GetMainFrameCount(), 1);
    EXPECT_EQ(GetTabs(), "[A] B A A");
    EXPECT_EQ(Find(Frame().GetWindowText(), "已连线"), -1);
}

// --- The full screen, and pages that take turns

TEST_F(Workspaces, FillTheScreenAndComeBackAsTheyWere)
{
    LogIn();
    const WINDOWPLACEMENT before{ShowState::Normal, {20, 30, 720, 530}};
    Frame().SetWindowPlacement(before);
    // Hides the status bar beforehand, so that leaving the full screen can be seen to restore the
    // bars and not merely show them.
    Run(cmd::ShowStatusBar);
    const auto countShownBars = [this] { return std::ranges::count_if(Frame().GetBars(), &CControlBar::IsShown); };
    const auto bars = countShownBars();
    EXPECT_FALSE(Frame().GetCommandFace(cmd::LeaveFullScreen).IsEnabled());

    Run(cmd::FullScreenAlone);
    EXPECT_EQ(Frame().GetWindowPlacement().state, ShowState::FullScreen);
    EXPECT_EQ(Frame().GetMiddle(), Frame().GetClientRect());
    EXPECT_TRUE(Frame().GetColorSet().IsMainFrameStyle2());
    // Goes from one full screen to the other without leaving. The placement to come back to must
    // still be the one before the first.
    Run(cmd::FullScreen);
    EXPECT_EQ(Frame().GetScreenModes().GetScreenMode(), ScreenMode::Full);
    Run(cmd::LeaveFullScreen);
    EXPECT_EQ(Frame().GetWindowPlacement(), before);
    EXPECT_EQ(countShownBars(), bars);
    EXPECT_FALSE(Frame().GetStatusBar().IsShown());

    GetSysParam().restoresDisplay = true;
    ASSERT_TRUE(GetSysParam().Save());
    Run(cmd::FullScreenAlone);
    Restart();
    EXPECT_TRUE(Frame().IsFullScreenNoToolbar());
    input::PressKey(VK_ESCAPE);
    EXPECT_FALSE(Frame().IsFullScreenNoToolbar());

    Run(cmd::FullScreenAlone);
    LogOut();
    EXPECT_TRUE(Frame().GetStatusBar().IsShown());
}

TEST_F(Workspaces, GoOnFillingTheScreenWhileTheProgramRenewsItsLogin)
{
    LogIn();
    Run(cmd::FullScreenAlone);
    CMgrKys& login = GetServices()->GetMgrKys();
    // Renewing passes through a login of its own, which must not count as the customer's logout.
    // The real logout below does end the full screen.
    login.DoReLogin();
    ASSERT_TRUE(Await([&] { return !login.IsRenewing(); }));
    EXPECT_TRUE(Frame().IsFullScreenNoToolbar());
    LogOut();
    EXPECT_FALSE(Frame().IsFullScreenNoToolbar());
}

TEST_F(Workspaces, ShowPagesInTurnUntilTheCustomerDoesSomething)
{
    using Item = dialog::AutoPlay;
    LogIn();
    const auto add = [](int row, const char* seconds) {
        InDialog(Item::Available).SetCurSel(row);
        InDialog(Item::Add).Click();
        InDialog(Item::Seconds).SetWindowText(seconds);
    };
    input::During({[&] {
                      add(3, "500");
                      add(2, "1000");
                      // D was added with 500 and then C with 1000. Up moves C before D, so C is
                      // the first entry.
                      InDialog(Item::Up).Click();
                      input::SavePicture(*GetActiveWindow(), "auto-play");
                      InDialog(Item::Ok).Click();
                  }},
                  [this] { Frame().ExecuteCommand(cmd::AutoPlay); });
    EXPECT_EQ(CAutoPlayList::Load(GetUserDataFolder()).entries[0].link, "page://[Kyro.USER]\\Page\\C.kyp")
        << "his folder has another name on another machine";
    CAutoPlay& play = Frame().GetAutoPlay();
    // Ticks until another page shows or the play stops, and turns the ticks into whole seconds.
    const auto countSeconds = [&] {
        int ticks = 0;
        for (const CString shown = GetSymbol(); play.IsPlaying() && GetSymbol() == shown; ++ticks)
            play.AutoPlayTick();
        return ticks / CAutoPlay::kTicksPerSecond;
    };
    play.StartAutoPlay(CAutoPlayList::Load(GetUserDataFolder()));
    EXPECT_EQ(GetSymbol(), "C");
    // C stays for 1000 seconds and D for 500, after which the list begins again with C.
    EXPECT_EQ(countSeconds(), 1000);
    EXPECT_EQ(countSeconds(), 500);
    EXPECT_EQ(GetSymbol(), "C");

    Frame().SetForegroundWindow();
    input::Settle();
    CWnd& page = *Frame().GetWorkspaces().GetActiveContent();
    input::Press(page, {20, 20});
    // 1200 seconds are more than C's 1000, but the mouse button is held down, so the page must not
    // change.
    for (int tick = 0; tick < 1200 * CAutoPlay::kTicksPerSecond; ++tick)
        play.AutoPlayTick();
    ASSERT_EQ(GetSymbol(), "C") << "he may be drawing a line";
    input::Release(page, {20, 20});
    EXPECT_TRUE(play.IsPlaying());
    input::PressKey(VK_ESCAPE);
    EXPECT_FALSE(play.IsPlaying());
    EXPECT_EQ(GetSymbol(), "C");
    // The first Escape only ended the play and left C there. With no play running, the next one
    // brings D.
    input::PressKey(VK_ESCAPE);
    EXPECT_EQ(GetSymbol(), "D");

    play.StartAutoPlay(CAutoPlayList::Load(GetUserDataFolder()));
    Open("A");
    EXPECT_FALSE(play.IsPlaying()) << "he reads what he has opened";

    for (const int key : {VK_DOWN, VK_TAB}) {
        play.StartAutoPlay(CAutoPlayList::Load(GetUserDataFolder()));
        input::PressKey(key);
        EXPECT_FALSE(play.IsPlaying()) << key;
    }

    // While this object lives, the customer counts as having clicked before he could see the new
    // page. The optional lets the test end that state halfway.
    std::optional<input::Hurry> customer(std::in_place);
    play.StartAutoPlay(CAutoPlayList::Load(GetUserDataFolder()));
    const auto form = CCreateMiniDialog::CreateMiniDlg(*Frame().GetWorkspaces().GetActiveContent(), Lm_DEAL::Stock);
    form->MoveWindow({0, 0, CMiniTradeBase::kColumnWidth, 300});
    input::Click(*form->GetDlgItem(CMiniTradeBase::VolumeUp), {5, 5});
    EXPECT_TRUE(play.IsPlaying()) << "he meant the page before";
    customer.reset();
    input::Click(*form->GetDlgItem(CMiniTradeBase::VolumeUp), {5, 5});
    // The same click now counts as meant for this page. The play must stop, as the next page would
    // take away the form he is filling in.
    EXPECT_FALSE(play.IsPlaying()) << "his order would go with the page";
    form->DestroyWindow();
}
} // namespace
