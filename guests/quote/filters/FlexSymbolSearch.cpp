/*
 * Picks the address of a service out of a JSON text that holds one URL for each kind, then puts
 * the login's host in place of the marker in it. An absent text, unreadable JSON or an unknown
 * kind gives a log line and an empty address.
 */
#include "quote/filters/FlexSymbolSearch.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSTypes.h"
#include "KyJSON/KyJSON.h"
#include "base/LoginValues.h"

CString GetFlexSymbolSearchUrl(const CString& json, const CString& kind)
{
    if (json.empty()) {
        MainLog.Warn("FlexSymbolSearchUrl KYS - FlexSymbolSearchUrl IsEmpty()!!!");
        return {};
    }
    Json::Value urls;
    if (!Json::Reader().parse(json, urls)) {
        MainLog.Warn("FlexSymbolSearchUrl Parser Json fail!!");
        return {};
    }
    // The type is asked first, because JsonCpp allows access by name only on an object or null.
    if (urls.isObject() && urls[kind].isString()) return urls[kind].asString();
    MainLog.Warn("FlexSymbolSearchUrl Don't have %s Type Url!!", kind);
    return {};
}

CString BuildFilterBaseUrl()
{
    const CString address = GetFlexSymbolSearchUrl(GetUserExtra("FlexSymbolSearchUrl"), "Query");
    return Replace(address, "[Kyro.ZelkSERVICE]", GetLoginValue(LoginValue::ServiceHost));
}
