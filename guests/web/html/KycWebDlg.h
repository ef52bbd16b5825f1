// The brokerage's pages on which a customer confirms who he is. The signed request goes to trusted hosts alone.
#pragma once

#include "kyUI/HtmlCtrl.h"
#include "kyUI/HtmlExternal.h"
#include "ui/Dialog.h"

class CKycWebWnd : public CKYHtmlCtrl, public CHtmlExternal
{
public:
    explicit CKycWebWnd(IWebPage::Post request) : request_(std::move(request)) { SetHtmlExternal(this); }

    void OpenRequest(const CString& address);

    void SetFrameNamedValue(const CString& name, const CString& value) override;
    bool KYCSubmit() override;
    bool KYCNavigate(const CString& json) override; // {"Params": ["https://..."]}
    bool Alert(const CString& text) override;
    bool BringToFront() override;
    bool OpenInBrowser(const CString& address) override;

private:
    const IWebPage::Post request_;
    bool showsAlert_ = false;
};

// Ok: the page has closed it. After a submission it answers Cancel, and the customer is logged out unless he wants to
// stay.
class KycWebDlg : public CXTResizeDialog
{
public:
    KycWebDlg(CWnd* owner, CString address, IWebPage::Post request);

    CKycWebWnd& GetWebWnd() { return web_; }

protected:
    bool OnInitDialog() override;
    void OnSize(CSize) override { web_.MoveWindow(GetClientRect()); }

private:
    void OnSubmitted();
    void OnPageClose(bool isUnfinished);
    void OnOpenRequest(CString address) { web_.OpenRequest(address); }
    void TakeFront();

    const CString address_;
    CKycWebWnd web_;
};
