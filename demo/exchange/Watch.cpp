/*
 * Follows a symbol's tapes while the day goes on. Begin reads a day up to now and Advance adds the
 * trades that have come since, so the time must not go back between the calls.
 */
#include "exchange/Watch.h"

#include "exchange/AfterHours.h"

namespace house
{
void DayReader::Begin(const std::shared_ptr<const Tape>& read, Time now)
{
    tape = read.get();
    if (!tape) return;
    const int place = tape->Place(now);
    slot = tape->SlotAt(place);
    trades.clear();
    if (slot >= 0) tape->ListTrades(slot, trades);
    // Trades that the day so far already holds are passed over, or Advance would add them a second
    // time.
    next = static_cast<std::size_t>(std::ranges::count_if(trades, [&](const Trade& t) { return t.place <= place; }));
    day = tape->Until(place);
}

bool DayReader::Advance(Time now)
{
    if (!tape) return false;
    const int place = tape->Place(now);
    const int before = day.bar.trades;
    while (true) {
        for (; next < trades.size() && trades[next].place <= place; ++next)
            day.Add(trades[next]);
        // Slots without trades are passed as well, until the next one begins after now.
        if (slot + 1 >= tape->hours->CountSlots() || tape->hours->slots[slot + 1].start > place) break;
        trades.clear();
        next = 0;
        tape->ListTrades(++slot, trades);
    }
    return day.bar.trades != before;
}

void Watch::Begin(Time now)
{
    // The readers keep bare pointers to the tapes in quote, so another quote needs another Begin.
    lots.Begin(quote.tape, now);
    oddLots.Begin(quote.oddLots, now);
    opposite.Begin(quote.opposite, now);
    const int place = Place(now);
    state = StateOf(quote, place);
    hasAfterHours = HasTradedAfterHours(quote, place);
}
} // namespace house
