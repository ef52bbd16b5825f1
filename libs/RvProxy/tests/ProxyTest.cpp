/*
 * Checks the Rv functions, which take ids as comma-separated text and give back plain values or
 * numbers for lists and jobs. The lookups are compared at once. Loads and quote lists go through
 * the market, so their tests wait on the host for notifications and then check that the feed has
 * no subscription left over.
 */
#include "RvProxy/testing/MarketHost.h"

namespace
{
// The future stands last, which a test below relies on when it takes back(). One of its relations
// names an id that is not listed, and answers have to leave that one out.
std::vector<FeedSymbol> MakeSymbols()
{
    FeedSymbol future = MakeStock("FITX01.TF", "台指期01");
    future.exchange = kExchTF;
    future.type = kTypeFuture;
    future.tradeID = "TXFA7";
    future.facts.Set({field::LastTradingDate, 20270120});
    future.relations = {{Relation::Reference, "2330.TW"}, {Relation::Reference, "nobody"}};
    return {MakeStock("2330.TW", "晨曜電"), MakeStock("2317.TW", "宏遠精"), MakeStock("0050.TW", "台灣五十"), future};
}

std::vector<CString> GetIDs(const std::vector<SymbolInfo>& infos)
{
    std::vector<CString> ids;
    for (const SymbolInfo& info : infos)
        ids.push_back(info.id);
    return ids;
}

using IDs = std::vector<CString>;

TEST(Proxy, TakesListsOfIdsAsTheyCome)
{
    const MarketHost host(MakeSymbols());
    // Blanks, empty entries and small letters are accepted. The unknown id drops out, while an id
    // given twice is answered twice.
    EXPECT_EQ(GetIDs(RvGetSymbolInfos("2330.TW, nobody,,2330.tw")), (IDs{"2330.TW", "2330.TW"}));
    // Here the unknown id keeps its place, so the answers still match the ids by position.
    EXPECT_EQ(RvGetExtendAttr("2330.TW,nobody", 3).size(), 2u);
}

TEST(Proxy, LeadsFromTheBrokeragesNamesToIdsAndBack)
{
    MarketHost host(MakeSymbols());
    EXPECT_EQ(RvGetZelkID(kExchTW, "2330 "), "2330.TW");
    EXPECT_EQ(RvGetZelkID(kExchTF, "2330"), "");
    EXPECT_EQ(RvGetZelkID(kExchTF, RvGetTradeID("FITX01.TF")), "FITX01.TF");
    // An exchange of 0 stands for no particular one. An empty name finds nothing even then.
    EXPECT_EQ(RvGetZelkID(0, "TXFA7"), "FITX01.TF");
    EXPECT_EQ(RvGetZelkID(0, ""), "");
    EXPECT_EQ(GetIDs(RvGetSymbolRelation("FITX01.TF", Relation::Reference)), (IDs{"2330.TW"}));

    // The next month takes the name over.
    FeedSymbol next = MakeSymbols().back();
    next.id = "FITX00.TF";
    // The new holder of TXFA7 arrives before the old one goes. Removing FITX01.TF must therefore
    // leave the name alone, as it already leads to FITX00.TF.
    host.feed.GetReceiver().OnSymbol(next);
    host.feed.GetReceiver().OnSymbolRemoved("FITX01.TF");
    EXPECT_EQ(RvGetZelkID(0, "TXFA7"), "FITX00.TF");
    next.tradeID = "TXFB7";
    host.feed.GetReceiver().OnSymbol(next);
    EXPECT_EQ(RvGetZelkID(0, "TXFA7"), "");
    EXPECT_EQ(RvGetZelkID(0, "TXFB7"), "FITX00.TF");
}

TEST(Proxy, LoadsManyQuotesWithoutTellingOfEach)
{
    MarketHost host(MakeSymbols());
    const CString ids = "2330.TW,2317.TW,0050.TW";
    for (const CString& id : Split(ids, ","))
        host.feed.SetQuote(id, {{field::Price, 100}});
    const int job = RvBackProcAllItems(ids);
    ASSERT_GT(job, 0);
    ASSERT_TRUE(host.WaitFor([&] { return !host.told.empty() && host.told.back().IsFinished(); }));
    EXPECT_EQ(host.told.back().GetJob(), job);
    EXPECT_EQ(host.told.back().GetDone(), 3);
    EXPECT_EQ(host.Count(RvCode::SymbolTick), 0);
    EXPECT_EQ(CMarket::Get().Find("2317.TW")->GetInt(field::Price), 100);
    // A load gives its subscriptions back once it has finished.
    EXPECT_EQ(host.feed.GetSubscribed(), IDs());
}

TEST(Proxy, LoadsAgainWhatNobodyHasWatchedMeanwhile)
{
    MarketHost host(MakeSymbols());
    host.feed.SetQuote("2330.TW", {{field::Price, 100}});
    const int list = RvAddQuote("2330.TW");
    ASSERT_TRUE(host.WaitFor(RvCode::SymbolTick));
    // 0 means there is nothing to load, as the list keeps this quote current. Once the list is
    // removed the price may be out of date, and the same call starts a job.
    EXPECT_EQ(RvBackProcAllItems("2330.TW"), 0);

    RvRemoveQuote(list);
    host.feed.SetQuote("2330.TW", {{field::Price, 105}});
    ASSERT_GT(RvBackProcAllItems("2330.TW"), 0);
    ASSERT_TRUE(host.WaitFor([&] { return !host.told.empty() && host.told.back().IsFinished(); }));
    EXPECT_EQ(CMarket::Get().Find("2330.TW")->GetInt(field::Price), 105);
}

TEST(Proxy, NothingIsToldOfAnAbortedLoad)
{
    MarketHost host(MakeSymbols());
    const int job = RvBackProcAllItems("2330.TW"); // has no quote: it would wait
    // Waits until the job has begun, so that the abort meets it at work. The report already under
    // way must not arrive either.
    while (CMarket::Get().IsIdle()) {
    } // its first report is on the way
    RvBackProcAbort(job);
    host.Settle();
    EXPECT_TRUE(host.told.empty());
    EXPECT_EQ(host.feed.GetSubscribed(), IDs());
}

TEST(Proxy, AQuoteListIsToldOfUntilItIsRemoved)
{
    MarketHost host(MakeSymbols());
    const int list = RvAddQuote("2330.TW,2317.TW");
    // The new ids replace the whole list: 2330.TW goes, 2317.TW stays, 0050.TW joins, and the
    // comma at the end counts for nothing.
    EXPECT_TRUE(RvUpdateQuote(list, "2317.TW,0050.TW,"));
    EXPECT_EQ(host.feed.GetSubscribed(), (IDs{"0050.TW", "2317.TW"}));
    RvRemoveQuote(list);
    // A second removal does nothing, and the number stays dead: RvUpdateQuote then answers false.
    RvRemoveQuote(list);
    EXPECT_EQ(host.feed.GetSubscribed(), IDs());
    EXPECT_FALSE(RvUpdateQuote(list, "2330.TW"));
}
} // namespace
