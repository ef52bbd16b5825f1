// Blocks of futures: a few of the day's trades were made with one, and some orders always wait for a partner.
#pragma once

#include "exchange/Quotes.h"

namespace house
{
bool HasBlockTrades(const Quote& quote, int kind);
Ticks ListBlockTrades(const Quote& quote, int kind, int from, int place);

// What waits at each price, for one contract.
Fields BlockBookFields(const Quote& quote, const Book& book);

// Told as a whole.
bool HasBlockOrders(const Quote& quote, int kind);
Ticks ListBlockOrders(const Quote& quote, int kind, const Trade& last);
} // namespace house
