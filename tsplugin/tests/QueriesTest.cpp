#include "Asked.h"

namespace
{
// One full row for each table, and the columns that a customer expects of it.
struct Table {
    int group;
    int subCommand;
    const char* endpoint;
    const char* row;
    const char* record;
};

TEST(Queries, EveryTablePutsEachValueIntoItsColumn)
{
    const Table kTables[] = {
        {2,
         4,
         "eMatch.aspx",
         "TDate='20261228' TT='0' StockID='2330' OT='3' Price='12.5' Qmatched='200' OrderNo='A1' Fee='20' Tax='7' "
         "AID='9A01' OID='O1' OMID='M1' StockName='台積電' Source='5' CID='C' ORDCOND='R' DAYTRD='A' BS='OS' "
         "MatchTime='093015123'",
         "20261228|0|2330|6|3|12.5|200|2500.00|A1|20261228|093015|20|7|9A01|O1|M1|台積電|5|C|R|A|123"},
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
        EXPECT_EQ(asked.GetRecords(), std::vector<CString>{table.record}) << table.endpoint;
        EXPECT_NE(asked.result.find("<ServerTime>093015</ServerTime>"), CString::npos);
    }
}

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
    EXPECT_EQ(Members(*asked.items.records[0], 1, 16), "9A01||||20261228||||1||2|3|6.00||20261228|090000");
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
    EXPECT_EQ(order, "321");
}

// A time range without its dash cannot be read: the row goes, the others stay.
TEST(Queries, ARowThatMakesNoSenseIsLeftOut)
{
    const Asked asked = Ask({.group = 2, .subCommand = 61}, "<Data><Row TT='0' TradeTime='0900'/><Row TT='1'/></Data>");
    EXPECT_EQ(asked.GetRecords(), std::vector<CString>{"1||||||||||||"});
}

TEST(Queries, CreditComesBeforePositionsInOneResult)
{
    const CString row = "<Row Info0='1' Info1='2' Info2='3' Info3='4' Info4='5' StockID='2330'/>";
    const Asked one = Ask({.group = 2, .subCommand = 7}, "<Data>" + row + "</Data>");
    EXPECT_EQ(one.requests, 2);
    EXPECT_NE(one.result.find("<Summary F0='1' F1='2' F2='3' F3='4' F4='5'  /><Records>"), CString::npos) << one.result;
    const Asked two = Ask({.group = 2, .subCommand = 37}, "<Data>" + row + row + "</Data>");
    EXPECT_EQ(two.result.find("<Summary"), CString::npos);
    EXPECT_EQ(two.GetRecords().size(), 2u);
}

TEST(Queries, AccountsOfOneRequestAreJoined)
{
    const std::vector<DUDAccountRecord> accounts = {{.accountId = "A1"}, {.accountId = "A2", .branch = "9A"}};
    EXPECT_EQ(Ask({.group = 2, .subCommand = 4, .accounts = accounts}, "").form.at("u0"), "A1,A2");
    EXPECT_FALSE(Ask({.group = 2, .subCommand = 9, .accounts = accounts}, "").form.contains("u0"));
}
} // namespace
