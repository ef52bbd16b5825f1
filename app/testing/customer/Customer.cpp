/*
 * Drives the program from inside its own process, through the windows, commands and managers that
 * a user's actions reach. LogIn and AwaitMarket come first and in this order, because the other
 * steps use the main frame, the pooled stock and the trading login that these two wait for.
 * OpenDesk writes its page to a file before opening it by link, and ChangeSomething later saves
 * over the same path. A wait that fails is recorded as a test failure, and apart from the login
 * dialog the step then goes on.
 */
#include "customer/Customer.h"

#include "alerts/price/KyAlertMgr.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "kySymbol/SymbolList.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/PageFiles.h"
#include "program/FrameMgr.h"
#include "resources/commands/QuickTrade.h"
#include "resources/dialogs/Login.h"
#include "symbols/StockMgr.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "trade/book/TradeWindows.h"
#include "trade/quick/QuickTradeDlg.h"

#include <gtest/gtest.h>

namespace
{
constexpr const char* kDesk = "User\\Page\\desk.kyp";
constexpr const char* kStock = "2330.TW";
constexpr const char* kList = "ZELKSYSLIST1";

// Adds a pane with a single tab. The rects that OpenDesk passes run from 1 to 999 both ways and do
// not depend on the size of the window.
void AddPlace(PageData& page, CRect rect, int kind, const CString& symbol = {})
{
    CPaneDescriptor& tab = *page.panes.emplace_back()->tabs.emplace_back();
    tab.rect = rect;
    tab.mode = kind;
    CModeData& settings = *tab.NeedModeData(kind);
    settings.init = true;
    if (!symbol.empty()) settings.SetSymbol(symbol, CModeData::Symbol::TakeAsIs);
    if (kind == pane::Quote) settings.SetListID({kListUser, kList});
}
} // namespace

CMainFrame& customer::GetFrame() { return *GetFrameMgr()->GetMainFrame(0); }

void customer::LogIn()
{
    CDialog* dialog = nullptr; // a busy desktop gives it the keyboard later than its place
    // ASSERT_TRUE leaves the function here, so the null dialog is not used below.
    ASSERT_TRUE(Await([&dialog] { return (dialog = dynamic_cast<CDialog*>(GetActiveWindow())) != nullptr; }));
    dialog->GetDlgItem(dialog::Login::Ok)->Click();
    EXPECT_TRUE(Await([] { return GetFrameMgr()->GetConnectionState() >= ConnectState::LoggedIn; }));
}

void customer::AwaitMarket()
{
    EXPECT_TRUE(Await([] { return GetFrameMgr()->GetConnectionState() == ConnectState::DataConnected; }));
    // The stock is added only once trading is logged in. ChangeSomething dereferences its pooled
    // key without a check, so this wait has to succeed first.
    EXPECT_TRUE(Await([] { return DealMgr()->IsLoggedIn() && StockMgr()->AddPoolStockKey(kStock); }));
}

// The first one comes with a warning.
CQuickTradeWnd& customer::OpenLadder(const CString& symbol)
{
    const CTradeWindows& windows = CTradeWindows::Get();
    // Finds the first free slot, which the new window then takes: with 0 and 1 in use, slot
    // becomes 2 and the ladder is looked up there.
    int slot = 0;
    while (windows.Find(TradeWindow::QuickTrade5, slot))
        ++slot;
    const auto open = [] { GetFrame().ExecuteCommand(cmd::OpenTouchTrade); };
    if (slot > 0) open();
    else input::During({[] { input::PressKey(VK_RETURN); }}, open);
    CQuickTradeWnd& window = dynamic_cast<CQuickTradeDlg&>(*windows.Find(TradeWindow::QuickTrade5, slot)).GetWindow();
    EXPECT_TRUE(window.SetSymbol(symbol));
    return window;
}

void customer::ChangeSomething(int turn)
{
    const CStockKey& key = *StockMgr()->GetPoolStockKey(kStock);
    const double price = COrderUtil::GetPrice(key, field::LimitDown) + turn % 20;
    const auto order = [&] {
        const auto made = std::make_shared<COrder>(COrder{.BS = Lm_BS::Buy, .Price = price, .Vol = 1000});
        made->SetSymbol(kStock);
        made->SetAccount(DealMgr()->GetActServiceTSID(),
                         DealMgr()->GetLastAccount(AccountKind::Securities).value_or(AccInfo()));
        // No confirmation, as a question would hold up the turns that follow.
        DealMgr()->SendOrder({made}, AUTH_OPTION::New, {.confirm = SendWay::Confirm::Never});
    };
    const auto alert = [&] {
        // The price repeats every 20 turns, so the same condition comes back; when it is refused,
        // it is removed instead.
        const AlertCondition condition{.kind = AlertRule::AtMost, .value = Format("%d", static_cast<int>(price))};
        if (GetKyAlertMgr()->AddAlert(kStock, condition) != CKyAlertMgr::Refusal::None)
            GetKyAlertMgr()->RemoveAlert(kStock, condition);
    };
    const auto list = [&] {
        CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
        lists.SwapSymbolList(kList, 2, 3 + turn % 5);
        lists.SaveSymbolList();
    };
    const auto page = [] {
        SavePageFile(kDesk, *GetFrame().GetActiveChildDocument()->GetPageModel(), PagePlace::User);
    };
    const auto settings = [] { SendMessage(GetFrame().GetSafeHwnd(), WM_STORESETTINGS()); };
    const std::function<void()> changes[] = {order, alert, list, page, settings};
    // The remainder picks the change: turn 7 gives 7 % 5 = 2, the list.
    changes[turn % std::size(changes)]();
}

void customer::OpenDesk()
{
    PageModel pages;
    PageData& page = *pages.pages.emplace_back();
    AddPlace(page, {1, 1, 500, 500}, pane::Quote);
    AddPlace(page, {500, 1, 999, 330}, pane::Tick, kStock);
    AddPlace(page, {500, 330, 999, 660}, pane::KChart, kStock);
    AddPlace(page, {1, 500, 500, 999}, pane::Option, "TXO00.TF");
    AddPlace(page, {500, 660, 999, 999}, pane::News);
    EXPECT_TRUE(SavePageFile(kDesk, pages, PagePlace::User));
    EXPECT_TRUE(GetFrame().OpenLink(CString("page://") + kDesk));
    for (const char* const symbol : {kStock, "2317.TW"})
        OpenLadder(symbol);
}
