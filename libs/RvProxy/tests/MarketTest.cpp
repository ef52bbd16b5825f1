/*
 * Drives the market behind CMarket::Get() with a scripted feed and checks which notifications
 * arrive and what quotes, series and archive then hold. A test builds a MarketHost, changes the
 * feed or calls its receiver directly, lets Settle or WaitFor bring the work to its end, and then
 * compares. Expectations placed before Settle look at what the call itself did, those after it at
 * what came later. The host has to exist before a Shown, which looks its symbol up at once; as the
 * later local, the Shown is also released first.
 */
#include "RvProxy/testing/MarketHost.h"
#include "core/Log.h"

namespace
{
const std::vector<FeedSymbol> kStocks = {MakeStock("2330.TW", "晨曜電"), MakeStock("2317.TW", "宏遠精")};
// Nine o'clock as seconds since midnight, 32400. Trade times are counted this way throughout, so
// kOpen + 1 is 09:00:01.
constexpr int kOpen = 9 * 3600;

// A symbol that somebody shows.
class Shown
{
public:
    // One Want here is matched by one Release in the destructor, so the scope of the object is the
    // length of the subscription. Find gives null for an id that is not listed, and operator->
    // needs a real symbol, so the host must list the id.
    explicit Shown(const CString& id) : symbol_(CMarket::Get().Find(id)) { CMarket::Get().Want({symbol_}); }
    ~Shown() { CMarket::Get().Release({symbol_}); }
    const Symbol* operator->() const { return symbol_.get(); }
    const SymbolPtr& Get() const { return symbol_; }

private:
    SymbolPtr symbol_;
};

// Flattens the trade series into its prices, oldest entry first, so that one comparison reveals a
// trade that is lost, doubled or out of order.
std::vector<int> GetPrices(const Symbol& symbol)
{
    std::vector<int> prices;
    const Ticks& trades = symbol.GetTicks(tick::Trades);
    for (int i = 0; i < trades.GetCount(); ++i)
        prices.push_back(trades.GetInt(i, field::Price));
    return prices;
}

TEST(Market, TellsWhatChangedOnceAndNothingWhenNothingDid)
{
    MarketHost host(kStocks);
    host.feed.SetQuote("2330.TW", {{field::Price, 58000}, {field::ReferencePrice, 57000}});
    const Shown stock("2330.tw");
    EXPECT_EQ(stock->quote.GetInt(field::Price), 58000); // at hand at once
    EXPECT_TRUE(host.told.empty());                      // but never told from inside a request
    host.Settle();
    EXPECT_EQ(host.Count(RvCode::SymbolChange, "2330.TW"), 1);
    EXPECT_EQ(host.Count(RvCode::SymbolTick, "2330.TW"), 1);

    // From here on only new notifications count. The repeated 58000 equals what is already held,
    // and 2317.TW has no Shown, so neither may be told.
    host.told.clear();
    host.feed.SetQuote("2330.TW", {{field::Price, 58000}});
    host.feed.SetQuote("2317.TW", {{field::Price, 10000}}); // nobody shows it
    host.Settle();
    EXPECT_TRUE(host.told.empty());

    // Three prices arrive before the market gets a chance to take them over. Until Settle the view
    // still reads 58000; afterwards it reads 58300.
    for (const int price : {58100, 58200, 58300})
        host.feed.SetQuote("2330.TW", {{field::Price, price}});
    EXPECT_EQ(stock->quote.GetInt(field::Price), 58000); // a view may be reading
    host.Settle();
    // A new price alone is a tick and no change of the symbol. The ticks may be merged, hence at
    // most two for three prices.
    EXPECT_EQ(host.Count(RvCode::SymbolChange), 0);
    EXPECT_LE(host.Count(RvCode::SymbolTick), 2);
    EXPECT_EQ(stock->quote.GetInt(field::Price), 58300);
    // It is 58200 and not 58000: prices that are told together still count one after the other.
    EXPECT_EQ(stock->quote.GetInt(field::PriceBefore), 58200);
}

TEST(Market, NothingWasTradedAtAPriceOfZero)
{
    FeedSymbol rate = MakeStock("RATE.TW", "利率");
    // The type decides what 0 means. For the stock it reads as no price at all, kNoInt, while an
    // index such as a rate may really stand at 0 and keeps it.
    rate.type = kTypeIndex;
    MarketHost host({kStocks[0], rate});
    const Fields quote = {{field::Price, 0}, {field::OddPrice, 0}, {field::ReferencePrice, 57000}};
    for (const char* const id : {"2330.TW", "RATE.TW"})
        host.feed.SetQuote(id, quote);
    const Shown stock("2330.TW"), shownRate("RATE.TW");
    EXPECT_EQ(stock->quote.GetInt(field::Price), kNoInt);
    EXPECT_EQ(stock->quote.GetInt(field::OddPrice), kNoInt);
    EXPECT_EQ(stock->quote.GetInt(field::ReferencePrice), 57000);
    EXPECT_EQ(shownRate->quote.GetInt(field::Price), 0);
}

// Whoever waits for the price of now need not know whether it differs from the last one.
TEST(Market, TellsTheFirstQuoteAfterALookOrABreakEvenWhereItIsTheSame)
{
    MarketHost host(kStocks);
    host.feed.SetQuote("2330.TW", {{field::Price, 58000}});
    // Clears the list after counting, so each call judges only what has come since the one before.
    const auto tellsOnce = [&host] {
        host.Settle();
        const int count = host.Count(RvCode::SymbolTick, "2330.TW");
        host.told.clear();
        return count == 1;
    };
    {
        // The end of this scope releases the symbol. The next Shown therefore begins a new
        // subscription, which must bring a tick although the price is still 58000.
        const Shown stock("2330.TW");
        EXPECT_TRUE(tellsOnce());
    }
    const Shown stock("2330.TW");
    EXPECT_TRUE(tellsOnce());
    // While the line is down there is nothing to tell. The first quote after Restore is told
    // again, once, with the same price as before.
    host.feed.Break();
    host.Settle();
    EXPECT_EQ(host.Count(RvCode::SymbolTick), 0);
    host.feed.Restore();
    EXPECT_TRUE(tellsOnce());
}

TEST(Market, AWindowThatComesLateIsToldOfWhatHappensFromThenOn)
{
    MarketHost host(kStocks);
    const Shown stock("2330.TW");
    host.feed.SetQuote("2330.TW", {{field::Price, 58000}}); // posted, and never fetched
    // The notification for 58000 is still unfetched when the window goes. A market that kept
    // waiting for that fetch would post nothing to the window set below, and WaitFor would fail.
    CMarket::Get().SetWindow({});
    host.feed.SetQuote("2330.TW", {{field::Price, 58100}});
    CMarket::Get().SetWindow(host.GetSafeHwnd());
    host.feed.SetQuote("2330.TW", {{field::Price, 58200}});
    ASSERT_TRUE(host.WaitFor(RvCode::SymbolTick, "2330.TW"));
    EXPECT_EQ(stock->quote.GetInt(field::Price), 58200);
}

// Views ask again for what they show whenever they are told something.
TEST(Market, AskingInsideANotificationLeadsToNoOther)
{
    MarketHost host(kStocks);
    const Shown stock("2330.TW");
    // Runs inside the notification and asks again for series, quote and an info set, as a view
    // does. If one of these requests led to another notification, the handler would run again and
    // the two would feed each other without end.
    host.onNotify = [&](const RvNotify&) {
        CMarket::Get().WantTicks(stock.Get(), tick::Trades);
        CMarket::Get().Refresh(*stock.Get());
        CMarket::Get().GetArchive().GetInfoSet(7);
    };
    host.feed.SetQuote("2330.TW", {{field::Price, 58000}});
    host.Settle();
    // One quote gives one notification. The feed has nothing for info set 7, so its answer is not
    // told either.
    EXPECT_EQ(host.told.size(), 1u);
    EXPECT_EQ(host.feed.GetAsked("infoset 7"), 1);
}

TEST(Market, NoTickIsLostOrDoubledWhenTheConnectionBreaks)
{
    MarketHost host(kStocks);
    // The third argument is the price. Prices 1 to 5 serve as serial numbers of the trades here.
    host.feed.AddTrade("2330.TW", kOpen, 1, 5);
    const Shown stock("2330.TW");
    CMarket::Get().WantTicks(stock.Get(), tick::Trades);
    host.feed.AddTrade("2330.TW", kOpen + 1, 2, 5);
    host.feed.Break();
    // Trades 3 and 4 happen while the line is down and have to be fetched after Restore. Trade 5
    // follows at once, so it may meet that fetch and must be neither put before them nor taken
    // twice.
    host.feed.AddTrade("2330.TW", kOpen + 2, 3, 5);
    host.feed.AddTrade("2330.TW", kOpen + 3, 4, 5);
    host.feed.Restore();
    host.feed.AddTrade("2330.TW", kOpen + 4, 5, 5);
    host.Settle();
    EXPECT_EQ(GetPrices(*stock.Get()), (std::vector{1, 2, 3, 4, 5}));

    // A server that begins anew, and one that leaves some out.
    Ticks trades;
    for (int i = 0; i < 8; ++i)
        trades.Add({{field::Time, kOpen + i}, {field::Price, i + 1}});
    // The first five times and prices are those already held, with three new ones behind them. The
    // series must end with eight entries, not thirteen.
    host.feed.GetReceiver().OnTicks("2330.TW", tick::Trades, 0, trades);
    host.Settle();
    EXPECT_EQ(GetPrices(*stock.Get()), (std::vector{1, 2, 3, 4, 5, 6, 7, 8}));
}

TEST(Market, ASymbolThatDisappearsKeepsWhatItShows)
{
    MarketHost host(kStocks);
    host.feed.SetQuote("2330.TW", {{field::Price, 58000}});
    const Shown stock("2330.TW");
    // Removal takes the symbol out of reach of Find, but the Shown holds its own pointer, so the
    // last quote and the name stay readable.
    host.feed.GetReceiver().OnSymbolRemoved("2330.TW");
    ASSERT_TRUE(host.WaitFor(RvCode::ExchSymbolChange, "2330.TW"));
    EXPECT_EQ(CMarket::Get().Find("2330.TW"), nullptr);
    EXPECT_EQ(stock->quote.GetInt(field::Price), 58000);
    EXPECT_EQ(stock->facts->name, "晨曜電");

    host.feed.RemoveQuotes({"2330.TW"}); // a feed forgets what it no longer lists
    // The id is listed again under a new name. The market has to revive the very object the view
    // holds; with a second object the view would keep the old name and get no more quotes.
    host.feed.GetReceiver().OnSymbol(MakeStock("2330.TW", "晨曜"));
    ASSERT_TRUE(host.WaitFor(RvCode::ExchSymbolChange, "2330.TW"));
    EXPECT_EQ(CMarket::Get().Find("2330.TW"), stock.Get());
    EXPECT_EQ(stock->facts->name, "晨曜");
    host.feed.SetQuote("2330.TW", {{field::Price, 58100}});
    host.Settle();
    EXPECT_EQ(stock->quote.GetInt(field::Price), 58100);
}

TEST(Market, RecordsThatCannotBeTrueAreDroppedCountedAndLoggedOnce)
{
    // Static, so that the lambda below reaches it without a capture. It outlives the test for the
    // same reason and is cleared in case the test runs again in one process.
    static std::vector<CString> log;
    log.clear();
    SetLogSink([](const CString& line) { log.push_back(line); });
    MarketHost host(kStocks);
    const Shown stock("2330.TW");
    CMarket::Get().WantTicks(stock.Get(), tick::Trades);

    Ticks trades;
    trades.Add({{field::Time, kOpen}, {field::Price, 10}, {field::Volume, 1}});
    trades.Add({{field::Price, 11}, {field::Volume, 1}});                            // cut off
    trades.Add({{field::Time, kOpen + 1}, {field::Volume, 1}});                      // cut off
    trades.Add({{field::Time, kOpen - 60}, {field::Price, 12}, {field::Volume, 1}}); // of what nobody orders
    trades.Add({{field::Time, 90000}, {field::Price, 13}, {field::Volume, 1}});      // no such time
    trades.Add({{field::Time, kOpen + 2}, {field::Price, -14}, {field::Volume, 1}});
    trades.Add({{field::Time, kOpen + 2}, {field::Price, -14}, {field::Volume, 1}});
    trades.Add({{field::Time, kOpen + 2}, {field::Price, 15}, {field::Volume, 1}});
    host.feed.GetReceiver().OnTicks("2330.TW", tick::Trades, 0, trades);
    host.feed.SetQuote("2330.TW", {{field::High, 9}, {field::Low, 10}});
    host.Settle();
    // The sink is taken away before the expectations, so nothing logged later can reach the list.
    SetLogSink(nullptr);

    // Of eight trades two remain, 10 and 15. The six dropped ones and the quote whose high of 9
    // lies below its low of 10 make seven errors. Both trades at -14 give the same line, so the
    // log has six.
    EXPECT_EQ(GetPrices(*stock.Get()), (std::vector{10, 15}));
    EXPECT_TRUE(stock->quote.IsEmpty());
    EXPECT_EQ(CMarket::Get().GetSummary().errors, 7);
    EXPECT_EQ(log.size(), 6u); // the same price twice
}

TEST(Market, ATradeThatIsToldLateCountsAtTheTimeOfTheOneBefore)
{
    FeedSymbol future = MakeStock("TXF.TF", "台指期");
    future.exchange = kExchTF;
    future.tradeID = "TXF";
    // Trading runs across midnight here, so a smaller time of day is not by itself an older one: 5
    // seconds after midnight follows 23:59:59.
    future.tradeTimes = {15002400, 500, 8451345, -1};
    MarketHost host({future});
    const Shown shown("TXF.TF");
    constexpr int kMidnight = 24 * 60 * 60;
    constexpr int kTradeKinds[] = {tick::Trades, tick::OddTrades, tick::AllTrades};
    // The same four entries go into five kinds of series, because a late entry is treated in three
    // ways: trades take the time before it, marks keep their own, minutes leave it out.
    for (const int kind : {kTradeKinds[0], kTradeKinds[1], kTradeKinds[2], tick::Marks, tick::Minutes}) {
        CMarket::Get().WantTicks(shown.Get(), kind);
        Ticks entries;
        // In order: 23:59:59, 00:00:05, then 23:59:58, which comes late, and 00:00:06.
        for (const int time : {kMidnight - 1, 5, kMidnight - 2, 6})
            entries.Add({{field::Time, time}, {field::Price, 100}, {field::OddShares, 7}, {field::Broker, "9200"}});
        host.feed.GetReceiver().OnTicks("TXF.TF", kind, 0, entries);
    }
    host.Settle();
    for (const int kind : kTradeKinds) {
        const Ticks& trades = shown->GetTicks(kind);
        ASSERT_EQ(trades.GetCount(), 4) << kind;
        // Index 2 is the late trade. It stands at 5 instead of 86398, so times never run
        // backwards, while its other fields stay as they were sent.
        EXPECT_EQ(trades.GetInt(2, field::Time), 5);
        EXPECT_EQ(trades.GetInt(2, field::OddShares), 7);
        EXPECT_EQ(trades.GetText(2, field::Broker), "9200");
    }
    EXPECT_EQ(shown->GetTicks(tick::Marks).GetInt(2, field::Time), kMidnight - 2); // the mark of an old trade
    EXPECT_EQ(shown->GetTicks(tick::Minutes).GetCount(), 3); // an older total would undo the newest
}

TEST(Market, ANewTradingDayEmptiesQuotesAndSeriesBeforeItsFirstData)
{
    MarketHost host(kStocks);
    host.feed.SetQuote("2330.TW", {{field::Price, 58000}, {field::TotalVolume, 900}});
    host.feed.AddTrade("2330.TW", kOpen, 58000, 900);
    const Shown stock("2330.TW");
    CMarket::Get().WantTicks(stock.Get(), tick::Trades);
    host.Settle();
    host.told.clear();

    // No Settle stands between the new day and its first data. The market itself has to put
    // Sunrise first, or the new trade would be emptied away with the old ones.
    host.feed.BeginDay(kExchTW, 20261225);
    host.feed.AddTrade("2330.TW", kOpen, 59000, 1);
    host.feed.SetQuote("2330.TW", {{field::Price, 59000}});
    host.Settle();
    ASSERT_FALSE(host.told.empty());
    EXPECT_EQ(host.told.front().code, RvCode::Sunrise);
    EXPECT_EQ(host.Count(RvCode::Sunrise), 1);
    EXPECT_EQ(stock->tradingDate, 20261225);
    EXPECT_EQ(CMarket::Get().GetExchanges().front().tradingDate, 20261225);
    // The new quote carries no total volume. If the old quote were merely overwritten, 900 would
    // still stand here.
    EXPECT_EQ(stock->quote.GetInt(field::TotalVolume), kNoInt);
    EXPECT_EQ(GetPrices(*stock.Get()), (std::vector{59000}));
}

TEST(Market, ADayThatBeginsWhileTheTablesAreReadGoesOn)
{
    // Makes a day begin in the middle of a read: the old table is copied, the new day is told, and
    // only then is the old table returned. A market that let the returned table win would fall
    // back to the old date.
    struct Feed : TestFeed {
        std::vector<ExchangeInfo> GetExchanges() override
        {
            std::vector<ExchangeInfo> before = TestFeed::GetExchanges();
            // The exchange hands the day out once and leaves 0, so a further read does not begin
            // it again.
            if (const int day = nextDay.exchange(0)) BeginDay(kExchTW, day);
            return before;
        }
        std::atomic<int> nextDay = 20261225;
    };
    const auto feed = std::make_shared<Feed>();
    MarketHost host(feed);
    EXPECT_EQ(CMarket::Get().GetTradingDate(kExchTW), 20261225);

    host.feed.Break();
    // This day passes unheard. The next one begins inside the read that Restore sets off, and it
    // is the one that must stand, both for the exchange and in the table.
    host.feed.BeginDay(kExchTW, 20261228); // nobody hears of it
    feed->nextDay = 20261229;
    host.feed.Restore();
    host.Settle();
    EXPECT_EQ(CMarket::Get().GetTradingDate(kExchTW), 20261229);
    EXPECT_EQ(CMarket::Get().GetExchanges().front().tradingDate, 20261229);
}

TEST(Market, NoOldPriceIsLeftOfAnExchangeThatIsClosed)
{
    FeedSymbol future = MakeStock("TXF.TF", "台指期");
    future.exchange = kExchTF;
    MarketHost host({kStocks[0], future});
    host.feed.SetQuote("2330.TW", {{field::Price, 58000}});
    host.feed.SetQuote("TXF.TF", {{field::Price, 2300000}});
    const Shown stock("2330.TW"), closed("TXF.TF");
    host.Settle();
    // Closing happens in two steps. RemoveExchange only marks the exchange as closed and leaves
    // its prices in view; EmptyClosed then clears them.
    CMarket::Get().RemoveExchange(kExchTF);
    EXPECT_EQ(closed->quote.GetInt(field::Price), 2300000); // the line may be back at once
    EXPECT_FALSE(CMarket::Get().IsClosed(*stock.Get()));
    EXPECT_TRUE(CMarket::Get().IsClosed(*closed.Get()));
    CMarket::Get().EmptyClosed();
    // Emptying is told as a Sunrise of the symbol, but with a trading date of 0, since no new day
    // has begun. The stock of the other exchange keeps its price.
    ASSERT_TRUE(host.WaitFor(RvCode::Sunrise, "TXF.TF"));
    EXPECT_EQ(closed->tradingDate, 0);
    EXPECT_EQ(closed->quote.GetInt(field::Price), kNoInt);
    EXPECT_EQ(stock->quote.GetInt(field::Price), 58000);
}

// Another window goes on showing the symbol, so no subscription ends.
TEST(Market, TellsWhatWasMissedWhenTheCustomerAsksAnew)
{
    MarketHost host(kStocks);
    const Shown stock("2330.TW");
    // The market still believes it is subscribed, so the price set next never reaches it and reads
    // as kNoInt.
    host.feed.RemoveQuotes({"2330.TW"}); // the server has lost it
    host.feed.SetQuote("2330.TW", {{field::Price, 58000}});
    host.Settle();
    EXPECT_EQ(stock->quote.GetInt(field::Price), kNoInt);
    // Has to subscribe again even though the Want of the Shown is unchanged, and it brings the
    // price that was missed.
    CMarket::Get().AskAnew();
    host.Settle();
    EXPECT_EQ(stock->quote.GetInt(field::Price), 58000);
}

// Night sessions begin on the evening before.
TEST(Market, TakesTheTradesOfANightSessionInTheirOrder)
{
    FeedSymbol future = MakeStock("TXF.TF", "台指期");
    future.exchange = kExchTF;
    future.tradeTimes = {15002400, 500, 8451345, -1};
    MarketHost host({future});
    const Shown shown("TXF.TF");
    CMarket::Get().WantTicks(shown.Get(), tick::Trades);
    int price = 0;
    // The hours follow the session and not the clock: 15 and 23 on the evening before, 0 and 4
    // after midnight, 9 and 13 by day. Sorting by time of day would give 3, 4, 5, 6, 1, 2.
    for (const int hour : {15, 23, 0, 4, 9, 13})
        host.feed.AddTrade("TXF.TF", hour * 3600, ++price, 1);
    host.Settle();
    EXPECT_EQ(GetPrices(*shown.Get()), (std::vector{1, 2, 3, 4, 5, 6}));
}

TEST(Market, AnswersAreAskedForOnceAndAgainWhenTheyChange)
{
    MarketHost host(kStocks);
    CArchive& archive = CMarket::Get().GetArchive();
    host.feed.infoSets[7] = {.rows = {{{"1", "9", "甲"}}}};
    // The first call returns an empty set at once and only sends the question off; the rows are
    // there after Settle.
    EXPECT_TRUE(archive.GetInfoSet(7)->IsEmpty());
    EXPECT_TRUE(archive.GetInfoSet(8)->IsEmpty());
    host.Settle();
    EXPECT_EQ(host.Count(RvCode::InfoDataChange), 1); // nothing came of the other one
    EXPECT_EQ(archive.GetInfoSet(7)->rows.size(), 1u);
    EXPECT_TRUE(archive.GetInfoSet(8)->IsEmpty());
    // The calls just above are the second for both sets. An empty answer is an answer too, so set
    // 8 is not asked for again.
    host.Settle();
    EXPECT_EQ(host.feed.GetAsked("infoset 7"), 1);
    EXPECT_EQ(host.feed.GetAsked("infoset 8"), 1);

    host.feed.infoSets[8] = {.rows = {{{"2"}}}};
    // Nobody calls GetInfoSet between this and Settle, yet the rows have to be there: a change
    // makes the market ask anew by itself.
    host.feed.GetReceiver().OnInfoSetChanged(8);
    host.Settle();
    EXPECT_EQ(host.Count(RvCode::InfoDataChange), 2);
    EXPECT_EQ(archive.GetInfoSet(8)->rows.size(), 1u);
}

TEST(Market, AHeadlineThatComesWhileItsDayIsReadIsThereAfterwards)
{
    // Tells of a headline while the list is being read and then returns the list from before it.
    // The market must add what it was told to the answer, or the headline is lost.
    struct NewsFeed : TestFeed {
        std::vector<NewsHeadlineRec> GetNews(const CString& provider, int date) override
        {
            std::vector<NewsHeadlineRec> before = news;
            // Only a read that finds no news adds one, so a second read cannot bring a second
            // headline.
            if (news.empty()) GetReceiver().OnNews(news.emplace_back(NewsHeadlineRec{provider, date}));
            return before;
        }
        std::vector<NewsHeadlineRec> news;
    };
    MarketHost host(std::make_shared<NewsFeed>());
    CArchive& archive = CMarket::Get().GetArchive();
    archive.GetNews("A", 20261224);
    host.Settle();
    EXPECT_EQ(archive.GetNews("A", 20261224)->size(), 1u);
}

TEST(Market, WhatABreakHasCutShortIsNoAnswer)
{
    MarketHost host(kStocks);
    CArchive& archive = CMarket::Get().GetArchive();
    host.feed.Break();
    // Empties the list of the feed and keeps the old one for later. With the line down, an empty
    // list must not be taken to mean that all symbols are gone.
    const std::vector<FeedSymbol> listed = std::exchange(host.feed.symbols, {});
    host.feed.GetReceiver().OnSymbolsChanged(kExchTW);
    archive.GetInfoSet(7);
    host.Settle();
    EXPECT_TRUE(CMarket::Get().Find("2330.TW"));

    host.feed.symbols = listed;
    host.feed.infoSets[7] = {.rows = {{{"1", "9", "甲"}}}};
    // Set 7 was asked for during the break. Nobody asks again before the wait below, so the market
    // has to repeat the question itself.
    host.feed.Restore();
    EXPECT_TRUE(host.WaitFor(RvCode::InfoDataChange));
    EXPECT_EQ(archive.GetInfoSet(7)->rows.size(), 1u);
}
} // namespace
