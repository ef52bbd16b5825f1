/*
 * Gives a view an order bar of its own or lets it use the one its container shows; GetTradeBar
 * chooses between the two. The free functions work on whichever bar they are handed: they move the
 * keyboard to a field, fill in an order or start one from a typed character. Wishes to send or
 * keep an order go to the main window as a message, and only without one does the view turn to
 * DealMgr itself.
 */
#include "trade/views/ViewTrade.h"

#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "pages/Editing.h"

namespace
{
const RuntimeClass<CViewTrade> record;
const RuntimeClass<CViewTradeFutOpt> recordOfContracts;
} // namespace

void FocusTradeBar(CTradeBar& bar)
{
    CMiniTradeBase* const form = bar.GetActiveTradeDlg();
    if (form && bar.IsWindowEnabled()) form->GoTo(CMiniTradeBase::Symbol); // else a dialog keeps the keyboard
}

void LeadToTradeBar(CTradeBar& bar, CMiniTradeBase::Control field)
{
    CMiniTradeBase* const form = bar.GetActiveTradeDlg();
    if (form && bar.IsWindowEnabled()) form->LeadTo(field);
}

bool FillIn(CTradeBar& bar, const COrder& order)
{
    if (!bar.SetOrder(order)) return false;
    LeadToTradeBar(bar, CMiniTradeBase::Volume);
    return true;
}

bool BeginOrder(const CWnd& window, CMainFrame* frame, const Msg& msg)
{
    const auto* const typed = msg.Get(WM_CHAR);
    if (!typed || !BeginsSymbol(std::get<CString>(*typed))) return false;
    // The first visible form among the window's descendants takes the character; hidden forms are
    // passed over. Only when there is none does the character go on to the main window.
    for (const HWND each : message::GetDescendants(window.GetSafeHwnd())) {
        auto* const form = dynamic_cast<CMiniTradeBase*>(FromHandle(each));
        if (!form || !form->IsWindowVisible()) continue;
        form->Type(CMiniTradeBase::Symbol, std::get<CString>(*typed));
        return true;
    }
    return BeginSymbol(frame, msg);
}

CViewTrade::CViewTrade(Lm_DEAL deal) : deal_(deal)
{
    On(WM_ORDERWISH, &CViewTrade::OnOrderWish);
    // Another form in the bar may need another height, so the view is laid out again at its
    // present size.
    On(WM_TRADEBARCHANGED, &CViewTrade::OnBarChanged);
}

CViewTrade::~CViewTrade() { DestroyWindow(); }

bool CViewTrade::OnCreate()
{
    if (!CViewStrategyBaseFooter::OnCreate()) return false;
    // Where the container's bar is used, bar_ never gets a window, and creation ends here.
    if (&GetTradeBar() != &bar_) return true;
    bar_.ChangeTrade(deal_);
    return bar_.TradeBarCreate(*this);
}

CTradeBar& CViewTrade::GetTradeBar()
{
    // Once bar_ has a window it is the answer, whatever the container shows later. During OnCreate
    // it has none yet, so the container is asked first.
    CTradeBar* const shared = !bar_.GetSafeHwnd() && GetVazViewFace() ? GetVazViewFace()->GetTradeBar() : nullptr;
    return shared ? *shared : bar_;
}

void CViewTrade::OnSetFocus() { FocusTradeBar(GetTradeBar()); }
void CViewTrade::Layout(const CRect& content) { bar_.MoveWindow({0, 0, content.right, bar_.GetHeight(content.right)}); }

CRect CViewTrade::GetRectBelowBar() const
{
    CRect rest = GetContentRect();
    // Capped at the bottom of the content: with a bar 120 high and a content bottom of 80, top
    // becomes 80 and the rectangle is empty, not inverted.
    rest.top = std::min(bar_.GetClientRect().Height(), rest.bottom);
    return rest;
}

// The test for an empty array must stay first, since orders[0] is read right after it.
bool CViewTrade::SetOrder(const OrderArray& orders) { return !orders.empty() && GetTradeBar().SetOrder(*orders[0]); }

bool CViewTrade::OnOrderWish(OrderWish wish, COrder order)
{
    const CMainFrame* const frame = GetOwnerFrame(*this);
    if (frame) return SendMessage(frame->GetSafeHwnd(), WM_ORDERWISH(wish, std::move(order)));
    const SendWay way{.owner = GetTopLevel(), .goesOn = true};
    // Without a main window only Send is carried out; any other wish returns false.
    return wish == OrderWish::Send && DealMgr()->SendOrder({std::make_shared<COrder>(order)}, AUTH_OPTION::New, way);
}

bool CViewTrade::FillOrderAccount(COrder& order)
{
    // An account that the order already carries is kept, even if another was used last.
    if (!order.DealAcc.empty()) return true;
    const std::optional<AccInfo> account = DealMgr()->GetLastAccount(DealKindToMarketGroup(order.DealType));
    if (account) order.SetAccount(DealMgr()->GetActServiceTSID(), *account);
    return account.has_value();
}

bool CViewTrade::AcceptHandedOrder(COrder& order)
{
    // Comes first, so that an order refused for want of an account keeps its earlier result data
    // and date.
    if (!FillOrderAccount(order)) return false;
    order.ResetNewOrderResData();
    DealMgr()->GetOrderTDate(order);
    return true;
}
