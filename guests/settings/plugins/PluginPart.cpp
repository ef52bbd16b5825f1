#include "settings/plugins/PluginPart.h"

#include "LmProxy2/Plugins.h"
#include "alerts/touch/AppServices.h"
#include "alerts/touch/QuoteUtil.h"
#include "core/IniFile.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "program/FrameMgr.h"
#include "resources/commands/Trading.h"
#include "resources/texts/Program.h"
#include "services/KywMgr.h"
#include "trade/touch/TouchRights.h"
#include "ui/MessageBox.h"

namespace
{
const ProgramPart<CPluginPart> record;

inline constexpr Message<void(CString name)> WM_UNLOADPLUGIN{0x78A};
inline constexpr Message<void()> WM_ASKTRADEPLUGIN{0x78B};

CString GetQuickTrade() { return Trim(CIniFile("ky.ini").GetString("Plugin", "QuickTrade")); }

bool HasStockAccount()
{
    return std::ranges::count(CAppTradeServices().ListAccounts(), AccountKind::Securities, &AccInfo::kind) > 0;
}
} // namespace

void CPluginHostCallback::OnPluginRequest(IZelkPlugin& plugin, int request)
{
    if (target_ && request == Unload) target_->UnloadPlugin(plugin);
}

CPluginPart::CPluginPart(CFrameMgr& manager) : manager_(manager)
{
    callback_.SetTarget(this);
    On(WM_UNLOADPLUGIN, &CPluginPart::OnUnload);
    On(WM_KYSNEWS, &CPluginPart::OnKysNews);
    On(WM_RVNOTIFY, &CPluginPart::OnRvNotify);
    On(WM_ASKTRADEPLUGIN, &CPluginPart::RunTradingPluginCmd);
    if (GetQuickTrade().empty()) return;
    // Only with an account that may have smart orders.
    const auto load = [] {
        if (GetFrameMgr()) GetFrameMgr()->FindPart<CPluginPart>()->LoadPlugin(GetQuickTrade());
    };
    On(cmd::CheckQuickTradeAccount, [load] { CTouchRights::Ask(load); }).When([] { return DealMgr()->IsLoggedIn(); });
}

void CPluginPart::OnProgramStart() { GetServices()->GetMgrKys().AddNotifyWnd(manager_.GetSafeHwnd()); }

void CPluginPart::OnKysNews(const KYSNotify& notify)
{
    const auto* const service = std::get_if<TradingServiceState>(&notify);
    if (!service) return;
    if (service->connected) PostMessage(manager_.GetSafeHwnd(), WM_ASKTRADEPLUGIN());
    PluginUIAction(service->connected ? PluginAction::LoggedInToTrade : PluginAction::LoggedOutOfTrade);
}

int CPluginPart::OnRvNotify(const RvNotify& notify)
{
    RvNotify copy = notify;
    if (notify.code == RvCode::ZelkTradeInfoChange) PluginUIAction(PluginAction::TradeInfoChanged, &copy);
    return 0;
}

// The brokerage may have a newer one, and the one that is here may want to open.
void CPluginPart::RunTradingPluginCmd()
{
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION | MB_TOPMOST;
    if (GetQuickTrade().empty() || !DealMgr()->IsLoggedIn()) return;
    const auto ask = FindEntry<entry::ZelkPluginCmd>(::LoadPlugin(GetQuickTrade()), "ZelkPluginCmd");
    if (!ask) return;
    const CString user = CAlertQuoteUtil::GetTradeLoginUserID();
    const bool wantsToOpen = ask(static_cast<int>(PluginQuestion::WantsToOpen), user.c_str()) != 0;
    CAlertQuoteUtil::SetPluginVersion(ask(static_cast<int>(PluginQuestion::Version), user.c_str()));
    if (!wantsToOpen || !HasStockAccount() || CAlertQuoteUtil::CheckPluginUpdate(manager_.GetActiveFrame())) return;
    const DialogResult answer = ShowMessage(manager_.GetActiveFrame(), text::PluginLeadsOutside, kQuestion);
    if (answer == DialogResult::Yes && DealMgr()->IsLoggedIn()) LoadPlugin(GetQuickTrade());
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
    const auto init = FindEntry<entry::ZelkPluginInit>(library, "ZelkPluginInit");
    IZelkPlugin* const object = init ? init(&CAlertAppServices::Get(), &manager_) : nullptr;
    if (!object) return false;
    plugins_[name] = {library, object};
    GetServices()->GetMgrRv().AddNotifyWnd(manager_.GetSafeHwnd());
    object->SetCallback(&callback_);
    object->Show(true);
    return true;
}

void CPluginPart::PluginUIAction(PluginAction action, void* data)
{
    for (const auto& [name, plugin] : plugins_)
        if (const auto tell = FindEntry<entry::ZelkPluginUIAction>(plugin.library, "ZelkPluginUIAction"))
            tell(static_cast<int>(action), data);
}

bool CPluginPart::PreTranslateMessage(const Msg& msg)
{
    return std::ranges::any_of(plugins_, [&msg](const auto& each) {
        const auto ask =
            FindEntry<entry::ZelkPluginPreTranslateMessage>(each.second.library, "ZelkPluginPreTranslateMessage");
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
    if (const auto fini = FindEntry<entry::ZelkPluginFini>(plugin.library, "ZelkPluginFini")) fini(plugin.object);
}

void CPluginPart::UnloadAllPlugins()
{
    for (const auto& [name, plugin] : std::exchange(plugins_, {}))
        End(plugin);
}
