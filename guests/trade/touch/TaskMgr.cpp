#include "trade/touch/TaskMgr.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "RvProxy/RawTicks.h"
#include "frame/GuestMessages.h"
#include "kyStock/StockAttr.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/SafetyRules.h"
#include "kyTrade/StockMgr2.h"
#include "program/FrameMgr.h"
#include "program/ProgramPart.h"
#include "program/ProgramWnd.h"
#include "resources/texts/Deal.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/QuickTrade.h"
#include "services/KywMgr.h"
#include "trade/login/MgrLm2.h"
#include "trade/notices/ActReportWnd.h"
#include "trade/notices/ReportDialogs.h"
#include "trade/views/ViewBase.h"
#include "ui/MessageBox.h"

namespace
{
constexpr Message<void()> WM_UNARMEDENDED{1519};
constexpr Message<void(CString symbol)> WM_TASKSENT{1520};

WndPtr<CTaskMgr> taskManager;
std::atomic<CTaskAlgm1*> listener; // as long as the market may tell it anything

// Whoever logs out of the program loses its connections first, and then the trading. His order must not leave between.
bool IsOfThisLogin(const COrder& order)
{
    if (!KYSIsLogin() && !GetServices()->GetMgrKys().IsRenewing()) return false;
    if (!DealMgr() || !DealMgr()->IsLoggedIn(order.TSID)) return false;
    const auto account = DealMgr()->GetTSObject(order.TSID)->FindAccount(GetAccountKind(order.TT), order.DealAcc);
    return account && account->userID == order.CreatorAcc;
}

CString MakeTaskID()
{
    static int last = 0;
    return Format("MIT-%d", ++last);
}

COrder AsSet(COrder order)
{
    order.PT = Lm_PT::Limit; // what it would have gone out with is not what he has clicked
    order.Price = order.UserPrice;
    return order;
}

// He must not count on what is gone.
std::vector<COrder> MakeReports(std::vector<COrder> orders, TextId why)
{
    for (COrder& order : orders) {
        order.ReportFlags = orderreport::Order | orderreport::Failure;
        order.ReportText1 = text::TouchedOrderGone;
        order.ErrMsg = why;
        order.DealTime = GetWallClock();
    }
    return orders;
}

void TellOwners(std::vector<COrder> orders, TextId why)
{
    GetMgrLm2()->GetReports().TellOwners(MakeReports(std::move(orders), why));
}

class CTouchPart : public CProgramPart
{
public:
    explicit CTouchPart(CFrameMgr&) { On(WM_ENDSESSION, &CTouchPart::EndSession); }
    // One that the market touches now could neither go out nor be told of.
    void OnProgramEnd() override
    {
        if (taskManager) taskManager->DestroyWindow();
    }

private:
    void EndSession()
    {
        if (taskManager) taskManager->EndSession();
    }
};
const ProgramPart<CTouchPart> part;
} // namespace

CTaskMgr& CTaskMgr::Get() { return GetProgramWnd(taskManager); }

CTaskMgr::CTaskMgr()
{
    On(WM_UNARMEDENDED, &CTaskMgr::OnUnarmedEnded);
    On(WM_TASKSCHANGED, &CTaskMgr::StoreOrders);
    On(WM_STOREMEANWHILE, &CTaskMgr::StoreMeanwhile);
    On(WM_TASKSENT, &CTaskMgr::OnTaskSent);
    On(WM_DEALSETTLED, &CTaskMgr::FollowLogin);
    On(WM_SERIESRELOADED, &CTaskMgr::FollowSeries);
    On(WM_ORDERDAY, &CTaskMgr::FollowSeries);
    On(WM_LIMITSCHANGED, &CTaskMgr::FollowLimits);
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
    StoreOrders(); // he knows that they end with the program
    worker_.reset();
    senders_.clear();
}

int CTaskMgr::GetTaskCount() { return taskManager && taskManager->worker_ ? taskManager->worker_->GetTaskCount() : 0; }

void CTaskMgr::PushPacket(std::string_view packet) { listener.load()->PushPacket(packet); }

CString CTaskMgr::FindFault(const COrder& order, const CMITTask::Terms& terms)
{
    if (const OrderCheck check = order.IsValid(); check != OrderCheck::Valid)
        return COrderUtil::OrderCheckErrorString(check, order);
    COrder touched = order;
    if (!SetTouchedPrice(touched, terms.symbol, terms.touchPrice)) return text::LadderWrongPrice;
    CTradeSafeSetting limits = DealMgr()->RefreshTradeSetting().m_SafeSetting;
    // By then the market is at his price, however far that is from it now.
    if (HasOwnPrice(order.PT)) {
        const CString distance = safety::NeedsMarketPrice(limits, touched)
                                     ? safety::FindDistanceBreach(limits, order.BS, touched.Price, order.UserPrice)
                                     : CString();
        if (!distance.empty()) return safety::AddAdvice(distance);
        limits.stockLimits &= ~(CTradeSafeSetting::NotFarAbove | CTradeSafeSetting::NotFarBelow);
    }
    const CString breach = limits.FindBreach(touched);
    return breach.empty() ? DealMgr()->FindObstacle(touched) : safety::AddAdvice(breach);
}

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
        for (auto& [order, condition] : *left)
            self->dropped_.emplace_back(login, std::move(order));
        PostMessage(self->GetSafeHwnd(), WM_UNARMEDENDED());
    };
    const std::shared_ptr<UnarmedOrders> held(new UnarmedOrders(std::move(orders)), end);
    std::erase_if(unarmed_, [](const auto& each) { return each.expired(); });
    unarmed_.push_back(held);
    return held;
}

std::vector<COrder> CTaskMgr::ListWaiting() const
{
    std::vector<COrder> waiting;
    for (const TouchTask& task : ListTasks({}, {}))
        waiting.push_back(AsSet(task.order));
    for (const auto& each : unarmed_)
        if (const std::shared_ptr<const UnarmedOrders> orders = each.lock())
            std::ranges::copy(*orders | std::views::keys, std::back_inserter(waiting));
    return waiting;
}

void CTaskMgr::StoreOrders() { stored_.Store(MakeReports(ListWaiting(), text::TouchedOrderLost)); }

// After a crash he reads when they were still armed.
void CTaskMgr::StoreMeanwhile(bool& isStored)
{
    StoreOrders();
    isStored &= stored_.AreStored();
}

void CTaskMgr::EndSession()
{
    TellOwners(ListWaiting(), text::TouchedOrderLost);
    unarmed_.clear();
    RemoveAllTasks();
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

// The next touched order does not wait for the quote and the login that this one needs.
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
        constexpr int kPause = 20;
        bool awaitsLogin = false;
        const auto forget = [this] { // from now on the gate would tell of it after a crash
            StoreOrders();
            return CString();
        };
        const SendWay way{.confirm = SendWay::Confirm::Never,
                          .goesOn = true,
                          .isForNow = true,
                          .handOver = [&] { return HandOver(id, awaitsLogin); },
                          .onLeave = forget};
        do {
            awaitsLogin = false;
            trading_.SendOrders({std::make_shared<COrder>(order)}, AUTH_OPTION::New, way);
        } while (awaitsLogin && !stop.Wait(kPause));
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
    return true;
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
    std::vector<COrder> dropped;
    for (auto& [login, order] : std::exchange(dropped_, {}))
        dropped.push_back(std::move(order));
    EndTasks([](const COrder& order) { return !IsOfThisLogin(order); }, text::TouchedOrderEnded, std::move(dropped));
}

void CTaskMgr::FollowSeries()
{
    const auto hasEnded = [](const COrder& order) {
        return COrderUtil::HasEnded(order.ProdID) || !COrderUtil::IsValidSymbol(order.ProdID);
    };
    EndTasks(hasEnded, text::TouchedOrderExpired);
}

// They stay, as he may loosen his limits again. But in a ladder they look alive.
void CTaskMgr::FollowLimits()
{
    constexpr int kMostNamed = 5;
    std::map<CString, std::vector<CString>> held; // by the reason
    for (const CMITTask& task : worker_->ListTasks()) {
        const COrder& order = task.GetOrder();
        const CString fault = IsOfThisLogin(order) ? FindFault(order, task.GetTerms()) : CString();
        if (!fault.empty()) held[fault].push_back(CTradeFormatUtil::FormatOrderString(AsSet(order)));
    }
    CString told;
    for (auto& [fault, orders] : held) {
        if (const auto others = std::ssize(orders) - kMostNamed; others > 0) {
            orders.resize(kMostNamed);
            orders.push_back(Format(text::OrderMoreTroubles, others));
        }
        told += "\n\n" + Join(orders, "\n") + "\n" + fault;
    }
    if (!told.empty()) ShowMessage(nullptr, CString(text::TouchedOrdersHeld) + told, MB_ICONEXCLAMATION | MB_TOPMOST);
}

void CTaskMgr::EndTasks(const std::function<bool(const COrder& order)>& isMeant, TextId why, std::vector<COrder> ended)
{
    std::vector<CString> ids;
    for (const TouchTask& task : ListTasks({}, {})) {
        if (!isMeant(task.order)) continue;
        ids.push_back(task.id);
        ended.push_back(AsSet(task.order));
    }
    if (ended.empty()) return;
    TellOwners(std::move(ended), why);
    RemoveTasks(ids);
}
