/*
 * Checks the Hong Kong commands: the columns of their lists and order answers, the records that
 * orders and fills leave, and the letter for the side in requests. The rows use the short form of
 * ReadShortRow, and kOrder and kMatch serve both the text and the record checks. Where a column is
 * worked out, the rows carry real numbers instead of names.
 */
#include "Asked.h"

#include "LmProxy2/border/TradeRecords.h"

#include <gtest/gtest.h>

namespace
{
// Qnext=400>600 is 1000 - 400, what was taken off. CanCancel=Y and CanCancelPreDelete=y add up to
// 9, with CanModify=n left out.
constexpr const char* kOrder =
    "TDate TT StockID BS=MS>4 OT PriceType Price Qoriginal=1000 OrderNo Qmatched Qnext=400>600 +CanCancel=Y "
    "+CanModify=n CanCancelPreDelete=y>9 CreateTime=20261228~093015>20261228 >093015 State=96>1 StateMsg OID Source "
    ">OID Session CodeMsg Currency - AvgPrice IsPreOrder=y>1 AID StopPrice Fee Qcurrent Code SettleCurrency "
    "ord_type_id ord_type_value ord_type_name trigger_price exe_avg_price GTD_Ord_No TIF";
// The amount is worked out and has two decimals: 12.5 * 400 = 5000.00.
constexpr const char* kMatch =
    "TDate TT StockID BS=B>1 OT Price=12.5 Qmatched=400 >5000.00 OrderNo MatchTime=20261228~093015>20261228 >093015 "
    "CID Fee OID Session Currency Source PriceType UpdateTime=20261228~100000>20261228 >100000 OMID UBID AID "
    "SettleCurrency";

TEST(HongKong, EveryTablePutsEachValueIntoItsColumn)
{
    // The two rows of command 8 belong together. With IsPreOrder=Y the matched column is 0 despite
    // Qmatched=200, and the next one is 1000 - Qcurrent 300 = 700; without it Qmatched passes and
    // 1000 - Qnext 400 = 600 is shown. In the multi commands either ErrCode or ErrMsg alone gives
    // 8200, and both empty give 0. An empty Mode shows as 0.
    const TableCase kTables[] = {
        {5, 24, "hk/eHKQueryAll.aspx", kOrder},
        {5,
         8,
         "hk/eHKQueryHisOrder.aspx",
         "TDate TT StockID BS=OS>6 OT PriceType Price Qoriginal=1000 OrderNo IsPreOrder=Y>0 +Qmatched=200 +Qnext=400 "
         "Qcurrent=300>700 Source CreateTime=20261228~093015>20261228 >093015 State=97>0 OID Session CodeMsg >Source "
         "Currency StateMsg Code SettleCurrency"},
        {5,
         8,
         "hk/eHKQueryHisOrder.aspx",
         "> > > > > > > Qoriginal=1000 > Qmatched Qnext=400>600 +Qcurrent=300 > - - State=20>0 > > > > > > > >"},
        {5, 5, "hk/eHKMatch.aspx", kMatch},
        {5,
         9,
         "hk/eHKHisMatch.aspx",
         "TDate TT StockID BS=B>1 OT Price=12.5 Qmatched=4 >50.00 MatchTime=093015123>093015 Session Currency Source "
         "CreateTime=20261228~093015>20261228 >093015 PriceType SettleCurrency"},
        {5,
         6,
         "hk/eHKTrans.aspx",
         "AID UBID ExchangeID TDate AccDate StockID BS=S>2 Qty Amount Price Currency Fee1 OtherFee Net Fee2 Fee3 Fee4 "
         "Fee5 Fee6 Fee7 Source TT Fee StockName SettleCurrency"},
        {5, 1, "hk/eHKOrder.aspx", "TDate OID OrderNo Type Mode"},
        {5, 1, "hk/eHKOrder.aspx", "> > > > Mode=>0"},
        {5, 2, "hk/eHKModifyOrder.aspx", "TDate OID ODID OrderNo Mode"},
        {5, 23, "hk/eHKCancelPreDelete.aspx", "TDate OID OrderNo - Mode"},
        {5, 10, "hk/eHKMultiOrder.aspx", ">8200 ErrCode= ErrMsg Type OrderNo OID TDate Mode"},
        {5, 10, "hk/eHKMultiOrder.aspx", ">8200 ErrCode > > > > > >0"},
        {5, 11, "hk/eHKMultiCancelOrder.aspx", ">8200 ErrCode ErrMsg >0 OrderNo OID TDate ODID Mode"},
        {5, 11, "hk/eHKMultiCancelOrder.aspx", ">0 ErrCode= ErrMsg= >0 OrderNo OID TDate ODID Mode=>0"},
    };
    for (const TableCase& table : kTables)
        ExpectColumns(table);
}

TEST(HongKong, OrdersAndFillsLeaveRecords)
{
    const Asked orders =
        Ask({.group = 5, .subCommand = 24}, "<Data><Row " + ReadShortRow(kOrder).attributes + "/></Data>");
    const CTradeRecord& order = *orders.items.records.at(0);
    EXPECT_EQ(Members(order, 1, 20),
              "AID||||TDate|TT|StockID|4|OT|PriceType|Price|1000|OrderNo|Qmatched|600|9|20261228|093015|1|96");
    EXPECT_EQ(Members(order, 21, 40),
              "StateMsg|OID|Source|Session|Code|CodeMsg|Currency|AvgPrice|1|StopPrice|Fee|Qcurrent|SettleCurrency|"
              "ord_type_id|ord_type_value|ord_type_name|trigger_price|exe_avg_price|GTD_Ord_No|TIF");
    // The time as a number, so 093015 loses its leading zero.
    EXPECT_EQ(order.GetTime(), 93015);

    const Asked matches =
        Ask({.group = 5, .subCommand = 5}, "<Data><Row " + ReadShortRow(kMatch).attributes + "/></Data>");
    // The record has UBID before OMID, the other way round than the text.
    EXPECT_EQ(Members(*matches.items.records.at(0), 1, 27),
              "AID||||TDate|TT|StockID|1|OT|12.5|400|5000.00|OrderNo|20261228|093015|CID|Fee|OID|Session|Currency|"
              "Source|PriceType|20261228|100000|UBID|OMID|SettleCurrency");
}

// The side stands in another place of each kind of row, and nothing else may change.
TEST(HongKong, TheSideGoesOutAsTheServerWritesIt)
{
    // Each value is 1, so a side translated in the wrong place would show.
    const DUDParamRow row = {"1", "1", "1", "1", "1", "1", "1"};
    // The side is the fourth value for 1, the seventh for 2, 23 and 11, and the fifth for 10. The
    // multi commands 10 and 11 send the number of orders first, which moves everything on by one.
    const std::pair<int, const char*> kSent[] = {{1, "1|1|1|B|1|1|1"},
                                                 {2, "1|1|1|1|1|1|B"},
                                                 {23, "1|1|1|1|1|1|B"},
                                                 {10, "1|1|1|1|1|B|1|1"},
                                                 {11, "1|1|1|1|1|1|1|B"}};
    // The answer is empty because only the request matters here.
    for (const auto& [subCommand, sent] : kSent)
        EXPECT_EQ(Ask({.group = 5, .subCommand = subCommand, .rows = {row}}, "").GetValues(), sent) << subCommand;
}
} // namespace
