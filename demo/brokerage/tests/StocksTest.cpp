/*
 * Checks stock trading from the order to the money: what is filled, what it costs and binds, what
 * is held afterwards, and what the end of the day does to open orders. The tests send rows, move
 * prices or the clock, and compare the lists of orders, trades, holdings and gains with sums
 * worked out by hand. Trades can be entered for a later time, and setting the clock past it lets
 * them fill waiting orders. The customer begins with 10,000,000 at 10:00 on the first day. Where
 * Open stands between two steps, the state has to survive in the book.
 */
#include "Client.h"

#include <set>
#include <thread>

namespace
{
class Stock : public CustomerTest
{
protected:
    // The kind of price and the price come together: "0,530" is a limit of 530, and "1" alone
    // means the upper limit.
    Answer ChangePrice(const Answer& order, const CString& typeAndPrice) const
    {
        return Send(Stocks, 2, "2,,0,0," + order.Get("F3") + ",,2330,B,,,,,," + typeAndPrice);
    }
    Answer Reduce(const Answer& order, const CString& quantity) const
    {
        // The quantity is what is taken off, in lots, and not what remains.
        return Send(Stocks, 2, "1,,0,0," + order.Get("F3") + ",,2330,B,,,,," + quantity);
    }
    Answer Orders() const { return Ask(Stocks, 3, ",,,,1"); } // as they came
    CString GetShares() const { return List(Ask(Stocks, 6).items.records, CStockPositionRecord::Cash + 1); }
};

TEST_F(Stock, ALargeOrderTakesWhatEachPriceOffersAndPaysOneFee)
{
    // 581 and 582 offer 3,000 shares each, so the average is 581.5 and 2,000 shares wait. The fee
    // follows the running total of the order: 4,971 less the 2,483 already charged is 2,488.
    const Answer order = Buy("8", "585");
    ASSERT_TRUE(order.isGood) << order.items.description;
    EXPECT_EQ(Orders().List("F8 F7 F10 F24 F16"), "A0001 8000 6000 581.5 部分成交");
    EXPECT_EQ(ReadXml(Orders().result).SelectNodes("//Detail[@F0=4]").size(), 2u);
    // 0.1425 % of 1,743,000 is 2,483.78, and of all 3,489,000 it is 4,971.83
    EXPECT_EQ(Ask(Stocks, 40).List("F7 F8 F11 F9"), "581 3000 2483 -1745483,582 3000 2488 -1748488");
    // 10,000,000 less 3,493,971; the two lots that still wait are not deducted here.
    EXPECT_EQ(GetMoney(), "6506029");
    EXPECT_EQ(Ask(Stocks, 45).List("F0 F1 F2"), "20261224 20261228 0,20261225 20261229 0,20261228 20261230 -3493971");
}

TEST_F(Stock, SellsTheOldestOfWhatIsHeldAndNotOfferedAlready)
{
    Buy("4", "582");
    Send(Stocks, 1, ",13,0,B,2330,30,0,581");
    EXPECT_EQ(GetShares(), "4030");
    // Sells the 3,000 shares bought at 581 and leaves the later lot at 582. The tax of 2,610 is
    // 0.15 % of 1,740,000.
    Sell("3", "575");
    EXPECT_EQ(Ask(Stocks, 6).List("F0 F2 F4 F6 F8 F13 F17 F7"), "2330 0 4 3 1 30 30 1");
    // The fees are 2,483 and 2,479, and the tax is that of a day trade.
    EXPECT_EQ(Ask(Stocks, 26).List("F8 F12 F13 F10 F11 F14"), "3000 1743000 1740000 4962 2610 -10572");
    EXPECT_EQ(Ask(Stocks, 24).List("F7 F9"), "1000 582,30 581");

    // This offer claims the last whole lot, so the next sale is refused although the lot is still
    // held. The 30 odd shares stay free.
    EXPECT_TRUE(Sell("1", "600").isGood);
    EXPECT_EQ(Sell("1", "580").error, "E105");
    EXPECT_EQ(AskByName(Stocks, "eStockPosition").ListRows("OTYPE RQTY AORDQTY"), "0 1030 30");
}

// 210.35 and 210.70, of which nobody pays the cents.
TEST_F(Stock, WhatATradeHasGainedIsWhatHisMoneyHas)
{
    Send(Stocks, 1, ",5,0,B,7501,7,0,30.05");
    EXPECT_EQ(AskByName(Stocks, "eStockPosition").ListRows("COST ORI_PRICE"), "210 30.05");
    EXPECT_EQ(Ask(Stocks, 24).Get("F15") + Ask(Stocks, 24).Get("F26"), "210");
    prices.Move("7501", 0.1);
    Send(Stocks, 1, ",5,0,S,7501,7,0,30.1");
    // Both sides count as 210, so what is lost is two fees of 20.
    EXPECT_EQ(Ask(Stocks, 26).List("F12 F13 F10 F14"), "210 210 40 -40");
    EXPECT_EQ(GetMoney(), "9999960");
}

TEST_F(Stock, AWarrantThatEndsIsWorthWhatItsUnderlyingIsBeyondTheStrike)
{
    for (const char* row : {",0,0,B,030001,2,0,0.81", ",0,0,B,03001P,3,0,0.03"})
        ASSERT_TRUE(Send(Stocks, 1, row).isGood) << row;
    house::SetClock(At(9, 0, 20270121), 0);
    EXPECT_EQ(GetShares(), "");
    // The first warrant pays 1 for each of 2,000 shares. The second ends worthless, and its cost
    // of 90 is lost.
    EXPECT_EQ(Ask(Stocks, 26).List("F12 F13"), "1620 2000,90 0"); // (23,100 - 23,000) x 0.01
}

TEST_F(Stock, CreditBindsAPartAndGivesItBackWithTheGain)
{
    Send(Stocks, 1, ",0,5,B,2330,1,0,581"); // 40 % of 581,000 and a fee of 827
    EXPECT_EQ(GetMoney(), "9766773");
    Send(Stocks, 1, ",0,6,S,2330,2,0,580"); // 90 % of 1,160,000, a fee of 1,653 and a tax of 3,480
    EXPECT_EQ(GetMoney(), "8717640");
    EXPECT_EQ(Ask(Stocks, 6).List("F8 F24 F33"), "0 1 2");
    EXPECT_EQ(Ask(Stocks, 24).List("F13 F14"), "827 0,1653 3480");
    // The loan is the other 60 % of 581,000. The ratios in percent are 580,000 / 348,600 for the
    // purchase and (1,160,000 + 1,044,000) / 1,160,000 for the short sale.
    EXPECT_EQ(Ask(Stocks, 7).List("F0 F5 F7 F13"), "3 1000 348600 166.38,4 2000 1160000 190.00");
    EXPECT_EQ(Sell("1", "580").error, "E105"); // none is held for cash
    // Two lots are sold short, so three cannot be bought back.
    EXPECT_EQ(Send(Stocks, 1, ",0,6,B,2330,3,0,581").error, "E105");

    prices.Move("2330", -10);
    Send(Stocks, 1, ",0,5,S,2330,1,0,570"); // loses 11,000, and 812 and 1,710
    Send(Stocks, 1, ",0,6,B,2330,2,0,571"); // gains 18,000, less 1,627
    EXPECT_EQ(GetMoney(), "9996891");
    // -11,000 - 827 - 812 - 1,710, and 18,000 - 1,653 - 3,480 - 1,627: the result of a closed
    // position includes the costs of opening it.
    EXPECT_EQ(Ask(Stocks, 26).List("F14"), "-14349,11240");
    EXPECT_EQ(Ask(Stocks, 38).List("F0"), "");
}

// The loan of an earlier day stays. What is cleared gains 2,000, less fees of 829 and 832 and a tax of 1,752.
TEST_F(Stock, AMarginPurchaseAndAShortSaleOfOneDayClearBothLoans)
{
    Send(Stocks, 1, ",0,5,B,2330,1,0,581");
    house::SetClock(At(10, 0, 20261229), 0);
    prices.Move("2330", 1);
    Send(Stocks, 1, ",0,5,B,2330,1,0,582");
    // A move counts from the base price and not from the move before: 580 + 4 is 584.
    prices.Move("2330", 4);
    Send(Stocks, 1, ",0,6,S,2330,2,0,584");
    // At 14:00 both loans stand in full. By 15:00 today's purchase at 582 has been set against one
    // of the lots sold short, and the one at 581 remains.
    for (const auto& [hour, left] : {std::pair(14, "3 2000 581.5,4 2000 584"), {15, "3 1000 581,4 1000 584"}}) {
        house::SetClock(At(hour, 0, 20261229), 0);
        EXPECT_EQ(AskByName(Stocks, "eStockPosition").ListRows("OTYPE QTY ORI_PRICE"), left);
    }
    Open();
    EXPECT_EQ(Ask(Stocks, 26).List("F6 F9 F14"), "3 584 1171,4 584 -2584");
    EXPECT_EQ(GetMoney(), "9237176"); // a guarantee of 525,600 stays, and a loan on 581,000
}

// Of these three lots the first one was held before.
TEST_F(Stock, ADayTradePaysHalfTheTax)
{
    Buy("1", "581");
    house::SetClock(At(10, 0, 20261229), 0);
    Buy("1", "581");
    Sell("2", "580");
    // The trailing 7 lets him sell what he does not hold and buy it back on the same day. Of the
    // two lots sold before, one was bought today, so their tax is 1,740 + 870.
    Send(Stocks, 1, ",0,0,S,2330,1,0,580,,,,,,,7");
    EXPECT_EQ(Ask(Stocks, 40).List("F8 F12"), "1000 0,2000 2610,1000 870");
}

// Two lots are held at 581. Of the three that he sells he has bought two on the same day: neither his odd lots nor what
// he has bought on margin are among them.
TEST_F(Stock, ASaleIsSetOffAgainstThePurchasesOfItsDayBeforeWhatWasHeld)
{
    Buy("2", "581");
    house::SetClock(At(10, 0, 20261229), 0);
    prices.Move("2330", 20);
    Send(Stocks, 1, ",13,0,B,2330,30,0,601");
    Send(Stocks, 1, ",0,5,B,2330,1,0,601");
    Buy("2", "601");
    Send(Stocks, 1, ",13,0,S,2330,50,0,600");
    Sell("3", "600");
    // The 50 odd shares come from the holding at 581. The three lots cost 2 x 601,000 + 581,000,
    // and their tax is 2 x 900 + 1,800.
    EXPECT_EQ(Ask(Stocks, 26).List("F8 F12 F13 F11"), "50 29050 30000 90,3000 1783000 1800000 3600");
    EXPECT_EQ(Ask(Stocks, 24).List("F7 F9"), "950 581,30 601,1000 601");
    EXPECT_EQ(AskByName(Stocks, "eStockPosition").ListRows("OTYPE QTY ORI_PRICE"), "0 980 581.612245,3 1000 601");
}

// One lot is held at 581. It is sold as any other until he buys it back, after the one that he has sold beyond it.
TEST_F(Stock, WhatIsSoldFirstAndBoughtBackLeavesWhatWasHeld)
{
    Buy("1", "581");
    house::SetClock(At(10, 0, 20261229), 0);
    prices.Move("2330", 20);
    // The first sale disposes of the held lot. The second goes beyond it and is still open, so the
    // list of gains stays the same.
    for (int i = 0; i < 2; ++i) {
        Send(Stocks, 1, ",0,0,S,2330,1,0,600,,,,,,,7");
        EXPECT_EQ(Ask(Stocks, 26).List("F8 F12 F13 F10 F11"), "1000 581000 600000 1682 1800");
    }
    // One lot closes the sale beyond the holding, one restores the held lot with its old price and
    // fee, and the third is new. The fee of 2,569 is split into 856, 857 and 856, so that no unit
    // is lost.
    Buy("3", "601");
    EXPECT_EQ(Ask(Stocks, 26).List("F12 F13 F10 F11 F14"), "601000 600000 1711 900 -3611,601000 600000 1712 900 -3612");
    EXPECT_EQ(Ask(Stocks, 24).List("F7 F9 F13"), "1000 581 827,1000 601 856");
    EXPECT_EQ(GetMoney(), "8809094");
}

TEST_F(Stock, WhatWasSoldFirstIsBoughtInByTheEvening)
{
    Send(Stocks, 1, ",0,0,S,2330,2,0,580,,,,,,,7");
    EXPECT_EQ(AskByName(Stocks, "eUnrelidPrfitLoss", {"1000", "2330"}).ListRows("OTYPE QTY ORI_PRICE"), "S 2000 580");
    Buy("1", "581");
    // One of the two lots is still owed at the end of the day, and the house buys it back with an
    // order of its own.
    house::SetClock(At(15, 0), 0);
    EXPECT_EQ(Orders().List("F3 F10 F19"), "2 2000 完全成交,1 1000 完全成交,1 1000 先卖未回补，代为买回");
    EXPECT_EQ(GetShares(), "0");
    EXPECT_EQ(Ask(Stocks, 33).List("F6 F7"), "0 1,0 1,16 2"); // whose name the history tells too
}

// 50 shares are no part of a lot: it is the lot that has to be bought back, and they are his to sell.
TEST_F(Stock, OddLotsStandBesideALotThatWasSoldFirst)
{
    Send(Stocks, 1, ",13,0,B,2330,50,0,581");
    const Answer waiting = Send(Stocks, 1, ",0,0,S,2330,1,0,600,,,,,,,7");
    EXPECT_EQ(AskByName(Stocks, "eStockPosition").ListRows("OTYPE QTY AORDQTY"), "0 50 50");
    // At 580 the waiting sale trades. Now the short lot gets its own line, and the 50 odd shares
    // stay free to sell.
    ChangePrice(waiting, "0,580");
    EXPECT_EQ(AskByName(Stocks, "eStockPosition").ListRows("OTYPE QTY AORDQTY"), "S 1000 1000,0 50 50");
    EXPECT_EQ(AskByName(Stocks, "eRtPositionEX1000").ListRows("NETQTY0 AORDQTY0 NETQTY9 AORDQTY9"), "-1 -1 50 50");
    Send(Stocks, 1, ",13,0,S,2330,20,0,580");
    Send(Stocks, 1, ",13,0,B,2330,5,0,581");
    house::SetClock(At(15, 0), 0);
    // 50 - 20 + 5 odd shares are left, and the short lot has been bought back.
    EXPECT_EQ(AskByName(Stocks, "eStockPosition").ListRows("OTYPE QTY"), "0 35");
}

TEST_F(Stock, BuyingBackWhatWasSoldFirstTakesNoMoneyBesideItsProceeds)
{
    const auto used = [&] { return AskByName(Stocks, "eQuota").ListRows("Used"); };
    Send(Stocks, 1, ",0,0,S,2330,2,0,580,,,,,,,7");
    EXPECT_EQ(used(), "1160000");
    // This lot and one of the next three cover what was sold first and bind nothing more. The last
    // figure is 1,160,000 + 1,140,000 + 1,624.
    Buy("1", "570");
    EXPECT_EQ(used(), "1160000");
    Buy("3", "570"); // two of them are new, for 1,140,000 and a fee of 1,624
    EXPECT_EQ(used(), "2301624");
}

TEST_F(Stock, AnOrderThatTheCloseLeftOpenHoldsNothingBackAfterIt)
{
    Buy("1", "581");
    Sell("1", "600");
    // The sale at 600 has lapsed by now, so its lot is free for an order at the fixed price after
    // the close.
    house::SetClock(At(13, 40), 0);
    EXPECT_EQ(Orders().List("F16"), "完全成交,未成交，已失效");
    EXPECT_TRUE(Send(Stocks, 1, ",2,0,S,2330,1").isGood);
}

TEST_F(Stock, RefusesWhatABrokerageRefuses)
{
    // The base price is 580 with limits of 522 and 638, and prices at this height go in whole
    // steps. 18 lots cost 10,440,000, more than he has. 1,000 shares are a whole lot and no odd
    // one.
    const std::pair<const char*, const char*> kCases[] = {
        {",0,0,B,2330,1,0,639", "E101"},
        {",0,0,B,2330,1,0,521", "E101"},
        {",0,0,B,2330,1,0,0", "E101"},
        {",5,0,B,7501,1,0,300", "E101"},
        {",0,0,B,2330,1,0,580.5", "E102"},
        {",0,0,B,2330,0,0,580", "E103"},
        {",0,0,B,2330,1.5,0,580", "E103"},
        {",0,0,B,2330,4294968,0,580", "E103"}, // 704 shares more than 32 bits hold
        {",13,0,B,2330,1000,0,580", "E103"},
        {",0,0,B,2330,18,0,580", "E104"},
        {",0,0,S,2330,1,0,580", "E105"},
        {",0,0,,2330,1,0,580", "E107"}, // no side is no sale
        {",0,0,B,9999,1,0,580", "E003"},
        {",13,5,B,2330,10,0,580", "E109"},
        {",5,6,S,7501,1000,0,30", "E109"},
        {",0,0,B,7501,1,0,30", "E111"}, // not on the regular board
        {",7,0,B,2330,1,0,580", "E111"},
        {",0,0,B,2330,1,5,580", "E111"},
    };
    for (const auto& [row, error] : kCases)
        EXPECT_EQ(Send(Stocks, 1, row).error, error) << row;
    EXPECT_EQ(Send(Stocks, 1, ",13,0,B,030001,500,0,0.8").error, "E111") << "a warrant has whole lots alone";
    EXPECT_EQ(Orders().List("F8"), "");

    // The customer's own name for the order, C1, makes the repeat recognisable.
    EXPECT_TRUE(Buy("1", "570", "C1").isGood);
    EXPECT_EQ(Buy("1", "570", "C1").items.description, "重复委托");
    house::SetClock(At(13, 40), 0);
    EXPECT_EQ(Buy("1", "580").error, "E001");
}

TEST_F(Stock, AnOrderThatMayNotWaitLeavesNothingOpen)
{
    // 581 offers three of the four lots. With a 4 nothing is filled; with a 3 three lots are, and
    // the rest is cancelled. The last order has no limit and finds all four.
    Send(Stocks, 1, ",0,0,B,2330,4,0,581,,,,,,4");
    Send(Stocks, 1, ",0,0,B,2330,4,0,581,,,,,,3");
    Send(Stocks, 1, ",0,0,B,2330,4,4,0,,,,,,4");
    EXPECT_EQ(Orders().List("F6 F10 F11 F12"), "581 0 4000 0,581 3000 1000 0,0 4000 0 0");
}

TEST_F(Stock, ChangesWhatIsOpenAndChecksANewPriceAsANewOrder)
{
    const Answer order = Buy("19", "522"); // leaves 82,000, and 67,867 after its fee
    // 130 x 522 is 67,860, which would just fit, but not with its fee.
    EXPECT_EQ(Send(Stocks, 1, ",13,0,B,2330,130,0,522").error, "E104");
    EXPECT_EQ(ChangePrice(order, "0,530").error, "E104");
    EXPECT_EQ(ChangePrice(order, "1").error, "E104"); // the upper limit
    EXPECT_EQ(ChangePrice(order, "0,524.5").error, "E102");
    EXPECT_TRUE(ChangePrice(order, "0,525").isGood); // what the order itself holds back is there for it
    EXPECT_EQ(Reduce(order, "4294968").error, "E103");
    EXPECT_TRUE(Reduce(order, "15").isGood);
    EXPECT_TRUE(ChangePrice(order, "0,581").isGood);
    Open();
    EXPECT_EQ(Orders().List("F6 F7 F22 F10"), "581 19000 4000 3000");
    // One lot is still open and goes; with the 15 taken off before, that makes 16,000 cancelled.
    EXPECT_TRUE(Reduce(order, "9").isGood); // more than is open
    EXPECT_EQ(Orders().List("F22 F11 F16"), "3000 16000 部分成交，余量取消");
    EXPECT_EQ(Reduce(order, "1").error, "E005");
}

TEST_F(Stock, AWaitingOrderTakesFromEachTradeWhoeverAsksWhen)
{
    // The first trade is older than the order, the second fills one lot, and the third is above
    // the limit. The fourth fills the last two lots at 569, the price traded.
    prices.Trade("2330", 560, 9000, At(9, 30));
    prices.Trade("2330", 570, 1000, At(10, 30));
    prices.Trade("2330", 571, 9000, At(10, 35));
    prices.Trade("2330", 569, 5000, At(12, 0));
    Buy("3", "570");
    house::SetClock(At(11, 0), 0);
    EXPECT_EQ(Orders().List("F10 F26"), "1000 103000");
    Open();
    house::SetClock(At(13, 0), 0);
    EXPECT_EQ(Ask(Stocks, 4).List("F5 F6 F10"), "569 2000 120000,570 1000 103000");
}

// The upper limit would bind a tenth more.
TEST_F(Stock, AfterTheCloseAFixedPriceBindsNoMoreThanItself)
{
    // 17,000 x 638 would be 10,846,000, more than he has, while the order fits at the fixed 580.
    house::SetClock(At(14, 0), 0);
    EXPECT_TRUE(Send(Stocks, 1, ",2,0,B,2330,17").isGood); // 9,874,050 with its fee
    house::SetClock(At(15, 0), 0);
    EXPECT_EQ(GetShares(), "17000");
}

TEST_F(Stock, AfterHoursOrdersMeetAtTheCloseAndLaterOnesWaitForTheNextDay)
{
    house::SetClock(At(14, 0), 0);
    Send(Stocks, 1, ",2,0,B,2330,1");
    Send(Stocks, 1, ",1,0,B,2330,5,0,585");
    // The odd lots meet at the close of 580: the order at 585 pays 580, and this one at 575 misses
    // it and lapses.
    Send(Stocks, 1, ",1,0,B,2330,7,0,575");
    house::SetClock(At(15, 0), 0);
    // Today's sessions are over, so the order is booked for the next day and filled there at 574.
    EXPECT_EQ(Buy("1", "575").List("F0 F2"), "1 20261229");
    EXPECT_EQ(Orders().List("F10 F24 F16"), "1000 580 完全成交,5 580 完全成交,0 0 未成交，已失效,0 0 预约成功");
    EXPECT_EQ(Ask(Stocks, 61).List("F0 F6 F7 F10"), "0 20261229 1 083000,3 20261229 0 050000,100 20261228 0 161000");

    prices.Trade("2330", 574, 9000, At(9, 0, 20261229));
    house::SetClock(At(9, 5, 20261229), 0);
    EXPECT_EQ(Orders().List("F9 F10 F24"), "0 1000 574");
    EXPECT_EQ(Ask(Stocks, 6).List("F2 F11 F4 F8"), "1 5 1 2");
    EXPECT_EQ(Ask(Stocks, 9, "20261201,20261228").List("F0"), "20261228,20261228");
}

TEST_F(Stock, OfTheEmergingBoardTradesOnWhenAllOthersHaveEnded)
{
    prices.Trade("7501", 29, 1000, At(14, 45));
    house::SetClock(At(14, 40), 0);
    for (const char* const row :
         {"20261228,0,0,B,2330,1,0,575", "20261228,2,0,B,2330,1", "20261228,1,0,B,2330,5,0,585"})
        EXPECT_EQ(Send(Stocks, 1, row).error, "E001") << row;
    // 1,000 of the 2,000 shares are filled by the trade of 14:45. This board ends at 15:00, and
    // the rest is cancelled then.
    EXPECT_EQ(Send(Stocks, 1, "20261228,5,0,B,7501,2000,0,29").error, "");
    EXPECT_EQ(Orders().List("F10 F16"), "0 委托成功");
    house::SetClock(At(14, 50), 0);
    EXPECT_EQ(Orders().List("F10 F16"), "1000 部分成交");
    house::SetClock(At(15, 0), 0);
    EXPECT_EQ(Orders().List("F10 F16"), "1000 部分成交，余量取消");
}

// The next request may come on another day or, as the clock replays, earlier on the same one.
TEST_F(Stock, ADayIsTradedToItsEndBeforeItsOrdersAreHistory)
{
    prices.Trade("2330", 569, 9000, At(13, 0));
    int shares = 0;
    // The first of these times sets the clock back on the same day. Either way the trade of 13:00
    // must still fill the order at 570 first, while the one at 560 gets nothing.
    for (const house::Time next : {At(9, 0), At(9, 0, 20261229)}) {
        house::SetClock(At(10, 0), 0);
        Buy("1", "570");
        Buy("1", "560");
        house::SetClock(next, 0);
        Open();
        EXPECT_EQ(GetShares(), std::to_string(shares += 1000));
        EXPECT_EQ(Orders().List("F8"), "");
    }
    EXPECT_EQ(Split(Ask(Stocks, 33).List("F12"), ",").size(), 4u);
}

// A refused row must not shift the answers of those after it.
TEST_F(Stock, AnswersEachOfManyOrdersAndCancels)
{
    // The third row gets number A0001, so refused rows use up none.
    const Answer orders = Send(Stocks,
                               10,
                               "9A01-0000001,,0,0,B,2330,1,0,570;9A01-0000002,,0,0,B,2330,1,0,580.5;"
                               "9A01-0000002,,5,0,B,7501,1500,0,29");
    ASSERT_EQ(orders.List("F1 F4"), "E002 ,E102 , A0001");
    const CString cancel = ",,5,0,20261228-1,,7501,B";
    // In turn an account that is not his, an unknown order, one that succeeds, and the same order
    // again, which is no longer open.
    const Answer cancels =
        Send(Stocks,
             12,
             "9A01-0000001" + cancel + ";9A01-0000002,,5,0,x,,7501,B;9A01-0000002" + cancel + ";9A01-0000002" + cancel);
    EXPECT_EQ(cancels.List("F1"), "E002,E004,,E005");
    EXPECT_EQ(Orders().List("F1 F7 F16"), "5 1500 已取消");
}

TEST_F(Stock, ServesOrdersAcrossMarkets)
{
    // Signs each row for the account of its own market. The keys run "0", "1", "2", as size() is
    // read before the entry is inserted.
    const auto send = [&](int subCommand, std::vector<std::pair<int, CString>> rows) {
        std::map<std::string, DUDOrderSet> sets;
        for (const auto& [group, text] : rows) {
            const CString row = GetAccount(group).accountId + text;
            sets[std::to_string(sets.size())] = {Sign(group, row), ToRows(row), {}, {GetAccount(group)}};
        }
        Answer answer;
        plugin->ExecuteMulti(6, subCommand, "", {GetAccount(Stocks)}, {}, sets, answer.result, &answer.items);
        return answer.items.errorCode;
    };
    // The first order's text has characters that mean something in XML; it must come back
    // unchanged after Open.
    EXPECT_EQ(send(1,
                   {{Stocks, ",,0,0,B,2330,1,0,570,,<a|'b'>"},
                    {Futures, ",,0,TXFN01,B,0,22000,1,0,R"},
                    {HongKong, ",,0,0,B,00005,400,0,59"}}),
              "");
    Open();
    EXPECT_EQ(Orders().List("F30"), "<a|'b'>");
    // The three orders share one count for the day across their markets.
    EXPECT_EQ(send(2, {{Stocks, ",0,,0,0,20261228-1"}, {Futures, ",0,,20261228-2"}, {HongKong, ",0,,0,0,20261228-3"}}),
              "");
    EXPECT_EQ(Orders().Get("F16") + Ask(Futures, 3).Get("F22") + Ask(HongKong, 24).Get("F15"), "已取消已取消已取消");
}

TEST_F(Stock, ASubscriptionIsTakenOnceAndCanBeWithdrawn)
{
    EXPECT_TRUE(Send(Issues, 3, "7502").isGood);
    EXPECT_EQ(Send(Issues, 3, "7502").error, "E106");
    EXPECT_EQ(Send(Issues, 3, "2330").error, "E003");
    EXPECT_TRUE(Send(Issues, 2, "7502").isGood);
    EXPECT_EQ(Send(Issues, 2, "7502").error, "E004");
}

// Each thread must get the answers to its own orders, and the book all of them.
TEST_F(Stock, TwoThreadsPlaceOrdersAtOnce)
{
    constexpr int kOrders = 15;
    std::set<CString> numbers[2];
    const auto place = [&](int who) {
        for (int i = 0; i < kOrders; ++i) {
            const CString name = Format("%d-%d", who, i);
            const Answer order = Send(Stocks, 1, ",13,0,B,2330,1,0,570,," + name);
            // An answer that went to the wrong thread would carry the other one's name.
            EXPECT_EQ(List(order.items.records, COrderRecord::CustomerId), name);
            numbers[who].insert(order.Get("F1"));
        }
    };
    std::thread other(place, 1);
    place(0);
    other.join();
    // merge leaves duplicates behind, so a number given out twice would make the set smaller than
    // 30.
    numbers[0].merge(numbers[1]);
    EXPECT_EQ(numbers[0].size(), 2u * kOrders);
}
} // namespace
