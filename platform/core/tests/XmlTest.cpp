/*
 * Checks that XML text survives writing and reading, and that damaged input yields empty nodes
 * instead of failures. Most cases build or parse a small document, take values out by path or
 * attribute name and compare them with literals. The last case goes through real files in a test
 * folder, where saving over unusable content has to leave the old bytes beside the new file.
 */
#include "core/Xml.h"
#include "core/CodePage.h"
#include "core/File.h"
#include "core/Log.h"
#include "core/testing/TestFolder.h"

namespace
{
// Quotes, ampersand and angle brackets need escaping. The line feed and tab are harder: a parser
// turns them into spaces in an attribute unless they are written as character references.
const CString kAwkward = "O'Neil & \"Sons\" <晨曜電>\n\t end";

TEST(Xml, EveryTextSurvivesEveryEncoding)
{
    for (const char* encoding : {"utf-8", "big5", "gb2312"}) {
        CXmlNode root = MakeXml("Lists");
        CXmlNode list = root.AppendChild("List");
        list.SetAttribute("Name", kAwkward);
        // Big5 has no 电 and GB2312 has no 聯, so neither can hold this text directly, yet it must
        // come back whole.
        list.AppendChild("Note").SetText(kAwkward + " 电聯");
        // Parsers often drop text of nothing but spaces as layout; here it counts as content.
        list.AppendChild("Blank").SetText("  ");

        const CString bytes = WriteXml(root, encoding);
        EXPECT_TRUE(bytes.starts_with(Format("<?xml version=\"1.0\" encoding=\"%s\"?>\n", encoding)));
        const CXmlNode read = ReadXml(bytes);
        EXPECT_EQ(read.SelectSingleNode("List").GetAttribute("Name"), kAwkward) << encoding;
        EXPECT_EQ(read.SelectSingleNode("List/Note").GetText(), kAwkward + " 电聯") << encoding;
        EXPECT_EQ(read.SelectSingleNode("List/Blank").GetText(), "  ") << encoding;
    }
}

TEST(Xml, ADecodedTextMayStillDeclareItsOldEncoding)
{
    // ParseXml gets characters that are already decoded, so it must not apply the declared
    // encoding again. For ReadXml the same declaration is true of the bytes.
    const CString text = "<?xml version='1.0' encoding='big5' ?><a b='許'/>";
    EXPECT_EQ(ParseXml(text).GetAttribute("b"), "許");
    EXPECT_EQ(ReadXml(ToCodePage(text, "big5")).GetAttribute("b"), "許");
}

TEST(Xml, DamagedDocumentsAreEmptyAndHarmless)
{
    for (const char* text : {"", "text", "<a><b></a>", "<a b='1'", "<a/><b/>", "<a>", "<?xml version='1.0'?>"}) {
        const CXmlNode root = ParseXml(text);
        EXPECT_FALSE(root) << text;
        // Callers chain calls without a test in between, so an empty node has to answer with
        // further empty nodes and texts.
        EXPECT_EQ(root.SelectSingleNode("a/b").GetText(), "");
        EXPECT_TRUE(root.GetChildren().empty());
    }
}

TEST(Xml, PathsSelectInDocumentOrder)
{
    const CXmlNode root = ParseXml("<U><I T='1' N=\"it's\"/><G><I T='2'>a<b>b</b>c</I></G><I T='1'/></U>");
    EXPECT_EQ(root.SelectNodes("//I").size(), 3u);
    // The text of an element includes that of its descendants: "a", "b" and "c".
    EXPECT_EQ(root.SelectSingleNode("//I[@T='2']").GetText(), "abc");
    EXPECT_EQ(root.SelectSingleNode("//I[@T='2']").GetParent().GetName(), "G");
    EXPECT_EQ(root.SelectNodes("I[@N=" + QuoteForPath("it's") + "]").size(), 1u);
    // Pasted in unquoted, this value would make the condition true for each I. Quoted, it is only
    // a name that no element has.
    EXPECT_TRUE(root.SelectNodes("I[@N=" + QuoteForPath("' or '1'='1") + "]").empty());
    EXPECT_TRUE(root.SelectNodes("I[[").empty());
    EXPECT_FALSE(root.SelectSingleNode("I").FindAttribute("Missing").has_value());
}

// A server may leave an attribute out of one row, or write them in another order: no value may slip into its neighbour.
TEST(Xml, RowsAreReadByTheirOwnNamesWhateverTheRowBeforeHad)
{
    const std::pair<const char*, const char*> kRows[] = {
        {"", "|||"},
        {"Qty='1' Price='2'", "2|1|2|"},
        {"Qty='3' Price='4'", "4|3|4|"},
        {"Price='5' Qty='6'", "5|6|5|"},
        {"Price='7' Qty2='8'", "7||7|8"},
        {"Price='9' Qty='10'", "9|10|9|"},
        {"Price='11'", "11||11|"},
        {"Price='12' Qty='13' Qty2='14'", "12|13|12|14"},
        {"", "|||"},
    };
    // One reader serves all rows, so whatever it remembers of one row meets the next. Price is
    // asked for twice, and both places must be filled.
    CXmlAttributeReader reader({"Price", "Qty", "Price"});
    for (const auto& [attributes, expected] : kRows) {
        const CXmlNode row = ParseXml(Format("<Row %s/>", attributes));
        // Not initialised: Read has to set all three, even for a row without attributes.
        const char* values[3];
        reader.Read(row, values);
        EXPECT_EQ(Format("%s|%s|%s|%s", values[0], values[1], values[2], reader.Find("Qty2")), expected) << attributes;
    }
}

TEST(Xml, ANodeOutlivesTheVariableOfItsDocument)
{
    // The root is a temporary that ends with this statement, so the node itself must keep the
    // document alive.
    CXmlNode node = ParseXml("<a><b c='1'/></a>").SelectSingleNode("b");
    EXPECT_EQ(node.GetInt("c"), 1);
    EXPECT_EQ(node.ToText(), "<b c=\"1\"/>");
    CXmlNode other = MakeXml("x");
    other.AppendCopy(node);
    EXPECT_EQ(other.ToText(), "<x><b c=\"1\"/></x>");
}

TEST(Xml, NothingOfADamagedOrNewerFileIsLost)
{
    const CTestFolder folder;
    SetLogSink([](const CString&) {});
    // The first content breaks off within a tag; the second is well formed, but its version 9 is
    // above the 8 that is asked for.
    for (const char* old : {"<Lists><List", "<Lists Version='9'><New/></Lists>"}) {
        ReplaceFile("Data\\Lists.xml", old);
        const CXmlNode read = LoadXmlFile("Data\\Lists.xml", 8);
        EXPECT_TRUE(SaveXmlFile("Data\\Lists.xml", read ? read : MakeXml("Lists"), 8));
        EXPECT_EQ(LoadXmlFile("Data\\Lists.xml", 8).GetInt("Version"), 8);

        const auto aside = ListFiles("Data\\Lists.xml.kept*");
        ASSERT_EQ(aside.size(), 1u);
        CString kept;
        ReadFile("Data\\" + aside[0].name, kept);
        EXPECT_EQ(kept, old);
        // Otherwise the next round would find two files set aside and fail its count.
        DeleteFile("Data\\" + aside[0].name);
    }
    SetLogSink(nullptr);
}
} // namespace
