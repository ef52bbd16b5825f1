#include "settings/plugins/PluginPart.h"

#include "LmProxy2/Plugins.h"
#include "alerts/touch/AppServices.h"
#include "core/IniFile.h"
#include "kyTrade/DealMgr.h"
#include "program/FrameMgr.h"
#include "resources/commands/Trading.h"

namespace
{
const ProgramPart<CPluginPart> record;

inline constexpr Message<void(CString name)> WM_UNLOADPLUGIN{0x78A};

CString GetQuickTrade() { return Trim(CIniFile("ky.ini").GetString("Plugin", "QuickTrade")); }
} // namespace

void CPluginHostCallback::OnPluginRequest(IZelkPlugin& plugin, int request)
{
    if (target_ && request == Unload) target_->UnloadPlugin(plugin);
}

CPluginPart::CPluginPart(CFrameMgr& manager) : manager_(manager)
{
    callback_.SetTarget(this);
    On(WM_UNLOADPLUGIN, &CPluginPart::OnUnload);
    if (GetQuickTrade().empty()) return;
    On(cmd::CheckQuickTradeAccount, [this] { LoadPlugin(GetQuickTrade()); }).When([] {
        return DealMgr()->IsLoggedIn();
    });
}

bool CPluginPart::LoadPlugin(const CString& name)
{
    if (const auto known = plugins_.find(name); known != plugins_.end()) {
        IZelkPlugin* const object = known->second.object;
        if (object->IsOpen()) PluginUIAction(PluginAction::ShownAgain);
        object->Show(true);
        return true;
    }
    const HINSTANCE library = ::LoadPlugin(name);
    const auto init = FindEntry<ZelkPluginInit>(library, "ZelkPluginInit");
    IZelkPlugin* const object = init ? init(&CAlertAppServices::Get(), &manager_) : nullptr;
    if (!object) return false;
    plugins_[name] = {library, object};
    object->SetCallback(&callback_);
    object->Show(true);
    return true;
}

void CPluginPart::PluginUIAction(PluginAction action, void* data)
{
    for (const auto& [name, plugin] : plugins_)
        if (const auto tell = FindEntry<ZelkPluginUIAction>(plugin.library, "ZelkPluginUIAction"))
            tell(static_cast<int>(action), data);
}

bool CPluginPart::PreTranslateMessage(const Msg& msg)
{
    return std::ranges::any_of(plugins_, [&msg](const auto& each) {
        const auto ask = FindEntry<ZelkPluginPreTranslateMessage>(each.second.library, "ZelkPluginPreTranslateMessage");
        return ask && ask(&msg);
    });
}

// It may ask from inside one of its own operations.
void CPluginPart::UnloadPlugin(const IZelkPlugin& plugin)
{
    for (const auto& [name, known] : plugins_)
        if (known.object == &plugin) PostMessage(manager_.GetSafeHwnd(), WM_UNLOADPLUGIN(name));
}

void CPluginPart::OnUnload(CString name)
{
    if (auto node = plugins_.extract(name)) End(node.mapped());
}

void CPluginPart::End(const Plugin& plugin)
{
    plugin.object->SetCallback(nullptr);
    if (const auto fini = FindEntry<ZelkPluginFini>(plugin.library, "ZelkPluginFini")) fini(plugin.object);
}

void CPluginPart::UnloadAllPlugins()
{
    for (const auto& [name, plugin] : std::exchange(plugins_, {}))
        End(plugin);
}
