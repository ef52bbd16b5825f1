#include "services/LoginCache.h"

#include "KYSProxy/KYSProxy.h"
#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/Xml.h"

namespace
{
struct LoginField {
    LoginValue value;
    CString CLoginInfo::*field;
};
constexpr LoginField kFields[] = {
    {LoginValue::Exchanges, &CLoginInfo::exchangeRights},
    {LoginValue::News, &CLoginInfo::newsRights},
    {LoginValue::Applications, &CLoginInfo::applicationRights},
    {LoginValue::DefaultExchanges, &CLoginInfo::defaultExchanges},
    {LoginValue::PushedExchanges, &CLoginInfo::pushedExchanges},
    {LoginValue::LastLogin, &CLoginInfo::lastLogin},
    {LoginValue::FullUserID, &CLoginInfo::fullUserID},
    {LoginValue::ServerTime, &CLoginInfo::serverTime},
    {LoginValue::LogoutTime, &CLoginInfo::logoutTime},
    {LoginValue::RealTimeKey, &CLoginInfo::realTimeKey},
};

// A setting "ExchAuth" holds records between "#", and each its fields between "&".
constexpr std::pair<RightsKind, const char*> kRights[] = {
    {RightsKind::Applications, "App"},
    {RightsKind::Exchanges, "Exch"},
    {RightsKind::News, "News"},
};
constexpr const char* kRightsFields[] = {
    "ID", "StartDate", "EndDate", "Valid", "Substitute", "ExchTitle", "RealExch", "US_RT_SIGN"};
constexpr std::size_t kFewestFields = 4;

CString WriteRecord(const RightsRecord& right)
{
    std::vector<CString> fields = {right.id,
                                   right.startDate,
                                   right.endDate,
                                   right.valid ? "Y" : "N",
                                   right.substitute,
                                   right.exchangeTitle,
                                   right.realExchange,
                                   right.usRealTimeSign};
    for (CString& field : fields)
        field = Replace(Replace(field, "&", "＆"), "#", "＃");
    return Join(fields, "&");
}

void AppendRights(CXmlNode data, const CString& kind)
{
    CXmlNode rights = data.AppendChild(kind + "Auth");
    for (const CString& record : Split(GetUserSettings("Settings").GetText(kind + "Auth"), "#")) {
        const std::vector<CString> fields = Split(record, "&");
        if (fields.size() < kFewestFields) continue;
        CXmlNode right = rights.AppendChild(kind);
        for (std::size_t place = 0; place < std::min(fields.size(), std::size(kRightsFields)); ++place)
            right.SetAttribute(kRightsFields[place], fields[place]);
    }
}
} // namespace

void TakeLoginValues()
{
    CLoginInfo& known = GetLoginInfo();
    for (const LoginField& each : kFields)
        KYSGetLoginInfo(each.value, known.*each.field);
}

// Also none, or those of the customer before would stay.
void SaveRights()
{
    for (const auto& [kind, name] : kRights) {
        std::vector<CString> records;
        for (const RightsRecord& right : KYSGetLoginInfoAuth(kind))
            records.push_back(WriteRecord(right));
        CSettingsKey settings = GetUserSettings("Settings");
        const CString setting = name + CString("Auth");
        if (settings.GetText(setting) != Join(records, "#")) settings.Set(setting, Join(records, "#"));
    }
}

CString SerializeLoginData()
{
    const CLoginInfo& known = GetLoginInfo();
    CXmlNode root = MakeXml("Result");
    CXmlNode data = root.AppendChild("Data");
    data.SetAttribute("Code", 0);
    data.AppendChild("DefExch").SetText(known.defaultExchanges.empty() ? LoadDefaultExchanges()
                                                                       : known.defaultExchanges);
    data.AppendChild("DefExchPush").SetText(known.pushedExchanges);
    data.AppendChild("UserIDFull").SetText(known.fullUserID);
    for (const auto& [kind, name] : kRights)
        AppendRights(data, name);
    return root.ToText();
}

CString LoadDefaultExchanges()
{
    CString contents;
    ReadFile("DefExch.xml", contents);
    std::vector<CString> ids;
    for (const CXmlNode& type : ReadXml(contents).SelectNodes("//Result/Exchange/Type"))
        if (const CString id = Trim(type.GetAttribute("ID")); !id.empty()) ids.push_back(id);
    return ids.empty() ? "1,2,3,4,5,6,7,8,9" : Join(ids, ",");
}
