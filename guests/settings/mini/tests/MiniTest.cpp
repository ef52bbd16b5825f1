/*
 * Tests the mini mode from the fading of its popup up to trading beside it. The MiniModes fixture
 * opens a page in a running program, presses the hot keys and describes the visible windows as a
 * string, so a test can compare whole states. The MiniTrading tests start a trader instead and
 * check what happens to orders, focus, prices and reports while the main window is away. Since
 * windows react through messages, steps are followed by Settle or Await before anything is
 * checked.
 */
#include "base/LoginInfo.h"
#include "exchange/HouseFeed.h"
#include "frame/MainFrame.h"
#include "kyTrade/OrderUtil.h"
#include "panes/PaneMessages.h"
#include "program/Customer.h"
#include "program/FrameMgr.h"
#include "program/MiniMode.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Frame.h"
#include "resources/texts/Program.h"
#include "services/KywMgr.h"
#include "settings/mini/MiniZelkApp.h"
#include "testing/Steps.h"
#include "tick/testing/TickPage.h"
#include "trade/book/TradeWindows.h"
#include "trade/frame/FrameTrading.h"
#include "trade/login/MgrLm2.h"
#include "trade/mini/MiniTradeDlg.h"
#include "trade/notices/ActReportWnd.h"
#include "trade/testing/FindVisible.h"
#include "trade/testing/TestTrader.h"
#include "trade/views/QueryView.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"
#include "ui/Popup.h"

#include <gtest/gtest.h>

namespace
{
constexpr int kF2 = VK_F1 + 1;
constexpr int kHide = 0; // as its command does where the desktop lends the key

TEST(Fade, GoesStepByStepAndNeverBeyondItsEnd)
{
    using Mouse = CFade::Mouse;
    CFade fade;
    // The maximum is 0 at first, so the level cannot rise.
    EXPECT_FALSE(fade.Step(Mouse::Outside)); // switched off
    fade.SetMaximum(2);
    CString levels;
    for (const Mouse mouse : {Mouse::Outside,
                              Mouse::OverOwner,
                              Mouse::Outside,
                              Mouse::Outside,
                              Mouse::Inside,
                              Mouse::Inside,
                              Mouse::Inside}) {
        fade.Step(mouse);
        levels += Format("%d ", fade.GetOpacity());
    }
    // Level 1 gives 9 * 2550 / 100 = 229 and level 2 gives 204, where the maximum holds it. Over
    // the owner nothing changes, and the way back ends at 255.
    EXPECT_EQ(levels, "229 229 204 204 229 255 255 ");
}

struct MiniModes : testing::Test {
    MiniModes() { page.Open("2330.TW"); }

    CFrameMgr& Manager() { return page.GetProgram().GetFrames(); }
    CMiniMode& Mode() { return *Manager().FindPart<CMiniMode>(); }
    // Null as long as the mode has no small window, which GetSeen and some tests rely on.
    CMiniZelkApp* App() { return dynamic_cast<CMiniZelkApp*>(Mode().GetMiniApp()); }
    void Press(int key)
    {
        // Hiding goes through the mode itself, so these steps do not depend on the key being free.
        if (key == kHide) Mode().SetMiniModeState(MiniState::Hidden);
        else input::PressKey(key, {.control = true});
        input::Settle();
    }
    // Of the program's windows, those that can be seen: main window, its log, the small one.
    CString GetSeen()
    {
        CWnd* const log = GetLog();
        // The names come in a fixed order, each with a blank behind it, so the expected strings
        // need the blank too.
        CString seen = page.GetFrame().IsWindowVisible() ? "main " : "";
        if (log && log->IsWindowVisible()) seen += "log ";
        if (App() && App()->GetSafeHwnd() && App()->IsWindowVisible()) seen += "mini ";
        return seen;
    }
    CWnd* GetLog()
    {
        // Searched for by type among the manager's children; null before the log was opened.
        for (CWnd* const child : Manager().GetChildren())
            if (dynamic_cast<CCommLogDlg*>(child)) return child;
        return nullptr;
    }

    CTickPage page;
};

TEST_F(MiniModes, TheKeysLeadToAndFroWithAllWindowsAsTheyWere)
{
    const WINDOWPLACEMENT before = page.GetFrame().GetWindowPlacement();
    Manager().ExecuteCommand(cmd::QuoteLog);
    // Each step starts where the one before ended. The first hiding begins at the main window and
    // the second at the small one, and the key that ends it brings back just that state.
    const struct {
        int key;
        const char* seen;
    } kSteps[] = {
        {VK_F1, "log mini "}, // what belongs to no main window stays
        {VK_F1, "main log "},
        {kHide, ""},
        {VK_F1, ""}, // means nothing while all is hidden
        {kF2, "main log "},
        {VK_F1, "log mini "},
        {kHide, ""},
        {kF2, "log mini "},
        {VK_F1, "main log "},
    };
    for (int step = 0; const auto& [key, seen] : kSteps) {
        Press(key);
        EXPECT_EQ(GetSeen(), seen) << step++;
    }
    // Place and size have to survive the whole journey, not just visibility.
    EXPECT_EQ(page.GetFrame().GetWindowPlacement(), before);
    EXPECT_TRUE(page.GetPane().GetStockKey());
}

// He has worked in the second one before, and then in a question of the first.
TEST_F(MiniModes, TheMainWindowComesBackToTheFrontInWhichHeWorked)
{
    ASSERT_TRUE(Manager().CreateMainFrame());
    CMainFrame& second = *Manager().GetMainFrame(1);
    // The second window was in front last, before the question opens over the first. Going by the
    // main windows alone would bring back the wrong one.
    second.SetForegroundWindow();
    input::Settle();
    const auto goAndComeBack = [&] {
        // The question is the active window here, and its owner is the first main window.
        EXPECT_EQ(GetOwnerFrame(*GetActiveWindow()), &page.GetFrame());
        Press(VK_F1);
        Press(VK_F1);
        EXPECT_EQ(Manager().GetActiveFrame(), &page.GetFrame());
        // Ends the question, so that the call of ShowMessage below can return.
        for (CDialog* const question : GetOpenDialogs())
            question->EndDialog(DialogResult::Ok);
    };
    input::During({goAndComeBack}, [&] { ShowMessage(&page.GetFrame(), "Sure?"); });
}

// Another program has it, or the desktop lends none.
TEST_F(MiniModes, NothingHidesWithoutTheKeyThatBringsItBack)
{
    const std::function<void()> kWays[] = {
        [this] { Press(kF2); },
        [this] { page.GetFrame().ExecuteCommand(cmd::MiniMode2); },
    };
    // Key and menu command must behave alike: a box names the missing key, and the main window
    // stays in sight.
    for (const auto& hide : kWays) {
        CString told;
        input::During({[&told] { told = input::AnswerBox(DialogResult::Ok); }}, hide);
        EXPECT_GE(Find(told, "Ctrl+F2"), 0) << told;
        EXPECT_EQ(GetSeen(), "main ");
    }
}

TEST_F(MiniModes, NothingComesUpBeforeItIsOver)
{
    Press(kHide);
    Manager().GetNotices().Show(PlainNotice{TextId{37030}, "while he was away"});
    input::Settle();
    // The notice exists during the hidden mode; it is merely not visible until the mode ends.
    ASSERT_EQ(CPopup::GetShown().size(), 1u);
    EXPECT_FALSE(CPopup::GetShown().front()->IsWindowVisible());
    Press(kF2);
    EXPECT_TRUE(CPopup::GetShown().front()->IsWindowVisible());
}

TEST_F(MiniModes, ALogoutBringsTheMainWindowBack)
{
    Press(kHide);
    GetServices()->GetMgrKys().Logout();
    input::Settle();
    EXPECT_EQ(GetSeen(), "main ");
    // After the logout the key must not hide the main window.
    Press(kF2); // belongs to others now
    EXPECT_EQ(GetSeen(), "main ");
}

TEST_F(MiniModes, TheNextCustomerGetsASmallWindowOfHisOwn)
{
    Press(VK_F1);
    // Back in the normal mode the small window still exists, so the test has something that the
    // next customer must not inherit.
    Press(VK_F1);
    ASSERT_TRUE(App());
    GetServices()->GetMgrKys().Logout();
    // The name differs from that of the next customer, which makes this a change of customer and
    // not a new login of the same one.
    GetLoginInfo().userName = "first";
    TakeCustomer("second", {});
    EXPECT_FALSE(App());
}

TEST_F(MiniModes, TheSmallWindowSaysThatItsPricesStandStill)
{
    Press(VK_F1);
    const CWnd& notice = *App()->CWnd::GetDlgItem(CLineDownWnd::kID);
    EXPECT_FALSE(notice.IsWindowVisible());
    Manager().SetConnectionState(ConnectState::DataConnecting);
    // The notice may take a while to appear, hence the wait, but it has to be gone as soon as the
    // data flow again.
    EXPECT_TRUE(Await([&notice] { return notice.IsWindowVisible(); }));
    input::SavePicture(*App(), "mini-line-down");
    Manager().SetConnectionState(ConnectState::DataConnected);
    EXPECT_FALSE(notice.IsWindowVisible());
}

TEST_F(MiniModes, ASymbolOfTheSmallListShowsItsDayBesideIt)
{
    ASSERT_TRUE(page.GetFrame().ExecuteCommand(cmd::MiniMode1));
    ASSERT_TRUE(App());
    input::Settle();
    App()->GetPopup().Show(*App(), "2317.TW", {});
    input::Settle();
    CMiniPopupDlg& popup = App()->GetPopup();
    // The popup begins where the small window ends, so the two share no area.
    EXPECT_TRUE(Intersect(popup.GetWindowRect(), App()->GetWindowRect()).IsEmpty());
    EXPECT_GE(Find(popup.GetWindowText(), "(2317)"), 0) << popup.GetWindowText();
    App()->UpdateWindow();
    popup.UpdateWindow();
    input::SavePicture(*App(), "mini quotes");
    input::SavePicture(popup, "mini chart");
    // Closing the small window means going back to the normal mode, and the popup must not stay
    // behind.
    input::Close(*App());
    input::Settle();
    EXPECT_EQ(GetSeen(), "main ");
    EXPECT_FALSE(popup.IsWindowVisible());
}

TEST_F(MiniModes, F5ReadsAnewAndAClickOnTheCaptionLeadsToTheSymbolsPage)
{
    struct Listener : CWnd {
        Listener() { On(WM_RELOAD, &Listener::OnReload); }
        void OnReload() { ++count; }
        int count = 0;
    } listener;
    Mode().SetMiniModeState(MiniState::Mini);
    CMiniPopupDlg& popup = App()->GetPopup();
    popup.Show(*App(), "2317.TW", "1,ZELKSYSLIST1");
    // As a child of the popup it receives the reload that the key sends round, and counts it.
    listener.Create({.parent = &popup, .style = WS_CHILD});
    popup.SetForegroundWindow();
    input::Settle();
    input::PressKey(VK_F1 + 4);
    EXPECT_EQ(listener.count, 1);
    // Taken out of the popup while the local object still lives.
    listener.DestroyWindow();

    const CPoint caption = popup.GetCaptionRect().CenterPoint();
    input::Press(popup, caption);
    // The window follows the mouse, so the release hits the same point of the caption. What tells
    // it from a click is that the window has another place than at the press.
    input::Move(popup, {caption.x - 40, caption.y});
    input::Release(popup, caption);
    EXPECT_EQ(GetSeen(), "mini "); // he has only moved it
    input::Click(popup, caption);
    input::Settle();
    EXPECT_EQ(GetSeen(), "main ");
    // The symbol and the list it came from are joined by a bar, so the page knows both.
    EXPECT_EQ(page.GetFrame().GetMenuSymbol(), "2317.TW|1,ZELKSYSLIST1");
}

TEST(MiniTrading, APriceFillsTheOrderWindowWhileTheMainWindowStaysAway)
{
    CTestTrader trader;
    CMiniMode& mode = *trader.GetProgram().GetFrames().FindPart<CMiniMode>();
    mode.SetMiniModeState(MiniState::Mini);
    input::Settle();
    // The cast to a reference throws if the small window is of another type, which fails the test
    // at once.
    CPaneWnd& quotes = *dynamic_cast<CMiniZelkApp&>(*mode.GetMiniApp()).GetPage().GetPlace()->GetCurrentPaneWnd();
    ASSERT_TRUE(QuickOrderFromQuoteKey(quotes, trader.GetKey("2317.TW"), 120, QuickOrder::Fill));
    auto* const window = dynamic_cast<CMiniTradeDlg*>(CTradeWindows::Get().Find(TradeWindow::MiniOrder));
    ASSERT_TRUE(window && window->IsWindowVisible() && window->IsPinned());
    const COrder order = window->GetForms().GetForm()->GetOrder();
    EXPECT_EQ(order.ProdID, "2317.TW");
    // Symbol and price come from the click, while the main window remains hidden.
    EXPECT_EQ(order.Price, 120);
    EXPECT_FALSE(trader.GetFrame().IsWindowVisible());

    const auto clickAnother = [&] {
        // With a question open over the order window, the click must be refused instead of
        // changing the order behind the question.
        EXPECT_FALSE(QuickOrderFromQuoteKey(quotes, trader.GetKey("2330.TW"), 550, QuickOrder::Fill));
    };
    const auto read = [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::FinishOpenDialog)); };
    const auto answer = [] { GetOpenDialogs().back()->EndDialog(DialogResult::Cancel); };
    // The steps build on each other: the click raises a box, the box is answered, and then the
    // question itself is ended.
    input::During({clickAnother, read, answer}, [window] { ShowMessage(window, "Send it?", MB_YESNO); });
    EXPECT_EQ(window->GetForms().GetForm()->GetOrder().ProdID, "2317.TW");
    mode.SetMiniModeState(MiniState::Normal);
}

TEST(MiniTrading, HeComesBackToTheOrderThatHeHasLeft)
{
    using Bar = CTradePaneManager::Bar;
    CTestTrader trader;
    CFrameTrading& trading = *CFrameTrading::Of(trader.GetFrame());
    trading.GetTradePaneManager().DockTradePane(Bar::Order, std::nullopt);
    // One edit of the docked order stands for the customer's place in his work, and its focus is
    // followed through the modes.
    CWnd& volume = *trading.GetVisibleTradeBar()->GetActiveTradeDlg()->GetDlgItem(CMiniTradeBase::Volume);
    volume.GetTopLevel()->SetForegroundWindow();
    volume.SetFocus();
    input::Settle();
    CMiniMode& mode = *trader.GetProgram().GetFrames().FindPart<CMiniMode>();
    for (const MiniState state : {MiniState::Mini, MiniState::Hidden, MiniState::Normal}) {
        mode.SetMiniModeState(state);
        input::Settle();
        // The focus is away in both other modes and returns to the very same edit.
        EXPECT_EQ(volume.HasFocus(), state == MiniState::Normal);
    }
}

TEST(MiniTrading, WindowsThatTradeDoNotComeBackWithoutALogin)
{
    CTestTrader trader;
    CMiniMode& mode = *trader.GetProgram().GetFrames().FindPart<CMiniMode>();
    ASSERT_TRUE(CTradeWindows::Get().Open(TradeWindow::Book, trader.GetProgram().GetFrame()));
    mode.SetMiniModeState(MiniState::Hidden);
    // The logout happens while the window is hidden, so the return to normal must not simply show
    // again what was there.
    trader.LogOut();
    mode.SetMiniModeState(MiniState::Normal);
    const auto isClosed = [] {
        const CWnd* const book = CTradeWindows::Get().Find(TradeWindow::Book);
        // Destroyed or just invisible, either counts as closed.
        return !book || !book->IsWindowVisible();
    };
    EXPECT_TRUE(Await(isClosed));
}

// No later trade comes to their help.
TEST(MiniTrading, HoldingsHaveTheNewestPricesOnceTheyAreBackInSight)
{
    CTestTrader trader;
    CMainFrame& frame = trader.GetProgram().GetFrame();
    CMiniMode& mode = *trader.GetProgram().GetFrames().FindPart<CMiniMode>();
    ASSERT_TRUE(CFrameTrading::Of(frame)->SelectTradeView(0, 5));
    auto* const holdings = FindVisible<CQueryView>(frame);
    ASSERT_TRUE(holdings);
    // Gives one price for each row, in the order of the rows, so shown and newest prices can be
    // compared as lists.
    const auto collect = [holdings](const std::function<double(const COrder&)>& read) {
        std::vector<double> prices;
        for (int row = 0; row < holdings->GetReport().GetRowCount(); ++row)
            prices.push_back(read(*holdings->GetRowOrder(row)));
        return prices;
    };
    const auto getShown = [&] { return collect([](const COrder& held) { return held.LivePrice; }); };
    const auto getNewest = [&] {
        return collect(
            [&](const COrder& held) { return COrderUtil::GetPrice(trader.GetKey(held.ProdID), field::Price); });
    };
    // Two empty lists would be equal as well, so there must be a row before the comparison counts.
    ASSERT_TRUE(Await([&] { return !getShown().empty() && getShown() == getNewest(); }));

    mode.SetMiniModeState(MiniState::Hidden);
    const std::vector<double> before = getNewest();
    // 13 * 60 * 60'000 milliseconds is one o'clock in the afternoon; moving the clock brings new
    // prices.
    house::SetClock({CTestTrader::kNow.date, 13 * 60 * 60'000}, 0);
    // Unless a price has changed during the hidden mode, the last comparison would prove nothing.
    ASSERT_TRUE(Await([&] { return house::HasToldAll() && getNewest() != before; }));
    input::Settle();
    mode.SetMiniModeState(MiniState::Normal);
    // No wait comes before this: the prices must be right as soon as the window is back.
    EXPECT_EQ(getShown(), getNewest());
}

TEST(MiniTrading, ReportsWaitForTheEndOfTheHiddenMode)
{
    CTestTrader trader;
    // The login data are shared by the whole process, so they are kept here and put back at the
    // end. The checks between are EXPECT, which do not leave the test early.
    const CLoginInfo before = GetLoginInfo();
    GetLoginInfo().reportOptions = kReportPopups;
    GetLoginInfo().reportWarnings = kWarnOfFills;
    GetLoginInfo().reportWindow = kReportsInList;
    const auto isListed = [] {
        // One visible child window is enough for the report to count as shown.
        return std::ranges::any_of(GetMgrLm2()->GetReports().GetChildren(), &CWnd::IsWindowVisible);
    };
    CMiniMode& mode = *trader.GetProgram().GetFrames().FindPart<CMiniMode>();
    mode.SetMiniModeState(MiniState::Hidden);
    COrder fill = trader.MakeOrder("2317.TW", Lm_BS::Buy, 1'000);
    fill.ReportFlags = orderreport::Fill;
    // The report is handed over while everything is hidden. It must not be lost, but appear once
    // the mode ends.
    GetMgrLm2()->GetReports().FilterOrderReport(fill);
    EXPECT_FALSE(isListed());
    mode.SetMiniModeState(MiniState::Normal);
    EXPECT_TRUE(isListed());
    GetLoginInfo() = before;
}
} // namespace
