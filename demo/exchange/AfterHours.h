// What a stock trades after its close, all at once in the afternoon: whole lots at the closing price, and odd lots in
// an auction of their own.
#pragma once

#include "exchange/Quotes.h"

namespace house
{
bool HasTradedAfterHours(const Quote& quote, int place);                   // false: not yet, or its market has none
int GetAfterHoursVolume(const Quote& quote, int place);                    // in lots, or missing
std::optional<Trade> GetAfterHoursOddTrade(const Quote& quote, int place); // none: not yet
void AddAfterHoursOddTrade(Ticks& ticks, const Quote& quote, int from, int place); // the last of the day's series
} // namespace house
