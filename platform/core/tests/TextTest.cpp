#include "core/Text.h"

namespace
{
TEST(Text, FormatFillsEveryKindOfCode)
{
    EXPECT_EQ(Format("%d %5d|%-5d|%05d", 7, 42, 42, 42), "7    42|42   |00042");
    EXPECT_EQ(Format("%.2f %+d %g", 12.345, 5, 0.5), "12.35 +5 0.5");
    EXPECT_EQ(Format("%06X %x %u", 0xDA2027, -1, -1), "DA2027 ffffffff 4294967295");
    EXPECT_EQ(Format("%I64d %lu", std::int64_t{1} << 40, 3ul), "1099511627776 3");
    EXPECT_EQ(Format("100%% %s", CString("登入")), "100% 登入");
}

// Patterns come out of files and from servers.
TEST(Text, FormatBearsPatternsThatDoNotFit)
{
    EXPECT_EQ(Format("%s %s", "one"), "one %s");
    EXPECT_EQ(Format("%d", "12 lots"), "12");
    EXPECT_EQ(Format("%s", 12), "12");
    EXPECT_EQ(Format("%d", 1e300), "9200000000000000000");
    EXPECT_EQ(Format("%n%d", 1), "%n1");
    EXPECT_EQ(Format("100%", 1), "100%");
    EXPECT_EQ(Format("%99999999999d", 1).size(), 1000u);
}

TEST(Text, AChineseCharacterCountsTwoAndIsNeverCutInHalf)
{
    EXPECT_EQ(MbLength("台積電2330"), 10);
    EXPECT_EQ(MbCut("台積電2330", 5), "台積");
    EXPECT_EQ(MbCut("台積電2330", 7), "台積電2");
    EXPECT_EQ(MbCut("台", 0), "");
    EXPECT_EQ(Format("%-6s|%6s|%.3s", "台積", "台積", "台積"), "台積  |  台積|台");
}

TEST(Text, TrimTakesBlanksFromBothEnds)
{
    EXPECT_EQ(Trim(" \t a b\r\n"), "a b");
    EXPECT_EQ(Trim(" \n "), "");
}
} // namespace
