/*
 * Checks that prices are compared with a small tolerance, written without trailing zeros and told
 * apart from text that isn't a number.
 */
#include "alerts/touch/QuoteUtil.h"

#include "testing/FrameFixture.h"

namespace
{
TEST(AlertPrices, EqualWithinLessThanAStep)
{
    EXPECT_TRUE(IsEqual(580.1, 580.0 + 0.1) && !IsEqual(580, 580.01));
    // As doubles, 0.1 + 0.2 is slightly more than 0.3, so a plain <= would fail here.
    EXPECT_TRUE(IsGreaterOrEqual(0.1 + 0.2, 0.3) && IsLessOrEqual(0.1 + 0.2, 0.3));
    EXPECT_FALSE(IsGreaterOrEqual(0.29, 0.3) || IsLessOrEqual(0.31, 0.3));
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
