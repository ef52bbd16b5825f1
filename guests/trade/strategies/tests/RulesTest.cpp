// The rules of strategies, against what textbooks say.
#include "resources/texts/Strategies.h"
#include "trade/strategies/rules/Recommendation.h"
#include "trade/strategies/rules/StrategyFigures.h"

namespace
{
using enum Lm_BS;

// Lies between two strikes and closer to the lower one: Low and Money both become 20000, High
// becomes 20100.
constexpr double kIndex = 20'012;
constexpr int kToday = 20261228;

// "C20000" ends in January, "C20000+" in February.
COptSymbolList MakeMonth(int month, const char* mark, int lowest = 19'000, int highest = 21'000)
{
    // Each strike from the lowest to the highest, both included, gets a call and a put, in rising
    // order as the searches need it. The last trading day is the 20th of the month: for January
    // 20270020 + 100 gives 20270120.
    COptSymbolList list{2027, month};
    for (int strike = lowest; strike <= highest; strike += 100)
        for (const bool isCall : {true, false})
            list.contracts.push_back(std::make_shared<CSymbolInfoFutOpt>(
                CSymbolInfoFutOpt{.symbol = Format("%s%d%s", isCall ? "C" : "P", strike, mark),
                                  .isOption = true,
                                  .isCall = isCall,
                                  .strike = 1.0 * strike,
                                  .year = 2027,
                                  .month = month,
                                  .lastTradingDate = 20270020 + month * 100}));
    return list;
}

// kSeries keeps only pointers to these two, so they have to live as long as it does.
const COptSymbolList kNear = MakeMonth(1, ""), kLater = MakeMonth(2, "+");
const StrategySeries kSeries{&kNear, &kLater, std::make_shared<CSymbolInfoFutOpt>(CSymbolInfoFutOpt{.symbol = "F"})};

CString Write(const std::optional<CStrategyPack>& pack)
{
    // No pack gives an empty text, which the tests below compare with. The value of a side is its
    // letter, so that "B" and "S" need no table.
    CString text;
    if (pack)
        for (const CStrategyPack::Leg& leg : pack->legs)
            text += (text.empty() ? "" : ", ") + CString(1, static_cast<char>(leg.side)) + " " + leg.contract->symbol;
    return text;
}

TEST(StrategyRules, EachTakesItsContractsAroundTheIndex)
{
    struct Case {
        const char* rule;
        const char* pack;
        const char* candidate; // the third one, 200 points apart
    };
    // The candidates start at 19000, so the third pair has 19200 as its lower strike and 19400 as
    // its upper one. CRule24 loses the middles 19000 and 19100, which have no strike 200 below,
    // and so its third middle is 19400. CRule25 loses only 19000, which has no strike below it at
    // all, and its third lower strike is 19300.
    const Case cases[] = {
        {"CRule00", "B C20000", "B C19200"},
        {"CRule01", "S P20000", "S P19200"},
        {"CRule02", "S C20100, B C20000", "S C19400, B C19200"},
        {"CRule03", "B P20000, S P20100", "B P19200, S P19400"},
        {"CRule04", "B C20000, S P20000", "B C19200, S P19200"},
        {"CRule05", "B C20100, B C20100, S C20000", "B C19400, B C19400, S C19200"},
        {"CRule06", "B C20000+, S C20100", "B C19200+, S C19400"},
        {"CRule07", "B C20100+, S C20000", "S C19200, B C19400+"},
        {"CRule08", "B C20100+, B C20100+, S C20000", "B C19400+, B C19400+, S C19200"},
        {"CRule09", "B C20100+, S C20100", "B C19200+, S C19200"},
        {"CRule010", "B F, S C20100", "B F, S C19200"},
        {"CRule10", "B P20100", "B P19200"},
        {"CRule11", "S C20100", "S C19200"},
        {"CRule12", "B P20100, S P20000", "B P19400, S P19200"},
        {"CRule13", "B C20100, S C20000", "B C19400, S C19200"},
        {"CRule14", "S C20100, B P20100", "S C19200, B P19200"},
        {"CRule15", "B P20000, B P20000, S P20100", "B P19200, B P19200, S P19400"},
        {"CRule16", "B P20100+, S P20000", "B P19400+, S P19200"},
        {"CRule17", "B P20000+, S P20100", "B P19200+, S P19400"},
        {"CRule18", "B P20000+, B P20000+, S P20100", "B P19200+, B P19200+, S P19400"},
        {"CRule19", "B P20000+, S P20000", "B P19200+, S P19200"},
        {"CRule110", "S F, S P20000", "S F, S P19200"},
        {"CRule20", "S C20000, S P20000", "S C19200, S P19200"},
        {"CRule21", "S C20100, S P20000", "S C19400, S P19200"},
        {"CRule22", "S C20000, B C20000+", "S C19200, B C19200+"},
        {"CRule23", "S P20100, B P20100+", "S P19200, B P19200+"},
        {"CRule24", "S C20000, B C19900, S P20000, B P20100", "S C19400, B C19200, S P19400, B P19600"},
        {"CRule25", "S C20000, B C19900, S P20100, B P20200", "S C19300, B C19200, S P19500, B P19600"},
        {"CRule26", "B C20000, S C20100, S C20100", "B C19200, S C19400, S C19400"},
        {"CRule27", "B P20100, S P20000, S P20000", "B P19400, S P19200, S P19200"},
        {"CRule30", "B C20000, B P20000", "B C19200, B P19200"},
        {"CRule31", "B C20100, B P20000", "B C19400, B P19200"},
        {"CRule32", "B C20100+, S C20100, B P20000+, S P20000", "B C19400+, S C19400, B P19200+, S P19200"},
    };
    // A rule that is added to the table without a case here makes the test fail.
    EXPECT_EQ(std::size(cases), GetStrategyRules().size());
    for (const Case& one : cases) {
        SCOPED_TRACE(one.rule);
        const StrategyRule* const rule = FindStrategyRule(one.rule);
        ASSERT_TRUE(rule);
        EXPECT_EQ(Write(BuildPack(*rule, kSeries, kIndex)), one.pack);
        // With fewer than three candidates, at() throws and the test fails, instead of reading
        // past the end.
        EXPECT_EQ(Write(ListPacks(*rule, kSeries, 200).at(2)), one.candidate);
    }
}

TEST(StrategyRules, AStrikeThatIsMissingGivesNoHalfStrategy)
{
    // The last parameter lets a case leave out the later month or the future.
    const auto build = [](const char* rule, double price, const StrategySeries& series = kSeries) {
        return Write(BuildPack(*FindStrategyRule(rule), series, price));
    };
    EXPECT_EQ(build("CRule00", 20'000), "B C20000"); // a strike at the price lies below it
    EXPECT_EQ(build("CRule10", 20'000), "B P20100");
    // Above all strikes the highest one still lies below the price and is taken. CRule02 in the
    // next line also needs one above, so it gives nothing at all rather than its bought leg alone.
    EXPECT_EQ(build("CRule00", 30'000), "B C21000");
    EXPECT_EQ(build("CRule02", 30'000), "");
    // The middle is 19000, the lowest strike of the month.
    EXPECT_EQ(build("CRule24", 19'010), ""); // it has no lower wing
    EXPECT_EQ(build("CRule11", 0), "");      // no price lies below all strikes
    // What is left out of the series is null, so IsComplete refuses before any strike is looked
    // for: here the later month is lacking, in the next line the future.
    EXPECT_EQ(build("CRule06", kIndex, {.month = &kNear}), "");
    EXPECT_EQ(build("CRule010", kIndex, {.month = &kNear}), "");
    EXPECT_TRUE(ListPacks(*FindStrategyRule("CRule02"), kSeries, 50).empty()); // no strikes lie so near
}

// With calls at 300 and 250, puts at 280 and 330, and wings at 120; 50 dollars a point.
TEST(StrategyFigures, CommonStrategiesEarnAndLoseWhatTextbooksSay)
{
    using namespace strategyfigures;
    const std::map<CString, double> prices{
        {"C19900", 360}, {"C20000", 300}, {"C20100", 250}, {"P20000", 280}, {"P20100", 330}, {"P20200", 390}};
    // Marks a figure that is not compared. A real expectation is a positive number of points, so
    // the two cannot be confused.
    constexpr double kUnlimited = -1;
    struct Case {
        const char* rule;
        double premium, profit, loss; // in points
        std::vector<double> breakEvens;
    };
    // CRule24 gets 300 and 280 for the middle and pays 360 and 330 for the wings, hence -110. At
    // 20000 the wings are worth 100 each, which leaves 90; beyond either wing the four legs
    // together are worth 100, which leaves a loss of 10. CRule26 takes in 500 for 300, earns 100
    // more up to 20100 and has lost all 300 again at 20400.
    const Case cases[] = {{"CRule00", -300, kUnlimited, 300, {20'300}},
                          {"CRule10", -330, kUnlimited, 330, {19'770}},
                          {"CRule01", 280, 280, kUnlimited, {19'720}},
                          {"CRule11", 250, 250, kUnlimited, {20'350}},
                          {"CRule02", -50, 50, 50, {20'050}},
                          {"CRule12", -50, 50, 50, {20'050}},
                          {"CRule03", 50, 50, 50, {20'050}},
                          {"CRule20", 580, 580, kUnlimited, {19'420, 20'580}},
                          {"CRule30", -580, kUnlimited, 580, {19'420, 20'580}},
                          {"CRule31", -530, kUnlimited, 530, {19'470, 20'630}},
                          {"CRule24", -110, 90, 10, {19'910, 20'090}},
                          {"CRule26", 200, 300, kUnlimited, {20'400}}};
    for (const Case& one : cases) {
        SCOPED_TRACE(one.rule);
        std::vector<Item> items;
        const CStrategyPack pack = BuildPack(*FindStrategyRule(one.rule), kSeries, kIndex).value();
        // A contract that has no price in the map makes at() throw, so a wrong strike is noticed
        // here and not only in the figures.
        for (const CStrategyPack::Leg& leg : pack.legs)
            items.push_back(*MakeItem(*leg.contract, leg.side, 1, prices.at(leg.contract->symbol), kToday, 50));
        const auto stat =
            Calculate(items, {.price = kIndex, .optionVolatility = 0.2, .volatility = 0.2, .date = kToday}, 2);
        ASSERT_TRUE(stat);
        // The cases are written in points, the figures come in money: CRule02 pays 300 and gets
        // 250, which is -50 points or -2500 dollars.
        EXPECT_EQ(stat->premium, 50 * one.premium);
        EXPECT_TRUE(one.profit == kUnlimited || stat->profitTarget == 50 * one.profit) << stat->profitTarget;
        EXPECT_TRUE(one.loss == kUnlimited || stat->maximumRisk == 50 * one.loss) << stat->maximumRisk;
        EXPECT_EQ(stat->breakEvens, one.breakEvens);
    }
}

TEST(StrategyAdvice, ViewsLeadToStrategiesWhoseContractsAreTraded)
{
    using View = MarketView;
    using enum ExpiryClass;
    constexpr auto Rises = VolatilityView::Rises, Falls = VolatilityView::Falls;
    // Wide enough for what is asked for below: the furthest strike lies 800 points from the index
    // of 9000.
    const COptSymbolList month = MakeMonth(1, "", 8000, 10'000);
    // The name and the contracts are compared together, since an advice could carry the right name
    // over the wrong strikes.
    const auto advise = [&month](View view, VolatilityView volatility, ExpiryClass expiry) {
        const StrategyAdvice advice = RecommendStrategy(month, 9000, view, volatility, expiry);
        return std::pair(advice.name.value, Write(advice.pack));
    };
    using Answer = std::pair<int, CString>;
    EXPECT_EQ(advise(View::RisesFar, Rises, MoreThanTenDays), Answer(text::BuyCall.value, "B C9800"));
    // With more days left the strikes move away from the index: up to ten days the sold put lies
    // 200 points below it, with more than ten 400. The bought one lies another 200 below in both
    // cases.
    EXPECT_EQ(advise(View::Rises, Falls, UpToTenDays), Answer(text::BullSpread.value, "S P8800, B P8600"));
    EXPECT_EQ(advise(View::Rises, Falls, MoreThanTenDays), Answer(text::BullSpread.value, "S P8600, B P8400"));
    EXPECT_EQ(advise(View::Sideways, Falls, LessThanSixDays),
              Answer(text::Butterfly.value, "S P9000, B P8800, S C9000, B C9200"));
    EXPECT_EQ(advise(View::FallsFar, Rises, UpToTenDays), Answer(text::BuyPut.value, "B P8600"));
    // One answer that is missing, be it the view, the volatility or the expiry, is enough for no
    // strategy and no contracts.
    for (const Answer& none : {advise(View::Unclear, Rises, UpToTenDays),
                               advise(View::Rises, VolatilityView::Unknown, UpToTenDays),
                               advise(View::Rises, Rises, ExpiryClass::Unknown)})
        EXPECT_EQ(none, Answer(text::NoStrategyFound.value, ""));

    const COptSymbolList narrow = MakeMonth(1, "", 8800, 9400); // what he asks for lies outside
    const auto inNarrow = [&narrow](View view) {
        return Write(RecommendStrategy(narrow, 9000, view, Rises, MoreThanTenDays).pack);
    };
    // In the wide month the same view gave 9800. Here the highest strike takes its place, and the
    // advice does not fail.
    EXPECT_EQ(inNarrow(View::RisesFar), "B C9400");
    EXPECT_EQ(inNarrow(View::Rises), "B C9200, S C9400");
    EXPECT_EQ(inNarrow(View::Sideways), "");
}

TEST(StrategyAdvice, AnOutlookWithItsNumbersIsOneOfFiveViews)
{
    using View = MarketView;
    struct Case {
        Outlook outlook;
        int detail;
        OutlookNumbers numbers;
        int daysLeft;
        View view;
    };
    // The index stands at 9000. A level 700 points above it is a rise and one 900 above a far
    // rise. A period of 5 days leaves the direction as it is, while 12 days with only 10 left turn
    // it into a sideways view; with 40 left the same 12 days count as a rise.
    const Case cases[] = {{Outlook::Bullish, 0, {.level = 9700}, 10, View::Rises},
                          {Outlook::Bullish, 0, {.level = 9900}, 10, View::RisesFar},
                          {Outlook::Bullish, 1, {.days = 5, .low = 9000, .high = 9400}, 10, View::Rises},
                          {Outlook::Bullish, 1, {.days = 12, .low = 9000, .high = 9400}, 10, View::Sideways},
                          {Outlook::Bearish, 0, {.level = 8000}, 10, View::FallsFar},
                          {Outlook::Bearish, 5, {.days = 5, .low = 8600, .high = 8900}, 10, View::Falls},
                          {Outlook::Sideways, 0, {}, kNoInt, View::Sideways},
                          {Outlook::Breakout, 0, {.days = 12}, 10, View::Sideways},
                          {Outlook::Breakout, 0, {.days = 12}, 40, View::Rises},
                          {Outlook::Breakout, 1, {.days = 2}, 10, View::Falls},
                          {Outlook::Breakout, 0, {.days = 2}, kNoInt, View::Unclear},
                          {Outlook::Unclear, 0, {.level = 8500}, 10, View::Rises},
                          {Outlook::Unclear, 4, {}, 10, View::Falls}};
    // The cases have no names, so a failure prints the outlook, the detail and the level by which
    // one finds the row.
    for (const Case& one : cases)
        EXPECT_EQ(ClassifyView(one.outlook, one.detail, one.numbers, 9000, one.daysLeft), one.view)
            << static_cast<int>(one.outlook) << " " << one.detail << " " << one.numbers.level;
    // Without a price of the index a level is neither above nor below it.
    EXPECT_EQ(ClassifyView(Outlook::Bullish, 0, {.level = 9700}, 0, 10), View::Unclear);
    // The lower end lies above the upper one.
    EXPECT_FALSE(
        (OutlookNumbers{.days = 5, .low = 9000, .high = 8800}.IsValid(GetOutlookDetails(Outlook::Sideways)[0])));
}
} // namespace
