/*
 * Keeps the list of recent products of one kind, stocks or contracts. Each symbol goes through
 * MakeLadderOrder, which settles whether a ladder can trade it and under which id it is filed, so
 * two spellings of one product make equal entries.
 */
#include "trade/quick/ProductList.h"

std::optional<COrder> MakeLadderOrder(const CString& symbol)
{
    using enum Lm_DEAL;
    COrder order;
    if (!order.SetSymbol(symbol)) return std::nullopt;
    const bool isSingle = order.DealType == Stock || order.DealType == Futures || order.DealType == Option;
    return isSingle ? std::optional(order) : std::nullopt;
}

namespace
{
std::optional<CQTProductEntry> MakeEntry(const CString& symbol)
{
    const std::optional<COrder> order = MakeLadderOrder(symbol);
    return order ? std::optional(CQTProductEntry{order->ProdID, order->DealType}) : std::nullopt;
}
} // namespace

std::vector<CString> CProductList::GetSymbols() const
{
    std::vector<CString> symbols;
    for (const CQTProductEntry& product : products_)
        symbols.push_back(product.symbol);
    return symbols;
}

bool CProductList::Takes(const CString& symbol) const
{
    const std::optional<CQTProductEntry> entry = MakeEntry(symbol);
    if (!entry) return false;
    return (entry->deal == Lm_DEAL::Stock) == (kind_ == Kind::Stocks);
}

void CProductList::SetProducts(const std::vector<CString>& symbols)
{
    products_.clear();
    for (const CString& symbol : symbols) {
        if (!Takes(symbol)) continue;
        // Takes has made sure that there is an entry, so it can be read without a test.
        const CQTProductEntry entry = *MakeEntry(symbol);
        if (std::ranges::count(products_, entry) == 0) products_.push_back(entry);
    }
}

bool CProductList::AddRecentProduct(const CString& symbol)
{
    if (!Takes(symbol)) return false;
    const CQTProductEntry entry = *MakeEntry(symbol);
    if (std::ranges::count(products_, entry) > 0) return false;
    // Room is made at the old end: with a most_ of 3, adding D to A, B, C leaves D, A, B. A known
    // product has returned above and pushes nothing out.
    if (std::ssize(products_) >= most_) products_.pop_back();
    products_.insert(products_.begin(), entry);
    return true;
}
