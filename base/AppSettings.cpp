#include "base/AppSettings.h"

#include "core/IniFile.h"
#include "edition/Edition.h"

#include <algorithm>

void CAppSettings::Load()
{
    *this = {};
    isTradeLogin = !kEdition.tradeLogin.empty();
    const CIniFile file("ky.ini");
    const auto read = [&file](const char* key, auto& value) {
        value = static_cast<std::remove_reference_t<decltype(value)>>(file.GetInt("App", key, static_cast<int>(value)));
    };
    read("Lang", language);
    read("ShowSplash", showsSplash);
    read("LogLevel", logLevels);
    read("LogPeriod", logPeriod);
    read("PageMode", editsPages);
    read("AccMoveWindow", placesFollowBars);
    read("ConnMsg", connectsMessages);
    read("Edition", edition);
    read("TradeLogin", isTradeLogin);
    read("LogPerformance", logsPerformance);
    read("AddAP", extraFrames);
    read("SystemTimeInterval", systemTimeInterval);
    read("ReuseMemoryTimer", reuseMemoryTimer);
    read("MaximumWorkingSetSize", limitsMemory);
    checksPages = file.GetInt("settings", "CheckSanity", checksPages) != 0; // older installations have them there
    editsSystemPages = file.GetInt("settings", "EditSystemPage", editsSystemPages) != 0;
    read("CheckSanity", checksPages);
    read("EditSystemPage", editsSystemPages);
    extraFrames = std::clamp(extraFrames, 0, 4);
}

CAppSettings& GetAppSettings()
{
    static CAppSettings settings;
    return settings;
}

bool IsModuleEnabled(int module)
{
    const int edition = GetAppSettings().edition;
    return module != kMatchReportModule || (edition != 0 && edition != 4);
}
