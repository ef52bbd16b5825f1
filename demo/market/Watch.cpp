#include "market/Watch.h"

#include "market/AfterHours.h"

namespace house
{
void Watch::Begin(int place)
{
    slot = quote.tape->SlotAt(place);
    trades.clear();
    if (slot >= 0) quote.tape->ListTrades(slot, trades);
    next = static_cast<std::size_t>(std::ranges::count_if(trades, [&](const Trade& t) { return t.place <= place; }));
    day = quote.tape->Until(place);
    state = StateOf(quote, place);
    hasAfterHours = HasTradedAfterHours(quote, place);
}

bool Watch::Advance(int place)
{
    const Tape& tape = *quote.tape;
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
} // namespace house
