/*
 * Runs the list manager on a hosted market instead of the small test source, to see that symbols
 * and accounts reach it.
 */
#include "KYSProxy/KYSProxy.h"
#include "RvProxy/testing/MarketHost.h"
#include "core/testing/TestFolder.h"
#include "kySymbol/SymbolList.h"

namespace
{
TEST(MarketSource, TheProgramsListsKnowMarketAndAccounts)
{
    const CTestFolder folder;
    FeedSymbol stock;
    stock.id = "2330.TW";
    stock.name = "台曜电";
    stock.exchange = kExchTW;
    stock.type = kTypeStock;
    const MarketHost host({stock});
    KYSSetAccountHolding("TS1", "9876543", 1, "2330.TW,2317.TW");

    CKYSymbolListMgr lists;
    lists.Init("User\\Data");
    lists.UpdateTSLogin("TS1");
    SymbolInfo info;
    // The list ID is the account's kind 1 followed by its number 9876543.
    ASSERT_TRUE(lists.GetKYSymbolInfo("19876543", 0, kListHoldings, info));
    EXPECT_EQ(info.name, "台曜电");
    EXPECT_EQ(lists.GetSymbolTableMgr().FindSymbols("台曜").size(), 1u);
}
} // namespace
