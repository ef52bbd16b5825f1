/*
 * Lets an order wait until the market touches its price. A click goes through DoTradeMIT, which
 * settles from which side the price is touched, then straight to Arm or, if the account lacks the
 * rights so far, into a list that waits for an answer. ArmAsked passes that list on to Arm, and
 * GiveUpAsked drops it. LoadTasks merges armed tasks and waiting orders into tasks_, from which
 * volumes, prices and cancelling are answered, so these are only as fresh as its last run.
 */
#include "trade/quick/QuickTradeWnd5.h"

#include "KYLog/KYLog.h"
#include "RvProxy/Fields.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"
#include "resources/texts/QuickTrade.h"
#include "trade/quick/SettingsSheet.h"
#include "trade/touch/TaskMgr.h"
#include "trade/touch/TouchRights.h"
#include "ui/MessageBox.h"

CQuickTradeWnd5::CQuickTradeWnd5()
    : CQuickTradeWnd({.ladder = std::make_unique<CQTPriceWnd5>(),
                      .quickBar = std::make_unique<CQuickBarWnd5>(),
                      .stocks = std::make_unique<CQTSideBarStk5>(),
                      .futures = std::make_unique<CQTSideBar5>(),
                      .settings = std::make_unique<CQTModeData5>()})
{
    On(WM_TASKSCHANGED, &CQuickTradeWnd5::OnTasksChanged);
}

bool CQuickTradeWnd5::OnCreate()
{
    CTaskMgr::Get();
    CAlertAppServices::Get().AddReceiver(GetSafeHwnd());
    return CQuickTradeWnd::OnCreate();
}

void CQuickTradeWnd5::OnDestroy()
{
    // Comes before GiveUpAsked, whose NotifyTasks need not reach a window that is going away. The
    // text that GiveUpAsked returns is dropped here.
    CAlertAppServices::Get().RemoveReceiver(GetSafeHwnd());
    GiveUpAsked();
    CQuickTradeWnd::OnDestroy();
}

bool CQuickTradeWnd5::RunSettingsDialog()
{
    CQTSettingDlg5 dialog(GetSettings());
    const WndPtr<CQuickTradeWnd5> self(this);
    // The window may be destroyed while the dialog is open, so self and the handle are checked
    // before any member is touched.
    if (!dialog.Edit(*this) || !self || !GetSafeHwnd()) return false;
    GetModeData() = dialog.GetSettings();
    // Asked ahead of the first click, so that DoTradeMIT may find the rights known and need not
    // make the order wait.
    if (GetModeData().mitEnable && !CTouchRights::IsKnown()) CTouchRights::Ask();
    return true;
}

void CQuickTradeWnd5::OnOrdersChanged(const SharedOrders&) { LoadTasks(); }

// The server counts the new position a little later than the fill. Who trades all the time sees it grow as well.
void CQuickTradeWnd5::OnFill()
{
    constexpr int kPatience = 10'000;
    isFilled_ = true;
    // The timer repeats. While it runs, another fill only sets isFilled_ and does not push the
    // next tick back.
    if (GetSettings().autoQuery && !positionsDue_.IsRunning()) positionsDue_.Start(kPatience);
}

void CQuickTradeWnd5::OnPositionsDue()
{
    // Stops at the first tick that had no fill before it, yet still queries once more. After a
    // single fill at 0 s it queries at 10 s and at 20 s, then stops; another fill at 15 s carries
    // it on to 30 s.
    if (!std::exchange(isFilled_, false)) positionsDue_.Stop();
    RequeryPositions();
}

// --- Orders that wait

TextId CQuickTradeWnd5::FindTouchObstacle(const COrder& order) const
{
    const CStockKey* const key = StockMgr()->GetPoolStockKey(GetSymbol());
    if (!HasCurrentQuote(GetSymbol())) return text::TouchNoPrice; // from which side it would be touched, nobody knows
    // GetOrderTDate writes into what it is given, so it gets a copy and the caller's order stays
    // as it was.
    COrder today = order;
    DealMgr()->GetOrderTDate(today);
    // An unknown key counts as closed. The last line may therefore use key without asking again.
    const bool isOpen = key && key->GetField(field::State) == '0' && !today.IsPreOrder;
    if (!isOpen) return text::TouchOutOfHours;
    return IsValidPositive(key->GetField(field::Price)) ? TextId{} : TextId(text::TouchNoPrice);
}

// The market may pass the price before his rights are known, so the click decides from which side it is touched.
bool CQuickTradeWnd5::DoTradeMIT(Lm_BS side, int price)
{
    if (!GetSettings().mitEnable || price == kAtMarket) return false;
    const std::optional<COrder> order = MakeOrder(side, Lm_PT::Limit, price); // or he reads why not
    if (!order || !GetAccount()) return false;
    const std::optional<bool> falls = GetLadder().GetTrader().AwaitsFall(side, price);
    if (!falls) return RefuseTouch(text::TouchJustPassed);
    const TouchCondition condition = *falls ? TouchCondition::FromAbove : TouchCondition::FromBelow;
    // With an obstacle there is no point in asking for rights: Arm finds the same obstacle and
    // refuses at once. Otherwise the result is false, as nothing is armed before the answer.
    if (CTouchRights::Has(*GetAccount()) || FindTouchObstacle(*order).value != 0) return Arm(*order, condition);
    AskForRights(*order, condition);
    return false;
}

bool CQuickTradeWnd5::RefuseTouch(const CString& why)
{
    TouchedOrderLog.Error("CQuickTradeWnd5::DoTradeMIT %s", why);
    ShowMessage(this, why, MB_ICONEXCLAMATION);
    return false;
}

// What could not go out when its price is touched is refused now, while he can mend it.
bool CQuickTradeWnd5::Arm(COrder order, TouchCondition condition)
{
    if (const TextId obstacle = FindTouchObstacle(order); obstacle.value != 0) return RefuseTouch(obstacle);

    // Not null here: FindTouchObstacle has just looked up the same symbol and reports an obstacle
    // when there is no key.
    const CStockKey& key = *StockMgr()->GetPoolStockKey(GetSymbol());
    const int touchPrice = GetSettings().GetMITPrice(order.BS);
    // Must come before ApplyTouchPrice, which is free to change the order. LoadTasks places an
    // armed task on the ladder by UserPrice, the price that was clicked.
    order.UserPrice = order.Price;
    ApplyTouchPrice(order, touchPrice);
    const CMITTask::Terms terms{.symbol = key.GetID(),
                                .touchPrice = touchPrice,
                                .condition = condition,
                                .volumeMonitor = GetSettings().volMonitor,
                                .totalVolume = std::max(key.GetField(field::TotalVolume), 0)};
    if (const CString fault = CTaskMgr::FindFault(order, terms); !fault.empty()) return RefuseTouch(fault);
    return CTaskMgr::Get().AddTask(order, terms);
}

// The first orders of a login wait for the answer, as he has clicked them; later ones know it. An account without the
// rights may have got them since. Who clicks again at a price meanwhile means one order all the same.
void CQuickTradeWnd5::AskForRights(const COrder& order, TouchCondition condition)
{
    const auto getPlace = [](const COrder& each) { return std::tie(each.DealAcc, each.ProdID, each.BS, each.Price); };
    // The volume is not compared, so the later click wins: one lot and then two at the same price
    // leave an order for two, not three.
    ForgetAsked([&](const COrder& former) { return getPlace(former) == getPlace(order); });
    // An open question takes further orders along, and its answer decides on all of them. Once its
    // list is gone, lock() gives null and a new question begins.
    if (const std::shared_ptr<UnarmedOrders> asked = asked_.lock()) asked->emplace_back(order, condition);
    else BeginAsking({{order, condition}});
    CAlertAppServices::Get().NotifyTasks();
}

void CQuickTradeWnd5::BeginAsking(UnarmedOrders orders)
{
    const std::shared_ptr<UnarmedOrders> asked = CTaskMgr::Get().AddUnarmed(std::move(orders));
    asked_ = asked;
    const WndPtr<CQuickTradeWnd5> self(this);
    // Neither callback reads asked, but capturing it keeps the list alive: asked_ is a weak
    // pointer and owns nothing. Drop the captures and the orders may vanish before the answer.
    const auto arm = [self, asked] {
        if (self && self->GetSafeHwnd()) self->ArmAsked();
    };
    CTouchRights::Ask(arm, [self, asked] { return self && self->GetSafeHwnd() ? self->GiveUpAsked() : CString(); });
}

CString CQuickTradeWnd5::DescribeAsked() const
{
    const std::shared_ptr<const UnarmedOrders> asked = asked_.lock();
    return asked && !asked->empty() ? DescribeUnset(text::TouchAwaitsRights, *asked) : CString();
}

CString CQuickTradeWnd5::GiveUpAsked()
{
    const UnarmedOrders asked = TakeAsked();
    if (asked.empty()) return {};
    CAlertAppServices::Get().NotifyTasks();
    return DescribeUnset(text::TouchNotConfirmed, asked);
}

// No answer arms them any more.
UnarmedOrders CQuickTradeWnd5::TakeAsked()
{
    // Lets go of the list and empties it too, since the callbacks may still hold it. A click after
    // this starts a question of its own.
    const std::shared_ptr<UnarmedOrders> asked = std::exchange(asked_, {}).lock();
    return asked ? std::exchange(*asked, {}) : UnarmedOrders();
}

CString CQuickTradeWnd5::DescribeUnset(TextId why, const UnarmedOrders& orders)
{
    std::vector<CString> names;
    // Each name appears once, in the order of its first order: A, B, A becomes A、B.
    for (const auto& [order, condition] : orders)
        if (const CString name = order.FormatSymbolString(); std::ranges::count(names, name) == 0)
            names.push_back(name);
    return Format(why, Join(names, "、"));
}

// True: there was one.
bool CQuickTradeWnd5::ForgetAsked(const std::function<bool(const COrder& order)>& isMeant)
{
    const std::shared_ptr<UnarmedOrders> asked = asked_.lock();
    return asked && std::erase_if(*asked, [&isMeant](const auto& each) { return isMeant(each.first); }) > 0;
}

// What he no longer sees is not armed.
void CQuickTradeWnd5::ArmAsked()
{
    // Taken out before the loop, because Arm can open a message box. What is clicked meanwhile
    // goes into a new list and does not disturb this one.
    const UnarmedOrders asked = TakeAsked();
    if (asked.empty()) return;
    const WndPtr<CQuickTradeWnd5> self(this);
    UnarmedOrders unseen;
    bool lacksRights = false;
    for (const auto& [order, condition] : asked) {
        // Read anew for each order, as the account or symbol may change while a message of Arm is
        // open.
        const std::optional<AccInfo>& account = GetAccount();
        const bool isSeen = account && order.ProdID == GetSymbol() && order.DealAcc == account->tradeID;
        if (!isSeen) unseen.emplace_back(order, condition);
        else if (CTouchRights::Has(*account)) Arm(order, condition);
        else lacksRights = true;
        // Arm may have outlived the window. From here on no member may be used, and the remaining
        // orders are not armed.
        if (!self || !GetSafeHwnd()) return;
    }
    CAlertAppServices::Get().NotifyTasks();
    if (!unseen.empty()) ShowMessage(this, DescribeUnset(text::TouchNotSet, unseen), MB_ICONEXCLAMATION);
    if (lacksRights) CTouchRights::Offer();
}

void CQuickTradeWnd5::LoadTasks()
{
    // Read before tasks_ and keepsColumns_ change, or the comparison below would never find a
    // difference.
    const bool hadColumns = ShowsMITOrders();
    const LadderProduct left = std::exchange(product_, GetProduct());
    const bool hasTurned = left != product_;
    tasks_.clear();
    const ITaskMgr* const manager = CAlertAppServices::Get().GetTaskManager(); // it ends before this window
    std::vector<TouchTask> armed;
    if (manager && GetAccount() && !GetSymbol().empty()) armed = manager->ListTasks(GetAccount()->tradeID, GetSymbol());
    // Brings order prices to the whole numbers that the ladder uses: with a base of 100, 12.34
    // becomes 1234.
    const int base = CStockMgr2::GetDecimalBase(GetSymbol());
    for (const TouchTask& task : armed)
        tasks_.push_back(
            {task.id, task.order.BS, COrderUtil::Double2Long(task.order.UserPrice * base), task.order.Vol});
    const std::shared_ptr<const UnarmedOrders> asked = asked_.lock();
    // These have not been through Arm, so Price is still the clicked one and UserPrice is not set
    // by it yet. The empty id marks them as waiting.
    for (const auto& [order, condition] : asked ? *asked : UnarmedOrders())
        if (GetAccount() && order.DealAcc == GetAccount()->tradeID && order.ProdID == GetSymbol())
            tasks_.push_back({{}, order.BS, COrderUtil::Double2Long(order.Price * base), order.Vol});
    // With touch orders switched off, the columns stay after the last task has ended, until he
    // turns to another product. While they are switched on, the setting alone shows the columns
    // and the flag may fall.
    keepsColumns_ = !tasks_.empty() || (keepsColumns_ && !hasTurned && !GetSettings().mitEnable);
    GetLadder().ShowColumns();
    if (ShowsMITOrders() != hadColumns) NotifyParent(QTN_COLUMNSCHANGED());
    if (hasTurned) NotifyParent(QTN_TURNED(left));
}

void CQuickTradeWnd5::OnTasksChanged()
{
    LoadTasks();
    GetLadder().RefreshLadder();
}

int CQuickTradeWnd5::GetMITVolume(Lm_BS side, std::optional<int> price) const
{
    int volume = 0;
    // Without a price it adds up the whole side. Orders that still await rights count as well.
    for (const Task& task : tasks_)
        if (task.side == side && (!price || task.price == *price)) volume += task.volume;
    return volume;
}

bool CQuickTradeWnd5::AwaitsMITRights(Lm_BS side, int price) const
{
    return std::ranges::any_of(
        tasks_, [&](const Task& task) { return task.id.empty() && task.side == side && task.price == price; });
}

std::set<int> CQuickTradeWnd5::ListOwnPrices() const
{
    std::set<int> prices = CQuickTradeWnd::ListOwnPrices();
    for (const Task& task : tasks_)
        prices.insert(task.price);
    return prices;
}

// One that still waits for the answer about his rights is not armed after he has cancelled it.
bool CQuickTradeWnd5::CancelMITTasks(Lm_BS side, std::optional<int> price)
{
    // Waiting orders have no id to remove them by, so they are erased from the list itself.
    const bool wasAsked = ForgetAsked([&](const COrder& order) {
        return order.ProdID == GetSymbol() && order.BS == side &&
               (!price || order.Price == ToOrderPrice(GetSymbol(), *price));
    });
    std::vector<CString> ids;
    // The ids are gathered first, so that tasks_ is not being walked while RemoveTasks does its
    // work.
    for (const Task& task : tasks_)
        if (!task.id.empty() && task.side == side && (!price || task.price == *price)) ids.push_back(task.id);
    if (wasAsked) CAlertAppServices::Get().NotifyTasks();
    if (!ids.empty()) CTaskMgr::Get().RemoveTasks(ids);
    // For a single price nothing is told, and only armed tasks count for the result, not an order
    // that was still waiting.
    if (price) return !ids.empty();
    const CString button(side == Lm_BS::Buy ? text::LadderCancelAllBuys : text::LadderCancelAllSells);
    // A task touched a moment ago may already be an order that the list lacks. He is told so if
    // one is on this side, rather than that there was nothing to cancel.
    const OrderArray unlisted =
        DealMgr()->GetTradeCenter().ListUnlisted(GetAccount().value_or(AccInfo()).tradeID, GetSymbol());
    if (std::ranges::count(unlisted, side, [](const auto& order) { return order->BS; }) > 0)
        Tell(text::KeyCancelsAll, Format(text::LadderJustTouched, button));
    else if (ids.empty() && !wasAsked) Tell(text::KeyCancelsAll, text::LadderNothingTouched);
    return !ids.empty();
}
