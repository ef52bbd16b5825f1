/*
 * Checks that trades of different markets sort by the moment at which they really happen, and that
 * the trades of a long list survive many quotes without one. GetMoment is given the trade alone,
 * so the day must have been set in the host's feed by BeginDay before.
 */
#include "RvProxy/testing/MarketHost.h"
#include "alerts/trades/TradeInbox.h"
#include "kySymbol/SymbolList.h"

#include <gtest/gtest.h>

// The evening's trades of a future are later than the stocks' day, and those after midnight later still.
TEST(TradeInbox, TradesOfAllMarketsStandInTheirOrderAtNightToo)
{
    FeedSymbol future = MakeStock("TXF.TF", "台指期");
    future.exchange = kExchTF;
    future.tradeTimes = {15002400, 500, 8451345, -1};
    MarketHost host({MakeStock("2330.TW", "晨曜"), future});
    host.feed.BeginDay(kExchTF, 20261225);
    host.Settle();
    constexpr int kHour = 3600;
    const AlertTrade trades[] = {{.symbol = "2330.TW", .time = 9 * kHour},
                                 {.symbol = "2330.TW", .time = 13 * kHour},
                                 {.symbol = "TXF.TF", .time = 15 * kHour},
                                 {.symbol = "TXF.TF", .time = 23 * kHour},
                                 {.symbol = "TXF.TF", .time = kHour / 2},
                                 {.symbol = "TXF.TF", .time = 9 * kHour}};
    // With less_equal as the order, equal moments fail too: each trade must be later than the one
    // above it, though the clock falls from 23:00 to 0:30.
    EXPECT_TRUE(std::ranges::is_sorted(trades, std::ranges::less_equal(), GetMoment));

    host.feed.BeginDay(kExchTW, 20261225);
    host.feed.BeginDay(kExchTF, 20261228);
    // The future's Monday, the 28th, opens on Friday at 15:00, before the stock's 16:00, and its
    // 0:30 falls on Saturday the 26th.
    EXPECT_LT(GetMoment(trades[2]), GetMoment({.symbol = "2330.TW", .time = 16 * kHour})) << "Monday begins on Friday";
    EXPECT_EQ(GetMoment(trades[4]).GetDate(), 20261226);
}

TEST(TradeInbox, StocksThatHaveNotTradedPushNoTradeOut)
{
    std::vector<FeedSymbol> stocks;
    std::vector<SymbolInfo> infos;
    for (int number = 1000; number < 1500; ++number) {
        stocks.push_back(MakeStock(std::to_string(number) + ".TW", ""));
        infos.push_back({.id = stocks.back().id});
    }
    MarketHost host(stocks);
    CKYSymbolListMgr lists;
    const auto list = std::make_shared<CStockList>(lists);
    list->SetupFromInfoRecords(infos);
    const CString ids = list->BuildIDText();
    RvAddAlertTS(ids);
    host.Settle();
    CTradeInbox inbox({}, list);
    // Ten stocks at each end have a volume, 1000 to 1009 and 1490 to 1499: "1490.TW" is longer
    // than "1490" and so greater. The 480 between them have none.
    for (const FeedSymbol& stock : stocks)
        host.feed.SetQuote(stock.id, {{field::TotalVolume, stock.id < "1010" || stock.id > "1490" ? 1 : 0}});
    EXPECT_EQ(std::ranges::count(inbox.Take(), 1, &AlertTrade::totalVolume), 20);
    RvRemoveAlertTS(ids);
}
