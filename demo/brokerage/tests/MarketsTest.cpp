// Futures, options and Hong Kong; and all queries on the house market.
#include "Client.h"

#include "exchange/MarketPrices.h"

namespace
{
// An order row gives the day (empty for today), the kind of order, the contract, the side, the
// kind of price, the price, the quantity, whether it opens (0), closes (1) or does whichever
// applies (2), and whether it may wait (R). In an expected list, spaces part the fields and commas
// the records.
class Markets : public CustomerTest
{
protected:
    Answer Order(const CString& row) const { return Send(Futures, 1, row); }
    // "TXFN01 1 3 23001" is a contract, its side (1 bought, 2 sold), the quantity and the price.
    CString GetPositions() const { return Ask(Futures, 7).List("F1 F3 F7 F8"); }
    // A line of the page about his equity.
    CString Get(const CString& figure) const
    {
        // The page is a fragment and XML wants a single root, so it is wrapped in one. The row is
        // then found by the text of its cell.
        const CXmlNode page = ReadXml("<page>" + Ask(Futures, 8).GetPage() + "</page>");
        CString value = page.SelectSingleNode("//tr[td='" + figure + "']/td[2]").GetText();
        std::erase(value, ',');
        return value;
    }
};

TEST_F(Markets, AFutureIsPlacedChangedPartlyFilledCancelledAndClosed)
{
    const CString id = Order(",0,TXFN01,B,0,22990,6,2,R").Get("F3");
    EXPECT_EQ(Get("委托保证金"), "1104852"); // six times 184,000, a fee of 50 and a tax of 92
    // A leading 1 takes one contract off the six; a leading 2 in the next row changes the price.
    // At 23001 three are filled, and two stay open until the cancellation.
    Send(Futures, 2, "1,," + id + ",,,0,,,,1,,,,R");
    Send(Futures, 2, "2,," + id + ",,,0,,,,,,0,23001,R");
    EXPECT_EQ(Ask(Futures, 3).List("F12 F17 F18 F19 F22"), "23001 6 5 3 部分成交");
    EXPECT_EQ(Send(Futures, 11, "F901-0000002,," + id).List("F0"), "0");
    EXPECT_EQ(GetPositions(), "TXFN01 1 3 23001");

    prices.Move("TXFN01", 101);
    // Three contracts bought at 23001 and valued at 23101 gain 100 points of 200 each, and bind 3
    // x 184,000.
    EXPECT_EQ(Get("期货浮动损益") + " " + Get("原始保证金"), "60000 552000");
    EXPECT_EQ(Order(",0,TXFN01,S,0,23101,4,1,R").error, "E105");
    Order(",0,TXFN01,S,4,0,5,2,I"); // closes three and opens two
    Open();
    EXPECT_EQ(GetPositions(), "TXFN01 2 2 23100");
    // Of the five sold today, three closed the purchase and two are the new short position.
    EXPECT_EQ(Ask(Futures, 51).List("F8 F9 F11 F12"), "3 5 0 2");
    // Eight fees of 50, and taxes of 276 and 462.
    EXPECT_EQ(Get("本日余额") + " " + Get("前日余额"), "5058862 5000000");

    // The balance just checked is 5,000,000 + 60,000, less 400, 276 and 462. Buying back at 23102
    // what was sold at 23100 then loses 2 points of 200.
    Order(",0,TXFN01,B,4,0,1,2,I");
    // The gain, less the fees and taxes of both sides. A half of 185 is 92.
    EXPECT_EQ(Ask(Futures, 20).List("F5 F6 F17 F9 F10 F11"), "3 23101 60000 300 553 59147,1 23102 -400 100 184 -684");
}

TEST_F(Markets, ANewPositionStandsBesideTheOneAgainstItAndTheLargerSideBinds)
{
    // A 0 before the last field forces a new position, so these sales do not reduce what was just
    // bought.
    for (const char* row :
         {",0,TXFN01,B,4,0,3,2,I", ",0,TXFN01,S,4,0,1,0,I", ",1,C23000,B,4,0,1,2,I", ",1,C23000,S,4,0,1,0,I"})
        EXPECT_TRUE(Order(row).isGood) << row;
    Open(); // its book says so too
    EXPECT_EQ(GetPositions(), "TXFN01 1 3 23001,TXFN01 2 1 23000,C23000 2 1 300,C23000 1 1 302");
    EXPECT_EQ(Ask(Futures, 20).List("F3"), "") << "nothing is closed";
    // The three futures bought bind 3 x 184,000 and the one sold against them adds nothing. The
    // sold call is covered by the bought one of the same strike.
    EXPECT_EQ(Ask(Futures, 7).List("F11"), "552000,0,0,0");
    EXPECT_EQ(Ask(Futures, 51).List("F4 F5 F8 F9 F11 F12"), "0 0 3 1 3 1,0 0 1 1 1 1");

    // A closing sale is measured against the bought side, which holds three, and is refused as a
    // whole.
    EXPECT_EQ(Order(",0,TXFN01,S,4,0,4,1,I").error, "E105");
    Order(",0,TXFN01,S,4,0,2,1,I");
    // With a 2 this purchase closes the short contract instead of adding to the long side.
    Order(",0,TXFN01,B,4,0,1,2,I");
    EXPECT_EQ(GetPositions(), "TXFN01 1 1 23001,C23000 2 1 300,C23000 1 1 302");
    house::SetClock(At(9, 0, 20270125), 0);
    EXPECT_EQ(GetPositions(), "") << "each side is settled";
}

TEST_F(Markets, AClosingOrderOpensNothingOnceItsPositionHasGoneInAnotherWay)
{
    // The two waiting sales claim all three contracts, yet the last order still sells two at once.
    // That leaves one contract for the three on offer.
    for (const char* row :
         {",0,TXFN01,B,4,0,3,2,I", ",0,TXFN01,S,0,23100,2,1,R", ",0,TXFN01,S,0,23100,1,1,R", ",0,TXFN01,S,4,0,2,2,I"})
        EXPECT_TRUE(Order(row).isGood) << row;
    EXPECT_EQ(GetPositions(), "TXFN01 1 1 23001");
    // Closing binds no margin: three contracts at 23100 cost 150 in fees and 277 in taxes.
    EXPECT_EQ(Get("委托保证金"), "427") << "fees and taxes alone";

    // The trade is entered ahead of the clock and counts once 10:01 has passed. It would do for
    // both sales, but the earlier one takes the last contract and the later one lapses unfilled.
    prices.Trade("TXFN01", 23100, 3, At(10, 1));
    house::SetClock(At(10, 2), 0);
    EXPECT_EQ(GetPositions(), "");
    EXPECT_EQ(Ask(Futures, 3).List("F18 F22"), "2 完全成交,0 无部位可平，已失效,1 部分成交，余量取消,3 完全成交");
}

TEST_F(Markets, MarginLimitsWhatIsOpenedButNotWhatIsClosed)
{
    // 28 x 184,000 is 5,152,000, more than the deposit of 5,000,000. The next 21 and 6 come to
    // 4,968,000, which leaves too little for a contract of another month.
    EXPECT_EQ(Order(",0,TXFN01,B,0,22000,28,0,R").error, "E108");
    EXPECT_TRUE(Order(",0,TXFN01,B,0,22000,21,0,R").isGood);
    EXPECT_TRUE(Order(",0,TXFN01,B,0,23002,6,0,R").isGood);
    EXPECT_EQ(Order(",0,TXFN02,B,0,22000,1,0,R").error, "E108");
    // Six contracts now lose some 3,600,000, so no margin is left. The closing sale must pass all
    // the same, or he could not get out.
    prices.Move("TXFN01", -3000);
    EXPECT_LT(ToInt(Get("可动用保证金")), 0);
    EXPECT_TRUE(Order(",0,TXFN01,S,4,0,6,2,I").isGood);
    EXPECT_EQ(GetPositions(), "");
}

TEST_F(Markets, BothLegsOfACombinationAreFilledTogetherAndCoverEachOther)
{
    // He sells the higher strike and buys the lower for 101 at most, so neither leg is filled.
    EXPECT_EQ(Order(",2,C23200,S,0,101,2,0,F,C23000,B").List("F5"), "1"); // it costs 302 - 200
    EXPECT_EQ(GetPositions(), "");
    Order(",2,C23200,S,0,102,2,0,I,C23000,B");
    EXPECT_EQ(Ask(Futures, 4).List("F1 F2 F4 F6 F10 F12 F13 F14"), "2 C23200 2 200 C23000 1 302 2");
    // 2 x (200 - 302) x 50 is -10,200. The bought call has the lower strike and covers the sold
    // one fully.
    EXPECT_EQ(Get("权利金收支") + " " + Get("原始保证金"), "-10200 0");
    Order(",1,C23000,S,0,300,2,1,R");
    EXPECT_EQ(Get("原始保证金"), "96000"); // twice 10,000 and 48,000 - 10,000

    // The legs stand 52 apart, 23052 against 23000, so the order waits at 45 until the move of -10
    // narrows them to 42.
    Order(",3,TXFN01,S,0,45,1,0,R,TXFN02,B");
    EXPECT_EQ(GetPositions(), "C23200 2 2 200");
    prices.Move("TXFN02", -10);
    house::SetClock(At(10, 1), 0);
    EXPECT_EQ(GetPositions(), "TXFN01 2 1 23000,TXFN02 1 1 23042,C23200 2 2 200");
    // One leg of the futures binds 184,000, the other nothing, and the two bare calls 96,000.
    EXPECT_EQ(Get("原始保证金"), "280000");
    EXPECT_EQ(Ask(Futures, 7).List("F1 F11"), "TXFN01 0,TXFN02 184000,C23200 96000");
    // Refused are two legs on the same side, a future among options, and a combination without its
    // second leg.
    for (const char* row :
         {",3,TXFN01,B,0,45,1,0,R,TXFN02,B", ",2,TXFN01,S,0,45,1,0,R,C23000,B", ",2,C23000,S,0,0,1,0,R"})
        EXPECT_EQ(Order(row).error, "E111") << row;
}

// Handed out by their strikes, the better cover would go to the option that needs it less.
TEST_F(Markets, BoughtOptionsCoverWhereTheySaveMostAndEachPositionTellsItsShare)
{
    // The put at 19900 covers the one sold at 19800 in full, and 19000 covers 19400 except for 400
    // points, or 20,000. The other way round, 19800 and 19000 would leave a gap of 800.
    for (const char* row : {"P19900,B,0,25", "P19800,S,0,20", "P19000,B,0,5", "P19400,S,0,8"})
        EXPECT_TRUE(Order(Format(",1,%s,1,0,R", row)).isGood) << row;
    EXPECT_EQ(Get("原始保证金"), "20000");
    EXPECT_EQ(Ask(Futures, 7).List("F1 F11"), "P19000 0,P19400 20000,P19800 0,P19900 0");
}

TEST_F(Markets, WhatCoversASoldOptionIsSoldOnlyWithTheMarginForThat)
{
    // One bought call covers the sold one and the other is spare. The waiting futures use up
    // nearly all margin, so a bare sold call could not be carried.
    for (const char* row : {",1,C23000,B,0,302,2,0,R", ",1,C23200,S,0,200,1,0,R", ",0,TXFN01,B,0,22000,27,0,R"})
        EXPECT_TRUE(Order(row).isGood) << row;
    EXPECT_LT(ToInt(Get("可动用保证金")), 10'000);
    EXPECT_TRUE(Order(",1,C23000,S,0,310,1,1,R").isGood); // it waits
    // The waiting sale already claims the spare call, so this one would take away the cover.
    EXPECT_EQ(Order(",1,C23000,S,0,300,1,1,R").error, "E114");
    EXPECT_TRUE(Order(",2,C23200,B,0,98,1,1,I,C23000,S").isGood) << "both are closed together";
    EXPECT_EQ(GetPositions(), "C23000 1 1 302");
}

TEST_F(Markets, ContractsThatExpireAreSettledInCash)
{
    Order(",0,TXFN01,B,0,23001,1,0,R");
    Order(",0,TXFN02,B,0,23052,1,0,R");
    Order(",1,C23000,B,0,302,1,0,R");
    Order(",1,C23200,S,0,200,1,0,R");
    house::SetClock(At(13, 50, 20270120), 0);
    EXPECT_EQ(Ask(Futures, 3).List("F22 F23"), "到期结算 9,到期结算 9,到期结算 9") << "he gave none of these orders";
    house::SetClock(At(9, 0, 20270125), 0);
    EXPECT_EQ(GetPositions(), "TXFN02 1 1 23052");
    // At 23100 the first call is worth 100, and (100 - 302) x 50 is -10,100. The second is worth
    // nothing, so its seller keeps 200 x 50. The future gains 99 points of 200.
    EXPECT_EQ(Ask(Futures, 20).List("F3 F16 F6 F17"),
              "C23000 20270120 100 -10100,C23200 20270120 0 10000,TXFN01 20270120 23100 19800");
    EXPECT_EQ(Ask(Futures, 3).List("F2"), "");
}

TEST_F(Markets, AfterADaysEndNothingIsTakenForItNorWaitsThatCanOnlyTradeAtOnce)
{
    house::SetClock(At(16, 30), 0);
    // The first entry fixes the type of the list, and the bare braces after it take that over. The
    // trailing 3 marks an order that may not wait.
    for (const auto& [group, row, error] : {std::tuple(Stocks, "20261228,0,0,B,2330,1,0,570", "E112"),
                                            {Stocks, "20261229,0,0,B,2330,1,0,570,,,,,,3", "E113"},
                                            {Stocks, "20261229,0,0,B,2330,1,0,570", ""},
                                            {Futures, "20261228,0,TXFN01,B,0,22900,1,0,R", "E112"},
                                            {HongKong, "20261228,0,0,B,00005,400,0,59", "E112"}})
        EXPECT_EQ(Send(group, 1, row).error, error) << row;
    house::SetClock(At(14, 0), 0); // between the day of futures and their night
    EXPECT_EQ(Order("20261229,0,TXFN01,S,4,0,1,0,I").error, "E113");
}

TEST_F(Markets, AHongKongOrderIsPlacedChangedPartlyFilledAndCancelled)
{
    EXPECT_EQ(Send(HongKong, 1, ",0,0,B,00005,500,0,60").error, "E103");
    EXPECT_EQ(Send(HongKong, 1, ",0,0,S,00005,400,0,60").error, "E105");
    const CString id = Send(HongKong, 1, ",0,0,B,00005,2400,0,59.5").Get("F1");
    Send(HongKong, 2, "1,,0," + id + ",,00005,B,400");
    Send(HongKong, 2, "2,,0," + id + ",,00005,B,,60.05");
    EXPECT_EQ(Ask(HongKong, 7).List("F0 F2 F3 F4 F13"), "00005 0 2000 1200 1200");
    Send(HongKong, 11, "H901-0000002,,0," + id + ",,00005,B");
    // The 1200 cancelled are the 400 taken off earlier and the 800 still open at the end.
    EXPECT_EQ(Ask(HongKong, 24).List("F6 F7 F9 F10 F11"), "60.05 2400 1200 1200 0");
    EXPECT_EQ(Ask(HongKong, 5).List("F5 F6 F9 F10"), "60.05 1200 20261228 100000");
    EXPECT_EQ(Ask(HongKong, 28).List("F2 F3 F10"), "4927687 4927687 -72313"); // 72,060, a fee of 180, a duty of 73
    EXPECT_EQ(Ask(HongKong, 5).List("F12"), "253");
    EXPECT_EQ(Ask(HongKong, 6).List("F22"), "253");
    EXPECT_EQ(Ask(HongKong, 24).List("F27"), "253");
}

TEST_F(Markets, ALastingOrderWorksUntilItsLastDay)
{
    // Both trades are at the order's price, but the second comes a day after its last day and may
    // not fill it.
    prices.Trade("00005", 59, 400, At(11, 0, 20261229));
    prices.Trade("00005", 59, 400, At(11, 0, 20261231));
    Send(HongKong, 1, ",0,0,B,00005,1200,5,59,,20261230");
    house::SetClock(At(10, 0, 20261230), 0);
    EXPECT_EQ(Ask(HongKong, 24).List("F9 F15"), "400 部分成交");
    house::SetClock(At(12, 0, 20261231), 0);
    EXPECT_EQ(Ask(HongKong, 24).List("F9"), "");
    EXPECT_EQ(Ask(HongKong, 9).List("F0 F6"), "20261229 400");
}

TEST_F(Markets, WhatBecameOfALastingOrderTodayBeforeAnybodyAskedIsInTodaysLists)
{
    prices.Trade("00005", 59, 400, At(11, 0, 20261229));
    prices.Trade("00005", 59, 800, At(11, 0, 20261230));
    Send(HongKong, 1, ",0,0,B,00005,1200,5,59,,20270104");
    Send(HongKong, 1, ",0,0,B,00005,400,5,58,,20261230");
    // The clock passes both trades in one step, with no request between them. Of the 1200 filled,
    // 800 belong to today, and the position keeps the 400 of the day before apart.
    house::SetClock(At(17, 0, 20261230), 0);
    Open();
    EXPECT_EQ(Ask(HongKong, 24).List("F9 F15"), "0 未成交，已失效,1200 完全成交");
    EXPECT_EQ(Ask(HongKong, 5).List("F6"), "800");
    EXPECT_EQ(Ask(HongKong, 7).List("F0 F2 F4"), "00005 400 800");
    house::SetClock(At(9, 0, 20261231), 0);
    EXPECT_EQ(Ask(HongKong, 24).List("F9") + Ask(HongKong, 5).List("F6"), "");
    EXPECT_EQ(Ask(HongKong, 7).List("F0 F2 F4"), "00005 1200 0");
}

class Guest : public Markets
{
protected:
    Guest()
    {
        // The market has to be set before Open, so that the brokerage works on the house's prices
        // instead of those of the other tests.
        market = &housePrices;
        Open();
        LogIn("demo");
    }
    // Members of this class are destroyed before those of its base, which holds the brokerage; it
    // would otherwise outlast its prices.
    ~Guest() override { brokerage.reset(); } // before its market

    house::Market houseMarket;
    house::MarketPrices housePrices{houseMarket};
};

TEST_F(Guest, SeesWhatHisStocksHaveGainedOnADayUntilTheNextOneBegins)
{
    EXPECT_TRUE(Send(Stocks, 1, ",0,0,B,2330,1,4").isGood);
    const auto listAt = [this](house::Time now) {
        house::SetClock(now, 0);
        std::vector<CString> rows = Split(AskByName(Stocks, "eStockPosition").ListRows("STOCK SF_PNLByTradeDate"), ",");
        std::erase_if(rows, [](const CString& row) { return row.starts_with("7501 "); }); // which trades until 15:00
        return Join(rows, ",");
    };
    const CString gains = listAt(At(13, 31));
    // 8:29 on the next morning still shows the old gains; from 8:30 they start again at 0.
    for (const house::Time later : {At(14, 31), At(23, 0), At(8, 29, 20261229)})
        EXPECT_EQ(listAt(later), gains);
    for (const CString& row : Split(listAt(At(8, 30, 20261229)), ","))
        EXPECT_TRUE(row.ends_with(" 0")) << row << ", and was " << gains;
}

TEST_F(Guest, ASubscriptionEndsOnTheDaysThatItsListNames)
{
    // Keeps the first row. Without a comma, find gives npos and substr leaves the text whole.
    const auto tell = [&](int date) {
        house::SetClock(At(10, 0, date), 0);
        const CString rows =
            AskByName(Stocks, "eListUnderwriting").ListRows("Msg CanOrder CanCancel Date1 Date2 Date3");
        return rows.substr(0, rows.find(','));
    };
    const CString days = " 20261228 20261230 20270104", later = " 20270105 20270107 20270111";
    EXPECT_EQ(tell(20261228), "可申购 Y N" + days);
    Send(Issues, 3, "7502");
    EXPECT_EQ(tell(20261230), "已申购 N Y" + days);
    EXPECT_EQ(tell(20261231), "待抽签 N N" + days);
    EXPECT_EQ(Send(Issues, 2, "7502").error, "E001");
    EXPECT_EQ(tell(20270104), "未中签 N N" + days);
    EXPECT_EQ(tell(20270105), "可申购 Y N" + later);
}

// No window of the guest stays empty, and his money is his deposit and what his trades brought.
TEST_F(Guest, HasSomethingToSeeInEveryQuery)
{
    for (const auto& [group, row] : {std::pair(Stocks, ",0,0,B,2317,1,4"),
                                     {Stocks, ",13,0,S,2317,100,4"},
                                     {Stocks, ",5,0,S,7501,500,4"},
                                     {Futures, ",0,MXFN01,B,24,0,1,2,I"},
                                     {HongKong, ",0,0,S,00005,0,4"}}) {
        // What he holds of 00005 is read from the second record and put in for the 0, so that the
        // sale fits whatever the house gave him.
        const CString held = Ask(HongKong, 7).items.records.at(1)->Get(7);
        const Answer order = Send(group, 1, Replace(row, "00005,0", "00005," + held));
        EXPECT_TRUE(order.isGood) << row << order.items.description;
    }
    EXPECT_EQ(Split(Ask(Stocks, 4).List("F2"), ",").size(), 3u);

    const std::pair<Group, std::vector<int>> kQueries[] = {
        {Stocks, {3, 4, 5, 6, 7, 9, 24, 26, 33, 38, 40, 41, 45, 52, 53, 61}},
        {Issues, {1, 4}},
        {Futures, {3, 4, 6, 7, 9, 20, 25, 27, 28, 29, 36, 41, 51}},
        {HongKong, {5, 6, 7, 8, 9, 14, 17, 24, 26, 27, 28}},
    };
    for (const auto& [group, subCommands] : kQueries) {
        // A record may leave F0 or F1 empty, so the query fails when both are.
        for (const int subCommand : subCommands)
            EXPECT_NE(Ask(group, subCommand).Get("F0") + Ask(group, subCommand).Get("F1"), "")
                << group << "/" << subCommand;
    }
    for (const auto& [group, subCommand] : {std::pair(Stocks, 22), {Stocks, 50}, {Futures, 30}}) {
        const CString sections = List(Ask(group, subCommand).items.records, CTradeRecord::Section);
        EXPECT_TRUE(sections.starts_with("0,") && Find(sections, "1,2") > 0) << group << "/" << subCommand;
    }
    EXPECT_EQ(Ask(Stocks, 21).ListRows("StockID"), "2323,1216");
    EXPECT_EQ(AskByName(Stocks, "eQuotaTradition", {"2881,7501,x"}).ListRows("CRStas Qty1 Marge1"), "0 496 0.6,1 0 0");
    EXPECT_EQ(AskByName(Futures, "efOptionsPositionQuery").ListRows("CM001290 TR003390"), "F 1,F 2,O 2");
    EXPECT_NE(Find(AskByName(Futures, "efQueryPrivilege", {"20261228", "FIMTXN"}).GetPage(), "46,000"), -1);

    double money = 10'000'000;
    for (const CString& net : Split(Ask(Stocks, 5).List("F11"), ","))
        money += ToDouble(net);
    EXPECT_NEAR(ToDouble(GetMoney()), money, 0.01);
}
} // namespace
