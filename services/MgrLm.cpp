#include "services/MgrLm.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Client.h"
#include "base/LoginInfo.h"
#include "core/IniFile.h"
#include "core/UrlText.h"
#include "edition/Language.h"
#include "resources/edition/Edition.h"
#include "resources/texts/Login.h"
#include "services/Front.h"
#include "services/MgrMsg.h"
#include "services/ServiceUIDStore.h"
#include "services/TradeSvcConfig.h"

namespace
{
TextId GetErrorText(LmError error)
{
    switch (error) {
    case LmError::NoAddress: return text::NoTradingAddress;
    case LmError::ConfigurationRefused: return text::BrokerSettingsFailed;
    case LmError::PluginFailed: return text::TradingModuleFailed;
    default: return text::NoTradingSettings;
    }
}

// Empty for the system's own.
CString GetProxyAddress(const CProxySetting& proxy)
{
    if (proxy.isAutomatic || proxy.host.empty()) return {};
    const auto encode = [](const CString& text) { return Replace(UrlEncode(text), "+", "%20"); };
    const CString login = proxy.needsLogin ? encode(proxy.user) + ":" + encode(proxy.password) + "@" : "";
    return Format("http://%s%s:%d", login, proxy.host, proxy.port);
}
} // namespace

struct CMgrLm::Service {
    explicit Service(const ITSConfig& from) : config(from), settings(from) {}

    const ITSConfig config;
    CTradeSvcConfig settings;
    CServiceUIDStore users;
    std::shared_ptr<ITSObject> object; // from its first use on
};

CMgrLm::CMgrLm(CMgrMsg& messages) : CServiceMgr("MgrLm2"), messages_(messages) { On(WM_LMPOSTED, &CMgrLm::OnLmNotify); }

CMgrLm::~CMgrLm() = default;

InitResult CMgrLm::InitPre()
{
    LmSetVersionNum(CString(kEdition.version), "ZT-");
    LmSetExecOrderType(CIniFile("ky.ini").GetInt("App", "ExecOrder", 0));
    LmInitData(GetAppRegionCode());
    return InitResult::Ready;
}

bool CMgrLm::InitPos(IFront& front)
{
    if (!CServiceMgr::InitPos(front)) return false;
    LmpInit(GetSafeHwnd());
    for (const ITSConfig& config : LmpGetTSInfo())
        services_.push_back(std::make_unique<Service>(config));
    return true;
}

void CMgrLm::TermPre()
{
    services_.clear();
    LmpFini();
}

void CMgrLm::TermPos() { LmFini(); }

// --- The services

int CMgrLm::GetServiceCount() const { return static_cast<int>(services_.size()); }

CMgrLm::Service* CMgrLm::GetService(int index) const
{
    return index >= 0 && index < GetServiceCount() ? services_[index].get() : nullptr;
}

int CMgrLm::FindServiceIndex(const CString& tsid) const
{
    for (int index = 0; index < GetServiceCount(); ++index)
        if (GetServiceTSID(index) == tsid) return index;
    return -1;
}

CString CMgrLm::GetServiceTSID(int index) const
{
    const Service* const service = GetService(index);
    return service ? service->config.GetID() : CString();
}

CString CMgrLm::GetServiceName(int index) const
{
    const Service* const service = GetService(index);
    return service ? service->config.GetName() : CString();
}

const CTradeSvcConfig* CMgrLm::GetTradeSvcConfig(const CString& tsid) const
{
    const Service* const service = GetService(FindServiceIndex(tsid));
    return service ? &service->settings : nullptr;
}

CServiceUIDStore* CMgrLm::GetUIDStore(int index) const
{
    Service* const service = GetService(index);
    return service ? &service->users : nullptr;
}

bool CMgrLm::InitTSObject(int index)
{
    LmSetProxy(GetProxyAddress(GetLoginInfo().proxy));
    const std::shared_ptr<ITSObject> object = LmpGetTSObject(GetServiceTSID(index));
    lastError_ = object ? CString() : CString(GetErrorText(LmGetLastError()));
    if (!object) return false;
    Service& service = *GetService(index);
    if (!service.object) service.settings = CTradeSvcConfig(object->GetConfig()); // a local server has added to it
    service.object = object;
    return true;
}

ITSObject* CMgrLm::GetTSObject(int index) const
{
    const Service* const service = GetService(index);
    return service ? service->object.get() : nullptr;
}

// --- Their states

TradeState CMgrLm::TradeConnState(int index) const
{
    const ITSObject* const object = GetTSObject(index);
    return object ? object->GetState() : TradeState::Disconnected;
}

void CMgrLm::SetTradeConnState(int index, TradeState state)
{
    ITSObject* const object = GetTSObject(index);
    if (!object || object->GetState() == state) return;
    const CString tsid = GetServiceTSID(index);
    MainLog.Info("The trading service %s has the state %d", tsid, static_cast<int>(state));
    object->SetState(state);
    if (state == TradeState::Ready) {
        // One for all markets has a list for each of them as soon as its holdings come.
        for (const AccInfo& account : object->GetAccounts())
            if (account.kind != AccountKind::Any)
                KYSAddTSAccount(tsid, static_cast<int>(account.kind), account.tradeID);
        KYSSetTSStatus(tsid, true);
        messages_.ConnectService(*object);
    } else if (state == TradeState::Disconnected) {
        messages_.DisconnectService(tsid);
        object->ResetAccounts();
        KYSClearTSAccount(tsid);
        KYSSetTSStatus(tsid, false);
    }
    if (state != TradeState::Connected) {
        const ConnectState shown = state == TradeState::Ready ? ConnectState::LoggedIn : ConnectState::LoggedOut;
        GetFront().AddCommLog(Connection::Reports, tsid + " " + GetConnectionStateText(shown));
    }
    KYSCall(ProgramEvent::ConnectionState, Format("%d %s", static_cast<int>(state), tsid));
}

void CMgrLm::OnLmNotify(LmTradeNotify notify)
{
    if (TradeConnState(FindServiceIndex(notify.service)) != TradeState::Disconnected) windows_.Send(WM_LMNEWS(notify));
}
