/*
 * Checks the XML reader on a good answer and on a broken one, following paths from the document
 * down to single attributes.
 */
#include "XmlKit3/XmlKit3.h"

namespace
{
TEST(XmlKit3, ReadsAnAnswerOfAWebServer)
{
    CPugiXmlDocument document;
    ASSERT_TRUE(document.LoadXml("<?xml version='1.0' encoding='big5'?><Result ExpireTime='2024/05/31 13:30:00'>"
                                 "<Row ID='2330' Market='TW'/><Row ID='2317' Market='TW'/></Result>"));
    // The path starts at the document, so it names the root itself, while Row below is sought from
    // the root.
    const CPugiXmlNode result = document.SelectSingleNode("Result");
    EXPECT_EQ(result.Attribute("ExpireTime").Value(), "2024/05/31 13:30:00");
    const CPugiXmlNodeList rows = result.SelectNodes("Row");
    ASSERT_EQ(rows.GetCount(), 2);
    EXPECT_EQ(rows.GetAt(1).Attribute("ID").Value(), "2317");
    EXPECT_EQ(document.SelectSingleNode("//Row[@ID='2317']").Name(), "Row");
}

TEST(XmlKit3, WhatIsMissingIsEmptyAllTheWay)
{
    CPugiXmlDocument document;
    // Row is never closed, so nothing is loaded. The chain below still works, because each step on
    // an empty object gives another.
    EXPECT_FALSE(document.LoadXml("<Result><Row></Result>"));
    const CPugiXmlNode node = document.SelectSingleNode("Result").SelectNodes("Row").GetAt(3);
    EXPECT_TRUE(node.Empty());
    EXPECT_TRUE(node.Attribute("ID").Empty());
    EXPECT_EQ(node.Attribute("ID").Value() + node.Value(), "");
}
} // namespace
