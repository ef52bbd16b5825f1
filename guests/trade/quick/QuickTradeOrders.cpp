// How orders and cancellations leave a quick-trade window, which does not wait for their answers: whatever he has open
// elsewhere could not close before these. Messages go on while he confirms them, so nothing here relies on the window
// afterwards.
#include "KYLog/KYLog.h"
#include "RvProxy/Fields.h"
#include "kyStock/StockAttr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"
#include "program/FrameMgr.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/QuickTrade.h"
#include "resources/texts/TradeReports.h"
#include "trade/quick/QuickTradeWnd.h"
#include "ui/MessageBox.h"

// The order is for the product and the account that he sees.
std::optional<COrder> CQuickTradeWnd::MakeOrder(Lm_BS side, Lm_PT type, int price)
{
    std::optional<COrder> order = quickBar_->FillOrder();
    if (!order && settings_->hotKeys) FocusLadder(); // and not the field that lacks something: his next key may cancel
    if (!order || symbol_.empty()) return std::nullopt;
    if (COrderUtil::GetOrderedSymbol(order->ProdID) != symbol_) {
        ShowMessage(this, text::QuickOtherProduct, MB_ICONEXCLAMATION);
        return std::nullopt;
    }
    order->ProdID = symbol_;
    order->BS = side;
    order->PT = type;
    order->Price = price == kAtMarket ? 0 : ToOrderPrice(symbol_, price);
    if (side == Lm_BS::Buy && order->OT == Lm_OT::SellFirst) {
        order->OT = Lm_OT::Cash; // which buys it back
        quickBar_->GetForm()->KeepSellFirst();
    }
    if (IsAtMarket(type)) order->Cond = DealMgr()->ConditionForPriceKind(*order);
    return order;
}

bool CQuickTradeWnd::DoTradePrice(Lm_BS side, Lm_PT type, int price)
{
    const std::optional<COrder> order = MakeOrder(side, type, price);
    return order && IsSureOf(*order, price) && DoTrade({std::make_shared<COrder>(*order)});
}

// He may have mistyped a price beyond the day's limits. What is refused anyway he is not asked about.
bool CQuickTradeWnd::IsSureOf(const COrder& order, int price)
{
    const CStockKey* const key = StockMgr()->GetPoolStockKey(symbol_);
    if (price == kAtMarket || !key || IsWithinLimits(*key, price) || order.IsValid() != OrderCheck::Valid) return true;
    const WndPtr<CQuickTradeWnd> self(this);
    const bool isSure = ShowMessage(this, text::LadderOddPrice, MB_YESNO | MB_ICONQUESTION) == DialogResult::Yes;
    return isSure && self && order.ProdID == symbol_;
}

bool CQuickTradeWnd::DoTradePrices(Lm_BS side, const std::vector<int>& prices)
{
    OrderArray orders;
    for (const int price : prices) {
        const std::optional<COrder> order = MakeOrder(side, Lm_PT::Limit, price);
        if (!order) return false;
        orders.push_back(std::make_shared<COrder>(*order));
    }
    return DoTrade(std::move(orders));
}

SendResult CQuickTradeWnd::Send(const OrderArray& orders, AUTH_OPTION option)
{
    const bool confirms = Confirms();
    OrderWindowLog.Info("QuickTrade SendOrder, option %d, bNoConfirm = %d", static_cast<int>(option), !confirms);
    const WndPtr<CQuickTradeWnd> self(this);
    const auto confirm = confirms ? SendWay::Confirm::Always : SendWay::Confirm::Never;
    const SendWay way{.owner = this, .view = GetSafeHwnd(), .confirm = confirm, .goesOn = true};
    const SendResult result = DealMgr()->SendOrder(orders, option, way);
    if (self && GetSafeHwnd()) ladder_->GetGrid().KeepMarked(result.answered);
    return result;
}

void CQuickTradeWnd::OnCancelsSoon() { Tell(text::OrderOnItsWay, text::OrderCancelsSoon); }

// Of the account and the product that he sees, wherever he has ordered or cancelled.
std::optional<AUTH_OPTION> CQuickTradeWnd::FindAwaited(CDealMgr::Awaited which, std::optional<Lm_BS> side) const
{
    return DealMgr()->FindAwaited(which, [&](const COrder& order) {
        const bool isHis = account_ && order.DealAcc == account_->tradeID;
        return isHis && order.ProdID == symbol_ && order.BS == side.value_or(order.BS) && HasLadderPrice(order.TT);
    });
}

CQTPriceWnd::OrderState CQuickTradeWnd::GetOrderState(Lm_BS side) const
{
    using enum CQTPriceWnd::OrderState;
    const auto overdue = FindAwaited(CDealMgr::Awaited::Overdue, side);
    if (!overdue) return IsStale() ? Stale : Known;
    return *overdue == AUTH_OPTION::Cancel ? Cancelling : OnItsWay;
}

// What he has read about cancelling does not hold for these.
bool CQuickTradeWnd::DoTrade(OrderArray orders)
{
    GetFrameMgr()->GetNotices().Withdraw(text::KeyCancelsAll);
    const WndPtr<CQuickTradeWnd> self(this);
    const bool hasLeft = !orders.empty() && Send(PrepareOrders(std::move(orders)), AUTH_OPTION::New);
    if (hasLeft && self) quickBar_->TakeOwnVolume(); // the next one closes nothing
    return hasLeft;
}

bool CQuickTradeWnd::CancelOne(int price, Lm_BS side) { return DoCancel(orders_.CollectOpen(side, {price})); }

// He has to know whether something was cancelled, and whether that was all.
bool CQuickTradeWnd::CancelAll(std::optional<Lm_BS> side)
{
    const OrderArray orders = orders_.CollectOpen(side);
    const bool isKnown = AreOrdersKnown();
    if (!isKnown) RequeryOrders();
    const bool isOnItsWay = FindAwaited(CDealMgr::Awaited::All, side) == AUTH_OPTION::New;
    const CString found = !isKnown ? CString(orders.empty() ? text::LadderOpenUnknown : text::LadderCancelsKnown)
                          : !orders.empty() ? CString()
                          : isOnItsWay      ? CString(text::LadderTooLateToCancel)
                                            : CString(text::ReportNothingOpen);
    const CString told = Trim(found + "\n" + DescribeStillTouched(side));
    if (!told.empty()) Tell(text::KeyCancelsAll, told);
    return DoCancel(orders);
}

// Those that wait for a touch stand beside the others, and have their own buttons.
CString CQuickTradeWnd::DescribeStillTouched(std::optional<Lm_BS> side) const
{
    std::vector<CString> buttons;
    for (const Lm_BS each : {Lm_BS::Buy, Lm_BS::Sell})
        if (side.value_or(each) == each && GetMITVolume(each, std::nullopt) > 0)
            buttons.push_back(each == Lm_BS::Buy ? text::LadderCancelTouchedBuys : text::LadderCancelTouchedSells);
    return buttons.empty() ? CString() : Format(text::LadderStillTouched, Join(buttons, "、"));
}

// A message box would take the key that follows, which may cancel something.
void CQuickTradeWnd::Tell(TextId kind, const CString& text)
{
    GetFrameMgr()->GetNotices().Show(PlainNotice{.kind = kind, .text = text, .isAnswer = true});
}

void CQuickTradeWnd::OnPress() { GetFrameMgr()->GetNotices().Withdraw(text::FormSend); }

void CQuickTradeWnd::OnEarlyPress() { Tell(text::FormSend, text::FormPriceIsNew); }

// What is being cancelled already needs no word.
bool CQuickTradeWnd::DoCancel(OrderArray orders, AUTH_OPTION option)
{
    if (option == AUTH_OPTION::Cancel) orders = DealMgr()->GetTradeCenter().ListToCancel(std::move(orders));
    if (orders.empty()) return false;
    const WndPtr<CQuickTradeWnd> self(this);
    const SendResult result = Send(orders, option);
    if (self && GetSafeHwnd()) ladder_->RefreshLadder();
    return static_cast<bool>(result);
}

bool CQuickTradeWnd::OnSpecialKey(int key)
{
    switch (key) {
    case VK_ESCAPE: PostMessage(GetTopLevel()->GetSafeHwnd(), WM_CLOSE()); return true;
    case VK_HOME: ladder_->ToggleCentring(); return true;
    case VK_INSERT:
        RequeryOrders();
        RequeryPositions();
        return true;
    default: return false;
    }
}
