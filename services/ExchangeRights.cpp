/*
 * Answers questions about a customer's exchanges from the values of his login, his rights records
 * and the base data of symbols, looking them up anew at each call.
 */
#include "services/ExchangeRights.h"

#include "KYSProxy/KYSProxy.h"
#include "RvProxy/RvProxy.h"
#include "base/LoginValues.h"

#include <algorithm>

int GetLoginKeyValueInt(const CString& key)
{
    return key.empty() ? 0 : ToInt(GetLoginValue(LoginValue::RealTimeExchange, key));
}

// The United States are live only through another source; all others only without one.
bool IsInExchAuthSet(int exchange)
{
    // Empty parts are skipped, so they can't be taken for exchange 0.
    const auto isIt = [exchange](const CString& id) { return !id.empty() && ToInt(id) == exchange; };
    const bool hasOtherSource = GetLoginKeyValueInt(std::to_string(exchange)) != 0;
    return std::ranges::any_of(Split(GetUserInfoValue("EXCHAUTH"), ","), isIt) &&
           hasOtherSource == (exchange == kExchUS);
}

int GetSymbolExchId(const CString& symbol)
{
    // Only the first record counts, and an exchange outside 0 to 35 is answered as 0.
    constexpr int kLastExchange = 35;
    const std::vector<BaseAttr> found = RvGetBaseAttrs(symbol);
    return !found.empty() && found.front().exchange >= 0 && found.front().exchange <= kLastExchange
               ? found.front().exchange
               : 0;
}

bool IsTrustLoginExchangeFlagged()
{
    // Both conditions must hold in the same record.
    return std::ranges::any_of(KYSGetLoginInfoAuth(RightsKind::Exchanges), [](const RightsRecord& right) {
        return ToInt(right.id) == kExchUS && CompareNoCase(right.usRealTimeSign, "Y") == 0;
    });
}
