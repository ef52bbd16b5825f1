// The prices in the rows, which live as long as the rows do.
#include "kyTrade/OrderPrices.h"
#include "kyTrade/StockMgr2.h"
#include "trade/buckets/OrderEditor.h"
#include "trade/buckets/ViewTradeM.h"

#include <unordered_set>

// Asks for each symbol that the order takes its prices from. Only where StockMgr grants the
// request is there an entry in quoted_, and it holds a bare pointer to the row, so Unsubscribe has
// to run before the row goes.
void CViewTradeM::Subscribe(CStockTradeRec& row)
{
    for (const CString& symbol : GetQuotedSymbols(*row.GetOrder()))
        if (StockMgr()->AddPoolStockKey(symbol)) quoted_.emplace(symbol, &row);
    preparedorder::TakeOffer(*row.GetOrder());
    ShowLivePrice(row, info_.columns);
}

// Gives back each request that Subscribe noted for this row. Other rows with the same symbol keep
// their own entries.
void CViewTradeM::Unsubscribe(const CStockTradeRec& row)
{
    std::erase_if(quoted_, [&row](const auto& quote) {
        if (quote.second != &row) return false;
        // At the end of the program the manager may have gone first, and the entry is erased all
        // the same.
        if (StockMgr()) StockMgr()->DelPoolStockKey(quote.first);
        return true;
    });
}

int CViewTradeM::OnRvNotify(const RvNotify& notify)
{
    const bool concernsAll = notify.code == RvCode::SystemStatus; // a dead line shows no prices
    const auto [first, end] = concernsAll ? std::pair(quoted_.begin(), quoted_.end())
                                          : quoted_.equal_range(CStaticKey(notify.GetSymbol()).GetID());
    const bool isConcerned = first != end;
    OrderArray offered;
    // An order with two symbols has two entries, yet its row is drawn once.
    std::unordered_set<const CXTPReportRecord*> changed;
    for (auto quote = first; quote != end; ++quote) {
        const std::shared_ptr<COrder>& order = quote->second->GetOrder();
        if (preparedorder::TakeOffer(*order)) {
            order->OfferedAt = GetTickCount();
            offered.push_back(order);
        }
        ShowLivePrice(*quote->second, info_.columns);
        changed.insert(quote->second);
    }
    for (int row = 0; isConcerned && row < report_.GetRowCount(); ++row)
        if (changed.contains(report_.GetRowRecord(row))) report_.RedrawRow(row);
    // Once for all of them, after the walk through quoted_ is over.
    if (!offered.empty()) CBucketOrderMgr::Get().UpdateOrder(bucketKey_, offered);
    return isConcerned;
}
