#include "program/Browser.h"

#include "base/LoginValues.h"
#include "browser/WebEngine.h"
#include "core/Process.h"
#include "frame/MainFrame.h"
#include "kyUI/HtmlMessage.h"
#include "program/Customer.h"
#include "program/FrameMgr.h"
#include "resources/texts/Notices.h"
#include "resources/texts/Web.h"
#include "ui/Screen.h"

namespace
{
constexpr Message<void(CString address)> WM_NOBROWSER{0x786};

// The page may show accounts of the customer who opened it.
class CLastPageDlg : public CHtmlMsgDlg
{
public:
    explicit CLastPageDlg(Content page) : CHtmlMsgDlg(GetFrameMgr(), std::move(page))
    {
        On(WM_ANOTHERCUSTOMER, &CLastPageDlg::DestroyWindow);
    }
};

// Shows in a window of the program what no browser of the system has taken. It ends with the frame manager.
class CLastBrowser : public CWnd
{
public:
    CLastBrowser() { On(WM_NOBROWSER, &CLastBrowser::Show); }

    static HWND Get()
    {
        constexpr int kId = 9472;
        CWnd* const manager = GetFrameMgr();
        if (!manager) return {};
        if (const CWnd* const known = manager->GetDlgItem(kId)) return known->GetSafeHwnd();
        auto made = std::make_unique<CLastBrowser>();
        if (!made->Create({.parent = manager, .id = kId, .style = WS_CHILD})) return {};
        return GiveToWindow(std::move(made)).GetSafeHwnd();
    }

private:
    void Show(CString address)
    {
        CWnd* const frame = GetFrameMgr()->GetActiveFrame();
        const CRect screen = MonitorFromRect(frame ? frame->GetWindowRect() : CRect()).rect;
        CHtmlMsgDlg::Content page{.title = text::ProductPage,
                                  .address = address,
                                  .size = {screen.Width() * 2 / 3, screen.Height() * 2 / 3},
                                  .closeText = text::CloseWebPage};
        // It can be used beside the dialogs of a main window, as a browser can.
        auto made = std::make_unique<CLastPageDlg>(std::move(page));
        if (!made->CreateModeless()) return;
        CWnd& window = GiveToWindow(std::move(made));
        window.MoveWindow(screen.Inflate(-screen.Width() / 6, -screen.Height() / 6));
        window.ShowWindow(true);
    }
};

HttpHeaders GetHeaders(const CString& address) { return GetWebRequestHeaders(address).value_or(HttpHeaders()); }

// The same values, two of them by other names. The full id comes later and takes the place of the short one.
HttpHeaders GetCookies(const CString& address)
{
    HttpHeaders cookies;
    for (const auto& [name, value] : GetHeaders(address))
        cookies.Set(name == "Rv-COOKIE" ? "Rv_COOKIE" : name == "KyroUser2" ? "KyroUser" : name, value);
    return cookies;
}
} // namespace

void SetUpWebPages() { GetWebTrust() = {IsTrustedAddress, GetHeaders, GetCookies, OpenUrlInBrowser}; }

void OpenUrlInBrowser(const CString& address)
{
    const auto showInside = [window = CLastBrowser::Get(), address] { PostMessage(window, WM_NOBROWSER(address)); };
    if (!OpenAddress(address, showInside) && GetFrameMgr())
        PostMessage(GetFrameMgr()->GetSafeHwnd(), WM_BROWSERFAILED());
}
