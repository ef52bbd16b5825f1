#include "alerts/trades/TradeInbox.h"

CTradeInbox::CTradeInbox(HWND window, std::shared_ptr<const CStockList> list) : window_(window), list_(std::move(list))
{
    CAlertTSEventHub::Instance().AddListener(*this);
}

CTradeInbox::~CTradeInbox() { CAlertTSEventHub::Instance().RemoveListener(*this); }

void CTradeInbox::OnAlertTSEvent(const AlertTrade& trade)
{
    if (!list_ || !list_->ContainsID(trade.symbol)) return;
    bool isFirst = false;
    {
        const std::scoped_lock guard(lock_);
        isFirst = trades_.empty();
        if (trades_.size() >= kMost) trades_.pop_front();
        trades_.push_back(trade);
    }
    if (isFirst) PostMessage(window_, WM_TRADESWAIT());
}

std::deque<AlertTrade> CTradeInbox::Take()
{
    const std::scoped_lock guard(lock_);
    return std::exchange(trades_, {});
}

std::vector<AlertTrade> ListLastTrades(const CStockList& list, std::size_t most)
{
    std::vector<AlertTrade> trades;
    for (int index = 0; index < list.GetCount(); ++index)
        if (std::optional<AlertTrade> trade = RvGetLastTrade(list.GetSymbolID(index)))
            trades.push_back(std::move(*trade));
    std::ranges::stable_sort(trades, {}, &AlertTrade::time);
    if (trades.size() > most) trades.erase(trades.begin(), trades.end() - static_cast<std::ptrdiff_t>(most));
    return trades;
}
