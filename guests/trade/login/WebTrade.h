// Services that trade on pages of the brokerage instead of the program's forms. Their files name these pages, and the
// windows here follow the login with them.
#pragma once

#include "LmProxy2/TradeCodes.h"
#include "kyUI/HtmlMessage.h"
#include "services/TradeSvcConfig.h"

// With the identity of the login, whose secret parts are encrypted by the service's key. Empty when there is no page.
CString BuildWebTradeAddress(ExtraConfig page, const CString& service = {});
CString BuildWebOrderFields(const COrder& order); // "&f=2330&g=B&h=0&i=100.00"

// A link to the website of the first service, which knows him there. Empty when it has none, or he has no account.
CString BuildWebLoginUrl();

// The page on which he signs for the real-time data of the United States and China. The directory names it, if any.
CString GetTrustLoginSignPage();
enum class SignCause { Login, Command }; // at a login it opens only while his signature is due
void OpenTrustLoginSign(CWnd* owner, SignCause cause);

// Shows its page to a customer who is logged in, and the page for the logout to anybody else.
class CServicePageWnd : public CWnd
{
public:
    explicit CServicePageWnd(ExtraConfig page);
    ~CServicePageWnd() override;

    void ShowServicePage(const CString& moreQuery = {});

protected:
    bool OnCreate() override;
    void OnSize(CSize size) override;
    void OnDestroy() override;

private:
    void OnDealChanged();
    void OnRefreshQuery(HWND sender, AccountKind market);

    const ExtraConfig page_;
    CHtmlMessageWnd body_;
    CString shown_; // the page's own address; empty for the logout
};

class CWebTradeMsgWnd : public CServicePageWnd
{
public:
    CWebTradeMsgWnd() : CServicePageWnd(ExtraConfig::TradeBar) {}
    void LoadWebOrderPage(const COrder& order) { ShowServicePage(BuildWebOrderFields(order)); }
};

// A tab with the day's orders, or with MatchOrder its fills, for whoever makes it by its class name.
class CHtmlMessageDlg : public CServicePageWnd
{
public:
    explicit CHtmlMessageDlg(ExtraConfig page = ExtraConfig::QueryOrder) : CServicePageWnd(page) {}
};
