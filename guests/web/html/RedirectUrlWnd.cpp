/*
 * Finds the present address of an old aspx link by asking the script functions of a page that is
 * loaded out of sight. ResolveRedirectUrl takes the one window below the frame manager, has it
 * load the page, and puts the path that the page names behind the server's address. If a step
 * yields nothing usable, the given address comes back. Messages run during each wait, so the
 * window is checked again after it.
 */
#include "web/html/RedirectUrlWnd.h"

#include "base/LoginValues.h"
#include "base/Placeholders.h"
#include "core/UrlText.h"
#include "program/Browser.h"
#include "program/FrameMgr.h"
#include "web/html/FormerServices.h"
#include "web/html/JsonRequest.h"

namespace
{
constexpr int kWindowId = 9470, kHtmlId = 9471;
constexpr int kPatience = 10'000;
constexpr const char* kServer = "https://[Kyro.HTMLSERVER]";

CString GetPageMapUrl()
{
    return ExpandPlaceholders(kServer) + Format("/z/xz/pagemapjsonzelk.xfwhtm?App=%s&sFilter=%s&sFeatures=%s",
                                                GetAppValue("APPID"),
                                                GetUserInfoValue("DATASET"),
                                                GetUserFeatures(Features::AsTold));
}

// The result has three places, for A, B and C, and what is missing stays empty:
// "x.aspx?a=company&b=2330.tw&d=1" gives "COMPANY", "2330.TW" and "". Of a repeated name the last
// value holds.
std::vector<CString> ReadValues(const CString& address)
{
    constexpr std::string_view kNames = "ABC";
    std::vector<CString> values(kNames.size());
    for (const CString& piece : Split(MakeUpper(Mid(address, Find(address, "?") + 1)), "&"))
        if (Find(piece, "=") == 1 && kNames.find(piece[0]) != CString::npos)
            values[kNames.find(piece[0])] = Mid(piece, 2);
    return values;
}
} // namespace

bool CRedirectUrlWnd::IsFormerLink(const CString& address)
{
    return Find(address, "aspx?") >= 0 && Find(address, "kyv3.aspx") < 0 && !IsExcludedService(address);
}

CString CRedirectUrlWnd::ResolveRedirectUrl(const CString& address)
{
    const WndPtr<CRedirectUrlWnd> map(Get());
    if (!map || !map->LoadPage(GetPageMapUrl())) return address;
    const std::vector<CString> values = ReadValues(address);
    CString path = GetJsonText(GetMember(ParseJson(map->Ask("getPageJSON", values)).value_or(Json::Value()), "url"));
    if (path.empty() && map) path = map->Ask("getPageUrl", values);
    // A path with "aspx?" would be a former link again, and one without a leading slash could run
    // into the host's name.
    if (!map || !path.starts_with('/') || Find(path, "aspx?") >= 0) return address;
    if (!values[0].empty() && Find(address, "&") >= 0)
        map->html_.Evaluate(Format("document.cookie = 'KyroGroup=%s; path=/'", UrlEncode(values[0])));
    return ExpandPlaceholders(kServer + path);
}

// It ends with the frame manager.
CRedirectUrlWnd* CRedirectUrlWnd::Get()
{
    CWnd& manager = *GetFrameMgr();
    // The id is what finds the window again, so no other child of the frame manager may use it;
    // the cast relies on that.
    if (CWnd* const known = manager.GetDlgItem(kWindowId)) return static_cast<CRedirectUrlWnd*>(known);
    auto made = std::make_unique<CRedirectUrlWnd>();
    if (!made->Create({.parent = &manager, .id = kWindowId, .style = WS_CHILD})) return nullptr;
    return &GiveToWindow(std::move(made));
}

bool CRedirectUrlWnd::OnCreate()
{
    html_.SetHtmlExternal(this);
    return html_.Create(*this, kHtmlId);
}

bool CRedirectUrlWnd::LoadPage(const CString& address)
{
    // A loaded page is used again. It is fetched anew only if the address differs, as it does with
    // other user values in it, or if the last attempt ended in a fault.
    if (std::exchange(address_, address) != address || !html_.GetFaultText().empty()) html_.Navigate(address);
    return html_.WaitForDocComplete(kPatience);
}

CString CRedirectUrlWnd::GetValue(Text key, Text)
{
    return key == "APPVERSION" ? GetAppValue(key) : GetUserInfoValue(key);
}

bool CRedirectUrlWnd::OpenInBrowser(Text address)
{
    OpenUrlInBrowser(address);
    return true;
}
