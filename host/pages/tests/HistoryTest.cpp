/*
 * Checks how a workspace goes back and forward through the links it has opened, and what becomes
 * of pages with unsaved changes on the way. Most cases write page files, open them by link, change
 * the model in memory and then compare the document with what the file holds. Leaving a changed
 * page saves it by default, while savesPages = false keeps the change in the history only. Where
 * the file has been changed or deleted meanwhile, the question waits until SaveModified() or the
 * save command, and Answering() replies to it. The last case drives CNavHistory alone, without a
 * program.
 */
#include "Documents.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Pages.h"

namespace
{
using Captions = std::vector<CString>;

class History : public Documents
{
protected:
    CNavHistory& GetHistory() const { return GetDoc().GetHistory(); }
};

TEST_F(History, BackAndForwardFindUnsavedPagesAsTheyWereLeft)
{
    // With saving off, both changes live in the history alone, so the file of 甲 must still hold
    // 2330.TW at the end.
    GetSysParam().savesPages = false;
    // The link names a symbol itself. Going back must not apply it again over the 2317.TW that was
    // set later.
    const CString first = MakeFile("甲") + "?2330.TW";
    Open(first);
    Change("2317.TW");
    CPageDocTemplate(GetFrame()).NewFromPageModel(MakePages({"0050.TW"}));
    const CString untitled = GetDoc().GetTitle();
    Change("0700.HK", ModifiedLevel::Minor);

    // The second round shows that a return does not use up the state kept for either page.
    for (int round = 0; round < 2; ++round) {
        ASSERT_TRUE(Run(cmd::GoBack));
        EXPECT_EQ(GetSymbol(), "2317.TW") << "not the symbol of its link";
        EXPECT_EQ(GetDoc().GetLink().GetUrl(), first);
        EXPECT_EQ(GetDoc().GetTitle(), "甲");
        EXPECT_EQ(GetDoc().GetModifiedLevel(), ModifiedLevel::Major);
        EXPECT_FALSE(Run(cmd::GoBack));

        ASSERT_TRUE(Run(cmd::GoForward));
        EXPECT_EQ(GetSymbol(), "0700.HK");
        EXPECT_TRUE(GetDoc().IsNewPage());
        EXPECT_EQ(GetDoc().GetTitle(), untitled);
        EXPECT_EQ(GetDoc().GetModifiedLevel(), ModifiedLevel::Minor);
    }
    EXPECT_EQ(GetSavedSymbol("甲"), "2330.TW");
}

TEST_F(History, AFullDiskCostsNoPageThatWasNeverSaved)
{
    const CString next = MakeFile("甲");
    CPageDocTemplate(GetFrame()).NewFromPageModel(MakePages({"0050.TW"}));
    {
        // The disk is full only while 甲 is opened, which is the moment when the new page is left
        // and has no file to fall back on.
        const CFullDisk full;
        Open(next);
    }
    ASSERT_TRUE(Run(cmd::GoBack));
    EXPECT_EQ(GetSymbol(), "0050.TW");
}

TEST_F(History, GoingBackNeverPutsAnOldCopyOverANewerFile)
{
    const CString first = MakeFile("甲");
    Open(first);
    Open(MakeFile("乙"));
    // 甲 now has two records with 乙 between them. The change is made at the later one and saved on
    // leaving, so the earlier record must show 2317.TW and not the 2330.TW it was left with.
    Open(first);
    Change("2317.TW");
    Run(cmd::GoBack);
    Run(cmd::GoBack);
    EXPECT_EQ(GetSymbol(), "2317.TW");

    MakeFile("甲", "0050.TW"); // as another workspace would
    // The document still holds 2317.TW while the file has 0050.TW. The level makes the page count
    // as changed, so leaving it would be a reason to save, and yet the file must win.
    GetDoc().SetModifiedLevel(ModifiedLevel::Minor);
    Run(cmd::GoForward);
    EXPECT_EQ(GetSavedSymbol("甲"), "0050.TW");
}

TEST_F(History, ADeletedPageComesBackOnlyWhenHeSaysSo)
{
    using enum DialogResult;
    // Clearing the history first leaves 甲 as the one page behind 乙, so a second run is not asked
    // about the first. The file is deleted before 甲 is left, and leaving must not write it anew.
    const auto deleteChanged = [this](ModifiedLevel level) {
        GetDoc().GetHistory().Clear();
        Open(MakeFile("甲"));
        Change("2317.TW", level);
        DeleteFile(GetPath("甲"));
        Open(MakeFile("乙"));
        EXPECT_EQ(GetSavedSymbol("甲"), "no file");
    };
    deleteChanged(ModifiedLevel::Minor);
    // No answer is prepared here: a minor change to a deleted page is given up without a box.
    EXPECT_TRUE(GetDoc().SaveModified());
    for (const auto& [answer, after] : {std::pair(No, "no file"), {Yes, "2317.TW"}}) {
        deleteChanged(ModifiedLevel::Major);
        const CString said = Answering({answer}, [this] { EXPECT_TRUE(GetDoc().SaveModified()); });
        EXPECT_TRUE(Says(said, Format(CString(text::ConfirmSaveAnew), CString("甲")))) << said;
        EXPECT_EQ(GetSavedSymbol("甲"), after);
    }
}

TEST_F(History, HeDecidesWhichPageStaysWhenTwoWorkspacesHaveDividedIt)
{
    using enum DialogResult;
    // Adds a tab to the open page, so that it differs from the file in its panes and not just in a
    // symbol.
    const auto divide = [this] {
        GetDoc().GetCurrentPage()->GetPane(0)->tabs.emplace_back(MakeTestTab());
        Change("2317.TW");
    };
    const auto divideThere = [](std::vector<CString> symbols) {
        EXPECT_TRUE(SavePageFile(GetPath("甲"), MakePages(symbols), PagePlace::User));
    };
    const CString question = Format(CString(text::ConfirmReplacePage), CString("甲"));
    Open(MakeFile("甲"));
    divide();
    // Both sides now have two tabs, each with one that the other lacks. Neither can be kept
    // without losing something of the other, so leaving 甲 writes nothing and keeps his copy in the
    // history.
    divideThere({"0050.TW", ""});
    Open(MakeFile("乙"));
    EXPECT_EQ(GetSavedSymbol("甲"), "0050.TW");
    Run(cmd::GoBack);
    EXPECT_EQ(GetSymbol(), "2317.TW") << "as he left it";

    // Cancel makes SaveModified() fail and settles nothing, so the same question comes again for
    // the Yes below.
    EXPECT_TRUE(Says(Answering({Cancel}, [this] { EXPECT_FALSE(GetDoc().SaveModified()); }), question));
    EXPECT_EQ(GetSavedSymbol("甲"), "0050.TW");
    EXPECT_TRUE(Says(Answering({Yes}, [this] { EXPECT_TRUE(GetDoc().SaveModified()); }), question));
    EXPECT_EQ(GetSavedSymbol("甲"), "2317.TW");

    // After the Yes file and document agreed. Now the document has three tabs and the file one,
    // and this time the save command has to ask.
    divide();
    divideThere({"0050.TW"});
    const auto save = [this] { Run(cmd::SavePage); };
    EXPECT_TRUE(Says(Answering({No}, save), question));
    EXPECT_EQ(GetSavedSymbol("甲"), "0050.TW");
    EXPECT_TRUE(Says(Answering({Yes}, save), question));
    EXPECT_EQ(GetSavedSymbol("甲"), "2317.TW");
}

TEST_F(History, HeIsAskedBeforeAPaneIsLostThatHeSeesAsHeStoresIt)
{
    using enum DialogResult;
    const auto count = [] { return LoadPageFile(GetPath("甲"))->GetTabs().size(); };
    const auto save = [this] { Run(cmd::SavePage); };
    Open(MakeFile("甲"));
    GetDoc().GetCurrentPage()->GetPane(0)->tabs.emplace_back(MakeTestTab());
    save();
    // A copy of the saved page with one tab taken off stands for what another workspace has
    // stored: the file has one tab, the open document two.
    PageModel there = *GetDoc().GetPageModel();
    there.GetCurrentPage()->GetPane(0)->tabs.pop_back();
    ASSERT_TRUE(SavePageFile(GetPath("甲"), there, PagePlace::User));
    const CString question = Format(CString(text::ConfirmReplacePage), CString("甲"));
    for (const auto& [answer, tabs] : {std::pair(No, 1), {Yes, 2}}) {
        // Even a minor change has to raise the question. No leaves the one tab in the file, Yes
        // writes both.
        GetDoc().SetModifiedLevel(ModifiedLevel::Minor);
        EXPECT_TRUE(Says(Answering({answer}, save), question));
        EXPECT_EQ(count(), tabs);
    }
    // File and document agree again, so this save must bring up no box; none is answered here.
    save();
}

TEST_F(History, APageFoundAgainIsSavedWhereItCameFrom)
{
    Open(kHomeLink);
    Open(MakeFile("甲"));
    Open(MakeFile("乙"));
    Run(cmd::GoBack);
    Change("2317.TW");
    // Leaving 甲 saves it among the user's pages, and going forward from HOME below saves that one
    // as a system page. Neither may end up in the place of the other.
    Run(cmd::GoBack);
    GetDoc().GetCurrentPage()->name = "我的首页";
    GetDoc().SetModifiedLevel(ModifiedLevel::Major);
    Run(cmd::GoForward);
    EXPECT_EQ(GetSavedSymbol("甲"), "2317.TW");
    EXPECT_EQ(LoadSystemPage("HOME")->GetCurrentPage()->name, "我的首页");
}

TEST_F(History, ANewLinkDropsWhatLayAhead)
{
    for (const char* name : {"甲", "乙", "丙", "丁"})
        Open(MakeFile(name));
    // The back list starts with the nearest page, so the entry at first + 2 is 甲. The forward list
    // is nearest first too, and its first entry leads to 乙.
    EXPECT_EQ(GetHistory().GetBackList(), (Captions{"丙", "乙", "甲"}));
    ASSERT_TRUE(Run({cmd::GoBackTo.first + 2}));
    EXPECT_EQ(GetHistory().GetForwardList(), (Captions{"乙", "丙", "丁"}));
    ASSERT_TRUE(Run({cmd::GoForwardTo.first}));

    // Opened from 乙, this drops 丙 and 丁, which lay ahead.
    Open(MakeFile("戊"));
    EXPECT_FALSE(Run(cmd::GoForward));
    EXPECT_EQ(GetHistory().GetBackList(), (Captions{"乙", "甲"}));
}

TEST_F(History, ClosingAsksAboutEachPageThatWasLeftUnsavedEvenAhead)
{
    using enum DialogResult;
    GetSysParam().savesPages = false;
    Open(MakeFile("甲"));
    Change("2317.TW");
    Open(MakeFile("乙"));
    CPageDocTemplate(GetFrame()).NewFromPageModel(MakePages({"0050.TW"}));
    const CString untitled = GetDoc().GetTitle();
    Run(cmd::GoBack);
    // The untitled page lies ahead of 乙 at this point. A saved page would be dropped by the new
    // link, but this one has to stay until he has been asked about it.
    Open(MakeFile("丙"));

    // Yes saves 甲, then Cancel stops at the untitled page and leaves it in front.
    EXPECT_TRUE(Says(Answering({Yes, Cancel}, [this] { EXPECT_FALSE(GetDoc().SaveModified()); }), untitled));
    EXPECT_EQ(GetSavedSymbol("甲"), "2317.TW");
    EXPECT_EQ(GetSymbol(), "0050.TW") << "he sees what he is asked about";

    Run(cmd::GoForward);
    // One answer is enough now, since 甲 was saved the first time.
    EXPECT_TRUE(Says(Answering({No}, [this] { EXPECT_TRUE(GetDoc().SaveModified()); }), untitled));
    EXPECT_EQ(GetDoc().GetTitle(), "丙") << "the next start opens the page that he had in front";
}

TEST_F(History, MarksOfALinkChooseItsRecord)
{
    Open(MakeFile("说明") + "?" + kHelpMark);
    Open(MakeFile("甲"));
    // The replace mark gives 乙 the record of 甲, so only 说明 is behind it. The mark itself is gone
    // from the query afterwards.
    Open(MakeFile("乙") + "?" + kReplaceMark);
    EXPECT_EQ(GetDoc().GetLink().GetQuery(), "");
    EXPECT_EQ(GetHistory().GetBackList(), Captions{"说明"});
    EXPECT_FALSE(GetDoc().IsHelp());
    Run(cmd::GoBack);
    // Being a help page is remembered with the record, as nothing opens the link with its mark
    // again.
    EXPECT_TRUE(GetDoc().IsHelp());
    EXPECT_EQ(GetHistory().GetForwardList(), Captions{"乙"});
}

TEST_F(History, APageThatIsGoneIsToldOnceAndForgotten)
{
    Open(MakeFile("甲"));
    // This record points to a file that was never written. Move(-2) then sets the position back to
    // 甲, which the document still shows.
    GetHistory().AddRecord(GetLink("没有"), "没有");
    GetHistory().AddRecord(MakeFile("乙"), "乙");
    GetHistory().Move(-2);

    EXPECT_TRUE(Says(Answering({DialogResult::Ok}, [this] { Run(cmd::GoForward); }), text::FileNotFound));
    EXPECT_EQ(GetDoc().GetTitle(), "甲");
    // The dead record was removed along with the message, so one step now reaches 乙 without
    // another box.
    EXPECT_TRUE(Run(cmd::GoForward));
    EXPECT_EQ(GetDoc().GetTitle(), "乙");
}

TEST(NavHistory, KeepsTheLastHundredAndListsTen)
{
    CNavHistory history;
    for (int number = 0; number <= CNavHistory::kCapacity; ++number)
        history.AddRecord(Format("module://%d", number), {});
    EXPECT_FALSE(history.CanGo(-100));
    EXPECT_EQ(history.GetRecord(-99)->link, "module://1");
    ASSERT_EQ(history.GetBackList().size(), 10u);
    EXPECT_EQ(history.GetBackList().front(), "module://99");

    // Removing a record behind the current one shifts positions, but the current record must stay
    // the same.
    history.Remove(-1);
    EXPECT_EQ(history.GetCurrent()->link, "module://100");

    // Two hundred more records would push an ordinary one out. The unsaved one must survive and
    // ends up in the oldest place, -99.
    history.GetCurrent()->isUnsaved = true;
    for (int turn = 0; turn < 2 * CNavHistory::kCapacity; ++turn)
        history.AddRecord("page://turning", {});
    EXPECT_EQ(history.FindUnsaved(), -99);
}
} // namespace
