/*
 * Sends strategy and interval orders, cancels them and lists them, each time with a canned answer.
 * New and cancelled orders are checked by the posted values, the result rows and the records left
 * behind. The lists nest details below each order: in the result a detail is a row that begins
 * with a blank, and in the caller's records it is a child of its order. Lots, shares and the
 * letters for the side follow the same rules as plain stock orders.
 */
#include "Asked.h"

#include "LmProxy2/border/TradeRecords.h"

#include <gtest/gtest.h>

namespace
{
using Record = CIOrderRecord;

// One step in the life of an order, sent as a Subrow. Its nine columns are the action, two moments
// split into day and time, and four plain values.
constexpr const char* kStep =
    "Action=80 CreateTime=20261228~093015>20261228 >093015 UpdateTime=20261228~100000>20261228 "
    ">100000 Qexec OrderNo Code CodeMsg";

TEST(StrategyOrders, AnOrderGoesOutAndItsAnswerNamesIt)
{
    DUDParamRow row = {"20261228", "0", "3", "2", "2330", "3", "0", "580", "", "s", "b", "p", "t", "q", "r"};
    // Captures the row by reference, so the change of market further down takes effect in the
    // second call.
    const auto ask = [&] {
        return Ask({.group = 2, .subCommand = 54, .rows = {row}}, "<Data><Row SAOID='S1' TDate='d'/></Data>");
    };
    const Asked lots = ask();
    EXPECT_EQ(lots.endpoint + " " + lots.GetValues(), "eSAOrderSet.aspx 20261228|0|3|S|2330|3|0|580||s|b|p|t|q|r");
    EXPECT_EQ(lots.GetRecords(), std::vector<CString>{"0|S1|d"});
    // Field 5 takes the day of the answer, d, while the day that was sent is kept in field 51. In
    // market 0 the 3 lots become 3000 in field 14.
    EXPECT_EQ(Members(*lots.items.records.at(0), 1, 15), "9A01-0012345||||d|||0|2330|2|3|0|580|3000|S1");
    EXPECT_EQ(Members(*lots.items.records[0], 28, 51), "s||||||||||0||||t||||q|r||||20261228");

    row[1] = "5"; // emerging stocks count in shares and name a broker
    const Asked shares = ask();
    // In market 5 the quantity stays 3, and pay type p and broker b are stored in fields 33 and
    // 40. For market 0 the same fields are empty above.
    EXPECT_EQ(Members(*shares.items.records.at(0), 14, 14) + Members(*shares.items.records[0], 33, 40), "3p|||||0||b");
}

// A single cancellation posts its values without a count and answers without status columns. For
// several, the count comes first and each row has its own status.
TEST(StrategyOrders, CancelledOrdersLeaveRecordsAndRefusedOnesNone)
{
    const Asked one =
        Ask({.group = 2, .subCommand = 55, .rows = {{"S1", "2"}}}, "<Data><Row SAOID='S1' TDate='d' Mode='1'/></Data>");
    EXPECT_EQ(one.endpoint + " " + one.GetValues(), "eSAOrderCancel.aspx S1|2");
    EXPECT_EQ(one.GetRecords(), std::vector<CString>{"1|S1|d"});
    EXPECT_EQ(one.items.records.at(0)->Get(Record::IntervalId), "S1");

    const Asked many = Ask({.group = 2, .subCommand = 56, .rows = {{"a", "b"}, {"c", "d"}}},
                           "<Data><Row ErrMsg='x' SAOID='S1'/><Row SAOID='S2' Date='d' Mode='1'/></Data>");
    EXPECT_EQ(many.GetValues(), "2|a|b|c|d");
    // An ErrMsg without an ErrCode is enough to count as refused. The accepted row gives its day
    // as Date and not as TDate.
    EXPECT_EQ(many.GetRecords(), (std::vector<CString>{"8200||x|0|S1|", "0|||1|S2|d"}));
    // The refused row is listed in the result but leaves no record, so records cannot be matched
    // to result rows by index.
    ASSERT_EQ(many.items.records.size(), 1u);
    EXPECT_EQ(many.items.records[0]->Get(Record::IntervalId) + many.items.records[0]->Get(Record::Date), "S2d");
}

// What the lists show of an order and of each of its details, and the same in the caller's records.
TEST(StrategyOrders, OrdersComeWithWhatTheServerDidForThem)
{
    const ShortRow order = ReadShortRow(
        "AID TDate SAOID CreateTime=20261228~090000>20261228 >090000 ExecTime=20261228~090001>20261228 >090001 TT OT "
        "BS=MB>3 StockID Qtotal Price PriceType Qexec=5 Qmatched=2 AvgPrice Code CodeMsg CanCancel=y>1 Source PayType "
        "PromoteBroker UpdateTime=20261228~090002>20261228 >090002 State=30 StateMsg TTime TQty TSec ServerID PID");
    const ShortRow step = ReadShortRow(kStep);
    const Asked asked =
        Ask({.group = 2, .subCommand = 57, .rows = {{"0", "x"}}},
            "<Data><Row " + order.attributes + "><Detail><Subrow " + step.attributes + "/></Detail></Row></Data>");
    EXPECT_EQ(asked.endpoint + " " + asked.GetValues(), "eSAQuery.aspx 1|x");
    EXPECT_EQ(asked.GetRecords(), (std::vector<CString>{order.record, " " + step.record}));
    const CTradeRecord& record = *asked.items.records.at(0);
    // Side MB is stored as 3, and the 1 in field 20 stands for CanCancel.
    EXPECT_EQ(Members(record, 1, 25),
              "AID|||||||TT|StockID|3|OT|PriceType|Price|Qtotal|SAOID||2|||1|20261228|090000|1|30|StateMsg");
    // Field 32 is what was sent out but not yet filled: Qexec 5 less Qmatched 2 gives 3.
    EXPECT_EQ(Members(record, 27, 47),
              "Source||Code|CodeMsg||3|PayType|AvgPrice|20261228|090002||||PromoteBroker||TTime||||TQty|TSec");
    EXPECT_EQ(Members(record, 50, 56), "AID|TDate|20261228|090001|5|ServerID|PID");
    // The step itself names no side. MB comes from the order above it and is kept as letters here.
    EXPECT_EQ(Members(*record.children.at(0), 1, 30),
              "80|20261228|||093015||||||||||OrderNo|||||Code|CodeMsg|||||MB||||Qexec");
}

TEST(StrategyOrders, EarlierOrdersHaveTheirOwnColumns)
{
    const ShortRow order = ReadShortRow(
        "AID TDate SAOID CreateTime=20261228~090000>20261228 >090000 ExecTime=20261228~090001>20261228 >090001 TT OT "
        "BS=S>2 StockID Qtotal Price PriceType Qexec Code CodeMsg Source PayType PromoteBroker "
        "UpdateTime=20261228~090002>20261228 >090002 State StateMsg TTime TQty TSec ServerID PID");
    const ShortRow step = ReadShortRow(kStep);
    const Asked asked = Ask({.group = 2, .subCommand = 60},
                            "<Data><Row " + order.attributes + "><Detail><Subrow " + step.attributes +
                                "/><Subrow Action='35'/></Detail></Row></Data>");
    EXPECT_EQ(asked.endpoint, "eSAHisQuery.aspx");
    // An action such as 35 that has no code of its own is shown as 99, and missing moments as
    // dashes, so the second step still has nine columns.
    EXPECT_EQ(asked.GetRecords(), (std::vector<CString>{order.record, " " + step.record, " 99|-|-|-|-||||"}));
    // This history goes to the result alone and leaves nothing in the caller's records.
    EXPECT_TRUE(asked.items.records.empty());
}

TEST(StrategyOrders, IntervalOrdersComeWithTheOrdersThatTheyMade)
{
    const ShortRow order = ReadShortRow(
        "EndDate TT StockID BS=B>1 OT PriceType Price Qoriginal IOID FromDate Qmatched=1 Qcancel +CanCancel=y "
        "+CanExecute=N CanSuspend=Y>5 CreateTime=20261228~090000>20261228 >090000 State=15>0 StateMsg >IOID Source "
        "CodeMsg >IOID AID Qcurrent=5 PayType AvgPrice UpdateDate UpdateTime Code PromoteBroker TTime ReachType=010>0 "
        "ComparePrice CompareQty TQty TSec Exch Date Qfail >15 TargetTime");
    const ShortRow child = ReadShortRow(
        "AID CreateTime TDate TT OT Closed BS StockID Qoriginal Price PriceType OrderNo Qcurrent Qnext Qmatched "
        "ConfirmTime Code CodeMsg Source PayType PromoteBroker AvgPrice UpdateTime State LastStatus StateMsg");
    // The empty row is sent first but has to come out last, as it has no time to sort by. That is
    // why the full order is expected at index 0, with its child right behind it.
    const Asked asked = Ask({.group = 2, .subCommand = 30},
                            "<Data><Row/><Row " + order.attributes + "><Detail><Subrow " + child.attributes +
                                "/></Detail></Row></Data>");
    EXPECT_EQ(asked.endpoint, "eIQuery.aspx");
    const auto records = asked.GetRecords();
    ASSERT_EQ(records.size(), 3u);
    EXPECT_EQ(records[0], order.record);
    EXPECT_EQ(records[1], " " + child.record);
    const CTradeRecord& record = *asked.items.records.at(0);
    // The 5 in field 20 is made of 1 for CanCancel and 4 for CanSuspend; CanExecute is N and adds
    // nothing.
    EXPECT_EQ(Members(record, 1, 25),
              "AID||||Date|FromDate|EndDate|TT|StockID|1|OT|PriceType|Price|Qoriginal|IOID||1|Qfail|Qcancel|5|20261228|"
              "090000|0|15|StateMsg");
    // Fields 31 and 32 hold Qcurrent 5 and the open rest after one match, 5 - 1 = 4.
    EXPECT_EQ(
        Members(record, 26, 49),
        "IOID|Source||Code|CodeMsg|5|4|PayType|AvgPrice|UpdateDate|UpdateTime|TargetTime|||PromoteBroker||TTime|0|"
        "ComparePrice|CompareQty|TQty|TSec|Exch|15");
    // The child's fields 4 to 29 have the same 26 values in the same order as the list, with times
    // and side left as they were sent.
    EXPECT_EQ(Members(*record.children.at(0), 4, 29), child.record);
}
} // namespace
