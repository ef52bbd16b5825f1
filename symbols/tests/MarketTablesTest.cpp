/*
 * Checks two tables that are ready after a login: the option products from the feed and the names
 * of order sources from the login's own data. Each test fills its table first, then calls LogIn,
 * and then asks the lookup functions or the stock manager for the result.
 */
#include "symbols/MarketTables.h"
#include "RvProxy/DataSets.h"
#include "RvProxy/testing/TestFeed.h"
#include "core/testing/TestFolder.h"
#include "services/testing/TestServices.h"
#include "symbols/StockMgr.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

namespace
{
class MarketTables : public testing::Test
{
protected:
    // Declared before services, which is built from it. A test keeps this pointer so that it can
    // still fill the tables before LogIn.
    const std::shared_ptr<TestFeed> feed = std::make_shared<TestFeed>();
    const CTestFolder folder;
    CTestServices services{feed};
    const CTestFront front;
};

TEST_F(MarketTables, ListOptionProductsWithoutShortOrHiddenRows)
{
    // The second row ends before the symbol column and is dropped. The third is hidden by its
    // "01": FindOptionProductByName still finds TXA, but the list of its class leaves it out. A
    // "2" in the same column hides nothing.
    feed->infoSets[infoset::OptionProducts].rows = {{{"期交所", "台指", "月选", "台指选", "TXO"}},
                                                    {{"期交所", "台指", "周选"}},
                                                    {{"期交所", "台指", "月选", "旧", "TXA", "01"}},
                                                    {{"期交所", "台指", "月选", "小", "TXB", "2"}},
                                                    {{"港交所", "恒指", "月选", "恒指选", "HSO"}}};
    services.LogIn();
    ASSERT_TRUE(Await([] { return FindOptionProductByName("TXA").has_value(); }));
    EXPECT_EQ(GetOptionUnderlyingList().size(), 2u);
    EXPECT_EQ(GetOptionProductsOfUnderlying("台指"), std::vector<CString>{"月选"});
    CString symbols;
    for (const OptionProduct& product : GetOptionProductsOfClass("台指", "月选"))
        symbols += product.symbol + " ";
    EXPECT_EQ(symbols, "TXO TXB ");
}

TEST_F(MarketTables, NameTheSourcesOfOrdersAsTheLoginDoes)
{
    // When a TradeID comes twice the later name wins, so 1 is 网路. An entry without TradeName
    // yields no name, and a source for stocks does not answer for futures.
    services.GetDirectory().data.values[{LoginValue::Trade, "Source"}] =
        "<Source><Stock><a TradeID='1' TradeName='电话'/><b TradeID='1' TradeName='网路'/><c "
        "TradeID='2'/></Stock></Source>";
    services.LogIn();
    EXPECT_EQ(GetStockMgr()->GetTradeName(CStockMgr::TradeKind::Stock, "1"), "网路");
    EXPECT_FALSE(GetStockMgr()->GetTradeName(CStockMgr::TradeKind::Stock, "2"));
    EXPECT_FALSE(GetStockMgr()->GetTradeName(CStockMgr::TradeKind::Future, "1"));
}
} // namespace
