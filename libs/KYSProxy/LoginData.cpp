#include "KYSProxy/Directory.h"

#include "core/Xml.h"

namespace
{
struct ValueName {
    const char* element;
    LoginValue value;
};
constexpr ValueName kValues[] = {
    {"Exch", LoginValue::Exchanges},
    {"News", LoginValue::News},
    {"App", LoginValue::Applications},
    {"LastAuthTime", LoginValue::LastLogin},
    {"RvKey", LoginValue::RealTimeKey},
    {"DefExch", LoginValue::DefaultExchanges},
    {"DefExchPush", LoginValue::PushedExchanges},
    {"SysMsgSeq", LoginValue::MessageSequence},
    {"UserIDFull", LoginValue::FullUserID},
    {"PullFreq", LoginValue::PullPeriods},
    {"TopMenu", LoginValue::TopMenus},
    {"ServerTime", LoginValue::ServerTime},
    {"AutoLogoutTime", LoginValue::LogoutTime},
};

struct RightsName {
    const char* element;
    const char* record;
    RightsKind kind;
};
constexpr RightsName kRights[] = {
    {"ExchAuth", "Exch", RightsKind::Exchanges},
    {"NewsAuth", "News", RightsKind::News},
    {"AppAuth", "App", RightsKind::Applications},
};

std::vector<RightsRecord> ReadRights(const CXmlNode& rights, const char* name)
{
    std::vector<RightsRecord> records;
    for (const CXmlNode& record : rights.GetChildren(name)) {
        records.push_back({
            .id = record.GetAttribute("ID"),
            .startDate = record.GetAttribute("StartDate"),
            .endDate = record.GetAttribute("EndDate"),
            .valid = record.GetAttribute("Valid") == "Y",
            .substitute = record.GetAttribute("Substitute"),
            .exchangeTitle = record.GetAttribute("ExchTitle"),
            .realExchange = record.GetAttribute("RealExch"),
            .usRealTimeSign = record.GetAttribute("US_RT_SIGN"),
        });
    }
    return records;
}

bool ReadServer(const CString& name, const CString& text, RvServerInfo& servers)
{
    if (name == "HTMLServer") servers.html = text;
    else if (name == "DBServer") servers.database = text;
    else if (name == "RTServer") servers.push = text;
    else if (name == "RTServerPull") servers.pull = text;
    else if (name == "RTPort") servers.pushPort = ToInt(text);
    else return false;
    return true;
}
} // namespace

LoginData ReadLoginData(const CXmlNode& data)
{
    LoginData read;
    ServerGroup group;
    for (const CXmlNode& child : data.GetChildren()) {
        const CString name = child.GetName();
        const auto value = std::ranges::find(kValues, name, &ValueName::element);
        const auto rights = std::ranges::find(kRights, name, &RightsName::element);
        if (value != std::end(kValues)) {
            read.values[{value->value, ""}] = child.GetText();
        } else if (rights != std::end(kRights)) {
            read.rights[rights->kind] = ReadRights(child, rights->record);
        } else if (name == "HelpSite") {
            for (const CXmlNode& site : child.GetChildren("App"))
                read.values[{LoginValue::Help, site.GetAttribute("ID")}] = site.GetAttribute("Help");
        } else if (!ReadServer(name, child.GetText(), group.servers)) {
            read.userValues[name] = child.GetText();
        }
    }
    read.groups.push_back(std::move(group));
    return read;
}
