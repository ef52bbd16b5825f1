/*
 * Runs commands of groups 2 and 4 through Ask with a canned answer and checks both directions of
 * the exchange. For a case it compares the endpoint, the values sent, the record written to the
 * result and the members of the record that the caller gets. Those members mix values of the
 * command's row with values of the answer, so a case has to be read as a whole. The tables at the
 * end leave the comparison to ExpectColumns.
 */
#include "Asked.h"

namespace
{
TEST(IntervalOrders, EachCommandSendsAndKeepsItsValues)
{
    // Some values change on their way out: the fifth value 1 of the first case is sent as B, the
    // third value 1 of the second as F, the 0 of the third as S behind an added leading 1, and the
    // 7 of the fourth as an empty value. An answer without Mode is written with 0.
    const struct {
        Question question;
        const char* row;
        const char* endpoint;
        const char* sent;
        const char* record;
        const char* members; // of the record that the caller gets, from 5 to 15
    } kCases[] = {
        {{.group = 2,
          .subCommand = 28,
          .rows = {{"20261228",
                    "20261231",
                    "2",
                    "0",
                    "1",
                    "2330",
                    "5",
                    "0",
                    "580",
                    "",
                    "",
                    "T",
                    "a",
                    "b",
                    "c",
                    "d",
                    "e",
                    "f",
                    "g"}}},
         "IOID='I1' Date='20261228' Mode='1' State='10'",
         "eIOrderSet.aspx",
         "20261228|20261231|2|0|B|2330|5|0|580|||T|a|b|c|d|e|f|g",
         "1|I1|20261228",
         "20261228|20261228|20261231|2|2330|1|0|||5000|I1"},
        {{.group = 2, .subCommand = 31, .rows = {{"", "20261228", "1", "I1"}}},
         "IOID='I1' Date='20261229'",
         "eIExecute.aspx",
         "|20261228|F|I1",
         "0|I1|20261229",
         "20261229||||||||||I1"},
        {{.group = 2, .subCommand = 35, .rows = {{"20261228", "0", "I1"}}},
         "ErrMsg='查無' IOID='I1' Date='20261228'",
         "eIOrderMultiCancel.aspx",
         "1|20261228|S|I1",
         "8200||查無|0|I1|20261228",
         "20261228||||||||||I1"},
        {{.group = 2, .subCommand = 32, .rows = {{"", "7", "I1"}}},
         "IOID='I1' Date='20261228'",
         "eIOrderCancel.aspx",
         "||I1",
         "0|I1|20261228",
         nullptr},
        {{.group = 2, .subCommand = 27, .rows = {{"x"}}}, "ErrCode='E'", "eIavg.aspx", "x", "8200|E|", nullptr},
    };
    for (const auto& [question, row, endpoint, sent, record, members] : kCases) {
        const Asked asked = Ask(question, CString("<Data><Row ") + row + "/></Data>");
        EXPECT_EQ(asked.endpoint, endpoint);
        EXPECT_EQ(asked.GetValues(), sent) << endpoint;
        EXPECT_EQ(asked.GetRecords(), std::vector<CString>{record}) << endpoint;
        // A wrong count must end the test here, because the comparison below indexes the list.
        ASSERT_EQ(asked.items.records.size(), members ? 1u : 0u) << endpoint;
        if (!members) continue;
        EXPECT_EQ(Members(*asked.items.records[0], 5, 15), members) << endpoint;
    }
}

TEST(IntervalOrders, ANewOneKeepsItsConditions)
{
    const Asked asked =
        Ask({.group = 2, .subCommand = 28, .rows = {Split("from,to,5,3,2,6488,700,x,x,x,x,T,a,b,c,d,e,f,g", ",")}},
            "<Data><Row IOID='I1' Date='day' Mode='1'/></Data>");
    // The quantity 700 is kept as it is, while the 5 of the first case above is kept as 5000. The
    // four x values turn up in neither of the ranges compared.
    const CTradeRecord& order = *asked.items.records.at(0);
    EXPECT_EQ(Members(order, 1, 15), "9A01-0012345||||day|from|to|5|6488|2|3|||700|I1");
    EXPECT_EQ(Members(order, 33, 49), "T|||||1||||a|b|c|d|e|f|g|");
}

TEST(IntervalOrders, EveryAnswerPutsEachValueIntoItsColumn)
{
    constexpr const char* kOne = "Mode IOID Date";
    // An entry that starts with > is a column without an attribute of its own, here the code 8200
    // in front of ErrCode.
    constexpr const char* kOfSeveral = ">8200 ErrCode ErrMsg Mode IOID Date";
    const TableCase kTables[] = {
        {2, 27, "eIavg.aspx", ">8200 ErrCode ErrMsg"},
        {2, 31, "eIExecute.aspx", kOne},
        {2, 35, "eIOrderMultiCancel.aspx", kOfSeveral},
        {2, 56, "eSAOrderMultiCancel.aspx", ">8200 ErrCode ErrMsg Mode SAOID Date"},
        {4, 32, "efIOrderSet.aspx", kOne},
        {4, 38, "eIExecute.aspx", kOne},
        {4, 40, "eIOrderMultiCancel.aspx", kOfSeveral},
    };
    for (const TableCase& table : kTables)
        ExpectColumns(table);
}
} // namespace
