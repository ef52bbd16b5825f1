/*
 * Logs in through the real login dialog and then trades with the house brokerage, all within one
 * process. OpenHouseMarket has to come before the application starts. The steps that log in wait
 * until the connection is up, and the steps after them use the services that depend on it. Waiting
 * is done with input::Settle in a loop, so that the program can go on working in the meantime; a
 * state that is not reached would keep the test there.
 */
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Messages.h"
#include "LmProxy2/Orders.h"
#include "LmProxy2/Session.h"
#include "LmProxy2/border/TradePlugin.h"
#include "app/App.h"
#include "brokerage/LocalBrokerage.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "directory/HouseDirectory.h"
#include "program/FrameMgr.h"
#include "resources/dialogs/Login.h"
#include "services/KywMgr.h"
#include "symbols/SalesRights.h"
#include "symbols/StockMgr.h"
#include "testing/ProgramUser.h"
#include "testing/Steps.h"

namespace
{
// The result text of the question for the guest's money.
CString AskForBalance(ITSObject& service, const CString& password)
{
    constexpr int kSecurities = 2;
    constexpr int kBankBalance = 41;
    // The password travels with each question, which lets the same service be asked once with the
    // right one and once with a wrong one.
    const DUDAccountRecord guest{
        .accountId = house::kGuestTradingAccount, .userId = house::kGuestAccount, .password = password};
    CString result;
    service.GetPlugin().Execute(kSecurities, kBankBalance, {guest}, {}, {{}}, {}, result, nullptr);
    return result;
}

TEST(Program, LogsInToTheHouseBrokerageWithTheOneLogin)
{
    const CTestFolder folder;
    OpenHouseMarket();
    CkyApp app;
    const auto logIn = [] {
        dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(dialog::Login::Ok)->Click();
        // Compares with "less than", so any state that ConnectState lists after LoggedIn ends the
        // wait too. This relies on the order of its values.
        while (GetFrameMgr()->GetConnectionState() < ConnectState::LoggedIn)
            input::Settle();
    };
    const auto trade = [] {
        CMgrLm& trading = GetServices()->GetMgrLm();
        KYS_TDATE day;
        EXPECT_TRUE(KYSGetTDate(trading.GetServiceTSID(0), 0, day) && day.lastDate < day.date);
        while (trading.TradeConnState(0) != TradeState::Ready)
            input::Settle();
        // GetTSObject is dereferenced below without a test, so the service has to be initialised
        // first.
        if (trading.InitTSObject(0)) {
            EXPECT_NE(Find(AskForBalance(*trading.GetTSObject(0), house::kGuestPassword), house::kGuestTradingAccount),
                      -1);
            // A wrong password is reported in the result text, by the code E000, and not as an
            // error of the service: GetLastErrorText must still be empty afterwards.
            EXPECT_NE(Find(AskForBalance(*trading.GetTSObject(0), "guess"), "E000"), -1);
        }
        EXPECT_EQ(trading.GetLastErrorText(), "");
        GetFrameMgr()->CloseAllMainFrames();
    };
    EXPECT_EQ(input::Run(app, {logIn, trade}), 0);
}

TEST(Program, ShowsASalesRepresentativeTheOrdersOfTheAccountsThatHeWatches)
{
    const CTestFolder folder;
    OpenHouseMarket();
    CkyApp app;
    const auto logIn = [] {
        // A cast to a reference throws std::bad_cast if something other than a dialog is active,
        // where a pointer would be null.
        auto& login = dynamic_cast<CDialog&>(*GetActiveWindow());
        login.GetDlgItem(dialog::Login::Account)->SetWindowText("sales");
        login.GetDlgItem(dialog::Login::Password)->SetWindowText(house::kGuestPassword);
        login.GetDlgItem(dialog::Login::Ok)->Click();
        while (GetFrameMgr()->GetConnectionState() < ConnectState::LoggedIn)
            input::Settle();
    };
    const auto watch = [] {
        CSalesRights& rights = GetStockMgr()->GetSalesRights();
        // Before the list is there, every symbol passes as a trade symbol. That 0000003 is refused
        // shows that it has come.
        while (rights.IsTradeSymbol("0000003")) // until his list has come
            input::Settle();
        EXPECT_TRUE(rights.UpdateSalesSubscriptions({"0000002"}, {}, 1));

        CMgrLm& trading = GetServices()->GetMgrLm();
        EXPECT_TRUE(trading.InitTSObject(0));
        ITSObject& service = *trading.GetTSObject(0);
        const auto login = LmpResult_Login(
            LmpRequest_Login(service, {.account = "second", .password = house::kGuestPassword})->CallAndWait(60'000));
        // Works on a copy of the first account in the answer and puts the password into it, as the
        // order below is sent in the name of this account. With an empty list, at(0) throws.
        AccInfo account = login.value().accounts.at(0);
        account.password = house::kGuestPassword;
        const LMP_ORDER order = {.TT = Lm_TT::Regular,
                                 .code = "2317",
                                 .BS = Lm_BS::Buy,
                                 .PT = Lm_PT::LimitDown,
                                 .lot = 1000,
                                 .volume = 1000};
        const RequestPtr request = LmpRequest_Order(service, LMP_ACCOUNT_INFO(account), LmOrderAction::New, {order});
        // The order is signed with a certificate from the same login, and this has to be done
        // before it is sent.
        EXPECT_TRUE(request->Sign(login->certificates.at(0)));
        const LmOrderAnswer answer = LmpResult_Order(request->CallAndWait(60'000), 1).at(0);
        EXPECT_EQ(answer.outcome, LmOrderAnswer::Outcome::Accepted);

        const CString channel = GetNelmAccountInfo(1);
        // Without an order number no report can be expected, so an order that was refused ends the
        // wait at once instead of blocking the test.
        while (!answer.orderNo.empty() && LmGetMsgSymbolCount(channel, "0000002") == 0)
            input::Settle();
        // The first 23 characters are 11 before the order number, 5 of the number itself and 7
        // after it, where B stands before the code 2317. A number of another length would shift
        // the cut and fail the comparison.
        EXPECT_EQ(Left(Join(LmGetMsgSymbolData(channel, "0000002", 1, 1), ""), 23),
                  "10010000002" + answer.orderNo + "00B2317");
        GetFrameMgr()->CloseAllMainFrames();
    };
    EXPECT_EQ(input::Run(app, {logIn, watch}), 0);
}
} // namespace
