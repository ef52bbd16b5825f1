/*
 * Exercises the symbol list manager on a small fake market and a temporary folder: editing,
 * storing, importing, holdings and groups. Much of it concerns one file shared by two programs,
 * where unsaved edits, edits waiting for the disk and foreign edits must all survive a reload. A
 * second manager on the same folder plays the other program or a restart. UpdateKYSymbolList is
 * the reload that brings memory and file together.
 */
#include "kySymbol/SymbolList.h"
#include "core/File.h"
#include "core/Log.h"
#include "core/WaitingFiles.h"
#include "core/testing/FullDisk.h"
#include "core/testing/TestFolder.h"
#include "kyRcFile/RcFile.h"
#include "kySymbol/tests/TestSource.h"

#include <atomic>
#include <filesystem>
#include <thread>

namespace
{
const CString kUserData = "User\\A123\\Data";
const CString kFirst = "ZELKSYSLIST1";

class SymbolList : public testing::Test
{
protected:
    SymbolList()
    {
        kyRCFileInit("CN");
        // The second argument gives the first list its members when no file exists yet; restarts
        // in the tests leave it out, so their lines must come from the file.
        lists_.Init(kUserData, {"2330.TW,2317.TW"});
    }

    // The word "nothing" stays when the list is not found, which tells a missing list from an
    // empty one, whose result is "".
    CString GetLines(const CString& id, int kind = kListUser) const
    {
        CString joined = "nothing";
        lists_.GetSymbolListIDs(kind, id, joined);
        return joined;
    }

    std::vector<CKYSymbolList> GetAll() const
    {
        std::vector<CKYSymbolList> all;
        KYSymbolListInfo info;
        // The index runs until the manager refuses it, so the lists come in their stored order.
        for (int index = 0; lists_.GetKYSymbolListInfo(index, info, kListUser); ++index)
            lists_.GetSymbolList(info.id, all.emplace_back(), kListUser);
        return all;
    }

    // Order matters: lists_ is built on source_, and destruction runs backwards, so the manager
    // goes before its source and folder.
    CTestFolder folder_;
    TestSource source_;
    CKYSymbolListMgr lists_{source_};
};

TEST_F(SymbolList, EditsCountHeadingsAndRefuseWhatIsNotThere)
{
    EXPECT_TRUE(lists_.InsertSymbolList(kFirst, 0, ":半导体", true));
    EXPECT_TRUE(lists_.InsertSymbolList(kFirst, 1, "TXFA7.TF", false));
    EXPECT_TRUE(lists_.SwapSymbolList(kFirst, 1, 3));
    EXPECT_EQ(GetLines(kFirst), ":半导体,2317.TW,TXFA7.TF,2330.TW");
    EXPECT_TRUE(lists_.DeleteSymbolList(kFirst, 2));
    EXPECT_TRUE(lists_.ReplaceSymbolList(kFirst, 2, "2330.HK"));

    // Three lines are left, so 3 is one past the end. Two symbols in one insertion and an unknown
    // list are refused too, and none of these calls may alter the lines.
    EXPECT_FALSE(lists_.DeleteSymbolList(kFirst, 3));
    EXPECT_FALSE(lists_.InsertSymbolList(kFirst, 9, "2330.TW", true));
    EXPECT_FALSE(lists_.InsertSymbolList(kFirst, 0, "2330.TW,2317.TW", true));
    EXPECT_FALSE(lists_.ReplaceSymbolList("missing", 0, "2330.TW"));
    EXPECT_EQ(GetLines(kFirst), ":半导体,2317.TW,2330.HK");

    CString symbols;
    EXPECT_TRUE(lists_.GetSymoblIDList(kFirst, symbols, kListUser));
    EXPECT_EQ(symbols, "2317.TW,2330.HK");
    SymbolInfo info;
    EXPECT_TRUE(lists_.GetKYSymbolInfo(kFirst, 2, kListUser, info));
    EXPECT_EQ(info.name, "O'Neil & <Co>");
}

TEST_F(SymbolList, AnAnnouncementBeforeTheSaveLosesNothing)
{
    lists_.InsertSymbolList(kFirst, 0, "2330.HK", true);
    // The reload comes while the insertion is unsaved, so it must not simply replace memory with
    // the file.
    lists_.UpdateKYSymbolList();
    EXPECT_EQ(GetLines(kFirst), "2330.HK,2330.TW,2317.TW");

    // lists_ is still alive and SaveSymbolList was not called, so the reload itself must have
    // stored the edit.
    CKYSymbolListMgr restarted(source_);
    restarted.Init(kUserData);
    CString lines;
    restarted.GetSymbolListIDs(kListUser, kFirst, lines);
    EXPECT_EQ(lines, "2330.HK,2330.TW,2317.TW");
}

TEST_F(SymbolList, TwoProgramsOnOneFolderLoseNothingOfEachOther)
{
    CKYSymbolListMgr other(source_);
    other.Init(kUserData, {"2330.TW,2317.TW"});
    EXPECT_TRUE(lists_.InsertSymbolList(kFirst, 0, "2330.HK", true) && lists_.SaveSymbolList());
    // This manager has not seen 2330.HK, which the first one has just stored.
    EXPECT_TRUE(other.InsertSymbolList(kFirst, 0, "TXFA7.TF", true));
    EXPECT_TRUE(other.ImportSymbolLists({{"new", {"2330.TW"}}}));
    EXPECT_TRUE(lists_.InsertSymbolList("ZELKSYSLIST2", 0, "2317.TW", true) && lists_.SaveSymbolList());
    // Merging keeps the storing side's own order and appends what the file has in addition:
    // TXFA7.TF,2330.TW,2317.TW, then 2330.HK.
    EXPECT_EQ(GetLines(kFirst), "TXFA7.TF,2330.TW,2317.TW,2330.HK");
    EXPECT_EQ(GetLines("ZELKSYSLIST2"), "2317.TW");
    EXPECT_EQ(GetAll().back().name, "new");
}

TEST_F(SymbolList, WhatHasWaitedForTheDiskMeetsTheListsThatTheOtherProgramHasStoredMeanwhile)
{
    const CString path = kUserData + "\\SymbolList.xml";
    CListID ofPage(kListUser, "{A}"); // both show the page that names it
    ofPage.SetNameAndList("a", "2330.TW");
    {
        // The disk is full within this block alone; the file must be writable again before it is
        // replaced below.
        const CFullDisk full;
        // An insertion succeeds in memory without the disk, whereas adding a list reports that it
        // could not be stored.
        EXPECT_TRUE(lists_.InsertSymbolList(kFirst, 0, "2330.HK", true));
        EXPECT_FALSE(lists_.AddSymbolList(ofPage, CKYSymbolListMgr::Add::Register));
    }
    ASSERT_TRUE(ReplaceFile(path,
                            "<SymbolList Version='1'><List ID='ZELKSYSLIST1' Name='1' Symbols='2330.TW,TXFA7.TF'/>"
                            "<List ID='{A}' Name='a' Symbols='2330.TW'/><List ID='{B}' Name='b'/></SymbolList>"));
    EXPECT_TRUE(WriteWaitingFiles());
    lists_.UpdateKYSymbolList();
    // The file lacks 2317.TW, yet it stays, since a line missing there does not undo one held
    // here. TXFA7.TF is appended.
    EXPECT_EQ(GetLines(kFirst), "2330.HK,2330.TW,2317.TW,TXFA7.TF");
    // Six lists from the start plus {A} and {B}. Both sides have {A}, and it counts once.
    EXPECT_EQ(GetAll().size(), 8U);

    CString stored;
    ASSERT_TRUE(ReadFile(path, stored));
    {
        const CFullDisk full;
        std::vector<CKYSymbolList> lists = lists_.GetSymbolLists();
        // Taking a list out of the full set and setting the rest is a deletion, which here has to
        // wait for the disk.
        std::erase_if(lists, [](const CKYSymbolList& list) { return list.id == "{A}"; });
        EXPECT_FALSE(lists_.SetSymbolLists(lists));
    }
    // The stored text still contains {A} and now also {C}. The waiting deletion must win over the
    // first, and the second, unknown to this manager, must survive.
    ASSERT_TRUE(ReplaceFile(path, Replace(stored, "</SymbolList>", "<List ID='{C}' Name='c'/></SymbolList>")));
    EXPECT_TRUE(WriteWaitingFiles());
    lists_.UpdateKYSymbolList();
    EXPECT_EQ(GetLines("{A}"), "nothing");
    EXPECT_EQ(GetLines("{C}"), "");
}

TEST_F(SymbolList, AChangeWithoutTheDiskOfHisFolderMakesNoCopyOfAllLists)
{
    const CString pulledOut = folder_.GetPath() + "-away";
    ASSERT_TRUE(lists_.SetSymbolLists(lists_.GetSymbolLists()));
    // Renaming the folder stands for a disk that is pulled out, so saving fails until the name is
    // restored.
    std::filesystem::rename(folder_.GetPath(), pulledOut);
    EXPECT_TRUE(lists_.InsertSymbolList(kFirst, 0, "2330.HK", true));
    EXPECT_FALSE(lists_.SaveSymbolList());
    std::filesystem::rename(pulledOut, folder_.GetPath());
    EXPECT_TRUE(WriteWaitingFiles());
    lists_.UpdateKYSymbolList();
    EXPECT_EQ(GetLines(kFirst), "2330.HK,2330.TW,2317.TW");
    // The pattern would also match a kept copy; one hit means that just the file itself is there.
    EXPECT_EQ(ListFiles(kUserData + "\\SymbolList.xml*").size(), 1U);
}

TEST_F(SymbolList, ChangesThatCannotBeStoredOutlastTheRenewalOfALogin)
{
    CreateDirectory(kUserData + "\\SymbolList.xml"); // no file can take its place
    lists_.InsertSymbolList(kFirst, 0, "2330.HK", true);
    // A second Init on the same folder must carry the unstored insertion over instead of starting
    // from the file.
    lists_.Init(kUserData);
    EXPECT_EQ(GetLines(kFirst), "2330.HK,2330.TW,2317.TW");
}

TEST_F(SymbolList, AReloadWithoutNewsGivesEqualLists)
{
    CListID list(kListUser, "{A}");
    list.SetNameAndList("O'Neil & <自选>", ":a & b,2330.TW");
    EXPECT_TRUE(lists_.AddSymbolList(list, CKYSymbolListMgr::Add::Register));
    const auto before = GetAll();
    EXPECT_EQ(before.back().name, "O'Neil & <自选>");
    lists_.UpdateKYSymbolList();
    // The whole vectors are compared, so order, names and headings with special characters must
    // all come through the reload unchanged.
    EXPECT_EQ(GetAll(), before);
}

TEST_F(SymbolList, NoAddedListReplacesTheCustomers)
{
    using Add = CKYSymbolListMgr::Add;
    CListID list(kListUser, kFirst);
    list.SetNameAndList("自选股一", "2330.HK");
    // Registering an ID that exists succeeds without touching the list, so 2330.HK is not taken in
    // and the count stays at six.
    EXPECT_TRUE(lists_.AddSymbolList(list, Add::Register));
    EXPECT_EQ(GetAll().size(), 6u);
    // The first import makes a copy under a new ID, because the members differ. The second must
    // recognise that copy and add none.
    for (const char* const time : {"first", "second"})
        EXPECT_TRUE(lists_.AddSymbolList(list, Add::Import)) << time;
    // Both this list and the stored one are empty, so there is nothing to import and the total
    // stays at seven.
    EXPECT_TRUE(lists_.AddSymbolList(CListID(kListUser, "ZELKSYSLIST2"), Add::Import)) << "the same members";

    const auto all = GetAll();
    ASSERT_EQ(all.size(), 7u);
    EXPECT_EQ(GetLines(kFirst), "2330.TW,2317.TW");
    EXPECT_EQ(all.back().name, "自选股一(2)");
    EXPECT_EQ(all.back().id.size(), 36u);
    // An unknown ID without members gives nothing to register.
    EXPECT_FALSE(lists_.AddSymbolList(CListID(kListUser, "empty"), Add::Register));

    // Here lists are matched by name: 2317.TW is already in the first, so just TXFA7.TF is
    // appended, while "new" becomes a list of its own.
    EXPECT_TRUE(lists_.ImportSymbolLists({{"自选股一", {"2317.TW", "TXFA7.TF"}}, {"new", {"2330.TW"}}}));
    EXPECT_EQ(GetLines(kFirst), "2330.TW,2317.TW,TXFA7.TF");
    EXPECT_EQ(GetAll().back().lines.size(), 1u);
}

TEST_F(SymbolList, AnImportedListIsKnownWhateverHeCallsItAndNoOtherIsTakenForIt)
{
    CListID list(kListUser, "{A}");
    // A decoy: its name starts like the first list's, has a bracket and the same member as the
    // import below. It must not pass for an earlier import.
    list.SetNameAndList("自选股一(短线)", "2330.HK");
    EXPECT_TRUE(lists_.AddSymbolList(list, CKYSymbolListMgr::Add::Register));
    list.SetData(kListUser, kFirst);
    list.SetNameAndList("自选股一", "2330.HK");
    EXPECT_TRUE(lists_.AddSymbolList(list, CKYSymbolListMgr::Add::Import));
    auto all = GetAll();
    ASSERT_EQ(all.back().name, "自选股一(2)");
    // Renaming the imported copy must not make the next import add another, so recognition cannot
    // rest on the name.
    all.back().name = "香港";
    EXPECT_TRUE(lists_.SetSymbolLists(all) && lists_.AddSymbolList(list, CKYSymbolListMgr::Add::Import));
    EXPECT_EQ(GetAll(), all);
}

TEST_F(SymbolList, ADamagedFileIsKeptAndTheFirstListIsThere)
{
    SetLogSink([](const CString&) {});
    // The text breaks off inside a tag, so it cannot be parsed. The manager has to set the file
    // aside and fall back on the members given to Init.
    ReplaceFile(kUserData + "\\SymbolList.xml", "<SymbolList><List ID='{A}' Na");
    lists_.UpdateKYSymbolList();
    SetLogSink(nullptr);
    EXPECT_EQ(GetLines(kFirst), "2330.TW,2317.TW");
    EXPECT_EQ(ListFiles(kUserData + "\\SymbolList.xml.kept*").size(), 1u);
    EXPECT_EQ(lists_.TakeFileTrouble(), FileTrouble::Damaged);
}

TEST_F(SymbolList, AFileOfANewerVersionIsUsedAndKeptBeforeItIsChanged)
{
    const CString newer = "<SymbolList Version='9'><List ID='{A}' Name='a' Symbols='2317.TW' Color='3'/></SymbolList>";
    SetLogSink([](const CString&) {});
    ReplaceFile(kUserData + "\\SymbolList.xml", newer);
    lists_.UpdateKYSymbolList();
    EXPECT_EQ(lists_.TakeFileTrouble(), FileTrouble::Newer);
    // Saving would write the file in this program's form and lose the unknown Color attribute, so
    // a copy must be kept first.
    EXPECT_TRUE(lists_.InsertSymbolList("{A}", 0, "2330.TW", true) && lists_.SaveSymbolList());
    SetLogSink(nullptr);
    EXPECT_EQ(GetLines("{A}"), "2330.TW,2317.TW");
    CString kept;
    // at(0) throws when no copy was kept, which fails the test instead of reading a wrong file.
    ReadFile(kUserData + "\\" + ListFiles(kUserData + "\\SymbolList.xml.kept*").at(0).name, kept);
    EXPECT_EQ(kept, newer);
}

TEST_F(SymbolList, NamesAndHeadingsComeBackAsTheyWereWritten)
{
    // The first braces hold ID and name, the second the lines. Quotes, angle brackets and
    // ampersands all have a meaning in XML and must be escaped in both places.
    const CKYSymbolList list{{"{A}", "O'Neil & <自选> \"許\""}, {":功蓋 & <'台'>", "2330.TW"}};
    ASSERT_TRUE(lists_.SetSymbolLists({list}));
    CKYSymbolListMgr restarted(source_);
    restarted.Init(kUserData);
    CKYSymbolList read;
    EXPECT_TRUE(restarted.GetSymbolList("{A}", read, kListUser) && read == list);
    EXPECT_EQ(restarted.TakeFileTrouble(), FileTrouble::None);
}

TEST_F(SymbolList, HoldingsAreListsOfTheirOwn)
{
    source_.holdings["TS1"] = {{"9876543", 1, {"2330.TW", "2317.TW"}}, {"1111", 3, {"2330.HK"}}};
    lists_.UpdateTSLogin("TS1");
    // This ID joins the members of all accounts; an account's own ID is its kind followed by its
    // number, here 1 and 9876543.
    EXPECT_EQ(GetLines("ALLMYSTOCKLISTS", kListHoldings), "2330.TW,2317.TW,2330.HK");
    EXPECT_EQ(GetLines("19876543", kListHoldings), "2330.TW,2317.TW");
    EXPECT_FALSE(lists_.DeleteSymbolList("19876543", 0));
    CString symbols;
    // The 3 selects accounts of that kind, which leaves the one holding 2330.HK.
    EXPECT_TRUE(lists_.GetTSSymbolLists("TS1", 3, {}, symbols));
    EXPECT_EQ(symbols, "2330.HK");
    source_.holdings.clear();
    lists_.UpdateTSLogin("TS1");
    // With no accounts left, the joined list must disappear as well.
    EXPECT_EQ(lists_.GetKYSymbolListCount(kListHoldings), 0);
}

TEST_F(SymbolList, GroupsAreFoundByEveryFormOfTheirKey)
{
    HKYGROUP group;
    // Code or name, alone or behind its parent's, in upper or lower case: each form must lead to
    // the same full key.
    for (const char* key : {"G10010050", "g00010,g10010050", "电子", "类股,电子"}) {
        ASSERT_TRUE(lists_.GetGroupHandle(1, key, group)) << key;
        EXPECT_EQ(lists_.GetGroupSymbols(group).size(), 2u) << key;
    }
    EXPECT_EQ(group.key, "G00010,G10010050");
    // The group exists, but not under this parent, so the full path has to match.
    EXPECT_FALSE(lists_.GetGroupHandle(1, "G00020,G10010050", group));
    EXPECT_TRUE(lists_.FindSymoblInGroupList("2330.tw", CListID(kListGroup, "G00010,G10010050")));

    HKYGROUP top;
    ASSERT_TRUE(lists_.GetGroupHandle(1, "G00010", top));
    EXPECT_EQ(lists_.GetGroupCount(1), 1);
    // Counting under a parent includes a child without symbols, so two are found.
    EXPECT_EQ(lists_.GetGroupCount(1, top), 2);

    // The source has a group of kind 101 from the start; it counts only after the extra
    // information has been added.
    EXPECT_EQ(lists_.GetGroupCount(101), 0);
    lists_.AddExtraKYInfo("X,BRUX01");
    EXPECT_EQ(lists_.GetGroupCount(101), 1);

    source_.groups.clear();
    lists_.UpdateGroups();
    // The handle holds a key, not the group itself, so using it after the group has gone must give
    // an empty result.
    EXPECT_TRUE(lists_.GetGroupSymbols(group).empty()) << "a handle of a group that is gone";
}

TEST_F(SymbolList, OthersReadWhileListsAreReloaded)
{
    std::atomic<bool> isDone = false;
    std::atomic<int> faults = 0;
    const auto read = [&] {
        while (!isDone) {
            SymbolInfo info;
            // Faults are counted instead of expected one by one. A reload that emptied the lists
            // before filling them would show up here as a missing or partial list.
            if (GetLines(kFirst) != "2330.TW,2317.TW" || !lists_.GetKYSymbolInfo(kFirst, 0, kListUser, info)) ++faults;
        }
    };
    std::thread first(read), second(read);
    for (int round = 0; round < 50; ++round) {
        lists_.UpdateKYSymbolList();
        lists_.UpdateGroups();
    }
    // Must be set before joining, or the readers would loop on and join would never return.
    isDone = true;
    first.join();
    second.join();
    EXPECT_EQ(faults, 0);
}
} // namespace
