/*
 * Checks what the login values make of exchange lists, and which addresses get the headers that
 * identify the customer. Both tests fill the values through the KYS functions first and then read
 * them back through the functions under test.
 */
#include "base/LoginValues.h"
#include "KYSProxy/KYSProxy.h"
#include "core/testing/TestFolder.h"
#include "edition/Language.h"

namespace
{
TEST(LoginValues, NameTheExchangesByWhereTheirDataComeFrom)
{
    KYSSetUserInfo(LoginValue::Exchanges, "1,10,11,7");
    // Exchange 10 has its real-time data from 31 and 7 from 27, so "1,10,11,7" reads "1,31,11,27"
    // below.
    KYSSetUserInfo(LoginValue::RealTimeExchange, "31", "10");
    KYSSetUserInfo(LoginValue::RealTimeExchange, "27", "7");
    EXPECT_EQ(GetUserInfoValue("RTEXCHAUTH"), "1,31,11,27");
    EXPECT_EQ(GetUserInfoValue("REALTIMEEXCHAUTH"), "1,31");
    EXPECT_EQ(GetUserInfoValue("RMENUEXCHAUTH"), "TW,JP,HK");
    // Names are matched with their case, so this one is unknown.
    EXPECT_EQ(GetUserInfoValue("exchauth"), "");
}

TEST(LoginValues, GoOnlyToTheOwnServer)
{
    const CTestFolder folder;
    LoadLanguageLibrary(0);
    KYSDefaultLogin("<Login><Data><HTMLServer>pages.example</HTMLServer><Features>Fw09;X</Features></Data></Login>");
    KYSSetUserInfo(LoginValue::RealTimeKey, "key");
    KYSSetUserInfo(LoginValue::UserID, "A123");
    // Three hosts merely contain the own server's name; the last is the right host, but without
    // encryption.
    for (const char* other : {"https://pages.example.evil/",
                              "https://pages.example@evil/",
                              "https://evil/?pages.example",
                              "http://pages.example/"})
        EXPECT_FALSE(GetWebRequestHeaders(other)) << other;

    const std::optional<HttpHeaders> headers = GetWebRequestHeaders("https://Pages.example/a?ID=1&GA=abc");
    ASSERT_TRUE(headers);
    CString text;
    for (const auto& [name, value] : *headers)
        if (name != "FullAppVersion") text += name + "=" + value + " ";
    EXPECT_EQ(text, "KyroGroup=ABC HELPTREE=1 Rv-COOKIE=key KyroUser=A123 Features=@Fw10@X@ DataSet=ZTC ");
    KYSDefaultLogin("<Data/>");
    // With no server known, an empty host must not count as a match.
    EXPECT_FALSE(GetWebRequestHeaders("https:///"));
}
} // namespace
