#include "services/MgrMsg.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSTypes.h"
#include "LmProxy2/LmProxy.h"
#include "MsgBusProxy/MsgBus.h"
#include "base/AppSettings.h"
#include "base/LoginInfo.h"
#include "base/LoginValues.h"

#include <ranges>

namespace
{
constexpr const char* kBus = "";

MsgDataMode GetDataMode()
{
    const CLoginInfo& login = GetLoginInfo();
    if (login.GetDataMode() != DataMode::Http) return MsgDataMode::Push;
    return login.proxy.httpMethod == HttpMethod::Pull ? MsgDataMode::HttpPull : MsgDataMode::HttpStream;
}

// Some services have reports for a user, under his id filled up with zeros.
std::optional<MsgTopic> FindSpecialTopic(const ITSConfig& config, const CString& user)
{
    const CXmlNode special = config.GetSetting("SpecialMessages");
    const int missing = special.GetInt("KeyLength") - static_cast<int>(user.size());
    if (special.GetAttribute("ID").empty() || missing < 0) return std::nullopt;
    return MsgTopic{special.GetAttribute("ID"), user + CString(missing, '0')};
}

// False: there is nothing to tell.
bool Apply(const LmMsgNotify& notify, CMsgSymbol& symbol)
{
    if (notify.kind == MsgKind::Row || notify.kind == MsgKind::Rows)
        return symbol.UpdateData(notify.first, notify.count);
    if (notify.kind == MsgKind::Reset) symbol.ResetData();
    else symbol.instance = notify.text;
    return true;
}
} // namespace

CMgrMsg::CMgrMsg() : CServiceMgr("MgrMsg")
{
    On(WM_MSGPOSTED, &CMgrMsg::OnNotify);
    On(WM_MSGREPORT, &CMgrMsg::OnReport);
}

CMgrMsg::~CMgrMsg() = default;

bool CMgrMsg::InitPos(IFront& front)
{
    if (!CServiceMgr::InitPos(front)) return false;
    LmMInit(GetSafeHwnd());
    return true;
}

void CMgrMsg::TermPre()
{
    LmMFini();
    sessions_.clear();
    subscriptions_.clear();
}

// --- Connections

void CMgrMsg::ConnectService(const ITSObject& service)
{
    if (!GetAppSettings().connectsMessages) return;
    const ITSConfig& config = service.GetConfig();
    for (AccInfo account : service.GetAccounts()) {
        if (account.messageID.empty()) continue;
        const CString key = account.messageKey.empty() ? account.tradeID : account.messageKey;
        OpenAccount(config.GetID(), account, {account.messageID, key});
        account.kind = AccountKind::Securities;
        if (const auto special = FindSpecialTopic(config, account.userID))
            OpenAccount(config.GetID(), account, *special);
    }
}

void CMgrMsg::OpenAccount(const CString& service, const AccInfo& account, const MsgTopic& topic)
{
    Session& session = sessions_[service];
    session.connections.emplace(topic.id, account.kind);
    if (session.users.emplace(account.userID, topic.id).second) {
        MainLog.Info("Reports of %s from %s, mode %d", service, topic.id, static_cast<int>(GetDataMode()));
        LmMsgConnect({.id = topic.id,
                      .server = account.messageServer,
                      .port = account.messagePort,
                      .mode = GetDataMode(),
                      .service = service,
                      .user = account.userID,
                      .account = account.secondID,
                      .secret = account.password,
                      .text = account.messageText});
    }
    if (session.topics.insert(topic).second)
        AddMsgRef(topic, {service, account.kind, account.tradeID, account.displayName});
}

void CMgrMsg::DisconnectService(const CString& service)
{
    if (service != kBus) Close(service);
}

void CMgrMsg::ConnectBus(const std::vector<MessageChannel>& channels)
{
    RvMsgSetAuth(GetLoginValue(LoginValue::RealTimeKey));
    for (const MessageChannel& channel : channels)
        if (sessions_[kBus].connections.emplace(channel.name, AccountKind::None).second) RvMsgConnect(channel);
}

void CMgrMsg::DisconnectBus() { Close(kBus); }

// What others still have of a closed connection loses its rows: the next login may be another customer's.
void CMgrMsg::Close(const CString& service)
{
    const auto closed = sessions_.extract(service);
    if (!closed) return;
    for (const MsgTopic& topic : closed.mapped().topics)
        RemoveMsgRef(topic);
    std::vector<std::shared_ptr<CMsgSymbol>> orphans;
    for (const CString& id : closed.mapped().connections | std::views::keys) {
        if (IsOpen(id)) continue;
        if (service == kBus) RvMsgDisconnect(id);
        else LmMsgDisconnect(id);
        for (const auto& [topic, subscription] : subscriptions_)
            if (topic.id == id) orphans.push_back(subscription.symbol);
    }
    for (const std::shared_ptr<CMsgSymbol>& orphan : orphans) {
        windows_.Send(WM_MSGNEWS(MsgKind::Closing, *orphan));
        orphan->ResetData();
    }
    TellConnections(MsgStatus::None);
}

bool CMgrMsg::IsOpen(const CString& id) const
{
    return std::ranges::any_of(sessions_,
                               [&id](const auto& session) { return session.second.connections.contains(id); });
}

bool CMgrMsg::IsWatched(const CString& id) const
{
    return std::ranges::any_of(subscriptions_, [&id](const auto& each) { return each.first.id == id; });
}

// A line of the bus stands from the login on, and matters only to who watches accounts.
void CMgrMsg::TellWatching(const CString& id)
{
    const auto bus = sessions_.find(kBus);
    if (bus != sessions_.end() && bus->second.connections.contains(id)) TellConnections(MsgStatus::None);
}

// --- Subscriptions

std::shared_ptr<CMsgSymbol> CMgrMsg::Find(const MsgTopic& topic) const
{
    const auto found = subscriptions_.find(topic);
    return found != subscriptions_.end() ? found->second.symbol : nullptr;
}

bool CMgrMsg::AddMsgRef(const MsgTopic& topic, const MsgOwner& owner)
{
    if (!LmAddMsg(topic.id, topic.key)) return false;
    Subscription& subscription = subscriptions_[topic];
    if (subscription.users++ > 0) {
        TellAllRows(topic);
    } else {
        subscription.symbol = std::make_shared<CMsgSymbol>(topic, owner);
        TellWatching(topic.id);
    }
    return true;
}

void CMgrMsg::RemoveMsgRef(const MsgTopic& topic)
{
    const auto found = subscriptions_.find(topic);
    if (found == subscriptions_.end() || --found->second.users > 0) return;
    LmRemoveMsg(topic.id, topic.key);
    subscriptions_.erase(found);
    TellWatching(topic.id);
}

void CMgrMsg::ResetMsgSymbol(const MsgTopic& topic)
{
    const std::shared_ptr<CMsgSymbol> symbol = Find(topic);
    if (!symbol) return;
    symbol->ResetData();
    symbol->UpdateData(1, LmGetMsgSymbolCount(topic.id, topic.key));
    TellAllRows(topic);
}

void CMgrMsg::TellAllRows(const MsgTopic& topic)
{
    const std::shared_ptr<CMsgSymbol> symbol = Find(topic);
    if (symbol->GetRows().empty()) return;
    symbol->MarkAllChanged();
    windows_.Send(WM_MSGNEWS(MsgKind::Rows, *symbol));
}

// --- What the library tells

void CMgrMsg::OnNotify(LmMsgNotify notify)
{
    if (!IsOpen(notify.id)) return; // it was on its way when the connection closed
    if (notify.kind == MsgKind::Status) return OnStatus(notify);
    const std::shared_ptr<CMsgSymbol> symbol = Find({notify.id, notify.key});
    if (!symbol || !Apply(notify, *symbol)) return;
    const MsgOwner& owner = symbol->GetOwner();
    LmOnMsgNotify(owner.service, owner.accountKind, owner.tradeID, notify);
    windows_.Send(WM_MSGNEWS(notify.kind, *symbol));
}

void CMgrMsg::OnStatus(const LmMsgNotify& notify)
{
    std::vector<MsgOwner> owners;
    for (const auto& [service, session] : sessions_)
        if (session.connections.contains(notify.id)) owners.push_back({service, session.connections.at(notify.id)});
    for (const MsgOwner& owner : owners) {
        LmOnMsgNotify(owner.service, owner.accountKind, {}, notify);
        CMsgSymbol connection({.id = notify.id}, owner);
        connection.status = notify.status;
        windows_.Send(WM_MSGNEWS(MsgKind::Status, connection));
    }
    TellConnections(notify.status);
}

void CMgrMsg::TellConnections(MsgStatus status)
{
    CMsgSymbol all({}, {});
    all.status = status;
    windows_.Send(WM_MSGNEWS(MsgKind::Connections, all));
}

void CMgrMsg::OnReport(CString text)
{
    if (!sessions_.empty()) windows_.Send(WM_MSGREPORT(std::move(text)));
}
