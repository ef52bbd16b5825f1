/*
 * Checks futures commands that place, change and cancel orders, in both directions. The rows of a
 * Question must go out with the caller's numbers turned into the server's letters, and the answer
 * must come back as result text and, for most commands, as a record. Such a record starts from
 * what was sent and is completed from the answer, so the values of the two sides are chosen to
 * differ where it matters which one wins.
 */
#include "Asked.h"

#include "LmProxy2/border/FuturesRecords.h"

namespace
{
// An answer that carries the whole order.
constexpr const char* kWholeOrder =
    "OrderNo='F0001' TDate='20261228' OID='O-1' Mode='1' IsPreOrder='y' UpdateTime='20261228 093016' "
    "CommID='TXFA7' CommName='台指01' CommID2='TXFB7' CommName2='台指02' PriceType='2' Price='28000' "
    "CreateTime='20261228 093015' Cond='ROD' Offset='1' Qoriginal='5' Qcurrent='4' Qmatched='1' Code='0' "
    "CodeMsg='委託成功' CanCancel='Y' CanModify='y' Source='5' AvgPrice='27990' State='40' StateMsg='部分成交' "
    "CID='C9' PreOrderMsg='預約' OrgPrice='27900'";

// The attributes go in as they stand, so quotes and blanks are up to the caller.
CString InData(const CString& row) { return "<Data><Row " + row + "/></Data>"; }

TEST(FuturesOrders, AnOrderOfTwoLegsGoesOutAndItsAnswerCompletesTheRecord)
{
    // Sides 1 and 2 go out as B and S, and the empty condition as R.
    const Asked asked = Ask({.group = 4,
                             .subCommand = 1,
                             .rows = {{"0", "1", "TXFA7", "1", "0", "27000", "5", "0", "", "TXFB7", "2", "x", "C1"}}},
                            InData(kWholeOrder));
    EXPECT_EQ(asked.endpoint, "efOrder.aspx");
    EXPECT_EQ(asked.GetValues(), "0|1|TXFA7|B|0|27000|5|0|R|TXFB7|S|x|C1");
    EXPECT_EQ(asked.GetRecords(), std::vector<CString>{"1|F0001|20261228|O-1|1|1|0|委託成功|預約|093015"});
    const CTradeRecord& order = *asked.items.records.at(0);
    // The answer wins over what was sent: the price is 28000, not 27000, and the offset 1, not 0.
    // The condition in field 14 stays empty as sent, although the answer says ROD.
    EXPECT_EQ(Members(order, 1, 25),
              "9A01-0012345||||20261228|1|TXFA7|台指01|1|2|28000|5|1||TXFB7|台指02|2|1|F0001|1|1|3|20261228|093015|0");
    // Qcurrent is 4 and 1 is matched, so field 32 shows 3 still open.
    EXPECT_EQ(Members(order, 26, 48), "40|部分成交|O-1|5|C9|4|3|27990|20261228|093016|1||0|委託成功|||||預約||||");
}

TEST(FuturesOrders, AShortAnswerNamesTheOrderAndLeavesTheRestAsItWasSent)
{
    const Asked asked = Ask({.group = 4, .subCommand = 1, .rows = {{"", "1", "TXFA7", "7", "0", "1", "5", "0", "3"}}},
                            InData("OrderNo='F2' OID='O' TDate='20261228' CreateTime='2026-12-28 09:30:15' "
                                   "Qmatched='9' Code='E1' CodeMsg='x'"));
    // Side 7 and condition 3 have no letter. Their fields are still sent, but empty; at() would
    // throw if they were missing.
    EXPECT_EQ(asked.form.at("p3") + asked.form.at("p8"), "");
    // The moment has dashes and colons and cannot be read, so the last column is 0.
    EXPECT_EQ(asked.GetRecords(), std::vector<CString>{"0|F2|20261228|O|0|0|E1|x||0"});
    // Only the order number is taken over. Qmatched='9' must not reach field 20.
    EXPECT_EQ(Members(*asked.items.records.at(0), 18, 24), "0|F2|||||");
}

TEST(FuturesOrders, AChangeTakesItsContractsFromTheSecondRow)
{
    const DUDParamRow row = {
        "2", "20261228", "O-1", "F1", "5", "1", "3", "1", "0", "", "", "2", "27000", "1", "1", "2"};
    // The contracts are not part of the row that is sent; the context hands them over for the
    // record only.
    const Asked asked =
        Ask({.group = 4, .subCommand = 49, .rows = {row}, .context = {{"TXFA7", "TXFB7"}}}, InData("Mode='0'"));
    EXPECT_EQ(asked.endpoint, "efModifyOrder.aspx");
    EXPECT_EQ(asked.GetValues(), "2|20261228|O-1|F1|5|1|3|1|0|||2|27000|F|B|S");
    // The condition went out as F but stays 1 in the record, as the caller wrote it.
    EXPECT_EQ(Members(*asked.items.records.at(0), 5, 20), "20261228|1|TXFA7|||2|27000|5||1|TXFB7|||0|F1|1");
    EXPECT_EQ(asked.items.records[0]->Get(DUDFutOrderItem::Current), "3");

    const Asked whole = Ask({.group = 4, .subCommand = 2, .rows = {row}}, InData(kWholeOrder));
    // The first column is 0 although IsPreOrder is y, which made it 1 for a new order.
    EXPECT_EQ(whole.GetRecords(), std::vector<CString>{"0|F0001|20261228|O-1|1|1|0|委託成功|預約|093015"});
    // A change without context takes its contracts from the answer. The sides stay empty, and the
    // condition is the server's own word, ROD.
    EXPECT_EQ(Members(*whole.items.records.at(0), 7, 16), "TXFA7|台指01||2|28000|5||ROD|TXFB7|台指02");
    // State, source and CID are left empty for a change, and field 45 holds OrgPrice, which a new
    // order leaves out.
    EXPECT_EQ(Members(*whole.items.records[0], 23, 45),
              "20261228|093015||||O-1|||4|||20261228|093016|1||0|委託成功|||||預約|27900");
}

// Of several orders some may be refused; the others stand, and nothing of one row stays in the next.
TEST(FuturesOrders, EachRowOfSeveralHasItsOwnOutcome)
{
    const CString answer = "<Data><Row " + CString(kWholeOrder) + "/><Row ErrCode='E5' ErrMsg='保證金不足'/></Data>";
    const Asked orders = Ask({.group = 4,
                              .subCommand = 10,
                              .rows = {{"A1", "", "1", "TXFA7", "1", "0", "27000", "5", "0", "2", "", ""},
                                       {"A2", "", "2", "TXO", "2", "0", "50", "1", "0", "0", "TXO2", "1"}}},
                             answer);
    EXPECT_EQ(orders.GetValues(), "2|A1||1|TXFA7|B|0|27000|5|0|I|||A2||2|TXO|S|0|50|1|0|R|TXO2|B");
    // A row with an error starts with 8200, its code and its message. What the first row filled,
    // such as order number and time, must be empty or 0 in the second.
    EXPECT_EQ(orders.GetRecords(),
              (std::vector<CString>{"0|||1|F0001|20261228|O-1|1|1|0|委託成功|預約|093015",
                                    "8200|E5|保證金不足|-||||0|1||||0"}));
    EXPECT_EQ(Members(*orders.items.records.at(0), 1, 14), "A1||||20261228|1|TXFA7|台指01|1|2|28000|5|0|2");
    EXPECT_EQ(Members(*orders.items.records[0], 16, 44),
              "台指02||1|F0001|1|1|3|20261228|093015|0|40|部分成交|O-1|5|C9|4|3|27990|20261228|093016|1||0|委託成功||||"
              "|預約");
    // The refused order keeps what was sent, with the error in fields 2 and 3, so the caller can
    // tell which order failed.
    EXPECT_EQ(Members(*orders.items.records.at(1), 1, 17), "A2|E5|保證金不足|||2|TXO||2|0|50|1|0|0|TXO2||1");

    const Asked cancels = Ask({.group = 4,
                               .subCommand = 11,
                               .rows = {{"A1", "20261228", "O-1", "F1", "", "3", "1"}, {"A2", "", "O-2", "F2"}}},
                              answer);
    EXPECT_EQ(cancels.form.at("p1"), "A1|20261228|O-1|F1||3|1");
    EXPECT_EQ(cancels.GetRecords()[0], "0|||3|F0001|20261228|O-1|1|1|0|委託成功|預約|093015");
    // Field 19 keeps F1, the number that the caller sent, while the text above shows F0001 from
    // the answer.
    EXPECT_EQ(Members(*cancels.items.records.at(0), 5, 19), "20261228|1|TXFA7|台指01|||||||TXFB7|台指02||3|F1");
    EXPECT_EQ(Members(*cancels.items.records[0], 23, 45),
              "20261228|093015||||O-1|||4|||20261228|093016|1||0|委託成功|||||預約|");
    EXPECT_EQ(Members(*cancels.items.records.at(1), 1, 3), "A2|E5|保證金不足");
}

TEST(FuturesOrders, AKindThatTheServerNamesGoesBeforeAllOthers)
{
    // IsPreOrder=Y alone would make the first column 1, but Type is given and must pass through.
    // The multi commands put a result and two error columns before it.
    const TableCase kTables[] = {
        {4, 1, "efOrder.aspx", "Type OrderNo TDate OID Mode >0 Code CodeMsg PreOrderMsg >0 +IsPreOrder=Y"},
        {4, 10, "efMultiOrder.aspx", ">0 > > Type OrderNo TDate OID Mode >0 Code CodeMsg PreOrderMsg >0"},
        {4, 11, "efMultiCancelOrder.aspx", ">0 > > Type OrderNo TDate OID Mode >0 Code CodeMsg PreOrderMsg >0"},
    };
    for (const TableCase& table : kTables)
        ExpectColumns(table);
}

TEST(FuturesOrders, MomentsHaveNoMilliseconds)
{
    // A time of nine digits is not cut down to six: date and time of both moments stay empty,
    // which leaves just the two separators.
    for (const int subCommand : {1, 2, 10, 11}) {
        const Asked asked = Ask({.group = 4, .subCommand = subCommand},
                                InData("Mode='1' CreateTime='20261228 093015111' UpdateTime='20261228 093016222'"));
        const CTradeRecord& order = *asked.items.records.at(0);
        EXPECT_EQ(Members(order, 23, 24) + Members(order, 34, 35), "||") << subCommand;
    }
}

TEST(FuturesOrders, IntervalOrdersAreSetCarriedOutAndCancelled)
{
    const DUDParamRow row = Split(",,1,TXFA7,1,2,28000,5,0,,,0900,10,a,b,c,d,e,TXFB7,2", ",");
    const Asked set = Ask({.group = 4, .subCommand = 32, .rows = {row}}, InData("IOID='I1' Date='20261228'"));
    EXPECT_EQ(set.endpoint, "efIOrderSet.aspx");
    // Sides and the empty condition are translated as for a plain order, at the places they have
    // in this longer row.
    EXPECT_EQ(set.GetValues(), "||1|TXFA7|B|2|28000|5|0|R||0900|10|a|b|c|d|e|TXFB7|S");
    EXPECT_EQ(set.GetRecords(), std::vector<CString>{"0|I1|20261228"});
    // Date and IOID come from the answer, the contracts, sides and quantity from the row. The
    // sides stay numbers here.
    EXPECT_EQ(Members(*set.items.records.at(0), 1, 21), "9A01-0012345||||20261228|||1|TXFA7||1|||5|0||TXFB7||2||I1");
    EXPECT_EQ(Members(*set.items.records.at(0), 39, 50), "|||||0900|10|a|b|c|d|e");

    const Asked execute =
        Ask({.group = 4, .subCommand = 38, .rows = {{"", "20261228", "1", "I1"}}}, InData("IOID='I2'"));
    // Parameter 2 is a market here, not a side or a condition: 1 goes out as F, and empty or 0 as
    // S in the cancels below.
    EXPECT_EQ(execute.endpoint + " " + execute.GetValues(), "eIExecute.aspx |20261228|F|I1");
    // The answer names I2 where I1 was sent, and the record takes the answer's.
    EXPECT_EQ(execute.items.records.at(0)->Get(DUDFutIntervalOrderItem::IntervalId), "I2");

    const Asked cancel = Ask({.group = 4, .subCommand = 39, .rows = {{"d", "", "I1"}}}, InData("IOID='I1' Mode='2'"));
    EXPECT_EQ(cancel.endpoint + " " + cancel.GetValues(), "eIOrderCancel.aspx d|S|I1");
    // Mode comes first in the text. The answer has no date, so the last column is empty.
    EXPECT_EQ(cancel.GetRecords(), std::vector<CString>{"2|I1|"});
    EXPECT_TRUE(cancel.items.records.empty());

    const Asked cancels = Ask({.group = 4, .subCommand = 40, .rows = {{"d", "1", "I1"}, {"e", "0", "I2"}}},
                              "<Data><Row IOID='I1' Date='d'/><Row ErrMsg='x' IOID='I2'/></Data>");
    EXPECT_EQ(cancels.GetValues(), "2|d|F|I1|e|S|I2");
    // A message without a code is enough to count as refused.
    EXPECT_EQ(cancels.GetRecords(), (std::vector<CString>{"0|||0|I1|d", "8200||x|0|I2|"}));
    EXPECT_EQ(cancels.items.records.at(1)->Get(DUDFutIntervalOrderItem::IntervalId), "I2");
}

TEST(FuturesOrders, AnExerciseCarriesTwoSides)
{
    const Asked asked = Ask({.group = 4, .subCommand = 52, .rows = {{"a", "b", "1", "c", "d", "2"}}},
                            InData("BHNO='1' ACNO='2' SEQNO='3' ERRCODE='4' ERRMSG='5'"));
    // Both halves carry a side of their own, as the third and the sixth value.
    EXPECT_EQ(asked.endpoint + " " + asked.GetValues(), "efNetOPtas.aspx a|b|B|c|d|S");
    EXPECT_EQ(asked.GetRecords(), std::vector<CString>{"1|2|3|4|5"});
}
} // namespace
