// The orders of the whole program that go out when the market touches a price. They are the customer's who is logged in
// to trade, and end with his login. On the windows' thread.
#pragma once

#include "alerts/touch/AppServices.h"
#include "trade/notices/UnreadReports.h"
#include "trade/touch/TaskAlgm.h"
#include "ui/Wnd.h"

class CTaskMgr : public CWnd, public ITaskMgr
{
public:
    static CTaskMgr& Get(); // a child of the frame manager
    CTaskMgr();
    ~CTaskMgr() override;

    // Why it could not go out when its price is touched, in words for him. Empty: nothing speaks against it now.
    static CString FindFault(const COrder& order, const CMITTask::Terms& terms);
    // The order has all but its id. False: the market data do not know its symbol.
    bool AddTask(const COrder& order, CMITTask::Terms terms);
    void RemoveTasks(const std::vector<CString>& ids) override;
    void RemoveAllTasks() override;
    std::vector<TouchTask> ListTasks(const CString& account, const CString& symbol) const override;
    static int GetTaskCount(); // without making the manager
    // Whoever will arm them holds them, and takes out what he gives up. Each change is told by NotifyTasks.
    std::shared_ptr<UnarmedOrders> AddUnarmed(UnarmedOrders orders);
    int CountWaiting() const override { return static_cast<int>(ListWaiting().size()); }
    void EndSession(); // nobody can ask him now

protected:
    bool OnCreate() override;
    void OnDestroy() override;

private:
    void Ready2SendOrder(const CMITTask& task); // on the worker's thread
    void TellTasks();
    std::vector<COrder> ListWaiting() const; // as he has set them
    void StoreOrders();
    void StoreMeanwhile(bool& isStored);
    void EndTasks(const std::function<bool(const COrder& order)>& isMeant, TextId why, std::vector<COrder> ended = {});
    bool HandOver(const CString& id, bool& awaitsLogin);
    void OnTaskSent(const CString& symbol);
    void OnUnarmedEnded();
    void FollowLogin();
    void FollowSeries();
    void FollowLimits();
    void Release(const std::vector<CTaskAlgm1::TaskPtr>& tasks);
    static void PushPacket(std::string_view packet);

    const CAppTradeServices trading_{}; // from the senders' threads too
    std::unique_ptr<CTaskAlgm1> worker_;
    std::vector<std::weak_ptr<const UnarmedOrders>> unarmed_;
    std::vector<std::pair<CString, COrder>> dropped_; // unarmed ones, with the login in which he set them
    CUnreadReports stored_;                           // what their owners are told if the program crashes now
    std::mutex sendersLock_;
    std::vector<CWorkerThread> senders_; // each until its order has left
};
