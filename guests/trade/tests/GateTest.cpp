// What the gate refuses, and what it shows before an order leaves.
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Session.h"
#include "RvProxy/Market.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "kyTrade/Allocation.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderModify.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/SafetyRules.h"
#include "kyTrade/TradeCenter.h"
#include "kyTradeView/OrderDetail.h"
#include "program/Customer.h"
#include "resources/dialogs/Deal.h"
#include "resources/dialogs/OrderForms.h"
#include "resources/texts/Deal.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/Reports.h"
#include "resources/texts/SafetyLimits.h"
#include "services/KywMgr.h"
#include "testing/Boxes.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "trade/login/TradeSvcKyw2.h"
#include "trade/notices/ReportTexts.h"
#include "trade/testing/SlowAnswers.h"
#include "trade/testing/TestTrader.h"
#include "ui/OpenDialogs.h"
#include "ui/Popup.h"

namespace
{
using enum Lm_BS;
using Safe = CTradeSafeSetting;

// Places orders through DealMgr()->SendOrder and judges them twice: by the SendResult, with its
// number of accepted orders and its text of trouble, and by what the house then reports through
// QueryOrder and QueryOrders. Where a dialog or box must be answered, steps run while the call is
// still open, because SendOrder returns only after the answer. News from the house or the market
// arrives later than the call that causes it, so the tests wait with Await before they rely on it.
// Limits are written straight into the live trade setting, and the next order is judged by them.
class Gate : public testing::Test, public CTestTrader
{
protected:
    // The cast is to a reference, so a step that finds a window of another kind in front ends with
    // std::bad_cast instead of reading the wrong controls.
    static CDialog& GetDialog() { return dynamic_cast<CDialog&>(*GetActiveWindow()); }
    // Joins the first cells of a row into one text such as "10:00:00|580|1张", so that a single
    // comparison covers the contents and their order.
    static CString ReadRow(const CListCtrl& list, int row, int columns)
    {
        std::vector<CString> cells;
        for (int column = 0; column < columns; ++column)
            cells.push_back(list.GetItemText(row, column));
        return Join(cells, "|");
    }
    // He reads why they were refused. No step could wait for that box: it comes only behind the call.
    SendResult SendAsking(const OrderArray& orders, std::vector<std::function<void()>> steps,
                          AUTH_OPTION option = AUTH_OPTION::New)
    {
        // Lives outside the lambda because the call is made within During, and the caller needs
        // the result after the steps are done.
        SendResult result;
        input::During(std::move(steps), [&] {
            result = DealMgr()->SendOrder(orders, option, {.owner = &GetFrame()});
            // Without trouble the left side is already true and no box is awaited, as none would
            // come. With trouble the box must show exactly the text that the caller gets.
            EXPECT_TRUE(result.trouble.empty() || input::AwaitBox(DialogResult::Ok) == result.trouble);
        });
        return result;
    }
    // The answers come later.
    SendResult SendOn(const OrderArray& orders, AUTH_OPTION option)
    {
        // Nothing is confirmed, and goesOn lets the call return while answers are still due, which
        // the tests need in order to cancel in between. Only new orders ask for coversSales; a
        // cancellation, a reduction or a replacement is sent without it.
        const SendWay way{.owner = &GetFrame(),
                          .confirm = SendWay::Confirm::Never,
                          .goesOn = true,
                          .coversSales = option == AUTH_OPTION::New};
        return DealMgr()->SendOrder(orders, option, way);
    }
};

// Each case takes an order that would pass, spoils one thing in it or sets one limit, and names
// the reason that must come back. A new case has to leave the rest of the order valid, or another
// check may answer first.
TEST_F(Gate, RefusesWithTheReason)
{
    const COrder stock = MakeOrder("2330.TW", Buy, 2000), future = MakeOrder("FIMTXN*1.TF", Buy, 3);
    // Exactly one lot, so that one share more is enough to leave the lots.
    const COrder overseas = MakeOrder("00005.HK", Buy, COrderUtil::GetLotSize("00005.HK"));
    // With lots of 1000 shares this is one lot and 500 shares over, a mixture that is refused once
    // ETT is set.
    const COrder emerging = MakeOrder("7501.TW", Buy, 1500);
    const double limitUp = COrderUtil::GetPrice(GetKey("2330.TW"), field::LimitUp);
    // The tuples hold references to the orders above and not copies. Those orders must outlive the
    // table and must not be changed; the loop spoils a copy.
    const std::tuple<const COrder&, std::function<void(COrder&, Safe&)>, CString> cases[] = {
        {stock, [](COrder& order, Safe&) { order.Vol = 0; }, text::CheckNoVolume},
        {stock, [](COrder& order, Safe&) { order.Vol = 1500; }, text::CheckFraction},
        {emerging, [](COrder& order, Safe&) { order.ETT = true; }, text::CheckLotsApart},
        {stock, [](COrder& order, Safe&) { order.Vol = 500'000; }, Format(text::CheckTooLarge, "499张")},
        {stock, [](COrder& order, Safe&) { order.TT = Lm_TT::OddLot; }, Format(text::CheckTooLarge, "999股")},
        {stock, [](COrder& order, Safe&) { order.Price = 0; }, text::CheckNoPrice},
        {stock, [](COrder& order, Safe&) { order.Price = 700.004; }, Format(text::CheckOffStep, "1元")},
        {stock, [](COrder& order, Safe&) { order.Price = 60.01; }, Format(text::CheckOffStep, "0.1元")},
        {stock, [](COrder& order, Safe&) { order.Price = std::nan(""); }, text::CheckNotANumber},
        {stock, [](COrder& order, Safe&) { order.BS = None; }, text::CheckNoSide},
        {stock, [](COrder& order, Safe&) { order.ProdID = "9999X.TW"; }, text::CheckUnknownSymbol},
        {stock, [](COrder& order, Safe&) { order.ProdID.clear(); }, text::CheckNoSymbol},
        {stock, [&](COrder& order, Safe&) { order.ProdID = future.ProdID; }, text::CheckWrongMarket},
        {stock, [](COrder& order, Safe&) { order.DealAcc.clear(); }, text::CheckNoAccount},
        {stock, [&](COrder& order, Safe&) { order.DealAcc = future.DealAcc; }, text::CheckNoAccount},
        {stock, [](COrder& order, Safe&) { order.DealAccUI = "another"; }, text::CheckOtherAccount},
        {stock, [](COrder& order, Safe&) { order.TriggerPrice = order.Price; }, text::CheckWrongPriceType},
        {stock, [](COrder& order, Safe&) { order.OT = static_cast<Lm_OT>(10); }, text::CheckWrongCredit},
        {stock,
         [](COrder& order, Safe&) {
             // The side is Sell here so that the rule for sales alone is met and the fixed price
             // is what clashes with SellFirst. The next case keeps Buy and gets the other reason,
             // CheckSellsOnly.
             std::tie(order.TT, order.BS, order.OT) = std::tuple(Lm_TT::FixedPrice, Sell, Lm_OT::SellFirst);
         },
         text::CheckWrongCredit},
        {stock, [](COrder& order, Safe&) { order.OT = Lm_OT::SellFirst; }, text::CheckSellsOnly},
        {future, [](COrder& order, Safe&) { order.Offset = static_cast<Lm_OFFSET>(7); }, text::CheckWrongPriceType},
        {future,
         [](COrder& order, Safe&) { order.PT = Lm_PT::Market, order.Cond = Lm_COND::ROD; },
         text::CheckWrongPriceType},
        {overseas, [](COrder& order, Safe&) { ++order.Vol; }, Format(text::CheckOffLots, overseas.Vol)},
        {overseas,
         [](COrder& order, Safe&) {
             order.PT = Lm_PT::LongLasting, order.GTDEndDate = AddDays(kNow.date, -1); // of a list of yesterday
         },
         text::CheckNoEndDate},
        {stock,
         [](COrder&, Safe& safe) { safe = {.stockLimits = Safe::MostLots, .mostLots = 1}; },
         Format(text::SafeTooManyLots, 1)},
        {stock,
         [](COrder& order, Safe& safe) {
             // A market order carries the price 0, and 0 times 2000 shares would pass the limit of
             // 1. The refusal shows that the amount is reckoned from some other price than the
             // order's own.
             order.PT = Lm_PT::Market;
             order.Price = 0;
             safe = {.stockLimits = Safe::MostAmount, .mostAmount = 1};
         },
         Format(text::SafeTooMuchMoney, 1)},
        {stock,
         [&](COrder& order, Safe& safe) {
             // The setting is filled by position here: first the kind of limit, then which of the
             // price limits it covers. The order of the members in the struct therefore matters to
             // this line.
             order.Price = limitUp, safe = {Safe::NotAtLimit, Safe::LimitUp};
         },
         text::SafeAtLimitUp},
        {stock,
         [](COrder& order, Safe& safe) {
             order.OT = Lm_OT::Margin, safe = {Safe::NotOnCredit, Safe::Margin};
         },
         text::SafeOnMargin},
        {stock,
         [](COrder&, Safe& safe) { safe = {.stockLimits = Safe::BarredProducts, .barredProducts = {"2330"}}; },
         text::SafeBarredProduct},
        {stock,
         [](COrder&, Safe& safe) { safe = {.stockLimits = Safe::AllowedProducts, .allowedProducts = {"2317.TW"}}; },
         text::SafeUnlistedProduct},
        {future,
         [](COrder&, Safe& safe) { safe = {.futuresLimits = Safe::MostContracts, .mostContracts = 2}; },
         Format(text::SafeTooManyContracts, 2)},
    };
    // A reference to the setting in use, so what a case writes into it holds for the next
    // SendOrder without being saved.
    Safe& safe = DealMgr()->GetTradeSetting().m_SafeSetting;
    // A good order beside it stays at home too.
    const auto good = std::make_shared<COrder>(overseas);
    for (const auto& [original, spoil, reason] : cases) {
        // A fresh copy for each case, since several cases start from the same stock order and must
        // not inherit the damage of the one before.
        const auto order = std::make_shared<COrder>(original);
        // Clears the limit of the case before; otherwise a leftover such as one lot at most would
        // refuse the next order for the wrong reason. It must come before spoil, which may set a
        // new one.
        safe = {};
        spoil(*order, safe);
        // The good order stands first, so a gate that checked and sent one order after the other
        // would let it out before it reached the bad one.
        const SendResult result =
            DealMgr()->SendOrder({good, order}, AUTH_OPTION::New, {.confirm = SendWay::Confirm::Never});
        // The account is expected in the text only where the two orders differ in it. A spoiled
        // stock order is sought as a blank, its account, a line break and the reason; an overseas
        // one shares the account of the good order, and only the line break and the reason are
        // sought.
        const CString account = order->DealAcc == good->DealAcc ? "" : " " + order->DealAcc;
        EXPECT_TRUE(!result && Find(result.trouble, account + "\n" + reason) >= 0)
            << result.trouble << " is not " << reason;
        // Both orders are counted as not sent, although just one of them was at fault.
        EXPECT_TRUE(result.trouble.starts_with(Format(text::OrderNoneSent, 2)));
    }
    // Asked once after the whole table: a single order that had slipped out in one of the cases
    // would still be found here.
    for (const AccountKind market : {AccountKind::Securities, AccountKind::Futures, AccountKind::HongKong})
        EXPECT_TRUE(QueryOrders(market).empty());
}

TEST_F(Gate, ALimitOnTheDistanceIsNotJudgedByAPriceOfABrokenLine)
{
    // The order stands at the last price itself, a distance of 0%, so the limit of 0.5% would let
    // it pass if that price could be relied on.
    COrder order = MakeOrder("2330.TW", Buy, 2000, COrderUtil::GetPrice(GetKey("2330.TW"), field::Price));
    DealMgr()->GetTradeSetting().m_SafeSetting = {.stockLimits = Safe::NotFarAbove, .mostPercentAbove = 0.5};
    GetMarket().BreakLine(600'000);
    // The loss of the line is noticed only after a while. An order sent before that would still be
    // judged by the old price and the test would prove nothing.
    ASSERT_TRUE(Await([] { return !CMarket::Get().IsAlive(); }));
    EXPECT_TRUE(Send(order).trouble.ends_with(safety::AddAdvice(text::SafeLineDown)));
    // The text gives the number of accounts, then each account with its percentage. Of 2000 shares
    // each gets 50%, which is 1000 or one lot, hence two orders.
    order.AllocText = "2;A1;50;A2;50";
    EXPECT_EQ(ShareOut(order).size(), 2U) << "a list may keep it until the line is back";
    order.TT = Lm_TT::FixedPrice; // which is the market's
    // Asks the setting directly and sends nothing. The line is still broken at this point, so the
    // empty answer shows that a fixed price order needs no market price for this limit.
    EXPECT_TRUE(DealMgr()->GetTradeSetting().m_SafeSetting.FindBreach(order).empty());
    GetMarket().BreakLine(1);
    EXPECT_TRUE(Await([] { return CMarket::Get().IsAlive(); }));
}

// It has closed at its limit, which is an ordinary price on the next day.
TEST_F(Gate, AfterADaysEndHisLimitsGoByItsClose)
{
    const CStockKey& key = GetKey("2330.TW");
    // Quotes are in hundredths: the reference is 580, the limits are 638 and 522, and the last
    // price of 63'800 is the upper limit itself.
    CMarket::Get().OnQuote("2330.TW",
                           {{field::ReferencePrice, 58'000},
                            {field::LimitUp, 63'800},
                            {field::LimitDown, 52'200},
                            {field::Price, 63'800}});
    // The quote is taken in later than the call, and the cases below are reckoned from this last
    // price.
    ASSERT_TRUE(Await([&] { return key.GetField(field::Price) == 63'800; }));
    const CTradeSafeSetting limits{Safe::NotAtLimit, Safe::LimitUp | Safe::LimitDown};
    // On day 0 the quoted limits hold, so 638 is a breach and 523, one above the lower limit, is
    // not. On day 1 the close of 638 becomes the base: 10% up is 701.8 and 10% down is 574.2,
    // which in steps of 1 gives 701 and 575. Hence 700 and 576 pass while 701 and 575 are
    // breaches.
    for (const auto& [day, price, breach] : {std::tuple(0, 638, CString(text::SafeAtLimitUp)),
                                             {0, 523, CString()},
                                             {1, 638, CString()},
                                             {1, 700, CString()},
                                             {1, 701, CString(text::SafeAtLimitUp)},
                                             {1, 576, CString()},
                                             {1, 575, CString(text::SafeAtLimitDown)}}) {
        // Only the trading date moves; the quote stays as it was. That alone must change which
        // limits are used.
        KYSSetTDate(kService, LmTradingDate::Stocks, {.date = CTime::FromDate(AddDays(kNow.date, day))});
        EXPECT_EQ(limits.FindBreach(MakeOrder("2330.TW", Buy, 1000, price)), breach) << day << " " << price;
    }
}

TEST_F(Gate, NothingIsLostWhereAnOrderIsSharedOut)
{
    const int lot = COrderUtil::GetLotSize("00005.HK");
    // The volumes of a case add up to the order. Half of 3000 is 1500, which is no whole number of
    // lots, so one share is 2000 and the other 1000. 10% of a single lot gives nothing, and an
    // account without volume gets no order, so the list is shorter than the accounts. Emerging
    // shares and contracts divide by ones: 1501 into 751 and 750, 5 at 40 and 60 percent into 2
    // and 3.
    const std::tuple<CString, int, CString, std::vector<int>> cases[] = {
        {"2330.TW", 3000, "2;A1;50;A2;50", {2000, 1000}},
        {"2330.TW", 1000, "2;A1;10;A2;90", {1000}},
        {"2330.TW", 2000, "2;A1;30;A2;30;A3;40", {1000, 1000}},
        {"7502.TW", 1501, "2;A1;50;A2;50", {751, 750}}, // an emerging stock, in shares
        {"00005.HK", 3 * lot, "2;A1;50;A2;50", {2 * lot, lot}},
        {"FIMTXN*1.TF", 5, "2;A1;40;A2;60", {2, 3}},
    };
    for (const auto& [symbol, volume, shares, expected] : cases) {
        COrder order = MakeOrder(symbol, Buy, volume);
        order.AllocText = shares;
        std::vector<int> volumes;
        for (const auto& share : ShareOut(order))
            volumes.push_back(share->Vol);
        EXPECT_EQ(volumes, expected) << symbol;
    }
}

TEST_F(Gate, HisLimitsOutliveTheProgramAndHoldForANewPrice)
{
    COrder sent = MakeOrder("2330.TW", Buy, 1000);
    // Sent before the limit is set, so that there is a resting order whose price can be changed.
    Send(sent);
    DealMgr()->GetTradeSetting().m_SafeSetting = {Safe::NotAtLimit, Safe::LimitUp};
    ASSERT_TRUE(DealMgr()->SaveTradeSetting());
    // Wipes the setting in memory between saving and loading. What refuses the new price below can
    // then only have come from the stored file.
    DealMgr()->GetTradeSetting() = {};
    DealMgr()->LoadSetting(GetUserDataFolder(), "guest");
    COrder order = QueryOrder(sent);
    order.Price = COrderUtil::GetPrice(GetKey("2330.TW"), field::LimitUp);
    EXPECT_TRUE(Send(order, AUTH_OPTION::ChangePrice).trouble.ends_with(safety::AddAdvice(text::SafeAtLimitUp)));
    // The refusal must be more than words: the house still has the order at its old price.
    EXPECT_EQ(QueryOrder(sent).Price, sent.Price);
}

TEST_F(Gate, ALimitThatHeSetsInAnotherProgramHoldsForHisNextOrder)
{
    ASSERT_TRUE(DealMgr()->SaveTradeSetting());
    // A second manager with the same folder and user plays the other program; the two share
    // nothing here but what is stored.
    CDealMgr other;
    other.LoadSetting(GetUserDataFolder(), "guest");
    other.GetTradeSetting().m_SafeSetting = {.stockLimits = Safe::MostLots, .mostLots = 1};
    ASSERT_TRUE(other.SaveTradeSetting());
    // The first manager is not told of the change and nothing here makes it load again, so sending
    // must find the new limit by itself. Two lots are ordered where one is allowed.
    COrder order = MakeOrder("2330.TW", Buy, 2000);
    EXPECT_TRUE(Send(order).trouble.ends_with(safety::AddAdvice(Format(text::SafeTooManyLots, 1))));
}

TEST_F(Gate, WhatOneCustomerConfirmsNoMoreTheNextOneStillConfirms)
{
    // The old login is ended before the house gets to know the customer and the program logs in
    // anew, as the setting has to follow the login and not the start of the program.
    const auto logIn = [this](const CString& customer) {
        GetServices()->GetMgrKys().Logout();
        TakeCustomer(customer, {});
        GetProgram().LogIn();
    };
    logIn("demo");
    // The choice is stored under the name of the customer. Going back to "demo" at the end shows
    // that it was kept for him while another was logged in, and not just reset.
    DealMgr()->GetTradeSetting().SetConfirmation(false, "demo");
    ASSERT_TRUE(DealMgr()->SaveTradeSetting());
    logIn("second");
    EXPECT_TRUE(DealMgr()->Confirms());
    logIn("demo");
    EXPECT_FALSE(DealMgr()->Confirms());
}

TEST_F(Gate, LimitsThatCannotBeStoredOutlastTheRenewalOfHisLogin)
{
    // A directory that bears the name of the settings file makes the saving fail, which the test
    // needs to have limits that exist in memory alone.
    ASSERT_TRUE(CreateDirectory(GetUserDataFolder() + "\\TradeSetting.xml")); // no file can take its place
    DealMgr()->GetTradeSetting().m_SafeSetting = {Safe::NotAtLimit, Safe::LimitUp};
    EXPECT_FALSE(DealMgr()->SaveTradeSetting());
    // Loading finds nothing that it can read. It must leave the limits in memory as they are; if
    // it fell back to an empty setting, the order at the upper limit would go out.
    DealMgr()->LoadSetting(GetUserDataFolder(), "guest");
    COrder order = MakeOrder("2330.TW", Buy, 1000, COrderUtil::GetPrice(GetKey("2330.TW"), field::LimitUp));
    EXPECT_TRUE(Send(order).trouble.ends_with(safety::AddAdvice(text::SafeAtLimitUp)));
}

TEST_F(Gate, SendsWhatItHasShownAndOnlyWhenHeAgrees)
{
    const OrderArray orders{std::make_shared<COrder>(MakeOrder("2330.TW", Buy, 2000)),
                            std::make_shared<COrder>(MakeOrder("FIMTXN*1.TF", Sell, 1)),
                            std::make_shared<COrder>(MakeOrder("00005.HK", Buy, COrderUtil::GetLotSize("00005.HK")))};
    // A copy of its own, because the array holds pointers and the first order is altered while the
    // confirmation is open.
    const COrder first = *orders[0];
    // No owner is given and the way still asks for a confirmation, so the order is refused rather
    // than sent unasked.
    EXPECT_FALSE(DealMgr()->SendOrder(orders, AUTH_OPTION::New, {})); // nobody can be asked
    EXPECT_FALSE(SendAsking(orders, {[] { input::PressKey(VK_ESCAPE); }}));
    EXPECT_TRUE(QueryOrders(AccountKind::Securities).empty());

    // Runs while the confirmation is open: it compares the rows with the orders, then alters the
    // caller's order and only then agrees.
    const auto look = [&] {
        const CListCtrl& list = *GetDialog().GetDlgItem(dialog::ConfirmOrders::Orders);
        // The 2000 shares are shown as 2张, in lots. The side, the name with its code, the price,
        // the kind, the condition and the account are all in the one row that he agrees to.
        EXPECT_EQ(ReadRow(list, 0, 7),
                  Format("买进|%s(2330)|2张|%s|整股 现股|ROD|%s",
                         first.ProdName,
                         CTradeFormatUtil::FormatPrice(first.Price),
                         first.DealAccUI));
        EXPECT_EQ(list.GetItemText(1, 1).find('*'), CString::npos); // the contract itself
        EXPECT_EQ(list.GetItemText(2, 3), CTradeFormatUtil::FormatPrice(orders[2]->Price) + " HKD");
        input::SavePicture(GetDialog(), "order-confirmation");
        // The caller still holds the same object that was handed to SendOrder. Had the gate kept
        // only the pointer, a sale of 9000 would leave although a purchase of 2000 was shown.
        orders[0]->Vol = 9000;
        orders[0]->BS = Sell;
        input::PressKey(VK_RETURN);
    };
    EXPECT_EQ(SendAsking(orders, {look}).accepted, 3);
    const COrder order = QueryOrder(*orders[0]);
    // The house has what stood in the dialog: Buy, 2000 and the old price, though the object by
    // which it is looked up now says Sell and 9000.
    EXPECT_EQ(std::tuple(order.BS, order.Vol, order.Price), std::tuple(Buy, 2000, first.Price));
}

TEST_F(Gate, WhatHeConfirmsLeavesAtOnceThoughAnotherWindowAsksHim)
{
    // The second order needs a window of its own, so that its question belongs to other and does
    // not wait behind the first confirmation.
    CWnd other;
    other.Create({.parent = &GetFrame(), .rect = {700, 500, 900, 600}, .style = WS_POPUP | WS_VISIBLE});
    const auto first = std::make_shared<COrder>(MakeOrder("2330.TW", Buy, 1000));
    const auto second = std::make_shared<COrder>(MakeOrder("2317.TW", Buy, 1000));
    CDialog* question = nullptr;
    // Runs while both questions are open. The second is in front, so the first is reached through
    // the stored pointer, and the Escape at the end goes to the second.
    const auto agreeToFirst = [&] {
        EXPECT_NE(question, &GetDialog());
        input::Click(*question->GetDlgItem(dialog::ConfirmOrders::Send), {5, 5});
        // The order must reach the house while the second question still stands. The outer
        // SendOrder cannot return yet, as the inner call runs within its dialog, so sending only
        // after the return would fail here.
        EXPECT_TRUE(Await([&] { return QueryOrders(AccountKind::Securities).size() == 1; }));
        input::PressKey(VK_ESCAPE);
    };
    // A step of the first confirmation that opens the second one. It notes the first dialog before
    // the other comes to the front, and moves it so that its Send button stays within reach.
    const auto orderElsewhere = [&] {
        question = &GetDialog();
        question->MoveWindow({0, 0, 600, 200});
        input::During({agreeToFirst},
                      [&] { EXPECT_FALSE(DealMgr()->SendOrder({second}, AUTH_OPTION::New, {.owner = &other})); });
    };
    EXPECT_EQ(SendAsking({first}, {orderElsewhere}).accepted, 1);
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 1U);
    other.DestroyWindow();
}

// Some orders leave only after the answers to others, and he cancels in between: all, or those of a side or a product.
TEST_F(Gate, NothingLeavesBehindThePressThatHasTakenItBack)
{
    // One case of taking back: the condition of the sale, the sides that he cancels while answers
    // are due, and the text that he must then read. An empty text means that no box may come.
    struct Case {
        const char* name;
        Lm_COND sale; // None: an order is replaced
        std::set<Lm_BS> takenBack;
        CString told;
    };
    const CString notCovered = text::OrderNotCovered;
    // He is told something only where the purchase alone is taken back, as the sale that he still
    // wanted then stays behind. Where he cancels the sale himself there is nothing to tell.
    const Case cases[] = {
        {"all", Lm_COND::ROD, {Buy, Sell}},
        {"all, the sale at once or not at all", Lm_COND::IOC, {Buy, Sell}},
        {"the sale", Lm_COND::ROD, {Sell}},
        {"what covers it", Lm_COND::ROD, {Buy}, notCovered},
        {"what covers it, the sale at once or not at all", Lm_COND::IOC, {Buy}, notCovered},
        {"a replacement", Lm_COND::None, {Buy}},
    };
    const CString symbol = "FITXN*1.TF";
    // Cancelled orders stay in the list of the house, so the number grows by one with each case:
    // the purchase, or the order that was to be replaced. A sale or a replacement that slipped out
    // would make it two.
    std::size_t count = 0;
    for (const auto& [name, sale, takenBack, told] : cases) {
        SCOPED_TRACE(name);
        COrder bought = MakeOrder(symbol, Buy, 1), sold = MakeOrder(symbol, Sell, 1);
        const bool isReplaced = sale == Lm_COND::None;
        // A replacement needs an order that rests already, and it is sent before the answers are
        // slowed down, as this call waits for its answer.
        if (isReplaced) Send(bought);
        CSlowAnswers answers;
        sold.Cond = sale;
        if (sale == Lm_COND::IOC) sold.PT = Lm_PT::Market;
        OrderArray sent{std::make_shared<COrder>(bought)};
        if (!isReplaced) sent.push_back(std::make_shared<COrder>(sold));
        ASSERT_TRUE(SendOn(sent, isReplaced ? AUTH_OPTION::Replace : AUTH_OPTION::New));
        // One request must be on its way and unanswered before he cancels; otherwise the test
        // would merely cancel orders that had not been started.
        ASSERT_TRUE(Await([&] { return answers.IsAnyWaiting(); }));
        OrderArray cancelled = DealMgr()->GetTradeCenter().ListSent(bought.DealAcc, {bought.OID});
        // The list names both orders although the sale has not left yet, so the waiting one can be
        // cancelled too. Only the sides of this case stay in it.
        std::erase_if(cancelled, [&](const auto& order) { return !takenBack.contains(order->BS); });
        EXPECT_EQ(cancelled.size(), takenBack.size());
        SendOn(cancelled, AUTH_OPTION::Cancel);
        // The answers are let go only after the cancellation was given. In the opposite order the
        // sale could leave rightfully before it was taken back.
        answers.Release();
        EXPECT_TRUE(told.empty() || input::AwaitBox(DialogResult::Ok).ends_with(told));
        std::vector<COrder> orders = QueryOrders(AccountKind::Futures);
        EXPECT_EQ(orders.size(), ++count);
        EXPECT_EQ(std::ranges::count(orders, Sell, &COrder::BS), 0);
        // The purchase goes on working unless it was itself taken back, so that cancelling the
        // sale does not harm what covers it.
        EXPECT_EQ(std::ranges::count(orders, true, &COrder::IsWorking), takenBack.contains(Buy) ? 0 : 1);
        // Gives a late box the time to appear, as an empty list of dialogs would otherwise say
        // nothing.
        input::Settle();
        EXPECT_TRUE(GetOpenDialogs().empty()) << "there is nothing more to say";
        // Leaves nothing working for the next case, whose count of working orders would otherwise
        // be one too high.
        for (COrder& order : orders)
            if (order.IsWorking) Send(order, AUTH_OPTION::Cancel);
    }
}

TEST_F(Gate, WhatIsSoldStaysBehindWhenHeCancelsOrReducesWhatCoversItInAList)
{
    CTradeCenter& center = DealMgr()->GetTradeCenter();
    center.AddNotifyWnd(GetFrame().GetSafeHwnd());
    // Each way has a symbol of its own. The orders are looked up by symbol, and with a shared one
    // the second round would find the order of the first at once and not wait for its own.
    for (const auto& [symbol, option] :
         {std::pair("FITXN*1.TF", AUTH_OPTION::Cancel), {"FIMTXN*1.TF", AUTH_OPTION::ChangeVolume}}) {
        SCOPED_TRACE(symbol);
        COrder bought = MakeOrder(symbol, Buy, 2);
        const auto sold = std::make_shared<COrder>(MakeOrder(symbol, Sell, 2));
        CSlowAnswers answers;
        ASSERT_TRUE(SendOn({std::make_shared<COrder>(bought), sold}, AUTH_OPTION::New));
        // Cancelling from a list needs the order as the list has it, so the test waits until the
        // purchase has arrived there.
        ASSERT_TRUE(Await([&] { return !center.GetOrders(symbol).empty(); }));
        bought.ImportQueryResData(*center.GetOrders(symbol)[0]);
        // One of the two contracts is taken off. The one that is left covers only one of the two
        // that are to be sold, so the sale stays behind as it does after a cancellation.
        bought.ChangeVol = option == AUTH_OPTION::ChangeVolume ? 1 : 0;
        SendOn({std::make_shared<COrder>(bought)}, option);
        answers.Release();
        EXPECT_TRUE(input::AwaitBox(DialogResult::Ok).ends_with(CString(text::OrderNotCovered)));
        EXPECT_EQ(std::ranges::count(QueryOrders(AccountKind::Futures), Sell, &COrder::BS), 0);
    }
}

TEST_F(Gate, TwoQuickPressesSendOneOrder)
{
    // The button is looked up once, before the first click, as the dialog may no longer be in
    // front for the second.
    const auto agreeTwice = [] {
        CWnd& send = *GetDialog().GetDlgItem(dialog::ConfirmOrders::Send);
        input::Click(send, {5, 5});
        input::Click(send, {5, 5});
    };
    const SendResult result = SendAsking({std::make_shared<COrder>(MakeOrder("2330.TW", Buy, 1000))}, {agreeTwice});
    // The second press neither sends again nor leads to a complaint, so the trouble is compared
    // along with the number.
    EXPECT_EQ(std::pair(result.accepted, result.trouble), std::pair(1, CString()));
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 1U);
}

TEST_F(Gate, WarnsOfADerivativeAlsoWhereNothingIsConfirmed)
{
    const auto order = std::make_shared<COrder>(MakeOrder("00005.HK", Buy, COrderUtil::GetLotSize("00005.HK")));
    // Takes the known facts of the stock and changes the kind alone, so that lots and prices stay
    // valid and only the question about derivatives is new.
    FeedSymbol warrant = *CMarket::Get().GetFacts("00005.HK");
    warrant.subType = kSubHongKongWarrant;
    CMarket::Get().OnSymbol(warrant);
    ASSERT_TRUE(Await([&] { return COrderUtil::BuysDerivative(*order); }));
    const auto look = [] {
        EXPECT_EQ(GetDialog().GetDlgItem(dialog::ConfirmOrders::Hint)->GetWindowText(),
                  CString(text::ConfirmDerivative));
        input::PressKey(VK_ESCAPE);
    };
    // SendAsking would not do here, as it leaves the confirmation at its default. The question has
    // to come although the way says Never.
    input::During({look}, [&] {
        EXPECT_FALSE(DealMgr()->SendOrder(
            {order}, AUTH_OPTION::New, {.owner = &GetFrame(), .confirm = SendWay::Confirm::Never}));
    });
}

TEST_F(Gate, TheConfirmationHidesNoColumn)
{
    // Begins as a futures order, so that account and volume are filled in, and is then turned into
    // a combination of two option contracts. Two symbols, two sides and a negative price give the
    // row long texts.
    const auto order = std::make_shared<COrder>(MakeOrder("FITXN*1.TF", Buy, 1));
    const auto& contracts = StockMgr()->arrOption.LookupFromTargetID("TXO00.TF")->months.at(0).contracts;
    order->SetSymbol(contracts.at(0)->symbol);
    order->DealType = Lm_DEAL::OptionM;
    order->TT = Lm_TT::OptionCombination;
    order->ProdID2 = contracts.at(2)->symbol;
    std::tie(order->BS1, order->BS2, order->Cond, order->Price) = std::tuple(Buy, Sell, Lm_COND::IOC, -100);
    const auto look = [] {
        const CListCtrl& list = *GetDialog().GetDlgItem(dialog::ConfirmOrders::Orders);
        int width = 0;
        for (int column = 0; column < 7; ++column)
            width += list.GetColumnWidth(column);
        // The seven widths together must fit into the inner width of the list, else the last
        // columns could be read only by scrolling.
        EXPECT_LE(width, list.GetClientRect().Width());
        input::SavePicture(GetDialog(), "order-confirmation-wide");
        input::PressKey(VK_ESCAPE);
    };
    SendAsking({order}, {look});
}

TEST_F(Gate, ANewPriceInHongKongIsANumber)
{
    COrder order = MakeOrder("00005.HK", Buy, COrderUtil::GetLotSize("00005.HK"));
    Send(order);
    // Turns the price type to market before the change is sent. A new price that is not a number
    // is refused here by the gate, with the reason for a wrong price type.
    order.PT = Lm_PT::Market;
    EXPECT_TRUE(Send(order, AUTH_OPTION::ChangePrice).trouble.ends_with(CString(text::CheckWrongPriceType)));
}

// Who reads that his order was refused believes that it is gone.
TEST_F(Gate, WhatFailsIsTheCancellationAndNotTheOrder)
{
    COrder order = MakeOrder("2317.TW", Buy, 1000);
    Send(order);
    // The text must begin by naming the deletion as what failed. The calls below depend on their
    // order, as each finds the order in the state that the one before has left.
    const auto cancel = [&](TextId expected) {
        const CString trouble = Send(order, AUTH_OPTION::Cancel).trouble;
        EXPECT_TRUE(trouble.starts_with(Format(expected, CString(text::DeleteOrder)))) << trouble;
    };
    // The second order was never sent and cannot be cancelled, so neither cancellation goes out
    // and both are counted. The first order must still rest afterwards, for the calls below.
    const OrderArray both{std::make_shared<COrder>(order), std::make_shared<COrder>(MakeOrder("2330.TW", Buy, 1000))};
    EXPECT_TRUE(DealMgr()
                    ->SendOrder(both, AUTH_OPTION::Cancel, {.confirm = SendWay::Confirm::Never})
                    .trouble.starts_with(Format(text::ChangeNoneSent, 2, CString(text::DeleteOrder))));
    // The request is lost on its way, so the program cannot know whether the house has cancelled.
    // The next attempt gets through and succeeds, and the one after it is refused because nothing
    // is left to cancel.
    GetBrokerage().Lose(house::Loss::Request);
    cancel(text::ChangeStateUnknown);
    EXPECT_EQ(Send(order, AUTH_OPTION::Cancel).trouble, "");
    cancel(text::ChangeWasRefused);
    COrder kept = MakeOrder("00002.HK", Buy, GetKey("00002.HK").GetLotSize());
    Send(kept);
    Send(kept, AUTH_OPTION::KeepAfterAll); // though nobody has cancelled it
    EXPECT_EQ(GetReportContent(kept).title, CString(text::KeepOrderAfterAll) + CString(text::Failed));
    LogOut();
    cancel(text::ChangeNotSent);
}

TEST_F(Gate, NoViewGetsAnOrderBackWhoseAnswerWasLost)
{
    struct CView : CWnd {
        CView() { On(WM_ORDERRESULTS, &CView::OnResults); }
        // The window is destroyed while the members of this class still exist, so no result can be
        // delivered to a handler whose order is already gone.
        ~CView() override { DestroyWindow(); }
        void OnResults(const OrderResults& results) { last = results.orders.at(0); }
        COrder last;
    } view;
    view.Create({.parent = &GetFrame(), .style = WS_CHILD});
    const OrderArray orders{std::make_shared<COrder>(MakeOrder("2317.TW", Buy, 1000))};
    GetBrokerage().Lose(house::Loss::Reply);
    // The same object is sent twice, and the view must be told of the same uncertain state both
    // times.
    for (int attempt = 0; attempt < 2; ++attempt) {
        DealMgr()->SendOrder(
            orders, AUTH_OPTION::New, {.view = view.GetSafeHwnd(), .confirm = SendWay::Confirm::Never});
        // The whole word is compared, so a further flag would fail as well. The failure flag must
        // be absent, as a lost answer does not mean that the order was refused.
        EXPECT_EQ(view.last.StateWord, orderstate::Sent | orderstate::Unknown | orderstate::NotBack);
        EXPECT_FALSE(view.last.ReportFlags & orderreport::Failure);
    }
}

TEST_F(Gate, AnOrderDoesNotOutliveTheLoginUnderWhichItWasShown)
{
    COrder resting = MakeOrder("2330.TW", Buy, 2000);
    Send(resting);
    for (const auto& [customer, reason] :
         {std::pair("demo", text::CheckNewLogin), {"second", text::CheckOtherCustomer}}) {
        // Runs while the confirmation is open: the login ends, another begins, and only then he
        // agrees to what was shown under the old one. The same customer gets another reason than a
        // different one.
        const auto logInAgain = [&] {
            LogOut();
            LogIn(customer);
            input::PressKey(VK_RETURN);
        };
        const SendResult result = SendAsking({std::make_shared<COrder>(MakeOrder("2330.TW", Buy, 1000))}, {logInAgain});
        EXPECT_TRUE(!result && result.trouble.ends_with(CString(reason))) << result.trouble;
    }
    // The second customer is logged in now and sees none of the orders, neither the resting one
    // nor the two that were refused.
    EXPECT_TRUE(QueryOrders(AccountKind::Securities).empty());
    resting.Price = GetRestingPrice("2330.TW", Buy);
    // The resting order belongs to the customer before, so the present one cannot change its price
    // although the program still holds the object.
    EXPECT_TRUE(Send(resting, AUTH_OPTION::ChangePrice).trouble.ends_with(CString(text::CheckOtherCustomer)));
    LogOut();
    LogIn("demo");
    // Back under the first login there is exactly the resting order, so neither of the two
    // agreements above has sent anything.
    EXPECT_EQ(QueryOrders(AccountKind::Securities).size(), 1U);
}

TEST_F(Gate, WhoHasClosedTheWindowThatHeOrderedInLearnsOfARefusalAllTheSame)
{
    CWnd closed; // its object may live on
    closed.Create({.parent = &GetFrame(), .style = WS_CHILD});
    closed.DestroyWindow();
    using enum SendWay::Confirm;
    // The two ways to fail without a window: 1500 shares are refused by the check before anything
    // is asked, and 1000 would be good but must be confirmed, which the destroyed owner cannot do.
    for (const auto& [volume, confirm] : {std::pair(1500, Never), std::pair(1000, Always)}) {
        const auto order = std::make_shared<COrder>(MakeOrder("2330.TW", Buy, volume));
        const std::size_t before = CPopup::GetShown().size();
        EXPECT_FALSE(DealMgr()->SendOrder({order}, AUTH_OPTION::New, {.owner = &closed, .confirm = confirm}));
        // The reason must come as a popup, since no box can open over a window that is gone. One
        // for each order, neither none nor two.
        EXPECT_EQ(CPopup::GetShown().size(), before + 1) << volume;
    }
}

TEST_F(Gate, AnOrderThatWasShownForTodayDoesNotGoOutForAnotherDay)
{
    const auto order = std::make_shared<COrder>(MakeOrder("2330.TW", Buy, 1000));
    // While the question is open the trading date moves on by one day, with today as the day
    // before it. The agreement that follows was given for a day that is over.
    const auto endDay = [] {
        const CTime today = CTime::FromDate(kNow.date), next = CTime::FromDate(AddDays(kNow.date, 1));
        KYSSetTDate(kService, LmTradingDate::Stocks, {next, LmTradingDate::BeforeSession, today});
        input::PressKey(VK_RETURN);
    };
    const SendResult result = SendAsking({order}, {endDay});
    EXPECT_TRUE(!result && result.trouble.ends_with(CString(text::OrderForOtherDay))) << result.trouble;
    EXPECT_TRUE(QueryOrders(AccountKind::Securities).empty());
    // Milliseconds since midnight: 15 times 3'600'000 is 54'000'000, three in the afternoon.
    constexpr int kAfternoon = 15 * 60 * 60 * 1000;
    house::SetClock({kNow.date, kAfternoon}, 0);
    // The same object is asked about again and accepted, so the refusal has not marked the order
    // itself; it needed only to be shown for the new day.
    EXPECT_EQ(SendAsking({order}, {[] { input::PressKey(VK_RETURN); }}).accepted, 1) << "now he has seen it";
}

TEST_F(Gate, WhoOrdersOrReplacesBetweenSessionsReadsThatItWillWait)
{
    constexpr int kAfternoon = 15 * 60 * 60 * 1000;
    // The clock is set between logout and login, so that the new login begins with the state of
    // the afternoon.
    LogOut();
    house::SetClock({kNow.date, kAfternoon}, 0);
    LogIn("demo");
    const auto order = std::make_shared<COrder>(MakeOrder("2330.TW", Buy, 1000));
    const auto read = [&] {
        const CString hint = GetDialog().GetDlgItem(dialog::ConfirmOrders::Hint)->GetWindowText();
        EXPECT_EQ(hint, CString(text::ConfirmPreOrders));
        input::PressKey(VK_RETURN);
    };
    // The order of the two matters: the replacement uses the object that was sent as new in the
    // first round. Both must show the same hint.
    for (const AUTH_OPTION option : {AUTH_OPTION::New, AUTH_OPTION::Replace})
        EXPECT_EQ(SendAsking({order}, {read}, option).accepted, 1);
}

// Who sells in the last seconds believes that he is out.
TEST_F(Gate, WhoOrdersWithoutQuestionsIsAskedOnceWhenHisOrderWouldWaitForTheNextSession)
{
    constexpr int kAfternoon = 15 * 60 * 60 * 1000;
    const SendWay way{.owner = &GetFrame(), .confirm = SendWay::Confirm::Never};
    const auto press = [&] {
        return DealMgr()->SendOrder({std::make_shared<COrder>(MakeOrder("2330.TW", Buy, 1000))}, AUTH_OPTION::New, way);
    };
    // Within the session nothing is asked. No step stands ready here, so a question would find
    // nobody to answer it.
    EXPECT_EQ(press().accepted, 1);
    house::SetClock({kNow.date, kAfternoon}, 0);
    const auto refuse = [] {
        EXPECT_EQ(GetDialog().GetDlgItem(dialog::ConfirmOrders::Hint)->GetWindowText(),
                  CString(text::ConfirmPreOrders));
        input::PressKey(VK_ESCAPE);
    };
    // Tells the program of the next trading day in the given state, as the service would do it,
    // without a new login.
    const auto tell = [](LmTradingDate::State state) {
        CTradeSvcKyw2::SetTDate(kService, {LmTradingDate::Stocks, AddDays(kNow.date, 1), state, kNow.date});
    };
    for (const char* const end : {"of the day", "of the next session"}) {
        SCOPED_TRACE(end);
        tell(LmTradingDate::BeforeSession);
        // Escape refuses this one order and does not count as having been told, so the next press
        // asks once more. Only after the agreement does a third press go without a question.
        input::During({refuse}, [&] { EXPECT_FALSE(press()); });
        input::During({[] { input::PressKey(VK_RETURN); }}, [&] { EXPECT_EQ(press().accepted, 1); });
        EXPECT_EQ(press().accepted, 1) << "he knows";
        // Once trading has begun the knowledge is used up. The second round proves it, as it
        // expects the question again for the next wait.
        tell(LmTradingDate::Trading);
    }
}

TEST_F(Gate, AnOrderThatIsKeptForTheNextSessionAgainstHisWordIsTold)
{
    constexpr int kEarly = 7 * 60 * 60 * 1000;
    // The clock of the house goes to seven in the morning while the program still believes in an
    // open session. It cannot ask beforehand, so it must tell afterwards.
    house::SetClock({kNow.date, kEarly}, 0); // of the same day, and the program does not know it yet
    const SendResult result = DealMgr()->SendOrder({std::make_shared<COrder>(MakeOrder("2330.TW", Buy, 1000))},
                                                   AUTH_OPTION::New,
                                                   {.owner = &GetFrame(), .confirm = SendWay::Confirm::Never});
    input::AwaitBox(DialogResult::Ok);
    // Acceptance and trouble come together here: the order is with the house, and the text says
    // that it was made a reservation.
    EXPECT_TRUE(result.accepted == 1 && result.trouble.starts_with("委托已改为预约")) << result.trouble;
}

// The program has stood still, and the market has not. Who gives an order up wants that however late it is.
TEST_F(Gate, AnOrderWhosePressHasWaitedTooLongIsRefusedAndACancellationGoesOut)
{
    class Button : public CWnd
    {
    public:
        std::function<void()> press;

    protected:
        // Sending from within the handling of a real click gives the order a press whose age can
        // be told, which a direct call from the test would not have.
        void OnLButtonUp(Keys, CPoint) override { press(); }
    };
    Button button;
    button.Create({.rect = {0, 0, 50, 50}, .style = WS_POPUP | WS_VISIBLE});
    button.SetForegroundWindow();
    // The handler refers to variables of this call, so it is set anew before each click and must
    // not be run once the call has returned.
    const auto send = [&button](const std::shared_ptr<COrder>& order, AUTH_OPTION option) {
        SendResult result;
        button.press = [&] { result = DealMgr()->SendOrder({order}, option, {.confirm = SendWay::Confirm::Never}); };
        input::Click(button, {5, 5});
        return result;
    };
    const auto order = std::make_shared<COrder>(MakeOrder("2330.TW", Buy, 1000));
    {
        // The standstill lasts as long as this object, and the braces end it. That is why the same
        // order is accepted right after them.
        const input::Standstill program(6'000);
        EXPECT_TRUE(send(order, AUTH_OPTION::New).trouble.ends_with(CString(text::OrderWaitedTooLong)));
    }
    EXPECT_EQ(send(order, AUTH_OPTION::New).accepted, 1);
    // A second standstill of the same length, this time to the end of the test. What refused the
    // new order above must not hold back the cancellation.
    const input::Standstill program(6'000);
    EXPECT_EQ(send(order, AUTH_OPTION::Cancel).accepted, 1);
    button.DestroyWindow();
}

TEST_F(Gate, TakesWhatTheChangeDialogGives)
{
    COrder sent = MakeOrder("2330.TW", Buy, 3000);
    Send(sent);
    COrderModify less(&GetFrame(), QueryOrder(sent), AUTH_OPTION::ChangeVolume);
    const auto enter = [](const char* text) {
        input::Type(text);
        input::PressKey(VK_RETURN);
    };
    // Four lots of an order of three cannot be taken off, so the dialog stays open and says why.
    // After the correction two are taken off, which leaves the 1000 shares that are checked at the
    // end.
    const auto mend = [&] {
        EXPECT_EQ(less.GetDlgItem(dialog::ModifyOrder::Effect)->GetWindowText(), CString(text::CheckWrongReduction));
        EXPECT_EQ(less.GetDlgItem(dialog::ModifyOrder::Account)->GetWindowText(),
                  GetAccount(AccountKind::Securities).displayName);
        input::SavePicture(less, "order-change");
        input::PressKey(VK_DOWN);
        enter("2"); // in place of the number there
    };
    ASSERT_EQ(input::Run(less, {[&] { enter("4"); }, mend}), DialogResult::Ok);
    COrder order = less.GetOrder();
    EXPECT_EQ(Send(order, AUTH_OPTION::ChangeVolume).trouble, "");

    // Agreeing to an unchanged price closes the dialog as if it had been cancelled, so the caller
    // has nothing to send.
    COrderModify same(&GetFrame(), QueryOrder(sent), AUTH_OPTION::ChangePrice);
    EXPECT_EQ(input::Run(same, {[] { input::PressKey(VK_RETURN); }}), DialogResult::Cancel) << "its place in the queue";
    COrderModify higher(&GetFrame(), QueryOrder(sent), AUTH_OPTION::ChangePrice);
    ASSERT_EQ(input::Run(higher,
                         {[&] {
                              input::Click(*higher.GetDlgItem(dialog::ModifyOrder::More), {5, 5});
                          },
                          [&] {
                              input::PressKey(VK_RETURN);
                              // Sent right after the key, so the dialog hears of changed orders
                              // with the new price already entered. Filling the field again from
                              // the order would lose his entry and give back the old price.
                              SendMessage(higher.GetSafeHwnd(), WM_DEALSCHANGED()); // with the price that it had
                          }}),
              DialogResult::Ok);
    order = higher.GetOrder();
    EXPECT_EQ(Send(order, AUTH_OPTION::ChangePrice).trouble, "");
    EXPECT_EQ(QueryOrder(sent).GetOpenVol(), 1000);
    EXPECT_GT(QueryOrder(sent).Price, sent.Price);
}

TEST_F(Gate, AnOrderThatIsMadeAnewAtMarketShowsNoPrice)
{
    COrderModify anew(&GetFrame(), MakeOrder("2330.TW", Buy, 1000), AUTH_OPTION::Replace);
    // Gives the text of the price field, or nothing where the field is hidden, so a price that is
    // merely out of sight does not count as shown.
    const auto choose = [&anew](int key) {
        anew.GetDlgItem(dialog::ModifyOrder::PriceType)->SetFocus();
        input::PressKey(key);
        const CWnd& value = *anew.GetDlgItem(dialog::ModifyOrder::Value);
        return value.IsWindowVisible() ? value.GetWindowText() : CString();
    };
    const auto lookAndAgree = [&] {
        input::Type("540");
        EXPECT_EQ(choose(VK_DOWN), "");
        EXPECT_EQ(choose(VK_UP), "540") << "what he has entered comes back";
        choose(VK_DOWN);
        input::PressKey(VK_RETURN);
    };
    ASSERT_EQ(input::Run(anew, {lookAndAgree}), DialogResult::Ok);
    // The 540 that was entered before must not travel along with the market order, although the
    // dialog keeps it for a return to the other type.
    EXPECT_EQ(std::pair(anew.GetOrder().PT, anew.GetOrder().Price), std::pair(Lm_PT::Market, 0.0));
}

TEST_F(Gate, AnOrderIsReducedInTheUnitInWhichItIsListed)
{
    const int lot = COrderUtil::GetLotSize("00005.HK");
    // In each case the volume ordered, less what is typed in the listed unit, is what is left: 4
    // lots less 2 lots typed in shares, 4000 less 3张 is 1000, and 900 less 700股 is 200. The
    // fraction is what the unit does not allow, such as a single share of a stock that trades in
    // whole lots.
    const struct {
        const char* symbol;
        int ordered;
        CString unit, first, fraction, typed;
        int left;
    } kCases[] = {{"00005.HK", 4 * lot, "股", std::to_string(lot), "1", std::to_string(2 * lot), 2 * lot},
                  {"7501.TW", 4000, "张", "1", "0.5", "3", 1000},
                  {"7501.TW", 900, "股", "1", "0.5", "700", 200}};
    for (const auto& [symbol, ordered, unit, first, fraction, typed, left] : kCases) {
        SCOPED_TRACE(Format("%s %d", symbol, ordered));
        // 4000 is divisible by the lot of 1000 and is listed in lots; 900 is not and is listed in
        // shares, with ETT set to match.
        const bool isInLots = ordered % COrderUtil::GetLotSize(symbol) == 0;
        COrder sent = MakeOrder(symbol, Buy, ordered);
        sent.ETT = !isInLots;
        const CString refusal = COrderUtil::OrderCheckErrorString(OrderCheck::Fraction, sent);
        Send(sent);
        COrderModify less(&GetFrame(), QueryOrder(sent), AUTH_OPTION::ChangeVolume);
        const auto enterFraction = [&] {
            EXPECT_EQ(less.GetDlgItem(dialog::ModifyOrder::Value)->GetWindowText(), first);
            EXPECT_EQ(less.GetDlgItem(dialog::ModifyOrder::Unit)->GetWindowText(), unit);
            input::Type(fraction);
            input::PressKey(VK_RETURN);
        };
        const auto mend = [&] {
            EXPECT_EQ(less.GetDlgItem(dialog::ModifyOrder::Effect)->GetWindowText(), refusal);
            input::PressKey(VK_DOWN); // in place of what is refused
            input::Type(typed);
            input::PressKey(VK_RETURN);
        };
        ASSERT_EQ(input::Run(less, {enterFraction, mend}), DialogResult::Ok);
        COrder order = less.GetOrder();
        EXPECT_EQ(Send(order, AUTH_OPTION::ChangeVolume).trouble, "");
        EXPECT_EQ(QueryOrder(sent).GetOpenVol(), left);
        // Queried again, as the volume has just been reduced and the next change must start from
        // what is left.
        order = QueryOrder(sent);
        order.ChangeVol = 1;
        const CString trouble = Send(order, AUTH_OPTION::ChangeVolume).trouble;
        // One share is refused where the order is in lots and taken where it is in shares, so the
        // gate itself applies the unit of the order and does not leave it to the dialog.
        EXPECT_EQ(trouble.ends_with(refusal), isInLots) << trouble;
    }
}

TEST_F(Gate, TheChangeDialogTellsWhatIsLeftOfTheOrderNow)
{
    CTradeCenter& center = DealMgr()->GetTradeCenter();
    center.AddNotifyWnd(GetFrame().GetSafeHwnd()); // as a ladder does
    COrder sent = MakeOrder("2330.TW", Buy, 4000);
    Send(sent);
    const COrder listed = QueryOrder(sent);
    // Takes one lot off and returns only when the order centre knows it, since the dialog draws on
    // that and not on the answer to the sender.
    const auto reduceElsewhere = [&](int left) {
        COrder order = QueryOrder(sent);
        order.ChangeVol = 1000;
        Send(order, AUTH_OPTION::ChangeVolume);
        EXPECT_TRUE(Await([&] {
            const SharedOrder now = center.FindOrder(listed);
            return now && now->GetOpenVol() == left;
        }));
    };
    reduceElsewhere(3000); // and his list holds that back, as he has come to its button
    // Opened with the order as it was at 4000 although 3000 are left, so the first look must
    // already show 3张 from the order centre.
    COrderModify less(&GetFrame(), listed, AUTH_OPTION::ChangeVolume);
    const auto expect = [&](const CString& left, const CString& afterwards) {
        const CString state = less.GetDlgItem(dialog::ModifyOrder::State)->GetWindowText();
        EXPECT_EQ(state, Format(text::ModifyState, sent.OrderNo, "0张", left));
        const CString effect = less.GetDlgItem(dialog::ModifyOrder::Effect)->GetWindowText();
        EXPECT_EQ(effect, Format(text::ModifyLeft, afterwards));
    };
    // The first step checks the dialog as it opens, the second after a change behind its back. The
    // suggested reduction stays at one lot, so 3张 leaves 2张 and later 2张 leaves 1张.
    input::Run(less,
               {[&] { expect("3张", "2张"); },
                [&] { reduceElsewhere(2000), expect("2张", "1张"); },
                [&] { input::Close(less); }});
    center.RemoveNotifyWnd(GetFrame().GetSafeHwnd());
}

TEST_F(Gate, AConfirmationShowsWhatIsLeftOfTheOrderNow)
{
    // A cancellation shows the open volume alone, a reduction shows what is taken off and what
    // then remains. After one lot has gone elsewhere, 3张 becomes 2张, and the remainder of the
    // reduction falls from 2张 to 1张.
    for (const auto& [option, before, after] : {std::tuple(AUTH_OPTION::Cancel, CString("3张"), CString("2张")),
                                                {AUTH_OPTION::ChangeVolume,
                                                 Format(text::ConfirmReduction, "1张", "2张"),
                                                 Format(text::ConfirmReduction, "1张", "1张")}}) {
        COrder sent = MakeOrder("2330.TW", Buy, 3000);
        Send(sent);
        COrder order = QueryOrder(sent);
        order.ChangeVol = 1000;
        const auto reduceElsewhere = [&] {
            constexpr int kVolume = 2;
            // Held by reference from the start, as sending the other change might bring a
            // different window to the front before this one is closed.
            CWnd& confirmation = *GetActiveWindow();
            const CListCtrl& shown = *dynamic_cast<CDialog&>(confirmation).GetDlgItem(dialog::ConfirmOrders::Orders);
            EXPECT_EQ(shown.GetItemText(0, kVolume), before);
            COrder other = order;
            Send(other, AUTH_OPTION::ChangeVolume);
            EXPECT_TRUE(Await([&] { return shown.GetItemText(0, kVolume) == after; })) << shown.GetItemText(0, kVolume);
            input::Close(confirmation);
        };
        input::During({reduceElsewhere}, [&] {
            DealMgr()->SendOrder(
                {std::make_shared<COrder>(order)}, option, {.owner = &GetFrame(), .confirm = SendWay::Confirm::Always});
        });
    }
}

// Else the last one would go with it, which he wants to keep.
TEST_F(Gate, NothingIsTakenOffWhenLessIsLeftByTheTimeOfHisAnswer)
{
    COrder sent = MakeOrder("2330.TW", Buy, 3000);
    Send(sent);
    const auto order = std::make_shared<COrder>(QueryOrder(sent));
    // Taking 2000 off 3000 would leave one lot. The same reduction is made elsewhere first and
    // leaves 1000, so his own, agreed to afterwards, asks for more than there is.
    order->ChangeVol = 2000;
    const auto reduceElsewhere = [&] {
        COrder other = *order;
        Send(other, AUTH_OPTION::ChangeVolume);
        EXPECT_TRUE(Await([&] {
            const SharedOrder now = DealMgr()->GetTradeCenter().FindOrder(*order);
            return now && now->GetOpenVol() == 1000;
        }));
        // He agrees only once the order centre knows of the smaller volume. The check must
        // therefore be made again after the answer and not just before the question.
        input::PressKey(VK_RETURN);
    };
    const SendResult result = SendAsking({order}, {reduceElsewhere}, AUTH_OPTION::ChangeVolume);
    EXPECT_TRUE(result.trouble.ends_with(CString(text::CheckWrongReduction))) << result.trouble;
    EXPECT_EQ(QueryOrder(sent).GetOpenVol(), 1000);
}

TEST_F(Gate, TheChangeDialogSaysWhenNothingIsLeftToChange)
{
    for (const AUTH_OPTION option : {AUTH_OPTION::ChangeVolume, AUTH_OPTION::ChangePrice}) {
        COrder sent = MakeOrder("2330.TW", Buy, 3000);
        Send(sent);
        COrderModify dialog(&GetFrame(), QueryOrder(sent), option);
        const auto cancelElsewhere = [&] {
            COrder order = QueryOrder(sent);
            Send(order, AUTH_OPTION::Cancel);
            const CWnd& effect = *dialog.GetDlgItem(dialog::ModifyOrder::Effect);
            EXPECT_TRUE(Await([&] { return effect.GetWindowText() == CString(text::CheckNothingLeft); }))
                << effect.GetWindowText();
            // With the button disabled he can only leave the dialog, and its result is that of a
            // cancelled one.
            EXPECT_FALSE(dialog.GetDlgItem(dialog::ModifyOrder::Ok)->IsWindowEnabled());
            input::PressKey(VK_ESCAPE);
        };
        EXPECT_EQ(input::Run(dialog, {cancelElsewhere}), DialogResult::Cancel);
    }
}

TEST_F(Gate, TheChangeDialogNamesThePriceThatTheOrderHasNowAndDoesNotTakeItBack)
{
    COrder sent = MakeOrder("2330.TW", Buy, 1000);
    Send(sent);
    COrderModify other(&GetFrame(), QueryOrder(sent), AUTH_OPTION::ChangePrice);
    const auto changeElsewhere = [&] {
        COrder order = QueryOrder(sent);
        // One price step lower, sent by another hand while the dialog still has the price with
        // which it was opened.
        order.Price = StepPrice(order, -1);
        Send(order, AUTH_OPTION::ChangePrice);
        const CWnd& words = *other.GetDlgItem(dialog::ModifyOrder::Order);
        EXPECT_TRUE(Await([&] { return words.GetWindowText() == CTradeFormatUtil::FormatOrderString(order); }))
            << words.GetWindowText();
        // He has entered nothing, so agreeing must count as no change. If the old price were taken
        // for his entry, it would undo the change made elsewhere.
        input::PressKey(VK_RETURN); // he has left it as it was
    };
    EXPECT_EQ(input::Run(other, {changeElsewhere}), DialogResult::Cancel);
}

TEST_F(Gate, TheDetailOfAnOrderFollowsItsFills)
{
    COrder sent = MakeOrder("2330.TW", Buy, 1000);
    Send(sent);
    COrderDetailDlg detail(&GetFrame(), sent);
    const auto fill = [&] {
        COrder order = QueryOrder(sent);
        // A price at which the purchase is filled at once. The detail was opened before that, so
        // the fill must reach it while it is open.
        order.Price = COrderUtil::GetFitPrice(GetKey("2330.TW"), Buy);
        Send(order, AUTH_OPTION::ChangePrice);
        const CListCtrl& fills = *detail.GetDlgItem(dialog::OrderDetail::Fills);
        EXPECT_TRUE(Await([&] { return fills.GetItemCount() == 1; }));
        // A fill is shown with its time, the price and the volume in lots, here 1000 shares as 1张.
        EXPECT_EQ(ReadRow(fills, 0, 3), "10:00:00|" + CTradeFormatUtil::FormatPrice(order.Price) + "|1张");
        input::SavePicture(detail, "order-detail");
        input::Close(detail);
    };
    input::Run(detail, {fill});
}
} // namespace
