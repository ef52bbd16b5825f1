/*
 * Sends stock orders, changes and cancellations with canned answers, and checks the posted form,
 * the result rows and the record left for the caller. A record begins with what the caller's row
 * said and is completed from the answer. For new orders, an answer with Mode='1' counts as whole
 * and also fills in state, prices and quantities, while any other mainly names the order.
 * Subcommands for several orders post the number of rows ahead of the values and put an outcome
 * ahead of each result row.
 */
#include "Asked.h"

namespace
{
using Record = COrderRecord;

// An answer that carries the whole order.
constexpr const char* kWholeOrder =
    "OrderNo='A0001' TDate='20261228' OID='O-1' Mode='1' IsPreOrder='N' UpdateTime='20261228 093016222' Type='3' "
    "CreateTime='20261228 093015111' TT='0' OT='0' Closed='N' BS='B' StockID='2330' Qoriginal='3000' Price='580' "
    "PriceType='0' Qcurrent='2000' Qnext='3000' Qmatched='1000' ConfirmTime='' Code='0' CodeMsg='委託成功' "
    "CanCancel='Y' CanModify='y' Source='5' PayType='T' AvgPrice='579.5' State='40' StateMsg='部分成交' "
    "PromoteBroker='77' CID='C9'";

CString InData(const CString& row) { return "<Data><Row " + row + "/></Data>"; }

TEST(StockOrders, AnOrderGoesOutAndItsAnswerCompletesTheRecord)
{
    const Asked asked =
        Ask({.group = 2,
             .subCommand = 1,
             .rows = {{"20261228", "0", "0", "1", "2330", "3", "0", "580", "", "C1", "b", "p", "v", "R", "a", "L"}}},
            InData(kWholeOrder));
    EXPECT_EQ(asked.outcome, DUDObject::Done);
    EXPECT_EQ(asked.endpoint, "eOrder.aspx");
    // Side 1 of the caller is posted as the letter B, while the record below keeps the number.
    EXPECT_EQ(asked.GetValues(), "20261228|0|0|B|2330|3|0|580||C1|b|p|v|R|a|L");
    // The column after Mode tells whether the order went well. It is 1 for Code 0, and also for a
    // row without a Code as in the test of several orders, but 0 for a Code such as E1.
    EXPECT_EQ(asked.GetRecords(), std::vector<CString>{"3|A0001|20261228|O-1|1|1|0|委託成功"});

    ASSERT_EQ(asked.items.records.size(), 1u);
    const CTradeRecord& order = *asked.items.records[0];
    // The 3 lots sent are stored as 3000 shares in field 12. Field 16 is Qnext less Qcurrent, 3000
    // - 2000 = 1000, and field 17 adds 1 for CanCancel and 2 for CanModify, whether the answer
    // says Y or y. Condition 0 becomes 20 because of the 'a' in the row.
    EXPECT_EQ(Members(order, 1, 17), "9A01-0012345||||20261228|0|2330|1|20|0|580|3000|A0001|3|1000|1000|3");
    // Field 29 is what is still open: Qcurrent 2000 less Qmatched 1000.
    EXPECT_EQ(Members(order, 18, 34),
              "20261228|093015|0|40|部分成交|O-1|5|C9|0|委託成功|2000|1000|T|579.5|20261228|093016|1");
    // The last three digits of the create and update times are kept here, apart from the times
    // themselves.
    EXPECT_EQ(Members(order, 47, 51), "R|L|a|111|222");
    EXPECT_EQ(order.GetDate(), 20261228);
    EXPECT_EQ(order.GetTime(), 93015);
}

// Without Mode='1', State and Qmatched of the answer are ignored and their fields stay empty,
// while price and quantity remain those of the row.
TEST(StockOrders, AShortAnswerNamesTheOrderAndLeavesTheRestAsItWasSent)
{
    const Asked asked =
        Ask({.group = 2,
             .subCommand = 1,
             .rows = {{"", "5", "0", "4", "6488", "2000", "0", "410", "", "", "b", "p", "v", "", "7"}}},
            InData("OrderNo='A2' TDate='20261228' OID='O-2' IsPreOrder='y' CreateTime='20261228 093015' "
                   "State='95' Qmatched='9' Code='E1' CodeMsg='x'"));
    EXPECT_EQ(asked.form.at("p3"), "MS");
    EXPECT_EQ(asked.GetRecords(), std::vector<CString>{"1|A2|20261228|O-2|0|0|E1|x"});
    const CTradeRecord& order = *asked.items.records.at(0);
    // Market 5 counts in shares, so 2000 is not multiplied. The 7 at the end of the row turns
    // condition 0 into 16, and IsPreOrder 'y' gives order kind 1 since the answer has no Type.
    EXPECT_EQ(Members(order, 5, 20), "20261228|5|6488|4|16|0|410|2000|A2|1||||20261228|093015|");
    EXPECT_EQ(order.Get(Record::Broker) + order.Get(Record::PayType) + order.Get(Record::PayValue), "bpv");
}

// The answer has no Type, stock or side, so these come from the row, with 3 lots stored as 3000.
// Qcurrent goes to field 28, but without Qmatched the open quantity in field 29 stays empty. The
// CID of the answer is not taken over.
TEST(StockOrders, AChangeKeepsWhatTheCallerKnew)
{
    const Asked asked =
        Ask({.group = 2,
             .subCommand = 2,
             .rows = {{"1",
                       "20261228",
                       "0",
                       "0",
                       "O-1",
                       "A1",
                       "2330",
                       "2",
                       "3",
                       "2",
                       "1",
                       "4",
                       "1",
                       "",
                       "",
                       "v",
                       "",
                       "R",
                       "7"}}},
            InData(CString("CID='x' ") +
                   "OrderNo='A1' TDate='20261228' OID='O-1' Mode='1' "
                   "UpdateTime='20261228 100000' CreateTime='20261228 093015' Qcurrent='1000' Code='0'"));
    EXPECT_EQ(asked.endpoint, "eModifyOrder.aspx");
    EXPECT_EQ(asked.form.at("p7"), "S");
    EXPECT_EQ(asked.GetRecords(), std::vector<CString>{"4|A1|20261228|O-1|1|1|0|"});
    EXPECT_EQ(Members(*asked.items.records.at(0), 1, 34),
              "9A01-0012345||||20261228|0|2330|2|16|||3000|A1|4|1000|||20261228|093015||||O-1|||0||1000||||20261228|"
              "100000|1");
}

// Of several orders some may be refused; the others stand.
TEST(StockOrders, EachRowOfSeveralHasItsOwnOutcome)
{
    const Asked asked = Ask({.group = 2,
                             .subCommand = 10,
                             .rows = {{"9A01-1", "", "0", "0", "1", "2330", "1", "0", "580"},
                                      {"9A01-2", "", "1", "0", "2", "2317", "9", "0", "1"}}},
                            "<Data><Row ErrCode='E5' ErrMsg='餘額不足' OrderNo='no'/><Row OrderNo='A7' "
                            "TDate='20261228' OID='O-7' IsPreOrder='y'/></Data>");
    // The leading 2 is the number of rows, and the values of both rows follow it without a break.
    EXPECT_EQ(asked.GetValues(), "2|9A01-1||0|0|B|2330|1|0|580|9A01-2||1|0|S|2317|9|0|1");
    // A row with an ErrCode gets status 8200 together with its code and message, an accepted one
    // gets 0 and two empty columns.
    EXPECT_EQ(asked.GetRecords(),
              (std::vector<CString>{"8200|E5|餘額不足|0|no|||0|1||", "0|||1|A7|20261228|O-7|0|1||"}));
    // The refused order keeps the error in fields 2 and 3 and takes no order number, although the
    // answer has one. Market 0 counts in lots, so 1 becomes 1000, while the 9 of market 1 below
    // stays 9.
    EXPECT_EQ(Members(*asked.items.records.at(0), 1, 13), "9A01-1|E5|餘額不足|||0|2330|1|0|0||1000|");
    EXPECT_EQ(Members(*asked.items.records.at(1), 1, 13), "9A01-2||||20261228|1|2317|2|0|0||9|A7");
}

// Both rows and answers are alike except for Mode, so every difference between the two records
// comes from it.
TEST(StockOrders, OnlyAWholeAnswerTellsHowOneOfSeveralOrdersStands)
{
    const CString answer =
        ReadShortRow("OrderNo TDate OID Type CreateTime=20261228~093015111 UpdateTime=20261228~093016 Qoriginal=9 "
                     "Qnext=7 Qcurrent=5 Qmatched=1 Price PriceType Code CodeMsg CanCancel=N CanModify=y Source "
                     "PayType AvgPrice State=95 StateMsg CID")
            .attributes;
    const DUDParamRow row = Split("A1,x,5,3,1,6488,2000,t,x,x,x,b,p,x,R,7,L", ",");
    const Asked asked = Ask({.group = 2, .subCommand = 10, .rows = {row, row}},
                            "<Data><Row Mode='1' " + answer + "/><Row Mode='2' " + answer + "/></Data>");
    EXPECT_EQ(asked.GetRecords().at(0), "0|||Type|OrderNo|TDate|OID|1|0|Code|CodeMsg");

    const CTradeRecord& whole = *asked.items.records.at(0);
    // Price and price type come from the answer, but the quantity stays the 2000 of the row and
    // not Qoriginal 9. Field 16 is 7 - 5 = 2, and field 17 is 2 because only CanModify is set.
    EXPECT_EQ(Members(whole, 1, 19), "A1||||TDate|5|6488|1|16|PriceType|Price|2000|OrderNo|Type|1|2|2|20261228|093015");
    EXPECT_EQ(Members(whole, 20, 36),
              "1|95|StateMsg|OID|Source|CID|Code|CodeMsg|5|4|PayType|AvgPrice|20261228|093016|1||b");
    EXPECT_EQ(Members(whole, 47, 51), "R|L|7|111|");
    // With Mode 2 the price type t and the pay type p of the row remain, and quantities and state
    // stay empty.
    EXPECT_EQ(Members(*asked.items.records.at(1), 10, 34),
              "t||2000|OrderNo|Type||||20261228|093015||||OID|||||||p||||2");
}

TEST(StockOrders, SeveralOrdersAreCancelledAtOnce)
{
    const Asked asked = Ask(
        {.group = 2, .subCommand = 12, .rows = {{"9A01-1", "20261228", "0", "0", "O-1", "A1", "2330", "1", "2"}}},
        InData("OrderNo='A1' TDate='20261228' OID='O-1' Mode='1' UpdateTime='20261228 100000' Qcurrent='0' Code='0'"));
    EXPECT_EQ(asked.endpoint, "eMultiCancelOrder.aspx");
    EXPECT_EQ(asked.GetValues(), "1|9A01-1|20261228|0|0|O-1|A1|2330|B|2");
    EXPECT_EQ(asked.GetRecords(), std::vector<CString>{"0|||2|A1|20261228|O-1|1|1|0|"});
    EXPECT_EQ(Members(*asked.items.records.at(0), 5, 14), "20261228|0|2330|1|0||||A1|2");
    EXPECT_EQ(asked.items.records[0]->Get(Record::UpdateTime), "100000");
}

// One order and several at once must treat the answer alike; they differ in the status columns
// ahead of the row. Qcurrent and both times reach the record, whereas State 96 does not.
TEST(StockOrders, AWholeAnswerToAChangeTellsWhatIsLeftOfTheOrder)
{
    const ShortRow answer = ReadShortRow("Type OrderNo TDate OID Mode=1 >0 Code CodeMsg +Qcurrent +State=96 "
                                         "+CreateTime=20261228~093015 +UpdateTime=20261229~100000");
    for (const auto& [subCommand, status] : {std::pair(2, ""), {12, "0|||"}}) {
        const Asked asked = Ask({.group = 2, .subCommand = subCommand}, InData(answer.attributes));
        EXPECT_EQ(asked.GetRecords(), std::vector<CString>{status + answer.record});
        const CTradeRecord& order = *asked.items.records.at(0);
        EXPECT_EQ(order.Get(Record::OrderKind), "Type");
        EXPECT_EQ(Members(order, 18, 34), "20261228|093015|||||||Code|CodeMsg|Qcurrent||||20261229|100000|1");
    }
    const Asked refused = Ask({.group = 2, .subCommand = 12}, InData(answer.attributes + "ErrCode='E' ErrMsg='no'"));
    EXPECT_EQ(refused.GetRecords(), std::vector<CString>{"8200|E|no|" + answer.record});
    // Once refused, the record takes just code and message. The 31 bars stand for the empty fields
    // 4 to 34, so even the times of the answer are left out.
    EXPECT_EQ(Members(*refused.items.records.at(0), 2, 34), "E|no" + CString(31, '|'));
}
} // namespace
