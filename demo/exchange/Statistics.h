// The series from which the indicators of a day are reckoned: an entry for each slot that is over.
#pragma once

#include "exchange/Quotes.h"

namespace house
{
bool HasStatistics(const Quote& quote, int kind);
Ticks ListStatistics(const Quote& quote, int kind, int from, int place);

// What was ordered until then.
struct Ordered {
    int volume = 0;
    int orders = 0;
};
struct Orders {
    Ordered bids;
    Ordered asks;
};
Orders CountOrders(const Tape& tape, const DaySoFar& day);
std::array<double, 4> ReadOpeningOrders(const Quote& quote); // bids and asks, as the day's first entry tells them
// Of a future or an option.
Fields ContractFields(const Quote& quote, const DaySoFar& day);
} // namespace house
