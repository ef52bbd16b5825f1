/*
 * Tests how documents are opened, changed, saved and merged, against real files and the program's
 * own windows. The fixture supplies the helpers: MakeFile writes a page, Open follows a link,
 * Change alters the symbol, and Answering runs a step with prepared answers to its message boxes.
 * Most tests make a file or a copy of a system page, act on the open document and then read the
 * stored page back, so that what is on disk is judged and not just what is in memory. Several
 * depend on the order of saves, or on writes that happen beside the main thread.
 */
#include "Documents.h"
#include "core/Thread.h"
#include "core/WaitingFiles.h"
#include "kyRcFile/RcFile.h"
#include "program/FrameMgr.h"
#include "program/StoreNotice.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Services.h"
#include "resources/texts/Settings.h"
#include "symbols/StockMgr.h"
#include "ui/Popup.h"

#include <filesystem>

namespace
{
using enum DialogResult;

// The page opened first must survive each failure with its link, title and symbol. The reason is
// checked too, because a wrong text would hide that a link was refused at another step.
TEST_F(Documents, ALinkThatFailsSaysWhyAndLeavesThePage)
{
    const CString page = MakeFile("台股");
    ASSERT_TRUE(Open(page));
    // The near misses matter here: 17 lies between two known modules, and "2x" begins with the
    // number of a known one. The path with ".." must fail as a system name and not reach a file
    // outside the pages.
    const std::pair<CString, TextId> cases[] = {
        {"ftp://x", text::BadLink},
        {"module://17", text::ModuleForbidden},
        {"module://2x", text::ModuleForbidden},
        {"module://", text::ModuleForbidden},
        {"https:///news", text::BadWebPath},
        {"ohttp://example.com", text::NoWindowForLink},
        {"page://[Kyro.RCFILE]\\NOWHERE", text::BadSystemName},
        {"page://[Kyro.RCFILE]\\..\\ky.ini", text::BadSystemName},
        {GetLink("没有"), text::FileNotFound},
    };
    for (const auto& [link, reason] : cases) {
        EXPECT_FALSE(Open(link)) << link;
        EXPECT_EQ(kyGetErrString(), CString(reason)) << link;
        EXPECT_EQ(GetDoc().GetLink().GetUrl(), page);
        EXPECT_EQ(GetDoc().GetTitle(), "台股");
        EXPECT_EQ(GetSymbol(), "2330.TW");
    }
    // Nine failed links leave no entry in the history, so there is nothing to go back to.
    EXPECT_FALSE(GetDoc().GetHistory().CanGo(-1));
}

// The frame for the free slot must not stay behind empty when its link cannot be opened, and the
// child that was active must remain so.
TEST_F(Documents, ANewSlotWhoseLinkFailsLeavesNoFrame)
{
    constexpr int kFreeSlot = 20;
    CPageDocTemplate pages(GetFrame());
    EXPECT_FALSE(pages.OpenInChild(GetLink("没有"), kFreeSlot));
    EXPECT_FALSE(pages.FindChildFrame(kFreeSlot));
    EXPECT_TRUE(GetDoc().GetChildFrame()->IsActive());
}

// Three kinds of refusal are told apart: text that cannot be read at all, a readable page with
// wrong content, and a page of a later version.
TEST_F(Documents, ADamagedFileIsRefusedAndStaysAsItIs)
{
    MakeFile("好");
    const CString good = GetBytes(GetPath("好"));
    // Files of this version have no check sum, so the damage itself must be found.
    const CString old = Replace(good, "Version=\"115\"", "Version=\"102\"");
    // The first two are cut or empty. The changed symbol in the current version is well-formed and
    // is found by the check sum; the numbers in the old version have to be found out of range by
    // themselves. 116 is just one above the current 115.
    const std::pair<CString, TextId> cases[] = {
        {good.substr(0, good.size() / 2), text::BadFile},
        {"", text::BadFile},
        {Replace(good, "2330", "2317"), text::BadPageFile},
        {Replace(old, "PaneNo=\"1\"", "PaneNo=\"5\""), text::BadPageFile},
        {Replace(old, "PaneNo=\"1\"", "PaneNo=\"33\""), text::BadPageFile},
        {Replace(old, "PageNo=\"1\"", "PageNo=\"2000000000\""), text::BadPageFile},
        {Replace(good, "Version=\"115\"", "Version=\"116\""), text::PageOfNewerVersion},
    };
    for (const auto& [bytes, reason] : cases) {
        ASSERT_TRUE(ReplaceFile(GetPath("坏"), bytes));
        EXPECT_FALSE(Open(GetLink("坏"))) << bytes;
        EXPECT_EQ(kyGetErrString(), CString(reason)) << bytes;
        // A refused file keeps its bytes, so opening never repairs or rewrites it.
        EXPECT_EQ(GetBytes(GetPath("坏")), bytes);
    }
}

TEST_F(Documents, ARepairedPageIsToldAndNeverSavedOverItsFile)
{
    const CString whole = *WritePageFile(MakePages({"2330.TW", "2317.TW"}), PagePlace::User);
    // The old version number switches off the check sum; otherwise the changed ModeNo would have
    // the file refused instead of repaired.
    const CString bytes = Replace(Replace(whole, "Version=\"115\"", "Version=\"102\""), "ModeNo=\"2\"", "ModeNo=\"3\"");
    ASSERT_TRUE(ReplaceFile(GetPath("残缺"), bytes));

    // One message is expected, naming the page and the count of 1 repaired part.
    EXPECT_EQ(Answering({Ok}, [this] { Open(GetLink("残缺")); }), Format(CString(text::PageRepaired), "残缺", 1));
    EXPECT_EQ(GetDoc().GetPageModel()->CountTabs(), 2);
    Change("0050.TW");
    Open(kModuleStartLink);
    // The page was changed and then left, which could have saved it. The file must still hold the
    // damaged bytes, as the repaired page is not the whole of what it contains.
    EXPECT_EQ(GetBytes(GetPath("残缺")), bytes);
}

TEST_F(Documents, ChineseNamesAndEverySettingOfAPageAreThereAfterTheNextStart)
{
    // The names hold characters with a meaning in XML (&, <, quotes), both Chinese scripts, and 𠮷,
    // which lies outside the basic plane and takes four bytes in UTF-8.
    const CString name = "台積電 & 鴻海's 看盘";
    PageModel pages = MakePages({"2330.TW", "0700.HK"});
    pages.lock = pages.showTab = pages.syncSymbol = true;
    pages.rotateTimer = 45;
    PageData& page = *pages.GetCurrentPage();
    page.name = "恒生<指數>\"𠮷\"";
    page.showCrossLine = false;
    PagePane& place = *page.GetPane(0);
    // The second tab is the active one, so its symbol, 0700.HK, is what the document must show
    // after loading.
    place.active = 1;
    place.showTab = place.assignTab = true;
    place.rotateTime = 9;
    place.tabs[1]->paneName = "騰訊";
    place.tabs[1]->syncID = 3;
    ASSERT_TRUE(CPageDocTemplate(GetFrame()).NewFromPageModel(pages));
    ASSERT_TRUE(GetDoc().OnSaveDocument(GetPath(name)));
    EXPECT_EQ(GetDoc().GetTitle(), name);

    // After a restart nothing can come from memory; the values compared below have to come from
    // the file.
    program.Restart();
    program.LogIn();
    ASSERT_TRUE(Open(*GetDocOriUrlFromFile(GetPath(name))));
    const PageModel& loaded = *GetDoc().GetPageModel();
    EXPECT_EQ(GetDoc().GetTitle(), name);
    EXPECT_TRUE(loaded.lock && loaded.showTab && loaded.syncSymbol);
    EXPECT_EQ(loaded.rotateTimer, 45);
    EXPECT_EQ(loaded.GetCurrentPage()->name, page.name);
    EXPECT_FALSE(loaded.GetCurrentPage()->showCrossLine);
    const PagePane& loadedPlace = *loaded.GetCurrentPage()->GetPane(0);
    EXPECT_TRUE(loadedPlace.showTab && loadedPlace.assignTab);
    EXPECT_EQ(loadedPlace.rotateTime, 9);
    EXPECT_EQ(loadedPlace.GetActiveTab()->paneName, "騰訊");
    EXPECT_EQ(loadedPlace.GetActiveTab()->syncID, 3);
    EXPECT_EQ(GetSymbol(), "0700.HK");
}

// MakeFile writes 2330.TW anew in each round, so a saved 2317.TW can come only from leaving the
// page in that round.
TEST_F(Documents, APageThatIsLeftIsSavedOnlyIfTheCustomerWantsThat)
{
    for (const bool saves : {false, true}) {
        GetSysParam().savesPages = saves;
        Open(MakeFile("甲"));
        Change("2317.TW");
        // The two asterisks behind the title mark the unsaved change.
        EXPECT_EQ(GetDoc().GetChildFrame()->GetWindowText(), "甲**");
        Open(kModuleStartLink);
        EXPECT_EQ(GetSavedSymbol("甲"), saves ? "2317.TW" : "2330.TW");
    }
}

TEST_F(Documents, ClosingAsksOnlyForWhatWouldBeLost)
{
    const struct {
        bool savesPages;
        ModifiedLevel level;
        std::vector<DialogResult> answers;
        bool closes;
        // A minor change is saved without a question even when savesPages is off. A major one is
        // asked about unless savesPages is on, and Cancel is the one answer that keeps the
        // document open. An empty list of answers means that no question is expected.
        const char* saved;
    } cases[] = {
        {false, ModifiedLevel::None, {}, true, "2330.TW"},
        {false, ModifiedLevel::Minor, {}, true, "2317.TW"},
        {true, ModifiedLevel::Major, {}, true, "2317.TW"},
        {false, ModifiedLevel::Major, {Yes}, true, "2317.TW"},
        {false, ModifiedLevel::Major, {No}, true, "2330.TW"},
        {false, ModifiedLevel::Major, {Cancel}, false, "2330.TW"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        GetSysParam().savesPages = each.savesPages;
        Open(MakeFile("甲"));
        Change("2317.TW", each.level);
        Answering(each.answers, [&] { EXPECT_EQ(GetDoc().SaveModified(), each.closes); });
        EXPECT_EQ(GetSavedSymbol("甲"), each.saved);
    }
}

TEST_F(Documents, AFullDiskKeepsTheOldFileAndTheChanges)
{
    Open(MakeFile("甲"));
    Change("2317.TW");
    CString said;
    // Both start with the opposite of what is expected, so a step that never ran could not pass.
    bool closes = true;
    bool closesWithoutSaving = false;
    {
        const CFullDisk full;
        said = Answering({Ok}, [this] { Run(cmd::SavePage); });
        // The first answer closes the message about the failed save, the second decides whether to
        // close all the same: Cancel keeps the document, No gives up the changes.
        Answering({Ok, Cancel}, [&] { closes = GetDoc().SaveModified(); });
        Answering({Ok, No}, [&] { closesWithoutSaving = GetDoc().SaveModified(); });
    }
    EXPECT_EQ(said, Format(CString(text::SavePageFailed), GetPath("甲"), CString(text::DiskFull)));
    EXPECT_FALSE(closes);
    EXPECT_TRUE(closesWithoutSaving);
    EXPECT_EQ(GetSavedSymbol("甲"), "2330.TW");
    // Still major after three failed attempts, so the change is not taken for saved and the next
    // save below, with room on the disk, writes it.
    EXPECT_EQ(GetDoc().GetModifiedLevel(), ModifiedLevel::Major);

    EXPECT_TRUE(Run(cmd::SavePage));
    EXPECT_EQ(GetSavedSymbol("甲"), "2317.TW");
    EXPECT_EQ(GetDoc().GetModifiedLevel(), ModifiedLevel::None);
}

// A system page that cannot be written waits in memory, and switching the data folder away and
// back must not lose it.
TEST_F(Documents, AFullDiskCostsNoSystemPage)
{
    ASSERT_TRUE(SaveSystemPageCopy("看盘", MakePages({"2317.TW"})));
    ASSERT_TRUE(Open(kHomeLink));
    GetDoc().GetCurrentPage()->name = "我的首页";
    GetDoc().SetModifiedLevel(ModifiedLevel::Major);
    {
        const CFullDisk full;
        EXPECT_TRUE(GetDoc().AutoSave()) << "he is told, and it is stored later";
        // Stands for another customer's login while the page still waits. The second call returns
        // to the first folder, still on the full disk.
        kyRCSetPath("User\\Other\\Data");
        kyRCSetPath(GetUserDataFolder());
    }
    // The disk has room again here. After that the folder is set once more, so the two pages below
    // are looked up from its files.
    EXPECT_TRUE(WriteWaitingFiles());
    kyRCSetPath(GetUserDataFolder());
    EXPECT_EQ(LoadSystemPage("HOME")->GetCurrentPage()->name, "我的首页");
    EXPECT_TRUE(LoadSystemPage("看盘")) << "a login on a full disk takes his pages for damaged";
}

// System pages are written beside the main thread. The test follows one page through a reset, a
// full disk and a blocked disk, and wants the window to go on working and the latest content to
// win in each case.
TEST_F(Documents, ALinkOpensBeforeTheDiskHasTheChangedSystemPageThatHeLeaves)
{
    const auto countCopies = [] {
        std::vector<unsigned> ids;
        kyRcGetRWFileArr(ids);
        return ids.size();
    };
    const auto leaveChanged = [&](const CString& name) {
        EXPECT_TRUE(Open(kHomeLink));
        GetDoc().GetCurrentPage()->name = name;
        GetDoc().SetModifiedLevel(ModifiedLevel::Minor);
        EXPECT_TRUE(Open(kModuleStartLink));
        // The new name is readable at once, whether or not the file has been written yet.
        EXPECT_EQ(LoadSystemPage("HOME")->GetCurrentPage()->name, name);
    };
    leaveChanged("甲");
    EXPECT_EQ(countCopies(), 0U);
    // The reset comes while the first change still waits to be written. It must discard that too,
    // or the copy would appear after the reset.
    kyRcDoResetSysFileAll();
    input::Settle();
    EXPECT_EQ(countCopies(), 0U) << "the shipped pages do not stay";

    leaveChanged("乙");
    {
        const CFullDisk full;
        // Nothing is shown yet right after leaving, as the failure comes from the write that runs
        // beside. The next line waits for the notice.
        EXPECT_TRUE(CPopup::GetShown().empty());
        EXPECT_TRUE(Await([] { return CPopup::GetShown().size() == 1; })) << "he is not told what the disk has refused";
    }
    leaveChanged("丙");
    EXPECT_TRUE(Await([&] { return countCopies() == 1; }));

    leaveChanged("丁");
    const CEvent disk;
    // Occupies the work beside the main thread until the event is set, as a very slow disk would.
    // The wait has a limit, so a failing test ends too.
    StartBeside([disk] { disk.Wait(60'000); });
    input::Settle();
    EXPECT_TRUE(Open("page://[Kyro.RCFILE]\\TREND"));
    StoreWaiting(); // as each minute
    EXPECT_TRUE(IsWorkingBeside()) << "the window stands still until the disk has the page";
    // A newer HOME is saved while the older one still waits behind the blocked work. The check at
    // the end wants 2317.TW, so the late write must not cover the newer page.
    ASSERT_TRUE(SaveSystemPageCopy("HOME", MakePages({"2317.TW"})));
    input::Settle();
    disk.SetEvent();
    EXPECT_TRUE(WriteWaitingFiles()) << "as at the program's end";
    EXPECT_EQ(SymbolOf(*LoadSystemPage("HOME")), "2317.TW");
}

TEST_F(Documents, AChangedSystemPageOutlivesACrash)
{
    ASSERT_TRUE(Open(kHomeLink));
    EXPECT_FALSE(GetFrame().GetCommandFace(cmd::SavePageAs).IsEnabled());
    GetDoc().GetCurrentPage()->name = "我的首页";
    GetDoc().GetCurrentPage()->zoom = true;
    GetDoc().SetModifiedLevel(ModifiedLevel::Minor);
    Open(kModuleStartLink);
    input::Settle();
    // The copy below is worth something only once the background work has finished writing.
    EXPECT_TRUE(Await([] { return !IsWorkingBeside(); }));

    // What a crash leaves: the files as they are at this moment, none of them closed.
    const CString folder = GetWritableFolder();
    const CString leftOver = folder + "/Crashed";
    std::filesystem::copy(FindPath(GetUserDataFolder()), leftOver, std::filesystem::copy_options::recursive);
    // Reading goes on from the copied folder, so the page found there owes nothing to an orderly
    // end of the program.
    kyRCSetPath(leftOver);

    ASSERT_TRUE(Open(kHomeLink));
    EXPECT_EQ(GetDoc().GetCurrentPage()->name, "我的首页");
    // The name is stored, but the zoom is not: a page opens at its normal size.
    EXPECT_FALSE(GetDoc().GetCurrentPage()->zoom);
}

TEST_F(Documents, APageForASmallMonitorIsSavedUnderItsOwnName)
{
    // The screen of the tests is 800 dots wide.
    ASSERT_TRUE(SaveSystemPageCopy("看盘_800", MakePages({"2330.TW"})));
    // The link names the page without the suffix. With FitMonitor on a screen of 800 dots, the
    // page stored as "_800" is the one that opens.
    const CString link = "page://[Kyro.RCFILE]\\看盘?;FitMonitor";
    ASSERT_TRUE(Open(link));
    Change("2317.TW");
    Open(kModuleStartLink);
    ASSERT_TRUE(Open(link));
    // The change has to come back through the same link, so it must have gone into the page with
    // the suffix.
    EXPECT_EQ(GetSymbol(), "2317.TW");
}

// A damaged copy is replaced by the shipped page, or by what could be rescued of it. In both cases
// the damaged bytes are kept in a file beside it and one notice tells where.
TEST_F(Documents, ADamagedCopyOfASystemPageIsKeptAsideAndWhatIsWholeOpens)
{
    CString error, copy;
    const CString shippedName = LoadSystemPage("HOME")->GetCurrentPage()->name;
    ASSERT_TRUE(SaveSystemPageCopy("HOME", MakePages({"2330.TW", "2317.TW"})) && kyRcLoadFile("HOME", copy));
    // The first is cut off and the second is spoilt in an attribute's name, so both fall back to
    // the shipped page. In the third just a value is spoilt, and the page keeps its own name. The
    // byte FF never occurs in valid UTF-8.
    const std::tuple<CString, CString, TextId> damages[] = {
        {"<Page Version=", shippedName, text::UserFileDamaged},
        {Replace(copy, " PaneNo=", " \xFF="), shippedName, text::UserFileDamaged},
        {Replace(copy, "<Modes Index=\"1\"", "<Modes Index=\"\xFF\""), "报价", text::UserFileRescued},
    };
    for (const auto& [damaged, left, notice] : damages) {
        ASSERT_TRUE(kyRcSaveSysFile("HOME", damaged, error));
        EXPECT_TRUE(Open(kHomeLink));
        input::Settle();
        ASSERT_EQ(CPopup::GetShown().size(), 1U);
        EXPECT_EQ(CPopup::GetShown()[0]->GetDlgItem(1)->GetWindowText(),
                  Format(notice, CString(text::PageSettings), FindPath(GetUserDataFolder())));
        // Closed in each round, so that the next one again finds exactly one notice.
        program.GetFrames().GetNotices().CloseAll();
        EXPECT_EQ(GetDoc().GetCurrentPage()->name, left);
        EXPECT_TRUE(LoadSystemPage("HOME"));
        const std::vector<FileInfo> files = ListFiles(GetUserDataFolder() + "\\*HOME.kyp.kept*");
        ASSERT_EQ(files.size(), 1u) << damaged;
        const CString kept = GetUserDataFolder() + "\\" + files[0].name;
        EXPECT_EQ(GetBytes(kept), damaged);
        // Removed so that the count of one kept file holds for the next round as well.
        DeleteFile(kept);
    }
}

// Two documents show one page and both save it. The later save has to bring in what the other has
// stored since, tab by tab, without undoing its changes or bringing back closed tabs.
TEST_F(Documents, APageIsStoredWithWhatHeHasSetInEachOfTwoWorkspaces)
{
    using Change = std::function<void(PageData&)>;
    const auto settings = [](const PageData& page, std::size_t tab) -> CTestModeData& {
        return GetTestSettings(*page.GetPane(0)->tabs.at(tab));
    };
    const auto enlarge = [&](std::size_t tab) -> Change {
        return [=](PageData& page) { settings(page, tab).fontSize = 20; };
    };
    const auto lock = [&](std::size_t tab) -> Change {
        return [=](PageData& page) { settings(page, tab).isLocked = true; };
    };
    const auto close = [](int tab) -> Change {
        return [=](PageData& page) {
            page.GetPane(0)->tabs.erase(page.GetPane(0)->tabs.begin() + tab);
            // The active index may point at the erased tab or past the end, so it goes back to the
            // first.
            page.GetPane(0)->active = 0;
        };
    };
    const auto add = [](PageData& page) { page.GetPane(0)->tabs.emplace_back(MakeTestTab("D")); };
    const auto replaceFirst = [=](PageData& page) {
        close(0)(page);
        add(page);
    };
    // Each text gives symbol, font size and a plus if locked; untouched tabs read "A0 B0 C0". If
    // both change the same setting, the later save wins: 20 there, 30 here gives B30.
    const struct {
        const char* what;
        Change there, here;
        const char* stored;
    } cases[] = {
        {"two tabs", enlarge(0), lock(1), "A20 B0+ C0"},
        {"one tab", enlarge(1), lock(1), "A0 B20+ C0"},
        {"the same twice", enlarge(1), [&](PageData& page) { settings(page, 1).fontSize = 30; }, "A0 B30 C0"},
        {"one closed here", enlarge(1), close(0), "B20 C0"},
        {"one closed there", close(2), lock(1), "A0 B0+"},
        {"one more there", add, lock(2), "A0 B0 C0+ D0"},
        {"the neighbour of one closed there", close(0), lock(1), "B0+ C0"},
        {"as many there, but others", replaceFirst, lock(1), "B0+ C0 D0"},
    };
    const auto save = [](CkyDoc& document, const Change& change, ModifiedLevel level = ModifiedLevel::Major) {
        change(*document.GetCurrentPage());
        document.SetModifiedLevel(level);
        EXPECT_TRUE(document.SaveSilently());
    };
    const auto describe = [&](const PageData& page) {
        std::vector<CString> tabs;
        for (std::size_t tab = 0; tab < page.GetPane(0)->tabs.size(); ++tab) {
            const CTestModeData& each = settings(page, tab);
            tabs.push_back(Format("%s%d%s", each.symbol, each.fontSize, each.isLocked ? "+" : ""));
        }
        return Join(tabs, " ");
    };
    // The same cases run for a system page and for a page file, which are stored in different
    // ways.
    for (const bool isShipped : {true, false}) {
        const CString link = isShipped ? kHomeLink : GetLink("甲");
        const auto load = [=] { return isShipped ? LoadSystemPage("HOME") : LoadPageFile(GetPath("甲")); };
        for (const auto& [what, there, here, wanted] : cases) {
            SCOPED_TRACE(link + ": " + what);
            const PageModel pages = MakePages({"A", "B", "C"});
            ASSERT_TRUE(isShipped ? SaveSystemPageCopy("HOME", pages)
                                  : SavePageFile(GetPath("甲"), pages, PagePlace::User));
            // Opened before the other document saves, so it still holds the former state when its
            // own turn comes.
            CkyDoc& document = *Open(link);
            save(*CPageDocTemplate(GetFrame()).OpenInChildQuietly(link, 1), there);
            save(document, here, ModifiedLevel::Minor); // as the order of a table
            EXPECT_EQ(describe(*load()->GetCurrentPage()), wanted);
            // A second save from here, after the merge, changes just the page's name. It must not
            // drop what the first one took over from the other workspace.
            save(document, [](PageData& page) { page.name = "arranged"; });
            EXPECT_EQ(describe(*load()->GetCurrentPage()), wanted) << "what is not seen here is gone";
            EXPECT_EQ(load()->GetCurrentPage()->name, "arranged");
        }
    }
}

// The file at the path is now a different page, so merging would mix two pages. The silent save
// has to fail and leave the decision to the customer.
TEST_F(Documents, APageIsNotMixedWithOneThatHasTakenItsPlace)
{
    MakeFile("甲");
    // Both begin with the same bytes, so their content gives no hint that they are separate pages.
    ReplaceFile(GetPath("乙"), GetBytes(GetPath("甲")));
    Open(GetLink("甲"));
    EXPECT_TRUE(CPageDocTemplate(GetFrame()).OpenInChildQuietly(GetLink("乙"), 1)->OnSaveDocument(GetPath("甲")));
    Change("2317.TW");
    EXPECT_FALSE(GetDoc().SaveSilently()) << "he decides which one stays";
    // Without this, closing the document would ask about the change that is still unsaved.
    GetDoc().SetModifiedLevel(ModifiedLevel::None);
}

// Closing a tab is refused in a silent save if the other document has set something in it that was
// never shown here.
TEST_F(Documents, HeIsAskedBeforeHeClosesWhatIsSetElsewhereAlsoBehindASaveThatKeptIt)
{
    const auto save = [](CkyDoc& document, const auto& change) {
        change(document.GetCurrentPage()->GetPane(0)->tabs);
        document.SetModifiedLevel(ModifiedLevel::Major);
        return document.SaveSilently();
    };
    const PageModel pages = MakePages({"A", "B"});
    ASSERT_TRUE(SaveSystemPageCopy("HOME", pages) && SavePageFile(GetPath("甲"), pages, PagePlace::User));
    for (const CString& link : {CString(kHomeLink), GetLink("甲")}) {
        SCOPED_TRACE(link);
        CkyDoc& here = *Open(link);
        CkyDoc& there = *CPageDocTemplate(GetFrame()).OpenInChildQuietly(link, 1);
        EXPECT_TRUE(save(there, [](auto& tabs) { GetTestSettings(*tabs[1]).fontSize = 20; }));
        // This save changes A and succeeds, keeping the font size 20 of B in the file. It must not
        // count as having seen that setting: the next line closes B and is refused.
        EXPECT_TRUE(save(here, [](auto& tabs) { GetTestSettings(*tabs[0]).fontSize = 30; }));
        EXPECT_FALSE(save(here, [](auto& tabs) { tabs.pop_back(); }));
        here.SetModifiedLevel(ModifiedLevel::None);
    }
}

TEST_F(Documents, AListThatHeHasDeletedDoesNotComeBackWhenItsPageIsSaved)
{
    CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    CListID list(kListUser, "L");
    list.SetNameAndList("L", "2330.TW");
    ASSERT_TRUE(lists.AddSymbolList(list, CKYSymbolListMgr::Add::Register));
    PageModel pages = MakePages({"A"});
    GetTestSettings(*pages.GetCurrentPage()->GetPagePaneInfo(0)).list = list;
    // Stored and opened while the list exists, so the stored page still names it when the list is
    // deleted.
    ASSERT_TRUE(SaveSystemPageCopy("HOME", pages) && Open(kHomeLink));

    lists.SetSymbolLists({});
    GetTestSettings(*GetDoc().GetCurrentPage()->GetPagePaneInfo(0)).list = {};
    GetDoc().SetModifiedLevel(ModifiedLevel::Major);
    // Saving compares with the stored page, which still refers to the list. Reading that page must
    // not register the list again.
    EXPECT_TRUE(GetDoc().SaveSilently());
    EXPECT_FALSE(lists.CheckValidSymbolList("L", kListUser));
}

// By hand, for a test is one program.
TEST_F(Documents, WhatAnotherProgramDrawsStaysOnItsTabWhenOneIsClosed)
{
    // The drawing goes straight into the page model, as another program would leave it in the
    // file, without a document.
    const auto draw = [](PageModel& pages, int tab, const CString& text) {
        pages.GetCurrentPage()->GetPane(0)->tabs[tab]->toolData = CToolData(text);
    };
    const auto load = [] { return LoadPageFile(GetPath("甲")); };
    const auto save = [](const PageModel& pages) { SavePageFile(GetPath("甲"), pages, PagePlace::User); };
    const auto getDrawings = [&] {
        std::vector<CString> texts;
        const std::unique_ptr<PageModel> pages = load();
        for (const CPaneDescriptor* const tab : pages->GetTabs())
            texts.push_back(tab->toolData.GetText());
        return texts;
    };
    const auto closeFirst = [](PageModel& pages) {
        std::vector<Owned<CPaneDescriptor>>& tabs = pages.GetCurrentPage()->GetPane(0)->tabs;
        tabs.erase(tabs.begin());
    };
    save(MakePages({"A", "B", "C"}));
    // Read and written once more, so the test starts from a file in the form that a loaded page is
    // saved in.
    save(*load()); // as each program writes it
    ASSERT_TRUE(Open(GetLink("甲")));

    const auto there = load();
    // The drawing belongs to B, at index 1 in the file. The document has not seen it and closes A,
    // so B moves to index 0.
    draw(*there, 1, "[B]1");
    save(*there);
    closeFirst(*GetDoc().GetPageModel());
    GetDoc().SetModifiedLevel(ModifiedLevel::Major);
    EXPECT_TRUE(GetDoc().SaveSilently()) << "as each minute";
    // B keeps the drawing at its new place and C stays empty. By index, the drawing would have
    // landed on C.
    EXPECT_EQ(getDrawings(), (std::vector<CString>{"[B]1", ""}));

    const auto divided = load();
    closeFirst(*divided);
    save(*divided);
    // In the document index 0 is B, but in the file B has just been closed and index 0 is C.
    // Saving the drawing must fail and not put it on C.
    draw(*GetDoc().GetPageModel(), 0, "[B]1|2");
    EXPECT_FALSE(GetDoc().SaveDrawings()) << "its tab is gone there";
    EXPECT_EQ(getDrawings(), std::vector<CString>{""});
}

TEST_F(Documents, ALinkFileLeadsBackToItsPage)
{
    const CString path = GetUserFavoriteFolder() + "\\甲.kyl";
    // The ampersand and the apostrophe must survive the XML of the link file, and the symbol
    // behind the question mark must come back with the link.
    const CString link = MakeFile("A&B's") + "?2330.TW";
    ASSERT_TRUE(Open(link)->WriteLinkFile(path));
    EXPECT_EQ(GetDocOriUrlFromFile(path), link);
    // A new page has no place of its own to lead back to, so no link file is written for it.
    EXPECT_FALSE(Open(kNewPageLink)->WriteLinkFile(path));

    // The first has a good link but a version above 100, the second a good version but a kind of
    // link that is not accepted. The third is another kind of document and gets another reason.
    const std::pair<CString, TextId> others[] = {
        {"<Link Version='101'><Param Url='module://0'/></Link>", text::BadLinkFile},
        {"<Link Version='100'><Param Url='file:///etc/passwd'/></Link>", text::BadLinkFile},
        {"<Layout/>", text::BadDocument},
    };
    for (const auto& [bytes, reason] : others) {
        ReplaceFile(path, bytes);
        EXPECT_FALSE(GetDocOriUrlFromFile(path));
        EXPECT_EQ(kyGetErrString(), CString(reason));
    }
}

// With no page of his own set, the system page for trends opens. Once one is set, it opens instead
// and shows the symbol asked for, 2317.TW, not the one stored in it.
TEST_F(Documents, TheCustomersOwnPageForASymbolOpensWithIt)
{
    ASSERT_TRUE(GetFrame().GetSymbolInput().OpenSymbolPage("2317.TW", SymbolPage::Trend));
    EXPECT_EQ(GetDoc().GetLinkPath(), "[Kyro.RCFILE]\\TREND");
    MakeFile("我的走势");
    GetSysParam().trendPage = GetPath("我的走势");
    ASSERT_TRUE(GetFrame().GetSymbolInput().OpenSymbolPage("2317.TW", SymbolPage::Trend));
    EXPECT_EQ(GetDoc().GetTitle(), "我的走势");
    EXPECT_EQ(GetSymbol(), "2317.TW");
}

TEST(PageFiles, ALinkFollowsItsPageAndNoOther)
{
    // The link is taken by value because FollowRename rewrites it in place. "elsewhere" stands for
    // a link that it reports as not concerned.
    const auto follow = [](CString link, const CString& from, const CString& to) {
        return FollowRename(link, from, to) ? link : CString("elsewhere");
    };
    const CString page = "User\\Page\\甲.kyp", folder = "User\\Page\\台股";
    EXPECT_EQ(follow("page://" + page + "?2330.TW", page, "User\\Page\\乙.kyp"), "page://User\\Page\\乙.kyp?2330.TW");
    // The prefix stays in the rewritten link, although the renamed path is given without it.
    EXPECT_EQ(follow("page://[Kyro.USER]\\Page\\甲.kyp", page, "User\\Page\\乙.kyp"),
              "page://[Kyro.USER]\\Page\\乙.kyp");
    EXPECT_EQ(follow(folder + "\\丙.kyp", folder, "User\\Page\\旧"), "User\\Page\\旧\\丙.kyp");
    // The renamed folder is the beginning of this name, but the next character is a space and not
    // a separator, so it is another folder.
    EXPECT_EQ(follow(folder + " 2\\丙.kyp", folder, "User\\Page\\旧"), "elsewhere");
    // The path stands in a module's parameter here, not in the place of a page, and is left alone.
    EXPECT_EQ(follow("module://5?" + page, page, "User\\Page\\乙.kyp"), "elsewhere");
}

TEST(PageFiles, ATitleNeverLeadsOutOfItsFolder)
{
    // Just the first dot and the separators are replaced. The later dots may stay, since without a
    // separator they lead nowhere.
    EXPECT_EQ(MakeFileName("..\\..\\ky"), "_._.._ky");
    // The slash, the colon, the question mark and the line break each become one underscore, so
    // the last two give a double one. The space stays.
    EXPECT_EQ(MakeFileName("涨/跌: 排行?\n1"), "涨_跌_ 排行__1");
    EXPECT_EQ(MakeFileName(" "), "_");
    // 300 characters of three bytes each in UTF-8 would be 900 bytes; common file systems allow
    // 255 for a name.
    EXPECT_LT(MakeFileName(Replace(CString(300, 'x'), "x", "股")).size(), 240u);
}
} // namespace
