/*
 * Shows web pages in a dialog and turns what their scripts ask for into actions of the program. A
 * script's call arrives in CKycWebWnd, which posts a message to the dialog and returns, so that
 * KycWebDlg acts only once the script has its answer; Alert and OpenInBrowser alone do their work
 * within the call. The signed request stays in the web window, and OpenRequest decides for each
 * address whether it goes along.
 */
#include "web/html/KycWebDlg.h"

#include "KYLog/KYLog.h"
#include "base/LoginValues.h"
#include "program/Browser.h"
#include "program/TradingWnd.h"
#include "resources/dialogs/Web.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Login.h"
#include "resources/texts/Web.h"
#include "services/KywMgr.h"
#include "ui/MessageBox.h"
#include "ui/Screen.h"
#include "web/html/JsonRequest.h"

namespace
{
// Posted to the dialog, because the page is still waiting.
constexpr Message<void()> WEBACTION{0x631};
constexpr Message<void()> WM_TAKEFRONT{0x632};
constexpr Message<void(CString address)> WM_OPENREQUEST{0x633};
constexpr Message<void(bool isUnfinished)> WM_PAGECLOSE{0x5A1};
} // namespace

void CKycWebWnd::OpenRequest(const CString& address)
{
    if (address.empty()) return;
    // The test is made anew for each address: a page reached through KYCNavigate gets the request
    // only if its own address passes, and is otherwise opened without one.
    Navigate(address, IsTrustedAddress(address) ? std::optional(request_) : std::nullopt);
}

void CKycWebWnd::SetFrameNamedValue(const CString& name, const CString& value)
{
    // Case does not matter, so "closewin" closes too. Of the values only "N" or "n" means
    // unfinished.
    if (CompareNoCase(name, "CloseWin") != 0) return;
    MainLog.Info("TAG:%s, Data:%s", name, value);
    PostMessage(GetParent()->GetSafeHwnd(), WM_PAGECLOSE(CompareNoCase(value, "N") == 0));
}

bool CKycWebWnd::KYCSubmit()
{
    MainLog.Info("CKycWebWnd::OnAction KYCSubmit");
    PostMessage(GetParent()->GetSafeHwnd(), WEBACTION());
    return true;
}

// False means that the text is no JSON at all. JSON of another shape, such as 7, is logged and
// still answers true.
bool CKycWebWnd::KYCNavigate(const CString& json)
{
    MainLog.Info("CKycWebWnd::OnAction KYCNavigate");
    const std::optional<Json::Value> request = ParseJson(json);
    if (!request) return false;
    const Json::Value values = GetMember(*request, "Params");
    if (!values.isArray() || values.empty()) MainLog.Error("CKycWebWnd::OnAction - KYCNavigate Params empty");
    else if (GetJsonText(values[0]).empty()) MainLog.Error("CKycWebWnd::OnAction - KYCNavigate sUrl empty");
    else PostMessage(GetParent()->GetSafeHwnd(), WM_OPENREQUEST(GetJsonText(values[0])));
    return true;
}

bool CKycWebWnd::Alert(const CString& text)
{
    MainLog.Info("CKycWebWnd::OnAction Alert");
    const WndPtr<CKycWebWnd> self(this);
    // A further alert while the box stands is dropped but answered as shown, so a page cannot pile
    // up boxes.
    if (std::exchange(showsAlert_, true)) return true;
    ShowMessage(this, text, MB_ICONINFORMATION);
    // The window may have gone while the box waited, and its member with it.
    if (self) showsAlert_ = false;
    return true;
}

bool CKycWebWnd::BringToFront()
{
    PostMessage(GetParent()->GetSafeHwnd(), WM_TAKEFRONT());
    return true;
}

bool CKycWebWnd::OpenInBrowser(const CString& address)
{
    OpenUrlInBrowser(address);
    return true;
}

KycWebDlg::KycWebDlg(CWnd* owner, CString address, IWebPage::Post request)
    : CXTResizeDialog(dialog::KnowYourCustomer::Id, owner), address_(std::move(address)), web_(std::move(request))
{
    On(WEBACTION, &KycWebDlg::OnSubmitted);
    On(WM_TAKEFRONT, &KycWebDlg::TakeFront);
    On(WM_OPENREQUEST, &KycWebDlg::OnOpenRequest);
    On(WM_PAGECLOSE, &KycWebDlg::OnPageClose);
}

bool KycWebDlg::OnInitDialog()
{
    constexpr int kWebId = 1000;
    SetWindowText(text::ApplicationTitle);
    web_.Create(*this, kWebId, GetClientRect());
    TakeFront();
    web_.OpenRequest(address_);
    return true;
}

void KycWebDlg::TakeFront()
{
    const CRect screen = MonitorFromRect(GetWindowRect()).rect;
    // A sixth stays free on each side: 1920 by 1080 leaves a dialog of 1280 by 720.
    const CSize margin{screen.Width() / 6, screen.Height() / 6};
    MoveWindow({screen.left + margin.cx, screen.top + margin.cy, screen.right - margin.cx, screen.bottom - margin.cy});
    SetForegroundWindow();
}

// What he has signed holds from the next login on, which may wait for what he would lose now.
void KycWebDlg::OnSubmitted()
{
    MainLog.Info("KycWebDlg::OnWebAction() --> PostMessage LoginDlg(WEBACTION)");
    ShowMessage(this, text::KycSubmitted, MB_ICONINFORMATION);
    // Asked while the dialog can still own the question; the logout waits until the dialog has
    // been told to end.
    const bool logsOut = ConfirmLosses(this, text::ConfirmLogout);
    EndDialog(DialogResult::Cancel);
    if (logsOut) GetServices()->GetMgrKys().Logout();
}

void KycWebDlg::OnPageClose(bool isUnfinished)
{
    if (isUnfinished) ShowMessage(this, text::KycUnfinished, MB_ICONINFORMATION);
    EndDialog(DialogResult::Ok);
}
