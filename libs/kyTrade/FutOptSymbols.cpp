/*
 * Builds, from the exchange's symbol list, an index of contracts by symbol and a tree of products,
 * months and contracts. The lookups of CFutOptSymbolArray call Load first, directly or through
 * each other, and it works only when nothing is loaded yet or Invalidate was called. Contracts and
 * products are handed out as shared pointers, so what a caller holds stays alive when a reload
 * replaces the maps.
 */
#include "kyTrade/FutOptSymbols.h"

#include "RvProxy/Attributes.h"
#include "RvProxy/RvProxy.h"
#include "kyStock/StockAttr.h"
#include "kyTrade/OrderUtil.h"

namespace
{
CSymbolInfoFutOpt ReadContract(const BaseAttr& symbol, const CStaticKey& key)
{
    const auto read = [&key](const char* name) {
        CString value;
        key.GetExtAttrField(attribute::Series, name, value);
        return value;
    };
    const bool isOption = symbol.type == kTypeOption;
    // Without a year in V1 both figures come from the last trading date, even if V2 has a month:
    // 20240918 gives 20240918 / 10000 = 2024 and 202409 % 100 = 9.
    const int year = ToInt(read("V1")), month = ToInt(read("V2"));
    return {.symbol = symbol.id,
            .name = symbol.name,
            .target = symbol.productCode + "00.TF",
            .isOption = isOption,
            .isCall = isOption && read("V4") == "C",
            .strike = isOption ? ToDouble(read("V3")) : 0,
            .year = year > 0 ? year : symbol.lastTradingDate / 10000,
            .month = year > 0 ? month : symbol.lastTradingDate / 100 % 100,
            .week = read(isOption ? "V7" : "V5"),
            .lastTradingDate = symbol.lastTradingDate};
}

template <class Map>
typename Map::mapped_type LookUp(const Map& map, const CString& key)
{
    // Unlike operator[], find adds no empty entry for an unknown key.
    const auto found = map.find(key);
    return found != map.end() ? found->second : nullptr;
}
} // namespace

std::vector<double> COptSymbolList::GetStrikes() const
{
    // Load has sorted the contracts by strike, so the call and the put of one strike are
    // neighbours and a look at the last strike is enough to drop doubles.
    std::vector<double> strikes;
    for (const ContractPtr& contract : contracts)
        if (strikes.empty() || strikes.back() != contract->strike) strikes.push_back(contract->strike);
    return strikes;
}

ContractPtr COptSymbolList::GetOptSymbolInfo(double strike, bool isCall) const
{
    // Strikes are compared exactly, so pass one that GetStrikes gave, not one that was calculated.
    for (const ContractPtr& contract : contracts)
        if (contract->strike == strike && contract->isCall == isCall) return contract;
    return nullptr;
}

const COptSymbolList* CStrikeMonth::GetStrikeListOnMonth(int year, int month, const CString& week) const
{
    for (const COptSymbolList& list : months)
        if (list.year == year && list.month == month && list.week == week) return &list;
    return nullptr;
}

// Each contract once, under the name that orders have.
void CFutOptSymbolArray::Load() const
{
    if (std::exchange(isLoaded_, true)) return;
    contracts_.clear();
    std::map<CString, CStrikeMonth> products;
    std::vector<ContractPtr> sorted;
    for (const BaseAttr& symbol : RvGetExchSymbols(kExchTF)) {
        if (symbol.type != symbolType_ || symbol.productCode.empty() || symbol.lastTradingDate <= 0) continue;
        if (COrderUtil::GetOrderedSymbol(symbol.id) != symbol.id) continue;
        const CStaticKey key(symbol.id);
        sorted.push_back(contracts_[symbol.id] = std::make_shared<CSymbolInfoFutOpt>(ReadContract(symbol, key)));
        // try_emplace leaves an existing entry alone: the spot id of a product's first contract
        // stands for the whole product.
        products.try_emplace(sorted.back()->target, symbol.productCode, key.GetSpotID());
    }
    std::ranges::sort(sorted, {}, [](const ContractPtr& one) {
        // The week ranks before the strike to keep apart series that end on the same day. As false
        // sorts before true, !isCall puts the call first.
        return std::tuple(one->lastTradingDate, one->week, one->strike, !one->isCall);
    });
    for (const ContractPtr& contract : sorted) {
        CStrikeMonth& product = products[contract->target];
        if (!product.GetStrikeListOnMonth(contract->year, contract->month, contract->week))
            product.months.push_back({contract->year, contract->month, contract->week});
        // Appending to the last list relies on the sort: contracts of one year, month and week
        // have to come in a row.
        product.months.back().contracts.push_back(contract);
    }
    products_.clear();
    for (auto& [target, product] : products)
        products_[target] = std::make_shared<CStrikeMonth>(std::move(product));
}

std::vector<CFutOptSymbolArray::Product> CFutOptSymbolArray::GetProducts() const
{
    Load();
    std::vector<Product> products;
    for (const auto& [target, product] : products_)
        products.push_back(product);
    return products;
}

CFutOptSymbolArray::Product CFutOptSymbolArray::LookupFromTargetID(const CString& target) const
{
    Load();
    return LookUp(products_, target);
}

ContractPtr CFutOptSymbolArray::GetFutOptSymbolInfo(const CString& symbol) const
{
    Load();
    return LookUp(contracts_, COrderUtil::GetOrderedSymbol(symbol));
}

CFutOptSymbolArray::Product CFutOptSymbolArray::GetStrikeMonth(const CString& symbol) const
{
    const ContractPtr contract = GetFutOptSymbolInfo(symbol);
    return contract ? LookupFromTargetID(contract->target) : nullptr;
}

bool CFutOptSymbolArray::IsInGroup(const CString& symbol, const CString& product) const
{
    const ContractPtr contract = GetFutOptSymbolInfo(symbol);
    // An empty product would otherwise equal the empty week of a contract that is not weekly.
    if (!contract || product.empty()) return false;
    // Load files each contract under its target, so one that was found has a product to
    // dereference.
    return CompareNoCase(contract->week, product) == 0 || CompareNoCase(GetStrikeMonth(symbol)->product, product) == 0;
}
