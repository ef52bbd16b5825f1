// A symbol that somebody wants, and how far it was told.
#pragma once

#include "exchange/Quotes.h"

#include <map>

namespace house
{
// A day that is read while it is traded.
struct DayReader {
    const Tape* tape = nullptr; // null: nothing is ever traded
    int slot = -1;
    std::vector<Trade> trades; // of the slot
    std::size_t next = 0;
    DaySoFar day;

    void Begin(const std::shared_ptr<const Tape>& read, Time now);
    bool Advance(Time now); // whether anything was traded since
};

struct Watch {
    Quote quote;
    bool wantsQuote = false;
    std::map<int, int> series; // kinds, and how many entries were told

    char state = 0;
    int book = 0; // that was told
    bool hasAfterHours = false;

    DayReader lots;
    DayReader oddLots;
    DayReader opposite;

    int Place(Time now) const { return quote.tape->Place(now); }

    void Begin(Time now);
};
} // namespace house
