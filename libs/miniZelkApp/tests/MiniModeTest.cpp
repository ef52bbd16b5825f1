/*
 * Checks that a missing key leaves the caller's value alone and that writing keys spares the rest.
 */
#include "miniZelkApp/MiniMode.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"

namespace
{
TEST(MiniMode, KeepsBothHotKeysBesideItsOtherSettings)
{
    constexpr const char* kFile = "User\\Data\\minimode.xml";
    const CTestFolder folder;
    int key = 112;
    EXPECT_FALSE(GetHotkey(MiniHotKey::Mini, kFile, key));
    EXPECT_EQ(key, 112);
    ReplaceFile(kFile, "<MiniMode Left='5'/>");
    EXPECT_TRUE(SetHotkey(MiniHotKey::Mini, kFile, 114));
    EXPECT_TRUE(SetHotkey(MiniHotKey::Hidden, kFile, 115));
    EXPECT_TRUE(GetHotkey(MiniHotKey::Mini, kFile, key));
    EXPECT_EQ(key, 114);
    CString contents;
    ReadFile(kFile, contents);
    // The single quotes of the input come back as double ones, since the tree is written anew.
    EXPECT_NE(Find(contents, "Left=\"5\""), -1);
}
} // namespace
