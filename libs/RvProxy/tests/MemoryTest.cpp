// What a customer's machine can hold: all symbols of all markets, and the trades of many of them.
#include "RvProxy/Ticks.h"
#include "RvProxy/testing/MarketHost.h"

#include <malloc.h>

namespace
{
std::int64_t GetUsed()
{
    const struct mallinfo2 info = mallinfo2();
    return static_cast<std::int64_t>(info.uordblks + info.hblkhd);
}

TEST(Memory, ATradeTakesAtMost32Bytes)
{
    constexpr int kTrades = 100'000;
    const std::int64_t before = GetUsed();
    Ticks trades;
    for (int i = 0; i < kTrades; ++i)
        trades.Add({{field::Time, 32400 + i / 6},
                    {field::Price, 58000 + i % 100},
                    {field::BestBid, 57900},
                    {field::BestAsk, 58000},
                    {field::Volume, i % 9},
                    {field::TotalVolume, i},
                    {field::Side, '1'}});
    EXPECT_LE((GetUsed() - before) / kTrades, 32);
}

TEST(Memory, ASymbolWithItsQuoteTakesAtMost2500Bytes)
{
    constexpr int kSymbols = 6'000; // a tenth of all markets, which have 150 megabytes
    constexpr int kValues = 90;     // of a stock: five levels on both sides, odd lots, statistics
    const std::int64_t before = GetUsed();
    std::vector<FeedSymbol> symbols;
    for (int i = 0; i < kSymbols; ++i) {
        FeedSymbol symbol = MakeStock(Format("%06d.TW", i), "某某某某購01");
        symbol.facts.Set({field::EnglishName, "SOME COMPANY LTD"});
        symbol.attributes = {{101, R"(V1="2330.TW" V4="C" V6="U" V8="U")"}};
        symbols.push_back(std::move(symbol));
    }
    MarketHost host(std::move(symbols));
    host.feed.symbols = std::vector<FeedSymbol>(); // the room too

    Fields quote;
    for (int field = 5; field < 5 + kValues; ++field) {
        if (field != field::Basis) quote.Set({IntField{field}, 100});
    }
    quote.Set({field::State, '0'});
    std::vector<SymbolPtr> all;
    for (int i = 0; i < kSymbols; ++i)
        all.push_back(CMarket::Get().Find(Format("%06d.TW", i)));
    CMarket::Get().Load(all);
    for (const SymbolPtr& symbol : all) {
        host.feed.GetReceiver().OnQuote(symbol->GetID(), quote);
        CMarket::Get().Refresh(*symbol);
    }
    EXPECT_EQ(all.back()->GetInt(field::TotalVolume), 100);
    CMarket::Get().Unload(all);
    EXPECT_LE((GetUsed() - before) / kSymbols, 2500);
}
} // namespace
