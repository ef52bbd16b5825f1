#include "services/ExchangeRights.h"

#include "KYSProxy/KYSProxy.h"
#include "RvProxy/RvTypes.h"

#include <gtest/gtest.h>

namespace
{
TEST(ExchangeRights, HangOnTheSourceOfAnExchangesData)
{
    struct Case {
        int exchange;
        int source;
        bool isLive;
    };
    constexpr Case kCases[] = {
        {kExchTW, 0, true},
        {kExchTW, 21, false},
        {kExchHK, 0, false}, // not among his exchanges
        {kExchUS, 0, false},
        {kExchUS, 40, true},
        {kExchSH, 60 + kExchSH, false},
    };
    KYSSetUserInfo(LoginValue::Exchanges, Format("%d,%d,%d", int{kExchTW}, int{kExchUS}, int{kExchSH}));
    for (const auto& [exchange, source, isLive] : kCases) {
        KYSSetUserInfo(LoginValue::RealTimeExchange, std::to_string(source), std::to_string(exchange));
        EXPECT_EQ(IsInExchAuthSet(exchange), isLive) << exchange << " " << source;
        KYSSetUserInfo(LoginValue::RealTimeExchange, "", std::to_string(exchange));
    }
    KYSSetUserInfo(LoginValue::Exchanges, "");
}
} // namespace
