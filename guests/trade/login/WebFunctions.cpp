#include "trade/login/WebFunctions.h"

#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "program/Browser.h"
#include "resources/commands/Connection.h"
#include "resources/commands/TradeLogin.h"
#include "resources/commands/Trading.h"
#include "resources/texts/Login.h"
#include "resources/texts/TradeLogin.h"
#include "resources/texts/Web.h"
#include "services/KywMgr.h"
#include "services/TradeSvcConfig.h"
#include "trade/login/WebTrade.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"

namespace
{
constexpr int kPatience = 30; // seconds
constexpr const char* kSignCenter = "eSignCenterTrust";
constexpr int kSignForData = 9634;

struct WebFunction {
    int command;
    const char* endpoint = nullptr;
    const char* values = ""; // with commas between them
    int address = 0;         // without an endpoint
    TextId caption{0};       // in the menu of the trading services; others are reached by links
};

constexpr WebFunction kFunctions[] = {
    {.command = 9620, .endpoint = kSignCenter, .caption = text::WebSignCenter},
    {.command = 9616, .address = 90102, .caption = text::WebCertificates},
    {.command = 9617, .endpoint = "eChangPwdTrust", .caption = text::WebPassword},
    {.command = 9625, .endpoint = "eBillHunterTrust", .caption = text::WebBills},
    {.command = 9635, .endpoint = "eBankSettlementAccountTrust", .caption = text::WebSettlement},
    {.command = 9626, .endpoint = "eBruxBankTrust", .caption = text::WebBank},
    {.command = 9627, .endpoint = "eBruxBankActSettingTrust", .caption = text::WebBankSettings},
    {.command = 9622, .endpoint = "eSecloanTrust", .caption = text::WebSecuritiesLoan},
    {.command = 9623, .endpoint = "eLendMmoneyTrust", .caption = text::WebMoneyLoan},
    {.command = 9636, .endpoint = "eAuthSTKAdvanceCollection", .caption = text::WebAdvance},
    {.command = 9637, .endpoint = "eAuthPublicAcquisition", .caption = text::WebAcquisition},
    {.command = 9632, .endpoint = "eSmfpmtTrust", .caption = text::WebSavingsPlan},
    {.command = 9645, .endpoint = "eESmartTrust", .caption = text::WebSmartOrders},
    {.command = 9618, .endpoint = "eHawkeyeTrust", .caption = text::WebStockPicker},
    {.command = 9619, .endpoint = "eLoginPwmtrade", .caption = text::WebWealth},
    {.command = 9628, .endpoint = "eWMCloudTrust", .caption = text::WebCloudWealth},
    {.command = 9633, .endpoint = "eW8BenWriteNote", .caption = text::WebForeignTax},
    {.command = kSignForData, .caption = text::SignForForeignData},
    {.command = cmd::OpenWebsite.value, .caption = text::WebSite},
    {9615, kSignCenter, "77"},
    {9629, kSignCenter, "59"},
    {9638, kSignCenter, "36"},
    {9639, kSignCenter, "34"},
    {9640, kSignCenter, "75"},
    {9642, kSignCenter, "38"},
    {9643, kSignCenter, "24,1"},
    {9644, kSignCenter, "24,2"},
    {9646, kSignCenter, "67"},
    {.command = 9624, .address = 20003},
    {.command = 9630, .address = 90105},
    {.command = 9631, .address = 90104},
    {.command = 9641, .address = 90120},
};
constexpr CommandId kQuotaLink{9621}, kSettlement{9635};

const WebFunction* FindFunction(int command)
{
    const WebFunction* const found = std::ranges::find(kFunctions, command, &WebFunction::command);
    return found != std::end(kFunctions) ? found : nullptr;
}

CString GetAddress(const WebFunction& function)
{
    if (function.command == kSignForData) return GetTrustLoginSignPage();
    return GetServiceAddress(static_cast<ServiceAddress>(function.address));
}

CString GetFuturesPasswordPage() { return DealMgr() ? DealMgr()->GetHtmlTextMessage("FutChgPwdUrl").url : CString(); }

bool IsTrading() { return DealMgr() && DealMgr()->IsLoggedIn(); }

CMainFrame* GetFrame() { return GetFrameMgr()->GetActiveFrame(); }
} // namespace

CString ReadWebAddress(const ResultPtr& result)
{
    return result && result->IsGood() ? Trim(result->GetData().GetText()) : CString();
}

CString GetServiceAddress(ServiceAddress address, const CString& service)
{
    constexpr int kText = 2;
    if (!DealMgr()) return {};
    const CString tsid = service.empty() ? DealMgr()->GetActServiceTSID() : service;
    const CTradeSvcConfig* const config = GetServices()->GetMgrLm().GetTradeSvcConfig(tsid);
    return config ? config->FormatViewSetting(static_cast<int>(address), kText) : CString();
}

CWebFunctions::CWebFunctions(CRequestWnd& requests) : requests_(requests)
{
    const auto isTrading = [] { return IsTrading(); };
    On(cmd::WebFunctions, &CWebFunctions::Open).When(isTrading);
    On(cmd::OpenWebsite, [] { GetFrame()->GetLinks().OpenLink(BuildWebLoginUrl()); }).When(isTrading);
    On(cmd::OpenSignCenter, [this] { QueryGenAPI(kSignCenter, {}); }).When(isTrading);
    On(cmd::SettlementAccount, [this] { Open(kSettlement.value - cmd::WebFunctions.first); }).When(isTrading);
    On(cmd::OpenServiceAddress, [] { OpenUrlInBrowser(GetServiceAddress(ServiceAddress::Services)); }).When(isTrading);
    On(cmd::FuturesPassword, &CWebFunctions::OpenFuturesPassword).When(isTrading);
    On(cmd::FuturesPasswordPage, &CWebFunctions::OpenFuturesPassword).When(isTrading);
}

// What has no page is not offered.
CommandFace CWebFunctions::GetCommandFace(CommandId id)
{
    if (id.value == kQuotaLink.value) return GetFrame() ? GetFrame()->GetCommandFace(cmd::QuotaQuery) : CommandFace();
    if (id.value >= cmd::WebFunctions.first && id.value <= cmd::WebFunctions.last) {
        const WebFunction* const function = FindFunction(id.value);
        if (!function || (!function->endpoint && GetAddress(*function).empty())) return {};
    }
    if (id.value == cmd::OpenWebsite.value && BuildWebLoginUrl().empty()) return {};
    if (id.value == cmd::OpenServiceAddress.value && GetServiceAddress(ServiceAddress::Services).empty()) return {};
    const bool isFuturesPassword = id.value == cmd::FuturesPassword.value || id.value == cmd::FuturesPasswordPage.value;
    return isFuturesPassword && GetFuturesPasswordPage().empty() ? CommandFace() : CCmdTarget::GetCommandFace(id);
}

void CWebFunctions::FillMenu(CMenu& menu)
{
    for (const WebFunction& function : kFunctions)
        if (function.caption.value != 0 && GetCommandFace({function.command}).isHandled)
            menu.Append(function.caption, {function.command});
}

void CWebFunctions::Open(int place)
{
    const WebFunction* const function = FindFunction(cmd::WebFunctions.first + place);
    if (!function) GetFrame()->ExecuteCommand(cmd::QuotaQuery);
    else if (function->command == kSignForData) OpenTrustLoginSign(GetFrame(), SignCause::Command);
    else if (function->endpoint) QueryGenAPI(function->endpoint, Split(function->values, ","));
    else OpenUrlInBrowser(GetAddress(*function));
}

void CWebFunctions::OpenFuturesPassword() { OpenUrlInBrowser(GetFuturesPasswordPage()); }

void CWebFunctions::Ask(const CString& endpoint, std::vector<CString> values, CRequestWnd::Answer answer)
{
    if (!IsTrading() || DealMgr()->GetAccounts().empty()) return;
    const RequestPtr request = LmpRequest_MIXQueryData(*DealMgr()->GetTSObject(), endpoint, std::move(values));
    request->SetAccountInfo(DealMgr()->GetAccounts().front());
    requests_.Ask(request, kPatience, std::move(answer));
}

void CWebFunctions::QueryGenAPI(const CString& endpoint, std::vector<CString> values, std::function<void(bool)> done)
{
    Ask(endpoint, std::move(values), [done](const ResultPtr& result) {
        const CString address = ReadWebAddress(result);
        if (address.empty()) ShowMessage(GetFrame(), DescribeFailure(result), MB_ICONSTOP);
        else OpenUrlInBrowser(address);
        if (done && IsTrading()) done(!address.empty());
    });
}

void CWebFunctions::QueryCustActivePermission()
{
    Ask("eBruxtwInfCustActivePermission", {}, [](const ResultPtr& result) {
        if (const CString address = ReadWebAddress(result); !address.empty()) OpenUrlInBrowser(address);
    });
}

void CWebFunctions::QueryWTradeInfo(std::function<void(const std::vector<CString>&)> done,
                                    std::function<CString()> describeLoss)
{
    if (!IsTrading() || DealMgr()->GetAccounts().empty()) return;
    const auto count = [](AccountKind kind) { return std::to_string(DealMgr()->GetAccounts(kind).size()); };
    const CString user = DealMgr()->GetAccounts().front().userID;
    const std::vector values{count(AccountKind::Securities), count(AccountKind::Futures), user};
    Ask("eLoginInfo", values, [this, done, describeLoss](const ResultPtr& result) {
        if (!result || !result->IsGood()) {
            const CString loss = describeLoss ? describeLoss() : CString();
            const CString reason = DescribeFailure(result);
            return void(ShowMessage(GetFrame(), loss.empty() ? reason : reason + "\n" + loss, MB_ICONSTOP));
        }
        std::vector<CString> enabled;
        for (const CXmlNode& row : result->GetData().GetChildren()) {
            CAccountItem& item = GetServices()->GetMgrLm().GetAccountMgr().GetItem(row.GetAttribute("UserID"));
            item.statuses[row.GetAttribute("AID")] = row.GetInt("Enabled");
            if (row.GetInt("Enabled") == 1) enabled.push_back(Format("%s_%d", item.id, row.GetInt("Kind")));
        }
        if (enabled.empty()) OfferSmartOrders();
        else done(enabled);
    });
}

void CWebFunctions::OfferSmartOrders()
{
    if (ShowMessage(GetFrame(), text::SeeSmartOrders, MB_YESNO | MB_ICONQUESTION) == DialogResult::Yes)
        QueryGenAPI(kSignCenter, {});
}
