/*
 * Compares what MarketPrices offers and finds for a pit with the tapes and books of the same
 * market. The market is shared, and what it tells depends on the clock, so each test sets the
 * clock before it asks for a model or a price. For 2330 a tape counts prices in cents and volumes
 * in lots of 1000 shares, while quotations and prints use Money and shares, so the tests convert
 * before they compare.
 */
#include "exchange/MarketPrices.h"
#include "SharedMarket.h"

#include "clock/Calendar.h"
#include "exchange/Quotes.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace
{
using namespace house;

constexpr int kMonday = 20261228;
// The time is in milliseconds since midnight: 8:45 is 525 minutes, which gives 31,500,000.
constexpr Time At(int hour, int minute, int date = kMonday) { return {date, (hour * 60 + minute) * 60'000}; }

TEST(MarketPrices, SomethingIsOfferedOnlyWhileTheMarketTrades)
{
    SetClock(At(10, 0), 0);
    MarketPrices prices(GetMarket());
    // The clock stays at 10:00 while the cases ask for earlier and later times, so the answer has
    // to follow the time that is handed in.
    const struct {
        Pit pit;
        Time time;
        bool isOffered;
    } cases[] = {{{Venue::Taiwan, "2330", kMonday}, At(8, 45), false},
                 {{Venue::Taiwan, "2330", kMonday}, At(9, 30), true},
                 {{Venue::Taiwan, "2330", kMonday}, At(13, 27), false},
                 {{Venue::Taiwan, "2330", kMonday, true}, At(9, 30), true},
                 {{Venue::Taiwan, "7501", kMonday}, At(14, 59), true},
                 {{Venue::Taiwan, "7501", kMonday}, At(15, 0), false},
                 {{Venue::Futures, "TXFN01", kMonday}, At(8, 50), true},
                 {{Venue::Futures, "TXFN01", kMonday}, At(2, 0), true},
                 {{Venue::HongKong, "00005", kMonday}, At(12, 30), false},
                 {{Venue::HongKong, "00005", kMonday}, At(15, 0), true}};
    for (const auto& [pit, time, isOffered] : cases) {
        SCOPED_TRACE(pit.code + " " + std::to_string(time.Clock()));
        const auto quotation = prices.GetQuotation(pit, time);
        // Outside the trading hours there is still a quotation with a last price; only its asks
        // are empty.
        ASSERT_TRUE(quotation);
        // A last price lies on a step of the ladder, and one unit of Money more must fall between
        // two steps.
        EXPECT_TRUE(quotation->IsOnLadder(quotation->last) && !quotation->IsOnLadder(quotation->last + 1));
        ASSERT_EQ(!quotation->asks.empty(), isOffered);
        EXPECT_TRUE(!isOffered || quotation->asks[0].price > quotation->bids.at(0).price);
    }
    // These have no quotation at all, which is not the same as one with empty sides. TXF01 is
    // among them although TXFN01 can be asked for.
    for (const Pit& pit :
         {Pit{Venue::Taiwan, "9999"}, {Venue::Taiwan, "TSE"}, {Venue::Futures, "FITX*1"}, {Venue::Futures, "TXF01"}})
        EXPECT_FALSE(prices.GetQuotation(pit, At(10, 0))) << pit.code;
}

TEST(MarketPrices, AWarrantIsOfferedBeforeItsFirstTrade)
{
    const Time now = At(9, 5);
    SetClock(now, 0);
    const auto model = GetMarket().GetModel();
    const std::vector<Security>& all = model->GetListing().All();
    int untraded = 0;
    for (int place = 0; place < std::ssize(all) && untraded < 5; ++place) {
        const auto tape = all[place].IsWarrant() ? model->GetTape(place, ToTradingDay(kMonday)) : nullptr;
        // Takes warrants that trade at some time of the day but have not done so by 9:05. One
        // without any trade that day is left out.
        const bool isQuiet = tape && tape->totals.back() > 0 && tape->Until(now.millisecond).bar.trades == 0;
        if (!isQuiet) continue;
        ++untraded;
        const auto quotation =
            MarketPrices(GetMarket()).GetQuotation({Venue::Taiwan, CString(all[place].Code()), kMonday}, now);
        EXPECT_TRUE(quotation && !(quotation->bids.empty() && quotation->asks.empty()))
            << all[place].id; // at its limit one side
    }
    // Without this the test would also pass if no such warrant had been found.
    EXPECT_EQ(untraded, 5);
}

TEST(MarketPrices, OffersTheVolumesThatTheFeedShows)
{
    SetClock(At(10, 0), 0);
    const auto model = GetMarket().GetModel();
    const auto tape = model->GetTape(model->GetListing().Find("2330.TW"), ToTradingDay(kMonday));
    const int place = At(10, 0).millisecond;
    // Builds the book from the last trade up to that moment and the book number of the same
    // moment, the two things that decide its volumes here.
    const Book shown = tape->GetBook(tape->Until(place).last, BookNumber({.tape = tape}, place));
    const auto quotation = MarketPrices(GetMarket()).GetQuotation({Venue::Taiwan, "2330", kMonday}, At(10, 0));
    for (int level = 0; level < kLevels; ++level)
        EXPECT_EQ(quotation.value().asks.at(level).volume, shown.asks[level].volume * 1000);
}

TEST(MarketPrices, LeavesTheOrdersAsTheyWereWhileNobodyTrades)
{
    SetClock(At(10, 0), 0);
    const auto model = GetMarket().GetModel();
    // Compares the numbers from which books are made, not the books themselves.
    const auto isStill = [&](const char* id, Time from, Time until) {
        const auto tape = model->GetTape(model->GetListing().Find(id), ToTradingDay(kMonday));
        const Quote quote{.tape = tape};
        return BookNumber(quote, from.millisecond) == BookNumber(quote, until.millisecond);
    };
    EXPECT_TRUE(isStill("2330.TW", At(13, 30), At(15, 0)));
    EXPECT_TRUE(isStill("FITXN*1.TF", At(5, 0), At(8, 29))) << "between night and day";
    EXPECT_TRUE(isStill("00005.HK", At(12, 0), At(12, 59))) << "at noon";
    // The counterpart of the cases above: while the market trades, one minute is enough for
    // another number.
    EXPECT_FALSE(isStill("FITXN*1.TF", At(4, 0), At(4, 1)));
    for (const char* const id : {"2330.TW", "FITXN*1.TF"})
        EXPECT_FALSE(isStill(id, At(8, 40), At(8, 41))) << "before the first match";
    EXPECT_FALSE(isStill("2330.TW", At(13, 26), At(13, 27)));
}

// An order must neither miss the day's lowest price nor get it before it was placed or before it was traded.
TEST(MarketPrices, FindsTheTradesAtAPriceAlsoOnTheNextDay)
{
    constexpr Time kMorning = At(8, 45), kNextDay = At(10, 0, 20261229);
    constexpr Money kCent = kDollar / 100;
    SetClock(kMorning, 0);
    const auto model = GetMarket().GetModel();
    const auto tape = model->GetTape(model->GetListing().Find("2330.TW"), ToTradingDay(kMonday));
    std::vector<Trade> trades;
    for (int slot = 0; slot < tape->hours->CountSlots(); ++slot)
        tape->ListTrades(slot, trades);
    // Of several trades at the lowest price, min returns the first, so low.place is the earliest
    // moment at which an order at that price could be filled.
    const Trade low = std::ranges::min(trades, {}, &Trade::price);

    // Moves the clock on to the next day, while the pit below still names Monday.
    SetClock(kNextDay, 0);
    MarketPrices prices(GetMarket());
    // Looks for trades from 0 up to the highest price, as a buyer would, after the one time and
    // until the other.
    const auto find = [&](int highest, Time after, Time until, int volume = 1) {
        return prices.FindPrints({Venue::Taiwan, "2330", kMonday}, {0, highest * kCent, after, until, volume});
    };
    const Print first = find(low.price, kMorning, kNextDay).at(0);
    EXPECT_EQ(std::tuple(first.price, first.volume, first.time.millisecond),
              std::tuple(low.price * kCent, low.volume * 1000, low.place));
    EXPECT_TRUE(find(low.price - 1, kMorning, kNextDay).empty());
    // The search ends one millisecond before the first trade at this price and must find nothing.
    EXPECT_TRUE(find(low.price, kMorning, {kMonday, low.place - 1}).empty());
    // Asks for one share more than the first trade had. If that was 5 lots, 5001 shares are
    // wanted, so a second print is needed, and the list ends there.
    EXPECT_EQ(find(tape->limitUp, kMorning, kNextDay, trades[0].volume * 1000 + 1).size(), 2u);
    EXPECT_EQ(find(tape->limitUp, At(13, 27), kNextDay).at(0).time, At(13, 30)); // the closing auction
}

TEST(MarketPrices, ANightsTradesHaveTheTimesAtWhichTheyHappened)
{
    SetClock(At(10, 0), 0);
    MarketPrices prices(GetMarket());
    // Friday's late evening and the early Saturday both belong to Monday's trading date, but the
    // prints must carry the calendar day on which they happened.
    for (const Time after : {At(22, 0, 20261225), At(2, 0, 20261226)}) {
        const Print print =
            prices.FindPrints({Venue::Futures, "TXFN01", kMonday}, {0, INT64_MAX, after, At(10, 0), 1}).at(0);
        // 600,000 milliseconds are ten minutes, so the first print must come soon after the time
        // asked for and on the same date.
        EXPECT_TRUE(print.time > after && print.time < (Time{after.date, after.millisecond + 600'000}));
    }
}
} // namespace
