/*
 * Checks the strategy figures of COptionCalcEng against sums that can be done by hand. The tests
 * share one outlook and build their option legs with Call, so that a point is worth 100 in such a
 * leg: 2 contracts at 50. CalcStrategyStat gives the figures of the whole, and fills a Series when
 * it is handed one, level by level.
 */
#include "kyTrade/OptionCalcEng.h"

namespace
{
using namespace OptionCalcEng;
using Item = COptionCalcEng::Item;

constexpr COptionCalcEng::Outlook kOutlook{.spot = 20'000, .optionVolatility = 0.2, .spotVolatility = 0.2};

Item Call(double strike, double price, bool isBought = true)
{
    return {.isBought = isBought, .price = price, .volume = 2, .strike = strike, .days = 73, .moneyPerPoint = 50};
}

TEST(Strategies, HaveTheFiguresThatOneReckonsByHand)
{
    Item put = Call(20'000, 250.5);
    put.isCall = false;
    struct Case {
        std::vector<Item> legs;
        // Levels are points of the underlying, the other figures are money. The first spread costs
        // (300 - 150) * 100 = 15,000 and is worth 400 points from 20,400 on, which leaves 250 *
        // 100 = 25,000. What grows without end is cut at two deviations: the call sold at 21,000
        // risks (2,578 - 100) * 100 = 247,800 at 23,578.
        double premium, target, targetLevel, risk, riskLevel;
        std::vector<double> breakEvens;
    };
    // Two deviations of 73 days are 3,578 points.
    const Case cases[] = {
        {{Call(20'000, 300), Call(20'400, 150, false)}, -15'000, 25'000, 20'400, 15'000, 20'000, {20'150}},
        {{Call(20'000, 300), put}, -55'050, 302'750, 16'422, 55'050, 20'000, {19'449.5, 20'550.5}},
        {{Call(10'000, 10'100), Call(11'000, 9'200, false)}, -90'000, 10'000, 20'000, 90'000, 10'000, {10'900}},
        {{Call(21'000, 100, false)}, 10'000, 10'000, 20'000, 247'800, 23'578, {21'100}},
        {{Call(29'900, 3, false), Call(30'000, 2), Call(30'000, 2)}, -100, -100, 20'000, 10'100, 30'000, {30'101}},
        {{Call(21'000, 2'578, false)}, 257'800, 257'800, 20'000, 0, 23'578, {23'578}},
    };
    for (const Case& one : cases) {
        const StatData stat = COptionCalcEng().CalcStrategyStat(one.legs, kOutlook).value();
        EXPECT_EQ(std::tie(stat.premium, stat.profitTarget, stat.targetLevel, stat.maximumRisk, stat.riskLevel),
                  std::tie(one.premium, one.target, one.targetLevel, one.risk, one.riskLevel));
        EXPECT_EQ(stat.breakEvens, one.breakEvens);
    }
    const Item farCall[] = {Call(30'000, 1, false)};
    EXPECT_TRUE(COptionCalcEng().CalcStrategyStat(farCall, kOutlook)->losesOnlyBeyond);
    // The cases hold copies of this leg, so changing it here leaves their straddle as it was.
    put.strike = 10'000;
    put.price = 2;
    const StatData strangle = COptionCalcEng().CalcStrategyStat(std::vector{put, Call(30'000, 1)}, kOutlook).value();
    EXPECT_TRUE(strangle.earnsOnlyBeyond);
    EXPECT_EQ(strangle.breakEvens, (std::vector<double>{9'997, 30'003})) << "far from any level that is likely";
    // Without volatilities, or without legs, there is no result at all, not one of zeros.
    EXPECT_FALSE(COptionCalcEng().CalcStrategyStat(cases[0].legs, {.spot = 20'000}));
    EXPECT_FALSE(COptionCalcEng().CalcStrategyStat({}, kOutlook));
}

TEST(Strategies, WithALaterLegCanLoseAllThatTheyCost)
{
    Item later = Call(20'000, 500);
    later.days = 146;
    const StatData stat =
        COptionCalcEng().CalcStrategyStat(std::vector{Call(20'000, 300, false), later}, kOutlook).value();
    // Far from the strike both calls are worth nearly the same, so the loss is what the pair has
    // cost: (500 - 300) * 100.
    EXPECT_NEAR(stat.maximumRisk, 20'000, 0.01);
    EXPECT_GT(stat.riskLevel, 10'000);
    EXPECT_EQ(stat.targetLevel, 20'000);
}

TEST(Strategies, AnOptionAtItsFairPriceIsExpectedToEarnNothingHoweverLongItIsHeld)
{
    COptionCalcEng engine;
    engine.Set_RisklessR(0);
    // The Black-Scholes price at a rate of zero. The mean result is then zero, though a profit at
    // expiry needs a level above 20,713.41.
    const Item legs[] = {Call(20'000, 713.41)};
    COptionCalcEng::Outlook outlook = kOutlook;
    EXPECT_NEAR(engine.CalcStrategyStat(legs, outlook)->profitProbability, 0.331, 0.003);
    for (const int days : {0, 10}) {
        outlook.holdingDays = days;
        EXPECT_NEAR(engine.CalcStrategyStat(legs, outlook)->expectedReturn, 0, 5);
    }
    EXPECT_NEAR(engine.CalcStrategyStat(legs, outlook)->maximumRisk, 71'341, 1);
}

TEST(Strategies, TheWholeWeighsItsLegsByTheirSize)
{
    const Item legs[] = {Call(20'000, 700),
                         {.isOption = false, .isBought = false, .price = 20'010, .days = 73, .moneyPerPoint = 200}};
    Series series;
    ASSERT_TRUE(COptionCalcEng().CalcStrategyStat(legs, kOutlook, &series));
    const int now = 20'000 - series.lowest;
    EXPECT_EQ(std::ssize(series.payOff[2]), series.highest - series.lowest + 1);
    // Index 2 is the sum, after the two legs. At 20,000 the sold future has gained 10 * 200, and
    // the call expires worthless.
    EXPECT_EQ(series.payOff[2][now], 2000 - 70'000);
    EXPECT_NEAR(series.greeks[0][now].delta, 0.531, 0.001);
    // Counted in the option's 50 a point, the future weighs 200 / 50 = 4.
    EXPECT_NEAR(series.greeks[2][now].delta, 2 * 0.531 - 4, 0.002);
}
} // namespace
