/*
 * Checks which symbols a search text finds and in what order, over one small table that is built
 * on first use and shared by the tests. Results are flattened to their ids, so one comparison
 * covers both choice and order.
 */
#include "RvProxy/SymbolSearch.h"

namespace
{
const CSymbolSearch& GetSymbols()
{
    static const CSymbolSearch symbols({
        {kExchTW, "2330.TW", "2330", "台曜电", kTypeStock},
        {kExchTW, "1101.TW", "1101", "台泥", kTypeStock},
        {kExchTW, "12330.TW", "12330", "权证", kTypeStock},
        {kExchHK, "2330.HK", "2330", "Chip & Co", kTypeOtherStock},
        {kExchTF, "TXFA7.TF", "TXFA7", "台指", kTypeFuture},
        {kExchTW, "03001.TW", "03001", "台曜电购01", kTypeStock},
        {kExchTW, "6488.TW", "6488", "环球晶 TXF", kTypeStock},
    });
    return symbols;
}

// Puts a blank behind each id, the last one included. A limit of -1 means no limit, while 0 asks
// for nothing.
CString Find(const char* text, int exchange = 0, int most = -1)
{
    CString ids;
    for (const SymbolInfo& symbol : GetSymbols().Find(text, exchange, most))
        ids += symbol.id + " ";
    return ids;
}

TEST(SymbolSearch, TheBestComeFirst)
{
    // Both whole codes come before 12330, which merely contains the text.
    EXPECT_EQ(Find("2330"), "2330.HK 2330.TW 12330.TW ");
    EXPECT_EQ(Find("2330.tw"), "2330.TW ");
    // A code that begins with the text comes before a name that contains it.
    EXPECT_EQ(Find("txf"), "TXFA7.TF 6488.TW ");
    EXPECT_EQ(Find("台"), "1101.TW TXFA7.TF 2330.TW 03001.TW ");
    EXPECT_EQ(Find("台曜"), "2330.TW 03001.TW ") << "a stock stands before its warrants";
    EXPECT_EQ(Find("曜电"), "2330.TW 03001.TW ");
    EXPECT_EQ(Find("環球"), "6488.TW ") << "an input method may write traditional characters";
    EXPECT_EQ(Find("P & c"), "2330.HK ");
    EXPECT_EQ(Find("TW"), "") << "a suffix is no part of the code";
    EXPECT_EQ(Find("电台") + Find(""), "");
}

TEST(SymbolSearch, ExchangeAndLimitHold)
{
    EXPECT_EQ(Find("2330", kExchTW), "2330.TW 12330.TW ");
    EXPECT_EQ(Find("2330", kExchTW, 1), "2330.TW ");
    EXPECT_EQ(Find("台", 0, 2), "1101.TW TXFA7.TF ");
    EXPECT_EQ(Find("台", 0, 0), "");
}
} // namespace
