/*
 * Checks the lists of orders with their fills, for the current orders of command 2/3 and the
 * earlier ones of 2/33 and 2/34. An answer nests the fills as Subrow elements inside the row of
 * their order, and the result writes them as lines of their own, indented by a space, after it.
 * Command 3 also builds records for the caller, with the fills as children of the order, whereas
 * the earlier lists leave only text. The last test shows that sorting moves an order together with
 * its fills.
 */
#include "Asked.h"

namespace
{
TEST(OrderLists, AnOrderComesWithItsFills)
{
    // A time is split into date and clock time, and its milliseconds go to the end of the record:
    // 111 from CreateTime and 222 from UpdateTime. CanCancel and CanHigh are set and CanModify is
    // not, which together give the one column 5.
    const ShortRow row = ReadShortRow(
        "TDate TT StockID BS=S>2 OT PriceType Price Qoriginal OrderNo IsPreOrder=y>1 Qmatched=500 Qcancel +CanCancel=y "
        "+CanModify=N CanHigh=Y>5 CreateTime=20261228~093015111>20261228 >093015 State=96>1 StateMsg=部分成交 OID "
        "Source "
        "CodeMsg >OID AID Qcurrent=2000 PayType AvgPrice UpdateTime=20261229~093016222>20261229 >093016 Code "
        "PromoteBroker Amt CID ConfirmTime=20261230~093017>20261230 >093017 CURRENCY ORDCOND MARKETPRICETYPE DAYTRD=a "
        ">111 >222");
    const ShortRow fill = ReadShortRow(
        "Action=4 CreateTime=20261228~093018333>20261228 >093018 Qcancel Qcurrent Price Qmatched CID Source "
        "ConfirmTime=20261229~093020555>20261229 >093020 MatchTime=093019444>093019 >333 >444 ORDCOND MARKETPRICETYPE "
        "DAYTRD=7 PriceType Code CodeMsg +ODID +TDate +TT +StockID +BS=B +OT +OrderNo +Fee +Tax +OID +OMID");
    const Asked asked = Ask({.group = 2, .subCommand = 3},
                            "<Data><Row " + row.attributes + "><Detail><Subrow " + fill.attributes +
                                "/><Subrow Action='7' OT='3'/></Detail></Row></Data>");
    // The second fill has an action outside the known ones, which is written as 99. Its missing
    // creation time becomes dashes, also for the milliseconds, while those of the missing match
    // time become 0.
    EXPECT_EQ(asked.GetRecords(), (std::vector<CString>{row.record, " " + fill.record, " 99|-|-||||||||||-|0||||||"}));

    const CTradeRecord& order = *asked.items.records.at(0);
    EXPECT_EQ(Members(order, 1, 23),
              "AID||||TDate|TT|StockID|2|20|PriceType|Price|Qoriginal|OrderNo|1|500|Qcancel|5|20261228|093015|1|96|"
              "部分成交|OID");
    // The 1500 appears only in the record for the caller: it is the current quantity 2000 less the
    // 500 already matched.
    EXPECT_EQ(Members(order, 24, 39),
              "Source|CID|Code|CodeMsg|2000|1500|PayType|AvgPrice|20261229|093016|||PromoteBroker|Amt|20261230|093017");
    EXPECT_EQ(Members(order, 46, 51), "CURRENCY|ORDCOND|MARKETPRICETYPE|a|111|222");
    ASSERT_EQ(order.children.size(), 2u);
    EXPECT_EQ(Members(*order.children[0], 1, 17),
              "4|20261228|093018|Qcancel|Qcurrent|ODID|TDate|TT|StockID|B|16|Price|Qmatched|OrderNo|093019|Fee|Tax");
    EXPECT_EQ(Members(*order.children[0], 18, 32),
              "OID|OMID|CID|Source|20261229|093020|333|444|ORDCOND|MARKETPRICETYPE|7|PriceType||Code|CodeMsg");
    EXPECT_EQ(order.children[1]->Get(CFillRecord::OrderCondition), "3");
}

TEST(OrderLists, AnEarlierOrderComesWithItsFills)
{
    // Here the column of Qcurrent holds a difference, the original 10 less the current 3, which
    // gives 7.
    const ShortRow order = ReadShortRow(
        "OID AID TDate CreateTime=20261228~093015>20261228 >093015 TT OT BS=MS>4 StockID Qoriginal=10 Price PriceType "
        "OrderNo Qcurrent=3>7 Qmatched MatchPrice ConfirmTime=20261229~093017>20261229 >093017 Code CodeMsg State=95>0 "
        "StateMsg Source PayType StockName UpdateTime=20261230~093016>20261230 >093016 CID");
    const ShortRow fill = ReadShortRow("Action=01 CreateTime=20261228~093018>20261228 >093018 Qcancel Qcurrent Price "
                                       "Qmatched CID Source ConfirmTime=20261229~093019>20261229 >093019");
    for (const int subCommand : {33, 34}) {
        // Unlike command 3, these commands do not read a time with milliseconds, so the creation
        // time of the second fill becomes dashes. An unreadable ConfirmTime leaves its two columns
        // empty.
        const Asked asked =
            Ask({.group = 2, .subCommand = subCommand},
                "<Data><Row " + order.attributes + "><Detail><Subrow " + fill.attributes +
                    "/><Subrow Action='7' CreateTime='20261228 093018333' ConfirmTime='?'/></Detail></Row></Data>");
        EXPECT_EQ(asked.GetRecords(), (std::vector<CString>{order.record, " " + fill.record, " 99|-|-||||||||"}));
        EXPECT_TRUE(asked.items.records.empty());
    }
}

TEST(OrderLists, TheCustomerChoosesBetweenTheNewestFirstAndTheServersOrder)
{
    // The first and last rows are one millisecond apart, so sorting by whole seconds would not
    // separate them. The middle one has no time at all.
    const CString rows =
        "<Data><Row OID='early' CreateTime='20261228 090000'/><Row OID='none'/>"
        "<Row OID='late' CreateTime='20261228 090000001'><Detail><Subrow OMID='M'/></Detail></Row></Data>";
    const auto list = [&](const DUDParamRow& row, const CString& sent) {
        const Asked asked = Ask({.group = 2, .subCommand = 3, .rows = {row}}, rows);
        EXPECT_EQ(asked.GetValues(), sent);
        CString order;
        for (const auto& record : asked.items.records) {
            const CString id = record->Get(COrderRecord::OrderId);
            // Only the late order has a fill, so the count shows whether it stayed with its order
            // after sorting.
            EXPECT_EQ(record->children.size(), id == "late" ? 1u : 0u);
            order += id + " ";
        }
        return order;
    };
    // Newest first puts the order without a time at the end. In this row the 1 and the 0 are both
    // sent as empty values, while in the next the 05 is sent as 1, the 20 goes out unchanged and
    // the server's order remains.
    EXPECT_EQ(list({"1", "", "", "", "0"}, "||||"), "late early none ");
    EXPECT_EQ(list({"05", "", "", "", "20"}, "1||||20"), "early none late ");
}
} // namespace
