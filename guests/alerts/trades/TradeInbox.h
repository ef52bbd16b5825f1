// Where the trades of a list wait for the windows' thread. Only the newest ones do.
#pragma once

#include "alerts/trades/AlertTSEventHub.h"
#include "core/Time.h"
#include "symbols/StockList.h"
#include "ui/Message.h"

// To its window: trades wait. Not again before they were taken.
inline constexpr Message<void()> WM_TRADESWAIT{0x6C0};

class CTradeInbox final : private IAlertTSListener
{
public:
    static constexpr std::size_t kMost = 400;

    CTradeInbox(HWND window, std::shared_ptr<const CStockList> list);
    ~CTradeInbox();
    CTradeInbox(const CTradeInbox&) = delete;
    CTradeInbox& operator=(const CTradeInbox&) = delete;

    std::deque<AlertTrade> Take(); // as they came

private:
    void OnAlertTSEvent(const AlertTrade& trade) override;

    const HWND window_;
    const std::shared_ptr<const CStockList> list_;
    CCriticalSection lock_;
    std::deque<AlertTrade> trades_;
};

// When it was made, so that trades of several markets stand in their order. A night session begins on the day before.
CTime GetMoment(const AlertTrade& trade);

// What a view begins with: the last trade of each symbol, the oldest first, after the symbols whose day has only begun.
std::vector<AlertTrade> ListLastTrades(const CStockList& list, std::size_t most);
