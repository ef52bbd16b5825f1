// The order bar beside a page: whose symbol it takes, and when it goes.
#include "frame/AutoPlay.h"
#include "frame/MainFrame.h"
#include "frame/SymbolInput.h"
#include "frame/Workspaces.h"
#include "kyTrade/OrderForm.h"
#include "kyTrade/TradeBar.h"
#include "menus/MainMenus.h"
#include "pages/Doc.h"
#include "panes/PaneTabCtrl.h"
#include "program/FrameMgr.h"
#include "quote/QuoteGridWnd.h"
#include "quote/QuotePaneWnd.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Trading.h"
#include "services/KywMgr.h"
#include "symbols/SymbolComboBox.h"
#include "testing/Hurry.h"
#include "testing/Looks.h"
#include "testing/Steps.h"
#include "trade/book/TradeWindows.h"
#include "trade/frame/FrameTrading.h"
#include "trade/mini/OrderTabs.h"
#include "trade/reports/TradeReportCore.h"
#include "trade/testing/FindVisible.h"
#include "trade/testing/QuickReportPage.h"
#include "trade/testing/TestTrader.h"
#include "ui/Around.h"
#include "ui/ClickAside.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"
#include "ui/Topmost.h"

namespace
{
using Bar = CTradePaneManager::Bar;
using Form = CMiniTradeBase;

// The fixture derives from the trader, so each test starts with the customer "demo" logged in and
// calls MakeOrder, Send or QueryOrders as its own members. The helpers act on the live windows as
// hands would, through input, and look the windows up again at each call, because the tests dock,
// hide and replace them.
class BesidePage : public testing::Test, public CTestTrader
{
protected:
    // The fixed size keeps the click positions of the tests inside the frame. The search for the
    // table assigns grid_ within its condition, which is tried until the page has the table.
    // EXPECT stands here because a constructor cannot hold ASSERT, whose failure returns from the
    // function.
    BesidePage()
    {
        Frame().SetWindowPlacement({.normal = {0, 0, 1280, 720}});
        Frame().SetForegroundWindow();
        EXPECT_TRUE(Await([this] { return (grid_ = FindVisible<CQuoteGridWnd>(Frame())) != nullptr; }));
        input::Settle();
    }

    CMainFrame& Frame() { return GetProgram().GetFrame(); }
    CTradePaneManager& Panes() { return CFrameTrading::Of(Frame())->GetTradePaneManager(); }
    // The control must be an edit field, or the cast throws std::bad_cast. It belongs to the form
    // in the visible bar; fields of a form elsewhere are reached through the reference from
    // ShowForm.
    CEdit& Field(Form::Control field) { return dynamic_cast<CEdit&>(*GetForm().GetDlgItem(field)); }
    // It goes through the bar that is visible now, so it must not be called while the bar is
    // hidden. A reference kept from before may be to another form than the one that the next call
    // gives.
    Form& GetForm() { return *CFrameTrading::Of(Frame())->GetVisibleTradeBar()->GetActiveTradeDlg(); }
    CString GetSymbol() { return GetForm().GetOrder().ProdID; }
    // The row counts as it is shown, while the field is an identifier whose column has to be
    // searched. The table must have that field, for the loop otherwise ends with the number of
    // columns, one past the last index.
    CRect GetCell(int row, int field)
    {
        int column = 0;
        while (column < grid_->GetColumnCount() && grid_->GetColumnField(column) != field)
            ++column;
        return grid_->GetCellRect(row, column);
    }
    // For clicks on text at the left of a wide cell. The cell is cut to a square: with a height of
    // 20 its right edge becomes left + 20, and the click falls 10 pixels from the left.
    void Click(int row, int field)
    {
        CRect cell = GetCell(row, field);
        cell.right = cell.left + cell.Height(); // names stand at the left
        input::Click(*grid_, cell.CenterPoint());
        input::Settle();
    }
    // The click selects what the field holds, so the text replaces it. That works for the first
    // click into a field; a second one in a row sets the caret, and the text would be added there.
    // Nothing settles here, as the tests read the form straight after it.
    void Enter(Form::Control field, const char* text)
    {
        input::Click(Field(field), Field(field).GetClientRect().CenterPoint());
        input::Type(text);
    }

    enum class Place { Docked, ByKeys, TornOff, Mini, Basket, Page };
    // It brings up an order form at the given place and returns it. The three places of the bar
    // share the way out through GetForm, after the pane is docked; the others have a form of their
    // own and return it from their case.
    Form& ShowForm(Place place)
    {
        const auto open = [this](TradeWindow window) -> CWnd& { return *CTradeWindows::Get().Open(window, Frame()); };
        switch (place) {
        case Place::Docked: Panes().DockTradePane(Bar::Order, DockSide::Bottom); break;
        case Place::ByKeys:
            Panes().DockTradePane(Bar::Order, DockSide::Bottom);
            Frame().ExecuteCommand(cmd::EnterOrderByKeys);
            break;
        // An empty side means no docking at all: the pane floats in a window of its own, and
        // GetTopLevel of its form is then no longer the frame.
        case Place::TornOff: Panes().DockTradePane(Bar::Order, {}); break;
        case Place::Mini: {
            CWnd& mini = open(TradeWindow::MiniOrder);
            // Topmost, so it stays above the frame even when a test brings the frame to the
            // foreground.
            SetTopmost(mini, true);
            return *FindVisible<Form>(mini);
        }
        case Place::Basket: return *FindVisible<Form>(open(TradeWindow::Basket));
        case Place::Page: {
            // The helper object ends with this block, but the form returned lives in the pane that
            // it has shown. The pane therefore has to outlast the helper.
            CQuickReportPage page(Frame());
            page.Show(CQuickReportModeData::kOrderEntry);
            return *FindVisible<Form>(page.GetPane());
        }
        }
        return GetForm();
    }

    // The table of the page found last, owned by its window and not by the fixture. A test that
    // changes pages has to look for it again before it uses this pointer.
    CQuoteGridWnd* grid_ = nullptr;
};

TEST_F(BesidePage, TheBarTakesTheSymbolThatHeClicksIfHeWantsThatAndNoOther)
{
    constexpr int kRow = 2; // of 2330; 2317 follows
    Enter(Form::Symbol, "1101");
    Click(kRow, field::Name);
    EXPECT_EQ(GetSymbol(), "1101.TW");

    // Until here the same click has left 1101 in the bar. The setting is written in place, and the
    // next click already follows it.
    DealMgr()->GetTradeSetting().m_dwPriceToOrder = 1;
    Click(kRow, field::Name);
    EXPECT_EQ(GetSymbol(), "2330.TW");
    Enter(Form::Volume, "7");
    Click(kRow, field::Name);
    // The figure typed counts lots of 1000 shares, so 7 gives 7000. A further click on the same
    // stock must not reset the form and lose that volume.
    EXPECT_EQ(GetForm().GetOrder().Vol, 7000);
    Click(kRow + 1, field::Price); // he only goes through the list
    EXPECT_EQ(std::pair(GetSymbol(), GetForm().GetOrder().Vol), std::pair(CString("2330.TW"), 7000));
    Click(kRow + 1, field::Name);
    EXPECT_EQ(GetSymbol(), "2317.TW");
    // With another stock the old volume must go, or 7 lots meant for 2330 would be ordered of
    // 2317. What the form proposes instead is left open.
    EXPECT_NE(GetForm().GetOrder().Vol, 7000);
}

TEST_F(BesidePage, APriceForAWindowOfItsOwnLeavesTheBarAlone)
{
    DealMgr()->GetTradeSetting().m_dwPriceToOrder = 1;
    DealMgr()->GetTradeSetting().m_nClickTarget = static_cast<int>(OrderTarget::OrderWindow);
    Enter(Form::Symbol, "1101");
    // Each try double-clicks again, because a cell without a quote has no price to hand over. The
    // loop ends as soon as the window for orders exists, and the bar must still hold 1101 by then.
    ASSERT_TRUE(Await([&] { // the table may get its quote later
        input::DoubleClick(*grid_, GetCell(2, field::BestBid).CenterPoint());
        return CTradeWindows::Get().Find(TradeWindow::MiniOrder) != nullptr;
    }));
    input::Settle();
    EXPECT_EQ(GetSymbol(), "1101.TW");
}

// He lets the question of that window stand, and goes on with another order.
TEST_F(BesidePage, APriceForAWindowThatAsksHimGoesIntoTheBarAndAnswersNothing)
{
    DealMgr()->GetTradeSetting().m_nClickTarget = static_cast<int>(OrderTarget::OrderWindow);
    // It is called for its wait: the quote of 2317 has to be there before the double-click on its
    // price further down, which happens once and is not repeated.
    GetKey("2317.TW");
    const COrder first = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(CTradeWindows::Get().HandOrder(TradeWindow::MiniOrder, Frame(), OrderWish::FillIn, first));
    input::Settle();
    ASSERT_EQ(GetActiveWindow(), CTradeWindows::Get().Find(TradeWindow::MiniOrder));
    // It runs while the question of the first order is open. The window for orders is disabled
    // beneath its question, so the price of row 3 has to go to the bar, where the typed 3 becomes
    // 3000 shares. The last Enter then raises the second question.
    const auto orderAnother = [this] {
        Frame().SetForegroundWindow();
        input::Settle();
        input::DoubleClick(*grid_, GetCell(3, field::BestBid).CenterPoint());
        // A window beneath its own question is disabled. Typing before an enabled one is active
        // would send the 3 and the Enter to the wrong place, where Enter could answer the first
        // question.
        EXPECT_TRUE(Await([] { return GetActiveWindow() && GetActiveWindow()->IsWindowEnabled(); }));
        input::Type("3");
        input::PressKey(VK_RETURN);
    };
    // It closes the dialog opened last. The check comes first, since back() on an empty list is
    // undefined. It serves twice: look closes the second question with it, and the final step
    // closes the first.
    const auto decline = [] {
        ASSERT_FALSE(GetOpenDialogs().empty());
        GetOpenDialogs().back()->EndDialog(DialogResult::Cancel);
    };
    const auto look = [&, this] {
        EXPECT_EQ(GetOpenDialogs().size(), 2U) << "he is asked for each";
        EXPECT_EQ(std::pair(GetSymbol(), GetForm().GetOrder().Vol), std::pair(CString("2317.TW"), 3000));
        decline();
    };
    // Enter in the window for orders opens the first question, and the steps run in turn while it
    // stands. Both questions end in Cancel, so an order at the server would mean that some key has
    // answered one of them.
    input::During({orderAnother, look, decline}, [] { input::PressKey(VK_RETURN); });
    EXPECT_TRUE(QueryOrders(AccountKind::Securities).empty());
}

TEST_F(BesidePage, WhoAnswersBeneathTheDialogOfAnotherWindowOrdersOnAtOnce)
{
    // A window apart from the frame, to own the third dialog. Its message disables this window and
    // leaves the frame alone.
    CWnd other;
    other.Create({.rect = {0, 0, 300, 200}, .style = WS_VISIBLE});
    Frame().SetForegroundWindow();
    // The lots become shares, so 2 gives 2000. It presses the button itself, which has to be
    // enabled again for the second order.
    const auto order = [this](int lots) {
        GetForm().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, lots * 1000));
        input::Click(*GetForm().GetDlgItem(Form::Send), {5, 5});
    };
    const auto tellElsewhere = [&other] { ShowMessage(&other, "open"); };
    const auto close = [] { GetOpenDialogs().back()->EndDialog(DialogResult::Cancel); };
    // Cancel comes first, because orders stay at the server: after that round there must be none,
    // and after Ok exactly the one for a single lot. The order for two lots is declined in both
    // rounds.
    for (const DialogResult result : {DialogResult::Cancel, DialogResult::Ok}) {
        // The front of the list is the oldest dialog, here the question of the first order. The
        // message elsewhere was opened later and still runs inside it, so the call that asked
        // cannot return yet. The form must nevertheless be free at once, and the second order is
        // sent from right here.
        const auto answerAndGoOn = [&, this] {
            GetOpenDialogs().front()->SetForegroundWindow();
            input::Settle();
            input::AnswerBox(result);
            EXPECT_TRUE(Await([this] { return GetForm().GetDlgItem(Form::Send)->IsWindowEnabled(); }));
            EXPECT_EQ(GetActiveWindow(), &Frame());
            order(2);
        };
        const auto decline = [&close] {
            EXPECT_EQ(GetOpenDialogs().size(), 2U) << "he is asked about the next one";
            close();
        };
        // The dialogs open in the order question, message, second question. The first is answered
        // from beneath the message, decline closes the last, and close ends the message, after
        // which the nested calls can unwind.
        input::During({tellElsewhere, answerAndGoOn, decline, close}, [&order] { order(1); });
        EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), result == DialogResult::Ok ? 1U : 0U);
    }
    other.DestroyWindow();
}

TEST_F(BesidePage, WhatHeTypesAfterAClickReplacesTheField)
{
    Enter(Form::Symbol, "2330");
    Enter(Form::Price, "600");
    // The change of stock lies between the two prices, so the form has dealt with the old 600
    // before the new one is typed. Without replacement the field would hold the digits of both.
    Enter(Form::Symbol, "2317");
    EXPECT_EQ(GetSymbol(), "2317.TW");
    Enter(Form::Price, "150");
    EXPECT_EQ(GetForm().GetOrder().Price, 150);
    // The next click sets the caret.
    input::Click(Field(Form::Price), {Field(Form::Price).GetClientRect().right - 2, 5});
    input::Type("5");
    // The click near the right edge puts the caret behind 150, so the 5 is appended and makes
    // 1505.
    EXPECT_EQ(GetForm().GetOrder().Price, 1505);
}

// Or else Delete takes a stock out of the page, or cancels an order there.
TEST_F(BesidePage, BehindAMenuOrAWindowThatHeHasOpenedHeGoesOnWithHisNumber)
{
    CWnd& menus = Frame().GetMenus().GetBar();
    CWnd& status = Frame().GetStatusBar();
    CWnd& buttons = *status.GetDlgItem(CTradeBarPane::kId);
    // The points lie at the right end of the menu bar and of the status bar, and inside the button
    // for the holdings. Only the button is bound to a command here; the test copes with clicks
    // that open nothing.
    const std::tuple<const char*, CWnd*, CPoint> clicks[] = {
        {"menu", &menus, {menus.GetClientRect().right - 5, 5}},
        {"status bar", &status, {status.GetClientRect().right - 5, 5}},
        {"holdings", buttons.GetDlgItem(cmd::ShowAccounting.value), {5, 5}}};
    for (const Place place : {Place::Docked, Place::TornOff, Place::Mini}) {
        Form& form = ShowForm(place);
        for (const auto& [name, clicked, at] : clicks) {
            SCOPED_TRACE(Format("%d, %s", static_cast<int>(place), name));
            form.GetTopLevel()->SetForegroundWindow();
            input::Settle();
            form.LeadTo(Form::Volume);
            input::Type("15");
            {
                const input::Hurry customer;
                Frame().SetForegroundWindow(); // as the desktop does when he clicks there
                input::Settle();
                input::Click(*clicked, at);
            }
            input::Settle();
            CWnd* window = GetActiveWindow();
            // If the click has left the frame or the window of the form active, nothing new has
            // come up. The stock positions are opened instead, so in each round there is another
            // window that holds the focus and then goes away.
            if (window == &Frame() || window == form.GetTopLevel())
                window = CTradeWindows::Get().Open(TradeWindow::StockPositions, Frame());
            input::Settle();
            ASSERT_TRUE(window && HoldsFocus(*window));
            const input::Hurry customer;
            // The window is hidden, not destroyed, which takes the focus from it. The frame comes
            // forward even when the form stands in a window of its own, and yet the volume of that
            // form must get the keyboard back.
            window->ShowWindow(false);
            Frame().SetForegroundWindow(); // to which the desktop leads him
            EXPECT_TRUE(Await([&form] { return form.GetDlgItem(Form::Volume)->HasFocus(); }));
        }
    }
}

// Or else the next code that he types is a number for an order in the other window.
TEST_F(BesidePage, BehindTheQuestionOfAnOrderHeGoesOnInItsFormWhereverThatIs)
{
    for (const Place place : {Place::Docked, Place::TornOff, Place::Mini, Place::Basket, Place::Page}) {
        Form& form = ShowForm(place);
        CWnd& window = *form.GetTopLevel();
        const CRect rect = window.GetWindowRect();
        // The offset brings the corner to (0, 400): a window at (300, 200) moves by (-300, 200).
        // The frame has its middle near (640, 360), above the moved window, so a question centred
        // on the frame instead would fail the check in reply.
        if (&window != &Frame()) window.MoveWindow(rect.Offset(CPoint{0, 400} - rect.TopLeft())); // not in its middle
        // Enter sends the order and Escape declines it. Both must lead back to the same form, and
        // the order is filled in anew for each, since the first answer may have changed the form.
        for (const int answer : {VK_RETURN, VK_ESCAPE}) {
            SCOPED_TRACE(Format("%d, %d", static_cast<int>(place), answer));
            window.SetForegroundWindow();
            input::Settle();
            form.SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
            form.LeadTo(Form::Volume);
            const auto reply = [&window, answer] {
                ASSERT_EQ(GetOpenDialogs().size(), 1U);
                EXPECT_TRUE(window.GetWindowRect().Contains(GetActiveWindow()->GetWindowRect().CenterPoint()));
                input::PressKey(answer);
            };
            // The outer Enter is pressed in the volume and raises the question; reply runs while
            // that is open. The keyboard is looked at only after the answers of the server, which
            // could move it as well.
            input::During({reply}, [] { input::PressKey(VK_RETURN); });
            AwaitAnswers();
            input::Settle();
            EXPECT_EQ(GetActiveWindow(), &window);
            EXPECT_TRUE(HoldsFocus(form));
        }
    }
}

TEST_F(BesidePage, ACodeThatHeTypesAfterAnOrderTurnsThePageAndOrdersNothing)
{
    OrderUnasked(); // and nothing is cleared
    GetForm().SetOrder(MakeOrder("2317.TW", Lm_BS::Buy, 1000));
    input::Click(*GetForm().GetDlgItem(Form::Send), {5, 5});
    AwaitAnswers();
    // The click on the button has sent the order, and the form still holds it. The code must go to
    // the symbol input of the frame, and its Enter must turn the page. Were the form to take that
    // Enter, a second order would reach the server without a question.
    input::Type("2330");
    input::PressKey(VK_RETURN);
    AwaitAnswers();
    EXPECT_EQ(Frame().GetSymbolInput().GetSymbol(), "2330.TW");
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 1U);
}

TEST_F(BesidePage, TheBarKeepsTheKeyboardWhereverItOrTheWindowGoes)
{
    GetForm().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
    Field(Form::Volume).SetFocus();
    // The comma settles first and then reads the focus, so late messages of the docking or of the
    // new window mode count too.
    const auto isKept = [this] { return input::Settle(), Field(Form::Volume).HasFocus(); };
    // The first element fixes the type, so the empty braces are an optional without a side, the
    // floating pane. In each place the three commands run in this order, and the last one leaves
    // full screen before the pane moves on.
    for (const std::optional<DockSide> place : {std::optional(DockSide::Bottom), {}, std::optional(DockSide::Top)}) {
        Panes().DockTradePane(Bar::Order, place);
        EXPECT_TRUE(isKept()) << Panes().GetTradePane().IsFloating();
        for (const CommandId mode : {cmd::FullScreen, cmd::FullScreenAlone, cmd::LeaveFullScreen}) {
            Frame().ExecuteCommand(mode);
            EXPECT_TRUE(isKept()) << GetCommandName(mode);
        }
    }
}

// Or else Delete, meant for his number or his order, takes a stock out of the page, and Enter sends what stands in its
// form.
TEST_F(BesidePage, WhoLosesWhatHeWorksInByALogoutIsNotHeardInThePageBeforeHeTurnsThere)
{
    // The command asks whether he means it, and the step answers Yes while the box is open. The
    // call returns when the logout is done with.
    const auto logOutHimself = [] {
        input::During({[] { input::AnswerBox(DialogResult::Yes); }},
                      [] { GetFrameMgr()->ExecuteCommand(cmd::Logout); });
    };
    const auto comeToPage = [this] {
        input::Settle();
        Frame().SetForegroundWindow(); // as the desktop does where a window has gone, or has come beside it
        input::Settle();
    };
    // The other way to lose the login: the service is logged out directly, without a command or a
    // question.
    const auto isLoggedOut = [] { GetServices()->GetMgrKys().Logout(); };
    const auto& list = dynamic_cast<const CQuotePaneWnd&>(*grid_->GetParent());
    // A probe with an effect: if the page hears Delete, the marked stock leaves the list and
    // another mark takes its place. A true result therefore costs a stock, and the rounds mark row
    // 2 again before they go on.
    const auto isHeard = [&list] {
        const CString marked = list.GetSettings().GetActiveSymbolID();
        input::PressKey(VK_DELETE);
        return list.GetSettings().GetActiveSymbolID() != marked;
    };
    // It returns the work as a function to be run later, in each round anew. The place is captured
    // by value, because the parameter is gone by then. The work stops in the middle of a number, 3
    // typed over 2 lots, and names the form as the part he was in.
    const auto enter = [this](Place place) {
        return [this, place]() -> CWnd& {
            Form& form = ShowForm(place);
            form.SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 2000));
            form.LeadTo(Form::Volume);
            input::Settle();
            input::Type("3");
            return form;
        };
    };
    const auto markOrder = [this]() -> CWnd& {
        Panes().ShowBar(Bar::Report, true);
        input::Settle();
        CWnd& orders = FindVisible<CTradeReportCore>(*Panes().GetPane(Bar::Report))->GetOrdersReport();
        input::Click(orders, orders.GetClientRect().CenterPoint());
        return orders;
    };
    // Each entry returns the window in which he was at work when the login ended. The fifth types
    // in the form first and then clicks into the table, so he has turned to the page himself and
    // is to be heard there.
    const std::function<CWnd&()> works[] = {
        enter(Place::Docked),
        enter(Place::TornOff),
        enter(Place::Mini),
        markOrder,
        [this, enter]() -> CWnd& { return enter(Place::Docked)(), Click(3, field::Name), *grid_; },
        enter(Place::ByKeys)}; // from then on the keyboard stays there
    for (const auto& work : works) {
        // Both kinds of logout follow each work, and every round logs in again at its end, so the
        // next one starts with trading windows to work in.
        for (const std::function<void()>& logOut : {std::function<void()>(logOutHimself), {isLoggedOut}}) {
            SCOPED_TRACE(&work - works);
            Click(2, field::Name);
            const CWnd& part = work();
            // In one comparison this settles what to expect: work in the table survives the logout
            // and the page hears Delete, while any other part disappears and the page must stay
            // deaf until he turns to it.
            const bool stays = &part == grid_;
            logOut();
            comeToPage();
            ASSERT_TRUE(grid_->IsWindowVisible() && part.IsWindowVisible() == stays);
            input::Type("5"); // which nothing takes
            EXPECT_EQ(isHeard(), stays);
            // It plays a login that fails, by its two changes of state, while the dialog is open,
            // and then leaves the dialog by Escape. None of that counts as turning to the page.
            const auto failToLogIn = [] {
                for (const ConnectState state : {ConnectState::LoggingIn, ConnectState::LoggedOut})
                    GetServices()->GetMgrKys().SetState(state);
                input::PressKey(VK_ESCAPE);
            };
            input::During({failToLogIn}, [this] { input::Click(*Frame().GetDlgItem(cmd::Login.value), {5, 5}); });
            GetProgram().LogIn("2330.TW");
            // Taken between the two logins: the program runs again, but the customer's trading
            // does not yet. When his order bar appears with LogIn, it must not draw the focus to
            // itself.
            const CWnd* const focus = GetFocusIn(Frame());
            LogIn("demo");
            input::Settle();
            EXPECT_EQ(GetFocusIn(Frame()), focus) << "he may type there by then";
            comeToPage();
            EXPECT_EQ(isHeard(), stays);
            // An arrow key is enough to turn to the page. The same Delete that was ignored just
            // before now takes a stock out, which also shows that the silence did not come from a
            // page unable to hear.
            input::PressKey(VK_DOWN);
            EXPECT_TRUE(isHeard());
        }
    }
}

TEST_F(BesidePage, WhoLosesHisOrderWindowAsHisTradingEndsAloneIsNotHeardInThePageEither)
{
    const auto& list = dynamic_cast<const CQuotePaneWnd&>(*grid_->GetParent());
    Click(2, field::Name);
    const CString marked = list.GetSettings().GetActiveSymbolID();
    const Form& form = ShowForm(Place::Mini);
    input::Settle();
    input::Type("3");
    // The trader's own logout, in contrast to the command for the whole program. The form is
    // looked at afterwards, so its window may vanish but the object has to remain.
    LogOut();
    ASSERT_FALSE(form.IsWindowVisible());
    Frame().SetForegroundWindow(); // as the desktop does then
    input::Settle();
    input::PressKey(VK_DELETE);
    EXPECT_EQ(list.GetSettings().GetActiveSymbolID(), marked);
}

TEST_F(BesidePage, WhoLeavesTheFormOfAPageByAClickIsNotHeardInTheNextPageBeforeHeTurnsThere)
{
    const auto pressTab = [this] {
        input::Click(*FindVisible<CTabCtrl>(Frame().GetStatusBar()), {10, 8}); // the first one
    };
    const auto chooseInMenu = [this] { // another page in its place
        CWnd& menus = Frame().GetMenus().GetBar();
        input::Click(menus, {menus.GetClientRect().right - 5, 5});
        Frame().OpenLink("page://[Kyro.RCFILE]\\HOME");
    };
    Click(2, field::Name);
    for (const std::function<void()>& leave : {std::function<void()>(pressTab), {chooseInMenu}}) {
        // Each round starts from this workspace again, since the one before has ended in another
        // page.
        Frame().GetWorkspaces().SwitchWorkspace(1);
        ShowForm(Place::Page).LeadTo(Form::Volume);
        input::Settle();
        input::Type("3");
        leave();
        input::Settle();
        // The list is looked up in the page that shows now; grid_ still points to the table of the
        // page from the beginning.
        const auto& list = dynamic_cast<const CQuotePaneWnd&>(*FindVisible<CQuoteGridWnd>(Frame())->GetParent());
        // The list has the focus and still must ignore Delete. Whoever changes this has to keep
        // the two apart: where the keyboard is, and whether he has turned there by an act of his
        // own.
        ASSERT_TRUE(HoldsFocus(list));
        const CString marked = list.GetSettings().GetActiveSymbolID();
        input::PressKey(VK_DELETE);
        EXPECT_EQ(list.GetSettings().GetActiveSymbolID(), marked);
        input::PressKey(VK_DOWN);
        input::PressKey(VK_DELETE);
        EXPECT_NE(list.GetSettings().GetActiveSymbolID(), marked);
    }
}

// Or else Enter, meant for the order in the bar, sends the one that he has begun in that page.
TEST_F(BesidePage, WhoClicksOnATabWhosePageTakesTheBarAwayIsNotHeardThereBeforeHeTurnsThere)
{
    ASSERT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\SPLIT_TRADE"));
    input::Settle();
    // This form is used again after the workspace has changed twice. The page has to stay alive
    // while it is hidden, with its half-made order of 2330 in it.
    Form& ofPage = *FindVisible<COrderTabs>(Frame())->GetForm();
    ofPage.SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
    input::Click(*ofPage.GetDlgItem(Form::Volume), {5, 5});
    Frame().GetWorkspaces().SwitchWorkspace(1);
    ASSERT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\HOME"));
    // Without questions an Enter that reaches the form of the page goes through to the server. The
    // final check of the orders would then catch it, instead of a box that merely stays open.
    OrderUnasked();
    for (const Place place : {Place::Docked, Place::TornOff}) {
        SCOPED_TRACE(static_cast<int>(place));
        Frame().GetWorkspaces().SwitchWorkspace(1);
        input::Settle();
        Form& form = ShowForm(place);
        form.SetOrder(MakeOrder("2317.TW", Lm_BS::Buy, 1000));
        form.LeadTo(Form::Volume);
        input::Settle();
        input::Type("5");
        input::Click(*FindVisible<CTabCtrl>(Frame().GetStatusBar()), {10, 8}); // the first one
        input::Settle();
        ASSERT_FALSE(Panes().IsBarShown(Bar::Order));
        Frame().SetForegroundWindow(); // as the desktop does where a window has gone
        input::Settle();
        ASSERT_TRUE(HoldsFocus(ofPage));
        // One Enter might do no more than lead from one field to the next. Several in a row must
        // not add up to an order either.
        for (int press = 0; press < 3; ++press)
            input::PressKey(VK_RETURN);
        AwaitAnswers();
        EXPECT_TRUE(QueryOrders(AccountKind::Securities).empty());
    }
}

TEST_F(BesidePage, WhoChoosesTheFormOfAnotherMarketByAClickIsHeardThereAtOnce)
{
    for (const Place place : {Place::Docked, Place::Page}) {
        SCOPED_TRACE(static_cast<int>(place));
        Form& form = ShowForm(place);
        form.SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
        // The form stands either in the bar, with a drop-down list for the markets, or in a page,
        // with tabs. Row 0 is the market of the given form and row 1 its neighbour. The arrow
        // moves by one from the present choice, so calls have to alternate; the tabs are hit at x
        // = 20 and x = 80.
        const auto choose = [&form](int row) {
            if (auto* const bar = FindAround<CTradeBar>(&form)) {
                CWnd& deals = *bar->GetDlgItem(CTradeBar::kDeals.value);
                input::Click(deals, {5, 5});
                input::PressKey(row == 0 ? VK_UP : VK_DOWN);
                input::PressKey(VK_RETURN);
            } else {
                CPaneTabCtrl& tabs = *FindVisible<CPaneTabCtrl>(*FindAround<COrderTabs>(&form));
                input::Click(tabs, {20 + row * 60, 10});
            }
            input::Settle();
        };
        form.LeadTo(Form::Volume);
        input::Type("3");
        choose(1);
        ASSERT_FALSE(form.IsWindowVisible());
        input::Type("MXF01");
        choose(0);
        // Back in the first form the symbol must have the focus, not the volume where he typed
        // before. Enter then has to move on from there, which shows that the form hears keys and
        // does not merely hold the focus.
        ASSERT_TRUE(form.IsWindowVisible() && form.GetDlgItem(Form::Symbol)->HasFocus());
        input::PressKey(VK_RETURN);
        EXPECT_FALSE(form.GetDlgItem(Form::Symbol)->HasFocus()) << "it leads on to his order";
    }
}

TEST_F(BesidePage, WhoClosesAnotherPaneBesideHisNumberIsNotHeardInThePageBeforeHeTurnsThere)
{
    const auto& list = dynamic_cast<const CQuotePaneWnd&>(*grid_->GetParent());
    Click(2, field::Name);
    const CString marked = list.GetSettings().GetActiveSymbolID();
    Panes().ShowBar(Bar::Report, true);
    const CXTPDockingPane& reports = *Panes().GetPane(Bar::Report);
    // The report pane is shown before the form is led to its volume, so that the appearance of the
    // pane cannot take the keyboard afterwards. Its closing is then the one thing that could.
    ShowForm(Place::Docked).LeadTo(Form::Volume);
    input::Settle();
    input::Type("3");
    input::Click(reports, reports.GetButtonRect(CXTPDockingPane::kCloseButton).CenterPoint());
    input::Settle();
    EXPECT_FALSE(Panes().IsBarShown(Bar::Report));
    input::PressKey(VK_DELETE);
    EXPECT_EQ(list.GetSettings().GetActiveSymbolID(), marked);
}

// Else Delete, meant for the order that he has marked there, takes a stock out of the page.
TEST_F(BesidePage, WhoWorksInATornOffPaneAndClosesAnotherOneIsNotHeardInThePageEither)
{
    const auto& list = dynamic_cast<const CQuotePaneWnd&>(*grid_->GetParent());
    Click(2, field::Name);
    const CString marked = list.GetSettings().GetActiveSymbolID();
    Panes().DockTradePane(Bar::Report, {});
    CWnd& reports = *Panes().GetPane(Bar::Report)->GetTopLevel();
    // The torn-off orders are his last place of work in both rounds. The rounds differ in whether
    // a number was begun in the bar before, which must not change where Delete goes once the bar
    // is closed.
    for (const bool hasTyped : {false, true}) {
        SCOPED_TRACE(hasTyped);
        ShowForm(Place::Docked).LeadTo(Form::Volume);
        input::Settle();
        if (hasTyped) input::Type("3");
        reports.SetForegroundWindow();
        input::Settle();
        input::Click(reports, reports.GetClientRect().CenterPoint());
        {
            const input::Hurry customer;
            Frame().SetForegroundWindow(); // as the desktop does for a click
            input::Settle();
            // This is the pane of the order bar, not the torn-off reports. Its closing leaves the
            // frame in front, without the field that had the keyboard, and ShowForm docks it again
            // for the second round.
            const CXTPDockingPane& pane = Panes().GetTradePane();
            input::Click(pane, pane.GetButtonRect(CXTPDockingPane::kCloseButton).CenterPoint());
        }
        input::Settle();
        ASSERT_FALSE(Panes().IsBarShown(Bar::Order));
        input::PressKey(VK_DELETE);
        EXPECT_EQ(list.GetSettings().GetActiveSymbolID(), marked);
    }
}

TEST_F(BesidePage, WhoClosesATornOffPaneGoesOnInTheFieldWhereHeHasTyped)
{
    for (const Place place : {Place::Docked, Place::Page}) {
        SCOPED_TRACE(static_cast<int>(place));
        // The pane is torn off anew in each round, because the round before has closed it. It
        // comes before the form, so the form gets the keyboard last.
        Panes().DockTradePane(Bar::Report, {});
        CXTPDockingPane& reports = *Panes().GetPane(Bar::Report);
        Form& form = ShowForm(place);
        form.SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
        form.LeadTo(Form::Volume);
        input::Settle();
        input::Type("3");
        ASSERT_TRUE(form.GetDlgItem(Form::Volume)->HasFocus());
        {
            const input::Hurry customer;
            reports.GetTopLevel()->SetForegroundWindow(); // as the desktop does for a click
            input::Settle();
            input::Click(reports, reports.GetButtonRect(CXTPDockingPane::kCloseButton).CenterPoint());
        }
        input::Settle();
        ASSERT_FALSE(Panes().IsBarShown(Bar::Report));
        EXPECT_TRUE(form.GetDlgItem(Form::Volume)->HasFocus());
    }
}

// Or else the order that stands in the page leaves, with a number that he has typed for the other one.
TEST_F(BesidePage, FiguresForATornOffFormNeverComeIntoThatOfThePage)
{
    ASSERT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\SPLIT_TRADE"));
    input::Settle();
    Form& ofPage = *FindVisible<COrderTabs>(Frame())->GetForm();
    ofPage.SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
    input::Click(*ofPage.GetDlgItem(Form::Volume), {5, 5});
    Form& form = ShowForm(Place::TornOff);
    form.SetOrder(MakeOrder("2317.TW", Lm_BS::Buy, 1000));
    form.LeadTo(Form::Volume);
    input::Settle();
    input::Type("1");
    {
        const input::Hurry customer;
        Frame().SetForegroundWindow(); // as the desktop does for a click
        input::Settle();
        input::Click(Frame().GetStatusBar(), {700, 8});
    }
    ASSERT_TRUE(HoldsFocus(ofPage));
    // The focus has landed in the form of the page without a click there. The 5 belongs to the
    // torn-off order, so the 1000 shares of 2330 must stay. After a click into the volume the same
    // key counts and makes 5000.
    input::Type("5");
    EXPECT_EQ(ofPage.GetOrder().Vol, 1000);
    input::Click(*ofPage.GetDlgItem(Form::Volume), {5, 5});
    input::Type("5");
    EXPECT_EQ(ofPage.GetOrder().Vol, 5000);
}

TEST_F(BesidePage, WhoClosesTheBarHimselfIsHeardInThePageAtOnce)
{
    const auto& list = dynamic_cast<const CQuotePaneWnd&>(*grid_->GetParent());
    const auto pressButton = [this] {
        const CXTPDockingPane& pane = Panes().GetTradePane();
        input::Click(pane, pane.GetButtonRect(CXTPDockingPane::kCloseButton).CenterPoint());
    };
    const auto pressSwitch = [this] {
        const CWnd& buttons = *Frame().GetStatusBar().GetDlgItem(CTradeBarPane::kId);
        input::Click(*buttons.GetDlgItem(cmd::ShowOrderBar.value), {5, 5});
    };
    // The counterpart to the tests above: closing the bar by its own button or by its switch is
    // itself a turn to the page. Delete must work without a further click or arrow key.
    for (const Place place : {Place::Docked, Place::TornOff}) {
        for (const std::function<void()>& close : {std::function<void()>(pressButton), {pressSwitch}}) {
            SCOPED_TRACE(static_cast<int>(place));
            Click(2, field::Name);
            ShowForm(place).LeadTo(Form::Volume);
            input::Settle();
            input::Type("3");
            close();
            input::Settle();
            ASSERT_FALSE(Panes().IsBarShown(Bar::Order));
            Frame().SetForegroundWindow();
            input::Settle();
            // It is read in each round, since the Delete of the round before has already taken a
            // stock out of the list.
            const CString marked = list.GetSettings().GetActiveSymbolID();
            input::PressKey(VK_DELETE);
            EXPECT_NE(list.GetSettings().GetActiveSymbolID(), marked);
        }
    }
}

// He empties the form by Escape, once too often, and wants to clear its code.
TEST_F(BesidePage, WhoHidesTheBarByEscapeDeletesNothingElsewhereBeforeHeTurnsThere)
{
    OrderUnasked();
    COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    // The answer fills in the number of the order, by which the report is searched and the server
    // asked further down.
    Send(order);
    const auto& list = dynamic_cast<const CQuotePaneWnd&>(*grid_->GetParent());
    const CString marked = list.GetSettings().GetActiveSymbolID();
    CXTPReportControl* orders = nullptr;
    // The pointer is captured by reference, as the report is found only after its pane has been
    // docked. It must be set before the first call and is renewed for each side.
    const auto clickOrder = [&orders] { input::Click(*orders, orders->GetRowRect(0).CenterPoint()), input::Settle(); };
    for (const std::optional<DockSide> side : {std::optional(DockSide::Bottom), {}}) {
        SCOPED_TRACE(side.has_value());
        Panes().DockTradePane(Bar::Report, side);
        auto& reports = *FindVisible<CTradeReportCore>(*Panes().GetPane(Bar::Report));
        ASSERT_TRUE(Await([&] { return reports.GetOrders().FindRow(order.OID) >= 0; }));
        orders = &reports.GetOrdersReport();
        for (const Place place : {Place::Docked, Place::TornOff}) {
            SCOPED_TRACE(static_cast<int>(place));
            input::Settle();
            orders->GetTopLevel()->SetForegroundWindow();
            clickOrder();
            ShowForm(place).LeadTo(Form::Symbol);
            input::Settle();
            input::Type("2303");
            // How many presses it takes depends on what the form still holds, so the loop stops as
            // soon as the bar is gone. One Escape more would go to whatever lies behind it.
            for (int press = 0; press < 4 && Panes().IsBarShown(Bar::Order); ++press)
                input::PressKey(VK_ESCAPE), input::Settle();
            ASSERT_FALSE(Panes().IsBarShown(Bar::Order));
            // Two things could take this Delete, and both are checked: the order marked in the
            // report, which would be cancelled, and the stock marked in the page.
            input::PressKey(VK_DELETE);
            AwaitAnswers();
            EXPECT_TRUE(QueryOrder(order).IsWorking);
            EXPECT_EQ(list.GetSettings().GetActiveSymbolID(), marked);
        }
    }
    // The cross-check: after a click on the order the same key does cancel it. Without this the
    // test would pass even if Delete had no effect in the report.
    orders->GetTopLevel()->SetForegroundWindow();
    clickOrder();
    input::PressKey(VK_DELETE);
    AwaitAnswers();
    EXPECT_FALSE(QueryOrder(order).IsWorking);
}

TEST_F(BesidePage, MenusOpenByTheirLettersFromTheBarWhereverItIsAndLeadBackThere)
{
    for (const std::optional<DockSide> place : {std::optional(DockSide::Bottom), {}}) {
        Panes().DockTradePane(Bar::Order, place);
        Enter(Form::Symbol, "23");
        const auto openMenu = [] { input::PressKey('O', {.alt = true}); };
        const auto openLimits = [] { input::PressKey('L'); };
        const auto leave = [] {
            EXPECT_EQ(GetOpenDialogs().size(), 1U);
            input::PressKey(VK_ESCAPE);
        };
        // Alt+O opens the menu, L chooses in it while it is open, and leave closes the dialog that
        // follows. The focus has to return to the symbol even from the frame's menu to a floating
        // bar.
        input::During({openLimits, leave}, openMenu);
        input::Settle();
        EXPECT_TRUE(Field(Form::Symbol).HasFocus()) << Panes().GetTradePane().IsFloating();
        std::vector<CString> offered;
        input::During({[&] { offered = input::ReadMenu(); }}, openMenu);
        EXPECT_FALSE(offered.empty()) << Panes().GetTradePane().IsFloating();
        // The unfinished code must be as before, so neither O nor L has been typed into the field
        // on the way.
        EXPECT_EQ(Field(Form::Symbol).GetWindowText(), "23");
    }
}

TEST_F(BesidePage, KeysOfCommandsWorkWhereverHeTypesAndThoseOfAFieldAreItsOwn)
{
    const auto leave = [] {
        EXPECT_EQ(GetOpenDialogs().size(), 1U);
        input::PressKey(VK_ESCAPE);
    };
    for (const std::optional<DockSide> place : {std::optional(DockSide::Bottom), {}}) {
        Panes().DockTradePane(Bar::Order, place);
        // One box belongs to the order form and one to the frame, and with a floating pane they
        // have different top-level windows. That is why the window of the box is brought forward
        // before the click.
        for (CWnd* const box :
             std::initializer_list<CWnd*>{&Field(Form::Symbol), FindVisible<CSymbolComboBox>(Frame())}) {
            SCOPED_TRACE(Format("%d %d", Panes().GetTradePane().IsFloating(), box->GetDlgCtrlID()));
            box->GetTopLevel()->SetForegroundWindow();
            input::Click(*box, {5, 5});
            input::Type("23");
            // Ctrl+N and Ctrl+O each open a dialog from within the box and must leave its text
            // alone. Ctrl+Z afterwards belongs to the box, where it undoes the typing, so the text
            // is no longer 23.
            for (const int key : {'N', 'O'})
                input::During({leave}, [key] { input::PressKey(key, {.control = true}); });
            input::Settle();
            EXPECT_EQ(box->GetWindowText(), "23");
            input::PressKey('Z', {.control = true});
            EXPECT_NE(box->GetWindowText(), "23");
        }
    }
}

TEST_F(BesidePage, PagesThatTakeTurnsWaitForHisOrderAndNeverTakeTheKeyboardFromTheBar)
{
    constexpr int kLong = 1000; // seconds, of which the test itself takes few
    CAutoPlay& play = Frame().GetAutoPlay();
    const auto getShown = [this] { return Frame().GetActiveChildDocument()->GetTitle(); };
    // It drives the ticks by hand for the whole time that a page is to stay, 1000 seconds' worth,
    // and reports whether the title has changed. It can be called again, since it compares with
    // the page shown at its start.
    const auto turns = [&] {
        const CString shown = getShown();
        for (int tick = 0; tick < kLong * CAutoPlay::kTicksPerSecond; ++tick)
            play.AutoPlayTick();
        input::Settle();
        return getShown() != shown;
    };
    const auto clickOnPrice = [this] {
        ASSERT_TRUE(Await([this] { // the table may get its quote later
            input::DoubleClick(*grid_, GetCell(2, field::BestBid).CenterPoint());
            return Field(Form::Volume).HasFocus();
        }));
    };
    const auto orderFromNotice = [this] {
        SendMessage(Frame().GetSafeHwnd(), WM_ORDERWISH(OrderWish::FillIn, MakeOrder("2317.TW", Lm_BS::Buy, 1000)));
    };
    // The present page becomes the first of the two that take turns, so the round starts with a
    // page that has the table needed for the double-click.
    const CString table = Frame().GetActiveChildDocument()->GetLink().GetUrl();
    for (const std::function<void()>& begin : {std::function<void()>(clickOnPrice), {orderFromNotice}}) {
        play.StartAutoPlay({{{table, "", kLong}, {"page://[Kyro.RCFILE]\\MARKET", "", kLong}}});
        // Starting the turns may build the page again, so the old pointer cannot be relied on and
        // the table is searched once more.
        ASSERT_TRUE(Await([this] { return (grid_ = FindVisible<CQuoteGridWnd>(Frame())) != nullptr; }));
        input::Settle();
        begin();
        EXPECT_FALSE(turns());
        EXPECT_TRUE(Field(Form::Volume).HasFocus());
    }
    // With the order cleared the pages may turn again. The keyboard still has to stay in the
    // volume, as a page that comes up must not take it.
    GetForm().Empty();
    EXPECT_TRUE(turns());
    EXPECT_TRUE(Field(Form::Volume).HasFocus());
}

// Or else the right number turns a page.
TEST_F(BesidePage, EscapeTakesBackWhatHeTypesInAnOrderBeforeItLeavesTheForm)
{
    const auto open = [this](TradeWindow kind) {
        return [this, kind]() -> Form& { return *FindVisible<Form>(*CTradeWindows::Get().Open(kind, Frame())); };
    };
    // The same sequence runs in five places: the bar beside two different workspaces and three
    // windows with a form of their own. They are functions, so a place is opened when its turn
    // comes and not before.
    const std::function<Form&()> places[] = {
        [this]() -> Form& { return GetForm(); },
        [this]() -> Form& { return Frame().GetWorkspaces().SwitchWorkspace(kTradeSlot), GetForm(); },
        open(TradeWindow::MiniOrder),
        open(TradeWindow::Basket),
        open(TradeWindow::StockPositions),
    };
    const auto press = [](int key) { input::PressKey(key), input::Settle(); };
    for (int place = 0; const auto& show : places) {
        SCOPED_TRACE(place++);
        Form& form = show();
        input::Settle();
        form.LeadTo(Form::Symbol);
        input::Type("2330");
        // The first Enter takes the code, and by the second the keyboard is in the volume, where
        // the 37 goes.
        press(VK_RETURN);
        press(VK_RETURN);
        auto& volume = dynamic_cast<CEdit&>(*form.GetDlgItem(Form::Volume));
        // Whatever the form proposes is kept as text, for Escape has to restore exactly that. The
        // following 5 must then replace it and give 5000, not add a digit to it.
        const CString before = volume.GetWindowText();
        input::Type("37");
        press(VK_ESCAPE);
        EXPECT_EQ(volume.GetWindowText(), before);
        input::Type("5");
        EXPECT_EQ(std::pair(form.GetOrder().ProdID, form.GetOrder().Vol), std::pair(CString("2330.TW"), 5000));

        // The first press takes back the 5, and after the second the keyboard is in the symbol
        // with the form still there. Another press is needed to make the form go, so he cannot
        // lose it while he corrects a number.
        press(VK_ESCAPE);
        press(VK_ESCAPE);
        EXPECT_TRUE(form.IsWindowVisible() && form.GetDlgItem(Form::Symbol)->HasFocus());
        press(VK_ESCAPE);
        EXPECT_FALSE(form.IsWindowVisible());
    }
}

TEST_F(BesidePage, EscapeTakesAwayTheBarThatHeHasCalledUpBeforeItGoesBack)
{
    // The focus is put into the page first, so Escape is pressed outside the form and does not
    // pass through its steps of taking back.
    const auto escape = [this] {
        grid_->GetParent()->SetFocus();
        input::PressKey(VK_ESCAPE);
        input::Settle();
    };
    ASSERT_TRUE(Panes().IsBarShown(Bar::Order));
    escape();
    EXPECT_TRUE(Panes().IsBarShown(Bar::Order)); // it stands there from the login on

    // The switch hides the bar and then calls it up again. It looks the same as before, but now it
    // is there by his own wish, and that decides whether Escape in the page takes it away.
    Frame().ExecuteCommand(cmd::ShowOrderBar);
    EXPECT_FALSE(Panes().IsBarShown(Bar::Order));
    Frame().ExecuteCommand(cmd::ShowOrderBar);
    EXPECT_TRUE(Panes().IsBarShown(Bar::Order));
    escape();
    EXPECT_FALSE(Panes().IsBarShown(Bar::Order));
}
} // namespace
