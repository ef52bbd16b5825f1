// For which day an order is, and when the brokerage passes it on.
#pragma once

#include "brokerage/Order.h"

namespace brokerage
{
Time GetDayEnd(Venue venue, int date);
Time GetEnd(const Order& order);               // what is open then expires
int GetTradingDate(Venue venue, Time now);     // after the day's end the next one
bool IsBetweenSessions(Venue venue, Time now); // orders wait with the brokerage
Time GetNextChange(Venue venue, Time now);     // of one of these two answers

bool IsAfterHours(Time now); // Taiwan's regular trading is over, but not its day

int AddTradingDays(int date, int days);
} // namespace brokerage
