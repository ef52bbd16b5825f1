/*
 * Runs stock and Hong Kong queries against canned XML answers and checks both the columns of the
 * result and the records kept for the caller. A table pairs queries with their endpoint and a
 * short row, which gives the attributes to send as well as the columns to expect. The other tests
 * hand Ask a request with XML of their own and look at GetRecords, items.records or the posted
 * form. Record fields are addressed by number, so a field inserted into a record class shifts the
 * expected strings.
 */
#include "Asked.h"

namespace
{
// In a short row a bare name is sent as an attribute that holds its own name, so Fee comes back as
// Fee. A value to send follows "=", and ">" gives the column to expect when it differs or has no
// attribute of its own. Here side OS is shown as 6, 2500.00 is 12.5 times 200, and the time
// 093015123 is split into 093015 and the 123 at the end.
constexpr const char* kMatch =
    "TDate TT StockID BS=OS>6 OT Price=12.5 Qmatched=200 >2500.00 OrderNo >TDate MatchTime=093015123>093015 Fee "
    "Tax AID OID OMID StockName Source CID ORDCOND DAYTRD >123";
// The last digit of a quantity names its kind. Because each value is its own name, two swapped
// columns show up by name when a comparison fails.
constexpr const char* kHolding =
    "STOCK SNAME R_QTY0 I_ORDQTY0 I_MATQTY0 O_ORDQTY0 O_MATQTY0 SALEQTY0 NETQTY0 I_CTLQTY0 O_CTLQTY0 R_QTY9 "
    "I_ORDQTY9 I_MATQTY9 O_ORDQTY9 O_MATQTY9 SALEQTY9 NETQTY9 R_QTY3 I_ORDQTY3 I_MATQTY3 O_ORDQTY3 O_MATQTY3 "
    "SALEQTY3 NETQTY3 O_CTLQTY3 I_CTLQTY3 R_QTY4 I_ORDQTY4 I_MATQTY4 O_ORDQTY4 O_MATQTY4 SALEQTY4 NETQTY4 "
    "O_CTLQTY4 I_CTLQTY4 DTRQTY RLPRICE ASSET ASSET_REAL NETPL MKTYPE ORI_PRICE0 ORI_PRICE3 ORI_PRICE4 AVG_PRICE0 "
    "AVG_PRICE3 AVG_PRICE4 EXPDATE QUNIT AORDQTY0 AORDQTY9 AORDQTY3 AORDQTY4 DTQTY0 DTCHECK0 I_RQTY0 O_RQTY0 "
    "S_RQTY0 CURR_NAME CURRENCY B_RQTY LSML04001 LSML04003 AORDQTY5 EDN_QTY";
// The name is escaped for the XML and has to reach the record as A&B. UnitCost is a column of the
// list but does not appear among the first 22 fields of the record.
constexpr const char* kHongKongHolding =
    "Symbol - CostQty QtyInfo0 QtyInfo2 QtyInfo1 QtyInfo3 Currency SymbolName=A&amp;B TT StopQty SettleCurrency "
    "CostAmount Qty LossProfit Remnneration MarketPriceAmount UnitCost IsBloombergCA";

TEST(Queries, EveryTablePutsEachValueIntoItsColumn)
{
    // Each case holds group, subcommand, endpoint and short row. A plus sign marks an attribute
    // that is sent but has no column of its own, a tilde stands for the blank between day and
    // time, and a lone ">" is an empty column. For subcommand 8 the expected 7 is Qoriginal minus
    // Qcurrent, 10 - 3. Subcommand 61 is listed twice so that both ranges, TradeTime and HaltTime,
    // are seen split at their dash, each time in a row of 13 columns.
    const TableCase kTables[] = {
        {2, 4, "eMatch.aspx", kMatch},
        {2, 62, "eMatchOrderNo.aspx", kMatch},
        {2, 6, "eRtPositionEX1000.aspx", kHolding},
        {2,
         52,
         "eRtQuota.aspx",
         "StockID StockName Qty1 Qcurrent1 Marge1 Qty2 Qcurrent2 Marge2 lastDate TDate Stop1 Stop2 DateTrade Date1 "
         "Date2 Reason"},
        {2,
         40,
         "eRtTrans.aspx",
         "TDate Action StockID StockName OT TT BS=OS>6 Price Qty Net F1 F2 F3 F4 F5 F6 F7 F8 F9 F10 F11 F12 F13 "
         "DateTradeNet OrderNo CID TTime Source TotalNet F14 F15 F16"},
        {2,
         8,
         "eQueryHisOrder.aspx",
         "+Qcurrent=3 +State=95 TDate TT StockID BS=S>2 OT PriceType Price Qoriginal=10 OrderNo Qmatched >7 Source "
         "CreateTime=20261228~093015123>20261228 >093015 >0 StateMsg MatchPrice CodeMsg Code PayType >123 ORDCOND "
         "MARKETPRICETYPE DAYTRD"},
        {2,
         33,
         "eQueryHisOrder.aspx",
         "+Qcurrent=3 +State=91 +ConfirmTime=? OID AID TDate CreateTime=20261228~093015>20261228 >093015 TT OT BS=B>1 "
         "StockID Qoriginal=10 Price PriceType OrderNo >0 Qmatched MatchPrice > > Code CodeMsg >1 StateMsg Source "
         "PayType StockName UpdateTime=20261228~093016>20261228 >093016 CID"},
        {2,
         53,
         "eMatchSum.aspx",
         "OMID OID OrderNo AID CreateTime=20261228~093000>20261228 >093000 TT OT BS=B>1 StockID StockName Price Qty "
         "MatchPrice Qmatched "
         "TDate MatchTime CID Source Amt DAYTRD"},
        {2,
         42,
         "eHisMatch.aspx",
         "TDate TT StockID BS=S>2 OT Price=580 Qmatched=1000 >580000.00 MatchTime=093015123>093015 Source CID OMID OID "
         "OrderNo AID"},
        {2,
         26,
         "eGains.aspx",
         "TDate AID StockID StockName OrderNo TT OT BS=B>1 Qty Price Fee Tax Bcost Scost Benefit Custname"},
        {2,
         38,
         "ePositionlist.aspx",
         "Type TDate StockID StockName Price Qty UnQty Rent UnRent fee1 fee2 unfee1 unfee2 Retio refPrice ExpectTax "
         "FuturePoint OrderNo SeqNo PayDate ExpireDate MargincallDate MaturityDate DifferAmt ExpectInt MarginInt "
         "AssureInt DepositValue"},
        {2,
         43,
         "ePositionList.aspx",
         "TDate AID Type StockID StockName MatchQty Price Ratio TotalRatio CRAmount DBAmount DBGuarantee Qty CRQty "
         "DBQty"},
        {2, 45, "ePayMoney.aspx", "TDate PayDate NetPay"},
        {2,
         61,
         "etdate.aspx",
         "+HaltTime= TT TradeTime=090000-133000>090000 >133000 > > LastTDate TDate State=1 NextState "
         "NextChangTime=20261228~133000>20261228 >133000 NextTDate Type"},
        {2, 61, "etdate.aspx", "> > > HaltTime=113000-123000>113000 >123000 > > > > > > > >"},
        {2,
         19,
         "eBankBalance.aspx",
         "AID TDate CreateTime=20261228~093015>20261228 >093015 Withdraw Deposit Note Amount Remark"},
        {2, 41, "eBankBalance.aspx", "AID Note Amount BankAccount"},
        {2, 51, "eContactPersonal.aspx", "BID AID Phone Email"},
        {5, 7, "hk/eOTSPosition.aspx", kHongKongHolding},
    };
    for (const TableCase& table : kTables)
        ExpectColumns(table);
}

// Result columns and record fields are in different orders. The milliseconds 123 are the last
// column of kMatch, yet field 25 of the record, between ORDCOND and DAYTRD.
TEST(Queries, FillsAndHoldingsLeaveRecords)
{
    // Takes just the attributes of the short row, since the expected records are written out by
    // hand below.
    const auto ask = [](int group, int subCommand, const char* row) {
        return Ask({.group = group, .subCommand = subCommand},
                   "<Data><Row " + ReadShortRow(row).attributes + "/></Data>");
    };
    // The two subcommands ask different endpoints but have to leave the same record.
    for (const int subCommand : {4, 62}) {
        EXPECT_EQ(Members(*ask(2, subCommand, kMatch).items.records.at(0), 1, 30),
                  "AID||||TDate|TT|StockID|StockName|6|OT|12.5|200|2500.00|OrderNo|TDate|093015|Fee|Tax|OID|OMID|"
                  "Source|CID||ORDCOND|123||DAYTRD|||");
    }
    EXPECT_EQ(Members(*ask(5, 7, kHongKongHolding).items.records.at(0), 1, 22),
              "||||Symbol||CostQty|QtyInfo0|QtyInfo2|QtyInfo1|QtyInfo3|Currency|A&B|TT|StopQty|SettleCurrency|"
              "CostAmount|Qty|LossProfit|Remnneration|MarketPriceAmount|IsBloombergCA");

    const Asked held = ask(2, 18, kHolding);
    const CTradeRecord& holding = *held.items.records.at(0);
    // Four blocks of seven quantities follow each other: fields 26 to 32 for kind 0, 33 to 39 for
    // kind 9, 40 to 46 for kind 3 and 47 to 53 for kind 4. With kind 9, R_QTY# becomes R_QTY9 and
    // is expected in field 33.
    for (const auto& [first, kind] : {std::pair(26, "0"), {33, "9"}, {40, "3"}, {47, "4"}}) {
        EXPECT_EQ(Members(holding, first, first + 6),
                  Replace("R_QTY#|I_ORDQTY#|I_MATQTY#|O_ORDQTY#|O_MATQTY#|SALEQTY#|NETQTY#", "#", kind));
    }
    EXPECT_EQ(Members(holding, 101, 107), "CURR_NAME|CURRENCY|B_RQTY|LSML04001|LSML04003|AORDQTY5|EDN_QTY");
}

// Kind 0 counts lots of QUNIT shares and kind 9 single shares, and the record holds their sum in
// shares: 3 * 1000 + 250 = 3250 in field 8. Either part may be missing, as in 2 * 1000 = 2000 or
// plain 7, and if both are missing the sum is 0. Quantities of kinds 3 and 4 are passed on as
// sent, 5 and 6, and stay empty when absent.
TEST(Queries, AHoldingCountsLotsAndSingleSharesTogether)
{
    const Asked asked = Ask({.group = 2, .subCommand = 63},
                            "<Data><Row STOCK='2330' QUNIT='1000' R_QTY0='3' R_QTY9='250' NETQTY0='2' I_ORDQTY9='7' "
                            "O_MATQTY0='1' R_QTY3='5' NETQTY4='6' MKTYPE='4' EDN_QTY='9'/></Data>");
    const CTradeRecord& holding = *asked.items.records.at(0);
    EXPECT_EQ(Members(holding, 5, 25), "5|2330||3250|2000|7|0|0|1000|5|||||||6||||");
}

// Day and time decide together, so the fill of the 27th comes after both of the 28th although its
// clock time is later. A row without day and time is kept and goes last.
TEST(Queries, TheNewestFillComesFirstAndEachLeavesARecord)
{
    const Asked asked =
        Ask({.group = 2, .subCommand = 23},
            "<Data><Row TDate='20261227' MatchTime='133000000' OMID='old'/>"
            "<Row TDate='20261228' MatchTime='090000100' OMID='early' DAYTRD='a' OT='0'/>"
            "<Row TDate='20261228' MatchTime='090000200' OMID='late' AID='9A01' BS='B' Price='2' Qmatched='3'/>"
            "<Row OMID='none'/></Data>");
    ASSERT_EQ(asked.items.records.size(), 4u);
    CString order;
    for (const auto& record : asked.items.records)
        order += record->Get(CMatchRecord::MatchId) + " ";
    EXPECT_EQ(order, "late early old none ");
    // Side B becomes 1, the amount is 2 * 3 = 6.00, and the time is stored as 090000 with its 200
    // milliseconds kept apart.
    EXPECT_EQ(Members(*asked.items.records[0], 1, 16), "9A01||||20261228||||1||2|3|6.00||20261228|090000");
    EXPECT_EQ(asked.items.records[0]->GetMilliseconds(), 200);
    // DAYTRD 'a' turns the order condition 0 into 20.
    EXPECT_EQ(asked.items.records[1]->Get(CMatchRecord::OrderCondition), "20");
}

// The numbers 9 and 10 are chosen so that sorting by OMID as text would put 9 first. The later
// time has to win, and here MatchTime carries the day as well.
TEST(Queries, FillsOfHongKongAreSortedByTheirTimeWhateverTheyAreCalled)
{
    const Asked asked = Ask({.group = 5, .subCommand = 5},
                            "<Data><Row TDate='20261228' MatchTime='20261228 093000' OMID='9'/>"
                            "<Row TDate='20261228' MatchTime='20261228 100000' OMID='10'/></Data>");
    EXPECT_EQ(asked.items.records.at(0)->Get(CTSHKMatchItem::MatchId), "10");
}

// The order is ascending by StockID, so the row without one comes first. Field 5 holds Symbol,
// which is used to tell the rows apart.
TEST(Queries, HongKongHoldingsAreSortedByStock)
{
    const Asked asked =
        Ask({.group = 5, .subCommand = 25},
            "<Data><Row StockID='B1' Symbol='1'/><Row StockID='A2' Symbol='2'/><Row Symbol='3'/></Data>");
    CString order;
    for (const auto& record : asked.items.records)
        order += record->Get(5);
    EXPECT_EQ(order, "321");
}

// A time range without its dash cannot be read: the row goes, the others stay.
TEST(Queries, ARowThatMakesNoSenseIsLeftOut)
{
    // A missing TradeTime is no error: the second row stays, with its other 12 columns empty.
    const Asked asked = Ask({.group = 2, .subCommand = 61}, "<Data><Row TT='0' TradeTime='0900'/><Row TT='1'/></Data>");
    EXPECT_EQ(asked.GetRecords(), std::vector<CString>{"1||||||||||||"});
}

// Such a query makes two requests, and both get the same canned answer here. The Info values of
// the first become the Summary that stands before the records.
TEST(Queries, CreditComesBeforePositionsInOneResult)
{
    const CString row = "<Row Info0='1' Info1='2' Info2='3' Info3='4' Info4='5' StockID='2330'/>";
    const Asked one = Ask({.group = 2, .subCommand = 7}, "<Data>" + row + "</Data>");
    EXPECT_EQ(one.requests, 2);
    EXPECT_NE(one.result.find("<Summary F0='1' F1='2' F2='3' F3='4' F4='5'  /><Records>"), CString::npos) << one.result;
    const Asked two = Ask({.group = 2, .subCommand = 37}, "<Data>" + row + row + "</Data>");
    // With two rows in the answer there is no Summary, while both rows are still listed as
    // positions.
    EXPECT_EQ(two.result.find("<Summary"), CString::npos);
    EXPECT_EQ(two.GetRecords().size(), 2u);
}

// The ids go into the single form value u0, separated by a comma and without the branch.
// Subcommand 9 must not send u0 at all.
TEST(Queries, AccountsOfOneRequestAreJoined)
{
    const std::vector<DUDAccountRecord> accounts = {{.accountId = "A1"}, {.accountId = "A2", .branch = "9A"}};
    EXPECT_EQ(Ask({.group = 2, .subCommand = 4, .accounts = accounts}, "").form.at("u0"), "A1,A2");
    EXPECT_FALSE(Ask({.group = 2, .subCommand = 9, .accounts = accounts}, "").form.contains("u0"));
}
} // namespace
