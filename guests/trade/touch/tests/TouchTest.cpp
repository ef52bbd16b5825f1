// Orders that wait until the market touches their price, on the house market.
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Session.h"
#include "RvProxy/Market.h"
#include "RvProxy/RawTicks.h"
#include "RvProxy/RvProxy.h"
#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/Thread.h"
#include "core/testing/FullDisk.h"
#include "exchange/HouseFeed.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/SafetyRules.h"
#include "program/Customer.h"
#include "program/FrameMgr.h"
#include "program/StoreNotice.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Trading.h"
#include "resources/dialogs/OrderEntry.h"
#include "resources/texts/Deal.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/Reports.h"
#include "testing/Steps.h"
#include "trade/login/MgrLm2.h"
#include "trade/login/TraderFolder.h"
#include "trade/notices/ActReportWnd.h"
#include "trade/notices/ReportDialogs.h"
#include "trade/testing/FindVisible.h"
#include "trade/testing/SlowAnswers.h"
#include "trade/testing/TestTrader.h"
#include "trade/touch/TaskMgr.h"
#include "trade/touch/TickRecord.h"
#include "ui/Popup.h"
#include "ui/ReportControl.h"

#include <cstring>

namespace
{
using enum Lm_BS;
constexpr AccountKind kStocks = AccountKind::Securities;
constexpr const char* kSymbol = "2330.TW";

// The tests move the market by setting the clock of the house; start_ and passed_ say where it
// stands. A test that sets the clock by hand has to bring passed_ in line before it calls
// PassTime, which would otherwise turn the clock back.
class TouchedOrders : public testing::Test, public CTestTrader
{
protected:
    double GetPrice() { return COrderUtil::GetPrice(GetKey(kSymbol), field::Price); }

    // So many steps above the last price; 0: the next trade touches it.
    void Arm(Lm_BS side, int steps, CMITTask::Terms terms = {}, int volume = 1000)
    {
        const CStockKey& key = GetKey(kSymbol);
        COrder order = MakeOrder(kSymbol, side, volume, GetPrice());
        // UserPrice is what the market has to touch, Price what is sent. Both begin at the same
        // step, and only then does ApplyTouchPrice settle what is sent: with 0 steps and a
        // touchPrice of 2, the order waits at the last price and goes out two steps above it.
        order.Price = order.UserPrice = StepPrice(order, steps);
        ApplyTouchPrice(order, terms.touchPrice);
        terms.symbol = key.GetID();
        // Zero belongs to FromBelow; only with a negative number does the price have to fall to
        // the order.
        terms.condition = steps >= 0 ? TouchCondition::FromBelow : TouchCondition::FromAbove;
        // The volume at this moment tells the trades that are already over from those that may
        // touch the order.
        terms.totalVolume = key.GetField(field::TotalVolume);
        ASSERT_TRUE(CTaskMgr::Get().AddTask(order, terms));
    }
    // The market moves on until nothing waits any more, or this time is over.
    bool PassTime(int seconds)
    {
        // Counted from where the clock stands now, so that several calls in one test add up.
        const int end = passed_ + seconds;
        while (CTaskMgr::Get().GetTaskCount() > 0 && passed_ < end) {
            const int total = GetKey(kSymbol).GetField(field::TotalVolume);
            // Twenty seconds at a time, each awaited before the next, so that the trades arrive in
            // turn instead of in one leap. PassTime(200) thus sets the clock ten times at most.
            house::SetClock({start_.date, start_.millisecond + (passed_ += 20) * 1'000}, 0);
            // Unequal, not greater, because the volume falls when a new day begins. EXPECT, as
            // ASSERT cannot stand in a function that returns a value.
            EXPECT_TRUE(Await([&] { return GetKey(kSymbol).GetField(field::TotalVolume) != total; }));
            input::Settle();
        }
        // This is true as well if nothing was waiting from the start, so it proves something only
        // after an order has been armed.
        return CTaskMgr::Get().GetTaskCount() == 0;
    }
    // The next trade touches it.
    void ArmForAnyPrice(COrder order)
    {
        // A price so low that trades are above it; Price stays as the caller made it, and with it
        // what is sent.
        order.UserPrice = 1;
        ASSERT_TRUE(CTaskMgr::Get().AddTask(
            order, {.symbol = kSymbol, .totalVolume = GetKey(kSymbol).GetField(field::TotalVolume)}));
    }
    void Fail(house::Loss loss, COrder order)
    {
        ArmForAnyPrice(std::move(order));
        // Set after the arming and before the clock moves, so that the loss falls on the order
        // that the next trade sends.
        GetBrokerage().Lose(loss);
        house::SetClock({kNow.date, kNow.millisecond + (passed_ += 60) * 1'000}, 0);
        // The task is gone before the brokerage has answered, so both have to be awaited; the loss
        // may be lifted only then.
        EXPECT_TRUE(Await([] { return CTaskMgr::Get().GetTaskCount() == 0 && DealMgr()->GetUnanswered() == 0; }));
        input::Settle();
        GetBrokerage().Lose(house::Loss::None);
    }
    // Counts the popups, not their items: a popup in which two items have these words counts once.
    static auto CountTold(const CString& words)
    {
        return std::ranges::count_if(CPopup::GetShown(), [&words](const CPopup* popup) {
            return std::ranges::any_of(
                popup->GetItems(), [&words](const PopupItem& item) { return item.text.find(words) != CString::npos; });
        });
    }
    void TurnTo(const CString& customer)
    {
        LogOut();
        // SendMessage returns only when the window has dealt with the message, so the change of
        // customer is done before the next login begins.
        SendMessage(GetFrameMgr()->GetSafeHwnd(), WM_ANOTHERCUSTOMER());
        LogIn(customer);
        DealMgr()->UpdateAccount(kService);
        input::Settle();
    }
    const CString kUnread = GetUnreadFolder() + "\\";
    // A test on another day, or one that goes back in time, changes this; if the clock has already
    // moved, it sets passed_ to 0 as well.
    house::Time start_ = kNow;
    int passed_ = 0; // since then
};

TEST_F(TouchedOrders, OneGoesOutOnceSomeStepsBeyondItsPrice)
{
    // Read before the order is armed, since the price moves on while the test waits.
    const double last = GetPrice();
    Arm(Buy, 0, {.touchPrice = 2});
    EXPECT_TRUE(QueryOrders(kStocks).empty()); // nothing has traded since
    ASSERT_TRUE(PassTime(3'600));
    ASSERT_TRUE(Await([this] { return !QueryOrders(kStocks).empty(); }));
    // Ten more minutes of trading after the touch: a task that sent its order twice would show in
    // the count below.
    house::SetClock({kNow.date, kNow.millisecond + (passed_ + 600) * 1'000}, 0);
    input::Settle();
    const std::vector<COrder> orders = QueryOrders(kStocks);
    ASSERT_EQ(orders.size(), 1U);
    // Made only so that StepPrice has an order to start from. The two steps count from the price
    // at which it was armed, not from the trade that touched it.
    COrder wanted = MakeOrder(kSymbol, Buy, 1000, last);
    EXPECT_EQ(std::tuple(orders[0].BS, orders[0].Vol, orders[0].Price), std::tuple(Buy, 1000, StepPrice(wanted, 2)));
}

// A packet of the kinds in which a stock and its trade are told.
TEST_F(TouchedOrders, APacketReadsAsTheQuoteItTells)
{
    constexpr int kPartA = 2000, kPartB = 29, kA = rawtick::kParts, kB = kA + kPartA;
    // All zeros, so that a field which is not put below reads as zero. Part B begins 2000 bytes
    // behind the start of part A, and the packet ends with its 29 bytes.
    CString packet(kB + kPartB, '\0');
    // Copied byte by byte, because the places do not all suit an int: kA + 15 and kA + 116 cannot
    // both be multiples of four. The type of the value decides how many bytes are written.
    const auto put = [&packet](int place, auto value) { std::memcpy(packet.data() + place, &value, sizeof value); };
    put(rawtick::kType, rawtick::kTickUpdate);
    // As a plain int it would also write over the two bytes behind it.
    put(rawtick::kExchange, static_cast<std::int16_t>(kExchTW));
    // Copied without an end of its own; the zeros behind it serve as one.
    std::ranges::copy(std::string_view("2330"), packet.begin() + rawtick::kCode);
    for (const auto& [place, value] : {std::pair(rawtick::kKindA, 2),
                                       {rawtick::kLengthA, kPartA},
                                       {rawtick::kTime, 93'015},
                                       {rawtick::kKindB, 1},
                                       {rawtick::kLengthB, kPartB},
                                       {kA + 15, 100'00}, // the reference price
                                       {kA + 116, 7},     // the best bid's volume, and the next one's
                                       {kA + 120, 5},
                                       {kA + 176, 100}, // traded at the bid, and at the ask
                                       {kA + 180, 300},
                                       {kB + 4, 105'00}, // the trade
                                       {kB + 8, 3},
                                       {kB + 12, 400},
                                       {kB + 16, kAtMarket},
                                       {kB + 20, 105'50}})
        put(place, value);
    GetKey(kSymbol);
    // Prices are in hundredths. The time 93'015 is 9 * 3600 + 30 * 60 + 15 = 34'215 seconds. The
    // change is 105.00 - 100.00 = 5.00, which is 5.00% of the reference price, or 500. Of 400
    // traded, 300 were at the ask: 75.00%, or 7'500. The bids' volumes give 7 + 5 = 12. A field
    // without a value can have "--" or an empty text, so number and text are both checked.
    const std::tuple<int, int, const char*> fields[] = {{field::Time, 34'215, "09:30:15"}, // the packet's own
                                                        {field::Price, 105'00, "105.00"},
                                                        {field::Volume, 3, "3"},
                                                        {field::TotalVolume, 400, "400"},
                                                        {field::BestBid, kAtMarket, "999999999"},
                                                        {field::BestAsk, 105'50, "105.50"},
                                                        {field::Change, 5'00, "5.00"},
                                                        {field::ChangeRatio, 500, "+5.00"},
                                                        {field::OuterShare, 7'500, "75.00%"},
                                                        {field::FiveBidVolume, 12, "12"},
                                                        {field::TradingDate, 0, "--"},
                                                        {field::OddBidPrice, kNoInt, ""}};
    for (const auto& [number, value, text] : fields) {
        CString read;
        EXPECT_EQ(TickRecord(packet).GetFieldText(number, read), value) << number;
        EXPECT_EQ(read, text) << number;
    }
}

TEST_F(TouchedOrders, ATradeThatIsTooSmallDoesNotTouch)
{
    // No trade here is as large as this. PassTime makes sure that the volume does change, so the
    // order stays although there are trades.
    Arm(Buy, 0, {.volumeMonitor = 90'000'000});
    EXPECT_FALSE(PassTime(200));
    EXPECT_TRUE(QueryOrders(kStocks).empty());
}

TEST_F(TouchedOrders, PricesOfABrokenLineTouchNothing)
{
    Arm(Buy, 0);
    const int total = GetKey(kSymbol).GetField(field::TotalVolume);
    // Broken for long at first, so that the line is still down when the clock jumps. Breaking it
    // again for 1 lets it return soon, and the larger volume shows that it has.
    GetMarket().BreakLine(600'000);
    ASSERT_TRUE(Await([] { return !CMarket::Get().IsAlive(); }));
    house::SetClock({kNow.date, kNow.millisecond + 600'000}, 0); // all of this was traded meanwhile
    GetMarket().BreakLine(1);
    ASSERT_TRUE(Await([&] { return GetKey(kSymbol).GetField(field::TotalVolume) > total; }));
    input::Settle();
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 1);
    // The clock was set by hand; without this PassTime would put it back to 20 seconds after the
    // start.
    passed_ = 600;
    EXPECT_TRUE(PassTime(3'600)); // but it still waits for the next trade
}

TEST_F(TouchedOrders, TheFirstTradesOfTheNextDayTouchTooThoughItsVolumeBeginsAnew)
{
    const CStockKey& key = GetKey(kSymbol);
    COrder order = MakeOrder(kSymbol, Buy, 1000, GetPrice());
    order.UserPrice = 1;
    ApplyTouchPrice(order, touchprice::Market);
    ASSERT_TRUE(CTaskMgr::Get().AddTask(
        order, {.symbol = key.GetID(), .totalVolume = key.GetField(field::TotalVolume)})); // the last trade was before
    // Nine in the morning of another day. The volume there is below the one noted at the arming,
    // so a task that waited only for a larger volume would miss these trades.
    start_ = {20261229, 9 * 60 * 60 * 1000};
    EXPECT_TRUE(PassTime(200));
}

TEST_F(TouchedOrders, TradesOfADayThatIsReplayedTouchToo)
{
    const double highest = COrderUtil::GetPrice(GetKey(kSymbol), field::High);
    const COrder order = MakeOrder(kSymbol, Buy, 1000, GetPrice());
    int steps = 1;
    // Counts the steps up to the day's high, which the last price has to be below. The order is
    // then out of reach for now, but is touched when the replay comes to that high.
    while (StepPrice(order, steps) < highest)
        ++steps;
    Arm(Buy, steps);
    ASSERT_FALSE(PassTime(40));
    // Back to nine on the same day. Both values have to change, or the replay would begin 40
    // seconds late.
    start_.millisecond = 9 * 60 * 60 * 1000;
    passed_ = 0;
    EXPECT_TRUE(PassTime(3'500));
}

// Either ends the login for a moment only, and nobody would tell him that his orders are gone.
TEST_F(TouchedOrders, AnotherPasswordOrAccountLeavesThemArmed)
{
    Arm(Buy, 0);
    LogIn("second");
    RenewLogin();
    input::Settle();
    EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 1);
    ASSERT_TRUE(PassTime(3'600));
    EXPECT_TRUE(Await([this] { return QueryOrders(kStocks).size() == 1; }));
}

TEST_F(TouchedOrders, OneThatIsTouchedWhileHisPasswordChangesGoesOut)
{
    constexpr int kWhile = 500; // in which no timer tells that the login has ended
    ArmForAnyPrice(MakeOrder(kSymbol, Buy, 1000));
    // The clock moves while the login is being renewed, so the touching trade arrives when there
    // is none; the order has to get through, and just once.
    RenewLogin([] {
        house::SetClock({kNow.date, kNow.millisecond + 60'000}, 0);
        WaitForAny({}, kWhile);
    });
    EXPECT_TRUE(Await([] { return CTaskMgr::Get().GetTaskCount() == 0; }));
    EXPECT_EQ(QueryOrders(kStocks).size(), 1U);
}

TEST_F(TouchedOrders, NoneOutlivesTheLoginOrIsSentForTheNextCustomer)
{
    Arm(Buy, 0);
    ASSERT_TRUE(GetFrame().ExecuteCommand(cmd::FullScreenAlone)); // where other notices would disturb him
    // Counted after the switch to the full screen and right before the logout, so that the one
    // popup more can only come from the logout.
    const std::size_t notices = CPopup::GetShown().size();
    LogOut();
    EXPECT_TRUE(Await([] { return CTaskMgr::Get().GetTaskCount() == 0; }));
    EXPECT_EQ(CPopup::GetShown().size(), notices + 1) << "he must not count on it any longer";
    LogIn("demo");
    const int total = GetKey(kSymbol).GetField(field::TotalVolume);
    house::SetClock({kNow.date, kNow.millisecond + 600'000}, 0);
    // The trade that would have touched the order has to be seen first; an empty list of orders
    // would prove nothing before that.
    EXPECT_TRUE(Await([&] { return GetKey(kSymbol).GetField(field::TotalVolume) > total; }));
    EXPECT_TRUE(QueryOrders(kStocks).empty());
}

// The system ends the program without a question.
TEST_F(TouchedOrders, WhoCouldNotBeAskedIsToldAfterTheNextLoginThatTheyAreGone)
{
    Arm(Buy, 0);
    const auto unarmed = CTaskMgr::Get().AddUnarmed({{MakeOrder(kSymbol, Buy, 1000), {}}}); // it awaits his rights
    SendMessage(GetFrameMgr()->GetSafeHwnd(), WM_ENDSESSION());
    GetProgram().Restart();
    // Each file gets the first 100 characters of its own text once more behind its end. Such a
    // piece must neither hide the whole reports before it nor count as one: two are expected, for
    // the armed order and the unarmed one.
    for (const FileInfo& file : ListFiles(kUnread + "*")) { // a full disk has cut off another one
        CString reports;
        ReadFile(kUnread + file.name, reports);
        EXPECT_TRUE(ReplaceFile(kUnread + file.name, reports + Left(reports, 100)));
    }
    CFile running;
    // Made after the loop, so that it keeps its content, and held open until the test ends, which
    // marks it as in use.
    EXPECT_TRUE(running.Open(kUnread + "9", CFile::Mode::Create));
    GetProgram().LogIn("2330.TW");
    LogIn("demo");
    EXPECT_TRUE(Await([] { return CountTold(text::TouchedOrderLost) == 2; }));
    EXPECT_TRUE(FileExists(kUnread + "9")) << "those of the running one are still armed";
}

TEST_F(TouchedOrders, HowTheyHaveEndedIsToldToTheirOwnerAloneUntilHeHasClosedIt)
{
    // Each text with what leads to it. With Loss::None the brokerage does answer, and its answer
    // to the sale of 400'000 is a failure. With Loss::Reply the order may have arrived or not, so
    // its state is unknown.
    const std::pair<CString, std::function<void()>> kEnds[] = {
        {text::TouchedOrderLost,
         [this] {
             Arm(Buy, 0);
             Crash();
             LogIn("demo");
         }},
        {text::TouchedOrderEnded,
         [this] {
             Arm(Buy, 0);
             LogOut();
         }},
        {text::Failed, [this] { Fail(house::Loss::None, MakeOrder(kSymbol, Lm_BS::Sell, 400'000)); }},
        {text::OrderStateUnknown, [this] { Fail(house::Loss::Reply, MakeOrder(kSymbol, Buy, 1000)); }},
    };
    // He leaves by a change of customer alone, or by a crash before it. With four ends, open and
    // closed, that makes sixteen changes to the other customer and back.
    const std::function<void()> kWaysAway[] = {[] {}, [this] { Crash(); }};
    for (const auto& [told, end] : kEnds) {
        SCOPED_TRACE(told);
        end();
        // The first round leaves the popup open, and it has to return each time its owner does.
        // The second closes it, after which it has to stay away.
        for (const bool isClosed : {false, true}) {
            EXPECT_TRUE(Await([&told] { return CountTold(told) == 1; }));
            for (CPopup* const popup : CPopup::GetShown())
                if (isClosed) popup->Close();
            EXPECT_TRUE(!isClosed || Await([&told] { return CountTold(told) == 0; }));
            for (const auto& leave : kWaysAway) {
                leave();
                TurnTo("second");
                EXPECT_EQ(CountTold(told), 0);
                TurnTo("demo");
                EXPECT_EQ(CountTold(told), isClosed ? 0 : 1);
            }
        }
    }
}

TEST_F(TouchedOrders, OneWithoutAnAnswerAtTheProgramsEndIsToldOfAfterTheNextLogin)
{
    // The popup of the first round is not closed, so left is 1 after the first restart and 2 after
    // the second.
    for (int left = 0; const bool endsSession : {true, false}) {
        ArmForAnyPrice(MakeOrder(kSymbol, Buy, 1000));
        CSlowAnswers answers;
        house::SetClock({kNow.date, kNow.millisecond + (passed_ += 60) * 1'000}, 0);
        // Only when an answer is being held back is it certain that the order was sent and is
        // still open as the program ends.
        EXPECT_TRUE(Await([&answers] { return answers.IsAnyWaiting(); }));
        const CWorkerThread server = answers.ReleaseAtEnd();
        if (endsSession) SendMessage(GetFrameMgr()->GetSafeHwnd(), WM_ENDSESSION());
        GetProgram().Restart();
        GetProgram().LogIn("2330.TW");
        LogIn("demo");
        ++left;
        EXPECT_TRUE(Await([left] { return CountTold(text::OrderAnswerLost) == left; })) << endsSession;
    }
}

TEST_F(TouchedOrders, OnTheDayAfterACrashHeReadsWhenItWasAndFirstWhatMayHaveBeenSent)
{
    constexpr int kMany = 6;
    ArmForAnyPrice(MakeOrder(kSymbol, Buy, 1000));
    CSlowAnswers answers;
    house::SetClock({kNow.date, kNow.millisecond + 60'000}, 0);
    EXPECT_TRUE(Await([&answers] { return answers.IsAnyWaiting(); }));
    // Armed after the clock has moved; as it then stands still until the crash, these six wait
    // untouched beside the one that was sent.
    for (int count = 0; count < kMany; ++count)
        Arm(Buy, 0);
    // Taken before the clock goes on to the next day, as the reports have to bear the day of the
    // crash.
    const CString crash = GetWallClock().Format("%m/%d ");
    const CWorkerThread server = answers.ReleaseAtEnd();
    Crash();
    house::SetClock({kNow.date + 1, kNow.millisecond}, 0);
    LogIn("demo");
    // Seven reports compete for the room on the screen. The one about the order that may have been
    // sent has to be among those shown.
    EXPECT_TRUE(Await([] { return CPopup::GetShown().size() > 4; })); // for more there is no room
    EXPECT_EQ(CountTold(text::AnswerLostEarlier), 1);
    EXPECT_EQ(CountTold(crash), 4);

    TurnTo("second");
    // Changed while the other customer is logged in, so that the next login of the first one
    // brings his reports as a list. That has room for all: 6 + 1 rows, with the unknown one on
    // top.
    GetLoginInfo().reportWindow = kReportsInList;
    TurnTo("demo");
    auto* const list = FindVisible<CXTPReportControl>(GetMgrLm2()->GetReports());
    ASSERT_TRUE(list && list->GetRowCount() == kMany + 1);
    EXPECT_EQ(list->GetCellText(0, 1), CString(text::OrderStateUnknown));
}

TEST_F(TouchedOrders, HeIsToldOnceThatAFullDiskKeepsNoneForACrashAndItDoesSoLater)
{
    {
        // The disk is full until the brace closes. Three orders and a further attempt to store
        // them fail in this time, but bring one popup only.
        const CFullDisk full;
        for (const double price : {1, 2})
            ArmForAnyPrice(MakeOrder(kSymbol, Buy, 1000, price));
        StoreWaiting();
        ArmForAnyPrice(MakeOrder(kSymbol, Buy, 1000));
    }
    EXPECT_EQ(CountTold(text::ActiveReport), 1);
    // There is room again, and the same call now stores all three, those armed before the failed
    // attempt included.
    StoreWaiting();
    EXPECT_EQ(CountUnread(), 3);
}

TEST_F(TouchedOrders, WhatTheClosingTradeTouchesIsNotSentForTheNextDay)
{
    // 13:45 in milliseconds: 825 minutes, or 49'500'000.
    constexpr int kClose = (13 * 60 + 45) * 60 * 1000;
    const CStockKey& key = GetKey("FITXN*1.TF");
    for (const bool isKnown : {false, true}) { // the program learns of the day's end a moment later
        // The flag counts as 0 or 1, so the second round takes place one day later.
        const int date = AddDays(kNow.date, isKnown);
        const CTime today = CTime::FromDate(date), next = CTime::FromDate(AddDays(date, 1));
        house::SetClock({date, kClose - 10'000}, 0);
        ASSERT_TRUE(Await(house::HasToldAll));
        COrder order = MakeOrder(key.GetID(), Buy, 1, COrderUtil::GetPrice(key, field::Price));
        order.UserPrice = 1;
        ApplyTouchPrice(order, touchprice::Flat);
        const int total = key.GetField(field::TotalVolume);
        ASSERT_TRUE(CTaskMgr::Get().AddTask(order, {.symbol = key.GetID(), .totalVolume = total}));
        // In the first round the brokerage still calls today the trading day, in the second it has
        // already gone on to the next one. The order may go out in neither.
        KYSSetTDate(kService,
                    LmTradingDate::Futures,
                    isKnown ? KYS_TDATE{next, LmTradingDate::BeforeSession, today}
                            : KYS_TDATE{today, LmTradingDate::Trading, today});
        const std::size_t notices = CPopup::GetShown().size();
        house::SetClock({date, kClose + 500}, 0);
        // The popup is awaited first: it shows that the closing trade has been dealt with, so that
        // the missing order is not just one that is still on its way.
        EXPECT_TRUE(Await([&] { return CPopup::GetShown().size() > notices; }));
        EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 0);
        EXPECT_TRUE(QueryOrders(AccountKind::Futures).empty());
    }
}

// The program sees the end of the night a moment later than the brokerage, for which no new day begins with it.
TEST_F(TouchedOrders, WhatTheNightsLastTradeTouchesIsNotKeptForTheMorning)
{
    constexpr int kNightsEnd = 5 * 60 * 60 * 1000;
    const CStockKey& key = GetKey("FITXN*1.TF");
    // The night session ends at five in the morning of the following day.
    const int date = AddDays(kNow.date, 1);
    house::SetClock({date, kNightsEnd - 10'000}, 0);
    ASSERT_TRUE(Await(house::HasToldAll));
    COrder order = MakeOrder(key.GetID(), Buy, 1, COrderUtil::GetPrice(key, field::LimitDown)); // any trade touches it
    order.UserPrice = order.Price;
    const int total = key.GetField(field::TotalVolume);
    ASSERT_TRUE(CTaskMgr::Get().AddTask(order, {.symbol = key.GetID(), .totalVolume = total}));
    const CTime day = CTime::FromDate(date);
    // The brokerage still has the day as trading, so unlike at the close in the afternoon the
    // order does reach it. It is then taken back, which leaves one order that no longer works.
    KYSSetTDate(kService, LmTradingDate::Futures, {day, LmTradingDate::Trading, day});
    house::SetClock({date, kNightsEnd + 500}, 0);
    EXPECT_TRUE(Await([] { return CountTold(text::TouchedOrderTakenBack) > 0; }));
    const std::vector<COrder> orders = QueryOrders(AccountKind::Futures);
    ASSERT_EQ(orders.size(), 1);
    EXPECT_FALSE(orders[0].IsWorking);
}

TEST_F(TouchedOrders, OneForAContractThatHasExpiredEndsWithAWord)
{
    const CStockKey& key = GetKey("FITXN*1.TF");
    const CString contract = key.GetReadID();
    COrder order = MakeOrder(contract, Buy, 1, COrderUtil::GetPrice(key, field::Price));
    order.UserPrice = 1;
    const auto settle = [&] { // the lists of contracts lose it later
        const CTime next = CTime::FromDate(AddDays(COrderUtil::GetLastDay(contract), 1));
        KYSSetTDate(kService, LmTradingDate::Futures, {next, LmTradingDate::BeforeSession, next});
        DealMgr()->TellOrderDay();
    };
    // Both are wrapped by hand, because a braced list needs one type and two lambdas have
    // different ones.
    for (const std::function<void()>& end :
         {std::function<void()>(settle), std::function<void()>([&] { CMarket::Get().OnSymbolRemoved(contract); })}) {
        // A volume far beyond what has been traded, so that no ordinary trade counts as a newer
        // one and the task ends through end() alone.
        ASSERT_TRUE(CTaskMgr::Get().AddTask(order, {.symbol = contract, .totalVolume = 900'000'000}));
        const std::size_t notices = CPopup::GetShown().size();
        end();
        EXPECT_TRUE(Await([] { return CTaskMgr::Get().GetTaskCount() == 0; }));
        EXPECT_EQ(CPopup::GetShown().size(), notices + 1);
    }
}

// He counts on a stop that he sees in his ladder.
TEST_F(TouchedOrders, WhoTightensHisLimitsReadsWhichOnesCannotLeaveAndTheyStay)
{
    // One lot and two lots, nine steps away while the clock stands still, so that both are still
    // waiting in each round below.
    for (const int volume : {1000, 2000})
        Arm(Buy, 9, {}, volume);
    const auto enter = [] {
        const CDialog& page = *FindVisible<CDialog>(*GetActiveWindow()->GetDlgItem(dialog::TradeSettings::Area.value));
        page.GetDlgItem(dialog::SafeStocksPage::LimitsLots)->Click();
        page.GetDlgItem(dialog::SafeStocksPage::Lots)->SetWindowText("1");
        input::PressKey(VK_RETURN);
    };
    // A second manager saves the limit in the same folder, as another running program would; the
    // first learns of it only by reading its settings again.
    const auto tightenElsewhere = [] {
        CDealMgr other;
        other.LoadSetting(GetUserDataFolder(), "guest");
        other.GetTradeSetting().m_SafeSetting = {.stockLimits = CTradeSafeSetting::MostLots, .mostLots = 1};
        EXPECT_TRUE(other.SaveTradeSetting());
        DealMgr()->RefreshTradeSetting();
    };
    CString told;
    const auto read = [&told] { told = input::AnswerBox(DialogResult::Ok); };
    using Steps = std::vector<std::function<void()>>;
    // The first way needs two steps, one that fills in the dialog and one that answers the box.
    // The second has no dialog, only the box.
    const std::pair<Steps, std::function<void()>> kWays[] = {
        {{enter, read}, [this] { GetFrame().ExecuteCommand(cmd::SafetyLimits); }}, {{read}, tightenElsewhere}};
    for (const auto& [steps, tighten] : kWays) {
        // Lifted and saved again for each way, or the second would begin with the limit of the
        // first. The cleared text makes a box that does not come fail the checks.
        DealMgr()->GetTradeSetting().m_SafeSetting = {};
        ASSERT_TRUE(DealMgr()->SaveTradeSetting());
        told.clear();
        input::During(steps, [&tighten] {
            tighten();
            input::Settle();
        });
        EXPECT_TRUE(told.ends_with(safety::AddAdvice(Format(text::SafeTooManyLots, 1)))) << told;
        // With a limit of one lot, the order for 1000 shares may still leave and is not named; the
        // one for 2000 is. Both stay armed, as the box only tells him.
        EXPECT_EQ(Find(told, "1张"), -1) << told;
        EXPECT_GE(Find(told, "2张"), 0) << told;
        EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 2);
    }
}

TEST_F(TouchedOrders, HeLearnsOfARefusal)
{
    Arm(Buy, 0);
    // Set after the arming, which it would otherwise have hindered: the rules are applied again at
    // the touch. The task then ends without an order at the brokerage, and a popup tells him.
    DealMgr()->GetTradeSetting().m_SafeSetting = {.stockLimits = CTradeSafeSetting::BarredProducts,
                                                  .barredProducts = {"2330"}};
    ASSERT_TRUE(PassTime(3'600));
    EXPECT_TRUE(Await([] { return !CPopup::GetShown().empty(); }));
    EXPECT_TRUE(QueryOrders(kStocks).empty());
}
} // namespace
