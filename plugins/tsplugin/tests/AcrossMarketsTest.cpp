/*
 * Sends orders of several accounts and markets in one request of group 6 and follows each one back
 * to its own block. Two outputs are checked side by side: the records in the item list, whose
 * members are known by number, and the result text with its F columns. Both mix what the server
 * answered with what the caller sent, so the answers here leave out columns on purpose to show
 * which side fills a member. The last test asks an endpoint by its name instead.
 */
#include "Asked.h"

#include "LmProxy2/border/FuturesRecords.h"

namespace
{
// Signature and block id are made from the account, as sig-A1 and id-A1 for A1, so that a mix-up
// between accounts shows in the compared texts.
DUDOrderSet MakeSet(DUDAccountRecord::Market market, const CString& account, std::vector<DUDParamRow> rows)
{
    return {.signature = {.signature = "sig-" + account, .caType = "2"},
            .rows = std::move(rows),
            .accounts = {{.blockId = "id-" + account, .accountId = account, .market = market}}};
}

// Each account's orders come back to their own records, whatever the market.
TEST(AcrossMarkets, EveryMarketHasItsBlock)
{
    // The last block of the answer has an id that no account owns, and its row must reach neither
    // the list nor the result. The futures block writes its market with a small f and still finds
    // its account.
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
    EXPECT_NE(sent.find("p2='a&apos;b&lt;' p3='B'"), CString::npos) << sent;

    ASSERT_EQ(asked.items.blocks.size(), 3u);
    EXPECT_EQ(asked.items.blocks[0].id + asked.items.blocks[0].market, "id-A1S");
    // The quantity 2 that was sent stands as 2000 in member 12. In the next test, with 5 instead
    // of 0 in the third column of the row, 2000 stays 2000.
    EXPECT_EQ(Members(*asked.items.blocks[0].records.at(0), 6, 13), "0|2330|1|0||580|2000|N1");
    EXPECT_EQ(asked.items.blocks[1].records.at(0)->Get(DUDFutOrderItem::OrderNo), "N2");
    EXPECT_EQ(asked.items.blocks[1].records.at(1)->Get(CTradeRecord::ErrorCode), "E1");
    EXPECT_NE(asked.result.find("<OrderBlock id='id-F1' mk='f'>"), CString::npos);
    // The error code turns the first column into 8200. The refused order keeps its place behind
    // N2, so records still match the rows that were sent.
    EXPECT_NE(asked.result.find("F0='8200'  F1='E1'  F2='no'"), CString::npos) << asked.result;
    EXPECT_EQ(asked.result.find("id='x'"), CString::npos);
}

// Unlike in the answer to stock orders alone, state 95 is not the end of an order here.
TEST(AcrossMarkets, AWholeAnswerCompletesAStockOrder)
{
    // A word without a value becomes an attribute that holds its own name, so a member that reads
    // TDate got that very column. Words with numbers are those that are calculated or split into
    // day, time and milliseconds.
    const CString answer =
        ReadShortRow("OrderNo TDate OID Type CreateTime=20261228~093015111 UpdateTime=20261229~093016222 Qoriginal=9 "
                     "Qnext=7 Qcurrent=5 Qmatched=1 Price PriceType Code CodeMsg CanCancel=N CanModify=y Source "
                     "PayType AvgPrice StateMsg CID")
            .attributes;
    // The fields marked x turn up in none of the members compared below. The other letters show
    // which of the caller's columns a member came from.
    const DUDParamRow row = Split("A1,x,5,3,1,6488,2000,x,410,x,c,b,p,x,R,a", ",");
    for (const int subCommand : {1, 3}) {
        // The first two rows have a Mode and count as whole answers; the third has none and is a
        // short one. That is why its State 96 is left out of the record, although the second row
        // is final with the same state.
        const Asked asked = Ask({.group = 6,
                                 .subCommand = subCommand,
                                 .orderSets = {{"0", MakeSet(DUDAccountRecord::Stock, "A1", {row, row, row})}}},
                                "<Data mk='S'><Row Mode='1' State='95' " + answer + "/><Row Mode='1' State='96'/>" +
                                    "<Row State='96' " + answer + "/></Data>");
        const TradeRecordList& orders = asked.items.blocks.at(0).records;
        ASSERT_EQ(orders.size(), 3u);
        EXPECT_EQ(Members(*orders[0], 1, 19),
                  "A1||||TDate|5|6488|1|20|PriceType|Price|2000|OrderNo|Type|1|2|2|20261228|093015");
        EXPECT_EQ(Members(*orders[0], 20, 36),
                  "0|95|StateMsg|OID|Source|CID|Code|CodeMsg|5|4|PayType|AvgPrice|20261229|093016|1||b");
        EXPECT_EQ(Members(*orders[0], 47, 51), "R||a|111|222");
        EXPECT_EQ(orders[1]->Get(COrderRecord::IsFinal), "1");
        // A short answer tells no state, and the order was last changed when it was made.
        EXPECT_EQ(Members(*orders[2], 20, 34), "|||OID||c|||||p||20261228|093015|");
        EXPECT_EQ(Members(*orders[2], 50, 51), "111|111");
    }
}

TEST(AcrossMarkets, ARefusedHongKongOrderHasNoKind)
{
    // Each command has its own order of columns: OID stands before TDate in 3 and behind it in 4.
    // Without a Type, column F3 is empty for command 1 and 0 for command 2. An error code empties
    // it even when the answer names a Type.
    const struct {
        int subCommand;
        const char* row;
        const char* record;
    } kCases[] = {
        {3, "Type Mode", "F0='0'  F1=''  F2=''  F3='Type'  F4='OrderNo'  F5='OID'  F6='TDate'  F7='Mode'"},
        {1, "", "F0='0'  F1=''  F2=''  F3=''  F4='OrderNo'  F5='OID'  F6='TDate'  F7='0'"},
        {1, "Type ErrCode ErrMsg", "F0='8200'  F1='ErrCode'  F2='ErrMsg'  F3=''  F4='OrderNo'"},
        {4, "Type Mode", "F0='0'  F1=''  F2=''  F3='Type'  F4='OrderNo'  F5='TDate'  F6='OID'  F7='Mode'  F8='ODID'"},
        {2, "", "F0='0'  F1=''  F2=''  F3='0'  F4='OrderNo'"},
        {2, "Type ErrCode ErrMsg", "F0='8200'  F1='ErrCode'  F2='ErrMsg'  F3=''  F4='OrderNo'"},
    };
    for (const auto& [subCommand, row, record] : kCases) {
        const Asked asked = Ask({.group = 6,
                                 .subCommand = subCommand,
                                 .orderSets = {{"0", MakeSet(DUDAccountRecord::HongKong, "H1", {{"H1"}})}}},
                                "<Data mk='HK'><Row " +
                                    ReadShortRow(CString("OrderNo OID TDate ODID ") + row).attributes + "/></Data>");
        EXPECT_NE(asked.result.find(record), CString::npos) << asked.result;
    }
}

TEST(AcrossMarkets, OrdersOfEveryMarketAreCancelledAtOnce)
{
    const auto row = [](const CString& text) { return Split(text, ","); };
    DUDOrderSet futures = MakeSet(DUDAccountRecord::Futures, "F1", {row("F1,x,20261228,O2,N2,x,1,x,x,3,x,1,2")});
    // The answer to a futures cancel names no products. They come from this context and appear as
    // members 7 and 15 of the record.
    futures.context = {row("x,TXF,TXO")};
    // These blocks carry a market but no id, and the market may be written in small letters. The
    // stock row has no order number either, so the N1 in its record is the caller's.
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
    // Sides are stored as numbers and sent as letters: the 2 behind 2330 goes out as S, and the
    // last two futures columns, 1 and 2, as B and S.
    const CString& sent = asked.form.at("p0");
    EXPECT_NE(sent.find("p6='2330' p7='S'"), CString::npos) << sent;
    EXPECT_NE(sent.find("p10='B' p11='S'"), CString::npos) << sent;
    EXPECT_NE(sent.find("p5='x' p6='B'"), CString::npos) << sent;

    ASSERT_EQ(asked.items.blocks.size(), 3u);
    // The number of blocks is asserted above, so the index is valid; at(0) throws if a block has
    // no record.
    const auto& record = [&](std::size_t block) -> const CTradeRecord& {
        return *asked.items.blocks[block].records.at(0);
    };
    // Member 9 is 16 for a cancelled order, while the same place holds 3 for the changed order in
    // the next test.
    EXPECT_EQ(Members(record(0), 1, 14), "S1||||20261228|0|2330|2|16||||N1|1");
    EXPECT_EQ(record(0).Get(COrderRecord::UpdateTime), "100000");
    EXPECT_EQ(Members(record(1), 5, 19), "20261228|1|TXF||||||||TXO|||3|N2");
    // Three pieces are joined without a mark between them: members 1 to 6 end in 0, member 22 is
    // O3 and member 29 is 9.
    EXPECT_EQ(Members(record(2), 1, 6) + record(2).Get(22) + record(2).Get(29), "H1||||20261228|0O39");
    EXPECT_NE(asked.result.find("F3='1'"), CString::npos) << asked.result; // the order kinds that the caller knew
    EXPECT_NE(asked.result.find("F3='3'"), CString::npos) << asked.result;
    EXPECT_NE(asked.result.find("F6='O3'  F7='0'  F8='D'"), CString::npos) << asked.result;
}

TEST(AcrossMarkets, StockOrdersAreChangedAtTwoEndpoints)
{
    // The commands differ in their endpoint and must give the same record. The market in the
    // answer fits no account, yet the row still lands in the block of the one order set.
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

TEST(AcrossMarkets, AChangedStockOrderKeepsTheKindThatTheCallerGave)
{
    // The two outputs part here: the result shows the Type of the answer in F3, while member 14 of
    // the record keeps the 1 from the end of this row. The O1 in member 23 is the caller's too,
    // since the answer has no OID.
    const DUDParamRow row = Split("S1,2,20261228,0,3,O1,N1,2330,2,x,x,x,1", ",");
    const ShortRow answer =
        ReadShortRow("Type Mode=1 Code CodeMsg Qcurrent CreateTime=20261228~093015 UpdateTime=20261229~100000");
    for (const int subCommand : {2, 4, 7, 8}) {
        const Asked asked = Ask(
            {.group = 6, .subCommand = subCommand, .orderSets = {{"0", MakeSet(DUDAccountRecord::Stock, "S1", {row})}}},
            "<Data mk='S'><Row " + answer.attributes + "/></Data>");
        EXPECT_NE(asked.result.find("F3='Type'"), CString::npos) << asked.result;
        EXPECT_EQ(Members(*asked.items.blocks.at(0).records.at(0), 14, 34),
                  "1||||20261228|093015||||O1|||Code|CodeMsg|Qcurrent||||20261229|100000|1")
            << subCommand;
    }
}

TEST(AcrossMarkets, AnyEndpointCanBeAskedByItsName)
{
    // The name is given without its ending. The prefix hk/ in the endpoint shows that the request
    // went to the Hong Kong server's address, and of two Data elements the first is handed on.
    const Asked asked = Ask({.group = 6, .subCommand = 6, .rows = {{"a", "b"}}, .endpoint = "eStockPosition"},
                            "<Data N='1'><X/></Data><Data/>");
    EXPECT_EQ(asked.endpoint, "hk/eStockPosition.aspx");
    EXPECT_EQ(asked.GetValues(), "a|b");
    EXPECT_NE(asked.result.find("<Info><Data N=\"1\"><X/></Data></Info>"), CString::npos) << asked.result;
}
} // namespace
