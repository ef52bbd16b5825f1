/*
 * Feeds reports that hold several kinds of rows in one answer, for stocks and for futures, and
 * checks the records they become. The Type of each Data section says what its rows are: 0 orders,
 * 1 matches, 2 positions and 3 totals of futures. That number is stored in field 4 of the record,
 * and the fills of an order become its children. Some fields are worked out from others, such as
 * amounts, open quantities and sums over lots and shares, so the numbers in the short rows are
 * picked to tell the sources apart.
 */
#include "Asked.h"

#include <gtest/gtest.h>

namespace
{
// Wraps one row into a section of the given type. Details go inside the Row element, since that is
// where the fills of an order belong.
CString Section(int type, const ShortRow& row, const CString& details = {})
{
    return "<Data Type='" + std::to_string(type) + "'><Row " + row.attributes + ">" + details + "</Row></Data>";
}

// Shared by orders and matches, which read different parts of it. It ends in a blank so that the
// times can be appended.
const CString kStockRow =
    "AID TDate TT StockID BS=MB OT PriceType Price=12.5 Qoriginal OrderNo IsPreOrder=y Qmatched=4 QCancel CanCancel=Y "
    "CanModify=N CanHigh=y State=96 StateMsg OID Source CID Code CodeMsg Qcurrent=10 PayType AvgPrice PromoteBroker "
    "Amt ORDCOND MARKETPRICETYPE DAYTRD=7 Fee Tax OMID StockName ";

TEST(TradeReports, StockOrdersFillsAndPositionsComeInSections)
{
    const ShortRow order = ReadShortRow(kStockRow + "CreateTime=20261228~093015111 UpdateTime=20261228~093016222 "
                                                    "ConfirmTime=20261228~093017333");
    const ShortRow fill = ReadShortRow(
        "Action=5 CreateTime=20261228~093018444 Qcancel Qcurrent ODID TDate TT StockID BS OT Price Qmatched "
        "OrderNo MatchTime=093018555 Fee Tax OID OMID CID Source ConfirmTime=20261228~093019 ORDCOND "
        "MARKETPRICETYPE DAYTRD=7 PriceType Code CodeMsg");
    const ShortRow match = ReadShortRow(kStockRow + "MatchTime=093018555");
    const ShortRow position = ReadShortRow(
        "STOCK SNAME QUNIT=1000 R_QTY0=2 R_QTY9=30 NETQTY0=1 NETQTY9=-1 I_ORDQTY0=3 I_MATQTY0=4 O_ORDQTY0=5 "
        "O_MATQTY9=6 R_QTY3 NETQTY3 I_ORDQTY3 I_MATQTY3 O_ORDQTY3 O_MATQTY3 R_QTY4 NETQTY4 I_ORDQTY4 I_MATQTY4 "
        "O_ORDQTY4 O_MATQTY4 SALEQTY0 SALEQTY4 AORDQTY0 AORDQTY9 AORDQTY3 AORDQTY4 I_CTLQTY0 O_CTLQTY0 O_CTLQTY3 "
        "I_CTLQTY3 O_CTLQTY4 "
        "I_CTLQTY4 DTRQTY RLPRICE ASSET ASSET_REAL NETPL EXPDATE MKTYPE=2 ORI_PRICE0 ORI_PRICE3 ORI_PRICE4 AVG_PRICE0 "
        "AVG_PRICE3 AVG_PRICE4 DTQTY0 DTCHECK0 I_RQTY0 O_RQTY0 S_RQTY0");
    const CString details = "<Detail><Subrow " + fill.attributes + "/></Detail>";
    // The sections are sent out of their usual order, and records follow the order of sending:
    // position, match, order. The section without a Type and the one of type 3 leave nothing, so
    // three records remain of five sections.
    const Asked asked = Ask({.group = 2, .subCommand = 22},
                            Section(2, position) + "<Data><Row TDate='x'/></Data>" + Section(1, match) +
                                Section(0, order, details) + Section(3, order));
    EXPECT_EQ(asked.endpoint, "eQueryTradeEx1000.aspx");
    // This report writes no rows into its result; the records are its whole outcome.
    EXPECT_EQ(asked.result.find("<Records>"), CString::npos);
    ASSERT_EQ(asked.items.records.size(), 3u);

    const CTradeRecord& held = *asked.items.records[0];
    // Lots and single shares are added up: 2 * 1000 + 30 = 2030, and with a negative part 1 * 1000
    // - 1 = 999. From R_QTY3 on, the values are passed on as sent.
    EXPECT_EQ(Members(held, 4, 25),
              "2|0|STOCK|SNAME|2030|999|3000|4000|5000|6|R_QTY3|NETQTY3|I_ORDQTY3|I_MATQTY3|O_ORDQTY3|O_MATQTY3|R_QTY4|"
              "NETQTY4|I_ORDQTY4|I_MATQTY4|O_ORDQTY4|O_MATQTY4");
    // The lots appear here once more as they were sent, before any multiplication. The empty place
    // belongs to O_MATQTY0, which the row does not have.
    EXPECT_EQ(Members(held, 26, 32) + "/" + Members(held, 47, 57),
              "2|3|4|5||SALEQTY0|1/R_QTY4|I_ORDQTY4|I_MATQTY4|O_ORDQTY4|O_MATQTY4|SALEQTY4|NETQTY4|AORDQTY0|AORDQTY9|"
              "AORDQTY3|AORDQTY4");
    EXPECT_EQ(Members(held, 63, 73), "I_CTLQTY0|O_CTLQTY0|||O_CTLQTY3|I_CTLQTY3||O_CTLQTY4|I_CTLQTY4|DTRQTY|RLPRICE");
    EXPECT_EQ(Members(held, 84, 100),
              "ASSET|ASSET_REAL|NETPL|EXPDATE|1000|2|ORI_PRICE0|ORI_PRICE3|ORI_PRICE4|AVG_PRICE0|AVG_PRICE3|AVG_PRICE4|"
              "DTQTY0|DTCHECK0|I_RQTY0|O_RQTY0|S_RQTY0");

    // The amount 50.00 is 12.5 * 4. The match time is split into 093018 and the 555 in field 25.
    EXPECT_EQ(Members(*asked.items.records[1], 1, 27),
              "AID|||1|TDate|TT|StockID|StockName|3|OT|12.5|4|50.00|OrderNo|TDate|093018|Fee|Tax|OID|OMID|Source|CID||"
              "ORDCOND|555||7");

    const CTradeRecord& listed = *asked.items.records[2];
    // Field 17 is 5, made of 1 for CanCancel and 4 for CanHigh, while CanModify is N.
    EXPECT_EQ(
        Members(listed, 1, 25),
        "AID|||0|TDate|TT|StockID|3|OT|PriceType|12.5|Qoriginal|OrderNo|1|4|QCancel|5|20261228|093015|1|96|StateMsg|"
        "OID|Source|CID");
    // Open are 10 - 4 = 6. The milliseconds of creation and update, 111 and 222, end the list,
    // whereas the 333 of the confirmation shows up in none of these fields.
    EXPECT_EQ(Members(listed, 26, 51),
              "Code|CodeMsg|10|6|PayType|AvgPrice|20261228|093016|||PromoteBroker|Amt|20261228|093017||||||||ORDCOND|"
              "MARKETPRICETYPE|7|111|222");
    ASSERT_EQ(listed.children.size(), 1u);
    // DAYTRD 7 turns the condition of the fill into 16, while the order above it keeps OT with the
    // same mark. Fields 24 and 25 hold the milliseconds of creation and match.
    EXPECT_EQ(
        Members(*listed.children[0], 1, 32),
        "5|20261228|093018|Qcancel|Qcurrent|ODID|TDate|TT|StockID|BS|16|Price|Qmatched|OrderNo|093018|Fee|Tax|OID|"
        "OMID|||20261228|093019|444|555|ORDCOND|MARKETPRICETYPE|7|PriceType||Code|CodeMsg");
}

// Qty0 and Qty3 are added into one group, 5 + 50 = 55, while Qty1 and Qty2 keep groups of their
// own. Letters stand where a value is just passed on, numbers where it takes part in a sum.
TEST(TradeReports, SeveralAccountsHaveTheirQuantitiesInGroups)
{
    const ShortRow position = ReadShortRow(
        "AID TT StockID=2330 StockName Qty0Info1=5 Qty0Info2=1 Qty0Info3=2 Qty0Info4=3 Qty0Info5=4 Qty3Info1=50 "
        "Qty3Info2=10 Qty3Info3=20 Qty3Info4=30 Qty3Info5=40 Qty1Info1=5 Qty1Info2=a Qty1Info3=b Qty1Info4=2 "
        "Qty1Info5=1 "
        "Qty2Info1=5 Qty2Info2=c Qty2Info3=d Qty2Info4=2 Qty2Info5=1 Cost RefPrice AMT Restricted Remit CRSellOut "
        "DBSellOut CRRedeem DBRedeem Payment CRAmount DBAmount CRSecurityAmt DBGuarantee CRInt DBInt Fee");
    const Asked asked = Ask({.group = 2, .subCommand = 50, .accounts = {{.accountId = "A1"}, {.accountId = "A2"}}},
                            "<Data Type='2'><Row " + position.attributes + "/><Row StockID='1101'/></Data>");
    EXPECT_EQ(asked.endpoint + " " + asked.form.at("u0"), "eQueryTrade.aspx A1,A2");
    ASSERT_EQ(asked.items.records.size(), 2u);
    // The row was sent second but 1101 sorts before 2330.
    EXPECT_EQ(asked.items.records[0]->Get(6), "1101");
    const CTradeRecord& held = *asked.items.records[1];
    // The second number of a group is calculated. For Qty1 it is Info1 + Info4 - Info5, 5 + 2 - 1
    // = 6, and for Qty2 the signs are turned round, 5 - 2 + 1 = 4. The joined group gives 55 + 33
    // - 44 = 44. Info2, Info4, Info3 and Info5 follow in that order.
    EXPECT_EQ(Members(held, 1, 25), "AID|||2|TT|2330|StockName|55|44|11|33|22|44|5|6|a|2|b|1|5|4|c|2|d|1");
    EXPECT_EQ(
        Members(held, 58, 82),
        "Cost|RefPrice|AMT|Restricted|Remit|||Payment|CRSellOut|||DBSellOut|||||CRRedeem|DBRedeem|CRAmount|DBAmount|"
        "CRSecurityAmt|DBGuarantee|CRInt|DBInt|Fee");
}

// Report 22 splits off milliseconds just when there are nine digits, and otherwise leaves the time
// whole. Report 50 keeps the first six digits of whatever comes and drops the rest, so a shorter
// time passes unchanged.
TEST(TradeReports, EachReportCutsTheTimeOfAMatchInItsOwnWay)
{
    const struct {
        int subCommand;
        CString sent;
        const char* time;
        const char* milliseconds;
    } kCases[] = {
        {22, "093015123", "093015", "123"},
        {22, "09301512", "09301512", ""},
        {50, "093015123", "093015", ""},
        {50, "09301512", "093015", ""},
        {50, "093015123456", "093015", ""},
        {50, "0930", "0930", ""},
    };
    for (const auto& [subCommand, sent, time, milliseconds] : kCases) {
        const Asked asked = Ask({.group = 2, .subCommand = subCommand}, Section(1, ReadShortRow("MatchTime=" + sent)));
        const CTradeRecord& match = *asked.items.records.at(0);
        EXPECT_EQ(match.Get(CMatchRecord::MatchTime), time) << subCommand;
        EXPECT_EQ(match.Get(CMatchRecord::MatchMilliseconds), milliseconds) << subCommand;
    }
}

TEST(TradeReports, FuturesHaveTotalsToo)
{
    // The attributes that orders, fills and matches have in common. The second leg of a spread has
    // its own side, so B and OS must arrive as 1 and 6 in separate fields.
    const CString leg =
        "AID TDate ProductType CommID CommName BS=B CommID2 CommName2 BS2=OS Offset OrderNo OID Source CID ";
    const ShortRow order = ReadShortRow(
        leg + "PriceType Price Qoriginal=5 Cond=FOK IsPreOrder=Y Qmatched=1 Qcurrent=3 CanCancel=N CanModify=y "
              "CreateTime=20261228~093015 State=30 StateMsg AvgPrice UpdateTime=20261228~093016 Code CodeMsg Amt "
              "ConfirmTime=20261228~093017 OrgPrice OrgPriceType OrgCond=ROD");
    const ShortRow fill = ReadShortRow(
        leg + "Action=7 CreateTime=20261228~093018 Qcancel Qcurrent ODID PriceMatch QtyMatch PriceMatch2 QtyMatch2 "
              "MatchTime Fee Tax Currency OMID ConfirmTime=20261228~093019 PriceBefore PriceType Cond Price");
    const ShortRow match =
        ReadShortRow(leg + "Cond PriceMatch QtyMatch PriceMatch2 QtyMatch2 MatchTime Fee Tax Currency OMID");
    const ShortRow position = ReadShortRow(
        "ProductType CommID CommName BS=B>1 CommID2 CommName2 BS2=OS>6 Qty AvgPrice Gain RefPrice Deposit1 TDate Qty2 "
        "AvgPrice2 Gain2 RefPrice2 Deposit2 PreTDate Cost Cost2 Currency Symb Symb2 BQty SQty BMQty SMQty ChargeQty "
        "MixQty SetQty CID Source CurPrice Offset OrderNo OrderNo2");
    const ShortRow total = ReadShortRow(
        "ProductType CommID BS=B>1 CommLongName CommName Qty AvgPrice Gain RefPrice Deposit CommID2 BS2=OS>6 "
        "CommLongName2 CommName2 Qty2 AvgPrice2 Gain2 RefPrice2 Deposit2 ChargeQty MixQty SetQty CID Source Currency "
        "SortKey");
    // Here an empty Type counts as 0, so the last section is read as orders.
    const Asked asked = Ask({.group = 4, .subCommand = 30},
                            Section(3, total) + Section(2, position) + Section(1, match) + "<Data Type=''><Row " +
                                order.attributes + "><Detail><Subrow " + fill.attributes + "/></Detail></Row></Data>");
    EXPECT_EQ(asked.endpoint, "efQueryTrade.aspx");
    ASSERT_EQ(asked.items.records.size(), 4u);
    // Totals and positions put their columns into the record unchanged and in order, right behind
    // the section number in field 4.
    EXPECT_EQ(Members(*asked.items.records[0], 4, 30), "3|" + total.record);
    EXPECT_EQ(Members(*asked.items.records[1], 4, 41), "2|" + position.record);
    EXPECT_EQ(
        Members(*asked.items.records[2], 1, 28),
        "AID|||1|TDate|ProductType|CommID|CommName|1||PriceMatch|QtyMatch|Offset|Cond|CommID2|CommName2|6|PriceMatch2|"
        "QtyMatch2|OrderNo|MatchTime|Fee|Tax|Currency|OID|OMID|Source|CID");
    const CTradeRecord& listed = *asked.items.records[3];
    // FOK becomes 1 in field 14. Field 21 is the quantity taken back, Qoriginal 5 less Qcurrent 3,
    // and the 2 after it stands for CanModify alone.
    EXPECT_EQ(
        Members(listed, 1, 25),
        "AID|||0|TDate|ProductType|CommID|CommName|1|PriceType|Price|5|Offset|1|CommID2|CommName2|6|1|OrderNo|1|2|2|"
        "20261228|093015|0");
    // Fields 31 and 32 are Qcurrent 3 and the open rest, 3 - 1 = 2.
    EXPECT_EQ(Members(listed, 26, 48),
              "30|StateMsg|OID|Source|CID|3|2|AvgPrice|20261228|093016|||Code|CodeMsg|Amt|20261228|093017||||||");
    // Action 7 has no code of its own here and is stored as 99.
    EXPECT_EQ(
        Members(*listed.children.at(0), 1, 35),
        "99|20261228|093018|Qcancel|Qcurrent|ODID|TDate|ProductType|CommID|CommName|1|PriceMatch|QtyMatch|Offset|"
        "CommID2|CommName2|6|PriceMatch2|QtyMatch2|OrderNo|MatchTime|Fee|Tax|Currency|OID|OMID|||20261228|093019|||||"
        "Price");
}

// Times with nine digits are not cut for futures, unlike for stocks: the whole moment is left out,
// its day included. Searching for the day therefore covers all three moments, in the order and in
// its fill.
TEST(TradeReports, MomentsOfFuturesHaveNoMilliseconds)
{
    const ShortRow row =
        ReadShortRow("CreateTime=20261228~093015111 UpdateTime=20261228~093016222 ConfirmTime=20261228~093017333");
    const Asked asked =
        Ask({.group = 4, .subCommand = 30}, Section(0, row, "<Detail><Subrow " + row.attributes + "/></Detail>"));
    const CTradeRecord& order = *asked.items.records.at(0);
    const CString members = Members(order, 1, 48) + Members(*order.children.at(0), 1, 35);
    EXPECT_EQ(members.find("20261228"), CString::npos) << members;
}
} // namespace
