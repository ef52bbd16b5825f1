/*
 * Logs in to trade twice with a plugin loaded, first with a Yes and then with a No to the question
 * about it, and compares what the plugin says it was told.
 */
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Plugins.h"
#include "core/File.h"
#include "resources/texts/Program.h"
#include "services/ServiceUIDStore.h"
#include "settings/plugins/PluginPart.h"
#include "testing/Steps.h"
#include "trade/testing/TestTrader.h"

#include <gtest/gtest.h>

namespace
{
TEST(Plugins, HearOfALoginToTradeAndOpenWithTheCustomersWord)
{
    CTestTrader trader;
    FindServiceUIDStore()->SetLoginUID("demo");
    ReplaceFile("ky.ini", "[Plugin]\nQuickTrade=TestPlugin\n");
    const auto getTold = FindEntry<const char*()>(LoadPlugin("TestPlugin"), "GetTold");
    ASSERT_TRUE(getTold);
    const auto logIn = [](DialogResult answer) {
        CString question;
        input::During({[&] { question = input::AnswerBox(answer); }}, [] {
            KYSSetTSStatus(CTestTrader::kService, true);
            input::Settle();
        });
        EXPECT_EQ(question, CString(text::PluginLeadsOutside));
    };
    const auto logOut = [] {
        KYSSetTSStatus(CTestTrader::kService, false);
        input::Settle();
    };
    logOut();
    // The plugin's record is never emptied between the steps, so the second expected text begins
    // with the whole first one. After the No the login itself is told again, but no second "shown"
    // follows.
    logIn(DialogResult::Yes);
    EXPECT_STREQ(getTold(), "0demo 1demo shown ");
    logOut();
    logIn(DialogResult::No);
    EXPECT_STREQ(getTold(), "0demo 1demo shown 3 5 0demo 1demo ");
}
} // namespace
