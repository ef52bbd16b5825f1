/*
 * Starts the whole program in a folder of its own, logs in through the real dialog and waits until
 * the price of one stock reaches a window, once on a sound line and once after a break. Both tests
 * hand input::Run two steps, the login and what follows it, and the second closes the main frames
 * so that the run can return. QuoteWnd passes the notices it gets to its own key pool, and the
 * tests read the price from there.
 */
#include "KYSProxy/KYSProxy.h"
#include "app/App.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "frame/MainFrame.h"
#include "kyStock/StockkeyPool.h"
#include "program/FrameMgr.h"
#include "resources/dialogs/Login.h"
#include "services/KywMgr.h"
#include "symbols/StockMgr.h"
#include "testing/ProgramUser.h"
#include "testing/Steps.h"

namespace
{
// Shows the quote of one stock, as a pane does.
class QuoteWnd : public CWnd
{
public:
    QuoteWnd()
    {
        // The handler is set before the window is registered and the stock requested, so no early
        // notice is missed.
        On(WM_RVNOTIFY, &QuoteWnd::OnNotice);
        Create({});
        GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
        keys_.AddQuoteListWithData(kStock);
    }
    ~QuoteWnd() override
    {
        // Taken off the list while the handle is still valid.
        GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
        DestroyWindow();
    }

    CString GetPrice() const
    {
        CString price;
        // The text stays empty until the pool has the key, and the loops of the tests go on
        // waiting.
        if (const CTAStockKey* const key = keys_.GetPoolStockKey(kStock)) key->GetFieldString(field::Price, price);
        return price;
    }

private:
    static constexpr const char* kStock = "2330.TW";
    int OnNotice(const RvNotify& notify) { return keys_.DoRvSDataNotify(notify); }

    CStockkeyPoolMgr keys_;
};

TEST(Program, ShowsPricesAfterTheLogin)
{
    const CTestFolder folder;
    OpenHouseMarket();
    CkyApp app;
    CString price;
    const auto showPrice = [&] {
        QuoteWnd window;
        while (ToDouble(price) <= 0) {
            input::Settle();
            price = window.GetPrice();
        }
        EXPECT_EQ(GetFrameMgr()->GetConnectionState(), ConnectState::DataConnected);
        GetFrameMgr()->CloseAllMainFrames();
    };
    const auto logIn = [] {
        auto& dialog = dynamic_cast<CDialog&>(*GetActiveWindow());
        dialog.GetDlgItem(dialog::Login::Ok)->Click();
        while (GetFrameMgr()->GetConnectionState() < ConnectState::LoggedIn)
            input::Settle();
    };
    EXPECT_EQ(input::Run(app, {logIn, showPrice}), 0);
}

TEST(Program, SaysThatItsLineIsBrokenAndGetsPricesFromTheOtherServerGroup)
{
    const CTestFolder folder;
    OpenHouseMarket();
    CkyApp app;
    const auto await = [](ConnectState state) {
        while (GetFrameMgr()->GetConnectionState() != state)
            input::Settle();
    };
    const auto logIn = [&] {
        dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(dialog::Login::Ok)->Click();
        while (GetFrameMgr()->GetConnectionState() < ConnectState::LoggedIn)
            input::Settle();
    };
    const auto loseLine = [&] {
        await(ConnectState::DataConnected);
        ReplaceFile("Demo\\Commands.txt", "break 600");
        await(ConnectState::DataConnecting);
        const CMainFrame& frame = *GetFrameMgr()->GetMainFrame(0);
        while (!frame.GetDlgItem(CLineDownWnd::kID)->IsWindowVisible())
            input::Settle();
        input::SavePicture(frame, "line-broken");
        // A time 31 seconds ahead spares the test the real wait before the health check acts.
        GetServices()->GetMgrRv().CheckHealth(GetTickCount() + 31'000);
        await(ConnectState::DataConnected);
        CString group;
        KYSGetLoginInfo(LoginValue::ServerGroup, group);
        EXPECT_EQ(group, "2");
        // This window is made only after the reconnect, so its price is asked for on the new line.
        for (const QuoteWnd window; ToDouble(window.GetPrice()) <= 0;)
            input::Settle();
        GetFrameMgr()->CloseAllMainFrames();
    };
    EXPECT_EQ(input::Run(app, {logIn, loseLine}), 0);
}
} // namespace
