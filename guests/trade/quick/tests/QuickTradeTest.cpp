// Quick trading as the customer meets it: he opens a ladder from the menu, clicks, and sees what has become of it.
#include "resources/dialogs/QuickTrade.h"
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/ReportLines.h"
#include "RvProxy/Market.h"
#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "draw/FieldColors.h"
#include "draw/QuoteFields.h"
#include "exchange/HouseFeed.h"
#include "kyDDE/QuoteLink.h"
#include "kyStock/CurrentQuote.h"
#include "kySymbol/SymbolList.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/SafetyRules.h"
#include "kyTrade/TradeCenter.h"
#include "program/StoreNotice.h"
#include "program/TradingWnd.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Trading.h"
#include "resources/dialogs/Program.h"
#include "resources/dialogs/TradeLogin.h"
#include "resources/texts/Deal.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/Login.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/QuickTrade.h"
#include "resources/texts/SafetyLimits.h"
#include "resources/texts/Services.h"
#include "resources/texts/TradeReports.h"
#include "symbols/StockMgr.h"
#include "testing/Boxes.h"
#include "testing/Hurry.h"
#include "testing/SheetReader.h"
#include "trade/frame/FrameTrading.h"
#include "trade/frame/TradeBarPane.h"
#include "trade/login/MgrLm2.h"
#include "trade/notices/ActReportWnd.h"
#include "trade/quick/SettingsSheet.h"
#include "trade/quick/tests/QuickTradeFixture.h"
#include "trade/testing/SlowAnswers.h"
#include "trade/touch/TaskMgr.h"
#include "trade/touch/TouchRights.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"
#include "ui/Pointer.h"
#include "ui/Popup.h"
#include "ui/Screen.h"
#include "ui/Topmost.h"

namespace
{
// Adds what tests need to move the market by hand and to order in one or two ladders. They bring
// the program into a state through quotes, the house's clock, a broken line or held answers, act
// with mouse and keys, and then read rows, notices and the orders that the brokerage lists. Most
// start with OpenReady, which leaves one lot, single clicks and no questions.
class QuickTrade : public CQuickTradeFixture
{
protected:
    // Levels on each side of the book, counted from 0, so the farthest one is level 4.
    static constexpr int kLevels = 5;
    // From the rows of the best prices on, so far apart.
    Fields MakeBook(int bestAsk, int bestBid, int step = 1)
    {
        // Smaller rows are dearer, so asks go up from bestAsk and bids go down from bestBid. With
        // 39, 40 and a step of 1 the asks take rows 39 to 35 and the bids rows 40 to 44. The
        // ladder should have the outermost rows, four steps away.
        Fields book;
        for (int level = 0; level < kLevels; ++level) {
            book.Set({Level(field::AskPrice, level), Ladder().GetRows().GetPrice(bestAsk - level * step)});
            book.Set({Level(field::BidPrice, level), Ladder().GetRows().GetPrice(bestBid + level * step)});
        }
        return book;
    }
    // The market trades so many rows above the last price.
    void Trade(int rowsAbove)
    {
        const CLadderRows& rows = Ladder().GetRows();
        // With the centre in row 40, Trade(3) puts the last price and the best bid in row 37 and
        // the best ask in row 36. A negative number moves the market down.
        const int row = rows.GetCentre() - rowsAbove;
        Fields quote = MakeBook(row - 1, row);
        quote.Set({field::Price, rows.GetPrice(row)});
        // The quote goes straight to the market, so the clock of the house need not move. The wait
        // after it matters: from then on At and PriceAt count from the new last price.
        CMarket::Get().OnQuote(Ladder().GetSymbol(), quote);
        ASSERT_TRUE(Await([&] { return rows.GetCentre() == row; }));
        input::Settle();
    }
    void OpenTwo(const CString& symbol)
    {
        OpenReady(symbol);
        Frame().ExecuteCommand(GetCommand());
        ASSERT_TRUE(Window(1).SetSymbol(symbol));
        // Both ladders cancel from the list of his orders. Before it has come they could not tell
        // him that nothing is open.
        ASSERT_TRUE(Await([this] { return DealMgr()->GetTradeCenter().HasQueryData(GetAccount(kStocks)); }));
    }
    void CancelBuys(int slot) { Find<CButton>(Window(slot).GetLadder(), CQTPriceWnd::CancelBuys)->Click(); }
    void AwaitInBoth(int rowsBelow)
    {
        // The price is read from the first ladder and looked up in both, so both must show the
        // same product.
        const int price = GetLadderPrice(Ladder().GetSymbol(), Lm_PT::Limit, PriceAt(rowsBelow));
        for (const int slot : {0, 1})
            ASSERT_TRUE(Await([&] { return Window(slot).GetOrderSum(Buy, price).isOpen; }));
    }
    // Six rows below the last price a bid stays open while the market stands still, so that there
    // is something left to cancel.
    void Order() { input::Click(Ladder().GetGrid(), At(LadderCell::Depth, Buy, 6)); }
    void OrderAndGoOnByKeys()
    {
        // The order is given with the mouse before keys trade, so that tests begin with one open
        // order of one lot and the focus on the rows.
        OpenReady("2330.TW");
        Order();
        AwaitOrders(1);
        TradeByKeys();
    }
    bool AreCancelled() const
    {
        // Also true of an empty list, so await an order before asking. 1000 shares are the one lot
        // that these tests order, cancelled whole.
        return std::ranges::all_of(QueryOrders(kStocks), [](const COrder& order) { return order.CancelVol == 1000; });
    }
    void FollowLastPrice()
    {
        // Makes the rows move along with the last price. The flag takes effect through
        // ApplySettings.
        Window().GetSettings().fiveCenter = true;
        Ladder().ApplySettings();
        input::Settle();
    }
};

// His next figure would begin the code of another product.
TEST_F(QuickTrade, AnIconOfTheCaptionLeavesHimAtHisVolume)
{
    OpenReady("2330.TW");
    const CWnd& volume = *Window().GetQuickBar().GetForm()->GetDlgItem(CMiniTradeBase::Volume);
    constexpr int kPin = 16, kHelp = 32, kSettings = 48;
    for (const int icon : {kPin, kHelp, kSettings}) {
        // The focus is put back before each icon, so one that loses it does not spoil the check of
        // the next.
        Window().GetQuickBar().GetForm()->GoTo(CMiniTradeBase::Volume);
        const auto click = [&] {
            input::Click(*Find<CKYIconButton>(*GetDialog(), icon), {5, 5});
            input::Settle();
        };
        // Help and settings get an Escape while they are open; the pin is clicked alone.
        icon == kPin ? click() : input::During({[] { input::PressKey(VK_ESCAPE); }}, click);
        EXPECT_TRUE(volume.HasFocus()) << icon;
    }
}

TEST_F(QuickTrade, OpensOnceHeAcceptsTheRiskAndKeepsItsPlace)
{
    // Declining must leave no window behind at all, not even a hidden one.
    Open(VK_ESCAPE);
    EXPECT_FALSE(GetDialog()) << "it would come up later with the account of now";
    Open();
    ASSERT_TRUE(GetDialog() && GetDialog()->IsWindowVisible());
    EXPECT_NE(Window().GetPanel().GetDlgItem(CQTSidePanel::UpdatePositions)->GetWindowText(), "");
    Frame().ExecuteCommand(cmd::OpenTouchTrade); // without another question
    ASSERT_TRUE(GetDialog(1) && GetDialog(1)->IsWindowVisible());
    // The second window of a kind has a 2 in its title, by which he tells them apart.
    EXPECT_NE(GetDialog(1)->GetWindowText().find('2'), CString::npos);

    const CRect screen = GetMonitors().front().workArea;
    const CRect place{60, 40, 700, 720};
    // Where it stood, and where it must open again. The first place fits and stays as it is; the
    // second is 3960 high and is cut to the work area from top to bottom, while its left and right
    // edges stay.
    const std::pair<CRect, CRect> kPlaces[] = {
        {place, place}, {{60, 40, 700, 4000}, {60, screen.top, 700, screen.bottom}}, // of a larger screen
    };
    for (const auto& [before, after] : kPlaces) {
        GetDialog(1)->MoveWindow(before);
        input::Settle();
        input::Close(*GetDialog(1));
        input::Settle();
        EXPECT_FALSE(GetDialog(1));
        Frame().ExecuteCommand(cmd::OpenTouchTrade);
        input::Settle();
        EXPECT_EQ(GetDialog(1)->GetWindowRect(), after);
    }

    // On a small screen the products give way to what he has.
    GetDialog(1)->MoveWindow({0, 0, 700, 600});
    input::Settle();
    const CWnd& panel = Window(1).GetPanel();
    // At a height of 600 the button for his holdings must still end within the panel, so the list
    // above it has to shrink.
    EXPECT_LE(panel.GetDlgItem(CQTSidePanel::UpdatePositions)->GetWindowRect().bottom, panel.GetWindowRect().bottom);
}

// His next key ordered in a ladder that he had left.
TEST_F(QuickTrade, AWindowThatHeClosesLeadsToWhereHeWasInAMainWindow)
{
    OpenReady("2330.TW");
    Frame().ExecuteCommand(cmd::OpenTouchTrade);
    CFrameMgr& frames = GetProgram().GetFrames();
    ASSERT_TRUE(frames.CreateMainFrame());
    // The form in the bar of the first main window is where he typed last in a main window, and
    // where the focus has to return.
    CMiniTradeBase& form = *CFrameTrading::Of(Frame())->GetVisibleTradeBar()->GetActiveTradeDlg();
    for (CWnd* const closed : {static_cast<CWnd*>(frames.GetMainFrame(1)), static_cast<CWnd*>(GetDialog(1))}) {
        form.GoTo(CMiniTradeBase::Volume);
        // The order of the visits matters: the ladder is the window used just before the closed
        // one. Going back to the latest window would end in the ladder, where his keys may trade.
        for (CWnd* const visited : {static_cast<CWnd*>(&Frame()), static_cast<CWnd*>(GetDialog()), closed}) {
            visited->SetForegroundWindow();
            input::Settle();
        }
        closed == GetDialog(1) ? input::Close(*closed) : closed->DestroyWindow();
        input::Settle();
        EXPECT_EQ(GetActiveWindow(), &Frame());
        EXPECT_TRUE(HoldsFocus(form));
    }
}

// He changes settings here, and his next arrow ordered there.
TEST_F(QuickTrade, AHelpLeftOpenInAnotherLadderLeadsBackToThisOne)
{
    OpenReady("2330.TW");
    Frame().ExecuteCommand(cmd::OpenTouchTrade);
    // Brings a ladder forward first, so that the click on its icon does not have to do that as
    // well.
    const auto press = [this](int slot, int button) {
        GetDialog(slot)->SetForegroundWindow();
        input::Settle();
        input::Click(*Find<CKYIconButton>(*GetDialog(slot), button), {5, 5});
    };
    const auto answerBoth = [] {
        ASSERT_EQ(GetOpenDialogs().size(), 2U);
        // Dialogs are listed in the order of opening: the settings of the first ladder, then the
        // help of the second.
        CDialog &settings = *GetOpenDialogs()[0], &help = *GetOpenDialogs()[1];
        settings.SetForegroundWindow();
        input::Settle();
        const input::Hurry desktop;
        // The outer dialog is ended while the inner one is still open. Its ladder cannot take over
        // yet, so the help must stay active until it is closed too.
        settings.EndDialog(DialogResult::Ok);
        const std::int64_t answered = GetTickCount();
        EXPECT_TRUE(Await([answered] { return GetTickCount() - answered > 200; }));
        EXPECT_EQ(GetActiveWindow(), &help);
        help.EndDialog(DialogResult::Cancel);
    };
    constexpr int kHelp = 32, kSettings = 48;
    // Two During calls are nested: the settings open in the outer one, from there the help opens
    // in the inner one, and while both stand answerBoth ends them, the settings first.
    const auto askForHelp = [&] { input::During({answerBoth}, [&press] { press(1, kHelp); }); };
    input::During({askForHelp}, [&press] { press(0, kSettings); });
    input::Settle();
    EXPECT_EQ(GetActiveWindow(), GetDialog(0));
}

TEST_F(QuickTrade, AWindowThatHePutsAwayLeavesTheKeyboardToNoLadderUnlessHeWorksThere)
{
    OpenReady("2330.TW");
    CFrameMgr& frames = GetProgram().GetFrames();
    ASSERT_TRUE(frames.CreateMainFrame());
    CMainFrame& second = *frames.GetMainFrame(1);
    CWnd& orderWindow = *CTradeWindows::Get().Open(TradeWindow::MiniOrder, Frame());
    CWnd& ladder = *GetDialog();
    const auto turnTo = [](CWnd& window) {
        window.SetForegroundWindow();
        input::Settle();
    };
    // One case: where he works, which window he puts away, whether the desktop moves on before the
    // program hears of it, which window the desktop picks, and where the program must end up.
    const struct {
        CWnd &worksIn, &putAway;
        bool isLedFirst; // by the desktop, before it tells that the window has gone
        CWnd &led, &next;
    } cases[] = {{orderWindow, orderWindow, false, ladder, Frame()},
                 {second, second, false, ladder, Frame()},
                 {second, second, true, ladder, Frame()},
                 {second, second, true, Frame(), Frame()},
                 {ladder, second, true, ladder, ladder}};
    for (const auto& [worksIn, putAway, isLedFirst, led, next] : cases) {
        // Visited in this order so that the ladder is the oldest in his history and the window in
        // which he works the latest.
        for (CWnd* const visited : {&ladder, static_cast<CWnd*>(&Frame()), &putAway, &worksIn})
            turnTo(*visited);
        const input::Hurry desktop;
        if (isLedFirst) turnTo(led);
        // The second main window is minimised and can be brought back; the order window is closed
        // for good, which is why it is in the first case alone.
        if (&putAway == &second) second.SetWindowPlacement({ShowState::Minimized, second.GetWindowPlacement().normal});
        else input::Close(putAway);
        input::Settle();
        // The desktop gives the foreground to its own pick after the window has gone, in each
        // case. In the first three cases that is a ladder, and the program has to lead him away
        // from it.
        turnTo(led);
        const std::int64_t gone = GetTickCount();
        // Looks again after a while, since the program may correct the desktop's choice a moment
        // later, and since a late step must not undo a right one.
        ASSERT_TRUE(Await([gone] { return GetTickCount() - gone > 200; }));
        EXPECT_EQ(GetActiveWindow(), &next);
        // Brought back to its normal state for the next case.
        second.SetWindowPlacement({ShowState::Normal, second.GetWindowPlacement().normal});
    }
}

// His next Enter sent the order.
TEST_F(QuickTrade, AQuestionLeftOpenElsewhereTakesNoKeysFromAWindowThatHePutsAway)
{
    OpenReady("2330.TW");
    ASSERT_TRUE(GetProgram().GetFrames().CreateMainFrame());
    CWnd& second = *GetProgram().GetFrames().GetMainFrame(1);
    // The same question is asked once by the ladder and once by the main window, because the right
    // end differs.
    for (CWnd* const asking : {static_cast<CWnd*>(GetDialog()), static_cast<CWnd*>(&Frame())}) {
        const auto putAway = [&] {
            CDialog& question = *GetOpenDialogs().back();
            second.SetForegroundWindow();
            input::Settle();
            const input::Hurry desktop;
            second.SetWindowPlacement({ShowState::Minimized, second.GetWindowPlacement().normal});
            // Stands for the desktop, which hands the foreground to the question once the other
            // window is gone.
            question.SetForegroundWindow();
            const std::int64_t gone = GetTickCount();
            EXPECT_TRUE(Await([gone] { return GetTickCount() - gone > 200; }));
            // A question of the main window may stay in front, but with the focus on Cancel, so
            // that Enter does not agree. One of the ladder gives way to the main window
            // altogether.
            if (asking == &Frame())
                EXPECT_TRUE(question.CWnd::GetDlgItem(static_cast<int>(DialogResult::Cancel))->HasFocus());
            else EXPECT_EQ(GetActiveWindow(), &Frame());
            question.EndDialog(DialogResult::Cancel);
        };
        // ShowMessage returns only when the question is ended, so all of putAway runs while it
        // stands.
        input::During({putAway}, [asking] { ShowMessage(asking, "Order?", MB_OKCANCEL); });
        second.SetWindowPlacement({ShowState::Normal, second.GetWindowPlacement().normal});
        input::Settle();
    }
}

TEST_F(QuickTrade, AnAnsweredMessageOfALadderLeadsThereOnlyFromThere)
{
    OpenReady("2330.TW");
    Frame().ExecuteCommand(cmd::OpenTouchTrade);
    ASSERT_TRUE(GetProgram().GetFrames().CreateMainFrame());
    CWnd &ladder = *GetDialog(), &other = *GetDialog(1), &second = *GetProgram().GetFrames().GetMainFrame(1);
    struct Case {
        CWnd &worksIn, &next;
        bool minimises;
    };
    // He goes back to the ladder if he worked there, stays in the other ladder if he worked in
    // that one, and comes to the first main window if his own window was minimised under the
    // message.
    for (const auto& [worksIn, next, minimises] :
         {Case{ladder, ladder, false}, {other, other, false}, {second, Frame(), true}}) {
        // The ladder that owns the message is visited twice, the second time just before the
        // window in which he works, so that it is the tempting one to return to.
        for (CWnd* const visited : {&ladder, static_cast<CWnd*>(&Frame()), &ladder, &worksIn}) {
            visited->SetForegroundWindow();
            input::Settle();
        }
        const auto answer = [&] {
            if (minimises) worksIn.SetWindowPlacement({ShowState::Minimized, worksIn.GetWindowPlacement().normal});
            input::Settle();
            input::AnswerBox(DialogResult::Ok);
        };
        // The owner is the first ladder in all three cases. Who owns the message must not decide
        // where he lands.
        input::During({answer}, [&] { ShowMessage(&ladder, "refused", MB_ICONEXCLAMATION | MB_TOPMOST); });
        input::Settle();
        EXPECT_EQ(GetActiveWindow(), &next);
    }
}

TEST_F(QuickTrade, AnOrderFromElsewhereBringsItsProductAndPriceButIsNotSent)
{
    Open();
    const COrder order = MakeOrder("2317.TW", Buy, 1000);
    // With FillIn the order is laid into the form and the ladder, and the true result says that
    // the window took it. The last check makes sure that nothing was sent.
    EXPECT_TRUE(CTradeWindows::Get().HandOrder(TradeWindow::QuickTrade5, Frame(), OrderWish::FillIn, order));
    EXPECT_EQ(Window().GetSymbol(), "2317.TW");
    EXPECT_EQ(Ladder().GetDlgItem(CQTPriceWnd::kPrice.value)->GetWindowText(),
              CTradeFormatUtil::FormatPrice(order.Price));
    ASSERT_TRUE(Window().SetSymbol("2330.TW"));
    EXPECT_EQ(Ladder().GetDlgItem(CQTPriceWnd::kPrice.value)->GetWindowText(), ""); // the price was the other product's
    EXPECT_TRUE(QueryOrders(kStocks).empty());
}

// Odd lots have a book of their own, and after hours his price would not count.
TEST_F(QuickTrade, ALadderOrdersShowsAndCancelsWholeLotsAlone)
{
    OpenReady("2330.TW");
    // Both are bids for the same product, 5 shares and 1000 shares, so that a ladder that mixes
    // them up would show 1005.
    COrder odd = MakeOrder("2330.TW", Buy, 5), whole = MakeOrder("2330.TW", Buy, 1000);
    odd.TT = Lm_TT::OddLot;
    ASSERT_TRUE(Send(odd) && Send(whole));
    const int price = GetLadderPrice(whole.ProdID, whole.PT, whole.Price);
    // Waits for any volume at all and then checks the exact one, so that a wrong sum is reported
    // at once and not as a wait that ran out.
    ASSERT_TRUE(Await([&] { return Window().GetOrderSum(Buy, price).volume > 0; }));
    EXPECT_EQ(Window().GetOrderSum(Buy, price).volume, 1000);
    Find<CButton>(Ladder(), CQTPriceWnd::CancelBuys)->Click();
    EXPECT_TRUE(Await([&] { return QueryOrder(whole).CancelVol == 1000; }));
    EXPECT_EQ(QueryOrder(odd).CancelVol, 0);

    // Settings as they are left after an odd lot of 5 was ordered. The form has to come back to
    // regular lots and keep the volume 2 set before, which makes 2000 shares, rather than turn the
    // 5 shares into 5 lots.
    CQTModeData5 settings;
    settings.lastTT = static_cast<int>(Lm_TT::OddLot);
    settings.lastVol = 5;
    Window().GetQuickBar().SetVolume(2);
    Window().GetQuickBar().RestoreLastOrder(settings);
    const COrder order = Window().GetQuickBar().GetForm()->GetOrder();
    EXPECT_EQ(std::tuple(order.TT, order.Vol), std::tuple(Lm_TT::Regular, 2000));
}

TEST_F(QuickTrade, APageWithoutAProductLeavesNoGapAboveTheLadder)
{
    OpenReady("2330.TW");
    input::Click(*Window().GetQuickBar().GetDlgItem(CQuickBarWnd::FirstPage + 1), {10, 10});
    input::Settle();
    EXPECT_EQ(Window().GetSymbol(), "");
    // Top of the rows against bottom of the form: anything reserved for a missing product would
    // show up as a gap here.
    EXPECT_EQ(Ladder().GetWindowRect().top, Window().GetQuickBar().GetForm()->GetWindowRect().bottom);
}

TEST_F(QuickTrade, AClickOrdersWhatItHitAndTheButtonBesideItCancels)
{
    OpenReady("2330.TW");
    // Read before the click, since a row may stand for another price afterwards.
    const double price = PriceAt(6);
    input::Click(Ladder().GetGrid(), At(LadderCell::Depth, Buy, 6));
    const COrder order = AwaitOrders(1)[0];
    EXPECT_EQ(std::tuple(order.ProdID, order.BS, order.Price, order.Vol), std::tuple("2330.TW", Buy, price, 1000));
    // The same row once more as a whole number, which is how the ladder's sums are looked up.
    const int at = Ladder().GetRows().GetPrice(Ladder().GetRows().GetCentre() + 6);
    ASSERT_TRUE(Await([&] { return Window().GetOrderSum(Buy, at).volume == 1000; }));
    // The cancel button is drawn with a later refresh than the sum, so it is awaited separately
    // before the click.
    const CPoint button = AwaitButton(LadderCell::Cancel, Buy, 6);
    input::SavePicture(*GetDialog(), "ladder-stock");
    input::Click(Ladder().GetGrid(), button);
    EXPECT_TRUE(Await([&] { return QueryOrders(kStocks)[0].CancelVol == 1000; }));
}

TEST_F(QuickTrade, ADoubleClickOnAButtonBelowTheRowsOrdersOnceButEachOtherPressCounts)
{
    using Me = CQTPriceWnd;
    OpenReady("MXFN01.TF");
    // BuyAtPrice takes its price from this box; the other buttons find theirs in the market.
    Ladder().SetPriceEditText(CTradeFormatUtil::FormatPrice(PriceAt(3)));
    {
        const input::Hurry customer;
        // Five buttons, each double clicked: five orders, not ten.
        for (const int button : {Me::BuyAtMarket, Me::BuyAtBid, Me::BuyAtPrice, Me::SellAtAsk, Me::SellAtMarket})
            input::DoubleClick(*Ladder().GetDlgItem(button), {5, 5});
        // Four single clicks that go back and forth between two buttons. None is the second half
        // of a double click, however fast they come, so all four count.
        for (const int button : {Me::BuyAtBid, Me::SellAtAsk, Me::BuyAtBid, Me::SellAtAsk})
            input::Click(*Ladder().GetDlgItem(button), {5, 5});
    }
    input::Click(*Ladder().GetDlgItem(Me::SellAtAsk), {5, 5}); // later
    // 5 from the double clicks, 4 from the alternating ones and 1 that repeats the last button
    // after his hurry has ended: 10.
    AwaitOrders(10, AccountKind::Futures);
}

TEST_F(QuickTrade, ARunOfClicksOnAPriceOrdersOnceOrForEachTwoWhereTwoAreNeeded)
{
    OpenReady("MXFN01.TF");
    CLadderGrid& grid = Ladder().GetGrid();
    // Two double clicks and a single one at the same point make five presses in a row.
    const auto clickFiveTimes = [&grid](CPoint at) {
        input::DoubleClick(grid, at);
        input::DoubleClick(grid, at);
        input::Click(grid, at);
    };
    {
        input::Hurry customer;
        customer.Wait(1.1); // he has seen the prices
        // Three runs on rows 3, 4 and 3 give three orders. The return to row 3 counts as a new
        // run, because another price was clicked in between.
        for (const int row : {3, 4, 3})
            clickFiveTimes(At(LadderCell::Depth, Buy, row));
    }
    AwaitOrders(3, AccountKind::Futures);
    Window().GetSettings().dblClk = true;
    {
        input::Hurry customer;
        customer.Wait(1.1); // he has seen the prices
        clickFiveTimes(At(LadderCell::Depth, Buy, 5));
    }
    // Where an order takes two clicks, five presses make two orders and leave one press over, so
    // the count goes from 3 to 5.
    AwaitOrders(5, AccountKind::Futures);
}

TEST_F(QuickTrade, APriceThatCannotBeOrderedIsRefusedAndOnlyOneBeyondTheLimitsIsAskedAbout)
{
    OpenReady("2330.TW");
    const CLadderRows& rows = Ladder().GetRows();
    // The next price above the highest row, so it lies beyond the upper limit and still is a price
    // at which the product can be quoted.
    const double above = ToOrderPrice("2330.TW", GetKey("2330.TW").FindUpperPrice(rows.GetPrice(rows.GetHighest())));
    // A price 0.1 beside a row is refused outright. One above the limits is asked about, and he
    // says no. The same one with a volume of 0 opens no box at all, because the missing number is
    // told in the form before the price matters.
    const struct {
        double price;
        int volume;
        std::optional<DialogResult> answer; // none: the form says what is wrong
    } cases[] = {{PriceAt(3) + 0.1, 1, DialogResult::Ok}, {above, 1, DialogResult::No}, {above, 0, std::nullopt}};
    for (const auto& [price, volume, answer] : cases) {
        SCOPED_TRACE(Format("%f, %d", price, volume));
        Window().GetQuickBar().SetVolume(volume);
        Ladder().SetPriceEditText(CTradeFormatUtil::FormatPrice(price));
        const auto read = [&answer] {
            EXPECT_EQ(GetOpenDialogs().empty(), !answer);
            const CString told = answer ? input::AnswerBox(*answer) : CString();
            // The question about an unusual price may come up only in the case that is answered
            // with No; the plain refusal must have other words.
            EXPECT_EQ(told == CString(text::LadderOddPrice), answer == DialogResult::No) << told;
        };
        input::During({read}, [this] { input::Click(*Ladder().GetDlgItem(CQTPriceWnd::BuyAtPrice), {5, 5}); });
        EXPECT_TRUE(GetOpenDialogs().empty());
    }
    EXPECT_TRUE(QueryOrders(kStocks).empty());
}

TEST_F(QuickTrade, WhatHeOrdersWhileNoReportsComeIsSeenAllTheSame)
{
    OpenReady("2330.TW");
    // The channel of reports has to stand first. Otherwise the second wait would be met at once by
    // a channel that had not been opened yet.
    ASSERT_TRUE(Await([] { return LmHearsReports(kService); }));
    // Only the reports stop. Orders still go out and are answered, so the ladder has to learn of
    // the new one from its own answer.
    GetBrokerage().BreakReports(600'000);
    ASSERT_TRUE(Await([] { return !LmHearsReports(kService); }));
    CWnd& warning = *Ladder().GetDlgItem(CQTPriceWnd::UpdateBuys); // what he has may be filled by now
    EXPECT_TRUE(Await([&] { return warning.IsWindowVisible(); }));
    const int price = Ladder().GetRows().GetPrice(Ladder().GetRows().GetCentre() + 6);
    input::Click(Ladder().GetGrid(), At(LadderCell::Depth, Buy, 6));
    EXPECT_TRUE(Await([&] { return Window().GetOrderSum(Buy, price).volume == 1000; }));
    // Knowing his own new order does not make the rest of the list current, so the warning stays
    // until reports come again.
    EXPECT_TRUE(warning.IsWindowVisible());
    GetBrokerage().BreakReports(0);
    EXPECT_TRUE(Await([&] { return !warning.IsWindowVisible(); }));
}

TEST_F(QuickTrade, ThePriceUnderAHeldButtonDoesNotMoveAway)
{
    OpenReady("2330.TW");
    const double price = PriceAt(5);
    const CPoint at = At(LadderCell::Depth, Buy, 5);
    const CStockKey& key = GetKey("2330.TW");
    const int before = key.GetField(field::Price);
    input::Press(Ladder().GetGrid(), at);
    // Moves the clock minute by minute until the last price is at least 300 away or an hour is
    // nearly over. The button is held all the while.
    for (int minute = 1; minute < 60 && std::abs(key.GetField(field::Price) - before) < 300; ++minute) {
        const int total = key.GetField(field::TotalVolume);
        house::SetClock({kNow.date, kNow.millisecond + minute * 60'000}, 0);
        // The total volume grows with the minute's trades, so its change shows that they have
        // arrived before the clock moves on.
        ASSERT_TRUE(Await([&] { return key.GetField(field::TotalVolume) != total; }));
    }
    // Without a move of the price the test would prove nothing.
    ASSERT_NE(key.GetField(field::Price), before);
    input::Settle();
    // Released at the same point of the screen. The order must carry the price at which he
    // pressed, whatever the market has done since.
    input::Release(Ladder().GetGrid(), at);
    EXPECT_EQ(AwaitOrders(1)[0].Price, price);
}

TEST_F(QuickTrade, TheFrameOfACellStaysUnderTheMouseWhenTheRowsMove)
{
    OpenReady("2330.TW");
    CLadderGrid& grid = Ladder().GetGrid();
    const CPoint at = At(LadderCell::Depth, Buy, 5);
    const auto isFramed = [&] {
        // Finds whichever row lies under the point now, so after scrolling it looks at another
        // record than before.
        const ReportCell cell = grid.HitTest(at);
        return grid.GetRowRecord(cell.row)
            ->GetItem<CQTReportItemText>(GetLayout().Find(LadderCell::Depth, Buy))
            ->isHovered;
    };
    input::Move(grid, {at.x + 1, at.y});
    ASSERT_TRUE(isFramed());
    // Moves two rows under a mouse that stands still. No mouse message comes of it, so the grid
    // itself has to move the frame.
    grid.SetTopRow(grid.GetTopRow() + 2);
    EXPECT_TRUE(Await(isFramed));
}

TEST_F(QuickTrade, WhatHeHasScrolledToStaysThoughTheRowsWereDueToMove)
{
    OpenReady("2330.TW");
    Window().GetSettings().fiveCenter = false;
    Ladder().ApplySettings();
    CLadderGrid& grid = Ladder().GetGrid();
    const CPoint at = At(LadderCell::Depth, Buy, 5);
    input::Move(grid, {at.x + 1, at.y});
    // Asks for the last price in the middle while he aims at a cell, so the move has to wait.
    Ladder().CenterLastPrice(); // once he has clicked, or not
    // He turns the wheel himself, and that must cancel the move that was put off.
    input::Wheel(grid, at, -2);
    const int top = grid.GetTopRow();
    // The put-off move would be made once he no longer aims, so the check is worth something only
    // after this.
    ASSERT_TRUE(Await([&grid] { return !grid.IsAimedAt(); }));
    input::Settle();
    EXPECT_EQ(grid.GetTopRow(), top);
}

TEST_F(QuickTrade, ItOpensAtTheMarketThoughOnlyAnEarlierPriceWasKnownAtFirst)
{
    constexpr int kHours = 2 * 60 * 60 * 1000;
    const CString future = "FITE*1.TF";
    OpenReady("2330.TW");
    Window().GetSettings().fiveCenter = false;
    Ladder().ApplySettings();
    GetKey(future);
    StockMgr()->DelPoolStockKey(future);
    GetMarket().BreakLine(600'000);
    ASSERT_TRUE(Await([] { return !CMarket::Get().IsAlive(); }));
    // The clock goes on by two hours while the line is broken, so the price known to the ladder is
    // older than the market's.
    house::SetClock({kNow.date, kNow.millisecond + kHours}, 0);
    ASSERT_TRUE(Window().SetSymbol(future));
    const CLadderRows& rows = Ladder().GetRows();
    // The centre that comes from the earlier price. The wait below ends once a newer quote has
    // replaced it.
    const int earlier = rows.GetCentre();
    GetMarket().BreakLine(1);
    ASSERT_TRUE(Await([&] { return rows.GetCentre() != earlier; }));
    // Half a page above the last price, so that it stands in the middle although the rows do not
    // follow it later.
    EXPECT_EQ(Ladder().GetGrid().GetTopRow(), rows.GetCentre() - Ladder().GetGrid().GetPageRowCount() / 2);
}

TEST_F(QuickTrade, TheSumsAreInSightFromTheStartAlsoWhereTheRowsDoNotFollowTheLastPrice)
{
    OpenReady("2330.TW");
    // Changed just before closing, so that the next window starts with rows that stay where they
    // are. The row of sums must be the lowest one in sight without any scrolling.
    Window().GetSettings().fiveCenter = false;
    input::Close(*GetDialog());
    input::Settle();
    Frame().ExecuteCommand(cmd::OpenTouchTrade);
    ASSERT_TRUE(Await([this] { return Ladder().GetRows().GetCount() > 3; }));
    input::Settle();
    EXPECT_EQ(Ladder().GetGrid().GetVisibleRows().back(), Ladder().GetRows().GetSums());
}

// Before the first trade the last price is only where the market may open.
TEST_F(QuickTrade, AllPricesOfTheBookAreInSightWhereTheyFitInAndElseTheBestOnes)
{
    // Five to three in the afternoon: 14 * 60 + 55 = 895 minutes, or 53'700'000 milliseconds of
    // the day.
    constexpr int kBeforeTheNight = (14 * 60 + 55) * 60'000;
    const CString future = "MXFN01.TF";
    house::SetClock({kNow.date, kBeforeTheNight}, 0);
    OpenReady(future);
    FollowLastPrice();
    // Quotes of the house that are still on their way would overwrite the books made here.
    ASSERT_TRUE(Await(house::HasToldAll));
    const CLadderRows& rows = Ladder().GetRows();
    const CLadderGrid& grid = Ladder().GetGrid();
    // The middle is taken once and kept. All rows below are counted from it, even after the last
    // price has been moved by a quote.
    const int page = grid.GetPageRowCount(), middle = rows.GetCentre();
    const auto show = [&](int ask, int bid, int step, std::optional<int> last) {
        Fields quote = MakeBook(middle - ask, middle + bid, step);
        // Left out of the quote altogether in the first round, so that the ladder goes by the book
        // without a new last price.
        if (last) quote.Set({field::Price, rows.GetPrice(middle + *last)});
        CMarket::Get().OnQuote(future, quote);
        const CStockKey& key = GetKey(future);
        // The farthest levels are compared with what was sent, so the view is judged after the new
        // book has reached the product.
        ASSERT_TRUE(Await([&] {
            return std::ranges::all_of(
                std::array{Level(field::AskPrice, kLevels - 1), Level(field::BidPrice, kLevels - 1)},
                [&](int each) { return key.GetField(each) == quote.GetInt(each); });
        }));
        input::Settle();
    };
    for (const std::optional<int> last : {std::optional<int>(), std::optional(0), std::optional(-1)}) {
        // A book with these bests takes ask + bid + 9 rows: 10 and 12 for the first two pairs, and
        // exactly a whole page for the last two, one reaching up and one reaching down.
        for (const auto& [ask, bid] :
             {std::pair(1, 0), std::pair(2, 1), std::pair(page - 9, 0), std::pair(1, page - 10)}) {
            SCOPED_TRACE(Format("last %d, asks from %d, bids from %d of %d", last.value_or(99), ask, bid, page));
            show(ask, bid, 1, last);
            EXPECT_TRUE(Await([&] {
                // The highest ask and the lowest bid are the ends of the book. If both are in
                // sight, so is all between them.
                const std::vector<int> seen = grid.GetVisibleRows();
                return std::ranges::count(seen, middle - ask - kLevels + 1) &&
                       std::ranges::count(seen, middle + bid + kLevels - 1);
            }));
        }
        // Levels nine rows apart cannot fit in. The two best prices alone take page - 3 rows, so
        // the view has to be set by them.
        show(page - 4, 0, 9, last);
        const int best = middle - (page - 4) / 2;
        // Halfway between the best ask and the best bid should be the middle of the page. One row
        // of difference is allowed, since halves are rounded.
        EXPECT_TRUE(Await([&] { return std::abs(grid.GetTopRow() + page / 2 - best) <= 1; })) << grid.GetTopRow();
    }
}

TEST_F(QuickTrade, ThePricesOfTheKeysAreInSightHoweverFarTheBookHasGone)
{
    const CString future = "MXFN01.TF";
    OpenReady(future);
    FollowLastPrice();
    TradeByKeys();
    // The last price stays where it is throughout: the quote below brings a book without a trade.
    const int last = Ladder().GetRows().GetCentre();
    // The book goes to 30 rows above the last price, so the view leaves the rows at which the keys
    // order.
    CMarket::Get().OnQuote(future, MakeBook(last - 30, last - 29));
    // Waits until the third visible row is more than 10 rows above the last price, which shows
    // that the view has followed the book.
    ASSERT_TRUE(Await([&] { return Ladder().GetGrid().GetVisibleRows()[2] < last - 10; }));
    for (int step = 0; step < 3; ++step)
        input::PressKey(VK_DOWN);
    input::PressKey(VK_LEFT);
    // Three presses down mean three rows below the last price, not below the book, and the order
    // has to go there.
    EXPECT_EQ(AwaitOrders(1, AccountKind::Futures)[0].Price, PriceAt(3));
}

// They went back to the last one, and his next key ordered there.
TEST_F(QuickTrade, ThePricesOfTheKeysStayAtTheEdgeWhenHeGoesOnBeyondTheRows)
{
    OpenReady("2330.TW");
    FollowLastPrice();
    TradeByKeys();
    std::size_t orders = 0;
    // An even and an odd number of rows, since the half page is rounded differently.
    for (const int page : {10, 11}) {
        const CLadderGrid& grid = Ladder().GetGrid();
        CRect window = GetDialog()->GetWindowRect();
        // Makes the window higher or lower by the missing or surplus rows, each as high as the top
        // one.
        window.bottom += (page - grid.GetPageRowCount()) * grid.GetRowRect(grid.GetTopRow()).Height();
        GetDialog()->MoveWindow(window);
        input::Settle();
        ASSERT_EQ(grid.GetPageRowCount(), page);
        // The edge is half a page from the last price: 4 and -4 with 10 rows, 5 and -5 with 11.
        for (const auto& [key, edge] : {std::pair(VK_DOWN, (page - 1) / 2), std::pair(VK_UP, (1 - page) / 2)}) {
            // A whole page of steps is more than the way to the edge from any place within it, so
            // the mark is at the edge afterwards.
            for (int step = 0; step < page; ++step)
                input::PressKey(key);
            // One more step out and an order, twice. Both must go to the price at the edge, so
            // first one and then two orders are found there.
            for (const int beyond : {1, 2}) {
                SCOPED_TRACE(Format("%d rows, %d, %d", page, edge, beyond));
                input::PressKey(key);
                input::PressKey(VK_LEFT);
                const std::vector<COrder> sent = AwaitOrders(++orders);
                EXPECT_EQ(std::ranges::count(sent, PriceAt(edge), &COrder::Price), beyond);
            }
        }
    }
}

TEST_F(QuickTrade, APriceThatAKeyHasBroughtIntoSightStaysThereWhenTheMarketMovesOn)
{
    OpenReady("2330.TW");
    Window().GetSettings().fiveCenter = false;
    Ladder().ApplySettings();
    TradeByKeys();
    const CLadderRows& rows = Ladder().GetRows();
    for (const int way : {1, -1}) { // it has gone up or down out of his sight, and goes on
        // Five rows further down the last price is above the view; 40 rows up from it the last
        // price is below the view.
        Ladder().GetGrid().SetTopRow(rows.GetCentre() + (way > 0 ? 5 : -40));
        // The price is out of his sight, so this key brings it back and orders nothing. The count
        // at the end shows that.
        input::PressKey(VK_LEFT);
        // The market goes one row further in the same direction, where a view that had not been
        // kept on the price would lose it again.
        Trade(way);
        const std::vector<int> seen = Ladder().GetGrid().GetVisibleRows();
        EXPECT_EQ(std::ranges::count(seen, rows.GetCentre()), 1) << way;
    }
    EXPECT_EQ(QueryOrders(kStocks).size(), 0U);
}

// Its last price is that of the night.
TEST_F(QuickTrade, InTheMorningsAuctionTheLadderShowsWhereAContractWillOpen)
{
    constexpr int kTomorrow = 20261229;
    const CString future = "MXFN01.TF";
    OpenReady(future);
    FollowLastPrice();
    TradeByKeys(); // who sees the price at which they order, too
    const CStockKey& key = GetKey(future);
    std::set<int> bids;
    // Minutes after eight. The first two lie before the trial matching and show the same best bid;
    // the other three lie in it and have one each, which makes the four different bids at the end.
    for (const int minute : {0, 29, 31, 37, 44}) {
        house::SetClock({kTomorrow, (8 * 60 + minute) * 60'000}, 0);
        ASSERT_TRUE(Await(house::HasToldAll));
        bids.insert(key.GetField(field::BestBid));
        EXPECT_EQ(key.GetField(field::State), minute > 30 ? '4' : '0') << minute;
        EXPECT_TRUE(Await([&] {
            const std::vector<int> seen = Ladder().GetGrid().GetVisibleRows();
            // Level 4 is the outermost on each side. Both must have a row in the visible part, so
            // the view has to move away from the last price of the night.
            return std::ranges::all_of(std::array{Level(field::AskPrice, 4), Level(field::BidPrice, 4)}, [&](int each) {
                return std::ranges::count(seen, Ladder().GetRows().FindRow(key.GetField(each))) == 1;
            });
        })) << minute;
    }
    EXPECT_EQ(bids.size(), 4U); // one before it, and others in it
}

TEST_F(QuickTrade, AFrameTellsWhetherKeysTradeNow)
{
    OpenReady("2330.TW");
    EXPECT_FALSE(IsMarkedForKeys());
    TradeByKeys();
    input::Settle();
    EXPECT_TRUE(IsMarkedForKeys());
    // The window stays in front, but a figure typed now belongs to the box, so the frame has to
    // go.
    Window().GetQuickBar().GetForm()->GetDlgItem(CMiniTradeBase::Volume)->SetFocus();
    input::Settle();
    EXPECT_FALSE(IsMarkedForKeys());
}

TEST_F(QuickTrade, NoTextOfTheNarrowestLadderIsCut)
{
    OpenReady("2330.TW");
    CQTModeData& settings = Window().GetSettings();
    for (const bool rightCancels : {false, true}) {
        // The settings are those of the window itself, so the loop's own counter is the font size
        // in use. ResetSettings and the notice make the window measure itself anew.
        for (settings.fontSize = 0; settings.fontSize < 4; ++settings.fontSize) {
            settings.rBtnDel = rightCancels;
            Window().ResetSettings(settings);
            Window().NotifyParent(QTN_SETTINGSCHANGED());
            // One pixel is less than it can have, so the window takes its least width for this
            // font.
            GetDialog()->MoveWindow({0, 0, 1, 700});
            input::Settle();
            EXPECT_EQ(input::FindCutTexts(Ladder()), std::vector<CString>()) << settings.fontSize << rightCancels;
        }
    }
}

TEST_F(QuickTrade, TheRowAtWhichBothKeysOrderIsMarkedAlsoBeforeTheFirstTrade)
{
    // 14:59, one minute before the night's trading: 899 * 60'000 milliseconds of the day.
    constexpr int kBeforeTheNight = (14 * 60 + 59) * 60'000;
    house::SetClock({kNow.date, kBeforeTheNight}, 0);
    OpenReady("MXFN01.TF");
    Window().GetSettings().hotKeys = true;
    Window().GetSettings().fiveCenter = false;
    Ladder().ApplySettings();
    // The price of the day has to be gone first. Otherwise the row would be marked as that of a
    // last price.
    ASSERT_TRUE(Await([this] { return GetKey("MXFN01.TF").GetField(field::Price) <= 0; }));
    input::Settle();
    // Colour and emphasis of a cell in the price column, which belongs to neither side. The row of
    // the keys has to differ from its neighbour in at least one of the two.
    const auto getLook = [this](int rowsBelow) {
        const int row = Ladder().GetRows().GetCentre() + rowsBelow, column = GetLayout().Find(LadderCell::Price, None);
        const auto& cell = *Ladder().GetGrid().GetRowRecord(row)->GetItem<CQTReportItemText>(column);
        return std::pair(cell.backgroundColor, cell.isEmphasized);
    };
    EXPECT_NE(getLook(0), getLook(1));
    input::SavePicture(*GetDialog(), "ladder-before-the-first-trade");
}

TEST_F(QuickTrade, TheRowsStandStillForADoubleClick)
{
    OpenReady("2330.TW");
    Window().GetSettings().dblClk = true;
    const double price = PriceAt(5);
    const CPoint at = At(LadderCell::Depth, Buy, 5);
    for (const int x : {at.x + 1, at.x}) // it may have been there before
        input::Move(Ladder().GetGrid(), {x, at.y});
    // Where two clicks are needed the price must not slip away before the second, so the rows are
    // held from the moment he aims.
    EXPECT_TRUE(Ladder().GetGrid().IsAimedAt()); // he is about to click
    input::Click(Ladder().GetGrid(), at);
    EXPECT_TRUE(Ladder().GetGrid().IsHeld()); // a second click may follow
    EXPECT_TRUE(QueryOrders(kStocks).empty());
    // With the click before, three presses at one point. They may make one order, not two.
    input::DoubleClick(Ladder().GetGrid(), at);
    EXPECT_EQ(AwaitOrders(1)[0].Price, price);
}

TEST_F(QuickTrade, NoOtherPriceIsOrderedThatComesUnderAWaitingMouse)
{
    OpenReady("2330.TW");
    FollowLastPrice();
    CLadderGrid& grid = Ladder().GetGrid();
    const CPoint at = At(LadderCell::Depth, Buy, 3);
    for (const int x : {at.x + 1, at.x})
        input::Move(grid, {x, at.y});
    // He has rested on the cell for a while. A mouse that merely lies there no longer counts as
    // aiming, so the rows may move if they must.
    ASSERT_TRUE(Await([&grid] { return !grid.IsAimedAt(); }));
    const int top = grid.GetTopRow();
    // Two rows up the last price is still in view, so nothing has to move under the mouse.
    Trade(2);
    EXPECT_EQ(grid.GetTopRow(), top);
    // A further third of a page takes the last price too far from the middle, and now the rows do
    // move.
    Trade(grid.GetPageRowCount() / 3);
    ASSERT_TRUE(Await([&] { return grid.GetTopRow() != top; })); // else the last price would leave the view
    input::Settle();
    {
        const input::Hurry customer;
        input::Click(grid, at);
        // Tried with one click and with two, since the price under the mouse has changed unseen
        // for both ways of ordering.
        Window().GetSettings().dblClk = true;
        input::DoubleClick(grid, at);
        Window().GetSettings().dblClk = false;
    }
    EXPECT_TRUE(QueryOrders(kStocks).empty());
    EXPECT_TRUE(IsToldToPressAgain()) << "or he would believe that he is in the market";
    // Asks which price lies at the point now, because the rows have moved since the test began.
    const double price = ToOrderPrice("2330.TW", Ladder().GetRows().GetPrice(grid.HitTest(at).row));
    // Pressed again after the notice, so he has had time to read the price, and it is ordered.
    input::Click(grid, at);
    EXPECT_FALSE(IsToldToPressAgain());
    EXPECT_EQ(AwaitOrders(1)[0].Price, price);
}

TEST_F(QuickTrade, TheRowsStandStillUnderAMouseOverWhichTheLadderComesToLight)
{
    OpenReady("2330.TW");
    FollowLastPrice();
    CLadderGrid& grid = Ladder().GetGrid();
    // Puts the pointer over the cell while the main window is still to come in front of it.
    SetCursorPos(grid.ClientToScreen(At(LadderCell::Depth, Buy, 3)));
    Frame().SetForegroundWindow();
    // The main window is told of the mouse, so the grid must know that it is no longer pointed at.
    input::Move(Frame(), {1, 1});
    ASSERT_FALSE(grid.IsPointedAt());
    // The ladder appears under a pointer that does not move. No mouse message announces it, so the
    // grid has to find out itself.
    GetDialog()->SetForegroundWindow();
    ASSERT_TRUE(Await([&grid] { return grid.IsPointedAt() && !grid.IsAimedAt(); }));
    const int top = grid.GetTopRow();
    Trade(2);
    EXPECT_EQ(grid.GetTopRow(), top);
}

TEST_F(QuickTrade, NoPriceIsOrderedThatHasComeWhileThePressWaitedForTheProgram)
{
    OpenReady("2330.TW");
    FollowLastPrice();
    const CPoint at = At(LadderCell::Depth, Buy, 3);
    const auto click = [&] { input::Click(Ladder().GetGrid(), at); };
    const auto tap = [] { input::PressKey(VK_LEFT); };
    // Runs one way of ordering twice: first while the program stands still after the rows have
    // moved, which must order nothing, and then in the ordinary way, which must order once.
    const auto order = [&](const std::function<void()>& press, std::size_t before) {
        Trade(2);
        {
            // The press is made while the program does not answer, so he cannot have seen the rows
            // that came just before it.
            const input::Standstill program(5'000);
            press();
        }
        EXPECT_EQ(QueryOrders(kStocks).size(), before);
        EXPECT_TRUE(IsToldToPressAgain());
        press();
        EXPECT_FALSE(IsToldToPressAgain());
        AwaitOrders(before + 1);
    };
    order(click, 0);
    TradeByKeys();
    order(tap, 1);
    // The same with the right button. It trades only where it is set to cancel, and only then is
    // there something to tell him.
    for (const bool cancels : {false, true}) { // the right button
        Window().GetSettings().rBtnDel = cancels;
        Trade(2);
        const input::Standstill program(5'000);
        input::Click(Ladder().GetGrid(), at, input::Button::Right);
        EXPECT_EQ(IsToldToPressAgain(), cancels);
    }
}

TEST_F(QuickTrade, AClickThatOnlyBringsTheWindowForwardOrdersNothingWhileKeysTrade)
{
    OpenReady("2330.TW");
    Window().GetSettings().hotKeys = true;
    // The time is taken before the first click, so that the wait below covers the span in which
    // two clicks would count as a double one.
    const std::int64_t activated = GetTickCount();
    Frame().SetForegroundWindow();
    input::Settle();
    // Here the press arrives while another window is still in front.
    input::Click(Ladder().GetGrid(), At(LadderCell::Depth, Buy, 5)); // the window may be told after it
    GetDialog()->SetForegroundWindow();
    input::Settle();
    // The other order of events: the window hears that it has come forward, and the click that did
    // it arrives afterwards.
    Ladder().GetGrid().OnWindowActivated();
    input::Click(Ladder().GetGrid(), At(LadderCell::Depth, Buy, 5));
    ASSERT_TRUE(Await([activated] { return GetTickCount() - activated > 1000; })); // nor is it half of a double click
    EXPECT_TRUE(QueryOrders(kStocks).empty());
    input::Click(Ladder().GetGrid(), At(LadderCell::Depth, Buy, 5));
    AwaitOrders(1);
    // The price is copied into the lambda, so it goes on meaning the same row if the centre moves.
    const auto isOpen = [this, price = Ladder().GetRows().GetPrice(Ladder().GetRows().GetCentre() + 5)] {
        return Window().GetOrderSum(Buy, price).isOpen;
    };
    ASSERT_TRUE(Await(isOpen));
    input::Settle();
    Frame().SetForegroundWindow();
    input::Settle();
    // A cancel button works at the first click even when that click also brings the window
    // forward.
    input::Click(Ladder().GetGrid(), At(LadderCell::Cancel, Buy, 5)); // a button
    EXPECT_TRUE(Await([&] { return !isOpen(); }));
}

TEST_F(QuickTrade, AKeyOrdersBesideTheLastPriceAlsoOnceOtherLimitsHaveMadeOtherRows)
{
    constexpr int kFewerRows = 20;
    OpenReady("2330.TW");
    TradeByKeys();
    input::PressKey(VK_DOWN);
    const CLadderRows& rows = Ladder().GetRows();
    // The price at the key's mark, one row below the last one, taken while the old rows are in
    // place.
    const double price = PriceAt(1);
    // The upper limit comes down by 20 rows. All row numbers below it shrink by 20, so a mark that
    // is kept as a row number would point at another price.
    const int highest = rows.GetHighest() + kFewerRows, count = rows.GetCount();
    // The new limit must stay above the last price, or the centre itself would be cut off.
    ASSERT_LT(highest, rows.GetCentre());
    CMarket::Get().OnQuote("2330.TW", {{field::LimitUp, rows.GetPrice(highest)}});
    ASSERT_TRUE(Await([&] { return rows.GetCount() == count - kFewerRows; }));
    input::PressKey(VK_LEFT);
    EXPECT_EQ(AwaitOrders(1)[0].Price, price);
}

// Else his next arrow orders the product before it. His own number stays.
TEST_F(QuickTrade, ACodeThatHeTypesOverTheRowsIsTheNextProductAlsoWhereKeysTrade)
{
    OpenReady("2330.TW");
    TradeByKeys();
    Window().GetQuickBar().SetVolume(3);
    const auto typeOnPad = [](const CString& figures) {
        // Adding the figure to the key for 0 gives the key of the pad: '7' becomes VK_NUMPAD0 + 7.
        for (const char figure : figures)
            input::PressKey(VK_NUMPAD0 + figure - '0');
    };
    const auto type = [](const CString& text) { input::Type(text); };
    // Types, presses Enter and compares product and number. If the rows have the focus then, the
    // input was taken. If not, it was no code: the next trading key must do nothing, a new code
    // must replace the wrong one, and Escape must lead back to the rows.
    const auto check = [&](const auto& typeIt, const char* typed, const CString& symbol, int volume = 3) {
        SCOPED_TRACE(typed);
        typeIt(typed);
        input::PressKey(VK_RETURN);
        EXPECT_EQ(std::pair(Window().GetSymbol(), Window().GetQuickBar().GetVolume()), std::pair(symbol, volume));
        if (Ladder().GetGrid().HasFocus()) return;
        input::PressKey(VK_LEFT); // the order that he wanted
        input::Type(typed);
        const CWnd& code = *Window().GetQuickBar().GetForm()->GetDlgItem(CMiniTradeBase::Symbol);
        EXPECT_EQ(code.GetWindowText(), typed) << "in place of the wrong one";
        input::PressKey(VK_ESCAPE); // takes back a code that is none
        ASSERT_TRUE(GetDialog() && GetDialog()->IsWindowVisible());
        EXPECT_TRUE(Ladder().GetGrid().HasFocus());
        EXPECT_EQ(Window().GetSymbol(), symbol);
    };
    check(type, "MXFN01", "MXFN01.TF", 1); // futures have their own number
    check(type, "2317", "2317.TW");
    // The beginning of a code is no code, so the product from before remains.
    check(type, "23", "2317.TW");
    check(typeOnPad, "2330", "2330.TW");
    // Four figures from the pad are tried as a code. There is no such product, so neither product
    // nor number changes.
    check(typeOnPad, "0049", "2330.TW");
    // Two figures from the pad are too short for a code and become the number, which the next
    // product then keeps.
    check(typeOnPad, "12", "2330.TW", 12);
    check(type, "2317", "2317.TW", 12);
}

// The program's menus and dialogs need no mouse, and neither does a ladder.
TEST_F(QuickTrade, KeysAloneGiveItAProductAndLeadToTheLadderAndToItsSettings)
{
    Open();
    const auto isIn = [this](CMiniTradeBase::Control field) {
        return Window().GetQuickBar().GetForm()->GetDlgItem(field)->HasFocus();
    };
    const CWnd& grid = Ladder().GetGrid();
    Window().SetSymbol("2330.TW"); // a test before may have left another
    // Without trading keys Enter leads from the code to the number and from there to the rows.
    // With them it goes to the rows at once.
    for (const bool hasKeys : {false, true}) {
        SCOPED_TRACE(hasKeys);
        CQTModeData& settings = Window().GetSettings();
        settings.hotKeys = hasKeys;
        Window().ResetSettings(settings);
        Window().FocusLadder();
        input::Type("23");
        EXPECT_TRUE(isIn(CMiniTradeBase::Symbol));
        // Another code in each round, so that the product really has to change.
        input::Type(hasKeys ? "17" : "03");
        input::PressKey(VK_RETURN);
        EXPECT_EQ(Window().GetSymbol(), hasKeys ? "2317.TW" : "2303.TW");
        EXPECT_EQ(isIn(CMiniTradeBase::Volume), !hasKeys);
        if (!hasKeys) input::PressKey(VK_RETURN);
        EXPECT_TRUE(grid.HasFocus());
    }
    // Tab goes round all of it.
    const auto tabTo = [](const CWnd* stop) {
        // Gives up after 30 presses, so a control that Tab does not reach fails the test instead
        // of hanging it.
        for (int press = 0; press < 30 && !stop->HasFocus(); ++press)
            input::PressKey(VK_TAB);
        return stop->HasFocus();
    };
    ASSERT_TRUE(tabTo(Find<CKYIconButton>(*GetDialog(), 48)));
    bool isOpen = false;
    // Enter on the icon opens the settings, and this step notes that another window is active
    // before it closes it.
    input::During({[&] {
                      isOpen = GetActiveWindow() != GetDialog();
                      input::PressKey(VK_ESCAPE);
                  }},
                  [] { input::PressKey(VK_RETURN); });
    EXPECT_TRUE(isOpen);
    EXPECT_TRUE(grid.HasFocus());
    ASSERT_TRUE(tabTo(Window().GetQuickBar().GetDlgItem(CQuickBarWnd::FirstPage + 1)));
    input::PressKey(VK_SPACE);
    // The second page has no product yet, so the focus waits in the box for the code.
    ASSERT_EQ(Window().GetSymbol(), "");
    EXPECT_TRUE(isIn(CMiniTradeBase::Symbol));
    input::During({[] { input::PressKey(VK_ESCAPE); }}, [this] { Window().EditSettings(); });
    // Closing the settings leads back to where he was, here the box for the code and not the rows.
    EXPECT_TRUE(isIn(CMiniTradeBase::Symbol));
    input::Type("mxf01");
    input::PressKey(VK_RETURN);
    EXPECT_EQ(Window().GetSymbol(), "MXFN01.TF"); // the same contract with its nights
}

TEST_F(QuickTrade, ACodeOfAnotherMarketTurnsItToThatOneAndHisNextKeyOrders)
{
    OpenReady("2330.TW");
    TradeByKeys();
    const auto type = [this](const CString& code) {
        Window().GetQuickBar().GetForm()->GoTo(CMiniTradeBase::Symbol);
        input::Type(code);
    };
    // From shares to a future, back to shares, to another share and to the future again, so both a
    // change of market and one within it are met.
    for (const auto& [code, symbol] :
         {std::pair("mxfn01", "MXFN01.TF"), {"2317", "2317.TW"}, {"2330", "2330.TW"}, {"mxfn01", "MXFN01.TF"}}) {
        GetKey(symbol);
        type(code);
        input::PressKey(VK_RETURN);
        EXPECT_EQ(Window().GetSymbol(), symbol);
        // Window and form must agree, since the order is made from the form.
        EXPECT_EQ(Window().GetQuickBar().GetForm()->GetOrder().ProdID, symbol);
        EXPECT_TRUE(Ladder().GetGrid().HasFocus());
    }
    input::PressKey(VK_LEFT);
    // One key after the last code orders that contract, in the list of futures.
    EXPECT_EQ(AwaitOrders(1, AccountKind::Futures)[0].ProdID, "MXFN01.TF");

    const auto turnTo = [this](int page) {
        input::Click(*Window().GetQuickBar().GetDlgItem(CQuickBarWnd::FirstPage + page), {5, 5});
    };
    turnTo(0);
    EXPECT_EQ(Window().GetSymbol(), "") << "the code has left with him";
    type("mxfn01");
    // The code was typed without Enter before this turn of the page.
    turnTo(1);
    EXPECT_EQ(Window().GetSymbol(), "MXFN01.TF");
}

TEST_F(QuickTrade, ABoxForANumberTakesFiguresAndNoKeyOfTheRows)
{
    OpenReady("2330.TW");
    for (CWnd* const box : {Window().GetQuickBar().GetForm()->GetDlgItem(CMiniTradeBase::Volume),
                            Ladder().GetDlgItem(CQTPriceWnd::kPrice.value)}) {
        box->SetFocus();
        // The slash, the letter, the star and the space are dropped, so "1/m*2 .5" leaves 12.5.
        input::Type("1/m*2 .5");
        EXPECT_EQ(box->GetWindowText(), "12.5");
        input::PressKey(VK_BACK);
        // Editing keys still work in the box: Back leaves "12.", then Home and Delete take the 1
        // away and leave "2.".
        input::PressKey(VK_HOME);
        input::PressKey(VK_DELETE);
        EXPECT_EQ(box->GetWindowText(), "2.");
    }
}

// It moved the caret there, and the figure that he typed next made 43 lots of 4.
TEST_F(QuickTrade, AKeyOfTheRowsPressedWhereHeTypesLeadsToThemAndTheNextOneOrders)
{
    OpenReady("2330.TW");
    TradeByKeys();
    // Brings in the product whose code is typed into the third box below.
    GetKey("2317.TW");
    const CMiniTradeBase& form = *Window().GetQuickBar().GetForm();
    for (CWnd* const box : {Ladder().GetDlgItem(CQTPriceWnd::kPrice.value),
                            form.GetDlgItem(CMiniTradeBase::Volume),
                            form.GetDlgItem(CMiniTradeBase::Symbol)}) {
        const CString typed = box == form.GetDlgItem(CMiniTradeBase::Symbol) ? "2317" : "3";
        // Seven keys that trade on the rows. Pressed in a box each must leave its text alone, move
        // the focus to the rows and tell him to press again.
        for (const int key : {VK_LEFT, VK_RIGHT, VK_UP, VK_DOWN, VK_SPACE, VK_DIVIDE, VK_MULTIPLY}) {
            SCOPED_TRACE(typed + " " + GetKeyName(key));
            box->SetFocus();
            input::Type(typed);
            input::PressKey(key, {.shift = key == VK_RIGHT}); // at the market's price
            EXPECT_EQ(box->GetWindowText(), typed);
            EXPECT_TRUE(Ladder().GetGrid().HasFocus());
            EXPECT_EQ(TakeNotice(), CString(text::QuickKeyAgain));
        }
    }
    // 21 presses have ordered nothing; each has merely led him to the rows.
    EXPECT_TRUE(QueryOrders(kStocks).empty());
    form.GetDlgItem(CMiniTradeBase::Volume)->SetFocus();
    // The first press leads from the box to the rows, the second one orders.
    input::PressKey(VK_LEFT);
    input::PressKey(VK_LEFT);
    EXPECT_EQ(TakeNotice(), "") << "to press it again";
    const COrder order = AwaitOrders(1)[0];
    // The code and the number that he typed in the boxes before are the ones that count: 3 lots of
    // 2317.
    EXPECT_EQ(std::pair(order.ProdID, order.Vol), std::pair(CString("2317.TW"), 3000));
}

// Or else his next click orders 2317 lots, and "MXFN02" stands there as 2.
TEST_F(QuickTrade, ACodeTypedWhereTheNumberStandsMarkedIsTheNextProduct)
{
    OpenReady("2330.TW");
    CMiniTradeBase& form = *Window().GetQuickBar().GetForm();
    for (const auto& [typed, symbol] : {std::pair("2317", "2317.TW"), {"mxfn02", "MXFN02.TF"}}) {
        // GoTo marks the number, so the next figure would replace it. The program has to see by
        // the length or the letters that a code is meant.
        form.GoTo(CMiniTradeBase::Volume);
        input::Type(typed);
        input::PressKey(VK_RETURN);
        EXPECT_TRUE(Await([&, name = CString(symbol)] { return Ladder().GetSymbol() == name; })) << typed;
        // 2317 taken for lots would be 2'317'000 shares, which is above this bound.
        EXPECT_LT(form.GetOrder().Vol, 1'000'000);
    }
}

TEST_F(QuickTrade, WhereKeysTradeEachBoxTakesFiguresAndThePointWhateverNumLockSays)
{
    OpenReady("2330.TW");
    TradeByKeys();
    const CMiniTradeBase& form = *Window().GetQuickBar().GetForm();
    for (CWnd* const box : {Ladder().GetDlgItem(CQTPriceWnd::kPrice.value),
                            form.GetDlgItem(CMiniTradeBase::Volume),
                            form.GetDlgItem(CMiniTradeBase::Symbol)}) {
        // Empties the box and lets the same number be typed in one of three ways, which must all
        // give 38.2.
        const auto expect = [box](const std::function<void()>& type) {
            box->SetFocus();
            box->SetWindowText({});
            type();
            EXPECT_EQ(box->GetWindowText(), "38.2") << box->GetDlgCtrlID();
        };
        expect([] { input::Type("38.2"); });
        expect([] {
            for (const int key : {VK_NUMPAD0 + 3, VK_NUMPAD0 + 8, VK_DECIMAL, VK_NUMPAD0 + 2})
                input::PressKey(key);
        });
        // The pad without Num Lock sends other keys: Page Down lies on 3, Up on 8, Delete on the
        // point and Down on 2. Up and Down would otherwise move the mark of the rows.
        expect([] {
            for (const int key : {VK_NEXT, VK_UP, VK_DELETE, VK_DOWN})
                input::PressPadKey(key);
        });
    }
}

TEST_F(QuickTrade, EscapeInABoxLeadsToTheRows)
{
    OpenReady("2330.TW");
    const CMiniTradeBase& form = *Window().GetQuickBar().GetForm();
    // The second round goes on in the same window with the trading keys switched on.
    for (const bool areKeysOn : {false, true}) {
        if (areKeysOn) TradeByKeys();
        for (CWnd* const box : {Ladder().GetDlgItem(CQTPriceWnd::kPrice.value),
                                form.GetDlgItem(CMiniTradeBase::Volume),
                                form.GetDlgItem(CMiniTradeBase::Symbol)}) {
            box->SetFocus();
            input::PressKey(VK_ESCAPE);
            input::Settle();
            // Escape may close a dialog, so the window must still be there.
            ASSERT_TRUE(GetDialog());
            EXPECT_TRUE(Ladder().GetGrid().HasFocus());
        }
    }
}

TEST_F(QuickTrade, ADigitOfThePadIsTheVolumeThatTheNextKeyOrders)
{
    OpenReady("2330.TW");
    TradeByKeys();
    // The Left key of the pad carries the 4, so it sets 4 lots. The plain Left key further down is
    // the one that buys, and 4 lots are 4000 shares.
    input::PressPadKey(VK_LEFT); // without Num Lock
    input::PressKey(VK_DOWN);
    input::PressKey(VK_LEFT);
    EXPECT_EQ(AwaitOrders(1)[0].Vol, 4000);
}

TEST_F(QuickTrade, AFigureCancelsNothingThoughItSharesItsKeyWithASignThatDoes)
{
    OpenReady("2330.TW");
    TradeByKeys();
    // Down moves the price for buying one row below the last one and that for selling one row
    // above it, so the order of the next key rests in row -1.
    input::PressKey(VK_DOWN);
    input::PressKey(VK_RIGHT);
    AwaitOrders(1);
    AwaitButton(LadderCell::Cancel, Sell, -1);
    // On a keyboard where the star is Shift and 8, both come from the same key. The plain figure
    // must not be taken for the sign that cancels the sell order.
    input::Type("8");
    input::PressKey(VK_ESCAPE); // it has begun a code
    EXPECT_TRUE(QueryOrders(kStocks)[0].IsWorking);
    input::Type("*");
    EXPECT_TRUE(Await([this] { return !QueryOrders(kStocks)[0].IsWorking; }));
}

TEST_F(QuickTrade, AsksBeforeItSendsAndOffersAgainWhatWasNotCancelled)
{
    OpenReady("2330.TW");
    // Sent past the ladder, so the first question belongs to the click and not to this order.
    COrder resting = MakeOrder("2330.TW", Buy, 1000, PriceAt(4));
    Send(resting);
    const int at = Ladder().GetRows().GetPrice(Ladder().GetRows().GetCentre() + 4);
    ASSERT_TRUE(Await([&] { return Window().GetOrderSum(Buy, at).isOpen; }));
    SetConfirmation(true);
    // Clicks a cell four rows down and answers the question from within During, because the click
    // returns only after the answer.
    const auto click = [&](LadderCell cell, int answer) {
        input::During({[answer] { input::PressKey(answer); }},
                      [&] { input::Click(Ladder().GetGrid(), At(cell, Buy, 4)), input::Settle(); });
    };
    AwaitButton(LadderCell::Cancel, Buy, 4);
    // He declines to order and then to cancel. Both checks below have to show that nothing has
    // changed at the brokerage.
    click(LadderCell::Depth, VK_ESCAPE);
    click(LadderCell::Cancel, VK_ESCAPE);
    EXPECT_EQ(QueryOrder(resting).CancelVol, 0);
    EXPECT_EQ(QueryOrders(kStocks).size(), 1U);
    AwaitButton(LadderCell::Cancel, Buy, 4); // it is offered again
    click(LadderCell::Cancel, VK_RETURN);
    EXPECT_TRUE(Await([&] { return QueryOrder(resting).CancelVol == 1000; }));
}

TEST_F(QuickTrade, WhatIsOnItsWayStaysMarkedUntilItIsAnswered)
{
    // A cell also flashes briefly when it is clicked. Looking after a longer time tells that flash
    // from a lasting mark.
    constexpr int kLongerThanAFlash = 1'000;
    OpenReady("2330.TW");
    SetConfirmation(true);
    CLadderGrid& grid = Ladder().GetGrid();
    const int row = Ladder().GetRows().GetCentre() + 5, column = GetLayout().Find(LadderCell::Depth, Buy);
    const auto isMarked = [&] { return grid.GetRowRecord(row)->GetItem<CQTReportItemText>(column)->isPressed; };
    const auto wait = [&] {
        const std::int64_t start = GetTickCount();
        EXPECT_TRUE(Await([start] { return GetTickCount() - start > kLongerThanAFlash; }));
        EXPECT_TRUE(isMarked());
    };
    // The mark is checked first while the question stands and, below, once more while the answer
    // is held back. It must not go out in between.
    const auto agree = [&] {
        wait();
        input::PressKey(VK_RETURN);
    };
    // Holds the brokerage's answers back until Release, so that the order stays on its way for as
    // long as the test looks.
    CSlowAnswers answers;
    input::During({agree}, [&] { input::Click(grid, At(LadderCell::Depth, Buy, 5)); });
    wait();
    answers.Release();
    EXPECT_TRUE(Await([&] { return !isMarked(); }));
}

TEST_F(QuickTrade, ARefusedOrderIsReportedOnce)
{
    OpenReady("2330.TW");
    // A copy of the whole login's options, put back at the end, since other tests use the same
    // ones.
    const CLoginInfo before = GetLoginInfo();
    GetLoginInfo().reportOptions = kReportPopups;
    GetLoginInfo().reportWarnings = kWarnOfRefusals;
    // With popups, warnings and the list all switched on there are several ways to report the same
    // refusal.
    GetLoginInfo().reportWindow = kReportsInList;
    Window().GetQuickBar().SetVolume(400); // more than he can pay
    Order();
    input::AwaitBox(DialogResult::Ok);
    GetFrameMgr()->ExecuteCommand(cmd::ShowReportList);
    input::Settle();
    const auto* const rows = Find<CXTPReportControl>(GetMgrLm2()->GetReports(), dialog::OrderReports::Reports.value);
    ASSERT_TRUE(rows);
    // One refusal, one row, even though a box has told him as well.
    EXPECT_EQ(rows->GetRowCount(), 1);
    GetLoginInfo() = before;
}

TEST_F(QuickTrade, ARefusalStaysInSightWhenHeTurnsToTheMainWindowBeforeHeCouldReadIt)
{
    OpenReady("2330.TW");
    // The ladder itself may lie above other windows. Taken down, it leaves the message as the one
    // window that can be topmost.
    SetTopmost(*GetDialog(), false);
    Window().GetQuickBar().SetVolume(400); // more than he can pay
    EXPECT_FALSE(IsAnyTopmost());
    bool isTold = false;
    const auto turnAway = [&isTold, this] {
        BringForward(Frame());
        input::Settle();
        EXPECT_TRUE(IsAnyTopmost());
        GetOpenDialogs().back()->EndDialog(DialogResult::Ok);
        // Set once the message is closed. Until then the call below must not end, or the message
        // would come up outside of During.
        isTold = true;
    };
    input::During({turnAway}, [&] {
        Order();
        EXPECT_TRUE(Await([&isTold] { return isTold; }));
    });
}

TEST_F(QuickTrade, AClickOnTheLadderOfTheLastProductMeansNoPriceOfTheNextOne)
{
    GetKey("2317.TW");
    OpenReady("2330.TW");
    // A point of the old product's rows. The press below arrives before the new rows have been
    // drawn.
    const CPoint at = At(LadderCell::Depth, Buy, 2);
    const double earlier = PriceAt(2);
    ASSERT_TRUE(Window().SetSymbol("2317.TW"));
    input::Press(Ladder().GetGrid(), at); // before it is drawn
    // The press writes its price into the box, and this must not be a price of the product that he
    // has left.
    EXPECT_NE(ToDouble(Ladder().GetDlgItem(CQTPriceWnd::kPrice.value)->GetWindowText()), earlier);
    // Let go 100 pixels lower, outside of the pressed cell, so that no order follows.
    input::Release(Ladder().GetGrid(), {at.x, at.y + 100}); // he takes it back
}

TEST_F(QuickTrade, NothingIsOrderedAtTheBidOfABrokenLine)
{
    OpenReady("2330.TW");
    GetMarket().BreakLine(600'000);
    ASSERT_TRUE(Await([] { return !CMarket::Get().IsAlive(); }));
    Find<CButton>(Ladder(), CQTPriceWnd::BuyAtBid)->Click();
    // The box for the price also carries such words, so that they stand where he looks for the
    // price.
    EXPECT_EQ(Ladder().GetDlgItem(CQTPriceWnd::kPrice.value)->GetWindowText(), CString(text::LadderNoBid));
    TradeByKeys();
    // A key that orders at a price of the rows is refused with other words than a button that
    // needs the bid.
    input::PressKey(VK_LEFT);
    EXPECT_EQ(Ladder().GetDlgItem(CQTPriceWnd::kPrice.value)->GetWindowText(), CString(text::LadderNoPrice));
    input::Settle();
    EXPECT_TRUE(QueryOrders(kStocks).empty());
    GetMarket().BreakLine(1);
    // The words go by themselves once quotes come again; he does not have to delete them.
    EXPECT_TRUE(Await([this] { return Ladder().GetDlgItem(CQTPriceWnd::kPrice.value)->GetWindowText() == CString(); }));
}

TEST_F(QuickTrade, WhatABrokenLineHasWithheldIsNotOrderedBeforeHeCanReadIt)
{
    OpenReady("2330.TW");
    TradeByKeys();
    GetMarket().BreakLine(600'000);
    ASSERT_TRUE(Await([] { return !CMarket::Get().IsAlive(); }));
    // The product is changed while no prices come, so the first ones appear together when the line
    // is back.
    ASSERT_TRUE(Window().SetSymbol("2002.TW"));
    Window().GetQuickBar().SetVolume(1);
    input::Settle();
    GetMarket().BreakLine(1);
    ASSERT_TRUE(Await([this] { return HasCurrentQuote("2002.TW") && Ladder().GetRows().GetCount() > 3; }));
    ASSERT_TRUE(Await(house::HasToldAll));
    input::Settle();
    // Two buttons below the rows and one key, each followed by its notice, so the list has three
    // entries in the order of the presses.
    const auto order = [this] {
        std::vector<CString> told;
        for (const int button : {CQTPriceWnd::BuyAtBid, CQTPriceWnd::BuyAtAsk}) {
            input::Click(*Ladder().GetDlgItem(button), {5, 5});
            told.push_back(TakeNotice());
        }
        input::PressKey(VK_LEFT);
        told.push_back(TakeNotice());
        return told;
    };
    {
        const input::Hurry customer;
        // All three presses come at once after the prices, and each must be refused with the same
        // words.
        EXPECT_EQ(order(), std::vector(3, CString(text::FormPriceIsNew)));
    }
    // An order sent by mistake might still be on its way. It has to be listed before the check for
    // none.
    AwaitAnswers();
    EXPECT_TRUE(QueryOrders(kStocks).empty());
    // The same three presses at an ordinary pace, and now each of them orders.
    order();
    AwaitOrders(3);
}

TEST_F(QuickTrade, AfterABrokenLineTheBookComesBackWithNewQuotesAndNotBefore)
{
    OpenReady("2330.TW");
    // The row of sums shows a volume for the bids as long as there is a book, so an empty text
    // there means that the book is gone.
    const auto getBids = [this] {
        const int row = Ladder().GetRows().GetSums(), column = GetLayout().Find(LadderCell::Depth, Buy);
        return Ladder().GetGrid().GetRowRecord(row)->GetItem<CQTReportItemText>(column)->GetCaption();
    };
    ASSERT_TRUE(Await([&] { return !getBids().empty(); }));
    GetMarket().BreakLine(600'000);
    ASSERT_TRUE(Await([] { return !CMarket::Get().IsAlive(); }));
    // Reports the line as connected by hand while the house still sends nothing: alive, but
    // without a new quote.
    CMarket::Get().OnState(FeedState::Connected, {});
    ASSERT_TRUE(CMarket::Get().IsAlive());
    // Makes the rows look at the market again. The old book must not reappear with that.
    Ladder().CenterLastPrice();
    EXPECT_EQ(getBids(), "");
    GetMarket().BreakLine(1);
    EXPECT_TRUE(Await([&] { return !getBids().empty(); }));
}

TEST_F(QuickTrade, AFutureShowsItsPositionsBesideTheLadder)
{
    OpenReady("FITXN*1.TF");
    // Bought at the best ask, so that it is filled at once and becomes a position.
    COrder bought = MakeOrder("FITXN*1.TF", Buy, 2, COrderUtil::GetPrice(GetKey("FITXN*1.TF"), field::BestAsk));
    Send(bought);
    input::Click(*Window().GetPanel().GetDlgItem(CQTSidePanel::UpdatePositions), {5, 5});
    auto& panel = dynamic_cast<CQTSideBar5&>(Window().GetPanel());
    EXPECT_TRUE(Await([&] { return panel.GetPositionTable().GetValue(0, 1) != "0"; }));
    input::Settle();
    input::SavePicture(*GetDialog(), "ladder-future");

    GetDialog()->MoveWindow({0, 0, 1, 700}); // the narrowest
    // An average with four decimals is about the longest text that the column has to hold.
    bought.MatchAvgPrice = 19734.3333;
    panel.SetPositions(std::vector{bought});
    input::Settle();
    auto& table = panel.GetPositionTable();
    // Compares the drawn width of the text, in the font of the table, with the width of its
    // column.
    EXPECT_LE(GetTextExtent(table.GetPaintManager().GetTextFont(), table.GetValue(1, 1)).cx,
              table.GetColumns().Find(1)->width);
}

TEST_F(QuickTrade, AGainIsRedAndALossGreenOnWhicheverSideItStands)
{
    const CString future = "FITXN*1.TF";
    OpenReady(future);
    const double price = COrderUtil::GetPrice(GetKey(future), field::Price);
    auto& panel = dynamic_cast<CQTSideBar5&>(Window().GetPanel());
    constexpr int kProfit = 2;
    // Both have the same average price, risen points below the market. At 50 the bought one gains
    // and the sold one loses; at -50 it is the other way round.
    for (const int risen : {50, -50}) { // since he has bought one and sold another
        std::vector<COrder> positions{MakeOrder(future, Buy, 1), MakeOrder(future, Sell, 1)};
        for (COrder& each : positions)
            each.MatchAvgPrice = price - risen;
        panel.SetPositions(positions);
        // The colours are those of rising and falling quotes. Red stands for up here, as on the
        // markets of Taiwan.
        const COLORREF red = GetColor(ColorIndexVaz::QuotePriceUp), green = GetColor(ColorIndexVaz::QuotePriceDown);
        EXPECT_EQ(GetInk(panel.GetPositionTable(), kProfit, 1), risen > 0 ? red : green) << risen;
        EXPECT_EQ(GetInk(panel.GetPositionTable(), kProfit, 2), risen > 0 ? green : red) << risen;
    }
}

// In auctions, after the close and at night too. A sheet has no mark for a trial match, so its cells stay with trades.
TEST_F(QuickTrade, FormLadderAndSheetHaveThePricesOfTheTablesAtEachHour)
{
    constexpr int kTomorrow = 20261229;
    constexpr int kFields[] = {
        field::Time, field::Price, field::Change, field::BidPrice, field::AskPrice, field::Volume, field::TotalVolume};
    OpenReady("2330.TW");
    ASSERT_TRUE(Await([] { return StockMgr()->arrOption.LookupFromTargetID("TXO00.TF") != nullptr; }));
    // The option is looked up rather than named, since strikes go with the price of the index: the
    // middle strike of the nearest listed month.
    const COptSymbolList month = StockMgr()->arrOption.LookupFromTargetID("TXO00.TF")->months[0];
    const CString option = month.GetOptSymbolInfo(month.GetStrikes()[month.GetStrikes().size() / 2], true)->symbol;
    // Five moments in rising order, over two dates, so the clock of the house goes only forward.
    for (const auto& [date, hour, minute] : {std::tuple(kNow.date, 10, 0),
                                             std::tuple(kNow.date, 13, 27),
                                             std::tuple(kNow.date, 14, 40),
                                             std::tuple(kNow.date, 22, 0),
                                             std::tuple(kTomorrow, 8, 40)}) {
        house::SetClock({date, (hour * 60 + minute) * 60'000}, 0);
        for (const CString& symbol : {CString("2330.TW"), CString("FITXN*1.TF"), option, CString("00005.HK")}) {
            SCOPED_TRACE(Format("%s at %d:%02d", symbol, hour, minute));
            const CStockKey& key = GetKey(symbol);
            ASSERT_TRUE(Await(house::HasToldAll));
            input::Settle();
            const auto inTable = [&key](int field) { return CalcFieldValue(key, field).text; };

            COrder order;
            ASSERT_TRUE(order.SetSymbol(symbol));
            const auto form = CCreateMiniDialog::CreateMiniDlg(Frame(), order.DealType);
            form->SetOrder(order);
            // In an auction the table shows a trial price from another field than that of the last
            // trade. That the two fields differ is the sign for it.
            const bool isTrial = GetShownField(key, field::Price) != field::Price;
            const CString told = Format(isTrial ? text::FormTrialQuote : text::FormQuote,
                                        inTable(field::Price),
                                        inTable(field::BidPrice),
                                        inTable(field::AskPrice));
            // Searched for within the text, since the form may say more than the quote.
            EXPECT_TRUE(Await([&] { return Find(form->GetQuoteText(), told) >= 0; }))
                << form->GetQuoteText() << ", not " << told;

            const std::vector<CString> cells =
                ReadSheetRows(GetQuoteTableAddress({symbol}, {std::begin(kFields), std::end(kFields)})).at(1);
            for (int place = 0; place < std::ssize(kFields); ++place) {
                // During an auction the sheet is compared with the traded values and not with the
                // table, which shows the trial ones.
                const CString text = isTrial ? ReadTradedValue(key, kFields[place]).text : inTable(kFields[place]);
                // The table shortens large volumes with K or M. Such a text cannot be compared
                // with the full number in the sheet.
                const bool hasUnit = text.ends_with("K") || text.ends_with("M"); // there it stands in full
                EXPECT_TRUE(hasUnit || cells.at(place) == text) << kFields[place] << ": " << cells.at(place);
            }

            // Not each product can be traded in a ladder. For one that it refuses, form and sheet
            // have been compared by now.
            if (!Window().SetSymbol(symbol)) continue;
            input::Settle();
            const CLadderRows& rows = Ladder().GetRows();
            const CString last = key.GetPriceString(rows.GetPrice(rows.GetCentre()));
            const bool isOfNight = !isTrial && key.GetField(field::State) == '4'; // and the ladder shows the auction
            // The middle row must agree with the table except where the ladder goes by the auction
            // instead, or where the table has no price to show.
            EXPECT_TRUE(isOfNight || last == inTable(field::Price) || inTable(field::Price) == kNoText) << last;
            for (const auto& [side, price, volume] : {std::tuple(Buy, field::BidPrice, field::BidVolume),
                                                      std::tuple(Sell, field::AskPrice, field::AskVolume)}) {
                const int row = rows.FindRow(key.GetField(price));
                // A side without a price, or with one beyond the rows, has no cell to compare.
                if (row < 0) continue;
                // Brings the row into view, so that its cell is kept up to date.
                Ladder().GetGrid().SetTopRow(row);
                const int column = GetLayout().Find(LadderCell::Depth, side);
                EXPECT_TRUE(Await([&] {
                    const auto& cell = *Ladder().GetGrid().GetRowRecord(row)->GetItem<CQTReportItemText>(column);
                    return cell.GetCaption() == inTable(volume);
                })) << price;
            }
        }
    }
}

TEST_F(QuickTrade, ANearFutureWithItsNightsIsOneContractFromItsPriceToItsPosition)
{
    constexpr int kEvening = 20 * 60 * 60 * 1000;
    // The login is ended before the clock moves and begun after it, since it belongs to a day of
    // trading.
    LogOut();
    house::SetClock({kNow.date, kEvening}, 0);
    LogIn("demo"); // for the day that is traded now
    OpenReady("FITXN*1.TF");
    // The product has a short name for the nearest month and a contract behind it. Orders are
    // given under both names here.
    const CStockKey& contract = GetKey(GetKey("FITXN*1.TF").GetReadID());
    // Two lots that rest under the short name, to be found in the ladder.
    COrder resting = MakeOrder("FITXN*1.TF", Buy, 2);
    ASSERT_EQ(Send(resting).accepted, 1) << resting.ErrMsg;
    EXPECT_TRUE(Await(
        [&] { return Window().GetOrderSum(Buy, GetLadderPrice(resting.ProdID, resting.PT, resting.Price)).isOpen; }));
    // One lot under the contract's own name, bought at the best ask so that it is filled.
    COrder bought = MakeOrder(contract.GetID(), Buy, 1, COrderUtil::GetPrice(contract, field::BestAsk));
    ASSERT_EQ(Send(bought).accepted, 1) << bought.ErrMsg;
    // Whatever name was used, the brokerage lists both orders under the contract.
    for (const COrder& order : AwaitOrders(2, AccountKind::Futures))
        EXPECT_EQ(order.ProdID, contract.GetID());
    input::Click(*Window().GetPanel().GetDlgItem(CQTSidePanel::UpdatePositions), {5, 5});
    auto& panel = dynamic_cast<CQTSideBar5&>(Window().GetPanel());
    // The position counts the filled lot alone, not the two that still rest.
    EXPECT_TRUE(Await([&] { return panel.GetPositionTable().GetValue(0, 1) == "1"; }));
    input::SavePicture(*GetDialog(), "ladder-night");
}

// After midnight the list lacks the two that he has bought on the day before.
TEST_F(QuickTrade, AFillThatNoReportToldOverMidnightMakesHisPositionsOld)
{
    constexpr int kHour = 60 * 60 * 1000;
    // These two become a position before the login is renewed for the later day.
    COrder bought = MakeOrder("FITXN*1.TF", Buy, 2, COrderUtil::GetPrice(GetKey("FITXN*1.TF"), field::BestAsk));
    ASSERT_EQ(Send(bought).accepted, 1) << bought.ErrMsg;
    LogOut();
    house::SetClock({kNow.date, 23 * kHour}, 0);
    LogIn("demo"); // for the day that is traded now
    OpenReady("FITXN*1.TF");

    // Another order waits, and is filled while no reports come.
    CWnd& button = *Window().GetPanel().GetDlgItem(CQTSidePanel::UpdatePositions);
    const auto says = [&button](TextId caption) {
        return Await([&] { return button.GetWindowText() == CString(caption); });
    };
    // This one rests, so it can be filled later without a report.
    COrder waiting = MakeOrder("FITXN*1.TF", Buy, 1);
    ASSERT_EQ(Send(waiting).accepted, 1) << waiting.ErrMsg;
    const int price = GetLadderPrice(waiting.ProdID, waiting.PT, waiting.Price);
    ASSERT_TRUE(Await([&] { return Window().GetOrderSum(Buy, price).isOpen; }));
    // An answer that was still on its way then would make them new again.
    const std::pair<house::Loss, TextId> kAnswers[] = {{house::Loss::Everything, text::SideStale},
                                                       {house::Loss::None, text::SideUpdatePositions}};
    // First a lost answer, which must say that the positions are old, then a good one, which must
    // make them new. After that no earlier question is still open.
    for (const auto& [loss, caption] : kAnswers) {
        GetBrokerage().Lose(loss);
        input::Click(button, {5, 5});
        ASSERT_TRUE(says(caption));
    }
    GetBrokerage().BreakReports(600'000);
    ASSERT_TRUE(Await([] { return !LmHearsReports(kService); }));
    // Four in the morning of the next day. The market has moved on and has filled the waiting
    // order while he could not hear of it.
    house::SetClock({kNow.date + 1, 4 * kHour}, 0);
    GetBrokerage().BreakReports(0);
    // When the reports come back, the positions known from before midnight can no longer be
    // trusted, and the button has to say so.
    EXPECT_TRUE(says(text::SideStale));
}

// Filled before any list had it, which those of the next day never will.
TEST_F(QuickTrade, PositionsAreAskedAnewWithTheListsOfAnotherDay)
{
    OpenReady("FITXN*1.TF");
    COrder waiting = MakeOrder("FITXN*1.TF", Buy, 1);
    ASSERT_EQ(Send(waiting).accepted, 1) << waiting.ErrMsg;
    // The same time one day later, so the new lists no longer hold the order of yesterday.
    house::SetClock({kNow.date + 1, kNow.millisecond}, 0);
    // What asks for all lists anew, for any kind of account.
    SendMessage(StockMgr()->GetSafeHwnd(), WM_REFRESHQUERY(HWND(), AccountKind::Any));
    const auto& panel = dynamic_cast<CQTSideBar5&>(Window().GetPanel());
    // One lot that can be closed: the fill is known from the positions, although no list of orders
    // tells of it.
    EXPECT_TRUE(Await([&] { return panel.GetClosable({}, {}) == 1; }));
}

TEST_F(QuickTrade, HoldingsThatCouldNotBeAskedSaySoTheFirstTimeAndLater)
{
    // The loss is set before the window opens, so the very first question about his holdings
    // fails.
    GetBrokerage().Lose(house::Loss::Everything);
    OpenReady("2330.TW");
    CWnd& button = *Window().GetPanel().GetDlgItem(CQTSidePanel::UpdatePositions);
    const auto says = [&button](TextId caption) {
        return Await([&] { return button.GetWindowText() == CString(caption); });
    };
    EXPECT_TRUE(says(text::SideOldHoldings));
    GetBrokerage().Lose(house::Loss::None);
    input::Click(button, {5, 5});
    EXPECT_TRUE(says(text::SideUpdateHoldings));
    // A good answer in between must not hide a later failure.
    GetBrokerage().Lose(house::Loss::Everything);
    input::Click(button, {5, 5});
    EXPECT_TRUE(says(text::SideOldHoldings));
}

TEST_F(QuickTrade, PositionsThatCouldNotBeAskedComeOnceTheServerTellsOrdersAgain)
{
    OpenReady("FITXN*1.TF");
    CQTSidePanel& panel = Window().GetPanel();
    CWnd& button = *panel.GetDlgItem(CQTSidePanel::UpdatePositions);
    const auto says = [&button](TextId caption) {
        return Await([&] { return button.GetWindowText() == CString(caption); });
    };
    // The first answers may be on their way yet.
    for (const auto& [loss, caption] : {std::pair(house::Loss::Everything, text::SideStale),
                                        {house::Loss::None, text::SideUpdatePositions},
                                        {house::Loss::Everything, text::SideStale}}) {
        GetBrokerage().Lose(loss);
        input::Click(button, {5, 5});
        ASSERT_TRUE(says(caption));
    }
    GetBrokerage().Lose(house::Loss::None);
    // He asks for his orders, not for his positions. The old positions have to be asked anew along
    // with them.
    input::Click(*panel.GetDlgItem(CQTSidePanel::Update), {5, 5});
    EXPECT_TRUE(says(text::SideUpdatePositions));
}

TEST_F(QuickTrade, OrdersThatCouldNotBeAskedAnewSayThatTheyAreOldAlsoWhereNoPanelIsOpen)
{
    OpenReady("2330.TW");
    CWnd& beside = *Window().GetPanel().GetDlgItem(CQTSidePanel::Update);
    CWnd& inLadder = *Ladder().GetDlgItem(CQTPriceWnd::UpdateBuys);
    // Presses one of the two buttons with the given loss and waits for the words beside the
    // ladder, whichever button was used.
    const auto update = [&](CWnd& button, house::Loss loss, TextId caption) {
        GetBrokerage().Lose(loss);
        input::Click(button, {5, 5});
        EXPECT_TRUE(Await([&] { return beside.GetWindowText() == CString(caption); }));
    };
    update(beside, house::Loss::Everything, text::SideOldOrders);
    // The button above the rows appears only while his orders are old, so it helps where the panel
    // is closed.
    EXPECT_TRUE(inLadder.IsWindowVisible());
    input::Settle();
    input::SavePicture(*GetDialog(), "ladder-old-orders");
    // Asked from the ladder this time; the caption in the panel must become current with it.
    update(inLadder, house::Loss::None, text::SideUpdate);
    EXPECT_FALSE(inLadder.IsWindowVisible());
}

TEST_F(QuickTrade, WhoCancelsAllOrdersReadsThatNoneIsOpenOrThatNobodyKnows)
{
    OpenReady("2330.TW");
    const auto cancel = [this](int button) {
        Find<CButton>(Ladder(), button)->Click();
        return TakeNotice();
    };
    GetLoginInfo().showNotices = false; // which he has not asked for
    // Before the list has come, the answer would be that nobody knows, not that nothing is open.
    ASSERT_TRUE(Await([this] { return DealMgr()->GetTradeCenter().HasQueryData(GetAccount(kStocks)); }));
    EXPECT_EQ(cancel(CQTPriceWnd::CancelBuys), CString(text::ReportNothingOpen));
    EXPECT_EQ(cancel(CQTPriceWnd::CancelTouchedBuys), CString(text::LadderNothingTouched));
    COrder buy = MakeOrder("2330.TW", Buy, 1000);
    ASSERT_TRUE(Send(buy));
    ASSERT_TRUE(Await([&] { return Window().GetOrderSum(Buy, GetLadderPrice(buy.ProdID, buy.PT, buy.Price)).volume; }));
    // With a list that is out of date he has no known sell order, so he reads that this is
    // uncertain. The known bid can be cancelled, and he reads that it covers what is known.
    for (const auto& [button, told] : {std::pair(CQTPriceWnd::CancelSells, text::LadderOpenUnknown),
                                       {CQTPriceWnd::CancelBuys, text::LadderCancelsKnown}}) {
        GetBrokerage().Lose(house::Loss::Everything);
        input::Click(*Window().GetPanel().GetDlgItem(CQTSidePanel::Update), {5, 5});
        ASSERT_TRUE(Await([this] { return DealMgr()->GetTradeCenter().IsOutdated(GetAccount(kStocks)); }));
        // The brokerage answers again, yet he does not press the button. The list has to become
        // current all the same after he has cancelled.
        GetBrokerage().Lose(house::Loss::None);
        EXPECT_EQ(cancel(button), CString(told));
        EXPECT_TRUE(Await([this] { return !DealMgr()->GetTradeCenter().IsOutdated(GetAccount(kStocks)); }));
    }
}

TEST_F(QuickTrade, AKeyThatHasFoundNothingToCancelTakesNotTheNextOne)
{
    OrderAndGoOnByKeys();
    // The star finds no sell order and has something to tell him. The space pressed after it must
    // still reach the ladder and cancel the bid.
    input::During({[] { input::PressKey(VK_SPACE); }}, [] { input::PressKey(VK_MULTIPLY); });
    EXPECT_TRUE(Await([this] { return AreCancelled(); }));
}

TEST_F(QuickTrade, NoKeyTradesInALadderThatHeHasNotSeenYet)
{
    OrderAndGoOnByKeys();
    // Selling, leaving and cancelling, all pressed before he can have seen the ladder. None of
    // them may act, not even Escape on the window.
    TapAsItComesForward({VK_RIGHT, VK_ESCAPE, VK_SPACE, VK_DIVIDE});
    ASSERT_TRUE(GetDialog());
    EXPECT_TRUE(IsToldToPressAgain());
    // Still one order and still open, so nothing was sold and nothing cancelled.
    EXPECT_TRUE(AwaitOrders(1)[0].IsWorking);
    // Now that the ladder has been in front for a while, the same key does its work.
    Tap({VK_SPACE});
    EXPECT_TRUE(Await([this] { return AreCancelled(); }));
}

TEST_F(QuickTrade, ALadderThatOpensWithItsKeysAwaitsTheProductFirst)
{
    OpenReady("2330.TW");
    Window().GetSettings().hotKeys = true;
    // This number is kept with the window and must still be there after another product is typed.
    Window().GetQuickBar().SetVolume(1);
    input::Close(*GetDialog());
    input::Settle();
    GetKey("2317.TW");
    Frame().ExecuteCommand(GetCommand());
    input::Settle();
    // The window opens with the product from before. The figures typed next still have to begin a
    // new code and not reach the trading keys.
    ASSERT_EQ(Window().GetSymbol(), "2330.TW");
    input::Type("2317");
    input::PressKey(VK_RETURN);
    EXPECT_EQ(Window().GetSymbol(), "2317.TW");
    EXPECT_EQ(Window().GetQuickBar().GetVolume(), 1);
    EXPECT_TRUE(Ladder().GetGrid().HasFocus());
}

TEST_F(QuickTrade, AKeyThatOrdersNothingForLackOfANumberLeavesTheNextOneToTheLadder)
{
    OrderAndGoOnByKeys();
    // Without a number the next key can order nothing and leads him to an explanation. The focus
    // must not stay there, or the space would end up in a box.
    Window().GetQuickBar().SetVolume(0);
    input::PressKey(VK_LEFT);
    input::PressKey(VK_SPACE);
    EXPECT_TRUE(Await([this] { return AreCancelled(); }));
    // The first key has left no second order behind.
    EXPECT_EQ(QueryOrders(kStocks).size(), 1U);
}

// The ladder gets the keyboard only with the product.
TEST_F(QuickTrade, NoKeyTradesAProductThatHisClickOnATabHasJustBrought)
{
    OrderAndGoOnByKeys();
    const auto click = [this](int page) {
        input::Click(*Window().GetQuickBar().GetDlgItem(CQuickBarWnd::FirstPage + page), {5, 5});
        input::Settle();
    };
    // Turns to a page without a product, from which the click on the first tab brings the old one
    // back.
    click(1);
    ASSERT_EQ(Window().GetSymbol(), "");
    {
        const input::Hurry customer;
        click(0);
        // The rows have the focus at once, so the keys do arrive there. They have to be refused
        // because he has not seen the prices.
        ASSERT_TRUE(Ladder().GetGrid().HasFocus());
        Tap({VK_RIGHT, VK_SPACE, VK_DIVIDE});
    }
    EXPECT_TRUE(AwaitOrders(1)[0].IsWorking);
    input::PressKey(VK_SPACE);
    EXPECT_TRUE(Await([this] { return AreCancelled(); }));
}

TEST_F(QuickTrade, WhoCancelsAllOrdersAlsoCancelsTheOneThatIsStillOnItsWay)
{
    // The second round finds the cancelled order of the first one in the list, so the count is one
    // higher.
    for (const std::size_t before : {0, 1}) {
        OpenReady("2330.TW");
        CSlowAnswers answers;
        Order();
        // Cancels while the order has no number from the brokerage yet. The wish has to be kept
        // and carried out once the answer is there.
        CancelBuys(0);
        // The ladder that keeps the wish in sight is gone in this round, and the order must be
        // cancelled nevertheless.
        if (before == 1) GetDialog()->DestroyWindow(); // nor does he look for its answer
        answers.Release();
        AwaitOrders(before + 1);
        EXPECT_TRUE(Await([this] { return AreCancelled(); }));
    }
}

TEST_F(QuickTrade, WhileTheBrokerageIsSilentTheLadderSaysWhatItAwaits)
{
    OpenReady("2330.TW");
    TradeByKeys();
    const CWnd& buys = *Ladder().GetDlgItem(CQTPriceWnd::UpdateBuys);
    const CWnd& sells = *Ladder().GetDlgItem(CQTPriceWnd::UpdateSells);
    // Visible and with these words: the place above the bids is hidden while nothing is awaited.
    const auto says = [&buys](TextId sign) {
        return Await([&] { return buys.IsWindowVisible() && buys.GetWindowText() == CString(sign); });
    };
    for (int step = 0; step < 6; ++step) // to a price at which it waits
        input::PressKey(VK_DOWN);
    CSlowAnswers answers;
    input::PressKey(VK_LEFT);
    EXPECT_TRUE(says(text::OrderOnItsWay));
    // What he has on its way is a bid, so the side of the asks must stay without a sign.
    EXPECT_FALSE(sells.IsWindowVisible());
    // The space cancels bids. Since the order is not answered yet, the sign changes and a notice
    // says that it will be cancelled soon.
    input::PressKey(VK_SPACE);
    EXPECT_TRUE(says(text::OrderCancelling));
    EXPECT_EQ(TakeNotice(), CString(text::OrderCancelsSoon));
    input::SavePicture(*GetDialog(), "ladder-awaits");
    answers.Release();
    EXPECT_TRUE(Await([&] { return !buys.IsWindowVisible(); }));
    EXPECT_TRUE(Await([this] { return AreCancelled(); }));
}

TEST_F(QuickTrade, WhatHeHasCancelledOnItsWayAwaitsNoMessageAboutAnotherOrder)
{
    OpenReady("2330.TW");
    CSlowAnswers answers;
    // A message about something else that stands over the window while the answers arrive.
    const auto hearOfAnother = [this] { ShowMessage(&Window(), "another one was refused", MB_ICONEXCLAMATION); };
    const auto read = [&] {
        answers.Release();
        AwaitOrders(1);
        // The cancellation must have gone out while the message is still open, and not once he has
        // read it.
        EXPECT_TRUE(Await([this] { return AreCancelled(); }));
        input::AnswerBox(DialogResult::Ok);
    };
    Order();
    CancelBuys(0);
    input::During({read}, hearOfAnother);
}

// At its old price, while the new one leaves at another.
TEST_F(QuickTrade, WhoCancelsAnOrderThatIsBeingReplacedGetsNoNewOne)
{
    OpenReady("2330.TW");
    Order();
    // The button is found before the order is changed, since it stands at the old price.
    const CPoint button = AwaitButton(LadderCell::Cancel, Buy, 6);
    const auto order = std::make_shared<COrder>(AwaitOrders(1)[0]);
    // A copy of the order with a price one row higher, which is sent as the replacement.
    order->Price = PriceAt(5);
    CSlowAnswers answers;
    // From here on the answers are held, even before the first question has gone out.
    answers.HoldBack();
    // No question, and the call returns before the brokerage has answered, so that the click can
    // come in between.
    const SendWay way{.confirm = SendWay::Confirm::Never, .goesOn = true};
    const SendResult replaced = DealMgr()->SendOrder({order}, AUTH_OPTION::Replace, way);
    input::Click(Ladder().GetGrid(), button);
    answers.Release();
    // Two things to wait for: the answer to the replacement, and those to whatever else was sent
    // because of it.
    EXPECT_TRUE(Await([&] { return replaced.answered.IsSet() && DealMgr()->GetUnanswered() == 0; }));
    AwaitOrders(1);
    // The one order, whose price may have changed by then, must be cancelled whole.
    EXPECT_TRUE(AreCancelled());
}

// Its report is faster than its answer, and so is its cancellation.
TEST_F(QuickTrade, AnOrderThatIsListedBeforeItsAnswerIsCancelledOnce)
{
    OpenReady("2330.TW");
    CSlowAnswers answers;
    const auto isOpen = [this, price = GetLadderPrice("2330.TW", Lm_PT::Limit, PriceAt(6))] {
        return Window().GetOrderSum(Buy, price).isOpen;
    };
    Order();
    // Reports may pass while the answer to the order stays held, so the ladder lists the order
    // before it has been answered.
    answers.LetOthersPass();
    EXPECT_TRUE(Await(isOpen));
    CancelBuys(0);
    EXPECT_TRUE(Await([&] { return !isOpen(); }));
    answers.Release();
    // The late answer must not cancel a second time, which the brokerage would refuse with a
    // message.
    EXPECT_TRUE(AreCancelled());
    input::Settle();
    EXPECT_TRUE(GetOpenDialogs().empty()) << "there is nothing to say";
}

TEST_F(QuickTrade, WhatOneLadderHasOnItsWayIsCancelledOnceByAnotherOne)
{
    OpenTwo("2330.TW");
    const auto readNothing = [] {
        // Messages that should not be there are recorded and closed, so that the test goes on
        // instead of waiting for him.
        for (CDialog* const message : GetOpenDialogs()) {
            ADD_FAILURE() << "there is nothing to say";
            message->EndDialog(DialogResult::Ok);
        }
    };
    // Holds the answers back while the first ladder acts and the second one cancels, then releases
    // them. Messages are looked for before and after that.
    const auto cancelDuring = [&](const std::function<void()>& press) {
        CSlowAnswers answers;
        press();
        CancelBuys(1);
        input::Settle();
        readNothing();
        answers.Release();
        AwaitAnswers();
    };
    // First what is on its way is the order itself; the second ladder has to cancel it once it is
    // known.
    cancelDuring([this] { Order(); });
    AwaitOrders(1);
    EXPECT_TRUE(Await([this] { return AreCancelled(); }));

    Order();
    AwaitOrders(2);
    AwaitInBoth(6);
    // Now the cancellation is on its way. The second ladder must see that and not send another
    // one.
    cancelDuring([this] { CancelBuys(0); });
    input::Settle();
    readNothing(); // nor was it cancelled twice
    EXPECT_TRUE(Await([this] { return AreCancelled(); }));
}

// His answer comes after what he has done in the other one.
TEST_F(QuickTrade, WhatOneLadderStillAsksAboutIsLeftToAnotherOne)
{
    OpenTwo("2330.TW");
    SetConfirmation(true);
    // Questions are switched off for this, so that the second ladder cancels at once while the
    // first one still asks.
    const auto cancel = [this] {
        SetConfirmation(false);
        CancelBuys(1);
    };
    const auto readNothingOpen = [] { EXPECT_EQ(TakeNotice(), CString(text::ReportNothingOpen)); };
    const auto turnToQuestion = [] { GetOpenDialogs().front()->SetForegroundWindow(); };
    const auto agree = [] { input::PressKey(VK_RETURN); };
    const auto decline = [] { input::PressKey(VK_ESCAPE); };
    // The order is not sent yet while the question stands, so the other ladder finds nothing open.
    // When he agrees afterwards, the order goes out and must not be taken back.
    input::During({cancel, readNothingOpen, turnToQuestion, agree}, [this] { Order(); });
    AwaitOrders(1);
    AwaitInBoth(6);
    EXPECT_FALSE(AreCancelled());
    SetConfirmation(true);
    // Here the first ladder asks whether to cancel. The other one does it meanwhile, and declining
    // the old question must change nothing.
    input::During({cancel, turnToQuestion, decline}, [this] { CancelBuys(0); });
    EXPECT_TRUE(Await([this] { return AreCancelled(); }));
}

TEST_F(QuickTrade, ACodeThatHeBeginsWhileAnOrderIsOnItsWayStaysWhole)
{
    OpenReady("2330.TW");
    const CWnd& code = *Find<CEdit>(Window().GetQuickBar(), CMiniTradeBase::Symbol);
    const auto order = [this] { Order(); };
    const auto cancel = [this] { input::Click(*Ladder().GetDlgItem(CQTPriceWnd::CancelBuys), {5, 5}); };
    // The same is tried while an order is on its way and while its cancellation is.
    for (const std::function<void()>& send : {std::function<void()>(order), {cancel}}) {
        CSlowAnswers answers;
        send();
        // This figure moves the focus from the rows to the box for the code. The answer that
        // arrives next must neither clear the box nor take the focus.
        input::Type("2");
        answers.Release();
        AwaitAnswers();
        input::Type("3");
        EXPECT_EQ(code.GetWindowText(), "23");
        // Completes the code to 2330, the product that is shown already, and goes back to the rows
        // for the next round.
        input::Type("30");
        input::PressKey(VK_RETURN);
        Window().FocusLadder();
    }
    EXPECT_TRUE(Await([this] { return QueryOrders(kStocks)[0].CancelVol == 1000; }));
}

TEST_F(QuickTrade, WhoOrdersBesideADialogAndClosesThatHasTheMainWindowBeforeTheAnswer)
{
    OpenReady("2330.TW");
    CSlowAnswers answers;
    const auto close = [] { GetOpenDialogs().front()->EndDialog(DialogResult::Ok); };
    const auto goOn = [&] {
        EXPECT_TRUE(Frame().IsWindowEnabled());
        answers.Release();
    };
    // Three steps while a message of the main window stands: he orders in the ladder, the message
    // is closed, and the main window must take input although the order is still unanswered.
    input::During({[this] { Order(); }, close, goOn},
                  [this] { ShowMessage(&Frame(), "a dialog of the main window", MB_ICONINFORMATION); });
    AwaitOrders(1);
}

TEST_F(QuickTrade, TheProgramEndsWithoutTheAnswerToAnOrder)
{
    OpenReady("2330.TW");
    CSlowAnswers answers;
    Order();
    // The program is ended while the answer is held back, which must neither hang nor lose the
    // order: it is listed after the next login.
    GetProgram().Restart();
    LogIn("demo");
    AwaitOrders(1);
}

TEST_F(QuickTrade, ThePositionsOfOneAccountNeverStandForAnother)
{
    OpenWithTwoAccounts("FITXN*1.TF");
    auto& panel = dynamic_cast<CQTSideBar5&>(Window().GetPanel());
    // Column 1 of the first row holds what he has bought.
    const auto getBought = [&panel] { return panel.GetPositionTable().GetValue(0, 1); };
    COrder bought = MakeOrder("FITXN*1.TF", Buy, 2, COrderUtil::GetPrice(GetKey("FITXN*1.TF"), field::BestAsk));
    Send(bought);
    // Three questions about the first account, whose answers may come after he has changed to the
    // second.
    for (int click = 0; click < 3; ++click) // he is impatient
        input::Click(*panel.GetDlgItem(CQTSidePanel::UpdatePositions), {5, 5});
    ASSERT_TRUE(Await([&] { return ToInt(getBought()) >= 2; }));
    ChooseAccount(1);
    // Right after the change there must be no number at all, since that of the first account would
    // be wrong.
    EXPECT_EQ(getBought(), kNoText); // until its own are known
    // The second account has bought nothing. A late answer for the first one would turn this into
    // a 2.
    EXPECT_TRUE(Await([&] { return getBought() == "0"; }));
}

// The same click would buy out of another one.
TEST_F(QuickTrade, ALadderThatIsOpenedAgainGoesOnWithItsAccount)
{
    OpenWithTwoAccounts("2330.TW");
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(kStocks);
    // Ends the whole program and logs in both customers again, so that what counts is the stored
    // state and not that in memory.
    const auto startAgain = [this] {
        LogOut();
        GetProgram().Restart();
        GetProgram().LogIn("2330.TW");
        LogIn("demo");
        LogIn("second");
        DealMgr()->UpdateAccount(kService);
    };
    for (const int own : {0, 1}) {
        ChooseAccount(own);
        // The account used last elsewhere is set to the other one. The ladder must prefer the one
        // that it had itself.
        const CString other = accounts[1 - own].tradeID; // in another window
        DealMgr()->SetLastAccount(kStocks, other);
        DealMgr()->StoreUsedAccount(kStocks, other);
        // For the first account the window is closed and opened again, for the second the program
        // is started anew.
        own == 0 ? input::Close(*GetDialog()) : startAgain();
        input::Settle();
        Open();
        ASSERT_TRUE(GetDialog());
        EXPECT_EQ(Window().GetProduct(), (LadderProduct{accounts[own].tradeID, "2330.TW"}));
    }
    Window().GetSettings().lastAccount = "9A01-0000000"; // no longer his
    Window().GetQuickBar().RestoreLastOrder(Window().GetSettings());
    // An account that he does not have is passed over, and the ladder stays with the one chosen
    // before.
    EXPECT_EQ(Window().GetProduct().account, accounts[1].tradeID);
}

// It ends the login for a moment.
TEST_F(QuickTrade, AnotherPasswordLeavesTheAccountThatHeHasChosenAndItsOrders)
{
    OpenWithTwoAccounts("FITXN*1.TF");
    ChooseAccount(1);
    const CMiniTradeBase& form = *Window().GetQuickBar().GetForm();
    // Noted before the login ends, to be compared with what the form has afterwards.
    const CString chosen = form.GetOrder().DealAcc;
    COrder resting = MakeOrder("FITXN*1.TF", Buy, 2);
    ASSERT_EQ(Send(resting).accepted, 1) << resting.ErrMsg;
    DealMgr()->GetTradeCenter().SetQueryData(); // no line tells of an account that came later
    const auto isShown = [&] {
        return Window().GetOrderSum(Buy, GetLadderPrice(resting.ProdID, resting.PT, resting.Price)).isOpen;
    };
    ASSERT_TRUE(Await(isShown));

    // The account used last would otherwise help the ladder to find its way back, so it is
    // emptied.
    DealMgr()->SetLastAccount(AccountKind::Futures, {}); // in another window
    // In the moment without a login the ladder must not go on showing the order.
    RenewLogin([&] { EXPECT_FALSE(isShown()); });
    EXPECT_EQ(form.GetOrder().DealAcc, chosen);
    // It comes back by itself for the chosen account once he is logged in again.
    EXPECT_TRUE(Await(isShown));
}

TEST_F(QuickTrade, ItsProductsComeFromTheListsThatHeHasNow)
{
    OpenReady("2330.TW");
    CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    const std::vector<CKYSymbolList> before = lists.GetSymbolLists();
    // His lists are replaced by one new list with two products, and the event after it tells the
    // open window so.
    EXPECT_TRUE(lists.SetSymbolLists({{{"NEW", "新的"}, {"2317.TW", "2454.TW"}}}));
    KYSCall(ProgramEvent::SymbolListCountChanged);
    input::Settle();
    Find<CComboBox>(Window().GetPanel(), CQTSidePanel::Lists)->SetFocus();
    // End chooses the last entry of the box, which is where his own new list stands.
    input::PressKey(VK_END);
    EXPECT_EQ(Window().GetPanel().GetProducts().GetSymbols(), (std::vector<CString>{"2317.TW", "2454.TW"}));
    // The lists belong to the program and outlast this test, so the old ones are put back and
    // announced.
    lists.SetSymbolLists(before);
    KYSCall(ProgramEvent::SymbolListCountChanged);
}

TEST_F(QuickTrade, WhatOneAccountHoldsIsNeverListedForAnother)
{
    OpenWithTwoAccounts("2330.TW");
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(kStocks);
    // Reads back what the program has stored as held by an account, so the test can wait until it
    // is known.
    const auto getHeld = [&](int account) {
        CString held;
        GetStockMgr()->GetSymbolListMgr()->GetTSSymbolLists(
            kService, static_cast<int>(kStocks), accounts[account].tradeID, held);
        return held;
    };
    // One product for each account, so a mix-up can be seen by name.
    constexpr const char* kHeld[] = {"2317.TW", "2454.TW"};
    for (const int account : {0, 1}) {
        KYSSetAccountHolding(kService, accounts[account].tradeID, static_cast<int>(kStocks), kHeld[account]);
        ASSERT_TRUE(Await([&] { return getHeld(account) == kHeld[account]; }));
    }
    CQTSidePanel& panel = Window().GetPanel();
    using Symbols = std::vector<CString>;
    ChooseAccount(0);
    input::Click(*panel.GetDlgItem(CQTSidePanel::HeldProducts), {5, 5});
    EXPECT_EQ(panel.GetProducts().GetSymbols(), Symbols{"2317.TW"});
    ASSERT_TRUE(Window().SetSymbol("2303.TW"));
    ChooseAccount(1);
    // The product that he has chosen himself comes first, then what the second account holds. The
    // 2317 of the first account must be gone.
    EXPECT_EQ(panel.GetProducts().GetSymbols(), (Symbols{"2303.TW", "2454.TW"}));
    // Stored is a mark for his holdings, not the products behind it. That is why the list can
    // follow the account.
    EXPECT_EQ(Window().GetSettings().prodList, (Symbols{"2303.TW", CQTModeData::kHeldProducts}));
}

// The usual ones need the index's price, and would be listed anew with each of its trades.
TEST_F(QuickTrade, ProductsThatHeHasChosenBeforeThePricesCameAwaitNone)
{
    const CString index = "TXFN01.TF";
    GetMarket().BreakLine(600'000);
    ASSERT_TRUE(Await([] { return !CMarket::Get().IsAlive(); }));
    Open();
    // One use of the index: the usual products are chosen by its price, and that has not come yet.
    ASSERT_EQ(StockMgr()->GetStockKeyRefCount(index), 1);
    // His own list is set while the ladder is still waiting, so the reason for waiting has gone.
    Window().GetSettings().fiveProd = {"TXF02.TF"};
    GetMarket().BreakLine(1);
    ASSERT_TRUE(Await([&] { return CStockMgr2::GetPriceNow(index) > 0; }));
    // Once the price arrives the ladder has to give the index back. A use that remained would have
    // the list made again with each trade.
    EXPECT_TRUE(Await([&] { return StockMgr()->GetStockKeyRefCount(index) == 0; }));
}

TEST_F(QuickTrade, WhereNobodyOffersAPriceItShowsNone)
{
    constexpr int kEvening = 16 * 60 * 60 * 1000;
    OpenReady("FITE*1.TF"); // which has no night
    // Four in the afternoon, after the day's market. Bid, ask and last must each be shown as
    // missing and not as zero.
    house::SetClock({kNow.date, kEvening}, 0);
    const CMiniTradeBase& form = *Window().GetQuickBar().GetForm();
    EXPECT_TRUE(Await([&] { return Find(form.GetQuoteText(), Format(text::FormQuote, "--", "--", "--")) >= 0; }));
}

TEST_F(QuickTrade, OffersTheNextMonthOnceTheNearOneHasExpired)
{
    OpenReady("FITXN*1.TF");
    // Looks in the list beside the ladder, which is what he can choose from.
    const auto isOffered = [this](const CString& contract) {
        return std::ranges::count(Window().GetPanel().GetProducts().GetSymbols(), contract) > 0;
    };
    EXPECT_TRUE(isOffered("TXFN01.TF"));
    Window().GetSettings().fiveProd = {"TXFN01.TF"}; // his own
    // A day on which the near contract has expired.
    house::SetClock({20270121, CTestTrader::kNow.millisecond}, 0);
    // The expired one has to leave the list although it is his own choice, and the next month
    // takes its place.
    EXPECT_TRUE(Await([&] { return isOffered("TXFN02.TF") && !isOffered("TXFN01.TF"); }));
    const CMiniTradeBase& form = *Window().GetQuickBar().GetForm();
    EXPECT_TRUE(Await([&] { return Find(form.GetQuoteText(), CString(text::FormNotListed)) >= 0; }));
}

// --- Orders that wait for a touch

class Touch : public QuickTrade
{
protected:
    // Asks about his rights beforehand, so that a click arms at once. Tests about the time before
    // the answer start with OpenReady instead.
    void OpenWithRights(const CString& symbol)
    {
        OpenReady(symbol);
        CTouchRights::Ask();
        ASSERT_TRUE(Await([this] { return CTouchRights::Has(GetAccount(kStocks)); }));
    }
    void Arm(Lm_BS side, int rowsBelow)
    {
        // Arming sends nothing to the brokerage; the order is kept as a task. Exactly one more
        // task must exist after the click.
        const int count = CTaskMgr::Get().GetTaskCount();
        input::Click(Ladder().GetGrid(), At(LadderCell::Touched, side, rowsBelow));
        input::Settle();
        ASSERT_EQ(CTaskMgr::Get().GetTaskCount(), count + 1);
    }
    void PassTime(int minutes)
    {
        // Stops early once no task is left. passed_ is kept between calls, so the clock goes on
        // from where the last call left it.
        for (int minute = 0; minute < minutes && CTaskMgr::Get().GetTaskCount() > 0; ++minute) {
            const int total = GetKey("2330.TW").GetField(field::TotalVolume);
            house::SetClock({kNow.date, kNow.millisecond + ++passed_ * 60'000}, 0);
            // The volume of this share shows that the minute's trades have come, also in tests
            // whose ladder shows another product.
            EXPECT_TRUE(Await([&] { return GetKey("2330.TW").GetField(field::TotalVolume) != total; }));
            input::Settle();
        }
    }
    int passed_ = 0;
};

TEST_F(Touch, GoesOutOnceWhenTheMarketTouchesItsPrice)
{
    OpenWithRights("2330.TW");
    // One to sell a row above the last price and one to buy a row below it, so a small move of the
    // market in both directions touches both.
    Arm(Sell, -1);
    Arm(Buy, 1);
    input::SavePicture(*GetDialog(), "ladder-touch");
    EXPECT_TRUE(QueryOrders(kStocks).empty());
    // At most 200 minutes; the call ends as soon as both have gone out.
    PassTime(200);
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 0);
    const std::vector<COrder> orders = AwaitOrders(2);
    // Two orders, one of each side: neither was sent twice in place of the other.
    EXPECT_NE(orders[0].BS, orders[1].BS);
}

// He clicks above the last price to buy once the market rises, and just then it does.
TEST_F(Touch, OneThatTheMarketPassesAsHeClicksIsRefusedAndNotTurnedRound)
{
    OpenWithRights("2330.TW");
    // The rows must not follow the last price here, since the same point has to keep the same
    // price.
    if (Window().GetSettings().fiveCenter) Ladder().ToggleCentring();
    // Kept in an optional, so that his hurry can be ended halfway through the test.
    std::optional<input::Hurry> customer(std::in_place);
    input::Wheel(Ladder().GetGrid(), At(LadderCell::Touched, Buy, 0), 1); // where he brings the rows he has seen them
    input::Settle();
    // Two rows above the last price: a buy order that waits for a rise.
    const CPoint at = At(LadderCell::Touched, Buy, -2);
    const auto click = [&] {
        input::Click(Ladder().GetGrid(), at);
        input::Settle();
        return CTaskMgr::Get().GetTaskCount();
    };
    // The market goes up three rows, so it is now one row above the price at which he is about to
    // click.
    Trade(3);
    // Armed now, the order would wait for a fall instead of a rise. He clicked in a hurry and
    // cannot have seen that, so it is refused.
    input::During({[] { input::AnswerBox(DialogResult::Ok); }}, [&] { EXPECT_EQ(click(), 0); });
    customer.reset();
    // The same click at leisure is what he means, and it is armed.
    EXPECT_EQ(click(), 1);
    const int last = Ladder().GetRows().GetPrice(Ladder().GetRows().GetCentre());
    // Exactly at the last price either direction would be possible. A sale then awaits a fall and
    // a purchase a rise.
    EXPECT_EQ(Ladder().GetTrader().AwaitsFall(Sell, last), true) << "it must not fall away from him";
    EXPECT_EQ(Ladder().GetTrader().AwaitsFall(Buy, last), false);
}

// He would take it for lost, and order again.
TEST_F(Touch, OneOnItsWayIsSeenInEachLadderOfItsProduct)
{
    const CString symbol = "TXFN01.TF";
    OpenWithRights(symbol);
    const AccInfo account = GetAccount(AccountKind::Futures);
    ASSERT_TRUE(Await([&] { return DealMgr()->GetTradeCenter().HasQueryData(account); }));
    // The sign above the bids in the ladder of the given slot.
    const auto getHead = [this](int slot) -> const CWnd& {
        return *Window(slot).GetLadder().GetDlgItem(CQTPriceWnd::UpdateBuys);
    };
    Arm(Buy, 1);
    // Set before time passes, so that the touched order goes out and then stays unanswered.
    CSlowAnswers answers;
    PassTime(200);
    EXPECT_TRUE(Await([&] { return getHead(0).IsWindowVisible(); }));
    // This window opens after the order has left, so it has to learn of it from what all ladders
    // share.
    Frame().ExecuteCommand(GetCommand());
    ASSERT_TRUE(Window(1).SetSymbol(symbol));
    for (const int slot : {0, 1}) {
        EXPECT_EQ(getHead(slot).GetWindowText(), CString(text::OrderOnItsWay));
        CancelBuys(slot);
        // The order has gone out and is no longer armed, so he reads that it is too late.
        EXPECT_EQ(TakeNotice(), CString(text::LadderTooLateToCancel));
    }
    answers.Release();
    EXPECT_TRUE(Await([&] { return !getHead(0).IsWindowVisible() && !getHead(1).IsWindowVisible(); }));
}

TEST_F(Touch, OneThatCouldNotBeSignedIsRefusedWhenHeArmsIt)
{
    LogOut();
    // A customer whose orders cannot be signed. This has to come out when he arms, and not when
    // the market touches the price and he may be away.
    LogIn("certlost");
    OpenWithRights("2330.TW");
    CString told;
    input::During({[&told] { told = input::AnswerBox(DialogResult::Ok); }},
                  [this] { input::Click(Ladder().GetGrid(), At(LadderCell::Touched, Buy, 1)); });
    EXPECT_GE(Find(told, "无法签章"), 0) << told;
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 0);
}

// As when a day is over, and those of the next one are not known.
TEST_F(Touch, WhatWaitsHasARowHoweverFarTheMarketGoesWhereThereAreNoLimits)
{
    OpenWithRights("2330.TW");
    const CLadderRows& rows = Ladder().GetRows();
    // Kept as prices, since their rows change when the product gets other limits.
    const int armed = rows.GetPrice(rows.GetCentre() + 5), ordered = rows.GetPrice(rows.GetCentre() + 6);
    Arm(Buy, 5);
    input::Click(Ladder().GetGrid(), At(LadderCell::Depth, Buy, 6));
    ASSERT_TRUE(Await([&] { return Window().GetOrderSum(Buy, ordered).isOpen; }));
    // Twice the armed price, moved up to the next one that can be quoted, so it is far beyond any
    // page of rows.
    const int last = GetKey("2330.TW").CheckUpperPrice(2 * armed);
    // Limits this wide stand for none at all. The ladder cannot have a row for each price between
    // them and has to choose which to make.
    CMarket::Get().OnQuote("2330.TW", {{field::Price, last}, {field::LimitDown, 1}, {field::LimitUp, 900'000'000}});
    ASSERT_TRUE(Await([&] { return rows.GetPrice(rows.GetCentre()) == last; }));
    // FindRow is negative where there is no row, so the smaller of the two tells about both.
    EXPECT_GE(std::min(rows.FindRow(armed), rows.FindRow(ordered)), 0);
}

TEST_F(Touch, MayWaitForAPriceThatIsStillFarFromTheMarkets)
{
    OpenWithRights("2330.TW");
    // The rule forbids bids far above the market. It is set to the least percentage, yet a
    // purchase five rows up may be armed.
    DealMgr()->GetTradeSetting().m_SafeSetting = {.stockLimits = CTradeSafeSetting::NotFarAbove,
                                                  .mostPercentAbove = safety::kLeastPercent};
    Arm(Buy, -5);
}

TEST_F(Touch, WithoutAnAccountAClickAtAPriceIsRefusedInWords)
{
    OpenWithRights("2330.TW");
    for (const LadderCell cell : {LadderCell::Depth, LadderCell::Touched}) {
        ChooseAccount(0);
        // Choosing the first account and then none starts both rounds from the same state.
        ChooseAccount(-1); // as after an order of another customer
        input::Click(Ladder().GetGrid(), At(cell, Buy, 5));
        // The reason stands in the form and no box opens, for ordinary orders and for armed ones
        // alike.
        EXPECT_EQ(Window().GetQuickBar().GetForm()->GetTrouble(), CString(text::CheckNoAccount))
            << static_cast<int>(cell);
    }
}

TEST_F(Touch, OneWhoseStepsLeadPastHisLimitIsRefusedWhenHeArmsIt)
{
    OpenWithRights("2330.TW");
    DealMgr()->GetTradeSetting().m_SafeSetting = {.stockLimits = CTradeSafeSetting::NotFarAbove,
                                                  .mostPercentAbove = safety::kLeastPercent};
    // Once touched, the order would be sent five steps dearer than the price clicked. Together
    // with the five rows up this goes beyond the limit that the price alone keeps.
    Window().GetSettings().SetMITPrice(Buy, 5);
    const auto read = [] {
        EXPECT_EQ(input::AnswerBox(DialogResult::Ok),
                  safety::AddAdvice(Format(text::SafeFarAbove, safety::kLeastPercent)));
    };
    input::During({read}, [this] { input::Click(Ladder().GetGrid(), At(LadderCell::Touched, Buy, -5)); });
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 0);
}

TEST_F(Touch, TheFirstOnesAreArmedOnceAndAsHeClickedThemThoughTheAnswerAboutHisRightsComesLater)
{
    // Logs out and in again until a login comes whose rights are not known yet. Without that the
    // clicks below would arm at once.
    for (; CTouchRights::IsKnown(); LogIn("demo")) // of the login with this number in an earlier test
        LogOut();
    OpenReady("2330.TW");
    ASSERT_FALSE(CTouchRights::IsKnown());
    Window().GetQuickBar().SetVolume(2);
    const CLadderRows& rows = Ladder().GetRows();
    const int price = rows.GetPrice(rows.GetCentre() + 5), column = GetLayout().Find(LadderCell::Touched, Buy);
    // Two clicks at one price and one at the next, before any sign can appear in the cell. They go
    // straight to the trader of the ladder, so no check of the mouse comes in between.
    for (const int clicked : {price, price, rows.GetPrice(rows.GetCentre() + 6)}) // he sees nothing yet
        Ladder().GetTrader().DoTrade(column, clicked, LadderGesture::Click);
    // The number is changed after the clicks. The orders must keep the 2 lots that stood there
    // when he clicked.
    Window().GetQuickBar().SetVolume(7);
    ASSERT_TRUE(Await([] { return CTaskMgr::Get().GetTaskCount() > 0; }));
    CTouchRights::Ask(); // its answer comes after those of all clicks
    input::Settle();
    const std::vector<TouchTask> tasks = CTaskMgr::Get().ListTasks({}, {});
    // The doubled click counts once, so three clicks arm two orders of 2000 shares each.
    ASSERT_EQ(tasks.size(), 2U);
    EXPECT_EQ(std::tuple(tasks[0].order.Vol, tasks[1].order.Vol), std::tuple(2000, 2000));
}

TEST_F(Touch, OneThatHeCancelsBeforeHisRightsAreKnownIsNotArmedAfterwards)
{
    for (; CTouchRights::IsKnown(); LogIn("demo"))
        LogOut();
    OpenReady("2330.TW");
    ASSERT_FALSE(CTouchRights::IsKnown());
    const CLadderRows& rows = Ladder().GetRows();
    const int price = rows.GetPrice(rows.GetCentre() + 5);
    CLadderTrader& trader = Ladder().GetTrader();
    trader.DoTrade(GetLayout().Find(LadderCell::Touched, Buy), price, LadderGesture::Click);
    // Takes back the click before there is a task. The answer about his rights must not arm it
    // afterwards.
    trader.DoTrade(GetLayout().Find(LadderCell::CancelTouched, Buy), price, LadderGesture::Button);
    ASSERT_TRUE(Await([] { return CTouchRights::IsKnown(); }));
    input::Settle();
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 0);
}

TEST_F(Touch, OneWhoseQuestionAboutHisRightsGetsNoAnswerIsNotArmedWithALaterOne)
{
    for (; CTouchRights::IsKnown(); LogIn("demo"))
        LogOut();
    OpenReady("2330.TW");
    const auto click = [this](int rowsBelow) {
        const CLadderRows& rows = Ladder().GetRows();
        const int column = GetLayout().Find(LadderCell::Touched, Buy);
        Ladder().GetTrader().DoTrade(column, rows.GetPrice(rows.GetCentre() + rowsBelow), LadderGesture::Click);
    };
    // The question about his rights is lost, so the first order can be neither armed nor refused
    // by the brokerage.
    GetBrokerage().Lose(house::Loss::Everything);
    click(5);
    EXPECT_NE(input::AwaitBox(DialogResult::Ok), "");
    GetBrokerage().Lose(house::Loss::None);
    click(7);
    // Ends the question that the click at row 7 has raised, so this order is dropped as well.
    GetMgrLm2()->GetRequests().CancelAll(); // as a new password does
    click(6);
    ASSERT_TRUE(Await([] { return CTaskMgr::Get().GetTaskCount() > 0; }));
    input::Settle();
    // Of the three only the last one, at row 6, may be armed. The answer that it gets must not
    // revive the other two.
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 1);
}

TEST_F(Touch, OneThatAwaitsHisRightsIsSeenAndNamedOnceTheyCannotBeHad)
{
    for (; CTouchRights::IsKnown(); LogIn("demo"))
        LogOut();
    OpenReady("2330.TW");
    ASSERT_TRUE(Await([this] { return DealMgr()->GetTradeCenter().HasQueryData(GetAccount(kStocks)); }));
    const int row = Ladder().GetRows().GetCentre() + 5, column = GetLayout().Find(LadderCell::Touched, Buy);
    const auto shows = [&](const CString& text) {
        const auto& cell = *Ladder().GetGrid().GetRowRecord(row)->GetItem<CQTReportItemText>(column);
        return Await([&] { return cell.GetCaption() == text; });
    };
    // Holds back the answers to questions such as that about his rights, and not merely those to
    // orders.
    CSlowAnswers answers(CSlowAnswers::To::Questions);
    for (const int each : {row + 1, row})
        Ladder().GetTrader().DoTrade(column, Ladder().GetRows().GetPrice(each), LadderGesture::Click);
    // One lot, with dots for as long as it awaits the answer.
    EXPECT_TRUE(shows("1…"));
    // No side is given, so both are meant. He reads which button deletes the armed orders, since
    // this one does not.
    Ladder().GetTrader().CancelAll(std::nullopt);
    EXPECT_GE(Find(TakeNotice(), CString(text::LadderCancelTouchedBuys)), 0);
    // The held answers are thrown away, so that the release below ends the question as a failure.
    answers.Lose();
    answers.Release();
    const CString told = input::AwaitBox(DialogResult::Ok);
    // The box names the product, because he may look at another one by then.
    EXPECT_GE(Find(told, "(2330)"), 0) << told;
    EXPECT_TRUE(shows(""));
    input::Settle();
    // Two orders have waited, but he gets one message for both.
    EXPECT_TRUE(GetOpenDialogs().empty()) << "he reads it once";
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 0);
}

TEST_F(Touch, HeIsToldThatOneIsNotArmedOnceHeHasTurnedToAnotherProduct)
{
    for (; CTouchRights::IsKnown(); LogIn("demo"))
        LogOut();
    GetKey("2317.TW");
    OpenReady("2330.TW");
    const CLadderRows& rows = Ladder().GetRows();
    const int price = rows.GetPrice(rows.GetCentre() + 5), column = GetLayout().Find(LadderCell::Touched, Buy);
    Ladder().GetTrader().DoTrade(column, price, LadderGesture::Click);
    // He leaves the product while the question about his rights is under way. The order cannot be
    // armed unseen, so a box has to tell him.
    ASSERT_TRUE(Window().SetSymbol("2317.TW"));
    const CString told = input::AwaitBox(DialogResult::Ok);
    EXPECT_GE(Find(told, "(2330)"), 0) << told;
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 0);
}

TEST_F(Touch, WhoClosesTheLadderIsToldWhatHasNotBeenArmedYetAndCanStay)
{
    constexpr auto kNo = DialogResult::No, kYes = DialogResult::Yes;
    // The two rounds differ in what happens while he is asked: nothing, or his rights come and the
    // order is armed behind the question.
    for (const bool isConfirmedMeanwhile : {false, true}) {
        for (; CTouchRights::IsKnown(); LogIn("demo"))
            LogOut();
        OpenReady("2330.TW");
        const CLadderRows& rows = Ladder().GetRows();
        const int price = rows.GetPrice(rows.GetCentre() + 5), column = GetLayout().Find(LadderCell::Touched, Buy);
        CSlowAnswers answers(CSlowAnswers::To::Questions);
        Ladder().GetTrader().DoTrade(column, price, LadderGesture::Click);
        // Sent and not clicked, so that the call returns after the question has been answered.
        const auto close = [this] { SendMessage(GetDialog()->GetSafeHwnd(), WM_CLOSE()); };
        CString told;
        // No keeps the window and the order that still waits.
        input::During({[&told] { told = input::AnswerBox(kNo); }}, close);
        EXPECT_GE(Find(told, "(2330)"), 0) << told;
        ASSERT_TRUE(GetDialog());

        const auto confirm = [&answers] {
            answers.Release();
            EXPECT_TRUE(Await([] { return CTaskMgr::Get().GetTaskCount() == 1; }));
        };
        std::vector<std::function<void()>> steps{[] { input::AnswerBox(kYes); }};
        // The confirmation is put before his answer, so the order is armed while the question
        // stands. He then has to be told, in a second box, that it goes on.
        if (isConfirmedMeanwhile) {
            steps.insert(steps.begin(), confirm);
            steps.emplace_back([&told] { told = input::AnswerBox(DialogResult::Ok); });
        }
        input::During(steps, close);
        answers.Release();
        ASSERT_TRUE(Await([] { return CTouchRights::IsKnown(); }));
        input::Settle();
        // Agreed to before the answer came, the order is given up. Armed before he agreed, it
        // stays.
        EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), isConfirmedMeanwhile ? 1 : 0);
        EXPECT_EQ(told == CString(text::TouchGoesOn), isConfirmedMeanwhile);
    }
}

TEST_F(Touch, HeIsToldThatOneOfHisAccountsMayNotHaveThem)
{
    LogIn("second");
    DealMgr()->UpdateAccount(kService);
    OpenWithRights("2330.TW");
    // His second account is the one without the rights; those of the first are known already.
    ChooseAccount(1);
    bool isTold = false;
    const auto decline = [&isTold] {
        // A box with a No button is the question. Before it comes another window may be active, so
        // this is tried again and again.
        const auto isAsked = [] {
            return GetActiveWindow()->GetDlgItem(static_cast<int>(DialogResult::No)) != nullptr;
        };
        EXPECT_TRUE(Await(isAsked)); // once the brokerage has answered
        EXPECT_EQ(input::AnswerBox(DialogResult::No), CString(text::SeeSmartOrders));
        // Keeps the outer call within During until the question has been answered.
        isTold = true;
    };
    input::During({decline}, [&] {
        input::Click(Ladder().GetGrid(), At(LadderCell::Touched, Buy, 5));
        EXPECT_TRUE(Await([&isTold] { return isTold; }));
    });
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 0);
}

TEST_F(Touch, IsSeenAndCanBeCancelledAfterHeHasSwitchedThemOff)
{
    GetKey("2317.TW");
    OpenWithRights("2330.TW");
    Arm(Sell, -5);
    // The width that the panel gets out of 1000, before and after, shows whether the ladder has
    // kept its columns.
    const int side = Window().GetSideWidth(1000);
    Window().GetSettings().mitEnable = false;
    Ladder().ApplySettings();
    EXPECT_EQ(Window().GetSideWidth(1000), side); // beside as many columns
    // With the orders switched off a click there arms nothing more, so the count stays at one.
    input::Click(Ladder().GetGrid(), At(LadderCell::Touched, Sell, -4));
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 1);
    // The armed one is still in the market's way, so its button must be there and work.
    input::Click(Ladder().GetGrid(), AwaitButton(LadderCell::CancelTouched, Sell, -5));
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 0);
    input::Settle();
    const auto isColumnVisible = [this] {
        return Ladder().GetGrid().GetColumns().Find(GetLayout().Find(LadderCell::Touched, Sell))->isVisible;
    };
    EXPECT_TRUE(isColumnVisible()) << "no button moves when one ends, as by itself";
    ASSERT_TRUE(Window().SetSymbol("2317.TW"));
    // With a product that has none armed the columns are no longer needed and go.
    EXPECT_FALSE(isColumnVisible());
}

TEST_F(Touch, WhoCancelsAllOrdersReadsThatTheArmedOnesStayAndHowHeDeletesThem)
{
    OpenWithRights("2330.TW");
    ASSERT_TRUE(Await([this] { return DealMgr()->GetTradeCenter().HasQueryData(GetAccount(kStocks)); }));
    Arm(Sell, -5);
    CLadderTrader& trader = Ladder().GetTrader();
    // Nothing is open, but one sale is armed. He reads how to delete it instead of hearing merely
    // that nothing is open.
    trader.CancelAll(std::nullopt);
    EXPECT_GE(Find(TakeNotice(), CString(text::LadderCancelTouchedSells)), 0);
    // Armed is a sale, and he asks about bids alone, so it is not mentioned.
    trader.CancelAll(Buy);
    EXPECT_EQ(TakeNotice(), CString(text::ReportNothingOpen));
    trader.CancelAll(Buy);
    // The notice from the call before has become wrong with this order, so it has to go by itself.
    Order(); // something is open now
    EXPECT_EQ(TakeNotice(), "");
    AwaitOrders(1);
    trader.CancelAll(std::nullopt);
    // This time something is cancelled, and the notice adds that the armed sale is left.
    EXPECT_EQ(TakeNotice(), Format(text::LadderStillTouched, CString(text::LadderCancelTouchedSells)));
    EXPECT_TRUE(Await([this] { return AreCancelled(); }));
}

TEST_F(Touch, WhoDeletesTheArmedOnesReadsHowHeCancelsOneThatHasJustLeft)
{
    OpenWithRights("2330.TW");
    Arm(Buy, 1);
    CSlowAnswers answer;
    PassTime(200);
    // The touched order has been sent and its answer is being held, so it is neither armed nor
    // listed as open.
    ASSERT_TRUE(Await([&answer] { return answer.IsAnyWaiting(); }));
    const auto press = [this](int button) {
        Find<CButton>(Ladder(), button)->Click();
        return TakeNotice();
    };
    // He reads by which button the order that has just left can be cancelled, as the button for
    // armed ones does not reach it.
    const CString hasLeft = Format(text::LadderJustTouched, CString(text::LadderCancelAllBuys));
    EXPECT_EQ(press(CQTPriceWnd::CancelTouchedBuys), hasLeft);
    EXPECT_EQ(press(CQTPriceWnd::CancelTouchedSells), CString(text::LadderNothingTouched));
    Arm(Buy, 5);
    // One armed order is deleted and another has just left. The words about the latter must not
    // get lost over the success.
    EXPECT_EQ(press(CQTPriceWnd::CancelTouchedBuys), hasLeft) << "beside one that he has deleted";
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 0);
    answer.Release();
    // After the answer the order is an ordinary one, and deleting armed ones concerns nothing any
    // more.
    EXPECT_TRUE(Await([&] { return press(CQTPriceWnd::CancelTouchedBuys) == CString(text::LadderNothingTouched); }));
}

TEST_F(Touch, ALadderHasRoomForTheColumnsThatComeWithAnArmedOrder)
{
    GetKey("2317.TW");
    OpenWithRights("2330.TW");
    Arm(Sell, -5);
    ASSERT_TRUE(Window().SetSymbol("2317.TW"));
    Window().GetSettings().mitEnable = false;
    Ladder().ApplySettings();
    Window().NotifyParent(QTN_SETTINGSCHANGED());
    const CRect place = GetDialog()->GetWindowRect();
    // Asked for one pixel, the window takes the least width that it allows for a product without
    // armed orders.
    GetDialog()->MoveWindow({place.left, place.top, place.left + 1, place.bottom});
    // What the grid has left over beyond the width that its columns need. It may be negative where
    // they do not fit in.
    const auto getSpare = [this] {
        return Ladder().GetGrid().GetClientRect().Width() - Ladder().GetGrid().GetBestWidth(Window().GetTextHeight());
    };
    const int spare = getSpare();
    ASSERT_TRUE(Window().SetSymbol("2330.TW"));
    input::Settle();
    // Turning to the product with an armed order brings more columns. The window must have been
    // kept wide enough, or must grow, for them.
    EXPECT_GE(getSpare(), spare);
}

TEST_F(Touch, WhoClosesTheProgramIsToldAboutThemAndCanStay)
{
    OpenWithRights("2330.TW");
    Arm(Buy, 1);
    // Arms another one behind the question and then brings the question back to the front.
    const auto armMore = [this] {
        Arm(Buy, 2);
        GetOpenDialogs().back()->SetForegroundWindow();
    };
    std::vector<CString> told;
    const auto answer = [&told](DialogResult button) {
        return [&told, button] { told.push_back(input::AnswerBox(button)); };
    };
    // The number has changed from one to two while he was asked, so his Yes does not count and he
    // is asked again. The No then keeps the program and both orders.
    input::During({armMore, answer(DialogResult::Yes), answer(DialogResult::No)}, [this] { input::Close(Frame()); });
    ASSERT_EQ(told.size(), 2U);
    for (int place = 0; place < 2; ++place)
        EXPECT_TRUE(told[place].starts_with(Format(text::LeavesTouched, place + 1))) << told[place];
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 2);
}

TEST_F(Touch, WhoLeavesIsToldAboutOnesThatAwaitHisRightsToo)
{
    for (; CTouchRights::IsKnown(); LogIn("demo"))
        LogOut();
    OpenReady("2330.TW");
    const CLadderRows& rows = Ladder().GetRows();
    const int column = GetLayout().Find(LadderCell::Touched, Buy);
    CSlowAnswers answers(CSlowAnswers::To::Questions);
    for (const int row : {5, 6})
        Ladder().GetTrader().DoTrade(column, rows.GetPrice(rows.GetCentre() + row), LadderGesture::Click);
    // Closing the program and logging out must both ask, and he declines both times, so nothing
    // has changed for the second way.
    const std::function<void()> ways[] = {[this] { input::Close(Frame()); },
                                          [] { GetFrameMgr()->ExecuteCommand(cmd::Logout); }};
    for (const std::function<void()>& leave : ways) {
        CString told;
        input::During({[&told] { told = input::AnswerBox(DialogResult::No); }}, leave);
        EXPECT_TRUE(told.starts_with(Format(text::LeavesTouched, 2))) << told;
    }
    // Both waiting orders count as things that he has not been told about yet.
    EXPECT_EQ(CountUnread(), 2);
    input::During({[] { input::AnswerBox(DialogResult::Yes); }}, [this] { input::Close(*GetDialog()); });
    // Closing the ladder with Yes ends them, so leaving afterwards has nothing more to name.
    EXPECT_EQ(DescribeLosses(), "") << "he has given them up, though the answer is still to come";
    EXPECT_EQ(CountUnread(), 0);
    answers.Release();
    EXPECT_TRUE(Await([] { return CTouchRights::IsKnown(); })); // cut off, it would be a failure that he has to read
    // The rights are confirmed in the end, but there is no order left that could be armed.
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 0);
}

TEST_F(Touch, TheEndOfTheLoginNamesAllThatEndWithItToHimAlone)
{
    for (const char* const next : {"demo", "second"}) {
        for (; CTouchRights::IsKnown(); LogIn("demo"))
            LogOut();
        OpenReady("2330.TW");
        COrder armed = MakeOrder("2330.TW", Buy, 3'000);
        armed.UserPrice = armed.Price;
        // One order that is armed already, put there directly and not by a click.
        ASSERT_TRUE(CTaskMgr::Get().AddTask(armed, {.symbol = "2330.TW", .totalVolume = 900'000'000}));
        const CLadderRows& rows = Ladder().GetRows();
        const CSlowAnswers answers(CSlowAnswers::To::Questions);
        // A second one that still awaits his rights. The end of the login has to name both.
        Ladder().GetTrader().DoTrade(
            GetLayout().Find(LadderCell::Touched, Buy), rows.GetPrice(rows.GetCentre() + 5), LadderGesture::Click);
        LogOut();
        LogIn(next);
        DealMgr()->UpdateAccount(kService);
        input::Settle();
        // Counts the popups that carry the line about an ended order, whichever customer they were
        // meant for.
        const auto told = std::ranges::count_if(CPopup::GetShown(), [](const CPopup* popup) {
            return std::ranges::count(popup->GetItems(), CString(text::TouchedOrderEnded), &PopupItem::text) > 0;
        });
        // Two for demo when he logs in again, none when another customer follows him.
        EXPECT_EQ(told, next == CString("demo") ? 2 : 0);
    }
}

TEST_F(Touch, HeIsToldThatTheyGoOnOnceNoLadderShowsThemAnyMore)
{
    GetKey("2317.TW");
    OpenWithRights("2330.TW");
    Arm(Buy, 5);
    // The second ladder shows the product of the armed order, the third one another product.
    for (const int slot : {1, 2}) {
        Frame().ExecuteCommand(GetCommand());
        ASSERT_TRUE(Window(slot).SetSymbol(slot == 1 ? "2330.TW" : "2317.TW"));
    }
    input::Close(*GetDialog(0)); // the second one shows them too
    input::Settle();
    EXPECT_TRUE(GetOpenDialogs().empty());
    // The words for an armed order whose product no ladder shows any more.
    const CString unseen = Format(text::TouchUnseen, MakeOrder("2330.TW", Buy, 1000).FormatSymbolString());
    // The last ladder with this product turns away, and only now is he told.
    ASSERT_TRUE(Window(1).SetSymbol("2317.TW"));
    EXPECT_EQ(TakeNotice(), unseen);
    ASSERT_TRUE(Window(1).SetSymbol("2330.TW"));
    // The product is in sight again, so the notice has gone by itself.
    EXPECT_EQ(TakeNotice(), "");
    // Closing the second ladder hides the order while another ladder stays. Closing the third
    // leaves no ladder at all, and he reads other words.
    for (const auto& [slot, words] : {std::pair(1, unseen), {2, CString(text::TouchGoesOn)}}) {
        CString told;
        GetDialog(slot)->SetForegroundWindow();
        input::Settle();
        input::During({[&told] { told = input::AnswerBox(DialogResult::Ok); }},
                      [this, slot] { input::Close(*GetDialog(slot)); });
        EXPECT_EQ(told, words);
        input::Settle();
        EXPECT_EQ(GetActiveWindow(), &Frame());
    }
}

TEST_F(Touch, EachMainWindowCountsThemAndLeadsToTheLaddersOfTheirProducts)
{
    OpenWithTwoAccounts("2330.TW");
    ASSERT_TRUE(GetFrameMgr()->CreateMainFrame());
    const auto getButton = [](int place) -> CWnd& {
        CMainFrame& frame = *GetFrameMgr()->GetMainFrame(place);
        // The button's text is renewed when the program is idle, so the message for that is sent
        // before it is read.
        SendMessage(frame.GetSafeHwnd(), WM_IDLEUPDATECMDUI()); // the program is at rest
        return *frame.GetStatusBar().GetDlgItem(CTradeBarPane::kId)->GetDlgItem(cmd::ShowTouchOrders.value);
    };
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(kStocks);
    std::set<LadderProduct> armed;
    // Four orders, but two share account and product, so the set holds three ladders to visit.
    for (const auto& [account, symbol] : {std::pair(0, "2330.TW"), {0, "2317.TW"}, {1, "2317.TW"}, {1, "2317.TW"}}) {
        COrder order = MakeOrder(symbol, Buy, 1000);
        order.SetAccount(kService, accounts[account]);
        ASSERT_TRUE(CTaskMgr::Get().AddTask(order, {.symbol = symbol}));
        armed.emplace(order.DealAcc, order.ProdID);
    }
    // With its only ladder closed he starts from nothing but the button.
    input::During({[] { input::AnswerBox(DialogResult::Ok); }}, [this] { input::Close(*GetDialog()); });
    input::Settle();
    for (const int frame : {0, 1}) {
        EXPECT_TRUE(getButton(frame).IsWindowVisible());
        EXPECT_EQ(getButton(frame).GetWindowText(), Format(text::TouchCount, 4));
    }

    // Goes to the main window, presses the button and returns the product of the ladder that came
    // forward, or an empty one if none did.
    const auto press = [&] {
        Frame().SetForegroundWindow();
        input::Settle();
        input::Click(getButton(0), {5, 5});
        input::Settle();
        auto* const ladder = dynamic_cast<CQuickTradeDlg*>(GetActiveWindow());
        return ladder ? ladder->GetWindow().GetProduct() : LadderProduct();
    };
    const LadderProduct first = press();
    {
        const input::Hurry hurry;
        // The second press of a double click must not lead on to the next product.
        EXPECT_EQ(press(), first) << "a double click";
    }
    // Three presses visit the three products in some order, each once.
    EXPECT_EQ((std::set{first, press(), press()}), armed);
    // The fourth press begins again with the first.
    EXPECT_EQ(press(), first);
    // Three products in three ladders, so the fourth slot must be empty.
    EXPECT_FALSE(GetDialog(3)) << "a ladder that shows them comes forward";
    for (const int slot : {1, 0, 2}) {
        GetDialog(slot)->SetForegroundWindow();
        input::Settle();
        // Started from a ladder that already shows one of them, the button has to lead to another
        // one.
        EXPECT_NE(press(), Window(slot).GetProduct()) << "there he is already";
    }
    // Remembered before its ladder is closed. The button then has to open one for it, ahead of
    // those that are still in sight.
    const LadderProduct closed = Window(1).GetProduct();
    input::During({[] { input::AnswerBox(DialogResult::Ok); }}, [this] { input::Close(*GetDialog(1)); });
    GetDialog(2)->SetForegroundWindow();
    input::Settle();
    EXPECT_EQ(press(), closed) << "no ladder shows it";
    EXPECT_EQ(TakeNotice(), "") << "he has left none of them";

    LogOut();
    // The orders end with the login, and the button goes in both main windows.
    EXPECT_TRUE(Await([&] { return !getButton(0).IsWindowVisible() && !getButton(1).IsWindowVisible(); }));
}

TEST_F(Touch, OnceAllLaddersAreInUseHeIsToldThatNoFurtherOneOpens)
{
    OpenReady("2330.TW");
    // One is open already, so this fills the remaining places up to the last.
    for (int slot = 1; slot < CQTModeData::kBars; ++slot)
        Frame().ExecuteCommand(GetCommand());
    ASSERT_TRUE(GetDialog(CQTModeData::kBars - 1)->IsWindowVisible());
    ASSERT_TRUE(CTaskMgr::Get().AddTask(MakeOrder("2317.TW", Buy, 1000), {.symbol = "2317.TW"}));
    // The menu's command and the button for armed orders both need a new ladder here, as no open
    // one shows 2317. Both must say how many there can be.
    for (const CommandId command : {GetCommand(), cmd::ShowTouchOrders}) {
        CString told;
        input::During({[&told] { told = input::AnswerBox(DialogResult::Ok); }},
                      [&] { Frame().ExecuteCommand(command); });
        EXPECT_EQ(told, Format(text::LaddersFull, CQTModeData::kBars));
    }
}

TEST_F(Touch, EndsWithTheLoginAndWithItsButton)
{
    OpenWithRights("2330.TW");
    Arm(Sell, -5);
    // Clicks again in each try, since a click before the button is drawn does nothing.
    EXPECT_TRUE(Await([this] { // the button comes with the next refresh
        input::Click(Ladder().GetGrid(), At(LadderCell::CancelTouched, Sell, -5));
        return CTaskMgr::Get().GetTaskCount() == 0;
    }));
    Arm(Buy, 5);
    LogOut();
    EXPECT_TRUE(Await([] { return CTaskMgr::Get().GetTaskCount() == 0; })); // once the login has settled
}

// --- Settings

TEST_F(QuickTrade, SettingsHoldForAllWindowsAndSurvive)
{
    Open();
    Frame().ExecuteCommand(cmd::OpenTouchTrade);
    input::Settle();
    const auto look = [](int page, int tab) { LookAtSettings(tab, Format("ladder-settings-%d", page)); };
    // The steps run in turn while the same sheet stays open, from the last page to the first. The
    // first page comes last because the choice is made there before Enter closes the sheet.
    input::During({[&] { look(5, 250); },
                   [&] { look(4, 200); },
                   [&] { look(3, 140); },
                   [&] { look(2, 70); },
                   [&] {
                       look(1, 20);
                       Find<CButton>(*GetActiveWindow(), dialog::QuickGeneral5::SingleClick.value)->Click();
                       input::PressKey(VK_RETURN);
                   }},
                  [this] { Window().EditSettings(); });
    // Edited in the first window, the setting must hold in the second too.
    EXPECT_FALSE(Window().GetSettings().dblClk || Window(1).GetSettings().dblClk);
    // A fresh store that reads the file, so it shows what was written and not what the windows
    // remember.
    CQuickSettings stored([]() -> std::unique_ptr<CQTModeData> { return std::make_unique<CQTModeData5>(); });
    stored.Load();
    EXPECT_FALSE(stored.Get(0).dblClk || stored.Get(11).dblClk);
    // The second place is marked as open and the third is not, which tells the next start how many
    // windows to show.
    EXPECT_TRUE(stored.Get(1).show && !stored.Get(2).show);
}

TEST_F(QuickTrade, ALadderThatOpensTradesAsHeHasSetItInAnotherProgram)
{
    const auto make = []() -> std::unique_ptr<CQTModeData> { return std::make_unique<CQTModeData5>(); };
    // Two stores on the same file stand for two running programs.
    CQuickSettings here(make), there(make);
    here.Load();
    there.Load();
    CQTModeData5 settings;
    // The opposite of the present value, so that the last check cannot be met by chance.
    settings.dblClk = !here.Get(0).dblClk;
    there.Set(settings);
    // Loading again has to read what the other one has written since.
    here.Load();
    EXPECT_EQ(here.Get(0).dblClk, settings.dblClk);
}

// The first one's has no name. Whoever needs it, is told.
TEST_F(QuickTrade, ABrokenFileOfTheFirstCustomerCostsTheNextOneNothingOfHisOwn)
{
    const auto make = []() -> std::unique_ptr<CQTModeData> { return std::make_unique<CQTModeData5>(); };
    CQTModeData5 settings;
    settings.dblClk = false;
    CString files[2];
    // Each customer stores a single click in a file of his own. The second one is logged in when
    // the loop ends.
    for (const int customer : {0, 1}) {
        LogOut();
        LogIn(customer == 0 ? "demo" : "second");
        CQuickSettings store(make);
        store.Load();
        store.Set(settings);
        files[customer] = store.GetFile();
    }
    const CString told =
        Format(text::UserFileDamaged, CString(text::QuickTradeSettings), FindPath(GetUserDataFolder()));
    for (const bool hasOwn : {true, false}) {
        // The file of the first customer is spoilt in both rounds. In the second round his own
        // file is deleted as well, so this round has to come last.
        ASSERT_TRUE(ReplaceFile(files[0], "<Result") && (hasOwn || DeleteFile(files[1])));
        CQuickSettings store(make);
        store.Load();
        // With a file of his own he gets his single click and hears nothing. Without one the usual
        // double click holds, and he is told of the damaged file.
        EXPECT_EQ(store.Get(0).dblClk, !hasOwn);
        EXPECT_EQ(TakeNotice(), hasOwn ? CString() : told);
    }
}

// They take turns in one program, and the settings are older than the names in them.
TEST_F(QuickTrade, EachCustomerIsAskedUntilHeWantsNoMoreQuestionsHimself)
{
    CQTModeData5 settings;
    settings.showCom = settings.hotKeys = settings.mitEnable = true;
    const CString file = settings.GetFileName();
    // A file in the older form, in which everything has been agreed to but no customer is named.
    ASSERT_TRUE(ReplaceFile(GetUserDataFolder() + "\\" + file, "<Result>" + settings.ToXml() + "</Result>"));
    // Says separately that the file is demo's, so his agreement counts for him and for nobody
    // else.
    GetUserSettings("QuickTradeCustomers").Set(file, "demo");
    // The dealer comes twice, since demo's turn in between must not carry over to him.
    for (const auto& [customer, confirms] : {std::pair("dealer", true), {"demo", false}, {"dealer", true}}) {
        SCOPED_TRACE(customer);
        LogOut();
        LogIn(customer);
        Open();
        // Trading by keys and orders that wait for a touch stay off until he agrees to them
        // himself.
        EXPECT_EQ(Window().GetSettings().hotKeys, !confirms);
        EXPECT_EQ(Window().GetSettings().mitEnable, !confirms);
        GetDialog()->MoveWindow({0, 0, 760, 690});
        GetKey("2330.TW");
        ASSERT_TRUE(Window().SetSymbol("2330.TW"));
        Window().GetQuickBar().SetVolume(1);
        ASSERT_TRUE(Await([this] { return Ladder().GetRows().GetCount() > 3; }));
        input::Settle();
        bool isAsked = false;
        const auto decline = [&] {
            // Another active window is the question. Demo gets none, so no key may be pressed for
            // him.
            isAsked = GetActiveWindow() != GetDialog();
            if (isAsked) input::PressKey(VK_ESCAPE);
        };
        input::During({decline}, [this] { input::DoubleClick(Ladder().GetGrid(), At(LadderCell::Depth, Buy, 4)); });
        EXPECT_EQ(isAsked, confirms);
    }
}

TEST_F(QuickTrade, AnOpenLadderIsSetAsWhoeverTradesNowHasSetIt)
{
    LogInBoth();
    OpenReady("2330.TW");
    TradeByKeys();
    const CRect place{0, 0, 900, 700};
    GetDialog()->MoveWindow(place);
    // Product and place belong to the window and stay the same for both customers; the two
    // permissions change with whoever trades.
    const auto expect = [&](const CString& customer, bool hasAgreed) {
        SCOPED_TRACE(customer);
        const CQTModeData& settings = Window().GetSettings();
        EXPECT_EQ(settings.mitEnable, hasAgreed);
        EXPECT_EQ(settings.hotKeys, hasAgreed);
        EXPECT_EQ(Window().GetSymbol(), "2330.TW");
        EXPECT_EQ(GetDialog()->GetWindowRect(), place);
    };
    expect("demo", true);
    const auto edit = [this] { SendMessage(Window().GetSafeHwnd(), WM_COMMAND({CQuickTradeWnd::kSettings})); };
    // The settings are open while the customer changes. They belong to the one before, so the
    // sheet has to close without storing anything for the new one.
    input::During({[this] { TurnTo("second"); }}, edit); // which ends by itself
    expect("second", false);
    // What is still to be stored is written now, so the turn back finds it on disk.
    StoreWaiting();
    TurnTo("demo");
    expect("demo", true);
    TurnTo("second");
    expect("second", false);

    // The second customer switches on the keys for himself.
    TradeByKeys();
    for (const auto& [customer, hasAgreed] : {std::pair("demo", true), {"second", false}}) {
        TurnTo(customer);
        CQuickSettings stored([]() -> std::unique_ptr<CQTModeData> { return std::make_unique<CQTModeData5>(); });
        stored.Load();
        EXPECT_TRUE(stored.Get(0).hotKeys) << customer;
        // The keys are now stored for both of them, but the orders that wait for a touch still
        // only for demo.
        EXPECT_EQ(stored.Get(0).mitEnable, hasAgreed) << customer;
    }
}

TEST_F(QuickTrade, TheNumberInAnOpenLadderIsThatOfWhoeverTradesNowAndStaysForTheNextCode)
{
    // The number that the customer finds when his turn comes, and the one that he leaves behind.
    struct Turn {
        const char* customer;
        int found;
        int chosen;
    };
    // The second customer starts with 1 and leaves 5, which he finds again two turns later. Demo
    // finds the 3 set below, leaves 4 and finds that.
    constexpr Turn kTurns[] = {{"second", 1, 5}, {"demo", 3, 4}, {"second", 5, 2}, {"demo", 4, 4}};
    LogInBoth();
    GetKey("2317.TW");
    OpenReady("2330.TW");
    CQuickBarWnd& bar = Window().GetQuickBar();
    bar.SetVolume(3);
    for (const auto& [customer, found, chosen] : kTurns) {
        SCOPED_TRACE(Format("%s %d", customer, found));
        CWnd& price = *Window().GetLadder().GetDlgItem(CQTPriceWnd::kPrice.value);
        // A price typed by one customer, which must be gone after the turn.
        price.SetWindowText("39.5");
        TurnTo(customer);
        EXPECT_EQ(price.GetWindowText(), "") << "which is the other one's";
        EXPECT_EQ(bar.GetVolume(), found);
        EXPECT_EQ(bar.GetForm()->GetOrder().ProdID, "2330.TW");
        // Typing another code keeps the number, first the one found and then the one that he has
        // chosen.
        for (const auto& [code, volume] : {std::pair("2317", found), {"2330", chosen}}) {
            bar.SetVolume(volume);
            bar.GetForm()->GetDlgItem(CMiniTradeBase::Symbol)->SetWindowText(code);
            EXPECT_EQ(bar.GetVolume(), volume) << code;
        }
    }
}

TEST_F(QuickTrade, AnOpenLadderStaysForTheNextCustomerOnceHeAcceptsTheRisk)
{
    // Once he accepts and both windows stay, once he declines and both are closed.
    for (const int answer : {VK_RETURN, VK_ESCAPE}) {
        LogInBoth();
        Open();
        Frame().ExecuteCommand(cmd::OpenTouchTrade);
        input::Settle();
        EXPECT_TRUE(TurnTo("second", answer));
        const bool accepts = answer == VK_RETURN;
        EXPECT_EQ(GetDialog() && GetDialog(1), accepts);
        // If he has accepted, neither turn may ask again. After a refusal no window is left, so
        // the turns are not tried.
        EXPECT_FALSE(accepts && (TurnTo("demo") || TurnTo("second"))) << "each has accepted it";
    }
}

TEST_F(QuickTrade, AnOpenLadderStaysForHimAlsoWhenHeIsBackBeforeTheNextCustomerHasAnswered)
{
    LogInBoth();
    Open();
    // Turns to a user by his place in the menu without answering anything, unlike TurnTo.
    const auto turn = [this](int user) { Frame().ExecuteCommand({cmd::SwitchTradingUser.first + user}); };
    const auto comeBack = [&] {
        // The ladder is hidden while the next customer is asked. Going back to the first one now
        // has to end the question and show it again.
        EXPECT_FALSE(GetDialog()->IsWindowVisible());
        turn(0);
    };
    input::During({comeBack}, [&] { turn(1), input::Settle(); });
    input::Settle();
    EXPECT_TRUE(GetOpenDialogs().empty());
    EXPECT_TRUE(GetDialog() && GetDialog()->IsWindowVisible());
}

TEST_F(QuickTrade, SaysOnceThatItsSettingsCannotBeStored)
{
    Open();
    CQuickSettings& store = CQuickSettings::GetTouching();
    const CString path = store.GetFile();
    const auto save = [&] { store.Set(Window().GetSettings()); };
    const std::size_t told = CPopup::GetShown().size();
    // The first call succeeds and says nothing, which is the measure for the calls that fail.
    save();
    EXPECT_EQ(CPopup::GetShown().size(), told);
    // A folder takes the place of the file, with another one inside so that it is not empty.
    // Writing the file must fail then.
    ASSERT_TRUE(DeleteFile(path) && CreateDirectory(path + "\\in the way"));
    save();
    save();
    // Two failures, one notice.
    EXPECT_EQ(CPopup::GetShown().size(), told + 1);
}

TEST_F(QuickTrade, AnOpenLadderKeepsItsProductAccountAndVolumeWhateverEndsTheProgram)
{
    // Reads the first place of the file with a store of its own, so that nothing comes from the
    // memory of the open window.
    const auto readStored = [] {
        CQuickSettings stored([]() -> std::unique_ptr<CQTModeData> { return std::make_unique<CQTModeData5>(); });
        stored.Load();
        const CQTModeData& bar = stored.Get(0);
        return std::tuple(bar.lastProdID, bar.lastAccount, bar.lastVol);
    };
    OpenReady("2330.TW");
    const CString account = GetAccount(kStocks).tradeID;
    Window().GetQuickBar().SetVolume(3);
    StoreWaiting(); // as each minute
    EXPECT_EQ(readStored(), std::tuple("2330.TW", account, 3)) << "after a crash";
    Window().GetQuickBar().SetVolume(4);
    // Ends the program with the window open and without waiting for the regular storing, so the 4
    // must be written on the way out.
    GetProgram().Restart();
    LogIn("demo");
    EXPECT_EQ(readStored(), std::tuple("2330.TW", account, 4));
    LogOut();
    LogIn("second");
    EXPECT_EQ(readStored(), std::tuple("", "", 0)) << "it was not his";
}

TEST(QuickTradeSettings, OnceKeysHaveTradedAClickIsOneOrderAgain)
{
    CQTModeData5 settings;
    settings.spreadOrder = true;
    EXPECT_TRUE(CQTSettingDlg5(settings).GetSettings().spreadOrder);
    // Spreading an order over several clicks does not go with trading by keys, so the sheet drops
    // it as soon as it gets settings with both.
    settings.hotKeys = true;
    EXPECT_FALSE(CQTSettingDlg5(settings).GetSettings().spreadOrder);
}
} // namespace
