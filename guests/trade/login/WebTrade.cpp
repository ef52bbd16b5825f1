#include "trade/login/WebTrade.h"

#include "KYLog/KYLog.h"
#include "base/LoginInfo.h"
#include "base/LoginValues.h"
#include "core/Cipher.h"
#include "core/UrlText.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyUtil/ServerTime.h"
#include "program/FrameMgr.h"
#include "resources/texts/TradeLogin.h"
#include "services/ExchangeRights.h"
#include "services/KywMgr.h"
#include "services/ServiceUIDStore.h"
#include "web/html/KycWebDlg.h"

namespace
{
const RuntimeClass<CWebTradeMsgWnd> tradeRecord;
const RuntimeClass<CHtmlMessageDlg> queryRecord;

CString GetPage(ExtraConfig page, const CString& service = {})
{
    const CString tsid = service.empty() ? DealMgr()->GetActServiceTSID() : service;
    const CTradeSvcConfig* const config = GetServices()->GetMgrLm().GetTradeSvcConfig(tsid);
    return config ? config->GetExtraConfig(page).value_or("") : CString();
}

// Without a key nothing is told.
CString EncryptWebMessage(const CString& secret, const CString& service = {})
{
    const std::optional<ITSConfig> config = DealMgr()->GetConfigObject(service);
    const CString key = config ? config->GetSetting("WebPages").GetAttribute("Key") : CString();
    return key.empty() ? CString() : ToHex(Rc4(Rc4Key40(key), secret));
}

CString GetStamp() { return FormatServerTime(GetServices()->GetMgrKys().GetServerTime()); }
} // namespace

CString BuildWebTradeAddress(ExtraConfig page, const CString& service)
{
    const CString address = GetPage(page, service);
    if (address.empty()) return {};
    const CLoginInfo& known = GetLoginInfo();
    const char* const item = page == ExtraConfig::QueryOrder   ? "&item=1"
                             : page == ExtraConfig::MatchOrder ? "&item=2"
                                                               : "";
    return Format("%s?a=%s&b=%s&c=%s&d=%s&e=%s%s",
                  address,
                  UrlEncode(known.userName),
                  UrlEncode(known.webSession),
                  EncryptWebMessage(known.webToken, service),
                  EncryptWebMessage(GetStamp(), service),
                  EncryptWebMessage(known.userName, service),
                  item);
}

CString BuildWebOrderFields(const COrder& order)
{
    const CString code = order.ProdID.substr(0, order.ProdID.find('.'));
    const CString cents = Format("%.2f", order.Price), exact = CTradeFormatUtil::FormatPrice(order.Price);
    const CString& price = exact.size() > cents.size() ? exact : cents; // some products have finer steps
    return Format("&f=%s&g=%s&h=0&i=%s", UrlEncode(code), order.BS == Lm_BS::Buy ? "B" : "S", price);
}

CString BuildWebLoginUrl()
{
    const CString service = DealMgr() ? DealMgr()->Index2TSID(0) : CString();
    const std::optional<ITSConfig> config = service.empty() ? std::nullopt : DealMgr()->GetConfigObject(service);
    const CString website = config ? Trim(config->GetSetting("WebLoginPath").GetText()) : CString();
    const std::vector<AccInfo> accounts =
        DealMgr() ? DealMgr()->GetAccounts(AccountKind::Any, service) : std::vector<AccInfo>();
    if (website.empty() || accounts.empty()) return {};

    const AccInfo& account = accounts.front();
    const CString address = website + Format("idno=%s&guid=%s", UrlEncode(account.userID), UrlEncode(account.tradeID));
    const std::size_t scheme = address.find("://");
    const bool isWeb = address.starts_with("https://") || address.starts_with("http://");
    return isWeb ? "o" + address.substr(0, scheme) + "/rezuza" + address.substr(scheme) : address;
}

CString GetTrustLoginSignPage() { return GetUserExtra("Kyc_TrustLoginSign"); }

void OpenTrustLoginSign(CWnd* owner, SignCause cause)
{
    if (cause == SignCause::Login && !IsTrustLoginExchangeFlagged()) return;
    const CServiceUIDStore* const store = FindServiceUIDStore();
    const CString address = GetTrustLoginSignPage();
    if (!store || address.empty()) return;

    const char* const wish = cause == SignCause::Command ? "&Sign=Y" : "";
    const CString body = Format("UID=%s&Market=US,CN&Purpose=SUES%s", UrlEncode(GetLoginInfo().userName), wish);
    IWebPage::Post request{.body = EncryptWebMessage(body)};
    for (const CString& line : Split(Replace(store->BuildIdentityHeaders({}, {}), "\r", ""), "\n"))
        request.headers.Set(Left(line, Find(line, ":")), Trim(Mid(line, Find(line, ":") + 1)));
    KycWebDlg dialog(owner, address, std::move(request));
    GetFrameMgr()->DoModalDialog(dialog);
}

CServicePageWnd::CServicePageWnd(ExtraConfig page) : page_(page)
{
    On(WM_DEALCHANGED, &CServicePageWnd::OnDealChanged);
    On(WM_REFRESHQUERY, &CServicePageWnd::OnRefreshQuery);
}

CServicePageWnd::~CServicePageWnd() = default;

bool CServicePageWnd::OnCreate()
{
    constexpr int kBody = 11051;
    if (!body_.Create(*this, kBody, GetClientRect())) return false;
    body_.SetScroll(page_ != ExtraConfig::TradeBar);
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    StockMgr()->AddNotifyWnd(GetSafeHwnd());
    ShowServicePage();
    return true;
}

void CServicePageWnd::OnSize(CSize) { body_.MoveWindow(GetClientRect()); }

void CServicePageWnd::OnDestroy()
{
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
    if (StockMgr()) StockMgr()->RemoveNotifyWnd(GetSafeHwnd());
}

// A page on which he is filling in an order is not loaded again for a mere setting.
void CServicePageWnd::OnDealChanged()
{
    if (shown_ != (DealMgr()->IsLoggedIn() ? GetPage(page_) : CString())) ShowServicePage();
}

// An order that he is entering does not end because he asks one of his lists for news.
void CServicePageWnd::OnRefreshQuery(HWND sender, AccountKind)
{
    if (sender == HWND() || page_ != ExtraConfig::TradeBar) ShowServicePage();
}

void CServicePageWnd::ShowServicePage(const CString& moreQuery)
{
    shown_ = DealMgr()->IsLoggedIn() ? GetPage(page_) : CString();
    if (!shown_.empty()) {
        TradeLog.Info("WebTrade: %s%s", shown_, moreQuery);
        body_.SetHtmlUrl(BuildWebTradeAddress(page_) + moreQuery);
    } else if (const CString idle = GetPage(ExtraConfig::Logout); !idle.empty()) {
        body_.SetHtmlUrl(idle);
    } else {
        body_.SetHtmlText(text::NotLoggedInYet);
    }
}
