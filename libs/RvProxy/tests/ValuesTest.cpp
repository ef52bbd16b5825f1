/*
 * Checks the two containers for values: Fields, which holds one record by field number, and Ticks,
 * a series of such records. Both have to answer with a missing value, and never with a
 * neighbour's, when asked for something they do not hold.
 */
#include "RvProxy/Ticks.h"

namespace
{
TEST(Fields, KeepEveryValueApartWhateverTheOrderOfItsArrival)
{
    Fields quote;
    // Each value is twice its number, so a mix-up shows at once: 51 must give 102. The numbers
    // come in no order and include 0.
    for (const int number : {1006, 48, 63, 64, 3, 0, 51, 1023})
        quote.Set({IntField{number}, number * 2});
    quote.Set(Fields{{field::Price, 58000}, {field::Basis, -1.5}, {field::Name, "晨曜電"}});
    for (const int number : {1006, 63, 64, 3, 0, 51, 1023})
        EXPECT_EQ(quote.GetInt(number), number * 2);
    EXPECT_EQ(quote.GetInt(field::Price), 58000);
    EXPECT_EQ(quote.GetReal(field::Basis), -1.5);
    EXPECT_EQ(quote.GetText(field::Name), "晨曜電");
}

// Columns come from settings and titles: any number may be asked for.
TEST(Fields, AnswerMissingForWhatTheyDoNotHave)
{
    const Fields quote{{field::Price, 1}, {field::Basis, 1.0}};
    for (const int number : {kNoInt, -1, 47, 66, 1024, 5000})
        EXPECT_EQ(quote.GetInt(number), kNoInt) << number;
    // The price is held as an integer. Reading it as a real number or as text gives the missing
    // value and no conversion.
    EXPECT_EQ(quote.GetReal(field::Price), kNoReal);
    EXPECT_EQ(quote.GetText(field::Price), "");
}

TEST(Ticks, KeepTheirEntriesAcrossBlocksCopiesAndNewColumns)
{
    Ticks series;
    for (int i = 0; i < 300; ++i)
        series.Add({{field::Time, i}, {field::Bank, i % 2 ? "甲" : "乙"}});
    // Taken before the series grows. It must stay at 300 entries, so whatever the copy shares with
    // the original may not change under it.
    const Ticks before = series;
    series.Add({{field::Basis, 2.5}, {field::Time, 300}});
    Ticks more;
    more.Add({{field::Bank, "丙"}, {field::Time, 7}});
    more.Add({{field::Bank, "丙"}, {field::Time, 301}});
    // Takes the entries from 1 up to but not including 2, so only the one at time 301 joins, and
    // the one at time 7 stays out.
    series.Append(more, 1, 2);

    ASSERT_EQ(series.GetCount(), 302);
    EXPECT_EQ(before.GetCount(), 300);
    for (const int i : {0, 127, 128, 299}) {
        EXPECT_EQ(series.GetInt(i, field::Time), i);
        EXPECT_EQ(series.GetText(i, field::Bank), i % 2 ? "甲" : "乙");
        EXPECT_EQ(series.GetReal(i, field::Basis), kNoReal);
    }
    EXPECT_EQ(series.GetReal(300, field::Basis), 2.5);
    EXPECT_EQ(series.GetText(300, field::Bank), "");
    EXPECT_EQ(series.GetText(301, field::Bank), "丙");
    EXPECT_EQ(series.GetInt(301, field::Time), 301);
    EXPECT_EQ(series.GetInt(302, field::Time), kNoInt);
    EXPECT_EQ(series.GetInt(-1, field::Time), kNoInt);
}
} // namespace
