/*
 * Checks that the numbers of a chart get the decimals and the unit that their market, field and
 * axis call for.
 */
#include "draw/ChartFormats.h"

#include "RvProxy/Fields.h"
#include "core/Missing.h"

#include <gtest/gtest.h>

TEST(ChartFormats, NumbersHaveTheDecimalsAndUnitsOfTheirAxis)
{
    // An index counts in ten thousands, so 123456 is 12.3456, with three decimals for field 13 and
    // two for field 72. 120000 loses its empty decimals, and with a reference of 5000 the 12.79 is
    // cut to 12.7, not rounded. Without extraDecimal 1234567 is just 1M.
    const std::pair<CString, const char*> cases[] = {
        {FormatChartFieldValue(2, 0, 123456, 13, 0, 1), "12.346"},
        {FormatChartFieldValue(2, 0, 123456, 72, 0, 1), "12.35"},
        {FormatChartFieldValue(3, 0, 123456, field::Volume, 30000, 1), "12.34560"},
        {FormatChartFieldValue(15, 1, 25e4, field::Volume, 2'000'000, 1000), "2.500"},
        {FormatChartFieldValue(15, 1, kNoReal, field::Volume, 0, 1000), "--"},
        {FormatChartFieldValue(31, 0, 7e6, field::Volume, 0, 1), "7"},
        {FormatCompactValue(1234567, {.high = 1234567, .reference = 2e6}), "1M"},
        {FormatCompactValue(1234567, {.high = 1234567, .reference = 2e6, .noUnit = true}), "1234567"},
        {FormatCompactValue(12500, {.high = 50000, .low = 0, .reference = 2500, .extraDecimal = true}), "12.5K"},
        {FormatCompactValue(4000, {.high = 9000, .low = 0, .reference = 2000}), "4000"},
        {FormatScaledValue(123456, 1e4, {}), "12.35"},
        {FormatScaledValue(120000, 1e4, {}), "12"},
        {FormatScaledValue(127900, 1e4, {.reference = 5000}), "12.7"},
        {FormatLargeValue(2.5e12, LargeUnits::Letters, SmallValues::Decimals), "2.50MM"},
        {FormatLargeValue(5e10, LargeUnits::Letters, SmallValues::Decimals), "5.00HM"},
    };
    // A failure prints both texts, which is enough to find the case.
    for (const auto& [written, expected] : cases)
        EXPECT_EQ(written, expected);
}
