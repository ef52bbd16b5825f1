// A page's place with the day's orders, its fills, or order forms.
#include "RvProxy/Market.h"
#include "RvProxy/RvProxy.h"
#include "frame/MainFrame.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeBar.h"
#include "kyTrade/TradeCenter.h"
#include "pages/Doc.h"
#include "pages/PageViewWnd.h"
#include "panes/PaneFrame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/TradeReports.h"
#include "resources/dialogs/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/TradeReports.h"
#include "testing/Boxes.h"
#include "testing/Steps.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"
#include "trade/frame/FrameTrading.h"
#include "trade/notices/ReportTexts.h"
#include "trade/reports/quick/QuickReportLayouts.h"
#include "trade/testing/FindVisible.h"
#include "trade/testing/QuickReportPage.h"
#include "trade/testing/TestTrader.h"
#include "ui/DC.h"

namespace
{
using Core = CTradeReportCore;
using Data = CQuickReportModeData;
using Family = QuickReportLayout::Family;

// The fixture combines a logged-in trader with a page that holds a quick report. CTestTrader is a
// base, so the program and its main frame exist before page_ is built and outlive it. Tests choose
// a layout with Show, send orders with Order, wait for them with AwaitRow and then work on the
// list by mouse and keyboard. Results are mostly checked with QueryOrder, which does not depend on
// what the pane displays.
class QuickReport : public testing::Test, public CTestTrader
{
protected:
    CMainFrame& Frame() { return GetProgram().GetFrame(); }
    CQuickReportPaneWnd& Pane() { return page_.GetPane(); }
    CQuickReportPane& Report() { return *Pane().GetReport(); }
    template <class Control>
    Control& Get(ControlId<Control> id)
    {
        // The cast to a reference throws std::bad_cast if the control is of another class than its
        // id promises, so a wrong id ends the test here instead of giving odd results later.
        return dynamic_cast<Control&>(*Report().GetDlgItem(id.value));
    }
    void Show(int layout, Data::SyncType sync = Data::None) { page_.Show(layout, sync); }
    // Looks up the layout number for a market and family and hands it to the overload above, so
    // tests need not know the numbers themselves.
    void Show(Family family, AccountKind market = AccountKind::Securities)
    {
        Show(GetQuickReportLayout(market, family, false).value);
    }

    // Sends one order and returns it as Send has left it, because the later look-ups in the list
    // go by its OID. Trouble is reported with EXPECT, as the ASSERT macros of GoogleTest return
    // without a value and so can't stand in a function that returns one.
    COrder Order(const CString& symbol, Lm_BS side, int volume, double price = 0)
    {
        COrder order = MakeOrder(symbol, side, volume, price);
        EXPECT_EQ(Send(order).trouble, "");
        return order;
    }
    bool IsListed(const COrder& order) { return Report().GetOrders().FindRow(order.OID) >= 0; }
    // An order comes into the list some time after it was sent, so tests wait for its row before
    // they click on it. FindRow gives a negative number until then.
    bool AwaitRow(const COrder& order)
    {
        return Await([&] { return IsListed(order); });
    }
    // Ticks by a real mouse click in the middle of the tick cell. The row has to be scrolled into
    // view before its cell is asked for, since the rectangle is that of the place where the row
    // stands now.
    void Tick(const COrder& order)
    {
        CRevUvezudAzev& report = Report().GetOrdersReport();
        const int row = Report().GetOrders().FindRow(order.OID);
        report.EnsureVisible(row);
        const int column = Report().GetOrders().GetQuery().Find(QuickColumn::Role::Tick);
        input::Click(report, report.GetCell(row, column).rect.CenterPoint());
    }

private:
    // Its initializer calls Frame(), which works because the bases are complete before the members
    // are built.
    CQuickReportPage page_{Frame()};
};

// He trades another account in another form meanwhile, and would order for that one here.
TEST_F(QuickReport, APageToWhichHeComesBackHasTheAccountsThatHeHasChosenThere)
{
    LogIn("several");
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(AccountKind::Securities);
    // Finds the box for accounts of the layout that is shown: in the order form if the pane has
    // order tabs, or else in the report itself. It is looked up anew at each use, so no reference
    // is carried over the moment in which he leaves the page.
    const auto getBox = [this]() -> CComboBox& {
        COrderTabs* const forms = Pane().GetOrderTabs();
        return forms ? dynamic_cast<CComboBox&>(*forms->GetForm()->GetDlgItem(CMiniTradeBase::Account))
                     : Get(Core::kAccounts);
    };
    for (const int layout :
         {Data::kOrderEntry, GetQuickReportLayout(AccountKind::Securities, Family::Open, false).value}) {
        Show(layout);
        getBox().SetFocus();
        // Home and then Down lead to entry 1 from whatever entry was selected before. The
        // assertion below makes sure that the login has a second account, without which the test
        // would prove nothing.
        input::PressKey(VK_HOME);
        input::PressKey(VK_DOWN);
        input::Settle();
        const int chosen = getBox().GetCurSel();
        ASSERT_EQ(chosen, 1);
        // This is the trade that he makes elsewhere: the first account becomes the last one used.
        // A page that took the last used account on his return would show that one and not entry
        // 1.
        DealMgr()->SetLastAccount(AccountKind::Securities, accounts.front().tradeID);
        for (const CommandId command : {cmd::GoHome, cmd::GoBack}) {
            Frame().ExecuteCommand(command);
            input::Settle();
        }
        EXPECT_EQ(getBox().GetCurSel(), chosen) << layout;
    }
}

// 100 shares would be 100 lots.
TEST_F(QuickReport, TheFormOfAPageToWhichHeComesBackHasTheTermsThatHeHasChosenThere)
{
    Show(Data::kOrderEntry);
    const auto getType = [this]() -> CComboBox& {
        return dynamic_cast<CComboBox&>(*Pane().GetOrderTabs()->GetForm()->GetDlgItem(CMiniTradeBase::TradeType));
    };
    // Setting the selection of a combo box by code sends no CBN_SELCHANGE to its parent, so the
    // notification is sent by hand. Without it the form would not learn of the new type.
    getType().SetCurSel(getType().FindItemData(static_cast<int>(Lm_TT::OddLot)));
    getType().NotifyParent(CBN_SELCHANGE());
    for (const CommandId command : {cmd::GoHome, cmd::GoBack}) {
        Frame().ExecuteCommand(command);
        input::Settle();
    }
    // The order that the form would send is checked, and not the text in the box, because the two
    // could differ after the page has been rebuilt.
    EXPECT_EQ(Pane().GetOrderTabs()->GetForm()->GetOrder().TT, Lm_TT::OddLot);
}

// One row leaves the sorted list and another comes while he looks at the confirmation.
TEST_F(QuickReport, OpenOrdersLeaveTheListAndTheTickedOnesAreCancelled)
{
    Show(Family::Open);
    EXPECT_TRUE(Await(
        [&] { return Report().GetOrdersReport().GetPaintManager().noItemsText == CString(text::ReportNoneOpen); }));
    COrder first = Order("2317.TW", Lm_BS::Buy, 3000), second = Order("2330.TW", Lm_BS::Buy, 1000),
           third = Order("2454.TW", Lm_BS::Buy, 1000), late;
    ASSERT_TRUE(AwaitRow(first) && AwaitRow(second) && AwaitRow(third));
    constexpr int kProduct = 4;
    CRevUvezudAzev& report = Report().GetOrdersReport();
    // Sorted by product, the list moves the ticked 2330 in either direction while the box is open.
    // Upwards, 2303 enters above it and pushes it from row 1 to row 2; downwards, 2454 leaves
    // above it and it goes from row 1 to row 0. A tick that was kept by row number would then
    // cancel another order.
    for (int clicks = 0; clicks < 2; ++clicks)
        input::Click(report, report.GetColumnRect(kProduct).CenterPoint());
    Tick(second);
    // The click on Delete does not return until the confirmation is closed, so what happens
    // meanwhile is given to During as a step. The variable late is declared outside because it is
    // set in here and checked afterwards.
    input::During({[&] {
                      // A failed ASSERT leaves just this lambda, not the test.
                      ASSERT_EQ(Send(third, AUTH_OPTION::Cancel).trouble, "");
                      late = Order("2303.TW", Lm_BS::Buy, 1000);
                      EXPECT_TRUE(Await([&] { return IsListed(late) && !IsListed(third); }));
                      input::PressKey(VK_RETURN);
                  }},
                  [&] { Get(Core::kDelete).Click(); });
    EXPECT_TRUE(Await([&] { return !IsListed(second); }));
    EXPECT_FALSE(QueryOrder(second).IsWorking);
    EXPECT_TRUE(QueryOrder(first).IsWorking && QueryOrder(late).IsWorking);
    input::SavePicture(Frame(), "quick-open");

    auto& filter = dynamic_cast<CEdit&>(*Report().GetDlgItem(1121));
    // Selecting everything first lets the new code replace the former one instead of being added
    // to it.
    const auto type = [&filter](const CString& code) {
        filter.SetFocus();
        filter.SelectAll();
        input::Type(code);
    };
    // The focus is put on a row that the filter is about to hide. If the list kept the focus by
    // row number, it would land on the order for 2303 that takes the place.
    report.SetFocusedRow(Report().GetOrders().FindRow(first.OID));
    type("2303");
    input::PressKey(VK_RETURN);
    EXPECT_TRUE(IsListed(late));
    EXPECT_FALSE(IsListed(first));
    EXPECT_EQ(report.GetFocusedRow(), -1) << "the delete key would reach an order that he has not chosen";
    input::SavePicture(Frame(), "quick-filter");
    type("2317");
    // The first filter was applied with Return, this one with the query button: both ways have to
    // read the box.
    Get(Core::kQuery).Click();
    EXPECT_TRUE(IsListed(first));
    EXPECT_FALSE(IsListed(late)) << "he would cancel more than he has asked for";

    // The order takes the id that is read from the key, not the name with the star, because the
    // row is later compared with real contracts.
    const COrder future = Order(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Buy, 1);
    // The box for securities still holds 2317 at this point. If that filter were applied to
    // futures too, the new order would not appear.
    Show(Family::Open, AccountKind::Futures);
    EXPECT_TRUE(AwaitRow(future)) << "here is no box for a symbol";
}

// The market forgets it on the evening of its last day, whose orders he still sees.
TEST_F(QuickReport, AnOrderForAContractThatHasEndedKeepsItsName)
{
    const COrder order = Order(GetKey("FITXN*1.TF").GetReadID(), Lm_BS::Buy, 1);
    const CString code = RvGetTradeID(order.ProdID);
    // Each entry with the same trade code is removed, or else the name could still be found
    // through another one. This happens before the list of futures is shown, so the list has to
    // make the name without the market's help.
    for (const auto& listed : CMarket::Get().GetAllFacts(kExchTF)) // under several names
        if (listed->tradeID == code) CMarket::Get().OnSymbolRemoved(listed->id);
    Show(Family::Open, AccountKind::Futures);
    ASSERT_TRUE(AwaitRow(order));
    constexpr int kProduct = 3;
    // The expected text comes from the order itself, which can still format its symbol.
    EXPECT_EQ(Report().GetOrdersReport().GetCellText(Report().GetOrders().FindRow(order.OID), kProduct),
              order.FormatSymbolString());
}

TEST_F(QuickReport, TheListStaysWhereHeHasScrolledToWhenItsFirstRowThereLeaves)
{
    // A low window has room for few rows, so that a small number of orders is enough to make the
    // list scroll.
    Frame().SetWindowPlacement({.normal = {0, 0, 1000, 420}});
    Show(Family::Open);
    CRevUvezudAzev& report = Report().GetOrdersReport();
    std::vector<COrder> orders;
    // Four orders more than fit keep row 2 a possible top row, even after one has left. With room
    // for 6 rows there are 10 orders and the last possible top row is 4; after the cancellation
    // there are 9 and it is 3. Without that reserve the list would have to scroll back and the
    // check would fail for another reason.
    while (std::ssize(orders) < report.GetPageRowCount() + 4)
        ASSERT_TRUE(AwaitRow(orders.emplace_back(Order("2330.TW", Lm_BS::Buy, 1000))));
    report.SetTopRow(2);
    // Row 2 is the first one in view, so its order is the one that leaves. GetOrder may give
    // nothing for a row, in which case an empty order is sent and the next assertion fails.
    COrder first = Report().GetOrders().GetOrder(2).value_or(COrder());
    ASSERT_EQ(Send(first, AUTH_OPTION::Cancel).trouble, "");
    EXPECT_TRUE(Await([&] { return !IsListed(first); }));
    EXPECT_EQ(report.GetTopRow(), 2);
}

// Never more than he had wanted: what is open goes before the new order comes.
TEST_F(QuickReport, OrdersArePlacedAgainAtTheLimit)
{
    const COrder order = Order("2330.TW", Lm_BS::Buy, 3000);
    ASSERT_TRUE(AwaitRow(order));
    Tick(order);
    input::During({[&] {
                      input::SavePicture(Frame(), "quick-again");
                      input::PressKey(VK_RETURN);
                  }},
                  [&] { Report().ExecuteCommand(cmd::OrderAgainAtEnd); });
    // What was bought and what is still open have to add up to the volume that he first wanted,
    // however the new order is filled. If 1000 are bought at once and 2000 wait, the sum is 3000;
    // if the old order had stayed open beside the new one, it would be 6000.
    int bought = 0, open = 0;
    for (const COrder& each : QueryOrders(AccountKind::Securities)) {
        bought += each.FillVol;
        if (each.IsWorking) open += each.GetOpenVol();
    }
    EXPECT_EQ(bought + open, 3000);
    EXPECT_FALSE(QueryOrder(order).IsWorking);
}

// Unless he has seen it: the dialog in which he types the price tells him.
TEST_F(QuickReport, AnOrderThatHasLostSomeWhileHeWasAskedKeepsTheRest)
{
    // The first round places the order again at the limit, where no dialog tells him of the loss.
    // The second asks him for a price in a dialog that does.
    for (const bool isToldInDialog : {false, true}) {
        COrder order = Order("2330.TW", Lm_BS::Buy, 3000);
        ASSERT_TRUE(AwaitRow(order));
        Tick(order);
        // Takes 1000 of the 3000 away while he is being asked. It waits until the trade center
        // knows of the 2000 that are left before it presses Return, so that the program decides
        // with the new volume at hand and not by chance of timing.
        const auto confirmAfterLoss = [&order] {
            order.ChangeVol = 1000;
            EXPECT_EQ(Send(order, AUTH_OPTION::ChangeVolume).trouble, "");
            EXPECT_TRUE(Await([&order] {
                const auto known = DealMgr()->GetTradeCenter().FindOrder(order);
                return known && known->GetOpenVol() == 2000;
            }));
            input::PressKey(VK_RETURN);
        };
        // The second step differs by command: after the price comes a confirmation that he
        // accepts, while at the limit a message box tells him that something has changed.
        const auto answer = [isToldInDialog] {
            if (isToldInDialog) input::PressKey(VK_RETURN);
            else input::AwaitBox(DialogResult::Ok);
        };
        input::During({confirmAfterLoss, answer},
                      [&] { Report().ExecuteCommand(isToldInDialog ? cmd::OrderAgainAtPrice : cmd::OrderAgainAtEnd); });
        // At the limit the old order stays with its remaining 2000, as he had not seen the loss.
        // With a price typed in the dialog it is replaced, so nothing of it is open and it no
        // longer works.
        EXPECT_EQ(QueryOrder(order).GetOpenVol(), isToldInDialog ? 0 : 2000);
        EXPECT_EQ(QueryOrder(order).IsWorking, !isToldInDialog);
    }
}

// Its dialog names one order. What was typed for a purchase would sell at once.
TEST_F(QuickReport, ANewPriceIsForOrdersOfOneProductAndSide)
{
    const COrder order = Order("2330.TW", Lm_BS::Buy, 1000);
    // The list in braces is built before the first round, so both other orders are sent at once.
    // The first differs in product and the second in side, and each has to be enough to refuse the
    // command.
    for (const COrder& other : {Order("2317.TW", Lm_BS::Buy, 1000), Order("2330.TW", Lm_BS::Sell, 1000)}) {
        ASSERT_TRUE(AwaitRow(order) && AwaitRow(other));
        Tick(order);
        Tick(other);
        input::During({[] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::ReportAgainAlike)); }},
                      [&] { Report().ExecuteCommand(cmd::OrderAgainAtPrice); });
        EXPECT_TRUE(QueryOrder(order).IsWorking && QueryOrder(other).IsWorking);
        // Clears the ticks for the next round, which has to begin with none: it clicks on the same
        // order again and means to tick it.
        Report().ExecuteCommand(cmd::TickNoOrders);
    }
}

TEST_F(QuickReport, WhoConfirmsNothingStillSeesAllOrdersThatGetTheNewPrice)
{
    OrderUnasked();
    const COrder first = Order("2330.TW", Lm_BS::Buy, 1000), second = Order("2330.TW", Lm_BS::Buy, 2000);
    ASSERT_TRUE(AwaitRow(first) && AwaitRow(second));
    Tick(first);
    Tick(second);
    int shown = 0;
    // Counts the orders in the confirmation. If the active window has no such list, the cast gives
    // null and shown stays 0, so the test fails at the count and does not crash. Escape then
    // declines, which is why both orders still work at the end.
    const auto look = [&shown] {
        const auto* const orders =
            dynamic_cast<const CListCtrl*>(GetActiveWindow()->GetDlgItem(dialog::ConfirmOrders::Orders.value));
        if (orders) shown = orders->GetItemCount();
        input::PressKey(VK_ESCAPE);
    };
    // The first step accepts the price that is offered, the second one meets the list of orders.
    // It has to appear although confirmations were turned off by OrderUnasked.
    input::During({[] { input::PressKey(VK_RETURN); }, look}, [&] { Report().ExecuteCommand(cmd::OrderAgainAtPrice); });
    EXPECT_EQ(shown, 2);
    EXPECT_TRUE(QueryOrder(first).IsWorking && QueryOrder(second).IsWorking);
}

TEST_F(QuickReport, FillsOfAnOrderAreSummedAndEachLayoutHasItsColumns)
{
    const double ask = COrderUtil::GetFitPrice(GetKey("2317.TW"), Lm_BS::Buy);
    for (int times = 0; times < 3; ++times)
        Order("2317.TW", Lm_BS::Buy, 9000, ask);
    const COrder future = Order(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Buy, 2);
    // The volume is one lot as the stock itself defines it, since lots in Hong Kong differ from
    // stock to stock.
    const COrder foreign = Order("00005.HK", Lm_BS::Buy, COrderUtil::GetLotSize("00005.HK"));
    Show(Family::Fills);
    // An order may be filled in several parts, so there are at least three rows for the three
    // orders, but their exact number is open.
    ASSERT_TRUE(Await([&] { return Report().GetFills().GetRowCount() >= 3; }));
    const int fills = Report().GetFills().GetRowCount();
    Report().ExecuteCommand(cmd::ShowFillsOfOrder);
    // With the fills summed by order there has to be exactly one row for each of the three
    // purchases.
    EXPECT_TRUE(Await([&] { return Report().GetFills().GetRowCount() == 3; }));
    EXPECT_GE(fills, 3);
    input::SavePicture(Frame(), "quick-fills");

    Show(Family::Orders);
    // The same three orders are listed here, while those for the future and for the foreign stock
    // belong to other markets and must not be counted.
    ASSERT_TRUE(Await([&] { return Report().GetOrders().GetRowCount() == 3; }));
    // A new row is marked for a while. The picture waits for the end of that, or else it would
    // differ from run to run.
    EXPECT_TRUE(Await([&] { return !Report().GetOrders().IsMarked(0); }));
    input::SavePicture(Frame(), "quick-orders");
    Get(Core::kStyle).Click();
    EXPECT_EQ(static_cast<const Data&>(*Pane().GetCurrentModeData()).GetLayout(), 2);
    input::SavePicture(Frame(), "quick-orders-style");
    Show(Family::Orders, AccountKind::Futures);
    ASSERT_TRUE(AwaitRow(future));
    input::SavePicture(Frame(), "quick-contracts");
    Show(Family::Open, AccountKind::HongKong);
    ASSERT_TRUE(AwaitRow(foreign));
    input::SavePicture(Frame(), "quick-foreign");
}

TEST_F(QuickReport, AnAccountForAllMarketsHasTheColumnsOfItsMarket)
{
    using enum AccountKind;
    // One account is turned into an account for all markets by changing its kind in a copy. The
    // futures account is added first, so that the right columns can't come merely from the first
    // account in the list.
    AccInfo all = GetAccount(Securities);
    const AccInfo futures = GetAccount(Futures);
    all.kind = Any;
    ITSObject& object = *DealMgr()->GetTSObject();
    object.ResetAccounts();
    object.AddAccount(futures);
    object.AddAccount(all);
    DealMgr()->UpdateAccount(kService);
    Show(Family::Orders);
    for (const auto& [market, account] : {std::pair(Futures, futures), {Securities, all}}) {
        // Choosing an account in a market has to change the layout as well: for the account with
        // kind Any the market comes from the choice and not from the account.
        ASSERT_TRUE(Report().SelectAccount(market, account.tradeID));
        const auto& settings = static_cast<const Data&>(*Pane().GetCurrentModeData());
        EXPECT_EQ(GetQuickReportLayout(settings.GetLayout()).market, market);
    }
}

TEST_F(QuickReport, ItOpensOnTheAccountWithWhichHeTrades)
{
    LogIn("second");
    DealMgr()->UpdateAccount(kService);
    const CString chosen = DealMgr()->GetAccounts(AccountKind::Securities).back().tradeID;
    // The account chosen has to differ from the one that the trader has by default. If they were
    // the same, the last check would hold even if the choice were ignored.
    ASSERT_NE(chosen, GetAccount(AccountKind::Securities).tradeID);
    DealMgr()->SetLastAccount(AccountKind::Securities, chosen);
    const CQuickReportPage opened(Frame());
    Show(Family::Open);
    ASSERT_TRUE(Report().GetSelectedAccount());
    EXPECT_EQ(Report().GetSelectedAccount()->tradeID, chosen);
}

TEST_F(QuickReport, HoldingsAreOfAMarketInWhichHeHasAnAccount)
{
    using enum AccountKind;
    // The accounts are copied before the loop, because ResetAccounts empties the list that they
    // come from.
    const std::map<AccountKind, AccInfo> accounts{
        {Securities, GetAccount(Securities)}, {Futures, GetAccount(Futures)}, {HongKong, GetAccount(HongKong)}};
    // On the left are the markets in which he has accounts, on the right the market whose holdings
    // are shown when securities are asked for. Securities stay if he has them, then come futures
    // and then Hong Kong; without an account the layout remains as it was asked for.
    const std::pair<std::vector<AccountKind>, AccountKind> cases[] = {
        {{Securities, Futures, HongKong}, Securities},
        {{Futures, HongKong}, Futures},
        {{HongKong}, HongKong},
        {{}, Securities},
    };
    ITSObject& object = *DealMgr()->GetTSObject();
    for (const auto& [kinds, shown] : cases) {
        object.ResetAccounts();
        for (const AccountKind kind : kinds)
            object.AddAccount(accounts.at(kind));
        // The rule works on the settings alone, so no page has to be shown. For {Futures,
        // HongKong} the layout for securities is set first and the adjustment turns it into the
        // one for futures.
        Data settings;
        settings.SetLayout(GetQuickReportLayout(Securities, Family::Holdings, false).value);
        settings.AdjustLayoutToAccount();
        EXPECT_EQ(GetQuickReportLayout(settings.GetLayout()).market, shown) << kinds.size() << " accounts";
    }
}

TEST(FillPrices, TheAverageOfAnOrdersFillsKeepsItsDecimals)
{
    // The columns are reached by their place in the query, so this number has to follow if a
    // column is added before it.
    constexpr int kPrice = 4;
    const auto read = GetQuickQuery(AccountKind::Futures, QuickRows::Fills).columns[kPrice].read;
    COrder fill;
    // PriceDP is a least number of decimals here and not a limit. With 0 the price 10.75 keeps
    // both of its decimals, as an average may fall between two steps; with 1 the price 11 becomes
    // 11.0.
    fill.PriceDP = 0;
    fill.Price = 10.75;
    EXPECT_EQ(read(fill, 0).text, "10.75");
    fill.Price = 1732 / 3.0;
    EXPECT_EQ(read(fill, 0).text, CTradeFormatUtil::FormatAverage(fill.Price)); // as in all other lists
    fill.PriceDP = 1;
    fill.Price = 11;
    EXPECT_EQ(read(fill, 0).text, "11.0");
}

TEST(OrderVolumes, HaveTheUnitOfTheirProduct)
{
    constexpr int kOrdered = 7;
    const auto read = GetQuickQuery(AccountKind::Securities, QuickRows::Orders).columns[kOrdered].read;
    // The same field Vol is written in three units. 3000 shares in the regular session are 3 lots
    // of 1000, an odd lot of 37 stays in shares with its unit behind it, and the product with the
    // deal type Emerging in the last row has its volume in 台两.
    const std::tuple<CString, Lm_DEAL, Lm_TT, int, CString> cases[] = {
        {"2330.TW", Lm_DEAL::Stock, Lm_TT::Regular, 3000, "3"},
        {"2330.TW", Lm_DEAL::Stock, Lm_TT::OddLot, 37, "37股"},
        {"AU9901.TW", Lm_DEAL::Emerging, Lm_TT::Emerging, 5, "5台两"}};
    for (const auto& [symbol, deal, type, volume, shown] : cases)
        EXPECT_EQ(read({.DealType = deal, .TT = type, .ProdID = symbol, .Vol = volume}, 0).text, shown);
}

// In their order by what was ordered.
TEST(OrderVolumes, OfEmergingStocksHideNoPartOfALot)
{
    constexpr int kOrdered = 7, kOpen = 8, kMatched = 9;
    const auto columns = GetQuickQuery(AccountKind::Securities, QuickRows::Orders).columns;
    // A volume is written in lots only if it is a whole multiple of 1000, and this is decided for
    // each column by itself. Of 1500 ordered and 1000 filled, the list says 1500股 ordered, 500股
    // open and 1 matched. The notice of the fill follows the same rule, but names the lot as 张.
    const struct {
        int volume, filled;
        CString ordered, open, matched, notice;
    } kCases[] = {{300, 100, "300股", "200股", "100股", "100股 20.5元"},
                  {1000, 1000, "1", "0", "1", "1张 20.5元"},
                  {1500, 1000, "1500股", "500股", "1", "1张 20.5元"},
                  {2000, 500, "2", "1500股", "500股", "500股 20.5元"}};
    // The lowest double lets the first row pass, whatever its key is.
    double before = std::numeric_limits<double>::lowest();
    for (const auto& [volume, filled, ordered, open, matched, notice] : kCases) {
        const COrder order{.DealType = Lm_DEAL::Emerging,
                           .TT = Lm_TT::Emerging,
                           .ProdID = "7501.TW",
                           .Price = 20.5,
                           .Vol = volume,
                           .ETT = true,
                           .OrderNo = "A0007",
                           .MatchVol = filled,
                           .FillVol = filled,
                           .ReportFlags = orderreport::Fill};
        const auto read = [&](int column) { return columns[column].read(order, 0).text; };
        EXPECT_EQ(std::tuple(read(kOrdered), read(kOpen), read(kMatched)), std::tuple(ordered, open, matched));
        EXPECT_TRUE(GetReportContent(order).order.ends_with(notice)) << GetReportContent(order).order;
        const double key = columns[kOrdered].read(order, 0).number.value();
        // The exchange returns the former key and stores the new one, so each key is compared with
        // that of the row before. They have to grow with 300, 1000, 1500 and 2000 shares, though
        // the texts are in mixed units: by text or bare number, 2 lots would stand before 300
        // shares.
        EXPECT_GT(key, std::exchange(before, key)) << volume;
    }
}

TEST(OrderPrices, AreToldWhereverTheOrderStandsAtOne)
{
    constexpr int kPrice = 6;
    const auto read = GetQuickQuery(AccountKind::Securities, QuickRows::Orders).columns[kPrice].read;
    // A price is shown where the order has one, and the name of the price type where it has none.
    // So LimitUp gives 63.5 if that is known and its name if the price is 0, while a market order
    // gives its name even if a price of 58 is set. For a spread 0 is a real price, as the
    // difference of two legs may be nothing.
    const std::tuple<Lm_TT, Lm_PT, double, CString> cases[] = {
        {Lm_TT::Regular, Lm_PT::Limit, 58, "58.0"},
        {Lm_TT::Regular, Lm_PT::LimitUp, 63.5, "63.5"},
        {Lm_TT::Regular, Lm_PT::LimitUp, 0, CTradeFormatUtil::GetPriceTypeString(Lm_PT::LimitUp)},
        {Lm_TT::Regular, Lm_PT::Market, 58, CTradeFormatUtil::GetPriceTypeString(Lm_PT::Market)},
        {Lm_TT::Futures, Lm_PT::Market, 0, CTradeFormatUtil::GetPriceTypeString(Lm_PT::Market)},
        {Lm_TT::FuturesSpread, Lm_PT::Limit, 0, "0.0"}};
    for (const auto& [type, kind, price, shown] : cases) {
        COrder order;
        order.TT = type;
        order.PT = kind;
        order.Price = price;
        order.PriceDP = 1;
        EXPECT_EQ(read(order, 0).text, shown);
    }
}

// The page that comes with the program.
TEST_F(QuickReport, APageShowsQuotesFormsAndOrders)
{
    GetFrame().SetWindowPlacement({.normal = {0, 0, 1280, 800}});
    // Without the bars for orders and reports the page has the window to itself, and the form that
    // is found later is surely that of the page.
    CFrameTrading::Of(GetFrame())->GetTradePaneManager().ShowBar(CTradePaneManager::Bar::Order, false);
    CFrameTrading::Of(GetFrame())->GetTradePaneManager().ShowBar(CTradePaneManager::Bar::Report, false);
    Frame().OpenLink("page://[Kyro.RCFILE]\\TRADE");
    input::Settle();
    auto& view = dynamic_cast<CPageViewWnd&>(*Frame().GetActiveChildDocument()->GetContentWindow());
    std::vector<CPaneFrame*> frames = view.GetPaneFrames();
    ASSERT_EQ(frames.size(), 4U);
    CPaneWnd& quotes = *frames[0]->GetCurrentPaneWnd();
    // The pane has a symbol of its own once it has loaded. Waiting for that first keeps it from
    // being confused with the one chosen next.
    ASSERT_TRUE(Await([&] { return !quotes.GetSymbolId().empty(); }));
    auto& forms = dynamic_cast<CQuickReportPaneWnd&>(*frames[2]->GetCurrentPaneWnd());
    quotes.SelectSymbol("2317.TW", nullptr);
    EXPECT_TRUE(Await([&] { return forms.GetOrderTabs()->GetForm()->GetOrder().ProdID == "2317.TW"; }));
    EXPECT_EQ(frames[1]->GetCurrentPaneWnd()->GetSymbolId(), "2317.TW");
    CWnd& symbol = *forms.GetOrderTabs()->GetForm()->GetDlgItem(CMiniTradeBase::Symbol);
    symbol.SetFocus();
    dynamic_cast<CEdit&>(symbol).SelectAll();
    input::Type("2454");
    // The page turns to the new symbol while he types, and this must not take the keyboard out of
    // the box in which he is typing.
    EXPECT_TRUE(symbol.HasFocus());
    EXPECT_TRUE(Await([&] { return frames[1]->GetCurrentPaneWnd()->GetSymbolId() == "2454.TW"; }));
    Order("2330.TW", Lm_BS::Buy, 1000);
    input::Settle();
    input::SavePicture(Frame(), "quick-page");

    // The page learns of the first leg, and does not give it back as an order of its own.
    ASSERT_TRUE(forms.GetOrderTabs()->SelectDeal(Lm_DEAL::FuturesM));
    const CMiniTradeBase& spread = *forms.GetOrderTabs()->GetForm();
    // Writing the first leg makes the page turn to that contract. If the page offered it to the
    // form like a chosen symbol, the tabs would change to the form for a single future and the
    // second leg would be lost.
    for (const auto& [leg, code] : {std::pair(CMiniTradeBase::Symbol, "FITXN*1"), {CMiniTradeBase::Symbol2, "FITXN*2"}})
        spread.GetDlgItem(leg)->SetWindowText(code);
    EXPECT_EQ(forms.GetOrderTabs()->GetForm(), &spread);
    EXPECT_EQ(spread.GetOrder().ProdID2, GetKey("FITXN*2.TF").GetReadID());
}

// He may be about to send what they show.
TEST_F(QuickReport, OrderFormsDoNotFollowAPageThatChangesByItself)
{
    Frame().OpenLink("page://[Kyro.RCFILE]\\TRADE");
    input::Settle();
    auto& view = dynamic_cast<CPageViewWnd&>(*Frame().GetActiveChildDocument()->GetContentWindow());
    const std::vector<CPaneFrame*> frames = view.GetPaneFrames();
    auto& chart = dynamic_cast<CTickPaneWnd&>(*frames[1]->GetCurrentPaneWnd());
    COrderTabs& forms = *dynamic_cast<CQuickReportPaneWnd&>(*frames[2]->GetCurrentPaneWnd()).GetOrderTabs();
    CTradeBar& bar = *CFrameTrading::Of(Frame())->GetVisibleTradeBar();
    const auto getOrders = [&] {
        return std::pair(forms.GetForm()->GetOrder().ProdID, bar.GetActiveTradeDlg()->GetOrder().ProdID);
    };
    // The setting and the chart's syncTradeBar are both turned on, so that a chosen symbol reaches
    // the form of the page and that of the bar. The first check shows that this path works;
    // without it the second one could pass just because nothing is connected.
    DealMgr()->GetTradeSetting().m_dwPriceToOrder = 1;
    chart.GetModeData()->syncTradeBar = true;
    chart.TakeChosenSymbol("2317.TW");
    EXPECT_EQ(getOrders(), std::pair(CString("2317.TW"), CString("2317.TW")));

    CTickModeData settings = *chart.GetModeData();
    // Now the chart changes its symbol by itself. The quotes have to go with it, while both forms
    // keep 2317, which he chose himself.
    settings.symbolRotate = true;
    settings.symbolCycleTime = 1;
    chart.ApplyModeSetting(settings);
    EXPECT_TRUE(Await([&] { return chart.GetSymbolId() != "2317.TW"; }));
    EXPECT_EQ(frames[0]->GetCurrentPaneWnd()->GetSymbolId(), chart.GetSymbolId());
    EXPECT_EQ(getOrders(), std::pair(CString("2317.TW"), CString("2317.TW")));
}

TEST_F(QuickReport, WhatHeHasBegunInOneFormOutlastsACodeThatHeTypesInAnother)
{
    Frame().OpenLink("page://[Kyro.RCFILE]\\TRADE");
    input::Settle();
    auto& view = dynamic_cast<CPageViewWnd&>(*Frame().GetActiveChildDocument()->GetContentWindow());
    dynamic_cast<CTickPaneWnd&>(*view.GetPaneFrames()[1]->GetCurrentPaneWnd()).GetModeData()->syncTradeBar = true;
    DealMgr()->GetTradeSetting().m_dwPriceToOrder = 1;
    COrderTabs& ofPage = *FindVisible<COrderTabs>(Frame());
    CTradeBar& bar = *CFrameTrading::Of(Frame())->GetVisibleTradeBar();
    // Goes to one field of a form, types there and lets the program finish its work, since the
    // other form is told of a new symbol by messages.
    const auto type = [](CMiniTradeBase& form, CMiniTradeBase::Control field, const CString& text) {
        form.GoTo(field);
        input::Type(text);
        input::Settle();
    };
    const auto getProduct = [&ofPage] { return ofPage.GetForm()->GetOrder().ProdID; };
    // The price is left out of the comparison, because it may still be filled in from a quote
    // after he has stopped typing. Product, side and volume change only by his hand or by a symbol
    // from elsewhere, and that is what is tested.
    const auto describe = [](const CMiniTradeBase& form) {
        const COrder order = form.GetOrder(); // a price may still be offered
        return std::tuple(order.ProdID, order.BS, order.Vol);
    };
    type(*bar.GetActiveTradeDlg(), CMiniTradeBase::Symbol, "2330");
    EXPECT_EQ(getProduct(), "2330.TW") << "nothing has been begun there";

    using Step = std::pair<CMiniTradeBase::Control, const char*>;
    // Four ways to begin an order, each enough by itself to hold the form: a volume, a price, a
    // symbol, or a click on a side. The empty text marks the last one, which is clicked and not
    // typed.
    for (const auto& [field, text] : {Step{CMiniTradeBase::Volume, "2"},
                                      {CMiniTradeBase::Price, "37"},
                                      {CMiniTradeBase::Symbol, "2303"},
                                      {CMiniTradeBase::Sell, ""}}) {
        // Turning the page himself brings the form back to 2317 even if something was begun in it.
        // This also gives each round the same start, as the round before has left its input there.
        ASSERT_TRUE(Frame().GetSymbolInput().ProcessSymbolInput("2317"));
        EXPECT_EQ(getProduct(), "2317.TW") << "he has turned the page";
        if (*text) type(*ofPage.GetForm(), field, text);
        else input::Click(*ofPage.GetForm()->GetDlgItem(field), {5, 5});
        const auto begun = describe(*ofPage.GetForm());
        // The form of the bar first goes to a future and then back to a stock, so that neither
        // another kind of deal nor the same kind may disturb what was begun in the page.
        for (const auto& [deal, code] : {std::pair(Lm_DEAL::Futures, "FITXN*1"), {Lm_DEAL::Stock, "2454"}}) {
            ASSERT_TRUE(bar.ChangeTrade(deal));
            type(*bar.GetActiveTradeDlg(), CMiniTradeBase::Symbol, code);
            EXPECT_EQ(describe(*ofPage.GetForm()), begun) << text << " " << code;
        }
    }

    // The same rule the other way round: what is begun in the bar outlasts a code typed in the
    // page.
    type(*bar.GetActiveTradeDlg(), CMiniTradeBase::Volume, "6");
    const auto begun = describe(*bar.GetActiveTradeDlg());
    type(*ofPage.GetForm(), CMiniTradeBase::Symbol, "2409");
    EXPECT_EQ(describe(*bar.GetActiveTradeDlg()), begun);

    ofPage.GetForm()->SetSide(Lm_BS::Buy);
    type(*ofPage.GetForm(), CMiniTradeBase::Volume, "1");
    // The form needs a price before it can send, and the price comes with the quote some time
    // after the symbol.
    ASSERT_TRUE(Await([&] { return ofPage.GetForm()->GetOrder().Price > 0; }));
    input::During({[] { input::PressKey(VK_RETURN); }},
                  [&] { dynamic_cast<CButton&>(*ofPage.GetForm()->GetDlgItem(CMiniTradeBase::Send)).Click(); });
    EXPECT_EQ(ofPage.GetForm()->GetTrouble(), "");
    ASSERT_EQ(QueryOrders(AccountKind::Securities).size(), 1U);
    input::Settle();
    type(*bar.GetActiveTradeDlg(), CMiniTradeBase::Symbol, "2330");
    // Once the order is sent, the form holds nothing that he has begun and follows the other one
    // again, as it did at the start of the test.
    EXPECT_EQ(getProduct(), "2330.TW") << "that order has left";
}

TEST_F(QuickReport, OrderFormsFollowThePageAndSend)
{
    Show(Data::kOrderEntry, Data::Both);
    ASSERT_NE(Pane().GetOrderTabs(), nullptr);
    GetKey("2317.TW");
    SendMessage(Pane().GetSafeHwnd(), WM_PAGESYMBOL("2317.TW", PageSymbol::Offer));
    CMiniTradeBase& form = *Pane().GetOrderTabs()->GetForm();
    EXPECT_EQ(form.GetOrder().ProdID, "2317.TW");
    input::SavePicture(Frame(), "quick-entry");
    bool sawLimits = false;
    // The command opens a dialog and does not return until it is closed. So its title is read in a
    // step, which then leaves it with Escape.
    input::During({[&] {
                      sawLimits = GetActiveWindow()->GetWindowText() == CString(text::SafetyLimitsTitle);
                      input::PressKey(VK_ESCAPE);
                  }},
                  [&] { Pane().ExecuteCommand(cmd::LimitOrderForms); });
    EXPECT_TRUE(sawLimits);

    // Printed alone, it says in its middle that it can't be.
    const CSize size = Pane().GetClientRect().Size();
    CMemDC sheet(size);
    Pane().PrintDraw(sheet, 1);
    // The rectangle starts inside out, with its left edge at the width and its right edge at 0, so
    // the first pixel found sets its edges. Pixels count as ink if they differ from the corner at
    // 0,0. On an empty sheet the width stays negative and the check for more than 50 fails, as it
    // should.
    CRect ink{size.cx, size.cy, 0, 0};
    for (int y = 0; y < size.cy; ++y)
        for (int x = 0; x < size.cx; ++x)
            if (sheet.GetPixel({x, y}) != sheet.GetPixel({0, 0}))
                ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x), std::max(ink.bottom, y)};
    EXPECT_GT(ink.Width(), 50);
    // The text may lie up to 10 pixels off the middle in either direction.
    EXPECT_NEAR(ink.CenterPoint().x, size.cx / 2, 10);
    EXPECT_NEAR(ink.CenterPoint().y, size.cy / 2, 10);
    form.SetSide(Lm_BS::Buy);
    ASSERT_TRUE(Await([&] { return form.GetOrder().Price > 0; }));
    input::During({[] { input::PressKey(VK_RETURN); }},
                  [&] { dynamic_cast<CButton&>(*form.GetDlgItem(CMiniTradeBase::Send)).Click(); });
    ASSERT_EQ(QueryOrders(AccountKind::Securities).size(), 1U);
    EXPECT_EQ(QueryOrders(AccountKind::Securities)[0].ProdID, "2317.TW");
}

// The page is open before he logs in to trade, and after he has logged out.
TEST(QuickReportPage, FormsAndOrdersComeWithTheLoginToTrade)
{
    // The empty name starts the program without a login to trade. The fixture is not used here, as
    // the page has to be open before the login.
    CTestTrader trader("");
    trader.GetProgram().GetFrame().OpenLink("page://[Kyro.RCFILE]\\TRADE");
    input::Settle();
    auto& view =
        dynamic_cast<CPageViewWnd&>(*trader.GetProgram().GetFrame().GetActiveChildDocument()->GetContentWindow());
    const std::vector<CPaneFrame*> frames = view.GetPaneFrames();
    ASSERT_EQ(frames.size(), 4U);
    // These references are taken before the login and used until after the logout, so the test
    // also relies on the panes staying the same objects all that time.
    COrderTabs& forms = *dynamic_cast<CQuickReportPaneWnd&>(*frames[2]->GetCurrentPaneWnd()).GetOrderTabs();
    CQuickReportPane& report = *dynamic_cast<CQuickReportPaneWnd&>(*frames[3]->GetCurrentPaneWnd()).GetReport();
    // Whether the button for sending is enabled tells if the form has somebody who may trade.
    const auto canSend = [&] { return forms.GetForm()->GetDlgItem(CMiniTradeBase::Send)->IsWindowEnabled(); };
    EXPECT_FALSE(canSend());
    input::SavePicture(trader.GetFrame(), "quick-page-before");
    trader.LogIn("demo");
    input::Settle();
    EXPECT_TRUE(forms.SetOrder({.DealType = Lm_DEAL::Stock, .ProdID = "2330.TW"}));
    EXPECT_TRUE(canSend());
    EXPECT_TRUE(report.GetSelectedAccount());
    trader.LogOut();
    input::Settle();
    EXPECT_FALSE(canSend());
    EXPECT_FALSE(report.GetSelectedAccount());
}
} // namespace
