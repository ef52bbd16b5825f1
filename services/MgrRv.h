// The market data: connected as long as somebody is logged in, to a server that works. All that the data library tells
// comes through here.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "RvProxy/Notify.h"
#include "kyUtil/NotifyWndList.h"
#include "services/DataHealth.h"
#include "services/Manager.h"
#include "services/RvObserver.h"
#include "services/ServerOrders.h"
#include "ui/Timer.h"

#include <set>

enum class RvDataMode {
    Push = 0,
    HttpStream = 1,
    HttpPull = 2,
    AutomaticHttp = 3, // the library finds its way by itself
};

class CMgrRv : public CServiceMgr
{
public:
    CMgrRv(CMgrKys& login, CMgrAlert& alerts);

    bool InitPos(IFront& front) override;
    void TermPre() override;
    void TermPos() override;
    void Connect() override;
    void Disconnect() override;

    ConnectState GetState() const { return isOn_ ? state_ : ConnectState::DataLost; } // one of the data's
    RvDataMode GetDataMode() const { return mode_; }
    CServerOrders& GetOrders() { return orders_; }

    bool ChangeServerGroup(const CString& group); // by id or name; empty: the customer's own
    // Not while the data server sends everybody elsewhere, or its line has failed for good.
    bool MayChooseServerGroup() const { return isOn_ && mayChooseGroup_; }
    // Looks for another server when the line is bad at this time of GetTickCount. It does so itself once a second.
    void CheckHealth(std::int64_t now);

    // They are told in the order in which they came: first all observers, then the windows, by WM_RVNOTIFY.
    void AddObserver(IRvObserver& observer) { observers_.push_back(&observer); }
    bool AddNotifyWnd(HWND window) { return windows_.Add(window); }
    bool RemoveNotifyWnd(HWND window) { return windows_.Remove(window); }

private:
    void OnPosted(RvCode code, int id);
    void SystemStatus(const RvNotify& notify);
    void OnConnected();
    void OnFailed();
    void OnServerOrder(const CString& group);
    void OnLoggedInElsewhere();
    void OnSilence();
    void OnWarning(const RvNotify& notify);

    void SetMode(RvDataMode mode);
    void Open();
    void Close();
    void OnSecond();
    void FollowServerTime();
    void HandleChangeServerGroupOrChangeDataMode();
    void UseServerGroup(const CString& group);
    void Reopen();
    void SetExchanges(std::set<int> exchanges);
    void ShowState(ConnectState state);
    void Log(const CString& text) const;

    CMgrKys& login_;
    CServerOrders orders_;
    std::vector<IRvObserver*> observers_;
    CNotifyWndList windows_;

    bool isOn_ = false;
    bool hasConnected_ = false;                   // since the login
    ConnectState state_ = ConnectState::LoggedIn; // as it was last shown
    RvDataMode mode_ = RvDataMode::Push;
    int groupsTried_ = 0; // since there was data
    bool mayChooseGroup_ = true;
    std::set<int> exchanges_;
    std::int64_t awaitsQuotesSince_ = 0; // 0: some have come
    CTime toldTime_;
    CDataHealth health_;
    std::set<int> warnings_; // that are raised
    CTimer clock_{this, &CMgrRv::OnSecond};
};
