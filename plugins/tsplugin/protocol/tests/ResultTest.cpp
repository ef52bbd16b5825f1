/*
 * Checks the texts that the protocol code builds, mostly letter by letter: results with their
 * errors, follow-up requests and order blocks, escaped fields, and the form with its log text.
 * Records and the sorting of rows are tested here as well. Where escaping matters, the text is
 * also parsed again, so that writer and parser have to agree.
 */
#include "core/CodePage.h"
#include "protocol/FormWriter.h"
#include "protocol/RowReader.h"

namespace
{
TEST(Result, AnEmptyAnswerAndAFailureHaveTheirWholeForm)
{
    EXPECT_EQ(DUDResult(nullptr).Finish(),
              "<?xml version='1.0' encoding='big5' ?>\r\n<Result Code='0'>\r\n\t<Data>\r\n"
              "\t\t<ServerTime></ServerTime>\r\n\t</Data>\r\n</Result>");

    // The list takes the description as it is, while the XML gets it escaped. Finish gives big5
    // bytes, so they are converted before the comparison.
    DUDItemList items;
    DUDResult failed(&items);
    failed.Fail(DUDResult::Refused, DUDResult::Side::Client, "8200", "讀取 <失敗>");
    const CString text = FromCodePage(failed.Finish(), "big5");
    EXPECT_NE(text.find("<Result Code='8200'>\r\n\t<Error>\r\n\t\t<ErrCode>8200</ErrCode>\r\n"
                        "\t\t<Desc>讀取 &lt;失敗&gt;</Desc>\r\n\t\t<ClientError>1</ClientError>\r\n\t</Error>"),
              CString::npos)
        << text;
    EXPECT_EQ(items.code, 8200);
    EXPECT_EQ(items.description, "讀取 <失敗>");
    EXPECT_TRUE(items.clientError);
}

TEST(Result, AFollowUpIsTheNextRequestAndNothingElse)
{
    DUDResult result(nullptr);
    result.SetRequest(5, 20, {"0", "x"});
    EXPECT_EQ(result.GetOutcome(), DUDObject::AskAgain);
    EXPECT_EQ(result.Finish(),
              "<Request Cmd='5' SubCmd= '20'>\r\n\t<ParametersArray Count='1'>\r\n\t\t<Parameters Count='2'>\r\n"
              "\t\t\t<P0>0</P0>\r\n\t\t\t<P1>x</P1>\r\n\t\t</Parameters>\r\n\t</ParametersArray>\r\n</Request>\r\n");
}

TEST(Result, OrderBlocksWithoutRowsLeaveOnlyTheirFrame)
{
    // Finish can be called again after more rows: the first text has no OrderBlock element,
    // because the block has no row yet, and the second one has it.
    DUDResult result(nullptr);
    result.AddOrderBlock("1", "S");
    EXPECT_NE(result.Finish().find("<OrderBlocks>\r\n</OrderBlocks>"), CString::npos);
    result.AddBlockRow({"0", "a'b"});
    EXPECT_NE(result.Finish().find("<OrderBlock id='1' mk='S'>\r\n<Record  F0='0'  F1='a&apos;b'  />\r\n</OrderBlock>"),
              CString::npos);
}

// One quote that is left as it is would make the whole result unreadable, or give a record another column.
TEST(Result, FieldsComeBackAsTheyWentIn)
{
    // The z needs no entity and stays with the first writing; each other letter forces the second.
    // Lengths up to 79 move the letter across the border of the 64 bytes that are counted at a
    // time.
    for (const char letter : std::string_view("z&<>\"'")) {
        for (std::size_t length = 1; length < 80; ++length) {
            CString value = Format("%080d", length * 987654321).substr(80 - length);
            value[length * 2 / 3] = letter;
            std::vector<std::string_view> fields(124);
            // An empty text still points somewhere and is written as F0=''. The views that nobody
            // fills point nowhere and drop out.
            fields[0] = "";
            fields[length] = fields[123] = value;
            CString xml = "<R ";
            AppendFields(xml, fields);
            const CString escaped = XmlEscape(value);
            ASSERT_EQ(xml, Format("<R F0='' F%d='%s' F123='%s' ", length, escaped, escaped));
            ASSERT_EQ(ParseXml(xml + "/>").GetAttribute("F123"), value);
        }
    }
}

TEST(Record, KeepsEveryMemberWhenItOutgrowsItsBlock)
{
    CMatchRecord record;
    // Member 5 gets 25 times the letter F, so each text is longer than the one before. The last
    // round sets a member beyond the count, which must still read as empty.
    const auto text = [](int member) { return CString(member * member, static_cast<char>('A' + member)); };
    for (int member = 0; member <= record.GetCount() + 1; ++member) {
        record.Set(member, "before");
        record.Set(member, text(member));
    }
    record.Set(7, {});
    for (int member = 1; member <= record.GetCount(); ++member)
        EXPECT_EQ(record.Get(member), member == 7 ? "" : text(member));
    EXPECT_EQ(record.Get(record.GetCount() + 1), "");
}

// A page with scripts holds the end mark itself.
TEST(Result, CharacterDataSurvivesItsOwnEndMark)
{
    // The text a]]>b is cut between ]] and >, so neither piece holds the mark. Two brackets at the
    // end are a case of their own, since they touch the closing mark.
    for (const CString page : {"a]]>b", "]]>", "]]]>]]>", "", "]]"}) {
        const CXmlNode root = ParseXml("<D>" + ToCharacterData(page) + "</D>");
        ASSERT_TRUE(root) << page;
        EXPECT_EQ(root.GetText(), page);
    }
}

TEST(Form, FieldsAreEncodedInTheServersCodePageAndSecretsStayOutOfTheLog)
{
    DUDFormWriter form("big5");
    form.AddField("p0", "a b&台");
    form.AddField("u4", "hidden", DUDFormWriter::Show::Star);
    form.AddJoinedRow("p1", {"1|7", "2"});
    // The second byte of 台 in big5 is the letter x, which needs no percent code. A bar inside a
    // joined value becomes a blank, because bars part the values.
    EXPECT_EQ(form.GetBody(), "p0=a+b%26%A5x&u4=hidden&p1=1+7%7C2");
    EXPECT_EQ(form.GetLogText(), "p0=a b&台&u4=*&p1=1 7|2");
    EXPECT_EQ(MaskSignatures("<Data><Row p1='2'/><CA0>x</CA0><CA1></CA1><CA7>secret</CA7></Data>"),
              "<Data><Row p1='2'/><CA0>*</CA0><CA1></CA1><CA7>*</CA7></Data>");
}

TEST(Rows, AreSortedBothWaysHoweverTheyCome)
{
    for (const auto order : {RowOrder::Ascending, RowOrder::Descending}) {
        for (const int alike : {1, 3}) {
            // The keys come in ascending order, so one direction finds its work done and the other
            // has to turn everything round.
            std::vector<RowKey> rows;
            for (int i = 0; i < 20'000; ++i)
                rows.push_back({{i / alike}, rows.size()});
            SortRows(rows, order);
            EXPECT_TRUE(std::ranges::is_sorted(rows, [&](const auto& a, const auto& b) {
                return order == RowOrder::Ascending ? a.first < b.first : b.first < a.first;
            }));
        }
    }
}

// Customers see equal rows in this order in every program of the brokerage.
TEST(Rows, EqualOnesStandInTheKnownOrder)
{
    std::vector<RowKey> rows;
    while (rows.size() < 5)
        rows.push_back({{7}, rows.size()});
    SortRows(rows, RowOrder::Descending);
    CString names;
    for (const auto& [key, number] : rows)
        names += "ABCDE"[number];
    // This is neither the order of arrival nor its reverse. A stable sort would give ABCDE, so it
    // cannot replace SortRows.
    EXPECT_EQ(names, "EDABC");
}
} // namespace
