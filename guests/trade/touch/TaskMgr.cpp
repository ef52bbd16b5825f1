#include "trade/touch/TaskMgr.h"

#include "KYLog/KYLog.h"
#include "RvProxy/RawTicks.h"
#include "kyStock/StockAttr.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "program/FrameMgr.h"
#include "program/NoticeFrame.h"
#include "program/ProgramPart.h"
#include "program/ProgramWnd.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/QuickTrade.h"
#include "resources/texts/Reports.h"
#include "trade/views/ViewBase.h"

namespace
{
constexpr Message<void()> WM_UNARMEDENDED{1519};
constexpr Message<void(CString symbol)> WM_TASKSENT{1520};
constexpr Message<void(CString id)> WM_TASKANSWERED{1521};

WndPtr<CTaskMgr> taskManager;
std::atomic<CTaskAlgm1*> listener; // as long as the market may tell it anything

bool IsOfThisLogin(const COrder& order)
{
    if (!DealMgr() || !DealMgr()->IsLoggedIn(order.TSID)) return false;
    const auto account = DealMgr()->GetTSObject(order.TSID)->FindAccount(GetAccountKind(order.TT), order.DealAcc);
    return account && account->userID == order.CreatorAcc;
}

CString MakeTaskID()
{
    static int last = 0;
    return Format("MIT-%d", ++last);
}

TouchOwner GetOwner(const COrder& order) { return {order.TSID, order.CreatorAcc}; }

bool IsThere(const TouchOwner& owner)
{
    if (!DealMgr()->IsLoggedIn(owner.service)) return false;
    const auto isHis = [&owner](const AccInfo& account) { return CompareNoCase(account.userID, owner.user) == 0; };
    return owner.user.empty() || std::ranges::any_of(DealMgr()->GetAccounts(AccountKind::Any, owner.service), isHis);
}

bool IsAnotherThere(const TouchOwner& owner) { return DealMgr()->IsLoggedIn(owner.service) && !IsThere(owner); }

// He must not count on what is gone.
CPopup* ShowEnd(const CString& reason)
{
    return GetFrameMgr()->GetNotices().Show(
        PushedMessage{.source = text::OrderReport, .title = text::LadderTouched, .text = reason, .isUrgent = true});
}

CString NameOrder(COrder order)
{
    order.PT = Lm_PT::Limit; // what it would have gone out with is not what he has clicked
    order.Price = order.UserPrice;
    return CTradeFormatUtil::FormatOrderString(order);
}

class CTouchPart : public CProgramPart
{
public:
    explicit CTouchPart(CFrameMgr&)
    {
        On(WM_DEALSETTLED, &CTouchPart::FollowLogin);
        On(WM_POPUPNOTIFY, &CTouchPart::ForgetRead);
        On(WM_ENDSESSION, &CTouchPart::LeaveCounts);
    }
    void OnProgramStart() override { DealMgr()->AddNotifyWnd(GetFrameMgr()->GetSafeHwnd()); }
    // One that the market touches now could neither go out nor be told of.
    void OnProgramEnd() override
    {
        if (taskManager) taskManager->DestroyWindow();
    }
    // Him alone: while another one trades it waits, and takes the place of what that one has read.
    void TellEnd(const TouchOwner& owner, const CString& reason, CPopup* toOther = nullptr)
    {
        ends_.push_back({owner, reason, IsAnotherThere(owner) ? nullptr : ShowEnd(reason), toOther});
    }

private:
    struct End {
        TouchOwner owner;
        CString reason;
        WndPtr<CPopup> notice;
        WndPtr<CPopup> toOther;
    };

    void FollowLogin()
    {
        for (End& end : ends_) {
            if (IsOpen(end.notice) && IsAnotherThere(end.owner)) end.notice->DestroyWindow();
            if (end.notice || !IsThere(end.owner)) continue;
            if (end.toOther) end.toOther->DestroyWindow();
            end.notice = ShowEnd(end.reason);
        }
        for (const auto& [owner, lost] : CArmedCount::TakeLost(IsThere)) {
            if (lost.armed > 0) TellEnd(owner, Format(text::TouchedOrdersLost, lost.armed));
            if (lost.unanswered > 0) TellEnd(owner, Format(text::TouchedOrdersUnknown, lost.unanswered));
        }
    }
    // Those that go without his having closed them are shown again once he is there.
    void ForgetRead(CPopup& popup, int)
    {
        if (popup.IsClosing()) std::erase_if(ends_, [&popup](const End& end) { return end.notice.get() == &popup; });
    }
    // Nobody can ask him now.
    void LeaveCounts()
    {
        if (taskManager) taskManager->LeaveCounts();
    }

    std::vector<End> ends_; // that he has not closed yet
};
const ProgramPart<CTouchPart> part;
} // namespace

CTaskMgr& CTaskMgr::Get() { return GetProgramWnd(taskManager); }

CTaskMgr::CTaskMgr()
{
    On(WM_UNARMEDENDED, &CTaskMgr::OnUnarmedEnded);
    On(WM_TASKSCHANGED, &CTaskMgr::StoreCounts);
    On(WM_TASKSENT, &CTaskMgr::OnTaskSent);
    On(WM_TASKANSWERED, &CTaskMgr::OnTaskAnswered);
    On(WM_DEALSETTLED, &CTaskMgr::FollowLogin);
    On(WM_SERIESRELOADED, &CTaskMgr::FollowSeries);
}

CTaskMgr::~CTaskMgr() = default;

bool CTaskMgr::OnCreate()
{
    worker_ = std::make_unique<CTaskAlgm1>([this](const CMITTask& task) { Ready2SendOrder(task); });
    listener = worker_.get();
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    StockMgr()->AddNotifyWnd(GetSafeHwnd());
    CAlertAppServices::Get().SetTaskMgr(this);
    CAlertAppServices::Get().AddReceiver(GetSafeHwnd());
    RvAddAlertEvent(PushPacket);
    return true;
}

void CTaskMgr::OnDestroy()
{
    RvRemoveAlertEvent(PushPacket);
    listener = nullptr;
    CAlertAppServices::Get().SetTaskMgr(nullptr);
    CAlertAppServices::Get().RemoveReceiver(GetSafeHwnd());
    DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
    StockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    Release(worker_->RemoveAllTasks());
    unarmed_.clear();
    StoreCounts();
    LeaveCounts(); // the answers come when nobody can read them any more
    worker_.reset();
    senders_.clear();
}

int CTaskMgr::GetTaskCount() { return taskManager && taskManager->worker_ ? taskManager->worker_->GetTaskCount() : 0; }

void CTaskMgr::PushPacket(std::string_view packet) { listener.load()->PushPacket(packet); }

bool CTaskMgr::AddTask(const COrder& order, CMITTask::Terms terms)
{
    if (!RvSymbolAddTick(terms.symbol)) return false;
    const auto task = std::make_shared<CMITTask>(MakeTaskID(), order, terms);
    TouchedOrderLog.Info("%s Add Task Acc:%s BS:%s Vol:%d SymbolID:%s TargetPrice:%f MITPriceType:%d MITCond:%d",
                         task->GetTaskId(),
                         order.DealAcc,
                         order.BS == Lm_BS::Buy ? "B" : "S",
                         order.Vol,
                         order.ProdID,
                         order.UserPrice,
                         terms.touchPrice,
                         static_cast<int>(terms.condition));
    worker_->AddTasks({task});
    TellTasks();
    return true;
}

std::shared_ptr<UnarmedOrders> CTaskMgr::AddUnarmed(UnarmedOrders orders)
{
    const auto end = [self = WndPtr<CTaskMgr>(this), login = DescribeTradeLogin()](UnarmedOrders* ended) {
        const std::unique_ptr<UnarmedOrders> left(ended);
        if (!self) return;
        for (auto& [order, condition] : *left) {
            order.UserPrice = order.Price;
            self->dropped_.emplace_back(login, std::move(order));
        }
        PostMessage(self->GetSafeHwnd(), WM_UNARMEDENDED());
    };
    const std::shared_ptr<UnarmedOrders> held(new UnarmedOrders(std::move(orders)), end);
    std::erase_if(unarmed_, [](const auto& each) { return each.expired(); });
    unarmed_.push_back(held);
    return held;
}

int CTaskMgr::CountWaiting() const
{
    int count = GetTaskCount();
    for (const auto& each : unarmed_)
        if (const std::shared_ptr<const UnarmedOrders> orders = each.lock()) count += static_cast<int>(orders->size());
    return count;
}

void CTaskMgr::StoreCounts()
{
    std::map<TouchOwner, TouchCounts> counts;
    for (const TouchTask& task : ListTasks({}, {}))
        ++counts[GetOwner(task.order)].armed;
    for (const auto& each : unarmed_)
        if (const std::shared_ptr<const UnarmedOrders> orders = each.lock())
            for (const auto& [order, condition] : *orders)
                ++counts[GetOwner(order)].armed;
    for (const auto& [id, owner] : unanswered_)
        ++counts[owner].unanswered;
    std::erase_if(counts_, [&counts](const auto& stored) { return !counts.contains(stored.first); });
    for (const auto& [owner, count] : counts)
        counts_[owner].Set(owner, count);
}

void CTaskMgr::LeaveCounts()
{
    for (auto& [owner, count] : counts_)
        count.Keep();
}

void CTaskMgr::RemoveTasks(const std::vector<CString>& ids) { Release(worker_->RemoveTasks(ids)); }
void CTaskMgr::RemoveAllTasks() { Release(worker_->RemoveAllTasks()); }

void CTaskMgr::Release(const std::vector<CTaskAlgm1::TaskPtr>& tasks)
{
    for (const CTaskAlgm1::TaskPtr& task : tasks) {
        TouchedOrderLog.Info("%s ends", task->GetTaskId());
        RvSymbolRemoveTick(task->GetTerms().symbol);
    }
    if (!tasks.empty()) TellTasks();
}

void CTaskMgr::TellTasks() { CAlertAppServices::Get().NotifyTasks(); }

std::vector<TouchTask> CTaskMgr::ListTasks(const CString& account, const CString& symbol) const
{
    std::vector<TouchTask> tasks;
    for (const CMITTask& task : worker_->ListTasks()) {
        const COrder& order = task.GetOrder();
        if ((account.empty() || order.DealAcc == account) && (symbol.empty() || order.ProdID == symbol))
            tasks.push_back({task.GetTaskId(), order});
    }
    return tasks;
}

// The next touched order does not wait for the server's answer to this one.
void CTaskMgr::Ready2SendOrder(const CMITTask& task)
{
    const COrder& order = task.GetOrder();
    TouchedOrderLog.Info("CTaskMgr::Ready2SendOrder SymbolID:%s , MITPrice:%f, TradePrcie:%f",
                         order.ProdID,
                         order.UserPrice,
                         order.Price);
    const std::scoped_lock guard(sendersLock_);
    std::erase_if(senders_, [](const CWorkerThread& sender) { return !sender.IsRunning(); });
    senders_.emplace_back([this, order, id = task.GetTaskId()](const CEvent& stop) {
        constexpr int kPause = 20, kReadingTime = 60'000;
        SendResult result;
        bool awaitsLogin = false, hasLeft = false;
        const SendWay way{.confirm = SendWay::Confirm::Never, .isForNow = true, .handOver = [&] {
                              return hasLeft = HandOver(id, awaitsLogin);
                          }};
        do {
            awaitsLogin = false;
            result = trading_.SendOrders({std::make_shared<COrder>(order)}, AUTH_OPTION::New, way);
        } while (awaitsLogin && !stop.Wait(kPause));
        if (result.accepted == 0) stop.Wait(kReadingTime); // the notice of its failure ends with the program
        if (hasLeft) PostMessage(GetSafeHwnd(), WM_TASKANSWERED(id));
    });
}

// Until its order leaves or is refused, a touched task is one of those that wait: it is counted, can be taken back, and
// ends with the login, of which FollowLogin tells. With a new password the login comes back at once. The quote stays
// until his limits have been held against it.
bool CTaskMgr::HandOver(const CString& id, bool& awaitsLogin)
{
    const std::vector<TouchTask> tasks = worker_ ? ListTasks({}, {}) : std::vector<TouchTask>();
    const auto task = std::ranges::find(tasks, id, &TouchTask::id);
    if (task == tasks.end()) return false;
    awaitsLogin = !IsOfThisLogin(task->order);
    if (awaitsLogin) return false;
    for (const CTaskAlgm1::TaskPtr& left : worker_->RemoveTasks({id}))
        PostMessage(GetSafeHwnd(), WM_TASKSENT(left->GetTerms().symbol));
    unanswered_.emplace(id, GetOwner(task->order));
    StoreCounts(); // before it leaves: the program may crash at any time
    return true;
}

void CTaskMgr::OnTaskAnswered(const CString& id)
{
    unanswered_.erase(id);
    StoreCounts();
}

void CTaskMgr::OnTaskSent(const CString& symbol)
{
    RvSymbolRemoveTick(symbol);
    TellTasks();
}

// Why they are not armed he has read, unless it is his login that has ended.
void CTaskMgr::OnUnarmedEnded()
{
    std::erase_if(dropped_, [login = DescribeTradeLogin()](const auto& each) { return each.first == login; });
    TellTasks();
}

// None of his orders may go out under the next login. He has to set them again, so he alone reads which they were.
void CTaskMgr::FollowLogin()
{
    std::vector<COrder> ended;
    for (auto& [login, order] : std::exchange(dropped_, {}))
        ended.push_back(std::move(order));
    std::vector<CString> ids;
    for (const TouchTask& task : ListTasks({}, {})) {
        if (IsOfThisLogin(task.order)) continue;
        ids.push_back(task.id);
        ended.push_back(task.order);
    }
    if (ended.empty()) return;
    RemoveTasks(ids);
    CString told = Format(text::TouchedOrdersEnded, ended.size());
    const TouchOwner owner = GetOwner(ended.front());
    CPopup* const count = IsAnotherThere(owner) ? ShowEnd(told) : nullptr; // to who has turned to another user
    for (const COrder& order : ended)
        told += "\n" + NameOrder(order);
    GetFrameMgr()->FindPart<CTouchPart>()->TellEnd(owner, told, count);
}

void CTaskMgr::FollowSeries()
{
    std::vector<CString> ended;
    std::map<TouchOwner, std::vector<CString>> names;
    for (const TouchTask& task : ListTasks({}, {})) {
        if (COrderUtil::IsValidSymbol(task.order.ProdID)) continue;
        ended.push_back(task.id);
        names[GetOwner(task.order)].push_back(task.order.FormatSymbolString());
    }
    RemoveTasks(ended);
    for (const auto& [owner, his] : names)
        GetFrameMgr()->FindPart<CTouchPart>()->TellEnd(owner, Format(text::TouchedOrderExpired, Join(his, "、")));
}
