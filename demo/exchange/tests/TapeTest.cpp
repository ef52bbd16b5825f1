/*
 * Checks tapes trade by trade and then against one another: between an index and its members, one
 * day and the next, one model and a later one. CheckTrades is the base of it: it lists the trades
 * of each slot, adds them up and compares the sums with the bars and totals that the tape gives by
 * itself. The tests share one model of a fixed seed and day, and ask it for models of other days
 * where they need them.
 */
#include "SharedMarket.h"
#include "clock/Calendar.h"
#include "exchange/History.h"

#include <gtest/gtest.h>

namespace
{
using namespace house;

constexpr std::uint64_t kSeed = 7;
const int kDay = ToTradingDay(20261225);

const Model& GetModel()
{
    // Made at the first call and kept to the end of the program, so references to it and to its
    // securities stay valid through all tests.
    static const Model model(kSeed, kDay);
    return model;
}

// Every trade of a day: prices are valid and within the limits, the book is in order, totals are sums.
void CheckTrades(const Security& security, const Tape& tape)
{
    SCOPED_TRACE(security.id + " " + std::to_string(tape.tradingDate));
    // An upper limit of 0 means that there are no limits, and then only the ladder counts.
    const auto isValid = [&](int price) {
        return tape.ladder->IsValid(price) && (!tape.limitUp || (price <= tape.limitUp && price >= tape.limitDown));
    };
    DaySoFar day;
    double amount = 0;
    // About 27.8 hours before midnight, so the first trade passes the comparison even if its place
    // is negative.
    int place = -100'000'000;
    for (int slot = 0; slot < tape.hours->CountSlots(); ++slot) {
        // Must be new for each slot, as ListTrades adds to what the vector holds and the bar below
        // is that of one slot.
        std::vector<Trade> trades;
        tape.ListTrades(slot, trades);
        Bar bar;
        for (const Trade& trade : trades) {
            day.Add(trade);
            amount += static_cast<double>(trade.price) * trade.volume;
            bar.Add({trade.price, trade.price, trade.price, trade.price, trade.volume, 1});
            // The place is kept from slot to slot, so the order is checked across their borders
            // too. Two trades may share a moment.
            ASSERT_GE(trade.place, place);
            place = trade.place;
            // The trade was added to the day above, so its total includes its own volume.
            ASSERT_EQ(trade.total, day.bar.volume);
            ASSERT_TRUE(isValid(trade.price)) << trade.price;
            ASSERT_LE(day.bar.low, trade.price);
            ASSERT_GE(day.bar.high, trade.price);
            // Tapes without a volume per level are checked only for order, totals and prices, not
            // for bid and ask.
            if (tape.levelVolume == 0) continue;

            ASSERT_GT(trade.volume, 0);
            // A bid or ask of 0 means that this side is empty. Either may be so, but not both at
            // once.
            ASSERT_TRUE(trade.bid == 0 || isValid(trade.bid)) << trade.bid;
            ASSERT_TRUE(trade.ask == 0 || isValid(trade.ask)) << trade.ask;
            ASSERT_TRUE(trade.bid == 0 || trade.ask == 0 || trade.bid < trade.ask);
            ASSERT_TRUE(trade.bid || trade.ask);
        }
        // The bar that the tape planned for the slot must come out exactly when its trades are put
        // together again.
        const Bar planned = tape.GetBar(slot);
        ASSERT_EQ(bar.trades, planned.trades);
        ASSERT_TRUE(bar.open == planned.open && bar.high == planned.high && bar.low == planned.low &&
                    bar.close == planned.close && bar.volume == planned.volume)
            << slot;
    }
    const Bar whole = tape.GetDayBar();
    EXPECT_EQ(whole.high, day.bar.high);
    EXPECT_EQ(whole.low, day.bar.low);
    EXPECT_EQ(whole.volume, day.bar.volume);

    // Midnight at the end of the day lies after all slots, so this has to include every trade.
    const DaySoFar atEnd = tape.Until(24 * 3'600'000);
    EXPECT_EQ(atEnd.innerVolume, day.innerVolume);
    EXPECT_EQ(atEnd.outerVolume, day.outerVolume);
    EXPECT_EQ(atEnd.last.place, day.last.place);
    // Compared without tolerance: price times volume is a whole number, and sums of such numbers
    // stay exact in a double up to 2 to the power of 53.
    EXPECT_EQ(atEnd.amount, amount) << "the average price is that of the trades which are listed";
}

TEST(Tape, EveryTradeOfADayFits)
{
    const Model& model = GetModel();
    for (const char* id : {"2330.TW",
                           "2317.TW",
                           "1216.TW",
                           "3105.TW",
                           "0050.TW",
                           "TSE.TW",
                           "00005.HK",
                           "HSI.HK",
                           "FITX*1.TF",
                           "FITXN*1.TF",
                           "FITE*1.TF",
                           "TWD.FX",
                           "RIT12.TW",
                           "RI12.TW",
                           "TXO00.TF"}) {
        const int place = model.GetListing().Find(id);
        ASSERT_GE(place, 0) << id;
        // Up to four days, the last of them the day of the model.
        const auto tapes = model.GetTapes(place, kDay - 3, kDay);
        ASSERT_FALSE(tapes.empty());
        for (const auto& tape : tapes)
            CheckTrades(model.GetListing()[place], *tape);
        // Not every security has odd lots; the pointer is empty for those without.
        if (const auto oddLots = model.GetOddLots(place, kDay)) CheckTrades(model.GetListing()[place], *oddLots);
    }
    int options = 0; // and warrants
    for (int place = 0; place < static_cast<int>(model.GetListing().All().size()); ++place) {
        // The count rises only for options, as && stops before it otherwise, so the 15th, the 30th
        // and so on are checked.
        if (model.GetListing()[place].origin == Origin::Option && ++options % 15 == 0)
            CheckTrades(model.GetListing()[place], *model.GetTape(place, kDay));
    }
}

TEST(Tape, TheDaySoFarIsTheSameInWhateverOrderItIsAskedFor)
{
    const Model& model = GetModel();
    const int place = model.GetListing().Find("2330.TW");
    const auto check = [](const Tape& tape) {
        // Goes back, on by one, and far ahead, so an answer must not depend on what was asked
        // before. One millisecond before the next slot begins, the volume must be the running
        // total at the end of this one.
        for (const int slot : {200, 30, 31, 120})
            EXPECT_EQ(tape.Until(tape.hours->slots[slot + 1].start - 1).bar.volume, tape.totals[slot]) << slot;
    };
    check(*model.GetTape(place, kDay));
    check(*model.GetOddLots(place, kDay)); // made of the tape before
}

TEST(Tape, AMinuteGoesToItsCloseWithoutLeaps)
{
    const auto tape = GetModel().GetTape(GetModel().GetListing().Find("FITX*1.TF"), kDay);
    for (int slot = 1; slot < tape->hours->CountSlots(); ++slot) {
        std::vector<Trade> trades;
        tape->ListTrades(slot, trades);
        const Bar bar = tape->GetBar(slot);
        // A step may be half the range of the minute and 3 more: with a high of 120 and a low of
        // 100, at most 13.
        for (std::size_t i = 1; i < trades.size(); ++i)
            EXPECT_LE(std::abs(trades[i].price - trades[i - 1].price), (bar.high - bar.low) / 2 + 3) << slot;
    }
}

TEST(Model, IndicesAreTheWorthOfTheirMembers)
{
    const Model& model = GetModel();
    for (const char* const id : {"TSE.TW", "EMG.TW", "HSI.HK"}) {
        const Security& index = model.GetListing()[model.GetListing().Find(id)];
        const auto tape = model.GetTape(model.GetListing().Find(id), kDay);
        for (const int slot : {0, 100, 200, tape->hours->CountSlots() - 1}) {
            double worth = 0;
            for (const int member : index.members) {
                const Security& stock = model.GetListing()[member];
                // Worth is the number of shares times the price; shares counts lots here, hence
                // the lot size. Every member needs a price in the same slot as the index, or at()
                // throws.
                worth +=
                    static_cast<double>(stock.shares) * stock.lotSize * model.GetTape(member, kDay)->prices.at(slot);
            }
            // The divisor turns the worth into points. The ratio may be off by 0.0005, which is 10
            // points at an index of 20,000.
            EXPECT_NEAR(worth / index.divisor / tape->prices[slot], 1, 0.0005) << id << ' ' << slot;
        }
    }
}

TEST(Model, HistoriesJoinDayToDay)
{
    const Model& model = GetModel();
    const CString warrant = std::ranges::find_if(model.GetListing().All(), &Security::IsWarrant)->id;
    for (const CString& id : {CString("2330.TW"),
                              CString("2610.TW"),
                              CString("TSE23.TW"),
                              CString("TXF01.TF"),
                              CString("TXFN02.TF"),
                              warrant,
                              CString("0050NAV.TW"),
                              CString("RI01.TW")}) {
        const int place = model.GetListing().Find(id);
        // The dividends of 0050NAV.TW are found under 0050.TW; the other ids have nothing to
        // replace and stay as they are.
        const int payer = model.GetListing().Find(Replace(id, "NAV", ""));
        const auto tapes = model.GetTapes(place, kDay - 600, kDay);
        for (std::size_t i = 1; i < tapes.size(); ++i) {
            // The reference keeps the temporary pair alive for the whole round, so both names stay
            // usable.
            const auto& [before, tape] = std::pair(tapes[i - 1], tapes[i]);
            const int day = ToTradingDay(tape->tradingDate);
            // On the day of a dividend the reference need not be the last close, so the chain is
            // checked only on the other days.
            if (!model.GetDividends(payer, day, day).empty()) continue;
            ASSERT_EQ(tape->reference, before->prices.back()) << id << ' ' << tape->tradingDate;
            // Asks for the close by the other way only at every 50th day.
            if (i % 50 != 0) continue;
            ASSERT_EQ(model.GetClose(place, ToTradingDay(before->tradingDate)), tape->reference) << id;
        }
    }
}

// Whatever is listed, over dividends, the end of a month's contracts, New Year and a weekend.
TEST(Model, ADayStaysAsItWasTradedAndTheNextOneFollowsIt)
{
    constexpr int kStep = 23; // through some hundred symbols of all kinds
    int paid = 0, ended = 0;
    for (const int date : {20260824, 20261216, 20261231, 20270108}) {
        const int day = ToTradingDay(date);
        const auto today = GetModel().On(day), tomorrow = GetModel().On(day + 1);
        // The remainder shifts the start, to 9, 10, 2 and 1 for the four dates, so each date looks
        // at other places.
        for (int place = date % kStep; place < std::ssize(today->GetListing().All()); place += kStep) {
            const Security& security = today->GetListing()[place];
            const int again = tomorrow->GetListing().Find(security.id);
            // What ends today need not be listed tomorrow, and a rolling name may stand for
            // another contract by then.
            if (security.expiry == day || security.isRolling) {
                ended += security.expiry == day;
                continue;
            }
            ASSERT_GE(again, 0) << security.id;
            const auto told = today->GetTape(place, day), later = tomorrow->GetTape(again, day);
            // The same day read from two models, of that day and of the next, must be equal to the
            // last price and total.
            ASSERT_EQ(std::tuple(told->key, told->reference, told->prices, told->totals),
                      std::tuple(later->key, later->reference, later->prices, later->totals))
                << security.id << ' ' << date;
            CheckTrades(security, *told);
            const int reference = tomorrow->GetTape(again, day + 1)->reference;
            const bool isPaidBelow = security.IsWarrant() || security.subType == kSubDerivedSide;
            // A warrant or a derived security pays nothing itself, but its reference moves with
            // the dividend of its underlying, so that one is asked.
            const int payer = isPaidBelow ? tomorrow->GetListing()[again].underlying : again;
            if (tomorrow->GetDividends(payer, day + 1, day + 1).empty())
                EXPECT_EQ(reference, told->prices.back()) << security.id << ' ' << date;
            else paid += reference < told->prices.back();
        }
    }
    // Makes sure that the dates chosen really included a dividend that lowered a reference.
    EXPECT_GT(paid, 0);
    EXPECT_GT(ended, 5);
}

// A dividend takes from the price what it is worth, and the adjusted price goes on as if there had been none.
using Adjusted = Noon;
TEST_F(Adjusted, PricesMoveAsTheDaysDid)
{
    const Model& model = GetModel();
    for (const char* id : {"2330.TW", "0050.TW", "00005.HK"}) {
        const int place = model.GetListing().Find(id);
        const auto days = GetDays(model, id, 0), adjusted = GetAdjustedDays(model, id, 0);
        ASSERT_EQ(days.size(), adjusted.size()) << id;
        // Over the whole history the dividends must have taken more than 5 percent from the
        // earliest close.
        EXPECT_LT(adjusted.front().close, days.front().close * 0.95) << id;
        const auto tapes = model.GetTapes(place, ToTradingDay(days.front().date), ToTradingDay(days.back().date));
        for (std::size_t i = 1; i < days.size(); ++i) {
            // Measured from the reference, which is already without the dividend. With a close of
            // 100, a dividend of 3 and then a close of 98.94, the change is 98.94 / 97 = 1.02, and
            // the adjusted closes must show the same.
            const double change = 1.0 * tapes[i]->prices.back() / tapes[i]->reference;
            ASSERT_NEAR(1.0 * adjusted[i].close / adjusted[i - 1].close, change, 0.003) << id << ' ' << days[i].date;
        }
    }
}

TEST(Model, TheAverageRateIsThatOfAllDealsSoFar)
{
    const Model& model = GetModel();
    int different = 0;
    for (const char* const tenor : {"01", "03", "06", "09", "12"}) {
        // RI with a tenor is the average, RIT with the same tenor the single deals behind it.
        const auto tapeOf = [&](const char* kind) {
            return model.GetTape(model.GetListing().Find(Format("%s%s.TW", kind, tenor)), kDay);
        };
        const auto average = tapeOf("RI"), deals = tapeOf("RIT");
        for (const int hour : {10, 12, 14}) {
            const DaySoFar day = deals->Until(hour * 3'600'000);
            // The amount divided by the volume weighs each deal by its size: 100 once and 103
            // twice give 102.
            EXPECT_NEAR(average->PriceAt(hour * 3'600'000), day.amount / day.bar.volume, 1) << tenor << ' ' << hour;
            different += average->PriceAt(hour * 3'600'000) != day.last.price;
        }
    }
    // Of 15 comparisons more than 10 must differ from the last deal, or an average that merely
    // repeated that deal could pass.
    EXPECT_GT(different, 10);
}

TEST(Model, AContractTradesByDayAsItDoesWithoutItsNights)
{
    const Model& model = GetModel();
    const auto readAt = [&model](const char* id, int minute) {
        return model.GetTape(model.GetListing().Find(id), kDay)->Until(minute * 60'000);
    };
    for (const int minute : {8 * 60 + 50, 10 * 60 + 30, 13 * 60 + 45}) {
        // The name with N includes the night before, so by day it must have the same last price
        // but already a larger volume.
        const DaySoFar alone = readAt("FITX*1.TF", minute), withNight = readAt("FITXN*1.TF", minute);
        EXPECT_EQ(alone.last.price, withNight.last.price) << minute;
        EXPECT_LT(alone.bar.volume, withNight.bar.volume) << minute;
    }
}
} // namespace
