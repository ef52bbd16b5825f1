// Pushed reports of orders and fills: the connections of each trading service and of the message bus, and one
// subscription for each account, however many want it.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "kyUtil/NotifyWndList.h"
#include "services/Manager.h"
#include "services/MsgSymbol.h"

#include <set>

class CMgrMsg : public CServiceMgr
{
public:
    CMgrMsg();
    ~CMgrMsg() override;

    bool InitPos(IFront& front) override;
    void TermPre() override;

    // They get WM_MSGNEWS and WM_MSGREPORT.
    bool AddNotifyWnd(HWND window) { return windows_.Add(window); }

    // For the accounts that the service has now; again when it has got more. Its end leaves all others alone.
    void ConnectService(const ITSObject& service);
    void DisconnectService(const CString& service);
    void ConnectBus(const std::vector<MessageChannel>& channels);
    void DisconnectBus();
    bool IsOpen(const CString& id) const;
    bool IsWatched(const CString& id) const; // somebody wants reports that come with it

    // Counted. Each time the windows are told of all rows that there are. False: id or key is empty.
    bool AddMsgRef(const MsgTopic& topic, const MsgOwner& owner = {});
    void RemoveMsgRef(const MsgTopic& topic);
    void ResetMsgSymbol(const MsgTopic& topic); // its rows are read and told again

private:
    struct Subscription {
        std::shared_ptr<CMsgSymbol> symbol; // a window may end it while the next ones are still to be told
        int users = 0;
    };
    // What a trading service has opened; the message bus is the one without a name.
    struct Session {
        std::map<CString, AccountKind> connections;  // by message id
        std::set<std::pair<CString, CString>> users; // each with a message id
        std::set<MsgTopic> topics;
    };

    void OpenAccount(const CString& service, const AccInfo& account, const MsgTopic& topic);
    void Close(const CString& service);
    void TellWatching(const CString& id);
    std::shared_ptr<CMsgSymbol> Find(const MsgTopic& topic) const;

    void OnNotify(LmMsgNotify notify);
    void OnStatus(const LmMsgNotify& notify);
    void OnReport(CString text);
    void TellAllRows(const MsgTopic& topic);
    void TellConnections(MsgStatus status);

    std::map<CString, Session> sessions_;
    std::map<MsgTopic, Subscription> subscriptions_;
    CNotifyWndList windows_;
};
