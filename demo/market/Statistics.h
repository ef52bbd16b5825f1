// The series from which the indicators of a day are reckoned: an entry for each slot that is over.
#pragma once

#include "market/Quotes.h"

namespace house
{
bool HasStatistics(const Quote& quote, int kind);
Ticks ListStatistics(const Quote& quote, int kind, int from, int place);
// Of a future or an option: what was ordered so far.
Fields ContractFields(const Quote& quote, const DaySoFar& day);
} // namespace house
