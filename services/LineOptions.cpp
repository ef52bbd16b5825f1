#include "services/LineOptions.h"

#include "KYSProxy/KYSProxy.h"
#include "base/LoginInfo.h"
#include "base/LoginValues.h"
#include "core/IniFile.h"
#include "edition/Language.h"

namespace
{
int GetUserNumber(const char* name, int missing)
{
    const CString text = GetUserExtra(name);
    return text.empty() ? missing : ToInt(text);
}
} // namespace

FeedOptions GetLineOptions()
{
    const CIniFile file("ky.ini");
    const auto read = [&file](const char* name, int missing) {
        return GetUserNumber(name, file.GetInt("RT", name, missing));
    };
    FeedOptions options{.client = KYSGetClient(),
                        .dataSet = GetLoginInfo().dataSet,
                        .region = GetAppRegionCode(),
                        .database = KYSGetRvSInfo().database};
    const int forcedVersion = file.GetInt("App", "BruxRTVersion", -1);
    options.version = forcedVersion != -1 ? forcedVersion : GetUserNumber("RTVer", 0);
    if (const CString time = GetLoginValue(LoginValue::DataMode); !time.empty()) options.detectTime = ToInt(time);
    options.echoes = read("Echo", options.echoes) > 0;
    options.echoPeriod = read("EchoPeriod", options.echoPeriod);
    options.noDelay = read("NoDelay", options.noDelay) > 0;
    options.monitorSymbol = file.GetString("RT", "Monitor");

    const std::vector<CString> periods = Split(GetLoginValue(LoginValue::PullPeriods), ",");
    for (std::size_t place = 0; const CString& name : Split(GetLoginValue(LoginValue::Exchanges), ",")) {
        const int exchange = ToInt(name);
        if (const int level = ToInt(GetLoginValue(LoginValue::RealTimeExchange, Trim(name))); level != 0)
            options.exchangeLevels[exchange] = level;
        const int period = place < periods.size() ? ToInt(periods[place++]) : -1;
        if (exchange > 0 && period >= 0) options.pullPeriods[exchange] = period;
    }
    return options;
}
