/*
 * Plays a market to CAlertWatch and checks which alerts each look reports, then tests how typed
 * values become limits and how the list fares with its file. The fixture feeds prices in
 * hundredths, so 10150 is 101.50, while alerts get their values as typed text. Its Arm already
 * takes a first look, which records what the day has shown so far; a later Look returns the texts
 * of what was met since. In between a test may break the line, begin a day or move the clock, and
 * the order of these steps is what it is about.
 */
#include "KyAlert/AlertWatch.h"
#include "RvProxy/testing/MarketHost.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"

#include <gtest/gtest.h>

namespace
{
constexpr const char* kStock = "2330.TW";

// The alerts of one stock at a reference price of 100.00.
struct AlertWatch : testing::Test {
    AlertWatch()
    {
        market.feed.GetReceiver().OnClock(20261224, 100000);
        Tell({{field::ReferencePrice, 10000}, {field::Price, 10000}, {field::High, 10100}, {field::Low, 9900}});
    }

    // The push_back may move the conditions to which the watch points, so watch.Arm must follow
    // before the next look. What is met at the look in here is not returned; it shows only in the
    // condition's switch.
    void Arm(int field, AlertRule kind, const char* value)
    {
        alerts[kStock].push_back({.field = field, .kind = kind, .value = value});
        watch.Arm(alerts);
        market.Settle();
        Look();
    }
    void Tell(std::initializer_list<FieldValue> values)
    {
        Fields changed;
        for (const FieldValue& value : values)
            changed.Set(value);
        market.feed.SetQuote(kStock, changed);
    }
    // Each trade has a volume of 1, so traded is both their number and the day's total, by which
    // the watch tells new trades from old ones.
    void Trade(int price, int second = 10 * 3600)
    {
        market.feed.AddTrade(kStock, second, price, 1);
        Tell({{field::Price, price}, {field::Volume, 1}, {field::TotalVolume, ++traded}, {field::Time, second}});
    }
    // The text of what was met since the last question.
    CString Look()
    {
        market.Settle();
        CString met;
        for (const CAlertWatch::Hit& hit : watch.Look(kStock))
            met += hit.condition->value + " ";
        return met;
    }

    // Declared first and so destroyed last: the watch goes before the alerts and the market that
    // it uses.
    MarketHost market{{MakeStock(kStock, "台积电")}};
    AlertMap alerts;
    CAlertWatch watch;
    int traded = 0;
};
} // namespace

TEST_F(AlertWatch, FiresOnceWhenThePriceIsReachedFromEitherSide)
{
    // Armed at 100.00, 101 waits from below and 99.5 from above. The day's high of 101.00 is older
    // than the alert and does not count.
    Arm(field::Price, AlertRule::Reaches, "101");
    Arm(field::Price, AlertRule::Reaches, "99.5");
    Tell({{field::Price, 10050}});
    EXPECT_EQ(Look(), "");
    Tell({{field::Price, 10150}, {field::High, 10150}});
    EXPECT_EQ(Look(), "101 ") << "it was jumped over";
    Tell({{field::Price, 9950}});
    EXPECT_EQ(Look(), "99.5 ");
    market.feed.Break();
    market.feed.Restore();
    // Both alerts went off when they were met, so passing 101.00 again tells nothing.
    Tell({{field::Price, 10100}});
    EXPECT_EQ(Look(), "");
    // With no condition switched on, Arm drops the symbol altogether.
    watch.Arm(alerts);
    EXPECT_EQ(Look(), "") << "a restart reads it as switched off";
}

TEST_F(AlertWatch, SeesAPriceThatWasTouchedBetweenTwoLooks)
{
    Arm(field::Price, AlertRule::AtLeast, "102");
    // The last price stays at 100.00. Only the high tells of the touch, as it exceeds the 101.00
    // seen at arming.
    Tell({{field::Price, 10000}, {field::High, 10200}});
    EXPECT_EQ(Look(), "102 ");
    // Its first look has nothing seen to compare with, so the high of 102.00 is merely remembered.
    Arm(field::Price, AlertRule::AtLeast, "101.5");
    EXPECT_EQ(Look(), "") << "that was before he set it";
}

TEST_F(AlertWatch, SeesAChangeThatWasTouchedBetweenTwoLooks)
{
    Arm(field::Change, AlertRule::AtLeast, "2");
    Arm(field::ChangeRatio, AlertRule::AtMost, "-1.5");
    // Against the reference of 100.00 this high is a change of 200 hundredths; the low of 98.50
    // below is a ratio of -150, the limit of -1.5.
    Tell({{field::Price, 10050}, {field::High, 10200}});
    EXPECT_EQ(Look(), "2 ");
    Tell({{field::Price, 10000}, {field::Low, 9850}});
    EXPECT_EQ(Look(), "-1.5 ");
}

TEST_F(AlertWatch, TakesNoNewDayForTheWayBackToAValue)
{
    Tell({{field::Price, 10500}, {field::High, 10500}, {field::TotalVolume, 800}});
    // Set at a change of 5.00, this one waits from above. The new day must turn it to wait from
    // below, or else the first change of 0.50 would meet it.
    Arm(field::Change, AlertRule::Reaches, "3");
    Arm(field::ChangeRatio, AlertRule::Reaches, "6");
    Arm(field::TotalVolume, AlertRule::Reaches, "900");
    market.feed.BeginDay(kExchTW, 20261225);
    Tell({{field::ReferencePrice, 10000}, {field::Price, 10050}, {field::High, 10050}, {field::TotalVolume, 3}});
    EXPECT_EQ(Look(), "") << "nothing fell from 5 to 3";
    Tell({{field::Price, 10650}, {field::High, 10650}, {field::TotalVolume, 950}});
    EXPECT_EQ(Look(), "3 6 900 ");
    // Volumes are reached from below, so 950 meets 700 at the look inside Arm.
    Arm(field::TotalVolume, AlertRule::Reaches, "700");
    EXPECT_FALSE(alerts[kStock].back().on) << "it is there already";
}

TEST_F(AlertWatch, TakesNothingForAPriceBeforeTheFirstTradeOfADay)
{
    Arm(field::Price, AlertRule::AtMost, "95");
    Arm(field::Price, AlertRule::Reaches, "98");
    Arm(field::ChangeRatio, AlertRule::AtMost, "-9");
    Arm(field::BestBid, AlertRule::AtMost, "95");
    // Taken as numbers, these zeros would meet all four alerts, the ratio as a fall of 100 %.
    Tell({{field::Price, 0}, {field::High, 0}, {field::Low, 0}, {field::BestBid, 0}});
    EXPECT_EQ(Look(), "");
    Tell({{field::Price, 9800}, {field::High, 9800}, {field::Low, 9800}});
    EXPECT_EQ(Look(), "98 ");
}

TEST_F(AlertWatch, TakesNoOldPriceForTheNewestOne)
{
    {
        // This key fetches the quote at 100.00 and is gone before the price moves on, so that the
        // old price is the last one known here.
        CStockKey seen;
        seen.Setup(kStock);
        seen.UpdateQuote();
        market.Settle();
    }
    Tell({{field::Price, 10500}, {field::High, 10500}}); // nobody looks any more
    market.feed.Break();
    market.Settle();
    // While the line is broken a look compares nothing, or else the old 100.00 would meet this at
    // once.
    Arm(field::Price, AlertRule::AtMost, "100");
    Arm(field::Price, AlertRule::AtLeast, "106");
    market.feed.Restore();
    EXPECT_EQ(Look(), "") << "it was 100 an hour ago";
    Tell({{field::Price, 10600}, {field::High, 10600}});
    EXPECT_EQ(Look(), "106 ");
}

TEST_F(AlertWatch, TakesASellerAtMarketForTheCheapest)
{
    Arm(field::BestAsk, AlertRule::AtLeast, "101");
    Arm(field::BestAsk, AlertRule::AtMost, "95");
    // GetReach takes it as -kAtMarket. Limits lie strictly between -kAtMarket and kAtMarket, so it
    // meets an AtMost and no AtLeast.
    Tell({{field::BestAsk, kAtMarket}});
    EXPECT_EQ(Look(), "95 ");
}

TEST_F(AlertWatch, WatchesChangesAndVolumesInTheUnitsThatHeSees)
{
    Arm(field::ChangeRatio, AlertRule::AtMost, "-2");
    Arm(field::Change, AlertRule::AtLeast, "3.5");
    Arm(field::TotalVolume, AlertRule::AtLeast, "500");
    EXPECT_EQ(Look(), "") << "no volume has come";
    // A change of 3.50 is exactly the limit, and a total of 499 is one short of it.
    Tell({{field::Price, 10350}, {field::TotalVolume, 499}});
    EXPECT_EQ(Look(), "3.5 ");
    Tell({{field::Price, 9800}, {field::TotalVolume, 500}});
    EXPECT_EQ(Look(), "-2 500 ");
}

TEST_F(AlertWatch, FindsALargeOrASmallTradeAmongOthers)
{
    market.feed.AddTrade(kStock, 9 * 3600, 10000, 900);
    Arm(field::Volume, AlertRule::AtLeast, "300");
    Arm(field::Volume, AlertRule::AtMost, "2");
    EXPECT_EQ(Look(), "") << "it was traded before he asked";
    // The last trade, of 7, meets neither alert. The list of trades has to be walked, and of each
    // alert the first trade that meets it is named: 400, then 1.
    for (const int volume : {5, 400, 1, 7})
        market.feed.AddTrade(kStock, 9 * 3600 + 60, 10000, volume);
    market.Settle();
    const std::vector<CAlertWatch::Hit> hits = watch.Look(kStock);
    // An assertion that ends the test, as the lines below index the hits.
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[0].value, 400) << "the last one is no reason for an alert";
    EXPECT_EQ(hits[1].value, 1);
}

TEST_F(AlertWatch, SeesWhatTheOpeningHasTouched)
{
    Arm(field::Price, AlertRule::AtMost, "98");
    Arm(field::Price, AlertRule::AtLeast, "102");
    market.feed.BeginDay(kExchTW, 20261225);
    Tell({{field::ReferencePrice, 10000}, {field::BestBid, 9950}});
    // This look notices the new day and resets what was seen, so that the first high and low of
    // the opening are both news.
    EXPECT_EQ(Look(), "");
    Tell({{field::Price, 10100}, {field::High, 10250}, {field::Low, 9800}});
    EXPECT_EQ(Look(), "98 102 ");
}

TEST_F(AlertWatch, SeesAValueThatTheOpeningJumpsOver)
{
    market.feed.BeginDay(kExchTW, 20261225);
    Tell({{field::ReferencePrice, 10000}, {field::BestBid, 9950}});
    // Without a trade the reference of 100.00 gives the side: 102 waits from below, 98 from above,
    // and a change starts at 0. If the side were taken from the first trade at 103.00, 102 would
    // wait for a fall.
    Arm(field::Price, AlertRule::Reaches, "102");
    Arm(field::Price, AlertRule::Reaches, "98");
    Arm(field::Change, AlertRule::Reaches, "2.5");
    EXPECT_EQ(Look(), "");
    Tell({{field::Price, 10300}, {field::High, 10300}, {field::Low, 10300}});
    EXPECT_EQ(Look(), "102 2.5 ") << "he set them while it stood at 100";
}

TEST_F(AlertWatch, TakesNoTrialMatchForATrade)
{
    market.feed.BeginDay(kExchTW, 20261225);
    Tell({{field::ReferencePrice, 10000}, {field::State, '4'}, {field::Price, 11000}});
    // If 110.00 counted, this alert would wait from above and the ratio of 10 % would meet the
    // next one at once.
    Arm(field::Price, AlertRule::Reaches, "105");
    Arm(field::ChangeRatio, AlertRule::AtLeast, "5");
    EXPECT_EQ(Look(), "");
    Tell({{field::State, '0'}, {field::Price, 10100}, {field::High, 10100}, {field::Low, 10100}});
    EXPECT_EQ(Look(), "");
    Tell({{field::Price, 10500}, {field::High, 10500}});
    EXPECT_EQ(Look(), "105 5 ");

    Tell({{field::State, '4'}, {field::Price, 9000}}); // after a session at night
    // The day has a high by now, so the reference no longer gives a side. The trade at 104.00
    // does: 103 then waits from above.
    Arm(field::Price, AlertRule::Reaches, "103");
    // The day's low of 101.00 would meet this one, had it not been remembered at arming.
    Arm(field::Price, AlertRule::AtMost, "101");
    Tell({{field::State, '0'}, {field::Price, 10400}});
    EXPECT_EQ(Look(), "") << "that was before he set them";
    Tell({{field::Price, 10300}});
    EXPECT_EQ(Look(), "103 ");
}

TEST_F(AlertWatch, SeesWhatANewDayHasTouchedWhileTheLineWasBroken)
{
    Tell({{field::Price, 10000}, {field::High, 10400}, {field::Low, 9600}});
    market.feed.AddTrade(kStock, 9 * 3600, 10000, 1);
    Arm(field::Price, AlertRule::AtLeast, "102");
    Arm(field::Price, AlertRule::AtMost, "98");
    Arm(field::Price, AlertRule::Reaches, "98");
    Arm(field::Volume, AlertRule::AtLeast, "300");
    // Nobody looks during this break, so the first look after it does not wait for trades before
    // it reports.
    market.feed.Break();
    market.Settle();
    market.feed.BeginDay(kExchTW, 20261225);
    // Both extremes lie within those of the day before, 104.00 and 96.00. They are news only
    // because the new day resets what was seen.
    Tell({{field::ReferencePrice, 10000}, {field::Price, 10000}, {field::High, 10250}, {field::Low, 9750}});
    for (const int volume : {900, 1})
        market.feed.AddTrade(kStock, 9 * 3600, 10000, volume);
    market.feed.Restore();
    market.Settle();
    std::vector<int> values;
    for (const CAlertWatch::Hit& hit : watch.Look(kStock))
        values.push_back(hit.value);
    EXPECT_EQ(values, (std::vector{10250, 9750, 9750, 900})) << "what has met them, not what followed";
}

// The day has been at 102 already, so no new high tells of the trades at 101.
TEST_F(AlertWatch, SeesEachTradeSinceHeSetItAndNoneBefore)
{
    Tell({{field::High, 10200}});
    for (const int price : {10200, 10000})
        Trade(price);
    Arm(field::Price, AlertRule::Reaches, "101");
    // It stays on to the end, as the day's high of 102.00 is a ratio of 2 % only.
    Arm(field::ChangeRatio, AlertRule::AtLeast, "3");
    market.feed.Break();
    market.Settle();
    // Back at 100.00 the quote shows no trace of the touch. Its total of 4 against the 2 seen
    // tells that trades are missing, and so the list is asked for.
    for (const int price : {10100, 10000})
        Trade(price);
    // Armed while the line is broken, these two get their first real look after it is back, when
    // the trades above are already history.
    Arm(field::Price, AlertRule::AtLeast, "101");
    Arm(field::Volume, AlertRule::AtLeast, "1");
    market.feed.Restore();
    EXPECT_EQ(Look() + Look(), "101 ");
    EXPECT_TRUE(alerts[kStock][2].on) << "he set it after them";

    for (const int price : {10150, 10050})
        Trade(price);
    EXPECT_EQ(Look() + Look(), "101 1 ") << "nobody has looked in between";
}

TEST_F(AlertWatch, NamesTheTradeOfABreakThatHasMetIt)
{
    constexpr int kBreak = 11 * 3600;
    Trade(10000);
    Arm(field::Price, AlertRule::Reaches, "101.5");
    Arm(field::Change, AlertRule::AtLeast, "2");
    Arm(field::TotalVolume, AlertRule::AtLeast, "4");
    market.feed.Break();
    // This look notes the break. Only then does a later one wait for the trades instead of
    // reporting from the quote.
    EXPECT_EQ(Look(), "");
    // The trade before the break made the total 1, so these make it 2 to 5. The change of 2 is
    // first met by 103.00, as 101.60 is 1.60 only, and the total of 4 by the same third trade.
    for (int second = kBreak; const int price : {10100, 10160, 10300, 10250})
        Trade(price, ++second);
    Tell({{field::High, 10300}});
    market.feed.Restore();
    std::vector<std::tuple<CString, int, int>> told;
    for (int look = 0; look < 2; ++look) { // the first one asks for the trades
        market.Settle();
        for (const CAlertWatch::Hit& hit : watch.Look(kStock))
            told.emplace_back(hit.condition->value, hit.value, hit.second - kBreak);
    }
    EXPECT_EQ(told, (std::vector<std::tuple<CString, int, int>>{{"101.5", 10160, 2}, {"2", 300, 3}, {"4", 4, 3}}));
}

TEST_F(AlertWatch, WaitsForTheTradesOfABreakNoLongerThanSeconds)
{
    Trade(10000);
    Arm(field::Price, AlertRule::AtLeast, "102");
    market.feed.Break();
    EXPECT_EQ(Look(), "");
    // The trades at hand add up to 1 and the quote says 9, so the looks keep waiting though the
    // high meets the alert.
    Tell({{field::High, 10200}, {field::TotalVolume, 9}}); // of which no trade tells
    market.feed.Restore();
    EXPECT_EQ(Look() + Look(), "");
    std::vector<CString> overdue;
    // The third call uses up the patience of 3; the bound of 5 only keeps a failing test from
    // running on.
    for (int second = 0; second < 5 && overdue.empty(); ++second)
        overdue = watch.TakeOverdue();
    EXPECT_EQ(overdue, std::vector<CString>{kStock});
    EXPECT_EQ(Look(), "102 ");
}

// He sets them early in the morning, when the market still shows the day before.
TEST_F(AlertWatch, TakesNoFigureOfTheDayBeforeForOneOfToday)
{
    Tell({{field::Price, 10500}, {field::High, 10500}, {field::TotalVolume, 900}});
    Tell({{field::BestBid, 10450}, {field::BestAsk, 10500}});
    // The server's date is now ahead of the symbol's trading day, which marks its figures as those
    // of the day before.
    market.feed.GetReceiver().OnClock(20261225, 80000);
    const std::pair<int, const char*> wishes[] = {{field::TotalVolume, "800"},
                                                  {field::Price, "104"},
                                                  {field::Change, "3"},
                                                  {field::ChangeRatio, "2"},
                                                  {field::BestBid, "103"},
                                                  {field::BestAsk, "103.5"}};
    // The old figures would meet each of them, such as 900 the 800 and 105.00 the 104.
    for (const auto& [field, value] : wishes) {
        Arm(field, AlertRule::AtLeast, value);
        EXPECT_TRUE(alerts[kStock].back().on) << value;
    }
    EXPECT_EQ(Look(), "");
    market.feed.BeginDay(kExchTW, 20261225);
    // The change is now 3.50 from the new reference of 105.00, a ratio of about 3.3 %. The total
    // of 850 counts although the day before ended at 900.
    Tell({{field::ReferencePrice, 10500}, {field::Price, 10850}, {field::High, 10850}, {field::TotalVolume, 850}});
    Tell({{field::BestBid, 10800}, {field::BestAsk, 10850}});
    EXPECT_EQ(Look(), "800 104 3 2 103 103.5 ");
}

TEST_F(AlertWatch, CountsTheFirstTradeOfADay)
{
    // The alert starts from a seen volume of 0, so the first trade, with its total of 900, already
    // lies beyond it.
    Tell({{field::TotalVolume, 0}});
    Arm(field::Volume, AlertRule::AtLeast, "300");
    market.feed.AddTrade(kStock, 9 * 3600, 10000, 900);
    EXPECT_EQ(Look(), "300 ");
    Arm(field::Volume, AlertRule::AtLeast, "1000");
    // Totals start again at 0, so the 900 seen before must be forgotten, or a first trade of up to
    // 900 would pass for an old one.
    market.feed.BeginDay(kExchTW, 20261225);
    Tell({{field::Price, 10000}, {field::TotalVolume, 0}});
    EXPECT_EQ(Look(), "");
    market.feed.AddTrade(kStock, 9 * 3600, 10000, 2000);
    EXPECT_EQ(Look(), "1000 ");
}

TEST(AlertList, TakesVolumesAsTheirMarketShowsThem)
{
    std::vector<FeedSymbol> symbols{MakeStock("700.HK", "腾讯"), MakeStock("TSE.TW", "加权指数")};
    symbols[0].type = kTypeOtherStock;
    symbols[0].facts = {{field::LotSize, 500}, {field::VolumeUnit, 500}};
    symbols[1].type = kTypeMarketIndex;
    const MarketHost market(symbols);
    // With a unit of 500 shares, 100001 is 200.002 units: AtLeast rounds up to 201. AtMost rounds
    // 100499 down to 200, and 499 down to 0, which is no limit. The index is shown in units of
    // 10,000, so its value is multiplied.
    const std::tuple<const char*, AlertRule, const char*, std::optional<int>> cases[] = {
        {"700.HK", AlertRule::AtLeast, "100000", 200},
        {"700.HK", AlertRule::AtLeast, "100001", 201},
        {"700.HK", AlertRule::AtMost, "100499", 200},
        {"700.HK", AlertRule::AtMost, "499", {}},
        {"TSE.TW", AlertRule::AtLeast, "3521.44", 35214400},
    };
    for (const auto& [symbol, rule, value, limit] : cases)
        EXPECT_EQ(GetAlertLimit({.field = field::TotalVolume, .kind = rule, .value = value}, CStaticKey(symbol)), limit)
            << value;
}

TEST(AlertList, TakesOnlyValuesThatTheFieldCanHave)
{
    const MarketHost market({MakeStock(kStock, "台积电")});
    const CStaticKey key(kStock);
    // "nan" does parse as a number and is turned away only by the range. The sign decides by
    // field: -1 is no price, but -1.5 is a change.
    const std::tuple<int, const char*, std::optional<int>> cases[] = {
        {field::Price, "101.5", 10150},
        {field::Price, " 101.5 ", 10150},
        {field::Price, "", {}},
        {field::Price, "0", {}},
        {field::Price, "-1", {}},
        {field::Price, "1o1", {}},
        {field::Price, "nan", {}},
        {field::Price, "99999999999", {}},
        {field::Change, "-1.5", -150},
        {field::ChangeRatio, "-0.25", -25},
        {field::TotalVolume, "1000", 1000},
    };
    for (const auto& [field, value, limit] : cases)
        EXPECT_EQ(GetAlertLimit({.field = field, .value = value}, key), limit) << value;
}

TEST(AlertList, StaysAfterARestartAndIsNeverLost)
{
    const CTestFolder folder;
    CAlertList alerts;
    // There is no file yet, but Load must come first, as it tells the list where Save has to
    // write.
    alerts.Load("User\\Data");
    alerts.GetMap()[kStock] = {{.value = "101", .from = AlertCondition::Side::Below},
                               {.field = field::TotalVolume, .kind = AlertRule::AtLeast, .on = false, .value = "5"}};
    ASSERT_TRUE(alerts.Save());
    CAlertList restarted;
    EXPECT_EQ(restarted.Load("User\\Data"), FileTrouble::None);
    // Equality compares field, kind, switch, value and trigger time, so the side that was set
    // above is not checked here.
    EXPECT_EQ(restarted.GetMap(), alerts.GetMap());

    // Cut off in the middle of a tag. The load must report that and also drop the two alerts that
    // the list still holds.
    ReplaceFile("User\\Data\\AlertList.xml", "<AlertList><Symbol ID='2330.TW'");
    EXPECT_EQ(restarted.Load("User\\Data"), FileTrouble::Damaged);
    EXPECT_EQ(restarted.CountAll(), 0);
    // Saving the empty list must work and leave the damaged file beside the new one.
    EXPECT_TRUE(restarted.Save());
    EXPECT_EQ(ListFiles("User\\Data\\*").size(), 2u) << "the damaged one was kept";
}
