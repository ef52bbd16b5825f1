/*
 * Collects the trades of a list's symbols from the event hub and hands them over to the window's
 * thread. The hub's call queues a trade under the lock and posts a message when the queue was
 * empty; Take swaps the whole queue out under the same lock. The free functions date a trade and
 * list the last ones for a view that starts.
 */
#include "alerts/trades/TradeInbox.h"

#include "LmProxy2/ContractTime.h"
#include "RvProxy/Market.h"
#include "core/ClockTime.h"

#include <map>
#include <ranges>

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
        const auto isTrade = [](const AlertTrade& each) { return each.totalVolume > 0; }; // else a new day begins
        // Messages of a new day are neither counted nor dropped: losing one would leave the old
        // day's rows standing. Of the trades, the oldest makes room.
        if (std::ranges::count_if(trades_, isTrade) >= std::ptrdiff_t{kMost})
            trades_.erase(std::ranges::find_if(trades_, isTrade));
        trades_.push_back(trade);
    }
    // Posted after the lock is released. Later trades need no message, as Take gets them all
    // together.
    if (isFirst) PostMessage(window_, WM_TRADESWAIT());
}

std::deque<AlertTrade> CTradeInbox::Take()
{
    const std::scoped_lock guard(lock_);
    return std::exchange(trades_, {});
}

CTime GetMoment(const AlertTrade& trade)
{
    const std::shared_ptr<const FeedSymbol> symbol = CMarket::Get().GetFacts(trade.symbol);
    if (!symbol) return {};
    constexpr int kDay = 24 * 60 * 60;
    // Seconds past midnight wrap round: 90000 becomes 3600. A negative time counts as 0.
    const int date = CMarket::Get().GetTradingDate(symbol->exchange), second = std::max(trade.time, 0) % kDay;
    return symbol->exchange == kExchTF ? ReadContractTime(date, ToClock(second)) : CTime::FromDate(date, second);
}

std::vector<AlertTrade> ListLastTrades(const CStockList& list, std::size_t most)
{
    std::vector<AlertTrade> listed;
    std::multimap<CTime, AlertTrade> trades;
    for (int index = 0; index < list.GetCount(); ++index) {
        std::optional<AlertTrade> trade = RvGetLastTrade(list.GetSymbolID(index));
        if (!trade) {
            listed.push_back({.symbol = list.GetSymbolID(index), .totalVolume = 0});
            continue;
        }
        const CTime moment = GetMoment(*trade);
        trades.emplace(moment, std::move(*trade));
        // The map is sorted by moment, so its first entry is the oldest. Trades of the same moment
        // are all kept.
        if (trades.size() > most) trades.erase(trades.begin());
    }
    std::ranges::move(trades | std::views::values, std::back_inserter(listed));
    return listed;
}
