// The auctions in which a day begins and ends, and what they would do if they were held now.
#pragma once

#include "exchange/Quotes.h"

namespace house
{
int AuctionAt(const Tape& tape, int place);                 // the one that collects orders at this time, or -1
Trade TrialTrade(const Tape& tape, int auction, int place); // its final price, ever more closely
CString WriteTrialHours(const Hours& hours); // as an attribute: V1 of the opening, V2 of the next one, each HHMMhhmm
Ticks ListTrials(const Tape& tape, int from, int place);
Ticks ListOddTrials(const Quote& quote, int from, int place); // with their distance from the price of whole lots
Fields TrialFields(const Quote& quote, const Trade& last, int place); // only the stocks of Taiwan's exchange tell it
Fields OddTrialFields(const Tape& oddLots, int place);                // missing while there is no auction
} // namespace house
