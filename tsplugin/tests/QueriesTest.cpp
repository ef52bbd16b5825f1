/*
 * Asks for tables of groups 2 and 5, hands Ask a small XML answer for each and compares what comes
 * back. The first test runs a list of full rows through one loop and compares the text of the
 * records. The later ones take single sub-commands whose rules go beyond copying values: adding up
 * quantities, sorting, dropping a row, putting a summary ahead of the records and joining
 * accounts. The tests of sorting read members of the record objects instead of the text.
 */
#include "Asked.h"

namespace
{
// One full row for each table, and the columns that a customer expects of it.
struct Table {
    // Group and subCommand together select the table. The page alone does not: sub-commands 8 and
    // 33 of group 2 both go to eQueryHisOrder.aspx but expect their columns in a different order.
    int group;
    int subCommand;
    const char* endpoint;
    const char* row;
    const char* record;
};

TEST(Queries, EveryTablePutsEachValueIntoItsColumn)
{
    // Many values are copied, some are worked out. In the first entry side OS becomes 6, 12.5
    // times 200 becomes 2500.00, and MatchTime 093015123 is split into 093015 and, in the last
    // column, 123. In the first eQueryHisOrder.aspx entry Qoriginal 10 less Qcurrent 3 gives 7.
    // TradeTime 090000-133000 fills two columns, and an empty HaltTime leaves two empty ones. The
    // last entry has a dash in its second column, for which the row holds no attribute, and its
    // SymbolName keeps the ampersand escaped.
    const Table kTables[] = {
        {2,
         4,
         "eMatch.aspx",
         "TDate='20261228' TT='0' StockID='2330' OT='3' Price='12.5' Qmatched='200' OrderNo='A1' Fee='20' Tax='7' "
         "AID='9A01' OID='O1' OMID='M1' StockName='台積電' Source='5' CID='C' ORDCOND='R' DAYTRD='A' BS='OS' "
         "MatchTime='093015123'",
         "20261228|0|2330|6|3|12.5|200|2500.00|A1|20261228|093015|20|7|9A01|O1|M1|台積電|5|C|R|A|123"},
        {2,
         6,
         "eRtPositionEX1000.aspx",
         "STOCK='2330' SNAME='台積電' R_QTY0='3' I_ORDQTY0='b3' I_MATQTY0='b4' O_ORDQTY0='b5' O_MATQTY0='b6' "
         "SALEQTY0='b7' NETQTY0='2' I_CTLQTY0='b9' O_CTLQTY0='c0' R_QTY9='250' I_ORDQTY9='c2' I_MATQTY9='c3' "
         "O_ORDQTY9='c4' O_MATQTY9='c5' SALEQTY9='c6' NETQTY9='c7' R_QTY3='c8' I_ORDQTY3='c9' I_MATQTY3='d0' "
         "O_ORDQTY3='d1' O_MATQTY3='d2' SALEQTY3='d3' NETQTY3='d4' O_CTLQTY3='d5' I_CTLQTY3='d6' R_QTY4='d7' "
         "I_ORDQTY4='d8' I_MATQTY4='d9' O_ORDQTY4='e0' O_MATQTY4='e1' SALEQTY4='e2' NETQTY4='e3' O_CTLQTY4='e4' "
         "I_CTLQTY4='e5' DTRQTY='e6' RLPRICE='e7' ASSET='e8' ASSET_REAL='e9' NETPL='f0' MKTYPE='1' ORI_PRICE0='f2' "
         "ORI_PRICE3='f3' ORI_PRICE4='f4' AVG_PRICE0='f5' AVG_PRICE3='f6' AVG_PRICE4='f7' EXPDATE='f8' QUNIT='1000' "
         "AORDQTY0='g0' AORDQTY9='g1' AORDQTY3='g2' AORDQTY4='g3' DTQTY0='g4' DTCHECK0='g5' I_RQTY0='g6' O_RQTY0='g7' "
         "S_RQTY0='g8' CURR_NAME='g9' CURRENCY='h0' B_RQTY='h1' LSML04001='h2' LSML04003='h3' AORDQTY5='h4' "
         "EDN_QTY='h5'",
         "2330|台積電|3|b3|b4|b5|b6|b7|2|b9|c0|250|c2|c3|c4|c5|c6|c7|c8|c9|d0|d1|d2|d3|d4|d5|d6|d7|d8|d9|e0|e1|e2|e3|"
         "e4|"
         "e5|e6|e7|e8|e9|f0|1|f2|f3|f4|f5|f6|f7|f8|1000|g0|g1|g2|g3|g4|g5|g6|g7|g8|g9|h0|h1|h2|h3|h4|h5"},
        {2,
         52,
         "eRtQuota.aspx",
         "StockID='a' StockName='b' Qty1='c' Qcurrent1='d' Marge1='e' Qty2='f' Qcurrent2='g' Marge2='h' lastDate='i' "
         "TDate='j' Stop1='k' Stop2='l' DateTrade='m' Date1='n' Date2='o' Reason='p'",
         "a|b|c|d|e|f|g|h|i|j|k|l|m|n|o|p"},
        {2,
         40,
         "eRtTrans.aspx",
         "TDate='a' Action='b' StockID='c' StockName='d' OT='e' TT='f' Price='h' Qty='i' Net='j' F1='k' F2='l' F3='m' "
         "F4='n' F5='o' F6='p' F7='q' F8='r' F9='s' F10='t' F11='u' F12='v' F13='w' DateTradeNet='x' OrderNo='y' "
         "CID='z' "
         "TTime='1' Source='2' TotalNet='3' F14='4' F15='5' F16='6' BS='OS'",
         "a|b|c|d|e|f|6|h|i|j|k|l|m|n|o|p|q|r|s|t|u|v|w|x|y|z|1|2|3|4|5|6"},
        {2,
         8,
         "eQueryHisOrder.aspx",
         "TDate='a' TT='b' StockID='c' OT='e' PriceType='f' Price='g' Qoriginal='10' OrderNo='i' Qmatched='j' "
         "Source='l' "
         "StateMsg='p' MatchPrice='q' CodeMsg='r' Code='s' PayType='t' ORDCOND='v' MARKETPRICETYPE='w' DAYTRD='x' "
         "CreateTime='20261228 093015123' BS='S' Qcurrent='3' State='95'",
         "a|b|c|2|e|f|g|10|i|j|7|l|20261228|093015|0|p|q|r|s|t|123|v|w|x"},
        {2,
         33,
         "eQueryHisOrder.aspx",
         "OID='a' AID='b' TDate='c' TT='f' OT='g' StockID='i' Qoriginal='10' Price='k' PriceType='l' OrderNo='m' "
         "Qmatched='o' MatchPrice='p' Code='s' CodeMsg='t' StateMsg='v' Source='w' PayType='x' StockName='y' CID='z' "
         "CreateTime='20261228 093015' BS='B' Qcurrent='3' State='91' UpdateTime='20261228 093016' ConfirmTime='?'",
         "a|b|c|20261228|093015|f|g|1|i|10|k|l|m|0|o|p|||s|t|1|v|w|x|y|20261228|093016|z"},
        {2,
         53,
         "eMatchSum.aspx",
         "OMID='M1' OID='O1' OrderNo='A1' AID='9A01' TT='0' OT='3' StockID='2330' StockName='台積電' Price='580' "
         "Qty='2000' MatchPrice='579' Qmatched='1000' TDate='20261228' MatchTime='093015' CID='C' Source='5' "
         "Amt='579000' "
         "DAYTRD='N' CreateTime='20261228 093000' BS='B'",
         "M1|O1|A1|9A01|20261228|093000|0|3|1|2330|台積電|580|2000|579|1000|20261228|093015|C|5|579000|N"},
        {2,
         42,
         "eHisMatch.aspx",
         "TDate='20261201' TT='0' StockID='2330' OT='0' Price='580' Qmatched='1000' Source='5' CID='C' OMID='M' "
         "OID='O' "
         "OrderNo='A' AID='9A01' BS='S' MatchTime='093015123'",
         "20261201|0|2330|2|0|580|1000|580000.00|093015|5|C|M|O|A|9A01"},
        {2,
         26,
         "eGains.aspx",
         "TDate='20261201' AID='9A01' StockID='2330' StockName='台積電' OrderNo='A' TT='0' OT='3' Qty='1000' "
         "Price='580' "
         "Fee='20' Tax='30' Bcost='1' Scost='2' Benefit='3' Custname='王' BS='B'",
         "20261201|9A01|2330|台積電|A|0|3|1|1000|580|20|30|1|2|3|王"},
        {2,
         38,
         "ePositionlist.aspx",
         "Type='a' TDate='b' StockID='c' StockName='d' Price='e' Qty='f' UnQty='g' Rent='h' UnRent='i' fee1='j' "
         "fee2='k' "
         "unfee1='l' unfee2='m' Retio='n' refPrice='o' ExpectTax='p' FuturePoint='q' OrderNo='r' SeqNo='s' PayDate='t' "
         "ExpireDate='u' MargincallDate='v' MaturityDate='w' DifferAmt='x' ExpectInt='y' MarginInt='z' AssureInt='1' "
         "DepositValue='2'",
         "a|b|c|d|e|f|g|h|i|j|k|l|m|n|o|p|q|r|s|t|u|v|w|x|y|z|1|2"},
        {2,
         43,
         "ePositionList.aspx",
         "TDate='a' AID='b' Type='c' StockID='d' StockName='e' MatchQty='f' Price='g' Ratio='h' TotalRatio='i' "
         "CRAmount='j' DBAmount='k' DBGuarantee='l' Qty='m' CRQty='n' DBQty='o'",
         "a|b|c|d|e|f|g|h|i|j|k|l|m|n|o"},
        {2, 45, "ePayMoney.aspx", "TDate='20261228' PayDate='20261230' NetPay='-5'", "20261228|20261230|-5"},
        {2,
         61,
         "etdate.aspx",
         "TT='0' LastTDate='20261225' TDate='20261228' State='1' NextState='2' NextTDate='20261229' Type='5' "
         "TradeTime='090000-133000' HaltTime='' NextChangTime='20261228 133000'",
         "0|090000|133000|||20261225|20261228|1|2|20261228|133000|20261229|5"},
        {2,
         19,
         "eBankBalance.aspx",
         "AID='9A01' TDate='20261228' Withdraw='1' Deposit='2' Note='n' Amount='3' Remark='r' "
         "CreateTime='20261228 093015'",
         "9A01|20261228|20261228|093015|1|2|n|3|r"},
        {2, 41, "eBankBalance.aspx", "AID='9A01' Note='n' Amount='3' BankAccount='007'", "9A01|n|3|007"},
        {2, 51, "eContactPersonal.aspx", "BID='9A' AID='01' Phone='02' Email='a@b'", "9A|01|02|a@b"},
        {5,
         7,
         "hk/eOTSPosition.aspx",
         "Symbol='a' CostQty='b' QtyInfo0='c' QtyInfo2='d' QtyInfo1='e' QtyInfo3='f' Currency='g' TT='h' StopQty='i' "
         "SettleCurrency='j' CostAmount='k' Qty='l' LossProfit='m' Remnneration='n' MarketPriceAmount='o' UnitCost='p' "
         "IsBloombergCA='q' SymbolName='A&amp;B'",
         "a|-|b|c|d|e|f|g|A&amp;B|h|i|j|k|l|m|n|o|p|q"},
    };
    for (const Table& table : kTables) {
        const Asked asked = Ask({.group = table.group, .subCommand = table.subCommand},
                                CString("<Data><Row ") + table.row + "/></Data>");
        EXPECT_EQ(asked.outcome, DUDObject::Done) << table.endpoint;
        EXPECT_EQ(asked.endpoint, table.endpoint);
        // Comparing the whole list, not just its first entry, also catches a surplus record.
        EXPECT_EQ(asked.GetRecords(), std::vector<CString>{table.record}) << table.endpoint;
        // The server time is wanted even for rows that carry no time at all, such as the one for
        // ePayMoney.aspx, so it cannot come from the row.
        EXPECT_NE(asked.result.find("<ServerTime>093015</ServerTime>"), CString::npos);
    }
}

TEST(Queries, AHoldingCountsLotsAndSingleSharesTogether)
{
    const Asked asked = Ask({.group = 2, .subCommand = 63},
                            "<Data><Row STOCK='2330' QUNIT='1000' R_QTY0='3' R_QTY9='250' NETQTY0='2' I_ORDQTY9='7' "
                            "O_MATQTY0='1' R_QTY3='5' NETQTY4='6' MKTYPE='4' EDN_QTY='9'/></Data>");
    const CTradeRecord& holding = *asked.items.records.at(0);
    // Quantities ending in 0 count lots of QUNIT shares and those ending in 9 single shares: 3
    // times 1000 plus 250 is 3250, 2 times 1000 is 2000, and 7 single shares stay 7. Where neither
    // of the two is sent, the sum is 0 and not empty. R_QTY3 and NETQTY4 are not multiplied; 5 and
    // 6 come through as they are.
    EXPECT_EQ(Members(holding, 5, 25), "5|2330||3250|2000|7|0|0|1000|5|||||||6||||");
}

TEST(Queries, TheNewestFillComesFirstAndEachLeavesARecord)
{
    // The row "old" has the latest time of day but an earlier date, and "early" and "late" are
    // just 100 milliseconds apart. So the date has to be compared first and the milliseconds have
    // to count. The row with neither date nor time comes last, yet still makes a record.
    const Asked asked =
        Ask({.group = 2, .subCommand = 23},
            "<Data><Row TDate='20261227' MatchTime='133000000' OMID='old'/>"
            "<Row TDate='20261228' MatchTime='090000100' OMID='early' DAYTRD='a' OT='0'/>"
            "<Row TDate='20261228' MatchTime='090000200' OMID='late' AID='9A01' BS='B' Price='2' Qmatched='3'/>"
            "<Row OMID='none'/></Data>");
    // ASSERT, because the checks below index into the list and would run past the end of a shorter
    // one.
    ASSERT_EQ(asked.items.records.size(), 4u);
    CString order;
    for (const auto& record : asked.items.records)
        order += record->Get(CMatchRecord::MatchId) + " ";
    EXPECT_EQ(order, "late early old none ");
    EXPECT_EQ(Members(*asked.items.records[0], 1, 16), "9A01||||20261228||||1||2|3|6.00||20261228|090000");
    // The time member above holds 090000 only; the last three digits of 090000200 are asked for
    // separately.
    EXPECT_EQ(asked.items.records[0]->GetMilliseconds(), 200);
    EXPECT_EQ(asked.items.records[1]->Get(CMatchRecord::OrderCondition), "20");
}

TEST(Queries, HongKongHoldingsAreSortedByStock)
{
    const Asked asked =
        Ask({.group = 5, .subCommand = 25},
            "<Data><Row StockID='B1' Symbol='1'/><Row StockID='A2' Symbol='2'/><Row Symbol='3'/></Data>");
    CString order;
    for (const auto& record : asked.items.records)
        order += record->Get(5);
    // By StockID the rows run none, A2, B1, and member 5 holds their Symbol, hence 3, 2, 1.
    // Neither the order of the answer nor sorting by Symbol would give this.
    EXPECT_EQ(order, "321");
}

// A time range without its dash cannot be read: the row goes, the others stay.
TEST(Queries, ARowThatMakesNoSenseIsLeftOut)
{
    // The second row has no TradeTime at all and still passes: a missing range just leaves its
    // columns empty, while one that is present without a dash costs the row.
    const Asked asked = Ask({.group = 2, .subCommand = 61}, "<Data><Row TT='0' TradeTime='0900'/><Row TT='1'/></Data>");
    EXPECT_EQ(asked.GetRecords(), std::vector<CString>{"1||||||||||||"});
}

TEST(Queries, CreditComesBeforePositionsInOneResult)
{
    const CString row = "<Row Info0='1' Info1='2' Info2='3' Info3='4' Info4='5' StockID='2330'/>";
    const Asked one = Ask({.group = 2, .subCommand = 7}, "<Data>" + row + "</Data>");
    EXPECT_EQ(one.requests, 2);
    // Info0 to Info4 become F0 to F4 of the Summary, which has to stand right before the Records.
    // The match is literal, down to the two spaces before the slash.
    EXPECT_NE(one.result.find("<Summary F0='1' F1='2' F2='3' F3='4' F4='5'  /><Records>"), CString::npos) << one.result;
    // Sub-command 37 gets two rows with the same Info values and writes no Summary, but both rows
    // become records.
    const Asked two = Ask({.group = 2, .subCommand = 37}, "<Data>" + row + row + "</Data>");
    EXPECT_EQ(two.result.find("<Summary"), CString::npos);
    EXPECT_EQ(two.GetRecords().size(), 2u);
}

TEST(Queries, AccountsOfOneRequestAreJoined)
{
    const std::vector<DUDAccountRecord> accounts = {{.accountId = "A1"}, {.accountId = "A2", .branch = "9A"}};
    // Just the account ids go into u0, separated by a comma; the branch 9A of the second one is
    // not part of it. The answer can be empty because the test looks at the outgoing form alone.
    EXPECT_EQ(Ask({.group = 2, .subCommand = 4, .accounts = accounts}, "").form.at("u0"), "A1,A2");
    EXPECT_FALSE(Ask({.group = 2, .subCommand = 9, .accounts = accounts}, "").form.contains("u0"));
}
} // namespace
