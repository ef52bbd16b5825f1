/*
 * Checks conversion between UTF-8 and code pages, with characters that a page lacks and bytes that
 * are damaged.
 */
#include "core/CodePage.h"

namespace
{
TEST(CodePage, BothChineseCodePagesComeBackAsTheyWere)
{
    // The second byte of each of these characters is 5C, the code of a backslash.
    EXPECT_EQ(ToCodePage("許功蓋", "big5"), "\xB3\x5C\xA5\x5C\xBB\x5C");
    EXPECT_EQ(ToCodePage("晨曜电", "gb2312"), "\xB3\xBF\xEA\xD7\xB5\xE7");
    for (const char* page : {"big5", "BIG5", "gb2312", "utf-8"})
        EXPECT_EQ(FromCodePage(ToCodePage("國泰金 2882", page), page), "國泰金 2882") << page;
}

TEST(CodePage, MissingCharactersLeaveTheirNeighboursWhole)
{
    EXPECT_EQ(ToCodePage("a电b", "big5"), "a?b");
    EXPECT_EQ(ToCodePage("a电😀b", "big5", Missing::XmlReference), "a&#30005;&#128512;b");
}

TEST(CodePage, DamagedBytesGiveValidText)
{
    EXPECT_EQ(FromCodePage("a\xB3", "big5"), "a\xEF\xBF\xBD");
    EXPECT_EQ(FromCodePage("\xFF\xE5\x8F\xB0", "utf-8"), "\xEF\xBF\xBD台");
    // An unknown page leaves the bytes as they are.
    EXPECT_EQ(FromCodePage("台", "no such page"), "台");
}
} // namespace
