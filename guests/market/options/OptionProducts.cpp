/*
 * Answers questions about the listed option products and keeps no state between calls: the answers
 * come from market tables, symbol relations and static keys. A customer's choice travels as one
 * text, the group, which is repaired from left to right, so that a later part is looked for only
 * among what belongs to the earlier one. Other functions lead from a symbol to its product, or
 * from a product to its series and futures. A failed lookup is no error: it gives an empty text or
 * list, or leaves the group as it was.
 */
#include "market/options/OptionProducts.h"

#include "RvProxy/Attributes.h"
#include "RvProxy/DataSets.h"
#include "RvProxy/RvProxy.h"
#include "kyStock/StockKey.h"
#include "kySymbol/SymbolTable.h"
#include "symbols/MarketTables.h"
#include "symbols/StockMgr.h"

namespace
{
bool IsExchangeAllowed(const CString& name)
{
    const CSymbolTableMgr& table = *GetStockMgr()->GetSymbolTableMgr();
    for (const ExchangeInfo& exchange : RvGetExch())
        if (exchange.name == name) return table.IsAuthorizedExch(CString(GetExchangeSuffix(exchange.id)));
    // A name that the list of exchanges does not hold counts as not allowed.
    return false;
}

std::vector<CString> GetAllowedUnderlyings()
{
    std::vector<CString> underlyings;
    for (const OptionProduct& first : GetOptionUnderlyingList())
        if (IsExchangeAllowed(first.exchangeName)) underlyings.push_back(first.underlying);
    return underlyings;
}

// The wanted one if it is there, else the first.
template <class T, class Projection = std::identity>
const T* Choose(const std::vector<T>& all, const CString& wanted, Projection projection = {})
{
    // Null only for an empty list. Otherwise the result points into the caller's vector, which
    // must outlive it.
    if (all.empty()) return nullptr;
    const auto found = std::ranges::find(all, wanted, projection);
    return found == all.end() ? &all.front() : &*found;
}
} // namespace

bool IsOptionProduct(const CString& symbol) { return FindOptionProductByName(symbol).has_value(); }

// Nothing is wanted here, so underlying, class and product each fall to the first that is offered.
CString GetFirstOptionProduct() { return GetProductOfGroup(NormaliseSymbolGroup({})); }

std::vector<OptionProduct> GetSiblingProducts(const CString& symbol)
{
    const std::optional<OptionProduct> product = FindOptionProductByName(symbol);
    return product ? GetOptionProductsOfClass(product->underlying, product->productClass)
                   : std::vector<OptionProduct>();
}

CString NormaliseSymbolGroup(const CString& group)
{
    std::vector<CString> parts = Split(group, ",");
    // The three parts are read below without a check of their number, so a shorter group is filled
    // up with empty ones and a longer one is cut.
    parts.resize(3);
    const std::vector<CString> underlyings = GetAllowedUnderlyings();
    const CString* underlying = Choose(underlyings, parts[0]);
    if (!underlying) return {};
    // The classes are those of the underlying that was chosen, not of the one that was wanted. If
    // the underlying had to be replaced, the old class and product survive only where the new one
    // has them too.
    const std::vector<CString> classes = GetOptionProductsOfUnderlying(*underlying);
    const CString* const kind = Choose(classes, parts[1]);
    if (!kind) return {};
    const std::vector<OptionProduct> products = GetOptionProductsOfClass(*underlying, *kind);
    const OptionProduct* const product = Choose(products, parts[2], &OptionProduct::symbol);
    return product ? Join({*underlying, *kind, product->symbol}, ",") : CString();
}

CString SetGroupProduct(const CString& group, const CString& product)
{
    const std::optional<OptionProduct> found = FindOptionProductByName(product);
    return found ? Join({found->underlying, found->productClass, product}, ",") : group;
}

CString GetProductOfGroup(const CString& group) { return Mid(group, ReverseFind(group, ",") + 1); }

CString ProductOfSymbol(const CString& symbol)
{
    if (IsOptionProduct(symbol)) return symbol;
    const CStockKey::Table table = CStockKey::GetInfoData(infoset::OptionProducts);
    const CStaticKey wanted(symbol);
    for (const DataRow& row : table->rows) {
        // The product stands in the fifth text, so shorter rows name none.
        if (row.texts.size() <= 4) continue;
        const CString& product = row.texts[4];
        for (const CString& related : RvGetSymbolRelationID(product, Relation::Products))
            if (wanted.IsMyID(related) || CompareNoCase(related, symbol) == 0) return product;
        // A series of options also belongs to the product that its own key gives as its spot, even
        // if the relations do not list it.
        if (wanted.GetSymbolType() == kTypeOption && wanted.GetSpotID() == product) return product;
    }
    return {};
}

std::vector<CString> GatherSymbols(const CString& product)
{
    std::vector<CString> products = {product};
    CString related;
    if (CStaticKey(product).GetExtAttrField(attribute::RelatedProducts, "V1", related))
        for (const CString& each : Split(related, ","))
            if (!each.empty()) products.push_back(each);
    std::vector<CString> series;
    for (const CString& each : products)
        std::ranges::move(RvGetSymbolRelationID(each, Relation::Series), std::back_inserter(series));
    return series;
}

std::vector<CString> GetFuturesOfProduct(const CString& product)
{
    const CStockKey::Table table = CStockKey::GetInfoData(infoset::OptionFutures);
    const DataRow* const row = CStockKey::FindInfoRow(*table, product);
    std::vector<CString> futures;
    // The first text of the row is passed over. Each of the others may hold several futures,
    // parted by commas.
    for (std::size_t entry = 1; row && entry < row->texts.size(); ++entry)
        for (const CString& future : Split(row->texts[entry], ","))
            if (!future.empty()) futures.push_back(future);
    return futures;
}

CString DeriveSelectedProduct(const CString& future, const CString& month)
{
    const CString contract = Find(future, "*") < 0 ? future : CStaticKey(future).GetReadID();
    const int point = Find(contract, ".");
    // Two characters of month must stand before the point. In "TXF03.TF" the point is at 5, so
    // "TXF", "05" and ".TF" are joined. An id that is still starred after the lookup names no
    // month.
    if (point < 2 || month.empty() || Find(contract, "*") >= 0) return {};
    return Left(contract, point - 2) + month + Mid(contract, point);
}
