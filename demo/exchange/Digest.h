// What goes ahead of an index: the newest values of Taiwan's market every second or two, and the leading lines of the
// indices of mainland China.
#pragma once

#include "exchange/Quotes.h"

namespace house
{
// Of the series of that kind; the index tells its own entries less often.
Ticks ListDigest(const Quote& quote, int kind, int from, int place);

bool HasLeadingLine(const Quote& quote, int kind);
Ticks ListLeadingLine(const Quote& quote, int from, int place);
} // namespace house
