#include "trade/quick/QuickTradeWnd4.h"

#include "KYLog/KYLog.h"
#include "LmProxy2/ReportLines.h"
#include "kyTrade/OrderModify.h"
#include "kyTrade/TradeCenter.h"
#include "program/FrameMgr.h"
#include "resources/texts/QuickTrade.h"
#include "services/ServiceUIDStore.h"
#include "trade/quick/SettingsSheet.h"
#include "trade/quick/SideBar4.h"
#include "trade/quick/SplitOrder.h"

namespace
{
constexpr int kSoon = 100, kHoldingsPeriod = 10'000; // milliseconds
}

CQuickTradeWnd4::CQuickTradeWnd4()
    : CQuickTradeWnd4({.ladder = std::make_unique<CQTPriceWnd4>(),
                       .quickBar = std::make_unique<CQuickBarWnd4>(),
                       .stocks = std::make_unique<CQTStkSideBar4>(),
                       .futures = std::make_unique<CQTSideBar4>(),
                       .settings = std::make_unique<CQTModeData4>()})
{
}

CQuickTradeWnd4::CQuickTradeWnd4(Parts parts) : CQuickTradeWnd(std::move(parts))
{
    const ControlId<CQuickBarWnd4> bar{kQuickBar};
    On(bar, QBN_LOCK, &CQuickTradeWnd4::OnLock);
    On(bar, QBN_FILLACTIONS, &CQuickTradeWnd4::UpdateExSetting);
    On(WM_CREDITREADY, &CQuickTradeWnd4::OnCreditAmount);
    On(WM_ORDERRESULTS, &CQuickTradeWnd4::OnOrderResults);
}

void CQuickTradeWnd4::OnDestroy()
{
    due_.clear();
    CQuickTradeWnd::OnDestroy();
}

bool CQuickTradeWnd4::RunSettingsDialog()
{
    CQTSettingDlg4 dialog(GetSettings());
    const WndPtr<CQuickTradeWnd4> self(this);
    if (!dialog.Edit(*this) || !self || !GetSafeHwnd()) return false;
    GetModeData() = dialog.GetSettings();
    return true;
}

// No order of his is replaced or cancelled as the former one has chosen.
void CQuickTradeWnd4::TurnToCustomer(const CQTModeData& settings)
{
    GetQuickBar4().ForgetActions();
    CQuickTradeWnd::TurnToCustomer(settings);
}

// --- Orders

OrderArray CQuickTradeWnd4::PrepareOrders(OrderArray orders)
{
    if (!GetSettings().enableSplit) return orders;
    OrderArray pieces;
    for (const auto& order : orders)
        std::ranges::copy(SplitOrder(*order, GetSettings().splitVol), std::back_inserter(pieces));
    return pieces;
}

// A list that came before the answer may have known the fill already.
void CQuickTradeWnd4::OnOrderResults(const OrderResults& results)
{
    if (results.option == AUTH_OPTION::Cancel || results.option == AUTH_OPTION::ChangeVolume) return;
    fills_.Watch(results.orders);
    UpdateOrders();
}

bool CQuickTradeWnd4::CanChangeVolume() const
{
    return GetAccount() && GetAccount()->kind == AccountKind::Securities && HasChangeVolumeAccount();
}

// One order at a time, as in the lists. Of several at the price it is the last one: it has the least to lose.
bool CQuickTradeWnd4::ChangeVolume(int price, Lm_BS side)
{
    const OrderArray orders = CanChangeVolume() ? orders_.CopyCancellable(side, {price}) : OrderArray();
    if (orders.empty()) return false;
    const auto last = std::ranges::max_element(orders, {}, &COrder::OrderStamp);
    const WndPtr<CQuickTradeWnd4> self(this);
    COrderModify dialog(GetTopLevel(), **last, AUTH_OPTION::ChangeVolume);
    if (dialog.DoModal() != DialogResult::Ok || !self || !GetSafeHwnd()) return false;
    return DoCancel({std::make_shared<COrder>(dialog.GetOrder())}, AUTH_OPTION::ChangeVolume);
}

// What closes his position. Where there is none, or it may be closed by now, no number stays that he would take for it.
void CQuickTradeWnd4::SetHoldingVol2Edit()
{
    const bool isKnown = IsClosableKnown();
    const int closable = isKnown ? GetClosable() : 0;
    OrderWindowLog.Info("CQuickTradeWnd4::SetHoldingVol2Edit (%d)", closable);
    GetQuickBar().TakeHolding(closable);
    const TextId why = isKnown                                           ? text::QuickNothingHeld
                       : LmMissesReports(DealMgr()->GetActServiceTSID()) ? text::QuickHeldUnsure
                                                                         : text::QuickHeldOutdated;
    if (closable == 0) Tell(text::KeyTakesHoldings, why);
    FocusLadder();
}

// Neither the frame nor the title says any more that keys trade. What replaces an order may still wait for its end.
void CQuickTradeWnd4::OnLock(bool locked)
{
    GetLadder().GetTrader().ChangeLockTrade(locked);
    GetLadder().Invalidate();
    GetLadder().RefreshLadder();
    GetFrameMgr()->GetNotices().Withdraw(text::QuickLock);
    if (locked && DealMgr()->GetTradeCenter().TakeBack(GetSafeHwnd())) Tell(text::QuickLock, text::QuickTookBack);
    NotifyParent(QTN_LOCKED());
}

// --- After a fill

void CQuickTradeWnd4::UpdateExSetting()
{
    for (const Lm_BS side : {Lm_BS::Buy, Lm_BS::Sell})
        fills_.SetRule(side, GetQuickBar4().GetExSetting(side));
    due_.clear(); // he has thought better of it
}

void CQuickTradeWnd4::OnOrdersChanged(const SharedOrders& all)
{
    const std::pair<CString, CString> now(GetAccount() ? GetAccount()->tradeID : CString(), GetSymbol());
    if (std::exchange(watched_, now) != now) {
        fills_.Reset();
        due_.clear();
        GetQuickBar4().SetExtendedMode(CanChangeVolume());
        GetLadder().ShowColumns();
        GetPanel().ShowMoney(!HasAccountRight(AccountRight::OrdersOnly));
        GetPanel().SetCreditAmount(DealMgr()->GetServiceCenter().GetCreditAmount(now.first)); // or that it is not known
        AskForCredit();
    }
    if (GetAccount() && DealMgr()->GetTradeCenter().HasQueryData(*GetAccount()))
        std::ranges::move(fills_.Take(now.first, all), std::back_inserter(due_));
    if (!due_.empty()) dueClock_.StartOnce(kSoon);
    if (!GetSettings().timerHolding || HasAccountRight(AccountRight::OrdersOnly)) holdingsClock_.Stop();
    else if (!holdingsClock_.IsRunning()) holdingsClock_.Start(kHoldingsPeriod);
}

// Their question comes after the one that he is reading: his answer to that would send them unread. What is still due
// when he turns to another product or account meanwhile comes to nothing.
void CQuickTradeWnd4::DoFillActions()
{
    if (Confirms() && !GetTopLevel()->IsWindowEnabled()) return dueClock_.StartOnce(kSoon);
    if (due_.empty() || GetLadder().GetTrader().IsLocked()) return due_.clear();
    const CFillActions::Due due = due_.front();
    due_.erase(due_.begin());
    if (!due_.empty()) dueClock_.StartOnce(0); // the next one waits for no message about this one
    if (!fills_.Begin(due)) return;
    OrderWindowLog.Info(
        "CQuickTradeWnd4::OnTimer--action[%d] price [%d]", static_cast<int>(due.rule.action), due.price);
    const bool isReplaced = due.rule.action == FillAction::Replace;
    const std::vector<int> prices =
        isReplaced ? std::vector{due.price} : GetLadder().GetRows().GetSpread(due.price, due.side, due.rule.prices, 1);
    const OrderArray taken = prices.empty() ? OrderArray() : orders_.CopyCancellable(due.side, prices);
    fills_.Exclude(taken);
    DoCancel(taken, isReplaced ? AUTH_OPTION::Replace : AUTH_OPTION::Cancel);
}

// --- What he holds

// The server may count the new position a little later than the fill.
void CQuickTradeWnd4::OnFill()
{
    constexpr int kPatience = 3'000;
    RequeryPositions();
    positionsDue_.StartOnce(kPatience);
}

void CQuickTradeWnd4::RefreshHoldings() { RequeryPositions(); }

// What he holds and what he can spend change together.
void CQuickTradeWnd4::OnHoldings(AccountKind market, const CString& account, bool isKnown)
{
    CQuickTradeWnd::OnHoldings(market, account, isKnown);
    if (isKnown && GetAccount() && GetAccount()->tradeID == account) AskForCredit();
}

void CQuickTradeWnd4::AskForCredit()
{
    const bool hasCredit = GetAccount() && GetAccount()->kind == AccountKind::Securities;
    if (hasCredit && !HasAccountRight(AccountRight::OrdersOnly))
        DealMgr()->GetServiceCenter().QueryCreditAmount(GetAccount()->tradeID);
}

void CQuickTradeWnd4::OnCreditAmount(const CString& account, bool isKnown)
{
    if (isKnown && GetAccount() && GetAccount()->tradeID == account)
        GetPanel().SetCreditAmount(DealMgr()->GetServiceCenter().GetCreditAmount(account));
}
