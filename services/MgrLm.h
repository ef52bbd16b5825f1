// The trading services of the brokerage and how each of them stands. They are named by their place in the list; a place
// without a service answers nothing and does no harm.
#pragma once

#include "LmProxy2/LmProxy.h"
#include "base/AccountMgr.h"
#include "kyUtil/NotifyWndList.h"
#include "services/Manager.h"

class CMgrMsg;
class CServiceUIDStore;
class CTradeSvcConfig;

class CMgrLm : public CServiceMgr
{
public:
    explicit CMgrLm(CMgrMsg& messages);
    ~CMgrLm() override;

    InitResult InitPre() override;
    bool InitPos(IFront& front) override;
    void TermPre() override;
    void TermPos() override;

    int GetServiceCount() const;
    int FindServiceIndex(const CString& tsid) const; // -1: there is none
    CString GetServiceTSID(int index) const;
    CString GetServiceName(int index) const;
    const CTradeSvcConfig* GetTradeSvcConfig(const CString& tsid) const; // good until the program ends
    CServiceUIDStore* GetUIDStore(int index) const;
    CAccountMgr& GetAccountMgr() { return accounts_; }

    // Before each login: loads the service's plug-in and gives it the customer's proxy. False: GetLastErrorText says
    // why, in words for the customer.
    bool InitTSObject(int index);
    const CString& GetLastErrorText() const { return lastError_; }
    ITSObject* GetTSObject(int index) const; // null before that

    // The whole program is told of a change. Reports are pushed for the accounts of a service as long as it is ready;
    // once it is disconnected it has none.
    TradeState TradeConnState(int index) const;
    void SetTradeConnState(int index, TradeState state);

    // They get WM_LMNEWS.
    bool RegisterNotifyWnd(HWND window) { return windows_.Add(window); }
    bool UnregisterNotifyWnd(HWND window) { return windows_.Remove(window); }

private:
    struct Service;
    Service* GetService(int index) const;
    void OnLmNotify(LmTradeNotify notify);

    CMgrMsg& messages_;
    std::vector<std::unique_ptr<Service>> services_;
    CAccountMgr accounts_;
    CNotifyWndList windows_;
    CString lastError_;
};
