// Finds what cannot be true in what a feed tells. An answer says what is wrong, null that nothing is.
#pragma once

#include "RvProxy/Feed.h"

const char* FindFault(const FeedSymbol& symbol, const Fields& quote);
// Before the day's first trade a feed may tell prices of 0, which would be a fall by 100 %. None: there are no such.
std::optional<Fields> ForgetEmptyPrices(const FeedSymbol& symbol, const Fields& quote);
const char* FindFault(const FeedSymbol& symbol, int kind, const Ticks& entries, int entry);

// How far into its trading day a time lies, in seconds. Night sessions come before the day's.
int GetPlaceInDay(const FeedSymbol& symbol, int secondOfDay);
