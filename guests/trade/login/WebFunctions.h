// The services that the brokerage offers on pages of its own. The trading server names an address that knows the
// customer, or else the service's file does; the page opens in his browser.
#pragma once

#include "trade/login/RequestWnd.h"

class CMenu;

// Of the service's file, by their numbers there.
enum class ServiceAddress {
    CertificateReminder = 7002, // a text
    NewPassword = 20005,
    About = 90100,
    SignCenter = 90101,
    Certificates = 90102,
    Services = 9000025,
    SignTrustNotice = 9000026
};
CString GetServiceAddress(ServiceAddress address, const CString& service = {}); // empty: it has none
CString ReadWebAddress(const ResultPtr& result);                                // that the server has named; likewise

// For the active service and the user who trades there.
class CWebFunctions : public CCmdTarget
{
public:
    explicit CWebFunctions(CRequestWnd& requests);

    // He is told of a failure. An answer may also name no page at all.
    void QueryGenAPI(const CString& endpoint, std::vector<CString> values,
                     std::function<void(bool isOpened)> done = {});
    void QueryCustActivePermission(); // he hears of it only when the brokerage has a page for him

    // "user_kind" of each account that may use the smart orders. When none may, he is offered their settings.
    // What a failure has cost him stands below its reason.
    void QueryWTradeInfo(std::function<void(const std::vector<CString>& enabled)> done,
                         std::function<CString()> describeLoss = {});
    void OfferSmartOrders(); // their settings, to whoever wants one with an account that may not have any

    void FillMenu(CMenu& menu);
    CommandFace GetCommandFace(CommandId id) override;

private:
    void Ask(const CString& endpoint, std::vector<CString> values, CRequestWnd::Answer answer);
    void Open(int place);
    void OpenFuturesPassword();

    CRequestWnd& requests_;
};
