/*
 * Pins down the text functions by examples: formatting, widths, cutting, splitting, comparing and
 * reading numbers. Lengths in the Mb functions and in Format count a Chinese character as two
 * columns, while the number readers stop quietly at what they cannot read. Where the C library
 * defines the result, its own functions serve as the measure.
 */
#include "core/Text.h"

namespace
{
TEST(Text, FormatFillsEveryKindOfCode)
{
    EXPECT_EQ(Format("%d %5d|%-5d|%05d", 7, 42, 42, 42), "7    42|42   |00042");
    EXPECT_EQ(Format("%.2f %+d %g", 12.345, 5, 0.5), "12.35 +5 0.5");
    // -1 is taken as 32 bits, which gives eight f and 4294967295.
    EXPECT_EQ(Format("%06X %x %u", 0xDA2027, -1, -1), "DA2027 ffffffff 4294967295");
    EXPECT_EQ(Format("%I64d %lu", std::int64_t{1} << 40, 3ul), "1099511627776 3");
    EXPECT_EQ(Format("100%% %s", CString("登入")), "100% 登入");
}

// Patterns come out of files and from servers.
TEST(Text, FormatBearsPatternsThatDoNotFit)
{
    // A code without an argument stays in the text as it is.
    EXPECT_EQ(Format("%s %s", "one"), "one %s");
    EXPECT_EQ(Format("%d", "12 lots"), "12");
    EXPECT_EQ(Format("%s", 12), "12");
    // Too large for 64 bits, so it is held to a limit a little below the highest value, about
    // 9.22e18.
    EXPECT_EQ(Format("%d", 1e300), "9200000000000000000");
    // In C, %n would write to memory. Here it is plain text and uses up no argument, so %d still
    // gets the 1.
    EXPECT_EQ(Format("%n%d", 1), "%n1");
    EXPECT_EQ(Format("100%", 1), "100%");
    EXPECT_EQ(Format("%99999999999d", 1).size(), 1000u);
}

TEST(Text, AChineseCharacterCountsTwoAndIsNeverCutInHalf)
{
    EXPECT_EQ(MbLength("晨曜電2330"), 10);
    // Two characters fill 4 columns and a third would need 6, so one column stays unused.
    EXPECT_EQ(MbCut("晨曜電2330", 5), "晨曜");
    EXPECT_EQ(MbCut("晨曜電2330", 7), "晨曜電2");
    EXPECT_EQ(MbCut("台", 0), "");
    EXPECT_EQ(Format("%-6s|%6s|%.3s", "晨曜", "晨曜", "晨曜"), "晨曜  |  晨曜|晨");
}

TEST(Text, ACharacterThatCrossesTheLengthCanBeKept)
{
    // Column 3 falls inside the second character, which is kept whole; at 4 the cut falls right
    // behind it.
    EXPECT_EQ(MbCutAtLeast("晨曜電", 3), "晨曜");
    EXPECT_EQ(MbCutAtLeast("晨曜電", 4), "晨曜");
    EXPECT_EQ(MbCutAtLeast("台", 9), "台");
}

TEST(Text, PartsOutsideTheTextAreEmpty)
{
    EXPECT_EQ(Left("2330.TW", Find("2330.TW", ".")), "2330");
    // What Find gives for a missing text makes Left return nothing, not the whole text.
    EXPECT_EQ(Left("2330", Find("2330", ".")), "");
    EXPECT_EQ(Right("2330.TW", 2), "TW");
    EXPECT_EQ(Right("TW", 5), "TW");
    EXPECT_EQ(Mid("2330.TW", 9), "");
    EXPECT_EQ(Mid("2330.TW", 5, 9), "TW");
    EXPECT_EQ(ReverseFind("a.b.c", "."), 3);
}

TEST(Text, SplitKeepsEmptyParts)
{
    EXPECT_EQ(Split("a,,b,", ","), (std::vector<CString>{"a", "", "b", ""}));
    EXPECT_TRUE(Split("", ",").empty());
    EXPECT_EQ(Join({"a", "", "b"}, "|"), "a||b");
    // Replacing goes from the left and does not look at its own result: the first two letters
    // become b, the third stays.
    EXPECT_EQ(Replace("aaa", "aa", "b"), "ba");
}

TEST(Text, CaseIsThatOfLatinLettersAlone)
{
    EXPECT_EQ(CompareNoCase("Kyro台", "kYRO台"), 0);
    EXPECT_LT(CompareNoCase("ab", "ABC"), 0);
    // The bytes of a Chinese character lie above 127 and must be compared as unsigned, or it would
    // sort before "z".
    EXPECT_GT(CompareNoCase("台", "z"), 0);
    EXPECT_EQ(MakeUpper("é台a"), "é台A");
}

TEST(Text, NumbersAreReadUpToTheFirstOtherCharacter)
{
    EXPECT_EQ(ToInt(" \t-12x"), -12);
    EXPECT_EQ(ToInt("+7"), 7);
    EXPECT_EQ(ToInt("x7"), 0);
    EXPECT_EQ(ToInt("99999999999"), 2147483647);
    EXPECT_EQ(ToInt64("-99999999999999999999"), INT64_MIN);
    EXPECT_EQ(ToDouble(" 12.50 TWD"), 12.5);
    EXPECT_EQ(ToDouble("-.5"), -.5);
    EXPECT_EQ(ToDouble("1,5"), 1);
    // strtod would read the first three letters as NaN.
    EXPECT_EQ(ToDouble("nano 2"), 0);
}

// Plain numbers take a shorter way; one last bit of difference would move a price to another step.
TEST(Text, PlainNumbersAreReadAsExactlyAsAllOthers)
{
    // The last number is 2^53 + 1, the first whole number a double cannot hold.
    for (const char* text : {"", ".", "5.", ".5", "1.2.3", "1.5e3", "007", "999999999999999", "9007199254740993"}) {
        EXPECT_EQ(ToDouble(text), std::atof(text)) << text;
        EXPECT_EQ(ToInt64(text), std::atoll(text)) << text;
    }
    // Steps grow by about one percent, which covers up to 17 digits in few turns. The remainder
    // moves the point about: 1 becomes ".1" and 13 becomes "1.3".
    for (std::int64_t digits = 1; digits < 100'000'000'000'000'000; digits += digits / 100 + 1) {
        CString text = std::to_string(digits);
        text.insert(digits % text.size(), ".");
        ASSERT_EQ(ToDouble(text), std::atof(text.c_str())) << text;
        ASSERT_EQ(ToInt64(text), std::atoll(text.c_str())) << text;
    }
}

TEST(Text, DigitsAreGroupedFromThePointToTheSign)
{
    // Groups are counted leftwards from the point: decimals stay together, and "-999" gets no
    // comma behind its sign.
    constexpr std::pair<const char*, const char*> kNumbers[] = {
        {"", ""}, {"-999", "-999"}, {"1000", "1,000"}, {"-1234567.8901", "-1,234,567.8901"}};
    for (const auto& [plain, grouped] : kNumbers)
        EXPECT_EQ(GroupDigits(plain), grouped);
}

TEST(Text, TrimTakesBlanksFromBothEnds)
{
    EXPECT_EQ(Trim(" \t a b\r\n"), "a b");
    EXPECT_EQ(Trim(" \n "), "");
}
} // namespace
