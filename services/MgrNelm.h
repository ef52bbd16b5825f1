// For logins whose accounts are verified by a service of their own: connects it, and the channels of their reports.
#pragma once

#include "NelmProxy/NelmProxy.h"
#include "kyUtil/NotifyWndList.h"
#include "services/Manager.h"

class CMgrMsg;

// Of the login: 0 for none, else the number of its verification page.
int GetNelmVerifyMode();
inline bool IsNelmVerifyOn() { return GetNelmVerifyMode() != 0; }

class CMgrNelm : public CServiceMgr
{
public:
    explicit CMgrNelm(CMgrMsg& messages);

    bool InitPos(IFront& front) override;
    void Connect() override;
    void Disconnect() override;
    void TermPre() override;

    bool AddNotifyWnd(HWND window) { return windows_.Add(window); } // for WM_NELMNEWS

private:
    void OnNotify(int request);

    CMgrMsg& messages_;
    CNotifyWndList windows_;
};
