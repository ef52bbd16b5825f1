/*
 * Compares converters of codes, quantities and moments with fixed answers. Those that take one
 * text share a table of functions and pairs, so a further case is one more pair; the others, among
 * them the splitters that write into their arguments, are called one by one.
 */
#include "protocol/Converters.h"

namespace
{
TEST(Converters, CodesOfBothSides)
{
    using Convert = CString (*)(std::string_view);
    // An unknown code gives an empty text, 99 or 0, depending on the converter. State 95 shows why
    // the state functions cannot stand in for each other: StatusFlagA answers 0 to it,
    // OrderFinalFlag 1.
    const struct {
        const char* name;
        Convert convert;
        std::vector<std::pair<const char*, const char*>> cases;
    } kTables[] = {
        {"side", SideToCode, {{"B", "1"}, {"MS", "4"}, {"OS", "6"}, {"b", ""}, {"", ""}}},
        {"side back", CodeToSide, {{"1", "B"}, {"4", "MS"}, {"9", ""}, {"", ""}, {"-1", ""}}},
        {"duration", PriceFlagToCode, {{"FOK", "1"}, {"I", "2"}, {"R", "0"}, {"", "99"}, {"x", "99"}}},
        {"duration back", CodeToPriceFlag, {{"0", "R"}, {"2", "I"}, {"3", ""}}},
        {"market", KindToSF, {{"0", "S"}, {"1", "F"}, {"7", ""}}},
        {"order ended", StatusFlagA, {{"91", "1"}, {"45", "0"}, {"A1", "0"}, {"120", "1"}, {"95", "0"}, {"90", "0"}}},
        {"answered order", OrderFinalFlag, {{"95", "1"}, {"97", "0"}, {"90", "0"}, {"Z9", "0"}, {"91", "1"}}},
        {"interval order ended", StatusFlagB, {{"-5", "1"}, {"30", "0"}, {"", "0"}, {"40", "1"}}},
        {"strategy order ended", StatusFlagC, {{"5", "0"}, {"15", "1"}}},
        {"strategy action", CheckStatusA, {{"90", "90"}, {"1", "99"}, {"", "99"}}},
        {"fill action", CheckStatusB, {{"2", "99"}, {"41", "41"}}},
    };
    for (const auto& [name, convert, cases] : kTables) {
        for (const auto& [from, to] : cases)
            EXPECT_EQ(convert(from), to) << name << " " << from;
    }
    // The outer two flags make 5 and the middle two 10, so the bits do not rise in the order of
    // the parameters; a small y counts like a capital one.
    EXPECT_EQ(YesBits4("Y", "N", "N", "y"), "5");
    EXPECT_EQ(YesBits4("", "y", "Y", ""), "10");
}

TEST(Converters, QuantitiesAndMoments)
{
    EXPECT_EQ(Product("12.5", "200"), "2500.00");
    EXPECT_EQ(SumMinus("7", "", "9"), "-2");
    EXPECT_EQ(RemainingByStatus("5", "2", "90"), "0");
    EXPECT_EQ(RemainingByStatus("5", "2", "98"), "3");
    // The state picks what is taken from the 9: the 5 in state 10, the 2 in state 40. In state 91
    // nothing remains.
    EXPECT_EQ(RemainingByStatus4("9", "5", "2", "10"), "4");
    EXPECT_EQ(RemainingByStatus4("9", "5", "2", "40"), "7");
    EXPECT_EQ(RemainingByStatus4("9", "5", "2", "91"), "0");

    // These marks must outlast the refused texts below, which proves that a failed split writes
    // nothing.
    std::string_view date = "d", time = "t", milliseconds = "m";
    for (const char* other : {"2026-12-26 09:30", "20261226-093015", "20261226 0930151", ""}) {
        EXPECT_FALSE(SplitDateTimeMs(other, date, time, milliseconds)) << other;
        EXPECT_FALSE(SplitDateTime(other, date, time)) << other;
    }
    EXPECT_EQ(Format("%s%s%s", date, time, milliseconds), "dtm");
    EXPECT_TRUE(SplitDateTimeMs("20261226 093015123", date, time, milliseconds));
    EXPECT_EQ(Format("%s|%s|%s", date, time, milliseconds), "20261226|093015|123");
    EXPECT_TRUE(SplitDateTimeMs("20261226 093015", date, time, milliseconds));
    EXPECT_EQ(milliseconds, "000");
}
} // namespace
