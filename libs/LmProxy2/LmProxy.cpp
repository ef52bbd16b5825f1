/*
 * Keeps the trading services that the configuration files describe and opens each one's plug-in
 * when it is first asked for. LmInitData fills the list, LmpGetTSObject opens a service through
 * Open or returns the object it already has, and LmFini ends everything. Settings are stored in
 * the shared state, from which Open hands them to a new plug-in; the clock, the proxy and the lot
 * sizes also go at once to those already open. The local server must be set before a service that
 * needs it is opened.
 */
#include "LmProxy2/LmProxy.h"

#include "KYLog/KYLog.h"
#include "LmProxy2/Client.h"
#include "LmProxy2/Inside.h"
#include "LmProxy2/LocalServer.h"
#include "LmProxy2/Plugins.h"
#include "LmProxy2/border/TradePlugin.h"
#include "core/Chinese.h"
#include "core/File.h"

namespace
{
constexpr const char* kFolder = "Config\\";

struct Known {
    std::vector<ITSConfig> services;
    std::map<CString, std::shared_ptr<ITSObject>> objects; // of those that were used
    bool isTraditional = false;
    int clockOffset = 0; // seconds that this computer's clock is before the servers'
    CString version;
    int execOrderType = 0;
    CString proxy;
    ILmLotSize* lotSizes = nullptr;
    LmError lastError = LmError::None;
    HWND window;
};
Known known;
std::mutex gate; // for those who change its objects or its window, and for other threads that read them
std::shared_ptr<ILocalServer> localServer;

// The pointer leads into the vector of services, which may move when one is added, so don't keep
// it across LmInitData.
const ITSConfig* FindService(const CString& id)
{
    const auto found = std::ranges::find(known.services, id, &ITSConfig::GetID);
    return found != known.services.end() ? &*found : nullptr;
}

// A plug-in has one object. Two services on it would send their orders to each other's servers.
DUDObject* LoadUnusedPlugin(const CString& name)
{
    auto* const get = FindEntry<decltype(GetTSObject)>(LoadPlugin(name), "GetTSObject");
    DUDObject* plugin = nullptr;
    if (!get || !get(&plugin)) return nullptr;
    // The same pointer under another service means that the plug-in is taken, and the caller
    // reports PluginFailed.
    for (const auto& [id, object] : known.objects)
        if (&object->GetPlugin() == plugin) return nullptr;
    return plugin;
}

// Its port is known only now, and so are the addresses of its pages: they join its file.
void StartLocalServer(const ITSConfig& config)
{
    const CXmlNode settings = ReadXml(localServer ? localServer->Start() : CString());
    // With init data already there, nothing is joined, so the settings can't be added twice.
    if (!settings || config.GetInitData()) return;
    CXmlNode file = config.GetSetting(".");
    file.AppendCopy(settings);
    for (const CXmlNode& view : settings.GetChildren("View"))
        config.GetSetting("Views").AppendCopy(view);
    if (const CXmlNode website = settings.SelectSingleNode("WebLoginPath")) file.AppendCopy(website);
}

LmError Open(const CString& id)
{
    const ITSConfig* const config = FindService(id);
    if (!config) return LmError::NoConfiguration;
    DUDObject* const plugin = LoadUnusedPlugin(config->GetPluginName());
    if (!plugin) return LmError::PluginFailed;
    // This must come before the settings are read, since a local service gets its init data here.
    if (config->IsLocal()) StartLocalServer(*config);
    const CXmlNode settings = config->GetInitData();
    if (settings.SelectSingleNode("StockServer").GetText().empty()) return LmError::NoAddress;
    // The version and the kind of installation reach a plug-in only here, so setting them later
    // has no effect on an open service.
    plugin->SetEncoding(LmGetCodePage(), known.isTraditional);
    plugin->SetMarketFlags(config->GetSupportTrade());
    plugin->SetClientTag(std::to_string(known.execOrderType));
    plugin->SetClientInfo({}, {}, known.version);
    plugin->SetClockOffset(known.clockOffset);
    if (!plugin->Init(settings.ToText())) return LmError::ConfigurationRefused;
    plugin->SetProxy(known.proxy, {});
    plugin->SetLotSizeSource(known.lotSizes);
    // The object is entered only after every step has succeeded. A service that failed stays
    // unknown, and the next LmpGetTSObject tries it again from the start.
    const std::scoped_lock guard(gate);
    known.objects[id] = std::make_shared<ITSObject>(*config, *plugin);
    return LmError::None;
}
} // namespace

void LmSetLocalServer(std::shared_ptr<ILocalServer> server) { localServer = std::move(server); }

void LmInitData(const CString& region)
{
    known.isTraditional = region == "TW";
    for (const FileInfo& file : ListFiles(kFolder + CString("*.xml"))) {
        CString contents;
        ReadFile(kFolder + file.name, contents);
        const CXmlNode root = ReadXml(contents);
        const ITSConfig config(root);
        // Of two files with the same id, the one listed first wins; the other is only logged.
        if (root.GetName() == "TradeService" && !config.GetID().empty() && !FindService(config.GetID()))
            known.services.push_back(config);
        else MainLog.Error("%s%s describes no further trading service", kFolder, file.name);
    }
}

CString LmGetCodePage() { return known.isTraditional ? "big5" : "gb2312"; }

CString ToRegionScript(const CString& text) { return known.isTraditional ? text : ToOwnScript(text); }

void LmSetVersionNum(const CString& version, const CString& prefix) { known.version = prefix + version; }
void LmSetExecOrderType(int type) { known.execOrderType = type; }

void LmpInit(HWND window)
{
    const std::scoped_lock guard(gate);
    known.window = window;
}

// Only the window is forgotten. The services stay open until LmFini.
void LmpFini() { LmpInit({}); }

void LmFini()
{
    // The order matters. Orders get their time to leave before the plug-ins are released, and the
    // background work is awaited while the objects it may refer to still exist.
    LetOrdersLeave();
    for (const auto& [id, object] : known.objects)
        object->GetPlugin().Release();
    // The gate is not held yet: work that calls LmpPostNotify would wait for it, and this wait
    // would never end.
    AwaitBackground();
    const std::scoped_lock guard(gate);
    known = {};
}

std::vector<ITSConfig> LmpGetTSInfo() { return known.services; }

std::shared_ptr<ITSObject> LmpGetTSObject(const CString& service)
{
    // Each call sets the last error anew, so a success clears an earlier failure.
    known.lastError = known.objects.contains(service) ? LmError::None : Open(service);
    if (known.lastError == LmError::None) return known.objects[service];
    MainLog.Error("The trading service %s can't be used: error %d", service, static_cast<int>(known.lastError));
    return nullptr;
}

std::shared_ptr<ITSObject> LmpFindTSObject(const CString& service)
{
    // Unlike LmpGetTSObject this opens nothing and takes the gate, which lets other threads call
    // it.
    const std::scoped_lock guard(gate);
    const auto found = known.objects.find(service);
    return found != known.objects.end() ? found->second : nullptr;
}

LmError LmGetLastError() { return known.lastError; }

void LmSetServerTime(CTime now)
{
    if (now == CTime()) return;
    // Positive when this computer is ahead: 12:00:05 here and 12:00:00 at the server give 5.
    known.clockOffset = static_cast<int>(CTime::GetCurrentTime().GetTime() - now.GetTime());
    for (const auto& [id, object] : known.objects)
        object->GetPlugin().SetClockOffset(known.clockOffset);
}

void LmSetProxy(const CString& address)
{
    known.proxy = address;
    for (const auto& [id, object] : known.objects)
        object->GetPlugin().SetProxy(address, {});
}

void SetILmLotSize(ILmLotSize* source)
{
    known.lotSizes = source;
    for (const auto& [id, object] : known.objects)
        object->GetPlugin().SetLotSizeSource(source);
}

void LmpCheckServices()
{
    // The plug-in's number for each group of servers, with the kind of account whose windows are
    // told about it.
    constexpr std::pair<int, AccountKind> kGroups[] = {
        {2, AccountKind::Securities}, {4, AccountKind::Futures}, {5, AccountKind::HongKong}};
    for (const auto& [id, object] : known.objects) {
        if (object->GetState() != TradeState::Ready) continue;
        DUDObject& plugin = object->GetPlugin();
        for (const auto& [group, kind] : kGroups) {
            if (plugin.IsResetDue(group)) LmpPostNotify({LmTradeNotify::Kind::Connection, id, kind});
            // The check may wait for a server, so each group has a thread of its own. The plug-in
            // is captured by reference, which relies on LmFini awaiting this work before it drops
            // the objects.
            RunInBackground([&plugin, group] { plugin.CheckConnection(group); });
        }
    }
}

void LmpPostNotify(LmTradeNotify notify)
{
    // The window is read under the gate because LmpInit and LmpFini may change it while another
    // thread posts.
    const std::scoped_lock guard(gate);
    PostMessage(known.window, WM_LMPOSTED(std::move(notify)));
}
