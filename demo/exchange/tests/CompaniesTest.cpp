/*
 * Checks that the sheets on companies agree with the rest of the market: with quotes, closes,
 * chart figures, one another and themselves a day later. The tests rely on the position of columns
 * and on order: sheets begin with the newest row while lists of figures end with the newest, so
 * front() of one is compared with back() of the other. Numbers are read back from the text of the
 * sheets, so several comparisons leave room for rounding.
 */
#include "exchange/Companies.h"
#include "clock/Calendar.h"
#include "exchange/DailyFigures.h"
#include "exchange/QuoteMaker.h"
#include "exchange/tests/SharedMarket.h"

#include "RvProxy/IndicatorData.h"

#include <gtest/gtest.h>

namespace
{
using namespace house;
using Companies = Noon;

TEST_F(Companies, TheirSheetsTellTheDividendsOfTheirQuotes)
{
    constexpr int kNoon = 12 * 3'600'000;
    const auto model = GetMarket().GetModel();
    int paying = 0;
    for (int code = 1; code <= 30; ++code) {
        const int place = model->GetListing().Find(Format("%05d.HK", code));
        const Fields quote = AllFields(QuoteMaker().Make(*model, place), kNoon);
        const auto rows = MakeSheet(*model, place, Topic::Dividends).rows;
        const CString payday = quote.GetText(field::LatestPayday);
        // Either both tell of a dividend or neither does; a stock without one has nothing more to
        // compare.
        ASSERT_EQ(rows.empty(), payday.empty()) << code;
        if (rows.empty()) continue;
        ++paying;
        EXPECT_EQ(rows.front()[0], payday);
        EXPECT_TRUE(rows.front()[1].starts_with(Format("现金股利 %.2f 元", quote.GetReal(field::LatestDividend))))
            << code << rows.front()[1];
    }
    // Without this the test would pass even if no company paid.
    EXPECT_GT(paying, 20);
}

TEST_F(Companies, NoneEarnsMoreThanItsGrossProfit)
{
    const auto model = GetMarket().GetModel();
    const auto& all = model->GetListing().All();
    for (int place = 0; place < std::ssize(all); place += 7) {
        // Column 1 times the percentage in column 2 is the most that column 3 may show: 200 at 40%
        // allows 80. Securities without such rows pass through with nothing to compare.
        for (const auto& year : MakeSheet(*model, place, Topic::Earnings).rows)
            EXPECT_LE(ToDouble(year[3]), ToDouble(year[1]) * ToDouble(Replace(year[2], "%", "")) / 100)
                << all[place].id << year[0];
    }
}

TEST_F(Companies, WhatTheirSheetsToldStaysTrueOnTheNextDay)
{
    const auto tellOn = [](int date) {
        SetClock({date, 12 * 3'600'000}, 0);
        // Fetched after the clock is set, so that the model is asked for on that date.
        const auto model = GetMarket().GetModel();
        std::vector<Sheet> sheets;
        for (const char* const id : {"2330.TW", "00005.HK", "TSE.TW"}) {
            for (const Topic topic : {Topic::Earnings, Topic::Dividends, Topic::Institutions, Topic::Margin})
                sheets.push_back(MakeSheet(*model, model->GetListing().Find(id), topic));
        }
        return sheets;
    };
    const std::vector<Sheet> told = tellOn(20261224), later = tellOn(20261225);
    for (std::size_t sheet = 0; sheet < told.size(); ++sheet) {
        const auto& rows = told[sheet].rows;
        // Rows are compared whole and must be found just once, so a figure that changed overnight
        // fails as well as a doubled row. Adding 1 to row, instead of taking it from size(), keeps
        // an empty sheet from wrapping round.
        for (std::size_t row = 0; row + 1 < rows.size(); ++row) // the oldest may make room
            EXPECT_EQ(std::ranges::count(later[sheet].rows, rows[row]), 1) << told[sheet].title << Join(rows[row], " ");
    }
}

TEST_F(Companies, WhatInstitutionsHoldIsWhatTheyBoughtAndSold)
{
    const auto model = GetMarket().GetModel();
    for (const char* const id : {"2330.TW", "2301.TW", "1101.TW"}) {
        const int place = model->GetListing().Find(id);
        const auto nets = MakeSheet(*model, place, Topic::Institutions).rows;
        const auto held = MakeSheet(*model, place, Topic::Distribution).rows;
        for (const int kind : {1, 2, 3}) {
            for (std::size_t day = 0; day + 1 < held.size(); ++day) {
                // Row day + 1 is the day before. If 1,000,000 shares are out, in the unit of the
                // sheet, a net purchase of 5,000 must raise the holding by 0.5 points.
                const double change = ToDouble(held[day][kind + 2]) - ToDouble(held[day + 1][kind + 2]);
                const double bought = 100 * ToDouble(nets[day][kind]) / model->GetListing()[place].shares;
                // The tolerance leaves room for two holdings that are each rounded to hundredths.
                EXPECT_NEAR(change, bought, 0.011) << id << Join(held[day], " ") << Join(nets[day], " ");
            }
        }
    }
}

// Reckoned as a customer does, with what the table says: "现金股利 2.68 元，股票股利 0.11 元".
TEST_F(Companies, PricesBeforeADividendAreAdjustedByWhatWasPaid)
{
    const auto model = GetMarket().GetModel();
    int checked = 0;
    for (const char* const id : {"2330.TW", "2317.TW", "2454.TW", "1101.TW", "2886.TW", "2301.TW"}) {
        const int place = model->GetListing().Find(id);
        const double unit = std::pow(10, Ladder::Of(model->GetListing()[place].ladder).Decimals());
        for (const auto& row : MakeSheet(*model, place, Topic::Dividends).rows) {
            // The text quoted above splits into five pieces, with the cash at 1 and the stock at
            // 3; cash alone makes just three.
            const std::vector<CString> paid = Split(row[1], " ");
            if (paid.size() < 5) continue; // no new shares
            const int payday = ToTradingDay(ToInt(Replace(row[0], "/", ""))),
                      before = model->GetClose(place, payday - 1);
            std::vector<KYHistData> days(2);
            // Equal closes leave the adjustment as the sole difference between the days, and their
            // size makes rounding to whole numbers negligible.
            days[0] = {.date = TradingDayDate(payday - 1), .close = 1'000'000'000};
            days[1] = {.date = TradingDayDate(payday), .close = 1'000'000'000};
            days = AdjustDays(*model, place, days);
            const double adjusted = 1.0 * days[0].close / days[1].close;
            // The unit brings the cash to the scale of the close. With a close of 134.00, cash of
            // 2.68 and stock of 0.11, which adds 11 new shares to 1000, the factor is (1 - 0.02) /
            // 1.011, about 0.969.
            EXPECT_NEAR(adjusted, (1 - ToDouble(paid[1]) * unit / before) / (1 + ToDouble(paid[3]) / 10), 0.0007)
                << id << row[0] << row[1];
            ++checked;
        }
    }
    EXPECT_GT(checked, 3);
}

TEST_F(Companies, TheirSheetsTellTheFiguresOfTheirCharts)
{
    const auto model = GetMarket().GetModel();
    const int stock = model->GetListing().Find("2330.TW");
    const auto getLast = [&](TADataType type) {
        const int today = GetToday(model->GetListing()[stock]);
        return ListFigures(*model, stock, today, static_cast<int>(type), {}).back().values[0];
    };
    // Adds up the last column over at most that many rows from the top, with percent signs taken
    // off.
    const auto add = [&](Topic topic, std::size_t rows) {
        double sum = 0;
        for (const auto& row : MakeSheet(*model, stock, topic).rows | std::views::take(rows))
            sum += ToDouble(Replace(row.back(), "%", ""));
        return sum;
    };
    EXPECT_EQ(add(Topic::Brokers, 100), getLast(TADataType::LargeBrokerNet));
    EXPECT_NEAR(add(Topic::Owners, 3), getLast(TADataType::DirectorShare), 0.02);
    EXPECT_NEAR(
        getLast(TADataType::ShortRatio), 100 * getLast(TADataType::ShortSales) / getLast(TADataType::MarginBuys), 1e-6);

    // One comparison: the sheet and column to read, the figure it must match, what to divide that
    // figure by to get the sheet's number, and the parameter and security to ask for.
    struct Figure {
        Topic topic;
        int column;
        TADataType type;
        double unit = 1;
        CString parameter = {};
        const char* id = "2330.TW";
    };
    for (const auto& [topic, column, type, unit, parameter, id] :
         {Figure{Topic::Institutions, 1, TADataType::ForeignNet},
          Figure{Topic::Institutions, 4, TADataType::InstitutionNet},
          Figure{Topic::Margin, 1, TADataType::MarginBuys},
          Figure{Topic::Margin, 3, TADataType::ShortSales},
          Figure{Topic::Distribution, 1, TADataType::HolderShare, 1, "1000,9999"},
          Figure{Topic::Distribution, 3, TADataType::ForeignShare},
          Figure{Topic::Revenue, 1, TADataType::Revenue, 1e8},
          Figure{Topic::Institutions, 4, TADataType::InstitutionAmount, 1e8, {}, "TSE.TW"},
          Figure{Topic::Margin, 1, TADataType::MarketMargin, 1e8, {}, "TSE.TW"}}) {
        const int place = model->GetListing().Find(id), today = GetToday(model->GetListing()[place]);
        const auto days = ListFigures(*model, place, today, static_cast<int>(type), parameter);
        const CString told = MakeSheet(*model, place, topic).rows.front()[column];
        // An amount in a large unit that is told without decimals may be off by 1.5 of that unit;
        // the others must agree to 0.01.
        const double rounding = unit > 1 && told.find('.') == CString::npos ? 1.5 : 0.01;
        EXPECT_NEAR(ToDouble(told), days.back().values[0] / unit, rounding) << static_cast<int>(type);
    }
}

TEST_F(Companies, OnlyTheyHaveEarningsAndNobodyOwnsACurrency)
{
    using enum TADataType;
    const auto model = GetMarket().GetModel();
    const Listing& listing = model->GetListing();
    const auto& all = listing.All();
    const CString warrant = std::ranges::find_if(all, &Security::IsWarrant)->id;
    // Gives one letter for each type in the order of the loop, 'y' where figures came back and '-'
    // where none did. So "---y-" says that of these five the index has just the net of the
    // institutions.
    const auto getKnown = [&](const CString& id) {
        const int place = listing.Find(id), today = GetToday(listing[place]);
        CString known;
        for (const TADataType type : {Revenue, EarningsRatio, MarginBuys, InstitutionNet, ForeignShare})
            known += ListFigures(*model, place, today, static_cast<int>(type), {}, today - 5).empty() ? '-' : 'y';
        return known;
    };
    EXPECT_EQ(getKnown("2330.TW"), "yyyyy");
    // A fund, like the warrant below, is held and traded on margin but has neither revenue nor
    // earnings.
    EXPECT_EQ(getKnown("0050.TW"), "--yyy");
    EXPECT_EQ(getKnown(warrant), "--yyy");
    EXPECT_EQ(getKnown("TSE.TW"), "---y-");
    EXPECT_EQ(getKnown("TWD.FX"), "-----");
    EXPECT_EQ(getKnown("RI01.TW"), "-----");
}
} // namespace
