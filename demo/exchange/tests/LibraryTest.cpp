// The house market behind the program's own library: what the one tells, the other must believe.
#include "clock/Clock.h"
#include "exchange/HouseFeed.h"

#include "RvProxy/testing/FileFeed.h"
#include "kyStock/StockkeyPool.h"
#include "kyUtil/Frequency.h"

#include <gtest/gtest.h>

namespace
{
// Asks the condition before each wait, so one that already holds costs no time.
template <class Condition>
bool WaitFor(Condition condition)
{
    for (int i = 0; i < 2000 && !condition(); ++i)
        CEvent().Wait(10);
    // Asks once more, so what came true during the last wait still counts. A condition is thus
    // called again after it has held and must bear that.
    return condition();
}

TEST(Feed, KnowsAllSymbolsThatTheProgramNames)
{
    FileFeed named;
    ASSERT_TRUE(named.Load("Feeds\\Morning.xml"));
    house::Market market;
    const std::unique_ptr<IFeed> feed = house::MakeFeed(market);
    std::vector<CString> listed;
    for (const ExchangeInfo& exchange : feed->GetExchanges())
        for (const FeedSymbol& symbol : feed->GetSymbols(exchange.id))
            listed.push_back(MakeUpper(symbol.id));
    // Only the listed names were put in upper case, so those of the file must be so already. A
    // count of 1 also rules out a name that two exchanges list.
    for (const FeedSymbol& symbol : named.symbols)
        EXPECT_EQ(std::ranges::count(listed, symbol.id), 1) << symbol.id;
}

TEST(Library, BelievesAllThatTheHouseMarketTells)
{
    // The second argument is not 0 as in the tests whose day stands still, because this test waits
    // for new trades to arrive.
    house::SetClock({20261225, 10 * 3'600'000}, 60);
    house::Market market;
    RvSetFeed(house::MakeFeed(market, {.changesPerSecond = 20'000}));
    for (int exchange = 1; exchange < 36; ++exchange)
        RvAddExchange(exchange);
    ASSERT_TRUE(RvRTConnect({}));
    ASSERT_TRUE(WaitFor([] { return CMarket::Get().IsIdle() && !RvGetExchSymbols(kExchHK).empty(); }));
    {
        CStockkeyPoolMgr pool;
        std::vector<CString> ids;
        for (const ExchangeInfo& exchange : RvGetExch()) {
            const std::vector<BaseAttr> symbols = RvGetExchSymbols(exchange.id);
            // Of 45 symbols it takes those at 0, 20 and 40.
            for (std::size_t i = 0; i < symbols.size(); i += 20) // of every kind some
                ids.push_back(symbols[i].id);
        }
        // The steps of 20 may pass over this stock, and all that follows needs it in the pool.
        ids.push_back("2330.TW");
        pool.AddQuoteListWithData(Join(ids, ","));
        for (const CString& id : ids) {
            for (const int kind : {tick::Trades, tick::Minutes, tick::Orders, tick::OddTrades, tick::Brokers})
                pool.GetPoolStockKey(id)->UpdateTick(kind);
        }
        CTAStockKey& stock = *pool.GetPoolStockKey("2330.TW");
        // Updates the quote before each reading, so that every try of WaitFor sees the newest
        // count and not that of the try before.
        const auto count = [&] {
            stock.UpdateQuote();
            return stock.GetTickCurrentIndex(tick::Trades);
        };
        ASSERT_TRUE(WaitFor([&] { return count() > 0; }));
        const int before = count();
        // A first count above 0 could come from one answer; ten more trades show that the stream
        // goes on.
        EXPECT_TRUE(WaitFor([&] { return count() > before + 10; }));
        EXPECT_TRUE(stock.IsQuoteValid());
        // Asks for 2001 days and is content only with all of them, so a history that is still
        // partly loaded makes it wait on. The five-minute bars below work alike.
        EXPECT_TRUE(WaitFor([&] { return stock.GetNewHistData(kDay, {}, 2001).size() > 2000; }));
        EXPECT_TRUE(WaitFor([&] { return stock.GetNewHistData(kMinute5, {}, 3001).size() > 3000; }));
        // Each try copies the earlier day into a new key, so nothing of a try that came too early
        // is left in the next.
        EXPECT_TRUE(WaitFor([&] {
            CStockKey day;
            day.fnDupDay(stock, 20261224);
            return day.GetTickCurrentIndex(tick::Trades) > 100;
        }));
        EXPECT_TRUE(WaitFor([] { return !RvGetNewsProviderInfos().empty(); }));
        const CString provider = RvGetNewsProviderInfos().front().code;
        EXPECT_TRUE(WaitFor([&] { return !RvGetNewsHeadline(provider, 20261224).empty(); }));
        // No answer yet and an empty text count as the same, and both make it wait on.
        EXPECT_TRUE(WaitFor([&] { return !RvGetNewsDetail(provider, 20261224, 1).value_or("").empty(); }));
        // Read last, so that it covers the requests of all the steps above.
        EXPECT_EQ(RvGetFrameSummary().errors, 0);
    }
    // Stands outside the block, where the pool is already gone, but before the end of the scope,
    // where the market that the feed was made from goes too.
    RvFini();
}
} // namespace
