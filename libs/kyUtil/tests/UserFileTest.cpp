#include "core/File.h"
#include "core/WaitingFiles.h"
#include "core/testing/FullDisk.h"
#include "core/testing/TestFolder.h"
#include "kyUtil/SaveUserFile.h"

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
    ASSERT_TRUE(ReplaceFile(kPath, "<Lists Version='2'><List Symbols='of a later version'/></Lists>"));
    FileTrouble trouble = FileTrouble::None;
    {
        const CFullDisk full;
        EXPECT_FALSE(Save("2330.TW"));
        EXPECT_FALSE(Save("2317.TW"));
        EXPECT_EQ(Load(trouble), "2317.TW");
        EXPECT_FALSE(WriteWaitingFiles());
    }
    EXPECT_TRUE(WriteWaitingFiles());
    EXPECT_EQ(Load(trouble), "2317.TW");
    EXPECT_EQ(trouble, FileTrouble::None);
    EXPECT_EQ(ListFiles("User\\Data\\*").size(), 2U) << "the one of a later version is kept";
}

TEST(UserFile, ANewerSaveIsNotUndoneByTheOneThatWaited)
{
    const CTestFolder folder;
    {
        const CFullDisk full;
        EXPECT_FALSE(Save("2330.TW"));
    }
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
    const auto write = [&](const CString& contents) {
        if (!isFull) disk = contents;
        return !isFull;
    };
    for (const bool isFullLater : {false, true}) {
        const auto writeSlowly = [&](const CString& contents) {
            const bool isWritten = write(contents);
            isFull = isFullLater;
            EXPECT_EQ(WriteOrWait(kPath, "newer", write), !isFullLater);
            return isWritten;
        };
        EXPECT_EQ(WriteOrWait(kPath, "older", writeSlowly), !isFullLater);
        EXPECT_EQ(WriteWaitingFiles(), !isFullLater);
        isFull = false;
        EXPECT_TRUE(WriteWaitingFiles());
        EXPECT_EQ(disk, "newer");
    }
}
} // namespace
