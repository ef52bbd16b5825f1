/*
 * Checks the file layer through its own calls, each test in a fresh writable folder. Written files
 * lie over those in the program's folder, names ignore letter case, and a failed write leaves
 * nothing behind. CFullDisk provides the failures, and the helpers turn contents and listings into
 * texts that can be compared.
 */
#include "core/Library.h"
#include "core/OwnFile.h"
#include "core/testing/FullDisk.h"
#include "core/testing/TestFolder.h"

#include <filesystem>
#include <fstream>

namespace
{
CString Read(const CString& path)
{
    CString contents = "nothing";
    ReadFile(path, contents);
    return contents;
}

// Each name has a blank behind it, so one comparison checks both the names and their order.
CString ListNames(const CString& pattern)
{
    CString names;
    for (const FileInfo& file : ListFiles(pattern))
        names += file.name + " ";
    return names;
}

// A folder of files that came with the program.
struct InstalledFolder {
    // Written with the standard library, because ReplaceFile would put the files into the writable
    // folder instead.
    InstalledFolder()
    {
        std::filesystem::create_directories(path);
        std::ofstream(path + "/Pages.dll") << "installed";
        std::ofstream(path + "/Colours.xml") << "installed";
    }
    ~InstalledFolder() { std::filesystem::remove_all(path); }

    const CString path = GetProgramFolder() + "/FileTestSystem";
};

TEST(File, BothSlashesAndAnyLetterCaseLeadToOneFile)
{
    const CTestFolder folder;
    EXPECT_TRUE(ReplaceFile("User\\Data\\SymbolList.xml", "1"));
    // A full path into the program's folder leads to the writable folder too. The file keeps the
    // spelling of its first writing, as the listing shows.
    EXPECT_TRUE(ReplaceFile(GetProgramFolder() + "\\USER/data\\SYMBOLLIST.XML", "2"));
    EXPECT_EQ(Read("user/Data/SymbolList.xml"), "2");
    EXPECT_EQ(ListNames("User\\data\\*.*"), "SymbolList.xml ");
    EXPECT_EQ(Read(folder.GetPath() + "/user/DATA/symbollist.xml"), "2");
}

TEST(File, WhatIsWrittenLiesOverTheInstalledFiles)
{
    const CTestFolder folder;
    const InstalledFolder installed;
    EXPECT_EQ(Read("filetestsystem\\pages.DLL"), "installed");
    EXPECT_TRUE(ReplaceFile("FileTestSystem\\Pages.dll", "changed"));
    EXPECT_TRUE(ReplaceFile("FileTestSystem\\Own.dll", "own"));
    EXPECT_EQ(Read("FileTestSystem\\Pages.dll"), "changed");
    // The listing joins both folders, and a name that is in both comes once.
    EXPECT_EQ(ListNames("FileTestSystem\\*"), "Colours.xml Own.dll Pages.dll ");

    CFile file;
    // A file opened for change starts with its installed contents, so writing at its end must give
    // both parts.
    ASSERT_TRUE(file.Open("FileTestSystem\\Colours.xml", CFile::Mode::Change));
    file.Seek(file.GetLength());
    EXPECT_TRUE(file.Write(" and changed"));
    EXPECT_TRUE(file.Close());
    EXPECT_EQ(Read("FileTestSystem\\Colours.xml"), "installed and changed");

    // The first deletion removes the written file and uncovers the installed one. The second finds
    // no written file and fails.
    EXPECT_TRUE(DeleteFile("FileTestSystem\\Pages.dll"));
    EXPECT_EQ(Read("FileTestSystem\\Pages.dll"), "installed");
    EXPECT_FALSE(DeleteFile("FileTestSystem\\Pages.dll"));
}

TEST(File, AFullDiskLeavesTheOldFileWhole)
{
    const CTestFolder folder;
    ASSERT_TRUE(ReplaceFile("Data\\Orders.xml", "old"));

    {
        const CFullDisk full;
        FileError error = FileError::None;
        // CFullDisk allows 16 bytes for a file, so the 5000 cannot be written, while the old file
        // must survive.
        EXPECT_FALSE(ReplaceFile("Data\\Orders.xml", CString(5000, 'x'), &error));
        EXPECT_EQ(error, FileError::DiskFull);
    }
    EXPECT_EQ(Read("Data\\Orders.xml"), "old");
    EXPECT_EQ(ListNames("Data\\*"), "Orders.xml ") << "no half file stays behind";
}

TEST(File, WhatAKilledProgramHasLeftBesideAFileGoesAfterADay)
{
    const CTestFolder folder;
    // Writes a file and then sets its time back by so many hours.
    const auto age = [&folder](const CString& name, int hours) {
        const CString path = "User\\Data\\" + name;
        ASSERT_TRUE(ReplaceFile(path, "half a fi"));
        std::filesystem::last_write_time(FindPath(path),
                                         std::filesystem::file_time_type::clock::now() - std::chrono::hours(hours));
    };
    age("Orders.xml", 100);
    age("Orders.xml.new-1234-5", 25);
    age("Orders.xml.new-1235-6", 1);
    age("My ideas.new-2.kyp", 100);
    DeleteUnfinishedFiles();
    // Only the mark at the end of a name together with an age above 24 hours leads to deletion:
    // the file of 25 hours goes and that of one hour stays. A user's file with a similar mark in
    // the middle of its name stays at any age.
    EXPECT_EQ(ListNames("User\\Data\\*"), "My ideas.new-2.kyp Orders.xml Orders.xml.new-1235-6 ");
}

TEST(File, OtherUsersOfTheMachineReadNothing)
{
    const CTestFolder folder;
    // The first folder does not exist yet, and the second does, with the usual permissions. Both
    // must end up open to their owner alone.
    const CString own = folder.GetPath() + "/share/program", copiedBack = folder.GetPath() + "/copied";
    std::filesystem::create_directories(copiedBack);
    for (const CString& each : {own, copiedBack}) {
        SetWritableFolder(each);
        ASSERT_TRUE(ReplaceFile("User\\Data\\SymbolList.xml", "1"));
        EXPECT_EQ(std::filesystem::status(each).permissions(), std::filesystem::perms::owner_all) << each;
    }
}

TEST(File, AFailureHasItsCause)
{
    const CTestFolder folder;
    CString contents;
    FileError error = FileError::None;
    EXPECT_FALSE(ReadFile("missing.xml", contents, &error));
    EXPECT_EQ(error, FileError::NotFound);

    CFile writer, other;
    ASSERT_TRUE(writer.Open("shared.txt", CFile::Mode::Create));
    EXPECT_TRUE(writer.Write("first"));
    // Create empties a file, so the refusal has to come before that, while the first writer still
    // has it open.
    EXPECT_FALSE(other.Open("shared.txt", CFile::Mode::Create));
    EXPECT_EQ(other.GetError(), FileError::InUse);
    EXPECT_EQ(Read("shared.txt"), "first") << "the second writer emptied it";
}

TEST(File, PatternsChooseNames)
{
    const CTestFolder folder;
    for (const char* name : {"a.kyp", "B.KYP", "a.kyp.new", "ab", "c1.tmp"})
        ReplaceFile(CString("Page\\") + name, "");
    CreateDirectory("Page\\Sub\\Sub");
    // The pattern covers the whole name in any letter case, so "a.kyp.new" does not match.
    EXPECT_EQ(ListNames("Page\\*.kyp"), "a.kyp B.KYP ");
    EXPECT_EQ(ListNames("Page\\??.tmp"), "c1.tmp ");
    // As on Windows, "*.*" also takes names without a dot, and folders as well.
    EXPECT_EQ(ListNames("Page\\*.*"), "a.kyp a.kyp.new ab B.KYP c1.tmp Sub ");
    // Each star may stand for nothing or for many letters: a, k, n and w only have to follow in
    // this order.
    EXPECT_EQ(ListNames("Page\\*a*k*n*w"), "a.kyp.new ");
    EXPECT_EQ(ListNames("Nowhere\\*"), "");
}

TEST(File, OneProgramAloneGetsAName)
{
    const CTestFolder folder;
    EXPECT_TRUE(WriteNewFile("pages\\Untitled 1.kyp", "its page"));
    // The name differs only in letter case, so it counts as taken.
    EXPECT_FALSE(WriteNewFile("pages\\untitled 1.kyp", "another"));
    ASSERT_TRUE(ReplaceFile("unsaved.kyp", "a third"));
    // A refused move must leave its source in place, or the next one would have nothing to move.
    EXPECT_FALSE(MoveToFreeName("unsaved.kyp", "pages\\Untitled 1.kyp"));
    EXPECT_TRUE(MoveToFreeName("unsaved.kyp", "pages\\Untitled 2.kyp"));
    {
        const CFullDisk full;
        // The text has 33 bytes and the limit is 16. The listing below shows that no begun file
        // keeps the name.
        EXPECT_FALSE(WriteNewFile("pages\\Untitled 3.kyp", "longer than the disk has room for"));
    }
    EXPECT_EQ(ListNames("pages\\*"), "Untitled 1.kyp Untitled 2.kyp ");
    EXPECT_EQ(Read("pages\\Untitled 1.kyp"), "its page");
}

TEST(File, ADamagedFileIsKeptAside)
{
    const CTestFolder folder;
    ReplaceFile("Settings.xml", "half a fi");
    const CString name = KeepAside("Settings.xml");
    EXPECT_FALSE(FileExists("Settings.xml"));
    EXPECT_EQ(Read(name), "half a fi");
    // The first call has moved the file away, so there is nothing left to keep and no name to
    // give.
    EXPECT_EQ(KeepAside("Settings.xml"), "");
}
} // namespace
