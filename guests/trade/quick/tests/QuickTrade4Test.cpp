// The quick-trade window that splits and replaces orders, and acts after a fill.
#include "core/Thread.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeCenter.h"
#include "resources/dialogs/QuickTrade.h"
#include "resources/texts/Deal.h"
#include "resources/texts/QuickTrade.h"
#include "resources/texts/Reports.h"
#include "testing/Boxes.h"
#include "trade/quick/QuickTradeWnd4.h"
#include "trade/quick/SideBar4.h"
#include "trade/quick/SplitOrder.h"
#include "trade/quick/tests/QuickTradeFixture.h"
#include "trade/testing/ShareOrders.h"
#include "trade/testing/SlowAnswers.h"
#include "ui/OpenDialogs.h"

namespace
{
// Steps that several of the tests below share. Places in the ladder are told in rows from its
// centre: positive ones lie below it, at lower prices.
class QuickTrade4 : public CQuickTradeFixture
{
protected:
    QuickTrade4() : CQuickTradeFixture(TradeWindow::QuickTrade4) {}
    // The cast holds because the constructor asks for this kind of window.
    CQuickTradeWnd4& Window4() { return static_cast<CQuickTradeWnd4&>(Window()); }
    int RowPrice(int rowsBelow) { return Ladder().GetRows().GetPrice(Ladder().GetRows().GetCentre() + rowsBelow); }
    void Choose(int control, int place)
    {
        auto& box = *Find<CComboBox>(Window(), control);
        box.SetCurSel(place);
        // SetCurSel alone does not tell the parent, so the notice that a choice by hand would
        // cause is sent here.
        box.NotifyParent(CBN_SELCHANGE());
    }
    // Returns 0 where the key has brought no number. Holdings arrive some time after a fill, so
    // most callers repeat this within Await until the expected number stands there.
    int BringHoldings() // by its key; the number that stands there
    {
        Window().GetSettings().hotKeys = true;
        Ladder().GetTrader().DoKey({.code = 'M'});
        return Window().GetQuickBar().GetVolume();
    }
    // A failed ASSERT leaves only this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE to
    // stop as well. It ends only when the key brings both contracts, that is, when the positions
    // are known.
    void BuyTwoContracts()
    {
        OpenReady("FITXN*1.TF");
        Window().GetQuickBar().SetVolume(2);
        ASSERT_TRUE(Ladder().GetTrader().TradeAtMarket(Buy));
        ASSERT_TRUE(Await([this] { return BringHoldings() == 2; }));
    }
};

// Counts the notices that holdings could not be learned, so that a test can wait for a failure
// that no window shows.
struct CHoldingsListener : CWnd {
    CHoldingsListener() { On(WM_HOLDINGSREADY, &CHoldingsListener::OnHoldings); }
    void OnHoldings(AccountKind, const CString&, bool isKnown) { failures += !isKnown; }
    int failures = 0;
};

TEST_F(QuickTrade4, OnlyWholeLotsOfStocksAreSplit)
{
    const auto split = [](const COrder& order, int most) {
        std::vector<int> volumes;
        for (const auto& piece : SplitOrder(order, most))
            volumes.push_back(piece->Vol);
        return volumes;
    };
    COrder order = MakeOrder("2330.TW", Buy, 5000);
    // A piece has 2 * 1000 shares at most; the last one takes what remains.
    EXPECT_EQ(split(order, 2), (std::vector{2000, 2000, 1000}));
    // A limit of 0 means that nothing is split.
    EXPECT_EQ(split(order, 0), std::vector{5000});
    // min(499, 5) * 1000 is the whole order, so the loop ends after one piece.
    EXPECT_EQ(split(order, 499), std::vector{5000});
    // Contracts do not count as whole lots of stocks, though 5 is more than the limit of 2.
    EXPECT_EQ(split(MakeOrder("FITXN*1.TF", Buy, 5), 2), std::vector{5});
    order.TT = Lm_TT::OddLot;
    order.Vol = 999;
    EXPECT_EQ(split(order, 2), std::vector{999});
}

TEST_F(QuickTrade4, SendsALargeOrderInPieces)
{
    OpenReady("2330.TW");
    CQTModeData& settings = Window().GetSettings();
    settings.enableSplit = true;
    settings.splitVol = 2;
    Window().GetQuickBar().SetVolume(3);
    input::Click(Ladder().GetGrid(), At(LadderCell::Depth, Buy, 4));
    const std::vector<COrder> pieces = AwaitOrders(2);
    // Three lots by two make 2000 and 1000. Only the sum is checked, so it does not matter which
    // piece the list has first.
    EXPECT_EQ(pieces[0].Vol + pieces[1].Vol, 3000);
    ASSERT_TRUE(Await([&] { return Window().GetOrderSum(Buy, RowPrice(4)).volume == 3000; }));
    input::Settle();
    input::SavePicture(*GetDialog(), "ladder4-stock");
}

TEST_F(QuickTrade4, TakesOffTheLastOrderWhatHeEntersAndNoneLosesItsPlace)
{
    OpenReady("2330.TW");
    COrder first = MakeOrder("2330.TW", Buy, 3000, PriceAt(4)), last = first;
    Send(first);
    // A minute apart, so that it is plain which of two otherwise equal orders is the last.
    house::SetClock({kNow.date, kNow.millisecond + 60'000}, 0);
    Send(last);
    ASSERT_TRUE(Await([&] { return Window().GetOrderSum(Buy, RowPrice(4)).volume == 6000; }));
    // Clicks the button for the volume of that price and answers, in this order, the dialogs that
    // open while the click is still going on.
    const auto change = [&](std::vector<std::function<void()>> steps) {
        const CPoint button = AwaitButton(LadderCell::ChangeVolume, Buy, 4);
        input::During(std::move(steps), [&] { input::Click(Ladder().GetGrid(), button); });
        AwaitAnswers();
    };
    const auto takeOff = [](const char* lots) {
        return [lots] {
            EXPECT_EQ(GetActiveWindow()->GetWindowText(), CString(text::ChangeQuantity));
            input::Type(lots);
            input::PressKey(VK_RETURN);
        };
    };
    // Left with Escape, the dialog changes nothing.
    change({[] { input::PressKey(VK_ESCAPE); }});
    EXPECT_EQ(QueryOrder(last).GetOpenVol(), 3000);
    // What he types is taken off, it is not what remains: 3000 less two lots leaves 1000 in the
    // last order, and 4000 at this price with the first one.
    change({takeOff("2")});
    EXPECT_EQ(QueryOrder(last).GetOpenVol(), 1000);
    EXPECT_TRUE(Await([&] { return Window().GetOrderSum(Buy, RowPrice(4)).volume == 4000; }));

    SetConfirmation(true);
    const auto agree = [] {
        EXPECT_EQ(GetActiveWindow()->GetWindowText(), CString(text::ConfirmReductions));
        input::PressKey(VK_RETURN);
    };
    // With confirmation on, a second dialog follows the first. The one lot uses up the last order
    // exactly, and the first keeps its 3000.
    change({takeOff("1"), agree});
    EXPECT_EQ(QueryOrder(last).GetOpenVol(), 0);
    EXPECT_EQ(QueryOrder(first).GetOpenVol(), 3000);
    // Still two: reducing has cancelled parts and sent no new order, which is how both keep their
    // place in the queue.
    EXPECT_EQ(QueryOrders(kStocks).size(), 2U);
}

TEST_F(QuickTrade4, AFillStartsItsActionOnceAndOldFillsStartNone)
{
    CFillActions actions;
    actions.SetRule(Buy, {FillAction::CancelPrices, 2});
    LMP_QUERYORDER_RECORD old{{.TT = Lm_TT::Regular, .StockID = "2330.TW", .BS = Buy}}, order = old, sale = old;
    old.OID = "a", order.OID = "b", sale.OID = "c";
    sale.BS = Sell;
    old.MatchVol = 1000;
    // The first list only tells how things stand. The 1000 that the old order has there are no
    // news, and so start nothing.
    EXPECT_TRUE(actions.Take({}, ShareOrders({old, order, sale})).empty());
    order.MatchVol = sale.MatchVol = 1000;
    // Two orders have been filled since, but only buying has a rule, so the sale adds nothing.
    ASSERT_EQ(actions.Take({}, ShareOrders({old, order, sale})).size(), 1U);
    order.MatchVol = 2000;
    // The same order is filled further, from 1000 to 2000, yet its action has been started
    // already.
    EXPECT_TRUE(actions.Take({}, ShareOrders({old, order, sale})).empty());

    // One that was filled before any list had it, whoever has sent it. Odd lots have another market.
    LMP_QUERYORDER_RECORD quick = order, odd = order;
    quick.OID = "d", odd.OID = "e", odd.TT = Lm_TT::OddLot;
    // Both are filled on first sight, and this is not the first list, so the regular one counts as
    // news. The odd lot does not.
    EXPECT_EQ(actions.Take({}, ShareOrders({quick, odd})).size(), 1U);
    CFillActions anew;
    anew.SetRule(Buy, {FillAction::CancelPrices, 2});
    anew.Watch({COrder{.OID = quick.OID}});
    // Here it is the first list, but the order was watched beforehand with nothing filled, so its
    // fill is news. The old one, which nobody watched, still starts nothing.
    EXPECT_EQ(anew.Take({}, ShareOrders({old, quick})).size(), 1U);

    // One that he has not replaced after all.
    actions.Watch({COrder{.OID = old.OID, .MatchVol = 1000}});
    // Watched again with the 1000 it already has, so the same list brings nothing new.
    EXPECT_TRUE(actions.Take({}, ShareOrders({old})).empty());
}

TEST_F(QuickTrade4, CancelsWhatIsLeftAfterAFill)
{
    // One order rests a row below the centre, then another one is filled; the rule of the buying
    // side must cancel the first without any further step of his.
    OpenReady("2330.TW");
    COrder resting = MakeOrder("2330.TW", Buy, 1000, PriceAt(1));
    Send(resting);
    ASSERT_TRUE(Await([&] { return Window().GetOrderSum(Buy, RowPrice(1)).isOpen; }));
    ASSERT_TRUE(Window4().GetQuickBar4().IsExtended());
    // The list has its actions in the order of the enum, so the value serves as the place.
    Choose(CQuickBarWnd4::BuyAction, static_cast<int>(FillAction::CancelPrices));
    Choose(CQuickBarWnd4::BuyPrices, 4);
    Window().GetQuickBar().SetVolume(1);
    input::Click(Ladder().GetGrid(), At(LadderCell::Depth, Buy, 0)); // it meets the sellers
    EXPECT_TRUE(Await([&] { return QueryOrder(resting).CancelVol == 1000; }));
}

TEST_F(QuickTrade4, WhatFollowsAFillEndsWithTheTurnOfWhoHasChosenIt)
{
    LogInBoth();
    OpenReady("2330.TW");
    ASSERT_TRUE(Window4().GetQuickBar4().IsExtended());
    Choose(CQuickBarWnd4::BuyAction, static_cast<int>(FillAction::Replace));
    // Checked after both turns, so a choice that was only put aside for a customer and brought
    // back later would be found too.
    for (const char* const customer : {"second", "demo"}) {
        TurnTo(customer);
        EXPECT_EQ(Window4().GetQuickBar4().GetExSetting(Buy).action, FillAction::None) << customer;
    }
}

// Of this stock one lot is offered at a time.
TEST_F(QuickTrade4, WhatAFillLeavesIsOrderedAnewAtItsPrice)
{
    OpenReady("2409.TW");
    // A buy at another price, which the replacement must leave alone.
    COrder elsewhere = MakeOrder("2409.TW", Buy, 2000, PriceAt(4));
    Send(elsewhere);
    Choose(CQuickBarWnd4::BuyAction, static_cast<int>(FillAction::Replace));
    Window().GetQuickBar().SetVolume(5);
    const CLadderRows& rows = Ladder().GetRows();
    // The row of the best offer, counted from the centre, as At and PriceAt expect it. A buy there
    // is filled at once, though only for the one lot on offer.
    const int seller = rows.FindRow(GetKey("2409.TW").GetField(field::BestAsk)) - rows.GetCentre();
    input::Click(Ladder().GetGrid(), At(LadderCell::Depth, Buy, seller));
    // A set, because the order in which the list has them does not matter here. The price is part
    // of each entry, so a rest ordered anew at another price would show.
    std::set<std::tuple<double, int, int, int>> orders;
    for (const COrder& order : AwaitOrders(3))
        orders.emplace(order.Price, order.Vol, order.MatchVol, order.CancelVol);
    const double price = PriceAt(seller);
    // Of 5000 one lot is filled and 4000 are cancelled; these are ordered anew at the same price,
    // and again one lot is filled. The second order keeps its remaining 3000: what follows a fill
    // is not repeated for the order it has produced.
    EXPECT_EQ(orders,
              (std::set{std::tuple(price, 5000, 1000, 4000),
                        std::tuple(price, 4000, 1000, 0),
                        std::tuple(elsewhere.Price, 2000, 0, 0)}));
}

// The old order is being cancelled by then.
TEST_F(QuickTrade4, NothingIsOrderedAnewOnceHeHasCancelledAllOrLockedTheLadder)
{
    const auto isAny = [](const COrder&) { return true; };
    // Two ways to call it off, by a button of the ladder and by the lock of the bar. The lock
    // comes last, as it would refuse the order that a later round begins with.
    const std::function<void()> presses[] = {
        [this] { Find<CButton>(Ladder(), CQTPriceWnd::CancelBuys)->Click(); },
        [this] {
            input::Click(*Find<CWnd>(Window(), CQuickBarWnd4::Lock), {5, 5});
        },
    };
    OpenReady("2409.TW");
    Choose(CQuickBarWnd4::BuyAction, static_cast<int>(FillAction::Replace));
    Window().GetQuickBar().SetVolume(5);
    // count is the number of orders expected so far: each round may add the one he has clicked,
    // and nothing else.
    for (std::size_t count = 0; const auto& press : presses) {
        const CLadderRows& rows = Ladder().GetRows();
        const int seller = rows.FindRow(GetKey("2409.TW").GetField(field::BestAsk)) - rows.GetCentre();
        // While answers are held back, the cancellation stays under way, and the press falls
        // between it and the new order.
        CSlowAnswers answers;
        input::Click(Ladder().GetGrid(), At(LadderCell::Depth, Buy, seller));
        // Without this wait the press might come before the replacement has begun, and there would
        // be nothing to call off.
        ASSERT_TRUE(
            Await([&] { return DealMgr()->FindAwaited(CDealMgr::Awaited::All, isAny) == AUTH_OPTION::Replace; }));
        press();
        answers.Release();
        // An order for the 4000 that were left would appear in this list with other numbers than
        // these.
        for (const COrder& order : AwaitOrders(++count))
            EXPECT_EQ(std::tuple(order.Vol, order.MatchVol, order.CancelVol), std::tuple(5000, 1000, 4000));
        input::Settle();
        EXPECT_TRUE(GetOpenDialogs().empty());
    }
    // He is told that the rest was not ordered again.
    EXPECT_EQ(TakeNotice(), CString(text::QuickTookBack));
}

// Else an arrow key would change the choice in place of the price.
TEST_F(QuickTrade4, OnceAListAboveItHasClosedTheLadderHasTheKeyboard)
{
    using Form = CMiniTradeBase;
    // Two accounts, or the first box would have nothing else to choose.
    OpenWithTwoAccounts("2330.TW");
    for (const int id : {int{Form::Account},
                         int{Form::Credit},
                         int{Form::Condition},
                         int{CQuickBarWnd4::BuyAction},
                         int{Form::Offset}}) {
        // The offset needs a futures product, so the symbol changes just before its turn. It comes
        // last because the boxes before it are tried with the stock.
        ASSERT_TRUE(id != Form::Offset || Window().SetSymbol("TXFN01.TF"));
        auto& choice = *Find<CComboBox>(Window().GetQuickBar(), id);
        const int before = choice.GetCurSel();
        // Both ways of closing a list, with the choice taken and with it left.
        for (const int key : {VK_RETURN, VK_ESCAPE}) {
            input::Click(choice, {5, 5});
            input::PressKey(VK_DOWN);
            input::PressKey(key);
            EXPECT_TRUE(Ladder().GetGrid().HasFocus()) << id;
            // Up goes to the ladder. If the box still had the keyboard, this would move its choice
            // back.
            input::PressKey(VK_UP);
            // The first round moves the choice one on, and Return keeps it. In the second Down may
            // go further, but Escape takes that back, so both rounds end at the same place.
            EXPECT_EQ(choice.GetCurSel(), before + 1) << id;
        }
    }
}

TEST_F(QuickTrade4, MMayBeTheKeyForWhatHeHoldsOrTheFirstLetterOfACode)
{
    OpenReady("2330.TW");
    TradeByKeys();
    Window().GetQuickBar().SetVolume(3);
    // Both codes begin with the letter that is also the key for his holdings. As more letters
    // follow at once, it must count as part of the code.
    for (const auto& [typed, symbol] : {std::pair("mxfn01", "MXFN01.TF"), {"m2317", "2317.TW"}}) {
        input::Type(typed);
        input::PressKey(VK_RETURN);
        EXPECT_EQ(Window().GetSymbol(), symbol);
    }
    EXPECT_EQ(Window().GetQuickBar().GetVolume(), 3) << "his own number";
    input::Type("m");
    const std::int64_t pressed = GetTickCount();
    // After more than a second the M stands alone as the key. Otherwise the letters below would be
    // added to it, and the code would be another one.
    ASSERT_TRUE(Await([pressed] { return GetTickCount() - pressed > 1'000; }));
    input::Type("TXFN01");
    input::PressKey(VK_RETURN);
    EXPECT_EQ(Window().GetSymbol(), "TXFN01.TF");
}

// Else his next code would be one for another ladder, and its keys would order there.
TEST_F(QuickTrade4, EscapeTakesBackACodeThatHeHasBegunBeforeItClosesTheWindow)
{
    // The first Escape only gives up the code and leads back to the rows; the window closes with
    // an Escape pressed there.
    OpenReady("2330.TW");
    Window().GetQuickBar().GetForm()->GoTo(CMiniTradeBase::Symbol);
    input::Type("23");
    input::PressKey(VK_ESCAPE);
    input::Settle();
    ASSERT_TRUE(GetDialog() && GetDialog()->IsWindowVisible());
    // The box shows the code of the product again, not the two figures he had typed.
    EXPECT_EQ(Find<CEdit>(Window().GetQuickBar(), CMiniTradeBase::Symbol)->GetWindowText(), "2330");
    EXPECT_TRUE(Ladder().GetGrid().HasFocus());
    const auto isOpen = [this](int slot) { return GetDialog(slot) && GetDialog(slot)->IsWindowVisible(); };
    Frame().ExecuteCommand(GetCommand());
    // The second window goes first. It has no product and so no rows to go back to, yet Escape
    // must close it just the same.
    for (const int slot : {1, 0}) { // the second one has no product yet
        ASSERT_TRUE(isOpen(slot));
        GetDialog(slot)->SetForegroundWindow();
        input::Settle();
        input::PressKey(VK_ESCAPE);
        EXPECT_TRUE(Await([&] { return !isOpen(slot); }));
        input::Settle();
        EXPECT_EQ(GetActiveWindow(), &Frame()) << "and not the ladder beside it";
    }
}

// Else his next key would press the button once more.
TEST_F(QuickTrade4, OnceAButtonBesideItHasBeenPressedTheLadderHasTheKeyboard)
{
    using Form = CMiniTradeBase;
    OpenReady("2330.TW");
    for (const int id : {int{Form::VolumeUp},
                         int{Form::VolumeDown},
                         int{Form::Search},
                         int{CQTSidePanel::Lists},
                         int{CQuickBarWnd4::Lock}}) {
        // The keyboard is taken away from the rows first, so that it is the click that has to
        // bring it back.
        Window().GetQuickBar().GetForm()->GoTo(Form::Volume);
        std::vector<std::function<void()>> steps;
        // These two open something that waits for him, and the click goes on until Escape has
        // closed it. The other buttons need no such step.
        if (id == Form::Search || id == CQTSidePanel::Lists) steps.push_back([] { input::PressKey(VK_ESCAPE); });
        input::During(steps, [&] { input::Click(*Find<CWnd>(Window(), id), {5, 5}); });
        EXPECT_TRUE(Ladder().GetGrid().HasFocus()) << id;
    }
    Window().GetQuickBar().GetForm()->GoTo(Form::Volume);
    input::Click(*GetDialog(), {60, 6}); // its title
    EXPECT_TRUE(Ladder().GetGrid().HasFocus());
}

// Else his arrow keys would order in the ladder that he has left.
TEST_F(QuickTrade4, AClickBesideAnOpenListAimsTheKeysWhereItWasMade)
{
    OpenReady("2330.TW");
    Frame().ExecuteCommand(GetCommand());
    // Both are 760 wide and overlap from 460 to 760, so the places clicked near the left edge of
    // this one are not covered.
    GetDialog(1)->MoveWindow({0, 0, 760, 690});
    GetDialog()->MoveWindow({460, 0, 1220, 690}); // the other one stands out behind it
    ASSERT_TRUE(Window(1).SetSymbol("2330.TW"));
    Window(1).GetLadder().FocusGrid();
    Window().GetSettings().hotKeys = true;
    // The changed settings have to be applied before Left orders in the first ladder.
    Window().ResetSettings(Window().GetSettings());
    auto& accounts = *Find<CComboBox>(Window().GetQuickBar(), CMiniTradeBase::Account);
    const auto getCode = [this](int slot) { return Find<CEdit>(Window(slot).GetQuickBar(), CMiniTradeBase::Symbol); };
    // The code and the rows of the other window, then the code of the same one: each must get the
    // keyboard by the very click that closes the list.
    const std::pair<CWnd*, CPoint> places[] = {
        {getCode(1), {5, 5}}, {&Window(1).GetLadder().GetGrid(), {180, 50}}, {getCode(0), {20, 5}}};
    for (const auto& [clicked, at] : places) {
        GetDialog()->SetForegroundWindow();
        input::Settle();
        input::Click(accounts, {5, 5});
        // If the list had not opened, the click that follows would prove nothing.
        ASSERT_TRUE(accounts.IsDropped());
        input::Click(*clicked, at);
        input::Settle();
        EXPECT_FALSE(accounts.IsDropped());
        EXPECT_EQ(GetActiveWindow(), clicked->GetTopLevel());
        EXPECT_TRUE(clicked->HasFocus());
        // In the rows of the first ladder this key buys, so an order would give away that the keys
        // still went there.
        input::PressKey(VK_LEFT);
    }
    // Three presses and no order: none of them has reached the ladder where he had opened the
    // list.
    EXPECT_TRUE(QueryOrders(kStocks).empty());
    Ladder().FocusGrid();
    input::PressKey(VK_LEFT);
    // The counter-check: in the rows the same key does order, so the empty list above was not due
    // to keys that do not trade.
    AwaitOrders(1); // that key orders where he has aimed it
}

TEST_F(QuickTrade4, OneFillStartsOneActionHoweverManyLaddersShowIt)
{
    OpenReady("2330.TW");
    Frame().ExecuteCommand(GetCommand());
    ASSERT_TRUE(Window(1).SetSymbol("2330.TW"));
    for (const int slot : {0, 1}) {
        auto& bar = static_cast<CQuickTradeWnd4&>(Window(slot)).GetQuickBar4();
        // Both ladders get the same rule. The helper Choose is no use here, as it reaches only the
        // first window.
        for (const auto& [control, place] :
             {std::pair(CQuickBarWnd4::BuyAction, static_cast<int>(FillAction::CancelPrices)),
              {CQuickBarWnd4::BuyPrices, 4}}) {
            auto& box = *Find<CComboBox>(bar, control);
            box.SetCurSel(place);
            box.NotifyParent(CBN_SELCHANGE());
        }
    }
    // In the second round one ladder is locked. The other must still act, and the locked one must
    // not answer the fill with a message.
    for (const bool isOneLocked : {false, true}) {
        Window().GetLadder().GetTrader().ChangeLockTrade(isOneLocked);
        COrder resting = MakeOrder("2330.TW", Buy, 1000, PriceAt(1));
        // At the best offer, so that it is filled at once.
        COrder filled = MakeOrder("2330.TW", Buy, 1000, COrderUtil::GetPrice(GetKey("2330.TW"), field::BestAsk));
        Send(resting);
        // Either ladder may be the one that acts, so both must know the order that is to be
        // cancelled.
        for (const int slot : {0, 1})
            ASSERT_TRUE(Await([&] { return Window(slot).GetOrderSum(Buy, RowPrice(1)).isOpen; }));
        Send(filled);
        EXPECT_TRUE(Await([&] { return QueryOrder(resting).CancelVol == 1000; }));
        constexpr int kLongerThanItTakes = 500; // for another ladder's action, and for the refusal
        const std::int64_t start = GetTickCount();
        // Nothing tells that a second action will not come, so the only way is to give it the time
        // in which it would have come.
        EXPECT_TRUE(Await([start] { return GetTickCount() > start + kLongerThanItTakes; }));
        const std::vector<CDialog*> messages = GetOpenDialogs();
        EXPECT_TRUE(messages.empty());
        // A message left open would stand in the way of the next round.
        for (CDialog* const message : messages)
            message->EndDialog(DialogResult::Ok);
    }
}

TEST_F(QuickTrade4, TheQuestionOfAnActionWaitsForTheAnswerToHisOwn)
{
    OpenReady("2330.TW");
    COrder resting = MakeOrder("2330.TW", Buy, 1000, PriceAt(1));
    Send(resting);
    ASSERT_TRUE(Await([&] { return Window().GetOrderSum(Buy, RowPrice(1)).isOpen; }));
    Choose(CQuickBarWnd4::BuyAction, static_cast<int>(FillAction::CancelPrices));
    Choose(CQuickBarWnd4::BuyPrices, 4);
    Window().GetQuickBar().SetVolume(1);
    input::Click(Ladder().GetGrid(), At(LadderCell::Depth, Buy, 0)); // it meets the sellers
    // Only now: the order above has gone out without a question, and from here on his next order
    // and the cancellation each ask one.
    SetConfirmation(true);
    bool isDeclined = false;
    // Lets his own question stand for longer than the action takes to come up, then makes sure
    // that it is still the one in front before he declines it.
    const auto decline = [&isDeclined] {
        constexpr int kLongerThanItTakes = 300; // from a fill to its action
        const std::int64_t start = GetTickCount();
        EXPECT_TRUE(Await([start] { return GetTickCount() > start + kLongerThanItTakes; }));
        EXPECT_EQ(GetActiveWindow()->GetWindowText(), CString(text::ConfirmNewOrders));
        isDeclined = true;
        input::PressKey(VK_ESCAPE);
    };
    const auto agree = [&isDeclined] {
        // The question of the action may come only after his own has been answered.
        EXPECT_TRUE(isDeclined);
        EXPECT_EQ(GetActiveWindow()->GetWindowText(), CString(text::ConfirmCancellations));
        input::PressKey(VK_RETURN);
    };
    input::During({decline, agree}, [&] {
        input::Click(Ladder().GetGrid(), At(LadderCell::Depth, Buy, 5));
        // Awaited within During, since the second question opens only after the click has
        // returned, and its step must still be there to answer it.
        EXPECT_TRUE(Await([&] { return QueryOrder(resting).CancelVol == 1000; }));
    });
}

// He answers the question about the first of two fills only after he has turned to another account.
TEST_F(QuickTrade4, WhatIsDueForOneAccountCancelsNothingOfAnother)
{
    OpenWithTwoAccounts("2330.TW");
    // Lets one buy rest for the given account, at the same price for both. A cancellation that
    // went by the price alone would therefore hit the wrong one.
    const auto rest = [this](int account) {
        ChooseAccount(account);
        COrder order = MakeOrder("2330.TW", Buy, 1000, PriceAt(1));
        Send(order);
        DealMgr()->GetTradeCenter().SetQueryData(); // no line tells of an account that came later
        EXPECT_TRUE(Await([&] { return Window().GetOrderSum(Buy, RowPrice(1)).isOpen; }));
        return order;
    };
    // The other account goes first, so that the one whose fills are to come is the one chosen at
    // the end.
    const COrder others = rest(1);
    rest(0);
    ASSERT_TRUE(Window4().GetQuickBar4().IsExtended());
    Choose(CQuickBarWnd4::BuyAction, static_cast<int>(FillAction::CancelPrices));
    Choose(CQuickBarWnd4::BuyPrices, 4);
    CQTModeData& settings = Window().GetSettings();
    settings.enableSplit = true;
    // Two lots in pieces of one make two orders and two fills, so a second action is still due
    // while the question about the first stands open.
    settings.splitVol = 1;
    Window().GetQuickBar().SetVolume(2);
    SetConfirmation(true);
    bool isAnswered = false;
    const auto agreeElsewhere = [&] {
        // Taken before the account changes, so that the answer goes to this dialog whatever is in
        // front by then.
        auto& question = dynamic_cast<CDialog&>(*GetActiveWindow());
        ChooseAccount(1);
        // The order of the other account must be in the ladder, or there would be nothing that the
        // second action could cancel by mistake.
        EXPECT_TRUE(Await([&] { return Window().GetOrderSum(Buy, RowPrice(1)).isOpen; }));
        // Without questions an action for the wrong account would go through at once and show in
        // the check at the end.
        SetConfirmation(false); // nothing else is asked
        isAnswered = true;
        question.EndDialog(DialogResult::Ok);
    };
    // The first step agrees to the new orders, the second answers what the first fill asks.
    input::During({[] { input::PressKey(VK_RETURN); }, agreeElsewhere}, [&] {
        input::Click(Ladder().GetGrid(), At(LadderCell::Depth, Buy, 0)); // both pieces meet the sellers
        EXPECT_TRUE(Await([&] { return isAnswered; }));
    });
    input::Settle();
    // However the action for the first account ends, the order of the other one stays whole.
    EXPECT_EQ(QueryOrder(others).CancelVol, 0);
}

TEST_F(QuickTrade4, AFillStandsAtItsOwnPriceAndLeavesNothingAtTheOneThatWasOrdered)
{
    OpenReady("2330.TW");
    Window().GetSettings().matchRpt = true;
    Window().ResetSettings(Window().GetSettings());
    // Five rows above the centre: such a buy meets the best offer and is filled there, at a lower
    // price than the one ordered.
    COrder order = MakeOrder("2330.TW", Buy, 1000, PriceAt(-5)); // above the sellers
    Send(order);
    const auto getOwn = [this](int price) {
        CLadderGrid& grid = Ladder().GetGrid();
        return grid.GetCellText(Ladder().GetRows().FindRow(price), GetLayout().Find(LadderCell::Own, Buy));
    };
    const int ask = GetKey("2330.TW").GetField(field::BestAsk);
    // Nothing is open any more and one lot is filled, in the row of the price that was paid.
    EXPECT_TRUE(Await([&] { return getOwn(ask) == "0(1)"; }));
    // The row of the ordered price keeps no trace, not even a zero.
    EXPECT_EQ(getOwn(RowPrice(-5)), "");
}

TEST_F(QuickTrade4, WhoHasSoldFirstSeesWhatHeHasEarned)
{
    OpenReady("2330.TW");
    const double price = COrderUtil::GetPrice(GetKey("2330.TW"), field::Price);
    auto& panel = dynamic_cast<CQTStkSideBar4&>(Window().GetPanel());
    // Sold first at an average of 5 above the current price: 1000 shares times 5 make a gain of
    // 5,000, although the holding is negative.
    panel.SetHolding(LMP_HOLDING_RECORD{.Cash = {.today = -1000, .averagePrice = price + 5}});
    EXPECT_EQ(panel.GetMoneyTable().GetValue(0, 1), "5,000");
    // The cell takes its color from the sign of the text, so a gain from selling first looks like
    // any other.
    EXPECT_EQ(GetInk(panel.GetMoneyTable(), 0, 1), GetColor(ColorIndexVaz::QuotePriceUp));
    // The odd lots come without an average price. The gain of the whole is then unknown, and the
    // known 5,000 must not stand for it.
    panel.SetHolding(LMP_HOLDING_RECORD{.Cash = {.today = -1000, .averagePrice = price + 5}, .OddLot = {.today = 200}});
    EXPECT_EQ(panel.GetMoneyTable().GetValue(0, 1), kNoText) << "nobody knows what the odd lots have cost";
    constexpr int kHoldings = 11078, kOddLots = 3, kAverage = 3;
    EXPECT_EQ(dynamic_cast<CSideTable&>(*panel.GetDlgItem(kHoldings)).GetValue(kOddLots, kAverage), kNoText);
}

TEST_F(QuickTrade4, TheMoneyOfOneAccountNeverStandsForAnother)
{
    OpenWithTwoAccounts("2330.TW");
    CSideTable& money = dynamic_cast<CQTStkSideBar4&>(Window().GetPanel()).GetMoneyTable();
    const auto getGranted = [&money] { return money.GetValue(1, 1); };
    // The amount granted to the second account. The first must have another one, or the change
    // could not be seen.
    const CString ofNobodyElse = "10,000,000";
    ASSERT_TRUE(Await([&] { return getGranted() != kNoText; }));
    const CString first = getGranted();
    ASSERT_NE(first, ofNobodyElse);
    ChooseAccount(1);
    // Checked without waiting: from the moment of the change the old amount must be gone, even if
    // the new one is still to come.
    EXPECT_NE(getGranted(), first);
    EXPECT_TRUE(Await([&] { return getGranted() == ofNobodyElse; }));
}

TEST_F(QuickTrade4, AnAccountThatOnlyOrdersIsNotAskedForItsMoney)
{
    const auto showsMoney = [this] {
        // The panel is looked up on each call, as the window after the second login is another
        // one.
        return dynamic_cast<CQTStkSideBar4&>(Window().GetPanel()).GetMoneyTable().IsWindowVisible();
    };
    OpenReady("2330.TW");
    EXPECT_TRUE(showsMoney());
    LogOut();
    LogIn("dealer");
    Open();
    GetKey("2317.TW");
    ASSERT_TRUE(Window().SetSymbol("2317.TW"));
    EXPECT_FALSE(showsMoney());
}

TEST_F(QuickTrade4, ANewPresetIsForTheNextOrderOfAnOpenLadderAndIsNoChoiceOfHisOwn)
{
    OpenReady("FITXN*1.TF");
    CTradeSafeSetting& limits = DealMgr()->GetTradeSetting().m_SafeSetting;
    // A preset for futures that is saved while the ladder is open. It has to reach the form that
    // is already there.
    limits.futuresLimits = CTradeSafeSetting::DefaultOffset;
    limits.futuresDetails = CTradeSafeSetting::DayTrade;
    DealMgr()->SaveTradeSetting();
    EXPECT_EQ(Window().GetQuickBar().GetForm()->GetOrder().Offset, Lm_OFFSET::DayTrade);
    Window().SaveLastOrder();
    // The form has it, but it is not stored as his last choice: a later preset would otherwise
    // lose against one he never made himself.
    EXPECT_EQ(Window().GetSettings().lastOffset, static_cast<int>(Lm_OFFSET::None));
}

TEST_F(QuickTrade4, TheKeyForHisHoldingsTakesWhatClosesThemOrNoNumber)
{
    OpenReady("FITXN*1.TF");
    const CString contract = GetKey("FITXN*1.TF").GetReadID();
    Window().GetQuickBar().SetVolume(5);
    Window().GetSettings().hotKeys = true;
    Window().GetSettings().keyCheck = {9};
    const auto press = [this] { EXPECT_TRUE(Ladder().GetTrader().DoKey({.code = 'M'})); };
    // The key is pressed again on each try, because the first presses may come before the
    // positions are known and then bring another notice.
    EXPECT_TRUE(Await([&] { return press(), TakeNotice() == CString(text::QuickNothingHeld); }));
    // Not the 5 from before: where he holds nothing, the number is emptied, so the next press
    // orders nothing by mistake.
    EXPECT_EQ(Window().GetQuickBar().GetVolume(), 0);
    COrder bought = MakeOrder(contract, Buy, 2, COrderUtil::GetPrice(GetKey(contract), field::BestAsk));
    ASSERT_EQ(Send(bought).accepted, 1) << bought.ErrMsg;
    EXPECT_TRUE(Await([&] { return press(), Window().GetQuickBar().GetVolume() == 2; }));
    Window().SaveLastOrder();
    // What the key brings belongs to the holding. Only the number he has set himself is kept for
    // another day.
    EXPECT_EQ(Window().GetSettings().lastVol, 5) << "his own number";

    Window().GetQuickBar().SetVolume(5);
    TapAsItComesForward({'M'});
    EXPECT_EQ(Window().GetQuickBar().GetVolume(), 2) << "he sees what it does";
    COrder resting = MakeOrder(contract, Sell, 1);
    ASSERT_EQ(Send(resting).accepted, 1) << resting.ErrMsg;
    // The resting sale will close one of the two contracts, so one is left for the key to bring.
    EXPECT_TRUE(Await([&] { return press(), Window().GetQuickBar().GetVolume() == 1; })) << "it closes one of them";
    EXPECT_TRUE(Ladder().GetTrader().TradeAtMarket(Sell));
    // Once an order has gone out, the number from his holdings is used up and his own comes back.
    EXPECT_EQ(Window().GetQuickBar().GetVolume(), 5) << "his next order is another one";
    press();
    ASSERT_TRUE(Window().SetSymbol(GetKey("FIMTXN*1.TF").GetReadID()));
    // The same happens with another product, even though no order was sent in between.
    EXPECT_EQ(Window().GetQuickBar().GetVolume(), 5) << "he holds none of these";
}

// His next press would open what it was to close.
TEST_F(QuickTrade4, WhatClosesHisPositionFollowsItWhereverHeClosesThatAndNeverGrowsUnderHisFinger)
{
    // What he does, then what can be closed afterwards, and the number that the bar should show.
    struct Step {
        Lm_BS side;
        int volume, held, shown;
    };
    // The number shrinks with the position but does not grow: with contracts it goes 3, 2, stays
    // at 2 though 4 are held, and becomes 0 once six are sold and he is 2 short. The stock starts
    // with two lots held, so three more make 5.
    const std::tuple<CString, int, std::vector<Step>> kProducts[] = {
        {"FITXN*1.TF", 1, {{Buy, 3, 3, 3}, {Sell, 1, 2, 2}, {Buy, 2, 4, 2}, {Sell, 6, -2, 0}}}, // he turns it round
        {"2330.TW", 1000, {{Buy, 3, 5, 5}, {Sell, 1, 4, 4}, {Buy, 2, 6, 4}, {Sell, 6, 0, 0}}},  // has had two
    };
    OpenReady("FITXN*1.TF");
    CQuickBarWnd& bar = Window().GetQuickBar();
    Window().GetSettings().hotKeys = true;
    Window().GetSettings().keyCheck = {9};
    for (const auto& [symbol, unit, steps] : kProducts) {
        const CString product = GetKey(symbol).GetReadID();
        ASSERT_TRUE(Window().SetSymbol(product));
        bar.SetVolume(7);
        for (const Step& step : steps) {
            SCOPED_TRACE(Format("%s %d", product, step.held));
            // Buying at the offer and selling at the bid, so that each step is filled at once.
            const int price = step.side == Buy ? field::BestAsk : field::BestBid;
            COrder order =
                MakeOrder(product, step.side, step.volume * unit, COrderUtil::GetPrice(GetKey(product), price));
            ASSERT_EQ(Send(order).accepted, 1) << order.ErrMsg;
            // The panel must know the new position first, as the number follows from it.
            ASSERT_TRUE(Await([&] { return Window().GetPanel().GetClosable(Lm_OT::Cash, {}) == step.held; }));
            const auto takesHolding = [&] { return Ladder().GetTrader().DoKey({.code = 'M'}), bar.GetVolume() > 0; };
            // The key is pressed for the first step only. From then on the number has to follow
            // the position by itself.
            ASSERT_TRUE(&step != &steps.front() || Await(takesHolding));
            EXPECT_EQ(bar.GetVolume(), step.shown);
        }
        // With 0 in the bar even a button for the market sends nothing, so the closed position is
        // not opened the other way.
        EXPECT_FALSE(Ladder().GetTrader().TradeAtMarket(Sell));
        // His own 7 has waited behind the number all the while.
        EXPECT_EQ(bar.GetOwnVolume(), 7);
    }
}

// The next press would open the opposite position.
TEST_F(QuickTrade4, UntilTheListsHaveWhatHeHasOrderedTheKeyForHisHoldingsBringsNoNumber)
{
    // Product, shares to a unit, and what is left after two are bought and one is sold: 2 - 1 = 1
    // contract, and 2 + 2 - 1 = 3 lots.
    const std::tuple<CString, int, int> kProducts[] = {{"FITXN*1.TF", 1, 1}, {"2330.TW", 1000, 3}}; // has had two
    OpenReady("FITXN*1.TF");
    for (const auto& [symbol, unit, left] : kProducts) {
        SCOPED_TRACE(symbol);
        const CString product = GetKey(symbol).GetReadID();
        ASSERT_TRUE(Window().SetSymbol(product));
        COrder bought = MakeOrder(product, Buy, 2 * unit, COrderUtil::GetPrice(GetKey(product), field::BestAsk));
        ASSERT_EQ(Send(bought).accepted, 1) << bought.ErrMsg;
        ASSERT_TRUE(Await([&] { return BringHoldings() == left + 1; }));
        // An earlier notice is cleared first, so that the one compared comes from this very press.
        const auto bringsNothing = [&] {
            TakeNotice();
            return BringHoldings() == 0 && TakeNotice() == CString(text::QuickHeldOutdated);
        };
        // Only one is sold, in place of all that the key had just brought.
        Window().GetQuickBar().SetVolume(1);
        CSlowAnswers answer;
        ASSERT_TRUE(Ladder().GetTrader().TradeAtMarket(Sell));
        EXPECT_TRUE(bringsNothing()) << "it is on its way";
        // The lists are held back before the order is answered. The other way round, a list might
        // slip through and the second case would never arise.
        CSlowAnswers lists(CSlowAnswers::To::Questions);
        answer.Release();
        ASSERT_TRUE(Await([] { return DealMgr()->GetUnanswered() == 0; }));
        // The order is answered and no longer on its way, but the positions shown do not have it
        // yet, so the key must still refuse.
        EXPECT_TRUE(bringsNothing()) << "no list has it";
        lists.Release();
        EXPECT_TRUE(Await([&] { return BringHoldings() == left; }));
    }
}

TEST_F(QuickTrade4, FromAFillOnHisPositionsAreOldUntilTheNewOnesAreThere)
{
    ASSERT_NO_FATAL_FAILURE(BuyTwoContracts());

    const CWnd& button = *Window().GetPanel().GetDlgItem(CQTSidePanel::UpdatePositions);
    // Only the questions for positions are held back; orders and their fills arrive as usual.
    CSlowAnswers positions(CSlowAnswers::To::Questions, "efPosition");
    Window().GetQuickBar().SetVolume(1);
    ASSERT_TRUE(Ladder().GetTrader().TradeAtMarket(Sell));
    // The button tells him that the positions beside it are old, for as long as the key brings
    // nothing.
    EXPECT_TRUE(Await([&] { return button.GetWindowText() == CString(text::SideStale); }));
    EXPECT_EQ(BringHoldings(), 0);
    positions.Release();
    // With the new positions the sold contract is gone, and the key works again without any
    // further step.
    EXPECT_TRUE(Await([&] { return BringHoldings() == 1; }));
    EXPECT_EQ(button.GetWindowText(), CString(text::SideUpdatePositions));
}

TEST_F(QuickTrade4, ThePairThatClosesHisPositionLeavesNoNumberForTheKeyEither)
{
    ASSERT_NO_FATAL_FAILURE(BuyTwoContracts());
    // A pair order with the product of this window as one leg and a second contract as the other.
    // It too would close what he holds, so the key must take it into account.
    COrder pair = MakeOrder(Window().GetSymbol(), Sell, 2);
    pair.DealType = GetDealType(pair.TT = Lm_TT::FuturesSpread);
    pair.ProdID2 = GetKey("FITXN*2.TF").GetReadID();
    // Entered as sent without going to the server, so that the test alone decides when it is
    // answered.
    const auto sent = DealMgr()->GetTradeCenter().AddSent(pair);
    EXPECT_EQ(BringHoldings(), 0) << "it is on its way";
    sent->answered.SetEvent(); // it was refused
    // It has been answered and has changed nothing, so both contracts can be closed again.
    EXPECT_EQ(BringHoldings(), 2);
}

TEST_F(QuickTrade4, TheKeyForHisHoldingsAsksAgainWhereTheServerHasNotAnswered)
{
    OpenReady("2330.TW");
    ASSERT_TRUE(Await([this] { return BringHoldings() == 2; }));
    const AccInfo account = DealMgr()->GetAccounts(kStocks)[0];
    CHoldingsListener listener;
    ASSERT_TRUE(listener.Create({.parent = &Window(), .style = WS_CHILD}));
    DealMgr()->GetServiceCenter().AddNotifyWnd(listener.GetSafeHwnd());
    // From here the server answers nothing, and the notice below makes the program ask for the
    // lists again. What was known about the holdings is thereby lost.
    GetBrokerage().Lose(house::Loss::Everything);
    LmpPostNotify({LmTradeNotify::Kind::Lists, kService, kStocks, account.tradeID});
    ASSERT_TRUE(Await([&] { return listener.failures == 2; })); // the second one is the program's own
    listener.DestroyWindow();
    GetBrokerage().Lose(house::Loss::None);
    // No further notice is sent, so it must be the key itself that asks again and gets the holding
    // back.
    EXPECT_TRUE(Await([this] { return BringHoldings() == 2; }));
}

TEST_F(QuickTrade4, WhatClosesThePositionOfOneAccountIsNoNumberForAnother)
{
    OpenWithTwoAccounts("2330.TW");
    CQuickBarWnd& bar = Window().GetQuickBar();
    COrder other = MakeOrder("2330.TW", Buy, 1000);
    other.DealAcc = DealMgr()->GetAccounts(kStocks).at(1).tradeID;
    // Two ways to the other account: he chooses it, or he takes over one of its orders into the
    // ladder.
    const std::function<void()> turns[] = {
        [&] { ChooseAccount(1); },
        [&] { EXPECT_TRUE(Window().SetSymbolFromOrder(other)); },
    };
    for (const std::function<void()>& turn : turns) {
        ChooseAccount(0);
        bar.SetVolume(7);
        // Puts the number there directly, as the key would, without waiting for the lists.
        bar.TakeHolding(2);
        turn();
        EXPECT_EQ(bar.GetAccount()->tradeID, other.DealAcc);
        // The 2 would have closed a position of the first account, so his own 7 comes back with
        // the change.
        EXPECT_EQ(bar.GetVolume(), 7);
    }
}

TEST_F(QuickTrade4, TheNumberThatHeChoosesOverThatOfHisHoldingsStaysForTheNextProductThoughItIsTheSame)
{
    ASSERT_NO_FATAL_FAILURE(BuyTwoContracts());
    const CString contract = Window().GetSymbol(), next = GetKey("FIMTXN*1.TF").GetReadID();
    CQuickBarWnd& bar = Window().GetQuickBar();
    const auto click = [](CWnd& window) { input::Click(window, window.GetClientRect().CenterPoint()); };
    const auto getControl = [&bar](CMiniTradeBase::Control id) -> CWnd& { return *bar.GetForm()->GetDlgItem(id); };
    const auto enter = [&] {
        click(getControl(CMiniTradeBase::Volume));
        dynamic_cast<CEdit&>(getControl(CMiniTradeBase::Volume)).SelectAll();
    };
    // The buttons do not go up by one: the second brings 2 and the fourth 5.
    constexpr int kTwo = CQuickBarWnd::FirstVolume + 1, kFive = CQuickBarWnd::FirstVolume + 3;
    // What he does while the 2 of his holdings stands there, and the number that the next product
    // should find. Where he has chosen the 2 himself it is his own from then on; otherwise the 5
    // from before returns.
    const std::tuple<const char*, std::function<void()>, int> kWays[] = {
        {"none", [] {}, 5},
        {"the key again", [] { input::PressKey('M'); }, 5},
        {"a button", [&] { click(*bar.GetDlgItem(kTwo)); }, 2},
        {"typed", [&] { enter(), input::Type("2"); }, 2},
        {"typed over the rows", [] { input::PressKey(VK_NUMPAD0 + 2); }, 2},
        {"more and less",
         [&] { click(getControl(CMiniTradeBase::VolumeUp)), click(getControl(CMiniTradeBase::VolumeDown)); },
         2},
        {"by arrows", [&] { enter(), input::PressKey(VK_UP), input::PressKey(VK_DOWN); }, 2},
    };
    TradeByKeys();
    Window().GetSettings().keyCheck = {9};
    for (const auto& [way, choose, volume] : kWays) {
        SCOPED_TRACE(way);
        ASSERT_TRUE(Window().SetSymbol(contract));
        ASSERT_TRUE(Await([this] { return BringHoldings() == 2; }));
        // His own number is set to 5 again in each round, as the round before may have left a 2.
        click(*bar.GetDlgItem(kFive));
        input::PressKey('M');
        ASSERT_EQ(bar.GetVolume(), 2);
        choose();
        // The bar shows 2 in each case, so at this point nothing can be told apart. Only the
        // change of product brings out whose number it was.
        EXPECT_EQ(bar.GetVolume(), 2);
        ASSERT_TRUE(Window().SetSymbol(next));
        EXPECT_EQ(bar.GetVolume(), volume);
    }
}

// Two clicks on each side, and he has sold first twice: neither sells what he holds.
TEST_F(QuickTrade4, WhatHeHasSoldFirstHeBuysBackWithAClickAndSellsFirstAgain)
{
    OpenReady("2330.TW");
    GetKey("2317.TW");
    CMiniTradeBase& form = *Window().GetQuickBar().GetForm();
    form.SetCredit(Lm_OT::SellFirst);
    std::size_t count = 0;
    for (const Lm_BS side : {Sell, Buy, Sell, Buy}) {
        input::Click(Ladder().GetGrid(), At(LadderCell::Depth, side, side == Buy ? 4 : -4));
        const std::vector<COrder> orders = AwaitOrders(++count);
        const auto sellsFirst = [](const COrder& order) { return order.OT == Lm_OT::SellFirst; };
        // Sales and buys take turns, beginning with a sale, so one, one, two and two orders sell
        // first: (count + 1) / 2. The buys go out as another kind, although the form stays at
        // selling first.
        EXPECT_EQ(std::ranges::count_if(orders, sellsFirst), (count + 1) / 2);
        EXPECT_EQ(form.GetOrder().OT, Lm_OT::SellFirst);
    }
    form.Type(CMiniTradeBase::Symbol, "23");
    input::PressKey(VK_ESCAPE);
    EXPECT_EQ(form.GetOrder().OT, Lm_OT::SellFirst) << "he has begun another code, and left it";
    ASSERT_TRUE(Window().SetSymbol("2317.TW"));
    EXPECT_EQ(form.GetOrder().OT, Lm_OT::Cash) << "he has not chosen it for this one";
    ASSERT_TRUE(Window().SetSymbol("2330.TW"));
    // Back at the first stock the choice is there again: it was kept for that product, not
    // dropped.
    EXPECT_EQ(form.GetOrder().OT, Lm_OT::SellFirst);
    Window().SaveLastOrder();
    Window().GetQuickBar().RestoreLastOrder(Window().GetSettings());
    EXPECT_EQ(form.GetOrder().OT, Lm_OT::Cash) << "nor for another day";
}

TEST_F(QuickTrade4, WhileItIsLockedNothingLeavesAndEachPressIsAnswered)
{
    OpenReady("2330.TW");
    COrder resting = MakeOrder("2330.TW", Buy, 1000, PriceAt(4));
    Send(resting);
    // The place of the button is found before the lock, so that the click while locked goes
    // exactly where it would cancel.
    const CPoint cancelOne = AwaitButton(LadderCell::Cancel, Buy, 4);
    TradeByKeys();
    const auto lock = [this] {
        input::Click(*Window().GetQuickBar().GetDlgItem(CQuickBarWnd4::Lock), {10, 10});
        input::Settle();
    };
    // The title and the mark must always agree, so either one would do for him to know whether
    // keys trade.
    const auto saysThatKeysTrade = [this] {
        const bool isInTitle = Find(GetDialog()->GetWindowText(), CString(text::LadderKeysOn)) >= 0;
        EXPECT_EQ(IsMarkedForKeys(), isInTitle);
        return isInTitle;
    };
    lock();
    EXPECT_FALSE(saysThatKeysTrade());
    const auto click = [this](CPoint at) { input::Click(Ladder().GetGrid(), at); };
    const auto press = [this](int button) { input::Click(*Ladder().GetDlgItem(button), {5, 5}); };
    // Each way to send or cancel something: by the rows, by the buttons around them and by keys.
    const std::function<void()> presses[] = {
        [&] { click(At(LadderCell::Depth, Buy, 5)); },
        [&] { click(cancelOne); },
        [&] { press(CQTPriceWnd::CancelBuys); },
        [&] { press(CQTPriceWnd::SellAtMarket); },
        [] { input::PressKey(VK_LEFT); },
        [] { input::PressKey(VK_RIGHT, {.shift = true}); },
        [] { input::PressKey(VK_SPACE); },
    };
    for (const std::function<void()>& each : presses) {
        each();
        // The notice is taken each time, so every press has to bring one of its own. The
        // difference of the pointers names the press that fails.
        EXPECT_EQ(TakeNotice(), CString(text::QuickIsLocked)) << &each - presses;
    }
    // Still the one order, and still working: the presses have neither added nor cancelled any.
    EXPECT_TRUE(AwaitOrders(1)[0].IsWorking);
    lock();
    // The lock has only suspended the keys. He need not switch them on again, and the next one
    // already cancels.
    EXPECT_TRUE(saysThatKeysTrade());
    input::PressKey(VK_SPACE);
    EXPECT_TRUE(Await([&] { return QueryOrder(resting).CancelVol == 1000; }));
}

TEST_F(QuickTrade4, ALogoutWhileQuotesArriveLeavesTheNextCustomerNothing)
{
    OpenReady("2330.TW");
    COrder resting = MakeOrder("2330.TW", Buy, 1000, PriceAt(4));
    Send(resting);
    ASSERT_TRUE(Await([&] { return Window().GetOrderSum(Buy, RowPrice(4)).isOpen; }));
    house::SetClock(kNow, 100);
    LogOut();
    // The window goes with the customer. Only then does the next one log in.
    EXPECT_TRUE(Await([this] { return !GetDialog(); }));
    house::SetClock(kNow, 0);
    LogIn("dealer");
    EXPECT_FALSE(GetDialog());
    Open();
    ASSERT_TRUE(Window().SetSymbol("2330.TW"));
    input::Settle();
    // Asked by the price of the old order, as the rows of the new window may have another centre.
    EXPECT_TRUE(Window().GetOrderSum(Buy, GetLadderPrice(resting.ProdID, resting.PT, resting.Price)).IsEmpty());
}

TEST_F(QuickTrade4, ItsHelpTellsOfNothingThatOnlyTheOtherLadderHas)
{
    Open();
    CString help;
    // Escape is pressed even if no help is found, as the command goes on until its window is
    // closed.
    const auto read = [&help] {
        if (const auto* const shown = Find<CHtmlMessageWnd>(*GetActiveWindow(), 235)) help = shown->GetWindowText();
        input::PressKey(VK_ESCAPE);
    };
    constexpr CommandId kHelp{32};
    input::During({read}, [&] { GetDialog()->ExecuteCommand(kHelp); });
    // An empty text would pass the next check without telling anything.
    EXPECT_FALSE(help.empty());
    EXPECT_EQ(Find(help, CString(text::LadderTouched)), -1) << help;
}

TEST_F(QuickTrade4, ItsSettings)
{
    Open();
    const auto look = [](int page, int tab) { LookAtSettings(tab, Format("ladder4-settings-%d", page)); };
    // The pages are visited in the order 2, 3, 1, and only the last step closes the dialog.
    input::During({[&] { look(2, 70); }, [&] { look(3, 130); }, [&] { look(1, 20), input::PressKey(VK_ESCAPE); }},
                  [this] { Window().EditSettings(); });
}
} // namespace
