// The order buckets as the customer uses them: in the running program, against the house's brokerage.
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Session.h"
#include "RvProxy/Market.h"
#include "core/File.h"
#include "core/Thread.h"
#include "core/WaitingFiles.h"
#include "exchange/HouseFeed.h"
#include "frame/Workspaces.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/CollectOrders.h"
#include "kyTrade/OrderConfirmDlg.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "menus/MainMenus.h"
#include "quote/QuoteGridWnd.h"
#include "resources/commands/OrderLists.h"
#include "resources/commands/Trading.h"
#include "resources/dialogs/Files.h"
#include "resources/texts/Bookmarks.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderLists.h"
#include "resources/texts/TradeReports.h"
#include "testing/Hurry.h"
#include "trade/buckets/OrderEditor.h"
#include "trade/buckets/OrderListDialog.h"
#include "trade/buckets/OrderListFile.h"
#include "trade/buckets/tests/BucketFixture.h"
#include "trade/frame/FrameTrading.h"
#include "trade/frame/TradeBarPane.h"
#include "trade/testing/FindVisible.h"
#include "trade/testing/SlowAnswers.h"
#include "trade/views/QueryView.h"
#include "trade/views/TradeScreen.h"
#include "ui/MessageBox.h"
#include "ui/Pointer.h"
#include "ui/Popup.h"
#include "ui/ReportTexts.h"
#include "ui/Timer.h"

namespace
{
using Kind = CVazBucketWnd::Kind;

// Answers a box that comes when the server has answered.
class CLateAnswer : public CWnd
{
public:
    // It looks again and again by a timer instead of waiting, so the test can go on pressing and
    // awaiting while the box has yet to come.
    explicit CLateAnswer(CWnd& parent)
    {
        constexpr int kOften = 20;
        Create({.parent = &parent, .style = WS_CHILD});
        timer_.Start(kOften);
    }
    ~CLateAnswer() override { DestroyWindow(); }
    const CString& GetText() const { return text_; }

private:
    // Answers one box in its life: once text_ is set it leaves all others alone. The confirmation
    // of an order is left to the test, and so is a window without an Ok button.
    void Look()
    {
        const CWnd* const box = GetActiveWindow();
        if (!text_.empty() || !box || dynamic_cast<const COrderConfirmDlg*>(box)) return;
        if (!dynamic_cast<CButton*>(box->GetDlgItem(static_cast<int>(DialogResult::Ok)))) return;
        // Presses Ok and keeps what the box said, for the test to compare.
        text_ = input::AnswerBox(DialogResult::Ok);
    }

    CString text_;
    // Declared after text_, so it is destroyed before it, and no late tick finds the text gone.
    CTimer timer_{this, &CLateAnswer::Look};
};

// Has read the same file, as with one home folder on two machines.
class COtherProgram : public CBucketOrderMgr
{
public:
    // A second manager within the test. What one of the two has changed reaches the other through
    // the file, so the tests save on one side before they look at the other.
    explicit COtherProgram(CWnd& parent) { Create({.parent = &parent, .style = WS_CHILD}); }
    ~COtherProgram() override { DestroyWindow(); }
};

// The symbols of a table become orders, which he completes by clicks. Of two that are sent
// together the good one leaves and the refused one stays with its reason, so the count falls from
// before to before - 1. Once its price is mended it goes too, which makes before - 2.
TEST_F(Buckets, SymbolsOfATableAreFilledInAndTheRefusedOrderSaysWhy)
{
    CQuoteGridWnd* grid = nullptr;
    ASSERT_TRUE(Await([&] { return (grid = FindVisible<CQuoteGridWnd>(Frame())) != nullptr; }));
    input::Click(*grid, grid->GetCellRect(2, 1).CenterPoint());
    GetKey("2330.TW"), GetKey("2317.TW");
    Frame().ExecuteCommand(cmd::SendToStockBasket);
    input::Settle();
    auto* const window = dynamic_cast<CBucketFloatDlg*>(CTradeWindows::Get().Find(TradeWindow::Basket));
    ASSERT_NE(window, nullptr);
    CViewTradeM& list = List(window->GetBuckets());
    ASSERT_GT(list.GetOrders().size(), 2U);
    input::SavePicture(*window, "buckets-from-table");

    // Two stay ticked: one is bought, and one costs more than the exchange lets it.
    Press(list, CViewTradeM::TickNone);
    for (const int row : {0, 1}) {
        const ReportCell side = Cell(list, row, OrderCell::Side);
        // A point near the left edge of the cell chooses buying, as the assertion below confirms;
        // the middle of the cell is not used, because the place within it decides which side is
        // chosen.
        input::Click(list.GetReport(), {side.rect.left + 8, side.rect.CenterPoint().y});
        input::Click(list.GetReport(), Cell(list, row, OrderCell::Tick).rect.CenterPoint());
    }
    // The orders are held by themselves, because the rows change places as soon as one of them is
    // sent.
    const auto first = dynamic_cast<CStockTradeRec*>(list.GetReport().GetRowRecord(0))->GetOrder();
    const auto second = dynamic_cast<CStockTradeRec*>(list.GetReport().GetRowRecord(1))->GetOrder();
    ASSERT_EQ(std::pair(first->BS, second->BS), std::pair(Lm_BS::Buy, Lm_BS::Buy));
    ASSERT_TRUE(first->CheckFlag && second->CheckFlag);
    // Before the first quote the price is 0, and twice that would be no price to refuse.
    ASSERT_TRUE(Await([&] { return first->Price > 0 && second->Price > 0; })); // with their first quotes
    // Rounded first and doubled then, so that a whole number is typed: 50.5 becomes 51 and then
    // "102".
    list.GetReport().EnterText(Cell(list, 1, OrderCell::Price), std::to_string(std::lround(second->Price) * 2));
    // From here on a press sends without a confirmation, so the only box still to come is the one
    // with the refusal.
    OrderUnasked();
    const std::size_t before = list.GetOrders().size();
    {
        // In a block of its own, so that it answers no box that comes later.
        const CLateAnswer answer(Frame());
        Press(list, CViewTradeM::SendTicked);
        EXPECT_TRUE(Await([&] { return answer.GetText().find(second->ProdName) != CString::npos; }));
    }
    input::SavePicture(*window, "buckets-refused");
    EXPECT_EQ(list.GetOrders().size(), before - 1);
    // The refused order has moved up into row 0 and carries its reason there.
    EXPECT_NE(list.GetReport().GetRowRecord(0)->preview, "");
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 1U);

    // Mended, it goes out alone.
    list.GetReport().EnterText(Cell(list, 0, OrderCell::Price),
                               CTradeFormatUtil::FormatPrice(GetRestingPrice(second->ProdID, Lm_BS::Buy)));
    // Entering a new price has taken the old reason away, even before the order goes out again.
    EXPECT_EQ(list.GetReport().GetRowRecord(0)->preview, "");
    Press(list, CViewTradeM::SendTicked);
    EXPECT_EQ(list.GetOrders().size(), before - 2);
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 2U);
}

// One out of his sight had the keyboard, and sent an order.
TEST_F(Buckets, HeTypesOnlyIntoAFormThatHeSees)
{
    // Without confirmations a stray Enter would show at once as an order in the query below.
    OrderUnasked();
    CVazBucketWnd& buckets = Open();
    const auto getForm = [&]() -> CMiniTradeBase& { return *buckets.GetTradeBar()->GetActiveTradeDlg(); };
    const auto press = [&buckets](int button) { input::Click(*buckets.GetDlgItem(button), {5, 5}); };
    // The form for stocks is kept by reference, because getForm gives another one as soon as he
    // turns to another market, and the test has to see that nothing reached this one.
    CMiniTradeBase& former = getForm();
    // In the first round the keyboard is in the form when he turns away, in the second in a cell
    // of the list.
    for (const bool isInList : {false, true}) {
        former.GoTo(CMiniTradeBase::Symbol);
        input::Type("2002");
        ASSERT_TRUE(buckets.TakeOrders(Share({MakeOrder("2002.TW", Lm_BS::Buy, 1000)})));
        if (isInList) {
            const ReportCell code = Cell(List(buckets), 0, OrderCell::Account);
            input::Click(List(buckets).GetReport(), code.rect.CenterPoint());
        }
        press(CVazBucketWnd::kFirstKindButton + 1);
        ASSERT_NE(&getForm(), &former);
        // Each round types another code, so what the first one left in the form cannot pass for
        // the second.
        const CString code = isInList ? "MXFN01" : "MXFN02";
        input::Type(code);
        EXPECT_EQ(getForm().GetOrder().ProdID, code + ".TF") << isInList;
        EXPECT_EQ(former.GetOrder().ProdID, "2002.TW") << isInList;
        press(CVazBucketWnd::kFirstKindButton);
    }

    former.SetOrder(MakeOrder("2317.TW", Lm_BS::Buy, 1000));
    former.GoTo(CMiniTradeBase::Volume);
    ASSERT_TRUE(former.GetDlgItem(CMiniTradeBase::Volume)->HasFocus());
    // Hides the bar while its volume field has the keyboard. Three times Enter must then send
    // nothing from the hidden form, and digits go to the main window's own field for symbols.
    press(CVazBucketWnd::kBarButton);
    ASSERT_FALSE(former.IsWindowVisible());
    for (const int key : {VK_RETURN, VK_RETURN, VK_RETURN})
        input::PressKey(key);
    AwaitAnswers();
    EXPECT_TRUE(QueryOrders(AccountKind::Securities).empty());
    input::Type("2330");
    EXPECT_EQ(former.GetOrder().ProdID, "2317.TW");
    EXPECT_EQ(Frame().GetSymbolInput().GetSymbolText(), "2330");
}

// He has changed the number of a row, and types on.
TEST_F(Buckets, ACodeTypedAsTheNumberOfARowBeginsAnOrderInTheFormThatHeSees)
{
    // Types "7", a code and "38" into the number of a row, each ended by Enter. With a form in
    // sight the row keeps 7 lots, which are 7000 shares, while the code and the price 38 go to the
    // form. Without one the code counts as a number like others, and the last entry stands: 38
    // lots, or 38000.
    const auto typeInto = [this](CViewTradeM& list, const CString& code, bool isFormInSight) {
        ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
        input::Click(list.GetReport(), Cell(list, 0, OrderCell::Volume).rect.CenterPoint());
        for (const CString& text : {CString("7"), code, CString("38")}) {
            input::Type(text);
            input::PressKey(VK_RETURN);
            const bool isToldOfCode = list.GetReport().GetRefusal() == Format(text::ListIsCode, text);
            // The refusal names the code, and neither the "7" before it nor the "38" after it
            // brings one.
            EXPECT_EQ(isToldOfCode, isFormInSight && text == code) << text;
        }
        const COrder order = list.GetTradeBar().GetActiveTradeDlg()->GetOrder();
        EXPECT_EQ(order.ProdID == code + ".TW" && order.Price == 38, isFormInSight) << code;
        // The newest order is the last in the array, though it stands in the top row.
        EXPECT_EQ(list.GetOrders().back()->Vol, isFormInSight ? 7000 : 38000) << code;
    };
    // Three places one after the other: the list on the trade screen, the floating window with its
    // bar, and the same window once the bar is hidden.
    ASSERT_TRUE(CFrameTrading::Of(Frame())->ShowViewOf(Lm_DEAL::Stock, ViewKind::OrderBucket));
    input::Settle();
    typeInto(*FindVisible<CViewTradeM>(Frame()), "2303", true);
    CVazBucketWnd& buckets = Open();
    typeInto(List(buckets), "0050", true);
    input::Click(*buckets.GetDlgItem(CVazBucketWnd::kBarButton), {5, 5});
    typeInto(List(buckets), "2317", false);
}

// His next number would begin a code in the form beside the list.
TEST_F(Buckets, BehindAWindowThatHeHasOpenedByTheMenuHeGoesOnInTheRowWhoseNumberHeTypes)
{
    CWnd& menus = Frame().GetMenus().GetBar();
    ASSERT_TRUE(CFrameTrading::Of(Frame())->ShowViewOf(Lm_DEAL::Stock, ViewKind::OrderBucket));
    input::Settle();
    // Once for the list in the main window and once for the one in the floating window, since each
    // gets the keyboard back through another top-level window.
    for (CViewTradeM* const list : {FindVisible<CViewTradeM>(Frame()), &List(Open())}) {
        CWnd& window = *list->GetTopLevel();
        SCOPED_TRACE(window.GetWindowText());
        ASSERT_TRUE(list->SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
        window.SetForegroundWindow();
        input::Settle();
        input::Click(list->GetReport(), Cell(*list, 0, OrderCell::Volume).rect.CenterPoint());
        input::Type("7");
        {
            const input::Hurry customer;
            Frame().SetForegroundWindow(); // as the desktop does when he clicks there
            input::Settle();
            input::Click(menus, {menus.GetClientRect().right - 5, 5});
        }
        // The new window takes the keyboard away from the row. When it closes, the keyboard has to
        // come back to the list and not to the form beside it.
        CWnd* const opened = CTradeWindows::Get().Open(TradeWindow::StockPositions, Frame());
        input::Settle();
        ASSERT_TRUE(HoldsFocus(*opened));
        opened->DestroyWindow();
        input::Settle();
        EXPECT_TRUE(list->GetReport().HasFocus());
        const std::size_t count = list->GetOrders().size();
        // In a number the key deletes a figure; were it taken for the whole row, a question would
        // come and the count could fall.
        input::PressKey(VK_DELETE); // for a figure
        EXPECT_EQ(list->GetOrders().size(), count);
    }
}

// While the answer to an order is held back he turns to another window, and the late answer must
// not pull him away. Each round sends one order, so three are at the server in the end.
TEST_F(Buckets, WhereHeHasTurnedWhileAListWasBeingSentHeStays)
{
    ASSERT_TRUE(CFrameTrading::Of(Frame())->ShowViewOf(Lm_DEAL::Stock, ViewKind::OrderBucket));
    CVazBucketWnd& buckets = Open();
    OrderUnasked();
    class COther : public CWnd
    {
    public:
        COther() { Create({.rect = {0, 0, 100, 100}, .style = WS_POPUP | WS_VISIBLE}); }
        ~COther() override { DestroyWindow(); }
    } other;
    // The casts give the list one type, CWnd*, without which the loop would not compile. The last
    // round turns to the window that sends, so there nothing changes.
    for (CWnd* const front : {static_cast<CWnd*>(&other), static_cast<CWnd*>(&Frame()), buckets.GetTopLevel()}) {
        buckets.GetTopLevel()->SetForegroundWindow();
        CViewTradeM& list = List(buckets);
        ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
        CSlowAnswers answers;
        // The other window comes to the front before the answer is let through, so what the list
        // does on the answer meets a customer who has already turned.
        const auto turn = [&] {
            front->SetForegroundWindow();
            answers.Release();
        };
        // The turn runs while the press is still being worked on, as the answer is not there yet.
        input::During({turn}, [&] { Press(list, CViewTradeM::SendTicked); });
        EXPECT_EQ(GetActiveWindow(), front);
        EXPECT_NE(FindVisible<CViewTradeFolder>(Frame()), nullptr) << "it turns no page of another window";
    }
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 3U);
}

// It had the keyboard on "send" when he closed it, or turned to his page.
TEST_F(Buckets, AListThatComesForwardSendsNothingByEnter)
{
    OrderUnasked();
    CVazBucketWnd& buckets = Open();
    CWnd& window = *buckets.GetTopLevel();
    // This way of bringing the window forward also adds an order to the list, and it must not send
    // that one either.
    const auto putOrder = [this] {
        const COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
        EXPECT_TRUE(CTradeWindows::Get().HandOrder(TradeWindow::Basket, Frame(), OrderWish::ToBucket, order));
    };
    const auto pressButton = [this] {
        const CWnd& bar = *Frame().GetStatusBar().GetDlgItem(CTradeBarPane::kId);
        input::Click(*bar.GetDlgItem(cmd::ShowOrderBasket.value), {5, 5});
    };
    std::size_t sent = 0;
    // First he sends by the button, so the keyboard was last there. Then a new ticked order is put
    // into the list, the window goes behind or is closed, and is brought back. Enter must find the
    // keyboard in the list, and the count at the server stays what it was.
    const auto comesForward = [&](bool isClosed, const auto& bring) {
        ASSERT_TRUE(List(buckets).SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
        Press(List(buckets), CViewTradeM::SendTicked);
        AwaitAnswers();
        // Counts on over the four calls, because the server keeps the orders of the earlier ones.
        ASSERT_EQ(QueryOrders(AccountKind::Securities).size(), ++sent);
        ASSERT_TRUE(List(buckets).SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
        if (isClosed) input::Close(window);
        input::Settle();
        Frame().SetForegroundWindow();
        input::Settle();
        bring();
        input::Settle();
        ASSERT_EQ(GetActiveWindow(), &window);
        input::PressKey(VK_RETURN);
        AwaitAnswers();
        EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), sent);
        EXPECT_TRUE(List(buckets).GetReport().HasFocus());
        // Empties the list for the next call, whatever number of orders this way of coming forward
        // has left in it.
        CBucketOrderMgr::Get().RemoveOrder(List(buckets).GetBucketKey(), List(buckets).GetOrders());
    };
    // Two ways to reopen a closed window, and two to bring forward one that is only behind.
    comesForward(true, pressButton);
    comesForward(true, putOrder);
    comesForward(false, putOrder);
    comesForward(false, [&window] { window.SetForegroundWindow(); }); // as by a click on its title
}

// Two orders are sent and stay in the list. The server has 2 of them after the double press, still
// 2 after he says no, and 4 after he says yes.
TEST_F(Buckets, WhatWasSentAndKeptGoesOutAgainOnlyWhenHeSaysSo)
{
    CViewTradeM& list = List(Open());
    OrderUnasked();
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000), MakeOrder("2317.TW", Lm_BS::Buy, 2000)})));
    Press(list, CViewTradeM::KeepOrders);
    {
        const input::Hurry customer; // who clicks twice, and hears nothing of that
        Press(list, CViewTradeM::SendTicked);
        // A notice that concerns all rows comes between the two presses. It refreshes their
        // prices, and the second press must still count as part of the same double click.
        SendMessage(list.GetSafeHwnd(), WM_RVNOTIFY(RvNotify(RvCode::SystemStatus))); // the market goes on
        Press(list, CViewTradeM::SendTicked);
    }
    ASSERT_EQ(list.GetOrders().size(), 2U);
    input::SavePicture(*list.GetTopLevel(), "buckets-kept");
    Open();
    Press(list, CViewTradeM::TickNone);
    // With nothing ticked the press brings a box with Ok alone, and nothing goes out.
    input::During({[] { input::AnswerBox(DialogResult::Ok); }}, [&] { Press(list, CViewTradeM::SendTicked); });
    Press(list, CViewTradeM::TickAll);
    // Both may stand at the server already, so the question names 2. Without it a kept list would
    // be ordered twice by one more press.
    input::During({[] { EXPECT_EQ(input::AnswerBox(DialogResult::No), Format(text::ListSendAgain, 2)); }},
                  [&] { Press(list, CViewTradeM::SendTicked); });
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 2U);
    Press(list, CViewTradeM::TickAll);
    input::During({[] { input::AnswerBox(DialogResult::Yes); }}, [&] { Press(list, CViewTradeM::SendTicked); });
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 4U);
}

// The order of row 0 leaves at the first click and the row below moves up under the mouse, so
// every further click would hit an order that he did not mean.
TEST_F(Buckets, ManyClicksOnTheButtonOfARowSendItsOrderAlone)
{
    CViewTradeM& list = List(Open());
    OrderUnasked();
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000), MakeOrder("2317.TW", Lm_BS::Buy, 2000)})));
    const auto below = dynamic_cast<CStockTradeRec*>(list.GetReport().GetRowRecord(1))->GetOrder();
    // A reason from an earlier attempt, so that the order that has to stay is one that was refused
    // before.
    below->StatusDesc = "委托失败"; // earlier
    CBucketOrderMgr::Get().UpdateOrder(list.GetBucketKey(), {below});
    input::Settle();
    // Taken once, before the first click: he goes on clicking at the same place, whatever stands
    // there by then.
    const CPoint send = Cell(list, 0, OrderCell::Send).rect.CenterPoint();
    input::Hurry customer;
    input::Click(list.GetReport(), send);
    input::DoubleClick(list.GetReport(), send);
    // Even a click after the program has caught up still belongs to the same hasty series.
    customer.AwaitSlowProgram();
    input::Click(list.GetReport(), send);
    EXPECT_EQ(list.GetOrders(), OrderArray{below});
}

// Row 1 of four is sent, and what was row 2 takes its place. Space, Enter and Delete must leave
// the 3 that remain alone, also after he has been in another window. Only once the arrow has led
// him to the next row does Space send it, and 2 are left.
TEST_F(Buckets, OnceTheOrderOfARowHasLeftNoKeyReachesTheNextOneBeforeHeGoesThere)
{
    CVazBucketWnd& buckets = Open();
    CViewTradeM& list = List(buckets);
    OrderUnasked();
    const COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(list.SetOrder(Share({order, order, order, order})));
    input::Settle();
    // Remembered as an object, because the four orders look alike and only the pointer tells which
    // one went.
    const auto next = dynamic_cast<CStockTradeRec*>(list.GetReport().GetRowRecord(2))->GetOrder();
    input::Click(list.GetReport(), Cell(list, 1, OrderCell::Send).rect.CenterPoint());
    AwaitAnswers();
    ASSERT_EQ(list.GetOrders().size(), 3U);
    for (const bool comesBack : {false, true}) {
        if (comesBack) {
            Frame().SetForegroundWindow();
            input::Settle();
            buckets.GetTopLevel()->SetForegroundWindow();
            input::Settle();
        }
        for (const int key : {VK_SPACE, VK_RETURN, VK_DELETE})
            input::PressKey(key);
        AwaitAnswers();
        ASSERT_EQ(list.GetOrders().size(), 3U);
    }
    input::PressKey(VK_DOWN);
    input::PressKey(VK_SPACE);
    AwaitAnswers();
    EXPECT_EQ(list.GetOrders().size(), 2U);
    EXPECT_EQ(std::ranges::count(list.GetOrders(), next), 0) << "the arrow has led elsewhere";
}

// The rows that stay keep their places while his mouse is over the list, so the places of three
// buttons, taken once, hit three different orders. Of 5 orders 2 are left.
TEST_F(Buckets, WhoWorksDownTheRowsHitsEachThatHeClicks)
{
    CViewTradeM& list = List(Open());
    OrderUnasked();
    CXTPReportControl& report = list.GetReport();
    const COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    // The corner of the screen, away from the list.
    const auto leave = [] { SetCursorPos({}); };
    const auto sort = [&report] {
        const int column = FindColumn(kBrokerageStockColumns, OrderCell::Volume);
        input::Click(report, report.GetColumnRect(column).CenterPoint());
    };
    const auto confirm = [] { input::AnswerBox(DialogResult::Yes); };
    using Steps = std::vector<std::function<void()>>;
    // The cell that he clicks, the answers to the boxes that each click brings, and what ends the
    // standstill: a new sorting, or the mouse leaving the list. Deleting is asked about each time,
    // sending is not.
    const std::tuple<OrderCell, Steps, std::function<void()>> cases[] = {
        {OrderCell::Send, {}, sort}, {OrderCell::Send, {}, leave}, {OrderCell::Actions, {confirm}, leave}};
    for (const auto& [cell, answers, end] : cases) {
        CBucketOrderMgr::Get().RemoveOrder(list.GetBucketKey(), list.GetOrders());
        ASSERT_TRUE(list.SetOrder(Share({order, order, order, order, order})));
        input::Settle();
        // He works from the top and the newest order stands there, so each click has to take the
        // last one of this array.
        OrderArray left = list.GetOrders(); // the last one is on top
        std::vector<CPoint> buttons;
        for (const int row : {0, 1, 2})
            buttons.push_back(Cell(list, row, cell).rect.CenterPoint());
        for (const CPoint button : buttons) {
            // The click alone does not move the cursor, and it is the cursor's place that keeps
            // the rows still.
            SetCursorPos(report.ClientToScreen(button));
            input::During(answers, [&] { input::Click(report, button); });
            AwaitAnswers();
            left.pop_back();
            EXPECT_EQ(list.GetOrders(), left);
        }
        input::SavePicture(*list.GetTopLevel(), "buckets-worked-down");
        // The row that stood here is gone though its place is still empty, and the click must find
        // no other order.
        input::Click(report, buttons[0]); // there is nothing left
        end();
        EXPECT_TRUE(Await([&report] { return report.GetRowCount() == 2; }));
        // After the rows have closed up no row has been chosen yet, and the arrow leads to the
        // first that is left.
        input::PressKey(VK_DOWN);
        EXPECT_EQ(report.GetFocusedRow(), 0) << "the next one";
        leave();
    }
}

// He means the next one, which has moved up.
TEST_F(Buckets, WhatFollowsAClickOnARowThatHasJustMovedChangesAndSendsNone)
{
    // Three rounds, each of which sends the top order and then clicks where row 1 stood before.
    // The 5 orders become 4, 3 and 2, and none that stays has another volume or price.
    CViewTradeM& list = List(Open());
    OrderUnasked();
    const COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(list.SetOrder(Share({order, order, order, order, order})));
    for (const OrderCell cell : {OrderCell::Volume, OrderCell::Price, OrderCell::Send}) {
        input::Settle();
        // Taken before the first click; by the second one another order stands there.
        const CPoint next = Cell(list, 1, cell).rect.CenterPoint();
        input::Click(list.GetReport(), Cell(list, 0, OrderCell::Send).rect.CenterPoint());
        AwaitAnswers();
        const std::size_t count = list.GetOrders().size();
        {
            input::Hurry customer;
            // Long enough to be a click of its own and no double click, yet soon after the row has
            // moved.
            customer.Wait(0.6);
            input::Click(list.GetReport(), next);
            customer.Wait(1.2);
            if (cell != OrderCell::Send)
                input::Click(list.GetReport(), Cell(list, 1, OrderCell::Send).rect.CenterPoint());
        }
        // After a click on a cell with a number he types one; after a click on the button he tries
        // the space bar. Neither may reach the order that has moved there.
        if (cell == OrderCell::Send) input::PressKey(VK_SPACE);
        else input::Type("7");
        input::PressKey(VK_RETURN);
        AwaitAnswers();
        EXPECT_EQ(list.GetOrders().size(), count);
        for (const auto& left : list.GetOrders())
            EXPECT_EQ(std::pair(left->Vol, left->Price), std::pair(order.Vol, order.Price));
    }
    EXPECT_EQ(list.GetOrders().size(), 2U);
}

// The click on a tick comes too soon after the rows have moved and is not taken. He believes the
// ticks to be other than they are, so both buttons refuse until he has looked again, and the 3
// orders stay.
TEST_F(Buckets, BehindAClickOnATickThatDidNotCountNothingTickedLeavesOrGoes)
{
    CViewTradeM& list = List(Open());
    OrderUnasked();
    const COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(list.SetOrder(Share({order, order, order, order})));
    Press(list, CViewTradeM::TickAll);
    input::Settle();
    const CPoint next = Cell(list, 1, OrderCell::Tick).rect.CenterPoint();
    input::Click(list.GetReport(), Cell(list, 0, OrderCell::Send).rect.CenterPoint());
    AwaitAnswers();
    for (const int button : {CViewTradeM::SendTicked, CViewTradeM::DeleteTicked}) {
        const input::Hurry customer;
        input::Click(list.GetReport(), next);
        Press(list, button);
        // SendCheckedOrders and DeleteChecked both begin with CommitTicks, which turns them back
        // before any box comes.
        EXPECT_EQ(list.GetReport().GetRefusal(), CString(framework::RowsChanged));
    }
    AwaitAnswers();
    EXPECT_EQ(list.GetOrders().size(), 3U);
}

// Sorted once by volume, the list keeps its rows in place while he edits, and a new order comes on
// top without being sorted in. Only the next click on the title sorts again, this time the other
// way round.
TEST_F(Buckets, ARowStaysUnderHisMouseWhateverHeEntersUntilHeSortsAgain)
{
    CViewTradeM& list = List(Open());
    OrderUnasked();
    const auto order = [this](int lots) { return MakeOrder("2330.TW", Lm_BS::Buy, lots * 1000); };
    ASSERT_TRUE(list.SetOrder(Share({order(2), order(3), order(4)})));
    CXTPReportControl& report = list.GetReport();
    const CPoint title = report.GetColumnRect(FindColumn(kBrokerageStockColumns, OrderCell::Volume)).CenterPoint();
    input::Click(report, title);
    const auto getLots = [&] {
        std::vector<int> lots;
        for (int row = 0; row < report.GetRowCount(); ++row)
            lots.push_back(dynamic_cast<CStockTradeRec&>(*report.GetRowRecord(row)).GetOrder()->Vol / 1000);
        return lots;
    };
    ASSERT_EQ(getLots(), (std::vector{2, 3, 4}));
    const ReportCell volume = Cell(list, 0, OrderCell::Volume);
    const auto& spin = dynamic_cast<CVazRecItemComboSpin&>(*volume.item);
    // Three steps of one lot each take the first row from 2 lots to 5. Sorted anew at each step it
    // would leave his mouse, and the next step would hit another order.
    for (int step = 0; step < 3; ++step)
        input::Click(report, spin.GetPartRect(volume, CVazRecItemComboSpin::Up).CenterPoint());
    EXPECT_EQ(getLots(), (std::vector{5, 3, 4}));
    ASSERT_TRUE(list.SetOrder(Share({order(1)})));
    EXPECT_EQ(getLots(), (std::vector{1, 5, 3, 4}));

    input::Settle();
    input::Click(report, Cell(list, 1, OrderCell::Volume).rect.CenterPoint());
    input::Type("9");
    // The click ends the entry and sends in one go, so the order has to go out with the 9 lots
    // that he has typed and not with the 5 from before.
    input::Click(report, Cell(list, 1, OrderCell::Send).rect.CenterPoint());
    AwaitAnswers();
    EXPECT_EQ(getLots(), (std::vector{1, 3, 4}));
    const std::vector<COrder> sent = QueryOrders(AccountKind::Securities);
    ASSERT_EQ(sent.size(), 1U);
    EXPECT_EQ(sent[0].Vol, 9000);
    input::Click(report, title);
    EXPECT_EQ(getLots(), (std::vector{4, 3, 1}));
}

// Put in as 3, 1 and 2 lots and sorted to 1, 2 and 3. CollectChecked goes by the rows and not by
// the bucket, so the server has to number them in the order that he sees.
TEST_F(Buckets, TickedOrdersLeaveFromTheTopAlsoOfASortedList)
{
    CViewTradeM& list = List(Open());
    OrderUnasked();
    const auto order = [this](int lots) { return MakeOrder("2330.TW", Lm_BS::Buy, lots * 1000); };
    ASSERT_TRUE(list.SetOrder(Share({order(3), order(1), order(2)})));
    const int volume = FindColumn(kBrokerageStockColumns, OrderCell::Volume);
    input::Click(list.GetReport(), list.GetReport().GetColumnRect(volume).CenterPoint());
    Press(list, CViewTradeM::SendTicked);
    AwaitAnswers();
    std::map<CString, int> sent; // by their numbers
    for (const COrder& each : QueryOrders(AccountKind::Securities))
        sent[each.OrderNo] = each.Vol;
    // The map is sorted by order number, so its values come in the order in which the orders were
    // numbered.
    EXPECT_TRUE(std::ranges::equal(sent | std::views::values, std::vector{1000, 2000, 3000}))
        << testing::PrintToString(sent);
}

// Else his next click on 送出 would send another one.
TEST_F(Buckets, TheLineBelowASentOrderComesOnceHisMouseHasLeftTheList)
{
    CViewTradeM& list = List(Open());
    OrderUnasked();
    const COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(list.SetOrder(Share({order, order})));
    // Kept orders stay after sending, and the line with what came of it needs room below the row.
    CBucketOrderMgr::Get().SetKeepOrder(list.GetBucketKey(), true);
    const CRect next = Cell(list, 1, OrderCell::Send).rect;
    SetCursorPos(list.GetReport().ClientToScreen(next.CenterPoint()));
    input::Click(list.GetReport(), Cell(list, 0, OrderCell::Send).rect.CenterPoint());
    AwaitAnswers();
    // The text is there at once; only the room for it waits until the mouse is away.
    EXPECT_NE(list.GetReport().GetRowRecord(0)->preview, "");
    EXPECT_EQ(Cell(list, 1, OrderCell::Send).rect, next);
    SetCursorPos({});
    // Now row 1 has moved down to make room for the line.
    EXPECT_TRUE(Await([&] { return Cell(list, 1, OrderCell::Send).rect.top > next.top; }));
}

// Else his next click on 送出 would turn the limit into the market's price.
TEST_F(Buckets, ALongerNameMovesNoButtonUnderHisMouse)
{
    CViewTradeM& list = List(Open());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    const CRect send = Cell(list, 0, OrderCell::Send).rect;
    SetCursorPos(list.GetReport().ClientToScreen(send.CenterPoint()));
    const std::shared_ptr<COrder> other = std::make_shared<COrder>(MakeOrder("2317.TW", Lm_BS::Buy, 1000));
    // Forty figures need a wider column for the name, which pushes all the columns behind it to
    // the right.
    other->ProdName = CString(40, '8');
    ASSERT_TRUE(list.SetOrder({other}));
    input::Settle();
    // The new order is in row 0 by now, and its button stands where that of the other one stood.
    // The column grows only after the cursor has left.
    EXPECT_EQ(Cell(list, 0, OrderCell::Send).rect, send);
    SetCursorPos({});
    EXPECT_TRUE(Await([&] { return Cell(list, 0, OrderCell::Send).rect.left > send.left; }));
}

// He goes by heart to where 送出 of the top row has always stood, and would hit 市.
TEST_F(Buckets, WhatActsStandsStillWhateverOrdersComeIntoAList)
{
    CVazBucketWnd& window = Open();
    // The contracts arrive some time after the start, and the pair below needs two of them.
    ASSERT_TRUE(Await([] { return StockMgr()->arrOption.LookupFromTargetID("TXO00.TF") != nullptr; }));
    const auto& options = StockMgr()->arrOption.LookupFromTargetID("TXO00.TF")->months[0].contracts;
    COrder pair = MakeOrder(options[0]->symbol, Lm_BS::Buy, 1);
    // The kind of session is set within the call, because the market of the order follows from it.
    pair.DealType = GetDealType(pair.TT = Lm_TT::OptionCombination);
    pair.ProdID2 = options[1]->symbol;
    pair.BS1 = Lm_BS::Sell;
    pair.BS2 = Lm_BS::Buy;
    // Takes the order by value, so the same stock can be had with a short name and with a long
    // one.
    const auto rename = [](COrder order, const CString& name) {
        order.ProdName = name;
        return order;
    };
    const CString shortName = "台", longName = "台湾五十反向正二";
    const COrder stock = MakeOrder("2330.TW", Lm_BS::Buy, 1000), emerging = MakeOrder("7502.TW", Lm_BS::Buy, 1000);
    const COrder overseas = MakeOrder("00005.HK", Lm_BS::Buy, COrderUtil::GetLotSize("00005.HK"));
    COrder future = MakeOrder(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Buy, 1);
    future.Cond = Lm_COND::ROD;
    const std::tuple<OrderColumns, COrder, COrder> cases[] = {
        {kBrokerageStockColumns, rename(stock, shortName), rename(stock, longName)},
        {kEmergingColumns, rename(emerging, shortName), rename(emerging, longName)},
        {kBrokerageContractColumns, future, pair},
        {kBrokerageOverseasColumns, rename(overseas, shortName), rename(overseas, longName)}};
    // A narrow window and a wide one, as the columns share the width in other ways in each.
    for (const int width : {800, 1500}) {
        window.GetTopLevel()->MoveWindow({0, 0, width, 600});
        for (const auto& [columns, first, next] : cases) {
            SCOPED_TRACE(Format("%d %s", width, first.ProdID));
            // Asks for the list each time, since TakeOrders may have turned the window to another
            // market.
            const auto getPlaces = [&] {
                const CXTPReportControl& report = List(window).GetReport();
                return std::pair(report.GetColumnRect(FindColumn(columns, OrderCell::Price)),
                                 report.GetColumnRect(FindColumn(columns, OrderCell::Send)));
            };
            ASSERT_TRUE(window.TakeOrders(Share({first})));
            const auto places = getPlaces();
            ASSERT_TRUE(window.TakeOrders(Share({next})));
            EXPECT_EQ(getPlaces(), places);
            // With 40 more rows the list has to scroll, and the price and the button must stay
            // where they were even then.
            ASSERT_TRUE(window.TakeOrders(Share(std::vector(40, first)))); // more than are seen at once
            EXPECT_EQ(getPlaces(), places);
            // The next width begins with an empty list again, as the first did.
            CBucketOrderMgr::Get().RemoveOrder(List(window).GetBucketKey(), List(window).GetOrders());
        }
    }
}

// Else his next click on 送出 would send another one.
TEST_F(Buckets, NoRowMovesWithTheFormAboveThem)
{
    CVazBucketWnd& window = Open();
    ASSERT_TRUE(window.TakeOrders(Share({MakeOrder(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Buy, 1)})));
    window.GetTopLevel()->MoveWindow({0, 0, 1500, 600}); // where only a pair's form needs a second line
    input::Settle();
    // On the screen and not within the window, so that it shows whether the form above has grown.
    const auto getTop = [&] { return List(window).ClientToScreen({}).y; };
    const int top = getTop();
    // Goes through the forms of all four kinds, among them those for pairs, which need more room,
    // and ends at the plain one. The room for the highest has to be there from the start.
    for (const Lm_DEAL deal : {Lm_DEAL::FuturesM, Lm_DEAL::OptionM, Lm_DEAL::Option, Lm_DEAL::Futures}) {
        ASSERT_TRUE(window.GetTradeBar()->ChangeTrade(deal));
        input::Settle();
        EXPECT_EQ(getTop(), top) << static_cast<int>(deal);
    }
}

// The line below it said why. His click into the next row ends what he types, and sends what he sees there.
TEST_F(Buckets, ARefusedOrderThatHeCorrectsMovesNoOther)
{
    CViewTradeM& list = List(Open());
    OrderUnasked();
    const COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(list.SetOrder(Share({order, order, order, order})));
    const auto getOrder = [&list](int row) {
        return dynamic_cast<CStockTradeRec&>(*list.GetReport().GetRowRecord(row)).GetOrder();
    };
    // Row 0 has the refusal and row 2 is the one he will send. They are held as objects, because
    // their rows are made anew.
    const std::shared_ptr<COrder> refused = getOrder(0), next = getOrder(2);
    refused->StatusDesc = "委托失败";
    CBucketOrderMgr::Get().UpdateOrder(list.GetBucketKey(), {refused});
    input::Settle();
    // Both places are taken while the line with the reason still stands under row 0. Correcting
    // that order takes the line away, and row 2 must not move up for it while his mouse is in the
    // list.
    const CPoint volume = Cell(list, 2, OrderCell::Volume).rect.CenterPoint();
    const CPoint send = Cell(list, 2, OrderCell::Send).rect.CenterPoint();
    SetCursorPos(list.GetReport().ClientToScreen(send));
    input::Click(list.GetReport(), Cell(list, 0, OrderCell::Volume).rect.CenterPoint());
    input::Type("3");
    // This click ends the entry of 3 lots above and begins one here, without a key between them.
    input::Click(list.GetReport(), volume);
    input::Type("8");
    input::Click(list.GetReport(), send);
    AwaitAnswers();
    EXPECT_EQ(refused->Vol, 3000);
    EXPECT_EQ(refused->StatusDesc, "");
    EXPECT_EQ(std::ranges::count(list.GetOrders(), next), 0);
    const std::vector<COrder> sent = QueryOrders(AccountKind::Securities);
    ASSERT_EQ(sent.size(), 1U);
    // He typed 8 and clicked at once on the button: the 8 lots count, not the one from before.
    EXPECT_EQ(sent[0].Vol, 8000);
    SetCursorPos({});
}

TEST_F(Buckets, ARefusedPriceHoldsBackItsOrderAlone)
{
    CViewTradeM& list = List(Open());
    OrderUnasked();
    const COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(list.SetOrder(Share({order, order, order})));
    input::Settle();
    // The order of row 1, which has to go out although the row above it holds a price that was
    // refused.
    const auto sent = dynamic_cast<CStockTradeRec*>(list.GetReport().GetRowRecord(1))->GetOrder();
    input::Click(list.GetReport(), Cell(list, 0, OrderCell::Price).rect.CenterPoint());
    // No price that the exchange knows, so Enter does not take it and the list says why.
    input::Type("1.001");
    const input::Hurry customer;
    input::PressKey(VK_RETURN);
    ASSERT_NE(list.GetReport().GetRefusal(), "");
    // The first click is on the order with the refused price and sends nothing, the second sends
    // its own. Of 3 orders 2 are left.
    for (const int row : {0, 1})
        input::Click(list.GetReport(), Cell(list, row, OrderCell::Send).rect.CenterPoint());
    EXPECT_EQ(list.GetOrders().size(), 2U);
    EXPECT_EQ(std::ranges::count(list.GetOrders(), sent), 0);
}

// The row is made anew with each change.
TEST_F(Buckets, ANumberThatAMessageHasCutOffIsInNoOrder)
{
    CViewTradeM& list = List(Open());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 5000)})));
    input::Click(list.GetReport(), Cell(list, 0, OrderCell::Volume).rect.CenterPoint());
    input::Type("1");
    // The box has the keyboard by now, so the "2" goes to it and not into the row. Together with
    // the "1" from before he meant 12, and neither 1 nor 12 may be taken.
    const auto typeOn = [] { input::Type("2"), input::AnswerBox(DialogResult::Ok); };
    input::During({typeOn}, [this] { ShowMessage(&Frame(), "refused"); });
    // The half number is dropped and the old volume stays, and the list says so instead of staying
    // silent.
    EXPECT_EQ(list.GetOrders()[0]->Vol, 5000);
    EXPECT_EQ(list.GetReport().GetRefusal(), CString(framework::EntryCutOff));
}

// Nothing is ticked, so each press that is heard brings its box. The first keeps the program busy
// for long, and the second follows at once: it is a new press and not the second half of a double
// click, though the program gets to it right behind the first.
TEST_F(Buckets, ASecondPressIsHeardThoughTheFirstOneHasTakenLong)
{
    constexpr int kLong = 7'200'000; // than a double click of the hasty customer
    CViewTradeM& list = List(Open());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    Press(list, CViewTradeM::TickNone);
    const auto press = [&list](int delay) {
        // The delay is the time that the program seems to stand still while it works on this
        // press.
        const input::Standstill program(delay);
        const auto answer = [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::ReportTickFirst)); };
        input::During({answer}, [&list] { Press(list, CViewTradeM::SendTicked); });
    };
    press(kLong);
    const input::Hurry customer;
    press(0);
}

TEST_F(Buckets, NothingMovesUnderHisHandWithAPrice)
{
    CViewTradeM& list = List(Open());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    // The widths of three columns are noted before the long texts come and must be the same behind
    // them.
    const auto getWidth = [&list](OrderCell cell) { return Cell(list, 0, cell).rect.Width(); };
    const int live = getWidth(OrderCell::LivePrice), own = getWidth(OrderCell::Price);
    const int session = getWidth(OrderCell::Session);
    // The feed has told all that it has to tell by then, so no quote of its own comes after the
    // one below and replaces it.
    ASSERT_TRUE(Await([] { return HasCurrentQuote("2330.TW") && house::HasToldAll(); }));
    const CString longest = "12345.67";
    // The price comes in hundredths: 1234567 is shown as 12345.67.
    CMarket::Get().OnQuote("2330.TW", {{field::Price, 12'345'67}});
    ASSERT_TRUE(Await([&] {
        return list.GetReport().GetCellText(0, FindColumn(kBrokerageStockColumns, OrderCell::LivePrice)) == longest;
    }));
    const std::shared_ptr<COrder> order = list.GetOrders()[0];
    order->Price = 5;
    COrderEditor(*order).SetSession(Lm_TT::OddLot); // has the longest name
    CBucketOrderMgr::Get().UpdateOrder(list.GetBucketKey(), {order});
    input::Settle();
    EXPECT_EQ(getWidth(OrderCell::Session), session) << "there is room for all that he may choose";
    EXPECT_LE(list.GetReport().GetPaintManager().MeasureCaption({.text = "盘中零股"}), session);
    EXPECT_EQ(std::pair(getWidth(OrderCell::LivePrice), getWidth(OrderCell::Price)), std::pair(live, own));
    // Staying as wide is not enough: the long price must also fit into the column.
    EXPECT_LE(list.GetReport().GetPaintManager().MeasureCaption({.text = longest}), live);

    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    // Removing the order with the longest name must not make the column narrower again.
    CBucketOrderMgr::Get().RemoveOrder(list.GetBucketKey(), {order}); // as one that is sent
    ASSERT_TRUE(Await([&list] { return list.GetOrders().size() == 1; }));
    EXPECT_EQ(getWidth(OrderCell::Session), session);
}

TEST_F(Buckets, WindowsOfOneInstanceShowTheSameAlsoAfterARestart)
{
    CVazBucketWnd& first = Open();
    // Two more windows beside the floating one: second shares its instance and other has one of
    // its own. What happens in first has to show in second and not in other.
    CVazBucketWnd second, other;
    ASSERT_TRUE(second.Create(Frame(), "X", CVazBucketWnd::Bar::OfContainer));
    ASSERT_TRUE(other.Create(Frame(), "1", CVazBucketWnd::Bar::OfContainer));
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    ASSERT_TRUE(List(first).SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 3000, 500)})));
    ASSERT_EQ(List(second).GetOrders().size(), 1U);
    EXPECT_TRUE(List(other).GetOrders().empty());

    // Seven lots of 1000, which the other window shows as lots and the file keeps as 7000.
    ASSERT_TRUE(List(first).GetReport().EnterText(Cell(List(first), 0, OrderCell::Volume), "7"));
    EXPECT_EQ(List(second).GetReport().GetCellText(0, FindColumn(kBrokerageStockColumns, OrderCell::Volume)), "7张");

    // Holds characters that mean something in XML, so the name only comes back whole if it is
    // escaped on its way into the file.
    const CString name = "早盤 <&'>";
    buckets.AddTab("X", 0, name);
    const std::vector<CBucketTab*> tabs = buckets.CollectTabs("X", 0);
    // The new bucket was the fourth, tabs[3], and moves to the front. The one with the order,
    // tabs[0], becomes the second, and there the test looks for it after the login.
    buckets.ReorderTabs("X", 0, {tabs[3], tabs[0], tabs[1], tabs[2]});
    for (CVazBucketWnd* const window : {&first, &second})
        EXPECT_EQ(std::pair(window->GetTabs().GetItemCount(), window->GetTabs().GetItemCaption(0)), std::pair(4, name));
    EXPECT_EQ(other.GetTabs().GetItemCount(), 3);

    LogOut();
    // After a logout the window stays but has no list, so the next line that needs one comes after
    // the login.
    EXPECT_TRUE(first.GetActiveList() == nullptr);
    LogIn("demo");
    ASSERT_EQ(first.GetTabs().GetItemCaption(0), name);
    const COrder& stored = *buckets.CollectTabs("X", 0)[1]->Orders.at(0);
    EXPECT_EQ(std::tuple(stored.ProdID, stored.BS, stored.Vol, stored.Price),
              std::tuple("2330.TW", Lm_BS::Buy, 7000, 500.0));
    second.DestroyWindow();
    other.DestroyWindow();
}

TEST_F(Buckets, EachListStaysSortedAsHeHasLeftItAlsoAfterARestart)
{
    CVazBucketWnd& window = Open();
    constexpr int kUnsorted = -1;
    const int volume = FindColumn(kBrokerageStockColumns, OrderCell::Volume);
    const int price = FindColumn(kBrokerageContractColumns, OrderCell::Price);
    // Market, bucket, column and direction: 1 is ascending after one click on the title, -1
    // descending after two, and 0 has never been clicked.
    const std::tuple<Kind, int, int, int> lists[] = {{Kind::Stocks, 0, volume, -1},
                                                     {Kind::Stocks, 1, kUnsorted, 0},
                                                     {Kind::Contracts, 0, price, 1},
                                                     {Kind::Emerging, 0, kUnsorted, 0}};
    // Turns to the market only where it is not in front already, and then chooses the bucket as a
    // click on its tab would.
    const auto show = [&window](Kind kind, int tab) -> CXTPReportControl& {
        if (window.GetKind() != kind) window.SetKind(kind);
        window.GetTabs().GetStrip().SetCurSel(tab, CPaneTabCtrl::Notify::Yes);
        return List(window).GetReport();
    };
    for (const auto& [kind, tab, column, order] : lists) {
        CXTPReportControl& report = show(kind, tab);
        // The direction gives the number of clicks: -1 takes two, 1 takes one, and 0 none at all.
        for (int clicks = order < 0 ? 2 : order; clicks > 0; --clicks) {
            input::Click(report, report.GetColumnRect(column).CenterPoint());
            input::Settle();
        }
        ASSERT_EQ(std::pair(report.GetSortItemIndex(), report.GetSortOrder()), std::pair(column, order));
    }
    // The first round shows that the lists do not share their sorting while he turns between them,
    // the second that it was stored for each.
    for (const bool isRestarted : {false, true}) {
        if (isRestarted) {
            LogOut();
            LogIn("demo");
        }
        for (const auto& [kind, tab, column, order] : lists) {
            const CXTPReportControl& report = show(kind, tab);
            EXPECT_EQ(std::pair(report.GetSortItemIndex(), report.GetSortOrder()), std::pair(column, order))
                << kind << " " << tab << (isRestarted ? " after a restart" : "");
        }
    }
}

TEST_F(Buckets, TheOneAfterADeletedBucketIsInFrontAlsoAfterARestart)
{
    CVazBucketWnd& window = Open();
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    const std::vector<CBucketTab*> tabs = buckets.CollectTabs("X", 0);
    // Copied before the bucket is removed, since the test needs the key also after the login, when
    // the buckets have been read anew.
    const CString next = tabs[2]->Key;
    window.GetTabs().GetStrip().SetCurSel(1, CPaneTabCtrl::Notify::Yes);
    ASSERT_TRUE(tabs[1]->ActiveTab);
    buckets.RemoveTab(tabs[1]->Key);
    // The third moves up to where the second was in front, and it is stored as the active one, so
    // the login brings it back.
    EXPECT_EQ(List(window).GetBucketKey(), next);
    LogOut();
    LogIn("demo");
    EXPECT_EQ(List(window).GetBucketKey(), next);
}

TEST_F(Buckets, AnOrderWhoseSymbolComesLateComesWithItToItsPlace)
{
    ASSERT_TRUE(
        List(Open()).SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000), MakeOrder("2317.TW", Lm_BS::Buy, 1000)})));
    CMarket& market = CMarket::Get();
    // Keeps the facts of the symbol alive after the market has forgotten it, to announce the same
    // symbol again further down.
    const std::shared_ptr<const FeedSymbol> stock = market.GetFacts("2330.TW");
    market.OnSymbolRemoved(stock->id);
    ASSERT_TRUE(Await([&] { return !market.Find(stock->id); }));
    LogOut();
    LogIn("demo");
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    const auto list = [](const OrderArray& orders) {
        CString symbols;
        for (const auto& order : orders)
            symbols += order->ProdID + " ";
        return symbols;
    };
    // Only the order whose symbol is known is in the list. The other one waits with the bucket.
    EXPECT_EQ(list(buckets.CollectTabs("X", 0)[0]->Orders), "2317.TW ");
    // Storing the bucket while one of its orders waits must neither lose that order nor its place.
    ASSERT_TRUE(buckets.Save() && buckets.Load(GetTraderFolder())); // and so once more
    market.OnSymbol(*stock);
    EXPECT_TRUE(Await([&] { return buckets.CollectTabs("X", 0)[0]->Orders.size() == 2; }));
    // It comes back to the front where it was, and not to the end as a new one would.
    EXPECT_EQ(list(buckets.CollectTabs("X", 0)[0]->Orders), "2330.TW 2317.TW ");
    EXPECT_EQ(list(List(Open()).GetOrders()), "2330.TW 2317.TW ");
}

TEST_F(Buckets, WhatHeIsTypingInARowAndItsTickOutlastWhateverRefillsTheList)
{
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    CMarket& market = CMarket::Get();
    // Looks the bucket up at each call, as a login or a reload may have replaced it.
    const auto getOrders = [&]() -> const OrderArray& { return buckets.CollectTabs("X", 0)[0]->Orders; };
    ASSERT_TRUE(
        List(Open()).SetOrder(Share({MakeOrder("2317.TW", Lm_BS::Buy, 1000), MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    const std::shared_ptr<const FeedSymbol> late = market.GetFacts("2317.TW");
    // Without its symbol the order for 2317 drops out at the next reading, which is why the first
    // cases expect one order in the list.
    market.OnSymbolRemoved(late->id);
    ASSERT_TRUE(Await([&] { return !market.Find(late->id); }));
    // The other program stores a ticked order, and saving here takes it in. It has to come without
    // its tick, for he has not chosen it himself.
    const auto addElsewhere = [&] {
        COtherProgram other(Frame());
        const CString key = other.CollectTabs("X", 0)[0]->Key;
        COrder added = MakeOrder("2412.TW", Lm_BS::Buy, 1000);
        added.CheckFlag = true;
        ASSERT_FALSE(other.AddOrder(key, Share({added})).empty() || !other.Save());
        ASSERT_TRUE(buckets.Save());
    };
    const auto tellSymbol = [&] {
        market.OnSymbol(*late);
        ASSERT_TRUE(Await([&] { return getOrders().size() == 3; }));
    };
    // What happens while he types, whether his entry stays open through it, and how many orders
    // there are afterwards. The cases build on each other: one order is left at first, a second
    // comes from the other program, and the third with its symbol.
    const struct {
        const char* name;
        std::function<void()> happens;
        bool staysOpen;
        std::size_t orders;
    } cases[] = {
        {"the login is lost", [this] { LogOut(), LogIn("demo"); }, false, 1},
        {"it is renewed", [this] { RenewLogin(); }, false, 1},
        {"they are read anew", [&] { ASSERT_TRUE(buckets.Save() && buckets.Load(GetTraderFolder())); }, false, 1},
        {"he closes the window", [] { CTradeWindows::Get().Find(TradeWindow::Basket)->DestroyWindow(); }, false, 1},
        {"another program adds an order", addElsewhere, true, 2},
        {"a symbol comes late", tellSymbol, true, 3},
    };
    double typed = 540;
    for (const auto& [name, happens, staysOpen, count] : cases) {
        SCOPED_TRACE(name);
        input::Click(List(Open()).GetReport(), Cell(List(Open()), 0, OrderCell::Price).rect.CenterPoint());
        // Another price each time, from 541 up to 546, so the price of an earlier case cannot pass
        // for the one just typed.
        input::Type(Format("%g", ++typed));
        happens();
        input::Settle();
        EXPECT_EQ(dynamic_cast<CEdit*>(GetFocus()) != nullptr, staysOpen);
        // Where the entry was closed for him the price must have been taken already; only an open
        // one needs Enter.
        if (staysOpen) input::PressKey(VK_RETURN);
        const auto isHis = [typed](const auto& order) { return order->Price == typed; };
        EXPECT_TRUE(std::ranges::any_of(getOrders(), isHis));
        EXPECT_TRUE(Await([&] { return getOrders().size() == count; }));
        EXPECT_EQ(std::ranges::count_if(getOrders(), &COrder::CheckFlag, &std::shared_ptr<COrder>::operator*), 1)
            << "else he would send what has come by itself with his own";
    }
}

TEST_F(Buckets, AnAnswerReachesItsOwnOrderAlsoAfterAnotherLogin)
{
    // Of three orders the first is removed and the last loses its tick, so 2317 alone goes out.
    // While its answer is held back he logs out and in again. The answer then has to find the
    // order in the bucket that was read anew, and leave 2412 there.
    CViewTradeM& list = List(Open());
    OrderUnasked();
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000),
                                     MakeOrder("2317.TW", Lm_BS::Buy, 1000),
                                     MakeOrder("2412.TW", Lm_BS::Buy, 1000)})));
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    ASSERT_TRUE(buckets.RemoveOrder(list.GetBucketKey(), {list.GetOrders()[0]}));
    list.GetOrders()[1]->CheckFlag = false;
    CSlowAnswers answers;
    const auto logInAgain = [&] {
        // The answers to the logout and the login must come through, or the test would stand
        // still; only the one to the order is held.
        answers.LetOthersPass();
        LogOut();
        LogIn("demo");
        answers.Release();
    };
    input::During({logInAgain}, [&list] { list.SendCheckedOrders(); });
    ASSERT_EQ(QueryOrders(AccountKind::Securities).size(), 1U);
    const OrderArray& left = buckets.CollectTabs("X", 0)[0]->Orders;
    ASSERT_EQ(left.size(), 1U);
    EXPECT_EQ(left[0]->ProdID, "2412.TW");
}

// Two programs with one file. Whatever one of them has sent or added must be seen by the other
// before it sends, so a press with an old list is refused and the list is brought up to date
// instead.
TEST_F(Buckets, WhatAnotherProgramHasSentGoesOutNoSecondTime)
{
    CViewTradeM& list = List(Open());
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    OrderUnasked();
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000), MakeOrder("2317.TW", Lm_BS::Buy, 1000)})));
    ASSERT_TRUE(buckets.Save());
    const CString key = list.GetBucketKey();
    COtherProgram other(Frame());
    // The symbols in the order of the bucket, so that one comparison covers what is there and
    // where.
    const auto get = [&key](const CBucketOrderMgr& each) {
        CString symbols;
        for (const auto& order : each.FindTab(key)->Orders)
            symbols += order->ProdID + " ";
        return symbols;
    };
    ASSERT_TRUE(other.RemoveOrder(key, {other.FindTab(key)->Orders[0]})); // as when it is sent
    ASSERT_FALSE(other.AddOrder(key, Share({MakeOrder("2412.TW", Lm_BS::Buy, 1000)})).empty() || !other.Save());
    const auto refuse = [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::ListChangedElsewhere)); };
    input::During({refuse}, [&list] { Press(list, CViewTradeM::SendTicked); });
    EXPECT_TRUE(QueryOrders(AccountKind::Securities).empty());
    // The removed order is gone and the new one is in, both from the file, though nothing was
    // sent.
    EXPECT_EQ(get(buckets), "2317.TW 2412.TW ");

    // Each side changes something now: the other removes 2317, this one adds 2882. Saving has to
    // join the two changes and not let the later file win.
    ASSERT_TRUE(other.RemoveOrder(key, {other.FindTab(key)->Orders[0]}));
    ASSERT_FALSE(buckets.AddOrder(key, Share({MakeOrder("2882.TW", Lm_BS::Buy, 1000)})).empty() || !buckets.Save());
    EXPECT_TRUE(Await([&] { return get(buckets) == "2412.TW 2882.TW "; })) << get(buckets);
    ASSERT_TRUE(other.Load(GetTraderFolder()));
    EXPECT_EQ(get(other), get(buckets));

    ASSERT_FALSE(other.AddOrder(key, Share({MakeOrder("2454.TW", Lm_BS::Buy, 1000)})).empty() || !other.Save());
    Press(List(Open()), CViewTradeM::TickNone);
    // Nothing is ticked, yet he hears of the change first, because CheckOrders looks at the file
    // before it looks for ticks.
    input::During({refuse}, [this] { Press(List(Open()), CViewTradeM::SendTicked); });
    EXPECT_EQ(get(buckets), "2412.TW 2882.TW 2454.TW ");
}

TEST_F(Buckets, WhatAnotherProgramSendsWhileHeIsAskedGoesOutNoSecondTime)
{
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    const auto remove = [](CBucketOrderMgr& other, const CString& key) {
        // A copy, because RemoveOrder changes the very array that it would otherwise be reading
        // from.
        other.RemoveOrder(key, OrderArray(other.FindTab(key)->Orders));
    };
    const auto removeTab = [](CBucketOrderMgr& other, const CString& key) { other.RemoveTab(key); };
    // The other program keeps its orders, marks them as sent without an answer, and this program
    // reads that while its confirmation is still open.
    const auto keepAndReadHere = [&buckets](CBucketOrderMgr& other, const CString& key) {
        const OrderArray& orders = other.FindTab(key)->Orders;
        orders[0]->StateWord |= orderstate::Sent | orderstate::NotBack;
        orders[0]->StatusDesc = text::OrderWasSent;
        EXPECT_TRUE(other.UpdateOrder(key, orders) && other.Save() && buckets.Save());
        input::Settle();
    };
    struct Case {
        std::function<void(CBucketOrderMgr& other, const CString& key)> send;
        DialogResult answer;
    };
    // The order is gone, its whole bucket is gone, or it is marked as sent. The last case is also
    // cancelled here, where the mark from the other program has to stay.
    for (const auto& [send, answer] : {Case{remove, DialogResult::Ok},
                                       {removeTab, DialogResult::Ok},
                                       {keepAndReadHere, DialogResult::Ok},
                                       {keepAndReadHere, DialogResult::Cancel}}) {
        CViewTradeM& list = List(Open());
        const CString key = list.GetBucketKey();
        ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})) && buckets.Save());
        COtherProgram other(Frame());
        // Runs while the confirmation is open. The other program acts first, and only then is the
        // button pressed, so the check has to come after his answer.
        const auto confirm = [&] {
            const CWnd& confirmation = *GetActiveWindow();
            send(other, key);
            dynamic_cast<CButton&>(*confirmation.GetDlgItem(static_cast<int>(answer))).Click();
        };
        const CLateAnswer late(Frame());
        input::During({confirm}, [&list] { Press(list, CViewTradeM::SendTicked); });
        const auto isRefused = [&late] { return late.GetText().ends_with(CString(text::ListChangedElsewhere)); };
        // A cancelled confirmation brings no refusal, so there is nothing to wait for in that
        // case.
        EXPECT_TRUE(answer != DialogResult::Ok || Await(isRefused));
        EXPECT_TRUE(QueryOrders(AccountKind::Securities).empty());
        ASSERT_TRUE(buckets.Save() && other.Load(GetTraderFolder()));
        for (const CBucketOrderMgr* const each : {&buckets, static_cast<CBucketOrderMgr*>(&other)}) {
            const CBucketTab* const tab = each->FindTab(key);
            // On both sides either the bucket has gone or each order in it is marked as accepted;
            // none may look as if it had never been sent.
            EXPECT_TRUE(!tab || std::ranges::all_of(
                                    tab->Orders, [](const auto& order) { return preparedorder::IsAccepted(*order); }));
        }
        if (const CBucketTab* const tab = buckets.FindTab(key)) buckets.RemoveOrder(key, OrderArray(tab->Orders));
    }
}

TEST_F(Buckets, TheAnswerToAnOrderReachesAProgramThatHasReadItOnItsWay)
{
    CViewTradeM& list = List(Open());
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    const CString key = list.GetBucketKey();
    OrderUnasked();
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    Press(list, CViewTradeM::KeepOrders);
    ASSERT_TRUE(buckets.Save());
    COtherProgram other(Frame());
    CSlowAnswers answers;
    // While the answer is held back the other program reads the file and so sees the order on its
    // way. Only then is the answer let through.
    const auto read = [&] {
        input::During({[] { input::AnswerBox(DialogResult::Ok); }}, [&] { EXPECT_TRUE(other.RefuseOld(&Frame())); });
        answers.Release();
    };
    input::During({read}, [&list] { Press(list, CViewTradeM::SendTicked); });
    ASSERT_TRUE(buckets.Save());
    // The other one still has the order without its answer. Saving that must not write over the
    // outcome that is in the file by now.
    ASSERT_FALSE(other.AddOrder(key, Share({MakeOrder("2317.TW", Lm_BS::Buy, 1000)})).empty() || !other.Save());
    // Both read the file once more and have to name the same number of the order at the server.
    for (CBucketOrderMgr* const each : {&buckets, static_cast<CBucketOrderMgr*>(&other)}) {
        ASSERT_TRUE(each->Load(GetTraderFolder()));
        EXPECT_EQ(preparedorder::DescribeOutcome(*each->FindTab(key)->Orders[0]),
                  Format(text::ListAtServer, QueryOrders(AccountKind::Securities)[0].OrderNo));
    }
}

// Whoever deletes it would take it for cancelled.
TEST_F(Buckets, WhatHeDeletesIsGoneAlsoWhenTheProgramEndsInTheNextMoment)
{
    CViewTradeM& list = List(Open());
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    const CString path = Path("OrderBucket.xml"), bucket = list.GetBucketKey();
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})) && buckets.Save());
    // Cutting the file at a text gives one piece more than the text occurs, so two pieces mean
    // that it is there once.
    const auto count = [&path](const CString& what) {
        CString stored;
        EXPECT_TRUE(ReadFile(path, stored));
        return Split(stored, what).size() - 1;
    };
    ASSERT_EQ(count("2330.TW"), 1U);
    input::During({[] { input::AnswerBox(DialogResult::Yes); }}, [&list] { Press(list, CViewTradeM::DeleteTicked); });
    // The file is read right after the answer, with no Save between, so the deletion itself must
    // have written it.
    EXPECT_EQ(count("2330.TW"), 0U);
    // The same for a whole bucket, looked for by its key.
    buckets.RemoveTab(bucket);
    EXPECT_EQ(count(bucket), 0U);
}

TEST_F(Buckets, WhatIsStoredByItselfKeepsNobodyWaitingForTheDisk)
{
    const CString path = Path("OrderBucket.xml");
    const CEvent disk;
    // Occupies the work beside the program until the event is set, as a slow disk would, so the
    // file has to wait its turn.
    StartBeside([disk] { disk.Wait(60'000); });
    const CString key = CBucketOrderMgr::Get().ShareTab(0).Key;
    EXPECT_TRUE(Await([&path] { return FindWaitingFile(path) != nullptr; }));
    // The work beside is still held up, yet the test has come this far: making the bucket did not
    // wait for it.
    EXPECT_TRUE(IsWorkingBeside()) << "his next click had to wait";
    disk.SetEvent();
    // Writes what is still waiting, after which the new bucket has to be in the file.
    EXPECT_TRUE(WriteWaitingFiles()) << "as at the program's end";
    CString stored;
    EXPECT_TRUE(ReadFile(path, stored) && Find(stored, key) >= 0);
}

TEST_F(Buckets, WhatIsOnItsWayCannotBeDeleted)
{
    CViewTradeM& list = List(Open());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    // Set on the order itself, as if another window had just sent it.
    list.GetOrders()[0]->StateWord = orderstate::Sent; // from another window
    const auto refuse = [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::ListOnItsWay)); };
    // Two boxes: he says that he is sure, and then hears that it cannot be done, because
    // DeleteOrders looks at the sending only after his answer.
    input::During({[] { input::AnswerBox(DialogResult::Yes); }, refuse},
                  [&list] { Press(list, CViewTradeM::DeleteTicked); });
    EXPECT_EQ(list.GetOrders().size(), 1U);
}

TEST_F(Buckets, WhatHeConfirmsCannotBeChangedOrDeletedInAnotherWindow)
{
    CVazBucketWnd& window = Open();
    ASSERT_TRUE(List(window).SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    // A second window on the same buckets, from which everything is tried while the first one
    // waits for his confirmation.
    CVazBucketWnd second;
    ASSERT_TRUE(second.Create(Frame(), "X", CVazBucketWnd::Bar::OfContainer));
    const auto yes = [] { input::AnswerBox(DialogResult::Yes); };
    const auto ok = [] { input::AnswerBox(DialogResult::Ok); };
    const auto refuse = [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::ListOnItsWay)); };
    // Written beforehand, since the import that is tried below needs a file that could be read.
    ASSERT_TRUE(List(window).ExportOrderList(Path("list.xml")));
    const auto changeAndConfirm = [&] {
        const CWnd& confirmation = *GetActiveWindow();
        // Would change the price type of the order that he is reading in the confirmation.
        List(second).ExecuteCommand(CommandId{CViewTradeM::AllAtMarket});
        // Here a question comes first and the refusal after it. Sending and importing are refused
        // without one.
        input::During({yes, refuse}, [&] { List(second).ExecuteCommand(CommandId{CViewTradeM::DeleteTicked}); });
        input::During({ok, refuse}, [&] { second.ExecuteCommand(cmd::DeleteBucket); });
        input::During({refuse}, [&] { List(second).SendCheckedOrders(); });
        input::During({refuse}, [&] { EXPECT_FALSE(List(second).ImportOrderList(Path("list.xml"))); });
        List(second).GetReport().EnterText(Cell(List(second), 0, OrderCell::Volume), "7");
        EXPECT_EQ(List(second).GetReport().GetRefusal(), CString(text::ListOnItsWay));
        dynamic_cast<CButton&>(*confirmation.GetDlgItem(static_cast<int>(DialogResult::Ok))).Click();
    };
    input::During({changeAndConfirm}, [&] { Press(List(window), CViewTradeM::SendTicked); });
    const auto sent = QueryOrders(AccountKind::Securities);
    ASSERT_EQ(sent.size(), 1U);
    // Neither the volume of 7 nor anything else from the second window has got into what he
    // confirmed.
    EXPECT_EQ(sent[0].Vol, 1000);
    EXPECT_TRUE(List(window).GetOrders().empty());
    second.DestroyWindow();
}

TEST_F(Buckets, AKeptOrderCanBeSentAnewOnTheNextDay)
{
    CViewTradeM& list = List(Open());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    Press(list, CViewTradeM::KeepOrders);
    OrderUnasked();
    Press(list, CViewTradeM::SendTicked);
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    // On the same day what came of it is still there after a reload, and on the next trading day
    // it is gone, so the order counts as new.
    for (const int day : {0, 1}) {
        KYSSetTDate(kService, LmTradingDate::Stocks, {.date = CTime::FromDate(AddDays(kNow.date, day))});
        ASSERT_TRUE(buckets.Save() && buckets.Load(GetTraderFolder()));
        ASSERT_EQ(List(Open()).GetOrders().size(), 1U);
        EXPECT_EQ(preparedorder::DescribeOutcome(*List(Open()).GetOrders()[0]).empty(), day == 1);
    }
}

// And none that he was still reading.
TEST_F(Buckets, AnOrderThatHadLeftWhenTheProgramEndedMayStand)
{
    CVazBucketWnd& window = Open();
    ASSERT_TRUE(List(window).SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    Press(List(window), CViewTradeM::KeepOrders);
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    const CString path = Path("OrderBucket.xml");
    // Two states of the file: one stored while he was still reading the confirmation, the other
    // after the order had left.
    CString asked, left;
    const auto confirm = [&] {
        EXPECT_TRUE(buckets.Save() && ReadFile(path, asked));
        dynamic_cast<CButton&>(*GetActiveWindow()->GetDlgItem(static_cast<int>(DialogResult::Ok))).Click();
    };
    input::During({confirm}, [&] { Press(List(window), CViewTradeM::SendTicked); });
    ASSERT_TRUE(ReadFile(path, left));
    // Each state is put back and read as after a sudden end. Only in the second may the order
    // stand at the server, so only there is he asked before it goes out again.
    for (const auto& [file, mayStand] : {std::pair(asked, false), {left, true}}) {
        ASSERT_TRUE(buckets.Save() && ReplaceFile(path, file) && buckets.Load(GetTraderFolder()));
        ASSERT_EQ(List(window).GetOrders().size(), 1U);
        EXPECT_EQ(preparedorder::MayStand(*List(window).GetOrders()[0]), mayStand);
    }
}

TEST_F(Buckets, WhatCannotBeStoredIsToldAndOutlastsAnotherLogin)
{
    CViewTradeM& list = List(Open());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000), MakeOrder("2317.TW", Lm_BS::Buy, 1000)})));
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    ASSERT_TRUE(buckets.Save());
    // A folder with the name of the file, and something inside it, makes every attempt to store
    // fail.
    ASSERT_TRUE(DeleteFile(Path("OrderBucket.xml")) && CreateDirectory(Path("OrderBucket.xml\\in the way")));
    ASSERT_TRUE(buckets.RemoveOrder(list.GetBucketKey(), {list.GetOrders()[0]})); // as when it is sent
    LogOut();
    // He is told once, though more than one attempt may have failed.
    EXPECT_EQ(CPopup::GetShown().size(), 1U);
    LogIn("demo");
    // The file could not be written, so what was removed is known only in the program, and the
    // login must not bring the order back.
    const OrderArray& left = buckets.CollectTabs("X", 0)[0]->Orders;
    ASSERT_EQ(left.size(), 1U);
    EXPECT_EQ(left[0]->ProdID, "2317.TW");

    // Another folder has buckets of its own and must show none of these orders.
    buckets.Load(Path("another's"));
    EXPECT_TRUE(buckets.CollectTabs("X", 0)[0]->Orders.empty());
    // With the obstacle gone the waiting file can be written, and the next reading finds it on the
    // disk.
    ASSERT_TRUE(DeleteFolder(Path("OrderBucket.xml")) && WriteWaitingFiles());
    buckets.Load(GetTraderFolder());
    EXPECT_EQ(buckets.CollectTabs("X", 0)[0]->Orders.size(), 1U);
}

TEST_F(Buckets, ADamagedFileIsKeptAsideWithWhatCouldNotBeRead)
{
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    const CString path = Path("OrderBucket.xml");
    CString order = MakeOrder("2330.TW", Lm_BS::Buy, 1000, 500).GetXML();
    // The same order with an account that is not his, made by a figure put before the number.
    const CString foreign = Replace(order, "DealAcc=\"", "DealAcc=\"9");
    // One whole bucket with both orders; behind it the test puts a bucket without a key, which
    // cannot be read.
    const CString good = "<BucketTabs><Tab Inst=\"X\" Type=\"0\" Name=\"A\" Key=\"1\">" + order + foreign + "</Tab>";
    ASSERT_TRUE(ReplaceFile(path, good + "<Tab Name=\"B\"/></BucketTabs>"));
    // False, because a part was lost, and still the bucket that could be read is there with the
    // order that is his.
    EXPECT_FALSE(buckets.Load(GetTraderFolder()));
    ASSERT_EQ(buckets.CollectTabs("X", 0).size(), 1U);
    EXPECT_EQ(buckets.CollectTabs("X", 0)[0]->Orders.size(), 1U);
    // One file so far, and two after the next Save: the damaged one stays beside the new one.
    EXPECT_EQ(ListFiles(Path("OrderBucket*")).size(), 1U);

    // The order of an account that is not his today comes back with it.
    ASSERT_TRUE(buckets.Save());
    CString written;
    ASSERT_TRUE(ReadFile(path, written));
    // Three pieces mean two orders: the one he sees and the one that was only kept.
    EXPECT_EQ(Split(written, "<Order ").size(), 3U);
    EXPECT_EQ(ListFiles(Path("OrderBucket*")).size(), 2U);
}

TEST_F(Buckets, WhoWorksWithASpreadsheetFindsItsKindOfFileFirst)
{
    // Returns the kind of file that the dialog offered before anything was typed, and chooses
    // another one by the name.
    const auto choose = [this](const CString& name) {
        CString offered;
        const auto type = [&] {
            offered = GetActiveWindow()->GetDlgItem(dialog::ChooseFile::Kind.value)->GetWindowText();
            input::Type(name);
            input::PressKey(VK_RETURN);
        };
        input::During({type}, [this] { ChooseOrderListFile(Frame(), CFileDialog::Purpose::Save, "User\\X", true); });
        return offered;
    };
    // XML is offered at first. After "a.csv" it is the table, and after "b.xml" it is XML again.
    const CString first = choose("a.csv"), second = choose("b.xml");
    EXPECT_NE(first.find("xml"), CString::npos) << first;
    EXPECT_NE(second.find("csv"), CString::npos) << second;
    EXPECT_EQ(choose("c.xml"), first);
}

// After settlement its id stands for nothing, and a year later for another contract.
TEST_F(Buckets, AContractThatHasEndedLeavesWithAWord)
{
    const CString future = GetKey("FIMTXN*1.TF").GetReadID();
    // Four orders: one past its end whose id now belongs to a running contract, one whose id is
    // unknown, and one for whatever is the near month. The fourth, made below, is of another
    // account.
    COrder ended = MakeOrder(future, Lm_BS::Buy, 1), gone = ended, nearMonth = MakeOrder("FIMTXN*1.TF", Lm_BS::Buy, 2);
    ended.GTDEndDate = gone.GTDEndDate = AddDays(kNow.date, -1);
    gone.ProdID = "FIMTXZ.TF";
    const CString foreign = Replace(ended.GetXML(), "DealAcc=\"", "DealAcc=\"9"); // nobody else is told of it
    const CString orders = ended.GetXML() + foreign + gone.GetXML() + nearMonth.GetXML();
    ASSERT_TRUE(
        ReplaceFile(Path("OrderBucket.xml"),
                    R"(<BucketTabs><Tab Inst="X" Type="1" Name="A" Key="1">)" + orders + "</Tab></BucketTabs>"));
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    ASSERT_TRUE(buckets.Load(GetTraderFolder()));
    // Two of his orders have gone, and one popup tells of both.
    EXPECT_EQ(CPopup::GetShown().size(), 1U);
    const CBucketTab& tab = *buckets.FindTab("1");
    // One is in the list and the one of the other account is kept apart. The volume of 2 below
    // shows that the near month's order stayed and not the ended one, which has the same id but a
    // volume of 1.
    ASSERT_EQ(std::pair(tab.Orders.size(), tab.Parked.size()), std::pair(1UL, 1UL));
    EXPECT_EQ(std::pair(tab.Orders[0]->ProdID, tab.Orders[0]->Vol), std::pair(future, 2));

    // One that ends while the program runs goes with the symbols of the next day.
    const int next = AddDays(tab.Orders[0]->GTDEndDate, 1);
    KYSSetTDate(kService, LmTradingDate::Futures, {.date = CTime::FromDate(next)});
    house::SetClock({next, kNow.millisecond}, 0);
    EXPECT_TRUE(Await([&tab] { return tab.Orders.empty(); }));
    EXPECT_EQ(CPopup::GetShown().size(), 2U);
}

TEST_F(Buckets, FilesBringBackWhatWasWrittenAndABadOneChangesNothing)
{
    CViewTradeM& list = List(Open());
    // An odd lot and an order at the limit price beside a plain one, so that the files have to
    // carry more than symbol and volume.
    COrder odd = MakeOrder("2317.TW", Lm_BS::Sell, 37);
    odd.TT = Lm_TT::OddLot;
    COrder atMarket = MakeOrder("2330.TW", Lm_BS::Buy, 2000);
    atMarket.PT = Lm_PT::LimitUp;
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 5000), odd, atMarket})));
    // Each order as the text he would read, with its account, so that one comparison covers them
    // all.
    const auto describe = [&list] {
        std::vector<CString> lines;
        for (const auto& order : list.GetOrders())
            lines.push_back(CTradeFormatUtil::FormatOrderString(*order) + " " + order->DealAccUI);
        return lines;
    };
    const std::vector<CString> before = describe();
    ASSERT_TRUE(list.ExportOrderList(Path("list.xml")) && list.ExportOrderList(Path("list.csv")));

    CString saved;
    ASSERT_TRUE(ReadFile(Path("list.xml"), saved));
    // A file that is whole but belongs to another account. DropForeign leaves nothing of it, and
    // it has to be refused like the damaged ones.
    const CString ofAnother = Replace(saved, "9A01-0000001", "9A01-0000009");
    ASSERT_NE(ofAnother, saved);
    // Empty, cut off, with the wrong outer element, and of another account: each gets its box and
    // leaves the list alone.
    for (const CString& content :
         {CString(), CString("<FnlOrdersFile><Orders>"), CString("<BucketTabs/>"), ofAnother}) {
        ASSERT_TRUE(ReplaceFile(Path("bad.xml"), content));
        input::During({[] { input::AnswerBox(DialogResult::Ok); }},
                      [&] { EXPECT_FALSE(list.ImportOrderList(Path("bad.xml"))); });
        EXPECT_EQ(describe(), before);
    }
    // The question names the 3 orders of the file and those that are in the list now, and only a
    // yes lets the import happen.
    const auto replace = [this, &list](DialogResult answer, int present) {
        input::During({[&] { EXPECT_EQ(input::AnswerBox(answer), Format(text::ListReplace, 3, present)); }},
                      [&] { EXPECT_EQ(list.ImportOrderList(Path("list.xml")), answer == DialogResult::Yes); });
    };
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    // 4 are present: the three from the beginning and the one added just before.
    replace(DialogResult::No, 4);
    EXPECT_EQ(describe().size(), 4U);
    replace(DialogResult::Yes, 4);
    EXPECT_EQ(describe(), before);

    ASSERT_TRUE(ReplaceFile(Path("bad.csv"), "a letter\n"));
    input::During({[] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::ListFileHasNothing)); }},
                  [&] { EXPECT_TRUE(list.ImportOrderList(Path("bad.csv"))); });
    EXPECT_EQ(describe(), before);

    // A table adds to the list, whatever ends its lines.
    CString table;
    ASSERT_TRUE(ReadFile(Path("list.csv"), table));
    for (int present = 3; const CString end : {"\r\n", "\n", "\r"}) {
        // Sets the list back to the 3 orders of the XML file. In the first round 3 are present, in
        // the later ones the 6 that the table before has left.
        replace(DialogResult::Yes, std::exchange(present, 6));
        // Each round ends the lines in another way and adds a line that is no order, so the box
        // has to speak of 3 read and 1 lost.
        ASSERT_TRUE(ReplaceFile(Path("list.csv"), Replace(table, "\r\n", end) + end + "0,0,B,nothing,1.00,1,0" + end));
        input::During({[] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), Format(text::ListFileRead, 3, 1)); }},
                      [&] { EXPECT_TRUE(list.ImportOrderList(Path("list.csv"))); });
        const std::vector<CString> both = describe();
        ASSERT_EQ(both.size(), 6U);
        EXPECT_EQ(std::pair(both[3], both[4]), std::pair(before[0], before[1]));
    }
}

TEST_F(Buckets, AFileHasWhatHeSawAlsoAfterALogout)
{
    CViewTradeM& list = List(Open());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 5000)})));
    const auto save = [this] {
        // Fetched before the logout, while the dialog for the file is surely the active window.
        auto& dialog = dynamic_cast<CDialog&>(*GetActiveWindow());
        LogOut();
        dialog.GetDlgItem(dialog::ChooseFile::Name)->SetWindowText(FindPath(Path("saved.xml")));
        dialog.GetDlgItem(dialog::ChooseFile::Ok)->Click();
    };
    input::During({save}, [&] { Press(list, CViewTradeM::Export); });
    CString written;
    ASSERT_TRUE(ReadFile(Path("saved.xml"), written));
    // Two pieces mean one order: the orders were gathered before the dialog opened, so the logout
    // takes nothing from the file.
    EXPECT_EQ(Split(written, "<Order ").size(), 2U);
}

TEST_F(Buckets, EachMarketHasItsList)
{
    CVazBucketWnd& window = Open();
    ASSERT_TRUE(Await([] { return StockMgr()->arrOption.LookupFromTargetID("TXO00.TF") != nullptr; }));
    const CString future = GetKey("FIMTXN*1.TF").GetReadID();
    const CString option = StockMgr()->arrOption.LookupFromTargetID("TXO00.TF")->months[0].contracts[0]->symbol;
    const std::tuple<Kind, CString, int> cases[] = {{Kind::Stocks, "2330.TW", 1000},
                                                    {Kind::Contracts, future, 2},
                                                    {Kind::Contracts, option, 3},
                                                    {Kind::Emerging, "7502.TW", 1000},
                                                    {Kind::Overseas, "00005.HK", COrderUtil::GetLotSize("00005.HK")}};
    // True if no visible column is narrower than its own title needs.
    const auto hasWholeTitles = [](CViewTradeM& list) {
        return std::ranges::all_of(list.GetReport().GetColumns().GetVisible(), [&list](const auto& column) {
            return list.GetReport().GetPaintManager().MeasureColumn(*column) <= column->width;
        });
    };
    for (const auto& [kind, symbol, volume] : cases) {
        SCOPED_TRACE(symbol);
        COrder order = MakeOrder(symbol, Lm_BS::Buy, volume);
        if (kind == Kind::Contracts) order.Cond = Lm_COND::ROD;
        ASSERT_TRUE(window.TakeOrders(Share({order})));
        // Handing over an order turns the window to the market of its symbol, without a click.
        EXPECT_EQ(window.GetKind(), kind);
        EXPECT_EQ(List(window).GetOrders().back()->ProdID, symbol);
        EXPECT_TRUE(hasWholeTitles(List(window)));
        input::SavePicture(*window.GetTopLevel(), Format("buckets-%d", static_cast<int>(kind)));
    }
    // What stands for the near month becomes its contract, which leads to the same prices, and they live.
    ASSERT_TRUE(window.TakeOrders(Share({MakeOrder("FIMTXN*1.TF", Lm_BS::Buy, 1)})));
    EXPECT_EQ(List(window).GetOrders().back()->ProdID, future);
    const int column = FindColumn(kBrokerageContractColumns, OrderCell::LivePrice);
    const CString price = List(window).GetReport().GetCellText(0, column);
    // Half an hour later, in milliseconds, by the clock of the feed, so that a new price has to
    // come.
    house::SetClock({kNow.date, kNow.millisecond + 30 * 60'000}, 0);
    EXPECT_TRUE(Await([&] { return List(window).GetReport().GetCellText(0, column) != price; }));
    // The same lists without the brokerage's own columns.
    for (const char* const name : {"CViewTradeM", "CViewTradeMFutOpt", "CViewTradeMHK"}) {
        // Made by the name of the class, as the views of the trade screen are, and given the same
        // orders.
        const auto view = CreateObject<CViewTradeM>(name);
        ASSERT_TRUE(view->Create(Frame(), MakeXml("View")));
        view->OnInitialUpdate();
        view->MoveWindow({0, 0, 1280, 400});
        view->ShowWindow(true);
        for (const auto& [kind, symbol, volume] : cases) {
            const COrder order = MakeOrder(symbol, Lm_BS::Buy, volume);
            // Each of these lists takes only some of the markets, and SetOrder has to agree with
            // Takes on every one of the cases.
            EXPECT_EQ(view->SetOrder(Share({order})), view->Takes(order));
        }
        EXPECT_TRUE(hasWholeTitles(*view)) << name;
        input::SavePicture(*view, name);
        view->DestroyWindow();
    }
}

TEST_F(Buckets, ARowSaysTheSameBehindAnotherMarketALoginAndAFile)
{
    CVazBucketWnd& window = Open();
    // All columns of the top row, hidden differences included, so that nothing in it may change
    // unnoticed.
    const auto read = [&window] {
        CXTPReportControl& report = List(window).GetReport();
        std::vector<CString> texts;
        for (int column = 0; column < report.GetColumns().GetCount(); ++column)
            texts.push_back(report.GetCellText(0, column));
        return texts;
    };
    const std::tuple<Kind, CString, int> cases[] = {{Kind::Stocks, "2330.TW", 3000},
                                                    {Kind::Contracts, GetKey("FIMTXN*1.TF").GetReadID(), 2},
                                                    {Kind::Emerging, "7502.TW", 1000},
                                                    {Kind::Overseas, "00005.HK", COrderUtil::GetLotSize("00005.HK")}};
    for (const auto& [kind, symbol, volume] : cases) {
        SCOPED_TRACE(symbol);
        GetKey(symbol);
        ASSERT_TRUE(window.TakeOrders(Share({MakeOrder(symbol, Lm_BS::Buy, volume)})));
        const std::vector<CString> before = read();
        // Away to another market and back, which fills the list anew.
        window.SetKind(kind == Kind::Stocks ? Kind::Overseas : Kind::Stocks);
        window.SetKind(kind);
        EXPECT_EQ(read(), before);
        LogOut();
        LogIn("demo");
        EXPECT_EQ(read(), before);
        ASSERT_TRUE(List(window).ExportOrderList(Path("row.xml")));
        // The order is still in the list, so the import asks whether to replace it.
        input::During({[] { input::AnswerBox(DialogResult::Yes); }},
                      [&] { EXPECT_TRUE(List(window).ImportOrderList(Path("row.xml"))); });
        EXPECT_EQ(read(), before);
    }
}

// The bar may stand on another market than the lists below it, on the trade screen as on pages of trade views.
TEST_F(Buckets, WhatHePutsAsideFromABarIsInTheListThatComesUp)
{
    CFrameTrading& trading = *CFrameTrading::Of(Frame());
    const CString future = GetKey("FIMTXN*1.TF").GetReadID();
    const char* const stocks = "module://23?1";
    const char* const preparedStocks = "module://23?21";
    // The place that is in front, the symbol in the bar, and the market whose list has to come up.
    // In all but the first the two markets differ.
    const std::tuple<const char*, CString, Kind> cases[] = {{CVazView::kLink, "2330.TW", Kind::Stocks},
                                                            {CVazView::kLink, future, Kind::Contracts},
                                                            {CVazView::kLink, "00005.HK", Kind::Overseas},
                                                            {CVazView::kLink, "7502.TW", Kind::Emerging},
                                                            {stocks, "7502.TW", Kind::Emerging},
                                                            {preparedStocks, future, Kind::Contracts},
                                                            {preparedStocks, "7502.TW", Kind::Emerging}};
    // How often each symbol has been put aside so far. The lists keep their orders from case to
    // case, so the third time that 7502 comes its list must have 3.
    std::map<CString, std::size_t> listed;
    for (const auto& [place, symbol, kind] : cases) {
        SCOPED_TRACE(Format("%s on %s", symbol, CString(place)));
        if (place == CVazView::kLink) ASSERT_TRUE(trading.ShowViewOf(Lm_DEAL::Stock, ViewKind::Query));
        else ASSERT_TRUE(Frame().OpenLink(place));
        CTradeBar& bar = *trading.GetVisibleTradeBar();
        ASSERT_TRUE(bar.SetOrder(
            MakeOrder(symbol, Lm_BS::Buy, COrderUtil::GetVolUnit(Lm_DEAL::Stock, Lm_TT::Regular, symbol))));
        const CWnd* const button = FindVisible<CMiniTradeBase>(bar)->GetDlgItem(CMiniTradeBase::ToBucket);
        input::Click(*button, button->GetClientRect().CenterPoint());
        auto* const folder = FindVisible<CViewTradeFolder>(Frame());
        ASSERT_NE(folder, nullptr);
        EXPECT_EQ(folder->GetBuckets().GetKind(), kind);
        const OrderArray orders = List(folder->GetBuckets()).GetOrders();
        ASSERT_EQ(orders.size(), ++listed[symbol]);
        // All orders of the list so far have this symbol, so the first shows that the right list
        // is in front.
        EXPECT_EQ(orders[0]->ProdID, symbol);
        input::SavePicture(Frame(), Format("bucket-folder-%d", static_cast<int>(kind)));
    }
    // There it stays after a look at another view, and he can turn to the other stocks and back.
    ASSERT_TRUE(trading.ShowViewOf(Lm_DEAL::Emerging, ViewKind::Query));
    // Looks at another view of the same market and returns, and the kind that was in front must
    // still be there.
    ASSERT_TRUE(trading.ShowViewOf(Lm_DEAL::Emerging, ViewKind::OrderBucket));
    CVazBucketWnd& buckets = FindVisible<CViewTradeFolder>(Frame())->GetBuckets();
    const auto press = [&buckets](Kind kind) {
        const CWnd* const button = buckets.GetDlgItem(CVazBucketWnd::kFirstKindButton + kind - Kind::Stocks);
        ASSERT_TRUE(button->IsWindowVisible());
        input::Click(*button, button->GetClientRect().CenterPoint());
    };
    EXPECT_EQ(buckets.GetKind(), Kind::Emerging);
    press(Kind::Stocks);
    EXPECT_EQ(List(buckets).GetOrders()[0]->ProdID, "2330.TW");
    press(Kind::Emerging);
    EXPECT_EQ(List(buckets).GetOrders()[0]->ProdID, "7502.TW");
}

TEST_F(Buckets, TheTradeScreenTurnsToTheOrdersOnceTheListIsEmpty)
{
    OrderUnasked();
    ASSERT_TRUE(CFrameTrading::Of(Frame())->ShowViewOf(Lm_DEAL::Stock, ViewKind::OrderBucket));
    CViewTradeM& list = List(FindVisible<CViewTradeFolder>(Frame())->GetBuckets());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000), MakeOrder("2303.TW", Lm_BS::Buy, 1000)})));
    // An order that came from the form and not from the list. The news of it must not turn the
    // page, as the list still has orders.
    const COrder fromTheForm{.DealType = Lm_DEAL::Stock};
    CFrameTrading::Of(Frame())->NotifyTradeExe(Share({fromTheForm}), Frame().GetSafeHwnd());
    input::Settle();
    EXPECT_NE(FindVisible<CViewTradeFolder>(Frame()), nullptr);
    // Sends the top order alone, twice. After the first there is 1 left and the list stays in
    // front; after the second there is none, and the screen turns.
    for (const std::size_t left : {1, 0}) {
        Press(list, CViewTradeM::TickNone);
        input::Click(list.GetReport(), Cell(list, 0, OrderCell::Tick).rect.CenterPoint());
        Press(list, CViewTradeM::SendTicked);
        input::Settle();
        ASSERT_EQ(list.GetOrders().size(), left);
        EXPECT_EQ(FindVisible<CViewTradeFolder>(Frame()) != nullptr, left > 0);
    }
}

TEST_F(Buckets, TheMainWindowStaysOnHisPageWhenTheLastRowIsSent)
{
    OrderUnasked();
    // Sends the only order and compares the page of the main window from before with the one
    // after.
    const auto sendLast = [this](CViewTradeM& list) {
        const CWnd* const page = Frame().GetWorkspaces().GetActiveContent();
        ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
        Press(list, CViewTradeM::SendTicked);
        input::Settle();
        EXPECT_TRUE(list.GetOrders().empty());
        EXPECT_EQ(Frame().GetWorkspaces().GetActiveContent(), page);
    };
    // Once from the floating window and once from a list on a page of the main window itself.
    sendLast(List(Open()));
    ASSERT_TRUE(Frame().OpenLink("module://23?21"));
    Frame().SetForegroundWindow();
    sendLast(*FindVisible<CViewTradeM>(Frame()));
}

TEST_F(Buckets, TheKeyboardBeginsInTheFormUntilTheListHasAnOrder)
{
    CVazBucketWnd& window = Open();
    // With an empty list there is nothing to do in the rows, so typing begins a new order.
    EXPECT_TRUE(window.GetTradeBar()->GetActiveTradeDlg()->GetDlgItem(CMiniTradeBase::Symbol)->HasFocus());
    ASSERT_TRUE(List(window).SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    // The focus given to the window is passed on to the list as soon as that has a row.
    window.SetFocus();
    EXPECT_TRUE(List(window).GetReport().HasFocus());
}

// And goes nowhere else: he corrects it at once.
TEST_F(Buckets, ALetterChoosesTheSideWhereItStands)
{
    CViewTradeM& list = List(Open());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    input::Settle();
    // Kept to show that neither letter has gone on to the main window's field for symbols.
    const CString before = Frame().GetSymbolInput().GetSymbolText();
    const ReportCell side = Cell(list, 0, OrderCell::Side);
    input::Click(list.GetReport(), {side.rect.left + 5, side.rect.CenterPoint().y});
    // The click before has chosen buying, so "s" has to change it and "b" to change it back.
    for (const auto& [letter, chosen] : {std::pair{"s", Lm_BS::Sell}, {"b", Lm_BS::Buy}}) {
        input::Type(letter);
        input::Settle();
        EXPECT_EQ(list.GetOrders()[0]->BS, chosen);
        EXPECT_TRUE(list.GetReport().HasFocus());
    }
    EXPECT_EQ(Frame().GetSymbolInput().GetSymbolText(), before);
}

TEST_F(Buckets, AHeldSpaceBarTicksARowOnce)
{
    CViewTradeM& list = List(Open());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    input::Settle();
    list.GetReport().SetFocus();
    list.GetReport().SetFocusedRow(0);
    const bool wasTicked = list.GetOrders()[0]->CheckFlag;
    // Down, down again as the keyboard repeats it, and up. Counted twice, the tick would be back
    // where it began.
    for (const bool isDown : {true, true, false})
        input::HoldKey(VK_SPACE, isDown);
    EXPECT_NE(list.GetOrders()[0]->CheckFlag, wasTicked);
}

TEST_F(Buckets, TheSpaceBarPressesTheButtonOfARow)
{
    CViewTradeM& list = List(Open());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    input::Settle();
    const ReportCell side = Cell(list, 0, OrderCell::Side);
    input::Click(list.GetReport(), {side.rect.left + 5, side.rect.CenterPoint().y});
    // As many steps to the left as the column has columns before it, which leads to the first one;
    // the step to the right then lands on the button.
    for (int column = FindColumn(kBrokerageStockColumns, OrderCell::Side); column > 0; --column)
        input::PressKey(VK_LEFT);
    input::PressKey(VK_RIGHT); // behind the tick
    // Put together beforehand, because the order has gone from the list once he has said yes.
    const CString question = list.GetOrders()[0]->FormatSymbolString() + "\n" + CString(text::ConfirmDelete);
    input::During({[&] { EXPECT_EQ(input::AnswerBox(DialogResult::Yes), question); }},
                  [] { input::PressKey(VK_SPACE); });
    EXPECT_TRUE(list.GetOrders().empty());
}

// The lists in front may be of another market than the order that has just left from the bar.
TEST_F(Buckets, TheListOfOrdersThatComesUpHasTheSentOrder)
{
    using enum Lm_DEAL;
    CFrameTrading& trading = *CFrameTrading::Of(Frame());
    // The market in front, that of the sent order, and the one whose orders have to come up.
    // Emerging stocks are listed with the others, so there Stock is expected.
    const std::tuple<Lm_DEAL, Lm_DEAL, Lm_DEAL> cases[] = {
        {Stock, Futures, Futures}, {Futures, Emerging, Stock}, {Futures, Overseas, Overseas}, {Overseas, Stock, Stock}};
    for (const auto& [front, deal, listed] : cases) {
        ASSERT_TRUE(trading.ShowViewOf(front, ViewKind::OrderBucket));
        trading.NotifyTradeExe({std::make_shared<COrder>(COrder{.DealType = deal})}, Frame().GetSafeHwnd());
        input::Settle();
        EXPECT_EQ(DealKindToViewMarket(trading.GetVisibleTradeBar()->GetTrade()), DealKindToViewMarket(listed));
        EXPECT_NE(FindVisible<CQueryView>(Frame()), nullptr);
    }
}

// As their prices were when he chose them. That they are sent one by one he is told once.
TEST_F(Buckets, OrdersThatBelongTogetherWaitInTheListOfTheirMarket)
{
    const CString mini = GetKey("FIMTXN*1.TF").GetReadID(), large = GetKey("FITXN*1.TF").GetReadID();
    const OrderArray orders = Share({MakeOrder(mini, Lm_BS::Buy, 4, 23000), MakeOrder(large, Lm_BS::Sell, 1, 23001)});
    // As if chosen from a quote, without saying whether it opens or closes, so that SetOrder fills
    // in what is lacking.
    orders[0]->FromQuote = true;
    orders[0]->Offset = Lm_OFFSET::None;
    const auto collect = [&] { EXPECT_TRUE(SendMessage(Frame().GetSafeHwnd(), WM_COLLECTORDERS(orders))); };
    // The first time he is told that they go out one by one. The second call has no answer ready,
    // so a box there would hold up the test.
    input::During({[] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::SeparateOrders)); }}, collect);
    collect();
    input::Settle();
    auto* const folder = FindVisible<CViewTradeFolder>(Frame());
    ASSERT_NE(folder, nullptr);
    const OrderArray listed = List(folder->GetBuckets()).GetOrders();
    // Two calls with two orders each; the first two are compared with what was handed over.
    ASSERT_EQ(listed.size(), 4U);
    EXPECT_EQ(listed[0]->Offset, Lm_OFFSET::Automatic) << "whoever closes an arbitrage by the opposite one";
    for (int place = 0; place < 2; ++place) {
        const auto describe = [](const COrder& order) {
            return std::tuple(order.ProdID, order.BS, order.Vol, order.Price);
        };
        // Filling in must not touch the price, which would otherwise follow the market away from
        // what he chose.
        EXPECT_EQ(describe(*listed[place]), describe(*orders[place]));
        EXPECT_TRUE(listed[place]->CheckFlag);
    }
    input::SavePicture(Frame(), "bucket-collected");
}

TEST_F(Buckets, OneValueOfAnOrderChangesWhatDependsOnIt)
{
    GetKey("2330.TW");
    const COrder lots = MakeOrder("2330.TW", Lm_BS::Buy, 5000, 500);
    COrder odd = lots;
    odd.TT = Lm_TT::OddLot;
    odd.Vol = 600;
    // The five values that depend on each other, in one tuple, so that a side effect on any of
    // them shows.
    const auto describe = [](const COrder& order) {
        return std::tuple(order.TT, order.Vol, order.OT, order.BS, order.PT);
    };
    using enum Lm_TT;
    // Works on a copy, so each expectation begins with the same order.
    const auto after = [&describe](COrder order, const std::function<void(COrderEditor&)>& change) {
        COrderEditor editor(order);
        change(editor);
        return describe(order);
    };
    using Editor = COrderEditor;
    // 600 shares are no whole lot of 1000, so the regular session empties the volume instead of
    // rounding it.
    EXPECT_EQ(after(odd, [](Editor& one) { one.SetSession(Regular); }),
              std::tuple(Regular, 0, Lm_OT::Cash, Lm_BS::Buy, Lm_PT::Limit));
    // The other session for odd lots can keep the 600.
    EXPECT_EQ(after(odd, [](Editor& one) { one.SetSession(OddLotAfterHours); }),
              std::tuple(OddLotAfterHours, 600, Lm_OT::Cash, Lm_BS::Buy, Lm_PT::Limit));
    // Odd lots know no market price, so the price type returns to a limit, and 5000 shares are too
    // many for an odd lot.
    EXPECT_EQ(after(lots, [](Editor& one) { one.SetPriceType(Lm_PT::Market), one.SetSession(OddLot); }),
              std::tuple(OddLot, 0, Lm_OT::Cash, Lm_BS::Buy, Lm_PT::Limit));
    // Selling first needs the regular session and the selling side, so one choice changes four
    // values.
    EXPECT_EQ(after(odd, [](Editor& one) { one.SetCredit(Lm_OT::SellFirst); }),
              std::tuple(Regular, 0, Lm_OT::SellFirst, Lm_BS::Sell, Lm_PT::Limit));
    // Buying contradicts selling first, so the credit gives way to cash and the volume stays.
    EXPECT_EQ(after(lots, [](Editor& one) { one.SetCredit(Lm_OT::SellFirst), one.SetSide(Lm_BS::Buy); }),
              std::tuple(Regular, 5000, Lm_OT::Cash, Lm_BS::Buy, Lm_PT::Limit));
    EXPECT_EQ(after(lots, [](Editor& one) { one.SetCredit(Lm_OT::SellFirst), one.SetCredit(Lm_OT::Cash); }),
              std::tuple(Regular, 5000, Lm_OT::Cash, Lm_BS::None, Lm_PT::Limit))
        << "he has never chosen to sell";

    COrder future = MakeOrder(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Buy, 1);
    future.Cond = Lm_COND::ROD;
    COrderEditor(future).SetPriceType(Lm_PT::Market);
    // At the market an order cannot rest for the day, so ROD becomes IOC, and two conditions are
    // left to choose from.
    EXPECT_EQ(std::pair(future.Cond, GetConditions(future.TT, future.PT).size()), std::pair(Lm_COND::IOC, 2UL));
    COrder fresh;
    fresh.SetSymbol(future.ProdID);
    COrderEditor(fresh).FillIn();
    EXPECT_EQ(fresh.Offset, Lm_OFFSET::Automatic) << "it closes what he holds, as one from the order form does";

    // Again on a copy, this time for the price alone.
    const auto priceAfter = [](COrder order, const std::function<void(COrderEditor&)>& change) {
        COrderEditor editor(order);
        change(editor);
        return order.Price;
    };
    // Four changes that each lead away from a limit price and back to it.
    const std::function<void(Editor&)> thereAndBack[] = {
        [](Editor& one) { one.SetPriceType(Lm_PT::Market), one.SetPriceType(Lm_PT::Limit); },
        [](Editor& one) { one.SetPriceType(Lm_PT::LimitUp), one.SetPriceType(Lm_PT::Limit); },
        [](Editor& one) { one.SetSession(OddLot), one.SetSession(Regular); },
        [](Editor& one) { one.SetSession(FixedPrice), one.SetSession(Regular); },
    };
    // Without a price of his own there is nothing to bring back, so the one that fits the market
    // is filled in.
    COrder unpriced = lots;
    unpriced.Price = 0;
    for (const auto& change : thereAndBack) {
        EXPECT_EQ(priceAfter(lots, change), 500) << "his own";
        EXPECT_EQ(priceAfter(unpriced, change), GetFitPrice(lots));
    }

    COrder lasting = MakeOrder("00005.HK", Lm_BS::Buy, COrderUtil::GetLotSize("00005.HK"));
    // An end date that has passed must not be taken over silently when he asks for a lasting order
    // again.
    lasting.GTDEndDate = AddDays(kNow.date, -1); // of a list of yesterday
    COrderEditor(lasting).SetLongLasting(true);
    EXPECT_TRUE(preparedorder::FindFault(lasting).has_value()) << "he is to say when it ends";
    COrderEditor(lasting).SetEndDate(AddDays(kNow.date, 30));
    EXPECT_FALSE(preparedorder::FindFault(lasting).has_value());
    COrderEditor(lasting).SetPriceType(Lm_PT::Market);
    // An order at the market cannot last, so the wish is dropped and the price type stays.
    COrderEditor(lasting).SetLongLasting(true);
    EXPECT_EQ(std::pair(lasting.PT, lasting.UseGTD), std::pair(Lm_PT::Market, false));
}
} // namespace
