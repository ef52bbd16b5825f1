// One trading day of one security: every trade, and the order book behind each one.
//
// A day is known by two rows: the price at the end of each slot and the volume traded until then. The trades of a
// slot follow from them, so a quote at any time, a bar and the single trades agree without being stored.
#pragma once

#include "exchange/Hours.h"
#include "exchange/Ladder.h"

#include <cstdint>
#include <mutex>
#include <vector>

namespace house
{
enum class Side : char { None = '0', Bid = '1', Ask = '2' };

struct Trade {
    int place = 0; // as in Slot
    int price = 0;
    int bid = 0; // 0: nobody there
    int ask = 0;
    int volume = 0;
    int total = 0;
    Side side = Side::None;
};

struct Bar {
    int open = 0;
    int high = 0;
    int low = 0;
    int close = 0;
    int volume = 0;
    int trades = 0; // 0: nothing was traded, and there are no prices

    void Add(const Bar& next);
};

// What the trades of a slot share. Those of an auction have no side.
struct SlotPlan {
    Bar bar;
    int innerTrades = 0; // at the bid
    int innerVolume = 0;
    int outerTrades = 0; // at the ask
    int outerVolume = 0;
    double middle = 0; // near the average price of its trades, for sums over a whole market
    std::uint64_t chance = 0;
};

// The day up to a moment.
struct DaySoFar {
    Bar bar;
    int innerTrades = 0; // at the bid
    int innerVolume = 0;
    int outerTrades = 0; // at the ask
    int outerVolume = 0;
    double amount = 0; // sum of price x volume
    Trade last;
    int before = 0; // price of the trade before the last

    void Add(const Trade& trade);
};

constexpr int kLevels = 5;
struct Level {
    int price = 0;
    int volume = 0;
};
struct Book {
    std::array<Level, kLevels> bids;
    std::array<Level, kLevels> asks;
};

class Tape
{
public:
    const Hours* hours = nullptr;
    const Ladder* ladder = nullptr;
    std::uint64_t key = 0;
    int tradingDate = 0;
    int reference = 0; // yesterday's close
    int limitUp = 0;   // 0: no limits
    int limitDown = 0;
    int pace = 1;        // usual trades in a minute
    int levelVolume = 0; // usual volume of a price in the order book; 0: an index, which nobody orders
    int opening = 0;     // the slot of the first match
    int night = 0;       // slots before the day, whose trades are those of a tape without them
    std::vector<int> prices;
    std::vector<int> totals;

    Bar GetBar(int slot) const;
    Bar GetDayBar() const;
    // The slot's trades are added to those in the list.
    void ListTrades(int slot, std::vector<Trade>& trades) const;

    // Whether all orders of a slot meet at its start, at one price.
    bool IsAuction(int slot) const { return hours->slots[slot].length == 0 || slot == opening; }
    // Where in this day a time is.
    int Place(Time now) const { return hours->Place(tradingDate, now); }
    // The last slot that has begun, -1 before the first.
    int SlotAt(int place) const;
    // Whether orders meet at once at this time, and not in an auction.
    bool IsContinuous(int place) const;
    DaySoFar Until(int place) const; // somebody bids and asks before the first trade, too
    // Of the last trade until then; yesterday's close before the first.
    int PriceAt(int place) const;

    // Behind a trade; its volumes change with the number.
    Book GetBook(const Trade& last, int number) const;

    SlotPlan PlanSlot(int slot) const;

private:
    // What was traded in the first slots, from where the next question goes on. A copy adds it up anew, for it may be
    // given other prices.
    struct Sums {
        Sums() = default;
        Sums(const Sums&) {}

        std::mutex lock;
        DaySoFar day;
        int slots = 0;
    };

    std::uint64_t GetChance(int slot) const;
    void SetBestPrices(Trade& trade, int slot) const;

    mutable Sums sums_;
};
} // namespace house
