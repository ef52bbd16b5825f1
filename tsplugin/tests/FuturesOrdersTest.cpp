/*
 * Checks placing, changing and cancelling futures orders with a prepared request and reply. The
 * request's codes have to go out as the server's letters, and the record has to join what was
 * asked with what came back. One reply row describes a whole order; the others are short, to show
 * what the record then takes from the request or its context.
 */
#include "Asked.h"

#include "LmProxy2/border/FuturesRecords.h"

namespace
{
constexpr const char* kWholeOrder =
    "OrderNo='F1' TDate='20261228' OID='O1' Mode='1' IsPreOrder='N' UpdateTime='20261228 093016' CommID='TXO' "
    "CommName='台指選' "
    "CommID2='TXF' CommName2='台指期' PriceType='0' Price='95' CreateTime='20261228 093015' Cond='R' Offset='1' "
    "Qoriginal='5' "
    "Qcurrent='4' Qmatched='1' Code='0' CodeMsg='ok' CanCancel='Y' CanModify='Y' Source='5' AvgPrice='94' State='40' "
    "StateMsg='部分' CID='C' PreOrderMsg='p' OrgPrice='90'";

TEST(FuturesOrders, BothLegsGoOutAndTheAnswerCompletesTheRecord)
{
    const Asked asked = Ask(
        {.group = 4, .subCommand = 1, .rows = {{"", "2", "TXO", "1", "0", "100", "5", "0", "1", "TXF", "2", "", "C"}}},
        CString("<Data><Row ") + kWholeOrder + "/></Data>");
    // Sides 1 and 2 go out as B and S, and the flag 1 as F.
    EXPECT_EQ(asked.GetValues(), "|2|TXO|B|0|100|5|0|F|TXF|S||C");
    EXPECT_EQ(asked.GetRecords(), std::vector<CString>{"0|F1|20261228|O1|1|1|0|ok|p|093015"});
    const CTradeRecord& order = *asked.items.records.at(0);
    // The price is the reply's 95, not the 100 asked for, while the sides, which the reply does
    // not have, are those of the request.
    EXPECT_EQ(Members(order, 1, 22), "9A01-0012345||||20261228|2|TXO|台指選|1|0|95|5|1|1|TXF|台指期|2|0|F1|1|1|3");
    // The 3 after the 4 is what is open: 4 current less 1 matched.
    EXPECT_EQ(Members(order, 23, 39), "20261228|093015|0|40|部分|O1|5|C|4|3|94|20261228|093016|1||0|ok");
}

TEST(FuturesOrders, AChangeTakesItsContractsFromTheContext)
{
    const Asked asked =
        Ask({.group = 4,
             .subCommand = 2,
             .rows = {{"2", "20261228", "O1", "F1", "5", "2", "4", "1", "7", "", "", "0", "96", "2", "1", ""}},
             .context = {{"TXO", "TXF"}}},
            "<Data><Row OrderNo='F1' Mode='0'/></Data>");
    EXPECT_EQ(asked.GetValues(), "2|20261228|O1|F1|5|2|4|1|7|||0|96|I|B|");
    EXPECT_EQ(asked.GetRecords(), std::vector<CString>{"7|F1|||0|1||||0"});
    EXPECT_EQ(Members(*asked.items.records.at(0), 5, 20), "20261228|2|TXO|||0|96|5||2|TXF|||7|F1|1");
}

TEST(FuturesOrders, OfSeveralOrdersEachHasItsOutcome)
{
    const Asked orders =
        Ask({.group = 4, .subCommand = 10, .rows = {{"A1", "", "0", "TXF", "1"}, {"A2", "", "0", "TXF", "2"}}},
            "<Data><Row ErrMsg='保證金不足' Type='9'/><Row OrderNo='F2' TDate='20261228' OID='O2'/></Data>");
    // The number of orders goes first, then five values for each.
    EXPECT_EQ(orders.GetValues(), "2|A1||0|TXF|B|A2||0|TXF|S");
    // Reply rows belong to orders by their position: the first has only an error text, and the
    // second order is still reported as placed.
    EXPECT_EQ(orders.GetRecords(),
              (std::vector<CString>{"8200||保證金不足|-||||0|1||||0", "0|||0|F2|20261228|O2|0|1||||0"}));
    EXPECT_EQ(orders.items.records.at(0)->Get(CTradeRecord::ErrorText), "保證金不足");
    EXPECT_EQ(orders.items.records.at(1)->Get(DUDFutOrderItem::OrderNo), "F2");

    const Asked cancels = Ask({.group = 4, .subCommand = 11, .rows = {{"A1", "20261228", "O1", "F1", "", "3", "0"}}},
                              "<Data><Row OrderNo='F1'/></Data>");
    EXPECT_EQ(cancels.GetRecords(), std::vector<CString>{"0|||3|F1|||0|1||||0"});
}
} // namespace
