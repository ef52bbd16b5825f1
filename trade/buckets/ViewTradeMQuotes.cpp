// The prices in the rows, which live as long as the rows do.
#include "kyTrade/CurrentQuote.h"
#include "kyTrade/StockMgr2.h"
#include "trade/buckets/OrderEditor.h"
#include "trade/buckets/ViewTradeM.h"

namespace
{
bool LacksPrice(const COrder& order)
{
    return order.FromQuote && order.Price == 0 && HasOwnPrice(order.PT) && order.TT != Lm_TT::FixedPrice &&
           !preparedorder::IsOnItsWay(order);
}

// A spread may stand at 0, and then stays there.
bool OfferPrice(COrder& order)
{
    if (!LacksPrice(order) || !std::ranges::all_of(preparedorder::GetQuotedSymbols(order), HasCurrentQuote))
        return false;
    order.Price = preparedorder::GetFitPrice(order);
    order.FromQuote = !HasTwoLegs(order.TT);
    return order.Price != 0;
}
} // namespace

void CViewTradeM::Subscribe(CStockTradeRec& row)
{
    for (const CString& symbol : preparedorder::GetQuotedSymbols(*row.GetOrder()))
        if (StockMgr()->AddPoolStockKey(symbol)) quoted_.emplace(symbol, &row);
    ShowLivePrice(row, info_.columns);
}

void CViewTradeM::Unsubscribe(const CStockTradeRec& row)
{
    std::erase_if(quoted_, [&row](const auto& quote) {
        if (quote.second != &row) return false;
        if (StockMgr()) StockMgr()->DelPoolStockKey(quote.first);
        return true;
    });
}

// A symbol may come from a table before its quote does, and a quote that is the same as at the last look is not told
// again: so it is looked for.
void CViewTradeM::OfferPrices()
{
    OrderArray offered;
    bool lackSome = false;
    for (const auto& order : GetOrders()) {
        if (OfferPrice(*order)) offered.push_back(order);
        lackSome |= LacksPrice(*order);
    }
    Change(BucketSyncInfo::Change::OrdersUpdated, offered);
    if (lackSome) AwaitPrices();
}

void CViewTradeM::AwaitPrices()
{
    constexpr int kNextLook = 50;
    if (!nextLook_.IsRunning()) nextLook_.StartOnce(kNextLook);
}

int CViewTradeM::OnRvNotify(const RvNotify& notify)
{
    const bool concernsAll = notify.code == RvCode::SystemStatus; // a dead line shows no prices
    const auto [first, end] = concernsAll ? std::pair(quoted_.begin(), quoted_.end())
                                          : quoted_.equal_range(CStaticKey(notify.GetSymbol()).GetID());
    const int column = FindColumn(info_.columns, OrderCell::LivePrice);
    const std::size_t longest = longestPrice_;
    for (auto quote = first; quote != end; ++quote) {
        ShowLivePrice(*quote->second, info_.columns);
        longestPrice_ =
            std::max(longestPrice_, quote->second->GetItem<CXTPReportRecordItem>(column)->GetCaption().size());
        if (const int row = report_.FindRow(*quote->second); row >= 0) report_.RedrawRow(row);
    }
    if (longestPrice_ > longest) FitColumns();
    return first != end;
}
