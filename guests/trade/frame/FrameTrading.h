// Trading as a part of the main window: its order bar and buttons, its menu, the way to the trade screen, and where an
// order goes that somebody hands to the window.
#pragma once

#include "frame/FramePart.h"
#include "trade/frame/QuoteTradeLink.h"
#include "trade/frame/TradeBarPane.h"
#include "trade/frame/TradeMenus.h"
#include "trade/frame/TradePanes.h"
#include "trade/views/TradeViewSet.h"

class CTradeContentWnd;
class CVazView;
struct AlertOrder;

// Where a click on a price puts its order, as the trade settings keep it.
enum class OrderTarget { TradePane, OrderWindow, MiniTrade, QuickTrade, TouchOrder, Companion };

class CFrameTrading : public CFramePart, private IQuoteTradeTarget
{
public:
    static CFrameTrading* Of(CWnd& window); // of the main window that it belongs to; or null

    explicit CFrameTrading(CMainFrame& frame);

    CTradePaneManager& GetTradePaneManager() { return panes_; }
    CTradeBar* GetVisibleTradeBar() const; // that of the trade screen or of a trade page, or else the order bar

    // --- The trade screen, which comes to the front. Groups count from 0. False: it has no such view.
    bool SelectTradeView(int group, int view, int inner = -1);
    bool ShowViewOf(Lm_DEAL deal, ViewKind kind, Lm_TT type = Lm_TT::None); // in the group of that market
    // "Q:service:deal type[:trade type:text:flags]" shows orders or fills, "F:..." the order entry, "M:service:500,1"
    // a view by its place.
    bool OpenTradeViewByCommand(const CString& command);
    int& GetLastTab(const CString& key) { return lastTabs_.try_emplace(key, -1).first->second; } // of a trade page

    // --- Orders (OrderDispatch.cpp). Only OrderWish::Send and SendOrder send anything.
    bool OnTradeMessage(OrderWish wish, COrder order);
    bool DispatchOrderToTradeTarget(const COrder& order, std::optional<OrderTarget> target = {}); // none: as he has set
    // Shared out or in pieces, as he has set. Its dialogs stand over the owner. True: it has left.
    bool SendOrder(const COrder& order, CWnd& owner);
    bool HandToView(ViewKind kind, const OrderArray& orders); // of one market, on the trade screen
    void ShowSent(const OrderArray& orders);                  // in its list
    static bool IsTargetAvailable(OrderTarget target);
    void NotifyTradeExe(OrderArray orders, HWND sender); // that they were sent or changed there

    bool OnFrameCreate() override;
    void OnFrameDestroy() override;
    void BeginSession() override;
    void EndSession() override;
    void FillMenus(CMenu& menu) override;

private:
    using Bar = CTradePaneManager::Bar;

    void OnOrderResults(const OrderResults& results);
    void BeginCustomer();
    void OnOrdersSent(const OrderArray& orders, HWND sender);
    bool IsTrading() const { return !layout_.empty(); } // he has logged in to trade in this session
    CTradeContentWnd* GetTradeContent() const;
    bool IsOnOrderPage() const; // a page made around an order form
    CVazView* ShowTradeScreen();
    void OnDealChanged();
    void StorePanes();
    void OnColorsChanged();
    void AddReportState(CString& title);
    void OfferPanes();
    void OnChildActivated(int) { OfferPanes(); }
    void OnIdle() { buttons_.SyncTradeButtons(); }
    bool OnPaneAction(CXTPDockingPane& pane, PaneAction action);

    void HandleBars();
    void HandleWindows();
    void ToggleOrderBar();
    bool PutOrderBarAway() { return panes_.PutOrderBarAway(); }
    void EnterOrder();
    void EnterOrderIn(bool keyboardBar);
    void OpenNewWindow(); // with the trade screen
    void PlaceReportBar(int place);
    bool IsReportBarAt(int place) const;
    void OpenServiceAboutPage();
    void ChooseService();
    void ActivateService(int index);
    bool IsActiveService(int index) const;
    void OnMenuEntry(int place);

    // OrderDispatch.cpp
    void HandleOrders();
    bool CollectOrders(const OrderArray& orders);
    bool PutOrderIntoPage(const COrder& order);
    bool PutOrderIntoTradeBar(const COrder& order);
    bool PutOrderIntoWindow(const COrder& order);
    std::optional<COrder> GetCurrentOrder() const;
    bool TakeOrder(COrder order) override { return DispatchOrderToTradeTarget(order, GetPageTarget(order)); }
    std::optional<OrderTarget> GetPageTarget(const COrder& order) const;
    bool OnQuickOrder(const QuoteOffer& offer) { return CQuoteTradeLink::OnQuoteField(*this, offer); }
    void AddQuoteOrderItems(const CString& symbol, CMenu& menu);
    void OrderMenuSymbol(Lm_BS side);
    void SendMenuSymbolToBucket();
    void OfferSymbolToTradePane(const CString& symbol);
    void OnAlertOrder(AlertOrder alert);
    void ShowSymbolOnPage(const CString& symbol);

    CMainFrame& frame_;
    CTradePaneManager panes_{frame_};
    CTradeBarPane buttons_{frame_};
    CTradeMenus menus_;
    std::map<CString, int> lastTabs_;
    CString layout_;     // the service and the markets for which the menus were built
    CString menuSymbol_; // that the items to buy and sell stand for
    bool hasSession_ = false;
    bool owesNotice_ = true; // that orders which are collected together go out one by one
};
