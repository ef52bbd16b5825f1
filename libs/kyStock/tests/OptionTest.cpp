/*
 * Checks the values of options first as bare formulas, then through keys whose quotes and facts
 * come from a test's feed. Prices are set as whole numbers with two decimals, so 58000 is 580.00,
 * while volatilities come in percent as historical ones and as fractions for options. The cases
 * with a host set up a key, take its related key as the underlying and pass both to
 * GetWarrantFieldString. Today is 24 December 2026 there, on which the days left depend.
 */
#include "RvProxy/testing/MarketHost.h"
#include "kyStock/OptionValues.h"
#include "kyStock/StockKey.h"

namespace
{
TEST(OptionValues, AreThoseOfTheTextbook)
{
    const OptionTerms call{.isCall = true, .spot = 100, .strike = 100, .years = 1, .rate = 0.05};
    OptionTerms put = call;
    put.isCall = false;
    EXPECT_NEAR(GetTheoryPrice(call, 0.2), 10.4506, 1e-4);
    // Call and put fit together: 10.4506 - 5.5735 is 100 - 100 x exp(-0.05), or 4.8771. Their
    // deltas differ by 1 in the same way.
    EXPECT_NEAR(GetTheoryPrice(put, 0.2), 5.5735, 1e-4);
    EXPECT_NEAR(GetGreeks(call, 0.2).delta, 0.6368, 1e-4);
    EXPECT_NEAR(GetGreeks(put, 0.2).delta, -0.3632, 1e-4);
    EXPECT_NEAR(GetGreeks(call, 0.2).gamma, 0.01876, 1e-5);
    // Theta is for one day, hence the division by 365; vega and rho are for one percentage point.
    EXPECT_NEAR(GetGreeks(call, 0.2).theta, -6.4140 / 365, 1e-6);
    EXPECT_NEAR(GetGreeks(call, 0.2).vega, 0.37524, 1e-5);
    EXPECT_NEAR(GetGreeks(put, 0.2).rho, -0.41890, 1e-5);
    EXPECT_NEAR(*FindImpliedVolatility(put, 5.5735), 0.2, 1e-5);
    // No volatility leads to a price of 0, nor to a call that costs as much as its underlying.
    EXPECT_FALSE(FindImpliedVolatility(call, 0));
    EXPECT_FALSE(FindImpliedVolatility(call, 100));
}

TEST(WarrantFields, FollowTheUnderlying)
{
    FeedSymbol warrant = MakeStock("030001.TW", "晨曜電購01");
    warrant.subType = kSubWarrant;
    warrant.underlying = "2330.TW";
    warrant.facts.Set({field::WarrantKind, 'C'});
    warrant.facts.Set({field::StrikePrice, 50000});
    warrant.facts.Set({field::ExerciseRatio, 0.1});
    // From 24 December to this day there are 90 days, or 91 with today.
    warrant.facts.Set({field::LastTradingDate, 20270324});
    MarketHost host({MakeStock("2330.TW", "晨曜電"), warrant});
    host.feed.SetQuote("2330.TW",
                       {{field::Price, 58000}, {field::ReferencePrice, 57000}, {field::HistoricalVolatility, 30.0}});
    host.feed.SetQuote("030001.TW", {{field::Price, 1000}});
    CStockKey key;
    key.Setup("030001.TW");
    key.UpdateQuote();
    const CStockKey* const stock = key.GetRelatedStockKey();
    ASSERT_NE(stock, nullptr);

    struct Case {
        int field;
        std::vector<double> parameters;
        const char* text;
    };
    // The warrant costs 10.00 and the stock 580.00, against a strike of 500.00 and a ratio of 0.1.
    // So 8.00 is its inner worth and 2.00 the rest, and it is 80 / 500 = 16 percent in the money.
    // One parameter is a volatility in percent; three are a volatility as a fraction, the price of
    // the underlying and the years left. At 400 with hardly any time left nothing remains, and at
    // 580 the 8 that are left of 10 are a loss of 20 percent.
    const Case kCases[] = {
        {141, {}, "30.00"},                 // the underlying's
        {268, {}, "580.00"},                //
        {270, {}, "1.75"},                  //
        {114, {}, "8.00"},                  // (580 - 500) x 0.1
        {151, {}, "2.00"},                  //
        {213, {}, "16.00"},                 //
        {320, {0.3, 580, 1e-10}, "-20.00"}, // on the last day it is worth 8
        {143, {0.3, 400, 1e-10}, "0.00"},   //
        {143, {30}, "8.82"},                //
        {151, {0.3, 400, 1e-10}, "2.00"},   // whatever is assumed, buyers pay this for time
        {114, {0.3, 400, 1e-10}, "8.00"},   // and this for exercising it
        {265, {}, "--"},                    // not known
    };
    for (const Case& value : kCases) {
        CString text;
        key.GetWarrantFieldString(value.field, stock, value.parameters, text);
        EXPECT_EQ(text, value.text) << value.field;
    }
    CString text;
    // Without an underlying there is no price to reckon from.
    EXPECT_EQ(key.GetWarrantFieldString(143, nullptr, {}, text), kNoReal);
    EXPECT_EQ(CWarrantCalcEngine::GetRemDay(key), 90);
    EXPECT_EQ(key.GetField(field::DaysLeft), 91) << "lists count today";
    // The stock has no last trading date, and missing days must not become 0, which would mean the
    // last day.
    EXPECT_EQ(CWarrantCalcEngine::GetRemDay(*stock), kNoInt);
    // The historical volatility is answered before an underlying is needed, so a stock can tell
    // its own.
    EXPECT_EQ(stock->GetWarrantFieldString(141, nullptr, {}, text), 30);
}

// Chains ask without a volatility, tables with the historical one that they keep, and strategies on their own.
TEST(WarrantFields, AnIndexHasOneVolatilityForItsOptionsWhoeverAsks)
{
    FeedSymbol index = MakeStock("TXO00.TF", "加权指数"), option = MakeStock("TXO20000A7.TF", "台指01买20000");
    index.type = kTypeOptionSpot;
    option.type = kTypeOption;
    option.underlying = index.id;
    option.facts.Set({field::StrikePrice, 2'000'000});
    option.facts.Set({field::LastTradingDate, 20270120});
    MarketHost host({index, option});
    // The two volatilities differ on purpose, 11 percent and 0.16, so that the prices show which
    // one was used.
    host.feed.SetQuote(
        index.id, {{field::Price, 2'000'000}, {field::HistoricalVolatility, 11.0}, {field::OptionVolatility, 0.16}});
    host.feed.SetQuote(option.id, {{field::Price, 40'000}});
    CStockKey key;
    key.Setup(option.id);
    key.UpdateQuote();
    const CStockKey* const spot = key.GetRelatedStockKey();
    CString text;
    EXPECT_EQ(GetOptionVolatility(*spot), 0.16);
    const double price = key.GetWarrantFieldString(143, spot, {}, text);
    // From 24 December to 20 January there are 27 days, so these parameters repeat what the market
    // says and must give the very same price.
    EXPECT_EQ(key.GetWarrantFieldString(143, spot, {0.16, 20'000, GetYearsLeft(27)}, text), price);
    // A single volatility gives way to the one told for the index's options, so a table agrees
    // with a chain.
    EXPECT_EQ(key.GetWarrantFieldString(143, spot, {11.0}, text), price);
    // With several parameters the volatility is taken as given, and a lower one makes the option
    // cheaper.
    EXPECT_LT(key.GetWarrantFieldString(143, spot, {0.11, 20'000, GetYearsLeft(27)}, text), price) << "his own trial";
    // The field for historical volatility itself still shows the historical one.
    EXPECT_EQ(key.GetWarrantFieldString(field::HistoricalVolatility, spot, {}, text), 11);
}

TEST(WarrantFields, CountTimeOnTheLastDayUntilTheIndexHasClosed)
{
    FeedSymbol option = MakeStock("TXO20000A7.TF", "台指01买20000");
    option.type = kTypeOption;
    option.underlying = "TXO00.TF";
    option.facts.Set({field::StrikePrice, 2'000'000});
    option.facts.Set({field::LastTradingDate, 20261224});
    MarketHost host({MakeStock("TXO00.TF", "加权指数"), option});
    // This index tells no volatility for its options, so the historical 20 percent are used as
    // 0.2.
    host.feed.SetQuote("TXO00.TF", {{field::Price, 2'000'000}, {field::HistoricalVolatility, 20.0}});
    host.feed.SetQuote("TXO20000A7.TF", {{field::Price, 6000}});
    CStockKey key;
    key.Setup("TXO20000A7.TF");
    key.UpdateQuote();
    const CStockKey* const index = key.GetRelatedStockKey();
    CString text;
    EXPECT_EQ(CWarrantCalcEngine::GetRemDay(key), 0);
    EXPECT_NEAR(key.GetWarrantFieldString(137, index, {}, text), 0.5, 0.01);
    // At the money the price is about 0.4 x 20000 x 0.2 x the root of the years left; with half a
    // day left that is about 59.
    EXPECT_NEAR(key.GetWarrantFieldString(143, index, {}, text), 59.5, 0.5);
    EXPECT_NEAR(key.GetWarrantFieldString(142, index, {}, text), 20, 0.5);
    // The index rises to 20010 and its time reaches 13:30, its close. From then on the option is
    // worth 20010 - 20000 = 10, and no volatility can be found in its price any more.
    host.feed.SetQuote("TXO00.TF", {{field::Price, 2'001'000}, {field::Time, (13 * 60 + 30) * 60}});
    // A quote takes a while to reach the key, so the value is asked for until it is right.
    EXPECT_TRUE(host.WaitFor([&] { return key.GetWarrantFieldString(143, index, {}, text) == 10; })) << text;
    EXPECT_EQ(key.GetWarrantFieldString(142, index, {}, text), kNoReal) << text;
}

// A dividend makes the price fall by itself, and the underlying of a fund only tells its value.
TEST(Volatility, IsThatOfItsOwnAdjustedPrices)
{
    class Feed : public TestFeed
    {
        std::vector<KYHistData> GetAdjustedDays(const CString& id, int) override
        {
            // Adjusted closes exist for the fund alone. They stay at 90, while the plain ones fall
            // from 100 to 90, so a volatility above 0 would betray the use of plain closes.
            if (id != "0050.TW") return {};
            return {{.tradeDate = 20261221, .close = 90},
                    {.tradeDate = 20261222, .close = 90},
                    {.tradeDate = 20261223, .close = 90}};
        }
    };
    const auto feed = std::make_shared<Feed>();
    FeedSymbol fund = MakeStock("0050.TW", "晨曜五十");
    fund.subType = kSubFund;
    fund.underlying = "0050NAV.TW";
    feed->symbols = {fund, MakeStock("0050NAV.TW", "晨曜五十净值")};
    // The underlying gets the same fall without adjusted closes, so taking its volatility instead
    // of the fund's would show too.
    for (const CString id : {"0050.TW", "0050NAV.TW"})
        feed->days[id] = {{.tradeDate = 20261221, .close = 100},
                          {.tradeDate = 20261222, .close = 100},
                          {.tradeDate = 20261223, .close = 90}};
    MarketHost host(feed);
    CStockKey key;
    key.Setup("0050.TW");
    CString text;
    // Each call asks anew and has no value until the adjusted closes have come, so that no wrong
    // number is shown in between.
    const auto isKnown = [&] { return key.GetWarrantFieldString(141, key.GetRelatedStockKey(), {}, text) != kNoReal; };
    ASSERT_TRUE(host.WaitFor(isKnown));
    EXPECT_EQ(text, "0.00");
}
} // namespace
