/*
 * Loads the browser engine from its shared library when the first page is asked for, and makes all
 * pages with that one engine.
 */
#include "browser/WebEngine.h"

#include "core/Library.h"
#include "core/Log.h"

#include <QtGlobal>

namespace
{
IWebEngine* engine = nullptr;

IWebEngine* LoadEngine()
{
    // The toolkit has much to say about an engine that comes late and without a graphics card; both are meant.
    const QtMessageHandler talkative =
        qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString&) {});
    CString reason;
    const HINSTANCE library = LoadLibrary(GetProgramFolder() + "/libbrowser_engine.so", &reason);
    void* const start = library ? GetProcAddress(library, "StartWebEngine") : nullptr;
    if (!start) LogLine("The engine for web pages cannot be loaded: " + reason);
    IWebEngine* const started = start ? reinterpret_cast<IWebEngine* (*)()>(start)() : nullptr;
    // Reached after a failed load too, so the silence ends with this function.
    qInstallMessageHandler(talkative);
    return started;
}
} // namespace

WebTrust& GetWebTrust()
{
    static WebTrust trust;
    return trust;
}

std::unique_ptr<IWebPage> MakeWebPage(CWnd& window, IWebPageOwner& owner)
{
    // A failed load leaves the pointer null, so the next page tries again.
    if (!engine) engine = LoadEngine();
    return engine ? engine->MakePage(window, owner, GetWebTrust()) : nullptr;
}

void ForgetWebSession()
{
    // Without an engine there is no session, and none is loaded for this.
    if (engine) engine->ForgetSession();
}
