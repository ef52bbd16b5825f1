// The bar of reports, as the customer works with it.
#include "RvProxy/Market.h"
#include "base/LoginInfo.h"
#include "brokerage/LocalBrokerage.h"
#include "core/HttpServer.h"
#include "core/Thread.h"
#include "frame/MainFrame.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderRun.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/SafetyRules.h"
#include "kyTrade/TradeCenter.h"
#include "program/FrameMgr.h"
#include "resources/commands/TradeReports.h"
#include "resources/dialogs/Deal.h"
#include "resources/dialogs/OrderForms.h"
#include "resources/dialogs/Panes.h"
#include "resources/texts/Deal.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/Reports.h"
#include "resources/texts/TradeReports.h"
#include "testing/Boxes.h"
#include "testing/FindWindow.h"
#include "testing/Hurry.h"
#include "testing/Looks.h"
#include "testing/Steps.h"
#include "trade/book/TradeWindows.h"
#include "trade/frame/FrameTrading.h"
#include "trade/reports/TradeReportPane.h"
#include "trade/testing/SlowAnswers.h"
#include "trade/testing/TestTrader.h"
#include "ui/OpenDialogs.h"
#include "ui/Popup.h"

namespace
{
using Core = CTradeReportCore;
using Bar = CTradePaneManager::Bar;

// The fixture shows the bar of reports in a main frame of fixed size. A test sends orders with
// Order or SendFromWindow, waits for their rows, clicks in the list and then asks with GetWorking
// which orders are still open. Some hold answers back or stop the list from being asked anew, to
// stay longer in a moment that is otherwise too short to test.
class Reports : public testing::Test, public CTestTrader
{
protected:
    Reports()
    {
        GetFrame().SetWindowPlacement({.normal = {0, 0, 1280, 720}});
        // Mouse and keyboard input goes to the window in front, so the frame has to be there
        // before a test clicks or types.
        GetFrame().SetForegroundWindow();
        Panes().ShowBar(Bar::Report, true);
        input::Settle();
    }

    CTradePaneManager& Panes() { return CFrameTrading::Of(GetFrame())->GetTradePaneManager(); }
    // The pane is fetched from the manager at each call, so the tests that float or dock the bar
    // go on with the pane that is there afterwards.
    CTradeReportPane& Pane() { return dynamic_cast<CTradeReportPane&>(*Panes().GetPane(Bar::Report)->GetChild()); }
    template <class Control>
    Control& Get(ControlId<Control> id)
    {
        return dynamic_cast<Control&>(*Pane().GetDlgItem(id.value));
    }

    COrder Order(const CString& symbol, Lm_BS side, int volume, double price = 0)
    {
        COrder order = MakeOrder(symbol, side, volume, price);
        EXPECT_EQ(Send(order).trouble, "");
        return order;
    }
    // As a form does: he can go on meanwhile.
    static SendResult SendFromWindow(const OrderArray& orders)
    {
        return DealMgr()->SendOrder(orders, AUTH_OPTION::New, {.confirm = SendWay::Confirm::Never});
    }
    // What leaves from now on has no name in any list before its answer comes.
    void KeepLists()
    {
        // The flag is set before the wait. In the other order a query could begin between the end
        // of the wait and the flag, and its answer would change the list later.
        DealMgr()->bDelayQuery = true;
        EXPECT_TRUE(Await([this] { return !Pane().IsQuerying(); }));
    }
    bool AwaitRow(const COrder& order)
    {
        return Await([&] { return Pane().GetOrders().FindRow(order.OID) >= 0; });
    }
    // Gives the text of the state column. The order has to be in the list already, as the row
    // found is used without a check.
    CString GetState(const COrder& order)
    {
        const CQuickQueryList& orders = Pane().GetOrders();
        return orders.GetCell(orders.FindRow(order.OID), orders.GetQuery().Find(QuickColumn::Role::State)).text;
    }
    // Finds the point to click for an order: the middle of the given button if the cell holds
    // buttons, or else the middle of the cell. In the column of buttons 0 cancels, 1 changes the
    // volume and 2 the price. The row is scrolled into view first, because the rectangles depend
    // on it.
    CPoint FindCell(const COrder& order, QuickColumn::Role role, int button = 0)
    {
        const int row = Pane().GetOrders().FindRow(order.OID);
        CRevUvezudAzev& report = Pane().GetOrdersReport();
        report.EnsureVisible(row);
        const ReportCell cell = report.GetCell(row, Pane().GetOrders().GetQuery().Find(role));
        const auto* const buttons = dynamic_cast<const CVazRecItemButton*>(cell.item);
        return (buttons ? buttons->GetButtonRect(cell, button) : cell.rect).CenterPoint();
    }
    void ClickCell(const COrder& order, QuickColumn::Role role, int button = 0)
    {
        input::Click(Pane().GetOrdersReport(), FindCell(order, role, button));
    }
    bool IsTicked(const COrder& order)
    {
        return Pane().GetOrders().IsRowChecked(Pane().GetOrders().FindRow(order.OID));
    }
    // Collects the OIDs of the orders that are still working from a query of its own. Since it
    // does not read the pane, a list that is out of date can't hide a mistake.
    std::set<CString> GetWorking(AccountKind market = AccountKind::Securities)
    {
        std::set<CString> working;
        for (const COrder& order : QueryOrders(market))
            if (order.IsWorking) working.insert(order.OID);
        return working;
    }
};

TEST_F(Reports, OnlyAnAnswerTellsOfADayWithoutOrders)
{
    // The text for an empty list is the claim that there are no orders. It may stand there only
    // after an answer, so it has to vanish when a query fails and when he logs out.
    const auto getEmptyText = [this] { return Pane().GetOrdersReport().GetPaintManager().noItemsText; };
    EXPECT_TRUE(Await([&] { return getEmptyText() == CString(text::ReportNoOrders); }));
    GetBrokerage().Lose(house::Loss::Everything);
    Get(Core::kQuery).Click();
    EXPECT_TRUE(Await([&] { return getEmptyText() == ""; }));
    GetBrokerage().Lose(house::Loss::None);
    Get(Core::kQuery).Click();
    EXPECT_TRUE(Await([&] { return getEmptyText() == CString(text::ReportNoOrders); }));
    LogOut();
    input::Settle();
    EXPECT_EQ(getEmptyText(), "");
    input::SavePicture(Pane(), "report-logged-out");
    CString told;
    input::During({[&told] { told = input::AwaitBox(DialogResult::Ok); }},
                  [this] { Get(dialog::TradeReport::CancelAll).Click(); });
    // After the logout the program can't cancel anything, and it has to say so. Doing nothing in
    // silence would let him believe that there was nothing to cancel.
    EXPECT_EQ(told, CString(text::CheckNotLoggedIn)) << "his orders may be open";
}

TEST_F(Reports, WhoCancelsAllWhileAnOrderMayStandThatNoListHasDoesNotReadThatNoneIsOpen)
{
    // The first query has to be over before the answers are slowed down, so that the one found
    // waiting below is the one that follows the order.
    ASSERT_TRUE(Await([this] { return !Pane().IsQuerying(); }));
    CSlowAnswers lists(CSlowAnswers::To::Questions);
    COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    // The order goes out but its reply is lost, so it counts as unknown: it may stand at the
    // exchange. The list that would settle this is held back, and so the box must say that open
    // orders are unknown and not that there are none.
    GetBrokerage().Lose(house::Loss::Reply);
    ASSERT_EQ(Send(order).unknown, 1);
    ASSERT_TRUE(Await([&] { return lists.IsAnyWaiting(); }));
    CString told;
    input::During({[&told] { told = input::AnswerBox(DialogResult::Ok); }},
                  [this] { Get(dialog::TradeReport::CancelAll).Click(); });
    EXPECT_EQ(told, CString(text::ReportOpenUnknown));
}

TEST_F(Reports, ACodeTypedAboveThemBeginsASymbol)
{
    for (const bool isFloating : {false, true}) {
        if (isFloating) Panes().DockTradePane(Bar::Report, {});
        Pane().GetTopLevel()->SetForegroundWindow();
        input::Settle();
        Pane().GetOrdersReport().SetFocus();
        // The blank before the code must not get into the box: the text there is 2317 alone. The
        // test runs with the bar docked and then floating, as keys take another way from a window
        // of their own.
        input::Type(" 2317");
        EXPECT_EQ(GetProgram().GetFrame().GetSymbolInput().GetSymbolText(), "2317") << isFloating;
        // Escape empties the box for the next round, where the digits would otherwise be added to
        // the old ones.
        input::PressKey(VK_ESCAPE);
    }
    for (const TradeWindow kind : {TradeWindow::Book, TradeWindow::Basket}) {
        CDialog& window = *CTradeWindows::Get().Open(kind, GetProgram().GetFrame());
        input::Settle();
        FindWindows<CXTPReportControl>(window).front()->SetFocus();
        input::Type("2317");
        // A window with an order form of its own keeps the code for that form. From the others it
        // goes to the symbol box of the main frame.
        const std::vector<CMiniTradeBase*> forms = FindWindows<CMiniTradeBase>(window); // it has one of its own
        const CString code = forms.empty() ? GetProgram().GetFrame().GetSymbolInput().GetSymbolText()
                                           : forms.front()->GetDlgItem(CMiniTradeBase::Symbol)->GetWindowText();
        EXPECT_EQ(code, "2317") << static_cast<int>(kind);
        input::PressKey(VK_ESCAPE);
    }
}

TEST(QuickQueryList, ASpreadIsSortedByTheSideOfItsSecondLeg)
{
    constexpr int kKind = 4;
    const auto getKey = [](const COrder& order) {
        return GetQuickQuery(AccountKind::Futures, QuickRows::Orders).columns[kKind].read(order, 0).key;
    };
    // The first leg is a sale and the second a purchase. The key has to come before that of a
    // plain sale, which shows that the second leg decides, as purchases stand before sales.
    const COrder spread{.TT = Lm_TT::FuturesSpread, .BS1 = Lm_BS::Sell, .BS2 = Lm_BS::Buy};
    EXPECT_LT(getKey(spread), getKey({.TT = Lm_TT::Futures, .BS = Lm_BS::Sell}));
}

TEST(QuickQueryList, OddLotsStandTogetherWhereOrdersAreSortedByTheirKind)
{
    constexpr int kKind = 5;
    const auto getKey = [](Lm_TT session, Lm_OT credit) {
        const COrder order{.TT = session, .BS = Lm_BS::Buy, .OT = credit};
        return GetQuickQuery(AccountKind::Securities, QuickRows::Orders).columns[kKind].read(order, 0).number.value();
    };
    // The keys rank by credit first and by session within it: regular cash, odd lot cash, regular
    // margin. If the session came first, odd lots would stand behind the margin orders.
    EXPECT_LT(getKey(Lm_TT::Regular, Lm_OT::Cash), getKey(Lm_TT::OddLot, Lm_OT::Cash));
    EXPECT_LT(getKey(Lm_TT::OddLot, Lm_OT::Cash), getKey(Lm_TT::Regular, Lm_OT::Margin));
}

TEST(QuickQueryList, AnOrderThatHasANumberAndNoIdIsTickedAlone)
{
    // Makes a new answer with new records at each call. Both have a number and an empty OID, so
    // the list has to recognise them by the number.
    const auto answer = [] {
        ITSResultQueryOrder orders;
        for (const char* const number : {"A0001", "A0002"}) {
            LMP_QUERYORDER_RECORD& order = orders.emplace_back();
            order.OrderNo = number;
            order.ActionFlag = orderaction::Cancel;
            order.IsWorking = true;
        }
        const auto result = std::make_shared<ITSResult>();
        result->list = std::move(orders);
        return result;
    };
    CQuickQueryList list(GetQuickQuery(AccountKind::Securities, QuickRows::Orders));
    list.OnQueryResult(answer(), {});
    // The tick is set between two equal answers and has to survive the second one. If the list
    // went by the empty OID, both rows would match and two orders would be cancelled in place of
    // one.
    list.ToggleRow(1);
    list.OnQueryResult(answer(), {});
    ASSERT_EQ(list.CollectCheckedOrders().size(), 1U);
    EXPECT_EQ(list.CollectCheckedOrders()[0]->OrderNo, "A0002");
}

// His next click is for the row that he has seen below the one that he changes.
TEST_F(Reports, WhatChangesInASortedListStaysInItsPlaceUntilHeSortsAgain)
{
    using Names = std::vector<CString>;
    const QuickQuery& query = GetQuickQuery(AccountKind::Securities, QuickRows::Orders);
    CQuickQueryList list(query);
    // Hands the list an answer as the server would give it, with fresh records for the numbers and
    // prices given.
    const auto answer = [&list](const std::vector<std::pair<CString, double>>& prices) {
        ITSResultQueryOrder orders;
        for (const auto& [number, price] : prices) {
            LMP_QUERYORDER_RECORD& order = orders.emplace_back();
            order.OrderNo = number;
            order.Price = price;
        }
        const auto result = std::make_shared<ITSResult>();
        result->list = std::move(orders);
        list.OnQueryResult(result, {});
    };
    const auto getNames = [&list] {
        Names names;
        for (int row = 0; row < list.GetRowCount(); ++row)
            names.push_back(list.GetOrder(row)->OrderNo);
        return names;
    };
    const int price = query.Find(QuickColumn::Role::Price);
    answer({{"A1", 30}, {"A2", 10}, {"A3", 20}});
    // By price this gives A2 with 10, A3 with 20 and A1 with 30.
    list.Sort(price, 1);
    ASSERT_EQ(getNames(), (Names{"A2", "A3", "A1"}));
    // A2 now costs 40 but keeps its row, while the new A4 with 25 is put before A1 with 30. So the
    // list is no longer strictly sorted until he sorts again, which gives 20, 25, 30, 40 and moves
    // A2 to the end.
    answer({{"A1", 30}, {"A2", 40}, {"A3", 20}, {"A4", 25}});
    EXPECT_EQ(getNames(), (Names{"A2", "A3", "A4", "A1"}));
    list.Sort(price, 1);
    EXPECT_EQ(getNames(), (Names{"A3", "A4", "A1", "A2"}));
}

// Or else Delete would take a stock out of the page, or cancel an order that he has marked there before.
TEST_F(Reports, BehindAWindowThatHeClosesTheKeyboardIsWithTheOrderThatHeHasMarked)
{
    const COrder order = Order("2330.TW", Lm_BS::Buy, 1000, 560);
    ASSERT_TRUE(AwaitRow(order));
    // A click on the state column marks the row and brings the keyboard to the list without
    // ticking or cancelling anything.
    ClickCell(order, QuickColumn::Role::State);
    ASSERT_TRUE(Pane().GetOrdersReport().HasFocus());
    CWnd* const window = CTradeWindows::Get().Open(TradeWindow::StockPositions, *GetOwnerFrame(GetFrame()));
    input::Settle();
    // The test has a meaning only if the new window has really taken the keyboard.
    ASSERT_TRUE(window && HoldsFocus(*window));
    window->DestroyWindow();
    input::Settle();
    EXPECT_TRUE(Pane().GetOrdersReport().HasFocus());
}

// He has begun a code by mistake, and Delete would take a stock out of the page.
TEST_F(Reports, EscapeFromTheSymbolBoxLeadsBackToTheOrderThatHeHasMarked)
{
    const COrder order = Order("2330.TW", Lm_BS::Buy, 1000, 560);
    ASSERT_TRUE(AwaitRow(order));
    for (const bool isFloating : {false, true}) {
        if (isFloating) Panes().DockTradePane(Bar::Report, {});
        Pane().GetTopLevel()->SetForegroundWindow();
        input::Settle();
        ClickCell(order, QuickColumn::Role::State);
        // A digit typed in the list begins a code in the symbol box and takes the focus along. The
        // assertion makes sure of that, or else Escape would have nothing to bring back.
        input::Type("2");
        ASSERT_FALSE(HoldsFocus(Pane())) << isFloating;
        input::PressKey(VK_ESCAPE);
        input::Settle();
        EXPECT_TRUE(Pane().GetOrdersReport().HasFocus()) << isFloating;
    }
}

// Or else he takes the new order for the one that Delete cancels.
TEST_F(Reports, WhereDeleteCancelsAnOrderNoOtherOneIsLit)
{
    constexpr COLORREF kMark = RGB(10, 36, 106);
    const COrder chosen = Order("2317.TW", Lm_BS::Buy, 1000, 120);
    ASSERT_TRUE(AwaitRow(chosen));
    for (const bool isFloating : {false, true}) {
        if (isFloating) Panes().DockTradePane(Bar::Report, {});
        Pane().GetTopLevel()->SetForegroundWindow();
        input::Settle();
        ClickCell(chosen, QuickColumn::Role::State);
        const COrder next = Order("2330.TW", Lm_BS::Buy, 1000, 560);
        ASSERT_TRUE(AwaitRow(next));
        const CQuickQueryList& orders = Pane().GetOrders();
        CRevUvezudAzev& report = Pane().GetOrdersReport();
        // The focus goes into the list, out of it and in again while the new order is still fresh.
        // With the keyboard in the list only the chosen row may stand out, because that is the one
        // that Delete would cancel.
        for (const bool isInList : {true, false, true}) {
            isInList ? report.SetFocus() : Get(Core::kAccounts).SetFocus();
            input::Settle();
            const int row = orders.FindRow(next.OID);
            report.EnsureVisible(row);
            // The pixel lies one step inside the corner of the cell, where the background shows
            // and no text is drawn.
            const CRect state = report.GetCell(row, orders.GetQuery().Find(QuickColumn::Role::State)).rect;
            const bool isLit = input::PixelOf(report, {state.left + 1, state.top + 1}) == kMark;
            // The mark of a new row ends by itself after some time. So the expectation asks the
            // list whether it is still marked, and does not demand colour from a row whose time is
            // over.
            EXPECT_EQ(isLit, !isInList && orders.IsMarked(row)) << isFloating;
        }
    }
}

TEST_F(Reports, AnAccountForAllMarketsBeginsWithItsStocks)
{
    const COrder order = Order("2317.TW", Lm_BS::Buy, 3000);
    AccInfo account = GetAccount(AccountKind::Securities);
    account.kind = AccountKind::Any;
    ITSObject& object = *DealMgr()->GetTSObject();
    object.ResetAccounts();
    // The pane is first told that there is no account at all, and then of the one for all markets.
    // So it has to choose the market anew and can't just keep the old one.
    DealMgr()->UpdateAccount(kService);
    object.AddAccount(account);
    DealMgr()->UpdateAccount(kService);
    EXPECT_EQ(Pane().GetMarket(), AccountKind::Securities);
    EXPECT_TRUE(AwaitRow(order));
}

// He may be about to cancel all orders of the one that he sees.
TEST_F(Reports, TheAccountThatHeHasChosenStaysBehindAnotherMarketAndANewPassword)
{
    LogIn("second");
    DealMgr()->UpdateAccount(kService);
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts();
    // Searches from the end for the last account for securities. It must not be the default one,
    // or else a pane that forgot his choice would still pass.
    const auto last = std::ranges::find(accounts.rbegin(), accounts.rend(), AccountKind::Securities, &AccInfo::kind);
    ASSERT_NE(last->tradeID, GetAccount(AccountKind::Securities).tradeID);
    ASSERT_TRUE(Pane().SelectAccount(last->kind, last->tradeID));
    const auto clickMarket = [this](AccountKind market) {
        // The buttons for the markets have ids in a row, in the order of the enumeration.
        // Securities have place 0, so the distance from them is added to the id of the first
        // button.
        const int place = static_cast<int>(market) - static_cast<int>(AccountKind::Securities);
        Get(ControlId<CButton>{Core::kFirstMarket.value + place}).Click();
        EXPECT_EQ(Pane().GetMarket(), market);
    };
    // Three ways to leave the account: through another market, through a new password, and through
    // a new password while another market is shown. In the last one the choice has to be
    // remembered for a market that isn't visible at that moment.
    const std::function<void()> ways[] = {
        [&] { clickMarket(AccountKind::Futures), clickMarket(AccountKind::Securities); },
        [this] { RenewLogin(); },
        [&] { clickMarket(AccountKind::Futures), RenewLogin(), clickMarket(AccountKind::Securities); },
    };
    for (const auto& leaveAndComeBack : ways) {
        leaveAndComeBack();
        ASSERT_TRUE(Pane().GetSelectedAccount());
        // The distance from the start of the array is the number of the way that failed, from 0 to
        // 2. This needs the loop to run by reference.
        EXPECT_EQ(Pane().GetSelectedAccount()->tradeID, last->tradeID) << &leaveAndComeBack - ways;
    }
}

TEST_F(Reports, StocksStandByTheirCodesAndPurchasesBeforeSales)
{
    constexpr int kProduct = 4, kKind = 5;
    using Row = std::tuple<CString, Lm_BS, Lm_OT>;
    const std::vector<Row> byCode = {{"2303.TW", Lm_BS::Buy, Lm_OT::Margin},
                                     {"2317.TW", Lm_BS::Sell, Lm_OT::Cash},
                                     {"2330.TW", Lm_BS::Buy, Lm_OT::Cash},
                                     {"2454.TW", Lm_BS::Buy, Lm_OT::Cash}};
    // The orders are sent as 2317, 2303, 2454 and 2330, which is neither the expected order nor
    // its reverse. So the rows can't be right merely by the time at which they came.
    for (const int place : {1, 0, 3, 2}) {
        const auto& [symbol, side, credit] = byCode[place];
        COrder order = MakeOrder(symbol, side, 1000);
        order.OT = credit;
        EXPECT_EQ(Send(order).trouble, "");
        ASSERT_TRUE(AwaitRow(order));
    }
    CRevUvezudAzev& report = Pane().GetOrdersReport();
    // Clicks once on the head of the column and reads the rows from top to bottom.
    const auto sortBy = [&](int column) {
        input::Click(report, report.GetColumnRect(column).CenterPoint());
        std::vector<Row> rows;
        for (int row = 0; row < report.GetRowCount(); ++row) {
            const COrder order = Pane().GetOrders().GetOrder(row).value_or(COrder());
            rows.emplace_back(order.ProdID, order.BS, order.OT);
        }
        return rows;
    };
    EXPECT_EQ(sortBy(kProduct), byCode);
    // There is one sale among the four. Sorted by kind it has to be last, although the purchases
    // differ in their credit.
    EXPECT_EQ(std::get<Lm_BS>(sortBy(kKind).back()), Lm_BS::Sell);
}

// A report that arrives while he looks at the confirmation moves every row of a sorted list.
TEST_F(Reports, WhatIsTickedInASortedListIsWhatIsCancelled)
{
    // Two orders share the product 2330 and differ in side, so a mix-up of rows with the same code
    // would be noticed as well.
    const COrder first = Order("2317.TW", Lm_BS::Buy, 3000), second = Order("2330.TW", Lm_BS::Buy, 1000),
                 third = Order("2330.TW", Lm_BS::Sell, 2000);
    ASSERT_TRUE(AwaitRow(first) && AwaitRow(second) && AwaitRow(third));
    constexpr int kProduct = 4;
    CRevUvezudAzev& report = Pane().GetOrdersReport();
    for (int clicks = 0; clicks < 2; ++clicks)
        input::Click(report, report.GetColumnRect(kProduct).CenterPoint());
    ClickCell(second, QuickColumn::Role::Tick);
    EXPECT_TRUE(IsTicked(second));
    EXPECT_FALSE(IsTicked(first) || IsTicked(third));

    COrder late;
    // The late order gets its row while the confirmation is open. The tick has to stay with the
    // second order and not with the row number, and the new order must not be taken along.
    input::During({[&] {
                      late = Order("2454.TW", Lm_BS::Buy, 1000);
                      EXPECT_TRUE(AwaitRow(late));
                      input::SavePicture(GetFrame(), "report-confirmation");
                      input::PressKey(VK_RETURN);
                  }},
                  [&] { Get(Core::kDelete).Click(); });
    EXPECT_EQ(GetWorking(), (std::set{first.OID, third.OID, late.OID}));
}

// Who leaves a falling market presses one button after the other, and not at the pace of the server.
TEST_F(Reports, TheNextOrderIsCancelledWhileTheFirstOneWaitsForItsAnswer)
{
    OrderUnasked();
    const COrder first = Order("2317.TW", Lm_BS::Buy, 3000), second = Order("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(AwaitRow(first) && AwaitRow(second));
    CRevUvezudAzev& report = Pane().GetOrdersReport();
    // Builds the cell as the list would report it for a click on the cancel button. Sending the
    // notification directly spares the mouse, which could not be moved while the first
    // cancellation is running.
    const auto find = [&](const COrder& order) {
        const int buttons = Pane().GetOrders().GetQuery().Find(QuickColumn::Role::Buttons);
        ReportCell cell = report.GetCell(Pane().GetOrders().FindRow(order.OID), buttons);
        cell.hit = rowcommand::CancelOrder;
        return cell;
    };
    KeepLists();
    CString state;
    // Notes the state of the first order and then cancels the second one. It runs while the first
    // cancellation still waits, and the state read here is the proof of that.
    const auto press = [&] {
        state = GetState(first);
        report.NotifyParent(RN_BUTTONCLICK(find(second)));
    };
    // SendMessage from another thread waits until the thread of the window takes messages.
    // AwaitMessage makes sure that the message is there before the first cancellation begins, so
    // press runs in the midst of it and not before or after.
    CWorkerThread next([&](const CEvent&) { SendMessage(DealMgr()->GetSafeHwnd(), WM_ORDERSTEP(press)); });
    input::AwaitMessage();
    report.NotifyParent(RN_BUTTONCLICK(find(first)));
    // The worker has to be finished before state is read and before press goes out of scope, as it
    // holds a reference to it.
    next.Stop(kForever);
    EXPECT_EQ(state, CString(text::OrderCancelling));
    EXPECT_TRUE(GetWorking().empty());
}

// With a slow server an order is on its way for seconds, and no list has it.
TEST_F(Reports, WhoCancelsAllMeansWhatHasLeftBeforeAndNothingLater)
{
    OrderUnasked();
    const COrder listed = Order("2317.TW", Lm_BS::Buy, 3000);
    ASSERT_TRUE(AwaitRow(listed));
    const OrderArray sent{std::make_shared<COrder>(MakeOrder("2330.TW", Lm_BS::Buy, 1000)),
                          std::make_shared<COrder>(MakeOrder("2317.TW", Lm_BS::Sell, 400'000))}; // will be refused
    COrder later = MakeOrder("2454.TW", Lm_BS::Buy, 1000);
    KeepLists();
    CSlowAnswers answers;
    const auto cancelAll = [this] { Get(dialog::TradeReport::CancelAll).Click(); };
    const auto orderMore = [&] {
        // Three are unanswered: the cancellation of the listed order and the two orders just sent,
        // whose own cancellations add nothing to the count. That he has pressed the button twice
        // does not change the number either.
        EXPECT_EQ(DealMgr()->GetUnanswered(), 3) << "an order and its cancellation count once";
        answers.Release();
        // This order leaves after he has pressed the button, so it is not meant and has to be the
        // one that still works at the end.
        Send(later);
    };
    input::During({cancelAll, cancelAll, orderMore}, [&] { SendFromWindow(sent); });
    input::Settle();
    EXPECT_EQ(GetWorking(), std::set{later.OID});
    EXPECT_TRUE(GetOpenDialogs().empty()) << "each is cancelled once, and there is nothing to say of the refused one";
}

// What has come while he reads that is asked about too, though it was sent long ago.
TEST_F(Reports, WhoCancelsAllBeforeTheListHasComeReadsThatFirstAndIsAskedOnlyAboutOpenOrders)
{
    OrderUnasked();
    const COrder filled = Order("2330.TW", Lm_BS::Buy, 1000, COrderUtil::GetFitPrice(GetKey("2330.TW"), Lm_BS::Buy));
    const COrder open = Order("2317.TW", Lm_BS::Buy, 3000);
    // A filled order is still in the list but no longer working. It serves to show that the
    // confirmation leaves it out.
    const auto isFilled = [&] {
        const std::optional<COrder> row = Pane().GetOrders().GetOrder(Pane().GetOrders().FindRow(filled.OID));
        return row && !row->IsWorking;
    };
    ASSERT_TRUE(AwaitRow(open) && Await(isFilled));
    for (const bool hasComeMeanwhile : {false, true}) {
        CSlowAnswers lists(CSlowAnswers::To::Questions);
        // Going to futures and back makes the pane forget its rows and ask again, and that answer
        // is held back. So he presses the button before a list is there.
        ASSERT_TRUE(Pane().SelectAccount(AccountKind::Futures, {}));
        ASSERT_TRUE(Pane().SelectAccount(AccountKind::Securities, {}));
        input::Settle();
        CString told;
        std::vector<CString> asked;
        // The first box tells him that the open orders are unknown. In the second round the list
        // arrives while he is reading it, and the question that follows has to take account of it.
        const auto read = [&] {
            if (hasComeMeanwhile) {
                lists.Release();
                EXPECT_TRUE(AwaitRow(open));
            }
            told = input::AnswerBox(DialogResult::Ok);
        };
        // Notes the products in the confirmation and then declines with Escape, so the open order
        // is there for the next round and for the last check.
        const auto decline = [&asked] {
            const auto& orders =
                dynamic_cast<CListCtrl&>(*GetActiveWindow()->GetDlgItem(dialog::ConfirmOrders::Orders.value));
            for (int row = 0; row < orders.GetItemCount(); ++row)
                asked.push_back(orders.GetItemText(row, 1));
            input::PressKey(VK_ESCAPE);
        };
        input::During({read, decline}, [this] { Get(dialog::TradeReport::CancelAll).Click(); });
        EXPECT_EQ(told, CString(text::ReportOpenUnknown));
        EXPECT_EQ(asked, std::vector{open.FormatSymbolString()});
        const CTradeCenter& center = DealMgr()->GetTradeCenter();
        // Makes the answers look as old as can be. In the next round the orders can then no longer
        // count as just sent, and have to be found through the list that arrives.
        for (const auto& order : center.ListSent(open.DealAcc, {}))
            center.FindSent(*order)->answeredAt = std::numeric_limits<std::int64_t>::min();
    }
    EXPECT_EQ(GetWorking(), std::set{open.OID});
}

TEST_F(Reports, WhoCancelsAllRightBehindHisChoiceOfAnAccountIsAnswered)
{
    constexpr int kSecond = 35;
    LogIn("several");
    auto& accounts = Get(Core::kAccounts);
    ASSERT_TRUE(Await([&] { return accounts.GetCount() > 1 && !Pane().IsQuerying(); }));
    CSlowAnswers lists(CSlowAnswers::To::Questions);
    // While this object lives, his clicks count as following each other in haste. The button has
    // to answer even so, because a press that is silently dropped would leave him believing that
    // his orders are gone.
    const input::Hurry customer;
    input::Click(accounts, {100, 10});
    input::Settle();
    const int before = accounts.GetCurSel();
    input::ClickInMenu(accounts.ClientToScreen({100, kSecond}));
    // The click has to have hit another entry of the box, or else no new account was chosen and no
    // list is being awaited.
    ASSERT_NE(accounts.GetCurSel(), before);
    CString told;
    input::During({[&told] { told = input::AnswerBox(DialogResult::Ok); }}, [this] {
        input::Click(Get(dialog::TradeReport::CancelAll), {5, 5});
    });
    EXPECT_EQ(told, CString(text::ReportOpenUnknown));
}

TEST_F(Reports, WhoCancelsAllBeforeHeCanHaveReadTheListIsAskedInAnyCase)
{
    constexpr double kSeenButNotRead = 1.5;
    OrderUnasked();
    const COrder open = Order("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(AwaitRow(open));
    input::Hurry customer;
    // The list is brought anew by leaving the market and coming back. It is complete here, but he
    // has had no time to read it, so the button has to ask him although he has turned
    // confirmations off.
    ASSERT_TRUE(Pane().SelectAccount(AccountKind::Futures, {}));
    ASSERT_TRUE(Pane().SelectAccount(AccountKind::Securities, {}));
    ASSERT_TRUE(AwaitRow(open) && Await([this] { return !Pane().IsQuerying(); }));
    customer.Wait(kSeenButNotRead);
    input::During({[] { input::PressKey(VK_ESCAPE); }}, [this] {
        input::Click(Get(dialog::TradeReport::CancelAll), {5, 5});
    });
    // A cancellation sent by mistake may still be on its way, so the check has to wait for it.
    AwaitAnswers();
    EXPECT_EQ(GetWorking(), std::set{open.OID});
}

TEST_F(Reports, WhoCancelsAllAfterAFailedQueryReadsThatOthersMayBeOpen)
{
    OrderUnasked();
    const COrder listed = Order("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(AwaitRow(listed) && Await([this] { return !Pane().IsQuerying(); }));
    GetBrokerage().Lose(house::Loss::Everything);
    Get(Core::kQuery).Click();
    ASSERT_TRUE(Await([this] { return !Pane().IsQuerying(); }));
    // The connection is good again before he presses the button. The warning therefore comes from
    // the failed list alone, and the cancellation itself can succeed.
    GetBrokerage().Lose(house::Loss::None);
    CString told;
    // He reads first that others may be open and then confirms those that are known, which is why
    // two steps are needed even with confirmations turned off.
    input::During({[&told] { told = input::AwaitBox(DialogResult::Ok); }, [] { input::PressKey(VK_RETURN); }},
                  [this] { Get(dialog::TradeReport::CancelAll).Click(); });
    EXPECT_EQ(told, CString(text::ReportOpenUnknown));
    EXPECT_TRUE(GetWorking().empty());
}

TEST_F(Reports, TheSecondPressOfADoubleClickOnAButtonThatCancelsDoesNothing)
{
    OrderUnasked();
    // Both buttons are tested in the same way. The ticks are needed for Delete and make no
    // difference to the other one.
    for (const ControlId<CButton> id : {Core::kDelete, dialog::TradeReport::CancelAll}) {
        ASSERT_TRUE(AwaitRow(Order("2330.TW", Lm_BS::Buy, 1000)));
        Pane().ExecuteCommand(cmd::TickAllOrders);
        Get(id).Click();
        const input::Hurry customer;
        ASSERT_TRUE(Await([this] { return Pane().GetOrders().CollectOpenOrders().empty() && !Pane().IsQuerying(); }));
        CString told;
        // Answers a box only if one is open. Without this condition the step would wait for a box
        // that must not come.
        const auto read = [&told] {
            if (!GetOpenDialogs().empty()) told = input::AnswerBox(DialogResult::Ok);
        };
        input::During({read}, [&] { Get(id).Click(); });
        EXPECT_EQ(told, "");
    }
}

TEST_F(Reports, AnOrderThatIsListedBeforeItsAnswerComesIsNotCountedTwice)
{
    using Form = dialog::ConfirmOrders;
    OrderUnasked();
    CSlowAnswers answers;
    const auto cancelAll = [this] {
        EXPECT_TRUE(Await([this] { return Pane().GetOrders().GetRowCount() == 1; }));
        // OrderUnasked has turned the confirmations off so that the order could leave. They are
        // turned on again here, because the count is read in the confirmation.
        DealMgr()->GetTradeSetting().unconfirmed.clear();
        Get(dialog::TradeReport::CancelAll).Click();
    };
    CString count;
    const auto agree = [&] {
        count = GetActiveWindow()->GetDlgItem(Form::Summary.value)->GetWindowText();
        input::PressKey(VK_RETURN);
        // The answer to the order is released only after he has agreed, so the order is listed and
        // on its way at the same moment while he is being asked.
        answers.Release();
    };
    input::During({cancelAll, agree},
                  [this] { SendFromWindow({std::make_shared<COrder>(MakeOrder("2330.TW", Lm_BS::Buy, 1000))}); });
    // Both numbers are 1, as there is a single order that is still awaited. If the row and the
    // order on its way were taken for two, the count would be 2.
    EXPECT_EQ(count, Format(text::ConfirmCountAwaited, CString(text::ConfirmCancellations), 1, 1));
    EXPECT_TRUE(GetWorking().empty());
}

TEST_F(Reports, AnOrderThatAwaitsItsQuoteDoesNotLeaveOnceHeHasCancelledAll)
{
    OrderUnasked();
    // The limit of 5 percent above the market can be checked only with a quote. So the order waits
    // for one before it leaves, and that is the moment in which he cancels.
    DealMgr()->GetTradeSetting().m_SafeSetting = {.stockLimits = CTradeSafeSetting::NotFarAbove, .mostPercentAbove = 5};
    const auto order = std::make_shared<COrder>(MakeOrder("7502.TW", Lm_BS::Buy, 1000));
    // A symbol may be held in the pool more than once, so it is removed until no entry is left.
    // Then no old quote can let the order pass at once.
    while (StockMgr()->GetPoolStockKey(order->ProdID))
        StockMgr()->DelPoolStockKey(order->ProdID);
    GetMarket().BreakLine(600'000);
    ASSERT_TRUE(Await([] { return !CMarket::Get().IsAlive(); }));
    CMarket::Get().OnState(FeedState::Connected, {}); // the line stands again, and has still to tell all prices
    const auto cancelAll = [this] {
        Get(dialog::TradeReport::CancelAll).Click();
        // Breaking the line briefly a second time lets the prices come back. So the order would
        // have its quote and could leave, if the cancellation did not hold it.
        GetMarket().BreakLine(1);
    };
    SendResult result;
    input::During({cancelAll}, [&] { result = SendFromWindow({order}); });
    // Nothing was accepted, and yet there is no trouble to report, since he wanted the order not
    // to leave.
    EXPECT_EQ(std::pair(result.accepted, result.trouble), std::pair(0, CString()));
    EXPECT_TRUE(QueryOrders(AccountKind::Securities).empty());
}

TEST_F(Reports, HeIsToldOfAnOrderOnItsWayThatCouldNotBeCancelled)
{
    OrderUnasked();
    CString told;
    const auto cancelAll = [this] { Get(dialog::TradeReport::CancelAll).Click(); };
    const auto read = [&told] { told = input::AwaitBox(DialogResult::Ok); };
    // Nobody is logged in when the cancellation fails, so the news must not stand in a box on the
    // screen. It has to wait for his next login and is then collected from the popups.
    const auto comeBack = [this, &told] {
        AwaitAnswers();
        EXPECT_TRUE(GetOpenDialogs().empty()) << "anybody could close it";
        LogIn("demo");
        DealMgr()->UpdateAccount(kService);
        for (const CPopup* const popup : CPopup::GetShown())
            for (const PopupItem& item : popup->GetItems())
                told += item.text;
    };
    // In the first round the answer is lost, in the second he logs out before it comes. Either way
    // the cancellation can't be made, and the order may stand.
    for (const bool isLost : {true, false}) {
        const auto order = std::make_shared<COrder>(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
        KeepLists();
        CSlowAnswers answers;
        const auto goOn = [&] {
            if (isLost) answers.Lose();
            else LogOut();
            answers.Release();
        };
        told.clear();
        // The two lambdas have different types, so one is turned into a std::function to give the
        // condition a common type.
        input::During({cancelAll, goOn, isLost ? std::function<void()>(read) : comeBack},
                      [&] { SendFromWindow({order}); });
        // The message has to name both what failed, the cancellation, and the reason, which is
        // different in the two rounds.
        EXPECT_GE(Find(told, isLost ? Format(text::ChangeNotSent, CString(text::DeleteOrder)) : "删单失败"), 0) << told;
        EXPECT_TRUE(told.ends_with(CString(isLost ? text::OrderAnswerLost : text::CheckNotLoggedIn))) << told;
    }
}

TEST_F(Reports, WhoCancelsAllMeansTheOrderWhoseChangeIsOnItsWayToo)
{
    OrderUnasked();
    const COrder order = Order("2330.TW", Lm_BS::Buy, 5000);
    ASSERT_TRUE(AwaitRow(order));
    CSlowAnswers answers;
    // Types 2 lots to take off the 5 and confirms. The answer to this change is held back, so the
    // order is being changed at the moment in which he cancels all.
    const auto reduce = [] { input::Type("2"), input::PressKey(VK_RETURN); };
    const auto cancelAll = [this] { Get(dialog::TradeReport::CancelAll).Click(); };
    input::During({reduce, cancelAll, [&answers] { answers.Release(); }},
                  [&] { ClickCell(order, QuickColumn::Role::Buttons, 1); });
    EXPECT_TRUE(GetWorking().empty());
}

TEST_F(Reports, WhoThinksBetterOfCancellingAllHasTickedNothing)
{
    const COrder ticked = Order("2317.TW", Lm_BS::Buy, 3000), other = Order("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(AwaitRow(ticked) && AwaitRow(other));
    ClickCell(ticked, QuickColumn::Role::Tick);
    // Cancelling all could be done by ticking the open orders first. If he declines, the ticks
    // have to be those that he has set himself, or a later Delete would cancel more than he means.
    input::During({[] { input::PressKey(VK_ESCAPE); }}, [&] { Get(dialog::TradeReport::CancelAll).Click(); });
    EXPECT_TRUE(IsTicked(ticked) && !IsTicked(other));
}

// A list that is asked again for each report would lose every click that takes longer than the answer.
TEST_F(Reports, AClickOutlastsTheReportsThatComeMeanwhile)
{
    const COrder held = Order("2317.TW", Lm_BS::Buy, 3000);
    ASSERT_TRUE(AwaitRow(held) && Await([&] { return !Pane().IsQuerying(); }));
    CRevUvezudAzev& report = Pane().GetOrdersReport();
    const int row = Pane().GetOrders().FindRow(held.OID);
    const CPoint at =
        report.GetCell(row, Pane().GetOrders().GetQuery().Find(QuickColumn::Role::Tick)).rect.CenterPoint();
    // The button of the mouse goes down here and comes up only after another order has arrived.
    // The list has to keep its rows until then, because both halves of the click must hit the same
    // one.
    input::Press(report, at);
    const COrder late = Order("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(Await([&] { return Pane().IsQuerying(); }));
    for (int rounds = 0; rounds < 3; ++rounds) { // time enough for the answer
        // Asking for the orders is a way to the server and back, so three rounds give the pane's
        // own query time to be answered too.
        GetWorking();
        input::Settle();
    }
    input::Release(report, at);
    EXPECT_TRUE(IsTicked(held));
    // The new row comes once the mouse is released. The tick stays with the order that was under
    // the mouse when he pressed, though the rows may have moved.
    ASSERT_TRUE(AwaitRow(late));
    EXPECT_TRUE(IsTicked(held) && !IsTicked(late));
}

TEST_F(Reports, ARightClickOnTheListOffersToTickItsOrders)
{
    // The menu keeps the right click from returning, so it is read in a step. Where no menu opens,
    // the result has to be empty.
    const auto getOffered = [](CRevUvezudAzev& report) {
        std::vector<CString> offered;
        input::During({[&] { offered = input::ReadMenu(); }}, [&] {
            input::Click(report, {60, 40}, input::Button::Right);
        });
        return offered;
    };
    const std::vector<CString> offered = getOffered(Pane().GetOrdersReport());
    ASSERT_EQ(offered.size(), 4);
    EXPECT_TRUE(offered[0].starts_with("买单全选"));
    EXPECT_EQ(getOffered(Pane().GetFillsReport()), std::vector<CString>()) << "fills have no ticks";
}

TEST_F(Reports, OrdersAreTickedOnlyWhileOneIsOpen)
{
    const auto isOffered = [this] { return Pane().GetCommandFace(cmd::TickAllOrders).IsEnabled(); };
    COrder order = Order("2317.TW", Lm_BS::Buy, 3000);
    ASSERT_TRUE(AwaitRow(order));
    EXPECT_TRUE(isOffered());
    ASSERT_EQ(Send(order, AUTH_OPTION::Cancel).trouble, "");
    EXPECT_TRUE(Await([&] { return !isOffered(); }));
}

TEST_F(Reports, AnOrderThatHasComeUnderAWaitingMouseIsCancelledOnlyOnceItIsSeen)
{
    OrderUnasked();
    const COrder first = Order("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(AwaitRow(first));
    // The point is kept while the new order arrives. It then takes the place of the first one, so
    // the waiting mouse lies over the cancel button of an order that he has not chosen.
    const CPoint at = FindCell(first, QuickColumn::Role::Buttons);
    input::Settle();
    const COrder late = Order("2317.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(AwaitRow(late));
    ASSERT_EQ(FindCell(late, QuickColumn::Role::Buttons), at);
    {
        // In haste the click counts as meant for what was there before and does nothing, so both
        // orders still work. The same click outside this block comes after he could have seen the
        // change, and cancels the new order.
        const input::Hurry customer;
        input::Click(Pane().GetOrdersReport(), at);
    }
    EXPECT_EQ(GetWorking().size(), 2);
    input::Click(Pane().GetOrdersReport(), at);
    EXPECT_TRUE(Await([&] { return GetWorking() == std::set{first.OID}; }));
}

TEST_F(Reports, ADoubleClickOpensAnOrderAlsoBesideItsColumns)
{
    const COrder order = Order("2317.TW", Lm_BS::Buy, 3000);
    ASSERT_TRUE(AwaitRow(order) && Await([&] { return !Pane().IsQuerying(); }));
    CRevUvezudAzev& report = Pane().GetOrdersReport();
    // Narrow columns leave free space at the right of the rows. Setting the options again makes
    // the list compute their places, since a change of the widths alone does not do so.
    for (const auto& column : report.GetColumns().GetAll())
        column->width = 30;
    report.SetOptions(report.GetOptions()); // places them anew
    const CRect row = report.GetRowRect(Pane().GetOrders().FindRow(order.OID));
    const CPoint beside{report.GetReportRect().right - 5, row.CenterPoint().y};
    // Makes sure that the point is beside the columns; otherwise this would be a plain double
    // click on a cell.
    ASSERT_FALSE(report.HitTest(beside).column);
    bool isOpen = false;
    input::During({[&] {
                      isOpen = GetActiveWindow() != &GetFrame();
                      input::PressKey(VK_ESCAPE);
                  }},
                  [&] { input::DoubleClick(report, beside); });
    EXPECT_TRUE(isOpen);
}

TEST_F(Reports, AnOrderWithTwoLegsIsOneOrderInTwoRows)
{
    const CString near = GetKey("FIMTXN*1.TF").GetReadID(), far = GetKey("FIMTXN*2.TF").GetReadID();
    COrder spread = MakeOrder(near, Lm_BS::Buy, 2);
    // The assignment inside the call sets the type of the order and passes it on, so that the kind
    // of deal is sure to fit it.
    spread.DealType = GetDealType(spread.TT = Lm_TT::FuturesSpread);
    spread.ProdID = COrderUtil::MakeFutureMProdID(near, far);
    // The price of a spread is the difference between its legs and may be below zero.
    spread.Price = -500;
    ASSERT_EQ(Send(spread).trouble, "");
    const COrder single = Order(near, Lm_BS::Buy, 1);
    ASSERT_TRUE(Pane().SelectAccount(AccountKind::Futures, {}));
    ASSERT_TRUE(AwaitRow(spread) && AwaitRow(single));
    const int row = Pane().GetOrders().FindRow(spread.OID);
    // The spread takes two rows and the single future one, which makes three. Both rows of the
    // spread give the same OID.
    EXPECT_EQ(Pane().GetOrders().GetRowCount(), 3);
    EXPECT_EQ(Pane().GetOrders().GetRowID(row + 1), spread.OID);

    CRevUvezudAzev& report = Pane().GetOrdersReport();
    const int ticks = Pane().GetOrders().GetQuery().Find(QuickColumn::Role::Tick);
    // The second row has no tick of its own. A click there must not change that of the first row,
    // because one order can't be ticked in part.
    input::Click(report, report.GetCell(row + 1, ticks).rect.CenterPoint());
    EXPECT_FALSE(IsTicked(spread));
    ClickCell(spread, QuickColumn::Role::Tick);
    EXPECT_TRUE(IsTicked(spread));
    input::SavePicture(GetFrame(), "report-contracts");
    input::During({[] { input::PressKey(VK_RETURN); }}, [&] { Get(Core::kDelete).Click(); });
    EXPECT_EQ(GetWorking(AccountKind::Futures), std::set{single.OID});
}

TEST_F(Reports, ChangesGoToTheOrderOfTheirRow)
{
    const COrder first = Order("2317.TW", Lm_BS::Buy, 3000), second = Order("2330.TW", Lm_BS::Buy, 5000);
    ASSERT_TRUE(AwaitRow(first) && AwaitRow(second));
    const auto getRow = [&] { return *Pane().GetOrders().GetOrder(Pane().GetOrders().FindRow(second.OID)); };
    // Changes the price of the second order in another place while his dialog for the volume is
    // open, and waits until the list shows it.
    const auto changeElsewhere = [&](double price) {
        COrder order = getRow();
        order.Price = price;
        EXPECT_EQ(Send(order, AUTH_OPTION::ChangePrice).trouble, "");
        EXPECT_TRUE(Await([&] { return getRow().Price == price; }));
    };
    const double between = StepPrice(second, -1);
    // The dialog was opened with the old price. Taking 2 lots off the 5 has to leave 3000 shares
    // at the new price; if the dialog sent the whole order as it knew it, the other change would
    // be undone.
    input::During({[&] { changeElsewhere(between), input::Type("2"), input::PressKey(VK_RETURN); },
                   [] { input::PressKey(VK_RETURN); }},
                  [&] { ClickCell(second, QuickColumn::Role::Buttons, 1); });
    AwaitAnswers();
    // What he would cancel, though the list has not been asked anew.
    EXPECT_EQ(std::pair(getRow().GetOpenVol(), getRow().Price), std::pair(3000, between));
    EXPECT_EQ(QueryOrder(second).GetOpenVol(), 3000);
    const double price = StepPrice(getRow(), -1);
    // Down lowers the price by one step from the one in the row, which is what StepPrice has
    // worked out above.
    input::During({[] { input::PressKey(VK_DOWN), input::PressKey(VK_RETURN); }, [] { input::PressKey(VK_RETURN); }},
                  [&] { ClickCell(second, QuickColumn::Role::Buttons, 2); });
    AwaitAnswers();
    EXPECT_EQ(getRow().Price, price);
    EXPECT_EQ(QueryOrder(second).Price, price);
    // The first order stands beside the second in the list and must not be touched by either
    // change.
    EXPECT_EQ(std::pair(QueryOrder(first).GetOpenVol(), QueryOrder(first).Price), std::pair(3000, first.Price));
}

TEST_F(Reports, WhileAChangeHasNoAnswerHeReadsThatTheNextOneHasToWait)
{
    OrderUnasked();
    const COrder order = Order("2330.TW", Lm_BS::Buy, 5000);
    ASSERT_TRUE(AwaitRow(order));
    CSlowAnswers answers;
    const auto change = [&](int button, const std::function<void()>& enter) {
        input::During({enter}, [&] { ClickCell(order, QuickColumn::Role::Buttons, button); });
    };
    // The dialog tells in its line for the effect that he has to wait. The text is read anew at
    // each call, because it has to change by itself once the answer is there.
    const auto isWaiting = [] {
        return GetActiveWindow()->GetDlgItem(dialog::ModifyOrder::Effect.value)->GetWindowText() ==
               CString(text::CheckMustWait);
    };
    change(1, [] { input::Type("2"), input::PressKey(VK_RETURN); });
    // He opens the dialog for the price while the change of the volume is unanswered. It stays
    // open and can be used after the release, so he need not begin again.
    change(2, [&] {
        EXPECT_TRUE(isWaiting());
        answers.Release();
        EXPECT_TRUE(Await([&] { return !isWaiting(); }));
        input::PressKey(VK_DOWN), input::PressKey(VK_RETURN);
    });
    AwaitAnswers();
    const COrder changed = QueryOrder(order);
    // Both changes count: 2 lots less make 3000, and the price is one step below the first one.
    EXPECT_EQ(std::pair(changed.GetOpenVol(), changed.Price), std::pair(3000, StepPrice(order, -1)));
}

TEST_F(Reports, AnOrderIsSeenToBeCancelledUntilTheAnswerComes)
{
    OrderUnasked();
    const COrder order = Order("2330.TW", Lm_BS::Buy, 5000);
    ASSERT_TRUE(AwaitRow(order));
    CSlowAnswers answers;
    answers.HoldBack();
    ClickCell(order, QuickColumn::Role::Buttons);
    // A list asked for now still has the order as open, because the cancellation is unanswered.
    // The state must nevertheless go on saying that it is being cancelled.
    Get(Core::kQuery).Click();
    ASSERT_TRUE(Await([this] { return !Pane().IsQuerying(); }));
    EXPECT_EQ(GetState(order), CString(text::OrderCancelling));
    // A second click sends nothing and explains itself in the status line.
    ClickCell(order, QuickColumn::Role::Buttons);
    EXPECT_EQ(Get(Core::kStatus).GetWindowText(), CString(text::CheckMustWait));
    answers.Release();
    EXPECT_TRUE(Await([&] { return GetState(order) != CString(text::OrderCancelling); }));
    EXPECT_TRUE(GetWorking().empty());
}

// The old one is being cancelled already: only the new one is left to take back.
TEST_F(Reports, WhoCancelsAnOrderThatIsBeingReplacedGetsNoNewOne)
{
    OrderUnasked();
    const COrder order = Order("2330.TW", Lm_BS::Buy, 5000);
    ASSERT_TRUE(AwaitRow(order));
    ASSERT_TRUE(Await([this] { return !Pane().IsQuerying(); }));
    CSlowAnswers answers;
    answers.HoldBack();
    // With goesOn the call returns before the answer, and replaced.answered is set later. So the
    // test can click while the order is still being replaced.
    const SendWay way{.confirm = SendWay::Confirm::Never, .goesOn = true};
    const SendResult replaced = DealMgr()->SendOrder({std::make_shared<COrder>(order)}, AUTH_OPTION::Replace, way);
    // The first click takes back the new order that is yet to come. The second finds that already
    // asked for and is told to wait.
    ClickCell(order, QuickColumn::Role::Buttons);
    ClickCell(order, QuickColumn::Role::Buttons);
    EXPECT_EQ(Get(Core::kStatus).GetWindowText(), CString(text::CheckMustWait));
    answers.Release();
    // The replacement and the cancellation are separate tasks, so the end of both has to be
    // awaited before the open orders are counted.
    EXPECT_TRUE(Await([&] { return replaced.answered.IsSet() && DealMgr()->GetUnanswered() == 0; }));
    EXPECT_TRUE(GetWorking().empty());
}

TEST_F(Reports, AnOrderIsSeenToBeCancelledFromAnotherWindow)
{
    const auto order = std::make_shared<COrder>(Order("2330.TW", Lm_BS::Buy, 5000));
    ASSERT_TRUE(AwaitRow(*order));
    const CQuickQueryList& orders = Pane().GetOrders();
    ASSERT_TRUE(Await([&] { return !orders.IsMarked(orders.FindRow(order->OID)); })); // else it is drawn for that
    KeepLists();
    // The look of the list is noted with the queries stopped and the mark gone. After that, a
    // difference can come only from the new state, which shows that the pane draws it without
    // having asked for a list.
    const CString before = input::TakeLook(Pane().GetOrdersReport());
    CSlowAnswers answers;
    answers.HoldBack();
    DealMgr()->SendOrder({order}, AUTH_OPTION::Cancel, {.confirm = SendWay::Confirm::Never, .goesOn = true});
    EXPECT_EQ(GetState(*order), CString(text::OrderCancelling));
    EXPECT_TRUE(Await([&] { return input::TakeLook(Pane().GetOrdersReport()) != before; }));
    EXPECT_EQ(DealMgr()->GetUnanswered(), 1) << "it says so only with the answer";
}

TEST_F(Reports, TheOrdersOfAnotherAccountTakeNoClickThatMayBeForTheFormerOnes)
{
    OrderUnasked();
    const COrder order = Order("2330.TW", Lm_BS::Buy, 5000);
    ASSERT_TRUE(Pane().SelectAccount(AccountKind::Futures, {}));
    input::Settle();
    {
        // The rows of this account have just replaced others, so a hasty click may have been meant
        // for those. It must not send anything: nothing is unanswered and the order still works.
        const input::Hurry customer;
        ASSERT_TRUE(Pane().SelectAccount(AccountKind::Securities, {}));
        ASSERT_TRUE(AwaitRow(order));
        ClickCell(order, QuickColumn::Role::Buttons);
        EXPECT_EQ(DealMgr()->GetUnanswered(), 0);
        EXPECT_EQ(GetWorking().size(), 1U);
    }
    ClickCell(order, QuickColumn::Role::Buttons);
    EXPECT_TRUE(Await([this] { return GetWorking().empty(); }));
}

TEST_F(Reports, AnOrderIsSeenToBeCancelledUntilAListComesThatKnowsOfIt)
{
    const COrder order = Order("2330.TW", Lm_BS::Buy, 5000);
    ASSERT_TRUE(AwaitRow(order));
    KeepLists();
    const CString working = GetState(order);
    CTradeCenter& center = DealMgr()->GetTradeCenter();
    // Plays a cancellation that was answered with success, without telling the exchange. The pane
    // goes on saying that it is being cancelled, since no list has come after it.
    center.BeginCancelling(order);
    center.EndCancelling(order, true); // and the exchange keeps it all the same
    EXPECT_EQ(GetState(order), CString(text::OrderCancelling));
    // Now lists may come again. The next one still has the order as open, and as it is newer than
    // the cancellation, the state goes back to what it was.
    DealMgr()->bDelayQuery = false;
    Get(Core::kQuery).Click();
    EXPECT_TRUE(Await([&] { return GetState(order) == working; }));
}

// The program may know more by then, from a list that another window has asked for.
TEST_F(Reports, WhatHasBeenCancelledIsNotCancelledAgainFromAnOlderList)
{
    OrderUnasked();
    CTradeCenter& center = DealMgr()->GetTradeCenter();
    // The window is registered by hand for this test and has to be taken off again below.
    center.AddNotifyWnd(Pane().GetSafeHwnd());
    const auto order = std::make_shared<COrder>(Order("2330.TW", Lm_BS::Buy, 5000));
    ASSERT_TRUE(AwaitRow(*order));
    KeepLists();
    DealMgr()->SendOrder({order}, AUTH_OPTION::Cancel, {.confirm = SendWay::Confirm::Never});
    // The trade center knows that the order has ended, while the rows of the pane are from before.
    // Cancelling all has to go by the newer knowledge, so nothing is sent and nothing is
    // unanswered.
    EXPECT_TRUE(Await([&] {
        const SharedOrder now = center.FindOrder(*order);
        return now && !now->IsWorking;
    }));
    center.RemoveNotifyWnd(Pane().GetSafeHwnd());
    Get(dialog::TradeReport::CancelAll).Click();
    EXPECT_EQ(DealMgr()->GetUnanswered(), 0);
}

TEST_F(Reports, ANewPriceIsHeldAgainstTheMarketsAlsoWhereNoPageShowsIt)
{
    const COrder order = Order("7502.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(AwaitRow(order));
    const double price = StepPrice(order, -1);
    // Once the symbol is out of the pool, no page holds its quote any more. The limit can then be
    // checked only if the dialog asks for the quote itself, and the first step waits for that.
    while (StockMgr()->GetPoolStockKey(order.ProdID))
        StockMgr()->DelPoolStockKey(order.ProdID);
    DealMgr()->GetTradeSetting().m_SafeSetting = {.stockLimits = CTradeSafeSetting::NotFarAbove, .mostPercentAbove = 5};
    input::During({[&] { EXPECT_TRUE(Await([&] { return HasCurrentQuote(order.ProdID); })); },
                   [] { input::PressKey(VK_DOWN), input::PressKey(VK_RETURN); },
                   [] { input::PressKey(VK_RETURN); }},
                  [&] { ClickCell(order, QuickColumn::Role::Buttons, 2); });
    AwaitAnswers();
    EXPECT_EQ(QueryOrder(order).Price, price);
}

TEST_F(Reports, TicksOutlastTheReportsOfOthersAndEndWithTheirOrder)
{
    const COrder kept = Order("2317.TW", Lm_BS::Buy, 3000);
    COrder ended = Order("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(AwaitRow(kept) && AwaitRow(ended));
    Pane().ExecuteCommand(cmd::TickAllOrders);
    EXPECT_TRUE(IsTicked(kept) && IsTicked(ended));
    ASSERT_EQ(Send(ended, AUTH_OPTION::Cancel).trouble, "");
    // The tick has to go with the order that has ended, and the report that removes it must leave
    // the other one alone.
    ASSERT_TRUE(Await([&] { return !IsTicked(ended); }));
    EXPECT_TRUE(IsTicked(kept));
}

// The exchange takes it off in the moment in which the reports begin anew.
TEST_F(Reports, AnOrderThatEndsWithAReplayedDayIsOpenNoLonger)
{
    const COrder order = Order("2330.TW", Lm_BS::Buy, 1'000, GetRestingPrice("2330.TW", Lm_BS::Buy));
    const auto isWorking = [&] {
        const int row = Pane().GetOrders().FindRow(order.OID);
        return row >= 0 && Pane().GetOrders().GetOrder(row)->IsWorking;
    };
    ASSERT_TRUE(Await(isWorking));
    const house::Time now = house::Now();
    // The clock goes back by half an hour, 30 times 60'000 milliseconds, with which the day is
    // replayed. The order is not in it any more, and the pane has to notice this although no
    // report tells of its end.
    house::SetClock({now.date, now.millisecond - 30 * 60'000}, 0);
    EXPECT_TRUE(Await([&] { return !isWorking(); }));
}

TEST_F(Reports, AFailedQueryLeavesTheRowsAndSaysSo)
{
    const COrder order = Order("2317.TW", Lm_BS::Buy, 3000);
    ASSERT_TRUE(AwaitRow(order));
    GetBrokerage().Lose(house::Loss::Everything);
    Get(Core::kQuery).Click();
    ASSERT_TRUE(Await([&] { return !Pane().IsQuerying(); }));
    EXPECT_NE(Get(Core::kStatus).GetWindowText().find("失败"), CString::npos);
    // The old rows stay, because an empty list would look like an answer without orders.
    EXPECT_GE(Pane().GetOrders().FindRow(order.OID), 0);
    input::SavePicture(GetFrame(), "report-failed");
    GetBrokerage().Lose(house::Loss::None);
}

// The fills may be there long before the orders: he would take the empty list for an answer.
TEST_F(Reports, TheTimeStandsThereOnceBothListsHaveCome)
{
    const CEvent goOn;
    std::atomic<int> asked = 0;
    // The first request is answered at once and the second waits for the event, so one list has
    // come while the other is still missing. The counter is atomic, as the server may answer from
    // several threads. The server is declared last and therefore destroyed first, while what its
    // handler refers to still exists.
    CHttpServer server([&](const WebRequest&) {
        if (++asked == 2) goOn.Wait();
        return WebReply{.body = "<Result ServerTime='20261228 100000'><Data/></Result>"};
    });
    // The queries of the start have to be over, or else they would be among those that the handler
    // counts.
    ASSERT_TRUE(Await([&] { return !Pane().IsQuerying(); }));
    DealMgr()->GetTSObject()->GetPlugin().SetServers(server.GetAddress(), server.GetAddress(), {}, {});
    Pane().SelectAccount(AccountKind::Securities, {});
    const auto isKnown = [](CRevUvezudAzev& list) { return !list.GetPaintManager().noItemsText.empty(); };
    // Either list may be the first to come, so the test accepts both. The status must go on saying
    // that it is asking until the other one is there as well.
    EXPECT_TRUE(Await([&] { return isKnown(Pane().GetOrdersReport()) || isKnown(Pane().GetFillsReport()); }));
    EXPECT_EQ(Get(Core::kStatus).GetWindowText(), CString(text::DetailAsking));
    goOn.SetEvent();
    EXPECT_TRUE(Await([&] { return Get(Core::kStatus).GetWindowText().starts_with(Format(text::QueryTime, "")); }));
}

TEST_F(Reports, AnotherAccountRingsUntilHeLooks)
{
    ASSERT_TRUE(Await([&] { return !Pane().IsQuerying(); }));
    // The order is for another market than the one shown. The pane stays where it is and offers
    // the other account with a button, as a change by itself would move the orders that he is
    // looking at.
    const COrder future = Order(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Buy, 1);
    ASSERT_TRUE(Await([&] { return Pane().HasPendingAccount(); }));
    EXPECT_EQ(Pane().GetMarket(), AccountKind::Securities);
    Get(Core::kPending).Click();
    EXPECT_FALSE(Pane().HasPendingAccount());
    EXPECT_EQ(Pane().GetMarket(), AccountKind::Futures);
    EXPECT_TRUE(AwaitRow(future));
}

TEST_F(Reports, AnotherAccountComesByItselfOnlyOnceNothingIsTicked)
{
    constexpr int kLongerThanABlink = 1'500;
    // With this option the pane goes to the other account by itself, but not while something is
    // ticked here.
    GetLoginInfo().reportOptions |= kReportSwitchesAccount;
    const COrder stock = Order("2317.TW", Lm_BS::Buy, 3000);
    ASSERT_TRUE(AwaitRow(stock));
    ClickCell(stock, QuickColumn::Role::Tick);
    const COrder future = Order(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Buy, 1);
    ASSERT_TRUE(Await([&] { return Pane().HasPendingAccount(); }));
    // The pane needs some time to change, so the test waits longer than that before it says that
    // nothing has happened.
    const std::int64_t until = GetTickCount() + kLongerThanABlink;
    ASSERT_TRUE(Await([until] { return GetTickCount() >= until; }));
    EXPECT_EQ(Pane().GetMarket(), AccountKind::Securities);
    ASSERT_TRUE(IsTicked(stock));
    // The second click takes the tick away, and with it the reason to stay. The row of the future
    // then appears without another click.
    ClickCell(stock, QuickColumn::Role::Tick);
    EXPECT_TRUE(AwaitRow(future));
}

TEST_F(Reports, EachMarketAndLayoutShowsItsOrdersAndFills)
{
    const double ask = COrderUtil::GetFitPrice(GetKey("2330.TW"), Lm_BS::Buy);
    // The purchase at the asking price is filled at once and gives a row among the fills, while
    // the sale stays open. So both lists have something to show.
    const COrder filled = Order("2330.TW", Lm_BS::Buy, 2000, ask), waiting = Order("2317.TW", Lm_BS::Sell, 1000);
    COrder odd = MakeOrder("2454.TW", Lm_BS::Buy, 37), refused = MakeOrder("2330.TW", Lm_BS::Buy, 499000);
    odd.TT = Lm_TT::OddLot;
    // These two are sent without a check for trouble, since one is meant to be refused.
    Send(odd);
    Send(refused);
    const COrder foreign = Order("00005.HK", Lm_BS::Buy, COrderUtil::GetLotSize("00005.HK"));
    ASSERT_TRUE(AwaitRow(filled) && AwaitRow(waiting));
    ASSERT_TRUE(Await([&] { return Pane().GetFills().GetRowCount() > 0; }));
    input::SavePicture(GetFrame(), "report-beside");
    Get(Core::kStyle).Click();
    ASSERT_TRUE(AwaitRow(filled));
    input::SavePicture(GetFrame(), "report-merged");
    // The layout follows the side: at the right the two lists stand one above the other, and at
    // the bottom beside each other. This holds although the lists had been merged into one before.
    Panes().DockTradePane(Bar::Report, DockSide::Right);
    ASSERT_TRUE(AwaitRow(filled) && Await([&] { return Pane().GetFills().GetRowCount() > 0; }));
    EXPECT_EQ(Pane().GetModeData().GetLayout(), CTradeReportModeData::Stacked);
    input::SavePicture(GetFrame(), "report-stacked");
    Panes().DockTradePane(Bar::Report, DockSide::Bottom);
    input::Settle();
    EXPECT_EQ(Pane().GetModeData().GetLayout(), CTradeReportModeData::SideBySide);
    ASSERT_TRUE(Pane().SelectAccount(AccountKind::HongKong, {}));
    ASSERT_TRUE(AwaitRow(foreign));
    input::SavePicture(GetFrame(), "report-foreign");
}
} // namespace
