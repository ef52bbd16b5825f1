/*
 * Collects the trades that the event hub reports until the window takes them, and puts trades in
 * the order of their moments. OnAlertTSEvent and Take share trades_ under lock_, and a message
 * wakes the window when an empty inbox gets its first trade. ListLastTrades starts from the last
 * trade of each listed symbol instead, without the inbox, and sorts in the same way.
 */
#include "alerts/trades/TradeInbox.h"

#include "RvProxy/Market.h"
#include "kyStock/StockAttr.h"

#include <map>
#include <ranges>

namespace
{
// Each moment is reckoned once: the feed may begin a new day meanwhile.
template <class Trades>
void Sort(Trades& trades)
{
    // Trades of the same moment keep the order they came in, as a multimap puts a new entry behind
    // its equals.
    std::multimap<CTime, AlertTrade> sorted;
    for (AlertTrade& trade : trades)
        sorted.emplace(GetMoment(trade), std::move(trade));
    std::ranges::move(sorted | std::views::values, trades.begin());
}
} // namespace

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
    // One message stands for a whole batch: none is posted while trades_ still holds something, so
    // Take has to empty it or the window hears of no further trade.
    if (isFirst) PostMessage(window_, WM_TRADESWAIT());
}

// Quotes that come anew are told by symbol.
std::deque<AlertTrade> CTradeInbox::Take()
{
    std::deque<AlertTrade> trades;
    {
        const std::scoped_lock guard(lock_);
        trades.swap(trades_);
    }
    Sort(trades);
    return trades;
}

CTime GetMoment(const AlertTrade& trade)
{
    const CStaticKey symbol(trade.symbol);
    const int date = CMarket::Get().GetTradingDate(symbol.GetExchID());
    const int first = symbol.GetTradeTime(0), second = symbol.GetTradeTime(1); // hhmm of begin and end
    const int begin = first / 1'000'000 * 3600 + first / 10'000 % 100 * 60;
    // With first 15002400 and second 500, begin is 15 * 3600 = 54000: a trade at 23:00 (82800)
    // counts as evening, one at 00:30 (1800) does not. A negative second rules the evening out.
    const bool isEvening = second >= 0 && second < first && trade.time >= begin;
    return CTime::FromDate(isEvening ? AddDays(date, -1) : date, std::max(trade.time, 0));
}

std::vector<AlertTrade> ListLastTrades(const CStockList& list, std::size_t most)
{
    std::vector<AlertTrade> trades;
    for (int index = 0; index < list.GetCount(); ++index)
        if (std::optional<AlertTrade> trade = RvGetLastTrade(list.GetSymbolID(index)))
            trades.push_back(std::move(*trade));
    Sort(trades);
    if (trades.size() > most) trades.erase(trades.begin(), trades.end() - static_cast<std::ptrdiff_t>(most));
    return trades;
}
