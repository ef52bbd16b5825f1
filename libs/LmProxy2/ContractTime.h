#pragma once

#include "core/Time.h"

// What futures and options trade in the evening and until the morning has the date of the trading day after it.
CTime ReadContractTime(int tradingDay, int time); // yyyymmdd, hhmmss

// The one that the brokerage trades on now, and the last one before it: between them there may be holidays.
void SetContractDays(int tradingDay, int dayBefore);
