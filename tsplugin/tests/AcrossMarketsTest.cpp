/*
 * Checks commands that deal with several markets or sections at once, by asking with a prepared
 * request and a written reply. Each test follows a call both ways: the endpoint and values that go
 * out, then the records and the result text made of the reply. Most replies hold more than the
 * expected outcome, such as unknown sections, so that leaving things out is tested as well.
 * Members joins a range of a record's members with bars, which makes positions count in the
 * expected texts.
 */
#include "Asked.h"

#include "LmProxy2/border/FuturesRecords.h"

namespace
{
// One account for each set. Its signature and block id are made from its name, so A1 gives sig-A1
// and id-A1, and a mix-up of sets shows in the texts.
DUDOrderSet MakeSet(DUDAccountRecord::Market market, const CString& account, std::vector<DUDParamRow> rows)
{
    return {.signature = {.signature = "sig-" + account, .caType = "2"},
            .rows = std::move(rows),
            .accounts = {{.blockId = "id-" + account, .accountId = account, .market = market}}};
}

// Each account's orders come back to their own records, whatever the market.
TEST(AcrossMarkets, EveryMarketHasItsBlock)
{
    // The first value of a row goes out as aid and the next as p0, so the side in the fifth value
    // is p3, where 1 becomes B. The last Data element has an id that no set has.
    const Asked asked = Ask(
        {.group = 6,
         .subCommand = 1,
         .orderSets =
             {{"0", MakeSet(DUDAccountRecord::Stock, "A1", {{"A1", "", "0", "0", "1", "2330", "2", "0", "580"}})},
              {"1",
               MakeSet(DUDAccountRecord::Futures, "F1", {{"F1", "", "0", "TXF", "2"}, {"F1", "", "0", "a'b<", "1"}})},
              {"2", MakeSet(DUDAccountRecord::HongKong, "H1", {{"H1", "20261228", "0", "", "1"}})}}},
        "<Data id='id-A1' mk='S'><Row OrderNo='N1' OID='O1'/></Data>"
        "<Data id='id-F1' mk='f'><Row OrderNo='N2'/><Row ErrCode='E1' ErrMsg='no'/></Data>"
        "<Data id='id-H1' mk='HK'><Row OrderNo='N4' OID='O4' TDate='20261228'/></Data><Data id='x' "
        "mk='?'><Row/></Data>");

    EXPECT_EQ(asked.endpoint, "eXMultiOrder.aspx");
    const CString& sent = asked.form.at("p0");
    EXPECT_NE(
        sent.find(
            "<Data id='id-A1' mk='S'><Row aid='A1'  p0='' p1='0' p2='0' p3='B' p4='2330' p5='2' p6='0' p7='580' />"
            "<CA0>2</CA0><CA1>sig-A1</CA1>"),
        CString::npos)
        << sent;
    // The contract holds a quote and a bracket to show that values are escaped inside the
    // attributes.
    EXPECT_NE(sent.find("p2='a&apos;b&lt;' p3='B'"), CString::npos) << sent;

    // Four Data elements came, but blocks exist only for the three sets that were sent.
    ASSERT_EQ(asked.items.blocks.size(), 3u);
    EXPECT_EQ(asked.items.blocks[0].id + asked.items.blocks[0].market, "id-A1S");
    // The 2 lots of the request are 2000 shares in the record.
    EXPECT_EQ(Members(*asked.items.blocks[0].records.at(0), 6, 13), "0|2330|1|0||580|2000|N1");
    EXPECT_EQ(asked.items.blocks[1].records.at(0)->Get(DUDFutOrderItem::OrderNo), "N2");
    // The second futures row has no order number; its error stays with the second order and does
    // not touch the first.
    EXPECT_EQ(asked.items.blocks[1].records.at(1)->Get(CTradeRecord::ErrorCode), "E1");
    EXPECT_NE(asked.result.find("<OrderBlock id='id-F1' mk='f'>"), CString::npos);
    EXPECT_NE(asked.result.find("F0='8200'  F1='E1'  F2='no'"), CString::npos) << asked.result;
    EXPECT_EQ(asked.result.find("id='x'"), CString::npos);
}

TEST(AcrossMarkets, OrdersOfEveryMarketAreCancelledAtOnce)
{
    const auto row = [](const CString& text) { return Split(text, ","); };
    DUDOrderSet futures = MakeSet(DUDAccountRecord::Futures, "F1", {row("F1,x,20261228,O2,N2,x,1,x,x,3,x,1,2")});
    // The contracts TXF and TXO are not in the request's row; the record below can have them only
    // from this context.
    futures.context = {row("x,TXF,TXO")};
    // These Data elements have no id, yet each reaches the block of its own set.
    const Asked asked = Ask(
        {.group = 6,
         .subCommand = 2,
         .orderSets =
             {{"0", MakeSet(DUDAccountRecord::Stock, "S1", {row("S1,x,20261228,0,3,O1,N1,2330,2,x,x,x,1,x,x,x,R,7")})},
              {"1", futures},
              {"2", MakeSet(DUDAccountRecord::HongKong, "H1", {row("H1,x,20261228,0,x,O3,x,1,x,x,x,9")})}}},
        "<Data mk='S'><Row Mode='1' Qcurrent='0' UpdateTime='20261228 100000123'/></Data>"
        "<Data mk='F'><Row OrderNo='N2'/></Data><Data mk='hk'><Row OID='O3' ODID='D'/><Row ErrMsg='no'/></Data>");
    EXPECT_EQ(asked.endpoint, "eXMultiCancelOrder.aspx");
    const CString& sent = asked.form.at("p0");
    // Again one less than the position in the row: the eighth value is p6, and the ninth, side 2,
    // is p7 as S.
    EXPECT_NE(sent.find("p6='2330' p7='S'"), CString::npos) << sent;
    EXPECT_NE(sent.find("p10='B' p11='S'"), CString::npos) << sent;
    // The same side stands at another place in each market, here at p6.
    EXPECT_NE(sent.find("p5='x' p6='B'"), CString::npos) << sent;

    ASSERT_EQ(asked.items.blocks.size(), 3u);
    const auto& record = [&](std::size_t block) -> const CTradeRecord& {
        return *asked.items.blocks[block].records.at(0);
    };
    // The ninth member is 16 here, while the same values sent as a change below leave 3 in it.
    EXPECT_EQ(Members(record(0), 1, 14), "S1||||20261228|0|2330|2|16||||N1|1");
    // The reply's time has milliseconds, 100000123, of which the record keeps the first six
    // digits.
    EXPECT_EQ(record(0).Get(COrderRecord::UpdateTime), "100000");
    EXPECT_EQ(Members(record(1), 5, 19), "20261228|1|TXF||||||||TXO|||3|N2");
    // Joined without bars: the members end in 0, then come the order's id O3 and the 9 that ends
    // the request's row.
    EXPECT_EQ(Members(record(2), 1, 6) + record(2).Get(22) + record(2).Get(29), "H1||||20261228|0O39");
    EXPECT_NE(asked.result.find("F3='1'"), CString::npos) << asked.result; // the order kinds that the caller knew
    EXPECT_NE(asked.result.find("F3='3'"), CString::npos) << asked.result;
    EXPECT_NE(asked.result.find("F6='O3'  F7='0'  F8='D'"), CString::npos) << asked.result;
}

TEST(AcrossMarkets, StockOrdersAreChangedAtTwoEndpoints)
{
    // Two numbers for the same change: only the endpoint may differ, while record and result have
    // to be equal.
    for (const auto& [subCommand, endpoint] : {std::pair(7, "eWStkModifyOrder.aspx"), {8, "eXMultiModifyOrder.aspx"}}) {
        const DUDParamRow row = Split("S1,2,20261228,0,3,O1,N1,2330,2,x,x,x,1,x,x,x,R,7", ",");
        const Asked asked = Ask(
            {.group = 6, .subCommand = subCommand, .orderSets = {{"0", MakeSet(DUDAccountRecord::Stock, "S1", {row})}}},
            "<Data mk='any'><Row OrderNo='N1' Code='E'/></Data>");
        EXPECT_EQ(asked.endpoint, endpoint);
        EXPECT_EQ(Members(*asked.items.blocks.at(0).records.at(0), 1, 14), "S1||||20261228|0|2330|2|3||||N1|1");
        EXPECT_NE(asked.result.find("F4='N1'"), CString::npos);
        EXPECT_NE(asked.result.find("F8='0'  F9='E'"), CString::npos) << asked.result;
    }
}

TEST(AcrossMarkets, AnyEndpointCanBeAskedByItsName)
{
    const Asked asked = Ask({.group = 6, .subCommand = 6, .rows = {{"a", "b"}}, .endpoint = "eStockPosition"},
                            "<Data N='1'><X/></Data><Data/>");
    // The caller's name gets the folder hk before it and the ending after it.
    EXPECT_EQ(asked.endpoint, "hk/eStockPosition.aspx");
    EXPECT_EQ(asked.GetValues(), "a|b");
    // The element is written anew from what was parsed, hence the double quotes, and only the
    // first Data element is handed on.
    EXPECT_NE(asked.result.find("<Info><Data N=\"1\"><X/></Data></Info>"), CString::npos) << asked.result;
}

// The bank answers when it can: until then each reply is the next question.
TEST(AcrossMarkets, ABankBalanceMayTakeSeveralQuestions)
{
    const char* const row =
        "<Row AID='a' Currency='HKD' Balance='1' BuyingPower='2' ConfirmDate='d' ConfirmTime='t' Market='m'/>";
    // A row with a Cookie means that the bank is not done, even though a complete balance stands
    // before it.
    const Asked waits = Ask({.group = 5, .subCommand = 19}, CString("<Data>") + row + "<Row Cookie='c+1'/></Data>");
    EXPECT_EQ(waits.outcome, DUDObject::AskAgain);
    // The result is itself the next request: number 20, with the cookie as its second value. The
    // space before '20' is part of the expected text.
    EXPECT_NE(waits.result.find("<Request Cmd='5' SubCmd= '20'>"), CString::npos);
    EXPECT_NE(waits.result.find("<P1>c+1</P1>"), CString::npos);

    // The same question as the result above asks for. Without a cookie in the reply the balance
    // becomes a record.
    const Asked next = Ask({.group = 5, .subCommand = 20, .rows = {{"0", "c+1"}}}, CString("<Data>") + row + "</Data>");
    EXPECT_EQ(next.endpoint, "hk/eHKBankBalance2.aspx");
    EXPECT_EQ(next.GetRecords(), std::vector<CString>{"a||HKD|||1|2|d|t|||||||||||||||"});
    // An empty reply to number 22 ends the asking with an error text.
    EXPECT_EQ(Ask({.group = 5, .subCommand = 22, .rows = {{"0", "c"}}}, "").items.description, "Time Out");
}

TEST(TradeReports, EachSectionBecomesItsRecords)
{
    const Asked stocks =
        Ask({.group = 2, .subCommand = 22},
            "<Data Type='0'><Row OID='O1' BS='S' Qcurrent='5' Qmatched='2' CreateTime='20261228 093015123'>"
            "<Detail><Subrow Action='4' MatchTime='093016456' OT='0' DAYTRD='7'/></Detail></Row></Data>"
            "<Data Type='1'><Row Price='12.5' Qmatched='4' MatchTime='0930154' BS='B'/></Data>"
            "<Data Type='2'><Row STOCK='2330' QUNIT='1000' R_QTY0='2' R_QTY9='30'/></Data>"
            "<Data Type='9'><Row/></Data><Data><Row/></Data>");
    // Types 0, 1 and 2 give a record each; type 9 and the element without a type give none.
    ASSERT_EQ(stocks.items.records.size(), 3u);
    const auto& records = stocks.items.records;
    EXPECT_EQ(records[0]->Get(CTradeRecord::Section) + records[1]->Get(4) + records[2]->Get(4), "012");
    // The creation time is split into day and time without milliseconds, and the 3 joined to it is
    // what is open: 5 ordered less 2 matched.
    EXPECT_EQ(Members(*records[0], 18, 19) + records[0]->Get(COrderRecord::Open), "20261228|0930153");
    EXPECT_EQ(records[0]->children.at(0)->Get(CFillRecord::OrderCondition), "16");
    EXPECT_EQ(records[0]->children[0]->Get(CFillRecord::MatchTime), "093016");
    // The price 12.5 times 4 matched, with two decimals.
    EXPECT_EQ(records[1]->Get(CMatchRecord::Amount), "50.00");
    // 2 lots of 1000 and 30 single shares make 2030.
    EXPECT_EQ(records[2]->Get(CStockPositionRecord::Cash), "2030");
    // This command fills the items only and writes no record XML.
    EXPECT_EQ(stocks.result.find("<Records>"), CString::npos);

    const Asked groups = Ask({.group = 2, .subCommand = 50},
                             "<Data Type='2'><Row StockID='2' Qty1Info1='5' Qty1Info4='2' Qty1Info5='1' Qty2Info1='5' "
                             "Qty2Info4='2' Qty2Info5='1'/><Row StockID='1' Qty0Info1='3' Qty3Info1='4'/></Data>");
    // Stock 1 comes first although it was received second; its 3 and 4 add up to 7.
    EXPECT_EQ(groups.items.records.at(0)->Get(CStockPositionRecord::Cash), "7");
    // For stock 2 the same numbers 5, 2 and 1 give 5 + 2 - 1 = 6 in one member and 5 - 2 + 1 = 4
    // in the other.
    EXPECT_EQ(groups.items.records.at(1)->Get(15) + groups.items.records[1]->Get(21), "64");

    const Asked futures = Ask({.group = 4, .subCommand = 30},
                              "<Data Type='3'><Row CommID='TXF' BS='B' SortKey='k'/></Data>"
                              "<Data Type='2'><Row ProductType='1' CommID='B'/><Row ProductType='0' CommID='Z'/>"
                              "<Row ProductType='4' CommID='A' BS2='S'/></Data>");
    CString order;
    for (const auto& record : futures.items.records)
        order += record->Get(6) + " ";
    // Sections keep the reply's order, so type 3 stays first. Within type 2 the product types come
    // as 4, 0, 1, which is neither the order of their numbers nor that of the names.
    EXPECT_EQ(order, "TXF A Z B ");
    // The side S of the second leg, as 2, in the record of A.
    EXPECT_EQ(futures.items.records[1]->Get(11), "2");
}
} // namespace
