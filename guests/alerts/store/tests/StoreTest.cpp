#include "alerts/store/StrategyStoreProvider.h"

#include "RvProxy/testing/TestFeed.h"
#include "alerts/store/StrategyStoreAddress.h"
#include "core/File.h"
#include "core/HttpServer.h"
#include "core/testing/TestBrowser.h"
#include "core/testing/TestFolder.h"
#include "frame/MainFrame.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

#include <future>
#include <gtest/gtest.h>

TEST(StrategyStore, TokenOpensItsPages)
{
    CStrategyStoreProvider store;
    store.SetStoreBase("store.example");
    store.SetURLList("Token:https://[Kyro.STRATEGYSTORE]/t?u={1};Home:https://h/?t={0};My:https://m/"
                     "[KY.STRATEGYTOKEN];strategy:https://s");
    ASSERT_TRUE(store.SplitURLList());
    EXPECT_EQ(store.GetTokenURL(), "https://store.example/t?u=__FwC__");

    EXPECT_FALSE(store.TakeTokenAnswer(R"({"Success":false,"Result":{"token":"no"}})"));
    EXPECT_TRUE(store.TakeTokenAnswer(R"({"Success":true,"Result":{"token":"T1","home":"a","logout":"b"}})"));
    EXPECT_TRUE(store.TakeTokenAnswer(R"({"Success":true,"Result":{"token":"T2"}})"));
    EXPECT_FALSE(store.TakeTokenAnswer("cut off"));
    EXPECT_EQ(store.GetHomeURL(), "https://h/?t=T2");
    EXPECT_EQ(store.GetMyURL(), "https://m/T2");
    EXPECT_EQ(store.GetLogoutURL(), "b");

    store.SetURLList("Token:a;Home:b;My:c");
    EXPECT_TRUE(store.SplitURLList());
    EXPECT_EQ(store.GetHomeURL() + store.GetTokenURL(), "");
}

TEST(StrategyStore, AddressesComeFromItsFile)
{
    const CTestFolder folder;
    ReplaceFile("StrategyStoreURL.xml", "<Result><StrategyStore val='s'/></Result>");
    EXPECT_FALSE(CStrategyStoreAddress::IsConfigured());
    ReplaceFile("StrategyStoreURL.xml",
                "<Result><StrategyStore val='s'/><StrategyStoreURL val='a?x=1&amp;amp;y=2'/></Result>");
    EXPECT_EQ(CStrategyStoreAddress::GetUrl(), "a?x=1&y=2");
    EXPECT_TRUE(CStrategyStoreAddress::IsConfigured());
}

TEST(StrategyStore, ALinkOpensItInTheBrowserWithAToken)
{
    const CHttpServer server([](const WebRequest& request) {
        return WebReply{.body = request.target == "/token" ? R"({"Success":true,"Result":{"token":"T1"}})" : "{}"};
    });
    CTestBrowser browser;
    CTestProgram program(std::make_shared<TestFeed>());
    ReplaceFile(
        "StrategyStoreURL.xml",
        Format("<Result><StrategyStore val='%s'/><StrategyStoreURL "
               "val='Token:[Kyro.STRATEGYSTORE]token;Home:https://store.example/?t={0};My:;strategy:'/></Result>",
               server.GetAddress()));
    program.LogIn();
    input::During({[] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), "即将开启策略商店"); }}, [&program] {
        EXPECT_TRUE(program.GetFrame().OpenLink("command://sz_StrategyStore"));
        input::Settle();
    });
    std::future<CString> address = std::async(std::launch::async, [&browser] { return browser.AwaitAddress(); });
    while (address.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready)
        input::Settle();
    EXPECT_EQ(address.get(), "https://store.example/?t=T1");
}
