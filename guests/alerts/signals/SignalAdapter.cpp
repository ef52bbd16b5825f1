/*
 * Connects the market's alert feed to the signal stores and the listeners. The first listener
 * installs the market's callback and the last one to leave removes it; use counts decide in the
 * same way when a list is requested or given up. News passes from SignalCallBackProc to
 * DoSignalCallBack, which routes it through the stores and hands the resulting batch to each
 * listener under the lock. The use counts are not covered by that lock, so the methods that change
 * them belong on one thread.
 */
#include "alerts/signals/SignalAdapter.h"

#include "KYLog/KYLog.h"
#include "RvProxy/RvProxy.h"
#include "alerts/signals/AlertLists.h"

namespace
{
// A list whose exchange is not among those reported gets the server's date.
int GetTradingDate(const CString& list)
{
    const std::vector<ExchangeInfo> exchanges = RvGetExch();
    const auto exchange = std::ranges::find(exchanges, GetMarketOfAlertList(list), &ExchangeInfo::id);
    return exchange == exchanges.end() ? RvGetServerDate() : exchange->tradingDate;
}

void SignalCallBackProc(const CString& list, int first, const std::vector<AlertListItem>& items)
{
    CSignalCallBackDataAdapter::GetInstance().DoSignalCallBack(
        {.list = list, .date = GetTradingDate(list), .first = first, .items = items});
}

// False: it was not the last use.
bool Release(std::map<CString, int>& uses, const CString& list)
{
    const auto use = uses.find(list);
    // A list without a count also gives false, so a surplus release does nothing. The entry is
    // erased at zero because IsIdle, Resubscribe and the kept_ lookup go by presence in the map.
    if (use == uses.end() || --use->second > 0) return false;
    uses.erase(use);
    return true;
}
} // namespace

CSignalCallBackDataAdapter& CSignalCallBackDataAdapter::GetInstance()
{
    static CSignalCallBackDataAdapter adapter;
    return adapter;
}

// --- Listeners

void CSignalCallBackDataAdapter::AddListener(ISignalDataListener& listener)
{
    bool isFirst = false;
    {
        const std::scoped_lock guard(lock_);
        isFirst = listeners_.empty();
        listeners_.insert(&listener);
    }
    // The listener is already in the set here, so it hears the first news that the callback
    // brings.
    if (isFirst) RvSetAlertListEvent(SignalCallBackProc);
}

// The market's callback waits for our lock, so it is removed without it.
void CSignalCallBackDataAdapter::RemoveListener(ISignalDataListener& listener)
{
    bool wasLast = false;
    {
        const std::scoped_lock guard(lock_);
        // Removing a listener that was never added must not count as the last one leaving. As
        // callbacks hold the same lock, none can still be inside the listener once it is erased.
        wasLast = listeners_.erase(&listener) > 0 && listeners_.empty();
    }
    if (wasLast) RvSetAlertListEvent(nullptr);
}

// --- Lists

void CSignalCallBackDataAdapter::SubscribeLists(const std::vector<CString>& lists)
{
    for (const CString& list : lists) {
        if (subscribed_[list]++ > 0) continue;
        // The stores must exist before the market is asked, or the first signals would find no
        // place.
        stores_.CreateStores(list, kept_.contains(list));
        RvAddAlertList(list);
    }
}

void CSignalCallBackDataAdapter::UnsubscribeLists(const std::vector<CString>& lists)
{
    for (const CString& list : lists) {
        if (!Release(subscribed_, list)) continue;
        // The reverse order of subscribing: the request ends before the stores go.
        RvRemoveAlertList(list);
        stores_.RemoveStores(list);
    }
}

void CSignalCallBackDataAdapter::SetKeepAll(const CString& list, bool keepsAll)
{
    if (list.empty()) return;
    const bool isChanged = keepsAll ? kept_[list]++ == 0 : Release(kept_, list);
    if (!isChanged) return;
    // The store learns of the change before the list is requested again, so the signals that come
    // once more are already handled under the new rule.
    stores_.SetKeepAll(list, keepsAll);
    if (keepsAll) RvAddAlertList(list);
    else RvRemoveAlertList(list);
}

void CSignalCallBackDataAdapter::Resubscribe()
{
    for (const auto& [list, uses] : subscribed_)
        RvRemoveAlertList(list);
    {
        // OnReset runs under the lock, which is not recursive, so a listener may not add or remove
        // listeners there.
        const std::scoped_lock guard(lock_);
        for (ISignalDataListener* const listener : listeners_)
            listener->OnReset();
    }
    stores_.ResetAll();
    for (const auto& [list, uses] : subscribed_)
        RvAddAlertList(list);
}

// --- What the market tells

void CSignalCallBackDataAdapter::DoSignalCallBack(const AlertListNews& news)
{
    if (news.items.empty()) {
        if (news.date == 0) return;
        MainLog.Info("CSignalCallBackDataAdapter::DoSignalCallBack NotifyType_Sunrise strALID:%s, Msg TradeDate:%d",
                     news.list,
                     news.date);
        // Reset before the listeners hear of it, so that one reading GetItems does not meet
        // yesterday's signals.
        stores_.ResetList(news.list);
        const std::scoped_lock guard(lock_);
        for (ISignalDataListener* const listener : listeners_)
            listener->DoSunrise(news.list);
        return;
    }
    // One immutable batch is shared by all listeners, which may hold on to it after the call.
    const auto batch = std::make_shared<const Signals>(stores_.Route(news));
    if (batch->empty()) return;
    const std::scoped_lock guard(lock_);
    for (ISignalDataListener* const listener : listeners_)
        listener->OnSignalData(news.list, batch);
}
