#include "program/Browser.h"

#include "base/LoginValues.h"
#include "browser/WebEngine.h"
#include "core/Process.h"
#include "program/FrameMgr.h"

namespace
{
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
    const auto tell = [manager = GetFrameMgr() ? GetFrameMgr()->GetSafeHwnd() : HWND()] {
        PostMessage(manager, WM_BROWSERFAILED());
    };
    if (!OpenAddress(address, tell)) tell();
}
