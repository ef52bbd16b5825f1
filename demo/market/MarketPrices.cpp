/*
 * Answers the brokerage's questions from the market's model: the prices of a stock now, whether
 * orders are taken, and the first trade that would fill an order. Stock ids come without their
 * market and are looked up among the Taiwanese ones. Each answer takes the current model and the
 * tape of the day, and turns clock time into a place on that tape.
 */
#include "market/MarketPrices.h"

#include "clock/Calendar.h"

#include "RvProxy/RvTypes.h"

namespace house
{
namespace
{
// Its place in the listing, or -1.
int FindStock(const Listing& listing, const CString& stockId)
{
    const int place = listing.Find(stockId + ".TW");
    return place >= 0 && listing[place].type == kTypeStock ? place : -1;
}
} // namespace

// Leaves prices untouched when it returns false, which happens for an unknown stock and for a day
// without a tape.
bool MarketPrices::GetPrices(const CString& stockId, StockPrices& prices)
{
    // The pointer is held to the end, because the market may change to a new day's model meanwhile
    // and stock refers into this one.
    const auto model = market_.GetModel();
    const int place = FindStock(model->GetListing(), stockId);
    if (place < 0) return false;
    const Security& stock = model->GetListing()[place];
    const int date = Market::TradingDateOf(stock.exchange);
    const auto tape = model->GetTape(place, ToTradingDay(date));
    if (!tape) return false;

    const int now = tape->hours->Place(date, Now());
    const Trade last = tape->Until(now).last;
    // A bid or ask of 0 tells the caller that nobody offers.
    const bool isTraded = tape->IsContinuous(now);
    prices = {.name = stock.name,
              .lotSize = stock.lotSize,
              .ladder = tape->ladder,
              .reference = tape->reference,
              .highest = tape->limitUp,
              .lowest = tape->limitDown,
              .last = last.price,
              .bid = isTraded ? last.bid : 0,
              .ask = isTraded ? last.ask : 0};
    return true;
}

// Orders are taken half an hour before the opening already.
bool MarketPrices::IsOpen()
{
    const Hours& hours = Hours::Of(HoursKind::Taiwan);
    const int place = hours.Place(hours.TradingDate(Now()), Now());
    return place >= hours.dayBegins && place < hours.slots.back().start;
}

std::optional<StockTrade> MarketPrices::FindTrade(const CString& stockId, int lowest, int highest, Time after,
                                                  Time until)
{
    const auto model = market_.GetModel();
    const int place = FindStock(model->GetListing(), stockId);
    // Both times are placed on the day of after, so a search never runs into the next day.
    const auto tape = place < 0 ? nullptr : model->GetTape(place, ToTradingDay(after.date));
    if (!tape) return {};

    const int end = tape->hours->Place(after.date, until);
    const int lastSlot = tape->SlotAt(end);
    // A time before the first slot begins the search at slot 0.
    for (int slot = std::max(tape->SlotAt(after.millisecond), 0); slot <= lastSlot; ++slot) {
        const Bar bar = tape->GetBar(slot);
        // An order for 98 to 100 skips a minute that ran from 101 to 105, without listing its
        // trades.
        if (bar.high < lowest || bar.low > highest) continue; // orders wait for hours, and most minutes are far off
        std::vector<Trade> trades;
        tape->ListTrades(slot, trades);
        for (const Trade& trade : trades) {
            // After is left out and until is included, so a caller that goes on from its last
            // until misses no trade and sees none twice.
            const bool isInTime = trade.place > after.millisecond && trade.place <= end;
            if (isInTime && trade.price >= lowest && trade.price <= highest)
                return StockTrade{trade.price, {after.date, trade.place}};
        }
    }
    return {};
}
} // namespace house
