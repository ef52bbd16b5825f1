/*
 * Tests that the packaged layouts load and survive being stored, that a preview draws the lines
 * around its places, and that a damaged layout is refused without touching the area it was to
 * replace.
 */
#include "model/Layout.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "kyRcFile/RcFile.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"

namespace
{
TEST(Layout, AllThatComeWithTheProgramAreUsable)
{
    const CTestFolder folder;
    ASSERT_TRUE(kyRCFileInit("TW"));
    const std::pair<const char*, int> layouts[] = {
        {"1", 1},   {"16", 16}, {"2", 2},   {"25", 25}, {"2_1", 2}, {"3", 3},   {"3_1", 3},
        {"3_2", 3}, {"3_3", 3}, {"3_4", 3}, {"3_5", 3}, {"4", 4},   {"4_1", 4}, {"5", 5},
        {"5_1", 5}, {"5_2", 5}, {"6", 6},   {"6_1", 6}, {"9", 9},
    };
    for (const auto& [name, count] : layouts) {
        CPageArea area;
        ASSERT_TRUE(LoadLayoutFromPackage(CString(name) + ".kys", area)) << name;
        EXPECT_EQ(area.GetCount(), count) << name;

        CPageArea again;
        // The path has Chinese characters, so names beyond ASCII are tested along with the
        // content.
        ASSERT_TRUE(SaveLayoutFile("Page\\自选.kys", area));
        ASSERT_TRUE(LoadLayoutFile("Page\\自选.kys", again));
        EXPECT_EQ(again, area);
    }
}

TEST(Layout, APreviewShowsEachPlace)
{
    const CPageArea area({1000, 1000}, {{1, 1, 499, 999}, {501, 1, 999, 999}});
    CMemDC dc(CSize{120, 60});
    area.Draw(dc, {10, 5, 110, 55});
    const COLORREF line = GetSysColor(COLOR_BTNSHADOW);
    // The page's 1000 units fall on 100 pixels from 10 on, so the gap at 500 lies at 10 + 50 = 60.
    // The right edge is exclusive, hence 109.
    for (const int x : {10, 60, 109})
        EXPECT_EQ(dc.GetPixel({x, 30}), line) << x;
    for (const int x : {35, 85})
        EXPECT_EQ(dc.GetPixel({x, 30}), RGB(255, 255, 255)) << x;
}

TEST(Layout, WhatIsDamagedIsRefusedAndTheFormerOneStays)
{
    CPageArea area;
    area.SetSingle(1000, 1000);
    EXPECT_EQ(area.GetRect(0), (CRect{1, 1, 999, 999}));
    const CString pattern = "<Layout Version='%d'><Param Size='%s' PaneNo='%d'/><Pane Index='0' Rect='%s'/></Layout>";
    const struct {
        int version;
        const char* size;
        int count;
        const char* rect;
    } damages[] = {
        {101, "9,9", 1, "1,1,8,8"},
        {100, "0,9", 1, "1,1,8,8"},
        {100, "9,9", 0, "1,1,8,8"},
        {100, "9,9", 2, "1,1,8,8"},
        {100, "9,9", 33, "1,1,8,8"},
        {100, "9,9", 1, "1,1,1,8"},
        {100, "9,9", 1, "1,1,10,8"},
        {100, "9,9", 1, "-2147483648,1,2147483647,8"},
        {100, "9,9", 1, "a"},
    };
    // Each row departs from version 100, "9,9", 1 and "1,1,8,8" in one value. The widest rect
    // would measure 4294967295, more than an int holds.
    for (const auto& [version, size, count, rect] : damages) {
        const CXmlNode root = ParseXml(Format(pattern, version, size, count, rect));
        EXPECT_FALSE(area.Load({root, CAttrSet::Use::Read})) << size << ' ' << count << ' ' << rect;
    }
    EXPECT_EQ(area.GetRect(0), (CRect{1, 1, 999, 999}));
}
} // namespace
