/*
 * Files records under the products they contain, so that a quote can be traced back to the rows it
 * changes. Add fills the index, Subscribe hands its keys to the quote pool, and Update gives each
 * notice to the pool before it looks for the rows. The records are held by bare pointers and are
 * not owned here.
 */
#include "trade/views/PricedRows.h"

#include "RvProxy/RvProxy.h"
#include "kyTrade/OrderUtil.h"

#include <ranges>

void CPricedRows::Add(const COrder& row, CXTPReportRecord& record)
{
    all_.push_back(&record);
    // A row with two products stands under both, so a quote of either leg finds it, while all_ has
    // it once.
    for (const CString& symbol : {row.ProdID, row.ProdID2})
        if (!symbol.empty()) rows_[symbol].push_back(&record);
}

void CPricedRows::Subscribe()
{
    std::vector<CString> symbols;
    std::ranges::copy(std::views::keys(rows_), std::back_inserter(symbols));
    const CString ids = Join(symbols, ",");
    // list_ is 0 until the first call; later calls change the products of that same list instead
    // of adding another.
    if (list_ == 0) list_ = pool_.AddQuoteListWithData(ids);
    else pool_.UpdateQuoteListWithData(list_, ids);
}

const CStockKey* CPricedRows::FindKey(const CString& symbol) const
{
    return CMarket::Get().IsAlive() ? pool_.GetPoolStockKey(symbol) : nullptr;
}

double CPricedRows::GetPrice(const CString& symbol) const
{
    const CStockKey* const key = FindKey(symbol);
    return key ? COrderUtil::GetPrice(*key, field::Price) : 0;
}

// A contract may be told under another id than the row's.
std::vector<CXTPReportRecord*> CPricedRows::Update(const RvNotify& notify)
{
    if (rows_.empty() || !pool_.DoRvSDataNotify(notify)) return {};
    if (const auto found = rows_.find(notify.GetSymbol()); found != rows_.end()) return found->second;
    for (const auto& [symbol, rows] : rows_)
        if (const CStockKey* const key = pool_.GetPoolStockKey(symbol); key && key->IsMyID(notify.GetSymbol()))
            return rows;
    return {};
}
