#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/border/TradePlugin.h"
#include "app/App.h"
#include "brokerage/LocalBrokerage.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "directory/HouseDirectory.h"
#include "program/FrameMgr.h"
#include "resources/dialogs/Login.h"
#include "services/KywMgr.h"
#include "testing/ProgramUser.h"
#include "testing/Steps.h"

namespace
{
// The result text of the question for the guest's money.
CString AskForBalance(ITSObject& service, const CString& password)
{
    constexpr int kSecurities = 2;
    constexpr int kBankBalance = 41;
    const DUDAccountRecord guest{
        .accountId = house::kGuestTradingAccount, .userId = house::kGuestAccount, .password = password};
    CString result;
    service.GetPlugin().Execute(kSecurities, kBankBalance, {guest}, {}, {{}}, {}, result, nullptr);
    return result;
}

TEST(Program, HasTheHouseBrokerageAsItsTradingServiceFromItsFirstUse)
{
    const CTestFolder folder;
    OpenHouseMarket();
    CkyApp app;
    const auto logIn = [] {
        dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(dialog::Login::Ok)->Click();
        while (GetFrameMgr()->GetConnectionState() < ConnectState::LoggedIn)
            input::Settle();
    };
    const auto trade = [] {
        CMgrLm& trading = GetFrameMgr()->GetServices().GetMgrLm();
        KYS_TDATE day;
        EXPECT_TRUE(KYSGetTDate(trading.GetServiceTSID(0), 0, day) && day.lastDate < day.date);
        EXPECT_FALSE(FolderExists("User/Brokerage"));
        if (trading.InitTSObject(0)) {
            EXPECT_NE(Find(AskForBalance(*trading.GetTSObject(0), house::kGuestPassword), house::kGuestTradingAccount),
                      -1);
            EXPECT_NE(Find(AskForBalance(*trading.GetTSObject(0), "guess"), "E000"), -1);
        }
        EXPECT_EQ(trading.GetLastErrorText(), "");
        GetFrameMgr()->CloseAllMainFrames();
    };
    EXPECT_EQ(input::Run(app, {logIn, trade}), 0);
}
} // namespace
