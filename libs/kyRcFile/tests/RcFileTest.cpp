/*
 * Exercises the system files against real containers in a temporary folder. Tests save, reset and
 * reload through the public functions, and some open the same database a second time to play
 * another program. Full disks, read-only folders, a folder that is gone and damaged bytes show
 * that a change is kept until it can be written. Setting the path again closes and reopens the
 * copies, which proves what is really on the disk.
 */
#include "kyRcFile/RcFile.h"
#include "core/File.h"
#include "core/Library.h"
#include "core/Log.h"
#include "core/Thread.h"
#include "core/WaitingFiles.h"
#include "core/WritableFolder.h"
#include "core/Xml.h"
#include "core/testing/FullDisk.h"
#include "core/testing/ReadOnlyFolder.h"
#include "core/testing/TestFolder.h"
#include "kyRcFile/Container.h"

#include <filesystem>

namespace
{
// The apostrophe shows that a folder's name may hold a quote.
const CString kUserData = "User\\O'Neil\\Data";

// "nothing" comes back when no such file exists, because a failed load leaves the contents alone.
CString Load(const CString& name)
{
    CString contents = "nothing";
    kyRcLoadFile(name, contents);
    return contents;
}

class RcFile : public testing::Test
{
protected:
    // No copy exists in the new folder yet, so HOME is the shipped text here.
    RcFile()
    {
        kyRCSetPath(kUserData);
        kyRCFileInit("CN");
        kyRcLoadFile("HOME", shipped_);
    }
    // Closes the copies before folder_, a member, is destroyed after this body.
    ~RcFile() override { kyRCSetPath({}); }

    CTestFolder folder_;
    CString shipped_;
    CString error_;
};

TEST_F(RcFile, AChangedFileGoesBeforeTheShippedOneUntilItIsReset)
{
    ASSERT_FALSE(shipped_.empty());
    const CString changed = "<Page Name='O&apos;Neil &amp; 台'/>";
    // Saved as "home" and read as "HOME": names don't depend on case.
    EXPECT_TRUE(kyRcSaveSysFile("home", changed, error_)) << error_;
    EXPECT_EQ(Load("HOME"), changed);

    std::vector<unsigned> ids;
    kyRcGetRWFileArr(ids);
    ASSERT_EQ(ids.size(), 1u);
    // The spelling is that of the shipped container, not of the save.
    EXPECT_EQ(kyRcMapIDToFileName(ids[0]), "HOME");
    CString original, copy;
    EXPECT_TRUE(kyRcLoadSysFile(ids[0], original) && kyRcLoadRWFile(ids[0], copy));
    EXPECT_EQ(original, shipped_);
    EXPECT_EQ(copy, changed);

    EXPECT_TRUE(kyRcDoResetSysFileByName("HOME"));
    // The first reset removed the row and nothing waits, so there is nothing left to reset.
    EXPECT_FALSE(kyRcDoResetSysFileByName("HOME"));
    EXPECT_EQ(Load("HOME"), shipped_);
}

TEST_F(RcFile, WhatAFullDiskRefusesHoldsAndIsWrittenToTheCopiesOfItsCustomer)
{
    SetLogSink([](const CString&) {});
    const CString changed = "<Page Name='changed'/>";
    {
        const CFullDisk full;
        // Both saves fail, yet their texts stay noted for later.
        EXPECT_FALSE(kyRcSaveSysFile("HOME", changed, error_));
        EXPECT_FALSE(kyRcSaveSysFile("2.kys", changed, error_));
    }
    EXPECT_EQ(Load("home"), changed);
    // No copy reached the disk; the answer is true because a waiting change was dropped.
    EXPECT_TRUE(kyRcDoResetSysFileByName("HOME"));
    EXPECT_EQ(Load("HOME"), shipped_);

    kyRCSetPath("User\\Other\\Data");
    // 2.kys is written while another customer is set, and must go to the folder it was noted for.
    EXPECT_TRUE(WriteWaitingFiles());
    EXPECT_NE(Load("2.kys"), changed);
    kyRCSetPath(kUserData);
    EXPECT_EQ(Load("2.kys"), changed);
    // The change that was reset while it waited must not come back with the others.
    EXPECT_EQ(Load("HOME"), shipped_);
    SetLogSink(nullptr);
}

TEST_F(RcFile, WhatHasWaitedIsMergedWithWhatAnotherProgramHasStoredSince)
{
    // Joining all three texts shows which ones the merge was given.
    const auto merge = [](const CString& before, const CString& now, const CString& contents) {
        return before + "|" + now + "|" + contents;
    };
    const auto storeThere = [](const CString& contents) {
        CDatabase other;
        EXPECT_TRUE(CreateContainer(other, kUserData + "\\KySysFileSQLiteCN.db") && PutFile(other, "HOME", contents));
    };
    EXPECT_TRUE(kyRcSaveSysFile("HOME", "A", error_)) << error_;
    kyRcNoteSysFile("HOME", "AB", merge);
    storeThere("AC");
    // The base is still "A" from the first note, although "AC" is stored by now.
    const CString path = kyRcNoteSysFile("HOME", "ABD", merge);
    EXPECT_TRUE(WriteWaitingFile(path));
    EXPECT_EQ(Load("HOME"), "A|AC|ABD");

    // The stored text is now the base of this change as well, so the merge isn't called and no
    // bars appear.
    kyRcNoteSysFile("HOME", "alone", merge);
    EXPECT_TRUE(WriteWaitingFile(path));
    EXPECT_EQ(Load("HOME"), "alone");
}

TEST_F(RcFile, CopiesCanBeReadWhileTheDiskGetsAnother)
{
    EXPECT_TRUE(kyRcSaveSysFile("HOME", "drawn on", error_) && kyRcSaveSysFile("2.kys", "former", error_));
    const CEvent isWriting, disk;
    // The merge stops in the middle of the transaction and so plays a slow disk. The time limit
    // ends the wait if the test goes wrong.
    const CString path = kyRcNoteSysFile("2.kys", "new", [&](const CString&, const CString&, const CString& contents) {
        isWriting.SetEvent();
        disk.Wait(10'000);
        return contents;
    });
    CDatabase other;
    // Without a foreign text in the container there would be nothing to merge, and the writer
    // wouldn't stop there.
    EXPECT_TRUE(CreateContainer(other, kUserData + "\\KySysFileSQLiteCN.db") && PutFile(other, "2.kys", "there"));
    CWorkerThread writer([&](const CEvent&) { WriteWaitingFile(path); });
    EXPECT_TRUE(isWriting.Wait(10'000));
    // HOME comes from the snapshot in memory, 2.kys below from the change that still waits.
    EXPECT_EQ(Load("HOME"), "drawn on");
    EXPECT_EQ(Load("2.kys"), "new");
    // The writer is still held up, so both loads came back without waiting for it.
    EXPECT_TRUE(writer.IsRunning()) << "he had to wait for the disk";
    disk.SetEvent();
    EXPECT_TRUE(writer.Stop(kForever));
    EXPECT_EQ(Load("2.kys"), "new");
}

TEST_F(RcFile, CopiesCanBeReadOnAFullDisk)
{
    EXPECT_TRUE(kyRcSaveSysFile("HOME", "drawn on", error_)) << error_;
    const CFullDisk full;
    // Opens the copies anew while nothing can be written, which must not hide them.
    kyRCSetPath(kUserData); // as at a start
    EXPECT_EQ(Load("HOME"), "drawn on");
}

TEST_F(RcFile, WhatAReadOnlyFolderRefusesIsWrittenOnceItTakesChanges)
{
    EXPECT_TRUE(kyRcSaveSysFile("HOME", "drawn on", error_)) << error_;
    {
        const CReadOnlyFolder readOnly(folder_.GetPath());
        kyRCSetPath(kUserData); // as at a start
        EXPECT_EQ(Load("HOME"), "drawn on");
        // The copies were opened while their folder was read-only, so this save is refused and
        // waits.
        EXPECT_FALSE(kyRcSaveSysFile("HOME", "drawn meanwhile", error_));
    }
    // The database from the read-only time refuses again; PutCopy opens it anew and its second try
    // succeeds.
    EXPECT_TRUE(WriteWaitingFiles());
    kyRCSetPath(kUserData);
    EXPECT_EQ(Load("HOME"), "drawn meanwhile");
}

// Otherwise he would go on with the shipped page, and it would replace his own one once the disk is back.
TEST_F(RcFile, CopiesCanBeReadWhileTheirDiskIsAway)
{
    const CString home = GetWritableFolder(), away = home + ".away";
    EXPECT_TRUE(kyRcSaveSysFile("HOME", "arranged", error_)) << error_;
    MakeWritableFolder(); // as at a start
    // The folder vanishes while the copies are open, so the next load has to come from memory.
    std::filesystem::rename(home, away);
    EXPECT_EQ(Load("HOME"), "arranged");
    // The save must neither succeed nor make new copies in place of the absent ones.
    EXPECT_FALSE(kyRcSaveSysFile("2.kys", "drawn meanwhile", error_));
    EXPECT_EQ(Load("HOME"), "arranged");
    std::filesystem::rename(away, home);
    EXPECT_TRUE(WriteWaitingFiles());
    EXPECT_EQ(Load("HOME"), "arranged");
    // Both files are there: the old copy survived and the waiting one joined it.
    EXPECT_EQ(Load("2.kys"), "drawn meanwhile");
}

TEST_F(RcFile, CopiesAreReadThatAnotherProgramHasBegun)
{
    // At this point the customer has no container, so the program holds none open.
    EXPECT_EQ(Load("HOME"), shipped_);
    CDatabase copies;
    EXPECT_TRUE(CreateContainer(copies, kUserData + "\\KySysFileSQLiteCN.db"));
    EXPECT_TRUE(PutFile(copies, "HOME", "drawn there"));
    // The load itself notices the new file; no path was set in between.
    EXPECT_EQ(Load("HOME"), "drawn there");
}

// Programs do that that keep folders on several machines in step.
TEST_F(RcFile, CopiesThatAreReplacedBeneathTheProgramAreWholeAndGetWhatIsSavedAfterwards)
{
    const CString copies = kUserData + "\\KySysFileSQLiteCN.db", other = kUserData + "\\other";
    EXPECT_TRUE(kyRcSaveSysFile("HOME", "of the other machine", error_));
    ASSERT_TRUE(CopyFile(copies, other));
    // This goes to the file that is about to be replaced, so it must be gone afterwards.
    EXPECT_TRUE(kyRcSaveSysFile("HOME", "older", error_));
    // Puts the earlier state over the database that the program still has open.
    ASSERT_TRUE(MoveFile(other, copies));
    EXPECT_EQ(Load("HOME"), "of the other machine");
    EXPECT_TRUE(kyRcSaveSysFile("2.kys", "drawn since", error_)) << error_;
    // Reopening shows that the last save reached the new file and not the replaced one.
    kyRCSetPath(kUserData);
    EXPECT_EQ(Load("HOME"), "of the other machine");
    EXPECT_EQ(Load("2.kys"), "drawn since");
}

TEST_F(RcFile, EveryCustomerAndRegionHasCopiesOfItsOwn)
{
    EXPECT_TRUE(kyRcSaveSysFile("HOME", "first", error_));
    kyRCSetPath("User\\Other\\Data");
    EXPECT_EQ(Load("HOME"), shipped_);
    kyRCSetPath(kUserData);
    EXPECT_EQ(Load("HOME"), "first");
    // The region is part of the container's file name, so the same folder holds separate copies
    // for TW.
    kyRCFileInit("TW");
    EXPECT_EQ(Load("HOME"), shipped_);
    kyRCSetPath({});
    // Without a folder the save isn't even noted, so the next load gives the shipped page.
    EXPECT_FALSE(kyRcSaveSysFile("HOME", "nowhere", error_));
    EXPECT_EQ(Load("HOME"), shipped_);
}

TEST_F(RcFile, ANameIsNeverAPath)
{
    // The file really exists, so a name used as a path would bring back "secret".
    ReplaceFile("secret.txt", "secret");
    for (const CString& name :
         {CString("..\\..\\secret.txt"), folder_.GetPath() + "/secret.txt", CString("' OR '1'='1")})
        EXPECT_EQ(Load(name), "nothing") << name;
}

TEST_F(RcFile, DamagedCopiesAreKeptAsideAndTheShippedFilesHold)
{
    SetLogSink([](const CString&) {});
    const CString copies = kUserData + "\\KySysFileSQLiteCN.db";
    // These bytes are no database, so opening them has to set the file aside and begin a new one.
    ReplaceFile(copies, "half a data");
    kyRCFileInit("CN");
    EXPECT_EQ(Load("HOME"), shipped_);
    EXPECT_TRUE(kyRcSaveSysFile("HOME", "new", error_));
    // One file with the damaged contents remains beside the new container.
    EXPECT_EQ(ListFiles(copies + ".kept*").size(), 1u);
    SetLogSink(nullptr);
}

TEST_F(RcFile, WhatIsWholeOfDamagedCopiesComesBack)
{
    SetLogSink([](const CString&) {});
    const CString copies = kUserData + "\\KySysFileSQLiteCN.db";
    // Each text is longer than twelve pages of 4096 bytes, so one page can be spoiled inside the
    // first without touching the second.
    const CString first(50'000, 'a'), second(50'000, 'b');
    EXPECT_TRUE(kyRcSaveSysFile("HOME", first, error_) && kyRcSaveSysFile("2.kys", second, error_));
    // Closes the database before its file is changed from outside.
    kyRCSetPath({});
    CString bytes;
    ASSERT_TRUE(ReadFile(copies, bytes));
    constexpr std::size_t kPage = 4096;
    // Rounds down to the page where the run of 'a' was found and takes the next one. Found at
    // 9000, that is 8192 + 4096 = 12288, a page within the first text.
    const std::size_t middle = bytes.find(CString(kPage / 2, 'a')) / kPage * kPage + kPage;
    ASSERT_TRUE(ReplaceFile(copies, bytes.replace(middle, kPage, CString(kPage, '\xFF'))));

    kyRCSetPath(kUserData);
    // HOME lost a page and falls back to the shipped file, while 2.kys is taken over whole.
    EXPECT_EQ(Load("HOME"), shipped_);
    EXPECT_TRUE(Load("2.kys") == second);
    EXPECT_EQ(ListFiles(copies + ".kept*").size(), 1u);
    SetLogSink(nullptr);
}

// A page that names a layout gets as many places as the layout's name says, and none of them may overlap.
TEST_F(RcFile, EveryShippedLayoutFillsItsPage)
{
    for (const char* name : {"1.kys",
                             "2.kys",
                             "2_1.kys",
                             "3.kys",
                             "3_1.kys",
                             "3_2.kys",
                             "3_3.kys",
                             "3_4.kys",
                             "3_5.kys",
                             "4.kys",
                             "4_1.kys",
                             "5.kys",
                             "5_1.kys",
                             "5_2.kys",
                             "6.kys",
                             "6_1.kys",
                             "9.kys",
                             "16.kys",
                             "25.kys"}) {
        const CXmlNode layout = ReadXml(Load(name));
        const auto places = layout.GetChildren("Pane");
        // The number before the underscore or dot counts the places: "3_4.kys" needs three.
        EXPECT_EQ(static_cast<int>(places.size()), ToInt(name)) << name;
        EXPECT_EQ(layout.SelectSingleNode("Param").GetInt("PaneNo"), ToInt(name)) << name;
        int area = 0;
        for (const CXmlNode& place : places) {
            const auto edges = Split(place.GetAttribute("Rect"), ",");
            ASSERT_EQ(edges.size(), 4u);
            // The 2 adds the last pixel and a gap of one to each side. Places from 0 to 498 and
            // from 500 to 998 count 500 each and make 1000 together.
            area += (ToInt(edges[2]) - ToInt(edges[0]) + 2) * (ToInt(edges[3]) - ToInt(edges[1]) + 2);
        }
        EXPECT_EQ(area, 1000 * 1000) << name;
    }
}
} // namespace
