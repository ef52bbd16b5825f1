/*
 * Checks that a package survives the way through a file byte for byte, and that cut or foreign
 * files do not open.
 */
#include "kySSFile/SSFile.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"

namespace
{
const CString kPath = "Lists\\mine.ksl";

std::shared_ptr<ISSFile> Open(int mode)
{
    std::shared_ptr<ISSFile> store;
    ssFileOpen(kPath, "Test", 0, mode, store);
    return store;
}

TEST(SSFile, ValuesTravelFromOneUserToAnother)
{
    const CTestFolder folder;
    // The explicit length of 16 bytes keeps the zero byte and the line break after it; as a plain
    // literal the text would end at the zero.
    const CString awkward("O'Neil & <台>\0\n", 16);
    const auto written = Open(kSSFileCreate);
    written->CreateKey("FileHead");
    EXPECT_TRUE(written->Write("FileContent" + awkward, awkward));
    EXPECT_FALSE(FileExists(kPath)) << "half a package was there to be read";
    EXPECT_TRUE(written->Close());

    const auto read = Open(kSSFileRead);
    ASSERT_TRUE(read);
    CString value;
    EXPECT_TRUE(read->Read("FileContent" + awkward, value));
    EXPECT_EQ(value, awkward);
    EXPECT_EQ(read->GetSize("FileHead"), 0);
    EXPECT_EQ(read->GetSize("filehead"), -1);
    EXPECT_FALSE(read->Write("FileHead", "x"));
}

TEST(SSFile, AForeignOrDamagedFileIsRefused)
{
    const CTestFolder folder;
    const auto written = Open(kSSFileCreate);
    written->Write("key", CString(100, 'v'));
    written->Close();
    CString whole;
    ASSERT_TRUE(ReadFile(kPath, whole));

    // The whole file has 10 + 4 + 4 + 3 + 100 = 121 bytes. The cuts leave nothing, part of the
    // mark, part of the first size, part of the key, and a value that lacks its last byte.
    for (const std::size_t size :
         {std::size_t{0}, std::size_t{9}, std::size_t{13}, std::size_t{20}, whole.size() - 1}) {
        ReplaceFile(kPath, whole.substr(0, size));
        EXPECT_FALSE(Open(kSSFileRead)) << size;
    }
    // Both sizes claim 4294967295 bytes where only three follow.
    ReplaceFile(kPath, whole.substr(0, 10) + CString(8, '\xFF') + "key");
    EXPECT_FALSE(Open(kSSFileRead));
    DeleteFile(kPath);
    EXPECT_FALSE(Open(kSSFileRead));
}
} // namespace
