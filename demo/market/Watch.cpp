/*
 * Follows a day's trades up to a given place. Begin sets the slot, its trades and the totals so
 * far; Advance adds what came since, enters later slots once they have started, and tells whether
 * the trade count changed. Begin must come first.
 */
#include "market/Watch.h"

#include "market/AfterHours.h"

namespace house
{
void DayReader::Begin(const Tape& tape, int place)
{
    slot = tape.SlotAt(place);
    trades.clear();
    if (slot >= 0) tape.ListTrades(slot, trades);
    // The count serves as the index of the next trade, so the list has to be in order of place.
    next = static_cast<std::size_t>(std::ranges::count_if(trades, [&](const Trade& t) { return t.place <= place; }));
    day = tape.Until(place);
}

bool DayReader::Advance(const Tape& tape, int place)
{
    const int before = day.bar.trades;
    while (true) {
        for (; next < trades.size() && trades[next].place <= place; ++next)
            tape.Add(day, slot, trades[next]);
        if (slot + 1 >= tape.hours->CountSlots() || tape.hours->slots[slot + 1].start > place) break;
        trades.clear();
        next = 0;
        tape.ListTrades(++slot, trades);
    }
    return day.bar.trades != before;
}

void Watch::Begin(int place)
{
    lots.Begin(*quote.tape, place);
    if (quote.oddLots) oddLots.Begin(*quote.oddLots, place);
    state = StateOf(quote, place);
    hasAfterHours = HasTradedAfterHours(quote, place);
}
} // namespace house
