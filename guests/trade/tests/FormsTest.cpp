/*
 * Drives the forms in which a customer enters orders by simulated keys and clicks, and checks what
 * a form then shows, refuses or hands on. A window built for the tests holds a trade bar, records
 * the orders that the bar hands over and answers them at once or stays silent, according to its
 * flags. The fixture adds short ways to click, type and choose in the form that is active at that
 * moment, and a trader who logs in and out. Many rules concern what of one order may live on in
 * the next, and how soon a further press counts. Steps within a test build on the state that
 * earlier ones left, so their order matters.
 */
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Session.h"
#include "RvProxy/Market.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/Allocation.h"
#include "kyTrade/ContractDlg.h"
#include "kyTrade/LayoutBuilder.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/SafetyRules.h"
#include "kyTrade/TradeBar.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/SafetyLimits.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "trade/frame/QuoteTradeLink.h"
#include "trade/testing/TestTrader.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"

namespace
{
using enum CMiniTradeBase::Control;

// It takes what the bar gives, as a brokerage that answers at once.
class COwner : public CWnd
{
public:
    COwner()
    {
        // Both handlers are registered before the window and its bar exist, so that a wish or a
        // change of height reported while the bar is being created finds its receiver.
        On(WM_ORDERWISH, &COwner::OnWish);
        On(WM_TRADEBARCHANGED, &COwner::PlaceBar);
        Create({.rect = {0, 0, kWidth, 330}, .style = WS_POPUP | WS_VISIBLE});
        bar.TradeBarCreate(*this);
        SetForegroundWindow();
        input::Settle();
    }
    // The window goes while the members are still alive, since a destructor's body runs before
    // they are destroyed. Left to the base class, it would happen after the bar and both lists are
    // gone.
    ~COwner() override { DestroyWindow(); }

    static constexpr int kWidth = 1000;
    CKBTradeBar bar;
    // Holds each order as it came, copied before OnWish puts the answer into it. Declined and
    // unanswered orders are recorded too, so its size counts attempts to send and not successes.
    std::vector<COrder> orders;
    // Holds what went to the bucket. Unlike the orders above, these are stored after OnWish has
    // added the report flags and, unless he declines, the state that marks them as sent.
    std::vector<COrder> prepared;
    unsigned answer = 0; // as flags of a report
    // Withholds the report while the wish itself still counts as accepted. A test that sets it can
    // send the report later from the recorded order, and so decide what happens between the press
    // and the answer.
    bool isSilent = false;
    bool declines = false; // the customer, when he is asked

private:
    // Plays the brokerage for one order. The result tells the bar whether its wish was taken,
    // while the report goes back as a message to the window named in the order. With declines set,
    // a wish to send gives false and a report with Failure, whereas one for the bucket is still
    // taken.
    bool OnWish(OrderWish wish, COrder order)
    {
        if (wish == OrderWish::Send) orders.push_back(order);
        order.ReportFlags |= declines ? orderreport::Failure : answer;
        if (!declines) order.StateWord |= orderstate::Sent;
        // The report is sent from within the wish, so the form hears of the answer before its own
        // call for sending has returned. Tests that need the answer afterwards set isSilent.
        if (wish == OrderWish::Send && !isSilent) SendMessage(order.Form, WM_ORDERRESULTS({.orders = {order}}));
        else if (wish == OrderWish::ToBucket) prepared.push_back(std::move(order));
        return wish == OrderWish::ToBucket || !declines;
    }
    // The height that the bar needs depends on its width, so it is asked for anew whenever the bar
    // reports a change. The width stays that of the window.
    void PlaceBar() { bar.MoveWindow({0, 0, kWidth, bar.GetHeight(kWidth)}); }
};

// Since the window is a member, it is built after the trader in the base class and destroyed
// before it. The bar therefore lives wholly within the trader's lifetime.
class Forms : public testing::Test, public CTestTrader
{
protected:
    // Asks the bar each time, because another kind of deal may bring another form to the front. A
    // reference kept across ChangeTrade or SetOrder may belong to the form that was active before.
    CMiniTradeBase& GetForm() const { return *owner.bar.GetActiveTradeDlg(); }
    // Expects that the form has this control, as the pointer is followed unchecked. Where a form
    // may lack one, the tests call GetDlgItem themselves and test for null.
    CWnd& Get(CMiniTradeBase::Control id) const { return *GetForm().GetDlgItem(id); }
    void Click(CMiniTradeBase::Control id) const { input::Click(Get(id), {5, 5}); }
    // Empties the field before it types, so what stood there cannot mix with the new text. With an
    // empty text it only clears the field, which many tests use. The focus stays in the field, so
    // a key pressed next goes there.
    void Enter(CMiniTradeBase::Control id, const CString& text) const
    {
        Get(id).SetWindowText({});
        Get(id).SetFocus();
        input::Type(text);
    }
    // Chooses by key in a list that has the focus: VK_HOME takes the first entry, VK_END the last,
    // and VK_UP or VK_DOWN the neighbour of the present one. The result of an arrow therefore
    // depends on the entry that stands there.
    void Choose(CMiniTradeBase::Control box, int key) const
    {
        Get(box).SetFocus();
        input::PressKey(key);
    }
    // Leaves one customer between the log-out and the log-in, unlike tests that call LogIn twice
    // to have the accounts of two. Naming the same customer again is a plain log-out and return.
    void ChangeTo(const char* customer)
    {
        LogOut();
        LogIn(customer);
        DealMgr()->SaveTradeSetting(); // of which all forms hear
    }
    COwner owner;
};

// Puts one fault at a time into an otherwise sound form. Each must be named by its own reason and
// lead the focus back to the field where it stands, and no order may leave until the last fault is
// mended.
TEST_F(Forms, WhatIsTypedIsHandedOnOnceAndEachFaultIsRefusedAtItsField)
{
    const CString price = CTradeFormatUtil::FormatPrice(GetRestingPrice("2330.TW", Lm_BS::Buy));
    // Each row gives the field, the wrong text, the reason expected and the text that mends it.
    // The rows go from code to price to volume, so everything before the field under test is
    // already right and cannot be named first.
    const std::tuple<CMiniTradeBase::Control, CString, CString, CString> faults[] = {
        {Symbol, "", text::CheckNoSymbol, "2330"},
        {Symbol, "TSE", text::CheckUnknownSymbol, "2330"},
        {Symbol, "7501", text::CheckWrongMarket, "2330"},
        {Price, "58,5", text::CheckNotANumber, price},
        {Price, "1e3", text::CheckNotANumber, price},
        {Price, ".5.", text::CheckNotANumber, price},
        {Price, "", text::CheckNoPrice, price},
        {Volume, "1.5", text::CheckFraction, "2"},
        {Volume, "0050", text::CheckNotANumber, "2"}, // the code of his next order
        {Volume, "99999999999", Format(text::CheckTooLarge, "499张"), "2"},
    };
    for (const auto& [field, wrong, reason, right] : faults) {
        Enter(field, wrong);
        // The button needs its class name here: in the body of a test plain Send is the function
        // of the trader, which as a member is found before the enumerator.
        Click(CMiniTradeBase::Send);
        EXPECT_EQ(GetForm().GetTrouble(), reason) << wrong;
        EXPECT_TRUE(Get(field).HasFocus()) << wrong;
        Enter(field, right);
    }
    // The last row left the focus in the volume, so Enter is meant for the whole form. Code, price
    // and volume are right by now, and only the side is still missing.
    input::PressKey(VK_RETURN);
    EXPECT_EQ(GetForm().GetTrouble(), CString(text::CheckNoSide));
    ASSERT_TRUE(owner.orders.empty());

    DealMgr()->GetTradeSetting().m_dwStockOrderFlags = 0; // nothing is cleared
    // This is F2, which sets the side and the credit in one press. The order checked below is
    // therefore a purchase on margin, though neither was chosen in the form itself.
    input::PressKey(VK_F1 + 1);
    input::SavePicture(owner.bar, "trade-bar");
    auto& send = dynamic_cast<CButton&>(Get(CMiniTradeBase::Send));
    send.SetFocus();
    {
        // Both clicks fall within the time of a hurried customer, so the second one counts as part
        // of a double click. As nothing is cleared, the form would otherwise be ready to send the
        // same order again.
        const input::Hurry customer;
        send.Click();
        send.Click();
    }
    ASSERT_EQ(owner.orders.size(), 1U);
    // The 2 that mended the volume means lots, and 2 lots of 1000 shares give the 2000 expected
    // here. The recorded order is then handed to the trader, who must find nothing wrong with it
    // either.
    COrder& order = owner.orders[0];
    EXPECT_EQ(std::tuple(order.ProdID, order.BS, order.OT, order.Vol, order.Price, order.DealAcc),
              std::tuple("2330.TW", Lm_BS::Buy, Lm_OT::Margin, 2000, ToDouble(price), house::kGuestTradingAccount));
    EXPECT_EQ(CTestTrader::Send(order).trouble, "");
}

// Since nothing is cleared, the form is complete after each order and only the rule for double
// clicks can hold back the second press. It holds for the mouse and for Enter, and also where the
// first order was refused.
TEST_F(Forms, TheSecondPressOfADoubleClickSendsNothingAlsoWhenItHasWaitedForTheProgram)
{
    DealMgr()->GetTradeSetting().m_dwStockOrderFlags = 0; // nothing is cleared
    GetForm().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
    const auto click = [this] { Click(CMiniTradeBase::Send); };
    const auto enter = [] { input::PressKey(VK_RETURN); };
    std::size_t sent = 0;
    // The first pair spells out its type because the list takes its element type from it. A click
    // and an Enter are lambdas of different types, and the function wrapper gives them a common
    // one.
    for (const auto& [press, answer] : {std::pair(std::function<void()>(click), orderreport::Failure), // not yet read
                                        {click, 0U},
                                        {enter, 0U}}) {
        owner.answer = answer;
        press();
        EXPECT_EQ(owner.orders.size(), ++sent);
        {
            // The program stands still while the second press is made, so the press is dealt with
            // late. It must be judged by when he pressed and not by when the form gets round to
            // it, or it would send once more.
            const input::Standstill program(5'000);
            press();
        }
        EXPECT_EQ(owner.orders.size(), sent);
    }
}

// Tells a deliberate second order from a press made too early. The first order takes the program a
// long time; a press made after its answer sends another, while one made before the answer is
// dropped with a reason that he can read.
TEST_F(Forms, OnceAnOrderIsAnsweredTheNextPressSendsAnotherOneAndAnEarlierOneIsNotLostInSilence)
{
    constexpr int kAnswer = 10'000;
    DealMgr()->GetTradeSetting().m_dwStockOrderFlags = 0; // nothing is cleared
    // In the first row the second press is fresh, and 2 orders leave without trouble. In the
    // second row it is 5'000 old and the first took 10'000, so it falls before the answer: 1 order
    // leaves, and the form says that it was not sent again.
    for (const auto& [ago, sent, trouble] :
         {std::tuple(0, 2U, CString()), {5'000, 1U, CString(text::FormNotSentAgain)}}) {
        owner.orders.clear();
        GetForm().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
        const auto press = [this](int delay) {
            const input::Standstill program(delay);
            Click(CMiniTradeBase::Send);
        };
        press(kAnswer);
        press(ago);
        EXPECT_EQ(std::pair(owner.orders.size(), GetForm().GetTrouble()), std::pair(std::size_t{sent}, trouble)) << ago;
    }
}

// Separates what was done from what was only tried. An order that he declined, or one that went
// the other way, does not hold back the next press; the same action repeated behind a completed
// one does.
TEST_F(Forms, OnlyWhatWasDoneHoldsBackTheSameOnceMore)
{
    constexpr int kLongAgo = 7'200'000; // so that the next press is no part of a double click
    owner.bar.OfferBucket(true);
    DealMgr()->GetTradeSetting().m_dwStockOrderFlags = 0; // nothing is cleared
    const CString refused = text::FormNotSentAgain;
    using Form = CMiniTradeBase;
    // Each row gives the first button, whether he declines, the second button and the reason
    // expected. Only Send behind a completed Send and ToBucket behind a completed ToBucket are
    // refused. Send behind ToBucket, or the reverse, is another deed with the same order.
    const std::tuple<Form::Control, bool, Form::Control, CString> cases[] = {
        {Form::Send, true, ToBucket, ""},
        {Form::Send, true, Form::Send, ""},
        {Form::Send, false, ToBucket, ""},
        {Form::Send, false, Form::Send, refused},
        {ToBucket, false, Form::Send, ""},
        {ToBucket, false, ToBucket, refused},
    };
    for (const auto& [first, declines, second, trouble] : cases) {
        SCOPED_TRACE(Format("%d %d %d", static_cast<int>(first), static_cast<int>(declines), static_cast<int>(second)));
        owner.orders.clear(), owner.prepared.clear();
        owner.declines = declines;
        GetForm().SetOrder(MakeOrder("2303.TW", Lm_BS::Buy, 2000));
        {
            const input::Standstill program(kLongAgo);
            Click(first);
        }
        input::Hurry customer;
        // The short pause lets the second click come as a separate one, yet soon enough for the
        // form to ask whether he means the same order again.
        customer.Wait(0.8);
        Click(second);
        EXPECT_EQ(GetForm().GetTrouble(), trouble);
        // The owner records declined orders as well, so two presses that both get through give 2
        // in the two lists together, whichever list each went to. A press that the form holds back
        // reaches neither and leaves 1.
        EXPECT_EQ(owner.orders.size() + owner.prepared.size(), trouble.empty() ? 2U : 1U);
    }
}

// Types the same name in simplified and in traditional characters. The order must carry the
// product's code as soon as the name is complete, without Enter.
TEST_F(Forms, AProductIsFoundByItsNameInEitherChineseScript)
{
    for (const char* const name : {"磐弦电", "磐弦電"}) {
        Get(Symbol).SetWindowText({});
        Click(Symbol); // which lets the input method in
        input::Type(name);
        EXPECT_EQ(GetForm().GetOrder().ProdID, "2317.TW") << name;
    }
}

TEST_F(Forms, HeMayCountTheVolumeBeforeHeNamesAProductButNotThePrice)
{
    Enter(Symbol, "");
    // Each row gives the kind of deal, the button, the number before and the number after. The
    // third shows the lower end: from 1 a step down stays at 1, so the buttons cannot lead to an
    // order for nothing.
    const std::tuple<Lm_DEAL, CMiniTradeBase::Control, CString, CString> cases[] = {
        {Lm_DEAL::Stock, VolumeUp, "5", "6"},
        {Lm_DEAL::Stock, VolumeDown, "5", "4"},
        {Lm_DEAL::Stock, VolumeDown, "1", "1"},
        {Lm_DEAL::Futures, VolumeUp, "5", "6"},
    };
    for (const auto& [deal, button, before, after] : cases) {
        ASSERT_TRUE(owner.bar.ChangeTrade(deal));
        ASSERT_EQ(GetForm().GetOrder().ProdID, "");
        Enter(Volume, before);
        Click(button);
        EXPECT_EQ(Get(Volume).GetWindowText(), after);
        // A step in price depends on the product, so both buttons stay disabled without one. The
        // test ends with a code typed, after which both must work.
        EXPECT_FALSE(Get(PriceUp).IsWindowEnabled() || Get(PriceDown).IsWindowEnabled());
    }
    ASSERT_TRUE(owner.bar.ChangeTrade(Lm_DEAL::Stock));
    Enter(Symbol, "2330");
    EXPECT_TRUE(Get(PriceUp).IsWindowEnabled() && Get(PriceDown).IsWindowEnabled());
}

// Behind the click the refused 300 and his 500 were 300,500.
TEST_F(Forms, ANumberThatWasRefusedGivesWayToTheNextOneAlsoBehindAClick)
{
    GetForm().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
    Enter(Volume, "1.5");
    input::PressKey(VK_RETURN);
    // The click lands 4 pixels from the right edge, behind the last figure, where a caret would
    // normally be put for adding to the text. The refused 1.5 would become 1.53, but it has to
    // give way to the new 3 as a whole.
    input::Click(Get(Volume), {Get(Volume).GetClientRect().Width() - 4, 5});
    input::Type("3");
    EXPECT_EQ(Get(Volume).GetWindowText(), "3");
}

// A number made by a step is only a proposal, so the next figure replaces it. The same goes for
// the buttons and for the arrow keys, in the price as in the volume.
TEST_F(Forms, WhatHeTypesBehindAStepOfANumberReplacesThat)
{
    GetForm().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
    for (const auto& [button, field] :
         {std::pair(PriceUp, Price), {PriceDown, Price}, {VolumeUp, Volume}, {VolumeDown, Volume}}) {
        // The focus starts in another field, so it is the button that has to bring the keyboard to
        // the number it has changed. Without that the 7 would go into the code.
        GetForm().GoTo(Symbol);
        Click(button);
        input::Type("7");
        EXPECT_EQ(Get(field).GetWindowText(), "7") << button;
        input::PressKey(VK_UP);
        input::Type("7");
        EXPECT_EQ(Get(field).GetWindowText(), "7") << button;
    }
    // A text that is no number cannot be stepped. The arrow leaves it as it is, so he can see and
    // mend his own error.
    Enter(Price, "37.9.1");
    input::PressKey(VK_DOWN);
    EXPECT_EQ(Get(Price).GetWindowText(), "37.9.1") << "the market's would stand there";
    // The last round of the loop left 7 in the volume. One click on VolumeUp makes 8 of it, which
    // are the 8000 shares expected below, while the price is the 7 typed here.
    Enter(Price, "7");
    Click(VolumeUp);
    input::PressKey(VK_RETURN);
    ASSERT_EQ(owner.orders.size(), 1U);
    EXPECT_EQ(std::pair(owner.orders[0].Price, owner.orders[0].Vol), std::pair(7.0, 8000));
}

// After a click its button keeps the focus, and Enter would press it once more.
TEST_F(Forms, EnterDoesWhatStandsOnAButtonThatIsMarkedForIt)
{
    owner.bar.OfferBucket(true);
    const COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    using Form = CMiniTradeBase;
    // Each row gives the button, whether the focus changes its look, how many orders are sent and
    // prepared by Enter, and the side afterwards. Search is not marked and Enter does not press
    // it; the other three are marked and do what they say.
    const std::tuple<Form::Control, bool, std::size_t, std::size_t, Lm_BS> cases[] = {
        {Form::Search, false, 0, 0, Lm_BS::Buy},
        {Form::Sell, true, 0, 0, Lm_BS::Sell},
        {Form::ToBucket, true, 0, 1, Lm_BS::Buy},
        {Form::Send, true, 1, 0, Lm_BS::Buy},
    };
    DealMgr()->GetTradeSetting().m_dwStockOrderFlags = 0; // nothing is cleared
    for (const auto& [id, isMarked, sent, prepared, side] : cases) {
        GetForm().SetOrder(order);
        // Draws the button into memory and returns the picture as the bytes of a file, so two
        // looks can be compared as texts. The reference to the button is taken once, when the
        // lambda is made.
        const auto getLook = [&button = Get(id)] {
            CMemDC dc(button.GetClientRect().Size());
            button.DrawTo(dc);
            return CBitmap(dc, button.GetClientRect()).ToFile("BMP");
        };
        // The usual look has to be taken while another field has the focus. Only then can a
        // difference come from the mark on the button.
        Get(Price).SetFocus();
        const CString usual = getLook();
        Get(id).SetFocus();
        EXPECT_EQ(getLook() != usual, isMarked) << id;
        input::PressKey(VK_RETURN);
        EXPECT_EQ(std::tuple(owner.orders.size(), owner.prepared.size(), GetForm().GetOrder().BS),
                  std::tuple(sent, prepared, side))
            << id;
        // Where Enter sent or prepared nothing, it leads on to the price, as it does from other
        // places in the form. That holds for Search and also for Sell, which has only changed the
        // side.
        EXPECT_EQ(Get(Price).HasFocus(), sent + prepared == 0) << id;
        owner.orders.clear();
        owner.prepared.clear();
    }
}

// As on a page with large letters: nothing is cut off, and he reads why an order does not leave.
TEST_F(Forms, ASmallPlaceHasEachButtonAndEachReason)
{
    const CRect place{0, 0, 220, 260};
    // This form stands beside the one in the bar, in a place of its own, and is made without
    // naming a shape. It is destroyed by hand at the end, before its smart pointer lets go of it.
    const std::unique_ptr<CMiniTradeBase> form = CCreateMiniDialog::CreateMiniDlg(owner, Lm_DEAL::Stock);
    form->MoveWindow(place);
    form->ShowWindow(true);
    for (const CWnd* const control : form->GetChildren()) {
        // Rectangles of controls come in screen coordinates. Moving them by the negative position
        // of the form's own corner makes them comparable with the place, which begins at 0, 0. A
        // control is wholly inside when cutting it to the place changes nothing.
        const CRect rect = control->GetWindowRect().Offset(CPoint{} - form->ClientToScreen({}));
        EXPECT_TRUE(!control->IsWindowVisible() || Intersect(rect, place) == rect) << control->GetDlgCtrlID();
    }
    // Counts the pixels in the colour of an error, as a way to see whether a reason is really
    // drawn and not merely stored. An exact match is enough, since a single such pixel makes the
    // difference below.
    const auto countRed = [&form, &place] {
        CMemDC dc(place.Size());
        form->DrawTo(dc);
        const CBitmap picture(dc, place);
        int count = 0;
        for (int y = 0; y < place.bottom; ++y)
            for (int x = 0; x < place.right; ++x)
                count += picture.GetPixel({x, y}) == GetColor(ColorIndexVaz::FormError);
        return count;
    };
    // The count has to be zero before the order is read, or red that belongs to the form itself
    // would pass for the reason. Reading the empty form then fails, and the reason must show up in
    // the small place.
    EXPECT_EQ(countRed(), 0);
    EXPECT_FALSE(form->ReadOrder());
    input::SavePicture(*form, "order-form-small");
    EXPECT_GT(countRed(), 0);
    form->DestroyWindow();
}

// Ctrl+F6 leads out of the bar.
TEST_F(Forms, FunctionKeysChooseASideOnlyByThemselves)
{
    // These are F4 and F6, which by themselves take a side back or choose a sale on margin. Held
    // with Alt or Ctrl they belong to Windows, so here they must leave the side and the focus as
    // they were.
    constexpr int kNoSide = VK_F1 + 3, kSellOnMargin = VK_F1 + 5;
    GetForm().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
    Get(Price).SetFocus();
    for (const auto& [key, held] : {std::pair{kSellOnMargin, Keys{.control = true}}, {kNoSide, Keys{.alt = true}}}) {
        input::PressKey(key, held);
        EXPECT_EQ(GetForm().GetOrder().BS, Lm_BS::Buy) << key;
        EXPECT_TRUE(Get(Price).HasFocus()) << key;
    }
}

// The form for futures comes back with the sale that was set in it before. A click on Buy right
// after the change must win over that, even though he is quick and the form has only just
// appeared.
TEST_F(Forms, TheSideThatHeChoosesAtOnceIsTheOne)
{
    ASSERT_TRUE(owner.bar.ChangeTrade(Lm_DEAL::Futures));
    GetForm().SetSide(Lm_BS::Sell);
    ASSERT_TRUE(owner.bar.ChangeTrade(Lm_DEAL::Stock));
    const input::Hurry customer;
    ASSERT_TRUE(owner.bar.ChangeTrade(Lm_DEAL::Futures));
    input::Settle();
    Click(Buy);
    EXPECT_EQ(GetForm().GetOrder().BS, Lm_BS::Buy);
}

// In both groups of keys the first leaves the offset to his default, the second opens and the
// third closes: F1 to F3 for purchases, F5 to F7 for sales. F4 takes side and offset back
// together.
TEST_F(Forms, FunctionKeysOpenOrCloseFuturesOrLeaveThatToHisDefault)
{
    constexpr int kNoSide = VK_F1 + 3;
    CTradeSafeSetting& limits = DealMgr()->GetTradeSetting().m_SafeSetting;
    // The preset concerns futures only. That is why the loop expects DayTrade as the usual offset
    // there but Automatic for options, with the same settings in force.
    limits.futuresLimits = CTradeSafeSetting::DefaultOffset;
    limits.futuresDetails = CTradeSafeSetting::DayTrade;
    using enum Lm_OFFSET;
    for (const auto& [deal, usual] : {std::pair(Lm_DEAL::Futures, DayTrade), {Lm_DEAL::Option, Automatic}}) {
        ASSERT_TRUE(owner.bar.ChangeTrade(deal));
        // Each group is walked through as 0, 1, 2 and 0 again. The last step shows that the plain
        // key gives the default also behind a key that chose to close, and not only in a fresh
        // form.
        for (const int first : {VK_F1, VK_F1 + 4}) {
            for (const auto& [key, offset] : {std::pair(0, usual), {1, New}, {2, Close}, {0, usual}}) {
                owner.bar.TakeKey({.code = first + key});
                EXPECT_EQ(GetForm().GetOrder().Offset, offset) << first + key;
                owner.bar.TakeKey({.code = kNoSide});
                EXPECT_EQ(GetForm().GetOrder().Offset, usual) << "taken back";
            }
        }
    }
}

// A preset for the offset is read when a product is named, or when the settings are stored while a
// product stands there. Once he has chosen an offset himself, neither of them changes it.
TEST_F(Forms, ANewPresetForFuturesIsForHisNextOrderUnlessHeHasChosenOtherwise)
{
    CTradeSafeSetting& limits = DealMgr()->GetTradeSetting().m_SafeSetting;
    limits.futuresLimits = CTradeSafeSetting::DefaultOffset;
    limits.futuresDetails = CTradeSafeSetting::DayTrade;
    ASSERT_TRUE(owner.bar.ChangeTrade(Lm_DEAL::Futures));
    const auto getNext = [this](const CString& symbol) {
        Enter(CMiniTradeBase::Symbol, symbol);
        return GetForm().GetOrder().Offset;
    };
    EXPECT_EQ(getNext("TXFN01"), Lm_OFFSET::DayTrade);
    // The setting is changed here without being stored, so the product now in the form may keep
    // what it has. Only the next code has to follow the new preset.
    limits.futuresDetails = CTradeSafeSetting::Automatic;
    EXPECT_EQ(getNext("MXFN01"), Lm_OFFSET::Automatic);
    limits.futuresDetails = CTradeSafeSetting::DayTrade;
    DealMgr()->SaveTradeSetting(); // as its dialog does, while a ladder's product stays
    EXPECT_EQ(GetForm().GetOrder().Offset, Lm_OFFSET::DayTrade);
    // From here on the offset is his own. The new code, which above brought in the preset, must
    // now leave New alone although DayTrade is still the preset.
    GetForm().SetOffset(Lm_OFFSET::New);
    EXPECT_EQ(getNext("TXFN01"), Lm_OFFSET::New);
}

// A key that is held down repeats by itself. The bar has to take such a repeat, as true tells, so
// that it goes nowhere else, but the side may change only on a press of its own.
TEST_F(Forms, TheKeyThatLedHimHereChoosesNoSideWhileHeHoldsIt)
{
    constexpr int kSellOnMargin = VK_F1 + 5;
    Get(CMiniTradeBase::Symbol).SetFocus();
    const Lm_BS before = GetForm().GetOrder().BS;
    EXPECT_TRUE(owner.bar.TakeKey({.code = kSellOnMargin, .isRepeated = true}));
    EXPECT_EQ(GetForm().GetOrder().BS, before);
    EXPECT_TRUE(owner.bar.TakeKey({.code = kSellOnMargin}));
    EXPECT_EQ(GetForm().GetOrder().BS, Lm_BS::Sell);
}

// He would order another stock, or at 21.5100.
TEST_F(Forms, WhatHeTypesIsForTheFieldWhoseNameHeHasClickedAndBesideThemForNone)
{
    using enum CMiniTradeBase::Shape;
    // The bar is hidden, as the forms of this test are made one by one without it and take its
    // place in the window.
    owner.bar.ShowWindow(false);
    for (const Lm_DEAL deal : {Lm_DEAL::Overseas, Lm_DEAL::Stock, Lm_DEAL::FuturesM, Lm_DEAL::OptionM}) {
        for (const auto& [shape, width] : {std::pair(Bar, COwner::kWidth), {Column, 270}, {Ladder, 400}}) {
            SCOPED_TRACE(Format("deal %d, shape %d", static_cast<int>(deal), static_cast<int>(shape)));
            const auto form = CCreateMiniDialog::CreateMiniDlg(owner, deal, shape);
            form->MoveWindow({0, 0, width, 330});
            // Gives the place of a control in the coordinates of its form, because the clicks
            // below are aimed at the form itself and not at the control.
            const auto findPlace = [&form](const CWnd& control) {
                return control.GetWindowRect().Offset(CPoint{} - form->ClientToScreen({}));
            };
            // Collects the texts of those fields that this form has, so that a comparison before
            // and after covers them all. A form for a single product has no second code, and it is
            // left out.
            const auto list = [&form] {
                std::vector<CString> texts;
                for (const CMiniTradeBase::Control field : {Symbol, Symbol2, Price, Volume})
                    if (const CWnd* const edit = form->GetDlgItem(field)) texts.push_back(edit->GetWindowText());
                return texts;
            };
            // Pairs each field with the control before which its name is drawn. For the price that
            // is the list of price types, which stands between the name and the field, so a click
            // beside the field itself would miss the name.
            for (const auto& [field, behindName] :
                 {std::pair(Symbol, Symbol), {Symbol2, Symbol2}, {Price, PriceType}, {Volume, Volume}}) {
                CWnd* const edit = form->GetDlgItem(field);
                if (!edit) continue;
                edit->SetWindowText("21.5");
                // The focus starts in another field, otherwise the typed 22 could arrive without
                // the click on the name having done anything. It must also replace the 21.5 as a
                // whole and not be added to it.
                form->GoTo(field == Symbol ? Volume : Symbol);
                const CRect place = findPlace(*form->GetDlgItem(behindName));
                input::Click(*form, {place.left - 6, place.CenterPoint().y});
                input::Type("22");
                EXPECT_EQ(edit->GetWindowText(), "22") << field;
            }
            CWnd& disabled = *form->GetDlgItem(Symbol);
            // On Windows a click on a disabled control goes to the window beneath it, so the form
            // is the one that sees it. It has to be treated like the bare ground in the corner,
            // although it lies on a field.
            disabled.EnableWindow(false);
            for (const CPoint ground : {CPoint{2, 2}, findPlace(disabled).CenterPoint()}) {
                form->GoTo(Volume);
                const std::vector<CString> before = list();
                input::Click(*form, ground);
                input::Type("100");
                // After a click on the ground the keyboard belongs to no field. Figures, a
                // backspace and several Enters must then change no text, and above all send
                // nothing, which the check at the end of the test covers for every form.
                for (const int key : {VK_BACK, VK_RETURN, VK_RETURN, VK_RETURN})
                    input::PressKey(key);
                EXPECT_EQ(list(), before);
            }
            form->DestroyWindow();
        }
    }
    EXPECT_TRUE(owner.orders.empty());
}

// Enter behind a complete first code leads to the second one. An unknown code keeps the focus
// where it is, and the second code that fits leads on, so a pair can be typed without the mouse.
TEST_F(Forms, EnterLeadsFromOneContractToTheOther)
{
    ASSERT_TRUE(owner.bar.ChangeTrade(Lm_DEAL::FuturesM));
    // The given name stands for whichever contract is the nearest, or the next, at the moment. The
    // key knows the real code, from which the market behind the last dot is cut off, as he would
    // not type it.
    const auto getCode = [this](const char* id) {
        const CString symbol = GetKey(id).GetReadID();
        return symbol.substr(0, symbol.rfind('.'));
    };
    const CString near = getCode("FIMTXN*1.TF"), far = getCode("FIMTXN*2.TF");
    Get(Symbol).SetFocus();
    for (const CString& typed : {near, CString("XXX"), far}) {
        input::Type(typed);
        input::PressKey(VK_RETURN);
        // Trace: the near code moves the focus to the second field; XXX is unknown and leaves it
        // there; the far code completes the pair and the focus goes on. It is in the second field
        // after each text but the last.
        EXPECT_EQ(Get(Symbol2).HasFocus(), typed != far) << typed;
    }
    const auto [first, second] = COrderUtil::GetLegs(GetForm().GetOrder());
    EXPECT_EQ(std::pair(first.symbol, second.symbol), std::pair(near + ".TF", far + ".TF"));
}

// Whichever leg he names first, his limit means what the pair costs.
TEST_F(Forms, APairHasOnePriceWhicheverLegHeNamesFirst)
{
    // The options arrive by themselves after the start, so the test waits until their list is
    // there. Everything below follows pointers into that list unchecked.
    ASSERT_TRUE(Await([] { return StockMgr()->arrOption.LookupFromTargetID("TXO00.TF") != nullptr; }));
    const auto& months = StockMgr()->arrOption.LookupFromTargetID("TXO00.TF")->months;
    const std::vector<double> strikes = months[0].GetStrikes();
    const std::size_t middle = strikes.size() / 2;
    // Looks up a contract by the place of its strike in the sorted list, not by the strike itself.
    // The places middle and middle + 2 need a list that reaches two strikes beyond its middle.
    const auto find = [&](std::size_t strike, bool isCall, int month = 0) {
        return months[month].GetOptSymbolInfo(strikes[strike], isCall)->symbol;
    };
    using enum Lm_BS;
    const struct {
        // The leg that the form has to put second is called dear here. Of two calls it is the one
        // with the lower strike, of two puts the one with the higher, at the same strike the later
        // month, and of a put and a call the call.
        CString cheap, dear;
    } pairs[] = {{find(middle + 2, true), find(middle, true)},
                 {find(middle, false), find(middle + 2, true)},
                 {find(middle, false), find(middle + 2, false)},
                 {find(middle, true), find(middle, true, 1)}};
    for (const auto& [cheap, dear] : pairs) {
        SCOPED_TRACE(cheap + " " + dear);
        // What the pair costs is the dear leg less the cheap one. If the dear one can be bought
        // for 52 and the cheap one sold for 20, buying the pair costs 32. For selling it, both
        // legs are taken the other way round.
        const double ask = COrderUtil::GetFitPrice(GetKey(dear), Buy) - COrderUtil::GetFitPrice(GetKey(cheap), Sell);
        const double bid = COrderUtil::GetFitPrice(GetKey(dear), Sell) - COrderUtil::GetFitPrice(GetKey(cheap), Buy);
        for (const bool isDearFirst : {false, true}) {
            for (const Lm_BS side : {Buy, Sell}) { // of the dear one
                COrder order = MakeOrder(isDearFirst ? dear : cheap, side, 1);
                order.DealType = GetDealType(order.TT = Lm_TT::OptionCombination);
                order.ProdID2 = isDearFirst ? cheap : dear;
                // The given side is that of the dear leg, so it goes to the first leg only if that
                // is the dear one. The second leg always gets the opposite, as the two must differ
                // for a price that is a difference.
                order.BS1 = isDearFirst ? side : GetOpposite(side);
                order.BS = order.BS2 = GetOpposite(order.BS1);
                // Without a price of its own the order lets the form offer one. That is what the
                // test compares with the sums worked out above.
                order.Price = 0;
                ASSERT_TRUE(owner.bar.SetOrder(order));
                const COrder shown = GetForm().GetOrder();
                // Whichever leg came first, the form shows the cheap one first and each leg keeps
                // its own side. Without this, the same price could stand for a cost in one order
                // and for a gain in the other.
                EXPECT_EQ(std::tuple(shown.ProdID, shown.BS1, shown.ProdID2, shown.BS2),
                          std::tuple(cheap, GetOpposite(side), dear, side));
                EXPECT_DOUBLE_EQ(shown.Price, side == Buy ? ask : bid);
                const CString told = Format(text::FormPairPrice, CTradeFormatUtil::FormatPrice(shown.Price));
                EXPECT_GE(Find(GetForm().GetQuoteText(), told), 0) << GetForm().GetQuoteText();
            }
        }
    }
    EXPECT_EQ(GetForm().GetOrder().Cond, Lm_COND::IOC) << "as in a list, and at the gate";
    // He types the legs the other way round, and then the price that he has read, before he chooses what to buy.
    GetForm().SetOrder({.DealType = Lm_DEAL::OptionM, .TT = Lm_TT::OptionCombination});
    // The legs are typed with the dear one first, while neither has a side and so nothing shows
    // which of them is to be bought. The form can put them in order only later, and the 100 typed
    // meanwhile must survive that exchange.
    Enter(Symbol, pairs[0].dear.substr(0, pairs[0].dear.rfind('.')));
    Enter(Symbol2, pairs[0].cheap.substr(0, pairs[0].cheap.rfind('.')));
    Enter(Price, "100");
    for (const CMiniTradeBase::Control side : {LegSide, LegSide2})
        Choose(side, side == LegSide ? VK_HOME : VK_END);
    const COrder typed = GetForm().GetOrder();
    EXPECT_EQ(std::tuple(typed.ProdID, typed.ProdID2, typed.Price), std::tuple(pairs[0].cheap, pairs[0].dear, 100.0));

    Enter(Volume, "1");
    input::PressKey(VK_RETURN);
    ASSERT_EQ(owner.orders.size(), 1U);
    // An order that has left takes its price and the sides of its legs along. The sides chosen
    // next bring a fresh price, so none of the old one can slip into another pair.
    EXPECT_EQ(Get(Price).GetWindowText(), "");
    EXPECT_EQ(GetForm().GetOrder().BS1, None) << "as in all forms";
    for (const CMiniTradeBase::Control side : {LegSide, LegSide2}) {
        Get(side).SetFocus();
        input::PressKey(side == LegSide ? VK_HOME : VK_END);
    }
    EXPECT_NE(Get(Price).GetWindowText(), "") << "another side is offered a price, as in all forms";
}

// He would buy for 600 what is worth 8.
TEST_F(Forms, WhatHeTypesForTheSumOfTwoOptionsIsNoLimitForTheirDifference)
{
    // With both legs bought the price is the sum of two premiums; with one bought and one sold it
    // is their difference. A number typed for the one is far off for the other, so it must not
    // outlive the change of a side.
    ASSERT_TRUE(Await([] { return StockMgr()->arrOption.LookupFromTargetID("TXO00.TF") != nullptr; }));
    const auto& month = StockMgr()->arrOption.LookupFromTargetID("TXO00.TF")->months[0];
    const std::vector<double> strikes = month.GetStrikes();
    COrder pair = MakeOrder(month.GetOptSymbolInfo(strikes[strikes.size() / 2 + 1], true)->symbol, Lm_BS::Buy, 1);
    pair.DealType = GetDealType(pair.TT = Lm_TT::OptionCombination);
    pair.ProdID2 = month.GetOptSymbolInfo(strikes[strikes.size() / 2], true)->symbol;
    pair.BS1 = pair.BS2 = Lm_BS::Buy;
    // Both results are dropped, as the calls matter only for what they bring about. The fitting
    // price compared below rests on the quotes of both legs.
    GetKey(pair.ProdID), GetKey(pair.ProdID2);
    pair.Price = 600;
    ASSERT_TRUE(owner.bar.SetOrder(pair));
    for (const int side : {VK_END, VK_HOME, VK_END}) { // the second leg is sold, bought and sold
        // Each round turns the second leg, and so changes between sum and difference. The form has
        // to drop the 600 and offer the price that fits the new pair; typing 600 again then sets
        // up the next round.
        Choose(LegSide2, side);
        const COrder turned = GetForm().GetOrder();
        EXPECT_EQ(turned.BS1 == turned.BS2, side == VK_HOME);
        EXPECT_EQ(turned.Price, GetFitPrice(turned));
        Enter(Price, "600");
    }
}

// Types the same two months in either order, with the same side, price and volume. The whole
// orders are compared as texts, so legs, sides and every other term that is written out must
// agree.
TEST_F(Forms, WhoBuysAPairOfFuturesBuysTheLaterMonthWhicheverHeNamesFirst)
{
    ASSERT_TRUE(owner.bar.ChangeTrade(Lm_DEAL::FuturesM));
    std::vector<CString> orders;
    for (const auto& [first, second] : {std::pair("MXF01", "MXF02"), {"MXF02", "MXF01"}}) {
        Enter(Symbol, first);
        Enter(Symbol2, second);
        Click(Buy);
        Enter(Price, "3");
        Enter(Volume, "1");
        orders.push_back(GetForm().GetOrder().GetXML());
    }
    EXPECT_EQ(orders[0], orders[1]);
}

TEST_F(Forms, TheSideOfALegStaysWhileHeNamesTheOther)
{
    using enum Lm_BS;
    ASSERT_TRUE(owner.bar.ChangeTrade(Lm_DEAL::OptionM));
    ASSERT_TRUE(Await([] { return StockMgr()->arrOption.LookupFromTargetID("TXO00.TF") != nullptr; }));
    const auto& month = StockMgr()->arrOption.LookupFromTargetID("TXO00.TF")->months[0];
    const std::vector<double> strikes = month.GetStrikes();
    const std::size_t middle = strikes.size() / 2;
    const auto getCode = [&](std::size_t strike) {
        const CString symbol = month.GetOptSymbolInfo(strikes[strike], true)->symbol;
        return symbol.substr(0, symbol.rfind('.'));
    };
    // A preset for purchases is set on purpose. It must neither reach the button, whose words are
    // remembered here, nor give a side to a leg that he has not chosen.
    DealMgr()->GetTradeSetting().GetTPSettingType(Lm_DEAL::OptionM).DefBuySell = Buy;
    const CString words = Get(CMiniTradeBase::Send).GetWindowText();
    for (const std::size_t strike : {middle, middle + 2}) { // what stood there before makes no difference
        // The first leg gets its side before the second code is typed. That code must not reset
        // it, so the order has to show a purchase and then a sale in the order of his typing, in
        // the empty form as well as behind the first order.
        Enter(Symbol, getCode(strike + 1));
        EXPECT_EQ(Get(CMiniTradeBase::Send).GetWindowText(), words) << "the pair has no side of its own";
        Choose(LegSide, VK_HOME);
        Enter(Symbol2, getCode(strike));
        Choose(LegSide2, VK_END);
        const COrder entered = GetForm().GetOrder();
        EXPECT_EQ(std::pair(entered.BS1, entered.BS2), std::pair(Buy, Sell)) << strike - middle;
        Enter(Price, "10");
        Enter(Volume, "1");
        input::PressKey(VK_RETURN);
    }
    EXPECT_EQ(owner.orders.size(), 2U);
}

// Each leg has its own, whatever key has led him to the code.
TEST_F(Forms, APairOfOptionsHasNoSideOfItsOwn)
{
    ASSERT_TRUE(owner.bar.ChangeTrade(Lm_DEAL::OptionM));
    // Draws only the corner of the form and reads one pixel there, which is its ground. A form
    // that takes on the colour of a side would give another value than the one remembered before
    // the keys.
    const auto getGround = [this] {
        CMemDC dc({2, 2});
        GetForm().DrawTo(dc);
        return CBitmap(dc, {0, 0, 2, 2}).GetPixel({1, 1});
    };
    const CString words = Get(CMiniTradeBase::Send).GetWindowText();
    const auto ground = getGround();
    // F1 and F5 would choose a purchase and a sale in other forms. Here the bar takes both, but
    // ground and button stay as they are, and they also stay so while the legs get sides that
    // differ from the key.
    for (const int key : {VK_F1, VK_F1 + 4}) {
        EXPECT_TRUE(owner.bar.TakeKey({.code = key}));
        for (const CMiniTradeBase::Control side : {LegSide, LegSide2}) {
            EXPECT_EQ(Get(CMiniTradeBase::Send).GetWindowText(), words);
            EXPECT_EQ(getGround(), ground);
            Get(side).SetFocus();
            input::PressKey(key == VK_F1 ? VK_END : VK_HOME);
        }
    }
}

TEST_F(Forms, OddLotsAreShownAndOfferedAtTheirOwnPrices)
{
    // The quote is asked for first and only then changed by hand. The new prices arrive later on
    // their own, so the test waits for the last one of the three.
    GetKey("2330.TW");
    // Prices in the feed are whole numbers in hundredths: 51'300 is the 513.00 that the form shows
    // further down.
    CMarket::Get().OnQuote("2330.TW", {{field::OddPrice, 51'300}, {field::OddBid, 51'200}, {field::OddAsk, 51'400}});
    ASSERT_TRUE(Await([&] { return GetKey("2330.TW").GetField(field::OddAsk) == 51'400; }));
    using BarPrice = CTPSettingType::BarPrice;
    COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 50, 1);
    order.TT = Lm_TT::OddLot;
    order.Price = 0;
    // The setting decides which price is offered. For a purchase of odd lots the last one is 513,
    // his own side's is the bid of 512 and the other side's the ask of 514, and not what whole
    // lots cost.
    for (const auto& [which, price] :
         {std::pair(BarPrice::Last, 513.0), {BarPrice::OwnSide, 512.0}, {BarPrice::OtherSide, 514.0}}) {
        DealMgr()->GetTradeSetting().GetTPSettingType(Lm_DEAL::Stock).BarPriceType = which;
        GetForm().SetOrder(order);
        EXPECT_EQ(GetForm().GetOrder().Price, price);
    }
    EXPECT_GE(Find(GetForm().GetQuoteText(), Format(text::FormQuote, "513.00", "512.00", "514.00")), 0)
        << GetForm().GetQuoteText();
    // Two percent above any of the three odd-lot prices lies between 522.24 and 524.28. A purchase
    // at 520 is therefore within the limit and one at 530 is beyond it.
    CTradeSafeSetting limits{.stockLimits = CTradeSafeSetting::NotFarAbove, .mostPercentAbove = 2};
    order.Price = 520;
    EXPECT_EQ(limits.FindBreach(order), "");
    order.Price = 530;
    EXPECT_EQ(limits.FindBreach(order), Format(text::SafeFarAbove, 2.0));
}

// A price belongs to the product and a number to the product and the unit in which it is counted.
// Once one of these changes, the form must offer anew or stand empty, but not carry the old figure
// over.
TEST_F(Forms, NoPriceAndNoVolumeStaysForWhatItWasNotMeantFor)
{
    GetForm().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 5000));
    const double last = COrderUtil::GetFitPrice(GetKey("2317.TW"), Lm_BS::None);
    Enter(Symbol, "2317");
    EXPECT_EQ(GetForm().GetOrder().Price, last);
    // A ladder is kept for trading the same size again and again, so it is the exception here:
    // with another code its 5 lots stay, while the form in the bar drops them.
    const auto ladders = CCreateMiniDialog::CreateMiniDlg(owner, Lm_DEAL::Stock, CMiniTradeBase::Shape::Ladder);
    for (CMiniTradeBase* const form : {&GetForm(), ladders.get()}) {
        form->GetDlgItem(Symbol)->SetWindowText("2317");
        form->GetDlgItem(Volume)->SetWindowText("5");
        form->GetDlgItem(Symbol)->SetWindowText("2330");
        EXPECT_EQ(form->GetOrder().Vol, form == ladders.get() ? 5000 : 0);
    }
    Enter(Volume, "5");
    Get(TradeType).SetFocus();
    // The keys follow each other in one list. At the closing price and back 5 still means 5 lots,
    // or 5000 shares. In odd lots the same 5 would mean 5 shares, so the field is emptied.
    for (const auto& [key, type, volume] :
         {std::tuple(VK_END, Lm_TT::FixedPrice, 5000), {VK_HOME, Lm_TT::Regular, 5000}, {VK_DOWN, Lm_TT::OddLot, 0}}) {
        input::PressKey(key);
        EXPECT_EQ(std::pair(GetForm().GetOrder().TT, GetForm().GetOrder().Vol), std::pair(type, volume));
    }

    // An order for an account that the present customer does not have may be shown, but it must
    // not be read as one that can be sent. Without a login the button itself is disabled, and the
    // form names the reason.
    COrder foreign = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
    foreign.DealAcc = "9A01-0000002";
    GetForm().SetOrder(foreign);
    EXPECT_FALSE(GetForm().ReadOrder());
    LogOut();
    EXPECT_FALSE(Get(CMiniTradeBase::Send).IsWindowEnabled());
    EXPECT_EQ(GetForm().GetTrouble(), CString(text::CheckNotLoggedIn));
}

// Who trades may change in another window, under a form that is ready to be sent.
TEST_F(Forms, WhatACustomerHasBegunWaitsForHimAloneWhateverTheNextOneDoes)
{
    const auto read = [this] { return GetForm().GetOrder().GetXML(); };
    // Four ways to begin: a whole order from outside, a product with only a side, and two entries
    // by hand, of which the last has an emptied volume. The empty field is a choice too and has to
    // come back as such.
    const std::function<void()> beginnings[] = {
        [this] { GetForm().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 5000)); },
        [this] { GetForm().SetOrder({.DealType = Lm_DEAL::Stock, .ProdID = "2330.TW", .BS = Lm_BS::Sell}); },
        [this] {
            Choose(Credit, VK_DOWN);
            Choose(PriceType, VK_DOWN);
            Enter(Symbol, "2303");
            Enter(Volume, "7");
        },
        [this] {
            Choose(TradeType, VK_DOWN);
            Enter(Symbol, "2303");
            Click(Sell);
            Enter(Price, "36");
            Enter(Volume, "");
        },
    };
    // The second customer's form is remembered first, as it is before anybody has touched it. Each
    // round has to lead back to exactly this text.
    ChangeTo("second");
    const CString untouched = read();
    EXPECT_EQ(GetForm().GetOrder().DealAcc, GetAccount(AccountKind::Securities).tradeID);
    for (const auto& begin : beginnings) {
        SCOPED_TRACE(&begin - beginnings);
        ChangeTo("demo");
        begin();
        const CString begun = read();
        // A renewed login is the same customer, so the form may not change at all. After a log-out
        // it must stand empty, and what he has begun waits out of sight.
        RenewLogin();
        EXPECT_EQ(read(), begun);
        LogOut();
        DealMgr()->UpdateAccount(kService);
        input::Settle();
        EXPECT_EQ(GetForm().GetOrder().ProdID, "") << "which anybody could change";
        ChangeTo("demo");
        EXPECT_EQ(read(), begun);
        ChangeTo("second");
        EXPECT_EQ(read(), untouched);
        // The second customer must not be able to send what the first one has entered. Being
        // unreadable is a stronger proof than a form that merely looks different.
        EXPECT_FALSE(GetForm().ReadOrder());
        Enter(Symbol, "2317");
        Enter(Volume, "2");
        const CString his = read();
        ChangeTo("demo");
        EXPECT_EQ(read(), begun);
        ChangeTo("second");
        EXPECT_EQ(read(), his);
        // Takes back what the second customer has entered, so that the next round finds his form
        // as it was at the start. The volume is cleared by hand because an order without one need
        // not empty the field.
        GetForm().SetOrder({.DealType = Lm_DEAL::Stock});
        Enter(Volume, "");
    }
}

// Trading may come seconds after his login, while he types.
TEST_F(Forms, WhatHeEntersBeforeHeCanTradeStandsThenInPlaceOfWhatHeHadBegun)
{
    // Runs once with an order already begun and once without. While nobody is logged in he enters
    // another product and 9 lots; when trading becomes possible this newer entry of 9000 shares
    // wins, and the focus stays where he types.
    for (const bool hasBegun : {false, true}) {
        GetForm().SetOrder(hasBegun ? MakeOrder("2330.TW", Lm_BS::Buy, 5000) : COrder{.DealType = Lm_DEAL::Stock});
        LogOut();
        DealMgr()->UpdateAccount(kService);
        input::Settle();
        Enter(Symbol, "2317");
        Enter(Volume, "9");
        ChangeTo("demo");
        EXPECT_EQ(std::pair(GetForm().GetOrder().ProdID, GetForm().GetOrder().Vol),
                  std::pair(CString("2317.TW"), 9000));
        EXPECT_TRUE(Get(Volume).HasFocus());
    }
}

// Keeps apart what lasts and what ends. The kind of trade that he has chosen is found again after
// a change of customer, but an order that has been handed over is gone, whether it was answered or
// not.
TEST_F(Forms, WhoComesBackFindsHisTermsButNoOrderThatHasLeft)
{
    GetForm().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 5000));
    Click(CMiniTradeBase::Send);
    ASSERT_EQ(owner.orders.size(), 1U);
    Choose(TradeType, VK_DOWN);
    // The first round has answers and the second has none. Both must look the same on his return,
    // because without an answer the order may still be in force.
    for (const bool isSilent : {false, true}) {
        owner.isSilent = isSilent;
        ChangeTo("second");
        EXPECT_EQ(GetForm().GetOrder().TT, Lm_TT::Regular);
        ChangeTo("demo");
        EXPECT_EQ(GetForm().GetOrder().TT, Lm_TT::OddLot) << "which he trades";
        EXPECT_EQ(GetForm().GetOrder().ProdID, "");
        Enter(Symbol, "2330");
        Click(Buy);
        Enter(Volume, "5");
        Click(CMiniTradeBase::Send);
    }
    ASSERT_EQ(owner.orders.size(), 3U);
    // The owner is still silent from the loop above, so these orders are unanswered when he
    // leaves. The report comes while the other customer is at the form, and decides what is found
    // on the return: nothing if it was accepted, the whole order if it was refused.
    for (const unsigned answer : {0U, orderreport::Failure}) {
        ChangeTo("second");
        ChangeTo("demo");
        EXPECT_EQ(GetForm().GetOrder().ProdID, "") << "it may stand at the server";
        Enter(Symbol, "2317");
        Click(Buy);
        Enter(Volume, "5");
        Click(CMiniTradeBase::Send);
        ChangeTo("second");
        // The recorded order was copied before any answer, so it can be completed here and sent to
        // the window that it came from. That is the path which the owner takes at once when it is
        // not silent.
        COrder answered = owner.orders.back();
        answered.ReportFlags = answer;
        SendMessage(answered.Form, WM_ORDERRESULTS({.orders = {answered}}));
        ChangeTo("demo");
        EXPECT_EQ(GetForm().GetOrder().ProdID, answer ? "2317.TW" : "") << "he may mend what was refused";
    }
    owner.isSilent = false;
    // With nothing cleared, the sent order stays visible to him for another one. It still may not
    // come back after another customer has been at the form.
    DealMgr()->GetTradeSetting().m_dwStockOrderFlags = 0; // nothing is cleared
    GetForm().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 5000));
    Click(CMiniTradeBase::Send);
    ASSERT_EQ(GetForm().GetOrder().Vol, 5000);
    ChangeTo("second");
    ChangeTo("demo");
    EXPECT_EQ(GetForm().GetOrder().ProdID, "");
}

TEST_F(Forms, WhatHeHasSharedOutStaysSoWhileHisLoginIsRenewed)
{
    // The second login is added to the first, so two accounts can share the order. Each gets 50 by
    // ratio, which makes 100 only with exactly these two.
    LogIn("second");
    DealMgr()->UpdateAccount(kService);
    COrder shared = MakeOrder("2330.TW", Lm_BS::Buy, 5000);
    Allocation halves{.isByRatio = true};
    for (const AccInfo& account : DealMgr()->GetAccounts(AccountKind::Securities))
        halves.shares.emplace_back(account.tradeID, 50);
    shared.AllocText = halves.Write();
    GetForm().SetOrder(shared);
    RenewLogin();
    EXPECT_EQ(GetForm().GetOrder().AllocText, shared.AllocText);
    EXPECT_TRUE(GetForm().ReadOrder());
    // Only one of the two accounts is left now. The order cannot be read any more, while the list
    // of accounts has to stay enabled, so that he can choose one for the whole.
    LogOut();
    LogIn("demo");
    EXPECT_FALSE(GetForm().ReadOrder()) << "half of it is for another";
    EXPECT_TRUE(Get(CMiniTradeBase::Account).IsWindowEnabled());
}

TEST_F(Forms, APriceOfAnEarlierLookIsNeverOfferedAndALateOneGivesWayToWhatHeTypes)
{
    // Three hours in milliseconds. The clock is moved by this much so that the market has another
    // price than at the earlier look.
    constexpr int kHours = 3 * 60 * 60 * 1000;
    const CString symbol = "9935.TW";
    const double earlier = COrderUtil::GetFitPrice(GetKey(symbol), Lm_BS::None);
    // Taking the product out of the pool makes its quote an old one, which the next line proves.
    // Without that the form could rightly offer the price that it has.
    StockMgr()->DelPoolStockKey(symbol); // nobody looks at it any more
    ASSERT_FALSE(HasCurrentQuote(symbol));
    house::SetClock({kNow.date, kNow.millisecond + kHours}, 0);
    Enter(Symbol, "9935");
    input::PressKey(VK_RETURN); // on to the price, whether it is there yet or not
    double offered = 0;
    // The price arrives by itself, so the test waits until one stands there and keeps it in the
    // same step. It must be the present price and differ from the one seen three hours before.
    EXPECT_TRUE(Await([&] { return (offered = GetForm().GetOrder().Price) != 0; }));
    EXPECT_NE(offered, earlier);
    EXPECT_EQ(offered, CStockMgr2::GetPriceNow(symbol));
    // Enter has led to the price, perhaps before there was one. What arrived late counts as
    // offered and not as typed, so 57 replaces it in place of being added to it.
    input::Type("57");
    EXPECT_EQ(GetForm().GetOrder().Price, 57);
}

// Nobody says then that a quote has changed.
TEST_F(Forms, OnceADayIsOverItsLimitsHoldForNoOrder)
{
    const CStockKey& key = GetKey("2330.TW");
    const int highest = key.GetField(field::LimitUp);
    Enter(Symbol, "2330");
    // The blank behind the number belongs to the search. Without it a limit of 59 would also be
    // found in a text that shows 59.4.
    const auto tells = [&](const CString& up) { return Find(GetForm().GetQuoteText(), "涨停 " + up + " ") >= 0; };
    EXPECT_TRUE(tells(key.GetPriceString(highest))) << GetForm().GetQuoteText();
    // At the upper limit a step up has no room, and the price stays as it is. Once the day is over
    // the same step must raise it, since the limit no longer holds.
    COrder order = MakeOrder("2330.TW", Lm_BS::Buy, 1000, COrderUtil::GetPrice(key, field::LimitUp));
    EXPECT_EQ(StepPrice(order, 1), order.Price);

    // Only the trading day moves on and no quote is sent with it. The message makes the program
    // ask again what day it is, and the form has to drop the limits by itself.
    KYSSetTDate(kService, LmTradingDate::Stocks, {.date = CTime::FromDate(AddDays(kNow.date, 1))});
    SendMessage(StockMgr()->GetSafeHwnd(), WM_REFRESHQUERY(HWND(), AccountKind::Any));
    EXPECT_TRUE(tells("--")) << GetForm().GetQuoteText();
    EXPECT_GT(StepPrice(order, 1), order.Price);
}

TEST_F(Forms, AContractIsOfferedNowhereOnceItsLastDayIsOver)
{
    const COrder order = MakeOrder("FIMTXN*1.TF", Lm_BS::Buy, 1);
    ASSERT_TRUE(owner.bar.SetOrder(order));
    CString text;
    const int last = CStaticKey(order.ProdID).GetFieldString(field::LastTradingDate, text);
    // Opens the choice of contracts with this one preset and accepts at once. If the list still
    // has it, Enter gives it back; if it has ended, the dialog can only return another.
    const auto isOffered = [&] {
        CContractDlg contracts(&owner, StockMgr()->arrFutures, order.ProdID);
        input::Run(contracts, {[] { input::PressKey(VK_RETURN); }});
        return contracts.GetContract()->symbol == order.ProdID;
    };
    // The last trading day itself still counts, and the end comes with the day after it. The same
    // three things are asked on both days: what the form says, whether it gives an order, and
    // whether the list offers the contract.
    for (const bool isOver : {false, true}) {
        KYSSetTDate(kService, LmTradingDate::Futures, {.date = CTime::FromDate(AddDays(last, isOver ? 1 : 0))});
        SendMessage(StockMgr()->GetSafeHwnd(), WM_REFRESHQUERY(HWND(), AccountKind::Any));
        EXPECT_EQ(Find(GetForm().GetQuoteText(), CString(text::FormNotListed)) >= 0, isOver);
        EXPECT_EQ(GetForm().ReadOrder().has_value(), !isOver);
        EXPECT_EQ(isOffered(), !isOver);
    }
    EXPECT_EQ(GetForm().GetTrouble(), CString(text::CheckEnded));
    COrder sent = order;
    // The trader refuses the order as well, so an order that does not come from the form is
    // stopped for the same reason.
    EXPECT_GE(Find(Send(sent).trouble, CString(text::CheckEnded)), 0);
}

// Takes a known stock out of the market, types its code, and lets the market tell of it
// afterwards. The code must be recognised then without being typed again, and the side and price
// entered meanwhile must stay.
TEST_F(Forms, ACodeThatHeTypedBeforeTheMarketToldItsSymbolsIsOneAfterwards)
{
    CMarket& market = CMarket::Get();
    // The facts are shared, so they outlive the removal and can be handed back to the market
    // unchanged further down.
    const std::shared_ptr<const FeedSymbol> stock = market.GetFacts("2330.TW");
    market.OnSymbolRemoved(stock->id);
    ASSERT_TRUE(Await([&] { return !market.Find(stock->id); }));
    Enter(Symbol, "2330");
    Click(Buy);
    Enter(Price, "540");
    EXPECT_EQ(GetForm().GetOrder().ProdID, "");
    market.OnSymbol(*stock);
    EXPECT_TRUE(Await([&] { return GetForm().GetOrder().ProdID == stock->id; }));
    EXPECT_EQ(std::pair(GetForm().GetOrder().BS, GetForm().GetOrder().Price), std::pair(Lm_BS::Buy, 540.0));
}

TEST_F(Forms, BehindACodeThatIsKnownLateHisNumberStaysAndAnOfferedPriceIsOrderedOnlyOnceHeCanReadIt)
{
    CMarket& market = CMarket::Get();
    // The first stock gets no price from him and so shows one that he cannot have read yet; it is
    // not sent at the first Enter. For the second he has typed 40 himself, and it goes out at
    // once.
    for (const auto& [symbol, code, price, volume, sentAtOnce] :
         {std::tuple("2330.TW", "2330", "", 1, 0U), {"00005.HK", "5", "40", 2000, 1U}}) {
        // The order is set only to bring the right market to the front. Its code is then emptied,
        // so that the form has to learn the product from what is typed.
        ASSERT_TRUE(owner.bar.SetOrder(MakeOrder(symbol, Lm_BS::Buy, 0)));
        Enter(Symbol, "");
        const std::shared_ptr<const FeedSymbol> stock = market.GetFacts(symbol);
        market.OnSymbolRemoved(stock->id);
        ASSERT_TRUE(Await([&] { return !market.Find(stock->id); }));
        Enter(Symbol, code);
        Click(Buy);
        Enter(Price, price);
        Enter(Volume, std::to_string(volume));
        Get(Volume).SetFocus();
        // The hurry is held in an optional so that it can end in the middle of the test. While it
        // lasts, no time passes in which he could have read a new price.
        std::optional<input::Hurry> customer(std::in_place);
        market.OnSymbol(*stock);
        ASSERT_TRUE(Await([&] { return GetForm().GetOrder().ProdID == stock->id && GetForm().GetOrder().Price != 0; }));
        input::PressKey(VK_RETURN);
        EXPECT_EQ(owner.orders.size(), sentAtOnce) << GetForm().GetTrouble();
        customer.reset();
        // With the hurry over he has had time to look, and the same key now sends what the first
        // press held back. Either way exactly one order has left by the next line.
        if (sentAtOnce == 0) input::PressKey(VK_RETURN);
        ASSERT_EQ(owner.orders.size(), 1U);
        // The volume of an order is counted in single pieces, so it is divided by its unit before
        // it is compared with what was typed. For the first stock 1000 shares are the 1 lot
        // entered.
        EXPECT_EQ(owner.orders[0].Vol / owner.orders[0].GetVolUnit(), volume);
        owner.orders.clear();
    }
}

TEST_F(Forms, APriceThatASilentServerWithheldIsOfferedOnceItIsHeardAgainButNotOrderedBeforeHeCanReadIt)
{
    const double last = COrderUtil::GetFitPrice(GetKey("2330.TW"), Lm_BS::None);
    // While the server gives no response its prices are not offered, not even one that was known a
    // moment ago. The order then lacks a price and cannot be read.
    CMarket::Get().OnState(FeedState::NoResponse, {});
    Enter(Symbol, "2330");
    EXPECT_EQ(GetForm().GetOrder().Price, 0);
    Click(Buy);
    Enter(Volume, "1");
    EXPECT_FALSE(GetForm().ReadOrder());
    Get(Volume).SetFocus();
    // A word from the clock is enough as a sign of life. The withheld price appears, and the
    // demand that he should enter one disappears with it.
    CMarket::Get().OnClock(kNow.date, kNow.Clock() + 1);
    EXPECT_TRUE(Await([&] { return GetForm().GetOrder().Price == last; }));
    EXPECT_EQ(GetForm().GetTrouble(), "") << "that he has to enter one";
    std::optional<input::Hurry> customer(std::in_place);
    // The first Enter falls into the hurry and is held back with a reason, because the price has
    // only just come. The second one, after the hurry, sends the order.
    input::PressKey(VK_RETURN);
    EXPECT_EQ(GetForm().GetTrouble(), CString(text::FormPriceIsNew));
    customer.reset();
    input::PressKey(VK_RETURN);
    EXPECT_EQ(owner.orders.size(), 1U);

    // His own he has read.
    CMarket::Get().OnState(FeedState::NoResponse, {});
    Enter(Symbol, "2303");
    Click(Buy);
    Enter(Volume, "1");
    CMarket::Get().OnClock(kNow.date, kNow.Clock() + 2);
    EXPECT_TRUE(Await([&] { return GetForm().GetOrder().Price != 0; }));
    // The same once more, but now he types a price over the offered one. As he knows his own
    // price, the first Enter sends even in a hurry.
    customer.emplace();
    Enter(Price, CTradeFormatUtil::FormatPrice(GetRestingPrice("2303.TW", Lm_BS::Buy)));
    Get(Volume).SetFocus();
    input::PressKey(VK_RETURN);
    EXPECT_EQ(owner.orders.size(), 2U) << GetForm().GetTrouble();
}

// Sends one order of each kind through the form in the bar and through one that stands alone. What
// is read back must agree with what was given, so that no term gets lost between the fields and
// the order.
TEST_F(Forms, EachGivesBackTheOrderThatItWasGiven)
{
    COrder odd = MakeOrder("2330.TW", Lm_BS::Sell, 37), emerging = MakeOrder("7501.TW", Lm_BS::Buy, 500);
    odd.TT = Lm_TT::OddLot;
    COrder future = MakeOrder(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Sell, 2), spread = future;
    future.Offset = Lm_OFFSET::Close;
    // A spread is one product made of two contracts, traded at their difference. That is why it
    // has a price below zero, which the form must accept and give back.
    spread.DealType = GetDealType(spread.TT = Lm_TT::FuturesSpread);
    spread.ProdID = COrderUtil::MakeFutureMProdID(future.ProdID, GetKey("FIMTXN*2.TF").GetReadID());
    spread.Price = -12;
    CContractDlg contracts(&owner, StockMgr()->arrOption, {});
    // The dialog runs until it is closed, so the picture and the Enter that accepts its first
    // choice are handed to it as steps to be done while it is open.
    input::Run(contracts, {[&] { input::SavePicture(contracts, "order-contracts"), input::PressKey(VK_RETURN); }});
    const COrder option = MakeOrder(contracts.GetContract()->symbol, Lm_BS::Buy, 4);
    COrder pair = option;
    pair.DealType = GetDealType(pair.TT = Lm_TT::OptionCombination);
    pair.ProdID = StockMgr()->arrOption.GetStrikeMonth(option.ProdID)->months[0].contracts[1]->symbol; // a put
    pair.ProdID2 = option.ProdID;
    pair.BS1 = Lm_BS::Sell;
    pair.BS2 = Lm_BS::Buy;
    const COrder overseas = MakeOrder("00005.HK", Lm_BS::Buy, COrderUtil::GetLotSize("00005.HK"));

    input::PictureSheet sheet;
    for (const COrder& order : {odd, emerging, future, spread, option, pair, overseas}) {
        ASSERT_TRUE(owner.bar.SetOrder(order));
        const auto column = CCreateMiniDialog::CreateMiniDlg(owner, order.DealType);
        column->SetOrder(order);
        for (CMiniTradeBase* const form : {&GetForm(), column.get()}) {
            const std::optional<COrder> read = form->ReadOrder();
            ASSERT_TRUE(read) << order.ProdID << form->GetTrouble();
            // Compares the terms that he enters, with the legs taken apart by COrderUtil. Other
            // parts of the order may differ after the way through a form without being an error.
            const auto describe = [](const COrder& one) {
                const auto [first, second] = COrderUtil::GetLegs(one);
                return std::tuple(first.symbol,
                                  first.side,
                                  second.symbol,
                                  second.side,
                                  one.TT,
                                  one.Vol,
                                  one.Price,
                                  one.Offset,
                                  one.DealAcc);
            };
            EXPECT_EQ(describe(*read), describe(order));
        }
        input::Settle();
        sheet.Add(*column);
        // Also checks that no text is cut off in the free-standing form, for each kind of order in
        // turn. The pictures of these forms are collected on one sheet.
        EXPECT_EQ(input::FindCutTexts(*column), std::vector<CString>());
    }
    sheet.Save("order-forms");
}

TEST_F(Forms, WhatAFundIsWorthIsNoProduct)
{
    Enter(Symbol, "0050NAV");
    EXPECT_EQ(std::pair(GetForm().GetOrder().ProdID, GetForm().GetOrder().Price), std::pair(CString(), 0.0));
}

TEST_F(Forms, WhoRecommendsOneStockDoesNotRecommendTheNext)
{
    ASSERT_TRUE(owner.bar.SetOrder(MakeOrder("7501.TW", Lm_BS::Buy, 1000)));
    // The broker is entered before any code of the next customer. It ends with a change of
    // customer and with a change of product, but it stays when the code typed behind it is the
    // first one or the same.
    Enter(Broker, "9A00");
    ChangeTo("second");
    EXPECT_EQ(GetForm().GetOrder().EmergeBroker, "") << "to another customer";
    Enter(Broker, "9A00");
    Enter(Symbol, "7501");
    ASSERT_EQ(GetForm().GetOrder().EmergeBroker, "9A00");
    Enter(Symbol, "7502");
    // Joins code and broker into one text, so a single comparison shows both the new product and
    // that nothing is left of the broker.
    EXPECT_EQ(GetForm().GetOrder().ProdID + GetForm().GetOrder().EmergeBroker, "7502.TW");
}

// 1 and 2 would become 12 lots, and Enter a second order.
TEST_F(Forms, WhoComesBackFromAnotherWindowTypesAnotherNumberAndPressesNoButton)
{
    DealMgr()->GetTradeSetting().m_dwStockOrderFlags = 0; // nothing is cleared
    CWnd other;
    other.Create({.rect = {0, 400, 100, 500}, .style = WS_POPUP | WS_VISIBLE});
    // Brings the other window to the front and then this one again, and lets the messages settle
    // each time. To the form that is a loss and a return of the focus, without a key or a click of
    // his.
    const auto lookAside = [&] {
        for (CWnd* const window : {&other, static_cast<CWnd*>(&owner)}) {
            window->SetForegroundWindow();
            input::Settle();
        }
    };
    GetForm().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
    // He has typed 1, looks away and types 2 on his return. The new figure replaces the old one,
    // so 2 lots or 2000 shares are expected and not 12 lots.
    Enter(Volume, "1");
    lookAside();
    input::Type("2");
    EXPECT_EQ(GetForm().GetOrder().Vol, 2000);
    Click(CMiniTradeBase::Send);
    // After sending, the button may have had the focus when he left. On the return neither Enter
    // nor the space bar may press it, though the form is still complete.
    lookAside();
    input::PressKey(VK_RETURN);
    input::PressKey(VK_SPACE);
    EXPECT_EQ(owner.orders.size(), 1U);
    other.DestroyWindow();
}

// He may press on for what has just gone, a dialog or another window.
TEST_F(Forms, WhoComesBackSendsNothingByEnterUntilHeHasPaused)
{
    // Stays empty until a visit fills it. It is declared out here because the hurry that begins
    // during the visit has to go on after it, through the three further presses.
    std::optional<input::Hurry> customer;
    const auto press = [&customer] {
        customer.emplace();
        customer->Wait(1.1);
        input::PressKey(VK_RETURN);
    };
    // Two ways to be away: a message that his own Enter closes, and another window that gets his
    // Enter. In both he may press on without having seen that the form has the keyboard again.
    const std::function<void()> visits[] = {
        [&] { input::During({press}, [this] { ShowMessage(&owner, "told"); }); },
        [&] {
            CWnd other;
            other.Create({.rect = {0, 400, 100, 500}, .style = WS_POPUP | WS_VISIBLE});
            other.SetForegroundWindow();
            input::Settle();
            press();
            other.DestroyWindow();
        }};
    for (const auto& visit : visits) {
        owner.SetForegroundWindow();
        GetForm().SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000));
        GetForm().GoTo(Volume);
        input::Settle();
        WaitForAny({}, 2); // nobody enters an order and comes back in the same millisecond
        visit();
        input::Settle();
        // The pauses grow from 1.7 to 2.9, and still none of these presses counts, as each belongs
        // to the same series. Only once the hurry has ended does Enter send, and then exactly one
        // order.
        for (const double wait : {1.7, 2.3, 2.9}) {
            customer->Wait(wait);
            input::PressKey(VK_RETURN);
        }
        EXPECT_TRUE(owner.orders.empty());
        customer.reset();
        EXPECT_TRUE(Get(Volume).HasFocus());
        input::PressKey(VK_RETURN);
        // Takes the orders out and leaves the list empty, so that the next visit again starts with
        // none.
        EXPECT_EQ(std::exchange(owner.orders, {}).size(), 1U);
    }
}

// Else he would buy with the key that he knows from the keyboard bar as one for selling.
TEST_F(Forms, WhoHasChosenTheKeyboardBarChoosesASideByItsKeysInEachForm)
{
    constexpr int kSellInCash = VK_F1 + 4;
    const auto form = CCreateMiniDialog::CreateMiniDlg(owner, Lm_DEAL::Stock);
    // The setting for the bar also governs forms outside it. With 0 the key F5 does nothing in
    // such a form; with 1 it chooses the sale and leads to the code, as the bar does.
    for (const int bar : {0, 1}) {
        DealMgr()->GetTradeSetting().m_nTradeBarPaneType = bar;
        form->SetSide(Lm_BS::Buy);
        form->GoTo(Volume);
        input::PressKey(kSellInCash);
        EXPECT_EQ(form->GetOrder().BS, bar == 0 ? Lm_BS::Buy : Lm_BS::Sell);
        EXPECT_EQ(form->GetDlgItem(Symbol)->HasFocus(), bar == 1);
    }
}

TEST_F(Forms, OnlyAnOrderWithALimitShowsAPrice)
{
    Enter(Symbol, "2330");
    const CString offered = Get(Price).GetWindowText();
    ASSERT_NE(offered, "");
    // Goes once with the price that the form offered and once with his own of 540. Both have to be
    // hidden while the order has no limit, and both have to come back with it.
    for (const CString& price : {offered, CString("540")}) {
        if (price != offered) Enter(Price, price);
        // Two different lists can take the limit away: the type of price by its second entry, the
        // type of trade by its last. Choosing a side meanwhile must not bring a price into the
        // field.
        for (const CMiniTradeBase::Control kind : {PriceType, TradeType}) { // at market, and at the closing price
            Get(kind).SetFocus();
            input::PressKey(kind == PriceType ? VK_DOWN : VK_END);
            EXPECT_EQ(Get(Price).GetWindowText(), "") << kind;
            Click(Buy);
            EXPECT_EQ(Get(Price).GetWindowText(), "") << kind;
            Get(kind).SetFocus();
            input::PressKey(VK_HOME);
            EXPECT_EQ(Get(Price).GetWindowText(), price) << kind;
        }
    }

    input::PressKey(VK_END);
    COrder clicked = MakeOrder("2330.TW", Lm_BS::Buy, 0, 545);
    // The price comes from a click on a quote while the order goes at the closing price. It is
    // kept out of sight, and stands in the field as 545 once he goes back to an order with a
    // limit.
    clicked.FromQuote = true;
    GetForm().SetOrder(clicked);
    EXPECT_EQ(Get(Price).GetWindowText(), "");
    input::PressKey(VK_HOME);
    EXPECT_EQ(Get(Price).GetWindowText(), "545");
}

TEST_F(Forms, AMarketOrderForAContractDoesNotWaitAndOneWithALimitDoesAgain)
{
    // Chooses a type of price by key and returns the condition that the form then shows. VK_HOME
    // is the order with a limit, VK_DOWN from there the one at market.
    const auto choose = [this](int key) {
        Get(PriceType).SetFocus();
        input::PressKey(key);
        return GetForm().GetOrder().Cond;
    };
    ASSERT_TRUE(owner.bar.SetOrder(MakeOrder(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Buy, 1)));
    EXPECT_EQ(GetForm().GetOrder().Cond, Lm_COND::ROD);
    EXPECT_EQ(choose(VK_DOWN), Lm_COND::IOC);
    EXPECT_TRUE(GetForm().ReadOrder()) << GetForm().GetTrouble();
    EXPECT_EQ(choose(VK_UP), Lm_COND::ROD);
    // What he chooses with his limit comes back with it, whatever he chooses at market.
    const std::tuple<int, int, Lm_COND> cases[] = {{VK_END, 0, Lm_COND::FOK},
                                                   {VK_END, VK_HOME, Lm_COND::FOK},
                                                   {VK_END, VK_UP, Lm_COND::FOK},
                                                   {VK_HOME, VK_END, Lm_COND::ROD}};
    for (const auto& [withLimit, atMarket, expected] : cases) {
        for (const bool turnsToOtherKind : {false, true}) {
            SCOPED_TRACE(Format("%d, %d, %d", withLimit, atMarket, turnsToOtherKind));
            Get(Condition).SetFocus();
            input::PressKey(withLimit);
            choose(VK_DOWN);
            Get(Condition).SetFocus();
            if (atMarket != 0) input::PressKey(atMarket);
            // Goes one entry further in the types of price before he returns. The condition of the
            // limit order has to survive this longer way as well.
            if (turnsToOtherKind) choose(VK_DOWN);
            EXPECT_EQ(choose(VK_HOME), expected);
        }
    }
}

TEST_F(Forms, ALongLastingOrderEndsOnTheDayThatHeTypesOverTheOneThere)
{
    COrder lasting = MakeOrder("00005.HK", Lm_BS::Buy, COrderUtil::GetLotSize("00005.HK"));
    std::tie(lasting.PT, lasting.UseGTD, lasting.GTDEndDate) = std::tuple(Lm_PT::LongLasting, true, 20270115);
    ASSERT_TRUE(owner.bar.SetOrder(lasting));
    Get(EndDate).SetFocus();
    input::PressKey('A', {.control = true});
    // The calendar has no such day, so the order is refused as one without an end. The old date
    // must not step in silently for the one that he typed.
    input::Type("2027/02/30");
    Click(CMiniTradeBase::Send);
    EXPECT_EQ(GetForm().GetTrouble(), CString(text::CheckNoEndDate));
    EXPECT_TRUE(owner.orders.empty());
    input::Type("20270226"); // where he has been led back to
    input::SavePicture(owner.bar, "trade-bar-end-date");
    Click(CMiniTradeBase::Send);
    ASSERT_EQ(owner.orders.size(), 1U) << GetForm().GetTrouble();
    EXPECT_EQ(owner.orders[0].GTDEndDate, 20270226);
    // Else the next one would last for a day.
    ASSERT_TRUE(owner.bar.SetOrder(MakeOrder("00005.HK", Lm_BS::Buy, COrderUtil::GetLotSize("00005.HK"))));
    // The order has no date yet when he turns it into one that lasts. It is refused and he is led
    // to the field, and the single order from above remains the only one.
    Get(PriceType).SetFocus();
    input::PressKey(VK_END);
    Click(CMiniTradeBase::Send);
    EXPECT_EQ(GetForm().GetTrouble(), CString(text::CheckNoEndDate));
    EXPECT_TRUE(Get(EndDate).HasFocus());
    EXPECT_EQ(owner.orders.size(), 1U);
}

TEST_F(Forms, AClickOnAnotherPriceLeavesTheRestOfTheOrderAsHeSetIt)
{
    // Stands between the link and the bar: a click on a quote ends in TakeOrder, which passes the
    // order to the bar's own SetOrder. The result tells whether the bar took it.
    struct CTarget final : IQuoteTradeTarget {
        explicit CTarget(CTradeBar& shown) : bar(shown) {}
        bool TakeOrder(COrder order) override { return bar.SetOrder(order); }
        CTradeBar& bar;
    } target(owner.bar);
    const COrder future = MakeOrder(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Buy, 2);
    COrder atMarket = future, atOnce = future, emerging = MakeOrder("7501.TW", Lm_BS::Buy, 2000);
    COrder atLimitUp = MakeOrder("2330.TW", Lm_BS::Buy, 2000);
    atLimitUp.PT = Lm_PT::LimitUp;
    std::tie(atMarket.PT, atMarket.Cond) = std::pair(Lm_PT::Market, Lm_COND::IOC);
    atOnce.Cond = Lm_COND::IOC;
    emerging.EmergeBroker = "9A00";
    COrder lasting = MakeOrder("00005.HK", Lm_BS::Buy, COrderUtil::GetLotSize("00005.HK"));
    COrder odd = MakeOrder("2330.TW", Lm_BS::Buy, 50);
    odd.TT = Lm_TT::OddLot;
    std::tie(lasting.PT, lasting.UseGTD, lasting.GTDEndDate) = std::tuple(Lm_PT::LongLasting, true, 20270115);
    // Each pair gives an order and the condition expected behind the click. The one at market
    // turns into one with a limit, so its IOC goes and ROD comes. The other contract had a limit
    // already, and keeps the IOC that he chose.
    for (const auto& [order, condition] : {std::pair(atMarket, Lm_COND::ROD),
                                           {atOnce, Lm_COND::IOC},
                                           {atLimitUp, Lm_COND::ROD},
                                           {emerging, Lm_COND::ROD},
                                           {lasting, Lm_COND::ROD},
                                           {odd, Lm_COND::ROD}}) {
        SCOPED_TRACE(order.ProdID);
        ASSERT_TRUE(owner.bar.SetOrder(order));
        const double price = GetRestingPrice(order.ProdID, Lm_BS::Sell);
        ASSERT_TRUE(CQuoteTradeLink::OnQuoteField(target, {order.ProdID, field::BestBid, price}));
        const COrder shown = GetForm().GetOrder();
        EXPECT_EQ(std::tuple(shown.TT, shown.Price, shown.Cond, shown.Vol),
                  std::tuple(order.TT, price, condition, order.Vol));
        // The date of a lasting order and the recommending broker are not part of a price either,
        // so they must survive. For orders without them both sides are simply the same empty
        // values.
        EXPECT_EQ(std::pair(shown.GTDEndDate, shown.EmergeBroker), std::pair(order.GTDEndDate, order.EmergeBroker));
    }
    // Also behind an order, whose code stands there for the next one.
    ASSERT_TRUE(owner.bar.SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000)));
    GetForm().GoTo(Volume);
    input::PressKey(VK_RETURN);
    ASSERT_EQ(owner.orders.size(), 1U);
    Choose(PriceType, VK_DOWN);
    // The market price was chosen behind an order that has left, whose code still stands there. A
    // click on a price of the same product then means a limit, at just that price.
    ASSERT_EQ(GetForm().GetOrder().PT, Lm_PT::Market);
    const double bid = GetRestingPrice("2330.TW", Lm_BS::Buy);
    CQuoteTradeLink::OnQuoteField(target, {"2330.TW", field::BestBid, bid});
    EXPECT_EQ(std::pair(GetForm().GetOrder().PT, GetForm().GetOrder().Price), std::pair(Lm_PT::Limit, bid));

    // Also while he has still to enter how many.
    ASSERT_TRUE(owner.bar.SetOrder(future));
    GetForm().SetOffset(Lm_OFFSET::New);
    Enter(Volume, "");
    CQuoteTradeLink::OnQuoteField(target, {future.ProdID, field::BestBid, future.Price});
    EXPECT_EQ(GetForm().GetOrder().Offset, Lm_OFFSET::New);

    // Or before he has chosen a side, which the click brings.
    ASSERT_TRUE(owner.bar.ChangeTrade(Lm_DEAL::Stock));
    Enter(Symbol, "2330");
    // Without a side nothing contradicts the click, which brings the sale that belongs to the best
    // ask. His margin and his 5 lots, that is 5000 shares, stay.
    GetForm().SetSide(Lm_BS::None);
    GetForm().SetCredit(Lm_OT::Margin);
    Enter(Volume, "5");
    CQuoteTradeLink::OnQuoteField(target, {"2330.TW", field::BestAsk, 500});
    const COrder clicked = GetForm().GetOrder();
    EXPECT_EQ(std::tuple(clicked.BS, clicked.OT, clicked.Vol), std::tuple(Lm_BS::Sell, Lm_OT::Margin, 5000));

    // One for the other side begins anew, but in odd lots again. A price of these begins anew where he orders whole
    // ones.
    constexpr int kNeither = 2;
    int& rule = DealMgr()->GetTradeSetting().GetTPSettingType(Lm_DEAL::Stock).RTBSType;
    const COrder whole = MakeOrder("2330.TW", Lm_BS::Buy, 5000), selling = MakeOrder("2330.TW", Lm_BS::Sell, 5000);
    // Each row gives the order there, the field clicked, the rule for clicks, and then side, type
    // and volume expected. A volume of 1 or 1000 is one odd share or one lot of a new order; 5000
    // shows that his own order has stayed. In the last row the rule keeps the ask from turning his
    // purchase.
    const std::tuple<COrder, int, int, Lm_BS, Lm_TT, int> cases[] = {
        {odd, field::BestAsk, 0, Lm_BS::Sell, Lm_TT::OddLot, 1},
        {whole, field::BestAsk, 0, Lm_BS::Sell, Lm_TT::Regular, 1000},
        {whole, field::OddPrice, 0, Lm_BS::Buy, Lm_TT::OddLot, 1},
        {selling, field::Price, 0, Lm_BS::Sell, Lm_TT::Regular, 5000},
        {selling, field::High, 0, Lm_BS::Sell, Lm_TT::Regular, 5000},
        {whole, field::BestAsk, kNeither, Lm_BS::Buy, Lm_TT::Regular, 5000}};
    for (const auto& [order, field, ofClicks, side, type, volume] : cases) {
        rule = ofClicks;
        ASSERT_TRUE(owner.bar.SetOrder(order));
        ASSERT_TRUE(CQuoteTradeLink::OnQuoteField(target, {"2330.TW", field, order.Price}));
        const COrder shown = GetForm().GetOrder();
        EXPECT_EQ(std::tuple(shown.BS, shown.TT, shown.Vol), std::tuple(side, type, volume)) << field;
    }
    // What was paid is no side's: it goes by his usual one.
    rule = 0;
    // A price that was paid follows his preset side, while the bid names a purchase by itself.
    // Without a preset both lead to a purchase, and with one for sales they differ.
    for (const Lm_BS usual : {Lm_BS::None, Lm_BS::Sell}) {
        DealMgr()->GetTradeSetting().GetTPSettingType(Lm_DEAL::Stock).DefBuySell = usual;
        // The plus turns the enumerators into plain numbers, so that both pairs of the list have
        // the same type.
        for (const auto& [field, side] : {std::pair(+field::Price, Lm_BS::Sell), {+field::BestBid, Lm_BS::Buy}}) {
            GetForm().SetOrder({.DealType = Lm_DEAL::Stock});
            CQuoteTradeLink::OnQuoteField(target, {"2317.TW", field, 100});
            EXPECT_EQ(GetForm().GetOrder().BS, usual == Lm_BS::None ? Lm_BS::Buy : side) << field;
        }
    }
}

// A closing order brings its own offset, and a repaying one its own credit. These terms belong to
// that order alone: they end when it leaves, or when he turns to another product or side, but they
// come back if he returns to it.
TEST_F(Forms, WhatCameWithAnOrderEndsWithItAndTheNextOneIsOfferedAPrice)
{
    COrder closing = MakeOrder(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Sell, 4);
    closing.Offset = Lm_OFFSET::Close;
    COrder repaying = MakeOrder("2330.TW", Lm_BS::Sell, 1000);
    repaying.OT = Lm_OT::Margin;
    for (const auto& [order, usual] : {std::pair(closing, Lm_OFFSET::Automatic), {repaying, Lm_OFFSET::New}}) {
        SCOPED_TRACE(order.ProdID);
        ASSERT_TRUE(owner.bar.SetOrder(order));
        // The stock is followed by another stock and the contract by another contract, so the form
        // stays the same and only the product changes. The regular type of trade tells the two
        // cases apart.
        Enter(Symbol, order.TT == Lm_TT::Regular ? "2317" : "MXF02"); // or he turns to another product instead
        const COrder other = GetForm().GetOrder();
        EXPECT_EQ(std::tuple(other.BS, other.Offset, other.OT), std::tuple(Lm_BS::None, usual, Lm_OT::Cash));
        ASSERT_TRUE(owner.bar.SetOrder(order));
        Click(Buy); // or to the other side
        EXPECT_EQ(std::pair(GetForm().GetOrder().Offset, GetForm().GetOrder().OT), std::pair(usual, Lm_OT::Cash));
        // Going back to the side of the order restores what the wrong click has taken away, with
        // the volume. Without this he would sell on other terms than those of the position.
        Click(Sell); // by mistake
        const COrder again = GetForm().GetOrder();
        EXPECT_EQ(std::tuple(again.BS, again.Vol, again.Offset, again.OT),
                  std::tuple(order.BS, order.Vol, order.Offset, order.OT));
        ASSERT_TRUE(owner.bar.SetOrder(order));
        Get(Volume).SetFocus();
        input::PressKey(VK_RETURN);
        ASSERT_FALSE(owner.orders.empty());
        EXPECT_EQ(std::pair(owner.orders.back().Offset, owner.orders.back().OT), std::pair(order.Offset, order.OT));
        const COrder next = GetForm().GetOrder();
        EXPECT_EQ(std::tuple(next.ProdID, next.Offset, next.OT, next.Price),
                  std::tuple(order.ProdID, usual, Lm_OT::Cash, 0.0));
        Click(CMiniTradeBase::Buy);
        EXPECT_GT(GetForm().GetOrder().Price, 0);
        // From here on the credit is his choice and not that of an order. It has to survive the
        // next order, which the terms above did not. A contract has no credit, so Cash stays
        // there.
        GetForm().SetCredit(Lm_OT::Margin); // his own choice stays
        Enter(Volume, "1");
        input::PressKey(VK_RETURN);
        const Lm_OT chosen = order.TT == Lm_TT::Regular ? Lm_OT::Margin : Lm_OT::Cash;
        EXPECT_EQ(GetForm().GetOrder().OT, chosen);
        GetForm().SetOffset(Lm_OFFSET::New);
        // A click on a price carries no terms of its own, only the neutral Cash and None. These
        // must not be mistaken for a choice, neither on his side nor on the other.
        COrder clicked = order;
        clicked.FromQuote = true;
        clicked.OT = Lm_OT::Cash;
        clicked.Offset = Lm_OFFSET::None;
        for (const Lm_BS side : {Lm_BS::Buy, Lm_BS::Sell}) {
            clicked.BS = side;
            GetForm().SetOrder(clicked);
            EXPECT_EQ(std::pair(GetForm().GetOrder().OT, GetForm().GetOrder().Offset),
                      std::pair(chosen, Lm_OFFSET::New))
                << "also for a price that he clicks on";
        }
    }
    // The order comes without a volume, which he enters himself. His typing must not cut the
    // credit off from the order, and afterwards side and credit go back to his preset and to Cash.
    repaying.Vol = 0; // he chooses how much of his quota he uses
    GetForm().SetOrder({.DealType = Lm_DEAL::Stock});
    DealMgr()->GetTradeSetting().GetTPSettingType(Lm_DEAL::Stock).DefBuySell = Lm_BS::Buy;
    ASSERT_TRUE(owner.bar.SetOrder(repaying));
    Enter(Volume, "1");
    input::PressKey(VK_RETURN);
    EXPECT_EQ(owner.orders.back().OT, Lm_OT::Margin);
    EXPECT_EQ(std::pair(GetForm().GetOrder().BS, GetForm().GetOrder().OT), std::pair(Lm_BS::Buy, Lm_OT::Cash));
}

TEST_F(Forms, TheAccountsThatHeHasChosenStayAndThoseOfAnOrderEndWithIt)
{
    const auto logInBoth = [this] {
        LogIn("demo");
        LogIn("second");
        DealMgr()->UpdateAccount(kService);
    };
    logInBoth();
    // Stands in for the dialog that shares out an order. It gives half to each of the two accounts
    // and reports that he accepted.
    const auto share = [](CWnd&, COrder& order) {
        Allocation halves{.isByRatio = true};
        for (const AccInfo& account : DealMgr()->GetAccounts(AccountKind::Securities))
            halves.shares.emplace_back(account.tradeID, 50);
        order.AllocText = halves.Write();
        return true;
    };
    CMiniTradeBase::SetAllocator(share);
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(AccountKind::Securities);
    ASSERT_EQ(accounts.size(), 2U);
    const auto read = [this] { return std::pair(GetForm().GetOrder().DealAcc, GetForm().GetOrder().AllocText); };
    // He takes the first account, the last one, or shares the order out. Only the third way leaves
    // a text for the allocation, which the check behind the choice confirms.
    const std::function<void()> choices[] = {
        [this] { Choose(CMiniTradeBase::Account, VK_HOME); },
        [this] { Choose(CMiniTradeBase::Account, VK_END); },
        [this] { Click(Allocate); },
    };
    const auto click = [this](const CString& symbol) {
        GetForm().SetOrder({.DealType = Lm_DEAL::Stock, .ProdID = symbol, .BS = Lm_BS::Buy, .FromQuote = true});
    };
    const auto send = [this] {
        Enter(Volume, "2");
        input::PressKey(VK_RETURN);
    };
    // Eight ways by which an order ends and another begins. Each runs directly behind his own
    // choice and again behind an order with an account of its own, and has to lead back to the
    // choice both times.
    const std::pair<const char*, std::function<void()>> nextOrders[] = {
        {"he types a code", [this] { Enter(Symbol, "2317"); }},
        {"he clicks on a quote", [&] { click("2317.TW"); }},
        {"it has left", send},
        {"it has left, and he clicks on a quote of the same", [&] { send(), click("2330.TW"); }},
        {"the form is emptied", [this] { GetForm().Empty(); }},
        {"his login is renewed", [this] { RenewLogin(), Enter(Symbol, "2317"); }},
        {"he comes back", [&] { LogOut(), logInBoth(), Enter(Symbol, "2317"); }},
        {"he comes back to what he has entered meanwhile", [&] { LogOut(), Enter(Symbol, "2317"), logInBoth(); }},
    };
    for (const auto& choose : choices) {
        GetForm().SetOrder({.DealType = Lm_DEAL::Stock});
        choose();
        const auto chosen = read();
        EXPECT_EQ(chosen.second.empty(), &choose != &choices[2]);
        for (const auto& [what, begin] : nextOrders) {
            SCOPED_TRACE(Format("%d: %s", static_cast<int>(&choose - choices), what));
            begin();
            EXPECT_EQ(read(), chosen) << "behind an order of his own";
            for (const AccInfo& account : accounts) {
                COrder closing = MakeOrder("2330.TW", Lm_BS::Sell, 1000);
                closing.SetAccount(kService, account);
                GetForm().SetOrder(closing);
                // The click is for the other side of the same product, so the order with its
                // account is still the one in hand. Its account must stay until a really new order
                // begins.
                click("2330.TW"); // another price, for the other side
                EXPECT_EQ(read(), std::pair(account.tradeID, CString()));
                begin();
                EXPECT_EQ(read(), chosen) << "behind one that came with " << account.tradeID;
                const bool isOthers = account.tradeID != chosen.first;
                // Recognises the step that only sends by the type of the lambda inside the
                // function object, as the other steps are wrapped in lambdas of their own. Behind
                // an order for a foreign account the code is cleared too, while for the chosen one
                // it stays.
                if (begin.target_type() == typeid(send)) {
                    EXPECT_EQ(GetForm().GetOrder().ProdID, isOthers ? "" : "2330.TW");
                }
            }
        }
    }

    DealMgr()->GetTradeSetting().m_dwStockOrderFlags = 0; // nothing is cleared
    click("2330.TW");
    owner.orders.clear();
    const auto shared = read();
    // The choice from the last round of the loop is the shared one. With nothing cleared two
    // orders follow each other, and both have to be shared out alike.
    for (int press = 0; press < 2; ++press)
        send();
    ASSERT_EQ(owner.orders.size(), 2U);
    for (const COrder& order : owner.orders)
        EXPECT_EQ(std::pair(order.DealAcc, order.AllocText), shared);
    EXPECT_NE(shared.second, "");

    // Only one of the two accounts is there now, so the choice cannot be carried out and no
    // account is shown in its place. The other customer starts with his own account and without
    // any sharing.
    ChangeTo("demo");
    EXPECT_EQ(read().first, "") << "half of it is for an account that he does not have now";
    ChangeTo("second");
    EXPECT_EQ(read(), std::pair(GetAccount(AccountKind::Securities).tradeID, CString())) << "another customer";
}

TEST_F(Forms, ALadderFindsTheAccountThatHeHasChosenThereBehindAnotherCustomer)
{
    const auto logInBoth = [this] {
        LogOut();
        LogIn("demo");
        LogIn("second");
        DealMgr()->UpdateAccount(kService);
    };
    logInBoth();
    const auto ladder = CCreateMiniDialog::CreateMiniDlg(owner, Lm_DEAL::Stock, CMiniTradeBase::Shape::Ladder);
    auto& box = dynamic_cast<CComboBox&>(*ladder->GetDlgItem(CMiniTradeBase::Account));
    const CString first = ladder->GetOrder().DealAcc;
    // Selects the account from within the program and then tells the form of it, as the list would
    // do after a choice by hand. Without the message the form would go on with the former account.
    box.SetCurSel(1);
    box.NotifyParent(CBN_SELCHANGE());
    const CString chosen = ladder->GetOrder().DealAcc;
    EXPECT_NE(chosen, first);
    ladder->SetCredit(Lm_OT::SellFirst);
    // Another window makes the first account the last one used. The ladder must go by what was
    // chosen in it, also after another customer has been there.
    DealMgr()->SetLastAccount(AccountKind::Securities, first); // in another window
    ChangeTo("second");
    logInBoth();
    EXPECT_EQ(ladder->GetOrder().DealAcc, chosen);
    EXPECT_EQ(ladder->GetOrder().OT, Lm_OT::Cash) << "he chooses anew what he sells first";
}

TEST_F(Forms, TheOtherSidePressedByMistakeChangesNothingThatHeMeans)
{
    GetForm().SetOrder(MakeOrder("2330.TW", Lm_BS::Sell, 1000));
    GetForm().SetCredit(Lm_OT::SellFirst);
    // A purchase cannot be sold first, so the credit shows as Cash for as long as that side stands
    // there. The choice itself is only set aside and returns with the sale.
    Click(Buy);
    EXPECT_EQ(GetForm().GetOrder().OT, Lm_OT::Cash) << "which buys it back";
    Click(Sell);
    EXPECT_EQ(GetForm().GetOrder().OT, Lm_OT::SellFirst);
    // A later choice replaces the one set aside. Going to the other side and back must now end
    // with Cash and not with what he chose before.
    GetForm().SetCredit(Lm_OT::Cash);
    Click(Buy);
    Click(Sell);
    EXPECT_EQ(GetForm().GetOrder().OT, Lm_OT::Cash);
    const auto click = [this](Lm_BS side) {
        GetForm().SetOrder(
            {.DealType = Lm_DEAL::Stock, .ProdID = "2330.TW", .BS = side, .Price = 500, .FromQuote = true});
    };
    GetForm().SetCredit(Lm_OT::SellFirst);
    // The same change of sides, now by clicks on quotes with an order sent in between. Each sale
    // leaves as one sold first, and the purchase between them as one in cash.
    for (const auto& [side, credit] :
         {std::pair(Lm_BS::Sell, Lm_OT::SellFirst), {Lm_BS::Buy, Lm_OT::Cash}, {Lm_BS::Sell, Lm_OT::SellFirst}}) {
        click(side);
        Click(CMiniTradeBase::Send);
        ASSERT_FALSE(owner.orders.empty());
        EXPECT_EQ(owner.orders.back().OT, credit);
    }
    GetForm().SetCredit(Lm_OT::Cash);

    COrder odd = MakeOrder("2330.TW", Lm_BS::Sell, 300);
    odd.TT = Lm_TT::OddLot;
    GetForm().SetOrder(odd);
    Click(Buy);
    // The odd lots belong to the form and not to the wrong side, so 7 stays 7 shares. Read as lots
    // it would be 7000.
    Enter(Volume, "7");
    EXPECT_EQ(GetForm().GetOrder().Vol, 7);

    COrder closing = MakeOrder("2330.TW", Lm_BS::Sell, 2000);
    closing.OT = Lm_OT::Margin;
    // Each entry leads away from the closing order and back: by buttons, by clicks on prices, over
    // other lists, over another customer, over another type of trade and by way of a refusal.
    // Margin has to stand there after every one of them.
    const std::function<void()> mistakes[] = {
        [this] { Click(Buy), Click(Sell); },
        [&] { click(Lm_BS::Buy), click(Lm_BS::Sell); },
        [this] { Choose(PriceType, VK_DOWN), Click(Buy), Choose(Condition, VK_DOWN), Click(Sell); },
        [this] { Click(Buy), ChangeTo("second"), ChangeTo("demo"), Click(Sell); },
        [this] { Choose(TradeType, VK_DOWN), Choose(TradeType, VK_UP); },
        [this] {
            owner.answer = orderreport::Failure;
            for (const CMiniTradeBase::Control button : {CMiniTradeBase::Send, Buy, Sell})
                Click(button);
            owner.answer = 0;
        },
    };
    for (const auto& err : mistakes) {
        GetForm().SetOrder(closing);
        err();
        EXPECT_EQ(GetForm().GetOrder().OT, Lm_OT::Margin) << &err - mistakes;
    }
    DealMgr()->GetTradeSetting().m_dwStockOrderFlags = 0; // nothing is cleared
    GetForm().SetOrder(closing);
    Click(Buy);
    // Now the purchase was not a mistake, for it has been sent. The order that closes the position
    // is over, so a sale behind it is in cash.
    Click(CMiniTradeBase::Send);
    Click(Sell);
    EXPECT_EQ(GetForm().GetOrder().OT, Lm_OT::Cash) << "he sells what he has just bought";
    GetForm().SetOrder(closing);
    // Here the closing order itself was sent and the change of side behind it was not. With
    // nothing cleared, the form still stands for the same position, and its credit stays for the
    // rest.
    for (const CMiniTradeBase::Control button : {CMiniTradeBase::Send, Buy, Sell})
        Click(button);
    EXPECT_EQ(GetForm().GetOrder().OT, Lm_OT::Margin) << "he closes the rest";
    Click(CMiniTradeBase::Send);
    click(Lm_BS::Sell);
    EXPECT_EQ(GetForm().GetOrder().OT, Lm_OT::Margin) << "and the rest of that at another price";
}

// Who only types price and number sells his holding each time, or short each time, and never the one after the other.
TEST_F(Forms, BehindAnyOrderTheNextOnesLeaveWithTheTermsThatTheFormShows)
{
    using enum Lm_OT;
    using Terms = std::tuple<Lm_TT, Lm_OT, Lm_OFFSET, Lm_PT, Lm_COND>;
    const auto read = [](const COrder& order) { return Terms{order.TT, order.OT, order.Offset, order.PT, order.Cond}; };
    CString symbol;
    // Clicks on a side only where the form shows another one. The side that a preset or the last
    // order has left is tested as it stands, without a click that might set the terms anew.
    const auto turn = [this](Lm_BS side) {
        if (GetForm().GetOrder().BS != side) Click(side == Lm_BS::Buy ? CMiniTradeBase::Buy : CMiniTradeBase::Sell);
    };
    const auto send = [&](Lm_BS side) {
        turn(side);
        // An order at market or at the closing price has no field for a price, and then this step
        // is left out.
        if (Get(Price).IsWindowEnabled()) Enter(Price, CTradeFormatUtil::FormatPrice(GetRestingPrice(symbol, side)));
        // Overseas the volume is counted in shares, so a whole lot has to be typed as its number
        // of shares. Elsewhere 1 is the smallest order.
        const bool countsLots = GetForm().GetDealType() == Lm_DEAL::Overseas;
        Enter(Volume, std::to_string(countsLots ? COrderUtil::GetLotSize(symbol) : 1));
        input::PressKey(VK_RETURN);
    };
    const auto sell = [&](Lm_OT credit) { GetForm().SetCredit(credit), send(Lm_BS::Sell); };
    const auto choose = [&](CMiniTradeBase::Control box, int key) { Choose(box, key), send(Lm_BS::Sell); };
    const auto last = [&] { Choose(PriceType, VK_END), Enter(EndDate, "20270115"), send(Lm_BS::Sell); };
    const auto refuse = [&](Lm_BS side) {
        owner.answer = orderreport::Failure;
        send(side);
        owner.answer = 0;
    };
    const auto close = [&] {
        COrder closing = MakeOrder(symbol, Lm_BS::Sell, 1);
        closing.Offset = Lm_OFFSET::Close;
        GetForm().SetOrder(closing);
        send(Lm_BS::Sell);
    };
    unsigned& flags = DealMgr()->GetTradeSetting().m_dwStockOrderFlags;
    // Some cases clear the flags and write through the reference to the settings themselves. The
    // former value is kept so that each round can put it back.
    const unsigned usual = flags;
    struct Case {
        const char* name;
        std::function<void()> order;
        Lm_OT credit = Cash; // of his next sale
        Lm_DEAL deal = Lm_DEAL::Stock;
        Lm_OFFSET offset = Lm_OFFSET::New;
        bool isOdd = false;
    };
    using enum Lm_DEAL;
    constexpr Lm_OFFSET kUsual = Lm_OFFSET::Automatic;
    // Each case names the order placed first and then the credit, the market, the offset and the
    // counting expected of the next ones. What is left out stands for a stock in cash with whole
    // lots.
    const Case cases[] = {
        {"sold first", [&] { sell(SellFirst); }, SellFirst},
        {"and bought back", [&] { sell(SellFirst), send(Lm_BS::Buy); }, SellFirst},
        {"the purchase is refused", [&] { sell(SellFirst), refuse(Lm_BS::Buy), turn(Lm_BS::Sell); }, SellFirst},
        {"all is kept", [&] { flags = 0, sell(SellFirst); }, SellFirst},
        {"all is kept, and bought back",
         [&] { flags = 0, sell(SellFirst), send(Lm_BS::Buy), turn(Lm_BS::Sell); },
         SellFirst},
        {"at the closing price", [&] { GetForm().SetCredit(SellFirst), choose(TradeType, VK_END); }},
        {"on margin", [&] { sell(Margin); }, Margin},
        {"on margin at the closing price", [&] { GetForm().SetCredit(Margin), choose(TradeType, VK_END); }, Margin},
        {"short", [&] { sell(Short); }, Short},
        {.name = "odd lots", .order = [&] { GetForm().SetCredit(Margin), choose(TradeType, VK_DOWN); }, .isOdd = true},
        {"at the market's price", [&] { choose(PriceType, VK_DOWN); }},
        {"all at once", [&] { choose(Condition, VK_END); }},
        {"a contract", [&] { choose(Condition, VK_END); }, Cash, Futures, kUsual},
        {"a contract at market", [&] { choose(PriceType, VK_DOWN); }, Cash, Futures, kUsual},
        {"a position closed", close, Cash, Futures, kUsual},
        {"one opened", [&] { GetForm().SetOffset(Lm_OFFSET::New), send(Lm_BS::Sell); }, Cash, Futures},
        {"for some days", last, Cash, Overseas},
    };
    for (const Case& each : cases) {
        // Each case runs with no preset side and with either one. With a preset the next order
        // already has a side when it is looked at, which must not change its terms.
        for (const Lm_BS preset : {Lm_BS::None, Lm_BS::Buy, Lm_BS::Sell}) {
            SCOPED_TRACE(Format("%s, preset %d", each.name, static_cast<int>(preset)));
            flags = usual;
            const CString code = each.deal == Futures ? "FIMTXN*1.TF" : each.deal == Stock ? "2317.TW" : "00001.HK";
            symbol = GetKey(code).GetReadID();
            DealMgr()->GetTradeSetting().GetTPSettingType(each.deal).DefBuySell = preset;
            ASSERT_TRUE(owner.bar.ChangeTrade(each.deal));
            GetForm().SetOrder({.DealType = each.deal});
            Enter(Symbol, symbol.substr(0, symbol.rfind('.')));
            each.order();
            // Looks at two orders in a row, because the second one could slip back to the terms of
            // the first or to the usual ones even where the first is still right.
            for (const char* const next : {"the next one", "the one after that"}) {
                if (GetForm().GetOrder().BS == Lm_BS::None) turn(Lm_BS::Sell);
                const COrder shown = GetForm().GetOrder();
                // A form preset to purchases shows Cash where the chosen credit holds only for
                // sales. The limit and the condition are expected to be the ordinary ones whatever
                // was sent first.
                const Lm_OT credit = shown.BS == Lm_BS::Buy && each.credit == SellFirst ? Cash : each.credit;
                const Lm_TT type = each.isOdd ? Lm_TT::OddLot : GetUsualTradeType(each.deal);
                EXPECT_EQ(read(shown), Terms(type, credit, each.offset, Lm_PT::Limit, Lm_COND::ROD)) << next;
                owner.orders.clear();
                send(shown.BS);
                ASSERT_EQ(owner.orders.size(), 1U) << next << ": " << GetForm().GetTrouble();
                // What has left must agree with what the form showed just before. Otherwise he
                // would read one thing and order another.
                EXPECT_EQ(read(owner.orders[0]), read(shown)) << next;
            }
        }
    }
}

// Or his holding would be sold, or what he does not hold would be sold first.
TEST_F(Forms, WhoHasBoughtBackSellsFirstAgainButNothingElse)
{
    using enum Lm_OT;
    const auto logInBoth = [this] { // for two accounts
        LogOut();
        LogIn("demo");
        LogIn("second");
        DealMgr()->UpdateAccount(kService);
    };
    logInBoth();
    // Enters and sends one order for the product that stands there. Side, price, volume and Enter
    // come in this order, as the fitting price depends on the side.
    const auto trade = [this](Lm_BS side) {
        Click(side == Lm_BS::Buy ? CMiniTradeBase::Buy : CMiniTradeBase::Sell);
        const CString symbol = GetForm().GetOrder().ProdID;
        Enter(Price, CTradeFormatUtil::FormatPrice(GetRestingPrice(symbol, side)));
        Enter(Volume, "1");
        input::PressKey(VK_RETURN);
    };
    const auto chooseAccount = [this](int place) {
        auto& box = dynamic_cast<CComboBox&>(Get(Account));
        box.SetCurSel(place);
        box.NotifyParent(CBN_SELCHANGE());
    };
    const auto click = [this](Lm_BS side) {
        GetForm().SetOrder({.DealType = Lm_DEAL::Stock, .ProdID = "2317.TW", .BS = side, .FromQuote = true});
    };
    const auto closeOther = [this] {
        COrder closing = MakeOrder("2317.TW", Lm_BS::Sell, 1000);
        closing.OT = Margin;
        GetForm().SetOrder(closing);
        Click(CMiniTradeBase::Send);
        Enter(Symbol, "2317");
    };
    // The empty volume shows that no order is begun, so the credit is chosen for what comes next.
    // It has to go along to the new code, unlike one that belonged to the last order.
    const auto chooseAhead = [this] {
        Get(Volume).SetWindowText({});
        GetForm().SetCredit(SellFirst);
        Enter(Symbol, "2317");
    };
    // Each row names what he does between buying back and the next sale, and the credit which that
    // sale must show. Selling first lives on only for the same product or when it is chosen anew;
    // another product, account or login ends it.
    const std::tuple<const char*, std::function<void()>, Lm_OT> kMeanwhile[] = {
        {"nothing", [] {}, SellFirst},
        {"the same code", [&] { Enter(Symbol, "2330"); }, SellFirst},
        {"another one, and back", [&] { Enter(Symbol, "2317"), Enter(Symbol, "2330"); }, SellFirst},
        {"another one", [&] { Enter(Symbol, "2317"); }, Cash},
        {"another one on its purchase", [&] { Click(Buy), Enter(Symbol, "2317"), Click(Sell), Click(Buy); }, Cash},
        {"a click on another one", [&] { click(Lm_BS::Buy); }, Cash},
        {"another one closed", closeOther, Cash},
        {"an empty form", [&] { GetForm().Empty(), Enter(Symbol, "2317"); }, Cash},
        {"chosen for another one", chooseAhead, SellFirst},
        {"chosen otherwise", [&] { GetForm().SetCredit(Cash), Click(Buy); }, Cash},
        {"another account", [&] { chooseAccount(1); }, Cash},
        {"another login", logInBoth, Cash},
        {"another customer", [&] { ChangeTo("second"), logInBoth(); }, Cash},
    };
    CTradePriceSetting& setting = DealMgr()->GetTradeSetting();
    const unsigned usual = setting.m_dwStockOrderFlags;
    // Runs every row with each preset side and both with and without clearing, as these settings
    // decide what stands in the form when he comes to his next sale.
    for (const Lm_BS preset : {Lm_BS::None, Lm_BS::Buy, Lm_BS::Sell}) {
        for (const unsigned flags : {usual, 0U}) {
            for (const auto& [meanwhile, act, credit] : kMeanwhile) {
                SCOPED_TRACE(Format("%s, preset %d, flags %u", meanwhile, static_cast<int>(preset), flags));
                setting.GetTPSettingType(Lm_DEAL::Stock).DefBuySell = preset;
                setting.m_dwStockOrderFlags = flags;
                GetForm().SetOrder({.DealType = Lm_DEAL::Stock});
                // An earlier row may have left the second account chosen. The round starts from
                // the first one, otherwise the row that changes to the second would change
                // nothing.
                chooseAccount(0);
                Enter(Symbol, "2330");
                Click(Sell);
                GetForm().SetCredit(SellFirst);
                Click(Buy); // by mistake
                // First the sale, which must leave as one sold first in spite of the wrong click
                // before it, and then the purchase that buys it back in cash. The loop empties the
                // list each time, so entry 0 is the present order.
                for (const auto& [side, sent] : {std::pair(Lm_BS::Sell, SellFirst), {Lm_BS::Buy, Cash}}) {
                    owner.orders.clear();
                    trade(side);
                    ASSERT_EQ(owner.orders.size(), 1U) << GetForm().GetTrouble();
                    EXPECT_EQ(owner.orders[0].OT, sent);
                }
                act();
                Click(Sell);
                EXPECT_EQ(GetForm().GetOrder().OT, credit);
                EXPECT_NE(GetForm().GetOrder().DealAcc, "");
            }
        }
    }
}

// Enter sends from the volume, leads through code and price and sends again from the volume.
// Offset, credit and condition have to be the same the second time, though he has typed nothing.
TEST_F(Forms, WhereNothingIsClearedEnterRepeatsTheSameOrder)
{
    CTradePriceSetting& setting = DealMgr()->GetTradeSetting();
    setting.m_dwStockOrderFlags = setting.m_dwFutOptOrderFlags = 0;
    COrder closing = MakeOrder(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Sell, 1);
    closing.Offset = Lm_OFFSET::Close;
    COrder repaying = MakeOrder("2330.TW", Lm_BS::Sell, 1000);
    repaying.OT = Lm_OT::Margin;
    closing.Cond = repaying.Cond = Lm_COND::IOC;
    for (const COrder& order : {closing, repaying}) {
        ASSERT_TRUE(owner.bar.SetOrder(order));
        owner.orders.clear();
        Get(Volume).SetFocus();
        input::PressKey(VK_RETURN);
        // Trace: the first Enter has sent and moved on to the code; the next ones go to the price
        // and to the volume; the third is pressed there and sends. That makes 2 orders by 4
        // presses.
        for (const auto field : {Symbol, Price, Volume}) {
            EXPECT_TRUE(Get(field).HasFocus());
            input::PressKey(VK_RETURN);
        }
        ASSERT_EQ(owner.orders.size(), 2U);
        EXPECT_EQ(owner.orders[0].GetXML(), owner.orders[1].GetXML());
        GetForm().GoTo(Volume);
        input::Type("3"); // in place of the number that stands there
        // Both orders were for one unit, 1 contract or 1000 shares, so 3 typed over it gives three
        // times the volume. Added to the number it would be 13.
        EXPECT_EQ(GetForm().GetOrder().Vol, 3 * order.Vol);
        owner.isSilent = true;
        input::PressKey(VK_RETURN);
        owner.isSilent = false;
        COrder lost = owner.orders.back();
        // The answer says that nobody knows what became of the order. Even where nothing is
        // cleared the volume then goes, so that one more Enter cannot repeat an order that may be
        // in force.
        lost.StateWord |= orderstate::Unknown;
        SendMessage(lost.Form, WM_ORDERRESULTS({.orders = {lost}}));
        EXPECT_EQ(GetForm().GetOrder().Vol, 0) << "it may be in force";
    }
}

// Or else his next press would open a position in place of closing one.
TEST_F(Forms, AnOrderThatClosesAPositionStillDoesOnceItWasRefusedWhateverCameBeforeTheAnswer)
{
    COrder closing = MakeOrder(GetKey("FIMTXN*1.TF").GetReadID(), Lm_BS::Sell, 4);
    closing.Offset = Lm_OFFSET::Close;
    owner.isSilent = true;
    // What may happen between sending and the answer. In the last case he already types a number
    // for the rest, and this keeps the offset even if the first order was accepted.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"settings are stored", [] { DealMgr()->SaveTradeSetting(); }},
        {"he presses its side again", [this] { Click(Sell); }},
        {"he begins to close the rest", [this] { Enter(Volume, "1"), DealMgr()->SaveTradeSetting(); }},
    };
    for (const auto& [what, happen] : cases) {
        for (const unsigned answer : {0U, orderreport::Failure}) {
            ASSERT_TRUE(owner.bar.SetOrder(closing));
            Click(CMiniTradeBase::Send);
            happen();
            EXPECT_EQ(GetForm().GetOrder().Offset, Lm_OFFSET::Close) << what;
            COrder answered = owner.orders.back();
            answered.ReportFlags |= answer;
            SendMessage(answered.Form, WM_ORDERRESULTS({.orders = {answered}}));
            DealMgr()->SaveTradeSetting();
            // The flag tells whether the form has been emptied for something new. Only then may
            // the offset go back to Automatic; as long as something of the closing order stands
            // there, it must go on closing.
            const bool isNext = GetForm().IsUntouched(); // it has left, and nothing of it stands there
            EXPECT_EQ(GetForm().GetOrder().Offset, isNext ? Lm_OFFSET::Automatic : Lm_OFFSET::Close) << what << answer;
        }
    }
}

// A number typed after a click on a side went elsewhere, and all of the position was sold.
TEST_F(Forms, ASideOrAChoiceInAListLeavesTheKeyboardWhereHeTypes)
{
    constexpr int kBuyInCash = VK_F1, kSellInCash = VK_F1 + 4;
    // Clicks on a control, and in a list goes on to choose the next entry and closes it by Enter.
    // That Enter belongs to the list and must not reach the form.
    const auto choose = [this](CMiniTradeBase::Control control, bool isList) {
        input::Click(Get(control), {5, 5});
        if (isList) input::PressKey(VK_DOWN), input::PressKey(VK_RETURN);
    };
    struct Case {
        CMiniTradeBase::Control at, chosen, next;
    };
    // Each case gives the field where he types, what he clicks on and where the keyboard must be
    // afterwards. It returns to his field, unless the price is no longer asked for or the code is
    // already complete.
    for (const auto& [at, chosen, next] : {Case{Volume, Buy, Volume},
                                           {Volume, Credit, Volume},
                                           {Volume, PriceType, Volume},
                                           {Price, Sell, Price},
                                           {Price, PriceType, Volume}, // at the market's there is none
                                           {Symbol, Buy, Price}}) {    // the code is complete
        SCOPED_TRACE(Format("%d %d", at, chosen));
        ASSERT_TRUE(owner.bar.SetOrder(MakeOrder("2317.TW", Lm_BS::Sell, 5000)));
        GetForm().GoTo(at);
        choose(chosen, chosen == Credit || chosen == PriceType);
        EXPECT_TRUE(Get(next).HasFocus());
        if (chosen != Buy && chosen != Sell) continue;
        GetForm().GoTo(at);
        // The same side by its function key, from the same field. Keyboard and mouse must leave
        // him at the same place.
        owner.bar.TakeKey({.code = chosen == Buy ? kBuyInCash : kSellInCash});
        EXPECT_TRUE(Get(next).HasFocus()) << "by its key";
    }
    ASSERT_TRUE(owner.bar.SetOrder({.DealType = Lm_DEAL::Stock}));
    GetForm().GoTo(Symbol);
    choose(Buy, false);
    input::Type("2330");
    EXPECT_EQ(GetForm().GetOrder().ProdID, "2330.TW");
    owner.answer = orderreport::Failure;
    GetForm().GoTo(Volume);
    Click(CMiniTradeBase::Send);
    ASSERT_EQ(owner.orders.size(), 1U);
    // The order was refused and still stands there, yet a click on a side now leads to the code
    // and not back to the volume where he was before.
    Click(Sell);
    EXPECT_TRUE(Get(Symbol).HasFocus()) << "the next one may be another";
    owner.answer = 0;
    auto& deals = dynamic_cast<CComboBox&>(*owner.bar.GetDlgItem(CTradeBar::kDeals.value));
    input::Click(deals, {5, 5});
    input::PressKey(VK_DOWN);
    input::PressKey(VK_RETURN);
    EXPECT_NE(GetForm().GetDealType(), Lm_DEAL::Stock);
    EXPECT_TRUE(Get(Symbol).HasFocus());
}

// A code typed into the number, or nowhere, led to another order for the last product.
TEST_F(Forms, OnceAnOrderHasLeftTheNextOneBeginsWithItsCode)
{
    // Once with Enter and once by the button. Either way the four figures typed blindly behind the
    // order have to become the new code and not a volume of 2303 lots.
    for (const bool clicks : {false, true}) {
        ASSERT_TRUE(owner.bar.SetOrder(MakeOrder("2317.TW", Lm_BS::Buy, 5000)));
        GetForm().GoTo(Volume);
        if (clicks) Click(CMiniTradeBase::Send);
        else input::PressKey(VK_RETURN);
        input::Type("2303");
        EXPECT_EQ(GetForm().GetOrder().ProdID, "2303.TW") << clicks;
    }
    EXPECT_EQ(owner.orders.size(), 2U);
}

// Or it would be refused there, and his next figure would be for the product before it.
TEST_F(Forms, ALetterWhereANumberStandsBeginsTheNextCode)
{
    for (const auto field : {Price, Volume}) {
        ASSERT_TRUE(owner.bar.SetOrder(MakeOrder("MXF01.TF", Lm_BS::Sell, 1)));
        GetForm().GoTo(field);
        // The product in the form is another month of the same contract, so a code that had been
        // lost would show. The letters typed into the number field begin a new code, which the
        // form completes to its full name.
        input::Type("MXF02");
        EXPECT_EQ(GetForm().GetOrder().ProdID, "MXFN02.TF");
    }
}

// He must not buy what he means to sell. With a preset for purchases he sells 2317, and turns to another product.
TEST_F(Forms, NoPresetTurnsASideThatStandsForAnOrderOrThatHeHasChosen)
{
    using enum Lm_BS;
    // Sets the product in the price that is given, or in an empty order, and hands it to the form
    // as a click would. Without a price only the name was clicked.
    const auto click = [this](const char* symbol, COrder price = {}) {
        std::tie(price.DealType, price.ProdID) = std::pair(Lm_DEAL::Stock, symbol);
        GetForm().SetOrder(price);
    };
    const COrder offer{.BS = Sell, .Price = 100, .FromQuote = true};
    // Such a price was paid and is nobody's offer. Its side is therefore no reason to turn his
    // own, and the results below are the same as for a click on the name.
    const COrder paid{.BS = Buy, .Price = 40, .FromQuote = true, .FromPaid = true};
    const auto begin = [this] { Enter(Symbol, "2317"), Click(CMiniTradeBase::Sell); };
    const auto send = [&](const CString& volume, unsigned answer = 0) {
        begin();
        owner.answer = answer;
        Enter(Price, CTradeFormatUtil::FormatPrice(GetRestingPrice("2317.TW", Lm_BS::Sell)));
        Enter(Volume, volume);
        input::PressKey(VK_RETURN);
    };
    const auto refuse = [&] { send("1", orderreport::Failure); };
    const auto keep = [] { DealMgr()->GetTradeSetting().m_dwStockOrderFlags = 0; }; // nothing is cleared
    struct Case {
        const char* name;
        std::function<void()> happen;
        // Expected sides after a code that he types and after a click on another product. They
        // differ where a side is his own: his typing keeps it, while a click has to leave the side
        // open.
        Lm_BS typed, clicked;
    };
    // Three results are possible for the new product. The preset applies where his former order is
    // done; his own sale stays where he has chosen it for what follows; None stands where it is
    // unclear, so that he is asked.
    const Case cases[] = {
        {"nothing stands there", [] {}, Buy, Buy},
        {"he has begun it", begin, Sell, None},
        {"the form refuses its number", [&] { send("1.5"); }, Sell, None},
        {"he takes the side back", [&] { begin(), input::PressKey(VK_F1 + 3); }, None, None},
        {"refused", refuse, None, None},
        {"refused, and he is asked for the side", [&] { refuse(), click("2412.TW"); }, None, None},
        {"sent", [&] { send("1"); }, Buy, Buy},
        {"not answered yet", [&] { owner.isSilent = true, send("1"); }, Buy, Buy},
        {"the same, and another number", [&] { owner.isSilent = true, send("1"), Enter(Volume, "2"); }, None, None},
        {"sent, and he sells again", [&] { send("1"), Click(CMiniTradeBase::Sell); }, Sell, Sell},
        {"sent, and the side is kept", [&] { keep(), send("1"); }, Sell, Sell},
        {"refused, and the side is kept", [&] { keep(), refuse(); }, Sell, None},
        {"an offer that he has clicked", [&] { click("2412.TW", offer); }, None, None},
        {"the same before an answer", [&] { owner.isSilent = true, send("1"), click("2317.TW", offer); }, None, None},
        {"a position", [&] { GetForm().SetOrder(MakeOrder("2317.TW", Sell, 1000)); }, None, None},
        {"he buys", [&] { begin(), Click(CMiniTradeBase::Buy); }, Buy, Buy},
        {"he logs in again", [&] { begin(), ChangeTo("demo"); }, None, None},
        {"refused, and he logs in again", [&] { refuse(), ChangeTo("demo"); }, None, None},
        {"refused, and another customer", [&] { refuse(), ChangeTo("second"); }, Buy, Buy},
    };
    // The member pointer picks the column of the case that belongs to this way. Two ways share one
    // column, since a name and a paid price must lead to the same side.
    const std::tuple<const char*, std::function<void()>, Lm_BS Case::*> ways[] = {
        {"typed", [this] { Enter(Symbol, "2303"); }, &Case::typed},
        {"its name", [&] { click("2303.TW"); }, &Case::clicked},
        {"its last price", [&] { click("2303.TW", paid); }, &Case::clicked},
    };
    for (const Case& each : cases) {
        for (const auto& [way, turn, side] : ways) {
            // Cases change the customer, the flags and the preset, so each round sets all three
            // again before the form is emptied.
            ChangeTo("demo");
            DealMgr()->GetTradeSetting().m_dwStockOrderFlags = CTradePriceSetting::kClearing;
            DealMgr()->GetTradeSetting().GetTPSettingType(Lm_DEAL::Stock).DefBuySell = Buy;
            ASSERT_TRUE(owner.bar.SetOrder({.DealType = Lm_DEAL::Stock}));
            each.happen();
            turn();
            EXPECT_EQ(GetForm().GetOrder().BS, each.*side) << each.name << ", " << way;
            // An order that was left without an answer gets it now, and the owner answers again
            // from here on. Otherwise it would still be open when the next case begins.
            if (!std::exchange(owner.isSilent, false)) continue;
            SendMessage(owner.orders.back().Form, WM_ORDERRESULTS({.orders = {owner.orders.back()}}));
        }
    }
}

TEST_F(Forms, ANewPresetReachesTheFormInWhichHeHasBegunNothing)
{
    using enum Lm_BS;
    CTradePriceSetting& settings = DealMgr()->GetTradeSetting();
    const COrder product{.DealType = Lm_DEAL::Stock, .ProdID = "2317.TW"};
    const auto name = [&, this] { GetForm().SetOrder(product); };
    const auto send = [this](unsigned answer) {
        owner.answer = answer;
        GetForm().SetOrder(MakeOrder("2317.TW", Sell, 10'000));
        Click(CMiniTradeBase::Send);
    };
    const auto enterAndClickOnNoPrice = [&, this] {
        name();
        Enter(Volume, "10");
        // The click names the same product without a price, so it brings nothing that would
        // replace what he entered. His number still counts as begun, and the new preset has to
        // stay away.
        COrder clicked = product;
        clicked.FromQuote = true;
        GetForm().SetOrder(clicked);
    };
    // Takes only the flag for the volume away while the order is sent, and sets it again
    // afterwards. The number stays in the form though the order has left.
    const auto sendAndKeepNumber = [&] {
        settings.m_dwStockOrderFlags &= ~CTradePriceSetting::ClearVolume;
        send(0);
        settings.m_dwStockOrderFlags |= CTradePriceSetting::ClearVolume;
    };
    // Each row tells what happened before the preset changes from a sale of 10 to a purchase of 1,
    // and what must stand there then. The new one arrives where nothing is begun; a choice, a
    // number, a refusal or an open order keeps the old values.
    const std::tuple<const char*, std::function<void()>, Lm_BS, int> cases[] = {
        {"nothing", [] {}, Buy, 1},
        {"an order has left", [&] { send(0); }, Buy, 0},
        {"its number stays", sendAndKeepNumber, Buy, 10},
        {"he has chosen", [&] { name(), Click(CMiniTradeBase::Sell); }, Sell, 10},
        {"he has entered a number", enterAndClickOnNoPrice, Sell, 10},
        {"refused", [&] { send(orderreport::Failure); }, Sell, 10},
        {"not answered yet", [&] { owner.isSilent = true, send(0); }, Sell, 10},
        {"a product that he has clicked", name, Buy, 1},
    };
    CTPSettingType& setting = settings.GetTPSettingType(Lm_DEAL::Stock);
    setting.BarPriceType = CTPSettingType::BarPrice::OtherSide;
    for (const auto& [what, happen, side, lots] : cases) {
        std::tie(setting.DefBuySell, setting.DefPieces) = std::pair(Sell, 10);
        GetForm().SetOrder({.DealType = Lm_DEAL::Stock});
        happen();
        std::tie(setting.DefBuySell, setting.DefPieces) = std::pair(Buy, 1);
        DealMgr()->SaveTradeSetting(); // as its dialog does
        const COrder order = GetForm().GetOrder();
        EXPECT_EQ(std::pair(order.BS, order.Vol), std::pair(side, lots * 1000)) << what;
    }
    // The last case has taken the new side. Its price must follow, for with the other side's price
    // set, a purchase is offered another one than a sale.
    EXPECT_EQ(GetForm().GetOrder().Price, GetFitPrice(GetForm().GetOrder())) << "that of a purchase";
}

// He is asked for the side and gives it, so the next Enter is a reply and not a blind repetition.
// It has to send at the first press, although the same hurry is still going on.
TEST_F(Forms, TheSideForWhichHeIsAskedIsAnAnswer)
{
    ASSERT_TRUE(owner.bar.SetOrder({.DealType = Lm_DEAL::Stock}));
    Enter(Symbol, "2317");
    Enter(Price, CTradeFormatUtil::FormatPrice(GetRestingPrice("2317.TW", Lm_BS::Buy)));
    Enter(Volume, "1");
    input::Hurry customer;
    customer.Wait(1.5); // for the price
    input::PressKey(VK_RETURN);
    EXPECT_EQ(GetForm().GetTrouble(), CString(text::CheckNoSide));
    GetForm().SetSide(Lm_BS::Buy);
    GetForm().GoTo(Volume);
    customer.Wait(3);
    input::PressKey(VK_RETURN);
    EXPECT_EQ(owner.orders.size(), 1U) << GetForm().GetTrouble();
}

TEST_F(Forms, EnterInAnEmptyFormLeavesThePresetNumberWhereItIs)
{
    DealMgr()->GetTradeSetting().GetTPSettingType(Lm_DEAL::Stock).DefPieces = 2;
    GetForm().SetOrder({.DealType = Lm_DEAL::Stock});
    GetForm().GoTo(Symbol);
    // Enter on an empty code has nothing to confirm and must not lead on to the volume. Pressed
    // four times, it leaves the empty code and the preset 2 as they are.
    for (int press = 0; press < 4; ++press) {
        input::PressKey(VK_RETURN);
        EXPECT_EQ(std::pair(Get(Symbol).GetWindowText(), Get(Volume).GetWindowText()),
                  std::pair(CString(), CString("2")))
            << press;
    }
    EXPECT_EQ(GetForm().GetTrouble(), CString(text::CheckNoSymbol));
}

// Also with figures, once they are more than an order takes.
TEST_F(Forms, ACodeTypedIntoTheNumberBeginsTheNextOrder)
{
    owner.answer = orderreport::Failure; // of which he hears too late
    // The first text is more than an order can take in lots, and the second begins with zeros as
    // no number does. Both can only be codes, although the keyboard was in the volume.
    for (const CString next : {"2303", "0050"}) {
        ASSERT_TRUE(owner.bar.SetOrder(MakeOrder("2317.TW", Lm_BS::Buy, 5000)));
        GetForm().GoTo(Volume);
        input::PressKey(VK_RETURN);
        // Code, price and volume follow each other with an Enter behind each. From the volume the
        // first text moves to the code, 20 becomes the price and 2 lots become 2000 shares.
        for (const CString& typed : {next, CString("20"), CString("2")}) {
            input::Type(typed);
            input::PressKey(VK_RETURN);
        }
        const COrder order = GetForm().GetOrder();
        EXPECT_EQ(std::tuple(order.ProdID, order.Price, order.Vol), std::tuple(next + ".TW", 20.0, 2000));
    }
}

// The form leads him there to mend it, while he types on without a look.
TEST_F(Forms, ACodeTypedIntoARefusedPriceBeginsTheNextOrderAndABetterPriceDoesNot)
{
    const COrder order = MakeOrder("2317.TW", Lm_BS::Buy, 5000);
    const CString better = CTradeFormatUtil::FormatPrice(order.Price);
    for (const auto& [typed, symbol] :
         {std::pair(CString("2303"), "2303.TW"), {"0050", "0050.TW"}, {better, "2317.TW"}}) {
        ASSERT_TRUE(owner.bar.SetOrder(order));
        // This price is refused and he is led back to it. What he types there next may be a better
        // price or the next code, and the form has to tell which from the figures.
        Enter(Price, "100.03");
        GetForm().GoTo(Volume);
        const input::Hurry customer;
        input::PressKey(VK_RETURN);
        ASSERT_TRUE(Get(Price).HasFocus()) << GetForm().GetTrouble();
        input::Type(typed);
        input::PressKey(VK_RETURN);
        EXPECT_EQ(GetForm().GetOrder().ProdID, symbol) << typed;
        // A better price leads on to the volume and leaves the product. A code has moved to its
        // own field, so the focus stands in the price, which is still to be entered for the new
        // product.
        EXPECT_TRUE(Get(typed == better ? Volume : Price).HasFocus()) << typed;
    }
    EXPECT_TRUE(owner.orders.empty());
}

// A message comes by itself while he types the next order. The display may tell the window beneath of his next key.
TEST_F(Forms, WhatAMessageHasCutOffIsNoCodeAndNoNumber)
{
    // Each row gives the field, what he typed before the message, what he types while it is open,
    // and the reason expected. Neither part may pass for the whole: 12 cut off before its 0 is no
    // price of 12.
    const std::tuple<CMiniTradeBase::Control, CString, CString, CString> cases[] = {
        {Symbol, "2330", "8", text::CheckNoSymbol},
        {Price, "12", "0", text::CheckNoPrice},
        {Volume, "1", "2", text::CheckNoVolume},
    };
    for (const auto& [field, begun, rest, reason] : cases) {
        for (const bool isAhead : {false, true}) {
            SCOPED_TRACE(begun + rest);
            ASSERT_TRUE(owner.bar.SetOrder(MakeOrder("2317.TW", Lm_BS::Buy, 5000)));
            Enter(field, begun);
            // In one round the keys go to the window beneath the message, in the other to the
            // message itself. The form must not take the rest in either way.
            const auto typeOn = [&] { isAhead ? input::TypeAhead(owner, rest) : input::Type(rest); };
            const auto answer = [] { input::AnswerBox(DialogResult::Ok); };
            // The message blocks until it is answered, so the typing and the answer are run while
            // it is open. The answer has to be the last step, because it ends the wait.
            input::During({typeOn, answer}, [this] { ShowMessage(&owner, "refused"); });
            EXPECT_TRUE(Get(field).HasFocus());
            Click(CMiniTradeBase::Send);
            EXPECT_EQ(GetForm().GetTrouble(), reason);
        }
    }
    EXPECT_TRUE(owner.orders.empty());
}

// He is in the middle of a number when the login ends. The product was complete and comes back;
// the number may lack its last figures and is dropped, so 0 is expected and neither 1000 nor
// 12000.
TEST_F(Forms, WhatALogoutHasCutOffIsNoNumberWhenHeComesBack)
{
    GetForm().SetOrder(MakeOrder("2317.TW", Lm_BS::Buy, 5000));
    Enter(Volume, "1");
    {
        const input::Hurry customer;
        input::Type("2");
        LogOut();
        DealMgr()->UpdateAccount(kService);
        input::Settle();
    }
    ChangeTo("demo");
    EXPECT_EQ(std::pair(GetForm().GetOrder().ProdID, GetForm().GetOrder().Vol), std::pair(CString("2317.TW"), 0));
}

// There a figure may be a number or a code, and he types on before he can read that the last one was refused.
TEST_F(Forms, WhatHeTypesInHongKongBehindAnOrderIsTheNextOne)
{
    // Types the fields one behind another with Enter after each, as he does who knows the way by
    // heart. Nothing is looked at in between.
    const auto type = [this](const std::vector<CString>& fields) {
        for (const CString& field : fields) {
            input::Type(field);
            input::PressKey(VK_RETURN);
        }
    };
    DealMgr()->GetTradeSetting().m_dwForeignOrderFlags = 0; // nothing is cleared
    for (const unsigned answer : {0U, +orderreport::Failure}) {
        owner.answer = answer;
        owner.orders.clear();
        ASSERT_TRUE(owner.bar.SetOrder({.DealType = Lm_DEAL::Overseas, .BS = Lm_BS::Buy}));
        GetForm().GoTo(Symbol);
        // The second line begins with 1, which could be a number of shares or a code. Behind an
        // order it must be a code, also if that order was refused, and so 39 is the price and 500
        // the volume of the next one.
        type({"5", "40", "500"});
        type({"1", "39", "500"});
        ASSERT_EQ(owner.orders.size(), 2U);
        const COrder& next = owner.orders[1];
        EXPECT_EQ(std::tuple(next.ProdID, next.Vol), std::tuple("00001.HK", 500)) << answer;
    }
    owner.answer = 0;
    owner.orders.clear();
    input::Hurry customer;
    // Now it is the form that refuses, before anything is sent. He types on without having seen
    // it, so none of the later entries may leave as an order, and the form says that his entry was
    // refused.
    type({"5", "40", "300"}); // no whole lot
    type({"1", "39", "500"});
    EXPECT_TRUE(owner.orders.empty());
    EXPECT_EQ(GetForm().GetTrouble(), CString(text::FormEntryWasRefused));
    customer.Wait(1.5);
    input::Type("500");
    // The wait is too short to show that he has read the reason, and Enter is held back. After the
    // longer pause the same key sends one order.
    customer.Wait(2.5); // he types slowly, and does not look either
    input::PressKey(VK_RETURN);
    EXPECT_TRUE(owner.orders.empty());
    customer.Wait(5);
    input::PressKey(VK_RETURN);
    EXPECT_EQ(owner.orders.size(), 1U);
}

// After some odd shares 3 are 3 lots again, and after whole lots 3 shares again where he has chosen to count these.
TEST_F(Forms, WhatAPositionIsCountedInEndsWithItsOrderOrItsProduct)
{
    // Each row gives the product of a position, the product after it and the control that chooses
    // to count in shares. For the first that is the type of trade, for the second a box of its
    // own.
    for (const auto& [symbol, next, choice] :
         {std::tuple("2317.TW", "2330", TradeType), {"7501.TW", "7502", InShares}}) {
        for (const bool countsShares : {false, true}) {
            SCOPED_TRACE(Format("%s, counts shares: %d", symbol, countsShares));
            // The position is counted the other way than his choice: 300 odd shares where he
            // counts lots, and 2000 in whole lots where he counts shares. So it has to change the
            // counting for itself and then give it back.
            COrder position = MakeOrder(symbol, Lm_BS::Sell, countsShares ? 2000 : 300);
            if (!countsShares && choice == TradeType) position.TT = Lm_TT::OddLot;
            position.ETT = !countsShares && choice == InShares;
            ASSERT_TRUE(owner.bar.SetOrder({.DealType = position.DealType}));
            Get(choice).SetFocus();
            if (countsShares) input::PressKey(choice == TradeType ? VK_DOWN : VK_SPACE);
            for (const bool isSent : {true, false}) {
                ASSERT_TRUE(owner.bar.SetOrder(position));
                ASSERT_EQ(GetForm().GetOrder().Vol, position.Vol);
                if (isSent) Click(CMiniTradeBase::Send);
                else Enter(Symbol, next);
                EXPECT_EQ(GetForm().GetOrder().Vol, 0);
                Enter(Volume, "3");
                // Behind the position 3 means what he has chosen, 3 shares or 3 lots of 1000. That
                // holds whether the order was sent or he turned to another code.
                EXPECT_EQ(GetForm().GetOrder().Vol, countsShares ? 3 : 3000) << isSent;
            }
        }
    }
    EXPECT_EQ(owner.orders.size(), 4u);
}

// He has learned them by heart: side, code, price, volume.
TEST_F(Forms, TheSameKeysOrderTheSameWhateverStoodThereBefore)
{
    CTradePriceSetting& setting = DealMgr()->GetTradeSetting();
    const CString near = GetKey("FIMTXN*1.TF").GetReadID(), far = GetKey("FIMTXN*2.TF").GetReadID();
    // Each row gives the market, its flags, the products of the order before and those of the
    // order under test. The flags are references, so a change in the loop reaches the settings.
    const std::tuple<Lm_DEAL, unsigned&, std::vector<CString>, std::vector<CString>> markets[] = {
        {Lm_DEAL::Stock, setting.m_dwStockOrderFlags, {"2303.TW"}, {"2002.TW"}},
        {Lm_DEAL::Futures, setting.m_dwFutOptOrderFlags, {"MXF02.TF"}, {near}},
        {Lm_DEAL::FuturesM, setting.m_dwFutOptOrderFlags, {"MXF01.TF", "MXF02.TF"}, {near, far}},
        {Lm_DEAL::Overseas, setting.m_dwForeignOrderFlags, {"00005.HK"}, {"00001.HK"}}};
    // Types an order without its last Enter. For the same product the code is left as it stands
    // and only confirmed, and a volume of 0 means that he gives up before typing one.
    const auto type = [this](const std::vector<CString>& symbols, double price, int volume, bool isSame = false) {
        Click(Buy);
        GetForm().GoTo(Symbol);
        for (const CString& symbol : symbols) {
            if (!isSame) input::Type(symbol.substr(0, symbol.rfind('.')));
            input::PressKey(VK_RETURN);
        }
        input::Type(CTradeFormatUtil::FormatPrice(price));
        input::PressKey(VK_RETURN);
        if (volume > 0) input::Type(std::to_string(volume));
    };
    const auto choose = [this](CMiniTradeBase::Control box, int key = VK_END) {
        // Not every market has each of these lists. Where one is missing the step is left out, and
        // the same round still runs for the others.
        if (!GetForm().GetDlgItem(box)) return;
        Get(box).SetFocus();
        input::PressKey(key);
    };
    enum class Before { OnlyDefaults, Refused, Kept, Kind, GivenUp, Session, Position, AtOnce, AtOnceAtMarket };
    using enum Before;
    for (const auto& [deal, flags, others, symbols] : markets) {
        ASSERT_TRUE(owner.bar.ChangeTrade(deal));
        const auto getPrice = [this](const auto& each) {
            return each.size() > 1 ? 10 : GetRestingPrice(each[0], Lm_BS::Buy);
        };
        const auto getLot = [deal](const auto& each) {
            return deal == Lm_DEAL::Overseas ? COrderUtil::GetLotSize(each[0]) : 1;
        };
        const int lot = getLot(symbols);
        const unsigned usual = flags;
        for (const Before before :
             {OnlyDefaults, Refused, Kept, Kind, GivenUp, Session, Position, AtOnce, AtOnceAtMarket}) {
            SCOPED_TRACE(Format("%s after %d", symbols[0], static_cast<int>(before)));
            const bool isSame = before == AtOnce || before == AtOnceAtMarket; // product, whose code he need not type
            // Only a single product can stand for a position here. For the pair of futures this
            // round goes the other way and types an order like the rest.
            if (before == Position && others.size() == 1) {
                COrder position = MakeOrder(others[0], Lm_BS::Sell, 7000);
                std::tie(position.OT, position.Offset) = std::pair(Lm_OT::Margin, Lm_OFFSET::Close);
                GetForm().SetOrder(position);
            } else if (before != OnlyDefaults) {
                const auto& typed = isSame ? symbols : others;
                type(typed, getPrice(typed), before == GivenUp ? 0 : 7 * getLot(typed));
            }
            if (before == Kind || isSame) choose(Condition);
            if (before == Kind || before == Kept || before == GivenUp) choose(PriceType);
            if (before == Session) choose(TradeType);
            if (before == AtOnceAtMarket) choose(PriceType, VK_DOWN);
            // These rounds really send the order before. For the refused one the answer is a
            // failure, and for the kept one nothing is cleared, so both leave a full form behind.
            if (before == Refused || before == Kept || isSame) {
                flags = before == Kept ? 0 : usual;
                owner.answer = before == Refused ? orderreport::Failure : 0;
                Get(Volume).SetFocus();
                input::PressKey(VK_RETURN);
            }
            owner.answer = 0;
            owner.orders.clear();

            const double price = getPrice(symbols);
            // Now come the keys under test, and the result may not depend on the round. Before the
            // last Enter no order may have left, or a key typed for one field would have confirmed
            // another.
            type(symbols, price, 2 * lot, isSame);
            EXPECT_TRUE(owner.orders.empty()) << "before he has typed how many";
            input::PressKey(VK_RETURN);
            flags = usual;
            ASSERT_EQ(owner.orders.size(), 1U) << GetForm().GetTrouble();
            const COrder& order = owner.orders[0];
            const auto [first, second] = COrderUtil::GetLegs(order);
            EXPECT_EQ(std::tuple(first.symbol, second.symbol, order.BS, order.Price, order.Vol, order.PT, order.Cond),
                      std::tuple(symbols[0],
                                 symbols.size() > 1 ? symbols[1] : CString(),
                                 Lm_BS::Buy,
                                 price,
                                 deal == Lm_DEAL::Stock ? 2000 : 2 * lot,
                                 Lm_PT::Limit,
                                 Lm_COND::ROD));
            // Credit and offset are compared apart from the rest: whatever stood there, the keys
            // alone must give an order in cash that does not close a position.
            EXPECT_EQ(std::tuple(order.TT, order.OT, order.Offset == Lm_OFFSET::Close),
                      std::tuple(GetUsualTradeType(deal), Lm_OT::Cash, false));
        }
    }
}

// Else a limit order would go out at once where he wants the closing price.
TEST_F(Forms, WhatHeChoosesBeforeTheProductStaysWhateverStoodThere)
{
    constexpr int kSellInCash = VK_F1 + 4;
    // Both choices take the limit away, one by the closing price and one by the market's. Each is
    // made before a product is named, in an empty form and behind an order that has left.
    for (const auto& [box, key] : {std::pair(TradeType, VK_END), {PriceType, VK_DOWN}}) {
        for (const bool isSent : {false, true}) {
            SCOPED_TRACE(Format("%d, sent before: %d", static_cast<int>(box), isSent));
            GetForm().SetOrder({.DealType = Lm_DEAL::Stock});
            if (isSent) {
                Enter(Symbol, "2002");
                Click(Buy);
                Enter(Volume, "1");
                input::PressKey(VK_RETURN);
            }
            owner.orders.clear();
            Get(box).SetFocus();
            input::PressKey(key);
            const COrder chosen = GetForm().GetOrder();
            EXPECT_FALSE(HasLimit(chosen));
            owner.bar.TakeKey({.code = kSellInCash});
            // Both codes are typed over each other, so the choice has to survive a first code that
            // was wrong. Then Enter leads past the price, which this order does not have, and 1 is
            // the volume.
            for (const CString code : {"2330", "2303"}) { // he has mistyped the first one
                Get(Symbol).SetFocus();
                input::PressKey('A', {.control = true});
                input::Type(code);
            }
            input::PressKey(VK_RETURN);
            input::Type("1");
            input::PressKey(VK_RETURN);
            ASSERT_EQ(owner.orders.size(), 1U) << GetForm().GetTrouble();
            const COrder& order = owner.orders[0];
            EXPECT_EQ(std::tuple(order.ProdID, order.BS, order.TT, order.PT, order.Vol),
                      std::tuple("2303.TW", Lm_BS::Sell, chosen.TT, chosen.PT, 1000));
        }
    }
    // One whose number he has not typed anew leaves with its kind of price all the same.
    DealMgr()->GetTradeSetting().m_dwStockOrderFlags = 0; // nothing is cleared
    // The loop has left 1 order in the list. One more leaves here and a third at market for
    // another code, although the number was typed for the second. The code after that starts with
    // a limit again.
    Click(Buy);
    Enter(Volume, "1");
    Click(CMiniTradeBase::Send);
    Enter(Symbol, "2002");
    Get(PriceType).SetFocus();
    input::PressKey(VK_DOWN);
    Click(CMiniTradeBase::Send);
    ASSERT_EQ(owner.orders.size(), 3U);
    EXPECT_EQ(owner.orders[2].PT, Lm_PT::Market);
    Enter(Symbol, "2303");
    EXPECT_EQ(GetForm().GetOrder().PT, Lm_PT::Limit);
    // What he chooses beside that of an order that has left does not keep its kind of price.
    for (const CMiniTradeBase::Control box : {Condition, TradeType}) {
        GetForm().SetOrder(MakeOrder("2002.TW", Lm_BS::Buy, 1000));
        Get(PriceType).SetFocus();
        input::PressKey(VK_DOWN);
        Click(CMiniTradeBase::Send);
        Get(box).SetFocus();
        input::PressKey(VK_DOWN);
        Enter(Symbol, "2303");
        EXPECT_EQ(GetForm().GetOrder().PT, Lm_PT::Limit) << box;
    }
    // Nor does what he chooses for its kind of price keep the condition.
    GetForm().SetOrder({.DealType = Lm_DEAL::Stock});
    COrder atOnce = MakeOrder("2002.TW", Lm_BS::Buy, 1000);
    atOnce.Cond = Lm_COND::FOK;
    GetForm().SetOrder(atOnce);
    Click(CMiniTradeBase::Send);
    Get(PriceType).SetFocus();
    // He chooses the type of price behind an order with FOK and does not touch the condition. With
    // the next code both go back to the usual, a limit and ROD.
    input::PressKey(VK_DOWN);
    Enter(Symbol, "2303");
    EXPECT_EQ(std::pair(GetForm().GetOrder().PT, GetForm().GetOrder().Cond), std::pair(Lm_PT::Limit, Lm_COND::ROD))
        << "it was for more of the same";
    DealMgr()->GetTradeSetting().m_dwStockOrderFlags = CTradePriceSetting::kClearing;
    // Nor does what he chooses where his next order is one of another window.
    for (const bool isFirst : {false, true}) {
        if (isFirst) GetForm().SetOrder({.DealType = Lm_DEAL::Stock});
        else Click(Buy), Enter(Volume, "1"), Click(CMiniTradeBase::Send);
        Get(PriceType).SetFocus();
        input::PressKey(VK_DOWN);
        const auto elsewhere = std::make_shared<COrder>(MakeOrder("2317.TW", Lm_BS::Buy, 1000));
        DealMgr()->SendOrder({elsewhere}, AUTH_OPTION::New, {.confirm = SendWay::Confirm::Never});
        EXPECT_EQ(GetForm().GetOrder().PT, Lm_PT::Limit) << isFirst;
    }
    // He gives it up: for the next code his price would become the number.
    for (const bool isClicked : {false, true}) {
        SCOPED_TRACE(isClicked);
        GetForm().SetOrder({.DealType = Lm_DEAL::Stock});
        Get(PriceType).SetFocus();
        input::PressKey(VK_DOWN);
        if (isClicked) GetForm().SetOrder({.DealType = Lm_DEAL::Stock, .ProdID = "2330.TW", .FromQuote = true});
        else Enter(Symbol, "2330");
        if (!isClicked) input::PressKey(VK_RETURN);
        EXPECT_EQ(GetForm().GetOrder().PT, Lm_PT::Market);
        Enter(Symbol, "2303");
        EXPECT_EQ(GetForm().GetOrder().PT, Lm_PT::Limit);
    }
}

// 5 shares would become 5 lots.
TEST_F(Forms, WhatHeChoosesBeforeHeClicksOnAProductStaysToo)
{
    for (const auto& [box, key] : {std::pair(TradeType, VK_DOWN), {TradeType, VK_END}, {PriceType, VK_DOWN}}) {
        for (const bool isPrice : {false, true}) {
            SCOPED_TRACE(Format("%d %d, price: %d", static_cast<int>(box), key, isPrice));
            GetForm().SetOrder(MakeOrder("2002.TW", Lm_BS::Buy, 1000));
            Click(CMiniTradeBase::Send);
            GetForm().SetCredit(Lm_OT::Margin);
            Get(box).SetFocus();
            input::PressKey(key);
            const COrder chosen = GetForm().GetOrder();
            // The clicked product brings neither a volume nor an account. Only the code, and in
            // one of the rounds a price, may then change in the form.
            COrder clicked = MakeOrder("2303.TW", Lm_BS::Buy, 0);
            clicked.DealAcc.clear();
            clicked.FromQuote = isPrice;
            GetForm().SetOrder(clicked);
            const COrder order = GetForm().GetOrder();
            EXPECT_EQ(std::tuple(order.ProdID, order.TT, order.PT, order.OT),
                      std::tuple("2303.TW", chosen.TT, chosen.PT, chosen.OT));
            // Makes sure that his choice really differs from the ordinary one. Otherwise the
            // comparison above would hold even if the form had forgotten it.
            EXPECT_NE(std::pair(order.TT, order.PT), std::pair(Lm_TT::Regular, Lm_PT::Limit));
        }
    }
}

TEST_F(Forms, AConditionComesBackWithTheSessionThatHasIt)
{
    Get(Condition).SetFocus();
    input::PressKey(VK_END);
    Get(TradeType).SetFocus();
    // The keys walk through the types of trade from one to the next. Two of them know only ROD, so
    // FOK is set aside there and is back as soon as the regular one is chosen.
    for (const auto& [key, condition] :
         {std::pair(VK_DOWN, Lm_COND::ROD), {VK_END, Lm_COND::ROD}, {VK_HOME, Lm_COND::FOK}}) {
        input::PressKey(key);
        EXPECT_EQ(GetForm().GetOrder().Cond, condition) << key;
    }
}

TEST_F(Forms, BarsAndLayoutsOfferOnlyTheMarketsThatAreSupported)
{
    // The support is narrowed while the form for stocks is open, so the bar has to leave it by
    // itself and go to a market that is left. From then on it turns a stock order away.
    owner.bar.SetSupportTrade(support::Contracts);
    EXPECT_EQ(owner.bar.GetTrade(), Lm_DEAL::Futures);
    EXPECT_FALSE(owner.bar.SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000)));
    // The menu of layouts is made from the same set of markets. It must have an entry of a
    // supported type, while the second search must find none of the types that are not supported.
    const CXmlNode layout = CLayoutBuilder::GetMenuXML(support::Contracts, kService);
    EXPECT_TRUE(layout.SelectSingleNode("//GroupDoc[@type='14']"));
    EXPECT_FALSE(layout.SelectSingleNode("//*[@type='1' or @type='16']"));
}
} // namespace
