/*
 * Tests how customer files survive a full disk, a folder that has gone and a second program that
 * writes to the same file. The first group works with the plain functions for loading and saving:
 * a refused state waits in memory, is what a load returns, and is written later. The second group
 * uses two CSharedFile objects, or two processes, as the two programs and compares the merged
 * text. Each test has a folder of its own, and troubles are brought about by CFullDisk or by
 * renaming that folder.
 */
#include "core/File.h"
#include "core/Thread.h"
#include "core/WaitingFiles.h"
#include "core/testing/FullDisk.h"
#include "core/testing/TestFolder.h"
#include "kyUtil/SaveUserFile.h"
#include "kyUtil/SharedFile.h"

#include <chrono>
#include <filesystem>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace
{
constexpr const char* kPath = "User\\Data\\Lists.xml";
constexpr int kVersion = 1;

bool Save(const CString& symbols)
{
    CXmlNode root = MakeXml("Lists");
    root.AppendChild("List").SetAttribute("Symbols", symbols);
    return SaveUserFile(kPath, root, kVersion);
}

CString Load(FileTrouble& trouble)
{
    return LoadUserFile(kPath, kVersion, trouble).SelectSingleNode("List").GetAttribute("Symbols");
}

TEST(UserFile, WhatAFullDiskRefusesIsThereAndIsWrittenLater)
{
    const CTestFolder folder;
    // Version 2 is above kVersion, so the first Save has to put this file aside before its own
    // state may take the name.
    ASSERT_TRUE(ReplaceFile(kPath, "<Lists Version='2'><List Symbols='of a later version'/></Lists>"));
    FileTrouble trouble = FileTrouble::None;
    {
        const CFullDisk full;
        EXPECT_FALSE(Save("2330.TW"));
        // Replaces the state that waits already; the load after it gets this one, though nothing
        // of it is on the disk.
        EXPECT_FALSE(Save("2317.TW"));
        EXPECT_EQ(Load(trouble), "2317.TW");
        EXPECT_FALSE(WriteWaitingFiles());
    }
    EXPECT_TRUE(WriteWaitingFiles());
    EXPECT_EQ(Load(trouble), "2317.TW");
    EXPECT_EQ(trouble, FileTrouble::None);
    EXPECT_EQ(ListFiles("User\\Data\\*").size(), 2U) << "the one of a later version is kept";
}

// As with a stick that he pulls out: what stays is an empty place for it, or none.
TEST(UserFile, WhatIsSavedWithoutTheDiskOfHisFolderIsThereOnceThatIsBack)
{
    const CTestFolder folder;
    // Columns.xml is left alone until the end, where it is first asked for while the folder is
    // away.
    const CString pulledOut = folder.GetPath() + "-away", unread = "User\\Data\\Columns.xml";
    EXPECT_TRUE(Save("2330.TW") && ReplaceFile(unread, "<Columns Of='all tables'/>"));
    FileTrouble trouble = FileTrouble::None;
    for (const bool isPlaceLeft : {false, true}) {
        const CString symbols = isPlaceLeft ? "2317.TW" : "1101.TW";
        std::filesystem::rename(folder.GetPath(), pulledOut);
        // An empty directory in its place must not be taken for the folder. Anything created in it
        // would also make the rename back fail, since only an empty directory can be replaced that
        // way.
        if (isPlaceLeft) std::filesystem::create_directory(folder.GetPath());
        EXPECT_FALSE(Save(symbols));
        EXPECT_FALSE(CreateDirectory("User\\Page"));
        EXPECT_FALSE(WriteWaitingFiles());
        EXPECT_EQ(Load(trouble), symbols);
        std::filesystem::rename(pulledOut, folder.GetPath());
        EXPECT_TRUE(WriteWaitingFiles());
        EXPECT_EQ(Load(trouble), symbols);
    }
    std::filesystem::rename(folder.GetPath(), pulledOut);
    // Nothing can be read now, so the path is noted as unread. The save after it waits, and when
    // it is written the old file must first get another name: hence two files at the end.
    EXPECT_FALSE(LoadUserFile(unread, kVersion, trouble));
    EXPECT_FALSE(SaveUserFile(unread, "<Columns Of='one table'/>"));
    std::filesystem::rename(pulledOut, folder.GetPath());
    EXPECT_TRUE(WriteWaitingFiles());
    EXPECT_EQ(ListFiles("User\\Data\\Columns*").size(), 2U) << "what he had there is written over";
}

TEST(UserFile, ANewerSaveIsNotUndoneByTheOneThatWaited)
{
    const CTestFolder folder;
    {
        const CFullDisk full;
        EXPECT_FALSE(Save("2330.TW"));
    }
    // The disk has room again, and this save takes the place of the older state. Were that one
    // still waiting, the next line would write 2330.TW over it.
    EXPECT_TRUE(Save("2317.TW"));
    EXPECT_TRUE(WriteWaitingFiles());
    FileTrouble trouble = FileTrouble::None;
    EXPECT_EQ(Load(trouble), "2317.TW");
}

// While the disk is being written to, an order's step may save the same file.
TEST(UserFile, AStateThatIsSavedWhileAnOlderOneIsWrittenStays)
{
    const CTestFolder folder;
    CString disk;
    bool isFull = false;
    // Stands for the disk: it takes the contents or refuses them, as isFull says.
    const auto write = [&](const CString& contents) {
        if (!isFull) disk = contents;
        return !isFull;
    };
    for (const bool isFullLater : {false, true}) {
        // Saves "newer" from within the writing of "older", after the older bytes are already on
        // the disk.
        const auto writeSlowly = [&](const CString& contents) {
            const bool isWritten = write(contents);
            isFull = isFullLater;
            EXPECT_EQ(WriteOrWait(kPath, "newer", write), !isFullLater);
            return isWritten;
        };
        // In the second round the older state is written, and yet the answer is false, since the
        // newer one has begun to wait meanwhile. It must not be dropped along with the older.
        EXPECT_EQ(WriteOrWait(kPath, "older", writeSlowly), !isFullLater);
        EXPECT_EQ(WriteWaitingFiles(), !isFullLater);
        isFull = false;
        EXPECT_TRUE(WriteWaitingFiles());
        EXPECT_EQ(disk, "newer");
    }
}

TEST(SharedFile, TwoProgramsOnOneFolderLoseNothingOfEachOther)
{
    const CTestFolder folder;
    ASSERT_TRUE(
        ReplaceFile(kPath,
                    "<Lists Limit='5' Sound='1'>"
                    "<List ID='sent'/><List ID='kept' Price='570' Volume='1'/><List ID='deleted here'/></Lists>"));
    CSharedFile first({.keys = {"ID"}}), second({.keys = {"ID"}});
    FileTrouble trouble = FileTrouble::None;
    // Both start from the same text, so each later difference can be assigned to one of them.
    CXmlNode here = first.Load(kPath, trouble), there = second.Load(kPath, trouble);
    const auto find = [](const CXmlNode& root, const CString& id) {
        return root.SelectSingleNode("List[@ID=" + QuoteForPath(id) + "]");
    };
    there.SetAttribute("Limit", 7);
    find(there, "sent").Remove();
    find(there, "kept").SetAttribute("Price", 580);
    there.AppendChild("List").SetAttribute("ID", "added there");
    EXPECT_TRUE(second.Save(there));

    here.SetAttribute("Sound", 0);
    // Edited here but removed there: the removal wins, and 'sent' is missing from the result.
    find(here, "sent").SetAttribute("Volume", 3);
    // The same element is changed on both sides, but in different attributes, so Price 580 and
    // Volume 2 both stay.
    find(here, "kept").SetAttribute("Volume", 2);
    find(here, "deleted here").Remove();
    EXPECT_TRUE(first.HasOthersEdits());
    for (const char* const added : {"added here", "and later"}) {
        here.AppendChild("List").SetAttribute("ID", added);
        // Saves a copy, so `here` never receives the merged parts. The second round therefore
        // still lacks 'added there', which must not count as deleted.
        EXPECT_TRUE(first.Save(ParseXml(here.ToText())));
    }
    EXPECT_EQ(first.Load(kPath, trouble).ToText(),
              ParseXml("<Lists Limit='7' Sound='0'><List ID='kept' Price='580' Volume='2'/><List ID='added here'/>"
                       "<List ID='and later'/><List ID='added there'/></Lists>")
                  .ToText());
    EXPECT_FALSE(first.HasOthersEdits());
    // The first program has saved since, so the second finds a text other than its own.
    EXPECT_TRUE(second.HasOthersEdits());

    // Cut off in the middle. It can't be parsed, so there is nothing to merge with, and the save
    // must not take its lack of elements for deletions.
    ASSERT_TRUE(ReplaceFile(kPath, "<Lists><List ID="));
    EXPECT_TRUE(first.Save(ParseXml(here.ToText())));
    EXPECT_TRUE(find(first.Load(kPath, trouble), "kept")) << "a damaged file has removed nothing";
}

// As when the same alert goes off in both.
TEST(SharedFile, TwoProgramsThatSaveInTheSameMomentLoseNothingOfEachOther)
{
    constexpr int kSaves = 50;
    const CTestFolder folder;
    ASSERT_TRUE(ReplaceFile(kPath, "<Lists/>"));
    FileTrouble trouble = FileTrouble::None;
    const auto saveOften = [&trouble](int program) {
        CSharedFile file({.keys = {"ID"}});
        CXmlNode root = file.Load(kPath, trouble);
        for (int number = 0; number < kSaves; ++number) {
            root.AppendChild("List").SetAttribute("ID", Format("%d of %d", number, program));
            // The same tree is passed each time, so it also gathers what the other process has
            // added.
            file.Save(root);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
    };
    const pid_t other = ::fork();
    // The child leaves with _exit, which runs no destructors: the test folder is still needed by
    // the parent.
    if (other == 0) {
        saveOften(2);
        ::_exit(0);
    }
    saveOften(1);
    ::waitpid(other, nullptr, 0);
    // 50 elements from each process. The numbers alone would repeat, so the ID also names the
    // program.
    EXPECT_EQ(LoadUserFile(kPath, 0, trouble).GetChildren("List").size(), 2 * kSaves);
}

TEST(SharedFile, WhatHasWaitedForTheDiskMeetsWhatTheOtherProgramHasStoredMeanwhile)
{
    const CTestFolder folder;
    ASSERT_TRUE(ReplaceFile(kPath, "<Lists><List ID='old'/><List ID='deleted here'/></Lists>"));
    CSharedFile file({.keys = {"ID"}});
    FileTrouble trouble = FileTrouble::None;
    CXmlNode root = file.Load(kPath, trouble);
    {
        const CFullDisk full;
        // The deletion is made while the disk is full and has to survive until the state is
        // written.
        root.SelectSingleNode("List[2]").Remove();
        for (const char* const added : {"here", "and later"}) {
            root.AppendChild("List").SetAttribute("ID", added);
            EXPECT_FALSE(file.Save(root));
        }
    }
    // The other program still has 'deleted here'. As the state from before the waiting has it too,
    // it is known as deleted here, whereas 'there' is new and is taken over.
    ASSERT_TRUE(ReplaceFile(kPath, "<Lists><List ID='old'/><List ID='deleted here'/><List ID='there'/></Lists>"));
    EXPECT_TRUE(WriteWaitingFiles());
    EXPECT_EQ(
        file.Load(kPath, trouble).ToText(),
        ParseXml("<Lists><List ID='old'/><List ID='here'/><List ID='and later'/><List ID='there'/></Lists>").ToText());
}

TEST(SharedFile, WhatIsDeletedWhileAnOlderStateIsWrittenStaysDeleted)
{
    const CTestFolder folder;
    CSharedFile file({.keys = {"ID"}});
    FileTrouble trouble = FileTrouble::None;
    file.Load(kPath, trouble);
    // Claims success without writing, so the state goes on waiting and the test decides when it is
    // written.
    const auto storeLater = [](const CString&) { return true; };
    EXPECT_TRUE(file.Save(ParseXml("<Lists><List ID='deleted'/></Lists>"), {}, storeLater));
    EXPECT_FALSE(FileExists(kPath));
    const CEvent isWritten;
    WriteWaitingFileBeside(kPath, [isWritten] { isWritten.SetEvent(); });
    isWritten.Wait();
    ASSERT_TRUE(FindWaitingFile(kPath)) << "its windows have not heard yet that it is written";
    const CXmlNode without = ParseXml("<Lists/>");
    // Nothing was on the disk when the waiting began, but by now 'deleted' is. Compared with that
    // empty state it would seem to be another program's addition and come back; what this program
    // has written meanwhile prevents that.
    EXPECT_TRUE(file.Save(without));
    EXPECT_EQ(file.Load(kPath, trouble).ToText(), without.ToText());
}

TEST(SharedFile, AChangeWithoutTheDiskOfHisFolderMakesNoCopyOfTheFile)
{
    const CTestFolder folder;
    const CString pulledOut = folder.GetPath() + "-away";
    ASSERT_TRUE(ReplaceFile(kPath, "<Lists Limit='5'/>"));
    CSharedFile file({});
    FileTrouble trouble = FileTrouble::None;
    CXmlNode root = file.Load(kPath, trouble);
    EXPECT_TRUE(file.Save(root));
    // A text copy, as `root` itself is changed below.
    const CXmlNode before = ParseXml(root.ToText());
    std::filesystem::rename(folder.GetPath(), pulledOut);
    root.SetAttribute("Limit", 7);
    // With `before` given, a save would normally load the file to merge. While the folder is away
    // it must not: the load would note the file as unread and a second one would be made later.
    EXPECT_FALSE(file.Save(root, before));
    std::filesystem::rename(pulledOut, folder.GetPath());
    EXPECT_TRUE(WriteWaitingFiles());
    EXPECT_EQ(file.Load(kPath, trouble).GetInt("Limit"), 7);
    EXPECT_EQ(ListFiles("User\\Data\\*").size(), 1U);
}

// At the first start of both there is no file, and each of them writes all values.
TEST(SharedFile, WhatOneProgramHasNotChangedIsNoChangeBeforeThereIsAFile)
{
    const CTestFolder folder;
    CSharedFile first({.keys = {"ID"}, .waits = false}), second({.keys = {"ID"}});
    const auto describe = [](int limit, int sound, int price) {
        return ParseXml(Format("<Lists Limit='%d' Sound='%d'><List ID='a' Price='%d'/></Lists>", limit, sound, price));
    };
    FileTrouble trouble = FileTrouble::None;
    for (CSharedFile* const file : {&first, &second}) {
        EXPECT_FALSE(file->Load(kPath, trouble));
        // Tells the starting values. Without them Limit 5 in the first program would count as its
        // own change and beat the 7 of the second.
        file->Know(describe(5, 1, 0));
    }
    EXPECT_TRUE(second.Save(describe(7, 1, 570)));
    {
        const CFullDisk full;
        // The refused save leaves the baseline as it was, so Sound 0 still counts as changed in
        // the next one.
        EXPECT_FALSE(first.Save(describe(5, 0, 0)));
    }
    EXPECT_FALSE(FindWaitingFile(kPath)) << "he was told that it is not stored";
    const CXmlNode merged = describe(5, 0, 0);
    EXPECT_TRUE(first.Save(merged));
    // Save has put the other's values into the tree behind `merged` too, so it must equal the
    // file: Limit 7 and Price 570 from the second, Sound 0 from the first.
    for (const CXmlNode& state : {merged, second.Load(kPath, trouble)})
        EXPECT_EQ(state.ToText(), describe(7, 0, 570).ToText());
}

TEST(SharedFile, BitsAndTextsThatEachProgramSetsAreAllSet)
{
    const CTestFolder folder;
    // The names below only have to end so: StockFlags holds bits, BarredCodes a list, and Kind is
    // a plain value.
    const CSharedFile::Form form{.flags = "Flags", .lists = "Codes"};
    CSharedFile first(form), second(form);
    FileTrouble trouble = FileTrouble::None;
    const auto describe = [](int flags, const char* codes, int kind) {
        return ParseXml(Format("<Limits StockFlags='%d' BarredCodes='%s' Kind='%d'/>", flags, codes, kind));
    };
    first.Load(kPath, trouble);
    ASSERT_TRUE(first.Save(describe(0b1100, "2330,2317,", 0)));
    second.Load(kPath, trouble);
    EXPECT_TRUE(second.Save(describe(0b1001, "2317,2412,1101,", 1)));
    EXPECT_TRUE(first.Save(describe(0b1110, "2330,2317,1101,2303,", 2)));
    // From 1100 the second has set bit 0 and cleared bit 2, the first has set bit 1: 1011. 2330
    // was removed by the second, 1101 was added by both and appears once. Kind was changed by
    // both, so the one that saves last keeps its 2.
    EXPECT_EQ(second.Load(kPath, trouble).ToText(), describe(0b1011, "2317,1101,2303,2412,", 2).ToText());
}
} // namespace
