/*
 * Pins down the text form of a list ID: writing, reading back, refusing malformed text, and
 * comparing. A list's name and members travel inside the ID object, so the cases also check when
 * they are dropped.
 */
#include "kySymbol/ListID.h"
#include "kySymbol/StockService.h"

namespace
{
TEST(ListID, EveryFormComesBackAsItWas)
{
    CListID list(kListUser, "ZELKSYSLIST1");
    list.SetNameAndList("O'Neil & <自选>", ":heading,2330.TW,2317.TW");
    EXPECT_EQ(list.ToStringForList(), "1,ZELKSYSLIST1;O'Neil & <自选>,:heading,2330.TW,2317.TW");

    CListID other;
    ASSERT_TRUE(other.FromStringForList(list.ToStringForList()));
    EXPECT_EQ(other, list);
    EXPECT_EQ(other.GetName(), list.GetName());
    EXPECT_EQ(other.GetSymbolList(), list.GetSymbolList());

    // Without a semicolon, everything after the first comma is the key, commas included. The name
    // and members read before must go.
    ASSERT_TRUE(other.FromStringForList("2,G00010,G10010050"));
    EXPECT_EQ(other.GetID(), "G00010,G10010050");
    EXPECT_EQ(other.GetName() + other.GetSymbolList(), "");
}

TEST(ListID, ATextThatIsNoneChangesNothing)
{
    CListID list(kListUser, "A");
    for (const char* text : {"", "1", "A,B", "12,B", ",1"})
        EXPECT_FALSE(list.FromStringForList(text)) << text;
    EXPECT_EQ(list, CListID(kListUser, "A"));
}

TEST(ListID, NameAndMembersBelongToOneList)
{
    CListID list(kListUser, "A");
    list.SetNameAndList("Name", "2330.TW");
    // The kind may stand in front of the ID, so this still means list A and its name stays.
    list.SetData(kListUser, "1, A");
    EXPECT_EQ(list.GetName(), "Name");
    list.SetData(kListUser, "B");
    EXPECT_EQ(list.GetName(), "");
    EXPECT_EQ(CListID(kListSymbols, "1,2").GetSymbolList(), "1,2");
}

TEST(ListID, GroupsAreEqualWhateverTheSubGroup)
{
    const CListID group(kListGroup, "G1,S1");
    EXPECT_TRUE(group.IsEqualGroup(CListID(kListGroup, "G1,S2")));
    // G1 is a prefix of G10, so whole codes must be compared.
    EXPECT_FALSE(group.IsEqualGroup(CListID(kListGroup, "G10,S1")));
    EXPECT_FALSE(group.IsEqualGroup(CListID(kListExtraGroup, "G1,S1")));
}
} // namespace
