#include "trade/views/PricedRows.h"

#include "RvProxy/RvProxy.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/OrderUtil.h"

#include <ranges>

void CPricedRows::Add(const COrder& row, CXTPReportRecord& record)
{
    all_.push_back(&record);
    for (const CString& symbol : {row.ProdID, row.ProdID2})
        if (!symbol.empty()) rows_[symbol].push_back(&record);
}

void CPricedRows::Subscribe()
{
    std::vector<CString> symbols;
    std::ranges::copy(std::views::keys(rows_), std::back_inserter(symbols));
    const CString ids = Join(symbols, ",");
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

// Of a combination it is the second leg's less the first one's, or their sum when both have one side. Where a quote has
// not come yet, the form offers it later.
double CPricedRows::GetClosingPrice(const COrder& order) const
{
    const auto getPrice = [this](const CString& symbol, Lm_BS side) {
        CStockKey* const key = HasCurrentQuote(symbol) ? pool_.GetPoolStockKey(symbol) : nullptr;
        if (key) key->UpdateQuote(); // the list is told of it a little later
        return key ? COrderUtil::GetFitPrice(*key, side) : 0;
    };
    if (!HasTwoLegs(order.TT)) return getPrice(order.ProdID, order.BS);
    const double first = getPrice(order.ProdID, order.BS1), second = getPrice(order.ProdID2, order.BS2);
    if (first <= 0 || second <= 0) return 0;
    return order.BS1 == order.BS2 ? second + first : second - first;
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
