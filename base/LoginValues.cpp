#include "base/LoginValues.h"

#include "KYSProxy/KYSProxy.h"
#include "RvProxy/RvTypes.h"
#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "base/WebSettings.h"
#include "core/Library.h"
#include "edition/Edition.h"
#include "resources/texts/Program.h"

namespace
{
template <LoginValue value>
CString GetValue()
{
    return GetLoginValue(value);
}

// Of the exchange that has its real-time data; 0 when it has none.
int GetRealTimeID(const CString& exchange) { return ToInt(GetLoginValue(LoginValue::RealTimeExchange, exchange)); }

// What each of the customer's exchanges turns into; empty ones are left out.
CString MapExchanges(CString (*map)(const CString& exchange))
{
    std::vector<CString> mapped;
    for (const CString& exchange : Split(GetValue<LoginValue::Exchanges>(), ","))
        if (CString text = map(exchange); !text.empty()) mapped.push_back(std::move(text));
    return Join(mapped, ",");
}

CString ToName(const CString& exchange) { return CString(GetExchangeSuffix(ToInt(exchange))); }

CString ToBestSource(const CString& exchange)
{
    const int realTime = GetRealTimeID(exchange);
    return realTime != 0 ? std::to_string(realTime) : exchange;
}

CString ToRealTimeSource(const CString& exchange)
{
    constexpr int kFirstDelayed = 10, kLastDelayed = 12; // these are live only through another one
    const bool isDelayed = ToInt(exchange) >= kFirstDelayed && ToInt(exchange) <= kLastDelayed;
    return isDelayed == (GetRealTimeID(exchange) != 0) ? ToBestSource(exchange) : CString();
}

struct NamedValue {
    std::string_view key;
    CString (*get)();
};

constexpr NamedValue kAppValues[] = {
    {"APPVERSION", [] { return CString(kEdition.version); }},
    {"DDESERVERNAME", [] { return CString(text::LinkService); }},
    {"UserPath", GetUserDataFolder},
    {"APPID", [] { return CString(kEdition.id); }},
    {"InstallFolder", GetProgramFolder},
    {"DefaultUserFolder", GetUserFolder},
};

constexpr NamedValue kUserValues[] = {
    {"USERIDFULL", GetValue<LoginValue::FullUserID>},
    {"RvKEY", GetValue<LoginValue::RealTimeKey>},
    {"NEWSAUTH", GetValue<LoginValue::News>},
    {"EXCHAUTH", GetValue<LoginValue::Exchanges>},
    {"RMENUEXCHAUTH", [] { return MapExchanges(ToName); }},
    {"RTEXCHAUTH", [] { return MapExchanges(ToBestSource); }},
    {"REALTIMEEXCHAUTH", [] { return MapExchanges(ToRealTimeSource); }},
    {"FULLMENUKEY", [] { return GetUserExtra("FullMenuKey"); }},
    {"RvINITSTRING", [] { return GetUserExtra("RvInitString"); }},
    {"HTMLKEY", [] { return GetUserExtra("HtmlKey"); }},
    {"FEATURES", [] { return GetUserFeatures(Features::AsTold); }},
    {"DATASET", [] { return GetUserExtra("DataSet"); }},
    {"NewsEmbedAPI", [] { return GetUserExtra("NewsEmbedAPI"); }},
};

CString LookUp(std::span<const NamedValue> values, const CString& key)
{
    const auto found = std::ranges::find(values, key, &NamedValue::key);
    return found != values.end() ? found->get() : CString();
}

// By any of these an address is loaded by https.
bool IsEncrypted(const CString& address)
{
    constexpr std::string_view kSchemes[] = {"https", "ohttps", "http2", "http-f10"};
    const CString scheme = MakeLower(Left(address, Find(address, "://")));
    return std::ranges::count(kSchemes, scheme.substr(0, scheme.find('/'))) > 0;
}

// With its port and with whatever stands before an "@", so that no such address passes for the host alone.
CString GetHost(const CString& address)
{
    const CString rest = Find(address, "://") < 0 ? address : Mid(address, Find(address, "://") + 3);
    return MakeLower(rest.substr(0, rest.find_first_of("/?#")));
}

CString GetGroup(const CString& address)
{
    for (const CString& piece : Split(MakeUpper(address), "&"))
        if (const int at = Find(piece, "A="); at >= 0) return Mid(piece, at + 2);
    return {};
}
} // namespace

CString GetLoginValue(LoginValue value, const CString& key)
{
    CString text;
    KYSGetLoginInfo(value, text, key);
    return Trim(text);
}

CString GetCustomerName()
{
    const CString user = GetLoginValue(LoginValue::FullUserID);
    return user.empty() ? GetLoginInfo().userName : user;
}

CString GetUserExtra(const CString& name)
{
    CString text;
    KYSGetUserExtraValue(name, text);
    return Trim(text);
}

CString GetAppValue(const CString& key) { return LookUp(kAppValues, key); }
CString GetUserInfoValue(const CString& key) { return LookUp(kUserValues, key); }

CString GetUserFeatures(Features form)
{
    const CString features = GetUserExtra("Features");
    if (form == Features::AsTold || features.empty()) return features;
    CString decorated;
    for (const CString& feature : Split(features, ";"))
        if (!feature.empty()) decorated += "@" + (feature == "Fw09" ? "Fw10" : feature);
    return decorated + "@";
}

bool IsTrustedAddress(const CString& address)
{
    std::vector<CString> trusted = Split(GetWebSetting(WebSetting::Hosts), ",");
    trusted.push_back(KYSGetRvSInfo().html);
    const CString host = GetHost(address);
    return IsEncrypted(address) && !host.empty() &&
           std::ranges::any_of(trusted, [&](const CString& each) { return GetHost(Trim(each)) == host; });
}

std::optional<HttpHeaders> GetWebRequestHeaders(const CString& address)
{
    const CString cookie = GetValue<LoginValue::RealTimeKey>(), user = GetValue<LoginValue::UserID>();
    if (!IsTrustedAddress(address) || cookie.empty() || user.empty()) return std::nullopt;

    HttpHeaders headers;
    const auto add = [&headers](const char* name, const CString& value) {
        if (!value.empty() && value.find_first_of("\r\n") == CString::npos) headers.Set(name, value);
    };
    add("KyroGroup", GetGroup(address));
    add("HELPTREE", "1");
    add("Rv-COOKIE", cookie);
    add("KyroUser", user);
    add("KyroUser2", GetValue<LoginValue::FullUserID>());
    add("FullAppVersion", CString(kEdition.version));
    add("RvInitString", GetUserExtra("RvInitString"));
    const CString features = GetUserFeatures(Features::Decorated);
    add("Features", features.empty() ? "@Zelk@" : features);
    const CString dataSet = GetUserSettings("Settings").GetText("DataSet");
    add("DataSet", dataSet.empty() ? CString(text::DefaultDataSet) : dataSet);
    return headers;
}
