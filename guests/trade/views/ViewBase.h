// What a tab of the trade screen, of a trade page or of the trade book shows. A layout names a view by its class, so
// each has a line "static const RuntimeClass<...> record;", or is a row of the table in QueryViews.cpp.
#pragma once

#include "kyTrade/TradeMessages.h"
#include "kyUtil/PropExchange.h"
#include "trade/views/TradeViewSet.h"
#include "ui/Wnd.h"

class CHtmlMessageWnd;
class CTradeBar;
class CViewBase;
class CViewTabs;

// The window that holds views.
class CVazViewInterface
{
public:
    virtual CTradeBar* GetTradeBar() const = 0;   // null while it shows none
    virtual CViewTabs* GetTabControl() const = 0; // of its current group; null without one
    virtual unsigned GetMarkets() const = 0;      // of the namespace support: whose orders its lists take
    // In its list of them, or else in that of the trade screen. From a list that offers more he goes on: his next press
    // there would cancel an order.
    virtual void ShowSent(const OrderArray& orders) = 0;
    virtual bool ForwardOrderToView(ViewKind kind, const OrderArray& orders) = 0;

protected:
    ~CVazViewInterface() = default;
};

class CViewBase : public CWnd
{
public:
    bool Create(CWnd& parent, const CXmlNode& section); // hidden
    CVazViewInterface* GetVazViewFace() const;
    int GetViewData() const { return viewData_; }
    int GetFooterID() const { return footerID_; }

    virtual void OnInitialUpdate() {} // each time its tab comes to the front
    virtual void ResetQuest() {}      // and when another does
    // Once it has its window, and whenever the service, its login or its accounts have changed.
    virtual void EnableDeal(const CString& /*service*/, bool /*enable*/) {}
    virtual void DoPropExchange(CXTPPropExchangeXMLNode&) {}
    virtual bool SetOrder(const OrderArray&) { return false; } // it copies them. False: it takes none
    virtual bool OffersOrders() const { return false; } // that he may send next: prepared ones, or some that close

protected:
    CViewBase();

    void ShowSent(const OrderArray& orders); // in the list of orders, unless he has gone on elsewhere meanwhile
    virtual void OnTradeSettingChanged() {}
    bool OnCreate() override;
    void OnDestroy() override;

private:
    void OnDealChanged();

    int viewData_ = 0;
    int footerID_ = 0;
    std::optional<CString> login_; // of which it was told last
};

// A view with what the service has to say about it along its lower edge.
class CViewStrategyBaseFooter : public CViewBase
{
public:
    ~CViewStrategyBaseFooter() override;

protected:
    CViewStrategyBaseFooter();

    CRect GetContentRect() const; // above the footer
    virtual void Layout(const CRect& content) = 0;

    bool OnCreate() override;
    void OnSize(CSize) override;
    void OnEraseBkgnd(CDC& dc) override;

private:
    std::unique_ptr<CHtmlMessageWnd> footer_;
    int footerHeight_ = 0;
};

bool CanCreateTradeView(const CXmlNode& section);
std::unique_ptr<CViewBase> CreateTradeView(CWnd& parent, const CXmlNode& section); // null when it cannot

// Differs after each login, logout and change of service or accounts. Empty while he is not logged in to trade.
CString DescribeTradeLogin();
