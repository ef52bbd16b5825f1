// Whoever acts on a signal must find its trade on the tape.
#include "SharedMarket.h"

#include "clock/Calendar.h"
#include "exchange/Alerts.h"
#include "exchange/Sensors.h"

#include <gtest/gtest.h>

namespace house
{
namespace
{
constexpr int kDate = 20261224;
Time At(int hour, int minute, int second = 0)
{
    return {.date = kDate, .millisecond = ((hour * 60 + minute) * 60 + second) * 1000};
}

// The trade that an entry names, with the mood of its list.
bool IsOnTape(const Model& model, const AlertList& list, const AlertListItem& item)
{
    const auto tape = model.GetTape(model.GetListing().Find(item.symbol), ToTradingDay(kDate));
    // An entry tells its time in seconds, the tape in milliseconds.
    const int slot = tape->SlotAt(item.time * 1000);
    std::vector<Trade> trades;
    tape->ListTrades(slot, trades);
    // The pace scales the volume before it is compared: at a pace of 2, a trade of 50 reaches ten
    // times a base of 10.
    const bool isLarge = item.volume * tape->pace >= list.leastTimes * item.baseVolume;
    // A rising list must name trades of side '2' and a falling one those of side '1'. Other lists
    // leave the side open, so there it is compared with itself.
    const char side = list.mood == Mood::Rising ? '2' : list.mood == Mood::Falling ? '1' : item.side;
    return isLarge && item.side == side && item.referencePrice == tape->reference &&
           std::ranges::any_of(trades, [&item](const Trade& trade) {
               // Price and volume may repeat within a second; the total volume tells such trades
               // apart.
               return SecondOfDay(trade.place) == item.time && trade.price == item.price &&
                      trade.volume == item.volume && trade.total == item.totalVolume;
           });
}
} // namespace

TEST(Alerts, AreTradesOfTheTapeHoweverOftenTheyAreRead)
{
    SetClock(At(11, 0), 0);
    const auto model = GetMarket().GetModel();
    for (const AlertList& list : ListAlertLists()) {
        // A fresh place reads the day from its start in one go, which gives the list that the
        // reading in pieces below has to match.
        AlertPlace all;
        const std::vector<AlertListItem> items = ReadAlerts(*model, list.id, all, At(11, 0));
        EXPECT_GT(items.size(), 20u) << list.id;
        EXPECT_EQ(all.count, std::ssize(items));
        for (const AlertListItem& item : items)
            EXPECT_TRUE(IsOnTape(*model, list, item)) << list.id << ' ' << item.symbol << ' ' << item.time;
        EXPECT_TRUE(std::ranges::is_sorted(items, {}, &AlertListItem::time));

        AlertPlace place;
        std::size_t read = 0;
        // The 361 readings from 8:00 to 11:00 share one place, so a reading must return just what
        // is new. Entries too many run past the end, where at() throws; entries too few show in
        // the count after the loop.
        for (int second = 0; second <= 3 * 3600; second += 30) {
            for (const AlertListItem& item : ReadAlerts(*model, list.id, place, At(8, 0, second)))
                EXPECT_EQ(item.time, items.at(read++).time);
        }
        EXPECT_EQ(read, items.size()) << list.id;
    }

    // A customer who sets the number misses no trade of that size.
    AlertPlace all;
    const std::vector<AlertListItem> items = ReadAlerts(*model, "AL000134.TW", all, At(11, 0));
    const auto tape = model->GetTape(model->GetListing().Find("2330.TW"), ToTradingDay(kDate));
    std::vector<Trade> trades;
    // The vector is not cleared in between, so it gathers the trades of the slots from 1 on that
    // have ended by 11:00.
    for (int slot = 1; tape->hours->slots[slot].End() <= At(11, 0).millisecond; ++slot)
        tape->ListTrades(slot, trades);
    EXPECT_EQ(std::ranges::count(items, "2330.TW", &AlertListItem::symbol),
              std::ranges::count_if(trades, [](const Trade& trade) { return trade.volume >= 30; }));

    for (const Sensor& sensor : ListSensors()) {
        int signals = 0;
        for (const int stock : ListBusyStocks(model->GetListing(), sensor.exchange, 80)) {
            const auto day = model->GetTape(stock, ToTradingDay(kDate));
            // The first and the last slot of the day are left out.
            for (int minute = 1; minute + 1 < day->hours->CountSlots(); ++minute)
                signals += sensor.notices(*day, minute);
        }
        // Counted over 80 stocks and a whole day, a sensor must neither stay almost silent nor
        // fire at everything.
        EXPECT_GT(signals, 20) << sensor.name;
        EXPECT_LT(signals, 1000) << sensor.name;
    }
    // Later tests must not inherit the clock set above.
    ResetClock();
}
} // namespace house
