/*
 * Checks the cross rates in two layers: the model alone, with prices and times given by hand, and
 * then the whole page in a running program fed by the house market. The model's tests compare
 * complete tables of texts, so a wrong direction or a shifted index shows at once. The page's test
 * waits for conditions instead of fixed times, because its quotes arrive by themselves.
 */
#include "clock/Clock.h"
#include "exchange/HouseFeed.h"
#include "market/currencies/FXTableWnd.h"
#include "resources/commands/Pages.h"
#include "testing/Steps.h"
#include "web/testing/WebProgram.h"

#include <gtest/gtest.h>

namespace
{
using enum FXDirection;

TEST(CrossRates, TheMiddlePriceStandsBetweenBidAndAsk)
{
    struct Case {
        FXQuote quote;
        double expected;
    };
    const Case cases[] = {{{30.1, 30.3, 29}, 30.2},
                          {{0, 30.3, 0}, 30.3},
                          {{30.1, 0, 0}, 30.1},
                          {{0, 0, 30}, 30},
                          {{0, 30.4, 30}, 30.2}, // the last price stands in for the bid
                          {{}, 0}};
    // No price at all counts as 0 here, which is what the empty quote expects.
    for (const Case& each : cases)
        EXPECT_DOUBLE_EQ(MidPrice(each.quote).value_or(0), each.expected);
}

CString GetTable(const CFXRateModel& model)
{
    CString table;
    for (int row = 0; row < model.GetSize(); ++row) {
        for (int column = 0; column < model.GetSize(); ++column)
            table += model.GetText(row, column) + (column + 1 < model.GetSize() ? " " : "\n");
    }
    return table;
}

// A dollar costs 40 of the first currency; one of the second costs 1.25 dollars.
TEST(CrossRates, AnyCurrencyCostsWhatItCostsInDollars)
{
    using Currency = CFXRateModel::Currency;
    const Currency taiwan = Currency::Of({.last = 40}, PerDollar), europe = Currency::Of({.last = 1.25}, InDollars);
    CFXRateModel model;
    model.Build({taiwan, europe});
    // The second currency is held as 1 / 1.25 = 0.8 per dollar, so one of it costs 40 / 0.8 = 50
    // of the first.
    EXPECT_EQ(GetTable(model),
              "1 40.0000 0.8000\n"
              "0.0250 1 0.0200\n"
              "1.2500 50.0000 1\n");

    model.Build({taiwan, {}, europe, Currency::Of({}, PerDollar)});
    EXPECT_EQ(GetTable(model),
              "1 40.0000 -- 0.8000 --\n"
              "0.0250 1 -- 0.0200 --\n"
              "-- -- -- -- --\n"
              "1.2500 50.0000 -- 1 --\n"
              "-- -- -- -- 1\n")
        << "one that is unknown and one without a price move no other";
}

TEST(CrossRates, WhatHasChangedIsMarkedForASecond)
{
    using Currency = CFXRateModel::Currency;
    CFXRateModel model;
    model.Build({Currency::Of({.last = 40}, PerDollar), Currency::Of({.last = 8}, PerDollar)});
    // With four decimals 40.00001 still reads 40.0000, and the inverse rate still 0.0250.
    EXPECT_FALSE(model.OnQuoteChanged(1, Currency::Of({.last = 40.00001}, PerDollar), 5000)) << "no text has changed";
    EXPECT_TRUE(model.OnQuoteChanged(1, Currency::Of({.last = 41}, PerDollar), 5000));
    // Against the currency at 8 the texts go from 0.2000 to 0.1951 and from 5.0000 to 5.1250; the
    // cell between the dollar and that currency has no part in it.
    EXPECT_TRUE(model.IsChanged(0, 1) && model.IsChanged(2, 1) && model.IsChanged(1, 2));
    EXPECT_FALSE(model.IsChanged(0, 2) || model.IsChanged(1, 1));
    // The marks hold until 5000 + 1000 = 6000, and that very millisecond already ends them.
    EXPECT_FALSE(model.ClearExpired(5999));
    EXPECT_TRUE(model.ClearExpired(6000));
    EXPECT_FALSE(model.IsChanged(0, 1));
}

class CrossRatePage : public testing::Test, public CWebProgram
{
};

TEST_F(CrossRatePage, TheTableOfTheHouseMarketLives)
{
    auto& page = Open<CFXTableViewWnd>("module://6?1800");
    CFXTableWnd& table = page.GetTable();
    const CFXRateModel& model = table.GetModel();
    // The size is tested first, for GetRate takes its indexes unchecked.
    ASSERT_TRUE(Await([&] { return model.GetSize() > 10 && model.GetRate(0, 1) && model.GetRate(0, 10); }));
    for (int index = 0; index < model.GetSize(); ++index)
        EXPECT_FALSE(table.GetName(index).empty()) << index;
    input::Settle();
    input::SavePicture(GetFrame(), "cross_rates");

    const CString before = model.GetText(0, 1);
    house::SetClock({kMorning.date, kMorning.millisecond + 600'000}, 0);
    // Text and mark are asked for in the same look, since the mark is gone after about a second.
    EXPECT_TRUE(Await([&] { return model.GetText(0, 1) != before && model.IsChanged(0, 1); }));
    EXPECT_TRUE(Await([&] { return !model.IsChanged(0, 1); }));

    // The window must be too small for the table; with no hidden cells the arrow keys would move
    // nothing.
    GetFrame().SetWindowPlacement({.normal = {0, 0, 620, 420}});
    input::Settle();
    ASSERT_FALSE(table.GetCellRect(0, 0).IsEmpty());
    table.SetFocus();
    input::PressKey(VK_DOWN);
    input::PressKey(VK_RIGHT);
    // One step each way makes 1 the first row and column, so the cells of row 0 and of column 0
    // have no place any more.
    EXPECT_TRUE(table.GetCellRect(0, 3).IsEmpty() && table.GetCellRect(3, 0).IsEmpty());
    input::SavePicture(GetFrame(), "cross_rates_small");
}
} // namespace
