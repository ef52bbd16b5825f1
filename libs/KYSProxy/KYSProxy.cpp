#include "KYSProxy/KYSProxy.h"

#include "KYSProxy/Directory.h"
#include "KYSProxy/Inside.h"
#include "core/Xml.h"
#include "kyUtil/ExchAuth.h"
#include "kyUtil/JobWorker.h"
#include "resources/texts/Login.h"

#include <limits>

namespace
{
struct Known {
    HWND manager;
    CString client;

    int login = 0; // counts them, so that what comes late from an earlier one can be told apart
    bool isLoggedIn = false;
    CEvent cancelled{CEvent::Reset::ByHand};
    CString lastError;

    LoginData data;
    std::size_t group = 0;
    std::map<CString, CString> tradeValues;
    std::map<CString, CString> answerValues;

    std::vector<InstalledApplication> installed;
    unsigned lastMessage = 0;
    std::map<LoginEvent, std::vector<UpdateItem>> updates;

    ConnectState connectState = ConnectState::LoggedOut;
    AppInitState initState = AppInitState::None;
};
Known known;
std::mutex gate; // guards it

std::shared_ptr<IDirectory> directory;
CJobWorker worker; // all calls of the directory, one after the other

// Somebody who waits is answered also when nothing is new.
void AskForUpdates(LoginEvent kind, bool isAwaited)
{
    UpdateQuery query{.kind = kind};
    {
        const std::scoped_lock guard(gate);
        query.installed = known.installed;
        query.lastMessage = known.lastMessage;
    }
    std::vector<UpdateItem> items = directory->GetUpdates(query);
    const std::scoped_lock guard(gate);
    if (items.empty() && !isAwaited) return;
    known.updates[kind] = std::move(items);
    PostMessage(known.manager, WM_LOGINEVENT(kind));
}

bool IsUpdate(LoginEvent event)
{
    return event == LoginEvent::NewConfiguration || event == LoginEvent::NewVersion || event == LoginEvent::NewMessages;
}

void TellEvent(LoginEvent event, int login)
{
    {
        const std::scoped_lock guard(gate);
        if (login != known.login || !known.isLoggedIn) return;
        if (!IsUpdate(event)) return PostMessage(known.manager, WM_LOGINEVENT(event));
    }
    AskForUpdates(event, false);
}

// Tells events in the order of the calls: none of a login comes before its outcome.
class Receiver final : public IDirectoryReceiver
{
public:
    void OnEvent(LoginEvent event) override
    {
        const std::scoped_lock guard(gate);
        worker.Post([event, login = known.login] { TellEvent(event, login); });
    }
};
Receiver receiver;

CString GetValue(const LoginData& data, LoginValue value)
{
    const auto found = data.values.find({value, ""});
    return found != data.values.end() ? found->second : CString();
}

// The notices up to this one are no news. All bits set: there is none.
unsigned GetLastMessage(const LoginData& data)
{
    const unsigned sequence = static_cast<unsigned>(ToInt64(GetValue(data, LoginValue::MessageSequence)));
    return sequence == std::numeric_limits<unsigned>::max() ? 0 : sequence;
}

// False when nobody waits for this login any more.
bool TakeAnswer(LoginAnswer&& answer, int login, HWND window)
{
    const std::scoped_lock guard(gate);
    if (login != known.login) return false;
    known.isLoggedIn = answer.status == LoginStatus::Accepted;
    known.lastError = std::move(answer.reason);
    if (known.isLoggedIn) {
        known.data = std::move(answer.data);
        known.group = 0;
        SetLoginTradingDates(known.data.tradingDates);
        known.lastMessage = GetLastMessage(known.data);
    }
    PostMessage(window, WM_LOGINSTATUS(answer.status));
    return known.isLoggedIn;
}

void RunLogin(const LoginRequest& request, int login, const CEvent& cancelled, HWND window)
{
    LoginAnswer answer = directory->Login(request, receiver, cancelled);
    // Without a single exchange there is nothing to show: that is no login.
    if (answer.status == LoginStatus::Accepted && Trim(GetValue(answer.data, LoginValue::Exchanges)).empty()) {
        directory->Logout();
        answer.status = LoginStatus::NoRights;
    }
    if (!TakeAnswer(std::move(answer), login, window)) return;
    AskForUpdates(LoginEvent::NewConfiguration, false);
}

// A value that follows the server group, or none.
std::optional<CString> FindGroupValue(LoginValue value)
{
    const std::vector<ServerGroup>& groups = known.data.groups;
    if (groups.empty()) return std::nullopt;
    const auto join = [&](CString ServerGroup::*part) {
        std::vector<CString> parts;
        for (const ServerGroup& group : groups)
            parts.push_back(group.*part);
        return Join(parts, ";");
    };
    switch (value) {
    case LoginValue::ServerGroup: return groups[known.group].id;
    case LoginValue::ServerGroupName: return groups[known.group].name;
    case LoginValue::ServerGroups: return join(&ServerGroup::id);
    case LoginValue::ServerGroupNames: return join(&ServerGroup::name);
    case LoginValue::ServiceHost: return groups[known.group].host;
    default: return std::nullopt;
    }
}

bool Find(const std::map<CString, CString>& values, const CString& name, CString& text)
{
    const std::scoped_lock guard(gate);
    const auto value = values.find(name);
    if (value == values.end()) return false;
    text = value->second;
    return true;
}

void Fill(std::map<CString, CString>& values, const CString& xml)
{
    const CXmlNode root = ParseXml(xml);
    const std::scoped_lock guard(gate);
    values.clear();
    for (const CXmlNode& value : root.GetChildren())
        values[value.GetName()] = value.GetText();
}
} // namespace

void PostKYSNotify(KYSNotify notify)
{
    const std::scoped_lock guard(gate);
    PostMessage(known.manager, WM_KYSNOTIFY(std::move(notify)));
}

void KYSInit(std::shared_ptr<IDirectory> newDirectory, const CString& client)
{
    directory = std::move(newDirectory);
    known.client = client;
    known.data.values[{LoginValue::FullUserID, ""}]; // asked for before anybody has logged in
    CDirectoryExchAuthUtil::SetReader([](int value, const CString& key) {
        CString text;
        KYSGetLoginInfo(static_cast<LoginValue>(value), text, key);
        return text;
    });
    worker.Start();
}

CString KYSGetClient() { return known.client; }

void KYSSetNotify(HWND window)
{
    const std::scoped_lock guard(gate);
    known.manager = window;
}

void KYSFini()
{
    KYSLogout();
    worker.Stop();
    if (directory) directory->Logout();
    directory.reset();
    CDirectoryExchAuthUtil::SetReader(nullptr);
    ForgetTradingServices();
    known = {};
}

bool KYSLogin(HWND window, const LoginRequest& request)
{
    if (!directory) return false;
    KYSLogout();
    const std::scoped_lock guard(gate);
    known.isLoggedIn = true;
    known.cancelled = CEvent(CEvent::Reset::ByHand);
    LoginRequest complete = request;
    complete.client = known.client;
    worker.Post([complete = std::move(complete), login = ++known.login, cancelled = known.cancelled, window] {
        RunLogin(complete, login, cancelled, window);
    });
    return true;
}

bool KYSIsLogin()
{
    const std::scoped_lock guard(gate);
    return known.isLoggedIn;
}

void KYSLogout(HWND window)
{
    const std::scoped_lock guard(gate);
    if (!std::exchange(known.isLoggedIn, false)) return;
    ++known.login;
    known.cancelled.SetEvent();
    worker.Post([] { directory->Logout(); });
    PostMessage(window, WM_LOGINSTATUS(LoginStatus::LoggedOut));
}

bool KYSChangePwd(const CString& password)
{
    constexpr int kPatience = 30'000;
    struct Answer {
        CEvent hasCome;
        bool isChanged = false;
    };
    if (!KYSIsLogin()) return false;
    const auto answer = std::make_shared<Answer>();
    {
        const std::scoped_lock guard(gate);
        known.lastError = text::PasswordOutcomeUnknown;
    }
    worker.Post([answer, password] {
        CString reason;
        answer->isChanged = directory->ChangePassword(password, reason);
        const std::scoped_lock guard(gate);
        known.lastError = reason;
        answer->hasCome.SetEvent();
    });
    return WaitForAny({answer->hasCome}, kPatience) == 0 && answer->isChanged;
}

CString KYSLastError()
{
    const std::scoped_lock guard(gate);
    return known.lastError;
}

ConnectState KYSGetConnState() { return known.connectState; }
void KYSSetConnState(ConnectState state) { known.connectState = state; }
AppInitState KYSGetAppInitState() { return known.initState; }
void KYSAppInitState(AppInitState state) { known.initState = state; }

bool KYSGetLoginInfo(LoginValue value, CString& text, const CString& key)
{
    const std::scoped_lock guard(gate);
    const auto found = known.data.values.find({value, key});
    const std::optional<CString> answer =
        found != known.data.values.end() ? std::optional(found->second) : FindGroupValue(value);
    if (answer) text = *answer;
    return answer.has_value();
}

void KYSSetUserInfo(LoginValue value, const CString& text, const CString& key)
{
    const std::scoped_lock guard(gate);
    known.data.values[{value, key}] = text;
}

std::vector<RightsRecord> KYSGetLoginInfoAuth(RightsKind kind)
{
    const std::scoped_lock guard(gate);
    return known.data.rights[kind];
}

bool KYSGetUserExtraValue(const CString& name, CString& text) { return Find(known.data.userValues, name, text); }
bool KYSGetTradeExtraValue(const CString& name, CString& text) { return Find(known.tradeValues, name, text); }
bool KYSGetExtraValue(const CString& name, CString& text) { return Find(known.answerValues, name, text); }
void KYSSetUserExtra(const CString& xml) { Fill(known.data.userValues, xml); }
void KYSSetTradeExtra(const CString& xml) { Fill(known.tradeValues, xml); }
void KYSSetExtra(const CString& xml) { Fill(known.answerValues, xml); }

void KYSDefaultLogin(const CString& xml)
{
    LoginData data = ReadLoginData(ParseXml(xml).SelectSingleNode("Data"));
    const std::scoped_lock guard(gate);
    known.data = std::move(data);
    known.data.values[{LoginValue::FullUserID, ""}];
}

RvServerInfo KYSGetRvSInfo()
{
    const std::scoped_lock guard(gate);
    return known.data.groups.empty() ? RvServerInfo() : known.data.groups[known.group].servers;
}

NelmInfo KYSGetNelmInfo()
{
    const std::scoped_lock guard(gate);
    return known.data.verification;
}

bool KYSServerGroupDefault()
{
    const std::scoped_lock guard(gate);
    known.group = 0;
    return !known.data.groups.empty();
}

bool KYSServerGroupNext(const CString& name)
{
    const std::scoped_lock guard(gate);
    const std::vector<ServerGroup>& groups = known.data.groups;
    if (groups.empty()) return false;
    const auto wanted =
        std::ranges::find_if(groups, [&](const ServerGroup& group) { return group.id == name || group.name == name; });
    if (!name.empty() && wanted == groups.end()) return false;
    known.group = name.empty() ? (known.group + 1) % groups.size() : static_cast<std::size_t>(wanted - groups.begin());
    return true;
}

bool IsOfSymbolLists(const KYSNotify& notify)
{
    const auto* const command = std::get_if<KYSCommand>(&notify);
    return command && (command->event == ProgramEvent::SymbolListsChanged ||
                       command->event == ProgramEvent::SymbolListCountChanged);
}

void KYSCall(ProgramEvent event, const CString& text) { PostKYSNotify(KYSCommand{event, TrimRight(text)}); }

void KYSSetInstalled(std::vector<InstalledApplication> installed)
{
    const std::scoped_lock guard(gate);
    known.installed = std::move(installed);
}

void KYSVersionCheck()
{
    worker.Post([] { AskForUpdates(LoginEvent::NewVersion, true); });
}

void KYSMessageConfirm(unsigned sequence)
{
    const std::scoped_lock guard(gate);
    if (sequence <= known.lastMessage) return;
    known.lastMessage = sequence;
    if (known.isLoggedIn) worker.Post([sequence] { directory->ConfirmMessages(sequence); });
}

std::vector<UpdateItem> KYSGetUpdateInfo(LoginEvent kind)
{
    const std::scoped_lock guard(gate);
    return known.updates[kind];
}
