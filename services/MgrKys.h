// The customer's login: where, as whom, and what came of it.
#pragma once

#include "kyUtil/NotifyWndList.h"
#include "services/ConfigUpdate.h"
#include "services/LoginServerConfig.h"
#include "services/Manager.h"
#include "ui/Timer.h"

class IDirectory;

// Filled in for whoever has no account yet.
struct GuestAccount {
    CString account;
    CString password;
};

class CMgrKys : public CServiceMgr
{
public:
    CMgrKys(std::shared_ptr<IDirectory> directory, GuestAccount guest);
    ~CMgrKys() override;

    InitResult InitPre() override;
    bool InitPos(IFront& front) override;
    void TermPre() override;
    void TermPos() override;

    // What the dialog for a login begins with: an account and its password, as far as they are known.
    std::pair<CString, CString> GetKnownAccount() const;
    // The window is told the outcome. False: the login did not even begin.
    bool HandleConn(const CString& account, const CString& password, const CWnd& window);
    // That window's two answers to an accepted login. False: he must restart the program; otherwise he is let in.
    bool ApplyLoginResult();
    void LoginSucceeded();
    // Without the customer, who has proved who he is.
    void DoReLogin();
    void Logout(); // nobody is asked
    // Against his will: he is told the reason.
    void EndLogin(const CString& reason);
    void EndLoginLater(const CString& reason, int milliseconds);          // also when the login is renewed meanwhile
    CString TakeReasonOfEnd() { return std::exchange(reasonOfEnd_, {}); } // of the last such end; given once
    bool IsRenewing() const { return isRenewing_; }                       // from DoReLogin until its outcome

    // From now on this service is connected as long as somebody is logged in.
    void AddFollower(CServiceMgr& service) { followers_.push_back(&service); }
    // It is told by WM_KYSNEWS what the whole program is told, and when a customer comes or goes: before his
    // connections begin, and after their end.
    bool AddNotifyWnd(HWND window) { return windows_.Add(window); }

    // What a server told last, and the time since. Setting this computer's clock does not change it.
    CTime GetServerTime() const;
    void SetServerTime(CTime time);
    void CheckEndOfLogin(); // some logins last only for a time

    ConnectState GetState() const;
    void SetState(ConnectState state); // for the whole program

    // Also for the next login. False: KYSLastError tells why.
    bool ApplyNewPassword(const CString& password);

    // --- The customer asks, and is answered also when nothing is new.
    void VersionCheck();

    // --- Servers
    HttpHeaders BuildWebHeaders() const; // who asks; for the login server alone
    const CLoginServerConfig& GetConfig() const { return config_; }
    int GetActiveIndex() const { return active_; } // -1: an address that the customer typed
    void SetActiveIndex(int index) { active_ = index; }
    const CString& GetTypedAddress() const { return typedAddress_; }
    void SetTypedAddress(const CString& address);
    LoginServerRecord GetActiveServer() const; // without a host when there is none

private:
    void OnNotify(KYSNotify notify);
    void OnLoginEvent(LoginEvent event);
    void OnLoginStatus(LoginStatus status);
    bool TakeDataSet();
    void OnEndDue();
    void OnVersionUpdate();
    void OnSysMsgUpdate();

    std::shared_ptr<IDirectory> directory_;
    GuestAccount guest_;
    std::vector<CServiceMgr*> followers_;
    CNotifyWndList windows_;
    CLoginServerConfig config_;
    int active_ = 0;
    CString typedAddress_;
    CConfigUpdate configUpdate_{*this};
    bool hasNewRights_ = false; // which the login under way brings
    bool awaitsVersion_ = false;
    CString dataSet_; // whose symbols this run has loaded; empty before the first login
    CTime serverTime_;
    std::int64_t serverTimeAt_ = 0; // by GetTickCount
    bool isRenewing_ = false;
    CString reasonOfEnd_;
    CString dueReason_;
    CTimer endDue_{this, &CMgrKys::OnEndDue};
};
