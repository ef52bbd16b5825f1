/*
 * Price steps, the texts of field values and the decimals of a symbol's prices are tested here.
 * Prices are whole numbers in cents, so 58050 reads 580.50. The two rules below, one with ranges
 * and one with a fixed step, serve the tests of steps directly and reach the last test through a
 * MarketHost, where symbols find their rule by its number.
 */
#include "RvProxy/testing/MarketHost.h"
#include "kyStock/PriceSteps.h"
#include "kyStock/StockKey.h"

namespace
{
// Of Taiwan's stocks, in cents.
const SpreadRule kStockSteps{
    .rule = 1,
    .decimals = 2,
    .ranges = {
        {0, 1000, 1}, {1000, 5000, 5}, {5000, 10000, 10}, {10000, 50000, 50}, {50000, 100000, 100}, {100000, -1, 500}}};
// One step is 100 cents, a whole point, so such prices are normally written without decimals.
const SpreadRule kFutureSteps{.rule = 2, .decimals = 2, .fixedStep = 100};

CPriceSteps MakeSteps(const SpreadRule& rule) { return CPriceSteps(std::make_shared<const SpreadRule>(rule)); }

// On a border the way up takes the step of the range above and the way down that of the range
// below: 5000 leads to 5010 but back to 4995. A price between two steps goes to its neighbours, as
// 1003 does to 1005 and 1000.
TEST(PriceSteps, LeadFromOneValidPriceToTheNextAcrossTheRanges)
{
    struct Case {
        int price;
        int step;
        int next;
        int last;
        bool isValid;
    };
    // Negative prices mirror the positive ones: from -1000 the next is -999, as it enters the
    // range with step 1, and the last is -1005.
    constexpr Case kCases[] = {
        {0, 1, 1, -1, true},
        {1, 1, 2, 0, true},
        {999, 1, 1000, 998, true},
        {1000, 5, 1005, 999, true},
        {1003, 5, 1005, 1000, false},
        {4997, 5, 5000, 4995, false},
        {5000, 10, 5010, 4995, true},
        {100000, 500, 100500, 99900, true},
        {123456, 500, 123500, 123000, false},
        {-1000, 5, -999, -1005, true},
        {-1003, 5, -1000, -1005, false},
    };
    const CPriceSteps steps = MakeSteps(kStockSteps);
    for (const Case& price : kCases) {
        EXPECT_EQ(steps.GetStep(price.price), price.step) << price.price;
        EXPECT_EQ(steps.GetNext(price.price), price.next) << price.price;
        EXPECT_EQ(steps.GetLast(price.price), price.last) << price.price;
        EXPECT_EQ(steps.IsValid(price.price), price.isValid) << price.price;
    }
    EXPECT_EQ(MakeSteps(kFutureSteps).GetNext(2300050), 2300100);
    // Without a rule the step is 1.
    EXPECT_EQ(CPriceSteps().GetLast(7), 6);
}

TEST(Texts, WriteWhatACustomerReads)
{
    struct Case {
        int field;
        int value;
        TextMode mode;
        const char* text;
    };
    // Times are seconds of the day: 32405 = 9 * 3600 + 5. A state may be a character, written as
    // such, or a plain number such as 11.
    constexpr Case kCases[] = {
        {field::Price, 58050, TextMode::Usual, "580.50"},
        {field::Price, 5, TextMode::Usual, "0.05"},
        {field::Change, -5, TextMode::Usual, "-0.05"},
        {field::Change, 150, TextMode::Sign, "+1.50"},
        {field::ChangeRatio, -125, TextMode::Usual, "-1.25%"},
        {field::Time, 32405, TextMode::Usual, "09:00:05"},
        {field::Time, 32405, TextMode::NoSeconds, "09:00"},
        {field::State, '1', TextMode::Usual, "1"},
        {field::State, 11, TextMode::Usual, "11"},
        {field::Volume, 1234, TextMode::Usual, "1234"},
        {field::LastTradingDate, 20261216, TextMode::Usual, "2026/12/16"},
        {field::Price, kNoInt, TextMode::Usual, "--"},
    };
    for (const Case& value : kCases)
        EXPECT_EQ(FormatField(value.field, value.value, 2, 2, value.mode), value.text);
    EXPECT_EQ(FormatDecimal(12345, 2, 0), "123");
    // -0.04 rounds to zero at one decimal, and zero is written without a sign.
    EXPECT_EQ(FormatDecimal(-4, 2, 1), "0.0");
    // kNoInt is the smallest int; the value next to it is still a real number and must not become
    // dashes.
    EXPECT_EQ(FormatDecimal(kNoInt + 1, 0), "-2147483647");
}

TEST(StockAttr, WritesPricesWithTheDecimalsOfTheirSteps)
{
    FeedSymbol future = MakeStock("TXF.TF", "台指期");
    future.exchange = kExchTF;
    future.spreadRule = 2;
    MarketHost host({MakeStock("2330.TW", "晨曜電"), future}, {kStockSteps, kFutureSteps});
    // The lower case finds the same symbol, whose ID is read back as 2330.TW below.
    const CStaticKey stock("2330.tw");
    EXPECT_EQ(stock.GetPriceString(58000), "580.00");
    EXPECT_EQ(stock.GetPriceString(kAtMarket), "市价");
    EXPECT_EQ(stock.GetPriceChangeRatioString(57000, 58000), "-1.72%");
    // A reference price of zero allows no ratio, so dashes are written instead of dividing by it.
    EXPECT_EQ(stock.GetPriceChangeRatioString(57000, 0), "--");
    EXPECT_EQ(CStaticKey("TXF.TF").GetPriceString(2300000), "23000");
    // The fifty cents are off the step and show only when all decimals are asked for.
    EXPECT_EQ(CStaticKey("TXF.TF").GetPriceString(2300050, PriceForm::AllDecimals), "23000.50");

    CString text;
    EXPECT_EQ(CStaticKey("9999.TW").GetFieldString(field::ID, text), kNoInt);
    EXPECT_NE(stock.GetFieldString(field::ID, text), kNoInt);
    EXPECT_EQ(text, "2330.TW");
}
} // namespace
