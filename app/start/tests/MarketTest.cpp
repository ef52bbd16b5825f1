/*
 * Runs the application through two steps: the first logs in by the dialog, the second opens a
 * quote window and lets messages pass until its price is above zero. Closing all main frames then
 * lets the run end with 0.
 */
#include "core/testing/TestFolder.h"
#include "frame/FrameMgr.h"
#include "kyStock/StockkeyPool.h"
#include "resources/Dialogs.h"
#include "start/App.h"
#include "symbols/StockMgr.h"
#include "testing/Steps.h"

namespace
{
// Shows the quote of one stock, as a pane does.
class QuoteWnd : public CWnd
{
public:
    QuoteWnd()
    {
        On(WM_RVNOTIFY, &QuoteWnd::OnNotice);
        Create({});
        // Needs a handle, so the window is created first; the destructor takes it off the list
        // before the handle goes.
        GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
        keys_.AddQuoteListWithData(kStock);
    }
    ~QuoteWnd() override
    {
        GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
        DestroyWindow();
    }

    CString GetPrice() const
    {
        CString price;
        // As long as the pool has no key for the stock, the price stays empty.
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
        // The cast throws if the active window is no dialog.
        auto& dialog = dynamic_cast<CDialog&>(*GetActiveWindow());
        dialog.GetDlgItem(dialog::Login::Ok)->Click();
        // Relies on the order of the states: a later one than LoggedIn ends the wait too.
        while (GetFrameMgr()->GetConnectionState() < ConnectState::LoggedIn)
            input::Settle();
    };
    EXPECT_EQ(input::Run(app, {logIn, showPrice}), 0);
}
} // namespace
