// The deals in short-term bills ("SIRQ.TW"). Some are corrected later, a few of these twice, and some are cancelled.
#pragma once

#include "exchange/Quotes.h"

namespace house
{
bool HasBillDeals(const Quote& quote);
Ticks ListBillDeals(const Tape& tape, int from, int place);
} // namespace house
