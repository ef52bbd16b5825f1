// What a ladder decides about orders, without its window.
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Session.h"
#include "RvProxy/Fields.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeCenter.h"
#include "testing/Hurry.h"
#include "trade/ladder/LadderTrader.h"
#include "trade/ladder/PriceWnd.h"
#include "trade/testing/ShareOrders.h"
#include "trade/testing/TestTrader.h"

namespace
{
using enum Lm_BS;
using enum LadderGesture;

// Any side but Buy is written as S.
const char* GetName(Lm_BS side) { return side == Buy ? "B" : "S"; }

// Writes down what reaches the window around the ladder.
class CHost final : public IQuickTradeHost
{
public:
    CQTModeData& GetModeData() override { return settings; }
    const CLadderOrders& GetOrders() const override { return orders; }
    bool DoTradePrice(Lm_BS side, Lm_PT type, int price) override
    {
        // At the market the price is only a marker, so the type of the order is written in its
        // place.
        return Write(price == kAtMarket ? Format("%s at %d", GetName(side), static_cast<int>(type))
                                        : Format("%s %d", GetName(side), price));
    }
    bool DoTradePrices(Lm_BS side, const std::vector<int>& prices) override
    {
        CString text = GetName(side);
        for (const int price : prices)
            text += " " + std::to_string(price);
        return Write(text);
    }
    bool CancelOne(int price, Lm_BS side) override { return Write(Format("cancel %s %d", GetName(side), price)); }
    bool CancelAll(std::optional<Lm_BS> side) override
    {
        // Without a side it stands for both, and "cancel" is written alone.
        return Write(side ? Format("cancel %s", GetName(*side)) : CString("cancel"));
    }
    bool DoTradeMIT(Lm_BS side, int price) override { return Write(Format("touch %s %d", GetName(side), price)); }
    bool CancelMITTasks(Lm_BS side, std::optional<int> price) override
    {
        // Without a price it writes 0, which differs from the text for any real price.
        return Write(Format("untouch %s %d", GetName(side), price.value_or(0)));
    }
    bool SetSymbol(const CString&) override { return false; }
    void RequeryOrders() override {}
    void RequeryPositions() override {}
    std::vector<CString> GetProductLists() const override { return {}; }
    void FocusLadder() override {}
    bool TakeFigures(const CString& typed) override { return Write("volume " + typed); }
    bool OnSpecialKey(int key) override { return Write(Format("key %d", key)); }
    void SetHoldingVol2Edit() override { Write("holdings"); }

    bool Write(const CString& text)
    {
        // Calls are joined with a comma, so a gesture that orders twice gives "B 1, B 1" and fails
        // the comparison. The result is true: to the trader every call that is written down has
        // succeeded.
        done += (done.empty() ? "" : ", ") + text;
        return true;
    }
    CQTModeData5 settings;
    CLadderOrders orders;
    CString done;
};

class Ladder : public testing::Test, public CTestTrader
{
protected:
    explicit Ladder(const LadderLayout& layout = kLadder5) : layout_(layout), trader_(layout, rows_)
    {
        // The rows have to be built before last_ is taken from their centre.
        rows_.Build(GetKey("2330.TW"));
        trader_.SetHost(&host_);
        // New settings have this off.
        host_.settings.mitEnable = true;
        last_ = rows_.GetPrice(rows_.GetCentre());
    }
    // Row numbers grow as prices fall: a positive number gives a price below the last one, a
    // negative one a price above it.
    int PriceBeside(int rows) const { return rows_.GetPrice(rows_.GetCentre() + rows); }
    CString Do(LadderCell cell, Lm_BS side, int price, LadderGesture gesture)
    {
        trader_.DoTrade(layout_.Find(cell, side), price, gesture);
        // Takes the text out and leaves it empty, so that each gesture is judged by its own calls
        // alone.
        return std::exchange(host_.done, {});
    }
    CString Press(int code, Keys held = {}, bool isRepeated = false)
    {
        trader_.DoKey({.code = code, .held = held, .isRepeated = isRepeated});
        return std::exchange(host_.done, {});
    }

    // Only a reference is kept, so the layout has to outlive the test.
    const LadderLayout& layout_;
    CHost host_;
    // Has to stand before trader_, which is given the rows when it is constructed.
    CLadderRows rows_;
    CLadderTrader trader_;
    int last_ = 0;
};

// A double click is a click before it, so where one is enough it orders no second time.
TEST_F(Ladder, OnlyTheChosenClickOrdersAndOnlyTheChosenButtonCancels)
{
    const CString bought = Format("B %d", last_), cancelled = Format("cancel B %d", last_);
    // The two switches, then what each of the four gestures has to lead to. An empty text means
    // that nothing may reach the host.
    const struct {
        bool isDouble, rightCancels;
        CString byClick, byDoubleClick, byRight, byRightDouble;
    } cases[] = {{true, false, "", bought, "", ""},
                 {false, false, bought, "", "", ""},
                 {true, true, "", bought, "", cancelled},
                 {false, true, bought, "", cancelled, ""}};
    for (const auto& each : cases) {
        host_.settings.dblClk = each.isDouble;
        host_.settings.rBtnDel = each.rightCancels;
        EXPECT_EQ(Do(LadderCell::Depth, Buy, last_, Click), each.byClick);
        EXPECT_EQ(Do(LadderCell::Own, Buy, last_, DoubleClick), each.byDoubleClick);
        EXPECT_EQ(Do(LadderCell::Depth, Buy, last_, RightClick), each.byRight);
        EXPECT_EQ(Do(LadderCell::Depth, Buy, last_, RightDoubleClick), each.byRightDouble);
    }
    // The last case still holds here, with the right button cancelling. The buttons in the cells
    // work nevertheless.
    EXPECT_EQ(Do(LadderCell::Cancel, Sell, last_, Button), Format("cancel S %d", last_));
    EXPECT_EQ(Do(LadderCell::Touched, Sell, last_, Click), Format("touch S %d", last_));
    EXPECT_EQ(Do(LadderCell::CancelTouched, Buy, last_, Button), Format("untouch B %d", last_));
}

TEST_F(Ladder, NothingIsOrderedWithoutAPriceOrWhileItIsLocked)
{
    host_.settings.dblClk = false;
    EXPECT_EQ(Do(LadderCell::Price, None, last_, Click), "");
    // A price of 0 is none.
    EXPECT_EQ(Do(LadderCell::Depth, Buy, 0, Click), "");
    host_.settings.rBtnDel = true;
    EXPECT_EQ(Do(LadderCell::Depth, Buy, kAtMarket, Click), ""); // he has not allowed it
    // Cancelling at the market needs no permission, unlike ordering there.
    EXPECT_EQ(Do(LadderCell::Own, Buy, kAtMarket, RightClick), Format("cancel B %d", kAtMarket));
    EXPECT_EQ(Do(LadderCell::Touched, Buy, kAtMarket, Click), "");
    host_.settings.marketPriceOrder = true;
    EXPECT_EQ(Do(LadderCell::Depth, Buy, kAtMarket, Click), Format("B at %d", static_cast<int>(Lm_PT::Market)));
    trader_.ChangeLockTrade(true);
    // Both texts are joined, so neither the order nor the cancelling may get through while it is
    // locked.
    EXPECT_EQ(Do(LadderCell::Depth, Buy, last_, Click) + Do(LadderCell::Cancel, Buy, last_, Button), "");
    // The lock also holds for direct calls, which do not come through a cell.
    EXPECT_FALSE(trader_.TradeAtMarket(Buy) || trader_.TradeAt(Sell, last_) || trader_.CancelAll(std::nullopt));
    EXPECT_EQ(host_.done, "");
}

TEST_F(Ladder, SeveralPricesGoAwayFromTheMarketAndEndWithTheLadder)
{
    host_.settings.dblClk = false;
    host_.settings.spreadOrder = true;
    host_.settings.spreadNum = 3;
    host_.settings.spreadPt = 2;
    // Three prices, two rows apart, are rows 0, 2 and 4 from the one clicked. Buying goes down the
    // ladder and selling goes up.
    EXPECT_EQ(Do(LadderCell::Depth, Buy, last_, Click), Format("B %d %d %d", last_, PriceBeside(2), PriceBeside(4)));
    EXPECT_EQ(Do(LadderCell::Depth, Sell, last_, Click), Format("S %d %d %d", last_, PriceBeside(-2), PriceBeside(-4)));
    host_.settings.marketPriceOrder = true; // which is one price
    EXPECT_EQ(Do(LadderCell::Depth, Buy, kAtMarket, Click), Format("B at %d", static_cast<int>(Lm_PT::Market)));
    const int lowest = rows_.GetPrice(rows_.GetLowest()), beforeIt = rows_.GetPrice(rows_.GetLowest() - 1);
    // The next price would lie two rows on, one beyond the lowest. It is left out, and the first
    // is still ordered.
    EXPECT_EQ(Do(LadderCell::Depth, Buy, beforeIt, Click), Format("B %d", beforeIt));
    EXPECT_EQ(Do(LadderCell::Depth, Buy, lowest, Click), Format("B %d", lowest));
    host_.settings.spreadPt = host_.settings.spreadNum = 0; // a damaged file
    // GetSpreadStep and GetSpreadCount take a 0 as 1, so one order goes out and not none.
    EXPECT_EQ(Do(LadderCell::Depth, Buy, last_, Click), Format("B %d", last_));
    host_.settings.hotKeys = true; // which has no use for it
    EXPECT_EQ(Do(LadderCell::Depth, Buy, last_, Click), Format("B %d", last_));
}

TEST_F(Ladder, KeysOrderAtThePricesThatHeHasChosenAndEachPressOnce)
{
    EXPECT_EQ(Press(VK_LEFT) + Press(VK_SPACE), ""); // they are off
    host_.settings.hotKeys = true;
    EXPECT_EQ(Press(VK_LEFT) + "; " + Press(VK_RIGHT), Format("B %d; S %d", last_, last_)); // as he has moved nothing
    // One step moves both prices away from the last one: that for buying a row down, that for
    // selling a row up.
    Press(VK_DOWN);
    EXPECT_EQ(Press(VK_LEFT), Format("B %d", PriceBeside(1)));
    EXPECT_EQ(Press(VK_RIGHT), Format("S %d", PriceBeside(-1)));
    // A key that is held down repeats, and must not order again.
    EXPECT_EQ(Press(VK_LEFT, {}, true), "");
    EXPECT_EQ(Press(VK_LEFT, {.alt = true}) + Press(VK_SPACE, {.control = true}), ""); // a way back, an input method
    EXPECT_EQ(Press(VK_ESCAPE), Format("key %d", VK_ESCAPE));
    EXPECT_EQ(Press(VK_ESCAPE, {}, true), "");
    // The switch marketPriceOrder is off here; it does not bind this key.
    EXPECT_EQ(Press(VK_LEFT, {.shift = true}), Format("B at %d", static_cast<int>(Lm_PT::Market)));
    EXPECT_EQ(Press(VK_NUMPAD0 + 1), "volume 1");
    Press(VK_SHIFT); // with which some keyboards type figures there
    // The figures add up: 1 and then 0 make 10, and the Shift between them does not begin a new
    // number.
    EXPECT_EQ(Press(VK_NUMPAD0), "volume 10");
    Press(VK_LEFT); // what he types after an order is for another one
    // Without the order in between this would be 102.
    EXPECT_EQ(Press(VK_NUMPAD0 + 2), "volume 2");
    // These are places among the keys, not key codes. Left and Space are not at place 1, and with
    // Shift Left stays off too.
    host_.settings.keyCheck = {1};
    EXPECT_EQ(Press(VK_LEFT) + Press(VK_SPACE) + Press(VK_LEFT, {.shift = true}), "");
    host_.settings.keyCheck = {1, 3};
    // Far more steps than the ladder has rows. The price for selling stops at the highest row and
    // does not leave the ladder.
    for (int step = 0; step < 2'000; ++step)
        Press(VK_DOWN);
    EXPECT_EQ(Press(VK_RIGHT), Format("S %d", rows_.GetPrice(rows_.GetHighest())));
}

TEST_F(Ladder, KeysOrderOnlyAtPricesThatHeSees)
{
    host_.settings.hotKeys = true;
    int middle = rows_.GetCentre(), around = 3; // the rows that he sees
    // Stands in for the window and tells whether a row was in sight. Without fiveCenter it also
    // scrolls to that row, but the answer is still no, so the row counts as seen only the next
    // time.
    trader_.showRow = [&](int row) {
        const bool isSeen = std::abs(row - middle) <= around;
        if (!isSeen && !host_.settings.fiveCenter) middle = row;
        return isSeen;
    };
    const auto stepDown = [this](int steps) {
        while (steps-- > 0)
            Press(VK_DOWN);
    };
    host_.settings.fiveCenter = true;
    // Eight steps, but only three rows on each side are in sight, so both prices stop at the
    // third.
    stepDown(8);
    EXPECT_EQ(Press(VK_LEFT) + Press(VK_RIGHT), Format("B %dS %d", PriceBeside(3), PriceBeside(-3)));
    around = 1; // in a smaller window
    {
        // While this lives, the press follows too quickly on the change of the prices. Further
        // down, the same step without it is followed by an order.
        const input::Hurry customer;
        stepDown(1);
        EXPECT_EQ(Press(VK_LEFT), ""); // he can't know yet that they are back at the last price
    }
    around = 3;
    stepDown(8);
    around = 1;
    // The price is in the third row and only one on each side is seen now, so nothing is ordered.
    EXPECT_EQ(Press(VK_LEFT), "");
    stepDown(1);
    // The step has led back to the last price, not to the row below it.
    EXPECT_EQ(Press(VK_LEFT), Format("B %d", last_));

    host_.settings.fiveCenter = false;
    // The last price is now 20 rows from the middle and out of sight.
    middle += 20; // the market has gone
    {
        const input::Hurry customer;
        EXPECT_EQ(Press(VK_LEFT) + Press(VK_LEFT), ""); // the first one brings the price into sight
    }
    // The row has been in sight since the first press, and the hurry is over.
    EXPECT_EQ(Press(VK_LEFT), Format("B %d", last_));
    stepDown(8);
    EXPECT_EQ(Press(VK_LEFT), Format("B %d", PriceBeside(8)));
    // The two prices are 16 rows apart and only three rows are seen, so the view that followed the
    // buying price can't show this one. The first press scrolls, the second orders.
    EXPECT_EQ(Press(VK_RIGHT), "");
    EXPECT_EQ(Press(VK_RIGHT), Format("S %d", PriceBeside(-8)));
}

TEST_F(Ladder, NoOtherKeyTouchesAnOrder)
{
    host_.settings.hotKeys = true;
    std::map<int, CString> done;
    for (int code = 0; code < 256; ++code) {
        // Up lies between Left and Right among the codes and would shift the price for selling.
        // This also drops typed figures, or 1 and 2 would become 12.
        trader_.ResetCursors();
        if (const CString told = Press(code); !told.empty()) done[code] = told;
    }
    std::map<int, CString> meant{{VK_LEFT, Format("B %d", last_)},
                                 {VK_RIGHT, Format("S %d", last_)},
                                 {VK_SPACE, "cancel"},
                                 {VK_SLASH, "cancel B"},
                                 {VK_DIVIDE, "cancel B"},
                                 {VK_MULTIPLY, "cancel S"}};
    for (const int special : {VK_ESCAPE, VK_HOME, VK_INSERT})
        meant[special] = Format("key %d", special);
    for (int digit = 0; digit < 10; ++digit)
        meant[VK_NUMPAD0 + digit] = Format("volume %d", digit);
    // Comparing the whole maps also finds a key that does something and is not expected to.
    EXPECT_EQ(done, meant);
}

TEST_F(Ladder, TheNumberPadTypesFiguresWithoutNumLockTooWhereKeysTrade)
{
    const auto press = [this](int code) {
        trader_.ResetCursors();
        trader_.DoKey({.code = code, .isOnPad = true});
        return std::exchange(host_.done, {});
    };
    // With the hot keys off, Home on the pad is still the special key.
    EXPECT_EQ(press(VK_HOME), Format("key %d", VK_HOME));
    host_.settings.hotKeys = true;
    int digit = 0;
    // In the order of the figures 0 to 9 on the pad. Left and Right are among them, so there they
    // type 4 and 6 and do not order.
    for (const int code : {VK_INSERT, VK_END, VK_DOWN, VK_NEXT, VK_LEFT, VK_CLEAR, VK_RIGHT, VK_HOME, VK_UP, VK_PRIOR})
        EXPECT_EQ(press(code), Format("volume %d", digit++));
}

// For a moment the new day has neither a price nor limits.
TEST_F(Ladder, TheKeysKeepTheirDistanceFromTheLastPriceOverNight)
{
    host_.settings.hotKeys = true;
    for (int step = 0; step < 3; ++step)
        Press(VK_DOWN);
    const auto build = [this](const CStockKey& key) {
        const int centre = rows_.GetCentre();
        rows_.Build(key);
        // The cursors are rows, so they have to move as far as the centre does. If it went from
        // row 40 to 0 and back, they would move by -40 and then by 40, and keep their three rows.
        trader_.MoveCursors(rows_.GetCentre() - centre);
    };
    // An empty key stands for the moment without data.
    build(CStockKey());
    build(GetKey("2330.TW"));
    EXPECT_EQ(Press(VK_LEFT), Format("B %d", PriceBeside(3)));
}

TEST_F(Ladder, BeforeTheFirstTradeItStandsWhereTheMarketWillOpen)
{
    const CString future = "MXFN01.TF";
    // 14:59 in milliseconds since midnight.
    constexpr int kBeforeTheNight = (14 * 60 + 59) * 60'000;
    const double close = COrderUtil::GetPrice(GetKey(future), field::ReferencePrice);
    house::SetClock({kNow.date, kBeforeTheNight}, 0);
    const CStockKey& key = GetKey(future);
    // Quotes arrive later than the clock is set. The test needs the state in which there is a bid
    // but no trade yet. The closing price is only told if that fails.
    ASSERT_TRUE(Await([&] { return key.GetField(field::Price) <= 0 && key.GetField(field::BestBid) > 0; })) << close;
    rows_.Build(key);
    EXPECT_EQ(rows_.GetPrice(rows_.GetCentre()), key.GetField(field::BestBid));
}

// It has closed at the highest price of its day.
TEST_F(Ladder, OnceADayIsOverItGoesOnBeyondThatDaysLimits)
{
    const CStockKey& key = GetKey("2330.TW");
    // The first price above the day's limit, which the ladder may show only once that limit is no
    // longer in force.
    const int highest = key.GetField(field::LimitUp), next = key.FindUpperPrice(highest);
    CMarket::Get().OnQuote("2330.TW", {{field::Price, highest}});
    ASSERT_TRUE(Await([&] { return CLadderRows::GetLastPrice(key) == highest; }));
    // On day 0 the limits hold, and the price is neither in the ladder nor allowed. With the
    // trading date one day on, it is both.
    for (const int day : {0, 1}) {
        KYSSetTDate(kService, LmTradingDate::Stocks, {.date = CTime::FromDate(AddDays(kNow.date, day))});
        rows_.Build(key);
        EXPECT_EQ(rows_.FindRow(next) >= 0, day == 1);
        EXPECT_EQ(IsWithinLimits(key, next), day == 1);
    }
}

TEST_F(Ladder, WithoutUsualLimitsThereAreAlwaysPricesOnBothSidesOfTheLastOne)
{
    constexpr int kRows = 20;
    const CStockKey& key = GetKey("2330.TW");
    const auto trade = [&](int price) {
        CMarket::Get().OnQuote("2330.TW",
                               {{field::Price, price}, {field::LimitDown, 1}, {field::LimitUp, 900'000'000}});
        // A failure here leaves only the lambda, so the next trade is still tried.
        ASSERT_TRUE(Await([&] { return key.GetField(field::Price) == price; }));
        rows_.Build(key);
        EXPECT_EQ(rows_.GetPrice(rows_.GetCentre()), price);
        EXPECT_TRUE(rows_.IsPrice(rows_.GetCentre() - kRows) && rows_.IsPrice(rows_.GetCentre() + kRows));
    };
    trade(last_);
    // PriceBeside counts from the centre of the latest build. This goes 40 rows up, and the next
    // call 40 rows down from there.
    trade(PriceBeside(-40));
    trade(PriceBeside(40));
}

class Ladder4 : public Ladder
{
protected:
    Ladder4() : Ladder(kLadder4) {}
};

// --- The day's orders

LMP_QUERYORDER_RECORD MakeWorking(const CString& id, Lm_BS side, double price, int volume, int matched = 0)
{
    LMP_QUERYORDER_RECORD order{{.TT = Lm_TT::Regular, .StockID = "2330.TW", .BS = side}};
    order.OID = id;
    order.Price = price;
    order.Vol = volume;
    order.MatchVol = matched;
    // Together with IsWorking this makes the order one that CopyCancellable takes.
    order.ActionFlag = orderaction::Cancel;
    order.IsWorking = true;
    return order;
}

TEST_F(Ladder, AnOrderIsNotCancelledTwiceThoughNewerListsArrive)
{
    // Prices of the ladder are whole hundredths, those of an order are not: 58000 there is 580.0
    // here. GetLadderPrice leads back.
    const double price = last_ / 100.0;
    const std::vector<LMP_QUERYORDER_RECORD> list{MakeWorking("a", Buy, price, 3000, 1000),
                                                  MakeWorking("b", Sell, price, 1000)};
    CLadderOrders& orders = host_.orders;
    orders.Set({}, ShareOrders(list), CLadderOrders::Shown::Working);
    const int at = GetLadderPrice("2330.TW", Lm_PT::Limit, price);
    EXPECT_EQ(std::tuple(orders.GetSum(Buy, at).volume, orders.GetSum(Buy, at).matched), std::tuple(3000, 1000));

    const OrderArray cancelled = orders.CopyCancellable(Buy, {at});
    // Has to end the test if it fails, as the first element is used below.
    ASSERT_EQ(cancelled.size(), 1U);
    CTradeCenter& center = DealMgr()->GetTradeCenter();
    center.BeginCancelling(*cancelled[0]);
    // The list is the old one and knows nothing of the cancelling. The order must stay out all the
    // same, so the mark can't be kept in the list.
    orders.Set({}, ShareOrders(list), CLadderOrders::Shown::Working);
    EXPECT_TRUE(orders.CopyCancellable(Buy).empty());
    center.EndCancelling(*cancelled[0], true); // the exchange has still to cancel it
    EXPECT_TRUE(orders.CopyCancellable(Buy).empty());
    center.EndCancelling(*cancelled[0], false); // it was refused
    // Only the refusal gives the order back, so both sides are there again.
    EXPECT_EQ(orders.CopyCancellable(std::nullopt).size(), 2U);
}

TEST_F(Ladder, WhatNoListHasYetIsOpenOnceAndWhereItsProductIsShown)
{
    const auto send = [this](const CString& symbol, Lm_BS side, Lm_COND condition = Lm_COND::ROD) {
        COrder order = MakeOrder(symbol, side, 1000);
        order.Cond = condition;
        return DealMgr()->GetTradeCenter().AddSent(order);
    };
    const auto listed = send("2330.TW", Buy), unnamed = send("2330.TW", Buy), sale = send("2330.TW", Sell),
               other = send("2317.TW", Buy), refused = send("2330.TW", Buy);
    const auto urgent = send("2330.TW", Buy, Lm_COND::IOC);
    // With the id of the order in the list below, the two are one order and must be counted once.
    listed->order->OID = "a";
    // Both are answered, but only the first has an id. The other one counts as refused.
    for (const auto& each : {listed, refused}) {
        each->answeredAt = GetTickCount();
        each->answered.SetEvent();
    }
    // Carries only the account and the product, which decide whose sent orders belong to this
    // ladder.
    COrder blank;
    blank.SetAccount(kService, GetAccount(AccountKind::Securities));
    blank.ProdID = "2330.TW";
    host_.orders.Set(blank, ShareOrders({MakeWorking("a", Buy, last_ / 100.0, 1000)}), CLadderOrders::Shown::Working);
    // The listed one, the unnamed one and the urgent one. The sale is on the other side, another
    // is for a different product, and the refused one does not count.
    EXPECT_EQ(host_.orders.CollectOpen(Buy).size(), 3U);
    urgent->hasLeft = true; // and is filled by now, or has ended
    const OrderArray open = host_.orders.CollectOpen(Buy);
    ASSERT_EQ(open.size(), 2U);
    EXPECT_EQ(std::pair(open[0]->OID, open[1]), std::pair(CString("a"), unnamed->order));
    // The two for buying and the sale.
    EXPECT_EQ(host_.orders.CollectOpen(std::nullopt).size(), 3U);
    // None of them stands at this price.
    EXPECT_EQ(host_.orders.CollectOpen(Buy, {1}).size(), 0U);
    EXPECT_EQ(host_.orders.CopyCancellable(Buy).size(), 1U) << "it has no name yet by which it could be replaced";
}

TEST_F(Ladder, WhatIsCancelledIsNotOpenThoughNoListTellsOfIt)
{
    CTradeCenter& center = DealMgr()->GetTradeCenter();
    COrder blank = MakeOrder("2330.TW", Buy, 1000);
    const auto sent = center.AddSent(blank);
    sent->order->OID = "a";
    sent->answeredAt = GetTickCount();
    sent->answered.SetEvent();
    host_.orders.Set(blank, {}, CLadderOrders::Shown::Working);
    // The refused cancelling comes first and must leave the order open for the second round. Only
    // the accepted one removes it, though the list stays empty throughout.
    for (const bool isAccepted : {false, true}) {
        EXPECT_EQ(host_.orders.CollectOpen(Buy), OrderArray{sent->order});
        center.BeginCancelling(*sent->order);
        center.EndCancelling(*sent->order, isAccepted);
    }
    EXPECT_EQ(host_.orders.CollectOpen(Buy), OrderArray());
}

TEST_F(Ladder, OrdersThatHaveANumberAndNoIdAreCancelledToo)
{
    std::vector<LMP_QUERYORDER_RECORD> list{MakeWorking("", Buy, last_ / 100.0, 1000),
                                            MakeWorking("", Buy, last_ / 100.0, 2000)};
    // The ids are empty in both, so only these numbers tell the orders apart. Compared by id alone
    // they would be one.
    for (int number = 1; LMP_QUERYORDER_RECORD & order : list)
        order.OrderNo = std::to_string(number++);
    host_.orders.Set({}, ShareOrders(list), CLadderOrders::Shown::Working);
    EXPECT_EQ(host_.orders.CopyCancellable(std::nullopt).size(), 2U);
}

// What was refused is nowhere in the market either, but he has not cancelled it.
TEST_F(Ladder, ARefusedOrderCountsAsFailedAndNotAsCancelled)
{
    LMP_QUERYORDER_RECORD cancelled = MakeWorking("a", Buy, last_ / 100.0, 3000, 1000),
                          refused = MakeWorking("b", Buy, 1, 2000);
    // Both have the same cancelled volume and neither is working; IsFailed alone tells them apart.
    cancelled.CancelVol = refused.CancelVol = 2000;
    cancelled.IsWorking = refused.IsWorking = false;
    refused.IsFailed = true;
    host_.orders.Set({}, ShareOrders({cancelled, refused}), CLadderOrders::Shown::Working);
    const CLadderOrders::Totals totals = host_.orders.GetTotals(Buy);
    // The 5000 ordered are 1000 filled, 2000 cancelled and 2000 failed, so nothing is left
    // unfilled.
    EXPECT_EQ(std::tuple(totals.ordered, totals.filled, totals.cancelled, totals.failed, totals.unfilled),
              std::tuple(5000, 1000, 2000, 2000, 0));
}

TEST_F(Ladder, AnOrderWithoutAPriceStandsWithThoseAtTheMarket)
{
    LMP_QUERYORDER_RECORD order = MakeWorking("a", Buy, 0, 1000);
    // The type is not that of a market order. The missing price is enough to put it in that row.
    order.PT = Lm_PT::LimitUp;
    host_.orders.Set({}, ShareOrders({order}), CLadderOrders::Shown::Working);
    EXPECT_EQ(host_.orders.GetSum(Buy, kAtMarket).volume, 1000);
    EXPECT_EQ(host_.orders.CopyCancellable(Buy, {kAtMarket}).size(), 1U);
}

TEST_F(Ladder, ACombinationWithTheContractIsNeitherShownAtAPriceNorCancelledWithTheOthers)
{
    LMP_QUERYORDER_RECORD combination = MakeWorking("a", Buy, last_ / 100.0, 2, 1);
    combination.TT = Lm_TT::OptionCombination;
    host_.orders.Set({}, ShareOrders({combination}), CLadderOrders::Shown::FilledToo);
    // One of the two is filled, so the fills are added as well: they must not bring the
    // combination back into the sums.
    host_.orders.AddFills();
    EXPECT_TRUE(host_.orders.GetTotal(Buy).IsEmpty());
    EXPECT_EQ(host_.orders.GetTotals(Buy).ordered, 0);
    EXPECT_TRUE(host_.orders.CopyCancellable(std::nullopt).empty());
}

// --- Settings

TEST(QuickSettings, AllValuesOutliveTheFile)
{
    CQTModeData5 data;
    data.index = 3;
    data.volumes = {7, 8};
    data.dblClk = false;
    data.hotKeys = data.mitEnable = data.marketPriceOrder = true;
    data.keyCheck = {0, 4};
    // Holds each mark that Escape has to change, in a list as well as in the single text below.
    data.prodList = {"2330.TW", "A&B'<.TW"};
    data.lastProdID = "A&B.TW";
    data.mitSellPrice = 5;
    data.colors[2].text = RGB(1, 2, 3);
    CQTModeData5 read;
    // Load looks for the windows among the children of the root, so the text needs an element
    // around it. The 3 has to be the index set above.
    read.Load(ParseXml("<Result>" + data.ToXml() + "</Result>"), 3);
    // The exchange gives the former true, so the check rests on the value read. It also clears the
    // switch in data, without which the texts compared below would differ.
    EXPECT_FALSE(std::exchange(data.marketPriceOrder, false) && read.marketPriceOrder); // he allows it each time anew
    EXPECT_EQ(read.ToXml(), data.ToXml());

    // What is no number, or not there, leaves the value as it is.
    read.Load(ParseXml("<R><QTModeData Index='3'><Normal DblClk='x' SpreadNum='4'/></QTModeData></R>"), 3);
    // The list of volumes is not in this text and stays as read before.
    EXPECT_EQ(std::tuple(read.dblClk, read.spreadNum, read.volumes), std::tuple(false, 4, std::vector{7, 8}));
    read.Load(ParseXml("<R><QTModeData Index='3'><Normal SpreadPt='0' SpreadNum='400'/><ColorSet FontSize='7'/>"
                       "</QTModeData></R>"),
              3);
    // All three are out of range and become 1, even the 400 and the 7, whose nearest ends would be
    // 10 and 3.
    EXPECT_EQ(std::tuple(read.spreadPt, read.spreadNum, read.fontSize), std::tuple(1, 1, 1));
    read.SetMITPrice(Buy, 11);
    // The price is beyond the last step and changes nothing, so the default is still there.
    EXPECT_EQ(read.GetMITPrice(Buy), -1);
}
} // namespace
