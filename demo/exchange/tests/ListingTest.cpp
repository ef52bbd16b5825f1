/*
 * Follows contracts through their lives: what stays the same from one day's listing to the next,
 * how they end, and how their several names and their underlyings belong together. The tests build
 * models of their own from the seed 2330 and a day, so models of different days can be compared. A
 * place is an index into the listing of one model, so whoever passes from one model to another
 * must look the security up again by its id.
 */
#include "clock/Calendar.h"
#include "exchange/Model.h"
#include "exchange/Relatives.h"

#include "RvProxy/RvTypes.h"

#include <gtest/gtest.h>

namespace
{
using namespace house;

// Months and weeks end in these days, and the index moves so far that other strikes become the usual ones.
TEST(Listing, WhatHasNotEndedStaysAsItIs)
{
    constexpr std::uint64_t kSeed = 2330;
    // What must not change while a contract is listed, as one value that can be compared.
    const auto describe = [](const Security& security) {
        return std::tuple(
            security.name, security.underlying, security.strike, security.ratio, security.expiry, security.listedFrom);
    };
    std::unique_ptr<const Model> before;
    int ended = 0, begun = 0;
    for (int day = ToTradingDay(20261207); day <= ToTradingDay(20261218); ++day) {
        auto model = std::make_unique<const Model>(kSeed, day);
        // Only the first round builds the model of the day before; later each model is handed on
        // at the end of its round, so it serves once as today and once as yesterday.
        if (!before) before = std::make_unique<const Model>(kSeed, day - 1);
        const Listing &old = before->GetListing(), &now = model->GetListing();
        std::map<std::tuple<int, int, bool>, int> kinds;
        for (int place = 0; place < std::ssize(old.All()); ++place) {
            const Security& security = old[place];
            // Securities without an end and rolling names are left out, as the latter pass from
            // contract to contract.
            if (security.expiry == 0 || security.isRolling) continue;
            const int again = now.Find(security.id);
            // A contract that ends on this very day must still be listed; only one that ended
            // earlier may be gone. Its id may also have been given to a new contract, which then
            // must be listed from this day or later.
            if (security.expiry < day) {
                ++ended;
                EXPECT_TRUE(again < 0 || now[again].listedFrom >= day) << security.id;
                continue;
            }
            ASSERT_GE(again, 0) << security.id << ' ' << TradingDayDate(day);
            EXPECT_EQ(describe(now[again]), describe(security)) << security.id;
            // The count is read before it is raised, so only the sixth contract of each type, week
            // and side gets past this line. Comparing the history of every contract would take far
            // more work.
            if (kinds[{security.type, security.week, security.isCall}]++ != 5) continue;
            // Both are asked up to the day before, the last day that the older model was built
            // for.
            const auto told = before->GetDays(place, 0, day - 1), later = model->GetDays(again, 0, day - 1);
            ASSERT_EQ(told.size(), later.size()) << security.id;
            for (std::size_t i = 0; i < told.size(); ++i) {
                const Bar &one = told[i].bar, &other = later[i].bar;
                ASSERT_EQ(std::tuple(one.open, one.high, one.low, one.close, one.volume),
                          std::tuple(other.open, other.high, other.low, other.close, other.volume))
                    << security.id << ' ' << told[i].date;
            }
        }
        for (const Security& security : now.All())
            begun += security.listedFrom == day;
        before = std::move(model);
    }
    EXPECT_GT(ended, 100);
    EXPECT_GT(begun, 100);
}

// A new day begins while somebody still asks the listing of the old one.
TEST(Listing, AContractMayBeAskedForOnTheEveningAfterItsEnd)
{
    const int day = ToTradingDay(20261216);
    const Model model(2330, day);
    for (int place = 0; place < std::ssize(model.GetListing().All()); ++place) {
        if (model.GetListing()[place].expiry != day) continue;
        // The model is still that of the last day, while the contract is asked for on the day
        // after.
        EXPECT_GT(model.GetContract(place, day + 1).dayVolume, 0);
    }
}

// Who sold it a few minutes before its settlement would have a sure gain.
TEST(Listing, AContractLosesItsTimeValueUntilItsUnderlyingCloses)
{
    constexpr int kClose = (13 * 60 + 30) * 60'000;
    const int day = ToTradingDay(20261230);
    const Model model(2330, day);
    int worthless = 0, hopeful = 0;
    for (int place = 0; place < std::ssize(model.GetListing().All()); ++place) {
        const Security& security = model.GetListing()[place];
        if (security.expiry != day || security.origin != Origin::Option || security.IsWarrant()) continue;
        const auto tape = model.GetTape(place, day);
        const int close = model.GetClose(security.underlying, day);
        // Leaves out what ends with a worth. With a strike of 100, a call is passed over at a
        // close of 101 but kept at 100, where it is worth nothing.
        if (security.isCall ? close > security.strike : close < security.strike) continue;
        ++worthless;
        // The lowest price on the ladder stands for worthless, as a price of 0 is rounded to it.
        const int least = tape->ladder->Round(0);
        // Adds at most one for each contract, if it cost more than ten times the least at some
        // time of the day. Without such contracts the check below could pass on prices that never
        // moved.
        hopeful += std::ranges::count_if(tape->prices, [least](int price) { return price > 10 * least; }) > 0;
        const auto& slots = tape->hours->slots;
        // Goes back from the last slot and stops at the first one that ends before the close of
        // the underlying, so the prices before that stay unchecked.
        for (std::size_t slot = slots.size(); slot-- > 0 && slots[slot].End() >= kClose;)
            EXPECT_EQ(tape->prices[slot], least) << security.id;
    }
    EXPECT_GT(worthless, 10);
    EXPECT_GT(hopeful, 0);
}

TEST(Listing, AContractTradesAlikeUnderEachOfItsNames)
{
    const Model model(2330, ToTradingDay(20261225));
    const auto read = [&model](const char* id, int date) {
        const auto tape = model.GetTape(model.GetListing().Find(id), ToTradingDay(date));
        return std::tuple(tape->reference, tape->prices, tape->totals, tape->key);
    };
    // The first contract ends on the 16th, so the one that was second that day is first on the
    // 17th. The number in the rolling name changes with it while the fixed name stays.
    for (const auto& [date, rolling] : {std::pair(20261216, "FITXN*2.TF"), {20261217, "FITXN*1.TF"}})
        EXPECT_EQ(read(rolling, date), read("TXFN01.TF", date)) << date;
}

TEST(Listing, AWarrantBelongsToItsUnderlyingAndStandsBesideTheOthersOnIt)
{
    const Model model(2330, ToTradingDay(20261225));
    const Listing& listing = model.GetListing();
    const int stock = listing.Find("2317.TW");
    const auto warrant = std::ranges::find_if(
        listing.All(), [stock](const Security& each) { return each.IsWarrant() && each.underlying == stock; });
    ASSERT_NE(warrant, listing.All().end());
    const DataTable products = ListProducts(listing, listing.Find(warrant->id));
    // The first row names the underlying, the second holds the ids of the warrants on it, joined
    // by commas.
    ASSERT_EQ(products.rows.size(), 2u);
    EXPECT_EQ(products.rows[0].texts.at(1), "2317.TW");
    for (const CString& id : Split(products.rows[1].texts.at(1), ","))
        EXPECT_EQ(listing[listing.Find(id)].underlying, stock) << id;
}
} // namespace
