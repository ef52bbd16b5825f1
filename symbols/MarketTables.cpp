/*
 * Answers questions about option products and benchmarks from tables of the market data. Each
 * question about products reads the whole table again through GetOptionProducts and filters that
 * fresh copy, so nothing kept here can grow old when a new table comes.
 */
#include "symbols/MarketTables.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/RvProxy.h"
#include "kyStock/StockKey.h"

namespace
{
std::vector<OptionProduct> GetOptionProducts()
{
    constexpr std::size_t kTexts = 5;
    const CStockKey::Table table = CStockKey::GetInfoData(infoset::OptionProducts);
    std::vector<OptionProduct> products;
    for (const DataRow& row : table->rows) {
        const std::vector<CString>& texts = row.texts;
        // Five texts are read without a further check, so shorter rows are skipped. A sixth is
        // optional: a 1 there hides the product.
        if (texts.size() < kTexts) continue;
        const bool isHidden = texts.size() > kTexts && ToInt(texts[kTexts]) == 1;
        products.push_back({texts[0], texts[1], texts[2], texts[3], texts[4], isHidden});
    }
    return products;
}
} // namespace

std::optional<OptionProduct> FindOptionProductByName(const CString& symbol)
{
    for (const OptionProduct& product : GetOptionProducts())
        if (product.symbol == symbol) return product;
    return std::nullopt;
}

std::vector<OptionProduct> GetOptionUnderlyingList()
{
    std::vector<OptionProduct> firsts;
    // For the exchange names A, B, A the third product finds one of its name in firsts and is left
    // out.
    for (const OptionProduct& product : GetOptionProducts())
        if (std::ranges::count(firsts, product.exchangeName, &OptionProduct::exchangeName) == 0)
            firsts.push_back(product);
    return firsts;
}

std::vector<CString> GetOptionProductsOfUnderlying(const CString& underlying)
{
    std::vector<CString> classes;
    for (const OptionProduct& product : GetOptionProducts())
        if (product.underlying == underlying && std::ranges::count(classes, product.productClass) == 0)
            classes.push_back(product.productClass);
    return classes;
}

std::vector<OptionProduct> GetOptionProductsOfClass(const CString& underlying, const CString& productClass)
{
    std::vector<OptionProduct> products = GetOptionProducts();
    // Hidden products are left out only here; the other questions still find them.
    std::erase_if(products, [&](const OptionProduct& product) {
        return product.isHidden || product.underlying != underlying || product.productClass != productClass;
    });
    return products;
}

CString GetBenchmarkName(const CString& symbol)
{
    const std::vector<SymbolBenchmark> benchmarks = RvGetSymbolBenchmark(symbol);
    return benchmarks.empty() ? CString() : benchmarks.front().id;
}
