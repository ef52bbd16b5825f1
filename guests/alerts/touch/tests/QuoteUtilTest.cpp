/*
 * Checks prices and the age of trades with plain numbers, mostly at the edges where an answer
 * turns over.
 */
#include "alerts/touch/QuoteUtil.h"

#include "RvProxy/Market.h"
#include "testing/FrameFixture.h"

namespace
{
TEST(AlertPrices, EqualWithinLessThanAStep)
{
    // The sum need not have the same bits as 580.1, yet must count as equal; a step of 0.01 must
    // not.
    EXPECT_TRUE(IsEqual(580.1, 580.0 + 0.1) && !IsEqual(580, 580.01));
    EXPECT_TRUE(IsGreaterOrEqual(0.1 + 0.2, 0.3) && IsLessOrEqual(0.1 + 0.2, 0.3));
    EXPECT_FALSE(IsGreaterOrEqual(0.29, 0.3) || IsLessOrEqual(0.31, 0.3));
}

TEST(AlertPrices, ATradeCountsWhileItIsFreshAlsoAroundMidnight)
{
    constexpr int kHour = 3'600;
    // The clock is written as hours, minutes and seconds, the trade in seconds of the day. So 10
    // against 24 hours less 10 is an age of 20 seconds, and 100, a minute past midnight, one of
    // 70.
    const struct {
        int clock, second;
        bool isFresh;
    } cases[] = {{100'000, 10 * kHour - 29, true},
                 {100'000, 10 * kHour - 30, false},
                 {100'000, 10 * kHour + 40, true},
                 {10, 24 * kHour - 10, true},
                 {100, 24 * kHour - 10, false},
                 {235'959, 0, true}, // its clock is told once a second
                 {133'000, kHour, false}};
    for (const auto& each : cases) {
        CString note;
        // Sets the server's time that AcceptTick reads.
        CMarket::Get().OnClock(20261228, each.clock);
        EXPECT_EQ(CAlertQuoteUtil::AcceptTick(each.second, note), each.isFresh) << note;
    }
}

TEST(AlertPrices, AreWrittenWithoutNeedlessDigits)
{
    EXPECT_EQ(CAlertQuoteUtil::TrimPriceText(12.5), "12.5");
    EXPECT_EQ(CAlertQuoteUtil::TrimPriceText(580), "580");
    EXPECT_EQ(CAlertQuoteUtil::TrimPriceText(100), "100");
    for (const char* text : {"12", "-1.5", "+3"})
        EXPECT_TRUE(CAlertQuoteUtil::IsNumberText(text)) << text;
    for (const char* text : {"", "-", "1.2.3", "--4"})
        EXPECT_FALSE(CAlertQuoteUtil::IsNumberText(text)) << text;
}
} // namespace
