/*
 * Checks how the answers to futures queries become result text and records. Expected rows are
 * written in the short form of ReadShortRow, which yields both the attributes for the server's
 * answer and the text that must come back. Ask sends the query, GetRecords shows the text, and
 * Members shows a range of fields of a record in items. Text and record are checked apart because
 * their order and content differ, and some commands leave no records at all.
 */
#include "Asked.h"

#include <gtest/gtest.h>

namespace
{
// Sides are expected as numbers (S is 2, MB is 3), and so are conditions (IOC is 2, ROD is 0). A
// moment fills two columns, date and time. CanCancel=y and CanModify=Y together give 3, so the
// case of the letter does not matter. State 95 shows as 0 in its own column and once more as it
// came in the last one.
constexpr const char* kOrder =
    "TDate AID OID OrderNo ProductType CommID CommName BS=S>2 CommID2 CommName2 BS2=MB>3 PriceType Price "
    "CreateTime=20261228~093015>20261228 >093015 Cond=IOC>2 Offset Qoriginal=5 Qcurrent=3 Qmatched=1 >2 State=95>0 "
    "StateMsg Source AvgPrice IsPreOrder=y>1 UpdateTime=20261228~100000>20261228 >100000 +CanCancel=y CanModify=Y>3 "
    ">OrderNo CodeMsg Code Amt CID ConfirmTime=20261228~100001>20261228 >100001 OrgPrice OrgPriceType OrgCond=ROD>0 "
    ">95";
// The detail columns that current and earlier orders share. FOK is expected as 1.
constexpr const char* kAction =
    "Action=61 CreateTime=20261228~093018>20261228 >093018 Qcancel Qcurrent PriceMatch QtyMatch PriceMatch2 QtyMatch2 "
    "Currency CID Source ConfirmTime=20261229~093019>20261229 >093019 PriceBefore PriceAfter PriceType Cond=FOK>1";
// Only current orders show MatchTime and Price as columns. The attributes with "+" have none and
// can be seen only in the child record.
constexpr const char* kActionRest =
    " MatchTime Price +ODID +TDate +ProductType +CommID +CommName +BS=B +CommID2 +CommName2 +BS2=S +Offset +OrderNo "
    "+Fee +Tax +OID +OMID";
constexpr const char* kSum =
    "ProductType CommID CommName BS=B>1 QtyPreB QtyPreS QtyOrderB QtyOrderS QtyMatchB QtyMatchS Qty QtyB QtyS AvgCost "
    "AvgCostB AvgCostS Gain CommID2 CommName2 BS2=S>2 Qty2 AvgCost2 Gain2 CurPrice Currency MPrice1 MPrice2";
// CanCancel=Y, CanExecute=n and CanSuspend=y give 5: the rights are flags added up, and the
// refused one is left out. State 25 again stands in two columns.
constexpr const char* kInterval =
    "Date AID IOID FromDate ProductType CommID CommName BS=MB>3 CommID2 CommName2 BS2=S>2 PriceType Price "
    "CreateTime=20261228~093015>20261228 >093015 Cond=ROD>0 Offset Qoriginal Qcurrent=4 Qmatched=1 Qcancel "
    "State=25>0 StateMsg Source AvgPrice IsPreOrder=N>0 UpdateDate UpdateTime +CanCancel=Y +CanExecute=n "
    "CanSuspend=y>5 >FromDate CodeMsg Code EndDate TTime ReachType=10>1 ComparePrice CompareQty TQty TSec Exch "
    "Qfail >25 TargetTime";

TEST(FuturesLists, AnOrderComesWithWhatHappenedToIt)
{
    const ShortRow row = ReadShortRow(kOrder);
    const ShortRow action = ReadShortRow(CString(kAction) + kActionRest);
    // The row with the unreadable moment is sent first but expected last, in the text as in the
    // records.
    const Asked asked =
        Ask({.group = 4, .subCommand = 3, .rows = {{"own", "1"}}},
            "<Data><Row CreateTime='2026-12-28 09:30:15'/><Row " + row.attributes + "><Detail><Subrow " +
                action.attributes + "/><Subrow Action='7'/></Detail></Row></Data>");
    // The first parameter, "own", does not go out; only the second does, as p0.
    EXPECT_EQ(asked.endpoint + " " + asked.GetValues(), "efQueryAll.aspx 1");
    const auto records = asked.GetRecords();
    ASSERT_EQ(records.size(), 4u);
    EXPECT_EQ(records[0], row.record);
    EXPECT_EQ(records[1], " " + action.record);
    // Action 7 comes back as 99, and so does the missing condition. The missing CreateTime leaves
    // its two columns unwritten, whereas the missing ConfirmTime leaves blanks.
    EXPECT_EQ(records[2], " 99|-|-|||||||||||||||99||");

    const CTradeRecord& order = *asked.items.records.at(0);
    // Field 21 is what was taken off the order, 5 - 3 = 2, and field 22 holds the rights, 3.
    EXPECT_EQ(
        Members(order, 1, 22),
        "AID||||TDate|ProductType|CommID|CommName|2|PriceType|Price|5|Offset|2|CommID2|CommName2|3|1|OrderNo|1|2|3");
    // Field 32 is what is still open, 3 - 1 = 2, next to Qcurrent in field 31. Fields 25 and 26
    // hold the translated and the original state.
    EXPECT_EQ(Members(order, 23, 42),
              "20261228|093015|0|95|StateMsg|OID|Source|CID|3|2|AvgPrice|20261228|100000|||Code|CodeMsg|Amt|20261228|"
              "100001");
    EXPECT_EQ(Members(order, 44, 48), "|OrgPrice|OrgPriceType|0|95");
    ASSERT_EQ(order.children.size(), 2u);
    // Unlike the text, the child record also holds the attributes without a column, such as ODID,
    // TDate and CommID.
    EXPECT_EQ(Members(*order.children[0], 1, 20),
              "61|20261228|093018|Qcancel|Qcurrent|ODID|TDate|ProductType|CommID|CommName|1|PriceMatch|QtyMatch|Offset|"
              "CommID2|CommName2|2|PriceMatch2|QtyMatch2|OrderNo");
    EXPECT_EQ(
        Members(*order.children[0], 21, 35),
        "MatchTime|Fee|Tax|Currency|OID|OMID|CID|Source|20261229|093019|PriceBefore|PriceAfter|PriceType|1|Price");
    // A moment that cannot be read is nobody else's.
    EXPECT_EQ(Members(*asked.items.records.at(1), 23, 24), "|");
}

TEST(FuturesLists, AnEarlierOrderComesWithWhatHappenedToIt)
{
    const ShortRow action = ReadShortRow(kAction);
    for (const int subCommand : {36, 37}) {
        // MatchTime and Price are sent here too, but must not add columns to the detail.
        const Asked asked =
            Ask({.group = 4, .subCommand = subCommand},
                "<Data><Row Qoriginal='5' Qcurrent='3' State='95'><Detail><Subrow " + action.attributes +
                    "MatchTime='093018' Price='1'/><Subrow Action='7'/></Detail></Row></Data>");
        const auto records = asked.GetRecords();
        ASSERT_EQ(records.size(), 3u);
        // Column 15 is the state. 95 gives 2 here, while 93 gives 0 in the table test below with
        // the same Qoriginal and Qcurrent.
        EXPECT_EQ(Split(records[0], "|").at(15), "2"); // taken off
        EXPECT_EQ(records[1], " " + action.record);
        EXPECT_EQ(records[2], " 99|-|-|||||||||||||||99");
        // These two commands answer with text alone.
        EXPECT_TRUE(asked.items.records.empty());
    }
}

TEST(FuturesLists, EveryTablePutsEachValueIntoItsColumn)
{
    // The lower-case b gives an empty side, so unlike the yes and no flags the side depends on
    // case.
    constexpr const char* kHistory =
        "TDate ProductType CommID CommName BS=OB>5 PriceType Price Qoriginal=5 Offset Cond=FOK>1 CommID2 CommName2 "
        "BS2=b> OrderNo Qmatched +Qcurrent=3 State=93>0 Source CreateTime=20261228~093015>20261228 >093015 >1 StateMsg "
        "MatchPrice Code CodeMsg OID";
    constexpr const char* kPosition =
        "ProductType CommID CommName BS=B>1 CommID2 CommName2 BS2=S>2 Qty AvgPrice Gain RefPrice Deposit TDate Qty2 "
        "AvgPrice2 Gain2 RefPrice2 Deposit2 PreTDate Cost Cost2 Currency Symb Symb2 BQty SQty BMQty SMQty ChargeQty "
        "MixQty SetQty CID Source CurPrice Offset OrderNo OrderNo2 MATCH_DATE1 ORD_NO1 MATCH_NO1 SPILT_NO1 MATCH_DATE2 "
        "ORD_NO2 MATCH_NO2 SPILT_NO2";
    // Command 37 shows the columns of command 5 and then nine more. The string needs a name
    // because the table keeps only a pointer to its characters.
    const CString historyDetail = CString(kHistory) +
                                  " CID Currency CommLongName CommLongName2 ConfirmTime=20261228~100001>20261228 "
                                  ">100001 OrgPrice OrgPriceType OrgCond=ROD>0";
    // Numbers that share an endpoint can still differ in their columns: 7 and 43 show whole
    // positions, 26 only five columns of them.
    const TableCase kTables[] = {
        {4, 5, "efQueryHisOrder.aspx", kHistory},
        {4, 37, "efQueryHisOrder.aspx", historyDetail.c_str()},
        {4, 41, "efQueryMargin.aspx", "CommID CommName Deposit KeepDeposit"},
        {4,
         4,
         "efMatch.aspx",
         "TDate ProductType CommID CommName BS=MS>4 > PriceMatch QtyMatch Offset Cond CommID2 CommName2 BS2=OS>6 "
         "PriceMatch2 QtyMatch2 OrderNo MatchTime OMID Fee Tax AID Currency OID Source CID"},
        {4,
         6,
         "efHisMatch.aspx",
         "TDate ProductType CommID CommName BS=B>1 PriceMatch QtyMatch CommID2 CommName2 BS2=S>2 PriceMatch2 QtyMatch2 "
         "OrderNo MatchTime Fee Tax Currency OMID Source CID Offset AID CommLongName CommLongName2"},
        {4,
         21,
         "efClosedPosition.aspx",
         "ProductType MatchTime=20261228~093015>20261228 >093015 CommID BS=B>1 Qty AvgPrice Currency RefPrice Fee Tax "
         "Gain BillPrice CommName OrderNo OID TDate OffsetGain OffsetType CommID2 CommName2 BS2=S>2 CommLongName "
         "CommLongName2 TransNo CID Source Offset"},
        {4, 7, "efPosition.aspx", kPosition},
        {4, 43, "efPosition.aspx", kPosition},
        {4, 26, "efPosition.aspx", "ProductType CommID CommName CommID2 CommName2"},
        {4, 51, "efPositionSum.aspx", kSum},
        {4, 24, "efCoverCall.aspx", "StockID StockName Qty CommID SellCall Cost"},
        {4, 34, "efIQuery.aspx", kInterval},
    };
    for (const TableCase& table : kTables)
        ExpectColumns(table);
}

// The caller's records are the same whichever way he asks.
TEST(FuturesLists, FillsAndPositionsLeaveRecords)
{
    // Deposit1 carries the same value as Deposit, so the expected text holds whichever of the two
    // the record reads.
    const ShortRow position = ReadShortRow(
        "ProductType CommID CommName BS=B>1 CommID2 CommName2 BS2=S>2 Qty AvgPrice Gain RefPrice Deposit TDate Qty2 "
        "AvgPrice2 Gain2 RefPrice2 Deposit2 PreTDate Cost Cost2 Currency Symb Symb2 BQty SQty BMQty SMQty ChargeQty "
        "MixQty SetQty CID Source CurPrice Offset OrderNo OrderNo2 +Deposit1=Deposit");
    for (const int subCommand : {7, 26}) {
        const Asked asked =
            Ask({.group = 4, .subCommand = subCommand}, "<Data><Row " + position.attributes + "/></Data>");
        // Command 26 shows five columns as text, yet its record must be as full as that of command
        // 7.
        EXPECT_EQ(Members(*asked.items.records.at(0), 5, 41), position.record) << subCommand;
    }
    const ShortRow match =
        ReadShortRow("TDate ProductType CommID CommName BS=MS>4 > PriceMatch QtyMatch Offset Cond CommID2 CommName2 "
                     "BS2=OS>6 PriceMatch2 QtyMatch2 OrderNo MatchTime Fee Tax Currency OID OMID Source CID +AID");
    const Asked matches = Ask({.group = 4, .subCommand = 31}, "<Data><Row " + match.attributes + "/></Data>");
    // The account stands in field 1 and fields 2 to 4 stay empty, so the values of the row begin
    // at field 5.
    EXPECT_EQ(Members(*matches.items.records.at(0), 1, 28), "AID||||" + match.record);
    const ShortRow sum = ReadShortRow(kSum);
    const Asked sums = Ask({.group = 4, .subCommand = 51}, "<Data><Row " + sum.attributes + "/></Data>");
    EXPECT_EQ(Members(*sums.items.records.at(0), 5, 31), sum.record);
}

TEST(FuturesLists, FuturesStandBeforeOptionsEachByContract)
{
    // A row without a type counts among the futures: type 4 with A comes first, then Z. Type 1
    // with B still stands before type 9 with A, so between those two the contract does not decide.
    const Asked asked = Ask({.group = 4, .subCommand = 7},
                            "<Data><Row ProductType='1' CommID='B'/><Row ProductType='9' CommID='A'/>"
                            "<Row CommID='Z'/><Row ProductType='4' CommID='A'/></Data>");
    CString order;
    for (const auto& record : asked.items.records)
        order += record->Get(5) + record->Get(6) + " ";
    EXPECT_EQ(order, "4A Z 1B 9A ");
}

TEST(FuturesLists, ClosedPositionsTellHowTheyWereOpened)
{
    const ShortRow opening = ReadShortRow("OrgTDate OrgTransNo OrgOrderNo OrgQty OrgPrice OrgCID OrgSource OrgBS=B>1 "
                                          "OrgBS2=S>2 OrgCurrency OrgFee OrgTax");
    const Asked asked =
        Ask({.group = 4, .subCommand = 20},
            "<Data><Row MatchTime='20261228093015'><Detail><Subrow " + opening.attributes + "/></Detail></Row></Data>");
    const auto records = asked.GetRecords();
    ASSERT_EQ(records.size(), 2u);
    // MatchTime has a value, but no blank between date and time, so its two columns stay empty.
    EXPECT_EQ(records[0].substr(0, 4), "||||");
    EXPECT_EQ(records[1], " " + opening.record);
}

TEST(FuturesLists, AnIntervalOrderComesWithTheOrdersThatItMade)
{
    // Every value is its own name, and the child record must return them unchanged: side,
    // condition, state and moments are not translated here as they are in the parent.
    const ShortRow child = ReadShortRow(
        "AID TDate OrderNo TT ProductType CommID CommName BS CommID2 CommName2 BS2 PriceType Price CreateTime Cond "
        "Offset Qoriginal Qcurrent Qmatched ConfirmTime Code CodeMsg Source OrgID UpdateTime State StateMsg "
        "LastStatus");
    // The order of the 27th is sent first and expected second, behind that of the 28th.
    const Asked asked =
        Ask({.group = 4, .subCommand = 33},
            "<Data><Row CreateTime='20261227 133000' State='40'/><Row " + ReadShortRow(kInterval).attributes +
                "><Detail><Subrow " + child.attributes + "/></Detail></Row></Data>");
    ASSERT_EQ(asked.items.records.size(), 2u);
    const CTradeRecord& order = *asked.items.records[0];
    EXPECT_EQ(Members(order, 1, 19),
              "AID||||Date|FromDate|EndDate|ProductType|CommID|CommName|3|PriceType|Price|Qoriginal|Offset|0|CommID2|"
              "CommName2|2");
    // Field 24 holds the rights, 5. Fields 33 and 34 are Qcurrent and what is still open, 4 - 1 =
    // 3.
    EXPECT_EQ(
        Members(order, 20, 38),
        "0|IOID|1|Qcancel|5|20261228|093015|0|25|StateMsg||Source||4|3|AvgPrice|UpdateDate|UpdateTime|TargetTime");
    EXPECT_EQ(Members(order, 39, 52), "||Code|CodeMsg||TTime|1|ComparePrice|CompareQty|TQty|TSec|Exch|Qfail|25");
    // State 40 translates to 1, where 25 above gives 0. The original value follows in field 28.
    EXPECT_EQ(Members(*asked.items.records[1], 27, 28), "1|40");
    EXPECT_EQ(Members(*order.children.at(0), 4, 31), child.record);
    EXPECT_TRUE(asked.items.records[1]->children.empty());
}
} // namespace
