#include "trade/frame/MenuHandlers.h"

#include "base/LoginValues.h"
#include "core/Cipher.h"
#include "core/UrlText.h"
#include "kyTrade/DealMgr.h"
#include "kyUI/HtmlCtrl.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Program.h"
#include "services/KywMgr.h"
#include "services/TradeSvcConfig.h"

namespace
{
constexpr int kApplyForCertificate = 7001;

struct LoginForm {
    const char* name = nullptr;
    const char* user = nullptr;
    const char* password = nullptr;
};

AccInfo GetCustomer(const CString& service)
{
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(AccountKind::Any, service);
    return accounts.empty() ? AccInfo() : accounts.front();
}

CTime GetNow() { return GetServices()->GetMgrKys().GetServerTime(); }

// It knows its customer, and ends with his login.
class CHandlerPageWnd : public CWnd
{
public:
    static bool Open(CWnd& owner, const CMenuCustomHandler::Call& call, LoginForm form = {},
                     std::optional<IWebPage::Post> post = {})
    {
        constexpr int kMargin = 80;
        auto window = std::make_unique<CHandlerPageWnd>(call.service, form);
        if (call.page.empty() || !window->Create({.parent = &owner,
                                                  .title = text::ApplicationTitle,
                                                  .rect = owner.GetWindowRect().Inflate(-kMargin, -kMargin),
                                                  .style = WS_VISIBLE}))
            return false;
        GiveToWindow(std::move(window)).page_.Navigate(call.page, std::move(post));
        return true;
    }

    CHandlerPageWnd(CString service, LoginForm form)
        : service_(std::move(service)), userID_(GetCustomer(service_).userID), form_(form)
    {
        On(kPage, HCN_DOCUMENTCOMPLETE, &CHandlerPageWnd::FillForm);
        On(WM_DEALSETTLED, &CHandlerPageWnd::LeaveWithCustomer);
    }

protected:
    bool OnCreate() override
    {
        return DealMgr()->AddNotifyWnd(GetSafeHwnd()) && page_.Create(*this, kPage.value, GetClientRect());
    }
    void OnDestroy() override
    {
        if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
    }
    void OnSize(CSize) override { page_.MoveWindow(GetClientRect()); }

private:
    static constexpr ControlId<CKYHtmlCtrl> kPage{1};

    void LeaveWithCustomer()
    {
        if (GetCustomer(service_).userID != userID_) PostMessage(GetSafeHwnd(), WM_CLOSE());
    }

    void FillForm(const CString& address)
    {
        const LoginForm form = std::exchange(form_, {});
        if (!form.name || !IsTrustedAddress(address)) return;
        const AccInfo customer = GetCustomer(service_);
        page_.SetElementText(form.user, customer.userID);
        page_.SetElementText(form.password, customer.password);
        page_.RunDocumentScript(Format("{const f = document.forms['%s']; if (f && f['%s'] && f['%s']) f.submit();}",
                                       form.name,
                                       form.user,
                                       form.password));
    }

    const CString service_;
    const CString userID_;
    LoginForm form_;
    CKYHtmlCtrl page_;
};

bool PostSecret(CWnd& owner, const CMenuCustomHandler::Call& call, const CString& secret)
{
    if (!IsTrustedAddress(call.page)) return false;
    IWebPage::Post post;
    post.headers.Set("Content-Type", "application/x-www-form-urlencoded");
    post.body = Format("time=%s&pwd=%s", GetNow().Format("%Y%m%d%H%M%S"), UrlEncode(secret));
    return CHandlerPageWnd::Open(owner, call, {}, std::move(post));
}

struct CMenuPurchaseHandler : CMenuCustomHandler {
    bool Execute(CWnd& owner, const Call& call) override
    {
        return PostSecret(owner, call, GetCustomer(call.service).password);
    }
};

struct CTrustIE : CMenuCustomHandler {
    bool Execute(CWnd& owner, const Call& call) override
    {
        return PostSecret(owner, call, GetCustomer(call.service).userID);
    }
};

struct CMenuTSFFormFiller : CMenuCustomHandler {
    bool Execute(CWnd& owner, const Call& call) override
    {
        return CHandlerPageWnd::Open(owner, call, {"insert", "_idno", "_passwd"});
    }
};

struct CMenuDayReportHandler : CMenuCustomHandler {
    bool Execute(CWnd& owner, const Call& call) override
    {
        return CHandlerPageWnd::Open(owner, call, {"form1", "CustId", "CustPwd"});
    }
};

struct CMenuCAHandler : CMenuCustomHandler {
    bool Execute(CWnd& owner, const Call& call) override
    {
        const CString page =
            FormatCertificatePage(call.page, call.function, GetCustomer(call.service).userID, GetNow());
        return CMenuCustomHandler::Execute(owner, {page, call.service, call.function});
    }
};

const std::tuple<RuntimeClass<CMenuCustomHandler>, RuntimeClass<CMenuPurchaseHandler>, RuntimeClass<CTrustIE>,
                 RuntimeClass<CMenuTSFFormFiller>, RuntimeClass<CMenuDayReportHandler>, RuntimeClass<CMenuCAHandler>>
    records;

// The brokerage's pages reckon the same.
CString MakeCheckCode(int function, const CString& userID, CTime now)
{
    if (function != kApplyForCertificate) return std::to_string(now.GetDate() + ToInt64(Mid(userID, 1)));
    const int moment = now.GetMonth() + now.GetDay() + now.GetMinute() + now.GetSecond();
    return userID + std::to_string(ToInt(Right(userID, 4)) + moment);
}
} // namespace

bool CMenuCustomHandler::Execute(CWnd& owner, const Call& call) { return CHandlerPageWnd::Open(owner, call); }

bool RunTradeMenuHandler(CWnd& owner, const CString& className, CMenuCustomHandler::Call call)
{
    constexpr int kPagePlace = 2, kClassPlace = 4;
    const CTradeSvcConfig* const config = GetServices()->GetMgrLm().GetTradeSvcConfig(call.service);
    const auto read = [&](int place, const CString& given) {
        const CString own = config ? config->FormatViewSetting(call.function, place) : CString();
        return own.empty() ? given : own;
    };
    call.page = read(kPagePlace, call.page);
    const auto handler = CreateObject<CMenuCustomHandler>(read(kClassPlace, className));
    return handler && handler->Execute(owner, call);
}

CString FormatCertificatePage(const CString& page, int function, const CString& userID, CTime now)
{
    constexpr int kFunctions[] = {kApplyForCertificate, 7005, 7006};
    if (std::ranges::count(kFunctions, function) == 0) return page;
    const CString digest = ToHex(Md5(MakeCheckCode(function, userID, now)));
    CString address = page;
    std::size_t from = 0;
    for (const CString& value : {UrlEncode(userID), now.Format("%Y%m%d"), now.Format("%H%M%S"), digest}) {
        if ((from = address.find("%s", from)) == CString::npos) break;
        address.replace(from, 2, value);
        from += value.size();
    }
    return address;
}
