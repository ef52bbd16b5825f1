/*
 * Fetches a token on a worker thread and opens the partner's page with it in the browser. Open
 * stores the page address and starts the request; the thread answers by posting WM_NEWSTOKEN, so
 * OnToken runs among the window's other messages. A filled page_ marks a request under way and
 * turns further calls of Open away.
 */
#include "program/EmbeddedNews.h"

#include "KyJSON/KyJSON.h"
#include "base/LoginValues.h"
#include "program/Browser.h"
#include "resources/texts/Notices.h"
#include "ui/MessageBox.h"

namespace
{
constexpr Message<void(CString token)> WM_NEWSTOKEN{0x401}; // empty: none came

// Empty unless the text is an object that has this member as a text.
CString ReadMember(const CString& json, const char* name)
{
    Json::Value object;
    try {
        if (!Json::Reader().parse(json, object) || !object.isObject() || !object[name].isString()) return {};
    } catch (const Json::Exception&) { // nested too deeply
        return {};
    }
    return object[name].asString();
}

CString GetAddress(const char* name)
{
    const CString service = GetUserInfoValue("NewsEmbedAPI");
    // The address is lower-cased first, so the placeholder is found in whichever case it came; the
    // value put in keeps its own.
    return Replace(MakeLower(ReadMember(service, name)), "[kyro.newsembed]", ReadMember(service, "NewsEmbed"));
}
} // namespace

CEmbeddedNews::CEmbeddedNews() { On(WM_NEWSTOKEN, &CEmbeddedNews::OnToken); }

CEmbeddedNews::~CEmbeddedNews()
{
    // The request is broken off first, or the wait for the thread could last as long as the reply
    // takes. The thread uses client_ and must end before the members go.
    client_.Cancel();
    request_.Stop(kForever);
    DestroyWindow();
}

bool CEmbeddedNews::IsOffered() { return !GetAddress("TokenAPI").empty() && !GetAddress("TranferWeb").empty(); }

void CEmbeddedNews::Open(CWnd& owner)
{
    constexpr int kPatience = 15'000, kOK = 200;
    if (!page_.empty() || (!GetSafeHwnd() && !Create({.parent = &owner, .style = WS_CHILD}))) return;
    page_ = GetAddress("TranferWeb");
    HttpRequest request{.address = Replace(GetAddress("TokenAPI"), "%s", GetAppValue("APPID")), .timeout = kPatience};
    request.headers.Set("Rv-COOKIE", GetUserInfoValue("RvKEY"));
    request_ = CWorkerThread([this, request, window = GetSafeHwnd()](const CEvent&) {
        const HttpReply reply = client_.Send(request);
        PostMessage(window, WM_NEWSTOKEN(reply.status == kOK ? ReadMember(reply.body, "data") : CString()));
    });
}

void CEmbeddedNews::OnToken(CString token)
{
    // Emptied before the message box, so that Open works again while the box stands.
    const CString page = std::exchange(page_, {});
    if (token.empty()) ShowMessage(GetParent(), text::NewsServiceFailed, MB_ICONEXCLAMATION);
    else OpenUrlInBrowser(Replace(page, "%s", token));
}
