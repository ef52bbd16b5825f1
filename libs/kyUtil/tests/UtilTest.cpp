/*
 * Tests the small helpers: attributes stored as text, chart frequencies, exchange rights, server
 * time and version numbers. The attribute tests go through XML text and back, because that is the
 * form in which settings are kept. Two of the others change settings shared by the whole process,
 * a reader and the time zone, and set them again at their end.
 */
#include "kyUtil/AttrSet.h"
#include "kyUtil/ExchAuth.h"
#include "kyUtil/Frequency.h"
#include "kyUtil/ServerTime.h"

#include <limits>

namespace
{
// Stored settings are read by later versions and compared by check sums: what was written comes back unchanged.
template <class T>
void ExpectBack(const T& value)
{
    CAttrSet written(MakeXml("Page"), CAttrSet::Use::Write);
    written.SetAttr("Value", value);
    CAttrSet read(ParseXml(written.GetNode().ToText()), CAttrSet::Use::Read);
    // Starts from a default value. For an empty list the comparison alone would not notice a
    // failed read, so IsComplete is asked as well.
    T back{};
    read.GetAttr("Value", back);
    EXPECT_TRUE(read.IsComplete());
    EXPECT_EQ(back, value) << written.GetNode().ToText();
}

TEST(AttrSet, EveryKindOfValueComesBack)
{
    ExpectBack(CString("\"自選\" <1> & 'x'"));
    ExpectBack(std::numeric_limits<int>::min());
    // The sum is not exactly 0.3, so a number written with too few digits would come back
    // different.
    ExpectBack(0.1 + 0.2);
    ExpectBack(true);
    ExpectBack(CSize{1000, -1});
    ExpectBack(CRect{1, -1, 999, 1000});
    ExpectBack(std::vector<int>{});
    ExpectBack(std::vector<unsigned>{4294967295U, 0, 7});
    // No text at all and one empty text must stay different, and a comma within a text must not
    // split it.
    for (const std::vector<CString>& texts :
         std::vector<std::vector<CString>>{{}, {""}, {"a"}, {"", "a,b", "c\\", ""}}) {
        ExpectBack(texts);
    }
}

TEST(AttrSet, WhatIsMissingOrUnreadableIsToldOrReplaced)
{
    CAttrSet attributes(ParseXml("<Param Size='1000' Zoom='x' Colors='-1,3'/>"), CAttrSet::Use::Read);
    int zoom = 7;
    // Zoom has no number, so the fallback 2 replaces the 7 that was there, and the set still
    // counts as complete.
    attributes.GetOptionalAttr("Zoom", zoom, 2);
    EXPECT_EQ(zoom, 2);
    std::vector<unsigned> colors;
    attributes.GetAttr("Colors", colors);
    // -1 read as an unsigned number of 32 bits is 4294967295.
    EXPECT_EQ(colors, (std::vector{4294967295U, 3U}));
    EXPECT_TRUE(attributes.IsComplete());
    CSize size{5, 5};
    // One number is not enough for a size: the old value stays whole, and the set is no longer
    // complete.
    attributes.GetAttr("Size", size);
    EXPECT_EQ(size, (CSize{5, 5}));
    EXPECT_FALSE(attributes.IsComplete());
}

TEST(AttrSet, ChildrenAreMadeOnlyWhenWriting)
{
    const CXmlNode root = MakeXml("Page");
    const CAttrSet reader(root, CAttrSet::Use::Read);
    // Reading must not create the child it looks for; the count of two at the end would include
    // it.
    EXPECT_FALSE(reader.FindChild("Pages", "Index", 1));
    const CAttrSet writer(root, CAttrSet::Use::Write);
    writer.FindChild("Pages", "Index", 0).GetChild("Param").SetAttr("Name", CString("a"));
    writer.FindChild("Pages", "Index", 1).GetChild("Param").SetAttr("Name", CString("b"));
    // Finds the child that the line before has made, so "c" replaces "b" instead of adding a third
    // one.
    writer.FindChild("Pages", "Index", 1).GetChild("Param").SetAttr("Name", CString("c"));
    CString name;
    reader.FindChild("Pages", "Index", 1).GetChild("Param").GetAttr("Name", name);
    EXPECT_EQ(name, "c");
    EXPECT_EQ(root.GetChildren().size(), 2);
}

TEST(Frequency, MenusListsAndStoredNumbersAgree)
{
    EXPECT_EQ(CFrequencyUtility::SwitchKChartPopupID(kMinute180).value, 8594);
    EXPECT_EQ(CFrequencyUtility::SwitchKChartPopupID(kDay).value, 8595);
    EXPECT_TRUE(CFrequencyUtility::IsMin(kMinute180) && CFrequencyUtility::IsMin(kMinute20));
    EXPECT_FALSE(CFrequencyUtility::IsMin(kTick) || CFrequencyUtility::IsMin(kDay) || CFrequencyUtility::IsMin(23));
}

TEST(ExchAuth, RealTimeRightsMayBeThoseOfAnotherExchange)
{
    CDirectoryExchAuthUtil::SetReader([](int number, const CString& key) -> CString {
        if (number == 0) return "1,10,2,7,11";
        return key == "10" ? "31" : key == "7" ? "20" : "0";
    });
    // The reader answers "31" for 10, so 31 takes its place. 7 gets "20", which is a delay in
    // minutes, and is left out.
    EXPECT_EQ(CDirectoryExchAuthUtil::GetRealTimeExchanges(), (std::vector{1, 31, 2}));
    EXPECT_FALSE(CDirectoryExchAuthUtil::IsRT(7));
    EXPECT_EQ(CExchAuthUtil::GetDelayMinutes(7), 20);
    CDirectoryExchAuthUtil::SetReader(nullptr);
}

TEST(ServerTime, IsTaipeiTimeInEveryZone)
{
    const CTime time(1798248600); // 2026-12-26 01:30 in Greenwich
    // Whatever the local zone is, 09:30 in the text is eight hours ahead of Greenwich.
    for (const int zone : {8 * 60, 0, -5 * 60}) {
        SetTimeZone(zone);
        EXPECT_EQ(ReadServerTime("20261226093000"), time);
        EXPECT_EQ(ReadServerTime(" 20261226-093000"), time);
        EXPECT_EQ(FormatServerTime(time), "20261226093000");
    }
    SetTimeZone(8 * 60);
    // Empty, without a time, with a month 13, and with a letter as the last digit.
    for (const char* wrong : {"", "20261226", "20261326093000", "2026122609300x"})
        EXPECT_EQ(ReadServerTime(wrong), CTime()) << wrong;
}

TEST(Version, PartsAreComparedAsNumbers)
{
    // As texts "1.10" would come before "1.9"; as numbers 10 is above 9.
    EXPECT_TRUE(VerStrLarger("1.10", "1.9"));
    EXPECT_TRUE(VerStrLarger("1.9.1", "1.9"));
    // A missing part counts as 0, so these two are equal and neither is larger.
    EXPECT_FALSE(VerStrLarger("1.9", "1.9.0"));
    EXPECT_FALSE(VerStrLarger("0.00", ""));
    EXPECT_FALSE(VerStrLarger("1.9", "2"));
}
} // namespace
