#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Plugins.h"
#include "core/File.h"
#include "program/FrameMgr.h"
#include "resources/texts/Program.h"
#include "services/ServiceUIDStore.h"
#include "settings/plugins/PluginPart.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "trade/testing/TestTrader.h"

#include <gtest/gtest.h>

namespace
{
// Answers the next question, whenever it comes.
class Customer : public CWnd
{
public:
    explicit Customer(DialogResult answer) : answer_(answer)
    {
        Create({});
        clock_.Start(5);
    }
    ~Customer() override { DestroyWindow(); }
    CString question;

private:
    void Look()
    {
        const CWnd* const box = GetActiveWindow();
        if (!box || !box->GetDlgItem(static_cast<int>(answer_))) return;
        clock_.Stop();
        question = input::AnswerBox(answer_);
    }

    const DialogResult answer_;
    CTimer clock_{this, &Customer::Look};
};

TEST(Plugins, HearOfALoginToTradeAndOpenWithTheCustomersWord)
{
    CTestTrader trader;
    FindServiceUIDStore()->SetLoginUID("demo");
    ReplaceFile("ky.ini", "[Plugin]\nQuickTrade=TestPlugin\n");
    const auto getTold = FindEntry<const char*()>(LoadPlugin("TestPlugin"), "GetTold");
    ASSERT_TRUE(getTold);
    const auto hears = [&](const CString& all) { return Await([&] { return getTold() == all; }); };
    const auto logIn = [](DialogResult answer) {
        const Customer customer(answer);
        KYSSetTSStatus(CTestTrader::kService, true);
        EXPECT_TRUE(Await([&] { return customer.question == CString(text::PluginLeadsOutside); })) << customer.question;
    };
    const auto logOut = [] {
        KYSSetTSStatus(CTestTrader::kService, false);
        input::Settle();
    };
    logOut();
    logIn(DialogResult::Yes);
    EXPECT_TRUE(hears("0demo 1demo shown ")) << getTold();
    SendMessage(GetFrameMgr()->GetSafeHwnd(), WM_RVNOTIFY(RvNotify(RvCode::ZelkTradeInfoChange)));
    logOut();
    EXPECT_TRUE(hears("0demo 1demo shown 9 3 ")) << getTold();
    logIn(DialogResult::No);
    EXPECT_TRUE(hears("0demo 1demo shown 9 3 5 0demo 1demo ")) << getTold();
}
} // namespace
