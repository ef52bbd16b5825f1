// How the protocol writes amounts, times and codes.
#pragma once

#include "brokerage/Order.h"

namespace brokerage
{
CString ToText(Money amount);            // "580.5"
CString ToAverage(Money sum, int count); // "20094.272727"; "0" of nothing
Money ReadMoney(const CString& text);
CString ToPercent(Money part, Money whole); // "12.34"; "0" of nothing

CString ToStamp(Time time);     // "20261228 093015"
CString ToFineStamp(Time time); // with three digits more
CString ToClock(Time time);     // "093015"

const char* GetLetter(Side side);
const char* GetLetter(Duration duration);
CString GetFillID(int eventNumber);
const char* GetLapse(const Event& end); // why the brokerage ended an order

// 0 a future, 1 an option, 2 two options, 3 two futures.
int GetProductType(const Instrument& contract);
int GetProductType(const Order& order);

const char* GetCurrency(Venue venue);
} // namespace brokerage
