// Order entry as the customer meets it in the main window.
#include "bars/KYToolBar.h"
#include "bars/MainStatusBar.h"
#include "bars/MainToolBars.h"
#include "base/LoginInfo.h"
#include "exchange/HouseFeed.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyReport/Items.h"
#include "kyReport/StockTradeRec.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/SafetyRules.h"
#include "kyTrade/TradeCenter.h"
#include "kyUI/HtmlCtrl.h"
#include "menus/MainMenus.h"
#include "menus/SymbolMenu.h"
#include "pages/Doc.h"
#include "pages/PageTabBar.h"
#include "pages/PageViewWnd.h"
#include "pages/View.h"
#include "panes/PaneMessages.h"
#include "program/AppListKey.h"
#include "program/Customer.h"
#include "program/MiniMode.h"
#include "quote/QuoteGridWnd.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Frame.h"
#include "resources/commands/OrderEntry.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Tools.h"
#include "resources/commands/Trading.h"
#include "resources/dialogs/Login.h"
#include "resources/dialogs/OrderEntry.h"
#include "resources/edition/Language.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/SafetyLimits.h"
#include "services/KywMgr.h"
#include "services/MgrAlert.h"
#include "symbols/SymbolComboBox.h"
#include "testing/Boxes.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "tick/pane/TickPaneWnd.h"
#include "tick/pane/TickTitleWnd.h"
#include "tick/pane/ViewKinds.h"
#include "tick/prices/PVHAnalysisWnd.h"
#include "tick/views/TickFieldWnd.h"
#include "trade/book/SelectAccountDlg.h"
#include "trade/book/TradeBook.h"
#include "trade/book/TradeWindows.h"
#include "trade/buckets/BucketFloatDlg.h"
#include "trade/frame/FrameTrading.h"
#include "trade/frame/MenuHandlers.h"
#include "trade/frame/TradeBarPane.h"
#include "trade/login/MgrLm2.h"
#include "trade/mini/MiniTradeDlg.h"
#include "trade/mini/MiniTradeQuoteWnd.h"
#include "trade/notices/ActReportWnd.h"
#include "trade/notices/ReportDialogs.h"
#include "trade/reports/TradeReportCore.h"
#include "trade/testing/FindVisible.h"
#include "trade/testing/SlowAnswers.h"
#include "trade/testing/TestTrader.h"
#include "trade/views/QueryView.h"
#include "trade/views/TradeScreen.h"
#include "trade/views/ViewTrade.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"
#include "ui/Pointer.h"
#include "ui/Topmost.h"

namespace
{
using Bar = CTradePaneManager::Bar;

// Finds a control of the expected type by its id, starting at the active window. If the window
// itself has none, the search goes down into the dialog that is visible inside the Area control of
// the trade settings, so the same call reaches a control beside the tabs and one on the open page.
// When there is no further area it throws, so a wrong id or type ends the test with an exception
// instead of a null reference.
template <class Control>
Control& Item(ControlId<Control> id)
{
    for (CWnd* each = GetActiveWindow(); each;) {
        if (auto* const control = dynamic_cast<Control*>(each->GetDlgItem(id.value))) return *control;
        CWnd* const area = each->GetDlgItem(dialog::TradeSettings::Area.value);
        each = area ? FindVisible<CDialog>(*area) : nullptr;
    }
    throw std::logic_error("no such control");
}

// Id 1 is the desktop's standard id of the OK button, so this confirms whichever dialog is active.
void Agree() { Item(ControlId<CButton>{1}).Click(); }

// The common ground of these tests: a logged-in trader together with the main window at a fixed
// size. The helpers look up the frame, the bar and the form anew at each call, so they go on
// working after a restart or a change of page. A reference that a test keeps does not follow such
// a change.
class Entry : public testing::Test, public CTestTrader
{
protected:
    Entry() { Resize({1280, 720}); }

    // Bringing the window forward and letting the input settle belong to the resizing, because the
    // clicks and keys that follow go to the foreground window and to places computed from the new
    // layout.
    void Resize(CSize size)
    {
        Frame().SetWindowPlacement({.normal = {0, 0, size.cx, size.cy}});
        Frame().SetForegroundWindow();
        input::Settle();
    }
    CMainFrame& Frame() { return GetProgram().GetFrame(); }
    CFrameTrading& Trading() { return *CFrameTrading::Of(Frame()); }
    // The form that is active in the visible order bar. It needs a visible bar, since the result
    // is dereferenced unchecked: after a logout or a restart a test has to log in before it calls
    // this. Another market in the bar may mean another form, so don't keep the reference across
    // ChangeTrade.
    CMiniTradeBase& Form() { return *Trading().GetVisibleTradeBar()->GetActiveTradeDlg(); }
    // Stands for a click on a price in some quote, without the need for a table that shows it. It
    // fills a form and sends nothing; the result tells whether the price was taken.
    bool ClickPrice(const CString& symbol, int field)
    {
        return QuickOrderFromQuote(Frame(), GetKey(symbol), field, QuickOrder::Fill);
    }
    // Waits for the visible list of orders or fills to finish its query and to hold at least so
    // many rows, then returns it. The view is looked up again in each round, because the screen
    // may exchange it meanwhile. A query view has to come up within the waiting time, for the
    // pointer is dereferenced at the end.
    CQueryView& AwaitRows(int count)
    {
        CQueryView* view = nullptr;
        EXPECT_TRUE(Await([&] {
            view = FindVisible<CQueryView>(Frame());
            return view && !view->IsQuerying() && view->GetReport().GetRowCount() >= count;
        }));
        return *view;
    }
};

// Follows one order from the table through the form and the confirmation to the brokerage. The
// values are read from the form before anything is sent, and the order that arrives must equal
// them although another price is clicked while the confirmation stands.
TEST_F(Entry, ADoubleClickInTheQuoteTableFillsTheBarAndTheKeysSendWhatItShows)
{
    CQuoteGridWnd* grid = nullptr;
    ASSERT_TRUE(Await([&] { return (grid = FindVisible<CQuoteGridWnd>(Frame())) != nullptr; }));
    // The column is searched by its field rather than fixed by number, so the test holds for
    // another arrangement of the table. If the field were missing, the index would end at the
    // column count.
    int column = 0;
    while (column < grid->GetColumnCount() && grid->GetColumnField(column) != field::BestBid)
        ++column;
    const double bid = COrderUtil::GetPrice(GetKey("2330.TW"), field::BestBid);
    ASSERT_TRUE(Await([&] { // the table may get its quote later
        input::DoubleClick(*grid, grid->GetCellRect(2, column).CenterPoint());
        return Form().GetOrder().Price == bid;
    }));
    // A figure in the volume field counts lots of 1000 shares, so "2" becomes 2000 in the order.
    input::Type("2");
    // A copy and no reference: the click under the confirmation fills the same form with 2317, and
    // the comparison below needs what stood there when he pressed Enter.
    const COrder shown = Form().GetOrder();
    EXPECT_EQ(std::tuple(shown.ProdID, shown.BS, shown.Vol), std::tuple("2330.TW", Lm_BS::Buy, 2000));
    input::SavePicture(Frame(), "entry-1280");

    // What is clicked under the confirmation is his next order.
    input::During({[&] { ClickPrice("2317.TW", field::BestAsk); },
                   [&] { FindVisible<CDialog>(Frame())->GetDlgItem(ControlId<CButton>{1})->Click(); }},
                  [] { input::PressKey(VK_RETURN); });
    // Exactly one order may arrive. Waiting for a list that isn't empty comes first, as the
    // confirmation can close before the order is listed; the exact count is checked after that.
    ASSERT_TRUE(Await([&] { return !QueryOrders(AccountKind::Securities).empty(); }));
    const std::vector<COrder> got = QueryOrders(AccountKind::Securities);
    ASSERT_EQ(got.size(), 1U);
    EXPECT_EQ(std::tuple(got[0].ProdID, got[0].BS, got[0].Vol, got[0].Price),
              std::tuple(shown.ProdID, shown.BS, shown.Vol, shown.Price));
    Resize({1920, 1080});
    input::SavePicture(Frame(), "entry-1920");
}

// Else his next keys would change the order.
TEST_F(Entry, AClickThatClosesAListOfTheBarTakesTheKeyboardFromIt)
{
    CQuoteGridWnd* grid = nullptr;
    ASSERT_TRUE(Await([&] { return (grid = FindVisible<CQuoteGridWnd>(Frame())) != nullptr; }));
    ASSERT_TRUE(ClickPrice("2330.TW", field::BestAsk));
    // The whole order as XML, so the comparison below notices a change in whichever field the
    // stray keys might reach, not just in the credit box.
    const CString before = Form().GetOrder().GetXML();
    auto& credit = dynamic_cast<CComboBox&>(*Form().GetDlgItem(CMiniTradeBase::Credit));
    CWnd& reports = *Trading().GetTradePaneManager().GetPane(Bar::Report);
    // One place lies in another docked pane and one in the page, so the list has to give up the
    // keyboard to both kinds of neighbour.
    const std::pair<CWnd*, CPoint> places[] = {{&reports, {60, 6}}, {grid, grid->GetCellRect(2, 1).CenterPoint()}};
    for (const auto& [clicked, at] : places) {
        input::Click(credit, {5, 5});
        ASSERT_TRUE(credit.IsDropped());
        input::Click(*clicked, at);
        input::Settle();
        EXPECT_FALSE(credit.IsDropped());
        // Down would choose the next entry if the closed list still had the keyboard, and "5"
        // would become a volume if the keyboard had gone back to that field. An unchanged order
        // rules out both.
        input::PressKey(VK_DOWN);
        input::Type("5");
        EXPECT_EQ(Form().GetOrder().GetXML(), before);
    }
}

// He means a page's number, and it became a quantity.
TEST_F(Entry, WhatHeTypesBehindAClickBesideTheFieldsOfAFormIsNoVolume)
{
    // A place beside the fields that gets clicked. The flag marks places that belong to the form,
    // such as the title of its own bar: a click there leads back to the symbol field even when the
    // bar isn't worked by keys.
    struct Place {
        const char* name;
        CWnd& window;
        CPoint at;
        bool isOfForm = false;
    };
    // A foreign window, which takes the foreground in half of the rounds. The click then also has
    // to bring the form's window back, and that must not return the keyboard to the volume field.
    CWnd other;
    other.Create({.rect = {0, 0, 90, 60}, .style = WS_VISIBLE});
    // Runs all places against one form, each once straight from the volume field and once by way
    // of the other window. A round begins with a "1" in the volume, clicks the place, types "10"
    // and then looks where the keyboard is and what the volume holds.
    const auto check = [&](CMiniTradeBase& form, const std::vector<Place>& places, bool byKeys = false) {
        const CWnd& code = *form.GetDlgItem(CMiniTradeBase::Symbol);
        CWnd& window = *form.GetTopLevel();
        for (const Place& place : places) {
            for (const bool comesBack : {false, true}) {
                SCOPED_TRACE(Format("%s, by keys: %d, from another window: %d", place.name, byKeys, comesBack));
                window.SetForegroundWindow();
                input::Settle();
                input::Click(*form.GetDlgItem(CMiniTradeBase::Volume), {5, 5});
                // The click chooses the field as the customer does, and GoTo then puts the form
                // into the state for entering a volume, so each round begins alike whatever the
                // round before has left behind.
                form.GoTo(CMiniTradeBase::Volume);
                input::Type("1");
                if (comesBack) other.SetForegroundWindow();
                input::Settle();
                input::Click(place.window, place.at);
                window.SetForegroundWindow(); // as the desktop does then
                input::Settle();
                input::Type("10");
                // The ground is recognised by address: its place names the form itself as the
                // window.
                const bool isGround = &place.window == &form; // there he means nothing
                // The symbol field has the keyboard after a click on a place of the form, or on a
                // foreign place while the bar is worked by keys. For the refresh button that means
                // no in the first pass and yes in the second, for the title of the bar yes in
                // both. After a click on the ground the focus stays somewhere in the form, but not
                // in the symbol field.
                EXPECT_EQ(code.HasFocus(), !isGround && (byKeys || place.isOfForm));
                EXPECT_TRUE(!isGround || HoldsFocus(form));
                // Had the keys gone on into the volume, it would read "110", or "10" if the first
                // figure was replaced. Both contain "10", so one search covers them.
                EXPECT_EQ(form.GetDlgItem(CMiniTradeBase::Volume)->GetWindowText().find("10"), CString::npos);
            }
        }
    };
    CTradePaneManager& bars = Trading().GetTradePaneManager();
    CWnd& pages = *Frame().GetStatusBar().GetDlgItem(statuspane::Tabs);
    CKYToolBar& tools = Frame().GetToolBars().GetBar(CMainToolBars::Bar::Standard);
    const CPoint refresh = tools.GetItemRect(cmd::Refresh).CenterPoint();
    // A rectangle at the origin would mean that the button isn't on the bar, and the clicks below
    // would test nothing.
    ASSERT_NE(refresh, CPoint());
    // The second pass turns the keyboard bar on and leaves it on. The forms on the page and in the
    // small window are checked afterwards in that state, yet without the byKeys expectation, since
    // they aren't the bar.
    for (const bool byKeys : {false, true}) {
        if (byKeys) Frame().ExecuteCommand(cmd::KeyboardOrderBar);
        check(Form(),
              {{"tab of the open page", pages, {20, 8}},
               {"button", tools, refresh},
               {"title of the reports", *bars.GetPane(Bar::Report), {60, 6}},
               {"title of the bar", *bars.GetPane(Bar::Order), {60, 6}, true},
               {"ground of the form", Form(), {2, 2}}},
              byKeys);
    }

    ASSERT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\TRADE"));
    input::Settle();
    CMiniTradeBase& form = *FindVisible<COrderTabs>(Frame())->GetForm();
    check(form, {{"tab of the form's page", pages, {20, 8}}, {"ground of the page's form", form, {2, 2}}});

    ASSERT_TRUE(CTradeWindows::Get().Open(TradeWindow::MiniOrder, Frame()));
    input::Settle();
    // The small order window has quotes of its own above the forms. Tab, name, quote and title
    // count as its own places, so a click on them must lead to the symbol.
    auto& mini = dynamic_cast<CMiniTradeDlg&>(*CTradeWindows::Get().Find(TradeWindow::MiniOrder));
    const CPaneFrame& quotes = *mini.GetQuotes().GetPlace();
    const auto& pane = dynamic_cast<CMiniTradeQuoteWnd&>(*quotes.GetCurrentPaneWnd());
    check(*mini.GetForms().GetForm(),
          {{"open tab", quotes.GetTabBar(), {20, 8}, true},
           {"name", pane.GetTitleWnd(), {20, 8}, true},
           {"quote", *pane.GetContainer().GetShownViews().front(), {20, 20}, true},
           {"title of the window", mini, {60, 6}, true}});
    other.DestroyWindow();
}

// He takes back a figure, or sends what he has entered.
TEST_F(Entry, WhatHeMeansForHisNumberBehindAPressBesideItActsNowhereInThePage)
{
    // No confirmation may stand in the way here. An Enter that reached a form would then send at
    // once, and the count of orders below would show it.
    OrderUnasked();
    COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    Send(order);
    ASSERT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\TRADE"));
    auto& reports = *FindVisible<CTradeReportCore>(Frame());
    ASSERT_TRUE(Await([&] { return reports.GetOrders().FindRow(order.OID) >= 0; }));
    CWnd& list = reports.GetOrdersReport();
    // Marks the order in the list, which makes it the target of a Delete that goes astray.
    const auto mark = [&] {
        input::Click(list, reports.GetOrdersReport().GetRowRect(0).CenterPoint());
        input::Settle();
    };
    CKYToolBar& tools = Frame().GetToolBars().GetBar(CMainToolBars::Bar::Standard);
    const auto refresh = [&] { input::Click(tools, tools.GetItemRect(cmd::Refresh).CenterPoint()); };
    // Ctrl+2 and Ctrl+1 turn to the second page and back, so the list with the marked order is on
    // the screen again when the keys come.
    const auto lookAtOtherPage = [] {
        for (const int page : {'2', '1'})
            input::PressKey(page, {.control = true}), input::Settle();
    };
    // Once with the bar docked at the bottom and once with no dock side. Floating, the bar is a
    // window of its own, and the press on the main window changes the foreground as well.
    for (const std::optional<DockSide> place : {std::optional(DockSide::Bottom), {}}) {
        Trading().GetTradePaneManager().DockTradePane(Bar::Order, place);
        input::Settle();
        for (const std::function<void()>& press : {std::function<void()>(refresh), {lookAtOtherPage}}) {
            mark();
            Form().LeadTo(CMiniTradeBase::Volume);
            input::Type("15");
            press();
            Frame().SetForegroundWindow(); // as the desktop does then
            input::Settle();
            // Delete would cancel the marked order, and the three Enters would send an order from
            // whichever form had got the keyboard. So the order must still be working and must
            // still be the only one.
            for (const int key : {VK_DELETE, VK_RETURN, VK_RETURN, VK_RETURN})
                input::PressKey(key);
            AwaitAnswers();
            EXPECT_TRUE(QueryOrder(order).IsWorking);
            EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 1U);
        }
    }
    // The same for a number begun in the symbol box. Afterwards the row is marked and deleted with
    // nothing in between, and that does cancel the order; it proves that Delete works here and
    // that the earlier ones failed for the right reason.
    mark();
    input::Click(*Frame().GetSymbolInput().FindSymbolEdit(), {20, 10});
    input::Type("23");
    lookAtOtherPage();
    input::PressKey(VK_DELETE);
    AwaitAnswers();
    EXPECT_TRUE(QueryOrder(order).IsWorking);
    mark();
    input::PressKey(VK_DELETE);
    AwaitAnswers();
    EXPECT_FALSE(QueryOrder(order).IsWorking);
}

// By Escape he means to take something back, and comes to the form of the page.
TEST_F(Entry, WhoTypesANumberAndLeavesTheReportsOrTheSymbolBoxByEscapeSendsNoOrderOfThePage)
{
    OrderUnasked();
    ASSERT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\TRADE"));
    CTradePaneManager& bars = Trading().GetTradePaneManager();
    bars.ShowBar(Bar::Report, true);
    input::Settle();
    CMiniTradeBase& ofPage = *FindVisible<COrderTabs>(Frame())->GetForm();
    // The form of the page gets a complete order, so that one Enter too many would really send
    // something. With an empty form the test would pass for nothing.
    ofPage.SetOrder(MakeOrder("2317.TW", Lm_BS::Buy, 1000));
    input::Click(*ofPage.GetDlgItem(CMiniTradeBase::Volume), {5, 5});
    const auto& reports = *FindVisible<CTradeReportCore>(*bars.GetPane(Bar::Report));
    // Two ways out of the bar's volume field, both ending in a field that Escape leaves: the query
    // button of the reports and the symbol box with a figure begun in it.
    const std::function<void()> ways[] = {
        [&] {
            input::Click(*reports.GetDlgItem(CTradeReportCore::kQuery.value), {5, 5});
        },
        [this] {
            input::Click(*Frame().GetSymbolInput().FindSymbolEdit(), {20, 10}), input::Type("2");
        },
    };
    for (const auto& turnElsewhere : ways) {
        Form().LeadTo(CMiniTradeBase::Volume);
        input::Type("3");
        turnElsewhere();
        input::Settle();
        input::PressKey(VK_ESCAPE);
        input::Settle();
        // Escape does bring the keyboard to the page's form, where the prepared order stands. The
        // Enters that follow therefore reach it and still must send nothing, even when pressed
        // three times.
        EXPECT_TRUE(HoldsFocus(ofPage));
        for (int times = 0; times < 3; ++times)
            input::PressKey(VK_RETURN);
        AwaitAnswers();
        EXPECT_TRUE(QueryOrders(AccountKind::Securities).empty());
    }
}

// Else the code would go to the page's own form, and he would buy there what he wants to sell.
TEST_F(Entry, TheBarThatIsWorkedByKeysKeepsThemWhileHeTurnsPages)
{
    Frame().ExecuteCommand(cmd::KeyboardOrderBar);
    input::Settle();
    auto& page = dynamic_cast<CPageViewWnd&>(*Frame().GetActivePageView()->GetContentWindow());
    // The second pane of the page becomes the active one, so that the page has a place of its own
    // that could claim the keyboard when it is turned.
    ASSERT_TRUE(page.ActivatePaneFrameOf(*page.GetPaneFrame(1)));
    // F5 sets the side to sell, then the text goes wherever the keyboard is. The product and the
    // side are read from the bar, so keys that went to the page would leave them wrong.
    const auto sell = [this](const CString& typed) {
        input::Settle();
        input::PressKey(VK_F1 + 4);
        input::Type(typed);
        const COrder order = Form().GetOrder();
        EXPECT_EQ(std::pair(order.ProdID, order.BS), std::pair(CString("2330.TW"), Lm_BS::Sell));
    };
    // First the code is typed and then, after each change of page, a number. Those numbers must
    // not replace the code: the product stays 2330.TW, and the last one, 545, is found as the
    // price.
    sell("2330");
    ASSERT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\TRADE"));
    sell("540");
    ASSERT_TRUE(Trading().ShowViewOf(Lm_DEAL::Stock, ViewKind::Query)); // it has no place there
    ASSERT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\TRADE"));
    sell("545");
    EXPECT_EQ(Form().GetOrder().Price, 545);
    EXPECT_TRUE(HoldsFocus(*Trading().GetTradePaneManager().GetPane(CTradePaneManager::Bar::Order)));
}

// Each case offers the same price of 100, so side and session can come from the field alone: bids,
// the last price and the low buy, asks sell, the limit-up price leaves the side open, and the
// odd-lot fields also switch to odd lots.
TEST_F(Entry, APriceMeansItsSideAndItsSessionWhereverItStands)
{
    // Stands in for a form: it keeps the order that the link hands over, so the result can be read
    // without a window.
    struct Target final : IQuoteTradeTarget {
        bool TakeOrder(COrder order) override
        {
            taken = std::move(order);
            return true;
        }
        COrder taken;
    } target;
    GetKey("2330.TW");
    using enum Lm_BS;
    const std::tuple<int, Lm_BS, Lm_TT> cases[] = {{field::Low, Buy, Lm_TT::Regular},
                                                   {field::Price, Buy, Lm_TT::Regular},
                                                   {Level(field::BidPrice, 4), Buy, Lm_TT::Regular},
                                                   {Level(field::AskPrice, 4), Sell, Lm_TT::Regular},
                                                   {field::BestAsk, Sell, Lm_TT::Regular},
                                                   {field::LimitUp, None, Lm_TT::Regular},
                                                   {field::OddPrice, Buy, Lm_TT::OddLot},
                                                   {field::OddAskPrice, Sell, Lm_TT::OddLot}};
    for (const auto& [field, side, type] : cases) {
        ASSERT_TRUE(CQuoteTradeLink::OnQuoteField(target, {.symbol = "2330.TW", .field = field, .price = 100}));
        EXPECT_EQ(std::pair(target.taken.BS, target.taken.TT), std::pair(side, type)) << field;
    }
}

// Takes one symbol of each market from a click through Enter to the list, and compares the row
// with what the form showed. All markets are set to buy on the ask first, so that one expectation
// for the side fits every case.
TEST_F(Entry, EachMarketGoesFromItsQuoteToItsListOfFills)
{
    ASSERT_TRUE(Await([] { return StockMgr()->arrOption.LookupFromTargetID("TXO00.TF") != nullptr; }));
    // The option is taken from the middle of the strikes of the first month, as the listed
    // contracts aren't known beforehand. The table of options must have arrived, hence the wait
    // above.
    const COptSymbolList month = StockMgr()->arrOption.LookupFromTargetID("TXO00.TF")->months[0];
    const CString option = month.GetOptSymbolInfo(month.GetStrikes()[month.GetStrikes().size() / 2], true)->symbol;
    CTradePriceSetting& setting = DealMgr()->GetTradeSetting();
    OrderUnasked();
    for (CTPSettingType& market : setting.m_Types)
        market.RTBSType = 1; // a click on the ask buys
    const std::tuple<CString, int, Lm_TT> cases[] = {{"2330.TW", field::BestAsk, Lm_TT::Regular},
                                                     {"2317.TW", field::OddAsk, Lm_TT::OddLot},
                                                     {"FIMTXN*1.TF", field::BestAsk, Lm_TT::Futures},
                                                     {option, field::BestAsk, Lm_TT::Options},
                                                     {"7502.TW", field::BestAsk, Lm_TT::Emerging},
                                                     {"00005.HK", field::BestAsk, Lm_TT::Overseas}};
    for (const auto& [symbol, field, type] : cases) {
        SCOPED_TRACE(symbol);
        Frame().GetWorkspaces().SwitchWorkspace(0);
        ASSERT_TRUE(ClickPrice(symbol, field));
        input::Settle(); // odd lots have a window of their own, which comes to the front
        // For odd lots the order is in a form of another window, so the form is looked up there;
        // the other markets use the bar.
        CDialog* const oddLots = type == Lm_TT::OddLot ? CTradeWindows::Get().Find(TradeWindow::OddLotOrder) : nullptr;
        CMiniTradeBase& form = oddLots ? *FindVisible<CMiniTradeBase>(*oddLots) : Form();
        const COrder shown = form.GetOrder();
        EXPECT_EQ(std::pair(shown.BS, shown.TT), std::pair(Lm_BS::Buy, type));
        input::PressKey(VK_RETURN);
        // An empty trouble text means that the form accepted the order. Asking now gives a plain
        // reason on failure, where the wait for the list would merely run out.
        ASSERT_EQ(form.GetTrouble(), "");
        // The window for odd lots is put away, and the main window comes forward again, so that
        // the next round's keys don't end up in it.
        if (oddLots) oddLots->ShowWindow(false);
        Frame().SetForegroundWindow();
        // An odd lot is looked for in the list of orders, the other kinds in the list of fills.
        ASSERT_TRUE(Trading().ShowViewOf(GetDealType(type), type == Lm_TT::OddLot ? ViewKind::Query : ViewKind::Match));
        COrder listed;
        // The rows are read until there is no order at the index, and the last one of the same
        // kind is kept. Its volume stays 0 until a row matches, so the wait goes on while the list
        // is still empty or being renewed.
        ASSERT_TRUE(Await([&] {
            CQueryView& view = *FindVisible<CQueryView>(Frame());
            for (int row = 0; view.GetRowOrder(row); ++row)
                if (view.GetRowOrder(row)->TT == shown.TT) listed = *view.GetRowOrder(row);
            return listed.Vol > 0;
        }));
        EXPECT_EQ(std::tuple(listed.ProdName, listed.BS, listed.TT, listed.Vol, listed.Price),
                  std::tuple(shown.ProdName, shown.BS, shown.TT, shown.Vol, shown.Price));
    }
    input::SavePicture(Frame(), "trade-screen-fills");
}

// A double click and the symbol menu both fill the bar, turn the linked symbol of the page and
// leave the keyboard in the volume field. With the keyboard bar, a later click into the table
// makes the next number a code.
TEST_F(Entry, ThePageFollowsTheSymbolOfAnOrderAndTheKeyboardStaysInTheBar)
{
    constexpr int kRow = 3; // of 2317
    CQuoteGridWnd* grid = nullptr;
    ASSERT_TRUE(Await([&] { return (grid = FindVisible<CQuoteGridWnd>(Frame())) != nullptr; }));
    const auto getLinked = [&] { return FindVisible<CSymbolComboBox>(Frame())->GetWindowText(); };
    // The click is repeated until the bar has the product, since the table may not have its rows
    // yet at the first try.
    ASSERT_TRUE(Await([&] {
        input::DoubleClick(*grid, grid->GetCellRect(kRow, 2).CenterPoint());
        return Form().GetOrder().ProdID == "2317.TW";
    }));
    EXPECT_EQ(getLinked(), "2317.TW");
    input::Settle();
    EXPECT_TRUE(Form().GetDlgItem(CMiniTradeBase::Volume)->HasFocus());

    // Building the menu for a symbol also sets what its commands act on, so the sell command right
    // after it concerns 2330.TW without the menu being opened.
    Frame().GetSymbolMenu().CreateSymbolMenuForStock(GetKey("2330.TW"));
    Frame().ExecuteCommand(cmd::Sell);
    EXPECT_EQ(getLinked(), "2330.TW");
    EXPECT_TRUE(Form().GetDlgItem(CMiniTradeBase::Volume)->HasFocus());

    // The keyboard bar keeps its keys through a click into the table, but a page's number is no quantity.
    Frame().ExecuteCommand(cmd::KeyboardOrderBar);
    // The same row twice: the first click changes the page's symbol and the second one doesn't.
    // The number must go to the symbol field in both cases, not just when a new symbol has
    // arrived.
    for (const int row : {kRow + 1, kRow + 1}) {
        Form().GoTo(CMiniTradeBase::Volume);
        input::Type("1");
        input::Click(*grid, grid->GetCellRect(row, 2).CenterPoint());
        input::Type("10");
        // The field reads exactly "10", so the typing replaced the old code, and the "1" of the
        // volume wasn't continued.
        EXPECT_EQ(Form().GetDlgItem(CMiniTradeBase::Symbol)->GetWindowText(), "10");
    }
    input::PressKey(VK_F1 + 1);
    EXPECT_EQ(std::pair(Form().GetOrder().BS, Form().GetOrder().OT), std::pair(Lm_BS::Buy, Lm_OT::Margin));

    // The menu that has brought it takes it back.
    EXPECT_TRUE(Frame().GetCommandFace(cmd::KeyboardOrderBar).checked);
    Frame().ExecuteCommand(cmd::KeyboardOrderBar);
    EXPECT_FALSE(Frame().GetCommandFace(cmd::KeyboardOrderBar).checked);
}

// A page hands its symbol to the bar if its pane has syncTradeBar set, and then too it leaves an
// order alone that is already for that symbol. Both are checked on two kinds of page.
TEST_F(Entry, APageGivesItsSymbolToTheBarWhenItIsToAndLeavesTheOrderForItAlone)
{
    DealMgr()->GetTradeSetting().m_dwPriceToOrder = 1;
    for (const SymbolPage page : {SymbolPage::Trend, SymbolPage::Analysis}) {
        SCOPED_TRACE(static_cast<int>(page));
        ASSERT_TRUE(Frame().GetSymbolInput().OpenSymbolPage("2317.TW", page));
        CPaneWnd* pane = nullptr;
        ASSERT_TRUE(Await([&] {
            pane = FindVisible<CPaneWnd>(Frame());
            return pane && pane->IsReady() && pane->GetSymbolId() == "2317.TW";
        }));
        // SendMessage returns after the pane has handled the message, so the bar can be read
        // straight away. The result is the product that the bar holds then.
        const auto turnTo = [&](const CString& symbol) {
            SendMessage(pane->GetSafeHwnd(), WM_SETSYMBOL(symbol));
            EXPECT_EQ(pane->GetSymbolId(), symbol);
            return Form().GetOrder().ProdID;
        };
        // Without the flag the bar keeps the product that it had, whatever that was; in the second
        // round this is the one left over from the first. With the flag it follows to 2303.TW.
        const CString before = Form().GetOrder().ProdID;
        EXPECT_EQ(turnTo("1101.TW"), before);
        pane->GetCurrentModeData()->syncTradeBar = true;
        EXPECT_EQ(turnTo("2303.TW"), "2303.TW");

        Frame().GetSymbolMenu().CreateSymbolMenuForStock(GetKey("2330.TW"));
        Frame().ExecuteCommand(cmd::Sell);
        // The page turns to the symbol for which a sale has just been prepared. Had the bar taken
        // the symbol anew, the side would be reset, so Sell must still stand there.
        EXPECT_EQ(turnTo("2330.TW"), "2330.TW");
        EXPECT_EQ(Form().GetOrder().BS, Lm_BS::Sell);
    }
}

// However late it comes: he sends what he has typed.
TEST_F(Entry, WhatHeHasBegunOutlastsAllThatTheProgramLearnsMeanwhile)
{
    DealMgr()->GetTradeSetting().m_dwPriceToOrder = 1;
    // The events that can arrive while he is typing. The last one hands the bar its own symbol
    // again, which must not count as a new one and clear the other fields.
    const std::pair<const char*, std::function<void()>> news[] = {
        {"the market's symbols", [] { CMarket::Get().OnSymbolsChanged(kExchTW); }},
        {"a line to the market that stands again", [this] { GetMarket().BreakLine(1); }},
        {"his accounts", [this] { RenewLogin(); }},
        {"his settings", [] { DealMgr()->SaveTradeSetting(); }},
        {"the settings of the window", [this] { SendMessage(Frame().GetSafeHwnd(), WM_RELOADSETTINGS()); }},
        {"the symbol of the page", [this] { Frame().GetSymbolInput().ShowSymbol(Form().GetOrder().ProdID); }},
    };
    for (const CString product : {"2330.TW", "FITXN*1.TF"}) {
        const CString symbol = GetKey(product).GetReadID();
        // The order serves only to look up the kind of deal for the symbol, so that the bar turns
        // to the right market before the typing begins.
        ASSERT_TRUE(Trading().GetVisibleTradeBar()->ChangeTrade(MakeOrder(symbol, Lm_BS::Buy, 1).DealType));
        // The volume is typed before the symbol, so a symbol that cleared the volume on arrival
        // would be noticed as well. The code goes in without its market: "2330.TW" is typed as
        // "2330".
        for (const auto& [field, text] : {std::pair(CMiniTradeBase::Volume, CString("6")),
                                          {CMiniTradeBase::Symbol, Left(symbol, Find(symbol, "."))},
                                          {CMiniTradeBase::Price, "541"}}) {
            Form().GoTo(field);
            input::Type(text);
        }
        input::Click(*Form().GetDlgItem(CMiniTradeBase::Buy), {5, 5});
        const CString begun = Form().GetOrder().GetXML();
        ASSERT_EQ(Form().GetOrder().ProdID, symbol);
        for (const auto& [what, learn] : news) {
            learn();
            // Some of the news has consequences that come later, such as fresh symbols or quotes.
            // The comparison waits until the feed has told everything, otherwise it would be made
            // too early and show nothing.
            EXPECT_TRUE(Await(house::HasToldAll));
            input::Settle();
            EXPECT_EQ(Form().GetOrder().GetXML(), begun) << what;
        }
    }
}

TEST_F(Entry, APriceInTheVolumesOfADayFillsTheBar)
{
    GetKey("2317.TW"); // its quote moves the rows once more when it comes after the trades
    ASSERT_TRUE(Frame().GetSymbolInput().OpenSymbolPage("2317.TW", SymbolPage::Trend));
    CTickPaneWnd* pane = nullptr;
    // The view can't be chosen before the pane is there and ready, so the choice is repeated until
    // it succeeds.
    ASSERT_TRUE(Await([&] {
        pane = FindVisible<CTickPaneWnd>(Frame());
        return pane && pane->ChooseView(tickview::PriceVolumeAnalysis);
    }));
    const auto& view = dynamic_cast<const CPVHAnalysisWnd&>(*pane->GetView(tickview::PriceVolumeAnalysis));
    CPoint at;
    // Looks for a row with trades by probing the client area every 8 pixels across and every 4
    // down. The rows appear when the trades come, so the size is read again and the search starts
    // over in each round. The point that was found stays in at and is used for the double click.
    ASSERT_TRUE(Await([&] {
        const CRect client = view.GetClientRect();
        for (at.y = 0; at.y < client.bottom; at.y += 4)
            for (at.x = 0; at.x < client.right; at.x += 8)
                if (const PriceRow* const row = view.HitTestPrice(at); row && row->traded.volume > 0) return true;
        return false;
    }));
    // Prices in the rows are hundredths: a row of 13000 is a price of 130 in the order.
    const double price = view.HitTestPrice(at)->price / 100.0;
    input::DoubleClick(view, at);
    EXPECT_EQ(std::pair(Form().GetOrder().ProdID, Form().GetOrder().Price), std::pair(CString("2317.TW"), price));
}

TEST_F(Entry, APriceOnASymbolsPageFillsTheBar)
{
    ASSERT_TRUE(Frame().GetSymbolInput().OpenSymbolPage("2317.TW", SymbolPage::Trend));
    CTickFieldWnd* view = nullptr;
    CTickFieldWnd::Cell ask;
    // Remembers the cell that shows the ask, under either of its two fields, and succeeds once its
    // text is a number above 0. Before the quote arrives the cell is empty and its rectangle is no
    // use for a click yet.
    const auto findAsk = [&] {
        for (const CTickFieldWnd::Cell& cell : view->GetCells())
            if (cell.field == field::BestAsk || cell.field == field::AskPrice) ask = cell;
        return ToDouble(ask.text) > 0;
    };
    // The assignment stands before findAsk on purpose: the lambda goes through view, and the &&
    // keeps it from running while there is none.
    ASSERT_TRUE(Await([&] { return (view = FindVisible<CTickFieldWnd>(Frame())) && findAsk(); }));
    input::DoubleClick(*view, ask.rect.CenterPoint());
    input::Type("3");
    const COrder order = Form().GetOrder();
    EXPECT_EQ(std::tuple(order.ProdID, order.BS, order.Vol, order.Price),
              std::tuple("2317.TW", Lm_BS::Sell, 3000, ToDouble(ask.text)));

    // Back on the page, what he types is a symbol and no quantity.
    input::Click(*view, {1, 1});
    input::Type("2330");
    // The volume is still the 3000 from the "3" above, so the four digits went to the symbol box
    // and not into the form.
    EXPECT_EQ(Form().GetOrder().Vol, 3000);
    input::PressKey(VK_RETURN);
    EXPECT_TRUE(Await([&] { return FindVisible<CSymbolComboBox>(Frame())->GetWindowText() == "2330.TW"; }));
}

// The alert's symbol, side and price stand in the form as soon as SendMessage returns, as that
// waits for the handler. No order may exist, since an alert prepares and he decides.
TEST_F(Entry, AnAlertFillsTheBarAndSendsNothing)
{
    SendMessage(Frame().GetSafeHwnd(), WM_ALERTORDER({.symbol = "2317.TW", .side = OrderSide::Sell, .price = 130}));
    const COrder order = Form().GetOrder();
    EXPECT_EQ(std::tuple(order.ProdID, order.BS, order.Price), std::tuple("2317.TW", Lm_BS::Sell, 130.0));
    EXPECT_TRUE(QueryOrders(AccountKind::Securities).empty());
}

// A dialog of the main window blocks the bar beneath it. So the alert has to open the small order
// window, with the keyboard in its volume field: the "3" that is typed without a click becomes
// 3000 there.
TEST_F(Entry, AnAlertBeneathADialogFillsAWindowInWhichHeTypesOn)
{
    const auto order = [this] {
        SendMessage(Frame().GetSafeHwnd(), WM_ALERTORDER({.symbol = "2317.TW", .side = OrderSide::Buy, .price = 130}));
        input::Settle();
        input::Type("3");
        CWnd* const window = CTradeWindows::Get().Find(TradeWindow::MiniOrder);
        ASSERT_TRUE(window);
        const COrder filled = FindVisible<COrderTabs>(*window)->GetForm()->GetOrder();
        EXPECT_EQ(std::pair(filled.ProdID, filled.Vol), std::pair(CString("2317.TW"), 3000));
        EXPECT_EQ(Form().GetOrder().ProdID, "") << "it would go out twice";
        // Ends the box from within its own loop; until then ShowMessage doesn't return, and
        // neither does During.
        GetOpenDialogs().front()->EndDialog(DialogResult::Ok);
    };
    input::During({order}, [this] { ShowMessage(&Frame(), "a dialog of the main window"); });
}

// As an article that he reads: it belongs to the main window, so the desktop keeps it above that.
TEST_F(Entry, AnOrderForAFormThatAnotherWindowCoversGoesWhereHeSeesIt)
{
    const auto showBar = [this](bool show) { Trading().GetTradePaneManager().ShowBar(Bar::Order, show); };
    // Where the setting sends a clicked price, and what has to be on the screen for it. The second
    // case has the bar hidden, so the order must bring it back itself.
    const struct {
        const char* place;
        OrderTarget target;
        std::function<void()> show;
    } cases[] = {
        {"the bar", OrderTarget::TradePane, [&] { showBar(true); }},
        {"the bar, which is away", OrderTarget::TradePane, [&] { showBar(false); }},
        {"a page", OrderTarget::MiniTrade, [this] { Frame().OpenLink("page://[Kyro.RCFILE]\\TRADE"); }},
        {"the trade screen", OrderTarget::TradePane, [this] { Trading().ShowViewOf(Lm_DEAL::Stock, ViewKind::Query); }},
    };
    // Sends an alert and tells which window is in front afterwards: the small order window if the
    // proper form was covered, the main window if it could be used.
    const auto findWhereItGoes = [this] {
        const AlertOrder order{.symbol = "2317.TW", .side = OrderSide::Buy, .price = 130};
        SendMessage(Frame().GetSafeHwnd(), WM_ALERTORDER(order));
        input::Settle();
        return GetActiveWindow();
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.place);
        DealMgr()->GetTradeSetting().m_nClickTarget = static_cast<int>(each.target);
        each.show();
        CWnd article;
        article.Create({.parent = &Frame(), .rect = Frame().GetWindowRect(), .style = WS_POPUP | WS_VISIBLE});
        input::Settle();
        // The same alert twice, first under an article as large as the main window and then
        // without it. The first must open the small order window, the second must go to the form
        // in the main window, although the small one exists by then.
        const CWnd* const window = findWhereItGoes();
        EXPECT_TRUE(window && window == CTradeWindows::Get().Find(TradeWindow::MiniOrder));
        article.DestroyWindow();
        EXPECT_EQ(findWhereItGoes(), &Frame());
    }
}

// Two alerts come one after the other while a box of the second main window is open. Both must
// land in the one small order window, the later replacing the earlier, and the bar of the first
// main window must stay empty although nothing covers it.
TEST_F(Entry, TheNextAlertBeneathTheSameDialogFillsTheWindowInWhichHeOrdersAndNoOtherMainWindow)
{
    ASSERT_TRUE(GetProgram().GetFrames().CreateMainFrame());
    CMainFrame& second = *GetProgram().GetFrames().GetMainFrame(1);
    Frame().SetForegroundWindow();
    input::Settle();
    // Runs under the box. The window is looked up again for each symbol, and it has to be the
    // active one each time, not merely filled.
    const auto order = [this] {
        for (const CString symbol : {"2317.TW", "2330.TW"}) {
            GetServices()->GetMgrAlert().OrderFromAlert(symbol, field::Price, 130, OrderSide::Buy);
            input::Settle();
            CWnd* const window = CTradeWindows::Get().Find(TradeWindow::MiniOrder);
            ASSERT_TRUE(window);
            EXPECT_EQ(GetActiveWindow(), window);
            EXPECT_EQ(FindVisible<COrderTabs>(*window)->GetForm()->GetOrder().ProdID, symbol);
            EXPECT_EQ(Form().GetOrder().ProdID, "");
        }
        GetOpenDialogs().front()->EndDialog(DialogResult::Ok);
    };
    input::During({order}, [&] { ShowMessage(&second, "a dialog of the second main window"); });
}

// With two main windows, whatever comes from outside them has to go to the one in which he worked
// last. The test makes that the second one and then tries a trading window, an alert and a report
// of an order.
TEST_F(Entry, WhatHeDoesOutsideTheMainWindowsActsInTheOneInWhichHeWorks)
{
    ASSERT_TRUE(GetProgram().GetFrames().CreateMainFrame());
    CMainFrame& second = *GetProgram().GetFrames().GetMainFrame(1);
    second.SetForegroundWindow();
    input::Settle();
    CDialog* const book = CTradeWindows::Get().Open(TradeWindow::Book, second);
    input::Settle();
    ASSERT_EQ(GetActiveWindow(), book);
    // The trading window was opened from the second main window and resolves to the same trading
    // object, which is how a command given in it finds its frame.
    EXPECT_EQ(CFrameTrading::Of(*book), CFrameTrading::Of(second));

    GetServices()->GetMgrAlert().OrderFromAlert("2317.TW", field::Price, 130, OrderSide::Sell);
    input::Settle();
    const auto getSymbol = [](CMainFrame& frame) {
        return CFrameTrading::Of(frame)->GetVisibleTradeBar()->GetActiveTradeDlg()->GetOrder().ProdID;
    };
    EXPECT_EQ(getSymbol(second), "2317.TW");
    EXPECT_NE(getSymbol(Frame()), "2317.TW");

    // Minimized with its normal rectangle kept, so that it can be restored. Opening the report
    // must then do three things: turn this window to the trade screen, restore it and bring it
    // forward, while the first one stays on its page.
    second.SetWindowPlacement({ShowState::Minimized, second.GetWindowPlacement().normal});
    COrder report = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    report.ReportFlags = orderreport::Order;
    CActReportWnd::OpenReportNotification(report);
    EXPECT_EQ(std::pair(second.GetActiveChildIndex(), Frame().GetActiveChildIndex()), std::pair(kTradeSlot, 0));
    input::Settle();
    EXPECT_EQ(GetActiveWindow(), &second);
    EXPECT_NE(second.GetWindowPlacement().state, ShowState::Minimized);
}

// Hiding the program hides the list of reports as well, and showing it again would bring back what
// had been visible. If the list was emptied in between, there is nothing to show and it must stay
// away.
TEST_F(Entry, AListOfReportsThatIsEmptiedWhileTheProgramIsHiddenStaysAway)
{
    GetLoginInfo().reportWindow = kReportsInList;
    CActReportWnd& reports = GetMgrLm2()->GetReports();
    COrder report = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    report.ReportFlags = orderreport::Order;
    reports.TellOwners({report});
    ASSERT_TRUE(FindVisible<CWinActReportDlg>(reports));
    CMiniMode& mode = *GetFrameMgr()->FindPart<CMiniMode>();
    mode.SetMiniModeState(MiniState::Hidden);
    // The reports of the service are dropped while the list is hidden, so its window has no change
    // of visibility that would tell it to stay closed.
    reports.Forget(kService);
    mode.SetMiniModeState(MiniState::Normal);
    EXPECT_FALSE(FindVisible<CWinActReportDlg>(reports));
}

// The command toggles the window, so the second press of a double click would close what the first
// has opened. The second press must therefore be ignored when it follows at once, while a later
// one does close the window.
TEST_F(Entry, ADoubleClickOpensATradingWindowAndALaterPressPutsItAway)
{
    const auto isThereAfterPress = [this] {
        Frame().ExecuteCommand(cmd::ShowAccounting);
        input::Settle();
        return CTradeWindows::Get().Find(TradeWindow::Book)->IsWindowVisible();
    };
    {
        // Within this scope the presses count as following each other at once. After the scope
        // time has gone on, and the third press is one of its own.
        const input::Hurry hurry;
        EXPECT_TRUE(isThereAfterPress());
        EXPECT_TRUE(isThereAfterPress());
    }
    EXPECT_FALSE(isThereAfterPress());
}

// Two pinned windows lie over the whole main window. An order that is handed over from there must
// make them give way, or he would not see the form that he is to check.
TEST_F(Entry, TheBarThatAnOrderFillsIsNotHiddenByPinnedWindowsWhenItCameFromOneOfThem)
{
    for (const TradeWindow kind : {TradeWindow::StockPositions, TradeWindow::Book}) {
        CDialog* const window = CTradeWindows::Get().Open(kind, Frame());
        ASSERT_TRUE(window);
        window->MoveWindow(Frame().GetWindowRect());
        input::Settle();
    }
    ASSERT_TRUE(IsAnyTopmost());
    // SendMessage returns true when the order was taken. After that the keyboard is in the volume
    // field and no window is topmost any more.
    const COrder order = MakeOrder("2330.TW", Lm_BS::Sell, 1000);
    ASSERT_TRUE(SendMessage(Frame().GetSafeHwnd(), WM_ORDERWISH(OrderWish::FillIn, order)));
    input::Settle();
    EXPECT_EQ(GetFocus(), Form().GetDlgItem(CMiniTradeBase::Volume));
    EXPECT_FALSE(IsAnyTopmost());
    // The pointer is moved outside the main window first, so the change of focus to the page is
    // the only thing that could raise the pinned windows again.
    const CRect covered = Frame().GetWindowRect();
    SetCursorPos({covered.right + 10, covered.bottom + 10});
    Frame().GetWorkspaces().GetActiveContent()->SetFocus();
    EXPECT_FALSE(IsAnyTopmost()) << "he looks at a quote before he sends it";
}

// The buttons toggle the bars. Take a bar that is shown: the first press hides it, the second
// press of the double click changes nothing, and a later press shows it again. Both bars are tried
// from whichever state they are in.
TEST_F(Entry, ADoubleClickOnAButtonOfTheStatusBarIsOnePress)
{
    CWnd& buttons = *Frame().GetStatusBar().GetDlgItem(CTradeBarPane::kId);
    for (const CommandId command : {cmd::ShowOrderBar, cmd::ShowReportBar}) {
        // The main window is brought forward before each click, as a real press would do, and the
        // state is read from the command's check mark afterwards.
        const auto press = [&] {
            Frame().SetForegroundWindow();
            input::Settle();
            input::Click(*buttons.GetDlgItem(command.value), {5, 5});
            input::Settle();
            return Frame().GetCommandFace(command).checked;
        };
        const bool before = Frame().GetCommandFace(command).checked;
        {
            const input::Hurry hurry;
            EXPECT_NE(press(), before) << GetCommandName(command);
            EXPECT_NE(press(), before) << GetCommandName(command);
        }
        EXPECT_EQ(press(), before) << GetCommandName(command);
    }
}

// The desktop brings the main window forward with each press.
TEST_F(Entry, ADoubleClickOnAButtonOfTheStatusBarLeavesItsWindowInFront)
{
    // These two buttons open windows instead of bars. After the second press the main window has
    // come forward again, so the trading window must be put in front once more rather than closed
    // or left behind.
    CWnd& buttons = *Frame().GetStatusBar().GetDlgItem(CTradeBarPane::kId);
    for (const auto& [command, kind] :
         {std::pair(cmd::ShowAccounting, TradeWindow::Book), {cmd::ShowOrderBasket, TradeWindow::Basket}}) {
        // Made anew for each command, so the two presses on one button belong together and don't
        // run on from the button before.
        const input::Hurry hurry;
        for (int press = 0; press < 2; ++press) {
            Frame().SetForegroundWindow();
            input::Settle();
            input::Click(*buttons.GetDlgItem(command.value), {5, 5});
            input::Settle();
            ASSERT_TRUE(CTradeWindows::Get().Find(kind));
            EXPECT_EQ(GetActiveWindow(), CTradeWindows::Get().Find(kind)) << GetCommandName(command) << press;
        }
    }
}

// A pinned window gives way while he works in the order bar, and that must last while he goes
// through its fields and even when the form is exchanged for another market. Once the focus goes
// to the page, the window is topmost again.
TEST_F(Entry, APinnedWindowDoesNotComeBackOverTheOrderBarInWhichHeChoosesAMarket)
{
    CWnd pinned;
    CTradeBar& bar = *Trading().GetVisibleTradeBar();
    pinned.Create({.rect = bar.GetWindowRect(), .style = WS_VISIBLE, .topmost = true});
    input::Settle();
    Frame().SetForegroundWindow();
    input::Settle();
    Frame().ExecuteCommand(cmd::EnterOrder);
    input::Settle();
    // The list of markets belongs to the bar but not to a form. A check that asked just for the
    // form's focus would bring the pinned window back here.
    bar.GetDlgItem(CTradeBar::kDeals.value)->SetFocus();
    EXPECT_FALSE(IsAnyTopmost());
    ASSERT_TRUE(bar.ChangeTrade(Lm_DEAL::Futures));
    Form().GoTo(CMiniTradeBase::Symbol);
    EXPECT_FALSE(IsAnyTopmost());
    Frame().GetWorkspaces().GetActiveContent()->SetFocus();
    EXPECT_TRUE(IsAnyTopmost());
    pinned.DestroyWindow();
}

// First an order is entered without the mouse, then repeated presses are tried against a clock
// that the test sets. The counts say how many orders must exist after each group: one after the
// first Enters, two after the clicks, three after he has gone back to the form.
TEST_F(Entry, KeysAloneReachAnotherMarketAndADoublePressSendsOneOrder)
{
    OrderUnasked(); // and nothing is cleared
    const CString future = GetKey("FIMTXN*1.TF").GetReadID();
    // Presses Tab until the field has the focus, at most 20 times, so that a field out of reach
    // fails the test instead of keeping it in the loop.
    const auto tabTo = [](const CWnd* field) {
        for (int press = 0; press < 20 && !field->HasFocus(); ++press)
            input::PressKey(VK_TAB);
        return field->HasFocus();
    };
    Frame().ExecuteCommand(cmd::EnterOrder);
    CTradeBar& bar = *Trading().GetVisibleTradeBar();
    // The way goes through the tab order alone: list of markets, symbol, side, volume. The form
    // may be another one after the market has changed, hence the new call of Form for each step.
    ASSERT_TRUE(tabTo(bar.GetDlgItem(CTradeBar::kDeals.value)));
    for (int press = 0; press < 8 && bar.GetTrade() != Lm_DEAL::Futures; ++press)
        input::PressKey(VK_DOWN);
    ASSERT_TRUE(tabTo(Form().GetDlgItem(CMiniTradeBase::Symbol)));
    // The code is cut before the last dot, as he would type it without the market.
    input::Type(future.substr(0, future.rfind('.')));
    ASSERT_TRUE(tabTo(Form().GetDlgItem(CMiniTradeBase::Sell)));
    input::PressKey(VK_SPACE);
    ASSERT_TRUE(tabTo(Form().GetDlgItem(CMiniTradeBase::Volume)));
    input::Type("2");
    ASSERT_TRUE(Await([this] { return Form().GetOrder().Price != 0; })); // its first quote offers one
    const double price = Form().GetOrder().Price;
    const auto count = [this] {
        AwaitAnswers();
        return QueryOrders(AccountKind::Futures).size();
    };
    // This Enter sends the first order. The answer is awaited, so the presses that follow meet a
    // form that is free again; what holds them back is the time between them, not a pending order.
    input::PressKey(VK_RETURN);
    AwaitAnswers();
    {
        // From here the clock moves where Wait sets it. The presses at 0.0, 0.6 and 1.2 continue
        // the Enter before and send nothing, so the count stays 1.
        input::Hurry customer; // who presses on
        for (const double moment : {0.0, 0.6, 1.2}) {
            customer.Wait(moment);
            input::PressKey(VK_RETURN);
        }
        EXPECT_EQ(count(), 1U) << Form().GetTrouble();
        // The button is another way to send, so after the pause these clicks give one more order,
        // and the ones that follow 0.6 apart give none. The Enters from 4.2 on continue that row
        // too: six presses raise the count from 1 to 2.
        for (const double moment : {2.4, 3.0, 3.6}) {
            customer.Wait(moment);
            input::Click(*Form().GetDlgItem(CMiniTradeBase::Send), {5, 5});
            AwaitAnswers(); // they come by the clock, which stands still between his clicks
        }
        for (const double moment : {4.2, 4.8, 5.4}) { // as if that had asked him
            customer.Wait(moment);
            input::PressKey(VK_RETURN);
        }
        ASSERT_EQ(count(), 2U) << Form().GetTrouble();
        customer.Wait(6.6); // and then goes on
        // Clicking into the volume after the pause shows that he is at work on a new order, so the
        // Enter at 7.2 may send the same values a third time.
        input::Click(*Form().GetDlgItem(CMiniTradeBase::Volume), {5, 5});
        customer.Wait(7.2);
        input::PressKey(VK_RETURN);
        ASSERT_EQ(count(), 3U) << Form().GetTrouble();
    }
    const std::vector<COrder> got = QueryOrders(AccountKind::Futures);
    EXPECT_EQ(std::tuple(got[0].ProdID, got[0].BS, got[0].Vol, got[0].Price),
              std::tuple(future, Lm_BS::Sell, 2, price));
}

// A form remembers the order that it has on its way. The same values are not sent twice before the
// answer, other values are. When the order is accepted the volume is cleared, unless he has typed
// in it meanwhile, and when it is refused the entry stays.
TEST_F(Entry, AnOrderGoesOutOnceAndStaysInItsFormUntilItIsTakenWhileTheNextOneDoesNotWait)
{
    constexpr const char* kTooMany = "400"; // he does not hold them
    OrderUnasked();
    // With this flag the form empties the volume after an order has been accepted, which makes the
    // arrival of the answer visible in the field.
    DealMgr()->GetTradeSetting().m_dwStockOrderFlags = CTradePriceSetting::ClearVolume;
    Form().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
    auto& volume = dynamic_cast<CEdit&>(*Form().GetDlgItem(CMiniTradeBase::Volume));
    const auto type = [&volume](const char* lots) {
        volume.SetFocus();
        volume.SelectAll();
        input::Type(lots);
    };
    // Enters a volume, presses Enter twice and returns how many orders are waiting for an answer.
    // A double press that got through would show as a count that is one too high.
    const auto send = [&](const char* lots) {
        type(lots);
        input::PressKey(VK_RETURN);
        input::PressKey(VK_RETURN);
        return DealMgr()->GetUnanswered();
    };
    {
        // Holds the answers back until Release. Meanwhile "1" makes one order under way, "1" again
        // is refused and leaves it at one, and "2" is a different order and makes two.
        CSlowAnswers answers;
        EXPECT_EQ(send("1"), 1);
        EXPECT_EQ(send("1"), 1) << "it is on its way";
        EXPECT_EQ(Form().GetTrouble(), CString(text::FormNotSentAgain));
        EXPECT_EQ(send("2"), 2);
        answers.Release();
        AwaitAnswers();
    }
    EXPECT_EQ(volume.GetWindowText(), "");
    {
        CSlowAnswers answers;
        EXPECT_EQ(send("1"), 1);
        // The text is the same "1" that was sent, so comparing values wouldn't tell that he has
        // typed again. The form has to notice the typing itself; then the answer leaves the field
        // alone and the next key makes it "12".
        type("1");
        answers.Release();
        AwaitAnswers();
    }
    input::Type("2");
    EXPECT_EQ(volume.GetWindowText(), "12") << "he was typing it when the answer came";
    Form().SetSide(Lm_BS::Sell);
    type(kTooMany);
    // The sale is refused with a box, which has to be answered for the key press to return.
    input::During({[] { input::AwaitBox(DialogResult::Ok); }}, [] { input::PressKey(VK_RETURN); });
    EXPECT_EQ(volume.GetWindowText(), kTooMany) << "he can mend it";
    std::multiset<int> volumes;
    for (const COrder& order : QueryOrders(AccountKind::Securities))
        volumes.insert(order.Vol);
    // Two orders for one lot and one for two lots: the first and the third block of sending gave
    // 1000 each, the double presses added nothing, and the refused sale isn't listed.
    EXPECT_EQ(volumes, std::multiset({1000, 1000, 2000}));
}

// The screen changes to the list of orders when the answer comes, but only if he is still in the
// form. Had he moved to the list below or to another market, the change would take away what he is
// looking at.
TEST_F(Entry, TheAnswerShowsTheListOfOrdersToWhoIsStillAtTheForm)
{
    OrderUnasked();
    enum class Place { Form, ListBelow, OtherMarket };
    for (const Place place : {Place::Form, Place::ListBelow, Place::OtherMarket}) {
        ASSERT_TRUE(Trading().ShowViewOf(Lm_DEAL::Stock, ViewKind::OrderBucket));
        Form().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
        CSlowAnswers answers;
        input::Click(*Form().GetDlgItem(CMiniTradeBase::Send), {5, 5});
        // One order is waiting, so what happens next in the loop lies between the sending and the
        // answer.
        EXPECT_EQ(DealMgr()->GetUnanswered(), 1);
        if (place == Place::ListBelow) FindVisible<CViewTradeFolder>(Frame())->SetFocus();
        if (place == Place::OtherMarket) {
            ASSERT_TRUE(Trading().ShowViewOf(Lm_DEAL::Futures, ViewKind::OrderBucket));
            Form().GoTo(CMiniTradeBase::Symbol);
        }
        answers.Release();
        AwaitAnswers();
        input::Settle();
        // For Form the query view has replaced the one with the bucket. In the other two cases it
        // must not be there, and for OtherMarket the form must still be the one for futures.
        EXPECT_EQ(FindVisible<CQueryView>(Frame()) != nullptr, place == Place::Form);
        EXPECT_EQ(Form().GetDealType(), place == Place::OtherMarket ? Lm_DEAL::Futures : Lm_DEAL::Stock);
    }
}

// After an order the fields still hold its values, and the keyboard must stand so that digits
// begin a new code. If they went into the volume or were ignored, the Enter might send the old
// order again.
TEST_F(Entry, ACodeThatHeTypesOnTheTradeScreenAfterAnOrderBeginsTheNextOne)
{
    OrderUnasked(); // and nothing is cleared
    ASSERT_TRUE(Trading().ShowViewOf(Lm_DEAL::Stock, ViewKind::Query));
    Form().SetOrder(MakeOrder("2317.TW", Lm_BS::Buy, 1000));
    input::Click(*Form().GetDlgItem(CMiniTradeBase::Send), {5, 5});
    AwaitAnswers();
    input::Type("2330");
    input::PressKey(VK_RETURN);
    AwaitAnswers();
    // Still one order: the Enter after "2330" completes the code and leads on, it doesn't send.
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 1U);
    EXPECT_EQ(Form().GetOrder().ProdID, "2330.TW");
    input::Click(*FindVisible<CQueryView>(Frame()), {5, 5}); // beside its fields, too
    input::Type("2303");
    EXPECT_EQ(Form().GetOrder().ProdID, "2303.TW");
    FindVisible<CComboBox>(*FindVisible<CQueryView>(Frame()))->SetFocus(); // a list that he has closed takes no text
    input::Type("2412");
    EXPECT_EQ(Form().GetOrder().ProdID, "2412.TW");
}

// An order that closes a position brings its credit terms into the form. They stay for a second
// try on the same side, but changing the side returns them to Cash, unless he has chosen the terms
// himself. An odd lot keeps its kind and volume through a change of side.
TEST_F(Entry, WhatClosesAPositionLendsItsTermsToNoOrderForTheOtherSide)
{
    OrderUnasked();
    CSlowAnswers answers;
    const auto press = [this](CMiniTradeBase::Control button) { input::Click(*Form().GetDlgItem(button), {5, 5}); };
    // Counts the orders under way and gives each closing order its own volume, 1000 and then 2000.
    // Equal orders could be taken for a repetition while the first is still unanswered.
    int sent = 0;
    for (const bool choosesMargin : {false, true}) {
        COrder closing = MakeOrder("2881.TW", Lm_BS::Sell, ++sent * 1000);
        closing.OT = Lm_OT::Margin;
        Form().SetOrder(closing);
        press(CMiniTradeBase::Send);
        EXPECT_EQ(DealMgr()->GetUnanswered(), sent);
        EXPECT_EQ(Form().GetOrder().OT, Lm_OT::Margin) << "it may be refused, and he mends it";
        // Sets the same value that already stands there. The point is that he has chosen it now,
        // and that makes it outlast the change of side.
        if (choosesMargin) Form().SetCredit(Lm_OT::Margin);
        press(CMiniTradeBase::Buy);
        EXPECT_EQ(Form().GetOrder().OT, choosesMargin ? Lm_OT::Margin : Lm_OT::Cash);
    }
    COrder odd = MakeOrder("2881.TW", Lm_BS::Buy, 300);
    odd.TT = Lm_TT::OddLot;
    Form().SetOrder(odd);
    press(CMiniTradeBase::Send);
    EXPECT_EQ(DealMgr()->GetUnanswered(), ++sent);
    press(CMiniTradeBase::Sell);
    EXPECT_EQ(std::pair(Form().GetOrder().TT, Form().GetOrder().Vol), std::pair(Lm_TT::OddLot, 300));
    answers.Release();
    AwaitAnswers();
}

// The order goes out of the small window while a box blocks the main one, and the box is closed
// before the answer comes. Waiting for the answer must neither block the main window nor lose the
// order.
TEST_F(Entry, WhoOrdersBesideADialogAndClosesThatHasTheMainWindowBeforeTheAnswer)
{
    OrderUnasked();
    const COrder wanted = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    ASSERT_TRUE(CTradeWindows::Get().HandOrder(TradeWindow::MiniOrder, Frame(), OrderWish::FillIn, wanted));
    CSlowAnswers answers;
    const auto order = [] {
        CWnd& window = *CTradeWindows::Get().Find(TradeWindow::MiniOrder);
        const CMiniTradeBase& form = *FindVisible<COrderTabs>(window)->GetForm();
        input::Click(*form.GetDlgItem(CMiniTradeBase::Send), {5, 5});
        EXPECT_EQ(DealMgr()->GetUnanswered(), 1);
    };
    const auto close = [] { GetOpenDialogs().front()->EndDialog(DialogResult::Ok); };
    // A modal box disables its owner. So the main window must be enabled again here, before the
    // answers are let go, which shows that it doesn't wait for them.
    const auto goOn = [&] {
        EXPECT_TRUE(Frame().IsWindowEnabled());
        answers.Release();
    };
    input::During({order, close, goOn},
                  [this] { ShowMessage(&Frame(), "a dialog of the main window", MB_ICONINFORMATION); });
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 1U);
}

// First the limits are set through the dialog, with two entries that it must refuse, then a row of
// orders is held against them. Each order is checked directly and, if it breaks a limit, also
// sent, so that the rule and the gate can't differ.
TEST_F(Entry, LimitsOnKindsAndDistancesThatHeTicksHoldAtTheGate)
{
    using Page = dialog::SafeStocksPage;
    // Right on the tabs turns to the next page. The tabs need the focus for it, and Item finds the
    // controls of the new page afterwards, because it searches the page that is visible.
    const auto nextPage = [] { Item(dialog::TradeSettings::Tabs).SetFocus(), input::PressKey(VK_RIGHT); };
    input::During({[] { Item(Page::NotFarAbove).Click(), Item(Page::Above).SetWindowText("99.95"), Agree(); },
                   [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::SafePercentRange)); },
                   [] { Item(Page::Above).SetWindowText("2"), Item(Page::BarsKinds).Click(), Agree(); },
                   [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::SafeChooseKind)); },
                   [] { Item(Page::NotFarBelow).Click(), Item(Page::Below).SetWindowText("3.5"); },
                   [] { Item(Page::OddLots).Click(), input::SavePicture(*GetActiveWindow(), "safety-kinds"); },
                   [&] { nextPage(), Item(dialog::SafeContractsPage::WritesNoOptions).Click(); },
                   [&] { nextPage(), Item(dialog::SafeHongKongPage::Limits).Click(); },
                   [] { Item(dialog::SafeHongKongPage::SellsOnly).Click(), Agree(); }},
                  [&] { Frame().ExecuteCommand(cmd::SafetyLimits); });

    using enum Lm_BS;
    // The reference price with no side. The factors below are taken from it, so the cases hold
    // whatever the quote of the day is.
    const double last = COrderUtil::GetFitPrice(GetKey("2330.TW"), None);
    // The price is rounded to a whole number. With a last price of 500 the factor 1.03 gives 515,
    // above the limit of 2 percent at 510, and 1.01 gives 505, which passes. For the sales the
    // limit of 3.5 percent lies at 482.5: 0.96 gives 480 and breaks it, 0.97 gives 485 and passes.
    const auto stock = [&](Lm_BS side, double factor) {
        return MakeOrder("2330.TW", side, 1000, std::round(last * factor));
    };
    // An odd lot for the barred kind, and an order whose price field holds the last price but
    // which goes out at the limit-up price. The second must be judged by the price at which it can
    // trade, so it counts as far above.
    COrder odd = MakeOrder("2330.TW", Buy, 10), atLimit = stock(Buy, 1);
    odd.TT = Lm_TT::OddLot;
    atLimit.PT = Lm_PT::LimitUp;
    ASSERT_TRUE(Await([] { return StockMgr()->arrOption.LookupFromTargetID("TXO00.TF") != nullptr; }));
    const std::vector<COptSymbolList> months = StockMgr()->arrOption.LookupFromTargetID("TXO00.TF")->months;
    const CString option = months[0].contracts[0]->symbol;
    // The same contract is sold twice, once with the offset left automatic, which may write an
    // option, and once expressly as closing, which doesn't. Only the first breaks the rule.
    COrder written = MakeOrder(option, Sell, 1, 100), closed = written;
    written.Offset = Lm_OFFSET::Automatic;
    closed.Offset = Lm_OFFSET::Close;
    // A combination of a near and a far month. Selling the near one and buying the far one is
    // covered for as long as the sold one runs, so it passes.
    COrder covered = written;
    covered.DealType = GetDealType(covered.TT = Lm_TT::OptionCombination);
    covered.Cond = Lm_COND::IOC;
    covered.ProdID2 = months.back().contracts[0]->symbol;
    std::tie(covered.BS1, covered.BS2) = std::pair(Sell, Buy);
    // With the sides exchanged, the far month is sold, and it goes on after the near one that was
    // bought has expired.
    COrder bareLater = covered; // once the bought one has ended
    std::tie(bareLater.BS1, bareLater.BS2) = std::pair(Buy, Sell);
    const int lot = COrderUtil::GetLotSize("00005.HK");
    // Each order with the reason that is expected, where an empty text means that it passes. The
    // distances work one way: a purchase 5 percent below the price breaks nothing, as the limit
    // below is for sales.
    const std::pair<COrder, CString> cases[] = {{stock(Buy, 1.03), Format(text::SafeFarAbove, 2.0)},
                                                {atLimit, Format(text::SafeFarAbove, 2.0)},
                                                {stock(Buy, 1.01), ""},
                                                {stock(Buy, 0.95), ""},
                                                {stock(Sell, 0.96), Format(text::SafeFarBelow, 3.5)},
                                                {stock(Sell, 0.97), ""},
                                                {odd, text::SafeBarredKind},
                                                {written, text::SafeWritesOptions},
                                                {closed, ""},
                                                {covered, ""},
                                                {bareLater, text::SafeWritesOptions},
                                                {MakeOrder(option, Buy, 1, 100), ""},
                                                {MakeOrder("00005.HK", Buy, lot), text::SafeSellsOnly},
                                                {MakeOrder("00005.HK", Sell, lot), ""}};
    // Taken as copies, since the list is const and sending writes into an order. An order without
    // a breach isn't sent; for the others the trouble must end with the same reason plus the
    // advice.
    for (auto [order, reason] : cases) {
        SCOPED_TRACE(CTradeFormatUtil::FormatOrderString(order));
        EXPECT_EQ(DealMgr()->GetTradeSetting().m_SafeSetting.FindBreach(order), reason);
        EXPECT_TRUE(reason.empty() || Send(order).trouble.ends_with(safety::AddAdvice(reason)));
    }
    const COrder late = MakeOrder("7502.TW", Buy, 1000); // which no page shows
    // The deletion is repeated until the lookup fails, so that no entry with a quote remains,
    // however many there were. Without a quote the distance can't be judged, and that is a breach
    // of its own.
    while (StockMgr()->GetPoolStockKey(late.ProdID))
        StockMgr()->DelPoolStockKey(late.ProdID);
    EXPECT_EQ(DealMgr()->GetTradeSetting().m_SafeSetting.FindBreach(late), CString(text::SafeNoQuote));
}

// The limit counts the order as he enters it, before it is split. At most 5 lots are allowed and
// pieces hold 2: of 6000 shares each piece would pass, but the whole is refused with a box.
TEST_F(Entry, SplittingAnOrderGetsNothingPastHisLimit)
{
    CTradePriceSetting& setting = DealMgr()->GetTradeSetting();
    OrderUnasked();
    setting.m_SafeSetting = {.stockLimits = CTradeSafeSetting::MostLots, .mostLots = 5};
    setting.m_bSplit = true;
    setting.m_nSplitVol = 2;
    COrder order = MakeOrder("2317.TW", Lm_BS::Buy, 6000);
    input::During({[] { input::AnswerBox(DialogResult::Ok); }},
                  [&] { Trading().OnTradeMessage(OrderWish::Send, order); });
    // Exactly at the limit the order passes and goes out as 2000, 2000 and 1000, the remainder
    // being a piece of its own.
    order.Vol = 5000;
    Trading().OnTradeMessage(OrderWish::Send, order);
    std::multiset<int> volumes;
    for (const COrder& piece : QueryOrders(AccountKind::Securities))
        volumes.insert(piece.Vol);
    EXPECT_EQ(volumes, std::multiset({1000, 2000, 2000}));
}

// A limit on the distance needs a quote, and this symbol has none in the pool. Sending has to
// fetch it and go on, rather than refuse the order; true means that it went out.
TEST_F(Entry, AnOrderForWhatNoPageShowsAwaitsThePriceThatHisLimitNeeds)
{
    CTradePriceSetting& setting = DealMgr()->GetTradeSetting();
    OrderUnasked();
    setting.m_SafeSetting = {.stockLimits = CTradeSafeSetting::NotFarAbove, .mostPercentAbove = 2};
    setting.m_bSplit = true;
    setting.m_nSplitVol = 1;
    const COrder order = MakeOrder("3540.TW", Lm_BS::Buy, 2000);
    while (StockMgr()->GetPoolStockKey(order.ProdID))
        StockMgr()->DelPoolStockKey(order.ProdID);
    ASSERT_FALSE(HasCurrentQuote(order.ProdID));
    EXPECT_TRUE(Trading().OnTradeMessage(OrderWish::Send, order));
    // 2000 shares in pieces of one lot make two orders. The splitting must survive the wait for
    // the quote.
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 2U); // in pieces, as he has set
}

// One volume is divided among two accounts by percentages, and the form keeps the division for the
// next order. The button for it is hidden as long as there is a single account.
TEST_F(Entry, WithSeveralAccountsAnOrderIsSharedOutAmongThem)
{
    const CWnd& allocate = *Form().GetDlgItem(CMiniTradeBase::Allocate);
    EXPECT_FALSE(allocate.IsWindowVisible());
    LogIn("second");
    DealMgr()->UpdateAccount(kService);
    OrderUnasked();
    ASSERT_TRUE(ClickPrice("2317.TW", field::BestBid));
    input::Type("5");
    // Runs in the dialog: chooses the division by ratio, ticks both accounts and gives each 50
    // percent.
    const auto share = [] {
        auto& dialog = dynamic_cast<CBruxSelectAccountDlg&>(*GetActiveWindow());
        CRevUvezudAzev& report = dialog.GetReport();
        Item(dialog::SelectAccounts::ByRatio).Click();
        for (const auto& [row, percent] : {std::pair(0, "50"), std::pair(1, "50")}) {
            report.GetRowRecord(row)->GetItem(CBruxSelectAccountDlg::Ticked)->isChecked = true;
            report.EnterText(report.GetCell(row, CBruxSelectAccountDlg::Percent), percent);
        }
        input::SavePicture(dialog, "allocation");
        Agree();
    };
    input::During({share}, [&] { input::Click(allocate, {5, 5}); });
    input::SavePicture(Frame(), "allocated-order");
    // Remembered before sending, as the shared order and the one after it both go to other
    // accounts too, and neither may move the account that counts as his.
    const CString chosen = GetAccount(AccountKind::Securities).tradeID;
    Form().GetDlgItem(CMiniTradeBase::Volume)->SetFocus();
    input::PressKey(VK_RETURN);
    AwaitAnswers();
    COrder other = MakeOrder("2317.TW", Lm_BS::Buy, 1000);
    other.SetAccount(kService, DealMgr()->GetAccounts(AccountKind::Securities)[1]);
    EXPECT_EQ(Send(other).accepted, 1) << other.ErrMsg;
    EXPECT_EQ(GetAccount(AccountKind::Securities).tradeID, chosen) << "where his next window begins";
    std::vector<int> volumes;
    // The query follows the account that was set last, so the loop sets each in turn to collect
    // its orders.
    for (const AccInfo& account : DealMgr()->GetAccounts(AccountKind::Securities)) {
        DealMgr()->SetLastAccount(AccountKind::Securities, account.tradeID);
        for (const COrder& order : QueryOrders(AccountKind::Securities))
            volumes.push_back(order.Vol);
    }
    // Five lots halved give 3 to the first account and 2 to the second, as single lots aren't
    // divided. The 1000 between them is the order that was sent to the second account by itself;
    // its list has the later order first.
    EXPECT_EQ(volumes, std::vector({3000, 1000, 2000}));
    EXPECT_NE(Form().GetOrder().AllocText, "") << "so is his next order, until he chooses otherwise";
    const auto end = [] {
        Item(dialog::SelectAccounts::Alike).Click();
        Agree();
    };
    input::During({end}, [&] { input::Click(allocate, {5, 5}); });
    EXPECT_EQ(Form().GetOrder().AllocText, "");
}

// Or else it goes out of another account than the one that he has chosen beside that price.
TEST_F(Entry, AClickOnAPriceFillsTheFormsOnThePageAndNeedsNoOrderBar)
{
    // Several accounts, so that the one chosen in the page's form can differ from the one that
    // another form would use.
    LogIn("several");
    Trading().GetTradePaneManager().ShowBar(Bar::Order, false);
    Frame().OpenLink("page://[Kyro.RCFILE]\\TRADE");
    input::Settle();
    const CMiniTradeBase& form = *FindVisible<COrderTabs>(Frame())->GetForm();
    form.GetDlgItem(CMiniTradeBase::Account)->SetFocus();
    // End chooses the last entry of the account box, which is the account that the order must
    // carry after the click on the price.
    input::PressKey(VK_END);
    input::Settle();
    const CString chosen = DealMgr()->GetAccounts(AccountKind::Securities).back().tradeID;
    ASSERT_TRUE(ClickPrice("2454.TW", field::BestAsk));
    const COrder order = form.GetOrder();
    EXPECT_EQ(std::tuple(order.ProdID, order.BS, order.DealAcc), std::tuple(CString("2454.TW"), Lm_BS::Sell, chosen));
    // With a form on the page there is no need for the bar, and showing it would move the page
    // under his pointer.
    EXPECT_FALSE(Trading().GetTradePaneManager().IsBarShown(Bar::Order));
    EXPECT_TRUE(form.GetDlgItem(CMiniTradeBase::Volume)->HasFocus());
    input::PressKey(VK_TAB, {.control = true}); // he turns to another form, and goes on there
    EXPECT_NE(FindVisible<COrderTabs>(Frame())->GetForm(), &form);
    EXPECT_TRUE(FindVisible<COrderTabs>(Frame())->GetForm()->GetDlgItem(CMiniTradeBase::Symbol)->HasFocus());
}

// A window that he closes is only hidden.
TEST_F(Entry, AFormThatOpensStandsOnTheAccountThatHeHasChosenLastUnlessHeHasChosenOneThere)
{
    LogIn("second");
    DealMgr()->UpdateAccount(kService);
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(AccountKind::Securities);
    ASSERT_EQ(accounts.size(), 2U);
    // Opens the small order window, or shows it again after it was hidden, and returns its form.
    // Whether the account changes on showing is the question of this test.
    const auto open = [this]() -> CMiniTradeBase& {
        return *FindVisible<COrderTabs>(*CTradeWindows::Get().Open(TradeWindow::MiniOrder, Frame()))->GetForm();
    };
    // Setting the selection by program doesn't notify the parent window, so the message that a
    // choice by hand would cause is sent as well. Without it the form wouldn't learn of the
    // choice.
    const auto choose = [](CMiniTradeBase& form, int place) {
        auto& box = dynamic_cast<CComboBox&>(*form.GetDlgItem(CMiniTradeBase::Account));
        box.SetCurSel(place);
        box.NotifyParent(CBN_SELCHANGE());
    };
    CMiniTradeBase& mini = open();
    CWnd& window = *CTradeWindows::Get().Find(TradeWindow::MiniOrder);
    // While the small window is visible, a choice in the bar leaves its account as it is. After it
    // was hidden and opened again, it stands on the choice made last.
    for (const int place : {1, 0, 1}) {
        const CString shown = mini.GetOrder().DealAcc;
        choose(Form(), place);
        EXPECT_EQ(mini.GetOrder().DealAcc, shown) << "he sees it";
        window.ShowWindow(false);
        // The bar already stands on this place, so it goes to the other one and back. That gives a
        // real change while the small window is hidden.
        choose(Form(), 1 - place);
        choose(Form(), place);
        EXPECT_EQ(open().GetOrder().DealAcc, accounts[place].tradeID);
    }
    // Now the choice is made in the small window itself. It outlasts the hiding, even though the
    // bar chooses the other account later.
    choose(mini, 0);
    window.ShowWindow(false);
    choose(Form(), 1);
    EXPECT_EQ(open().GetOrder().DealAcc, accounts[0].tradeID);
}

// Choosing an account in some form and ordering from one are kept apart: the last choice is
// account 0, the order goes out of account 1, and it is the order that counts after a restart. A
// usual account goes before both.
TEST_F(Entry, ANewStartStandsOnTheAccountThatHeHasUsedLastUnlessHeHasAUsualOne)
{
    constexpr AccountKind kMarket = AccountKind::Securities;
    const auto addSecond = [this] {
        LogIn("second");
        DealMgr()->UpdateAccount(kService);
    };
    addSecond();
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(kMarket);
    ASSERT_EQ(accounts.size(), 2U);
    const auto open = [this]() -> CMiniTradeBase& {
        return *FindVisible<COrderTabs>(*CTradeWindows::Get().Open(TradeWindow::MiniOrder, Frame()))->GetForm();
    };
    // The order of the pairs matters: the small window chooses last, so account 0 is the latest
    // choice when the order for account 1 is sent.
    for (const auto& [form, place] : {std::pair(&Form(), 1), std::pair(&open(), 0)}) {
        auto& box = dynamic_cast<CComboBox&>(*form->GetDlgItem(CMiniTradeBase::Account));
        box.SetCurSel(place);
        box.NotifyParent(CBN_SELCHANGE());
    }
    CTradeWindows::Get().Find(TradeWindow::MiniOrder)->ShowWindow(false);
    OrderUnasked();
    Frame().SetForegroundWindow();
    COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    order.SetAccount(kService, accounts[1]);
    Form().SetOrder(order);
    Form().GetDlgItem(CMiniTradeBase::Volume)->SetFocus();
    input::PressKey(VK_RETURN);
    AwaitAnswers();

    LogOut();
    GetProgram().Restart();
    GetProgram().LogIn("2330.TW");
    LogIn("demo");
    // Right after the restart only the first login has been made. The remembered account belongs
    // to the second one, so the form takes the one that is there and must not insist on the
    // missing one.
    EXPECT_EQ(Form().GetOrder().DealAcc, accounts[0].tradeID) << "the other one is not his now";
    addSecond();
    // With the second login the remembered account is available again, and a form that opens now
    // stands on it.
    EXPECT_EQ(open().GetOrder().DealAcc, accounts[1].tradeID);
    DealMgr()->SetUsualAccount(kMarket, accounts[0].tradeID);
    EXPECT_EQ(GetAccount(kMarket).tradeID, accounts[0].tradeID);
}

// He has not touched its box. To look at another account's orders or money is no choice for his own.
TEST_F(Entry, AFormKeepsItsAccountWhileAnotherPageHidesItAndBehindALogout)
{
    OrderUnasked();
    // Both logins in the same order each time, so that the list of accounts is the same after
    // every logout.
    const auto logIn = [this] {
        LogIn("demo");
        LogIn("second");
        DealMgr()->UpdateAccount(kService);
    };
    LogOut();
    logIn();
    const CString shown = Form().GetOrder().DealAcc;
    const CString other = DealMgr()->GetAccounts(AccountKind::Securities).back().tradeID;
    ASSERT_NE(shown, other);
    CWorkspaces& workspaces = Frame().GetWorkspaces();
    const int page = workspaces.GetActiveChildIndex();
    // The trade screen hides the page with the bar. In its list the last account is chosen for
    // looking, and the default account for orders must stay the one that was shown.
    workspaces.SwitchWorkspace(kTradeSlot);
    auto& list = *FindVisible<CQueryView>(Frame());
    auto& box = dynamic_cast<CComboBox&>(*list.GetDlgItem(CViewStrategyTitleBase::kAccounts.value));
    box.SetCurSel(box.GetCount() - 1);
    box.NotifyParent(CBN_SELCHANGE());
    EXPECT_EQ(list.GetSelectedAccounts().front().tradeID, other);
    EXPECT_EQ(GetAccount(AccountKind::Securities).tradeID, shown);
    // Here the default does change, while the form is hidden. Back on its page the form still
    // shows its old account, and so it does after a logout and a new login.
    DealMgr()->SetLastAccount(AccountKind::Securities, other); // in a form
    workspaces.SwitchWorkspace(page);
    EXPECT_EQ(Form().GetOrder().DealAcc, shown);
    LogOut();
    logIn();
    EXPECT_EQ(Form().GetOrder().DealAcc, shown);

    const auto open = [this]() -> CMiniTradeBase& {
        return *FindVisible<COrderTabs>(*CTradeWindows::Get().Open(TradeWindow::MiniOrder, Frame()))->GetForm();
    };
    open().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
    open().GetDlgItem(CMiniTradeBase::Volume)->SetFocus();
    input::PressKey(VK_RETURN);
    AwaitAnswers();
    // The account from which the small window has just ordered. The default is then set to
    // whichever account this isn't, so that keeping it can be told from taking the default.
    const CString traded = open().GetOrder().DealAcc;
    CTradeWindows::Get().Find(TradeWindow::MiniOrder)->ShowWindow(false);
    DealMgr()->SetLastAccount(AccountKind::Securities, traded == shown ? other : shown);
    EXPECT_EQ(open().GetOrder().DealAcc, traded) << "he has ordered for it there";
}

// Prepares the same order in the bar of one page, in the form of another page and in the small
// window. After another customer has logged in, none of them may still hold it, including the one
// that wasn't visible during the change.
TEST_F(Entry, TheNextCustomerFindsNoOrderThatTheOneBeforeHasPrepared)
{
    const COrder prepared = MakeOrder("2330.TW", Lm_BS::Buy, 7000);
    CWorkspaces& workspaces = Frame().GetWorkspaces();
    workspaces.SwitchWorkspace(1);
    ASSERT_TRUE(Frame().OpenLink("module://23?1") && Trading().GetVisibleTradeBar()->SetOrder(prepared));
    workspaces.SwitchWorkspace(0);
    ASSERT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\TRADE"));
    // The form on the page and the one in the small window. They are looked up again after the
    // change of customer, because the forms may have been made anew.
    const auto getForms = [this] {
        return std::array{FindVisible<COrderTabs>(Frame()),
                          FindVisible<COrderTabs>(*CTradeWindows::Get().Open(TradeWindow::MiniOrder, Frame()))};
    };
    for (COrderTabs* const forms : getForms())
        ASSERT_TRUE(forms && forms->SetOrder(prepared));
    // The login breaks while a question stands over the window.
    const auto change = [this] {
        const CDialog login(dialog::Login::Id);
        LogOut();
        GetLoginInfo().userName = "demo";
        TakeCustomer("second", {}, &login);
        LogIn("second");
    };
    input::During({change}, [] { ShowMessage(CTradeWindows::Get().Find(TradeWindow::MiniOrder), "question"); });
    for (const COrderTabs* const forms : getForms()) {
        ASSERT_TRUE(forms && forms->GetForm());
        EXPECT_EQ(forms->GetForm()->GetOrder().ProdID, "");
    }
    // The bar of the second page comes last: it was hidden all the time and has to be empty as
    // soon as it is shown.
    workspaces.SwitchWorkspace(1);
    EXPECT_EQ(Form().GetOrder().ProdID, "");
}

TEST_F(Entry, WhatBecameOfAnOrderIsNotToldToTheNextCustomer)
{
    // 1500 isn't a multiple of the lot of 1000, so sending stops at a box, and the change of
    // customer happens while that stands.
    constexpr int kNoWholeLots = 1500;
    GetLoginInfo().userName = "demo";
    const auto change = [] {
        const CDialog login(dialog::Login::Id);
        TakeCustomer("second", {}, &login);
    };
    input::During({change}, [this] {
        EXPECT_FALSE(Trading().OnTradeMessage(OrderWish::Send, MakeOrder("2330.TW", Lm_BS::Buy, kNoWholeLots)));
    });
    // The result of the order would normally be told in the status bar. It belonged to the
    // customer before, so the line must not name the symbol.
    const CString told = Frame().GetStatusBar().GetWindowText();
    EXPECT_EQ(Find(told, "2330"), -1) << told;
}

// A field without a price begins nothing. A second price for the same side keeps the volume that
// he has entered, while one for the other side starts a new order with one lot.
TEST_F(Entry, OnlyAPriceThatHeCanTradeNowBeginsAnOrder)
{
    EXPECT_FALSE(ClickPrice("2330.TW", field::LimitUp + 1000));
    ASSERT_TRUE(ClickPrice("2330.TW", field::BestBid));
    input::Type("7");
    ClickPrice("2330.TW", field::Price);
    // The bid and the last price both mean a purchase, so the 7 lots stay and just the price is
    // new. The ask turns the order into a sale, and the volume falls back to 1000.
    EXPECT_EQ(Form().GetOrder().Vol, 7000);
    ClickPrice("2330.TW", field::BestAsk);
    EXPECT_EQ(std::pair(Form().GetOrder().BS, Form().GetOrder().Vol), std::pair(Lm_BS::Sell, 1000));

    // This setting changes what a click on a price means. The Buy command of the menu names its
    // side itself and has to buy all the same.
    DealMgr()->GetTradeSetting().GetTPSettingType(Lm_DEAL::Stock).RTBSType = 1;
    EXPECT_TRUE(Frame().GetSymbolMenu().CreateSymbolMenuForStock(GetKey("2317.TW")).Find(cmd::Buy));
    Frame().ExecuteCommand(cmd::Buy);
    EXPECT_EQ(std::pair(Form().GetOrder().ProdID, Form().GetOrder().BS), std::pair(CString("2317.TW"), Lm_BS::Buy));

    LogOut();
    EXPECT_FALSE(ClickPrice("2330.TW", field::BestBid));
    EXPECT_EQ(Form().GetTrouble(), CString(text::CheckNotLoggedIn));
}

// Whoever asks for the form wants to enter a new code, even if an order stands there. An order
// that is handed over is different: its code is known, so the keyboard goes to the volume.
TEST_F(Entry, AskingForTheFormLeadsToTheCodeWhateverStandsThere)
{
    ASSERT_TRUE(ClickPrice("2330.TW", field::BestBid));
    Frame().SetFocus();
    input::PressKey(VK_F1 + 5, {.control = true}); // to the docked bars
    EXPECT_TRUE(Form().GetDlgItem(CMiniTradeBase::Symbol)->HasFocus());
    Frame().ExecuteCommand(cmd::EnterOrder);
    EXPECT_FALSE(input::TakesInputMethod()) << "its digits are no sounds";
    input::Type("2317");
    input::PressKey(VK_RETURN);
    EXPECT_EQ(Form().GetOrder().ProdID, "2317.TW");
    CDialog& window = *CTradeWindows::Get().Open(TradeWindow::MiniOrder, Frame());
    CMiniTradeBase& form = *FindVisible<COrderTabs>(window)->GetForm();
    SendMessage(window.GetSafeHwnd(), WM_ORDERWISH(OrderWish::FillIn, MakeOrder("2330.TW", Lm_BS::Buy, 1000)));
    EXPECT_TRUE(form.GetDlgItem(CMiniTradeBase::Volume)->HasFocus()) << "of an order he enters how many";
    // The window around the form gets the focus, not a field. It has to pass it on to the symbol,
    // because keys typed on the window itself would be lost.
    form.GetParent()->GetParent()->SetFocus();
    EXPECT_TRUE(form.GetDlgItem(CMiniTradeBase::Symbol)->HasFocus());
}

// Goes through three states of the line: silent, lost and connected again. While it is down the
// form says so instead of showing a quote, and it fills in no price; a price that he has clicked
// before stays.
TEST_F(Entry, WhileTheLineIsDownTheFormNeitherShowsNorOffersAPrice)
{
    const auto saysDown = [&] { return Find(Form().GetQuoteText(), CString(text::FormLineDown)) >= 0; };
    DealMgr()->GetTradeSetting().GetTPSettingType(Lm_DEAL::Stock).ShowBarRTPrice = true;
    ASSERT_TRUE(ClickPrice("2330.TW", field::BestBid));
    const CString alive = Form().GetQuoteText();
    const COrder clicked = Form().GetOrder();
    // The same order without a price. Handing it to a form asks the form to offer one, so a price
    // of 0 afterwards shows that nothing was offered.
    COrder unpriced = clicked;
    unpriced.Price = 0;

    ASSERT_TRUE(Await([&] { // quotes that are still on their way end a silence
        CMarket::Get().OnState(FeedState::NoResponse, {});
        input::Settle();
        // This form is made after the line went silent, so it wasn't there to receive the news and
        // has to ask for the state when it opens.
        const auto later = CCreateMiniDialog::CreateMiniDlg(Frame(), Lm_DEAL::Stock); // and knows of it all the same
        later->SetOrder(unpriced);
        return saysDown() && Find(later->GetQuoteText(), CString(text::FormLineDown)) >= 0 &&
               later->GetOrder().Price == 0;
    }));
    // A single quote ends the silence, even one that brings just a volume. The text must then be
    // the same as before, as no price has changed.
    CMarket::Get().OnQuote("2330.TW", {{field::Volume, 777}});
    ASSERT_TRUE(Await([&] { return Form().GetQuoteText() == alive; }));

    CMarket::Get().OnState(FeedState::Lost, {});
    ASSERT_TRUE(Await(saysDown));
    EXPECT_EQ(Form().GetOrder().Price, clicked.Price) << "his own price stays";
    Form().SetOrder(unpriced);
    EXPECT_EQ(Form().GetOrder().Price, 0);
    input::SavePicture(Frame(), "entry-line-down");

    // The connection alone restores the text, but it doesn't make the old quote current. That is
    // why the price is awaited after the text has returned.
    CMarket::Get().OnState(FeedState::Connected, {});
    ASSERT_TRUE(Await([&] { return Form().GetQuoteText() == alive; }));
    Form().SetOrder(unpriced);
    EXPECT_TRUE(Await([&] { return Form().GetOrder().Price > 0; })) << "once its quote has come anew";
}

// The difference of two futures can be 0 or negative, so a form must not use 0 as the sign of a
// missing price. The spread is announced to the market first, because it is built from the two
// months and isn't in the list yet.
TEST_F(Entry, ZeroIsAPriceOfASpread)
{
    const CString spread =
        COrderUtil::MakeFutureMProdID(GetKey("FITXN*1.TF").GetReadID(), GetKey("FITXN*2.TF").GetReadID());
    CMarket::Get().OnSymbol({.id = spread, .exchange = kExchTF, .type = kTypeFuture, .subType = 1, .decimals = 0});
    CStockKey key;
    ASSERT_TRUE(Await([&] { return key.Setup(spread); }));
    key.UpdateQuote();
    // The symbol is known but has no quote, so there is nothing to fill in, and the call has to
    // report that instead of offering 0.
    EXPECT_FALSE(QuickOrderFromQuote(Frame(), key, field::BestBid, QuickOrder::Fill)) << "no price is not 0";

    CMarket::Get().OnQuote(spread, {{field::Price, 3}, {field::BestBid, 0}, {field::Open, -2}});
    ASSERT_TRUE(Await([&] { return key.GetField(field::Price) == 3; }));
    // The bid of 0 and the opening price of -2 are taken as they are. No ask has been sent, so the
    // ask gives the last price, 3, and not 0.
    const std::pair<int, CString> cases[] = {{field::BestBid, "0"}, {field::Open, "-2"}, {field::BestAsk, "3"}};
    for (const auto& [field, price] : cases) {
        ASSERT_TRUE(QuickOrderFromQuote(Frame(), key, field, QuickOrder::Fill));
        EXPECT_EQ(Form().GetDlgItem(CMiniTradeBase::Price)->GetWindowText(), price);
    }
    ASSERT_TRUE(QuickOrderFromQuoteKey(Frame(), key, 0, QuickOrder::Fill));
    EXPECT_EQ(Form().GetDlgItem(CMiniTradeBase::Price)->GetWindowText(), "0");
}

// Tries paths that this brokerage's own settings don't lead to: handing orders to a companion
// program, trading views in tabs of the workspace, a view made from XML and two handlers for menu
// entries.
TEST_F(Entry, WhatOnlyOtherBrokeragesConfigureOpensToo)
{
    const COrder order = MakeOrder("2330.TW", Lm_BS::Sell, 2000);
    GetAppListKey(SettingsRoot::User).Set("SynchronizeApp", CString("1")); // a companion that does not listen
    // The companion is turned on but nobody answers, so the order must come back into the bar and
    // the call still succeeds.
    ASSERT_TRUE(Trading().DispatchOrderToTradeTarget(order, OrderTarget::Companion));
    EXPECT_EQ(Form().GetOrder().Price, order.Price);

    constexpr int kBlack = 0, kBlue = 1, kWhite = 2;
    const auto getColors = [this] { return Frame().GetColorSet().GetKind(); };
    Frame().ExecuteCommand(cmd::BlueScheme);
    CWorkspaces& workspaces = Frame().GetWorkspaces();
    // Each slot gets a tab, is shown, and is removed again. The report slot has the black colours
    // while it is open and the others keep the blue ones; after the removal the first page is
    // active and blue.
    for (const int slot : {kReportSlot, kFirstWebSlot, kSlotCount - 1}) {
        workspaces.ShowSlotTab(slot, "Funds", "module://23?1");
        ASSERT_TRUE(workspaces.SwitchWorkspace(slot));
        EXPECT_TRUE(Await([&] { return dynamic_cast<CTradeViewWnd*>(workspaces.GetActiveContent()) != nullptr; }));
        EXPECT_EQ(getColors(), slot == kReportSlot ? kBlack : kBlue);
        // If the command isn't available in a slot, the comparison is made true on purpose. Where
        // it does run, the colours must be white.
        EXPECT_EQ(Frame().ExecuteCommand(cmd::LightMatchColors) ? getColors() : kWhite, kWhite);
        workspaces.RemoveSlotTab(slot);
        EXPECT_EQ(std::pair(workspaces.GetActiveChildIndex(), getColors()), std::pair(0, kBlue));
    }

    // The class in the XML decides which view is made. It must take an order like the other forms,
    // without standing in the trade screen.
    const std::unique_ptr<CViewBase> view = CreateTradeView(Frame(), ReadXml(R"(<View Class="CViewTrade"/>)"));
    ASSERT_TRUE(view);
    view->ShowWindow(true);
    ASSERT_TRUE(view->SetOrder({std::make_shared<COrder>(order)}));
    const COrder shown = FindVisible<CMiniTradeBase>(*view)->GetOrder();
    EXPECT_EQ(std::tuple(shown.BS, shown.Vol, shown.Price), std::tuple(order.BS, order.Vol, order.Price));

    EXPECT_FALSE(RunTradeMenuHandler(Frame(), "CMenuPurchaseHandler", {"https://stranger.example/", kService}));
    ASSERT_TRUE(RunTradeMenuHandler(Frame(), "CMenuCustomHandler", {"about:blank", kService}));
    ASSERT_TRUE(Await([&] { return GetActiveWindow() && GetActiveWindow() != &Frame(); }));
    EXPECT_TRUE(FindVisible<CKYHtmlCtrl>(*GetActiveWindow()));
}

// The focus is on the first order when a second one arrives. Delete must still cancel the first,
// so the focused row has to follow its order when rows are added.
TEST_F(Entry, TheListFollowsReportsCancelsTheOrderOfItsRowAndIsEmptyAfterTheLogout)
{
    ASSERT_TRUE(SendMessage(Frame().GetSafeHwnd(), WM_OPENREPORT("Q:BRUX:0")));
    COrder first = MakeOrder("2330.TW", Lm_BS::Buy, 1000), second = MakeOrder("2317.TW", Lm_BS::Buy, 3000);
    Send(first);
    CQueryView& view = AwaitRows(1);
    view.GetReport().SetFocusedRow(0);
    Send(second);
    AwaitRows(2);
    input::SavePicture(Frame(), "trade-screen-orders");
    input::During({Agree}, [] { input::PressKey(VK_DELETE); });
    EXPECT_TRUE(Await([&] { return !QueryOrder(first).IsWorking; }));
    EXPECT_TRUE(QueryOrder(second).IsWorking);

    const CWnd& status = *view.GetDlgItem(CQueryView::kStatus.value);
    AwaitRows(2);
    // The brokerage loses everything, so the query can't be answered and the status must say that
    // it failed. The text is formatted with an empty reason, which leaves the fixed beginning to
    // compare with.
    GetBrokerage().Lose(house::Loss::Everything);
    input::Click(*view.GetDlgItem(CQueryView::kQuery.value), {5, 5});
    EXPECT_TRUE(Await([&] { return status.GetWindowText().starts_with(Format(text::QueryFailed, "")); }));
    GetBrokerage().Lose(house::Loss::None);
    LogOut();
    // The view is still the same object after the logout, but its rows are gone and the status
    // tells that nobody is logged in.
    EXPECT_EQ(view.GetReport().GetRowCount(), 0);
    EXPECT_EQ(status.GetWindowText(), CString(text::CheckNotLoggedIn));
}

// While a cancellation is under way the row says so, also after the list has been read anew,
// although the brokerage still reports the order as working. A second Delete is turned away with a
// message.
TEST_F(Entry, AnOrderIsSeenToBeCancelledUntilTheAnswerComes)
{
    OrderUnasked();
    COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    Send(order);
    ASSERT_TRUE(Trading().ShowViewOf(Lm_DEAL::Stock, ViewKind::Query));
    CQueryView& view = AwaitRows(1);
    const auto getState = [&view] {
        return view.GetReport().GetRowRecord(0)->GetItem<CQueryItem>(CQueryView::kButtons + 1)->GetCaption();
    };
    view.GetReport().SetFocus();
    view.GetReport().SetFocusedRow(0);
    CSlowAnswers answers;
    // From here nothing is answered before Release, so the time between the request and its answer
    // can be looked at.
    answers.HoldBack();
    input::PressKey(VK_DELETE);
    EXPECT_EQ(getState(), CString(text::OrderCancelling));
    // The fresh rows come from the brokerage and know nothing of the request. The state has to be
    // added from what the program itself has under way.
    view.Reload();
    AwaitRows(1);
    EXPECT_EQ(getState(), CString(text::OrderCancelling));
    input::PressKey(VK_DELETE);
    EXPECT_EQ(view.GetDlgItem(CQueryView::kStatus.value)->GetWindowText(), CString(text::CheckMustWait));
    answers.Release();
    EXPECT_TRUE(Await([&] { return getState() != CString(text::OrderCancelling); }));
    EXPECT_FALSE(QueryOrder(order).IsWorking);
}

// Replacing an order ends in a new one, so a cancellation that comes in between must stop that. It
// can't be carried out at once; the status says that it will be, and in the end there is still
// just the one order.
TEST_F(Entry, WhoCancelsAnOrderThatIsBeingReplacedGetsNoNewOne)
{
    OrderUnasked();
    COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    Send(order);
    ASSERT_TRUE(Trading().ShowViewOf(Lm_DEAL::Stock, ViewKind::Query));
    CQueryView& view = AwaitRows(1);
    ASSERT_TRUE(Await([&view] { return view.IsCurrent(); }));
    view.GetReport().SetFocus();
    view.GetReport().SetFocusedRow(0);
    CSlowAnswers answers;
    answers.HoldBack();
    // No confirmation, and goesOn lets SendOrder return while the answer is held back. Otherwise
    // the Delete below could not come during the replacement.
    const SendWay way{.owner = &Frame(), .confirm = SendWay::Confirm::Never, .goesOn = true};
    const SendResult replaced = DealMgr()->SendOrder({std::make_shared<COrder>(order)}, AUTH_OPTION::Replace, way);
    input::PressKey(VK_DELETE);
    EXPECT_EQ(view.GetDlgItem(CQueryView::kStatus.value)->GetWindowText(), CString(text::OrderCancelsSoon));
    answers.Release();
    // Two things must have ended: the replacement itself and the cancellation that waited for it.
    // To check the count after the first alone would be too early.
    EXPECT_TRUE(Await([&] { return replaced.answered.IsSet() && DealMgr()->GetUnanswered() == 0; }));
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 1U);
}

// The cancellation starts outside the list, straight from the manager. The row must show it
// nevertheless, so the list has to be told of changes that it hasn't asked for.
TEST_F(Entry, AnOrderIsSeenToBeCancelledFromAnotherWindow)
{
    COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    Send(order);
    ASSERT_TRUE(Trading().ShowViewOf(Lm_DEAL::Stock, ViewKind::Query));
    CQueryView& view = AwaitRows(1);
    const auto isCancelling = [&view] {
        const auto& state = *view.GetReport().GetRowRecord(0)->GetItem<CQueryItem>(CQueryView::kButtons + 1);
        return state.GetCaption() == CString(text::OrderCancelling);
    };
    ASSERT_FALSE(isCancelling());
    CSlowAnswers answers;
    answers.HoldBack();
    DealMgr()->SendOrder({std::make_shared<COrder>(order)},
                         AUTH_OPTION::Cancel,
                         {.owner = &Frame(), .confirm = SendWay::Confirm::Never, .goesOn = true});
    EXPECT_TRUE(Await(isCancelling));
    answers.Release();
    EXPECT_TRUE(Await([&] { return !isCancelling(); }));
}

// When the list replaces another view, a click that was aimed at the old view could hit a cancel
// button that has just appeared there. Such a click has no effect, and one made later has.
TEST_F(Entry, AListThatHasJustComeTakesNoClickThatMayBeForTheViewBefore)
{
    OrderUnasked();
    COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    Send(order);
    const auto show = [this](Lm_DEAL deal, ViewKind kind) { ASSERT_TRUE(Trading().ShowViewOf(deal, kind)); };
    show(Lm_DEAL::Stock, ViewKind::Query);
    CRevUvezudAzev& report = AwaitRows(1).GetReport();
    // Clicks the first button of the first row and tells whether the order is being changed now.
    // It goes to the trade centre for that, as the row would show the effect only after being
    // redrawn.
    const auto cancel = [&report] {
        const ReportCell cell = report.GetCell(0, CQueryView::kButtons);
        input::Click(report, dynamic_cast<CVazRecItemButton&>(*cell.item).GetButtonRect(cell, 0).CenterPoint());
        return DealMgr()->GetTradeCenter().IsChanging(*dynamic_cast<CQueryView&>(*report.GetParent()).GetRowOrder(0));
    };
    for (const auto& [deal, kind] : {std::pair(Lm_DEAL::Stock, ViewKind::Match), {Lm_DEAL::Futures, ViewKind::Query}}) {
        show(deal, kind);
        input::Settle();
        // Time stands still from here to the end of the round, so the click follows the arrival of
        // the list at once. The last check comes after this scope and is therefore a later click.
        const input::Hurry customer;
        show(Lm_DEAL::Stock, ViewKind::Query);
        EXPECT_FALSE(cancel()) << static_cast<int>(kind);
    }
    AwaitRows(1);
    EXPECT_TRUE(cancel());
}

// The list is scrolled away from the place where the new order will appear, and after the sending
// it must begin with that order. This is tried unsorted and sorted by a column, where the new row
// may be anywhere.
TEST_F(Entry, TheListThatComesUpBeginsWithTheOrderThatHeHasJustSent)
{
    constexpr int kOrders = 40, kOrdered = CQueryView::kButtons + 6;
    OrderUnasked();
    for (int sent = 0; sent < kOrders; ++sent) {
        // The volumes alternate between 1000 and 3000, so no order equals the one before it and
        // could pass for a repetition.
        COrder order = MakeOrder("2303.TW", Lm_BS::Buy, sent % 2 == 0 ? 1000 : 3000);
        ASSERT_TRUE(Send(order));
    }
    ASSERT_TRUE(Trading().ShowViewOf(Lm_DEAL::Stock, ViewKind::Query));
    CQueryView& view = AwaitRows(kOrders);
    for (const int sorted : {-1, kOrdered}) {
        view.GetReport().SetSortOrder(sorted, 1);
        view.GetReport().SetTopRow(kOrders);
        ASSERT_TRUE(Trading().SendOrder(MakeOrder("2317.TW", Lm_BS::Buy, 2000), Frame()));
        EXPECT_TRUE(Await([&] { return view.GetRowOrder(view.GetReport().GetTopRow())->ProdID == "2317.TW"; }));
    }
}

// The limit against trading at the limit price needs a quote, yet the symbol has been taken out of
// the pool. The dialog for the new price has to fetch the quote, and the order must end one step
// lower.
TEST_F(Entry, ANewPriceFromTheListIsHeldAgainstTheQuoteOfASymbolThatNoPaneShows)
{
    CTradePriceSetting& setting = DealMgr()->GetTradeSetting();
    OrderUnasked();
    COrder order = MakeOrder("7502.TW", Lm_BS::Buy, 1000);
    // One price step below the order's own price. Down in the dialog makes the same step, so both
    // must arrive at this value.
    const double lower = StepPrice(order, -1);
    Send(order);
    while (StockMgr()->GetPoolStockKey(order.ProdID))
        StockMgr()->DelPoolStockKey(order.ProdID);
    setting.m_SafeSetting = {CTradeSafeSetting::NotAtLimit, CTradeSafeSetting::LimitUp};
    ASSERT_TRUE(Trading().ShowViewOf(Lm_DEAL::Stock, ViewKind::Query));
    CRevUvezudAzev& report = AwaitRows(1).GetReport();
    const auto hasQuote = [&] { return StockMgr()->GetPoolStockKey(order.ProdID)->IsQuoteValid(); };
    // The press on the button is put together by hand: the cell is taken from the report, its hit
    // is set to the wanted command, and the parent is notified as after a click.
    ReportCell button = report.GetCell(0, CQueryView::kButtons);
    button.hit = rowcommand::ChasePrice;
    input::During({[&] { EXPECT_TRUE(Await(hasQuote)); }, [] { input::PressKey(VK_DOWN), Agree(); }},
                  [&] { report.NotifyParent(RN_BUTTONCLICK(button)); });
    AwaitAnswers();
    // The list must show the new price after the answer without being asked again; the line below
    // compares with the brokerage.
    EXPECT_EQ(AwaitRows(1).GetRowOrder(0)->Price, lower); // if he cancels it now, he sees what he cancels
    EXPECT_EQ(QueryOrder(order).Price, lower);
}

// The price from the first look at the symbol is remembered, the symbol is dropped from the pool,
// and the clock goes on three hours. The bar must offer the price of the later time and not one
// that was kept.
TEST_F(Entry, TheBarOffersThePriceOfNow)
{
    constexpr int kHours = 3 * 60 * 60 * 1000;
    COrder order{.BS = Lm_BS::Buy};
    ASSERT_TRUE(order.SetSymbol("7502.TW"));
    const double earlier = COrderUtil::GetFitPrice(GetKey(order.ProdID), Lm_BS::Buy);
    while (StockMgr()->GetPoolStockKey(order.ProdID))
        StockMgr()->DelPoolStockKey(order.ProdID);
    ASSERT_FALSE(HasCurrentQuote(order.ProdID)); // nobody looks at it any more
    house::SetClock({kNow.date, kNow.millisecond + kHours}, 0);
    ASSERT_TRUE(Trading().GetVisibleTradeBar()->SetOrder(order));
    // Two conditions, since either alone could deceive: the offer has to differ from the earlier
    // price, and it has to agree with the quote that the pool holds now.
    EXPECT_TRUE(Await([&] {
        const double offered = Form().GetOrder().Price;
        return offered != earlier &&
               offered == COrderUtil::GetFitPrice(*StockMgr()->GetPoolStockKey(order.ProdID), Lm_BS::Buy);
    }));
}

// The entries of the menu have consecutive command numbers, so the loop goes on from the first
// until the menu knows none. Each is started from the first page, and the trade screen has to come
// up in its own slot.
TEST_F(Entry, EveryItemOfTheServicesMenuShowsAViewAndNoPageTakesTheScreensPlace)
{
    CMenu menu = Frame().GetMenus().GetMenu();
    int entries = 0;
    for (CommandId command{cmd::TradeMenuEntries.first}; menu.Find(command); ++command.value, ++entries) {
        Frame().GetWorkspaces().SwitchWorkspace(0);
        Frame().ExecuteCommand(command);
        EXPECT_TRUE(FindVisible<CViewBase>(Frame())) << menu.Find(command)->caption;
    }
    // Guards the loop itself: if the first entry weren't found it would end at once, and nothing
    // would have been tested.
    EXPECT_GE(entries, 6);
    EXPECT_EQ(Frame().GetActiveChildIndex(), kTradeSlot);
    EXPECT_FALSE(Trading().GetTradePaneManager().IsBarShown(Bar::Order));

    const CkyDoc* const page = Frame().GetWorkspaces().GetDocument(0);
    const CString link = page->GetLink().GetUrl();
    // One step back by Escape leads from the trade screen to the page, and its link must be the
    // one it had before.
    Frame().ExecuteCommand(cmd::EscapeStep);
    input::Settle();
    EXPECT_EQ(Frame().GetActiveChildIndex(), 0) << "his page, as he has left it";
    EXPECT_EQ(page->GetLink().GetUrl(), link);
    Frame().GetWorkspaces().SwitchWorkspace(kTradeSlot);

    // The link for an order form leaves the trade screen, goes to the page and turns the bar to
    // futures.
    ASSERT_TRUE(Frame().OpenLink("module://23?2"));
    EXPECT_EQ(Frame().GetActiveChildIndex(), 0);
    EXPECT_EQ(Trading().GetVisibleTradeBar()->GetTrade(), Lm_DEAL::Futures);
    Frame().GetWorkspaces().SwitchWorkspace(1);
    EXPECT_TRUE(Trading().GetTradePaneManager().IsBarShown(Bar::Order));
}

// The first list holds past fills and the second past orders. If the volume were counted in lots
// while the price is for a share, the amount would be off by a factor of 1000; the tolerance of 1
// allows for rounding.
TEST_F(Entry, ThePastIsListedInTheUnitsOfToday)
{
    ASSERT_TRUE(Trading().SelectTradeView(0, 16, 2));
    const COrder fill = *AwaitRows(1).GetRowOrder(0);
    EXPECT_NEAR(fill.Amount, fill.Price * fill.Vol, 1);
    ASSERT_TRUE(Trading().SelectTradeView(0, 16, 1));
    const COrder order = *AwaitRows(1).GetRowOrder(0);
    // The first order must be the one to which the first fill belongs, with the matched volume in
    // the same unit as the fill's.
    EXPECT_EQ(std::tuple(order.ProdID, order.BS, order.MatchVol), std::tuple(fill.ProdID, fill.BS, fill.Vol));

    Frame().ExecuteCommand(cmd::ShowAccounting);
    CDialog& book = *CTradeWindows::Get().Find(TradeWindow::Book);
    EXPECT_TRUE(Await([&] { return FindVisible<CViewStrategyTitleReport>(book)->GetReport().GetRowCount() > 0; }));
    input::SavePicture(book, "trade-book");
}

// The order has to outlast no dock side, the change to the keyboard bar, the move to the top and a
// smaller window. After a restart the bar comes back with its form and at its edge, though not
// before he has logged in.
TEST_F(Entry, TheBarKeepsItsOrderWhereverItStandsAndComesBackAsHeLeftIt)
{
    CTradePaneManager& panes = Trading().GetTradePaneManager();
    ClickPrice("2330.TW", field::BestBid);
    const CString entered = Form().GetOrder().GetXML();
    panes.DockTradePane(Bar::Order, std::nullopt);
    // The height that the form needs depends on its width, so the layout is finished when the real
    // height equals the one computed for the real width.
    EXPECT_TRUE(
        Await([&] { return Form().GetClientRect().Height() == Form().GetHeight(Form().GetClientRect().Width()); }));
    Frame().ExecuteCommand(cmd::KeyboardOrderBar);
    Frame().ExecuteCommand(cmd::OrderBarAtTop);
    Resize({800, 600});
    EXPECT_TRUE(
        Await([&] { return Form().GetClientRect().Height() == Form().GetHeight(Form().GetClientRect().Width()); }));
    EXPECT_EQ(Form().GetOrder().GetXML(), entered);
    input::SavePicture(Frame(), "entry-top");

    LogOut();
    GetProgram().Restart();
    GetProgram().LogIn("2330.TW");
    EXPECT_FALSE(Trading().GetVisibleTradeBar());
    EXPECT_FALSE(Frame().ExecuteCommand(cmd::SelectTradeTab));
    LogIn("demo");
    const CTradePane& pane = Trading().GetTradePaneManager().GetTradePane();
    EXPECT_TRUE(pane.IsWindowVisible() && pane.IsQuickBar() && pane.GetDirection() == DockSide::Top);
}

// Where he is about to click nothing may change by itself, and whoever logs in again goes on where he was. But a
// further Enter, as the login seems slow, is no order.
TEST_F(Entry, TheTradeScreenKeepsWhatHeHasEnteredThroughEachLoginOfHis)
{
    // The service that holds the login to the program. It is apart from the login for trading,
    // which LogOut and LogIn of the fixture handle, so a full logout below takes both.
    CMgrKys& login = GetServices()->GetMgrKys();
    ASSERT_TRUE(Trading().SelectTradeView(0, 0));
    const COrder entered = MakeOrder("2317.TW", Lm_BS::Buy, 2000);
    ASSERT_TRUE(Trading().GetVisibleTradeBar()->SetOrder(entered));
    // Compares product, side, price and volume. The "2" that is typed below gives the same 2000 as
    // before, so the expected order holds for the typed state as well.
    const auto isThere = [&] {
        const COrder shown = Form().GetOrder();
        return std::tuple(shown.ProdID, shown.BS, shown.Price, shown.Vol) ==
               std::tuple(entered.ProdID, entered.BS, entered.Price, entered.Vol);
    };
    Form().GoTo(CMiniTradeBase::Volume);
    input::Type("2");
    login.DoReLogin();
    ASSERT_TRUE(Await([&] { return !login.IsRenewing(); }));
    input::Settle();
    ASSERT_EQ(Frame().GetActiveChildIndex(), kTradeSlot);
    EXPECT_TRUE(isThere()) << "the program has renewed his login";
    // A renewal in the background must not take the keyboard from the field in which he is typing.
    EXPECT_TRUE(Form().GetDlgItem(CMiniTradeBase::Volume)->HasFocus());

    LogOut();
    login.Logout();
    input::Settle();
    EXPECT_NE(Frame().GetActiveChildIndex(), kTradeSlot);
    EXPECT_FALSE(Frame().ExecuteCommand(cmd::SelectTradeTab));
    GetProgram().LogIn("2330.TW");
    LogIn("demo");
    input::Settle();
    ASSERT_EQ(Frame().GetActiveChildIndex(), kTradeSlot);
    EXPECT_TRUE(isThere()) << "he has logged in again";
    OrderUnasked();
    // After the new login the keyboard stands at the code, so this Enter moves on to the price.
    // With confirmations off, an Enter that sent would leave an order behind.
    input::PressKey(VK_RETURN);
    EXPECT_TRUE(Form().GetDlgItem(CMiniTradeBase::Price)->HasFocus()) << "led on from the code";
    EXPECT_TRUE(QueryOrders(AccountKind::Securities).empty());
}

// Uses one entry, the deletion of drawings, as the sign that the tools of the analysis page are in
// the menu. They must remain when the trade screen comes up and also when the menus are built anew
// while it is shown.
TEST_F(Entry, TheMenuOfPagesStaysWhileHeIsOnTheTradeScreenWhoeverTrades)
{
    const auto hasTools = [this] {
        CMenu menu = Frame().GetMenus().GetMenu();
        return menu.Find(cmd::DeleteDrawings) != nullptr;
    };
    ASSERT_TRUE(Frame().OpenLink("page://[Kyro.RCFILE]\\ANALYSIS"));
    input::Settle();
    EXPECT_TRUE(hasTools());
    ASSERT_TRUE(Trading().SelectTradeView(0, 0));
    EXPECT_TRUE(hasTools());
    Frame().GetMenus().RebuildMenus();
    EXPECT_TRUE(hasTools());
}

// The bar gets an edge and a width, is made to float by its button, and then the program restarts.
// The next press on the button must bring it back to that edge and width, so both have to be
// stored while it floats.
TEST_F(Entry, ABarThatFloatedComesBackToItsEdgeEvenAfterARestart)
{
    constexpr int kWidth = 300;
    // Looked up at each use, because the restart makes new panes and a kept reference would belong
    // to the old window.
    const auto getBar = [this]() -> CXTPDockingPane& { return *Trading().GetTradePaneManager().GetPane(Bar::Report); };
    const auto clickFloatButton = [&] {
        CXTPDockingPane& bar = getBar();
        input::Click(bar, bar.GetButtonRect(CXTPDockingPane::kFloatButton).CenterPoint());
    };
    Trading().GetTradePaneManager().DockTradePane(Bar::Report, DockSide::Right);
    Trading().GetTradePaneManager().SetPaneSize(getBar(), {kWidth, 100});
    clickFloatButton();
    ASSERT_TRUE(getBar().IsFloating());

    LogOut();
    GetProgram().Restart();
    GetProgram().LogIn("2330.TW");
    LogIn("demo");
    ASSERT_TRUE(getBar().IsFloating());
    clickFloatButton();
    ASSERT_FALSE(getBar().IsFloating());
    EXPECT_EQ(getBar().GetDirection(), DockSide::Right);
    EXPECT_EQ(getBar().GetClientRect().Width(), kWidth);
}

// Sets a limit of 2 lots and a list of barred products through the dialog, which first has to
// refuse two incomplete entries. Then one order breaks each rule, and the reason must be told in a
// box and in the status bar.
TEST_F(Entry, ALimitThatHeSetsIsCheckedAndThenHoldsForTheBar)
{
    using Page = dialog::SafeStocksPage;
    // Static, so that the steps below can call it without capturing anything.
    static constexpr auto expectRemoving = [] {
        using Products = dialog::SafeProducts;
        const auto mayRemove = [] {
            return GetActiveWindow()->GetCommandFace({Products::RemoveBarred.value}).IsEnabled();
        };
        EXPECT_FALSE(mayRemove()) << "he has chosen none";
        Item(Products::BarredList).SetCurSel(0);
        EXPECT_TRUE(mayRemove());
    };
    input::During({[] { Item(Page::LimitsLots).Click(), Item(Page::Lots).SetWindowText("500"), Agree(); },
                   [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::SafeLotsTooMany)); },
                   [] { Item(Page::Lots).SetWindowText("2"), Item(Page::Bars).Click(), Agree(); },
                   [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::SafeListEmpty)); },
                   [] { Item(Page::EditBarred).Click(); },
                   [] { input::Type("2454"), input::PressKey(VK_RETURN), expectRemoving(); },
                   [] { input::Type("2317"), Agree(); },
                   [] { input::SavePicture(*GetActiveWindow(), "safety-limits"), Agree(); }},
                  [&] { Frame().ExecuteCommand(cmd::SafetyLimits); });
    // 2330.TW fails by its 3 lots against 2. 2317.TW is within the limit with its one lot and
    // fails because it was barred, and that code was typed without Enter before agreeing, so the
    // dialog must have taken it all the same.
    const std::tuple<CString, CString, CString> cases[] = {{"2330.TW", "3", Format(text::SafeTooManyLots, 2)},
                                                           {"2317.TW", "1", text::SafeBarredProduct}};
    for (const auto& [symbol, lots, reason] : cases) {
        ClickPrice(symbol, field::BestBid);
        input::Type(lots);
        CString told;
        input::During({[&] { told = input::AnswerBox(DialogResult::Ok); }}, [] { input::PressKey(VK_RETURN); });
        EXPECT_NE(told.find(reason), CString::npos) << told;
        EXPECT_TRUE(Frame().GetStatusBar().GetWindowText().ends_with(safety::AddAdvice(reason)));
    }
    EXPECT_TRUE(QueryOrders(AccountKind::Securities).empty());
}

// Sets the side for a click on the bid, the lots, the condition and the splitting in one visit,
// with one refused entry in between, and then looks at the order that a click produces. Restoring
// the defaults must reset those values but leave the limits, which have a dialog of their own.
TEST_F(Entry, HisDefaultsReachTheBarAndRestoringThemSparesHisLimits)
{
    using Page = dialog::OrderDefaultsPage;
    const auto showDefaults = [] { input::PressKey('D', {.alt = true}); };
    DealMgr()->GetTradeSetting().m_SafeSetting.stockLimits = CTradeSafeSetting::MostLots;
    input::During({[] { Item(dialog::ClickSidePage::BidSells).Click(); },
                   showDefaults,
                   [] { Item(Page::Lots).SetWindowText("1.5"), Agree(); },
                   [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::DefaultLotsRange)); },
                   [] { Item(Page::Lots).SetWindowText("4"), Item(Page::Ioc).Click(); },
                   [] { Item(Page::Splits).Click(), Item(Page::SplitLots).SetWindowText(""); },
                   [] { input::SavePicture(*GetActiveWindow(), "trade-settings"), Agree(); }},
                  [&] { Frame().ExecuteCommand(cmd::TradeSettings); });
    // The number of lots for a piece was left empty while splitting was ticked, and 99 takes its
    // place; an empty field doesn't turn the splitting off.
    EXPECT_EQ(DealMgr()->GetTradeSetting().m_nSplitVol, 99) << "he wants large orders in pieces";
    ClickPrice("2330.TW", field::BestBid);
    const COrder order = Form().GetOrder();
    // The bid sells now, and the default of 4 lots makes 4000 shares.
    EXPECT_EQ(std::tuple(order.BS, order.Vol, order.Cond), std::tuple(Lm_BS::Sell, 4000, Lm_COND::IOC));

    input::During(
        {[] { Item(dialog::TradeSettings::Restore).Click(); }, [] { input::AnswerBox(DialogResult::Yes); }, Agree},
        [&] { Frame().ExecuteCommand(cmd::TradeSettings); });
    EXPECT_EQ(DealMgr()->GetTradeSetting().GetTPSettingType(Lm_DEAL::Stock).DefPieces, 1);
    EXPECT_EQ(DealMgr()->GetTradeSetting().m_SafeSetting.stockLimits, CTradeSafeSetting::MostLots);
}

TEST(Allocation, RatiosMustMakeAWhole)
{
    // The dialog runs without the main program here, so the texts that it shows must be loaded
    // first.
    ASSERT_NE(LoadLanguageLibrary(0), "");
    CBruxSelectAccountDlg dialog(nullptr, {{.tradeID = "A1"}, {.tradeID = "A2"}, {.tradeID = "A3"}});
    // The stored text is matched against the three accounts: "a1" is found in spite of its small
    // letter, and "B" is none of them, so its 10 percent are lost. That leaves 60 and 30, which
    // make 90, and the dialog refuses to close.
    dialog.PrepareAllocation("2;a1;60;A2;30;B;10");
    CRevUvezudAzev& report = dialog.GetReport();
    input::Run(dialog,
               {Agree,
                [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::AllocationNotWhole)); },
                [&] { report.EnterText(report.GetCell(1, CBruxSelectAccountDlg::Percent), "40.9"), Agree(); }});
    // The entry "40.9" is cut to 40, which makes 60 + 40 = 100. The account A3 has no share and
    // doesn't appear.
    EXPECT_EQ(dialog.AllocationText(), "2;A1;60;A2;40");
}

TEST(MenuHandlers, APagesOwnPercentSignsStay)
{
    const CTime now(2026, 12, 28, 10, 0, 5);
    // The places marked %s are filled in turn with the account, the date and the time, 10:00:05
    // becoming 100005. "%20" and "%n" are part of the page's own address and must come through
    // unchanged, so the text can't simply be given to a printf.
    EXPECT_EQ(FormatCertificatePage("a%20%n?u=%s&d=%s&t=%s", 7005, "A1", now), "a%20%n?u=A1&d=20261228&t=100005");
    // For this other number nothing is filled in, and even a lone %s stays.
    EXPECT_EQ(FormatCertificatePage("%s", 7002, "A1", now), "%s");
}
} // namespace
