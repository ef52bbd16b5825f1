// The small windows that are enough to trade with.
#include "bars/LineDownWnd.h"
#include "base/UserFolders.h"
#include "base/WindowSettings.h"
#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "kySymbol/SymbolList.h"
#include "kyTrade/OrderUtil.h"
#include "pages/PageFiles.h"
#include "panes/PaneMessages.h"
#include "program/StoreNotice.h"
#include "quote/QuoteGridWnd.h"
#include "quote/QuotePaneWnd.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Trading.h"
#include "services/KywMgr.h"
#include "symbols/StockMgr.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "tick/pane/ViewKinds.h"
#include "trade/book/TradeWindows.h"
#include "trade/frame/FrameTrading.h"
#include "trade/login/MgrLm2.h"
#include "trade/mini/MiniTradeDlg.h"
#include "trade/mini/MiniTradeQuoteWnd.h"
#include "trade/reports/quick/QuickReportPaneWnd.h"
#include "trade/testing/FindVisible.h"
#include "trade/testing/TestTrader.h"
#include "ui/Pointer.h"

namespace
{
// Drives the small order windows as a customer would: it opens them through CTradeWindows, types,
// clicks and presses keys, and reads the outcome from the form, the quotes beside it or the trade
// data. Open and Show settle the input before they hand out a window, so a test meets one that has
// caught up. The panes beside the form are addressed by tab index: 0 shows one symbol, 1 and 2 are
// lists of quotes, 3 holds the holdings and 5 the fills. What arrives from the market or the trade
// service comes later and is waited for with Await.
class MiniTrade : public testing::Test, public CTestTrader
{
protected:
    // The tests call this while the window is closed; one that is already open they reach with
    // Find or CTradeWindows::Open. The kind must be one whose window is a CMiniTradeDlg, as the
    // cast to a reference throws for another class.
    CMiniTradeDlg& Open(TradeWindow kind)
    {
        CTradeWindows::Get().Toggle(kind, GetProgram().GetFrame());
        input::Settle();
        return dynamic_cast<CMiniTradeDlg&>(*CTradeWindows::Get().Find(kind));
    }
    static CMiniTradeBase& Form(CMiniTradeDlg& window) { return *window.GetForms().GetForm(); }
    // The current pane is read after the switch has settled, so it belongs to the new tab. Tests
    // keep using a returned pane after they have moved on to another tab, so leaving a tab must
    // not destroy its pane.
    static CPaneWnd& Show(CMiniTradeDlg& window, int tab)
    {
        window.GetQuotes().GetPlace()->SwitchToIndex(tab);
        input::Settle();
        return *window.GetQuotes().GetPlace()->GetCurrentPaneWnd();
    }
};

TEST_F(MiniTrade, AnOrderGoesFromAQuoteToItsFillInThisWindowAlone)
{
    GetProgram().GetFrame().ExecuteCommand(cmd::MiniTrade);
    input::Settle();
    auto& window = dynamic_cast<CMiniTradeDlg&>(*CTradeWindows::Get().Find(TradeWindow::MiniOrder));
    CPaneWnd& quotes = Show(window, 1);
    quotes.SelectSymbol("2317.TW", nullptr);
    // The selection touches the quotes alone; the form gets the code from them a little later,
    // hence the wait.
    ASSERT_TRUE(Await([&] { return Form(window).GetOrder().ProdID == "2317.TW"; }));
    input::SavePicture(window, "mini-list");
    EXPECT_EQ(Show(window, 0).GetSymbolId(), "2317.TW");
    const double ask = COrderUtil::GetFitPrice(GetKey("2317.TW"), Lm_BS::Buy);
    input::SavePicture(window, "mini-symbol");

    SendMessage(Show(window, 0).GetSafeHwnd(), WM_SETSYMBOL("2317.TW"));
    Form(window).SetOrder({.DealType = Lm_DEAL::Stock, .ProdID = "2317.TW", .BS = Lm_BS::Buy, .Price = ask});
    // The click does not return while the question that it raises is open, so the Return that
    // answers it has to come from within During.
    input::During({[] { input::PressKey(VK_RETURN); }},
                  [&] { dynamic_cast<CButton&>(*Form(window).GetDlgItem(CMiniTradeBase::Send)).Click(); });
    auto& fills = dynamic_cast<CQuickReportPaneWnd&>(Show(window, 5));
    // Exactly one fill: the price was fetched as one that fits a buy so that the order does not
    // just rest in the market.
    EXPECT_TRUE(Await([&] { return fills.GetReport()->GetFills().GetRowCount() == 1; }));
    input::SavePicture(window, "mini-fills");
    auto& holdings = dynamic_cast<CQuickReportPaneWnd&>(Show(window, 3));
    auto& list = dynamic_cast<CViewStrategyTitleReport&>(*holdings.GetAccountView());
    EXPECT_TRUE(Await([&] { return list.GetReport().GetRowCount() > 0; }));
    input::SavePicture(window, "mini-holdings");
}

// While it is renewed nobody knows what he may trade, and all forms are offered.
TEST_F(MiniTrade, HeTypesOnWhileHisLoginIsRenewed)
{
    const AccInfo account = GetAccount(AccountKind::Securities);
    CMiniTradeDlg& window = Open(TradeWindow::MiniOrder);
    // The first pass keeps all accounts that the login brought, the second leaves him the
    // securities account alone. In the second the offered forms therefore change when the renewal
    // begins and ends, and the typing has to survive that.
    for (const bool tradesAll : {true, false}) {
        if (!tradesAll) {
            ITSObject& object = *DealMgr()->GetTSObject();
            object.ResetAccounts();
            object.AddAccount(account);
        }
        Form(window).SetOrder(MakeOrder("2317.TW", Lm_BS::Buy, 1000));
        Form(window).GoTo(CMiniTradeBase::Volume);
        input::Type("1");
        RenewLogin();
        input::Settle();
        input::Type("2");
        // The field counts lots of 1000: the "1" replaces what stood there and the "2" joins it
        // after the renewal, so 12 lots make 12'000. Had the form lost its text, caret or focus in
        // between, the two digits would not have met.
        EXPECT_EQ(Form(window).GetOrder().Vol, 12'000) << tradesAll;
    }
}

TEST_F(MiniTrade, ADoubleClickOnAPriceLeadsFromTheVolumeToThatOfTheNextOrder)
{
    CMiniTradeDlg& window = Open(TradeWindow::MiniOrder);
    auto& grid = *FindVisible<CQuoteGridWnd>(Show(window, 1));
    int column = 0;
    // The column is looked up by its field, so the test holds in whatever order the columns stand.
    while (column < grid.GetColumnCount() && grid.GetColumnField(column) != field::Price)
        ++column;
    ASSERT_TRUE(Await([&] { // the table may get its quote later
        // Each attempt starts from the volume again, because the double click before it may have
        // moved the focus although there was no price to take yet.
        Form(window).GoTo(CMiniTradeBase::Volume);
        input::DoubleClick(grid, grid.GetCellRect(2, column).CenterPoint());
        return Form(window).GetOrder().Price > 0;
    }));
    input::Type("2");
    // Nothing was clicked after the price, so the "2" shows where the keyboard is: in the volume,
    // with the old text selected, where 2 lots of 1000 make 2000.
    EXPECT_EQ(Form(window).GetOrder().Vol, 2000);
}

TEST_F(MiniTrade, AFormThatHasJustComeTakesNoClickThatMayBeForTheOneBefore)
{
    CTradeBar& bar = *CFrameTrading::Of(GetProgram().GetFrame())->GetVisibleTradeBar();
    // A click that is swallowed leaves no trace but an unchanged volume, so the volume is compared
    // before and after.
    const auto press = [](CMiniTradeBase& form) {
        const int before = form.GetOrder().Vol;
        input::Click(*form.GetDlgItem(CMiniTradeBase::VolumeUp), {5, 5});
        return form.GetOrder().Vol != before;
    };
    const auto check = [&press](const auto& show, const auto& getForm) {
        // Futures come first and settle, so that the change to stocks surely brings another form.
        show(Lm_DEAL::Futures);
        input::Settle();
        {
            // Lives for this block only. While it does, a click right behind the change must do
            // nothing; once it is gone, the same click on the same button must count. The form is
            // asked for after the change, as a pointer from before would mean the futures form.
            const input::Hurry customer;
            show(Lm_DEAL::Stock);
            EXPECT_FALSE(press(*getForm()));
        }
        EXPECT_TRUE(press(*getForm()));
    };
    check([&bar](Lm_DEAL deal) { bar.ChangeTrade(deal); }, [&bar] { return bar.GetActiveTradeDlg(); });
    // The order bar and the small window switch their forms by different calls, so both go through
    // the same check.
    COrderTabs& tabs = Open(TradeWindow::MiniOrder).GetForms();
    check([&tabs](Lm_DEAL deal) { tabs.SelectDeal(deal); }, [&tabs] { return tabs.GetForm(); });
}

// They may cover the main window, which says so too.
TEST_F(MiniTrade, ItAndTheBookSayThatTheirPricesStandStill)
{
    std::vector<CWnd*> notices;
    for (const TradeWindow kind : {TradeWindow::MiniOrder, TradeWindow::Book}) {
        CWnd& window = *CTradeWindows::Get().Open(kind, GetProgram().GetFrame());
        notices.push_back(window.GetDlgItem(CLineDownWnd::kID));
    }
    // Both notices must be in the wanted state. If just one is visible, neither areSeen(true) nor
    // areSeen(false) holds, so each wait lasts until the two windows agree.
    const auto areSeen = [&notices](bool seen) {
        return std::ranges::all_of(notices, [seen](const CWnd* each) { return each->IsWindowVisible() == seen; });
    };
    EXPECT_TRUE(areSeen(false));
    GetMarket().BreakLine(600'000);
    EXPECT_TRUE(Await([&] { return areSeen(true); }));
    // The comparison gives the number in the name: line-down-1 is the order window, line-down-0
    // the book.
    for (CWnd* const notice : notices)
        input::SavePicture(*notice->GetTopLevel(), Format("line-down-%d", notice == notices.front()));
    // Another break, with 1 in place of 600'000, ends the long one, and the notices have to go by
    // themselves.
    GetMarket().BreakLine(1);
    EXPECT_TRUE(Await([&] { return areSeen(false); }));
}

TEST_F(MiniTrade, TheKeyboardIsAtTheCodeEachTimeThatItOpens)
{
    // The second round is the telling one: Tab had moved the focus off the code before Escape
    // closed the window, so a window that just kept its old focus would fail here.
    for (int time = 0; time < 2; ++time) {
        CMiniTradeDlg& window = Open(TradeWindow::MiniOrder);
        EXPECT_TRUE(Form(window).GetDlgItem(CMiniTradeBase::Symbol)->HasFocus()) << time;
        input::PressKey(VK_TAB);
        input::PressKey(VK_ESCAPE);
        EXPECT_FALSE(window.IsWindowVisible());
    }
    CMiniTradeBase& form = Form(Open(TradeWindow::MiniOrder));
    form.GoTo(CMiniTradeBase::Send);
    // Now the window stays open behind the main window with its focus on the send button. Opening
    // it again must lead to the code as well, and in the same form, since the reference from
    // before is used for the check.
    GetProgram().GetFrame().SetForegroundWindow();
    input::Settle();
    ASSERT_TRUE(CTradeWindows::Get().Open(TradeWindow::MiniOrder, GetProgram().GetFrame()));
    input::Settle();
    EXPECT_TRUE(form.GetDlgItem(CMiniTradeBase::Symbol)->HasFocus());
}

TEST_F(MiniTrade, ALookAtItsListsLeavesTheSymbolThatItShows)
{
    CMiniTradeDlg& window = Open(TradeWindow::MiniOrder);
    const CPaneWnd& symbol = Show(window, 0);
    // A copy from before the switch. The pane itself stays reachable while tab 1 is in front, so
    // the last line compares the same pane with its former state.
    const CString shown = symbol.GetSymbolId();
    EXPECT_NE(Show(window, 1).GetSymbolId(), shown) << "it begins with the first of his list";
    EXPECT_EQ(symbol.GetSymbolId(), shown);
}

TEST_F(MiniTrade, ItsTabsAreFixedAndEachListIsItsOwn)
{
    const CString name = "MINITRADE";
    const auto stored = LoadSystemPage(name);
    auto& tabs = stored->GetCurrentPage()->GetPane(0)->tabs;
    const auto getNames = [](const auto& listed) {
        std::vector<CString> names;
        for (const auto& tab : listed)
            names.push_back(tab->paneName);
        return names;
    };
    // Noted before the page is altered, as these are the names that the window must show in spite
    // of it.
    const std::vector<CString> shipped = getNames(tabs);
    Owned<CPaneDescriptor> foreign = tabs.front();
    foreign->mode = pane::KChart;
    foreign->NeedModeData(pane::KChart);
    // One tab goes and a chart comes in at the front, so the number of tabs is unchanged and only
    // their names and order give the stored page away. It has to be saved before the window opens.
    tabs.erase(tabs.begin() + 3);
    tabs.insert(tabs.begin(), foreign);
    ASSERT_TRUE(SaveSystemPageCopy(name, *stored));

    CMiniTradeDlg& window = Open(TradeWindow::MiniOrder);
    CPaneFrame& place = *window.GetQuotes().GetPlace();
    EXPECT_EQ(getNames(place.GetPlace().tabs), shipped);
    for (const CommandId command : {cmd::AddTab, cmd::DeleteTab, cmd::SetupWizard})
        EXPECT_FALSE(place.GetCommandFace(command).IsEnabled());

    auto& quotes = dynamic_cast<CQuotePaneWnd&>(Show(window, 1));
    // With a single row the step to the next symbol below would prove nothing.
    ASSERT_GT(quotes.GetRows().GetCount(), 1);
    // The pair holds copies of both IDs, not pointers to them, so a later change in the
    // descriptors shows up in a comparison.
    const auto getLists = [&place] {
        return std::pair(*place.GetDescriptorAt(1)->GetCurrentModeData()->GetListID(),
                         *place.GetDescriptorAt(2)->GetCurrentModeData()->GetListID());
    };
    const auto lists = getLists();
    ASSERT_TRUE(quotes.ExecuteCommand(cmd::NextSymbol));
    EXPECT_EQ(getLists(), lists);
    const CString symbol = quotes.GetSymbolId();
    quotes.SetFocus();
    input::PressKey(VK_RETURN);
    input::Settle();
    EXPECT_EQ(place.GetCurrentMode(), 0) << "a page of the symbol would need a main window";
    EXPECT_EQ(place.GetPane(0)->GetSymbolId(), symbol);

    // Tab 1 is given the list of tab 2, so that the restored page has something to put right.
    place.GetDescriptorAt(1)->GetCurrentModeData()->SetListID(lists.second);
    input::During({[] { input::AnswerBox(DialogResult::Yes); }}, [&place] {
        EXPECT_TRUE(place.ExecuteCommand(cmd::RestorePage));
        input::Settle();
    });
    // After the restoring the place is fetched from the window again, not taken from the reference
    // made before it. The list is back, while the symbol that he was looking at stays.
    EXPECT_EQ(*window.GetQuotes().GetPlace()->GetDescriptorAt(1)->GetCurrentModeData()->GetListID(), lists.first);
    EXPECT_EQ(window.GetQuotes().GetPlace()->GetPane(0)->GetSymbolId(), symbol);
    input::SavePicture(window, "mini-restored");
}

TEST_F(MiniTrade, F5ReadsWhatStandsBesideTheFormAnew)
{
    struct Listener : CWnd {
        Listener() { On(WM_RELOAD, &Listener::OnReload); }
        void OnReload() { ++count; }
        int count = 0;
    } listener;
    CMiniTradeDlg& window = Open(TradeWindow::MiniOrder);
    // A child of the quotes, so it hears the reload only if that is passed on to what stands among
    // them, though the key is pressed in the form.
    listener.Create({.parent = &window.GetQuotes(), .style = WS_CHILD});
    Form(window).SetFocus();
    // VK_F1 + 4 is F5. A count of 1 also rules out that the reload is sent twice.
    input::PressKey(VK_F1 + 4);
    EXPECT_EQ(listener.count, 1);
    // The parent outlives this local object, so its window has to go while the object still
    // exists.
    listener.DestroyWindow();
}

TEST_F(MiniTrade, TheRoomThatItsQuotesGotIsThereAgainThoughTheProgramEndedWithItOpen)
{
    CMiniTradeDlg& window = Open(TradeWindow::MiniOrder);
    // Returns the width that the quotes really have afterwards, so no expectation has to know how
    // the window shares out the 70 pixels.
    const auto widen = [&window] {
        CRect place = window.GetWindowRect();
        place.right += 70;
        window.MoveWindow(place);
        return window.GetQuotes().GetClientRect().Width();
    };
    const int stored = widen();
    Show(window, 2);
    window.ExecuteCommand(CommandId{25275}); // larger letters
    StoreWaiting();                          // as each minute
    // Read while the window is still open, so only what StoreWaiting wrote can be found here,
    // nothing that closing might add.
    const CSettingsKey settings = GetWindowSettings(0, GetUserFolderName()).GetKey("MiniTrade");
    EXPECT_EQ(settings.GetInt("QuotesWidth", 0), stored) << "after a crash";
    EXPECT_EQ(LoadSystemPage("MINITRADE")->GetCurrentPage()->GetPane(0)->active, 2) << "after a crash";
    // This second width comes after the storing, so the restart itself has to save it from the
    // open window.
    const int width = widen();
    GetProgram().Restart();
    GetProgram().LogIn("2330.TW");
    LogIn("demo");
    EXPECT_EQ(Open(TradeWindow::MiniOrder).GetQuotes().GetClientRect().Width(), width);
}

TEST_F(MiniTrade, WhatHeHasHiddenStaysHiddenWhicheverMainWindowOpensIt)
{
    CFrameMgr& frames = GetProgram().GetFrames();
    ASSERT_TRUE(frames.CreateMainFrame());
    // The second main window is in front both before and after the restart, so the setting may not
    // hang on the first one.
    frames.GetMainFrame(1)->SetForegroundWindow();
    input::Settle();
    // This command turns the quotes off and, given again, on; so it is given once here and not
    // repeated after the restart.
    Open(TradeWindow::MiniOrder).ExecuteCommand(CommandId{25537});
    GetProgram().Restart();
    GetProgram().LogIn("2330.TW");
    GetProgram().GetFrames().GetMainFrame(1)->SetForegroundWindow();
    LogIn("demo");
    EXPECT_FALSE(Open(TradeWindow::MiniOrder).GetQuotes().IsWindowVisible());
}

TEST_F(MiniTrade, WhatHeHoldsIsQuotedAndWhatHeBuysJoinsIt)
{
    CTradeSvcKyw2& service = GetMgrLm2()->GetTradeData(0);
    service.StartProcTradeData(GetServices()->GetMgrLm().GetTSObject(0)->shared_from_this());
    CMiniTradeDlg& window = Open(TradeWindow::MiniOrder);
    const auto& quotes = dynamic_cast<CQuotePaneWnd&>(Show(window, 2));
    const auto isQuoted = [&quotes](const CString& symbol) { return quotes.GetRows().FindRowOfSymbol(symbol) >= 0; };
    // Asked of the trade service directly, so that the expectation does not come from the window
    // under test.
    const auto held = LmpResult_QueryHolding(Ask(
        LmpRequest_QueryHolding(*DealMgr()->GetTSObject(kService), AccountKind::Securities), AccountKind::Securities));
    ASSERT_TRUE(held && !held->empty());
    EXPECT_TRUE(Await([&] { return isQuoted(held->front().StockID); }));

    const CString bought = "2002.TW";
    ASSERT_FALSE(isQuoted(bought));
    COrder order = MakeOrder(bought, Lm_BS::Buy, 1000, COrderUtil::GetFitPrice(GetKey(bought), Lm_BS::Buy));
    // While the mouse is over the quotes no row may be added, or a click could hit another symbol
    // than the one aimed at.
    SetCursorPos(quotes.ClientToScreen(quotes.GetClientRect().CenterPoint()));
    ASSERT_EQ(Send(order).accepted, 1);
    // The purchase must first have reached the list of holdings. Without this wait the missing row
    // below could simply mean that the news had not come yet.
    ASSERT_TRUE(Await([&] {
        CString listed;
        return GetStockMgr()->GetSymbolListMgr()->GetSymoblIDList("ALLMYSTOCKLISTS", listed, kListHoldings) &&
               listed.find(bought) != CString::npos;
    }));
    input::Settle();
    EXPECT_FALSE(isQuoted(bought)) << "another row would have come under the mouse";
    // An empty point is 0, 0, the corner of the screen, away from the quotes; now the row that was
    // held back may appear.
    SetCursorPos({});
    EXPECT_TRUE(Await([&] { return isQuoted(bought); }));
    input::SavePicture(window, "mini-held");
    // He held none of it before, so selling the same 1000 leaves nothing and the row has to go
    // again.
    COrder sale = MakeOrder(bought, Lm_BS::Sell, 1000, COrderUtil::GetFitPrice(GetKey(bought), Lm_BS::Sell));
    ASSERT_EQ(Send(sale).accepted, 1);
    EXPECT_TRUE(Await([&] { return !isQuoted(bought); }));
    service.StopProcTradeData();
}

TEST_F(MiniTrade, FormsAndQuotesFollowEachOtherUnlessHeSaysOtherwise)
{
    CMiniTradeDlg& window = Open(TradeWindow::MiniOrder);
    CPaneWnd& symbol = Show(window, 0);
    const auto enter = [&](const char* code) {
        auto& edit = dynamic_cast<CEdit&>(*Form(window).GetDlgItem(CMiniTradeBase::Symbol));
        edit.SetFocus();
        // The new code has to replace the old one rather than be added to it. No Return follows:
        // typing alone must be enough.
        edit.SelectAll();
        input::Type(code);
        input::Settle();
    };
    enter("2454");
    EXPECT_EQ(symbol.GetSymbolId(), "2454.TW");
    // Parts the two sides: the 2303 entered next stays in the form. Given again, the command joins
    // them, and the quotes catch up with that code without any further typing.
    window.ExecuteCommand(CommandId{25273});
    enter("2303");
    EXPECT_EQ(symbol.GetSymbolId(), "2454.TW");
    window.ExecuteCommand(CommandId{25273});
    EXPECT_EQ(symbol.GetSymbolId(), "2303.TW");

    const CRect whole = window.GetWindowRect();
    window.ExecuteCommand(CommandId{25537});
    input::SavePicture(window, "mini-forms");
    EXPECT_LT(window.GetWindowRect().Width(), whole.Width());
    // With the quotes hidden the forms are all that is left, so this command must not take them
    // away too. Return answers the box that it shows instead.
    input::During({[] { input::PressKey(VK_RETURN); }}, [&] { window.ExecuteCommand(CommandId{25536}); });
    EXPECT_TRUE(window.ShowsForms());
    window.ExecuteCommand(CommandId{25537});
    EXPECT_EQ(window.GetWindowRect(), whole);
    // Squeezed to 40 by 40 there is no room for the quotes. Back at the old size they must have a
    // usable width again, not the remains of the squeeze.
    window.MoveWindow({whole.left, whole.top, whole.left + 40, whole.top + 40});
    input::Settle();
    window.MoveWindow(whole);
    input::Settle();
    EXPECT_GT(symbol.GetWindowRect().Width(), 200);
    input::SavePicture(window, "mini-again");
}

TEST_F(MiniTrade, ASpreadIsQuotedItselfWhereTheMarketListsIt)
{
    COrder order = MakeOrder(GetKey("FITXN*1.TF").GetReadID(), Lm_BS::Buy, 1);
    // The inner assignment sets TT first and the deal type is derived from it, so the two always
    // match.
    order.DealType = GetDealType(order.TT = Lm_TT::FuturesSpread);
    order.ProdID2 = GetKey("FITXN*2.TF").GetReadID();
    const CString spread = COrderUtil::MakeFutureMProdID(order.ProdID, order.ProdID2);
    // Hands the order over anew at each call, because what is quoted is decided when the form is
    // filled in.
    const auto getQuoted = [&] {
        CTradeWindows::Get().HandOrder(TradeWindow::MiniOrder, GetProgram().GetFrame(), OrderWish::FillIn, order);
        input::Settle();
        auto& window = dynamic_cast<CMiniTradeDlg&>(*CTradeWindows::Get().Find(TradeWindow::MiniOrder));
        return Show(window, 0).GetSymbolId();
    };
    // The market does not list the spread yet, so its first leg is quoted; once it is known, the
    // same order brings the spread itself.
    EXPECT_EQ(getQuoted(), order.ProdID);
    CMarket::Get().OnSymbol({.id = spread, .exchange = kExchTF, .type = kTypeFuture, .subType = 1, .decimals = 0});
    ASSERT_TRUE(Await([&] { return CStaticKey(spread).IsKnown(); }));
    EXPECT_EQ(getQuoted(), spread);
}

TEST_F(MiniTrade, ASymbolEnteredAmongTheQuotesReachesTheForm)
{
    CMiniTradeDlg& window = Open(TradeWindow::MiniOrder);
    auto& quotes = dynamic_cast<CMiniTradeQuoteWnd&>(Show(window, 0));
    for (const char* code : {"2454", "2303"}) { // the second without another click
        // The box goes on editing after Return, so in the second round the code is typed without a
        // click, which would hide it if that were lost.
        if (!quotes.GetSymbolBox().IsEditing()) input::Click(quotes.GetSymbolBox(), {10, 10});
        input::Type(code);
        input::PressKey(VK_RETURN);
        EXPECT_TRUE(Await([&] { return quotes.GetSymbolId() == CString(code) + ".TW"; }));
        EXPECT_TRUE(Await([&] { return Form(window).GetOrder().ProdID == CString(code) + ".TW"; }));
        EXPECT_EQ(quotes.GetSymbolBox().GetWindowText(), CString(code) + ".TW");
    }
    input::SavePicture(window, "mini-entered");
    input::Click(*Form(window).GetDlgItem(CMiniTradeBase::Buy), {5, 5});
    EXPECT_TRUE(Form(window).GetDlgItem(CMiniTradeBase::Price)->HasFocus())
        << "as behind a code that he has typed there";
}

TEST_F(MiniTrade, TheViewsOfASymbolStandBehindTabsAndWearTheCustomersColors)
{
    using namespace tickview;
    GetKey("2330.TW");
    CMiniTradeDlg& window = Open(TradeWindow::MiniOrder);
    CMQTabContainerWnd& views = dynamic_cast<CMiniTradeQuoteWnd&>(Show(window, 0)).GetContainer();
    const auto& tabs = dynamic_cast<CKYTabCtrl&>(*views.GetDlgItem(9115));
    const std::vector<int> offered = views.GetOfferedKinds();
    for (const int kind : {Chart, Quote, Trades, Candles, Integrated, IntegratedTwo}) {
        // The position of a kind among the offered ones is also the index of its tab: a kind that
        // stands third is behind tab 2.
        const auto tab = std::ranges::find(offered, kind);
        ASSERT_NE(tab, offered.end());
        CPoint at{0, tabs.GetClientRect().CenterPoint().y};
        // The widths of the tabs depend on their captions, so the point moves right pixel by pixel
        // until the hit test names the wanted tab.
        while (at.x < tabs.GetClientRect().right && tabs.HitTestTab(at) != tab - offered.begin())
            ++at.x;
        input::Click(tabs, at);
        input::Settle();
        // Comparing the whole vector also shows that the former view has gone, not just that the
        // new one has come.
        EXPECT_EQ(views.GetShownViews(), std::vector{views.GetView(kind)});
        EXPECT_TRUE(views.GetView(kind)->IsWindowVisible());
        input::SavePicture(window, Format("mini-view-%d", kind));
    }
    const COLORREF former = views.GetColor(color::Ground);
    GetProgram().GetFrame().ExecuteCommand(cmd::WhiteScheme);
    input::Settle();
    EXPECT_NE(views.GetColor(color::Ground), former);
    input::SavePicture(window, "mini-on-white");
}

TEST_F(MiniTrade, OddLotsHaveAWindowOfTheirOwn)
{
    // Fewer than the 1000 of a full lot, so a form that counted in lots could not show it.
    COrder odd = MakeOrder("2330.TW", Lm_BS::Buy, 37);
    odd.TT = Lm_TT::OddLot;
    ASSERT_TRUE(
        CTradeWindows::Get().HandOrder(TradeWindow::OddLotOrder, GetProgram().GetFrame(), OrderWish::FillIn, odd));
    input::Settle();
    auto& window = dynamic_cast<CMiniTradeDlg&>(*CTradeWindows::Get().Find(TradeWindow::OddLotOrder));
    EXPECT_EQ(Form(window).GetOrder().TT, Lm_TT::OddLot);
    EXPECT_EQ(Form(window).GetOrder().Vol, 37);
    EXPECT_EQ(Show(window, 0).GetSymbolId(), "2330.TW");
    input::SavePicture(window, "mini-odd");
    EXPECT_TRUE(Form(window).GetDlgItem(CMiniTradeBase::Volume)->HasFocus());
    // The outer Return is pressed in the volume and sends the order; the one in the list answers
    // the question that follows.
    input::During({[] { input::PressKey(VK_RETURN); }}, [] { input::PressKey(VK_RETURN); });
    EXPECT_EQ(Form(window).GetTrouble(), "");
    // An ASSERT, since the next line reads element 0.
    ASSERT_EQ(QueryOrders(AccountKind::Securities).size(), 1U);
    EXPECT_EQ(QueryOrders(AccountKind::Securities)[0].Vol, 37);
}
} // namespace
