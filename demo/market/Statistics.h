// The series from which the indicators of a day are reckoned: an entry for each slot that is over.
#pragma once

#include "market/Quotes.h"

namespace house
{
bool HasStatistics(const Quote& quote, int kind);
Ticks ListStatistics(const Quote& quote, int kind, int from, int place);
} // namespace house
