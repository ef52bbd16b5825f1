/*
 * Tests what becomes of the settings of two pane kinds on their way through a page's text. LoadTab
 * builds the XML of a single tab, and SaveAndLoad writes that tab and reads it into a fresh one,
 * so the compared values have gone both ways.
 */
#include "model/MarketModeData.h"
#include "model/PaneDescriptor.h"

namespace
{
// Through the text of a page, as a tab of this kind with these attributes.
bool LoadTab(CPaneDescriptor& tab, int kind, const CString& attributes)
{
    const CString stored = Format(
        "<Modes><Param Rect='1,1,9,9' Mode='%d' SyncID='0'/><Mode Index='%d' %s/></Modes>", kind, kind, attributes);
    return tab.LoadModes({ParseXml(stored), CAttrSet::Use::Read}, kPageVersion);
}

template <class Settings>
Settings SaveAndLoad(const CPaneDescriptor& tab)
{
    const CXmlNode element = MakeXml("Modes");
    CPaneDescriptor loaded;
    EXPECT_TRUE(tab.SaveModes({element, CAttrSet::Use::Write}, kPageVersion));
    EXPECT_TRUE(loaded.LoadModes({element, CAttrSet::Use::Read}, kPageVersion));
    // Returned as a copy, since the loaded tab ends with this function.
    return dynamic_cast<Settings&>(*loaded.GetCurrentModeData());
}

TEST(MarketModeData, AnIndicatorIsKeptAndOneThatDoesNotExistBecomesTheFirst)
{
    CPaneDescriptor tab;
    ASSERT_TRUE(LoadTab(tab, pane::Adv, "ShowTitle='0' AdvID='12' Type='1' Overlap='1' LineWidth='3' FontSize='20'"));
    const auto kept = SaveAndLoad<CAdvModeData>(tab);
    EXPECT_EQ(std::tuple(kept.showTitle, kept.advID, kept.type, kept.overlap, kept.lineWidth, kept.fontSize),
              std::tuple(false, 12, 1, true, 3, 20));

    ASSERT_TRUE(LoadTab(tab, pane::Adv, "ShowTitle='1' AdvID='13' Type='1'"));
    const auto mended = SaveAndLoad<CAdvModeData>(tab);
    // Indicator and type are mended together: the stored type 1 does not stay, and indicator 1
    // comes with type 2.
    EXPECT_EQ(std::pair(mended.advID, mended.type), std::pair(1, 2));
}

TEST(MarketModeData, LightsNeedBothOfTheirLists)
{
    CPaneDescriptor tab;
    // Without Select the element is incomplete, and the whole tab is refused.
    EXPECT_FALSE(LoadTab(tab, pane::Bar, "ShowTitle='1' BarID='3,5'"));
    ASSERT_TRUE(LoadTab(tab, pane::Bar, "ShowTitle='1' BarID='3,5' Select='5'"));
    const auto kept = SaveAndLoad<CBarModeData>(tab);
    EXPECT_EQ(kept.barIDs, (std::vector{3U, 5U}));
    EXPECT_EQ(kept.selectIDs, std::vector{5U});
}
} // namespace
