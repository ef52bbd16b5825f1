// The one place at which signals reach the program. It counts who wants which alert list, asks the market for those
// that anybody wants, and hands what comes to all listeners.
#pragma once

#include "alerts/signals/SignalStore.h"

class ISignalDataListener
{
public:
    // The first two on the market's threads. They must return at once, and may not add or remove listeners.
    virtual void OnSignalData(const CString& list, const SharedSignals& batch) = 0; // of any list: some may be others'
    virtual void DoSunrise(const CString& list) = 0; // its day begins, what came before is over
    virtual void OnReset() = 0;                      // all lists are empty, and come anew

protected:
    ~ISignalDataListener() = default;
};

// Windows' thread, but for what says otherwise.
class CSignalCallBackDataAdapter
{
public:
    static CSignalCallBackDataAdapter& GetInstance();

    void AddListener(ISignalDataListener& listener);
    void RemoveListener(ISignalDataListener& listener); // it hears nothing any more when this returns

    // Each call counts. Of a list that is kept whole the store drops nothing, and the day's signals come once more.
    void SubscribeLists(const std::vector<CString>& lists);
    void UnsubscribeLists(const std::vector<CString>& lists);
    void SetKeepAll(const CString& list, bool keepsAll);
    void Resubscribe(); // all of them

    Signals GetItems(const CString& list) const { return stores_.GetItems(list); } // any thread
    void DoSignalCallBack(const AlertListNews& news); // the market's threads; without entries the list's day begins

    bool IsIdle() const { return subscribed_.empty() && kept_.empty(); } // it asks the market for nothing

private:
    CSignalCallBackDataAdapter() = default;

    std::mutex lock_; // guards the listeners
    std::set<ISignalDataListener*> listeners_;
    CSignalStoreMgr stores_;
    std::map<CString, int> subscribed_;
    std::map<CString, int> kept_;
};
