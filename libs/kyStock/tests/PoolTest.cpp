/*
 * Pools of stock keys and single keys are tried against a simulated market. Each test builds a
 * MarketHost from MakeStocks, puts quotes or trades into its feed and reads them back through
 * keys; where a change arrives later, WaitFor or Settle lets it come in before the check. The pool
 * tests also look at the feed's subscriptions, which must last as long as one pool still uses a
 * symbol. The key tests cover derived fields, copies, reading on another thread and the way from a
 * warrant to its underlying.
 */
#include "RvProxy/testing/MarketHost.h"
#include "kyStock/StockkeyPool.h"

namespace
{
// Two plain stocks, a warrant that names 2330.TW as its underlying, and TXF1.TF, which is read
// under another ID, TXFA7.TF. The tests of notifications and of related keys rest on these links.
std::vector<FeedSymbol> MakeStocks()
{
    FeedSymbol warrant = MakeStock("030001.TW", "晨曜電購01");
    warrant.subType = kSubWarrant;
    warrant.underlying = "2330.TW";
    // V2 is left out on purpose of the test that asks for it and expects false.
    warrant.attributes = {{101, R"(V1="2330.TW" V4="C" V8="U")"}};
    FeedSymbol nearMonth = MakeStock("TXF1.TF", "台指近月");
    nearMonth.exchange = kExchTF;
    nearMonth.readID = "TXFA7.TF";
    return {MakeStock("2330.TW", "晨曜電"), MakeStock("2317.TW", "宏遠精"), warrant, nearMonth};
}

using IDs = std::vector<CString>;

TEST(StockkeyPool, PanesShareASymbolAndOneLeaves)
{
    MarketHost host(MakeStocks());
    host.feed.SetQuote("2330.TW", {{field::Price, 58000}});
    CStockkeyPoolMgr pane;
    pane.AddQuoteListWithData("2330.TW,2317.TW");
    {
        // This pool ends with the block and gives up its share of 2330.TW, while pane still holds
        // the symbol.
        CStockkeyPoolMgr other;
        other.AddPoolStockKey("2330.TW");
        other.GetPoolStockKey("2330.TW")->UpdateTick(tick::Trades);
        EXPECT_EQ(other.GetPoolStockKey("2330.TW")->GetField(field::Price), 58000);
    }
    // 2330.TW must still be subscribed after the other pool has gone. The IDs come sorted, not in
    // the order in which the list named them.
    EXPECT_EQ(host.feed.GetSubscribed(), (IDs{"2317.TW", "2330.TW"}));
    host.feed.SetQuote("2330.TW", {{field::Price, 58100}});
    ASSERT_TRUE(host.WaitFor([&] { return pane.GetPoolStockKey("2330.TW")->GetField(field::Price) == 58100; }));
    // An empty pool takes the place of the last user, so both subscriptions have to end.
    pane = {};
    EXPECT_EQ(host.feed.GetSubscribed(), IDs());
}

TEST(StockkeyPool, KeepsTheKeysOfSymbolsThatStay)
{
    MarketHost host(MakeStocks());
    CStockkeyPoolMgr pool;
    // The text has a leading blank, an empty entry, 2330.TW twice in different case and an unknown
    // symbol. The unknown one gets no key, and the double one must not leave a second hold on its
    // key, or the last DelPoolStockKey below would not free it.
    const int list = pool.AddQuoteListWithData(" 2330.TW,,2317.TW,2330.tw,nobody,");
    // The address itself is compared after the update: a symbol in both the old and the new list
    // keeps its key object, so pointers to it stay good.
    const CTAStockKey* stays = pool.GetPoolStockKey("2317.TW");
    ASSERT_NE(stays, nullptr);
    EXPECT_EQ(pool.GetPoolStockKey("nobody"), nullptr);

    // Single keys are counted apart from lists: two adds need two deletes, and they keep 2330.TW
    // alive when the list drops it.
    pool.AddPoolStockKey("2330.TW");
    pool.AddPoolStockKey("2330.TW");
    pool.UpdateQuoteListWithData(list, "030001.TW,2317.TW");
    EXPECT_EQ(pool.GetPoolStockKey("2317.TW"), stays);
    pool.DelPoolStockKey("2330.TW");
    // Deleting a symbol that the pool does not hold changes nothing.
    pool.DelPoolStockKey("nobody");
    EXPECT_NE(pool.GetPoolStockKey("2330.TW"), nullptr);
    pool.DelPoolStockKey("2330.TW");
    EXPECT_EQ(pool.GetPoolStockKey("2330.TW"), nullptr);

    // An empty list holds no symbols but keeps its number, so it can be filled again; after
    // RemoveQuoteListWithData the number is unknown and the update answers false.
    pool.UpdateQuoteListWithData(list, "");
    EXPECT_EQ(host.feed.GetSubscribed(), IDs());
    EXPECT_TRUE(pool.UpdateQuoteListWithData(list, "2330.TW"));
    pool.RemoveQuoteListWithData(list);
    EXPECT_FALSE(pool.UpdateQuoteListWithData(list, "2330.TW"));
}

// The first page opens before the symbols have come.
TEST(StockkeyPool, AListGetsItsKeysWhenTheirSymbolsBecomeKnown)
{
    MarketHost host(MakeStocks());
    CStockkeyPoolMgr pool;
    // 2454.TW is not among MakeStocks, so the list starts with a name that has no key yet.
    pool.AddQuoteListWithData("2330.TW,2454.TW");
    host.onNotify = [&](const RvNotify& notify) { pool.DoRvSDataNotify(notify); };
    // The quote is there before the symbol is known, and the key that is made later must still
    // show it.
    host.feed.SetQuote("2454.TW", {{field::Price, 100000}});
    host.feed.GetReceiver().OnSymbol(MakeStock("2454.TW", "聯鼎科"));
    host.Settle();
    ASSERT_NE(pool.GetPoolStockKey("2454.TW"), nullptr);
    EXPECT_EQ(pool.GetPoolStockKey("2454.TW")->GetField(field::Price), 100000);
}

TEST(StockkeyPool, GivesNotificationsToTheKeysThatTheyConcern)
{
    MarketHost host(MakeStocks());
    CStockkeyPoolMgr pool;
    pool.AddQuoteListWithData("2330.TW,TXF1.TF");
    // The second pool makes the feed report 2317.TW too, so that the first one gets a notification
    // that is not for its keys and has to answer false.
    CStockkeyPoolMgr other;
    other.AddPoolStockKey("2317.TW");
    std::vector<std::pair<CString, bool>> answers;
    host.onNotify = [&](const RvNotify& notify) {
        answers.emplace_back(notify.GetSymbol(), pool.DoRvSDataNotify(notify));
    };
    for (const char* id : {"2330.TW", "2317.TW", "TXF1.TF"}) {
        host.feed.SetQuote(id, {{field::Price, 100}});
        // Settling after each quote keeps the answers in the order of the quotes.
        host.Settle();
    }
    // Three quotes give four answers: the one for TXF1.TF is followed by one for TXFA7.TF, the ID
    // it is read under, and the pool's key concerns both.
    EXPECT_EQ(answers,
              (std::vector<std::pair<CString, bool>>{
                  {"2330.TW", true}, {"2317.TW", false}, {"TXF1.TF", true}, {"TXFA7.TF", true}}));
    EXPECT_TRUE(pool.GetPoolStockKey("TXF1.TF")->IsQuoteUpdated());
}

TEST(StockKey, ReckonsWhatTheFeedLeavesOut)
{
    MarketHost host(MakeStocks());
    // Change, its ratio, the best prices, the total volume and the outer share are not given; the
    // key has to work them out from these fields.
    host.feed.SetQuote("2330.TW",
                       {{field::Price, 57000},
                        {field::ReferencePrice, 58000},
                        {field::BidPrice, 56900},
                        {field::BidVolume, 10},
                        {Level(field::BidVolume, 1), 5},
                        {field::InnerVolume, 30},
                        {field::OuterVolume, 10},
                        {field::Spread, -0.004}});
    host.feed.AddTrade("2330.TW", 9 * 3600, 57000, 3);
    CStockKey key;
    ASSERT_TRUE(key.Setup("2330.TW"));
    key.UpdateTick(tick::Trades);
    CString text;
    // 57000 - 58000 = -1000 cents, written with two decimals.
    EXPECT_EQ(key.GetFieldString(field::Change, text, TextMode::Sign), -1000);
    EXPECT_EQ(text, "-10.00");
    // In hundredths of a percent: -1000 * 10000 / 58000 = -172.4, cut to -172.
    EXPECT_EQ(key.GetField(field::ChangeRatio), -172);
    EXPECT_EQ(key.GetField(field::BestBid), 56900);
    // No ask price was given, so there is none to derive and the answer is kNoInt rather than 0.
    EXPECT_EQ(key.GetField(field::BestAsk), kNoInt);
    // The sum over the levels given: 10 + 5.
    EXPECT_EQ(key.GetField(field::TotalBidVolume), 15);
    // 10 of 30 + 10 traded outside, which is 2500 hundredths of a percent.
    EXPECT_EQ(key.GetFieldString(field::OuterShare, text), 2500);
    EXPECT_EQ(text, "25.00%");
    key.GetFieldString(field::Spread, text);
    EXPECT_EQ(text, "0.00") << "nothing has no sign";
    EXPECT_EQ(key.GetTickField(tick::Trades, 0, field::Change), -1000);
    // There is one trade, so row 1 does not exist: the value is kNoInt and the text is still set,
    // to dashes.
    EXPECT_EQ(key.GetTickFieldString(tick::Trades, 1, field::Price, text), kNoInt);
    EXPECT_EQ(text, "--");
    // A field that is a text answers 0, not kNoInt; what counts is in the text.
    EXPECT_EQ(key.GetFieldString(field::Name, text), 0);
    EXPECT_EQ(text, "晨曜電");
}

// A worker reads on while the market changes.
TEST(StockKey, APrivateCopyStaysAsItWas)
{
    MarketHost host(MakeStocks());
    host.feed.AddTrade("2330.TW", 9 * 3600, 1, 1);
    CStockKey key;
    key.Setup("2330.TW");
    key.UpdateTick(tick::Trades);
    CStockKey copy;
    copy.fnDupCopy(key);
    host.feed.AddTrade("2330.TW", 9 * 3600, 2, 1);
    // The original has to show the second trade first, otherwise an unchanged copy would prove
    // nothing.
    ASSERT_TRUE(host.WaitFor([&] { return key.GetTickCurrentIndex(tick::Trades) == 2; }));
    EXPECT_EQ(copy.GetTickCurrentIndex(tick::Trades), 1);
    EXPECT_EQ(copy.GetID(), "2330.TW");
}

TEST(StockKey, AnotherThreadReadsTheNewestQuoteWithoutTheDaysTrades)
{
    MarketHost host(MakeStocks());
    CStockKey shown;
    shown.Setup("2330.TW");
    shown.UpdateQuote();
    shown.UpdateTick(tick::Trades);
    host.feed.AddTrade("2330.TW", 9 * 3600, 2, 1);
    ASSERT_TRUE(host.WaitFor([&] { return shown.GetTickCurrentIndex(tick::Trades) == 1; }));
    // Nothing waits for this quote on purpose: the key shown here has not taken it, while a fresh
    // copy on the worker must already see it.
    host.feed.SetQuote("2330.TW", {{field::Price, 58000}});
    int price = 0, trades = 0;
    // The worker writes to locals of this test, so it has to be stopped before they are read.
    CWorkerThread worker([&price, &trades](const CEvent&) {
        CStockKey key;
        if (key.SetupCopy("2330.TW")) price = key.GetField(field::Price);
        trades = key.GetTickCurrentIndex(tick::Trades);
    });
    worker.Stop(kForever);
    EXPECT_EQ(price, 58000);
    EXPECT_EQ(trades, 0);                            // there may be thousands, and lists ask for each of their rows
    EXPECT_EQ(shown.GetField(field::Price), kNoInt); // nothing was fetched yet
}

TEST(StockKey, LeadsToWhatItIsDerivedFrom)
{
    MarketHost host(MakeStocks());
    host.feed.SetQuote("2330.TW", {{field::Price, 58000}});
    CStockKey warrant;
    warrant.Setup("030001.TW");
    ASSERT_NE(warrant.GetRelatedStockKey(), nullptr);
    EXPECT_EQ(warrant.GetRelatedStockKey()->GetField(field::Price), 58000);
    // A plain stock has no underlying, so the chain ends with null and callers must check for it.
    EXPECT_EQ(warrant.GetRelatedStockKey()->GetRelatedStockKey(), nullptr);
    CString text;
    EXPECT_TRUE(warrant.GetExtAttrField(101, "V4", text));
    EXPECT_EQ(text, "C");
    EXPECT_FALSE(warrant.GetExtAttrField(101, "V2", text));
}
} // namespace
