/*
 * Feeds canned XML answers for sub-command 3 of group 2 through Ask and checks what becomes of an
 * order and the fills nested in it. One answer is read in two ways: as text records, where a fill
 * follows its order behind a leading space, and as record members picked by number. A second test
 * varies only the parameter row of the request and checks the values sent and the order of the
 * records.
 */
#include "Asked.h"

namespace
{
// The milliseconds 111, 222, 333 and 444 differ, so a mix-up of the times shows. The second Subrow
// has nothing but an Action and shows what missing values turn into.
constexpr const char* kOrder =
    "<Row TDate='20261228' TT='0' StockID='2330' OT='0' PriceType='0' Price='580' Qoriginal='3000' OrderNo='A1' "
    "Qcancel='1000' StateMsg='部分成交' OID='O1' Source='5' CodeMsg='成功' AID='9A01' Qcurrent='2000' PayType='T' "
    "AvgPrice='579' Code='0' PromoteBroker='77' Amt='579000' CID='C' CURRENCY='TWD' ORDCOND='R' MARKETPRICETYPE='L' "
    "DAYTRD='a' BS='B' IsPreOrder='y' Qmatched='1000' CanCancel='y' CanModify='N' CreateTime='20261228 093015111' "
    "State='96' UpdateTime='20261228 093016222' ConfirmTime='20261228 093017' CanHigh='Y'>"
    "<Detail><Subrow Action='4' CreateTime='20261228 093018333' Qcancel='1' Qcurrent='2' ODID='o' TDate='20261228' "
    "TT='0' "
    "StockID='2330' BS='B' OT='0' Price='579' Qmatched='1000' OrderNo='A1' MatchTime='093018444' Fee='20' Tax='0' "
    "OID='O1' "
    "OMID='M1' CID='C' Source='5' ConfirmTime='' ORDCOND='R' MARKETPRICETYPE='L' DAYTRD='7' PriceType='0' Code='0' "
    "CodeMsg='ok'/><Subrow Action='7'/></Detail></Row>";

TEST(OrderLists, AnOrderComesWithItsFills)
{
    const Asked asked = Ask({.group = 2, .subCommand = 3}, CString("<Data>") + kOrder + "</Data>");
    EXPECT_EQ(
        asked.GetRecords(),
        (std::vector<CString>{
            "20261228|0|2330|1|0|0|580|3000|A1|1|1000|1000|5|20261228|093015|1|部分成交|O1|5|成功|O1|9A01|2000|T|579|"
            "20261228|093016|0|77|579000|C|20261228|093017|TWD|R|L|a|111|222",
            " 4|20261228|093018|1|2|579|1000|C|5|||093018|333|444|R|L|7|0|0|ok",
            " 99|-|-||||||||||-|0||||||"}));

    const CTradeRecord& order = *asked.items.records.at(0);
    // DAYTRD 'a' turns OT 0 into 20 here, while the text record above keeps 0. In the fill below,
    // DAYTRD '7' makes it 16.
    EXPECT_EQ(Members(order, 1, 23),
              "9A01||||20261228|0|2330|1|20|0|580|3000|A1|1|1000|1000|5|20261228|093015|1|96|部分成交|O1");
    EXPECT_EQ(Members(order, 24, 39), "5|C|0|成功|2000|1000|T|579|20261228|093016|||77|579000|20261228|093017");
    EXPECT_EQ(Members(order, 46, 51), "TWD|R|L|a|111|222");
    ASSERT_EQ(order.children.size(), 2u);
    EXPECT_EQ(Members(*order.children[0], 1, 32),
              "4|20261228|093018|1|2|o|20261228|0|2330|B|16|579|1000|A1|093018|20|0|O1|M1|C|5|||333|444|R|L|7|0||0|ok");
}

TEST(OrderLists, TheCustomerChoosesBetweenTheNewestFirstAndTheServersOrder)
{
    const CString rows =
        "<Data><Row OID='early' CreateTime='20261228 090000'/><Row OID='none'/>"
        "<Row OID='late' CreateTime='20261228 090000001'><Detail><Subrow OMID='M'/></Detail></Row></Data>";
    const auto list = [&](const DUDParamRow& row, const CString& sent) {
        const Asked asked = Ask({.group = 2, .subCommand = 3, .rows = {row}}, rows);
        EXPECT_EQ(asked.GetValues(), sent);
        CString order;
        for (const auto& record : asked.items.records) {
            const CString id = record->Get(COrderRecord::OrderId);
            // A fill has to move along with its order when the list is sorted.
            EXPECT_EQ(record->children.size(), id == "late" ? 1u : 0u);
            order += id + " ";
        }
        return order;
    };
    // The two times are one millisecond apart, so the last three digits decide; the row without a
    // time goes last.
    EXPECT_EQ(list({"1", "", "", "", "0"}, "||||"), "late early none ");
    EXPECT_EQ(list({"05", "", "", "", "20"}, "1||||20"), "early none late ");
}
} // namespace
