/*
 * Carries pages, settings and watch lists through export and import, partly by commands and their
 * dialogs, partly by direct calls, and compares what is found afterwards. The steps given to
 * input::During answer the dialogs of a command in their order. To play a second machine, a test
 * reads the package's bytes into memory, creates an OtherHome and writes the bytes there; from
 * then on the user's folders are those of the new home. Damaged packages, a full disk and an
 * import that was cut off are tried as well.
 */
#include "base/WindowSettings.h"
#include "core/CodePage.h"
#include "core/WaitingFiles.h"
#include "core/testing/FullDisk.h"
#include "frame/StartPages.h"
#include "kyRcFile/RcFile.h"
#include "kySSFile/SSFile.h"
#include "kyTrade/DealMgr.h"
#include "links/bookmarks/Bookmarks.h"
#include "links/favorites/CommonPages.h"
#include "links/packages/ExportDialogs.h"
#include "links/packages/Package.h"
#include "links/packages/PagePackage.h"
#include "links/packages/SettingsPackage.h"
#include "links/packages/SymbolListFiles.h"
#include "model/PageNumbers.h"
#include "program/MiniMode.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/Files.h"
#include "resources/dialogs/Pages.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Services.h"
#include "symbols/SymbolChoices.h"
#include "testing/FrameFixture.h"
#include "ui/MessageBox.h"

#include <filesystem>

namespace
{
// The customer's folders on another machine, as long as it lives.
class OtherHome
{
public:
    // The former folder has to be noted before the test folder is made, as that changes what
    // GetWritableFolder returns.
    OtherHome() : former_(GetWritableFolder()) { folder_.emplace(); }
    ~OtherHome()
    {
        // The test folder ends here and not with the members, which are destroyed only after this
        // body; so putting the former folder back is the last word.
        folder_.reset();
        SetWritableFolder(former_);
    }
    const CString& GetPath() const { return folder_->GetPath(); }

private:
    CString former_;
    std::optional<CTestFolder> folder_;
};

CString Read(const CString& path)
{
    CString contents;
    // A file that can't be read shows up as this word in a comparison, so callers need no check of
    // their own.
    return ReadFile(path, contents) ? contents : "missing";
}

// All files below a folder.
std::vector<CString> List(const CString& folder)
{
    std::vector<CString> names;
    for (const FileInfo& file : ListFiles(folder + "\\*.*")) {
        // Names are relative to the folder asked for: "x.kyl" below "sub" becomes "sub\x.kyl". An
        // empty folder leaves no trace in the result.
        if (!file.isFolder) names.push_back(file.name);
        else
            for (const CString& below : List(folder + "\\" + file.name))
                names.push_back(file.name + "\\" + below);
    }
    // Makes comparisons independent of the order in which the disk lists files. "B(1).kyp" stands
    // before "B.kyp", as a parenthesis sorts before a dot.
    std::ranges::sort(names);
    return names;
}

class Packages : public FrameFixture
{
protected:
    Packages() { LogIn(); }

    // Names a file in the dialog that is open.
    static std::function<void()> Choose(const CString& path)
    {
        // The path is captured by value, because the step runs later, when the argument may be
        // gone.
        return [path] {
            InDialog(dialog::ChooseFile::Name).SetWindowText(path);
            input::PressKey(VK_RETURN);
        };
    }
    static std::function<void()> Answer(CString& told, DialogResult button = DialogResult::Ok)
    {
        // Here the text is captured by reference: the variable has to outlive the During call, and
        // it holds the text of the box only once that step has run.
        return [&told, button] { told = input::AnswerBox(button); };
    }

    // Set once, when the fixture is made, so it goes on naming the first folder while an OtherHome
    // lives.
    const CString package = GetWritableFolder() + "/给朋友.kyo";
};

TEST_F(Packages, PagesReachAnotherMachineWithTheirFavorites)
{
    // The folder and the blank, ampersand and apostrophe in the name have to survive the package
    // and the way back.
    ASSERT_TRUE(MoveFile(GetPath("A"), GetPath("台股\\晶圆 R&D'")));
    const CString links = GetUserFavoriteFolder() + "\\看盘";
    ASSERT_TRUE(CreateDirectory(links));
    ASSERT_TRUE(SaveLinkFile(links + "\\首页.kyl", "page://[Kyro.RCFILE]\\HOME"));
    ASSERT_TRUE(SaveLinkFile(links + "\\我的.kyl", GetLink("B")));
    const CString page = Read(GetPath("台股\\晶圆 R&D'")), second = Read(GetPath("B"));

    CString told;
    input::During({[this] {
                       input::SavePicture(*GetActiveWindow(), "export pages");
                       EXPECT_TRUE(input::FindCutTexts(*GetActiveWindow()).empty());
                       input::PressKey(VK_HOME); // the folder
                       input::PressKey(VK_RIGHT, {.shift = true});
                       input::PressKey(VK_RETURN);
                   },
                   Choose(package),
                   Answer(told)},
                  [this] { Run(cmd::ExportPages); });
    EXPECT_EQ(told, CString(text::ExportDone));
    const CString withLinks = GetWritableFolder() + "/links.kyo";
    // Only links are named here, yet the page behind the second one comes along, as the import
    // below shows. A path that does not exist is reported by its file name and does not keep the
    // others from being written.
    EXPECT_EQ(WritePagePackage(withLinks, {links + "\\首页.kyl", links + "\\我的.kyl", "User\\Page\\gone.kyp"}),
              FailedEntries{"gone.kyp"});
    // Both packages lie in the first home, so their bytes are taken before the next one replaces
    // it.
    const CString first = Read(package), other = Read(withLinks);

    const OtherHome home;
    ASSERT_TRUE(ReplaceFile(home.GetPath() + "/in.kyo", first) && ReplaceFile(home.GetPath() + "/links.kyo", other));
    // An empty list means that all entries arrived; a file that is no package would give no list
    // at all.
    EXPECT_EQ(ReadPagePackage(home.GetPath() + "/in.kyo", GetUserPageFolder()), FailedEntries{});
    EXPECT_EQ(List(GetUserPageFolder()), (std::vector<CString>{"B.kyp", "台股\\晶圆 R&D'.kyp"}));
    EXPECT_EQ(Read(GetPath("台股\\晶圆 R&D'")), page);

    // What is there is never written over.
    EXPECT_EQ(ReadPagePackage(home.GetPath() + "/links.kyo", GetUserPageFolder()), FailedEntries{});
    EXPECT_EQ(List(GetUserPageFolder()), (std::vector<CString>{"B(1).kyp", "B.kyp", "台股\\晶圆 R&D'.kyp"}));
    EXPECT_EQ(Read(GetPath("B(1)")), second);
    EXPECT_EQ(List(GetUserFavoriteFolder()), (std::vector<CString>{"看盘\\我的.kyl", "看盘\\首页.kyl"}));
    EXPECT_EQ(GetDocOriUrlFromFile(GetUserFavoriteFolder() + "\\看盘\\首页.kyl"), "page://[Kyro.RCFILE]\\HOME");
    // The page came in as B(1), so the link that came with it has to lead there. The link to the
    // system page above names no page of the package and stays as it was.
    EXPECT_EQ(GetDocOriUrlFromFile(GetUserFavoriteFolder() + "\\看盘\\我的.kyl"), GetLink("B(1)"));
}

TEST_F(Packages, AFolderWithoutPagesIsNotExportedAndHeIsTold)
{
    ASSERT_TRUE(CreateDirectory(GetUserPageFolder() + "\\空"));
    CString told;
    // The box appears over the export dialog, which stays open afterwards; the third step closes
    // it, or the command would not end.
    input::During({[] {
                       input::PressKey(VK_HOME); // the folder
                       input::PressKey(VK_RETURN);
                   },
                   Answer(told),
                   [] { input::PressKey(VK_ESCAPE); }},
                  [this] { Run(cmd::ExportPages); });
    EXPECT_EQ(told, CString(text::NoPagesInFolder));
}

TEST_F(Packages, AHostilePackageWritesOnlyIntoItsFolderAndOverNothing)
{
    const OtherHome home;
    const CString path = home.GetPath() + "/bad.kyo", target = GetUserPageFolder();
    ASSERT_TRUE(ReplaceFile(target + "\\mine.kyp", "mine"));
    // Ways out of the folder by dots, by a root, a drive or a host, then names that are no file's:
    // empty, a dot, a trailing separator, a line break. The last one needs its length of 7, as the
    // literal would otherwise end at the null character.
    const std::vector<CString> bad = {"..\\out.kyp",
                                      "a\\..\\..\\out.kyp",
                                      "a/../../out.kyp",
                                      "\\out.kyp",
                                      "/tmp/out.kyp",
                                      "C:\\out.kyp",
                                      "",
                                      ".",
                                      "a\\",
                                      "a\nb.kyp",
                                      "\\\\host\\o.kyp",
                                      CString("a\0b.kyp", 7)};
    // The first entry meets a file of the same name and has to become mine(1).kyp; the second
    // shows that good entries arrive in spite of the bad ones around them.
    std::vector<PackageEntry> entries = {{.name = "mine.kyp", .contents = "other"},
                                         {.name = "good.kyp", .contents = "good"}};
    for (const CString& name : bad)
        entries.push_back({.name = name, .contents = "bad"});
    // Links that leave their folder, and one that leads to a command.
    entries.push_back({.name = "[Kyro.RCFILE]\\HOME", .isLink = true, .linkName = "..\\..\\Data\\out.kyl"});
    entries.push_back({.name = "[Kyro.RCFILE]\\HOME", .isLink = true, .linkName = "SysParam.xml"});
    entries.push_back({.name = "command://sz_Map_NetWork", .isLink = true, .linkName = "x.kyl"});
    // Its contents are left unset, which has to count as a failure and not as an empty page.
    entries.push_back({.name = "no contents.kyp"});
    ASSERT_TRUE(WritePackage(path, entries));

    // The comparison is exact, so failures have to come in the order of the entries. Links are
    // reported by the name they lead to, not by the name of their file.
    std::vector<CString> expected = bad;
    expected.insert(expected.end(),
                    {"[Kyro.RCFILE]\\HOME", "[Kyro.RCFILE]\\HOME", "command://sz_Map_NetWork", "no contents.kyp"});
    EXPECT_EQ(ReadPagePackage(path, target), expected);
    // Lists the whole User folder and not just the pages, so a file that landed beside them would
    // show up.
    EXPECT_EQ(List("User"), (std::vector<CString>{"Page\\good.kyp", "Page\\mine(1).kyp", "Page\\mine.kyp"}));
    EXPECT_EQ(Read(target + "\\mine.kyp"), "mine");
    EXPECT_EQ(List(home.GetPath()).size(), 4u); // and the package
}

TEST_F(Packages, ADamagedPackageChangesNothing)
{
    const OtherHome home;
    const CString path = home.GetPath() + "/half.kyo";
    ASSERT_TRUE(
        WritePackage(path, {{.name = "a.kyp", .contents = "some contents"}, {.name = "b.kyp", .contents = "b"}}));
    const CString whole = Read(path);
    // Cuts the file after 0, 7, 14 and so on bytes, each time short of its whole length.
    for (std::size_t size = 0; size < whole.size(); size += 7) {
        ASSERT_TRUE(ReplaceFile(path, whole.substr(0, size)));
        const std::optional<FailedEntries> outcome = ReadPagePackage(path, GetUserPageFolder());
        // A cut package may be refused or may report failures; what it may not do is claim success
        // after pages have arrived.
        EXPECT_TRUE(!outcome || !outcome->empty() || List(GetUserPageFolder()).empty()) << size;
    }
    // It counts more than it has, by far.
    std::shared_ptr<ISSFile> store;
    ASSERT_TRUE(ssFileOpen(path, "Test", 0, kSSFileCreate, store));
    // Read as a little-endian number of 32 bits this is 2,147,483,647, while the store has no
    // entry at all. The import has to stop at the first one that is missing and report a single
    // failure.
    store->Write("FileHeadFileCount", "\xFF\xFF\xFF\x7F");
    ASSERT_TRUE(store->Close());
    EXPECT_EQ(ReadPagePackage(path, GetUserPageFolder()), FailedEntries{"UnNamed"});
}

TEST_F(Packages, WatchListsComeFromPackagesTextsAndTables)
{
    CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    // System lists are left out, so the text shows just what the imports brought, as
    // "name:code,code" with a blank between lists.
    const auto getLists = [&lists] {
        std::vector<CString> texts;
        for (const CKYSymbolList& list : lists.GetSymbolLists())
            if (!lists.IsSystemList(list.id)) texts.push_back(list.name + ":" + Join(list.lines, ","));
        return Join(texts, " ");
    };
    const CString folder = GetWritableFolder();
    // Gives the outcome, the symbols and the lost lines. Lists stay from one call to the next
    // until SetSymbolLists empties them, so the order of the calls matters.
    const auto import = [&](const char* name, const CString& contents) {
        EXPECT_TRUE(ReplaceFile(folder + "/" + name, contents));
        const ListFileContent content = ImportSymbolListFile(folder + "/" + name);
        return std::tuple(content.outcome, content.symbols, content.lost);
    };
    ASSERT_TRUE(lists.SetSymbolLists({}));
    using enum ListImport;
    // The first list finds 2330.TW twice and keeps it once, and 9999 is lost. The second list
    // counts the same symbol again, which makes 2 symbols and 1 lost line.
    EXPECT_EQ(import("a.txt", "晶圆,2330.tw\r\n晶圆,9999\r\n晶圆,2330\r\n另一,2330"), std::tuple(Done, 2, 1));
    EXPECT_EQ(getLists(), "晶圆:2330.TW 另一:2330.TW");
    // The first line would be fine by itself, but the colon in the second refuses the whole text;
    // the next look at the lists shows that nothing came of it.
    EXPECT_EQ(import("b.txt", "好,2330\n坏:,2330"), std::tuple(BadLetters, 0, 0));
    // Six columns make it a table with the code in the fourth. Both spellings are one symbol, the
    // blank line is dropped, the title line is forgiven, and only "none" is lost.
    EXPECT_EQ(import("c.csv", "a,b,c,code,e,f\n1,2,3,2330,5,6\n1,2,3,2330.TW,5,6\n\n1,2,3,none,5,6"),
              std::tuple(Done, 1, 1));
    EXPECT_EQ(getLists(), "晶圆:2330.TW 另一:2330.TW CSV汇入自选股:2330.TW");
    // Three columns are too few for a table, so these are names with codes. A quote left in the
    // name would give BadLetters, and lone carriage returns have to end lines.
    EXPECT_EQ(import("d.csv", "\xEF\xBB\xBF\"三栏\",2330,x\r三栏,none,x\r"), std::tuple(Done, 1, 1));
    // The only line is also the first, but it has no title and so counts as lost.
    EXPECT_EQ(import("e.csv", "1,2,3,none,5,6\n"), std::tuple(NoSymbols, 0, 1));
    EXPECT_EQ(import("f.ksl", "no package"), std::tuple(Failed, 0, 0));
    EXPECT_EQ(import("empty.txt", "\n"), std::tuple(NoSymbols, 0, 0));
    // Each of these has to end as one list with 2330.TW and one lost line, whether the symbol is
    // given by code or name. In the first file the double code is merged and "50" is lost; in the
    // third the first line is no title and is lost itself.
    for (const auto& [name, contents] :
         {std::pair("codes.txt", "2330\n2330\n50\n"),
          std::pair("codes.csv", "代码\n2330\nnone"),
          std::pair("names.csv", "甲公司\n晶圆"),
          std::pair("table.csv", "成交,涨跌,商品名称,总量,买进,卖出\n5,1,晶圆,9,4,6\n5,1,x,9,4,6"),
          std::pair("names.txt", "代号,名称\n2330,晶圆\n9999,?"),
          std::pair("short.csv", "商品代码,商品名称\n2330.TW,晶圆\n9999.TW,?")}) {
        ASSERT_TRUE(lists.SetSymbolLists({}));
        EXPECT_EQ(import(name, contents), std::tuple(Done, 1, 1)) << name;
        EXPECT_EQ(getLists(), "CSV汇入自选股:2330.TW") << name;
    }
    ASSERT_TRUE(lists.SetSymbolLists({}));
    // The bytes are no valid UTF-8, so the names come out right only if the code page is guessed
    // from the bytes.
    for (const auto& [page, name] : {std::pair("gb2312", "电子股票"), std::pair("big5", "電子股票")})
        EXPECT_EQ(import("g.txt", ToCodePage(name + CString(",2330"), page)), std::tuple(Done, 1, 0));
    EXPECT_EQ(getLists(), "电子股票:2330.TW 電子股票:2330.TW");

    const CString before = getLists();
    CString told;
    input::During({[] {
                       input::SavePicture(*GetActiveWindow(), "export watch lists");
                       EXPECT_TRUE(input::FindCutTexts(*GetActiveWindow()).empty());
                       InDialog(dialog::ExportSymbolLists::SelectAll).Click();
                       InDialog(dialog::ExportSymbolLists::Ok).Click();
                   },
                   Choose(folder + "/清单.ksl"),
                   Answer(told)},
                  [this] { Run(cmd::ExportSymbolLists); });
    EXPECT_EQ(told, CString(text::ExportDone));
    // Without this the lists would still be there, and the import would prove nothing.
    ASSERT_TRUE(lists.SetSymbolLists({}));
    input::During({Choose(folder + "/清单.ksl"), Answer(told)}, [this] { Run(cmd::ImportSymbolLists); });
    EXPECT_EQ(told, CString(text::ImportDone));
    EXPECT_EQ(getLists(), before);
}

TEST_F(Packages, APageGoesOutAsHeSeesIt)
{
    for (const CommandId exports : {cmd::ExportPages, cmd::ExportSettings}) {
        Open("B");
        CkyDoc& page = *Frame().GetActiveChildDocument();
        // Marks the page as changed without saving it, so that the export has something to store.
        page.SetModifiedLevel(ModifiedLevel::Major);
        CString told;
        std::vector<std::function<void()>> steps = {Choose(GetWritableFolder() + "/出"), Answer(told)};
        // Exporting pages asks which ones first, so it needs one step more, ahead of the file's
        // name.
        if (exports.value == cmd::ExportPages.value)
            steps.insert(steps.begin(), [] {
                input::PressKey(VK_HOME);
                input::PressKey(VK_RETURN);
            });
        input::During(std::move(steps), [this, exports] { Run(exports); });
        EXPECT_EQ(told, CString(text::ExportDone));
        EXPECT_EQ(page.GetModifiedLevel(), ModifiedLevel::None) << "it was stored before";
    }
}

TEST_F(Packages, SettingsGoToAnotherMachine)
{
    const BookmarkGroups bookmarks = {
        {.text = "自选'&", .link = {}, .items = {{.text = "晶圆", .link = GetLink("B"), .items = {}}}}};
    ASSERT_TRUE(SaveBookmarkGroups(bookmarks, nullptr));
    GetSysParam().fontSize = 20;
    ASSERT_TRUE(GetSysParam().Save());
    Run(cmd::ShowBookmarks);
    Run(cmd::ShowHelpPane);
    ASSERT_TRUE(fnStockDataSetStringArray("2330.TW", "Benchmark", {"0050.TW"}));
    // Looked up at each call, because the restart below builds the frames anew and a kept
    // reference would not survive it.
    const auto getMiniMode = [this]() -> CMiniMode& { return *program.GetFrames().FindPart<CMiniMode>(); };
    getMiniMode().SetMiniHotKey(MiniHotKey::Mini, VK_F1 + 6);
    const auto getClosedWindow = [] { return GetWindowSettings(1, GetUserFolderName()); };
    ASSERT_TRUE(getClosedWindow().Set("Ground", 2));
    CString told, asked;
    input::During({Choose(GetWritableFolder() + "/设定.ksf"), Answer(told)}, [this] { Run(cmd::ExportSettings); });
    EXPECT_EQ(told, CString(text::ExportDone));
    const CString settings = Read(GetWritableFolder() + "/设定.ksf"), page = Read(GetPath("B"));

    const OtherHome home;
    program.Restart();
    // The font size of 20 would otherwise remain in memory, and the check after the import would
    // pass without it.
    GetSysParam().Reload();
    WritePage("A");
    // The same contents under the same name: the import has to use this page, as the bookmarks are
    // compared below with links that still lead to B.
    ASSERT_TRUE(ReplaceFile(GetPath("B"), page)); // which he has there too
    LogIn();
    // Gives the import something to replace, and the backup something to bring back at the end.
    ASSERT_TRUE(SaveBookmarkGroups({{.text = "旧", .link = {}, .items = {}}}, nullptr));
    const CString file = home.GetPath() + "/in.ksf";
    ASSERT_TRUE(ReplaceFile(file, settings));
    input::During({Choose(file), Answer(asked, DialogResult::Yes), Answer(told)}, [this] { Run(cmd::ImportSettings); });
    // The question before the import has to tell him where his present settings are kept.
    EXPECT_NE(asked.find(FindPath(GetFolderOf(GetUserDataFolder()) + "\\Backup.ksf")), CString::npos);
    EXPECT_EQ(told, CString(text::ImportDone));
    EXPECT_EQ(LoadBookmarkGroups(), bookmarks);
    EXPECT_EQ(GetSysParam().fontSize, 20);
    EXPECT_EQ(fnStockDataGetStringArray("2330.TW", "Benchmark"), std::vector<CString>{"0050.TW"});
    EXPECT_EQ(getMiniMode().GetMiniHotKey(MiniHotKey::Mini), VK_F1 + 6);
    EXPECT_EQ(getClosedWindow().GetInt("Ground"), 2);
    for (const CommandId shown : {cmd::ShowBookmarks, cmd::ShowHelpPane})
        EXPECT_TRUE(Await([this, shown] { return Frame().GetCommandFace(shown).checked; })) << shown.value;

    // The way back.
    const CString backup = FindPath(GetFolderOf(GetUserDataFolder()) + "\\Backup.ksf");
    input::During({Choose(backup), Answer(asked, DialogResult::Yes), Answer(told)},
                  [this] { Run(cmd::ImportSettings); });
    EXPECT_EQ(LoadBookmarkGroups()[0].text, "旧");

    input::During({Choose(GetWritableFolder() + "/User/Page/A.kyp"), Answer(asked, DialogResult::Yes), Answer(told)},
                  [this] { Run(cmd::ImportSettings); });
    EXPECT_EQ(told, CString(text::BadPackage));
    LogOut(); // its home ends before it
}

TEST_F(Packages, HeIsToldWhyNothingWasExported)
{
    std::optional<CFullDisk> full;
    CString told;
    const auto choose = [&full, choose = Choose(package)] {
        // The disk fills up only when the file is chosen, after the command has started and its
        // dialog is open.
        full.emplace();
        choose();
    };
    input::During({choose, Answer(told)}, [this] { Run(cmd::ExportSettings); });
    full.reset();
    // The name he gave ends in .kyo, so the ending for settings is added behind it and the message
    // names the file as it would have been written.
    EXPECT_EQ(told, CString(text::ExportFailed) + "\n\n" + Format(text::NotSaved, package + ".ksf"));

    const CString folder = GetWritableFolder(), away = folder + "-away";
    std::filesystem::rename(folder, away);
    EXPECT_FALSE(WriteSettingsPackage(away + "/empty.ksf")) << "as if he had never set up anything";
    // Whatever the attempt may have created under the old name has to go, or the rename back would
    // fail.
    std::filesystem::remove_all(folder);
    std::filesystem::rename(away, folder);
}

TEST_F(Packages, WhatLeadsToAPageFollowsItWhereItsNameIsTaken)
{
    const CString favorite = GetUserFavoriteFolder() + "\\我的.kyl", page = Read(GetPath("B"));
    ASSERT_TRUE(SaveLinkFile(favorite, GetLink("B")));
    ASSERT_TRUE(SaveBookmarkGroups(
        {{.text = "看盘", .link = {}, .items = {{.text = "B", .link = GetLink("B"), .items = {}}}}}, nullptr));
    GetSysParam().startLinks[0] = WriteOwnStartPage({"我的", GetLink("B")});
    ASSERT_TRUE(GetSysParam().Save() && WriteSettingsPackage(package));
    const CString settings = Read(package);

    const OtherHome home;
    const CString file = home.GetPath() + "/in.ksf", link = GetLink("B(1)");
    // Unlike a page with the same contents, this one keeps its name, and the one from the package
    // has to become B(1).
    ASSERT_TRUE(ReplaceFile(file, settings) && ReplaceFile(GetPath("B"), "another page"));
    // Set only after the package was written, and still expected after each import, so the package
    // must not decide it.
    GetSysParam().savesByAccount = true;
    // The second round finds B(1) with the same contents and has to use it again; a B(2) or a
    // second favorite would break the lists below.
    for (const char* const time : {"first", "second"}) {
        SCOPED_TRACE(time);
        EXPECT_EQ(ReadSettingsPackage(file), FailedEntries{});
        EXPECT_EQ(List(GetUserPageFolder()), (std::vector<CString>{"A.kyp", "B(1).kyp", "B.kyp", "C.kyp", "D.kyp"}));
        EXPECT_EQ(Read(GetPath("B(1)")), page);
        EXPECT_EQ(List(GetUserFavoriteFolder()), std::vector<CString>{"我的.kyl"});
        EXPECT_EQ(GetDocOriUrlFromFile(favorite), link);
        EXPECT_EQ(LoadBookmarkGroups()[0].items[0].link, link);
        GetSysParam().Reload();
        EXPECT_EQ(ReadOwnStartPage(GetSysParam().startLinks[0]).link, link);
        EXPECT_TRUE(GetSysParam().savesByAccount) << "where his folders are is a matter of the machine";
    }
}

TEST_F(Packages, TheWayBackLeavesNothingOfWhatHasCome)
{
    const auto getLimits = [] { return DealMgr()->GetTradeSetting().m_SafeSetting.stockLimits; };
    const auto getClosedWindow = [] { return GetWindowSettings(1, GetUserFolderName()); };
    const auto getBenchmarks = [] { return fnStockDataGetStringArray("2330.TW", "Benchmark"); };
    const auto describe = [] {
        std::vector<CString> files;
        for (const CString& name : List("User"))
            files.push_back(name + ": " + Read("User\\" + name));
        return files;
    };
    ASSERT_TRUE(SaveCommonPages({{.name = "B", .link = GetLink("B")}}));
    ASSERT_TRUE(getClosedWindow().Set("Ground", 2) && fnStockDataSetStringArray("2330.TW", "Benchmark", {"0050.TW"}));
    DealMgr()->GetTradeSetting().m_SafeSetting.stockLimits = CTradeSafeSetting::MostLots;
    ASSERT_TRUE(WriteSettingsPackage(package));
    const CString settings = Read(package);

    const OtherHome home;
    const CString file = home.GetPath() + "/in.ksf", backup = home.GetPath() + "/Backup.ksf";
    ASSERT_TRUE(ReplaceFile(file, settings) && ReplaceFile(GetPath("A"), "another page"));
    // Limits for orders live in memory and do not change with the home, so they are put back by
    // hand.
    DealMgr()->GetTradeSetting() = {};
    ASSERT_TRUE(GetSysParam().Save() && DealMgr()->SaveTradeSetting());
    const std::vector<CString> before = describe();
    // It has to come before the import and be told what that brings; otherwise the backup could
    // not know what to empty or remove again.
    ASSERT_TRUE(WriteSettingsPackage(backup, file));
    EXPECT_EQ(ReadSettingsPackage(file), FailedEntries{});
    // Shows that the import did arrive, without which the way back would prove nothing.
    EXPECT_EQ(LoadCommonPages().size(), 1U);
    EXPECT_EQ(getClosedWindow().GetInt("Ground"), 2);
    EXPECT_EQ(getBenchmarks(), std::vector<CString>{"0050.TW"});
    EXPECT_EQ(getLimits(), CTradeSafeSetting::MostLots);

    // One page was his before and one came with the import; both are changed after it. The way
    // back has to leave them alone and remove only the pages that came and were not touched.
    ASSERT_TRUE(ReplaceFile(GetPath("A"), "his has gone on") && ReplaceFile(GetPath("C"), "and so has this one"));
    EXPECT_EQ(ReadSettingsPackage(backup), FailedEntries{});
    EXPECT_EQ(List(GetUserPageFolder()), (std::vector<CString>{"A.kyp", "C.kyp"}));
    // Undoes the two changes by hand, so that every file can be compared with the state before the
    // import.
    ASSERT_TRUE(ReplaceFile(GetPath("A"), "another page") && DeleteFile(GetPath("C")));
    EXPECT_EQ(describe(), before);
    EXPECT_EQ(getClosedWindow().GetInt("Ground"), 0);
    EXPECT_TRUE(getBenchmarks().empty());
    EXPECT_EQ(getLimits(), 0U);
}

TEST_F(Packages, WhatStoodAsAtFirstComesBackToo)
{
    const auto getLists = []() -> CKYSymbolListMgr& { return *GetStockMgr()->GetSymbolListMgr(); };
    const auto getTitles = []() -> CKYTitleMgr& { return *GetStockMgr()->GetTitleMgr(); };
    const CString alerts = GetUserDataFolder() + "\\AlertList.xml";
    // Puts into one text what was never set up or stands at its default, from memory and from
    // disk, so that a single comparison covers it all.
    const auto describe = [&] {
        const int shown = Doc().GetCurrentPage()->GetPagePaneInfo(0)->GetCurrentModeData()->fontSize;
        CString all = Format("font %d, shown in %d, columns %s, lists",
                             GetSysParam().fontSize,
                             shown,
                             getTitles().GetDefault().GetFieldList());
        for (const CKYSymbolList& list : getLists().GetSymbolLists())
            all += Format(" %s:%d", list.name, list.lines.size());
        all += Format(", %d common pages", LoadCommonPages().size());
        all += GetPageNumbers().HasUserEntry(kFirstUserPageNumber) ? " and a number" : "";
        all += Format(", %d symbols with alerts, pages", ReadXml(Read(alerts)).GetChildren().size());
        for (const char* const page : {"HOME", "TREND"})
            if (CString contents; kyRcLoadFile(page, contents)) all += " " + ReadXml(contents).GetAttribute("Name");
        return all;
    };
    const auto import = [this](const CString& file) {
        CString asked, told;
        input::During({Choose(file), Answer(asked, DialogResult::Yes), Answer(told)},
                      [this] { Run(cmd::ImportSettings); });
        EXPECT_EQ(told, CString(text::ImportDone));
    };
    const auto plain = LoadPageFile(GetPath("C"));
    plain->GetCurrentPage()->GetPagePaneInfo(0)->GetCurrentModeData()->fontSize = 0; // as he has set for all
    ASSERT_TRUE(SavePageFile(GetPath("C"), *plain, PagePlace::User));
    Open("C");
    kyRcNoteSysFile("TREND", "<Page Name='his'/>"); // as he leaves it: the disk has it later
    const CString first = describe();
    const CString file = GetWritableFolder() + "/设定.ksf";
    CString told;
    input::During({Choose(file), Answer(told)}, [this] { Run(cmd::ExportSettings); });
    EXPECT_EQ(told, CString(text::ExportDone));

    ASSERT_TRUE(getLists().DeleteSymbolList(getLists().GetSymbolLists().front().id, 0));
    CKYTitle title = getTitles().GetDefault();
    title.ChangeTitleField("2,48");
    getTitles().ReplaceTitle(title);
    GetSysParam().fontSize = 20;
    ASSERT_TRUE(getTitles().SaveTitleList() && GetSysParam().Save() &&
                SaveCommonPages({{.name = "B", .link = GetLink("B")}}));
    ASSERT_TRUE(ReplaceFile(alerts, "<AlertList Version='1'><Symbol ID='2330.TW'/></AlertList>"));
    for (const char* const page : {"HOME", "TREND"})
        kyRcNoteSysFile(page, "<Page Name='changed'/>");
    GetPageNumbers().SetUserEntry(kFirstUserPageNumber, GetLink("B"));
    ASSERT_TRUE(GetPageNumbers().Save());
    // Opened again so that the page takes on the new font size, which describe reads from its
    // first pane.
    Open("C");
    const CString changed = describe();
    ASSERT_TRUE(WritePackage(package, {{.name = "Symbols", .contents = "<Settings/>"}}));
    import(package);
    EXPECT_EQ(describe(), changed) << "an older package does not tell what was as at first";

    // Stands for a second running program that read the page numbers while his own entry was still
    // there.
    CPageNoTable otherProgram;
    otherProgram.LoadFromFolder(GetUserDataFolder());
    import(file);
    EXPECT_EQ(describe(), first);
    EXPECT_TRUE(otherProgram.Save()); // what it still knows does not come back
    // What was right in memory has to be right on the disk too.
    Restart();
    Open("C");
    EXPECT_EQ(describe(), first);
    import(FindPath(GetFolderOf(GetUserDataFolder()) + "\\Backup(1).ksf"));
    // Each import keeps what it found: the small package led to Backup.ksf, the full one to
    // Backup(1).ksf, which therefore holds the changed state.
    EXPECT_EQ(describe(), changed);
}

TEST_F(Packages, AnImportThatWasCutOffIsFinishedAtHisNextLogin)
{
    const BookmarkGroups bookmarks = {{.text = "晶圆", .link = {}, .items = {}}};
    GetSysParam().fontSize = 20;
    ASSERT_TRUE(GetSysParam().Save() && SaveBookmarkGroups(bookmarks, nullptr) && WriteSettingsPackage(package));
    GetSysParam().fontSize = 12;
    // The package says 20, the settings say 12 and a copy lies where a running import keeps it, as
    // if the program had ended halfway.
    ASSERT_TRUE(GetSysParam().Save() && CopyFile(package, GetRunningImport()));
    ASSERT_TRUE(SaveBookmarkGroups({}, nullptr));
    CString told;
    input::During({Answer(told)}, [this] { Restart(); });
    EXPECT_EQ(told, CString(text::ImportDone));
    EXPECT_EQ(std::pair(GetSysParam().fontSize, LoadBookmarkGroups()), std::pair(20, bookmarks));
    // The pattern also catches files whose names only begin like the copy, so nothing may be left
    // that would start the import again.
    EXPECT_TRUE(ListFiles(GetRunningImport() + "*").empty());
}

TEST_F(Packages, ASystemPageThatWaitsForRoomOnTheDiskHasNotFailed)
{
    const CString page = "<Page Name='changed'/>";
    CString error, present;
    ASSERT_TRUE(kyRcSaveSysFile("2.kys", page, error) && WriteSettingsPackage(package));
    kyRcDoResetSysFileAll();
    // Declared outside the block, as the result is looked at when the disk has room again.
    std::optional<FailedEntries> failed;
    {
        const CFullDisk full;
        failed = ReadSettingsPackage(package);
    }
    // Other entries have to fail, which shows that the disk really was full.
    ASSERT_TRUE(failed && !failed->empty());
    EXPECT_EQ(std::ranges::count(*failed, "System\\2.kys"), 0);
    // Writes what was held back, now that there is room; only then can the page be loaded with the
    // contents from the package.
    EXPECT_TRUE(WriteWaitingFiles() && kyRcLoadFile("2.kys", present));
    EXPECT_EQ(present, page);
}
} // namespace
