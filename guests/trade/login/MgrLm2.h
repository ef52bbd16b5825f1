// The customer's sessions at the trading services: he logs in and out, adds further user ids and switches between them.
// Nothing here waits for a server. Services are named by their places in CMgrLm.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "base/LoginInfo.h"
#include "trade/login/TradeSvcKyw2.h"
#include "trade/login/WebFunctions.h"

class CActReportWnd;
class CFrameMgr;
class CMenu;
class CMgrLm;
class COrder;
class CServiceUIDStore;
class CTradeStatus;
struct LmTradeNotify;
struct OrderResults;
struct ServiceUser;

struct TradeCredentials {
    CString identity;
    CString password;
    IdentityKind kind = IdentityKind::PersonalID;
};

enum class LoginPurpose {
    First,
    FurtherUser,  // he joins the list, and trades once he is switched to
    OtherAccount, // of the user who trades now
};

class CMgrLm2 : public CWnd
{
public:
    using Outcome = std::function<void(const CString& failure)>; // in words for the customer; empty: none

    CMgrLm2();
    ~CMgrLm2() override;

    // --- Logins, one at a time. The outcome of one that is cancelled is never told.
    void HandleConn(int index, const TradeCredentials& credentials, LoginPurpose purpose, Outcome outcome);
    void CancelLogin();
    bool IsLoggingIn() const { return logins_.IsPending(); }
    bool IsLoggedIn(int index) const;
    void DoLogout(int index);
    const CString& GetLastErrorText() const { return lastError_; }

    // --- User ids
    bool LoginUID(int index, const CString& userID, CWnd* owner);         // asks for his password
    bool HandleDisconnUID(int index, const CString& userID, CWnd* owner); // false: he stays
    void SwitchServiceUser(int index, const CString& userID, CWnd* owner);

    // --- Passwords
    void ChangeTradePassword() { ChangePassword(GetOwner(GetActiveIndex())); }
    bool ChangePwd(int index, const CString& userID, const CString& password, CString& trouble); // it waits
    void CheckFirstLoginPassword(int index);

    CTradeSvcKyw2& GetTradeData(int index) const { return *tradeData_.at(index); }
    void NoteSilence(const ResultPtr& result); // somebody's question had no answer: the line is looked at soon
    CWebFunctions& GetWebFunctions() { return webFunctions_; }
    CRequestWnd& GetRequests() { return requests_; } // cancelled when a user goes
    CActReportWnd& GetReports() const { return *reports_; }
    const CTradeStatus& GetStatus() const { return *status_; }

    CommandFace GetCommandFace(CommandId id) override;

protected:
    std::vector<CCmdTarget*> GetSubTargets() override;
    bool DoCommand(CommandId id) override;
    bool OnCreate() override;
    void OnDestroy() override;

private:
    // --- Coming and going (MgrLm2.cpp)
    void LogInToProgram();
    void DoTradeConnect(int index);
    void ConnectSilently();
    void LeadToUpdate(const CString& reason);
    bool MayConnect(int index) const;
    void DoTradeDisconnect(int index);
    CString ListLosses();
    CString HandleConnResult(int index, const ITSResultLogin& login, const CString& password, LoginPurpose purpose);
    void FinishLogin(int index);
    void StartTrading(int index);
    void StopTrading(int index);
    void DismissOwner(int index);
    void SendLogoutRequest(int index, const CString& userID);
    void RunDueChecks();
    void AskForNewPassword();
    bool MustChangePassword(int index) const;
    void OnConnectionState(ConnectState state);
    void OnWebSession();
    void OnTradeLine();
    void OnTradeNotify(const LmTradeNotify& notify);
    void OnOrderResults(const OrderResults& results);
    void OnReportRecord(const COrder& fill);
    void UpdateStatus();

    // --- Users, passwords and menus (MgrLm2Users.cpp)
    void HandleUsers();
    int GetActiveIndex() const;
    const ServiceUser* GetOwner(int index) const;
    bool IsTrading() const { return IsLoggedIn(GetActiveIndex()); }
    bool ManagesUsers() const;
    void EditUsers();
    void SwitchToUser(int place);
    bool IsOwner(int place) const;
    void LoginOtherAccount();
    void ChooseDefaultAccounts();
    const ServiceUser* FindLoginUser() const;
    void ChangePassword(const ServiceUser* user);
    void TakeNewPassword(const CString& userID, const CString& old, const CString& password);
    void OnNewPassword(const CString& old);
    void CompareWithLogin(const CString& userID, const CString& password);
    void LogInAgain();
    void OnInitPopup(CMenu& menu, CommandId opener);
    void BuildTradeMenu(CMenu& menu);
    void BuildTradeUserMenu(CMenu& menu) const;

    // What a user is still to be told and asked, once he trades and no dialog is in the way.
    struct DueChecks {
        std::vector<CString> messages;
        bool hasBirthday = false;
        bool hasStartMessage = false; // of the service
    };

    CFrameMgr& frames_;
    CMgrLm& trading_;
    std::vector<std::unique_ptr<CTradeSvcKyw2>> tradeData_;
    CRequestWnd logins_;
    CRequestWnd requests_;
    CWebFunctions webFunctions_{requests_};
    const std::unique_ptr<CActReportWnd> reports_;
    const std::unique_ptr<CTradeStatus> status_;

    CString lastError_;
    bool needsNotice_ = true;    // a login that has failed: else he is told otherwise, or does not trade at all
    bool isOnePassword_ = false; // his login to the program has opened the trading too
    std::map<std::pair<int, CString>, DueChecks> dueChecks_;
    std::set<std::pair<int, CString>> tradedAsOthers_; // when their last login ended
    bool isExchangeInfoDue_ = false;
    std::optional<int> refusedSession_; // the login whose password the server has refused later, until he is asked
    bool isChecking_ = false;
    CTimer checks_{this, &CMgrLm2::RunDueChecks};
    CTimer relogin_{this, &CMgrLm2::LogInAgain};
};

CMgrLm2* GetMgrLm2(); // null before the program has one, and after its end
