// A symbol that somebody wants, and how far it was told.
#pragma once

#include "market/Quotes.h"

#include <map>

namespace house
{
struct Watch {
    Quote quote;
    bool wantsQuote = false;
    std::map<int, int> series; // kinds, and how many entries were told

    char state = 0;
    int book = 0; // that was told
    bool hasAfterHours = false;

    int slot = -1;
    std::vector<Trade> trades; // of the slot
    std::size_t next = 0;
    DaySoFar day;

    int Place(Time now) const { return quote.tape->hours->Place(quote.tape->tradingDate, now); }

    void Begin(int place);
    bool Advance(int place); // whether anything was traded since
};
} // namespace house
