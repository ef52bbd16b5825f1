// Where an order goes that is handed to a main window.
#include "trade/frame/FrameTrading.h"

#include "KYLog/KYLog.h"
#include "base/LoginInfo.h"
#include "core/Instance.h"
#include "core/Library.h"
#include "core/Process.h"
#include "frame/ActivePane.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyTrade/Allocation.h"
#include "kyTrade/CollectOrders.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTradeView/QuotaDetail.h"
#include "model/PaneDescriptor.h"
#include "pages/PageViewWnd.h"
#include "panes/PaneFrame.h"
#include "panes/PaneHost.h"
#include "panes/PaneWnd.h"
#include "panes/SymbolCause.h"
#include "program/AppListKey.h"
#include "program/Customer.h"
#include "resources/commands/OrderLists.h"
#include "resources/commands/Trading.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderLists.h"
#include "resources/texts/Program.h"
#include "resources/texts/Reports.h"
#include "services/MgrAlert.h"
#include "symbols/SymbolResolution.h"
#include "trade/book/SelectAccountDlg.h"
#include "trade/book/TradeWindows.h"
#include "trade/login/WebTrade.h"
#include "trade/notices/ReportTexts.h"
#include "trade/quick/SplitOrder.h"
#include "trade/reports/quick/QuickReportModeData.h"
#include "trade/views/TradeScreen.h"
#include "trade/views/ViewTrade.h"
#include "ui/MessageBox.h"
#include "ui/Topmost.h"

namespace
{
// To itself: no list comes up while the windows' thread waits for a file.
constexpr Message<void(OrderArray orders, HWND sender)> WM_ORDERSSENT{0x5CD};

constexpr int kWhile = 15'000;       // that the outcome of an order stands in the status bar
constexpr int kLongestWay = 120'000; // to that outcome

struct CTradeSymbolService : CTradeServiceInterface {
    std::optional<Symbol> LookupSymbol(const CString& typed) const override
    {
        const std::optional<CString> id = LookUpTypedSymbol(typed);
        return id ? std::optional(Symbol{*id, GetSymbolInfoText(*id).value_or(*id)}) : std::nullopt;
    }
};

// Another program of the user has written its process id there, and listens under that name.
CString RegSynchronizeAP() { return GetAppListKey(SettingsRoot::User).GetText("SynchronizeApp"); }

bool Order2SynchronizeAP(const COrder& order)
{
    const CString process = std::to_string(ToInt(RegSynchronizeAP()));
    if (TellInstance(process, Format("%s;%s;", GetLoginInfo().userName, order.ProdID))) return true;
    MainLog.Warn("The companion program %s does not listen", process);
    return false;
}

// In lots, as he has set it; 0: orders stay whole.
int GetPieceSize()
{
    const CTradePriceSetting& setting = DealMgr()->GetTradeSetting();
    return setting.m_bSplit ? setting.m_nSplitVol : 0;
}

CString DescribeOrders(const OrderArray& orders, TextId state)
{
    const CString what = orders.size() == 1 ? CTradeFormatUtil::FormatOrderString(*orders.front())
                                            : Format(text::OrderCount, orders.size());
    return Format("%s: %s", CString(state), what);
}

// He has set it for clicks on quotes. Of a whole order, as the one that closes a position or has two legs, a ladder or
// another program would take one product alone, and trade it under an account, a volume and a credit of its own.
OrderTarget GetUsualTarget(const COrder& order)
{
    using enum OrderTarget;
    const auto target = static_cast<OrderTarget>(DealMgr()->GetTradeSetting().m_nClickTarget);
    const bool isWhole = HasTwoLegs(order.TT) || (order.Vol > 0 && !order.FromQuote);
    return isWhole && target != OrderWindow && target != MiniTrade ? TradePane : target;
}

std::optional<TradeWindow> GetWindow(OrderTarget target)
{
    switch (target) {
    case OrderTarget::OrderWindow:
    case OrderTarget::MiniTrade: return TradeWindow::MiniOrder;
    case OrderTarget::QuickTrade: return TradeWindow::QuickTrade4;
    case OrderTarget::TouchOrder: return TradeWindow::QuickTrade5;
    default: return std::nullopt;
    }
}

// He would not see what the form there orders.
bool IsFormCovered(const CWnd& place)
{
    using Form = CMiniTradeBase;
    return std::ranges::any_of(message::GetDescendants(place.GetSafeHwnd()), [](HWND each) {
        const auto* const form = dynamic_cast<const Form*>(FromHandle(each));
        if (!form || !form->IsWindowVisible()) return false;
        return std::ranges::any_of(std::array{Form::Symbol, Form::Price, Form::Volume}, [form](Form::Control control) {
            const CWnd* const field = form->GetDlgItem(control);
            return field && IsCoveredByOwned(*field);
        });
    });
}

bool HasOrderForms(const CModeData* settings)
{
    const auto* const report = dynamic_cast<const CQuickReportModeData*>(settings);
    return report && report->GetLayout() == CQuickReportModeData::kOrderEntry;
}
} // namespace

void CFrameTrading::HandleOrders()
{
    using Me = CFrameTrading;
    On(WM_ORDERWISH, &Me::OnTradeMessage);
    On(WM_ORDERRESULTS, &Me::OnOrderResults);
    On(WM_ORDERSSENT, &Me::OnOrdersSent);
    On(WM_ANOTHERCUSTOMER, &Me::BeginCustomer);
    CMiniTradeBase::SetAllocator(AllocateOrder);
    On(WM_COLLECTORDERS, &Me::CollectOrders);
    On(WM_QUICKORDER, &Me::OnQuickOrder);
    On(WM_ADDORDERITEMS, &Me::AddQuoteOrderItems);
    On(WM_OFFERSYMBOL, &Me::OfferSymbolToTradePane);
    On(WM_ALERTORDER, &Me::OnAlertOrder);
    On(cmd::Buy, [this] { OrderMenuSymbol(Lm_BS::Buy); });
    On(cmd::Sell, [this] { OrderMenuSymbol(Lm_BS::Sell); });
    On(cmd::SendSymbolToBucket, &Me::SendMenuSymbolToBucket);
}

bool CFrameTrading::OnTradeMessage(OrderWish wish, COrder order)
{
    switch (wish) {
    case OrderWish::Send: return SendOrder(order, frame_);
    case OrderWish::ToBucket: return CTradeWindows::Get().HandOrder(TradeWindow::Basket, frame_, wish, order);
    case OrderWish::FillIn: return DispatchOrderToTradeTarget(order);
    case OrderWish::OrderWindow: return DispatchOrderToTradeTarget(order, OrderTarget::MiniTrade);
    case OrderWish::QuickTrade: return DispatchOrderToTradeTarget(order, OrderTarget::QuickTrade);
    case OrderWish::OrderDialog:
        order.TT = Lm_TT::OddLot;
        return DispatchOrderToTradeTarget(order, OrderTarget::OrderWindow);
    case OrderWish::QuotaDetail:
        kyTradeViewQuotaDetail(FromHandle(order.Form)->GetTopLevel(), order, CTradeSymbolService());
        return true;
    case OrderWish::TakeSymbol:
    case OrderWish::ChosenSymbol: ShowSymbolOnPage(order.ProdID); return true;
    }
    return false;
}

// Into the list on the trade screen, where he sees them before they are sent.
bool CFrameTrading::CollectOrders(const OrderArray& orders)
{
    if (orders.empty() || !IsTrading()) return false;
    const WndPtr<CMainFrame> frame(&frame_);
    if (std::exchange(owesNotice_, false)) ShowMessage(&frame_, text::SeparateOrders, MB_ICONINFORMATION);
    return frame && frame->GetSafeHwnd() && HandToView(ViewKind::OrderBucket, orders);
}

bool CFrameTrading::HandToView(ViewKind kind, const OrderArray& orders)
{
    return !orders.empty() && ShowViewOf(orders.front()->DealType, kind) &&
           GetTradeContent()->GetViews().ForwardOrderToView(kind, orders);
}

// The main window stays on his page: the trade screen alone turns to its list.
void CFrameTrading::ShowSent(const OrderArray& orders)
{
    if (dynamic_cast<CVazView*>(GetTradeContent())) HandToView(ViewKind::Query, orders);
}

bool CFrameTrading::SendOrder(const COrder& order, CWnd& owner)
{
    OrderArray pieces;
    for (const auto& share : ShareOut(order))
        std::ranges::copy(SplitOrder(*share, GetPieceSize()), std::back_inserter(pieces));
    const auto showOnItsWay = [frame = WndPtr<CMainFrame>(&frame_), pieces] {
        if (frame && frame->GetSafeHwnd())
            frame->GetStatusBar().ShowTimedText(DescribeOrders(pieces, text::OrderOnItsWay), kLongestWay);
        return CString();
    };
    const SendWay way{.owner = &owner, .view = frame_.GetSafeHwnd(), .goesOn = true, .onLeave = showOnItsWay};
    return static_cast<bool>(DealMgr()->SendOrder(pieces, AUTH_OPTION::New, way));
}

// In one line, where a trouble stays in sight: a second press may have closed its box. Another customer reads nothing.
void CFrameTrading::OnOrderResults(const OrderResults& results)
{
    OrderArray sent;
    for (const COrder& order : results.orders)
        if (!HasGoneWrong(order)) sent.push_back(std::make_shared<COrder>(order));
    CString outcome = Replace(results.trouble, "\n", " ");
    if (!sent.empty()) outcome = Trim(DescribeOrders(sent, text::OrderWasSent) + "  " + outcome);
    if (!results.isTold) outcome.clear();
    frame_.GetStatusBar().ShowTimedText(outcome, outcome.empty() ? 0 : kWhile);
    const HWND form = results.orders[0].Form;
    NotifyTradeExe(std::move(sent), form ? form : frame_.GetSafeHwnd());
}

void CFrameTrading::BeginCustomer()
{
    if (DealMgr()) DealMgr()->BeginCustomer();
    frame_.GetStatusBar().ShowTimedText({}, 0);
}

void CFrameTrading::NotifyTradeExe(OrderArray orders, HWND sender)
{
    if (!orders.empty()) PostMessage(frame_.GetSafeHwnd(), WM_ORDERSSENT(std::move(orders), sender));
}

// Without a companion program the trade screen, when they were sent there, turns to the list in which the orders
// appear. Who has begun something else before the answer came is not taken away from it.
void CFrameTrading::OnOrdersSent(const OrderArray& orders, HWND sender)
{
    constexpr int kOrders = 1;
    CWnd* const form = FromHandle(sender);
    auto* const screen = dynamic_cast<CVazView*>(GetTradeContent());
    if (const CString program = DealMgr()->GetTradeExe(); !program.empty()) {
        const CString command = Format("Q:%s:%d:%d::%d",
                                       DealMgr()->GetActServiceTSID(),
                                       static_cast<int>(orders.front()->DealType),
                                       static_cast<int>(orders.front()->TT),
                                       kOrders);
        if (!StartProgram(GetProgramFolder() + "/" + program, {command}))
            TradeLog.Warn("The companion program %s does not start", program);
    } else if (screen && form && form->GetTopLevel() == &frame_ && HoldsFocus(*form)) {
        const WndPtr<CWnd> focus(GetFocus());
        screen->GetViews().ShowSent(orders);
        if (focus && !focus->HasFocus()) focus->SetFocus();
    }
}

bool CFrameTrading::IsTargetAvailable(OrderTarget target)
{
    if (target == OrderTarget::Companion) return !RegSynchronizeAP().empty();
    return !GetWindow(target) || CTradeWindows::Has(*GetWindow(target));
}

// What its target cannot take, as one that waits for his answer, goes into the bar, so no click is lost. Where he could
// not type in that, beneath a dialog or in the mini mode, or not see it, it goes into a window of its own.
bool CFrameTrading::DispatchOrderToTradeTarget(const COrder& order, std::optional<OrderTarget> given)
{
    if (!IsTrading()) return false;
    const OrderTarget target = given.value_or(GetUsualTarget(order));
    const bool isFrameFree = frame_.IsWindowVisible() && frame_.IsWindowEnabled();
    if (isFrameFree && !given && GetTradeContent()) return PutOrderIntoTradeBar(order);
    if (target == OrderTarget::Companion && Order2SynchronizeAP(order)) return true;
    if (isFrameFree && target == OrderTarget::MiniTrade && PutOrderIntoPage(order)) return true;
    const std::optional<TradeWindow> window = order.TT == Lm_TT::OddLot ? TradeWindow::OddLotOrder : GetWindow(target);
    if (window && CTradeWindows::Get().HandOrder(*window, frame_, OrderWish::FillIn, order)) return true;
    return isFrameFree ? PutOrderIntoTradeBar(order) : PutOrderIntoWindow(order);
}

bool CFrameTrading::PutOrderIntoWindow(const COrder& order)
{
    const TradeWindow window = order.TT == Lm_TT::OddLot ? TradeWindow::OddLotOrder : TradeWindow::MiniOrder;
    if (CTradeWindows::Get().HandOrder(window, frame_, OrderWish::FillIn, order)) return true;
    ShowMessage(GetActiveWindow(), text::FinishOpenDialog, MB_ICONEXCLAMATION);
    return false;
}

// Prices and symbols of a page made around an order form belong to that form, whatever he has set for others. On
// another page a form in sight takes what would go into the bar: beside it he has chosen the account.
std::optional<OrderTarget> CFrameTrading::GetPageTarget(const COrder& order) const
{
    const auto* const page = dynamic_cast<const CPageViewWnd*>(frame_.GetWorkspaces().GetActiveContent());
    const auto showsForms = [](const CPaneFrame* place) {
        const CPaneWnd* const pane = place->GetCurrentPaneWnd();
        return pane && pane->IsWindowVisible() && HasOrderForms(pane->GetCurrentModeData());
    };
    const bool isForPage = IsOnOrderPage() || (page && GetUsualTarget(order) == OrderTarget::TradePane &&
                                               std::ranges::any_of(page->GetPaneFrames(), showsForms));
    return isForPage ? std::optional(OrderTarget::MiniTrade) : std::nullopt;
}

// Into the order forms on the page that he looks at, even if they stand behind another tab.
bool CFrameTrading::PutOrderIntoPage(const COrder& order)
{
    const auto* const page = dynamic_cast<const CPageViewWnd*>(frame_.GetWorkspaces().GetActiveContent());
    for (CPaneFrame* const place : page ? page->GetPaneFrames() : std::vector<CPaneFrame*>()) {
        for (int tab = 0; tab < place->GetTabCount(); ++tab) {
            if (!HasOrderForms(place->GetDescriptorAt(tab)->GetCurrentModeData())) continue;
            place->SwitchToIndex(tab);
            const WndPtr<CPaneWnd> forms(place->GetCurrentPaneWnd());
            return forms && !IsFormCovered(*forms) &&
                   SendMessage(forms->GetSafeHwnd(), WM_ORDERWISH(OrderWish::FillIn, order));
        }
    }
    return false;
}

bool CFrameTrading::PutOrderIntoTradeBar(const COrder& order)
{
    CTradeContentWnd* const content = GetTradeContent();
    if (!content) panes_.ShowBar(Bar::Order, true);
    CTradeBar* const bar = GetVisibleTradeBar();
    if (bar && IsFormCovered(*bar)) return PutOrderIntoWindow(order);
    if (content && content->ShowOrder(order)) return true;
    if (content) return ShowTradeScreen() && GetTradeContent() != content && PutOrderIntoTradeBar(order);
    if (CWebTradeMsgWnd* const page = panes_.GetTradePane().GetWebTrade()) {
        page->LoadWebOrderPage(order);
        return true;
    }
    return bar && FillIn(*bar, order);
}

std::optional<COrder> CFrameTrading::GetCurrentOrder() const
{
    const CTradeBar* const bar = GetVisibleTradeBar();
    return bar && bar->GetActiveTradeDlg() ? std::optional(bar->GetActiveTradeDlg()->GetOrder()) : std::nullopt;
}

// --- Who hands them over

void CFrameTrading::AddQuoteOrderItems(const CString& symbol, CMenu& menu)
{
    menuSymbol_ = symbol;
    if (!CQuoteTradeLink::MakeOrder(symbol)) return;
    menu.AppendSeparator();
    menu.Append(text::Buy, cmd::Buy);
    menu.Append(text::Sell, cmd::Sell);
    menu.Append(text::SendToBucket, cmd::SendSymbolToBucket);
}

// An item that says "buy" buys, whatever he has set for clicks on prices.
void CFrameTrading::OrderMenuSymbol(Lm_BS side)
{
    std::optional<COrder> order = CQuoteTradeLink::MakeOrder(menuSymbol_);
    if (!order) return;
    order->BS = side;
    if (!DispatchOrderToTradeTarget(*order, GetPageTarget(*order))) return;
    const CSymbolChange change(SymbolCause::Ordered);
    if (CPaneWnd* const pane = GetActivePaneWnd(frame_)) pane->LinkSymbol({.symbol = menuSymbol_});
}

void CFrameTrading::SendMenuSymbolToBucket()
{
    std::optional<COrder> order = CQuoteTradeLink::MakeOrder(menuSymbol_);
    if (!order) return;
    order->FromQuote = true;
    OnTradeMessage(OrderWish::ToBucket, std::move(*order));
}

// What he has entered for this symbol stays.
void CFrameTrading::OfferSymbolToTradePane(const CString& symbol)
{
    CTradeBar* const bar = GetVisibleTradeBar();
    if (!bar || CSymbolChange::GetCause() != SymbolCause::Chosen) return;
    if (DealMgr()->GetTradeSetting().m_dwPriceToOrder == 0) return;
    const std::optional<COrder> order = CQuoteTradeLink::MakeOrder(symbol);
    const std::optional<COrder> current = GetCurrentOrder();
    if (order && !(current && COrderUtil::IsSameProduct(*current, *order))) bar->SetOrder(*order);
}

void CFrameTrading::OnAlertOrder(AlertOrder alert)
{
    std::optional<COrder> order = CQuoteTradeLink::MakeOrder(alert.symbol);
    if (!order) {
        const TextId reason = DealMgr()->IsLoggedIn() ? text::CheckUnknownSymbol : text::CheckNotLoggedIn;
        BringForward(frame_);
        return frame_.GetStatusBar().ShowTimedText(reason, kWhile);
    }
    order->BS = alert.side == OrderSide::Buy ? Lm_BS::Buy : Lm_BS::Sell;
    order->Price = alert.price.value_or(0);
    if (alert.isAtMarket) std::tie(order->PT, order->Cond) = std::pair(Lm_PT::Market, Lm_COND::IOC);
    DispatchOrderToTradeTarget(*order);
}

// He goes on typing in the bar.
void CFrameTrading::ShowSymbolOnPage(const CString& symbol)
{
    const WndPtr<CWnd> focus(GetFocus());
    const CSymbolChange change(SymbolCause::Ordered);
    frame_.GetSymbolInput().ShowSymbol(symbol);
    if (focus && !focus->HasFocus()) focus->SetFocus();
}
