// What the lists of single markets do in their own way.
#include "RvProxy/Market.h"
#include "core/File.h"
#include "frame/Workspaces.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeKeys.h"
#include "program/FrameMgr.h"
#include "resources/commands/OrderLists.h"
#include "resources/dialogs/OrderEntry.h"
#include "resources/dialogs/OrderForms.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/OrderLists.h"
#include "resources/texts/QuickTrade.h"
#include "resources/texts/Reports.h"
#include "resources/texts/TradeReports.h"
#include "services/KywMgr.h"
#include "testing/Hurry.h"
#include "trade/book/SelectAccountDlg.h"
#include "trade/buckets/OrderEditor.h"
#include "trade/buckets/OrderListFile.h"
#include "trade/buckets/WarrBucketWnd.h"
#include "trade/buckets/tests/BucketFixture.h"
#include "trade/views/QueryView.h"
#include "trade/views/TradeScreen.h"
#include "trade/views/ViewStore.h"

namespace
{
// Drives the order list windows the way a customer does, by clicks, typing and answered boxes, and
// compares the outcome in the lists' orders, in the cells of their reports and in what the server
// holds. A test usually opens a window, hands it orders with TakeOrder, TakeOrders or SetOrder,
// and reads them back through GetOrders, whose elements are shared pointers to the live orders.
// Where an action opens a dialog, input::During gets the handlers that answer it together with the
// action itself. Quotes, answers and saved files arrive later, so Await has to come before a check
// that depends on them. Some tests move the clock, break the feed or change the login, and the
// order of those steps is what they are about.
class OrderLists : public Buckets
{
protected:
    // Takes the first warrant among the facts of the Taiwan market. The result of the search is
    // dereferenced at once, so the test market must list at least one. The id is returned by value
    // because the list it comes from ends with this call.
    static CString GetWarrant()
    {
        const auto stocks = CMarket::Get().GetAllFacts(kExchTW);
        return (*std::ranges::find_if(stocks, [](const auto& each) { return each->subType == kSubWarrant; }))->id;
    }
    // The command only starts the opening. Settling lets the window register itself before it is
    // looked up, and the cast to a reference throws if a window of another class is found there.
    CWarrBucketFloatDlg& OpenWarrants()
    {
        Frame().ExecuteCommand(cmd::ShowWarrantBasket);
        input::Settle();
        return dynamic_cast<CWarrBucketFloatDlg&>(*CTradeWindows::Get().Find(TradeWindow::WarrantBasket));
    }
};

TEST_F(OrderLists, WarrantsAreBoughtAndSoldInListsOfTheirOwn)
{
    const CString symbol = GetWarrant();
    CWarrBucketFloatDlg& window = OpenWarrants();
    CWarrBucketWnd& warrants = window.GetWarrants();
    // Looks up the active view at each call, since a taken order can turn the window from the sell
    // list to the buy list. A reference kept from before would still mean the list that is no
    // longer shown.
    const auto list = [&warrants]() -> CViewTradeM& { return dynamic_cast<CViewTradeM&>(*warrants.GetActiveView()); };
    const COrder stock = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    // A common stock is no warrant, so the window refuses it with a box. Without the handler
    // nobody would answer that box.
    input::During({[] { input::AnswerBox(DialogResult::Ok); }}, [&] { EXPECT_FALSE(warrants.TakeOrder(stock)); });
    EXPECT_TRUE(warrants.TakeOrder(MakeOrder(symbol, Lm_BS::Sell, 1000)));
    CMiniTradeBase& form = *warrants.GetTradeBar()->GetActiveTradeDlg();
    // The form now says buy while the window still shows the sell list. Saving the settings makes
    // the windows refresh, and this must neither turn the side of the form back nor change the
    // list.
    form.SetSide(Lm_BS::Buy);
    DealMgr()->SaveTradeSetting(); // of which every window hears
    EXPECT_EQ(form.GetOrder().BS, Lm_BS::Buy);
    EXPECT_EQ(std::pair(warrants.GetKind(), list().GetOrders().size()), std::pair(CWarrBucketWnd::Sell, 1UL));

    // A buy order turns the window to its other list, so the count below is 1 and not 2: the sell
    // order stays behind in its own list.
    COrder order = MakeOrder(symbol, Lm_BS::Buy, 3000);
    order.PT = Lm_PT::Market;
    order.Price = 0;
    ASSERT_TRUE(warrants.TakeOrder(order));
    ASSERT_EQ(list().GetOrders().size(), 1U);
    const ReportCell side = Cell(list(), 0, OrderCell::Side);
    // Clicks close to the right edge of the side cell. The side must stay at buy, as an order of
    // the other side would not belong in this list.
    input::Click(list().GetReport(), {side.rect.right - 8, side.rect.CenterPoint().y});
    EXPECT_EQ(list().GetOrders()[0]->BS, Lm_BS::Buy);
    input::SavePicture(window, "warrants-to-buy");
    OrderUnasked();
    Press(list(), CViewTradeM::SendTicked);
    EXPECT_TRUE(list().GetOrders().empty());

    // The third button of the window replaces the order list with a query view of what is held,
    // hence the cast to another class.
    const auto* const gains = warrants.GetDlgItem(CWarrBucketWnd::kFirstButton + 2);
    input::Click(*gains, gains->GetClientRect().CenterPoint());
    auto& held = dynamic_cast<CQueryView&>(*warrants.GetActiveView());
    // The rows come with an answer from the server, so the first one may be missing for a while
    // after the click.
    ASSERT_TRUE(Await([&held] { return held.GetRowOrder(0) != nullptr; }));
    EXPECT_EQ(std::pair(held.GetRowOrder(0)->ProdID, held.GetReport().GetRowCount()), std::pair(symbol, 1));
    input::SavePicture(window, "warrant-gains");
    CXTPReportControl& rows = held.GetReport();
    int closable = 0;
    // Searches the first row for its link cell instead of counting on a fixed column. The loop has
    // no upper bound and relies on the row having such a cell.
    while (!rows.GetRowRecord(0)->GetItem(closable)->isLink)
        ++closable;
    input::Click(rows, rows.GetCell(0, closable).rect.CenterPoint());
    // The link fills the form with the order that closes the holding: 3000 were bought above, so
    // it offers to sell 3000.
    EXPECT_EQ(std::pair(form.GetOrder().BS, form.GetOrder().Vol), std::pair(Lm_BS::Sell, 3000));
    EXPECT_TRUE(form.GetDlgItem(CMiniTradeBase::Volume)->HasFocus()) << "he types how many";
}

TEST_F(OrderLists, AWarrantPutIntoItsListLeavesTheFormReadyForTheNextOne)
{
    CWarrBucketWnd& warrants = OpenWarrants().GetWarrants();
    CMiniTradeBase& form = *warrants.GetTradeBar()->GetActiveTradeDlg();
    // The active view is fetched anew in each round, because the buy order and the sell order land
    // in different lists. That is also why each list holds just one order.
    for (const Lm_BS side : {Lm_BS::Buy, Lm_BS::Sell}) { // the second one turns to the other list
        form.SetOrder(MakeOrder(GetWarrant(), side, 3000));
        input::Settle();
        const CWnd& button = *form.GetDlgItem(CMiniTradeBase::ToBucket);
        input::Click(button, button.GetClientRect().CenterPoint());
        auto& list = dynamic_cast<CViewTradeM&>(*warrants.GetActiveView());
        EXPECT_EQ(list.GetOrders().size(), 1U);
        // Only the volume is emptied. The side stays, so that several warrants can be entered one
        // after another in the same direction.
        EXPECT_EQ(form.GetDlgItem(CMiniTradeBase::Volume)->GetWindowText(), "");
        EXPECT_EQ(form.GetOrder().BS, side);
        // The click takes the focus away from the form. Digits typed over the list must still
        // reach the form as a new product, here 2330 as 2330.TW.
        input::Click(list.GetReport(), {5, 60});
        input::Type("2330");
        EXPECT_EQ(form.GetOrder().ProdID, "2330.TW");
    }
}

TEST_F(OrderLists, WhatIsHandedOverShowsWhicheverAccountHeWasLookingAt)
{
    LogIn("second");
    DealMgr()->UpdateAccount(kService);
    CViewTradeM& list = List(Open());
    auto& accounts = dynamic_cast<CComboBox&>(*list.GetDlgItem(CViewTradeM::Accounts));
    const COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    // Without an account of its own the order has to take the one chosen in the box, while the
    // untouched copy keeps the account it came with.
    COrder open = order; // as the rows of a quote table come
    open.DealAcc.clear();
    ASSERT_EQ(accounts.GetCount(), 3);
    // Starts at 1, so the first of the three entries is left out and the two accounts behind it
    // are tried.
    for (int place = 1; place < accounts.GetCount(); ++place) {
        accounts.SetCurSel(place);
        // Setting the selection from code sends no notification in Windows, so the view would not
        // learn of the change without this call.
        accounts.NotifyParent(CBN_SELCHANGE());
        ASSERT_TRUE(list.SetOrder(Share({open})));
        EXPECT_EQ(accounts.GetCurSel(), place);
        EXPECT_EQ(list.GetOrders().back()->DealAccUI, accounts.GetLBText(place));
        ASSERT_TRUE(list.SetOrder(Share({order})));
        // Both orders of a round are added whichever account is chosen, and those of earlier
        // rounds remain: 2 after the first account, 4 after the second.
        EXPECT_EQ(std::ssize(list.GetOrders()), 2 * place);
    }
}

TEST_F(OrderLists, HaveAnOrderForEachAccountAmongWhichOneIsSharedOut)
{
    LogIn("second");
    DealMgr()->UpdateAccount(kService);
    CVazBucketWnd& window = Open();
    ASSERT_TRUE(window.GetTradeBar()->SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 5000)));
    const auto press = [&window](CMiniTradeBase::Control button) {
        input::Click(*window.GetTradeBar()->GetActiveTradeDlg()->GetDlgItem(button), {5, 5});
    };
    // Runs while the account dialog is the active window. It chooses sharing by ratio, ticks both
    // accounts, gives each 50 percent and confirms with the return key.
    const auto share = [] {
        auto& dialog = dynamic_cast<CBruxSelectAccountDlg&>(*GetActiveWindow());
        dialog.GetDlgItem(dialog::SelectAccounts::ByRatio)->Click();
        for (const int row : {0, 1}) {
            dialog.GetReport().GetRowRecord(row)->GetItem(CBruxSelectAccountDlg::Ticked)->isChecked = true;
            dialog.GetReport().EnterText(dialog.GetReport().GetCell(row, CBruxSelectAccountDlg::Percent), "50");
        }
        input::PressKey(VK_RETURN);
    };
    input::During({share}, [&] { press(CMiniTradeBase::Allocate); });
    press(CMiniTradeBase::ToBucket);
    const OrderArray orders = List(window).GetOrders();
    ASSERT_EQ(orders.size(), 2U);
    // Half of 5000 would be 2500, which is no whole number of lots of 1000. The five lots are
    // therefore split into three and two, and the sum stays 5000.
    EXPECT_EQ(std::pair(orders[0]->Vol, orders[1]->Vol), std::pair(3000, 2000));
    EXPECT_NE(orders[0]->DealAcc, orders[1]->DealAcc);
}

TEST_F(OrderLists, ShowTheSameAccountAgainWhenTradingIsBack)
{
    LogIn("second");
    DealMgr()->UpdateAccount(kService);
    CViewTradeM& list = List(Open());
    auto& accounts = dynamic_cast<CComboBox&>(*list.GetDlgItem(CViewTradeM::Accounts));
    accounts.SetCurSel(2);
    // Trading goes away and comes back. The selection made before must survive both calls, or the
    // next order would go to an account he did not choose.
    for (const bool isThere : {false, true})
        list.EnableDeal(kService, isThere);
    EXPECT_EQ(accounts.GetCurSel(), 2);
}

TEST_F(OrderLists, ASymbolIsOfferedAtThePriceOfNowAndNeverAtThatOfAnEarlierLook)
{
    constexpr int kHours = 3 * 60 * 60 * 1000;
    CViewTradeM& list = List(Open());
    const CString symbol = "9935.TW";
    // Remembers the price while the quote is still there, so that it can be recognised if it turns
    // up again later.
    const double earlier = COrderUtil::GetFitPrice(GetKey(symbol), Lm_BS::Buy);
    StockMgr()->DelPoolStockKey(symbol); // nobody looks at it any more
    ASSERT_FALSE(HasCurrentQuote(symbol));
    // Three hours further on the market has another price. Without this step a stale price and a
    // fresh one could be equal and the test would show nothing.
    house::SetClock({kNow.date, kNow.millisecond + kHours}, 0);
    COrder handed{.BS = Lm_BS::Buy};
    ASSERT_TRUE(handed.SetSymbol(symbol));
    // Marks the price as one that comes from the quote. The order starts without it and is filled
    // in when the quote arrives.
    handed.FromQuote = true;
    ASSERT_TRUE(list.SetOrder(Share({handed})));
    const std::shared_ptr<COrder> order = list.GetOrders()[0];
    // Checked before any waiting: in the time without a quote the row must not show the old price
    // either.
    EXPECT_NE(order->Price, earlier);
    ASSERT_TRUE(Await([&order] { return order->Price != 0; }));
    EXPECT_EQ(order->Price, COrderUtil::GetFitPrice(GetKey(symbol), Lm_BS::Buy));
}

TEST_F(OrderLists, ABrokenLineHasNoPriceAndNoVolumeForThemAndSaysSo)
{
    CViewTradeM& list = List(Open());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 3000)})));
    // The quote must have been there once. Otherwise the wait for its loss would succeed at once,
    // before the line had any effect.
    ASSERT_TRUE(Await([] { return HasCurrentQuote("2330.TW"); }));
    GetMarket().BreakLine(600'000);
    ASSERT_TRUE(Await([] { return !HasCurrentQuote("2330.TW"); }));
    const double price = list.GetOrders()[0]->Price;
    // Both buttons need a current quote. Each must give the same reason in a box, and neither may
    // touch the row, whose price and volume are compared afterwards.
    for (const int button : {CViewTradeM::QuotePrices, CViewTradeM::QuoteVolumes}) {
        CString said;
        input::During({[&said] { said = input::AnswerBox(DialogResult::Ok); }}, [&] { Press(list, button); });
        EXPECT_EQ(said, CString(text::ListNotQuoted)) << button;
    }
    EXPECT_EQ(list.GetOrders()[0]->Price, price);
    EXPECT_EQ(list.GetOrders()[0]->Vol, 3000);
    GetMarket().BreakLine(1);
    EXPECT_TRUE(Await([] { return HasCurrentQuote("2330.TW"); }));
}

TEST_F(OrderLists, AButtonAboveThemWorksOrSaysWhatItLacks)
{
    using enum CViewTradeM::Control;
    CViewTradeM& list = List(Open());
    const auto expectOffered = [&list](bool isOffered) {
        // These four act on all rows at once, so they are enabled only while the list has a row.
        // The other buttons stay usable and explain in a box what is missing.
        for (const int ofAllRows : {TickAll, TickNone, AllAtMarket, Export})
            EXPECT_EQ(list.GetDlgItem(ofAllRows)->IsWindowEnabled(), isOffered) << ofAllRows;
    };
    expectOffered(false);
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    expectOffered(true);
    Press(list, TickNone);
    // With no row ticked, an empty volume field is still reported first. Only with a number in it
    // does the missing tick become the reason. The quote buttons do not look at the field at all.
    const std::tuple<int, CString, TextId> cases[] = {{SetVolumes, "", text::EnterVolume},
                                                      {SetVolumes, "3", text::ReportTickFirst},
                                                      {QuotePrices, "", text::ReportTickFirst},
                                                      {QuoteVolumes, "", text::ReportTickFirst}};
    for (const auto& [button, volume, reason] : cases) {
        list.GetDlgItem(VolumeText)->SetWindowText(volume);
        CString said;
        input::During({[&said] { said = input::AnswerBox(DialogResult::Ok); }}, [&] { Press(list, button); });
        EXPECT_EQ(said, CString(reason)) << button;
    }
    Press(list, TickAll);
    list.GetDlgItem(VolumeText)->SetWindowText("3");
    Press(list, SetVolumes);
    // The field counts in lots: 3 lots of 1000 shares make 3000.
    EXPECT_EQ(list.GetOrders()[0]->Vol, 3000);
    // The double click selects the old text, so that what is typed next replaces it instead of
    // being added to it.
    input::DoubleClick(*list.GetDlgItem(VolumeText), {5, 5});
    input::Type("1101"); // the code of his next order was cut to 110 lots
    input::During({[] { EXPECT_NE(input::AnswerBox(DialogResult::Ok), ""); }}, [] { input::PressKey(VK_RETURN); });
    EXPECT_EQ(list.GetOrders()[0]->Vol, 3000);
    // After the refusal the field is ready for a new number. Once that is accepted, further digits
    // go to the form again, as 2303 does below.
    input::Type("4");
    input::PressKey(VK_RETURN);
    EXPECT_EQ(list.GetOrders()[0]->Vol, 4000);
    input::Type("2303");
    EXPECT_EQ(list.GetTradeBar().GetActiveTradeDlg()->GetOrder().ProdID, "2303.TW");
}

// The page of the trade menu with prepared orders.
CViewTradeM& ShowPrepared(CMainFrame& frame)
{
    // The link opens its page in the given main window, which need not be the first one. The
    // content becomes active only after settling, and the view is then found through the tabs of
    // that page.
    EXPECT_TRUE(frame.OpenLink("module://23?21"));
    input::Settle();
    auto& page = dynamic_cast<CTradeContentWnd&>(*frame.GetWorkspaces().GetActiveContent());
    return dynamic_cast<CViewTradeM&>(*page.GetViews().GetTabControl()->GetActiveView());
}

// As earlier versions did.
bool StoreWithPage(const OrderArray& orders)
{
    // Builds a group with a single view node that carries a class name and the orders inside it.
    // The result tells whether the store accepted it.
    CXmlNode stored = MakeXml("Group");
    CXmlNode view = stored.AppendChild("View-0");
    view.SetAttribute(tradekey::Class, "CViewBruxTradeM");
    SaveOrderList(view, orders);
    return CViewStore(CTestTrader::kService, kFirstGroupID).Save(stored);
}

TEST_F(OrderLists, APageKeepsItsOrdersWhileTheLoginIsGone)
{
    CViewTradeM& list = ShowPrepared(Frame());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 3000)})));
    // While the login is gone the list shows no orders, but it must not forget them: the same page
    // has its order back afterwards.
    RenewLogin([&] { EXPECT_TRUE(list.GetOrders().empty()); });
    ASSERT_EQ(list.GetOrders().size(), 1U);
    // This time the page itself is closed during the gap. A new page still finds the order, so the
    // orders cannot belong to the page alone.
    RenewLogin([this] { EXPECT_TRUE(Frame().OpenLink("module://23?1")); }); // which ends the page
    EXPECT_EQ(ShowPrepared(Frame()).GetOrders().size(), 1U);
}

TEST_F(OrderLists, PagesOfAllMainWindowsShareTheirOrdersAndTakeThoseOfAnEarlierFile)
{
    COrder sent = MakeOrder("2317.TW", Lm_BS::Buy, 1000);
    sent.StateWord = orderstate::Sent; // the program ended before the answer came
    // Has to be stored before a page is opened, since the first page below is expected to start
    // with these orders.
    ASSERT_TRUE(StoreWithPage(Share({MakeOrder("2330.TW", Lm_BS::Buy, 3000), sent})));

    CViewTradeM& first = ShowPrepared(Frame());
    ASSERT_EQ(first.GetOrders().size(), 2U);
    // The second order was stored with the mark of a sent one. After loading it must count as one
    // that may remain in the list.
    EXPECT_TRUE(preparedorder::MayStand(*first.GetOrders()[1]));
    ASSERT_TRUE(GetProgram().GetFrames().CreateMainFrame());
    CViewTradeM& second = ShowPrepared(*GetProgram().GetFrames().GetMainFrame(1));
    // The elements are shared pointers, so equality means that both pages hold the very same
    // orders and not copies of them.
    EXPECT_EQ(second.GetOrders(), first.GetOrders());

    input::Click(second.GetReport(), Cell(second, 0, OrderCell::Tick).rect.CenterPoint());
    input::PressKey(VK_DELETE);
    // The deletion is made in the second window and read in the first.
    ASSERT_EQ(first.GetOrders().size(), 1U);
    EXPECT_EQ(first.GetOrders()[0]->ProdID, "2330.TW");
    EXPECT_TRUE(Await([this] { // while the pages are open
        CString written;
        // Splitting at the start tag gives one piece more than there are orders, so 2 pieces mean
        // that one order is left in the file.
        return ReadFile(Path("OrderBucket.xml"), written) && Split(written, "<Order ").size() == 2;
    }));
}

TEST_F(OrderLists, PagesShowNobodyTheOrdersOfAnotherCustomer)
{
    ASSERT_TRUE(GetProgram().GetFrames().CreateMainFrame());
    CMainFrame& other = *GetProgram().GetFrames().GetMainFrame(1);
    ASSERT_TRUE(ShowPrepared(Frame()).SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 3000)})));
    ShowPrepared(other);
    // The second customer logs in first and leaves an order of his own, then the first one
    // returns. Each must see exactly his own order in both windows, which the count of 1 proves
    // together with the symbol.
    for (const CString customer : {"second", "demo"}) {
        LogOut();
        LogIn(customer);
        const bool isHis = customer == "demo";
        // For the returning customer the condition ends at its first part, so nothing is added and
        // he sees only what was kept for him.
        ASSERT_TRUE(isHis || ShowPrepared(Frame()).SetOrder(Share({MakeOrder("2317.TW", Lm_BS::Buy, 1000)})));
        for (CMainFrame* const frame : {&other, &Frame()}) {
            const OrderArray orders = ShowPrepared(*frame).GetOrders();
            ASSERT_EQ(orders.size(), 1U);
            EXPECT_EQ(orders[0]->ProdID, isHis ? "2330.TW" : "2317.TW");
        }
    }
}

TEST_F(OrderLists, ASpreadMayStandAtZeroButNotForWantOfItsQuote)
{
    COrder spread = MakeOrder(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Buy, 1);
    spread.DealType = GetDealType(spread.TT = Lm_TT::FuturesSpread);
    spread.ProdID = COrderUtil::MakeFutureMProdID(spread.ProdID, GetKey("FIMTXN*2.TF").GetReadID());
    spread.Price = 0;
    // The price of a spread is the difference between two contracts and may really be zero. If it
    // should have come from a quote, zero only means that the quote is not there yet, and that is
    // a fault.
    EXPECT_FALSE(preparedorder::FindFault(spread).has_value());
    spread.FromQuote = true;
    EXPECT_TRUE(preparedorder::FindFault(spread).has_value());
}

TEST_F(OrderLists, ASpreadNamesTheContractsThatAreItsNearMonthsToday)
{
    COrder spread = MakeOrder("FIMTXN*1.TF", Lm_BS::Buy, 1);
    spread.DealType = GetDealType(spread.TT = Lm_TT::FuturesSpread);
    spread.ProdID2 = "FIMTXN*2.TF";
    // Replaces the symbols that stand for the first and second month by the contracts they mean at
    // present, in both legs.
    preparedorder::NameProduct(spread);
    EXPECT_EQ(std::pair(spread.ProdID, spread.ProdID2),
              std::pair(GetKey("FIMTXN*1.TF").GetReadID(), GetKey("FIMTXN*2.TF").GetReadID()));
}

TEST_F(OrderLists, AnEmergingStockIsCountedInLotsWhereItHasWholeOnes)
{
    CVazBucketWnd& window = Open();
    // Hands over one order in shares and returns the text of the volume cell in the last row.
    const auto show = [&](int volume) {
        COrder order = MakeOrder("7502.TW", Lm_BS::Buy, volume);
        order.ETT = true;
        EXPECT_TRUE(window.TakeOrders(Share({order})));
        CRevUvezudAzev& report = List(window).GetReport();
        return report.GetCellText(report.GetRowCount() - 1, FindColumn(kEmergingColumns, OrderCell::Volume));
    };
    // 300 shares are less than a lot and are shown in shares, while 2000 are exactly two lots. The
    // 1500 below are one lot and a half, so they stay in shares and bring up a question.
    EXPECT_EQ(std::pair(show(300), show(2000)), std::pair(CString("300股"), CString("2张")));
    // Builds a handler that checks the text of the box and gives the wanted answer. The same
    // notice has to appear twice, when the order is taken and when it is sent.
    const auto isTold = [](DialogResult answer) {
        return [answer] { EXPECT_GE(Find(input::AnswerBox(answer), CString(text::CheckLotsApart)), 0); };
    };
    input::During({isTold(DialogResult::Yes)}, [&] { EXPECT_EQ(show(1500), "1500股"); });
    input::During({isTold(DialogResult::Ok)}, [&] { Press(List(window), CViewTradeM::SendTicked); });
    // Sending was stopped by the notice, so all three orders are still there.
    EXPECT_EQ(List(window).GetOrders().size(), 3U);

    CRevUvezudAzev& report = List(window).GetReport();
    report.EnterText(report.GetCell(2, FindColumn(kEmergingColumns, OrderCell::Volume)), "600");
    EXPECT_EQ(List(window).GetOrders()[2]->Vol, 600); // more than any order has lots
}

// 30 shares were 30 lots after one click.
TEST_F(OrderLists, WhoCountsInAnotherUnitIsAskedForAnotherNumber)
{
    CVazBucketWnd& window = Open();
    OrderUnasked();
    // Thirty shares, counted in shares. The click on the unit cell changes the unit, and the same
    // number would then mean 30 lots, a thousand times as much with lots of 1000.
    COrder order = MakeOrder("7502.TW", Lm_BS::Buy, 30);
    order.ETT = true;
    ASSERT_TRUE(window.TakeOrders(Share({order})));
    CRevUvezudAzev& report = List(window).GetReport();
    input::Click(report, report.GetCell(0, FindColumn(kEmergingColumns, OrderCell::InShares)).rect.CenterPoint());
    ASSERT_FALSE(List(window).GetOrders()[0]->ETT);
    input::During({[] { EXPECT_GE(Find(input::AnswerBox(DialogResult::Ok), CString(text::EnterVolume)), 0); }},
                  [&] { Press(List(window), CViewTradeM::SendTicked); });
    // The box alone is not enough: nothing may have reached the server.
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 0U);
}

TEST_F(OrderLists, ALastingOrderEndsOnTheDayThatHeTypesIntoItsRow)
{
    CVazBucketWnd& window = Open();
    const COrder order = MakeOrder("00005.HK", Lm_BS::Buy, COrderUtil::GetLotSize("00005.HK"));
    ASSERT_TRUE(window.TakeOrders(Share({order})));
    const ReportCell end =
        List(window).GetReport().GetCell(0, FindColumn(kBrokerageOverseasColumns, OrderCell::EndDate));
    // Typing needs the consent of the item, of its column and of the flag on the item, so all
    // three are checked.
    EXPECT_TRUE(end.item->TakesText(end) && end.column->isEditable && end.item->isEditable);
    List(window).GetReport().EnterText(end, "2027/2/26");
    // A date without a year is refused. The refusal must leave the earlier entry alone, so
    // 2027/2/26 is still there as 20270226.
    List(window).GetReport().EnterText(end, "3/25");
    EXPECT_EQ(List(window).GetReport().GetRefusal(), CString(text::CheckNoEndDate));
    const COrder& typed = *List(window).GetOrders()[0];
    // Typing the date also turns the order into a lasting one and switches its end date on,
    // neither of which was set before.
    EXPECT_EQ(std::tuple(typed.PT, typed.UseGTD, typed.GTDEndDate), std::tuple(Lm_PT::LongLasting, true, 20270226));
}

TEST_F(OrderLists, ARowSaysWhatGoesOutWhereItsOrderLeavesThatOpen)
{
    COrder fixed = MakeOrder("2330.TW", Lm_BS::Buy, 1000), open = MakeOrder("FIMTXN*1.TF", Lm_BS::Buy, 1);
    fixed.TT = Lm_TT::FixedPrice; // at the close, whatever price or price type stood in the form before
    open.Offset = Lm_OFFSET::None;
    COrder fixedAtLimit = fixed;
    // Even a price type left over from the form must not change what the cell says, as the order
    // goes out at the fixed price anyway.
    fixedAtLimit.PT = Lm_PT::LimitUp;
    CVazBucketWnd& window = Open();
    // Each case names the columns of the list its order belongs to, because the same cell has
    // another position in another list.
    for (const auto& [order, columns, cell, shown] :
         {std::tuple(fixed, kBrokerageStockColumns, OrderCell::Price, CString(text::FixedPrice)),
          {fixedAtLimit, kBrokerageStockColumns, OrderCell::Price, text::FixedPrice},
          {open, kBrokerageContractColumns, OrderCell::Offset, text::OffsetNew}}) {
        ASSERT_TRUE(window.TakeOrders(Share({order})));
        EXPECT_EQ(List(window).GetReport().GetCellText(0, FindColumn(columns, cell)), shown);
    }
    COrder settled{.DealType = Lm_DEAL::Overseas, .TT = Lm_TT::Overseas, .ProdID = "7203.JP"};
    preparedorder::NameProduct(settled);
    EXPECT_EQ(settled.SettleCurrency, kAnyCurrency); // all that a row offers there
}

TEST_F(OrderLists, TheProductButtonPutsOtherLegsIntoTheRow)
{
    // The option table is loaded in the background, and the months and contracts below are taken
    // from it.
    ASSERT_TRUE(Await([] { return StockMgr()->arrOption.LookupFromTargetID("TXO00.TF") != nullptr; }));
    const auto& months = StockMgr()->arrOption.LookupFromTargetID("TXO00.TF")->months;
    COrder pair = MakeOrder(months[0].contracts[0]->symbol, Lm_BS::Buy, 1);
    pair.DealType = GetDealType(pair.TT = Lm_TT::OptionCombination);
    pair.ProdID2 = months[0].contracts[1]->symbol;
    pair.BS1 = Lm_BS::Sell;
    pair.BS2 = Lm_BS::Buy;
    // This view has no bucket window around it. The test therefore does by hand what the window
    // would do: create it, initialise it, give it a size, and destroy it at the end.
    const auto view = CreateObject<CViewTradeM>("CViewTradeMFutOpt");
    ASSERT_TRUE(view->Create(Frame(), MakeXml("View")));
    view->OnInitialUpdate();
    view->MoveWindow({0, 0, 1280, 400});
    view->ShowWindow(true);
    ASSERT_TRUE(view->SetOrder(Share({pair})));
    const COrder& order = *view->GetOrders()[0];
    EXPECT_EQ(order.Cond, Lm_COND::IOC);
    // Points to the same order as the reference above, so the marks set here are seen by the list.
    // They make the row look like one that was sent and has no answer yet.
    const std::shared_ptr<COrder> sent = view->GetOrders()[0];
    sent->StateWord |= orderstate::Sent | orderstate::NotBack;
    sent->StatusDesc = text::OrderWasSent;

    const auto choose = [](int month) {
        return [month] {
            auto& box = dynamic_cast<CComboBox&>(*GetActiveWindow()->GetDlgItem(dialog::ChooseContract::Month.value));
            box.SetCurSel(month);
            box.NotifyParent(CBN_SELCHANGE());
            input::PressKey(VK_RETURN);
        };
    };
    const ReportCell button = view->GetReport().GetCell(0, FindColumn(kContractColumns, OrderCell::OtherProduct));
    // The dialog comes up once for each leg, hence two handlers. Both choose the second month, so
    // both legs move from months[0] to months[1].
    input::During({choose(1), choose(1)}, [&] { input::Click(view->GetReport(), button.rect.CenterPoint()); });
    const auto monthOf = [](const CString& symbol) { return StockMgr()->arrOption.GetFutOptSymbolInfo(symbol)->month; };
    EXPECT_EQ(std::pair(monthOf(order.ProdID), monthOf(order.ProdID2)), std::pair(months[1].month, months[1].month));
    // The old price belonged to the old legs. The row has to wait for the quotes of the new ones
    // and take its price from them.
    EXPECT_TRUE(Await([&] { return order.Price != 0 && order.Price == GetFitPrice(order); }));
    EXPECT_EQ(preparedorder::DescribeOutcome(order), "") << "nothing of these is at the server";
    input::SavePicture(*view, "order-list-legs");
    view->DestroyWindow();
}

TEST_F(OrderLists, ATableGivesNoOrderWhatItDoesNotSay)
{
    using enum Lm_BS;
    constexpr std::nullopt_t kUnreadable = std::nullopt;
    // Three outcomes are possible. A side means that the line is read in full, None that the order
    // is read with its side left open, and no value that the whole line is counted as lost.
    const std::tuple<const char*, Lm_DEAL, std::optional<Lm_BS>> cases[] = {
        {"0,0,B,2330,600.00,1,0", Lm_DEAL::Stock, Buy},
        {R"("0","0","S","2330","600","1","0")", Lm_DEAL::Stock, Sell}, // as spreadsheets may write all cells
        {"0,0,,2330,600.00,1,0", Lm_DEAL::Stock, None},
        {"0,0,buy,2330,600.00,1,0", Lm_DEAL::Stock, None},
        {"0,0,B,2330,6OO.00,1,0", Lm_DEAL::Stock, kUnreadable},
        {"0,0,B,2330,60.1.5,1,0", Lm_DEAL::Stock, kUnreadable},
        {R"(0,0,B,2330,"1,100.00",1,0)", Lm_DEAL::Stock, kUnreadable},
        {"0,0,B,2330,600.00,1,I", Lm_DEAL::Stock, kUnreadable}, // it must not wait in the market all day
        {"0,9,B,2330,600.00,1,0", Lm_DEAL::Stock, kUnreadable},
        {"9,0,B,2330,600.00,100,0", Lm_DEAL::Stock, kUnreadable}, // 100 shares, not 100 lots
        {"0,0,B,6203,60.00,1,0", Lm_DEAL::Stock, kUnreadable},    // no company's but that of a fund without its zeros
        {"199,5,B,5,60.00,1,0", Lm_DEAL::Overseas, kUnreadable},  // with credit, which its list does not show
    };
    for (const auto& [line, list, side] : cases) {
        SCOPED_TRACE(line);
        // The first line holds the titles and is not counted as an order, so each case stands
        // alone in the second line.
        const OrderList read = ReadOrderTable("titles\n" + CString(line), list, GetAccount(AccountKind::Securities));
        EXPECT_EQ(read.lost, side ? 0 : 1);
        ASSERT_EQ(read.orders.size(), side ? 1U : 0U);
        EXPECT_EQ(side ? read.orders[0]->BS : None, side.value_or(None));
    }
}

TEST_F(OrderLists, ATableComesBackFromASpreadsheetWithTheSameOrders)
{
    // Only these fields are compared. Others may differ after the way through the file.
    const auto describe = [](const COrder& order) {
        return std::tuple(order.ProdID, order.TT, order.BS, order.Vol, order.Price);
    };
    COrder odd = MakeOrder("006203.TW", Lm_BS::Buy, 37, 60);
    odd.TT = Lm_TT::OddLot;
    const int lot = COrderUtil::GetLotSize("00005.HK");
    for (const COrder& order : {MakeOrder("0050.TW", Lm_BS::Sell, 2000, 150),
                                odd,
                                MakeOrder("2330.TW", Lm_BS::Buy, 1000, 600),
                                MakeOrder("00005.HK", Lm_BS::Buy, 2 * lot, 60)}) {
        SCOPED_TRACE(order.ProdID);
        // It takes zeros off numbers, and puts quotes around texts.
        std::vector<CString> lines = Split(WriteOrderTable(Share({order})), "\r\n");
        ASSERT_EQ(lines.size(), 2U);
        std::vector<CString> cells = Split(lines[1], ",");
        // A cell of digits only is written as a number, so 0050 would come back as 50, and every
        // other cell gets quotes. The reader must still find the same product in both forms.
        for (CString& cell : cells)
            cell =
                cell.find_first_not_of("0123456789") == CString::npos ? std::to_string(ToInt(cell)) : '"' + cell + '"';
        const CString saved = lines[0] + "\n" + Join(cells, ",") + "\n";
        // The account has to suit the kind of the order, since one of them is traded overseas and
        // the others at home.
        const OrderList read = ReadOrderTable(saved, order.DealType, GetAccount(DealKindToMarketGroup(order.DealType)));
        ASSERT_EQ(read.orders.size(), 1U) << saved;
        EXPECT_EQ(describe(*read.orders[0]), describe(order));
    }
    EXPECT_EQ(COrderUtil::FindSymbol("5", Lm_DEAL::Overseas), "00005.HK"); // as others write it
}

// Else it would stand there again with the next start, and leave with the others.
TEST_F(OrderLists, AnOrderThatHeDeletesWithTheKeyIsGone)
{
    CViewTradeM& list = List(Open());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 3000), MakeOrder("2317.TW", Lm_BS::Buy, 1000)})));
    input::Click(list.GetReport(), Cell(list, 0, OrderCell::Tick).rect.CenterPoint());
    input::PressKey(VK_DELETE);
    // Looks at the orders of the manager and not at the view, because the manager is what saves
    // and loads them. A row that vanished only from the view would come back.
    const OrderArray& left = CBucketOrderMgr::Get().FindTab(list.GetBucketKey())->Orders;
    ASSERT_EQ(left.size(), 1U);
    EXPECT_EQ(left[0]->ProdID, "2330.TW");
}

TEST_F(OrderLists, AnOfferedPriceIsThatOfTheDayAndATypedOneStays)
{
    constexpr int kHours = 2 * 60 * 60 * 1000;
    CViewTradeM& list = List(Open());
    COrder handed{.BS = Lm_BS::Buy};
    ASSERT_TRUE(handed.SetSymbol("2330.TW"));
    handed.FromQuote = true;
    ASSERT_TRUE(list.SetOrder(Share({handed, handed})));
    ASSERT_TRUE(Await([&] { return list.GetOrders()[0]->Price != 0 && list.GetOrders()[1]->Price != 0; }));
    const double earlier = list.GetOrders()[0]->Price;
    // One less than the offered price, so the two orders can be told apart after loading.
    const double typed = earlier - 1;
    list.GetReport().EnterText(Cell(list, 0, OrderCell::Price), CTradeFormatUtil::FormatPrice(typed));
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    CMgrKys& login = GetServices()->GetMgrKys();
    // The first round stays on the same day with a later hour, the second moves to the next day.
    // Each saves before the clock changes and loads after it.
    for (const int day : {kNow.date, kNow.date + 1}) {
        ASSERT_TRUE(buckets.Save());
        house::SetClock({day, kNow.millisecond + kHours}, 0);
        ASSERT_TRUE(Await([&] {
            const CStockKey& key = GetKey("2330.TW");
            // Waits until the market itself has moved away from the earlier price. Otherwise an
            // order that kept its price and one that took the new price would look alike.
            return key.GetTradingDate() == day && COrderUtil::GetFitPrice(key, Lm_BS::Buy) != earlier;
        }));
        login.SetServerTime(CTime::FromDate(day)); // now: meanwhile it may still have followed the earlier clock
        ASSERT_TRUE(buckets.Load(GetTraderFolder()));
        const OrderArray orders = List(Open()).GetOrders(); // the newest, which he has edited, stands on top
        EXPECT_EQ(orders[1]->Price, typed);
        // Both sides are truth values: on the same day the offered price must be kept although the
        // market has moved, and on the next day it must be gone.
        EXPECT_EQ(orders[0]->Price == earlier, day == kNow.date) << orders[0]->Price;
    }
}

TEST_F(OrderLists, ThePriceOfTheMarketIsNoneThatHeEnters)
{
    CViewTradeM& list = List(Open());
    ASSERT_TRUE(list.SetOrder(Share({MakeOrder("2330.TW", Lm_BS::Buy, 1000)})));
    // The same click and key on two neighbouring ideas of a price: his own can be edited, that of
    // the market cannot.
    for (const auto& [cell, isHis] : {std::pair(OrderCell::Price, true), {OrderCell::LivePrice, false}}) {
        input::Settle();
        input::Click(list.GetReport(), Cell(list, 0, cell).rect.CenterPoint());
        input::Type("5");
        EXPECT_EQ(list.GetReport().IsEditing(), isHis);
        // Ends the editing without taking the 5, so the next round starts from a row that is not
        // being edited.
        input::PressKey(VK_ESCAPE);
    }
}

TEST_F(OrderLists, APriceThatHasJustComeIsSentOnlyOnceHeCanHaveReadIt)
{
    OrderUnasked();
    CViewTradeM& list = List(Open());
    GetKey("2330.TW");
    // With the feed silent the order is taken without a price. This lets the test decide when the
    // price appears.
    CMarket::Get().OnState(FeedState::NoResponse, {});
    COrder handed{.BS = Lm_BS::Buy};
    ASSERT_TRUE(handed.SetSymbol("2330.TW"));
    handed.FromQuote = true;
    handed.Vol = 1000;
    ASSERT_TRUE(list.SetOrder(Share({handed})));
    const std::shared_ptr<COrder> order = list.GetOrders()[0];
    ASSERT_EQ(order->Price, 0);
    // Held in an optional so that it can be ended in the middle of the test. While it exists,
    // sending right after the price has come is answered with a box.
    std::optional<input::Hurry> customer(std::in_place);
    // One tick of the feed's clock brings the feed back, and with it the price the row is waiting
    // for.
    CMarket::Get().OnClock(kNow.date, kNow.Clock() + 1);
    ASSERT_TRUE(Await([&order] { return order->Price != 0; }));
    const auto read = [] { EXPECT_TRUE(input::AnswerBox(DialogResult::Ok).ends_with(CString(text::FormPriceIsNew))); };
    const auto sendRow = [&] { input::Click(list.GetReport(), Cell(list, 0, OrderCell::Send).rect.CenterPoint()); };
    const auto sendTicked = [&] { list.SendCheckedOrders(); };
    // There are two ways to send, the cell in the row and the ticked orders together, and both
    // must stop at the fresh price. The first element names its type so that the list can hold two
    // different lambdas.
    for (const std::function<void()>& send : {std::function<void()>(sendRow), {sendTicked}})
        input::During({read}, send);
    EXPECT_EQ(order->StateWord & orderstate::Sent, 0U);
    customer.reset();
    sendRow();
    AwaitAnswers();
    // One order for three attempts: the two that were stopped left nothing at the server.
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 1U);
}
} // namespace
